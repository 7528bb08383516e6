#pragma once
#include "nDMClientDataSet.h"

namespace nCtrDMJanelaBase_U {

/// A window about one debit or settlement, which its registry copies into the main dataset: the declared fields stand above a
/// list that is loaded when the copy is posted. All of it is for reading.
class TnCtrDMJanelaBase : public TnDMClientDataSet {
public:
    virtual TnClientDataSet &Lista() = 0;

    QString GetFormClass() const override { return "TnCtrFMJanela"; }
    QString PegarVerificaSelecao() const override { return "CodigoEmpresa;CodigoEstab;DataLctoCtr_MAIORIGUAL"; }
    int PegarTipoObjeto() const override { return 2; }
    void nClientDataSetOpen() override;
    void Refresh() override {}
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    struct TnColuna {
        const char *Nome;
        TnFieldType Tipo;
        const char *Rotulo = nullptr; ///< without one it is hidden
        int Tamanho = 0;
    };
    static void CriarLista(TnClientDataSet &lista, std::initializer_list<TnColuna> colunas);
    virtual QString TituloDoRegistro() const = 0;
};

}
