#include "nFrmConGridDescrCFOP_U.h"
#include "nExcecoes.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFrmConGridDescrCFOP_U {

TonVisualizarCFOP FOnVisualizarDescrCFOP, FOnVisualizarConfigCFOP;

void TnFrmConGridDescrCFOP::AntesConfigurar(TnFormulario &form)
{
    TnFrmConGridRapida::AntesConfigurar(form);
    const auto criar = [&](const char *nome, const char *caption, const char *hint, const char *tecla, std::function<void()> executar) {
        TnAcaoForm &acao =
            form.CriarToolButton(QString::fromUtf8(caption), QString::fromUtf8(hint), QString::fromLatin1(tecla), std::move(executar));
        acao.Name = QString::fromLatin1(nome);
        acao.Separador = true;
    };
    criar("actVisualizarDescrCFOP", "Descrição Natureza", "Visualizar descrição completa da natureza", "F6",
          [this] { actVisualizarDescrCFOPExecute(); });
    criar("actVisualizarConfigCFOP", "Configuração Natureza", "Configuração da Natureza", "Ctrl+G",
          [this] { actVisualizarConfigCFOPExecute(); });
}

void TnFrmConGridDescrCFOP::Visualizar(const TonVisualizarCFOP &visualizar)
{
    if (!visualizar)
        throw Exception("Esta função não está disponível: falta o módulo fiscal.");
    if (!nClientDataSet.IsEmpty())
        visualizar(Campo("CodigoEmpresa").AsInteger(), Campo("CodigoEstab").AsInteger(), Campo("CodigoCFOP").AsInteger());
}

void TnFrmConGridDescrCFOP::actVisualizarDescrCFOPExecute() { Visualizar(FOnVisualizarDescrCFOP); }
void TnFrmConGridDescrCFOP::actVisualizarConfigCFOPExecute() { Visualizar(FOnVisualizarConfigCFOP); }

void TnFrmConGridDescrCFOP::actDataSetRefreshExecute()
{
    TnFrmConGridRapida::actDataSetRefreshExecute();
    auto *naturezas = nClientDataSet.Active() ? CriarDM<TnDMClientDataSet>("TnFisDCCFOP") : nullptr;
    if (!naturezas)
        return; // what is shown still holds
    naturezas->nClientDataSetOpen();
    naturezas->Refresh();

    const QString semAcentos = LimparAcentuacao(FText) == FText ? QString() : LimparAcentuacao(FText);
    TnClientDataSet todas; // the consultation may be open on the screen, with a filter
    todas.CloneCursor(naturezas->nClientDataSet);
    const TField &descricao = todas["DESCRCFOP"];
    const TnSemControles semControles(nClientDataSet);
    nClientDataSet.EmptyDataSet();
    for (todas.First(); !todas.Eof(); todas.Next()) {
        const QString texto = descricao.AsString();
        if (!texto.contains(FText, Qt::CaseInsensitive) && (semAcentos.isEmpty() || !texto.contains(semAcentos, Qt::CaseInsensitive)))
            continue;
        if (Aceitar && !Aceitar(todas))
            continue;
        nClientDataSet.Append();
        SincronizeDataSetValues(todas, nClientDataSet);
        nClientDataSet.Post();
    }
    nClientDataSet.First();
}

}
