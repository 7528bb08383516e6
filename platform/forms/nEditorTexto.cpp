#include "nEditorTexto.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nIconesAcao.h"
#include "nUtilArquivo.h"
#include "nUtilMascara.h"
#include <QAction>
#include <QFile>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QMenu>
#include <QValidator>

namespace {

/// Gives the text its letter case and mask while it is being typed, and keeps out characters that it can't have.
class TnForma final : public QValidator {
public:
    TnForma(const TField &campo, QObject *pai) : QValidator(pai), campo(campo) {}

    State validate(QString &texto, int &cursor) const override
    {
        const TnFieldDefinicao &definicao = campo.Definicao;
        if (!definicao.ValidChars.isEmpty() && std::ranges::any_of(texto, [&](QChar c) { return !definicao.ValidChars.contains(c); }))
            return Invalid;
        if (definicao.CharCase != ecNormal)
            texto = definicao.CharCase == ecUpperCase ? texto.toUpper() : texto.toLower();
        // Signs are put in at the end only: in the middle they would jump away under the cursor.
        if (!definicao.EditMask.isEmpty() && cursor == texto.size() && !texto.isEmpty()) {
            texto = FormatarConteudoMascara(texto, definicao.EditMask);
            cursor = int(texto.size());
        }
        return Acceptable;
    }

private:
    const TField &campo;
};

}

TnEditorTexto::TnEditorTexto(TnFraControle &dono) : TnEditor(dono), edit(new QLineEdit(&dono))
{
    dono.layout()->addWidget(edit);
    if (dono.NaCelula())
        edit->setFrame(false);
    if (!campo.Definicao.PasswordChar.isEmpty())
        edit->setEchoMode(QLineEdit::Password);
    if (campo.DataType == ftFMTBcd || campo.DataType == ftFloat)
        edit->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    if (campo.DataType == ftString) {
        if (campo.Definicao.EditMask.isEmpty() && campo.Definicao.LinkLookupDataSetNome.isEmpty() && !campo.OnSetText && Caracteres() > 0)
            edit->setMaxLength(Caracteres());
        edit->setValidator(new TnForma(campo, edit));
    }
    QObject::connect(edit, &QLineEdit::textEdited, edit, [this] { this->dono.Digitar(); });

    if (campo.Definicao.OnMenu) {
        edit->setContextMenuPolicy(Qt::CustomContextMenu);
        QObject::connect(edit, &QWidget::customContextMenuRequested, edit, [this](const QPoint &onde) { MostrarMenu(onde); });
    }

    const TnTipoControle tipo = campo.Definicao.TipoControle;
    if (TemBotaoProprio())
        CriarBotao("buscar", campo.Definicao.Hint + " (F4)", [this] { Abrir(); });
    else if (tipo == ntcActBlob)
        CriarBotao("arquivo", "Carregar arquivo (F4)", [this] { Abrir(); });
    else if (tipo == ntcActHomePage)
        CriarBotao("abrir", "Abrir a página (F4)", [this] { Abrir(); });
}

void TnEditorTexto::CriarBotao(const QString &icone, const QString &hint, std::function<void()> acao)
{
    QAction *botao = edit->addAction(IconeAcao(icone), QLineEdit::TrailingPosition);
    botao->setToolTip(hint.trimmed());
    QObject::connect(botao, &QAction::triggered, edit, [this, acao = std::move(acao)] {
        edit->setFocus(Qt::MouseFocusReason);
        dono.Executar(acao);
    });
    ++botoes;
}

int TnEditorTexto::Caracteres() const { return campo.Definicao.MaxLength > 0 ? campo.Definicao.MaxLength : campo.Size; }

void TnEditorTexto::Mostrar()
{
    const QString texto = campo.Text(false);
    if (edit->text() == texto)
        return;
    edit->setText(texto);
    edit->setCursorPosition(0); // the beginning of a long text says more than its end
    if (edit->hasFocus())
        edit->selectAll(); // of another row: what is typed now must not mix with it
}

void TnEditorTexto::SetTexto(const QString &texto)
{
    if (!dono.Comecar())
        return;
    edit->setText(texto);
    dono.Confirmar();
}

void TnEditorTexto::InserirTexto(const QString &texto)
{
    if (dono.Comecar())
        edit->insert(texto);
}

void TnEditorTexto::Abrir()
{
    if (TemBotaoProprio()) {
        if (dono.Confirmar())
            campo.Definicao.OnButtonClick(campo);
    } else if (campo.Definicao.TipoControle == ntcActBlob) {
        CarregarArquivos();
    } else if (campo.Definicao.TipoControle == ntcActHomePage && !edit->text().trimmed().isEmpty()) {
        const QString pagina = edit->text().trimmed();
        AbrirPagina(pagina.contains(u"://") ? pagina : "https://" + pagina);
    }
}

void TnEditorTexto::MostrarMenu(const QPoint &onde)
{
    QMenu *menu = edit->createStandardContextMenu();
    menu->setAttribute(Qt::WA_DeleteOnClose);
    QAction *primeira = menu->actions().value(0);
    if (dono.Editavel())
        for (auto &[caption, acao] : campo.Definicao.OnMenu()) {
            auto *item = new QAction(QString(caption).replace(u'&', "&&"), menu);
            QObject::connect(item, &QAction::triggered, edit, [this, acao = std::move(acao)] {
                if (dono.Confirmar())
                    dono.Executar([&] { acao(campo); });
            });
            menu->insertAction(primeira, item);
        }
    menu->insertSeparator(primeira);
    menu->popup(edit->mapToGlobal(onde));
}

void TnEditorTexto::CarregarArquivos()
{
    // The content goes into the column behind the one of the file's name. Each further file gets a row of its own.
    TnClientDataSet &dados = campo.DataSet();
    TField *conteudo = campo.Index() + 1 < dados.FieldCount() ? &dados.Fields(campo.Index() + 1) : nullptr;
    if (!dono.Editavel() || !conteudo || conteudo->DataType < ftMemo)
        return;
    const QStringList arquivos = SelecionarArquivoMultiplo("Carregar arquivo", "Todos (*)");
    for (qsizetype i = 0; i < arquivos.size(); ++i) {
        QFile arquivo(arquivos[i]);
        if (!arquivo.open(QIODevice::ReadOnly))
            throw Exception(QString("O arquivo \"%1\" não pôde ser lido: %2").arg(arquivos[i], arquivo.errorString()));
        if (i > 0) {
            dados.Post();
            dados.Append();
        }
        dados.Edit();
        const QByteArray bytes = arquivo.readAll();
        conteudo->SetValue(conteudo->DataType == ftMemo ? Variant(DecodificarTexto(bytes)) : Variant(bytes));
        dono.Escolher(QFileInfo(arquivos[i]).fileName());
    }
}

TnFraControle::TnMedida TnEditorTexto::Medida() const
{
    int caracteres = 10;
    switch (campo.DataType) {
    case ftSmallint: caracteres = 6; break;
    case ftLargeint: caracteres = 14; break;
    case ftFMTBcd:
    case ftFloat: caracteres = 15; break;
    case ftDate: caracteres = campo.Definicao.TipoData == "ntdMesAno" ? 7 : 10; break;
    case ftTime: caracteres = 6; break;
    case ftTimeStamp: caracteres = 16; break;
    case ftString:
        caracteres = int(campo.Definicao.EditMask.section(u';', 0, 0).size());
        if (caracteres == 0)
            caracteres = Caracteres() > 0 ? std::max(Caracteres(), 3) : 12;
        break;
    default: break;
    }
    if (campo.Definicao.DisplayWidth > 0)
        caracteres = campo.Definicao.DisplayWidth;
    // Long texts are seldom as wide as their limit.
    const int largura = (caracteres > 20 ? 20 + (caracteres - 20) * 8 / 10 : caracteres) * edit->fontMetrics().horizontalAdvance(u'0');
    return {largura + 20 + botoes * 22, edit->sizeHint().height()};
}
