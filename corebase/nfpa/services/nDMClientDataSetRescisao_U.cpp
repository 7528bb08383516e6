/*
 * Adapts the query of contract registries to a dismissal filter, and separately fills a contract's
 * document checklist. PrepararSQL rewrites the text that its base has prepared; IncluirDocumentos
 * is static and works straight on the database in its own transaction.
 */
#include "nDMClientDataSetRescisao_U.h"
#include "nLeitorSQL.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QRegularExpression>

namespace nDMClientDataSetRescisao_U {

void TnDMClientDataSetRescisao::PrepararSQL()
{
    TnDMClientDataSet::PrepararSQL();
    // Matches with or without a table alias, in any case and spacing, such as "F.DATADEM >=
    // :DATADEM_MAIORIGUAL".
    static const QRegularExpression demitidos(R"(\b(\w+\.)?DATADEM\s*>=\s*:DATADEM_MAIORIGUAL\b)",
                                              QRegularExpression::CaseInsensitiveOption);
    QString &sql = nClientDataSet.CommandText;
    // The parameter keeps its name, so its value still binds. The new text contains the pattern
    // again: a second pass over it would nest the condition.
    if (sql.contains(demitidos))
        sql.replace(demitidos,
                    QString("EXISTS (SELECT 1 FROM FUNCCONTRATO FDEM WHERE FDEM.CODIGOEMPRESA = %1 AND FDEM.CODIGOFUNCCONTR = %2 "
                            "AND (FDEM.DATADEM >= :DATADEM_MAIORIGUAL OR FDEM.DATADEM IS NULL)) ")
                        .arg(PegarSqlCampoNomeCompl("CodigoEmpresa", sql), PegarSqlCampoNomeCompl("CodigoFuncContr", sql)));
}

void TnDMClientDataSetRescisao::IncluirDocumentos(int64_t empresa, int64_t contrato, TDateTime dataInicial)
{
    const VariantList chave{empresa, contrato, dataInicial};
    try {
        TnTransacao transacao;
        // An existing checklist is reused, so the call can be repeated for the same date.
        if (!PegarTemRegistro("FUNCDOCUMENTO", "CODIGOEMPRESA = ? and CODIGOFUNCCONTR = ? and DATAINICIAL = ?", chave))
            InsertRegistro("FUNCDOCUMENTO", "CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL", chave);
        // Runs after the insert above because it reads the checklist back. The "not exists"
        // doesn't compare dates: a document listed on any checklist of the contract is left out. A
        // document without a start date applies at any time.
        ExecutarSQLDireto(
            "insert into FUNCDOCITEM (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, CODIGODOC) "
            "select C.CODIGOEMPRESA, C.CODIGOFUNCCONTR, C.DATAINICIAL, D.CODIGODOC from FUNCDOCUMENTO C "
            "join FUNCIONARIO F on F.CODIGOEMPRESA = C.CODIGOEMPRESA and F.CODIGOFUNCCONTR = C.CODIGOFUNCCONTR "
            "join DOCUMENTO D on D.ADMISSAO = '1' and (D.DATAINICIAL <= C.DATAINICIAL or D.DATAINICIAL is null) "
            "where C.CODIGOEMPRESA = ? and C.CODIGOFUNCCONTR = ? and C.DATAINICIAL = ? and not exists (select 1 from FUNCDOCITEM I "
            "where I.CODIGOEMPRESA = C.CODIGOEMPRESA and I.CODIGOFUNCCONTR = C.CODIGOFUNCCONTR and I.CODIGODOC = D.CODIGODOC)",
            chave);
        // Checklist and items are committed together.
        transacao.Commit();
    } catch (const Exception &) {
        throw Exception("Ocorreu erro ao gravar os documentos.");
    }
}

}
