#pragma once
#include "nPatItem_U.h"
#include <array>

namespace nPatConversor_U {

/// Carries a company's assets from the old tables into the current ones, each once: PATHISTORICOCONVERSAO remembers them. It takes
/// the assets that the company has at the date of conversion, and those that it bought later, with all that happened to them since.
class TnPatConversor {
public:
    /// `bens` is an inclusion list of old codes; a blank one means all.
    TnPatConversor(int64_t empresa, const QString &bens, TDateTime dataConversao);

    /// All or nothing. The assessed periods become posted ones, and the ICMS credit control gets the new codes.
    void Executar(TDateTime dataConversao);
    /// One that was walked. An asset in several cost centres or places becomes one asset for each unit.
    void ConverterIten(nPatItem_U::TnPatITem &item);

    /// The new assets so far.
    const std::vector<int64_t> &BensGerados() const { return gerados; }

private:
    struct TnNovoBem;
    struct TnSituacao;

    void CarregarBems(const QString &bens);
    void Converter(nPatItem_U::TnPatITem &item);
    /// What became of an old asset, with the value and quantity that it has left.
    struct TnConvertido {
        int64_t Codigo;
        double Valor, Quantidade;
    };
    using TnConvertidos = std::vector<TnConvertido>;
    void RepetirMovimentos(const nPatItem_U::TnPatITem &item, TnConvertidos &bens);
    void GravarAglutinacoes() const;
    TnSituacao PegarCodigoSituacaoDoIten(const nPatItem_U::TnPatITem &item, const TnClientDataSet &antigo) const;
    void GerarBem(TnNovoBem &novo);
    void GerarInformacaoInsercaoPATBEM(TnNovoBem &novo);
    void GerarInformacaoInsercaoCFGBem(const TnNovoBem &novo) const;
    void GerarInformacaoInsercaoPATCFGDACON(const TnNovoBem &novo) const;
    void GerarInformacaoInsercaoPATBEMCONTACONTABIL(const TnNovoBem &novo) const;
    void TransformarPeriodoApuradoEmPeriodoContabilizado() const;

    const int64_t empresa;
    TDateTime data, inicioExercicio, apuradoAte;
    std::vector<int64_t> selecionados, gerados, estabs;
    nPatItem_U::TnListaProcessados processados;

    struct TnAglutinado {
        int64_t Bem, ConjuntoAntigo;
        TDateTime Dia;
    };
    std::vector<TnAglutinado> aglutinados;

    /// Old assets of one establishment, account and item share a number.
    struct TnNumeracao {
        int64_t NumeroBem = 0, ProximaAdicao = 0;
    };
    std::map<std::array<int64_t, 3>, TnNumeracao> numeros;
};

}
