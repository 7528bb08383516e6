#pragma once
#include "nUtilCache_U.h"

namespace nUtilLucroReal_U {

/// What the cache reads of OPCAOLUCROREAL.
struct TMapOpcao : TnMapa {
    N_CAMPO(DATALUCROREAL);
    N_CAMPO(APURALUCROREAL);
    N_CAMPO(REGIMEAPUPISCOFINS);
    N_CAMPO(TIPOAPURACAO);
    N_CAMPO(COMPCREDSPEDPISCOFINS);
    N_CAMPO(PROPORCIONALIDADE);
    N_CAMPO(PROPORCAORECCUM);
    N_CAMPO(CSTAJUSTECREDITO);
    N_CAMPO(APURAPISFAT);
    N_CAMPO(CODIGOIMPOSTOPISFAT);
    N_CAMPO(VARIACAOIMPOSTOPISFAT);
    N_CAMPO(CODIGOIMPOSTOPISCUM);
    N_CAMPO(VARIACAOIMPOSTOPISCUM);
    N_CAMPO(APURACOFINSFAT);
    N_CAMPO(CODIGOIMPOSTOCOFINSFAT);
    N_CAMPO(VARIACAOIMPOSTOCOFINSFAT);
    N_CAMPO(CODIGOIMPOSTOCOFINSCUM);
    N_CAMPO(VARIACAOIMPOSTOCOFINSCUM);
};

/// The Lucro Real options of a company, with the settings of PIS and COFINS that go with them.
class TnUtilLucroReal : public nUtilCache_U::TnUtilOpcao<TMapOpcao> {
    using TnImposto = nUtilCache_U::TnImposto;

public:
    TnUtilLucroReal() : TnUtilOpcao("LUCROREAL") {}

    // With the option's date, as ProcurarDataOpcao gives it.
    bool ApuraLucroReal(TDateTime opcao) { return Opcao(opcao).APURALUCROREAL.AsBoolean(); }
    /// 1 non-cumulative, 2 both, 3 cumulative.
    int RegimeApuracao(TDateTime opcao) { return int(Opcao(opcao).REGIMEAPUPISCOFINS.AsInteger()); }
    /// 2: through the bookkeeping of SPED PIS/COFINS.
    int TipoApuracao(TDateTime opcao) { return int(Opcao(opcao).TIPOAPURACAO.AsInteger()); }
    int TabelaCompCredSPEDPisCofins(TDateTime opcao) { return int(Opcao(opcao).COMPCREDSPEDPISCOFINS.AsInteger()); }
    int CSTAjusteCredito(TDateTime opcao) { return int(Opcao(opcao).CSTAJUSTECREDITO.AsInteger()); }
    int Proporcionalidade(TDateTime opcao) { return int(Opcao(opcao).PROPORCIONALIDADE.AsInteger()); }
    int ProporcaoRecCum(TDateTime opcao) { return int(Opcao(opcao).PROPORCAORECCUM.AsInteger()); }
    bool ApuraPIS(TDateTime opcao) { return Opcao(opcao).APURAPISFAT.AsBoolean(); }
    bool ApuraCOFINS(TDateTime opcao) { return Opcao(opcao).APURACOFINSFAT.AsBoolean(); }

    // The taxes on revenue in the non-cumulative and in the cumulative regime.
    TnImposto ImpostoPIS(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURAPISFAT, o.CODIGOIMPOSTOPISFAT, o.VARIACAOIMPOSTOPISFAT};
    }
    TnImposto ImpostoPISCum(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURAPISFAT, o.CODIGOIMPOSTOPISCUM, o.VARIACAOIMPOSTOPISCUM};
    }
    TnImposto ImpostoCOFINS(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURACOFINSFAT, o.CODIGOIMPOSTOCOFINSFAT, o.VARIACAOIMPOSTOCOFINSFAT};
    }
    TnImposto ImpostoCOFINSCum(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURACOFINSFAT, o.CODIGOIMPOSTOCOFINSCUM, o.VARIACAOIMPOSTOCOFINSCUM};
    }

    // Their accounting tables, with any date.
    int GetTabCtbPIS(TDateTime data) { return TabelaCtb(tabPIS, ImpostoPIS(ProcurarDataOpcao(data))); }
    int GetTabCtbPISCum(TDateTime data) { return TabelaCtb(tabPISCum, ImpostoPISCum(ProcurarDataOpcao(data))); }
    int GetTabCtbCOFINS(TDateTime data) { return TabelaCtb(tabCOFINS, ImpostoCOFINS(ProcurarDataOpcao(data))); }
    int GetTabCtbCOFINSCUM(TDateTime data) { return TabelaCtb(tabCOFINSCum, ImpostoCOFINSCum(ProcurarDataOpcao(data))); }

    /// Whether the company's latest option, of whatever date, adopts Lucro Real.
    bool GetExisteOpcaoLucroReal(int64_t codigoEmpresa) const { return ExisteOpcao(codigoEmpresa); }

private:
    nUtilCache_U::TnTabelaCtb tabPIS, tabPISCum, tabCOFINS, tabCOFINSCum;
};

TnUtilLucroReal &ControleLucroReal();
void ControleLucroRealDestroy();

// Conditions that choose the fiscal operations which generate other operations of PIS or COFINS.
QString GerarFiltroOutraOperacaoLucroReal(int64_t primeira, int64_t ultima);
QString GerarFiltroOutraOperacaoLucroRealPIS();
QString GerarFiltroOutraOperacaoLucroRealCOFINS();

}
