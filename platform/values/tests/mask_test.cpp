/*
 * Checks how codes are laid out by a mask, stripped of it and validated: general edit masks,
 * classifications with levels, federal and state registrations, postal codes and telephones. Most
 * tests are tables whose rows pass through several functions, so that formatting, stripping and
 * validation are held to the same example. Many rows show that a text which does not fit its
 * layout is handed back as it came, and that telling right from wrong is left to the Validar
 * functions.
 */
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include <QRegularExpression>
#include <gtest/gtest.h>

TEST(Mascaras, TextsAreLaidOutAndTakenOut)
{
    // Old separators are removed before the mask is laid on, so 12.345.678-9 becomes 123.456.789.
    // A short text is laid out as far as it goes and is invalid; one that is too long or has a
    // letter in a digit place stays unchanged. An untouched ____-_/__ counts as empty, which is
    // valid.
    const struct {
        const char *mascara, *texto, *formatado, *conteudo;
        bool valido;
    } casos[] = {{"999.999.999", "123456789", "123.456.789", "123456789", true},
                 {"999.999.999", "123.456.789", "123.456.789", "123456789", true},
                 {"999.999.999;1;_", "12.345.678-9", "123.456.789", "123456789", true},
                 {"999.999.999", "1234", "123.4", "1234", false},
                 {"999.999.999", "110042490114", "110042490114", "110042490114", false},
                 {"999.999", "12A456", "12A456", "12A456", false},
                 {"9999-9/99;0;_", "6201501", "6201-5/01", "6201501", true},
                 {"9999-9/99;0;_", "____-_/__", "", "", true},
                 {"(99)", "41", "(41)", "41", true},
                 {"cccccccccc", "12.345/6-X", "12.345/6-X", "12.345/6-X", true},
                 {"ccc", "1234", "1234", "1234", false},
                 {"", "1.2", "1.2", "1.2", true}};
    for (const auto &caso : casos) {
        EXPECT_EQ(FormatarConteudoMascara(caso.texto, caso.mascara), caso.formatado) << caso.mascara;
        EXPECT_EQ(RemoveEditFormat(caso.texto, caso.mascara), caso.conteudo) << caso.mascara;
        EXPECT_EQ(ValidarConteudoMascara(caso.texto, caso.mascara), caso.valido) << caso.mascara << " " << caso.texto;
    }
    // The old mask is taken off first, leaving 1234567, and the new one is then filled from the
    // left.
    EXPECT_EQ(AlterarConteudoMascara("123.456-7", "999.999-9", "99.999.99"), "12.345.67");
    EXPECT_EQ(PrepararMascara("999.9"), "999.9;1;_");
    EXPECT_EQ(PrepararMascara(" "), "");
    EXPECT_TRUE(ValidarFormatoMascara("99.999-c"));
    // Refused are a mask without any place to fill, one with fixed digits and one with an unknown
    // letter.
    for (const char *mascara : {"", "..-", "12.999", "99x"})
        EXPECT_FALSE(ValidarFormatoMascara(mascara)) << mascara;
}

TEST(Mascaras, NumbersFillTheirMaskFromTheRight)
{
    // Seven digits for eight places get a zero in front: 01012100 becomes 0101.21.00. With too
    // many digits the last ones are kept, so 1234567 in four places gives 45.67.
    EXPECT_EQ(FormatarClassFiscal("9999.99.99", "1012100"), "0101.21.00");
    EXPECT_EQ(FormatarClassFiscal("9999.99.99", ""), "0000.00.00");
    EXPECT_EQ(FormatarClassFiscal("99.99", "1234567"), "45.67");
    EXPECT_EQ(nMaskDoFormatText("999/9999999", 243658792), "024/3658792");
    EXPECT_EQ(nMaskDoFormatText("ccccc", 12), "12");
}

TEST(Classificacoes, LevelsWhileTyping)
{
    const QString mascara = "9.99.999";
    QString texto;
    // Each result is the input of the next keystroke, as in an edit field, so the dots must
    // survive being read back.
    for (const char tecla : QByteArray("101002"))
        texto = ControlarDigitoClassificacao(texto + QLatin1Char(tecla), mascara);
    EXPECT_EQ(texto, "1.01.002");
    // A comma closes the level early, although the mask has room for a second digit there. A
    // second dot in a row is dropped, as it would leave a level empty.
    EXPECT_EQ(ControlarDigitoClassificacao("1.1,", mascara), "1.1.");
    EXPECT_EQ(ControlarDigitoClassificacao("1..", mascara), "1.");
    EXPECT_EQ(FormatarClassificacao(mascara, "101002"), "1.01.002");
    EXPECT_EQ(FormatarClassificacao(mascara, "1.1"), "1.1");
    EXPECT_EQ(FormatarClassificacao(mascara, "10100234"), "10100234");
    EXPECT_EQ(RetirarUltimoNivelClassificacao("1.01.002"), "1.01");
    EXPECT_EQ(RetirarUltimoNivelClassificacao("84713012"), "");
    EXPECT_EQ(QtdNiveis("1.01.002"), 3);
    // Sharing the first characters is not enough: 1.10 starts with 1.1, but only the group itself
    // or a dot after it counts.
    for (const auto &[classificacao, pertence] : {std::pair("1.1", true), {"1.1.05", true}, {"1.10", false}, {"1", false}, {"11.1", false}})
        EXPECT_EQ(PertenceAoGrupo(classificacao, "1.1"), pertence) << classificacao;
}

TEST(InscricaoFederal, FormAndCheckDigits)
{
    const struct {
        TnTipoInscrFederal tipo;
        const char *digitos, *formatada;
    } casos[] = {{nifCPF, "52998224725", "529.982.247-25"},
                 {nifCNPJ, "11222333000181", "11.222.333/0001-81"},
                 {nifCNPJ, "12ABC34501DE35", "12.ABC.345/01DE-35"},
                 {nifCEI, "115830024985", "11.583.002.498-5"},
                 {nifCAEPF, "29311861000184", "293.118.610/001-84"}};
    for (const auto &caso : casos) {
        EXPECT_EQ(FormatarInscrFederal(caso.tipo, caso.digitos), caso.formatada);
        EXPECT_EQ(FormatarInscrFederal(caso.tipo, caso.formatada, true), caso.digitos);
        // A CNPJ and a CAEPF both have fourteen characters and must still be told apart.
        EXPECT_EQ(TipoInscrFederal(caso.formatada), caso.tipo);
        EXPECT_TRUE(ValidarInscrFederal(caso.tipo, caso.formatada)) << caso.formatada;
        QString errada = caso.digitos;
        // Puts a different digit in the fourth place in every case, so the check digits no longer
        // agree.
        errada[3] = errada[3] == '9' ? QChar('8') : QChar('9');
        EXPECT_FALSE(ValidarInscrFederal(caso.tipo, errada)) << caso.formatada;
        // For a CPF the weighted sums of zeros give check digits 0, so the arithmetic alone would
        // accept this.
        EXPECT_FALSE(ValidarInscrFederal(caso.tipo, QString(QString(caso.digitos).size(), '0')));
    }
    // Missing leading zeros are added and surplus ones dropped, but a number with too many
    // significant digits stays as it was given.
    EXPECT_EQ(FormatarInscrFederal(nifCNPJ, "191"), "00.000.000/0001-91");
    EXPECT_EQ(FormatarInscrFederal(nifCPF, "00052998224725"), "529.982.247-25");
    EXPECT_EQ(FormatarInscrFederal(nifCPF, "11.222.333/0001-81"), "11.222.333/0001-81");
    EXPECT_EQ(FormatarInscrFederal(nifCPF, ""), "");
    EXPECT_EQ(TipoInscrFederal("00052998224725"), nifCPF);
    EXPECT_FALSE(ValidarCPF("529.982.247-2"));
    EXPECT_FALSE(ValidarCPF("529982247x25"));
}

TEST(Enderecos, PostalCodesAndTelephones)
{
    EXPECT_EQ(FormatarCep("80010-000"), "80.010-000");
    EXPECT_EQ(FormatarMascaraCepStr("80.010-000"), "80010-000");
    EXPECT_EQ(FormatarCep("8001"), "8001");
    EXPECT_TRUE(ValidarCEP("80.010-000"));
    EXPECT_FALSE(ValidarCEP("80.010-00"));
    EXPECT_FALSE(ValidarCEP("80.010-00a"));
    EXPECT_EQ(FormatarDddFone("041", "33334444"), "(41) 3333-4444");
    // Without an area code no brackets appear, and nine digits split as five and four. Without a
    // number the area code alone gives nothing.
    EXPECT_EQ(FormatarDddFone("", "99999 1234"), "99999-1234");
    EXPECT_EQ(FormatarDddFone("41", ""), "");
}

TEST(InscricaoEstadual, CheckDigitsOfTheStates)
{
    // States that appear more than once have numbers of several forms or lengths, such as the nine
    // and ten digits of RN.
    const struct {
        const char *uf, *inscricao;
    } casos[] = {{"AC", "01.004.823/001-12"}, {"AL", "240000048"},          {"AP", "030123459"},       {"BA", "123456-63"},
                 {"BA", "612345-57"},         {"BA", "1000003-06"},         {"CE", "06.000.001-5"},    {"DF", "073.00001.001-09"},
                 {"GO", "10.987.654-7"},      {"MA", "12.000.038-5"},       {"MT", "0013000001-9"},    {"MT", "13.000.001-9"},
                 {"MG", "062.307.904/0081"},  {"PA", "15-999999-5"},        {"PB", "06000001-5"},      {"PR", "123.45678-50"},
                 {"PE", "0321418-40"},        {"PE", "18.1.001.0000004-9"}, {"PI", "01234567-9"},      {"RJ", "99.999.99-3"},
                 {"RN", "20.040.040-1"},      {"RN", "20.0.040.040-0"},     {"RS", "224/3658792"},     {"RO", "101.62521-3"},
                 {"RO", "0000000062521-3"},   {"RR", "24006628-1"},         {"SP", "110.042.490.114"}, {"SP", "P-01100424.3/002"},
                 {"SC", "251.040.852"},       {"SE", "27123456-3"},         {"TO", "29.01.022783-6"}};
    for (const auto &caso : casos) {
        EXPECT_TRUE(ValidarInscrEstSINTEGRA(caso.inscricao, caso.uf)) << caso.uf << " " << caso.inscricao;
        EXPECT_FALSE(ValidarInscrEstSINTEGRA(QString(caso.inscricao) + "1", caso.uf)) << caso.uf;
        QString errada = caso.inscricao; // one digit off
        // Looks backwards for a digit from 0 to 8, so that adding 1 still gives a digit. For SP it
        // starts five characters from the end, because the 002 after the slash in P-01100424.3/002
        // is not covered by the check digit.
        const qsizetype n = errada.lastIndexOf(QRegularExpression("[0-8]"), errada.size() - (QString(caso.uf) == "SP" ? 5 : 1));
        errada[n] = QChar(errada[n].unicode() + 1);
        EXPECT_FALSE(ValidarInscrEstSINTEGRA(errada, caso.uf)) << caso.uf << " " << errada.toStdString();
    }
    // Some GO numbers accept both 0 and 1 as check digit. The last row has a check digit that
    // fits, 92 mod 11 = 4, but is refused because a 1 and not a 0 follows the P.
    for (const auto &[uf, inscricao, vale] : {std::tuple{"MT", "130365630-0", true},
                                              {"GO", "110944020", true},
                                              {"GO", "110944021", true},
                                              {"GO", "110944022", false},
                                              {"GO", "101031190", true},
                                              {"GO", "101031191", true},
                                              {"SP", "P111004244002", false}})
        EXPECT_EQ(ValidarInscrEstSINTEGRA(inscricao, uf), vale) << inscricao;
    // Exemption is accepted in any mix of case shown here, and EX takes a number that has no check
    // digit to test.
    EXPECT_TRUE(ValidarInscrEstSINTEGRA("Isento", "PR"));
    EXPECT_TRUE(ValidarInscrEstSINTEGRA("123", "EX"));
    EXPECT_FALSE(ValidarInscrEstSINTEGRA("1234567A50", "PR"));
    EXPECT_EQ(FormatarInscricaoEstadual("110042490114"), "110.042.490.114");
    EXPECT_EQ(FormatarInscricaoEstadual("ISENTO"), "ISENTO");
}
