/*
 * Turns an obligation into the record for the portal, and compares records by their texts so that
 * the base class keeps one of each.
 */
#include "nFisSincronizaVykServicoDecorrente_U.h"
#include "nDateUtil.h"
#include "nHashBobJenkins.h"
#include <QStringEncoder>

using namespace nWSVykServicoDecorrenteSincronizaDados_U;

namespace nFisSincronizaVykServicoDecorrente_U {

// Dates become days here, so 08:00 and 17:00 of one day give the same text.
static QStringList Textos(const TnDadosEnvio &envio)
{
    return {envio.RelatorioID,
            QString::number(envio.CodigoEmpresa),
            QString::number(envio.CodigoEstab),
            envio.CnpjEmpresa,
            FormatDateTime("dd/mm/yyyy", envio.Compet),
            envio.Complemento,
            FormatDateTime("dd/mm/yyyy", envio.DataVencimento)};
}

bool TCustomDadosEnvioComparer::Equals(const TnDadosEnvio &a, const TnDadosEnvio &b)
{
    return std::ranges::equal(Textos(a), Textos(b),
                              [](const QString &x, const QString &y) { return x.compare(y, Qt::CaseInsensitive) == 0; });
}

int32_t TCustomDadosEnvioComparer::GetHashCode(const TnDadosEnvio &envio)
{
    const QString texto = Textos(envio).join(QString());
    QStringEncoder utf16(QStringEncoder::Utf16LE);
    const QByteArray bytes = utf16(texto);
    return int32_t(HashBobJenkins(bytes));
}

TnDadosEnvio TnFisSincronizaVykServicoDecorrente::CriarDadosEnvio(const TnDadosServDecorrente &servico) const
{
    // Add has already loaded this establishment through EstabSincroniza; called before that, there
    // is no dataset to read.
    const TnCdsEstabMap &estab = EstabMap();
    // Filled by position: CnpjEmpresa and Complemento are both texts, so swapping them would still
    // compile.
    return {servico.RelatorioID,
            estab.CodigoEmpresa.AsInteger(),
            estab.CodigoEstab.AsInteger(),
            estab.InscrFederal.AsString(),
            servico.Complemento,
            servico.Competencia,
            servico.Vencimento};
}

}
