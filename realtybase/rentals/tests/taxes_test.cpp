/*
 * Runs the yearly declaration, the income statements and the service invoices over small hand-made
 * receipts and sales. SetUp prepares an office, a rented property and a declaration for 2025;
 * Recibo stores the lines of a receipt, Quitar its payments, and Meses turns what dimob found into
 * one string to compare. Stored rows and the filters set on dimob or on an invoice list stay in
 * place for the next run of the same test, so the steps inside a test build on each other.
 */
#include "nLocacaoDeTeste.h"
#include "nDimob.h"
#include "nLocEntidadeNotaFiscal.h"
#include "nMensagens.h"

using namespace nDimob;
using namespace nLocEntidadeNotaFiscal;

namespace {

class Fiscais : public Locacao {
protected:
    void SetUp() override
    {
        Locacao::SetUp();
        // Kind 2 is a company and 1 a natural person. Person 9 has to be the latter, since a
        // company is refused as the responsible person.
        CriarPessoa(1, "Imobiliária Sol & Mar", 2, "11.222.333/0001-81");
        CriarPessoa(9, "Caio", 1, "529.982.247-25");
        Executar("update ESCRITORIO set CODIGORESPPESSOAJURRFB = 9");
        // Each flag is the factor with which an event's amount enters a sum: rent for event 2,
        // commission for 4, withheld tax for 5. Another test sets 1 and -1 for further events.
        Executar(
            "update EVENTO set VLRALUGUEL = iif(CODIGOEVENTO = 2, 1, 0), VLRCOMISSAO = iif(CODIGOEVENTO = 4, 1, 0), VLRIRRF = iif(CODIGOEVENTO = 5, 1, 0)");
        Alugar(1, 100);
        Executar(
            "insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, NRENDERECO, COMPLEMENTO) values (5, 1, 1, '7', 'Fundos')");
        dimob.CodigoEscrit = 1;
        dimob.AnoCalendario = 2025;
        dimob.GerarLocacao = true;
    }

    /// Person, event and amount of each line; person 5 is the tenant.
    static void Recibo(int codigo, TDateTime mes, const std::vector<std::tuple<int, int, double>> &linhas)
    {
        InsertRegistro("RECIBO", "CODIGOESCRIT, CODIGORECIBO, CODIGOIMOVEL, CODIGOCONTRATO, DTREFERENCIA", {1, codigo, 1, 1, mes});
        for (int seq = 1; const auto &[pessoa, evento, valor] : linhas)
            InsertRegistro("RECIBOEVENTO", "CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, CODIGOEVENTO, VLRLANC, TIPOPESSOA",
                           {1, codigo, seq++, pessoa, evento, valor, pessoa == 5 ? 2 : 1});
    }
    static void Quitar(int recibo, int pessoa, TDateTime dia, double multa = 0)
    {
        // Receipt 1 and person 5 give title 15, a number that one test also writes by hand. The
        // numbers stay unique while persons have a single digit.
        const int titulo = recibo * 10 + pessoa;
        InsertRegistro("TITULOS", "CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN", {1, titulo, pessoa});
        Executar("insert into RECIBOTITULOS values (1, ?, ?, 1, ?, ?)", {recibo, titulo, pessoa, pessoa == 5 ? 2 : 1});
        InsertRegistro("TITULOSBAIXA", "CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, DTPAGAMENTO, VLRMULTA", {1, titulo, 1, dia, multa});
    }
    /// "7/3 100 10 0": owner, month, rent, commission and tax.
    std::string Meses() const
    {
        QStringList meses;
        for (const TFichaRendimento &ficha : dimob.ListaRendimentos)
            for (int mes = 0; const TRendimento &r : ficha.Rendimentos)
                if (++mes; r.RendBruto != 0)
                    meses << QString("%1/%2 %3 %4 %5")
                                 .arg(ficha.DadosContrato.Proprietario.Codigo)
                                 .arg(mes)
                                 .arg(r.RendBruto)
                                 .arg(r.ValorComisao)
                                 .arg(r.ImpostoRetido);
        return meses.join(u'|').toStdString();
    }

    TnDimob dimob;
};

TEST_F(Fiscais, TheDeclarantNeedsSettingsAndAResponsiblePerson)
{
    // No receipt exists yet, so the result is false, but the declarant's data is filled in all the
    // same: the accent and the & are dropped from the name and the CPF is reduced to its digits.
    EXPECT_FALSE(dimob.Executar());
    EXPECT_EQ(dimob.DadosIniciais.Locadora.Nome.toStdString(), "Imobiliaria Sol Mar");
    EXPECT_EQ(dimob.DadosIniciais.RespLocadora.InscFederal.toStdString(), "52998224725");
    Executar("delete from EMPRESACONFIGURACAO");
    EXPECT_FALSE(dimob.Executar()); // it may only sell
    Recibo(1, Marco, {{5, Aluguel, 100}});
    EXPECT_TRUE(Recusa([&] { dimob.Executar(); }).starts_with("Antes de prosseguir"));
    dimob.GerarLocacao = false;
    const std::pair<const char *, const char *> casos[] = {
        {"update ESCRITORIO set CODIGORESPPESSOAJURRFB = 1", "Responsável junto à RFB, associado"},
        {"update ESCRITORIO set CODIGORESPPESSOAJURRFB = null", "Contribuinte não possui responsável"}};
    for (const auto &[mudanca, recusa] : casos) {
        Executar(mudanca);
        EXPECT_TRUE(Recusa([&] { dimob.Executar(); }).starts_with(recusa)) << recusa;
    }
}

TEST_F(Fiscais, RentsAreDeclaredByOwnerInTheMonthOfTheTransfer)
{
    // Receipt 1 counts for all three owners in March, when owner 7 was paid, although the tenant
    // paid in February and 8 and 9 have no title. Rent and fee are split by the Repasse lines:
    // 33.33 + 33.33 + 33.34 = 100 and 6.66 + 6.67 + 6.67 = 20. The tax of 4 stays with owner 8,
    // whose line it is.
    Recibo(1, Marco, {{5, Aluguel, 100}, {7, Repasse, 30}, {8, Repasse, 30}, {9, Repasse, 30}, {7, Taxa, 20}, {5, Irrf, 4}, {8, Irrf, 4}});
    Quitar(1, 5, Dia(28, 2));
    Quitar(1, 7, Dia(15, 3));
    Recibo(2, Dia(1, 4), {{5, Aluguel, 200}, {7, Repasse, 200}});
    // The fine of 5 that comes with the transfer adds to the income: 200 + 5 = 205.
    Quitar(2, 7, Dia(15, 4), 5);
    Recibo(3, Dia(1, 5), {{7, Aluguel, 50}, {7, Repasse, 50}}); // no tenant
    Quitar(3, 7, Dia(15, 5));
    Recibo(4, Dia(1, 12), {{5, Aluguel, 70}, {7, Repasse, 70}});
    Quitar(4, 5, Dia(30, 12));
    Quitar(4, 7, Dia(5, 1, 2026));
    EXPECT_TRUE(dimob.Executar());
    EXPECT_EQ(Meses(), "7/3 33.33 6.66 0|7/4 205 0 0|8/3 33.33 6.67 4|9/3 33.34 6.67 0");
    EXPECT_EQ(dimob.ListaRendimentos.Current().DadosContrato.Imovel.Endereco.EnderecoCompleto.toStdString(),
              "Rua XV de Novembro 10 B Centro");
    // The filters add up: owner 9 has nothing for property 2, so the last run returns false.
    dimob.CodigoProprietario = "9";
    dimob.Executar();
    EXPECT_EQ(Meses(), "9/3 33.34 6.67 0");
    dimob.CodigoImovel = "2";
    EXPECT_FALSE(dimob.Executar());
}

TEST_F(Fiscais, WhatTheTenantPaysForTheOwnerIsDeclaredOnce)
{
    Executar("update EVENTO set VLRALUGUEL = case CODIGOEVENTO when 7 then 1 when 9 then -1 else VLRALUGUEL end");
    // In receipt 1 the fee of 50 stands both as the tenant's and as the owner's line and counts
    // once: 1050, not 1100. In receipt 2 the repair lowers the rent to 900, which the transfers of
    // 600 and 400 split into 540 and 360.
    Recibo(1, Marco, {{5, Aluguel, 1000}, {5, Condominio, 50}, {7, Repasse, 1000}, {7, Condominio, 50}});
    Recibo(2, Dia(1, 4),
           {{5, Aluguel, 1000}, {5, Conserto, 100}, {7, Repasse, 600}, {8, Repasse, 400}, {7, Conserto, 60}, {8, Conserto, 40}});
    // There are no transfers to split by, so the owners' own fee lines of 30 and 20 decide.
    Recibo(3, Dia(1, 5), {{5, Condominio, 50}, {7, Condominio, 30}, {8, Condominio, 20}}); // without a rent
    Recibo(4, Dia(1, 6), {{5, Aluguel, 1000}, {7, Repasse, 1000}, {7, Conserto, 100}});    // between owner and office
    // The tenant's 50 matches the owner's line of 50, and the further 100 is the owner's alone:
    // 1000 - 50 - 100 = 850.
    Recibo(5, Dia(1, 7), {{5, Aluguel, 1000}, {5, Conserto, 50}, {7, Repasse, 1000}, {7, Conserto, 50}, {7, Conserto, 100}});
    for (const auto &[recibo, pessoa] : {std::pair{1, 7}, {2, 7}, {2, 8}, {3, 7}, {3, 8}, {4, 7}, {5, 7}})
        Quitar(recibo, pessoa, Dia(15, 2 + recibo));
    dimob.Executar();
    EXPECT_EQ(Meses(), "7/3 1050 0 0|7/4 540 0 0|7/5 30 0 0|7/6 900 0 0|7/7 850 0 0|8/4 360 0 0|8/5 20 0 0");
}

TEST_F(Fiscais, IncomeStatementsFollowTheTenantsPaymentOrTheOwners)
{
    // Month of the receipt, day of the tenant's payment, day of the transfer. Two receipts cross a
    // year's end, and the rents of 100, 200 and 300 tell them apart in the result.
    const std::tuple<TDateTime, TDateTime, TDateTime> recibos[] = {
        {Dia(1, 12, 2024), Dia(30, 12, 2024), Dia(5, 1)}, {Marco, Dia(30, 3), Dia(5, 4)}, {Dia(1, 12), Dia(30, 12), Dia(5, 1, 2026)}};
    for (int codigo = 1; const auto &[mes, recebido, repassado] : recibos) {
        Recibo(codigo, mes, {{5, Aluguel, 100 * codigo}, {7, Repasse, 100}});
        Quitar(codigo, 5, recebido);
        Quitar(codigo++, 7, repassado);
    }
    dimob.ExecutarInforme();
    // By the tenant's payment, receipt 3 belongs to 2025 and receipt 1 to 2024. With
    // CFGINFRENDIMENTOS = 1 the transfer decides, so receipt 1 comes in under January and receipt
    // 3 drops out.
    EXPECT_EQ(Meses(), "7/4 200 0 0|7/12 300 0 0");
    EXPECT_EQ(dimob.ListaRendimentos.Current().getRentimento(mAbr).Inquilino.Endereco.EnderecoCompleto.toStdString(),
              "Rua XV de Novembro, nº 7 Fundos Centro - Blumenau/SC");
    Executar("update EMPRESACONFIGURACAO set CFGINFRENDIMENTOS = 1");
    dimob.ExecutarInforme();
    EXPECT_EQ(Meses(), "7/1 100 0 0|7/4 200 0 0");
}

TEST_F(Fiscais, AReceiptThatIsPaidOverTwoYearsCountsInOne)
{
    Recibo(1, Dia(1, 12), {{5, Aluguel, 100}, {7, Repasse, 50}, {8, Repasse, 50}});
    Quitar(1, 5, Dia(20, 12));
    // Receipt 1 now has payments in both years, from the tenant as well as to the owners. The
    // earliest decides, so 2026 must not show it, and the fine of 2 from the January transfer is
    // carried back to December: 50 + 2 = 52.
    Executar("insert into TITULOSBAIXA (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, DTPAGAMENTO) values (1, 15, 2, '2026-01-03')");
    Quitar(1, 8, Dia(22, 12));
    Quitar(1, 7, Dia(5, 1, 2026), 2);
    Recibo(2, Dia(1, 11), {{5, Aluguel, 70}, {7, Repasse, 70}}); // advanced to the owner
    Quitar(2, 7, Dia(10, 11));
    Quitar(2, 5, Dia(10, 2, 2026));
    // Each case holds statement or declaration, the value of CFGINFRENDIMENTOS, the year and the
    // months expected. Receipt 2 was passed on in November and paid by the tenant in February, so
    // it moves to 2026 only in the statement that follows the tenant.
    const std::tuple<bool, int, int, const char *> casos[] = {{false, 0, 2025, "7/11 70 0 0|7/12 52 0 0|8/12 50 0 0"},
                                                              {false, 0, 2026, ""},
                                                              {true, 1, 2025, "7/11 70 0 0|7/12 52 0 0|8/12 50 0 0"},
                                                              {true, 1, 2026, ""},
                                                              {true, 0, 2025, "7/12 52 0 0|8/12 50 0 0"},
                                                              {true, 0, 2026, "7/2 70 0 0"}};
    for (const auto &[informe, peloRepasse, ano, meses] : casos) {
        Executar("update EMPRESACONFIGURACAO set CFGINFRENDIMENTOS = ?", {peloRepasse});
        dimob.AnoCalendario = ano;
        informe ? dimob.ExecutarInforme() : dimob.Executar();
        EXPECT_EQ(Meses(), meses) << informe << peloRepasse << ano;
    }
}

TEST_F(Fiscais, AReceiptThatWasInvoicedMeanwhileStopsTheRun)
{
    // Plays another station: once the receipts are loaded, receipt 2 gets an invoice of series B
    // before the list writes its own. Comparing with 1 makes sure that exactly one row was
    // changed.
    struct Atrasada : TnLocListaGerarNotaFiscal {
        bool CarregarDados() override
        {
            return TnLocListaGerarNotaFiscal::CarregarDados()
                && Executar("update RECIBO set SERIENOTASERV = 'B', NUMERONOTASERV = 1 where CODIGORECIBO = 2") == 1;
        }
    } lista;
    Executar("insert into SERVICONOTAFISCAL (CODIGOSERVICONOTA, DESCRSERVICONOTA) values (1, 'Administração')");
    Executar("insert into NOTASERVICO (CODIGOESCRIT, SERIENOTASERV, NUMERONOTASERV, CODIGOPESSOAFIN) values (1, 'B', 1, 7)");
    Executar("update EVENTO set CODIGOSERVICONOTA = 1 where CODIGOEVENTO = 4");
    Executar("update EMPRESACONFIGURACAO set EMITIRNOTALOCACAO = '1'");
    for (const int recibo : {1, 2})
        Recibo(recibo, Marco, {{7, Taxa, 10}});
    lista.CodigoEscrit = lista.NumeroInicialNotaServ = 1;
    lista.SerieNotaServ = "A";
    lista.DataInicial = lista.DataFinal = lista.DataEmissao = Marco;
    EXPECT_TRUE(Recusa([&] { lista.GerarDadosNotaFiscal(); }).starts_with("O recibo 2 acaba de ser faturado"));
    // Receipt 1 was free to be invoiced, but the refusal undoes the whole run: no invoice of
    // series A remains and receipt 1 has no series.
    EXPECT_EQ(Linhas("select SERIENOTASERV from NOTASERVICO"), "B");
    EXPECT_EQ(Linhas("select SERIENOTASERV from RECIBO order by CODIGORECIBO"), "-|B");
}

TEST_F(Fiscais, SalesAreSplitByPropertySellerAndBuyer)
{
    CriarImovel(1, 2);
    // Intermediated, as developer, cancelled, and of another year.
    for (const VariantList &venda :
         std::vector<VariantList>{{1, 0, Marco, {}}, {2, 1, Marco, {}}, {3, 0, Marco, Marco}, {4, 1, Dia(1, 1, 2026), {}}}) {
        Executar(
            "insert into VENDA (CODIGOVENDA, TIPOOPERACAOIMOBILIARIO, DATAVENDA, DATACANCELAMENTO, CODIGOESCRIT, TIPOVENDA, VALORTOTALVENDA, "
            "VALORTOTALCOMISSAO) values (?, ?, ?, ?, 1, 0, 1000, 60)",
            venda);
        // The properties share the price 750 to 250 and the sellers 60 to 40, so seller 7 gets 450
        // of the first property's price and 60 * 0.75 * 0.6 = 27 of the commission.
        for (const char *parte :
             {"VENDAIMOVEL values (1, ?, 1, 750)", "VENDAIMOVEL values (1, ?, 2, 250)", "VENDAVENDEDOR values (1, ?, 7, '1', 60)",
              "VENDAVENDEDOR values (1, ?, 8, '0', 40)", "VENDACOMPRADOR values (1, ?, 9, 100)"})
            Executar(QString("insert into ") + parte, {venda[0]});
    }
    Executar("insert into VENDAPARCELARECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA) values (1, 2, 1)");
    // Only the payment of 2025 counts: 190 + 15 - 5 = 200, split by price into 150 and 50.
    for (const int ano : {2025, 2026})
        InsertRegistro("VENDAPARCELARECEBERBAIXA",
                       "CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA, DATABAIXA, VALORBAIXA, VALORJURO, VALORDESCONTO",
                       {1, 2, 1, ano, Dia(1, 6, ano), 190, 15, 5});
    dimob.GerarVendaIntermediacao = dimob.GerarVendaIncorporacao = true;
    EXPECT_TRUE(dimob.Executar());
    QStringList fichas;
    for (const auto &v : dimob.ListaVendaInterm)
        fichas << QString("%1 %2 %3").arg(v.CodVendedor).arg(v.ValorVenda).arg(v.ValorComissao);
    for (const auto &v : dimob.ListaVendaIncorp)
        fichas << QString("%1 %2 %3 %4").arg(v.NumeroContrato, v.InscFedComprador).arg(v.ValorVenda).arg(v.ValorRecebido);
    EXPECT_EQ(fichas.join(u'|').toStdString(), "7 450 27|8 300 18|7 150 9|8 100 6|2 52998224725 750 150|2 52998224725 250 50");
    EXPECT_EQ(dimob.ListaVendaIncorp.Current().Endereco.EnderecoCompleto.toStdString(), "Rua XV de Novembro 10 B. Centro");
}

TEST_F(Fiscais, AFeeThatWasGivenBackIsNotInvoiced)
{
    Executar("insert into SERVICONOTAFISCAL (CODIGOSERVICONOTA, DESCRSERVICONOTA) values (1, 'Administração')");
    Executar("update EVENTO set CODIGOSERVICONOTA = 1 where CODIGOEVENTO in (4, 7)");
    Executar("update EMPRESACONFIGURACAO set EMITIRNOTALOCACAO = '1'");
    // Person 7 gets 30 back against a fee of 10 and so has no invoice; person 8 keeps 100 - 30 =
    // 70. The one left out uses up no number, so invoice 1 goes to person 8, and receipt 1 stays
    // unmarked.
    Recibo(1, Marco, {{7, Taxa, 10}, {7, Condominio, 30}});
    Recibo(2, Marco, {{8, Taxa, 100}, {8, Condominio, 30}});
    Executar("update RECIBOEVENTO set OPERACAO = case CODIGOEVENTO when 7 then 1 else -1 end");
    TnListaMensagem mensagens;
    TnLocListaGerarNotaFiscal lista;
    lista.CodigoEscrit = lista.NumeroInicialNotaServ = 1;
    lista.SerieNotaServ = "A";
    lista.DataInicial = lista.DataFinal = lista.DataEmissao = Marco;
    lista.MsgLista = &mensagens;
    lista.GerarDadosNotaFiscal();
    EXPECT_TRUE(mensagens.Texto().trimmed().startsWith("Ana não tem nota: as devoluções de taxas chegam ao valor delas."));
    EXPECT_EQ(Linhas("select NUMERONOTASERV, CODIGOPESSOAFIN, VALORBRUTO from NOTASERVICO"), "1 8 70");
    EXPECT_EQ(Linhas("select CODIGORECIBO, NUMERONOTASERV from RECIBO order by 1"), "1 -|2 1");
    EXPECT_EQ(Linhas("select distinct CODIGORECIBO, NUMERONOTASERV from RECIBOEVENTO order by 1"), "1 -|2 1");
}

TEST_F(Fiscais, FeesAreInvoicedOnceWithTheirTaxes)
{
    Executar(
        "insert into SERVICONOTAFISCAL values (1, 'Administração', ' Em [dicperiodonota], com muito zelo', '1', '1', '0', '0', '1', null)");
    Executar("update EVENTO set CODIGOSERVICONOTA = 1 where CODIGOEVENTO = 4");
    CriarPessoa(7, "Ana Ltda", 2);
    CriarPessoa(8, "Beto Ltda", 2);
    // Invoice 10 comes to exactly 5000 and 11 to a cent more. The first has 1.5% withheld, 75;
    // only the second has the 0.65% withheld too: 75 + 32.50 = 107.50. The 2% is calculated but
    // not deducted. The tenant's fee of 1 enters no invoice.
    Recibo(1, Marco, {{7, Taxa, 5000}, {8, Taxa, 5000}, {7, Repasse, 9000}, {5, Taxa, 1}});
    Recibo(2, Marco, {{8, Taxa, 0.01}});
    Recibo(3, Dia(1, 4), {{7, Taxa, 10}, {8, Taxa, 20}});
    TnListaMensagem mensagens;
    const auto lista = TnFactoryNotaFiscal::NovaListaNotaFiscal(opGerar);
    lista->CodigoEscrit = 1;
    lista->SerieNotaServ = "A";
    lista->NumeroInicialNotaServ = 10;
    lista->DataInicial = lista->DataFinal = Marco;
    lista->DataEmissao = Dia(5, 4);
    lista->PeriodoNota = "03/2025";
    lista->MsgLista = &mensagens;
    // The comma runs the list first and then reads its messages. An expected "" after an earlier
    // message means that a run doesn't keep the messages of the one before.
    const auto gerar = [&] { return lista->GerarDadosNotaFiscal(), mensagens.Texto().trimmed().toStdString(); };
    EXPECT_TRUE(gerar().starts_with("Empresa configurada para não emitir"));
    Executar(
        "update EMPRESACONFIGURACAO set EMITIRNOTALOCACAO = '1', LOCALIQIRRF = 1.5, LOCALIQPIS = 0.65, LOCALIQCOFINS = 3, LOCALIQISS = 2");
    EXPECT_EQ(gerar(), "");
    const QString notas = "select NUMERONOTASERV, CODIGOPESSOAFIN, VALORBRUTO, VALORIMPOSTO, VALORLIQUIDO from NOTASERVICO order by 1";
    EXPECT_EQ(Linhas(notas), "10 7 5000 75 4925|11 8 5000.01 107.5 4892.51");
    EXPECT_EQ(Linhas("select NUMERONOTASERV from RECIBO order by CODIGORECIBO"), "11|11|-");
    EXPECT_EQ(gerar(), "Nenhum recibo encontrado para emissão da nota fiscal.");

    lista->DataFinal = Dia(30, 4);
    lista->DataEmissao = Dia(4, 4);
    EXPECT_TRUE(gerar().starts_with("Já existe nota fiscal emitida em 05/04/2025"));
    lista->DataEmissao = Dia(5, 5);
    lista->NumeroInicialNotaServ = 9; // the second number is taken
    EXPECT_NE(Recusa(gerar), "");
    // Number 9 was free, but the whole run is undone: both fees are still there for invoice 12, 10
    // + 20 = 30.
    EXPECT_TRUE(lista->ListaNotaFiscal.empty());
    lista->NumeroInicialNotaServ = 12;
    lista->TipoNotaEmitir = zIriTipos::miNotaUnica;
    // Now the 2% is withheld as well: 0.45 + 0.60 = 1.05 on 30. The single invoice is made out to
    // person 1, the office.
    Executar("update EMPRESACONFIGURACAO set LOCALIQISSRETIDO = '1'");
    gerar();
    EXPECT_EQ(Linhas(notas), "10 7 5000 75 4925|11 8 5000.01 107.5 4892.51|12 1 30 1.05 28.95");

    // Cancelled, its lines can be invoiced again, and only they.
    CancelarNotaServico(1, "A", 10);
    EXPECT_NE(Recusa([] { CancelarNotaServico(1, "A", 10); }), "");
    EXPECT_EQ(Linhas("select NUMERONOTASERV from RECIBO order by CODIGORECIBO"), "11|11|12");
    lista->TipoNotaEmitir = zIriTipos::miDetalharCli;
    lista->CodigoCliente = "8";
    EXPECT_EQ(gerar(), "Nenhum recibo encontrado para emissão da nota fiscal.");
    lista->CodigoCliente = "7";
    gerar();
    EXPECT_EQ(Linhas("select NUMERONOTASERV, VALORBRUTO from NOTASERVICO where NUMERONOTASERV > 12"), "13 5000");

    Executar("update PESSOAENDERECO set CODIGOPESSOAFIN = 8");
    // Kind 0 is preferred as the phone although the one of kind 2 has the lower code; kind 8 gives
    // the e-mail.
    for (const VariantList &contato : std::vector<VariantList>{{1, 2, "celular"}, {2, 0, "casa"}, {3, 8, "b@x"}})
        Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (8, ?, ?, ?)", contato);
    TnLocListaConsultarNotaFiscal consulta;
    consulta.CodigoEscrit = 1;
    // Of the numbers up to 11 only 11 is found, since 10 is cancelled. The item's text is trimmed,
    // gets PeriodoNota in place of the bracketed word and is cut at 20 characters.
    consulta.NumeroFinalNotaServ = 11;
    consulta.GerarDadosNotaFiscal();
    ASSERT_EQ(consulta.ListaNotaFiscal.size(), 1u);
    const TnLocNotaFiscal &nota = consulta.ListaNotaFiscal[0];
    EXPECT_EQ((QStringList{nota.Cliente.Fone, nota.Cliente.Email, nota.Cliente.Endereco.DescrLogradouroCompleto(),
                           nota.ItemNota.at(0).ObservacaoNotaItem})
                  .join(u'|')
                  .toStdString(),
              "casa|b@x|Rua XV de Novembro 7 - Fundos|Em 03/2025, com muit");
    ASSERT_EQ(nota.Imposto.size(), 6u);
    EXPECT_EQ(nota.Imposto[4].ValorImposto, 100);
}

}
