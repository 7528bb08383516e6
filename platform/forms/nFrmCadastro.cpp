#include "nFrmCadastro.h"
#include "nAbas.h"
#include "nConfirma.h"
#include "nBaseDoLog.h"
#include "nConfirmacaoExclusao.h"
#include "nConsultar.h"
#include "nDialogos.h"
#include "nDireitoModulo.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFraControle.h"
#include "nFrmDlg.h"
#include "nIconesAcao.h"
#include "nLogDB.h"
#include "nMestre.h"
#include "nPainelCampos.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QLabel>
#include <QPointer>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QSplitter>
#include <QTabBar>
#include <QTabWidget>
#include <QTimer>
#include <QToolBar>
#include <QToolButton>
#include <QVBoxLayout>

namespace {

/// Of the menus and tabs round the details that are being made.
QString letrasEmVolta;

/// The consultation of the audit log that this program has.
const TnClasse *ClasseDoLog()
{
    const TnClasse *classe = ProcurarClasse("TnMobDCLOGGERAL");
    return classe ? classe : ProcurarClasse("TnZovDCLogGeral");
}

/// A detail called "Tab\Page" gets a page of its own within that tab.
QString PaginaDe(const TnFormulario &form, const TnDMClientDataSet *detalhe)
{
    return std::ranges::find(form.Detalhes, detalhe, &TnDetalhe::Modulo)->Caption.section(u'\\', 1);
}

TnDM &Abrir(TnDM &modulo)
{
    auto *cadastro = dynamic_cast<TnDMClientDataSet *>(&modulo);
    if (!cadastro)
        throw Exception(QString("%1 não é um cadastro.").arg(modulo.ClassName()));
    if (!cadastro->DmMaster()) // a detail is opened by its master
        cadastro->nClientDataSetOpen();
    return modulo;
}

}

TnFrmCadastro::TnFrmCadastro(TnDM &modulo, QWidget *pai) : TnFrmVisual(Abrir(modulo), pai)
{
    FOnGravarTudo = [](TnDMClientDataSet &cadastro) {
        for (QWidget *janela : QApplication::allWidgets())
            if (auto *form = dynamic_cast<TnFrmCadastro *>(janela); form && &form->Cadastro() == &cadastro) {
                const bool livre = form->LargarLinha() && form->GravarTudo();
                if (livre)
                    form->DeixarListas(); // another window brings the next row
                return livre;
            }
        return cadastro.Form()->Gravar();
    };
}

TnFrmCadastro::~TnFrmCadastro()
{
    Dados().DeixarDeObservar(this);
    disconnect(qApp, nullptr, this, nullptr); // the focus still moves while the details go
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms)
            detalhe->formMestre = nullptr;
}

void TnFrmCadastro::Montar(QWidget *registro)
{
    SetAreaDeTeclas(registro);
    CriarBotoes();
    CriarBotoesDoModulo();
    auto *vao = new QWidget(Barra());
    vao->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    depoisDosBotoes = Barra()->addWidget(vao);
    situacao = new QLabel(Barra());
    situacao->setContentsMargins(8, 0, 8, 0);
    Barra()->addWidget(situacao);

    CriarDetalhes(registro);
    TnFormulario &form = Formulario();
    form.AoMudar = [this] {
        Refazer();
        ConfigurarDetalhes();
        ConfigurarBotoes();
    };
    form.AoGravar = [this] { return !Dados().Editando() || Gravar(); };
    Dados().Observar(this);
    ConfigurarBotoes();
}

bool TnFrmCadastro::PodeFechar()
{
    bool pode = false;
    if (SairDoRegistro())
        Executar([&] {
            if (Formulario().OnCloseQuery)
                Formulario().OnCloseQuery();
            pode = true;
        });
    return pode;
}

void TnFrmCadastro::Iniciar()
{
    const bool vazio =
        Dados().Active() && Dados().IsEmpty() && Dados().AutoInsert && Cadastro().ActionFormLigada(nActFInserir) && !Cadastro().DmMaster();
    naoPedida = (Formulario().FormInsercao || vazio) && !Dados().Editando();
    if (naoPedida)
        Executar([this] { Dados().Append(); });
    Dados().Editando() || Dados().IsEmpty() ? FocarInicio() : FocarRegistro();
}

/// Other rows have come, or none: nobody should type on where a row of the last company was.
void TnFrmCadastro::SelecaoMudou()
{
    if (std::exchange(largouNova, false) && !naoPedida && Dados().State() == dsBrowse)
        Executar([this] { Dados().Append(); });
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms)
            detalhe->largouNova = false; // it belonged to another record
    iniciarAoMostrar = !isVisible();
    if (!iniciarAoMostrar)
        Iniciar();
}

void TnFrmCadastro::showEvent(QShowEvent *evento)
{
    TnFrmVisual::showEvent(evento);
    const bool outra = std::exchange(trazida, false), iniciar = std::exchange(iniciarAoMostrar, false);
    if (outra || iniciar)
        QTimer::singleShot(0, this, [this, iniciar] { iniciar ? Iniciar() : DeixarListas(); }); // the tab gives the keys back first
}

// ---- buttons

void TnFrmCadastro::CriarBotoes()
{
    const auto criar = [&](TnActBtnForm tipo, const char *caption, const char *hint, const char *tecla, const char *icone,
                           std::function<void()> acao, bool soIcone = false) {
        if (MoveSozinho() && (tipo == nActFAlterar || (tipo >= nActFPrimeiro && tipo <= nActFUltimo)))
            tecla = "";
        QAction *botao = CriarAcao(QString::fromUtf8(caption), QString::fromUtf8(hint), QString::fromLatin1(tecla), std::move(acao));
        botao->setIcon(IconeAcao(QString::fromLatin1(icone)));
        if (soIcone)
            static_cast<QToolButton *>(Barra()->widgetForAction(botao))->setToolButtonStyle(Qt::ToolButtonIconOnly);
        botoes[tipo] = botao;
    };
    criar(nActFInserir, "Novo", "Incluir um registro", "Ctrl+N", "novo", [this] { Inserir(); });
    criar(nActFAlterar, "Alterar", "Alterar o registro", "F2", "alterar", [this] {
        if (!TrazerEscolhido())
            return;
        Dados().Edit();
        FocarInicio();
    });
    criar(nActFGravar, "Gravar", "Gravar o registro", "Ctrl+S", "gravar", [this] {
        if (GravarTudo() && Formulario().FecharAfterPost)
            Formulario().Fechar();
    });
    criar(nActFCancelar, "Cancelar", "Desistir das alterações", "Esc", "cancelar", [this] { Cancelar(); });
    criar(nActFExcluir, "Excluir", "Excluir o registro", "Ctrl+Del", "excluir", [this] { Excluir(); });
    Barra()->addSeparator();
    criar(nActFPrimeiro, "Primeiro", "Primeiro registro", "Ctrl+PgUp", "primeiro", [this] { Mover(&TnClientDataSet::First); }, true);
    criar(nActFAnterior, "Anterior", "Registro anterior", "PgUp", "anterior", [this] { Mover(&TnClientDataSet::Prior); }, true);
    criar(nActFProximo, "Próximo", "Próximo registro", "PgDown", "proximo", [this] { Mover(&TnClientDataSet::Next); }, true);
    criar(nActFUltimo, "Último", "Último registro", "Ctrl+PgDown", "ultimo", [this] { Mover(&TnClientDataSet::Last); }, true);
    Barra()->addSeparator();
    criar(
        nActFAtualizar, "Atualizar", "Ler os dados de novo", "F5", "atualizar",
        [this] {
            const auto comecarNovas = LembrarNovas();
            if (!SairDoRegistro())
                return;
            ExigirDireitoEm(Cadastro(), ndLer);
            Cadastro().Refresh();
            if (Dados().IsEmpty() && isAncestorOf(window()->focusWidget()))
                Iniciar();
            comecarNovas();
        },
        true);
    if (!Cadastro().DmMaster()) {
        criar(nActFConsultar, "Consultar", "Procurar um registro", "F3", "buscar", [this] { Consultar(); });
        addAction(botoes[nActFConsultar]); // from the details too
    }
    if (ClasseDoLog() && LogarDB()) {
        historico =
            CriarAcao("Histórico", "O que foi feito neste registro; num registro novo, em todos", "Ctrl+H", [this] { MostrarHistorico(); });
        historico->setIcon(IconeAcao("historico"));
        static_cast<QToolButton *>(Barra()->widgetForAction(historico))->setToolButtonStyle(Qt::ToolButtonIconOnly);
    }

    // Repeats what the last row had where fields are meant for it; it has a key but no button.
    auto *repetir = new QAction(this);
    repetir->setShortcut(Qt::Key_F12);
    repetir->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    connect(repetir, &QAction::triggered, this, [this] {
        if (ConfirmarDigitacao())
            Executar([this] { Cadastro().RepetirValores(); });
    });
    AreaDeTeclas()->addAction(repetir);
}

void TnFrmCadastro::ConfigurarBotoes()
{
    const TnClientDataSet &dados = Dados();
    const bool aberto = dados.Active(), editando = dados.Editando(), temLinha = aberto && !dados.IsEmpty();
    const auto ligar = [&](TnActBtnForm tipo, bool sim) {
        if (const auto botao = botoes.find(tipo); botao != botoes.end()) {
            const bool oferecido = Oferece(tipo);
            botao->second->setEnabled(oferecido && sim);
            // What a registry never offers would only take room.
            botao->second->setVisible(oferecido || tipo == nActFGravar || tipo == nActFCancelar);
        }
    };
    ligar(nActFInserir, aberto || Cadastro().DmMaster());
    ligar(nActFAlterar, temLinha && !editando);
    (formMestre ? formMestre : this)->AvisarPendencia();
    ligar(nActFCancelar, editando);
    ligar(nActFExcluir, temLinha || editando);
    for (const TnActBtnForm tipo : {nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo})
        ligar(tipo, temLinha);
    ligar(nActFAtualizar, aberto);
    ligar(nActFConsultar, aberto && ProcurarClasse(Cadastro().CadCons()));
    if (historico)
        historico->setEnabled(aberto);
    ConfigurarTeclasDoMestre();
    situacao->setForegroundRole(editando ? QPalette::Highlight : QPalette::WindowText); // nobody should type over a row unawares
    situacao->setText(dados.State() == dsInsert   ? "Novo registro"
                          : editando              ? "Alterando"
                          : !temLinha             ? "Sem registros"
                          : Cadastro().DmMaster() ? QString("Registro %1 de %2").arg(dados.RecNo()).arg(dados.RecordCount())
                                                  : QString("Registro %1").arg(dados.RecNo()));
}

void TnFrmCadastro::EstadoMudou(TnClientDataSet &dados)
{
    volta = {};
    propostos.clear();
    mudados.clear();
    largouNova &= dados.State() != dsInsert;
    for (int i = 0; dados.State() == dsInsert && i < dados.FieldCount(); ++i)
        propostos.push_back(dados.Fields(i).AsVariant());
    ConfigurarBotoes();
}

void TnFrmCadastro::CampoMudou(TnClientDataSet &, TField &campo)
{
    // Who gives a field the value that was proposed means the row. It is another thing to come back to it.
    if (const auto i = size_t(campo.Index());
        i < propostos.size() && !campo.IsNull() && mudados.insert(&campo).second && campo.AsVariant() == propostos[i])
        propostos.clear();
}

static TnFraControle *ControleComFoco(const QWidget &form)
{
    TnFraControle *controle = nullptr;
    for (QWidget *parte = form.window()->focusWidget(); parte && !controle; parte = parte->parentWidget())
        controle = dynamic_cast<TnFraControle *>(parte);
    return controle;
}

bool TnFrmCadastro::Alterada() const
{
    const bool nova = Dados().State() == dsInsert && !propostos.empty();
    const TnFraControle *aberto = ControleComFoco(*this);
    const TField *apagado = aberto && aberto->Apagando() && (nova || aberto->Campo().IsNull()) ? &aberto->Campo() : nullptr;
    if (Digitando() && !apagado)
        return true;
    bool alterada = Dados().Modified() && !nova;
    for (int i = 0; Dados().Modified() && !alterada && i < Dados().FieldCount(); ++i)
        if (const TField &campo = Dados().Fields(i); !campo.Calculado && !campo.IsNull() && &campo != apagado)
            alterada = !(campo.AsVariant() == propostos[size_t(i)]);
    return alterada;
}

bool TnFrmCadastro::Pendente() const
{
    return Dados().Editando()
        || std::ranges::any_of(detalhes, [](const TnAba &aba) { return std::ranges::any_of(aba.Forms, &TnFrmCadastro::Pendente); });
}

void TnFrmCadastro::AvisarPendencia()
{
    const bool pendente = Pendente();
    const auto ligar = [&](TnFrmCadastro &form) {
        form.botoes.at(nActFGravar)->setEnabled(pendente && form.Cadastro().ActionFormLigada(nActFGravar));
    };
    ligar(*this);
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms)
            ligar(*detalhe);
}

bool TnFrmCadastro::Unica() const
{
    if (!formMestre)
        return false;
    const auto &todos = formMestre->Formulario().Detalhes;
    const auto este = std::ranges::find(todos, &Cadastro(), &TnDetalhe::Modulo);
    const QStringList chave = SepararNomes(Cadastro().ChavePrimaria()),
                      links = este == todos.end() ? QStringList() : SepararNomes(este->CamposLink);
    return !chave.isEmpty() && std::ranges::all_of(chave, [&](const QString &nome) { return links.contains(nome, Qt::CaseInsensitive); });
}

/// To a page of one row none can be added, nor be gone to.
bool TnFrmCadastro::Oferece(TnActBtnForm tipo) const
{
    const bool outra = tipo == nActFInserir || (tipo >= nActFPrimeiro && tipo <= nActFUltimo);
    if (!Cadastro().ActionFormLigada(tipo) || !outra || !Unica())
        return Cadastro().ActionFormLigada(tipo);
    return tipo == nActFInserir && (Dados().State() == dsInsert || (Dados().IsEmpty() && !Dados().Editando()));
}

/// A key for another row, on a page that has but one, means the next record: whoever types on would write over this one.
void TnFrmCadastro::ConfigurarTeclasDoMestre()
{
    for (const TnActBtnForm tipo : {nActFInserir, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo}) {
        bool tem = Oferece(tipo) || (MoveSozinho() && tipo != nActFInserir);
        for (TnFrmCadastro *mestre = formMestre; mestre; mestre = mestre->formMestre) {
            QAction *dele = mestre->botoes.at(tipo);
            const bool ligada = AreaDeTeclas()->actions().contains(dele), ligar = !tem && mestre->Oferece(tipo);
            if (ligar && !ligada)
                AreaDeTeclas()->addAction(dele);
            else if (!ligar && ligada)
                AreaDeTeclas()->removeAction(dele);
            tem |= ligar;
        }
    }
}

/// Where a form has several lists, the bar of the one that has the keys stands out.
void TnFrmCadastro::MostrarFoco(const QWidget *foco)
{
    const auto marcar = [&](TnFrmCadastro &form, bool sim) {
        const QString estilo = QString("QToolBar { border-left: 4px solid %1; }").arg(sim ? Estilo::Destaque.name() : "transparent");
        if (form.Barra()->styleSheet() != estilo)
            form.Barra()->setStyleSheet(estilo);
    };
    marcar(*this, !abas->isAncestorOf(foco));
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms)
            marcar(*detalhe, detalhe->isAncestorOf(foco));
}

bool TnFrmCadastro::GravarTudo()
{
    // Enter behind the last cell has begun a new row: while nothing stands in it, it isn't one.
    if (MoveSozinho() && Dados().State() == dsInsert && !Alterada()) {
        FecharEditor();
        Dados().Cancel();
    }
    return (!Dados().Editando() || Gravar()) && (formMestre ? formMestre->GravarTudo() : GravarDetalhes());
}

/// What was typed on a page that has gone since isn't meant: a person turned out to be a company.
void TnFrmCadastro::LargarOcultos()
{
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms)
            if (!abas->isTabVisible(abas->indexOf(aba.Pagina))) {
                detalhe->Desistir();
                detalhe->Dados().Cancel();
            }
}

bool TnFrmCadastro::GravarDetalhes()
{
    LargarOcultos();
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms) {
            if (detalhe->Alterada() && !detalhe->GravarAVista())
                return false;
            detalhe->Dados().Cancel(); // a new row with nothing in it
            if (!detalhe->GravarDetalhes())
                return false;
        }
    return true;
}

/// A refusal is seen where it belongs.
bool TnFrmCadastro::GravarAVista()
{
    const auto voltar = MostrarPaginas(*this);
    const bool gravou = Gravar();
    if (gravou)
        voltar();
    return gravou;
}

void TnFrmCadastro::Mover(void (TnClientDataSet::*passo)())
{
    const bool vazia = Dados().State() == dsInsert && !Alterada();
    if (!LargarLinha())
        return;
    ExigirDireitoEm(Cadastro(), ndLer); // it may have been taken since the form was opened
    // Where an empty new row gives way, the one before it is there already.
    if (!(vazia && passo == &TnClientDataSet::Prior))
        (Dados().*passo)();
    DeixarListas();
}

/// In a list beside the record the keys would still mean the row that was chosen there.
void TnFrmCadastro::DeixarListas()
{
    if (const QWidget *foco = window()->focusWidget();
        !MoveSozinho() && isAncestorOf(foco) && !AreaDeTeclas()->isAncestorOf(foco) && !(abas && abas->isAncestorOf(foco)))
        FocarRegistro();
}

bool TnFrmCadastro::Inserir()
{
    if (Unica() && Alterada()) { // with its row typed, the next record is meant
        TnFrmCadastro *mestre = formMestre;
        while (mestre && !mestre->Oferece(nActFInserir))
            mestre = mestre->formMestre;
        return mestre && mestre->Inserir();
    }
    if (!LargarLinha() || !GravarMestre(Cadastro()))
        return false;
    // A page that the new row doesn't have would hand the keys to the next one, and that would write the row. Where there was none yet, the
    // cursor may be in the first field already, which proposes its value as it is entered.
    const QWidget *foco = window()->focusWidget();
    if ((abas && abas->isAncestorOf(foco)) || (Dados().IsEmpty() && !MoveSozinho() && isAncestorOf(foco)))
        FocarRegistro();
    Dados().Append();
    naoPedida = false;
    FocarInicio();
    return true;
}

bool TnFrmCadastro::Gravar()
{
    if (!ConfirmarDigitacao())
        return false;
    FecharEditor();
    bool gravou = false;
    Executar([&] {
        Dados().Post();
        gravou = true;
    });
    return gravou;
}

void TnFrmCadastro::Cancelar()
{
    if (Alterada() && nMessageDlg("Deseja descartar as alterações?", mtConfirmation, {"Sim", "Não"}, 1) != 0)
        return;
    Desistir();
    FecharEditor();
    // A window that was opened for a new row must not stay on an old one.
    const bool desistiu = Formulario().FormInsercao && Dados().State() == dsInsert && Formulario().FecharAfterPost;
    const bool aqui = isAncestorOf(window()->focusWidget());
    if (aqui && !MoveSozinho() && Dados().State() == dsInsert)
        FocarInicio(); // where there is no other record, what is typed next begins one: without a row other fields are open
    Dados().Cancel();
    if (desistiu)
        Formulario().Fechar();
    else if (aqui && !Dados().IsEmpty())
        FocarRegistro();
}

/// The caption of a tab, without the key that opens it: "Sócios (&2)".
static QString SemTecla(QString caption) { return caption.remove(QRegularExpression(" *\\(&.\\)")).remove(u'&').trimmed(); }

QString TnFrmCadastro::Titulo() const
{
    if (const TnDMClientDataSet *mestre = Cadastro().DmMaster(); mestre && mestre->Form())
        for (const TnDetalhe &detalhe : mestre->Form()->Detalhes)
            if (detalhe.Modulo == &Cadastro())
                return SemTecla(detalhe.Caption);
    return Cadastro().Caption();
}

QString TnFrmCadastro::PerguntaDaExclusao() const
{
    // A row is known by the first things that it shows.
    QStringList valores, dependentes;
    for (int i = 0; i < Dados().FieldCount() && valores.size() < 3; ++i)
        if (const TField &campo = Dados().Fields(i); campo.Visible && campo.Definicao.Visible && campo.DataType < ftMemo
            && campo.Definicao.PasswordChar.isEmpty() && !campo.Text().isEmpty())
            valores << campo.Text();
    const TField *nome = nullptr;
    for (int i = Dados().FieldCount(); i-- > 0;)
        if (const TField &campo = Dados().Fields(i); campo.Visible && campo.Definicao.Visible && campo.DataType == ftString
            && campo.Size >= 30 && campo.Definicao.PasswordChar.isEmpty() && !campo.IsNull())
            nome = &campo;
    if (nome && !valores.contains(nome->Text()))
        valores << nome->Text();
    // What a consultation shows is another registry's: whether it goes is asked there.
    for (const TnDetalhe &detalhe : Formulario().Detalhes)
        if (const int quantos = detalhe.Modulo->nClientDataSet.RecordCount(); quantos && detalhe.Modulo->PegarTipoObjeto() != 2)
            dependentes << QString("%1 (%2)").arg(SemTecla(detalhe.Caption)).arg(quantos);
    return QString("Deseja excluir este registro?\n\n%1: %2").arg(Titulo(), valores.join(" - "))
        + (dependentes.isEmpty() ? QString() : "\nCom ele vão: " + dependentes.join(", "));
}

bool TnFrmCadastro::SairDoRegistro()
{
    const auto ficar = [comecarNovas = LembrarNovas()] {
        comecarNovas();
        return false;
    };
    largouNova = false;
    LargarOcultos();
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms)
            if (!detalhe->SairDoRegistro())
                return ficar();
    if (!Dados().Editando() && !Digitando())
        return true;
    if (Alterada()) {
        const TnAoSair resposta = PerguntarAoSair(QString("%1: deseja gravar as alterações?").arg(Titulo()));
        if (resposta == TnAoSair::Gravar)
            return GravarAVista() || ficar();
        if (resposta == TnAoSair::Ficar)
            return ficar();
    }
    const bool nova = Dados().State() == dsInsert;
    Desistir();
    Dados().Cancel();
    largouNova = nova;
    return true;
}

std::function<void()> TnFrmCadastro::LembrarNovas()
{
    std::vector<std::function<void()>> novas;
    if (Dados().State() == dsInsert) {
        const bool aqui = isAncestorOf(window()->focusWidget());
        const TnFraControle *controle = aqui && !Alterada() ? ControleComFoco(*this) : nullptr;
        novas.push_back([form = QPointer(this), aqui, campo = controle ? &controle->Campo() : nullptr] {
            if (!form || !form->largouNova || form->Dados().State() != dsBrowse)
                return;
            const bool foiEmbora = aqui && !form->isAncestorOf(form->window()->focusWidget());
            if (foiEmbora && form->isVisible())
                return; // another company was chosen, and work begins above
            form->Dados().Append();
            if (aqui && !foiEmbora) // else something was refused on another page
                campo ? form->Focar(*campo) : form->FocarInicio();
        });
    }
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms)
            novas.push_back(detalhe->LembrarNovas());
    return [novas = std::move(novas)] {
        for (const auto &nova : novas)
            nova();
    };
}

void TnFrmCadastro::Excluir()
{
    if (Dados().State() == dsInsert) {
        Cancelar();
        return;
    }
    if (!TrazerEscolhido())
        return;
    if (ConfirmaExclusao(Cadastro()) && nMessageDlg(PerguntaDaExclusao(), mtConfirmation, {"Sim", "Não"}, 1) != 0)
        return;
    Desistir();
    Dados().Cancel();
    Dados().Delete();
    if (!MoveSozinho() && isAncestorOf(window()->focusWidget()))
        Iniciar(); // what is typed next is no correction of the row in its place
}

void TnFrmCadastro::Consultar()
{
    const auto comecarNovas = LembrarNovas();
    if (!SairDoRegistro())
        return;
    ExigirDireitoEm(Cadastro(), ndLer);
    const QString colunas = Cadastro().ChavePrimaria();
    VariantList atual;
    for (const QString &nome : colunas.split(u';', Qt::SkipEmptyParts))
        atual.push_back(Dados()[nome.trimmed()].AsVariant());
    Variant chave = atual;
    if (!::Consultar(Cadastro().CadCons(), colunas, chave, {.SemNovo = !Cadastro().ActionFormLigada(nActFInserir)}))
        return comecarNovas();
    Cadastro().BuscarRegistro(chave.AsList());
    FocarInicio();
}

void TnFrmCadastro::MostrarHistorico()
{
    const QString chave = Cadastro().ChavePrimaria();
    VariantList valores;
    if (Dados().State() != dsInsert && !Dados().IsEmpty())
        for (const QString &nome : chave.split(u';', Qt::SkipEmptyParts))
            valores.push_back(Dados()[nome.trimmed()].OldValue());
    if (const QString falta = FaltaNoLog(); !falta.isEmpty())
        nMessageDlg(falta, mtWarning);
    const auto log = CriarDMNovo<TnDMClientDataSet>(ClasseDoLog()->Nome);
    log->Filtrar = FiltroLogRegistro(Cadastro().ClassName(), chave, valores);
    log->CriarForm().Caption = "Histórico: " + Cadastro().Caption();
    // When, what and who: the rest is the same in every line.
    static const QStringList mostrados = {"DATAHORAINICIO", "CODIGOLOGOPERACAO", "CODIGOUSUARIO", "CODIGOLOGDESCR"};
    TnClientDataSet &dados = log->nClientDataSet;
    for (int i = 0; i < dados.FieldCount(); ++i)
        log->EdVisibleField(dados.Fields(i).FieldName, false);
    for (const QString &nome : mostrados) {
        TField &campo = CampoLegivel(dados[nome]);
        campo.DisplayLabel = dados[nome].Caption();
        log->EdVisibleField(campo.FieldName);
    }
    if (TField &usuario = CampoLegivel(dados["CODIGOUSUARIO"]); usuario.DataType != ftString)
        usuario.OnGetText = [nomes = std::shared_ptr(ExecutarSQL("select CODIGOUSUARIO, NOMEUSUARIOCOMPL from USUARIO"))](
                                TField &campo, QString &texto, bool) {
            texto = nomes->Lookup("CODIGOUSUARIO", campo.AsVariant(), "NOMEUSUARIOCOMPL").AsString();
        };
    CampoLegivel(dados["CODIGOLOGDESCR"]).OnGetText = [this](TField &campo, QString &texto, bool) {
        QStringList linhas = campo.AsString().split("; "); // the description of a code has its lines in one
        for (QString &linha : linhas)
            if (const TField *coluna = linha.contains(':') ? Dados().FindField(linha.section(':', 0, 0)) : nullptr)
                linha = coluna->Caption() + ':' + linha.section(':', 1);
        texto = linhas.join("; ");
    };
    MostrarModal(*log, window());
}

void TnFrmCadastro::Terminar()
{
    const bool nova = Dados().State() == dsInsert;
    if (Dados().Editando() && !Gravar())
        return;
    // From a page to look at, one goes on in the first that takes something.
    const auto aceita = [](const TnAba &aba) {
        return std::ranges::any_of(aba.Modulos, [](const TnDMClientDataSet *modulo) { return modulo->PegarTipoObjeto() != 2; });
    };
    if (abas && abas->currentIndex() >= 0 && !aceita(detalhes[size_t(abas->currentIndex())]))
        for (const TnAba &aba : detalhes)
            if (aceita(aba) && abas->isTabVisible(abas->indexOf(aba.Pagina))) {
                abas->setCurrentWidget(aba.Pagina);
                break;
            }
    if (FocarDetalhe())
        return;
    if (Formulario().FecharAfterPost)
        Formulario().Fechar();
    else if (nova && formMestre && !Unica())
        FocarRegistro(); // the next row isn't typed over this one
    else
        FocarInicio();
}

// ---- details

void TnFrmCadastro::CriarDetalhes(QWidget *registro)
{
    if (Formulario().Detalhes.empty()) {
        Corpo()->addWidget(registro, 1);
        return;
    }
    abas = new QTabWidget;
    abas->setDocumentMode(true);
    for (const TnDetalhe &detalhe : Formulario().Detalhes) {
        const QString caption = detalhe.Caption.section(u'\\', 0, 0).trimmed();
        auto aba = std::ranges::find_if(detalhes, [&](const TnAba &a) { return abas->tabText(abas->indexOf(a.Pagina)) == caption; });
        if (aba == detalhes.end()) {
            auto *pagina = new QWidget;
            abas->addTab(pagina, caption);
            aba = detalhes.insert(detalhes.end(), {pagina, {}, {}});
        }
        aba->Modulos.push_back(detalhe.Modulo);
    }
    // Each tab has a letter that no menu has, nor a tab around it.
    QString letras = LetrasDosMenus() + letrasEmVolta;
    for (int i = 0; i < abas->count(); ++i)
        abas->setTabText(i, ComTecla(abas->tabText(i), letras));
    abas->tabBar()->installEventFilter(this);
    abas->tabBar()->setFocusPolicy(Qt::NoFocus); // neither the keys of the row nor those of a detail would work there
    divisao = new QSplitter(Formulario().LarguraMestre > 0 ? Qt::Horizontal : Qt::Vertical);
    divisao->setChildrenCollapsible(false);
    divisao->addWidget(registro);
    divisao->addWidget(abas);
    // A short row leaves its room to the details; a long one shares it with them and scrolls.
    constexpr int Detalhe = 300;
    const int largura = Formulario().LarguraMestre, altura = registro->sizeHint().height();
    divisao->setSizes(largura > 0 ? QList{largura, 3 * largura} : QList{std::min(altura, Detalhe), Detalhe});
    divisao->setStretchFactor(0, largura <= 0 && altura > Detalhe);
    divisao->setStretchFactor(1, largura > 0 || altura <= Detalhe);
    Corpo()->addWidget(divisao, 1);
    connect(abas, &QTabWidget::currentChanged, this, [this](int aba) {
        AbrirDetalhes(aba);
        QTimer::singleShot(0, this, [this] {
            // It went with the tab that was left; behind a question that has just closed, the window may only have to get it back.
            if (const QWidget *foco = window()->focusWidget();
                isVisible() && !QApplication::focusWidget() && !(foco && foco->isVisible()) && !FocarDetalhe())
                FocarLista();
        });
    });
    connect(abas, &QTabWidget::tabBarClicked, this, [this] { EntrarNaAba(); }, Qt::QueuedConnection); // it is told before it shows
    AbrirDetalhes(0);
    ConfigurarDetalhes();

    // A row that isn't written yet can't have details: it is written when the person goes to them.
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget *antes, QWidget *agora) {
        if (agora && isAncestorOf(agora))
            MostrarFoco(agora);
        if (!agora || !antes || !abas->isAncestorOf(agora) || abas->isAncestorOf(antes) || !isAncestorOf(antes) || !Dados().Editando())
            return;
        if (const TnFraControle *celula = ControleComFoco(*this); celula && celula->Recusado())
            return; // it would take them back from what is refused above
        const bool gravou = Gravar();
        if (!QApplication::activeWindow()) // behind a message the desktop says so only in a moment
            QApplication::setActiveWindow(window());
        if (!gravou && abas->isAncestorOf(QApplication::focusWidget()))
            antes->setFocus(Qt::OtherFocusReason);
    });
}

bool TnFrmCadastro::eventFilter(QObject *objeto, QEvent *evento)
{
    if (!abas || !qobject_cast<QTabBar *>(objeto) || evento->type() != QEvent::Shortcut)
        return TnFrmVisual::eventFilter(objeto, evento);
    objeto->event(evento); // shows the tab
    EntrarNaAba();
    return true;
}

/// Behind the last field of a page's new row Tab leads to its first one: whoever meant the next record by Ctrl+N would type that over the
/// stored one above.
bool TnFrmCadastro::focusNextPrevChild(bool proximo)
{
    if (proximo && formMestre && !MoveSozinho() && Dados().State() == dsInsert) {
        const QWidget *parada = window()->focusWidget();
        do
            parada = parada->nextInFocusChain();
        while (!(parada->focusPolicy() & Qt::TabFocus) || !parada->isEnabled() || !parada->isVisible());
        if (!formMestre->abas->isAncestorOf(parada)) {
            volta.first = window()->focusWidget();
            FocarInicio();
            volta.second = window()->focusWidget();
            return true;
        }
    }
    // Shift+Tab takes that back; who hasn't come round is led to the form above.
    if (!proximo && volta.first && volta.first->isVisible() && volta.first != volta.second && volta.second == window()->focusWidget()
        && Dados().State() == dsInsert) {
        std::exchange(volta.first, nullptr)->setFocus(Qt::BacktabFocusReason);
        return true;
    }
    return TnFrmVisual::focusNextPrevChild(proximo);
}

/// The page in sight may look up what was typed on another one, as a company does the partner who signs for it. What isn't complete there,
/// or is refused, waits until all of the record is stored.
void TnFrmCadastro::GravarProcuradas()
{
    std::set<const TnClasse *> procuradas;
    std::vector<TnFrmCadastro *> outras;
    for (const TnAba &aba : detalhes)
        for (TnFrmCadastro *detalhe : aba.Forms)
            if (!detalhe->isVisible())
                outras.push_back(detalhe);
            else
                for (int i = 0; i < detalhe->Dados().FieldCount(); ++i)
                    procuradas.insert(ProcurarClasse(detalhe->Dados().Fields(i).Definicao.LinkLookupDataSetNome));
    procuradas.erase(nullptr);
    for (TnFrmCadastro *outra : outras) {
        TnClientDataSet &linhas = outra->Dados();
        bool completa = procuradas.contains(ProcurarClasse(outra->Cadastro().CadCons())) && outra->Alterada() && !outra->Digitando();
        for (int i = 0; completa && i < linhas.FieldCount(); ++i)
            completa = !linhas.Fields(i).Required || !linhas.Fields(i).IsNull();
        try {
            if (completa)
                linhas.Post();
        } catch (const std::exception &) {
        }
    }
}

/// Its letter or a click takes the keys into a tab, whose fields wait for the row to be written.
void TnFrmCadastro::EntrarNaAba()
{
    const bool intocado = Dados().State() == dsInsert && !Alterada();
    if (intocado || (Dados().Editando() && !Gravar()))
        return;
    GravarProcuradas();
    if (!FocarDetalhe())
        FocarLista();
}

void TnFrmCadastro::AbrirDetalhes(int posicao)
{
    if (posicao < 0)
        return;
    TnAba &aba = detalhes[size_t(posicao)];
    if (aba.Pagina->layout())
        return;
    auto *lado = new QVBoxLayout(aba.Pagina);
    lado->setContentsMargins(0, 0, 0, 0);
    auto *paginas = PaginaDe(Formulario(), aba.Modulos.front()).isEmpty() ? nullptr : CriarPaginas();
    auto *pilha = paginas ? nullptr : new QSplitter(Qt::Vertical);
    QWidget *conteudo = paginas ? static_cast<QWidget *>(paginas) : pilha;
    lado->addWidget(conteudo);
    QString letras = LetrasDosMenus() + letrasEmVolta;
    for (const TnFrmCadastro *form = this; form; form = form->formMestre)
        for (int i = 0; i < form->abas->count(); ++i)
            letras += form->abas->tabText(i).section(u'&', 1, 1).left(1).toUpper();
    const QScopedValueRollback emVolta(letrasEmVolta, letras);
    for (TnDMClientDataSet *modulo : aba.Modulos)
        Executar([&] {
            std::unique_ptr<TnFrmVisual> form = CriarFrm(*modulo);
            if (auto *detalhe = dynamic_cast<TnFrmCadastro *>(form.get())) {
                detalhe->AoVoltar = [this] { FocarInicio(); };
                detalhe->formMestre = this;
                detalhe->ConfigurarBotoes();
                aba.Forms.push_back(detalhe);
            } else if (const QKeySequence tecla = botoes.at(nActFInserir)->shortcut();
                       std::ranges::none_of(form->findChildren<QAction *>(),
                                            [&](const QAction *dela) { return dela->isVisible() && dela->shortcuts().contains(tecla); }))
                form->addAction(botoes.at(nActFInserir)); // a list to look at
            if (paginas)
                paginas->addTab(form.release(), ComTecla(PaginaDe(Formulario(), modulo), letras));
            else
                pilha->addWidget(form.release());
        });
    conteudo->show(); // by itself it would come into sight only after the keys have looked for it
    AvisarPendencia();
}

QTabWidget *TnFrmCadastro::CriarPaginas()
{
    auto *paginas = new QTabWidget;
    paginas->setDocumentMode(true);
    paginas->tabBar()->installEventFilter(this);
    paginas->tabBar()->setFocusPolicy(Qt::NoFocus);
    connect(paginas, &QTabWidget::tabBarClicked, this, [this] { EntrarNaAba(); }, Qt::QueuedConnection);
    return paginas;
}

void TnFrmCadastro::ConfigurarDetalhes()
{
    for (const TnDetalhe &detalhe : Formulario().Detalhes)
        for (const TnAba &aba : detalhes)
            if (aba.Modulos.front() == detalhe.Modulo)
                MostrarAba(*abas, abas->indexOf(aba.Pagina), detalhe.Visible);
    if (abas)
        abas->setVisible(std::ranges::any_of(Formulario().Detalhes, &TnDetalhe::Visible));
}

bool TnFrmCadastro::FocarDetalhe()
{
    if (!abas || abas->isHidden() || abas->currentIndex() < 0 || detalhes[size_t(abas->currentIndex())].Forms.empty())
        return false;
    const auto &forms = detalhes[size_t(abas->currentIndex())].Forms;
    const auto aVista = std::ranges::find_if(forms, &QWidget::isVisible);
    (aVista == forms.end() ? forms.front() : *aVista)->FocarInicio();
    return true;
}

/// A page that holds only a list to look at: without the keys it wouldn't hear those that lead on from there.
void TnFrmCadastro::FocarLista()
{
    if (abas && abas->currentWidget())
        for (auto *lista : abas->currentWidget()->findChildren<QAbstractItemView *>())
            if (lista->isVisible())
                return lista->setFocus();
}

// ---- one row at a time

TnFrmCadScrollBox::TnFrmCadScrollBox(TnDM &modulo, QWidget *pai) : TnFrmCadastro(modulo, pai)
{
    auto *registro = new QWidget;
    auto *coluna = new QVBoxLayout(registro);
    coluna->setContentsMargins(0, 0, 0, 0);
    const QStringList fixos = Formulario().Fixos;
    if (!fixos.isEmpty()) {
        paineis.push_back(new TnPainelCampos(Cadastro(), registro, fixos));
        paineis.front()->setFixedHeight(paineis.front()->sizeHint().height());
        coluna->addWidget(paineis.front());
    }
    paineis.push_back(new TnPainelCampos(Cadastro(), registro));
    coluna->addWidget(paineis.back(), 1);
    for (size_t i = 0; i < paineis.size(); ++i)
        paineis[i]->AoTerminar = [this, i] {
            if (i + 1 == paineis.size() || !paineis[i + 1]->FocarPrimeiro())
                Terminar();
        };
    Montar(registro);
    Formulario().AoSelecionarConteudo = [this](TField &campo) {
        if (TnFraControle *controle = PegarFraControl(campo))
            controle->SelecionarConteudo();
    };
    Formulario().AoInserirTexto = [this](TField &campo, const QString &texto) {
        if (TnFraControle *controle = PegarFraControl(campo))
            controle->InserirTexto(texto);
    };
    Formulario().AoSelecionarProximo = [this] {
        for (TnPainelCampos *painel : paineis)
            if (painel->isAncestorOf(window()->focusWidget()))
                painel->SelecionarProximoControl();
    };
}

TnPainelCampos *TnFrmCadScrollBox::PainelDe(const TField &campo) const
{
    return Formulario().Fixos.contains(campo.FieldName, Qt::CaseInsensitive) ? paineis.front() : paineis.back();
}

TnFraControle *TnFrmCadScrollBox::PegarFraControl(const TField &campo) const { return PainelDe(campo)->PegarFraControl(campo); }

bool TnFrmCadScrollBox::ConfirmarDigitacao()
{
    return std::ranges::all_of(paineis, [](TnPainelCampos *painel) { return painel->Confirmar(); });
}

void TnFrmCadScrollBox::Desistir()
{
    for (TnPainelCampos *painel : paineis)
        painel->Desistir();
}

bool TnFrmCadScrollBox::Digitando() const
{
    return std::ranges::any_of(paineis, [](const TnPainelCampos *painel) { return painel->Digitando(); });
}

void TnFrmCadScrollBox::FocarInicio()
{
    if (std::ranges::none_of(paineis, [](TnPainelCampos *painel) { return painel->FocarPrimeiro(); }))
        paineis.back()->setFocus(); // the keys of the form work all the same
}

void TnFrmCadScrollBox::FocarRegistro() { paineis.back()->setFocus(); }

void TnFrmCadScrollBox::Focar(TField &campo) { PainelDe(campo)->Focar(campo); }

void TnFrmCadScrollBox::Refazer()
{
    for (TnPainelCampos *painel : paineis)
        painel->Refazer();
}

namespace {

[[maybe_unused]] const bool registrado = [] {
    for (const TnTipoForm tipo : {ntfCadScrollBox, ntfCadPage, ntfCadPersonalizado})
        RegistrarFrm(tipo, FabricaFrm<TnFrmCadScrollBox>());
    return true;
}();

}
