/*
 * Checks the LALUR options by date, the rules that change with the years, the columns of a
 * worksheet and the typing of an item. Options are read from inserted rows through the shared
 * ControleLALUR, worksheets are built in memory, and the typing test replaces the data modules and
 * the person's answers with the two classes in the unnamed namespace. Those answers are used up in
 * order, so the calls that ask can't be rearranged.
 */
#include "nContabilDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nUtilLALUR_U.h"

using namespace nUtilLALUR_U;
using LALUR = ContabilDeTeste;

TEST_F(LALUR, GettersTakeTheRowInForceAtAnyDate)
{
    Incluir(
        "OPCAOLALUR",
        "CODIGOEMPRESA, DATALALUR, APURALALUR, APURAIRPJ, CODIGOIMPOSTOIRPJ, VARIACAOIMPOSTOIRPJ, CODIGOIMPOSTOCSLL, CONTROLAPREJNAOOPER",
        {{1, Dia("01/01/2020"), "1", "1", 10, 2, 20, 1}, {1, Dia("01/01/2022"), "0", "0", 11, 1, 20, 1}});
    Incluir("TABELACTBFISIMPOSTO", "CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS", {{1, 10, 2, 77}});
    Incluir("OPCAOIPI", "CODIGOEMPRESA, CODIGOESTAB, DATAIPI, APURAIPI", {{1, 2, Dia("01/01/2020"), 1}});
    auto &lalur = ControleLALUR();
    lalur.CodigoEmpresa = 1;
    lalur.DataFinal = Dia("31/12/2024");
    // Between the two options and well before DataFinal: the date passed chooses the row, here
    // that of 2020.
    const TDateTime dia = Dia("15/05/2021");
    int64_t codigo = 0, variacao = 0;
    EXPECT_TRUE(lalur.ApuraIPI(2, Dia("01/01/2020")));
    // The row of 01/01/2020 is found on its own day but isn't carried forward to a later one.
    EXPECT_FALSE(lalur.ApuraIPI(2, dia));
    EXPECT_EQ(lalur.ProcurarDataOpcao(dia), Dia("01/01/2020"));
    EXPECT_TRUE(lalur.ApuraIRPJ(dia, codigo, variacao));
    EXPECT_EQ(std::tuple(codigo, variacao), std::tuple(10, 2));
    EXPECT_FALSE(lalur.ApuraCSLL(dia, codigo, variacao));
    // The 10 left by ApuraIRPJ must be wiped, and the 20 stored for this tax isn't handed out when
    // the answer is no.
    EXPECT_EQ(codigo, 0);
    EXPECT_TRUE(lalur.ApuraIRPJAnual(dia, codigo, variacao));
    EXPECT_EQ(lalur.GetControlaPrejNOper(dia), 1);
    // The column holds 1 in both rows, yet 4 is expected under the second, which has APURALALUR
    // "0".
    EXPECT_EQ(lalur.GetControlaPrejNOper(Dia("01/01/2022")), 4);
    EXPECT_FALSE(lalur.APuraLalur(Dia("31/12/2019")));
    EXPECT_FALSE(lalur.GetExisteOpcaoLalur(1));
    // Tax 10 with variation 2, from the option of 2020, leads to table 77. Company 2 has no option
    // and gets 0.
    EXPECT_EQ(lalur.GetTabCtbIRPJ(dia), 77);
    lalur.CodigoEmpresa = 2;
    EXPECT_EQ(lalur.GetTabCtbIRPJ(dia), 0);
}

TEST_F(LALUR, OperationsAndAssessmentsChangeWithTheYears)
{
    TnUtilLALUR lalur;
    // DataInicial isn't set yet, so no version can be chosen.
    EXPECT_THROW(lalur.GetNameDMApuracao(1), Exception);
    lalur.DataInicial = Dia("15/03/2009");
    // For March 2009, 3307 has ended and 3250 hasn't begun. An empty text means valid, and 3006
    // right after 3307 shows that the previous error is cleared.
    for (const auto &[operacao, erro] : {std::pair(3307, "Operação válida somente até Dezembro de 2008!"),
                                         {3006, ""},
                                         {3372, ""},
                                         {3250, "Operação válida somente a partir de Janeiro de 2010!"},
                                         {3000, ""}}) {
        EXPECT_EQ(lalur.ValidarCodigoOperacaoFis(operacao), !*erro);
        EXPECT_EQ(lalur.ErroOperacao, erro);
    }
    EXPECT_THROW(lalur.GetNameDMApuracao(3), Exception);
    // Each year with the version its module name ends in: 2009 and 2010 share 2010, and from 2013
    // to 2024 it stays 2014.
    for (const auto &[ano, versao] :
         {std::pair(2008, 2007), {2009, 2010}, {2010, 2010}, {2011, 2012}, {2012, 2013}, {2013, 2014}, {2024, 2014}}) {
        lalur.DataInicial = EncodeDate(ano, 12, 31);
        EXPECT_EQ(lalur.GetNameDMApuracao(2), QString("TnFisDPApurarLalurCSLL%1").arg(versao));
    }
}

TEST_F(LALUR, AWorksheetShowsItsMonthsOrQuarters)
{
    // Builds a worksheet with six fixed columns and one for each month and suffix, and returns the
    // captions of those left visible.
    const auto colunas = [](int tipo, const QStringList &sufixos, bool trimestral) {
        TnClientDataSet planilha;
        for (const char *nome : {"TIPO", "ORDEM", "CODIGOOPERACAOFIS", "CODIGOITEM", "SEQUENCIA", "DISCRIMINACAO"})
            planilha.FieldDefs.push_back({nome, ftInteger});
        for (const char *mes : {"Jun2015", "Jul2015"})
            for (const QString &sufixo : sufixos)
                planilha.FieldDefs.push_back({mes + sufixo, ftFloat});
        planilha.CreateDataSet();
        planilha.Append();
        // Only the last column of the first record gets a value; the second record has just its
        // first field.
        planilha.Fields(planilha.FieldCount() - 1) = 5;
        planilha.Post();
        planilha.AppendRecord({1});
        ConfigurarClient(&planilha, tipo, 2, Dia("30/06/2015"), trimestral);
        ArrumarTituloColuna(&planilha);
        QStringList titulos;
        for (int i = 0; i < planilha.FieldCount(); ++i)
            if (planilha.Fields(i).Visible)
                titulos << planilha.Fields(i).Caption();
        return titulos.join(u'|');
    };
    const QStringList duas{".VALORTOTAL1", ".VALORTOTAL2"};
    // June closes a quarter and is titled as one, while July keeps its month.
    EXPECT_EQ(colunas(11, {""}, false), "Seq|Discriminação|2ºTri.2015|Jul2015");
    EXPECT_EQ(colunas(4, duas, false), "Seq|Discriminação|Parc. Não Dedutíveis");
    EXPECT_EQ(colunas(17, duas, true), "Seq|Discriminação|Ativ. Geral|Ativ. Rural");
    // Two months by three suffixes make six value columns, of which three stay visible.
    EXPECT_EQ(colunas(22, duas + QStringList{".VALORTOTAL3"}, true), "Seq|Discriminação|Com Débitos|Sem Débitos|IPI Debitado");

    EXPECT_EQ(std::tuple(RetornaCodOpeFisConst(17, true), RetornaCodOpeFisConst(17, false), RetornaCodOpeFisConst(7, true)),
              std::tuple(3530, 3669, 0));
    EXPECT_EQ(std::tuple(RetornaIndexColunaPrinc(3104), RetornaIndexColunaPrinc(3105), RetornaIndexColunaPrinc(3669)), std::tuple(5, 1, 3));
    EXPECT_EQ(CriarListaEstab(1).AsList(), (VariantList{1, 2}));
    EXPECT_TRUE(CriarListaEstab(3).IsNull());
}

namespace {

// Stands for a registry of items, held in memory. OnGravar is emptied so that Post has no handler
// to save through. The items cover an apostrophe, a word without its accents and two descriptions
// that begin alike.
class TItens : public TnDMClientDataSet {
public:
    void nClientDataSetOpen() override
    {
        nClientDataSet.OnGravar = nullptr;
        nClientDataSet.FieldDefs = {{"CODIGOITEM", ftInteger}, {"DESCRITEM", ftString, 50}, {"CODIGOOPERACAOFIS", ftInteger}};
        nClientDataSet.CreateDataSet();
        for (const VariantList &item : {VariantList{1, "Receita de juros", 3100}, {2, "Receita d'água", 3200}, {3, "DOACAO", 3100}})
            nClientDataSet.AppendRecord(item);
    }
};

/// Saves item 9 in the first registry that is shown, and gives up in the others.
class TDigitador : public TnRespostas {
public:
    using TnRespostas::TnRespostas;
    bool ShowModal(TnDM &modulo) override
    {
        // exchange gives false on the first call and true from then on, so the first module shown
        // is filled in and later ones are given up.
        if (std::exchange(gravou, true))
            return false;
        // A cast to a reference throws if the module shown is of another class, which makes the
        // test fail.
        auto &cadastro = dynamic_cast<TItens &>(modulo);
        cadastro.Campo("CODIGOITEM") = 9;
        cadastro.nClientDataSet.Post();
        return true;
    }
    bool gravou = false;
};

}

TEST_F(LALUR, AnItemIsTypedAsCodeOrDescription)
{
    TnPacote pacote("lalur");
    pacote.Classe<TItens>("TnFisDCContaLalurIRPJ");
    pacote.Classe<TItens>("TnFisDMContaLalurIRPJ");
    TnClientDataSet planilha;
    planilha.FieldDefs = {{"CODIGOITEM", ftInteger}};
    planilha.CreateDataSet();
    planilha.Append();
    TField &item = planilha.Fields(0);
    const auto digitar = [&](const char *texto, int operacao = 0) {
        CODIGOITEMSetText(item, texto, 1, operacao);
        return item.AsString();
    };
    // The first two answers choose between the items that match "receita"; the other three say
    // whether to register "multa".
    TDigitador pessoa{"Receita d'água", "", "Sim", "Sim", "Não"};
    // Digits are taken as a code even though there is no item 123.
    EXPECT_EQ(digitar("123"), "123");
    // Operation 3100 leaves one item for "receita". Without it, items 1 and 2 both match and a
    // question is asked.
    EXPECT_EQ(digitar("receita", 3100), "1");
    EXPECT_EQ(digitar("ação"), "3");
    EXPECT_EQ(digitar("d'á"), "2");
    EXPECT_TRUE(pessoa.Perguntas.isEmpty());
    EXPECT_EQ(digitar("receita"), "2");
    EXPECT_EQ(digitar("receita"), "");
    EXPECT_EQ(digitar("multa"), "9");
    // The answer is "Sim" again, but the registry is given up this time, so the field ends empty.
    // The "Não" of the next call aborts.
    EXPECT_EQ(digitar("multa"), "");
    EXPECT_THROW(digitar("multa"), EAbort);

    // A value to start from, so that the null below proves the failure cleared it.
    item = 5;
    EXPECT_EQ(ErroDe([&] { CODIGOOUTRAOPELAPBSetText(item, "multa", 2); }), "Problema ao obter o Código do Item!");
    EXPECT_TRUE(item.IsNull());
    // No module may be left open, even after the calls that threw.
    EXPECT_TRUE(DMsAbertos().empty());
}
