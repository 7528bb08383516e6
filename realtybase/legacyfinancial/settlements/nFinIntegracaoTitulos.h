#pragma once
#include "nFprEntidadeTitulo.h"
#include "nFprEntidadeTransacao.h"
#include "nFprRateioAutomatico.h"
#include "nLocEntidadePagamento.h"

class TnFraProgresso;

/// Receives or pays titles, each by a settlement of its own.
namespace nFinIntegracaoTitulos {

/// One payment: Valor is what it writes off, DataLcto its day. Fine and interest come on top, the discount off.
struct TnTituloFin : nFprEntidadeTitulo::TnTitulosFinanceiro {
    QString FCodigoCabecalho;
    int64_t FCodigoTitulo = 0;             ///< 0: the money moves, but no title is written off
    int64_t FCodigoContaContraPartida = 0; ///< cash or bank
    int64_t FCodigoContaMulta = 0, FCodigoContaJuro = 0, FCodigoContaDesconto = 0;
    double FValorQuitar = 0;
    QString FNumeroDcto, FObservacao;
    std::optional<nLocEntidadePagamento::TCheque> FCheque;

    /// "Pago Doc. 12 de Ana - observação"
    QString Observacao(bool recebido = false) const;
};

class TnIntegracaoFinFpr {
public:
    virtual ~TnIntegracaoFinFpr() = default;

    const nFprEntidadeTitulo::TnListaTitulos *ListaTitulos = nullptr; ///< of TnTituloFin
    nFprTipos::TFinalidadeAcerto FinalidadeAcerto = nFprTipos::faNenhuma;
    nFprTipos::TTipoAcerto TipoAcerto = nFprTipos::taNenhum;
    int64_t CodigoTransacaoRecriar = 0;
    TnFraProgresso *Progresso = nullptr;

    /// Answers the number of the last settlement, 0 without any. A failure raises; the titles before it stay saved.
    int64_t GerarIntegracao();

protected:
    /// The text of a line; that of fine, interest and discount is asked for with true.
    virtual QString MontarObserv(bool calculada) const;
    /// A setting of the title's office; missing where the table of this purpose has no such column.
    Variant Configuracao(const QString &coluna) const;

    const TnTituloFin *titulo = nullptr;

private:
    void CarregarConfiguracao();
    int64_t Integrar() const;
    int PegarTipoMovimentoOrigem() const { return FinalidadeAcerto == nFprTipos::faReceber ? nFprTipos::ncCredito : nFprTipos::ncDebito; }
    int PegarTipoMovimentoDestino() const { return -PegarTipoMovimentoOrigem(); }
    int64_t PegarCodigoHistorico() const { return Configuracao("CODIGOHISTDEB").AsInteger(); }
    /// With its cost centres.
    nFprEntidadeTransacao::TConta Linha(const nFprEntidadeTransacao::TTransacao &transacao, int64_t conta, double valor, int movimento,
                                        int64_t historico, const QString &observacao) const;
    void CriarOrigem(nFprEntidadeTransacao::TTransacao &transacao) const;
    void CriarCalculadas(nFprEntidadeTransacao::TTransacao &transacao) const;
    void CriarDestino(nFprEntidadeTransacao::TTransacao &transacao) const;

    std::unique_ptr<TnClientDataSet> cdsCfgEscrit;
    std::optional<nFprRateioAutomatico::TnRateioAutomatico> rateio;
};

/// Its texts follow the office's template for payments.
class TnIntegracaoFinFprPgtoAVista : public TnIntegracaoFinFpr {
protected:
    QString MontarObserv(bool calculada) const override;
};

}
