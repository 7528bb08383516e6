#pragma once
#include <QString>
#include <optional>
#include <vector>

namespace nFisSfuncoes_U {

/// Codes of fiscal operations, with zeros among them that stand for none. Nothing where there is no such list.
using TnOperacoes = std::optional<std::vector<int64_t>>;

/// The operations under which a state books tax substitution: of entries ("A"), exits ("B") or both ("AB"). Only Rio Grande do
/// Norte has further ones on request.
TnOperacoes GetLstOperacaoFisSubTributEstado(const QString &estado, const QString &movimento, bool outrasOperacoes = false);
/// Those of the difference of rates and the poverty fund.
TnOperacoes GetLstOperacaoFisDIFALFCPEstado(const QString &estado);

TnOperacoes GetLstOperacaoFisSubTributRN(const QString &movimento, bool outrasOperacoes = false);
inline TnOperacoes GetLstOperacaoFisSubTributAP(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("AP", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributBA(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("BA", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributCE(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("CE", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributDF(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("DF", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributGO(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("GO", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributMG(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("MG", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributMT(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("MT", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributPA(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("PA", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributPB(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("PB", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributPE(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("PE", movimento); }
inline TnOperacoes GetLstOperacaoFisSubTributSP(const QString &movimento) { return GetLstOperacaoFisSubTributEstado("SP", movimento); }
// The same for every movement.
inline TnOperacoes GetLstOperacaoFisSubTributES() { return GetLstOperacaoFisSubTributEstado("ES", "AB"); }
inline TnOperacoes GetLstOperacaoFisSubTributMA() { return GetLstOperacaoFisSubTributEstado("MA", "AB"); }
inline TnOperacoes GetLstOperacaoFisSubTributMS() { return GetLstOperacaoFisSubTributEstado("MS", "AB"); }
inline TnOperacoes GetLstOperacaoFisSubTributPR() { return GetLstOperacaoFisSubTributEstado("PR", "AB"); }
inline TnOperacoes GetLstOperacaoFisSubTributRJ() { return GetLstOperacaoFisSubTributEstado("RJ", "AB"); }
inline TnOperacoes GetLstOperacaoFisSubTributRO() { return GetLstOperacaoFisSubTributEstado("RO", "AB"); }
inline TnOperacoes GetLstOperacaoFisSubTributRS() { return GetLstOperacaoFisSubTributEstado("RS", "AB"); }
inline TnOperacoes GetLstOperacaoFisSubTributSC() { return GetLstOperacaoFisSubTributEstado("SC", "AB"); }
inline TnOperacoes GetLstOperacaoFisSubTributSE() { return GetLstOperacaoFisSubTributEstado("SE", "AB"); }

/// In Rio de Janeiro, a transport that began in another state gets no reduction of its base.
class TnControleIgnorarReducaoICMSTranspIniciadoOutroUF {
public:
    static bool EhUFIgnorarReducaoICMSTranspIniciadoOutroUF(const QString &estado) { return estado == "RJ"; }
    static bool EhOperacaoFisIgnorarReducaoICMSTranspIniciadoOutroUF(int64_t operacao) { return operacao == 2655 || operacao == 70095; }
    static bool DeveIgnorarReducao(const QString &estado, int64_t operacao)
    {
        return EhUFIgnorarReducaoICMSTranspIniciadoOutroUF(estado) && EhOperacaoFisIgnorarReducaoICMSTranspIniciadoOutroUF(operacao);
    }
    static bool DeveIgnorarReducao(int64_t empresa, int64_t estab, int64_t operacao);
};
TnControleIgnorarReducaoICMSTranspIniciadoOutroUF &ControleIgnorarReducaoICMSTranspIniciadoOutroUF();

}
