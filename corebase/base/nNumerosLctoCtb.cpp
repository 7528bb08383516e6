/*
 * Hands out keys and transaction numbers for a company's accounting entries, asking for the
 * company's lock before each reservation. TnControleTransacao draws its numbers through a reserve,
 * and maps those of a file to new ones.
 */
#include "nNumerosLctoCtb.h"

namespace {
const QString DaEmpresa = "CODIGOEMPRESA = :CODIGOEMPRESA";

int64_t ReservarDoLcto(const QString &campo, int empresa, int64_t quantidade = 1, int64_t minimo = 1)
{
    TravarEmpresaCtb(empresa);
    return ReservarCodigos("LCTOCTB", campo, DaEmpresa, {empresa}, quantidade, minimo);
}
}

void TravarEmpresaCtb(int64_t empresa)
{
    // Does nothing outside a transaction or on a database other than Firebird.
    if (nDMConexao.InTransaction() && nDMConexao.PegarTipoCon() == FireBird)
        ExecutarSQLDireto("execute procedure TRAVAREMPRESACTB(:CODIGOEMPRESA)", {empresa});
}

int64_t ProximaChaveLctoCtb(int empresa, int64_t quantidade) { return ReservarDoLcto("CHAVELCTOCTB", empresa, quantidade); }

int64_t PegarProximaTransacao(int empresa, int64_t transacao)
{
    if (transacao < 0)
        return ReservarDoLcto("TRANSCTB", empresa);
    // If the next number is 8, a given 10 asks for no numbers but a minimum of 11; a given 5 needs
    // nothing.
    if (PegarProximoCodigo("LCTOCTB", "TRANSCTB", DaEmpresa, {empresa}) <= transacao)
        ReservarDoLcto("TRANSCTB", empresa, 0, transacao + 1);
    return transacao;
}

int64_t TnControleTransacao::PegarProximo()
{
    // Numbers reserved for one company don't serve another, so the reserve is dropped when the
    // company changes.
    if (std::exchange(empresa, CodigoEmpresa) != CodigoEmpresa)
        adiante = TnNumerosAdiante();
    return adiante.Pegar([this](int64_t quantidade) { return ReservarDoLcto("TRANSCTB", empresa, quantidade); });
}

int64_t TnControleTransacao::Pegar(int64_t doArquivo)
{
    const auto [item, nova] = doArquivos.try_emplace(doArquivo);
    if (nova)
        item->second = PegarProximo();
    return item->second;
}
