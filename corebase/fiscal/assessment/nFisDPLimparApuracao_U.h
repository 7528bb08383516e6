#pragma once
#include "nControleBaixasAutomaticas.h"
#include "nFisDPApurarImp_U.h"

namespace nFisDPLimparApuracao_U {

/// Undoes the assessments of one tax that begin between two dates, for lists of companies and establishments: totals, assessed
/// periods, debits with their protocols, and accounting entries.
///
/// A descendant names its tables and declares pCodigoEmpresa, pCodigoEstab, pDataInicial and pDataFinal. The periods between
/// blocked ones go together, each such range in a transaction of its own; what can't be cleared is told, and the rest goes on.
/// A caller sets EmpItem before each run.
class TnFisDPLimparApuracao : public TnDMPowerParam, public nFisDPApurarImp_U::IEmpItemComProgresso, public TnComBaixasAutomaticas {
public:
    TnFisDPLimparApuracao() { NaoCriarTrans = MsgTreeExibir = true; }
    void Executar() override;

    QString CodigoEmpresas, CodigoEstabs; ///< conditions on P
    TDateTime DataInicial, DataFinal;

    virtual int64_t PegarTipoImposto() const = 0;
    /// Under which the periods of this tax are blocked.
    virtual int PegarTipoRotina() const = 0;
    virtual QString PegarTabelaTotal(int64_t empresa, int64_t estab) const = 0;
    // Empty where the tax has none.
    virtual QString PegarTabelaTotalDet(int64_t, int64_t) const { return {}; }
    virtual QString PegarTabelaDebitoCtr() const { return {}; }
    virtual QString PegarChaveOrigem(int64_t, int64_t) const { return {}; }

    QString GetSqlPeriodoApurado() const;
    QString GetChaveLctoCtb() const;
    /// Whether the person really wants to stop; the range in hand is still finished.
    bool btnCancelarClick() const;

protected:
    /// Deletes what else the tax has written, and answers how many rows.
    virtual int64_t LimparApuracaoEspecifico(int64_t /*empresa*/, int64_t /*estab*/, TDateTime /*de*/, TDateTime /*ate*/) { return 0; }
    /// Makes the texts below. Their values are company, establishment and the two dates; an empty one doesn't run.
    virtual void PrepararSQLs(int64_t empresa, int64_t estab);
    void PrepararSQLCtb();
    QString nSQLDataSetTOTAL, nSQLDataSetTOTALDET, nSQLDataSetPERAPUFIS, nSQLDataSetDEBITO, nSQLDataSetCTB, nSQLDataSetCTBCk,
        sqlUpdateProtocolo;
    QString FTabelaTotal; ///< for descendants

    bool EhPeriodoApuracaoBloqueado(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const;
    /// Cancels the items of protocols that cover the tax's debits.
    void LimparProtocolos(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate);
    void LimparApuracaoSubTribut(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate);
    void LimparApuracaoDIFALFCP(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate);
    void ReabrirBaixasImpostos(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate);

private:
    struct TnFilial;
    void LerParametros();
    std::vector<TnFilial> LerFiliais() const;
    void Percorrer(const std::vector<TnFilial> &filiais);
    QString Impedimento(const TnFilial &filial) const;
    void LimparFilial(const TnFilial &filial);
    void LimparFaixa(const TnFilial &filial, TDateTime de, TDateTime ate);
    int64_t Excluir(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate);
    std::unique_ptr<TnClientDataSet> LerProtocolos(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const;
    void Reabrir(const std::function<void()> &acao);
    void Erro(const QString &texto);
    TnFraProgresso &Andamento() { return FProgresso ? *FProgresso : Progresso(); }

    QString FTipoImpostoMsg;
};

}
