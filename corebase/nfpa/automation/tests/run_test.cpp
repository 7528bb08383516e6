/*
 * Checks the automated payroll against a database: folders and files, saved configurations, tax
 * codes, the status of steps by company, sending to the portal, registry filters and due dates.
 * AutomatedPayroll prepares two companies and configuration 7, on which the step tracker and the
 * file sender both work. Portal builds on it with four employees and a test HTTP server that keeps
 * the requests, so that tests can look into what was sent. Query results are compared as text,
 * with a bar between columns and a semicolon between rows.
 */
#include "nAviso.h"
#include "nCalcAutoFolha.h"
#include "nFolhaDeTeste.h"
#include "nFpaCalcAutoEtapaEmp_U.h"
#include "nFpaCalcAutoPelvo_U.h"
#include "nFpaCalculoAutomatizadoUteis_U.h"
#include "nFpaConstSqlAutomatizacao_U.h"
#include "nFpaFiltrosVyk.h"
#include "nFpaOPrazoPgtoMensal_U.h"
#include "nFpaOrdenarListaLayoutContabil_U.h"
#include "nHTTP.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

using namespace nFpaCalcAutoPelvo_U;
using namespace nPassoCalcAutoEnum_U;

namespace {

class AutomatedPayroll : public FolhaDeTeste {
protected:
    // The base fixture goes first because the rows below need its database. The configuration's
    // name holds slashes, backslashes and dots, and its root a/b doesn't exist yet; the folder
    // test relies on both. The test of saved configurations measures missing settings against the
    // list of four steps.
    void SetUp() override
    {
        FolhaDeTeste::SetUp();
        CriarEmpresa(2);
        Executar("insert into CFGCALCAUTOINICIAL values (7, 'Folha 01/2024\\..\\..', 1, null, ?, 1, 'CALCULO;GPS;SINDICAL;HOLERITE')",
                 {pasta.filePath("a/b")});
        SetCalcAutoFolha(true);
        // The tracker and the sender each have a CodigoConfig of their own, so both must be set to
        // work on the same configuration.
        etapas.CodigoConfig = arquivos.CodigoConfig = 7;
    }
    // The automatic mode and the selection aren't members of the fixture and would reach into the
    // next test, so they are reset before the base cleans up.
    void TearDown() override
    {
        SetCalcAutoFolha(false);
        Selecao().LimparSelecao();
        FolhaDeTeste::TearDown();
    }
    // Offers steps to the companies in EMPRESA by their TnEtapaCalcAuto numbers, such as "3;4".
    // Which company gets a row for which step is decided by IniciarControleEtapas.
    void Iniciar(const char *lista) { etapas.IniciarControleEtapas(*ExecutarSQL("select CODIGOEMPRESA from EMPRESA"), lista); }
    // A row reads company, step, status: 1|3|3 is company 1 with ecaCalculo at secErro.
    std::string Status() { return Linhas(etapas.BuscarResultados(), "CODIGOEMPRESA;SEQ;STATUS"); }

    QTemporaryDir pasta;
    nFpaCalculoAutomatizadoUteis_U::TnFpaCalcAutoUteis config;
    nFpaCalcAutoEtapaEmp_U::TnFpaCalcAutoEtapaEmp etapas;
    TnFpaCalcAutoPelvo arquivos;
    const TDateTime marco = Dia("01/03/2024");
};

TEST_F(AutomatedPayroll, FilesStayBelowTheRootFolder)
{
    // With nothing loaded, GetDiretorio fails at once. Loading the unknown configuration 8 raises
    // nothing by itself; the error comes when its steps are asked for.
    EXPECT_EQ(ErroDe([&] { config.GetDiretorio(7, marco, 0, true); }), "Configuração não carregada.");
    config.CarregarConfig(8);
    EXPECT_EQ(ErroDe([&] { config.AtendeEtapa(tPassoCalculoGPS); }), "Configuração não localizada.");
    config.CarregarConfig(7);
    Executar("update EMPRESA set NOMEEMPRESA = 'A/B\\C'");
    // The configuration's name loses its separators but keeps its dots, so 'Folha 01/2024\..\..'
    // becomes the single folder name 'Folha 012024....' and can't climb out of the root. In a
    // company's name they turn into blanks instead: 'A/B\C' gives 'A B C'.
    const QString mes = pasta.filePath("a/b/Automação Folha/Configuração 0007 - Folha 012024..../032024");
    EXPECT_EQ(config.GetDiretorio(7, marco, 1, false), mes);
    // With the last argument true, company 0 leads to the shared folder Geral and company 1 to its
    // own; with false the path ends at the month.
    EXPECT_EQ(config.GetDiretorio(7, marco, 0, true), mes + "/Geral");
    EXPECT_EQ(config.GetDiretorio(7, marco, 1, true), mes + "/Empresa 0001 - A B C");
    EXPECT_TRUE(QFileInfo(pasta.filePath("a/b")).isDir());

    // The limit lies between the two sizes: a file of 1000 bytes is refused and deleted, one of
    // 1001 is accepted and stays.
    for (const int tamanho : {1000, 1001}) {
        GravarBytesNoArquivo(QByteArray(tamanho, 'x'), pasta.filePath("guia.pdf"));
        EXPECT_EQ(config.ValidarArquivo(pasta.filePath("guia.pdf")), tamanho > 1000);
        EXPECT_EQ(QFileInfo::exists(pasta.filePath("guia.pdf")), tamanho > 1000);
    }
}

TEST_F(AutomatedPayroll, ASavedConfigurationNamesTheStepsWithoutSettings)
{
    using SQL = nFpaConstSqlAutomatizacao_U::TnFpaConstSqlCfgCalcAuto;
    TnRespostas respostas;
    config.CarregarConfig(7);
    // The first round stores settings for GPS alone, so the other three steps are reported, in the
    // configuration's order and not in that of the second list here. The second round adds them
    // and the warning disappears.
    for (const QStringList &passos : {QStringList{"GPS"}, {"CALCULO", "HOLERITE", "SINDICAL"}}) {
        for (const QString &passo : passos)
            Incluir("CFGCALCAUTO" + passo + " (CODIGOCONFIG)", {"7"});
        config.VerificarCadastroConfig();
    }
    EXPECT_EQ(respostas.Perguntas,
              (QStringList{"Registro salvo com advertências! Confira as etapas: CALCULO,SINDICAL,HOLERITE. Código da configuração: 7",
                           "Registro salvo com sucesso! Código da configuração: 7"}));

    // Only the payslip's row is switched to automatic sending, so the same flag for GPS comes back
    // empty.
    Executar("update CFGCALCAUTOHOLERITE set ENVIOAUTOPELVO = 1");
    EXPECT_EQ(Linhas(*ExecutarSQL(SQL::GetSelectCfgCalcAutoInicial(), {7}),
                     "CODIGOEMPRESA;TIPOCALCULO;ORDEMDEBITOIMPGPS;ENVIOAUTOPELVOGPS;ENVIOAUTOPELVOHOLERITE"),
              "1|1|2||1");
    // The four steps stored so far don't make the configuration complete for this query; it
    // appears once SEFIP, GUIASFEDERAIS and GERCONTABEIS have rows as well.
    EXPECT_EQ(Linhas(SQL::GetSelectCfgCalcAutoProLaboreCompleto(), {7}), "");
    for (const QString passo : {"SEFIP", "GUIASFEDERAIS", "GERCONTABEIS"})
        Incluir("CFGCALCAUTO" + passo + " (CODIGOCONFIG)", {"7"});
    EXPECT_EQ(Linhas(SQL::GetSelectCfgCalcAutoProLaboreCompleto(), {7}), "7");

    // Company 1 has two entries and the one of 2019 supplies its 3. Company 2 has none and gets 0
    // instead of dropping out of the result.
    Incluir("ESOCIALCFG", {"1, '2018-01-01', '1', 1", "1, '2019-01-01', '3', 1"});
    EXPECT_EQ(Linhas(*ExecutarSQL(Format(SQL::GetSelectEmpresasRange(), {"EMPRESA.CODIGOEMPRESA < 9"})), "FASEAMENTO"), "3;0");
    // Both periods begin on the same day, so the calculation type 21 is what leads to period 2.
    CriarPeriodo(1, "01/03/2024"), CriarPeriodo(2, "01/03/2024", 21);
    EXPECT_EQ(Linhas(Format(SQL::GetSelectCfgCalcAutoInicialPeriodoCalculoBase(), {"CODIGOEMPRESA = 1", "", "'2024-03-01'", 21})),
              "1|2|21|01/03/2024|");
    EXPECT_EQ(Linhas(SQL::GetSelectCodPerCalcTipoCalcAtivo(), {1, 2}), "1|2|21");
}

TEST_F(AutomatedPayroll, OnlyAProLaboreHasDefaultTaxes)
{
    // Key 2 exists in both companies, so the lookup must go by company too: keys "2;3" of company
    // 1 give 588-6, and the absent key 3 does no harm.
    Incluir("DEBITOFEDERAL (CODIGOEMPRESA, CHAVEDEBITOFED, CODIGOIMPOSTO, VARIACAOIMPOSTO)",
            {"1, 1, 561, 7", "1, 2, 588, 6", "2, 2, 8301, 2"});
    config.CarregarConfig(7);
    QString codigo, variacao;
    config.SetImpostoEmissaoDarf(codigo, variacao, "2;3", 1);
    EXPECT_EQ(codigo + u'-' + variacao, "588-6");
    // A list that isn't made of keys ends in an error and doesn't widen the condition to other
    // debits.
    EXPECT_EQ(ErroDe([&] { config.SetImpostoEmissaoDarf(codigo, variacao, "1) or (1=1", 1); }), "Erro ao carregar cursor");
    // Under profile 2 the tax code and the SEFIP default both come out empty, although the debit
    // with key 2 is still there.
    config.PerfilCalculo = 2;
    config.SetImpostoEmissaoDarf(codigo, variacao, "2", 1);
    EXPECT_EQ(codigo + config.GetCodigoImpostoSEFIPDefault(), "");
}

TEST_F(AutomatedPayroll, ACompanyGetsTheStepsThatItNeeds)
{
    // Company 1 has zero for PIS and for accounting, so it gets neither step 6 nor step 18.
    // Company 2 has no settings row and gets all four steps. The rows come back in step order,
    // whatever the order of the list.
    Incluir("CFGEMPRESAFPA (CODIGOEMPRESA, PERCPIS, CONTABILIZA)", {"1, 0, 0"});
    Iniciar("18;1;3;6");
    EXPECT_EQ(Status(), "1|1|0;1|3|0;2|1|0;2|3|0;2|6|0;2|18|0");
    Executar("update CFGEMPRESAFPA set PERCPIS = 1");
    // Starting again replaces the earlier rows: steps 1, 3 and 18 are gone, and company 1 now has
    // step 6 because its PIS rate is no longer zero.
    Iniciar("11;6");
    EXPECT_EQ(Status(), "1|6|0;1|11|0;2|6|0;2|11|0");
    // Outside the automatic mode, finishing clears the tracking table. The next test finishes
    // within that mode and finds its rows again.
    SetCalcAutoFolha(false);
    etapas.FinalizarControleEtapas();
    EXPECT_EQ(PegarQtdRegistro("CALCAUTOETAPAEMP"), 0);
}

TEST_F(AutomatedPayroll, AStepWaitsForTheOneBeforeAndASecondRunDoesWhatIsPending)
{
    // Company 1 fails in the calculation, with two messages, and the call for companies without
    // restrictions then marks just company 2 as successful.
    Iniciar("3;4;5;8");
    etapas.AtualizarStatusEtapaConfig(1, ecaCalculo, secErro, "a");
    etapas.AtualizarStatusEtapaConfig(1, ecaCalculo, secErro, "| b d'água? ");
    etapas.AtualizarStatusEtapaConfigEmpresasSemRestricoes(ecaCalculo, secSucesso);
    EXPECT_FALSE(etapas.PodeIrProximaEtapaCalcAuto(1, ecaGPS));
    // The update for all companies passes over company 1, whose calculation failed: its steps 4
    // and 8 stay at 0 while those of company 2 become 2. Step 8 moves on although step 5 is still
    // queued, so it doesn't wait for its neighbour in the list.
    for (const int etapa : {ecaGPS, ecaSefip})
        etapas.AtualizarStatusEtapaConfigTodasEmp(etapa, secAdvertencia, "");
    const char *status = "1|3|3;1|4|0;1|5|0;1|8|0;2|3|4;2|4|2;2|5|0;2|8|2";
    EXPECT_EQ(Status(), status);
    // Finishing twice must not store the messages twice. The leading bar and the outer blanks are
    // dropped, the apostrophe and question mark survive, and the empty text of the warnings leaves
    // no row.
    etapas.FinalizarControleEtapas(), etapas.FinalizarControleEtapas();
    EXPECT_EQ(Linhas("select SEQ, SEQMENSAGEM, MENSAGEM from CALCAUTOETAPAEMPMENSAGEM order by 2"), "3|1|a;3|2|b d'água?");

    // A run of pending steps creates rows where the configuration has none, as for 8. For 7 it
    // keeps what is stored, including steps 4, 5 and 8, which the new list doesn't name.
    etapas.TipoExecucao = nFpaEtapas::tEtapasPendentes;
    etapas.CodigoConfig = 8; // has no rows of its own
    Iniciar("1");
    EXPECT_EQ(Status(), "1|1|0;2|1|0");
    etapas.CodigoConfig = 7;
    Iniciar("3");
    EXPECT_EQ(Status(), status);
    Executar("delete from CALCAUTOETAPAEMP where CODIGOEMPRESA = 2"); // it joins the group now
    // Reading the results of configuration 8 in between shows that the next start goes by the rows
    // of 7. Company 1 keeps its four rows, and company 2, now without any, gets fresh ones for
    // steps 3 and 4.
    etapas.CodigoConfig = 8, etapas.BuscarResultados(), etapas.CodigoConfig = 7;
    Iniciar("3;4");
    EXPECT_EQ(Status(), "1|3|3;1|4|0;1|5|0;1|8|0;2|3|0;2|4|0");
    // For company 2, step 4 has to wait for the queued step 3. Steps 5, 8 and 14 have no row of
    // its own in this run and may go ahead.
    for (const auto &[etapa, pode] : {std::pair{ecaGPS, false}, {ecaIRRF, true}, {ecaSefip, true}, {ecaHolerite, true}})
        EXPECT_EQ(etapas.PodeIrProximaEtapaCalcAuto(2, etapa), pode) << etapa;
}

class Portal : public AutomatedPayroll {
protected:
    // Contracts 1 to 4 earn 1000 to 4000 under event 5020, next to a 5 under event 1 that must not
    // turn up as the payslip's amount. Eva and Ivo share an address, which makes it useless for
    // finding one employee.
    void SetUp() override
    {
        AutomatedPayroll::SetUp();
        Executar("update OPCAOSISTEMA set PELVOURL = ?", {servidor.Endereco()});
        nDMConexao.ChaveAcessoPortal = "chave";
        servidor.Respostas = {{200, "{}"}};
        GravarArquivo("%PDF", pasta.filePath("a.pdf"));
        CriarPeriodo(1, "01/03/2024");
        Incluir("TIPOCALCULO", {"1, 'Mensal'"});
        for (int contrato = 0;
             const auto &[nome, email] : {std::pair{"Ana \"Nina\"", "ana@x"}, {"Rui", "rui@x"}, {"Eva", "rh@x"}, {"Ivo", "rh@x"}}) {
            CriarContrato(++contrato, nome), Calcular(1, contrato, 5020, 1000 * contrato), Calcular(1, contrato, 1, 5);
            Executar("update FUNCPESSOA set ENDERELETR = ? where NOMEFUNC = ?", {email, nome});
            Executar("insert into FUNCSALARIO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL) values (1, ?, '2020-01-01')", {contrato});
        }
        Executar("update FUNCPERCALCULO set DATASALARIO = '2020-01-01', DATAPGTOFOLHA = '2024-04-05'");
    }
    // The access key and the time limit are shared by the whole program. The limit is restored
    // here as well, in case a test ends before it does so itself.
    void TearDown() override
    {
        nDMConexao.ChaveAcessoPortal.clear();
        TnHTTP::TempoLimite = limite;
        AutomatedPayroll::TearDown();
    }
    // Registers the same PDF for company 1 as not yet synchronized. An address marks it as one
    // employee's file, and a zero month stands for March 2024.
    void Gerar(int etapa, const char *guia, const QString &email = {}, int automatico = 1, TDateTime mes = {})
    {
        arquivos.inserirArquivo(NaoSincronizado, etapa, automatico, 1, 1, "Aurora", guia, pasta.filePath("a.pdf"), "1", "11222333000181",
                                !email.isEmpty(), email, 1, mes ? mes : marco, "nRelatorio");
    }
    // Reads one member of the JSON body of a recorded request. The cut leaves the blank line after
    // the headers in front, which JSON ignores. A member that is absent or isn't text gives an
    // empty string.
    std::string Enviado(size_t pedido, const char *membro)
    {
        const QByteArray &texto = servidor.Pedidos.at(pedido);
        return QJsonDocument::fromJson(texto.mid(texto.indexOf("\r\n\r\n")))[membro].toString().toStdString();
    }

    TnServidorDeTeste servidor;
    // Taken when the fixture is built, before a test can change the limit.
    const int limite = TnHTTP::TempoLimite;
};

TEST_F(Portal, EachEmployeeGetsTheirOwnPayslipOrNone)
{
    // Ana's payslip is registered twice but stored once. rh@x belongs to two employees and
    // ninguem@x to nobody, so neither can be assigned and both stay unsynchronized.
    for (const char *email : {"rui@x", "ana@x", "rh@x", "ana@x", "ninguem@x"})
        Gerar(ecaHolerite, "Holerite", email);
    arquivos.Gravar(marco);
    nAviso::TnAviso aviso;
    EXPECT_FALSE(arquivos.enviarRelatorioPelvo(true, &aviso));
    arquivos.Gravar(marco);
    EXPECT_EQ(Linhas("select EMAILFUNC, STATUS from CALCAUTOARQPELVO order by 1"),
              "ana@x|Sincronizado;ninguem@x|Não Sincronizado;rh@x|Não Sincronizado;rui@x|Sincronizado");
    EXPECT_TRUE(aviso.Lista.Texto().contains("Não foi possivel enviar o arquivo ao Pelvo / Dorvik: Holerite Empresa 1 - Aurora"));
    // A further attempt fails too, yet the server has seen just two requests: a payslip without a
    // clear recipient is held back before anything is sent, and delivered ones aren't repeated.
    EXPECT_FALSE(arquivos.enviarRelatorioPelvo(false));
    ASSERT_EQ(servidor.Pedidos.size(), 2u);
    EXPECT_TRUE(servidor.Pedidos[0].contains("Bearer chave"));
    EXPECT_EQ(Enviado(0, "conteudo"), "JVBERg==");
    // Valor is event 5020 of contract 1, 1000 * 1, and the due date is the payment date set in
    // SetUp. The quotes in the name must be escaped, as the attributes are JSON inside a JSON
    // string.
    EXPECT_EQ(Enviado(0, "atributos"),
              R"({"Colaborador":"Ana \"Nina\"","Valor":"1000","DataCompetencia":"01/03/2024","DataVencimento":"05/04/2024",)"
              R"("NomeInterno":"nfpaRREnvelPgtoGrafico"})");
    EXPECT_EQ(Enviado(1, "titulo") + Enviado(1, "funcionario"), "RUI 03/2024Rui;rui@x");
}

TEST_F(Portal, AFileOfAnEarlierMonthIsSentOnce)
{
    // 1 March less 29 days is 1 February, since 2024 is a leap year.
    const TDateTime fevereiro = marco - 29;
    Gerar(ecaHolerite, "Holerite", "rui@x", 1, fevereiro);
    arquivos.Gravar(fevereiro);
    // The first round sends February's file although March is saved afterwards. The second finds
    // nothing pending, which counts as success, and makes no request.
    for (int vez = 0; vez < 2; ++vez) {
        EXPECT_TRUE(arquivos.enviarRelatorioPelvo(true));
        arquivos.Gravar(marco);
    }
    EXPECT_EQ(servidor.Pedidos.size(), 1u);
}

TEST_F(Portal, GuidesCarryTheirDebitAndWaitWhenThePortalFails)
{
    Incluir("IMPOSTO (CODIGOIMPOSTO, VARIACAOIMPOSTO, DESCRIMPOSTO)", {"588, 6, 'Sem vínculo'"});
    // Two debits carry income tax codes, but just 588 falls in March, so the guide must take it
    // and not February's 561.
    Incluir("DEBITOFEDERAL (CODIGOEMPRESA, CHAVEDEBITOFED, CODIGOIMPOSTO, VARIACAOIMPOSTO, DATALCTOCTR, DATAFINAL, DATAVENCIMENTO)",
            {"1, 1, 8301, 2, '2024-03-01', '2024-03-31', '2024-04-25'", "1, 2, 561, 7, '2024-02-01', '2024-02-29', '2024-03-20'",
             "1, 3, 588, 6, '2024-03-01', '2024-03-31', '2024-04-19'"});
    Gerar(ecaGuiaIRRF, "IRRF"), Gerar(ecaGuiaIRRF, "IRRF"), Gerar(ecaGuiaPIS, "PIS", {}, 0), Gerar(ecaHolerite, "Holerite", {}, 0);
    Gerar(ecaGuiaGPS, "GPS", {}, 1, marco - 29); // another month, which isn't stored
    arquivos.Gravar(marco);

    // The server has no answer to give, so the lowered limit is what ends the attempt.
    TnHTTP::TempoLimite = 200;
    servidor.Respostas = {};
    EXPECT_FALSE(arquivos.enviarRelatorioPelvo(true));
    TnHTTP::TempoLimite = limite;
    // An error status leaves the guide pending just as the silence before did. The last call
    // therefore still delivers three files: the IRRF guide, stored once although generated twice,
    // and the two that aren't marked automatic.
    servidor.Respostas = {{500, ""}, {200, ""}};
    EXPECT_FALSE(arquivos.enviarRelatorioPelvo(true));
    servidor.Pedidos.clear();
    EXPECT_TRUE(arquivos.enviarRelatorioPelvo(false));
    ASSERT_EQ(servidor.Pedidos.size(), 3u);
    EXPECT_EQ(Enviado(0, "titulo"), "GUIA IRRF SEM VÍNCULO IMPOSTO 588 03/2024");
    EXPECT_EQ(Enviado(1, "atributos"),
              R"({"CodigoImposto":"8301","DataInicial":"01/03/2024","DataFinal":"31/03/2024","DataVencimento":"25/04/2024",)"
              R"("NomeInterno":"nCtrRRDebitoFederal"})");
    // A payslip file without an address is titled by the calculation type, 'Mensal', and not by an
    // employee.
    EXPECT_EQ(Enviado(2, "titulo"), "ENVELOPE DE PAGAMENTO MENSAL 03/2024");

    arquivos.DeletarArquivos(marco);
    EXPECT_EQ(PegarQtdRegistro("CALCAUTOARQPELVO"), 0);
    // Establishment 2 closed on 29 February, the day before the range begins, so just the other
    // one is found.
    CriarEstabelecimento(1, 2);
    Executar("update ESTAB set DATAENCERATIV = '2024-02-29' where CODIGOESTAB = 2");
    EXPECT_EQ(arquivos.BuscarEstab(1, marco, marco + 30).size(), 1u);
}

TEST_F(AutomatedPayroll, RegistriesAreFilteredToTheCompanysCodes)
{
    using namespace nFpaFiltrosVyk;
    SetExternalVar("gCodigoEmpresa", 1);
    // Code 5 is inactive and 9 belongs to company 2, which leaves 3 and 7 in ascending order. A
    // filter of blanks counts as empty and gets no AND.
    Incluir("CARGOEMPRESA", {"1, 7, 1", "1, 3, 1", "1, 5, 0", "2, 9, 1"});
    EXPECT_EQ(TnCargoEmpresa().PegarFiltro(" "), "(t_t.CodigoCargo = 3 OR t_t.CodigoCargo = 7)");
    Incluir("ESCALAEMPRESA", {"1, 1", "1, 2"});
    // Schedule 2 drops out because one of its shifts, 2, is inactive in company 1. Shift 1 is
    // inactive in company 2 alone, which doesn't touch schedule 1.
    Incluir("ESCALADETALHE", {"1, null, 1", "2, null, 1", "2, null, 2"});
    Incluir("HORARIOEMPRESA", {"1, 1, null, 1", "2, 1, null, 0", "1, 2, null, 0"});
    EXPECT_EQ(TnEscalaEmpresa().PegarFiltro("X = 1"), "X = 1  AND (t_t.CodigoEscala = 1)");
    CriarContrato(1), CriarContrato(2), CriarContrato(3, "Eva", 2);
    // The transfer takes contract 1 to establishment 2, and contract 3 is of another company, so
    // establishment 1 keeps contract 2. Where no contract is found, a condition on code 0 takes
    // the place of an empty filter, which would show everyone.
    Incluir("FUNCLOCAL (CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB)", {"1, 1, '2024-01-01', 2"});
    EXPECT_EQ(TnFuncionarioFilial().PegarFiltro("", "1"), "(t_t.CodigoFuncContr = 2)");
    EXPECT_EQ(TnFuncionarioFilial().PegarFiltro("", "9"), "(t_t.CodigoFuncContr = 0)");

    // Joins the filters of all its arguments, so the empty result proves that each one is empty.
    const auto semCodigos = [](auto... filtro) { return (filtro.PegarFiltro("") + ...); };
    EXPECT_EQ(semCodigos(TnFuncaoEmpresa(), TnEventoEmpresa(), TnEstabilEmpresa(), TnQualifEmpresa(), TnSindicatoEmpresa(),
                         TnTipoContratoEmpresa(), TnConselhoProfisEmpresa(), TnTipoLogradouroEmpresa(), TnOrgaoEmissorRGEmpresa()),
              "");
    // The record decides before the field: field 10 of record 1 precedes field 1 of record 200.
    EXPECT_TRUE(nFpaOrdenarListaLayoutContabil_U::TOrdernarListaLayoutContabil()({1, 10}, {200, 1}));
}

TEST_F(AutomatedPayroll, PayIsDueOnTheFifthBusinessDay)
{
    using namespace nFpaOPrazoPgtoMensal_U;
    // The holiday of 2 April belongs to another city. If it counted, the fifth business day after
    // March would move from Friday the 5th to Saturday the 6th.
    Incluir("FERIADO", {"1, '2024-05-01', 'Trabalho'", "1, '2024-03-29', 'Paixão'", "2, '2024-04-02', 'De outra cidade'"});
    const std::tuple<const char *, bool, TnPrazoPgtoMensal, const char *> casos[] = {
        {"01/03/2024", false, ppmManter, "05/04/2024"},   {"01/04/2024", false, ppmManter, "07/05/2024"}, // Saturday the 4th counts
        {"01/03/2024", true, ppmManter, "31/03/2024"},    {"01/03/2024", true, ppmAntecipar, "28/03/2024"},
        {"01/03/2024", true, ppmPostergar, "01/04/2024"}, {"01/03/2024", false, ppmAntecipar, "05/04/2024"}};
    for (const auto &[mes, noMes, prazo, dia] : casos)
        EXPECT_EQ(Variant(TnFpaOPrazoPgtoMensal{1, true, 1, Dia(mes), {}, prazo, noMes}.Executar()).AsString(), dia);
    // With the second member false there is no due date at all, and the result is empty.
    EXPECT_FALSE((TnFpaOPrazoPgtoMensal{1, false, 1, marco, {}, ppmPostergar}.Executar()));
}

}
