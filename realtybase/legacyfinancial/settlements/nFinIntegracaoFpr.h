#pragma once
#include "nExcecoes.h"
#include "nFprEntidadeTransacao.h"

namespace nUtilNFSe_U {
struct TnNFSe;
}

/// Carries movements of the older financial module (Fin) into settlements of the present one (Fpr).
namespace nFinIntegracaoFpr {

using nFprEntidadeTransacao::TConta;
using nFprEntidadeTransacao::TTransacao;

/// A setting or a registry lacks what a settlement needs.
class EFaltamDadosParaTransacao : public Exception {
public:
    using Exception::Exception;
};

struct TnFinIntegracaoFprUtil {
    /// Whoever runs a conversion switches it on.
    static bool Logar;

    static TConta MontarContaDefault() { return {}; }
    /// Such a line for the settlement's office and day.
    static TConta MontarConta(const TTransacao &transacao, int64_t codigoConta, double valor, int movimento, int64_t historico,
                              const QString &observacao);
    /// The value, also as the original and the total one.
    static void SetValor(TConta &conta, double valor);
    static double SomarComSinal(const nFprEntidadeTransacao::TListaContas &contas);
    static void CalcularValorTotalTransacao(TTransacao &transacao);
    /// Raises when it fails.
    static void Salvar(TTransacao &transacao);

    /// Adds a line to the conversion report, ArquivoIntegracaoFinFpr().
    static void Relatar(const QString &linha);
    /// With Logar, reports the lines whose account stands on the destination side too.
    static void LogarOrigensDestinosIguais(const TTransacao &transacao);

    // Number 0 is none; a failure raises.
    static void DeletarTransacao(int64_t codigoEscrit, int64_t codigoTransacao);
    static void DeletarTransacoesNF(const std::vector<nUtilNFSe_U::TnNFSe> &notas);
};

/// Ties each cash item of a saved settlement to the older record that it stands for.
class TnFinGravadorAssociacoesAcerto {
public:
    virtual ~TnFinGravadorAssociacoesAcerto() = default;

    TTransacao *Transacao = nullptr;
    int64_t CODIGOESCRIT = 0;

    /// When it fails, the settlement is deleted too, and the failure rises.
    void Gravar();
    /// Saves the settlement and its links, or neither.
    void SalvarEGravar(TTransacao &transacao);

protected:
    /// An insert of office, settlement, cash item and the two values of Chave.
    virtual QString MontarSql() const = 0;
    virtual std::pair<Variant, Variant> Chave() const = 0;
};

class TnFinGravadorAssociacoesAcertoCR : public TnFinGravadorAssociacoesAcerto {
public:
    QString NumeroDcto;
    int64_t Seq = 0;

protected:
    QString MontarSql() const override;
    std::pair<Variant, Variant> Chave() const override { return {NumeroDcto, Seq}; }
};

class TnFinGravadorAssociacoesAcertoNF : public TnFinGravadorAssociacoesAcerto {
public:
    QString SERIENS;
    int64_t NUMERONS = 0;

protected:
    QString MontarSql() const override;
    std::pair<Variant, Variant> Chave() const override { return {SERIENS, NUMERONS}; }
};

/// For each movement: set the members, add its lines, Importar.
class TnFinImportacaoFpr {
public:
    virtual ~TnFinImportacaoFpr() = default;

    int64_t CODIGOESCRIT = 0;
    TDateTime DataTransacao;
    nFprTipos::TTipoAcerto Tipo = nFprTipos::taNenhum;
    nFprTipos::TFinalidadeAcerto Finalidade = nFprTipos::faNenhuma;
    int64_t CodigoTransacaoRecriar = 0; ///< the caller's own: every settlement gets a new number

    virtual void Importar() = 0;
    /// Of the last import; 0 when it saved nothing.
    int64_t CodigoTransacao() const { return codigoTransacao; }

protected:
    void CriarTransacao();
    /// An expense (-1) is a debit, anything else a credit.
    TConta MontarConta(int64_t despesaReceita, int64_t codigoConta, double valor, const QString &obs) const;

    nFprEntidadeTransacao::TListaContas contasOrigem, contasOrigemCalc, contasDestino;
    TTransacao transacao;
    int64_t codigoTransacao = 0;
};

class TnFinImportacaoFprCaixa : public TnFinImportacaoFpr {
public:
    // A value of 0 adds nothing.
    void AddContaOrigem(int64_t despesaReceita, int64_t codigoConta, double valor, const QString &obs, bool ehCalc = false);
    void AddContaDestino(int64_t despesaReceita, int64_t codigoConta, double valor, const QString &obs);
    /// A movement whose older record is missing is left out, with a line in the report. Other failures raise.
    void Importar() override;

protected:
    virtual void GravarAssociacoes() {}
    /// The older record, for the report.
    virtual QString Documento() const { return {}; }
};

class TnFinImportacaoFprCaixaPagRec : public TnFinImportacaoFprCaixa {
public:
    QString NumeroDcto;
    int64_t Seq = 0;
};

class TnFinImportacaoFprCaixaPagamento : public TnFinImportacaoFprCaixaPagRec {
public:
    int64_t CodigoPessoa = 0;
};

class TnFinImportacaoFprCaixaRecebimento : public TnFinImportacaoFprCaixaPagRec {
protected:
    void GravarAssociacoes() override;
    QString Documento() const override { return QString("o recebimento %1 do documento %2").arg(Seq).arg(NumeroDcto); }
};

class TnFinImportacaoFprNF : public TnFinImportacaoFprCaixaPagRec {
public:
    QString SERIENS;
    int64_t NUMERONS = 0;

protected:
    void GravarAssociacoes() override;
    QString Documento() const override { return QString("a nota %1 da série %2").arg(NUMERONS).arg(SERIENS.trimmed()); }
};

}
