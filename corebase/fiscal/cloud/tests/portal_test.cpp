#include "nBancoDeTeste.h"
#include "nDMClientDataSetBasePesqVykWeb_U.h"
#include "nPrograma.h"
#include "nZovRegrasStatusSincVyk_U.h"

using Portal = BancoDeTeste;

TEST_F(Portal, ARowThatItHasIsSentAgainWhenAWatchedColumnChanges)
{
    TnClientDataSet dados;
    TField &nome = dados.AddField("NOME", ftString), &nota = dados.AddField("NOTA", ftString),
           &status = dados.AddField("STATUS", ftSmallint);
    dados.CreateDataSet();
    for (const int inicial : {0, 1, 2, 7})
        dados.AppendRecord({{}, {}, inicial});
    dados.MergeChangeLog();
    dados.BeforePost = [&](TnClientDataSet &) {
        if (nota.AsString() == "renomear")
            nome = "Ana";
    };
    const auto regras = nZovRegrasStatusSincVyk_U::TnZovRegrasStatusSincVyk::New();
    regras->SetDataSet(dados).SetCamposAVerificar({&nome}).SetCampoStatusSincVyk(status);
    for (const auto &[texto, esperados] : {std::pair{"outra coluna", "0127"}, {"renomear", "0220"}}) {
        QString todos;
        dados.ForEach([&] {
            dados.Edit();
            nota = texto;
            dados.Post();
            todos += status.AsString();
        });
        EXPECT_EQ(todos, esperados);
    }
}

TEST_F(Portal, OnTheWebAListKnowsTheCompaniesOfItsRows)
{
    AbrirPacotes({});
    for (const int codigo : {1, 2, 3})
        Executar("insert into ORGAOEMISSOR values (?, 'SSP', 'select')", {codigo});
    for (const int empresa : {1, 2}) {
        CriarEmpresa(empresa);
        Executar("insert into ORGAOEMISSOREMPRESA values (?, 2)", {empresa});
    }
    TnPacote pacote("teste");
    const char *declaracao = "ChavePrimaria = 'CODIGOORGAOEMISSOR'\nCommandText = 'Select t_t.CODIGOORGAOEMISSOR from ORGAOEMISSOR t_t'";
    pacote.Registrar({"TnZovDCProva", TnDeclaracao::Ler("TnZovDCProva", declaracao),
                      FabricarDM<nDMClientDataSetBasePesqVykWeb_U::TnDMClientDataSetBasePesqVykWeb>});
    const auto lista = ExigirDMNovo<TnDMClientDataSet>("TnZovDCProva");
    lista->nClientDataSetOpen();
    EXPECT_EQ(lista->nClientDataSet.CommandText, lista->Declaracao().CommandText);
    Programa().Http = true;
    lista->Filtrar = "TZ.CODIGOEMPRESA > 0 and t_t.DESCRORGAOEMISSOR = 'select'";
    lista->Refresh();
    EXPECT_EQ(lista->nClientDataSet.RecordCount(), 1);
}
