/*
 * Checks the rules that TnClassification puts on a chart of dotted codes, over five rows that
 * SetUp writes anew for each test. Gravar types a row into the open data set and hands it to
 * Validar without posting, so one case leaves nothing behind for the next. Recusa turns a refusal
 * into its message, and an empty string means that the row was accepted.
 */
#include "nBancoDeTeste.h"
#include "nClassification.h"
#include "nUtilDB.h"

namespace {

class Classification : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // Each row is key, classification and type, where 1 is a title and 2 a row that needs one
        // above it. 1.020 begins with the text of 1.02 but is its sibling, which catches a
        // comparison by bare prefix.
        const VariantList linhas[] = {{1, "1", 1}, {2, "1.01", 1}, {3, "1.01.001", 2}, {4, "1.02", 1}, {5, "1.020", 2}};
        for (const VariantList &linha : linhas)
            Executar("insert into CATEGORIAEMPRESACLIENTE values (?, ?, ?, 'x')", linha);
        categorias = ExecutarSQL("select * from CATEGORIAEMPRESACLIENTE");
    }
    /// The refusal of a new row (code 0) or of a changed one.
    QString Gravar(int codigo, const QString &classificacao, int tipo)
    {
        // Drops what the last call typed, since leaving a row in edition would post it.
        categorias->Cancel();
        if (categorias->Locate("CODIGOCATEGEMPRESACLIENTE", codigo))
            categorias->Edit();
        else
            categorias->Append();
        (*categorias)["CLASSIFCATEGORIA"] = classificacao;
        (*categorias)["TIPOCATEGORIA"] = tipo;
        return Recusa([&] { plano.Validar(*categorias); });
    }
    static QString Recusa(const std::function<void()> &acao)
    {
        try {
            acao();
        } catch (const EnField &erro) {
            EXPECT_EQ(erro.Campo, "CLASSIFCATEGORIA");
            return erro.Message();
        }
        return {};
    }

    TnClassification plano{"CATEGORIAEMPRESACLIENTE", "CLASSIFCATEGORIA", "TIPOCATEGORIA", "CODIGOCATEGEMPRESACLIENTE"};
    std::unique_ptr<TnClientDataSet> categorias;
};

}

TEST_F(Classification, EveryRowHangsUnderATitle)
{
    // Nothing is posted, so row 4 is still the title 1.02 when the last case moves row 3 below it.
    // Row 4 itself can't become 1.02.001, as its own title would go with the move.
    const struct {
        int codigo;
        const char *classificacao;
        int tipo;
        QString recusa;
    } casos[] = {{0, "2", 1, ""},
                 {0, "1.01.001", 2, ""},
                 {0, "1.01", 1, plano.MsgTituloExistente},
                 {0, "1.01.001", 1, plano.MsgTituloExistente},
                 {0, "1.01", 2, plano.MsgAnaliticaSinteticaIgual},
                 {0, "2", 2, plano.MsgCom1NivelDevemSerTitulo},
                 {0, "2.01", 1, plano.MsgFaltaTituloNivelAnterior},
                 {0, "1.01.001.1", 2, plano.MsgFaltaTitulo},
                 {2, "1.01", 1, ""},
                 {2, "1.03", 1, plano.MsgComSubordinadasNoPlano},
                 {2, "1.01", 2, plano.MsgComSubordinadasNoPlano},
                 {4, "1.02", 2, ""},
                 {4, "1.02.001", 2, plano.MsgFaltaTitulo},
                 {3, "1.02.001", 2, ""}};
    for (const auto &caso : casos)
        EXPECT_EQ(Gravar(caso.codigo, caso.classificacao, caso.tipo), caso.recusa) << caso.codigo << ' ' << caso.classificacao;
}

TEST_F(Classification, ATitleGoesAfterWhatIsBelowIt)
{
    EXPECT_EQ(Recusa([&] { plano.CheckDelete(2); }), plano.MsgComSubordinadasNoPlano);
    EXPECT_EQ(Recusa([&] { plano.CheckDelete(4); }), "") << "1.020 isn't below 1.02";
    EXPECT_EQ(Recusa([&] { plano.CheckDelete(9); }), plano.MsgNaoEncontrada);
}

TEST_F(Classification, AChartKeyedByItsClassificationHasNoTwins)
{
    // With the classification as key, 1.01.001 is refused a second time, though the first test
    // accepts it.
    plano.ChaveLocal = "ClassifCategoria";
    plano.PrimeiroNivel1 = false;
    EXPECT_EQ(Gravar(0, "1.01.001", 2), plano.MsgTituloExistente);
    EXPECT_EQ(Gravar(3, "1.01.002", 2), "");
    EXPECT_EQ(Gravar(0, "2", 2), "");
}
