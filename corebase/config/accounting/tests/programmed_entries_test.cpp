/*
 * Checks how a new ledger entry is filled from the rows of a programme and how a saved entry is
 * copied into later months. The control and the fixture share one dataset over LCTOCTB: Preencher
 * appends an entry there and lets the control fill it, each fill taking the next row of the
 * programme. For copies, Lancar stores an entry directly, Armar brings the dataset onto it and
 * sets the period, and GerarLancamentosPeriodo writes the rest.
 */
#include "nContabilDeTeste.h"
#include "nSelecao.h"
#include "nUtilControleLctoPadrao_U.h"
#include "nUtilCtb_U.h"

namespace {

class ProgrammedEntries : public ContabilDeTeste {
protected:
    void SetUp() override
    {
        ContabilDeTeste::SetUp();
        Incluir("CFGEMPRESACTB", "CODIGOEMPRESA", {{1}});
        Incluir("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA", {{1, 5, "1.1", 2}, {1, 6, "2.1", 2}});
        Incluir("HISTORICOCTB", "CODIGOHISTCTB, DESCRHISTCTB", {{9, "[Nome], [DicDataMesAnoAtual] e [DICDATAMESANOANTERIOR]"}});
        // The rows are inserted out of sequence, and one belongs to company 2, so order and
        // company must come from the control. The fourth column decides the establishment: 0
        // leaves it open even though the row names 2, 1 takes CodigoEstab, 2 takes
        // gCodigoEstabAtiva and 3 takes the row's own.
        Incluir(
            "TABLCTOCTBPROGESPECDET",
            "CODIGOEMPRESA, CODIGOLCTOPROG, SEQUENCIA, TIPOCODIGOESTAB, CODIGOESTAB, CONTACTBDEB, CONTACTBCRED, CODIGOHISTCTB, VALORLCTOCTB",
            {{1, 7, 3, 0, 2, 5, 6, {}, 30},
             {1, 7, 1, 3, 2, 5, 6, 9, 10},
             {1, 7, 2, 1, 2, {}, 0, {}, 20},
             {2, 7, 4, 0, 0, 5, 6, {}, 99},
             {1, 8, 1, 2, {}, 5, 6, {}, 40}});
        nUtilCtb_U::ControleCTB().SetCodigoEmpresa(1);
        lancamentos = ExecutarSQL("select * from LCTOCTB");
        padrao.CodigoEmpresa = 1;
        padrao.CodigoLctoProgramado = 7;
        padrao.CdsLctoProg = lancamentos.get();
    }
    /// A new entry with account 66 on both sides, filled; locked fields stand in brackets.
    QString Preencher()
    {
        // An entry left unposted by the previous call is dropped first. Account 66 then shows what
        // the control did to each side: replaced it, emptied it or kept it.
        lancamentos->Cancel();
        lancamentos->Append();
        (*lancamentos)["CONTACTBDEB"] = (*lancamentos)["CONTACTBCRED"] = 66;
        padrao.VerificarCarregarDados();
        return Campos({"CONTACTBDEB", "CONTACTBCRED", "CODIGOHISTCTB", "CODIGOESTAB", "VALORLCTOCTB"});
    }
    QString Campos(const QStringList &nomes) const
    {
        QStringList campos;
        for (const QString &nome : nomes) {
            const TField &campo = (*lancamentos)[nome];
            campos << QString(campo.Definicao.Enabled ? "%1" : "[%1]").arg(campo.AsVariant().AsString());
        }
        return campos.join(u'|');
    }
    static void Lancar(int chave)
    {
        Incluir("LCTOCTB", "CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB, CONTACTBCRED, TRANSCTB",
                {{1, chave, 1, Dia("31/01/2024"), Dia("31/01/2024"), 50, 6, 1}});
    }
    void Armar(const char *inicio, const char *fim)
    {
        // Lancar writes past the dataset, so it must be refreshed before entry 100 can be found.
        // The cursor has to stand on the entry to be copied.
        RefreshSQL(*lancamentos);
        lancamentos->Locate("CHAVELCTOCTB", 100);
        padrao.DataIni = Dia(inicio);
        padrao.DataFim = Dia(fim);
        padrao.VerificarSequencia(false);
    }

    // The control holds a plain pointer to this dataset. Members are destroyed in reverse order,
    // so the dataset, declared first, outlives it.
    std::unique_ptr<TnClientDataSet> lancamentos;
    nUtilControleLctoPadrao_U::TnUtilControleLctoPadrao padrao;
};

}

TEST_F(ProgrammedEntries, EachNewEntryTakesTheNextRow)
{
    padrao.CodigoEstab = 1;
    EXPECT_EQ(Preencher(), "[5]|[6]|[9]|[2]|10");
    EXPECT_EQ(Campos({"DATALCTOCTB", "CODIGOLOTECTB", "TIPOLANCAMENTO", "NUMERODCTO"}), "|||");
    ASSERT_TRUE(padrao.VerificarSequencia(true));
    // A null debit account empties the field and leaves it open, whereas a credit account of 0
    // keeps the 66 and locks it.
    EXPECT_EQ(Preencher(), "|[66]||[1]|20");

    // Date, batch, type and document number are filled and locked once the control has them;
    // before that the four fields stayed empty and open.
    padrao.DataLanc = Dia("31/01/2024");
    padrao.Lote = "3";
    padrao.TipoLancamento = "LS";
    padrao.NumeroDOcumento = "NF 1";
    ASSERT_TRUE(padrao.VerificarSequencia(true));
    EXPECT_EQ(Preencher(), "[5]|[6]|||30");
    EXPECT_EQ(Campos({"DATALCTOCTB", "CODIGOLOTECTB", "TIPOLANCAMENTO", "NUMERODCTO"}), "[31/01/2024]|[3]|[LS]|[NF 1]");
    // Asking with false leaves the programme running. Asking with true finds no fourth row and
    // ends it, after which false fails as well.
    EXPECT_TRUE(padrao.VerificarSequencia(false));
    EXPECT_FALSE(padrao.VerificarSequencia(true));
    EXPECT_FALSE(padrao.VerificarSequencia(false));
    EXPECT_EQ(padrao.ValorLctoCtb(), 30);
}

TEST_F(ProgrammedEntries, AProgrammeWithoutRowsFillsNothingAndTheOneBeforeBeginsAnew)
{
    Preencher();
    padrao.CodigoLctoProgramado = 9;
    // Programme 9 has no rows, yet the accounts are still emptied and the value becomes 0.
    EXPECT_EQ(Preencher(), "||||0");
    EXPECT_FALSE(padrao.VerificarSequencia(true));
    padrao.CodigoLctoProgramado = 7;
    // Coming back to programme 7 starts at its first sequence, although that row was already used.
    EXPECT_EQ(Preencher(), "[5]|[6]|[9]|[2]|10");
}

TEST_F(ProgrammedEntries, AMissingEstablishmentEndsTheProgramme)
{
    Preencher();
    EXPECT_EQ(Preencher(), "|[66]|||20") << "left to the person";
    padrao.CodigoLctoProgramado = 8;
    EXPECT_EQ(ErroDe([&] { Preencher(); }), "o Código do Estabelecimento não está selecionado no F7.");
    SetExternalVar("gCodigoEstabAtiva", 2);
    EXPECT_EQ(Preencher(), "[5]|[6]||[2]|40");
    // The variable lives outside the fixture and would reach later tests. A failed EXPECT above
    // does not skip this line.
    SetExternalVar("gCodigoEstabAtiva", {});
}

TEST_F(ProgrammedEntries, ASavedEntryIsCopiedOnceIntoEachLaterMonth)
{
    Lancar(100);
    padrao.DataLanc = Dia("31/01/2024");
    Armar("10/01/2024", "31/05/2024");
    padrao.GerarLancamentosPeriodo();
    // The second call must add nothing. The four copies get keys 101 to 104, and day 31 shrinks to
    // the month's last day, such as 29/02 and 30/04.
    padrao.GerarLancamentosPeriodo();
    EXPECT_EQ(Linhas("select CHAVELCTOCTB, DATALCTOCTB, CONTACTBDEB, CODIGOESTABORI from LCTOCTB where CHAVELCTOCTB > 100 order by 1"),
              "101 29/02/2024 - -;102 31/03/2024 - -;103 30/04/2024 - -;104 31/05/2024 - -");
    // The original and its four copies each carry a transaction number of their own.
    EXPECT_EQ(Valor("select count(distinct TRANSCTB) from LCTOCTB where VALORLCTOCTB = 50"), Variant(5));
}

TEST_F(ProgrammedEntries, CopiesNameTheirOwnMonth)
{
    Lancar(100);
    // History 9 has three marks, and the complement holds one piece for each, divided by "|". The
    // first answers [Nome] and stays as it is even though it looks like a month; the others move,
    // so the copy for February reads 02/2024 and 01/2024.
    nDMConexao.ExecutarSQLDireto("update LCTOCTB set CODIGOHISTCTB = 9, COMPLHIST = '01/2024|em 01/2024|12/2023|'", {});
    Armar("10/01/2024", "31/03/2024");
    padrao.GerarLancamentosPeriodo();
    EXPECT_EQ(Linhas("select COMPLHIST from LCTOCTB where CHAVELCTOCTB > 100 order by CHAVELCTOCTB"),
              "01/2024|em 02/2024|01/2024|;01/2024|em 03/2024|02/2024|");
}

TEST_F(ProgrammedEntries, CopiesNameTheirOwnMonthAlsoWithoutAHistory)
{
    Lancar(100);
    nDMConexao.ExecutarSQLDireto("update TABLCTOCTBPROGESPECDET set COMPLHIST = 'De [DicDataMesAnoAnterior] a [DICDATAMESANOATUAL]'", {});
    padrao.CodigoLctoProgramado = 8;
    padrao.CarregarLctoProgramado();
    // Without a history the programme's own complement serves as the pattern. A text that fits it
    // moves month by month, while "Desde 01/2024" does not fit and is copied unchanged.
    for (const auto &[complemento, copias] : {std::pair("De 12/2023 a 01/2024", "De 01/2024 a 02/2024;De 02/2024 a 03/2024"),
                                              {"Desde 01/2024", "Desde 01/2024;Desde 01/2024"}}) {
        nDMConexao.ExecutarSQLDireto("delete from LCTOCTB where CHAVELCTOCTB > 100", {});
        nDMConexao.ExecutarSQLDireto("update LCTOCTB set COMPLHIST = ?", {complemento});
        Armar("10/01/2024", "31/03/2024");
        padrao.GerarLancamentosPeriodo();
        EXPECT_EQ(Linhas("select COMPLHIST from LCTOCTB where CHAVELCTOCTB > 100 order by CHAVELCTOCTB"), copias);
    }
}

TEST_F(ProgrammedEntries, TheLastMonthCountsAndTheEntrysOwnDayStandsInForAMissingOne)
{
    Lancar(100);
    // The end, 10/03, lies before the copy's day, yet March gets its copy on 31/03. The day comes
    // from the entry, not from the start of the period.
    Armar("20/01/2024", "10/03/2024");
    padrao.GerarLancamentosPeriodo();
    EXPECT_EQ(Linhas("select DATALCTOCTB from LCTOCTB order by 1"), "31/01/2024;29/02/2024;31/03/2024");
}

TEST_F(ProgrammedEntries, ATakenKeyUndoesAllCopies)
{
    Lancar(100);
    // Key 102 is in the way of the second copy, so the first, already written as 101, must vanish
    // too.
    Lancar(102);
    Armar("10/01/2024", "31/05/2024");
    EXPECT_TRUE(ErroDe([&] {
                    padrao.GerarLancamentosPeriodo();
                }).starts_with("Não foi possível replicar o Lançamento para período selecionado\r\n"));
    EXPECT_EQ(Linhas("select CHAVELCTOCTB from LCTOCTB order by 1"), "100;102");
    EXPECT_TRUE(padrao.GerarPeriodo);
}
