/*
 * Upgrades a database through TnDMConvBase: new columns and tables, then the balance procedures
 * and triggers, and last the balances themselves. Projeto_Contabil runs the steps in a fixed
 * order, because the last one writes routines that read or watch tables of earlier ones. Structure
 * is changed outside EmTransacao, in steps that can be gone over again after a failure. The
 * balances are moved within one transaction, together with a row in VERSAO that keeps a later run
 * from moving them twice.
 */
#include "nConvMoedaFuncional_U.h"
#include "nConvSaldosSQL.h"
#include "nDMConvBase.h"
#include "nUtil.h"

using namespace nConvSaldosSQL;

namespace nConvMoedaFuncional_U {

namespace {

struct TnColuna {
    QString Nome;
    TnFieldType Tipo;
    int Tamanho = 0, Decimais = 0;
    bool Obrigatoria = true;
};
using TnColunas = QList<TnColuna>;

TnColuna Codigo(const char *nome, bool obrigatorio = true) { return {nome, ftSmallint, 0, 0, obrigatorio}; }
TnColuna Conta(const char *nome, bool obrigatoria = true) { return {nome, ftFMTBcd, 10, 0, obrigatoria}; }
TnColuna Valor(const char *nome) { return {nome, ftFMTBcd, 14, 2}; }
const TnColuna Empresa = Codigo("CODIGOEMPRESA"), Estab = Codigo("CODIGOESTAB"), Livro{"TIPOLANCAMENTO", ftString, 2};

// CamposRef stays empty where the referenced table uses the same column names; the zeroing table
// needs it, since its CONTACTBCRED points to CONTACTB of PLANOESPEC.
struct TnReferencia {
    QString Campos, Tabela, CamposRef;
};
const TnReferencia AoEstab{"CODIGOEMPRESA, CODIGOESTAB", "ESTAB"}, AConta{"CODIGOEMPRESA, CONTACTB", "PLANOESPEC"},
    AMoeda{"CODIGOMOEDA", "MOEDA"}, AoHistorico{"CODIGOHISTCTB", "HISTORICOCTB"};
using TnReferencias = std::initializer_list<std::pair<const char *, TnReferencia>>;

/// Its first columns are its key.
void CriarTabela(TnDMConvBase &conv, const QString &tabela, const TnColunas &chave, const TnColunas &outras, TnReferencias referencias)
{
    // Columns and key are declared only when CTIniciar answers true. The references are requested
    // on either path, so a run that stopped between a table and its constraints gets them the next
    // time.
    if (conv.CTIniciar(tabela)) {
        QString nomes;
        for (const TnColuna &coluna : chave + outras)
            conv.CTCampo(coluna.Nome, coluna.Tipo, coluna.Tamanho, coluna.Decimais, coluna.Obrigatoria);
        for (const TnColuna &coluna : chave)
            Add(nomes, coluna.Nome, ", ");
        conv.CTFinalizar(nomes);
    }
    for (const auto &[nome, referencia] : referencias)
        conv.CriarCONSTRAINTS(tabela, nome, referencia.Campos, referencia.Tabela, referencia.CamposRef);
}

// Runs the steps as a unit: an exception undoes them and goes on to the caller, while an early
// return inside the steps still ends in a commit.
void EmTransacao(TnDMConvBase &conv, const std::function<void()> &passos)
{
    conv.StartTransaction();
    try {
        passos();
        conv.Commit();
    } catch (...) {
        conv.RollBack();
        throw;
    }
}

// Reconnects, so it belongs outside a transaction; MigrarSaldos, which runs inside one, reports
// through IncProgresso instead.
void Comecar(TnDMConvBase &conv, const QString &texto)
{
    conv.IncProgresso(texto);
    conv.Reconectar(10, false);
}

void CriarTabelasDeSaldos(TnDMConvBase &conv)
{
    Comecar(conv, "Criando Tabelas de Saldos Contábeis...");
    // The key starts with company, establishment, account and date. What chave adds splits an
    // account's day further: SALDOCTBMOEDA has a row for each book and currency.
    const auto saldos = [&](const char *tabela, const TnColunas &chave, TnReferencias referencias) {
        CriarTabela(conv, tabela, TnColunas{Empresa, Estab, Conta("CONTACTB"), {"DATASALDO", ftDate}} + chave,
                    {Valor("VALORDEB"), Valor("VALORCRED")}, referencias);
    };
    CriarTabela(conv, "EMPRESASALDOCTBHIST", {Empresa}, {{"QTDLCTOCTB", ftInteger}},
                {{"FKEMPRESASALDOCTBHISTEMPRESA", {"CODIGOEMPRESA", "EMPRESA"}}});
    saldos("SALDOCTBMENSALHIST", {Livro, Codigo("CODIGOHISTCTB")},
           {{"FKSALDOCTBMENSALHISTESTAB", AoEstab},
            {"FKSALDOCTBMENSALHISTORICOCTB", AoHistorico},
            {"FKSALDOCTBMENSALHISTPLANOESPEC", AConta}});
    saldos("SALDOCTBMOEDA", {Livro, Codigo("CODIGOMOEDA")},
           {{"FKSALDOCTBMOEDAESTAB", AoEstab}, {"FKSALDOCTBMOEDAMOEDA", AMoeda}, {"FKSALDOCTBMOEDAPLANOESPEC", AConta}});
    saldos("SALDOCTBMOEDAMENSAL", {Livro, Codigo("CODIGOMOEDA")},
           {{"FKSALDOCTBMOEDAMENSALESTAB", AoEstab}, {"FKSALDOCTBMOEDAMENSALMOEDA", AMoeda}, {"FKSALDOCTBMOEDAMENSALPLANOESP", AConta}});
    saldos("SALDOCTBSOCIETARIO", {}, {{"FKSALDOCTBSOCESTAB", AoEstab}, {"FKSALDOCTBSOCPLANOESPEC", AConta}});
    saldos("SALDOCTBSOCIETARIOMENSAL", {}, {{"FKSALDOCTBSOCMENSALESTAB", AoEstab}, {"FKSALDOCTBSOCMENSALPLANOESPEC", AConta}});
    for (const auto &[tabela, posicao] : {std::pair("LCTOCTB", 14), {"LCTOCTBEXCLUIDO", 15}}) {
        conv.CriarCampo(tabela, "COTACAOMOEDA", ftFMTBcd, 15, 8, posicao);
        conv.CriarCampo(tabela, "VALORLCTOMOEDA", ftFMTBcd, 14, 2, posicao + 1);
    }
    // The old key lacks the book and would refuse an 'LS' row beside the 'LN' row of the same
    // account and day, so it goes before the column arrives. Rows already there become 'LN', which
    // MigrarSaldos counts on when it adds the other books.
    for (const QString tabela : {"SALDOCTB", "SALDOCTBMENSAL"}) {
        if (!conv.TabelaCampoExiste(tabela, "TIPOLANCAMENTO"))
            conv.DeletarPRIMARYKEY(tabela, "PK" + tabela);
        // Both leave alone what is there, and finish what a failed run began.
        conv.CriarCampo(tabela, "TIPOLANCAMENTO", ftString, 2, 0, 5, true,
                        "update " + tabela + " set TIPOLANCAMENTO = 'LN' where TIPOLANCAMENTO is null");
        conv.CriarPRIMARYKEY(tabela, "PK" + tabela, "CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO");
    }
}

void RefazerProceduresEGatilhos(TnDMConvBase &conv)
{
    const TnRotinasSaldo rotinas = RotinasDeSaldo(conv.PegarTipoCon());
    Comecar(conv, "Removendo trigger Saldos Contábeis...");
    // TnRedator names its triggers on implanted balances IMPLSALDOCTBAIAU and IMPLSALDOCTBBUBD, so
    // the loop over the new names would leave these four behind. Triggers are dropped before the
    // procedures they call, and created after them.
    for (const char *antigo : {"IMPLSALDOCTBAI", "IMPLSALDOCTBAU", "IMPLSALDOCTBBD", "IMPLSALDOCTBBU"})
        conv.DeletarTRIGGER(antigo);
    for (const TnRotina &gatilho : rotinas.Gatilhos)
        conv.DeletarTRIGGER(gatilho.Nome);

    Comecar(conv, "Removendo procedures Saldos Contábeis...");
    for (auto rotina = rotinas.Procedures.rbegin(); rotina != rotinas.Procedures.rend(); ++rotina) { // callers first
        // CARREGARMOEDAFUNCIONAL is written as a function for Oracle and SQL Server. Its DROP is
        // plain SQL, which fails when there is nothing to drop, hence the question first.
        if (!rotina->Texto.startsWith("CREATE FUNCTION"))
            conv.DeletarProcedure(rotina->Nome);
        else if (conv.ProcedureExiste(rotina->Nome))
            conv.ExecutarSQL("DROP FUNCTION " + rotina->Nome);
    }
    Comecar(conv, "Criando Procedures Saldos Contábeis...");
    for (const TnRotina &rotina : rotinas.Procedures)
        conv.ExecutarSQL(rotina.Texto);
    Comecar(conv, "Criando trigger Saldos Contábeis...");
    for (const TnRotina &gatilho : rotinas.Gatilhos)
        conv.ExecutarSQL(gatilho.Texto);
}

/// The earlier balances had the corporate amounts within the normal ones, and the fiscal ones in tables of their own.
void MigrarSaldos(TnDMConvBase &conv)
{
    const auto passo = [&](const QString &texto, const QString &sql) {
        conv.IncProgresso("Transição de Saldos Contábeis: " + texto + "...");
        conv.ExecutarSQL(sql);
    };
    const QString chave = "CODIGOEMPRESA, CODIGOESTAB, CONTACTB", colunas = chave + ", DATASALDO, VALORDEB, VALORCRED";
    // Adds up origem by account and date. With PrimeiroDia as the date, debits of 100 on 5 March
    // and 50 on 20 March become one row of 150 dated 1 March.
    const auto somar = [&](const QString &tabela, const QString &data, const QString &origem) {
        passo("Calculando [" + tabela + "]",
              QString("insert into %1 (%2) select %3, %4, sum(VALORDEB), sum(VALORCRED) from %5 C group by %3, %4")
                  .arg(tabela, colunas, chave, data, origem));
    };
    // Rebuilds the corporate part from its sources: an entry counts once for each account it has,
    // and an implanted balance in reais goes to credit when NATUREZASALDO is -1, otherwise to
    // debit. The monthly table is summed from this one, so this one is filled first.
    somar(
        "SALDOCTBSOCIETARIO", "DATASALDO",
        "(select CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB CONTACTB, DATALCTOCTB DATASALDO, VALORLCTOCTB VALORDEB, 0 VALORCRED from LCTOCTB "
        "where TIPOLANCAMENTO = 'LS' and CONTACTBDEB is not null "
        "union all select CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, DATALCTOCTB, 0, VALORLCTOCTB from LCTOCTB where TIPOLANCAMENTO = 'LS' and CONTACTBCRED is not null "
        "union all select CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, case when NATUREZASALDO = -1 then 0 else VALORSALDO end, "
        "case when NATUREZASALDO = -1 then VALORSALDO else 0 end from IMPLSALDOCTB where TIPOLANCAMENTO = 'LS' and CODIGOMOEDA = 0)");
    somar("SALDOCTBSOCIETARIOMENSAL", PrimeiroDia(conv.PegarTipoCon(), "C.DATASALDO"), "SALDOCTBSOCIETARIO");

    // %1 is nothing for the daily tables, MENSAL for the monthly ones.
    const QString societario =
        " from SALDOCTBSOCIETARIO%1 C where C.CODIGOEMPRESA = SALDOCTB%1.CODIGOEMPRESA and C.CODIGOESTAB = SALDOCTB%1.CODIGOESTAB "
        "and C.CONTACTB = SALDOCTB%1.CONTACTB and C.DATASALDO = SALDOCTB%1.DATASALDO)";
    const QString transferir = "insert into SALDOCTB%1 (" + colunas + ", TIPOLANCAMENTO) select " + colunas;
    // The order matters. A normal balance of 500 that contains 200 of corporate entries drops to
    // 300, and the 200 then come back as an 'LS' row. The update does not test the book, so after
    // the transfer it would also match that 'LS' row, reduce it to 0 and let the last step delete
    // it. The last step clears rows whose amounts were corporate alone.
    const std::pair<QString, QString> passos[] = {
        {"Atualizando",
         "update SALDOCTB%1 set VALORDEB = VALORDEB - (select C.VALORDEB" + societario + ", VALORCRED = VALORCRED - (select C.VALORCRED"
             + societario + " where exists (select 1" + societario},
        {"Transferindo Saldo Societário", transferir + ", 'LS' from SALDOCTBSOCIETARIO%1"},
        {"Transferindo Saldo Fiscal", transferir + ", 'LF' from SALDOCTBFIS%1"},
        {"Removendo Contas Saldo Zero", "delete from SALDOCTB%1 where VALORDEB = 0 and VALORCRED = 0"}};
    for (const auto &[texto, sql] : passos)
        for (const QString periodo : {"", "MENSAL"})
            passo(texto + " [SALDOCTB" + periodo + "]", sql.arg(periodo));
    // The date is a column name in the insert list, and the first of the month in the select and
    // its grouping. Entries whose history code is null or 0 are left out, as TnRedator's history
    // procedures leave them out, so that later subtractions find what was summed here.
    const QString porHistorico = chave + ", %1, TIPOLANCAMENTO, CODIGOHISTCTB";
    passo("Saldo por Histórico [SALDOCTBMENSALHIST]",
          QString(
              "insert into SALDOCTBMENSALHIST (%1, VALORDEB, VALORCRED) select %2, sum(VALORDEB), sum(VALORCRED) from ("
              "select CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB CONTACTB, DATALCTOCTB, TIPOLANCAMENTO, CODIGOHISTCTB, VALORLCTOCTB VALORDEB, "
              "0 VALORCRED from LCTOCTB where CONTACTBDEB is not null and CODIGOHISTCTB <> 0 union all "
              "select CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, DATALCTOCTB, TIPOLANCAMENTO, CODIGOHISTCTB, 0, VALORLCTOCTB "
              "from LCTOCTB where CONTACTBCRED is not null and CODIGOHISTCTB <> 0) C group by %2")
              .arg(porHistorico.arg("DATASALDO"), porHistorico.arg(PrimeiroDia(conv.PegarTipoCon(), "C.DATALCTOCTB"))));
}

}

void Projeto_Contabil(TnDMConvBase &conv)
{
    // Jqx_917187 has to come last: CARREGARMOEDAFUNCIONAL reads OPCAOMOEDAFUNCIONAL from
    // Jqx_915944, and the zeroing triggers sit on ZERAMENTOCTBMOEDA from Jqx_932515.
    for (const auto passo : {Jqx_915090, Jqx_915944, Jqx_915357, Jqx_917662, Jqx_928823, Jqx_932515, Jqx_917187})
        passo(conv);
}

void Jqx_915090(TnDMConvBase &conv)
{
    conv.IncProgresso("Criando o campo CODIGOBCB e SIMBOLOMOEDA na tabela MOEDA...");
    conv.CriarCampo("MOEDA", "SIMBOLOMOEDA", ftString, 10, 0, 10);
    conv.CriarCampo("MOEDA", "CODIGOBCB", ftString, 3, 0, 6);
    if (conv.PegarTipoCon() != MSSQL)
        conv.CriarCONSTRAINTSUnico("MOEDA", "UNQMOEDA", "CODIGOBCB");
    else if (!conv.INDICEExiste("UNQMOEDA")) // there a unique constraint allows only one missing code
        conv.ExecutarSQL("CREATE UNIQUE INDEX UNQMOEDA ON MOEDA (CODIGOBCB) WHERE CODIGOBCB IS NOT NULL");
    Comecar(conv, "Atualizando Código Banco Central Moeda 0...");
    EmTransacao(conv, [&] { conv.ExecutarSQL("UPDATE MOEDA SET CODIGOBCB = '790' WHERE CODIGOMOEDA = 0"); });
}

void Jqx_915944(TnDMConvBase &conv)
{
    Comecar(conv, "Criando Campos tabela OPCAOMOEDAFUNCIONAL...");
    // The start date belongs to the key, so an establishment can change its currency over time. A
    // null DATAFINAL means that the option is still in force; CARREGARMOEDAFUNCIONAL reads it that
    // way.
    CriarTabela(conv, "OPCAOMOEDAFUNCIONAL", {Empresa, Estab, {"DATAINICIAL", ftDate}},
                {{"DATAFINAL", ftDate, 0, 0, false}, Codigo("CODIGOMOEDA")},
                {{"FKOPCAOMOEDAFUNCCFGEMPRESACTB", {"CODIGOEMPRESA", "CFGEMPRESACTB"}},
                 {"FKOPCAOMOEDAFUNCIONALESTAB", AoEstab},
                 {"FKOPCAOMOEDAFUNCIONALMOEDA", AMoeda}});
}

void Jqx_915357(TnDMConvBase &conv)
{
    conv.IncProgresso("Criando o campo VALORCOTACAOVENDA na tabela COTACAO");
    conv.CriarCampo("COTACAO", "VALORCOTACAOVENDA", ftFMTBcd, 15, 8, 4);
}

void Jqx_917662(TnDMConvBase &conv)
{
    conv.IncProgresso("Criando o campo VALORLCTOGERMOEDA na tabela LCTOGER");
    conv.CriarCampo("LCTOGER", "VALORLCTOGERMOEDA", ftFMTBcd, 14, 2, 8);
    conv.CriarCampo("LCTOGEREXCLUIDO", "VALORLCTOGERMOEDA", ftFMTBcd, 14, 2, 10);
}

void Jqx_928823(TnDMConvBase &conv)
{
    conv.IncProgresso("Criando os campos TIPOCOTACAO e COTACAO nas tabelas PLANOPADRAO e PLANOESPEC");
    // Existing accounts get 1 in both mandatory fields. The update takes only nulls, so a repeated
    // run keeps values chosen since.
    for (const char *tabela : {"PLANOESPEC", "PLANOPADRAO"})
        for (const auto &[campo, posicao] : {std::pair("COTACAO", 11), {"TIPOCOTACAO", 10}})
            conv.CriarCampo(tabela, campo, ftSmallint, 0, 0, posicao, true,
                            QString("update %1 set %2 = 1 where %2 is null").arg(tabela, campo));
}

void Jqx_932515(TnDMConvBase &conv)
{
    conv.IncProgresso("Criando Tabelas de Zeramento para Moeda Funcional...");
    // There is no currency column: TnRedator's triggers pass null, and the currency procedures
    // look up the functional one for DATAZERAMENTO.
    CriarTabela(conv, "ZERAMENTOCTBMOEDA", {Empresa, {"CHAVEZERAMENTO", ftInteger}},
                {Estab,
                 {"DATAZERAMENTO", ftDate},
                 Livro,
                 Conta("CONTACTBDEB"),
                 Conta("CONTACTBCRED"),
                 Valor("VALORZERAMENTO"),
                 Codigo("CODIGOHISTCTB", false),
                 {"COMPLHIST", ftString, 300, 0, false},
                 Codigo("CODIGOUSUARIO", false),
                 Conta("TRANSCTBMOEDA", false)},
                {{"FKZERAMENTOCTBMOEDAESTAB", AoEstab},
                 {"FKZERAMENTOCTBMOEDAHISTORICO", AoHistorico},
                 {"FKZERCTBMOEDACTACREDPLANOESPEC", {"CODIGOEMPRESA, CONTACTBCRED", "PLANOESPEC", AConta.Campos}},
                 {"FKZERCTBMOEDACTADEBPLANOESPEC", {"CODIGOEMPRESA, CONTACTBDEB", "PLANOESPEC", AConta.Campos}}});
    CriarTabela(conv, "ZERAMENTOGERMOEDA", {Empresa, Estab, {"DATAZERAGER", ftDate}, Conta("CODIGOCENTROCUSTO"), Conta("CONTACTB")},
                {Codigo("NATURLCTOGER"), Valor("VALORZERAGER")},
                {{"FKZERAMENTOGERMOEDACENTROCUSTO", {"CODIGOEMPRESA, CODIGOCENTROCUSTO", "CENTROCUSTO"}},
                 {"FKZERAMENTOGERMOEDAESTAB", AoEstab},
                 {"FKZERAMENTOGERMOEDAPLANOESPEC", AConta}});
}

void Jqx_917187(TnDMConvBase &conv)
{
    // Tables come first, because the procedures and triggers name them.
    CriarTabelasDeSaldos(conv);
    RefazerProceduresEGatilhos(conv);
    EmTransacao(conv, [&] {
        // An update that changes nothing serves as the question: its row count tells whether the
        // mark exists. The mark is inserted in the same transaction as the balances, so both are
        // kept or neither is.
        if (conv.ExecutarSQL("update VERSAO set DADO = DADO where CHAVE = '1'") > 0) // it was done before
            return;
        MigrarSaldos(conv);
        conv.ExecutarSQL("insert into VERSAO(CHAVE, DADO) values ('1', 1)");
    });
}

}
