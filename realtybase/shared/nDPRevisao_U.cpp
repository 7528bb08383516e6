#include "nDPRevisao_U.h"
#include "nFuncoesConfigurador.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace nDPRevisao_U {

void TnDPRevisao::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    ActionGravar = ActionCancelar = true;
    nClientDataSet.AutoInsert = false;
    nDBGrid.ReadOnly = !nClientDataSet.FindField(marca);
}

void TnDPRevisao::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    CriarTab(linhas);
    if (nClientDataSet.FindField(marca))
        form.CriarToolButton("Marcar Todos", "Marcar todas as linhas", "F6",
                             [this] { TnFuncoesConfigurador::ReplicarDados(nClientDataSet, {{marca, 1}}); });
}

void TnDPRevisao::Executar()
{
    TnDMPowerParamTab::Executar();
    Descartar();
    nClientDataSet.DisableControls();
    const auto mostrar = qScopeGuard([this] {
        nClientDataSet.First();
        nClientDataSet.EnableControls();
    });
    SetTemAlteracao(Propor());
    if (nClientDataSet.IsEmpty())
        Msg(ntMsgAviso, "Não há " + linhas.toLower() + " para estes parâmetros.");
}

void TnDPRevisao::actGravarExecute()
{
    if (!TemAlteracao())
        return;
    Gravar();
    ContarMensagens();
}

void TnDPRevisao::Descartar()
{
    if (!nClientDataSet.IsEmpty())
        EmptyDataSetCDS(nClientDataSet);
    if (TemAlteracao())
        SetTemAlteracao(false);
}

TnClientDataSet::TBookmark TnDPRevisao::ProporLinha(std::initializer_list<std::pair<const char *, Variant>> valores,
                                                    const TnClientDataSet *origem)
{
    TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
    if (origem)
        SincronizeDataSetValues(*origem, nClientDataSet);
    for (const auto &[coluna, valor] : valores)
        if (TField *campo = nClientDataSet.FindField(coluna))
            *campo = valor;
    edicao.Post();
    return nClientDataSet.GetBookmark();
}

void TnDPRevisao::ParaCadaMarcada(const std::function<void()> &acao)
{
    nClientDataSet.CheckBrowseMode();
    int marcadas = 0;
    nClientDataSet.ForEach([&] {
        if (nClientDataSet[marca].AsBoolean()) {
            ++marcadas;
            acao();
        }
    });
    if (marcadas == 0)
        throw Exception("Marque ao menos uma linha.");
}

}
