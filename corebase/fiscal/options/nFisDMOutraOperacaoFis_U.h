#pragma once
#include "nControleOperacaoFis_U.h"
#include "nDMClientDataSet.h"

namespace nFisDMOutraOperacaoFis_U {

/// Base of the registries of amounts that adjust an assessment by hand. Their rows have CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS
/// and CODIGOOPERACAOFIS. In an assessed period, fields with "VALOR" or "CODIGOTABCTBFIS" in their name stay as they are.
class TnFisDMOutraOperacaoFis : public TnDMClientDataSet {
public:
    TnFisDMOutraOperacaoFis() { FControleOperacao.LancaOutraOper = true; }

    bool EhLucroReal = false, EhSSimples = false, EhLalur = false; ///< their rows may be all zero
    /// The tax whose assessed periods protect the rows; 0 for none.
    virtual int64_t GetTipoImposto() const { return 0; }
    virtual bool ExisteApuracao() const { return ApuradoEm(Data()); }

    /// Of the row's establishment or, without a row, of the chosen one.
    QString GetSiglaEstado() const;
    // The options in force at the row's date.
    TDateTime GetDataOpcaoLP() const;
    TDateTime GetDataOpcaoLR() const;
    /// The operation is one of those that the detailing of SPED PIS/COFINS replaces.
    bool OperFisSPEDPisCofins() const;
    bool ApuracaoPorSPEDPisCofins() const;

    void ConfigurarTabela() override;
    void AntesConfigurar(TnFormulario &form) override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ValidarDado() override;
    void DoCODIGOTABCTBFISSetText(TField &campo, const QString &texto);
    void DoDATALCTOFISOnExit();

protected:
    void nClientDataSetAfterOpen() override;
    void nClientDataSetBeforeDelete() override;
    nControleOperacaoFis_U::TnControleOperacaoFis FControleOperacao;

private:
    int64_t Empresa() const { return Campo("CODIGOEMPRESA").AsInteger(); }
    int64_t Estab() const { return Campo("CODIGOESTAB").AsInteger(); }
    TDateTime Data() const { return Campo("DATALCTOFIS").AsDateTime(); }
    bool ApuradoEm(TDateTime data) const;
    std::vector<TField *> CamposCom(const char *parte) const;
    void ValidarPeriodoSelecionado() const;
    void ValidarValores() const;
    void ValidarApurado() const;
};

}
