/*
 * Runs a form that lists the rows of a query, narrows them by search boxes, and hands back the
 * chosen rows or opens their record. A derived constructor passes its view to Montar; Iniciar then
 * hooks the row filter, sorts the rows and makes the boxes. A change in a box goes through
 * FindOnChange, which filters the rows or moves the cursor, and then looks in later packets and in
 * the other boxes while nothing is found. The member achada remembers where a search left the
 * cursor: while the cursor is still there, Escolher lets TerminarProcura test the row before it is
 * taken. The data set's filter handler is borrowed, and goes back when the form is destroyed.
 */
#include "nFrmConsulta.h"
#include "nConsultar.h"
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nIconesAcao.h"
#include "nMestre.h"
#include "nUtil.h"
#include "nUtilMascara.h"
#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QScreen>
#include <QSignalBlocker>
#include <QTimer>

namespace {

// Called in the constructor's initialiser list, so that the data set is already open when the base
// class and OrdemDasLinhas read it. A module of another kind is refused before anything in it is
// changed.
TnDM &Abrir(TnDM &modulo)
{
    auto *consulta = dynamic_cast<TnDMClientDataSet *>(&modulo);
    if (!consulta)
        throw Exception(QString("%1 não é uma consulta.").arg(modulo.ClassName()));
    // Set before the opening, and taken back by the destructor.
    consulta->nClientDataSet.FiltroParcial = true;
    consulta->nClientDataSetOpen();
    return modulo;
}

// Accepts commas as well as semicolons and gives the names in capitals, so what is compared with
// the result must be in capitals too.
QStringList Nomes(const QString &lista) { return SepararNomes(lista.toUpper().replace(u',', u';')); }

/// As wide as its field needs, and narrower where the screen is.
class TnEditBusca : public QLineEdit {
public:
    // The caller gives 12 letters for a number and 32 for a field without a size; other sizes are
    // held between the two, so 5 gives 12 and 50 gives 32.
    explicit TnEditBusca(int letras) : letras(letras) { setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed); }
    QSize sizeHint() const override { return {fontMetrics().averageCharWidth() * letras + 40, QLineEdit::sizeHint().height()}; }
    QSize minimumSizeHint() const override
    {
        // When space is short, a box of more than 12 letters still shows about 18 digits, and a
        // smaller one 6.
        return {fontMetrics().horizontalAdvance('0') * (letras > 12 ? 18 : 6) + 36, QLineEdit::minimumSizeHint().height()};
    }

private:
    const int letras;
};

// Relies on the numeric types lying side by side in the enumeration, from ftSmallint to ftFloat. A
// number with NomesValores doesn't count, so its box is treated neither as one for codes nor as
// one for text.
bool EhNumero(const TField &campo)
{
    return campo.DataType >= ftSmallint && campo.DataType <= ftFloat && campo.Definicao.NomesValores.empty();
}

}

// ---- search boxes

TnFraBusca::TnFraBusca(TField &campo, QWidget *pai)
    : QWidget(pai), Campo(campo), Edit(new TnEditBusca(EhNumero(campo)  ? 12
                                                           : campo.Size ? std::clamp(campo.Size, 12, 32)
                                                                        : 32))
{
    auto *linha = new QHBoxLayout(this);
    linha->setContentsMargins(0, 0, 0, 0);
    linha->setSpacing(Estilo::Espaco);
    auto *rotulo = new QLabel(campo.Caption());
    rotulo->setBuddy(Edit);
    linha->addWidget(rotulo);
    linha->addWidget(Edit);
    Edit->setClearButtonEnabled(true);
    // Giving the focus to the whole widget puts the cursor in its edit.
    setFocusProxy(Edit);
}

// A box with nothing but blanks counts as empty wherever this is asked. Who needs the text exactly
// as typed reads Edit->text().
QString TnFraBusca::GetAsString() const { return Edit->text().trimmed(); }

// ---- the form

TnFrmConsulta::TnFrmConsulta(TnDM &modulo, QWidget *pai)
    : TnFrmVisual(Abrir(modulo), pai), OrdemDasLinhas(DataSet().CommandText.isEmpty() ? DataSet().IndexFieldNames() : QString())
{}

// The filter handler holds a pointer to this form and must not outlive it. It is replaced only if
// SetarEventosClientDataSet has run; before that there is nothing saved to give back.
TnFrmConsulta::~TnFrmConsulta()
{
    // Comes first, so that the changes below no longer call back into a form that is being
    // destroyed.
    DataSet().DeixarDeObservar(this);
    DataSet().FiltroParcial = false;
    if (!filtroLigado)
        return;
    DataSet().OnFilterRecord = std::move(FilterRecordAnterior);
    DataSet().SetFiltered(eraFiltrado);
}

// Needed once, from the derived constructor, before Iniciar: the filter, the buttons and the
// status text all use the widgets that are made here.
void TnFrmConsulta::Montar(QAbstractItemView *novas)
{
    linhas = novas;
    CriarBotoes();
    CriarBotoesDoModulo();
    Formulario().AoMudar = [this] { ConfigurarBotoes(); };

    auto *painel = new QHBoxLayout;
    painel->setSpacing(Estilo::Espaco);
    nFraCtrlNDComboBoxIndice = new QComboBox;
    // The items stand in the order of IndexDefs, and CamposDaOrdem uses the position in the box as
    // an index into that same list.
    for (const auto &ordem : IndexDefs())
        nFraCtrlNDComboBoxIndice->addItem(ordem.Name);
    RotuloIndice = new QLabel("&Ordem");
    RotuloIndice->setBuddy(nFraCtrlNDComboBoxIndice);
    painel->addWidget(RotuloIndice);
    painel->addWidget(nFraCtrlNDComboBoxIndice);
    painel->addSpacing(Estilo::Espaco);
    painelFiltro = new QHBoxLayout;
    painelFiltro->setSpacing(2 * Estilo::Espaco);
    ModoBusca = new QComboBox;
    ModoBusca->addItems({"Começa com", "Contém"});
    ModoBusca->setCurrentIndex(1);
    ModoBusca->setToolTip("Onde o texto procurado está no campo");
    OpcaoFiltro = new QComboBox;
    OpcaoFiltro->addItems({"Filtrar", "Localizar"});
    OpcaoFiltro->setToolTip("Mostrar só as linhas achadas, ou ir à primeira delas");
    for (QComboBox *modo : {ModoBusca, OpcaoFiltro}) {
        modo->hide(); // until there is something to type in: a list in another form has no search boxes
        painel->addWidget(modo);
    }
    inativos = new QCheckBox("Mostrar &inativos");
    painel->addWidget(inativos);
    painel->addStretch(1);
    situacao = new QLabel;
    situacao->setForegroundRole(QPalette::PlaceholderText);
    painel->addWidget(situacao);
    vazio = new QLabel;
    vazio->setForegroundRole(QPalette::PlaceholderText);
    // The text lies over the rows' viewport; clicks must pass through it to the list.
    vazio->setAttribute(Qt::WA_TransparentForMouseEvents);
    (new QVBoxLayout(linhas->viewport()))->addWidget(vazio, 0, Qt::AlignCenter);
    Corpo()->addLayout(painel);
    auto *caixas = new QHBoxLayout; // a line of their own, where a CPF has room
    caixas->addLayout(painelFiltro);
    caixas->addStretch(1);
    Corpo()->addLayout(caixas);
    Corpo()->addWidget(linhas, 1);
    // Lets eventFilter see a mouse click on a row, which counts as the person's own choice.
    linhas->viewport()->installEventFilter(this);
    inativos->setVisible(!Formulario().Inativo.Campo.isEmpty());
    // With the default order alone there is nothing to choose. The hidden box stays at its first
    // item, which the code goes on reading.
    if (nFraCtrlNDComboBoxIndice->count() < 2) {
        RotuloIndice->hide();
        nFraCtrlNDComboBoxIndice->hide();
    }

    for (QComboBox *escolha : {nFraCtrlNDComboBoxIndice, ModoBusca, OpcaoFiltro})
        escolha->installEventFilter(this);
    // The activated signal comes only from the person. Code that changes the index, such as
    // RetornarAoPadrao, must call the handler itself.
    connect(nFraCtrlNDComboBoxIndice, &QComboBox::activated, this,
            [this] { Executar([this] { nFraCtrlNDComboBoxIndicenComboBoxClick(); }); });
    connect(ModoBusca, &QComboBox::activated, this, [this] { FindOnChange(); });
    // The filter is set anew first, as "Localizar" needs the rows back that "Filtrar" had taken
    // out; the search then runs in the new mode.
    connect(OpcaoFiltro, &QComboBox::activated, this, [this] {
        Executar([this] { AtualizarFiltro(true); });
        FindOnChange();
    });
    // Unlike activated, toggled also comes when code changes the box, which is why Iniciar blocks
    // it.
    connect(inativos, &QCheckBox::toggled, this, [this] { Executar([this] { AtualizarFiltro(true); }); });
}

QSize TnFrmConsulta::sizeHint() const
{
    // In a dialog: a good piece of the screen, with some twenty rows.
    const QSize tela = screen()->availableSize();
    // 165 average letters wide or more, and 36 lines of text high, but never over nine tenths of
    // the screen's free area.
    return QSize(std::max(QWidget::sizeHint().width(), fontMetrics().averageCharWidth() * 165), fontMetrics().height() * 36)
        .boundedTo(tela * 0.9);
}

// Meant to run once per form: a second run would save the form's own filter handler as the earlier
// one.
void TnFrmConsulta::Iniciar()
{
    DataSet().Observar(this);
    if (const TnEscolhaAberta *escolha = EscolhaAberta(Consulta())) {
        // The caller has already found some rows and only these are listed, until MostrarTodas
        // brings the others.
        soAchadas = !escolha->Pedido.Achados.isEmpty();
        if (escolha->NoAtual && Oculto(DataSet())) { // the one that the field has can be chosen again
            // Without the blocker, the tick would set the filter before the form's handler is in
            // place.
            const QSignalBlocker calado(inativos);
            inativos->setChecked(true);
        }
    }
    Executar([this] {
        // Must precede the next call, which makes the search boxes and switches the filter on.
        SetarEventosClientDataSet();
        nFraCtrlNDComboBoxIndicenComboBoxClick();
        if (!Formulario().Pesquisar.isEmpty())
            Pesquisar(Formulario().Pesquisar);
    });
    // The cursor is here because of the caller's search, not by choice, so TerminarProcura still
    // has to test this row.
    if (soAchadas)
        achada = DataSet().GetBookmark();
    MostrarSituacao();
    linhas->setFocus();
}

// ---- buttons

void TnFrmConsulta::CriarBotoes()
{
    const auto criar = [this](const char *caption, const char *hint, const char *tecla, const char *icone, std::function<void()> acao) {
        QAction *botao = CriarAcao(QString::fromUtf8(caption), QString::fromUtf8(hint), QString::fromLatin1(tecla), std::move(acao));
        botao->setIcon(IconeAcao(QString::fromLatin1(icone)));
        return botao;
    };
    // Exists in a modal form only, so ConfigurarBotoes tests the pointer before using it.
    if (Formulario().Modal)
        escolher = criar("Escolher", "Escolher esta linha (Enter)", "", "gravar", [this] { Escolher(); });
    novo = criar("Novo", "Incluir um registro", "Ctrl+N", "novo", [this] { AbrirCadastro(true); });
    abrir = criar("Abrir", "Abrir o registro no cadastro", "F2", "alterar", [this] { AbrirCadastro(false); });
    criar("Atualizar", "Ler os dados de novo", "F5", "atualizar", [this] {
        ExigirDireitoEm(Consulta(), ndLer); // it may have been taken since the form was opened
        DoBeforeRefresh(Consulta().nClientDataSet);
        Consulta().Refresh();
    });
    CriarBotaoImprimir();
    ConfigurarBotoes();
}

void TnFrmConsulta::ConfigurarBotoes()
{
    // Opening and adding need a class registered under the name that CadCons gives; adding also
    // needs the insert action to be on.
    const bool temCadastro = ProcurarClasse(Consulta().CadCons()) != nullptr, temLinha = !DataSet().IsEmpty();
    novo->setVisible(temCadastro && Consulta().ActionFormLigada(nActFInserir));
    abrir->setVisible(temCadastro);
    abrir->setEnabled(temLinha);
    if (escolher)
        escolher->setEnabled(temLinha);
}

void TnFrmConsulta::Escolher()
{
    // Comes before everything else, since it may move the cursor to another row or throw, and then
    // nothing is chosen and the form stays open.
    TerminarProcura();
    if (DataSet().IsEmpty())
        return;
    if (!Formulario().Modal) {
        // Outside a modal form there is nobody to choose for: the record is opened, or, where that
        // button is hidden, the row's fields are shown as text.
        abrir->isVisible() ? AbrirCadastro(false) : MostrarLinha();
        return;
    }
    // Runs before the rows are stored, so an exception from it leaves the choice unmade and the
    // form open.
    if (Formulario().OnCloseQuery)
        Formulario().OnCloseQuery();
    Consulta().Escolhidas = Selecionados();
    Formulario().Fechar();
}

// One line for each visible field that has a text, as in "Nome: Maria". Empty fields are left out.
void TnFrmConsulta::MostrarLinha()
{
    QString linha;
    for (int i = 0; i < DataSet().FieldCount(); ++i)
        if (const TField &campo = DataSet().Fields(i); campo.Visible && campo.Definicao.Visible && !campo.Text().isEmpty())
            Add(linha, campo.Caption().trimmed() + ": " + campo.Text(), "\n");
    nShowMessage(linha);
}

// A modal form opens the record in a module of its own and waits for it; otherwise the shared
// module is shown and this returns at once.
void TnFrmConsulta::AbrirCadastro(bool incluir)
{
    const QString classe = Consulta().CadCons();
    // Finds the current row's record by the names in the record module's primary key, so the list
    // must have fields with those same names.
    const auto buscar = [&](TnDMClientDataSet &cadastro) {
        VariantList chave;
        for (const QString &nome : Nomes(cadastro.ChavePrimaria()))
            chave.push_back(Consulta().Campo(nome).AsVariant());
        if (!cadastro.BuscarRegistro(chave))
            throw Exception("O registro não existe mais. Atualize a consulta.");
    };
    if (Formulario().Modal) {
        // The choice waits; a row that is added here can be chosen at once.
        const auto cadastro = CriarDMNovo<TnDMClientDataSet>(classe);
        // While only the found rows are listed, the query's own condition isn't the one the caller
        // asked for; that one is still in the request.
        const auto iguais = IguaisEmTodas(soAchadas ? EscolhaAberta(Consulta())->Pedido.Filtrar : Consulta().Filtrar);
        TrabalharPara(*cadastro, iguais);
        TnFormulario &form = cadastro->CriarForm();
        form.FormInsercao = form.FecharAfterPost = incluir;
        if (!incluir)
            buscar(*cadastro);
        // What was looked for in vain needn't be typed again.
        TnClientDataSet &novos = cadastro->nClientDataSet;
        // The earlier handler runs first, and the values of the condition fill only the fields
        // that it left null.
        novos.OnNewRecord = [this, iguais, antes = novos.OnNewRecord](TnClientDataSet &cds) {
            antes(cds);
            for (const auto &[coluna, valor] : iguais)
                if (TField *campo = cds.FindField(coluna); campo && campo->IsNull())
                    *campo = valor;
            // Typed text replaces what the handlers above have set, but only in text fields, and
            // only if the field's mask accepts it.
            for (const TnFraBusca *busca : buscas)
                if (TField *campo = cds.FindField(busca->Campo.FieldName);
                    campo && campo->DataType == ftString && !busca->GetAsString().isEmpty())
                    if (const QString &mascara = campo->Definicao.EditMask; ValidarConteudoMascara(busca->GetAsString(), mascara))
                        *campo = FormatarConteudoMascara(busca->GetAsString(), mascara);
        };
        MostrarModal(*cadastro, window());
        // The key shows that a record was saved, though the list doesn't have it under the present
        // search. The boxes are emptied and it is looked for once more.
        if (incluir && !Consulta().BuscarGravado(*cadastro) && !cadastro->ChaveGravada().empty()) {
            Pesquisar({}); // it isn't what was looked for, and is wanted all the same
            Consulta().BuscarGravado(*cadastro);
        }
        return;
    }
    auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe));
    // What is being edited there must be settled first; if it isn't, the cursor of that module
    // mustn't move.
    if (!GravarAntesDeMostrar(cadastro))
        return;
    if (!incluir)
        buscar(cadastro);
    ShowForm(cadastro);
    // A record already being edited or added is kept, and not followed by a second new one.
    if (incluir && !cadastro.nClientDataSet.Editando())
        cadastro.nClientDataSet.Append();
    for (QWidget *parte : incluir ? window()->findChildren<QWidget *>() : QWidgetList())
        if (auto *form = dynamic_cast<TnFrmVisual *>(parte); form && &form->Modulo() == &cadastro)
            form->Iniciar(); // an open one has the cursor where it was left
}

// ---- orders and search boxes

std::vector<TnClientDataSet::TnIndex> TnFrmConsulta::IndexDefs() const
{
    // The first entry is the default order and has no fields, which CamposDaOrdem and the sort
    // take as "no order chosen". Its caption is the declared one, or else the captions of its
    // visible fields, as in "Cidade, Nome", or "Padrão" if there are none.
    const TnDeclaracao &declaracao = Consulta().Declaracao();
    QString padrao = declaracao.OrdemCaption;
    if (padrao.isEmpty())
        for (const QString &nome : Nomes(declaracao.Ordem.isEmpty() ? Consulta().ChavePrimaria() : declaracao.Ordem))
            if (const TField *campo = DataSet().FindField(nome); campo && campo->Visible)
                Add(padrao, campo->Caption(), ", ");
    std::vector<TnClientDataSet::TnIndex> ordens{{padrao.isEmpty() ? "Padrão" : padrao, {}}};
    ordens.insert(ordens.end(), DataSet().Indexs.begin(), DataSet().Indexs.end());
    return ordens;
}

QStringList TnFrmConsulta::CamposPesquisaPadrao() const
{
    const QStringList selecao = Nomes(Consulta().PegarVerificaSelecao());
    // At least three boxes, and more where the declaration names more: two declared fields still
    // leave three places, five give five.
    const qsizetype lugares = std::max<qsizetype>(3, Nomes(Consulta().Declaracao().CamposPesquisa).size());
    QStringList campos;
    // Accepts null, so the results of FindField can be passed unchecked. Hidden fields, those of
    // the selection, repeated ones and those beyond the last place are dropped.
    const auto incluir = [&](const TField *campo) {
        if (campo && campo->Visible && campo->Definicao.Visible && !selecao.contains(campo->FieldName.toUpper())
            && !campos.contains(campo->FieldName) && campos.size() < lugares)
            campos << campo->FieldName;
    };
    for (const QString &nome : Nomes(Consulta().CamposPesquisaChave() + u';' + Consulta().Declaracao().Ordem))
        incluir(DataSet().FindField(nome));
    // And the name that goes with the code: the one that its links look for, or else the first that isn't among them.
    constexpr int Nome = 30;
    // Tells whether a name was added: the loop below tries other long text fields only while the
    // number is unchanged. If all places are taken, nothing more is added.
    const qsizetype antes = campos.size();
    // Of a key with several fields the last counts: "EMPRESA;CODIGO" gives CODIGO.
    if (const TField *codigo = DataSet().FindField(Consulta().ChavePrimaria().section(u';', -1)))
        incluir(DataSet().FindField(codigo->Definicao.LinkLookupPesquisa));
    for (int i = 0; i < DataSet().FieldCount() && campos.size() == antes; ++i)
        if (DataSet().Fields(i).DataType == ftString && DataSet().Fields(i).Size >= Nome)
            incluir(&DataSet().Fields(i));
    return campos;
}

void TnFrmConsulta::nFraCtrlNDComboBoxIndicenComboBoxClick()
{
    QStringList ordem;
    // Text fields get a suffix: an order by Nome, a text, and Codigo, a number, becomes "Nome
    // CI;Codigo".
    for (const QString &nome : CamposDaOrdem())
        ordem << nome + (DataSet().FieldByName(nome).DataType == ftString ? " CI" : QString());
    // Read before the sort, which can change the row's position. Who was at the top, or had no
    // row, goes to the top of the new order.
    const bool noTopo = DataSet().RecNo() <= 1;
    DataSet().SetIndexFieldNames(ordem.isEmpty() ? OrdemDasLinhas : ordem.join(u';'));
    if (noTopo)
        DataSet().First();
    // The boxes follow the order, so they are made anew and what was typed in them is gone.
    CriarCampos();
}

// Empty for the default order. A box without a current item, whose index is -1, counts as the
// default too.
QStringList TnFrmConsulta::CamposDaOrdem() const
{
    QStringList campos; // nobody looks for a person among numbers
    for (const QString &nome : Nomes(IndexDefs()[size_t(std::max(nFraCtrlNDComboBoxIndice->currentIndex(), 0))].Fields))
        campos << CampoLegivel(DataSet().FieldByName(nome)).FieldName;
    return campos;
}

void TnFrmConsulta::CriarCampos()
{
    const QStringList campos = CamposDaOrdem();
    CriarCampos(campos.isEmpty() ? CamposPesquisaPadrao() : campos);
}

void TnFrmConsulta::CriarCampos(const QStringList &campos)
{
    // It may point to one of the boxes that are deleted next.
    BuscaAtual = nullptr;
    // The list is emptied before the deletions, so nothing that runs meanwhile can reach a deleted
    // box through it.
    for (TnFraBusca *busca : std::exchange(buscas, {}))
        delete busca;
    // The tab key goes from the check box through the search boxes in their order.
    QWidget *anterior = inativos;
    for (const QString &nome : campos) {
        auto *busca = new TnFraBusca(DataSet().FieldByName(nome), this);
        connect(busca->Edit, &QLineEdit::textChanged, this, [this] { FindOnChange(); });
        busca->Edit->installEventFilter(this);
        painelFiltro->addWidget(busca);
        setTabOrder(anterior, busca->Edit);
        anterior = busca->Edit;
        buscas.push_back(busca);
    }
    for (QComboBox *modo : {ModoBusca, OpcaoFiltro})
        modo->setHidden(buscas.empty());
    // The new boxes are empty, so the filter must stop using the old texts.
    AtualizarFiltro(true);
}

TnFraBusca *TnFrmConsulta::BuscaDoNome() const
{
    // Boxes that aren't text weigh -1 and a text without a size weighs most. Of sizes 18 and 60
    // the second wins; with no text box at all the result is null.
    const auto letras = [](const TnFraBusca *uma) {
        return uma->Campo.DataType != ftString ? -1 : uma->Campo.Size ? uma->Campo.Size : INT_MAX;
    };
    const auto maior = std::ranges::max_element(buscas, {}, letras);
    return maior != buscas.end() && letras(*maior) > 0 ? *maior : nullptr;
}

// Puts the text in one box and empties the others, so an empty text clears the whole search. "123"
// goes to the first box, "Maria" to the longest text, or to the first if there is no text box.
void TnFrmConsulta::Pesquisar(const QString &texto)
{
    if (buscas.empty())
        return;
    // Digits belong to the code, which comes first, letters to the longest text.
    TnFraBusca *busca = LimparStrToInteger(texto) != texto ? BuscaDoNome() : nullptr;
    if (!busca)
        busca = buscas.front();
    // Each setText would otherwise start a search with the boxes half filled. One search follows
    // at the end.
    preenchendo = true;
    for (TnFraBusca *uma : buscas)
        uma->Edit->setText(uma == busca ? texto : QString());
    preenchendo = false;
    busca->Edit->setFocus();
    FindOnChange();
}

void TnFrmConsulta::RetornarAoPadrao()
{
    nFraCtrlNDComboBoxIndice->setCurrentIndex(0);
    inativos->setChecked(false);
    nFraCtrlNDComboBoxIndicenComboBoxClick();
}

void TnFrmConsulta::SetarFiltroPadrao(const QString &condicao)
{
    // The same condition again doesn't cost another reading of the data.
    if (condicao == Consulta().Filtrar)
        return;
    Consulta().Filtrar = condicao;
    DoBeforeRefresh(Consulta().nClientDataSet);
    Consulta().Refresh();
}

// ---- filter

void TnFrmConsulta::SetarEventosClientDataSet()
{
    // Tells the destructor that the two values saved below are real.
    filtroLigado = true;
    eraFiltrado = DataSet().Filtered();
    FilterRecordAnterior = std::move(DataSet().OnFilterRecord);
    DataSet().OnFilterRecord = [this](TnClientDataSet &dataSet) {
        bool accept = true;
        DoClientDataSetFilterRecord(dataSet, accept);
        return accept;
    };
}

// Nothing is hidden while the box is ticked, nor where the data set lacks the field.
bool TnFrmConsulta::Oculto(TnClientDataSet &dataSet) const
{
    const TnInativo &inativo = Formulario().Inativo;
    const TField *campo = inativos->isChecked() ? nullptr : dataSet.FindField(inativo.Campo);
    return campo && inativo(*campo);
}

void TnFrmConsulta::CopiarAparencia(const TField &de, TField &para)
{
    para.DisplayFormat = de.DisplayFormat;
    para.Definicao = de.Definicao;
    para.OnGetText = de.OnGetText;
}

// A row must match all the boxes that have text. BuscaAtual is the box under test, stays on the
// one that refused the row, and is null once a row is accepted.
bool TnFrmConsulta::Procurado(TnClientDataSet &dataSet)
{
    BuscaAtual = nullptr;
    // In the "Localizar" mode rows aren't filtered by the boxes; they are compared only while
    // Localizar itself runs.
    if (OpcaoFiltro->currentIndex() != 0 && !Localizando)
        return true;
    for (TnFraBusca *busca : buscas) {
        BuscaAtual = busca;
        const QString texto = busca->GetAsString();
        if (!texto.isEmpty() && !dataSet.Fields(busca->Campo.Index()).Contem(texto, ModoBusca->currentIndex() == 0))
            return false;
    }
    BuscaAtual = nullptr;
    return true;
}

void TnFrmConsulta::DoClientDataSetFilterRecord(TnClientDataSet &dataSet, bool &accept)
{
    // An earlier handler is asked only if its filter was on when the form took over; one that was
    // switched off must not start to count now.
    accept = (!FilterRecordAnterior || !eraFiltrado || FilterRecordAnterior(dataSet)) && Procurado(dataSet) && !Oculto(dataSet);
}

void TnFrmConsulta::AtualizarFiltro(bool filtrar)
{
    const bool procura = OpcaoFiltro->currentIndex() == 0
        && std::ranges::any_of(buscas, [](const TnFraBusca *busca) { return !busca->GetAsString().isEmpty(); });
    const bool oculta = !Formulario().Inativo.Campo.isEmpty() && !inativos->isChecked();
    // The filter is on only where something can be refused: by an earlier filter, a typed text or
    // the hidden inactive rows. With filtrar false, the earlier state alone decides.
    DataSet().SetFiltered(eraFiltrado || (filtrar && (procura || oculta)));
    MostrarSituacao();
}

// Gives texts such as: Nome contém "silva". When locating, typed text takes no row away and isn't
// named.
QStringList TnFrmConsulta::Restricoes() const
{
    QStringList restricoes;
    for (const TnFraBusca *busca : buscas)
        if (OpcaoFiltro->currentIndex() == 0 && !busca->GetAsString().isEmpty())
            restricoes << QString("%1 %2 \"%3\"").arg(busca->Campo.Caption(), ModoBusca->currentText().toLower(), busca->GetAsString());
    if (!Formulario().Inativo.Campo.isEmpty() && !inativos->isChecked())
        restricoes << "Sem os inativos";
    return restricoes;
}

QStringList RestricoesDe(const TnFrmVisual &form)
{
    const auto *consulta = dynamic_cast<const TnFrmConsulta *>(&form);
    const auto *registros = dynamic_cast<const TnDMClientDataSet *>(&form.Modulo());
    // Who opens a list for some rows only may say there which ones.
    QStringList restricoes;
    // A message given by the form replaces the general "Lista parcial"; the restrictions of the
    // boxes are added after either.
    if (const QString quais = consulta ? form.Formulario().MensagemTotais() : QString(); !quais.isEmpty())
        restricoes << quais;
    else if (registros && !registros->Filtrar.isEmpty())
        restricoes << "Lista parcial";
    return consulta ? restricoes + consulta->Restricoes() : restricoes;
}

// Moves text that can't be a code out of a numeric box: letters go to the name's box, other text
// to the first box with a mask.
void TnFrmConsulta::SepararTextos()
{
    const auto mascarada = std::ranges::find_if(buscas, [](const TnFraBusca *busca) { return !busca->Campo.Definicao.EditMask.isEmpty(); });
    // Call only when a masked box was found, as it is dereferenced here. With six digits,
    // "1234567" is too long to be a code; a shorter text is one only if it has digits alone and
    // doesn't fill the mask. A field without a number of digits accepts everything.
    const auto ehCodigo = [&](const QString &texto, int digitos) {
        const QString &mascara = (*mascarada)->Campo.Definicao.EditMask;
        return !digitos
            || (texto.size() <= digitos && LimparStrToInteger(texto) == texto
                && FormatarConteudoMascara(texto, mascara).size() != PegarAnteriorToken(mascara, ";").size());
    };
    for (TnFraBusca *busca : buscas) {
        const QString texto = busca->GetAsString();
        if (texto.isEmpty() || !EhNumero(busca->Campo))
            continue;
        TnFraBusca *outra = nullptr;
        if (std::ranges::any_of(texto, [](QChar c) { return c.isLetter(); }))
            outra = BuscaDoNome();
        else if (mascarada != buscas.end() && !ehCodigo(texto, busca->Campo.Definicao.DadoEscala))
            outra = *mascarada;
        if (!outra)
            continue;
        // Both changes start FindOnChange again from inside this call. The box is emptied first,
        // so the inner search finds nothing left to move in it.
        busca->Edit->clear();
        outra->Edit->setText(texto);
        outra->Edit->setFocus();
    }
}

void TnFrmConsulta::FindOnChange()
{
    if (preenchendo)
        return;
    Executar([this] {
        // The full list must be back before the search, and the texts in their right boxes before
        // the filter reads them.
        MostrarTodas();
        SepararTextos();
        if (OpcaoFiltro->currentIndex() == 0)
            AtualizarFiltro(true);
        else
            Localizar();
        ProcurarAteOFim();
    });
}

// With no matching row yet, asks for one more packet and returns to the event loop before going
// on, so the person can type meanwhile. The other boxes are tried only when no packet is left.
void TnFrmConsulta::ProcurarAteOFim()
{
    if (DataSet().IsEmpty()) {
        if (DataSet().GetNextPacket())
            QTimer::singleShot(0, this, [this] {
                // Goes on only if the cursor is where the search left it; a person who has moved
                // it meanwhile isn't disturbed.
                if (achada == DataSet().GetBookmark())
                    Executar([this] { ProcurarAteOFim(); });
            });
        else
            ProcurarNosOutros();
    }
    constexpr int NaTela = 2000; // more are gone through once the person has typed all of it
    IrAoIgual(NaTela);
    achada = DataSet().GetBookmark();
}

void TnFrmConsulta::MostrarTodas()
{
    // The flag is cleared as it is read, so the data are read again only at the first search after
    // the form was opened with found rows.
    const TnEscolhaAberta *escolha = std::exchange(soAchadas, false) ? EscolhaAberta(Consulta()) : nullptr;
    if (!escolha)
        return;
    Consulta().Filtrar = escolha->Pedido.Filtrar;
    Consulta().ShowCadConsDepoisCriarFiltro();
    DoBeforeRefresh(Consulta().nClientDataSet);
    Consulta().Refresh();
}

bool TnFrmConsulta::MudarDeCaixa(TnFraBusca &de, TnFraBusca &para, const QString &texto)
{
    // Keeps the two changes from starting a search of their own. Clearing comes before writing
    // because both may be the same box, as when ProcurarNosOutros retries a rewritten text where
    // it was typed.
    preenchendo = true;
    de.Edit->clear();
    para.Edit->setText(texto);
    preenchendo = false;
    if (de.Edit->hasFocus())
        para.Edit->setFocus();
    AtualizarFiltro(true);
    // True if some row passes with the text in its new box.
    return !DataSet().IsEmpty();
}

void TnFrmConsulta::ProcurarNosOutros()
{
    // Only a single filled box leaves no doubt about which text to move.
    const auto comTexto = [](const TnFraBusca *busca) { return !busca->GetAsString().isEmpty(); };
    if (OpcaoFiltro->currentIndex() != 0 || std::ranges::count_if(buscas, comTexto) != 1)
        return;
    TnFraBusca &digitada = **std::ranges::find_if(buscas, comTexto);
    const QString texto = digitada.GetAsString();
    int64_t numero;
    const bool soNumero = TryStrToInt(texto, numero); // a part of a CPF would be a stranger's
    // Where nothing is found, the person goes on typing as if nobody had looked: behind the blank of "Maria ", too.
    const auto achar = [&](TnFraBusca &busca, const QString &procurado, bool inteiro) {
        const QString digitado = digitada.Edit->text();
        const int cursor = digitada.Edit->cursorPosition();
        // A text made of a number alone must equal the whole field: "123" inside a longer document
        // number isn't accepted.
        if (MudarDeCaixa(digitada, busca, procurado) && (!inteiro || IrAoIgual()))
            return true;
        MudarDeCaixa(busca, digitada, digitado);
        digitada.Edit->setCursorPosition(cursor);
        return false;
    };
    for (TnFraBusca *busca : buscas)
        if (busca != &digitada && busca->Campo.DataType == ftString && achar(*busca, digitada.Edit->text(), soNumero))
            return;
    if (texto == Formulario().Pesquisar)
        return; // the field that asks has looked for it already
    // As in the place of the code: a CPF without its points, a street with its kind.
    const TField *codigo = digitada.Campo.Descreve;
    if (!codigo)
        codigo = DataSet().FindField(Consulta().ChavePrimaria().section(u';', -1));
    if (!codigo || !codigo->Definicao.OnPesquisarLink)
        return;
    QString coluna = digitada.Campo.FieldName, procurado = texto;
    // May change both the column and the text. It is tried again only if the text came out
    // different and that column has a box.
    codigo->Definicao.OnPesquisarLink(coluna, procurado);
    const auto outra =
        std::ranges::find_if(buscas, [&](const TnFraBusca *busca) { return !busca->Campo.FieldName.compare(coluna, Qt::CaseInsensitive); });
    if (outra != buscas.end() && procurado != texto)
        achar(**outra, procurado, false);
}

/// Whether the field of the current row has this text, and not only within its own.
static bool Igual(const TField &campo, const QString &texto)
{
    // Numbers are compared by value and not by their letters, so a text that isn't a number equals
    // none.
    if (int64_t numero; EhNumero(campo))
        return TryStrToInt(texto, numero) && campo.AsInteger() == numero;
    // Punctuation doesn't count: "123.456.789-01" equals "12345678901".
    if (!campo.Definicao.EditMask.isEmpty())
        return !LimparStrToAlphaNumeric(campo.AsString()).compare(LimparStrToAlphaNumeric(texto), Qt::CaseInsensitive);
    // Containing a text of the same length means being that text, with Contem's own idea of which
    // letters match.
    return campo.Contem(texto) && campo.Text().trimmed().size() == texto.size();
}

bool TnFrmConsulta::IrAoIgual(int ate)
{
    const auto ir = [&](const TField &campo, const QString &texto) {
        // The row under the cursor has precedence over earlier ones that are equal too.
        if (DataSet().IsEmpty() || Igual(campo, texto))
            return !DataSet().IsEmpty();
        TnClientDataSet::TBookmark esta = TnTabelaMem::Nenhuma;
        // The limit holds for texts only: of 5000 loaded rows, 2000 are compared for a name and
        // all of them for a number.
        const int linhas = EhNumero(campo) ? DataSet().RecordCount() : std::min(DataSet().RecordCount(), ate);
        for (int i = 0; i < linhas && esta == TnTabelaMem::Nenhuma; ++i)
            DataSet().NaPosicao(i, [&] {
                if (Igual(campo, texto))
                    esta = DataSet().GetBookmark();
            });
        return esta != TnTabelaMem::Nenhuma && DataSet().GotoBookmark(esta);
    };
    for (const TnFraBusca *busca : buscas)
        if (const QString texto = busca->GetAsString(); !texto.isEmpty()) {
            // A nickname was given to be typed, and comes before a description that is the same.
            for (const TnFraBusca *outra : buscas)
                if (busca == BuscaDoNome() && outra != busca && outra->Campo.DataType == ftString
                    && outra->Campo.Definicao.EditMask.isEmpty() && ir(outra->Campo, texto))
                    return true;
            if (ir(busca->Campo, texto))
                return true;
        }
    return false;
}

void TnFrmConsulta::TerminarProcura()
{
    // Also returns after a mouse click, which resets achada so that it equals no row.
    if (buscas.empty() || achada != DataSet().GetBookmark())
        return; // the person has chosen among what was found
    // Reset before the exception below can be thrown, so that each search is tested once: a second
    // Enter on the same row accepts it, as the message says.
    achada.reset();
    if (!soAchadas) {
        if (std::ranges::all_of(buscas, [](const TnFraBusca *busca) { return busca->GetAsString().isEmpty(); }))
            return;
        // An equal row may be in a packet that hasn't been read yet.
        DataSet().FetchAll();
        if (DataSet().IsEmpty())
            ProcurarNosOutros();
        if (IrAoIgual())
            return;
    }
    // A part of a code, or a name with such a number, is a stranger's, unless the person has seen whose it is.
    const TnFraBusca &codigo = *buscas.front();
    // Before the full list is shown, the text is the one that the caller looked for, and not that
    // of a box.
    const QString texto = soAchadas ? EscolhaAberta(Consulta())->Pedido.Texto : codigo.GetAsString();
    const bool estaLinha = Selecionados() == std::vector{DataSet().GetBookmark()}; // and not those that are ticked
    // If 12 was typed and the cursor is on code 123, the row is refused. Ticked rows and forms
    // that aren't modal skip this test.
    if (int64_t numero;
        Formulario().Modal && !DataSet().IsEmpty() && estaLinha && TryStrToInt(texto, numero) && !Igual(codigo.Campo, texto))
        throw Exception(QString("Nenhum registro tem %1 em \"%2\". Na lista, Enter escolhe a linha marcada.")
                            .arg(QString::number(numero), codigo.Campo.Caption()));
}

void TnFrmConsulta::Localizar()
{
    DataSet().FetchAll();
    // Makes Procurado compare the boxes, which it doesn't do in this mode otherwise.
    Localizando = true;
    // Hides the member of the same name, which ProcurarAteOFim sets afterwards. The search starts
    // at the top each time, and the cursor stays where it is if no row matches.
    TnClientDataSet::TBookmark achada = TnTabelaMem::Nenhuma;
    for (int i = 0; i < DataSet().RecordCount() && achada == TnTabelaMem::Nenhuma; ++i)
        DataSet().NaPosicao(i, [&] {
            if (Procurado(DataSet()))
                achada = DataSet().GetBookmark();
        });
    Localizando = false;
    if (achada != TnTabelaMem::Nenhuma)
        DataSet().GotoBookmark(achada);
}

void TnFrmConsulta::DadosMudaram(TnClientDataSet &)
{
    if (achada == TnTabelaMem::Nenhuma) // the first of the rows that were looked for has come
        achada = DataSet().GetBookmark();
    ConfigurarBotoes();
    MostrarSituacao();
}

void TnFrmConsulta::MostrarSituacao()
{
    const int total = DataSet().RecordCount();
    // The count is that of the rows the data set has at present, such as "3 de 40". Without rows
    // it is blank, and the text over the list speaks instead.
    situacao->setText(total ? QString("%1 de %2").arg(FormatFloat("#,##0", DataSet().RecNo()), FormatFloat("#,##0", total)) : QString());
    vazio->setText(total ? QString()
                       : novo->isVisible()
                       ? QString("Nenhum registro. %1 inclui um novo.").arg(novo->shortcut().toString(QKeySequence::NativeText))
                       : "Nenhum registro");
}

// ---- keys

bool TnFrmConsulta::eventFilter(QObject *objeto, QEvent *evento)
{
    if (evento->type() == QEvent::MouseButtonPress && linhas && objeto == linhas->viewport())
        achada.reset(); // the person means that very row
    if (evento->type() != QEvent::KeyPress || (linhas && objeto == linhas->viewport()))
        return TnFrmVisual::eventFilter(objeto, evento);
    if (qobject_cast<QComboBox *>(objeto)) {
        // A list would search for the control character of Ctrl+W, and keep the key from the window.
        const bool daJanela = static_cast<QKeyEvent *>(evento)->modifiers() & Qt::ControlModifier;
        // Ignored and yet reported as handled: the box doesn't get the key, and Qt offers it to
        // the parent widgets.
        if (daJanela)
            evento->ignore();
        return daJanela;
    }
    // One types and picks without leaving the box.
    switch (static_cast<QKeyEvent *>(evento)->key()) {
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    // The list gets the key while the focus stays in the box, so one can go on typing.
    case Qt::Key_PageDown: QApplication::sendEvent(linhas, evento); return true;
    case Qt::Key_Return:
    case Qt::Key_Enter: Executar([this] { Escolher(); }); return true; // also where what is looked for is still on its way
    case Qt::Key_Escape:
        // The first Escape empties the box and stops there. In an empty box it moves the focus to
        // the list, and the key goes on its way.
        if (auto *edit = static_cast<QLineEdit *>(objeto); !edit->text().isEmpty()) {
            edit->clear();
            return true;
        }
        linhas->setFocus();
        return false;
    default: return false;
    }
}

// ---- grid

TnFrmConGrid::TnFrmConGrid(TnDM &modulo, QWidget *pai) : TnFrmConsulta(modulo, pai), grid(new TnDBGrid)
{
    grid->Inativo = Formulario().Inativo;
    grid->OnDrawColumnCell = Formulario().DesenharCelula;
    // Several rows can be ticked only where a choice is awaited.
    grid->SetMultiSelecao(Formulario().Modal && Formulario().MultiSelecao);
    // Typing on the grid itself starts a search in the boxes.
    grid->AoDigitar = [this](const QString &texto) { Pesquisar(texto); };
    grid->AoEscolher = [this] { Executar([this] { Escolher(); }); };
    // The grid was made without a parent; the layout that Montar puts it in takes it over.
    Montar(grid);
    grid->SetDataSet(&DataSet(), modulo.ClassName());
}

std::vector<TnClientDataSet::TBookmark> TnFrmConGrid::Selecionados() const
{
    return Formulario().MultiSelecao ? grid->Selecionados() : TnFrmConsulta::Selecionados();
}

namespace {

// Runs while the program's static objects are initialised, before any form is asked for by type or
// by class name. The variable exists only to make the calls happen.
[[maybe_unused]] const bool registrado = [] {
    for (const TnTipoForm tipo : {ntfConGrid, ntfConPersonalizado})
        RegistrarFrm(tipo, FabricaFrm<TnFrmConGrid>());
    for (const char *classe : {"TnFrmConGrid", "TnFrmConGridInativo", "TnFrmConsultaCxGrid"})
        RegistrarFrm(QString::fromLatin1(classe), FabricaFrm<TnFrmConGrid>());
    return true;
}();

}
