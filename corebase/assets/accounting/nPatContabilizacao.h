#pragma once
#include "nContabilizacao.h"

namespace nPatContabilizacao {

/// What one asset gave to an entry, through one line of a rule table.
struct TnPatBemRelac {
    int64_t CodigoBem = 0;
    int64_t TabelaCtb = 0, Seq = 0; ///< the table's account, and the line
    int64_t CodigoLctoCtb = 0;
    TDateTime Periodo;
    double Valor = 0;
};

/// An entry that knows its assets:
///     TGrupoLancamento grupo(NovoLancamento<TnPatLancamento>);
class TnPatLancamento : public nContabilizacao::TLancamentoBase {
public:
    std::vector<TnPatBemRelac> BensRelac;
    int64_t Transacao = 0;  ///< given by the writer
    QString TipoLancamento; ///< "LN", "LS" or "LF"

    TnPatBemRelac &AddBenRelac(const TnPatBemRelac &bem = {}) { return BensRelac.emplace_back(bem); }
    int BensRelacCount() const { return int(BensRelac.size()); }
    const TnPatBemRelac &GetBenRelac(int posicao) const { return BensRelac.at(size_t(posicao)); }

    /// Only entries of one type and first asset are paired.
    QString GetChaveLcto() const override;
    void TransferirRelac(TLancamentoBase &absorvido) override;
};

/// Fills in a history complement from the entry alone: [DATA], [COMPET] and [DESCRCONTACTB] in any letter case, and
/// [CHAVELANCAMENTO], which is the first asset.
class TnPatComplementoHistoricoCtb {
public:
    void GerComplementoHistorico(TnPatLancamento &lancamento);
    /// Of the rule table behind the last entry.
    QString PegarDescrConta() const;

private:
    int64_t empresa = 0, conta = 0;
};

/// The two placeholders of the date, which every expander knows.
void PreencherDatas(TnPatLancamento &lancamento);

}
