/*
 * Checks the layers that turn invoice text into values: XML path and text tools, converters from
 * text to a type, rules that fetch a value from a node or a line, and the map that names such
 * rules. A converter returns its value or throws, while a rule's GetValor answers with a flag and
 * writes to a variable of the caller. Conferir and Ler run one converter or one rule over small
 * literal inputs. Only the town converter's test runs on the database fixture.
 */
#include "nCadastrosDeTeste.h"
#include "nDateUtil.h"
#include "nUtilArquivo.h"
#include "nXmlLeitor_U.h"

using namespace nXmlConversores_U;
using namespace nXmlRegras_U;
using namespace nXmlUtils_U;
using std::make_shared;

namespace {

IXMLNode Raiz(const QString &xml) { return TXMLDocument(xml).DocumentElement(); }

TEST(XmlTools, PathsFindElementsOfAnyNamespace)
{
    // The flag turns the last name into an attribute. Matching on local-name() is what lets a path
    // ignore namespaces.
    EXPECT_EQ(TnXmlUtils::X({"a", "b"}, true), R"(.//*[local-name()="a"]//@b)");
    EXPECT_EQ(TnXmlUtils::X(QStringList()), ".");
    const QString xml = R"(<r xmlns="urn:x"><g><n> 1 </n></g><n id="k">2</n></r>)";
    QString texto = "as it was";
    // A plain "n" finds nothing, although the root has such a child, because that child is in the
    // namespace urn:x. The failed search leaves texto alone.
    EXPECT_FALSE(TnXmlUtils::TrySelectNode(Raiz(xml), "n", texto));
    EXPECT_EQ(texto, "as it was");
    EXPECT_TRUE(TnXmlUtils::TrySelectNode(Raiz(xml), TnXmlUtils::X({"n"}), texto));
    EXPECT_EQ(texto, "1");
    EXPECT_EQ(TnXmlUtils::GetTextTag(xml, TnXmlUtils::X({"g", "n"})), " 1 ");
    EXPECT_EQ(TnXmlUtils::GetTextTag(xml, TnXmlUtils::X("n")), "2");
    EXPECT_EQ(TnXmlUtils::GetTextTag(xml, TnXmlUtils::X({"g", "id"}, true), "none"), "none");
    // texto is still "1" here, so the untrimmed " 1 " and then the "2" are appended to it in
    // document order.
    TnXmlUtils::ForEach(Raiz(xml), TnXmlUtils::X({"n"}), [&](const IXMLNode &no) { texto += no.Text(); });
    EXPECT_EQ(texto, "1 1 2");

    const IXMLNode raiz = Raiz("<r><a/></r>");
    TnXmlUtils::Child(raiz, "a/b").SetText("x");
    EXPECT_EQ(raiz.XML(), "<r><a><b>x</b></a></r>");
}

TEST(XmlTools, TextsAreMadeFitToBeParsed)
{
    EXPECT_EQ(TnXmlUtils::SetarPrefixos("<nNF a='1'>1</nNF><nNFe/><b/><b></b>", "ns", {"nNF", "b"}),
              "<ns:nNF a='1'>1</ns:nNF><nNFe/><ns:b/><ns:b></ns:b>");
    // Just one level of escaping is undone, so a doubly escaped ampersand is still escaped once
    // and the inner XML can be parsed. CDATA content is taken as it stands.
    for (const QString conteudo : {" <![CDATA[<a>&amp;</a>]]> ", "&lt;a&gt;&amp;amp;&lt;/a&gt;"})
        EXPECT_EQ(TnXmlUtils::ParseEscapedOrCDataXml("<e><body><out>" + conteudo + "</out></body></e>", "out"), "<a>&amp;</a>");
    EXPECT_THROW(TnXmlUtils::ParseEscapedOrCDataXml("<e><out/></e>", "out"), EXMLDocError);
    for (const QString declaracao : {"", "<?xml version='1.0'?>"}) {
        QString xml = declaracao + "<a/><a/>";
        TnXmlUtils::MoverConteudoParaNovoElementoRaiz(xml, "r");
        EXPECT_EQ(xml, declaracao + "<r><a/><a/></r>");
    }
    EXPECT_EQ(TnXmlUtils::RemoverBOMUTF16("ÿþ <a/>\n"), "<a/>");
    EXPECT_EQ(TnXmlUtils::RemoverBOMUTF16("abc"), "");
    // Emptiness goes upwards: a holds nothing but the empty b, so it is removed too.
    EXPECT_EQ(TnXmlUtils::LimparXmlNodeVazioText("<r><a><b/></a><c>1</c></r>"), "<r><c>1</c></r>");
}

TEST(XmlTools, NumbersAndFiles)
{
    EXPECT_EQ(TnUtils::ExtractNumbers("12.345,67", {","}), "12345,67");
    // Halves go away from zero; rounding to the even neighbour would give -2 and 1200. A negative
    // digit count rounds left of the point, here to hundreds.
    EXPECT_EQ(TnUtils::Round(-2.5, 0), -3);
    EXPECT_EQ(TnUtils::Round(1250, -2), 1300);
    EXPECT_EQ(TnUtils::StrToFloatComSep("1234,5", ','), 1234.5);
    for (const char *texto : {"1.234,5", "1.5", "", "inf"})
        EXPECT_THROW(TnUtils::StrToFloatComSep(texto, ','), EConvertError) << texto;
    EXPECT_THROW(TnUtils::StrToFloatComSep("1,234.5", '.'), EConvertError);
    const QTemporaryDir pasta;
    TnUtils::GravarArquivoUTF8("é\rb\n\r\nc", pasta.filePath("a"));
    EXPECT_EQ(LerBytesDoArquivo(pasta.filePath("a")), "é\r\nb\r\n\r\nc\r\n");
}

// type_identity_t keeps the expected values out of template deduction, so T comes from the
// converter alone and a case may say 5 where a double is meant.
template <class T>
void Conferir(const TnConversor<T> &conversor, std::initializer_list<std::pair<const char *, std::type_identity_t<T>>> casos)
{
    for (const auto &[texto, esperado] : casos)
        EXPECT_EQ(Variant(conversor.Converter(texto)), Variant(esperado)) << texto;
}

TEST(Converters, NumbersAndAmounts)
{
    Conferir(TnConversorDoublePadrao(','), {{"1.234,56", 1234.56}, {",5", 0.5}, {"5,", 5}, {"", 0}});
    // The mark that is not the separator is dropped as a thousands mark, so ",5" is 5 here.
    Conferir(TnConversorDoublePadrao('.'), {{",5", 5}});
    Conferir(TnConversorDoublePadrao(), {{"12345", 123.45}, {"6789", 67.89}, {"5", 0.05}});
    EXPECT_THROW(TnConversorDoublePadrao('.').Converter("1.2.3"), EConvertError);
    // A value up to 1 counts as a fraction and is multiplied by 100, so "1" means 100 percent
    // while "1.5" is already a percentage.
    Conferir(TnConversorPercentDecimal('.'), {{"0.07", 7}, {"18", 18}, {"1", 100}, {"1.5", 1.5}});
    Conferir(TnConversorValorMoedaPadrao("."), {{"10", 10}, {" 10.5 ", 10.5}, {"", 0}, {".5", 50}, {"R$ 0.07", 0.07}});
    Conferir(TnConversorValorMoedaVYK(","), {{"1.234,5", 1234.5}, {"12,345", 123.45}, {" ", 0}});
    Conferir(TnConversorValorMoedaPadrao3("SS"), {{"1050", 10.5}, {"299", 2.99}});
    Conferir(TnConversorValorMoedaPadrao3(","), {{"1,23456", 1.2346}});
    // Either mark is read as the decimal point, whichever separator is given. Extra digits are
    // cut, not rounded. "0,29" guards the cut: 0.29 * 100 in binary floating point falls just
    // below 29 and could end as 0.28.
    for (const char *separador : {",", "."})
        Conferir(TnConversorValorMoedaPadraoTruncarDuasCasas(separador), {{"1234.5678", 1234.56}, {"0,29", 0.29}, {"7", 7}});
    EXPECT_THROW(TnConversorValorMoedaPadraoTruncarDuasCasas(",").Converter("1.234,56"), EConvertError);
    Conferir(TnConversorDecimalemValor(2), {{"000012345", 123.45}, {"5", 0.05}, {"0000", 0}, {"12x45", 0}, {"5000000000", 5e7}});
    Conferir(TnConversorIntegerPadrao(), {{"-12", -12}, {"200900000000428", 200900000000428}});
    EXPECT_THROW(TnConversorIntegerPadrao().Converter("1,0"), EConvertError);
    Conferir(TnConversorIntegerComMaxDigitos(3), {{"12345", 45}, {"ab", 2}});
    Conferir(TnConversorIntegerComMaxDigitos(0), {{"12345", 12345}, {"", 999}});
}

TEST(Converters, TextsAndFlags)
{
    Conferir(TnConversorStringSomenteDigitos(), {{"11.222/0001-81", "11222000181"}, {"abc", ""}});
    Conferir(TnConversorCEPComMascara(), {{"89.010 000", "89010-000"}});
    Conferir(TnConversorBooleanPadrao({"1", "S"}), {{"1", true}, {" 1", false}, {"s", false}});
    Conferir(TnConversorBooleanPadrao({"1"}, true), {{"1", false}, {"2", true}});
    Conferir(TnConversorBooleanMaiorQueZero(","), {{"0,01", true}, {"0,00", false}, {"", false}});
}

TEST(Converters, Dates)
{
    const TDateTime dia = EncodeDate(2023, 5, 17), mes = EncodeDate(2023, 5, 1), hora = EncodeDateTime(2023, 5, 17, 10, 20, 30);
    // The offset and the Z are ignored rather than applied: the clock time in the text is the
    // result.
    Conferir(TnConversorDateAbrasf(),
             {{"2023-05-17T10:20:30-03:00", hora}, {"2023-05-17 10:20:30", hora}, {"2023-05-17T10:20:30Z", hora}, {"2023-05-17", dia}});
    Conferir(TnConversorDateVyk(), {{"17/05/2023 10:20:30", hora}, {"17/5/23", dia}});
    // An impossible or missing date gives an empty date here, whereas DateVyk and DateAbrasf below
    // throw.
    Conferir(TnConversorDateDDMMYYYYBarra(), {{" 17/05/2023 10:20", dia}, {"31/02/2023", {}}, {"", {}}});
    Conferir(TnConversorDateDDMMYYYYHifen(), {{"2023-05-17", dia}});
    Conferir(*TnConversorDateYYYYMMDD::New(), {{"20230517", dia}});
    Conferir(TnConversorDateComMascara("mm.dd.yyyy", '.'), {{"05.17.2023", dia}});
    Conferir(TnConversorDateTimePadrao("yyyy-mm-dd"), {{"2023-05-17T10:20", dia}});
    Conferir(TnConversorDateComMascara2("dd/mm/yyyy"), {{"17/05/2023", dia}, {"05/2023", mes}, {"ontem", {}}});
    Conferir(TnConversorDateComMascara2("yyyy-mm"), {{"2023-05", mes}});
    Conferir(TnConversorDateComMascara2("yyyymmdd"), {{"20230517", dia}, {"202305", {}}});
    Conferir(TnConversorDateComMascara2("ddmmyyyy"), {{"17052023", dia}});
    Conferir(TnConversorDateComMascara2("ddmmyy"), {{"170523", {}}});
    for (const char *texto : {"", "17-05-2023", "17/05/202", "17/05/2023 25:00"})
        EXPECT_THROW(XmlConversores().DateVyk(texto), EConvertError) << texto;
    for (const char *texto : {"", "2023-05-17T10:20", "17/05/2023"})
        EXPECT_THROW(XmlConversores().DateAbrasf(texto), EConvertError) << texto;
}

using TownConverter = BancoDeTeste;
TEST_F(TownConverter, AStateAndANameGiveTheCode)
{
    CriarMunicipio(7, "São José", "SC");
    Executar("update MUNICIPIO set CODIGORAIS = 4216602 where NOMEMUNIC = 'São José'");
    // The text is state@name. The name is compared without regard to accents or case, the state
    // must match too, and a bare code comes back as it is.
    Conferir(TnConversorNomeMunicipioPorCodigo(), {{"SC@SAO JOSE", "4216602"}, {"PR@São José", ""}, {"4202404", "4202404"}});
}

/// The answer, and the value that began as -1.
std::pair<bool, double> Ler(const TnRegra<double> &regra)
{
    // None of the rules tested yields -1, so it shows when a rule left the variable untouched.
    double valor = -1;
    const bool achou = regra.GetValor(Raiz("<n><base>200.00</base><iss> 5.00 </iss><zero>0.00</zero></n>"), valor);
    return {achou, valor};
}

TEST(Rules, WhatIsMissingLeavesTheCallersValue)
{
    const auto numero = make_shared<TnConversorDoublePadrao>('.');
    const std::pair nada(false, -1.0);
    EXPECT_EQ(Ler(TnRegraConvXPath<double>("iss", numero)), std::pair(true, 5.0));
    EXPECT_EQ(Ler(TnRegraConvXPath<double>("pis", numero)), nada);
    EXPECT_EQ(Ler(TnRegraSoma(numero)), nada);
    // Absent fields are skipped: 200 + 5 = 205. A sum whose only field is absent still answers
    // true with 0, while a sum without fields answers false.
    EXPECT_EQ(Ler(TnRegraSoma(numero).AddXPathCampo("base").AddXPathCampo("pis").AddXPathCampo("iss")), std::pair(true, 205.0));
    EXPECT_EQ(Ler(TnRegraSoma(numero).AddXPathCampo("pis")), std::pair(true, 0.0));
    // 5 / 200 * 100 = 2.5. A zero base gives no value instead of a division by zero.
    EXPECT_EQ(Ler(TnRegraCalcularPercent("iss", "base", numero)), std::pair(true, 2.5));
    EXPECT_EQ(Ler(TnRegraCalcularPercent("iss", "zero", numero)), nada);
    EXPECT_EQ(Ler(TnRegraAplicarPercent("base", "iss", numero)), std::pair(true, 10.0));
    EXPECT_EQ(Ler(TnRegraAplicarPercent("base", "pis", numero)), nada);
    // A conversion error passes through GetValor and is not turned into "not found".
    EXPECT_THROW(Ler(TnRegraConvXPath<double>("iss", [](const QString &t) { return TnUtils::StrToFloatComSep(t, ','); })), EConvertError);
}

TEST(Rules, Flags)
{
    const auto ler = [](const TnRegra<bool> &regra, bool valor) {
        const bool achou = regra.GetValor(Raiz("<n><g><iss>5,00</iss></g><zero>0,00</zero></n>"), valor);
        return std::pair(achou, valor);
    };
    EXPECT_EQ(ler(TnRegraBooleanValorMaiorZero("g/iss", ','), false), std::pair(true, true));
    EXPECT_EQ(ler(TnRegraBooleanValorMaiorZero("zero", ','), true), std::pair(true, false));
    EXPECT_EQ(ler(TnRegraBooleanValorIgualZero("zero", ','), false), std::pair(true, true));
    EXPECT_EQ(ler(TnRegraBooleanValorIgualZero("pis", ','), true), std::pair(false, true));
    EXPECT_EQ(ler(TnRegraBooleanExisteTag("iss"), false), std::pair(true, true));
    // The value is written although the answer is false, so false does not mean untouched for this
    // rule.
    EXPECT_EQ(ler(TnRegraBooleanExisteTag("pis"), true), std::pair(false, false));
    // The second argument flips the answer but not the value.
    EXPECT_EQ(ler(TnRegraBooleanExisteXPath("zero", true), false), std::pair(false, true));
    EXPECT_EQ(ler(TnRegraBooleanExisteXPath("pis", true), true), std::pair(true, false));
}

TEST(Rules, LinesOfText)
{
    const auto ler = [](const TnRegraTxt<QString> &regra, int linha) {
        QString valor = "?";
        const bool achou = regra.GetValor({"ABCDEFGH", R"("A";"B";"C")", "", "ABC"}, linha, valor);
        return achou ? valor : "no " + valor;
    };
    EXPECT_EQ(ler(TnRegraTxtCsvString(";", 0), 1) + ler(TnRegraTxtCsvString(";", 1), 1) + ler(TnRegraTxtCsvString(";", 2), 1), "ABC");
    EXPECT_EQ(ler(TnRegraTxtCsvString(";", 3), 1), "no ?");
    // Separators inside quotes do not split, and a doubled quote stands for one. The last three
    // lines are irregular: quotes round the whole line do not stop it from being split, an
    // unclosed quote ends at the next separator, and a stray closing quote is dropped.
    const std::pair<const char *, const char *> linhas[] = {
        {R"("7";"17/05";"Limpeza; 3 salas";"1050,00")", "7|17/05|Limpeza; 3 salas|1050,00"},
        {R"(7;"Tubo ""3/4""; azul";"";9)", R"(7|Tubo "3/4"; azul||9)"},
        {R"("7;8;9")", "7|8|9"},
        {R"(7;"aberta;9;)", "7|aberta|9|"},
        {R"("Bar; café";Tubo 3")", "Bar; café|Tubo 3"}};
    for (const auto &[linha, esperados] : linhas) {
        QStringList campos;
        // The loop ends at the first column that does not exist; an empty field is still a value
        // and lets it go on.
        for (int i = 0; const auto campo = CampoDaLinha(linha, ";", i); ++i)
            campos << *campo;
        EXPECT_EQ(campos.join('|').toStdString(), esperados);
    }
    EXPECT_EQ(ler(TnRegraTxtPosString(3, 4), 2), "no ?");
    EXPECT_EQ(ler(TnRegraTxtPosString(3, 4), 3), "C");
    EXPECT_EQ(ler(TnRegraTxtPosString(3, 4, 0), 3), "CDEF");
}

TEST(ReadingMap, NamesKeepTheirFirstRuleAndDescendantsTheirConverters)
{
    struct TnComVirgula : nXmlLeitor_U::TnXmlLeitorMap {
        // A base constructor cannot reach this override, so the map has to ask for the converter
        // after construction.
        InConversor<double> GetConversorPadraoDouble() const override { return make_shared<TnConversorDoublePadrao>(','); }
    } mapa;
    mapa.MapCurrency.Map("Valor", "iss");
    mapa.MapDouble.Map("Valor", "iss");
    EXPECT_THROW(mapa.MapCurrency.Map("Valor", "base"), Exception);
    EXPECT_EQ(Ler(*mapa.MapCurrency.Regra("Valor")).second, 5);
    // The comma converter drops the dot of 5.00 as a thousands mark, hence 500; MapCurrency does
    // not use that converter.
    EXPECT_EQ(Ler(*mapa.MapDouble.Regra("Valor")).second, 500);
    EXPECT_FALSE(mapa.MapDouble.Regra("valor"));

    mapa.MapDouble.Map("Letras", "base", [](const QString &texto) { return double(texto.size()); });
    mapa.MapDouble.Map("Filhos", [](const IXMLNode &no, double &valor) { return (valor = no.ChildNodes().Count()) > 0; });
    // A borrowed rule keeps its own converter, so it gives 5 in a map whose default gives 500.
    mapa.MapDouble.Map("Outra", mapa.MapCurrency.Regra("Valor"));
    EXPECT_EQ(Ler(*mapa.MapDouble.Regra("Letras")).second, 6);
    EXPECT_EQ(Ler(*mapa.MapDouble.Regra("Filhos")).second, 3);
    EXPECT_EQ(Ler(*mapa.MapDouble.Regra("Outra")).second, 5);
}

}
