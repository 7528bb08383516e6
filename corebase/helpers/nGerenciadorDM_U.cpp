#include "nGerenciadorDM_U.h"
#include "nExcecoes.h"

namespace nGerenciadorDM_U {

TnDMClientDataSet &TnGerenciadorDM::DM()
{
    if (!dm) {
        auto novo = CriarDMNovo<TnDMClientDataSet>(nomeDM);
        if (!novo)
            throw Exception(QString("Esta função não está disponível: falta o cadastro \"%1\".").arg(nomeDM));
        novo->SetEscolha("CODIGOESCRIT", codigoEscrit);
        novo->nClientDataSetOpen();
        dm = std::move(novo);
    }
    return *dm;
}

void TnGerenciadorDM::Cancelar()
{
    DM().nClientDataSet.Cancel();
    DM().nClientDataSet.CancelUpdates();
}

void TnGerenciadorDM::Inserir()
{
    Cancelar();
    DM().nClientDataSet.Append();
}

void TnGerenciadorDM::Gravar(const std::function<void(TnClientDataSet &)> &mudanca)
{
    DM().MsgReconcileError.clear();
    try {
        mudanca(DM().nClientDataSet);
        if (DM().nClientDataSet.ApplyUpdates(0) > 0)
            throw Exception(DM().MsgReconcileError);
    } catch (const std::exception &) {
        if (DM().MsgReconcileError.isEmpty())
            throw;
        throw Exception(DM().MsgReconcileError);
    }
}

void TnGerenciadorDM::Salvar()
{
    Gravar([](TnClientDataSet &dados) { dados.Post(); });
}
void TnGerenciadorDM::Deletar()
{
    Gravar([](TnClientDataSet &dados) { dados.Delete(); });
}

}
