/*
 * Shows several consultations of one company as tabs, each tab with a process and a form of its
 * own. Two actions choose which group of tabs is open; a change of group closes the open tabs,
 * builds the new ones and carries over the company typed in the single tab of the first group. The
 * module itself only passes its run on to the form, through a callback that the form sets and
 * withdraws.
 */
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nFrmOferecido.h"
#include <QAction>
#include <QBoxLayout>
#include <QTabWidget>
#include <QToolBar>

namespace nOrgDPConsultaGeral_U {

/// One company on one screen. Each block of it is a consultation of its own, which the person runs.
class TnOrgDPConsultaGeral : public TnDMPowerParam {
public:
    void ValidarDado() override {}
    void Executar() override
    {
        TnDMPowerParam::Executar();
        if (FecharAbas)
            FecharAbas();
    }
    std::function<void()> FecharAbas; ///< for the form
};

N_CLASSE(TnOrgDPConsultaGeral);

/// Shows one group of those consultations at a time, as tabs.
class TnOrgFPConsultaGeral final : public TnFrmVisual {
public:
    explicit TnOrgFPConsultaGeral(TnDM &modulo) : TnFrmVisual(modulo), pgConsultaGeral(new QTabWidget)
    {
        CriarAcao("&Geral", "Cadastro da empresa", "Alt+G", [this] { MostrarAbaGeral(); });
        CriarAcao("&Adm / Fin", "Faturamento, financeiro, custos e contatos", "Alt+A", [this] { MostrarAbasAdmFin(); });
        pgConsultaGeral->setDocumentMode(true);
        Corpo()->setContentsMargins(0, 0, 0, 0);
        Corpo()->addWidget(pgConsultaGeral, 1);
        connect(pgConsultaGeral, &QTabWidget::currentChanged, this, [this] { FocarAba(); });
        static_cast<TnOrgDPConsultaGeral &>(modulo).FecharAbas = [this] { FecharAbas(); };
    }
    ~TnOrgFPConsultaGeral() override
    {
        // The callback holds a pointer to this form, so it is withdrawn before the form goes.
        static_cast<TnOrgDPConsultaGeral &>(Modulo()).FecharAbas = nullptr;
        FecharAbas();
    }

    void Iniciar() override
    {
        Executar([this] { MostrarAbaGeral(); });
    }
    bool PodeFechar() override
    {
        return std::ranges::all_of(abas, [](const TnAbaConsulta &aba) { return aba.Form->PodeFechar(); });
    }
    /// It begins again with the company that is chosen now.
    void SelecaoMudou() override { Iniciar(); }
    QSize sizeHint() const override { return {971, 600}; }

private:
    struct TnAbaConsulta {
        // Members are destroyed in reverse order, so the form goes before the process it was built
        // on.
        TnDMPtr<TnDMPowerParam> Processo;
        std::unique_ptr<TnFrmVisual> Form;
    };

    void MostrarAbaGeral() { Mostrar({"TnOrgDPConsultaGeralEmpresa"}, {}); }

    void MostrarAbasAdmFin()
    {
        Variant empresa;
        // Read before Mostrar, which destroys this process. With four tabs open, or none, the
        // company stays null and the new tabs start without it.
        if (abas.size() == 1 && abas[0].Form->ConfirmarDigitacao())
            empresa = abas[0].Processo->PegarValor("pCodigoEmpresa");
        Mostrar({"TnOrgDPConsultaGeralFaturamento", "TnOrgDPConsultaGeralFinanceiro", "TnOrgDPConsultaGeralCustos",
                 "TnOrgDPConsultaGeralHistCont"},
                empresa);
    }

    void Mostrar(const QStringList &classes, const Variant &empresa)
    {
        if (!PodeFechar())
            return;
        FecharAbas();
        for (const QString &classe : classes)
            Executar([&] { AbrirAbaConsulta(classe, empresa); }); // one that fails doesn't keep the others away
        FocarAba();
    }

    void AbrirAbaConsulta(const QString &classe, const Variant &empresa)
    {
        TnAbaConsulta aba{ExigirDMNovo<TnDMPowerParam>(classe)};
        aba.Form = CriarFrm(*aba.Processo);
        // Set before addTab, because the first page added becomes current at once and FocarAba
        // then starts it.
        if (!empresa.IsNull())
            aba.Processo->Param("pCodigoEmpresa") = empresa;
        aba.Form->setObjectName("tab" + classe.mid(1));
        const QString caption = aba.Form->windowTitle();
        // Keeps what follows the first colon, so "X: Custos" gives "Custos". Without a colon
        // indexOf returns -1 and the whole title stays.
        pgConsultaGeral->addTab(aba.Form.get(), caption.mid(caption.indexOf(':') + 1).trimmed());
        abas.push_back(std::move(aba));
    }

    void FecharAbas()
    {
        // Otherwise each removed page could make the next one current, and FocarAba would start a
        // form that is about to be destroyed.
        const QSignalBlocker calado(pgConsultaGeral);
        // This only takes the pages out; the forms are deleted by their owners in abas.
        pgConsultaGeral->clear();
        abas.clear();
    }

    void FocarAba() const
    {
        if (QWidget *form = pgConsultaGeral->currentWidget())
            static_cast<TnFrmVisual *>(form)->Iniciar();
    }

    QTabWidget *pgConsultaGeral;
    std::vector<TnAbaConsulta> abas;
};

const TnFrmOferecido<TnOrgFPConsultaGeral> oferta("TnOrgFPConsultaGeral");

}
