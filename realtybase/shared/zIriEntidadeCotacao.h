#pragma once
#include "nDateTime.h"
#include "zIriTipos.h"
#include <memory>
#include <vector>

/// The CUB, the monthly index of construction costs, as builders' unions publish it on their pages.
namespace zIriEntidadeCotacao {

struct TnCotacaoMoeda {
    double Valor = 0; ///< for a square metre
    TDateTime Data;   ///< the first day of its month
};

/// Reads the page of one union. A page that can't be fetched raises; one that looks different now gives fewer values or none.
class TnBuscadorDadosCub {
public:
    virtual ~TnBuscadorDadosCub() = default;
    virtual std::vector<TnCotacaoMoeda> Buscar() = 0;
};

struct TnBuscadorDadosCubFactory {
    /// Nothing for a source that has no page.
    static std::unique_ptr<TnBuscadorDadosCub> CriarInstancia(zIriTipos::TnSiteDadosCUB site);
};

QString GetURLAsString(const QString &endereco);

}
