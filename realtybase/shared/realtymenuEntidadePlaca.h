#pragma once
#include "nDateTime.h"
#include "nLocShare.h"
#include "zIriTipos.h"
#include <memory>
#include <vector>

/// The sign boards of an office: how many of each sign it has in stock and how many stand at properties.
namespace realtymenuEntidadePlaca {

struct TnPlacaMovimento : nLocShare::TIObject {
    int64_t CodigoEscrit = 0, CodigoMovimento = 0;
    zIriTipos::TnTipoMovimento TipoMovimento = zIriTipos::mvAquisicao;
    TDateTime DataMovimento;
    int64_t CodigoImovel = 0; ///< 0: it concerns no property
    int Quantidade = 0;
    int64_t CodigoPessoaFin = 0;
    double ValorUnitario = 0;
    QString Observacao;
};

/// The boards of one sign at one property.
struct TnPlacaImovel : nLocShare::TIObject {
    int64_t CodigoImovel = 0;
    QString DescrImovel;
    int SaldoSaida = 0;   ///< taken out to it
    int SaldoEntrada = 0; ///< returned from it
};

/// A sign: a stock of equal boards.
class TnPlaca : public nLocShare::TIObject {
public:
    int64_t CodigoEscrit = 0, CodigoPlaca = 0;
    QString Referencia, NumeroSerie;
    int64_t TipoPlaca = 0;
    QString DescrTipoPlaca;
    double Comprimento = 0, Altura = 0;
    int SaldoAtual = 0;   ///< in stock at the office
    int SaldoImoveis = 0; ///< out at properties
    int SaldoTotal = 0;
    std::vector<std::unique_ptr<TnPlacaMovimento>> Movimento;
    std::vector<std::unique_ptr<TnPlacaImovel>> Imoveis; ///< one for each property

    /// Does nothing when the sign has that property already.
    void AdicionarImovel(std::unique_ptr<TnPlacaImovel> imovel);
    void AdicionarImovel(const TnPlacaMovimento &movimento);
    /// Its position in Imoveis, or -1.
    int BuscarImovel(int64_t codigoImovel) const;
    void RemoverImovel(int64_t codigoImovel);
    /// " | Referência | Tipo | 1,00 x 2,00", the height first.
    QString MontarDescricaoPlaca() const;
};

struct TnSaldoPlaca {
    TnSaldoPlaca(int64_t codigoEscrit, int64_t codigoPlaca) : CodigoEscrit(codigoEscrit), CodigoPlaca(codigoPlaca) {}
    int64_t CodigoEscrit, CodigoPlaca;
    int SaldoSaida = 0;
};

class TnListaPlaca : public nLocShare::TIObject {
public:
    std::vector<std::unique_ptr<TnPlaca>> ListaPlacas;

    /// The list that the process of movements fills; the next call after Destruir makes a new one.
    static TnListaPlaca &GetInstance();
    static void Destruir();
    /// Nothing when the list doesn't have it.
    TnPlaca *GetPlaca(int64_t codigoPlaca) const;
};

}
