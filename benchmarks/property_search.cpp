// A search that finds 20,000 properties beside its two statements; matching 1,000 and 2,000 interests with long lists to a property.
// DIVISOR=10 in the environment runs a tenth of it.
// Links: realtydesk
// Opens: realtydict
#include "medir.h"
#include "nBancoNovo.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "zIriDPPesquisaImoveis_U.h"

namespace {

/// Runs the statements for :I from one number to another.
void Repetir(int de, int ate, const QString &comandos)
{
    // The loop runs inside the database, so thousands of rows cost one statement from here. The
    // text is spliced in before the increment, so its last statement must end with a semicolon.
    // Both bounds are included, and nothing runs if the first is above the second.
    ExecutarSQLDireto(QString("execute block as declare I integer = %1; begin while (I <= %2) do begin %3 I = I + 1; end end")
                          .arg(de)
                          .arg(ate)
                          .arg(comandos));
}

void CriarImoveis(int quantos)
{
    // The rows with code 1 that the statements below refer to: one office, one street and one
    // person.
    for (const char *sql : {"insert into ESCRITORIO (CODIGOESCRIT) values (1)", "insert into LOGRADORO values (1, 'XV de Novembro')",
                            "insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (1, 'Ana', 1)"})
        ExecutarSQLDireto(sql);
    // All these tables get the same codes 1 to 25. MedirInteressados relies on that when it takes
    // the codes for its lists from BAIRRO alone.
    Repetir(
        1, 25,
        "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) values ('SC', :I, :I, 'Cidade');"
        "insert into BAIRRO values (:I, 'Bairro'); insert into ENDERECO values (:I, :I, :I, 1, 1, null, null, null);"
        "insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (:I, 'Casa', 0); insert into TPINFRAESTRU values (:I, 0, 'Item');"
        "insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, NOMEEMPRE) values (1, :I, 'Residencial');"
        "insert into COMODOS values (:I, mod(:I, 8), 'Cômodo');");
    // Spreads the properties over the 25 codes: number 30 gets type, address and development 6,
    // construction 0 and a rent of 530. Each one also gets rooms 1 to 4, so 20,000 properties
    // bring 80,000 room rows.
    Repetir(
        1, quantos,
        "insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO, TIPOCONSTRUCAO, CODIGOEMPREEND) "
        "values (1, :I, 1 + mod(:I, 25), 1 + mod(:I, 25), '10', 1, mod(:I, 3), 1 + mod(:I, 25));"
        "insert into IMOVELVALORES (CODIGOESCRIT, CODIGOIMOVEL, VLRLOCACAO) values (1, :I, 500 + mod(:I, 2000));"
        "insert into IMOVELAREA values (1, :I, null, 100, 300, 90);"
        "insert into IMOVELCOMODOS select 1, :I, CODIGOCOMODOS, 1, null from COMODOS where CODIGOCOMODOS <= 4;");
}

void MedirPesquisa()
{
    const auto pesquisa = ExigirDMNovo<zIriDPPesquisaImoveis_U::TnMobDPPesquisaImoveis>("TnMobDPPesquisaImoveis");
    pesquisa->Param("pTpNegociacao") = "1";
    pesquisa->Param("pCodigoEscrit") = 1;
    // The rents made above run from 500 to 2,499, so this lower bound leaves none of them out.
    pesquisa->Param("pValorDe") = 100;
    pesquisa->Executar(); // from here on the database has it all in memory
    // The process's own two statements, run without the process, are the base: the ratio shows
    // what the search adds to reading its rows.
    const double leitura = Medir("read the two statements", [&] {
        ExecutarSQL(pesquisa->SelectImoveis());
        ExecutarSQL(pesquisa->SelectComodos());
    });
    Razao("search to reading", Medir("search properties", [&] { pesquisa->Executar(); }), leitura, 2);
}

/// Adds interests with 5 to 25 entries in each list.
double MedirInteressados(const char *passo, int de, int ate)
{
    // Interest 20 gets 25 entries in each list and interest 21 gets 5. Property 1 has type,
    // address and development 2, and code 2 is in even the shortest list, so every interest should
    // match it. The inserts add to those of an earlier call.
    Repetir(de, ate,
            "insert into INTERESSADO (CODIGOINTERESSADO, CODIGOPESSOAFIN, TIPONEGOCIACAOCH, CODIGOUSUARIO) values (:I, 1, '2;3;1', 0);"
            "insert into INTERESSADOMUNICIPIO select :I, CODIGOBAIRRO from BAIRRO where CODIGOBAIRRO <= 5 + mod(:I, 21);"
            "insert into INTERESSADOBAIRRO select :I, 2, CODIGOBAIRRO from BAIRRO where CODIGOBAIRRO <= 5 + mod(:I, 21);"
            "insert into INTERESSADOTPIMOVEL select :I, CODIGOBAIRRO from BAIRRO where CODIGOBAIRRO <= 5 + mod(:I, 21);"
            "insert into INTERESSADOINFRAESTRU select :I, CODIGOBAIRRO from BAIRRO where CODIGOBAIRRO <= 5 + mod(:I, 21);"
            "insert into INTERESSADOEMPREEND select :I, 1, CODIGOBAIRRO from BAIRRO where CODIGOBAIRRO <= 5 + mod(:I, 21);");
    const auto pesquisa = ExigirDMNovo<TnDMPowerParamGrid>("TnMobDPPesquisaInteressado");
    pesquisa->Param("pCodigoEscrit") = 1;
    pesquisa->Param("pCodigoImovel") = 1;
    // An untimed run first, so that the timed one does not pay for the first reading.
    pesquisa->Executar();
    const double tempo = Medir(passo, [&] { pesquisa->Executar(); });
    // Counts up to ate, not just the interests added by this call, because the earlier ones are
    // still there and match as well.
    if (pesquisa->nClientDataSet.RecordCount() != ate)
        throw Exception(QString("Resultado errado: %1 interessados").arg(pesquisa->nClientDataSet.RecordCount()));
    return tempo;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [](const TnConfigBanco &config) {
        // An unset DIVISOR reads as 0 and becomes 1. With 10 there are 2,000 properties and 100
        // interests, then 200.
        const int divisor = std::max(qEnvironmentVariableIntValue("DIVISOR"), 1), interessados = 1000 / divisor;
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        Programa().Modulo = npmnMob;
        for (const char *pacote : {"realtydict", "realtydesk"})
            AbrirPacote(pacote);
        // Has to come before both measurements: the search needs the properties, and the interests
        // need property 1 and the codes in BAIRRO.
        CriarImoveis(20'000 / divisor);
        MedirPesquisa();
        const double metade = MedirInteressados("match 1000 interests", 1, interessados);
        // The second call adds only the other half: with 1,000 interests it inserts 1,001 to 2,000
        // and then matches all 2,000.
        Razao("twice the interests", MedirInteressados("match 2000 interests", interessados + 1, 2 * interessados), metade, 2.2);
        // Closed in the reverse of the order in which they were opened.
        for (const char *pacote : {"realtydesk", "realtydict"})
            FecharPacote(pacote);
    });
}
