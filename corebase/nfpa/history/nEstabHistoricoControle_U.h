#pragma once
#include "nClientDataSet.h"
#include "nEstabHistorico_U.h"

namespace nEstabHistoricoControle_U {

struct TMapCdsEstab : TnMapa {
    N_CAMPO(NOMEESTABCOMPLETO);
    N_CAMPO(NOMEFANTASIA);
    N_CAMPO(TIPOINSCR);
    N_CAMPO(INSCRFEDERAL);
    N_CAMPO(CODIGOTIPOLOGRAD);
    N_CAMPO(ENDERECOESTAB);
    N_CAMPO(COMPLENDERESTAB);
    N_CAMPO(NUMENDERESTAB);
    N_CAMPO(BAIRROENDERESTAB);
    N_CAMPO(SIGLAESTADO);
    N_CAMPO(CODIGOMUNIC);
    N_CAMPO(CEPENDERESTAB);
    N_CAMPO(CODIGOATIVFEDERAL);
    N_CAMPO(DESCRATIVFEDESTAB);
    N_CAMPO(NUMEROREGIST);
    N_CAMPO(DATAREGIST);
    N_CAMPO(INSCRESTAD);
    N_CAMPO(CODIGOATIVESTAD);
    N_CAMPO(DESCRATIVESTESTAB);
    N_CAMPO(CODIGOATIVMUNIC);
    N_CAMPO(DESCRATIVMUNESTAB);
    N_CAMPO(DATAINICIOATIV);
    N_CAMPO(DATAHISTORICO);
};

/// Writes the dated history of an establishment around the post of its row. Set the codes, then
///
///     before the post                                        after the row is written, in its transaction
///     CriarEstabHistoricoInserir, VerificarEstabHistoricoInserir    InserirEstabHistorico
///     CriarEstabHistoricoAlterar, VerificarEstabHistoricoAlterar    AlterarEstabHistorico
///
/// The person is asked for the date in the steps that verify; these answer false when he or she gives up.
class TEstabHistoricoControle {
public:
    using TEstabHistorico = nEstabHistorico_U::TEstabHistorico;

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    bool Importacao = false; ///< nobody is asked: a new establishment's history begins at its DATAINICIAL

    void CriarEstabHistoricoInserir(TnClientDataSet &estab);
    bool VerificarEstabHistoricoInserir(TnClientDataSet &estab);
    /// Asks for the date itself where that has not been done.
    void InserirEstabHistorico(TnClientDataSet &estab);

    void CriarEstabHistoricoAlterar(TnClientDataSet &estab);
    /// Asks only when something that the history keeps has changed.
    bool VerificarEstabHistoricoAlterar(TnClientDataSet &estab);
    /// A row of the same date is replaced.
    void AlterarEstabHistorico(TnClientDataSet &estab);

    /// In the cloud it is the dataset's DATAHISTORICO. What is said of a new establishment holds from its first day, as a rule.
    TDateTime RetornarDataInicialAlteracao() const;
    /// No date before that of the latest row is accepted. In the cloud the refusal is raised.
    bool ValidarDataInicialAlteracao(TDateTime data);
    static bool TeveValorAlteradoCamposEstab(const TEstabHistorico &novo, const TEstabHistorico &antigo);

    // They read the dataset that was given last.
    void SetarValueCdsEstabHistorico(TEstabHistorico &registro) const { Preencher(registro, &TField::Value); }
    void SetarNewValueCdsEstabHistorico(TEstabHistorico &registro) const { Preencher(registro, &TField::NewValue); }
    void SetarOldValueCdsEstabHistorico(TEstabHistorico &registro) const { Preencher(registro, &TField::OldValue); }

private:
    void Preencher(TEstabHistorico &registro, Variant (TField::*valor)() const) const;

    TnClientDataSet *cdsEstab = nullptr;
    TDateTime dataInicialAlteracao; ///< of the change that waits to be written
    std::optional<TEstabHistorico> incluido, antigo, novo;
};

}
