#pragma once
#include "nDMClientDataSet.h"

/// Keeps the periods of an establishment's federal activity, and those of its predominance, in step with its row. They are
/// written through their registries, whose rules hold.
class TnEstabCnae {
public:
    /// After the row was written, in its transaction.
    void VerificarAlteracaoCnae(const TnDelta &estab);
    /// That row moved the activity's date back in a company with several activities: only a person can put it right.
    bool PedeAjuste = false;

    struct TnCadastro {
        const char *Classe, *Nome;
        [[noreturn]] void Falta() const;
    };
    static constexpr TnCadastro Periodos{"TnZovDMCnaeEstab", "CNAE"}, Preponderancias{"TnZovDMCnaeEstabPrepond", "CNAE Preponderante"};

private:
    using TnValores = std::initializer_list<std::pair<const char *, Variant>>;
    void AtualizarCnaeEstab(const TnDelta &estab, TDateTime data);
    static void Incluir(TnDMPtr<TnDMClientDataSet> &modulo, const TnCadastro &cadastro, const TnDelta &estab, TnValores datas);

    std::unique_ptr<TnClientDataSet> curCNAEESTAB;
    TnDMPtr<TnDMClientDataSet> dmPeriodos, dmPreponderancias;
};
