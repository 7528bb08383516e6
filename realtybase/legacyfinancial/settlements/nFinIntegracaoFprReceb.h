#pragma once
#include "nFinIntegracaoFpr.h"

/// Receipts and cash-paid service invoices of the older module as settlements. What is missing raises before anything is saved.
namespace nFinIntegracaoFprReceb {

using nFprEntidadeTransacao::TConta;
using nFprEntidadeTransacao::TTransacao;

/// What the integration reads of a receivable.
struct TMapContaRecebida : TnMapa {
    N_CAMPO(NUMERODCTOCR);
    N_CAMPO(VALORRECEBER);
    N_CAMPO(SERIENS);
    N_CAMPO(NUMERONS);
    N_CAMPO(ObservCR);
    N_CAMPO(NOME);
};

class TnFinIntegracaoFprReceb {
public:
    virtual ~TnFinIntegracaoFprReceb() = default;

    int64_t CODIGOESCRIT = 0;
    /// The settlements saved since the last import began.
    const std::vector<int64_t> &CodigoTransacao() const { return codigos; }

    /// Raises for the first account or history that the office's settings lack.
    virtual void VerificarDadosTransacao();
    virtual QString HistoricoNF() const { return {}; }

protected:
    void CarregarCdsCfgEscrit();
    /// One row for each account and kind of service, with the values of the whole invoice.
    void CarregarCdsServicoNotaItem(const QString &serie, int64_t numero);
    void CriarTransacao(TDateTime data);
    TConta MontarConta(int64_t codigoConta, double valor, int64_t historico, bool entrada, const QString &obs) const;
    void VerificarDadosTransacaoNF();
    void Salvar(nFinIntegracaoFpr::TnFinGravadorAssociacoesAcerto &gravador);

    /// The part of an invoice's value that this settlement is about.
    virtual double CalcularValorProp(double valor) const { return valor; }
    virtual void CriarContasOrigemItensServico();
    virtual void CriarContasOrigemImpostosRetidos();

    std::unique_ptr<TnClientDataSet> cdsCfgEscrit, cdsServNotaItem;
    TTransacao transacao;
    std::vector<int64_t> codigos;
};

/// One receipt: set the members, Importar or Importar2, SalvarTransacao. It serves the next one too.
class TnFinIntegracaoFprRecebCR : public TnFinIntegracaoFprReceb {
public:
    QString NumeroDcto;
    int64_t Seq = 0;
    TDateTime DataRecebimento;
    double ValorRecebido = 0, MultaRecebida = 0, JuroRecebido = 0, DescontoRecebido = 0, TarifaRecebida = 0;
    QString ObsRecebimento;
    int64_t CodigoCaixaPlanoCR = 0, CodigoCaixaPlanoDestino = 0; ///< the client's account, and where the money went
    int64_t CodigoServicoEscritDev = 0, CodigoCaixaPlanoDev = 0; ///< for what was paid too much
    int64_t ContaMulta = 0, ContaJuros = 0, ContaDesconto = 0, ContaTarifa = 0;
    const TMapContaRecebida *MapContaRecebidaExterno = nullptr;

    /// Builds the settlement from the stored receivable. Of the four accounts, those left at 0 are the office's.
    void Importar();
    /// The same from the caller's row, with the accounts as they are given. The settings are read once for each office.
    void Importar2();
    /// With its links; answers its number.
    int64_t SalvarTransacao();

    /// Only the account of the change.
    void VerificarDadosTransacao() override;
    QString HistoricoNF() const override;

protected:
    double CalcularValorProp(double valor) const override;
    /// Less what other instalments of the document have booked.
    void CriarContasOrigemImpostosRetidos() override;

private:
    void Montar(const TMapContaRecebida &conta, bool contasDoEscritorio);
    void CriarContasOrigem(bool soTarifa);
    void CriarContasCalculadas(bool contasDoEscritorio);
    void CriarContasDestino();
    void RatearDiferenca();
    QString Historico() const;

    std::unique_ptr<TnClientDataSet> cdsContaRecebida;
    const TMapContaRecebida *recebida = nullptr;
};

/// Invoices paid in cash, each as one settlement; one without items is skipped.
class TnFinIntegracaoFprRecebNF : public TnFinIntegracaoFprReceb {
public:
    /// The account is where the money went.
    void AddNF(const QString &serieNS, int64_t numeroNS, int64_t codigoConta, const QString &obs)
    {
        notas.push_back({serieNS, numeroNS, codigoConta, obs});
    }
    /// Those before a failure stay saved.
    void Importar();
    QString HistoricoNF() const override;

private:
    void ImportarNota();

    struct TnNota {
        QString Serie;
        int64_t Numero = 0, CodigoConta = 0;
        QString Obs;
    } atual;
    std::vector<TnNota> notas;
};

}
