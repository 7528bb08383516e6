/*
 * Checks the bookkeeping of a portal import against a test database: which steps a run has and how
 * their status may change, the statements for the event tables, and the small helpers for lists
 * and numbers. Steps are given by enum value, but a run numbers its own from 1, so S-1005 has code
 * 4 and may be third.
 */
#include "nFolhaDeTeste.h"
#include "nFpaConstSqlImpPortaleSocial_U.h"
#include "nFpaImpPortaleSocialEtapa_U.h"
#include "nFpaImportacaoeSocialRecord_U.h"
#include "nFpaImportacaoeSocialUtil_U.h"
#include "nUtil.h"

using namespace nFpaConstSqlImpPortaleSocial_U;
using namespace nFpaImportacaoeSocialUtil_U;
using namespace nImpPortaleSocialEtapasEnum_U;

namespace {

class PortalImport : public FolhaDeTeste {
protected:
    std::string Etapas() { return Linhas(controle.BuscarResultados(), "SEQ;CODIGOETAPA;STATUS"); }
    nFpaImpPortaleSocialEtapa_U::TnFpaImpPortaleSocialEtapa controle;
};

TEST_F(PortalImport, StepsAreFoundByTheirCodeAndNotByTheirPosition)
{
    EXPECT_EQ(TnImpPortaleSocialEtapasEnum::GetName(eseS3000), "S-3000");
    EXPECT_EQ(TnImpPortaleSocialEtapasEnum::GetArrayValues().back(), 44);
    // Without a selection the run has a single step, loading the site (code 2).
    controle.IniciarControleEtapas(1, "");
    EXPECT_EQ(Etapas(), "1|2|0");
    // The selection is sorted by code and the site's step put before it, giving 2, 3, 4, 44.
    controle.IniciarControleEtapas(1, "44;4;3");
    controle.AtualizarStatusEtapa(eseS1005, tErro, " primeira mensagem");
    // S-1005 is already in error, so this second message is not kept.
    controle.AtualizarStatusEtapa(eseS1005, tErro, "repetida");
    // S-1005 stays in error (3) in spite of the success, and S-1020 is ignored because this run
    // lacks it.
    for (const auto etapa : {esesCarregarSite, eseS1005, eseS1020})
        controle.AtualizarStatusEtapaSemRestricoes(etapa, tSucesso);
    EXPECT_EQ(Etapas(), "1|2|4;2|3|0;3|4|3;4|44|0");
    EXPECT_EQ(controle.PegarSeqEtapa(esesValidacoesFinais), 4);
    EXPECT_EQ(controle.PegarSeqEtapa(eseS1020), 0);

    // Going back to processing first lets the new error record its message. Saving twice must not
    // double the rows.
    controle.AtualizarStatusEtapa(eseS1005, tProcessando, "");
    controle.AtualizarStatusEtapa(eseS1005, tErro, "segunda");
    controle.GravarControleEtapas(), controle.GravarControleEtapas();
    EXPECT_EQ(Linhas(TnFpaConstSqlImpPortaleSocialEtapaMensagem::GetSqlPegarMensagens(), {1}), "1|3|1|4|primeira mensagem;1|3|2|4|segunda");

    // With pending steps, import 2 has nothing saved and starts afresh, while import 1 gets its
    // saved steps back. There the finished site step stays at 4 and the failed S-1005 can go to 1.
    controle.TipoExecucao = nFpaEtapas::tEtapasPendentes;
    controle.IniciarControleEtapas(2, "3");
    EXPECT_EQ(Etapas(), "1|2|0;2|3|0");
    controle.IniciarControleEtapas(1, "");
    for (const auto etapa : {esesCarregarSite, eseS1005})
        controle.AtualizarStatusEtapa(etapa, tProcessando, "");
    EXPECT_EQ(Etapas(), "1|2|4;2|3|0;3|4|1;4|44|0");
}

TEST_F(PortalImport, EachEventHasATableWithARowForEachPeriod)
{
    // The count of columns, and the places of those of the key.
    const std::tuple<const TnTabelaImportada &, size_t, std::vector<size_t>> tabelas[] = {
        {TnFpaConstSqlImpPortaleSocialS1000::Tabela, 35, {3}},
        {TnFpaConstSqlImpPortaleSocialS1005::Tabela, 33, {3, 6, 4}},
        {TnFpaConstSqlImpPortaleSocialS1020::Tabela, 21, {3, 4}},
        {TnFpaConstSqlImpPortaleSocialS1030::Tabela, 13, {3, 4}},
        {TnFpaConstSqlImpPortaleSocialS1040::Tabela, 13, {3, 4}}};
    for (const auto &[tabela, colunas, chave] : tabelas) {
        VariantList valores, daChave{0, 1, 2};
        // A column's value is its own position, so STATUS, the last one, reads 34 in the table of
        // 35 columns.
        while (valores.size() < colunas)
            valores.push_back(valores.size());
        // The column after the start of validity is left null.
        valores[chave.back() + 1] = "null";
        for (const char *inicio : {"'2023-01-01'", "'2024-01-01'"}) {
            valores[chave.back()] = inicio;
            Executar(Format(tabela.Inserir(), valores));
        }
        // The loop ended with 2024 in valores, so this key deletes the 2024 row and the 2023 one
        // must remain.
        for (const size_t posicao : chave)
            daChave.push_back(valores[posicao]);
        Executar(Format(tabela.DeletarRegistro(), daChave));
        EXPECT_EQ(Executar(Format(tabela.Deletar(), {1})), 0);
        EXPECT_EQ(Linhas(*ExecutarSQL(Format(tabela.Pegar(), {0})), "DATAINICIAL;STATUS"), "01/01/2023|" + std::to_string(colunas - 1));
    }
}

TEST_F(PortalImport, ListsAndNumbers)
{
    QString codigos = "A;BA;C";
    // Taking out "A" must leave "BA" whole. An empty list gives an empty item and stays empty.
    for (const auto &[item, resto] : {std::pair{"A", "BA;C;"}, {"BA", "C;"}, {"C", ""}, {"", ""}}) {
        EXPECT_EQ(ControleImpPortaleSocialUtil().Pop(codigos), item);
        EXPECT_EQ(codigos, resto);
    }
    for (const auto &[matricula, valida] :
         {std::pair{"12", true}, {"1 2", true}, {"eSocial1", false}, {" 1", false}, {"1 ", false}, {"", false}})
        EXPECT_EQ(EhMatriculaValida(matricula), valida) << matricula;
    EXPECT_EQ(ControleImpPortaleSocialUtil().PegarInscricaoFederalEmpresa(1), "11.222.333/0001-81");
    EXPECT_EQ(ControleImpPortaleSocialUtil().PegarInscricaoFederalEmpresa(2), "00000000000000");
}

}
