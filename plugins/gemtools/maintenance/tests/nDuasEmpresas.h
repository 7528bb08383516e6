/*
 * Sets up an office with two companies whose codes clash, runs maintenance processes on it and
 * checks the database after each test. SetUp fills both companies from one script and commits.
 * Rodar keeps the process it runs in processo and, through Fazer, turns its messages and any
 * failure into one text. TearDown then has Conferir look for references without a row and for
 * balances that differ from their entries, using table relations that are read once and shared by
 * the tests.
 */
#pragma once
#include "../../../gemdesk/tests/nEscritorioContabil.h"
#include "nBancoNovo.h"
#include "nDMPowerParamGrid.h"
#include "nGatilhos.h"
#include "nGrafoTabelas.h"
#include "nTextoComCodigo.h"
#include "nTransacao.h"

/// Companies 1 and 2, which use the same codes for different things. "#" stands for the company, and is the first digit of its
/// amounts. Persons 7 and 8 are suppliers, 9 a customer.
inline constexpr char ScriptDaEmpresa[] = R"(
insert into CFGEMPRESAGEM (CODIGOEMPRESA, USAGRUPESSOAPADRAO) values (#, '0');
insert into CFGEMPRESACTB (CODIGOEMPRESA) values (#);
insert into SOCIO (CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO) values (#, 1, 'Sócio #');
insert into OPCAOMOEDAFUNCIONAL (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, CODIGOMOEDA) values (#, 2, '2020-01-01', 50);
insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA) select #, CODIGOPESSOA * 10, '1', 2 from PESSOA;
insert into PESSOACONTACTB (CODIGOEMPRESA, CODIGOPESSOA, CONTACTBFOR) select #, CODIGOPESSOA, CODIGOPESSOA * 10 from PESSOA where CODIGOPESSOA < 9;
insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO) values (#, 5);
insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO) values (#, 1, 'R#', 'Vinho #');
insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO) values (#, 1 + #, 'COMUM', 'Queijo #');
insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO) values (#, 10 * #, '', 'Pão #');
insert into LCTOFISENT (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOESTAB, DATALCTOFIS, CODIGOPESSOA, NUMERONF) values (#, 1, 1, '2024-01-10', 7, #01);
insert into LCTOFISENT (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOESTAB, DATALCTOFIS, CODIGOPESSOA, NUMERONF) values (#, 2, 2, '2024-01-11', 8, #02);
insert into LCTOFISSAI (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, DATALCTOFIS, CODIGOPESSOA, NUMERONF) values (#, 1, 1, '2024-01-12', 9, #03);
insert into LCTOFISSAI (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, DATALCTOFIS, CODIGOPESSOA, NUMERONF) values (#, 2, 2, '2024-01-13', 9, #04);
insert into LCTOFISENTPRODUTO (CODIGOEMPRESA, CHAVELCTOFISENT, SEQ, CODIGOESTAB, CODIGOPRODUTO) values (#, 1, 1, 1, 1);
insert into LCTOFISENTPRODUTO (CODIGOEMPRESA, CHAVELCTOFISENT, SEQ, CODIGOESTAB, CODIGOPRODUTO) values (#, 2, 1, 2, 1 + #);
insert into DUPLICATAENT (CODIGOEMPRESA, CODIGOPESSOA, CHAVEDUPLICATAENT, CHAVELCTOFISENT, CODIGOESTAB)
    select #, CODIGOPESSOA, 1, CHAVELCTOFISENT, CODIGOESTAB from LCTOFISENT where CODIGOEMPRESA = #;
insert into DUPLICATAENTPARCELA (CODIGOEMPRESA, CODIGOPESSOA, CHAVEDUPLICATAENT, NUMEROPARCELA, CODIGOESTAB)
    select #, CODIGOPESSOA, 1, '01', CODIGOESTAB from DUPLICATAENT where CODIGOEMPRESA = #;
insert into DUPLICATAENTPGTO (CODIGOEMPRESA, CODIGOPESSOA, CHAVEDUPLICATAENT, NUMEROPARCELA, SEQ, CODIGOESTAB, VALORPAGO)
    select #, CODIGOPESSOA, 1, '01', 1, CODIGOESTAB, #00 + CODIGOPESSOA from DUPLICATAENT where CODIGOEMPRESA = #;
insert into DUPLICATASAI (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI, CHAVELCTOFISSAI, CODIGOPESSOA)
    select #, CODIGOESTAB, 1, CHAVELCTOFISSAI, 9 from LCTOFISSAI where CODIGOEMPRESA = #;
insert into IMPRESSORAFISCAL (CODIGOEMPRESA, CODIGOESTAB, CODIGOIMPRESSORAFISCAL) select #, CODIGOESTAB, 1 from ESTAB where CODIGOEMPRESA = #;
insert into LCTOFISSAIECF (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, CODIGOIMPRESSORAFISCAL) values (#, 2, 2, 1);
insert into LCTOFISSAIREDUCAOZ (CODIGOEMPRESA, CODIGOREDUCAOZ, CHAVELCTOFISSAI, CODIGOIMPRESSORAFISCAL) values (#, 1, 2, 1);
insert into DEBITOFEDERAL (CODIGOEMPRESA, CHAVEDEBITOFED, CODIGOESTAB, CHAVEACUM) values (#, 1, 1, '#|2');
insert into DEBITOFEDERAL (CODIGOEMPRESA, CHAVEDEBITOFED, CODIGOESTAB) values (#, 2, 1);
insert into DEBITOGPS (CODIGOEMPRESA, CHAVEDEBITOGPS, CODIGOESTAB) values (#, 1, 1);
insert into CREDITOGPS (CODIGOEMPRESA, CHAVEDEBITOGPS, SEQ, CODIGOESTAB) values (#, 1, 1, 1);
insert into PIS values (#, '2024-01-01', 1, #00, #0, #, null);
insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, CHAVEORIGEM, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, VALORLCTOMOEDA, TRANSCTB,
        CODIGOHISTCTB, DATALCTOCTB, DATAHORALCTOCTB)
    select #, N, ESTAB, ORIGEM, DEBITO, CREDITO, #00 + N, N, N, 1, '2024-01-20', '2024-01-20' from (
        select 1 N, 1 ESTAB, cast('ME0000000001' as varchar(30)) ORIGEM, 90 DEBITO, 70 CREDITO from RDB$DATABASE
        union all select 2, 2, 'ME0000000002', 90, 80 from RDB$DATABASE
        union all select 3, 2, 'DP000000080000000001011', 80, 90 from RDB$DATABASE
        union all select 4, 2, 'DR00020000000001011', 70, 90 from RDB$DATABASE
        union all select 5, 1, 'CF000000000200001', 70, 90 from RDB$DATABASE
        union all select 6, 1, 'MEDIA', 70, 90 from RDB$DATABASE);
insert into LCTOGER (CODIGOEMPRESA, CHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO, CONTACTB, VALORLCTOGER, DATALCTOCTB)
    values (#, 2, -1, 5, 80, #02, '2024-01-20');
insert into IMPLSALDOCTB values (#, 1, 0, 70, '2023-12-31', 1, 100, 'LN');
insert into IMPLSALDOCTB values (#, 2, 0, 70, '2023-12-31', -1, 130, 'LN');
insert into TABELACTBFIS (CODIGOEMPRESA, CODIGOTABCTBFIS) values (#, 1);
insert into TABELACTBFISLCTOCTB (CODIGOEMPRESA, CODIGOTABCTBFIS, SEQ, CONTACTB) values (#, 1, 1, 80);
insert into FUNCCONTRATO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAADM) values (#, 1, '202#-01-01');
insert into FUNCCONTRATOPRE values (#, 2);
insert into FUNCLOCAL (CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB) values (#, 1, '2023-01-01', 2);
insert into PERIODOCALCULO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOTIPOCALC, COMPET) values (#, #, 1, '2024-01-01');
insert into PERIODOCALCULO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOTIPOCALC, COMPET, CODIGOPERCALCCOMPL) values (#, 3, 1 + #, '2024-01-01', #);
insert into FUNCPERCALCULO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, DATALOCAL) values (#, #, 1, '2023-01-01');
insert into CALCULOEVENTO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, REFEREVENTO) values (#, #, 1, 1, #20);
insert into ESOCIALTRANSACAO (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO) values (#, 1);
insert into ESOCIALTRANSACAO (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, CODIGOESOCIALTRANSACAORETIF) values (#, 2, 1);
insert into PATRIMONIOOBJCTB (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB, CODIGOESTAB) values (#, 2, 2);
insert into PATRIMONIOOBJCTB (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB, CODIGOESTAB, CODIGOPATRIMONIOOBJCTBORI) values (#, 1, 1, 2);
insert into PATBEM (CODIGOBEM, CODIGOEMPRESA, CHAVELCTOFISENT, NUMEROBEM) select #00 + CODIGOESTAB, #, 2, CODIGOESTAB from ESTAB where CODIGOEMPRESA = #;
insert into PATBEMCONTACONTABIL (CODIGOBEMCONTACONTABIL, CODIGOBEM, CODIGOEMPRESA, CODIGOESTAB, CONTACTB)
    select CODIGOBEM, CODIGOBEM, #, NUMEROBEM, 90 from PATBEM where CODIGOEMPRESA = #;
insert into PATCREDITODACON (CODIGOBEM, CODIGOESTAB, PERIODO) select CODIGOBEM, NUMEROBEM, '2024-01-01' from PATBEM where CODIGOEMPRESA = #;
insert into LCTOBEM (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOBEM, CODIGOBEM) select #, NUMEROBEM, 1, CODIGOBEM from PATBEM where CODIGOEMPRESA = #;
insert into PATTABELACTB (CODIGOEMPRESA, CONTACTB) values (#, 80);
insert into PATTABELACTBLCTO (CODIGOEMPRESA, CONTACTB, SEQ, CONTACTBLCTO) values (#, 80, 1, 90);
insert into PATTABELACTBLCTOCTB (CODIGOEMPRESA, CODIGOBEM, CONTACTB, SEQ, CHAVELCTOCTB, VALOR) values (#, #01, 80, 1, 6, #06);
insert into CONTATOPELVOINTEGRADO (TIPOCONTATO, CHAVESLOCAIS, IDCONTATO) values ('ESTAB', '#;2', 'c#');
)";

/// An office with those two companies. After each test every reference has its row, and every balance equals its entries.
class DuasEmpresas : public EscritorioContabil {
protected:
    // The order matters: the company scripts select from PESSOA and ESTAB and use currency 50 and
    // history 1, so those rows go in first. Person 7 thereby gets account 70, 8 gets 80 and 9 gets
    // 90. The commit closes the transaction that Conferir would otherwise find open.
    void SetUp() override
    {
        EscritorioContabil::SetUp();
        Estrutura();
        TnTransacao transacao;
        CriarEmpresa(2);
        Script(R"(insert into MOEDA (CODIGOMOEDA, NOMEMOEDA) values (50, 'Dólar');
                  insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (1, 'Pago a [x] em [y]');)");
        for (const int pessoa : {7, 8, 9})
            Pessoa(pessoa);
        // The replacement is plain text, so a hash beside digits makes a longer number. For
        // company 2, #01 becomes 201, 1 + # gives 3 and 10 * # gives 20. Product COMUM is thus 2
        // in one company and 3 in the other, while product 1 is a different thing in each.
        for (const int empresa : {1, 2}) {
            CriarEstabelecimento(empresa, 2);
            Script(QString(ScriptDaEmpresa).replace('#', QString::number(empresa)));
        }
        transacao.Commit();
    }
    void TearDown() override
    {
        // The last process is let go before the check for open transactions. That check reads the
        // database, so it comes before the base class tears down.
        processo.reset();
        Conferir(nDMConexao);
        EscritorioContabil::TearDown();
    }

    static void Script(const QString &script, TnDMConexao &conexao = nDMConexao)
    {
        // Commands run one by one in the order written. Cutting at every semicolon would not do,
        // as ScriptDaEmpresa has one inside a quoted value, '#;2'.
        for (const QString &comando : SepararComandos(script))
            conexao.ExecutarSQLDireto(comando);
    }
    static void Pessoa(int64_t codigo, const Variant &inscricao = {}, int tipo = 2, const Variant &estadual = {}, int sequencia = 1)
    {
        InsertRegistro("PESSOA", "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, INSCRESTAD, SEQUENCIA",
                       {codigo, QString("P%1").arg(codigo), tipo, inscricao, "SC", estadual, sequencia});
    }
    static std::string Ler(const QString &sql) { return Linhas(sql).toStdString(); }

    /// Runs a process and answers its messages, then why it failed.
    std::string Rodar(const char *classe, const Valores &parametros, std::initializer_list<QString> ditas = {}, bool comForm = false)
    {
        processo = ExigirDMNovo<TnDMPowerParam>(classe);
        if (comForm)
            processo->CriarForm();
        for (const auto &[nome, valor] : parametros)
            processo->Param(nome) = valor;
        return Fazer([&] { processo->Executar(); }, ditas);
    }
    // Carries out an action with the given answers waiting in respostas. Messages a and b followed
    // by a failure c give a|b!c, so a text that ends with the closing message also shows that no
    // Exception was caught. The messages are read from processo, so Rodar has to come first. An
    // answer left unused fails the test, as an expected question was not asked.
    std::string Fazer(const std::function<void()> &acao, std::initializer_list<QString> ditas = {})
    {
        respostas.Fila = ditas;
        QString falha;
        try {
            acao();
        } catch (const Exception &erro) {
            falha = '!' + erro.Message();
        }
        EXPECT_TRUE(respostas.Fila.empty()) << falha.toStdString();
        QStringList linhas = processo->Mensagens.Texto().split('\n', Qt::SkipEmptyParts);
        // The elapsed time differs from run to run and would spoil exact comparisons.
        linhas.removeIf([](const QString &linha) { return linha.startsWith("Tempo decorrido: "); });
        return (linhas.join('|') + falha).toStdString();
    }
    // The cast is to a reference, so it throws std::bad_cast if the last process is not a
    // TnDMPowerParamGrid.
    TnClientDataSet &Grade() const { return dynamic_cast<TnDMPowerParamGrid &>(*processo).nClientDataSet; }
    std::string NaGrade(const QString &campos) const
    {
        QStringList linhas;
        Grade().ForEach([&] {
            QStringList valores;
            for (const QString &campo : campos.split(' '))
                valores << Grade()[campo].AsString();
            linhas << valores.join(',');
        });
        return linhas.join("; ").toStdString();
    }

    // The connection is a parameter, so another database can be held to the same rules. A process
    // that switches one of these triggers off must have it active again by the end, and must leave
    // no transaction open.
    void Conferir(TnDMConexao &conexao) const
    {
        EXPECT_FALSE(conexao.InTransaction());
        for (const char *gatilho : {GatilhosDosSaldos, "ESOCIALTRANSACAOBD"})
            EXPECT_TRUE(GatilhoAtivo(gatilho, conexao)) << gatilho;
        ConferirReferencias(conexao);
        ConferirSaldos(conexao);
    }

    // Turns off the whole of ConferirReferencias, for codes within texts as well as for columns;
    // the balances are still checked.
    bool comOrfaos = false; ///< the test itself has made references that lead nowhere
    TnDMPtr<TnDMPowerParam> processo;

private:
    /// Every test starts with the same one, so that it is read once.
    struct TnEstrutura {
        TnGrafoTabelas Grafo;
        std::vector<TnRelacao> Referencias;
    };
    static const TnEstrutura &Estrutura()
    {
        // Filled by the first call and shared by every later test in the run, which holds as long
        // as they all have the same tables. SetUp calls it before opening its transaction.
        static const TnEstrutura estrutura = [] {
            TnEstrutura lida;
            // The relations loop knows no other masters than these: a table referring to one that
            // is missing from the list goes unchecked there.
            for (const char *mestre : {"EMPRESA", "ESTAB", "PESSOA", "PLANOESPEC", "PRODUTO", "LCTOFISENT", "LCTOFISSAI", "LCTOCTB",
                                       "DUPLICATAENT", "IMPRESSORAFISCAL", "PERIODOCALCULO", "FUNCPERCALCULO", "ESOCIALTRANSACAO", "PATBEM",
                                       "PATBEMCONTACONTABIL", "PATTABELACTBLCTO", "PATRIMONIOOBJCTB"})
                std::ranges::copy(lida.Grafo.Referencias(mestre), std::back_inserter(lida.Referencias));
            return lida;
        }();
        return estrutura;
    }

    /// Asked of the server in one go: there are hundreds of tables, and nearly all are empty.
    static QStringList ComLinhas(TnDMConexao &conexao)
    {
        // Returns the name of each table with a row, leaving out system tables and views. TEM must
        // go back to 0 every time: execute statement leaves the variable alone when no row comes,
        // so an empty table after a full one would be listed too.
        TnSQLPreparado tabelas = conexao.Preparar(R"(
            execute block returns (NOME varchar(31)) as declare TEM integer; begin
                for select trim(RDB$RELATION_NAME) from RDB$RELATIONS where RDB$SYSTEM_FLAG = 0 and RDB$VIEW_BLR is null into NOME do begin
                    TEM = 0;
                    execute statement 'select first 1 1 from ' || NOME into TEM;
                    if (TEM = 1) then suspend;
                end
            end)");
        QStringList nomes;
        for (tabelas.Abrir(); tabelas.Buscar();)
            nomes << tabelas.Valor().AsString();
        // The fixture creates companies, so EMPRESA must be listed. With an empty list the caller
        // would skip its loops and pass without having looked at those tables.
        EXPECT_TRUE(nomes.contains("EMPRESA"));
        return nomes;
    }

    void ConferirReferencias(TnDMConexao &conexao) const
    {
        if (comOrfaos)
            return;
        const auto &[grafo, referencias] = Estrutura();
        // Counts the rows whose condition holds but whose master is missing. Where the condition
        // fails, the case gives null, and null = 0 is not true, so the row is passed over. A
        // person code 7 without its row in PESSOA gives 0 = 0 and is counted. The master goes into
        // the from clause as it stands, so a query in parentheses will do.
        const auto orfaos = [&](const QString &tabela, const QString &condicao, const QString &mestre, const QStringList &pares) {
            EXPECT_EQ(
                PegarQtdRegistro(
                    tabela,
                    QString("case when %1 then (select count(*) from %2 M where %3) end = 0").arg(condicao, mestre, pares.join(" and ")),
                    {}, conexao),
                0)
                << tabela.toStdString() << " -> " << mestre.toStdString();
        };
        const QStringList comLinhas = ComLinhas(conexao);
        for (const TnRelacao &relacao : referencias) {
            QStringList pares;
            for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
                pares << QString("M.%1 = %2.%3").arg(relacao.ColunasMestre[i], relacao.Tabela, relacao.Colunas[i]);
            // An empty table can have no orphans. A reference of several columns is checked when
            // each of them is filled; one null among them and the row counts as referring to
            // nothing.
            if (comLinhas.contains(relacao.Tabela))
                orfaos(relacao.Tabela, relacao.Colunas.join(" is not null and ") + " is not null", relacao.Mestre, pares);
        }
        for (const TnTextoComCodigo &texto : TextosComCodigo()) {
            QStringList pares;
            for (const QString &coluna : grafo.Chave(texto.Mestre))
                pares << QString("M.%1 = %2").arg(coluna, texto.Valor(coluna));
            // Rows in ARQUIVOMORTO turn off these text checks for the whole database, while the
            // column checks above still apply.
            if (comLinhas.contains(texto.Tabela) && !comLinhas.contains("ARQUIVOMORTO")
                && PegarTemRegistro(texto.Tabela, texto.Candidatas(), {}, conexao))
                orfaos(texto.Tabela, texto.Condicao(), texto.Mestre, pares);
        }
        // PATCREDITODACON is matched by asset and branch, and the company comes from the asset:
        // 101 belongs to company 1, so its credit must name a branch of company 1. The condition 0
        // = 0 takes in every row.
        orfaos("PATCREDITODACON", "0 = 0", "(select CODIGOBEM, CODIGOESTAB from PATBEM join ESTAB using (CODIGOEMPRESA))",
               {"M.CODIGOBEM = PATCREDITODACON.CODIGOBEM", "M.CODIGOESTAB = PATCREDITODACON.CODIGOESTAB"});
    }

    // Puts the balances and their entries, with the sign turned, into one list and expects each
    // company, branch and account to add up to 0. A credit of 102 stands as -102 in the balance
    // and +102 from the entry. Being a union and not a join, the list also shows a balance without
    // entries, or entries without a balance.
    static void ConferirSaldos(TnDMConexao &conexao)
    {
        // The sign is turned here as well: a nature of 1 with 100 goes in as -100 and cancels a
        // debit balance of 100.
        const QString implantados = "union all select CODIGOEMPRESA, CODIGOESTAB, CONTACTB, -NATUREZASALDO * VALORSALDO from IMPLSALDOCTB";
        // An entry counts in currency only where its company and branch have a functional currency
        // on its date. Elsewhere it counts as 0, so its VALORLCTOMOEDA must not have reached the
        // balance.
        const QString naMoeda = "iif(exists (select 1 from CARREGARMOEDAFUNCIONAL(L.CODIGOEMPRESA, L.CODIGOESTAB, L.DATALCTOCTB) "
                                "where CODIGOMOEDA is not null), VALORLCTOMOEDA, 0)";
        for (const QString tabela : {"SALDOCTB", "SALDOCTBMENSAL", "SALDOCTBMENSALHIST", "SALDOCTBMOEDA", "SALDOCTBMOEDAMENSAL"}) {
            // Monthly tables are compared by their totals, not month by month. Opening balances
            // are added for SALDOCTB and SALDOCTBMENSAL; the history and currency tables are held
            // to the entries alone.
            const QString diferencas =
                QString(
                    "(select E from (select CODIGOEMPRESA E, CODIGOESTAB B, CONTACTB C, VALORDEB - VALORCRED V from %1 "
                    "union all select CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB, -%2 from LCTOCTB L "
                    "union all select CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, %2 from LCTOCTB L %3) group by E, B, C having sum(V) <> 0) D")
                    .arg(tabela, tabela.contains("MOEDA") ? naMoeda : "VALORLCTOCTB",
                         tabela.contains("MOEDA") || tabela.endsWith("HIST") ? "" : implantados);
            EXPECT_EQ(PegarQtdRegistro(diferencas, {}, {}, conexao), 0) << tabela.toStdString();
        }
    }
};
