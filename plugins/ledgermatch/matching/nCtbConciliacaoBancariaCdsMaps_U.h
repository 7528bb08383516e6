/*
 * Gives names to the columns of the reconciliation datasets, so that code reaches them as members
 * instead of by text. Two maps describe the bank and accounting entries as read, one the
 * configuration, and two the grid rows, which share a common base with the selection logic.
 */
#pragma once
#include "nClientDataSet.h"

namespace nCtbConciliacaoBancariaCdsMaps_U {

// Carries CHAVELCTOCTB, the key of an accounting entry, as the next map carries the date and
// sequence of a bank entry.
struct TCurLctosBancariosMap : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(CONTACTB);
    N_CAMPO(DATALCTOBANC);
    N_CAMPO(SEQLCTOBANC);
    N_CAMPO(CODIGOCATLAN);
    N_CAMPO(DESCRBANCO);
    N_CAMPO(NUMERODCTO);
    N_CAMPO(VALORLCTO);
    N_CAMPO(NATURLCTO);
    N_CAMPO(CONCILLCTOCTB);
    N_CAMPO(CHAVELCTOCTB);
};

struct TCurLctosContabeisMap : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(CHAVELCTOCTB);
    N_CAMPO(DATALCTOCTB);
    N_CAMPO(COMPLHIST);
    N_CAMPO(VALORLCTOCTB);
    N_CAMPO(CONTACTB);
    N_CAMPO(DATALCTOBANC);
    N_CAMPO(SEQLCTOBANC);
    N_CAMPO(ORIGEM);
    N_CAMPO(LCTOCONCILDEB);
    N_CAMPO(LCTOCONCILCRED);
    N_CAMPO(CODIGOHISTCTB);
    N_CAMPO(NUMERODCTO);
};

struct TCdsCfgConciliacaoBancariaMap : TnMapa {
    N_CAMPO(DATA);
    N_CAMPO(VALOR);
    N_CAMPO(GERARLCTOAUTO);
    N_CAMPO(DESCRICAOBANCARIA);
};

/// What the rows of both grids have. Those that belong together share their ID.
struct TnLinhaMap : TnMapa {
    N_CAMPO(SELECIONADO);
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CONTACTB);
    N_CAMPO(DATA);
    N_CAMPO(DOCUMENTO);
    N_CAMPO(VALOR);
    N_CAMPO(SALDO);
    N_CAMPO(CONCILIADO);
    N_CAMPO(ID);

    bool Selecionada() const { return SELECIONADO.AsInteger() == 1; }
    bool Conciliada() const { return CONCILIADO.AsInteger() == 1; }
    void Selecionar(bool sim)
    {
        // A row already in the wanted state is neither edited nor posted. Anything other than 1
        // counts as not selected, so Selecionar(false) leaves such a value as it is.
        if (Selecionada() == sim)
            return;
        SELECIONADO->DataSet().Edit();
        SELECIONADO = int(sim);
        SELECIONADO->DataSet().Post();
    }
};

struct TClientDataSetLctosBancariosMap : TnLinhaMap {
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(DATALCTOBANC);
    N_CAMPO(SEQLCTOBANC);
    N_CAMPO(CHAVELCTOCTB);
    N_CAMPO(DESCRICAOBANCARIA);
    N_CAMPO(CATEGORIA);
};

struct TClientDataSetLctosContabeisMap : TnLinhaMap {
    N_CAMPO(CODIGO);
    N_CAMPO(HISTORICO);
    N_CAMPO(ORIGEM);
    N_CAMPO(CODIGOHISTCTB);
};

}
