#pragma once
#include "nDMClientDataSet.h"

namespace zIriDMCadastroInteressado_U {

/// What persons want to buy or rent. A row is one interest, with each of its five lists as one text ("3;5", or "10_7;10_8"
/// where a key has two parts). It begins empty: rows are loaded by interest, by person or all at once, and only those that
/// the user may see. It writes its tables itself; with controls disabled it writes nothing.
class TnMobDMCadastroInteressado : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    bool PodeAlterarEnabled(const TField &campo) const override;
    bool BuscarRegistro(const VariantList &chave) override;
    void Refresh() override { miAtualizarClick(); }

    /// Adds an interest, those of a person, or that one of that person; whether there was any. Without either code it loads
    /// all, and answers no. When it validates, an interest of another user raises.
    bool CarregarDadosInteressado(int64_t interessado, int64_t pessoa, bool validar);

    // The buttons.
    /// Reads the current interest again; one that is gone leaves the list.
    void miAtualizarClick();
    void miCarregarTodosClick();
    void SugerirImoveisClick();
    void ConcluirInteresseClick();

    static QString PegarTipoNegociacaoCH();
    /// In rentals and sales only its own user may, and those with the full right.
    static bool PodeAcessarInteressado(int64_t usuario);

protected:
    void nClientDataSetNewRecord() override;
    void nClientDataSetAfterInsert() override;
    void nClientDataSetAfterScroll() override;
    void nClientDataSetBeforePost() override;
    void nClientDataSetBeforeDelete() override;

private:
    int64_t Codigo() const { return Campo("CodigoInteressado").AsInteger(); }
    static int64_t NovoCodigoInteressado();
    /// Whether there is any of that negotiation, or of any. It raises when all are other users'.
    bool ValidarAcessoInteressado(int64_t interessado, int64_t pessoa, const QString &tipo) const;
    void PessoaMudou();
    /// The condition is on INTERESSADO as "ii". It moves to the first of them.
    bool Carregar(const QString &condicao);
    void InserirInteressado();
    /// A new interest has all to write; a stored one what was changed, unless a colleague changed it as well.
    void AlterarInteressado();
    void GravarListas();
    bool Mudou(const TField &campo) const;
    void ExigirGravado(const TField &campo, const Variant &gravado) const;
    Variant LerLista(size_t lista) const;
    /// The one where a district that was typed without it must be.
    QString UnicoMunicipio(const QString &bairro) const;
    void AtualizarLabelStatus() const;
};

}
