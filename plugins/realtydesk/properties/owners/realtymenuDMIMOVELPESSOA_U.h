#pragma once
#include "nDMClientDataSet.h"
#include "zIriTipos.h"

namespace realtymenuDMIMOVELPESSOA_U {

/// The owners of a property, or the agents who brought it, with their shares. Of each kind the active ones have no more than
/// 100 % together, and one of them at most is in charge. Only who was written off can be deleted.
class TnMobDMIMOVELPESSOA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void DoMontarFiltro(QString &condicao) const override;
    void ValidarDado() override;

    virtual zIriTipos::TTipoGrupoPessoa PegarTipoVinculo() const { return emManutencao.value_or(zIriTipos::gpProprietario); }

    /// Opens the persons of one property in one role. Changes wait for ApplyUpdates; the shares are checked among the rows that
    /// are here, and who is in charge is the caller's to check.
    void AbrirParaManutencao(int64_t escritorio, int64_t imovel, zIriTipos::TTipoGrupoPessoa vinculo);
    /// Of the active ones, with the row that is being edited.
    double PegarTotalPorcentagem() const;
    static bool VerificaGrupoPessoa(int64_t pessoa, zIriTipos::TTipoGrupoPessoa grupo);
    /// Warns while nobody is in charge; when it validates, it refuses a second one.
    void VerificarResponsavel(bool validar);
    /// Someone has one row for a property, as its owner or as its agent.
    void VerificarVinculo() const;
    void VerificarPorcentagem();
    void AtualizarTotalPorcentagem();
    /// Writes the person off, after asking for the day, or takes that back. A refusal leaves the row as it was.
    void AlterarBaixa(bool baixar);

protected:
    void nClientDataSetNewRecord() override;
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterClose() override;
    void nClientDataSetBeforeDelete() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    QString NomeVinculo() const;
    bool Ativa() const { return !Campo("BAIXA").AsBoolean(); }
    /// Over the stored active rows of this property and kind, without the one that is being edited.
    Variant DasOutras(const QString &agregado, const QString &condicao = {}) const;
    /// In millionths of a per cent, with the row that is being edited.
    int64_t TotalPorcentagem() const;
    void CriarBotao(TnFormulario &form, bool baixar);
    void AtualizarForm();
    void IncluirNoGrupo(int64_t pessoa) const;
    double PorcentagemDasOutras() const;
    bool TemOutroResponsavel() const;

    std::optional<zIriTipos::TTipoGrupoPessoa> emManutencao;
};

class TnMobDMIMOVELPESSOAProp : public TnMobDMIMOVELPESSOA {
public:
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    void nClientDataSetBeforePost() override;

private:
    void MostrarContatos();
    void AvisarRepasses();
};

class TnMobDMIMOVELPESSOAAng : public TnMobDMIMOVELPESSOA {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    zIriTipos::TTipoGrupoPessoa PegarTipoVinculo() const override { return zIriTipos::gpAngariador; }
};

}
