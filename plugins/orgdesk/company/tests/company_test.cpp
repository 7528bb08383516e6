/*
 * Runs the company consultations through their forms, with keys and clicks, against rows that each
 * test inserts by SQL. The fixture links two clients to two companies; Rodar opens one
 * consultation, fills in company 1 and the period, and presses F9. The tests then compare the
 * datasets as text, one line a row with the fields parted by bars. Rows of the other company or
 * outside the period are put in on purpose, to prove that they stay out.
 */
#include "nNoOrganizador.h"
#include "nCadastrosDeTeste.h"
#include "nFrmPowerParam.h"
#include "nOrgConsultaGeralBase_U.h"
#include "nOrgDPConsultaGeralEmpresa_U.h"
#include <QHeaderView>
#include <QPlainTextEdit>
#include <QTableView>
#include <QTabWidget>

using namespace nOrgConsultaGeralBase_U;
using namespace nOrgDPConsultaGeralEmpresa_U;

namespace {

class Company : public NoOrganizador {
protected:
    /// Persons 7 and 8 are the companies 1 and 2, as clients of office 1.
    void SetUp() override
    {
        NoOrganizador::SetUp();
        CriarEmpresa(2);
        CriarEscritorio();
        for (const int cliente : {7, 8}) {
            CriarPessoa(cliente);
            Executar("update PESSOAFINANCEIRO set CODIGOEMPRESA = ? where CODIGOPESSOAFIN = ?", {cliente - 6, cliente});
            Executar("insert into CLIENTE (CODIGOCLIENTE, RAZAOSOCIALCLIENTE) values (?, 'Aurora')", {cliente});
        }
    }
    void TearDown() override
    {
        // As a member it would otherwise live until the fixture is destroyed, which is after the
        // base has torn down.
        form.reset();
        NoOrganizador::TearDown();
    }
    static void Incluir(const QString &destino, const QStringList &linhas)
    {
        // The target may bring its list of columns, and each line is SQL text as it stands. Both
        // are put in by one arg call, so a percent sign in a line isn't taken for a placeholder.
        for (const QString &linha : linhas)
            Executar(QString("insert into %1 values (%2)").arg(destino, linha));
    }
    /// For company 1 in the first quarter of 2024.
    template <class T = TnOrgDPMestreDetalhe> T &Rodar(const QString &aba)
    {
        T &processo = *CriarDM<T>("TnOrgDPConsultaGeral" + aba);
        processo.NaoGravarIniParams = true;
        form = Mostrar<TnFrmVisual>(processo);
        processo.Param("pCodigoEmpresa") = 1;
        // Not every consultation has a period. Both dates lie inside a month, which shows who
        // takes the days as given and who takes whole months: the invoice of 11 March stays out,
        // while the costs count use on 31 March.
        if (processo.ParamExists("pDataInicial")) {
            processo.Param("pDataInicial") = EncodeDate(2024, 1, 15);
            processo.Param("pDataFinal") = EncodeDate(2024, 3, 10);
        }
        Tecla(Qt::Key_F9);
        // A question here would mean that the run stopped to tell or ask something.
        EXPECT_EQ(respostas.Perguntas, QStringList());
        return processo;
    }
    std::unique_ptr<TnFrmVisual> form;
};

}

TEST_F(Company, ItsRegistrationIsShownPageByPage)
{
    Executar("update ESTAB set CAIXAPOSTAL = 12, CEPCAIXAPOSTAL = '89.010-000', DDDFONE = 49, NUMEROFONE = 33334444, CAPITALSOCIAL = 1500");
    // "Alheio" belongs to company 2 and must not turn up among the partners.
    Incluir("SOCIO (CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, TIPOINSCR, MAIORMENORIDADE)",
            {"1, 1, 'Ana', 1, 1", "1, 2, 'Beto', 1, 2", "1, 3, 'Cia', 2, 2", "2, 1, 'Alheio', 1, 1"});
    // Partner 2 is the responsible one, hence "0002 - Beto" below; no accountant is set, so that
    // field must be empty.
    Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA, SOCIORESPCNPJ, TIPOENQUAD) values (1, 2, 3)");
    Executar("update SOCIO set NACIONALIDADE = 10, GRAUINSTR = 9, ESTADOCIVIL = 1, REGIMECASAMENTO = 2 where NOMESOCIO = 'Ana'");
    // Eva has an establishment and is listed under "Filial"; Ivo has none and comes under
    // "Empresa".
    Incluir("CONTATO (CODIGOCONTATO, NOMECONTATO, CODIGOEMPRESA, CODIGOESTAB)",
            {"1, 'Eva', 1, 1", "2, 'Ivo', 1, null", "3, 'Alheio', 2, null"});
    // The first number has an area code and an extension. The second has neither: the null code
    // leaves no brackets and extension 0 isn't shown. Nine digits are split 5-4, eight digits 4-4.
    Incluir("CONTATOFONE (CODIGOCONTATO, DDD, FONE, RAMAL)", {"1, '49', '33334444', 12", "1, null, '999998888', 0"});
    Incluir("HISTORICOEMPRESA", {"1, 1, 1, '2024-02-01', 6, 4, 'Nota', 0, '2024-02-02 10:00'"});
    auto &empresa = Rodar<TnOrgDPConsultaGeralEmpresa>("Empresa");
    EXPECT_EQ(empresa.npqPowerParamEmpresa.Param("pCodigoSocioResp").AsString(), "0002 - Beto");
    EXPECT_EQ(empresa.npqPowerParamEmpresa.Param("pCodigoContadorResp").AsString(), "");
    for (const auto &[item, texto] : {std::pair{"tFILIAL", "0001 - Aurora"},
                                      {"tENDERECO", "Rua XV de Novembro"},
                                      {"tCXPOSTAL", "12 - 89.010-000"},
                                      {"tTELEFONE", "(49) 3333-4444"},
                                      {"tINSCRICAOFEDERAL", "CNPJ - 11.222.333/0001-81"},
                                      {"tCAPITALSOCIAL", "1.500,00"},
                                      {"tTABELAFERIADO", ""}})
        EXPECT_EQ(empresa.npqPowerParamEstab.Param(item).AsString().toStdString(), texto);
    EXPECT_EQ(empresa.npqPowerParamEmpresa.Campo("pTipoEnquadramento").Text(), "MicroEmpresa");
    for (const auto &[item, texto] : {std::pair{"tNACIONALIDADE", "Brasileira"},
                                      {"tGRAUINSTR", "Superior Completo"},
                                      {"tESTADOCIVIL", "Casado(a)"},
                                      {"tREGIMECASAMENTO", "Comunhão Parcial de Bens"}})
        EXPECT_EQ(empresa.npqPowerParamSocio.Param(item).AsString().toStdString(), texto);
    // Two steps lead from "Empresa" over "Matriz/Filiais" to "Sócios", whose grid takes the focus,
    // so that the Down keys below move through the partners.
    Tecla(Qt::Key_Right, Qt::ControlModifier);
    Tecla(Qt::Key_Right, Qt::ControlModifier);
    // The representative is open for Beto alone: Ana has 1 in MAIORMENORIDADE, and Cia has 2 like
    // Beto but isn't a person, as its TIPOINSCR is 2.
    for (const auto &[socio, pessoa, menor] :
         {std::tuple{"0001 - Ana", true, false}, {"0002 - Beto", true, true}, {"0003 - Cia", false, false}}) {
        EXPECT_EQ(empresa.npqPowerParamSocio.Param("tSOCIO").AsString(), socio);
        EXPECT_EQ(empresa.npqPowerParamSocio.PegarDefinicao("tNUMERORG").Enabled, pessoa);
        EXPECT_EQ(empresa.npqPowerParamSocio.PegarDefinicao("tNOMEREPRESLEGAL").Enabled, menor);
        Tecla(Qt::Key_Down);
    }
    // The third Down had no row to go to, so the current partner is still Cia, who has no marital
    // status.
    EXPECT_EQ(empresa.npqPowerParamSocio.Param("tESTADOCIVIL").AsString(), "") << "no value isn't the first of the list";
    // The cast to a reference throws if the focus isn't in a grid, which ends the test there.
    const QHeaderView *titulos = dynamic_cast<QTableView &>(*ComFoco()).horizontalHeader();
    // A plain click sorts by column 2 and a click with Ctrl adds column 1 behind it, so the order
    // of the clicks is the order of the index fields.
    for (const auto &[coluna, com] : {std::pair{2, Qt::NoModifier}, {1, Qt::ControlModifier}})
        QTest::mouseClick(titulos->viewport(), Qt::LeftButton, com, {titulos->sectionViewportPosition(coluna) + 20, 8});
    EXPECT_EQ(empresa.nClientDataSetSocio.IndexFieldNames(), "INSCRICAOFEDERAL CI;SOCIO CI");
    // Eva's second phone has a row of its own, with the contact's fields left blank.
    EXPECT_EQ(Linhas(empresa.nClientDataSetContato), "Filial|1|Eva||(49) 3333-4444 R.12|\n||||99999-8888|\nEmpresa|2|Ivo|||");
    EXPECT_EQ(Linhas(empresa.nClientDataSetSituacao), "1|01/02/2024|Fusão|Não se Aplica|Nota|ADMINISTRADOR|02/02/2024 10:00");
}

TEST_F(Company, WhatHasNotEndedShowsNoEnd)
{
    // The last day of 2100 is stored for what has no end and must show as blank; an ordinary date
    // must show as it is, on the panels as well as in the grid.
    for (const auto &[gravada, mostrada] : {std::pair{"2100-12-31", ""}, {"2024-02-29", "29/02/2024"}}) {
        Executar("update ESTAB set DATAENCERATIV = ?", {gravada});
        // The first round inserts the partner, the second changes the same row.
        Executar("update or insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, DATAFIMSOCIO) values (1, 1, 'Ana', ?)", {gravada});
        auto &empresa = Rodar<TnOrgDPConsultaGeralEmpresa>("Empresa");
        EXPECT_EQ(empresa.npqPowerParamEstab.Param("tDATAENCERATIV").AsString(), mostrada);
        EXPECT_EQ(empresa.nClientDataSetEstab["DATAENCERATIV"].Text(), mostrada);
        EXPECT_EQ(empresa.npqPowerParamSocio.Param("tDATAFIMSOCIO").AsString(), mostrada);
        form.reset();
    }
}

TEST_F(Company, TheHistoriesOfTickedContactsAreInterleaved)
{
    // Calado has no history and Alheio is of company 2, so neither is listed; the other two come
    // by name, Eva before Ivo.
    Incluir("CONTATO (CODIGOCONTATO, NOMECONTATO, CODIGOEMPRESA)", {"1, 'Ivo', 1", "2, 'Eva', 1", "3, 'Calado', 1", "4, 'Alheio', 2"});
    Incluir("CONTATOTIPO", {"1, 'Dúvida'"});
    Incluir("CONTATOFORMA", {"1, 'Fone'"});
    Incluir("CONTATOHISTORICO",
            {"'2024-01-01 08:00', 2, null, 1, null, 'um'", "'2024-01-02 08:00', 1, 1, 1, null, '{\\rtf1 dois}'",
             "'2024-01-03', 4, 1, 1, 0, ''"});
    EXPECT_EQ(Linhas(Rodar<TnDMPowerParamGrid>("HistCont").nClientDataSet), "2|Eva\n1|Ivo");
    const auto mostra = [&](const QString &texto) {
        const auto lido = [&] { return form->findChild<QPlainTextEdit *>()->toPlainText(); };
        // The text may come some time after the key, so it is polled for up to 60,000 ms, one
        // minute. A failure prints what was read last.
        EXPECT_TRUE(QTest::qWaitFor([&] { return lido() == texto; }, 60'000)) << lido().toStdString();
    };
    // With one contact its name isn't repeated in the text, and the missing form of contact leaves
    // out its line.
    mostra("01/01/2024 08:00:00\nTipo Contato: 1 - Dúvida\n\num\n\n\n");
    Tecla(Qt::Key_A, Qt::ControlModifier);
    // With both ticked, the newest entry comes first and each one names its contact. The note
    // stored as RTF is shown as plain text.
    mostra("02/01/2024 08:00:00\nContato: 1 - Ivo\nForma Contato: 1 - Fone\nTipo Contato: 1 - Dúvida\n\ndois\n\n\n"
           "01/01/2024 08:00:00\nContato: 2 - Eva\nTipo Contato: 1 - Dúvida\n\num\n\n\n");
}

TEST_F(Company, AnInvoiceOpensToItsItemsAndThenItsTaxes)
{
    // Only the first two should be found: the third is dated one day after the period and the
    // fourth is for client 8.
    Incluir("SERVICONOTA (CODIGOESCRIT, SERIENS, NUMERONS, CODIGOCLIENTE, DATAEMISSAONS, VALORLIQUIDO)",
            {"1, 'A', 1, 7, '2024-02-01', 1200", "1, 'B', 1, 7, '2024-03-10', 50", "1, 'A', 2, 7, '2024-03-11', 9",
             "1, 'A', 3, 8, '2024-02-01', 9"});
    Incluir("SERVICOESCRIT (CODIGOSERVICOESCRIT, DESCRSERVICOESCRIT)", {"9, 'Honorários'"});
    Incluir("IMPOSTO (CODIGOIMPOSTO, VARIACAOIMPOSTO, DESCRIMPOSTO)", {"2, 1, 'ISS'"});
    Incluir("SERVICONOTAIMPOSTO", {"1, 'A', 1, 2, 1, 60"});
    Incluir("SERVICONOTAITEM", {"1, 'A', 1, 9, 1200, 'Fev', 2, 600, 1", "1, 'B', 1, 9, 50, null, 1, 50, 1"});
    auto &notas = Rodar("Faturamento");
    EXPECT_EQ(Linhas(notas.nClientDataSet), "1|7|Aurora|1|A|01/02/2024|1.200,00\n1|7|Aurora|1|B|10/03/2024|50,00");
    // The item comes first, 2 x 600 = 1,200, and then the tax of the same invoice.
    EXPECT_EQ(Linhas(notas.nClientDataSetDet), "SRV|9|Honorários|Fev|2,00|600,00|1.200,00\nIMP|2|ISS||||60,00");
    Tecla(Qt::Key_Down);
    // The second invoice has no tax, so nothing of the first one's may remain here.
    EXPECT_EQ(Linhas(notas.nClientDataSetDet), "SRV|9|Honorários||1,00|50,00|50,00");
    Executar("delete from SERVICONOTAITEM");
    Executar("delete from SERVICONOTA");
    Tecla(Qt::Key_F9);
    // Without invoices the details must be emptied too, and the run must not ask anything.
    EXPECT_EQ(Linhas(notas.nClientDataSet) + Linhas(notas.nClientDataSetDet), "");
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

TEST_F(Company, InstalmentsAreSummedByHowTheyWerePaid)
{
    // The values are powers of two, so each sum tells which instalments are in it: 11 can only be
    // 1 + 2 + 8, that is a, b and d. Instalment e is due today and isn't late yet, f was due
    // yesterday, and g belongs to the other client.
    Incluir("CONTARECEBER (CODIGOESCRIT, NUMERODCTOCR, CODIGOCLIENTE, VALORCR, DATAVCTOCR)",
            {"1, 'a', 7, 1, '2024-01-10'", "1, 'b', 7, 2, '2024-02-10'", "1, 'c', 7, 4, '2024-03-10'", "1, 'd', 7, 8, '2024-04-10'",
             "1, 'e', 7, 16, current_date", "1, 'f', 7, 32, current_date - 1", "1, 'g', 8, 64, '2024-01-10'"});
    Incluir("CONTARECEBIDA (CODIGOESCRIT, NUMERODCTOCR, SEQCR, DATARCTOCR)",
            {"1, 'a', 1, '2024-01-15'", "1, 'b', 1, '2024-02-15'", "1, 'c', 1, '2024-03-10'", "1, 'd', 1, '2024-04-11'"});
    auto &parcelas = Rodar("Financeiro");
    // The delays are 5 days for a and b, 0 for c and 1 for d. The longest is 5, found twice, worth
    // 1 + 2 = 3; the mean leaves out c and is (5 + 5 + 1) / 3 = 3.67. Still open are e and f, 16 +
    // 32 = 48.
    EXPECT_EQ(Linhas(parcelas.nClientDataSet),
              "Dias Maior Atraso: 5 dia(s).|2|3,00\nMédia de Atraso em Dias: 3,67 dia(s).|3|11,00\nParcelas Recebidas em Dia|1|4,00\n"
              "Parcelas Recebidas em Atraso|3|11,00\nParcelas Atualmente em Atraso|1|32,00\nTotal Parcelas em Aberto|2|48,00");
    EXPECT_EQ(Linhas(parcelas.nClientDataSetDet), "1|7|Aurora|a|10/01/2024|15/01/2024|1,00\n1|7|Aurora|b|10/02/2024|15/02/2024|2,00");
    // No client is linked to the company any more, and a mean over no instalments must come out as
    // 0.
    Executar("update PESSOAFINANCEIRO set CODIGOEMPRESA = null");
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(
        Linhas(parcelas.nClientDataSet).starts_with("Dias Maior Atraso: 0 dia(s).|0|0,00\nMédia de Atraso em Dias: 0 dia(s).|0|0,00"));
}

TEST_F(Company, CostsHaveAColumnForEachWholeMonth)
{
    Incluir("TOTALCUSTO (CODIGOEMPRESA, DATAUSO, CUSTOFIXO)", {"1, '2024-01-01', 1000", "2, '2024-02-01', 5"});
    // These totals feed the summary: 10 pages in March, and 3,661 seconds, which is 01:01:01. Over
    // three months the mean time is 1,220 seconds, or 00:20:20.
    Incluir("TOTALCUSTOAPONT (CODIGOEMPRESA, DATAUSO, CUSTOFIXO, QTDEIMPRESSAO, TEMPOUSO)", {"1, '2024-03-01', 30, 10, 3661"});
    // Single prints feed the detail instead: 4 + 6 = 10 pages in January, while the one of 1 April
    // falls outside.
    Incluir(
        "IMPRESSAORELAT",
        {"'2024-01-02', 1, 0, 'a', 1, '', 0, 4, 1", "'2024-01-31', 1, 0, 'a', 1, '', 0, 6, 1", "'2024-04-01', 1, 0, 'a', 1, '', 0, 9, 1"});
    Incluir("TEMPOUSO", {"1, '2024-03-31', 0, 0, 1, 90"});
    for (const QString lado : {"ENT", "SAI"})
        Incluir(QString("LCTOFIS%1 (CODIGOEMPRESA, CHAVELCTOFIS%1, CODIGOESTAB, DATALCTOFIS)").arg(lado), {"1, 1, 1, '2024-02-29'"});
    // Employed in January and until 10 February, so counted in two months of three, a mean of
    // 0.67.
    Incluir("FUNCCONTRATO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAADM, DATADEM)", {"1, 1, '2023-01-01', '2024-02-10'"});
    auto &custos = Rodar("Custos");
    EXPECT_EQ(Linhas(custos.nClientDataSet),
              "Análise Custos por Tempo|1.000,00|0,00|0,00|333,33\nDemonstrativo Custos por Apontamento|0,00|0,00|30,00|10,00\n"
              "Páginas Impressas|0|0|10|3,33\nTempo de Uso|0|0|01:01:01|00:20:20\nLançamentos Fiscais|0|2|0|0,67\n"
              "Lançamentos Contábeis|0|0|0|0\nFuncionários Ativos|1|1|0|0,67");
    Tecla(Qt::Key_Down);
    // The Down before the loop reaches the second row; those inside it reach the printed pages and
    // the time of use, whose 90 seconds give a mean of 30.
    for (const char *detalhe : {"0 - ADMINISTRADOR|10|0|0|3,33", "0 - ADMINISTRADOR|0|0|00:01:30|00:00:30"}) {
        Tecla(Qt::Key_Down);
        EXPECT_EQ(Linhas(custos.nClientDataSetDet), detalhe);
    }
    Tecla(Qt::Key_Down);
    EXPECT_EQ(custos.nClientDataSetDet["USUARIO"].Caption(), "Movimento");
    // The period shrinks to January, so one month column and the mean remain, both 1,000.
    custos.Param("pDataFinal") = EncodeDate(2024, 1, 20);
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Linhas(custos.nClientDataSetDet), "Custos por Tempo|1.000,00|1.000,00");
}

TEST_F(Company, TheTypedCompanyGoesFromTheFirstGroupOfTabsToTheOther)
{
    form = Mostrar<TnFrmVisual>(ExigirDM("TnOrgDPConsultaGeral"));
    const auto abas = [&] {
        QStringList lidas;
        const auto *paginas = form->findChild<QTabWidget *>();
        for (int i = 0; i < paginas->count(); ++i)
            lidas << paginas->tabText(i)
                    + dynamic_cast<TnFrmPowerParam &>(*paginas->widget(i)).Processo().Param("pCodigoEmpresa").AsString();
        return lidas.join('|').toStdString();
    };
    // Typed without leaving the field, so the change of tabs has to confirm the entry itself.
    Letras("2");
    Tecla(Qt::Key_A, Qt::AltModifier);
    EXPECT_EQ(abas(), "Faturamento2|Financeiro2|Custos2|Histórico Contatos2");
    Tecla(Qt::Key_G, Qt::AltModifier);
    // The company isn't carried back: the first group opens empty.
    EXPECT_EQ(abas(), "Geral");
}
