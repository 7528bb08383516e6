#include "nFisSfuncoesTabelas_U.h"
#include "nGrafoTabelas.h"
#include "nUtilitarios.h"

namespace nFisSfuncoes_U {
namespace {

struct TnDependentes {
    TnGrafoTabelas Grafo;
    const QStringList Entrada = Grafo.Dependentes("LCTOFISENT"), Saida = Grafo.Dependentes("LCTOFISSAI");
};

}

QStringList GetListaTabelasDependentes(const QString &tabela) { return TnGrafoTabelas().Dependentes(tabela); }
const QStringList &GetListaTabelasDependentesEntrada() { return TnSingleton<TnDependentes>::GetInstance().Entrada; }
const QStringList &GetListaTabelasDependentesSaida() { return TnSingleton<TnDependentes>::GetInstance().Saida; }

}
