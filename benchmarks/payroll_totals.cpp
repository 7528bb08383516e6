// The totals of a payroll of 1,000 employees and of one of 2,000, each with twenty events, and the rules of a listing over them.
// BENCH_EMPLOYEES makes it smaller.
// Links: corebase_nfpa
// Opens: realtydict
#include "medir.h"
#include "nBancoNovo.h"
#include "nFpaDPListarFpaTotal_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using namespace nFpaDPListarFpaTotal_U;

namespace {

// Fills a new database with two companies, the second twice as large as the first, and compares
// the time to list their payroll totals by chart and apportioned. CriarEmpresa writes the rows,
// and Listar runs the process over one company, evaluates the rules and checks the total. An even
// number of employees is needed for the sizes to be exactly one to two, since the half is an
// integer division: 5 would give 2 and 5.
const int Empregados = qEnvironmentVariableIsSet("BENCH_EMPLOYEES") ? qEnvironmentVariableIntValue("BENCH_EMPLOYEES") : 2'000;
constexpr int Eventos = 20;
const TDateTime Admissao = EncodeDate(2020, 1, 1), Compet = EncodeDate(2024, 3, 1);

void CriarEmpresa(int empresa, int empregados)
{
    // Puts the company code in front of both the column list and the values, so callers give only
    // the rest. The values come by value because the insert changes them.
    const auto linha = [&](const char *tabela, const QString &colunas, VariantList valores) {
        valores.insert(valores.begin(), empresa);
        InsertRegistro(tabela, "CODIGOEMPRESA, " + colunas, valores);
    };
    // All rows of the company go into this one transaction, which is committed after the last
    // employee.
    TnTransacao transacao;
    linha("EMPRESA", "NOMEEMPRESA", {"Aurora"});
    linha("CFGEMPRESAFPA", "UTILRATEIO", {"1"});
    linha("PERIODOCALCULO", "CODIGOPERCALCULO, CODIGOTIPOCALC, COMPET, DATAINICIALFOLHA, DATAFINALFOLHA",
          {1, 1, Compet, Compet, Compet + 30});
    for (int contrato = 1; contrato <= empregados; ++contrato) {
        // FUNCPESSOA has no company column here, so the person's code carries the company:
        // contract 17 of company 2 is person 200,017. Codes stay apart as long as a company has
        // fewer than 100,000 contracts.
        const int pessoa = empresa * 100'000 + contrato;
        // Spreads the names so that they do not follow the contract numbers: contract 1 becomes
        // 7919 and contract 2 becomes 5831. As 10007 is prime, the first 10,006 contracts get
        // different names.
        InsertRegistro("FUNCPESSOA", "CODIGOFUNCPESSOA, NOMEFUNC", {pessoa, QString("Pessoa %1").arg(contrato * 7919 % 10007)});
        linha("FUNCCONTRATO", "CODIGOFUNCCONTR, CODIGOFUNCPESSOA", {contrato, pessoa});
        // Twenty branches of the chart share the employees: contracts 1 and 21 both land in 01.1.
        linha("FUNCLOCAL", "CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB, CLASSIFORGAN",
              {contrato, Admissao, 1, QString("01.%1").arg(contrato % 20)});
        linha("FUNCSALARIO", "CODIGOFUNCCONTR, DATAINICIAL, VALORSAL", {contrato, Admissao, 2000});
        linha("FUNCPERCALCULO", "CODIGOPERCALCULO, CODIGOFUNCCONTR, DATALOCAL", {1, contrato, Admissao});
        linha("IMPOSTOCALCULO", "CODIGOPERCALCULO, CODIGOFUNCCONTR, SEQ, COMPROCESSO, VALORINSS", {1, contrato, 1, "1", 160});
        linha("CALCULOFUNCPLANOSAUDE", "CODIGOPERCALCULO, CODIGOFUNCCONTR, VALOR", {1, contrato, 50});
        for (int evento = 1; evento <= Eventos; ++evento) {
            linha("CALCULOEVENTO", "CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, VALOREVENTO", {1, contrato, evento, 100});
            // An event goes whole to one of three codes, 1 to 3, chosen by the contract. The
            // shares therefore add up to the same 100 as the event in CALCULOEVENTO.
            linha("CALCULORATEIO", "CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO, CODIGOOUTEMP, VALOREVENTO",
                  {1, contrato, evento, 1 + contrato % 3, 100});
        }
    }
    transacao.Commit();
}

void Listar(int empresa, int empregados, TnTipoQuebra quebra)
{
    const auto totais = ExigirDMNovo<TnFpaDPListarFpaTotal>("TnFpaDPListarFpaTotal");
    totais->Param("pCodigoEmpresa") = empresa;
    totais->Param("pCompet") = Compet;
    totais->Param("pCodigoTipoCalc") = 1;
    totais->Param("pQuebra") = quebra;
    totais->Param("pNivel") = 2;
    totais->Param("pOrdenarFunc") = 2;
    totais->Executar();
    // The range is set again for each break, so the inner loop walks only the contracts with its
    // IDQuebra. The first five rules run once for each of those contracts, the other three once
    // for the break.
    totais->cdsQuebra.ForEach([&] {
        TnClientDataSet &contratos = totais->cdsQuebraFunc;
        for (contratos.SetRange({totais->cdsQuebra["IDQuebra"].AsVariant()}); !contratos.Eof(); contratos.Next())
            for (const char *regra : {"fpa(2)", "fpa(3)", "fpa(6)", "fpa(100)-fpa(102)", "fpa(111)"})
                totais->ProcessarRegra(regra);
        for (const char *regra : {"fpa(150)", "fpa(170)", "fpa(182)"})
            totais->ProcessarRegra(regra);
    });
    // For 2,000 employees the total must be 100 * 20 * 2,000 = 4,000,000, whichever way the
    // listing is broken up. Whole numbers of this size are exact in a double, so a plain
    // comparison will do.
    if (totais->ProcessarRegra("fpa(150)").ValorDouble != 100.0 * Eventos * empregados)
        throw Exception("Faltam proventos.");
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        AbrirPacote("realtydict");
        TnPacote pacote("folha");
        pacote.Incluir("corebase_nfpa");
        // Events carry no company, so one set serves both companies and is written before the rows
        // that name these codes.
        for (int evento = 1; evento <= Eventos; ++evento)
            InsertRegistro("EVENTO", "CODIGOEVENTO, TIPOEVENTO, CODIGOESTRUT", {evento, 1, "01.01.01"});
        CriarEmpresa(1, Empregados / 2);
        CriarEmpresa(2, Empregados);
        Listar(1, Empregados / 2, ntqEmpresa); // the first run also reads the structure
        for (const auto &[quebra, nome] :
             {std::pair{ntqOrganograma, "twice the employees, by chart"}, {ntqRateio, "twice the employees, apportioned"}}) {
            // The init capture copies the break because lambdas could not capture a structured
            // binding directly before C++20.
            const auto listar = [quebra = quebra](const char *passo, int empresa, int empregados) {
                return Melhor([&] { return Medir(passo, [&] { Listar(empresa, empregados, quebra); }); });
            };
            const double metade = listar("list half the employees", 1, Empregados / 2);
            Razao(nome, listar("list all employees", 2, Empregados), metade, 2.1);
        }
    });
}
