/*
 * Drives reports from a declared query to the finished page, and checks the result as rows, page
 * texts, PDF text, printing summaries and the preview's response to keys. The fixture gives a test
 * a database with one office and two people and registers one report class over them. Some tests
 * show that report by name and read back its rows; others build a TnRelatorio, with Table or
 * section by section with TnrwReport, and send it to a destination. The class list, the selection
 * and the AfterPrint hook are shared by the whole process, so TearDown puts them back after each
 * test.
 */
#include "nCadastrosDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDesenhoPagina.h"
#include "nDialogos.h"
#include "nFrmReport.h"
#include "nFrmVisual.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nServidorDeTeste.h"
#include "nUtilDB.h"
#include "npqUtil.h"
#include "nrwReport.h"
#include <QBuffer>
#include <QPrinter>
#include <QProcess>
#include <QTest>
#include <csignal>
#include <gmock/gmock.h>
#include <sys/resource.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {

// A module that offers two reports, for the test of the print keys. A report it doesn't list, such
// as nZovRROutro, must raise.
struct TnDMComRelatorio : TnDMClientDataSet {
    QStringList PegarRelatorios() const override { return {"nZovRRPessoas", "zIriRRPessoas"}; }
};

struct Reports : BancoDeTeste {
    static void SetUpTestSuite()
    {
        // A process can have only one application object, so an existing one is kept. The new one
        // is never deleted and serves all later tests.
        if (!QCoreApplication::instance())
            new AplicacaoDeTeste<>;
    }
    void SetUp() override
    {
        // The base comes first, because the office and the people are written to the database it
        // prepares.
        BancoDeTeste::SetUp();
        CriarEscritorio(1, "Imobiliária Aurora");
        CriarPessoa(2, "Bruno");
        CriarPessoa(3, "Célia");
        Selecao().SetParam("CodigoEscrit", 1);
        // The query names its table P, and a text given for pFiltro has to use that alias. Only
        // pDesde has a type and a label; it keeps the people whose code is not below it.
        nRegisterClass({"TnMobRRPessoas", TnDeclaracao::Ler("TnMobRRPessoas", R"toml(
            Caption = "Pessoas"
            CommandText = "select CODIGOPESSOAFIN, NOME from PESSOAFINANCEIRO P where CODIGOPESSOAFIN >= :pDesde order by 1"
            [Fields.pFiltro]
            [Fields.pDesde]
            Tipo = "TnIntegerField"
            DisplayLabel = "A partir de"
            [Grid.NOME]
            DisplayLabel = "Nome")toml")});
    }
    void TearDown() override
    {
        // Tests register classes under the same names, so none may remain. The loop ends because
        // each call takes the last class off the list.
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        // The hook may refer to local variables of the test that set it, and these are gone by
        // now.
        npqDBXDataModel.AfterPrint = nullptr;
        Selecao().LimparSelecao();
        Programa().Produto = 2;
        BancoDeTeste::TearDown();
    }

    /// Amounts in all columns but a number and a history.
    static TnRelatorio Table(int linhas, int valores, const QString &historico)
    {
        // Row i holds i, the history and then i × 1234.5 in each amount column: row 2 shows
        // 2.469,00 and row 130 shows 160.485,00. The tests look for these figures.
        TnClientDataSet dados;
        dados.AddField("Recibo", ftInteger);
        dados.AddField("Histórico", ftMemo);
        for (int i = 1; i <= valores; ++i)
            dados.AddField(QString("Valor %1").arg(i), ftFMTBcd, 0, 2);
        dados.CreateDataSet();
        for (int i = 1; i <= linhas; ++i) {
            VariantList linha{i, historico};
            // Grows the row from its two first cells to the full width and fills the new cells
            // with the same amount.
            linha.resize(size_t(2 + valores), i * 1234.5);
            dados.AppendRecord(linha);
        }
        TnRelatorio relatorio("Recibos do mês");
        relatorio.Parametros << "Data Inicial: 01/03/2024";
        relatorio.AddTabela(dados);
        relatorio.Paginar();
        return relatorio;
    }
    static QStringList Texts(const TnPagina &pagina)
    {
        QStringList textos;
        for (const auto &texto : pagina.Textos)
            textos << texto.Texto;
        return textos;
    }
    /// As another program reads them.
    static QStringList PagesOf(const QString &pdf)
    {
        // pdftotext ends each page with a form feed, which makes one string per page. A page
        // without text would be left out of the list. If the program can't be started,
        // waitForFinished answers false and the test fails here.
        QProcess leitor;
        leitor.start("pdftotext", {"-layout", pdf, "-"});
        EXPECT_TRUE(leitor.waitForFinished());
        return QString::fromUtf8(leitor.readAllStandardOutput()).split('\f', Qt::SkipEmptyParts);
    }

    // Each test has its own directory, which is deleted with the fixture.
    QTemporaryDir saida;
};

}

TEST_F(Reports, ANameWithParametersOrACursorGivesATable)
{
    // Linhas is read after each ShowReport and gives that report's rows, their cells joined by a
    // bar.
    TnRelatoriosMostrados mostrados;
    // The value is given as text here and as a number below; the integer parameter must take both.
    // The name also begins differently from that of the registered class and must still find it.
    ShowReport("zIriRRPessoas", {{"pDesde", "2"}});
    EXPECT_THAT(mostrados.Linhas(), ElementsAre("2|Bruno", "3|Célia"));
    const TnRelatorio relatorio = mostrados.Relatorios.back();
    EXPECT_EQ(relatorio.Titulo, "Pessoas");
    EXPECT_EQ(relatorio.Emitente, "0001 - Imobiliária Aurora");
    EXPECT_EQ(relatorio.Tabelas[0].Colunas[1].Caption, "Nome");

    // Both conditions count: pFiltro admits 1 and 3, pDesde drops 1, and only Célia is left. In
    // the heading pDesde stands under its label, while pFiltro, which has none, isn't listed.
    ShowReport("realtymenuRRPessoas", {{"pDesde", 2}, {"pFiltro", "P.CODIGOPESSOAFIN = 1 or P.CODIGOPESSOAFIN = 3"}});
    EXPECT_THAT(mostrados.Linhas(), ElementsAre("3|Célia"));
    EXPECT_THAT(mostrados.Relatorios.back().Parametros, ElementsAre("A partir de: 2"));

    // A cursor is printed as the person sees it: without the hidden column and with only the rows
    // that pass the filter. Printing must begin at the first row although the cursor stands on the
    // last, and must then leave it there, at row 2 of 2.
    const auto cursor = ExecutarSQL("select NOME, CODIGOPESSOAFIN from PESSOAFINANCEIRO order by CODIGOPESSOAFIN");
    cursor->Fields(1).Visible = false;
    cursor->SetFilter("CODIGOPESSOAFIN > 1");
    cursor->SetFiltered(true);
    cursor->Last();
    ShowReport("zIriRRPessoas", *cursor);
    EXPECT_THAT(mostrados.Linhas(), ElementsAre("Bruno", "Célia"));
    EXPECT_EQ(cursor->RecNo(), 2);

    EXPECT_EQ(ErroDe([] { ShowReport("nZovRRNada"); }), "O relatório \"nZovRRNada\" não está disponível.");
}

TEST_F(Reports, AListSaysWhichDaysItHas)
{
    // VerificaSelecao names selection parameters, separated by semicolons. Of the three only the
    // two days may appear in the heading; CodigoEscrit, set in SetUp, must not.
    nRegisterClass({"TnMobDCPessoas",
                    TnDeclaracao::Ler("TnMobDCPessoas", "VerificaSelecao = 'CodigoEscrit;DataLcto_MAIORIGUAL;DataLcto_MENORIGUAL'"),
                    FabricarDM<TnDMClientDataSet>});
    Selecao().SetParam("DataLcto_MAIORIGUAL", EncodeDate(2024, 3, 1));
    Selecao().SetParam("DataLcto_MENORIGUAL", EncodeDate(2024, 3, 31));
    EXPECT_THAT(CabecalhoDoModulo(*ExigirDMNovo<TnDMClientDataSet>("TnMobDCPessoas")).Parametros,
                ElementsAre("Data Inicial: 01/03/2024", "Data Final: 31/03/2024"));
}

TEST_F(Reports, AModulePrintsItsReportsAndItsGrid)
{
    TnRelatoriosMostrados mostrados;
    nRegisterClass({"TnMobDCPessoas", TnDeclaracao::Ler("TnMobDCPessoas", R"(
        Caption = "Quem"
        CommandText = "select t_t.CODIGOPESSOAFIN, t_t.NOME from PESSOAFINANCEIRO t_t where t_t.CODIGOPESSOAFIN = 2")"),
                    FabricarDM<TnDMComRelatorio>});
    TnDM &modulo = ExigirDM("TnMobDCPessoas");
    const auto form = CriarFrm(modulo);
    form->show();
    // The keys below go to the widget with the focus, and there is none until the window is
    // active.
    ASSERT_TRUE(QTest::qWaitForWindowActive(form.get()));
    form->Iniciar();
    // Ctrl+P prints the module's own grid, whose query gives only person 2.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_P, Qt::ControlModifier);
    EXPECT_THAT(mostrados.Linhas(), ElementsAre("2|Bruno"));

    // pDeOutro belongs to no parameter of the report and must not stop it. pDesde reaches the
    // report's query and leaves only Célia.
    modulo.ParamRelatorios = {{"pDesde", 3}, {"pDeOutro", 1}};
    // The answer has to be ready before the key is sent, because keyClick returns only when the
    // key has been dealt with, and an open question would hold up the test.
    TnRespostas respostas{"Pessoas"};
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_P, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_THAT(mostrados.Linhas(), ElementsAre("3|Célia"));
    // Under this name the module's own row is printed, although pDesde is still 3.
    modulo.DoExecuteReport("nZovRRPessoas");
    EXPECT_THAT(mostrados.Linhas(), ElementsAre("2|Bruno"));
    EXPECT_THROW(modulo.DoExecuteReport("nZovRROutro"), Exception);
}

TEST_F(Reports, EveryPageHasItsHeadsAndNumber)
{
    // 130 rows take three pages, so the heads must be repeated twice and the last page is only
    // known after paging.
    TnRelatorio relatorio = Table(130, 2, "Aluguel de março");
    EmitirRelatorio(relatorio, {TnDestinoRelatorio::PDF, saida.filePath("a.pdf")});
    const QStringList paginas = PagesOf(saida.filePath("a.pdf"));
    ASSERT_EQ(paginas.size(), 3);
    for (int i = 0; i < 3; ++i)
        for (const QString &texto :
             QStringList{"0001 - Imobiliária Aurora", "Recibos do mês", "01/03/2024", "Histórico", QString("Página %1 de 3").arg(i + 1)})
            EXPECT_TRUE(paginas[i].contains(texto)) << texto.toStdString();
    // One history per row over all pages: no row is lost or printed twice where a page ends.
    EXPECT_EQ(paginas.join("").count("Aluguel de março"), 130);
    EXPECT_TRUE(paginas[2].contains("160.485,00"));
    // In this table a comma occurs only in amounts, so it tells the columns to be aligned right
    // from the histories on the left.
    for (const auto &texto : relatorio.Paginas[0].Textos)
        if (texto.Texto.contains(',') || texto.Texto.startsWith("Aluguel"))
            EXPECT_EQ(texto.Alinhamento, texto.Texto.contains(',') ? Qt::AlignRight : Qt::AlignLeft);
    // a.pdf is a file, not a directory, so nothing can be created below it and the writing must
    // fail with a message.
    EXPECT_THAT(ErroDe([&] { EmitirRelatorio(relatorio, {TnDestinoRelatorio::PDF, saida.filePath("a.pdf/b.pdf")}); }),
                HasSubstr("não pôde ser gravado"));
}

TEST_F(Reports, NothingIsLostOfWideTablesAndLongTexts)
{
    // The first case is too wide for a sheet, with 30 amount columns; the second is too tall, with
    // 3000 words in one cell.
    const struct {
        int Linhas, Valores, Palavras;
    } casos[] = {{40, 30, 12}, {2, 3, 3000}};
    for (const auto &caso : casos) {
        TnRelatorio relatorio = Table(caso.Linhas, caso.Valores, QString("palavra ").repeated(caso.Palavras));
        EXPECT_TRUE(relatorio.Paisagem);
        QStringList textos;
        for (const TnPagina &pagina : relatorio.Paginas) {
            textos << Texts(pagina);
            EXPECT_EQ(Texts(pagina).contains("Nº"), caso.Valores > 3) << "rows on several sheets are known by their number";
            // Text keeps at least 30 from the left, top and right edges of the paper and 20 from
            // the bottom.
            for (const auto &texto : pagina.Textos)
                ASSERT_TRUE(QRectF({}, relatorio.Papel()).adjusted(30, 30, -30, -20).contains(texto.Area));
        }
        // Row 2 has this amount once in each amount column, so a lost or repeated column changes
        // the count.
        EXPECT_EQ(textos.count("2.469,00"), caso.Valores);
        // The first case must give 40 × 12 = 480 words and the second 2 × 3000 = 6000. A word cut
        // in two would be missing from the count.
        EXPECT_EQ(textos.join(' ').count("palavra"), caso.Linhas * caso.Palavras);
    }
}

TEST_F(Reports, PrintingIsToldWithPagesByCompany)
{
    // Two sections of 600 don't fit on one page, so each print makes its own. The company is set
    // before it, because the page takes it over when it begins: two pages for 7 and one for 9.
    TnrwReport report("Assinaturas");
    const int secao = report.AddSection(600);
    for (const int empresa : {7, 7, 9}) {
        report.Relatorio.CodigoEmpresa = empresa;
        report.RepPrintSection(secao);
    }
    std::vector<TnImpressao> impressoes;
    npqDBXDataModel.AfterPrint = [&](const TnImpressao &impressao) { impressoes.push_back(impressao); };

    // No printer has this name yet, so both the choice and the printing are refused. Neither may
    // reach the hook, which is expected to have two calls in the end.
    EXPECT_THROW(SetImpressoraPadrao("Arquivo"), Exception);
    EXPECT_THAT(ErroDe([&] { EmitirRelatorio(report.Relatorio, {TnDestinoRelatorio::Impressora, "Arquivo"}); }),
                HasSubstr("não foi encontrada"));
    RegistrarImpressoraPDF("Arquivo", [&](const TnRelatorio &relatorio) { return saida.filePath(relatorio.Titulo + ".pdf"); });
    SetImpressoraPadrao("Arquivo");
    // The empty name stands for the printer set as the default; 2 is the number of copies.
    EmitirRelatorio(report.Relatorio, {TnDestinoRelatorio::Impressora, {}, 2});
    // Both settings outlive the test, and the function registered above uses this fixture's
    // directory.
    SetImpressoraPadrao({});
    RegistrarImpressoraPDF("Arquivo", nullptr);
    EXPECT_TRUE(QFile::exists(saida.filePath("Assinaturas.pdf")));

    QPrinter impressora;
    impressora.setOutputFileName(saida.filePath("b.pdf"));
    // Only the second page is printed. It belongs to company 7, so the summary has one page and no
    // entry for 9.
    impressora.setFromTo(2, 2);
    ImprimirRelatorio(report.Relatorio, impressora);
    ASSERT_EQ(impressoes.size(), 2);
    EXPECT_EQ(impressoes[0].NomeImpressora, "Arquivo");
    EXPECT_EQ(impressoes[0].Quant, 2);
    EXPECT_THAT(impressoes[0].ResumoPaginas, ElementsAre(Pair("7", 2), Pair("9", 1)));
    EXPECT_THAT(impressoes[1].ResumoPaginas, ElementsAre(Pair("7", 1)));
    EXPECT_EQ(impressoes[1].Porta, "FILE:");

    // On a full disk the last good file stays.
    const qint64 tamanho = QFileInfo(saida.filePath("b.pdf")).size();
    // A write past the file size limit raises SIGXFSZ, which by default ends the process. Ignored,
    // it lets the write fail with an error, much as on a full disk.
    const auto antes = std::signal(SIGXFSZ, SIG_IGN);
    rlimit livre;
    getrlimit(RLIMIT_FSIZE, &livre);
    // Half the size of the good file is too little for a new one. The hard limit stays as it was,
    // since an ordinary process can't raise it again.
    const rlimit cheio{rlim_t(tamanho / 2), livre.rlim_max};
    setrlimit(RLIMIT_FSIZE, &cheio);
    // The messages are only collected here and checked after the limit is lifted, because it holds
    // for everything the process writes, the test's own output too.
    const QString naImpressora = ErroDe([&] { ImprimirRelatorio(report.Relatorio, impressora); }).c_str(),
                  emPDF = ErroDe([&] { EmitirRelatorio(report.Relatorio, {TnDestinoRelatorio::PDF, saida.filePath("b.pdf")}); }).c_str();
    setrlimit(RLIMIT_FSIZE, &livre);
    std::signal(SIGXFSZ, antes);
    EXPECT_FALSE(naImpressora.isEmpty() || emPDF.isEmpty());
    EXPECT_EQ(QFileInfo(saida.filePath("b.pdf")).size(), tamanho);
}

TEST_F(Reports, SectionsPrintWhatIsEnabledWhereItWasPut)
{
    QImage rubrica(60, 20, QImage::Format_RGB32);
    rubrica.fill(Qt::blue);
    QBuffer png;
    rubrica.save(&png, "PNG");

    TnrwReport report("Balancete");
    // On one page 400 + 400 still fits, but 400 + 400 + 300 doesn't; the questions to
    // CanPrintSection below rest on this.
    const int detalhe = report.AddSection(400), quebra = report.AddSection(300);
    report.AddLabel(detalhe, "pAssinatura11", 30, 50, 245);
    report.AddLabel(detalhe, "pAssinatura21", 278, 50, 245);
    report.AddLabel(quebra, "pContinua", 30, 0, 245);
    report.AddImage(detalhe, "Imagem1", 105, 0, 100, 45).SetImage(CarregarImagemRelatorio(report, png.data()));
    // These bytes are no picture. The image stays enabled but empty, and the first page ends up
    // with one picture instead of two.
    report.AddImage(detalhe, "Imagem2", 360, 0, 100, 45).SetImage(CarregarImagemRelatorio(report, "lixo"));
    // A label prints the parameter of its own name. With the name as the value, the page texts
    // tell which labels were printed.
    for (const char *nome : {"pAssinatura11", "pAssinatura21", "pContinua"})
        report.GetParams().Param(nome) = nome;
    report.RepPrintSection(detalhe);
    // Changes after a print affect only later ones: the first page keeps both signatures and the
    // picture, the second has one signature and none.
    report.LabelByName("PASSINATURA21").Enabled = false;
    report.LabelByName("pAssinatura11").Left = 65;
    report.ImageByName("Imagem1").Enabled = false;
    EXPECT_TRUE(report.CanPrintSection({{detalhe, 1}}));
    EXPECT_FALSE(report.CanPrintSection({{detalhe, 1}, {quebra, 1}}));
    report.RepPrintSection(quebra);
    report.SetCSLIsPageEnd(true);
    report.RepPrintSection(detalhe);

    const auto &paginas = report.Relatorio.Paginas;
    ASSERT_EQ(paginas.size(), 2);
    EXPECT_THAT(Texts(paginas[0]), ElementsAre("pAssinatura11", "pAssinatura21", "pContinua"));
    EXPECT_EQ(paginas[0].Imagens.size(), 1);
    EXPECT_THAT(Texts(paginas[1]), ElementsAre("pAssinatura11"));
    // The left is the changed 65. The top is the label's 50 plus the 40 that stay free above the
    // first section of a page.
    EXPECT_EQ(paginas[1].Textos[0].Area.topLeft(), QPointF(65, 90));
    EXPECT_TRUE(paginas[1].Imagens.empty());
    EXPECT_THROW(report.LabelByName("pOutra"), Exception);
    // Sections are numbered from 1, so 0 is none of them.
    EXPECT_THROW(report.RepPrintSection(0), Exception);
    EXPECT_EQ(FormatarInscrFed("52998224725", 1), "529.982.247-25");
}

TEST_F(Reports, ThePreviewIsWorkedByKeys)
{
    TnRelatorio relatorio = Table(130, 2, "Aluguel de março");
    TnFrmReport form(relatorio);
    form.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&form));
    // Asks for the focused widget at every key, since the focus may have moved in between.
    const auto tecla = [](Qt::Key qual, Qt::KeyboardModifiers com = {}) { QTest::keyClick(QApplication::focusWidget(), qual, com); };
    tecla(Qt::Key_End);
    EXPECT_EQ(form.Pagina(), 3);
    tecla(Qt::Key_PageUp);
    EXPECT_EQ(form.Pagina(), 2);
    // Answers the question for the file name that Ctrl+S asks. The file must have all three pages,
    // though the preview stands on the second.
    TnRespostas respostas{saida.filePath("c.pdf")};
    tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(PagesOf(saida.filePath("c.pdf")).size(), 3);
    tecla(Qt::Key_Escape);
    EXPECT_FALSE(form.isVisible());
}
