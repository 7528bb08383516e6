/*
 * Keeps the accounting entries of a debit or settlement in step with its row. Before a post,
 * ValidarDado refuses changes the entries cannot follow, and nClientDataSetBeforePost notes what
 * is about to change; once the row is stored, ContabilizarGravada corrects texts, posts at once,
 * postpones or deletes, depending on those notes, the posting table, the dates and the
 * establishment's mode. Deleting a row deals with its entries through the provider's event. The
 * origin key made of origin, debit key and sequence ties row and entries together throughout. The
 * rest serves the form: audit fields, footer, row buttons and the windows opened for the current
 * row.
 */
#include "nCtrDMMovimentoBase_U.h"
#include "nCtbRotinas.h"
#include "nCtrDMControleContabil_U.h"
#include "nCtrDMControleEstab_U.h"
#include "nCtrDMIntegracaoContabil_U.h"
#include "nCtrSFuncoes_U.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPrepararDM.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QGuiApplication>
#include <QScopeGuard>

using namespace nCtrSConsts;
using namespace nCtrSFuncoes_U;
using nCtrDMControleContabil_U::ControleContabil;

namespace nCtrDMMovimentoBase_U {
namespace {

constexpr int Digitado = 2, Importado = 3;
// An FGTS debit with this tax code has its employee in DEBITOFGTSFUNC; LerResumoDebito looks there
// for the name.
constexpr int FGTSDoFuncionario = 9000;

}

TnResumoDebito LerResumoDebito(const TnTipoDebito &tipo, int64_t empresa, int64_t chave)
{
    // Every table read here has the alias D, so one condition and one pair of parameters serve all
    // the queries.
    const QString doDebito = QString("D.CODIGOEMPRESA = :EMPRESA and D.%1 = :CHAVE").arg(tipo.CampoChave);
    const auto ler = [&](const QString &tabelas, const QString &colunas) {
        return PegarValorCampo(tabelas, colunas, doDebito, {empresa, chave});
    };
    const QString tabela = tipo.TabelaDebito() + " D";

    const Variant debito = ler(tabela, QString("D.DATALCTOCTR, D.%1, D.VALORDEBITO").arg(tipo.CampoDataFinal()));
    TnResumoDebito resumo{.DataInicial = debito[0].AsDateTime(), .DataFinal = debito[1].AsDateTime(), .ValorDebito = debito[2].AsFloat()};
    if (tipo.TemImposto()) {
        const Variant imposto =
            ler(tabela + " join IMPOSTO I on I.CODIGOIMPOSTO = D.CODIGOIMPOSTO and I.VARIACAOIMPOSTO = D.VARIACAOIMPOSTO",
                "D.CODIGOIMPOSTO, D.VARIACAOIMPOSTO, I.DESCRIMPOSTO");
        resumo.CodigoImposto = imposto[0].AsInteger();
        resumo.VariacaoImposto = imposto[1].AsInteger();
        resumo.DescrImposto = imposto[2].AsString();
    }
    // An employee is read in two cases: a type without tax keeps him in the debit's own table, and
    // FGTS with the code above keeps him in a separate one. Otherwise both employee fields stay
    // empty.
    if (!tipo.TemImposto() || (tipo.Tipo == tciFGTS && resumo.CodigoImposto == FGTSDoFuncionario)) {
        const Variant funcionario =
            ler((tipo.TemImposto() ? "DEBITOFGTSFUNC D" : tabela)
                    + " join FUNCIONARIO F on F.CODIGOEMPRESA = D.CODIGOEMPRESA and F.CODIGOFUNCCONTR = D.CODIGOFUNCCONTR",
                "D.CODIGOFUNCCONTR, F.NOMEFUNC");
        resumo.CodigoFunc = funcionario[0].AsString();
        resumo.NomeFunc = funcionario[1].AsString();
    }
    return resumo;
}

QString ComplementoDoLcto(const TnResumoDebito &debito, const QString &observacao)
{
    // CorrigirTextoDosLctos finds entries by building this text again from the old note. If the
    // parts, their order or the date format change, entries written before are no longer
    // recognised and keep their old text.
    return LimparString(
        QStringList{debito.DescrImposto, FormatDateTime("mm/yyyy", debito.DataInicial), debito.NomeFunc, observacao}.join(' '));
}

// ---- the row

void TnCtrDMMovimentoBase::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    nClientDataSet.KeyFields = ChavePrimaria(); // the tables of the GPS have no primary key: third parties lack a company
}

const TnTipoDebito &TnCtrDMMovimentoBase::Tipo() const
{
    // An unknown origin gives the type tciNenhum, so callers get a valid reference and need no
    // null test.
    const TnTipoDebito *tipo = TipoDaOrigem(Origem());
    return TipoDebito(tipo ? tipo->Tipo : tciNenhum);
}

Variant TnCtrDMMovimentoBase::Opcional(const QString &nome) const
{
    // A field the registry does not have reads as an empty value, which lets the same code serve
    // registries with different fields.
    const TField *campo = nClientDataSet.FindField(nome);
    return campo ? campo->AsVariant() : Variant();
}

Variant TnCtrDMMovimentoBase::ConfigEstab(const QString &opcao) const
{
    return nCtrDMControleEstab_U::ControleEstab().AsVariant(Opcional("CODIGOEMPRESA").AsInteger(), Opcional("CODIGOESTAB").AsInteger(),
                                                            opcao);
}

QString TnCtrDMMovimentoBase::ChaveOrigem() const { return PegarChaveOrigem(Origem(), ChaveDebito(), Seq()); }

bool TnCtrDMMovimentoBase::IsSugerir(const TField *campo) const
{
    // A suggestion is made only while the row is being edited and the field is still empty; no
    // field at all counts as empty. Holding Shift or the left mouse button suppresses it.
    return nClientDataSet.Editando() && (!campo || campo->IsNull()) && !(QGuiApplication::keyboardModifiers() & Qt::ShiftModifier)
        && !(QGuiApplication::mouseButtons() & Qt::LeftButton);
}

void TnCtrDMMovimentoBase::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    // Only the call for the whole row, which comes without a field, stamps the audit values. A row
    // merely opened for editing and not modified keeps its former user, time and source.
    if (campo || !nClientDataSet.Editando() || !(Inserindo() || nClientDataSet.Modified()))
        return;
    Campo("CODIGOUSUARIO") = nDMConexao.CodigoUsuario != 0 ? Variant(nDMConexao.CodigoUsuario) : Variant();
    Campo(campoDataHora) = Now();
    Campo("ORIGEMDADO") = Importacao() ? Importado : Digitado;
}

void TnCtrDMMovimentoBase::OcultarAuditoria()
{
    for (const char *campo : {"CODIGOUSUARIO", campoDataHora, "ORIGEMDADO"})
        EdVisibleField(campo, false);
}

void TnCtrDMMovimentoBase::ValidarPeriodoSelecionado() const
{
    const TDateTime inicio = InicioPeriodoSelecionado(), data = Campo("DATALCTOCTR").AsDateTime();
    // The order matters: PassarAoMes is asked only when there is a form and the date lies before
    // the selected start, and the date is refused only if that returns false.
    if (PodeConfigurarVisual() && data < inicio && !PassarAoMes(data))
        throw EnField(
            "DATALCTOCTR",
            QString("A data de lançamento está abaixo do período inicial(%1) selecionado.\r\nPara selecionar novo período pressione F8!")
                .arg(FormatDateTime("dd/mm/yyyy", inicio)));
}

/// Whether something that its entries say is another than before.
bool TnCtrDMMovimentoBase::MudouLancamento() const
{
    // A field missing from the registry counts as unchanged, so one list of names serves debits
    // and settlements alike.
    const auto mudou = [this](const QString &nome) {
        const TField *campo = nClientDataSet.FindField(nome);
        return campo && Mudou(*campo);
    };
    // The fields are found by prefix, so a value column added by a descendant is covered too.
    // Compared as numbers, empty and 0 are equal, while 10 changed to 12 counts; calculated fields
    // are left out.
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i) // what was empty gets a 0 when it is saved
        if (const TField &campo = nClientDataSet.Fields(i);
            campo.FieldName.startsWith("VALOR") && !campo.Calculado && campo.AsFloat() != campo.OldValue().AsFloat())
            return true;
    return std::ranges::any_of(QStringList{CampoDataContabil(), GetNomeCampoChaveDebito(), "CODIGOTABCTBCTR", "DATALCTOCTR",
                                           "CODIGOIMPOSTO", "VARIACAOIMPOSTO", "CODIGOFUNCCONTR"},
                               mudou);
}

/// What a posted row says, and its entries can't follow, is refused before it is stored: they would contradict each other for good.
void TnCtrDMMovimentoBase::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    const TField *tabela = nClientDataSet.FindField("CODIGOTABCTBCTR");
    // Without entries that could be contradicted there is nothing to refuse. The search for
    // entries comes last, so it is spared when the row is new or imported, has no posting table
    // field, or has not changed in anything they say.
    if (Importacao() || Inserindo() || !tabela || PegarConfigEstabInteger("Contabiliza") == mcNenhum || !MudouLancamento()
        || !ChecarContabilidade(Empresa(), Estab()) || !PossuiContabilizacao(Empresa(), Estab(), ChaveOrigem()))
        return;
    const TDateTime data = Campo(CampoDataContabil()).AsDateTime();
    if (!tabela->IsNull() && AnterioresAoInicio(data)) // they stay as they are
        return;
    // Entries that are not free block the change even when the posting table is being removed,
    // because they would have to be deleted. With a table still set, they are to be made again, so
    // the date must be open as well.
    ExigirLctosLivres(Empresa(), Estab(), ChaveOrigem());
    if (!tabela->IsNull())
        ValidarDataContabilizacao(Empresa(), Estab(), data, Origem());
}

void TnCtrDMMovimentoBase::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // These notes have to be taken now: after the post the row is no longer an insertion and its
    // old values are gone, yet ContabilizarGravada and CorrigirTextoDosLctos depend on them.
    eraNova = Inserindo();
    mudouLancamento = MudouLancamento();
    observacaoAntes = Observacao() ? Observacao()->OldValue().AsString() : QString();
}

// ---- deleting

void TnCtrDMMovimentoBase::PerguntarExclusaoContabil() { podeExcluir = ChecarExclusaoLctoContabil(nClientDataSet, Origem()); }

void TnCtrDMMovimentoBase::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    // The values come from the delta line, since the deleted row is no longer the current one. A
    // missing field gives 0, so a debit without SEQ gets the same key as when it was posted.
    const auto ler = [&](const QString &campo) { return nClientDataSet.FindField(campo) ? linha.NewValue(campo).AsInteger() : 0; };
    const int64_t empresa = ler("CODIGOEMPRESA"), estab = ler("CODIGOESTAB");
    if (linha.Kind != ukDelete || estab == 0)
        return;
    const QString chave = PegarChaveOrigem(Origem(), ler(GetNomeCampoChaveDebito()), ler("SEQ"));
    // podeExcluir holds the answer from PerguntarExclusaoContabil, which must therefore run before
    // the deletion is applied. With a no the entries are not deleted, only passed to
    // LimparChaveOrigemContabil; the waiting ones go in both cases.
    if (podeExcluir)
        ExcluirCreditoContabilizado(empresa, estab, chave);
    else
        LimparChaveOrigemContabil(empresa, chave);
    ExcluirCreditoContabilizadoTmp(empresa, chave);
}

// ---- posting

TField *TnCtrDMMovimentoBase::Observacao() const
{
    return nClientDataSet.FindField(EhOrigemDebito(Origem()) ? "OBSERVDEBITO" : "OBSERVCREDITO");
}

/// Those of a closed period stay, and so does what somebody has written there.
void TnCtrDMMovimentoBase::CorrigirTextoDosLctos() const
{
    if (!Observacao() || Observacao()->AsString() == observacaoAntes)
        return;
    // Entries that are not free are simply left alone, as a changed note is no reason to fail
    // after the row is stored. Database errors must still get through, so their handler has to
    // stand before the general one.
    try {
        ExigirLctosLivres(Empresa(), Estab(), ChaveOrigem());
    } catch (const EDatabaseError &) {
        throw;
    } catch (const Exception &) {
        return;
    }
    const TnResumoDebito debito = LerResumoDebito(Tipo(), Empresa(), ChaveDebito());
    // Old and new text are cut alike, so a former text of 320 characters is sought by its first
    // 300. The comparison with ANTES passes over entries whose text was edited by hand.
    const auto texto = [&](const QString &observacao) { return ComplementoDoLcto(debito, observacao).left(300); };
    for (const char *tabela : {"LCTOCTB", "LCTOTMPCTB"})
        UpDateValorCampo(tabela, "COMPLHIST", texto(Observacao()->AsString()),
                         "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE and COMPLHIST = :ANTES",
                         {Empresa(), ChaveOrigem(), texto(observacaoAntes)});
}

void TnCtrDMMovimentoBase::ContabilizarGravada(bool inserindo)
{
    // If nothing the entries say has changed and they exist, only their text may need correcting.
    // A changed row, a new one or one without entries goes through the full posting.
    if (!inserindo && !mudouLancamento && PossuiContabilizacao(Empresa(), Estab(), ChaveOrigem()))
        return CorrigirTextoDosLctos();
    try {
        Contabilizar(inserindo);
    } catch (const EAbort &) {
        throw;
    } catch (Exception &erro) { // who takes it for a refusal keys the row again
        erro.SetMessage("O registro foi gravado, mas ainda não contabilizado.\r\n" + erro.Message());
        throw;
    }
}

/// Entries from before the establishment began to post, which nothing would make again.
bool TnCtrDMMovimentoBase::AnterioresAoInicio(TDateTime data) const
{
    const TDateTime inicio = PegarConfigEstabDateTime("DataInicialContabiliza");
    // Both dates count. With a start of 01/01/2024, a row of 15/12/2023 whose entry has that date
    // gives true; the same row without entries gives false and is postponed, and a row moved to
    // 10/01/2024 gives false and is posted anew.
    return data < inicio
        && PegarTemRegistro("LCTOCTB", "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE and DATALCTOCTB < :INICIO",
                            {Empresa(), ChaveOrigem(), inicio});
}

void TnCtrDMMovimentoBase::Contabilizar(bool inserindo)
{
    // Imports are not posted here, nor are rows of registries without a posting table field. A new
    // row with no table has nothing to post, but an existing one goes on, since it may have lost
    // its table and still have entries.
    const TField *tabela = nClientDataSet.FindField("CODIGOTABCTBCTR");
    if (Importacao() || !tabela || (inserindo && tabela->IsNull()))
        return;
    const int64_t modo = PegarConfigEstabInteger("Contabiliza");
    const auto ficaram = [](const char *motivo) {
        if (nDMConexao.Interativo)
            nMessageDlg(QString("Os lançamentos contábeis ficaram como estavam: %1. Corrija-os na contabilidade.").arg(motivo),
                        mtInformation, {"Ok"});
    };
    // An establishment that no longer posts keeps the entries it has; the person is told, as they
    // may now differ from the row.
    if (modo == mcNenhum) {
        if (!inserindo && PossuiContabilizacao(Empresa(), Estab(), ChaveOrigem()))
            ficaram("a filial não contabiliza mais");
        return;
    }
    if (tabela->IsNull())
        return ExcluirContabilizacao(modo);
    const TDateTime data = Campo(CampoDataContabil()).AsDateTime(), inicio = PegarConfigEstabDateTime("DataInicialContabiliza");
    if (!inserindo && AnterioresAoInicio(data))
        return ficaram("são anteriores a \"Contabiliza desde\"");
    if (!inserindo && !nCtrDMControleEstab_U::ControleEstab().NoExercicio(Empresa(), Estab(), data, data)
        && ChecarContabilidade(Empresa(), Estab()) && PossuiContabilizacao(Empresa(), Estab(), ChaveOrigem()))
        ValidarDataContabilizacao(Empresa(), Estab(), data, Origem()); // says so before anybody is asked
    // A refusal ends the posting only: the row is already stored and keeps the entries it had.
    if (!inserindo && !RefazerContabilizacao(Empresa(), Estab(), data, ChaveOrigem()))
        return;
    // Even in the mode that posts at once, a row dated before the start of posting only waits.
    if (modo != mcAoGravar || data < inicio)
        return AdiarContabilizacao();
    ValidarDataContabilizacao(Empresa(), Estab(), data, Origem());
    ContabilizarNoModo(mcAoGravar);
}

/// The row has lost its posting table.
void TnCtrDMMovimentoBase::ExcluirContabilizacao(int64_t modo)
{
    // In the mode that posts at once a limited user gets an error; in the other mode the entries
    // silently stay.
    if (const QString limite = LimiteDosLctos(Empresa(), Estab(), ChaveOrigem()); !limite.isEmpty()) {
        if (modo == mcAoGravar)
            throw Exception("Não será possível efetuar a exclusão pois este usuário é limitado no módulo da contabilidade.\r\n" + limite);
        return;
    }
    if (ExcluirCreditoContabilizado(Empresa(), Estab(), ChaveOrigem()) && nDMConexao.Interativo)
        nMessageDlg("Contabilização excluída.", mtInformation, {"Ok"});
}

/// The row waits for the posting process, without the entries of what it was before.
void TnCtrDMMovimentoBase::AdiarContabilizacao()
{
    // The date is checked before anything is deleted. The old waiting entries then make room for
    // new ones, and the final ones go last, so an error while preparing the new ones never reaches
    // that deletion.
    const bool contabilizada = ChecarContabilidade(Empresa(), Estab()) && PossuiContabilizacao(Empresa(), Estab(), ChaveOrigem());
    if (contabilizada) // or the process would refuse to make them again
        ValidarDataContabilizacao(Empresa(), Estab(), Campo(CampoDataContabil()).AsDateTime(), Origem());
    ExcluirCreditoContabilizadoTmp(Empresa(), ChaveOrigem());
    // Without details for its posting table the row gets no waiting entries, though its old ones
    // are still removed.
    if (ControleContabil().ChecarTabelaCtbInfo(Empresa(), Campo("CODIGOTABCTBCTR").AsInteger()))
        ContabilizarNoModo(mcDepois);
    if (contabilizada)
        ExcluirCreditoContabilizado(Empresa(), Estab(), ChaveOrigem());
}

TnDMPowerParam &TnCtrDMMovimentoBase::PrepararContabiliza(const TnResumoDebito &debito, int modo)
{
    if (EhHttp()) // another process has written the tables
        ControleContabil().Refresh();
    auto &processo = dynamic_cast<TnDMPowerParam &>(ExigirDM("TnCtrDPContabiliza"));
    // The parameters are cleared first, so that no value of an earlier posting is taken for one of
    // this row.
    processo.LimparParamsINI();
    processo.Refresh();
    // pDataPagamento carries the accounting date, which for a debit is the final date of its
    // period and not a payment. pGravarLctoCtb is 1 only in the mode that posts at once.
    const std::pair<const char *, Variant> parametros[] = {{"pCodigoEmpresa", Empresa()},
                                                           {"pCodigoEstab", Estab()},
                                                           {"pOrigem", Origem()},
                                                           {"pChaveDebito", ChaveDebito()},
                                                           {"pChaveCredito", Seq()},
                                                           {"pDataPagamento", Campo(CampoDataContabil()).AsVariant()},
                                                           {"pDataInicial", debito.DataInicial},
                                                           {"pDataFinal", debito.DataFinal},
                                                           {"pCodigoImposto", debito.CodigoImposto},
                                                           {"pVariacaoImposto", debito.VariacaoImposto},
                                                           {"pDescrImposto", debito.DescrImposto},
                                                           {"pCodigoFuncContr", debito.CodigoFunc},
                                                           {"pNomeFunc", debito.NomeFunc},
                                                           {"pCodigoTabCtbCtr", Campo("CODIGOTABCTBCTR").AsVariant()},
                                                           {"pIndividual", 1},
                                                           {"pGravarLctoCtb", int(modo == mcAoGravar)}};
    for (const auto &[nome, valor] : parametros)
        processo.Param(nome) = valor;
    return processo;
}

// ---- the form

QString TnCtrDMMovimentoBase::TextoRodape() const
{
    return Inserindo() ? QString() : nCtbRotinas::FormatarNomeDataCadastro(Opcional("CODIGOUSUARIO"), Opcional(campoDataHora).AsDateTime());
}

void TnCtrDMMovimentoBase::ConfigurarForm()
{
    if (!PodeConfigurarVisual() || !nClientDataSet.Active())
        return;
    Form()->SetMensagemTotais(TextoRodape());
    // The row buttons work on a stored row, so they are off while it is being edited and when
    // there is none.
    for (TnAcaoForm *botao : botoesDaLinha)
        botao->SetEnabled(!nClientDataSet.Editando() && !nClientDataSet.IsEmpty());
}

void TnCtrDMMovimentoBase::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    // Only the call without a field, meant for the whole row, refreshes footer and buttons.
    if (!campo)
        ConfigurarForm();
}

void TnCtrDMMovimentoBase::DadosMudaram(TnClientDataSet &dados)
{
    TnDMClientDataSet::DadosMudaram(dados);
    ConfigurarForm();
}

void TnCtrDMMovimentoBase::CriarBotao(TnFormulario &form, const QString &caption, const QString &hint, const QString &tecla,
                                      std::function<void()> acao)
{
    botoesDaLinha.push_back(&form.CriarToolButton(caption, hint, tecla, std::move(acao)));
    // The form may already be showing data, so the new button gets its proper state at once.
    ConfigurarForm();
}

void TnCtrDMMovimentoBase::DoFormDestroy()
{
    TnDMClientDataSet::DoFormDestroy();
    // The buttons go with the form; pointers kept here would be used by the next ConfigurarForm.
    botoesDaLinha.clear();
}

QString TnCtrDMMovimentoBase::ClasseDaIntegracao(const QStringList &tipos, const char *sufixo) const
{
    const QString nome = ClassName();
    // The name is cut after the first type found in it: "TnAbcXyz" with type "Abc" and suffix
    // "Fim" gives "TnAbcFim", and with no match "TnAbcXyzFim". The order of the list decides when
    // several types occur.
    for (const QString &tipo : tipos)
        if (const qsizetype inicio = nome.indexOf(tipo); inicio >= 0)
            return nome.left(inicio) + tipo + sufixo;
    return nome + sufixo;
}

void TnCtrDMMovimentoBase::InserirRegistro(TnDMClientDataSet &destino)
{
    TnEdicao edicao(destino.nClientDataSet, TnEdicao::Nova);
    SincronizeDataSetValues(nClientDataSet, destino.nClientDataSet);
    // The debit's key may have another name in its own registry, so it is set explicitly after the
    // copy.
    if (TField *chave = destino.nClientDataSet.FindField("ChaveDebito"))
        *chave = ChaveDebito();
    // Posting is what makes the window load its list, so all fields must be filled by now.
    edicao.Post();
}

void TnCtrDMMovimentoBase::Exibir(const QString &classe, const QString &oQue, const QString &tipoMovimento)
{
    TnDMClientDataSet *janela = PrepararDM(classe);
    if (!janela)
        throw Exception(QString("Não é possível chamar a %1.\r\nVerifique a permissão de acesso para %2").arg(oQue, classe));
    // The window is destroyed however the method ends, also when loading its list throws.
    const auto fim = qScopeGuard([janela] { DestruirDM(janela); });
    // This replaces the movement the window derived for itself. It has to come before CriarForm,
    // which takes the captions from it, and before the row is inserted, as the origin key depends
    // on it.
    if (auto *contabil = dynamic_cast<nCtrDMIntegracaoContabil_U::TnCtrDMIntegracaoContabil *>(janela))
        contabil->TipoMovimento = tipoMovimento;
    janela->CriarForm();
    InserirRegistro(*janela);
    ShowModal(*janela);
}

}
