/*
 * Runs the processes that assess taxes, clear assessments and print the statement against a real
 * database schema, and compares the rows and messages they leave. Small subclasses supply what the
 * base classes ask for, with public fields that a case changes between two runs. The fixture
 * prepares two taxes with their due dates. Mes assesses a month, Limpeza clears from January on,
 * and Debitos and Linhas turn the tables into text. Registered classes, container entries, an INI
 * switch and some static fields outlive a single case, so TearDown has to undo them.
 */
#include "nLivrosNaTela.h"
#include "nDateUtil.h"
#include "nDireitoUsuario.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisDPApurarBase_U.h"
#include "nFisDPGerarDemonstrativo_U.h"
#include "nFisDPLimparApuracao_U.h"
#include "nFisUtilBaixasAutomaticas_U.h"
#include "nUsuarioLimitado.h"
#include <QJsonArray>
#include <QJsonObject>
#include <QScopedValueRollback>

namespace {

// Apurar writes this table, Limpar names it for clearing and the statements read it, so the three
// work on the same rows.
constexpr char Total[] = "TOTALICMSES";
// Parameters are found by name, so they are declared here before Rodar or a form gives them
// values.
void Declarar(TnDMPowerParam &processo, const QStringList &nomes)
{
    for (const QString &nome : nomes)
        processo.AddParam(nome);
}

// An assessment whose amount, tax type, table and way of creating debits are plain fields, so that
// one object can be run again under other conditions. Gerar captures this: a copy of the object
// would go on writing through the first one.
struct Apurar : nFisDPApurarBase_U::TnFisDPApurarBase {
    double Devido = 100;
    bool Quotas = false;
    int Tipo = 1;
    // Mixed case here and capitals in Limpar mean the same table, since the database ignores the
    // case of unquoted names. Code that compares the names has to ignore it too.
    QString Tabela = "DebitoFederal";
    // The second argument ends up in FORMADEBITO. An amount of zero writes no debit, which some
    // cases use to assess a month without one.
    std::function<void()> Gerar = [this] { InserirDebito(Devido, 1); };
    Apurar() { Declarar(*this, {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal", "pCodigoImposto", "pVariacaoImposto"}); }
    int64_t GetTipoImposto() const override { return Tipo; }
    double PegarValorDebito() const override { return Devido; }
    QString GetChaveOrigemCtr() const override { return "TESTE"; }
    QString GetTabelaDebitoCtr() const override { return Tabela; }
    bool GerarServicoDecorrente() const override { return true; }
    QString GetRelatorioID() const override { return "ICMS"; }
    bool UsaDebitoEmQuota() const override { return Quotas; }
    void GerarDebito() override { Gerar(); }
    void GravarTotal() override
    {
        // There is no column list, so the values follow the table's own column order, with 60 as
        // the operation. Assessing a month again overwrites its row instead of adding a second.
        ExecutarSQLDireto(QString("update or insert into %1 values (?, ?, ?, 60, ?)").arg(Total),
                          {CodigoEmpresa, CodigoEstab, DataInicial, Devido});
    }
};
// Shares the tax type and the origin key "TESTE" with Apurar, which is how clearing recognises the
// debits that Apurar wrote. AoLimpar runs in the middle of clearing a range, and the zero returned
// after it reports no rows of its own.
struct Limpar : nFisDPLimparApuracao_U::TnFisDPLimparApuracao {
    QString Tabela = "DEBITOFEDERAL";
    std::function<void()> AoLimpar = [] {};
    Limpar() { Declarar(*this, {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal"}); }
    int64_t LimparApuracaoEspecifico(int64_t, int64_t, TDateTime, TDateTime) override { return AoLimpar(), 0; }
    int64_t PegarTipoImposto() const override { return 1; }
    int PegarTipoRotina() const override { return 1; }
    QString PegarTabelaTotal(int64_t, int64_t) const override { return Total; }
    QString PegarTabelaDebitoCtr() const override { return Tabela; }
    QString PegarChaveOrigem(int64_t, int64_t) const override { return "TESTE"; }
};
// One subclass for both kinds of statement, by month or by assessed period. The members need
// this-> because the base depends on the template parameter.
template <class Base> struct Demonstrar : Base {
    Demonstrar()
    {
        Declarar(*this, {"pCodigoEmpresa", "pCodigoEstab", "pCompetenciaIni", "pCompetenciaFim", "pDetalhar", "pOcultar"});
        this->NomeTabelaTotal = Total;
        // The rows of TOTALCFOP carry DATAINICIAL, while the statement looks for DATATOTAL; the
        // inline select offers the same date under both names.
        this->NomeTabelaTotalCFOP = "(select X.*, X.DATAINICIAL DATATOTAL from TOTALCFOP X)";
        this->CodigoOperacaoFisFinal = 99;
    }
    int64_t PegarTipoImposto() const override { return 1; }
    QString GetSQLCriarOperacaoFis() const override { return "select * from OPERACAOFIS where CODIGOOPERACAOFIS in (60, 61) order by 1"; }
};
/// Its operation 70 has a revenue, a base and a contribution.
struct Contribuicao : Demonstrar<nFisDPGerarDemonstrativo_U::TnFisDPGerarDemonstrativo> {
    // Joining the one-row table RDB$DATABASE gives each total a SEQ of 1, the column that
    // PegarCampoSeq names, without changing the number of rows.
    Contribuicao() { NomeTabelaTotal = "(select X.*, N.SEQ from TOTALICMSES X, (select 1 SEQ from RDB$DATABASE) N)"; }
    QString GetSQLCriarOperacaoFis() const override { return "select * from OPERACAOFIS where CODIGOOPERACAOFIS in (61, 70) order by 1"; }
    QString PegarCampoSeq() const override { return "SEQ"; }
    void CriarItems() override { curItems = ExecutarSQL("select * from TOTALCFOP"); }
};
// Takes the place of the accounting process once a case registers it under that class name. Falha
// is static because the assessment creates the object itself and the case gets no pointer to it.
struct Contabilizar : TnDMPowerParam {
    inline static bool Falha = false;
    void DataModuleCreate() override
    {
        Declarar(*this,
                 {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal", "pChave", "pIndividual", "pGravarLctoCtb",
                  "pCorrecaoErro", "pDescontaMesesAnt", "pContabilizarICMS"});
    }
    void Executar() override
    {
        // The entry is written before the exception below, so a failing run shows whether the
        // caller's transaction takes it back.
        InsertRegistro("LCTOCTB",
                       "CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOCTB, CHAVEORIGEM, VALORLCTOCTB, DATALCTOCTB, TIPOLANCAMENTO, DATAHORALCTOCTB",
                       {1, 1, 1, "IMP0" + Param("pContabilizarICMS").AsString(), 100, Param("pDataFinal").AsDate(), "LN", Now()});
        if (Falha)
            throw Exception("sem conta");
    }
};
using namespace vIreServiceVykServicoDecorrenteInterface_U;
// Answers the portal calls in memory. The Informar methods return the object itself to allow
// chaining, and Enviar calls the stored callback at once with a refusal, so InformarRelatorio must
// have come first.
struct Portal : InWebServiceVykServicoDecorrente {
    TnWebServiceVykServicoDecorrenteTrataRetornoEvent Retorno;
    TnEu &InformarRelatorio(const QString &, TnWebServiceVykServicoDecorrenteTrataRetornoEvent retorno, TDateTime) override
    {
        // The comma operator stores the callback and then yields the object for the chain.
        return Retorno = retorno, *this;
    }
    TnEu &InformarEmpresa(int64_t) override { return *this; }
    TnEu &InformarEstab(int64_t) override { return *this; }
    TnEu &InformarCnpj(const QString &) override { return *this; }
    TnEu &InformarCompetencia(const QString &) override { return *this; }
    TnEu &InformarComplemento(const QString &) override { return *this; }
    TnEu &Etapa1() override { return *this; }
    TnEu &Etapa2() override { return *this; }
    void Enviar() override { Retorno(1, 1, {}, "Recusado", false, {"Sem tarefa"}); }
};
// Records which tasks were closed and fails when asked to reopen any. Feito is static because the
// container builds the object, and it must be cleared after each case.
struct Tarefas : InOcorrenciasKofa {
    inline static QStringList Feito;
    void Baixar(const QString &, const std::vector<TFiltroBaixaAutomatica> &filtros) override
    {
        // Only the tax of the first filter is kept; an empty list makes at() throw, so closing
        // without filters would show as an error.
        Feito << QString::number(filtros.at(0).CodigoImposto);
    }
    void Reabrir(const QString &, const std::vector<TFiltroBaixaAutomatica> &) override { throw Exception("fora do ar"); }
};

class Assessment : public LivrosNaTela {
protected:
    // Leaves taxes 5 and 6 ready to assess, with due dates from March 2020 to December 2024,
    // enough for the special months of 2020 and 2021 as well.
    void SetUp() override
    {
        LivrosNaTela::SetUp();
        AbrirPacotes({"realtydict", "fiscaldesk"});
        apurar = Novo<Apurar>();
        limpar = Novo<Limpar>();
        for (const int imposto : {5, 6}) {
            // The number of days is four times the code, so tax 5 falls due on the 20th and tax 6
            // on the 24th of the following month. The date in a result thus tells which tax was
            // used.
            InsertRegistro("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAO, NUMERODIAS", {imposto, 1, 5, imposto * 4});
            const auto gerar = ExigirDMNovo<TnDMPowerParam>("TnZovDPGerarVencImp");
            // Only tax 5 gets due dates for quotas. Tax 6 is the one that must be refused when its
            // amount would be split.
            Rodar(*gerar,
                  {{"pCodigoImposto", imposto},
                   {"pVariacaoImposto", 1},
                   {"pDataInicial", "01/03/2020"},
                   {"pDataFinal", "31/12/2024"},
                   {"pQuotas", imposto == 5 ? "1" : "0"}});
        }
    }
    // The two processes are released before their classes are unregistered. What a case may have
    // added to the container, the INI file or the static lists is removed here, even if the case
    // stopped halfway.
    void TearDown() override
    {
        apurar.reset();
        limpar.reset();
        // The exchange empties the list as it is read, so the names start again at TnTeste0 in the
        // next case.
        for (const QString &classe : std::exchange(classes, {}))
            nUnRegisterClass(classe);
        // Only one case registers this class, hence the check before unregistering it.
        if (ProcurarClasse("TnFisDPContabilizacaoImposto"))
            nUnRegisterClass("TnFisDPContabilizacaoImposto");
        Container().Remover<InWebServiceVykServicoDecorrente>();
        CriarINIProduto().Apagar("Config", "nKofaLigado");
        Container().Remover<InOcorrenciasKofa>();
        Tarefas::Feito.clear();
        LivrosNaTela::TearDown();
    }
    // Each call registers a new class name taken from the length of the list: SetUp uses TnTeste0
    // and TnTeste1, and a process made inside a case becomes TnTeste2. Several types can so live
    // side by side.
    template <class T> static TnDMPtr<T> Novo()
    {
        classes << QString("TnTeste%1").arg(classes.size());
        Registrar<T>(classes.last(), "TipoObjeto = 3");
        auto processo = ExigirDMNovo<T>(classes.last());
        processo->NaoGravarIniParams = true;
        return processo;
    }
    // Values are set in the alphabetical order of their names, since that is how the map is
    // walked, and not in the order written by the caller. A parameter that isn't given keeps its
    // value from the previous run of the same object.
    static void Rodar(TnDMPowerParam &processo, const std::map<QString, Variant> &valores)
    {
        for (const auto &[nome, valor] : valores)
            processo.Param(nome) = valor;
        processo.Executar();
    }
    // Assesses a whole calendar month of establishment 1: Mes(3) covers 01/03/2024 to 31/03/2024.
    // A refused assessment throws, so callers that expect one wrap it in Recusa.
    void Mes(int mes, int imposto = 5, int ano = 2024)
    {
        const TDateTime inicio = EncodeDate(ano, mes, 1);
        Rodar(*apurar,
              {{"pCodigoEmpresa", 1},
               {"pCodigoEstab", 1},
               {"pDataInicial", inicio},
               {"pDataFinal", EndOfTheMonth(inicio).Data()},
               {"pCodigoImposto", imposto},
               {"pVariacaoImposto", 1}});
    }
    // Clears company 1 from January 2024 on, with no establishment given. Unlike Mes, a refusal
    // comes back as text among the messages.
    QString Limpeza(const char *ate = "31/03/2024")
    {
        Rodar(*limpar, {{"pCodigoEmpresa", "1"}, {"pDataInicial", "01/01/2024"}, {"pDataFinal", ate}});
        return limpar->Mensagens.Texto();
    }
    // The temporary pointer lives until the end of the full expression, so the process is still
    // there while the other overload runs and reads it.
    template <class Base> static QString Demonstrativo() { return Demonstrativo(Novo<Demonstrar<Base>>().get()); }
    // Writes each row of the result as "|", its number and its description, then name=value for
    // the filled fields from index 7 on, which are the period columns. An empty period leaves no
    // trace, as in "|01 Saldo Mar2024=100".
    static QString Demonstrativo(nFisDPGerarDemonstrativo_U::TnFisDPGerarDemonstrativo *processo)
    {
        Rodar(*processo,
              {{"pCodigoEmpresa", 1},
               {"pCodigoEstab", 1},
               {"pCompetenciaIni", "01/02/2024"},
               {"pCompetenciaFim", "01/03/2024"},
               {"pDetalhar", 1},
               {"pOcultar", 1}});
        QString texto;
        for (TnClientDataSet &dados = processo->cdsDados; !dados.Eof(); dados.Next()) {
            texto += '|' + dados["SEQ"].AsString() + ' ' + dados["DESCRICAO"].AsString();
            for (int i = 7; i < dados.FieldCount(); ++i)
                if (!dados.Fields(i).IsNull())
                    texto += ' ' + dados.Fields(i).FieldName + '=' + dados.Fields(i).AsString();
        }
        return texto;
    }
    // Amounts come out in cents to avoid decimal separators, so 1000.01 reads 100001. Ordering by
    // key gives the order in which the debits were written.
    static QString Debitos()
    {
        return Linhas("select cast(VALORDEBITO * 100 as integer), NUMEROQUOTA, DATAVENCIMENTO from DEBITOFEDERAL order by CHAVEDEBITOFED");
    }

    inline static QStringList classes;
    TnDMPtr<Apurar> apurar;
    TnDMPtr<Limpar> limpar;
};

TEST_F(Assessment, AssessingAgainReplacesTheDebitsWithTheirQuotas)
{
    apurar->Quotas = true;
    // Three quotas of 1000.00 leave one cent over, and the last quota takes it.
    apurar->Devido = 3000.01;
    Mes(3);
    EXPECT_EQ(Debitos(), "100000,1,20/04/2024; 100000,2,20/05/2024; 100001,3,20/06/2024");
    // One cent below 2000 the amount stays whole, with quota number 0. The three debits of tax 5
    // go although tax 6 is assessed now, because both runs are of the same tax type and month.
    apurar->Devido = 1999.99;
    Mes(3, 6);
    EXPECT_EQ(Debitos(), "199999,0,24/04/2024");
    // At 2000 the amount would be split, but tax 6 has no due dates for quotas. The run fails as a
    // whole and the earlier assessment remains the only one.
    apurar->Devido = 2000;
    EXPECT_EQ(Recusa([&] { Mes(3, 6); }), "Não foi possível gerar a data de vencimento do imposto - 6/1.");
    EXPECT_EQ(Valor("select count(*) from PERIODOAPURADOFIS"), 1);
    Apurado(1, 1, Inicio, EncodeDate(2024, 4, 30)); // of which March is only a part
    apurar->Devido = 1999.99;
    // Replaces the record of March alone: the longer period that contains it stays, so the count
    // is still 2.
    Mes(3, 6);
    EXPECT_EQ(Valor("select count(*) from PERIODOAPURADOFIS"), 2);
    Executar("delete from PERIODOAPURADOFIS where DATAFINAL > '2024-03-31'");
    // From here on the debit counts as having credits linked to it, which blocks both assessing
    // and clearing.
    Executar("update DEBITOFEDERAL set SITUACAODEBITO = 3");
    EXPECT_TRUE(Recusa([&] { Mes(3); }).contains("créditos vinculados no período 01/03/2024 a 31/03/2024"));
    // Clearing is asked up to 1 March, yet the message names 31 March: an assessed period goes as
    // a whole, so the range is stretched to its end.
    EXPECT_TRUE(Limpeza("01/03/2024").contains("créditos vinculados no período 01/01/2024 a 31/03/2024"));
    EXPECT_EQ(Debitos(), "199999,0,24/04/2024");
}

TEST_F(Assessment, AMonthInTheDeadArchiveStaysAsItWasAssessed)
{
    Mes(3);
    // One archived table is enough to lock the month for the company.
    Executar("insert into ARQUIVOMORTO (CODIGOEMPRESA, TABELA, COMPETENCIA) values (1, 'LCTOFISSAI', '2024-03-01')");
    const char recusa[] = "O período 03/2024 está no arquivo morto";
    // An assessment of zero would leave the month without a debit, so the sum of 100 further down
    // proves that neither the new run nor the clearing touched it.
    apurar->Devido = 0;
    EXPECT_TRUE(Recusa([&] { Mes(3); }).startsWith(recusa));
    EXPECT_TRUE(Limpeza().contains(recusa));
    EXPECT_EQ(Valor("select sum(VALORDEBITO) from DEBITOFEDERAL"), 100);
    // Must not throw: the archive locks March only.
    Mes(4);
}

TEST_F(Assessment, May2021IsPaidLaterInHalves)
{
    // The odd cent goes to the first half here, 50.01 and 50.00, whereas with quotas it goes to
    // the last. Both halves keep quota number 0.
    apurar->Gerar = [this] { apurar->InserirDebito2021(100.01, 0, 1); };
    Mes(5, 5, 2021);
    EXPECT_EQ(Debitos(), "5001,0,22/11/2021; 5000,0,20/12/2021");
}

TEST_F(Assessment, TheSpringOf2020IsPaidLaterAndTheStatesComeFirst)
{
    // In May both debits get postponed dates, the state share in September and the federal one in
    // December, and the note begins with the standard text instead of "Minha". June shows the
    // contrast: both fall due on the usual 20 July and the federal note is kept.
    apurar->Gerar = [this] {
        apurar->InserirDebitoFederal2020(70, 1, 1, {.Observacao = "Minha"});
        apurar->InserirDebitoEstadual2020(30, 1);
    };
    Mes(5, 5, 2020);
    Mes(6, 5, 2020);
    EXPECT_EQ(Linhas("select DATAVENCIMENTO, left(OBSERVDEBITO, 26) from DEBITOFEDERAL order by CHAVEDEBITOFED"),
              "21/12/2020,Parcela dos tributos Feder; 21/09/2020,Parcela dos tributos Estad; "
              "20/07/2020,Minha; 20/07/2020,Parcela dos tributos Estad");
}

TEST_F(Assessment, StateAndMunicipalDebitsAreWrittenReplacedAndCleared)
{
    // Each row holds a table, the columns that matter for it and their expected values, in
    // matching order. The tag is checked for the state debit, the rate and base for the municipal
    // one.
    const std::array<QString, 3> casos[] = {{"DEBITOESTADUAL", "CHAVEDEBITOEST, OBSERVDEBITO, TAG", "1,Nota,DIFAL"},
                                            {"DEBITOMUNICIPAL", "CHAVEDEBITOMUN, ALIQUOTA, BASECALCULO, PREVVALORCORRECAO", "1,2,5000,0"}};
    for (const auto &[tabela, colunas, esperado] : casos) {
        apurar->Tabela = limpar->Tabela = tabela;
        // Run again after the table has changed, so that whatever it prepares from
        // GetTabelaDebitoCtr belongs to the new table.
        apurar->DataModuleCreate();
        // The zero debit must leave no row; only the one with form 2 is expected below.
        apurar->Gerar = [this] {
            apurar->InserirDebito(0, 1);
            apurar->InserirDebito(100, 2, {.Aliquota = 2, .BaseCalculo = 5000, .Observacao = "Nota", .Tag = "DIFAL"});
        };
        // The second run must replace the debit of the first. Its key is 1 again, because the
        // deleted row had the highest one.
        Mes(3);
        Mes(3);
        EXPECT_EQ(Linhas("select VALORDEBITO, FORMADEBITO, DATAVENCIMENTO, " + colunas + " from " + tabela),
                  "100,2,20/04/2024," + esperado);
        Limpeza();
        EXPECT_EQ(Valor("select count(*) from " + tabela), 0);
    }
}

/// The next debit may get the same key, and would count as posted with the amount of the old one.
TEST_F(Assessment, TheEntriesOfADebitGoWithItUnlessTheirPeriodIsClosed)
{
    // Posts an entry on the last day of March whose origin is the given debit.
    const auto lancar = [](const QString &origem) {
        InsertRegistro("LCTOCTB",
                       "CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOCTB, CHAVEORIGEM, VALORLCTOCTB, DATALCTOCTB, TIPOLANCAMENTO, DATAHORALCTOCTB",
                       {1, 1, PegarProximoCodigo("LCTOCTB", "CHAVELCTOCTB"), origem, 100, Fim, "LN", Now()});
    };
    const auto lancados = [] { return Linhas("select CHAVEORIGEM from LCTOCTB order by 1"); };
    const char aviso[] = "Contabilize os novos débitos", recusa[] = "Um débito do período já foi contabilizado";
    for (const auto &[tabela, prefixo] : {std::pair("DebitoFederal", "DF"), {"DEBITOESTADUAL", "DE"}, {"DEBITOMUNICIPAL", "DM"}}) {
        // The origin of an entry is the prefix of the debit's table followed by the key padded
        // with zeros. March gets debit 1 and April debit 2.
        const QString chave = prefixo + QString("000000000"), deAbril = chave + '2';
        apurar->Tabela = limpar->Tabela = tabela;
        apurar->DataModuleCreate();
        Executar("delete from LCTOCTB");
        Mes(3);
        Mes(4);
        // A later assessment would stop the clearing of March. Only the record of the April period
        // goes; its debit and entry stay to show that they are left alone.
        Executar("delete from PERIODOAPURADOFIS where DATAINICIAL > '2024-03-31'");
        lancar(chave + '1');
        lancar(deAbril);
        {
            // Puts the former user back at the end of the block, since the runs after it need the
            // right to change entries.
            const QScopedValueRollback<decltype(nDMConexao.CodigoUsuario)> ana(nDMConexao.CodigoUsuario);
            EntrarSemDireitos({"DireitoLctoCtb"});
            EXPECT_TRUE(Recusa([&] { Mes(3); }).contains(recusa));
            EXPECT_TRUE(Limpeza().contains(recusa));
        }
        EXPECT_EQ(lancados(), chave + "1; " + deAbril);
        // With the right restored the entry of debit 1 goes with it, and the warning asks for the
        // new debit to be posted. The next run finds nothing posted and must not repeat the
        // warning.
        Mes(3);
        EXPECT_EQ(lancados(), deAbril);
        EXPECT_TRUE(apurar->Mensagens.Texto().contains(aviso));
        Mes(3);
        EXPECT_FALSE(apurar->Mensagens.Texto().contains(aviso));
        // The new debit of March has key 3, the one after April's 2.
        lancar(chave + '3');
        Limpeza();
        EXPECT_EQ(lancados(), deAbril);
    }
}

TEST_F(Assessment, ATaxOfTheWholeCompanyIsStoredUnderItsHeadOffice)
{
    // No establishment is given for this type, and the assessment is still found when
    // establishment 2 asks for it.
    apurar->Tipo = 39;
    Rodar(*apurar, {{"pCodigoEmpresa", 1}, {"pDataInicial", Inicio}, {"pDataFinal", Fim}});
    EXPECT_TRUE(nFisDMControleApuracao_U::ControleApuracao().TemAlgumaApuracao(1, 2, Inicio, Fim));
}

TEST_F(Assessment, ConvertedPeriodsKeepTheirDebits)
{
    Mes(3);
    // The limit is the first day of March, so March counts as converted and April doesn't.
    Executar("update or insert into OPCAOSISTEMA (CHAVE, DATALIMITECONVDOS, USACTRCONVDOS) values ('1', ?, '1')", {Inicio});
    apurar->CarregarCfgConvDOS();
    apurar->Devido = 7;
    // The debit of 100 stays although the amount is now 7, but the total is written anew in both
    // months.
    Mes(3);
    Mes(4);
    EXPECT_EQ(Debitos(), "10000,0,20/04/2024; 700,0,20/05/2024");
    EXPECT_EQ(Linhas("select VALORTOTAL from TOTALICMSES"), "7; 7");
}

TEST_F(Assessment, WhatWasPaidWithAProtocolCannotShrink)
{
    Mes(3);
    Linha("PROTOCOLO", "CODIGOPROTOCOLO", {1});
    // Together with ControlarPagoDebito, a linked debit that has a protocol no longer blocks the
    // month; it only sets a lower bound of 100.
    Executar("update DEBITOFEDERAL set SITUACAODEBITO = 3, CODIGOPROTOCOLO = 1");
    apurar->ControlarPagoDebito = true;
    apurar->Devido = 99;
    EXPECT_TRUE(Recusa([&] { Mes(3); }).endsWith("já existem débitos protocolados!"));
    apurar->Devido = 130;
    // Only the difference is written, 130 - 100 = 30, next to the old debit, which is kept.
    apurar->Gerar = [this] { apurar->InserirDebito(apurar->Devido - apurar->FValorAnterior, 1); };
    Mes(3);
    EXPECT_EQ(Debitos(), "10000,0,20/04/2024; 3000,0,20/04/2024");
}

TEST_F(Assessment, ALimitedUserNeitherAssessesNorClearsBeyondTheLimit)
{
    // Assessed before the user changes, so that there is something the limited user could wrongly
    // replace or clear.
    Mes(3);
    const QScopedValueRollback<decltype(nDMConexao.CodigoUsuario)> ana(nDMConexao.CodigoUsuario);
    // The limit ends on 10 March, in the middle of the month, so the assessment of March reaches
    // beyond it.
    EntrarSemDireitos({"DireitoLctoFis"});
    Executar("update or insert into CFGEMPRESAFIS (CODIGOEMPRESA, DATAINICIALLCTOUSU, DATAFINALLCTOUSU) values (1, '2024-01-01', ?)",
             {Dia});
    EXPECT_TRUE(Recusa([&] { Mes(3); }).contains("01/01/2024 a 10/03/2024"));
    EXPECT_TRUE(Limpeza("01/03/2024").contains("01/01/2024 a 10/03/2024")) << "March would go as a whole";
    EXPECT_EQ(Debitos(), "10000,0,20/04/2024");
}

TEST_F(Assessment, ClearingByKeysAsksFirstAndStopsAfterTheRangeInHand)
{
    for (const int mes : {1, 2, 3})
        Mes(mes);
    // Inicio - 29 to Inicio - 1 is 1 to 29 February 2024. The block splits the clearing into two
    // ranges, January and March.
    Linha("PERIODOBLOQAPURACAO", "CODIGOESTAB, TIPOROTINA, DATAINICIAL, DATAFINAL", {1, 1, Inicio - 29, Inicio - 1});
    // The first F9 uses up "Não" and clears nothing; the second gets the two that remain.
    TnRespostas respostas{"Não", "Sim", "Sim"};
    // Cancels while January is being cleared. That range is still completed, so debit 1 is gone,
    // but March isn't started.
    limpar->AoLimpar = [this] { limpar->Progresso().Cancelar(); };
    const auto form = Mostrar<TnFrmVisual>(*limpar);
    // Fills company, establishment, first and last date in the order in which Limpar declares
    // them; the establishment stays empty.
    for (const char *texto : {"1", "", "01/01/2024", "31/03/2024"})
        Letras(texto), Tecla(Qt::Key_Tab);
    Tecla(Qt::Key_F9);
    EXPECT_EQ(limpar->Mensagens.Texto().trimmed(), "Cancelado!");
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Linhas("select CHAVEDEBITOFED from DEBITOFEDERAL order by 1"), "2; 3");
    EXPECT_FALSE(limpar->Mensagens.Texto().contains("Concluída"));
}

TEST_F(Assessment, TasksAreClosedByTheFormOfTheECFOrForEachEstablishment)
{
    using namespace nFisUtilBaixasAutomaticas_U;
    for (const int estab : {1, 2}) {
        Linha("OPCAOECF", "CODIGOESTAB, DATAECF, APURAECF, FORMATRIBUTLUCRO", {estab, Inicio, "1", 5});
        // Establishment 1 gets taxes 5 and 8, establishment 2 gets 6 and 8. Tax 8 has no due date,
        // so it yields an error instead of a filter.
        Linha("OPCAOECFPRESUMIDO", "CODIGOESTAB, DATAECF, CODIGOIMPOSTOIRPJ, VARIACAOIMPOSTOIRPJ, CODIGOIMPOSTOCSLL, VARIACAOIMPOSTOCSLL",
              {estab, Inicio, 4 + estab, 1, 8, 1});
    }
    TControleBaixasAutomaticas controle;
    const auto ecf = TUtilBaixasAutoFactory::CreateUtilImposto(71, 1, 1, Inicio, Fim);
    ecf->IncluirFiltros(controle);
    ASSERT_EQ(controle.Filtros().size(), 1);
    EXPECT_EQ(controle.Filtros()[0].DataVencimento, EncodeDate(2024, 4, 20));
    EXPECT_TRUE(ecf->GetErros().join("").contains("imposto 8-1"));

    // The first establishment's option says nothing of the second's.
    for (const int estab : {1, 2})
        Linha("OPCAOEFD", "CODIGOESTAB, DATAEFD, APURAEFD, CODIMPOSTOPISNC, VARIMPOSTOPISNC", {estab, Inicio, "1", 4 + estab, 1});
    TControleBaixasAutomaticas daSegunda;
    TUtilBaixasAutoFactory::CreateUtilImposto(76, 1, 2, Inicio, Fim)->IncluirFiltros(daSegunda);
    ASSERT_EQ(daSegunda.Filtros().size(), 1);
    EXPECT_EQ(daSegunda.Filtros()[0].CodigoImposto, 6);

    // Notes the establishment of each filter rather than the tax of the first, in the same static
    // list, which TearDown clears.
    struct Filiais : Tarefas {
        void Baixar(const QString &, const std::vector<TFiltroBaixaAutomatica> &filtros) override
        {
            for (const auto &filtro : filtros)
                Feito << QString::number(filtro.CodigoEstab);
        }
    };
    // Assessed before the switch is turned on, so this run closes no tasks. It is needed for the
    // company, establishment and dates it leaves in the parameters.
    Mes(3);
    CriarINIProduto().Gravar("Config", "nKofaLigado", "1");
    Container().Registrar<InOcorrenciasKofa, Filiais>();
    TControleBaixasAutomaticasHelp{controle}.BaixarFilial(*apurar);
    // Of the range 2 to 9 only establishment 2 yields a filter.
    apurar->Param("pCodigoEstab") = "2..9";
    TControleBaixasAutomaticasHelp{controle}.BaixarFilialMultiSelecao(*apurar);
    EXPECT_EQ(Tarefas::Feito.join(' '), "1 2");
}

TEST_F(Assessment, AContributionHasItsBaseWithTheDetailsBelow)
{
    // Operation 61 isn't shown in the first statement but still uses up number 01, so operation 70
    // appears as 02.
    for (const int operacao : {61, 70}) {
        InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, DESCROPERACAOFIS", {operacao, "PIS"});
        Linha(Total, "CODIGOESTAB, DATATOTAL, CODIGOOPERACAOFIS, VALORTOTAL", {1, Inicio, operacao, operacao == 70 ? 5000 : -1});
    }
    Linha("OUTRAOPERACAOFIS", "CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS, VALOROUTRAOPERACAOFIS", {1, Fim, 70, 4});
    const auto processo = Novo<Contribuicao>();
    // Declared after the process, so the form is destroyed before the process it shows.
    const auto form = Mostrar<TnFrmVisual>(*processo);
    EXPECT_EQ(Demonstrativo(processo.get()), "|02 PIS|02  - Base de Cálculo Mar2024=5000|02.01     Aurora - Outras Operações Mar2024=4");
    Executar("update OUTRAOPERACAOFIS set OBSERVOUTRAOPERACAOFIS = ?", {QString(150, 'x')}); // too long for the column
    // With hiding off and a month more, the rows without values appear too, and January gets its
    // column although it has no amounts.
    processo->Param("pOcultar") = 0;
    processo->Param("pCompetenciaIni") = "01/01/2024";
    processo->DemonstraReceita = true;
    Tecla(Qt::Key_F9);
    EXPECT_EQ(processo->cdsDados.RecordCount(), 6);
    EXPECT_TRUE(processo->cdsDados.FindField("Jan2024"));
}

TEST_F(Assessment, ItStaysWhenTheAccountingFails)
{
    // Posting starts on the last day of March, and the month still counts as one to post. As no
    // accounting process is registered here, that step fails after the assessment was stored.
    Linha("CFGESTABFIS", "CODIGOESTAB, CONTABILIZA, DATAINICIALCONTABILIZA", {1, 2, Fim});
    const auto apurado = [] { return nFisDMControleApuracao_U::ControleApuracao().ProcurarApuracao(1, 1, 1, Dia, true); };
    EXPECT_FALSE(apurado());
    EXPECT_TRUE(Recusa([&] { Mes(3); }).startsWith("Apurado impostos com sucesso. A contabilização"));
    EXPECT_TRUE(apurado());
    EXPECT_TRUE(Limpeza().contains("Foram excluídos 3 registros."));
    EXPECT_FALSE(apurado());
}

TEST_F(Assessment, ItIsPostedAndToldToThePortal)
{
    Linha("CFGESTABFIS", "CODIGOESTAB, CONTABILIZA", {1, 2});
    Executar("update ESTAB set STATUSSINCVYK = 1");
    nRegisterClass({"TnFisDPContabilizacaoImposto", {}, FabricarDM<Contabilizar>});
    Container().Registrar<InWebServiceVykServicoDecorrente, Portal>();
    Contabilizar::Falha = true;
    EXPECT_THROW(Mes(3), Exception);
    // The entry was inserted before the exception, so a count of zero shows that it was rolled
    // back.
    EXPECT_EQ(Valor("select count(*) from LCTOCTB"), 0);
    Contabilizar::Falha = false;
    Mes(3);
    // A refusal by the portal becomes a message and doesn't undo the assessment.
    EXPECT_EQ(apurar->Mensagens.Texto().simplified(), "Sincronização Tolvena Recusado Sem tarefa");
    // One more than the 3 of an assessment that wasn't posted: the entry goes too.
    EXPECT_TRUE(Limpeza().contains("Foram excluídos 4 registros."));
    apurar->Devido = 0;
    Mes(3);
    EXPECT_EQ(apurar->Mensagens.Texto(), "");
    Container().Remover<InWebServiceVykServicoDecorrente>();
    // With an amount to pay again, the run has something to tell the portal, which no longer has
    // an implementation in the container.
    apurar->Devido = 100;
    Limpeza();
    EXPECT_NO_THROW(Mes(3)) << "the portal can't be reached";
}

TEST_F(Assessment, ClearingGoesRoundABlockedMonthAndCancelsItsOwnProtocols)
{
    for (const int mes : {1, 2, 3})
        Mes(mes);
    Linha("PERIODOBLOQAPURACAO", "CODIGOESTAB, TIPOROTINA, DATAINICIAL, DATAFINAL",
          {1, 1, EncodeDate(2024, 2, 1), EncodeDate(2024, 2, 29)});
    for (const int protocolo : {1, 2}) {
        Linha("PROTOCOLO", "CODIGOPROTOCOLO", {protocolo});
        InsertRegistro("PROTOCOLOITEM", "CODIGOPROTOCOLO, SEQITEMPRO, CODIGOIMPOSTO, VARIACAOIMPOSTO", {protocolo, 1, 5, 1});
    }
    // Protocol 1 belongs to the debit of March. Protocol 2 belongs to debit 9, which has another
    // origin and so isn't this process's to clear.
    Executar("update DEBITOFEDERAL set CODIGOPROTOCOLO = 1 where CHAVEDEBITOFED = 3");
    Linha("DEBITOFEDERAL", "CHAVEDEBITOFED, CODIGOESTAB, DATALCTOCTR, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOPROTOCOLO, CHAVEORIGEM",
          {9, 1, Inicio, 5, 1, 2, "OUTRA"});
    EXPECT_TRUE(Recusa([&] { Mes(2); }).startsWith("Apuração Bloqueada"));
    // March is assessed after the requested end, and clearing may not leave a later assessment
    // behind.
    EXPECT_TRUE(Limpeza("29/02/2024").contains("existem apurações superiores"));
    TnRespostas respostas{"Sim"};
    const QString mensagens = Limpeza();
    // January and March are cleared as separate ranges with 3 records each, while the blocked
    // February gives the single error.
    EXPECT_EQ(mensagens.count("Foram excluídos 3 registros."), 2);
    EXPECT_EQ(limpar->Mensagens.Quantidade(ntMsgErro), 1);
    EXPECT_EQ(Linhas("select CHAVEDEBITOFED from DEBITOFEDERAL order by 1"), "2; 9");
    EXPECT_EQ(Linhas("select CANCELADO from PROTOCOLOITEM order by CODIGOPROTOCOLO"), "1; 0");
}

TEST_F(Assessment, AStateWithoutATableClosesItsTasksAndAFailedReopeningIsToldAsThat)
{
    CriarEstabelecimento(1, 1, "AC");
    // The option names tax 6 while the assessment runs with tax 5, so the recorded 6 proves that
    // the tasks follow the option.
    Linha("OPCAOICMSOUTROS", "CODIGOESTAB, DATAICMSOUTROS, APURAICMSOUTROS, CODIGOIMPOSTOICMS, VARIACAOIMPOSTOICMS",
          {1, Inicio, "1", 6, 1});
    CriarINIProduto().Gravar("Config", "nKofaLigado", "1");
    Container().Registrar<InOcorrenciasKofa, Tarefas>();
    Mes(3);
    EXPECT_EQ(Tarefas::Feito, QStringList{"6"});
    TnRespostas respostas{"Sim"};
    limpar->CriarForm();
    // The failed reopening is reported, but the debits are cleared all the same.
    EXPECT_TRUE(Limpeza().contains("reabrir as ocorrências no nKofa: fora do ar"));
    EXPECT_EQ(Debitos(), "");
}

TEST_F(Assessment, TheStatementShowsMonthsOrAssessedPeriods)
{
    for (const int operacao : {60, 61})
        InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, DESCROPERACAOFIS", {operacao, "Saldo"});
    Mes(3);
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, DESCRCFOP", {1, 5102, "Venda"});
    for (const int operacao : {60, 62}) // the latter has no row
        Linha("TOTALCFOP", "CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS, DATAINICIAL, VALORTOTAL",
              {1, 5102, operacao, EncodeDate(2024, 2, 1), 7});
    Linha("OUTRAOPERACAOFIS", "CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS, VALOROUTRAOPERACAOFIS, TIPOOPERACAO", {1, Dia, 60, 4, 2});
    // Operation 61 has no amounts and is hidden, and 62 isn't among the operations of the
    // statement, so its total has nowhere to go. Type 2 gives the "(-)".
    EXPECT_EQ(Demonstrativo<nFisDPGerarDemonstrativo_U::TnFisDPGerarDemonstrativo>(),
              "|01 Saldo Mar2024=100|01.01 (-) Aurora - Outras Operações Mar2024=4|01.01 Aurora - 5.102 Venda Fev2024=7");
    Executar("update PERIODOAPURADOFIS set DATAFINAL = '2024-03-07'");
    // March now has two periods, 1 to 7 and 8 to 14. The operation of 10 March falls in the
    // second, whose column bears its first day, "(08)". The February amount disappears because no
    // period was assessed there.
    Apurado(1, 1, Inicio + 7, Inicio + 13);
    EXPECT_EQ(Demonstrativo<nFisDPGerarDemonstrativoPeriodo_U::TnFisDPGerarDemonstrativoPeriodo>(),
              "|01 Saldo Mar2024=100|01.01 (-) Aurora - Outras Operações Mar2024 (08)=4");
}

}
