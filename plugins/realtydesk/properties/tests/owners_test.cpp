/*
 * Checks the owners tab of the property form: shares and the one in charge, agents beside owners,
 * write-off before deletion, and the split of transfers over bank accounts. The fixture opens the
 * tab on property 1. The tests add and change rows through helpers that return a refusal as field
 * name and message, or an empty string. Changes act on the current row, so the order of the steps
 * matters.
 */
#include "nLinkCampo.h"
#include "nUmImovelAberto.h"

namespace {

class Donos : public UmImovelAberto {
protected:
    void SetUp() override
    {
        UmImovelAberto::SetUp();
        donos = &Aba("TnMobDMIMOVELPESSOAProp");
    }
    static QString Com(TnDMClientDataSet &lista, int pessoa, double parte, bool responsavel)
    {
        return Incluir(lista, {{"CODIGOPESSOAFIN", pessoa}, {"PORCENTAGEM", parte}, {"RESPONSAVEL", responsavel ? "1" : "0"}});
    }
    // Total, the note beside it and the form's messages, joined by |, so that an empty part keeps
    // its place: "100,0000||" is a full share without remarks.
    QString Rodape() const
    {
        const TnFormulario &form = *donos->Form();
        return QStringList{form.Totais().front().Texto, form.Nota("EditTotal").Texto, form.MensagemTotais()}.join('|');
    }
    TnDMClientDataSet *donos;
};

}

TEST_F(Donos, HaveNoMoreThanTheWholeAndOneIsInCharge)
{
    ASSERT_EQ(Com(*donos, 2, 100, true), "");
    EXPECT_EQ(Rodape(), "100,0000||");
    donos->nClientDataSet.Append();
    EXPECT_EQ(donos->Campo("RESPONSAVEL").AsString(), "0");
    donos->nClientDataSet.Cancel();
    EXPECT_EQ(Com(*donos, 3, 10, true), "RESPONSAVEL Atenção. Tem mais de um Proprietário responsável por este imóvel.");
    // Person 2 holds 100 already, so even a millionth more is refused, although the footer shows
    // just four decimals.
    EXPECT_EQ(Com(*donos, 3, 0.000001, false), "PORCENTAGEM Atenção. Porcentagem excede 100%.");
    EXPECT_EQ(Com(*donos, 3, -1, false), "PORCENTAGEM Valor Invalido");
    ASSERT_EQ(Alterar(*donos, {{"PORCENTAGEM", 33.1}}), "");
    EXPECT_EQ(Rodape(), "33,1000|Atenção. A soma da porcentagem está menor que 100%.|");
    // 33.1 + 33.2 + 33.7 must count as exactly 100, with no remark from a floating-point residue.
    ASSERT_EQ(Com(*donos, 3, 33.2, false) + Com(*donos, 4, 33.7, false), "");
    EXPECT_EQ(Rodape(), "100,0000||");
    EXPECT_EQ(Alterar(*donos, {{"RESPONSAVEL", "1"}}).section(' ', 0, 0), "RESPONSAVEL");
    // Digitar leaves the row unposted, and the footer counts it already: 33.1 + 33.2 + 43.7 = 110.
    Digitar(*donos, {{"PORCENTAGEM", 43.7}});
    EXPECT_EQ(Rodape(), "110,0000|Atenção. A soma da porcentagem está maior que 100%.|");
    donos->nClientDataSet.Cancel();
    imoveis->nClientDataSet.Append();
    EXPECT_EQ(Rodape(), "0,0000||");
    EXPECT_EQ(Clicar(*donos, "Desativar Pessoa"), "desligado") << "a new property has no owners";
}

TEST_F(Donos, AndAgentsAreCountedAndListedApart)
{
    TnDMClientDataSet &angariadores = Aba("TnMobDMIMOVELPESSOAAng");
    // Person 2 has the owner role beforehand, with LCTOSYS 0. It has to stay Não further down,
    // while the role that comes with agent 3 reads Sim.
    Executar("insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA, LCTOSYS) values (2, 1, '0')");
    ASSERT_EQ(Com(*donos, 2, 100, true) + Com(angariadores, 3, 100, true), "");
    EXPECT_EQ(Com(angariadores, 2, 0, false),
              "CODIGOPESSOAFIN Esta pessoa já consta como proprietário deste imóvel, e não pode constar também como angariador.");
    imoveis->Refresh();
    EXPECT_EQ(Linhas(*donos, "CODIGOPESSOAFIN") + Linhas(angariadores, "CODIGOPESSOAFIN"), "23");
    EXPECT_EQ(Linhas(Abrir("TnMobDCImovelPessoaProp"), "CODIGOPESSOAFIN"), "2");
    EXPECT_EQ(Linhas(Abrir("TnMobDCIMOVELPESSOA"), "TIPOVINCULO"), "Proprietário; Angariador");
    EXPECT_EQ(Linhas(Abrir("TnMobDCPESSOAGRUPO"), "TIPOGRUPOPESSOA;LCTOSYS"), "Proprietário(a)|Não; Angariador(a)|Sim");
    imoveis->nClientDataSet.Next();
    EXPECT_EQ(Com(*donos, 2, 100, true), "") << "another property";
}

TEST_F(Donos, AreWrittenOffBeforeTheyAreDeleted)
{
    ASSERT_EQ(Com(*donos, 2, 100, true), "");
    const auto excluir = [&] { return Recusa([&] { donos->nClientDataSet.Delete(); }); };
    const QString campos = "BAIXA;DTBAIXA;PORCENTAGEM;RESPONSAVEL";
    EXPECT_EQ(excluir(), "CODIGOPESSOAFIN Não pode excluir uma pessoa que não esteja baixada");
    EXPECT_EQ(Clicar(*donos, "Ativar Pessoa"), "desligado");
    // Neither a dismissed dialog nor an impossible date may change the row or leave it in edit
    // mode.
    for (const char *resposta : {"Cancelar", "pDataBaixa=31/02/2025"}) {
        const TnRespostas respostas{"Sim", resposta};
        Clicar(*donos, "Desativar Pessoa");
        EXPECT_FALSE(donos->nClientDataSet.Editando());
        EXPECT_EQ(Linhas(*donos, campos), "Não||100,0000|Sim");
    }
    // The answers are used in order: consent and date for the first write-off, consent for the
    // reactivation, consent and date for the second write-off.
    const TnRespostas respostas{"Sim", "pDataBaixa=28/02/2025", "Sim", "Sim", "pDataBaixa=01/03/2025"};
    ASSERT_EQ(Clicar(*donos, "Desativar Pessoa"), "");
    EXPECT_EQ(Linhas(*donos, campos), "Sim|28/02/2025|0,0000|Não");
    EXPECT_TRUE(Rodape().endsWith("|Atenção. Não há nenhum Proprietário ativo para este imóvel."));
    ASSERT_EQ(Clicar(*donos, "Ativar Pessoa"), "");
    EXPECT_EQ(Linhas(*donos, campos), "Não||0,0000|Não");
    ASSERT_EQ(Clicar(*donos, "Desativar Pessoa"), "");
    // Written straight into the table, as a write-off clears both fields. If the row still
    // counted, 50 + 100 would exceed the whole and two would be in charge.
    Executar("update IMOVELPESSOA set PORCENTAGEM = 50, RESPONSAVEL = '1'");
    EXPECT_EQ(Com(*donos, 3, 100, true), "") << "who was written off doesn't count";
    donos->nClientDataSet.First();
    EXPECT_EQ(excluir(), "");
}

TEST_F(Donos, SplitTheirTransfersOverTheirOwnAccounts)
{
    for (const auto &[pessoa, conta] : {std::pair{2, 1}, {2, 2}, {3, 3}})
        Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC) values (?, ?)", {pessoa, conta});
    ASSERT_EQ(Com(*donos, 2, 100, true), "");
    // The order switches the accounts tab between hidden and shown at each step and ends on 4,
    // with the tab visible for what follows.
    for (const int tipo : {0, 3, 2, 4}) {
        ASSERT_EQ(Alterar(*donos, {{"TIPOREPASSE", tipo}}), "");
        EXPECT_EQ(donos->Form()->Detalhes.front().Visible, tipo >= 3);
    }
    TnDMClientDataSet &contas = NoCadastro::Aba(*donos, "TnMOBDMIMOVELPESSOAREPASSE");
    const auto com = [&](int conta, double parte) { return Incluir(contas, {{"CODIGOCONTABANC", conta}, {"PORCENTAGEM", parte}}); };
    EXPECT_EQ(com(1, -50), "PORCENTAGEM O campo \"Rateio(%)\" não aceita menos que 0.");
    EXPECT_EQ(com(1, 100.5), "PORCENTAGEM Porcentagem excede 100%. Verifique!");
    EXPECT_EQ(com(3, 10).section(' ', 0, 0), "CODIGOCONTABANC");
    ASSERT_EQ(com(1, 70) + com(2, 20), "");
    // 70 + 30 is exactly 100 and passes; a millionth more doesn't. That refusal is about the sum,
    // unlike the one for a single share of 100.5.
    EXPECT_EQ(Alterar(contas, {{"PORCENTAGEM", 30}}), "");
    EXPECT_EQ(Alterar(contas, {{"PORCENTAGEM", 30.000001}}), "PORCENTAGEM A soma das porcentagens excede 100%. Verifique!");
    EXPECT_EQ(TnLinkCampo(contas.Campo("CODIGOCONTABANC")).Restricao().toUpper(), "T_T.CODIGOPESSOAFIN = 2");
    imoveis->nClientDataSet.Append();
    EXPECT_FALSE(contas.nClientDataSet.Active()) << "a new property shows nobody's accounts";
}
