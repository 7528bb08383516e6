/*
 * Makes the entries by physical place: a row gives one entry, whose charge account may come from
 * the place and whose batch number is built from the line and the establishment. Both public
 * methods prepare the run and meet in Gerar, which loads the places' accounts and hands the tables
 * to the base class. That one calls back the overrides here and then merges and rounds. The place
 * is kept in FCodigoLocalFisico because the account is asked for after the cursor has moved on.
 */
#include "nPatServicoContabilizacaoCalvessa.h"
#include "nProgresso.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nPatTabelaCtb;

namespace nPatServicoContabilizacaoCalvessa {

void TnPatServicoContabilizacaoCalvessa::GerarLancamentos(TGrupoLancamento &grupo, int64_t empresa, int64_t estab, TDateTime periodo,
                                                          const QString &tipos, bool contabilizaItem, TnFraProgresso *progresso)
{
    Iniciar(grupo, empresa, estab, periodo, tipos, contabilizaItem);
    Gerar(TnPatRepositorioTabelaCtb::TabelasCtb(empresa), progresso, TpTotal);
}

void TnPatServicoContabilizacaoCalvessa::GerarLancamentosComFiltro(TGrupoLancamento &grupo, int64_t empresa, int64_t estab,
                                                                   TDateTime periodo, const QString &tipos, const QString &contas,
                                                                   const QString &contasExcluidas, TTipoLancamentoTabela tipoLinha,
                                                                   const QStringList &regras, bool contabilizaItem,
                                                                   TnFraProgresso *progresso, TIncProgresso barra, int natureza)
{
    Iniciar(grupo, empresa, estab, periodo, tipos, contabilizaItem);
    Gerar(TnPatRepositorioTabelaCtb::TabelasCtb(empresa, contas, contasExcluidas, tipoLinha, natureza, regras), progresso, barra);
}

void TnPatServicoContabilizacaoCalvessa::Gerar(const TnTabelas &tabelas, TnFraProgresso *progresso, TIncProgresso barra)
{
    // Has to be loaded before the tables are processed, as GetContaContabil searches it. The order
    // is that of the search key.
    cdsInfoAdicCalvessa =
        ExecutarSQL("select * from PATINFOCTBADICCALVESSA where CODIGOEMPRESA = :EMPRESA order by CODIGOLOCALFISICO", {FCodigoEmpresa});
    const auto liberar = qScopeGuard([this] { cdsInfoAdicCalvessa.reset(); });
    GerarTabelas(tabelas, [&] {
        if (progresso)
            barra == TpTotal ? progresso->IncProgressoTotal() : progresso->IncProgressoParcial();
    });
}

void TnPatServicoContabilizacaoCalvessa::GerarLancamentosTabela()
{
    PercorrerRegras(true, [this] {
        while (!cdsDados->Eof()) {
            // Read before the next call moves the cursor, or the account would be that of the
            // following row's place.
            FCodigoLocalFisico = Linha().CodigoLocalFisico.AsInteger();
            TnGerenciais gerenciais;
            const double valor = GerarLancamentoGerencialTabela(gerenciais);
            // The type is the line's own, without regard to the asset's. The batch is set at once
            // because the merge compares it.
            if (TnPatLancamento *lancamento = CriarLancamento(FLcto->TipoLancamento, valor, gerenciais))
                lancamento->Lote = MontarLoteLancamento(*lancamento);
        }
    });
}

double TnPatServicoContabilizacaoCalvessa::GerarLancamentoGerencialTabela(TnGerenciais &gerenciais)
{
    // Needs no loop over the asset's rows, so an entry starts with one split at most. All is read
    // before the cursor moves.
    LerBem();
    const double valor = ValorDaLinha();
    if (const int64_t centro = Linha().CentroCusto.AsInteger(); centro != 0 && PodeGerarLancamentoGerencial(*FLcto))
        AddGerencial(gerenciais, FLcto->ContaCtbLcto, centro, Linha().Data.AsDateTime(), valor);
    cdsDados->Next();
    return valor;
}

int64_t TnPatServicoContabilizacaoCalvessa::GetContaContabil() const
{
    // The keys are in small letters to match the lowered formula. Only a formula that is the
    // variable alone finds a column.
    static const QHash<QString, QString> colunas = {
        {"vlrenc", "ContaCtbEncFiscal"}, {"vlrencsoc", "ContaCtbEncSocietario"}, {"vlrencjus", "ContaCtbEncJusto"}};
    const QString coluna = colunas.value(Trim(FLcto->RegraValorLctoCtb).toLower());
    // A place that isn't registered, or has 0 in the column, falls back to the line's account.
    if (FLcto->Natureza == 1 && !coluna.isEmpty() && cdsInfoAdicCalvessa->FindKey({FCodigoLocalFisico}))
        if (const int64_t doLocal = (*cdsInfoAdicCalvessa)[coluna].AsInteger())
            return doLocal;
    return FLcto->ContaCtbLcto;
}

QString TnPatServicoContabilizacaoCalvessa::GetIdentificacaoLancamento(const TLancamentoBase &lancamento) const
{
    const QString chave = TnPatServicoContabilizacao::GetIdentificacaoLancamento(lancamento) + ';' + QString::number(lancamento.Lote);
    // An entry has one split at most when its identification is taken, so the first one's centre
    // stands for it. Entries of different centres stay apart.
    return lancamento.Gerenciais.empty() ? chave : chave + ';' + QString::number(lancamento.Gerenciais.front()->CodigoCentroCusto);
}

int64_t TnPatServicoContabilizacaoCalvessa::MontarLoteLancamento(const TLancamentoBase &lancamento) const
{
    // The parts are joined as text: batch 12 and establishment 123 give 12123000000, which needs
    // 64 bits.
    return (QString::number(FLcto->Lote) + PreencherEsquerda(QString::number(lancamento.CodigoEstab), 3) + "000000").toLongLong();
}

}
