// The window of the key exchange: below the origin's rows, how they are related and the destination's rows.
#include "nDBGrid.h"
#include "nFraControle.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nZovDPTrocarChavePrimariaTabela_U.h"
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QRadioButton>
#include <QSplitter>
#include <QTabWidget>

namespace nZovDPTrocarChavePrimariaTabela_U {
namespace {

using TnTroca = TnZovDPTrocarChavePrimariaTabela;

class TnFraTrocarChavePrimariaTabela : public QWidget {
public:
    explicit TnFraTrocarChavePrimariaTabela(TnTroca &troca) : troca(troca)
    {
        auto *arranjo = new QGridLayout(this);
        auto *rotulo = new QLabel("Campos para &Relacionamento:");
        rotulo->setBuddy(campos);
        arranjo->addWidget(rotulo, 0, 0);
        arranjo->addWidget(campos, 1, 0, 3, 1);
        arranjo->addWidget(CriarFiltros(), 0, 1, 2, 1);
        arranjo->addWidget(CriarCodigos(), 2, 1);
        arranjo->setRowStretch(3, 1);
        connect(campos, &QListWidget::itemChanged, this, [this] { LerCampos(); });
    }

    void Mostrar()
    {
        const QSignalBlocker calada(campos);
        campos->clear();
        for (const QString &coluna : troca.CamposMostrados)
            (new QListWidgetItem(coluna, campos))->setCheckState(troca.CamposRelacionamento.contains(coluna) ? Qt::Checked : Qt::Unchecked);
        maximo->setText(troca.Maximo);
    }

private:
    QWidget *CriarFiltros()
    {
        auto *grupo = new QGroupBox("&Filtrar grade destino como:");
        auto *arranjo = new QVBoxLayout(grupo);
        for (int i = 0; const char *nome : {"Nenhum", "Relacionamento", "Campos Relacionamento", "Campos selecionado"}) {
            const auto filtro = TnTroca::TnFiltroDestino(i++);
            auto *botao = new QRadioButton(nome);
            botao->setChecked(filtro == troca.FiltroDestino);
            arranjo->addWidget(botao);
            connect(botao, &QRadioButton::clicked, this, [this, filtro] {
                troca.FiltroDestino = filtro;
                troca.FiltrarDestino();
            });
        }
        return grupo;
    }

    QWidget *CriarCodigos()
    {
        auto *grupo = new QGroupBox("Conf&iguração códigos novos");
        auto *arranjo = new QFormLayout(grupo);
        auto *intervalo = new QLineEdit(troca.IntervaloVago);
        arranjo->addRow("Máximo", maximo);
        arranjo->addRow("Intervalo Vago", intervalo);
        connect(maximo, &QLineEdit::textEdited, this, [this](const QString &texto) { troca.Maximo = texto; });
        connect(intervalo, &QLineEdit::textEdited, this, [this](const QString &texto) { troca.IntervaloVago = texto; });
        return grupo;
    }

    void LerCampos()
    {
        troca.CamposRelacionamento.clear();
        for (int i = 0; i < campos->count(); ++i)
            if (campos->item(i)->checkState() == Qt::Checked)
                troca.CamposRelacionamento << campos->item(i)->text();
        troca.FiltrarDestino();
    }

    TnTroca &troca;
    QListWidget *campos = new QListWidget;
    QLineEdit *maximo = new QLineEdit;
};

class TnFrmTrocarChavePrimariaTabela : public TnFrmPowerParam {
public:
    explicit TnFrmTrocarChavePrimariaTabela(TnDM &modulo)
        : TnFrmPowerParam(modulo), troca(dynamic_cast<TnTroca &>(modulo)), origem(Grid(troca.nDBGrid)),
          lado(new TnFraTrocarChavePrimariaTabela(troca))
    {
        Arrumar();
        destino->AoEscolher = [this] {
            if (ConfirmarDigitacao())
                Executar([this] { troca.Relacionar(troca.cdsDestino); });
        };
        troca.CampoSelecionado = [this] { return origem->SelectedField(); };
        origem->OnColExit = [this](TField &) { QTimer::singleShot(0, this, [this] { troca.FiltrarDestino(); }); };
        troca.AoCarregar = [this](bool carregados) { Ligar(carregados); };
        Ligar(troca.cdsDestino.Active());
    }
    ~TnFrmTrocarChavePrimariaTabela() override
    {
        troca.CampoSelecionado = nullptr;
        troca.AoCarregar = nullptr;
    }

private:
    void Arrumar()
    {
        auto *abas = findChild<QTabWidget *>();
        auto *metades = new QSplitter(Qt::Vertical), *baixo = new QSplitter;
        delete Corpo()->replaceWidget(abas, metades);
        Corpo()->setStretchFactor(metades, 1);
        metades->addWidget(abas);
        metades->addWidget(baixo);
        metades->setSizes({1000, 1000});
        baixo->addWidget(lado);
        baixo->addWidget(destino);
        baixo->setStretchFactor(1, 1);
        baixo->setVisible(abas->currentWidget() == origem);
        connect(abas, &QTabWidget::currentChanged, baixo,
                [abas, baixo](int posicao) { baixo->setVisible(posicao > 0 && abas->count() > 1); });
    }

    void Ligar(bool sim)
    {
        // The editor of a cell that was closed a moment ago would outlive its field.
        for (QObject *filho : QObjectList(origem->viewport()->children()))
            if (!sim && dynamic_cast<TnFraControle *>(filho))
                delete filho;
        origem->SetDataSet(sim ? &troca.nClientDataSet : nullptr, troca.ClassName());
        destino->SetDataSet(sim ? &troca.cdsDestino : nullptr, troca.ClassName() + "Destino");
        lado->Mostrar();
    }

    TnTroca &troca;
    TnDBGrid *origem, *destino = new TnDBGrid;
    TnFraTrocarChavePrimariaTabela *lado;
};

const TnFrmOferecido<TnFrmTrocarChavePrimariaTabela> oferta("TnFrmTrocarChavePrimariaTabela");

}
}
