#include "nLocDPRevisao_U.h"
#include "nFuncoesConfigurador.h"
#include "nLocEntidadeIntegracao.h"
#include "nUtilDB.h"

using nLocEntidadeIntegracao::TnIntegracaoLocFpr;

namespace nLocDPRevisao_U {

void TnLocDPRevisao::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    ActionGravar = ActionCancelar = true;
    nClientDataSet.AutoInsert = false;
    nDBGrid.ReadOnly = !nClientDataSet.FindField("GRAVAR");
}

void TnLocDPRevisao::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    CriarTab("Recibos");
    if (!nDBGrid.ReadOnly)
        form.CriarToolButton("Marcar Todos", "Marcar todas as linhas", "F6",
                             [this] { TnFuncoesConfigurador::MarcarDesmarcarTodos(nClientDataSet, 1); });
}

void TnLocDPRevisao::Executar()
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
        Msg(ntMsgAviso, "Não há recibos para estes parâmetros.");
}

void TnLocDPRevisao::actGravarExecute()
{
    if (!TemAlteracao())
        return;
    Gravar();
    ContarMensagens();
}

void TnLocDPRevisao::Descartar()
{
    if (!nClientDataSet.IsEmpty())
        EmptyDataSetCDS(nClientDataSet);
    if (TemAlteracao())
        SetTemAlteracao(false);
}

void TnLocDPRevisao::ParaCadaMarcada(const std::function<void()> &acao)
{
    nClientDataSet.CheckBrowseMode();
    int marcadas = 0;
    nClientDataSet.ForEach([&] {
        if (nClientDataSet["GRAVAR"].AsBoolean()) {
            ++marcadas;
            acao();
        }
    });
    if (marcadas == 0)
        throw Exception("Marque ao menos uma linha.");
}

void TnLocDPRevisao::TravarEscritorio() const
{
    ExecutarSQL("select CODIGOESCRIT from EMPRESACONFIGURACAO where CODIGOESCRIT = :ESCRIT with lock", {Escritorio()});
}

void TnLocDPRevisao::Integrar(TnIntegracaoLocFpr &integracao, void (TnIntegracaoLocFpr::*operacao)())
{
    QStringList falha;
    integracao.CodigoEscrit = Escritorio();
    try {
        (integracao.*operacao)();
    } catch (const Exception &erro) {
        falha << erro.Message();
    }
    if (!integracao.OperacaoSucesso) {
        for (const auto &mensagem : integracao.ListaMensagens)
            falha << mensagem.Mensagem;
        throw Exception((falha << integracao.Avisos << "Nada foi gravado.").join(u'\n'));
    }
    for (const auto &mensagem : integracao.ListaMensagens)
        Msg(mensagem.Tipo, mensagem.Mensagem);
    for (const QString &aviso : integracao.Avisos)
        Msg(ntMsgAviso, aviso);
}

}
