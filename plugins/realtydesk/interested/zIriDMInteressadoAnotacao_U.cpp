/*
 * Ties a note to an appointment in the agenda through two fields, CODIGOUSUARIOORIG and SEQAGENDA,
 * by which it is read, opened and concluded. Where there is no live appointment the note is posted
 * first; then the calendar gets two callbacks, IniciarCompromisso to fill the new one and
 * VincularCompromisso to write its key back into the note. Concluding writes straight to
 * AGENDAUSUARIO and then has the agenda load the month again. Apart from that, empty fields get
 * their defaults and a chosen property suggests its price.
 */
#include "zIriDMInteressadoAnotacao_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "realtymenuAgendar_U.h"
#include "zIriSFuncoes_U.h"

using namespace realtymenuAgendar_U;
using namespace zIriTipos;

namespace zIriDMInteressadoAnotacao_U {
namespace {

// User and number make the key together; whoever uses this passes the user's code first and the
// number after it.
const QString DaAgenda = "CODIGOUSUARIOORIG = :USUARIO and SEQAGENDA = :SEQ";

}

void TnMobDMInteressadoAnotacao::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // Each change of property writes the price anew, over a proposal that was already typed.
    Campo("CODIGOIMOVEL").OnChange = [this](TField &) { SugerirValorCompraLocacaoImovel(); };
}

void TnMobDMInteressadoAnotacao::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    if (ModuloAtivo(npmnLoc))
        Campo("VLRPROPOSTACOMPRALOC").DisplayLabel = ModuloAtivo(npmnVen) ? "Proposta Compra/Locação" : "Proposta Locação";
}

void TnMobDMInteressadoAnotacao::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.AlinharFrame("DATA", "SEQ");
    form.AlinharFrame("SEQAGENDA", "DATA");
    form.AlinharFrame("CODIGOUSUARIOORIG", "SEQAGENDA");
    form.AlinharFrame("VLRPROPOSTAPROPR", "VLRPROPOSTACOMPRALOC");
    form.CriarToolButton("Compromisso Agenda", "Compromisso Agenda", "F6", [this] { CompromissoAgendaClick(); }, "calendario");
}

void TnMobDMInteressadoAnotacao::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    if (campo || !nClientDataSet.Editando())
        return;
    if (Campo("DATA").IsNull())
        Campo("DATA") = PegarDataServidor(true);
    // The office is proposed for new notes only, and a selection of 0 proposes none; the date
    // above is filled in older notes too.
    if (nClientDataSet.State() == dsInsert && Campo("CODIGOESCRIT").IsNull())
        if (const int64_t escritorio = zIriSFuncoes_U::PegarCodigoEscritSelecao())
            Campo("CODIGOESCRIT") = escritorio;
}

void TnMobDMInteressadoAnotacao::SugerirValorCompraLocacaoImovel()
{
    const Variant escritorio = Campo("CODIGOESCRIT").AsVariant(), imovel = Campo("CODIGOIMOVEL").AsVariant();
    const QString tipo =
        PegarValorCampo("INTERESSADO", "TIPONEGOCIACAOCH", "CODIGOINTERESSADO = :INTERESSADO", {Campo("CODIGOINTERESSADO").AsVariant()})
            .AsString();
    // The price is kept by office and property, so without both the proposal stays as it is. An
    // interest that has rental among its kinds gets the rent, even if it would buy as well.
    if (!escritorio.IsNull() && !imovel.IsNull())
        Campo("VLRPROPOSTACOMPRALOC") = PegarValorCampo("IMOVELVALORES", CheckInInclusion(tnLocacao, tipo) ? "VLRLOCACAO" : "VLRVENDA",
                                                        "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL", {escritorio, imovel})
                                            .AsFloat();
}

// ---- the appointment

Variant TnMobDMInteressadoAnotacao::DoCompromisso(const QString &coluna) const
{
    return PegarValorCampo("AGENDAUSUARIO", coluna, DaAgenda, {Campo("CODIGOUSUARIOORIG").AsVariant(), Campo("SEQAGENDA").AsVariant()});
}

void TnMobDMInteressadoAnotacao::CompromissoAgendaClick()
{
    const bool concluido = DoCompromisso("CONCLUIDA").AsBoolean();
    // The second choice turns the present state round: a concluded appointment is reopened, an
    // open one concluded. Any other answer does nothing.
    switch (nInputQueryListBox("Compromisso Agenda", {"Compromisso", concluido ? "Reiniciar" : "Concluir"})) {
    case 0: CompromissoClick(); break;
    case 1: Concluir(!concluido); break;
    }
}

void TnMobDMInteressadoAnotacao::CompromissoClick()
{
    if (Campo("CODIGOINTERESSADO").IsNull())
        return;
    TnScheduler *calendario = Agenda().cxScheduler();
    if (!calendario)
        return;
    if (Campo("SEQAGENDA").IsNull() || DoCompromisso("SEQAGENDA").IsNull()) { // it may have been deleted in the agenda
        nClientDataSet.Post(); // a note that can't be saved would leave its appointment alone
        // Both callbacks use this module and its current note, so the module must stay and the
        // cursor must not move before the appointment is saved.
        calendario->CriarCompromisso([this](TnCompromisso &novo) { IniciarCompromisso(novo); },
                                     [this](TnCompromisso &gravado) { VincularCompromisso(gravado); });
        return;
    }
    // The number alone may be that of another user's appointment.
    const TDateTime inicio = DoCompromisso("DATAHORAINICIO").AsDateTime();
    // The search below sees only visible events, so the calendar first has to show the day.
    if (inicio)
        calendario->SelecionarDia(inicio.Data());
    // Number and start must both agree; without a match no dialog opens.
    for (const TnCompromisso &compromisso : calendario->VisibleEvents())
        if (compromisso.ID == Campo("SEQAGENDA").AsInteger() && compromisso.Start == inicio)
            return calendario->EditEventUsingDialog(compromisso);
}

void TnMobDMInteressadoAnotacao::IniciarCompromisso(TnCompromisso &compromisso) const
{
    const Variant pessoa =
        PegarValorCampo("INTERESSADO I join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = I.CODIGOPESSOAFIN", "P.CODIGOPESSOAFIN, P.NOME",
                        "I.CODIGOINTERESSADO = :INTERESSADO", {Campo("CODIGOINTERESSADO").AsVariant()});
    realtymenuAgendar_U::IniciarCompromisso(compromisso, "Interessado " + pessoa[1].AsString());
    // This office holds for a note without a property; with one it is replaced below.
    compromisso.CustomFields["CODIGOESCRIT"] = zIriSFuncoes_U::PegarCodigoEscritSelecao();
    compromisso.CustomFields["TIPOGRUPOPESSOA"] = zIriTipos::gpInteressado;
    compromisso.CustomFields["CODIGOPESSOAFIN"] = pessoa[0];
    if (!Campo("CODIGOIMOVEL").IsNull()) {
        compromisso.CustomFields["CODIGOESCRIT"] = Campo("CODIGOESCRIT").AsVariant(); // the code is that of its own office
        compromisso.CustomFields["CODIGOIMOVEL"] = Campo("CODIGOIMOVEL").AsVariant();
    }
}

void TnMobDMInteressadoAnotacao::VincularCompromisso(const TnCompromisso &compromisso)
{
    if (compromisso.ID <= 0)
        return;
    // The note was posted before the calendar opened, so it has to be put into edit again.
    nClientDataSet.Edit();
    Campo("SEQAGENDA") = compromisso.ID;
    Campo("CODIGOUSUARIOORIG") = nDMConexao.CodigoUsuario;
    nClientDataSet.Post();
}

void TnMobDMInteressadoAnotacao::Concluir(bool sim) const
{
    if (Campo("CODIGOINTERESSADO").IsNull())
        return;
    IAgendaUsuario &agenda = Agenda();
    // An update of no row means that there is no such appointment. A note that never had one ends
    // here too, since a comparison with null matches nothing.
    if (ExecutarSQLDireto(
            "update AGENDAUSUARIO set LABELCOR = :COR, CONCLUIDA = :CONCLUIDA where " + DaAgenda,
            {sim ? CorConcluido : CorAberto, sim ? "1" : "0", Campo("CODIGOUSUARIOORIG").AsVariant(), Campo("SEQAGENDA").AsVariant()})
        == 0)
        throw Exception(sim ? "Não foi possível concluir o compromisso!" : "Não foi possível reiniciar o compromisso!");
    const TDateTime inicio = DoCompromisso("DATAHORAINICIO").AsDateTime();
    if (TnScheduler *calendario = agenda.cxScheduler())
        calendario->SelecionarDia(inicio.Data());
    // The month is loaded with a day on either side: for 15 March 2024, from 29 February to 1
    // April. Data() cuts the time off the end of the month before the day is added.
    agenda.CarregarPeriodo(StartOfTheMonth(inicio) - 1, EndOfTheMonth(inicio).Data() + 1);
}

N_CLASSE(TnMobDMInteressadoAnotacao);

}
