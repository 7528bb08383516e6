/*
 * Computes the next contract code, switches the delete trigger of transactions and keeps the
 * installed helper, with a default behind it.
 */
#include "neSocialUtil.h"
#include "nGatilhos.h"
#include "nUtilDB.h"

int64_t TneSocialUtil::PegarProximoCodigoFuncContr(int64_t empresa) const
{
    const auto proximo = [&](const char *tabela) {
        return PegarProximoCodigo(tabela, "CODIGOFUNCCONTR", "CODIGOEMPRESA = :EMPRESA", {empresa});
    };
    // With 8 next in one table and 12 in the other, 12 is the code free in both.
    return std::max(proximo("FUNCCONTRATO"), proximo("FUNCCONTRATOPRE"));
}

void TneSocialUtil::DesabilitarGatilhoeSocialTransacao() const { ControlaEstadoTrigger("ESOCIALTRANSACAOBD", false); }
void TneSocialUtil::HabilitarGatilhoeSocialTransacao() const { ControlaEstadoTrigger("ESOCIALTRANSACAOBD", true); }

static TneSocialUtil *instalado = nullptr;

TneSocialUtil &eSocialUtil()
{
    static TneSocialUtil nenhum;
    return instalado ? *instalado : nenhum;
}

void SeteSocialUtil(TneSocialUtil *outro) { instalado = outro; }
