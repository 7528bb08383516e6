#pragma once
#include <QString>

// The statements of the automated payroll. Placeholders are for Format, with literals of ValorParaSQL.
namespace nFpaConstSqlAutomatizacao_U {

struct TnFpaConstSqlCfgCalcAuto {
    // With :PCODIGOCONFIG.
    static QString GetSelectCfgCalcAuto();
    /// A row where it has the settings of all steps that a pro-labore needs.
    static QString GetSelectCfgCalcAutoProLaboreCompleto();
    static QString GetSelectCfgCalcAutoRRHolerite();
    /// A column for each step, named after it and null where it has no settings.
    static QString GetSelectCfgCalcAutoCompleto();
    /// All settings in one row.
    static QString GetSelectCfgCalcAutoInicial();

    /// With :PCODIGOEMPRESA and :PCODIGOPERCALCULO.
    static QString GetSelectCodPerCalcTipoCalcAtivo();
    /// A condition, (unused), month, type of calculation.
    static QString GetSelectCfgCalcAutoInicialPeriodoCalculoBase();
    /// A condition on EMPRESA or ESTAB.
    static QString GetSelectEmpresasRange();
    /// A condition, company.
    static QString GetSelectDebitosFederais();
};

struct TnFpaConstSqlAutoEtapaEmp {
    // With :CODIGOCONFIG.
    static QString GetSqlPegarEtapasConfig();
    static QString GetSqlPegarCFGEmpresaFpa();
    /// Configuration, company, step, its name, status, moment.
    static QString GetSqlInserirEtapaConfig();
    static QString GetSqlDeletarEtapasConfig() { return "DELETE FROM CALCAUTOETAPAEMP WHERE CODIGOCONFIG = %d"; }
};

struct TnFpaConstSqlCalcAutoEtapaMensagem {
    /// Configuration, company, step, number, message.
    static QString GetSqlInserirMensagens();
    static QString GetSqlDeleteMensagens() { return "DELETE FROM CALCAUTOETAPAEMPMENSAGEM WHERE CODIGOCONFIG = %d"; }
    static QString GetSqlPegarMensagens()
    {
        return "SELECT * FROM CALCAUTOETAPAEMPMENSAGEM WHERE CODIGOCONFIG = :CODIGOCONFIG ORDER BY CODIGOCONFIG, CODIGOEMPRESA, SEQ";
    }
};

struct TnFpaConstSqlAutomatizacaoPelvo {
    /// With :PCODIGOCONFIG.
    static QString GetSelectArquivos();
    /// The employees of :PCODIGOEMPRESA and :PCODIGOPERCALCULO with their net pay.
    static QString GetSelectFuncionarios();
};

}
