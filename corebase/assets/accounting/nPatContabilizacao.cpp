/*
 * Gives asset entries their pairing key, moves assets between entries that are merged, and expands
 * the placeholders of a history complement from the entry's date and first asset.
 */
#include "nPatContabilizacao.h"
#include "nDateUtil.h"
#include "nUtilDB.h"

namespace nPatContabilizacao {

QString TnPatLancamento::GetChaveLcto() const
{
    const QString chave = TLancamentoBase::GetChaveLcto() + ';' + TipoLancamento;
    return BensRelac.empty() ? chave : chave + ';' + QString::number(BensRelac.front().CodigoBem);
}

void TnPatLancamento::TransferirRelac(TLancamentoBase &absorvido)
{
    std::vector<TnPatBemRelac> &outros = dynamic_cast<TnPatLancamento &>(absorvido).BensRelac;
    // Appending keeps the first asset, and with it the key, of an entry that already has one. The
    // absorbed assets come in reverse: 1 absorbing 4, 5 gives 1, 5, 4.
    BensRelac.insert(BensRelac.end(), outros.rbegin(), outros.rend());
    outros.clear();
}

void PreencherDatas(TnPatLancamento &lancamento)
{
    lancamento.ComplHistCtb.replace("[DATA]", FormatDateTime("dd/mm/yyyy", lancamento.DataLcto), Qt::CaseInsensitive)
        .replace("[COMPET]", FormatDateTime("mm/yyyy", lancamento.DataLcto), Qt::CaseInsensitive);
}

void TnPatComplementoHistoricoCtb::GerComplementoHistorico(TnPatLancamento &lancamento)
{
    const TnPatBemRelac &bem = lancamento.GetBenRelac(0);
    // Both fields must be set before PegarDescrConta reads them. An entry without assets has
    // already thrown in GetBenRelac.
    empresa = lancamento.CodigoEmpresa;
    conta = bem.TabelaCtb;
    PreencherDatas(lancamento);
    lancamento.ComplHistCtb.replace("[DESCRCONTACTB]", PegarDescrConta(), Qt::CaseInsensitive)
        .replace("[CHAVELANCAMENTO]", QString::number(bem.CodigoBem));
}

QString TnPatComplementoHistoricoCtb::PegarDescrConta() const
{
    return PegarValorCampo("PLANOESPEC", "DESCRCONTA", "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA", {empresa, conta}).AsString();
}

}
