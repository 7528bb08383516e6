#pragma once
#include "nPatServicoContabilizacao.h"

namespace nPatServicoContabilizacaoCalvessa {

/// The bar that each table advances.
enum TIncProgresso { TpTotal, TpParcial };

/// One customer's posting: by physical place, which gives the accounts of charges (PATINFOCTBADICCALVESSA). Entries have the type of
/// their rule line, stay single-sided, and merge only within a batch and cost centre. Nothing is apportioned by percentages.
class TnPatServicoContabilizacaoCalvessa : public nPatServicoContabilizacao::TnPatServicoContabilizacao {
public:
    void GerarLancamentos(TGrupoLancamento &grupo, int64_t empresa, int64_t estab, TDateTime periodo, const QString &tipos,
                          bool contabilizaItem, TnFraProgresso *progresso = nullptr) override;
    /// Only the tables and lines that TnPatRepositorioTabelaCtb::TabelasCtb finds with these filters.
    void GerarLancamentosComFiltro(TGrupoLancamento &grupo, int64_t empresa, int64_t estab, TDateTime periodo, const QString &tipos,
                                   const QString &contas, const QString &contasExcluidas, nPatTabelaCtb::TTipoLancamentoTabela tipoLinha,
                                   const QStringList &regras, bool contabilizaItem, TnFraProgresso *progresso, TIncProgresso barra,
                                   int natureza);

protected:
    void GerarLancamentosTabela() override;
    double GerarLancamentoGerencialTabela(TnGerenciais &gerenciais) override;
    int64_t GetContaContabil() const override;
    QString GetIdentificacaoLancamento(const TLancamentoBase &lancamento) const override;
    /// The line's batch, the establishment in three digits, and six zeros. It isn't stored.
    int64_t MontarLoteLancamento(const TLancamentoBase &lancamento) const;

private:
    void Gerar(const nPatTabelaCtb::TnTabelas &tabelas, TnFraProgresso *progresso, TIncProgresso barra);

    std::unique_ptr<TnClientDataSet> cdsInfoAdicCalvessa;
    int64_t FCodigoLocalFisico = 0;
};

}
