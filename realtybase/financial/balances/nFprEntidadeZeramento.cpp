/*
 * Collects amounts for pairs of cost centre and account and stores them in one transaction, merged
 * with what the same office, day and pair already has. An error in any item leaves before the
 * commit. Save once per object: the items stay in the list, and each save adds to the stored
 * amounts.
 */
#include "nFprEntidadeZeramento.h"
#include "nFprUtilFinanceiro.h"
#include "nTransacao.h"
#include "nUtil.h"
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
            // What came in after an earlier zeroing of that day joins it.
            const QString doPar = "CODIGOESCRIT = :ESCRIT and DATAZERAGER = :DATA and CODIGOCENTROCUSTO = :CENTRO and CODIGOCONTA = :CONTA";
            const VariantList par{CodigoEscrit, DataZeramento.Data(), item.CodigoCentroCusto, item.CodigoConta};
            const double antes = PegarValorCampo("FPRZERAMENTOGER", "sum(NATURLCTOCUSTO * VALORZERAGER)", doPar, par).AsFloat();
            // Works with signed amounts, debits above 0: a stored debit of 100 and a new credit of
            // 130 give -30, written as nature -1 and amount 30. A result of 0 keeps the item's
            // nature.
            const double valor = RoundValor(antes + int(item.Natureza) * std::abs(item.Valor));
            // Deleting first leaves a single row for the pair and day, already holding the old
            // amount.
            LimpaRegistro("FPRZERAMENTOGER", doPar, par);
            InsertRegistro("FPRZERAMENTOGER", "CODIGOESCRIT, DATAZERAGER, CODIGOCENTROCUSTO, CODIGOCONTA, NATURLCTOCUSTO, VALORZERAGER",
                           {par[0], par[1], par[2], par[3],
                            valor == 0      ? int(item.Natureza)
                                : valor < 0 ? -1
                                            : 1,
                            std::abs(valor)});
        });
    }
    transacao.Commit();
    return int(itens.size());
}

}
