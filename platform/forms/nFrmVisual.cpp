#include "nFrmVisual.h"
#include "nDMCampos.h"
#include "nDialogos.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include <QAction>
#include <QDialog>
#include <QToolBar>
#include <QVBoxLayout>

namespace {

std::map<QString, TnFabricaFrm> &PorClasse()
{
    static std::map<QString, TnFabricaFrm> fabricas;
    return fabricas;
}
std::map<TnTipoForm, TnFabricaFrm> &PorTipo()
{
    static std::map<TnTipoForm, TnFabricaFrm> fabricas;
    return fabricas;
}

}

TnFrmVisual::TnFrmVisual(TnDM &modulo, QWidget *pai) : QWidget(pai), modulo(modulo)
{
    modulo.CriarForm();
    setWindowTitle(Formulario().Caption);
    auto *tudo = new QVBoxLayout(this);
    tudo->setContentsMargins(0, 0, 0, 0);
    tudo->setSpacing(0);
    barra = new QToolBar(this);
    barra->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    barra->setIconSize({16, 16});
    tudo->addWidget(barra);
    corpo = new QVBoxLayout;
    corpo->setContentsMargins(Estilo::Margem, Estilo::Margem, Estilo::Margem, Estilo::Margem);
    corpo->setSpacing(Estilo::Espaco);
    tudo->addLayout(corpo, 1);
    Formulario().AoFechar = [this] {
        if (AoFechar)
            AoFechar();
    };
    Formulario().AoFocar = [this](TField &campo) { Focar(campo); };
}

TnFrmVisual::~TnFrmVisual()
{
    Formulario().AoDestruir = nullptr;
    modulo.DestruirForm();
}

QAction *TnFrmVisual::CriarAcao(const QString &caption, const QString &hint, const QString &shortCut, std::function<void()> executar)
{
    auto *acao = new QAction(caption, this);
    const QKeySequence tecla(shortCut, QKeySequence::PortableText);
    acao->setShortcut(tecla);
    acao->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    acao->setToolTip(shortCut.isEmpty() ? hint : QStringLiteral("%1 (%2)").arg(hint, tecla.toString(QKeySequence::NativeText)));
    connect(acao, &QAction::triggered, this, [this, executar = std::move(executar)] { Executar(executar); });
    teclas->addAction(acao);
    barra->addAction(acao);
    return acao;
}

void TnFrmVisual::CriarBotoesDoModulo()
{
    const QList<QAction *> padroes = teclas->actions();
    for (const auto &botao : Formulario().Botoes()) {
        TnAcaoForm *origem = botao.get();
        if (origem->Separador || origem == Formulario().Botoes().front().get())
            barra->addSeparator();
        if (const QKeySequence tecla(origem->ShortCut, QKeySequence::PortableText); !tecla.isEmpty())
            for (QAction *padrao : padroes)
                if (padrao->shortcut() == tecla)
                    padrao->setShortcut({});
        QAction *acao = CriarAcao(origem->Caption, origem->Hint, origem->ShortCut, [origem] { origem->Execute(); });
        origem->AoMudar = [origem, acao] {
            acao->setText(origem->Caption);
            // The button shows the beginning of a long caption; the hint has all of it.
            acao->setIconText(origem->Caption.size() > 24 ? origem->Caption.left(22).trimmed() + u'…' : origem->Caption);
            acao->setEnabled(origem->Enabled());
            acao->setVisible(origem->Visible());
        };
        origem->AoMudar();
    }
}

void TnFrmVisual::Executar(const std::function<void()> &acao)
{
    try {
        acao();
    } catch (const EnField &erro) {
        nShowException(erro);
        if (auto *campos = dynamic_cast<TnDMCampos *>(&modulo))
            campos->EdFocusedField(erro.Campo);
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
}

void RegistrarFrm(const QString &classe, TnFabricaFrm fabrica) { PorClasse()[classe.toUpper()] = std::move(fabrica); }
void RegistrarFrm(TnTipoForm tipo, TnFabricaFrm fabrica) { PorTipo()[tipo] = std::move(fabrica); }

std::unique_ptr<TnFrmVisual> CriarFrm(TnDM &modulo)
{
    if (const auto propria = PorClasse().find(modulo.GetFormClass().toUpper()); propria != PorClasse().end())
        return propria->second(modulo);
    if (const auto padrao = PorTipo().find(modulo.Declaracao().TipoForm); padrao != PorTipo().end())
        return padrao->second(modulo);
    throw Exception(QStringLiteral("%1 não tem um formulário que possa ser mostrado.").arg(modulo.ClassName()));
}

bool MostrarModal(TnDM &modulo, QWidget *pai)
{
    QDialog janela(pai);
    auto *tudo = new QVBoxLayout(&janela);
    tudo->setContentsMargins(0, 0, 0, 0);
    const std::unique_ptr<TnFrmVisual> form = CriarFrm(modulo);
    janela.setWindowTitle(form->windowTitle());
    tudo->addWidget(form.get());
    form->AoFechar = [&] { janela.accept(); };
    form->Iniciar();
    const bool confirmado = janela.exec() == QDialog::Accepted;
    form->setParent(nullptr);
    return confirmado;
}
