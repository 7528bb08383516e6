#pragma once
#include "nUtilGetters_U.h"

namespace nUtilOpcaoEFD_U {

enum TNaturezaPJ : int { npJuridica = 0, npSocCoopNPartSCP = 1, npEntSujPIS = 2, npJuridicaSCP = 3, npSocCoopPartSCP = 4, npSCP = 5 };
enum TFormaRecDebitosSCP : int { frdUnificado = 0, frdIndividual = 1 };
enum TIndCredAgro : int { caNao = 0, caSim = 1 };
enum TGeracaoF500F525 : int { gfDetalhada = 0, gfConsolidada = 1 };
enum TReceitaEnqExclusaoBC : int { reeTodasReceitas = 0, reeReceitasIncidentesICMS = 1 };
/// A step in the compensation of credits.
using TOrdemComp = int64_t;

/// The establishments of a company that are an SCP (sociedade em conta de participação) and active in a period.
class TListaEstabSCP {
public:
    /// In the order of their codes. They are read again for another company or period.
    const std::vector<int64_t> &Codigos(int64_t empresa, TDateTime dataInicial, TDateTime dataFinal);
    void LimparChave() { lida.reset(); }

private:
    std::optional<std::tuple<int64_t, TDateTime, TDateTime>> lida;
    std::vector<int64_t> codigos;
};

/// The options of EFD-Contribuições, the bookkeeping of PIS and COFINS, at a date. Ordinary branches have those of
/// establishment 1; an SCP has its own, unless it has none.
class TnUtilOpcaoEFD : public nUtilGetters_U::TnGettersOpcao<int64_t, int64_t> {
public:
    TnUtilOpcaoEFD();

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataOpcao;
    void LimparChave();

    bool EhOptanteEFD() { return Avaliar(); }
    N_PROPRIEDADE(TDateTime, DataEFD);
    N_PROPRIEDADE(TNaturezaPJ, NaturezaPJ, .Coluna = "INDNATPJ");
    N_GETTER(int64_t, GetAtividadePrep, .Coluna = "INDATIV");
    N_GETTER(int64_t, GetIncTributaria, .Coluna = "INDINCTRIB");               ///< 1 non-cumulative, 2 cumulative, 3 both
    N_GETTER(int64_t, GetRegimeApuracao, .Coluna = "REGIMEAPU", .SeVazio = 2); ///< 1 cash, 2 accrual
    N_PROPRIEDADE(bool, DetalhaItem);
    N_PROPRIEDADE(bool, GerarAjusteAuto, .Coluna = "GERARAJUSTESAUTO");
    N_PROPRIEDADE(TGeracaoF500F525, GeracaoF500F525);
    N_PROPRIEDADE(bool, ApuraPis);
    N_PROPRIEDADE(int64_t, CodigoImpostoPISNCum, .Coluna = "CODIMPOSTOPISNC");
    N_PROPRIEDADE(int64_t, VariacaoImpostoPISNCum, .Coluna = "VARIMPOSTOPISNC");
    N_PROPRIEDADE(int64_t, CodigoImpostoPISCum, .Coluna = "CODIMPOSTOPISCUM");
    N_PROPRIEDADE(int64_t, VariacaoImpostoPISCum, .Coluna = "VARIMPOSTOPISCUM");
    N_PROPRIEDADE(bool, ApuraCofins);
    N_PROPRIEDADE(int64_t, CodigoImpostoCOFINSNCum, .Coluna = "CODIMPOSTOCOFINSNC");
    N_PROPRIEDADE(int64_t, VariacaoImpostoCOFINSNCum, .Coluna = "VARIMPOSTOCOFINSNC");
    N_PROPRIEDADE(int64_t, CodigoImpostoCOFINSCum, .Coluna = "CODIMPOSTOCOFINSCUM");
    N_PROPRIEDADE(int64_t, VariacaoImpostoCOFINSCum, .Coluna = "VARIMPOSTOCOFINSCUM");
    /// An SCP follows what establishment 1 has chosen by the date.
    TFormaRecDebitosSCP FormaRecDebitoSCP();
    TFormaRecDebitosSCP GetFormaRecDebitoSCP() { return FormaRecDebitoSCP(); }
    N_GETTER(int64_t, GetOrdemCompCredEFD, .Coluna = "ORDEMCOMPCRED", .Padrao = 1, .SeVazio = 1);
    N_PROPRIEDADE(TIndCredAgro, IndCredAgro, .Padrao = caSim, .SeVazio = caSim);
    N_PROPRIEDADE(int64_t, CodTabCompCred);
    N_PROPRIEDADE(int64_t, CSTAjusteCredito);
    N_PROPRIEDADE(int64_t, CodigoPlanoRefer);
    N_PROPRIEDADE(bool, ValidarOrigemCompRet, .Coluna = "VALIDAORIGEMCOMPRET");
    N_GETTER(int64_t, GetProporcaoRecCum, .Coluna = "PROPORCAORECCUM", .Padrao = 2);
    N_PROPRIEDADE(TReceitaEnqExclusaoBC, ReceitaEnqExclusaoBC, .Coluna = "RECEITAENQUADEXCLUSAOBC");
    N_GETTER(int64_t, GetFormaControleRetidos, .Coluna = "FORMACONTROLERET", .Padrao = 1, .SeVazio = 1);
    /// Raises EConvertError for a step that is no number.
    std::vector<TOrdemComp> OrdemCompensacao();
    std::vector<TOrdemComp> GetOrdemCompensacao() { return OrdemCompensacao(); }
    bool DeveGerarF525() { return GetIncTributaria() == 2 && GetRegimeApuracao() == 1; }

    // The accounting tables of the taxes; 0 for one that isn't assessed.
    int64_t GetTabCtbPIS() { return TabelaCtb(ApuraPis(), CodigoImpostoPISNCum(), VariacaoImpostoPISNCum()); }
    int64_t GetTabCtbPISCum() { return TabelaCtb(ApuraPis(), CodigoImpostoPISCum(), VariacaoImpostoPISCum()); }
    int64_t GetTabCtbCOFINS() { return TabelaCtb(ApuraCofins(), CodigoImpostoCOFINSNCum(), VariacaoImpostoCOFINSNCum()); }
    int64_t GetTabCtbCOFINSCUM() { return TabelaCtb(ApuraCofins(), CodigoImpostoCOFINSCum(), VariacaoImpostoCOFINSCum()); }

    /// The last day of the latest month in which the ostensive partner took over balances of its SCPs, or none.
    TDateTime GetUltimoPeriodoApuradoComSldSCPNaOstensiva() const;
    bool GetTemEstabSCPAtivo(TDateTime dataInicial, TDateTime dataFinal);
    /// The condition on these establishments; empty when there is none. The alias ends with its point: "L.".
    QString GetFiltroListaEstabSCP(TDateTime dataInicial, TDateTime dataFinal, const QString &alias);

private:
    bool Posicionar() override { return Procurar(DataOpcao, CodigoEmpresa, CodigoEstab); }
    int64_t TabelaCtb(bool apura, int64_t imposto, int64_t variacao) const;

    N_GETTER(QString, ordemCompensacao);
    N_GETTER(bool, ehSCP);
    N_GETTER(TFormaRecDebitosSCP, formaPropria, .Coluna = "FORMARECDEBITOSCP");
    TListaEstabSCP listaEstabSCP;
    TnAoGravarTabela aoGravarEstab{{"ESTAB"}, [this] { LimparChave(); }};
};

TnUtilOpcaoEFD &ControleOpcaoEFD();
void ControleOpcaoEFDDestroy();

}
