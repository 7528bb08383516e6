/*
 * Turns fiscal codes into texts and into the numbers that other layouts use. Most functions search
 * a small constant table through Traduzir, which hands back a default when the code has no row.
 * The kinds of tax go through TnNomeValor tables instead, and rates by their position in an array.
 * The currency functions read the database on each call, from the table that TabelaMoeda chooses,
 * and the freight functions rotate three numbers from a given day on.
 */
#include "nFisSfuncoesCodigos_U.h"
#include "nNomesValores.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nFisSSimplesFederalFaixa_U::TnAliqImposto;

namespace nFisSfuncoes_U {
namespace {

// One row of a translation table. Both members point to literals, so the tables can be constexpr
// and own nothing.
struct TnTraducao {
    const char *De, *Para;
};

// The match is exact, so "a" doesn't find "A", and the first matching row wins.
QString Traduzir(std::span<const TnTraducao> tabela, const QString &codigo, const QString &padrao = {})
{
    const auto achada = std::ranges::find_if(tabela, [&](const TnTraducao &linha) { return codigo == linha.De; });
    return achada == tabela.end() ? padrao : achada->Para;
}

// Going through a number drops leading zeros: "01" comes back as "1".
QString NumeroDoModelo(const QString &modelo) { return QString::number(VarToIntDef(modelo, 99)); }

// The column's name becomes part of the query, so it has to be a fixed name from the code; only
// the currency is bound.
int DaMoeda(int64_t moeda, const char *coluna)
{
    return int(PegarValorCampo(TabelaMoeda(), coluna, "CODIGOMOEDA = :MOEDA", {moeda}).AsInteger());
}

// Moves 0, 1 and 2 round in a circle. One step makes 0, 1, 2 into 1, 2, 0 and two steps make them
// 2, 0, 1, so one step and then two give the first number again. Other indicators, and all of them
// when "vale" is false, come back unchanged.
int64_t GirarIndFrete(int64_t indicador, int passos, bool vale)
{
    return vale && indicador >= 0 && indicador <= 2 ? (indicador + passos) % 3 : indicador;
}

}

QString RetornaTipoCombustivel(const QString &codigo)
{
    constexpr TnTraducao Combustiveis[] = {
        {"A", "Álcool"},
        {"AH", "Álcool Hidratado"},
        {"HO", "Álcool Hidratado Outros Fins"},
        {"D", "Diesel Comum"},
        {"DA", "Diesel Aditivado"},
        {"G", "Gasolina Comum"},
        {"GA", "Gasolina Aditivada"},
        {"GN", "Gás Natural Veicular"},
        {"QA", "Querosene Aviação"},
        {"AN", "Álcool Anidro"},
        {"AO", "Álcool Anidro Outros Fins"},
    };
    return Traduzir(Combustiveis, codigo);
}

QString RetornaTipoMovimento(const QString &codigo)
{
    constexpr TnTraducao Movimentos[] = {{"1", "Entrada"}, {"2", "Saída"}};
    return Traduzir(Movimentos, codigo);
}

QString PegarCodSerieISSSM(const QString &serie)
{
    // Both spellings, with and without the hyphen, need a row because the match is exact.
    constexpr TnTraducao Series[] = {{"M-5", "09"}, {"M5", "09"}, {"M-6", "10"}, {"M6", "10"}, {"DE", "04"}, {"RP", "07"}};
    return Traduzir(Series, serie, "01");
}

QString GetTextoOperacaoFisColuna(int coluna, int64_t operacao)
{
    constexpr const char *Despesas[] = {"Total", "Parcela Não Dedutíveis"}, *Atividades[] = {"Atividades em Geral", "Atividade Rural"};
    // The ranges include both ends and have gaps: 3169 or 3291 has no heading. Each Titulos must
    // point to two texts, one for each column.
    const struct {
        int64_t De, Ate;
        const char *const *Titulos;
    } faixas[] = {
        {3000, 3100, Despesas}, {3105, 3168, Despesas}, {3170, 3290, Atividades}, {3295, 3404, Atividades}, {3530, 3669, Atividades}};
    // The test of the column also guards the index below it. Column 2 of operation 3170 reads
    // Titulos[1], "Atividade Rural".
    for (const auto &faixa : faixas)
        if ((coluna == 1 || coluna == 2) && operacao >= faixa.De && operacao <= faixa.Ate)
            return faixa.Titulos[coluna - 1];
    return {};
}

QString FormataCOD_LST(int64_t servico)
{
    if (servico == 0)
        return {};
    // A number below 100 is a group without an item, so it moves two places to the left: 7 becomes
    // 700, then "0700" and "07.00". 101 stays and becomes "0101".
    const QString digitos = PreencherEsquerda(QString::number(servico < 100 ? servico * 100 : servico), 4);
    return digitos.left(2) + "." + digitos.mid(2, 2);
}

QString TnFisFuncoes::PegarModeloEquiSintegra(const QString &modelo)
{
    // The rows come before the numeric fallback, so "30" gives "3" and not "30". A model without a
    // row gives its plain number.
    constexpr TnTraducao Modelos[] = {{"60", "2D"}, {"3", "99"}, {"30", "3"}, {"31", "3A"}, {"32", "3B"}};
    return Traduzir(Modelos, modelo, NumeroDoModelo(modelo));
}

QString TnFisFuncoes::PegarSintegraEquiModelo(const QString &modelo)
{
    // "28" and "29" need their rows, since as numbers they would pass through unchanged. "2D" and
    // "2E" both become "60", which goes back only to "2D". The fallback has two digits: "1" gives
    // "01".
    constexpr TnTraducao Modelos[] = {{"1B", "99"}, {"8B", "99"}, {"28", "99"}, {"29", "99"}, {"2D", "60"},
                                      {"2E", "60"}, {"3", "30"},  {"3A", "31"}, {"3B", "32"}};
    return Traduzir(Modelos, modelo, PreencherEsquerda(NumeroDoModelo(modelo), 2));
}

QStringList TnFisFuncoes::PegarOpcoesSintegra()
{
    return {"991 = Identifica o registro do frete",
            "992 = Identifica o registro do seguro",
            "993 = PIS/COFINS",
            "994 = Apropriação de crédito de ativo imobilizado",
            "995 = Ressarcimento de Substituição Tributária",
            "996 = Transferência de crédito",
            "997 = Complemento de valor de Nota Fiscal e/ou ICMS",
            "998 = Serviços não tributados",
            "999 = Identifica o registro de outras despesas acessórias"};
}

QString GetDescricaoTipoImposto(int64_t tipo)
{
    constexpr TnNomeValor Tipos[] = {{u"ICMS", 1},           {u"ISS", 2},
                                     {u"ISS_ICMS", 3},       {u"SS_IRPJ", 4},
                                     {u"SS_CSLL", 5},        {u"SS_INSS", 6},
                                     {u"SS_Outros", 7},      {u"IPI", 10},
                                     {u"FUNRURAL", 11},      {u"COMPLEMENTAR", 12},
                                     {u"SUBTRIBUT", 13},     {u"ANEXORS", 14},
                                     {u"PIS", 15},           {u"COFINS", 16},
                                     {u"CIAP", 17},          {u"ICMSReducao", 18},
                                     {u"ISSQNReducao", 19},  {u"ISSQNMajoracao", 20},
                                     {u"ICMSMajoracao", 21}, {u"SFSemMajoracao", 22}};
    return NomeDoValor(Tipos, tipo, QString::number(tipo));
}

int GetTipoImposto(const QString &nome)
{
    // The names must stand here in capitals, because the name searched for is converted to them.
    // "ST" and "STE" share 13.
    constexpr TnNomeValor Tipos[] = {{u"ICMS", 1},   {u"COFINS", 16},  {u"PIS", 15},    {u"IPI", 10},   {u"ST", 13},     {u"STE", 13},
                                     {u"DIFAL", 18}, {u"DIFALST", 19}, {u"FCPICM", 20}, {u"FCPST", 21}, {u"FCPSTE", 22}, {u"FCPDIF", 23},
                                     {u"FECOP", 24}, {u"FICMSA", 25},  {u"ICMSA", 26},  {u"II", 27}};
    return ValorDoNome(Tipos, nome.toUpper(), 0);
}

QString GetDescricaoAliqImposto(TnAliqImposto imposto)
{
    // The position is the value of the enumeration, so the order must follow it: 3 gives
    // "TnAliqCOFINS". The cast makes a negative value huge, and one comparison covers both ends.
    constexpr const char *Nomes[] = {"Total", "IRPJ", "CSLL", "COFINS", "PIS", "INSS", "OUTROS", "ICMS", "IPI", "ISS"};
    return size_t(imposto) < std::size(Nomes) ? QString("TnAliq") + Nomes[imposto] : QString();
}

QString GetDescricaoAliqImpostos(const std::vector<TnAliqImposto> &impostos)
{
    QString nomes;
    for (const TnAliqImposto imposto : impostos)
        Add(nomes, GetDescricaoAliqImposto(imposto), ", ");
    return nomes;
}

QString ValidarCodigoImposto(const QString &codigo) { return codigo.size() <= 50 ? codigo : codigo.left(49); }

// DaMoeda asks either table for the same columns, so both need CODIGOMOEDA, TIPOCOTACAO and
// NUMERODECIMAL.
QString TabelaMoeda() { return PegarProduto() != 0 ? "FprMoeda" : "Moeda"; }
int GetTipoCotacaoMoeda(int64_t moeda) { return DaMoeda(moeda, "TIPOCOTACAO"); }
int GetCasasDecimaisMoeda(int64_t moeda) { return DaMoeda(moeda, "NUMERODECIMAL"); }

int64_t AjusteIndFreteSPED_MIRVANE(int64_t indicador, TDateTime desde, TDateTime data)
{
    return GirarIndFrete(indicador, 1, data >= desde);
}
// Undoes the function above only when both get the same "desde" and dates on the same side of it;
// that day itself already counts.
int64_t AjusteIndFreteMIRVANE_SPED(int64_t indicador, TDateTime desde, TDateTime data)
{
    return GirarIndFrete(indicador, 2, data >= desde);
}

}
