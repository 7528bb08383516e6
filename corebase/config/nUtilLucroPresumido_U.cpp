#include "nUtilLucroPresumido_U.h"
#include "nExcecoes.h"
#include "nUtilOperacaoFis_U.h"
#include <algorithm>

using namespace nUtilCache_U;
using namespace nUtilOperacaoFis_U;

namespace nUtilLucroPresumido_U {

TnUtilLucroPresumido &ControleLucroPresumido() { return TnSingleton<TnUtilLucroPresumido>::GetInstance(); }
void ControleLucroPresumidoDestroy() { TnSingleton<TnUtilLucroPresumido>::ReleaseInstance(); }

TnUtilLucroPresumido::TnUtilLucroPresumido() : TnUtilOpcao("LUCROPRESUMIDO")
{
    ForcaRefresh = true;
    // A tax without its code would be posted to the wrong account.
    curOpcao.AfterOpen = [this](TnClientDataSet &opcao) {
        static constexpr struct {
            const char *Apura, *Campo;
        } Exigidos[] = {
            {"APURAPISFAT", "CODIGOIMPOSTOPISFAT"},       {"APURAPISFAT", "VARIACAOIMPOSTOPISFAT"},
            {"APURACOFINSFAT", "CODIGOIMPOSTOCOFINSFAT"}, {"APURACOFINSFAT", "VARIACAOIMPOSTOCOFINSFAT"},
            {"APURACSLL", "CODIGOIMPOSTOCSLL"},           {"APURACSLL", "VARIACAOIMPOSTOCSLL"},
            {"APURACSLL", "INDICADORALIQCSLL"},
        };
        for (const auto &exigido : Exigidos)
            if (opcao[exigido.Apura].AsBoolean() && opcao[exigido.Campo].IsNull())
                throw EConvertError(QString("Empresa %1: a opção pelo Lucro Presumido de %2 não informa %3.")
                                        .arg(CodigoEmpresa)
                                        .arg(opcao["DATALUCROPRESUMIDO"].AsString(), QString(exigido.Campo)));
    };
}

TnImposto TnUtilLucroPresumido::ImpostoIRPJME(TDateTime opcao)
{
    const TMapOpcao &o = Opcao(opcao);
    if (o.TIPOEMPRESA.AsInteger() != 1)
        return {};
    return {o.APURAIRPJ, o.CODIGOIMPOSTOIRPJLME, o.VARIACAOIMPOSTOIRPJLME};
}

bool TnUtilLucroPresumido::ValidarCodigoOperacaoFis(int64_t codigoOperacao) const
{
    static constexpr int64_t Ate2008[] = {215, 216, 217, 218, 260, 261, 262, 263}, Desde2009[] = {185, 186, 187, 188, 189, 310, 311, 312};
    const auto &recusadas = DataInicial >= EncodeDate(2009, 1, 1) ? Ate2008 : Desde2009;
    return std::ranges::find(recusadas, codigoOperacao) == std::end(recusadas);
}

void TnUtilLucroPresumido::Refresh()
{
    ForcaRefresh = true;
    curDataOpcao.LimparChave();
    curOpcao.LimparChave();
    for (TnTabelaCtb *tabela : {&tabPIS, &tabCOFINS, &tabCSLL, &tabIRPJ, &tabIRPJAdicional})
        tabela->Limpar();
}

QString GerarFiltroOutraOperacaoFisPIS() { return GerarFiltroOperacaoFis(70, 118); }
QString GerarFiltroOutraOperacaoFisCOFINS() { return GerarFiltroOperacaoFis(127, 177); }
QString GerarFiltroOutraOperacaoFisCSLL() { return GerarFiltroOperacaoFis(245, 312); }
QString GerarFiltroOutraOperacaoFisIRPJ() { return GerarFiltroOperacaoFis(184, 244); }

namespace {

constexpr int PIS = 15, COFINS = 16;
constexpr bool Entre(int64_t codigo, int64_t de, int64_t ate) { return codigo >= de && codigo <= ate; }

}

bool LancaReceita(int64_t codigoOperacao, int tipoImposto)
{
    return tipoImposto == PIS ? Entre(codigoOperacao, 70, 81) : tipoImposto == COFINS ? Entre(codigoOperacao, 127, 142) : true;
}

bool LancaBase(int64_t codigoOperacao, int tipoImposto)
{
    return tipoImposto == PIS   ? Entre(codigoOperacao, 70, 72) || codigoOperacao == 82
        : tipoImposto == COFINS ? Entre(codigoOperacao, 127, 132)
                                : true;
}

bool LancaImposto(int64_t codigoOperacao, int tipoImposto)
{
    return tipoImposto == PIS ? codigoOperacao >= 88 : tipoImposto == COFINS ? codigoOperacao >= 148 : true;
}

}
