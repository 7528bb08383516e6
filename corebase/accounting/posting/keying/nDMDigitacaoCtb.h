#pragma once
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nRegistrosLcto.h"

namespace nDMDigitacaoCtb {

/// What the two keying modules of a posting run share: rows that live in memory only, a grid to complete them in, and a line
/// of totals below it. The dataset is open from the start.
class TnDMDigitacaoCtb : public TnDMClientDataSet {
public:
    TnClientDataSet cdsTotais; ///< one row

    /// A person keys in the form. Otherwise rows pass as they are, and nobody is asked.
    bool Interativo() const { return PodeConfigurarVisual(); }
    /// A second cursor on all rows, as they came. No rule hears of what is done through it.
    TnClientDataSet &SemRegras() { return semRegras; }
    /// Takes away all rows, also one that is being keyed.
    void Esvaziar();

    QString GetFormClass() const override { return "TnFrmCadGrid"; }
    QString Caption() const override { return nClientDataSet.Caption; }
    void ConfigurarAutoValor(TField *) override {}
    void DepoisConfigurar(TnFormulario &form) override;
    void DoFormDestroy() override;

protected:
    struct TnTotal {
        const char *Campo, *Caption;
    };
    /// For Iniciar. `campos` names a file among the library's resources.
    void IniciarDigitacao(const QString &campos, const QString &caption, std::initializer_list<TnTotal> totais);
    /// One value for each total.
    void GravarTotais(std::initializer_list<double> valores);
    double Total(const QString &campo) const { return cdsTotais[campo].AsFloat(); }
    /// Whether the person answers "Sim".
    static bool Confirma(const QString &pergunta);
    /// Closes the form as the person would: its checks come first.
    void FecharForm();

    void nClientDataSetBeforeDelete() override;

private:
    void MostrarTotais();
    TnClientDataSet semRegras;
};

/// While it lives, the module takes rows from code and its windows rest.
class TnImportando {
public:
    explicit TnImportando(TnDMClientDataSet &modulo);
    ~TnImportando();
    TnImportando(const TnImportando &) = delete;

private:
    TnDMClientDataSet &modulo;
    const bool antes;
};

/// Takes away all rows of those modules that are open, also one that is being keyed.
void EsvaziarModulos(std::initializer_list<const char *> classes);

/// The module that the framework keeps for the class. Raises when it is missing or of another kind.
template <class T> T &ExigirModulo(const QString &classe)
{
    if (T *modulo = dynamic_cast<T *>(&ExigirDM(classe)))
        return *modulo;
    throw Exception(QString("O módulo \"%1\" não é do tipo esperado.").arg(classe));
}

}
