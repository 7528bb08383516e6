#include "nRelatorioDadosRFB.h"
#include "nDateUtil.h"
#include "nUtilArquivo.h"
#include <QRegularExpression>

TnRelatorioDadosRFB::TnRelatorioDadosRFB() : html(LerArquivo(":/gemdesk/dadosrfb/relatorioDadosRFB.html")) {}

void TnRelatorioDadosRFB::SetHtml(const QString &id, const QString &conteudo)
{
    const QRegularExpression elemento(QString("<(\\w+) id=\"%1\">(.*?)</\\1>").arg(id), QRegularExpression::DotMatchesEverythingOption);
    if (const QRegularExpressionMatch achado = elemento.match(html); achado.hasMatch())
        html.replace(achado.capturedStart(2), achado.capturedLength(2), conteudo);
}

void TnRelatorioDadosRFB::SetTexto(const QString &id, const QString &texto) { SetHtml(id, texto.toHtmlEscaped()); }

void TnRelatorioDadosRFB::AddAtividadesSecundarias(const QStringList &atividades)
{
    secundarias += "<b>" + atividades.join(u'\n').toHtmlEscaped().replace(u'\n', "<br/>") + "</b><br/>";
    SetHtml("atividades_secundarias", secundarias);
}

void TnRelatorioDadosRFB::SetPorte(const QString &porte) { html.replace("<b>EPP</b>", "<b>" + porte.toHtmlEscaped() + "</b>"); }

void TnRelatorioDadosRFB::SetEmissao()
{
    SetTexto("diaEmissaoHtml", FormatDateTime("dd/mm/yyyy", Now()));
    SetTexto("horaEmissaoHtml", FormatDateTime("hh:nn", Now()));
}

void TnRelatorioDadosRFB::Atribuir(const char *oQue, const std::function<void()> &passo)
{
    try {
        passo();
    } catch (const Exception &erro) {
        throw Exception(QString("Erro ao atribuir %1 no HTML: \r\n%2").arg(oQue, erro.Message()));
    }
}

void TnZovDPDadosRFB::Executar()
{
    TnDMPowerParamWebChrome::Executar();
    TnTreeNode &busca = MsgTree(ntMsgInformacao, titulo);
    TnRelatorioDadosRFB pagina;
    try {
        dados = Consultar(Param("pInscricaoFederal").AsString(), pagina);
        MsgTree(ntMsgConfirmacao, "Consulta realizada com sucesso!", &busca);
    } catch (const Exception &erro) {
        busca.Tipo = ntMsgErro;
        MsgTree(ntMsgErro, erro.Message(), &busca);
        pagina.SetPorte({});
        pagina.SetTexto("erro", erro.Message()); // the page comes in front of the messages
    }
    Navegador.Mostrar(pagina.Html());
}
