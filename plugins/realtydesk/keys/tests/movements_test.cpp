/*
 * Runs lendings, returns and write-offs of keys through their screen and compares refusals, grids
 * and stored rows. SetUp gives each test its keys, Movimento runs the screen for one kind and day,
 * Emprestar lends one key through it, and Gravados reads what office 1 has stored. In those rows
 * type 1 is a lending, 2 a return and 3 a write-off. Answers to questions must be queued before
 * the step that asks.
 */
#include "nImpressao.h"
#include "nNoProcesso.h"
#include "zIriSFuncoes_U.h"

using namespace zIriTipos;

namespace {

const QString Indisponivel = "Chave informada não está disponível. Ela pode estar inativa ou em movimento de saída.";

/// Property 1 has the keys 1 and 2, property 2 has key 1. Office 2 has a key 1 of its property 1 that is out.
class MovimentoDeChaves : public NoProcesso {
protected:
    void SetUp() override
    {
        NoProcesso::SetUp();
        for (const auto &[escritorio, imovel] : {std::pair{1, 1}, {1, 2}, {2, 1}})
            CriarImovel(escritorio, imovel);
        CriarPessoa(7, "Bia");
        // Key 1 is copied from IMOVEL, so the properties must exist by now. The lending in office
        // 2 would block the same numbers in office 1 if the office were ignored somewhere.
        Sql({"insert into LOCALCHAVE values (1, 1, 1, 1, 'Quadro')",
             "insert into IMOVELCHAVE select CODIGOESCRIT, CODIGOIMOVEL, 1, null, 1, null from IMOVEL",
             "insert into IMOVELCHAVE values (1, 1, 2, null, 1, null)",
             "insert into IMOVELCHAVEMOVIMENTO values (2, 1, 1, 1, 1, '2024-01-01', 0, null, null, null)"});
    }
    static TnDMPowerParamTab &Movimento(TnTipoMovimento tipo, int dia, const QString &estacao = {})
    {
        return Rodar("TnMobDPMovimentoChave", {{"pTipoMovimento", tipo}, {"pDataMovimento", Dia(dia)}}, estacao);
    }
    // Gives back the refusal of the row; only an accepted row is saved.
    QString Emprestar(int dia, const TnValores &linha = {{"CODIGOIMOVEL", 1}, {"CODIGOCHAVE", 1}})
    {
        TnDMPowerParamTab &saida = Movimento(mvSaida, dia);
        const QString recusa = Lancar(saida.nClientDataSet, linha);
        if (recusa.isEmpty()) {
            // The answer to the question that saving asks.
            pessoa->Fila = {"Não"};
            Gravar(saida);
        }
        return recusa;
    }
    static QString Gravados(const QString &colunas)
    {
        // In the order of property, key and SEQ; the lending that SetUp puts into office 2 stays
        // out.
        return Ler("select " + colunas + " from IMOVELCHAVEMOVIMENTO where CODIGOESCRIT = 1 order by CODIGOIMOVEL, CODIGOCHAVE, SEQ");
    }
};

}

TEST_F(MovimentoDeChaves, ALendingEnteredForAnEarlierDayLeavesTheKeyOut)
{
    // The name is dropped where a person's code is given: the grid below shows 7 and no name.
    EXPECT_EQ(Emprestar(10, {{"CODIGOIMOVEL", 1}, {"CODIGOCHAVE", 1}, {"CODIGOPESSOAFIN", 7}, {"NOMEPESSOA", "Sobra"}}), "");
    // The lending of day 5 is entered after that of day 10. Day 11 is then refused, and a return
    // on day 9 finds nothing to bring back.
    EXPECT_EQ(Emprestar(5), "");
    EXPECT_EQ(Emprestar(11), Indisponivel);
    EXPECT_EQ(Emprestar(11, {{"CODIGOIMOVEL", 2}, {"CODIGOCHAVE", 1}, {"NOMEPESSOA", "Caio"}}), "");
    EXPECT_EQ(Linhas(Movimento(mvRetorno, 9).nClientDataSet, "CODIGOIMOVEL"), "");

    TnDMPowerParamTab &retorno = Movimento(mvRetorno, 12);
    TnClientDataSet &fora = retorno.nClientDataSet;
    EXPECT_EQ(Linhas(fora, "CODIGOIMOVEL;CODIGOPESSOAFIN;NOMEPESSOA;GRAVAR"), "1|7||0; 2||Caio|0");
    EXPECT_EQ(Recusa([&] { fora.Delete(); }), "Não é possível remover registros de um retorno.");
    EXPECT_THROW(fora.Append(), EAbort);
    Clicar(retorno, "Lançar Movimentos.");
    retorno.CancelarPeloUsuario();
    EXPECT_EQ(Linhas(fora, "GRAVAR"), "0; 0");
    EXPECT_EQ(Recusa([&] { Gravar(retorno); }), "Nenhum movimento está marcado para gravação.");
    Clicar(retorno, "Marcar Registro Atual Para Gravação");
    Clicar(retorno, "Lançar Movimentos."); // what is marked, and nothing else
    EXPECT_EQ(retorno.Mensagens.Texto().trimmed(), "Movimentos registrados com sucesso!");
    EXPECT_EQ(Linhas(fora, "CODIGOIMOVEL"), "2");
    // Property 1 has the lendings of days 10 and 5 as 1 and 2, then the return as 3, with person 7
    // from the lending of day 10. The key of property 2 is still out.
    EXPECT_EQ(Gravados("SEQ, TIPOMOVIMENTO, CODIGOPESSOAFIN"), "1|1|7; 2|1|; 3|2|7; 1|1|");
    EXPECT_EQ(Emprestar(12), "");
}

TEST_F(MovimentoDeChaves, RowsAreChecked)
{
    TnClientDataSet &linhas = Movimento(mvSaida, 10).nClientDataSet;
    // The order counts: the accepted row stays in the grid, so the same row after it is refused as
    // a repeat.
    const std::pair<TnValores, const char *> casos[] = {
        {{}, "Imóvel não informado."},
        {{{"CODIGOIMOVEL", 9}}, "Imóvel não localizado!"},
        {{{"CODIGOIMOVEL", 2}}, "Chave não informada."},
        {{{"CODIGOIMOVEL", 2}, {"CODIGOCHAVE", 2}}, "Chave não localizada!"},
        {{{"CODIGOIMOVEL", 2}, {"CODIGOCHAVE", 1}, {"CODIGOUSUARIO", 9}}, "Usuário/Corretor não localizado!"},
        {{{"CODIGOIMOVEL", 2}, {"CODIGOCHAVE", 1}, {"CODIGOPESSOAFIN", 9}}, "Pessoa não localizada!"},
        {{{"CODIGOIMOVEL", 2}, {"CODIGOCHAVE", 1}}, ""},
        {{{"CODIGOIMOVEL", 2}, {"CODIGOCHAVE", 1}}, "Há movimentos de saída repetidos para a mesma chave."},
    };
    for (const auto &[linha, recusa] : casos)
        EXPECT_EQ(Lancar(linhas, linha), recusa);
    // Changing the accepted row must not find it a repeat of itself.
    EXPECT_EQ(Lancar(linhas, {{"OBSERVACAO", "A mesma linha"}}, false), "");
}

TEST_F(MovimentoDeChaves, AWriteOffIsSavedWholeOrNotAtAll)
{
    // A station of its own keeps this write-off open while Emprestar uses the same screen.
    TnDMPowerParamTab &baixa = Movimento(mvBaixa, 10, "outra");
    EXPECT_EQ(Lancar(baixa.nClientDataSet, {{"CODIGOIMOVEL", 2}, {"CODIGOCHAVE", 1}}), "É obrigatório informar o motivo da baixa");
    // Property 2 comes before 1, the one that will be refused, so a save row by row would already
    // have written off the key of 2.
    for (const int imovel : {2, 1})
        EXPECT_EQ(Lancar(baixa.nClientDataSet, {{"CODIGOIMOVEL", imovel}, {"CODIGOCHAVE", 1}, {"OBSERVACAO", "Perdida"}}), "");
    Emprestar(10); // at another station
    EXPECT_EQ(Recusa([&] { Gravar(baixa); }), "CODIGOCHAVE " + Indisponivel);
    EXPECT_TRUE(baixa.TemAlteracao());
    EXPECT_EQ(Ler("select CODIGOIMOVEL from IMOVELCHAVE where DATABAIXA is not null"), "");

    baixa.nClientDataSet.Delete();                        // the cursor is on the refused one
    Clicar(baixa, "Marcar Registro Atual Para Gravação"); // as every row here is
    Gravar(baixa);
    EXPECT_EQ(Gravados("CODIGOIMOVEL, TIPOMOVIMENTO"), "1|1; 2|3");
    // The write-off date is the day of the movement.
    EXPECT_EQ(Ler("select CODIGOIMOVEL from IMOVELCHAVE where DATABAIXA = '2024-03-10'"), "2");
    EXPECT_EQ(Emprestar(11, {{"CODIGOIMOVEL", 2}, {"CODIGOCHAVE", 1}}), Indisponivel);
}

TEST_F(MovimentoDeChaves, TheFirstFreeKeyIsLentFromAnyScreen)
{
    TnRelatoriosMostrados impressos;
    const QString nota(250, 'x');
    // The first round takes key 1, the second key 2, as the first is out by then. The 250
    // characters must arrive uncut.
    for (int vez = 0; vez < 2; ++vez) {
        pessoa->Fila = {"pNomePessoa=Caio\npObservacao=" + nota, "Sim"};
        zIriSFuncoes_U::MovimentoChaveSaida(1, 1);
    }
    EXPECT_EQ(Gravados("CODIGOCHAVE, NOMEPESSOA, char_length(OBSERVACAO)"), "1|Caio|250; 2|Caio|250");
    ASSERT_EQ(impressos.Linhas().size(), 1);
    EXPECT_TRUE(impressos.Linhas()[0].startsWith("1|Rua XV de Novembro, 10|2|"));
}

TEST_F(MovimentoDeChaves, LendingsAreKeyedIntoAnEmptyGrid)
{
    TnDMPowerParamTab &saida = Preparar("TnMobDPMovimentoChave", {{"pDataMovimento", Dia(10)}});
    Mostrar(saida);
    Tecla(Qt::Key_F9);
    Teclar("2\n\n\n7\n\n\n"); // its only key is proposed
    Teclar("1\n");
    EXPECT_TRUE(saida.nClientDataSet["CODIGOCHAVE"].IsNull()) << "this one has two";
    Teclar("2\n\n\nCaio\nVolta logo");
    pessoa->Fila = {"Não"};
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Gravados("CODIGOIMOVEL, CODIGOCHAVE, CODIGOPESSOAFIN, NOMEPESSOA, OBSERVACAO"), "1|2||Caio|Volta logo; 2|1|7||");
    EXPECT_EQ(pessoa->Perguntas.back(), "Movimentos registrados com sucesso!");

    saida.Param("pTipoMovimento") = mvRetorno;
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    Tecla(Qt::Key_F4);
    // One key comes back: that of property 1 now has types 1 and 2, that of property 2 still only
    // 1.
    EXPECT_EQ(Gravados("TIPOMOVIMENTO"), "1; 2; 1");
}

TEST_F(MovimentoDeChaves, AReturnIsCheckedAgainWhenItIsSaved)
{
    // The first change moves the lending from day 10 to 15, past the return on day 12; the second
    // returns the key by another way. Both happen after the grid was loaded.
    for (const char *entretanto : {"update IMOVELCHAVEMOVIMENTO set DATAMOVIMENTO = DATAMOVIMENTO + 5",
                                   "insert into IMOVELCHAVEMOVIMENTO select 1, 1, 1, 2, 2, DATAMOVIMENTO, 0, null, null, null "
                                   "from IMOVELCHAVEMOVIMENTO where CODIGOESCRIT = 1"}) {
        Sql({"delete from IMOVELCHAVEMOVIMENTO"});
        ASSERT_EQ(Emprestar(10), "");
        TnDMPowerParamTab &retorno = Movimento(mvRetorno, 12);
        Clicar(retorno, "Lançar Movimentos.");
        Sql({entretanto});
        // Read after the change, which may itself have added a row.
        const QString antes = Gravados("SEQ");
        EXPECT_THROW(retorno.actGravarExecute(), EnField);
        EXPECT_EQ(Gravados("SEQ"), antes);
    }
}

TEST_F(MovimentoDeChaves, ANewRowInWhichNothingStandsIsNoLoss)
{
    TnDMPowerParamTab &saida = Movimento(mvSaida, 10);
    Mostrar(saida);
    for (int vez = 0; vez < 2; ++vez)
        Tecla(Qt::Key_F9);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    EXPECT_EQ(saida.nClientDataSet.State(), dsInsert);
    // This run drops the new row; as it is empty, neither the run nor closing the window may ask.
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(janela->PodeFechar());
    EXPECT_EQ(pessoa->Perguntas, QStringList());
}
