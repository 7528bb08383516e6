/*
 * Decides whether duplicates and their payments may be deleted, and reads or removes what hangs on
 * a fiscal entry. The origin key ties a duplicate to its accounting postings: the longer form of
 * the check builds that key, the shorter one looks it up in LCTOCTB, applies the user's limit and
 * then asks. The other functions go straight to the tables of the entry's side, whose names DoLado
 * completes.
 */
#include "nFisSfuncoesDuplicatas_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nDMControleUsuario_U.h"
#include "nDialogos.h"
#include "nFisSfuncoesChaves_U.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"

namespace nFisSfuncoes_U {
namespace {

/// Tables and columns of both sides differ in "ENT" and "SAI", for which "%1" stands.
QString DoLado(const char *sql, bool entrada) { return QString(sql).arg(entrada ? "ENT" : "SAI"); }
constexpr const char *DoLancamento = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%1 = :CHAVE";

}

QString InicioChaveOrigemDup(const QString &origem, int64_t chaveDuplicata, int64_t estab, int64_t pessoa)
{
    // The key is built for instalment "01" and payment 1, which are its last three characters.
    // Cutting them off leaves the part that all instalments share.
    return TnFisFuncoes::PegarChaveOrigemDup(origem, chaveDuplicata, "01", 1, estab, pessoa).chopped(3);
}

bool ValidarExclusaoDuplicParcPgto(int64_t empresa, int64_t estab, TDateTime data, const QString &chaveOrigem, bool like)
{
    const QString daChave =
        "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM " + (like ? "like " + ValorParaSQL(chaveOrigem + "%") : "= " + ValorParaSQL(chaveOrigem));
    if (!PegarTemRegistro("LCTOCTB", daChave, {empresa}))
        return true;
    // The user's limit is tested for the given day first, and for the days of the postings
    // themselves only when that finds nothing.
    const auto &usuario = nDMControleUsuario_U::ControleUsuario();
    QString limite = usuario.VerificarLimiteUsuarioCtb(empresa, estab, data, data);
    if (limite.isEmpty()) // payments are posted on their own days
        limite = LimiteDosContabilizados(empresa, daChave, {empresa});
    if (!limite.isEmpty())
        throw Exception("Não é possível efetuar a exclusão pois este usuário é limitado no módulo Contabilidade.\r\n" + limite);
    // The answer is the index of the button, so only "Sim", at 0, lets the deletion go on.
    return nMessageDlg("Existem valores contabilizados desta duplicata/parcela. Deseja apagar os lançamentos da contabilidade?",
                       mtConfirmation, {"Sim", "Cancelar"}, 1)
        == 0;
}

bool ValidarExclusaoDuplicParcPgto(int64_t empresa, int64_t estab, TDateTime data, const QString &origem, int64_t chaveDuplicata,
                                   const QString &parcela, int64_t seq, int64_t pessoa, bool like)
{
    QString chave = InicioChaveOrigemDup(origem, chaveDuplicata, estab, pessoa);
    // Instalment "00" adds nothing and seq 0 adds no payment number, so with "like" the shorter
    // key covers everything below it.
    if (parcela != "00")
        chave += FormatarParcela(parcela) + (seq == 0 ? QString() : QString::number(seq));
    return ValidarExclusaoDuplicParcPgto(empresa, estab, data, chave, like);
}

int64_t ExcluirDuplicatasLcto(int64_t empresa, int64_t chaveLctoFis, bool entrada)
{
    return LimpaRegistro(DoLado("DUPLICATA%1", entrada), DoLado(DoLancamento, entrada), {empresa, chaveLctoFis});
}

bool VerificarPgtosDuplicLcto(int64_t empresa, int64_t chaveLctoFis, bool entrada)
{
    // DoLado fills "%1" and leaves "%2" for the second arg: purchases are joined by person as
    // well, sales by establishment.
    const QString pagamentos =
        DoLado("DUPLICATA%1PGTO DP join DUPLICATA%1 D on DP.CODIGOEMPRESA = D.CODIGOEMPRESA and DP.CHAVEDUPLICATA%1 = D.CHAVEDUPLICATA%1 "
               "and DP.%2 = D.%2",
               entrada)
            .arg(entrada ? "CODIGOPESSOA" : "CODIGOESTAB");
    // Without coalesce a payment that has no discount would add null and drop out of the sum.
    return PegarValorCampo(pagamentos, "sum(coalesce(DP.VALORPAGO, 0) + coalesce(DP.VALORDESCONTO, 0))",
                           DoLado("D.CODIGOEMPRESA = :EMPRESA and D.CHAVELCTOFIS%1 = :CHAVE", entrada), {empresa, chaveLctoFis})
               .AsFloat()
        > 0;
}

double GetValorRetidoDeducaoDuplicata(int64_t empresa, int64_t chaveLctoFis, bool entrada, bool semIRRF)
{
    // Starting with "sum(0" lets every tax in the loop be appended with a plus sign.
    QString soma = semIRRF ? "sum(0" : "sum(coalesce(VALORIRRF, 0)";
    for (const char *imposto : {"INSS", "ISSQN", "PIS", "COFINS", "IRPJ", "CSLL"})
        soma += QString(" + coalesce(VALOR%1, 0)").arg(imposto);
    soma += ")";

    // The coalesce calls make the sum null only when there is no row at all, so a purchase with
    // rows that add up to zero does not go on to the search by invoice.
    const Variant valor = PegarValorCampo(DoLado("LCTOFIS%1RETIDO", entrada), soma, DoLado(DoLancamento, entrada), {empresa, chaveLctoFis});
    if (!entrada || !valor.IsNull())
        return valor.AsFloat();
    // The columns stand in the order of the parameters of the last query, which takes them as a
    // list.
    const Variant nota = PegarValorCampo("LCTOFISENT", "CODIGOEMPRESA, NUMERONF, ESPECIENF, DATALCTOFIS, CODIGOPESSOA",
                                         DoLado(DoLancamento, true), {empresa, chaveLctoFis});
    if (nota.IsNull())
        return 0;
    return PegarValorCampo("LCTOFISENTRETIDO", soma,
                           "CODIGOEMPRESA = :EMPRESA and NUMERONF = :NUMERO and ESPECIENF = :ESPECIE and DATALCTOFIS = :DATA and "
                           "CODIGOPESSOA = :PESSOA",
                           nota.AsList())
        .AsFloat();
}

}
