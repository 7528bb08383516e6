#include "nArqUtilImportacaoNFe_U.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilNFSe_U.h"
#include <QRegularExpression>

namespace nArqUtilImportacaoNFe_U {

int TnArqUtilImportacaoNFe::CarregarCodigoNFEStatus(const QString &xml)
{
    static const QRegularExpression status("<cStat>([0-9]+)</cStat>", QRegularExpression::CaseInsensitiveOption);
    return status.match(xml).captured(1).toInt();
}

int TnArqUtilImportacaoNFe::PegarCodigoSituacao(const QString &xml)
{
    switch (CarregarCodigoNFEStatus(xml)) {
    case 101:
    case 151: // late
    case 155: return 2;
    case 102: return 5;
    case 110:
    case 301: // denied for the issuer's situation, or for the recipient's
    case 302:
    case 303: return 4;
    default: return 0;
    }
}

int TnArqUtilImportacaoNFe::GetEstadoDaChave(QString chave) { return chave.remove(' ').left(2).toInt(); }

TDateTime TnArqUtilImportacaoNFe::CarregarDataCancelamento(QString chave)
{
    try {
        return nStrToDateFmt("yymm", chave.remove(' ').mid(2, 4));
    } catch (const EConvertError &) {
        return {};
    }
}

double TnArqUtilImportacaoNFe::ToValue(QString texto) { return StrToFloatDef(texto.replace('.', ',')); }
double TnArqUtilImportacaoNFe::MontarValor(const QString &texto) { return RoundValor(ToValue(texto)); }

double TnArqUtilImportacaoNFe::CalcularIsentaOutra(double valorContabil, double baseCalculo)
{
    return valorContabil > baseCalculo ? RoundValor(valorContabil - baseCalculo) : 0;
}

QString TnArqUtilImportacaoNFe::TirarZerosEsq(const QString &numero) { return nUtilNFSe_U::TnUtilNFSE::RemoverZerosEsquerda(numero); }

}
