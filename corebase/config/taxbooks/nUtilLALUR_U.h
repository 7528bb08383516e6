#pragma once
#include "nPlanilhaLALUR.h"
#include "nUtilCache_U.h"

namespace nUtilLALUR_U {

/// What the cache reads of OPCAOLALUR.
struct TMapOpcao : TnMapa {
    N_CAMPO(DATALALUR);
    N_CAMPO(APURALALUR);
    N_CAMPO(REGIMEAPURACAO);
    N_CAMPO(FORMADETERMINACAO);
    N_CAMPO(ATUALIZASALDONEGATIVO);
    N_CAMPO(CONTROLAPREJNAOOPER);
    N_CAMPO(APURAIRPJ);
    N_CAMPO(CODIGOIMPOSTOIRPJ);
    N_CAMPO(VARIACAOIMPOSTOIRPJ);
    N_CAMPO(CODIGOIMPOSTOIRPJANU);
    N_CAMPO(VARIACAOIMPOSTOIRPJANU);
    N_CAMPO(APURACSLL);
    N_CAMPO(CODIGOIMPOSTOCSLL);
    N_CAMPO(VARIACAOIMPOSTOCSLL);
    N_CAMPO(CODIGOIMPOSTOCSLLANU);
    N_CAMPO(VARIACAOIMPOSTOCSLLANU);
    N_CAMPO(APURAIRPJCSLLSCP);
    N_CAMPO(CODIGOIMPOSTOIRPJSCP);
    N_CAMPO(VARIACAOIMPOSTOIRPJSCP);
    N_CAMPO(CODIGOIMPOSTOCSLLSCP);
    N_CAMPO(VARIACAOIMPOSTOCSLLSCP);
};

/// The options of a company for the LALUR, the book in which IRPJ and CSLL of Lucro Real are assessed. Unlike the other caches
/// of its kind, its getters take any date: the latest row up to it answers.
class TnUtilLALUR : public nUtilCache_U::TnUtilOpcao<TMapOpcao> {
public:
    TnUtilLALUR();

    TDateTime DataEncerramento; ///< kept for the assessments

    using TnUtilOpcao::CriarListaDataOpcao;
    using TnUtilOpcao::ProcurarDataOpcao;
    TDateTime ProcurarDataOpcao(TDateTime referencia, bool &podeApurar);
    const TMapOpcao &PegarConfigOpcao(TDateTime data) { return Opcao(data); }

    bool APuraLalur(TDateTime data) { return Opcao(data).APURALALUR.AsBoolean(); }
    bool ApuraIRPJ(TDateTime data) { return Opcao(data).APURAIRPJ.AsBoolean(); }
    bool ApuraCSLL(TDateTime data) { return Opcao(data).APURACSLL.AsBoolean(); }
    bool APuraSCP(TDateTime data) { return Opcao(data).APURAIRPJCSLLSCP.AsBoolean(); }
    bool AtualizaSaldoNegativo(TDateTime data) { return Opcao(data).ATUALIZASALDONEGATIVO.AsBoolean(); }
    /// 1 monthly, else quarterly.
    int GetRegimeApuracao(TDateTime data) { return int(Opcao(data).REGIMEAPURACAO.AsInteger()); }
    int GetFormaDeterminacao(TDateTime data) { return int(Opcao(data).FORMADETERMINACAO.AsInteger()); }
    /// 4 when it isn't set, or neither tax is assessed.
    int GetControlaPrejNOper(TDateTime data);

    // Whether a tax is assessed, and then under which code and variation.
    bool ApuraIRPJ(TDateTime data, int64_t &codigo, int64_t &variacao) { return Apura(IRPJ, data, codigo, variacao); }
    bool ApuraCSLL(TDateTime data, int64_t &codigo, int64_t &variacao) { return Apura(CSLL, data, codigo, variacao); }
    bool ApuraIRPJAnual(TDateTime data, int64_t &codigo, int64_t &variacao) { return Apura(IRPJAnual, data, codigo, variacao); }
    bool ApuraCSLLAnual(TDateTime data, int64_t &codigo, int64_t &variacao) { return Apura(CSLLAnual, data, codigo, variacao); }
    bool ApuraIRPJSCP(TDateTime data, int64_t &codigo, int64_t &variacao) { return Apura(IRPJSCP, data, codigo, variacao); }
    bool ApuraCSLLSCP(TDateTime data, int64_t &codigo, int64_t &variacao) { return Apura(CSLLSCP, data, codigo, variacao); }

    // Their accounting tables.
    int64_t GetTabCtbIRPJ(TDateTime data) { return TabelaDe(IRPJ, data); }
    int64_t GetTabCtbCSLL(TDateTime data) { return TabelaDe(CSLL, data); }
    int64_t GetTabCtbIRPJSCP(TDateTime data) { return TabelaDe(IRPJSCP, data); }
    int64_t GetTabCtbCSLLSCP(TDateTime data) { return TabelaDe(CSLLSCP, data); }

    /// Only an IPI option of exactly that date counts.
    bool ApuraIPI(int64_t codigoEstab, TDateTime opcao);
    /// Whether the company's latest option, of whatever date, keeps the LALUR.
    bool GetExisteOpcaoLalur(int64_t codigoEmpresa) const { return ExisteOpcao(codigoEmpresa); }

    /// Whether the worksheets of DataInicial have the operation; ErroOperacao says why not.
    bool ValidarCodigoOperacaoFis(const Variant &codigo);
    QString ErroOperacao;
    /// The process that assesses a tax (1 IRPJ, 2 CSLL, 10 IPI) by the rules of the year of DataInicial.
    QString GetNameDMApuracao(int tipoImposto) const;

private:
    enum TImposto { IRPJ, CSLL, IRPJSCP, CSLLSCP, IRPJAnual, CSLLAnual };
    nUtilCache_U::TnImposto Imposto(TImposto imposto, TDateTime data);
    bool Apura(TImposto imposto, TDateTime data, int64_t &codigo, int64_t &variacao);
    int64_t TabelaDe(TImposto imposto, TDateTime data);

    nUtilCache_U::TnTabelaCtb tabIRPJ, tabCSLL, tabIRPJSCP, tabCSLLSCP;
    int64_t empresaDasTabelas = 0;
    nUtilCache_U::TnDadosChave<int64_t, int64_t, TDateTime> ipi{
        "select APURAIPI from OPCAOIPI where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAIPI = :DATA"};
};

TnUtilLALUR &ControleLALUR();
void ControleLALURDestroy();

}
