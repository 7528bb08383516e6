/*
 * Builds the common frame of the question dialogs and hands out the Alt letters of captions. The
 * Ok button and Ctrl+Enter both end in accept, which runs Confirmar first and closes the dialog
 * only if that returns without an exception. ComLetra and ComTecla work on a string of taken
 * letters that the caller carries from caption to caption; LetrasDosMenus returns such a string
 * for the menu bars.
 */
#include "nFrmDlg.h"
#include "nDialogos.h"
#include "nEstilo.h"
#include "nUtil.h"
#include <QApplication>
#include <QKeyEvent>
#include <QMenuBar>
#include <QPushButton>
#include <QRegularExpression>
#include <QVBoxLayout>

TnFrmDlg::TnFrmDlg(const QString &titulo, QWidget *pai) : QDialog(pai)
{
    setWindowTitle(titulo);
    auto *tudo = new QVBoxLayout(this);
    tudo->setContentsMargins(Estilo::Margem, Estilo::Margem, Estilo::Margem, Estilo::Margem);
    tudo->setSpacing(Estilo::Margem);
    corpo = new QVBoxLayout;
    corpo->setSpacing(Estilo::Espaco);
    tudo->addLayout(corpo, 1);
    pButtons = new QHBoxLayout;
    pButtons->setSpacing(Estilo::Espaco);
    pButtons->addStretch();
    nBtnOk = new QPushButton("Ok");
    nBtnCancel = new QPushButton("Cancelar");
    nBtnOk->setDefault(true);
    pButtons->addWidget(nBtnOk);
    pButtons->addWidget(nBtnCancel);
    tudo->addLayout(pButtons);
    // accept is virtual, so the click also reaches an heir's override.
    connect(nBtnOk, &QPushButton::clicked, this, &TnFrmDlg::accept);
    connect(nBtnCancel, &QPushButton::clicked, this, &QDialog::reject);
}

void TnFrmDlg::accept()
{
    try {
        if (Confirmar)
            Confirmar();
    } catch (const std::exception &erro) {
        nShowException(erro);
        return;
    }
    QDialog::accept();
}

void TnFrmDlg::keyPressEvent(QKeyEvent *evento)
{
    const bool enter = evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter;
    // QDialog answers Enter only without Ctrl. click() does nothing on a disabled button, so
    // disabling Ok blocks this key as well.
    if (enter && evento->modifiers() & Qt::ControlModifier)
        nBtnOk->click();
    else
        QDialog::keyPressEvent(evento);
}

QString ComLetra(QString caption, QString &letras)
{
    static const QRegularExpression propria(R"(\( ?&(\w) ?\))"); // "Sócios (&2)"
    if (const auto letra = propria.match(caption); letra.hasMatch()) {
        letras += letra.captured(1).toUpper();
        return caption;
    }
    caption.replace(u'&', "&&");
    // With "F" taken, "Fotos" becomes "F&otos" and letras "FO".
    for (qsizetype i = 0; i < caption.size(); ++i) // one that a key has: nobody types "Í" with Alt
        if (const QChar letra = caption[i].toUpper(); letra.isLetterOrNumber() && letra < QChar(128) && !letras.contains(letra)) {
            letras += letra;
            return caption.insert(i, u'&');
        }
    // The null character stands for a caption without a letter; ComTecla recognises the failure by
    // it.
    letras += QChar();
    return caption;
}

QString ComTecla(const QString &caption, QString &letras)
{
    const QString comLetra = ComLetra(caption, letras);
    if (!letras.endsWith(QChar()))
        return comLetra;
    // The second call only notes the digit: it returns at the bracketed letter, before ampersands
    // would be doubled again. With 1 to 9 taken, the page gets no key.
    for (QChar digito = u'1'; digito <= u'9'; digito = QChar(digito.unicode() + 1))
        if (!letras.contains(digito))
            return ComLetra(QString("%1 (&%2)").arg(comLetra, digito), letras);
    return comLetra;
}

QString LetrasDosMenus()
{
    QString letras;
    // "&Índices" adds "I"; a menu without a marked letter adds nothing.
    for (const QWidget *janela : QApplication::topLevelWidgets())
        if (const auto *menus = janela->findChild<QMenuBar *>(QString(), Qt::FindDirectChildrenOnly))
            for (const QAction *menu : menus->actions())
                letras += LimparAcentuacao(menu->text().section(u'&', 1, 1).left(1)).toUpper();
    return letras;
}

QWidget *JanelaAtiva()
{
    if (QWidget *modal = QApplication::activeModalWidget())
        return modal;
    return QApplication::activeWindow();
}
