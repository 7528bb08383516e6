/*
 * Shows one appointment as a set of dialog fields and turns the fields back into an appointment.
 * Editar keeps a copy in Event, lets InitializeControls create and fill the fields, and then shows
 * the dialog. On closing, IsValid checks the fields, UpdateEventValuesFromControls writes them
 * into a fresh copy, and the caller's function saves it or refuses. While the dialog is open, each
 * change of a field may shift the end along with the start and switches dependent fields on or
 * off. inicioMostrado serves both as the last known start and as the sign that all fields exist.
 */
#include "nEditorCompromisso.h"
#include "nRecorrencia.h"

namespace {

TnPropriedades Opcoes(const char *caption, const VariantList &opcoes, bool exigida = true)
{
    return {{"Tipo", "TnIntegerField"}, {"DisplayLabel", caption}, {"NomesValores", opcoes}, {"Required", exigida}};
}

TnPropriedades Numero(const char *caption, int maximo)
{
    return {{"Tipo", "TnIntegerField"}, {"DisplayLabel", caption}, {"MinValue", 1}, {"MaxValue", maximo}, {"MaxLength", 4}};
}

// The time fields show no seconds, so they are cut off here: 18:20:45 becomes 18:20. Otherwise a
// hidden remainder would still count when start and end are compared.
TDateTime EmMinutos(TDateTime momento)
{
    const int64_t minuto = EncodeTime(0, 1, 0).Partes();
    return TDateTime::DePartes(momento.Partes() / minuto * minuto);
}

}

std::vector<std::pair<QString, int>> &RotulosCompromisso()
{
    // One list for the whole program, made on the first call. Callers get a reference, so an added
    // label appears in the editors opened later.
    static std::vector<std::pair<QString, int>> rotulos = {{"Importante", 0x8A9BF5}, {"Negócios", 0xF0C49A}, {"Pessoal", 0xF0B8D8}};
    return rotulos;
}

bool TnEditorCompromisso::Editar(const TnCompromisso &compromisso, const std::function<bool(TnCompromisso &)> &gravar)
{
    Event = compromisso;
    Grava = true;
    InitializeControls();
    OnCloseQuery = [&] {
        IsValid();
        // Starting from Event keeps the values that have no field here. A refused attempt changes
        // only this copy, so the next one starts afresh.
        TnCompromisso editado = Event;
        UpdateEventValuesFromControls(editado);
        if (!gravar(editado))
            Abort();
    };
    return ShowModal();
}

void TnEditorCompromisso::InitializeControls()
{
    // Set before CriarControles, so that an heir can call PermitirRecorrencia there without its
    // answer being overwritten.
    podeRepetir = !Event.EhOcorrencia();
    AddParam("pAssunto", {{"DisplayLabel", "Assunto"}, {"Size", 100}}) = Event.Caption;
    AddParam("pLocal", {{"DisplayLabel", "Local"}, {"Size", 100}}) = Event.Location;
    CriarControles();

    const auto momento = [this](const char *data, const char *hora, const char *caption, TDateTime valor) {
        AddParam(data, {{"Tipo", "TnDateField"}, {"DisplayLabel", caption}, {"Required", true}}) = valor.Data();
        AddParam(hora, {{"Tipo", "TnTimeField"}, {"DisplayLabel", "às"}, {"DisplayFormat", "hh:nn"}}) = EmMinutos(valor).Hora();
    };
    momento("pDataInicio", "pHoraInicio", "Início", Event.Start);
    momento("pDataFim", "pHoraFim", "Término", Event.Finish);
    AddParam("pDiaInteiro", Opcoes("Dia inteiro", {"Não=0", "Sim=1"})) = int(Event.AllDay);
    AddParam("pEstado", Opcoes("Mostrar como", {"Livre=0", "Provisório=1", "Ocupado=2", "Fora do escritório=3"})) = Event.State;

    VariantList rotulos;
    Variant rotulo;
    // Each option carries its colour as a decimal number, such as "Importante=9083893". A colour
    // that isn't in the list leaves the field empty, and an empty field is saved as CorPadrao.
    for (const auto &[nome, cor] : RotulosCompromisso()) {
        rotulos.push_back(QString("%1=%2").arg(nome).arg(cor));
        if (cor == Event.LabelColor)
            rotulo = cor;
    }
    AddParam("pRotulo", Opcoes("Rótulo", rotulos, false)) = rotulo;
    CriarRecorrencia();
    AddParam("pMensagem", {{"DisplayLabel", "Mensagem"}, {"Size", 2000}, {"TipoControle", "ntcMemo"}}) = Event.Message;
    // Must stay last: it reads the start fields, and from here on changes of fields are acted
    // upon.
    inicioMostrado = Inicio();
}

void TnEditorCompromisso::CriarRecorrencia()
{
    // Without a rule the unit stays empty, which is how Repete knows that nothing recurs. A count
    // or final date of zero in the rule is shown as an empty field as well.
    const auto regra = TnRecorrencia::Ler(Event.RecurrenceInfo);
    AddParam("pRepetir", Opcoes("Recorrência", {"Diária=0", "Semanal=1", "Mensal=2", "Anual=3"}, false)) =
        regra ? Variant(regra->Unidade) : Variant();
    AddParam("pIntervalo", Numero("a cada", TnRecorrencia::MaiorIntervalo)) = regra ? regra->Intervalo : 1;
    AddParam("pVezes", Numero("Ocorrências", TnRecorrencia::MaiorVezes)) = regra && regra->Vezes ? Variant(regra->Vezes) : Variant();
    AddParam("pAte", {{"Tipo", "TnDateField"}, {"DisplayLabel", "ou até"}}) = regra && regra->Ate ? Variant(regra->Ate) : Variant();
}

void TnEditorCompromisso::AntesConfigurar(TnFormulario &form)
{
    TnFrmDlgScrollBox::AntesConfigurar(form);
    form.AlinharFrame("pHoraInicio", "pDataInicio");
    form.AlinharFrame("pHoraFim", "pDataFim");
    form.AlinharFrame("pIntervalo", "pRepetir");
    form.AlinharFrame("pAte", "pVezes");
}

void TnEditorCompromisso::ConfigurarControles(TnFormulario &form)
{
    TnFrmDlgScrollBox::ConfigurarControles(form);
    // Gives the controls their first state, including a PermitirRecorrencia that came too early
    // for Habilitar to act on.
    Habilitar();
}

void TnEditorCompromisso::npqPowerParamParamChange(TnpqParamItem)
{
    if (!inicioMostrado)
        return;
    // The end follows the start.
    if (const TDateTime inicio = Inicio(); Param("pDataInicio").AsDate() && inicio != inicioMostrado) {
        // Keeps the duration: when 9:00 to 10:00 gets a start of 11:30, the end becomes 12:30. The
        // exchange stores the new start before the end fields are written, so a change reported by
        // them finds no difference and doesn't shift the end twice.
        const TDateTime fim = TDateTime::DePartes(Fim().Partes() + inicio.Partes() - std::exchange(inicioMostrado, inicio).Partes());
        if (Param("pDataFim").AsDate()) {
            Param("pDataFim") = fim.Data();
            Param("pHoraFim") = fim.Hora();
        }
    }
    Habilitar();
}

void TnEditorCompromisso::PermitirRecorrencia(bool sim)
{
    // An occurrence stays without recurrence even when the caller allows it.
    podeRepetir = sim && !Event.EhOcorrencia();
    Habilitar();
}

void TnEditorCompromisso::Habilitar()
{
    if (!inicioMostrado)
        return;
    // The hours are only disabled, not emptied, so they are still there when the whole-day option
    // is taken back.
    for (const char *hora : {"pHoraInicio", "pHoraFim"})
        EdEnabledField(hora, !Param("pDiaInteiro").AsBoolean());
    EdEnabledField("pRepetir", podeRepetir);
    for (const char *parte : {"pIntervalo", "pVezes", "pAte"})
        EdEnabledField(parte, Repete());
}

bool TnEditorCompromisso::Repete() const { return podeRepetir && !Campo("pRepetir").IsNull(); }

TDateTime TnEditorCompromisso::Momento(const char *data, const char *hora) const
{
    // Data and Hora take just the day from one field and just the time from the other.
    return TDateTime::DePartes(Param(data).AsDate().Data().Partes() + Campo(hora).AsDateTime().Hora().Partes());
}

void TnEditorCompromisso::IsValid()
{
    // For whole days only the dates count, so 14:00 to 9:00 on the same day passes. Otherwise the
    // hours count too, and an end equal to the start is allowed.
    if (Param("pDiaInteiro").AsBoolean() ? Fim().Data() < Inicio().Data() : Fim() < Inicio())
        throw EnField("pDataFim", "O término não pode ser anterior ao início.");
    if (Repete() && Param("pAte").AsDate() && Param("pAte").AsDate() < Inicio().Data())
        throw EnField("pAte", "A recorrência não pode terminar antes do início.");
}

void TnEditorCompromisso::UpdateEventValuesFromControls(TnCompromisso &compromisso)
{
    compromisso.Caption = Param("pAssunto").AsString();
    compromisso.Location = Param("pLocal").AsString();
    compromisso.Message = Param("pMensagem").AsString();
    compromisso.AllDay = Param("pDiaInteiro").AsBoolean();
    compromisso.Start = compromisso.AllDay ? Inicio().Data() : Inicio();
    // A whole-day appointment ends at 23:59:59 of its last day, not at the next midnight, which
    // would belong to the day after.
    compromisso.Finish = compromisso.AllDay ? TDateTime::DePartes(Fim().Data().Partes() + EncodeTime(23, 59, 59).Partes()) : Fim();
    compromisso.State = int(Param("pEstado").AsInteger());
    compromisso.LabelColor = int(Param("pRotulo").AsInteger(TnCompromisso::CorPadrao));
    // Cleared first, so an appointment whose recurrence was emptied or isn't permitted loses its
    // old rule.
    compromisso.RecurrenceInfo.clear();
    if (Repete())
        compromisso.RecurrenceInfo =
            TnRecorrencia{TnRecorrencia::TnUnidade(Param("pRepetir").AsInteger()), int(Param("pIntervalo").AsInteger(1)),
                          int(Param("pVezes").AsInteger()), Param("pAte").AsDate()}
                .Texto();
}
