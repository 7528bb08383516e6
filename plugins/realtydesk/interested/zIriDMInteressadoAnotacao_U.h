#pragma once
#include "nDMClientDataSet.h"

struct TnCompromisso;

namespace zIriDMInteressadoAnotacao_U {

/// The notes of an interest: contacts and proposals, each perhaps about a property and with an appointment in the agenda.
class TnMobDMInteressadoAnotacao : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void AntesConfigurar(TnFormulario &form) override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarAutoValor(TField *campo) override;

    /// Opens the note's appointment, or makes one.
    void CompromissoClick();
    void ConcluirClick() const { Concluir(true); }
    void ReiniciarClick() const { Concluir(false); }

private:
    void SugerirValorCompraLocacaoImovel();
    /// Offers those of the three that apply.
    void CompromissoAgendaClick();
    Variant DoCompromisso(const QString &coluna) const;
    void IniciarCompromisso(TnCompromisso &compromisso) const;
    void VincularCompromisso(const TnCompromisso &compromisso);
    void Concluir(bool sim) const;
};

}
