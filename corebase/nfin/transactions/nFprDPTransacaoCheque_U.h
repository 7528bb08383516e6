#pragma once
#include "nDMPowerParamGrid.h"
#include "nFprEntidadeTransacao.h"

namespace nFprDPTransacaoCheque_U {

/// The keying of the cheques of one line. "Gravar" hands them to the line and closes; the database gets them with the
/// transaction.
class TnFprDPTransacaoCheque : public TnDMPowerParamTab {
public:
    struct TnPedido {
        nFprEntidadeTransacao::TTransacao *Transacao = nullptr;
        nFprEntidadeTransacao::TConta *Conta = nullptr;
        TDateTime DataEmissao, DataPrevisao;
        bool Proprios = false; ///< drawn on the office's own bank accounts
        int64_t CodigoPessoaFin = 0;
        nFprTipos::TnOperacaoFecharCheque Operacao = nFprTipos::opValidar;
    };
    /// Once, before the form is shown. The information is labels and values in turn, parted by ";".
    void Preparar(const TnPedido &novo, const QString &informacao);

    void DepoisConfigurar(TnFormulario &form) override;
    bool PegarOcultarParametros() const override { return true; }
    bool PegarEhShowModal() const override { return true; }
    void actGravarExecute() override;
    /// Whoever closes it has still received or paid: only the cheques are given up.
    QString PerguntaAoSair() const override;

private:
    void Informar(const QString &informacao);
    void ConfigurarColunas();
    void NovaLinha();
    void ConferirLinha();
    void Totalizar();
    double Total();
    nFprEntidadeTransacao::TnCheque ChequeDaLinha();
    void ConferirRepetidos(const std::vector<nFprEntidadeTransacao::TnCheque> &cheques) const;

    TnPedido pedido;
    std::vector<nFprEntidadeTransacao::TnCheque> anteriores; ///< that the line had; column POSICAO counts them from 1
    QString totalCheques, totalFalta;
};

}
