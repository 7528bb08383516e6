#pragma once
#include "nDMPowerParamGrid.h"

/// What the tabs of the general consultation of a company share.
namespace nOrgConsultaGeralBase_U {

struct TnColunaConsulta {
    QString Nome, Caption; ///< one without a caption isn't shown
    TnFieldType Tipo = ftString;
};
/// Makes the fields anew and opens the dataset empty. Numbers with decimals are shown as amounts.
void CriarColunas(TnClientDataSet &dados, const std::vector<TnColunaConsulta> &colunas);

/// Rows, and below them the details of the current one. The details of all rows are one dataset.
class TnOrgDPMestreDetalhe : public TnDMPowerParamGrid {
public:
    TnClientDataSet nClientDataSetDet;

    void DataModuleCreate() override;
    void ValidarDado() override;
    void Executar() override;

protected:
    /// The columns that tie a detail to its row.
    explicit TnOrgDPMestreDetalhe(QStringList ligacao) : ligacao(std::move(ligacao)) {}
    virtual void CriarCampos() = 0;
    virtual void Preencher() = 0;
    virtual void AbrirDetalhe();
    void FecharDetalhe() { nClientDataSetDet.SetFiltered(false); }
    int64_t Empresa() const { return Param("pCodigoEmpresa").AsInteger(); }

private:
    const QStringList ligacao;
};

}
