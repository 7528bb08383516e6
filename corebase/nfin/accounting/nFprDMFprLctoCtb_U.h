#pragma once
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nFprContabilizar.h"

namespace nFprDMFprLctoCtb_U {

/// The accounting entries of one financial record. Say which, then generate, load or clear them in a transaction of your own:
///     ctb->GeraContabilizacao = gcNotaEntrada;
///     ctb->Params.Param("pCodigoEscrit") = 1;  ctb->Params.Param("pCodigoCabecalho") = nota;
///     ctb->GerarContabilizacao();
class TnFprDMFprLctoCtb : public TnDMClientDataSet {
public:
    nFprTipos::TnGerarContabilizacao GeraContabilizacao = nFprTipos::gcContaReceber;
    /// pCodigoEscrit, pCodigoCabecalho and pDataEmissao are there from the start.
    TnpqPowerParam Params;
    nFprEntidadeListaMensagem::TnListaMensagens ListaMsg; ///< of the last operation
    bool ExibirExcessao = true;                           ///< false: a record that can't be posted is a message, not an exception

    /// Does nothing to a record that has its entries already.
    void GerarContabilizacao();
    /// Finds the record's entries; the dataset shows only these.
    void CarregarContabilizacao();
    /// Deletes the entries that were generated or loaded. Those of a settlement only go with it.
    void LimparIntegracaoContabil();
    const std::vector<int64_t> &Chaves() const { return chaves; }
    void ExibirMensagemTreeView(TnListaMensagem &arvore) const;

    void DataModuleCreate() override;

private:
    /// Starts an operation; false when the record can't be posted.
    bool Comecar();
    void Mostrar(std::vector<int64_t> novas);

    nFprContabilizar::TnOrigem origem;
    std::vector<int64_t> chaves;
};

}
