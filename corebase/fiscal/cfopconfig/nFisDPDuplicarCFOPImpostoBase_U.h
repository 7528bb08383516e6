#pragma once
#include "nBlockCommand.h"
#include "nControleImposto_U.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"

namespace nFisDPDuplicarCFOPImpostoBase_U {

/// Copies how an establishment's CFOPs are set for a tax to other establishments, as far as they have these CFOPs, and on request
/// the tax's accounting table to their companies.
///
/// A descendant names its table and declares pCodigoEmpresa, pCodigoEstab, pAlterarCFOPImposto (rows that exist are overwritten)
/// and the lists pCodEmpresaDest and pCodEstabDest.
class TnFisDPDuplicarCFOPImpostoBase : public TnDMPowerParam {
public:
    TnFisDPDuplicarCFOPImpostoBase() { NaoCriarTrans = MsgTreeExibir = true; }
    void ValidarDado() override;
    void Executar() override;

    void SetCodigoImposto(int64_t codigo) { FCodigoImposto = codigo; }
    void SetVariacaoImposto(int64_t variacao) { FVariacaoImposto = variacao; }
    /// 1: the accounting table too.
    void SetIncluirTabela(int incluir) { FIncluirTabela = incluir; }
    bool FGerarMsg = true; ///< it asks first

protected:
    virtual QString GetMsgConfirmacao() const;
    virtual bool ConfirmarExecucao();
    /// The origin's rows.
    virtual QString GetSQLCFOPImposto() const = 0;
    virtual QString GetNomeTabela() const = 0;
    /// With company, establishment and CFOP, joined by ";".
    virtual QString GetChavePrimaria() const = 0;
    /// The condition of the origin's rows, whose columns begin with FAliasFiltro.
    virtual QString GetFiltroDestino() const = 0;
    /// Where duplicates are mended.
    virtual QString GetNomeClasseTelaDeCadastro() const = 0;

    const QString FAliasFiltro = "TAB.";
    int64_t FCodigoEmpresa = 0, FCodigoEstab = 0, FCodigoImposto = 0, FVariacaoImposto = 0;
    int64_t FCodigoEmpresaDest = 0, FCodigoEstabDest = 0;
    QString FNomeEstabDest;
    int FIncluirTabela = 0;
    bool FAlterarCFOPImposto = false;
    nControleImposto_U::TnControleImposto FControleImposto;

private:
    QString Origem() const;
    QString Escolhidos() const;
    void VerificarDuplicadas();
    void Reunir(TnClientDataSet &destinos, TBlockCommand &configuracoes, TBlockCommand &tabelas);
    QString LinhasDaOrigem(bool temCFOP) const;
    QString SqlMerge(const QStringList &colunas) const;
    void ReunirTabelaContabil(TBlockCommand &tabelas);
    bool Tentar(const std::function<void()> &acao);
    void Erro(const QString &texto) { MsgTree(ntMsgErro, texto, FItemPai); }

    TnTempo FTempo{};
    TnTreeNode *FItemPai = nullptr;
};

}
