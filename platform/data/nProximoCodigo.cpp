#include "nProximoCodigo.h"

int64_t TnProximoCodigo::GetProximoCodigo()
{
    auto vago = vagos.find(Filtro);
    if (vago == vagos.end()) {
        TnLote &lote = lotes[Filtro];
        if (lote.Proximo == lote.Fim) {
            // Each reservation is a commit: long runs take several codes at a time, but never lose many.
            const int64_t quantidade = maximo == 0 ? std::min<int64_t>(1 + lote.Dados / 8, 64) : 1;
            lote.Proximo = ReservarCodigos(tabela, campo, Filtro, {}, quantidade, minimo);
            lote.Fim = lote.Proximo + quantidade;
        }
        ++lote.Dados;
        codigo = lote.Proximo++;
        if (maximo == 0 || codigo <= maximo)
            return codigo;
        vago = vagos.emplace(Filtro, minimo - 1).first;
    }
    // The highest code is taken: what is left lies between the others.
    return vago->second = codigo = PegarCodigoVago(tabela, campo, Filtro, {}, maximo, vago->second + 1);
}

namespace {
const QString DaEmpresa = "CODIGOEMPRESA = :CODIGOEMPRESA";

/// Inside a transaction the count stays locked, so the company's lock, which the entries will need, is taken before it.
int64_t ReservarDoLcto(const QString &campo, int empresa, int64_t quantidade = 1, int64_t minimo = 1)
{
    TravarEmpresaCtb(empresa);
    return ReservarCodigos("LCTOCTB", campo, DaEmpresa, {empresa}, quantidade, minimo);
}
}

void TravarEmpresaCtb(int64_t empresa)
{
    if (nDMConexao.InTransaction() && nDMConexao.PegarTipoCon() == FireBird)
        ExecutarSQLDireto("execute procedure TRAVAREMPRESACTB(:CODIGOEMPRESA)", {empresa});
}

int64_t ProximaChaveLctoCtb(int empresa, int64_t quantidade) { return ReservarDoLcto("CHAVELCTOCTB", empresa, quantidade); }

int64_t PegarProximaTransacao(int empresa, int64_t transacao)
{
    if (transacao < 0)
        return ReservarDoLcto("TRANSCTB", empresa);
    if (PegarProximoCodigo("LCTOCTB", "TRANSCTB", DaEmpresa, {empresa}) <= transacao)
        ReservarDoLcto("TRANSCTB", empresa, 0, transacao + 1);
    return transacao;
}

int64_t TnControleTransacao::PegarProximo()
{
    if (empresa != CodigoEmpresa || proxima == fim) {
        // Long runs take more and more of them at a time.
        lote = empresa == CodigoEmpresa ? std::min<int64_t>(lote * 2, 256) : 1;
        empresa = CodigoEmpresa;
        proxima = ReservarDoLcto("TRANSCTB", empresa, lote);
        fim = proxima + lote;
    }
    return proxima++;
}

int64_t TnControleTransacao::Pegar(int64_t doArquivo)
{
    const auto [item, nova] = doArquivos.try_emplace(doArquivo);
    if (nova)
        item->second = PegarProximo();
    return item->second;
}
