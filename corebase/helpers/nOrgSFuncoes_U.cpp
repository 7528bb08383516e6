/*
 * Turns the number of a subdivision into its caption through a table, and into its module by
 * arithmetic alone. The two are independent, so a number without a caption can still have a
 * module.
 */
#include "nOrgSFuncoes_U.h"
#include "nNomesValores.h"

namespace nOrgSFuncoes_U {

namespace {

// Each module has twenty numbers.
constexpr TnPerModulo Modulos[] = {npmnCtb, npmnCtr, npmnFis, npmnFpa, npmnInv, npmnPAT, npmnPro};
// The position in Modulos carries meaning: moving an entry would assign its twenty numbers to
// another module.
constexpr int NumerosPorModulo = 20;

constexpr TnNomeValor SubDivisoes[] = {
    {u"Contabilidade", 1},
    {u"Controle Tributos - Débitos", 20},
    {u"Controle Tributos - Créditos", 21},
    {u"Fiscal - Entradas e Saídas", 40},
    {u"Fiscal - Entradas Retidas", 41},
    {u"Fiscal - Saídas Retidas", 42},
    {u"Fiscal - Duplicatas Entradas e Saídas", 43},
    {u"Fiscal - Baixas Duplicatas Entradas e Saídas", 44},
    {u"Fiscal - Detalhamento Produtos (por NF)", 45},
    {u"Fiscal - Detalhamento Produtos (por item)", 46},
    {u"Fiscal - Detalhamento Produtos (por CFOP)", 48},
    {u"Folha Pagamento - Ativos", 60},
    {u"Folha Pagamento - Processados", 61},
    {u"Folha Pagamento - Admissões", 62},
    {u"Folha Pagamento - Rescisões", 63},
    {u"Folha Pagamento - Rescisões Complem.", 64},
    {u"Folha Pagamento - Férias", 65},
    {u"Inventário", 80},
    {u"Patrimonial - Itens", 100},
    {u"Patrimonial - Baixa", 101},
    {u"Patrimonial - Encargos", 102},
    {u"Protocolo - Protocolo", 120},
    {u"Protocolo - Itens", 121},
    {u"Protocolo - Movimento/Documento", 122},
};

}

QString PegarCaptionModuloSubDivisao(int64_t codigo) { return NomeDoValor(SubDivisoes, codigo); }

std::optional<TnPerModulo> PegarCodigoModulo(int64_t codigo)
{
    // Numbers 1 to 139 pass, as seven modules of twenty end before 140. Zero and negatives give no
    // module.
    if (codigo < 1 || codigo >= NumerosPorModulo * int(std::size(Modulos)))
        return {};
    // Integer division picks the entry: 48 / 20 is 2, npmnFis; 120 / 20 is 6, npmnPro.
    return Modulos[codigo / NumerosPorModulo];
}

}
