/*
 * Registers three data modules: a master that opens its brackets as a detail, the brackets, which
 * refuse values that another one of the same master covers, and a settings table whose actions
 * zIriUtils adjusts.
 */
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

namespace nLocDMConfiguracoes_U {

class TnLocDMIRRF : public TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnLocDMIRRFFAIXA", ChavePrimaria(), "Faixas");
    }
};
N_CLASSE(TnLocDMIRRF);

/// An amount lies in one bracket.
class TnLocDMIRRFFAIXA : public TnDMClientDataSet {
    void ValidarDado() override
    {
        constexpr double SemFim = 1e15;
        TnDMClientDataSet::ValidarDado();
        const TField &inicio = Campo("VALORINICIAL"), &fim = Campo("VALORFINAL");
        const double ate = fim.IsNull() ? SemFim : fim.AsFloat();
        if (ate < inicio.AsFloat())
            throw EnField(fim, "A faixa termina antes de começar.");
        // Two brackets meet when each begins no later than the other ends: a new 1900 to 1950
        // meets a stored 0 to 2000, since 0 <= 1950 and 2000 >= 1900. While editing, the old start
        // keeps the row from meeting itself.
        const Variant outra = PegarValorCampo(
            "IRRFFAIXA", "VALORINICIAL, VALORFINAL",
            "CODIGOIRRF = ? and VALORINICIAL is distinct from ? and VALORINICIAL <= ? and (VALORFINAL is null or VALORFINAL >= ?)",
            {Campo("CODIGOIRRF").AsVariant(), nClientDataSet.State() == dsEdit ? inicio.OldValue() : Variant(), ate, inicio.AsVariant()});
        if (!outra[0].IsNull())
            throw EnField(inicio, QString("A faixa de %1 a %2 já tem parte destes valores.").arg(outra[0].AsString(), outra[1].AsString()));
    }
};
N_CLASSE(TnLocDMIRRFFAIXA);

class TnLocDMFPRCFGLOCACAO : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        zIriUtils::DesabilitaActionCadastrosUnico(*this);
    }
};
N_CLASSE(TnLocDMFPRCFGLOCACAO);

}
