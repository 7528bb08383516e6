#include "nCertificadoDigitalUtil_U.h"
#include "nCertificadoStore.h"
#include "nUtilInscr.h"
#include "nUtilitarios.h"

namespace nCertificadoDigitalUtil_U {

ICertificates2 TnCertificadoDigitalUtil::CarregarCertificados()
{
    try {
        return TnCertificadoStore().Certificates();
    } catch (const Exception &) {
        return {};
    }
}

std::optional<ICertificate2> TnCertificadoDigitalUtil::CarregarCertificadoPeloSerial(const QString &serial)
{
    for (const ICertificate2 &certificado : CarregarCertificados())
        if (!certificado.SerialNumber.compare(serial, Qt::CaseInsensitive))
            return certificado;
    return {};
}

void TnCertificadoDigitalUtil::ValidarCertificado() const
{
    if (!subjectName)
        throw Exception("TnCertificadoDigitalUtil: Nenhum certificado atribuído.");
}

QString TnCertificadoDigitalUtil::PegarInscricaoFederalCertificado() const
{
    ValidarCertificado();
    const QString numero = subjectName->section(u':', 1).section(u',', 0, 0);
    return FormatarInscrFederal(TipoInscrFederal(numero), numero);
}

QString TnCertificadoDigitalUtil::PegarNomeEmpresaCertificado() const
{
    ValidarCertificado();
    constexpr qsizetype Inicio = sizeof "CN=" - 1;
    for (const char *fim : {":", ", E=", ", OU="})
        if (const qsizetype posicao = subjectName->indexOf(fim); posicao >= Inicio)
            return subjectName->mid(Inicio, posicao - Inicio);
    return {};
}

static TnUtilitario<TnCertificadoDigitalUtil> controle;
TnCertificadoDigitalUtil &ControleCertificadoDigitalUtil() { return CriarUtilitarios(controle); }
void ControleCertificadoDigitalUtilDestroy() { DesRegistrarUtilitarios(controle); }

}
