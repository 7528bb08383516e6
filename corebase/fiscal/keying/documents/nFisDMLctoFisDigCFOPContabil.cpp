// Keying by CFOP: the postings of a document follow it.
#include "nDireitoModulo.h"
#include "nDMControleUsuario_U.h"
#include "nDMPowerParam.h"
#include "nConfirma.h"
#include "nFisDMControleContabil_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFisDMLctoFisDigCFOP_U.h"
#include "nFisSfuncoesChaves_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nFisSfuncoesDuplicatas_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using nDMControleUsuario_U::ControleUsuario;
using nFisSfuncoes_U::TnFisFuncoes::PegarChaveOrigem;

namespace nFisDMLctoFisDigCFOP_U {
namespace {

// Ties a fiscal document to the accounting entries in LCTOCTB that carry its CHAVEORIGEM. Before a
// change, the checks refuse it with an exception or ask the person. For a deletion,
// DecidirExclusao leaves its decisions in duplicatas, pessoaExcluida, chaveLctoRetido and
// excluirLctoCtb, and ProcessarExclusaoLancamentosContabilizados acts on them when the deletion is
// applied. After a change, ProcessarContabilizacao posts the row held in Aplicado again. A note in
// LCTOFISCONTABILIZAR marks a document whose posting is still due, so that
// OferecerContabilizacaoPendente can offer it after an interruption.
const QString DaOrigem = "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE",
              DoInicio = "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM starting with :CHAVE";

/// A failure keeps its kind, and gets a line in front.
template <class Acao> auto Explicando(const QString &linha, Acao acao)
{
    try {
        return acao();
    } catch (Exception &erro) {
        erro.SetMessage(linha + "\r\n" + erro.Message());
        // The bare throw passes on the same object that was caught by reference. Throwing a copy
        // of erro would cut a derived exception down to Exception, and handlers for the derived
        // type would miss it.
        throw;
    }
}

// The entries stay in the accounts and only lose their CHAVEORIGEM. The condition decides whether
// chave is a whole key (DaOrigem) or just its beginning (DoInicio); both take the company first
// and the key second.
void Desvincular(const QString &condicao, int64_t empresa, const QString &chave)
{
    Explicando("Problema ao limpar o vínculo entre os lançamentos contábeis e fiscais.",
               [&] { UpDateValorCampo("LCTOCTB", "CHAVEORIGEM", {}, condicao, {empresa, chave}); });
}

// An empty limit means that nothing stands in the way. Otherwise the exception shows the reason
// first and the text of the limit on the next line.
void RecusarLimitado(const QString &limite, const QString &motivo)
{
    if (!limite.isEmpty())
        throw Exception(motivo + "\r\n" + limite);
}

// The action has to fit in front of "documento fiscal": "excluir o" gives "não é possível excluir
// o documento fiscal contabilizado".
QString OnlineLimitado(const char *acao)
{
    return QString(
               "Na contabilização Online, sendo o usuário limitado no módulo da Contabilidade, não é possível %1 documento fiscal contabilizado.")
        .arg(acao);
}

}

QString TnFisDMLctoFisDigCFOP::ChaveOrigem(int64_t chave) const { return PegarChaveOrigem(GetOrigemLctoFis(), chave); }

// Callers read an empty text as no limit. It goes by the current row of nClientDataSet, so it has
// to be asked while the data set still stands on the document.
QString TnFisDMLctoFisDigCFOP::LimiteContabil() const
{
    return ControleUsuario().ValidarAcaoUsuarioContabil(nClientDataSet, "DataLctoFis");
}

// ---- what is posted

bool TnFisDMLctoFisDigCFOP::ChecarTabelaCtbFisInfo(int64_t empresa, int64_t tabela)
{
    return nFisDMControleContabil_U::ControleContabil().ChecarTabelaCtbInfo(empresa, tabela);
}

bool TnFisDMLctoFisDigCFOP::ChecarLctoContabilLctoFis(int64_t empresa, const QString &chaveOrigem)
{
    return PegarTemRegistro("LCTOCTB", DaOrigem, {empresa, chaveOrigem});
}

// A list that was not read yet counts here like an empty one, so the result is empty too. Whoever
// needs the real duplicates must have called VerificarDuplicata before.
QStringList TnFisDMLctoFisDigCFOP::IniciosDasDuplicatas(int64_t estab, int64_t pessoa) const
{
    QStringList inicios;
    for (const int64_t duplicata : duplicatas.value_or(std::vector<int64_t>()))
        inicios << nFisSfuncoes_U::InicioChaveOrigemDup(GetOrigemDuplicata(), duplicata, estab, pessoa);
    return inicios;
}

// True as soon as one duplicate has an entry whose key begins with its start. It reads only what
// is in duplicatas and doesn't load the list itself.
bool TnFisDMLctoFisDigCFOP::ChecarLctoContabilDuplicata(int64_t empresa, int64_t estab, int64_t pessoa) const
{
    return ValidarDuplicata && std::ranges::any_of(IniciosDasDuplicatas(estab, pessoa), [&](const QString &inicio) {
               return PegarTemRegistro("LCTOCTB", DoInicio, {empresa, inicio});
           });
}

bool TnFisDMLctoFisDigCFOP::ChecarLctoContabilLctoRetido(int64_t empresa)
{
    // The key stays in the member because ChecarLctoContabil and the deletion itself use it later;
    // -1 stands for no withheld entry.
    chaveLctoRetido = ValidarRetidos ? BuscarChaveLctoRetido(empresa) : -1;
    return chaveLctoRetido != -1 && ChecarLctoContabilLctoFis(empresa, PegarChaveOrigem("C", chaveLctoRetido));
}

// Fills duplicatas with the keys of the document's duplicates and tells whether there are any. A
// pessoa of -1 leaves the person out of the condition.
bool TnFisDMLctoFisDigCFOP::VerificarDuplicata(int64_t empresa, int64_t estab, int64_t chave, int64_t pessoa)
{
    TFieldsWhere onde;
    onde.Add("CODIGOEMPRESA", empresa);
    onde.Add("CODIGOESTAB", estab);
    onde.Add(GetFieldNameChaveLctoFis(), chave);
    if (pessoa != -1)
        onde.Add("CODIGOPESSOA", pessoa);
    const auto lidas = ExecutarSQL(
        QString("select %1 from %2 where %3").arg(GetFieldNameChaveDuplicata(), GetTableNameDuplicata(), onde.Condicao), onde.Valores);
    // emplace starts a new list, so keys of an earlier document can't mix in. It also tells "read,
    // but none there" from "not read yet", which the methods for deleting and unlinking test
    // before they query again.
    for (duplicatas.emplace(); !lidas->Eof(); lidas->Next())
        duplicatas->push_back(lidas->Fields(0).AsInteger());
    if (duplicatas->empty())
        return false;
    // The list is already filled when this check runs. If it throws, the deletion stops before
    // anything was asked or removed.
    Explicando("Este lançamento possui duplicata associada e este usuário está limitado para as duplicatas.",
               [&] { ControleUsuario().ValidarAcaoUsuarioFis(nClientDataSet, true, "DataLctoFis"); });
    return true;
}

// ---- before a change

/// Of a closed year, or of days that are blocked for posting, neither the document nor its entries change: one of them alone would
/// contradict the other. What is posted later only isn't posted again for a user who may not touch the accounts.
void TnFisDMLctoFisDigCFOP::ExigirContabilidadeAberta(int64_t contabiliza) const
{
    // With 1, a user who is limited in the accounts passes without further checks; with 2, the
    // same user goes on to them.
    if (contabiliza == 0 || (contabiliza == 1 && !LimiteContabil().isEmpty()))
        return;
    const int64_t chave = Campo(GetFieldNameChaveLctoFis()).AsInteger();
    nFisSfuncoes_U::LimiteDosContabilizados(Empresa(), DaOrigem, {Empresa(), ChaveOrigem(chave)});
    // Its entries go to the new day with it.
    const TField &data = Campo("DATALCTOFIS");
    // Only the day counts, so another time on the same day checks nothing. A new day before
    // DataInicialContabiliza isn't checked either, nor is a document without accounting
    // integration.
    if (nClientDataSet.State() == dsEdit && data.AsDateTime().Data() != data.OldValue().AsDateTime().Data()
        && data.AsDateTime() >= PegarConfigEstabDateTime("DataInicialContabiliza") && CheckIntegracaoContabil(chave))
        nFisSfuncoes_U::ValidaContabilizacaoUsuarioPeriodoBloqueado(Empresa(), Estab(), data.AsDateTime());
}

// Stops a limited user from changing a document that is already tied to the accounts. It counts as
// tied when one of its CFOP rows has a CODIGOTABCTBFIS or when CheckIntegracaoContabil says so.
void TnFisDMLctoFisDigCFOP::RecusarAlteracaoContabilizada() const
{
    const QString limite = LimiteContabil(), chave = GetFieldNameChaveLctoFis();
    // mid(5) drops "CHAVE" from the field name to get the table: CHAVELCTOFISENT becomes
    // LCTOFISENT, and with the suffix LCTOFISENTCFOP. The limit is tested first, so a user without
    // one costs no query.
    if (limite.isEmpty()
        || !(PegarTemRegistro(chave.mid(5) + "CFOP", "CODIGOEMPRESA = :EMPRESA and " + chave + " = :CHAVE and CODIGOTABCTBFIS is not null",
                              {Empresa(), Campo(chave).AsVariant()})
             || CheckIntegracaoContabil(Campo(chave).AsInteger())))
        return;
    // Descriptive and calculated fields don't count as changes. The first field that differs from
    // its old value is named in the error; if none differs, saving goes on.
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        if (const TField &campo = nClientDataSet.Fields(i); !campo.Descreve && !campo.Calculado && !(campo.AsVariant() == campo.OldValue()))
            throw EnField(campo, OnlineLimitado("alterar os dados do") + "\r\n" + limite);
}

// Runs before the row is deleted, while the row and its duplicates can still be read. Abort or an
// exception here gives up the whole deletion.
void TnFisDMLctoFisDigCFOP::DecidirExclusao()
{
    const int64_t empresa = Empresa(), estab = Estab(), chave = Campo(GetFieldNameChaveLctoFis()).AsInteger();
    const TField *pessoa = nClientDataSet.FindField("CodigoPessoa");
    // Only entry documents search their duplicates by person. For an outgoing document, or one
    // without the field, -1 switches that condition off.
    pessoaExcluida = pessoa && !EhSaida() ? pessoa->AsInteger() : -1;
    // Cleared first, because the member would otherwise keep the answer of an earlier deletion
    // when ValidarDadosContab is off.
    excluirLctoCtb = false;
    // The duplicates and the link to the withheld entry may go with the row.
    if (ValidarDuplicata && VerificarDuplicata(empresa, estab, chave, pessoaExcluida)
        && nFisSfuncoes_U::VerificarPgtosDuplicLcto(empresa, chave, !EhSaida())
        && !ConfirmaSemVolta("Este lançamento possui duplicatas que já foram pagas. Deseja excluir também os pagamentos?"))
        Abort();
    chaveLctoRetido = ValidarRetidos ? BuscarChaveLctoRetido(empresa) : -1;

    const int64_t contabiliza = PegarConfigEstabInteger("Contabiliza");
    if (ValidarRefazerContab)
        ExigirContabilidadeAberta(contabiliza);
    if (ValidarDadosContab) // there may be some though the establishment posts no more
        excluirLctoCtb = ChecarLctoContabil(empresa, ChaveOrigem(chave), estab, pessoaExcluida);
    // With 2, a limited user is refused even when ChecarLctoContabil found no entries to ask
    // about.
    if (contabiliza == 2 && ValidarRefazerContab && CheckIntegracaoContabil(chave))
        RecusarLimitado(LimiteContabil(), OnlineLimitado("excluir o"));
}

// True means that the entries go with the document. False means either that there are none or that
// the person wants to keep them without their link; giving up ends in Abort.
bool TnFisDMLctoFisDigCFOP::ChecarLctoContabil(int64_t empresa, const QString &chaveOrigem, int64_t estab, int64_t pessoa)
{
    // The check of the withheld entry comes first and so always runs, which renews chaveLctoRetido
    // for the loop below. Behind the others, the short circuit could skip it.
    if (!ChecarLctoContabilLctoRetido(empresa) && !ChecarLctoContabilLctoFis(empresa, chaveOrigem)
        && !ChecarLctoContabilDuplicata(empresa, estab, pessoa))
        return false;
    const QString recusa = "Não é possível efetuar a exclusão pois este usuário é limitado no módulo Contabilidade.";
    RecusarLimitado(LimiteContabil(), recusa);
    for (const QString &chave : {chaveOrigem, PegarChaveOrigem("C", chaveLctoRetido)})
        RecusarLimitado(nFisSfuncoes_U::LimiteDosContabilizados(empresa, DaOrigem, {empresa, chave}), recusa);
    if (ValidarDuplicata) // their payments are posted on their own days
        for (const QString &inicio : IniciosDasDuplicatas(estab, pessoa))
            RecusarLimitado(nFisSfuncoes_U::LimiteDosContabilizados(empresa, DoInicio, {empresa, inicio}), recusa);
    // The answer is the index of the button: 0 deletes the entries, 1 keeps them and clears their
    // link, 2 gives up.
    const int resposta = nMessageDlg("Este lançamento possui integração contábil. Deseja apagar os lançamentos da contabilidade?\r\n"
                                     "Se NÃO, lembre-se que os lançamentos contábeis perderão o vínculo com o módulo fiscal.",
                                     mtConfirmation, {"Sim", "Não", "Cancelar"}, 2);
    if (resposta != 0 && resposta != 1) // Esc closes the window: that is giving up too
        Abort();
    return resposta == 0;
}

// ---- a deleted document

bool TnFisDMLctoFisDigCFOP::ExcluirLctosContabilizados(int64_t empresa, const QString &chaveOrigem, bool ehLctoCtb)
{
    // The key is a whole one here, with false as the last argument. The method for duplicates
    // passes a key ending in % together with true.
    return nFisSfuncoes_U::ExcluirLctosContabilizados(empresa, chaveOrigem, ehLctoCtb, false);
}

bool TnFisDMLctoFisDigCFOP::ExcluirLctosContabilizados(int64_t empresa, const QString &origem, int64_t chave, bool ehLctoCtb)
{
    return ExcluirLctosContabilizados(empresa, PegarChaveOrigem(origem, chave), ehLctoCtb);
}

bool TnFisDMLctoFisDigCFOP::ExcluirLctosContabilizadosDup(int64_t empresa, int64_t estab, int64_t chave, bool ehLctoCtb, int64_t pessoa)
{
    // DecidirExclusao has normally read the list before the rows went. The query here serves a
    // call that comes without it.
    if (!duplicatas)
        VerificarDuplicata(empresa, estab, chave, pessoa);
    bool excluiu = false;
    // The |= calls the function for each duplicate. With || the first success would leave the
    // entries of the others in place.
    for (const QString &inicio : IniciosDasDuplicatas(estab, pessoa))
        excluiu |= nFisSfuncoes_U::ExcluirLctosContabilizados(empresa, inicio + '%', ehLctoCtb, true);
    return excluiu;
}

void TnFisDMLctoFisDigCFOP::LimparChaveOrigemContabil(int64_t empresa, const QString &chaveOrigem)
{
    Desvincular(DaOrigem, empresa, chaveOrigem);
}

void TnFisDMLctoFisDigCFOP::LimparChaveOrigemContabil(int64_t empresa, const QString &origem, int64_t chave)
{
    LimparChaveOrigemContabil(empresa, PegarChaveOrigem(origem, chave));
}

void TnFisDMLctoFisDigCFOP::LimparChaveOrigemContabilDup(int64_t empresa, int64_t estab, int64_t chave, int64_t pessoa)
{
    if (!duplicatas)
        VerificarDuplicata(empresa, estab, chave, pessoa);
    for (const QString &inicio : IniciosDasDuplicatas(estab, pessoa))
        Desvincular(DoInicio, empresa, inicio);
}

// Needs Aplicado to be set and the members left by DecidirExclusao. The document's own key comes
// from Aplicado and not from the current row, which may already be another one.
void TnFisDMLctoFisDigCFOP::ProcessarExclusaoLancamentosContabilizados()
{
    const int64_t empresa = Aplicado->Empresa, estab = Aplicado->Estab, chave = Aplicado->Chave;
    const bool temRetido = chaveLctoRetido != -1;
    const auto excluir = [&](bool ehLctoCtb) {
        ExcluirLctosContabilizados(empresa, ChaveOrigem(chave), ehLctoCtb);
        if (ValidarDuplicata)
            ExcluirLctosContabilizadosDup(empresa, estab, chave, ehLctoCtb, pessoaExcluida);
    };
    Explicando("Erro na exclusão dos lançamentos contabilizados.", [&] {
        // Commit stands after the last step, so a failure on the way, for instance at a duplicate,
        // leaves it uncalled and the document's entries aren't settled by halves.
        TnTransacao transacao;
        // The pass with false runs whatever the person answered; the one with true needs the
        // answer "Sim".
        excluir(false);
        if (excluirLctoCtb) {
            excluir(true);
            if (temRetido)
                ExcluirLctosContabilizadosRetidos(empresa, chaveLctoRetido);
        } else {
            // The person keeps the entries, so the key is taken off them. Otherwise they would go
            // on pointing to a document that is gone.
            LimparChaveOrigemContabil(empresa, ChaveOrigem(chave));
            if (ValidarDuplicata)
                LimparChaveOrigemContabilDup(empresa, estab, chave, pessoaExcluida);
            if (temRetido)
                LimparChaveOrigemContabilRetidos(empresa, chaveLctoRetido);
        }
        transacao.Commit();
    });
}

// ---- posting again

bool TnFisDMLctoFisDigCFOP::DeveContabilizar()
{
    // Without an applied row there is nothing to post. An insertion is posted only where
    // ContabilizarInclusao is on, whereas a modification passes this test without it.
    if (!RefazerContabAlter || !Aplicado || (Aplicado->Tipo == ukInsert && !ContabilizarInclusao))
        return false;
    const auto [tipo, empresa, estab, chave, data] = Aplicado.value();
    const int64_t contabiliza = PegarConfigEstabIntegerDelta("Contabiliza");
    // With 2 the document is posted in any case. With 1 it is posted only if it already has
    // entries and the user isn't limited on its day, so a document without entries stays unposted.
    return contabiliza == 2
        || (contabiliza == 1 && ControleUsuario().VerificarLimiteUsuarioCtb(empresa, estab, data, data).isEmpty()
            && ChecarLctoContabilLctoFis(empresa, ChaveOrigem(chave)));
}

void TnFisDMLctoFisDigCFOP::ProcessarContabilizacao()
{
    if (!Aplicado)
        return;
    // A copy, so that the posting and the guard below speak of the same document even if Aplicado
    // is reset in between.
    const TnAplicado linha = *Aplicado;
    // Whatever keeps it from being posted, the person hears of it now.
    const auto fim = qScopeGuard([this, linha] {
        // The guard runs on a normal return as well as on an exception. The note therefore
        // outlives this method only if the program ends first or the note can't be deleted;
        // exchange makes sure that it is removed once.
        if (std::exchange(anotado, false))
            EsquecerPendente(linha.Empresa, linha.Chave);
    });
    if (DeveContabilizar())
        ContabilizarDMAux(linha.Empresa, linha.Estab, linha.Chave);
}

/// Why no posting will replace the entries that the changed document has. Empty when one does, or there are none.
QString TnFisDMLctoFisDigCFOP::LctosFicamPorque() const
{
    const QString origem = ChaveOrigem(Aplicado->Chave);
    // No posting comes any more, so a single entry of the document is enough for the warning.
    if (PegarConfigEstabIntegerDelta("Contabiliza") == 0)
        return ChecarLctoContabilLctoFis(Aplicado->Empresa, origem) ? "a filial não contabiliza mais" : "";
    const TDateTime inicio = nFisDMControleEstab_U::ControleEstab().AsDate(Aplicado->Empresa, Aplicado->Estab, "DataInicialContabiliza");
    // Both must lie before the start. With a start on 1 March, a document of 20 February with an
    // entry of that day gives the reason; the same document moved to 5 March gives none.
    const bool anteriores = Aplicado->Data < inicio
        && PegarTemRegistro("LCTOCTB", DaOrigem + " and DATALCTOCTB < :INICIO", {Aplicado->Empresa, origem, inicio});
    return anteriores ? AnteriorAoInicio : "";
}

// The reason lands in the middle of the sentence, after the colon, so it has to come without a
// capital letter or a full stop.
void TnFisDMLctoFisDigCFOP::AvisarLctosQueFicam(const QString &motivo)
{
    nShowMessage("Os lançamentos contábeis deste documento ficaram como estavam: " + motivo + ". Corrija-os na contabilidade.");
}

// Matching on company, origin and key keeps one note per document, however often it is saved. The
// number of the connection later shows whether the program that wrote the note is still running.
void TnFisDMLctoFisDigCFOP::AnotarPendente() const
{
    ExecutarSQLDireto("update or insert into LCTOFISCONTABILIZAR (CODIGOEMPRESA, ORIGEM, CHAVE, CODIGOESTAB, CONEXAO) "
                      "values (?, ?, ?, ?, current_connection) matching (CODIGOEMPRESA, ORIGEM, CHAVE)",
                      {Aplicado->Empresa, GetOrigemLctoFis(), Aplicado->Chave, Aplicado->Estab});
}

void TnFisDMLctoFisDigCFOP::EsquecerPendente(int64_t empresa, int64_t chave) const
{
    // This is called from a scope guard, where an exception that escapes would end the program.
    try {
        LimpaRegistro("LCTOFISCONTABILIZAR", "CODIGOEMPRESA = ? and ORIGEM = ? and CHAVE = ?", {empresa, GetOrigemLctoFis(), chave});
    } catch (const Exception &) { // without a connection it stays noted
    }
}

void TnFisDMLctoFisDigCFOP::OferecerContabilizacaoPendente()
{
    TnTransacao transacao; // one of its own: for the reading one the connections stay those of its first look at them
    // A note whose connection is still in MON$ATTACHMENTS belongs to a running program that may
    // yet post the document itself. Only notes of connections that are gone are offered.
    const auto pendentes =
        ExecutarSQL("select CODIGOEMPRESA, CODIGOESTAB, CHAVE from LCTOFISCONTABILIZAR where CODIGOEMPRESA = ? and ORIGEM = ? "
                    "and CONEXAO not in (select MON$ATTACHMENT_ID from MON$ATTACHMENTS) order by CHAVE",
                    {CodigoEmpresaSelecao(), GetOrigemLctoFis()});
    // Closed before the question, so that no transaction stays open while the person thinks.
    transacao.Commit();
    if (pendentes->IsEmpty()
        || nMessageDlg(QString("O programa foi interrompido antes de contabilizar %1 documento(s). Contabilizar agora?")
                           .arg(pendentes->RecordCount()),
                       mtConfirmation, {"Sim", "Não"})
            != 0)
        return;
    for (; !pendentes->Eof(); pendentes->Next()) {
        const int64_t empresa = pendentes->Fields(0).AsInteger(), chave = pendentes->Fields(2).AsInteger();
        ContabilizarDMAux(empresa, pendentes->Fields(1).AsInteger(), chave);
        // Each note goes only after its own posting. If a posting throws, its note and those after
        // it remain for the next time, as they do after "Não".
        EsquecerPendente(empresa, chave);
    }
}

void TnFisDMLctoFisDigCFOP::ContabilizarDMAux(int64_t empresa, int64_t estab, int64_t chave)
{
    const QString origem = GetOrigemLctoFis();
    const auto processo = ExigirDMNovo<TnDMPowerParam>("TnFisDPContabilizacao");
    // The origin chooses the side: "A" sets pEntrada to 1, "B" and "D" set pSaida to 1. Origin
    // "D", for example, passes pEntrada as "0" and pSaida as "1".
    const std::pair<const char *, int64_t> parametros[] = {
        {"pCodigoEmpresa", empresa}, {"pCodigoEstab", estab},     {"pChave", chave},    {"pIndividual", 1},
        {"pCorrecaoErro", 0},        {"pEntrada", origem == "A"}, {"pEntradaRet", 0},   {"pSaida", origem == "B" || origem == "D"},
        {"pDuplicataEnt", 0},        {"pDuplicataSai", 0},        {"pGravarLctoCtb", 1}};
    for (const auto &[nome, valor] : parametros)
        processo->Param(nome) = QString::number(valor);
    processo->Executar();
}

// True lets the posting go on, also where there is nothing to confirm. Only the answer to
// ConfirmaRefazer can make it false.
bool TnFisDMLctoFisDigCFOP::RefazerContabilizacao(int64_t empresa, const QString &chaveOrigem)
{
    if (!ChecarContabilidade())
        return true;
    // Existing entries lead to the question, unless the user is limited. Without them the question
    // comes only with Contabiliza at 1 and rows of the document in LCTOTMPCTB.
    if (ChecarLctoContabilLctoFis(empresa, chaveOrigem))
        RecusarLimitado(LimiteContabil(), "Não é possível refazer a contabilização pois este usuário é limitado no módulo Contabilidade.");
    else if (PegarConfigEstabInteger("Contabiliza") != 1 || !PegarTemRegistro("LCTOTMPCTB", DaOrigem, {empresa, chaveOrigem}))
        return true;
    return nFisSfuncoes_U::ConfirmaRefazer();
}

void TnFisDMLctoFisDigCFOP::actRefazerContabilizacao()
{
    ExigirDireitoEm(*this, ndAlterar);
    // The posting is handed only the document's keys, so changes still being typed would not be
    // part of it.
    if (nClientDataSet.Editando())
        throw Exception("É necessário gravar ou cancelar o registro atual.");
}

void TnFisDMLctoFisDigCFOP::actRefazerContabilizacaoUpdate()
{
    // There may be no form, and DepoisConfigurar creates this action only under certain settings,
    // so both are tested before use.
    if (TnAcaoForm *acao = Form() ? Form()->FindAction("actRefazerContabilizacao") : nullptr)
        acao->SetEnabled(!nClientDataSet.Editando());
}

}
