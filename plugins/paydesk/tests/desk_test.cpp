/*
 * Works the desk's windows as a user would, by key and through their datasets, and compares what
 * is shown, said and stored with expected text. SetUp gives office 1 its rates and a first
 * account; Rodar opens a process, sets its parameters and runs it with F9; Gravar presses F4 and
 * returns what was said. The expected texts have blanks between fields and bars between rows, and
 * many of their amounts follow from the rates of SetUp.
 */
#include "../../../realtybase/financial/tests/nTitulosDeTeste.h"
#include "nFraControle.h"
#include "nPessoaNoBalcao.h"
#include <QScrollArea>
#include <QTest>

using namespace nFprTipos;

namespace {

/// A person works in the windows of office 1, whose fine is 2 % and whose interest is 3 % a month.
class Tesouraria : public PessoaNoBalcao<Titulos> {
protected:
    void SetUp() override
    {
        PessoaNoBalcao::SetUp();
        Executar("insert into EMPRESACONFIGURACAO (CODIGOESCRIT, TAXAMULTAPADRAO, TAXAJUROPADRAO) values (1, 2, 3)");
        Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, CLASSIFCONTA, DESCRCONTA) values (1, 1, '1', 'Disponível')");
        AbrirPacotes({"realtydict", "realtydesk", "realtyparties", "realtyaddress", "paydesk"});
        tamanho = {1100, 640};
    }

    // Parameters that aren't given keep what the process itself set on opening. The dataset
    // returned is the window's own, so it also shows what a later Gravar puts there, such as the
    // instalments of a renegotiation.
    TnClientDataSet &Rodar(const QString &classe, const TnValores &parametros)
    {
        auto &processo = Mostrar<TnDMPowerParamGrid>(classe);
        for (const auto &[nome, valor] : parametros)
            processo.Param(nome) = valor;
        Tecla(Qt::Key_F9);
        return processo.nClientDataSet;
    }
    // A question and the message that follows it come back together, joined by a bar.
    std::string Gravar()
    {
        Tecla(Qt::Key_F4);
        return Dito();
    }
};

TEST_F(Tesouraria, FromADocumentToItsReceiptAndTheReports)
{
    Mostrar<TnDM>("TnFprDPLancarDocumento");
    Teclar("\n7\n02012025\n55\nFatura\n1000\n3\n31012025\n\n31\n\nAssessoria\n\n1");
    // Asking for the best size must move no control out of sight.
    for (const QWidget *painel : form->findChildren<QScrollArea *>())
        painel->sizeHint();
    for (const QWidget *controle : form->findChildren<QWidget *>())
        EXPECT_TRUE(!dynamic_cast<const TnFraControle *>(controle) || controle->parentWidget()->rect().contains(controle->geometry()));
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Gravar(), "Documento nº 1 gravado.");
    // The same invoice is saved again, and "Não" to the question keeps it out: the query below
    // still finds three titles.
    respostas->Fila = {"Não"};
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Gravar(), "A nota 55 desta pessoa já está no documento nº 1. Lançar outra vez?");
    // A third of 1000 leaves a cent over, which the first title takes: 333.34 + 333.33 + 333.33 =
    // 1000. The 31st becomes 28/02 in the short month and is the 31st again in March.
    ASSERT_EQ(Linhas("select DATAVENCIMENTOREC, SALDOREC, CODIGOBOLETO from FPRCONTARECEBER order by 1"),
              "31/01/2025 333.34 1|28/02/2025 333.33 2|31/03/2025 333.33 3");

    // Titles due up to 28/02 are the first two. On 10/02 the first is ten days late: 2 % of 333.34
    // is 6.67, and 3 % a month for a third of a month is 3.33. The second isn't due yet and has no
    // charges.
    TnClientDataSet &abertos = Rodar("TnFprDPBaixarTitulos", {{"pData", Em(10, 2)}, {"pCodigoConta", Banco}, {"pVencimento", Em(28, 2)}});
    EXPECT_EQ(Linhas(abertos, "MULTA;JUROS;TOTAL"), "6.67 3.33 343.34|0 0 333.33");
    Tecla(Qt::Key_Space);
    abertos.Edit();
    // With 100 instead of 333.34 the fine falls to 2 and the interest to 1, hence the 103 in the
    // reports below.
    abertos["VALOR"] = 100;
    EXPECT_TRUE(Gravar().starts_with("Falta a conta de multa"));
    // The refused save left the row marked with its 100, so it goes through as soon as the
    // accounts are there.
    Executar("insert into FPRCFGFINANCEIRO (CODIGOESCRIT, CONTAMULTACRED, CONTAJUROSCRED) values (1, 32, 33)");
    EXPECT_EQ(Gravar(), "Títulos baixados: 1.");

    const TnValores fevereiro{{"pDataInicial", Em(1, 2)}, {"pDataFinal", Em(28, 2)}};
    // The statement leaves fine and interest out: 1000 carried into February less 100 leaves 900.
    EXPECT_EQ(Linhas(Rodar("TnFprDPExtrato", fevereiro), "DOCUMENTO;VALOR;SALDO"), " 1000 1000|NF Nº 55 100 900");
    // The cash flow counts the money: 103 came in, and the second title, due on 28/02, takes the
    // balance to 436.33.
    EXPECT_EQ(Linhas(Rodar("TnFprDPFluxoCaixa", fevereiro), "RECEBER;RECEBIDO;SALDOSEMLIMITE"), "- - 0|- 103 103|333.33 - 436.33");
    // Groups and accounts both have a row. The debit of 103 meets a credit of 100 for the title, 2
    // for the fine and 1 for the interest.
    EXPECT_EQ(Linhas(Rodar("TnFprDPBalancete", fevereiro), "DEBITO;CREDITO"), "103 0|103 0|0 103|0 100|0 2|0 1");
    EXPECT_EQ(Dito(), "");

    EXPECT_EQ(Linhas(Rodar("TnFprDPEstornarTitulos", fevereiro), "TIPO;NOME;TITULOS;VALOR"), "1 Ana 1 103");
    Tecla(Qt::Key_Space);
    EXPECT_EQ(Gravar(), "Baixas estornadas: 1.");
    EXPECT_EQ(Linhas("select SALDOREC, SITUACAOREC from FPRCONTARECEBER order by DATAVENCIMENTOREC"), "333.34 1|333.33 1|333.33 1");
    EXPECT_EQ(Linhas("select count(*) from FPRCAIXA"), "0");
}

TEST_F(Tesouraria, AnOverdraftBehindTwoAccountsOfTheChartIsThereOnce)
{
    Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, LIMITE) values (1, 4, 50)");
    Executar("update PESSOACONTABANC set LIMITE = 800 where CODIGOCONTABANC = 3");
    const auto limite = [this] {
        return Linhas(Rodar("TnFprDPFluxoCaixa", {{"pDataInicial", Em(1, 2)}, {"pDataFinal", Em(28, 2)}}), "SALDOCOMLIMITE");
    };
    // First the cash account and then the bank's as well point to bank account 3, and the limit
    // stays at 800. When the bank's moves on to 4, its 50 are added: 850.
    for (const auto &[conta, banco, soma] : {std::tuple{int(Caixa), 3, "800"}, {int(Banco), 3, "800"}, {int(Banco), 4, "850"}}) {
        Executar("update FPRCONTA set CODIGOPESSOACONTA = 1, CODIGOCONTABANC = ? where CODIGOCONTA = ?", {banco, conta});
        EXPECT_EQ(limite(), soma) << conta << banco;
    }
}

TEST_F(Tesouraria, WhatWasReceivedAndPaidInOneIsTakenBackOnce)
{
    Lancar(ttReceber, 1, {100});
    Lancar(ttPagar, 1, {100});
    Baixar(1, 1, 60);
    // Written straight to the table with settlement number 1, the one that Baixar has just made,
    // so that one settlement has a receipt and a payment and is listed in two rows.
    Executar("insert into FPRCONTAPAGARBAIXA (CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPAGAR, CODIGOPAGBAIXA, VALORBAIXA, CODIGOACERTO) "
             "values (1, 1, 1, 1, 60, 1)");
    EXPECT_EQ(Linhas(Rodar("TnFprDPEstornarTitulos", {{"pDataInicial", Em(1, 1)}, {"pDataFinal", Em(31, 12)}}), "CODIGOACERTO;TIPO"),
              "1 1|1 2");
    // Marks both rows, and yet one reversal is counted, since Gravar passes over a settlement that
    // it has already deleted.
    Tecla(Qt::Key_F6);
    EXPECT_EQ(Gravar(), "Baixas estornadas: 1.");
}

TEST_F(Tesouraria, AnAccountAlsoGoesByItsClassificationAndItsNickname)
{
    Executar("update FPRCONTA set CLASSIFCONTA = '3.9.7', APELIDOCONTA = 'assess' where CODIGOCONTA = 31");
    const TnLinkCampo conta(Mostrar<TnDMPowerParam>("TnFprDPLancarDocumento").Campo("pCodigoConta"));
    for (const char *texto : {"3.9.7", "ASSESS"})
        EXPECT_EQ(conta.Buscar(texto).Chave, VariantList{31}) << texto;
}

TEST_F(Tesouraria, WhatIsTypedWithoutPointsStandsInItsGroup)
{
    for (const QString &plano : {"CONTA", "CENTROCUSTO"}) {
        Executar("delete from FPRCFG" + plano);
        Executar(QString("insert into FPRCFG%1 (MASCGRUPO7) values ('9.99')").arg(plano));
        TnDMClientDataSet &cadastro = Mostrar(plano == "CONTA" ? "TnFprDMFprConta" : "TnFprDMFprCentroCusto");
        cadastro.nClientDataSet.Append();
        TField &campo = cadastro.Campo("CLASSIF" + plano);
        const auto digitar = [&](const char *texto) {
            campo.SetText(texto);
            return campo.AsString();
        };
        // The four results are joined: 702 becomes 7.02, 7.03 and the bare 7 stay, and 802 has no
        // mask in its group and stays too.
        EXPECT_EQ(digitar("702") + digitar("7.03") + digitar("7") + digitar("802"), "7.027.037802");
        // One classification of the group without a point, 701, is enough to stop the points from
        // being put in.
        Executar(QString("insert into FPR%1 (CODIGO%1, TIPO%1, CLASSIF%1, DESCR%1) values (90, 2, '701', 'Antiga')").arg(plano));
        EXPECT_EQ(digitar("702"), "702") << "an older chart goes on as it is";
    }
}

TEST_F(Tesouraria, TwoAccountsOfAnOfficeDontShareAClassification)
{
    Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, CLASSIFCONTA, DESCRCONTA, CODIGOESCRITORIO) values (90, 2, '9.1', 'Loja', 2)");
    TnClientDataSet &plano = Mostrar("TnFprDMFprConta").nClientDataSet;
    // Returns the text of the refusal, or nothing if the row was posted. A refused row is
    // cancelled to make way for the next Append; a posted one stays current, and the Edit at the
    // end works on it.
    const auto recusa = [&](const char *classificacao, const Variant &escritorio) {
        plano.Append();
        plano["TIPOCONTA"] = 1;
        plano["CLASSIFCONTA"] = classificacao;
        plano["DESCRCONTA"] = "Outra";
        plano["CODIGOESCRITORIO"] = escritorio;
        try {
            plano.Post();
        } catch (const Exception &erro) {
            plano.Cancel();
            return erro.Message().toStdString();
        }
        return std::string();
    };
    EXPECT_EQ(recusa("1", {}), "A classificação 1 já é da conta \"Disponível\".");
    EXPECT_EQ(recusa("1", 1), "A classificação 1 já é da conta \"Disponível\".") << "that of all offices";
    // An account for all offices clashes with that of any one office, while those of offices 1 and
    // 2 below don't clash.
    EXPECT_EQ(recusa("9.1", {}), "A classificação 9.1 já é da conta \"Loja\".");
    EXPECT_EQ(recusa("9.1", 1), "") << "each office has its own";
    plano.Edit();
    plano["DESCRCONTA"] = "Minha";
    // A row that keeps its classification must not be found to clash with itself.
    EXPECT_NO_THROW(plano.Post());
}

TEST_F(Tesouraria, WhatHasEntriesDoesNotBecomeAGroup)
{
    Executar("insert into FPRCENTROCUSTO values (40, '40', 2, 'Serra')");
    nFprEntidadeTransacao::TTransacao aluguel;
    Montar(aluguel, Aluguel, 500);
    // Gives account Aluguel and cost centre 1 an entry. Account 33 and the new centre 40 have none
    // and serve as the contrast.
    aluguel.Origem[0].CentroCusto.push_back({.CodigoCentroCusto = 1, .Valor = 500});
    aluguel.Salvar();
    for (const auto &[classe, plano, usada, nova] :
         {std::tuple{"TnFprDMFprConta", "CONTA", int(Aluguel), 33}, {"TnFprDMFprCentroCusto", "CENTROCUSTO", 1, 40}}) {
        TnClientDataSet &linhas = Mostrar(classe).nClientDataSet;
        for (const int codigo : {usada, nova}) {
            ASSERT_TRUE(linhas.Locate(QString("CODIGO") + plano, codigo));
            linhas.Edit();
            linhas[QString("TIPO") + plano] = 1;
            const std::string recusa = Recusa([&] { linhas.Post(); });
            EXPECT_EQ(recusa.find(" já tem lançamentos") != std::string::npos, codigo == usada) << classe << recusa;
            linhas.Cancel();
        }
        // What the refusal advises leads on.
        ASSERT_TRUE(linhas.Locate(QString("CODIGO") + plano, usada));
        const QString grupo = linhas[QString("CLASSIF") + plano].AsString();
        for (const bool conta : {true, false}) {
            // The account in use moves first, to a classification ending in .01, which frees the
            // old one for the new group. The other way round the chart of accounts would refuse
            // the group, as its classification would still be taken.
            conta ? linhas.Edit() : linhas.Insert();
            linhas[QString("CLASSIF") + plano] = conta ? grupo + ".01" : grupo;
            linhas[QString("TIPO") + plano] = conta ? 2 : 1;
            linhas[QString("DESCR") + plano] = "Fixos";
            EXPECT_EQ(Recusa([&] { linhas.Post(); }), "") << classe;
        }
    }
}

TEST_F(Tesouraria, ATitleThatAnotherStationPaidMeanwhileIsNotPaidTwice)
{
    Lancar(ttPagar, 1, {100});
    EXPECT_EQ(Linhas(Rodar("TnFprDPBaixarTitulos", {{"pTipo", 2}, {"pData", Em(10, 2)}, {"pCodigoConta", Banco}}), "TOTAL"), "100");
    Tecla(Qt::Key_Space);
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    const Variant conta = Valor("select CODIGOCONTA from FPRCONTAPAGAR"), vencimento = Valor("select DATAVENCIMENTOPAG from FPRCONTAPAGAR");
    // Neither change touches the balance; the save has to notice the account and the due date by
    // themselves.
    for (const char *mudanca : {"CODIGOCONTA = 33", "DATAVENCIMENTOPAG = DATAVENCIMENTOPAG - 90"}) {
        colega.ExecutarSQLDireto(QString("update FPRCONTAPAGAR set ") + mudanca);
        EXPECT_EQ(Gravar(), "O título 1 do documento 1 foi alterado por outra pessoa. Execute de novo.") << mudanca;
        // Puts both back, so that each round tests one change alone, and the payment below is the
        // only difference left.
        colega.ExecutarSQLDireto("update FPRCONTAPAGAR set CODIGOCONTA = :C, DATAVENCIMENTOPAG = :V", {conta, vencimento});
    }
    Baixar(1, 1, -60);
    EXPECT_EQ(Gravar(), "O título 1 do documento 1 foi alterado por outra pessoa. Execute de novo.");
}

TEST_F(Tesouraria, ATitleAndARentAreRenegotiatedAndThatIsUndone)
{
    Lancar(ttReceber, 1, {100});
    Executar("insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, DTVENCIMENTO, VLRALUGUEL) values (1, 6, '2025-02-10', 900)");
    Executar("insert into RECIBOEVENTO (CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, TIPOPESSOA) values (1, 6, 1, 7, 2)");
    const TnValores acordo{{"pCodigoPessoaFin", 7},   {"pData", Em(9, 2)}, {"pParcelas", 2},
                           {"pVencimento", Em(1, 3)}, {"pTarifa", 3},      {"pCodigoConta", Aluguel}};
    TnClientDataSet &titulos = Rodar("TnFprDPNegociar", acordo);
    Tecla(Qt::Key_F6);
    respostas->Fila = {"Sim"};
    // The title has 5 of charges and the rent, due a day later, none: 100 + 5 + 900 = 1005, half
    // of which is 502.50. The 3 in pTarifa stay out of it.
    EXPECT_EQ(
        Gravar(),
        "Trocar 1.005,00 em aberto por 2 parcela(s), a primeira de 502,50, no total de 1.005,00? A tarifa fica só anotada: não entra no valor das parcelas nem dos boletos.|Negociação Nº 1 realizada com sucesso!.");
    // The grid now holds the two instalments, in document 2, as document 1 is the old title's.
    EXPECT_EQ(Linhas(titulos, "CABECALHO;VENCIMENTO;TOTAL"), "2 01/03/2025 502.5|2 01/04/2025 502.5");

    Rodar("TnFprDPDesfazerNegociacao", {});
    Tecla(Qt::Key_Space);
    EXPECT_EQ(Gravar(), "Negociação Nº 1 removida com sucesso!.");
    EXPECT_EQ(Linhas(Rodar("TnFprDPNegociar", acordo), "ORIGEM;SALDO"), "2 100|1 900");

    Tecla(Qt::Key_F6);
    respostas->Fila = {"Sim"};
    Gravar();
    Rodar("TnFprDPDesfazerNegociacao", {});
    Tecla(Qt::Key_Space);
    // Removes the settlement behind the window's back, as another station would. It has number 2
    // although number 1 was undone, for numbers aren't used again.
    Executar("delete from FPRACERTO where TIPOACERTO = 2");
    EXPECT_EQ(Gravar(), "A negociação nº 2 já foi desfeita. Execute de novo.");
}

TEST_F(Tesouraria, ARentIsRenegotiatedWithTheFineOfItsContract)
{
    Executar("insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, DTVENCIMENTO, DTVENCMULT, VLRALUGUEL, VLRMULTA) "
             "values (1, 6, '2025-02-10', '2025-02-15', 1000, 1100)");
    Executar("insert into RECIBOEVENTO (CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, TIPOPESSOA) values (1, 6, 1, 7, 2)");
    const auto encargos = [this](TDateTime dia) {
        return Linhas(
            Rodar("TnFprDPNegociar", {{"pCodigoPessoaFin", 7}, {"pData", dia}, {"pVencimento", Em(1, 4)}, {"pCodigoConta", Aluguel}}),
            "MULTA;JUROS;TOTAL");
    };
    // The contract's fine is 1100 - 1000 = 100, not 2 %, and ten days at 3 % a month on 1000 make
    // 10.
    EXPECT_EQ(encargos(Em(20, 2)), "100 10 1110");
    // Before 15/02 neither is asked, though the rent was due on the 10th.
    EXPECT_EQ(encargos(Em(14, 2)), "0 0 1000");
    // Of a rent that is paid in part, the rest has its part.
    Executar(
        "insert into TITULOS (CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN, DTVENCTO, SITUACAO, VLR) values (1, 1, 7, '2025-02-10', 0, 400)");
    // Linked to the receipt, the title of 400 takes its place in the list, so the charges fall to
    // 0.4 of what they were.
    Executar("insert into RECIBOTITULOS (CODIGOESCRIT, CODIGORECIBO, CODIGOTITULO, TIPOPESSOA) values (1, 6, 1, 2)");
    EXPECT_EQ(encargos(Em(20, 2)), "40 4 444");
}

TEST_F(Tesouraria, OnlyAnUntouchedDocumentIsDeletedAndItsBoletosWithIt)
{
    Lancar(ttReceber, 1, {100, 200}, 7, 1, 1);
    Lancar(ttReceber, 2, {300}, 7, 1, 1);
    Baixar(2, 1, 10);
    TnClientDataSet &documentos = Mostrar("TnFprDMFprContaReceberCab").nClientDataSet;
    ASSERT_TRUE(documentos.Locate("CODIGORECEBERCAB", 2));
    EXPECT_NE(Recusa([&] { documentos.Delete(); }).find("parcialmente quitado!"), std::string::npos);
    ASSERT_TRUE(documentos.Locate("CODIGORECEBERCAB", 1));
    documentos.Delete();
    // The boletos of 100 and 200 went with document 1.
    EXPECT_EQ(Linhas("select VALORDOCUMENTO from BOLETO"), "300");
}

TEST_F(Tesouraria, WhatIsReceivedIsSplitOverTheAccountsCostCentres)
{
    Executar("insert into FPRCENTROCUSTO values (10, '10', 2, 'Vila')");
    Executar("insert into FPRCENTROCUSTO values (20, '20', 2, 'Praia')");
    Executar("insert into FPRCENTROCUSTO values (30, '3', 1, 'Todos')");
    auto &rateio = Mostrar("TnFprDMFprContaCusto");
    const auto dividir = [&](int conta, int centro, double percentual) {
        const std::string recusa =
            Recusa([&] { Incluir(rateio, {{"CODIGOCONTA", conta}, {"CODIGOCENTROCUSTO", centro}, {"PERCENTUALCC", percentual}}); });
        rateio.nClientDataSet.Cancel();
        return recusa;
    };
    EXPECT_EQ(dividir(Aluguel, 10, 70), "");
    // 70 + 31 would make 101 %, while the 30 further down fill the 100 exactly.
    EXPECT_NE(dividir(Aluguel, 20, 31), "") << "more than the whole";
    EXPECT_NE(dividir(Aluguel, 30, 30), "") << "a group";
    EXPECT_NE(dividir(1, 20, 30), "") << "a group of accounts";
    EXPECT_EQ(dividir(Aluguel, 20, 30), "");

    Lancar(ttReceber, 1, {1000});
    Rodar("TnFprDPBaixarTitulos", {{"pData", Em(10, 1)}, {"pCodigoConta", Banco}});
    Tecla(Qt::Key_Space);
    EXPECT_EQ(Gravar(), "Títulos baixados: 1.");
    EXPECT_EQ(Linhas("select CODIGOCENTROCUSTO, VALORCUSTO from FPRCAIXACUSTO order by 1"), "10 700|20 300");
    // pTipo 1 puts the accounts below the cost centres, and 2 the cost centres below the accounts.
    // Naming centre 20 leaves only its 300 of the 1000.
    EXPECT_EQ(Linhas(Rodar("TnFprDPBalancete", {{"pDataInicial", Em(1, 1)}, {"pDataFinal", Em(31, 1)}, {"pTipo", 1}}), "DESCRICAO;CREDITO"),
              "10 Vila 700|   • 3.01 Aluguéis 700|20 Praia 300|   • 3.01 Aluguéis 300");
    EXPECT_EQ(Linhas(Rodar("TnFprDPBalancete",
                           {{"pDataInicial", Em(1, 1)}, {"pDataFinal", Em(31, 1)}, {"pTipo", 2}, {"pCodigoCentroCusto", "20"}}),
                     "DESCRICAO;CREDITO"),
              "3 Receitas 300|   3.01 Aluguéis 300|      • 20 Praia 300");
}

TEST_F(Tesouraria, AGroupOfAChartStaysWhileSomethingStandsBelowIt)
{
    Executar("insert into FPRCENTROCUSTO values (10, '1', 1, 'Cidade')");
    for (const auto &[classe, chave, coluna, grupo] : {std::tuple{"TnFprDMFprConta", "CODIGOCONTA", "CLASSIFCONTA", 3},
                                                       {"TnFprDMFprCentroCusto", "CODIGOCENTROCUSTO", "CLASSIFCENTROCUSTO", 10}}) {
        TnClientDataSet &plano = Mostrar(classe).nClientDataSet;
        ASSERT_TRUE(plano.Locate(chave, grupo));
        EXPECT_TRUE(Recusa([&] { plano.Delete(); }).starts_with("Exclua ou mude antes o que está abaixo de ")) << classe;
        plano.Edit();
        plano[coluna] = "9";
        EXPECT_NE(Recusa([&] { plano.Post(); }), "") << classe;
        plano.Cancel();
        plano.Edit();
        plano[QString(coluna).replace("CLASSIF", "TIPO")] = 2;
        EXPECT_NE(Recusa([&] { plano.Post(); }), "") << classe;
        plano.Cancel();
        // mid(6) cuts CODIGO off, so CODIGOCONTA gives the table FPRCONTA. The point after the
        // number spares the group itself and moves only what stands below it, after which the
        // group can be deleted.
        Executar(QString("update FPR%1 set %2 = '8.01' where %2 starting with '%3.'")
                     .arg(QString(chave).mid(6), coluna, grupo == 3 ? "3" : "1"));
        EXPECT_EQ(Recusa([&] { plano.Delete(); }), "") << classe;
    }
}

TEST_F(Tesouraria, BalancesAreZeroedOnce)
{
    Executar("insert into FPRCENTROCUSTO values (10, '1', 1, 'Cidade')");
    nFprEntidadeTransacao::TTransacao aluguel;
    Montar(aluguel, Aluguel, 500);
    aluguel.Origem[0].CentroCusto.push_back({.CodigoCentroCusto = 1, .Valor = 500});
    aluguel.Salvar();
    EXPECT_EQ(Linhas(Rodar("TnFprDPZerarSaldos", {{"pData", Dia}}), "CODIGOCONTA;NATUREZA;VALOR"), "31 1 500");
    // Posted after the proposal, so the 500 on the screen no longer match the 520 in the books and
    // the save is refused.
    nFprEntidadeTransacao::TTransacao deOutro;
    Montar(deOutro, Aluguel, 20);
    deOutro.Origem[0].CentroCusto.push_back({.CodigoCentroCusto = 1, .Valor = 20});
    deOutro.Salvar();
    EXPECT_EQ(Gravar(), "Os saldos mudaram desde que foram mostrados. Execute de novo.");
    EXPECT_EQ(Linhas(Rodar("TnFprDPZerarSaldos", {{"pData", Dia}}), "CODIGOCONTA;NATUREZA;VALOR"), "31 1 520");
    EXPECT_EQ(Gravar(), "Saldos zerados: 1.");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Dito(), "Não há saldos para estes parâmetros.\n\nData: 05/03/2024");
}

TEST_F(Tesouraria, TheConversionAsksFirstAndShowsItsReport)
{
    Executar("insert into CAIXACONTA (CODIGOCAIXACONTA, CODIGOCAIXAPLANO) values (1, 11)");
    Executar(
        "insert into CAIXA (CODIGOESCRIT, SEQLCTO, CODIGOCAIXACONTA, DATALCTO, CODIGOCAIXAPLANO, VALORCAIXA) values (1, 1, 1, '2025-01-10', 11, 5)");
    // The first run gets "Não" and leaves the grid empty; only the second converts.
    respostas->Fila = {"Não", "Sim"};
    EXPECT_TRUE(Rodar("TnFprDPConverterFinanceiro", {}).IsEmpty());
    EXPECT_TRUE(Linhas(Rodar("TnFprDPConverterFinanceiro", {}), "TEXTO")
                    .starts_with("Transações geradas: 1|Contas a pagar geradas: 0|Transação 1 com mesma conta"));
}

TEST_F(Tesouraria, TheRegistriesAreFilledByKeyboard)
{
    Executar("delete from EMPRESACFGBOLETO");
    const struct {
        const char *Classe, *Teclas, *Consulta, *Gravado;
    } cadastros[] = {
        {"TnCtbDMHistoricoCtb", "Aluguel", "DESCRHISTCTB from HISTORICOCTB", "Aluguel"},
        {"TnCtbDMHistoricoCtbFpr", "Recebido\n1", "DESCRHISTCTB, CODIGOHISTCTBCTB from FPRHISTORICO", "Recebido 1"},
        {"TnLocDMEMPRESACFGBOLETO", "3\n17\n1234567", "CODIGOCONTABANC, CARTEIRA, NOSSONUMERO from EMPRESACFGBOLETO", "3 17 0"},
        {"TnFprDMFprCfgFinanceiro", "32\n33", "CONTAMULTACRED, CONTAJUROSCRED from FPRCFGFINANCEIRO", "32 33"},
        {"TnFprDMFprCfgConta", "9.99\nD", "MASCGRUPO1, NATURGRUPO1 from FPRCFGCONTA", "9.99 1"},
        {"TnFprDMFprCfgCentroCusto", "9.99", "MASCGRUPO1 from FPRCFGCENTROCUSTO", "9.99"},
    };
    for (const auto &[classe, teclas, consulta, gravado] : cadastros) {
        Mostrar(classe);
        Teclar(teclas);
        Tecla(Qt::Key_S, Qt::ControlModifier);
        // Appending Dito makes any message at saving spoil the comparison, so the save has to be
        // silent.
        EXPECT_EQ(Linhas(QString("select ") + consulta) + Dito(), gravado) << classe;
    }
}

}
