#pragma once
#include "nUtilCache_U.h"
#include <unordered_map>

namespace nUtilCtb_U {

/// TIPOCONTA less 1.
enum TnUtilCtbTipoConta { tpcSintetica = 0, tpcAnalitica = 1 };
/// The books in which an account is kept: "LN", "LS", "LF".
enum TTipoControleCtb { ccAmbos = 0, ccSocietario = 1, ccFiscal = 2 };
/// What is shown beside an account while it is keyed.
enum TpExibeDescTitDEBCRED { tpNenhum = 0, tpAmbas = 1, tpSaldo = 2, tpSintetica = 3 };

#define N_CFGEMPRESACTB(COLUNA) \
    COLUNA(int64_t, CodigoEmpresa) \
    COLUNA(int64_t, CodigoPadrao) \
    COLUNA(TDateTime, DataInicialExerc) \
    COLUNA(TDateTime, DataFinalExerc) \
    COLUNA(bool, InformaOrigemLCTOCTB) \
    COLUNA(bool, InformaNumeroDCTO) \
    COLUNA(bool, UtilDiferencalCTOCTB) \
    COLUNA(bool, UtilLote) \
    COLUNA(bool, UtilListaUltimosLCTOCTB) \
    COLUNA(TpExibeDescTitDEBCRED, ExibeDescTitDEBCRED) \
    COLUNA(bool, UtilCentroCusto) \
    COLUNA(TDateTime, InicioUtilCentroCusto) \
    COLUNA(bool, ControlaFecham) \
    COLUNA(bool, ConsolidaContaCaixa) \
    COLUNA(int64_t, Codigocont) \
    COLUNA(TDateTime, DataInicialLCTOUSU) \
    COLUNA(TDateTime, DataFinalLCTOUSU)

/// A company's accounting configuration; all 0 and false when it has none.
struct TnCFGEmpresaCTB {
    N_RECORD(N_CFGEMPRESACTB)
};
#undef N_CFGEMPRESACTB

/// The positions of CFGEmpresaCtb().
enum TnPosicaoCfgEmpresaCtb {
    cfgDataInicialExerc = 0,
    cfgDataFinalExerc = 1,
    cfgInformaOrigemLctoCtb = 2,
    cfgNumeroDcto = 3,
    cfgUtilLote = 4,
    cfgUtilCentroCusto = 5,
    cfgInicioUtilCentroCusto = 6,
    cfgUtilDiferencaLctoCtb = 7,
    cfgExibeDescTitDebCred = 8,
    cfgDataInicialLctoUsu = 9,
    cfgDataFinalLctoUsu = 10,
    cfgUtilListaUltimosLctoCtb = 11,
};

/// What the chart says of an account.
struct TnDadosConta {
    TnUtilCtbTipoConta TipoConta = tpcSintetica;
    QString ClassifConta, DescrConta, ApelidoConta;
    TTipoControleCtb TipoControleCtb = ccAmbos;
    int FEmitirBalanco = 0, FTipoContaCalc = 0, FNaturSaldo = 0, FCtrlSaldo = 0;
    int FTipoCotacao = 0; ///< 1 none, 2 buying rate, 3 selling rate
};

/// The chart of accounts and the accounting configuration of one company at a time.
///
///     auto &plano = ControleCTB();
///     plano.SetCodigoEmpresa(empresa);
///     plano.SetConta(conta);
///     if (plano.ContaValida())
///         texto = plano.ClassifConta + " - " + plano.DescrConta;
///
/// The members of TnDadosConta are those of the company's account that was found last: an unknown one leaves them standing.
/// A company without accounts is read again at each question.
class TnUtilCtb : public TnDadosConta {
public:
    TnUtilCtb() = default;
    /// One of the caller's own, which reads at once.
    explicit TnUtilCtb(int64_t codigoEmpresa);

    int64_t CodigoEmpresa() const { return empresa; }
    /// Also switches GerarClassificacaoPeloApelido off.
    void SetCodigoEmpresa(int64_t codigo);

    // ---- an account by its code, or a synthetic one by the classification written into ClassifConta. Finding one raises when
    // ---- its group is none of 1 to 9, or has no nature and type in the company's settings.
    int64_t Conta() const { return conta; }
    void SetConta(int64_t codigo);
    bool ContaValida();
    bool ClassifValida();
    /// Raises for an account that the chart doesn't have.
    TnUtilCtb &DadosConta(int64_t codigo);

    // Of the group of Conta().
    int Natureza() { return Grupo().Natureza; } ///< 1 debit, -1 credit
    int TipoGrupo() { return Grupo().Tipo; }
    QString MascGrupo() { return Grupo().Mascara; }

    // ---- the synthetic account above those of an entry. Their texts begin with the classification and a blank.
    int64_t ContaDeb = 0, ContaCred = 0;
    QString DescrDeb, DescrCred;
    QString ContaDebPai() { return Pai(ContaDeb, DescrDeb).Conta; }
    QString DescrDebPai() { return Pai(ContaDeb, DescrDeb).Descricao; }
    QString ContaCredPai() { return Pai(ContaCred, DescrCred).Conta; }
    QString DescrCredPai() { return Pai(ContaCred, DescrCred).Descricao; }

    // ---- the configuration
    /// By TnPosicaoCfgEmpresaCtb; null when the company has none.
    Variant CFGEmpresaCtb();
    const TnCFGEmpresaCTB &CFGEmpresaCtbObj();

    // ---- an account's own definition, else that of a synthetic account whose classification its own begins with; -1 without one
    int64_t GetDefTipoConta(int64_t codigo) { return Definicao(codigo).TipoConta; }
    int64_t GetDefCodigoHistCtbDeb(int64_t codigo) { return Definicao(codigo).HistDeb; }
    int64_t GetDefCodigoHistCtbCred(int64_t codigo) { return Definicao(codigo).HistCred; }

    /// How export files name an account: its alias, or its classification, where an analytic account has its code as the
    /// last level. A text that is no code stays as it is.
    QString ContaCtbArquivo(const QString &codigo);
    bool GerarClassificacaoPeloApelido = true;

    void CarregarDados();
    void VerificarCarregarDados();
    void CarregarDefs();
    void VerificarCarregarDefs();
    /// The next question reads again.
    void LimparChaveOld() { carregada.reset(); }

    bool GetContaValida() { return ContaValida(); }
    bool GetClassifValida() { return ClassifValida(); }
    int GetNatureza() { return Natureza(); }
    Variant GetCFGEmpresaCtb() { return CFGEmpresaCtb(); }
    const TnCFGEmpresaCTB &GetCFGEmpresaCtbObj() { return CFGEmpresaCtbObj(); }
    QString GetContaDebPai() { return ContaDebPai(); }
    QString GetDescrDebPai() { return DescrDebPai(); }
    QString GetContaCredPai() { return ContaCredPai(); }
    QString GetDescrCredPai() { return DescrCredPai(); }

private:
    struct TConta : TnDadosConta {
        int64_t Codigo = 0;
    };
    struct TGrupo {
        int Natureza = 0, Tipo = 0;
        QString Mascara;
    };
    struct TPai {
        QString Conta, Descricao;
    };
    struct TDefinicao {
        int64_t TipoConta = -1, HistDeb = -1, HistCred = -1;
    };

    void CarregarConfiguracao();
    void CarregarPlano();
    const TConta *PorCodigo(int64_t codigo) const;
    const TConta *Sintetica(const QString &classificacao) const;
    bool Assumir(const TConta *achada);
    const TGrupo &Grupo();
    TPai Pai(int64_t codigo, const QString &texto);
    TDefinicao Definicao(int64_t codigo);

    int64_t empresa = 0;
    int64_t conta = 0;
    TGrupo grupo;
    int64_t empresaDaConta = 0; ///< of the account found last

    std::optional<int64_t> carregada;
    Variant naturezas, tipos, mascaras, cfgPorPosicao;
    TnCFGEmpresaCTB cfg;
    std::vector<TConta> contas; ///< in the order of their classifications
    std::unordered_map<int64_t, size_t> porCodigo;
    std::unordered_map<QString, size_t> sinteticas;
    std::optional<std::unordered_map<int64_t, TDefinicao>> definicoes;
    TnAoGravarTabela aoGravar{{"PLANOESPEC", "CFGPLANOESPEC", "CFGEMPRESACTB", "DEFPLANOESPEC"}, [this] { LimparChaveOld(); }};
};

TnUtilCtb &ControleCTB();
void ControleCTBDestroy();

}
