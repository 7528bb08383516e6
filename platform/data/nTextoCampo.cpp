// How a field's value looks on the screen, and how what a person typed becomes a value.
#include "nClientDataSet.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nPeriodoDigitado.h"
#include "nUtil.h"
#include "nUtilMascara.h"
#include <QRegularExpression>
#include <QScopeGuard>

namespace {

// Depends on the order in which TnFieldType lists its types, as do the other range tests on
// DataType here.
bool EhNumero(TnFieldType tipo) { return tipo >= ftSmallint && tipo <= ftFloat; }
bool MesAno(const TField &campo) { return campo.Definicao.TipoData == "ntdMesAno"; }
bool SoAno(const TField &campo) { return campo.Definicao.TipoData == "ntdAno"; }
/// A whole number of minutes, shown and typed as hours.
bool EmHoras(const TField &campo) { return campo.Definicao.TipoData == "ntdHoras"; }

QString MascaraData(const TField &campo, TDateTime valor)
{
    if (MesAno(campo))
        return "mm/yyyy";
    if (SoAno(campo))
        return "yyyy";
    // PartesPorDia / 1440 is one minute; a remainder means that there are seconds to show, as in
    // 14:30:15.
    const QString hora = valor.Partes() % (TDateTime::PartesPorDia / 1440) ? "hh:nn:ss" : "hh:nn";
    switch (campo.DataType) {
    case ftTime: return hora;
    case ftTimeStamp: return "dd/mm/yyyy " + hora;
    default: return "dd/mm/yyyy";
    }
}

// Two decimals give "#,##0.00" for display and "0.00" for editing. Whole numbers get no thousands
// separators in either case.
QString MascaraNumero(const TField &campo, bool display)
{
    if (campo.DataType == ftFloat)
        return display ? "#,##0.##########" : "0.##########";
    const QString inteiros = display && campo.DecimalCount ? "#,##0" : "0";
    return campo.DecimalCount ? inteiros + u'.' + QString(campo.DecimalCount, u'0') : inteiros;
}

/// The labels of the chosen values; a list of choices holds several, parted by ";".
QString NomesDosValores(const TField &campo, const QString &valor)
{
    // A value without a label stands for itself.
    const auto nome = [&](const QString &procurado) {
        for (const auto &[rotulo, guardado] : campo.Definicao.NomesValores)
            if (guardado == procurado)
                return rotulo;
        return procurado;
    };
    if (campo.Definicao.TipoControle != ntcCheckListBox)
        return nome(valor);
    QStringList nomes;
    for (const QString &um : valor.split(u';', Qt::SkipEmptyParts))
        nomes << nome(um.trimmed());
    return nomes.join(", ");
}

[[noreturn]] void Recusar(const QString &texto, const char *espera)
{
    throw EConvertError(QString("\"%1\" não é %2.").arg(texto.simplified(), QString::fromUtf8(espera)));
}

/// The numbers of a text as they were parted; one long number is parted by its digits.
std::vector<QString> Partir(const QString &numeros, std::initializer_list<int> tamanhos)
{
    std::vector<QString> partes;
    QString parte;
    // The added blank closes the last number, which would otherwise not be stored.
    for (const QChar c : numeros + u' ') {
        if (c.isDigit())
            parte += c;
        else if (!parte.isEmpty())
            partes.push_back(std::exchange(parte, {}));
    }
    if (partes.size() != 1)
        return partes;
    QString resto = partes.front();
    partes.clear();
    // With sizes 2, 2 and 4, "050324" becomes 05, 03 and 24, while "0503" gives just two parts.
    for (const int tamanho : tamanhos)
        if (!resto.isEmpty()) {
            partes.push_back(resto.left(tamanho));
            resto = resto.mid(tamanho);
        }
    // Surplus digits stay with the last part instead of being lost: as a time, "14301599" ends in
    // 1599 and is refused.
    if (!resto.isEmpty())
        partes.back() += resto;
    return partes;
}

// Missing minutes and seconds count as zero, so "14" is 14:00:00. texto serves the error message
// only.
TDateTime HoraDigitada(const QString &texto, const QString &hora)
{
    const auto partes = Partir(hora, {2, 2, 2});
    int valores[3] = {};
    for (size_t i = 0; i < std::min(partes.size(), std::size(valores)); ++i)
        valores[i] = partes[i].toInt();
    if (partes.empty() || partes.size() > 3 || valores[0] > 23 || valores[1] > 59 || valores[2] > 59)
        Recusar(texto, "uma hora válida");
    return EncodeTime(valores[0], valores[1], valores[2]);
}

// Returns an empty date for what makes no day; DataDigitada() turns that into an error.
TDateTime DiaDigitado(const TField &campo, const QString &dia)
{
    auto partes = SoAno(campo) ? Partir(dia, {4}) : Partir(dia, {2, 2, 4});
    if (MesAno(campo)) {
        // "05/03/2024" loses its day here. "032024" was parted into 03, 20 and 24, so it is parted
        // again into 03 and 2024.
        if (partes.size() == 3 && partes[2].size() == 4) // a whole date stands for its month
            partes.erase(partes.begin());
        else
            partes = Partir(dia, {2, 4});
    }
    // Puts in the parts that this kind of field leaves out: the year 2024 becomes 1, 1, 2024 and
    // the month 03/2024 becomes 1, 03, 2024.
    partes.insert(partes.begin(), SoAno(campo) ? 2 : MesAno(campo) ? 1 : 0, "1");
    if (partes.empty() || partes.size() > 3 || (partes.size() == 3 && partes[2].size() == 3))
        return {};
    const int numeroDia = partes[0].toInt(), mes = partes.size() > 1 ? partes[1].toInt() : 0;
    if (partes.size() > 1 && (mes == 0 || mes > 12))
        return {};
    // Without a year, the period being worked in decides which one is meant.
    if (partes.size() < 3)
        return TnPeriodoDigitado::Completar(numeroDia, mes);
    int ano = partes[2].toInt();
    // 49 becomes 2049 and 50 becomes 1950.
    if (partes[2].size() <= 2)
        ano += ano < 50 ? 2000 : 1900;
    TDateTime data;
    TryEncodeDate(ano, mes, numeroDia, data);
    return data;
}

/// Digits make a date, with or without signs between them: "5", "0503", "050324", "05032024", "5/3/24 1430". Parts that are
/// missing come from the period that one works in, or from today.
TDateTime DataDigitada(const TField &campo, const QString &texto)
{
    const char *espera = MesAno(campo) ? "um mês válido, como 11/2026" : "uma data válida";
    QString t = texto.simplified();
    // "5 3 24" becomes "5/3/24". In a field with a time, the first blank parts the day from the
    // time, so blanks must stay there.
    if (campo.DataType == ftDate && !t.contains(u':')) // blanks part days, months and years only
        t.replace(u' ', u'/');
    // Partir() skips whatever isn't a digit, so without this test "-5" would pass as 5.
    if (t.startsWith(u'-')
        || std::ranges::any_of(t, [](QChar c) { return !(c >= u'0' && c <= u'9') && !QStringView(u"/.-: ").contains(c); }))
        Recusar(texto, espera);
    if (campo.DataType == ftTime)
        return HoraDigitada(texto, t);

    const qsizetype espaco = t.indexOf(u' ');
    const TDateTime data = DiaDigitado(campo, espaco < 0 ? t : t.left(espaco));
    if (!data)
        Recusar(texto, espera);
    if (espaco < 0)
        return data;
    // A time typed into a plain date field must be valid, too, although it is then dropped.
    const TDateTime hora = HoraDigitada(texto, t.mid(espaco));
    return campo.DataType == ftTimeStamp ? TDateTime::DePartes(data.Partes() + hora.Partes()) : data;
}

}

// One for each thread. The constructor puts a new period in and the destructor puts the earlier
// one back, so these objects must be nested.
thread_local TnPeriodoDigitado::TnPeriodo TnPeriodoDigitado::periodo;

TnPeriodoDigitado::TnPeriodoDigitado(const TnPeriodo &novo) : antes(std::exchange(periodo, novo)) {}
TnPeriodoDigitado::~TnPeriodoDigitado() { periodo = antes; }

TnPeriodoDigitado::TnPeriodo TnPeriodoDigitado::PertoDe(TDateTime data)
{
    data = data ? data : Date();
    const int mes = MonthOf(data);
    // Day and month are sought from November of the year before in January and February, from
    // March in November and December, and from January otherwise. So in January 2025, "15/12"
    // means 2024, and in December 2024, "15/1" means 2025.
    return {StartOfTheMonth(data), EncodeDate(YearOf(data) - (mes <= 2), mes <= 2 ? 11 : mes >= 11 ? 3 : 1, 1)};
}

TnPeriodoDigitado::TnPeriodo TnPeriodoDigitado::Entre(TDateTime de, TDateTime ate, TDateTime mostrada)
{
    if (!de)
        return {};
    const TDateTime dia = PertoDe(mostrada).Dia;
    // An open period reaches to the end of this month, or to the date shown if that is later.
    TDateTime fim = ate ? ate : std::max(EndOfTheMonth(Date()).Data(), mostrada);
    if (de > IncMonth(Date(), -10)) // today's dates are typed behind last month's period, too
        fim = std::max(fim, StartOfTheMonth(Date()) - 1);
    // A lone day is sought from the month shown, but not before de, and at the latest one month
    // before the end: for March 2024, "5" stays in March even if May is shown. Day and month are
    // sought from de, held between twelve and ten months before the end. With de 01/01/2024 and
    // fim 31/12/2024 that is 01/01/2024; with de 01/03/2024 and fim 31/03/2024 it is 01/06/2023.
    return {std::max(de, ate ? std::min(dia, IncMonth(ate + 1, -1)) : dia),
            std::max(std::min(de, IncMonth(fim + 1, -10)), IncMonth(fim + 1, -12))};
}

// Finds the next such day from the start of the period on. From 10/03/2024, "12" is 12/03/2024 and
// "5" is 05/04/2024; with a month, counted from 01/03/2024, "5/2" is 05/02/2025.
TDateTime TnPeriodoDigitado::Completar(int dia, int mes)
{
    const auto qual = mes ? &TnPeriodo::DiaEMes : &TnPeriodo::Dia;
    // A period without this start falls back on the one around today.
    const TDateTime desde = periodo.*qual ? periodo.*qual : PertoDe().*qual;
    const int noMes = mes ? mes : MonthOf(desde);
    const bool passou = std::pair(noMes, dia) < std::pair(MonthOf(desde), DayOf(desde));
    // Counted from the first of the month, which every month has, and carried into the next year
    // where needed.
    const TDateTime inicio = IncMonth(EncodeDate(YearOf(desde), noMes, 1), !passou ? 0 : mes ? 12 : 1);
    TDateTime data;
    TryEncodeDate(YearOf(inicio), MonthOf(inicio), dia, data);
    return data;
}

void TnPeriodoDigitado::Usar(TField &data, std::function<TnPeriodo()> periodoDoCampo)
{
    data.OnSetText = [periodoDoCampo = std::move(periodoDoCampo)](TField &campo, const QString &texto) {
        // Asked at each input, so the period follows what the program shows at that moment.
        const auto [dia, diaEMes] = periodoDoCampo();
        // A start that the field leaves empty is taken from the period around it, which is read
        // before the constructor replaces it.
        const TnPeriodoDigitado digitado({dia ? dia : periodo.Dia, diaEMes ? diaEMes : periodo.DiaEMes});
        // Taken off for the call below, which would otherwise end up in this handler again without
        // end.
        const auto regra = std::exchange(campo.OnSetText, nullptr);
        // Puts the handler back even when SetText() throws. It must be declared after regra, which
        // it still needs when it runs.
        const auto voltar = qScopeGuard([&] { campo.OnSetText = regra; });
        campo.SetText(texto);
    };
}

namespace {

/// "8", "830", "0830", "8:30"; a duration may pass 24 hours.
int64_t MinutosDigitados(const QString &texto)
{
    // Both alternatives number their groups alike because of (?|. One or two digits are hours; in
    // longer numbers the last two are minutes, so "8" gives 480 and "830" gives 510.
    static const QRegularExpression forma("^(?|(\\d{1,2})|(\\d{1,6}):?([0-5]\\d))$");
    const auto partes = forma.match(texto);
    if (!partes.hasMatch())
        throw EConvertError(QString("\"%1\" não é uma hora válida.").arg(texto));
    return partes.captured(1).toLongLong() * 60 + partes.captured(2).toInt();
}

// Returns null for blank text and throws EConvertError for what doesn't fit. The tests go from the
// particular to the general: labels and hours must come before the plain reading of their type.
Variant ValorDigitado(const TField &campo, const QString &texto)
{
    const TnFieldDefinicao &definicao = campo.Definicao;
    if (texto.trimmed().isEmpty())
        return {};
    // A typed label stands for its stored value, whatever the field's type.
    for (const auto &[rotulo, guardado] : definicao.NomesValores)
        if (!rotulo.compare(texto.trimmed(), Qt::CaseInsensitive))
            return guardado;
    if (campo.DataType == ftBoolean)
        return texto;
    if (EmHoras(campo))
        return MinutosDigitados(texto.trimmed());
    if (EhNumero(campo.DataType)) {
        static const QRegularExpression moeda("^([+-]?) ?R\\$ ?");
        // Keeps a sign before the currency: "-R$ 5,00" becomes "-5,00".
        const QString semMoeda = texto.simplified().replace(moeda, "\\1"); // as other programs show amounts
        // Also run for whole numbers, whose text is returned further down: it checks the text and
        // finds decimals.
        const double numero = StrToFloat(semMoeda);
        if (campo.DataType <= ftLargeint && numero != std::floor(numero))
            throw EConvertError(QString("O campo \"%1\" não tem casas decimais.").arg(campo.Caption()));
        // Long codes have more digits than a double keeps.
        return campo.DataType <= ftLargeint ? Variant(QString(semMoeda).remove(u'.').section(u',', 0, 0)) : Variant(numero);
    }
    if (campo.DataType >= ftDate && campo.DataType <= ftTimeStamp)
        return DataDigitada(campo, texto);
    QString valor = texto;
    if (!definicao.EditMask.isEmpty()) {
        if (!ValidarConteudoMascara(valor, definicao.EditMask)) {
            static const QRegularExpression lugar("[09cC]");
            throw EConvertError(QString("\"%1\" não tem a forma %2.")
                                    .arg(texto.trimmed(), PegarAnteriorToken(definicao.EditMask, ";").replace(lugar, "_")));
        }
        // A "0" in the second part of the mask means that its fixed signs aren't stored.
        const bool semLiterais = definicao.EditMask.section(u';', 1, 1) == "0";
        valor = semLiterais ? RemoveEditFormat(valor, definicao.EditMask) : FormatarConteudoMascara(valor, definicao.EditMask);
    }
    return definicao.CharCase == ecUpperCase ? valor.toUpper() : definicao.CharCase == ecLowerCase ? valor.toLower() : valor;
}

/// What is copied from a web page may have letters that nobody sees, which can't be stored, and blanks that no search finds.
QString ComoSeVe(QString texto)
{
    // Zero-width spaces and soft hyphens are of this category.
    texto.removeIf([](QChar c) { return c.category() == QChar::Other_Format; });
    // Turns a no-break space, among others, into a plain blank.
    std::ranges::replace_if(texto, [](QChar c) { return c.category() == QChar::Separator_Space; }, QChar(u' '));
    return texto;
}

QString TextoDoValor(const TField &campo, bool display)
{
    const TnFieldDefinicao &definicao = campo.Definicao;
    if (campo.IsNull())
        return {};
    if (campo.DataType == ftBlob)
        return display ? "(conteúdo)" : QString(); // bytes are not fetched to be named
    // Eight signs whatever the value, so that its length doesn't show.
    if (display && !definicao.PasswordChar.isEmpty())
        return QString(8, definicao.PasswordChar[0]);
    // When edited, a list of choices keeps its stored values, such as "1;3", because
    // ValorDigitado() recognises just one label as a whole.
    if (!definicao.NomesValores.empty() && (display || definicao.TipoControle != ntcCheckListBox))
        return NomesDosValores(campo, campo.AsString());
    if (EmHoras(campo))
        return ConverteMinutoEmHoraStr(campo.AsInteger());
    if (EhNumero(campo.DataType)) {
        // Display only: its additions might not be readable when the text is typed back.
        if (display && !campo.DisplayFormat.isEmpty())
            return FormatFloat(campo.DisplayFormat, campo.AsFloat());
        return campo.DataType <= ftLargeint ? QString::number(campo.AsInteger())
                                            : FormatFloat(MascaraNumero(campo, display), campo.AsFloat());
    }
    if (campo.DataType >= ftDate && campo.DataType <= ftTimeStamp) {
        const TDateTime valor = campo.AsDateTime();
        return FormatDateTime(display && !campo.DisplayFormat.isEmpty() ? campo.DisplayFormat : MascaraData(campo, valor), valor);
    }
    return definicao.EditMask.isEmpty() ? campo.AsString() : FormatarConteudoMascara(campo.AsString(), definicao.EditMask);
}

}

QString TField::Text(bool display) const
{
    QString texto = TextoDoValor(*this, display);
    // Gets the finished text and may replace it. The handler takes a field that can be changed,
    // hence the cast.
    if (OnGetText)
        OnGetText(const_cast<TField &>(*this), texto, display);
    return texto;
}

void TField::SetText(const QString &texto)
{
    // The handler takes over the whole input and has to store the value itself, as the one from
    // Usar() does by calling SetText() again.
    if (OnSetText) {
        OnSetText(*this, texto);
        return;
    }
    Variant valor;
    try {
        valor = ValorDigitado(*this, ComoSeVe(texto));
    } catch (const EConvertError &erro) {
        // Ties the error to this field. SetValue() stands outside the try block, so its own errors
        // pass unchanged.
        throw EnField(*this, erro.Message());
    }
    SetValue(valor);
}

bool TField::Contem(const QString &parte, bool noInicio) const
{
    const auto testar = [&](QByteArrayView texto, const QString &procurado) {
        const QByteArray bytes = procurado.toUtf8();
        return noInicio ? ComecaSemCaixa(texto, bytes) : ContemSemCaixa(texto, bytes);
    };
    const TnColunaMem &valores = dataSet.Coluna(*this);
    // Both sides go through the same reduction, so it makes no difference whether the mask's signs
    // are typed.
    if (!Definicao.EditMask.isEmpty())
        return testar(LimparStrToAlphaNumeric(AsString()).toUtf8(), LimparStrToAlphaNumeric(parte));
    // Where the text shown may differ from the stored one, the shown one is searched.
    if (DataType != ftString || Calculado || OnGetText || !Definicao.NomesValores.empty())
        return testar(Text().toUtf8(), parte);
    // Reads the stored bytes without copying them. Without a row or with a null nothing is found,
    // not even an empty part.
    return !dataSet.SemLinha() && !valores.Nula(dataSet.linha) && testar(valores.Texto(dataSet.linha).Bytes(), parte);
}
