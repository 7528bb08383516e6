#pragma once
#include "nDMClientDataSet.h"

namespace nPatDMPatBemDetalhe_U {

/// Base of the registries that hold something of one asset, whose basic data they are given. The form closes after a post, and
/// otherwise only when a descendant has given it an OnCloseQuery, in AntesConfigurar, that lets it.
class TnPatDMPatBemDetalhe : public TnDMClientDataSet {
public:
    int64_t CodigoEmpresa = 0, CodigoBem = 0, NumeroBem = 0, Adicao = 0;
    TDateTime DataAquisicao;
    int64_t Quantidade = 0, QuantidadeLancada = 0;
    double Valor = 0, ValorLancado = 0;

    /// The heading above the fields; a window reads it when it is made.
    const QString &TituloGrupoSeparador() const { return titulo; }
    void SetTituloGrupoSeparador(const QString &texto);
    void CriarGrupoSeparadorDetalhe();
    /// Fills the basic data from the stored asset.
    void CarregarInfoLancamentoBemBanco(int64_t codigoBem);
    bool EstaInserindoOuAlterando() const { return nClientDataSet.Editando(); }

    // For descendants.
    virtual QString GetCampoParaDistanciaFrame() const { return "DATAINICIAL"; }
    virtual bool PodeFecharCadastro() const { return true; }
    virtual void CarregarInfoLancamentoBem() {}
    virtual TnDMClientDataSet *GetDetalhe() const { return nullptr; }
    /// Raises to keep the form open.
    virtual void onCloseQueryEvent();

    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

protected:
    void nClientDataSetAfterPost() override;

private:
    QString titulo;
    std::function<void()> closeQueryEvent;
};

}
