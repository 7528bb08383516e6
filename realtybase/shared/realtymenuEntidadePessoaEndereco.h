#pragma once
#include "realtymenuEntidadeEndereco.h"
#include "zIriTipos.h"

namespace realtymenuEntidadePessoaEndereco {

/// An address of a person. Fill in Endereco and store both at once; Endereco.CodigoEndereco is above 0 afterwards when
/// there was an address to store.
class TnPessoaEndereco {
public:
    /// The number is that of the address among those of the person. 0, or a row that isn't there, finds the row or adds one.
    TnPessoaEndereco(int64_t codigoPessoaFin, int64_t seqPessoaEnder, zIriTipos::TTipoEndereco tipoEndereco)
        : codigoPessoaFin(codigoPessoaFin), seqPessoaEnder(seqPessoaEnder), tipoEndereco(tipoEndereco)
    {}

    int64_t CodigoPessoaFin() const { return codigoPessoaFin; }
    int SeqPessoaEnder() const { return seqPessoaEnder; }
    zIriTipos::TTipoEndereco TipoEndereco() const { return tipoEndereco; }

    realtymenuEntidadeEndereco::TnEndereco Endereco;
    /// It takes the place of the person's default address, if there is one.
    bool AtualizarEnderecoPadrao = false;
    /// Handed on to the address.
    TnClientDataSet *CdsTipoLogradouroCache = nullptr, *CdsLogradouroCache = nullptr, *CdsBairroCache = nullptr;

    /// The first address of a person becomes the default and the mailing address.
    void AtualizarOuInserirEndereco();

private:
    bool Alterar() const;
    void Incluir() const;

    int64_t codigoPessoaFin, seqPessoaEnder;
    zIriTipos::TTipoEndereco tipoEndereco;
};

}
