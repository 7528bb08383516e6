/*
 * Drives the writers, factories and repositories against a real database through the fixture Bens,
 * and judges them mainly by the rows they leave. Linhas turns a query into text: commas between
 * columns, "; " between rows, and nothing where a column is null. Asset tests start from CriarBem,
 * load the entity with BemPeloCodigo, change its lists in memory, store it with SalvarAlteracoes
 * and look at the tables. Expected keys such as 1 and whole-table counts hold only if a test
 * starts with empty tables.
 */
#include "nBensDeTeste.h"
#include "nDMPowerParam.h"
#include "nInsertPat.h"
#include "nPatRepositorios.h"

using namespace nInsertPat;
using namespace nPatRepositorios;
using TnPatRepositorioBem::BemPeloCodigo;
using TnPatRepositorioBem::SalvarAlteracoes;

namespace {

// What a writer does with values it was given and with those it was not. The zeros and the empty
// date set here arrive as nulls, while DATAINCORPORACAO, never set, comes out equal to
// DATAAQUISICAO, and SITUACAO as 0.
TEST_F(Bens, AWriterEmptiesZerosAndKeepsTheRowBefore)
{
    TnInsertPat &bem = InsertPatBem();
    bem.Set({{"CodigoEmpresa", 1},
             {"DATAAQUISICAO", Dia},
             {"DESCRISAO", "Mesa"},
             {"NUMEROCHAPEIRA", "0"},
             {"CHAVELCTOFISENT", 0},
             {"CODIGOGRUPO", 0},
             {"DATAGARANTIA", TDateTime()}});
    EXPECT_EQ(bem.ExecSQL(), 1);
    EXPECT_EQ(bem["CODIGOBEM"], 1);
    // With key control on, the writer numbers the row itself; off, it stores the 50 it is given.
    // Only two columns are set for this second row, so Mesa and the dates in it are values left
    // from the first. "007" also shows that a plate is text: just the bare "0" is emptied.
    bem.ControlaChavePrimaria = false;
    bem.Set({{"CODIGOBEM", 50}, {"NUMEROCHAPEIRA", "007"}}).ExecSQL();
    EXPECT_EQ(
        Linhas(
            "select CODIGOBEM, DESCRISAO, DATAINCORPORACAO, SITUACAO, NUMEROCHAPEIRA, CHAVELCTOFISENT, DATAGARANTIA from PATBEM order by 1"),
        "1,Mesa,10/03/2024,0,,,; 50,Mesa,10/03/2024,0,007,,");

    Cadastrar("PLANOESPEC", {7});
    InsertPatCFGBem().Set({{"CODIGOBEM", 1}, {"CODIGOEMPRESA", 1}, {"ENCARGOACUMULADO", 0.0}, {"CONTACTBENCARGO", 7}}).ExecSQL();
    // The layouts do not share pending values: this row has no company, although the writer of the
    // other layout was just given 1. A column that a layout lacks raises as soon as it is named,
    // before any statement runs.
    InsertPatCFGBem(nlV85).Set({{"CODIGOBEM", 50}, {"ENCARGOACUMULADO", 0.25}}).ExecSQL();
    EXPECT_THROW(InsertPatCFGBem(nlV85)["CONTACTBENCARGO"], Exception);
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, ENCARGOACUMULADO, CONTACTBENCARGO from PATCFGBEM order by CODIGOBEM"), "1,,7; ,0.25,");
    // Emptying zeros depends on the column: BASECALCULO loses its 0, ORIGEMBEM keeps it.
    InsertPatCFGDACON().Set({{"CODIGOBEM", 50}, {"BASECALCULO", 0}, {"ORIGEMBEM", 0}}).ExecSQL();
    EXPECT_EQ(Linhas("select CODIGOBEM, BASECALCULO, ORIGEMBEM from PATCFGDACON"), "50,,0");
    // Key control is on here, so the 9 is replaced by the next number, 1.
    InsertPatAglutinacao().Set({{"CODIGOAGLUTINACAO", 9}, {"CODIGOBEM", 1}}).ExecSQL();
    EXPECT_EQ(Linhas("select CODIGOAGLUTINACAO from PATAGLUTINACAO"), "1");
}

// Takes an allocation through its whole life for each pair of writers: insertion, closing with
// both movements, removal of the movements, removal of the allocation, and then a charge made from
// the object still in memory.
TEST_F(Bens, EveryKindAndLayoutWritesAllocationsMovementsAndCharges)
{
    const int64_t bem = CriarBem();
    // CriarBem has already given the asset an account allocation. It would add a row to the joined
    // query and keep the table from being empty at the end of the account cases.
    Executar("delete from PATBEMCONTACONTABIL");
    Cadastrar("CENTROCUSTO", {7, 12});
    Cadastrar("LOCALFISICO", {7, 13});
    // CentroELocal is the centre and place expected in the charge's row. The allocation below
    // carries 7 as its own code, 12 as centre and 13 as place. A cost centre charge puts the 7 in
    // the centre column, giving "7,13"; a place charge gives "12,7". In the nlV85 layout just the
    // kind's own column is filled, hence "7," and, for accounts, ",".
    const struct {
        TnTipoAlocacao Tipo;
        TnInsertPatAlocacao &Alocacoes;
        TnInsertPatEnc &Encargos;
        const char *CentroELocal;
    } casos[] = {{ntaContaContabil, InsertPatBemContaContabil(), InsertPatEncContaContabil(), "12,13"},
                 {ntaContaContabil, InsertPatBemContaContabil(nlV85), InsertPatEncContaContabil(nlV85), ","},
                 {ntaCentroCusto, InsertPatBemCentroCusto(), InsertPatEncCentroCusto(), "7,13"},
                 {ntaCentroCusto, InsertPatBemCentroCusto(), InsertPatEncCentroCusto(nlV85), "7,"},
                 {ntaLocalFisico, InsertPatBemLocalFisico(), InsertPatEncLocalFisico(), "12,7"}};
    // Both layouts of a kind write to the same tables, so a case must delete all it stored or the
    // next one fails its single-row and emptiness checks.
    for (const auto &caso : casos) {
        const QString nome = NomeDoTipo(caso.Tipo), campo = CampoAlocacao(caso.Tipo);
        SCOPED_TRACE(nome.toStdString());
        TAlocacao alocacao{0, 0, 1, 1, bem, 7, 12, 13, 100, 90, Compra, {}, 2, {}, {}, ntsNovo};
        EXPECT_EQ(caso.Alocacoes.InserirAlocacao(alocacao), 1);
        // The key is read back from the writer and put into the object by hand: the movements, the
        // update and the deletions below all find the row through it.
        alocacao.IDAlocacao = caso.Alocacoes["CODIGOBEM" + nome].AsInteger();

        TnInsertPatControleBaixa controle;
        controle.Set({{"DATABAIXA", Dia}}).ExecSQL();
        const int64_t operacao = controle["CODIGOCONTROLEBAIXA"].AsInteger();
        // The apostrophe in the summary would break a statement built by pasting the text in
        // unescaped.
        alocacao.Baixa = TBaixaFactory::NovaBaixa(alocacao.IDAlocacao, Dia, 1, 50, 3, "d'água", operacao);
        alocacao.Transferencia =
            TTransferenciaFactory::NovaTransferencia({1, 0, alocacao.IDAlocacao, 8, 0, 0, Dia, 2, 100, operacao, ntsNovo});
        alocacao.DataFinal = Dia;
        alocacao.Status = ntsAlterado;
        EXPECT_EQ(caso.Alocacoes.InserirAlocacao(alocacao), 0);
        // The joins return a row only if both movements carry the allocation's key. The 7 is the
        // account, centre or place left, the 8 the one moved to.
        EXPECT_EQ(Linhas(QString("select A.%2, A.DATAFINAL, B.SUMARIABAIXA, T.%2 from PATBEM%1 A join PATBAIXABEM%1 B using (CODIGOBEM%1) "
                                 "join PATTRANSFBEM%1 T using (CODIGOBEM%1)")
                             .arg(nome, campo)),
                  "7,10/03/2024,d'água,8");
        EXPECT_EQ(std::pair(caso.Alocacoes.PegarProximoCodigoBaixa(), caso.Alocacoes.PegarProximoCodigoTransf()),
                  (std::pair<int64_t, int64_t>(2, 2)));
        // The allocation is still ntsAlterado here, so only the movements go; its own row is
        // deleted in a separate call once nothing refers to it.
        alocacao.Baixa->Status = alocacao.Transferencia->Status = ntsBaixado;
        caso.Alocacoes.InserirAlocacao(alocacao);
        EXPECT_FALSE(PegarTemRegistro("PATBAIXABEM" + nome) || PegarTemRegistro("PATTRANSFBEM" + nome));
        alocacao.Status = ntsBaixado;
        caso.Alocacoes.InserirAlocacao(alocacao);
        EXPECT_FALSE(PegarTemRegistro("PATBEM" + nome));

        EXPECT_EQ(caso.Encargos.InserirEncargo(*alocacao.NovoEncargo(TConfiguracaoFiscal({}), 1, 5, Compra, Dia)), 1);
        EXPECT_EQ(Linhas("select CODIGOCENTROCUSTO, CODIGOLOCALFISICO from PATENC" + nome), caso.CentroELocal);
        // The repository counts its kinds from 1, the enumeration from 0, hence the + 1.
        const TEncargoList lidos = TnPatRepositorioEncargo::EncargosBem(bem, caso.Tipo + 1);
        EXPECT_EQ(std::tuple(lidos.Last()->CodigoAlocacao, lidos.Last()->Valor, lidos.Last()->DataFinal), std::tuple(7, 5.0, Dia));
        lidos.Last()->Status = ntsBaixado;
        caso.Encargos.InserirEncargo(lidos);
        EXPECT_FALSE(PegarTemRegistro("PATENC" + nome));
    }
}

// Replacing a stored charge must reuse its row, not add a second one. The value goes from 5 to 6
// in the first pass and to 8 in the second.
TEST_F(Bens, AChargeThatTakesOverARowLeavesItsOwnValueThere)
{
    const int64_t codigo = CriarBem();
    IBem bem = BemPeloCodigo(codigo);
    bem->EncargosContabeis.Add(bem->ContasContabeis.Last()->NovoEncargo(*bem->Configuracoes.Last(), 1, 5, Inicio, Fim));
    SalvarAlteracoes(bem);
    for (const double ajuste : {0.0, 2.0}) {
        // A fresh load is needed in each pass, because the charge added in the previous one would
        // still be marked as unsaved.
        bem = BemPeloCodigo(codigo);
        const IEncargo antigo = bem->EncargosContabeis.Last();
        // In the second pass the old charge is changed as well as removed, so it has a pending
        // value of its own; the replacement's must be the one that stays.
        if (ajuste != 0)
            antigo->AjustarEncargo(ajuste);
        bem->EncargosContabeis.Remove(antigo);
        bem->EncargosContabeis.Add(antigo->DuplicarParaValor(6 + ajuste, 1));
        SalvarAlteracoes(bem);
        EXPECT_EQ(Encargos(), QString("1,%1").arg(6 + ajuste));
    }
    // The charge runs from the first to the last day of March. Fim + 1 is the first of April, a
    // month it does not touch.
    EXPECT_EQ(TnPatRepositorioEncargo::EncargosContabeisBemPeriodo(codigo, Dia).Count(), 1);
    EXPECT_EQ(TnPatRepositorioEncargo::EncargosContabeisBemPeriodo(codigo, Fim + 1).Count(), 0);
}

TEST_F(Bens, AFailedSaveLeavesNothing)
{
    const IBem bem = BemPeloCodigo(CriarBem());
    const IAlocacao nova = bem->ContasContabeis.Last()->Sucessora(Dia);
    bem->ContasContabeis.Add(nova);
    // The first charge is valid and only the last names an asset that does not exist, so the save
    // fails after it has work to undo.
    for (int i = 0; i < 2; ++i)
        bem->EncargosContabeis.Add(nova->NovoEncargo(*bem->Configuracoes.Last(), 1, 5, Inicio, Fim));
    bem->EncargosContabeis.Last()->CodigoBem = 999;
    EXPECT_TRUE(
        Recusa([&] { SalvarAlteracoes(bem); }).startsWith("TnPatRepositorioBem - Erro ao salvar alterações:Erro ao gravar os encargos! "));
    // The 1 is the allocation from CriarBem: neither its successor nor the valid charge remains.
    EXPECT_EQ(PegarQtdRegistro("PATBEMCONTACONTABIL") + PegarQtdRegistro("PATENCCONTACONTABIL"), 1);
}

TEST_F(Bens, AnAssetComesWithAllItsParts)
{
    const int64_t codigo = CriarBem();
    // The row given 6 is of an unknown method and is dropped, so three configurations come back.
    // They are ordered by book, which puts the one of book 2 last although it was stored before
    // the production one.
    Configurar(codigo, 6, 1, Compra, "VIDAUTIL", {4});
    Configurar(codigo, 5, 2, Compra, "VIDAUTIL", {4});
    InsertRegistro("PATCFGBEMUNIDADEPRODUZIDA", "CODIGOCFGBEM, DATACFG, UNIDADESPRODUZIDAS",
                   {Configurar(codigo, 4, 1, Compra, "PRODUCAOTOTALUNIDADES, VALORSOCIETARIO", {100, 1000}), Compra, 7});
    DarCredito(codigo, 2, Inicio, Fim);
    const IBem bem = BemPeloCodigo(codigo);
    ASSERT_EQ(bem->Configuracoes.Count(), 3);
    // Charge by units produced: value 1000 over a total of 100 units is 10 a unit, times the 7
    // units dated Compra, gives 70.
    EXPECT_EQ(bem->Configuracoes.GetItem(1)->CalcularValorEncargo(*bem->ContasContabeis.Last(), Compra), 70);
    EXPECT_EQ(std::pair(bem->Configuracoes.Last()->TipoDepreciacao, bem->Configuracoes.Last()->DataAquisicao),
              std::pair(ntdSaldoCrescente, Compra));
    EXPECT_EQ(std::tuple(bem->FormaControleEncargo, bem->ContasContabeis.DataInicialUtilizacao, bem->Dacon->NumeroBem),
              std::tuple(2, Compra, codigo));
    EXPECT_EQ(TnPatRepositorioConfiguracao::ConfiguracoesFiscaisBem(codigo).size(), 1u);
    EXPECT_EQ(TnPatRepositorioAlocacao::AlocacaoContabil(bem->ContasContabeis.Last()->IDAlocacao)->CodigoAlocacao, 100);
    // The allocation began before Dia and counts only because it is open. Once it has a final
    // date, the same call finds nothing.
    EXPECT_EQ(TnPatRepositorioAlocacao::AlocacoesContabeisBem(codigo, Dia).Count(), 1);
    Executar("update PATBEMCONTACONTABIL set DATAFINAL = ?", {Dia});
    EXPECT_EQ(TnPatRepositorioAlocacao::AlocacoesContabeisBem(codigo, Dia).Count(), 0);

    // Without allocations there is no write-off to derive the situation from, so saving must leave
    // the 4 alone.
    Executar("delete from PATBEMCONTACONTABIL");
    Executar("update PATBEM set SITUACAO = 4");
    SalvarAlteracoes(BemPeloCodigo(codigo));
    EXPECT_EQ(Linhas("select SITUACAO from PATBEM"), "4");
    EXPECT_EQ(BemPeloCodigo(999)->GetCodigoBem(), 0);
}

// One set of parameters serves both requests, each reading its own names. Each conversion also
// writes a control row with its own date, so the order of the two calls decides which gets key 1.
TEST_F(Bens, ARequestStoresItsControlOrRaises)
{
    TnpqPowerParam params;
    for (const auto &[nome, valor] : {std::pair<const char *, Variant>{"pDatabaixa", Dia},
                                      {"pValor", 2.5},
                                      {"pTipoBaixa", 3},
                                      {"pBaixa", 0},
                                      {"pSumaria", "x"},
                                      {"pQuantidade", 4},
                                      {"pDataTransferencia", Fim},
                                      {"pCodigoEmpresa", 1},
                                      {"pCodigoEstab", 2},
                                      {"pContaCTB", 200},
                                      {"pCodigoCentroCusto", 5},
                                      {"pCodigoLocalFisico", 6},
                                      {"pRelacionarDoc", "1"}})
        params.AddParam(nome) = valor;
    const IBaixaInfo baixa = TBaixaFactory::npqPowerParamToBaixaInfo(params);
    EXPECT_EQ(std::tuple(baixa->Quantidade, baixa->Valor, baixa->TipoBaixa, baixa->Baixa), std::tuple(4, 2.5, 3, 0));
    const ITransferenciaInfo t = TTransferenciaFactory::npqPowerParamToTransferenciaInfo(params);
    EXPECT_EQ(std::tuple(t->CodigoEstab, t->ContaCtb, t->CentroCusto, t->LcoalFisico, t->RelacionarDoc), std::tuple(2, 200, 5, 6, true));
    EXPECT_EQ(Linhas("select * from PATCONTROLEOPERACAO order by 1"), "1,10/03/2024; 2,31/03/2024");

    nDMConexao.EsquecerComandos();
    // The trigger forces the key 1, already taken by the write-off's control, so the insertion
    // breaks the primary key and the error must reach the caller.
    Executar("create trigger OCUPADO for PATCONTROLEOPERACAO before insert as begin new.CODIGOCONTROLEOPERACAO = 1; end");
    EXPECT_THROW(TControleOperacaoFactory::NovoControleOperacao(Dia), EDatabaseError);
}

TEST_F(Bens, AListedInstalmentIsSharedOnlyWithinItsEstablishment)
{
    // March has 31 days and the quota is 310, so a day is worth 10, both end days counted. From
    // the 16th on, 16 days give 160; up to the 10th, 10 days give 100. An end after the month is
    // cut to its last day, giving 310 again. A transfer from another establishment is not shared,
    // even when it begins on the 10th.
    const struct {
        Variant Transferida, DeEstab;
        TDateTime De, Ate;
        double Quota;
    } casos[] = {{{}, {}, Dia, {}, 310},
                 {1, 1, Dia, {}, 310},
                 {1, {}, Inicio + 15, {}, 160},
                 {1, {}, Compra, Dia, 100},
                 {1, {}, Compra, Fim + 9, 310}};
    for (const auto &caso : casos) {
        // RDB$DATABASE has exactly one row, which makes it a source for a made-up listing. The
        // casts give the parameters a type, which Firebird cannot infer in a select list.
        const auto linha = ExecutarSQL(
            "select cast(? as integer) TemTransferencia, cast(? as integer) TemTransferenciaDeEstab, cast(? as date) DATAINICIALCC, "
            "cast(? as date) DATAFINALCC, date '2024-03-01' Periodo, 310 QuotaMensal, 1 CodigoEstab, 100 ContaCtb, 3 Parcela, 1.65 AliqPis, 7.6 AliqCofins, "
            "31 ValorPis, 62 ValorCofins, 930 ValorApropriado, 50 CDSituaTributPIS, 51 CDSituaTributCOFINS, 12 QuantidadeParcelas from RDB$DATABASE",
            {caso.Transferida, caso.DeEstab, caso.De, caso.Ate});
        const IDACONCredito c = TnPatFactoryDACON::CarregarDaconCreditoAtravesDataset(TnPatFactoryDACON::DACONBemVazio(), *linha);
        // Both credits shrink by the same share as the quota: 31 and 62 are a tenth and a fifth of
        // 310. The final date stays the month's end even where the allocation ends earlier.
        EXPECT_EQ(std::tuple(c->QuotaMensal, c->CreditoPis, c->CreditoCofins, c->DataFinal),
                  std::tuple(caso.Quota, caso.Quota / 10, caso.Quota / 5, Fim));
    }
}

}
