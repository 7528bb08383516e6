/*
 * Keeps a grid's columns as the person arranged them and turns their widths into real ones.
 * Refazer stores pending changes, lets the caller swap the fields, and lays the stored arrangement
 * over the new ones; the caller then has to fill Naturais before Repartir can do anything. The
 * flag ajustando keeps the header's own signals from passing for the person's doing, and mudadas
 * decides whether Guardar writes.
 */
#include "nColunasDoGrid.h"
#include "nPrograma.h"
#include <QHeaderView>

static const QString Secao = "Colunas";

TnColunasDoGrid::TnColunasDoGrid(QTableView &grid) : grid(grid)
{
    QHeaderView *titulos = grid.horizontalHeader();
    QObject::connect(titulos, &QHeaderView::sectionResized, &grid, [this](int coluna, int, int largura) {
        // Hiding a column reports a width of 0, which must not be kept as a width that the person
        // chose.
        if (ajustando || largura == 0)
            return;
        fixadas[(*this)[coluna].FieldName] = largura;
        mudadas = true;
    });
    QObject::connect(titulos, &QHeaderView::sectionMoved, &grid, [this] {
        if (ajustando)
            return;
        mudadas = true;
        if (AoMover)
            AoMover();
    });
}

int TnColunasDoGrid::Posicao(const TField *campo) const
{
    const auto coluna = std::ranges::find(Campos, campo);
    return coluna == Campos.end() ? -1 : int(coluna - Campos.begin());
}

int TnColunasDoGrid::Vizinha(int coluna, int passo) const
{
    const QHeaderView *titulos = grid.horizontalHeader();
    // Starting just outside the header finds the ends: with three columns, step 1 goes from -1 to
    // 0, and step -1 from 3 to 2.
    int visual = coluna < 0 ? (passo > 0 ? -1 : titulos->count()) : titulos->visualIndex(coluna);
    do
        visual += passo;
    while (visual >= 0 && visual < titulos->count() && titulos->isSectionHidden(titulos->logicalIndex(visual)));
    return visual < 0 || visual >= titulos->count() ? -1 : titulos->logicalIndex(visual);
}

void TnColunasDoGrid::Refazer(const std::function<void()> &trocar)
{
    // Guardar reads the old Campos and the header, so it must run before trocar replaces them.
    Guardar();
    ajustando = true;
    Naturais.clear();
    trocar();
    AplicarGuardadas();
    ajustando = false;
}

void TnColunasDoGrid::AplicarGuardadas()
{
    fixadas.clear();
    QHeaderView *titulos = grid.horizontalHeader();
    for (int i = 0; i < int(Campos.size()); ++i) {
        // Going upwards, the places below i are settled already, so this returns the header to the
        // order of Campos.
        titulos->moveSection(titulos->visualIndex(i), i);
        grid.setColumnHidden(i, false);
    }
    if (Nome.isEmpty() || Campos.empty())
        return;
    int posicao = 0;
    // "NOME:120;-OBS" puts NOME first with 120 pixels and hides OBS behind it. Fields that the
    // text doesn't name end up after those it does, and unknown names use up no place.
    for (QString item : CriarINIModuloCfg().Ler(Secao, Nome).split(u';', Qt::SkipEmptyParts)) {
        const bool oculta = item.startsWith(u'-');
        const QString nome = item.mid(oculta).section(u':', 0, 0);
        const auto coluna = std::ranges::find(Campos, nome, &TField::FieldName);
        if (coluna == Campos.end())
            continue;
        const int logica = int(coluna - Campos.begin());
        titulos->moveSection(titulos->visualIndex(logica), posicao++);
        grid.setColumnHidden(logica, oculta);
        // An item without a width reads as 0, which is below the minimum and so leaves the column
        // free.
        if (const int largura = item.section(u':', 1).toInt(); largura >= titulos->minimumSectionSize())
            fixadas[nome] = largura;
    }
}

void TnColunasDoGrid::Guardar()
{
    if (!std::exchange(mudadas, false) || Nome.isEmpty())
        return;
    QStringList itens;
    for (int i = 0; i < int(Campos.size()); ++i) {
        const int logica = grid.horizontalHeader()->logicalIndex(i);
        const QString &nome = (*this)[logica].FieldName;
        const auto fixada = fixadas.find(nome);
        itens << (grid.isColumnHidden(logica) ? "-" : QString()) + nome
                + (fixada == fixadas.end() ? QString() : QString(":%1").arg(fixada->second));
    }
    CriarINIModuloCfg().Gravar(Secao, Nome, itens.join(u';'));
}

void TnColunasDoGrid::Esquecer()
{
    // Otherwise the next Refazer would write the forgotten arrangement back.
    mudadas = false;
    if (!Nome.isEmpty())
        CriarINIModuloCfg().Apagar(Secao, Nome);
}

void TnColunasDoGrid::Mostrar(int coluna, bool sim)
{
    grid.setColumnHidden(coluna, !sim);
    mudadas = true;
    Repartir();
}

void TnColunasDoGrid::Repartir()
{
    if (Naturais.empty()) // the window also gets other sizes while other fields are taken in
        return;
    constexpr int Longo = 30;
    const auto livre = [&](size_t i) { return !grid.isColumnHidden(int(i)) && !fixadas.contains(Campos[i]->FieldName); };
    const auto largura = [&](size_t i) {
        const auto fixada = fixadas.find(Campos[i]->FieldName);
        return fixada == fixadas.end() ? Naturais[i] : fixada->second;
    };
    const auto escolhida = std::ranges::find(Campos, Elastica, &TField::FieldName);
    // When the chosen field is hidden or has a fixed width, the long texts share the room instead.
    const bool umaSo = escolhida != Campos.end() && livre(size_t(escolhida - Campos.begin()));
    const auto elastica = [&](size_t i) {
        const TField &campo = *Campos[i];
        return livre(i) && (umaSo ? &campo == *escolhida : campo.DataType == ftString && (campo.Size >= Longo || campo.Size == 0));
    };
    int sobra = grid.viewport()->width(), elasticas = 0;
    for (size_t i = 0; i < Naturais.size(); ++i)
        if (!grid.isColumnHidden(int(i))) {
            sobra -= largura(i);
            elasticas += elastica(i) ? Naturais[i] : 0;
        }
    ajustando = true;
    // With 500 pixels and elastic widths of 100 and 200, sobra is 200 and elasticas 300: the
    // columns become 166 and 333. Rounding down keeps the sum within the viewport.
    for (size_t i = 0; i < Naturais.size(); ++i)
        if (!grid.isColumnHidden(int(i)))
            grid.setColumnWidth(int(i), largura(i) + (AutoSize && sobra > 0 && elastica(i) ? sobra * Naturais[i] / elasticas : 0));
    ajustando = false;
}
