/*
 * Reads a work schedule and describes it in words, a line for each different timetable of each
 * week. SetCodigoEscala turns the joined rows into one TnEscalaDia per date, and ProcessarIgual
 * then marks the days that repeat an earlier one of their week. GetDescricao relies on those
 * marks: a day without one opens a line, and Rotulo gathers the days that point back to it.
 */
#include "nDadosEscala.h"
#include "nDateUtil.h"
#include "nFpaSFuncoes_U.h"
#include "nUtilDB.h"
#include <span>

using nFpaSFuncoes_U::FormatTime;

namespace nDadosEscala {
namespace {

using TnDias = std::span<const TnEscalaDia>;
// Weeks are blocks of seven entries counted from the first one, whatever weekday that is.
constexpr size_t Semana = 7;

QString PegaDiaDescricao(TDateTime data, int formato)
{
    // Format 3 shares the pattern of 4 and is cut at the hyphen below: "segunda-feira" gives
    // "segunda", while "sábado" has none and stays. A format outside 1 to 5 gets the full name.
    const QString texto = FormatDateTime(QStringList{"dd", "ddd", "dddd", "dddd", "dd/mm/yyyy"}.value(formato - 1, "dddd"), data);
    return formato == 3 ? texto.section(u'-', 0, 0) : texto;
}

/// Days in a row. Where others like them follow, a span would be hard to read among the commas: each day is named.
QString Trecho(TDateTime inicio, TDateTime fim, bool emLista, int formato)
{
    QStringList nomes;
    for (TDateTime dia = inicio; dia <= fim; dia += 1)
        nomes << PegaDiaDescricao(dia, formato);
    if (emLista || nomes.size() == 1)
        return nomes.join(", ");
    return nomes.first() + (nomes.size() == 2 ? " e " : " à ") + nomes.last();
}

/// The days that have the timetable of the first one, which are the rest of its week.
QString Rotulo(TnDias dias, int formato)
{
    const TnEscalaDia &primeiro = dias.front();
    const auto repete = [&](const TnEscalaDia &dia) { return &dia == &primeiro || dia.Igual == primeiro.Data; };
    const auto parecido = [&](const TnEscalaDia &dia) { return dia.TipoHorario == primeiro.TipoHorario; };
    QStringList trechos;
    for (auto inicio = dias.begin(); inicio != dias.end();) {
        const auto outro = std::find_if_not(inicio, dias.end(), repete);
        // With timetables 1113113 from a Monday, Thursday differs but Friday has the first day's
        // type again, so the first stretch is "seg, ter, qua"; the last one, with only Sunday
        // after it, is "sex e sáb". The test for the end comes first because outro + 1 needs an
        // element at outro.
        const bool emLista = outro != dias.end() && std::any_of(outro + 1, dias.end(), parecido);
        trechos << Trecho(inicio->Data, outro == dias.end() ? dias.back().Data : outro->Data - 1, emLista, formato);
        inicio = std::find_if(outro, dias.end(), repete);
    }
    return trechos.join(", ");
}

QString Horarios(const TnEscalaDia &dia)
{
    QStringList turnos;
    for (const TnTurno &turno : dia.Turnos)
        turnos << FormatTime(turno.Entrada, "0", "00") + " às " + FormatTime(turno.Saida, "0", "00");
    return turnos.isEmpty() ? dia.PegarTipoHorarioDescr() : turnos.join(" e das ");
}

}

void TnEscalaDia::addTurno(int entrada, int saida)
{
    if (std::ranges::find(Turnos, entrada, &TnTurno::Entrada) == Turnos.end())
        Turnos.push_back(TnTurno::New(entrada, saida));
}

QString TnEscalaDia::PegarTipoHorarioDescr() const
{
    return QStringList{"Normal", "Folga", "Feriado", "Compensado", "DSR"}.value(TipoHorario - 1);
}

void TnDadosEscala::SetCodigoEscala(int64_t escala)
{
    if (escala == codigo)
        return;
    // The outer joins keep a day whose timetable has no shifts or doesn't exist. Sorting by date
    // and then seq decides which shift addTurno keeps when two have the same entry time.
    const auto linhas = ExecutarSQL("select ed.Data, h.TipoHorario, hd.seq, hd.HoraEntrada, hd.HoraSaida from EscalaDetalhe ed "
                                    "left outer join Horario h on ed.CodigoHorario = h.CodigoHorario "
                                    "left outer join HorarioDetalhe hd on ed.CodigoHorario = hd.CodigoHorario "
                                    "where ed.CodigoEscala = :pCodigoEscala order by 1, 3, 2, 4 ",
                                    {escala});
    DiaEscala.clear();
    for (TnClientDataSet &l = *linhas; !l.Eof(); l.Next())
        AddTurno(l["DATA"].AsDateTime(), l["HORAENTRADA"].AsVariant(), l["HORASAIDA"].AsVariant(), int(l["TIPOHORARIO"].AsInteger()));
    ProcessarIgual();
    codigo = escala;
}

void TnDadosEscala::AddTurno(TDateTime data, const Variant &entrada, const Variant &saida, int tipoHorario)
{
    const auto achado = std::ranges::find(DiaEscala.rbegin(), DiaEscala.rend(), data, &TnEscalaDia::Data);
    TnEscalaDia &dia = achado == DiaEscala.rend() ? DiaEscala.emplace_back(TnEscalaDia::New(data, tipoHorario)) : *achado;
    if (!entrada.IsNull())
        dia.addTurno(int(entrada.AsInteger()), int(saida.AsInteger()));
}

void TnDadosEscala::ProcessarIgual()
{
    // The search starts at the week's first day, for i = 9 at 7, and stops at the first match, so
    // Igual points to a day that has no mark itself.
    for (size_t i = 0; i < DiaEscala.size(); ++i)
        for (size_t antes = i - i % Semana; antes < i && !DiaEscala[i].Igual; ++antes)
            if (DiaEscala[antes].Equals(DiaEscala[i]))
                DiaEscala[i].Igual = DiaEscala[antes].Data;
}

QString TnDadosEscala::GetDescricao(int formato) const
{
    QString texto;
    for (size_t i = 0; i < DiaEscala.size(); ++i)
        if (!DiaEscala[i].Igual) {
            // What is left of the week or of the schedule, whichever is shorter: for i = 7 of 8
            // days, min(7, 1) is 1.
            const TnDias resto = TnDias(DiaEscala).subspan(i, std::min(Semana - i % Semana, DiaEscala.size() - i));
            texto += Rotulo(resto, formato) + ": " + Horarios(DiaEscala[i]) + "\r\n";
        }
    return texto;
}

QString TnDadosEscala::GetDescricao(int64_t escala, int formato)
{
    TnDadosEscala dados;
    dados.SetCodigoEscala(escala);
    return dados.GetDescricao(formato);
}

}
