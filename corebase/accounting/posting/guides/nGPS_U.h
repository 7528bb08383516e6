#pragma once
#include "nOrigemGuia.h"
#include <array>

namespace nGPS_U {

enum TnOrdenacao { toClienteDataVcto = 0, toNomeDataVcto = 1, toInscrFederalDataVcto = 2 };

/// The values of one guide. Each goes to the field of its name, but InscricaoFederal to INSCRFEDERAL.
struct TDadosGPS {
    QString Nome, NomeEstab, Telefone, Endereco, BairroEndereco, CepEndereco, Municipio, Estado, Nome1, Observacao;
    QString Inscricao, InscricaoFederal, InscrCliente, CodigoPagamento, Compet, CodigoEmpresa, CodigoEstab;
    int64_t CodigoCliente = 0, NotaFiscal = 0, TipoGPS = 0;
    double ValorINSS = 0, ValorOutras = 0, ValorMultaJuros = 0, ValorRemunTerc = 0, ValorRemunFunc = 0;
    TDateTime DataVcto, PeriodoApuracao, DataCompet;
    /// The small debits that were carried into it, for DATAACUM1 to 6 and VALORACUM1 to 6; Mais says that there are more.
    std::array<QString, 6> DataAcum, ValorAcum;
    QString Mais;
};

/// The guide of the social security. A descendant sets the values of each one and calls Adicionar.
class TnOrigemGPS : public nOrigemGuia::TnOrigemGuia, public TDadosGPS {
public:
    TnOrigemGPS();

    // They have no field, and stay from one guide to the next.
    QString OutrasInf;
    int QuantidadeRegistros = 0;

    TnOrdenacao Ordenacao() const { return ordenacao; }
    void SetOrdenacao(TnOrdenacao nova);
    /// Adds the guide and clears its values.
    void Adicionar();

protected:
    void Limpar() { static_cast<TDadosGPS &>(*this) = {}; }

private:
    TnOrdenacao ordenacao = toClienteDataVcto;
};

}
