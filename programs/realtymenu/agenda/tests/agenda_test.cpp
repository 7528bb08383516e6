#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nScheduler.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include "realtymenuSMenu_U.h"
#include <QApplication>

namespace {

struct NoEditor : TnRespostas {
    std::function<void(TnpqPowerParam &)> Acao;
    bool SolicitarParametros(TnpqPowerParam &editor, const QString &) override
    {
        editor.CriarForm();
        Acao(editor);
        editor.ValidarDado();
        return true;
    }
};

using AgendaOfTheProgram = BancoDeTeste;

}

TEST_F(AgendaOfTheProgram, ANoteOnAnInterestedPersonMakesOpensAndConcludesItsAppointment)
{
    static const QTemporaryDir configuracao;
    qputenv("XDG_CONFIG_HOME", configuracao.path().toUtf8());
    int quantos = 1;
    char nome[] = "teste", *argumentos[] = {nome, nullptr};
    const QApplication programa(quantos, argumentos);
    AbrirPacotes({});
    NoEditor pessoa;
    realtymenuSMenu_U::TnMobSMenu menu;
    menu.FormActivate();
    CriarImovel(1, 7);
    CriarPessoa(2, "Bia");
    CriarPessoa(3, "Caio");
    Selecao().SetParam("CodigoEscrit", 1);
    Executar("insert into INTERESSADO (CODIGOINTERESSADO, CODIGOPESSOAFIN, CODIGOUSUARIO, TIPONEGOCIACAOCH) values (1, 2, 0, '1')");
    Executar("insert into INTERESSADOANOTACAO (CODIGOINTERESSADO, SEQ, DATA, CODIGOESCRIT, CODIGOIMOVEL, OBSERVACAO) "
             "values (1, 1, current_date, 1, 7, 'Quer ver')");
    auto &notas = *CriarDM<TnDMClientDataSet>("TnMobDMInteressadoAnotacao");
    ASSERT_TRUE(notas.BuscarRegistro({1, 1}));
    const auto clicar = [&](const char *escolha) {
        pessoa.Fila = {escolha};
        notas.Form()->FindAction("actCompromissoAgenda")->Execute();
    };
    notas.CriarForm();

    pessoa.Acao = [](TnpqPowerParam &editor) {
        EXPECT_EQ(TnLinkCampo(editor.Campo("pUsuarios")).Texto(), "ADMINISTRADOR");
        EXPECT_TRUE(TnLinkCampo(editor.Campo("CODIGOIMOVEL")).Texto().contains("XV de Novembro"));
        EXPECT_EQ(
            PegarValorCampo("PESSOAFINANCEIRO t_t", "list(NOME)", TnLinkCampo(editor.Campo("CODIGOPESSOAFIN")).Restricao()).AsString(),
            "Bia");
        editor.Param("pDataInicio") = Date() + 70;
    };
    clicar("Compromisso");
    pessoa.Acao = [](TnpqPowerParam &editor) { editor.Param("pLocal") = "Portaria"; };
    clicar("Compromisso");
    clicar("Concluir");
    EXPECT_EQ(Valor("select A.TITULOTAREFA || '|' || A.LOCALIZACAOTAREFA || '|' || A.CODIGOIMOVEL from AGENDAUSUARIO A "
                    "join INTERESSADOANOTACAO N on N.SEQAGENDA = A.SEQAGENDA")
                  .AsString(),
              "Interessado Bia|Portaria|7");
    EXPECT_EQ(CriarDM<IAgendaUsuario>("TnOrgDMAgendaUsuario")->cxScheduler()->VisibleEvents().at(0).LabelColor, 65535);
    DestruirTodosDM();
    Selecao().LimparSelecao();
}
