/*
 * Runs receipt generation for rented and administered properties against a test database and
 * compares each result with a compact text. Tests enter contracts, entries and settings through
 * the fixture's helpers or plain SQL, then build one receipt with TBuildRecibo or a whole batch
 * with TnLocDPGerarRecibo, which also collects notices and stores receipts. Linhas writes a
 * receipt as "person:event value note" joined by "|", in posting order, so the order of lines is
 * checked too. Person 5 is the tenant and the owners count up from 7. Shares of a month are taken
 * over 30 days, whatever its length.
 */
#include "nLocacaoDeTeste.h"
#include "nDateUtil.h"

using namespace nLocEntidadeRecibo;
using namespace nLocEntidadesRepInf;
using namespace nLocServicoRecibo;
using namespace zIriTipos;

namespace {

// Event numbers in the expected texts: 1 is the rent credited to the owner, 2 the rent charged to
// the tenant, 3 the bonus, 4 the administration fee, 5 the withheld tax, 6 the contract fine, 7
// Condominio, 8 Vago and 9 Conserto. A negative value lowers what that person pays or receives.
class Recibos : public Locacao {
protected:
    // Loads the property from the repository at each call, so changes made by SQL just before are
    // seen. Tests that need two builds to share one loaded property keep the returned value
    // instead of calling this again.
    TReferencia Referencia(int imovel = 1, int mes = 3) const
    {
        return {1, TFabricaRepCds::CriarImovelRep()->Find(imovel, 1), Dia(1, mes)};
    }
    std::string Mensal(int imovel = 1, int mes = 3) const { return Linhas(*TBuildRecibo::Gerar(Referencia(imovel, mes))); }
    // The receipt that ends the contract on the given day of March; the reference month is fixed,
    // so use TParamentroRecisao directly for another month.
    std::string Final(int dia) const { return Linhas(*TBuildRecibo::Gerar(TParamentroRecisao{Referencia(), Dia(dia, 3)})); }

    /// 300 a month for the tenant, in proportion.
    static void Programar(int imovel)
    {
        // The four events at the end are, in order, the tenant's charge, its credit to the owner,
        // the owner's cost of vacant days and the owner's own part. Tests tell by the event number
        // which path an amount took: 7, 7, 8 or 9.
        InsertRegistro("LCTOPROGRAMADO",
                       "CODIGOESCRIT, CODIGOIMOVEL, SEQ, VLREVENTO, DTINICIO, DTFIM, CALCPORP, LCTOINQUILINO, OBS, EVINQUILINO, EVREPASSE, "
                       "EVIMOVELVAGO, EVPROPRIETARIO",
                       {1, imovel, 1, 300, Dia(1, 1), Dia(1, 12), 1, 1, "C", Condominio, Condominio, Vago, Conserto});
    }
    // Adds a tax table with its bands and switches withholding on for the contracts. Each band
    // gives first value, last value, rate and deduction; a null last value leaves the band open
    // above.
    static void Tabela(int codigo, double ignorado, const std::vector<VariantList> &faixas)
    {
        InsertRegistro("IRRF", "CODIGOIRRF, VALORIGNORADO", {codigo, ignorado});
        // Copied on purpose: the table's code is appended to each band to fill the last column,
        // CODIGOIRRF.
        for (VariantList faixa : faixas) {
            faixa.push_back(codigo);
            InsertRegistro("IRRFFAIXA", "VALORINICIAL, VALORFINAL, ALIQUOTA, DESCONTO, CODIGOIRRF", faixa);
        }
        Executar("update CONTRATOCONFIGURACAO set IRRF = '1'");
    }
};

TEST_F(Recibos, AContractThatStartsOnThe11thPays20Days)
{
    // Days 11 to 30 are 20 days, so the rent is 1500 * 20 / 30 = 1000.
    Alugar(1, 1500, {100}, Dia(11, 3));
    EXPECT_EQ(Mensal(), "5:2 1000 Ref. à 20 dias|7:1 1000 Ref. à 20 dias");
    EXPECT_EQ(Mensal(1, 2), "");
    // The addendum replaces the original term and starts on the 31st, which has no place in a
    // 30-day month: March yields no line at all and April is charged in full.
    Aditar(1, 1, 1500, Dia(31, 3), Dia(31, 12));
    EXPECT_EQ(Mensal(), "");
    EXPECT_EQ(Mensal(1, 4), "5:2 1500|7:1 1500");
}

TEST_F(Recibos, ARenewalWithinTheMonthPostsBothAddenda)
{
    Alugar(1, 0);
    Aditar(1, 1, 900, Dia(1, 1), Dia(10, 3));
    Aditar(1, 2, 1200, Dia(11, 3), Dia(31, 12));
    const auto recibo = TBuildRecibo::Gerar(Referencia());
    // Each addendum is charged for its own days: 900 * 10 / 30 = 300 and 1200 * 20 / 30 = 800. The
    // tenant's and the owner's lines of one addendum come before those of the next.
    EXPECT_EQ(Linhas(*recibo), "5:2 300 Ref. à 10 dias|7:1 300 Ref. à 10 dias|5:2 800 Ref. à 20 dias|7:1 800 Ref. à 20 dias");
    EXPECT_EQ(recibo->getAditamento().CodigoContratoLocacao, 2);
    EXPECT_EQ(recibo->Contrato().DataFinalContrato, Dia(31, 12));
    // The last addendum's end is held as day 30 of a month with 31 days, while the contract keeps
    // its real final date.
    EXPECT_EQ(recibo->Contrato().Aditamentos.back().DataVigFinal, Dia(30, 12));
    EXPECT_FALSE(recibo->Contrato().BuscaAditivo(Dia(1, 1, 2026)));
}

TEST_F(Recibos, ValuesAndTitlesComeFromTheLines)
{
    Alugar(1, 1000, {33.33, 66.67});
    Executar("update CONTRATOLOCACAO set VLRBONIFICACAO = 100, VLRTAXADMIN = 100.01");
    const auto recibo = TBuildRecibo::Gerar(Referencia());
    // The owners share the rent after the bonus: 900 * 66.67% = 600.03 and the remaining 299.97.
    // The fee is split likewise, 100.01 * 66.67% = 66.68, and 33.33 is left for the other.
    EXPECT_EQ(Linhas(*recibo), "5:2 1000|5:3 -100|8:1 600.03|7:1 299.97|8:4 -66.68|7:4 -33.33");
    EXPECT_EQ(recibo->ValorBonificado(), 900);
    EXPECT_EQ(recibo->ValorAluguel(), 1000);
    EXPECT_EQ(recibo->ValorMulta(), 1100);
    // 900 credited less the fee of 100.01.
    EXPECT_EQ(recibo->ValorRepasse(), 799.99);
    EXPECT_EQ(recibo->PegarCodigosProprietarios(), (std::vector<int64_t>{8, 7}));
    EXPECT_NEAR(recibo->PegarPercentualProprietario(7), 0.3333, 1e-9);

    // The title's fine is what ValorcomMulta exceeds the rent by, 1100 - 1000 = 100, so the field
    // must be filled before GerarTitulos runs.
    recibo->ValorcomMulta = 1100;
    recibo->GerarTitulos();
    TTitulo &inquilino = *recibo->TituloInquilino;
    EXPECT_EQ(std::tuple(inquilino.CODIGOPESSOAFIN, inquilino.Valor, inquilino.Bonificacao, inquilino.Multa),
              std::tuple(5, 1000, 100, 100));
    // Paid by the 5th, the bonus still counts: 1000 - 100 - 10 = 890. A day later it is lost, and
    // 2 and 3 are added: 1005.
    EXPECT_EQ(inquilino.GerarBaixaTitulo(Dia(5, 3), 1000, 10, 0, 0).TotalPago(), 890);
    EXPECT_EQ(inquilino.GerarBaixaTitulo(Dia(6, 3), 1000, 0, 2, 3).TotalPago(), 1005);
    EXPECT_EQ(recibo->PegarTituloProprietario(8)->Valor, 600.03);
    EXPECT_FALSE(recibo->PegarTituloProprietario(5));
}

TEST_F(Recibos, EqualOwnersDifferByACentAtMost)
{
    // Owners are numbered from 7, so ten of them reach person 16; the further persons must exist
    // before they are linked to a property.
    for (int dono = 9; dono <= 16; ++dono)
        CriarPessoa(dono);
    Alugar(1, 100.02, {25, 25, 25, 25});
    Alugar(2, 0.05, std::vector<double>(10, 10));
    // A quarter is 25.005. Rounding all four up would hand out 100.04, so two get 25.01 and two
    // 25, which is 100.02 again.
    EXPECT_EQ(Mensal(1), "5:2 100.02|8:1 25.01|9:1 25.01|10:1 25|7:1 25");
    // A tenth is half a cent: five owners get one cent and the other five have no line, since a
    // zero value isn't posted.
    EXPECT_EQ(Mensal(2), "5:2 0.05|8:1 0.01|9:1 0.01|11:1 0.01|13:1 0.01|15:1 0.01");
    // A fee isn't shared before it is rounded.
    Alugar(3, 0, {33.34, 33.33, 33.33});
    // The fee is 128.06 + 8% of 241.97 = 147.4176, rounded to 147.42 first. 33.33% of that is
    // 49.1351, thus 49.14; taken from the unrounded fee it would be 49.1343 and give 49.13.
    Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 128.06, PERTAXADMIN = 8 where CODIGOCONTRATO = 3");
    Executar("update EMPRESACONFIGURACAO set COBRANCATAXAADM = 2");
    Fixo(3, 1, Condominio, 241.97, false);
    EXPECT_EQ(Mensal(3), "8:7 80.65|9:7 80.65|7:7 80.67|8:4 -49.14|9:4 -49.14|7:4 -49.14");
    // Of two halves the first owner's has the odd cent of 80.0056.
    Alugar(4, 0, {50, 50});
    Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 60, PERTAXADMIN = 8 where CODIGOCONTRATO = 4");
    Fixo(4, 1, Condominio, 250.07, false);
    EXPECT_EQ(Mensal(4), "8:7 125.04|7:7 125.03|8:4 -40|7:4 -40.01");
}

TEST_F(Recibos, OwnersWithoutRentHaveAShareOfZero)
{
    Administrar(1);
    // The entry asks for the tenant, but there is no contract and Conserto acts on the owner, so
    // the owner bears it alone.
    Fixo(1, 1, Conserto, 80, true);
    const auto recibo = TBuildRecibo::Gerar(Referencia());
    EXPECT_EQ(Linhas(*recibo), "7:9 -80");
    recibo->GerarTitulos();
    // The share is taken from the rent, and this receipt has none: the title must say 0 and not
    // the result of a division by zero.
    EXPECT_EQ(recibo->Titulos.at(0).Percentual, 0);
}

TEST_F(Recibos, TheFineByEventIsRoundedLineByLine)
{
    Alugar(1, 333.33);
    Fixo(1, 1, Condominio, 333.33, true);
    Executar("update EVENTO set TAXAMULTAEVENTO = 2");
    Executar("update EMPRESACONFIGURACAO set CALCULOJUROMULTALOC = 1");
    // 2% of 333.33 is 6.6666, so each of the two lines adds 6.67: 666.66 + 13.34 = 680. Rounding
    // only the sum would add 13.33 and give 679.99.
    EXPECT_EQ(TBuildRecibo::Gerar(Referencia())->ValorMulta(), 680);
}

TEST_F(Recibos, FixedEntriesGoToTheReceiptOfTheirKindAndMonth)
{
    Alugar(1, 900);
    Executar("update CONTRATOLOCACAO set VLRMULTACONTRATUAL = 600");
    Fixo(1, 1, Condominio, 10, true);
    Fixo(1, 2, Condominio, 20, false, true);
    // An entry belongs to a month by the first day of that month. One dated the 15th is taken by
    // neither the monthly, the isolated nor the final receipt below.
    Fixo(1, 3, Condominio, 30, true, false, Dia(15, 3));
    Fixo(1, 4, Condominio, 40, true, false, Dia(1, 2));
    EXPECT_EQ(Mensal(), "7:7 10|5:7 10|5:2 900|7:1 900");
    // Kept for all the builds that follow, because they must work on the same loaded property.
    const TReferencia referencia = Referencia();
    EXPECT_EQ(Linhas(*TBuildReciboIsolado::Gerar(referencia)), "7:7 20");

    const auto ultimo = TBuildRecibo::Gerar(TParamentroRecisao{referencia, Dia(15, 3)});
    // The final receipt also takes the entry marked for an isolated one, the 20. Rent and fine go
    // by the days used: 900 * 15 / 30 = 450 and 600 * 15 / 30 = 300; the fine is charged to the
    // tenant without a line for the owner here.
    EXPECT_EQ(Linhas(*ultimo), "7:7 10|5:7 10|7:7 20|5:2 450 Ref. à 15 dias|5:6 300 Ref. à 15 dias|7:1 450 Ref. à 15 dias");
    EXPECT_EQ(ultimo->PegarValorEventoMultaRescisao(), 300);
    // Building the final receipt ended the contract in the shared property, in memory only, so a
    // monthly receipt built after it has the fixed entry but no rent.
    EXPECT_EQ(Linhas(*TBuildRecibo::Gerar(referencia)), "7:7 10|5:7 10");

    const auto contratos = TFabricaRepCds::CriarContratoRep();
    contratos->save(ultimo->Contrato());
    // The contract already ended on the 15th when the final receipt was built; a second write-off
    // with a later date must not move it.
    ultimo->Contrato().BaixarContrato(Dia(20, 3));
    contratos->save(ultimo->Contrato());
    EXPECT_EQ(Linhas("select BAIXADO, DTBAIXA from CONTRATO"), "1 15/03/2025");
}

TEST_F(Recibos, TheFeeOnEntriesIsGroupedOrDetailed)
{
    Alugar(1, 0);
    Executar("update CONTRATOLOCACAO set VLRTAXADMIN = 50, PERTAXADMIN = 10");
    Fixo(1, 1, Condominio, 200, false);
    Fixo(1, 2, Conserto, 5, false);
    Fixo(1, 3, Condominio, 999, false, true);
    Programar(1);
    Executar("update LCTOPROGRAMADO set LCTOINQUILINO = 0, LCTOPROP = 1, EVPROPRIETARIO = 7");
    // The two settings decide the 10% on the fixed entry of 200 and on the programmed one of 300:
    // 0 charges nothing, 1 posts it on a line of its own, 2 adds it to the monthly fee. With 2 and
    // 2 that is 50 + 20 + 30 = 100. Neither the repair of 5 nor the isolated 999 raises the fee.
    for (const auto &[fixo, programado, taxas] :
         std::vector<std::tuple<int, int, std::string>>{{0, 0, "7:4 -50"},
                                                        {2, 2, "7:4 -100"},
                                                        {1, 2, "7:4 -80|7:4 -20 Taxa Administrativa Evento Variável"},
                                                        {0, 1, "7:4 -50|7:4 -30 Taxa Administrativa Evento Programado"}}) {
        Executar("update EMPRESACONFIGURACAO set COBRANCATAXAADM = ?, COBRANCATAXAADMPROG = ?", {fixo, programado});
        const TReferencia referencia = Referencia();
        TBuildReciboIsolado::Gerar(referencia); // its fee is not the month's
        EXPECT_EQ(Linhas(*TBuildRecibo::Gerar(referencia)), "7:7 300 C|7:7 200|7:9 -5|" + taxas);
    }
}

TEST_F(Recibos, AProgrammedEntryIsSharedByWhoHadTheProperty)
{
    // Baixa is the day the previous contract was written off and Inicio the day the next begins;
    // an empty date means there is no such contract. Entrada and Fim bound the previous contract's
    // term, and Proporcional is CALCPORP.
    const struct {
        TDateTime Baixa, Inicio;
        const char *Linhas;
        bool Proporcional = true;
        // At 10 a day, days 11 to 20 between two tenants cost the owner 100 and the new tenant
        // pays 100 for days 21 to 30. The departed tenant's days are left out, as they belong to
        // the final receipt. Without proportion the month is not divided between tenants: it goes
        // to the new one, or nothing is posted if the old one left during it. A term that expired
        // on 28/2 doesn't hold the month, so the 25 days after the write-off are the owner's.
        TDateTime Fim = Dia(31, 12), Entrada = Dia(1, 1);
    } casos[] = {
        {{}, Dia(1, 1), "5:7 300 C|7:7 300 C"},
        {{}, {}, "7:8 -300 C"},
        {Dia(20, 2), {}, "7:8 -300 C"},
        {{}, Dia(11, 3), "5:7 200 C Ref. à 20 dias|7:7 200 C Ref. à 20 dias|7:8 -100 C Ref. à 10 dias"},
        {Dia(10, 3), {}, "7:8 -200 C Ref. à 20 dias"},
        {Dia(10, 3), Dia(1, 4), "7:8 -200 C Ref. à 20 dias"},
        {Dia(30, 3), {}, ""},
        {Dia(31, 3), {}, ""},
        {Dia(10, 3), Dia(21, 3), "5:7 100 C Ref. à 10 dias|7:7 100 C Ref. à 10 dias|7:8 -100 C Ref. à 10 dias"},
        {Dia(10, 3), Dia(11, 3), "5:7 200 C Ref. à 20 dias|7:7 200 C Ref. à 20 dias"},
        {Dia(10, 3), {}, "", false},
        {Dia(10, 3), Dia(21, 3), "5:7 300 C|7:7 300 C", false},
        {Dia(20, 2), {}, "7:8 -300 C", false},
        {Dia(5, 3), {}, "7:8 -250 C Ref. à 25 dias", false, Dia(28, 2)},
        {Dia(5, 3), Dia(21, 3), "5:7 300 C|7:7 300 C", false, Dia(28, 2)},
        {Dia(5, 3), Dia(31, 3), "7:8 -250 C Ref. à 25 dias", false, Dia(28, 2)},
        {Dia(5, 3), {}, "7:8 -250 C Ref. à 25 dias", false, Dia(31, 12), Dia(15, 3)}, // given up before it began
    };
    for (int imovel = 1; const auto &caso : casos) {
        // Each case has a property of its own, so contracts of earlier cases can't affect it; the
        // number is printed when a case fails.
        Administrar(imovel);
        Programar(imovel);
        Executar("update LCTOPROGRAMADO set CALCPORP = ? where CODIGOIMOVEL = ?", {int(caso.Proporcional), imovel});
        if (caso.Baixa) {
            // The previous contract is numbered from 101 to stay clear of the next one, which has
            // the property's number.
            Contratar(100 + imovel, imovel, 0, caso.Entrada, caso.Baixa);
            Aditar(100 + imovel, 1, 0, caso.Entrada, caso.Fim);
        }
        if (caso.Inicio)
            Contratar(imovel, imovel, 0, caso.Inicio);
        EXPECT_EQ(Mensal(imovel), caso.Linhas) << imovel;
        ++imovel;
    }
}

TEST_F(Recibos, AProgrammedEntryEndsWithItsMonthOrTheContract)
{
    Alugar(1, 0);
    Programar(1);
    // The entry's last month counts whole whether DTFIM is its first or its last day, and the
    // month after has nothing.
    for (const TDateTime fim : {Dia(1, 3), Dia(31, 3), Dia(30, 4)}) {
        Executar("update LCTOPROGRAMADO set DTFIM = ?", {fim});
        EXPECT_EQ(Mensal(1, MonthOf(fim)), "5:7 300 C|7:7 300 C");
        EXPECT_EQ(Mensal(1, MonthOf(fim) + 1), "");
        // The final receipt is for March in all three rounds, and the entry still runs in March in
        // each: 300 * 12 / 30 = 120.
        EXPECT_EQ(Final(12), "5:7 120 C Ref. à 12 dias|7:7 120 C Ref. à 12 dias");
    }
    Executar("update LCTOPROGRAMADO set CALCPORP = 0");
    // Without proportion the tenant who leaves on the 12th pays the whole month.
    EXPECT_EQ(Final(12), "5:7 300 C|7:7 300 C");

    Executar("update LCTOPROGRAMADO set EVINQUILINO = null, EVREPASSE = null");
    const auto lote = Gerar();
    EXPECT_EQ(Linhas(*lote->Recibos.at(0)), "");
    EXPECT_EQ(lote->Avisos, QStringList("O imóvel 1 tem um lançamento sem evento para o inquilino, que não foi cobrado."));
}

TEST_F(Recibos, AContractThatEndsInItsFirstMonthPaysItsDays)
{
    Alugar(1, 0, {100}, Dia(6, 3));
    Programar(1);
    // Days 6 to 15 are the tenant's, 10 days or 100. The 5 days before the contract began were
    // vacant, so the owner has 50.
    EXPECT_EQ(Final(15), "5:7 100 C Ref. à 10 dias|7:7 100 C Ref. à 10 dias|7:8 -50 C Ref. à 5 dias");
    Executar("update CONTRATOLOCACAO set DTVIGINI = '2025-03-01'");
    EXPECT_EQ(Final(15), "5:7 150 C Ref. à 15 dias|7:7 150 C Ref. à 15 dias");
}

TEST_F(Recibos, TheOwnersPartOfAProgrammedEntryNeedsAContractUnlessAskedFor)
{
    Administrar(1);
    Alugar(2, 0, {100}, Dia(11, 3));
    Programar(1);
    Programar(2);
    Executar("update LCTOPROGRAMADO set LCTOINQUILINO = 0, LCTOPROP = 1");
    // LCTOVAGO is what lets the owner's part be charged without a contract. Unset, property 1 has
    // nothing and property 2 pays for 20 days; set, both pay the full 300 and the start of the
    // contract no longer matters.
    EXPECT_EQ(Mensal(1), "");
    EXPECT_EQ(Mensal(2), "7:9 -200 C Ref. à 20 dias");
    Executar("update LCTOPROGRAMADO set LCTOVAGO = 1");
    EXPECT_EQ(Mensal(1), "7:9 -300 C");
    EXPECT_EQ(Mensal(2), "7:9 -300 C");
}

TEST_F(Recibos, FormulasSeeTheEntriesButNotTheRent)
{
    Alugar(1, 1000);
    Fixo(1, 1, Condominio, 50, true);
    Fixo(1, 2, Condominio, 30, true);
    Fixo(1, 3, Condominio, 20, false);
    for (int codigo = 1; const char *formula : {"vlrEvento(2) + vlrEvento(99)", "-5", "vlrEvento(7) * 0.1", "vlrEvento(7)"})
        InsertRegistro("CONTRATOEVENTOCALC", "CODIGOESCRIT, CODIGOCONTRATO, CODIGOEVENTOCALC, DSEVENTOCALC, REGRACALCULO, CODIGOEVENTO",
                       {1, 1, codigo++, "F", formula, Condominio});
    // The first formula gives 0, as the rent isn't visible to it, and the second is negative;
    // neither is posted. The others are worked out per side: the tenant's entries sum to 80 and
    // the owner's to 100. The last formula still finds 80 and 100, so formulas don't see each
    // other's results.
    EXPECT_EQ(Mensal(), "7:7 50|5:7 50|7:7 30|5:7 30|7:7 20|5:7 8 F|7:7 10 F|5:7 80 F|7:7 100 F|5:2 1000|7:1 1000");
    Executar("update CONTRATOEVENTOCALC set REGRACALCULO = 'vlrEvento(1, 2)'");
    // A bad formula stops the whole batch with an exception instead of becoming a notice.
    EXPECT_NE(Recusa([this] { Gerar(); }).find("Problema de sintaxe na fórmula!"), std::string::npos);
}

TEST_F(Recibos, TheTaxIsWithheldOnce)
{
    Alugar(1, 3000);
    // The band gives 3000 * 15% - 300 = 150. Nothing is withheld at first because the contract's
    // settings don't ask for it.
    const TServicoCalcularIrrfRecibo irrf({{{2000, 4000, 15, 300}}});
    const auto isento = TBuildRecibo::Gerar(Referencia());
    irrf.Calcular(*isento);
    EXPECT_EQ(Linhas(*isento), "5:2 3000|7:1 3000");

    Executar("update CONTRATOCONFIGURACAO set IRRF = '1'");
    const auto recibo = TBuildRecibo::Gerar(Referencia());
    // The second value is the amount up to which the tax is ignored, and a tax of exactly 150
    // still falls under it. In the next call the rent lies a cent below the first band.
    TServicoCalcularIrrfRecibo({{{2000, 4000, 15, 300}}, 150}).Calcular(*recibo);
    TServicoCalcularIrrfRecibo({{{3000.01, 4000, 15, 0}}}).Calcular(*recibo);
    EXPECT_EQ(Linhas(*recibo), "5:2 3000|7:1 3000");
    // Calculating again must find the tax already posted; a second pair of lines would withhold it
    // twice.
    for (int vez = 0; vez < 2; ++vez) {
        irrf.Calcular(*recibo);
        EXPECT_EQ(Linhas(*recibo), "5:2 3000|7:1 3000|7:5 -150|5:5 -150");
    }
}

TEST_F(Recibos, EachOwnerIsTaxedAloneByTheNewestTable)
{
    Alugar(1, 10000, {60, 40});
    Alugar(2, 2826.65);
    Alugar(3, 2500);
    // An older table that would take half of everything: any use of it would show at once in the
    // amounts.
    Tabela(1, 0, {{0, Variant(), 50, 0}});
    // The monthly table in force from May 2025.
    Tabela(2, 10,
           {{0, 2428.80, 0, 0},
            {2428.81, 2826.65, 7.5, 182.16},
            {2826.66, 3751.05, 15, 394.16},
            {3751.06, 4664.68, 22.5, 675.49},
            {4664.69, Variant(), 27.5, 908.73}});
    const auto lote = Gerar();
    // Owner 7: 6000 * 27.5% - 908.73 = 741.27. Owner 8: 4000 * 22.5% - 675.49 = 224.51. Taxing the
    // 10000 as one income would give 1841.27. The tenant's single line is the sum, because the
    // tenant withholds it from the payment.
    EXPECT_EQ(Linhas(*lote->Recibos.at(0)), "5:2 10000|7:1 6000|8:1 4000|7:5 -741.27|8:5 -224.51|5:5 -965.78");
    EXPECT_EQ(lote->Recibos[0]->PegarTituloProprietario(7)->Valor, 5258.73);
    // The last value of a band belongs to it: 2826.65 * 7.5% - 182.16 = 29.84.
    EXPECT_EQ(Linhas(*lote->Recibos.at(1)), "5:2 2826.65|7:1 2826.65|7:5 -29.84|5:5 -29.84");
    // 2500 * 7.5% - 182.16 = 5.34, which is below the 10 that the table ignores.
    EXPECT_EQ(Linhas(*lote->Recibos.at(2)), "5:2 2500|7:1 2500");
}

TEST_F(Recibos, OnlyTheRunningAndTheLastContractAndThePresentOwnersAreLoaded)
{
    Administrar(1, {50, 50});
    Executar("update IMOVELPESSOA set BAIXA = '1' where CODIGOPESSOAFIN = 8");
    // The tenant is linked to the property too, but with another kind of link, and must not be
    // taken for an owner despite the 100%.
    Executar("insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM) values (1, 1, 5, 0, 100)");
    Contratar(1, 1, 10, Dia(1, 1), Dia(15, 1));
    Contratar(2, 1, 20, Dia(1, 1), Dia(15, 2));
    Contratar(3, 1, 30);
    const auto contratos = TFabricaRepCds::CriarContratoRep()->FindByImovel(1, 1);
    ASSERT_EQ(contratos.size(), 2u);
    EXPECT_EQ(std::tuple(contratos[0]->CodigoContrato, contratos[1]->CodigoContrato, contratos[0]->NomeInquilino), std::tuple(3, 2, "Ivo"));
    // Owner 7 is registered with 50% but gets the whole rent, because the other half's owner is no
    // longer active.
    EXPECT_EQ(Mensal(), "5:2 30|7:1 30");
    Executar("update CONTRATO set BAIXADO = '1' where CODIGOCONTRATO = 3"); // and nobody gave the date
    EXPECT_EQ(Mensal(), "");
}

TEST_F(Recibos, AreStoredWithoutWhatHasNoValue)
{
    Alugar(1, 1000);
    Alugar(2, 0);
    Administrar(3);
    Executar("update CONTRATOLOCACAO set VLRBONIFICACAO = 100 where CODIGOCONTRATO = 1");
    Executar("update EMPRESACONFIGURACAO set DATAVCTOIMOVEL = 1");
    // Numbering goes on from the highest stored receipt, so the first new one is 41.
    Executar("insert into RECIBO (CODIGOESCRIT, CODIGORECIBO) values (1, 40)");
    Fixo(1, 1, Conserto, 0, false);
    Fixo(1, 2, Conserto, 25, false);
    Fixo(3, 1, Conserto, 80, false);
    const auto lote = Gerar();
    lote->GravarRecibo(lote->Recibos);
    // Property 2 yields nothing of value: its receipt isn't stored, keeps number 0 and leaves no
    // gap in the numbering.
    EXPECT_EQ(std::tuple(lote->Recibos.at(0)->CodigoRecibo, lote->Recibos.at(1)->CodigoRecibo, lote->Recibos.at(2)->CodigoRecibo),
              std::tuple(41, 0, 42));
    EXPECT_EQ(
        Linhas("select CODIGOIMOVEL, CODIGOCONTRATO, CODIGOCONTRATOLOCACAO, DTVENCIMENTO, DTVENCBONIF, DTVENCMULT, DTREPASSE, VLRALUGUEL, "
               "VLRBONIFICADO, VLRMULTA, VLREPASSE, RESCISAO, LCTSYS from RECIBO where CODIGORECIBO > 40 order by CODIGORECIBO"),
        "1 1 1 10/03/2025 05/03/2025 11/03/2025 15/03/2025 1000 900 1100 875 0 1|3 0 - 01/04/2025 01/04/2025 01/04/2025 01/04/2025 0 0 0 -80 0 1");
    EXPECT_EQ(Linhas("select SEQ, CODIGOEVENTO, TIPOPESSOA from RECIBOEVENTO where CODIGORECIBO = 41 order by SEQ"),
              "1 9 1|2 2 2|3 3 2|4 1 1");
    // Storing marks the entries with the receipt that took them. The entry of zero has no line in
    // the receipt, so it stays unmarked.
    EXPECT_EQ(Linhas("select CODIGORECIBO from LCTOFIXO order by CODIGOIMOVEL, SEQ"), "-|41|42");
    // Its only entry now belongs to receipt 42 and can't be charged a second time.
    EXPECT_EQ(Mensal(3), "");

    const auto repositorio = TFabricaRepCds::CriarReciboRep();
    EXPECT_EQ(Linhas(*repositorio->Find(41, 1)), "7:9 -25|5:2 1000|5:3 -100|7:1 900");
    EXPECT_FALSE(repositorio->Find(41, 2));
    const auto ultimo = TBuildRecibo::Gerar(TParamentroRecisao{Referencia(), Dia(15, 3)});
    repositorio->Save(*ultimo);
    EXPECT_EQ(repositorio->Find(43, 1)->Recisao, dcSim);
}

TEST_F(Recibos, TheMonthTakesThePropertiesThatStillLackOne)
{
    for (int imovel = 1; imovel <= 7; ++imovel)
        Alugar(imovel, 100);
    Administrar(8);
    Administrar(9, {50, 50}, tnVendaLocacao);
    Fixo(9, 1, Condominio, 0.01, false, true);
    CriarImovel(2, 10);
    Executar("update IMOVEL set NEGOCIACAO = 0 where CODIGOIMOVEL = 2");
    Executar("update IMOVEL set BAIXADO = '1' where CODIGOIMOVEL = 3");
    // Only property 4 has its March receipt. The final receipt of 5 and the February one of 6
    // don't stand for the month's.
    for (const VariantList &recibo : {VariantList{4, 4, Marco, 0}, {5, 5, Marco, 1}, {6, 6, Dia(1, 2), 0}})
        Executar("insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, CODIGOIMOVEL, DTREFERENCIA, RESCISAO) values (1, ?, ?, ?, ?)", recibo);
    const auto imoveis = [](const auto &lote) {
        std::string codigos;
        for (const auto &recibo : lote->Recibos)
            codigos += std::to_string(recibo->Referencia.Imovel->CodigoImovel);
        return codigos;
    };
    const auto lote = Gerar();
    EXPECT_EQ(imoveis(lote), "15679");
    EXPECT_EQ(lote->Avisos.join('|').toStdString(),
              "O contrato 2 não foi cobrado: o imóvel 2 está baixado, ou a sua Negociação não é Locação.|"
              "O contrato 3 não foi cobrado: o imóvel 3 está baixado, ou a sua Negociação não é Locação.");
    // One cent can't be split between two owners, and no title is made for the one whose part is
    // zero.
    EXPECT_EQ(lote->Recibos.back()->Titulos.size(), 1u);
    // The list takes single numbers and ranges, and the last argument leaves some out: 1, 4 to 7,
    // without 6. Property 4 drops out because it has its receipt.
    EXPECT_EQ(imoveis(Gerar(false, "1;4..7", "6")), "157");

    // A preview also shows properties that already have their receipt, such as 4, and for that
    // reason refuses to be stored.
    const auto previa = Gerar(true);
    EXPECT_EQ(imoveis(previa), "145679");
    EXPECT_EQ(Recusa([&] { previa->GravarRecibo(previa->Recibos); }), "Esta operação não pode ser realizada quando for previa");
    EXPECT_EQ(Valor("select count(*) from RECIBO"), 3);

    // The same batch object can be used again once its receipts are cleared; the callback then
    // runs once for each new receipt.
    previa->LimparRecibos();
    previa->CodigoImovel = "7";
    int vistos = 0;
    previa->ConvertObjToCds = [&](const TRecibo &) { ++vistos; };
    previa->GerarRecibo();
    EXPECT_EQ(imoveis(previa), "7");
    EXPECT_EQ(vistos, 1);
}

TEST_F(Recibos, WhatCannotBePostedIsSaidAndStopsNothing)
{
    Alugar(1, 100, {});
    Programar(1);
    Alugar(2, 200);
    const auto lote = Gerar();
    ASSERT_EQ(lote->Recibos.size(), 1u);
    EXPECT_EQ(lote->Recibos[0]->ValorAluguel(), 200);
    EXPECT_EQ(lote->Avisos, QStringList("O imóvel 1 não tem proprietário: nada foi lançado para ele."));
    // A receipt built alone carries its notice itself; the batch gathers them in its own list.
    EXPECT_EQ(TBuildRecibo::Gerar(Referencia())->Avisos.size(), 1);

    // Without one of the configured events no receipt is made, and the reason comes as the first
    // notice.
    Executar("update EMPRESACONFIGURACAO set CODIGOEVENTORESCCONT = null");
    const auto semEventos = Gerar(false, "2");
    EXPECT_TRUE(semEventos->Recibos.empty());
    EXPECT_TRUE(semEventos->Avisos.at(0).startsWith("Os aluguéis não foram lançados"));
}

TEST_F(Recibos, AnEventChargesOnlyThoseThatItActsOn)
{
    Alugar(1, 1000);
    Fixo(1, 1, Conserto, 80, true); // "Cobrar do Inquilino" is the default
    Programar(1);
    // Event 8 doesn't act on tenants, so the programmed entry can't be charged. Its credit to the
    // owner has to fall away as well, or the owner would receive money that nobody paid.
    Executar("update LCTOPROGRAMADO set EVINQUILINO = ?", {Vago});
    const auto lote = Gerar();
    EXPECT_EQ(Linhas(*lote->Recibos.at(0)), "7:9 -80|5:2 1000|7:1 1000") << "what nobody pays isn't passed on";
    EXPECT_TRUE(lote->Avisos.join(u'|').contains("o evento 8 não age sobre inquilinos"));
    lote->GravarRecibo(lote->Recibos);
    // Values are stored with their sign apart in OPERACAO, so a sum has to multiply the two. The
    // tenant is left with the rent alone.
    EXPECT_EQ(Linhas("select sum(VLRLANC * OPERACAO) from RECIBOEVENTO where TIPOPESSOA = 2"), "1000");
}

TEST_F(Recibos, NothingIsDueBeforeTheContractBegins)
{
    Alugar(1, 1000, {100}, Dia(1, 4));
    Fixo(1, 1, Condominio, 50, true);
    Programar(1);
    Executar("update LCTOPROGRAMADO set LCTOINQUILINO = 0, LCTOPROP = 1");
    InsertRegistro("CONTRATOEVENTOCALC", "CODIGOESCRIT, CODIGOCONTRATO, CODIGOEVENTOCALC, DSEVENTOCALC, REGRACALCULO, CODIGOEVENTO",
                   {1, 1, 1, "F", "20", Condominio});
    // Only the owner's side of the fixed entry is posted: the tenant's side, the owner's part of
    // the programmed entry, the formula and the rent all wait for a contract in force. The
    // addendum from 1 March then brings them all in.
    EXPECT_EQ(Mensal(), "7:7 50");
    Aditar(1, 1, 1000, Dia(1, 3), Dia(31, 12));
    EXPECT_EQ(Mensal(), "7:9 -300 C|7:7 50|5:7 50|5:7 20 F|7:7 20 F|5:2 1000|7:1 1000");
}

TEST_F(Recibos, AVacancyOverTheTurnOfTheYearIsTheOwners)
{
    Administrar(1);
    Contratar(1, 1, 0, Dia(1, 1), Dia(10, 12));
    Contratar(2, 1, 0, Dia(1, 2, 2026));
    Programar(1);
    // The next contract starts in February of the following year; comparing months without the
    // year would take it for one already running in December. Days 11 to 30 are vacant: 200.
    EXPECT_EQ(Mensal(1, 12), "7:8 -200 C Ref. à 20 dias");
}

TEST_F(Recibos, AContractCountsForTheMonthsBeforeItsWriteOff)
{
    Administrar(1);
    Contratar(1, 1, 1000, Dia(1, 1), Dia(20, 5));
    Contratar(2, 1, 1500, Dia(1, 6));
    // March is charged as usual although the contract is already written off in the data. May, the
    // month of the write-off, is left to the final receipt, and June is the next tenant's.
    for (const auto &[mes, linhas] : {std::pair{3, "5:2 1000|7:1 1000"}, {5, ""}, {6, "5:2 1500|7:1 1500"}})
        EXPECT_EQ(Mensal(1, mes), linhas) << mes;
    EXPECT_EQ(Linhas(*TBuildRecibo::Gerar(TParamentroRecisao{Referencia(1, 5), Dia(20, 5)})),
              "5:2 666.67 Ref. à 20 dias|7:1 666.67 Ref. à 20 dias")
        << "also when the write-off was entered first";

    Executar("update CONTRATO set DTBAIXA = '2025-03-31' where CODIGOCONTRATO = 1");
    EXPECT_EQ(Gerar()->Avisos,
              QStringList("O contrato 1 foi baixado em 31/03/2025: este mês é do recibo de rescisão, que ainda não existe."));
    Executar(
        "insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, CODIGOIMOVEL, CODIGOCONTRATO, DTREFERENCIA, RESCISAO) values (1, 1, 1, 1, ?, 1)",
        {Marco});
    // Once a final receipt exists for that contract and month the notice has done its work and
    // must disappear.
    EXPECT_EQ(Gerar()->Avisos, QStringList());

    Executar("delete from RECIBO");
    Executar("update CONTRATO set BAIXADO = '0', DTBAIXA = null");
    // Now both contracts cover March. Only the one already running is charged, and the other is
    // named in a notice.
    Aditar(2, 1, 1500, Dia(1, 3), Dia(31, 12));
    EXPECT_EQ(Gerar()->Avisos, QStringList("O contrato 2 não foi cobrado: o imóvel 1 está alugado pelo contrato 1."));
}

TEST_F(Recibos, AContractEndsOnceWhateverItsPropertyHas)
{
    const auto rescindir = [](int dia) {
        auto lote = std::make_unique<nLocDPGerarRecibo_U::TnLocDPGerarRecibo>(false);
        lote->CodigoEscrit = 1;
        lote->Referencia = Dia(1, 3);
        lote->CodigoImovel = "1";
        lote->GerarRescisao(Dia(dia, 3));
        return lote;
    };
    Alugar(1, 1000);
    Contratar(2, 1, 1500, Dia(26, 3));
    Contratar(3, 1, 1500, Dia(1, 4), Dia(20, 3)); // given up before it began
    // Both batches are made before either is stored, as two workstations could do, so the second
    // passes generation and has to be refused when it is stored.
    const auto lote = rescindir(20), deOutraEstacao = rescindir(25);
    lote->GravarRecibo(lote->Recibos);
    const std::string recusa = "O contrato 1, de Ivo, já tem o recibo de rescisão, de 03/2025. Para corrigi-lo, exclua-o primeiro (F8). "
                               "Se já foi pago, estorne antes a baixa em Estornar Recebimentos e Repasses.";
    EXPECT_EQ(Recusa([&] { deOutraEstacao->GravarRecibo(deOutraEstacao->Recibos); }), recusa);
    EXPECT_EQ(rescindir(25)->Avisos.join('|').toStdString(), recusa);
    // Only contract 1 is ended, with 1000 * 20 / 30. Contract 2 hasn't begun on the 20th and
    // contract 3 was already written off.
    EXPECT_EQ(Linhas("select CODIGOCONTRATO, VLRALUGUEL from RECIBO"), "1 666.67");

    // It was written off by hand, and the next tenant has the month's receipt.
    Executar("delete from RECIBO");
    Executar("update CONTRATO set BAIXADO = '1', DTBAIXA = '2025-03-25' where CODIGOCONTRATO = 1");
    const auto mensal = Gerar();
    mensal->GravarRecibo(mensal->Recibos);
    // The month's receipt, made for contract 2, must not block the final one of contract 1. They
    // charge 1500 * 5 / 30 = 250 and 1000 * 25 / 30 = 833.33.
    const auto ultimo = rescindir(25);
    ultimo->GravarRecibo(ultimo->Recibos);
    EXPECT_EQ(Linhas("select CODIGOCONTRATO, VLRALUGUEL, RESCISAO from RECIBO order by 1"), "1 833.33 1|2 250 0");
    EXPECT_EQ(Gerar()->Avisos, QStringList());
}

TEST_F(Recibos, AContractThatWasTakenBackEndsAgain)
{
    Alugar(1, 1000);
    const auto lote = [](int mes) {
        auto novo = std::make_unique<nLocDPGerarRecibo_U::TnLocDPGerarRecibo>(false);
        novo->CodigoEscrit = 1;
        novo->Referencia = Dia(1, mes);
        novo->CodigoImovel = "1";
        return novo;
    };
    // Storing a final receipt doesn't write the contract off, so the months after it are charged
    // as for a contract that was taken back. The second end is allowed, but with a notice naming
    // the first.
    for (const int mes : {3, 4, 5, 6}) {
        const auto recibos = lote(mes);
        mes == 3 || mes == 6 ? recibos->GerarRescisao(Dia(20, mes)) : recibos->GerarRecibo();
        EXPECT_EQ(recibos->Avisos.join('|').toStdString(),
                  mes < 6 ? ""
                          : "O contrato 1, de Ivo, já teve um recibo de rescisão, de 03/2025: confira se os dias seguintes daquele mês "
                            "foram cobrados.");
        recibos->GravarRecibo(recibos->Recibos);
    }
    EXPECT_EQ(Linhas("select VLRALUGUEL, RESCISAO from RECIBO order by DTREFERENCIA"), "666.67 1|1000 0|1000 0|666.67 1");

    // The first end is taken back for good; the last one stays.
    Executar("update CONTRATO set BAIXADO = '1', DTBAIXA = '2025-06-20'");
    const auto primeiro = lote(3);
    // Deleting the March receipt reopens nothing, because the write-off of June belongs to the
    // later end.
    EXPECT_EQ(primeiro->ExcluirGravados(primeiro->ReciboAntesDaRescisao(Dia(20, 3))).Reabertos, 0);
    EXPECT_EQ(Linhas("select (select count(*) from RECIBO), BAIXADO from CONTRATO"), "3 1");
    // With the remaining final receipt moved to March, June has none again. One from another month
    // must not silence the notice.
    Executar("update RECIBO set DTREFERENCIA = '2025-03-01' where RESCISAO = 1");
    const auto junho = lote(6);
    junho->GerarRecibo();
    EXPECT_EQ(junho->Avisos,
              QStringList("O contrato 1 foi baixado em 20/06/2025: este mês é do recibo de rescisão, que ainda não existe."));
}

TEST_F(Recibos, AnIsolatedReceiptStandsBesideThatOfTheMonth)
{
    Alugar(1, 1000);
    Fixo(1, 1, Condominio, 80, true, true);
    Fixo(1, 2, Conserto, 30, false);
    const auto lote = Gerar();
    lote->GravarRecibo(lote->Recibos);
    EXPECT_EQ(Gerar()->Recibos.size(), 0);
    // Whether an entry's receipt was the month's or an isolated one must not be read from this
    // flag afterwards: it can change once the entry has been charged.
    Executar("update LCTOFIXO set GERARRECIBOISOLADO = 1");
    EXPECT_EQ(Gerar()->Recibos.size(), 0) << "it was the month's when it was charged";
    // Only it was paid, and stays when the others are made again.
    Executar("delete from RECIBO where VLRALUGUEL = 1000");
    // A tax line on the isolated receipt must not make it pass for the month's receipt.
    InsertRegistro("RECIBOEVENTO", "CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, CODIGOEVENTO, OPERACAO, VLRLANC, TIPOPESSOA",
                   {1, PegarValorCampo("RECIBO", "CODIGORECIBO"), 9, 7, Irrf, -1, 8, gpProprietario}); // the tax on it
    ASSERT_EQ(Gerar()->Recibos.size(), 1);
    EXPECT_EQ(Linhas(*Gerar()->Recibos.at(0)), "5:2 1000|7:1 1000");
    nLocDPGerarRecibo_U::TnLocDPGerarRecibo ultimo(false);
    ultimo.CodigoEscrit = 1;
    ultimo.Referencia = Marco;
    ultimo.GerarRescisao(Dia(15, 3));
    ultimo.GravarRecibo(ultimo.Recibos);
    // The final receipt, 1000 * 15 / 30 = 500, is stored beside the isolated one, which stays as
    // it was.
    EXPECT_EQ(Linhas("select VLRALUGUEL, RESCISAO from RECIBO order by 1"), "80 0|500 1");
}

TEST_F(Recibos, NothingFallsDueBeforeTheContractBeginsOrEnds)
{
    Alugar(1, 1000, {100}, Dia(20, 3));
    const auto datas = [](const TRecibo &recibo) {
        QStringList dias;
        for (const TDateTime data :
             {recibo.DataVencimentoBonificado(), recibo.DataVencimento(), recibo.DataVencimentoMulta(), recibo.DataRepasse()})
            dias << FormatDateTime("dd/mm", data);
        return dias.join(' ').toStdString();
    };
    // The usual days are the 5th, 10th, 11th and 15th. Any that falls before the contract's start,
    // or before its end in a final receipt, moves to that day; ending on the 12th therefore leaves
    // the owner's 15th alone.
    EXPECT_EQ(datas(*TBuildRecibo::Gerar(Referencia())), "20/03 20/03 20/03 20/03");
    EXPECT_EQ(datas(*TBuildRecibo::Gerar(Referencia(1, 4))), "05/04 10/04 11/04 15/04");
    EXPECT_EQ(datas(*TBuildRecibo::Gerar(TParamentroRecisao{Referencia(1, 4), Dia(12, 4)})), "12/04 12/04 12/04 15/04");
    EXPECT_EQ(datas(*TBuildRecibo::Gerar(TParamentroRecisao{Referencia(1, 4), Dia(28, 4)})), "28/04 28/04 28/04 28/04");
}

TEST_F(Recibos, TheAgreedFineCountsToTheContractsOwnLastDay)
{
    Alugar(1, 1000);
    Aditar(1, 1, 900, Dia(1, 1), Dia(30, 6));
    Aditar(1, 2, 1000, Dia(1, 7), Dia(31, 12));
    Executar("update CONTRATOLOCACAO set VLRMULTACONTRATUAL = 3650");
    // 3650 over the 365 days of the contract is 10 a day. Ending on the 20th leaves 11 days, on
    // the 30th one and on the 31st none. Counting from the last addendum's term alone, or to its
    // end held at day 30, would give other values.
    for (const auto &[dia, multa] : {std::pair{20, 110.0}, {30, 10.0}, {31, 0.0}}) {
        nLocDPGerarRecibo_U::TnLocDPGerarRecibo lote(false);
        lote.CodigoEscrit = 1;
        lote.Referencia = Dia(1, 12);
        lote.GerarRescisao(Dia(dia, 12));
        EXPECT_EQ(lote.Recibos.at(0)->PegarValorEventoMultaRescisao(), multa) << dia;
    }
}

TEST_F(Recibos, WhatAMissingTenantShouldPayIsNamed)
{
    Administrar(1);
    Alugar(2, 1000);
    for (const int imovel : {1, 2})
        Fixo(imovel, 1, Condominio, 300, true);
    Fixo(1, 2, Conserto, 80, true); // no tenant would pay that
    EXPECT_EQ(Gerar()->Avisos,
              QStringList("O imóvel 1 está sem inquilino: o lançamento fixo de 300,00, que é dele, ficou só com os proprietários."));
}

TEST_F(Recibos, EntriesThatNoReceiptTookAreListed)
{
    Alugar(1, 1000);
    Alugar(2, 0);
    Fixo(1, 1, Conserto, 70, false, false, Dia(1, 2));
    Fixo(1, 2, Conserto, 20, false);
    // An entry for a later month can still be charged, so it isn't listed; the one of February
    // can't, since receipts take only their own month.
    Fixo(2, 1, Conserto, 1234.5, false, false, Dia(1, 4));
    const QString aviso = "Lançamentos fixos do imóvel 1 que nenhum recibo cobrou: %1. Mude a competência deles para um mês sem recibo.";
    const auto lote = Gerar();
    EXPECT_EQ(lote->Avisos, QStringList(aviso.arg("70,00 de 02/2025")));
    lote->GravarRecibo(lote->Recibos);
    // Entered after March's receipt was stored, so no receipt of that month will take it any more
    // and it joins the list.
    Fixo(1, 3, Conserto, 30, false);
    EXPECT_EQ(Gerar()->Avisos, QStringList(aviso.arg("70,00 de 02/2025; 30,00 de 03/2025")));
}

TEST_F(Recibos, AreNotStoredForWhatAColleagueHasChangedMeanwhile)
{
    Alugar(1, 100);
    Alugar(2, 200);
    // A second connection to the same database stands for the colleague, whose changes the batch
    // in memory knows nothing of.
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    for (const char *mudanca : {"delete from LCTOFIXO", "update LCTOFIXO set VLREVENTO = 26",
                                "update CONTRATOLOCACAO set VLRALUGUEL = 101 where CODIGOCONTRATO = 1",
                                "update CONTRATOLOCACAO set VLRBONIFICACAO = 5 where CODIGOCONTRATO = 1"}) {
        // Every round needs the entry back at 25, as the first two changes delete or alter it.
        Executar("delete from LCTOFIXO");
        Fixo(1, 1, Conserto, 25, false);
        const auto lote = Gerar();
        // Makes sure that the change really touched a row; otherwise the refusal below would be
        // tested against unchanged data.
        ASSERT_GT(colega.ExecutarSQLDireto(mudanca), 0);
        EXPECT_EQ(Recusa([&] { lote->GravarRecibo(lote->Recibos); }),
                  "Os contratos ou lançamentos destes imóveis mudaram depois que os recibos foram gerados: 1. Gere os recibos de novo.")
            << mudanca;
    }
    EXPECT_EQ(Valor("select count(*) from RECIBO"), 0);
    const auto lote = Gerar();
    lote->GravarRecibo(lote->Recibos);
    EXPECT_EQ(Valor("select count(*) from RECIBO"), 2);
}

TEST_F(Recibos, AreStoredAllOrNoneAndOnlyOnce)
{
    Alugar(1, 100);
    Alugar(2, 200);
    Fixo(1, 1, Conserto, 25, false);
    const auto lote = Gerar(), deOutraEstacao = Gerar();
    // Makes the insert for property 2 fail after property 1 has had its turn, to show that the
    // first receipt and the mark on its entry are undone too.
    Executar("create trigger IMPEDIR for RECIBO before insert as begin if (new.CODIGOIMOVEL = 2) then exception MUNICIPIOUSADO; end");
    EXPECT_NE(Recusa([&] { lote->GravarRecibo(lote->Recibos); }), "");
    EXPECT_EQ(Linhas("select (select count(*) from RECIBO), CODIGORECIBO from LCTOFIXO"), "0 -");

    nDMConexao.EsquecerComandos();
    Executar("drop trigger IMPEDIR");
    // The failed attempt must leave the batch itself usable: the same objects are stored now
    // without being generated again.
    lote->GravarRecibo(lote->Recibos);
    // Both the batch that was just stored and one generated before it are refused, so storing
    // checks the database and not merely its own state.
    for (const auto &outraVez : {lote.get(), deOutraEstacao.get()})
        EXPECT_EQ(Recusa([&] { outraVez->GravarRecibo(outraVez->Recibos); }),
                  "O imóvel 1 já tem o recibo deste mês. Gere os recibos de novo.");
    EXPECT_EQ(Valor("select count(*) from RECIBO"), 2);
}

}
