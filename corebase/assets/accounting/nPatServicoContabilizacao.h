#pragma once
#include "nMathParser.h"
#include "nPatRepositorioContabilizacao.h"
#include "nPatTabelaCtb.h"
#include "nPatValidadorRegraContabil_U.h"

class TnFraProgresso;

namespace nPatServicoContabilizacao {

/// Makes the accounting entries of an establishment's month by the company's rule tables. It stores none of them:
///
///     TGrupoLancamento grupo(NovoLancamento<TnPatLancamento>);
///     TnPatFactoryContabilizacao::NovoServicoContabilizacao()->GerarLancamentos(grupo, empresa, estab, mes, "LN;LS;LF", false);
///     TnPatRespositorioContabilizacao::GravarGrupoLancamentos(grupo);
///
/// Lines whose formula doesn't suit their type are told to ControleMensagem(), and posted all the same.
class TnPatServicoContabilizacao {
public:
    using TGrupoLancamento = nContabilizacao::TGrupoLancamento;
    using TLancamentoBase = nContabilizacao::TLancamentoBase;
    using TnPatTabelaCtbLcto = nPatTabelaCtb::TnPatTabelaCtbLcto;

    virtual ~TnPatServicoContabilizacao() = default;

    /// Only entries of these types (joined by ";") are made. With `contabilizaItem`, charges are debited to the assets' own accounts.
    virtual void GerarLancamentos(TGrupoLancamento &grupo, int64_t empresa, int64_t estab, TDateTime periodo, const QString &tipos,
                                  bool contabilizaItem, TnFraProgresso *progresso = nullptr);
    /// Deletes what was posted for the whole months of the dates, all or nothing, and answers how many entries that was.
    static int64_t LimparContabilizacao(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate);
    static void DuplicarLancamentosTabela(int64_t empresa, int64_t origem, int64_t destino)
    {
        nPatTabelaCtb::TnPatRepositorioTabelaCtb::DuplicarLancamentosTabela(empresa, origem, destino);
    }

    /// The line's formula on the current row.
    double PegarValorLancamento(const TnPatTabelaCtbLcto &regra, const TnClientDataSet &dados) const;
    /// Entries with one identification become the first of them.
    void AgruParLancamentosSemelhantes(TGrupoLancamento &grupo) const;
    // In the chart of the last run's company; empty for an account that it doesn't have.
    QString PegarClassifConta(int64_t conta) const { return plano.value(conta).Classificacao; }
    QString PegarDescrConta(int64_t conta) const { return plano.value(conta).Descricao; }

protected:
    using TnPatLancamento = nPatContabilizacao::TnPatLancamento;
    using TnGerenciais = std::vector<nContabilizacao::TLancamentoGerencialBase>;

    void Iniciar(TGrupoLancamento &grupo, int64_t empresa, int64_t estab, TDateTime periodo, const QString &tipos, bool contabilizaItem);
    /// The tables one by one, each after a step of the progress; then the merge.
    void GerarTabelas(const nPatTabelaCtb::TnTabelas &tabelas, const std::function<void()> &avancar);
    virtual void GerarLancamentosTabela();
    /// Moves past the rows that make one entry, and answers their value.
    virtual double GerarLancamentoGerencialTabela(TnGerenciais &gerenciais);
    virtual int64_t GetContaContabil() const;
    virtual QString GetIdentificacaoLancamento(const TLancamentoBase &lancamento) const;

    /// Loads the table's rows, and has the entries made of each line that is for this establishment.
    void PercorrerRegras(bool porLocal, const std::function<void()> &gerar);
    /// Nothing for a value of 0 or a type that wasn't asked for.
    TnPatLancamento *CriarLancamento(const QString &tipo, double valor, const TnGerenciais &gerenciais);
    void GerComplementoHistorico(TnPatLancamento &lancamento) const;
    bool PodeGerarLancamentoGerencial(const TnPatTabelaCtbLcto &regra) const;
    void CriarGerencialNormal(double valor, TnGerenciais &gerenciais) const;
    void CriarGerencialRateio(double valor, TnGerenciais &gerenciais);
    void AddGerencial(TnGerenciais &gerenciais, int64_t conta, int64_t centro, TDateTime data, double valor) const;
    void VerificarRegraContabil() const;
    bool LancamentoPertenceAoEstabelecimento() const { return FLcto->CodigoEstab == 0 || FLcto->CodigoEstab == FCodigoEstab; }

    nPatRepositorioContabilizacao::TnMapperInfoContabil &Linha() const;
    double ValorDaLinha();
    /// The current row's asset is the one that the next entry is about.
    void LerBem();

    // Of the run.
    TGrupoLancamento *FGrupoLancamento = nullptr;
    int64_t FCodigoEmpresa = 0, FCodigoEstab = 0;
    TDateTime FPeriodo;
    QStringList FTiposGerar;
    bool FContabilizaItem = false, FUsaGerencial = false, FUsaRateioGerencial = false;
    // Where it stands.
    const nPatTabelaCtb::TnPatTabelaCtb *FTabela = nullptr;
    const TnPatTabelaCtbLcto *FLcto = nullptr;
    std::unique_ptr<TnClientDataSet> cdsDados;

private:
    struct TnBem {
        int64_t Codigo = 0, TipoLancamento = 0;
        TDateTime DataLcto;
        QString Sumaria, Descricao, Numero, Adicao;
        int64_t ContaEncargo = 0, ContaEncargoSoc = 0, ContaEncargoJus = 0;
    } bem;
    struct TnConta {
        QString Classificacao, Descricao;
    };
    QHash<int64_t, TnConta> plano;
    std::unique_ptr<TnClientDataSet> cdsRateio;
    std::optional<TnMathParser> parser; ///< over cdsDados
    const nPatValidadorRegraContabil_U::TValidadorRegraContabil validador =
        nPatValidadorRegraContabil_U::TFactoryValidador::NovoValidadorRegraCTBPat();
};

namespace TnPatFactoryContabilizacao {
/// The customer variant where the installation has it.
std::unique_ptr<TnPatServicoContabilizacao> NovoServicoContabilizacao();
}

}
