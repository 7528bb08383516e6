/*
 * Searches the agenda's appointments by text, links and dates and lists the matches in a dataset
 * in memory. Localizar runs the agenda's events through Aceita and hands the matches to Incluir;
 * the grid shows the rows and the memo the message of the current one. Choosing a row takes the
 * calendar to that appointment, empties the list and reports through AoEscolher, which the owner
 * must have set by then.
 */
#include "nOrgFraLocalizar_U.h"
#include "nDBGrid.h"
#include "nOrgFrmCompromisso_U.h"
#include "nPainelCampos.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include <QBoxLayout>
#include <QKeyEvent>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QSplitter>

namespace nOrgFraLocalizar_U {
namespace {

enum { Ambos = -1, Empresarial = 0, Imobiliario = 2 };
// Incluir fills the columns by position, so its values must keep this order. With Empresarial
// there are seven columns, with Imobiliario nine.
constexpr struct {
    const char *Nome, *Titulo; ///< a column without a title isn't shown
    TnFieldType Tipo;
    int Produto = Ambos;
} Colunas[] = {
    {"TituloTarefa", "Título", ftString},
    {"DataHoraInicio", "Data / Hora Inicial", ftTimeStamp},
    {"DataHoraFim", "Data / Hora Final", ftTimeStamp},
    {"SeqTarefa", "", ftLargeint},
    {"MensagemTarefa", "", ftMemo},
    {"CodigoContato", "Contato", ftInteger, Empresarial},
    {"NomeContato", "Nome", ftString, Empresarial},
    {"CodigoPessoaFin", "Pessoa", ftInteger, Imobiliario},
    {"NomePessoa", "Nome / Razão Social", ftString, Imobiliario},
    {"CodigoImovel", "Imóvel", ftInteger, Imobiliario},
    {"DescrImovel", "Descrição", ftString, Imobiliario},
};

// The left joins keep a property that lacks a type or an address. A null would blank the whole
// text, hence the coalesces: "CASA", "RUA" and "DAS FLORES" give "CASA - RUA DAS FLORES", and
// without "RUA" its space goes too.
Variant DescrImovel(const TnCompromisso &compromisso)
{
    return PegarValorCampo("IMOVEL I left join TPIMOVEL T on T.CODIGOTPIMOVEL = I.CODIGOTPIMOVEL "
                           "left join VENDERECO E on E.CODIGOENDERECO = I.CODIGOENDERECO",
                           "coalesce(T.DSTPIMOVEL, '') || ' - ' || coalesce(E.DSTIPOLOGRADORO || ' ', '') || coalesce(E.NOMELOGRADORO, '')",
                           "I.CODIGOESCRIT = :ESCRIT and I.CODIGOIMOVEL = :IMOVEL",
                           {compromisso.Custom("CODIGOESCRIT"), compromisso.Custom("CODIGOIMOVEL")});
}

}

TnOrgFraLocalizar::TnOrgFraLocalizar(nOrgAgenda_U::TnOrgAgenda &agenda) : agenda(agenda)
{
    Filtros.AddParam("pProcurar", {{"DisplayLabel", "&Procurar"}, {"DisplayWidth", 30}});
    nOrgFrmCompromisso_U::CriarControlesDeLinks(Filtros, agenda.Storage.DataSet());
    Filtros.AddParam("pDe", {{"Tipo", "TnDateField"}, {"DisplayLabel", "Data Início"}});
    Filtros.AddParam("pAte", {{"Tipo", "TnDateField"}, {"DisplayLabel", "Data Final"}});
    // The form is made when the parameters are complete, and before the panel that is built on it.
    Filtros.CriarForm().AlinharFrame("pAte", "pDe");
    painel = new TnPainelCampos(Filtros, this);
    painel->setFixedHeight(painel->sizeHint().height());
    // Moving on from a field starts the search. Parameters without a control on the panel are
    // passed over.
    for (int i = 0; i < Filtros.GetCount(); ++i)
        if (TnFraControle *controle = painel->PegarFraControl(Filtros.GetParams(i).Campo))
            controle->AoAvancar = [this](bool) { Localizar(); };

    auto *botoes = new QVBoxLayout;
    for (const auto &[caption, acao] :
         {std::pair{"&Localizar agora", &TnOrgFraLocalizar::Localizar}, {"&Fechar Consulta", &TnOrgFraLocalizar::FecharConsulta}}) {
        auto *botao = new QPushButton(caption);
        connect(botao, &QPushButton::clicked, this, acao);
        botoes->addWidget(botao);
    }
    botoes->addStretch();
    auto *barra = new QHBoxLayout;
    barra->addWidget(painel, 1);
    barra->addLayout(botoes);
    auto *tudo = new QVBoxLayout(this);
    tudo->setContentsMargins(0, 0, 0, 0);
    tudo->addLayout(barra);
    // The dataset needs its columns before the grid is attached to it.
    CriarColunas();
    tudo->addWidget(resultado = CriarResultado(), 1);
    resultado->hide();
}

TnOrgFraLocalizar::~TnOrgFraLocalizar()
{
    // The handler writes to the memo inside resultado, so it goes before that. The widgets are
    // deleted here because Qt would do it after the dataset and the filters they use are gone.
    ClientDataSet.AfterScroll = nullptr;
    delete painel;
    delete resultado;
    Filtros.DestruirForm();
}

void TnOrgFraLocalizar::Iniciar() { painel->FocarPrimeiro(); }

void TnOrgFraLocalizar::CriarColunas()
{
    for (const auto &coluna : Colunas)
        if (coluna.Produto == Ambos || coluna.Produto == PegarProduto()) {
            TField &campo = ClientDataSet.AddField(coluna.Nome, coluna.Tipo);
            campo.DisplayLabel = coluna.Titulo;
            campo.Visible = *coluna.Titulo;
        }
    ClientDataSet.nLogChanges = false;
    ClientDataSet.CreateDataSet();
}

QWidget *TnOrgFraLocalizar::CriarResultado()
{
    auto *divisao = new QSplitter(Qt::Vertical);
    auto *nDBMemo = new QPlainTextEdit;
    nDBMemo->setReadOnly(true);
    divisao->addWidget(nDBGrid = new TnDBGrid);
    divisao->addWidget(nDBMemo);
    divisao->setSizes({300, 114});
    nDBGrid->SetDataSet(&ClientDataSet, "nOrgFraConGrid");
    nDBGrid->AoEscolher = [this] { nDBGridDblClick(); };
    nDBGrid->OnKeyDown = [this](QKeyEvent &tecla) { return nDBGridKeyDown(tecla); };
    ClientDataSet.AfterScroll = [nDBMemo](TnClientDataSet &linha) { nDBMemo->setPlainText(linha["MensagemTarefa"].AsString()); };
    return divisao;
}

bool TnOrgFraLocalizar::Aceita(const TnCompromisso &compromisso) const
{
    // Which links have a filter depends on CriarControlesDeLinks, so their existence is checked
    // before their value.
    const auto pedido = [this](const char *link) { return Filtros.ParamExists(link) && !Filtros.Campo(link).IsNull(); };
    const auto igual = [&](const char *link) { return compromisso.Custom(link) == Filtros.Campo(link).AsVariant(); };
    const QString texto = Filtros.Param("pProcurar").AsString().trimmed();
    const TDateTime de = Filtros.Param("pDe").AsDate(), ate = Filtros.Param("pAte").AsDate(), dia = compromisso.Start.Data();
    // An empty text is contained in any other and so excludes nothing. The day of the start is
    // compared, both limits included: from the 10th to the 10th finds an appointment at 23:00 on
    // the 10th. A property is matched together with its CODIGOESCRIT.
    return (compromisso.Caption.contains(texto, Qt::CaseInsensitive) || compromisso.Message.contains(texto, Qt::CaseInsensitive))
        && (!pedido("CODIGOCONTATO") || igual("CODIGOCONTATO")) && (!pedido("CODIGOPESSOAFIN") || igual("CODIGOPESSOAFIN"))
        && (!pedido("CODIGOIMOVEL") || (igual("CODIGOESCRIT") && igual("CODIGOIMOVEL"))) && (!de || de <= dia) && (!ate || ate >= dia);
}

void TnOrgFraLocalizar::Incluir(const TnCompromisso &compromisso)
{
    VariantList valores{compromisso.Caption, compromisso.Start, compromisso.Finish, compromisso.ID, compromisso.Message};
    const Variant contato = compromisso.Custom("CODIGOCONTATO"), pessoa = compromisso.Custom("CODIGOPESSOAFIN");
    if (PegarProduto() == Empresarial)
        valores.insert(valores.end(), {contato, PegarValorCampo("CONTATO", "NOMECONTATO", "CODIGOCONTATO = :CODIGO", {contato})});
    else
        valores.insert(valores.end(),
                       {pessoa, PegarValorCampo("PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = :CODIGO", {pessoa}),
                        compromisso.Custom("CODIGOIMOVEL"), DescrImovel(compromisso)});
    ClientDataSet.AppendRecord(valores);
}

void TnOrgFraLocalizar::Localizar()
{
    nOrgFrmCompromisso_U::SetarCodigoEscrit(Filtros); // another one may have been chosen since the bar opened
    // If the panel refuses its entries, the earlier results stay.
    if (!painel->Confirmar())
        return;
    ClientDataSet.EmptyDataSet();
    ClientDataSet.SetIndexFieldNames("TituloTarefa CI");
    for (const TnCompromisso &compromisso : agenda.Eventos())
        if (Aceita(compromisso))
            Incluir(compromisso);
    ClientDataSet.First();
    // Called directly so that the memo is brought up to date even if First() doesn't move the row.
    ClientDataSet.AfterScroll(ClientDataSet);
    resultado->show();
    nDBGrid->setFocus();
}

void TnOrgFraLocalizar::FecharConsulta()
{
    Iniciar();
    ClientDataSet.EmptyDataSet();
    resultado->hide();
}

// Enter goes to the next row, Shift+Enter to the previous one, Ctrl+Enter chooses and Esc closes.
// True tells the grid that the key has been dealt with.
bool TnOrgFraLocalizar::nDBGridKeyDown(const QKeyEvent &tecla)
{
    if (tecla.key() == Qt::Key_Escape)
        FecharConsulta();
    else if (tecla.key() != Qt::Key_Return && tecla.key() != Qt::Key_Enter)
        return false;
    else if (tecla.modifiers() & Qt::ControlModifier)
        nDBGridDblClick();
    else
        ClientDataSet.MoveBy(tecla.modifiers() & Qt::ShiftModifier ? -1 : 1);
    return true;
}

void TnOrgFraLocalizar::nDBGridDblClick()
{
    // The number alone isn't enough, as the occurrences of a series share it; the start tells them
    // apart.
    for (const TnCompromisso &compromisso : agenda.VisibleEvents())
        if (compromisso.ID == ClientDataSet["SeqTarefa"].AsInteger() && compromisso.Start == ClientDataSet["DataHoraInicio"].AsDateTime())
            agenda.IrPara(compromisso);
    // Has to wait until the loop is done, since it empties the dataset whose row is being
    // compared. It also moves the focus to the filters, so AoEscolher comes last to put it where
    // the owner wants it.
    FecharConsulta();
    AoEscolher();
}

}
