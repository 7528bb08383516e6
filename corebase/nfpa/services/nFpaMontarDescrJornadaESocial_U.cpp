/*
 * Puts the working hours of schedules into words and keeps each text after its first use, either
 * on demand or for a whole list at once.
 */
#include "nFpaMontarDescrJornadaESocial_U.h"
#include "nDadosEscala.h"
#include <QStringList>

namespace nFpaMontarDescrJornadaESocial_U {

QString TnDescrJornadaESocial::MontarDescrHorario() const
{
    if (TipoJornada == 9)
        return "Jornada variável, conforme escala";
    // On one line, and weeks that repeat only once.
    QStringList linhas = nDadosEscala::TnDadosEscala::GetDescricao(CodigoEscala, 4).split("\r\n", Qt::SkipEmptyParts);
    linhas.removeDuplicates();
    return linhas.join("; ");
}

const QString &TnDescrJornadaESocial::PegarDescrHorario()
{
    // Made once: changing the schedule or the kind afterwards doesn't change the text.
    if (!descricao)
        descricao = MontarDescrHorario();
    return *descricao;
}

QString TnListaEscalaDescricao::PegarDescricao(const TnEscalaJornada &chave)
{
    // Searches by address, so an equal copy isn't found, and the added object has to stay alive
    // and in place.
    const auto achada = Lista.find(&chave);
    return achada == Lista.end() ? QString() : achada->second.PegarDescrHorario();
}

void TnListaEscalaDescricao::CarregarDescricoes()
{
    for (auto &[chave, descricao] : Lista)
        descricao.PegarDescrHorario();
}

}
