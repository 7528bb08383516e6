// Accounting entries are stored and a month's balances are read while the books grow; prints each step and its milliseconds.
// Links: ledgerentries
// Opens: realtydict ledgerdesk
#include "medir.h"
#include "nBancoNovo.h"
#include "nClasses.h"
#include "nCtbDMLctoCtb_U.h"
#include "nDMPowerParamGrid.h"
#include "nExcecoes.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QApplication>
#include <ctime>

namespace {

// Fills the books of one company batch by batch and checks that neither storing entries nor
// reading balances slows down as they grow. Ten batches go through the registry, each timed by the
// wall clock and by the processor's clock; halfway, a month's balances are read for the first
// time. SQL then multiplies the stored entries by five and the same month is read again. The order
// counts, because each step measures the books as the steps before it left them.
constexpr int Contas = 200, Dias = 120, Lote = 10'000, Primeiros = 10 * Lote;

void Executar(const QString &sql, const VariantList &valores = {}) { nDMConexao.ExecutarSQLDireto(sql, valores); }

void CriarLivros()
{
    Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (1, 'Primeira')");
    Executar("update or insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) values ('SC', 1, 1, 'Blumenau')");
    Executar("update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')");
    Executar("insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, "
             "SIGLAESTADO, CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST) values (1, 1, "
             "'Matriz', 'Matriz', 'Matriz', 2, '11.222.333/0001-81', 'SC', 1, 1, 'XV', '2020-01-01', '2020-01-01', '2020-01-01')");
    Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC) values (1, '2024-01-01', '2024-12-31')");
    Executar("insert into CFGPLANOESPEC (CODIGOEMPRESA, NATURGRUPO1, TIPOGRUPO1) values (1, 1, 1)");
    // Round 0 creates account 201 with classification 1 and type 1, above the others; round 7
    // creates account 7 with classification 1.7 and type 2. That makes Contas + 1 accounts, the
    // number of rows LerMarco expects.
    for (int conta = 0; conta <= Contas; ++conta)
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (1, ?, ?, 'Conta', ?)",
                 {conta ? conta : Contas + 1, conta ? QString("1.%1").arg(conta) : QString("1"), conta ? 2 : 1});
    Selecao().SetParam("CodigoEmpresa", 1);
    Selecao().SetParam("CodigoEstab", 1);
    Selecao().SetParam("DataLctoCtb_MAIORIGUAL", EncodeDate(2024, 1, 1));
    Selecao().SetParam("DataLctoCtb_MENORIGUAL", EncodeDate(2024, 12, 31));
}

/// Through the registry, as an import does. Any 24,000 in a row touch every account on every day. Adds up what the audit log takes.
double Lancar(int primeiro, double &log)
{
    const auto cadastro = ExigirDMNovo<nCtbDMLctoCtb_U::TnCtbDMLctoCtb>("TnCtbDMLctoCtb");
    // The handler already in place is captured before it is replaced and is still called, so the
    // entries are stored as usual and only its share of the time is added to log.
    cadastro->nClientDataSet.AfterUpdateRecord = [&log, registrar = cadastro->nClientDataSet.AfterUpdateRecord](TnDelta &linha) {
        const auto inicio = std::chrono::steady_clock::now();
        registrar(linha);
        log += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - inicio).count();
    };
    return Medir(qPrintable(QString("store %1 entries after %2").arg(Lote).arg(primeiro)), [&] {
        cadastro->SetImportacao(true);
        cadastro->nClientDataSetOpen();
        TnClientDataSet &dados = cadastro->nClientDataSet;
        TnTransacao transacao;
        for (int i = primeiro; i < primeiro + Lote; ++i) {
            dados.Append();
            dados["CODIGOESTAB"] = 1;
            // The day moves on after every 200 entries and starts over after 120 days: entry
            // 23,999 falls on day 119, entry 24,000 on 1 January again.
            dados["DATALCTOCTB"] = EncodeDate(2024, 1, 1) + i / Contas % Dias;
            dados["CONTACTBDEB"] = i % Contas + 1;
            // Shifted by one from the debit, so the two accounts always differ: entry 199 debits
            // account 200 and credits account 1.
            dados["CONTACTBCRED"] = (i + 1) % Contas + 1;
            dados["VALORLCTOCTB"] = 10;
            dados.Post();
        }
        transacao.Commit();
    });
}

/// The first 100,000 once more, past the registry.
void Repetir(int vez)
{
    // The limit on the key leaves out the copies of earlier rounds; without it the second round
    // would copy 200,000 entries instead of 100,000. Adding a million per round keeps the new keys
    // apart.
    Executar(
        "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, DATAHORALCTOCTB) "
        "select 1, CHAVELCTOCTB + cast(? as integer), 1, DATALCTOCTB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, DATAHORALCTOCTB from LCTOCTB "
        "where CODIGOEMPRESA = 1 and CHAVELCTOCTB < 1000000",
        {vez * 1'000'000});
}

double LerMarco(int lancamentos)
{
    const auto saldos = ExigirDMNovo<TnDMPowerParamGrid>("TnCtbDPGerarSaldoCtbIndividual");
    saldos->Param("pDataInicial") = EncodeDate(2024, 3, 1);
    saldos->Param("pDataFinal") = EncodeDate(2024, 3, 31);
    saldos->Executar(); // the first reader clears away the old versions of the balances
    const double tempo = Medir(qPrintable(QString("balances of one month over %1 entries, 10 times").arg(lancamentos)), [&] {
        for (int i = 0; i < 10; ++i)
            saldos->Executar();
    });
    // Checked after the timing, so that a quick but incomplete answer isn't taken for a good one.
    if (saldos->nClientDataSet.RecordCount() != Contas + 1
        || ExecutarSQL("select count(*) from LCTOCTB")->Fields(0).AsInteger() != lancamentos)
        throw Exception(QString("Resultado errado: %1 contas").arg(saldos->nClientDataSet.RecordCount()));
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    QApplication programa(quantos, argumentos);
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        for (const char *pacote : {"realtydict", "ledgerdesk"})
            AbrirPacote(QString(pacote));
        CriarLivros();
        double log = 0, poucos = 0;
        std::vector<double> lotes; // the processor's time: how long the disk takes depends on whatever else the machine does
        const auto lancar = [&](int feitos) {
            const std::clock_t inicio = std::clock();
            const double tempo = Lancar(feitos, log);
            // These are clock ticks, not milliseconds, which is enough because they are only
            // divided by each other.
            lotes.push_back(double(std::clock() - inicio));
            return tempo;
        };
        const double primeiros = lancar(0);
        // Has to come before the next batch, since log goes on adding up while primeiros covers
        // the first batch alone.
        Razao("the audit log of the entries against the rest of them", log, primeiros - log, 0.8);
        for (int feitos = Lote; feitos < Primeiros; feitos += Lote) {
            // Primeiros / 2 must stay a multiple of Lote, or the loop never meets it and poucos
            // remains 0 as the divisor of the last ratio.
            if (feitos == Primeiros / 2)
                poucos = LerMarco(feitos);
            lancar(feitos);
        }
        const auto melhorDeTres = [](auto de) { return *std::min_element(de, de + 3); };
        // A month's totals outgrow the pages of a young book once, which costs a fifth more from then on; after 200,000 it is no more.
        Razao("the last entries against the first", melhorDeTres(lotes.end() - 3), melhorDeTres(lotes.begin()), 1.4);
        for (int vez = 1; vez < 5; ++vez)
            Repetir(vez);
        // Four copies of 100,000 beside the originals make 500,000, ten times the 50,000 behind
        // poucos.
        Razao("balances over ten times the entries", LerMarco(5 * Primeiros), poucos, 1.2);
    });
}
