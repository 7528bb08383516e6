/*
 * Tests of report sequences: files that list the reports to run one after another and which of
 * their parameters are asked separately. The fixture points both report folders at the test's own
 * files and opens the composer process, which the tests drive by queuing dialogue answers in
 * respostas.Fila before the call that consumes them. They follow a sequence from its file name to
 * its place in the menu, through composing, saving, renaming and deleting, to running it. The last
 * one checks that a report file gives no way round a denied right.
 */
#include "nAdministracao.h"
#include "nDPGeradorSeqRelatorio_U.h"
#include "nDirDados.h"
#include "nUtilArquivo.h"
#include "npqUtil.h"
#include <QDir>

using namespace nDPGeradorSeqRelatorio_U;

namespace {

class Sequencias : public Administracao {
protected:
    void SetUp() override
    {
        Administracao::SetUp();
        // Both settings lead to the same folder, so the .nrw report files and the .nrs sequences
        // of a test lie side by side under nZov.
        for (const char *chave : {"UsuRelatorio", "UsuRelatorioSeq"})
            Configurar("PowerCaminhos", chave, arquivos.path());
        // Gives the tests a second report beside nZovRRLog. The name reads as position 2, name
        // Outro and caption "Outro Log", so sequences refer to it as Outro.
        GravarArquivo("TnZovDPRelatorioLog\n", Caminho("2 Outro Outro Log.nrw"));
        processo = ExigirDMNovo<TnDMPowerParam>("TnDPGeradorSeqRelatorio");
        processo->CriarForm();
    }
    QString Caminho(const QString &nome) const { return arquivos.filePath("nZov/" + nome); }
    // Lists plain files only, so a directory that bears a sequence's name is not counted as a
    // saved one.
    QStringList Gravadas() const { return QDir(Caminho({})).entryList({"*.nrs"}, QDir::Files); }
    TnDPGeradorSeqRelatorio &Gerador() const { return dynamic_cast<TnDPGeradorSeqRelatorio &>(*processo); }
};

}

TEST_F(Sequencias, AFilesNameSaysWhereItStandsInTheMenu)
{
    // The leading number is the position, or 0 when there is none; the next word is the name and
    // the rest the caption. The caption may hold spaces but ends at the first dot, so "Rel.
    // Mensal" gives only "Rel".
    for (const auto &[nome, partes] : {std::pair{"3 Fech Mensal Final.nrs", "3|Fech|Mensal Final"},
                                       {"Fech Mensal.nrs", "0|Fech|Mensal"},
                                       {"Fech.nrs", "0|Fech|"},
                                       {"3 Fech Rel. Mensal.nrs", "3|Fech|Rel"}}) {
        const TnArquivoRelatorio lido = ExtrairPart(Caminho(nome));
        EXPECT_EQ(QString("%1|%2|%3").arg(lido.Posicao).arg(lido.Nome, lido.Caption), partes);
    }
    // A subfolder becomes a menu level of its own, here Fiscal above Mensal.
    GravarArquivo("Outro", Caminho("Fiscal/3 Fech Mensal.nrs"));
    // The label report stays out of the TnDCRelatorio list but shows up in TnDCProcessoRelatorio
    // at the end of this test. The one under UsoInterno is in neither.
    GravarArquivo("TnZovDPRelatorioLog\nLabels.Active = True", Caminho("4 Etiquetas Etiquetas.nrw"));
    GravarArquivo("TnZovDPRelatorioLog", Caminho("UsoInterno/5 Interno Interno.nrw"));
    TnActionList acoes;
    CriarActions(acoes, {}, {npmnZov});
    EXPECT_EQ(acoes.Procurar("actFech")->Caminho().join('>'), "Relatórios>Seqüências>Fiscal>Mensal");
    EXPECT_EQ(Mostrado(Abrir("TnDCRelatorio"), {"NOMERELATORIO"}), "nZovRRLog; Outro");

    Configurar("PowerCaminhos", "UsuRelatorioSeq", "");
    EXPECT_EQ(PastaDeRelatorios("UsuRelatorioSeq"), PegarDirDados() + "RelatorioSeq") << "an installed program can't be written to";
    GravarArquivo("Outro", PastaDeRelatorios("UsuRelatorioSeq") + "/nZov/Minha Propria.nrs");
    TnActionList comAPropria;
    CriarActions(comAPropria, {}, {npmnZov});
    EXPECT_NE(comAPropria.Procurar("actMinha"), nullptr);
    // The fallback folder lies under the data directory, so the test removes it itself and then
    // points the setting back at its own files for the last list.
    QDir(PastaDeRelatorios("UsuRelatorioSeq")).removeRecursively();
    Configurar("PowerCaminhos", "UsuRelatorioSeq", arquivos.path());
    EXPECT_EQ(Mostrado(Abrir("TnDCProcessoRelatorio"), {"NOME"}), "nZovRRLog; Outro; Etiquetas");
}

TEST_F(Sequencias, OneIsComposedOrderedRenamedAndDeleted)
{
    TnDPGeradorSeqRelatorio &gerador = Gerador();
    gerador.Nova();
    // One answer for each insertion. The same report may stand in a sequence twice, each time with
    // its own grouping.
    respostas.Fila = {"Outro", "nZovRRLog", "Outro"};
    for (int i = 0; i < 3; ++i)
        gerador.InserirRelatorio();
    gerador.nClientDataSetParametro.Edit();
    // Edits the row inserted last, the second Outro. Moved up by one, it lands between the first
    // Outro and nZovRRLog, which is the order expected in the file.
    gerador.nClientDataSetParametro["Agrupar"] = "0";
    gerador.MoverRelatorio(-1);
    gerador.Param("pPosicaoArquivo") = 3;
    // Each pair has one fault: a path in the name, a space in the name (which would split it into
    // name and caption), a slash in the caption, and the name of an existing report in another
    // case.
    for (const auto &[nome, caption] : {std::pair{"../Fech", "Mensal"}, {"Fe ch", "Mensal"}, {"Fech", "a/b"}, {"outro", "Mensal"}}) {
        gerador.Param("pNomeArquivo") = nome;
        gerador.Param("pNomeMenu") = caption;
        EXPECT_THROW(gerador.Salvar(), EnParam) << nome;
    }
    gerador.Param("pNomeArquivo") = "Fech";
    gerador.Salvar();
    // A line is a report, followed after "=" by the parameters that are asked for it separately. A
    // line without "=" has all of its parameters grouped.
    EXPECT_EQ(LerArquivo(Caminho("3 Fech Mensal.nrs")), "Outro\nOutro=pDataHoraInicial\nnZovRRLog\n");
    EXPECT_FALSE(gerador.Alterada());

    gerador.RemoverRelatorio();
    gerador.Param("pNomeMenu") = "Anual";
    // A directory of that name blocks the write. The old file must survive the failed save, so a
    // rename may drop it only once the new one is there.
    QDir().mkdir(Caminho("3 Fech Anual.nrs")); // the new file can't be written
    EXPECT_THROW(gerador.Salvar(), Exception);
    EXPECT_EQ(Gravadas(), QStringList{"3 Fech Mensal.nrs"});
    QDir().rmdir(Caminho("3 Fech Anual.nrs"));
    // Leaving the unsaved sequence brings up questions. Answered with Sim, they save it under the
    // new caption and the file with the old caption goes.
    respostas.Fila = {"Sim", "Sim"};
    gerador.Selecionar({});
    EXPECT_EQ(Gravadas(), QStringList{"3 Fech Anual.nrs"});
    EXPECT_EQ(LerArquivo(Caminho("3 Fech Anual.nrs")), "Outro=pDataHoraInicial\nnZovRRLog\n");

    gerador.Selecionar(Caminho("3 Fech Anual.nrs"));
    gerador.Excluir();
    EXPECT_TRUE(Gravadas().isEmpty());
    EXPECT_EQ(gerador.Estado(), tpsNenhum);
}

TEST_F(Sequencias, GroupedParametersAreAskedOnceAndTheOthersForEachReport)
{
    for (const int id : {1, 2, 3})
        Executar("insert into LOGGERAL (IDLOG, DATAHORAINICIO, CODIGOLOGOPERACAO) values (?, ?, ?)", {id, Date() + id, id == 3 ? 10 : 1});
    // The carriage returns check that files with Windows line ends are read too. Only nZovRRLog
    // has a parameter of its own, pCodigoOperacao.
    GravarArquivo("Outro\r\nnZovRRLog=pCodigoOperacao\r\n", Caminho("3 Fech Mensal.nrs"));
    const TnArquivoRelatorio sequencia = ExtrairPart(Caminho("3 Fech Mensal.nrs"));
    TnRelatoriosMostrados mostrados;
    // The first run uses two answers and is cancelled at the second, so it must show nothing at
    // all, not even the first report. The other two answers serve the second run.
    respostas.Fila = {"", "Cancelar", "pDataHoraInicial=17/06/2024\npCodigoOperacao=1", "pCodigoOperacao=10"};
    sequencia.Executar();
    EXPECT_TRUE(mostrados.Relatorios.empty());
    sequencia.Executar();
    QStringList impressas;
    for (const TnRelatorio &relatorio : mostrados.Relatorios)
        for (const QStringList &linha : relatorio.Tabelas.front().Linhas)
            impressas << linha.front();
    // The date is asked once and holds for both reports. The first, with operation 1, prints row
    // 2, since row 1 has the same operation but an earlier date. The second, with its own
    // operation 10, prints row 3.
    EXPECT_EQ(impressas.join(' '), "2 3");
}

TEST_F(Sequencias, AReportFileOpensNoProcessThatItsUserIsDenied)
{
    ASSERT_EQ(IncluirUsuario("ANA"), "");
    Executar("insert into GRUPOUSUARIO values (1, 'Equipe')");
    Executar("insert into USUARIOGRUPOUSU values (1, 1)");
    // The right is withheld from the action of the process itself. The report file written next
    // names that process under a harmless caption, and creating the report must still be refused.
    TnDMDireitoUsuario::Gravar(1, npmnZov, {{TnAction{.Name = "actTnZovDPLimparLog"}.CodigoObjeto(), ndNenhum}});
    GravarArquivo("TnZovDPLimparLog", Caminho("6 Truque Truque.nrw"));
    nDMConexao.CodigoUsuario = 1;
    EXPECT_THAT(ErroDe([] { CriarRelatorio("Truque"); }), testing::HasSubstr("não tem o direito"));
}
