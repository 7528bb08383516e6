// 10,000 exits of five items each, handed to the import engine and written, against inserting the same rows alone and against
// half as many. They name 2,000 new products. BENCH_ITEMS makes it smaller.
// Links: corebase_fiscal
#include "medir.h"
#include "nBancoNovo.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nTransacao.h"

using namespace nFisDPImportarLctoFis_U;

namespace {

// Read before main starts. The runs use this number and its half, and each makes a fifth as many
// products as exits, so it should be at least 10 for the half run to have one product.
const int Saidas = qEnvironmentVariableIsSet("BENCH_ITEMS") ? qEnvironmentVariableIntValue("BENCH_ITEMS") : 10'000;
const TDateTime Marco = EncodeDate(2024, 3, 1);

// Starts over with an empty database that holds only the company, its establishment, the CFOP and
// the customer which Entregar names. Called again wherever a measurement must not meet the rows of
// an earlier one.
void Conectar(const TnConfigBanco &config)
{
    nDMConexao.Desconectar();
    QFile::remove(config.Banco);
    nDMConexao.Conectar(config, CriarBancoDoSistema(config));
    for (
        const char *sql : {
            "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('SC', 1, 'Blumenau')",
            "update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')",
            "insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (1, 'Aurora')",
            "insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, "
            "CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST) "
            "values (1, 1, 'A', 'A', 'A', 2, '11.222.333/0001-81', 'SC', 1, 1, 'XV', '2020-01-01', '2020-01-01', '2020-01-01')",
            "insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (1)",
            "insert into CFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP) values (1, 1, 5102)",
            "insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL) values (7, 'Boreal', '11.444.777/0001-61')",
        })
        ExecutarSQLDireto(sql);
}

// The tables that an import fills here, in the order in which Inserir writes them: products before
// the items that refer to them. The pointers lead into the engine and are valid only as long as it
// lives.
std::vector<TnTabelaImportada *> Escritas(TnFisDPImportarLctoFis &motor)
{
    return {&motor.cdsProduto, &motor.cdsLctoFisSai, &motor.cdsLctoFisSaiCFOP, &motor.cdsLctoFisSaiPisCofins, &motor.cdsLctoFisSaiProduto};
}

// Hands one exit to the engine the way a reader of documents would: number, date and person first,
// then five items with their taxes, then the exit itself with the total of 5 * 20 = 100.
void Entregar(TnFisDPImportarLctoFis &motor, int numero, int produtos)
{
    motor.NFNumero = numero;
    // March has 31 days, so the remainder keeps every exit within the month that begins at Marco;
    // number 31 falls on March 1.
    motor.DataLctoFis = Marco + numero % 31;
    motor.ProcurarPessoaCustom("11.444.777/0001-61", false);
    for (int seq = 1; seq <= 5; ++seq) {
        // The numbers numero * 5 + seq follow one another without gaps, and 7919 is prime, so with
        // 2,000 products every 2,000 items name each product once, in scattered order. Exit 1,
        // item 1 gives 6 * 7919 % 2000 = 1514. The LL keeps the product from overflowing at larger
        // sizes.
        motor.ProcessarProduto(
            {.ItemDescr = "Parafuso", .Referencia = QString::number((numero * 5 + seq) * 7919LL % produtos), .Unidade = "UN"});
        // The product code is read from the engine after ProcessarProduto has dealt with this
        // item, here and for PIS/COFINS below, so the order of the calls matters.
        motor.ProcessarItemNFSA({.CodigoProduto = motor.CodigoProdutoLctoFis, .Seq = seq, .Quantidade = 1, .ValorTotal = 20});
        motor.ProcessarICMSISSSai({.TipoImposto = 1, .ValorContabilImposto = 20, .CodigoCFOP = 5102, .ALiqImposto = 18});
        motor.ProcessarPISCOFINSSai({.CodigoProduto = motor.CodigoProdutoLctoFis, .Seq = seq, .BaseCalculoPisCofins = 20});
    }
    motor.ProcessarLctoFisSai({.ValorContabil = 100, .ChaveNFeSai = QString::number(numero)});
    // The key moves on only after the exit and all its items have been handed over, so that they
    // share one; the next exit gets the next key.
    ++motor.ChaveLctoFisSai;
}

// Sets the engine up and times a whole import, from Executar to the written rows. The preparation
// of the tables and the loading of products and keys count too, since an import cannot do without
// them.
double Importar(const char *passo, TnFisDPImportarLctoFis &motor, int saidas)
{
    motor.CodigoEmpresa = motor.CodigoEstab = 1;
    motor.DataInicial = Marco;
    motor.IncluirProduto = motor.ImportarPisCofinsPelaConfig = motor.DeletarAnteriores = motor.DeveAvaliarChaveImportacao = true;
    motor.NFEspecie = "NFE";
    motor.CFOP = 5102;
    return Medir(passo, [&] {
        motor.Executar();
        // The datasets get their columns before the first exit is handed over, each from the table
        // that it names.
        for (TnTabelaImportada *dados : Escritas(motor))
            motor.CriarEstruturaCDS(dados->Tabela, *dados);
        motor.CarregarProdutoBanco();
        motor.CarregarChaveLctoFisSai();
        for (int numero = 1; numero <= saidas; ++numero)
            Entregar(motor, numero, saidas / 5);
        motor.GravarRegistrosBD(false);
        // The count is of the whole table, not of this run. An import repeated on the same
        // database must therefore replace the earlier items: 5,000 exits leave 25,000 rows after
        // the second run as after the first.
        if (motor.TemErro || PegarQtdRegistro("LCTOFISSAIPRODUTO") != 5 * saidas)
            throw Exception("Resultado errado. " + motor.Mensagens.Texto().left(500));
    });
}

/// Accounting entries, among which an import looks for those of the documents that it replaces.
void CriarLivros()
{
    // The loop runs inside the database, which saves 100,000 calls. Each entry gets an origin of
    // its own, from XX0000000001 to XX0000100000.
    ExecutarSQLDireto(
        "execute block as declare I integer = 0; begin while (I < 100000) do begin I = I + 1; "
        "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB, CHAVEORIGEM) "
        "values (1, :I, 1, date '2024-01-01', current_timestamp, 10, 'XX' || lpad(:I, 10, '0')); end end");
}

// Writes the rows that an import left in the engine's datasets once more, with plain inserts. They
// are copied to memory first, so that only the database work is timed.
double Inserir(TnFisDPImportarLctoFis &motor)
{
    std::vector<std::pair<QString, std::vector<VariantList>>> tabelas;
    for (TnTabelaImportada *dados : Escritas(motor)) {
        // The reference holds until the next emplace_back on tabelas; it is used only within this
        // turn of the loop.
        auto &linhas = tabelas.emplace_back(dados->Tabela, 0).second;
        dados->ForEach([&] {
            VariantList &linha = linhas.emplace_back();
            for (int i = 0; i < dados->FieldCount(); ++i)
                linha.push_back(dados->Fields(i).AsVariant());
        });
    }
    return Medir("the same rows inserted alone", [&] {
        TnTransacao transacao;
        for (const auto &[tabela, linhas] : tabelas) {
            // One prepared statement serves all rows of a table. The values go in the order of the
            // dataset's fields, which must be that of the parameters of CriarSQLInsert.
            TnSQLPreparado incluir = nDMConexao.Preparar(CriarSQLInsert(tabela));
            for (const VariantList &linha : linhas)
                incluir.Params(linha).Executar();
        }
        transacao.Commit();
    });
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [](const TnConfigBanco &config) {
        TnPacote pacote("bench");
        pacote.Classe<TnFisDPImportarLctoFis>("TnImportador");
        // Every run gets a new engine, so nothing that an earlier one loaded or counted helps it.
        // Used as *novo(), the engine lives until the call to Importar has returned.
        const auto novo = [] { return ExigirDMNovo<TnFisDPImportarLctoFis>("TnImportador"); };
        Conectar(config);
        const double metade = Importar("half of the exits", *novo(), Saidas / 2);
        const double metadeDeNovo = Importar("half of the exits, again", *novo(), Saidas / 2);
        // The books come after the second run, so that the third differs from it in nothing else:
        // both replace the exits of an earlier import.
        CriarLivros();
        const double comLivros = Importar("half of the exits, in a company with long books", *novo(), Saidas / 2);
        Conectar(config);
        // This engine is kept in a variable because Inserir needs its datasets after the import.
        const auto motor = novo();
        const double todas = Importar("all exits", *motor, Saidas);
        const double todasDeNovo = Importar("all exits, again", *novo(), Saidas);
        // The lone inserts need empty tables, as the import of all exits had; otherwise they would
        // meet the same keys again.
        Conectar(config);
        Razao("against inserting alone", todas, Inserir(*motor), 2.5);
        // First runs are compared with first runs and repeated ones with repeated ones, since only
        // the latter have earlier exits to replace.
        Razao("twice the exits", todas, metade, 2.2);
        Razao("twice the exits, replacing earlier ones", todasDeNovo, metadeDeNovo, 2.2);
        Razao("beside long books", comLivros, metadeDeNovo, 1.5);
    });
}
