#pragma once
#include "nOrigemGuia.h"

namespace nDARF_U {

/// The guide of federal taxes.
class TnOrigemDARF : public nOrigemGuia::TnOrigemGuia {
public:
    TnOrigemDARF();

    // What stands on every guide.
    QString TituloDARF, TextoAcimaTitulo, TituloTextoCompl, TextoCompl0, TextoCompl1, TextoCompl2;
    QString CaptionValor1, CaptionValor2, CaptionValor3, CaptionValor4, CaptionValor5, CaptionValor6, CaptionValor7, CaptionValor8,
        CaptionValor9, CaptionValor10, CaptionValor11;

    /// A client (CODIGOCLIENTE) beside each other one with the same root of the CNPJ (CODIGOCLIENTEOLD).
    TnClientDataSet cdsMatrizFilial;
    /// Fills it anew, for a registration with its punctuation. The clients are read once.
    void ConfigClienteMatrizFilial(const QString &inscrFederal, int64_t cliente);

    /// Descendants write their rows themselves.
    void Adicionar() {}

private:
    std::unique_ptr<TnClientDataSet> clientes;
};

}
