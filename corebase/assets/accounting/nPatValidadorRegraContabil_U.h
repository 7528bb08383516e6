#pragma once
#include "nExcecoes.h"
#include <QStringList>

class TnClientDataSet;

namespace nPatValidadorRegraContabil_U {

class ERegraInvalida : public Exception {
public:
    using Exception::Exception;
};

/// Keeps the books apart: a fiscal line ("LF") can't be made of corporate values alone, nor a corporate one ("LS") of fiscal values.
class TValidadorRegraContabil {
public:
    /// The fields are the variables; those with "Soc" or "Jus" in their names are corporate.
    explicit TValidadorRegraContabil(const TnClientDataSet &variaveis);

    void RegistrarRegraFiscal(const QString &nome) { RegistrarRegra(fiscais, nome); }
    void RegistrarRegraSocietaria(const QString &nome) { RegistrarRegra(societarias, nome); }
    /// Raises ERegraInvalida.
    void ValidarFormula(const QString &formula, const QString &tipoLancamento) const;

    static void RegistrarRegra(QStringList &regras, const QString &nome);
    /// Its words, in upper case.
    static QStringList DecomporFormula(const QString &formula);
    static QString RemoverOperadores(QString formula);
    static bool PossuiAlgumaRegra(const QStringList &palavras, const QStringList &regras);

private:
    QStringList fiscais, societarias;
};

namespace TFactoryValidador {
TValidadorRegraContabil NovoValidadorRegraCTBPat();
}

}
