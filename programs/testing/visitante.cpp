// Loaded into a program before it starts: logs in, picks every entry of the menu, closes what opens, and prints what it met.
#include "nDBGrid.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDMSelecao.h"
#include "nDateTime.h"
#include "nDialogos.h"
#include "nFrmCadastro.h"
#include "nFrmConsulta.h"
#include "nFrmLogin.h"
#include "nFrmMenu.h"
#include "nFrmVisual.h"
#include "nIdasAoBanco.h"
#include "nSelecao.h"
#include <QApplication>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMenuBar>
#include <QRegularExpression>
#include <QTest>
#include <QTreeWidget>
#include <QUrl>
#include <cstdio>
#include <ctime>
#include <optional>

namespace {

/// The action of an entry is looked for anew when its turn comes: the menus may have been made again since.
void Listar(const QList<QAction *> &itens, const QString &nivel, std::vector<std::pair<QString, QAction *>> &entradas)
{
    for (QAction *item : itens) {
        // An entry "&Bairros\tCtrl+B" in the menu "&Cadastros" becomes "Cadastros > Bairros": the
        // mark of the access key and the shortcut behind the tab are dropped. VisitarMenu knows an
        // entry by this name alone.
        const QString nome = nivel + item->text().remove(u'&').section(u'\t', 0, 0).trimmed();
        // A submenu that is hidden or disabled is left out with everything beneath it.
        if (item->isSeparator() || !item->isVisible() || !item->isEnabled())
            continue;
        if (item->menu())
            Listar(item->menu()->actions(), nome + " > ", entradas);
        else
            entradas.emplace_back(nome, item);
    }
}

std::vector<std::pair<QString, QAction *>> Entradas()
{
    std::vector<std::pair<QString, QAction *>> entradas;
    Listar(MainForm()->menuBar()->actions(), {}, entradas);
    return entradas;
}

/// Stands before the program's own dialogs: messages are written down and closed, nothing outside the program is opened.
class TnVisitante : public QObject, public TnInterlocutor {
public:
    TnVisitante() : QObject(qApp)
    {
        // The clock goes on ticking while a modal dialog runs an event loop of its own. That is
        // how a dialog opened by trigger() in Percorrer gets seen and closed, though trigger()
        // itself hasn't returned yet.
        connect(&relogio, &QTimer::timeout, this, &TnVisitante::Olhar);
        relogio.start(10);
    }

    int MessageDlg(const QString &texto, TnTipoDialogo tipo, const QStringList &, int) override
    {
        Anotar(tipo == mtError ? "erro" : "mensagem", texto);
        // The message is written down without showing a window, and the caller gets -1 whatever
        // buttons it offered.
        return -1;
    }
    void AbrirPagina(const QUrl &endereco) override { Anotar("fora", endereco.toString()); }
    void AbrirArquivo(const QString &arquivo) override { Anotar("fora", arquivo); }
    bool InputQuery(const QString &titulo, const QString &pergunta, QString &resposta) override
    {
        // Questions go on to the interlocutor that stood here before. If it opens a modal window,
        // Olhar meets that on a later tick and closes it like any other.
        return dialogos->InputQuery(titulo, pergunta, resposta);
    }
    int InputQueryListBox(const QString &titulo, const QStringList &itens, int escolhido) override
    {
        return dialogos->InputQueryListBox(titulo, itens, escolhido);
    }
    QString SelecionarArquivo(const QString &titulo, const QString &filtro, bool gravar, const QString &sugestao) override
    {
        return dialogos->SelecionarArquivo(titulo, filtro, gravar, sugestao);
    }
    bool ShowModal(TnDM &modulo) override { return dialogos->ShowModal(modulo); }
    bool SolicitarParametros(TnpqPowerParam &params, const QString &titulo) override
    {
        return dialogos->SolicitarParametros(params, titulo);
    }
    bool Escolher(TnDMClientDataSet &consulta) override { return dialogos->Escolher(consulta); }

private:
    void Anotar(const char *tipo, const QString &texto = {}) const
    {
        // The text is put on one line, with tabs and line breaks turned to blanks, since
        // VisitarMenu reads line by line and parts the fields by tabs. Flushing at once lets the
        // last line arrive even if the program crashes right after it.
        std::printf("%s\t%s\t%s\n", qUtf8Printable(entrada), tipo, qUtf8Printable(texto.simplified()));
        std::fflush(stdout);
    }
    void Olhar()
    {
        // Done at the first tick only. The interlocutor that was there before is kept, because the
        // methods above hand their questions on to it.
        if (!dialogos)
            dialogos = SetInterlocutor(this);
        // The login is filled in, and any other modal window is looked at and closed, save one
        // titled "Aguarde", which is left to go by itself. Only when no modal window is there and
        // the menu has entries does the round begin.
        QWidget *janela = QApplication::activeModalWidget();
        if (auto *login = dynamic_cast<TnFrmLogin *>(janela)) {
            Entrar(*login);
        } else if (janela && janela->windowTitle() != "Aguarde") {
            if (!consultas.isEmpty())
                Ordenar(*janela);
            // A title such as "Selecionar Empresa" is noted as "escolha", which VisitarMenu
            // doesn't count as an opened window.
            Ver(*janela, janela->windowTitle().startsWith("Sele") ? "escolha" : "janela");
            janela->close();
            // A window that refuses to close would be met again at every tick and the round would
            // stand still at this entry, so it is reported and hidden.
            if (janela == QApplication::activeModalWidget()) {
                Anotar("erro", "A janela não fecha.");
                janela->hide();
            }
        } else if (!janela && MainForm() && !MainForm()->menuBar()->actions().isEmpty() && !std::exchange(comecou, true)) {
            // Not from this event: its timer would stand still while a dialog waits.
            QTimer::singleShot(0, this, [this] { Percorrer(); });
        }
    }
    static void Entrar(TnFrmLogin &login)
    {
        for (QLineEdit *linha : login.findChildren<QLineEdit *>())
            if (linha->isEnabled()) {
                // If the login is still there at the next tick, the fields are typed again, and
                // without clearing them the new text would be added to the old.
                linha->clear();
                QTest::keyClicks(linha, linha->echoMode() == QLineEdit::Password ? "visita" : "ADMINISTRADOR");
            }
        QTest::keyClick(&login, Qt::Key_Return);
    }
    void Ver(QWidget &janela, const char *tipo) const
    {
        const QPixmap retrato = janela.grab(); // painting reads the rows
        // A slash in an entry's name would be read as a folder, so it becomes a hyphen. A second
        // window of the same entry replaces the first picture.
        if (const QString pasta = qEnvironmentVariable("SUITE_RETRATOS"); !pasta.isEmpty())
            retrato.save(pasta + u'/' + QString(entrada).replace(u'/', u'-') + ".png");
        Anotar(tipo, janela.windowTitle());
        LerTextos(janela);
    }
    /// A label that is cut can't be read, and the name of a class says nothing to a person.
    void LerTextos(const QWidget &janela) const
    {
        // Fits names like TnCtbDMLctoCtb or TnFprDPExtrato: "Tn", a capital and more letters, then
        // DC, DM or DP with another capital behind it.
        static const QRegularExpression classe(R"(\bTn[A-Z]\w+D[CMP][A-Z]\w*)");
        for (const QLabel *rotulo : janela.findChildren<QLabel *>()) {
            // A label that wraps needs a height that depends on its width, while the others have a
            // fixed one. One pixel is forgiven: a label 20 high that needs 21 passes, and one that
            // needs 22 is reported.
            const int altura = rotulo->wordWrap() ? rotulo->heightForWidth(rotulo->width()) : rotulo->sizeHint().height();
            if (rotulo->isVisible() && (altura > rotulo->height() + 1 || classe.match(rotulo->text()).hasMatch()))
                Anotar("erro", "Não se lê: " + rotulo->text());
        }
        for (QTreeWidget *arvore : janela.findChildren<QTreeWidget *>())
            for (QTreeWidgetItemIterator no(arvore); *no; ++no)
                if (classe.match((*no)->text(0)).hasMatch())
                    Anotar("erro", "Não se lê: " + (*no)->text(0));
    }
    static void Escolher()
    {
        // From "CodigoEscrit=1;DataLctoCtb_MAIORIGUAL=01/01/2024" the first value is set as the
        // number 1, and the second as a date because it has a slash. A value that is neither would
        // be set as 0, which is what toInt() gives for it.
        for (const QString &par : qEnvironmentVariable("SUITE_ESCOLHA").split(u';', Qt::SkipEmptyParts)) {
            const QString valor = par.section(u'=', 1);
            Selecao().SetParam(par.section(u'=', 0, 0),
                               valor.contains(u'/') ? Variant(Variant(valor).AsDateTime()) : Variant(valor.toInt()));
        }
        MainForm()->ConfigurarVisualMenu();
    }
    // For each entry: trigger it, check the width, run and search where SUITE_CONSULTAS asks for
    // it, then close what is open. The name goes into entrada before "escolhida" is printed, since
    // Anotar puts it in front of every line and VisitarMenu takes the lines that follow as the
    // answer to that entry.
    void Percorrer()
    {
        Escolher();
        for (size_t i = 0; i < Entradas().size(); ++i) {
            const auto [nome, acao] = Entradas()[i];
            entrada = nome;
            Anotar("escolhida");
            // May return only after a dialog was opened and closed again by Olhar, so lines about
            // that dialog can already have been printed here.
            Cronometrar("abrir", [acao] { acao->trigger(); });
            constexpr int MenorTela = 1024;
            // A form that needs 1024 pixels passes, and one that needs 1025 is reported.
            if (const TnFrmVisual *form = MainForm()->FormAtivo(); form && form->minimumSizeHint().width() > MenorTela)
                Anotar("erro", QString("O formulário não cabe em uma tela pequena: %1.").arg(form->minimumSizeHint().width()));
            // The active form is asked for again at each step, because the step before may have
            // closed or replaced it.
            if (TnFrmVisual *form = MainForm()->FormAtivo();
                form && !consultas.isEmpty() && entrada.contains(QRegularExpression(consultas))) {
                Preencher(form->Modulo());
                Cronometrar("executar", [form] { QTest::keyClick(form, Qt::Key_F9); });
            }
            if (QWidget *foco = QApplication::focusWidget();
                foco && !consultas.isEmpty() && dynamic_cast<TnFrmConsulta *>(MainForm()->FormAtivo()))
                Cronometrar("procurar", [foco] { QTest::keyClick(foco, Qt::Key_A); });
            if (const auto *cadastro = dynamic_cast<TnFrmCadastro *>(MainForm()->FormAtivo()); cadastro && !consultas.isEmpty())
                Consultar(*cadastro);
            FecharTudo();
        }
        entrada = "Sair";
        // The code 2 makes the check in Rodar fail, and ends a program whose main window would
        // otherwise keep it running until the time is up.
        if (!MainForm()->close())
            QCoreApplication::exit(2);
    }
    /// The list of a registry's rows, which this visitor then meets as a window.
    static void Consultar(const TnFrmCadastro &cadastro)
    {
        for (QAction *botao : cadastro.findChildren<QAction *>())
            if (botao->text() == "Consultar" && botao->isVisible())
                return botao->trigger();
    }
    /// By its first columns. Those that describe a code need the text of every row.
    void Ordenar(const QWidget &janela) const
    {
        constexpr int Colunas = 3;
        for (TnDBGrid *grid : janela.findChildren<TnDBGrid *>())
            for (int coluna = 0; grid->isVisible() && coluna < Colunas; ++coluna) {
                // Sorting goes by the column the cursor is in, so the key Right follows to reach
                // the next. That move stands outside the timed step and isn't part of its figure.
                Cronometrar("ordenar", [grid] { QTest::keyClick(grid, Qt::Key_O, Qt::ControlModifier); });
                QTest::keyClick(grid, Qt::Key_Right);
            }
    }
    /// What a process asks for: the month that is chosen, and else the first of everything.
    static void Preencher(TnDM &modulo)
    {
        static const QRegularExpression inicio("Ini|Compet");
        // Null for a module of another kind, and then the loop below doesn't begin.
        auto *processo = dynamic_cast<TnDMPowerParam *>(&modulo);
        for (int i = 0; processo && i < processo->GetCount(); ++i) {
            const TnpqParamItem param = processo->GetParams(i);
            // Dates are set even where the program has already put one. Of the other parameters,
            // only those that are required and still empty get a value; the rest stay as the
            // program filled them.
            const bool data = param.Campo.DataType == ftDate || param.Campo.DataType == ftTimeStamp;
            // A budget is found by its own day.
            if (param.Alias() == "pDataOrcamento" || (!data && !(param.Campo.Required && param.Campo.IsNull())))
                continue;
            // "pDataInicial" and "pCompetencia" fit the pattern and get the start of the chosen
            // period, while "pDataFinal" doesn't and gets its end.
            if (data)
                param = Selecao().Param(param.Alias().contains(inicio) ? "DataLctoCtb_MAIORIGUAL" : "DataLctoCtb_MENORIGUAL");
            else
                param = 1;
        }
    }
    /// Until the rows are on the screen, where somebody wants to know: processor time, since the database is in this process, and
    /// whatever else the machine does says nothing.
    template <class Acao> void Cronometrar(const char *passo, Acao acao) const
    {
        const std::clock_t inicio = std::clock();
        const int64_t antes = IdasAoBanco();
        acao();
        QCoreApplication::processEvents();
        // The action and its events run in any case; only the painting and the figures are left
        // out when SUITE_CONSULTAS is empty.
        if (consultas.isEmpty())
            return;
        MainForm()->grab();
        // In milliseconds: with 1,000,000 ticks to the second, 250,000 ticks are printed as 250.
        // The painting above is part of it, and so are its trips to the database in the line
        // below.
        Anotar(passo, QString::number((std::clock() - inicio) * 1000 / CLOCKS_PER_SEC));
        Anotar("idas", QString::number(IdasAoBanco() - antes));
        if (const TnClientDataSet *linhas = MainForm()->FormAtivo() ? Linhas(MainForm()->FormAtivo()->Modulo()) : nullptr)
            Anotar("linhas", QString::number(linhas->Active() ? linhas->RecordCount() : 0));
    }
    /// What a window shows in its grid.
    static const TnClientDataSet *Linhas(TnDM &modulo)
    {
        if (const auto *processo = dynamic_cast<TnDMPowerParamGrid *>(&modulo))
            return processo->nDBGrid.DataSet;
        const auto *cadastro = dynamic_cast<TnDMClientDataSet *>(&modulo);
        return cadastro ? &cadastro->nClientDataSet : nullptr;
    }
    void FecharTudo()
    {
        // Windows of their own go first, then the forms inside the main window, one Ctrl+W at a
        // time. Ver comes before each closing, as its "janela" line is what makes VisitarMenu
        // count the entry as opened.
        for (QWidget *janela : QApplication::topLevelWidgets())
            if (janela->isVisible() && janela != MainForm()) {
                Ver(*janela, "janela");
                janela->close();
            }
        while (TnFrmVisual *form = MainForm()->FormAtivo()) {
            Ver(*MainForm(), "janela");
            QTest::keyClick(MainForm(), Qt::Key_W, Qt::ControlModifier);
            // The same form still being active means that the key didn't close it. Its module is
            // destroyed and the loop is left, since pressing the key again could go on without
            // end.
            if (MainForm()->FormAtivo() == form) {
                Anotar("erro", "A janela não fecha, embora nada tenha sido digitado.");
                DestruirDM(&form->Modulo());
                break;
            }
        }
        QCoreApplication::processEvents();
    }

    QTimer relogio;
    TnInterlocutor *dialogos = nullptr;
    // Stands in front of every printed line. Until the first entry is picked, what is met at the
    // start and the login goes under this name.
    QString entrada = "Início";
    const QString consultas = qEnvironmentVariable("SUITE_CONSULTAS"); ///< a pattern of the entries that are run too, and timed
    // Set by std::exchange in the same condition that reads it, so later ticks without a modal
    // window don't start the round again.
    bool comecou = false;
};

void Chegar()
{
    qunsetenv("LD_PRELOAD"); // the program's own children come alone
    // At this point the application object is still being constructed. The timer makes the visitor
    // only when the event loop runs, and qApp then owns it.
    QTimer::singleShot(0, qApp, [] { new TnVisitante; });
}

}

// Has Qt call Chegar from the constructor of the application object, so the program needs no code
// of its own to let the visitor in.
Q_COREAPP_STARTUP_FUNCTION(Chegar)
