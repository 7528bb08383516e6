#include "nZovDPConferirCAEPF_U.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFormulario.h"
#include "nPrograma.h"
#include "nUtilInscr.h"
#include <QFile>

namespace nZovDPConferirCAEPF_U {
namespace {

QString Pagina()
{
    const QString endereco = EnderecoServico("CAEPF");
    if (endereco.isEmpty())
        throw Exception("O endereço da consulta do CAEPF não está configurado.");
    return endereco + "/caepf-main/#/rfb/situacaoCadastral";
}

}

void TnZovDPConferirCAEPF::Executar()
{
    TnDMPowerParamWebChrome::Executar();
    preenchidas = 0;
    AbrirBowser(Pagina());
}

void TnZovDPConferirCAEPF::DocumentComplete(const QString &endereco)
{
    TnDMPowerParamWebChrome::DocumentComplete(endereco);
    if (endereco.contains("about:blank")) {
        AbrirBowser(Pagina());
    } else if (endereco.contains(Pagina())) {
        Navegador.ChamaJavaScript("document.getElementsByTagName(\"HTML\")[0].attributes[0].value = \"pt\";");
        // It comes twice before a person sees it; afterwards what is in it is theirs.
        if (preenchidas++ < 2)
            Preencher();
    }
}

void TnZovDPConferirCAEPF::Preencher()
{
    // The page only believes a value that arrives like typing.
    QString script =
        QString(
            "setTimeout(function () { const caepf = document.getElementById(\"txtCAEPF\"); caepf.focus(); caepf.dispatchEvent(new Event(\"focus\")); "
            "caepf.value = \"%1\"; caepf.blur(); "
            "for (const nome of [\"keypress\", \"conpositionstart\", \"conpositionend\", \"focus\", \"input\"]) caepf.dispatchEvent(new Event(nome)); ")
            .arg(FormatarInscrFederal(nifCAEPF, Param("pCAEPF").AsString()));
    if (const TnpqParamItem nascimento = Param("pDATANASC"); !nascimento.Campo.IsNull())
        script += QString("document.getElementById(\"txtDataNasc\").placeholder = \"%1\"; ").arg(nascimento.AsString());
    Navegador.ChamaJavaScript(script + "}, 1000);");
}

void TnZovDPConferirCAEPF::doDownloadUpdated(const QString &arquivo)
{
    TnDMPowerParamWebChrome::doDownloadUpdated(arquivo);
    // A page can offer anything: only a document is opened without being asked for.
    QFile comprovante(arquivo);
    if (!comprovante.open(QIODevice::ReadOnly) || comprovante.read(5) != "%PDF-")
        throw Exception("O arquivo baixado não é um comprovante em PDF: " + arquivo);
    AbrirArquivo(arquivo);
    Form()->Fechar();
}

N_CLASSE(TnZovDPConferirCAEPF);

}
