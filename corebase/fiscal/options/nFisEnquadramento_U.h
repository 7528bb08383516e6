/*
 * Declares a lookup of regime names in which the base class fixes the steps and a derived class
 * supplies the rules. PegarEnquadramento calls the virtual MontarRegras, which may fill
 * FEnquadramento, and falls back to "Normal" if that stays empty. TnDoEstado only binds a state's
 * letters to TnFisEnquadramentoUF, and TnFisRepositorioEnquadramento runs the whole lookup in its
 * constructor, keeping just the text.
 */
#pragma once
#include <QString>

/// The names of the ICMS regimes, whose codes mean something else in each state.
namespace nFisEnquadramento_U {

struct InFisEnquadramento {
    virtual ~InFisEnquadramento() = default;
    virtual QString PegarEnquadramento() = 0;
    virtual void MontarRegras() = 0;
};

class TnFisEnquadramento : public InFisEnquadramento {
public:
    /// Of a state with two lists, "casoEspecifico" takes the first one.
    TnFisEnquadramento(int64_t regime, int64_t porte, bool casoEspecifico)
        : FRegime(regime), FPorteEmpresa(porte), FCasoEspecifico(casoEspecifico)
    {}
    /// "Normal" for a code that the list doesn't have.
    QString PegarEnquadramento() override;
    // Leaves the name empty, so an object of this class itself answers "Normal".
    void MontarRegras() override {}

protected:
    const int64_t FRegime, FPorteEmpresa;
    const bool FCasoEspecifico;
    // Written by MontarRegras and read by PegarEnquadramento; empty means that no rule matched.
    QString FEnquadramento;
};

class TnFisEnquadramentoUF : public TnFisEnquadramento {
public:
    TnFisEnquadramentoUF(const QString &sigla, int64_t regime, int64_t porte, bool casoEspecifico)
        : TnFisEnquadramento(regime, porte, casoEspecifico), sigla(sigla)
    {}
    void MontarRegras() override;

private:
    // A copy and not a reference, because TnDoEstado passes a temporary.
    const QString sigla;
};

// The array's third place stays zero and ends the text, so there is room for two letters at most.
// Without letters the text is empty, which isn't in the list of states, and the lookup falls to
// "Demais".
template <char... Sigla> struct TnDoEstado : TnFisEnquadramentoUF {
    TnDoEstado(int64_t regime, int64_t porte, bool casoEspecifico)
        : TnFisEnquadramentoUF(std::array<char, 3>{Sigla...}.data(), regime, porte, casoEspecifico)
    {}
};
using TnFisEnquadramentoAL = TnDoEstado<'A', 'L'>;
using TnFisEnquadramentoAP = TnDoEstado<'A', 'P'>;
using TnFisEnquadramentoBA = TnDoEstado<'B', 'A'>;
using TnFisEnquadramentoCE = TnDoEstado<'C', 'E'>;
using TnFisEnquadramentoDF = TnDoEstado<'D', 'F'>;
using TnFisEnquadramentoES = TnDoEstado<'E', 'S'>;
using TnFisEnquadramentoGO = TnDoEstado<'G', 'O'>;
using TnFisEnquadramentoMA = TnDoEstado<'M', 'A'>;
using TnFisEnquadramentoMG = TnDoEstado<'M', 'G'>;
using TnFisEnquadramentoMS = TnDoEstado<'M', 'S'>;
using TnFisEnquadramentoMT = TnDoEstado<'M', 'T'>;
using TnFisEnquadramentoPA = TnDoEstado<'P', 'A'>;
using TnFisEnquadramentoPB = TnDoEstado<'P', 'B'>;
using TnFisEnquadramentoPE = TnDoEstado<'P', 'E'>;
using TnFisEnquadramentoPR = TnDoEstado<'P', 'R'>;
using TnFisEnquadramentoRJ = TnDoEstado<'R', 'J'>;
using TnFisEnquadramentoRN = TnDoEstado<'R', 'N'>;
using TnFisEnquadramentoRO = TnDoEstado<'R', 'O'>;
using TnFisEnquadramentoRS = TnDoEstado<'R', 'S'>;
using TnFisEnquadramentoSC = TnDoEstado<'S', 'C'>;
using TnFisEnquadramentoSE = TnDoEstado<'S', 'E'>;
using TnFisEnquadramentoSP = TnDoEstado<'S', 'P'>;
using TnFisEnquadramentoDemais = TnDoEstado<>;

}

namespace nFisRepositorioEnquadramento_U {

/// The name of a regime of ICMS (1), ISSQN (2), Simples Federal (30) or Lucro Presumido (31); empty for other taxes.
struct TnFisRepositorioEnquadramento {
    // The state counts only for ICMS, in upper or lower case; taxes 30 and 31 go by the size and
    // ignore the regime.
    TnFisRepositorioEnquadramento(int64_t tipoImposto, int64_t regime, int64_t porte, const QString &sigla);
    QString Enquadramento;
    QString GetEnquadramento() const { return Enquadramento; }
};

}
