/*
 * Keeps four grids in step with the datasets that the owner sets, and leads from a row to its
 * entry. A TnAba value is at once the index of the page, of its grid and of its label, so their
 * orders have to agree. Mostrar binds the datasets, chooses the tabs to be seen and has the form's
 * entry marked; before its first call the grids have no data from here. A row of the standard or
 * last entries goes out through chave and OnDoubleClickGridLcto, while a transaction is looked up
 * directly in cdsLctoCtb.
 */
#include "nFraValorSaldoDebCred_U.h"
#include "nAbas.h"
#include "nCtbRotinas.h"
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nUtil.h"
#include <QBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QTabWidget>

namespace nFraValorSaldoDebCred_U {

TnFraValorSaldoDebCred::TnFraValorSaldoDebCred(QWidget *pai) : QWidget(pai), abas(new QTabWidget), pesquisa(new QLineEdit)
{
    setMinimumHeight(50);
    auto *tudo = new QVBoxLayout(this);
    tudo->setContentsMargins(0, 0, 0, 0);
    tudo->addWidget(abas);
    abas->setDocumentMode(true);
    // Listed in the order of TnAba, because addTab numbers the pages as they come.
    for (const auto &[aba, caption] : {std::pair(Programados, "Lançamentos Programados"),
                                       {Periodo, "Diferenças no período"},
                                       {Transacao, "Diferenças por transação"},
                                       {Ultimos, "Últimos Lançamentos"}}) {
        auto *pagina = new QWidget;
        auto *coluna = new QVBoxLayout(pagina);
        coluna->setContentsMargins(0, 4, 0, 0);
        if (aba == Programados)
            coluna->addWidget(pesquisa);
        // The other two tabs have no label, and their place in totais stays null.
        if (aba == Periodo || aba == Transacao)
            coluna->addWidget(totais[aba] = new QLabel);
        coluna->addWidget(grades[aba] = new TnDBGrid);
        abas->addTab(pagina, caption);
    }
    pesquisa->hide();
    pesquisa->setPlaceholderText("Pesquisar...");
    connect(pesquisa, &QLineEdit::textChanged, this, &TnFraValorSaldoDebCred::Pesquisar);
    grades[Transacao]->AoEscolher = [this] { IrParaTransacao(); };
    for (TnDBGrid *grade : {grades[Programados], grades[Ultimos]})
        grade->AoEscolher = [this, grade] {
            // Stored before the call, so that the handler can read ChaveLctoCtb.
            chave = grade->DataSet()->FieldByName("CHAVELCTOCTB").AsInteger();
            if (OnDoubleClickGridLcto)
                OnDoubleClickGridLcto();
        };
}

void TnFraValorSaldoDebCred::Mostrar()
{
    // In the order of TnAba. Without OptanteSPED the transactions' grid gets no dataset, even if
    // one is set.
    const std::array dados{nDatasourceLctoProg, nDatasource, OptanteSPED ? nDatasourceTrans : nullptr, nDatasourceList};
    // A dataset that is missing or closed counts as having no rows.
    const auto linhas = [&](TnAba aba) { return dados[aba] && dados[aba]->Active() ? dados[aba]->RecordCount() : 0; };
    const bool periodo = ExibirDiferencas && linhas(Periodo) > 0;
    // The transactions' tab also shows when only the days differ: with 3 days and 0 transactions
    // both tabs are there, the second with a total of 0.
    const std::array visiveis{LctoProg, periodo, ExibirDiferencas && OptanteSPED && (periodo || linhas(Transacao) > 0),
                              ExibirUltimosLancamentos};
    int novidade = -1;
    // Goes from the last tab to the first, so that novidade ends as the leftmost one to be seen.
    // With Periodo and Ultimos visible it is 3 and then 1; with none it stays -1 and the frame
    // hides.
    for (const TnAba aba : {Ultimos, Transacao, Periodo, Programados}) {
        if (grades[aba]->DataSet() != dados[aba])
            grades[aba]->SetDataSet(dados[aba], QString("TnFraValorSaldoDebCred%1").arg(aba));
        if (totais[aba])
            totais[aba]->setText(QString("Diferenças entre Débito/Crédito — Total Diferenças: %1").arg(linhas(aba)));
        MostrarAba(*abas, aba, visiveis[aba]);
        if (visiveis[aba])
            novidade = aba;
    }
    if (!isAncestorOf(window()->focusWidget())) // nobody is led away from the tab that they are reading
        abas->setCurrentIndex(novidade);
    setVisible(novidade >= 0);
    // Comes after the binding, since it searches the datasets that the grids have by now.
    MarcarLancamento();
}

void TnFraValorSaldoDebCred::MarcarLancamento()
{
    if (!cdsLctoCtb || !cdsLctoCtb->Active() || isAncestorOf(window()->focusWidget()))
        return;
    for (TnDBGrid *grade : {grades[Programados], grades[Ultimos]})
        if (TnClientDataSet *linhas = grade->DataSet()) {
            // Locate stands last because it moves the grid's row. While an entry is being
            // inserted, or when there are none, it isn't called and the mark goes.
            grade->MarcarSemTeclas = cdsLctoCtb->State() != dsInsert && !cdsLctoCtb->IsEmpty()
                && linhas->Locate("CHAVELCTOCTB", cdsLctoCtb->FieldByName("CHAVELCTOCTB").AsVariant());
            // The mark can change while the row stays, so the repaint is asked for here.
            grade->viewport()->update();
        }
}

bool TnFraValorSaldoDebCred::Escolher()
{
    // The focus is tested first, so only the dataset of the grid with the keys is touched. That
    // grid must have one, and cdsLctoCtb must be set.
    for (const TnDBGrid *grade : {grades[Programados], grades[Ultimos]})
        if (grade->hasFocus() && !grade->DataSet()->IsEmpty()
            && grade->DataSet()->FieldByName("CHAVELCTOCTB").AsInteger() != cdsLctoCtb->FieldByName("CHAVELCTOCTB").AsInteger()) {
            // The same handler as for a double click, so chave and the callback follow the same
            // path.
            grade->AoEscolher();
            return true;
        }
    return false;
}

void TnFraValorSaldoDebCred::PageUltimosLancamentosSelect()
{
    if (!ExibirUltimosLancamentos)
        return;
    abas->setCurrentIndex(Ultimos);
    grades[Ultimos]->setFocus();
}

void TnFraValorSaldoDebCred::AlternarPesquisa()
{
    if (!LctoProg)
        return;
    abas->setCurrentIndex(Programados);
    // Clearing a text that was there fires textChanged, and Pesquisar then lifts the filter. So
    // the search opens and closes with all the rows shown.
    pesquisa->clear();
    // isHidden tells whether the field itself was hidden, whatever its parents do; isVisible would
    // also be false on a page that isn't shown.
    pesquisa->setVisible(pesquisa->isHidden());
    (pesquisa->isHidden() ? static_cast<QWidget *>(grades[Programados]) : pesquisa)->setFocus();
}

void TnFraValorSaldoDebCred::Pesquisar(const QString &texto)
{
    if (!nDatasourceLctoProg)
        return;
    // Off while the condition is exchanged, and on again only if there is a text to look for.
    nDatasourceLctoProg->SetFiltered(false);
    // The text is captured by value because the condition outlives this call. A row stays if one
    // of its visible fields contains the text.
    nDatasourceLctoProg->OnFilterRecord = [texto](TnClientDataSet &linha) {
        for (int i = 0; i < linha.FieldCount(); ++i)
            if (linha.Fields(i).Visible && linha.Fields(i).Contem(texto))
                return true;
        return false;
    };
    nDatasourceLctoProg->SetFiltered(!texto.isEmpty());
}

void TnFraValorSaldoDebCred::IrParaTransacao()
{
    const TField *campo = nDatasourceTrans ? nDatasourceTrans->FindField("TRANSCTB") : nullptr;
    // A row without a transaction has 0 here, and there is nothing to look for.
    if (!cdsLctoCtb || !campo || campo->AsInteger() == 0)
        return;
    if (cdsLctoCtb->Editando())
        return nShowMessage("O lançamento encontra-se em modo de Inserção/Edição, salve-o antes de efetuar uma nova busca.");
    const int64_t transacao = campo->AsInteger();
    // Only nmfDemanda needs a condition with the company, the transaction and the period; the
    // other modes pass an empty one.
    const QString condicao =
        ModoFetch == nmfDemanda ? nCtbRotinas::FiltroTransacao(CodigoEmpresa, transacao, DataIniSelecao, DataFimSelecao) : QString();
    if (!nCtbRotinas::LocalizarTransacaoDM(*cdsLctoCtb, CodigoEmpresa, transacao, condicao))
        nShowMessage(nCtbRotinas::LancamentoNaoEncontrado);
}

TnCtbFraPercentCentrCusto::TnCtbFraPercentCentrCusto(QWidget *pai) : QWidget(pai), edit(new QLineEdit)
{
    auto *linha = new QHBoxLayout(this);
    linha->setContentsMargins(0, 0, 0, 0);
    linha->addWidget(new QLabel("Percentual cadastrado"));
    linha->addWidget(edit);
    edit->setReadOnly(true);
    edit->setAlignment(Qt::AlignRight);
}

void TnCtbFraPercentCentrCusto::SetarTextEdit(double percentual) { edit->setText(FormatFloat("###,##0.00", percentual)); }
void TnCtbFraPercentCentrCusto::LimparEdit() { edit->clear(); }

}
