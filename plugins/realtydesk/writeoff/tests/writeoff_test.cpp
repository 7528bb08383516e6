/*
 * Exercises writing a property off, bringing it back and changing the people linked to it.
 * Write-off and reactivation are run from code and judged by the text they give back and the rows
 * they leave. The maintenance of people is driven partly by keys in its window and partly through
 * its dataset. Check constraints added in the middle of a test make the database refuse a chosen
 * table, to show that what was written along with it is undone.
 */
#include "nNoProcesso.h"
#include "zIriDPManutencaoImovelPessoa_U.h"
#include "zIriSFuncoes_U.h"
#include <QLineEdit>

using namespace zIriTipos;
using zIriDPManutencaoImovelPessoa_U::TnMobDPManutencaoImovelPessoa;
using zIriSFuncoes_U::BaixarImovel;

namespace {

/// Property 1 belongs to Bia (2, in charge, 60 %) and Caio (3, 40 %); Dora (4) has brought it. Property 2 is let.
class Baixas : public NoProcesso {
protected:
    void SetUp() override
    {
        NoProcesso::SetUp();
        CriarImovel(1, 1);
        CriarImovel(1, 2);
        for (const auto &[codigo, nome] : {std::pair{2, "Bia"}, {3, "Caio"}, {4, "Dora"}, {5, "Edu"}})
            CriarPessoa(codigo, nome);
        // The values are property, person, role, in charge and share. The owners of property 1,
        // role 1, add up to 100; the 100 of person 4 is in role 0 and doesn't count with theirs.
        for (const VariantList &vinculo : {VariantList{1, 2, 1, "1", 60}, {1, 3, 1, "0", 40}, {1, 4, 0, "1", 100}, {2, 2, 1, "1", 100}})
            Executar("insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, RESPONSAVEL, PORCENTAGEM) "
                     "values (1, ?, ?, ?, ?, ?)",
                     vinculo);
        // Only a contract with BAIXADO '0' holds a property back, so property 1 can be written off
        // in spite of its contract and property 2 can't.
        Sql({"insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, BAIXADO) values (1, 1, 1, '1')",
             "insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, BAIXADO) values (1, 2, 2, '0')"});
    }
    // A refusal may be raised or left among the messages, so both are joined into one text. The
    // process is a new one each time, and no message of an earlier call is mixed in.
    static QString Reativar(int imovel, int motivo = reRenegociacao)
    {
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnMobDPReativarImovel");
        processo->Param("pCodigoImovel") = imovel;
        processo->Param("pMotivoReativacao") = motivo;
        processo->Param("pDataReativacao") = Dia(10);
        const QString recusa = Recusa([&] { processo->Executar(); });
        return recusa + processo->Mensagens.Texto().trimmed();
    }
    // The constraint carries its table's name, so a test can tell from the error text which table
    // refused: "CKIMOVEL" is IMOVEL.
    static void Recusar(const QString &tabela, const QString &condicao)
    {
        nDMConexao.EsquecerComandos();
        Executar(QString("alter table %1 add constraint CK%1 check (%2)").arg(tabela, condicao));
    }
    static TnMobDPManutencaoImovelPessoa &Manutencao(TTipoGrupoPessoa vinculo = gpProprietario)
    {
        return Preparar<TnMobDPManutencaoImovelPessoa>("TnMobDPManutencaoImovelPessoa", {{"pCodigoImovel", 1}, {"pTIPOVINCULO", vinculo}});
    }
    static QString Vinculos()
    {
        return Ler("select CODIGOPESSOAFIN, RESPONSAVEL, BAIXA from IMOVELPESSOA where CODIGOIMOVEL = 1 order by 1");
    }
};

}

TEST_F(Baixas, APropertyLeavesAndComesBackWithItsHistory)
{
    const QString feita = " do imóvel: Casa - Rua XV de Novembro, 10 - Centro - Blumenau - realizada com sucesso.";
    // A null flag has to read as not written off, both when reactivation refuses it and when the
    // write-off accepts it.
    Executar("update IMOVEL set BAIXADO = null");
    EXPECT_EQ(Reativar(1), "Operação válida somente para imóveis baixados!");
    EXPECT_EQ(Reativar(9), "Imóvel não localizado!");
    EXPECT_EQ(BaixarImovel(1, 9, baVendido), "Imovel Inexistente. Verifique!");
    EXPECT_EQ(BaixarImovel(1, 2, baVendido), "Imovel com contrato ativo. Verifique!");
    EXPECT_EQ(BaixarImovel(1, 1, baLocado), "Baixa" + feita);
    EXPECT_EQ(BaixarImovel(1, 1, baVendido), "Imovel já baixado. Verifique!");
    EXPECT_EQ(Reativar(1, reOutros), "pObservacao O campo \"Observação\" deve ser informado!");
    EXPECT_EQ(Reativar(1), "Reativação" + feita);
    Selecao().LimparSelecao(); // code names its office itself
    EXPECT_EQ(BaixarImovel(1, 1, baOutros), "Baixa" + feita);
    // Two write-offs are numbered 1 and 2 and there is one reactivation: the refused attempts in
    // between left no row.
    EXPECT_EQ(Ler("select SEQ, TIPOMOTIVO from IMOVELBAIXA") + " / " + Ler("select SEQ, TIPOMOTIVO from IMOVELREATIVACAO"),
              "1|2; 2|4 / 1|1");
    EXPECT_EQ(Ler("select O.NOMEOBJETO from LOGGERAL L join LOGOBJETO O on O.CODIGOLOGOBJETO = L.CODIGOLOGOBJETO "
                  "where L.CODIGOLOGOPERACAO = 1 order by L.IDLOG"),
              "TnMobDPBaixaImovel; TnMobDPReativarImovel; TnMobDPBaixaImovel");

    auto &baixa = Preparar<TnDMPowerParam>("TnMobDPBaixaImovel", {});
    // The requirement follows the motive both ways while there is a form. BaixarImovel passed
    // above with baOutros and no words, as code has no form.
    for (const auto &[motivo, exigida] : {std::pair{baOutros, true}, {baVendido, false}}) {
        baixa.Param("pMotivoBaixa") = motivo;
        EXPECT_EQ(baixa.Campo("pObs").Required, exigida);
    }
}

TEST_F(Baixas, HistoryAndFlagFailTogether)
{
    CriarImovel(1, 3);
    Recusar("IMOVELREATIVACAO", "SEQ < 0");
    // The history row is written before the flag. Refusing the flag of property 3 therefore shows
    // whether the row already written is undone.
    Recusar("IMOVEL", "CODIGOIMOVEL <> 3 or BAIXADO = '0'");
    EXPECT_TRUE(BaixarImovel(1, 3, baVendido).contains("CKIMOVEL"));
    BaixarImovel(1, 1, baVendido);
    EXPECT_TRUE(Reativar(1).startsWith("Erro ao reativar imóvel\r\n"));
    // One "1" comes from each select: property 1 keeps its write-off after the failed
    // reactivation, and property 3 has neither a history row nor the flag.
    EXPECT_EQ(Ler("select CODIGOIMOVEL from IMOVELBAIXA") + Ler("select CODIGOIMOVEL from IMOVEL where BAIXADO = '1'"), "11");
}

TEST_F(Baixas, OwnersChangeTogetherOrNotAtAll)
{
    TnMobDPManutencaoImovelPessoa &manutencao = Manutencao();
    TnClientDataSet &donos = manutencao.FDMImovelPessoa->nClientDataSet;
    const QString antes = Vinculos(), soUm = "Deve ter apenas um Proprietário responsável por imóvel";
    const auto total = [&] { return janela->findChild<QLineEdit *>("EditTotal")->text(); };
    Mostrar(manutencao);
    pessoa->Fila = {"Sim"};
    // The current row is person 2, with 60 %. Once deactivated, only the 40 of person 3 is
    // counted, and nobody is in charge any more, which is why F9 is refused below.
    Tecla(Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(total(), "40,0000");
    EXPECT_FALSE(manutencao.PodeAlterarEnabled(donos["PORCENTAGEM"]));
    Tecla(Qt::Key_F9);
    EXPECT_EQ(manutencao.Mensagens.Texto().trimmed(), soUm);
    // Agreeing to save isn't enough to close: the check of who is in charge still fails and the
    // window stays.
    pessoa->Fila = {"Sim"};
    EXPECT_FALSE(janela->PodeFechar());

    Tecla(Qt::Key_N, Qt::ControlModifier);
    // Person 5 gets 60, which with the 40 of person 3 makes 100 again.
    Teclar("5\n60\n");
    EXPECT_EQ(total(), "100,0000");
    // "Enter" at the question means staying, so the window remains open and nothing has reached
    // the database.
    pessoa->Fila = {"Enter"};
    EXPECT_FALSE(janela->PodeFechar());
    EXPECT_EQ(Vinculos() + Ler("select 1 from PESSOAGRUPO"), antes);
    donos.Post();
    // 61 and 40 would make 101, and the row is refused as it is posted, long before saving.
    EXPECT_EQ(Lancar(donos, {{"PORCENTAGEM", 61}}, false), "Atenção. Porcentagem excede 100%.");

    // Saving a new owner also writes to PESSOAGRUPO. A refusal there must take the changes to
    // IMOVELPESSOA back with it.
    Recusar("PESSOAGRUPO", "CODIGOPESSOAFIN <> 5");
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(manutencao.Mensagens.Texto().contains("CKPESSOAGRUPO"));
    EXPECT_EQ(Vinculos(), antes);
    nDMConexao.EsquecerComandos();
    Executar("alter table PESSOAGRUPO drop constraint CKPESSOAGRUPO");
    // The refused changes are still pending, so closing asks again and this time writes them.
    pessoa->Fila = {"Sim"};
    EXPECT_TRUE(janela->PodeFechar());
    EXPECT_EQ(Vinculos(), "2|0|1; 3|0|0; 4|1|0; 5|1|0");
}

TEST_F(Baixas, SharesThatAColleagueHasChangedMeanwhileAreNotAddedTo)
{
    TnMobDPManutencaoImovelPessoa &manutencao = Manutencao();
    TnClientDataSet &donos = manutencao.FDMImovelPessoa->nClientDataSet;
    // This window sees 30 and 40, so 30 seem to be free. The 60 that the other connection adds
    // would bring the stored total to 130.
    EXPECT_EQ(Lancar(donos, {{"PORCENTAGEM", 30}}, false), "");
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    colega.ExecutarSQLDireto(
        "insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, RESPONSAVEL, PORCENTAGEM) "
        "values (1, 1, 5, 1, '0', 60)");
    manutencao.Executar();
    EXPECT_TRUE(manutencao.Mensagens.Texto().contains("Outra pessoa mudou"));
    // With that row gone the stored people match those first read, and the change still waiting
    // goes through without being typed again.
    colega.ExecutarSQLDireto("delete from IMOVELPESSOA where CODIGOPESSOAFIN = 5");
    manutencao.Executar();
    EXPECT_EQ(Ler("select PORCENTAGEM from IMOVELPESSOA where CODIGOIMOVEL = 1 and TIPOVINCULO = 1 order by CODIGOPESSOAFIN"), "30; 40");
}

TEST_F(Baixas, AgentsAreKeptAsOwnersAre)
{
    TnMobDPManutencaoImovelPessoa &manutencao = Manutencao(gpAngariador);
    TnClientDataSet &agentes = manutencao.FDMImovelPessoa->nClientDataSet;
    // A second agent in charge is accepted when the row is posted and refused only by Executar,
    // which looks at all the rows. The role isn't typed: the dataset fills it in.
    EXPECT_EQ(Lancar(agentes, {{"CODIGOPESSOAFIN", 5}, {"PORCENTAGEM", 0}, {"RESPONSAVEL", "1"}}), "");
    EXPECT_EQ(Linhas(agentes, "CODIGOPESSOAFIN;TIPOVINCULO"), "4|0; 5|0");
    manutencao.Executar();
    EXPECT_EQ(manutencao.Mensagens.Texto().trimmed(), "Deve ter apenas um Angariador responsável por imóvel");
    EXPECT_EQ(Recusa([&] { agentes.Delete(); }), "CODIGOPESSOAFIN Não pode excluir uma pessoa que não esteja baixada");
}
