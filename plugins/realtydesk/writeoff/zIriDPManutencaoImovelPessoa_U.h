#pragma once
#include "nDMPowerParamGrid.h"
#include "realtymenuDMIMOVELPESSOA_U.h"

namespace zIriDPManutencaoImovelPessoa_U {

/// The persons of one property in one role, changed together: nothing is written until it is run, and then exactly one of them
/// must be in charge. Whoever opens it sets the three parameters before the form is made.
class TnMobDPManutencaoImovelPessoa : public TnDMPowerParamGrid {
public:
    TnDMPtr<realtymenuDMIMOVELPESSOA_U::TnMobDMIMOVELPESSOA> FDMImovelPessoa; ///< comes with the form

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    bool PodeAlterarEnabled(const TField &campo) const override;
    void Executar() override;

private:
    /// Buttons and total follow the rows.
    struct TnVigia : TnObservadorDados {
        std::function<void()> AoMudar;
        void DadosMudaram(TnClientDataSet &) override { AoMudar(); }
        void RegistroMudou(TnClientDataSet &) override { AoMudar(); }
        void CampoMudou(TnClientDataSet &, TField &) override { AoMudar(); }
        void EstadoMudou(TnClientDataSet &) override { AoMudar(); }
    };

    TnClientDataSet &Pessoas() const { return FDMImovelPessoa->nClientDataSet; }
    void AbrirPessoas();
    /// The shares as they are stored by now.
    QString Gravadas() const;
    TnAcaoForm *CriarBotao(TnFormulario &form, bool baixar);
    void AlterarBaixa(bool baixar);
    void AtualizarForm();
    bool ValidarResponsavel();
    bool Gravar();
    void AntesDeFechar();

    TnVigia vigia;
    QString lidas;
    TnAcaoForm *FBtPessoaDes = nullptr, *FBtPessoaAtv = nullptr;
    QString edValorParticipacao;
};

}
