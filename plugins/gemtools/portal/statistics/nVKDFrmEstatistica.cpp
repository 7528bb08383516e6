/*
 * Lays out three grids over the module's tables, each with a list to choose which table it shows.
 * CriarLugar builds a grid's place and switches its table; Ligar then adjusts the filters and the
 * memo to the tables now on show. The form observes the reports and the inconsistencies, so a move
 * or change in either runs Ligar again. The filters are set on the module's own datasets and
 * therefore apply to every grid that shows them.
 */
#include "nDBGrid.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nVKDDPEstatistica_U.h"
#include <QComboBox>
#include <QPlainTextEdit>
#include <QSplitter>
#include <QVBoxLayout>

using namespace nVKDDPEstatistica_U;

namespace {

/// The reports, their details below and the figures beside them. Each of the three grids can show any of the tables.
class TnVKDFrmEstatistica final : public TnFrmPowerParam, private TnObservadorDados {
public:
    explicit TnVKDFrmEstatistica(TnDM &modulo) : TnFrmPowerParam(modulo), processo(static_cast<TnVKDDPEstatistica &>(modulo))
    {
        auto *tudo = new QSplitter(Qt::Vertical), *acima = new QSplitter;
        InserirResultado(tudo);
        tudo->addWidget(acima);
        acima->addWidget(CriarLugar(processo.nDBGrid, *Grid(processo.nDBGrid)));
        acima->addWidget(CriarLugar(numeros, *CriarGrid(numeros), memo));
        tudo->addWidget(CriarLugar(detalhes, *CriarGrid(detalhes)));
        // The splitter scales these to the space it has, which gives the upper part two thirds.
        tudo->setSizes({2000, 1000});
        memo->setReadOnly(true);
        memo->setTabChangesFocus(true);
        for (TnClientDataSet *tabela : {&processo.nClientDataSet, &processo.Inconsistencias})
            tabela->Observar(this);
        Ligar();
    }
    ~TnVKDFrmEstatistica() override
    {
        // The module's tables and grid can outlive the form, so they must not keep the form as an
        // observer or a table chosen here.
        for (TnClientDataSet *tabela : {&processo.nClientDataSet, &processo.Inconsistencias})
            tabela->DeixarDeObservar(this);
        processo.nDBGrid.DataSet = &processo.nClientDataSet;
    }

private:
    QWidget *CriarLugar(TnGrade &grade, TnDBGrid &grid, QWidget *abaixo = nullptr)
    {
        const std::vector tabelas{&processo.nClientDataSet, &processo.Informacao,      &processo.Estatisticas,
                                  &processo.PorCliente,     &processo.Inconsistencias, &processo.Ignorados};
        auto *escolha = new QComboBox;
        for (const TnClientDataSet *tabela : tabelas)
            escolha->addItem(tabela->Caption);
        escolha->setCurrentText(grade.DataSet->Caption);
        // Only the two tables that the person fills accept new rows, and the others are read-only.
        // The name passed to the grid differs for each table.
        const auto mostrar = [this, &grade, &grid](TnClientDataSet *tabela) {
            grade.Incluir = tabela == &processo.Inconsistencias || tabela == &processo.Ignorados;
            grade.ReadOnly = !grade.Incluir || !grid.Editores.Criar;
            grid.SetDataSet(grade.DataSet = tabela, processo.ClassName() + tabela->Caption);
        };
        // Asks at the moment of editing, because ReadOnly changes with the chosen table.
        if (grid.Editores.Criar)
            grid.Editores.PodeAlterar = [&grade](const TField &) { return !grade.ReadOnly; };
        mostrar(grade.DataSet);
        // Connected after the initial choice is set, so building the form doesn't trigger it.
        connect(escolha, &QComboBox::currentIndexChanged, this, [this, mostrar, tabelas](int qual) {
            mostrar(tabelas[size_t(qual)]);
            Ligar();
        });
        auto *lugar = new QWidget;
        auto *coluna = new QVBoxLayout(lugar);
        coluna->setContentsMargins(0, 0, 0, 0);
        for (QWidget *parte : {static_cast<QWidget *>(escolha), static_cast<QWidget *>(&grid), abaixo})
            if (parte)
                coluna->addWidget(parte);
        return lugar;
    }

    void RegistroMudou(TnClientDataSet &) override { Ligar(); }
    void DadosMudaram(TnClientDataSet &) override { Ligar(); }

    /// The reports follow an inconsistency that is shown, and the values by client the current report.
    void Ligar()
    {
        // Only the grid on the right decides about the inconsistencies, and only the lower one
        // about the values by client. The reports are filtered first, as that can change the
        // current report that the second call reads.
        const bool inconsistencias = numeros.DataSet == &processo.Inconsistencias;
        memo->setVisible(inconsistencias);
        memo->setPlainText(processo.Inconsistencias["Descricao"].AsString());
        Seguir(processo.nClientDataSet, processo.Inconsistencias, inconsistencias);
        Seguir(processo.PorCliente, processo.nClientDataSet, detalhes.DataSet == &processo.PorCliente);
    }

    static void Seguir(TnClientDataSet &tabela, const TnClientDataSet &mestre, bool sim)
    {
        // Client 12 gives "codigocliente = 12". An empty master, or a table that needn't follow,
        // gives no filter and shows all rows.
        const QString filtro =
            sim && !mestre.IsEmpty() ? QString("codigocliente = %1").arg(mestre["codigocliente"].AsInteger()) : QString();
        // Ligar runs at each notice from the observed tables, one of which is filtered here, so an
        // unchanged filter must not be set again.
        if (filtro == tabela.Filter())
            return;
        tabela.SetFilter(filtro);
        tabela.SetFiltered(!filtro.isEmpty());
    }

    // Has to stay above the two grids, whose initial values take addresses from it.
    TnVKDDPEstatistica &processo;
    TnGrade numeros{.DataSet = &processo.Estatisticas, .Nome = "nDBGridEstat", .ReadOnly = false};
    TnGrade detalhes{.DataSet = &processo.Informacao, .Nome = "nDBGrid2", .ReadOnly = false};
    QPlainTextEdit *memo = new QPlainTextEdit;
};

const TnFrmOferecido<TnVKDFrmEstatistica> oferta("TnVKDFrmEstatistica");

}
