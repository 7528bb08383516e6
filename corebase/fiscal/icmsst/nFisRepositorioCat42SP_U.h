#pragma once
#include <QString>

namespace nFisRepositorioCat42SP_U {

/// The queries behind São Paulo's CAT 42. Their parameters come in the order in which they are named here.
class TnFisRepositorioCat42SP {
public:
    // The returns of sales and of purchases, for an "in (…)".
    static QString GetFiltroCFOPEntradasConsiderar();
    static QString GetFiltroCFOPSaidasDesconsiderar();

    /// Company, establishment, product, first and last day; the newest first.
    static QString GetSqlDadosEntradas();
    /// Company, establishment, first and last day.
    static QString GetSqlDadosSaidas();
    /// The CFOPs of those exits that still need a legal framing.
    static QString GetSqlValidarDadosSaidas();
    /// Company, establishment, first day.
    static QString GetSqlDadosInv();
    /// Company, first and last day: the latest change of each field of a product.
    static QString GetSqlDadosRegistro0205();
};

}
