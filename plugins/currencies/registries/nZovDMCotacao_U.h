#pragma once
#include "nDMClientDataSet.h"

namespace nZovDMCotacao_U {

/// The registry of quotations. Each is dated at the start of its currency's period, and is typed as a day, a month or a year
/// accordingly. In the real-estate product one that cash movements rest on stays as it is.
class TnZovDMCotacao : public TnDMClientDataSet {
public:
    // Of the current row's currency; 0 without one.
    int TipoCotacao();
    int CasasDec();

    /// Fetches the CUB from the union that the general options name, and writes all of its months or none.
    void BuscarCub();

    QStringList PegarRelatorios() const override;
    void ConfigurarTabela() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoFormato(TField *campo) override;
    void ValidarDado() override;
    void LimparChaveConfig() override { ChaveConfig.clear(); }

protected:
    void nClientDataSetBeforePost() override;
    void nClientDataSetBeforeDelete() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    void AtualizaDadosCotacao();
    void ConfigurarFormatacao();
    void RecusarComCaixa(const char *mensagem);
    void actBuscarSelic();

    /// Fetches and writes; false when the union's page has no values.
    bool AtualizarCub(int64_t moeda, int64_t site);
    void AtualizarValoresMoeda(int64_t moeda, TDateTime data, double valor);
    void InsereAdvertencia(TDateTime data, double gravado, double importado);

    int tipoCotacao = 0, casasDec = 0;
    bool atualizarCotacaoExistente = false;
    QString divergencias;
};

}
