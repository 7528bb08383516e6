/*
 * Checks the fiscal helpers that turn dates, codes, texts and keys into other values, each against
 * a result written out in the test. Many results go as pairs through Conferir, which compares them
 * as text, so numbers and strings can share one list. Several pairs join two or more calls into
 * one string, where an empty result shows only by adding nothing. The test of the CST lists
 * answers the prompt itself, through a local heir of TnRespostas that picks a fixed line.
 */
#include "nClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFisSConstsCST.h"
#include "nFisSfuncoesCFOP_U.h"
#include "nFisSfuncoesCST_U.h"
#include "nFisSfuncoesChaveAcesso_U.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nFisSfuncoesComplementares_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nFisSfuncoesPeriodos_U.h"
#include "nFisSfuncoesSubTribut_U.h"
#include "nFisSfuncoesTextos_U.h"
#include <gtest/gtest.h>

using namespace nFisSfuncoes_U;
using namespace nFisSfuncoes_U::TnFisFuncoes;
using namespace nFisSConsts;

namespace {

// A number is expected as the text that AsString makes of it, such as "49" for a size. EXPECT_EQ
// doesn't stop at a mismatch, so the pairs after it are still compared.
void Conferir(std::initializer_list<std::pair<Variant, QString>> casos)
{
    int numero = 0;
    for (const auto &[obtido, esperado] : casos)
        EXPECT_EQ(obtido.AsString().toStdString(), esperado.toStdString()) << "case " << ++numero;
}

}

TEST(FiscalCodes, PeriodsHaveNamesAndNumbers)
{
    // The dates sit on the edges. 15 January goes back over the year's end to 01/12/2023, and day
    // 31 still belongs to the third ten days instead of opening a fourth. Weeks begin on Sunday: 1
    // June 2024 is a week of its own and 2 June opens week 2, while September 2024 begins on a
    // Sunday, so its day 7 is still in week 1. Version 4.00 starts with 3 August 2018, so the
    // afternoon before still gives 3.10.
    Conferir({{NomeFieldMesAno(EncodeDate(2023, 12, 31)), "Dez2023"},
              {NomeFieldTrimestreAno(EncodeDate(2024, 3, 31)), "1Trimestre2024"},
              {PegarDescricaoTrimestre(EncodeDate(2024, 10, 1)), "4º Trimestre"},
              {PegarDescricaoSemestre(EncodeDate(2024, 6, 30)), "1º Semestre"},
              {PegarDataApuracaoAnterior(EncodeDate(2024, 1, 15)), "01/12/2023"},
              {GetDescrPeriodoApuracao(2) + GetDescrPeriodoApuracao(0), "Quinzenal"},
              {GetNumeroDecendio(EncodeDate(2024, 1, 20)), "2"},
              {GetNumeroDecendio(EncodeDate(2024, 1, 31)), "3"},
              {GetNumeroSemanaDoMes(EncodeDate(2024, 6, 1)), "1"}, // a Saturday
              {GetNumeroSemanaDoMes(EncodeDate(2024, 6, 2)), "2"},
              {GetNumeroSemanaDoMes(EncodeDate(2024, 9, 7)), "1"},
              {GetVersaoNFE(EncodeDateTime(2018, 8, 2, 15, 0, 0)), "3.10"},
              {GetVersaoNFE(EncodeDate(2018, 8, 3)), "4.00"}});
}

TEST(FiscalCodes, CodesAreTranslated)
{
    using namespace nFisSSimplesFederalFaixa_U;
    const TDateTime antes = EncodeDate(2011, 1, 1), depois = EncodeDate(2012, 1, 1);
    // FormataCOD_LST reads 101 as 01.01, but a number below 100 as the group alone, so 7 becomes
    // 07.00; 0 adds nothing. The series of M5 depends on letter case, since m5 gives another code.
    // The freight indicator goes from 2 to 0 in one direction and from 0 to 2 in the other, while
    // 9 stays 9.
    Conferir({{PegarModeloEquiSintegra("60") + PegarModeloEquiSintegra("07") + PegarModeloEquiSintegra("abc"), "2D799"},
              {PegarSintegraEquiModelo("2E") + PegarSintegraEquiModelo("5"), "6005"},
              {PegarCodSerieISSSM("M5") + PegarCodSerieISSSM("m5"), "0901"},
              {GetTextoOperacaoFisColuna(2, 3170), "Atividade Rural"},
              {GetTextoOperacaoFisColuna(2, 3102) + GetTextoOperacaoFisColuna(3, 3000), ""},
              {GetDescricaoTipoImposto(13) + GetDescricaoTipoImposto(8), "SUBTRIBUT8"},
              {GetTipoImposto("ste") + GetTipoImposto("ISSQN"), "13"},
              {GetDescricaoAliqImpostos({TnAliqISS, TnAliqTotal}), "TnAliqISS, TnAliqTotal"},
              {ValidarCodigoImposto(QString(51, 'x')).size(), "49"},
              {FormataCOD_LST(101) + " " + FormataCOD_LST(7) + " " + FormataCOD_LST(14) + FormataCOD_LST(0), "01.01 07.00 14.00"},
              {AjusteIndFreteSPED_MIRVANE(2, antes, depois), "0"},
              {AjusteIndFreteMIRVANE_SPED(0, antes, antes), "2"},
              {AjusteIndFreteSPED_MIRVANE(9, antes, depois), "9"},
              {AjusteIndFreteSPED_MIRVANE(1, depois, antes), "1"},
              {GetTipoCreditoPorDacon(36, true) + GetTipoCreditoPorDacon(36, false), "4.3.07.184.3.07.00"},
              {GetTipoDebitoPorDacon(16, true, true), "4.3.05.31"},
              {GetTipoDebitoPorDacon(0, false, true), "4.3.05.51"},
              {GetTipoDebitoPorDacon(9, false, false), "4.3.05.00"},
              {GetCodigoTipoDebitoConversao("4.3.12.405") + GetCodigoTipoDebitoConversao("4.3.05.01"), "3201"},
              {GetTabelaTipoDebitoTipoCredito("4.3.12.101") + " " + GetTabelaSPEDTipoDebitoTipoCredito("4.3.07.13"), "12 4.3.07"}});
}

TEST(FiscalCodes, TextsAreTidied)
{
    // Short words and numbers drop out of the expression, but a lone "X" stays, so that it isn't
    // empty. In the merged list the double "a" of the first list is kept, "B" is already there as
    // "b", and "c" is added; the key "C" then swaps c with the first a: a, a, b, c becomes c, a,
    // b, a. In the last case a doubled quote inside quotes gives one, and both ";;" and the final
    // ";" leave an empty item.
    Conferir({{MontarExpressaoRegular(" CABO  DE COBRE (2.5)*"), "CABO|COBRE"},
              {MontarExpressaoRegular("PA DE CAL"), "CAL"},
              {MontarExpressaoRegular("X"), "X"},
              {RemoverQuebraLinha("a\r\nb"), "a  b"},
              {TirarZerosAEsquerda("0012") + TirarZerosAEsquerda("000") + TirarZerosAEsquerda("0"), "120"},
              {AgruparListasString({"a", "a", "b"}, {"B", "c"}, "C").join(""), "caba"},
              {TnUtils::StrToStringList(R"(a b;"c; ""d""" ;;e;)", ';').join('|'), R"(a|b|c; "d"||e|)"}});
}

TEST(FiscalCodes, CFOPsAreFormattedAndKnownByFourDigits)
{
    // The digits are grouped from a full code of four or seven. Three or six digits get a leading
    // zero first, so 511002 reads 0.511.002, and letters are dropped.
    Conferir({{FormatarCFOP("5102"), "5.102"},
              {FormatarCFOP("5102001"), "5.102.001"},
              {FormatarCFOP("5.102.001"), "5.102.001"},
              {FormatarCFOP("511"), "0.511"},
              {FormatarCFOP("511002"), "0.511.002"},
              {FormatarCFOP("5102abc"), "5.102"},
              {ExtrairCFOP("5.102.001") + ExtrairCFOP("abc"), "5102"}});
    // Seven digits count by their first four: 7101001 is judged as 7101 and 6110002 as 6110. A
    // shorter number such as 120 isn't taken for the beginning of 1205.
    EXPECT_TRUE(EhCFOPExportacao(7101001) && EhCFOPDevolucao(1205) && EhCFOPZonaFranca(6110002) && EhCFOPDevolucaoComprasVendas(5927));
    EXPECT_FALSE(EhCFOPExportacao(7501) || EhCFOPDevolucao(120) || EhCFOPDevolucaoComprasVendas(1205));
    // Both the operation and the CFOP must fit: 572 fails with 1551, and 2551 fails with 573.
    EXPECT_TRUE(DeveInserirAtivoImobilizado(572, "2551001"));
    EXPECT_FALSE(DeveInserirAtivoImobilizado(572, "1551") || DeveInserirAtivoImobilizado(573, "2551"));

    TnClientDataSet cfops;
    cfops.FieldDefs = {{"CODIGOCFOP", ftInteger}, {"DESCRCFOP", ftString, 20}};
    cfops.CreateDataSet();
    cfops.SetIndexFieldNames("CODIGOCFOP");
    // 1102 already has its row of four digits, while 5102 occurs only with extensions. So one row
    // is added, 4 + 1 = 5, and it takes the description of 5102001, the first of its group in
    // index order.
    for (const VariantList &linha : {VariantList{1102, "Compra"}, {1102001, "Outra"}, {5102001, "Loja"}, {5102002, "Feira"}})
        cfops.AppendRecord(linha);
    AjustarCFOPcom7para4(cfops);
    // The second call must add nothing, because 5102 exists by now.
    AjustarCFOPcom7para4(cfops);
    EXPECT_EQ(cfops.RecordCount(), 5);
    EXPECT_EQ(cfops.Lookup("CODIGOCFOP", 5102, "DESCRCFOP"), "Loja");
}

TEST(FiscalCodes, ACSTIsChosenFromTheListOfItsTime)
{
    // Answers each list with the same line and notes what was shown: the first six letters of the
    // title and the number of items, which tells the lists apart.
    struct TnEscolha : TnRespostas {
        int Linha = 0;
        int InputQueryListBox(const QString &titulo, const QStringList &itens, int) override
        {
            Perguntas << QString("%1 %2").arg(titulo.left(6)).arg(itens.size());
            return Linha;
        }
    } pessoa;
    pessoa.Linha = 9;
    EXPECT_EQ(SelecionarCstImposto(1, "Minha", EncodeDate(2012, 12, 31)), "061");
    EXPECT_EQ(SelecionarCstImposto(13), "061");
    EXPECT_EQ(SelecionarCstImposto(10), "52");
    EXPECT_EQ(SelecionarCstImposto(16, "Minha"), "49");
    // Tax 3 has no list, so nothing is asked and the result is empty.
    EXPECT_EQ(SelecionarCstImposto(3), "");
    // -1 means that no line was chosen.
    pessoa.Linha = -1;
    EXPECT_EQ(SelecionarCstImposto(2), "");
    // Five questions for six calls, as tax 3 asked none. The date of 2012 brings the ICMS list of
    // 46 items, the call without a date one of 118. "ISS - " keeps its blank within the six
    // letters, hence the two blanks before 11.
    EXPECT_EQ(pessoa.Perguntas, QStringList({"ICMS - 46", "Código 118", "IPI -  14", "Minha 33", "ISS -  11"}));
    Conferir({{GetDescrCST(0, LstCSTCxISS), "00 - Tributada Integralmente"},
              {GetDescrCST(20, LstCSTCxICMS_2013), "020 - Com Redução de Base de Cálculo"},
              {GetDescrCST(101, LstCSTCxICMS).left(3), "101"},
              {GetDescrCST(57, LstCSTCxPIS), ""}});
}

TEST(FiscalCodes, AnAccessKeyHasItsCheckDigit)
{
    // The key's first 34 characters: state 42, year and month 2403, the 14 digits of the CNPJ,
    // then model, series and number filled with zeros to 2, 3 and 9 places.
    EXPECT_EQ(GerarChaveAcesso(42, EncodeDate(2024, 3, 9), "11.222.333/0001-81", "1", "1", "123"), "4224031122233300018101001000000123");
    const QString zeros(42, '0');
    EXPECT_TRUE(ValidarChaveNFe("52060433009911002506550120000007800267301615"));
    EXPECT_FALSE(ValidarChaveNFe("52060433009911002506550120000007800267301614"));
    // Weights run from 2 to 9 from the right, before the check digit. Here 6 × 2 = 12 leaves 1 on
    // division by 11, and 11 - 1 = 10 has no single digit, so the check digit is 0.
    EXPECT_TRUE(ValidarChaveNFe(zeros + "60")) << "remainder 1";
    // 4 × 2 + 1 × 3 = 11 leaves 0, which gives a check digit of 0 too.
    EXPECT_TRUE(ValidarChaveNFe(zeros.mid(1) + "140")) << "remainder 0";
    EXPECT_FALSE(ValidarChaveNFe(zeros + "00") || ValidarChaveNFe(zeros + "600") || ValidarChaveNFe(zeros + " 6"));
    // A letter in the 43rd place raises an exception instead of giving false; letters are accepted
    // in the CNPJ, as the next key shows.
    EXPECT_THROW(ValidarChaveNFe(zeros + "A0"), EConvertError);

    const QString comLetras = GerarChaveAcesso(42, EncodeDate(2026, 8, 1), "12.ABC.345/01DE-35", "55", "1", "7");
    EXPECT_EQ(comLetras, "42260812ABC34501DE3555001000000007");
    // A letter counts as its character code less 48, so A is 17. The weighted sum is 709, which
    // leaves 5, and 11 - 5 = 6.
    EXPECT_TRUE(ValidarChaveNFe(comLetras + "1000000016"));
    EXPECT_FALSE(ValidarChaveNFe(comLetras + "1000000015"));
}

TEST(FiscalCodes, StatesHaveTheirOperationsOfSubstitution)
{
    // Size, first and last item stand for the whole list, so a change of order at either end shows
    // too. A list for both movements may exist where one movement has none: AP has nothing for B,
    // but two operations for AB.
    const struct {
        const char *Estado, *Movimento;
        bool Outras;
        size_t Tamanho; // 0: no list
        int64_t Primeira, Ultima;
    } casos[] = {
        {"AC", "A", false, 0},
        {"AP", "B", false, 0},
        {"AP", "AB", false, 2, 0, 11421},
        {"MG", "A", false, 4, 11469, 0},
        {"MG", "AB", false, 16, 11469, 0},
        {"MG", "C", false, 16, 0, 0},
        {"PE", "B", false, 4, 11456, 0},
        {"RS", "", false, 25, 0, 11998},
        {"RN", "AB", true, 21, 11446, 0},
        {"RN", "B", false, 3, 11444, 0},
        {"RN", "C", true, 21, 11982, 0},
        {"MT", "A", false, 1, 11474, 11474},
        {"CE", "AB", false, 2, 11534, 11735},
        {"GO", "AB", false, 40, 0, 11999},
        {"GO", "A", false, 9, 0, 11501},
        {"DF", "AB", false, 25, 11489, 0},
        {"RO", "B", false, 17, 11650, 0},
    };
    for (const auto &caso : casos) {
        SCOPED_TRACE(std::string(caso.Estado) + caso.Movimento);
        const TnOperacoes lista = GetLstOperacaoFisSubTributEstado(caso.Estado, caso.Movimento, caso.Outras);
        // ASSERT_EQ ends the whole test here, so the states after a failing one aren't checked.
        ASSERT_EQ(lista.has_value(), caso.Tamanho > 0);
        if (lista)
            EXPECT_EQ(std::tuple(lista->size(), lista->front(), lista->back()), std::tuple(caso.Tamanho, caso.Primeira, caso.Ultima));
    }
    EXPECT_EQ(GetLstOperacaoFisDIFALFCPEstado("RO")->at(8), 60595);
    EXPECT_FALSE(GetLstOperacaoFisDIFALFCPEstado("SC"));

    // The amount is passed by reference: a known operation leaves it at 5, an unknown one returns
    // 0 and clears it.
    double valor = 5;
    EXPECT_EQ(GetOperacaoTotalizadorComplPR(66000, valor), 1692);
    EXPECT_EQ(valor, 5);
    EXPECT_EQ(GetOperacaoTotalizadorComplPR(12345, valor), 0);
    EXPECT_EQ(valor, 0);
}

TEST(FiscalCodes, TheFilterOfPostedTaxesGoesMonthByMonth)
{
    // The end's day matters: from 15 January to 10 March only two months are listed, while from 1
    // January to 1 March there are three. Without an end, one month remains.
    EXPECT_EQ(GerarFiltroLctoCtbImposto(1, 2, EncodeDate(2024, 1, 15), EncodeDate(2024, 3, 10)),
              "CodigoEmpresa = 1 and CodigoEstab = 2 and (ChaveOrigem like('%012024IMP') or ChaveOrigem like('%022024IMP'))");
    EXPECT_EQ(GerarFiltroLctoCtbImposto(1, 2, EncodeDate(2024, 1, 1), EncodeDate(2024, 3, 1)).count("IMP"), 3);
    EXPECT_EQ(GerarFiltroLctoCtbImposto(1, 2, EncodeDate(2024, 1, 1), {}).count("IMP"), 1);
}
