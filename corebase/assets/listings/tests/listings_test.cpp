/*
 * Checks the asset listings, the PIS/COFINS credit listings and the auditors against a test
 * database. A test creates assets, gives them charges, configurations or allocations by direct
 * inserts or through the services, and compares what is read back, mostly joined into one text.
 * Assets get the codes 1, 2, 3 in the order they are created, with NUMEROBEM 500 higher, and the
 * expected texts rely on this. The auditor tests run on the same fixture under a second name.
 */
#include "nBensDeTeste.h"
#include "nDateUtil.h"
#include "nPatFactoryAuditoria.h"
#include "nPatListagens.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"
#include "nPatServicosBaixa.h"
#include "nPatServicosDACON.h"
#include "nPatServicosTransferencia.h"

using namespace nPatFactoryAuditoria::TnPatFactoryAuditoria;
using namespace nPatRepositorios;
using namespace nPatServicos::TnPatServicos;
using namespace nPatServicosDACON::TnPatServicosDACON;
using namespace nPatServicosEncargo::TnPatServicosEncargo;

namespace {

/// Accounts 100 and 200 stand below 12, and 300 beside it.
struct Listings : Bens {
    inline static const TDateTime Abril = EncodeDate(2020, 4, 10), FimDeAbril = EncodeDate(2020, 4, 30);

    void SetUp() override
    {
        Bens::SetUp();
        for (const auto &[conta, classificacao] : {std::pair{12, "1.2"}, {100, "1.2.01"}, {200, "1.2.02"}, {300, "1.3.01"}})
            Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {conta, classificacao, conta == 12 ? 1 : 2, "Bens"});
    }
    /// On account 100, cost centre 5 and place 6.
    static void Encargo(int64_t bem, int tipo, TDateTime dia, double valor, int metodo = 1, int livro = 1, int conta = 100)
    {
        // Start and end are the same day, so one date decides every condition on the period.
        // metodo and livro choose the book: 1, 1 is Fiscal, 2, 1 Societario and 2, 2 Justo.
        Linha(
            "PATENCCONTACONTABIL",
            "CODIGOENCCONTACONTABIL, CODIGOBEM, CODIGOESTAB, CONTACTB, CODIGOCENTROCUSTO, CODIGOLOCALFISICO, DATAINICIAL, DATAFINAL, VALOR, "
            "TIPOENCARGO, TIPODEPRECIACAO, TIPOCONFIGURACAO",
            {PegarProximaSequence("GEN_CODIGOENCCONTACONTABIL"), bem, 1, conta, 5, 6, dia, dia, valor, tipo, metodo, livro});
    }
    static void Transferir(int64_t bem, int estab, int conta)
    {
        // An account of 0 leaves the asset on the one it has, as the move to establishment 2
        // further down shows.
        nPatServicosTransferencia::TnPatServicosTransferencia::EFetuarTranferencia(
            bem,
            std::make_shared<TTransferenciaInfo>(
                TTransferenciaInfo{Abril, 1, estab, conta, 0, 0, false, TControleOperacaoFactory::NovoControleOperacao(Abril)}));
    }
    static int64_t ComCredito()
    {
        const int64_t bem = CriarBem();
        // The credit spreads over the twelve months of 2020 in instalments of 83.33.
        DarCredito(bem, 2, Compra, EncodeDate(2020, 12, 31));
        GerarCreditosDaconBem(bem);
        return bem;
    }
    static void Comprado(int64_t bem, int tipo = 0)
    {
        const int64_t documento = PegarProximaSequence("GEN_CODIGODOCUMENTOFISCAL");
        InsertRegistro("LCTODOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, CODIGOPESSOA, NUMERONF", {documento, 7, 40 + documento});
        InsertRegistro("PATBEMDOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL, CODIGOBEM, TIPODOCUMENTO", {documento, bem, tipo});
    }
    static QString Texto(const TnListagem &linhas, const QString &colunas)
    {
        QStringList todas;
        // Reading moves the data set to its end, so a listing can be turned into text once. A null
        // comes out as nothing between the commas.
        for (; !linhas->Eof(); linhas->Next()) {
            QStringList valores;
            for (const QString &coluna : colunas.split(';'))
                valores << (*linhas)[coluna].AsVariant().AsString();
            todas << valores.join(',');
        }
        return todas.join("; ");
    }
    /// Establishment, account and quota.
    static QString Texto(const TnCreditos &creditos)
    {
        QStringList todos;
        for (const IDACONCredito &credito : creditos)
            todos << QString("%1,%2,%3").arg(credito->CodigoEstab).arg(credito->ContaCtb).arg(credito->QuotaMensal);
        return todos.join("; ");
    }
};

TEST_F(Listings, WhichAssetsAreActive)
{
    // In order of code: an allocation that ends on the reference day, one that begins the day
    // after, one that ended the day before, an asset in PATAGLUTINACAO and one still open. 1 and 5
    // should remain.
    const int64_t termina = CriarBem(), futuro = CriarBem(1000, 10, FimDeAbril + 1), terminou = CriarBem(), aglutinado = CriarBem(),
                  aberto = CriarBem();
    for (const auto &[bem, fim] : {std::pair{termina, FimDeAbril}, {terminou, FimDeAbril - 1}})
        UpDateValorCampo("PATBEMCONTACONTABIL", "DATAFINAL", fim, "CODIGOBEM = ?", {bem});
    InsertRegistro("PATAGLUTINACAO", "CODIGOAGLUTINACAO, CODIGOBEM", {1, aglutinado});
    Cadastrar("CENTROCUSTO", {5});
    Cadastrar("LOCALFISICO", {6});
    // Asset 5 gets values that no other asset has, so each filter below can single it out.
    Executar(
        "update PATBEMCONTACONTABIL set CODIGOESTAB = 2, CONTACTB = 200, CODIGOCENTROCUSTO = 5, CODIGOLOCALFISICO = 6 where CODIGOBEM = 5");
    for (const int64_t bem : {termina, futuro, aberto})
        Comprado(bem);
    // A link of kind 3 must not make asset 5 appear twice among the invoices.
    Comprado(aberto, 3);

    for (const auto listar : {ListaBensAtivosPeriodo, ListaDocumentoFisBensAtivosPeriodo}) {
        EXPECT_EQ(Texto(listar(FimDeAbril, "1", " ", "", "", "", 0), "CODIGOBEM"), "1; 5");
        EXPECT_EQ(Texto(listar(FimDeAbril, "2..9", "", "", "", "", 0), "CODIGOBEM"), "");
        for (int i = 0; i < 5; ++i) {
            // Fills one filter per pass and leaves the rest blank; the fifth pass uses the asset
            // number instead.
            const auto so = [&](int qual, const char *lista) { return i == qual ? lista : ""; };
            EXPECT_EQ(Texto(listar(FimDeAbril, "", so(0, "2"), so(1, "200"), so(2, "5"), so(3, "6"), i == 4 ? 505 : 0), "CODIGOBEM"), "5")
                << i;
        }
    }
    // Abril is the 10th, when asset 3 was still in force. It is missing because the comparison
    // looks at the month's last day.
    EXPECT_EQ(Texto(ListarEncargosComparativos("1", "", "", Abril, 0), "CODIGOBEM"), "1; 5");
    EXPECT_EQ(Texto(ListarEncargosComparativos("", "", "", Abril, 501), "CODIGOBEM"), "1");
    EXPECT_EQ(Texto(ListarEncargoComparativoDepreciacao("", "", "", Compra, Abril, "502..505"), "CODIGOBEM;DESCRICAO"), "5,Torno");
}

TEST_F(Listings, TheThreeBooksSideBySide)
{
    // A rate of 0 gives the second asset no configuration, so its value of 500 shows in the fiscal
    // book alone, without a rate.
    const int64_t bem = CriarBem(), semTaxa = CriarBem(500, 0);
    Configurar(bem, 1, 1, Abril, "PERCENTUALENCARGO", {20});
    Configurar(bem, 2, 1, Dia, "VALORSOCIETARIO, PERCENTUALENCARGO", {900, 99});
    // Both start on the same day, so the higher configuration code decides and 800 is the value.
    for (const int valor : {700, 800})
        Configurar(bem, 2, 2, Compra, "VALORSOCIETARIO", {valor});
    // Fiscal up to 30 April: 100 + 10 - 55 = 55. The charge of 1 falls a day late, and the month's
    // column has the 10 without the write-off.
    Encargo(bem, 6, Compra, 100);
    Encargo(bem, 1, FimDeAbril, 10);
    Encargo(bem, 1, FimDeAbril + 1, 1);
    Encargo(bem, 3, Abril, 55);
    Encargo(bem, 1, Abril, 20, 2, 1);
    Encargo(bem, 1, Compra, 30, 2, 2);
    Encargo(semTaxa, 1, Abril, 4);

    const QString colunas = "Valor;ValorSocietario;ValorJusto;EncargoFiscal;EncargoSocietario;EncargoJusto";
    EXPECT_EQ(
        Texto(ListaBensAtivosPeriodo(FimDeAbril, "", "", "", "", "", 0), colunas + ";PERCENTUALENCARGO;EncargoFiscalMes;EncargoJustoMes"),
        "1000,900,800,55,20,30,20,10,; 500,0,0,4,,,,4,");
    EXPECT_EQ(Texto(ListarEncargosComparativos("", "", "", Abril, 0), colunas), "1000,900,800,55,20,30; 500,0,0,4,,");
    // The range starts at noon on the 10th, yet the 20 charged that day is in. The 55 isn't
    // subtracted and the opening 100 lies before, which leaves 10.
    EXPECT_EQ(Texto(ListarEncargoComparativoDepreciacao("", "", "", Abril + 0.5, Abril, "501"), colunas), "1000,900,800,10,20,");
}

TEST_F(Listings, WhoseChargesReachTheValueInTheRange)
{
    const int64_t um = CriarBem(), outro = CriarBem(), vendido = CriarBem();
    Configurar(um, 2, 2, Compra, "VALORSOCIETARIO", {50});
    // Less the residual value, 60 - 10 = 50 has to be reached.
    for (const int64_t bem : {um, outro})
        Configurar(bem, 2, 1, Compra, "VALORSOCIETARIO, VALORRESIDUAL", {60, 10});
    // Two different values make the query measure against all charges of the book, here 50, where
    // 70 couldn't be reached.
    Configurar(outro, 2, 1, Abril, "VALORSOCIETARIO", {70}); // a review, of which no month is left
    // 999 + 1 reaches 1000 on the range's last day, while in the Societario book this asset gets
    // there on Dia, which is after it.
    Encargo(um, 1, Abril - 1, 999);
    Encargo(um, 1, Abril, 1);
    Encargo(um, 1, Dia, 50, 2, 1);
    Encargo(um, 1, Abril, 50, 2, 2);
    Encargo(outro, 1, Abril, 999);
    Encargo(outro, 1, Dia, 1);
    Encargo(outro, 1, Abril, 50, 2, 1);
    // Fully charged, then written off, this one nets to 0. Its allocation still counts on the day
    // it ends, so the total has to keep it out.
    Encargo(vendido, 1, Compra, 1000);
    Encargo(vendido, 3, Abril, 1000);
    UpDateValorCampo("PATBEMCONTACONTABIL", "DATAFINAL", Abril, "CODIGOBEM = ?", {vendido});
    EXPECT_EQ(Texto(ListaBensTotalmenteDepreciadosFiscal(Compra, Abril, "1", "1", "100"), "CODIGOBEM;DESCRCONTA"), "1,1.2.01 - Bens");
    EXPECT_EQ(Texto(ListaBensTotalmenteDepreciadosSocietario(Compra, Abril, "", "", ""), "CODIGOBEM;CLASSIFCONTA"), "2,1.2.01");
    EXPECT_EQ(Texto(ListaBensTotalmenteDepreciadosJusto(Compra, Abril, "", "", ""), "CODIGOBEM"), "1");
    EXPECT_EQ(Texto(ListaBensTotalmenteDepreciadosJusto(Compra, Abril, "", "2", ""), "CODIGOBEM"), "");
}

TEST_F(Listings, ASoldPartIsInNoListing)
{
    const int64_t bem = CriarBem(1200);
    Configurar(bem, 2, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {120, 900});
    DarCredito(bem, 2, Compra, EncodeDate(2020, 12, 31));
    RegerarEncargos(bem, Compra);
    const TDateTime junho = EncodeDate(2020, 6, 10), julho = EncodeDate(2020, 7, 31);
    nPatServicosBaixa::TnPatServicosBaixa::EfetuarBaixa(
        bem,
        std::make_shared<TBaixaInfo>(TBaixaInfo{junho, 4, 400, nteVenda, 0, "", TControleOperacaoFactory::NovoControleOperacao(junho)}),
        nPatServicosBaixa::TnPatServicosBaixa::SemDocumento);
    const QString colunas = "QUANTIDADE;Valor;ValorSocietario;EncargoFiscal;EncargoSocietario;EncargoFiscalMes";
    // Of 1200, 800 is left, so Societario shows 900 * 800 / 1200 = 600. Its monthly 900 / 120 =
    // 7.5 shrinks to 5 in the same way, which makes 35 in seven months.
    EXPECT_EQ(Texto(ListaBensAtivosPeriodo(julho, "", "", "", "", "", 0), colunas), "7,800,600,46.66,35,6.66");
    EXPECT_EQ(Texto(ListaEncargosContabeisPeriodo(julho, "", "", "", 1, 0), "SALDO"), "46.66");
    // June's instalment of 83.33 still covers both parts, a third for the 400 sold and two thirds
    // for the 800 kept; July has the second alone.
    EXPECT_EQ(Texto(CreditosDaconPeriodo(1, 1, junho, 0)), "1,100,27.78; 1,100,55.55");
    EXPECT_EQ(Texto(CreditosDaconPeriodo(1, 1, julho, 0)), "1,100,55.55");

    // Two halves of an odd cent are one, and no noise keeps a spent asset out.
    Executar("update PATCREDITODACON set VALORPIS = 4.13");
    // The allocations now meet in mid-June with 15 days each, so 4.13 splits into 2.065 twice;
    // rounding each up would make 4.14.
    Executar("update PATBEMCONTACONTABIL set DATAFINAL = '2020-06-15' where DATAFINAL is not null");
    Executar("update PATBEMCONTACONTABIL set DATAINICIAL = '2020-06-16' where DATAFINAL is null");
    double pis = 0;
    for (const IDACONCredito &credito : CreditosDaconPeriodo(1, 1, junho, 0))
        pis += credito->CreditoPis;
    EXPECT_DOUBLE_EQ(pis, 4.13);
    EXPECT_EQ(Texto(ListaBensTotalmenteDepreciadosFiscal(Compra, EncodeDate(2030, 1, 31), "", "", ""), "CODIGOBEM;VALOR"), "1,800");
}

TEST_F(Listings, AReviewedValueIsLeftFromItsFirstMonthOn)
{
    const int64_t bem = CriarBem(1200, 0);
    const TDateTime julho = EncodeDate(2020, 7, 1);
    Configurar(bem, 2, 1, Compra, "VIDAUTIL, VALORSOCIETARIO", {120, 1200});
    // Six months at 1200 / 120 = 10 make 60; July adds 2000 / 100 = 20. The value becomes 2000 +
    // 60, since the review states what was left at that point.
    Configurar(bem, 2, 1, julho, "VIDAUTIL, VALORSOCIETARIO", {100, 2000});
    nPatServicos::TnPatServicos::AtualizarDataFinalCFGs(bem);
    RegerarEncargos(bem, Compra);
    for (const auto &[dia, esperado] : {std::pair{julho - 1, "1200,60"}, {julho + 30, "2060,80"}})
        EXPECT_EQ(Texto(ListaBensAtivosPeriodo(dia, "", "", "", "", "", 0), "ValorSocietario;EncargoSocietario"), esperado);
}

TEST_F(Listings, BalancesAndMovementsOfAMonth)
{
    Linha("CENTROCUSTO", "CODIGOCENTROCUSTO, CLASSIFCENTROCUSTO, DESCRCENTROCUSTO", {5, "1", "Fábrica"});
    Linha("LOCALFISICO", "CODIGOLOCALFISICO, CLASSIFLOCALFISICO, DESCRLOCALFISICO", {6, "1", "Galpão"});
    const int64_t bem = CriarBem();
    // Kinds 1, 5 and 6 add and the rest subtract, so 1150 - 15.5 = 1134.5. VALOR leaves out kind 6
    // and is 134.5.
    for (const auto &[tipo, valor] : {std::pair{1, 100.0}, {6, 1000}, {5, 50}, {2, 1}, {3, 2}, {4, 4}, {7, 8.5}})
        Encargo(bem, tipo, Abril, valor);
    Encargo(bem, 1, FimDeAbril + 1, 5000);
    Encargo(bem, 1, Compra, 30, 1, 1, 200);
    // Method 3 stands for any other than 1; the next row differs in TIPOCONFIGURACAO, so 7 and 9
    // must not mix.
    Encargo(bem, 1, Abril, 7, 3, 1);
    Encargo(bem, 1, Abril, 9, 2, 2);

    const QString colunas = "CODIGOALOCACAO;SALDO;VALOR";
    // The 5th lies before the charges of the 10th, but any day stands for its whole month.
    EXPECT_EQ(Texto(ListaEncargosContabeisPeriodo(Abril - 5, "1", "1", "", 1, 0), colunas), "100,1134.5,134.5; 200,30,0");
    EXPECT_EQ(Texto(ListaEncargosContabeisPeriodo(Abril, "", "", "200", 1, 0), colunas), "200,30,0");
    EXPECT_EQ(Texto(ListaEncargosContabeisPeriodo(Abril, "", "", "", 1, 2), colunas), "100,7,7");
    EXPECT_EQ(Texto(ListaEncargosContabeisPeriodo(Abril, "", "", "", 2, 2), colunas), "100,9,9");
    for (const auto &[listar, codigo, nome] :
         {std::tuple{&ListaEncargosCentrosPeriodo, "5", "1 - Fábrica"}, {&ListaEncargosLocaisPeriodo, "6", "1 - Galpão"}}) {
        // Without the account in the key both accounts fall together: 1134.5 + 30 = 1164.5.
        EXPECT_EQ(Texto(listar(Abril, "", "", codigo, 1, 0, false), "DESCRISAOALOCACAO;SALDO;VALOR"), QString(nome) + ",1164.5,134.5");
        EXPECT_EQ(Texto(listar(Abril, "", "", "", 1, 0, true), "CONTACTB;SALDO"), "100,1134.5; 200,30");
        EXPECT_EQ(Texto(listar(Abril, "", "", "9", 1, 0, true), colunas), "");
    }
}

TEST_F(Listings, ATransferWithinTheEstablishmentSharesItsMonth)
{
    const int64_t bem = ComCredito();
    Transferir(bem, 1, 300);
    // The 10 days up to the transfer take 83.33 / 3 = 27.78, and account 300 gets the other 55.55,
    // so the parts add up to the instalment.
    EXPECT_EQ(Texto(CreditosDaconPeriodo(1, 1, Abril, 0)), "1,100,27.78; 1,300,55.55");
    EXPECT_EQ(Texto(CreditosDaconPeriodo("", "", Abril, "", "", "", "", "", true)), "1,100,27.78; 1,300,55.55");
    // 12 covers 100 below it but not 300, 200 has no credit, and 999 isn't in the chart, so it
    // filters nothing.
    for (const auto &[conta, creditos] : {std::pair{12, "1,100,27.78"}, {300, "1,300,55.55"}, {200, ""}, {999, "1,100,27.78; 1,300,55.55"}})
        EXPECT_EQ(Texto(CreditosDaconPeriodo(1, 1, Abril, conta)), creditos);

    const TnCreditos doBem = CreditosDaconBem(0, bem);
    ASSERT_EQ(doBem.size(), 12);
    // March, April and May: by asset, April appears once, under the account of its first day and
    // with that account's share.
    EXPECT_EQ(Texto({doBem.begin() + 2, doBem.begin() + 5}), "1,100,83.33; 1,100,27.78; 1,300,83.33");
    const TDaconCredito &marco = *doBem[2];
    EXPECT_EQ(std::tuple(marco.AliquotaPis, marco.AliquotaCofins, marco.ValorApropriado, marco.QuantidadeParcelas),
              std::tuple(1.65, 7.6, 249.99, 12));
}

TEST_F(Listings, AfterATransferEachEstablishmentListsItsOwnInstalment)
{
    Transferir(ComCredito(), 2, 0);
    EXPECT_EQ(Texto(CreditosDaconPeriodo(1, 1, Abril, 0)), "1,100,27.78");
    EXPECT_EQ(Texto(CreditosDaconPeriodo(1, 2, Abril, 0)), "2,100,55.55");
    EXPECT_EQ(Texto(CreditosDaconPeriodo("1", "", Abril, "100", "2", " order by BC.CODIGOESTAB desc, c.codigobem", "50", "0", false)),
              "2,100,55.55; 1,100,27.78");
    // Each pass sets one of the six filters to 9, which matches nothing.
    for (int i = 0; i < 6; ++i) {
        const auto so = [&](int qual) { return i == qual ? "9" : ""; };
        EXPECT_EQ(Texto(CreditosDaconPeriodo(so(0), so(1), Abril, so(2), so(3), "", so(4), so(5), false)), "") << i;
    }
    // A subquery, a second statement, a column outside the listing and an empty item after a comma
    // each have to be refused.
    for (const char *ordem : {"order by (select 1 from USUARIO)", "CODIGOBEM; delete from PATBEM", "SENHAUSUARIO", "CODIGOBEM,"})
        EXPECT_TRUE(Recusa([&] { CreditosDaconPeriodo("", "", Abril, "", "", ordem, "", "", false); }).contains("ordenados")) << ordem;
}

TEST_F(Listings, ACreditOfKindSixCountsTheAccumulatedCharge)
{
    const int64_t bem = CriarBem(6000);
    // This has to run before the next line adds its configuration, or the 7 would be overwritten.
    Executar("update PATCFGBEM set ENCARGOACUMULADO = 300");
    Configurar(bem, 2, 1, Compra, "ENCARGOACUMULADO", {7});
    DarCredito(bem, 6, Compra, Abril);
    RegerarEncargos(bem, Compra);
    // 6000 at 10 % a year is 50 a month, on top of the 300. The listing by asset also takes in the
    // 7 of the other book.
    EXPECT_EQ(CreditosDaconPeriodo(1, 1, Compra, 0).at(0)->ValorApropriado, 350);
    EXPECT_EQ(CreditosDaconBem(1, bem).at(0)->ValorApropriado, 357);
}

using Auditors = Listings;

TEST_F(Auditors, EachFindsItsFaultUntilItIsMended)
{
    CriarEmpresa(2);
    Comprado(CriarBem(1234.5), 1);
    for (const char *tabela : {"CENTROCUSTO", "LOCALFISICO", "PLANOESPEC"})
        Cadastrar(tabela, {5, 300});
    Executar("update CFGEMPRESAPAT set TIPOCONTABILIZACAO = 2");
    Executar("update PATCFGBEM set CODIGOEMPRESA = null"); // as after a split
    // Each list holds the steps to a remedy, of which the last one settles the matter. For the
    // accounts, neither the bare entry nor a line for establishment 2 is enough; a line with a
    // null establishment also covers establishment 1.
    const std::tuple<TnAuditor (*)(int64_t), const char *, QStringList> casos[] = {
        {AuditorValoresAlocadosCentroCusto,
         "Lançamento 1 possui um valor de R$ 1.234,50 não alocado em centros de custo",
         {"update PATBEMCONTACONTABIL set CODIGOCENTROCUSTO = 5"}},
        {AuditorValoresAlocadosLocalFisico,
         "Lançamento 1 possui um valor de R$ 1.234,50 não alocado em locais físicos",
         {"update PATBEMCONTACONTABIL set CODIGOLOCALFISICO = 5"}},
        {AuditorContasPorBem,
         "O lançamento 1 não possúi a conta contábil de débito de encargo informada.",
         {"update PATCFGBEM set CONTACTBENCARGO = 300"}},
        {AuditorDocumentosFiscaisCompra,
         "Lançamento 1 não possúi o documento fiscal de compra informado. ",
         {"update PATBEMDOCUMENTOFISCAL set TIPODOCUMENTO = 0"}},
        {AuditorContasContabeisEncargo,
         "A conta contábil número 100, estabelecimento 1, possui lançamentos, mas a configuração das contas não está informada.",
         {"insert into PATTABELACTB (CODIGOEMPRESA, CONTACTB) values (1, 100)",
          "insert into PATTABELACTBLCTO (CODIGOEMPRESA, CONTACTB, SEQ, CODIGOESTAB) values (1, 100, 1, 2)",
          "update PATTABELACTBLCTO set CODIGOESTAB = null"}},
    };
    // Company 2 has to give nothing. Remedies stay in place from case to case, so each check must
    // find its one fault regardless of what the others had mended.
    for (const auto &[criar, descricao, remedios] : casos) {
        EXPECT_TRUE(criar(2)->ExecutarAuditoria().empty());
        const auto achados = criar(1)->ExecutarAuditoria();
        ASSERT_EQ(achados.size(), 1) << descricao;
        EXPECT_EQ(achados[0]->DescrisaoAuditoria(), descricao);
        for (const QString &remedio : remedios) {
            EXPECT_FALSE(achados[0]->FoiResolvida()) << descricao;
            Executar(remedio);
        }
        EXPECT_TRUE(achados[0]->FoiResolvida() && criar(1)->ExecutarAuditoria().empty()) << descricao;
        // The finding is settled by now, but not for an auditor of another kind.
        EXPECT_FALSE(AuditorSaldoAnterior(1)->FoiResolvida(*achados[0]));
    }
}

TEST_F(Auditors, APreviousBalanceThatMissesTheValueByCents)
{
    // 6.5 % a year is 184.6 months, which count as 185.
    const std::tuple<double, int, double> bens[] = {{10, 121, 9985}, {10, 121, 9960},  {10, 121, 10000}, {10, 121, 10010},
                                                    {10, 120, 9985}, {6.5, 185, 9985}, {6.5, 186, 9985}};
    for (const auto &[taxa, meses, saldo] : bens) {
        const int64_t bem = CriarBem(10000, 0);
        Configurar(bem, 1, 1, IncMonth(Compra, meses), "PERCENTUALENCARGO", {taxa});
        Encargo(bem, 6, Compra, saldo);
    }
    VariantList achados;
    for (const auto &achado : AuditorSaldoAnterior(1)->ExecutarAuditoria())
        achados.push_back(achado->ChavePrimariaAuditoria().at("CodigoBem"));
    // 15 short or 10 over is found; 40 short, an exact 10000, and a start within the 120 or 185
    // months that the rate takes are not.
    EXPECT_EQ(achados, (VariantList{1, 4, 7}));
}

}
