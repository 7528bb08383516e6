/*
 * Prints signature blocks from a test database into a small report and compares which texts land
 * where. The fixture builds the report's sections, labels and images and the rows that the tests
 * share. A test adds partners, adjusts params, then calls Comecar to hand the settings over and
 * Imprimir to load and print. Pagina and Com turn the printed pages into short strings such as
 * "S1@65 S2@425", a text and its left edge. The settings are global, so Comecar must run after
 * params change and before Imprimir.
 */
#include "nBancoDeTeste.h"
#include "nCertificadosDeTeste.h"
#include "nDialogos.h"
#include "nImpressao.h"
#include "nListarAssinaturas_U.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nrwReport.h"
#include <QBuffer>
#include <QImage>

namespace {

struct Signatures : BancoDeTeste {
    TnrwReport report{"Balanço"};
    TRecParams params{._AReport = &report, .TipoAssinSocio = 2, .DataPeriodo = EncodeDate(2024, 6, 30), .Redimensionar = true};
    std::unique_ptr<TnListarAssinaturasBase> socios, contadores;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        params.Detalhe = report.AddSection(170);
        params.DetalheAux = report.AddSection(70);
        // Columns 1 to 3 share the detail section, each with its labels, a certificate label and
        // an image. Column 4 holds the labels of the auxiliary section.
        for (int coluna = 1; coluna <= 4; ++coluna) {
            int top = 60;
            // The first label of columns 1 to 3 stands at 60 + 14 = 74, just below the image,
            // which ends at 20 + 50 = 70. For column 4 the 74 is taken off again, so its labels
            // start at 0.
            for (const QString &nome : TnControlarAssinaturasEtiquetas::Etiquetas(coluna))
                report.AddLabel(coluna == 4 ? params.DetalheAux : params.Detalhe, nome, 0, (top += 14) - (coluna == 4 ? 74 : 0), 200);
            if (coluna < 4) {
                report.AddLabel(params.Detalhe, QString("pCertificado%1").arg(coluna), 0, 0, 245, 60);
                report.AddImage(params.Detalhe, QString("Imagem%1").arg(coluna), 0, 20, 100, 50);
            }
        }
        for (const int codigo : {1, 2})
            InsertRegistro("CONTADOR", "CODIGOCONT, NOMECONT, TITULOPROFIS, NUMEROREG",
                           {codigo, QString("C%1").arg(codigo), "CONTADOR", "SC-1"});
        for (const int empresa : {1, 2}) {
            CriarEmpresa(empresa);
            // Signature lines are off by default, and a test that wants them sets the field to
            // '1'.
            Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA, USALINHAASSINATURA) values (:E, '0')", {empresa});
        }
    }
    void TearDown() override
    {
        Programa() = {};
        BancoDeTeste::TearDown();
    }
    // By default a partner is in office since 2020, takes part in signing and stands in the order
    // of the code. The name "S" plus the code has two characters up to code 9, which is what
    // Pagina's default filter looks for.
    static void Socio(int codigo, const QString &nome = {}, int empresa = 1)
    {
        InsertRegistro(
            "SOCIO", "CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, DESCRCARGO, DATAINICIOSOCIO, PARTICIPAASSIS, ORDEMASSIS",
            {empresa, codigo, nome.isEmpty() ? QString("S%1").arg(codigo) : nome, "SÓCIO GERENTE", EncodeDate(2020, 1, 1), "1", codigo});
    }
    void Comecar()
    {
        // The order matters: a list takes its report from RecordParams in its constructor, so the
        // params must be set before the lists are created.
        ConfiguracaoAss().LimparDados();
        ConfiguracaoAss().SetRecordParams(params);
        socios = CriarListaAssinaturas(params.TipoAssinaturaSocio);
        contadores = CriarListaAssinaturas(params.TipoAssinaturaContador);
    }
    /// As the reports' controller does it.
    void Imprimir(int empresa = 1)
    {
        report.Relatorio.Paginas.clear();
        report.SetCSLIsPageEnd(true);
        TnAssinaturaConfiguracao &cfg = ConfiguracaoAss();
        cfg.CodigoEmpresa = empresa;
        cfg.SetQtdeImprimiuCompleta(0);
        // When no load is due, the lists print the blocks they still hold. Both lists are filled
        // before either prints, because partners and accountants share one count of signatures and
        // may share a row.
        if (cfg.VerificarCarregarDados()) {
            cfg.CarregarConfiguracoes();
            socios->LimparListaObjetos();
            contadores->LimparListaObjetos();
            if (cfg.FDadosSocio)
                socios->InserirSocios(*cfg.FDadosSocio);
            if (cfg.FDadosContador)
                contadores->InserirContadores(*cfg.FDadosContador);
        }
        socios->ImprimirAssinaturas();
        contadores->ImprimirAssinaturas();
        // Comes last, since ImprimirAssinaturas is what puts the accountant's values into the
        // auxiliary labels.
        contadores->ImprimirContadorResponsavel();
        cfg.DestruirCursoresDados();
    }
    /// The texts that pass, "S1@65", with rows parted by "/".
    QString Pagina(const std::function<bool(const QString &)> &passa = [](const QString &t) { return t.size() == 2; }) const
    {
        // Keyed by the top edge, so rows come out from top to bottom, while texts of one row keep
        // the order in which they were printed. Pages are not told apart: texts at the same height
        // on two pages would fall into one row.
        std::map<double, QStringList> linhas;
        for (const TnPagina &pagina : report.Relatorio.Paginas)
            for (const TnPagina::TnTexto &texto : pagina.Textos)
                if (passa(texto.Texto))
                    linhas[texto.Area.top()] << texto.Texto + "@" + QString::number(texto.Area.left());
        QStringList todas;
        for (const auto &[top, textos] : linhas)
            todas << textos.join(" ");
        return todas.join(" / ");
    }
    QString Com(const QString &parte) const
    {
        return Pagina([&](const QString &texto) { return texto.contains(parte); });
    }
};

}

TEST_F(Signatures, BlocksStandInRowsOfUpToThreeAndPrintAgain)
{
    // Entry n is the page for n partners, as each turn adds one. Four signers stand as 2 + 2
    // rather than 3 + 1, five as 3 + 2, and seven as 3 + 3 + 1.
    const char *const paginas[] = {"S1@250",
                                   "S1@65 S2@425",
                                   "S1@30 S2@278 S3@535",
                                   "S1@65 S2@425 / S3@65 S4@425",
                                   "S1@30 S2@278 S3@535 / S4@65 S5@425",
                                   "S1@30 S2@278 S3@535 / S4@30 S5@278 S6@535",
                                   "S1@30 S2@278 S3@535 / S4@30 S5@278 S6@535 / S7@250"};
    int codigo = 0;
    for (const char *pagina : paginas) {
        Socio(++codigo);
        Comecar();
        // The second print must give the same page as the first, with no signer lost or doubled.
        for (int vez = 0; vez < 2; ++vez) {
            Imprimir();
            EXPECT_EQ(Pagina(), pagina);
        }
    }
}

TEST_F(Signatures, OnlyThoseOfThePeriodSign)
{
    for (int codigo = 1; codigo <= 4; ++codigo)
        Socio(codigo);
    // Belongs to company 2, so it must not appear while company 1 is printed.
    Socio(9, {}, 2);
    // Ends one day before the period's date, 2024-06-30, so partner 1 signs in none of the cases
    // below.
    Executar("update SOCIO set DATAFIMSOCIO = '2024-06-29' where CODIGOSOCIO = 1");
    Executar("update SOCIO set PARTICIPAASSIS = '0' where CODIGOSOCIO = 2");
    Executar("update SOCIO set DATAINICIOSOCIO = null where CODIGOSOCIO = 3");
    for (const auto &[socio, ano] : {std::pair{3, 2021}, {1, 2023}, {2, 2023}, {4, 2025}})
        InsertRegistro("ESTABHISTORICOSOC", "CODIGOEMPRESA, CODIGOSOCIO, DATAHISTORICO", {1, socio, EncodeDate(ano, 1, 1)});
    // Type 2 leaves out partner 2, whose PARTICIPAASSIS is '0', and keeps partner 3, who has no
    // start date but a history row of 2021. The range "1..3" then cuts off partner 4. Type 1
    // expects partner 2 alone, and type 0 nobody.
    for (const auto &[tipo, lista, pagina] : {std::tuple{2, "", "S3@65 S4@425"}, {2, "1..3", "S3@250"}, {1, "", "S2@250"}, {0, "", ""}}) {
        params.TipoAssinSocio = tipo;
        params.Socio = lista;
        Comecar();
        Imprimir();
        EXPECT_EQ(Pagina(), pagina);
        EXPECT_EQ(ConfiguracaoAss().Msg(), "");
    }
}

TEST_F(Signatures, NothingStaysOfTheCompanyOrRowBefore)
{
    // Too long for one label: the expected text "de Oliveira" is the part that went on to a second
    // one.
    Socio(1, "Maria Aparecida dos Santos Albuquerque de Oliveira");
    for (const int codigo : {2, 3, 4, 5})
        Socio(codigo);
    Socio(9, {}, 2);
    Executar("update SOCIO set NUMERORG = '77', SIGLAESTADORG = 'SC' where CODIGOSOCIO = 1");
    Executar("update CFGEMPRESAGEM set USALINHAASSINATURA = '1', TIPOINFCABECALHO = 3 where CODIGOEMPRESA = 1");
    Executar("update CFGEMPRESAGEM set CONTADORRESPCNPJ = 1 where CODIGOEMPRESA = 2");
    params.ImpContador = params.ImprimirMaiusculo = true;
    Comecar();
    Imprimir(1);
    // Partner 1 alone has an RG, so a single match shows that it did not carry over to the other
    // four signers or to the second row.
    EXPECT_EQ(Com("Oliveira") + Com("RG:"), "de Oliveira@30RG: 77 /SC@30");
    EXPECT_EQ(Com("___").count("@"), 5);
    EXPECT_EQ(Com("Sócio Gerente").count("@"), 5);
    EXPECT_TRUE(ConfiguracaoAss().Msg().startsWith("Falta configurar o Contador"));
    // Printed without a new Comecar, so the same lists and settings serve both companies. The
    // lines, the message and the five partners of company 1 must all be gone.
    Imprimir(2);
    EXPECT_EQ(Pagina() + Com("___") + ConfiguracaoAss().Msg(), "S9@65 C1@425");
}

TEST_F(Signatures, AccountantsGoOnInThePartnersRowWithTheirImages)
{
    QBuffer png;
    QImage rubrica(20, 10, QImage::Format_RGB32);
    rubrica.fill(Qt::blue);
    rubrica.save(&png, "PNG");
    Executar("update CONTADOR set ASSINATURA = :IMAGEM", {png.data()});
    // Accountant 2 is tied to the company here, while params.Contador names accountant 1, so the
    // report has two different accountants.
    Executar("update or insert into CFGEMPRESACTB (CODIGOEMPRESA, CODIGOCONT) values (1, 2)");
    Socio(1);
    params.ImpContador = true;
    params.Contador = "1";
    params.TipoAssinaturaContador = params.TipoAssinaturaSocio = 2;
    // The list copies DetalheAux before the loop body overwrites it, so the second case gets the
    // real section back. Without that section accountant 2 is not printed; with it, C2 stands
    // under C1 at the same left edge.
    for (const auto &[secao, pagina] : {std::pair{0, "S1@65 C1@425"}, {params.DetalheAux, "S1@65 C1@425 / C2@425"}}) {
        params.DetalheAux = secao;
        Comecar();
        Imprimir();
        Imprimir();
        EXPECT_EQ(Pagina(), pagina);
        const auto &imagens = report.Relatorio.Paginas.at(0).Imagens;
        // Both accountants have a stored image, yet only the one in the row shows it. Its left
        // edge, 575, is the table's value for the second of two columns in portrait.
        ASSERT_EQ(imagens.size(), 1u);
        EXPECT_EQ(imagens[0].Area.left(), 575);
    }
    EXPECT_EQ(Com("CRC"), "CRC: SC-1 - Contador@425 / CRC: SC-1 - Contador@425");
}

TEST_F(Signatures, OnlyWhoChoseACertificateGetsItsStamp)
{
    TnCertificadosDeTeste loja;
    // Neither of the first two may be offered: CarregarAssinaturas wants a private key and a
    // certificate valid now, and the second one ended yesterday.
    loja.Adicionar(CriarCertificadoDeTeste("CN=A PUBLICO"), false);
    loja.Adicionar(CriarCertificadoDeTeste("CN=A VENCIDO", Date() - 9, Date() - 1));
    const TnCertificado certificado = loja.Adicionar(CriarCertificadoDeTeste());
    Socio(1);
    Socio(2);
    params.TipoAssinaturaSocio = 3;
    // Answers in the order of the questions: partner 1 declines, partner 2 accepts and then picks
    // the certificate. The stamp therefore stands at 480, the second of two columns.
    TnRespostas pessoa{"Não", "Sim", TnCertificadoStore::Descrever(certificado)};
    Comecar();
    Imprimir();
    EXPECT_EQ(Pagina(), "S1@65 S2@425");
    EXPECT_TRUE(Com("Dados:").startsWith(certificado.NomeSimples + QChar(0x051E)));
    EXPECT_TRUE(Com("Dados:").endsWith("@480"));
    EXPECT_EQ(Com("Dados:").count("@"), 1);
}

TEST_F(Signatures, ARowThatDoesNotFitGoesToTheNextPageBehindTheBreakSection)
{
    params.DetalheQuebra = report.AddSection(30);
    report.AddLabel(params.DetalheQuebra, "pContinua", 0, 0, 100);
    report.GetParams().Param("pContinua") = "continua";
    // Nineteen signers at up to three a row need at least seven rows of height 170, more than the
    // first page takes.
    for (int codigo = 1; codigo <= 19; ++codigo)
        Socio(codigo);
    Comecar();
    Imprimir();
    ASSERT_EQ(report.Relatorio.Paginas.size(), 2u);
    // The break section must be the last thing printed on the page that is left.
    EXPECT_EQ(report.Relatorio.Paginas[0].Textos.back().Texto, "continua");
}
