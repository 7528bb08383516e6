/*
 * Tests the helpers that act on dataset fields and forms: text typed into a code field, amounts
 * worked out or compared, and parameters shown or cleared. The tests that need a record share
 * linha, which SetUp leaves open for input. Digitar runs a setter on its CODIGO field and returns
 * the code left there together with the refusal. Company and establishment reach the searches
 * through the global selection, which is filled in SetUp and emptied with the fixture.
 */
#include "nCadastrosDeTeste.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nFisSfuncoesCampos_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nFisSfuncoesRegistros_U.h"
#include "nFisSfuncoesSimples_U.h"
#include "nFrmConGridDescrCFOP_U.h"
#include "nSelecao.h"
#include "nUtilDB.h"

using namespace nFisSfuncoes_U;

namespace {

class FiscalFields : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        CriarEstabelecimento(1, 2);
        // The searches are made for establishment 1, so the CFOP of establishment 2 below, which
        // also has "Feira" in its text, must never turn up.
        Selecao().SetParam("CodigoEmpresa", 1);
        Selecao().SetParam("CodigoEstab", 1);
        // The same words come with and without accents or capitals and on both sides, entries
        // beginning with 1 and exits with 5.
        for (const VariantList &cfop : {VariantList{1, 1202, "Devolução de venda"},
                                        {1, 5102, "Venda"},
                                        {1, 5102001, "VENDA NA FEIRA"},
                                        {1, 5202, "DEVOLUCAO DE COMPRA"},
                                        {2, 5405, "Feira da filial"}})
            Executar("insert into CFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, DESCRCFOP) values (1, ?, ?, ?)", cfop);
        for (const VariantList &tabela : {VariantList{1, "Vendas"}, {2, "Vendas a prazo"}})
            Executar("insert into TABELACTBFIS (CODIGOEMPRESA, CODIGOTABCTBFIS, DESCRTABCTBFIS) values (1, ?, ?)", tabela);
        linha.FieldDefs = {{"CODIGO", ftInteger}, {"VALOR", ftFloat}, {"CODIGOEMPRESA", ftInteger}, {"CODIGOESTAB", ftInteger}};
        linha.CreateDataSet();
        // The new record stays open, so the tests can assign fields without calling Edit first.
        linha.Append();
    }
    ~FiscalFields() override { Selecao().LimparSelecao(); }

    /// The code that the field has afterwards, and the refusal.
    std::string Digitar(const std::function<void(TField &)> &digitar, const QString &escolha = "nothing is asked")
    {
        TnRespostas pessoa{escolha};
        // The field starts at 9, which shows what a refusal does to it: "9" before the message
        // means that it was left alone, no digit that it was emptied.
        TField &campo = linha["CODIGO"] = 9;
        std::string recusa;
        try {
            digitar(campo);
        } catch (const Exception &erro) {
            recusa = erro.what();
        }
        return campo.AsString().toStdString() + recusa;
    }
    TnClientDataSet linha;
};

}

TEST_F(FiscalFields, ACFOPIsTypedOrFoundByItsDescription)
{
    const auto cfop = [](const char *texto, TnTipoCFOP tipo = tcTodos) {
        return [=](TField &campo) { CODIGOCFOPSetText(campo, texto, tipo); };
    };
    // Before the packages are opened the search by description can't be made, and the field ends
    // up empty.
    EXPECT_EQ(Digitar(cfop("venda")), "Problema ao obter a natureza.");
    AbrirPacotes({"realtydict", "fiscaldesk"});
    // Digits after the fourth are the extension, filled to three places: 5102 and 9 give 5102009.
    EXPECT_EQ(Digitar(cfop("51029")), "5102009");
    EXPECT_EQ(Digitar(cfop("5.102")), "5102");
    EXPECT_EQ(Digitar(cfop("")), "");
    // A single match is taken without a question.
    EXPECT_EQ(Digitar(cfop("feira")), "5102001") << "the branch's is not offered";
    EXPECT_EQ(Digitar(cfop("devolução", tcSaida)), "5202");
    EXPECT_EQ(Digitar(cfop("venda", tcEntrada)), "1202");
    // More than one CFOP has "venda", so the person chooses; an empty answer below clears the
    // field.
    EXPECT_EQ(Digitar(cfop("venda"), "5.102.001"), "5102001");
    EXPECT_EQ(Digitar(cfop("venda"), ""), "");
    EXPECT_EQ(Digitar(cfop("frete")), "Nenhuma natureza foi encontrada.");

    // Refreshes the query as the search window might, counts its rows and then chooses nothing.
    // The filter by type must survive the refresh: 5102 and 5102001 remain, and 1202 stays out
    // although its text has "venda".
    struct TnAtualiza : TnRespostas {
        int Linhas = 0;
        bool Escolher(TnDMClientDataSet &consulta) override
        {
            consulta.Refresh();
            Linhas = consulta.nClientDataSet.RecordCount();
            return false;
        }
    } pessoa;
    CODIGOCFOPSetText(linha["CODIGO"], "venda", tcSaida);
    EXPECT_EQ(pessoa.Linhas, 2) << "a refresh brings no entry among the exits";
}

TEST_F(FiscalFields, AnAccountingTableToo)
{
    AbrirPacotes({"realtydict", "fiscaldesk"});
    const auto tabela = [](const char *texto) { return [=](TField &campo) { CODIGOTABCTBFISSetText(campo, texto); }; };
    // A number of this length is accepted although only tables 1 and 2 exist. 12345 is refused,
    // and the field keeps its 9.
    EXPECT_EQ(Digitar(tabela("12")), "12");
    EXPECT_EQ(Digitar(tabela("0")), "") << "none";
    EXPECT_EQ(Digitar(tabela("12345")), "9Registro não encontrado e o código não é suportado para cadastro.");
    EXPECT_EQ(Digitar(tabela("PRAZO")), "2");
    // "vendas" fits both descriptions, so the answer decides; "PRAZO" fits only the second.
    EXPECT_EQ(Digitar(tabela("vendas"), "Vendas"), "1");
    EXPECT_EQ(Digitar(tabela("compras")), "Nenhuma tabela contábil foi encontrada.");
}

TEST_F(FiscalFields, TheSearchShowsWhatACFOPAssesses)
{
    Executar("update CFOP set DESCRCOMPLCFOP = 'Venda de mercadoria', APURAISS = '1', EXVALORADICIONAL = 2 where CODIGOCFOP = 5102");
    TnRespostas pessoa;
    nFrmConGridDescrCFOP_U::FOnVisualizarDescrCFOP(1, 1, 5102);
    nFrmConGridDescrCFOP_U::FOnVisualizarConfigCFOP(1, 1, 5102);
    EXPECT_EQ(pessoa.Perguntas.value(0), "Venda de mercadoria");
    // One line for each setting; only the two switched on above may say "Sim".
    const QStringList linhas = pessoa.Perguntas.value(1).split('\n');
    EXPECT_EQ(linhas.size(), 15);
    EXPECT_EQ(linhas.filter("Sim"), QStringList({"ISS: Sim", "Valor Adicionado: Sim"}));
}

TEST_F(FiscalFields, AmountsAreComputedShownAndCompared)
{
    TField &valor = linha["VALOR"], &base = linha["CODIGO"];
    SetarDisplayFormat(1, 1, valor);
    EXPECT_EQ(valor.DisplayFormat, "#,##0.000000");
    // An empty amount is still to be computed; once it has a value, it isn't.
    EXPECT_TRUE(IsCalcular(linha, &valor));
    EXPECT_EQ(ValidarAlteracaoCampo(valor), acNenhuma);
    base = 201;
    valor = 0.5;
    // Rate and result are the same field, so the rate must be read before the result is written.
    // 201 × 0.5 / 100 = 1.005, which must round up to 1.01, though the nearest binary number lies
    // just below 1.005.
    CalcularValorImposto(base, valor, valor);
    EXPECT_EQ(valor.AsFloat(), 1.01);
    EXPECT_FALSE(IsCalcular(linha, &valor));
    EXPECT_EQ(ValidarAlteracaoCampo(valor), acPreenchido);
    RegistrarValorFormula(valor, base);
    EXPECT_FALSE(IsCalcular(linha));
    // Makes the present values the old ones. From then on 201 is no change, 2 is an alteration and
    // an empty value a deletion.
    linha.MergeChangeLog();
    linha.Edit();
    for (const auto &[novo, alteracao] : {std::pair{Variant(201), acNenhuma}, {2, acAlterado}, {{}, acApagado}})
        EXPECT_EQ(ValidarAlteracaoCampo(valor = novo), alteracao);
}

TEST_F(FiscalFields, ABranchThatIsNoSCPIsAskedAbout)
{
    // Establishment 1 raises no question. "Sim" lets establishment 2 pass in the loop, and "Não"
    // makes the last call, still for establishment 2, refuse.
    TnRespostas pessoa{"Sim", "Não"};
    linha["CODIGOEMPRESA"] = 1;
    for (const int estab : {1, 2}) {
        linha["CODIGOESTAB"] = estab;
        ValidarEstabSCP(linha);
    }
    EXPECT_THROW(ValidarEstabSCP(linha), EnField);
}

TEST_F(FiscalFields, AFormShowsSharesAndIsCleared)
{
    TnProcesso<TnDMPowerParam> processo;
    const TnpqParamItem receita = processo.AddParam("pReceita", {{"Tipo", "TnFMTBCDField"}}), oculto = processo.AddParam("pOculto");
    receita = 1;
    oculto = "fica";
    const TnFormulario &form = processo.CriarForm();
    processo.EdVisibleField("pOculto", false);
    // The revenue of 1 is shown as a share of the total: 1 / 3 gives 33,3333%. A total of 0 gives
    // 0,0000% instead of a division by zero.
    for (const auto &[total, texto] : {std::pair{3, "33,3333%"}, {0, "0,0000%"}}) {
        TnGeradorLabelsPercentuaisSimplesNacional::New(total)->Gerar({&receita.Campo});
        EXPECT_EQ(form.Nota("pReceita").Texto, texto);
    }
    TnUtils::LimparParametrosProcesso(processo);
    // The hidden parameter keeps its value, the visible one is emptied, so the joined text is just
    // "fica".
    EXPECT_EQ(receita.AsString() + oculto.AsString(), "fica");
}

TEST_F(FiscalFields, TheEntriesOfAKeyedDocumentAreForgotten)
{
    // LimparLctoTemporario takes no argument, so the data module is created under the registered
    // class name for it to work on.
    nRegisterClass({"TnFisDMLctoFisGer", {}, FabricarDM<TnDMClientDataSet>});
    TnClientDataSet &lancamentos = CriarDM<TnDMClientDataSet>("TnFisDMLctoFisGer")->nClientDataSet;
    lancamentos.FieldDefs = {{"VALOR", ftInteger}};
    lancamentos.CreateDataSet();
    lancamentos.AppendRecord({1});
    // One record is stored and a second is still being entered. Both must go, and no change may be
    // left to apply.
    lancamentos.Append();
    LimparLctoTemporario();
    EXPECT_TRUE(lancamentos.IsEmpty() && !lancamentos.Editando() && lancamentos.ChangeCount() == 0);
    // The module goes before its class is unregistered; lancamentos refers into it and must not be
    // used after this.
    DestruirTodosDM();
    nUnRegisterClass("TnFisDMLctoFisGer");
}
