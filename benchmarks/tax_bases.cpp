// What a month of 100,000 exits, with three lines by CFOP each, costs beyond reading it: the totals by CFOP and the tax base, for
// half the exits and for all. BENCH_EXITS makes it smaller.
// Links: corebase_fiscal
#include "medir.h"
#include "nBancoNovo.h"
#include "nFisDPGerarBaseCalculo_U.h"
#include "nFisDPListarLctoFisTotal_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace {

// The variable wins when it is set; a value that isn't a whole number counts as 0.
const int Saidas = qEnvironmentVariableIsSet("BENCH_EXITS") ? qEnvironmentVariableIntValue("BENCH_EXITS") : 100'000;
const TDateTime Inicio = EncodeDate(2024, 3, 1), Fim = EncodeDate(2024, 3, 31);
// Each exit gets one line for each of these, and Rodar counts on three of them.
constexpr int CFOPs[] = {5102, 5405, 6102};

/// Notes the statements that it opens.
struct TnBaseAnotada : nFisDPGerarBaseCalculo_U::TnFisDPGerarBaseCalculo {
    QStringList Comandos;
    // Keeps the text in the order of opening and leaves the work to the base class. The values
    // aren't kept, so Base has to hand Comparar values that fit these statements.
    void CarregarMovimento(TnCursor &cursor, const QString &sql, const VariantList &valores) override
    {
        Comandos << sql;
        TnFisDPGerarBaseCalculo::CarregarMovimento(cursor, sql, valores);
    }
};

void CriarEstabelecimento()
{
    for (const char *sql : {
             "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC) values ('SC', 1, 'Blumenau')",
             "update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')",
             "insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (1, 'Aurora')",
             "insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, TIPOINSCR) values (7, 'Boreal', 2)",
             ("insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, "
              "SIGLAESTADO, CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST) "
              "values (1, 1, 'A', 'A', 'A', 2, '11.222.333/0001-81', 'SC', 1, 1, 'XV', '2020-01-01', '2020-01-01', '2020-01-01')"),
         })
        ExecutarSQLDireto(sql);
    for (const int cfop : CFOPs)
        InsertRegistro("CFOP", "CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, APURAIPI", {1, 1, cfop, "1"});
}

// Books the exits with keys de + 1 to ate, so that calls with adjoining ranges never repeat a key.
// Each note of 300 has three lines of 100, taxed at 18 percent, which makes 18 a line.
void Vender(int de, int ate)
{
    // One transaction holds all the rows of a call.
    TnTransacao transacao;
    auto nota = nDMConexao.Preparar("insert into LCTOFISSAI (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, DATALCTOFIS, NUMERONF, "
                                    "CODIGOPESSOA, VALORCONTABIL, VALORIPI) values (1, 1, :CHAVE, :DATA, :CHAVE, 7, 300, 5)");
    auto linha = nDMConexao.Preparar("insert into LCTOFISSAICFOP (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, DATALCTOFIS, CODIGOCFOP, "
                                     "TIPOIMPOSTO, ALIQIMPOSTO, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO, VALORIMPOSTO) "
                                     "values (1, 1, :CHAVE, :DATA, :CFOP, 1, 18, 100, 100, 18)");
    // The remainder runs from 0 to 30, which keeps each date within March: key 30 falls on the
    // 31st and key 31 on the 1st again. No exit drops out of the period that Rodar asks for.
    for (int chave = de + 1; chave <= ate; ++chave) {
        nota.Params({chave, Inicio + chave % 31}).Executar();
        for (const int cfop : CFOPs)
            linha.Params({chave, Inicio + chave % 31, cfop}).Executar();
    }
    transacao.Commit();
    PegarValorCampo("LCTOFISSAICFOP", "sum(VALORIMPOSTO)"); // neither side pays for the first reading
}

// Sets the parameters that both engines share, times Executar alone and checks the result.
// Parameters of one engine only must be set before the call.
double Rodar(const QByteArray &passo, TnDMPowerParam &processo, const TnClientDataSet &resultado, const char *coluna, int saidas)
{
    processo.Param("pCodigoEmpresa") = 1;
    processo.Param("pDataInicial") = Inicio;
    processo.Param("pDataFinal") = Fim;
    processo.Param("pSaida") = "1";
    const double tempo = Medir(passo.constData(), [&] { processo.Executar(); });
    // Each CFOP has one line of 18 per exit, so 50,000 exits give 900,000 in every row, and it
    // doesn't matter which row is current. These are whole numbers, which a double holds exactly,
    // so they can be compared without a tolerance.
    if (resultado.RecordCount() != 3 || resultado[coluna].AsFloat() != 18.0 * saidas)
        throw Exception("Resultado errado: " + passo);
    return tempo;
}

// Times the same statements without the engine around them, and sets the engine's time against
// that. All of them get the same values.
void Comparar(const QByteArray &passo, double tempo, const QStringList &comandos, const VariantList &valores = {})
{
    // The joined text is a temporary that lives until the whole expression ends, so the pointer
    // holds while Medir runs.
    const double leitura = Medir((passo + ", statements alone").constData(), [&] {
        for (const QString &sql : comandos)
            ExecutarSQL(sql, valores);
    });
    Razao((passo + " to its statements").constData(), tempo, leitura, 3);
}

double Totais(int saidas)
{
    const QByteArray passo = "totals by CFOP of " + QByteArray::number(saidas) + " exits";
    const auto motor = ExigirDMNovo<nFisDPListarLctoFisTotal_U::TnFisDPListarLctoFisTotal>("TnFisDPListarLctoFisTotal");
    motor->Param("pListarICMS") = "1";
    motor->Param("pTipoTotal") = "4";
    const double tempo = Rodar(passo, *motor, motor->cdsTotal, "ValorImposto", saidas);
    // The engine is asked for its statements after Rodar, when it has the company and the period.
    Comparar(passo, tempo, {motor->GetSqlDoc(false), motor->GetSQLCarregarICMSUnion("B")});
    return tempo;
}

double Base(int saidas)
{
    const QByteArray passo = "tax base of " + QByteArray::number(saidas) + " exits";
    // This name is known only because main registers the class under it first.
    const auto base = ExigirDMNovo<TnBaseAnotada>("TnFisDPBaseAnotada");
    base->IniciarParams();
    base->Param("pCarregarPISCOFINSOutros") = "0";
    const double tempo = Rodar(passo, *base, base->nClientDataSet, "vlrICMS", saidas);
    // Comandos is full only after the run. The values repeat the company and the period that Rodar
    // has set.
    Comparar(passo, tempo, base->Comandos, {1, Inicio, Fim});
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        TnPacote pacote("benchmark");
        pacote.Incluir("corebase_fiscal");
        pacote.Classe<TnBaseAnotada>("TnFisDPBaseAnotada");
        CriarEstabelecimento();
        Vender(0, Saidas / 2);
        // Both measures of the half have to be taken before the next line adds the other exits.
        const double totais = Totais(Saidas / 2), base = Base(Saidas / 2);
        Vender(Saidas / 2, Saidas);
        // Time that grows in step with the exits would give a ratio of about 2; the 2.2 leaves a
        // little room above it.
        Razao("totals by CFOP, twice the exits", Totais(Saidas), totais, 2.2);
        Razao("tax base, twice the exits", Base(Saidas), base, 2.2);
    });
}
