// What other plug-ins add to a company, and who may work on it.
#include "nCadastrosDeTeste.h"
#include "nCripto.h"
#include "nNaContabilidade.h"

namespace {

// Gives each test companies 7 and 8 with 7 selected, so that a test can tell the selected company
// from another one.
class Company : public NaContabilidade {
protected:
    void SetUp() override
    {
        NaContabilidade::SetUp();
        for (const int empresa : {7, 8})
            CriarEmpresa(empresa);
        Escolher({{"CodigoEmpresa", 7}, {"CodigoEstab", 1}});
    }
    void TearDown() override
    {
        // The last case of the user test leaves user 5 set; the reset comes before the base's
        // clean-up, which would otherwise run as that limited user.
        nDMConexao.CodigoUsuario = 0;
        NaContabilidade::TearDown();
    }
};

}

TEST_F(Company, HasAllItsPagesAndItsWriteOffsOpenOnIt)
{
    auto &empresas = Abrir("TnZovDMEmpresa");
    EXPECT_EQ(empresas.DetalheCount(), 10);
    empresas.nClientDataSet.Cancel();
    // The selected company stays 7, so the 8 expected below shows that the write-offs take the
    // current row.
    ASSERT_TRUE(empresas.nClientDataSet.Locate("CODIGOEMPRESA", 8));
    // Stands in for the person at the dialogs: notes which process opens and for which company,
    // and returns false, so that no dialog is confirmed.
    struct Pessoa : TnRespostas {
        QStringList Abertas;
        bool ShowModal(TnDM &modulo) override
        {
            Abertas << modulo.ClassName() + ' ' + dynamic_cast<TnDMPowerParam &>(modulo).Param("pCodigoEmpresa").AsString();
            return false;
        }
    } pessoa;
    for (const auto &botao : empresas.Form()->Botoes())
        if (botao->Caption.startsWith("Baixar"))
            botao->Execute();
    EXPECT_EQ(pessoa.Abertas.join(", ").toStdString(), "TnZovDPBaixarSocio 8, TnZovDPBaixarEstab 8");
}

TEST_F(Company, EachModuleKeepsItsOptionsOnAPage)
{
    auto &modulos = Abrir("TnZovDMCfgEmpresaModulo");
    EXPECT_EQ(modulos.DetalheCount(), 4);
    Incluir(Detalhe(modulos, "TnCtbDMCfgEmpresaCtb"), {{"DATAINICIALEXERC", "01/01/2024"}, {"DATAFINALEXERC", "31/12/2024"}});
    for (const char *pagina : {"TnFisDMCfgEmpresaFis", "TnCtrDMCfgEmpresaCtr", "TnPatDMCfgEmpresaPat"})
        EXPECT_TRUE(Detalhe(modulos, pagina).nClientDataSet.Active()) << pagina;
    // The test doesn't enter the company code; 7 comes from the selection.
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, DATAFINALEXERC from CFGEMPRESACTB"), "7 31/12/2024");
}

TEST_F(Company, OutsideTheUsersFilterIsRefusedByAProcessToo)
{
    Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, FILTROEMPRESA) "
             "values (5, 'ANA', 'Ana', 'x', ?)",
             {Cripto("CodigoEmpresa = 7", 1, "5")});
    // User 0 has no filter here and may use company 8. User 5 is limited to 7, so 7 passes and 8
    // is refused; an empty text means that no EnField came.
    const std::tuple<int, int, const char *> casos[] = {
        {0, 8, ""}, {5, 7, ""}, {5, 8, "Esta empresa não está liberada para este usuário."}};
    for (const auto &[usuario, empresa, recusa] : casos) {
        nDMConexao.CodigoUsuario = usuario;
        const auto totais = ExigirDMNovo<TnDMPowerParam>("TnFisDPGerarTotalCFOP");
        totais->Param("pCodigoEmpresa") = empresa;
        totais->Param("pDataInicial") = "01/03/2024";
        totais->Param("pDataFinal") = "31/03/2024";
        QString dito;
        try {
            totais->Executar();
        } catch (const EnField &erro) {
            dito = erro.Message();
        }
        EXPECT_EQ(dito.toStdString(), recusa) << usuario << ' ' << empresa;
    }
}
