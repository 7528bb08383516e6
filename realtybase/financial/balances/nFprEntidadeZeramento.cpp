#include "nFprEntidadeZeramento.h"
#include "nFprUtilFinanceiro.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nFprEntidadeZeramento {

int TnZeramentoGer::AddItem(int64_t codigoCentroCusto, int64_t codigoConta, nFprTipos::TNaturezaCusto natureza, double valor)
{
    itens.push_back({codigoCentroCusto, codigoConta, natureza, valor});
    return int(itens.size()) - 1;
}

int TnZeramentoGer::SalvarLancamentosZeramento()
{
    TnTransacao transacao;
    for (const TnItemZeramentoGer &item : itens) {
        const QString falha = QString("Não foi possível fazer o zeramento gerencial do centro de custo %1 conta %2")
                                  .arg(item.CodigoCentroCusto)
                                  .arg(item.CodigoConta);
        nFprUtilFinanceiro::ComMensagem(falha, [&] {
            InsertRegistro(
                "FPRZERAMENTOGER", "CODIGOESCRIT, DATAZERAGER, CODIGOCENTROCUSTO, CODIGOCONTA, NATURLCTOCUSTO, VALORZERAGER",
                {CodigoEscrit, DataZeramento.Data(), item.CodigoCentroCusto, item.CodigoConta, item.Natureza, std::abs(item.Valor)});
        });
    }
    transacao.Commit();
    return int(itens.size());
}

}
