/*
 * Small helpers of the import: the company's registration number, the taking apart of lists
 * separated by semicolons, and the check of an employee's number.
 */
#include "nFpaImportacaoeSocialUtil_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nFpaImportacaoeSocialUtil_U {

TnFpaImportacaoeSocialUtil &ControleImpPortaleSocialUtil() { return TnSingleton<TnFpaImportacaoeSocialUtil>::GetInstance(); }
void ControleImpPortaleSocialUtilDestroy() { TnSingleton<TnFpaImportacaoeSocialUtil>::ReleaseInstance(); }

QString TnFpaImportacaoeSocialUtil::PegarInscricaoFederalEmpresa(int64_t codigoEmpresa)
{
    const QString inscricao = PegarValorCampo("ESTAB", "INSCRFEDERAL", "CODIGOEMPRESA = ? and CODIGOESTAB = 1", {codigoEmpresa}).AsString();
    return inscricao.isEmpty() ? "00000000000000" : inscricao;
}

QString TnFpaImportacaoeSocialUtil::Pop(QString &valores)
{
    // The closing semicolon gives the last item an end like the others: "C" becomes "C;", which
    // yields "C" and leaves nothing. An empty list stays empty.
    if (!valores.isEmpty() && !valores.endsWith(u';'))
        valores += u';';
    return PegarProximoToken(valores, ";");
}

bool EhMatriculaValida(const QString &matricula)
{
    // An empty text is refused too: without a space indexOf gives -1, which then equals size() -
    // 1.
    const qsizetype espaco = matricula.indexOf(u' ');
    return !matricula.startsWith("eSocial") && espaco != 0 && espaco != matricula.size() - 1;
}

}
