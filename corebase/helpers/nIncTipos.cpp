#include "nIncTipos.h"
#include "nNomesValores.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nIncTipos {

namespace {

constexpr TnNomeValor ClassificacoesInsumo[] = {{u"Custos", ciCustos}, {u"Despesas", ciDespesas}};
constexpr TnNomeValor TiposInsumo[] = {
    {u"Ferramentaria", suFerramentaria}, {u"Material", suMaterial},        {u"Serviço", suServico},
    {u"Contas a Pagar", suContaPagar},   {u"Frete a Pagar", suFretePagar},
};
constexpr TnNomeValor FormasRateio[] = {{u"M²", frMQuadrado}, {u"M² Útil", frMQuadradoUtil}};
constexpr TnNomeValor FormasPgto[] = {{u"Parcelado", fpParcelado}, {u"a Vista", fpAVista}};
constexpr TnNomeValor TiposMvtoEstoque[] = {
    {u"Entrada por Estorno de Uso (+)", meEntradaEstornoUso},
    {u"Entrada por Estorno de Perda (+)", meEntradaEstornoPerda},
    {u"Entrada por Transferência (+)", meEntradaTransferencia},
    {u"Entrada (+)", meEntrada},
    {u"Saída por Transferência (-)", meSaidaTransferencia},
    {u"Baixa Uso (-)", meBaixaUso},
    {u"Baixa Perda (-)", meBaixaPerda},
};

}

QString TIncMensagens::AreaUtilMaiorQueArea() { return "A área útil de um imóvel não pode ser maior que sua área total"; }

QString TIncListDescricao::GetDscClassifInsumo(TnClassifInsumo classificacao) { return NomeDoValor(ClassificacoesInsumo, classificacao); }
QString TIncListDescricao::GetDscTipoInsumo(TnTipoInsumo tipo) { return NomeDoValor(TiposInsumo, tipo); }
QString DescricaoFormaRateio(TnFormaRateio forma) { return NomeDoValor(FormasRateio, forma); }
QString DescricaoFormaPgto(TnFormaPgto forma) { return NomeDoValor(FormasPgto, forma); }
QString DescricaoTipoMvtoEstoque(TnTipoMvtoEstoque tipo) { return NomeDoValor(TiposMvtoEstoque, tipo, u"Entrada (+)"); }

QString TipoMvtoEstoqueListaBaixaParaCustos()
{
    return MontarInclusao({meEntradaEstornoUso, meEntradaEstornoPerda, meBaixaUso, meBaixaPerda});
}

QString TipoMvtoEstoqueListaEntrTransfParaCustos() { return MontarInclusao({meEntradaTransferencia, meEntrada, meSaidaTransferencia}); }

double PegarTotalAreaRateio(int64_t codigoEscrit, int64_t codigoObra)
{
    return PegarValorCampo("OBRA OB "
                           "join EMPREENDIMENTOESTRUTURA ET on ET.CODIGOESCRIT = OB.CODIGOESCRIT and ET.CODIGOEMPREEND = OB.CODIGOEMPREEND "
                           "join EMPREENDIMENTO EP on EP.CODIGOESCRIT = OB.CODIGOESCRIT and EP.CODIGOEMPREEND = OB.CODIGOEMPREEND",
                           "case EP.FORMARATEIO when 1 then ET.TOTALMQUADRADO when 2 then ET.TOTALMQUADRADOUTIL else 0 end",
                           "ET.CODIGOESCRIT = :ESCRIT and OB.CODIGOOBRA = :OBRA and ET.CLASSIFESTRUTURA = '1'", {codigoEscrit, codigoObra})
        .AsFloat();
}

}
