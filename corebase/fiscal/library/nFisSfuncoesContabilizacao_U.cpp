/*
 * Decides whether fiscal records may be posted to the accounts and removes or looks up what was
 * posted for them. The checks pass from the establishment's settings to the fiscal year, the
 * user's limits and the blocked periods, and a refusal is mostly an exception whose text is meant
 * for the person. Deletions find their entries by the origin key, exactly or by its beginning, and
 * either run at once or wait in a command block. One flag chooses between definitive and
 * provisional entries throughout.
 */
#include "nFisSfuncoesContabilizacao_U.h"
#include "nBlockCommand.h"
#include "nCtbSConsts.h"
#include "nDMDigitacaoCtb.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisDMControleContabil_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFisSfuncoesBloqueios_U.h"
#include "nFisSfuncoesDuplicatas_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nDMControleUsuario_U::ControleUsuario;
using nFisDMControleEstab_U::ControleEstab;

namespace nFisSfuncoes_U {
namespace {

QString Tabela(bool definitivo) { return definitivo ? "LCTOCTB" : "LCTOTMPCTB"; }

// Builds one delete statement for each duplicate and leaves to "acao" whether it runs or is
// queued. Without a dataset nothing happens.
void ParaCadaExclusao(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, bool definitivo, bool entrada,
                      const std::function<void(const QString &sql)> &acao)
{
    if (!duplicatas)
        return;
    try {
        // A reference to the field, not its value: it is read inside the loop, where it follows
        // the current row.
        const TField &chave = (*duplicatas)[entrada ? "CHAVEDUPLICATAENT" : "CHAVEDUPLICATASAI"];
        // A sale's duplicate has its customer too, but its key goes by the establishment.
        const TField *pessoa = entrada ? duplicatas->FindField("CODIGOPESSOA") : nullptr;
        duplicatas->ForEach([&] {
            // Purchases use the letter "E" and sales "F". Where there is no person field, -1
            // stands in its place.
            const QString inicio = InicioChaveOrigemDup(entrada ? "E" : "F", chave.AsInteger(), estab, pessoa ? pessoa->AsInteger() : -1);
            // The key is only a beginning; the wildcard after it takes in all the instalments.
            acao(GetSqlExcluirLctosContabilizados(empresa, inicio + "%", definitivo, true));
        });
    } catch (Exception &erro) {
        // The exception is caught by reference and thrown on with a bare "throw", so it keeps its
        // type and carries the longer message.
        erro.SetMessage("Problema ao excluir os lançamentos da tabela " + Tabela(definitivo) + ".\r\n" + erro.Message());
        throw;
    }
}

}

bool ChecarContabilidade(int64_t empresa, int64_t estab) { return ControleEstab().AsBoolean(empresa, estab, "UsaContabilidade"); }

// The first check that fails raises, so the person sees one reason at a time.
void ValidaContabilizacaoUsuarioPeriodoBloqueado(int64_t empresa, int64_t estab, TDateTime data)
{
    if (!ChecarContabilidade(empresa, estab))
        throw EnLinkDM("Contabilização Cancelada! A empresa não utiliza a integração contábil. Para armazenar os lançamentos, utilize a "
                       "contabilização Off-line.",
                       "TnFisDMCfgEstabFis");
    // From here on the day serves as both the first and the last of the period to check.
    data = data.Data();
    if (!ControleEstab().NoExercicio(empresa, estab, data, data))
        throw Exception(QString("Contabilização Cancelada! Data do lançamento está fora do exercício social da empresa.")
                        + nCtbSConsts::nCtbSAbrirExercicio);
    if (const QString limite = ControleUsuario().VerificarLimiteUsuarioCtb(empresa, estab, data, data); !limite.isEmpty())
        throw Exception("Contabilização Cancelada! Data do lançamento está fora do período válido para lançamentos contábeis.\r\n"
                        + limite);
    if (QString bloqueio; EhPeriodoBloqueado(empresa, estab, RotinaContabilizacao, data, data, bloqueio))
        throw Exception(bloqueio);
}

QString LimiteDosContabilizados(int64_t empresa, const QString &condicao, const VariantList &valores)
{
    // The caller's condition stays inside the subselect because it names its columns without a
    // table; beside the join, CODIGOEMPRESA would be ambiguous. The join looks for an entry whose
    // day falls in a blocked period.
    const Variant bloqueado =
        PegarValorCampo("(select CODIGOEMPRESA, CODIGOESTAB, DATALCTOCTB from LCTOCTB where " + condicao
                            + ") L join PERIODOBLOQAPURACAO P "
                              "on P.CODIGOEMPRESA = L.CODIGOEMPRESA and P.CODIGOESTAB = L.CODIGOESTAB "
                              "and L.DATALCTOCTB between P.DATAINICIAL and P.DATAFINAL",
                        "L.CODIGOESTAB, L.DATALCTOCTB", QString("P.TIPOROTINA = %1").arg(RotinaContabilizacao), valores);
    // Without such an entry there is no date, and the check is skipped. Otherwise
    // EhPeriodoBloqueado has the final word and supplies the text.
    if (const TDateTime data = bloqueado[1].AsDateTime(); data)
        if (QString bloqueio; EhPeriodoBloqueado(empresa, bloqueado[0].AsInteger(), RotinaContabilizacao, data, data, bloqueio))
            throw Exception(bloqueio);
    return ControleUsuario().VerificarLimiteLctosCtb(empresa, condicao, valores);
}

bool ConfirmaRefazer()
{
    // The answer is the position of the button, so 0 is "Sim". Without interaction the dialog is
    // never reached.
    return !nDMConexao.Interativo
        || nMessageDlg("Este lançamento já foi contabilizado. Deseja refazer a contabilização?", mtConfirmation, {"Sim", "Não"}) == 0;
}

// True without a question means that there is nothing to replace, or that the establishment has no
// accounting.
bool RefazerContabilizacao(int64_t empresa, int64_t estab, TDateTime data, const QString &chaveOrigem)
{
    if (!ChecarContabilidade(empresa, estab))
        return true;
    const auto contabilizado = [&](bool definitivo) {
        return PegarTemRegistro(Tabela(definitivo), "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE", {empresa, chaveOrigem});
    };
    // Definitive entries come first, as they alone depend on the user's rights in the accounts.
    if (contabilizado(true)) {
        QString limite = ControleUsuario().VerificarLimiteUsuarioCtb(empresa, estab, data, data);
        // The entries may lie on other days than "data", so their own dates are checked as well.
        // This call can also raise with its own text.
        if (limite.isEmpty())
            limite = LimiteDosContabilizados(empresa, "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE", {empresa, chaveOrigem});
        if (!limite.isEmpty())
            throw Exception("Não será possível refazer a contabilização pois este usuário é limitado no módulo da contabilidade.\r\n"
                            + limite);
    } else if (ControleEstab().AsInteger(empresa, estab, "Contabiliza") != 1 || !contabilizado(false)) {
        // Provisional entries count only while the option "Contabiliza" is 1. With any other
        // value, a record found just in LCTOTMPCTB is posted again without a question.
        return true;
    }
    return ConfirmaRefazer();
}

QString GetSqlExcluirLctosContabilizados(int64_t empresa, const QString &chaveOrigem, bool definitivo, bool like)
{
    // The values are written into the text, so the statement is complete by itself and can wait in
    // a block.
    return Format("delete from %s where CODIGOEMPRESA = %s and CHAVEORIGEM %s %s",
                  {Tabela(definitivo), ValorParaSQL(empresa), like ? "like" : "=", ValorParaSQL(chaveOrigem)});
}

std::pair<QString, QString> CondicaoDaOrigem(const QString &chaveOrigem, bool like)
{
    // With "like", "E12%" loses its last sign and becomes "starting with" E12, which would take
    // the sign literally. "E%1%" still has a wildcard inside and stays a "like" with the whole
    // pattern. Without "like" nothing is cut, and the key is compared by "=".
    const bool comeca = like && chaveOrigem.endsWith(u'%');
    const QString texto = chaveOrigem.chopped(comeca);
    if (like && (texto.contains(u'%') || texto.contains(u'_')))
        return {"CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM like :CHAVE", chaveOrigem};
    return {QString("CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM %1 :CHAVE").arg(comeca ? "starting with" : "="), texto};
}

bool ExcluirLctosContabilizados(int64_t empresa, const QString &chaveOrigem, bool definitivo, bool like)
{
    try {
        const auto [condicao, chave] = CondicaoDaOrigem(chaveOrigem, like);
        return LimpaRegistro(Tabela(definitivo), condicao, {empresa, chave}) != 0;
    } catch (Exception &erro) {
        erro.SetMessage("Problema ao excluir os lançamentos contabilizados.\r\n" + erro.Message());
        throw;
    }
}

bool ExcluirLctosContabilizadosDup(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, bool definitivo, bool entrada)
{
    int64_t excluidos = 0;
    // Runs each statement at once and adds up the rows it removed.
    ParaCadaExclusao(duplicatas, empresa, estab, definitivo, entrada, [&](const QString &sql) { excluidos += ExecutarSQLDireto(sql); });
    return excluidos > 0;
}

bool ExcluirLctosContabilizadosDup(TnClientDataSet *duplicatas, int64_t empresa, int64_t estab, bool definitivo, bool entrada,
                                   TBlockCommand &bloco)
{
    ParaCadaExclusao(duplicatas, empresa, estab, definitivo, entrada, [&](const QString &sql) { bloco.Add(sql); });
    return false;
}

void LimparLctoTemporario() { nDMDigitacaoCtb::EsvaziarModulos({"TnFisDMLctoFisCtb", "TnFisDMLctoFisGer"}); }

QString GerarFiltroLctoCtbImposto(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal)
{
    QStringList meses;
    // The first month is added whatever the last date is, so the parentheses below are never
    // empty. From 15/01/2024 to 10/03/2024 the days are 15/01 and 15/02; 15/03 is past the end, so
    // March stays out.
    for (TDateTime dia = dataInicial.Data(); meses.isEmpty() || dia <= dataFinal; dia = IncMonth(dia))
        meses << "ChaveOrigem like(" + ValorParaSQL("%" + FormatDateTime("mmyyyy", dia) + "IMP") + ")";
    // The months need their parentheses: without them, each "or" would let in entries of other
    // companies.
    return Format("CodigoEmpresa = %d and CodigoEstab = %d and (%s)", {empresa, estab, meses.join(" or ")});
}

void VerificarTabelaCtbVariavel(int64_t empresa, int64_t tabela, const QString &variavel)
{
    // Only a warning: the function returns normally, and the caller goes on either way.
    if (!nFisDMControleContabil_U::ControleContabil().ChecarTabelaCtbVariavel(empresa, tabela, variavel))
        nMessageDlg(
            Format("A contabilização deste valor é realizada através da variável \"%s\", que não foi encontrada na tabela contábil %d.",
                   {variavel, tabela}),
            mtWarning);
}

int64_t TnFisValidacaoContabil::FormaContabilizacao() const { return ControleEstab().AsInteger(FCodEmpresa, FCodEstab, "Contabiliza"); }

// Looks only at definitive entries, with both end days included. The prefix goes into a "like", so
// a "%" or "_" in it would work as a wildcard.
bool TnFisValidacaoContabil::TemLctoFisContabilizado(const QString &prefixo) const
{
    QString condicao = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATALCTOCTB between :INICIO and :FIM";
    if (!prefixo.isEmpty())
        condicao += " and CHAVEORIGEM like (" + ValorParaSQL(prefixo + "%") + ")";
    return PegarTemRegistro("LCTOCTB", condicao, {FCodEmpresa, FCodEstab, FDataIni.Data(), FDataFim.Data()});
}

QString TnFisValidacaoContabil::GetMsgPeriodoContabilizado()
{
    return "Já foi realizada a contabilização deste período e sua contabilização é Off-line Sem Vinculo no Contábil. Por favor, informar ao "
           "responsável, para efetuar a limpeza dos lançamentos contábeis e dos lançamentos contábeis informados, após contabilizar "
           "novamente.";
}

}
