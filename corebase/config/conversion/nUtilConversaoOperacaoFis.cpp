/*
 * Writes the standard fiscal operations and their dependent rows during a conversion. The Get
 * functions give texts with %s placeholders; the others turn their arguments into SQL literals,
 * fill the text and run it on the conversion's connection. Inserts and updates pass over a row
 * whose primary key exists, while deletions let every database error through.
 */
#include "nUtilConversaoOperacaoFis.h"
#include "nDMConvBase.h"
#include "nSQLTexto.h"
#include "nUtil.h"

namespace nUtilConversaoOperacaoFis {

namespace {

// Only a duplicate primary key is let pass. Other errors, such as an order for an operation that
// doesn't exist, still raise.
const TnDBErros JaExiste{EDatabaseError::ChavePrimaria};

// For statements whose placeholders are all values. A table name or condition would become a
// quoted text here, so the updates that take such pieces call Format themselves. The list is a
// copy, as its values are replaced by their literals.
QString ComValores(const QString &modelo, VariantList valores)
{
    for (Variant &valor : valores)
        valor = ValorParaSQL(valor, valor.Kind() == Variant::Data ? ftDate : ftUnknown);
    // Format goes over the template, not over the inserted values, so a description such as
    // "100%s" arrives unchanged.
    return Format(modelo, valores);
}

}

QString GetSQLInsertOperacaoFis()
{
    return "insert into OPERACAOFIS ( CODIGOOPERACAOFIS , DESCROPERACAOFIS , CODIGOGRUOPERACAOFIS , LANCACFOP , LANCAOPECOMPL , LANCAOUTRAOPE , "
           "CLASSIFOPERACAOFIS ) values (%s, %s, %s, %s, %s, %s, %s)";
}

QString GetSQLInsertOperacaoFisAjuste()
{
    return "insert into OPERACAOFISAJUSTE ( CODIGOOPERACAOFIS , SEQ , TIPOAJUSTE , DATAINICIAL , DATAFINAL , CODIGOAJUSTE , SIGLAESTADO ) "
           "values (%s, %s, %s, %s, %s, %s, %s)";
}

// The period and the version come before the code here, unlike in the parameters of
// CriarOperacaoFisOrdem.
QString GetSQLInsertOperacaoFisOrdem()
{
    return "INSERT INTO OPERACAOFISORDEM ( COMPETENCIA , VERSAOVALIDADOR , CODIGOOPERACAOFIS , ORDEM )VALUES (%s, %s, %s, %s)";
}

QString GetSQLInsertECFOperacaoFis()
{
    return "INSERT INTO ECFOPERACAOFIS(COMPETENCIA, VERSAOVALIDADOR, CODIGOOPERACAOFIS, CODIGOLANCAMENTO, TIPOOPERACAO, FORMULA, TIPOLANCAMENTO) "
           "VALUES (%s, %s, %s, %s, %s, %s, %s)";
}

QString GetSQLUpdateOperacaoFis() { return "update %s set %s where CODIGOOPERACAOFIS = %s"; }
// The last %s takes a whole further condition with its own "and", or nothing.
QString GetSQLUpdateOperacaoFisAjuste() { return "update %s set %s where CODIGOOPERACAOFIS = %s %s"; }

// The number is added to the stored order: 3 with -1 becomes 2.
QString GetSQLUpdateOperacaoFisOrdem()
{
    return "update OPERACAOFISORDEM set ORDEM = ORDEM + %s where COMPETENCIA = %s and VERSAOVALIDADOR = %s AND CODIGOOPERACAOFIS = %s";
}

QString GetSqlDeleteOperacaoFisAjuste()
{
    return " delete from OPERACAOFISAJUSTE where CODIGOOPERACAOFIS = %s  AND SEQ = %s and TIPOAJUSTE = %s ";
}
QString GetSqlDeleteOperacaoFis() { return " delete from OPERACAOFIS where CODIGOOPERACAOFIS = %s "; }

// If the code exists already, the stored row stays as it is; the new description and flags aren't
// written to it.
void CriarOperacaoFis(TnDMConvBase &dm, int64_t codigo, const QString &descricao, int64_t grupo, const QString &lancaCFOP,
                      const QString &lancaOpeCompl, const QString &lancaOutraOpe, const QString &classificacao)
{
    dm.ExecutarSQL(
        ComValores(GetSQLInsertOperacaoFis(), {codigo, descricao, grupo, lancaCFOP, lancaOpeCompl, lancaOutraOpe, classificacao}),
        JaExiste);
}

void CriarOperacaoFisAjuste(TnDMConvBase &dm, int64_t codigo, int64_t seq, int64_t tipoAjuste, TDateTime dataInicial, TDateTime dataFinal,
                            const QString &codigoAjuste, const QString &siglaEstado)
{
    dm.ExecutarSQL(
        ComValores(GetSQLInsertOperacaoFisAjuste(), {codigo, seq, tipoAjuste, dataInicial, dataFinal, codigoAjuste, siglaEstado}),
        JaExiste);
}

void CriarOperacaoFisOrdem(TnDMConvBase &dm, int64_t codigo, TDateTime competencia, const QString &versaoValidador, int64_t ordem)
{
    dm.ExecutarSQL(ComValores(GetSQLInsertOperacaoFisOrdem(), {competencia, versaoValidador, codigo, ordem}), JaExiste);
}

void CriarECFOperacaoFis(TnDMConvBase &dm, TDateTime competencia, const QString &versaoValidador, int64_t codigo,
                         const QString &codigoLancamento, const QString &tipoOperacao, const QString &formula,
                         const QString &tipoLancamento)
{
    dm.ExecutarSQL(ComValores(GetSQLInsertECFOperacaoFis(),
                              {competencia, versaoValidador, codigo, codigoLancamento, tipoOperacao, formula, tipoLancamento}),
                   JaExiste);
}

// Table and assignments go into the text as they stand, so texts inside them must already be
// quoted. Only the code becomes a literal here.
void AtualizarOperacaoFis(TnDMConvBase &dm, int64_t codigo, const QString &tabela, const QString &atribuicoes)
{
    dm.ExecutarSQL(Format(GetSQLUpdateOperacaoFis(), {tabela, atribuicoes, ValorParaSQL(codigo)}), JaExiste);
}

// Without a condition the update reaches all adjustments of the operation.
void AtualizarOperacaoFisAjuste(TnDMConvBase &dm, int64_t codigo, const QString &tabela, const QString &atribuicoes,
                                const QString &condicao)
{
    dm.ExecutarSQL(Format(GetSQLUpdateOperacaoFisAjuste(), {tabela, atribuicoes, ValorParaSQL(codigo), condicao}), JaExiste);
}

void AtualizarOrdemOperacaoFis(TnDMConvBase &dm, int64_t incremento, TDateTime competencia, const QString &versaoValidador, int64_t codigo)
{
    dm.ExecutarSQL(ComValores(GetSQLUpdateOperacaoFisOrdem(), {incremento, competencia, versaoValidador, codigo}), JaExiste);
}

// Sequence and kind are both needed to pick one adjustment. A row that isn't there is no error, as
// the delete then just affects nothing.
void ExcluirOperacaoFisAjuste(TnDMConvBase &dm, int64_t codigo, int64_t seq, int64_t tipoAjuste)
{
    dm.ExecutarSQL(ComValores(GetSqlDeleteOperacaoFisAjuste(), {codigo, seq, tipoAjuste}));
}

void ExcluirOperacaoFis(TnDMConvBase &dm, int64_t codigo) { dm.ExecutarSQL(ComValores(GetSqlDeleteOperacaoFis(), {codigo})); }

}
