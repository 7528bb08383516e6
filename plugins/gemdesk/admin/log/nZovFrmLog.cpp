// The forms of the logs: those of their processes, with more to read below the grid.
#include "nDBGrid.h"
#include "nEstilo.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nZovDPConsultaLog_U.h"
#include <QLabel>
#include <QPlainTextEdit>
#include <QSplitter>
#include <QTabWidget>
#include <QVBoxLayout>

namespace {

/// Shows a long text of the current row.
class TnTextoDoCampo final : public QPlainTextEdit, TnObservadorDados {
public:
    explicit TnTextoDoCampo(TField &campo) : campo(campo)
    {
        setReadOnly(true);
        setTabChangesFocus(true);
        setLineWrapMode(NoWrap);
        campo.DataSet().Observar(this);
        Mostrar();
    }
    ~TnTextoDoCampo() override { campo.DataSet().DeixarDeObservar(this); }

private:
    void DadosMudaram(TnClientDataSet &) override { Mostrar(); }
    void RegistroMudou(TnClientDataSet &) override { Mostrar(); }
    void Mostrar() { setPlainText(campo.AsString()); }

    TField &campo;
};

class TnFrmConsultaLog final : public TnFrmPowerParam {
public:
    explicit TnFrmConsultaLog(TnDM &modulo) : TnFrmPowerParam(modulo)
    {
        auto &consulta = static_cast<nZovDPConsultaLog_U::TnZovDPConsultaLog &>(modulo);
        auto *paginas = findChild<QTabWidget *>({}, Qt::FindDirectChildrenOnly);
        paginas->setTabText(0, "Parâmetros ( &1 )");
        auto *detalhes = new QTabWidget;
        detalhes->setDocumentMode(true);
        detalhes->addTab(new TnTextoDoCampo(consulta.nClientDataSetLog["Texto"]), "Dados ( &3 )");
        detalhes->addTab(Lista(consulta.nClientDataSetParam, "Parametros"), "Parâmetros ( &4 )");
        detalhes->addTab(Lista(consulta.Totais, "Totais"), "Total por Nome Interno ( &5 )");

        auto *divisao = new QSplitter(Qt::Vertical);
        divisao->setChildrenCollapsible(false);
        divisao->addWidget(paginas);
        divisao->addWidget(detalhes);
        divisao->setStretchFactor(0, 1);
        divisao->setSizes({300, 300});
        Corpo()->addWidget(divisao, 1);
        detalhes->hide();
        connect(paginas, &QTabWidget::currentChanged, detalhes, [detalhes](int pagina) { detalhes->setVisible(pagina > 0); });
    }

private:
    TnDBGrid *Lista(TnClientDataSet &dados, const char *nome) const
    {
        auto *grid = new TnDBGrid;
        grid->PodeOrdenar = nome != QString("Parametros"); // their order ties them to the execution
        grid->SetDataSet(&dados, Modulo().ClassName() + nome);
        return grid;
    }
};

class TnFrmLogImportacoes final : public TnFrmPowerParam {
public:
    explicit TnFrmLogImportacoes(TnDM &modulo) : TnFrmPowerParam(modulo)
    {
        auto *divisao = findChild<QSplitter *>({}, Qt::FindDirectChildrenOnly);
        divisao->addWidget(new TnTextoDoCampo(static_cast<TnDMPowerParamGrid &>(modulo).nClientDataSet["Conteudo"]));
        divisao->setSizes({0, 200, 400});
    }
};

/// The warning is all that it has to show.
class TnFrmManutencaoLog final : public TnFrmPowerParam {
public:
    explicit TnFrmManutencaoLog(TnDM &modulo) : TnFrmPowerParam(modulo)
    {
        auto *aviso = findChild<QLabel *>({}, Qt::FindDirectChildrenOnly);
        QPalette tinta = aviso->palette();
        tinta.setColor(QPalette::WindowText, Estilo::Erro);
        aviso->setPalette(tinta);
        aviso->setAlignment(Qt::AlignCenter);
        Corpo()->setStretchFactor(aviso, 2);
    }
    void Iniciar() override { setFocus(); } // its keys work though it has no control
};

const TnFrmOferecido<TnFrmConsultaLog> consulta("TnFrmConsultaLog");
const TnFrmOferecido<TnFrmLogImportacoes> importacoes("TnFrmLogImportacoes");
const TnFrmOferecido<TnFrmManutencaoLog> manutencao("TnFrmManutencaoLog");

}
