/*
 * Holds the helpers that debits and settlements share around their accounting. Most turn on the
 * origin key, a prefix with padded numbers, by which an entry in LCTOCTB is tied to its debit or
 * settlement: the key is built first, then used to look for entries, to check the user's limits,
 * and to delete or unlink them. The checks raise or ask before anything is changed. The others
 * publish the options of the active company or establishment, build filters for code lists, and
 * test dates against the chosen period.
 */
#include "nCtrSFuncoes_U.h"
#include "nCtbSConsts.h"
#include "nCtrDMControleEstab_U.h"
#include "nCtrSConsts.h"
#include "nDMDigitacaoCtb.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisSfuncoesCampos_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nPassarAoMes.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QRegularExpression>

using namespace nCtrSConsts;
using nCtrDMControleEstab_U::ControleEstab;
using nDMControleUsuario_U::ControleUsuario;

namespace nCtrSFuncoes_U {
namespace {

constexpr char DaEmpresa[] = "CODIGOEMPRESA = :EMPRESA", DoEstab[] = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";
/// An entry may have gone to another establishment than that of its record.
constexpr char LctosDoEstab[] = "CODIGOEMPRESA = :EMPRESA and coalesce(CODIGOESTABORI, CODIGOESTAB) = :ESTAB";

// The key is the last placeholder, so each list of values ends with it, after those of the owner
// condition.
QString DaOrigem(const char *dono, bool like = false) { return QString("%1 and CHAVEORIGEM %2 :CHAVE").arg(dono, like ? "like" : "="); }

// Answers whether the command touched a row. A database error keeps its type and gets the problem
// as its first line; other exceptions pass unchanged.
bool Alterar(const char *problema, const std::function<int64_t()> &comando)
{
    try {
        return comando() > 0;
    } catch (EDatabaseError &erro) {
        erro.SetMessage(QString("%1\r\n%2").arg(problema, erro.Message()));
        throw;
    }
}

// Prefers, for example, "gCodigoEmpresaAtiva" to "gCodigoEmpresa". A code of 0 counts as no choice
// and raises with the given text.
int64_t Ativa(const QString &nome, const char *falta)
{
    // The choice of the whole program stands for it where nobody has published another one.
    const int64_t codigo = VarToIntDef(Selecao().Param(Selecao().Tem(nome + "Ativa") ? nome + "Ativa" : nome));
    if (codigo == 0)
        throw Exception(falta);
    return codigo;
}

void Publicar(const QString &tabela, const QString &condicao, const VariantList &chave)
{
    const auto opcoes = ExecutarSQL(QString("select * from %1 where %2").arg(tabela, condicao), chave);
    // The loop goes over the columns, not the rows, since the condition names one company or
    // establishment. The key columns are left out, so publishing options doesn't write to the
    // context values of the selection itself.
    for (int i = 0; i < opcoes->FieldCount(); ++i)
        if (const TField &opcao = opcoes->Fields(i); !InStrArray(opcao.FieldName, {"CODIGOEMPRESA", "CODIGOESTAB"})) {
            SetExternalVar("g" + opcao.FieldName, opcao.AsString());
            SetExternalVar("p" + opcao.FieldName + "_Pad", opcao.AsString());
        }
}

}

// ---- origin keys

QString PegarChaveOrigem(const QString &origem)
{
    // The test for null comes first because the other branches follow the pointer. Origin "A"
    // gives "DF", origin "F" gives "CF".
    const TnTipoDebito *tipo = TipoDaOrigem(origem);
    return !tipo ? "" : EhOrigemDebito(origem) ? tipo->PrefixoDebito : tipo->PrefixoCredito;
}

// The fixed widths keep debit 12 from being the beginning of debit 123 and let a pattern stop
// after the debit's ten digits. A debit's key leaves the sequence out, whatever is passed. An
// unknown origin yields digits without a prefix.
QString PegarChaveOrigem(const QString &origem, int64_t chaveDebito, int64_t seq)
{
    return PegarChaveOrigem(origem) + PreencherEsquerda(QString::number(chaveDebito), 10)
        + (EhOrigemDebito(origem) ? QString() : PreencherEsquerda(QString::number(seq), 5));
}

// The first match wins, so the order matters: with "DF" ahead of "DFC", the key "DFC0000000123"
// would come back as the federal "A" instead of "FD". Mind that "FC" and "FD" mean one thing as a
// prefix and another as an origin: as prefixes they belong to the payroll, as origins to FGTS.
// Text that fits no prefix gives an empty origin.
QString PegarOrigemLctoCtr(const QString &chaveOrigem)
{
    // The prefixes of FGTS begin as the federal ones do. The last three are those of older keys.
    constexpr std::pair<const char *, const char *> Origens[] = {
        {"CFC", "FC"}, {"DFC", "FD"}, {"DG", "X"}, {"CF", "F"}, {"CE", "E"}, {"CM", "M"},  {"CS", "S"}, {"CG", "G"}, {"FC", "Z"},
        {"DF", "A"},   {"DE", "B"},   {"DM", "C"}, {"DS", "D"}, {"FD", "Y"}, {"CT", "FC"}, {"GS", "X"}, {"DT", "FD"}};
    for (const auto &[prefixo, origem] : Origens)
        if (chaveOrigem.startsWith(prefixo))
            return origem;
    return {};
}

QString PegarDescricaoChaveOrigem(const QString &origem)
{
    static const QHash<QString, QString> atuais = {
        {"FI-SF2007", "FI-Simples Nacional"}, {"FI-LRPIS2006", "FI-LRPIS"},   {"FI-LRCOFINS2006", "FI-LRCOFINS"},
        {"FI-LAIRPJ2007", "FI-LAIRPJ"},       {"FI-LACSLL2007", "FI-LACSLL"}, {"FI-PIS2006", "FI-PIS"},
        {"FI-COFINS2006", "FI-COFINS"},       {"FI-IRPJ2006", "FI-IRPJ"},     {"FI-CSLL2006", "FI-CSLL"}};
    // A description without a newer name is returned as it came.
    return atuais.value(origem, origem);
}

// ---- options

bool ChecarContabilidade(int64_t empresa, int64_t estab) { return ControleEstab().AsBoolean(empresa, estab, "UsaContabilidade"); }
bool ChecarConfiguracaoEmpresaCtr(int64_t empresa) { return PegarTemRegistro("CFGEMPRESACTR", DaEmpresa, {empresa}); }
bool ChecarConfiguracaoEstabCtr(int64_t empresa, int64_t estab) { return PegarTemRegistro("CFGESTABCTR", DoEstab, {empresa, estab}); }

void AtualizarConfiguracaoEmpresaCtr() { Publicar("CFGEMPRESACTR", DaEmpresa, {Ativa("gCodigoEmpresa", nCtrSEmpresaNaoSelecionada)}); }

void AtualizarConfiguracaoEstabCtr()
{
    // Braced values are evaluated from left to right, so a missing company is reported before a
    // missing establishment.
    Publicar("CFGESTABCTR", DoEstab,
             {Ativa("gCodigoEmpresa", nCtrSEmpresaNaoSelecionada), Ativa("gCodigoEstab", nCtrSEstabNaoSelecionada)});
}

// ---- accounting

bool PossuiContabilizacao(int64_t empresa, int64_t estab, const QString &chaveOrigem)
{
    return PegarTemRegistro("LCTOCTB", DaOrigem(LctosDoEstab), {empresa, estab, chaveOrigem});
}

QString LimiteDosLctos(int64_t empresa, int64_t estab, const QString &chaveOrigem)
{
    return ControleUsuario().VerificarLimiteLctosCtb(empresa, DaOrigem(LctosDoEstab), {empresa, estab, chaveOrigem});
}

void ExigirLctosLivres(int64_t empresa, int64_t estab, const QString &chaveOrigem, TDateTime data)
{
    QString limite = LimiteDosLctos(empresa, estab, chaveOrigem);
    // The new date is looked at when the old entries raise no objection and a date was given; the
    // default argument skips this half.
    if (limite.isEmpty() && data)
        limite = ControleUsuario().VerificarLimiteUsuarioCtb(empresa, estab, data, data);
    if (!limite.isEmpty())
        throw Exception("Não será possível refazer a contabilização pois este usuário é limitado no módulo da contabilidade.\r\n" + limite);
}

bool RefazerContabilizacao(int64_t empresa, int64_t estab, TDateTime data, const QString &chaveOrigem)
{
    // True here means that nothing stands in the way, not that posting is possible: a company
    // without accounting gets it too.
    if (!ChecarContabilidade(empresa, estab) || !PossuiContabilizacao(empresa, estab, chaveOrigem))
        return true;
    // Comes before the question, so that nobody confirms something that is then refused.
    ExigirLctosLivres(empresa, estab, chaveOrigem, data);
    return nFisSfuncoes_U::ConfirmaRefazer();
}

// Checks from the general to the particular: accounting in use, fiscal year, then the user's own
// limit. The date goes in twice because both checks take a range, here of one day.
void ValidarDataContabilizacao(int64_t empresa, int64_t estab, TDateTime data, const QString &origem)
{
    if (!ChecarContabilidade(empresa, estab))
        throw Exception("Contabilização Cancelada! A empresa não utiliza o módulo da contabilidade.");
    const QString fora =
        QString("Contabilização Cancelada! Data do %1 está fora do ").arg(EhOrigemDebito(origem) ? "vencimento" : "lançamento");
    if (!ControleEstab().NoExercicio(empresa, estab, data, data))
        throw Exception(fora + "exercício social da empresa." + nCtbSConsts::nCtbSAbrirExercicio);
    if (const QString limite = ControleUsuario().VerificarLimiteUsuarioCtb(empresa, estab, data, data); !limite.isEmpty())
        throw Exception(fora + "período válido para lançamentos contábeis.\r\n" + limite);
}

// Changes nothing itself. True tells the caller to delete the entries; false stands both for no
// entries and for the answer that they should stay.
bool ChecarExclusaoLctoContabil(const TnClientDataSet &dados, const QString &origem)
{
    const int64_t empresa = dados["CodigoEmpresa"].AsInteger();
    const TnTipoDebito *tipo = TipoDaOrigem(origem);
    const TField *seq = dados.FindField("Seq");
    // A debit's dataset may have no Seq; the 0 used instead doesn't reach a debit's key.
    const QString chave = PegarChaveOrigem(origem, tipo ? dados[tipo->CampoChave].AsInteger() : 0, seq ? seq->AsInteger() : 0);
    // Searches the whole company, so entries filed under any of its establishments are found as
    // well.
    if (!PegarTemRegistro("LCTOCTB", DaOrigem(DaEmpresa), {empresa, chave}))
        return false;
    if (const QString limite = ControleUsuario().VerificarLimiteLctosCtb(empresa, DaOrigem(DaEmpresa), {empresa, chave}); !limite.isEmpty())
        throw Exception("Não é possível efetuar a exclusão pois este usuário é limitado no módulo Contabilidade.\r\n" + limite);
    const int resposta = nMessageDlg("Este lançamento já foi contabilizado. Deseja apagar os lançamentos da contabilidade?\r\n"
                                     "Se NÃO, lembre-se que os lançamentos contábeis perderão o vínculo com o módulo Controle de Tributos.",
                                     mtConfirmation, {"Sim", "Não", "Cancelar"}, 2);
    // The answers count from 0. Cancelling, or whatever else is neither yes nor no, stops the
    // deletion.
    if (resposta != 0 && resposta != 1)
        Abort();
    return resposta == 0;
}

bool ExcluirCreditoContabilizado(int64_t empresa, int64_t estab, const QString &chaveOrigem, bool like)
{
    return Alterar("Problema ao excluir os lançamentos da tabela LCTOCTB.",
                   [&] { return LimpaRegistro("LCTOCTB", DaOrigem(LctosDoEstab, like), {empresa, estab, chaveOrigem}); });
}

bool ExcluirCreditoContabilizadoTmp(int64_t empresa, const QString &chaveOrigem, bool like)
{
    return Alterar("Problema ao excluir os lançamentos da tabela LCTOTMPCTB.",
                   [&] { return LimpaRegistro("LCTOTMPCTB", DaOrigem(DaEmpresa, like), {empresa, chaveOrigem}); });
}

bool ExcluirCtbDosDebitos(const QString &tabela, const QString &condicao, const VariantList &valores)
{
    // The name is matched against the debit tables regardless of its case. For a settlement table,
    // or any other, there is nothing to do.
    const auto tipo = std::ranges::find(TiposDebito, tabela.toUpper(), &TnTipoDebito::TabelaDebito);
    if (tipo == TiposDebito.end())
        return false;
    bool excluidos = false;
    const auto debitos =
        ExecutarSQL(QString("select CODIGOEMPRESA, CODIGOESTAB, %1 from %2 where %3").arg(tipo->CampoChave, tabela, condicao), valores);
    // Checking and deleting alternate debit by debit. When a later debit is refused, the entries
    // of the earlier ones are already deleted, and a transaction around the call is what brings
    // them back.
    for (; !debitos->Eof(); debitos->Next()) {
        const int64_t empresa = debitos->Fields(0).AsInteger(), estab = debitos->Fields(1).AsInteger();
        const QString chave = PegarChaveOrigem(tipo->OrigemDebito, debitos->Fields(2).AsInteger(), 0);
        if (const QString limite = LimiteDosLctos(empresa, estab, chave); !limite.isEmpty())
            throw Exception("Um débito do período já foi contabilizado, e seus lançamentos não podem ser excluídos.\r\n" + limite);
        excluidos |= ExcluirCreditoContabilizado(empresa, estab, chave);
        // Entries still in the temporary table go too, but don't count for the answer.
        ExcluirCreditoContabilizadoTmp(empresa, chave);
    }
    return excluidos;
}

// Keeps the entries and takes away their key. That no entry has this key is not an error.
void LimparChaveOrigemContabil(int64_t empresa, const QString &chaveOrigem)
{
    Alterar("Problema ao limpar o vínculo entre os lançamentos contábeis e os créditos.", [&] {
        return ExecutarSQLDireto("update LCTOCTB set CHAVEORIGEM = null where " + DaOrigem(DaEmpresa), {empresa, chaveOrigem});
    });
}

void LimparLctoTemporario() { nDMDigitacaoCtb::EsvaziarModulos({"TnCtrDMLctoCtrCtb", "TnCtrDMLctoCtrGer"}); }

// ---- the rest

QString FiltrarIntervalo(const QString &lista)
{
    static const QRegularExpression outros("[^0-9.]");
    QString limpa;
    // Prepending is what reverses the order. A part without digits or points leaves a bare
    // semicolon, which MontarLikeInclusion skips when it splits the list.
    for (QString parte : lista.split(';', Qt::SkipEmptyParts))
        limpa.prepend(parte.remove(outros) + ';');
    return limpa;
}

QString MontarLikeInclusion(const QString &coluna, const QString &lista, bool comAnd)
{
    QString condicao;
    for (const QString &parte : FiltrarIntervalo(lista).split(';', Qt::SkipEmptyParts))
        Add(condicao, FiltroDoGrupo(coluna, parte), " or ");
    // The brackets hold the alternatives together; without them an "or" would escape from the
    // "and" conditions before it.
    return TemDados(comAnd ? " and (" : " (", condicao, ")");
}

void CODIGOTABCTBCTRSetText(TField &campo, const QString &texto) { nFisSfuncoes_U::TabelaCtbSetText(campo, texto, "Ctr"); }

TDateTime InicioPeriodoSelecionado() { return Selecao().Param("DataLctoCtr_MAIORIGUAL").AsDateTime(); }

// The leading colons pick the global function of the same name instead of this one.
bool PassarAoMes(TDateTime data) { return ::PassarAoMes(data, "DataLctoCtr_MAIORIGUAL"); }

bool VerificarPeriodoSelecionado(TDateTime data)
{
    const TDateTime inicio = InicioPeriodoSelecionado();
    // Without a chosen period each date passes, and so does the first day itself. No upper end is
    // tested.
    if (!inicio || data >= inicio)
        return true;
    nMessageDlg("A data do lançamento está fora do período selecionado, para selecionar novo período pressione F8!\r\n"
                "O mesmo compreende a partir de "
                    + FormatDateTime("dd/mm/yyyy", inicio) + ".",
                mtWarning, {"Ok"});
    return false;
}

bool VerificarGrupo110(int64_t imposto, int64_t variacao)
{
    // Code and variation must both fit: 4112 with 2 makes "4112-2", which is in the list, while
    // 1068 with 2 is not.
    const QString codigo = QString("%1-%2").arg(imposto).arg(variacao);
    return std::ranges::any_of(ImpostosGrupo110, [&](const char *doGrupo) { return codigo == doGrupo; });
}

// The limit is the first day of the following month, and is itself excluded. For 15 March it is 1
// April, so a table that starts on 1 March, or even on 20 March, is preferred to one from January.
double PegarValorMinimoRecolhimentoTabelaIRRF(TDateTime data)
{
    return PegarValorCampo("TABELAIRRF", "VALORMINRECOL",
                           "DATAINICIAL = (select max(T.DATAINICIAL) from TABELAIRRF T where T.DATAINICIAL < :DATA)",
                           {IncMonth(StartOfTheMonth(data))})
        .AsFloat();
}

}
