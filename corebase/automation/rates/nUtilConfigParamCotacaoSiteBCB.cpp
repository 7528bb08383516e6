#include "nUtilConfigParamCotacaoSiteBCB.h"
#include "nDMPowerParam.h"
#include "nHTTP.h"
#include "nKofUtils.h"
#include "nPrograma.h"
#include "nUtilitarios.h"
#include <QRegularExpression>

namespace nUtilConfigParamCotacaoSiteBCB {

QString EnderecoCambioBCB(const QString &pagina)
{
    return EnderecoServico("CambioBCB", "https://ptax.bcb.gov.br") + "/ptax_internet/" + pagina;
}

QString PegarPaginaCambioBCB(const QString &pagina)
{
    return TnHTTP("application/x-www-form-urlencoded").GetPaginaHTTPSViaPost(EnderecoCambioBCB(pagina));
}

TnUtilConfigParamCotacaoSiteBCB &TnUtilConfigParamCotacaoSiteBCB::GetInstance()
{
    return TnSingleton<TnUtilConfigParamCotacaoSiteBCB>::GetInstance();
}

TnUtilConfigParamCotacaoSiteBCB &TnUtilConfigParamCotacaoSiteBCB::ConfigurarProgresso(TnFraProgresso &progresso,
                                                                                      std::function<void()> aoCancelar)
{
    progresso.OnCancelar = [this, aoCancelar = std::move(aoCancelar)] {
        aoCancelar();
        return cancelado;
    };
    progresso.SetEhCircular(true);
    progresso.ConfigurarBtnCancel(true);
    return *this;
}

void TnUtilConfigParamCotacaoSiteBCB::ConfigurarFieldDef(const TnpqParamItem &param) const
{
    if (param.Alias().compare("pMoeda", Qt::CaseInsensitive) != 0 || cancelado)
        return;
    constexpr auto modo = QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption;
    static const QRegularExpression lista(R"(<select[^>]*\sname\s*=\s*["']?ChkMoeda\b.*?</select>)", modo);
    static const QRegularExpression opcao(R"(<option[^>]*\svalue\s*=\s*["']?([^"'\s>]*)[^>]*>([^<]*))", modo);
    const QString opcoes = lista.match(PegarPaginaCambioBCB("consultaBoletim.do?method=exibeFormularioConsultaBoletim")).captured();
    auto &moedas = param.Campo.Definicao.NomesValores;
    moedas.clear();
    for (const QRegularExpressionMatch &moeda : opcao.globalMatch(opcoes))
        moedas.emplace_back(TnKofUtils::ConverterTextoParaXML(moeda.captured(2)).simplified(), moeda.captured(1));
}

}
