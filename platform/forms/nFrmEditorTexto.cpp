/*
 * Lets a person edit plain text in a fixed-width font, load it from a file and save it to one.
 * Loading and saving work on the editor alone; the caller gets the text from AArquivo, which is
 * filled when the dialog is confirmed.
 */
#include "nFrmEditorTexto.h"
#include "nArquivoInteiro.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nTextoQueCola.h"
#include <QFile>
#include <QFontDatabase>
#include <QHBoxLayout>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QStringDecoder>

namespace {
const QString Filtro = "Todos (*.*);;Arquivo Texto (*.txt)";
}

TnFrmEditorTexto::TnFrmEditorTexto(QWidget *pai) : TnFrmDlg("Editor de Texto", pai)
{
    SynEditTexto = new TnTextoQueCola<QPlainTextEdit>;
    QFont fonte = QFontDatabase::systemFont(QFontDatabase::FixedFont);
    fonte.setPixelSize(13);
    SynEditTexto->setFont(fonte);
    SynEditTexto->setTabStopDistance(2 * QFontMetricsF(fonte).horizontalAdvance(u' '));
    corpo->addWidget(SynEditTexto);
    auto *abrir = new QPushButton("Abrir");
    auto *salvar = new QPushButton("Salvar Como");
    // Buttons in a dialog are auto-default: with the focus on one of these, Enter would press it
    // instead of Ok.
    for (QPushButton *botao : {abrir, salvar})
        botao->setAutoDefault(false);
    pButtons->insertWidget(0, abrir);
    pButtons->insertWidget(1, salvar);
    connect(abrir, &QPushButton::clicked, this, [this] { nBotaoAbrirClick(); });
    connect(salvar, &QPushButton::clicked, this, [this] { nBotaoSalvarClick(); });
    resize(701, 440);
    SynEditTexto->setFocus();
}

void TnFrmEditorTexto::accept()
{
    // Set before the base runs Confirmar, which can therefore check the lines. An empty editor
    // gives one empty line, not an empty list.
    AArquivo = SynEditTexto->toPlainText().split(u'\n');
    TnFrmDlg::accept();
}

void TnFrmEditorTexto::nBotaoAbrirClick()
{
    const QString nome = SelecionarArquivo("Abrir Arquivo: ", Filtro);
    if (nome.isEmpty())
        return;
    QFile arquivo(nome);
    if (!arquivo.open(QIODevice::ReadOnly)) {
        nMessageDlg(QString("O arquivo \"%1\" não pode ser lido: %2").arg(nome, arquivo.errorString()), mtError);
        return;
    }
    const QByteArray bytes = arquivo.readAll();
    QStringDecoder utf8(QStringDecoder::Utf8);
    QString texto = utf8(bytes);
    // The decoder knows of errors only after the conversion to QString above. Latin-1 has a
    // character for each byte, so this second reading can't fail.
    if (utf8.hasError()) // written by an older program
        texto = QString::fromLatin1(bytes);
    SynEditTexto->setPlainText(texto);
}

void TnFrmEditorTexto::nBotaoSalvarClick()
{
    QString nome = SelecionarArquivo("Gravar Arquivo: ", Filtro, true, "texto.txt");
    if (nome.isEmpty())
        return;
    QSaveFile arquivo(nome);
    // On failure the text stays in the editor, so that it can be saved elsewhere.
    if (!GravarInteiro(arquivo, SynEditTexto->toPlainText().toUtf8())) {
        nMessageDlg(QString("O arquivo \"%1\" não pôde ser gravado: %2").arg(nome, arquivo.errorString()), mtError);
        return;
    }
    SynEditTexto->clear();
}
