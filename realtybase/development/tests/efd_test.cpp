/*
 * Checks the monthly EFD-Contribuições figures of property sales, from receipts and costs put into
 * a test database. The fixture calculates a month through apuracao, and some tests then read the
 * stored result back through a separate TnEFDContribuicoes. Lista turns records into text, with
 * spaces between fields and a bar between records, so one string checks values and order together.
 * Credits depend on what earlier months have taken, so the order of the calls to Apurar matters.
 */
#include "nIncEntidadeEFDContribuicoes.h"
#include "nObrasDeTeste.h"

using namespace nIncEntidadeEFDContribuicoes;

namespace {

class EFD : public Obras {
protected:
    void SetUp() override
    {
        Obras::SetUp();
        Cadastros();
        Estrutura(0.25);
        EnderecoDoEscritorio();
        // Gives each person a federal number ending in their own code, which later expectations
        // use to tell who was declared.
        Executar("update PESSOAFINANCEIRO set INSCFEDERAL = '111.111-' || CODIGOPESSOAFIN");
        apuracao.CodigoEscrit = "1";
    }
    // Each record reads: unit, sale price, received in earlier months, received in this month. The
    // day is always the first, as the period is a month.
    std::string Apurar(int mes)
    {
        apuracao.Competencia = Em(1, mes);
        apuracao.GerarRegistros();
        return Lista(apuracao.Registro, [](auto &r) { return VariantList{r.CodigoImovel, r.VlTotVend, r.VlRecAcum, r.VlTotRec}; });
    }
    TnApuracaoEFDContribuicoes apuracao;
};

TEST_F(EFD, UnitsShareTheReceiptsOfTheirSale)
{
    CriarPessoa(8, "Beto", 1, "222.2-2");
    // Unit 4 has no price, so it gets an error instead of a record, and the other three share the
    // receipts equally.
    Venda(1, {{1, 300}, {2, 300}, {3, 300}, {4, 0}});
    Executar("insert into VENDACOMPRADOR values (1, 1, 8, 0)");
    Receber(1, Em(31, 1), 10);
    // The month counts 90 + 12 - 5 + 3 = 100: the payment with interest, less the discount, plus
    // the increase.
    Receber(1, Em(28, 2), 90, 12, 5, 3);
    Receber(1, Em(1, 3), 7);
    Venda(2, {{5, 100}});
    Receber(2, Em(5, 1), 100);
    Receber(2, Em(5, 2), 0, 9); // interest after it was paid off
    Venda(3, {{6, 100}});
    Receber(3, Em(5, 2), 20);
    Executar("delete from VENDACOMPRADOR where CODIGOVENDA = 3");

    // Of the 100, the units get 33.33, 33.33 and 33.34, and the 10 of January are split likewise.
    // The price of 301 is 300 plus a third of the increase of 3. Sale 2 is absent although it had
    // interest in February, and the receipt of March isn't counted yet.
    EXPECT_EQ(Apurar(2), "1 301 3.33 33.33|2 301 3.33 33.33|3 301 3.34 33.34");
    EXPECT_EQ(Lista(apuracao.MensagemErroVendaArray, [](auto &e) { return VariantList{e.CodigoVenda, e.Erro}; }),
              "1 Imóvel 4 não tem valor de venda|3 Não possui compradores e/ou parcelamento definido");
    const TnRegistroF200 &r = apuracao.Registro.at(0);
    EXPECT_EQ((r.CpfCnpjAdqu + u' ' + r.InfComp).toStdString(), "111.111-7 22222");
    // No tax rates exist in this test, so the base is 0 and there is no credit record.
    EXPECT_EQ(r.VlBcPis, 0);
    EXPECT_FALSE(r.RegistroF205);

    // With both options off, interest and increase no longer count, and 90 - 5 = 85 remains.
    Executar("update OPCAOSISTEMA set VALORJUROEFD = '0', VALORACRESCIMOEFD = '0'");
    Executar("update VENDAPARCELARECEBERCAB set CODIGOPESSOAFIN = 8");
    Executar("update IMOVEL set CODIGOEMPREEND = null where CODIGOIMOVEL = 3");
    // Unit 3 now has no development and is rejected, but its 28.33 isn't spread over the other
    // two. Sale 3 appears because its instalments now name a person.
    EXPECT_EQ(Apurar(2), "1 300 3.33 28.33|2 300 3.34 28.34|6 100 0 20") << "a rejected unit keeps its share";
    EXPECT_EQ(apuracao.CountErroVenda, 2);
    // Cancelled on the first day of the month, the sale is left out of that month altogether.
    Executar("update VENDA set DATACANCELAMENTO = '2025-02-01' where CODIGOVENDA = 1");
    EXPECT_EQ(Apurar(2), "6 100 0 20");
}

TEST_F(EFD, CreditsFollowCostsAndAreReadBack)
{
    Executar("update EMPREENDIMENTO set APROPRIACREDITOEFD = 2");
    Executar("insert into OBRA (CODIGOESCRIT, CODIGOOBRA, CODIGOEMPREEND) values (1, 2, 1)");
    // The later budget of work 1 replaces the 1 of 2024, so the two works add up to 40000. A
    // quarter of that, 10000, belongs to the unit.
    for (const VariantList &orcamento : std::vector<VariantList>{{1, Em(1, 1, 2024), 1}, {1, Em(1, 1), 30000}, {2, Em(1, 1), 10000}})
        Executar("insert into OBRAORCAMENTO values (1, ?, ?, ?, null)", orcamento);
    // Rows with unit 0 give the tax on the sale, here the newer one with 9 and 9. The row of unit
    // 1 gives the credit rates of 2 and 10.
    for (const VariantList &aliquota :
         std::vector<VariantList>{{0, Em(1, 1, 2020), 1, 0.65, 3}, {0, Em(1, 1), 2, 9, 9}, {1, Em(1, 1), 50, 2, 10}})
        Executar("insert into IMOVELPISCOFINS values (1, 1, ?, ?, ?, ?, ?)", aliquota);
    // The share value is stored as 0, so the costs come from quantity times the unit cost of 10.
    // The row of type 0 with 999 must not count.
    for (int codigo = 1;
         const auto &[dia, tipo, insumo, quantidade] :
         {std::tuple{Em(9, 1), 2, Cimento, 100}, {Em(9, 2), 3, Cimento, 50}, {Em(9, 2), 2, Pintura, 20}, {Em(9, 2), 0, Cimento, 999}})
        Executar("insert into RATEIO values (1, 1, 11, ?, ?, ?, 0, 11, null, 1, ?, 10, ?)", {codigo++, dia, quantidade, tipo, insumo});
    Venda(1, {{1, 10000}});
    Receber(1, Em(10, 1), 1000);
    Receber(1, Em(10, 2), 1500);
    // January has to be calculated first, because February subtracts the credits it took.
    Apurar(1);
    EXPECT_EQ(Apurar(2), "1 10000 1000 1500");

    TnEFDContribuicoes leitor;
    leitor.InscrFederal = "111.111-1";
    leitor.Competencia = Em(1, 2);
    leitor.GerarRegistros();
    // The tax is 9 % of 1500, which is 135. The 25 is the part of the price received so far, 2500
    // of 10000.
    EXPECT_EQ(Lista(leitor.Registro,
                    [](auto &r) {
                        return VariantList{r.IndOper, r.UnidImob, r.IdentEmp,     r.CpfCnpjAdqu,    r.CstPis,
                                           r.VlPis,   r.VlCofins, r.PercRecReceb, r.Escritorio.Rais};
                    }),
              "01 06 Aurora 1111117 2 135 135 25 4202404");
    // February's cost is 500 + 200 = 700, and the 200 of Pintura are excluded, leaving 1000 + 700
    // - 200 = 1500. At 2 % that is a credit of 30, of which 25 % is 7.5; less the 2 of January,
    // 5.5 are taken now and 22.5 remain for later.
    EXPECT_EQ(Lista(leitor.Registro,
                    [](auto &r) {
                        const TnRegistroF205 c = r.RegistroF205.value();
                        return VariantList{c.VlCusIncAcUmAnt,  c.VlCusIncPerEsc,  c.VlExcBcCusIncAcum, c.VlBcCusInc,
                                           c.CstCofins,        c.VlCredPisAcum,   c.VlCredPisDescAnt,  c.VlCredPisDesc,
                                           c.VlCredPisDescFut, c.VlCredCofinsDesc};
                    }),
              "1000 700 200 1500 50 30 2 5.5 22.5 27.5");
    // The budget of 10000 less the 1500 incurred leaves 8500, or 8300 without the excluded 200.
    // The month received 15 % of the price, so the base is 1245.
    EXPECT_EQ(Lista(leitor.Registro,
                    [](auto &r) {
                        const TnRegistroF210 c = r.RegistroF210.value();
                        return VariantList{c.VlCusOrc, c.VlCusOrcAju, c.VlBcCred, c.VlCredPisUtil, c.VlCredCofinsUtil};
                    }),
              "8500 8300 1245 24.9 124.5");

    EXPECT_FALSE(leitor.ExistePeriodoIntegrado());
    // Saved twice on purpose: repeating it for the same period mustn't fail.
    leitor.GravarPeriodoIntegrado();
    leitor.GravarPeriodoIntegrado();
    EXPECT_TRUE(leitor.ExistePeriodoIntegrado());
    EXPECT_EQ(leitor.AjustarValor(1234.565, 2).toStdString(), "1234,57");
    leitor.InscrFederal = "9";
    EXPECT_EQ(Recusa([&] { leitor.GerarRegistros(); }), "Nenhuma empresa localizada para a inscrição federal 9");
    // After a failed reading, saving must be refused too; the wording isn't checked.
    EXPECT_NE(Recusa([&] { leitor.GravarPeriodoIntegrado(); }), "");
}

TEST_F(EFD, CreditsAreTakenOnceAndNotOnWhatWasReversed)
{
    Executar("update EMPREENDIMENTO set APROPRIACREDITOEFD = 1");
    Executar("insert into IMOVELPISCOFINS values (1, 1, 1, '2025-01-01', 50, 2, 10)");
    // Negative types take back earlier costs: January has 120 - 20 = 100 at a cost of 10 each,
    // March 30 - 10 = 20. The 999 of type -1 must not count.
    for (int codigo = 1; const auto &[dia, tipo, quantidade] :
                         {std::tuple{Em(9, 1), 2, 120}, {Em(10, 1), -3, 20}, {Em(9, 3), 3, 30}, {Em(10, 3), -2, 10}, {Em(11, 3), -1, 999}})
        Executar("insert into RATEIO values (1, 1, 11, ?, ?, ?, 0, 11, null, 1, ?, 10, ?)", {codigo++, dia, quantidade, tipo, Cimento});
    Venda(1, {{1, 10000}});
    const auto creditos = [&](int mes) {
        Apurar(mes);
        return Lista(apuracao.Registro, [](auto &r) {
            const TnRegistroF205 c = r.RegistroF205.value();
            return VariantList{c.VlCusIncAcUmAnt, c.VlCusIncPerEsc,      c.VlCredPisDescAnt,
                               c.VlCredPisDesc,   c.VlCredCofinsDescAnt, c.VlCredCofinsDesc};
        });
    };
    Receber(1, Em(10, 1), 5000);
    Receber(1, Em(10, 3), 2500);
    Receber(1, Em(10, 6), 2500);
    EXPECT_EQ(creditos(1), "0 1000 0 10 0 50");
    // Without a receipt in the month there is no record, and the sequence goes on in March.
    EXPECT_EQ(creditos(2), "");
    // The credit on 1200 at 2 % is 24, of which 75 % is 18; less the 10 taken in January, 8
    // remain. COFINS follows the same steps with 120, 90 and 50.
    EXPECT_EQ(creditos(3), "1000 200 10 8 50 40");
    EXPECT_EQ(creditos(1), "0 1000 0 10 0 50") << "later months don't count";
    // No costs are new in June, but the price is now fully received, so the rest of the credit, 24
    // - 18 = 6, is taken.
    EXPECT_EQ(creditos(6), "1200 0 18 6 90 30");
}

TEST_F(EFD, InstalmentsWithInterestAreDeclaredToTheLastAndCreditsEndWithThePrice)
{
    Executar("update EMPREENDIMENTO set APROPRIACREDITOEFD = 2, DATAINICIOCREDITOEFD = '2025-02-01'");
    Executar("insert into IMOVELPISCOFINS values (1, 1, 1, '2025-01-01', 50, 1, 10)");
    Executar("insert into OBRAORCAMENTO values (1, 1, '2025-01-01', 8000, null)");
    Executar("insert into RATEIO values (1, 1, 11, 1, '2025-01-09', 100, 0, 11, null, 1, 2, 10, ?)", {Cimento});
    Venda(1, {{1, 1000}});
    // Four receipts of 400 against a price of 1000, so the price is covered during March and April
    // goes beyond it.
    for (const int mes : {1, 2, 3, 4})
        Receber(1, Em(10, mes), 400);
    Executar("update VENDAPARCELARECEBERBAIXA set VALORVARIACAOMOEDA = 100 where DATABAIXA = '2025-04-10'");
    const char *const esperados[] = {"1 1000 0 400", "1 1000 400 400", "1 1000 800 400", "1 1100 1200 500"};
    double f205 = 0;
    QStringList f210;
    for (int mes = 1; const char *esperado : esperados) {
        EXPECT_EQ(Apurar(mes++), esperado);
        const TnRegistroF200 &r = apuracao.Registro.front();
        // mes was already raised by the call above, so mes > 2 means from February on.
        EXPECT_EQ(r.RegistroF205.has_value(), mes > 2) << "before the month from which credits are taken";
        f205 += r.RegistroF205 ? r.RegistroF205->VlCredPisDesc : 0;
        f210 << (r.RegistroF210 ? NumeroParaTexto(r.RegistroF210->VlBcCred) : "-");
    }
    EXPECT_EQ(f205, 10) << "1 % of 1000";
    // The unit's quarter of the budget is 2000, less 1000 incurred. February takes 40 % of the
    // remaining 1000, March only the 20 % still open in the price, and April nothing.
    EXPECT_EQ(f210.join(' ').toStdString(), "- 400 200 0");
}

TEST_F(EFD, UnderRetAReceiptCountsOnceFromTheDayOfJoining)
{
    Executar(
        "insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, NOMEEMPRE, ADESAORET, DATAADESAO) values (1, 2, 'Sol|Mar', '1', '2025-02-10')");
    Executar("update IMOVEL set CODIGOEMPREEND = 2 where CODIGOIMOVEL in (2, 3)");
    Venda(1, {{1, 2000}, {2, 1000}, {3, 1000}});
    // One receipt falls on the day before joining and one on the day itself, which already counts
    // under RET.
    Receber(1, Em(9, 2), 100);
    Receber(1, Em(10, 2), 200, 20, 10);
    EXPECT_TRUE(Recusa([&] { Apurar(2); }).starts_with("Para gerar o arquivo, você deve informar o Código da Receita"));
    Executar("update or insert into CONFIGRET (CHAVE, CODIGORECEITARET) values ('1', '4095')");
    // Unit 1 has half of both receipts, (100 + 210) / 2 = 155. Units 2 and 3 have only their
    // quarter of the first one here.
    EXPECT_EQ(Apurar(2), "1 2000 0 155|2 1000 0 25|3 1000 0 25") << "before that day, the units under RET are taxed as others";

    TnEFDContribuicoes leitor;
    leitor.Competencia = Em(1, 2);
    leitor.CodigoEmpreend = "2";
    leitor.GerarRegistros();
    EXPECT_EQ(leitor.Registro.size(), 2u);
    // The development has half of the second receipt: 100 plus 10 interest less 5 discount gives a
    // base of 105, and 4 % of it is 4.2. The bar in its name becomes a space, since bars separate
    // the fields of the generated file.
    EXPECT_EQ(
        Lista(leitor.Registro1800,
              [](auto &r) { return VariantList{r.NomeEmpreend, r.RecRecebRet, r.RecFinRet, r.BcRet, r.VlRecUni, r.DtRecUni, r.CodRec}; }),
        "Sol Mar 100 10 105 4.2 01/02/2025 4095");
    Executar("update VENDAPARCELARECEBERBAIXA set ALIQRET = 0"); // the development was marked after them
    // A rate of 0 on the receipt gives way to the configured one, and 6 % of 105 is 6.3.
    Executar("update CONFIGRET set ALIQRET = 6");
    Apurar(2);
    EXPECT_EQ(Lista(apuracao.Registro1800, [](auto &r) { return VariantList{r.AliqRet, r.VlRecUni}; }), "6 6.3");

    // Without prices, the units have equal parts.
    Executar("update VENDAIMOVEL set VALORVENDA = 0");
    Apurar(2);
    // Two of three equal units belong to the development, so it has two thirds of the 200.
    EXPECT_EQ(Lista(apuracao.Registro1800, [](auto &r) { return VariantList{r.RecRecebRet}; }), "133.33");

    Executar("update MUNICIPIO set CODIGORAIS = 0");
    EXPECT_EQ(Apurar(2), "");
    EXPECT_EQ(apuracao.MsgErroEscrit.toStdString(), "Empresa 1 não tem código RAIS informado em seu município (Código 1, Blumenau - SC)");
    // Now the missing address is reported instead of the missing municipal code.
    Executar("delete from PESSOAENDERECO");
    Apurar(2);
    EXPECT_EQ(apuracao.MsgErroEscrit.toStdString(), "Empresa 1 não tem endereço padrão.");
}

}
