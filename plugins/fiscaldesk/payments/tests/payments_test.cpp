/*
 * Tests that drive the data modules of tax debits and payments against a test database, then read
 * back what was stored, posted and asked. The fixture stores one company with its accounts, one
 * tax with a due date and four posting tables. A test owes with Dever, settles with Pagar or by
 * typing into a shown window, and compares Lancamentos, the ledger as text, with what it expects.
 * Questions are answered from a queue that the test fills beforehand, and windows are worked by a
 * function it supplies. The selection, the logged-in user and the configuration rows are shared
 * state, so the order of the steps in a test matters.
 */
#include "nCadastrosDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nCtbSConsts.h"
#include "nCtrDMCreditoBase_U.h"
#include "nCtrDMDebitoBase_U.h"
#include "nCtrDMDebitoCredito_U.h"
#include "nCtrDMIntegracaoContabil_U.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFrmConsulta.h"
#include "nPessoaNoForm.h"
#include "nPrepararDM.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUsuarioLimitado.h"
#include "nUtilDB.h"
#include <QTimer>
#include <gmock/gmock.h>

using namespace nCtrSConsts;
using nCtrDMCreditoBase_U::TnCtrDMCreditoBase;
using nCtrDMDebitoBase_U::TnCtrDMDebitoBase;
using nCtrDMIntegracaoContabil_U::TnCtrDMIntegracaoContabil;
using testing::HasSubstr;

namespace {

// Account codes, which come back in the expected ledger texts: "30 20 100" is a debit to Despesa
// and a credit to ARecolher of 100.
constexpr int Banco = 10, ARecolher = 20, Despesa = 30, Acrescimos = 31;
constexpr int Provisao = 1, Pagamento = 2, SemBanco = 3, Torta = 4; // posting tables

TDateTime Dia(const char *texto) { return nStrToDateFmt("dd/mm/yyyy", texto); }

// The notice that the table changed goes out once, after the last row, so whoever reacts to it
// finds the whole set.
void Incluir(const QString &tabela, const QString &colunas, const std::vector<VariantList> &linhas)
{
    for (const VariantList &linha : linhas)
        InsertRegistro(tabela, colunas, linha);
    AvisarTabelaGravada(tabela);
}

/// "30 20 100, 20  60"
std::string Texto(TnClientDataSet &dados, const QStringList &campos)
{
    // A decimal goes through its number, so 100.00 reads "100" and 36.40 reads "36.4". An empty
    // field still takes its place between the blanks: "20  1000" is an entry with account 20 on
    // the debit side and no credit account.
    QStringList linhas;
    dados.ForEach([&] {
        QStringList valores;
        for (const QString &nome : campos)
            valores << (dados[nome].DataType == ftFMTBcd ? NumeroParaTexto(dados[nome].AsFloat()) : dados[nome].AsString());
        linhas << valores.join(' ');
    });
    return linhas.join(", ").toStdString();
}

// Gives the message of the exception that the action throws, or an empty text when it ends
// normally. The tests compare with "" to say that something was allowed.
std::string Falha(const std::function<void()> &acao)
{
    try {
        acao();
    } catch (const Exception &erro) {
        return erro.what();
    }
    return {};
}

/// Works in the windows that open.
struct TnPessoa : TnRespostas {
    using TnRespostas::TnRespostas;
    // While this is empty, ShowModal answers false, as if the person had given up the window.
    // Tests without it rely on that where posting has to ask for an account. Once set, it runs on
    // the module of each window that opens, and the window counts as confirmed.
    std::function<void(TnDM &)> NaJanela;
    bool ShowModal(TnDM &modulo) override { return NaJanela ? (NaJanela(modulo), true) : false; }
};

// Each test starts with company 1, establishment 1, the year 2024 as its fiscal year, posting on
// save, and tax 1708/1 due on 20/02/2024 for January.
class TaxPayments : public ComJanelas<PessoaNoForm, QApplication> {
protected:
    using TnValores = std::vector<std::pair<QString, Variant>>;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Programa().Produto = 0;
        AbrirPacotes({"realtydict", "gemdesk", "ledgerdesk", "fiscaldesk"});
        CriarEmpresa();
        Selecao().SetParam("CodigoEmpresa", 1);
        Selecao().SetParam("CodigoEstab", 1);
        // Start of the period that the registries show. A debit from before this date is asked
        // about when it is saved, and a settled one is hidden.
        Selecao().SetParam("DataLctoCtr_MAIORIGUAL", Dia("01/01/2024"));
        Incluir("CFGEMPRESACTB", "CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC", {{1, Dia("01/01/2024"), Dia("31/12/2024")}});
        // Saving a record posts it at once. Tests that aren't about the ledger set CONTABILIZA to
        // 0, so that posting neither asks nor refuses anything.
        Incluir("CFGESTABCTR", "CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA", {{1, 1, mcAoGravar}});
        Incluir("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA",
                {{1, Banco, "1.01", 2, "Banco"},
                 {1, ARecolher, "2.01", 2, "A recolher"},
                 {1, Despesa, "3.01", 2, "Impostos"},
                 {1, Acrescimos, "3.02", 2, "Multas"}});
        Incluir("HISTORICOCTB", "CODIGOHISTCTB, DESCRHISTCTB", {{5, "Tributo"}});
        Incluir("MOEDA", "CODIGOMOEDA, NOMEMOEDA", {{90, "Índice"}});
        Incluir("IMPOSTOGRUPO", "CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO", {{"1.01", "Federais"}});
        Incluir("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOGRUPOIMPOSTO, DESCRIMPOSTO", {{1708, 1, "1.01", "IRRF"}});
        // The one due date on file. A debit for another period, or with another due date, makes
        // the module ask first.
        Incluir("IMPOSTOVENCIMENTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAOINICIAL, PERIODOAPURACAOFINAL, VENCIMENTOQUOTA1",
                {{1708, 1, Dia("01/01/2024"), Dia("31/01/2024"), Dia("20/02/2024")}});
        Incluir("TABELACTBCTR", "CODIGOEMPRESA, CODIGOTABCTBCTR, DESCRTABCTBCTR",
                {{1, Provisao, "Provisão"}, {1, Pagamento, "Pagamento"}, {1, SemBanco, "Banco a informar"}, {1, Torta, "Torta"}});
        // The number runs on through the tables and doesn't start again in each, so a test can
        // address a line by SEQ alone: 1 to 3 are Provisao, 4 to 6 Pagamento, 7 and 8 SemBanco, 9
        // Torta.
        int seq = 0;
        // Table, side (1 debit, -1 credit), account, rule for the amount, establishment. Three
        // lines are there to be awkward: the third is for establishment 2 and must not show in
        // establishment 1, the credit of SemBanco has no account and has to be asked for, and
        // Torta has a debit without a credit, so it can't balance.
        for (VariantList linha : std::vector<VariantList>{{Provisao, 1, Despesa, "vlrDebito", 0},
                                                          {Provisao, -1, ARecolher, "vlrDebito", 0},
                                                          {Provisao, -1, Banco, "vlrDebito", 2},
                                                          {Pagamento, 1, ARecolher, "vlrCredito", 0},
                                                          {Pagamento, 1, Acrescimos, "vlrMulta + vlrJuros", 0},
                                                          {Pagamento, -1, Banco, "vlrCredito + vlrMulta + vlrJuros", 0},
                                                          {SemBanco, 1, ARecolher, "vlrCredito", 0},
                                                          {SemBanco, -1, {}, "vlrCredito", 0},
                                                          {Torta, 1, Despesa, "vlrDebito", 0}}) {
            // Company, number and history are the same for all lines or counted, and go at the end
            // in the order of the last three columns below.
            linha.insert(linha.end(), {1, ++seq, 5});
            Incluir("TABELACTBCTRLCTOCTB",
                    "CODIGOTABCTBCTR, NATURLCTOCTB, CONTACTB, REGRAVALORLCTOCTB, CODIGOESTAB, CODIGOEMPRESA, SEQ, CODIGOHISTCTB", {linha});
        }
    }
    // The selection outlives the fixture, so its parameters would otherwise reach the next test.
    ~TaxPayments() override { Selecao().LimparSelecao(); }

    /// Fields that the registry doesn't have are passed over.
    static void Gravar(TnDMClientDataSet &cadastro, const TnValores &valores, TnEdicao::TnLinha linha = TnEdicao::Atual)
    {
        TnEdicao edicao(cadastro.nClientDataSet, linha);
        for (const auto &[nome, valor] : valores)
            if (TField *campo = cadastro.nClientDataSet.FindField(nome))
                *campo = valor;
        edicao.Post();
    }
    /// 100.00 for January.
    static TnCtrDMDebitoBase &Dever(const TnValores &outros = {}, const QString &tipo = "Federal")
    {
        auto &debitos = *PrepararDM<TnCtrDMDebitoBase>("TnCtrDMDebito" + tipo);
        TnValores valores = {{"CODIGOIMPOSTO", 1708},
                             {"VARIACAOIMPOSTO", 1},
                             {"DATALCTOCTR", Dia("01/01/2024")},
                             {"DATAFINAL", Dia("31/01/2024")},
                             {"DATAVENCIMENTO", Dia("20/02/2024")},
                             {"VALORDEBITO", 100},
                             {"CODIGOTABCTBCTR", Provisao}};
        // The test's own values come after the usual ones and are assigned in that order, so the
        // later one stands: {"VALORDEBITO", 90} first gets 100, then 90. Code that reacts to a
        // change sees both.
        valores.insert(valores.end(), outros.begin(), outros.end());
        Gravar(debitos, valores, TnEdicao::Nova);
        return debitos;
    }
    static TnCtrDMCreditoBase &Creditos(const QString &tipo = "Federal")
    {
        return *PrepararDM<TnCtrDMCreditoBase>("TnCtrDMCredito" + tipo);
    }
    static TnCtrDMCreditoBase &Pagar(double valor, const Variant &tabela = Pagamento, const QString &tipo = "Federal", int64_t debito = 1)
    {
        // The payment is dated on the due date, so it bears neither fine nor interest. An empty
        // table means that it isn't posted. The field that points to the debit differs by kind, so
        // its name is asked of the module.
        TnCtrDMCreditoBase &creditos = Creditos(tipo);
        Gravar(creditos,
               {{creditos.GetNomeCampoChaveDebito(), debito},
                {"DATAPAGAMENTO", Dia("20/02/2024")},
                {"VALORCREDITO", valor},
                {"CODIGOTABCTBCTR", tabela}},
               TnEdicao::Nova);
        return creditos;
    }
    static std::string Lancamentos(const QString &origem = "%")
    {
        // An entry without a link has a null origin, which "like" would pass over. With coalesce,
        // the pattern "" finds just the entries that lost their link, "%" finds all of them, and
        // "CF%" those of federal payments.
        return Texto(*ExecutarSQL("select * from LCTOCTB where coalesce(CHAVEORIGEM, '') like :ORIGEM order by CHAVELCTOCTB", {origem}),
                     {"CONTACTBDEB", "CONTACTBCRED", "VALORLCTOCTB"});
    }
    static void Configurar(const char *tabela, const QString &opcoes)
    {
        // The text goes in after "set" as it is, so it may end in a "where", as in "CONTACTB = 20
        // where SEQ = 2". Without one, every row of the table changes.
        Executar(QString("update %1 set %2").arg(tabela, opcoes));
        AvisarTabelaGravada(tabela);
    }
    /// Logs in a user who is kept to the company's open period in the accounts, and from one window.
    static void LimitarContabilidade() { EntrarSemDireitos({"DireitoLctoCtb", "actTnCtrDMDebitoFederalCredito"}); }
    // Read from the database and not from the module, which may still hold the status from before
    // a payment.
    static int64_t Situacao() { return Valor("select SITUACAODEBITO from DEBITOFEDERAL where CHAVEDEBITOFED = 1").AsInteger(); }
    static QString ContabilizarPeriodo()
    {
        // The two months take in both the January debits, posted on 31/01, and the payments of
        // February. The messages name the records that couldn't be posted.
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnCtrDPContabilizacao");
        processo->Param("pDataInicial") = Dia("01/01/2024");
        processo->Param("pDataFinal") = Dia("29/02/2024");
        processo->Executar();
        return processo->Mensagens.Texto();
    }
};

}

// Goes through nine debit modules, which are settled by seven payment modules, and does the same
// with each: owe 100, pay 60, look at the ledger, then open the windows from the buttons.
TEST_F(TaxPayments, EveryKindIsOwedSettledPostedAndShown)
{
    const struct {
        const char *Debito, *Credito, *ChaveDebito, *ChaveCredito;
    } casos[] = {{"Federal", "Federal", "DF0000000001", "CF000000000100001"},
                 {"Estadual", "Estadual", "DE0000000001", "CE000000000100001"},
                 {"Municipal", "Municipal", "DM0000000001", "CM000000000100001"},
                 {"SindicalEmpresa", "Sindical", "DS0000000001", "CS000000000100001"},
                 {"SindicalTerc", "Sindical", "DS0000000002", "CS000000000200001"},
                 {"GPSFunc", "GPS", "DG0000000001", "CG000000000100001"},
                 {"GPSEmpresa", "GPS", "DG0000000002", "CG000000000200001"},
                 {"FGTS", "FGTS", "DFC0000000001", "CFC000000000100001"},
                 {"Folha", "Folha", "FD0000000001", "FC000000000100001"}};
    for (const auto &caso : casos) {
        SCOPED_TRACE(caso.Debito);
        TnPessoa pessoa{"Sim", "Sim"};
        auto &debitos = Dever({}, caso.Debito);
        auto &creditos = Pagar(60, Pagamento, caso.Credito, debitos.Campo(debitos.GetNomeCampoChaveDebito()).AsInteger());
        EXPECT_EQ(Lancamentos(caso.ChaveDebito) + ", " + Lancamentos(caso.ChaveCredito), "30 20 100, 20 10 60");
        EXPECT_EQ(creditos.GetClassNameDMDebito(), debitos.ClassName());
        EXPECT_EQ(creditos.cdsCabecalho["Saldo"].AsFloat(), 40);
        // The payment changed the status of the debit in the database, so the debit's module has
        // to read its row again before it is compared.
        debitos.Refresh();
        // One record also for the kinds whose key is 2: a module doesn't list the debit of the
        // kind that it shares the numbering with.
        EXPECT_EQ(debitos.nClientDataSet.RecordCount(), 1);
        EXPECT_EQ(debitos.Campo("SITUACAODEBITO").AsInteger(), sdParcial);

        std::string vistos;
        pessoa.NaJanela = [&](TnDM &janela) {
            // Two types of window come by here and are told apart by their module: the list of
            // payments, which is just read, and the entries, which are made anew. Another type
            // would make the cast below throw.
            if (auto *lista = dynamic_cast<nCtrDMDebitoCredito_U::TnCtrDMDebitoCredito *>(&janela)) {
                vistos += Texto(lista->cdsCredito, {"Seq", "ValorCredito"}) + " " + Texto(lista->cdsTotal, {"Saldo"});
                return;
            }
            auto &contabil = dynamic_cast<TnCtrDMIntegracaoContabil &>(janela);
            const int64_t antes = contabil.nClientDataSetLcto["ChaveLctoCtb"].AsInteger();
            contabil.actRefazerContabilizacao();
            // Making them anew replaces the entries and doesn't edit them, so the key must be
            // another one.
            EXPECT_NE(contabil.nClientDataSetLcto["ChaveLctoCtb"].AsInteger(), antes);
            vistos += "; " + Texto(contabil.nClientDataSetLcto, {"ContaCtbDeb", "ValorLctoCtb"});
        };
        debitos.CriarForm().Botoes()[0]->Execute();
        debitos.Form()->Botoes()[1]->Execute();
        creditos.CriarForm().Botoes()[1]->Execute();
        // In the order of the three clicks: payment 1 of 60 with 40 still open, then the debit's
        // entry on account 30 with 100, then the payment's entry on account 20 with 60.
        EXPECT_EQ(vistos, "1 60 40; 30 100; 20 60");

        for (const QString &consulta : {debitos.CadCons(), creditos.CadCons()}) {
            const auto modulo = ExigirDMNovo<TnDMClientDataSet>(consulta);
            const auto lista = CriarFrm(*modulo);
            EXPECT_TRUE(dynamic_cast<TnFrmConsulta *>(lista.get())) << "one picks a row of " << consulta.toStdString();
        }
    }
}

// Follows one debit of 100 from open to settled and back, with what is refused, what is asked and
// what is locked on the way.
TEST_F(TaxPayments, SettlementsKeepToTheOpenBalance)
{
    auto &debitos = Dever();
    TnRespostas pessoa{"Não", "Sim"};
    EXPECT_EQ(Falha([] { Pagar(0, {}); }), "O valor do crédito deve ser superior a zero.");
    // There is no debit 2, so the field itself refuses the key.
    EXPECT_THROW(Pagar(5, {}, "Federal", 2), EnField);
    auto &creditos = Pagar(60, {});
    // A payment's own old amount doesn't count against it. With 100 owed, 60 may become 70
    // unasked. If the stored 60 still counted, just 40 would be open and the change would raise a
    // question.
    Gravar(creditos, {{"VALORCREDITO", 70}});
    Gravar(creditos, {{"VALORCREDITO", 60}});
    EXPECT_TRUE(pessoa.Perguntas.isEmpty());
    // 60 and 50 make 110, and the question names the 10,00 too much. The first answer, "Não",
    // stores nothing, and the "Sim" to the same payment below settles the debit.
    EXPECT_THROW(Pagar(50, {}), EAbort);
    EXPECT_THAT(pessoa.Perguntas.value(0).toStdString(), HasSubstr("(10,00)"));
    Pagar(50, {});
    EXPECT_EQ(Situacao(), sdQuitado);
    EXPECT_THAT(Falha([] { Pagar(1, {}); }), HasSubstr("já foi quitado"));

    // Once payments hang on the debit, its amount and due date are fixed and it can't be deleted.
    // A remark may still change.
    EXPECT_THAT(Falha([&] { Gravar(debitos, {{"VALORDEBITO", 110}}); }), HasSubstr("O valor do débito não pode ser alterado"));
    EXPECT_THAT(Falha([&] { Gravar(debitos, {{"DATAVENCIMENTO", Dia("21/02/2024")}}); }), HasSubstr("A data de vencimento não pode"));
    EXPECT_THAT(Falha([&] { debitos.nClientDataSet.Delete(); }), HasSubstr("crédito(s) vinculado(s)"));
    pessoa.Fila = {"Não"};
    Gravar(debitos, {{"OBSERVDEBITO", "conferido"}});
    EXPECT_EQ(Situacao(), sdQuitado) << "the debit's window had not seen the settlements";

    // Moves the start of the period to June, past this January debit. Settled, it drops out of the
    // list. With something still open it stays, however old it is.
    const auto visiveis = [&] {
        Selecao().SetParam("DataLctoCtr_MAIORIGUAL", Dia("01/06/2024"));
        debitos.Refresh();
        return debitos.nClientDataSet.RecordCount();
    };
    EXPECT_EQ(visiveis(), 0);
    creditos.nClientDataSet.Delete();
    EXPECT_EQ(Situacao(), sdParcial);
    EXPECT_EQ(visiveis(), 1);
    creditos.nClientDataSet.Delete();
    EXPECT_EQ(Situacao(), sdAberto);
}

// Wrong values are refused outright, while unusual ones are asked about: a period or due date that
// isn't on file, or a start before the selected period. The answers are used up in order, three
// refusals and then two consents, which the count of five at the end confirms.
TEST_F(TaxPayments, ADebitIsCheckedBeforeItIsSaved)
{
    Configurar("CFGESTABCTR", "CONTABILIZA = 0");
    TnRespostas pessoa{"Não", "Não", "Não", "Sim", "Sim"};
    EXPECT_EQ(Falha([] { Dever({{"VALORDEBITO", {}}}); }), "O valor do débito deve ser maior que zero.");
    EXPECT_THAT(Falha([] { Dever({{"VARIACAOIMPOSTO", 2}}); }), HasSubstr("inválido para este tipo de débito"));
    EXPECT_THROW(Dever({{"DATAFINAL", Dia("30/01/2024")}}), EAbort);
    // The amount owed is worked out from the two others, 90 - 15 = 75, and replaces the 100 that
    // Dever had set.
    auto &debitos = Dever({{"VALORREAL", 90}, {"VALORINDEVIDO", 15}});
    EXPECT_EQ(debitos.Campo("VALORDEBITO").AsFloat(), 75);
    EXPECT_EQ(debitos.Campo("ORIGEMDADO").AsInteger(), 2);
    debitos.CriarForm();
    EXPECT_THROW(Dever({{"DATAVENCIMENTO", Dia("21/02/2024")}}), EAbort);
    EXPECT_THAT(Falha([] { Dever({{"DATALCTOCTR", Dia("01/12/2023")}}); }), HasSubstr("período inicial(01/01/2024)"));
    Dever({{"DATALCTOCTR", Dia("01/12/2023")}});
    // Saying yes moves the start of the selection back to the new debit, which otherwise wouldn't
    // be listed.
    EXPECT_EQ(Selecao().Param("DataLctoCtr_MAIORIGUAL").AsString(), "01/12/2023");
    EXPECT_EQ(pessoa.Perguntas.size(), 5);
    // The debits name a posting table, but the establishment doesn't post.
    EXPECT_EQ(Lancamentos(), "");
}

// What may change on a debit from another module depends on its origin, its month, the field, and
// whether closed periods are checked. Deleting is refused in every case, also where a change is
// allowed.
TEST_F(TaxPayments, ADebitFromAnotherModuleHardlyChanges)
{
    Configurar("CFGESTABCTR", "CONTABILIZA = 0");
    TnRespostas pessoa;
    pessoa.Fila.assign(14, "Sim"); // the tax has no due dates for these months
    const struct {
        const char *Origem, *Inicio, *Campo;
        bool Pode, Apurado = true;
    } casos[] = {{"FPA-GPS(EMP)", "01/04/2020", "DATAVENCIMENTO", true},      {"FPA-GPS(EMP)", "01/04/2020", "VALORDEBITO", false},
                 {"FPA-GPS(EMP)", "01/09/2020", "DATAVENCIMENTO", false},     {"FPA-GPS(EMP)", "01/09/2020", "OBSERVDEBITO", true},
                 {"FPA-GPS(EMP)", "01/09/2020", "VALORDEBITO", false, false}, {"FI-PIS", "01/09/2020", "VALORDEBITO", false},
                 {"FI-PIS", "01/09/2020", "VALORDEBITO", true, false}};
    for (const auto &caso : casos) {
        nDMControleUsuario_U::ControleUsuario().SetValidarPeriodoApurado(caso.Apurado);
        // Both months used have 30 days, so the start plus 29 is the last day: 01/09 gives 30/09.
        auto &debitos =
            Dever({{"CHAVEORIGEM", caso.Origem}, {"DATALCTOCTR", Dia(caso.Inicio)}, {"DATAFINAL", Dia(caso.Inicio) + 29}}, "GPSEmpresa");
        const Variant valor = debitos.Campo(caso.Campo).DataType == ftDate ? Variant(Dia("20/10/2020")) : Variant(7);
        // The difference of the two addresses is the index of the case, shown when it fails.
        EXPECT_EQ(Falha([&] { Gravar(debitos, {{caso.Campo, valor}}); }).empty(), caso.Pode) << &caso - casos;
        EXPECT_THAT(Falha([&] { debitos.nClientDataSet.Delete(); }), HasSubstr("pois possui a origem"));
    }
}

// Same tax, same period and same amount raise a question. The second debit, of 90, differs in the
// amount and passes without one, which the single question at the end proves.
TEST_F(TaxPayments, ATaxIsNotOwedTwiceUnawares)
{
    auto &debitos = Dever();
    const auto form = Mostrar<TnFrmVisual>(debitos);
    TnPessoa pessoa{"Não"};
    EXPECT_THROW(Dever(), EAbort);
    // The refused record is still being edited in the shown window and must be dropped before the
    // next one is added.
    debitos.nClientDataSet.Cancel();
    Dever({{"VALORDEBITO", 90}});
    EXPECT_EQ(PegarQtdRegistro("DEBITOFEDERAL"), 2);
    EXPECT_EQ(pessoa.Perguntas.join('|'), "Já existe um débito deste imposto e período, no mesmo valor. Confirma mais um?");
}

// Each attempt to post again fails for another reason, and the entry of 100 from the first save
// has to survive them all. Just when posting can succeed is it replaced by 80, the amount that was
// stored in the meantime.
TEST_F(TaxPayments, OldEntriesStayUntilTheNewOnesAreCertain)
{
    auto &debitos = Dever();
    TnPessoa pessoa{"Não", "Sim", "Sim", "Sim", "Sim", "Sim", "Sim"};
    // With "Não" the amount becomes 80 but the ledger keeps 100, so from here on the two differ.
    Gravar(debitos, {{"VALORDEBITO", 80}});
    // Torta has just a debit line, so 80 stands against nothing.
    EXPECT_THAT(Falha([&] { Gravar(debitos, {{"CODIGOTABCTBCTR", Torta}}); }), HasSubstr("diferem em 80,00"));
    // Puts account 30 on both sides of the Provisao table, which would make an entry from an
    // account to itself.
    Executar("update TABELACTBCTRLCTOCTB set CONTACTB = 30 where CODIGOTABCTBCTR = 1");
    AvisarTabelaGravada("TABELACTBCTRLCTOCTB");
    EXPECT_THAT(Falha([&] { Gravar(debitos, {{"CODIGOTABCTBCTR", Provisao}}); }), HasSubstr("deve ser diferente da conta de crédito"));

    // Gives the credit line its account back, so that the fiscal year is the one obstacle left.
    // From February on, the January entry lies outside it.
    Configurar("TABELACTBCTRLCTOCTB", "CONTACTB = 20 where SEQ = 2");
    Configurar("CFGEMPRESACTB", "DATAINICIALEXERC = '2024-02-01'");
    const char *fora = "Contabilização Cancelada! Data do vencimento está fora do exercício social da empresa.";
    EXPECT_THAT(Falha([&] { debitos.Contabilizar(false); }), HasSubstr(fora));
    pessoa.NaJanela = [&](TnDM &janela) {
        EXPECT_THAT(Falha([&] { dynamic_cast<TnCtrDMIntegracaoContabil &>(janela).actRefazerContabilizacao(); }),
                    HasSubstr("Os lançamentos contábeis de 31/01/2024 estão fora do exercício social da empresa, e não podem mudar."));
    };
    debitos.ExibirDMIntegracaoDoDebito("TnCtrDMDebitoFederalContabil");
    // Leaving the posting for later doesn't lift the limit of the fiscal year either.
    Configurar("CFGESTABCTR", "CONTABILIZA = 1");
    EXPECT_THAT(Falha([&] { debitos.Contabilizar(false); }), HasSubstr(fora));
    EXPECT_EQ(Lancamentos(), "30 20 100");

    Configurar("CFGESTABCTR", "CONTABILIZA = 2");
    Configurar("CFGEMPRESACTB", "DATAINICIALEXERC = '2024-01-01'");
    debitos.Contabilizar(false);
    EXPECT_EQ(Lancamentos(), "30 20 80");
    // A debit without a posting table has no entries, so taking the table away deletes the ones it
    // had.
    Gravar(debitos, {{"CODIGOTABCTBCTR", {}}});
    EXPECT_EQ(Lancamentos(), "");
    EXPECT_EQ(pessoa.Perguntas.back(), "Contabilização excluída.");
}

// Deleting a record with entries has three answers: "Cancelar" keeps everything, "Sim" deletes the
// entries too, and "Não" deletes the record and leaves its entries in the ledger without a link.
TEST_F(TaxPayments, EntriesGoWithTheirRecordOrLoseTheirLink)
{
    auto &debitos = Dever();
    auto &creditos = Pagar(60);
    TnPessoa pessoa{"Cancelar", "Sim", "Não", "Não", "Sim"};
    EXPECT_THROW(creditos.nClientDataSet.Delete(), EAbort);
    EXPECT_EQ(Lancamentos(), "30 20 100, 20 10 60");
    creditos.nClientDataSet.Delete();
    debitos.nClientDataSet.Delete();
    // The empty pattern finds just unlinked entries. The payment's are gone and the debit's stayed
    // behind.
    EXPECT_EQ(Lancamentos(""), "30 20 100");

    Dever({{"VALORDEBITO", 7}});
    pessoa.NaJanela = [&](TnDM &janela) {
        TnClientDataSet &lista = dynamic_cast<TnCtrDMIntegracaoContabil &>(janela).nClientDataSetLcto;
        // EAbort comes after both answers, since the list doesn't delete the row by itself.
        // Whether the entries went is told by the list: still there after "Não", empty after
        // "Sim".
        EXPECT_THROW(lista.Delete(), EAbort);
        EXPECT_EQ(Texto(lista, {"Historico", "Usuario"}), "Tributo IRRF 01/2024 Administrador");
        EXPECT_THROW(lista.Delete(), EAbort);
        EXPECT_TRUE(lista.IsEmpty());
    };
    debitos.ExibirDMIntegracaoDoDebito("TnCtrDMDebitoFederalContabil");
    // The entry of the first debit is no longer linked to a record, so deleting those of the
    // second leaves it alone.
    EXPECT_EQ(Lancamentos(), "30 20 100");
}

// Posting, deleting, the window of entries and taking the posting table away all touch the ledger,
// so each is refused to this user, and the entry of 100 must still be there at the end.
TEST_F(TaxPayments, AUserWhoIsKeptFromAccountingLeavesItAsItIs)
{
    auto &debitos = Dever();
    LimitarContabilidade();
    TnPessoa pessoa{"Sim"};
    pessoa.NaJanela = [](TnDM &janela) { dynamic_cast<TnCtrDMIntegracaoContabil &>(janela).actExcluirLctoCtb(); };
    const char *limitado = "este usuário é limitado";
    EXPECT_THAT(Falha([&] { debitos.Contabilizar(false); }), HasSubstr(limitado));
    EXPECT_THAT(Falha([&] { debitos.nClientDataSet.Delete(); }), HasSubstr(limitado));
    EXPECT_THAT(Falha([&] { debitos.ExibirDMIntegracaoDoDebito("TnCtrDMDebitoFederalContabil"); }), HasSubstr(limitado));
    EXPECT_THAT(Falha([&] { Gravar(debitos, {{"CODIGOTABCTBCTR", {}}}); }), HasSubstr(limitado));
    EXPECT_THAT(Falha([] { Pagar(60); }), HasSubstr("Data do lançamento está fora do período válido"));
    EXPECT_THAT(Falha([&] { debitos.ExibirDMIntegracao("TnCtrDMDebitoFederalCredito"); }), HasSubstr("permissão de acesso"));
    EXPECT_EQ(Lancamentos(), "30 20 100");
    // The connection is shared with the tests that follow, which expect to run without this
    // limited user.
    nDMConexao.CodigoUsuario = 0;
}

// The date of the entries decides whether a limited user may touch them, not the due date or the
// payment date. The test tries both ways: first the records' dates are inside the user's period
// and the entries' outside, then the reverse.
TEST_F(TaxPayments, AClosedMonthKeepsItsEntriesWhateverTheDueDate)
{
    auto &debitos = Dever(); // posted on 31/01, due on 20/02
    auto &creditos = Pagar(60);
    // Moves the payment's entry into January while the payment itself stays on 20/02, so the two
    // dates fall in different months.
    Executar("update LCTOCTB set DATALCTOCTB = '2024-01-31' where CHAVEORIGEM like 'CF%'");
    LimitarContabilidade();
    TnPessoa pessoa{"Sim", "Sim", "Sim"};
    pessoa.NaJanela = [](TnDM &janela) { dynamic_cast<TnCtrDMIntegracaoContabil &>(janela).actExcluirLctoCtb(); };
    const char *limitado = "este usuário é limitado";
    // From February on, the due date and both payment dates are open, but the entries of 31/01 are
    // not.
    Configurar("CFGEMPRESACTB", "DATAINICIALLCTOUSU = '2024-02-01', DATAFINALLCTOUSU = '2024-12-31'");
    EXPECT_THAT(Falha([&] { debitos.ExibirDMIntegracaoDoDebito("TnCtrDMDebitoFederalContabil"); }), HasSubstr(limitado));
    EXPECT_THAT(Falha([&] { Gravar(creditos, {{"DATAPAGAMENTO", Dia("05/02/2024")}}); }), HasSubstr(limitado));
    EXPECT_THAT(Falha([&] { creditos.nClientDataSet.Delete(); }), HasSubstr(limitado));
    EXPECT_EQ(Lancamentos(), "30 20 100, 20 10 60");

    // Now January is open, and both records go with their entries although the payment is dated in
    // February.
    Configurar("CFGEMPRESACTB", "DATAINICIALLCTOUSU = '2024-01-01', DATAFINALLCTOUSU = '2024-01-31'");
    creditos.nClientDataSet.Delete();
    debitos.nClientDataSet.Delete();
    EXPECT_EQ(Lancamentos(""), "");
    nDMConexao.CodigoUsuario = 0;
}

// Entries are looked for by their link to the record. They are found although the establishment
// has stopped posting and they now belong to establishment 2.
TEST_F(TaxPayments, EntriesAreAskedForAlsoWhereTheEstablishmentPostsNoMore)
{
    auto &debitos = Dever();
    Configurar("CFGESTABCTR", "CONTABILIZA = 0");
    CriarEstabelecimento(1, 2);
    Executar("update LCTOCTB set CODIGOESTAB = 2, CODIGOESTABORI = 1");
    TnRespostas pessoa;
    // The change is stored and the entries stay at 100, so the person is told. Deleting the debit
    // does ask about them, which makes the two messages counted at the end.
    Gravar(debitos, {{"VALORDEBITO", 120}});
    EXPECT_TRUE(pessoa.Perguntas.join('|').startsWith("Os lançamentos contábeis ficaram como estavam"));
    pessoa.Fila = {"Sim"};
    debitos.nClientDataSet.Delete();
    EXPECT_EQ(Lancamentos(""), "");
    EXPECT_EQ(pessoa.Perguntas.size(), 2);
}

// A forecast fine belongs to the amount it was made for, and a payment bears it in proportion.
TEST_F(TaxPayments, EachLatePaymentBearsItsShareOfTheForecast)
{
    Configurar("CFGESTABCTR", "CONTABILIZA = 0");
    auto &debitos = Dever({{"VALORDEBITO", 1000}});
    // Writes the fine and the open amount it was worked out on straight into the table, as a
    // forecast would leave them.
    const auto prever = [](double multa, double aberto) {
        Configurar("DEBITOFEDERAL", QString("PREVVALORMULTA = %1, PREVVALORDEBITO = %2").arg(multa).arg(aberto));
    };
    auto &creditos = Creditos();
    const auto pagar = [&](const char *data, double valor) {
        // Date and amount come before the fine, whose suggestion is worked out from both, as when
        // the person walks into that field.
        TnEdicao edicao(creditos.nClientDataSet, TnEdicao::Nova);
        creditos.Campo("CHAVEDEBITOFED") = 1;
        creditos.Campo("DATAPAGAMENTO") = Dia(data);
        creditos.Campo("VALORCREDITO") = valor;
        creditos.DoValorMultaEnter(creditos.Campo("VALORMULTA"));
        edicao.Post();
        return creditos.Campo("VALORMULTA").AsFloat();
    };
    // It is that of a debit as it was.
    TnRespostas pessoa{"Sim", "Sim", "Sim"};
    for (const char *vencimento : {"19/02/2024", "20/02/2024"}) {
        prever(30, 1000);
        // The forecast was written behind the module's back, so it is read again before the debit
        // is edited.
        debitos.Refresh();
        Gravar(debitos, {{"OBSERVDEBITO", "conferido"}});
        EXPECT_EQ(Valor("select PREVVALORMULTA from DEBITOFEDERAL"), 30);
        // Another due date makes the forecast void, while a remark leaves it. The second round
        // changes the date back to the one on file, and that clears it too.
        Gravar(debitos, {{"DATAVENCIMENTO", Dia(vencimento)}});
        EXPECT_TRUE(Valor("select PREVVALORMULTA from DEBITOFEDERAL").IsNull());
    }
    prever(26.4, 1000);
    EXPECT_EQ(pagar("10/02/2024", 300), 0) << "in time";
    // Frees the 300 again, so that the late payments below start from the full 1000.
    creditos.nClientDataSet.Delete();
    // 26.40 x 300 / 1000 = 7.92. The second payment gets the same share, because the divisor is
    // the 1000 of the forecast and not the 700 still open, which would give 11.31.
    EXPECT_EQ(pagar("04/03/2024", 300), 7.92);
    EXPECT_EQ(pagar("04/03/2024", 300), 7.92);
    // After 600 are paid, a new forecast covers the 400 left, and a payment of 400 bears all of
    // it.
    prever(9, 400);
    EXPECT_EQ(pagar("10/04/2024", 400), 9) << "it was made anew for the rest";
}

// Saves right after debit and date, before amount, fine and interest were entered. The stored
// record must hold the suggestions all the same: the open 1000 and the whole forecast.
TEST_F(TaxPayments, ALatePaymentBearsItsFineThoughItIsSavedBeforeThatField)
{
    Configurar("CFGESTABCTR", "CONTABILIZA = 0");
    Dever({{"VALORDEBITO", 1000}});
    Configurar("DEBITOFEDERAL", "PREVVALORMULTA = 26.4, PREVVALORJUROS = 10, PREVVALORDEBITO = 1000, DATAPREV = '2024-03-04'");
    const auto form = Mostrar<TnFrmVisual>(ExigirDM("TnCtrDMCreditoFederal"));
    Digitar("1");
    Digitar("04032024");
    Tecla(Qt::Key_S, Qt::ControlModifier);
    const Variant gravado = Valor("select VALORCREDITO || ' ' || VALORMULTA || ' ' || VALORJUROS from CREDITOFEDERAL");
    EXPECT_EQ(gravado, Variant("1000.00 26.40 10.00")) << Aviso(*form).toStdString();
}

// Without a forecast the fine is worked out from the debit itself, for the open amount and the day
// of payment. A typed or a stored fine isn't overwritten.
TEST_F(TaxPayments, ALatePaymentBearsItsFineAlsoWithoutAForecast)
{
    Configurar("CFGESTABCTR", "CONTABILIZA = 0");
    Dever({{"VALORDEBITO", 1000}});
    Pagar(400);
    auto &creditos = Creditos();
    const auto form = Mostrar<TnFrmVisual>(creditos);
    Tecla(Qt::Key_N, Qt::ControlModifier);
    for (const char *texto : {"1", "04032024", "", "", ""})
        Digitar(texto);
    const auto multa = [&] { return creditos.Campo("VALORMULTA").AsFloat(); };
    // 0.33% a day from 21/02 to 04/03 is 13 days, or 4.29%, and on 600 that makes 25.74. One day
    // later it is 4.62%, or 27.72, and on the due date nothing.
    EXPECT_EQ(multa(), 25.74) << "13 days on the 600 that are open";
    EXPECT_EQ(creditos.Form()->Nota("VALORJUROS").Texto, "Não calculado") << "the tax has no index";
    for (const auto &[dia, devida] : {std::pair("20/02/2024", 0.), {"05/03/2024", 27.72}}) {
        creditos.Campo("DATAPAGAMENTO") = Dia(dia);
        EXPECT_EQ(multa(), devida) << dia;
    }
    // A fine that the person typed stays when the date changes. A suggested one follows the date.
    creditos.Campo("VALORMULTA") = 30;
    creditos.Campo("DATAPAGAMENTO") = Dia("04/03/2024");
    EXPECT_EQ(multa(), 30) << "typed";

    creditos.nClientDataSet.Cancel();
    Tecla(Qt::Key_N, Qt::ControlModifier);
    Digitar("1");
    Digitar("04032024");
    TnRespostas respostas;
    Tecla(Qt::Key_S, Qt::ControlModifier);
    // Here too the record is saved before the fine was entered. The interest can't be worked out
    // without an index, so the payment is stored without it and the person is told.
    EXPECT_EQ(Valor("select VALORMULTA from CREDITOFEDERAL where VALORCREDITO = 600"), Variant(25.74)) << Aviso(*form).toStdString();
    EXPECT_THAT(respostas.Perguntas.join('|').toStdString(), HasSubstr("está em atraso e ficou sem juros. Imposto 1708/1"));

    creditos.nClientDataSet.Locate("VALORCREDITO", 600);
    creditos.nClientDataSet.Edit();
    creditos.Campo("DATAPAGAMENTO") = Dia("05/03/2024");
    // On a stored payment the new fine is just shown beside the field, and the field keeps its
    // amount.
    EXPECT_EQ(creditos.Form()->Nota("VALORMULTA").Texto, "Neste dia: 27,72");
    EXPECT_EQ(multa(), 25.74) << "what is stored isn't changed unasked";
}

// Suggested values follow the choice they came from, in the debit and in the payment, while a
// typed one stays.
TEST_F(TaxPayments, WhoChoosesAnotherDebitOrMonthGetsItsDates)
{
    Configurar("CFGESTABCTR", "CONTABILIZA = 0");
    Configurar("IMPOSTO", "PERIODOAPURACAO = 5");
    Incluir("IMPOSTOVENCIMENTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAOINICIAL, PERIODOAPURACAOFINAL, VENCIMENTOQUOTA1",
            {{1708, 1, Dia("01/02/2024"), Dia("29/02/2024"), Dia("20/03/2024")}});
    TnRespostas respostas;
    auto &debitos = *CriarDM<TnCtrDMDebitoBase>("TnCtrDMDebitoFederal");
    const auto form = Mostrar<TnFrmVisual>(debitos);
    const auto datas = [&] {
        return (debitos.Campo("DATAFINAL").AsString() + ' ' + debitos.Campo("DATAVENCIMENTO").AsString()).toStdString();
    };
    debitos.nClientDataSet.Append();
    for (const auto &[campo, valor] : {std::pair<const char *, Variant>{"CODIGOIMPOSTO", 1708}, {"VARIACAOIMPOSTO", 1}})
        debitos.Campo(campo) = valor;
    // The second round changes the start within the same new record. End and due date must move on
    // to February, although they were already filled.
    for (const auto &[inicio, esperadas] : {std::pair{"01/01/2024", "31/01/2024 20/02/2024"}, {"01/02/2024", "29/02/2024 20/03/2024"}}) {
        debitos.Campo("DATALCTOCTR") = Dia(inicio);
        EXPECT_EQ(datas(), esperadas);
    }
    // The due date is now the person's own, so going back to January brings back the end of that
    // month but not 20/02.
    debitos.Campo("DATAVENCIMENTO") = Dia("21/03/2024");
    debitos.Campo("DATALCTOCTR") = Dia("01/01/2024");
    EXPECT_EQ(datas(), "31/01/2024 21/03/2024") << "typed";
    debitos.nClientDataSet.Cancel();

    // This debit of February gets key 1 and the one of January key 2, which the loop below uses to
    // choose them.
    Dever({{"DATALCTOCTR", Dia("01/02/2024")},
           {"DATAFINAL", Dia("29/02/2024")},
           {"DATAVENCIMENTO", Dia("20/03/2024")},
           {"VALORDEBITO", 145}});
    Dever();
    auto &creditos = Creditos();
    const auto outro = Mostrar<TnFrmVisual>(creditos);
    creditos.nClientDataSet.Append();
    for (const auto &[debito, esperado] : {std::pair{1, "20/03/2024 145 0"}, {2, "20/02/2024 100 0"}}) {
        creditos.Campo("CHAVEDEBITOFED") = debito;
        // Stands for walking through the fields in order. The fine comes last, since it depends on
        // the date and the amount.
        for (const char *nome : {"DATAPAGAMENTO", "VALORCREDITO", "VALORJUROS", "VALORMULTA"})
            creditos.PegarDefinicao(nome).OnEnter(creditos.Campo(nome));
        EXPECT_EQ(QString("%1 %2 %3")
                      .arg(creditos.Campo("DATAPAGAMENTO").AsString())
                      .arg(creditos.Campo("VALORCREDITO").AsFloat())
                      .arg(creditos.Campo("VALORMULTA").AsFloat())
                      .toStdString(),
                  esperado);
    }
}

// Worked amounts for late payments of one debit, then for the quotas of a tax that may be paid in
// parts.
TEST_F(TaxPayments, FineAndInterestGoByTheAmountAndTheDayOfEachPayment)
{
    Configurar("CFGESTABCTR", "CONTABILIZA = 0");
    Configurar("IMPOSTO", "CODIGOMOEDA = 90");
    // An index of 1 for March, April and May, so that each full month in between adds 1% of
    // interest.
    for (const char *mes : {"01/03/2024", "01/04/2024", "01/05/2024"})
        Incluir("COTACAO", "CODIGOMOEDA, DATACOTACAO, VALORCOTACAO", {{90, Dia(mes), 1}});
    TnRespostas respostas;
    respostas.Fila.assign(6, "Sim"); // the calendar doesn't have these days
    const auto form = Mostrar<TnFrmVisual>(Creditos());
    TnCtrDMCreditoBase &creditos = Creditos();
    // Counts along with the keys that the database gives, so debits may be added just through the
    // function below, or the payments would go to another debit.
    int debito = 0;
    const auto dever = [&](const char *vencimento, int periodo) {
        Configurar("IMPOSTO", QString("PERIODOAPURACAO = %1").arg(periodo));
        Dever({{"VALORDEBITO", 1000}, {"DATAVENCIMENTO", Dia(vencimento)}});
        ++debito;
    };
    const auto pagar = [&](const char *data, double valor) {
        creditos.nClientDataSet.Append();
        creditos.Campo("CHAVEDEBITOFED") = debito;
        creditos.Campo("DATAPAGAMENTO") = Dia(data);
        for (const char *nome : {"VALORCREDITO", "VALORJUROS", "VALORMULTA"})
            creditos.PegarDefinicao(nome).OnEnter(creditos.Campo(nome));
        // The fields were entered with the whole open amount suggested. Fine and interest must
        // then shrink with the corrected amount and not keep what they were for the rest.
        creditos.Campo("VALORCREDITO") = valor; // corrected last
        creditos.nClientDataSet.Post();
        return QString("%1 %2").arg(creditos.Campo("VALORMULTA").AsFloat()).arg(creditos.Campo("VALORJUROS").AsFloat()).toStdString();
    };
    dever("20/02/2024", 5);
    // The fine is 13 days x 0.33% of 500, or 21.45. The interest is 1% for the month of payment,
    // or 5.
    EXPECT_EQ(pagar("04/03/2024", 500), "21.45 5");
    // The fine stops at 20%, which is 100, although the days alone would give over 40%. The
    // interest is 1% each for March, April and May and 1% for June, so 4% of 500, or 20.
    EXPECT_EQ(pagar("28/06/2024", 500), "100 20");
    dever("20/02/2024", 5);
    EXPECT_EQ(pagar("20/02/2024", 1000), "0 0");
    // January's third quota, when the first was due in February.
    dever("30/04/2024", 6);
    EXPECT_EQ(pagar("28/02/2024", 200), "0 0");
    // Within the due date of this quota there is no fine, but interest has run since February: 1%
    // of 200 in March. In April it is the index of March plus 1%, so 2% of 600, or 12.
    EXPECT_EQ(pagar("10/03/2024", 200), "0 2");
    EXPECT_EQ(pagar("30/04/2024", 600), "0 12");
    EXPECT_FALSE(respostas.Perguntas.join('|').contains("ficou sem")) << respostas.Perguntas.join('|').toStdString();

    // The first quota bears none on its day, whether or not the tax has an index.
    Configurar("IMPOSTO", "CODIGOMOEDA = null");
    for (const char *vencimento : {"28/02/2024", "28/03/2024"}) {
        respostas.Perguntas.clear();
        dever(vencimento, 6);
        EXPECT_EQ(pagar(vencimento, 200), "0 0");
        // Tells the two rounds apart by the digit of the month. Due in February it is the first
        // quota and owes nothing. Due in March it would bear interest, but the index is missing,
        // so the person is told.
        EXPECT_EQ(respostas.Perguntas.join('|').contains("ficou sem juros"), vencimento[4] == '3');
    }
}

// A changed payment takes its entries along. Where they can't follow, either the change is refused
// or the old entries stay until posting works.
TEST_F(TaxPayments, ACorrectedPaymentIsPostedAgainThoughItsWindowWasClosed)
{
    Dever();
    auto &creditos = Pagar(60);
    TnPessoa pessoa{"Sim"};
    Gravar(creditos, {{"DATAPAGAMENTO", Dia("21/02/2024")}});
    EXPECT_EQ(Lancamentos("CF%"), "20 10 60");
    // The new date would lie after the end of the fiscal year. The stored date is still the old
    // one, so the check comes before the record is saved.
    Configurar("CFGEMPRESACTB", "DATAFINALEXERC = '2024-02-29'");
    EXPECT_THAT(Falha([&] { Gravar(creditos, {{"DATAPAGAMENTO", Dia("01/03/2024")}}); }), HasSubstr("exercício social"));
    EXPECT_EQ(Valor("select DATAPAGAMENTO from CREDITOFEDERAL"), Variant(Dia("21/02/2024"))) << "its entries can't follow it";
    creditos.nClientDataSet.Cancel();

    pessoa.Fila = {"Sim"};
    // Without the bank account, posting has to ask for it, and no window is worked here, so it is
    // given up. The payment is stored with 70 while the ledger keeps 60.
    Executar("update TABELACTBCTRLCTOCTB set CONTACTB = null where CODIGOTABCTBCTR = 2 and CONTACTB = 10");
    AvisarTabelaGravada("TABELACTBCTRLCTOCTB");
    EXPECT_THROW(Gravar(creditos, {{"VALORCREDITO", 70}}), EAbort);
    EXPECT_EQ(Lancamentos("CF%"), "20 10 60");
    Executar("update TABELACTBCTRLCTOCTB set CONTACTB = 10 where CODIGOTABCTBCTR = 2 and CONTACTB is null");
    AvisarTabelaGravada("TABELACTBCTRLCTOCTB");
    // The process finds the payment whose entries no longer match it and replaces them.
    ContabilizarPeriodo();
    EXPECT_EQ(Lancamentos("CF%"), "20 10 70");

    // What was posted before the start wouldn't be posted again.
    Configurar("CFGESTABCTR", "DATAINICIALCONTABILIZA = '2024-03-01'");
    pessoa.Perguntas.clear();
    Gravar(creditos, {{"VALORCREDITO", 80}});
    EXPECT_EQ(Lancamentos("CF%"), "20 10 70");
    EXPECT_THAT(pessoa.Perguntas.join('|').toStdString(), HasSubstr("anteriores a \"Contabiliza desde\""));
}

// The remark is part of the text of an entry. Changing it rewrites that text alone, without a
// question and without posting anew.
TEST_F(TaxPayments, ACorrectedRemarkReachesTheTextOfOpenEntries)
{
    auto &debitos = Dever({{"OBSERVDEBITO", "Guia 1"}});
    auto &creditos = Pagar(60);
    TnPessoa pessoa;
    const auto textos = [] { return Texto(*ExecutarSQL("select COMPLHIST from LCTOCTB order by CHAVELCTOCTB"), {"COMPLHIST"}); };
    EXPECT_EQ(textos(), "IRRF 01/2024 Guia 1, IRRF 01/2024");
    Gravar(debitos, {{"OBSERVDEBITO", "Guia 2"}});
    Gravar(creditos, {{"OBSERVCREDITO", "no caixa"}});
    EXPECT_EQ(textos(), "IRRF 01/2024 Guia 2, IRRF 01/2024 no caixa");
    Executar("update LCTOCTB set COMPLHIST = 'Pago' where CONTACTBDEB = 20"); // by hand
    // The text was changed by hand and no longer matches what the old remark gave, so it is left
    // as it is.
    Gravar(creditos, {{"OBSERVCREDITO", "no banco"}});
    // Puts the January entry outside the fiscal year. The remark is still stored, and just the
    // text of the entry stays at "Guia 2".
    Configurar("CFGEMPRESACTB", "DATAINICIALEXERC = '2024-02-01'");
    Gravar(debitos, {{"OBSERVDEBITO", "Guia 3"}});
    EXPECT_EQ(textos(), "IRRF 01/2024 Guia 2, Pago");
    EXPECT_EQ(Valor("select OBSERVDEBITO from DEBITOFEDERAL"), Variant("Guia 3"));
    EXPECT_EQ(pessoa.Perguntas.join('|'), "");
}

// A change that would leave the entries wrong is refused before anything is stored. A new payment
// has no entries yet to disagree with, so it is stored and left unposted.
TEST_F(TaxPayments, WhatThePostingCantFollowIsRefusedBeforeItIsStored)
{
    auto &debitos = Dever();
    auto &creditos = Pagar(60);
    TnPessoa pessoa;
    const auto gravado = [] {
        return Texto(*ExecutarSQL("select VALORDEBITO, VALORCREDITO from DEBITOFEDERAL, CREDITOFEDERAL where SEQ = 1"),
                     {"VALORDEBITO", "VALORCREDITO"});
    };
    const auto recusa = [&] {
        std::string recusas;
        // Tries one change on the debit and one on the payment, both of which need new entries,
        // and joins the two messages with a bar. The refused edit is cancelled each time, so that
        // the next attempt starts from the stored values.
        for (auto &[modulo, campo] :
             {std::pair<TnDMClientDataSet *, const char *>{&debitos, "CODIGOTABCTBCTR"}, {&creditos, "VALORCREDITO"}}) {
            recusas += Falha([&] { Gravar(*modulo, {{campo, 3}}); }) + '|';
            modulo->nClientDataSet.Cancel();
        }
        return recusas;
    };
    Configurar("CFGEMPRESACTB", "DATAINICIALEXERC = '2024-03-01'");
    EXPECT_EQ(recusa(),
              QString("Os lançamentos contábeis de 31/01/2024 estão fora do exercício social da empresa, e não podem mudar.%1|"
                      "Os lançamentos contábeis de 20/02/2024 estão fora do exercício social da empresa, e não podem mudar.%1|")
                  .arg(nCtbSConsts::nCtbSAbrirExercicio)
                  .toStdString());
    EXPECT_EQ(gravado(), "100 60");
    // A remark needs no other amounts or accounts, so it passes even with the year closed.
    Gravar(creditos, {{"OBSERVCREDITO", "conferido"}});
    EXPECT_EQ(pessoa.Perguntas.join('|'), "") << "its entries stay as they are";
    EXPECT_THAT(Falha([] { Pagar(10); }), testing::StartsWith("O registro foi gravado, mas ainda não contabilizado."));
    EXPECT_EQ(PegarQtdRegistro("CREDITOFEDERAL"), 2);

    Configurar("CFGEMPRESACTB", "DATAINICIALEXERC = '2024-01-01'");
    LimitarContabilidade();
    // The module stands on the new payment, which has no entries to protect. The check needs the
    // first one, which does.
    creditos.nClientDataSet.First();
    EXPECT_THAT(recusa(), testing::ContainsRegex("este usuário é limitado.*\\|.*este usuário é limitado"));
    EXPECT_EQ(gravado(), "100 60");
    EXPECT_EQ(Lancamentos(), "30 20 100, 20 10 60");
    nDMConexao.CodigoUsuario = 0;
}

// When nothing is left to post, the old entries must go and not stay for want of new ones.
TEST_F(TaxPayments, AFineThatIsTakenBackLeavesTheLedgerToo)
{
    for (const char *regra : {"SEQ in (4, 6)", "SEQ = 5"})
        Configurar("TABELACTBCTRLCTOCTB", QString("REGRAVALORLCTOCTB = 'vlrMulta' where ") + regra);
    Executar("delete from TABELACTBCTRLCTOCTB where SEQ = 4");
    AvisarTabelaGravada("TABELACTBCTRLCTOCTB");
    // Without a posting table the debit has no entries, so the ledger shows the payment's alone.
    Dever({{"CODIGOTABCTBCTR", {}}});
    auto &creditos = Creditos();
    for (const bool peloProcesso : {false, true}) {
        TnPessoa pessoa{"Sim"};
        Gravar(creditos,
               {{"CHAVEDEBITOFED", 1},
                {"DATAPAGAMENTO", Dia("20/02/2024")},
                {"VALORCREDITO", 10},
                {"VALORMULTA", 5},
                {"CODIGOTABCTBCTR", Pagamento}},
               TnEdicao::Nova);
        EXPECT_EQ(Lancamentos(), "31 10 5");
        // In the second round posting is left for later at the moment the fine is removed, and the
        // entries must go all the same.
        Configurar("CFGESTABCTR", QString("CONTABILIZA = %1").arg(peloProcesso ? int(mcDepois) : int(mcAoGravar)));
        Gravar(creditos, {{"VALORMULTA", 0}});
        EXPECT_EQ(Lancamentos(), "");
        // Back to posting on save, since the next round needs its payment posted at once.
        Configurar("CFGESTABCTR", QString("CONTABILIZA = %1").arg(int(mcAoGravar)));
    }
}

// Collects records that weren't posted when saved, each for another reason, and then runs the
// process twice, first with the starting date and then without.
TEST_F(TaxPayments, ThePostingProcessTakesWhatWasLeftForLater)
{
    Configurar("CFGESTABCTR", "DATAINICIALCONTABILIZA = '2024-02-01'");
    TnPessoa pessoa;
    Dever();
    EXPECT_EQ(Lancamentos(), "") << "before the establishment began to post";
    Configurar("CFGESTABCTR", "CONTABILIZA = 1");
    // Supplies the bank account that the SemBanco table lacks. It is used up by the payment of 60,
    // so the one of 10 has to ask, and nobody answers.
    Creditos().ProcessarValorAdicional("CONTACTBCRED", Banco);
    Pagar(60, SemBanco);
    EXPECT_THROW(Pagar(10, SemBanco), EAbort) << "the account served once, and now the person gives up";
    Dever({{"CODIGOTABCTBCTR", Torta}});
    EXPECT_EQ(Lancamentos(), "");

    // The payment of 10 was stored although its posting was given up, so the process reports it as
    // payment 2. The debits of January come before the starting date and aren't posted yet.
    EXPECT_THAT(ContabilizarPeriodo().toStdString(), HasSubstr("Débito Federal 1, crédito 2: ficou sem lançamentos."));
    EXPECT_EQ(Lancamentos(), "20 10 60");
    Configurar("CFGESTABCTR", "DATAINICIALCONTABILIZA = null");
    // With the starting date gone, debit 1 is posted. Debit 2 can't balance and is reported,
    // without stopping the other.
    EXPECT_THAT(ContabilizarPeriodo().toStdString(), HasSubstr("Débito Federal 2: Contabilização Cancelada!"));
    EXPECT_EQ(Lancamentos(), "20 10 60, 30 20 100");
    // The entries under preparation are cleared away, also after a posting that failed.
    EXPECT_EQ(PegarQtdRegistro("LCTOTMPCTB"), 0);
}

// An account that is shared out over cost centres shows a line for each centre under its entry,
// with no account on the other side. Here centre 5 takes 100% of account 30, so its line repeats
// the 100.
TEST_F(TaxPayments, CostCentresFollowTheirEntry)
{
    Configurar("CFGEMPRESACTB", "UTILCENTROCUSTO = '1', INICIOUTILCENTROCUSTO = '2024-01-01'");
    Configurar("CFGESTABCTR", "CONTABILIZAGER = '1'");
    Incluir("CENTROCUSTO", "CODIGOEMPRESA, CODIGOCENTROCUSTO, CLASSIFCENTROCUSTO, TIPOCENTROCUSTO, DESCRCENTROCUSTO",
            {{1, 5, "1", 2, "Loja"}});
    Executar("insert into PLESPECCENCUS values (1, 30)");
    Executar("insert into RATCENTROCUSTO values (1, 30, 5, 100)");
    TnPessoa pessoa;
    std::string linhas;
    pessoa.NaJanela = [&](TnDM &janela) {
        linhas = Texto(dynamic_cast<TnCtrDMIntegracaoContabil &>(janela).nClientDataSetLcto,
                       {"ContaCtbDeb", "ContaCtbCred", "Historico", "ValorLctoCtb"});
    };
    Dever().ExibirDMIntegracaoDoDebito("TnCtrDMDebitoFederalContabil");
    EXPECT_EQ(linhas, "30 20 Tributo IRRF 01/2024 100, 30  Centro Custo: 5 - Loja 100");
}

// The whole path from the keyboard: a tax with its due date, a debit, a forecast, a late payment,
// and the windows of entries and payments.
TEST_F(TaxPayments, APersonRegistersATaxOwesItPaysLateAndSeesTheEntries)
{
    TnPessoa pessoa;
    const auto digitar = [](std::initializer_list<const char *> textos) {
        for (const char *texto : textos)
            Digitar(texto);
    };
    {
        const auto form = Mostrar<TnFrmVisual>(ExigirDM("TnZovDMImposto"));
        Tecla(Qt::Key_N, Qt::ControlModifier);
        digitar({"8109", "2", "PIS", "1.01", "M", "90", ""});
        digitar({"01012024", "31012024", "23022024"});
        Tecla(Qt::Key_S, Qt::ControlModifier);
    }
    ASSERT_EQ(PegarQtdRegistro("IMPOSTOVENCIMENTO", "CODIGOIMPOSTO = 8109"), 1);

    auto debitos = Mostrar<TnFrmVisual>(ExigirDM("TnCtrDMDebitoFederal"));
    // An empty text leaves the field as suggested, and "prov" finds the posting table by its
    // description.
    digitar({"8109", "2", "01012024", "", "", "1000", "", "", "prov", ""});
    ASSERT_EQ(Lancamentos(), "30 20 1000") << Aviso(*debitos).toStdString() << pessoa.Perguntas.join('|').toStdString();
    const auto naJanela = [&](const std::function<void()> &acao) {
        // The action is copied, because the function passed in is gone by the time a window opens.
        // It is started by a timer, since the next line doesn't return until the window closes and
        // the keys must arrive in between.
        pessoa.NaJanela = [acao](TnDM &janela) {
            QTimer::singleShot(100, acao);
            MostrarModal(janela);
        };
    };
    naJanela([&] { Digitar("01032024", Qt::Key_F9); });
    Tecla(Qt::Key_M, Qt::ControlModifier);
    // Due on Friday 23/02, the debit is fined from Monday 26/02. To 01/03 that is 5 days x 0.33%
    // of 1000, or 16.50, and the interest is 1%, or 10.
    EXPECT_EQ(pessoa.Perguntas, QStringList{"Multa de 16,50 e juros de 10,00."});

    // Paid three days later, it bears what is due on that day.
    const auto creditos = Mostrar<TnFrmVisual>(ExigirDM("TnCtrDMCreditoFederal"));
    digitar({"1", "04032024", "5"});
    Tecla(Qt::Key_Backtab);
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    digitar({"", "", "", "paga"});
    Digitar("");
    // On 04/03 it is 8 days, so 26.40 of fine and 10 of interest make 36.4. One credit faces two
    // debits, so each line has an account on one side: 1000 + 36.4 = 1036.4.
    EXPECT_EQ(Lancamentos("CF%"), "20  1000, 31  36.4,  10 1036.4") << Aviso(*creditos).toStdString();
    EXPECT_EQ(CriarDM<TnDMClientDataSet>("TnCtrDMDebitoFederal")->Campo("SITUACAODEBITO").AsInteger(), sdQuitado);

    pessoa.Fila = {"Sim"};
    naJanela([&] {
        Tecla(Qt::Key_Delete, Qt::ControlModifier);
        Tecla(Qt::Key_R, Qt::ControlModifier);
        Tecla(Qt::Key_Escape);
    });
    Tecla(Qt::Key_9, Qt::ControlModifier | Qt::ShiftModifier);
    // The debit took key 1 and the payment 2 to 4. A lowest key of 5 shows that the three were
    // deleted and made again.
    EXPECT_EQ(Valor("select min(CHAVELCTOCTB) from LCTOCTB where CHAVEORIGEM like 'CF%'"), Variant(5));

    // Not a balance that could come out here, so the 0 at the end proves that the window was
    // opened and read.
    double saldo = -1;
    // The shortcut goes to the active window, and the payment's window was shown last.
    debitos->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(debitos.get()));
    naJanela([&] {
        saldo = CriarDM<nCtrDMDebitoCredito_U::TnCtrDMDebitoCredito>("TnCtrDMDebitoFederalCredito")->cdsTotal["Saldo"].AsFloat();
        Tecla(Qt::Key_Escape);
    });
    Tecla(Qt::Key_8, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(saldo, 0);
}

// A rule may use just the amounts that exist where it is applied. vlrISS is fine for fiscal
// entries but unknown to a tax payment, and vlrMulta the other way round. A misspelled name and an
// unfinished formula are refused too, when the line is saved and not when something is posted.
TEST_F(TaxPayments, ARuleThatNobodyCouldComputeIsRefusedWhileItIsWritten)
{
    Incluir("TABELACTBFIS", "CODIGOEMPRESA, CODIGOTABCTBFIS, DESCRTABCTBFIS", {{1, 1, "Serviços"}});
    struct {
        const char *linhas, *tabela, *boa, *outra;
    } casos[] = {{"TnCtrDMTabelaCtbCtrLctoCtb", "CODIGOTABCTBCTR", "vlrMulta + vlrJuros", "vlrISS"},
                 {"TnFisDMTabelaCtbFisLctoCtb", "CODIGOTABCTBFIS", "vlrContabil - vlrISS", "vlrMulta"}};
    for (const auto &caso : casos) {
        auto &linhas = *PrepararDM<TnDMClientDataSet>(caso.linhas);
        const auto gravar = [&](const QString &regra) {
            Gravar(linhas,
                   {{"CODIGOEMPRESA", 1},
                    {caso.tabela, 1},
                    {"NATURLCTOCTB", 1},
                    {"CONTACTB", Despesa},
                    {"CODIGOHISTCTB", 5},
                    {"REGRAVALORLCTOCTB", regra}},
                   TnEdicao::Nova);
        };
        EXPECT_EQ(Falha([&] { gravar(caso.boa); }), "") << caso.linhas;
        for (const char *errada : {caso.outra, "vlrISSS", "vlrDebito *"})
            EXPECT_THAT(Falha([&] { gravar(errada); }), HasSubstr("Problema de sintaxe")) << caso.linhas << errada;
    }
}
