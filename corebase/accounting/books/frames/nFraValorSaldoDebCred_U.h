#pragma once
#include "nDMClientDataSet.h"
#include <QWidget>

class QLabel;
class QLineEdit;
class QTabWidget;
class TnDBGrid;

namespace nFraValorSaldoDebCred_U {

/// Tabs below the entries' form: standard entries, days and transactions whose debits differ from their credits, and the
/// user's last entries. Set the members, and call Mostrar whenever they or the rows have changed. Enter or a double click
/// on a row leads to its entry.
class TnFraValorSaldoDebCred : public QWidget {
public:
    explicit TnFraValorSaldoDebCred(QWidget *pai = nullptr);

    // The datasets must outlive the frame.
    TnClientDataSet *nDatasource = nullptr, *nDatasourceTrans = nullptr, *nDatasourceList = nullptr, *nDatasourceLctoProg = nullptr;
    TnClientDataSet *cdsLctoCtb = nullptr; ///< the form's entries
    TnModoFetch ModoFetch = nmfNormal;
    int64_t CodigoEmpresa = 0;
    TDateTime DataIniSelecao, DataFimSelecao;
    bool OptanteSPED = false, ExibirDiferencas = false, ExibirUltimosLancamentos = false, LctoProg = false;
    std::function<void()> OnDoubleClickGridLcto; ///< ChaveLctoCtb has the entry then
    int64_t ChaveLctoCtb() const { return chave; }

    /// It is hidden while it has nothing to show.
    void Mostrar();
    void TornaFrameVisivel() { show(); }
    void TornaFrameInvisivel() { hide(); }
    void PageUltimosLancamentosSelect();
    /// Unless the keys are here, the form's entry is the one that is marked, or none: nobody takes the row that was clicked for it.
    void MarcarLancamento();
    /// Leads to the row's entry when the keys are on one that the form doesn't show. Else false.
    bool Escolher();
    /// Opens or closes the search in the standard entries.
    void AlternarPesquisa();

private:
    enum TnAba { Programados, Periodo, Transacao, Ultimos };
    void IrParaTransacao();
    void Pesquisar(const QString &texto);

    QTabWidget *abas;
    std::array<TnDBGrid *, 4> grades;
    std::array<QLabel *, 4> totais{};
    QLineEdit *pesquisa;
    int64_t chave = 0;
};

/// The percentage that is registered for a cost centre.
class TnCtbFraPercentCentrCusto : public QWidget {
public:
    explicit TnCtbFraPercentCentrCusto(QWidget *pai = nullptr);
    void SetarTextEdit(double percentual);
    void LimparEdit();
    void TornarFrameVisivel() { show(); }
    void TornarFrameInvisivel() { hide(); }

private:
    QLineEdit *edit;
};

}
