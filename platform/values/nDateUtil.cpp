/*
 * Does calendar arithmetic on dates, cuts spans into assessment periods, and turns dates and
 * durations into text and back. Month arithmetic goes through one running month number, which
 * MesCorrido makes and PrimeiroDia turns back into a date, so the functions built on them needn't
 * handle the turn of the year. FormatDateTime and nStrToDateFmt walk the mask in loops of their
 * own, so a change to what a letter means has to be made in both. Nothing is kept between calls.
 */
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nVariant.h"
#include <algorithm>
#include <array>
#include <chrono>

namespace {

constexpr std::array<QStringView, 12> Meses{u"janeiro", u"fevereiro", u"março",    u"abril",   u"maio",     u"junho",
                                            u"julho",   u"agosto",    u"setembro", u"outubro", u"novembro", u"dezembro"};
// Sunday comes first, because FormatDateTime looks the name up with DayOfWeek(data) - 1.
constexpr std::array<QStringView, 7> Dias{u"domingo",      u"segunda-feira", u"terça-feira", u"quarta-feira",
                                          u"quinta-feira", u"sexta-feira",   u"sábado"};

// Numbers the months without gaps: March 2024 is 2024 * 12 + 2 = 24290, from which PrimeiroDia
// gets back the year 24290 / 12 = 2024 and the month 24290 % 12 + 1 = 3.
int MesCorrido(TDateTime data) { return YearOf(data) * 12 + MonthOf(data) - 1; }

TDateTime PrimeiroDia(int mesCorrido) { return EncodeDate(mesCorrido / 12, mesCorrido % 12 + 1, 1); }

/// Months for which a quotation holds, by TIPOCOTACAO; 0 for a day.
int MesesDaCotacao(int tipoCotacao)
{
    constexpr int Duracao[] = {0, 0, 1, 2, 3, 4, 6, 12};
    // A code outside the table counts as a day, just like code 1.
    return tipoCotacao >= 0 && tipoCotacao < int(std::size(Duracao)) ? Duracao[tipoCotacao] : 0;
}

}

TDateTime IncMonth(TDateTime data, int meses)
{
    // The clamp also keeps the sum within an int, whatever number of months is asked for.
    const TDateTime mes = PrimeiroDia(MesCorrido(data) + std::clamp(meses, -120'000, 120'000)); // beyond the calendar either way
    // One month after 31 January 2024, the target month ends on the 29th, so min(31, 29) gives 29
    // February.
    const int dia = std::min(DayOf(data), DayOf(EndOfTheMonth(mes)));
    return TDateTime::DePartes((mes + (dia - 1)).Partes() + data.Hora().Partes());
}

TDateTime StartOfTheMonth(TDateTime data) { return PrimeiroDia(MesCorrido(data)); }

TDateTime EndOfTheMonth(TDateTime data)
{
    constexpr int64_t Milesimo = 10;
    const int mes = MesCorrido(data);
    // December 9999 has no following month to step back from, so its last moment is written out.
    return mes == 9999 * 12 + 11 ? EncodeDateTime(9999, 12, 31, 23, 59, 59, 999)
                                 : TDateTime::DePartes(PrimeiroDia(mes + 1).Partes() - Milesimo);
}

// The division drops the remainder: 1 January 18:00 to 3 January 06:00 is 36 hours, which makes 1
// day.
int DaysBetween(TDateTime a, TDateTime b) { return int(std::abs(a.Partes() - b.Partes()) / TDateTime::PartesPorDia); }

int MonthsBetween(TDateTime a, TDateTime b) { return std::abs(MesCorrido(b) - MesCorrido(a)) + 1; }

// The day of the month plays no part: 31 January to 1 February is 1.
int MesesEntreDataInicialEFinal(TDateTime de, TDateTime ate) { return MesCorrido(ate) - MesCorrido(de); }

std::vector<TnPeriodo> GerarDataPeriodo(TDateTime de, TDateTime ate, int periodicidade)
{
    std::vector<TnPeriodo> periodos;
    // Each period starts on the day after the previous end, so there are no gaps or overlaps. When
    // de lies after ate the list stays empty, and periodicidade isn't even checked.
    for (TDateTime inicio = de.Data(); inicio <= ate.Data(); inicio = periodos.back().DataFinal + 1) {
        const int dia = DayOf(inicio);
        TDateTime fim = EndOfTheMonth(inicio).Data();
        switch (periodicidade) {
        // 5 to 25 January gives 5 to 10, 11 to 20 and 21 to 25: the last part of a month runs to
        // its end, here cut to ate.
        case nprDecendial: fim = dia <= 20 ? inicio + ((dia <= 10 ? 10 : 20) - dia) : fim; break;
        case nprQuinzenal: fim = dia <= 15 ? inicio + (15 - dia) : fim; break;
        case nprMensal: break;
        case nprSemanal: fim = inicio + (7 - DayOfWeek(inicio)); break; // ends on a Saturday
        default: throw Exception(QString("A periodicidade %1 não existe.").arg(periodicidade));
        }
        periodos.push_back({inicio, std::min(fim, ate.Data())});
    }
    return periodos;
}

int GerarQtdePeriodo(TDateTime de, TDateTime ate, int periodicidade) { return int(GerarDataPeriodo(de, ate, periodicidade).size()); }

TDateTime RetornaDataValidaCotacao(int tipoCotacao, TDateTime data)
{
    const int meses = MesesDaCotacao(tipoCotacao);
    // Each duration divides 12, so the blocks start afresh every January. For three months, May
    // 2024 is 24292, 24292 / 3 * 3 is 24291, and the result is 1 April 2024.
    return meses ? PrimeiroDia(MesCorrido(data) / meses * meses) : data.Data();
}

TDateTime RetornaProximaDataCotacao(int tipoCotacao, TDateTime data)
{
    const int meses = MesesDaCotacao(tipoCotacao);
    const TDateTime inicio = RetornaDataValidaCotacao(tipoCotacao, data);
    // The start is a first day whenever months are added, so IncMonth never has to shorten it.
    return meses ? IncMonth(inicio, meses) : inicio + 1;
}

QString FormatDateTime(const QString &mascara, TDateTime data)
{
    if (!data && mascara.contains(u'/') && mascara.contains(u'y', Qt::CaseInsensitive))
        return {};
    int ano, mes, dia, hora, minuto, segundo, milesimo;
    DecodeDate(data, ano, mes, dia);
    DecodeTime(data, hora, minuto, segundo, milesimo);
    const auto numero = [](int valor, qsizetype tamanho) { return QString("%1").arg(valor, int(tamanho), 10, QLatin1Char('0')); };

    QString texto;
    bool depoisDaHora = false; // "mm" behind the hours means minutes
    for (qsizetype i = 0; i < mascara.size();) {
        const QChar letra = mascara[i].toLower();
        qsizetype fim = i + 1;
        // Quoted text is copied without its marks and its letters aren't read as parts; a quote
        // left open takes the rest of the mask.
        if (letra == u'\'' || letra == u'"') {
            fim = mascara.indexOf(letra, fim);
            texto += QStringView(mascara).mid(i + 1, fim < 0 ? -1 : fim - i - 1);
            i = fim < 0 ? mascara.size() : fim + 1;
            continue;
        }
        while (fim < mascara.size() && mascara[fim].toLower() == letra)
            ++fim;
        const qsizetype tamanho = fim - i;
        i = fim;
        switch (letra.unicode()) {
        case u'y': texto += tamanho > 2 ? numero(ano, 4) : numero(ano % 100, 2); break;
        case u'm':
            if (depoisDaHora)
                texto += numero(minuto, tamanho);
            else
                texto += tamanho > 3 ? Meses[mes - 1].toString() : tamanho == 3 ? Meses[mes - 1].left(3).toString() : numero(mes, tamanho);
            break;
        case u'd': {
            const QStringView nome = Dias[DayOfWeek(data) - 1];
            texto += tamanho > 3 ? nome.toString() : tamanho == 3 ? nome.left(3).toString() : numero(dia, tamanho);
            break;
        }
        case u'h': texto += numero(hora, tamanho); break;
        case u'n': texto += numero(minuto, tamanho); break;
        case u's': texto += numero(segundo, tamanho); break;
        case u'z': texto += numero(milesimo, tamanho); break;
        // This continue skips the update of depoisDaHora below, so the ":" in "hh:mm" doesn't make
        // the minutes a month.
        default: texto += QStringView(mascara).mid(fim - tamanho, tamanho); continue;
        }
        depoisDaHora = letra == u'h';
    }
    return texto;
}

TDateTime nStrToDateFmt(const QString &mascara, const QString &texto)
{
    const auto falhar = [&] { throw EConvertError(QString("\"%1\" não é uma data na forma %2.").arg(texto, mascara)); };
    // Parts that the mask lacks keep these values, so "mm/yyyy" gives the first day of the month.
    int ano = 1899, mes = 1, dia = 1, hora = 0, minuto = 0, segundo = 0, milesimo = 0;
    const QString t = texto.trimmed();
    const auto ehDigito = [&](qsizetype n) { return n < t.size() && t[n] >= u'0' && t[n] <= u'9'; };
    bool depoisDaHora = false;
    qsizetype lido = 0;
    for (qsizetype i = 0; i < mascara.size();) {
        const QChar letra = mascara[i].toLower();
        int *const parte = letra == u'y' ? &ano
            : letra == u'm'              ? (depoisDaHora ? &minuto : &mes)
            : letra == u'd'              ? &dia
            : letra == u'h'              ? &hora
            : letra == u'n'              ? &minuto
            : letra == u's'              ? &segundo
            : letra == u'z'              ? &milesimo
                                         : nullptr;
        if (!parte) {
            // Any other character of the mask must stand in the text exactly, case included.
            if (lido >= t.size() || t[lido++] != mascara[i++])
                falhar();
            continue;
        }
        int tamanho = 0;
        for (; i < mascara.size() && mascara[i].toLower() == letra; ++i)
            ++tamanho;
        if (!ehDigito(lido))
            falhar();
        int valor = 0, digitos = 0;
        // A single letter still takes two digits, so "d/m/yyyy" reads both 5/3/2024 and
        // 15/12/2024. The upper limit is what separates the parts of "yyyymmdd", which has nothing
        // between them.
        for (; digitos < std::max(tamanho, 2) && ehDigito(lido); ++digitos, ++lido)
            valor = valor * 10 + t[lido].unicode() - u'0';
        // Short years fall between 1950 and 2049: 49 is 2049 and 50 is 1950.
        if (letra == u'y' && digitos <= 2)
            valor += valor < 50 ? 2000 : 1900;
        *parte = valor;
        depoisDaHora = letra == u'h';
    }
    // A further digit means that the last number was longer than the mask allows, as in
    // "31/12/20245" for "dd/mm/yyyy".
    if (ehDigito(lido))
        falhar();
    return EncodeDateTime(ano, mes, dia, hora, minuto, segundo, milesimo);
}

TDateTime StrToDateDef(const QString &texto, TDateTime padrao)
{
    try {
        const TDateTime data = Variant(texto).AsDateTime();
        // An empty date counts as no date, so it gives the default too.
        return data ? data : padrao;
    } catch (const EConvertError &) {
        return padrao;
    }
}

TDateTime RecuperarData(const QString &texto)
{
    try {
        // The cut to eight characters is needed: nStrToDateFmt refuses a digit right behind the
        // mask, and here the time follows.
        return nStrToDateFmt("yyyymmdd", texto.trimmed().left(8));
    } catch (const EConvertError &) {
        return {};
    }
}

QString ConverteSegundoEmHoraStr(int64_t segundos, const QString &formato)
{
    // The sign is set apart so that the parts stay positive: -90 gives "-00:01:30".
    const int64_t total = std::abs(segundos);
    const int64_t partes[] = {total / 3600, total / 60 % 60, total % 60};
    QString texto = segundos < 0 ? "-" : QString();
    for (qsizetype i = 0; i < formato.size();) {
        // The position in "hms" is also the index into partes; a "%" before anything else is
        // copied as it stands.
        const qsizetype parte = formato[i] == u'%' && i + 1 < formato.size() ? QStringView(u"hms").indexOf(formato[i + 1].toLower()) : -1;
        if (parte < 0) {
            texto += formato[i++];
            continue;
        }
        const QChar letra = formato[++i];
        int tamanho = 0;
        for (; i < formato.size() && formato[i] == letra; ++i)
            ++tamanho;
        texto += QString("%1").arg(partes[parte], std::min(tamanho, 2), 10, QLatin1Char('0'));
    }
    return texto;
}

QString ConverteMinutoEmHoraStr(int64_t minutos, const QString &formato) { return ConverteSegundoEmHoraStr(minutos * 60, formato); }

// A steady clock only runs forward, so setting the system's time during a process doesn't distort
// the duration.
TnTempo TempoInicio() { return {std::chrono::steady_clock::now().time_since_epoch() / std::chrono::nanoseconds(1)}; }

QString TempoFinal(TnTempo inicio)
{
    return ConverteSegundoEmHoraStr((TempoInicio().Nanossegundos - inicio.Nanossegundos) / 1'000'000'000);
}
