// Buttons that lead from one plug-in's registry into another one's process.
#include "nCadastrosDeTeste.h"
#include "nDateUtil.h"
#include "nNaImobiliaria.h"

namespace {

// Each test starts with property 7 in office 1, which is also the selected office. Buttons are
// found by their caption on a module's form, and a NaJanela declared in the test acts in the
// windows that they open.
class Buttons : public NaImobiliaria {
protected:
    /// Does this in each window that is waited for.
    struct NaJanela : TnRespostas {
        std::function<void(TnDM &)> Acao;
        // Shows the form without a modal loop and waits until it is active, since keystrokes go to
        // the active window. Acao runs after the pending events, and the form is released on
        // return, so whatever a test needs from the window has to be read inside Acao.
        bool ShowModal(TnDM &modulo) override
        {
            const auto janela = CriarFrm(modulo);
            janela->show();
            janela->activateWindow();
            EXPECT_TRUE(QTest::qWaitForWindowActive(janela.get()));
            janela->Iniciar();
            QCoreApplication::processEvents();
            Acao(modulo);
            return true;
        }
    };

    void SetUp() override
    {
        NaImobiliaria::SetUp();
        CriarImovel(1, 7);
        Selecao().SetParam("CODIGOESCRIT", 1);
    }
    // A disabled button counts as missing. The failure is recorded without stopping the test, so
    // the expectations after the click are still checked.
    static void Clicar(TnDM &modulo, const QString &caption)
    {
        for (const auto &botao : modulo.CriarForm().Botoes())
            if (botao->Caption == caption && botao->Enabled())
                return botao->Execute();
        ADD_FAILURE() << "no button " << caption.toStdString();
    }
};

}

TEST_F(Buttons, ThePropertyTaxIsEnteredForTheYearAfterTheLastOne)
{
    auto &documentos = Aba(Achar("TnMobDMIMOVEL", "CODIGOIMOVEL", 7), "TnMobDMIMOVELDOC");
    NaJanela pessoa;
    const char *valor = "";
    // Holds valor by reference, so the one action types the amount of whichever case is running.
    pessoa.Acao = [&](TnDM &) {
        Teclar(QString("\n") + valor);
        Tecla(Qt::Key_F9);
    };
    const int ano = YearOf(Date());
    // The first amount goes to the current year. The negative one is refused and leaves year and
    // amount as they were. 900 then goes to the next year, because the current one already has its
    // amount.
    const std::tuple<const char *, const char *, int, double> casos[] = {
        {"812,40", "", ano, 812.4}, {"-5", "", ano, 812.4}, {"900", "12", ano + 1, 900}};
    for (const auto &[digitado, lote, lancado, guardado] : casos) {
        valor = digitado;
        if (*lote) { // typed and not yet saved
            documentos.nClientDataSet.Edit();
            documentos.Campo("IPTULOTE") = lote;
        }
        Clicar(documentos, "Lançar Valores IPTU");
        EXPECT_EQ(documentos.Campo("IPTUANO").AsInteger(), lancado) << digitado;
        EXPECT_EQ(documentos.Campo("IPTUVALOR").AsFloat(), guardado) << digitado;
    }
    // A single row remains, with the last amount and the lot 12 that was only typed: the button
    // saved the pending edit and wrote the new year over the old one.
    EXPECT_EQ(Linhas("select CODIGOIMOVEL, IPTULOTE, IPTUVALOR from IMOVELDOC"), "7 12 900");
}

TEST_F(Buttons, ADevelopmentGetsItsStructureAndShowsItsUnits)
{
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, CODIGOENDERECO, NOMEEMPRE) values (1, 3, 1, 'Torre')");
    Executar("update IMOVEL set CODIGOEMPREEND = 3, COMPLEMENTO = 'Apto 101'");
    auto &obras = Achar("TnMobDMEMPREENDIMENTO", "CODIGOEMPREEND", 3);
    NaJanela pessoa;
    pessoa.Acao = [](TnDM &) { Tecla(Qt::Key_F9); };
    Clicar(obras, "Gerar Estrutura Custos");
    // The root takes the development's name and the unit takes its COMPLEMENTO, in that order.
    EXPECT_EQ(Linhas(Aba(obras, "TnIncDMEmpreendimentoEstrutura").nClientDataSet, {"DESCRESTRUTURA"}), QStringList({"Torre", "Apto 101"}));

    int unidades = 0;
    pessoa.Acao = [&](TnDM &situacao) { unidades = dynamic_cast<TnDMPowerParamGrid &>(situacao).nClientDataSet.RecordCount(); };
    Clicar(obras, "Visualizar Situação Imóveis Empreendimento");
    EXPECT_EQ(unidades, 1);
}

TEST_F(Buttons, OnlyWhoOwnsNothingIsWrittenOffAndAnOwnerShowsTheContacts)
{
    CriarPessoa(2, "Bia");
    auto &pessoas = Achar("TnMobDMPESSOA", "CODIGOPESSOAFIN", 2);
    // One answer for each of the two clicks.
    respostas->Fila = {"Sim", "Sim"};
    for (const auto &[botao, baixada] : {std::pair{"Desativar Pessoa", "1"}, {"Ativar Pessoa", "0"}}) {
        Clicar(pessoas, botao);
        EXPECT_EQ(Linhas("select BAIXADO from PESSOAFINANCEIRO where CODIGOPESSOAFIN = 2"), baixada);
    }

    Executar("insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM, BAIXA) "
             "values (1, 7, 2, 1, 100, '0')");
    respostas->Fila = {"Sim"};
    EXPECT_THROW(Clicar(pessoas, "Desativar Pessoa"), Exception);
    // An empty queue shows that the question was asked and answered before the refusal, which
    // therefore comes after the confirmation.
    EXPECT_TRUE(respostas->Fila.empty());
    Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (2, 1, 0, '9999')");
    NaJanela pessoa;
    int contatos = 0;
    pessoa.Acao = [&](TnDM &lista) { contatos = dynamic_cast<TnDMPowerParamGrid &>(lista).nClientDataSet.RecordCount(); };
    // The contact belongs to person 2, reached here through the owner's row of property 7.
    Clicar(Aba(Achar("TnMobDMIMOVEL", "CODIGOIMOVEL", 7), "TnMobDMIMOVELPESSOAProp"), "Contatos");
    EXPECT_EQ(contatos, 1);
}
