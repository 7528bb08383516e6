/*
 * Picks the editor that suits a field and supplies those for dates and lists of choices.
 * CriarEditor decides by link, then control type, then choices, then data type. An editor stands
 * between its widget and the TnFraControle that owns it: Mostrar brings the field's value into the
 * widget, and a pick goes straight back through dono.Escolher, which leaves Gravar empty in the
 * list editors. Combo and check list keep a copy of the field's choices in opcoes and refill when
 * Mostrar finds a difference. Typing to search is shared between TnEscolhas, which remembers the
 * word, and TnCombo, which decides when the word is over.
 */
#include "nEditores.h"
#include "nDMClientDataSet.h"
#include "nDica.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nEditorTexto.h"
#include "nEditoresGrandes.h"
#include "nEscolhaAberta.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nIconesAcao.h"
#include "nUtil.h"
#include "nListaMarcavel.h"
#include <QApplication>
#include <QCalendarWidget>
#include <QComboBox>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QListWidget>
#include <QScreen>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTextCharFormat>
#include <QToolButton>
#include <QVBoxLayout>

namespace {

// ---- dates

/// A click or Enter takes a day. Digits are for the field: whoever types a date doesn't need the calendar.
class TnCalendario final : public QFrame, public IEscolhaAberta {
public:
    // Builds, places and shows the popup in one go, so the caller needs nothing but new. The field
    // is its parent, and dia is both the day marked first and the one Concluir compares with.
    TnCalendario(QLineEdit *edit, QDate dia, std::function<void(QDate)> aoEscolher)
        : QFrame(edit, Qt::Popup), edit(edit), inicial(dia), calendario(new QCalendarWidget(this)), aoEscolher(std::move(aoEscolher))
    {
        // TnEditorData keeps no pointer to the calendar, so closing has to free it. Qt puts that
        // deletion off until control is back in the event loop, which is why the methods below may
        // still use their members after close().
        setAttribute(Qt::WA_DeleteOnClose);
        setFrameShape(QFrame::StyledPanel);
        calendario->setLocale(QLocale(QLocale::Portuguese, QLocale::Brazil));
        calendario->setFirstDayOfWeek(Qt::Sunday);
        calendario->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
        calendario->setGridVisible(false);
        calendario->setDateEditEnabled(false);
        calendario->setMinimumDate(QDate(1800, 1, 1)); // a year of two digits isn't one of antiquity
        QTextCharFormat comum;
        comum.setForeground(Estilo::Texto);
        for (const auto fim : {Qt::Saturday, Qt::Sunday})
            calendario->setWeekdayTextFormat(fim, comum);
        calendario->setStyleSheet(QString("#qt_calendar_navigationbar { background: %1; } QToolButton { color: %2; }")
                                      .arg(Estilo::Fundo.name(), Estilo::Texto.name()));
        // These names belong to Qt's own children inside QCalendarWidget, so the lookups depend on
        // them staying as they are.
        calendario->findChild<QToolButton *>("qt_calendar_prevmonth")->setIcon(IconeAcao("anterior"));
        calendario->findChild<QToolButton *>("qt_calendar_nextmonth")->setIcon(IconeAcao("proximo"));
        // The inner view gets the keys, so a filter on the calendar itself wouldn't see the
        // digits.
        calendario->findChild<QWidget *>("qt_calendar_calendarview")->installEventFilter(this);
        calendario->setSelectedDate(dia);
        (new QVBoxLayout(this))->addWidget(calendario);
        layout()->setContentsMargins(1, 1, 1, 1);
        connect(calendario, &QCalendarWidget::activated, this, &TnCalendario::Escolher);
        connect(calendario, &QCalendarWidget::clicked, this, &TnCalendario::Escolher);

        const QRect tela = edit->screen()->availableGeometry();
        const QSize tamanho = sizeHint();
        // The place is just below the field. If the screen ends too soon, it goes above: with a
        // field at y 1000, 24 high, a calendar of 200 and a screen ending at 1079, 1025 + 200 is
        // too far, so y becomes 1000 - 200 - 1 = 799, but never less than the top of the screen.
        QPoint onde = edit->mapToGlobal(QPoint(0, edit->height() + 1));
        if (onde.y() + tamanho.height() > tela.bottom())
            onde.setY(std::max(tela.top(), edit->mapToGlobal(QPoint()).y() - tamanho.height() - 1));
        // The inner max keeps the upper limit from falling below the lower one on a screen
        // narrower than the calendar; std::clamp requires that order.
        onde.setX(std::clamp(onde.x(), tela.left(), std::max(tela.left(), tela.right() - tamanho.width())));
        move(onde);
        show();
        calendario->setFocus(Qt::PopupFocusReason); // the field isn't left yet, and what was refused there doesn't call the keys back
    }

    /// Who has only looked leaves the field as it was.
    void Concluir() override
    {
        // An unchanged day isn't handed on, since choosing it would write a value into a field
        // that may have been empty and only showed today.
        if (calendario->selectedDate() == inicial)
            close();
        else
            Escolher(calendario->selectedDate());
    }

protected:
    /// A date is typed anew, also by who has closed the calendar without it.
    void closeEvent(QCloseEvent *) override { edit->selectAll(); }
    bool eventFilter(QObject *, QEvent *evento) override
    {
        // Other keys, such as arrows and Enter, return false and stay with the calendar.
        if (evento->type() != QEvent::KeyPress)
            return false;
        const auto &tecla = static_cast<const QKeyEvent &>(*evento);
        if (tecla.text().isEmpty() || !tecla.text()[0].isDigit())
            return false;
        // The text is selected before the same key event is passed on, so the digit replaces the
        // old date instead of being added to it. Returning true keeps the calendar from handling
        // the digit as well.
        close();
        edit->selectAll();
        QCoreApplication::sendEvent(edit, evento);
        return true;
    }

private:
    void Escolher(QDate escolhido)
    {
        // Both clicked and activated lead here, so one click can arrive twice. The first call
        // hides the popup, and the second ends at this test instead of choosing again.
        if (!isVisible())
            return; // some desktops activate what is clicked
        // Closed first, so that the selection made in closeEvent comes before the new value; the
        // callback then selects the content again.
        close();
        aoEscolher(escolhido);
    }

    QLineEdit *edit;
    const QDate inicial;
    QCalendarWidget *calendario;
    const std::function<void(QDate)> aoEscolher;
};

// Editor for dates, times and both together: typing works as in any text editor, and the calendar
// is an addition for fields that have a day.
class TnEditorData final : public TnEditorTexto {
public:
    explicit TnEditorData(TnFraControle &dono) : TnEditorTexto(dono)
    {
        if (campo.DataType != ftTime)
            CriarBotao("calendario", "Calendário (F4)", [this] { Abrir(); });
    }

    void Abrir() override
    {
        // A field with its own button handler keeps that action, and a time has no day to pick;
        // both go to the text editor's Abrir.
        if (TemBotaoProprio() || campo.DataType == ftTime) {
            TnEditorTexto::Abrir();
            return;
        }
        if (!dono.Editavel())
            return;
        dono.Confirmar(); // whoever typed a day that there isn't needs the calendar too
        int ano, mes, dia;
        // An empty field opens the calendar at today. This comes after Confirmar so that the
        // calendar starts from the field's value as it is after that call.
        DecodeDate(campo.IsNull() ? Date() : campo.AsDateTime(), ano, mes, dia);
        new TnCalendario(edit, QDate(ano, mes, dia), [this](QDate escolhido) {
            // Fields of month or year keep the first day of their period: 17/05/2024 becomes
            // 01/05/2024 for ntdMesAno and 01/01/2024 for ntdAno.
            if (const QString &tipo = campo.Definicao.TipoData; tipo == "ntdMesAno" || tipo == "ntdAno") // as if it were typed
                escolhido.setDate(escolhido.year(), tipo == "ntdAno" ? 1 : escolhido.month(), 1);
            // The calendar knows only days, so the time already in the field is added to the
            // chosen one: 10/03 at 14:30, moved to the 12th, stays at 14:30.
            const TDateTime hora = campo.AsDateTime().Hora();
            dono.Escolher(TDateTime::DePartes(EncodeDate(escolhido.year(), escolhido.month(), escolhido.day()).Partes() + hora.Partes()));
            SelecionarConteudo();
        });
    }
};

// ---- lists of choices

/// The next letter begins another word. A search for nothing would also move on to the next entry.
void EsquecerLetras(QAbstractItemView &lista)
{
    // The current entry is saved and put back around the empty search. In a TnEscolhas that search
    // also invalidates its timer, so Digitando() turns false at once.
    const QModelIndex atual = lista.currentIndex();
    lista.keyboardSearch({});
    lista.setCurrentIndex(atual);
}

/// The choices of a field, open or not. "Cheque", typed in full, isn't "Cheque Pré".
class TnEscolhas final : public QListView {
public:
    // True while the last letter is more recent than Qt's interval for keyboard searches, thus
    // while the next one would still belong to the same word.
    bool Digitando() const { return ultimaLetra.isValid() && ultimaLetra.elapsed() < QApplication::keyboardInputInterval(); }
    void keyboardSearch(const QString &letras) override
    {
        // Both flags must be read before the timer is restarted below. A timer that is valid but
        // has run out means that an earlier word wasn't forgotten, so this letter moves on from
        // the entry it found.
        const bool continua = Digitando(), daVolta = !continua && ultimaLetra.isValid(); // a letter again: the next one that begins with it
        palavra = continua ? palavra + letras : letras;
        letras.isEmpty() ? ultimaLetra.invalidate() : ultimaLetra.start();
        QListView::keyboardSearch(letras);
        // Qt's search takes the first entry that begins with the letters and may stop at "Cheque
        // Pré" when that comes first. Once palavra has grown to "Cheque", this second search for a
        // whole entry, regardless of case, moves to the right one. It is skipped when going round,
        // or a repeated letter would keep returning to the same entry.
        if (const auto exata = model()->match(model()->index(0, 0), Qt::DisplayRole, palavra, 1, Qt::MatchFixedString);
            !palavra.isEmpty() && !exata.isEmpty() && !daVolta)
            setCurrentIndex(exata.front());
    }

protected:
    void initViewItemOption(QStyleOptionViewItem *opcao) const override
    {
        QListView::initViewItemOption(opcao);
        opcao->showDecorationSelected = true; // all of the line is marked
    }

private:
    QElapsedTimer ultimaLetra;
    QString palavra;
};

/// A choice can be typed: a blank between its words doesn't open the list.
class TnCombo final : public QComboBox {
public:
    explicit TnCombo(QWidget *pai) : QComboBox(pai), escolhas(new TnEscolhas)
    {
        setView(escolhas);
        setItemDelegate(new QStyledItemDelegate(this));
        setAttribute(Qt::WA_InputMethodEnabled); // else what is typed ahead from here loses its accents
    }

protected:
    /// A quick typist is in the next record before the list forgets the letters of the last choice.
    void focusInEvent(QFocusEvent *evento) override
    {
        QComboBox::focusInEvent(evento);
        TerminarPalavra();
    }
    // ShortcutOverride comes before the key press itself, so the word ends even if a shortcut then
    // takes the key. Shift, AltGr and the keys that Qt numbers above it, such as dead accents,
    // have no text but belong to writing a letter, so they don't end it; F4 and Tab do.
    bool event(QEvent *evento) override
    {
        // So does the key that leads there while the list keeps the focus.
        if (evento->type() == QEvent::ShortcutOverride)
            if (const auto &tecla = static_cast<QKeyEvent &>(*evento);
                tecla.text().isEmpty() ? tecla.key() != Qt::Key_Shift && tecla.key() < Qt::Key_AltGr : !tecla.text()[0].isPrint())
                TerminarPalavra();
        return QComboBox::event(evento);
    }
    void keyPressEvent(QKeyEvent *evento) override
    {
        const bool letra = !evento->text().isEmpty() && evento->text()[0].isPrint();
        const bool deRegistro = evento->key() == Qt::Key_PageUp || evento->key() == Qt::Key_PageDown;
        // An ignored key goes on to the parent widgets. Page Up and Page Down are left to them
        // too, instead of changing the choice.
        if (deRegistro || (!letra && evento->modifiers() & Qt::ControlModifier)) {
            evento->ignore(); // the list would search for the control character of Ctrl+W, and keep the key from the window
            return;
        }
        // Only a blank in the middle of a word needs special care; QComboBox itself would open the
        // list with it.
        if (!escolhas->Digitando() || evento->key() != Qt::Key_Space) {
            QComboBox::keyPressEvent(evento);
            return;
        }
        view()->keyboardSearch(evento->text());
        // setCurrentIndex alone doesn't emit activated, and TnEditorCombo writes to the field on
        // that signal, so it is emitted here by hand, and only if the entry has changed.
        if (const int achada = view()->currentIndex().row(); achada >= 0 && achada != currentIndex()) {
            setCurrentIndex(achada);
            Q_EMIT activated(achada);
        }
    }

private:
    void TerminarPalavra() { EsquecerLetras(*escolhas); }

    TnEscolhas *escolhas;
};

// One choice out of the field's NomesValores, showing the name and storing the value.
class TnEditorCombo final : public TnEditor {
public:
    explicit TnEditorCombo(TnFraControle &dono) : TnEditor(dono), combo(new TnCombo(&dono))
    {
        dono.layout()->addWidget(combo);
        combo->setMaxVisibleItems(20);
        Preencher();
        // activated comes from the user's picks and not from setCurrentIndex, so Mostrar can't
        // write back to the field. The blank entry carries no data and becomes a null Variant.
        QObject::connect(combo, &QComboBox::activated, combo, [this](int posicao) {
            const QVariant valor = combo->itemData(posicao);
            this->dono.Escolher(valor.isValid() ? Variant(valor.toString()) : Variant());
        });
    }

    QWidget *Foco() const override { return combo; }
    void Mostrar() override
    {
        if (opcoes != campo.Definicao.NomesValores) // rules may offer other choices for another row
            Preencher();
        // Entries from conhecidos on were added for the value of an earlier row. With a blank and
        // three choices conhecidos is 4: an unknown value goes to position 4 and is removed here
        // when the next row is shown.
        while (combo->count() > conhecidos)
            combo->removeItem(conhecidos);
        // Null looks for the blank entry. A required field has none, so the position stays -1 and
        // nothing is selected.
        int posicao = campo.IsNull() ? combo->findData(QVariant()) : combo->findData(campo.AsString());
        if (posicao < 0 && !campo.IsNull()) { // a value of old rows that the list doesn't offer
            combo->addItem(campo.AsString(), campo.AsString());
            posicao = conhecidos;
        }
        combo->setCurrentIndex(posicao);
    }
    void Gravar() override {}
    QString Texto() const override { return combo->currentText(); }
    void SetTexto(const QString &texto) override
    {
        // A known name is translated to its value; a text that isn't in the list is passed on as
        // the value itself.
        const int posicao = combo->findText(texto);
        dono.Escolher(posicao < 0 ? Variant(texto) : Variant(combo->itemData(posicao).toString()));
    }
    void Travar(bool sim) override { combo->setEnabled(!sim); }
    void Abrir() override
    {
        if (campo.Definicao.OnButtonClick)
            campo.Definicao.OnButtonClick(campo);
        else
            combo->showPopup();
    }
    TnFraControle::TnMedida Medida() const override
    {
        // The longest text decides, between 60 and 400 before the 44 is added: 250 gives 294, and
        // 900 gives 444.
        int largura = 60;
        for (int i = 0; i < combo->count(); ++i)
            largura = std::max(largura, combo->fontMetrics().horizontalAdvance(combo->itemText(i)));
        return {std::min(largura, 400) + 44, combo->sizeHint().height()};
    }

private:
    void Preencher()
    {
        opcoes = campo.Definicao.NomesValores;
        combo->clear();
        if (!campo.Required)
            combo->addItem(QString());
        for (const auto &[nome, valor] : opcoes)
            combo->addItem(nome, valor);
        // Counted last, with the blank included, because Mostrar takes what lies beyond as
        // temporary.
        conhecidos = combo->count();
    }

    QComboBox *combo;
    std::vector<std::pair<QString, QString>> opcoes;
    int conhecidos = 0;
};

/// Of several lists, only the one that has the keys shows where they go: a row in colour would look chosen.
class TnListaDeOpcoes : public QListWidget {
public:
    using QListWidget::QListWidget;

protected:
    void focusInEvent(QFocusEvent *evento) override
    {
        QListWidget::focusInEvent(evento);
        EsquecerLetras(*this);
        // Losing the focus clears the selection but not the current row, so the mark returns to
        // where it was; a list never visited begins at its first row.
        setCurrentRow(std::max(currentRow(), 0));
    }
    void focusOutEvent(QFocusEvent *evento) override
    {
        QListWidget::focusOutEvent(evento);
        clearSelection();
    }
};

/// Enter is for the choice, not for the dialog around it.
class TnListaAberta final : public TnListaDeOpcoes {
public:
    using TnListaDeOpcoes::TnListaDeOpcoes;

protected:
    void keyPressEvent(QKeyEvent *evento) override
    {
        const bool enter = evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter;
        if (enter && evento->modifiers() & Qt::ControlModifier) {
            // Ctrl+Enter is left to the dialog; the plain key is accepted after the list has had
            // it, so it doesn't travel further.
            evento->ignore();
            return;
        }
        QListWidget::keyPressEvent(evento);
        if (enter)
            evento->accept();
    }
};

// A list that stays visible and acts on activation. Its choices are read once, in the constructor,
// and it doesn't mark the field's present value.
class TnEditorListaAberta final : public TnEditor {
public:
    explicit TnEditorListaAberta(TnFraControle &dono) : TnEditor(dono), lista(new TnListaAberta(&dono))
    {
        dono.layout()->addWidget(lista);
        for (const auto &[nome, valor] : campo.Definicao.NomesValores) {
            auto *item = new QListWidgetItem(nome, lista);
            item->setData(Qt::UserRole, valor);
            item->setToolTip(Dica(nome)); // it may be longer than the list is wide
        }
        lista->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        lista->setVerticalScrollMode(QAbstractItemView::ScrollPerPixel); // by items, one that just fits counts as too many
        QObject::connect(lista, &QListWidget::itemActivated, lista, [this] { Abrir(); });
    }

    QWidget *Foco() const override { return lista; }
    void Mostrar() override {}
    void Gravar() override {}
    void Travar(bool sim) override { lista->setEnabled(!sim); }
    bool VariasLinhas() const override { return true; }
    void Abrir() override
    {
        if (!lista->currentItem())
            return;
        // The value is passed on before the handler runs, so the handler can work with the choice
        // just made.
        dono.Escolher(lista->currentItem()->data(Qt::UserRole).toString());
        if (campo.Definicao.OnButtonClick)
            dono.Executar([this] { campo.Definicao.OnButtonClick(campo); });
    }
    TnFraControle::TnMedida Medida() const override
    {
        // Room for at least 4 and at most 12 rows: two entries still get 4, and thirty get 12 and
        // scroll.
        const int linhas = std::clamp(lista->count(), 4, 12);
        return {std::clamp(lista->sizeHintForColumn(0) + 30, 200, 380), linhas * lista->sizeHintForRow(0) + 2 * lista->frameWidth() + 2};
    }

private:
    QListWidget *lista;
};

/// Several choices, kept as "0;2".
class TnEditorLista final : public TnEditor {
public:
    explicit TnEditorLista(TnFraControle &dono) : TnEditor(dono), lista(new TnListaDeOpcoes(&dono))
    {
        dono.layout()->addWidget(lista);
        Preencher();
        lista->setVerticalScrollMode(QAbstractItemView::ScrollPerPixel); // by items, one that just fits counts as too many
        // Connected after the first Preencher, whose items would otherwise already count as
        // choices. The signal also comes with changes made by code, hence the blockers in Mostrar
        // and Travar.
        QObject::connect(lista, &QListWidget::itemChanged, lista, [this] {
            this->dono.Escolher(Marcados());
            Travar(travada); // a rule may have switched choices off
        });
    }

    QWidget *Foco() const override { return lista; }
    void Mostrar() override
    {
        // Without this, marking the first item would store a half-built set over the value being
        // shown.
        const QSignalBlocker calado(lista);
        if (opcoes != campo.Definicao.NomesValores) // they may follow from another field
            Preencher();
        const QStringList valores = campo.AsString().split(u';', Qt::SkipEmptyParts);
        for (int i = 0; i < lista->count(); ++i)
            lista->item(i)->setCheckState(valores.contains(lista->item(i)->data(Qt::UserRole).toString()) ? Qt::Checked : Qt::Unchecked);
        Travar(travada);
    }
    void Gravar() override {}
    // Locks item by item rather than the whole list, so a long one can still be scrolled. Choices
    // that ItensDesligados names stay off even when the field is open; travada remembers the state
    // for calls that only refresh them.
    void Travar(bool sim) override
    {
        const QSignalBlocker calado(lista);
        const QStringList desligados = ItensDesligados(campo);
        travada = sim;
        for (int i = 0; i < lista->count(); ++i)
            lista->item(i)->setFlags(sim || desligados.contains(lista->item(i)->data(Qt::UserRole).toString())
                                         ? Qt::ItemIsSelectable
                                         : Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsUserCheckable);
    }
    TnFraControle::TnMedida Medida() const override
    {
        if (opcoes.empty()) // room for those that come later
            return {300, 8 * lista->fontMetrics().lineSpacing()};
        const int linhas = std::clamp(lista->count(), 2, 8);
        // The scroll bar needs width only when entries are left over: 12 entries show 8 rows and a
        // bar, 5 show 5 rows without one.
        const int barra = lista->count() > linhas ? lista->verticalScrollBar()->sizeHint().width() : 0;
        const int moldura = 2 * lista->frameWidth() + 2;
        return {std::clamp(lista->sizeHintForColumn(0), 150, 760) + barra + moldura, linhas * lista->sizeHintForRow(0) + moldura};
    }

private:
    void Preencher()
    {
        opcoes = campo.Definicao.NomesValores;
        lista->clear();
        for (const auto &[nome, valor] : opcoes) {
            auto *item = new QListWidgetItem(nome, lista);
            item->setData(Qt::UserRole, valor);
            item->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsUserCheckable);
            item->setCheckState(Qt::Unchecked);
        }
        // clear() has dropped the current row, and focusInEvent won't come again for a list that
        // already has the keys.
        if (lista->hasFocus())
            lista->setCurrentRow(0);
    }
    // Collects in the order of the list, not of the clicks: marking "2" and then "0" gives "0;2".
    // With nothing marked the field becomes null rather than an empty text.
    Variant Marcados() const
    {
        QStringList valores;
        for (int i = 0; i < lista->count(); ++i)
            if (lista->item(i)->checkState() == Qt::Checked)
                valores << lista->item(i)->data(Qt::UserRole).toString();
        return valores.isEmpty() ? Variant() : Variant(valores.join(u';'));
    }
    QListWidget *lista;
    bool travada = false;
    std::vector<std::pair<QString, QString>> opcoes;
};

}

// The order of the tests is the rule: the first that fits wins, so a date field with choices gets
// a combo, not a calendar. The caller owns the editor returned.
std::unique_ptr<TnEditor> CriarEditor(TnFraControle &dono)
{
    const TField &campo = dono.Campo();
    const TnFieldDefinicao &definicao = campo.Definicao;
    // A link needs a known class and no fixed choices; otherwise the field goes on to the tests
    // below.
    if (!definicao.LinkLookupDataSetNome.isEmpty() && definicao.NomesValores.empty() && ProcurarClasse(definicao.LinkLookupDataSetNome)
        && !EhDoProprioCadastro(dono))
        return CriarEditorLink(dono);
    switch (definicao.TipoControle) {
    case ntcCheckListBox: return std::make_unique<TnEditorLista>(dono);
    case ntcListBox: return std::make_unique<TnEditorListaAberta>(dono);
    case ntcDBRichEditEditor: return CriarEditorRico(dono);
    case ntcHtml: return CriarEditorHtml(dono);
    case ntcImage: return CriarEditorImagem(dono);
    case ntcMemo: return CriarEditorMemo(dono);
    default: break;
    }
    if (!definicao.NomesValores.empty() || definicao.TipoControle == ntcComboBox) // a rule may bring its choices later
        return std::make_unique<TnEditorCombo>(dono);
    switch (campo.DataType) {
    case ftDate:
    case ftTime:
    case ftTimeStamp: return std::make_unique<TnEditorData>(dono);
    case ftMemo: return CriarEditorMemo(dono);
    case ftBlob: return CriarEditorImagem(dono);
    default: return std::make_unique<TnEditorTexto>(dono);
    }
}
