#pragma once
#include "nDMControleEstab_U.h"
#include "nDMPowerParam.h"

namespace nDPContabilizarBase_U {

/// Base of the processes with which a person posts a module's period: it runs the module's TnDPContabiliza once for each
/// establishment of a company. What goes wrong in one of them is told under it, and the others go on.
///
/// Its parameters: pCodigoEmpresa; pCodigoEstab, a list; pTipoContabilizar, where 1 or nothing exports to pArquivo and any
/// other value writes to the database; for the file pConferencia and pOrigem ("1" adds the origin's key); pContabilizar.
///
/// The inner process declares pCodigoEmpresa, pCodigoEstab, pDataInicial, pDataFinal, pConferencia, pIndividual, pGravarLctoCtb
/// and pExibirProgresso; pSomentePartidasMensais where that is used; and pQtdeLctosGravados if it wants its count told.
class TnDPContabilizarBase : public TnDMPowerParam {
public:
    TnDPContabilizarBase() { NaoCriarTrans = MsgTreeExibir = true; }

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataInicial, DataFinal;
    bool SomentePartidasMensais = false;   ///< entries are dated at the end of their month
    bool PermitirIntegracaoSempre = false; ///< also for establishments that don't use the accounting
    QString ExibirProgresso = "1";
    // During a run.
    TnDMPtr<TnDMPowerParam> DMContabilizacao;
    std::optional<QStringList> Arquivo; ///< the lines so far, when it exports

    /// Whether pContabilizar has this name among its own, in any letter case.
    bool VerificarOpcao(const QString &opcao) const;

    void Executar() override;
    void npqPowerParamParamChange(TnpqParamItem item) override;

protected:
    // The registered classes of the inner process and of its two keying modules.
    virtual QString GetClassDPContabilizacao() { return {}; }
    virtual QString GetClassDMCtb() { return {}; }
    virtual QString GetClassDMGer() { return {}; }
    virtual nDMControleEstab_U::TnDMControleEstab *GetControleEstab() { return nullptr; }

    // In the order of a run.
    /// Sets the period.
    virtual void CarregarData() {}
    virtual void ValidarParams() {}
    /// Asked for each establishment before anything is written; false ends the run.
    virtual bool ValidarPeriodoContabilizado() { return true; }
    /// Raises to leave the establishment out.
    virtual void ValidarProcessamentoEstab(int64_t /*empresa*/, int64_t /*estab*/) {}
    /// Gives the inner process its further parameters.
    virtual void ConfigurarDMContabilizacao() {}
    virtual void AntesContabilizar() {}
    /// Also after a failure.
    virtual void DepoisContabilizar() {}
    /// Adds the establishment's lines to Arquivo.
    virtual void GerarArquivo();
    /// At the end, also after a failure.
    virtual void LimparLctoContabilizacao() {}

    void GerarBancoDados();
    void ArrumarDatasPartidasMensais();
    TnTreeNode *NodeEstab = nullptr; ///< the messages of the establishment under way

private:
    QString Texto(const QString &parametro) const;
    bool Exporta() const;
    QString CaminhoArquivo() const;
    void Contabilizar(const std::vector<int64_t> &estabs);
    void ContabilizarEstab();
    void ChecarEstab();
    void ExecutarInterno(bool gravar);
};

}
