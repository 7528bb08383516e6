#include "nLivrosDeTeste.h"
#include "nDialogos.h"
#include "nFisDPDuplicarCFOPImpostoBase_U.h"
#include "nFisDPManuConfigImpFederalBase_U.h"

namespace {

struct Manter : nFisDPManuConfigImpFederalBase_U::TnFisDPManuConfigImpFederalBase {
    void CarregarDados() override
    {
        for (const int cfop : {5101, 5102})
            nClientDataSet.AppendRecord({0, "", cfop, "Venda", {}, {}, 0, 0});
    }
    void PrepararSQLs() override
    {
        nSQLDataSetINSERIR =
            "insert into CFOPIMPOSTO (CODIGOEMPRESA, CODIGOESTAB, VARIACAOIMPOSTO, CODIGOCFOP, REGRABASECALCULO, CODIGOIMPOSTO) values (1, 1, 1, ?, ?, ?)";
    }
    void ValidarImpostoApuracao() override {}
    QString GetTituloTab() const override { return "PIS"; }
    void AtualizarCadastro(int64_t) override {}
};
struct Duplicar : nFisDPDuplicarCFOPImpostoBase_U::TnFisDPDuplicarCFOPImpostoBase {
    QString GetSQLCFOPImposto() const override { return "select * from CFOPIMPOSTO"; }
    QString GetNomeTabela() const override { return "CFOPIMPOSTO"; }
    QString GetChavePrimaria() const override { return "CODIGOEMPRESA;CODIGOESTAB;CODIGOCFOP"; }
    QString GetFiltroDestino() const override { return "TAB.CODIGOESTAB = 1"; }
    QString GetNomeClasseTelaDeCadastro() const override { return "TnFisDMCFOP"; }
};

using CFOPSettings = Livros;

TEST_F(CFOPSettings, AreSavedTogetherAndCopiedWhereTheCFOPExists)
{
    AbrirPacotes({"realtydict", "fiscaldesk"});
    for (const auto &[estab, cfop] : {std::pair{1, 5101}, {1, 5102}, {2, 5102}})
        Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, DESCRCFOP", {estab, cfop, "Venda"});
    InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, LANCACFOP", {9, "1"});
    InsertRegistro("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO", {9, 1});
    Linha("CFGESTABFIS", "CODIGOESTAB", {2});
    TnRespostas respostas;
    TnProcesso<Manter> manter;
    manter.AddParam("pCodigoEmpresa") = 1;
    manter.AddParam("pCodigoEstab") = 1;
    manter.DataModuleCreate();
    manter.Executar();
    TnClientDataSet &linhas = manter.nClientDataSet;
    linhas.Edit();
    linhas["CODIGOOPERACAOFIS"] = 9;
    linhas["REGRABASECALCULO"] = "vlrNenhum";
    EXPECT_EQ(Recusa([&] { linhas.Post(); }), "A regra definida é inválida.");
    linhas["REGRABASECALCULO"] = "vlrContabil";
    manter.CopiarDados();
    linhas.Next();
    manter.ColarDados();
    Linha("CFOPIMPOSTO", "CODIGOESTAB, CODIGOCFOP, CODIGOIMPOSTO, VARIACAOIMPOSTO", {1, 5102, 9, 1});
    EXPECT_THROW(manter.GravarPeloUsuario(), EDatabaseError);
    EXPECT_EQ(linhas.Agregar("SUM(GERAR)"), 2);
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    Executar("delete from CFOPIMPOSTO");
    manter.GravarPeloUsuario();
    EXPECT_EQ(linhas.Agregar("SUM(DADOBANCO)"), 2);

    TnProcesso<Duplicar> duplicar;
    duplicar.FGerarMsg = false;
    for (const char *nome : {"pCodigoEmpresa", "pCodigoEstab", "pAlterarCFOPImposto", "pCodEmpresaDest"})
        duplicar.AddParam(nome) = 1;
    duplicar.AddParam("pCodEstabDest") = 2;
    duplicar.Executar();
    EXPECT_TRUE(duplicar.Mensagens.Texto().contains("Natureza 5101 não está cadastrada."));
    EXPECT_EQ(Linhas("select CODIGOCFOP, REGRABASECALCULO from CFOPIMPOSTO where CODIGOESTAB = 2"), "5102,vlrContabil");
    Linha("CFOPIMPOSTO", "CODIGOESTAB, CODIGOCFOP, CODIGOIMPOSTO, VARIACAOIMPOSTO", {1, 5102, 9, 2});
    EXPECT_THROW(duplicar.Executar(), EAbort);
    EXPECT_TRUE(duplicar.Mensagens.Texto().contains("CFOP Duplicada: 5.102"));
}

}
