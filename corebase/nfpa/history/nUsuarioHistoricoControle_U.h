#pragma once
#include "nClientDataSet.h"
#include "nUsuarioHistorico_U.h"

namespace nUsuarioHistoricoControle_U {

struct TMapCdsUsuario : TnMapa {
    N_CAMPO(CODIGOUSUARIO);
    N_CAMPO(DATAALTERACAO);
    N_CAMPO(TEMPOTOLERANCIA);
    N_CAMPO(CUSTOHORA);
    N_CAMPO(HORADIARIA);
};

/// Writes the dated history of a user around the post of the user's row. Set the code, then
///
///     before the post                                                  after the row is written, in its transaction
///     CriarUsuarioHistoricoInserir                                     InserirUsuarioHistorico
///     CriarUsuarioHistoricoAlterar, VerificarUsuarioHistoricoAlterar   AlterarUsuarioHistorico
///
/// and ExcluirUsuarioHistorico before the row is deleted.
class TUsuarioHistoricoControle {
public:
    using TUsuarioHistorico = nUsuarioHistorico_U::TUsuarioHistorico;

    int64_t CodigoUsuario = 0;
    TDateTime DataInicialAlteracao; ///< of the change that waits to be written

    void CriarUsuarioHistoricoInserir(TnClientDataSet &usuario);
    /// Nobody is asked: the history begins at the user's DATAALTERACAO.
    void InserirUsuarioHistorico(TnClientDataSet &usuario);

    void CriarUsuarioHistoricoAlterar(TnClientDataSet &usuario);
    /// Asks for the date when something that the history keeps has changed. False when the person gives up.
    bool VerificarUsuarioHistoricoAlterar(TnClientDataSet &usuario);
    /// A row of the same date is replaced.
    void AlterarUsuarioHistorico(TnClientDataSet &usuario);

    static void ExcluirUsuarioHistorico(int64_t usuario);

    /// No date when the person gives up.
    static TDateTime RetornarDataInicialAlteracao();
    /// No date before that of the latest row is accepted. The one that is goes to DataInicialAlteracao.
    bool ValidarDataInicialAlteracao(TDateTime data);
    static bool TeveValorAlteradoCamposUsuario(const TUsuarioHistorico &novo, const TUsuarioHistorico &antigo);

    // They read the dataset that was given last.
    void SetarValueCdsUsuarioHistorico(TUsuarioHistorico &registro) const { Preencher(registro, &TField::Value); }
    void SetarNewValueCdsUsuarioHistorico(TUsuarioHistorico &registro) const { Preencher(registro, &TField::NewValue); }
    void SetarOldValueCdsUsuarioHistorico(TUsuarioHistorico &registro) const { Preencher(registro, &TField::OldValue); }

private:
    void Preencher(TUsuarioHistorico &registro, Variant (TField::*valor)() const) const;

    TnClientDataSet *cdsUsuario = nullptr;
    std::optional<TUsuarioHistorico> incluido, antigo, novo;
};

}
