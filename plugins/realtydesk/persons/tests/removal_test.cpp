/*
 * Checks the processes that write persons off, delete persons without business and delete a whole
 * office. Each one is created anew, given its parameters and run, while TnRespostas supplies the
 * answers to its dialogs in order. The tests then compare the messages and what is left in the
 * tables. Much of the setup is inserted by SQL, so that each tie to a person or an office can be
 * tried by itself.
 */
#include "nCadastrosDeTeste.h"
#include "nDMPowerParam.h"
#include "nDaPessoa.h"
#include "nDialogos.h"
#include "nSelecao.h"
#include "nUtilArquivo.h"
#include <QScopeGuard>
#include <QTemporaryDir>

namespace {

/// What writes persons and offices off, or deletes them.
class Exclusoes : public DaPessoa {
protected:
    void TearDown() override
    {
        // The selection outlives a single module, and one test puts an office into it; it is
        // emptied so that the next test doesn't start with it.
        Selecao().LimparSelecao();
        DaPessoa::TearDown();
    }
    /// A house of office 1 with its owner, person 2.
    static void CriarImovel()
    {
        ::CriarImovel(1, 5);
        Executar(
            "insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM, BAIXA) values (1, 5, 2, 1, 100, '0')");
    }
};

}

TEST_F(Exclusoes, WhoStillHasBusinessHereIsNotWrittenOff)
{
    // Answers with the refusal, or with the written-off flag followed by the days from today to
    // its date. So 10 means flag 1 with today's date, and 0- means flag 0 without a date.
    const auto baixar = [](int pessoa, bool baixada) -> QString {
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnMobDPBaixaPessoa");
        processo->Param("pCodigoPessoafin") = pessoa;
        processo->Param("pBaixado") = baixada;
        try {
            processo->Executar();
        } catch (const Exception &erro) {
            return erro.Message();
        }
        return Valor("select BAIXADO || coalesce(DATABAIXA - current_date, '-') from PESSOAFINANCEIRO where CODIGOPESSOAFIN = :PESSOA",
                     {pessoa})
            .AsString();
    };
    // The parameter is the state that the person is in, not the one wanted: false writes the
    // person off and true brings it back.
    EXPECT_EQ(baixar(1, false), "10");
    EXPECT_EQ(baixar(1, true), "0-");
    EXPECT_EQ(Valor("select count(*) from LOGGERAL where CODIGOLOGOPERACAO = 1").AsInteger(), 2) << "each stands in the log";
    CriarImovel();
    EXPECT_EQ(baixar(1, false), "Pessoa com empresa vinculada, não pode ser dado baixa!");
    EXPECT_EQ(baixar(2, false), "Proprietário com imóvel ativo, verifique!");
    // The contract makes person 1 a tenant and involves the property of person 2. Both are still
    // refused, but now with the message about the contract, which comes before the ones seen
    // above.
    Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN, BAIXADO) values (1, 1, 5, 1, '0')");
    EXPECT_EQ(baixar(2, false), "Proprietário com imóvel existente em contrato ativo, verifique!");
    EXPECT_EQ(baixar(1, false), "Inquilino com contrato ativo, verifique!");
    // The owner is free only when the contract is closed and the tie to the property has ended
    // too.
    Executar("update CONTRATO set BAIXADO = '1'");
    Executar("update IMOVELPESSOA set BAIXA = '1'");
    EXPECT_EQ(baixar(2, false), "10");
}

TEST_F(Exclusoes, OnlyPersonsWithoutBusinessAreCleared)
{
    CriarImovel(); // person 1 is the office, 2 an owner
    // These three have no business at all; person 3 gets an address below, which must not protect
    // it.
    for (const int pessoa : {3, 4, 5})
        Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (?, 'Ninguém', 4)", {pessoa});
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO) values (3, 1, 1)");
    // Gives the totals from the messages, without the first two words of each, and then the
    // persons that are left.
    const auto limpar = [](const char *pessoas, std::initializer_list<QString> botoes) {
        TnRespostas respostas(botoes);
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnMobDPExcluirPessoa");
        processo->Param("pCodigoPessoaFIN") = pessoas;
        processo->Executar();
        QStringList totais;
        for (const auto &mensagem : processo->Mensagens.Itens())
            totais << mensagem->Texto.section(u' ', 2);
        return totais.join(u'|') + " -> " + Valor("select list(CODIGOPESSOAFIN) from PESSOAFINANCEIRO").AsString();
    };
    // As a job the process has no one to ask, so it must delete nothing. The flag is switched off
    // again before the runs that answer the dialogs.
    Programa().ExecutorJobs = true;
    ExigirDMNovo<TnDMPowerParam>("TnMobDPExcluirPessoa")->Executar();
    Programa().ExecutorJobs = false;
    EXPECT_EQ(Valor("select count(*) from PESSOAFINANCEIRO"), Variant(5)) << "nobody was there to confirm it";
    // Refusing the second question leaves everybody in place and gives no totals.
    EXPECT_EQ(limpar("", {"Sim", "Não"}), " -> 1,2,3,4,5");
    // The interval picks 2, 4 and 5 of those that exist. Person 2 owns a property and stays, so
    // two are deleted and one remains of the three.
    EXPECT_EQ(limpar("2;4..9", {"Sim", "Sim"}), "pessoas selecionadas para exclusão: 3|pessoas excluídas: 2|pessoas restantes: 1 -> 1,2,3");
    // An empty interval means everybody: 1 and 2 have business, and 3 goes in spite of its
    // address.
    EXPECT_EQ(limpar("", {"Sim", "Sim"}), "pessoas selecionadas para exclusão: 3|pessoas excluídas: 1|pessoas restantes: 2 -> 1,2");
}

TEST_F(Exclusoes, PersonsThatOnlyAMovementNamesStay)
{
    CriarEscritorio(1);
    for (const int pessoa : {3, 4})
        CriarPessoa(pessoa);
    // Person 3 is named only by this movement and person 4 only by the bill below, so each table
    // has to be enough to keep its person.
    Executar("insert into PLACAMOVIMENTO (CODIGOESCRIT, CODIGOMOVIMENTO, TIPOMOVIMENTO, DATAMOVIMENTO, QUANTIDADE, CODIGOPESSOAFIN) "
             "values (1, 1, 0, current_date, 1, 3)");
    Executar("insert into FPRCONTAPAGARCAB (CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPESSOAFIN) values (1, 1, 4)");
    TnRespostas respostas{"Sim", "Sim"};
    ExigirDMNovo<TnDMPowerParam>("TnMobDPExcluirPessoa")->Executar();
    EXPECT_EQ(Valor("select list(CODIGOPESSOAFIN) from PESSOAFINANCEIRO"), "1,3,4");
}

TEST_F(Exclusoes, AnOfficeGoesWithAllThatItHas)
{
    CriarImovel();
    // The second office has a property with the same number, 5. Deleting by that number without
    // the office would take it too.
    CriarEscritorio(2);
    ::CriarImovel(2, 5);
    Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN, BAIXADO) values (1, 1, 5, 1, '0')");
    // The count numbers the two inspections 1 and 2, and the second is an addendum to the first.
    // Rows that point to their own table must not stop the deletion.
    for (const Variant &adendo : {Variant(), Variant(1)})
        Executar(
            "insert into IMOVELVISTORIA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOVISTORIA, CODIGOVISTORIAADENDO, TIPOVISTORIA, DATASOLICITACAO) "
            "select 1, 5, count(*) + 1, cast(? as integer), 0, current_date from IMOVELVISTORIA",
            {adendo});
    Selecao().SetParam("CodigoEscrit", 1);
    const auto excluir = [](std::initializer_list<QString> botoes) {
        TnRespostas respostas(botoes);
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnMobDPExcluirEmpresa");
        processo->Param("CodigoEscrit") = 1;
        processo->Executar();
        return Valor("select list(CODIGOESCRIT) from ESCRITORIO").AsString();
    };
    // Both questions have to be answered with yes; stopping at either one leaves both offices.
    EXPECT_EQ(excluir({"Não excluir"}), "1,2");
    EXPECT_EQ(excluir({"Sim excluir ", "Cancelar"}), "1,2");
    EXPECT_EQ(excluir({"Sim excluir ", "Confirmar"}), "2");
    for (const char *tabela : {"IMOVELPESSOA", "IMOVELVISTORIA", "CONTRATO"})
        EXPECT_EQ(Valor(QString("select count(*) from ") + tabela), Variant(0)) << tabela;
    EXPECT_EQ(Valor("select list(CODIGOESCRIT) from IMOVEL"), Variant("2")) << "the other office keeps its own";
    EXPECT_FALSE(Selecao().Tem("CodigoEscrit"));
}

TEST_F(Exclusoes, TheMakerCanKeepWhatAnOfficeHas)
{
    CriarImovel();
    CriarINIProduto().Gravar("Config", "UsoInterno", "1");
    // Takes the setting out again however the test ends, so that later tests run without it.
    const auto depois = qScopeGuard([] { CriarINIProduto().Apagar("Config", "UsoInterno"); });
    const QTemporaryDir pasta;
    // The only dialog here asks for a folder, and the answer is its path.
    TnRespostas respostas{pasta.path()};
    const auto processo = ExigirDMNovo<TnDMPowerParam>("TnMobDPExcluirEmpresa");
    EXPECT_TRUE(LerArquivo(PegarDirTemp() + "TnMobDPExcluirEmpresa.txt").split('\n').contains("IMOVEL"));
    auto &form = processo->CriarForm();
    EXPECT_TRUE(processo->Campo("CodigoEscrit").IsNull()) << "the office that one works on is not proposed";
    processo->Param("CodigoEscrit") = 1;
    form.FindAction("actExportar")->Execute();
    const QStringList quantias = LerArquivo(pasta.filePath("_Count.txt")).split('\n');
    // A table without rows is counted as well, with 0.
    EXPECT_TRUE(quantias.contains("IMOVEL: 1") && quantias.contains("CONTRATO: 0"));
    EXPECT_EQ(FindFileInDir(pasta.path()).size(), 4) << "one for each table with rows";
    EXPECT_TRUE(LerArquivo(pasta.filePath("IMOVELPESSOA.txt")).startsWith("CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, "));
    // The values follow the order of the header: office 1, property 5, person 2 and tie 1, as
    // CriarImovel inserted them.
    EXPECT_TRUE(LerArquivo(pasta.filePath("IMOVELPESSOA.txt")).contains("\n1, 5, 2, 1, "));
}
