#pragma once
#include "nDMClientDataSet.h"
#include "nSugestoes.h"

namespace realtymenuDMIMOVEL_U {

/// The properties of an office. Its form has everything that belongs to one on tabs.
class TnMobDMIMOVEL : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

    /// A new property without an address takes that of its development, and changes it with it.
    void SugerirEnderecoEmpreend();
    /// A unit that stands in a development's structure stays in that development.
    void ConfigurarCampoCodigoEmpreend();

protected:
    void nClientDataSetNewRecord() override;
    void nClientDataSetAfterInsert() override;
    void nClientDataSetBeforePost() override;

private:
    TnSugestoes sugestoes{*this};
    Variant EnderecoDoEmpreendimento();

    int64_t Escritorio() const { return Campo("CODIGOESCRIT").AsInteger(); }
    int64_t Imovel() const { return Campo("CODIGOIMOVEL").AsInteger(); }
    /// The row is new, or the field has another value than the stored one.
    bool Mudou(const char *campo) const;

    void CriarBotoes(TnFormulario &form);
    void AbrirAlbum();
    void VisualizarBaixas();
    void MostrarNoMapa();
    void MostrarSituacao();

    // The period of an exclusive option: its days and its end follow from each other.
    bool TemOpcao() const { return Campo("OPCAO").AsString() == "1"; }
    void ConfigurarOpcao();
    void AcertarPeriodo(const TField &mudado);
    bool acertandoPeriodo = false; ///< a value that follows changes nothing itself

    /// A new property that was given no reference has its code for one, unless another property has it.
    void ProporReferencia();
    /// The proposed reference moves on with a code that was taken in the meantime.
    void AcompanharCodigo();
    QString proposta;

    void ValidarReferencia() const;
    void ValidarConta() const;
    void ValidarEmpreendimento() const;
};

}
