#pragma once
#include "nTipoMovimento.h"
#include <QString>
#include <memory>

namespace nUtilConfigEFDContaCtb_U {

/// An item of a fiscal entry.
struct TnParansEFDObterContaCtb {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, ChaveLctoFis = 0, CodigoCFOP = 0, CodigoProduto = 0;
    int64_t FormaContabilizacao = 0; ///< 0: the entry isn't posted to the books
    TTipoMovimento TipoMovimento = tmEntrada;
};

/// A link in the chain that finds the account which EFD-Contribuições reports for an item. What a link doesn't find, it asks
/// its successor for.
class TnEFDObterContaCtb {
public:
    virtual ~TnEFDObterContaCtb() = default;
    void SetSucessor(std::unique_ptr<TnEFDObterContaCtb> seguinte) { sucessor = std::move(seguinte); }
    /// Empty when nobody knows it.
    virtual QString ObterContaCtb(const TnParansEFDObterContaCtb &item) = 0;

protected:
    QString OuDoSucessor(const QString &conta, const TnParansEFDObterContaCtb &item) const;

private:
    std::unique_ptr<TnEFDObterContaCtb> sucessor;
};

/// The account of the item's CFOP.
class TnEFDObterContaCtbConfigCFOP : public TnEFDObterContaCtb {
public:
    QString ObterContaCtb(const TnParansEFDObterContaCtb &item) override;
};

/// The product's account of expenses or of revenue.
class TnEFDObterContaCtbConfigProduto : public TnEFDObterContaCtb {
public:
    QString ObterContaCtb(const TnParansEFDObterContaCtb &item) override;
};

/// The account that took most of the entry's postings. For a purchase the postings of its withheld taxes are the last resort,
/// after the successor.
class TnEFDObterContaCtbIntegracaoContabil : public TnEFDObterContaCtb {
public:
    QString ObterContaCtb(const TnParansEFDObterContaCtb &item) override;
};

}
