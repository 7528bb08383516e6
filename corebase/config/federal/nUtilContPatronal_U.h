#pragma once
#include "nContPatronalNCM_U.h"
#include "nUtilGetters_U.h"

namespace nUtilContPatronal_U {

enum TTipoApuracao { taRegimeCaixa = 0, taRegimeCompetencia = 1 };

/// A company's option for the contribution on gross revenue that replaces the one on its payroll (CPRB). The getters read the
/// latest row up to DataFinal, whether it assesses the contribution or not.
class TnUtilContPatronal : public nUtilGetters_U::TnGettersOpcao<int64_t> {
public:
    TnUtilContPatronal() : TnGettersOpcao({"OPCAOCONTPATRONAL", "DATACONTPATRONAL", ""}, nUtilGetters_U::DaEmpresa) {}

    int64_t CodigoEmpresa = 0;
    TDateTime DataFinal() const { return dataFinal; }
    /// It also gives ControleNCM its month.
    void SetDataFinal(TDateTime data);
    bool ForcaRefresh = false; ///< while it is set, every question reads again
    void LimparChave();

    N_PROPRIEDADE(TDateTime, DataOpcao, .Coluna = "DATACONTPATRONAL");
    N_PROPRIEDADE(bool, ApuraContPatronal);
    N_PROPRIEDADE(bool, ApuraEFDReinf);
    N_PROPRIEDADE(bool, DeduzirDevolucaoReceita);
    N_PROPRIEDADE(bool, AgrupaNCMCapitulo);
    N_GETTER(int64_t, AtividadePrincipal);
    N_PROPRIEDADE(int64_t, CodigoImpostoTIC);
    N_PROPRIEDADE(int64_t, VariacaoImpostoTIC);
    N_IMPOSTO_MAIUSCULO(COMERCIO);
    int64_t GetCodigoImpostoComercio() { return CODIGOIMPOSTOCOMERCIO(); }
    int64_t GetVariacaoImpostoComercio() { return VARIACAOIMPOSTOCOMERCIO(); }
    N_PROPRIEDADE(int64_t, CodigoImpostoOUTROS);
    N_PROPRIEDADE(int64_t, VariacaoImpostoOUTROS);
    N_PROPRIEDADE(QString, Observacao);
    TTipoApuracao TipoApuracao() { return tipoApuracao() == 1 ? taRegimeCaixa : taRegimeCompetencia; }
    TTipoApuracao GetTipoApuracao() { return TipoApuracao(); }
    /// Whether the company's latest option, of whatever date, assesses it.
    bool ApuraContPatronalUltima() const;

    /// The products and services of the month of DataFinal, in the company's mask.
    TnContPatronalNCM &ControleNCM();

    /// Hides the variables of a TnDMRegraBaseCalculo's fiscal formulas that say nothing of revenue.
    template <class TnRegra> static void OcultarFormulaFIS(TnRegra *regra)
    {
        if (!regra || !regra->cdsVarFis.Active())
            return;
        for (int i = 0; i < regra->cdsVarFis.FieldCount(); ++i)
            if (TField &variavel = regra->cdsVarFis.Fields(i); !EhVariavelVisivel(variavel.FieldName))
                regra->DeixarFieldOculto(variavel);
    }

private:
    bool Posicionar() override;
    static bool EhVariavelVisivel(const QString &nome);

    N_GETTER(int64_t, tipoApuracao); ///< 1 cash, 2 accrual
    TDateTime dataFinal;
    TnContPatronalNCM controleNCM;
    nUtilCache_U::TnDadosChave<int64_t> mascara{"select MASCCLASSIFFISCALPROD from CFGEMPRESAGEM where CODIGOEMPRESA = :EMPRESA"};
    TnAoGravarTabela aoGravarCfg{{"CFGEMPRESAGEM", "CFGNCM", "CFGOPERACAOCONTRIBUICAOPREV"}, [this] { LimparChave(); }};
};

TnUtilContPatronal &UtilControlePatronal();
void UtilControlePatronalDestroy();

}
