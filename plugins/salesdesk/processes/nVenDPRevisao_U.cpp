#include "nVenDPRevisao_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nVenDPRevisao_U {

TnClientDataSet::TBookmark TnVenDPRevisao::Incluir(std::initializer_list<std::pair<const char *, Variant>> valores,
                                                   const TnClientDataSet *origem)
{
    TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
    if (origem)
        SincronizeDataSetValues(*origem, nClientDataSet);
    for (const auto &[coluna, valor] : valores)
        if (TField *campo = nClientDataSet.FindField(coluna))
            *campo = valor;
    edicao.Post();
    return nClientDataSet.GetBookmark();
}

void TnVenDPRevisao::TravarVenda(int64_t venda, bool podeEstarCancelada) const
{
    const auto linha = ExecutarSQL("select DATACANCELAMENTO from VENDA where CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA with lock",
                                   {Escritorio(), venda});
    if (!podeEstarCancelada && !linha->Fields(0).IsNull())
        throw Exception(QString("A venda %1 está cancelada.").arg(venda));
}

void TnVenDPRevisao::Alterada(int64_t venda)
{
    throw Exception(QString("A venda %1 foi alterada por outra pessoa. Execute de novo.").arg(venda));
}

}
