/*
 * Applies one edit to each row of a dataset, with progress shown and controls disabled meanwhile.
 * EmTodas collects the bookmarks first and then visits them, while the public methods supply the
 * step from Edit to Post. The row that was current becomes current again once all rows are done.
 */
#include "nFuncoesConfigurador.h"
#include "nClientDataSet.h"
#include "nProgresso.h"

namespace {

void EmTodas(TnClientDataSet &dataSet, const QString &texto, const std::function<void()> &mudar)
{
    const auto progresso = CriarProgresso();
    progresso->MostrarSimples();
    progresso->ConfigurarProgressoTotal(dataSet, texto);
    dataSet.DisableControls();
    const auto atual = dataSet.GetBookmark();
    try {
        // By their marks: a changed row may move in the order or leave the filter.
        std::vector<TnClientDataSet::TBookmark> linhas;
        for (dataSet.First(); !dataSet.Eof(); dataSet.Next())
            linhas.push_back(dataSet.GetBookmark());
        for (const auto linha : linhas) {
            dataSet.GotoBookmark(linha);
            mudar();
            progresso->IncProgressoTotal();
        }
        dataSet.GotoBookmark(atual);
    } catch (...) {
        // Rows posted before the failure are not undone here, and the cursor isn't taken back to
        // where it began.
        dataSet.EnableControls();
        throw;
    }
    dataSet.EnableControls();
}

}

void TnFuncoesConfigurador::MarcarDesmarcarTodos(TnClientDataSet &dataSet, int value)
{
    EmTodas(dataSet, "Marcando/Desmarcando registros...", [&] {
        dataSet.Edit();
        dataSet["GRAVAR"] = value;
        dataSet.Post();
    });
}

void TnFuncoesConfigurador::ReplicarDados(TnClientDataSet &dataSet, const std::map<QString, Variant> &values)
{
    EmTodas(dataSet, "Replicando dados...", [&] {
        dataSet.Edit();
        // A name without a field in the dataset is skipped, and the row is posted all the same.
        for (const auto &[campo, valor] : values)
            if (TField *destino = dataSet.FindField(campo))
                *destino = valor;
        dataSet.Post();
    });
}
