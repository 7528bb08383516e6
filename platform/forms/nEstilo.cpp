/*
 * Sets the look of the whole program: a style built on Fusion, then the palette, then a style
 * sheet, with the colours shared by the last two. The style also changes behaviour, in polish for
 * the focus and in styleHint for the wheel. Widgets get their special looks by the property
 * "estado" or the object name "aviso".
 */
#include "nEstilo.h"
#include <QApplication>
#include <QPalette>
#include <QProxyStyle>
#include <QTabBar>
#include <QToolBar>
#include <QToolButton>

namespace {

/// The arrows of tab bars and toolbars are for the mouse: Tab would lead to them, and there the keys of the form don't work.
class TnEstiloBase final : public QProxyStyle {
public:
    // Overriding one polish hides its overloads for the palette and the application; the using
    // line keeps them reachable.
    TnEstiloBase() : QProxyStyle("Fusion") {}
    using QProxyStyle::polish;
    void polish(QWidget *widget) override
    {
        // Holds for any QToolButton directly inside such a bar, so a toolbar's ordinary buttons
        // leave the Tab order too, not just the arrows.
        if (qobject_cast<QToolButton *>(widget)
            && (qobject_cast<QTabBar *>(widget->parent()) || qobject_cast<QToolBar *>(widget->parent())))
            widget->setFocusPolicy(Qt::NoFocus);
        // StrongFocus still takes Tab and clicks; just the wheel is left out.
        if (widget->focusPolicy() == Qt::WheelFocus) // who only looks through a list goes on typing where he was
            widget->setFocusPolicy(Qt::StrongFocus);
        QProxyStyle::polish(widget);
    }
    /// The wheel on its way over a list of choices picks none.
    int styleHint(StyleHint qual, const QStyleOption *opcao, const QWidget *widget, QStyleHintReturn *resposta) const override
    {
        return qual == SH_ComboBox_AllowWheelScrolling ? 0 : QProxyStyle::styleHint(qual, opcao, widget, resposta);
    }
};

}

void Estilo::Aplicar(QApplication &programa)
{
    // The application takes ownership of the style, so it isn't deleted here.
    programa.setStyle(new TnEstiloBase);
    QPalette paleta;
    paleta.setColor(QPalette::Window, Fundo);
    paleta.setColor(QPalette::Base, Papel);
    paleta.setColor(QPalette::AlternateBase, Faixa);
    paleta.setColor(QPalette::Button, Fundo);
    for (const auto papel : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        paleta.setColor(papel, Texto);
    paleta.setColor(QPalette::Highlight, Destaque);
    paleta.setColor(QPalette::HighlightedText, Papel);
    paleta.setColor(QPalette::PlaceholderText, TextoFraco);
    // Has to follow the loop above: setColor without a group sets all groups, Disabled included,
    // and would overwrite the faint text.
    for (const auto papel : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        paleta.setColor(QPalette::Disabled, papel, TextoFraco);
    programa.setPalette(paleta);
    // The numbers follow the arguments below: %1 Linha, %2 Destaque, %3 Fundo, %4 Obrigatorio, %5
    // Erro. "erro" is repeated with :focus because QLineEdit:focus is more specific than a lone
    // property and would win the border while typing. Qt doesn't look at "estado" again by itself:
    // a widget whose property changes must be polished anew to show it.
    programa.setStyleSheet(
        QString(
            "QLineEdit, QComboBox, QPlainTextEdit, QTextEdit { border: 1px solid %1; border-radius: 3px; padding: 3px 5px; }"
            "QPlainTextEdit, QTextEdit { background: palette(base); }"
            "QLineEdit:focus, QComboBox:focus, QPlainTextEdit:focus, QTextEdit:focus { border-color: %2; }"
            "QLineEdit:disabled, QComboBox:disabled, QPlainTextEdit:disabled, QTextEdit:disabled { background: %3; }"
            "QListWidget { border: 1px solid %1; border-radius: 3px; } QListWidget:focus { border-color: %2; } QListWidget::item { padding: 2px 3px; }"
            "QComboBox { combobox-popup: 0; } QComboBox QAbstractItemView { background: white; selection-background-color: %2; selection-color: white; } QComboBox QAbstractItemView::item { padding: 3px 5px; }"
            "QComboBox::drop-down { border: none; width: 20px; } QComboBox::down-arrow { image: url(:/forms/seta.xpm); }"
            "*[estado=\"leitura\"] { background: %3; } *[estado=\"falta\"] { background: %4; } *[estado=\"erro\"], *[estado=\"erro\"]:focus { border: 1px solid %5; }"
            "#aviso { background: %5; color: white; border-radius: 3px; padding: 4px 8px; }"
            "QToolBar { border: none; border-bottom: 1px solid %1; padding: 4px; spacing: 2px; }"
            "QStatusBar { border-top: 1px solid %1; } QStatusBar::item { border: none; } QStatusBar QLabel { border-right: 1px solid %1; padding: 2px 12px; }"
            "QHeaderView::section { background: %3; border: none; border-right: 1px solid %1; border-bottom: 1px solid %1; padding: 4px 6px; }")
            .arg(Linha.name(), Destaque.name(), Fundo.name(), Obrigatorio.name(), Erro.name()));
}
