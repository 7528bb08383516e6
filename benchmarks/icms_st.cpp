// A month of Rio Grande do Sul's ICMS-ST with 20,000 exit items over 2,000 products, and one of half that. BENCH_ITEMS makes
// it smaller.
// Links: corebase_fiscal
#include "medir.h"
#include "nBancoNovo.h"
#include "nFisRepositorioRessarcComplemRS_U.h"
#include "nTransacao.h"
#include "../schema/testing/nNotasComST.h"

using namespace nFisRepositorioRessarcComplemRS_U;
using namespace nNotasComST;

namespace {

// Times the same monthly calculation twice on one growing database, to see whether its cost rises
// in step with the number of exits. The fixed rows of the establishment go in first, then half the
// products, whose month is computed and stored; after the other half is added the whole month is
// computed again. The two steps share nothing but the database, so the second calculation covers
// what both calls of Vender left there.
const int Itens = qEnvironmentVariableIsSet("BENCH_ITEMS") ? qEnvironmentVariableIntValue("BENCH_ITEMS") : 20'000;

void CriarEstabelecimento()
{
    // ESTAB comes last because its row names the company, municipality and street type that the
    // rows before it create.
    for (
        const char *sql :
        {"insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('RS', 1, 'Pelotas')",
         "update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')",
         "insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (1, 'Aurora')",
         "insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, "
         "CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST) "
         "values (1, 1, 'A', 'A', 'A', 2, '11.222.333/0001-81', 'RS', 1, 1, 'XV', '2020-01-01', '2020-01-01', '2020-01-01')"})
        ExecutarSQLDireto(sql);
    Tabelas();
}

/// Each product has an inventory, a purchase and ten exits; every tenth one a return.
void Vender(int de, int ate)
{
    const TDateTime inicio = EncodeDate(2024, 3, 1);
    TnTransacao transacao;
    // de is left out and ate is included: Vender(0, 1000) makes products 1 to 1000 and
    // Vender(1000, 2000) goes on with 1001, so no product is made twice.
    for (int produto = de + 1; produto <= ate; ++produto) {
        Produto(produto);
        for (const TDateTime data : {EncodeDate(2024, 2, 1), inicio})
            Linha("LCTOINV", "CODIGOESTAB, DATAINVENT, CODIGOPRODUTO, MOTIVOINVENTARIO, QTDEESTOQUE, VALORMEDIOICMS, VALORMEDIOICMSST",
                  {1, data, produto, 6, 10, 1, 2});
        Compra(produto * 10, inicio, 100, 1000, 120, 135, produto);
        // The last exit falls on 1 + 9 * 3 = 28 March, still inside the month that Calcular
        // computes.
        for (int i = 0; i < 10; ++i)
            Nota({produto * 10 + i, inicio + i * 3, 5405, 2, 25, "RS100", "65", produto});
        if (produto % 10 == 0) {
            Nota({produto * 10 + 1, inicio + 10, 1411, 1, 12.5, "RS600", "55", produto});
            // This points at the product's first exit, so number, model and date must stay those
            // the loop gives for i = 0.
            Filha("ENT", "SPEDC113", produto * 10 + 1, "SEQENTSPEDC113, CHAVELCTOFISSAIREF, CDMODELOSAI, DATALCTOFISSAI",
                  {1, produto * 10, "65", inicio});
        }
    }
    transacao.Commit();
}

double Calcular(const char *passo, int esperados)
{
    TnRegistrosRS r;
    TnFisRepositorioRessarcComplemRS mes({1, 1, EncodeDate(2024, 3, 1)});
    const double tempo = Medir(passo, [&] {
        mes.Processar(r.C180, r.C181, r.C185, r.C186);
        mes.GravarRegistros();
    });
    // The returns add nothing to the expected count, which is ten for each product.
    if (r.C185.RecordCount() != esperados)
        throw Exception("Faltam saídas.");
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        CriarEstabelecimento();
        // Ten exits a product and two halves make 20: with 50 items metade is 2, so 20 exits are
        // computed and then 40.
        const int metade = Itens / 20;
        Vender(0, metade);
        const double menor = Calcular("compute and store half the items", metade * 10);
        Vender(metade, metade * 2);
        Razao("twice the items", Calcular("compute and store all items", metade * 20), menor, 2.5);
    });
}
