#pragma once
#include "nDateTime.h"

namespace nUtilQuarvelSQL_U {

/// The statements of the tax analysis. It only gives their texts: callers fill the placeholders with Format, bind and run them.
class TnUtilQuarvelSQL {
public:
    // What the callers work on. Only the three inclusion lists are read here, by the reads of the tax grid.
    static int64_t FCodigoEmpresa, FCodigoEstab;
    static TDateTime FDataInicial, FDataFinal;
    static QString FSiglaEstado, FCodigoProduto, FCodigoCFOP, FContribuinte;

    // ---- audits of items. %0:s is the letter for the column ORIGEM, %1:s is "ENT" or "SAI". The parameters are company,
    // establishment, first and last date.

    /// Every item, with the ICMS that its base and rate give.
    static QString GetSqlAuditoriaAliqICMS();
    // Those that weren't audited for the tax yet.
    static QString GetSqlAuditoriaICMS();
    static QString GetSqlAuditoriaIPI();
    /// %2:s is the column of the debit's or credit's kind.
    static QString GetSqlAuditoriaPisCofins();
    // Items under tax substitution, audited or not; none bought for use or as an asset.
    static QString GetSqlAuditoriaSubTribMVA();
    /// Those with a listed price; a fifth parameter is the date at which the rules count.
    static QString GetSqlAuditoriaSubTribPrecoPauta();

    // ---- audits of the products that moved in a period, with the same parameters

    /// Those whose NCM or CEST isn't that of the tax grid. %0:s is "ENT" or "SAI".
    static QString GetSqlAuditoriaProduto();
    /// Those that the grid doesn't have for the person's state, with their amounts; entries, then exits.
    static QString GetSqlAuditoriaProdutoNaoAuditado();
    static QString GetSqlAuditoriaProdutoNaoEnviado() { return GetSqlAuditoriaProdutoNaoAuditado(); }

    // ---- the tax grid; the parameters are company and establishment
    static QString GetSqlGradeTributariaProdutoPisCofins();
    static QString GetSqlGradeTributariaProdutoICMS();
    static QString GetSqlGradeTributariaProdutoIPI();
    static QString GetSqlGradeTributariaSubTribMVA();
    static QString MontarFiltroGradeTributaria();

    // ---- corrections. Each %s takes the name of a table or column, or a literal of ValorParaSQL.
    static QString GetSqlUpdateAuditoriaAliqICMS();
    static QString GetSqlUpdateAuditoriaICMS();
    static QString GetSqlUpdateAuditoriaIPI();
    static QString GetSqlUpdateAuditoriaST();
    static QString GetSqlUpdateAuditoriaPisCofins();
    static QString GetSqlUpdateAuditoriaPisCofinsTipoDebitoCredito();
    static QString GetSqlUpdateAuditoriaProdutoCEST();
    static QString GetSqlUpdateAuditoriaProdutoNCM();
    static QString GetSqlInsertLctoFisEntSubTributariaPrecoPauta();
    static QString GetSqlInsertLctoFisSaiSubTributariaPrecoPauta();
    static QString GetSqlUpdateLctoFisEntSubTributariaPrecoPauta();
    static QString GetSqlUpdateLctoFisSaiSubTributariaPrecoPauta();

    /// Empty for an establishment that doesn't exist.
    static QString GetSiglaEstadoEstab(int64_t empresa, int64_t estab);
};

}
