#pragma once
#include "nInsertPat.h"
#include "nUtilDB.h"

namespace nPatTransferencia_U {

using TnPatTipoAlocacao = nPatInterfaces::TnTipoAlocacao;

/// A stored transfer of the current tables, by its key; all zeros when there is none.
struct TnPatTransferencia {
    TnPatTransferencia(TnPatTipoAlocacao tipo, int64_t chave) : TipoAlocacao(tipo) { CarregarInfoTranferencia(chave); }

    TnPatTipoAlocacao TipoAlocacao;
    int64_t CAMPOCHAVE = 0;
    int64_t CAMPOALOCACAO = 0; ///< the allocation that it closed
    TDateTime DATATRANSF;
    double QUANTIDADE = 0, VALOR = 0;

private:
    void CarregarInfoTranferencia(int64_t chave)
    {
        const QString nome = nInsertPat::NomeDoTipo(TipoAlocacao), campoChave = "CODIGOTRANSFBEM" + nome;
        const Variant linha = PegarValorCampo("PATTRANSFBEM" + nome, campoChave + ", CODIGOBEM" + nome + ", DATATRANSF, QUANTIDADE, VALOR",
                                              campoChave + " = :CHAVE", {chave});
        CAMPOCHAVE = linha[0].AsInteger();
        CAMPOALOCACAO = linha[1].AsInteger();
        DATATRANSF = linha[2].AsDateTime();
        QUANTIDADE = linha[3].AsFloat();
        VALOR = linha[4].AsFloat();
    }
};

}
