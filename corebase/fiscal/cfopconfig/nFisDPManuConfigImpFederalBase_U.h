#pragma once
#include "nComandosDoGrid.h"
#include "nControleImposto_U.h"
#include "nControleOperacaoFis_U.h"
#include "nDMPowerParamGrid.h"
#include "nDMRegraBaseCalculo_U.h"

namespace nFisDPManuConfigImpFederalBase_U {

/// TIPOALTER: what a row waits for.
enum TnTipoAlter { taNenhuma, taInserir, taAlterar, taExcluir };

struct TnDadosClipBoard {
    int TipoCopia = 0;
    int64_t CodigoOperacao = 0;
    QString RegraCalculo, RegraReceita, RegraColuna;
};

/// A grid in which a person gives each CFOP of an establishment its fiscal operation and the formula of its base, for one federal
/// tax, and saves all changes at once. A descendant declares pCodigoEmpresa and pCodigoEstab, loads the rows and gives the
/// three statements.
class TnFisDPManuConfigImpFederalBase : public TnDMPowerParamTab, public IComandosDoGrid {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ValidarDado() override;
    void Executar() override;
    void actGravarExecute() override;
    void actCancelarExecute() override;

    // ---- what the person does on the current row
    virtual void actDesconfigurarCFOP();
    virtual void CopiarDados();
    virtual void ColarDados();
    /// Gives all rows with its operation another one.
    void actAlterarOperacao();
    virtual void nDBGridEditButtonClick(TField &campo);
    std::vector<TnItemPopup> PopupMenu() override;
    bool nDBGridKeyDown(const TnTeclaGrid &tecla) override;
    bool nDBGridKeyUp(const TnTeclaGrid &tecla) override;

protected:
    QString PerguntaAoListar() const override { return PerguntaAoSair(); }
    /// Appends a row for each CFOP: GERAR and TIPOALTER 0, DADOBANCO 1 where it is stored.
    virtual void CarregarDados() = 0;
    /// Sets the three texts below, before each save.
    virtual void PrepararSQLs() = 0;
    QString nSQLDataSetINSERIR; ///< CFOP, rule, operation and, with FLalur, item
    QString nSQLDataSetALTERAR; ///< operation, rule, CFOP
    QString nSQLDataSetEXCLUIR; ///< CFOP
    /// Before each load; raises to stop it.
    virtual void ValidarImpostoApuracao() = 0;
    virtual QString GetTituloTab() const = 0;
    /// After each save.
    virtual void AtualizarCadastro(int64_t empresa) = 0;

    /// Marks the row that the person has posted.
    virtual void ChecarOperacao();
    virtual bool ChecarLimparRegistro();
    virtual void LimparRegistro();
    virtual QString DMRegraMontarFormula(const QString &anterior) { return FDMRegra.MontarFormulaFIS(anterior, Regra().Size); }
    // The columns that say which row it is are written by the process alone.
    void HabilitarFields() { Proteger(false); }
    void DesabilitarFields() { Proteger(true); }
    void SetLalur(bool sim) { FLalur = sim; }

    int64_t FCodigoEmpresa = 0, FCodigoEstab = 0;
    bool FLalur = false;
    QString FUltRegraBase; ///< offered in the next empty rule
    TnDadosClipBoard FDadosCopiados;
    nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo FDMRegra;
    nControleOperacaoFis_U::TnControleOperacaoFis FCtrlOper;
    nControleImposto_U::TnControleImposto FControleImposto;
    std::function<void(TField &)> FDBGridEditClickEvent;

private:
    TField &Operacao() const { return nClientDataSet["CODIGOOPERACAOFIS"]; }
    TField &Regra() const { return nClientDataSet["REGRABASECALCULO"]; }
    bool Gravada() const { return nClientDataSet["DADOBANCO"].AsInteger() == 1; }
    void CriarColunas();
    void DescreverOperacao();
    void SeguirLinhas();
    void Proteger(bool sim);
    void PeloProcesso(const std::function<void()> &acao);
    void Marcar(TnTipoAlter alteracao);
    void ValidarLinha();
    void TrocarOperacao(const QString &antiga, const Variant &nova);
    void GravarLinha();

    std::map<int64_t, QString> operacoes; ///< their descriptions, as far as they were shown
};

}
