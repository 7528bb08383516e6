/*
 * Turns lists of actions into a sorted menu tree and finds the action behind a row again. AddRaiz
 * splits each action's category into nested levels, reuses a level whose name matches, and hangs
 * the action beneath it. The rows keep pointers to the actions, so the lists given to AddRaiz must
 * outlive the tree. Keys go to OnKeyDown first and then to the usual handling of the tree.
 */
#include "nArvoreMenu.h"
#include "nClasses.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include <QKeyEvent>
#include <QUrl>

namespace {

// A row is either a level, with Acao null, or an action. The casts in this code rely on every row
// being a TnNo, so no other kind of item may be added.
class TnNo final : public QTreeWidgetItem {
public:
    TnNo(QTreeWidgetItem *pai, const QString &caption, int ordem, const TnAction *acao = nullptr)
        : QTreeWidgetItem(pai, {caption}), Ordem(ordem ? ordem : INT_MAX), Acao(acao)
    {}

    /// Levels with one caption are one, whatever number each class gave it.
    TnNo &Nivel(const QString &caption, int ordem)
    {
        // Rows of actions are passed over, so one with the same caption is not taken for a level.
        // The first caption and number to arrive are the ones that stay.
        for (int i = 0; i < childCount(); ++i)
            if (auto *no = static_cast<TnNo *>(child(i)); !no->Acao && NomeDeNivel(no->text(0)) == NomeDeNivel(caption))
                return *no;
        return *new TnNo(this, caption, ordem);
    }
    bool operator<(const QTreeWidgetItem &outro) const override
    {
        // Rows without a number hold INT_MAX and so come last; equal numbers are ordered by
        // caption.
        const int dele = static_cast<const TnNo &>(outro).Ordem;
        return Ordem != dele ? Ordem < dele : QString::localeAwareCompare(text(0), outro.text(0)) < 0;
    }

    const int Ordem;
    const TnAction *const Acao;
};

/// What a person calls it: some are only opened from others, and have no caption in any menu.
QString CaptionDe(const TnAction &acao)
{
    if (!acao.Caption.isEmpty())
        return acao.Caption;
    const TnClasse *classe = ProcurarClasse(acao.Classe);
    return classe && !classe->Declaracao.Caption.isEmpty() ? classe->Declaracao.Caption : acao.Classe;
}

}

QString NomeDeNivel(const QString &caption)
{
    QStringList palavras = caption.trimmed().toUpper().split(u' ', Qt::SkipEmptyParts);
    // Reduces plurals so that both forms give the same key: "Opções de Vendas" becomes "OPÇÃO DE
    // VENDA". The ending ÕES has to be tested first, as it ends in S too. The key serves for
    // comparing, and the row shows the caption as given.
    for (QString &palavra : palavras)
        palavra = palavra.endsWith(u"ÕES") ? palavra.chopped(3) + "ÃO" : palavra.endsWith(u'S') ? palavra.chopped(1) : palavra;
    return palavras.join(u' ');
}

TnArvoreMenu::TnArvoreMenu(QWidget *pai) : QTreeWidget(pai)
{
    setUniformRowHeights(true);
    setAllColumnsShowFocus(true);
    setHeaderLabels({"Menu"});
}

QTreeWidgetItem &TnArvoreMenu::AddRaiz(const QString &caption, const std::vector<TnAction> &acoes)
{
    // Counted before the new row is added, so the roots keep the order in which they came.
    auto *raiz = new TnNo(invisibleRootItem(), caption, topLevelItemCount() + 1);
    for (const TnAction &acao : acoes) {
        const QStringList caminho = acao.Caminho(), categorias = acao.Category.split(u'\\', Qt::SkipEmptyParts);
        TnNo *nivel = raiz;
        for (qsizetype i = 0; i < categorias.size(); ++i)
            nivel = &nivel->Nivel(caminho[i], categorias[i].trimmed().section(u' ', 0, 0).toInt());
        new TnNo(nivel, CaptionDe(acao), acao.MenuIndex, &acao);
    }
    sortItems(0, Qt::AscendingOrder);
    return *raiz;
}

const TnAction *TnArvoreMenu::Acao(const QTreeWidgetItem *no) { return no ? static_cast<const TnNo *>(no)->Acao : nullptr; }

std::vector<const TnAction *> TnArvoreMenu::Acoes(const QTreeWidgetItem &no)
{
    std::vector<const TnAction *> acoes;
    // Depth first and in the order shown; a row that is itself an action comes before whatever
    // lies beneath it.
    if (Acao(&no))
        acoes.push_back(Acao(&no));
    for (int i = 0; i < no.childCount(); ++i)
        std::ranges::copy(Acoes(*no.child(i)), std::back_inserter(acoes));
    return acoes;
}

void TnArvoreMenu::MostrarAjudaItem() const
{
    const TnAction *acao = Acao(currentItem());
    if (!acao)
        return;
    const QString ajuda = EnderecoServico("Ajuda");
    // Throws when no address is set, so the caller has to deal with the exception.
    if (ajuda.isEmpty())
        throw Exception("O endereço da ajuda não está configurado.");
    AbrirPagina(ajuda + u'/' + QUrl::toPercentEncoding(acao->Name.mid(4)) + ".htm");
}

bool TnArvoreMenu::event(QEvent *evento)
{
    // A registry around it would go to another row.
    if (evento->type() == QEvent::ShortcutOverride)
        if (const auto *tecla = static_cast<QKeyEvent *>(evento);
            !tecla->modifiers() && (tecla->key() == Qt::Key_PageUp || tecla->key() == Qt::Key_PageDown)) {
            // Accepting the override makes Qt deliver the key to this tree as an ordinary key
            // press instead of setting off a shortcut.
            evento->accept();
            return true;
        }
    return QTreeWidget::event(evento);
}

void TnArvoreMenu::keyPressEvent(QKeyEvent *evento)
{
    // A handler that answers true has used up the key, and the tree does not see it.
    if (!OnKeyDown || !OnKeyDown(*evento))
        QTreeWidget::keyPressEvent(evento);
}
