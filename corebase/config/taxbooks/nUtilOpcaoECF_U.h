#pragma once
#include "nUtilCache_U.h"

namespace nUtilOpcaoECF_U {

/// FORMATRIBUTLUCRO. Any other than the first two has the settings of immune and exempt entities.
enum TFormaTribLucro { ftlLucroReal = 1, ftlLucroPresumido = 5, ftlImuneIsenta = 9 };

enum TSituacaoEspecial : int {
    seNormal = 0,
    seExtincao = 1,
    seFusao = 2,
    seIncorporada = 3,
    seIncorporadora = 4,
    seCisaoTotal = 5,
    seCisaoParcial = 6,
    seTransformacao = 7,
    seDesenqImune = 8,
    seInclusaoSN = 9,
};

enum TFormaDeterminacao : int { fdNenhum = 0, fdComBaseReceitaBrutaAcrescimos = 1, fdComBaseBalanceteSuspensaoReducao = 2 };

// The settings of each form of taxation. DataPrimeiraOpcaoAtiva is the date of the establishment's first option, if that one
// has such settings.

#define N_ECF_IMPOSTOS(COLUNA) \
    COLUNA(bool, ApuraIRPJ) \
    COLUNA(int64_t, CodigoImpostoIRPJ) \
    COLUNA(int64_t, VariacaoImpostoIRPJ) \
    COLUNA(bool, ApuraCSLL) \
    COLUNA(int64_t, CodigoImpostoCSLL) \
    COLUNA(int64_t, VariacaoImpostoCSLL) \
    COLUNA(int, IndicadorAliqCSLL)
#define N_ECF_REAL(COLUNA) \
    COLUNA(int, RegimeApuracao) \
    COLUNA(TFormaDeterminacao, FormaDeterminacao) \
    N_ECF_IMPOSTOS(COLUNA) \
    COLUNA(int64_t, CodigoImpostoIRPJAnu) \
    COLUNA(int64_t, VariacaoImpostoIRPJAnu) \
    COLUNA(int64_t, CodigoImpostoCSLLAnu) \
    COLUNA(int64_t, VariacaoImpostoCSLLAnu) \
    COLUNA(bool, UsarRateioAutoDebito) \
    COLUNA(bool, CompensarPrejuizo) \
    COLUNA(int, ControlaPrejNaoOper) \
    COLUNA(double, PercentPrejNaoOper) \
    COLUNA(bool, AtualizaSaldoNegativo) \
    COLUNA(bool, ControleSaldoRetidos) \
    COLUNA(QString, RegraQtdeFuncFinal) \
    COLUNA(QString, Observacao)
#define N_ECF_PRESUMIDO(COLUNA) \
    COLUNA(int, TipoEmpresa) \
    COLUNA(bool, RegimeCaixa) \
    COLUNA(int, PeriodoApuIRPJCSLL) \
    COLUNA(bool, ProvisaoCtbIRPJCSLL) \
    COLUNA(bool, ApurarFimTrimestreIRPJCSLL) \
    COLUNA(bool, UsarRateioAutoDebito) \
    COLUNA(int, SoReceitasOperacinais) \
    N_ECF_IMPOSTOS(COLUNA) COLUNA(int64_t, CodigoImpostoIRPJLme) \
    COLUNA(int64_t, VariacaoimpostoIRPJLme) \
    COLUNA(bool, ConfigExcProdutos) \
    COLUNA(bool, ControleSaldoRetidos) \
    COLUNA(QString, RegraQtdeFuncFinal) \
    COLUNA(QString, Observacao)
#define N_ECF_IMUNES(COLUNA) \
    COLUNA(int, RegimeApuracao) \
    N_ECF_IMPOSTOS(COLUNA)

struct TLucroReal {
    N_RECORD(N_ECF_REAL)
    TDateTime DataPrimeiraOpcaoAtiva;
};
struct TLucroPresumido {
    N_RECORD(N_ECF_PRESUMIDO)
    TDateTime DataPrimeiraOpcaoAtiva;
};
struct TImunesIsentas {
    N_RECORD(N_ECF_IMUNES)
    TDateTime DataPrimeiraOpcaoAtiva;
};
#undef N_ECF_IMPOSTOS
#undef N_ECF_REAL
#undef N_ECF_PRESUMIDO
#undef N_ECF_IMUNES

/// An item of a rule over balances, such as "-SALDO(101;2)".
struct TRegra {
    QString ContaCtb, CodigoHistCtb, Funcao, TipoSaldo;
    QString Formula; ///< the operator before it
    bool operator==(const TRegra &) const = default;
};
using TnRegraArray = std::vector<TRegra>;

/// How an establishment's profit is taxed at a date, as its ECF options say. In each of the four tables establishment 1 stands
/// for those without any row there. One that doesn't keep the ECF has form and qualification 1, and nothing else.
class TnUtilOpcaoECF {
public:
    virtual ~TnUtilOpcaoECF() = default;

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataOpcao;

    bool EhOptanteECF() { return Opcao().Optante; }
    TDateTime GetDataECF() { return Opcao().Data; }
    int GetFormaTribLucro() { return Opcao().Forma; }
    virtual int GetQualificacaoPJ() { return Opcao().Qualificacao; }
    int64_t GetCodigoPlanoRefer() { return Opcao().PlanoRefer; }
    TSituacaoEspecial GetSituacaoEspecial() { return Opcao().Situacao; }
    TDateTime GetDataSituacaoEspecial() { return Opcao().DataSituacao; }
    double GetPatrimonioRemanescente() { return Opcao().Patrimonio; }
    virtual TLucroReal GetLucroReal() { return Opcao().Real; }
    virtual TLucroPresumido GetLucroPresumido() { return Opcao().Presumido; }
    virtual TImunesIsentas GetImunesIsentas() { return Opcao().Imunes; }

    // From the settings of the form of taxation.
    virtual int GetRegimeApuracao();
    virtual int GetIndicadorAliqCSLL();
    TDateTime GetDataPrimeiraOpcaoAtiva();
    virtual bool ControlaSaldoRetidoNoPeriodo();
    bool GetUsarRateioAutoDebito();

    /// The latest one before the date, of any option; none when there is none.
    TDateTime DataUltimaSituacaoEspecial(TDateTime periodoFinal);

    // ---- the fiscal operations that stand for registers M300 and M350 of the qualification; 0 for an unknown one
    int64_t OperacaoM300Ini() { return Faixa(M300).Inicio; }
    int64_t OperacaoM300Fim() { return Faixa(M300).Fim; }
    int64_t OperacaoM300Ini2017() { return Faixa(M300De2017).Inicio; }
    int64_t OperacaoM300Fim2017() { return Faixa(M300De2017).Fim; }
    int64_t OperacaoM350Ini() { return Faixa(M350).Inicio; }
    int64_t OperacaoM350Fim() { return Faixa(M350).Fim; }
    int64_t OperacaoM350Ini2017() { return Faixa(M350De2017).Inicio; }
    int64_t OperacaoM350Fim2017() { return Faixa(M350De2017).Fim; }
    /// The condition for those of the other qualifications, without brackets around it. An alias ends with its point.
    QString GetFiltroSqlIgnorarOperacoes(const QString &alias);
    static QString MontarFiltroOperacoesECFIgnorar(const QString &alias, bool seguemOutras, int64_t inicio, int64_t fim);

    // ---- rules over balances: "SALDO(101;2)-MOVHIST(205;33)". Functions with "HIST" in their name take a history.
    static TnRegraArray DesmontarFuncao(const QString &regra);
    static QString MontarFuncao(int64_t contaCtb, const QString &codigoHistCtb, const QString &funcao, const QString &formula,
                                const QString &tipoSaldo);

    /// The next question reads again.
    void LimparChave() { opcoes.LimparChave(); }
    static QString GetSqlOpcaoECF() { return Select("OPCAOECF"); }
    static QString GetSqlOpcaoECFReal() { return Select("OPCAOECFREAL"); }
    static QString GetSqlOpcaoECFPresumido() { return Select("OPCAOECFPRESUMIDO"); }
    static QString GetSqlOpcaoECFImuneIsentas() { return Select("OPCAOECFIMUNEISENTAS"); }

    TDateTime DataECF() { return GetDataECF(); }
    int64_t CodigoPlanoRefer() { return GetCodigoPlanoRefer(); }
    int IndicadorAliqCSLL() { return GetIndicadorAliqCSLL(); }
    bool UsarRateioAutoDebito() { return GetUsarRateioAutoDebito(); }
    TDateTime DataPrimeiraOpcaoAtiva() { return GetDataPrimeiraOpcaoAtiva(); }
    TSituacaoEspecial SituacaoEspecial() { return GetSituacaoEspecial(); }
    TDateTime DataSituacaoEspecial() { return GetDataSituacaoEspecial(); }
    double PatrimonioRemanescente() { return GetPatrimonioRemanescente(); }
    TLucroReal LucroReal() { return GetLucroReal(); }
    TLucroPresumido LucroPresumido() { return GetLucroPresumido(); }
    TImunesIsentas ImunesIsentas() { return GetImunesIsentas(); }

private:
    struct TOpcao {
        bool Optante = false;
        TDateTime Data, DataSituacao;
        int Forma = ftlLucroReal, Qualificacao = 1;
        int64_t PlanoRefer = 0;
        TSituacaoEspecial Situacao = seNormal;
        double Patrimonio = 0;
        TLucroReal Real;
        TLucroPresumido Presumido;
        TImunesIsentas Imunes;
    };
    enum TRegistro { M300, M300De2017, M350, M350De2017 };
    struct TFaixa {
        int64_t Inicio = 0, Fim = 0;
    };
    static TFaixa Faixa(int qualificacao, TRegistro registro);
    TFaixa Faixa(TRegistro registro) { return Faixa(GetQualificacaoPJ(), registro); }
    static QString Select(const QString &tabela);
    const TOpcao &Opcao();
    TOpcao LerOpcao();
    template <class T> T PelaForma(T deReal, T dePresumido, T deOutras);

    nUtilCache_U::TnDadosChave<int64_t, int64_t> opcoes{GetSqlOpcaoECF()}, real{GetSqlOpcaoECFReal()}, presumido{GetSqlOpcaoECFPresumido()},
        imunes{GetSqlOpcaoECFImuneIsentas()};
    std::optional<TDateTime> avaliadaEm;
    TOpcao opcao;
};

TnUtilOpcaoECF &ControleOpcaoECF();
void ControleOpcaoECFDestroy();

}
