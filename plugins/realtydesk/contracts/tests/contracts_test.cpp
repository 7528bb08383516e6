/*
 * Tests contract models and clauses for rentals (53) and sales (54) through the registers, with
 * scripted answers in place of dialogs. One test builds the same model in both businesses; the
 * other compares the names offered to their clauses.
 */
#include "nNoCadastro.h"

namespace {

class Contratos : public NoCadastro {
protected:
    /// What the button of a clause offers, or why it doesn't.
    static QStringList Parametros(const Variant &negocio)
    {
        struct Pessoa : TnRespostas {
            QStringList Itens;
            // The comma keeps the offered list and then answers -1, so nothing is picked and no
            // text is inserted.
            int InputQueryListBox(const QString &, const QStringList &itens, int) override { return Itens = itens, -1; }
        } pessoa;
        TnDMClientDataSet &clausulas = Abrir("TnMobDMDOCCONTRCLAUSULA");
        clausulas.nClientDataSet.Append();
        clausulas.Campo("CODIGOMODULO") = negocio;
        const QString recusa = Clicar(clausulas, "Parâmetros");
        // The clause was only needed for its button, so it is dropped unsaved.
        clausulas.nClientDataSet.Cancel();
        return recusa.isEmpty() ? pessoa.Itens : QStringList{recusa};
    }
};

}

TEST_F(Contratos, OfRentalsAndSalesAreKeptApartAndMayRepeatAClause)
{
    TnDMClientDataSet &contratos = Abrir("TnMobDMDOCCONTR"), &clausulas = Abrir("TnMobDMDOCCONTRCLAUSULA");
    // Both businesses are active, so none is filled in and the missing field is named first.
    EXPECT_EQ(Incluir(contratos, {{"DSDOCCONTR", "Sem negócio"}}).section(' ', 0, 0), "CODIGOMODULO");
    for (const int negocio : {53, 54}) {
        const QString nome = QString::number(negocio);
        ASSERT_EQ(Incluir(contratos, {{"CODIGOMODULO", negocio}, {"DSDOCCONTR", nome}})
                      + Incluir(clausulas, {{"CODIGOMODULO", negocio}, {"DSCLAUSULA", nome}}),
                  "");
        TnDMClientDataSet &estrutura = Aba(contratos, "TnMobDMDOCCONTRESTRUTURA");
        const TnRespostas respostas;
        // The second row repeats clause 1 and brings the one warning. Entering 10 before 3 lets
        // the listing below prove the order.
        for (const int sequencia : {10, 3})
            ASSERT_EQ(Incluir(estrutura, {{"SEQUENCIAL", sequencia}, {"CODIGOCLAUSULA", 1}}), "");
        EXPECT_EQ(respostas.Perguntas, QStringList{"Atenção! Esta cláusula já existe na estrutura deste contrato."});
        ASSERT_EQ(Incluir(clausulas, {{"CODIGOMODULO", negocio}, {"DSCLAUSULA", "Outra"}})
                      + Incluir(estrutura, {{"SEQUENCIAL", 20}, {"CODIGOCLAUSULA", 2}}),
                  "");
        // Moves the row just added from 20 to 5.
        EXPECT_EQ(Alterar(estrutura, {{"SEQUENCIAL", 5}}), "");
        EXPECT_EQ(respostas.Perguntas.size(), 1) << "a clause that moves isn't there twice";
        estrutura.Refresh();
        // For 53 this reads "3|53; 5|Outra; 10|53".
        EXPECT_EQ(Linhas(estrutura, "SEQUENCIAL;DSCLAUSULA"), QString("3|%1; 5|Outra; 10|%1").arg(nome));
    }
    // Each business numbers its contracts from 1.
    EXPECT_EQ(Linhas(Abrir("TnMobDCDOCCONTR"), "CODIGOMODULO;CODIGODOCCONTR;DSDOCCONTR"), "Locação|1|53; Vendas|1|54");
}

TEST_F(Contratos, OfferTheParametersOfTheirBusinessInOrder)
{
    QStringList locacao = Parametros(53), venda = Parametros(54);
    // removeDuplicates returns how many entries it took out, so zero means that no name is offered
    // twice.
    EXPECT_EQ(locacao.removeDuplicates() + venda.removeDuplicates(), 0);
    // Both totals have to be adjusted whenever a name is added to or taken from a dictionary.
    EXPECT_EQ(locacao.size(), 373);
    EXPECT_EQ(venda.size(), 464);
    EXPECT_TRUE(Parametros({}).value(0).startsWith("CODIGOMODULO Escolha primeiro"));
    EXPECT_TRUE(locacao.contains("Fiadores - Código do Fiador 3 [pCodigoFiador3]"));
    // A space sorts before "s", so "Garantia - " comes ahead of "Garantias".
    EXPECT_EQ(locacao.value(locacao.indexOf("Garantia - Valor Prêmio [pVlrPremio]") + 1), "Garantias [pGarantias]");
    // The order is that of text, not of numbers: 1, 10, 2.
    EXPECT_EQ(venda.mid(0, 3).join('|').remove("Compradores - Ass Comprador "),
              "1 [pAssComprador1]|10 [pAssComprador10]|2 [pAssComprador2]");
}
