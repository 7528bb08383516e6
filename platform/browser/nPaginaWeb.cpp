#include "nNavegador.h"
#include <QEventLoop>
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QPrintDialog>
#include <QPrinter>
#include <QProgressBar>
#include <QTimer>
#include <QVBoxLayout>
#include <QWebEngineDownloadRequest>
#include <QWebEnginePage>
#include <QWebEngineProfile>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>
#include <QWebEngineView>
#include <unistd.h>

namespace {

const QString Marca = "external.Notificar:";

/// Every page finds external.Notificar. What it says comes out through the console, which every page has and none can close.
QWebEngineScript Ponte()
{
    QWebEngineScript ponte;
    ponte.setInjectionPoint(QWebEngineScript::DocumentCreation);
    ponte.setWorldId(QWebEngineScript::MainWorld);
    ponte.setSourceCode(QString("(() => { const dizer = console.info.bind(console);"
                                "window.external.Notificar = texto => { if (typeof texto === 'string') dizer('%1' + texto); }; })();")
                            .arg(Marca));
    return ponte;
}

Variant DaPagina(const QVariant &valor)
{
    switch (valor.typeId()) {
    case QMetaType::Bool: return valor.toBool();
    case QMetaType::Int: return valor.toInt();
    case QMetaType::Double: return valor.toDouble();
    case QMetaType::QString: return valor.toString();
    case QMetaType::QVariantList: {
        VariantList itens;
        for (const QVariant &item : valor.toList())
            itens.push_back(DaPagina(item));
        return itens;
    }
    default: return {};
    }
}

class TnPagina : public QWebEnginePage {
public:
    TnPagina(QWebEngineProfile *perfil, TnNavegador &navegador, QObject *pai) : QWebEnginePage(perfil, pai), navegador(navegador)
    {
        scripts().insert(Ponte());
    }
    QUrl Aberta; ///< only this site may speak, wherever links and redirections lead

protected:
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString &texto, int, const QString &origem) override
    {
        if (!texto.startsWith(Marca) || !DoSiteAberto(url())
            || (!origem.isEmpty() && QUrl(origem).scheme().startsWith("http") && !DoSiteAberto(origem)))
            return;
        // The answer may close the form: not while the page is still speaking.
        QMetaObject::invokeMethod(this, [this, dito = texto.mid(Marca.size())] { navegador.Notificado(dito); }, Qt::QueuedConnection);
    }
    /// Links that want a window of their own open here: the form has no other.
    QWebEnginePage *createWindow(WebWindowType) override { return this; }

private:
    bool DoSiteAberto(const QUrl &outra) const
    {
        const bool protegida = Aberta.scheme() == "http" && outra.scheme() == "https";
        return (outra.scheme() == Aberta.scheme() || protegida) && outra.host() == Aberta.host() && outra.port() == Aberta.port();
    }
    TnNavegador &navegador;
};

/// The page, and a thin bar above it while it loads.
class TnPaginaWeb : public QWidget, public TnNavegador::TnVisao {
public:
    explicit TnPaginaWeb(TnNavegador &navegador) : navegador(navegador)
    {
        auto *tudo = new QVBoxLayout(this);
        tudo->setContentsMargins(0, 0, 0, 0);
        tudo->setSpacing(0);
        progresso->setTextVisible(false);
        progresso->setFixedHeight(3);
        progresso->hide();
        tudo->addWidget(progresso);
        // Nothing of a visit stays on the workstation.
        auto *perfil = new QWebEngineProfile(this);
        vista->setPage(new TnPagina(perfil, navegador, vista));
        tudo->addWidget(vista, 1);
        setFocusProxy(vista);

        connect(vista, &QWebEngineView::loadStarted, progresso, &QWidget::show);
        connect(vista, &QWebEngineView::loadProgress, progresso, &QProgressBar::setValue);
        // What a process does then may ask or fail, which the browser's own code must not see.
        connect(vista, &QWebEngineView::loadFinished, this, [this](bool veio) { Carregada(veio); }, Qt::QueuedConnection);
        connect(vista, &QWebEngineView::printFinished, this, [this] { impressora.reset(); });
        connect(perfil, &QWebEngineProfile::downloadRequested, this, [this](QWebEngineDownloadRequest *arquivo) { Baixar(*arquivo); });
        navegador.SetVisao(this);
    }
    ~TnPaginaWeb() override
    {
        navegador.SetVisao(nullptr);
        delete vista->page(); // before its profile
    }

    void Abrir(const QString &endereco) override
    {
        texto.clear();
        Carregar(QUrl(endereco));
    }
    void Mostrar(const QString &pagina) override
    {
        texto = pagina;
        Carregar(QUrl("about:blank"));
    }
    void ChamaJavaScript(const QString &script) override { vista->page()->runJavaScript(script); }
    Variant Avaliar(const QString &script) override
    {
        // The answer may come when nobody waits any more.
        struct TnEspera {
            QEventLoop Laco;
            std::optional<QVariant> Valor;
        };
        const auto espera = std::make_shared<TnEspera>();
        vista->page()->runJavaScript(script, [espera](const QVariant &valor) {
            espera->Valor = valor;
            espera->Laco.quit();
        });
        QTimer::singleShot(30'000, &espera->Laco, &QEventLoop::quit);
        if (!espera->Valor)
            espera->Laco.exec(QEventLoop::ExcludeUserInputEvents);
        if (!espera->Valor)
            throw Exception("A página não responde.");
        return DaPagina(*espera->Valor);
    }
    void SetFocus() override { vista->setFocus(); }
    void Imprimir() override
    {
        if (impressora)
            return; // the last one is still being written
        impressora = std::make_unique<QPrinter>(QPrinter::HighResolution);
        if (QPrintDialog(impressora.get(), this).exec() == QDialog::Accepted)
            vista->print(impressora.get());
        else
            impressora.reset();
    }

private:
    void Carregar(const QUrl &endereco)
    {
        static_cast<TnPagina *>(vista->page())->Aberta = endereco;
        vista->load(endereco);
    }
    void Carregada(bool veio)
    {
        progresso->hide();
        // A page may be larger than an address can carry: it is written into an empty one.
        if (!texto.isEmpty())
            ChamaJavaScript(
                QString("document.open(); document.write(%1[0]); document.close();")
                    .arg(QString::fromUtf8(QJsonDocument(QJsonArray{std::exchange(texto, {})}).toJson(QJsonDocument::Compact))));
        else if (veio && navegador.AoCarregar)
            navegador.AoCarregar(vista->url().toString(QUrl::FullyEncoded));
    }
    void Baixar(QWebEngineDownloadRequest &arquivo)
    {
        const QFileInfo destino(navegador.AntesBaixar ? navegador.AntesBaixar(arquivo.suggestedFileName()) : QString());
        if (destino.fileName().isEmpty())
            return;
        arquivo.setDownloadDirectory(destino.path());
        arquivo.setDownloadFileName(destino.fileName());
        connect(
            &arquivo, &QWebEngineDownloadRequest::stateChanged, this,
            [this, destino](QWebEngineDownloadRequest::DownloadState estado) {
                if (estado == QWebEngineDownloadRequest::DownloadCompleted && navegador.AoBaixar)
                    navegador.AoBaixar(destino.filePath());
            },
            Qt::QueuedConnection);
        arquivo.accept();
    }

    TnNavegador &navegador;
    QProgressBar *progresso = new QProgressBar;
    QWebEngineView *vista = new QWebEngineView;
    std::unique_ptr<QPrinter> impressora;
    QString texto; ///< to be shown once the empty page is there
};

}

extern "C" QWidget *CriarPaginaWeb(TnNavegador &navegador);
extern "C" QWidget *CriarPaginaWeb(TnNavegador &navegador)
{
    // The browser refuses to work for root with its sandbox; everybody else keeps it.
    if (geteuid() == 0)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    return new TnPaginaWeb(navegador);
}
