/*
 * Runs the bookkeeping of a small company through the plug-ins and compares the results with
 * amounts worked out by hand. The fixture holds one method per step; Mes runs them in a fixed
 * order, and the steps that post entries update saldos, the expected balance by account, which
 * ConferirSaldos compares with entries, stored balances and the trial balance. Steps build on the
 * rows of earlier ones and refer to them by code, often 1, so their order can't be changed freely.
 * The other tests reuse some steps to check corrections, missing set-up, the chart of accounts and
 * the menu.
 */
#include "nDeclaracoesDoPrograma.h"
#include "nNaContabilidade.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nVisitaAoMenu.h"
#include <QComboBox>
#include <QKeyEvent>
#include <QMenuBar>
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

// Codes of the analytic accounts. Plano creates those up to 45; the next two numbers go to the
// supplier and the customer, so Compra must run before Venda for 46 and 47 to fit.
enum Conta {
    Banco = 11,
    Estoque = 13,
    ICMSARecuperar = 14,
    Maquinas = 15,
    Depreciado = 16,
    ICMSARecolher = 22,
    PISARecolher = 23,
    Capital = 24,
    Vendas = 31,
    Aluguel = 41,
    Tarifas = 42,
    Impostos = 43,
    Multas = 44,
    Depreciacao = 45,
    Fornecedor = 46,
    Cliente = 47 // made by the first purchase and the first sale
};
// The two sides are the values stored in NATURLCTOCTB and also the sign that turns a shown balance
// into the form kept in saldos. AoGravar is the CONTABILIZA setting under which a document is
// posted when it is saved.
constexpr int Debito = 1, Credito = -1, AoGravar = 2;

TDateTime Marco(int dia) { return EncodeDate(2024, 3, dia); }

/// March 2024 of a shop, company 7.
class AccountingMonth : public NaContabilidade {
protected:
    void Mes()
    {
        using Eu = AccountingMonth;
        // Member pointers let one loop give all steps the same checks. The bank lines need the
        // entries, the notes need the tax tables and the payment needs the debt; the change of
        // code comes last because it moves everything to 70.
        for (const auto passo : {&Eu::Empresa, &Eu::Plano, &Eu::Lancamentos, &Eu::Extrato, &Eu::TabelasFiscais, &Eu::Compra, &Eu::Venda,
                                 &Eu::Totais, &Eu::Imposto, &Eu::PagamentoAtrasado, &Eu::Bem, &Eu::BemContabilizado, &Eu::TrocaDeCodigo}) {
            SCOPED_TRACE("step " + std::to_string(++passos));
            (this->*passo)();
            // Reading Dito also empties it, so a step that expects a message must read it itself;
            // anything left over is an unexpected one.
            EXPECT_EQ(Dito(), "");
            ConferirSaldos();
        }
    }

    void EscolherEmpresa(int codigo)
    {
        empresa = codigo;
        Escolher({{"CodigoEmpresa", codigo}, {"CodigoEstab", 1}});
        Escolher({{"DataLctoCtb_MAIORIGUAL", Marco(1)}, {"DataLctoCtb_MENORIGUAL", Marco(31)}});
        Escolher({{"DataLctoFis_MAIORIGUAL", Marco(1)}, {"DataLctoFis_MENORIGUAL", Marco(31)}});
        // This range starts in January, because Imposto books a debt dated 01/01/2024 that a March
        // filter would hide.
        Escolher({{"DataLctoCtr_MAIORIGUAL", "01/01/2024"}});
    }

    // Creates the town, the accountant, the company, its establishment and its partner in this
    // order, because later records refer to earlier ones by code 1.
    void Empresa()
    {
        Incluir("TnZovDMMunicipio",
                {{"SIGLAESTADO", "SC"}, {"NOMEMUNIC", "Blumenau"}, {"CEPMUNIC", "89010-000"}, {"VALORMINISSRETIDO", 0}});
        Incluir("TnZovDMContador", {{"NOMECONT", "Clara Lins"}, {"INSCRFEDERAL", "529.982.247-25"}});
        auto &empresas = Incluir("TnZovDMEmpresa", {{"CODIGOEMPRESA", 7}, {"NOMEEMPRESA", "Aurora"}});
        respostas.Fila = {"pData=01/01/2024"}; // since when these data hold
        Incluir(Detalhe(empresas, "TnZovDMEstab"),
                {{"NOMEESTAB", "Aurora"},
                 {"NOMEESTABCOMPLETO", "Aurora Ferragens Ltda"},
                 {"APELIDOESTAB", "Matriz"},
                 {"CODIGOTIPOLOGRAD", 1},
                 {"ENDERECOESTAB", "Sete de Setembro"},
                 {"NUMENDERESTAB", 70},
                 {"SIGLAESTADO", "SC"},
                 {"CODIGOMUNIC", 1},
                 {"DATAINICIOATIV", "01/01/2024"},
                 {"TIPOINSCR", 2},
                 {"INSCRFEDERAL", "11.222.333/0001-81"},
                 {"CODIGONATURJURID", 9999},
                 {"CODIGOATIVFEDERAL", "9999-9/99"},
                 {"TIPOREGIST", 5},
                 {"DATAREGIST", "01/01/2024"},
                 {"CODIGOTABFERIADO", 1},
                 {"VALORNOMINALCOTAS", 1}});
        Incluir(Detalhe(empresas, "TnZovDMSocio"), {{"NOMESOCIO", "Rui Prado"}, {"INSCRFEDERAL", "111.444.777-35"}});
        respostas.Fila = {"pData=01/01/2024"}; // since when the partner answers for it
        Incluir(Detalhe(empresas, "TnZovDMCfgEmpresaZov"),
                {{"CONTADORRESPCNPJ", 1}, {"CONTADORRESPPREENCHFEDERAL", 1}, {"SOCIORESPCNPJ", 1}});
        EXPECT_THAT(Dito(), HasSubstr("Hist"));
        EscolherEmpresa(7);
    }

    void Plano()
    {
        Incluir("TnCtbDMCfgEmpresaCtb", {{"DATAINICIALEXERC", "01/01/2024"}, {"DATAFINALEXERC", "31/12/2024"}});
        // New customer accounts go under 1.2 and new supplier accounts under 2.1; both titles are
        // created in the list below.
        Incluir("TnCtbDMCfgPlanoEspec", {{"CLASSIFCLIENTE", "1.2"}, {"CLASSIFFORNEC", "2.1"}});
        // Titles stand before the accounts under them, as an account without its group is refused.
        const std::tuple<int, const char *, const char *> contas[] = {{1, "1", "Ativo"},
                                                                      {Banco, "1.1", "Banco"},
                                                                      {5, "1.2", "Clientes"},
                                                                      {Estoque, "1.3", "Estoque"},
                                                                      {ICMSARecuperar, "1.4", "ICMS a recuperar"},
                                                                      {Maquinas, "1.5", "Máquinas"},
                                                                      {Depreciado, "1.6", "Depreciação acumulada"},
                                                                      {2, "2", "Passivo"},
                                                                      {6, "2.1", "Fornecedores"},
                                                                      {ICMSARecolher, "2.2", "ICMS a recolher"},
                                                                      {PISARecolher, "2.3", "PIS a recolher"},
                                                                      {Capital, "2.4", "Capital"},
                                                                      {3, "3", "Receitas"},
                                                                      {Vendas, "3.1", "Vendas"},
                                                                      {4, "4", "Despesas"},
                                                                      {Aluguel, "4.1", "Aluguel"},
                                                                      {Tarifas, "4.2", "Tarifas"},
                                                                      {Impostos, "4.3", "Impostos"},
                                                                      {Multas, "4.4", "Multas e juros"},
                                                                      {Depreciacao, "4.5", "Depreciação"}};
        // Codes below 10 are titles, type 1; the others are analytic, type 2, and take the
        // entries.
        for (const auto &[conta, classificacao, descricao] : contas)
            Incluir("TnCtbDMPlanoEspec",
                    {{"CONTACTB", conta}, {"CLASSIFCONTA", classificacao}, {"TIPOCONTA", conta < 10 ? 1 : 2}, {"DESCRCONTA", descricao}});
        // Becomes history 1, which the accounting lines in Imposto name.
        Incluir("TnCtbDMHistoricoCtb", {{"DESCRHISTCTB", "Tributo"}});
    }

    void Lancamentos()
    {
        for (const auto &[dia, debito, credito, valor, texto] : {std::tuple{1, Banco, Capital, 50000.0, "Capital"},
                                                                 {1, Maquinas, Banco, 12000, "Torno"},
                                                                 {5, Aluguel, Banco, 1500.5, "Aluguel"}})
            Incluir("TnCtbDMLctoCtb",
                    {{"DATALCTOCTB", Marco(dia)},
                     {"CONTACTBDEB", debito},
                     {"CONTACTBCRED", credito},
                     {"COMPLHIST", texto},
                     {"VALORLCTOCTB", valor}});
        // The bank has 50000 - 12000 - 1500.5 = 36499.5. With credits negative, the four balances
        // add up to 0.
        saldos = {{Banco, 36499.5}, {Maquinas, 12000}, {Capital, -50000}, {Aluguel, 1500.5}};
    }

    /// Three lines meet their entries; the fee has none and is booked by its relation.
    void Extrato()
    {
        Incluir("TnZovDMBanco", {{"CODIGOBANCO", 237}, {"NOMEBANCO", "Banco Azul"}});
        Incluir("TnZovDMContaBancaria", {{"CODIGOBANCO", 237}, {"NUMEROAGENCIA", 77}, {"NUMEROCONTA", 12345}, {"DIGITOCONTA", "6"}});
        Incluir("TnCtbDMBancoConta", {{"CODIGOESTAB", 1}, {"CODIGOCONTABANCARIA", 1}, {"CONTACTB", Banco}});
        // A statement line with TARIFA in its text, such as TARIFA PACOTE, is booked against
        // Tarifas.
        Incluir("TnCtbDMRelacaoExtratoLcto",
                {{"CONTACTB", Banco}, {"DESCRICAOBANCARIA", "TARIFA"}, {"AVALIARDESCR", 2}, {"CONTACTBCPART", Tarifas}});
        Incluir("TnCtbDMCfgConciliacaoBancaria", {{"CONCBANCAUTO", "1"}});

        // Bank and account must match the records above: 0237 is bank 237, and 12345-6 is number
        // 12345 with digit 6.
        QString ofx = "OFXHEADER:100\n<OFX>\n<BANKACCTFROM><BANKID>0237\n<ACCTID>12345-6\n<DTSTART>20240301\n<DTEND>20240331\n";
        for (const auto &[dia, valor, texto] : {std::array{"01", "50000.00", "TED"},
                                                {"01", "-12000.00", "BOLETO"},
                                                {"05", "-1500.50", "PIX"},
                                                {"06", "-35.90", "TARIFA PACOTE"}})
            ofx += QString("<STMTTRN><DTPOSTED>202403%1\n<TRNAMT>%2\n<MEMO>%3\n</STMTTRN>\n").arg(dia, valor, texto);
        const QTemporaryDir pasta;
        // The closing balance agrees with the lines: 50000 - 12000 - 1500.50 - 35.90 = 36463.60.
        GravarArquivo(ofx + "<LEDGERBAL><BALAMT>36463.60\n<DTASOF>20240331</LEDGERBAL></OFX>", pasta.filePath("marco.ofx"));
        const auto &importar = Rodar<TnDMPowerParam>("TnCtbDPConciliacaoBancariaManual", {{"pArquivo", pasta.filePath("marco.ofx")}});
        // Four lines are read, but just the fee needs a new entry; the other three have theirs
        // from Lancamentos.
        for (const char *parte : {"importados: 4", "gerados: 1", "Todos lançamentos"})
            EXPECT_THAT(importar.Mensagens.Texto().toStdString(), HasSubstr(parte));
        // Joins by amount, which works because the four amounts differ. Lines that are negative in
        // the file match positive entries, so VALORLCTO is held without the sign. Each result
        // reads description, debit account, credit account: TARIFA PACOTE 42 11 is Tarifas against
        // Banco.
        EXPECT_EQ(
            Linhas("select B.DESCRBANCO, L.CONTACTBDEB, L.CONTACTBCRED from CONCBANCLCTO B join LCTOCTB L on L.VALORLCTOCTB = B.VALORLCTO "
                   "where B.CONCILLCTOCTB = '1' and '2' in (L.LCTOCONCILDEB, L.LCTOCONCILCRED) order by L.CHAVELCTOCTB"),
            "TED 11 24, BOLETO 15 11, PIX 41 11, TARIFA PACOTE 42 11");
        saldos[Banco] = 36463.6;
        saldos[Tarifas] = 35.9;
    }

    void TabelasFiscais()
    {
        Incluir("TnFisDMCfgEstabFis", {{"CODIGOESTAB", 1}, {"CONTABILIZA", AoGravar}});
        // conta is a pair because a line names either a fixed account in CONTACTB or, through
        // ORIGEMCONTACTB, the account of the person on the note: 3 gives the supplier and 2 the
        // customer.
        const auto linha = [](TnDMClientDataSet &tabela, int lado, const std::pair<const char *, Variant> &conta, const char *regra) {
            Incluir(Detalhe(tabela, "TnFisDMTabelaCtbFisLctoCtb"), {{"NATURLCTOCTB", lado}, conta, {"REGRAVALORLCTOCTB", regra}});
        };
        auto &tabelas = Incluir("TnFisDMTabelaCtbFis", {{"DESCRTABCTBFIS", "Compras"}});
        linha(tabelas, Debito, {"CONTACTB", Estoque}, "vlrContabil - vlrICMS");
        linha(tabelas, Debito, {"CONTACTB", ICMSARecuperar}, "vlrICMS");
        linha(tabelas, Credito, {"ORIGEMCONTACTB", 3}, "vlrContabil");
        // Appends a second table in the same module, so the detail lines that follow belong to
        // Vendas.
        Incluir(tabelas, {{"DESCRTABCTBFIS", "Vendas"}});
        linha(tabelas, Debito, {"ORIGEMCONTACTB", 2}, "vlrContabil");
        linha(tabelas, Credito, {"CONTACTB", Vendas}, "vlrContabil");
        linha(tabelas, Debito, {"CONTACTB", Impostos}, "vlrICMS");
        linha(tabelas, Credito, {"CONTACTB", ICMSARecolher}, "vlrICMS");
        for (const auto &[cfop, nome, tabela] : {std::tuple{1102, "Compra", 1}, {5102, "Venda", 2}})
            Incluir("TnFisDMCFOP", {{"CODIGOCFOP", cfop}, {"DESCRCFOP", nome}, {"APURAICMS", "1"}, {"CODIGOTABCTBFISVLRCONTABIL", tabela}});
    }

    /// Answers the accounting that the document's window shows.
    std::string Nota(const QString &classe, const char *nome, int dia, double valor, int cfop, double aliquota)
    {
        const Variant pessoa = Incluir("TnZovDMPessoa", {{"NOMEPESSOA", nome}, {"SIGLAESTADO", "SC"}}).Campo("CODIGOPESSOA").AsVariant();
        auto &notas =
            Incluir(classe, {{"CODIGOPESSOA", pessoa}, {"NUMERONF", 100 + dia}, {"DATALCTOFIS", Marco(dia)}, {"VALORCONTABIL", valor}});
        // The name of the detail class is built from that of the note, such as
        // TnFisDMLctoFisEntCFOP. The tax rate stands in this line, so the entries are read after
        // it is saved.
        Incluir(Detalhe(notas, classe + "CFOP"), {{"CODIGOCFOP", cfop}, {"ALIQIMPOSTO", aliquota}});
        return Texto(Detalhe(notas, "TnFisDCLctoFisCtb").nClientDataSet, {"CONTACTBDEB", "CONTACTBCRED", "VALORLCTOCTB"});
    }
    void Compra()
    {
        // A dash stands for an empty account: two debits face one credit, so each is an entry with
        // one side. Stock gets 4000 - 480 = 3520.
        EXPECT_EQ(Nota("TnFisDMLctoFisEnt", "Metalúrgica Boreal", 11, 4000, 1102, 12), "13 - 3520, 14 - 480, - 46 4000");
        saldos.insert({{Estoque, 3520}, {ICMSARecuperar, 480}, {Fornecedor, -4000}});
    }
    void Venda() // 17 % of 6,250.30 are 1,062.551
    {
        // Here a debit and a credit of the same amount share one entry. The tax of 1062.551 is
        // posted as 1062.55.
        EXPECT_EQ(Nota("TnFisDMLctoFisSai", "Construtora Sul", 18, 6250.3, 5102, 17), "47 31 6250.3, 43 22 1062.55");
        saldos.insert({{Cliente, 6250.3}, {Vendas, -6250.3}, {Impostos, 1062.55}, {ICMSARecolher, -1062.55}});
    }
    void Totais()
    {
        respostas.Fila = {"Sim"};
        auto &totais = Rodar("TnFisDPGerarTotalCFOP", {{"pDataInicial", Marco(1)}, {"pDataFinal", Marco(31)}});
        EXPECT_EQ(Texto(totais.nClientDataSet, {"CodigoCFOP", "CodigoOperacaoFis", "ValorTotal"}),
                  "1102 560 4000, 1102 561 4000, 1102 562 480, 5102 560 6250.3, 5102 561 6250.3, 5102 562 1062.55");
        EXPECT_THAT(Dito(), HasSubstr("Deseja realmente continuar?"));
    }

    /// January's PIS, due on Friday 23 February.
    void Imposto()
    {
        Incluir("TnZovDMMoeda", {{"NOMEMOEDA", "Selic"}});
        Incluir("TnZovDMImpostoGrupo", {{"CODIGOGRUPOIMPOSTO", "1.01"}, {"DESCRGRUPOIMPOSTO", "Federais"}});
        auto &impostos = Incluir("TnZovDMImposto",
                                 {{"CODIGOIMPOSTO", 8109},
                                  {"VARIACAOIMPOSTO", 2},
                                  {"DESCRIMPOSTO", "PIS"},
                                  {"CODIGOGRUPOIMPOSTO", "1.01"},
                                  {"PERIODOAPURACAO", 5},
                                  {"CODIGOMOEDA", 1}});
        Incluir(Detalhe(impostos, "TnZovDMImpostoVencimento"),
                {{"PERIODOAPURACAOINICIAL", "01/01/2024"}, {"PERIODOAPURACAOFINAL", "31/01/2024"}, {"VENCIMENTOQUOTA1", "23/02/2024"}});
        Incluir("TnCtrDMCfgEstabCtr", {{"CODIGOESTAB", 1}, {"CONTABILIZA", AoGravar}});
        const auto linha = [](TnDMClientDataSet &tabela, int lado, Conta conta, const char *regra) {
            Incluir(Detalhe(tabela, "TnCtrDMTabelaCtbCtrLctoCtb"),
                    {{"NATURLCTOCTB", lado}, {"CONTACTB", conta}, {"REGRAVALORLCTOCTB", regra}, {"CODIGOHISTCTB", 1}});
        };
        auto &tabelas = Incluir("TnCtrDMTabelaCtbCtr", {{"DESCRTABCTBCTR", "Provisão"}});
        linha(tabelas, Debito, Impostos, "vlrDebito");
        linha(tabelas, Credito, PISARecolher, "vlrDebito");
        Incluir(tabelas, {{"DESCRTABCTBCTR", "Pagamento"}});
        linha(tabelas, Debito, PISARecolher, "vlrCredito");
        linha(tabelas, Debito, Multas, "vlrMulta + vlrJuros");
        // The bank pays all three parts, 650 + 25.74 + 6.50 = 682.24, while the debt and its
        // charges are debited to separate accounts.
        linha(tabelas, Credito, Banco, "vlrCredito + vlrMulta + vlrJuros");

        // Saved with table 1, the debt is posted at once: 650 is added to the 1062.55 in Impostos,
        // which gives 1712.55.
        Incluir("TnCtrDMDebitoFederal",
                {{"CODIGOIMPOSTO", 8109},
                 {"VARIACAOIMPOSTO", 2},
                 {"DATALCTOCTR", "01/01/2024"},
                 {"DATAFINAL", "31/01/2024"},
                 {"DATAVENCIMENTO", "23/02/2024"},
                 {"VALORDEBITO", 650},
                 {"CODIGOTABCTBCTR", 1}});
        saldos[Impostos] = 1712.55;
        saldos[PISARecolher] = -650;
    }
    /// From Monday 26 February to 8 March are 12 days at 0.33 %; the month of the payment bears 1 %.
    void PagamentoAtrasado()
    {
        // 12 times 0.33 % is 3.96 %, and of 650 that is 25.74; 1 % is 6.50. The amounts reach the
        // accounts with the payment below.
        Rodar<TnDMPowerParam>("TnCtrDPCalcularMultaJuro", {{"pChaveDebito", 1}, {"pDataPagamento", Marco(8)}});
        EXPECT_EQ(Dito(), "Multa de 25,74 e juros de 6,50.");
        auto &creditos = Abrir("TnCtrDMCreditoFederal");
        Preencher(creditos, {{"CHAVEDEBITOFED", 1}, {"DATAPAGAMENTO", Marco(8)}});
        // The amounts are suggested when the user enters a field, so the test calls OnEnter
        // itself. They must be there before Incluir completes the record.
        for (const char *sugerido : {"VALORCREDITO", "VALORMULTA", "VALORJUROS"})
            if (const auto &entrar = creditos.PegarDefinicao(sugerido).OnEnter)
                entrar(creditos.Campo(sugerido));
        Incluir(creditos, {{"CODIGOTABCTBCTR", 2}});
        EXPECT_EQ(Abrir("TnCtrDMDebitoFederal").Campo("SITUACAODEBITO").Text(), "Quitado");
        // Set to 0 and not erased, since the queries and the trial balance still list an account
        // whose entries cancel out.
        saldos[PISARecolher] = 0;
        saldos[Multas] = 32.24;
        saldos[Banco] = 35781.36;
    }

    /// 10 % a year of 12,000.00 are 100.00 in each of 120 months.
    void Bem()
    {
        Incluir("TnPatDMCfgEmpresaPat", {{"DATAINICIALEXERC", Marco(1)}});
        auto &bens = Incluir("TnPatDMPatBem", {{"NUMEROBEM", 1}, {"DESCRISAO", "Torno"}, {"DATAAQUISICAO", Marco(1)}, {"VALOR", 12000}});
        Incluir(Detalhe(bens, "TnPatDMPatBemContaContabil"), {{"CONTACTB", Maquinas}});
        Incluir(Detalhe(bens, "TnPatDMPatCfgBem"), {{"PERCENTUALENCARGO", 10}});
        EXPECT_EQ(Texto(Rodar("TnPatDPRegerarEncargos", {{"pRegerarDesde", Marco(1)}}).nClientDataSet, {"DESCRISAO", "FISCAL"}),
                  "Torno 12000");
        EXPECT_EQ(Linhas("select count(*), min(VALOR), max(VALOR) from PATENCCONTACONTABIL"), "120 100 100");
    }
    void BemContabilizado()
    {
        auto &tabelas = Incluir("TnPatDMPATTABELACTB", {{"CONTACTB", Maquinas}, {"DESCRISAO", "Máquinas"}});
        // The monthly 100 is a cost in Depreciacao and is credited to Depreciado, so Maquinas
        // keeps its 12000.
        for (const auto &[lado, conta] : {std::pair{Debito, Depreciacao}, {Credito, Depreciado}})
            Incluir(Detalhe(tabelas, "TnPatDMPATTABELACTBLCTO"),
                    {{"NATUREZA", lado}, {"CONTACTBLCTO", conta}, {"REGRAVALORLCTOCTB", "VlrEnc"}});
        EXPECT_EQ(Texto(Rodar("TnPatDPContabilizar", {{"pCompetencia", Marco(1)}}).nClientDataSet,
                        {"DATALCTOCTB", "CONTACTBDEB", "CONTACTBCRED", "VALORLCTOCTB"}),
                  "31/03/2024 45 16 100");
        saldos.insert({{Depreciacao, 100}, {Depreciado, -100}});
    }

    void TrocaDeCodigo()
    {
        const std::string antes = Tabelas(7);
        respostas.Fila = {"Sim"};
        Rodar<TnDMPowerParam>("TnZovDPTrocarEmpresa", {{"CodigoEmpresa", 7}, {"CodigoEmpresaDest", 70}});
        EXPECT_EQ(Dito(), "Confirma Troca de Código?");
        // Without this, an empty count on both sides would pass as a complete move.
        EXPECT_NE(antes, "");
        EXPECT_EQ(Tabelas(70), antes);
        EXPECT_EQ(Tabelas(7), "");
        // Lets the events that the change left in the queue run, so that modules due to close are
        // gone before they are looked for.
        QCoreApplication::processEvents();
        for (const char *daEmpresa : {"TnCtbDMLctoCtb", "TnCtbDPBalancete"})
            EXPECT_EQ(FindGlobalDataModule(daEmpresa), nullptr) << daEmpresa << " would show a company that is gone";
        EXPECT_NE(FindGlobalDataModule("TnZovDMMunicipio"), nullptr);
        EXPECT_EQ(Abrir("TnZovDMEmpresa").Campo("CODIGOEMPRESA").AsInteger(), 70);
        // The selection and the field empresa must follow to 70, or ConferirSaldos would look for
        // the balances under 7 and find none.
        EscolherEmpresa(70);
    }
    /// How many rows each table has of a company.
    static std::string Tabelas(int codigo)
    {
        std::string linhas;
        // Firebird's system table names the tables that have the column, so a new one is covered
        // without a change here. trim removes the padding of the names.
        const auto tabelas =
            ExecutarSQL("select trim(RDB$RELATION_NAME) from RDB$RELATION_FIELDS where RDB$FIELD_NAME = 'CODIGOEMPRESA' order by 1");
        // Tables without rows of the company are left out, so a company that is gone gives an
        // empty text.
        for (; !tabelas->Eof(); tabelas->Next())
            if (const QString tabela = tabelas->Fields(0).AsString();
                const int64_t quantas = PegarQtdRegistro(tabela, "CODIGOEMPRESA = ?", {codigo}))
                linhas += tabela.toStdString() + ' ' + std::to_string(quantas) + '\n';
        return linhas;
    }

    /// The amounts worked out by hand are those of the entries, of the stored balances and of the window that shows them.
    void ConferirSaldos()
    {
        QStringList contas;
        double soma = 0;
        for (const auto &[conta, saldo] : saldos) {
            // The map is sorted by account, as are the queries, so the texts can be compared as a
            // whole, such as 11 36499.5, 15 12000.
            contas << QString("%1 %2").arg(conta).arg(NumeroParaTexto(saldo));
            soma += saldo;
        }
        // Guards the test's own figures: debits and credits must cancel out. Rounding removes the
        // residue of adding doubles.
        EXPECT_EQ(RoundValor(soma), 0);
        const std::string esperado = contas.join(", ").toStdString();
        // Turns an entry into two rows, one for each account with the amount on its side, so that
        // a balance is a plain sum.
        const QString movimento =
            "(select CODIGOEMPRESA, CONTACTBDEB CONTACTB, DATALCTOCTB DATASALDO, VALORLCTOCTB VALORDEB, 0 VALORCRED from LCTOCTB "
            "union all select CODIGOEMPRESA, CONTACTBCRED, DATALCTOCTB, 0, VALORLCTOCTB from LCTOCTB)";
        // CONTACTB > 0 drops the empty side of entries with one account, such as those of the
        // purchase. The group numbers refer to columns, so "1, 2" means account and period.
        const auto somar = [&](const QString &colunas, const QString &tabela, const char *grupos) {
            return Linhas(QString("select %1 from %2 where CODIGOEMPRESA = %3 and CONTACTB > 0 group by %4 order by %4")
                              .arg(colunas, tabela)
                              .arg(empresa)
                              .arg(grupos));
        };
        EXPECT_EQ(somar("CONTACTB, sum(VALORDEB - VALORCRED)", movimento, "1"), esperado);
        // Debits and credits are compared apart and by period, as an equal error on both sides
        // would vanish in a balance. SALDOCTB is compared by date and SALDOCTBMENSAL by month.
        for (const auto &[tabela, periodo] : {std::pair{"SALDOCTB", "DATASALDO"}, {"SALDOCTBMENSAL", "extract(month from DATASALDO)"}}) {
            const QString colunas = QString("CONTACTB, %1, sum(VALORDEB) DEBITO, sum(VALORCRED) CREDITO").arg(periodo);
            EXPECT_EQ(somar(colunas, tabela, "1, 2"), somar(colunas, movimento, "1, 2")) << tabela;
        }
        // Before the first entry there is nothing to show, and without the set-up made in Plano
        // the report would raise an EnLink.
        if (saldos.empty())
            return;
        TnClientDataSet &balancete = Rodar("TnCtbDPBalancete", {{"pDataInicial", Marco(1)}, {"pDataFinal", Marco(31)}}).nClientDataSet;
        std::map<int, double> mostrados;
        balancete.ForEach([&] {
            // The report shows liabilities and income, classes 2 and 3, with credit as positive,
            // so they are negated: Capital 50000 becomes -50000. Depreciado is 1.6, an asset
            // account, and keeps its -100.
            const int natureza = QString("23").contains(balancete["CLASSIFCONTA"].AsString()[0]) ? Credito : Debito;
            // Titles aren't in saldos, so just the analytic accounts of type 2 are taken.
            if (balancete["TIPOCONTA"].AsInteger() == 2)
                mostrados[int(balancete["CONTACTB"].AsInteger())] = natureza * balancete["SALDOATUAL"].AsFloat();
        });
        EXPECT_EQ(mostrados, saldos);
    }

    int empresa = 0, passos = 0;
    std::map<int, double> saldos; ///< credit is negative
};

}

TEST_F(AccountingMonth, BalancesEqualEntriesAfterEveryStep) { Mes(); }

TEST_F(AccountingMonth, AQuarterIsCorrectedAfterItWasPostedAndItsTaxIsPaidInQuotas)
{
    Empresa();
    Plano();
    Dito();
    // Net balance of each account from the entries, without those that come to 0; debits count as
    // positive and credits as negative.
    const auto ledger = [] {
        return Linhas("select CONTACTB, sum(VALOR) from (select CONTACTBDEB CONTACTB, VALORLCTOCTB VALOR from LCTOCTB union all "
                      "select CONTACTBCRED, -VALORLCTOCTB from LCTOCTB) where CONTACTB > 0 group by 1 having sum(VALOR) <> 0 order by 1");
    };
    // The notes come first, the tables later.
    Incluir("TnFisDMCfgEstabFis", {{"CODIGOESTAB", 1}, {"CONTABILIZA", AoGravar}});
    Incluir("TnFisDMCFOP", {{"CODIGOCFOP", 5102}, {"DESCRCFOP", "Venda"}, {"APURAICMS", "1"}});
    // No accounting table is tied to the CFOP yet, so the notes are saved without entries.
    for (const auto &[dia, valor] : {std::pair{4, 1000}, {5, 2000}, {6, 3000}})
        EXPECT_EQ(Nota("TnFisDMLctoFisSai", "Construtora Sul", dia, valor, 5102, 17), "");
    const auto tabela = [&](const char *nome, std::initializer_list<std::pair<int, Conta>> linhas, const char *regra) {
        auto &tabelas = Incluir("TnFisDMTabelaCtbFis", {{"DESCRTABCTBFIS", nome}});
        for (const auto &[lado, conta] : linhas)
            Incluir(Detalhe(tabelas, "TnFisDMTabelaCtbFisLctoCtb"),
                    {{"NATURLCTOCTB", lado}, {"CONTACTB", conta}, {"REGRAVALORLCTOCTB", regra}});
    };
    tabela("Vendas", {{Debito, Banco}, {Credito, Vendas}}, "vlrContabil");
    tabela("ICMS", {{Debito, Impostos}, {Credito, ICMSARecolher}}, "vlrICMS");
    auto &cfops = Abrir("TnFisDMCFOP");
    cfops.nClientDataSet.Cancel();
    ASSERT_TRUE(cfops.nClientDataSet.Locate("CODIGOCFOP", 5102));
    cfops.nClientDataSet.Edit();
    Preencher(cfops, {{"CODIGOTABCTBFISVLRCONTABIL", 1}, {"CODIGOTABCTBFISICMS", 2}});
    cfops.nClientDataSet.Post();
    // Books the notes saved earlier: 6000 of sales and 17 % of it, 1020, of tax.
    Rodar<TnDMPowerParam>("TnFisDPContabilizacao", {{"pDataInicial", Marco(1)}, {"pDataFinal", Marco(31)}});
    EXPECT_EQ(ledger(), "11 6000, 22 -1020, 31 -6000, 43 1020");

    auto &saidas = Abrir("TnFisDMLctoFisSai");
    saidas.nClientDataSet.Cancel();
    ASSERT_TRUE(saidas.nClientDataSet.Locate("VALORCONTABIL", 1000));
    saidas.nClientDataSet.Edit();
    // A cancelled note must take its entries back: 1000 of sales and 170 of tax disappear.
    saidas.Campo("CANCELADA") = "1";
    respostas.Fila = {"Sim"};
    saidas.nClientDataSet.Post();
    ASSERT_TRUE(saidas.nClientDataSet.Locate("VALORCONTABIL", 2000));
    saidas.nClientDataSet.Edit();
    saidas.Campo("VALORCONTABIL") = 2500;
    saidas.nClientDataSet.Post();
    respostas.Fila = {"Sim"};
    // The amount stands in the note and in its CFOP line, so both are raised to 2500. With the
    // third note sales are 5500 and the tax is 935.
    auto &linhas = Detalhe(saidas, "TnFisDMLctoFisSaiCFOP");
    linhas.nClientDataSet.Edit();
    linhas.Campo("VALORCONTABILIMPOSTO") = 2500;
    linhas.nClientDataSet.Post();
    EXPECT_EQ(ledger(), "11 5500, 22 -935, 31 -5500, 43 935");
    Dito();

    // 3,000 of tax: 1,000 on each last working day of April, May and June.
    Incluir("TnZovDMMoeda", {{"NOMEMOEDA", "Selic"}});
    for (const auto &[mes, taxa] : {std::pair{4, 0.89}, {5, 0.83}, {6, 0.79}})
        Executar("insert into COTACAO (CODIGOMOEDA, DATACOTACAO, VALORCOTACAO) values (1, ?, ?)", {EncodeDate(2024, mes, 1), taxa});
    Incluir("TnZovDMImpostoGrupo", {{"CODIGOGRUPOIMPOSTO", "1.01"}, {"DESCRGRUPOIMPOSTO", "Federais"}});
    Incluir("TnZovDMImposto",
            {{"CODIGOIMPOSTO", 2089},
             {"VARIACAOIMPOSTO", 1},
             {"DESCRIMPOSTO", "IRPJ"},
             {"CODIGOGRUPOIMPOSTO", "1.01"},
             {"PERIODOAPURACAO", 6},
             {"CODIGOMOEDA", 1}});
    respostas.Fila = {"Sim"}; // the table of holidays comes without days
    auto &vencimentos = Rodar("TnZovDPGerarVencImp",
                              {{"pCodigoImposto", 2089},
                               {"pVariacaoImposto", 1},
                               {"pDataInicial", "01/01/2024"},
                               {"pDataFinal", "31/03/2024"},
                               {"pTipoDias", 2},
                               {"pQuotas", "1"}});
    EXPECT_THAT(Dito(), HasSubstr("não tem os feriados nacionais de 2024"));
    // 30 June 2024 is a Sunday, so the third quota moves back to Friday the 28th.
    EXPECT_EQ(Linhas("select VENCIMENTOQUOTA1, VENCIMENTOQUOTA2, VENCIMENTOQUOTA3 from IMPOSTOVENCIMENTO"),
              "30/04/2024 31/05/2024 28/06/2024")
        << Texto(vencimentos.nClientDataSet);
    vencimentos.Campo("pVariacaoImposto") = 2;
    EXPECT_TRUE(vencimentos.nClientDataSet.IsEmpty()) << "the days of another tax would look like its own";
    for (const char *vencimento : {"30/04/2024", "31/05/2024", "28/06/2024"}) {
        Incluir("TnCtrDMDebitoFederal",
                {{"CODIGOIMPOSTO", 2089},
                 {"VARIACAOIMPOSTO", 1},
                 {"DATALCTOCTR", "01/01/2024"},
                 {"DATAFINAL", "31/03/2024"},
                 {"DATAVENCIMENTO", vencimento},
                 {"VALORDEBITO", 1000}});
        EXPECT_EQ(Dito(), "");
    }
    const auto pagar = [&](int quota, const char *dia, double valor) {
        auto &creditos = Abrir("TnCtrDMCreditoFederal");
        if (creditos.nClientDataSet.State() != dsInsert)
            creditos.nClientDataSet.Append();
        Preencher(creditos, {{"CHAVEDEBITOFED", quota}, {"DATAPAGAMENTO", dia}, {"VALORCREDITO", valor}});
        for (const char *sugerido : {"VALORMULTA", "VALORJUROS"})
            creditos.PegarDefinicao(sugerido).OnEnter(creditos.Campo(sugerido));
        creditos.nClientDataSet.Post();
        // Reads the payment just saved: the highest debt first, then its last SEQ. This holds
        // because the calls below pay the quotas in ascending order.
        return Texto(*ExecutarSQL("select first 1 VALORMULTA, VALORJUROS from CREDITOFEDERAL order by CHAVEDEBITOFED desc, SEQ desc"));
    };
    EXPECT_EQ(pagar(1, "30/04/2024", 1000), "0 0");
    EXPECT_EQ(pagar(2, "10/06/2024", 1000), "26.4 18.3"); // eight days; May's rate and 1 %
    // Paid on its due day, so there is no fine, but the quota still bears May's 0.83 % and 1 %:
    // 1.83 % of 500 is 9.15.
    EXPECT_EQ(pagar(3, "28/06/2024", 500), "0 9.15");
    // From Monday 1 July to the 15th are 15 days, 4.95 % of 500. The interest is 0.83 + 0.79 + 1 =
    // 2.62 %, which gives 13.10.
    EXPECT_EQ(pagar(3, "15/07/2024", 500), "24.75 13.1");
    // One distinct value means that all three debts ended in the same state, the third after two
    // halves.
    EXPECT_EQ(Linhas("select distinct SITUACAODEBITO from DEBITOFEDERAL"), "3");
    EXPECT_EQ(Dito(), "");
}

TEST_F(AccountingMonth, WhatIsNotSetUpYetIsNamedAndOffered)
{
    // Runs an action and gives the class that the error offers to open. An empty text means that
    // no error came; an exception of another type passes through and fails the test.
    const auto remedio = [](const std::function<void()> &acao) -> QString {
        try {
            acao();
        } catch (const EnLink &erro) {
            return ProcurarClasse(erro.ClassLink) ? erro.ClassLink : "no such class";
        }
        return {};
    };
    Empresa();
    EXPECT_EQ(remedio([&] { Rodar("TnCtbDPBalancete", {}); }), "TnCtbDMCfgPlanoEspec");
    Plano();
    auto &plano = Abrir("TnCtbDMPlanoEspec");
    for (const char *solta : {"5.1", "1.1.01"}) // without a group; under an analytic account
        EXPECT_THROW(Incluir(plano, {{"CLASSIFCONTA", solta}, {"DESCRCONTA", "Solta"}}), EnField) << solta;
    plano.nClientDataSet.Cancel();

    TabelasFiscais();
    auto &grupos = Abrir("TnCtbDMCfgPlanoEspec");
    grupos.nClientDataSet.Edit();
    // Without the group for suppliers the purchase can't create the account of its supplier, so it
    // stops before saldos is changed.
    grupos.Campo("CLASSIFFORNEC").Clear();
    grupos.nClientDataSet.Post();
    EXPECT_EQ(remedio([&] { Compra(); }), "TnCtbDMCfgPlanoEspec");

    respostas.Fila = {"Sim"};
    Abrir("TnCtbDMCfgEmpresaCtb").nClientDataSet.Delete();
    EXPECT_EQ(remedio([&] { Lancamentos(); }), "TnCtbDMCfgEmpresaCtb");
}

TEST_F(AccountingMonth, TheDeclarationsHoldWithThisProgramsPlugIns) { ConferirDeclaracoesDoPrograma(); }

TEST_F(AccountingMonth, ATitleStaysWhileAccountsStandUnderIt)
{
    Empresa();
    Plano();
    auto &plano = Incluir("TnCtbDMPlanoEspec", {{"CONTACTB", 9}, {"CLASSIFCONTA", "4.9"}, {"TIPOCONTA", 1}, {"DESCRCONTA", "Outras"}});
    Incluir(plano, {{"CONTACTB", 49}, {"CLASSIFCONTA", "4.9.01"}, {"TIPOCONTA", 2}, {"DESCRCONTA", "Brindes"}});
    TnClientDataSet &contas = plano.nClientDataSet;
    // The guard cancels on every way out, so a refused change doesn't stay pending when the next
    // one is tried.
    const auto mudar = [&](const char *campo, const Variant &valor) {
        const auto desistir = qScopeGuard([&] { contas.Cancel(); });
        contas.Edit();
        contas[campo] = valor;
        contas.Post();
    };
    respostas.Fila = {"Sim", "Sim", "Sim"};
    ASSERT_TRUE(contas.Locate("CONTACTB", 9));
    // 4.9.01 stands under 4.9, so a new classification, the analytic type and a deletion are all
    // refused; the description may still change.
    EXPECT_THROW(mudar("CLASSIFCONTA", "4.8"), EnField);
    EXPECT_THROW(mudar("TIPOCONTA", 2), EnField);
    EXPECT_THROW(contas.Delete(), Exception);
    mudar("DESCRCONTA", "Diversas");
    EXPECT_EQ(Linhas("select CLASSIFCONTA, TIPOCONTA, DESCRCONTA from PLANOESPEC where CONTACTB = 9"), "4.9 1 Diversas");

    // The account goes first; after that nothing stands under the title and it can be deleted too.
    for (const int conta : {49, 9}) {
        ASSERT_TRUE(contas.Locate("CONTACTB", conta));
        contas.Delete();
    }
    EXPECT_EQ(Linhas("select CONTACTB from PLANOESPEC where CONTACTB in (9, 49)"), "");
}

TEST_F(AccountingMonth, TheMenuHasNoTwinsAndItsKeysWorkInAListOfChoices)
{
    QStringList entradas;
    for (const auto &acao : MenuActions().Itens())
        if (acao->CriarMenu)
            entradas << acao->Caminho().join(u'>') + u'>' + acao->Caption;
    for (const QString &entrada : entradas)
        EXPECT_EQ(entradas.count(entrada), 1) << qPrintable(entrada);
    const QList<QAction *> menus = menu->menuBar()->actions();
    EXPECT_GT(menus.indexOf(menu->ProcurarMenuItem("Consultas")), menus.indexOf(menu->ProcurarMenuItem("Movimentos")));
    // A lambda has no name to call itself by, so it gets itself as este. Texts are compared
    // without & and without the shortcut after the tab; separators may repeat.
    const auto semIguais = [](const auto &este, const QList<QAction *> &itens) -> void {
        QStringList lidos;
        for (QAction *item : itens) {
            const QString texto = item->text().remove(u'&').section(u'\t', 0, 0);
            EXPECT_TRUE(item->isSeparator() || !lidos.contains(texto)) << texto.toStdString();
            lidos << texto;
            if (item->menu())
                este(este, item->menu()->actions());
        }
    };
    semIguais(semIguais, menus);

    Abrir<TnDM>("TnCtbDPConciliacaoBancariaManual");
    // Ctrl+W is sent straight to the combo box, with \x17, the control character of that key, as
    // its text. The box mustn't swallow it: the form has to close.
    QKeyEvent fechar(QEvent::KeyPress, Qt::Key_W, Qt::ControlModifier, "\x17");
    QApplication::sendEvent(menu->FormAtivo()->findChild<QComboBox *>(), &fechar);
    EXPECT_EQ(menu->FormAtivo(), nullptr);
}

TEST_F(AccountingMonth, EveryMenuEntryOpensAfterIt)
{
    Mes();
    Sair();
    // TrocaDeCodigo left the company under 70. The dates cover January to March, so that the debt
    // of January is seen as well.
    QStringList escolha = {"CodigoEmpresa=70", "CodigoEstab=1"};
    for (const QString modulo : {"Ctb", "Fis", "Ctr"})
        escolha << "DataLcto" + modulo + "_MAIORIGUAL=01/01/2024" << "DataLcto" + modulo + "_MENORIGUAL=31/03/2024";
    const QStringList abertas = VisitarMenu("ledgermenu", escolha);
    for (const char *entrada : {"Movimentos > Lançamentos Contábeis", "Movimentos > Fiscal > Saídas", "Cadastros > Patrimônio > Bens"})
        EXPECT_TRUE(abertas.contains(entrada)) << entrada;
}
