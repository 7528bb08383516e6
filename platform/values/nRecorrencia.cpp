/*
 * Turns a repetition rule into text and back, and finds which occurrences fall into a span of time
 * without walking through them. Inicio computes one occurrence from its index, ContarAntes
 * reverses that by division, and Entre limits two such counts by number and last day.
 */
#include "nRecorrencia.h"
#include "nDateUtil.h"
#include <QRegularExpression>

namespace {

// In the order of TnUnidade, whose values are the indexes here; the letters in Ler follow the same
// order.
constexpr struct {
    char Letra;
    int Dias, Meses;
} Unidades[] = {{'D', 1, 0}, {'S', 7, 0}, {'M', 0, 1}, {'A', 0, 12}};

}

QString TnRecorrencia::Texto() const
{
    return QString("%1;%2;%3;%4").arg(Unidades[Unidade].Letra).arg(Intervalo).arg(Vezes).arg(Ate ? FormatDateTime("yyyymmdd", Ate) : "");
}

std::optional<TnRecorrencia> TnRecorrencia::Ler(const QString &texto)
{
    static const QRegularExpression forma(R"(^([DSMA]);([1-9]\d{0,2});(\d{1,4});(\d{8})?$)");
    const QRegularExpressionMatch partes = forma.match(texto);
    if (!partes.hasMatch())
        return {};
    return TnRecorrencia{TnUnidade(QString("DSMA").indexOf(partes.captured(1))), partes.captured(2).toInt(), partes.captured(3).toInt(),
                         RecuperarData(partes.captured(4))};
}

TDateTime TnRecorrencia::Inicio(TDateTime primeira, int indice) const
{
    const auto &unidade = Unidades[Unidade];
    return unidade.Dias ? primeira + indice * Intervalo * unidade.Dias : IncMonth(primeira, indice * Intervalo * unidade.Meses);
}

/// How many would begin before the moment if the series had no end. It takes no longer for an old series.
int TnRecorrencia::ContarAntes(TDateTime primeira, TDateTime momento) const
{
    if (momento <= primeira)
        return 0;
    const auto &unidade = Unidades[Unidade];
    const int indice = unidade.Dias ? int(momento.Trunc() - primeira.Trunc()) / (Intervalo * unidade.Dias)
                                    : MesesEntreDataInicialEFinal(primeira, momento) / (Intervalo * unidade.Meses);
    // The division ignores the hour. Weekly from the 1st at 10:00 up to the 15th at 9:00 gives
    // index 2, which begins too late, so the count stays 2.
    return indice + (Inicio(primeira, indice) < momento);
}

std::pair<int, int> TnRecorrencia::Entre(TDateTime primeira, TDateTime de, TDateTime ate) const
{
    // One smallest part later, because ContarAntes leaves out an occurrence at the moment itself.
    int fim = ContarAntes(primeira, TDateTime::DePartes(ate.Partes() + 1));
    if (Vezes > 0)
        fim = std::min(fim, Vezes);
    if (Ate)
        fim = std::min(fim, ContarAntes(primeira, Ate.Data() + 1));
    // Nothing in the span gives two equal numbers, never a first one behind the end.
    return {std::min(ContarAntes(primeira, de), fim), fim};
}
