/*
 * Checks how typed text becomes a field value and how that value is shown again, in Brazilian
 * notation. TFicha supplies one open row with a field for each kind of input, and the tests push
 * tables of cases through SetText, AsString, Text and Contem. Short dates depend on the current
 * day and on the period in force, so those tests fix the clock first and release it at the end.
 * Refused text must raise EnField and leave no value behind.
 */
#include "nClientDataSet.h"
#include "nDateTime.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nPeriodoDigitado.h"

namespace {

/// One row with a field of each kind that a person types into.
struct TFicha : TnClientDataSet {
    TFicha()
    {
        // CODIGO has no special type here, so a test can turn it into an hours field.
        FieldDefs = {{"CODIGO", ftLargeint}, {"VALOR", ftFMTBcd, 15, 2}, {"INDICE", ftFloat},      {"DATA", ftDate},
                     {"MES", ftDate},        {"MOMENTO", ftTimeStamp},   {"HORA", ftTime},         {"CEP", ftString, 10},
                     {"FONE", ftString, 20}, {"SIGLA", ftString, 2},     {"BAIXADO", ftString, 1}, {"TIPOS", ftString, 10},
                     {"DIA", ftSmallint},    {"NOME", ftString, 20}};
        // The fields must exist before their definitions can be set by name. In the masks, the 1
        // in the middle keeps the punctuation in the stored value, as in 80.010-000, and the 0
        // stores the bare digits, as in 4133334444.
        CreateDataSet();
        (*this)["MES"].Definicao.TipoData = "ntdMesAno";
        (*this)["CEP"].Definicao.EditMask = "99.999-999;1;_";
        (*this)["FONE"].Definicao.EditMask = "(99) 9999-9999;0;_";
        (*this)["SIGLA"].Definicao.CharCase = ecUpperCase;
        (*this)["DIA"].DisplayFormat = "00";
        for (const char *campo : {"BAIXADO", "TIPOS"})
            (*this)[campo].Definicao.NomesValores = {{"Sim", "1"}, {"Não", "0"}};
        (*this)["TIPOS"].Definicao.TipoControle = ntcCheckListBox;
        // SetText needs a row being edited, and the appended one stays open for the tests.
        Append();
    }
};

}

TEST(FieldText, MinutesAreTypedAndShownAsHours)
{
    TFicha ficha;
    TField &tempo = ficha["CODIGO"];
    tempo.Definicao.TipoData = "ntdHoras";
    // The last two digits are minutes once there are more than two: "830" is 8 * 60 + 30 = 510.
    // Hours may pass 24, so "44:05" is 44 * 60 + 5 = 2645.
    for (const auto &[digitado, minutos, mostrado] :
         {std::tuple{"8", 480, "08:00"}, {"830", 510, "08:30"}, {"0015", 15, "00:15"}, {"44:05", 2645, "44:05"}}) {
        tempo.SetText(digitado);
        EXPECT_EQ(tempo.AsInteger(), minutos);
        EXPECT_EQ(tempo.Text(false), mostrado);
    }
    // Minutes end at 59; 8:60 is not carried over to 9:00.
    EXPECT_THROW(tempo.SetText("8:60"), EnField);
}

TEST(FieldText, AShortDateIsTheFirstSuchDayFromWhereItsFieldBegins)
{
    TFicha cds;
    using TDigitado = TnPeriodoDigitado;
    const auto em = [](int dia, int mes, int ano) { return EncodeDate(ano, mes, dia); };
    const TDateTime marco = em(10, 3, 2026), junho = em(20, 6, 2026), dezembro = em(28, 12, 2026), janeiro = em(5, 1, 2027);
    // Sets the same first day for both kinds of short text, a day alone and a day with a month.
    const auto desde = [](TDateTime dia) { return TDigitado::TnPeriodo{dia, dia}; };
    // A range across New Year, so that the day alone decides the month and the year: 20 falls in
    // December 2026 and 10 in January 2027.
    const auto quinzenas = TDigitado::Entre(em(16, 12, 2026), em(15, 1, 2027), {});
    // Without a period, a lone day falls in the month of the clock, and a day with a month takes
    // the year that suits the clock. With a first day, the search goes forward and includes that
    // day: from 30/04/2026, "30" is that same day but "29" is 29/05/2026. An empty value means
    // that the text is refused, as 29/2 is from 01/03/2026, because the following February has no
    // such day.
    const struct {
        TDateTime hoje;
        TDigitado::TnPeriodo periodo;
        const char *digitado, *valor;
    } casos[] = {
        {junho, {}, "15", "15/06/2026"},
        {junho, {}, "31", ""}, // June has none
        {marco, {}, "28/12", "28/12/2026"},
        {janeiro, {}, "28/12", "28/12/2026"}, // around New Year
        {janeiro, {}, "31/10", "31/10/2027"},
        {dezembro, {}, "5/1", "05/01/2027"},
        {dezembro, {}, "1/3", "01/03/2026"},
        {dezembro, {}, "29/2", ""},
        {marco, TDigitado::PertoDe(em(31, 12, 2024)), "31", "31/12/2024"}, // what is shown
        {marco, TDigitado::PertoDe(em(31, 12, 2024)), "28/2", "28/02/2025"},

        {junho, desde(em(1, 2, 2026)), "28", "28/02/2026"},
        {junho, desde(em(30, 4, 2026)), "30", "30/04/2026"},
        {junho, desde(em(30, 4, 2026)), "29", "29/05/2026"},
        {junho, desde(em(31, 1, 2027)), "30/1", "30/01/2028"},
        {junho, desde(em(1, 3, 2027)), "29/2", "29/02/2028"},
        {junho, desde(em(1, 3, 2026)), "29/2", ""},
        {junho, {.DiaEMes = em(1, 2, 2028)}, "15", "15/06/2026"},

        {junho, TDigitado::Entre(em(1, 3, 2024), em(31, 3, 2024), {}), "15", "15/03/2024"}, // one works in it
        {junho, TDigitado::Entre(em(1, 3, 2024), em(31, 3, 2024), {}), "15/2", "15/02/2024"},
        {junho, TDigitado::Entre(em(1, 1, 2025), em(31, 12, 2026), em(10, 5, 2025)), "15", "15/05/2025"},
        {junho, TDigitado::Entre(em(1, 1, 2025), em(31, 12, 2026), {}), "31/12", "31/12/2026"},
        {dezembro, quinzenas, "20", "20/12/2026"},
        {dezembro, quinzenas, "10", "10/01/2027"},
    };
    for (const auto &caso : casos) {
        FixarRelogio(caso.hoje);
        // The period is not handed to SetText; it counts while this object lives, which is until
        // the end of each case.
        const TnPeriodoDigitado periodo(caso.periodo);
        // Cleared so that a refused text compares as empty and not as the date of the case before.
        cds["DATA"].Clear();
        try {
            cds["DATA"].SetText(caso.digitado);
        } catch (const EnField &) {
        }
        EXPECT_EQ(cds["DATA"].AsString(), caso.valor) << caso.digitado << " on " << FormatDateTime("dd/mm/yyyy", caso.hoje).toStdString();
    }
    // There is no month 0, whatever the period.
    EXPECT_THROW(cds["DATA"].SetText("5/0"), EnField);
    // The fixed day must not reach the tests that follow.
    FixarRelogio({});
}

TEST(FieldText, WhatIsTypedIsReadAndShownTheBrazilianWay)
{
    // The cases that leave out the year or the month, such as "5/3" and "5", are completed from
    // this day.
    FixarRelogio(EncodeDate(2024, 6, 20));
    TFicha cds;
    // The last three columns are the stored value, the text for display and the text for editing.
    // Amounts lose their thousands dots when edited, and DIA loses its leading zero. The number
    // 9007199254740993 is 2^53 + 1, which a double cannot hold, so it shows that CODIGO is not
    // read through one. A month field stores the first day of its month, so 31122025 becomes
    // 01/12/2025.
    const struct {
        const char *campo, *digitado, *valor, *mostrado, *editado;
    } casos[] = {
        {"VALOR", "1.234,5", "1234.5", "1.234,50", "1234,50"},
        {"VALOR", "1.234", "1234", "1.234,00", "1234,00"},
        {"VALOR", "-0,5", "-0.5", "-0,50", "-0,50"},
        {"VALOR", " ", "", "", ""},
        {"VALOR", "R$\u00a01.234,56\u00a0", "1234.56", "1.234,56", "1234,56"},
        {"VALOR", "-R$ 5\r\n", "-5", "-5,00", "-5,00"},
        {"CODIGO", " 1.234\u00a0\n", "1234", "1234", "1234"},
        {"INDICE", "1234,5678", "1234.5678", "1.234,5678", "1234,5678"},
        {"CODIGO", "9.007.199.254.740.993", "9007199254740993", "9007199254740993", "9007199254740993"},
        {"DIA", "5", "5", "05", "5"},
        {"DATA", "050324", "05/03/2024", "05/03/2024", "05/03/2024"},
        {"DATA", "05032024", "05/03/2024", "05/03/2024", "05/03/2024"},
        {"DATA", "5/3", "05/03/2024", "05/03/2024", "05/03/2024"},
        {"DATA", "5", "05/06/2024", "05/06/2024", "05/06/2024"},
        {"DATA", "1.12.99", "01/12/1999", "01/12/1999", "01/12/1999"},
        {"DATA", " 5 3 2024\r\n", "05/03/2024", "05/03/2024", "05/03/2024"},
        {"DATA", "05/03/2024 00:00:00", "05/03/2024", "05/03/2024", "05/03/2024"},
        {"MES", "03 2024", "01/03/2024", "03/2024", "03/2024"},
        {"MES", "0324", "01/03/2024", "03/2024", "03/2024"},
        {"MES", "3/2025", "01/03/2025", "03/2025", "03/2025"},
        {"MES", "31122025", "01/12/2025", "12/2025", "12/2025"},
        {"MOMENTO", "050324 1430", "05/03/2024 14:30:00", "05/03/2024 14:30", "05/03/2024 14:30"},
        {"HORA", "8", "08:00:00", "08:00", "08:00"},
        {"HORA", "1745", "17:45:00", "17:45", "17:45"},
        {"CEP", "80010000", "80.010-000", "80.010-000", "80.010-000"},
        {"FONE", "(41) 3333-4444", "4133334444", "(41) 3333-4444", "(41) 3333-4444"},
        {"SIGLA", "pr", "PR", "PR", "PR"},
        {"NOME", "Ana\u00a0Lima\u200b", "Ana Lima", "Ana Lima", "Ana Lima"},
        {"BAIXADO", "não", "0", "Não", "Não"},
        {"TIPOS", "1;0", "1;0", "Sim, Não", "1;0"},
    };
    for (const auto &caso : casos) {
        TField &campo = cds[caso.campo];
        campo.SetText(caso.digitado);
        EXPECT_EQ(campo.AsString(), caso.valor) << caso.campo << " " << caso.digitado;
        EXPECT_EQ(campo.Text(), caso.mostrado) << caso.campo << " " << caso.digitado;
        EXPECT_EQ(campo.Text(false), caso.editado) << caso.campo << " " << caso.digitado;
    }
    FixarRelogio({});
}

TEST(FieldText, WhatCantBeReadIsRefusedAndTheValueStays)
{
    TFicha cds;
    // Some cases are nearly right: a dot must be followed by three digits, so "1.5" is no amount;
    // 99999 does not fit a smallint; "1324" would be month 13; "03/2026" has no day for a full
    // date.
    const struct {
        const char *campo, *digitado;
    } casos[] = {{"VALOR", "12a"},       {"VALOR", "1.5"},
                 {"CODIGO", "1,5"},      {"DIA", "99999"},
                 {"DATA", "31/02/2024"}, {"DATA", "amanhã"},
                 {"DATA", "1/2/3/4"},    {"HORA", "2560"},
                 {"CEP", "8001"},        {"MES", "1324"},
                 {"VALOR", "1 234,56"},  {"VALOR", "1,00\n2,00"},
                 {"DATA", "05/03/202"},  {"DATA", "05/03/2024 06/03/2024"},
                 {"DATA", "03/2026"},    {"DATA", "51715/12/2026"},
                 {"DATA", "-1"}};
    for (const auto &caso : casos) {
        // Starting from null, the check at the end shows that not even part of a refused text was
        // stored.
        cds[caso.campo].Clear();
        try {
            cds[caso.campo].SetText(caso.digitado);
            // Records the text that got through and goes on, so one run reports each such case.
            ADD_FAILURE() << caso.campo << " " << caso.digitado << " → " << cds[caso.campo].AsString().toStdString();
        } catch (const EnField &erro) {
            // The exception has to name its field, so that the caller can tell which input was
            // refused.
            EXPECT_EQ(erro.Campo, caso.campo);
        }
        EXPECT_TRUE(cds[caso.campo].IsNull());
    }
}

TEST(FieldText, ATypedPartIsFoundInWhatIsShown)
{
    TFicha cds;
    // With noInicio the part must match from the first character. Punctuation, case and accents do
    // not count: "80010" is found in 80.010-000 and "ca" in ÇÃ. The part is also sought in the
    // shown text, so "sim" finds the stored "1". An empty value contains nothing.
    const struct {
        const char *campo, *valor, *parte;
        bool noInicio, achado;
    } casos[] = {{"FONE", "4133334444", "3333-4", false, true},
                 {"CEP", "80.010-000", "80010", true, true},
                 {"CEP", "80.010-000", "0010", true, false},
                 {"BAIXADO", "1", "sim", true, true},
                 {"CODIGO", "123", "23", false, true},
                 {"CODIGO", "123", "23", true, false},
                 {"SIGLA", "ÇÃ", "ca", false, true},
                 {"VALOR", "1234.5", "1.234,5", true, true},
                 {"SIGLA", "", "a", false, false}};
    for (const auto &caso : casos) {
        // An empty text in the table stands for null. The value is assigned directly, without the
        // reading that SetText does.
        cds[caso.campo] = *caso.valor ? Variant(caso.valor) : Variant();
        cds.Post();
        EXPECT_EQ(cds[caso.campo].Contem(QString::fromUtf8(caso.parte), caso.noInicio), caso.achado) << caso.campo << " " << caso.parte;
        // The row is opened again for the assignment of the next case.
        cds.Edit();
    }
}
