/*
 * Checks how the tax options stored for a company decide its regime, its credits and records,
 * which periods are closed and which menu actions it sees. The fixture adds company 1 to the test
 * database, the tests insert option rows and then call the functions, often on the two days around
 * a change. Rows add up within a test, so a later check relies on the inserts before it, and
 * moving one changes what is expected. Menu states are compared as one string, with a character
 * for each action in the order in which they were offered.
 */
#include "nCadastrosDeTeste.h"
#include "nCertificadosDeTeste.h"
#include "nDialogos.h"
#include "nEstadoMenu.h"
#include "nFisSfuncoesBloqueios_U.h"
#include "nFisSfuncoesMenus_U.h"
#include "nFisSfuncoesRegimes_U.h"
#include "nFisSfuncoesRegistros_U.h"
#include "nFisSfuncoesSimples_U.h"
#include "nFisSfuncoesSubTribut_U.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

using namespace nFisSfuncoes_U;

namespace {

// Month comes before day, and the year falls back to 2020: Em(6, 30) is 30 June 2020. That is a
// leap year, so Em(2, 29) is a valid date.
TDateTime Em(int mes, int dia, int ano = 2020) { return EncodeDate(ano, mes, dia); }

class FiscalRegimes : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
    }
    // The selection is reached through a global accessor, so parameters that one test sets would
    // otherwise still be there for the next.
    ~FiscalRegimes() override { Selecao().LimparSelecao(); }

    static void Optar(const QString &regime, TDateTime data, const char *apura = "1", int empresa = 1)
    {
        // The regime names the table and its columns alike, as arg() replaces both %1: "LUCROREAL"
        // writes DATALUCROREAL and APURALUCROREAL in OPCAOLUCROREAL. With apura "0" the row is
        // still stored, and several tests use it for a regime that ends or doesn't count.
        InsertRegistro("OPCAO" + regime, QString("CODIGOEMPRESA, DATA%1, APURA%1").arg(regime), {empresa, data, apura});
        LiberarUtilitarios();
    }
    static void OptarNoEstab(const QString &regime, int estab, TDateTime data, const QString &colunas = {}, const VariantList &outros = {})
    {
        // The values are for company 1 with the option switched on. The extra columns are appended
        // to the list as text, so they must begin with a comma, and their values must come in the
        // same order.
        VariantList valores{1, estab, data, "1"};
        valores.insert(valores.end(), outros.begin(), outros.end());
        InsertRegistro("OPCAO" + regime, QString("CODIGOEMPRESA, CODIGOESTAB, DATA%1, APURA%1").arg(regime) + colunas, valores);
        LiberarUtilitarios();
    }
    static std::string Periodos(const QString &empresas, const QStringList &modulos = {})
    {
        // The window is the whole of 2020, so an option from 2019 shows up as starting on 01/01. A
        // period reads "company start-end tax", with the year cut off by left(5), and a period
        // without a tax ends in a blank.
        const auto periodos = OpcaoImpostoFederal(empresas, Em(1, 1), Em(12, 31), modulos);
        QStringList linhas;
        periodos->ForEach([&] {
            const TnClientDataSet &p = *periodos;
            linhas << p["CodigoEmpresa"].AsString() + " " + p["DataInicial"].AsString().left(5) + "-" + p["DataFinal"].AsString().left(5)
                    + " " + p["ImpostoFederal"].AsString();
        });
        return linhas.join("; ").toStdString();
    }

    void Oferecer(const QString &classe, const QString &dado = {}, const QString &categoria = "01 Cadastros")
    {
        acoes.Add({.Category = categoria, .Name = "act" + classe, .DadoAdicional = dado});
    }
    /// A letter for each action: "+" in use, "-" disabled, "." hidden.
    std::string Menu() const
    {
        // Visibility is tested first, so an action that is both hidden and disabled gives ".".
        std::string estados;
        for (const auto &acao : acoes.Itens())
            estados += !EstadoMenu().Visible(*acao) ? '.' : EstadoMenu().Enabled(*acao) ? '+' : '-';
        return estados;
    }
    TnActionList acoes;
};

}

TEST_F(FiscalRegimes, EachFederalOptionHoldsUntilTheNext)
{
    for (const int empresa : {2, 3, 4})
        CriarEmpresa(empresa);
    // Company 1 changes tax on 1 July, which ends the first period on 30 June. Its September
    // option has apura "0" and opens no period. Company 2 gets two options on the same day and so
    // two rows with the same dates, 3 and 5. Company 3 has an option from 2021 only, and is listed
    // for 2020 without a tax, while company 4 has none and is left out.
    Optar("SIMPLESFEDERAL", Em(1, 1, 2019));
    Optar("LUCROPRESUMIDO", Em(7, 1));
    Optar("LUCROREAL", Em(9, 1), "0");
    Optar("LUCROREAL", Em(3, 1), "1", 2);
    Optar("LALUR", Em(3, 1), "1", 2);
    Optar("SSIMPLESFEDERAL", Em(1, 1, 2021), "1", 3);
    EXPECT_EQ(Periodos("1"), "1 01/01-30/06 1; 1 01/07-31/12 2");
    EXPECT_EQ(Periodos("2..4"), "2 01/03-31/12 3; 3 01/01-31/12 ; 2 01/03-31/12 5") << "two options of one day are one period";
    // With no companies given the modules do the filtering: "39" leaves just the second period of
    // company 1, and "99" leaves nothing.
    EXPECT_EQ(Periodos("", {"39"}), "1 01/07-31/12 2");
    EXPECT_EQ(Periodos("", {"99"}), "");

    // The overload for a single day gives 0 before the first option, and 1 on the last day before
    // the change.
    EXPECT_EQ(OpcaoImpostoFederal(1, Em(1, 1, 2018)), 0);
    EXPECT_EQ(OpcaoImpostoFederal(1, Em(6, 30)), 1);
    // Now two options of company 1 start on 1 July, and the answer must stay 2 although this row
    // was inserted later.
    Optar("SIMPLESFEDERAL", Em(7, 1));
    EXPECT_EQ(OpcaoImpostoFederal(1, Em(7, 1)), 2);
}

TEST_F(FiscalRegimes, TheLatestSimplesOptionGoesBeforeTheECF)
{
    const auto regime = [] {
        const TRegimeTributario achado = PegarRegimeTributario(1, 1);
        return std::pair(int(achado.Regime), achado.DataInicioRegime);
    };
    // Without options the regime is 0 and its start date is empty.
    EXPECT_EQ(regime(), std::pair(0, TDateTime()));
    OptarNoEstab("ECF", 1, Em(1, 1), ", FORMATRIBUTLUCRO", {5});
    // The lookup takes no date, so even an option for 2090 counts and wins over the ECF row of
    // 2020. Once a later row with apura "0" follows in 2091, the ECF decides again, with regime 3
    // and its own start date.
    Optar("SSIMPLESFEDERAL", Em(1, 1, 2090));
    EXPECT_EQ(regime(), std::pair(1, Em(1, 1, 2090)));
    Optar("SSIMPLESFEDERAL", Em(1, 1, 2091), "0");
    EXPECT_EQ(regime(), std::pair(3, Em(1, 1)));
}

TEST_F(FiscalRegimes, OptionsBecomeContextValues)
{
    // Each update needs its context first: the company one throws until an active company is set,
    // and the establishment one still throws when just the company is known.
    EXPECT_THROW(AtualizarConfiguracaoEmpresaFis(), Exception);
    SetExternalVar("gCodigoEmpresaAtiva", 1);
    EXPECT_THROW(AtualizarConfiguracaoEstabFis(), Exception);
    Executar("update or insert into CFGEMPRESAFIS (CODIGOEMPRESA, QTDECASADECIMAL) values (1, 4)");
    AtualizarConfiguracaoEmpresaFis();
    // The three values are joined into one text: 4 for each of the two variables of the decimal
    // places, and nothing for CodigoEmpresa, which must stay empty.
    EXPECT_EQ(ExternalVar("gQtdeCasaDecimal") + ExternalVar("pQtdeCasaDecimal_Pad") + ExternalVar("CodigoEmpresa"), "44");
    // This test writes no settings for company 2, so the 4 of company 1 must be cleared and not
    // carried over.
    SetExternalVar("gCodigoEmpresaAtiva", 2);
    AtualizarConfiguracaoEmpresaFis();
    EXPECT_EQ(ExternalVar("gQtdeCasaDecimal"), "");
}

TEST_F(FiscalRegimes, OfTheRegimesTheLatestHolds)
{
    // Gives the pair (presumido, real) for a day. The checks sit on both sides of each change: on
    // 31 December 2019 the option of 2018 still holds, and on 1 January 2020 the new one does.
    const auto regimes = [](TDateTime dia) { return std::pair(ApuraLucroPresumidoEm(1, dia), ApuraLucroRealEm(1, dia)); };
    Optar("LUCROPRESUMIDO", Em(1, 1, 2018));
    Optar("LUCROREAL", Em(1, 1));
    EXPECT_EQ(regimes(Em(12, 31, 2019)), std::pair(true, false));
    EXPECT_EQ(regimes(Em(1, 1)), std::pair(false, true));
    Optar("LUCROPRESUMIDO", Em(1, 1, 2021));
    EXPECT_EQ(regimes(Em(1, 1, 2021)), std::pair(true, false));
    Optar("SSIMPLESFEDERAL", Em(1, 1, 2022));
    EXPECT_EQ(regimes(Em(12, 31, 2021)), std::pair(true, false));
    EXPECT_EQ(regimes(Em(1, 1, 2022)), std::pair(false, false));
    // A Simples option with apura "0" ends the one from 2022, and the presumido option of 2021
    // holds again without a new row.
    Optar("SSIMPLESFEDERAL", Em(1, 1, 2023), "0");
    EXPECT_EQ(regimes(Em(1, 1, 2023)), std::pair(true, false));
}

TEST_F(FiscalRegimes, AReturnGetsTheCreditOfTheRegime)
{
    Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (1)");
    // The product has two different codes, 70 and 71, so a mix-up of PIS and COFINS would show.
    // They are expected just in the last check, after the EFD option with INDINCTRIB 2; before
    // that the regime decides.
    Executar("insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, CSTENTRADA, CSTCOFINSENTRADA) values (1, 5, 70, 71)");
    const auto credito = [] {
        const TDadosPisCofins dados = GetCSTTipoCreditoPISCOFINSDevol(1, 1, Em(6, 1), 5);
        return QString("%1 %2 %3").arg(dados.TipoCredito).arg(dados.CSTPIS).arg(dados.CSTCOFINS).toStdString();
    };
    EXPECT_EQ(credito(), "4.3.07.00 0 0");
    Optar("LUCROPRESUMIDO", Em(1, 1, 2010));
    EXPECT_EQ(credito(), "4.3.07.00 50 50");
    // The limit is the last day of June 2012: the 30th still counts and 1 July doesn't.
    EXPECT_TRUE(GerarBlocosLucroPresumidoAteJunho2012(1, Em(6, 30, 2012)));
    EXPECT_FALSE(GerarBlocosLucroPresumidoAteJunho2012(1, Em(7, 1, 2012)));
    // Optar has no room for the adjustment code, so the row is written by hand, followed by the
    // same LiberarUtilitarios call. Its 53 then replaces the 50 for both taxes, and the credit
    // type changes to 4.3.07.12.
    Executar(
        "insert into OPCAOLUCROREAL (CODIGOEMPRESA, DATALUCROREAL, APURALUCROREAL, CSTAJUSTECREDITO) values (1, '2019-01-01', '1', 53)");
    LiberarUtilitarios();
    EXPECT_EQ(credito(), "4.3.07.12 53 53");
    OptarNoEstab("EFD", 1, Em(1, 1), ", INDINCTRIB", {2});
    EXPECT_EQ(credito(), "4.3.07.00 70 71");
}

TEST_F(FiscalRegimes, RioGrandeDoSulHasItsRecordsAndAdjustments)
{
    using namespace TnFisFuncoes;
    CriarEstabelecimento(1, 2, "RS");
    // The C18X records need several things at once: the option alone isn't enough, REGC18X must be
    // '1', and the date must not be before 2021, as 31 December 2020 fails. The option of 2022
    // with OPTANTEROT "1" switches them off again.
    OptarNoEstab("ICMSRS", 2, Em(1, 1), ", TIPOSUBTRIBUT", {2});
    EXPECT_FALSE(DeveGerarRegistrosC18XSpedFis(1, 2, Em(1, 1, 2021)));
    Executar("insert into CFGSPEDFIS (CODIGOEMPRESA, CODIGOESTAB, REGC18X) values (1, 2, '1')");
    EXPECT_TRUE(DeveGerarRegistrosC18XSpedFis(1, 2, Em(1, 1, 2021)));
    EXPECT_FALSE(DeveGerarRegistrosC18XSpedFis(1, 2, Em(12, 31)) || DeveImportarRegistrosC18X(1, 2, Em(1, 1, 2021)));
    OptarNoEstab("ICMSRS", 2, Em(1, 1, 2022), ", TIPOSUBTRIBUT, OPTANTEROT", {2, "1"});
    EXPECT_FALSE(DeveGerarRegistrosC18XSpedFis(1, 2, Em(1, 1, 2022)));

    Executar("insert into OPERACAOFIS (CODIGOOPERACAOFIS) values (1501)");
    // The adjustment of operation 1501 runs to 30 June, and annex 07 is tied to that operation, so
    // both are valid on that day and not on 1 July. Operation 1502 has no adjustment at all and
    // still gives true, whereas the unknown annex 08 gives false.
    Executar("insert into OPERACAOFISAJUSTE (CODIGOOPERACAOFIS, SEQ, TIPOAJUSTE, DATAINICIAL, DATAFINAL) values (1501, 1, 1, ?, ?)",
             {Em(1, 1), Em(6, 30)});
    Executar("insert into ANEXORSOPERACAOFIS (CODIGOOPERACAOFIS, TIPOANEXO, CODIGOANEXO) values (1501, 5, '07')");
    EXPECT_TRUE(PossuiCodigoAjusteVigenteOperacaoFis(1501, Em(6, 30)) && PossuiCodigoAjusteVigenteOperacaoFis(1502, Em(7, 1)));
    EXPECT_TRUE(PossuiCodigoAjusteVigenteAnexoRS(5, "07", Em(6, 30)));
    EXPECT_FALSE(PossuiCodigoAjusteVigenteOperacaoFis(1501, Em(7, 1)) || PossuiCodigoAjusteVigenteAnexoRS(5, "07", Em(7, 1))
                 || PossuiCodigoAjusteVigenteAnexoRS(5, "08", Em(6, 30)));

    CriarEstabelecimento(1, 3, "RJ");
    // The same operation 2655 is asked for two establishments, so the state makes the difference:
    // RJ ignores the reduction and RS doesn't.
    EXPECT_TRUE(ControleIgnorarReducaoICMSTranspIniciadoOutroUF().DeveIgnorarReducao(1, 3, 2655));
    EXPECT_FALSE(ControleIgnorarReducaoICMSTranspIniciadoOutroUF().DeveIgnorarReducao(1, 2, 2655));
}

TEST_F(FiscalRegimes, AssessedBlockedAndInactivePeriodsAreClosed)
{
    Executar("insert into PERIODOAPURADOFIS (CODIGOEMPRESA, CODIGOESTAB, TIPOIMPOSTO, DATAINICIAL, DATAFINAL) values (1, 1, 10, ?, ?)",
             {Em(3, 1), Em(3, 31)});
    // With a single date, an assessment of March also closes 5 January, since what counts is
    // whether an assessed period ends on that day or later. 1 April is open again.
    EXPECT_TRUE(ExisteApuracaoPeriodo(1, 10, Em(1, 5)) && ExisteApuracaoPeriodo(1, 1, 10, Em(3, 31)));
    EXPECT_TRUE(ExisteApuracaoPeriodo(1, 1, 10, Em(3, 15), Em(3, 20)));
    // A range must touch the assessed period itself: 1 January to 29 February is open, although 5
    // January alone is closed. Another tax or another establishment isn't closed either.
    EXPECT_FALSE(ExisteApuracaoPeriodo(1, 10, Em(4, 1)) || ExisteApuracaoPeriodo(1, 1, Em(1, 5))
                 || ExisteApuracaoPeriodo(1, 2, 10, Em(1, 5)) || ExisteApuracaoPeriodo(1, 1, 10, Em(1, 1), Em(2, 29)));

    // Both routines are blocked at establishment 1 only. Routine 103 is nevertheless blocked for
    // establishment 7, while 104 stays open there, so 103 holds for the whole company.
    for (const int rotina : {103, 104})
        InsertRegistro("PERIODOBLOQAPURACAO", "CODIGOEMPRESA, CODIGOESTAB, TIPOROTINA, DATAINICIAL, DATAFINAL",
                       {1, 1, rotina, Em(3, 1), Em(3, 31)});
    QString mensagem;
    EXPECT_TRUE(EhPeriodoBloqueado(1, 1, 104, Em(2, 15), Em(3, 10), mensagem));
    EXPECT_EQ(mensagem, "Contabilização Bloqueada no Período de 01/03/2020 á 31/03/2020. Verifique com o Administrador do Sistema...");
    EXPECT_TRUE(EhPeriodoBloqueado(1, 7, 103, Em(2, 1), Em(4, 30)));
    // The first call gives false, so the second one runs too, and it must empty the message left
    // by the earlier block. The next check relies on that.
    EXPECT_FALSE(EhPeriodoBloqueado(1, 7, 104, Em(2, 1), Em(4, 30)) || EhPeriodoBloqueado(1, 1, 104, Em(4, 1), Em(4, 30), mensagem));
    EXPECT_EQ(mensagem, "");

    // The ranges differ just in their last day: one that reaches 1 January 2020 finds the company
    // active, one that ends the day before doesn't.
    EXPECT_TRUE(ChecarAtividadeEmpresa(Em(12, 1, 2019), Em(1, 1), 1, 1));
    EXPECT_FALSE(ChecarAtividadeEmpresa(Em(12, 1, 2019), Em(12, 31, 2019), 1, 1));
    // The activity now lies wholly inside the range asked for, 10 to 20 February within 1 to 29,
    // so neither end of the range is an active day. An overlap has to be enough.
    Executar("update ESTAB set DATAINICIOATIV = '2020-02-10', DATAENCERATIV = '2020-02-20'");
    EXPECT_TRUE(ChecarAtividadeEmpresa(Em(2, 1), Em(2, 29), 1, 1));

    // One limit is stored as a date and the other as text, and both must be understood. Noon on 31
    // March still belongs to the period, and 1 April is refused with a single message.
    Selecao().SetParam("DataLctoFis_MAIORIGUAL", Em(3, 1));
    Selecao().SetParam("DataLctoFis_MENORIGUAL", "31/03/2020");
    TnRespostas pessoa;
    EXPECT_TRUE(VerificarPeriodoSelecionado(Em(3, 31) + 0.5));
    EXPECT_FALSE(VerificarPeriodoSelecionado(Em(4, 1)));
    ASSERT_EQ(pessoa.Perguntas.size(), 1);
    EXPECT_TRUE(pessoa.Perguntas[0].endsWith("O mesmo compreende de 01/03/2020 a 31/03/2020."));
}

TEST_F(FiscalRegimes, AFirmPaysForItsProfessionals)
{
    CriarEstabelecimento(1, 2, "DF");
    // Establishment 1 pays by partners. In February all three count; in March the one who leaves
    // on the 31st doesn't, but the one who leaves on 1 April does, which makes two.
    for (const VariantList &socio : {VariantList{1, {}}, {2, Em(4, 1)}, {3, Em(3, 31)}})
        Executar("insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, DATAINICIOSOCIO, DATAFIMSOCIO) values (1, ?, '2019-01-01', ?)", socio);
    for (const VariantList &empregado : {VariantList{1, "CRC 1"}, {2, ""}, {3, {}}}) {
        Executar("insert into FUNCPESSOA (CODIGOFUNCPESSOA, NUMEROREGIST) values (?, ?)", empregado);
        Executar("insert into FUNCCONTRATO (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOFUNCPESSOA, DATAADM) values (1, :F, :F, '2019-01-01')",
                 {empregado[0]});
    }
    // The band runs from 1 to 2 professionals, so three find no value. On 5 March the row with 30
    // hasn't begun, as it starts on the 31st, and the latest one in force has 40. For DF the row
    // of January still applies in March.
    for (const VariantList &valor : {VariantList{"SC", Em(1, 1), "9999-9/99", 10},
                                     {"SC", Em(2, 1), "9999-9/99", 20},
                                     {"SC", Em(3, 31), "9999-9/99", 30},
                                     {"SC", Em(3, 1), "    - /  ", 40},
                                     {"DF", Em(1, 1), "    - /  ", 50}})
        Executar("insert into TABELAUNIPROFISSIONALNOVA (SIGLAESTADO, DATAVIGENCIA, CODIGOATIVFEDERAL, VALORPORPROFISSIONAL, CODIGOMUNIC, "
                 "QUANTINICIALPROFISSIONAIS, QUANTFINALPROFISSIONAIS) values (?, ?, ?, ?, 1, 1, 2)",
                 valor);
    const auto darm = [](int estab, TDateTime dia) {
        const TDetalheValorDARM detalhe = GerarDetalheValorDARM(1, estab, dia);
        return std::pair(int(detalhe.Profissionais), detalhe.Valor);
    };
    EXPECT_EQ(darm(1, Em(3, 5)), std::pair(2, 40.0));
    EXPECT_EQ(darm(1, Em(2, 5)), std::pair(3, 0.0)) << "no band has three";
    EXPECT_EQ(darm(2, Em(3, 5)), std::pair(1, 50.0)) << "an empty registration is none";
}

TEST_F(FiscalRegimes, TheMenuHasTheICMSOfTheEstablishmentsState)
{
    for (const char *estado : {"SC", "PE", "OUTROS"})
        Oferecer(estado, QString("ICMS/") + estado);
    for (const char *classe : {"TnFisDMLctoBemDebito", "TnFisDMOutraOperacaoICMSOutrosNovo", "TnFisDMOutraOperacaoICMSOutros",
                               "TnFisDPGerarICMSRecolSubTribut", "TnFisDPGerarICMSPE", "TnFisDPGerarICMSPESEFII"})
        Oferecer(classe);
    CriarEstabelecimento(1, 2, "PI");
    CriarEstabelecimento(1, 3, "PE");
    OptarNoEstab("ICMSPE", 3, Em(1, 1), ", TIPOAPURACAO", {2});
    OptarNoEstab("ICMSOUTROS", 3, Em(1, 1));
    // A null action list has to be accepted. In the call after the selection is set, -1 stands for
    // the selected company and establishment, here 1 and 1.
    VerifOcultarActionsICMS(1, 1, Em(3, 1), nullptr);
    Selecao().SetParam("CodigoEmpresa", 1);
    Selecao().SetParam("CodigoEstab", 1);
    VerifOcultarActionsICMS(-1, -1, Em(3, 1), &acoes);
    EXPECT_EQ(Menu(), "+..+++.++");
    // Piauí has no action of its own and falls back to the one of OUTROS, and the first action
    // without a state is disabled rather than hidden.
    VerifOcultarActionsICMS(1, 2, Em(3, 1), &acoes);
    EXPECT_EQ(Menu(), "..+-+.+++");
    // Pernambuco shows its own action and also OUTROS, for which it has an option. TIPOAPURACAO 2
    // leaves TnFisDPGerarICMSPESEFII in the menu and hides TnFisDPGerarICMSPE.
    VerifOcultarActionsICMS(1, 3, Em(3, 1), &acoes);
    EXPECT_EQ(Menu(), ".++-+...+");
}

TEST_F(FiscalRegimes, TheMenuFollowsTheFederalOptions)
{
    for (const char *classe : {"TnFisDMEFDOrdemCompCred", "TnFisDMEFDEscritF550PisCofins", "TnFisDMEfdF100DemaisDoc",
                               "TnArqDMTabelaImportacao", "TnArqDMTabelaImportacaoEFD"})
        Oferecer(classe);
    Oferecer("Lucro", {}, R"(03 Impostos\01 Federais\02 Lucro Presumido\161 -EFD Contribuições)");
    EnabledActionsEFD(1, 1, Em(3, 1), Em(3, 31), &acoes);
    EXPECT_EQ(Menu(), "---+..");
    // Options that start in the middle of March count for a range that covers the month. The two
    // import tables swap places: the plain one disappears and the EFD one appears.
    OptarNoEstab("EFD", 1, Em(3, 15), ", INDINCTRIB, DETALHAITEM", {1, "1"});
    Optar("LUCROREAL", Em(3, 15));
    EnabledActionsEFD(1, 1, Em(3, 1), Em(3, 31), &acoes);
    EXPECT_EQ(Menu(), "+--.++");

    // Without this the six actions above would still take up the front of the string.
    acoes.Clear();
    for (const char *classe :
         {"TnFisDMLctoFisEntSpedC113", "TnFisDMLctoFisEntSpedA120", "TnFisDMLctoFisEntSpedC111", "TnFisDMLctoFisSaiSpedC113"})
        Oferecer(classe);
    EnabledActionsSPED(1, 1, Em(1, 1), Em(1, 31), &acoes, "", true, "B");
    EXPECT_EQ(Menu(), "+++.");
    EnabledActionsSPED(1, 1, Em(1, 1), Em(1, 31), &acoes, "", false, "A", "SPC");
    EXPECT_EQ(Menu(), "+--.");
    // The settings begin on 1 February, so for January the whole group disappears, and for
    // February it comes back except for A120.
    Executar("insert into CFGSPEDFIS (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL) values (1, 1, '2020-02-01')");
    EnabledActionsSPED(1, 1, Em(1, 1), Em(1, 31), &acoes, "", true);
    EXPECT_EQ(Menu(), "....");
    EnabledActionsSPED(1, 1, Em(2, 1), Em(2, 29), &acoes, "", true);
    EXPECT_EQ(Menu(), "+.++");
}

TEST_F(FiscalRegimes, TheMenuFollowsTheTownAndTheTime)
{
    Oferecer("TnArqDPGerarDecSSimplesFederal");
    // The second code is the first one without its last digit, so a comparison by prefix would
    // show both once the town has its code.
    Oferecer("Daqui", "CODIGORAIS=4202404");
    Oferecer("Dali", "CODIGORAIS=420240");
    Oferecer("TnFpaDPEFDReinfReiniciarAmbiente");
    const auto ajustar = [&] {
        EnabledActionsSSimplesNacional(1, 1, Em(3, 1), Em(3, 31), &acoes);
        EnabledActionsMunicipal(1, 1, &acoes);
        EnableActionEFDReinf(1, &acoes);
        return Menu();
    };
    Optar("SSIMPLESFEDERAL", Em(1, 1));
    EXPECT_EQ(ajustar(), ".+++");
    Executar("update MUNICIPIO set CODIGORAIS = 4202404, SISTEMAISS = 9");
    Executar("insert into ESOCIALCFG (CODIGOEMPRESA, DATAINICIAL, TIPOAMBIENTE) values (1, '2020-01-01', 1)");
    EXPECT_EQ(ajustar(), "++..");
    Optar("SSIMPLESFEDERAL", Em(2, 1), "0");
    EXPECT_EQ(ajustar(), ".+..") << "it has left";

    // This list is global, unlike the fixture's own, so it is emptied at the end, after the last
    // use of the reference into it. A range that reaches 1 July 2007 hides the action, and one
    // that ends on 30 June shows it.
    const TnAction &antigo = MenuActions().Add({.Name = "actAntigo", .DadoAdicional = "SIMPLESFED"});
    VerifOcultarActionsSimplesFederal(Em(6, 1, 2007), Em(7, 1, 2007));
    EXPECT_FALSE(EstadoMenu().Visible(antigo));
    VerifOcultarActionsSimplesFederal(Em(6, 1, 2007), Em(6, 30, 2007));
    EXPECT_TRUE(EstadoMenu().Visible(antigo));
    MenuActions().Clear();
}

TEST_F(FiscalRegimes, ACertificateMustBeChosen)
{
    TnCertificadosDeTeste certificados;
    const TnCertificado certificado = certificados.Adicionar(CriarCertificadoDeTeste());
    // The answers are used up in order: the first prompt picks the certificate by its description,
    // the second gets an empty answer and must throw instead of keeping the subject found before.
    TnRespostas pessoa{TnCertificadoStore::Descrever(certificado), ""};
    QString subject;
    TnFisFuncoes::PromptCertificado(subject);
    EXPECT_EQ(subject, certificado.SubjectName);
    EXPECT_THROW(TnFisFuncoes::PromptCertificado(subject), Exception);
}
