/*
 * Turns stored numbers of the product's enumerations into the Portuguese texts that people read.
 * Constant tables pair each text with its value, and the short functions hand a table and a number
 * to NomeDoValor. Lists of codes go through DescreverLista, which looks up one piece at a time.
 * The page of a union's index takes a table of its own, whose path is joined to the address that
 * EnderecoServico gives.
 */
#include "zIriTipos.h"
#include "nNomesValores.h"
#include "nPrograma.h"
#include "nVariant.h"
#include <algorithm>

namespace zIriTipos {

namespace {

constexpr TnNomeValor TiposConstrucao[] = {{u"Alvenaria", tcAlvenaria}, {u"Madeira", tcMadeira}, {u"Mista", tcMista}};
constexpr TnNomeValor EstadosImovel[] = {{u"Novo", tiNovo}, {u"Reformado", tiReformado}, {u"SemiNovo", tiSemiNovo}, {u"Usado", tiUsado}};
constexpr TnNomeValor RegimesUniao[] = {
    {u"Comunhão universal de bens", ruComunhaoUniversal},
    {u"Comunhão parcial de bens", ruComunhaoParcial},
    {u"Separação de bens", ruSeparacaoBens},
    {u"União Estável", ruUniaoEstavel},
};
constexpr TnNomeValor EstadosCivis[] = {
    {u"Solteiro(a)", ecSolteiro}, {u"Casado(a)", ecCasado},           {u"Divorciado(a)\\Separado(a) Judicialmente", ecDivorciado},
    {u"Viúvo(a)", ecViuvo},       {u"União Estável", ecUniaoEstavel}, {u"Outros", ecOutros},
};
constexpr TnNomeValor TiposEmpreendimento[] = {
    {u"Edifício", teEdificio},
    {u"Condomínio", teCondominio},
    {u"Lançamentos", teLancamento},
    {u"Loteamentos", teLoteamento},
};
constexpr TnNomeValor Periodicidades[] = {
    {u"Mensal", tprMensal},       {u"Bimestral", tprBimestral}, {u"Trimestral", tprTrimestral}, {u"Quadrimestral", tprQuadrimestral},
    {u"Semestral", tprSemestral}, {u"Anual", tprAnual},
};
constexpr TnNomeValor TiposInscricao[] = {{u"CPF", ifCPF}, {u"CNPJ", ifCNPJ}, {u"Outros(Exterior)", ifExterior}};

// Rows are found by the site's number, not by position, because the numbers have a gap at 3.
// Servico is the name handed to EnderecoServico, and Pagina is the path put after its answer.
struct TnPaginaCUB {
    TnSiteDadosCUB Site;
    QStringView Servico, Pagina;
};
constexpr TnPaginaCUB PaginasCUB[] = {
    {cubTarvela, u"CUBTarvela", u"/cub"},
    {cubFlorianopolis, u"CUBFlorianopolis", u"/"},
    {cubBlumenau, u"CUBBlumenau", u"/cub2006.asp"},
    {cubJoinville, u"CUBJoinville", u"/indicadores/cub-sc-2006-informacoes-sobre-custo-unitario-basico.html"},
};

QString DescreverLista(std::span<const TnNomeValor> tabela, const QString &codigos)
{
    // Splitting an empty text still gives one empty piece, which would count as 0 and read as
    // "Alvenaria"; the early return keeps an empty list empty.
    if (codigos.isEmpty())
        return {};
    QString texto, separador;
    for (const QString &codigo : codigos.split(u';')) {
        const QString nome = NomeDoValor(tabela, VarToIntDef(codigo));
        if (!nome.isEmpty())
            texto += separador + nome;
        separador = "; ";
    }
    return texto;
}

}

QString TMobListDescricao::PegarTipoConstrucao(const QString &codigos) { return DescreverLista(TiposConstrucao, codigos); }
QString TMobListDescricao::PegarTipoEstadoImovel(const QString &codigos) { return DescreverLista(EstadosImovel, codigos); }

QString DescricaoRegimeUniao(TTipoRegimeUniao regime) { return NomeDoValor(RegimesUniao, regime); }
QString DescricaoEstadoCivil(TTipoEstadoCivil estadoCivil) { return NomeDoValor(EstadosCivis, estadoCivil); }
QString DescricaoTipoEmpreendimento(TTipoEmpreendimento tipo) { return NomeDoValor(TiposEmpreendimento, tipo); }
QString DescricaoPeriodicidade(TPeriodicidade periodicidade) { return NomeDoValor(Periodicidades, periodicidade); }
// The fallback is needed because stored numbers go beyond 1, 2 and 4: a stored 3 reads as
// "Outros".
QString DescricaoTipoInscricao(TTipoInscFederal tipo) { return NomeDoValor(TiposInscricao, tipo, u"Outros"); }

QString DescricaoSiteDadosCub(TnSiteDadosCUB site)
{
    const auto pagina = std::ranges::find(PaginasCUB, site, &TnPaginaCUB::Site);
    if (pagina == std::end(PaginasCUB))
        return {};
    const QString endereco = EnderecoServico(pagina->Servico.toString());
    // Without an address the result stays empty, since "/cub2006.asp" alone would lead to no page.
    return endereco.isEmpty() ? endereco : endereco + pagina->Pagina.toString();
}

}
