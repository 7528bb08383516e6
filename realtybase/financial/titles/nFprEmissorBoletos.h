#pragma once
#include "nBoleto.h"
#include <memory>

class TnClientDataSet;

namespace nFprEmissorBoletos {

/// What a boleto takes from its title.
struct TnDadosBoleto {
    int64_t CodigoTitulo = 0, CodigoPessoaFin = 0;
    double Valor = 0;
    TDateTime DataLcto, DataVencto;
};

/// Computes and stores the boletos of one configuration for one payer. Make it inside a transaction: until that ends, no other
/// station takes numbers of the configuration.
class TnEmissorBoletos {
public:
    TnEmissorBoletos(int64_t codigoEscrit, int64_t configuracao, int64_t codigoPessoaFin);
    ~TnEmissorBoletos();

    /// EMPRESACFGBOLETO.NOSSONUMERO: the last one used after a title list, the next one after a renegotiation.
    int64_t NossoNumeroGravado() const;
    bool NossoNumeroEmUso(int64_t numero) const;
    static void GravarNossoNumero(int64_t codigoEscrit, int64_t configuracao, int64_t numero);

    /// Whose highest code a new boleto follows.
    enum TnNumeracao { DoEscritorio, DeTodos };
    // Both raise "Erro ao tentar gerar boleto!".
    int64_t Emitir(const TnDadosBoleto &dados, int64_t nossoNumero, TnNumeracao numeracao);
    void Reemitir(const TnDadosBoleto &dados, int64_t nossoNumero, int64_t codigo);

private:
    nBoleto::TBoleto &CriarBoleto(const TnDadosBoleto &dados, int64_t nossoNumero, int64_t codigo);
    void Gravar(nBoleto::TBoleto &boleto) const;

    const int64_t codigoEscrit, configuracao;
    std::unique_ptr<TnClientDataSet> cdsConfBoleto, cdsSacado;
    nBoleto::TBoletoList boletos;
};

}
