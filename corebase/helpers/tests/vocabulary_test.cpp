/*
 * Pins down values and texts that are stored or shown elsewhere: the numbers behind enumerations,
 * their descriptions, the module of each subdivision code and the lifetime of objects held through
 * an interface. The tests do not depend on each other. Many of them probe the edges, where a code
 * has no member or a text is not recognised, since each function has its own answer there.
 */
#include "nIncTipos.h"
#include "nLocShare.h"
#include "nOrgSFuncoes_U.h"
#include "nPrograma.h"
#include "zIriTipos.h"
#include <gtest/gtest.h>

using namespace zIriTipos;
using namespace nVenTipos;
using namespace nIncTipos;

TEST(Vocabulary, StoredForms)
{
    EXPECT_EQ(THelperEnumStr(dcSim), "1");
    EXPECT_EQ(THelperEnumStr(gpSocioResponsavel), "22");
    EXPECT_EQ(THelperEnumStr(acDiminui), "-1");
    // The number of an operation serves as a sign: a debit is -1, so 12.5 becomes -12.5.
    EXPECT_EQ(THelperEnumInt(opDebito) * 12.5, -12.5);
    EXPECT_EQ(THelperEnumInt(TConvertEnum::TAcumuladorToOperacao(acDiminui)), -1);
    // The last member of a list tells whether one was lost or added before it.
    const std::pair<int, int> ultimos[] = {
        {tisReservado, 6}, {etOutros, 9},        {tcOutros, 7},           {tcEMailAlternativo, 9}, {trFilho, 7},
        {ipIssRetido, 6},  {taOutros, 6},        {baOutros, 4},           {mvExclusao, 4},         {ifExterior, 4},
        {cubJoinville, 5}, {rpChequeRateado, 4}, {ppAntecipOutroRcto, 7}, {veReservaVenda, 5},     {coOesteNoroeste, 15},
        {suFretePagar, 4}, {meBaixaPerda, 3},
    };
    for (const auto &[membro, valor] : ultimos)
        EXPECT_EQ(membro, valor);
}

TEST(Vocabulary, ListsOfCodesAreReadable)
{
    // A code that is not a number, or is empty, reads as "Novo", while an unknown number gives an
    // empty text and keeps its separator: "9;1" becomes "; Reformado".
    const std::pair<const char *, const char *> estados[] = {
        {"2;x;3", "SemiNovo; Novo; Usado"}, {"", ""}, {"9;1", "; Reformado"}, {"1;", "Reformado; Novo"}};
    for (const auto &[codigos, texto] : estados)
        EXPECT_EQ(TMobListDescricao::PegarTipoEstadoImovel(codigos), texto) << codigos;
    EXPECT_EQ(TMobListDescricao::PegarTipoConstrucao("0;2"), "Alvenaria; Mista");
}

TEST(Vocabulary, TextsOfValues)
{
    EXPECT_EQ(DescricaoTipoInscricao(ifExterior), "Outros(Exterior)");
    // Values without a member of their own differ by function: here "Outros", for a sale an empty
    // text, for a stock movement the general "Entrada (+)".
    EXPECT_EQ(DescricaoTipoInscricao(TTipoInscFederal(3)), "Outros");
    EXPECT_EQ(DescricaoTipoVenda(TnTipoVenda(2)), "");
    EXPECT_EQ(DescricaoTipoVenda(veReservaLocacao), "Reserva Locação");
    EXPECT_EQ(DescricaoTipoMvtoEstoque(meEntradaEstornoUso), "Entrada por Estorno de Uso (+)");
    EXPECT_EQ(DescricaoTipoMvtoEstoque(TnTipoMvtoEstoque(7)), "Entrada (+)");
    EXPECT_EQ(DescricaoFormaRateio(frNenhum), "");
    EXPECT_EQ(TipoMvtoEstoqueListaBaixaParaCustos(), "-3;-2;2;3");
    EXPECT_EQ(TipoMvtoEstoqueListaEntrTransfParaCustos(), "-1;0;1");
    for (int i = ppEntrada; i <= ppAntecipOutroRcto; ++i)
        EXPECT_EQ(ValorTipoProcessoParcela(DescricaoTipoProcessoParcela(TnTipoProcessoParcela(i))), i);
    // The text is compared with its case, and one that is not found falls back to ppParcela.
    EXPECT_EQ(ValorTipoProcessoParcela("entrada"), ppParcela);
    // The last instalment takes up the rounding: three of 33.33 make 99.99, and the missing 0.01
    // raises it to 33.34.
    EXPECT_DOUBLE_EQ(VerificarSetemDiferenca(100, 99.99, 33.33), 33.34);
}

TEST(Vocabulary, ConstructionIndexPagesNeedTheirSite)
{
    // This check must come before the setting is written, as without a site there is no page to
    // give.
    EXPECT_EQ(DescricaoSiteDadosCub(cubBlumenau), "");
    CriarINIProduto().Gravar("Enderecos", "CUBBlumenau", "http://localhost:8080/");
    EXPECT_EQ(DescricaoSiteDadosCub(cubBlumenau), "http://localhost:8080/cub2006.asp");
    EXPECT_EQ(DescricaoSiteDadosCub(TnSiteDadosCUB(3)), "");
}

TEST(Vocabulary, OrganiserSubdivisions)
{
    using namespace nOrgSFuncoes_U;
    EXPECT_EQ(PegarCaptionModuloSubDivisao(48), "Fiscal - Detalhamento Produtos (por CFOP)");
    EXPECT_EQ(PegarCaptionModuloSubDivisao(47), "");
    // The pairs stand on the borders of the ranges: 19 is still npmnCtb and 20 is npmnCtr, while 0
    // and 140 lie outside and give no module.
    const std::pair<int, std::optional<TnPerModulo>> modulos[] = {{0, {}},        {1, npmnCtb},  {19, npmnCtb}, {20, npmnCtr},
                                                                  {47, npmnFis},  {60, npmnFpa}, {99, npmnInv}, {100, npmnPAT},
                                                                  {139, npmnPro}, {140, {}}};
    for (const auto &[codigo, modulo] : modulos)
        EXPECT_EQ(PegarCodigoModulo(codigo), modulo) << codigo;
}

TEST(Vocabulary, ObjectsLiveAsLongAsAnInterfaceHoldsThem)
{
    struct TnEvento : nLocShare::TIObject, nLocShare::IValueObject<TnEvento> {
        TnEvento(int codigo, bool &vivo) : Codigo(codigo), Vivo(vivo) { Vivo = true; }
        ~TnEvento() override { Vivo = false; }
        bool MesmoQue(const TnEvento &outro) const override { return Codigo == outro.Codigo; }
        int Codigo;
        // A reference to the caller's flag, which must outlive the object because the destructor
        // writes to it.
        bool &Vivo;
    };
    bool vivo = false, outroVivo = false;
    std::shared_ptr<nLocShare::IValueObject<TnEvento>> evento = std::make_shared<TnEvento>(7, vivo);
    EXPECT_TRUE(vivo);
    // The temporaries get a flag of their own; with vivo, their destruction would mark the held
    // object as gone.
    EXPECT_TRUE(evento->MesmoQue(TnEvento(7, outroVivo)));
    EXPECT_FALSE(evento->MesmoQue(TnEvento(8, outroVivo)));
    evento.reset();
    EXPECT_FALSE(vivo);
}
