/*
 * Runs write-offs, transfers, invoices and splits against a test database and compares the rows
 * they leave. Movements adds ready-made assets, requests and readers of the tables to the Bens
 * fixture; Split adds an asset of three units and a data set of lines. Expected texts join columns
 * by commas and rows by semicolons. Codes count up from 1 within a test, so the literal codes of
 * assets and movements depend on the order of the calls before them.
 */
#include "nBensDeTeste.h"
#include "nDateUtil.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"
#include "nPatServicosBaixa.h"
#include "nPatServicosDACON.h"
#include "nPatServicosDesmembramento.h"
#include "nPatServicosDocumentoFiscal.h"
#include "nPatServicosTransferencia.h"
#include "nPrograma.h"
#include <QScopedValueRollback>

using namespace nPatRepositorios;
using namespace nPatServicos;
using namespace nPatServicosBaixa::TnPatServicosBaixa;
using namespace nPatServicosDocumentoFiscal::TnPatServicosDocumentoFiscal;
using namespace nPatServicosTransferencia::TnPatServicosTransferencia;

namespace {

struct Movements : Bens {
    inline static const TDateTime Maio = EncodeDate(2021, 5, 10);

    // An asset with its charges made: 1000 over 120 months from Compra, which Encargos gives as
    // "120,1000". CriarBem alone is enough where charges play no part.
    static int64_t Depreciado(double valor = 1000)
    {
        const int64_t bem = CriarBem(valor);
        TnPatServicos::RegerarEncargos(bem, Compra);
        return bem;
    }
    /// Without a value, all of it.
    static IBaixaInfo Baixa(TDateTime data, double valor = 0, int tipo = nteVenda)
    {
        return std::make_shared<TBaixaInfo>(
            TBaixaInfo{data, 4, valor, tipo, valor == 0, "", TControleOperacaoFactory::NovoControleOperacao(data)});
    }
    // By default to establishment 2 and account 200. Each request gets an operation control of its
    // own, which uses up a movement code even if the request is then refused.
    static ITransferenciaInfo Transferencia(TDateTime data, int estab = 2, bool documento = false)
    {
        return std::make_shared<TTransferenciaInfo>(
            TTransferenciaInfo{data, 1, estab, 200, 0, 0, documento, TControleOperacaoFactory::NovoControleOperacao(data)});
    }
    static QString Alocacoes()
    {
        return Linhas(
            "select CODIGOESTAB, CONTACTB, DATAINICIAL, DATAFINAL, VALOR from PATBEMCONTACONTABIL order by CODIGOBEMCONTACONTABIL");
    }
    /// Person 8 has the registration of establishment 1.
    static void PessoaDaMatriz()
    {
        Executar("update ESTAB set TIPOINSCR = 2, INSCRFEDERAL = '11.222.333/0001-81' where CODIGOESTAB = 1");
        Pessoa(8, 2, "11.222.333/0001-81");
    }
    static QString Documentos()
    {
        // The left join starts from the documents, so one without a link would still show. An
        // empty result proves that neither document nor link was stored.
        return Linhas(
            "select R.CODIGOBEM, R.TIPODOCUMENTO, R.CODIGOCONTROLEOPERACAO, D.CODIGOPESSOA, D.NUMERONF from LCTODOCUMENTOFISCAL D "
            "left join PATBEMDOCUMENTOFISCAL R on R.CODIGODOCUMENTOFISCAL = D.CODIGODOCUMENTOFISCAL order by 1");
    }
    static void Aglutinar(int64_t bem) { InsertRegistro("PATAGLUTINACAO", "CODIGOAGLUTINACAO, CODIGOBEM", {bem, bem}); }
};

TEST_F(Movements, APartialWriteOffAndItsCancellation)
{
    const int64_t bem = Depreciado();
    DarCredito(bem, 4, Compra, EncodeDate(2023, 12, 31));
    nPatServicosDACON::TnPatServicosDACON::GerarCreditosDaconBem(bem);
    EfetuarBaixa(bem, Baixa(Maio, 400), SemDocumento);
    EXPECT_EQ(Alocacoes(), "1,100,01/01/2020,10/05/2021,1000; 1,100,11/05/2021,,600");
    EXPECT_EQ(PegarQtdRegistro("PATENCCONTACONTABIL", "TIPOENCARGO = 3"), 1);
    // Over 48 months 1000 gives 20.83 and 600 gives 12.5. January 2020 is instalment 1, so 17 is
    // May 2021, still at the full rate, and 18 is June, the first at the lower one.
    EXPECT_EQ(Linhas("select PERIODO, QUOTAMENSAL from PATCREDITODACON where PARCELA in (17, 18, 47) order by 1"),
              "01/05/2021,20.83; 01/06/2021,12.5; 01/11/2023,12.5");

    CancelarBaixa(bem, 1);
    EXPECT_EQ(Alocacoes(), "1,100,01/01/2020,,1000");
    EXPECT_EQ(Encargos(), "120,1000");
    EXPECT_EQ(PegarQtdRegistro("PATCREDITODACON"), 48);
}

// Three parts of 300 go in May, June and July, one unit each, and leave 100 for a last write-off
// without a value. An excess of units is refused first and must not disturb the sales that follow.
TEST_F(Movements, AnAssetIsSoldPieceByPiece)
{
    const int64_t bem = Depreciado();
    const IBaixaInfo demais = Baixa(Maio, 400);
    demais->Quantidade = 11;
    EXPECT_TRUE(Recusa([&] { EfetuarBaixa(bem, demais, SemDocumento); }).contains("quantidade"));
    for (const int mes : {0, 1, 2}) {
        const IBaixaInfo parte = Baixa(IncMonth(Maio, mes), 300);
        parte->Quantidade = 1;
        EXPECT_EQ(Recusa([&] { EfetuarBaixa(bem, parte, SemDocumento); }), "") << mes;
    }
    EXPECT_EQ(Linhas("select VALOR from PATBEMCONTACONTABIL where DATAFINAL is null"), "100");
    EXPECT_EQ(Recusa([&] { EfetuarBaixa(bem, Baixa(IncMonth(Maio, 3)), SemDocumento); }), "");
}

TEST_F(Movements, APostedMonthKeepsItsMovements)
{
    const int64_t vendido = Depreciado(), transferido = Depreciado(), parado = Depreciado();
    EfetuarBaixa(vendido, Baixa(Maio), SemDocumento);
    EFetuarTranferencia(transferido, Transferencia(Maio));
    Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAINICIAL", {1, EncodeDate(2021, 5, 1)});
    EXPECT_TRUE(Recusa([&] { CancelarBaixa(vendido, 1); }).contains("períodos contabilizados"));
    // The asset stands in 2 by now, but was in 1 until the transfer's own day, which is enough for
    // a refusal.
    EXPECT_TRUE(Recusa([&] { CancelarTransferencia(transferido, 2); }).contains("existem contabilizações"));
    EXPECT_EQ(Recusa([&] { CancelarBaixa(vendido, 99); }), "Este movimento não existe mais.");
    Executar("update PATPERIODOCONTABILIZADO set CODIGOESTAB = 2"); // where it goes to
    EXPECT_TRUE(Recusa([&] { EFetuarTranferencia(parado, Transferencia(Maio)); }).contains("existem contabilizações"));
    Executar("delete from PATPERIODOCONTABILIZADO");
    EXPECT_EQ(Recusa([&] { CancelarTransferencia(transferido, 2); }), "");
}

TEST_F(Movements, ATransferAndItsCancellation)
{
    const int64_t bem = Depreciado();
    EFetuarTranferencia(bem, Transferencia(Maio));
    EXPECT_EQ(Alocacoes(), "1,100,01/01/2020,10/05/2021,1000; 2,200,11/05/2021,,1000");
    // Besides type 1 there is one charge of type 4 on the account that is left and one of type 5
    // on the account that is entered.
    EXPECT_EQ(Linhas("select TIPOENCARGO, CONTACTB from PATENCCONTACONTABIL where TIPOENCARGO > 1 order by 1"), "4,100; 5,200");
    CancelarTransferencia(bem, 1);
    EXPECT_EQ(Encargos("CONTACTB = 100"), "120,1000");
}

TEST_F(Movements, ALoadedAssetIsMovedInMemoryOnly)
{
    const int64_t codigo = Depreciado();
    // Two copies of the same asset, moved independently of each other; the stored charges read at
    // the end show neither movement.
    const IBem vendido = TnPatRepositorioBem::BemPeloCodigo(codigo), transferido = TnPatRepositorioBem::BemPeloCodigo(codigo);
    EfetuarBaixa(vendido, Baixa(Maio));
    EFetuarTranferencia(transferido, Transferencia(Maio));
    EXPECT_EQ(vendido->EncargosContabeis.Last()->TipoEncargo, nteVenda);
    EXPECT_EQ(transferido->EncargosContabeis.Last()->TipoEncargo, nteTransfEntrada);
    EXPECT_EQ(Encargos(), "120,1000");
}

TEST_F(Movements, WhatIsRefusedAndInWhichOrder)
{
    const int64_t vendido = CriarBem(), aglutinado = CriarBem(), transferido = CriarBem(), solto = CriarBem(), livre = CriarBem();
    EfetuarBaixa(vendido, Baixa(Maio, 0, nteDevolucao), SemDocumento);
    Aglutinar(aglutinado);
    EFetuarTranferencia(transferido, Transferencia(Maio));
    LimpaRegistro("PATBEMCONTACONTABIL", "CODIGOBEM = ?", {solto});
    // Posted after the movements above, which it would otherwise refuse.
    Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAINICIAL", {1, EncodeDate(2021, 5, 1)});
    // Where two reasons apply, the row shows which comes first: for an asset returned on 10 May
    // and asked about the 9th, a write-off names the earlier one, a transfer the later movement.
    // With May posted in 1, Maio + 21 is 31 May and still refused, Maio + 22 is 1 June and free.
    // The transferred asset stands in 2, so that posting doesn't hold it.
    const struct {
        int64_t Bem;
        TDateTime Data;
        const char *Baixa, *Transferencia; ///< part of the refusal; empty for none
    } casos[] = {
        {99, Maio, "não existe", "não existe"},
        {solto, Maio, "não está alocado", "não está alocado"},
        {vendido, Maio + 40, "já está baixado completamente", "já está baixado!"},
        {vendido, Maio - 1, "já está baixado completamente", "data posterior"},
        {aglutinado, Compra - 1, "inferior a data de aquisição", "foi aglutinado"},
        {aglutinado, Maio, "foi aglutinado", "foi aglutinado"},
        {livre, Compra - 1, "inferior a data de aquisição", "anterior a data de aquisição"},
        {livre, Compra, "períodos contabilizados", "existem contabilizações"},
        {livre, Maio + 21, "períodos contabilizados", "existem contabilizações"},
        {livre, Maio + 22, "", ""},
        {transferido, Maio - 1, "possúi movimentação", "data posterior"},
        {transferido, Maio, "", " Não são permitidas duas"},
    };
    for (const auto &caso : casos) {
        const IBem bem = TnPatRepositorioBem::BemPeloCodigo(caso.Bem);
        for (const auto &[recusa, esperada] : {std::pair{Recusa([&] { ValidarBaixa(bem, Baixa(caso.Data)); }), caso.Baixa},
                                               {Recusa([&] { ValidarTranferencia(bem, Transferencia(caso.Data)); }), caso.Transferencia}})
            EXPECT_TRUE(*esperada ? recusa.contains(esperada) : recusa.isEmpty()) << esperada << " / " << recusa.toStdString();
    }
    EXPECT_TRUE(Recusa([&] { EfetuarBaixa(livre, Baixa(Dia, 1000.01), SemDocumento); }).contains("1.000,00"));
    EXPECT_NE(Recusa([&] { EFetuarTranferencia(vendido, Transferencia(Dia)); }), "");
}

TEST_F(Movements, ALateFailureLeavesNothingOfAMovement)
{
    const int64_t bem = Depreciado();
    DarCredito(bem, 4, Compra, EncodeDate(2023, 12, 31));
    PessoaDaMatriz();
    Documento("SAI", 1);
    nDMConexao.EsquecerComandos();
    // No instalment is numbered below 0, so the first credit that is written breaks the movement
    // late, when other rows have already changed.
    Executar("alter table PATCREDITODACON add check (PARCELA < 0)");
    EXPECT_THROW(EfetuarBaixa(bem, Baixa(Maio), 1), EDatabaseError);
    EXPECT_THROW(EFetuarTranferencia(bem, Transferencia(Maio)), EDatabaseError);
    EXPECT_EQ(Alocacoes() + '|' + Encargos() + '|' + Documentos(), "1,100,01/01/2020,,1000|120,1000|");
}

TEST_F(Movements, TheInvoiceOfAWriteOffIsTheEstablishmentsOwn)
{
    Documento("SAI", 1);
    EXPECT_TRUE(Recusa([] { EfetuarBaixa(CriarBem(), Baixa(Maio), 1); }).startsWith("Não foi encontrada a pessoa"));
    EXPECT_TRUE(Recusa([] { EfetuarBaixa(1, Baixa(Maio), PedirDocumento); }).startsWith("Não foi encontrada a pessoa"));
    PessoaDaMatriz();
    EXPECT_TRUE(Recusa([] { EfetuarBaixa(1, Baixa(Maio), 2); }).contains("não existe"));
    // The three refused requests above used the movement codes 1 to 3, so these get 4 to 6. Loss,
    // sale and return give the document types 2, 1 and 4, while one document serves the three
    // assets.
    for (const int tipo : {ntePerda, nteVenda, nteDevolucao})
        EfetuarBaixa(CriarBem(), Baixa(Maio, 0, tipo), 1);
    EXPECT_EQ(Documentos(), "2,2,4,8,501; 3,1,5,8,501; 4,4,6,8,501");

    // The cancelled loss leaves its link behind, and the sale that follows takes it over: type 2
    // becomes 1, movement 4 becomes 7.
    CancelarBaixa(2, 4);
    EfetuarBaixa(2, Baixa(Maio), 1);
    // In the cloud neither movement gets an invoice, though one names a key and the other relates
    // one: the result has no row for their assets. The old value comes back when the test ends.
    const QScopedValueRollback nuvem(Programa().Cloud, true);
    EfetuarBaixa(1, Baixa(Maio), 1);
    EFetuarTranferencia(CriarBem(), Transferencia(Maio, 2, true));
    EXPECT_EQ(Documentos(), "2,1,7,8,501; 3,1,5,8,501; 4,4,6,8,501");
}

TEST_F(Movements, PartsThatAreSoldByOneInvoiceDontTakeItFromEachOther)
{
    Documento("SAI", 1);
    PessoaDaMatriz();
    const int64_t bem = CriarBem();
    // The second part finds the link of the first and leaves it alone, so the row keeps movement
    // 1.
    for (const int dia : {0, 1})
        EfetuarBaixa(bem, Baixa(Maio + dia, 100), 1);
    EXPECT_EQ(Documentos(), "1,1,1,8,501");
}

TEST_F(Movements, APurchaseInvoiceIsStoredOnce)
{
    Documento("ENT", 1);
    Executar("update LCTOFISENT set SERIENF = '1', ESPECIENF = 'NFFATURA'");
    CadastrarDocumentoFiscalPelaChave(1, CriarBem(), 1);
    CadastrarDocumentoFiscalPelaChave(1, CriarBem(), 1);
    EXPECT_THROW(CadastrarDocumentoFiscalPelaChave(1, 1, 2), Exception);
    EXPECT_EQ(Documentos(), "1,0,,7,501; 2,0,,7,501");
    EXPECT_EQ(PegarQtdRegistro("LCTODOCUMENTOFISCAL"), 1);
    // The stored sub-series is null, which a blank finds. A blank series finds nothing, as the
    // stored one is 1, and a text with quotes is searched for as it is.
    for (const auto &[serie, subSerie, codigo] : {std::tuple{"1", " ", 1}, {"", "", 0}, {"1", "1", 0}, {"' or ''='", "", 0}})
        EXPECT_EQ(EncontrarDocumento(7, 501, "NFFATURA", serie, subSerie).CODIGODOCUMENTOFISCAL, codigo);
}

TEST_F(Movements, ADocumentWhoseCodeIsTakenGetsTheNext)
{
    TDocumentoFiscal documento;
    documento.CODIGODOCUMENTOFISCAL = 40;
    EXPECT_EQ(SalvarDocumentoFiscal(documento), 40);
    // The code 40 is taken and the sequence lies behind it, so this gets 41; the update then
    // changes that row alone.
    EXPECT_EQ(SalvarDocumentoFiscal(documento), 41);
    documento.NUMERONF = 9;
    AtualizarDocumentoFiscal(documento);
    EXPECT_EQ(Linhas("select NUMERONF from LCTODOCUMENTOFISCAL order by CODIGODOCUMENTOFISCAL"), "0; 9");
    documento.CODIGODOCUMENTOFISCAL = 50;
    documento.CODIGOPESSOA = 99;
    EXPECT_THROW(SalvarDocumentoFiscal(documento), EDatabaseError);
}

/// Three units of 100.00 in all, in cost centre 5 and place 6.
struct Split : Movements {
    void SetUp() override
    {
        Movements::SetUp();
        bem = Depreciado(100);
        Cadastrar("CENTROCUSTO", {5, 8});
        Cadastrar("LOCALFISICO", {6, 9});
        Executar("update PATBEM set QUANTIDADE = 3, ADICAO = 2");
        Executar("update PATBEMCONTACONTABIL set QUANTIDADE = 3");
        // A pass fills the two tables of one kind, whose names and key columns differ just in that
        // word: where the asset stands, and one charge of 10.
        for (const auto &[tipo, codigo] : {std::pair{QString("CENTROCUSTO"), 5}, {"LOCALFISICO", 6}}) {
            Linha("PATBEM" + tipo, QString("CODIGOBEM%1, CODIGO%1, CODIGOBEM, CODIGOESTAB, DATAINICIAL, QUANTIDADE").arg(tipo),
                  {900, codigo, bem, 2, Maio, 3});
            Linha("PATENC" + tipo, QString("CODIGOENC%1, CODIGO%1, CODIGOBEM, TIPOENCARGO, VALOR").arg(tipo), {900, codigo, bem, 6, 10});
        }
        // The tests give the first five fields; the last two start empty and are filled by the
        // split.
        linhas.FieldDefs = {{"Quantidade", ftInteger}, {"ContaContabil", ftFloat}, {"CentroCusto", ftFloat}, {"LocalFisico", ftFloat},
                            {"Descrisao", ftString},   {"NovoCodigo", ftFloat},    {"DataUltimoEnc", ftDate}};
        linhas.CreateDataSet();
    }
    void Desmembrar(const std::vector<VariantList> &partes)
    {
        linhas.EmptyDataSet();
        for (const VariantList &parte : partes)
            linhas.AppendRecord(parte);
        nPatServicosDesmembramento::TnPatServicosDesmembramento::DesmembrarBemsAutomaticamente(bem, linhas);
    }
    int64_t bem = 0;
    TnClientDataSet linhas;
};

TEST_F(Split, TheLastPartTakesWhatIsLeft)
{
    Executar("update PATCFGBEM set ENCARGOACUMULADO = 30");
    Configurar(bem, 2, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {60, 100});
    DarCredito(bem, 5, Compra, Compra);
    nPatServicosDACON::TnPatServicosDACON::GerarCreditosDaconBem(bem);
    Documento("ENT", 1);
    CadastrarDocumentoFiscalPelaChave(1, bem, 1);
    for (const int item : {70, 71})
        Linha("PATHISTORICOCONVERSAO", "CODIGOHISTORICOCONVERSAO, CODIGOBEM, CODIGOPATRIMONIOOBJCTB", {item, bem, item});
    Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAFINAL", {1, EncodeDateTime(2020, 6, 30, 23, 59, 59)});
    Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAFINAL", {2, Maio});

    Desmembrar({{1, 100, 5, 6, "A"}, {1, 100, 5, 6, "B"}, {1, 100, 5, 6, "C"}});
    // A third of 100 is rounded to 33.33, and the last part gets 100 - 66.66 = 33.34. The new
    // assets keep the number and count ADICAO on from the old one's 2.
    EXPECT_EQ(Linhas("select CODIGOBEM, NUMEROBEM, ADICAO, DESCRISAO, VALOR from PATBEM order by 1"),
              "2,501,2,A,33.33; 3,501,3,B,33.33; 4,501,4,C,33.34");
    // Rounding can also leave the last part less: a month's 0.83 gives 0.28 twice and then 0.27.
    EXPECT_EQ(Linhas("select VALOR from PATENCCONTACONTABIL where DATAINICIAL = '2020-02-01' order by CODIGOBEM"), "0.28; 0.28; 0.27");
    EXPECT_EQ(Encargos(), "360,100");
    EXPECT_EQ(Linhas("select CODIGOESTAB, DATAINICIAL, VALOR from PATBEMCENTROCUSTO where CODIGOBEM = 4"), "2,10/05/2021,33.34");
    EXPECT_EQ(Linhas("select VALOR from PATENCCENTROCUSTO order by CODIGOBEM"), "10; 10; 10"); // the accumulated charge of each
    EXPECT_EQ(Linhas("select VALOR from PATENCLOCALFISICO order by CODIGOBEM"), "3.33; 3.33; 3.34");
    EXPECT_EQ(Linhas("select TIPODEPRECIACAO, PERCENTUALENCARGO, ENCARGOACUMULADO, VIDAUTIL, VALORSOCIETARIO from PATCFGBEM "
                     "where CODIGOBEM = 4 order by 1"),
              "1,10,10,,; 2,,,60,33.34");
    EXPECT_EQ(
        Linhas("select BASECALCULO, QUOTAMENSAL, VALORCOFINS from PATCFGDACON join PATCREDITODACON using (CODIGOBEM) where CODIGOBEM = 4"),
        "333.34,333.34,25.34");
    EXPECT_EQ(Documentos(), "2,0,,7,501; 3,0,,7,501; 4,0,,7,501");
    EXPECT_EQ(Linhas("select CODIGOPATRIMONIOOBJCTB from PATHISTORICOCONVERSAO"), "70; 70; 70");
    linhas.Last();
    EXPECT_EQ(linhas["NovoCodigo"].AsString() + ' ' + linhas["DataUltimoEnc"].AsString(), "4 30/06/2020");
}

TEST_F(Split, TheLaterOfBothPostedPeriodsCounts)
{
    Linha("PATPERIODOCONTABILIZADO", "CODIGOESTAB, DATAFINAL", {1, EncodeDate(2020, 6, 30)});
    Linha("PERIODOAPURADOPAT", "DATAINICIAL, DATAFINAL", {Compra, EncodeDate(2020, 9, 30)});
    Desmembrar({{3, 100, 0, 0, "A"}});
    // 30 September beats 30 June, though it comes from the other table. One line for the whole
    // quantity is a valid split.
    EXPECT_EQ(linhas["DataUltimoEnc"].AsString(), "30/09/2020");
}

TEST_F(Split, WhatIsInTheBooksStaysOnItsAccountAndBelongsToTheParts)
{
    Linha("LCTOCTB", "CODIGOESTAB, CHAVELCTOCTB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB", {1, 1, Dia, Dia, 500});
    Linha("PATTABELACTBLCTOCTB", "CODIGOBEM, CHAVELCTOCTB, PERIODO, VALOR", {bem, 1, Dia, 10});
    // With entries in the books, a part can't change its account. The refusal must leave the asset
    // whole, since the next split starts from it.
    EXPECT_TRUE(Recusa([&] { Desmembrar({{1, 100, 0, 0, "A"}, {3, 200, 0, 0, "B"}}); }).contains("Transferir Bem"));
    DarCredito(bem, 2, Compra, Dia);
    Executar("update PATCFGDACON set TIPOAPURACAO = 3");
    Desmembrar({{1, 100, 0, 0, "A"}, {3, 100, 0, 0, "B"}});
    EXPECT_EQ(Linhas("select TIPOAPURACAO from PATCFGDACON"), "3; 3");
    // The lines add up to 4 units against the asset's 3, and 4 is what counts: 10 * 1/4 = 2.5 and
    // 10 * 3/4 = 7.5.
    EXPECT_EQ(Linhas("select CODIGOBEM, PERIODO, VALOR from PATTABELACTBLCTOCTB order by 1"), "2,10/03/2024,2.5; 3,10/03/2024,7.5");
}

TEST_F(Split, APartOnAnotherAccountTakesItsChargesAlong)
{
    Desmembrar({{1, 100, 0, 0, "A"}, {2, 200, 0, 0, "B"}});
    // One of three units is worth 33.33 and two are worth 66.67. The charges are divided the same
    // way and go to the account of their part.
    EXPECT_EQ(Alocacoes(), "1,100,01/01/2020,,33.33; 1,200,01/01/2020,,66.67");
    EXPECT_EQ(Linhas("select CONTACTB, cast(sum(VALOR) as numeric(18,2)) from PATENCCONTACONTABIL group by 1 order by 1"),
              "100,33.33; 200,66.67");
    EXPECT_EQ(PegarQtdRegistro("PATBEMCENTROCUSTO") + PegarQtdRegistro("PATENCLOCALFISICO"), 0);
    EXPECT_TRUE(linhas["DataUltimoEnc"].IsNull());
}

TEST_F(Split, ARefusalLeavesTheAssetAsItWas)
{
    const VariantList boa{1, 100, 5, 6, "A"};
    // Centres 5 and 8 and places 6 and 9 exist, so 6 and 5 fail here. The valid line before them
    // shows that nothing of it remains either.
    EXPECT_TRUE(Recusa([&] { Desmembrar({boa, {2, 100, 6, 0, "B"}}); }).contains("centro de custo 6"));
    EXPECT_TRUE(Recusa([&] { Desmembrar({boa, {2, 100, 0, 5, "B"}}); }).contains("local físico 5"));
    EXPECT_TRUE(Recusa([&] { Desmembrar({}); }).contains("nenhum novo bem"));
    EXPECT_NE(Recusa([&] { Desmembrar({boa, {2, 100, 0, 0, QString(101, 'x')}}); }), "");
    EXPECT_EQ(Linhas("select CODIGOBEM from PATBEM") + '|' + Encargos(), "1|120,100");

    EfetuarBaixa(bem, Baixa(Maio), SemDocumento);
    EXPECT_TRUE(Recusa([&] { Desmembrar({boa}); }).contains("baixas ou transferências"));
}

TEST_F(Split, OneUnitIsSharedByTheLinesAndKeepsAllThatItHad)
{
    Executar("update PATBEM set QUANTIDADE = 1, CODIGOGRUPO = null, TIPOLANCAMENTOCONTABIL = 2, CHAVELCTOFISENT = null");
    Executar("update PATBEMCONTACONTABIL set QUANTIDADE = 1, CODIGOCENTROCUSTO = 8, CODIGOLOCALFISICO = 9");
    InsertRegistro("PATBEMGRUPODETALHE", "CODIGOBEM, CODIGODETALHE, VALOR", {bem, 1, "Azul"});
    Linha("LCTOBEM", "CODIGOESTAB, CHAVELCTOBEM, CODIGOBEM", {1, 1, bem});
    Desmembrar({{1, 100, 0, 0, "A"}, {3, 100, 5, 0, "B"}});
    // One unit is split into lines of 1 and 3. Their sum 4 is the divisor, which gives 25 and 75,
    // and the parts have four units where the asset had one.
    EXPECT_EQ(Linhas("select VALOR, QUANTIDADE, TIPOLANCAMENTOCONTABIL from PATBEM order by CODIGOBEM"), "25,1,2; 75,3,2");
    // 8 and 9 come from the asset's allocation and stand in for a 0 in the line; the second line's
    // own centre 5 replaces the 8 alone.
    EXPECT_EQ(Linhas("select CODIGOCENTROCUSTO, CODIGOLOCALFISICO from PATBEMCONTACONTABIL order by CODIGOBEM"), "8,9; 5,9");
    EXPECT_EQ(Linhas("select distinct CODIGOCENTROCUSTO, CODIGOLOCALFISICO from PATENCCONTACONTABIL order by 1"), "5,9; 8,9");
    EXPECT_EQ(Linhas("select CODIGOBEM, VALOR from PATBEMGRUPODETALHE order by 1"), "2,Azul; 3,Azul");
    // The details above are copied to both parts, but this row goes to the first alone.
    EXPECT_EQ(Linhas("select CODIGOBEM from LCTOBEM"), "2");
}

}
