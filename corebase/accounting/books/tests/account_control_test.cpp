/*
 * Tests the control that turns typed text into an account, against a small chart of accounts in a
 * test database. Pessoa plays the user: it notes which accounts were offered and takes the last
 * one. The tests then compare the field or parameter with the expected account and with the list
 * of offers.
 */
#include "nBancoDeTeste.h"
#include "nControleContaCtb_U.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nServidorDeTeste.h"

using namespace nControleContaCtb_U;

namespace {

class ControleDeConta : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        const char *sql = "CommandText = 'select * from PLANOESPEC t_t'";
        pacote.Registrar({"TnCtbDCPlanoEspec", TnDeclaracao::Ler("TnCtbDCPlanoEspec", sql), FabricarDM<TnDMClientDataSet>});
        // "1.1" and "1.10" share their first characters without one being above the other, so a
        // group search by bare prefix would show up. "2.1.1" has no "2.1" above it.
        for (const VariantList &linha : std::vector<VariantList>{{1, "1", 1, "Ativo", "0"},
                                                                 {2, "1.1", 1, "Disponível", "0"},
                                                                 {3, "1.1.1", 2, "Banco Azul", "0"},
                                                                 {4, "1.10", 1, "Imobilizado", "1"},
                                                                 {5, "1.10.1", 2, "Veículos", "1"},
                                                                 {6, "1.10.2", 2, "Máquinas", "1"},
                                                                 {7, "2", 1, "Passivo", "0"},
                                                                 {8, "2.1.1", 2, "Banco a pagar", "0"}})
            Executar(
                "insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA, CONTAIMOB) values (1, ?, ?, ?, ?, ?)",
                linha);
        // The field needs an open record to write to.
        lancamento.CreateDataSet();
        lancamento.Append();
        controle.SetContaCtb(conta);
    }

    /// Notes the accounts that were offered, and takes the last one.
    struct Pessoa : TnRespostas {
        bool Escolher(TnDMClientDataSet &consulta) override
        {
            // Cleared at each offer and not between texts, so an old list remains when nobody is
            // asked. The codes have one digit: "12378" means 1, 2, 3, 7 and 8.
            Oferecidas.clear();
            consulta.nClientDataSet.ForEach([&] { Oferecidas += consulta.Campo("CONTACTB").AsString(); });
            consulta.nClientDataSet.Last();
            return true;
        }
        QString Oferecidas;
    } pessoa;
    TnPacote pacote{"teste"};
    TnClientDataSet lancamento;
    TField &conta = lancamento.AddField("CONTACTBDEB", ftLargeint);
    TnControleContaCtb controle;
};

}

TEST_F(ControleDeConta, ATextFindsAccountsBelowTheirOwnGroups)
{
    QStringList vistos;
    conta.OnSetText = [&](TField &, const QString &texto) { vistos << texto; };
    controle.CriarControleConta();
    controle.CriarControleConta();
    // A number is kept even without such an account, and "0" empties the field. "veic" has a
    // single match, despite case and accent, and is taken without asking. "banco" matches 3 and 8,
    // offered with their groups 1, 2 and 7. "os" matches 5 alone, so the list is still the one
    // from "banco".
    for (const auto &[texto, achada, oferecidas] : std::vector<std::array<const char *, 3>>{
             {"12345", "12345", ""}, {"0", "", ""}, {"veic", "5", ""}, {"banco", "8", "12378"}, {"os", "5", "12378"}}) {
        conta.SetText(texto);
        EXPECT_EQ(conta.AsString() + u'/' + pessoa.Oferecidas, QString(achada) + u'/' + oferecidas) << texto;
    }
    // The field's own handler still runs, once for each text although the control was created
    // twice. The found "5" arrives before the "veic" that led to it.
    EXPECT_EQ(vistos.mid(0, 4), (QStringList{"12345", "0", "5", "veic"}));
    EXPECT_EQ(ErroDe([&] { conta.SetText("caixa"); }), "Nenhuma conta encontrada.");
    conta.Definicao.OnButtonClick(conta);
    EXPECT_EQ(pessoa.Oferecidas, "12345678");
}

TEST_F(ControleDeConta, AProcessChoosesAmongTheFixedAssets)
{
    TnpqPowerParam params;
    TnControleContaCtb doProcesso;
    doProcesso.EhProcesso = doProcesso.EhControlePatrimonial = true;
    EXPECT_EQ(ErroDe([&] { doProcesso.CriarControleConta(); }), "É ncessário informar o TnControleContaCtb.FContaCtbProcesso!");
    doProcesso.SetContaCtbProcesso(params.AddParam("pConta"));
    doProcesso.CriarControleConta();
    EXPECT_EQ(doProcesso.ProcurarConta({}), 2);
    // The fixed assets 4, 5 and 6 with their group 1; account 2, "1.1", isn't a group of "1.10".
    // The last one, 6, goes into the parameter.
    EXPECT_EQ(pessoa.Oferecidas, "1456");
    EXPECT_EQ(params.Param("pConta").AsInteger(), 6);
}
