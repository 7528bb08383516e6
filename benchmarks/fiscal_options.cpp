// What an import waits for its fiscal settings: a million items of one establishment and month, with 1,000 and with 10,000
// configured rows in each table. BENCH_ITEMS makes it smaller.
// Links: corebase_config
#include "medir.h"
#include "nBancoNovo.h"
#include "nTransacao.h"
#include "nUtilCFGImpNFE_U.h"
#include "nUtilCFGImpSPEDFis_U.h"
#include "nUtilContPatronal_U.h"
#include "nUtilDB.h"
#include "nUtilQuarvelRegrasEspeciaisPISCOFINS_U.h"
#include "nUtilRelacPisCofinsTabSPED_U.h"

namespace {

// Both table sizes are asked for the same number of items, so that their times can be compared
// directly.
const int Itens = qEnvironmentVariableIsSet("BENCH_ITEMS") ? qEnvironmentVariableIntValue("BENCH_ITEMS") : 1'000'000;

/// Rows are numbered from 1000, so that each is an NCM prefix of its own.
const char *const Linhas[] = {
    "insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO) values (1, :N, :N, 'Produto')",
    "insert into CFGNCMCONTRIBUICAOPREV (CODIGONCM, DATAINICIAL, DATAFINAL, ALIQUOTA) values (:N, '2020-01-01', '2100-12-31', 1)",
    "insert into RELACPISCOFINSTABSPED (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CSTPISCOFINS) values (1, 1, :N, 50)",
    ("insert into AUDITORREGRAPISCOFINSENT (CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO, CODIGOCFOP, SEQ, DATAVIGENCIA) "
     "values (1, 1, :N, 1102, 1, '2020-01-01')"),
    "insert into CFGIMPSPEDFISICMS (CODIGOEMPRESA, SEQCFGIMPSPEDFIS, CST, ICMSVALORENT) values (1, 1, :N, 1)",
    "insert into CFGIMPNFEICMS (CODIGOEMPRESA, SEQCFGIMPNFE, CST, TIPOTRIBUTCST, ICMSVALORENT) values (1, 1, :N, '1', 1)",
};

// The rows of which one is enough: the establishment and the settings that switch on the tables
// filled by Configurar. All of them belong to company 1 and establishment 1, for which Perguntar
// asks.
void CriarEstabelecimento()
{
    for (
        const char *sql : {
            "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('SC', 1, 'Blumenau')",
            "update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')",
            "insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (1, 'Aurora')",
            "insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, "
            "CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST) "
            "values (1, 1, 'A', 'A', 'A', 2, '11.222.333/0001-81', 'SC', 1, 1, 'XV', '2020-01-01', '2020-01-01', '2020-01-01')",
            "insert into CFGESTABFIS (CODIGOEMPRESA, CODIGOESTAB, TABELACFGIMPSPEDFIS, TABELACFGIMPNFE) values (1, 1, 1, 1)",
            "insert into CFGIMPNFEOUTROS (CODIGOEMPRESA, SEQCFGIMPNFE, DETALHARPRODUTO) values (1, 1, 1)",
            "insert into OPCAOCONTPATRONAL (CODIGOEMPRESA, DATACONTPATRONAL, APURACONTPATRONAL) values (1, '2020-01-01', '1')",
        })
        ExecutarSQLDireto(sql);
}

// Adds the rows from de up to but without ate to each table. The codes begin at 1000, so (0, 1000)
// writes 1000 to 1999, and (1000, 10000) goes on with 2000 to 10999 without touching the first
// ones.
void Configurar(int de, int ate)
{
    TnTransacao transacao;
    for (const char *sql : Linhas)
        for (int i = de; i < ate; ++i)
            ExecutarSQLDireto(sql, {1000 + i});
    transacao.Commit();
}

/// Asks what an import asks for one item; true when everything was found.
bool Perguntar(int64_t codigo, TDateTime data)
{
    // These are references to shared objects that outlive the call. What they have loaded for one
    // item is there for the next, and that is what the benchmark is about.
    auto &patronal = nUtilContPatronal_U::UtilControlePatronal();
    auto &relacao = nUtilRelacPisCofinsTabSPED_U::ControleRelacPisCofinsTabSPED();
    auto &regras = nUtilQuarvelRegrasEspeciaisPISCOFINS_U::ControleRegrasEspeciaisPISCOFINS();
    auto &sped = nUtilCFGImpSPEDFis_U::nUtilCFGImpSPEDFis();
    auto &nfe = nUtilCFGImpNFE_U::nUtilCFGImpNFE();
    // Company, establishment, date and product are set again for every item, even if unchanged, as
    // they would be by an import that goes from document to document; setting the same value
    // should not cost a new load.
    patronal.CodigoEmpresa = relacao.CodigoEmpresa = regras.CodigoEmpresa = sped.CodigoEmpresa = nfe.CodigoEmpresa = 1;
    relacao.CodigoEstab = regras.CodigoEstab = sped.CodigoEstab = nfe.CodigoEstab = 1;
    patronal.SetDataFinal(data);
    regras.DataVigencia = data;
    regras.CodigoProduto = codigo;
    regras.CodigoCFOP = 1102;
    regras.CodigoPessoa = 5;
    const QString texto = QString::number(codigo);
    // The configured rates and CST values are all 1, so each comparison has one right answer. The
    // NCM is asked with .00 behind it and must be found by its beginning: 1000.00 by the row 1000.
    // The chain stops at the first answer that is missing.
    return patronal.ApuraContPatronal() && patronal.ControleNCM().GetAliquotaNCM(texto + ".00") == 1
        && relacao.CarregarConfig(codigo, 5, 1.65, 7.6) && regras.DadosRegrasEspeciais().PossuirRegra && sped.GetCstICMSEnt(texto) == 1
        && nfe.GetCstICMSEnt(texto, "1") == 1 && nfe.DetalharProduto();
}

// Times the first item, which has to load the settings, apart from all others, and returns the sum
// of both.
double Importar(int linhas)
{
    const TDateTime marco = EncodeDate(2024, 3, 1);
    const QByteArray tamanho = QByteArray::number(linhas) + " rows a table";
    // Without this the second call would begin with what the first one had loaded, when there were
    // only 1,000 rows.
    LiberarUtilitarios();
    const double primeiro = Medir(("first item, " + tamanho).constData(), [&] { Perguntar(1000, marco); });

    // The rows are gone meanwhile: a cache that went to the database after the first item would answer wrongly.
    const TnTransacao desfeita;
    // The transaction is never committed, so the deletion holds only until the function returns.
    // The next call depends on that: Configurar then adds just the new rows, and the
    // establishment's settings are not written again.
    for (const char *tabela :
         {"CFGESTABFIS", "OPCAOCONTPATRONAL", "CFGNCMCONTRIBUICAOPREV", "RELACPISCOFINSTABSPED", "AUDITORREGRAPISCOFINSENT"})
        ExecutarSQLDireto(QString("delete from ") + tabela);
    return primeiro + Medir(("all further items, " + tamanho).constData(), [&] {
               // Item 0 was the first one above. The counter has 64 bits because a million times
               // 7919 is too much for an int. 7919 shares no factor with 1,000 or 10,000, so each
               // run of that many items asks for every code once, in scattered order: item 10 of
               // the small table asks for 1000 + 79190 % 1000 = 1190. The date stays within March.
               for (int64_t i = 1; i < Itens; ++i)
                   if (!Perguntar(1000 + i * 7919 % linhas, marco + int(i % 31)))
                       throw Exception(QString("Resultado errado no item %1.").arg(i));
           });
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        CriarEstabelecimento();
        Configurar(0, 1000);
        const double poucas = Importar(1000);
        // Nine thousand more beside the thousand already there make ten thousand.
        Configurar(1000, 10'000);
        // The number of items is the same, so ten times the rows may only make loading longer; a
        // search through all rows for each item would bring the ratio near 10 instead of 2.
        Razao("ten times as many rows", Importar(10'000), poucas, 2);
    });
}
