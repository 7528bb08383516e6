#include "nUtilDB.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nUmImovel.h"
#include "zIriSFuncoes_U.h"

using namespace zIriSFuncoes_U;
using namespace zIriTipos;

namespace {

// Outlives a single test, so the fixture empties it in SetUp; otherwise the entries of one test
// would show up in the next.
QStringList acontecimentos;

/// Stands for the processes of the plug-ins: it tells what it was given.
struct TnMobDPTeste : TnDMPowerParam {
    void Executar() override
    {
        // Two messages follow the run, so that the caller has to pick the information over the
        // warning; the spaces around its text show that the answer comes back trimmed.
        TnDMPowerParam::Executar();
        Msg(ntMsgAviso, "Aviso");
        Msg(ntMsgInformacao, " Baixa do imóvel: Casa - realizada com sucesso. ");
    }
    void DataModuleDestroy() override
    {
        // Read on destruction, before the base class tears the module down. The values stand in
        // the order in which the parameters were declared, as in "1|10|3|7".
        QStringList valores;
        for (int i = 0; i < GetCount(); ++i)
            valores << GetParams(i).AsString();
        acontecimentos << valores.join('|');
        TnDMPowerParam::DataModuleDestroy();
    }
};

struct TnMobDPMovimentoTeste : TnDMPowerParamTab {
    void actGravarExecute() override
    {
        // Adds one entry per row of the dataset, led by the movement type, which is a parameter of
        // the module and not a column.
        nClientDataSet.ForEach([this] {
            QStringList valores{Param("pTipoMovimento").AsString()};
            for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
                valores << nClientDataSet.Fields(i).AsString();
            acontecimentos << valores.join('|');
        });
    }
};

struct Processos : UmImovel {
    void SetUp() override
    {
        UmImovel::SetUp();
        acontecimentos.clear();
    }
    void TearDown() override
    {
        // Modules still open go first, while their classes are registered; the base fixture is
        // torn down last.
        DestruirTodosDM();
        for (const QString &classe : classes)
            nUnRegisterClass(classe);
        UmImovel::TearDown();
    }
    // Builds the declaration as TOML text: names in parametros become hidden fields and names in
    // colunas become text columns of the grid. The class name is kept so that TearDown can
    // unregister it.
    template <class T = TnMobDPTeste> void Registrar(const QString &classe, const QStringList &parametros, const QStringList &colunas = {})
    {
        QString toml = "TipoObjeto = 3\nCaption = '" + classe + "'\n";
        for (const QString &parametro : parametros)
            toml += "[Fields." + parametro + "]\nVisible = false\n";
        for (const QString &coluna : colunas)
            toml += "[Grid." + coluna + "]\nTipo = 'TnStringField'\nSize = 50\n";
        nRegisterClass({classe, TnDeclaracao::Ler(classe, toml), FabricarDM<T>});
        classes << classe;
    }
    QStringList classes;
};

}

TEST_F(Processos, AWriteOffAnswersWhatCameOfIt)
{
    // With no class registered yet the call throws instead of returning an empty answer.
    EXPECT_THROW(BaixarImovelVendido(Escrit, Casa), Exception);
    Registrar("TnMobDPBaixaImovel", {"pCodigoEscrit", "pCodigoImovel", "pMotivoBaixa", "pDataBaixa"});
    EXPECT_EQ(BaixarImovelVendido(Escrit, Casa), "Baixa do imóvel: Casa - realizada com sucesso.");
    EXPECT_EQ(acontecimentos, QStringList("1|10|3|" + Variant(PegarDataServidor(true)).AsString()));
}

TEST_F(Processos, WindowsOpenForAChosenProperty)
{
    TnRespostas pessoa{"Sim"};
    // A missing property code is refused before a prompt appears, which the empty list of
    // questions confirms.
    EXPECT_THROW(AbrirDadosImovel(Escrit, 0, 0, 0), Exception);
    EXPECT_THROW(PesquisarInteressado(Escrit, 0), Exception);
    EXPECT_TRUE(pessoa.Perguntas.isEmpty());
    Registrar("TnMobDPDadosImovel", {"pCodigoEscrit", "pCodigoImovel", "pTipoPessoa", "pCodigoPessoaFin"});
    Registrar("TnMobDPPesquisaInteressado", {"pCodigoEscrit", "pCodigoImovel", "pPesquisaAproximada"});
    Registrar("TnMobDPAmpliarFotos", {"pSqlFotoGrande", "pIdFoto"});
    AbrirDadosImovel(Escrit, Casa, 3, 7);
    EXPECT_TRUE(PesquisarInteressado(Escrit, Casa));
    AmpliarFoto("select 1", 10002);
    EXPECT_EQ(pessoa.Perguntas,
              QStringList({"TnMobDPDadosImovel", "Pesquisa Aproximada?", "TnMobDPPesquisaInteressado", "TnMobDPAmpliarFotos"}));
    EXPECT_EQ(acontecimentos, QStringList({"1|10|3|7", "1|10|1", "select 1|10002"}));
}

TEST_F(Processos, AKeyIsLentAfterAskingWhoTakesIt)
{
    // The message about the missing key uses up no answer, so "Cancelar" goes to the second call
    // and the name and note go to the third.
    TnRespostas pessoa{"Cancelar", "pNomePessoa=Chaveiro\npObservacao=Cópia"};
    MovimentoChaveSaida(Escrit, Casa);
    EXPECT_EQ(pessoa.Perguntas, QStringList("Imóvel não tem chave disponível!"));
    Executar("insert into LOCALCHAVE values (1, 1, 1, 1, 'Quadro')");
    Executar("insert into IMOVELCHAVE (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCHAVE, CODIGOLOCALCHAVE) values (1, 10, 2, 1)");
    Registrar<TnMobDPMovimentoTeste>(
        "TnMobDPMovimentoChave", {"pTipoMovimento", "pDataMovimento"},
        {"CodigoEscrit", "CODIGOIMOVEL", "CODIGOCHAVE", "CODIGOUSUARIO", "CODIGOPESSOAFIN", "NOMEPESSOA", "OBSERVACAO"});
    MovimentoChaveSaida(Escrit, Casa); // gave up
    EXPECT_TRUE(acontecimentos.isEmpty());
    MovimentoChaveSaida(Escrit, Casa);
    // Reads as movement type 1, office 1, property 10, key 2, user 0, no person code, then the
    // name and note that were typed.
    EXPECT_EQ(acontecimentos, QStringList("1|1|10|2|0||Chaveiro|Cópia"));
}

namespace {

struct TnAgendaTeste : TnDM {
    void DepoisConfigurar(TnFormulario &form) override
    {
        form.CriarToolButton("Lembrete", "", "", [] { acontecimentos << "lembrete"; });
    }
};

}

TEST_F(Processos, RemindersComeWithTheAgenda)
{
    using namespace nOrgSFuncoesAgenda_U;
    // Without a registered agenda class this has to pass quietly.
    ExibirAvisosAgenda();
    Registrar<TnAgendaTeste>("TnOrgDMAgendaUsuario", {});
    SetMostrador([](TnDM &modulo) { acontecimentos << modulo.ClassName(); });
    ExibirAvisosAgenda();
    EXPECT_TRUE(acontecimentos.isEmpty());
    // Registering the class was not enough: the reminders also wait for this hook to be set and to
    // return true.
    FOnPodeAvisarAgenda = [] { return true; };
    ExibirAvisosAgenda();
    EXPECT_EQ(acontecimentos, QStringList({"TnOrgDMAgendaUsuario", "lembrete"}));
    // Gets hold of the module already open. With its action disabled, the next call adds neither a
    // class name nor a "lembrete", and the list stays at two.
    CriarDM("TnOrgDMAgendaUsuario")->Form()->FindAction("actLembrete")->SetEnabled(false); // it is on the screen
    ExibirAvisosAgenda();
    EXPECT_EQ(acontecimentos.size(), 2);
    // The hook and the display function are global, so both are put back for the tests that
    // follow.
    FOnPodeAvisarAgenda = {};
    SetMostrador({});
}
