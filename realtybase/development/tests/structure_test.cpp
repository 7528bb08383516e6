/*
 * Checks statements and entities of the works module on rows that the tests insert themselves,
 * comparing the answer as text with rows joined by |. The figures are chosen so that rounded
 * shares miss their whole by a little, which shows the row that takes the rest. Many expectations
 * hang on these inserts, so a changed row moves numbers further down.
 */
#include "nIncEntidadeEmpreendimentoPlanta.h"
#include "nIncSFuncoes_U.h"
#include "nIncSSql_U.h"
#include "nObrasDeTeste.h"
#include "nSelecao.h"

using namespace nIncSFuncoes_U;
using namespace nIncSSql_U;

namespace {

TEST_F(Obras, CoefficientsAndPercentagesAddUpUnlessTheWholeIsZero)
{
    Cadastros();
    Estrutura(0);
    Executar("insert into OBRAORCAMENTO values (1, 1, '2025-01-01', 300, null)");
    Executar("insert into OBRAORCAMENTO values (1, 1, '2025-02-01', 420, null)");
    for (const int seq : {1, 2})
        for (const int mes : {1, 2})
            Executar("insert into OBRAORCAMENTOINSUMO values (1, 1, ?, ?, 0, 49.995, 5, 1)", {Em(1, mes), seq});
    const auto percentuais = [] { return Linhas("select round(PERCENTINSUMO, 3) from OBRAORCAMENTOINSUMO order by DATAORCAMENTO, SEQ"); };
    // Two shares of 49.995 make 99.99 in each month. Rounding January alone puts the missing 0.01
    // on its first row, 50.005, and leaves February as it was.
    Executar(GetSqlArredondarPercentualOrcadoInsumo(1, 1, Em(1, 1)));
    EXPECT_EQ(percentuais(), "50.005|49.995|49.995|49.995");
    Executar("update OBRAORCAMENTOINSUMO set VALORTOTAL = SEQ where DATAORCAMENTO = '2025-02-01'");
    // Zero codes and an empty date reach both months here. February's values 1 and 2 out of 3 give
    // 33.333 and 66.667, while January comes out as 0 and isn't raised to 100.
    Executar(GetSqlPopulaPercentualOrcadoInsumo(0, 0, {}));
    Executar(GetSqlArredondarPercentualOrcadoInsumo(0, 0, {}));
    EXPECT_EQ(percentuais(), "0|0|33.333|66.667");

    // Three shares of 0.3333 make 0.9999, and the last row takes the 0.0001 left. With no area at
    // all each coefficient stays 0.
    for (const auto &[area, coeficientes] : {std::pair{0, "0|0|0|0|0|0"}, {50, "0.3333|0.3333|0.3333|0|0|0.0001"}}) {
        Executar("update EMPREENDIMENTOESTRUTURA set TOTALMQUADRADO = ?", {area});
        Executar(GetSqlPopulaCoeficienteMQuadrado(1, 1, "1.1"));
        Executar(GetSqlArredondarCoeficienteMQuadrado(1, 1));
        EXPECT_EQ(Linhas("select COEFICIENTEMQUADRADO from EMPREENDIMENTOESTRUTURA where TIPOESTRUTURA = 2 order by CODIGOESTRUTURA"),
                  coeficientes);
    }
    EXPECT_EQ(Executar(GetSqlPopulaCoeficienteMQuadrado(1, 1, "' or ''='")), 0);

    EXPECT_EQ(DataUltimoOrcamento(1, 1), Em(1, 2));
    // The first budget has none before it and counts in full; the second gives 420 - 300 = 120.
    EXPECT_EQ(PegarDiferencaOrcamentoAnterior(1, 1, Em(1, 1)), 300);
    EXPECT_EQ(PegarDiferencaOrcamentoAnterior(1, 1, Em(1, 2)), 120);
    const QString colunas = "CODIGO;VALORTOTALORCADO;TOTALMQUADRADO;TOTALMQUADRADOEMPREEND";
    EXPECT_EQ(Linhas(*ExecutarSQL(MontarSqlCustoOrcadoObraPorImovel(0, "1", "1", "2;4", "1", {}), {1}), colunas),
              "2 420 50 300|4 420 50 300");
    // January's date picks its budget of 300 instead of the latest, 420, and the areas of units 2
    // and 4 add up to 100.
    EXPECT_EQ(Linhas(*ExecutarSQL(MontarSqlCustoOrcadoObraPorImovel(1, "", "", "2;4", "", Em(1, 1)), {1}), colunas), "1 300 100 300");

    for (const int fase : {3, 4})
        Executar("insert into OBRAFASEFOTO (CODIGOESCRIT, CODIGOOBRA, CODIGOFASE, SEQ) values (1, 1, :F, :F)", {fase});
    EXPECT_EQ(Linhas(*ExecutarSQL(SelectFotoPequenaObraFaseFoto(1, 1, 4)), "SEQ"), "4");
    EXPECT_EQ(Linhas(*ExecutarSQL(SelectFotoGrandeObraFaseFoto(1, 1, 0)), "SEQ"), "3|4");
}

TEST_F(Obras, TheFirstMissingConfigurationIsNamed)
{
    for (const auto &[escritorio, texto] :
         {std::pair{2, "É necessário fazer a configuração do"}, {1, "É necessário fazer as configurações gerais"}}) {
        Selecao().SetParam("CODIGOESCRIT", escritorio);
        EXPECT_TRUE(Recusa(ValidarIncPodeIntegrarFinanceiro).starts_with(texto));
    }
    // The selection outlives the loop, so the office left in it would reach whatever runs next.
    Selecao().LimparSelecao();
}

TEST_F(Obras, MarkingsOfUnitsThatAreNotLoadedSurviveASave)
{
    for (const VariantList &status : std::vector<VariantList>{{1, 1, 0}, {1, 2, 3}, {2, 1, 4}, {3, 1, 6}})
        Executar("insert into IMOVELSTATUS values (1, ?, ?, current_timestamp, ?)", status);
    for (const int planta : {1, 2})
        Executar("insert into EMPREENDIMENTOPLANTA values (1, 1, ?, ?, null, '')", {planta, QByteArray("png")});
    for (const VariantList &marca : std::vector<VariantList>{{1, 1, 1}, {1, 2, 2}, {1, 3, 3}, {2, 1, 6}, {2, 5, 1}})
        Executar("insert into EMPREENDIMENTOPLANTAMARCACAO values (1, 1, ?, ?, ?, 10, 20)", marca);
    nIncEntidadeEmpreendimentoPlanta::TnDadosPlantasEmpreendimento dados;
    dados.CodigoEscrit = dados.CodigoEmpreend = 1;
    dados.Carregar();
    EXPECT_EQ(dados.Plantas.front().FOTOGRANDE, "png");
    EXPECT_EQ(Lista(dados.EstatisticaStatusArray, [](auto &s) { return VariantList{s.Descricao, s.Valor}; }),
              "À Venda 0|Vendido 1|Cancelado 0|Reservado 1");
    const auto &primeiro = dados.Imoveis.front();
    EXPECT_EQ(primeiro.Marcacoes.size(), 2u);
    EXPECT_EQ(primeiro.MontarDescrImovelHint().toStdString(), "Vendido \r\n\r\nImóvel 1 - Casa\r\nTotal m²: 50\r\nTotal m² Útil: 40,5");
    EXPECT_EQ(primeiro.MontarDescrImovel().toStdString(), "Imóvel Tipo Casa, Rua XV de Novembro, 10, Centro");

    dados.RemoverMarcacao(primeiro.Marcacoes.front());
    dados.PersistirBanco();
    // Saving numbers the marks of each plan again from 1: with unit 1 gone from plan 1, marks 2
    // and 3 become 1 and 2, and on plan 2 mark 5 becomes 2. Unit 6 keeps its mark.
    EXPECT_EQ(Linhas("select CODIGOPLANTA, CODIGOMARCACAO, CODIGOIMOVEL from EMPREENDIMENTOPLANTAMARCACAO order by 1, 2"),
              "1 1 2|1 2 3|2 1 6|2 2 1");
}

}
