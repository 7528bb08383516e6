/*
 * Runs the accounting routines against small tables that the fixtures and tests fill themselves.
 * Charts of accounts and balance trees are built from PLANOESPEC rows; values go in at single
 * accounts and are then read back at the groups above them. Statement and Book turn their results
 * into short texts, so that one comparison covers a whole run. The expected figures follow from
 * the inserted rows, so changing a row can shift several tests.
 */
#include "Plano.h"
#include "nArqGerarNivelContaDRE_U.h"
#include "nBancoDeTeste.h"
#include "nCtbRotinas.h"
#include "nCtbTipos.h"
#include "nDMControleLivro_U.h"
#include "nDialogos.h"
#include "nGeradorFiltroRegraCtb_U.h"
#include "nInvSfuncoes_U.h"
#include "nMensagens.h"
#include "nPlanoSaldo_U.h"
#include "nSelecao.h"
#include "nSttSFuncoes_U.h"
#include "nUtilDB.h"
#include <QScopedValueRollback>

using namespace nArqGerarNivelContaDRE_U;
using namespace nDMControleLivro_U;
using namespace nPlanoSaldo_U;

namespace {

// Company 1 with two groups, the first of nature 1 and the second of nature -1. Accounts 12, 121
// and 122 share the classification 1.1.02, 12 as type 1 and the others as type 2, so the
// classification alone can't tell the group from the accounts below it.
class Chart : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        Executar("insert into CFGPLANOESPEC (CODIGOEMPRESA, NATURGRUPO1, TIPOGRUPO1, MASCGRUPO1, NATURGRUPO2, TIPOGRUPO2) "
                 "values (1, 1, 1, '9.9.99', -1, 2)");
        for (const auto &[conta, classif, tipo] : {std::tuple(1, "1", 1),
                                                   {11, "1.1", 1},
                                                   {111, "1.1.01", 2},
                                                   {12, "1.1.02", 1},
                                                   {121, "1.1.02", 2},
                                                   {122, "1.1.02", 2},
                                                   {2, "2", 1},
                                                   {21, "2.1", 2}})
            Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA) values (1, ?, ?, ?, 'Conta')",
                     {conta, classif, tipo});
    }
};

TEST_F(Chart, AnAccountUnderAGroupOfItsOwnClassificationIsFoundAgain)
{
    const auto plano = Plano::TPlanoServicos::NovoPlanoConta(1);
    // Four of the five additions lie under account 1 and bring 10 and 1 each, hence 40 and 4.
    // Account 9 has no row and no top level in the chart; it must neither raise nor add a root.
    for (const auto &[conta, classif] : {std::pair(121, "1.1.02"), {121, "1.1.02"}, {122, "1.1.02"}, {111, "1.1.01"}, {9, "9.1"}})
        plano->AdicionarValores({.Codigo = conta, .ClassifConta = classif, .Movimento = 10, .SaldoAnterior = 1});
    ASSERT_EQ(plano->GetItens().size(), 1u);
    EXPECT_EQ(plano->GetItens()[0]->Movimento(), 40);
    EXPECT_EQ(plano->GetItens()[0]->SaldoAnterior(), 4);
    // This goes down through 1 to 1.1. Its children stand in the order in which they first got a
    // value, so 1.1.02 comes before 1.1.01.
    const auto &filhos = plano->GetItens()[0]->GetItens()[0]->GetItens();
    ASSERT_EQ(filhos.size(), 2u);
    EXPECT_EQ(filhos[0]->Descrisao(), "1.1.02 - Conta");
    ASSERT_EQ(filhos[0]->GetItens().size(), 2u);
    EXPECT_EQ(filhos[0]->GetItens()[0]->Movimento(), 20);
    EXPECT_THROW(plano->AdicionarValores({.Codigo = 5, .ClassifConta = "1.7.01"}), Exception);
    EXPECT_FALSE(Plano::TPlanoServicos::CriarPlanoContaItem(1, "1.1.01", 0));
}

TEST_F(Chart, BalancesReachEveryGroupOnceAndAreSignedByNature)
{
    TnPlanoSaldo plano(1, TnPlanoSaldoServicos::CriarPlanoSaldoItem, TnPlanoSaldoServicos::AddListaPesquisaPorCodigo, true);
    TnRecPlanoSaldoItem passivo{.Codigo = 21, .ClassifConta = "2.1", .ValorCredito = 7};
    plano.ReduzirValores(passivo);
    EXPECT_EQ(plano.Itens().Count(), 0u);
    plano.AdicionarValores(passivo);
    // Each addition is worth 0.1 + 5 - 2 = 3.1. Account 121 comes twice and ends at 6.2, group 12
    // at 9.3 with 122, and 11 and 1 at 12.4 with 111.
    for (const auto &[conta, classif] : {std::pair(111, "1.1.01"), {121, "1.1.02"}, {122, "1.1.02"}, {121, "1.1.02"}}) {
        TnRecPlanoSaldoItem valores{.Codigo = conta, .ClassifConta = classif, .SaldoAntDebito = 0.1, .ValorDebito = 5, .ValorCredito = 2};
        plano.AdicionarValores(valores);
    }
    // Account 2 shows its credit of 7 as a positive balance because its group has nature -1.
    // EXPECT_EQ compares doubles exactly, so repeated sums of 0.1 must leave no remainder.
    for (const auto &[conta, saldo] : {std::pair(1, 12.4), {11, 12.4}, {111, 3.1}, {12, 9.3}, {121, 6.2}, {2, 7.0}})
        EXPECT_EQ(plano.EncontrarPorCodigo(conta)->SaldoAtual(), saldo) << conta;
    EXPECT_FALSE(plano.EncontrarPorCodigo(999));

    // Histories reach the groups too: 9 added at 121 and 1 taken off at 111 leave 8 at account 1,
    // which stands above both.
    plano.EncontrarPorCodigo(121)->Historicos.AdicionarValores({.CodigoHist = 4, .ValorDebito = 9});
    plano.EncontrarPorCodigo(111)->Historicos.ReduzirValores({.CodigoHist = 4, .ValorDebito = 1});
    EXPECT_EQ(plano.EncontrarPorCodigo(1)->Historicos.EncontrarHistorico(4).SaldoAtual, 8);
}

TEST_F(Chart, CostCentresStandBelowTheirAccountAndOutsideTheIndex)
{
    Executar("insert into CFGCENTROCUSTO (CODIGOEMPRESA, NATURGRUPO1) values (1, 1)");
    Executar("insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO, TIPOCENTROCUSTO, CLASSIFCENTROCUSTO) values (1, 70, 2, '1.1')");
    TnPlanoSaldo plano(1, TnPlanoSaldoServicos::CriarPlanoSaldoItemComCentroCusto, TnPlanoSaldoServicos::AddListaPesquisaPorCodigo, false);
    TnRecPlanoSaldoItem conta{.Codigo = 21, .ClassifConta = "2.1"}, centro{.Codigo = 70, .Natureza = -1};
    const TnPlanoSaldoItem *item = plano.Encontrar(conta, true)->Encontrar(centro, 0, true);
    ASSERT_TRUE(item);
    EXPECT_EQ(item->Classificacao(), "1.1");
    // The centre hangs below account 21, but the search by account code must not return it.
    EXPECT_FALSE(plano.EncontrarPorCodigo(70));
}

TEST_F(Chart, FormulasAndAliasesFindTheirAccounts)
{
    nGeradorFiltroRegraCtb_U::TGeradorFiltroRegraCtbBanco gerador(1);
    EXPECT_EQ(gerador.GerarFiltro({"x 111 ()"}, "P"), "");
    // Account 21 is named twice, once with leading zeros, and counts once. 12 is a group, so 121
    // and 122, which share its classification, come with it.
    const QString filtro = gerador.GerarFiltro({"saldo(0021) + (12)", "deb(21)"}, "P");
    EXPECT_EQ(Valor("select sum(CONTACTB) from PLANOESPEC P where " + filtro).AsInteger(), 21 + 12 + 121 + 122);

    Executar("update PLANOESPEC set APELIDOCONTA = 'Caixa' where CONTACTB = 122");
    for (const auto &[texto, conta] : {std::pair("CAIXA", "122"), {"1.1.01", "111"}, {"1.1.02", ""}, {"banco", ""}})
        EXPECT_EQ(nCtbRotinas::ProcurarApelido(1, nCtbRotinas::PegarMascGrupos(1), texto), conta) << texto;

    Executar("update PLANOESPEC set APELIDOCONTA = 'Ana' where CONTACTB in (21, 111)");
    Executar("update PLANOESPEC set DESCRCONTA = 'Clientes' where CONTACTB = 11");
    const auto ana = [] { return nCtbRotinas::ProcurarApelido(1, {}, "ana"); };
    // Two accounts bear the alias, so the replies decide: 2.1 leads to 21, Clientes, the
    // description of group 11, to 111 below it, and the empty reply to EAbort.
    TnRespostas respostas{"2.1", "Clientes", ""};
    EXPECT_EQ(ana() + "/" + ana(), "21/111");
    EXPECT_THROW(ana(), EAbort);
    // Without interaction 21 is taken and no reply is needed. The flag gets its old value back
    // when the test ends.
    const QScopedValueRollback ninguem(nDMConexao.Interativo, false);
    EXPECT_EQ(ana(), "21");
}

TEST_F(Chart, InventoryRoutines)
{
    using namespace nInvSfuncoes_U;
    QString motivo;
    EXPECT_FALSE(ValidarPeriodoSelecionado(1, EncodeDate(2024, 12, 1), motivo));
    Executar("insert into CFGEMPRESAINV (CODIGOEMPRESA, PERIODOINVENTARIO, QTDECASADECIMAL) values (1, 2, 3)");
    EXPECT_TRUE(ValidarPeriodoSelecionado(1, EncodeDate(2024, 9, 1), motivo));
    EXPECT_FALSE(ValidarPeriodoSelecionado(1, EncodeDate(2024, 10, 1), motivo));
    EXPECT_TRUE(motivo.contains("Trimestral"));
    // The three decimals are already in the table, but the mask keeps two until
    // AtualizarConfiguracaoInv has run for the active company.
    EXPECT_EQ(ConstruirMascaraInv(), "#,##0.00");
    SetExternalVar("gCodigoEmpresaAtiva", 1);
    AtualizarConfiguracaoInv();
    EXPECT_EQ(ConstruirMascaraInv(), "#,##0.000");

    for (const auto &[grupo, classif, tipo] : {std::tuple(1, "1", 1), {2, "1.1", 2}, {3, "1.2", 2}, {4, "2.1", 2}})
        Executar("insert into GRUPOPRODUTO (CODIGOEMPRESA, CODIGOGRUPOPRODUTO, CLASSIFGRUPOPRODUTO, TIPOGRUPOPRODUTO) values (1, ?, ?, ?)",
                 {grupo, classif, tipo});
    // Group 1 is replaced by the type 2 groups below it, 2 and 3. Group 3 was also chosen by
    // itself and so appears twice; 4 lies under another top level.
    EXPECT_EQ(PegarGruposAnaliticos(1, "1;3"), "3;2;3");
    for (const auto &[texto, vale] : {std::pair("abcde 12", false), {"abcde ab", true}, {"abc a", false}, {"abcde", true}})
        EXPECT_EQ(ValidarProdutoInvClassifFiscal(texto), vale) << texto;

    TnRespostas respostas;
    Selecao().SetParam("DataInvent", EncodeDate(2024, 3, 15));
    EXPECT_TRUE(VerificarPeriodoSelecionado(EncodeDate(2024, 3, 1)));
    EXPECT_FALSE(VerificarPeriodoSelecionado(EncodeDate(2024, 2, 28)));
    Selecao().LimparSelecao();
}

TEST(Organs, TopLevelsAndTheirCondition)
{
    EXPECT_EQ(nSttSFuncoes_U::FiltrarClassifOrgam("1.01;1.02;2;3.1"), "3;2;1;");
    EXPECT_EQ(nSttSFuncoes_U::FiltrarClassifOrgam("abc"), ";");
    // The point before the percent sign keeps 2 from matching 21, and the equality brings in 2
    // itself.
    EXPECT_EQ(nSttSFuncoes_U::MontarLikeClassifOrgam("C", "2;1;"), "and ((C = '2' or C like '2.%') or (C = '1' or C like '1.%'))");
    EXPECT_EQ(nCtbTipos::TTipoDemonstracaoHelper::Siglas({}), "");
}

class Statement : public BancoDeTeste {
protected:
    /// "line level indicator parent" of each line.
    QString Niveis(TnGerarNivelContaDREBase &&gerador)
    {
        for (const auto &[conta, classif, tipo] : {std::tuple(1, "3", 1), {2, "3.1", 3}, {3, "3.1.1", 3}, {4, "5", 4}, {5, "7.1", 3}})
            Executar("insert into DRE (CODIGODRE, CONTADRE, CLASSIFCONTADRE, TIPOCONTADRE, DESCRCONTADRE) values (1, ?, ?, ?, 'Linha')",
                     {conta, classif, tipo});
        // In each pair the first line sums the second: 4 takes 1, 1 takes 2, and 2 takes 4 again,
        // which closes the circle.
        for (const auto &[conta, somada] : {std::pair(4, 1), {1, 2}, {2, 4}})
            Executar("insert into DREDETALHE (CODIGODRE, CONTADRE, CONTADRECALC) values (1, ?, ?)", {conta, somada});
        const auto linhas = ExecutarSQL(
            "select CODIGODRE, CONTADRE, CLASSIFCONTADRE, TIPOCONTADRE, DESCRCONTADRE, 1 ORIGEMCONTA, 1 IMPRIMIRCONTADRE from DRE");
        TnListaContaNivel niveis;
        // The generator receives pointers. The rows and the level list live until this function
        // returns, while the messages are a member so that a test can read them afterwards.
        gerador.CdsDemonstCont = linhas.get();
        gerador.LstContaNivel = &niveis;
        gerador.MsgTreeLista = &avisos;
        gerador.Executar();
        QStringList textos;
        for (const auto &[chave, linha] : niveis)
            textos << QString("%1 %2%3 %4").arg(linha.Conta).arg(linha.Nivel).arg(linha.Indicador, linha.ClassifContaPai).trimmed();
        return textos.join(", ");
    }
    TnListaMensagem avisos;
};

TEST_F(Statement, LevelsByClassification) { EXPECT_EQ(Niveis(TnGerarNivelContaDREClassificacao()), "1 2T, 2 3T 3, 3 4D 3.1, 4 1D, 5 3D"); }

TEST_F(Statement, LevelsByDetailsThatRunInACircle)
{
    EXPECT_EQ(Niveis(TnGerarNivelContaDREDetalhe(std::make_shared<TnGerarNivelContaDRERepository>())),
              "1 2T 5, 2 3T 3, 3 4D 3.1, 4 1T, 5 2D");
    ASSERT_EQ(avisos.Itens().size(), 1u);
    EXPECT_TRUE(avisos.Texto().contains("conta 5 - Linha."));
}

class Book : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
    }
    static std::unique_ptr<TnDMControleLivro> Livro(int de, int ate, int anexo = 0)
    {
        auto livro = std::make_unique<TnDMControleLivro>();
        livro->CodigoEmpresa = livro->TipoLivro = 1;
        livro->DataInicial = EncodeDate(2024, de, 1);
        livro->DataFinal = Fim(ate);
        livro->LivroAnexo = anexo;
        return livro;
    }
    // The day before the first of the next month, so Fim(2) is 29 February 2024. The month must
    // stay below 12, since December would ask for month 13.
    static TDateTime Fim(int mes) { return EncodeDate(2024, mes + 1, 1) - 1; }
    static QString Paginas(TnDMControleLivro &livro, std::initializer_list<int> meses)
    {
        QStringList paginas;
        for (int numero, folha; const int mes : meses) {
            livro.PegarLivroFolha(numero, folha, mes ? Fim(mes) : TDateTime());
            paginas << QString("%1/%2").arg(numero).arg(folha);
        }
        return paginas.join(' ');
    }
};

TEST_F(Book, NumbersGoOnOverPrintingsAnnexesAndBooks)
{
    auto livro = Livro(1, 2);
    // The first page handed out is 2, and three calls reach 4. Writing with true then stores the
    // range 1 to 5, so the annex goes on at 6.
    EXPECT_EQ(Paginas(*livro, {1, 0, 2}), "1/2 1/3 1/4");
    EXPECT_EQ(livro->LimiteLivro(), 499);
    livro->InserirPeriodoBanco(true);
    EXPECT_EQ(Valor("select min(NUMPAGINAINICIAL) || '-' || max(NUMPAGINAFINAL) from CONTROLELIVROPERIODO").AsString(), "1-5");
    livro = Livro(1, 2, 1);
    EXPECT_EQ(Paginas(*livro, {2}), "1/6");
    livro->InserirPeriodoBanco(false);

    // With these settings April opens book 2, whose first page is now 3 instead of 2.
    Executar("update CONTROLELIVRO set INCLIVROMES = '4', FRENTEVERSO = 1");
    EXPECT_EQ(Paginas(*Livro(3, 4), {3, 4, 4}), "1/7 2/3 2/4");
    // One page below the limit of 499, the first call still fits and the second opens the next
    // book.
    Executar("update CONTROLELIVROPERIODO set NUMPAGINAFINAL = 498");
    EXPECT_EQ(Paginas(*Livro(3, 3), {3, 3}), "1/499 2/3");
}

TEST_F(Book, AFailedWriteIsToldAndChangesNothing)
{
    auto livro = Livro(1, 1);
    Paginas(*livro, {1});
    livro->InserirPeriodoBanco(false);
    nDMConexao.EsquecerComandos();
    // The stored 2 passes this check. The next run asks for two pages and would store 3 or more,
    // so its write fails and the 2 must remain.
    Executar("alter table CONTROLELIVROPERIODO add check (NUMPAGINAFINAL < 3)");
    livro = Livro(1, 1);
    Paginas(*livro, {1, 1});
    EXPECT_THROW(livro->InserirPeriodoBanco(false), EDatabaseError);
    EXPECT_EQ(Valor("select NUMPAGINAFINAL from CONTROLELIVROPERIODO").AsInteger(), 2);
}

}
