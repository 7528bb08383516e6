#pragma once
#include "nAviso.h"
#include "nDPGerarArquivoGenerator_U.h"

namespace DadosBeneficioValeTransp {

enum TnArquivoExportValeTransporte { taevtVtSpTransp };

/// Writes the order with which the transport operator tops up the employees' cards: for each the card, the days of use, the
/// value of a day and the name. Set the members, then ExecutarArquivo.
class TnDadosBeneficioValeTransp : public nDPGerarArquivoGenerator_U::TnDPGerarArquivoGenerator {
public:
    /// Inclusion lists.
    QString CodigoEmpresa, CodigoEscVt, CodigoEstab, CodigoFuncContr;
    QString CodigoOutEmp; ///< vouchers know nothing of other companies: a list here is refused
    TDateTime DataInicial, DataFinal;
    QString Diretorio;
    TnArquivoExportValeTransporte LayoutArquivo = taevtVtSpTransp;

    /// Employees without a card number are listed in FAvisos and end it in a silent abort; an earlier file then stays as it is.
    void ExecutarArquivo() override;
    nAviso::TnAviso FAvisos;

    QString GetFileNameArquivo() override;
    QString EnderecoArquivo();
    void DepoisConfigurar(TnFormulario &form) override;

private:
    void ConfirmarSubstituicao();
    std::unique_ptr<TnClientDataSet> Selecionar() const;
    void ExigirCartoes(TnClientDataSet &usos);
    void CriarRegistro(TnClientDataSet &usos);
};

}
