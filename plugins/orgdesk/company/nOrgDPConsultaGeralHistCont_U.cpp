/*
 * Lists the contacts of a company that have a history and shows the text of the chosen ones beside
 * the grid. The data module fills the list and composes the text; the form decides when to ask for
 * it. Each painting of the grid queues a call to Mostrar, which collects the selected contacts and
 * has MontarDetalhe run only if they differ from those last shown. A new execution clears that
 * memory, so that the text is read again.
 */
#include "nDBGrid.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nPainelCampos.h"
#include "nRTF.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QEvent>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QSplitter>
#include <QTabWidget>

namespace nOrgDPConsultaGeralHistCont_U {

/// The contacts of a company that have a history, and what was said with them.
class TnOrgDPConsultaGeralHistCont : public TnDMPowerParamGrid {
public:
    TnOrgDPConsultaGeralHistCont() { nDBGrid.MultiSelecao = true; }

    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        nClientDataSet.EmptyDataSet();
        // The exists clause lists a contact once however many histories it has, where a join would
        // repeat it.
        CopyDataCDS(*ExecutarSQL("select C.CODIGOCONTATO, C.NOMECONTATO from CONTATO C where C.CODIGOEMPRESA = :pCodigoEmpresa and exists "
                                 "(select 1 from CONTATOHISTORICO CH where CH.CODIGOCONTATO = C.CODIGOCONTATO) order by C.NOMECONTATO",
                                 {Param("pCodigoEmpresa").AsInteger()}),
                    nClientDataSet);
        nClientDataSet.First();
    }

    /// The newest first.
    static QString MontarDetalhe(const std::vector<int64_t> &contatos)
    {
        // Without contacts there is nothing to filter by, so no statement is run and the text is
        // empty.
        if (contatos.empty())
            return {};
        const auto historicos = ExecutarSQL(
            "select CH.DATAHORACONTATO, CH.CODIGOCONTATO, C.NOMECONTATO, CH.CODIGOFORMACONTATO, CF.DESCRFORMACONTATO, CH.CODIGOTIPOCONTATO, "
            "CT.DESCRTIPOCONTATO, CH.CODIGOUSUARIO, U.NOMEUSUARIOCOMPL, CH.DETALHCONTATO from CONTATOHISTORICO CH "
            "join CONTATO C on CH.CODIGOCONTATO = C.CODIGOCONTATO join CONTATOTIPO CT on CH.CODIGOTIPOCONTATO = CT.CODIGOTIPOCONTATO "
            "left join CONTATOFORMA CF on CH.CODIGOFORMACONTATO = CF.CODIGOFORMACONTATO left join USUARIO U on CH.CODIGOUSUARIO = U.CODIGOUSUARIO "
            "where "
            + FilterInterval("CH.CODIGOCONTATO", MontarInclusao(contatos)) + " order by CH.DATAHORACONTATO desc");
        TnClientDataSet &h = *historicos;
        // Gives one titled line, such as "Tipo Contato: 3 - Visita", or nothing when the code is
        // null, as the form of contact and the user may be.
        const auto linha = [&](const QString &titulo, const char *codigo, const char *nome) {
            return h[codigo].IsNull() ? QString() : titulo + h[codigo].AsString() + " - " + h[nome].AsString() + "\r\n";
        };
        QString texto;
        // The contact is named only when several are shown together, since their histories are
        // mixed by date. The details are stored as RTF and converted to plain text for the box.
        for (; !h.Eof(); h.Next())
            texto += FormatDateTime("dd/mm/yyyy hh:nn:ss", h["DATAHORACONTATO"].AsDateTime()) + "\r\n"
                + (contatos.size() > 1 ? linha("Contato: ", "CODIGOCONTATO", "NOMECONTATO") : QString())
                + linha("Forma Contato: ", "CODIGOFORMACONTATO", "DESCRFORMACONTATO")
                + linha("Tipo Contato: ", "CODIGOTIPOCONTATO", "DESCRTIPOCONTATO") + linha("Usuário: ", "CODIGOUSUARIO", "NOMEUSUARIOCOMPL")
                + "\r\n" + RTFToTXT(h["DETALHCONTATO"].AsString()) + "\r\n\r\n\r\n";
        return texto;
    }
};

N_CLASSE(TnOrgDPConsultaGeralHistCont);

/// The text follows the ticked contacts or, without any, the current one.
class TnOrgFPConsultaGeralHistCont final : public TnFrmPowerParam {
public:
    // The module must be a TnOrgDPConsultaGeralHistCont, as the cast does not check it. The grid
    // is taken from processo, so processo has to stay declared before grid.
    explicit TnOrgFPConsultaGeralHistCont(TnDM &modulo)
        : TnFrmPowerParam(modulo), processo(static_cast<TnOrgDPConsultaGeralHistCont &>(modulo)), grid(*Grid(processo.nDBGrid)),
          detalhe(new QPlainTextEdit)
    {
        detalhe->setReadOnly(true);
        detalhe->setToolTip("Detalhe Contato");
        // Relies on the parameters standing directly in a splitter. The new page goes in at the
        // end, and the stretch factor for index 2 and the three sizes count on two parts being
        // there already.
        auto *partes = static_cast<QSplitter *>(Parametros().parentWidget());
        auto *pagina = new QTabWidget;
        pagina->setFocusPolicy(Qt::NoFocus);
        pagina->addTab(detalhe, "Históricos do Contato");
        partes->addWidget(pagina);
        partes->setStretchFactor(2, 2);
        partes->setSizes({Parametros().sizeHint().height(), 700, 1400});
        for (const auto &[tecla, passo] :
             {std::pair{"Ctrl+Up", QScrollBar::SliderSingleStepSub}, {"Ctrl+Down", QScrollBar::SliderSingleStepAdd}}) {
            QAction *rolar =
                addAction({}, QKeySequence(tecla), this, [this, passo] { detalhe->verticalScrollBar()->triggerAction(passo); });
            // The keys work while the focus is anywhere inside this form, so the text can be
            // scrolled without leaving the grid.
            rolar->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        }
        // The same contacts may have new histories after an execution; an empty optional differs
        // from every list, even an empty one, and so forces the text to be built again.
        processo.DepoisExecutar = [this] { mostrados.reset(); };
        grid.viewport()->installEventFilter(this);
    }
    // The callback holds a pointer to this form, so it is removed before the module could call it
    // on a destroyed one.
    ~TnOrgFPConsultaGeralHistCont() override { processo.DepoisExecutar = nullptr; }

protected:
    /// Whatever changes the choice has the grid painted.
    bool eventFilter(QObject *, QEvent *evento) override
    {
        // The call is queued so that the statement and the change of text happen after the
        // painting and not in the middle of it. Returning false lets the grid paint as usual.
        if (evento->type() == QEvent::Paint)
            QMetaObject::invokeMethod(this, [this] { Executar([this] { Mostrar(); }); }, Qt::QueuedConnection);
        return false;
    }

private:
    void Mostrar()
    {
        // A cloned cursor shares the rows but has its own position, so going through the bookmarks
        // does not move the grid's current row. A bookmark that is no longer found is skipped.
        TnClientDataSet linhas;
        linhas.CloneCursor(processo.nClientDataSet);
        std::vector<int64_t> contatos;
        for (const auto marca : grid.Selecionados())
            if (linhas.GotoBookmark(marca))
                contatos.push_back(linhas["CODIGOCONTATO"].AsInteger());
        // Stores the new choice and compares the old one with it. This keeps the frequent repaints
        // cheap, since an unchanged choice runs no statement and leaves the scroll position of the
        // text alone.
        if (std::exchange(mostrados, contatos) != contatos)
            detalhe->setPlainText(processo.MontarDetalhe(contatos));
    }

    TnOrgDPConsultaGeralHistCont &processo;
    TnDBGrid &grid;
    QPlainTextEdit *detalhe;
    // Without a value, nothing has been shown since the last execution; an empty list means that
    // no contact was chosen.
    std::optional<std::vector<int64_t>> mostrados;
};

const TnFrmOferecido<TnOrgFPConsultaGeralHistCont> oferta("TnOrgFPConsultaGeralHistCont");

}
