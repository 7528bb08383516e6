#pragma once
#include "nClientDataSet.h"
#include "nFprEntidadeObserver.h"
#include "nFprTipos.h"

namespace nFprListaCds {

/// The registries of one office that the keying of a transaction looks things up in. There is one for the whole program.
class TListaCds {
public:
    static TListaCds &GetInstance();
    static bool ExisteObjeto();
    TListaCds();
    ~TListaCds();

    /// Columns of FPRCHEQUE; found by CODIGOCONTABANC and NUMEROCHEQUE. Emptied when a settlement is saved or deleted.
    TnClientDataSet cdsCheque;
    /// The office's bank accounts with their branch and bank; found by CODIGOCONTABANC. They follow their registry.
    TnClientDataSet cdsContaBanc;

    // "Carregar" reads the rows, "Processar" prepares them for searches.
    void CarregarCheque(int64_t codigoEscrit);
    void ProcessarCdsCheque();
    void CarregarContaBanc(int64_t codigoEscrit);
    void ProcessarCdsContaBanc();

    struct TnConta {
        QString Descricao;
        nFprTipos::TModalidadeConta Modalidade;
    };
    /// An account of the chart as it is now; empty for an unknown one.
    static TnConta Conta(int64_t codigoConta);

    // What it observes.
    void Atualizar(const nFprEntidadeObserver::TnSujeitoContaBanc &sujeito);
    /// Titles that changed may have brought cheques or taken them along.
    void Atualizar(const nFprEntidadeObserver::TnSujeitoContaRecPag &sujeito);

private:
    int64_t escritCheque = 0, escritContaBanc = 0;
};

}
