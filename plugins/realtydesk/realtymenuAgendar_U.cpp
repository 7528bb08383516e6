/*
 * Enters visits to properties in the user's agenda. AgendarVisita gets the agenda from Agenda and
 * hands its calendar a callback, which fills the appointment with the general values of
 * IniciarCompromisso first and then with the place and the codes of the visit.
 */
#include "realtymenuAgendar_U.h"
#include "nDMPowerParam.h"

namespace realtymenuAgendar_U {

IAgendaUsuario &Agenda()
{
    TnDM &modulo = ExigirDM("TnOrgDMAgendaUsuario");
    auto *agenda = dynamic_cast<IAgendaUsuario *>(&modulo);
    if (!agenda)
        FaltaDM(modulo.ClassName());
    modulo.CriarForm();
    return *agenda;
}

void IniciarCompromisso(TnCompromisso &compromisso, const QString &caption)
{
    compromisso.State = 3;
    compromisso.LabelColor = CorAberto;
    compromisso.Start = Now();
    compromisso.Finish = TDateTime::DePartes(compromisso.Start.Partes() + EncodeTime(0, 30, 0).Partes());
    compromisso.Caption = caption;
}

void AgendarVisita(const TnpqPowerParam &processo, int64_t escritorio, int64_t imovel, const QString &titulo, const QString &local)
{
    TnScheduler *calendario = Agenda().cxScheduler();
    if (!calendario)
        return;
    calendario->CriarCompromisso([&](TnCompromisso &visita) {
        IniciarCompromisso(visita, "Imóvel: " + titulo);
        visita.Location = local;
        visita.CustomFields["CODIGOESCRIT"] = escritorio;
        visita.CustomFields["CODIGOIMOVEL"] = imovel;
        // Type and code of the person are set together or not at all; a code of 0 or less counts
        // as no person.
        if (const int64_t pessoa = processo.Param("pCodigoPessoaFin").AsInteger(); pessoa > 0) {
            visita.CustomFields["TIPOGRUPOPESSOA"] = processo.Param("pTipoPessoa").AsInteger();
            visita.CustomFields["CODIGOPESSOAFIN"] = pessoa;
        }
    });
}

}
