#include "nDMPowerParamWebChrome.h"
#include "nFormulario.h"
#include "nPrograma.h"
#include <QFileInfo>

void TnDMPowerParamWebChrome::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    Navegador.AoCarregar = [this](const QString &endereco) { DocumentComplete(endereco); };
    Navegador.AoNotificar = [this](const QString &texto) { Notificar(texto.split(u'|')); };
    Navegador.AntesBaixar = [this](const QString &nome) { return DoBeforeDownload(nome); };
    Navegador.AoBaixar = [this](const QString &arquivo) { doDownloadUpdated(arquivo); };
    form.Tamanho = {1000, 700}; // pages are made for a screen
    CriarTab("Página").Navegador = &Navegador;
}

void TnDMPowerParamWebChrome::DocumentComplete(const QString &endereco) { DepoisAbrirPagina(endereco); }

QString TnDMPowerParamWebChrome::DoBeforeDownload(const QString &nome) { return PegarDirTemp() + QFileInfo(nome).fileName(); }

void TnDMPowerParamWebChrome::Recebido()
{
    ContarMensagens(); // the run that would tell them was over before the page came
    if (FecharAoReceber && Form())
        Form()->Fechar();
}
