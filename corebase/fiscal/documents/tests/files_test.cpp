#include "nArqSFuncoesFichas_U.h"
#include "nArqSFuncoesRegistro_U.h"
#include "nArqSFuncoes_U.h"
#include "nBancoDeTeste.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nUtilArquivo.h"
#include "nXmlUtilsArquivos_U.h"
#include <QBuffer>
#include <QDir>

using namespace nArqSFuncoes_U;
using namespace nXmlUtils_U;

namespace {

TEST(FixedWidths, Values)
{
    for (const auto &[texto, esperado] : {std::pair(FmtTexto(" ab ", 5), "ab   "),
                                          {FmtTexto("abcdef", 3), "abc"},
                                          {FmtNumero("123456", 4), "1234"},
                                          {FmtNumeroBranco("123456", 4), "123456"},
                                          {FmtDecimal(-12.5, 5, 2), "-001250"},
                                          {FmtDecimal(12.999, 5, 2), "0001300"},
                                          {FmtDecimal(1.005, 1, 2), "101"},
                                          {FmtDecimal(2.5, 3, 0), "003"},
                                          {FmtDecimal(-0.001, 2, 2), "0000"},
                                          {FmtDecimalBranco(-12.5, 8, 2), "   -1250"},
                                          {FmtDecimalBranco(-0.001, 4, 2), " 000"},
                                          {FmtDecimal(0.5, 0, 2), "50"},
                                          {FmtDecimal(-9999, 5, 1), "-99990"},
                                          {FmtDataBranco({}), "          "}})
        EXPECT_EQ(texto.toStdString(), esperado);
    for (const double valor : {123456.78, -12345.67, 99999.999})
        EXPECT_THROW(FmtDecimal(valor, 5, 2), Exception) << "another amount: " << valor;
}

TEST(FixedWidths, EveryRowKeepsItsColumns)
{
    TnClientDataSet dados;
    dados.AddField("CODIGO", ftInteger, 3);
    dados.AddField("DATA", ftDate);
    dados.AddField("VALOR", ftFMTBcd, 5, 2);
    TnFieldDefinicao &taxa = dados.AddField("TAXA", ftFloat, 9).Definicao;
    taxa.DadoEscala = 3;
    taxa.DadoPrecisao = 1;
    dados.AddField("NOME", ftString, 5);
    dados.CreateDataSet();
    dados.AppendRecord({7, EncodeDate(2024, 3, 5), 12.5, 2.25, "João"});
    EXPECT_EQ(MontarReg(dados, 1, false, true), "05/03/2024 1250 23João ");
    dados.AppendRecord({{}, {}, {}, {}, "Ana"});
    EXPECT_EQ(MontarReg(dados, 0, true), QString(22, ' ') + "Ana  ");

    QBuffer arquivo;
    arquivo.open(QBuffer::WriteOnly);
    CDStoArquivo(dados, arquivo);
    EXPECT_EQ(arquivo.data(), "0070503202400012500023Jo\xE3o \r\n0000000000000000000000Ana  \r\n");
    dados.AppendRecord({-5});
    EXPECT_TRUE(MontarReg(dados).startsWith("-05"));
}

TEST(FixedWidthRecords, ANumberWithoutAWidthIsNotLostInSilence)
{
    for (const TnFieldType tipo : {ftInteger, ftFMTBcd}) {
        TnClientDataSet dados;
        dados.AddField("VALOR", tipo, 0, 2);
        dados.CreateDataSet();
        dados.AppendRecord({1234});
        EXPECT_THROW(MontarReg(dados), Exception);
        EXPECT_TRUE(MontarReg(dados, 0, false, true).startsWith("1234"));
    }
}

using FileNames = BancoDeTeste;
TEST_F(FileNames, NoNameOfAnEarlierFileGetsIn)
{
    CriarEmpresa(1);
    CriarEmpresa(2);
    Executar("update EMPRESA set NOMEEMPRESA = 'Ação S/A' where CODIGOEMPRESA = 2");
    Executar("insert into FUNCPESSOA (CODIGOFUNCPESSOA, NOMEFUNC) values (1, 'José')");
    Executar("insert into FUNCCONTRATO (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOFUNCPESSOA) values (1, 5, 1)");
    TNomeArquivo nome(1, EncodeDate(2024, 3, 9), "1");
    EXPECT_EQ(nome.MontarNomeArquivo("[InscrFederal] [Compet] [Ano] [AnoMesDia] [TipoPeriodo][SitEspecial][DataSitEspecial][Desenq]"),
              "11222333000181 032024 2024 20240309 2NORMAL2");
    nome.CodigoFuncContr = 5;
    EXPECT_EQ(nome.MontarNomeArquivo("[codigoempresa]-[CodigoEstab] [NomeEmpresa]_[NomeFunc]_[AnoMes].txt"),
              "0001-0001 Aurora_Jose_202403txt");
    nome.CodigoEstab = nome.CodigoFuncContr = 0;
    EXPECT_EQ(nome.MontarNomeArquivo(), "0001- Aurora_NomeFunc_202403txt") << "that of the whole company";
    nome.CodigoEmpresa = 2;
    EXPECT_EQ(nome.MontarNomeArquivo(), "0002- Acao SA_NomeFunc_202403txt");
}

TEST(DeclarationForms, ChoicesAndTheirMeanings)
{
    EXPECT_EQ(TCfgComboBox::PegarDescrValor("58a", 16, 1), "Ñão");
    EXPECT_EQ(TCfgComboBox::PegarDescrValor("14A", 777, 3) + TCfgComboBox::PegarDescrValor("14A", 777, 4), "4º Trimestre");
    EXPECT_TRUE(TCfgComboBox::VerificaAEhComboBox("51A", 999));
    EXPECT_FALSE(TCfgComboBox::VerificaAEhComboBox("01", 1));

    TnClientDataSet dados;
    TField &campo = dados.AddField("VALOR", ftInteger);
    dados.CreateDataSet();
    dados.Append();
    TCfgComboBox combo;
    combo.CfgComboBox("01", 40, 2, campo);
    combo.CfgComboBox("01", 40, 3, campo);
    combo.CfgComboBox("01", 1, 3, campo);
    QStringList codigos;
    for (const auto &opcao : campo.Definicao.NomesValores)
        codigos << opcao.second;
    EXPECT_EQ(codigos.join(' '), "0 1 10 11 12 2 3 4 5 6 7 8 9 99");
    EXPECT_EQ(std::pair(combo.ItemIndex, campo.AsInteger()), std::pair(5, int64_t(2)));

    size_t opcoes = 0;
    for (const QString &ficha : FLstFichaTodas)
        for (int numero = 0; numero <= 999; ++numero)
            if (TCfgComboBox::VerificaAEhComboBox(ficha, numero)) {
                combo.CfgComboBox(ficha, numero, -1, campo);
                opcoes += campo.Definicao.NomesValores.size();
            }
    EXPECT_EQ(opcoes, 223u);
}

TEST(SmallRoutines, LimitsFiltersAndNames)
{
    const TDateTime limite = EncodeDate(2020, 1, 1), lcto = EncodeDateTime(2024, 2, 15, 10, 0, 0);
    EXPECT_EQ(PegarDataInicialLimiteUsuario(limite, lcto, true, true, 1), EncodeDate(2024, 2, 1));
    EXPECT_EQ(PegarDataFinalLimiteUsuario(limite, lcto, true, true, 1), EncodeDate(2024, 2, 29));
    EXPECT_EQ(PegarDataFinalLimiteUsuario(limite, lcto, true, true, 2), limite);
    EXPECT_EQ(PegarDataFinalLimiteUsuario(limite, lcto, true, false, 1), limite);
    EXPECT_EQ(PegarDataInicialLimiteUsuario(limite, {}, true, true, 1), limite);
    EXPECT_EQ(GetFiltroIndProcRef("INDPROC"), " and INDPROC not in ('0', '2') ");
    EXPECT_EQ(RetornaNomeEscrituracao("Z") + RetornaNomeEscrituracao("g"), "LIVRO RAZÃO AUXILIAR");
    Dicionario().Carregar("perfis", "[DICPERFILTOLVENA]\nNomesValores = ['Gerente=1', 'Financeiro=3']");
    EXPECT_EQ(getDescricaoPerfilTolvena("3;1") + getDescricaoPerfilTolvena(""), "Financeiro, Gerente");
    Dicionario().Retirar("perfis");
}

class LargeFiles : public ::testing::Test {
protected:
    QString Criar(const QByteArray &bytes, const QString &nome = "notas.xml") const
    {
        GravarBytesNoArquivo(bytes, pasta.filePath(nome));
        return pasta.filePath(nome);
    }
    static TnQuebradorArquivosRequest Pedido(int megas, int porGrupo)
    {
        return {megas, std::make_unique<TnLeitorNotasBuffer>("<r>{{notas}}</r>", "<n>", "</n>", porGrupo, 4096)};
    }
    static std::vector<QByteArray> Codificacoes(const QString &texto)
    {
        std::vector<QByteArray> bytes{CodificarWin1252(texto)};
        for (const auto codificacao : {QStringConverter::Utf8, QStringConverter::Utf16LE, QStringConverter::Utf16BE})
            bytes.push_back(QStringEncoder(codificacao)(QChar(QChar::ByteOrderMark) + texto));
        return bytes;
    }
    QTemporaryDir pasta;
};

TEST_F(LargeFiles, NotesAreFoundWhereverTheChunksEnd)
{
    const QString texto = "</nota><r><NOTA>ação</Nota><nota></nota>  <nota>é€ o fim";
    std::vector<QByteArray> arquivos = Codificacoes(texto);
    arquivos.push_back(texto.toUtf8());
    TnStreamTextoEntre extrator;
    for (const QByteArray &bytes : arquivos)
        for (int tamanho = 1; tamanho < 70; ++tamanho) {
            extrator.Init(Criar(bytes), tamanho);
            QStringList notas;
            for (QString nota; extrator.Read("<nota>", "</nota>", nota);)
                notas << nota;
            ASSERT_EQ(notas.join('|').toStdString(), "<NOTA>ação</Nota>|<nota></nota>|<nota>é€ o fim") << tamanho;
        }
}

TEST_F(LargeFiles, ThreeNotesInGroupsOfTwoAreTwoDocuments)
{
    const QByteArray notas = "<x><n>1</n> <n>2</n><n>3</n></x>";
    const QString pequeno = Criar(notas.leftJustified(1 << 20), "limite.xml"), grande = Criar(notas.leftJustified((1 << 20) + 1)),
                  xara = Criar(QByteArray("<n>4</n>").leftJustified(1 << 21), "outra/notas.xml"), ausente = pasta.filePath("ausente.xml");
    QString trabalho;
    {
        std::vector<int> passos;
        TnQuebradorArquivos quebrador(Pedido(1, 2), {pequeno, grande, xara, ausente}, pasta.path(), [&](int n) { passos.push_back(n); });
        EXPECT_TRUE(quebrador.Quebrar());
        ASSERT_EQ(passos, std::vector({1, 3, 4, 5}));
        const QStringList &arquivos = quebrador.Arquivos();
        trabalho = QFileInfo(arquivos[1]).path();
        EXPECT_TRUE(trabalho.startsWith(pasta.filePath("importacao_")));
        EXPECT_EQ(arquivos[2], trabalho + "/2_notas.xml");
        EXPECT_EQ(LerBytesDoArquivo(arquivos[1]), "\xEF\xBB\xBF<r><n>1</n><n>2</n></r>");
        EXPECT_EQ(LerArquivo(arquivos[2]) + LerArquivo(arquivos[3]), "<r><n>3</n></r><r><n>4</n></r>");
        QStringList origens;
        for (const QString &arquivo : arquivos + QStringList{grande})
            origens << quebrador.GetNomeArquivoOriginal(arquivo);
        EXPECT_EQ(origens, QStringList({pequeno, grande, grande, xara, ausente, ""}));

        TnQuebradorArquivos(Pedido(1, 2), {grande}, pasta.path()).Quebrar();
        EXPECT_TRUE(QFile::exists(arquivos[1])) << "another splitter has a folder of its own";
    }
    EXPECT_FALSE(QFile::exists(trabalho));

    TnQuebradorArquivos semGrupos(Pedido(1, 0), {grande}, pasta.path());
    EXPECT_FALSE(semGrupos.Quebrar());
    EXPECT_EQ(semGrupos.Arquivos(), QStringList{grande});
}

TEST_F(LargeFiles, AnOccurrenceAtTheEndOfAChunkIsReplacedInEveryEncoding)
{
    for (int antes = 2036; antes <= 2049; ++antes) {
        const QString inicio(antes, 'x'), meio = QString("é").repeated(1500);
        const auto originais = Codificacoes(inicio + "Ação" + meio + "AÇÃOaçãoaç"), trocados = Codificacoes(inicio + "€" + meio + "€€aç");
        for (size_t i = 0; i < originais.size(); ++i) {
            const QString arquivo = Criar(originais[i]);
            TFileSearchReplace(arquivo).Replace("ação", "€", rfReplaceAll | rfIgnoreCase);
            ASSERT_TRUE(LerBytesDoArquivo(arquivo) == trocados[i]) << antes << " " << i;
        }
    }
}

TEST_F(LargeFiles, AnUnmarkedFileKeepsItsEncoding)
{
    const QString utf8 = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>", latin = "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?>",
                  longo = QString("é").repeated(70001);
    const std::tuple<QByteArray, QByteArray, const char *> casos[] = {
        {(utf8 + longo + "ação Joao").toUtf8(), (utf8 + longo + "ação João").toUtf8(), "accents"},
        {(utf8 + "Joao").toUtf8(), (utf8 + "João").toUtf8(), "an XML without accents"},
        {("ação Joao"), ("ação João"), "a text with accents"},
        {(latin + "Joao").toUtf8(), CodificarWin1252(latin + "João"), "its own word"},
        {"Joao", CodificarWin1252("João"), "a text of fixed widths"},
        {"Joao \xC3", CodificarWin1252("João ") + '\xC3', "no UTF-8"}};
    for (const auto &[antes, depois, caso] : casos) {
        const QString arquivo = Criar(antes);
        TFileSearchReplace(arquivo).Replace("Joao", "João");
        EXPECT_TRUE(LerBytesDoArquivo(arquivo) == depois) << caso;
    }
}

TEST_F(LargeFiles, ReplacingTouchesNothingElse)
{
    const QByteArray enchimento = QByteArray("Á ").repeated(1000);
    const QString arquivo = Criar("A" + enchimento + "a" + enchimento + "a"), vizinho = Criar("fica", "notas.tmp");
    TFileSearchReplace troca(arquivo);
    troca.Replace("a", "aa");
    troca.Replace("", "x", rfReplaceAll);
    EXPECT_TRUE(LerBytesDoArquivo(arquivo) == "A" + enchimento + "aa" + enchimento + "a");
    EXPECT_EQ(LerArquivo(vizinho), "fica");

    for (const QByteArray &estragado : {QByteArray("\xEF\xBB\xBF a \xFF a"), QByteArray("\xEF\xBB\xBF a \xC3")}) {
        troca.AbrirArquivo(Criar(estragado));
        EXPECT_THROW(troca.Replace("a", "b"), EConvertError);
        EXPECT_EQ(LerBytesDoArquivo(arquivo), estragado);
    }
    troca.AbrirArquivo(Criar(""));
    troca.Replace("a", "b");
    EXPECT_EQ(LerBytesDoArquivo(arquivo), "");
    EXPECT_THROW(troca.AbrirArquivo(pasta.filePath("ausente.xml")), Exception);
    EXPECT_EQ(QDir(pasta.path()).entryList(QDir::Files | QDir::Hidden), QStringList({"notas.tmp", "notas.xml"}));
}

}
