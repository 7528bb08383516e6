#pragma once
#include "nUtilCache_U.h"

namespace nUtilLucroPresumido_U {

/// What the cache reads of OPCAOLUCROPRESUMIDO.
struct TMapOpcao : TnMapa {
    N_CAMPO(DATALUCROPRESUMIDO);
    N_CAMPO(APURALUCROPRESUMIDO);
    N_CAMPO(TIPOEMPRESA);
    N_CAMPO(TIPOAPURACAO);
    N_CAMPO(DETALHAPRODUTO);
    N_CAMPO(REGIMECAIXA);
    N_CAMPO(PERCENTUALRECEITABRUTA);
    N_CAMPO(PERIODOAPUIRPJCSLL);
    N_CAMPO(PROVISAOCTBIRPJCSLL);
    N_CAMPO(APURARFIMTRIMESTREIRPJCSLL);
    N_CAMPO(APURAPISFAT);
    N_CAMPO(CODIGOIMPOSTOPISFAT);
    N_CAMPO(VARIACAOIMPOSTOPISFAT);
    N_CAMPO(APURACOFINSFAT);
    N_CAMPO(CODIGOIMPOSTOCOFINSFAT);
    N_CAMPO(VARIACAOIMPOSTOCOFINSFAT);
    N_CAMPO(APURACSLL);
    N_CAMPO(CODIGOIMPOSTOCSLL);
    N_CAMPO(VARIACAOIMPOSTOCSLL);
    N_CAMPO(INDICADORALIQCSLL);
    N_CAMPO(APURAIRPJ);
    N_CAMPO(CODIGOIMPOSTOIRPJ);
    N_CAMPO(VARIACAOIMPOSTOIRPJ);
    N_CAMPO(CODIGOIMPOSTOIRPJLME);
    N_CAMPO(VARIACAOIMPOSTOIRPJLME);
    N_CAMPO(APURAIRPJCSLLSCP);
    N_CAMPO(CODIGOIMPOSTOIRPJSCP);
    N_CAMPO(VARIACAOIMPOSTOIRPJSCP);
    N_CAMPO(CODIGOIMPOSTOCSLLSCP);
    N_CAMPO(VARIACAOIMPOSTOCSLLSCP);
};

/// The Lucro Presumido options of a company, with the settings of PIS, COFINS, CSLL and IRPJ that go with them.
///
/// It starts with ForcaRefresh set, so that options which somebody changes meanwhile are seen at once. Whoever asks for many
/// entries in a row clears it first. An option that lacks the code of a tax it assesses raises EConvertError.
class TnUtilLucroPresumido : public nUtilCache_U::TnUtilOpcao<TMapOpcao> {
    using TnImposto = nUtilCache_U::TnImposto;

public:
    TnUtilLucroPresumido();

    // With the option's date, as ProcurarDataOpcao gives it.
    bool ApuraLucroPresumido(TDateTime opcao) { return Opcao(opcao).APURALUCROPRESUMIDO.AsBoolean(); }
    /// 1 micro company (ME), 2 small company (EPP), else a normal one.
    int TipoEmpresa(TDateTime opcao) { return int(Opcao(opcao).TIPOEMPRESA.AsInteger()); }
    int TipoApuracao(TDateTime opcao) { return int(Opcao(opcao).TIPOAPURACAO.AsInteger()); }
    bool DetalhaProduto(TDateTime opcao) { return Opcao(opcao).DETALHAPRODUTO.AsBoolean(); }
    bool ApuraPIS(TDateTime opcao) { return Opcao(opcao).APURAPISFAT.AsBoolean(); }
    bool ApuraCOFINS(TDateTime opcao) { return Opcao(opcao).APURACOFINSFAT.AsBoolean(); }
    bool ApuraCSLL(TDateTime opcao) { return Opcao(opcao).APURACSLL.AsBoolean(); }
    bool ApuraIRPJ(TDateTime opcao) { return Opcao(opcao).APURAIRPJ.AsBoolean(); }
    /// Whether the partnerships without a legal person (SCP) are assessed apart.
    bool APuraIRPJCSLLSCP(TDateTime opcao) { return Opcao(opcao).APURAIRPJCSLLSCP.AsBoolean(); }
    bool ApuraIRPJSCP(TDateTime opcao) { return APuraIRPJCSLLSCP(opcao); }
    bool ApuraCSLLSCP(TDateTime opcao) { return APuraIRPJCSLLSCP(opcao); }
    void PegarConfigOpcao(TDateTime opcao) { Opcao(opcao); }
    double IndicadorAliqCSLL(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return o.APURACSLL.AsBoolean() ? o.INDICADORALIQCSLL.AsFloat() : 0;
    }
    /// 1 monthly, 2 quarterly; also when nothing is set.
    int PeriodoApuIRPJCSLL(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return o.PERIODOAPUIRPJCSLL.IsNull() ? 2 : int(o.PERIODOAPUIRPJCSLL.AsInteger());
    }
    bool ProvisaoCtbIRPJCSLL(TDateTime opcao) { return Opcao(opcao).PROVISAOCTBIRPJCSLL.AsBoolean(); }
    bool ApurarFimTrimestreIRPJCSLL(TDateTime opcao) { return Opcao(opcao).APURARFIMTRIMESTREIRPJCSLL.AsBoolean(); }
    bool RegimeCaixaIRPJCSLL(TDateTime opcao) { return Opcao(opcao).REGIMECAIXA.AsBoolean(); }
    int PercentualReceitaBrutaIRPJCSLL(TDateTime opcao) { return int(Opcao(opcao).PERCENTUALRECEITABRUTA.AsInteger()); }

    TnImposto ImpostoPIS(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURAPISFAT, o.CODIGOIMPOSTOPISFAT, o.VARIACAOIMPOSTOPISFAT};
    }
    TnImposto ImpostoCOFINS(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURACOFINSFAT, o.CODIGOIMPOSTOCOFINSFAT, o.VARIACAOIMPOSTOCOFINSFAT};
    }
    TnImposto ImpostoCSLL(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURACSLL, o.CODIGOIMPOSTOCSLL, o.VARIACAOIMPOSTOCSLL};
    }
    TnImposto ImpostoIRPJ(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURAIRPJ, o.CODIGOIMPOSTOIRPJ, o.VARIACAOIMPOSTOIRPJ};
    }
    /// Only a micro company has it.
    TnImposto ImpostoIRPJME(TDateTime opcao);
    TnImposto ImpostoIRPJSCP(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURAIRPJCSLLSCP, o.CODIGOIMPOSTOIRPJSCP, o.VARIACAOIMPOSTOIRPJSCP};
    }
    TnImposto ImpostoCSLLSCP(TDateTime opcao)
    {
        const TMapOpcao &o = Opcao(opcao);
        return {o.APURAIRPJCSLLSCP, o.CODIGOIMPOSTOCSLLSCP, o.VARIACAOIMPOSTOCSLLSCP};
    }

    // Their accounting tables, with any date.
    int GetTabCtbPIS(TDateTime data) { return TabelaCtb(tabPIS, ImpostoPIS(ProcurarDataOpcao(data))); }
    int GetTabCtbCOFINS(TDateTime data) { return TabelaCtb(tabCOFINS, ImpostoCOFINS(ProcurarDataOpcao(data))); }
    int GetTabCtbCSLL(TDateTime data) { return TabelaCtb(tabCSLL, ImpostoCSLL(ProcurarDataOpcao(data))); }
    int GetTabCtbIRPJ(TDateTime data) { return TabelaCtb(tabIRPJ, ImpostoIRPJ(ProcurarDataOpcao(data))); }
    int GetTabCtbIRPJAdicional(TDateTime data) { return TabelaCtb(tabIRPJAdicional, ImpostoIRPJ(ProcurarDataOpcao(data))); }

    /// Whether the company's latest option, of whatever date, adopts Lucro Presumido.
    bool ApuraLucroPresumido() const { return ExisteOpcao(CodigoEmpresa); }
    bool GetExisteOpcaoLucroPresumido(int64_t codigoEmpresa) const { return ExisteOpcao(codigoEmpresa); }
    /// Whether entries of the period that begins with DataInicial may have the operation: some ended with 2008, others came.
    bool ValidarCodigoOperacaoFis(int64_t codigoOperacao) const;
    /// Forgets all that was read, and reads at every question again.
    void Refresh();

private:
    nUtilCache_U::TnTabelaCtb tabPIS, tabCOFINS, tabCSLL, tabIRPJ, tabIRPJAdicional{"CODIGOTABCTBFISADICIONAL"};
};

TnUtilLucroPresumido &ControleLucroPresumido();
void ControleLucroPresumidoDestroy();

// Conditions that choose the fiscal operations of each tax.
QString GerarFiltroOutraOperacaoFisPIS();
QString GerarFiltroOutraOperacaoFisCOFINS();
QString GerarFiltroOutraOperacaoFisCSLL();
QString GerarFiltroOutraOperacaoFisIRPJ();

// What an operation posts for a tax: PIS (15) and COFINS (16) tell their operations apart, others post everything.
bool LancaReceita(int64_t codigoOperacao, int tipoImposto);
bool LancaBase(int64_t codigoOperacao, int tipoImposto);
bool LancaImposto(int64_t codigoOperacao, int tipoImposto);

}
