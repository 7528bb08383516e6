#pragma once
#include "nLocEntidadeRecibo.h"

/// Where properties, contracts and receipts are kept. Take a repository for one run: it remembers the office's events.
namespace nLocEntidadesRepInf {

using nLocEntidadeContrato::TContrato;
using nLocEntidadeImovel::TImovel;
using nLocEntidadeRecibo::TRecibo;
using TListaImoveis = std::vector<std::shared_ptr<TImovel>>;

class IContratoRep {
public:
    virtual ~IContratoRep() = default;
    /// Stores the write-off, unless the contract has one already.
    virtual void save(const TContrato &contrato) = 0;
    /// Two at most: the running one first, then the one that ended last.
    virtual std::vector<std::shared_ptr<TContrato>> FindByImovel(int64_t codigoImovel, int64_t codigoEscrit) = 0;
};

class IImovelRep {
public:
    virtual ~IImovelRep() = default;
    /// Properties of one office, with a few queries for all of them.
    virtual void Carregar(const TListaImoveis &imoveis) = 0;
    virtual void Carregar(TImovel &imovel) = 0;
    /// Nothing is loaded yet.
    virtual std::shared_ptr<TImovel> Criar(int64_t codigoImovel, int64_t codigoEscrit) = 0;
    virtual std::shared_ptr<TImovel> Find(int64_t codigoImovel, int64_t codigoEscrit) = 0;
};

class IReciboRep {
public:
    virtual ~IReciboRep() = default;
    /// Under its number or, without one, the next. Lines of 0 or less aren't stored, and leave their fixed entry open.
    virtual void Save(TRecibo &recibo) = 0;
    /// All or none, of one office, numbered in their order. Those without lines to store are passed over and keep the number 0.
    virtual void Save(const nLocEntidadeRecibo::TListaRecibos &recibos) = 0;
    /// With its lines as they were stored, and its property as it is now; nothing when there is none.
    virtual std::unique_ptr<TRecibo> Find(int64_t codigoRecibo, int64_t codigoEscrit) = 0;
};

struct TFabricaRepCds {
    static std::unique_ptr<IContratoRep> CriarContratoRep();
    static std::unique_ptr<IImovelRep> CriarImovelRep();
    static std::unique_ptr<IReciboRep> CriarReciboRep();
};

}
