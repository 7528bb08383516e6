// Posts a month of 1,000 sales, each to a customer without an account yet, beside bare inserts of their entries; then the next month's,
// when the office has twenty times as many persons and the company ten times as many accounts. DIVISOR=10 runs a tenth of it.

// Links: platform_modules
// Opens: realtydict fiscaldesk
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace {

// An unset variable reads as 0, which max turns into 1, so the full 1000 sales are run; DIVISOR=10
// gives 100. The same number is the measure for persons, accounts and expected entries.
const int Vendas = 1000 / std::max(1, qEnvironmentVariableIntValue("DIVISOR"));
// Has to lie above the codes of both months' customers, which go up to 2 * Vendas.
constexpr int Outros = 1'000'000; ///< codes of persons and accounts that only are there

// Writes the least that posting needs: a company with its accounting year, the groups of customers
// and suppliers, and one posting table that CFOP 5102 sales are entered with.
void CriarEmpresa(TDateTime inicio)
{
    InsertRegistro("MUNICIPIO", "SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC", {"SC", 1, "Blumenau"});
    ExecutarSQLDireto("update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')");
    InsertRegistro("EMPRESA", "CODIGOEMPRESA, NOMEEMPRESA", {1, "Aurora"});
    InsertRegistro(
        "ESTAB",
        "CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, CODIGOMUNIC, "
        "CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST",
        {1, 1, "Aurora", "Aurora", "Aurora", 2, "11.222.333/0001-81", "SC", 1, 1, "XV", inicio, inicio, inicio});
    // The year runs from inicio to the day before its anniversary, 2024-01-01 to 2024-12-31, so
    // both posted months lie within it.
    InsertRegistro("CFGEMPRESACTB", "CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC", {1, inicio, IncMonth(inicio, 12) - 1});
    InsertRegistro("CFGEMPRESAGEM", "CODIGOEMPRESA, USAPESSOACONTACTBAUTO", {1, "1"});
    InsertRegistro("CFGPLANOESPEC", "CODIGOEMPRESA, CLASSIFCLIENTE, CLASSIFFORNEC", {1, "1.2", "2.1"});
    InsertRegistro("CFGESTABFIS", "CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA, DATAINICIALCONTABILIZA", {1, 1, 1, inicio});
    // Accounts 1 and 2 carry the classifications that CFGPLANOESPEC names for customers and
    // suppliers; 31 is the one that the posting table names outright. Only the first element
    // spells out std::tuple, the others take its type.
    for (const auto &[conta, classificacao, tipo] : {std::tuple{1, "1.2", 1}, {2, "2.1", 1}, {31, "3.1", 2}})
        InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA",
                       {1, conta, classificacao, "Conta", tipo});
    InsertRegistro("HISTORICOCTB", "CODIGOHISTCTB, DESCRHISTCTB", {1, "Venda"});
    InsertRegistro("TABELACTBFIS", "CODIGOEMPRESA, CODIGOTABCTBFIS, DESCRTABCTBFIS", {1, 1, "Vendas"});
    // The two sides of an entry. A conta of 0 means that the row names no account and becomes a
    // null below; here that is side 1, whose account has to come from the customer, while side -1
    // has the fixed account 31.
    for (const auto &[seq, lado, conta, origem] : {std::tuple{1, 1, 0, 2}, {2, -1, 31, 1}})
        InsertRegistro("TABELACTBFISLCTOCTB",
                       "CODIGOEMPRESA, CODIGOTABCTBFIS, SEQ, NATURLCTOCTB, CONTACTB, ORIGEMCONTACTB, REGRAVALORLCTOCTB, CODIGOHISTCTB, "
                       "CODIGOESTAB",
                       {1, 1, seq, lado, conta ? Variant(conta) : Variant(), origem, "vlrContabil", 1, 0});
    InsertRegistro("CFOP", "CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, DESCRCFOP, APURAICMS", {1, 1, 5102, "Venda", "1"});
}

// Creates the persons from primeira on, in one transaction of its own.
void CriarPessoas(int primeira, int quantas)
{
    TnTransacao transacao;
    for (int pessoa = primeira; pessoa < primeira + quantas; ++pessoa)
        InsertRegistro("PESSOA", "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO",
                       {pessoa, "Cliente", 2,
                        QString("%1.%2.%3/0001-00").arg(pessoa / 1'000'000, 2).arg(pessoa / 1000 % 1000, 3).arg(pessoa % 1000, 3), "SC"});
    transacao.Commit();
}

// Creates a month's customers and one sale to each. Month 0 takes the codes 1 to 1000, month 1
// those from 1001 to 2000, and the same code serves as person, key and number of the sale, so no
// customer appears twice.
void Vender(int mes, TDateTime dia)
{
    const int primeira = mes * Vendas + 1;
    CriarPessoas(primeira, Vendas);
    TnTransacao transacao;
    for (int venda = primeira; venda < primeira + Vendas; ++venda) {
        InsertRegistro("LCTOFISSAI",
                       "CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, DATALCTOFIS, NUMERONF, CODIGOPESSOA, VALORCONTABIL, CANCELADA",
                       {1, venda, 1, dia, venda, venda, 100, "0"});
        // Ties the sale to posting table 1 of CriarEmpresa, with the full value of 100 under CFOP
        // 5102.
        InsertRegistro("LCTOFISSAICFOP",
                       "CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO, CODIGOESTAB, DATALCTOFIS, "
                       "VALORCONTABILIMPOSTO, CODIGOTABCTBFIS",
                       {1, venda, 5102, 1, 17, 1, dia, 100, 1});
    }
    transacao.Commit();
}

// Posts the month that begins at inicio and returns the time it took; creating the module counts
// as part of it.
double Contabilizar(const char *passo, int mes, TDateTime inicio)
{
    const double tempo = Medir(passo, [&] {
        const auto contabilizar = ExigirDMNovo<TnDMPowerParam>("TnFisDPContabilizacao");
        contabilizar->Param("pCodigoEmpresa") = contabilizar->Param("pCodigoEstab") = 1;
        contabilizar->Param("pDataInicial") = inicio;
        contabilizar->Param("pDataFinal") = EndOfTheMonth(inicio).Data();
        contabilizar->Executar();
    });
    // Each sale makes one entry and those of earlier months stay, so month 1 must end with 2 *
    // Vendas. Anything else in the table, such as rows left by Inserir, would upset the count.
    if (PegarQtdRegistro("LCTOCTB") != Vendas * (mes + 1))
        throw Exception("Faltam lançamentos.");
    return tempo;
}

// Gives the base for the first comparison: as many entries as a month has sales, written with
// nothing worked out.
double Inserir(TDateTime dia)
{
    const double tempo = Medir("bare inserts", [&] {
        TnTransacao transacao;
        for (int i = 1; i <= Vendas; ++i)
            InsertRegistro("LCTOCTB",
                           "CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, CODIGOHISTCTB, COMPLHIST, VALORLCTOCTB, "
                           "DATAHORALCTOCTB, CHAVEORIGEM",
                           {1, i, 1, dia, 31, 1, "NF", 100, dia, QString("MS%1").arg(i)});
        transacao.Commit();
    });
    // Clears the entries, untimed, because posting starts with an empty table and Contabilizar
    // counts all of its rows.
    ExecutarSQLDireto("delete from LCTOCTB");
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        Programa().Modulo = npmnZov;
        Programa().OutrosModulos = {npmnCtb, npmnFis};
        const TDateTime inicio = EncodeDate(2024, 1, 1);
        CriarEmpresa(inicio);
        // Contabilizar creates its module by class name, so the packages have to be open before it
        // is called.
        for (const char *pacote : {"realtydict", "fiscaldesk"})
            AbrirPacote(pacote);

        // The bare inserts come before any sale exists, and their rows are gone again when the
        // first month is posted.
        const double base = Inserir(inicio);
        Vender(0, inicio);
        const double primeiro = Contabilizar("post a month's sales", 0, inicio);
        Razao("posting against bare inserts", primeiro, base, 20);

        // From here on the office is large: 20,000 more persons and 10,000 more accounts, none of
        // which has to do with a sale. The accounts stand under 1.2, the customers' own group,
        // where a search for a customer's account or for a free number would meet them.
        CriarPessoas(Outros, 20 * Vendas);
        TnTransacao transacao;
        for (int conta = 0; conta < 10 * Vendas; ++conta)
            InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA",
                           {1, Outros + conta, "1.2", "Cliente", 2});
        transacao.Commit();
        // The second month has as many sales as the first, again to customers without accounts, so
        // the work is the same and only the surroundings have grown.
        Vender(1, IncMonth(inicio));
        // Compared with the first month instead of the bare inserts; a cost that followed the
        // number of persons or accounts would go well beyond 2.
        Razao("posting beside many persons and accounts", Contabilizar("post the next month's", 1, IncMonth(inicio)), primeiro, 2);
    });
}
