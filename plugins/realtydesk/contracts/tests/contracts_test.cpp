#include "nNoCadastro.h"

namespace {

class Contratos : public NoCadastro {
protected:
    static void Entrar(TnPerModulo modulo)
    {
        DestruirTodosDM();
        Programa().Modulo = modulo;
    }
    /// What the button offers.
    static QStringList Parametros(TnPerModulo modulo)
    {
        struct Pessoa : TnRespostas {
            QStringList Itens;
            int InputQueryListBox(const QString &, const QStringList &itens, int) override { return Itens = itens, -1; }
        } pessoa;
        Entrar(modulo);
        Clicar(Abrir("TnMobDMDOCCONTRCLAUSULA"), "Parâmetros");
        return pessoa.Itens;
    }
};

}

TEST_F(Contratos, OfRentalsAndSalesAreKeptApartAndMayRepeatAClause)
{
    for (const auto &[modulo, codigo] : {std::pair{npmnLoc, "53"}, {npmnVen, "54"}}) {
        Entrar(modulo);
        TnDMClientDataSet &contratos = Abrir("TnMobDMDOCCONTR"), &clausulas = Abrir("TnMobDMDOCCONTRCLAUSULA");
        ASSERT_EQ(Incluir(contratos, {{"DSDOCCONTR", codigo}}) + Incluir(clausulas, {{"DSCLAUSULA", codigo}}), "");
        EXPECT_EQ(contratos.Campo("CODIGOMODULO").AsString(), codigo);
        EXPECT_EQ(Linhas(Abrir("TnMobDCDOCCONTR"), "CODIGODOCCONTR;DSDOCCONTR"), QString("1|") + codigo);
        EXPECT_EQ(Linhas(Abrir("TnMobDCDOCCONTRCLAUSULA"), "DSCLAUSULA"), codigo);

        TnDMClientDataSet &estrutura = Aba(contratos, "TnMobDMDOCCONTRESTRUTURA");
        const TnRespostas respostas;
        for (const int sequencia : {10, 3})
            ASSERT_EQ(Incluir(estrutura, {{"SEQUENCIAL", sequencia}, {"CODIGOCLAUSULA", 1}}), "");
        EXPECT_EQ(respostas.Perguntas, QStringList{"Atenção! Esta cláusula já existe na estrutura deste contrato."});
        ASSERT_EQ(Incluir(clausulas, {{"DSCLAUSULA", "Outra"}}) + Incluir(estrutura, {{"SEQUENCIAL", 20}, {"CODIGOCLAUSULA", 2}}), "");
        EXPECT_EQ(Alterar(estrutura, {{"SEQUENCIAL", 5}}), "");
        EXPECT_EQ(respostas.Perguntas.size(), 1) << "a clause that moves isn't there twice";
        estrutura.Refresh();
        EXPECT_EQ(Linhas(estrutura, "SEQUENCIAL;DSCLAUSULA"), QString("3|%1; 5|Outra; 10|%1").arg(codigo));
    }
}

TEST_F(Contratos, OfferTheParametersOfTheirModuleInOrder)
{
    QStringList locacao = Parametros(npmnLoc), venda = Parametros(npmnVen);
    EXPECT_EQ(locacao.removeDuplicates() + venda.removeDuplicates(), 0);
    EXPECT_EQ(locacao.size(), 373);
    EXPECT_EQ(venda.size(), 464);
    EXPECT_TRUE(Parametros(npmnMob).isEmpty());
    EXPECT_TRUE(locacao.contains("Fiadores - Código do Fiador 3 [pCodigoFiador3]"));
    EXPECT_EQ(locacao.value(locacao.indexOf("Garantia - Valor Prêmio [pVlrPremio]") + 1), "Garantias [pGarantias]");
    EXPECT_EQ(venda.mid(0, 3).join('|').remove("Compradores - Ass Comprador "),
              "1 [pAssComprador1]|10 [pAssComprador10]|2 [pAssComprador2]");
}
