/*
 * Shows the four levels of the module in a two-by-two block of grids and lets the person tick rows
 * by double click or Space. Both ways end in Marcar, which writes the tick into the level's own
 * dataset, where the module finds it. The grids' settings live in the form because the handlers
 * keep references to them.
 */
#include "nDBGrid.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nTransacao.h"
#include "nZovDPSincronizarEmpresas_U.h"
#include <QGridLayout>

using namespace nZovDPSincronizarEmpresas_U;

namespace {

/// The four levels, two by two.
class TnZovFrmSincronizarEmpresas final : public TnFrmPowerParam {
public:
    explicit TnZovFrmSincronizarEmpresas(TnDM &modulo) : TnFrmPowerParam(modulo)
    {
        auto *niveis = new QWidget;
        auto *quadro = new QGridLayout(niveis);
        quadro->setContentsMargins(0, 0, 0, 0);
        InserirResultado(niveis);
        for (size_t i = 0; TnClientDataSet * nivel : static_cast<TnZovDPSincronizarEmpresas &>(modulo).Niveis()) {
            TnGrade &grade = grades[i] = {.DataSet = nivel, .Nome = nivel->Caption, .Ordenar = false};
            grade.OnDblClick = [this, &grade] { Marcar(grade); };
            // Space runs the double-click handler and counts as handled; other keys give false.
            grade.OnKeyDown = [&grade](const QString &tecla) { return tecla == "Space" && (grade.OnDblClick(), true); };
            quadro->addWidget(CriarGrid(grade), int(i / 2), int(i % 2));
            ++i;
        }
    }

private:
    /// The chosen rows get the opposite of the current one.
    void Marcar(const TnGrade &grade) const
    {
        // The new value is read from the current row before the loop moves away. With an unticked
        // current row and three chosen rows, one of them ticked, all three end up ticked. A level
        // without SELECIONADO or without rows is left alone.
        TnClientDataSet &nivel = *grade.DataSet;
        TField *marca = nivel.FindField("SELECIONADO");
        if (!marca || nivel.IsEmpty())
            return;
        const auto atual = nivel.GetBookmark();
        const int nova = !marca->AsBoolean();
        for (const auto linha : Grid(grade)->Selecionados())
            if (nivel.GotoBookmark(linha)) {
                TnEdicao edicao(nivel);
                *marca = nova;
                edicao.Post();
            }
        nivel.GotoBookmark(atual);
    }

    std::array<TnGrade, 4> grades;
};

const TnFrmOferecido<TnZovFrmSincronizarEmpresas> oferta("TnZovFrmSincronizarEmpresas");

}
