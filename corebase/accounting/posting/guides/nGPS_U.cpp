/*
 * Builds the rows of the social security guide from the values of TDadosGPS. One function,
 * Colunas, lists the fields together with their values, and both the constructor and Adicionar
 * walk that list, so layout and data can't drift apart. A descendant sets the values and calls
 * Adicionar, which writes a row and resets them for the next guide.
 */
#include "nGPS_U.h"
#include "nTransacao.h"

namespace nGPS_U {
namespace {

struct TnColuna {
    TFieldDef Definicao;
    Variant Valor;
};

/// The layout, with a guide's values.
std::vector<TnColuna> Colunas(const TDadosGPS &g)
{
    // The position in this list is the position of the field in the data set. A new field needs
    // just one entry here, and its definition and its value are then both taken care of.
    std::vector<TnColuna> colunas = {{{"NOME", ftString, 50}, g.Nome},
                                     {{"NOMEESTAB", ftString, 50}, g.NomeEstab},
                                     {{"TELEFONE", ftString, 20}, g.Telefone},
                                     {{"ENDERECO", ftString, 70}, g.Endereco},
                                     {{"BAIRROENDERECO", ftString, 30}, g.BairroEndereco},
                                     {{"CEPENDERECO", ftString, 10}, g.CepEndereco},
                                     {{"MUNICIPIO", ftString, 35}, g.Municipio},
                                     {{"ESTADO", ftString, 2}, g.Estado},
                                     {{"CODIGOCLIENTE", ftInteger}, g.CodigoCliente},
                                     {{"NOME1", ftString, 50}, g.Nome1},
                                     {{"OBSERVACAO", ftString, 50}, g.Observacao},
                                     {{"NOTAFISCAL", ftInteger}, g.NotaFiscal},
                                     {{"CODIGOPAGAMENTO", ftString, 4}, g.CodigoPagamento},
                                     {{"COMPET", ftString, 7}, g.Compet},
                                     {{"INSCRICAO", ftString, 18}, g.Inscricao},
                                     {{"INSCRFEDERAL", ftString, 18}, g.InscricaoFederal},
                                     {{"VALORINSS", ftFloat}, g.ValorINSS},
                                     {{"VALOROUTRAS", ftFloat}, g.ValorOutras},
                                     {{"VALORMULTAJUROS", ftFloat}, g.ValorMultaJuros},
                                     {{"DATAVCTO", ftTimeStamp}, g.DataVcto},
                                     {{"PERIODOAPURACAO", ftTimeStamp}, g.PeriodoApuracao}};
    // Numbers the fields from 1 while the array counts from 0: DataAcum[0] goes to DATAACUM1 and
    // DataAcum[5] to DATAACUM6.
    for (size_t i = 0; i < g.DataAcum.size(); ++i)
        colunas.push_back({{"DATAACUM" + QString::number(i + 1), ftString, 7}, g.DataAcum[i]});
    for (size_t i = 0; i < g.ValorAcum.size(); ++i)
        colunas.push_back({{"VALORACUM" + QString::number(i + 1), ftString, 20}, g.ValorAcum[i]});
    colunas.insert(colunas.end(),
                   {{{"MAIS", ftString, 3}, g.Mais},
                    {{"VALORREMUNTERC", ftFloat}, g.ValorRemunTerc},
                    {{"VALORREMUNFUNC", ftFloat}, g.ValorRemunFunc},
                    {{"INSCRCLIENTE", ftString, 18}, g.InscrCliente},
                    {{"CODIGOEMPRESA", ftInteger}, g.CodigoEmpresa},
                    {{"CODIGOESTAB", ftInteger}, g.CodigoEstab},
                    {{"TipoGPS", ftSmallint}, g.TipoGPS},
                    {{"DATACOMPET", ftTimeStamp}, g.DataCompet}});
    return colunas;
}

}

TnOrigemGPS::TnOrigemGPS()
{
    // Only the definitions matter here, so an empty guide serves as the source of the values.
    for (const TnColuna &coluna : Colunas({}))
        cdsDados->FieldDefs.push_back(coluna.Definicao);
    cdsDados->CreateDataSet();
}

void TnOrigemGPS::SetOrdenacao(TnOrdenacao nova)
{
    // The texts stand in the order of the values of TnOrdenacao, which index them. A new ordering
    // must be added at the same place in both.
    constexpr const char *ordens[] = {"CodigoCliente;DataVcto", "Nome1;DataVcto", "InscrCliente;DataVcto"};
    cdsDados->SetIndexFieldNames(ordens[ordenacao = nova]);
}

void TnOrigemGPS::Adicionar()
{
    TnEdicao edicao(*cdsDados, TnEdicao::Nova);
    // Fills the fields by position, which works because the constructor defined them from the same
    // list.
    for (int i = 0; const TnColuna &coluna : Colunas(*this))
        cdsDados->Fields(i++) = coluna.Valor;
    edicao.Post();
    // Must come after the post. Otherwise a value that the next guide doesn't set, such as a fine,
    // would be carried over from this one.
    Limpar();
}

}
