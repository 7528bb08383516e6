/*
 * Runs the conversion steps against the test database: fiscal operations written twice and then
 * changed, and a safety table filled from good and bad files.
 */
#include "nDMConvBase.h"
#include "nOpcoesDeTeste.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nUtilConversaoOperacaoFis.h"
#include "nUtilConversaoSST_U.h"

using namespace nUtilConversaoOperacaoFis;
using namespace nUtilConversaoSST_U;
using Conversao = OpcoesDeTeste;

TEST_F(Conversao, AStepOverFiscalOperationsCanRunTwice)
{
    TnDMConvBase dm;
    const TDateTime ano = Dia("01/01/2024");
    // The second pass meets every key again and must neither raise nor add rows.
    for (int vez = 0; vez < 2; ++vez)
        for (const int codigo : {5, 6}) {
            CriarOperacaoFis(dm, codigo, "Caixa d'água 100%s", 1, "1", "0", "0", "1.01");
            CriarOperacaoFisOrdem(dm, codigo, ano, "10", 3);
            CriarECFOperacaoFis(dm, ano, "10", codigo, "L1", "E", "a:b", "A");
            for (const int seq : {1, 2})
                CriarOperacaoFisAjuste(dm, codigo, seq, 1, ano, DataFinalAberta(), "SC000001", "SC");
        }
    AtualizarOperacaoFis(dm, 6, "OPERACAOFIS", "DESCROPERACAOFIS = 'Outra'");
    AtualizarOperacaoFisAjuste(dm, 5, "OPERACAOFISAJUSTE", "SIGLAESTADO = 'PR'", "and SEQ = 2");
    AtualizarOrdemOperacaoFis(dm, -1, ano, "10", 5);
    ExcluirOperacaoFisAjuste(dm, 5, 1, 1);
    ExcluirOperacaoFis(dm, 6);
    // The joins leave operation 5 alone. Its text shows that the quote and %s survived, that the
    // order went from 3 to 2, that the colon in the formula wasn't taken for a parameter, and that
    // only the adjustment changed to PR remains.
    EXPECT_EQ(
        Valor(
            "select DESCROPERACAOFIS || ORDEM || FORMULA || list(SIGLAESTADO) from OPERACAOFIS join OPERACAOFISORDEM using (CODIGOOPERACAOFIS) "
            "join ECFOPERACAOFIS using (CODIGOOPERACAOFIS) join OPERACAOFISAJUSTE using (CODIGOOPERACAOFIS) group by DESCROPERACAOFIS, ORDEM, FORMULA"),
        "Caixa d'água 100%s2a:bPR");
    EXPECT_EQ(PegarQtdRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS in (5, 6)"), 1);
    // Operation 6 is gone, so its order breaks a reference, which isn't excused like a duplicate
    // key.
    EXPECT_THROW(CriarOperacaoFisOrdem(dm, 6, ano, "10", 1), EDatabaseError);
}

TEST_F(Conversao, ASafetyTableIsFilledWholeOrNotAtAll)
{
    TnDMConvBase dm;
    QString progresso;
    dm.OnProgresso = [&](const QString &texto) { progresso = texto; };
    const QString arquivo = Arquivo() + ".txt";
    const auto converter = [&](const QString &lista) {
        GravarArquivo(lista, arquivo);
        TnUtilConversaoSSTBase(nConvNaturezaLesao, dm).ExecutarConversao();
    };
    // No file is configured for this list yet.
    EXPECT_THROW(TnUtilConversaoSSTBase(nConvAgenteCausador, dm).ExecutarConversao(), Exception);
    CriarINIProduto().Gravar("SST", "NaturezaLesao", arquivo);
    // In turn: an empty file, a code that isn't a number, a line without description and a
    // repeated code. The last fails only during the inserts, so the count of 0 below proves the
    // rollback.
    for (const char *lista : {"", "1;Um\ndois;Dois", "1;Um\n2", "1;Um\n1;De novo"})
        EXPECT_THROW(converter(lista), Exception) << lista;
    EXPECT_EQ(PegarQtdRegistro("NATUREZALESAOSST"), 0);

    // Blank lines are skipped, and the description keeps its semicolon and apostrophe.
    converter("1;Um\r\n2;Dois; d'água\r\n\r\n3;Três\r\n");
    EXPECT_EQ(PegarQtdRegistro("NATUREZALESAOSST", "DATAINICIAL = '2021-01-01'"), 3);
    EXPECT_EQ(Valor("select DESCRICAO from NATUREZALESAOSST where CODIGOSITUACAO = 2"), "Dois; d'água");
    EXPECT_EQ(progresso, "Incluindo Registros na tabela NATUREZALESAOSST...");
}
