/*
 * Answers questions about the CFGIMPNFE set chosen for an establishment. Plain columns come
 * through getters, while the lookups by CST go through ICMS() and IPI() of the base class, which
 * load the set again when company or establishment has changed. The same load fills the two
 * expense objects through CarregarMais, so all answers belong to one set.
 */
#pragma once
#include "nUtilCFGImp_U.h"
#include "nUtilCFGImpNFEDespesasCST_U.h"
#include "nUtilCFGImpNFEDespesas_U.h"

namespace nUtilCFGImpNFE_U {

/// How an establishment imports NF-e and CF-e documents. Without a set, or its row "Outros", every question raises and says
/// where to make it.
class TnUtilCFGImpNFE : public nUtilCFGImp_U::TnUtilCFGImp {
public:
    // The set's number is in the column TABELACFGIMPNFE of CFGESTABFIS. The prefix CFGIMPNFE gives
    // the tables CFGIMPNFEOUTROS, CFGIMPNFEICMS and CFGIMPNFEIPI; true asks for the last one, and
    // the action names the menu in the refusals.
    TnUtilCFGImpNFE() : TnUtilCFGImp({"TABELACFGIMPNFE", "CFGIMPNFE", "SEQCFGIMPNFE", true, "actTnFisDMCfgIMPNFE"}) {}

    bool EhCFe = false; ///< the messages of the next load speak of the CF-e
    /// Loads nothing and never raises.
    bool ExisteCfgTabelaImportacao() const { return LerSeq() != Nenhum; }

    N_GETTER(int64_t, SeqCFGImpNFE);
    N_GETTER(bool, DetalharProduto);
    // An empty column gives -1, so that it can be told from a stored 0.
    N_GETTER(int64_t, CodigoGrupoProduto, .SeVazio = -1);
    N_GETTER(int64_t, ReferenciaProduto);
    N_GETTER(int64_t, ExtNaturezaAVista);
    N_GETTER(int64_t, ExtNaturezaAPrazo);
    N_GETTER(int64_t, ExtNaturezaAOutras);
    N_GETTER(int64_t, ExtNaturezaSemPagamento);
    N_GETTER(int64_t, ExtNaturezaBoletoBancario);
    N_GETTER(int64_t, ExtNaturezaDuplicataMercantil);
    N_GETTER(int64_t, ExtNaturezaValeCombustivel);
    N_GETTER(int64_t, ExtNaturezaValePresente);
    N_GETTER(int64_t, ExtNaturezaValeRefeicao);
    N_GETTER(int64_t, ExtNaturezaValeAlimentacao);
    N_GETTER(int64_t, ExtNaturezaCreditoLoja);
    N_GETTER(int64_t, ExtNaturezaCartaoDebito);
    N_GETTER(int64_t, ExtNaturezaCartaoCredito);
    N_GETTER(int64_t, ExtNaturezaCheque);
    N_GETTER(int64_t, ExtNaturezaDinheiro);
    N_GETTER(bool, ImpCFOP_5929_6929);
    N_GETTER(int64_t, OperacaoAjusteVA);
    N_GETTER(int64_t, OperacaoAjusteVB);
    N_GETTER(int64_t, PessoaDest);
    N_GETTER(int64_t, TabelaImportacao);
    N_GETTER(bool, UtilizaRelacPisCofins);
    N_GETTER(bool, STImportaPagamentoAnt, .Coluna = "STIMPORTARPAGAMENTOANT");
    N_GETTER(int64_t, CodigoApuracao);
    N_GETTER(bool, NumeracaoDupl);
    N_GETTER(bool, UtilizaRelacCEAN, .Coluna = "RELACIONAMENTOCEAN");

    // By the CST and its kind of taxation; without such a row, the values of a new TnCstICMS.
    int64_t GetCstICMSEnt(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).Entrada; }
    int64_t GetCstICMSSai(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).Saida; }
    // Only the text "1" means yes; an empty or different text gives false.
    // GetValueCstICMSEntSubTrib returns the text itself for callers that must tell these apart.
    bool GetCstICMSEntSubTrib(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).EntradaST == u"1"; }
    bool GetCstICMSSaiSubTrib(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).SaidaST == u"1"; }
    QString GetValueCstICMSEntSubTrib(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).EntradaST; }
    QString GetValueCstICMSSaiSubTrib(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).SaidaST; }
    int64_t GetOperacaoEstadual(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).OperacaoEstadual; }
    int64_t GetOperacaoInterEstadual(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).OperacaoInterEstadual; }
    int64_t GetOperacaoSTEntrada(const QString &cst, const QString &tipoTribut) { return ICMS(cst, tipoTribut).OperacaoSTEntrada; }

    // 4 for a CST without a row.
    int64_t GetCstIPIEnt(const QString &cst) { return IPIOuPadrao(cst).Entrada; }
    int64_t GetCstIPISai(const QString &cst) { return IPIOuPadrao(cst).Saida; }

    const nUtilCFGImpNFEDespesas_U::TnCFGImpNFEDespesas &CfgDespesas();
    const nUtilCFGImpNFEDespesasCST_U::TnCFGImpNFEDespesasCST &CfgDespesasCST();

private:
    // Reading the name also clears EhCFe, so a load may call this only once: a second call would
    // say "NFE" for a CF-e. If the set is already loaded, nothing calls it and the flag stays on
    // until the next load.
    QString Documento() override { return std::exchange(EhCFe, false) ? "CF-e" : "NFE"; }
    // Runs after the CST tables and before the row "Outros" is checked, so the expenses are
    // already filled when that check raises.
    void CarregarMais(int64_t seq) override;
    // Turns the null that IPI() gives for an unknown CST into {4, 4}.
    nUtilCFGImp_U::TnCstIPI IPIOuPadrao(const QString &cst);

    nUtilCFGImpNFEDespesas_U::TnCFGImpNFEDespesas despesas;
    nUtilCFGImpNFEDespesasCST_U::TnCFGImpNFEDespesasCST despesasCST;
};

TnUtilCFGImpNFE &nUtilCFGImpNFE();
void nUtilCFGImpNFEDestroy();

}
