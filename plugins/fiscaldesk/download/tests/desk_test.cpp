/*
 * Drives the document download as a person would, with keys going to the form and the results read
 * from its cards, its messages and the database. A local HTTPS server gives out prepared answers
 * in place of the remote service, and a stub registered under the import classes' names decides
 * which lines are refused. One test follows a refused file from the first run to its second
 * import. The other follows a password from the keyboard into its stored, enciphered form.
 */
#include "nCripto.h"
#include "nDMPowerParam.h"
#include "nLivrosNaTela.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include <QDir>

namespace {

/// Refuses one line of two, until it is told otherwise.
struct TnPorLeiaute : TnDMPowerParam {
    // Static because the classes are registered by name and the test holds no instance to set. The
    // text outlives a run, so it must be set before each one that depends on it.
    static inline QString Erro;
    void DataModuleCreate() override
    {
        for (const char *nome : {"pLeiaute", "pGerarBackup", "pArquivo", "pPodeAlterarDados", "pValidarImportacao",
                                 "pIncluirChavesNasMensagens", "pEhIntegracaoDrelm", "pFiltro", "pResultado"})
            AddParam(nome);
    }
    void Executar() override
    {
        Param("pResultado") =
            R"({"resultados": [{"datamodule": "TnFisDMLctoFisEnt", "linhas": [{"linha": 1}, {"linha": 2, "erro": ")" + Erro + "\"}]}]}";
    }
};

class DownloadDesk : public LivrosNaTela {
protected:
    void SetUp() override
    {
        LivrosNaTela::SetUp();
        Programa().Produto = 0;
        AbrirPacotes({"realtydict", "gemdesk", "ledgerhist", "ledgerdesk", "fiscaldesk"});
    }
    void TearDown() override
    {
        // The layouts lie in the program's own folder and would otherwise stay behind for later
        // tests.
        QDir(Leiautes).removeRecursively();
        LivrosNaTela::TearDown();
    }
    // Joins the totals in the form's order, as in "2 1 1", so that one comparison covers them.
    static QString Cards(const TnDM &processo)
    {
        QStringList cards;
        for (const auto &total : processo.Form()->Totais())
            cards << total.Texto;
        return cards.join(' ');
    }
    const QString Leiautes = PegarDiretorioArqProg() + "Processos/Drelm/Versaomesa";
};

TEST_F(DownloadDesk, AMonthIsDownloadedAndARefusedFileImportedAgain)
{
    TnServidorDeTeste servidor(TnServidorDeTeste::Https);
    CriarINIProduto().Gravar("Enderecos", "Drelm", servidor.Endereco());
    servidor.Respostas = {
        {200, R"({"data": "segredo"})"},
        {200, R"({"data": {"results": [{"id": 5, "versao": "mesa", "dataDocumento": "2024-03-10", "dados": ["a", "b"]}]}})"},
        {200, ""},
        {200, R"({"data": {"results": [{"id": 6, "tipoDocumento": 1, "modeloDocFiscal": 57, "dataDocumento": "2024-03-10"}]}})"},
        {200, ""}};
    // The folder's name ends in "mesa", the "versao" that the first document carries in the
    // server's answer.
    GravarArquivo("", Leiautes + "/200-Entradas/a.nli");
    TnPacote pacote("teste");
    pacote.Classe<TnPorLeiaute>("TnDMPowerParamImportarDados");
    pacote.Classe<TnPorLeiaute>("TnArqDPImportarArqCTe");
    TnPorLeiaute::Erro = "Falta a natureza";

    const auto processo = CriarDMNovo<TnDMPowerParam>("TnFisDPImportarDrelm");
    const auto form = Mostrar<TnFrmVisual>(*processo);
    EXPECT_EQ(Cards(*processo), "0 0 0");
    TnRespostas pessoa{"Sim", "Cancelar", "Sim"};
    Digitar("01032024");
    Digitar("31032024");
    for (const Qt::Key tecla : {Qt::Key_Home, Qt::Key_Down, Qt::Key_Down, Qt::Key_Space, Qt::Key_F9})
        Tecla(tecla);
    EXPECT_EQ(Cards(*processo), "2 1 1");
    for (const char *texto : {"Linha: 2 - Erro: Falta a natureza", "informe os parâmetros", "Processo executado", "não foram ajustadas"})
        EXPECT_TRUE(processo->Mensagens.Texto().contains(texto)) << processo->Mensagens.Texto().toStdString();
    EXPECT_EQ(Linhas("select * from CFGPARAMETROIMPORTACAODRELM"), "1,1,1,2,");

    // With the refusal lifted, one document moves from the third card to the second: "2 1 1"
    // becomes "2 2 0". The last request must then end with the id of the first document, 5.
    TnPorLeiaute::Erro.clear();
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Cards(*processo), "2 2 0");
    EXPECT_TRUE(servidor.Pedidos.back().endsWith("[5]"));
}

TEST_F(DownloadDesk, ATypedPasswordIsStoredEnciphered)
{
    const auto cadastro = CriarDMNovo<TnDMClientDataSet>("TnFisDMCFGParametroImportacaoDRELM");
    const auto form = Mostrar<TnFrmVisual>(*cadastro);
    TnRespostas pessoa;
    Digitar("S");
    Digitar("CT");
    // The closing brace is left out on purpose. The first save must be met with a message about a
    // JSON object, and the second goes through once the brace is typed at the end.
    Letras(R"({"pSenha": "abre-te")");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_TRUE(pessoa.Perguntas.value(0).contains("objeto JSON"));
    Tecla(Qt::Key_End);
    Letras("}");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // The stored text is compared with a fresh Cripto of the same password, so this needs Cripto
    // to give the same result for the same input.
    EXPECT_EQ(Linhas("select * from CFGPARAMETROIMPORTACAODRELM"), R"(1,1,2,2,{"pSenha": ")" + Cripto("abre-te") + "\"}");

    // One by one, they keep their order, and a blank password the old one.
    cadastro->nClientDataSet.Edit();
    cadastro->Campo("PARAMETROS").Clear();
    // Each answer serves one round of questions. The second names no pSenha, yet Cripto("outra")
    // from the first must still be there at the end.
    pessoa.Fila = {"pPermitirErros=1\npSenha=outra", "pBanco=2"};
    cadastro->nClientDataSet.Post();
    Tecla(Qt::Key_F8);
    cadastro->nClientDataSet.Post();
    const QString gravado = Valor("select PARAMETROS from CFGPARAMETROIMPORTACAODRELM").AsString();
    EXPECT_TRUE(gravado.startsWith(R"({"pCodigoEmpresa":"1", "pCodigoEstab":"1", "pDataInicial":"")")) << qPrintable(gravado);
    for (const QString &parte : {QString(R"("pPermitirErros":"1")"), QString(R"("pBanco":"2")"), Cripto("outra")})
        EXPECT_TRUE(gravado.contains(parte)) << qPrintable(gravado);
}

}
