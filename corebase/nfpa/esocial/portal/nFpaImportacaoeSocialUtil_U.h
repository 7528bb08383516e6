#pragma once
#include <QString>

namespace nFpaImportacaoeSocialUtil_U {

struct TnFpaImportacaoeSocialUtil {
    /// That of the head office; fourteen zeros without one.
    static QString PegarInscricaoFederalEmpresa(int64_t codigoEmpresa);
    /// Takes the first item off a list: "A;B;C" leaves "B;C;".
    static QString Pop(QString &valores);
};

TnFpaImportacaoeSocialUtil &ControleImpPortaleSocialUtil();
void ControleImpPortaleSocialUtilDestroy();

/// Whether eSocial takes an employee's number: those that begin with "eSocial" are its own.
bool EhMatriculaValida(const QString &matricula);

}
