/*
 * Declares the reader of an establishment's data at a given date and the map of the columns it
 * returns. The caller sets the two codes and DataFinal, then asks; a read happens only when they
 * differ from the key of the last one. A write to ESTAB or a call of LimparChave drops that key.
 */
#pragma once
#include "nAoGravarTabela.h"
#include "nClientDataSet.h"

namespace nEstabHistoricoConsulta_U {

// These names also make up the select: a field added here is read from ESTAB unless Origem names
// it as a column of the history.
struct TMapCdsEstabHistorico : TnMapa {
    N_CAMPO(DATAHISTORICO);
    N_CAMPO(NOMEESTAB);
    N_CAMPO(NOMEESTABCOMPLETO);
    N_CAMPO(NOMEFANTASIA);
    N_CAMPO(APELIDOESTAB);
    N_CAMPO(DESCRTIPOLOGRAD);
    N_CAMPO(ENDERECOESTAB);
    N_CAMPO(NUMENDERESTAB);
    N_CAMPO(COMPLENDERESTAB);
    N_CAMPO(BAIRROENDERESTAB);
    N_CAMPO(DATAALTERENDER);
    N_CAMPO(SIGLAESTADO);
    N_CAMPO(CODIGOMUNIC);
    N_CAMPO(CEPENDERESTAB);
    N_CAMPO(DDDFONE);
    N_CAMPO(NUMEROFONE);
    N_CAMPO(DDDFAX);
    N_CAMPO(NUMEROFAX);
    N_CAMPO(CAIXAPOSTAL);
    N_CAMPO(SIGLAESTADOCXP);
    N_CAMPO(CEPCAIXAPOSTAL);
    N_CAMPO(EMAIL);
    N_CAMPO(PAGINAINTERNET);
    N_CAMPO(DATAINICIOATIV);
    N_CAMPO(DATAENCERATIV);
    N_CAMPO(SOCIEDADECONTAPARTICIPACAO);
    N_CAMPO(INSCRICAOSCP);
    N_CAMPO(TIPOINSCR);
    N_CAMPO(INSCRFEDERAL);
    N_CAMPO(SUFRAMA);
    N_CAMPO(CODIGONATURJURID);
    N_CAMPO(CODIGOATIVFEDERAL);
    N_CAMPO(DESCRATIVFEDESTAB);
    N_CAMPO(DATAALTERATIVFED);
    N_CAMPO(TIPOREGIST);
    N_CAMPO(NUMEROREGIST);
    N_CAMPO(DATAREGIST);
    N_CAMPO(OBSERVREGIST);
    N_CAMPO(INSCRESTAD);
    N_CAMPO(CODIGOATIVESTAD);
    N_CAMPO(DESCRATIVESTESTAB);
    N_CAMPO(INSCRMUNIC);
    N_CAMPO(CODIGOATIVMUNIC);
    N_CAMPO(INSCRIMOBILIARIA);
    N_CAMPO(ESPECIEESTAB);
    N_CAMPO(INSCRBANCOCENTRAL);
    N_CAMPO(INSCRSUSEP);
    N_CAMPO(DESCRATIVMUNESTAB);
    N_CAMPO(PORTEEMPRESA);
    N_CAMPO(INSCRCVM);
    N_CAMPO(CODIGOTABFERIADO);
    N_CAMPO(VALORNOMINALCOTAS);
    N_CAMPO(CAEPF);
    N_CAMPO(NOMEAUDITOR);
    N_CAMPO(CVMAUDITOR);
    N_CAMPO(CAPITALSOCIAL);
};

/// An establishment as it was at a date: its latest history row up to then, else what it is now. Set the key, then ask.
class TEstabHistoricoConsulta {
public:
    // Setting these reads nothing; the next question notices the difference.
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataFinal;

    /// Whether there is such an establishment.
    bool CarregouEstabHistorico();
    /// DATAHISTORICO is null where no history row applies.
    const TMapCdsEstabHistorico &MapCdsEstabHistorico();
    /// The next question reads again.
    void LimparChave() { carregada.reset(); }

    // Reads only when the key has changed, whereas CarregarDadosEstabHist does so each time.
    void VerificarCarregarDados();
    void CarregarDadosEstabHist();
    static QString SqlEstabHistorico();

private:
    // The key that the dataset was read with; empty when the next question must read.
    std::optional<std::tuple<int64_t, int64_t, TDateTime>> carregada;
    std::unique_ptr<TnClientDataSet> cdsEstabHistorico;
    // Only ESTAB is watched here, so whoever writes to ESTABHISTORICO has to call LimparChave. The
    // callback is tied to this object's address.
    TnAoGravarTabela aoGravar{{"ESTAB"}, [this] { LimparChave(); }};
};

TEstabHistoricoConsulta &EstabHistoricoConsulta();

}
