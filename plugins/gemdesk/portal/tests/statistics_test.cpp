/*
 * Tests a statistics report and its lookup lists against a separate database that the fixture
 * creates and fills. SetUp leaves the path of that database in a text file and stores customers,
 * resellers and compressed packets. The tests then open modules by class name, drive them with
 * keys and compare grids, messages and exported files as text. Escolha and Grid read the form on
 * screen, so a module must have been opened before they are called.
 */
#include "nCompressao.h"
#include "nCripto.h"
#include "nDBGrid.h"
#include "nPortalDeTeste.h"
#include <QComboBox>

namespace {

class Statistics : public PortalDeTeste {
protected:
    void SetUp() override
    {
        PortalDeTeste::SetUp();
        const TnConfigBanco config{.Banco = pasta.filePath("estatistica.fdb")};
        // The tests hand no connection to the modules, so the path written here is the one pointer
        // to this database that the fixture leaves behind.
        GravarArquivo(config.Banco + u'\n', PegarDirDados() + "BaseEstatistica.txt");
        TnDMConexao base;
        base.Conectar(config, CriarBanco(config));
        for (
            const char *tabela :
            {"ESTATISTICA (CODIGOCLIENTE integer, ESTATDATA timestamp, ESTATTIPO smallint, INFORMACAO blob sub_type text, CODIGOPRODUTO smallint)",
             "CLIENTE (CODIGOCLIENTE integer, RAZAOSOCIALCLIENTE varchar(200), NOMEFANTASIACLIENTE varchar(200), INSCRFEDERAL varchar(20), "
             "EMAILCLIENTE varchar(99), DATABAIXACLIENTE date)",
             "PERREVENDA (CODIGOREVENDA integer, NOMEREVENDA varchar(50), SIGLAESTADO varchar(2), EMAIL varchar(100))"})
            base.ExecutarSQLDireto(QString("create table ") + tabela);
        // One value serves both :N markers. The name is stored encrypted, so a plain Sol in a
        // result shows that it was decrypted on reading.
        base.ExecutarSQLDireto("insert into CLIENTE (CODIGOCLIENTE, RAZAOSOCIALCLIENTE, NOMEFANTASIACLIENTE) values (7, :N, :N)",
                               {Cripto("Sol")});
        base.ExecutarSQLDireto("insert into PERREVENDA (CODIGOREVENDA, NOMEREVENDA) values (3, 'Sul')");
        // Stores one packet dated 18:00 on the given day of June 2024. Empty dados stores a bare
        // question mark, which is no compressed packet and plays the damaged one.
        const auto relatar = [&](int cliente, int dia, int tipo, const QString &dados) {
            base.ExecutarSQLDireto("insert into ESTATISTICA values (?, ?, ?, ?, 1)",
                                   {cliente, EncodeDateTime(2024, 6, dia, 18, 0, 0), tipo,
                                    dados.isEmpty() ? "?" : CompressString("<dados>" + dados + "</dados>", {})});
        };
        relatar(7, 10, 1, "<campo nome='VersaoBanco'/><campo nome='LocalNome'/><linha VersaoBanco='11.2' LocalNome='Sede'/>");
        // The report ends on 12 June, so 30 and 12 count (Sum 42, Max 30, Count 2) while the 99 of
        // the 13th must stay out.
        for (const auto &[dia, quantos] : {std::pair{11, 30}, {12, 12}, {13, 99}})
            relatar(7, dia, 5, QString("<campo nome='N'/><campo nome='Q' tipo='numero'/><linha N='FUNCATIVO' Q='%1'/>").arg(quantos));
        relatar(8, 11, 5, {});
    }
    TnDBGrid &Grid(int qual) const { return *dynamic_cast<TnDBGrid *>(Escolha(qual).parentWidget()->findChild<QTableView *>()); }
    QComboBox &Escolha(int qual) const
    {
        QList<QComboBox *> escolhas = form->findChildren<QComboBox *>();
        // Sorts by height and then from left to right in form coordinates, because findChildren
        // follows the object tree and not the layout. Moving a combo box on the form changes what
        // an index means.
        std::ranges::sort(escolhas, {},
                          [&](QWidget *e) { return std::pair(e->mapTo(form.get(), QPoint()).y(), e->mapTo(form.get(), QPoint()).x()); });
        return *escolhas.at(qual);
    }
    // Indexes into the sorted combo boxes, so the order must match the screen. Grid uses the same
    // index for the table beside each box.
    enum { Principal, Numeros, Detalhes };
};

}

TEST_F(Statistics, ReportsAddUpByWeekAndAnInconsistencyIsDescribedAndExported)
{
    auto &processo = Abrir("TnVKDDPEstatistica");
    processo.Param("pDataInicial") = EncodeDate(2024, 6, 1);
    processo.Param("pDataFinal") = EncodeDate(2024, 6, 12);
    Tecla(Qt::Key_F9);
    EXPECT_EQ(
        Linhas(*Grid(Numeros).DataSet(), {"Dado", "Valor", "Conteudo"}),
        "FUNCATIVO,Count,2; FUNCATIVO,Max,30; FUNCATIVO,Sum,42; _1ODS,11.2 <> 12.0,1; _CodigoCliente,0007 Sol,1; _VersaoBanco,11.2,1; __Total,Geral,1");
    EXPECT_EQ(Linhas(*Grid(Detalhes).DataSet()), "Sede,11.2");
    // Four packets lie in the period, so three steps from the first reach the last, the damaged
    // one of customer 8. The details still show the 12 of the packet before it.
    for (int i = 0; i < 3; ++i)
        Tecla(Qt::Key_Down);
    EXPECT_EQ(Linhas(*Grid(Detalhes).DataSet()), "FUNCATIVO,12") << "a damaged packet leaves the details as they were";
    Escolha(Detalhes).setCurrentText("Dados por cliente");
    EXPECT_TRUE(Grid(Detalhes).DataSet()->IsEmpty());

    Escolha(Numeros).setCurrentText("Inconsistências");
    Grid(Numeros).setFocus();
    // 9 June 2024 is a Sunday. The packets of 10, 11 and 12 June fall in its week, hence three
    // records for customer 7 and 24_06_09 in the file names.
    Digitar("09/06/2024");
    Digitar("7");
    respostas.Fila = {pasta.filePath("erros")};
    Control(Qt::Key_R);
    EXPECT_EQ(Grid(Principal).DataSet()->RecordCount(), 3);
    EXPECT_THAT(LerArquivo(pasta.filePath("erros/0007_24_06_09_Sol.txt")).toStdString(),
                testing::AllOf(HasSubstr("LocalNome: Sede"), HasSubstr("Func. Ativos: 30")));
    EXPECT_EQ(LerArquivo(pasta.filePath("erros/0007_24_06_09_SolnClientDataSet21.txt")), "VersaoBanco\tLocalNome\n11.2\tSede\n");
}

TEST_F(Statistics, TheListsComeFromItsDatabaseAndTheMenuHasThemOnlyOnRequest)
{
    EXPECT_EQ(Linhas(Abrir<TnDMClientDataSet>("TnZovDCClienteVKD").nClientDataSet), "7,Sol,Sol,,,");
    EXPECT_EQ(Linhas(Abrir<TnDMClientDataSet>("TnZovDCRevendaVKD").nClientDataSet), "3,Sul,,");
    // SetUp creates no table of types, so these eleven rows are the fixed ones that the message
    // speaks of.
    EXPECT_EQ(Abrir<TnDMClientDataSet>("TnZovDCTipoEstatistica").nClientDataSet.RecordCount(), 11);
    EXPECT_THAT(Dito(), HasSubstr("apenas os tipos fixos"));
    for (const bool ligado : {false, true}) {
        CriarINIProduto().Gravar("Config", "BaseEstatistica.txt", ligado ? "1" : "0");
        // The menu is built again on each pass, after the setting is written, since the entry is
        // expected to follow the value found at that moment.
        CriarActions(MenuActions(), {}, {npmnZov});
        EXPECT_EQ(MainAction("actTnVKDDPEstatistica") != nullptr, ligado);
    }
}
