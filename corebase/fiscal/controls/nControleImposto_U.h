#pragma once
#include "nEventosDoControle.h"
#include <QStringList>
#include <memory>

class TField;
namespace nControleConsulta_U {
class TnFrmListaAgrupada;
}

namespace nControleImposto_U {

/// Joins the fields of a tax's code and variation, "1708 / 1", with one list of the taxes under their groups. Set both, and call
/// CriarControleImposto in DepoisConfigurar. The fields may be a registry's, a grid's, or the parameters of a process.
class TnControleImposto {
public:
    TnControleImposto() = default;
    TnControleImposto(const TnControleImposto &) = delete;
    virtual ~TnControleImposto() = default;

    TField *CodigoImposto = nullptr, *VariacaoImposto = nullptr;
    TField *DescrImposto = nullptr; ///< where there is one, it gets the name of the chosen tax
    void SetCodigoImposto(TField &campo) { CodigoImposto = &campo; }
    void SetVariacaoImposto(TField &campo) { VariacaoImposto = &campo; }

    /// Admits a group, or by one character all that begin with it. Without any, every group is admitted.
    void AddImpostoGrupo(const QString &grupo) { grupos << grupo; }
    void LimparImpostoGrupo() { grupos.clear(); }

    void CriarControleImposto();
    /// Whether the fields name a tax of an admitted group.
    bool ValidarImpostoGrupo() const;
    /// Lets the person choose.
    void Abrir();
    void nSpeedButtonImpostoClick() { Abrir(); }
    // Half a pair is cleared when the person leaves it; a code with one variation gets that.
    void OnExitCodigo();
    void OnExitVariacao();

    /// The empty list, and what fills it anew from the database.
    std::unique_ptr<nControleConsulta_U::TnFrmListaAgrupada> CriarCDS();
    void actRefresh(nControleConsulta_U::TnFrmListaAgrupada &frm) const { Listar(frm, true); }

protected:
    virtual void ValidarConfigControleImposto() const;

private:
    bool Admite(const QString &grupo) const;
    void Listar(nControleConsulta_U::TnFrmListaAgrupada &frm, bool reler) const;

    QStringList grupos;
    const TField *comSaida = nullptr; ///< the code whose pair has the exit handlers
    TnEventosDoControle eventos;
};

}
