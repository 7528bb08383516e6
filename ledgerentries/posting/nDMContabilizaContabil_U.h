#pragma once
#include "nDM.h"
#include "nMensagens.h"
#include <set>

class TnFraProgresso;
namespace nCtbDMLctoCtb_U {
class TnCtbDMLctoCtb;
}

namespace nDMContabilizaContabil_U {

/// Writes a batch of entries that another module has prepared, through the rules of the entry registry. Fill cdsLctoCtb and
/// cdsLctoGer, which a provisional ChaveLctoCtb links, and call Contabilizar.
class TnDMContabilizaContabil : public TnDM {
public:
    TnDMContabilizaContabil();

    TnClientDataSet cdsLctoCtb, cdsLctoGer;
    bool UtilizaAutoIncrementar = true; ///< keys come from the company's count either way
    bool ConciliarAuto = false;         ///< the entries are marked as reconciled

    bool MsgExibir = false;
    TnListaMensagem *MsgLista = nullptr;
    TnListaMensagem *MsgTreeLista = nullptr; ///< where there is no MsgLista: under MsgItem
    TnTreeNode *MsgItem = nullptr;
    TnFraProgresso *Progresso = nullptr;

    /// An entry or split that is refused is told and left out; the others stay written. Raises at the end when there was one.
    void Contabilizar();
    /// Entries of one side share a number until they balance; each with two sides has its own.
    void ConfigurarTransacao();
    void LimparCDS();
    void Msg(TnTipoMensagem tipo, const QString &texto) const;

private:
    void Percorrer(const QString &caption, const std::function<void()> &linha);
    bool GravarLancamento(nCtbDMLctoCtb_U::TnCtbDMLctoCtb &lancamentos, int64_t chave);
    void GravarGerenciais(nCtbDMLctoCtb_U::TnCtbDMLctoCtb &lancamentos);
    bool TemDistribuicao(int64_t empresa, int64_t conta);
    void Problema(const QString &texto);

    int problemas = 0;
    std::map<int64_t, std::set<int64_t>> distribuidas; ///< by company, the accounts that are split over cost centres
};

}
