#include "nBlockCommand.h"
#include "nDateUtil.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtilNFSe_U.h"
#include "nZovDPImportacaoBCB_U.h"
#include "nZovMoedas.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <cmath>

using namespace nZovDPImportacaoBCB_U;

namespace nZovDPImportarTaxaJurosSelicSiteBCB_U {

struct TnZovTaxaJurosSelicAPIJson {
    /// The last 60 months of the monthly series. They are asked for by their dates: by their count the bank gives 20 at most.
    static QString BuscarTaxasSelic()
    {
        TnHTTP http("application/json; charset=UTF-8");
        http.AddToHeader("User-Agent", "Mozilla/4.0 (compatible; MSIE 6.0; Windows XP)");
        try {
            return http.GetHttps(
                EnderecoServico("DadosAbertosBCB", "https://api.bcb.gov.br")
                + QString("/dados/serie/bcdata.sgs.4390/dados?formato=json&dataInicial=%1&dataFinal=%2")
                      .arg(FormatDateTime("dd/mm/yyyy", IncMonth(StartOfTheMonth(Date()), -59)), FormatDateTime("dd/mm/yyyy", Date())));
        } catch (const Exception &erro) {
            // The bank's own words for "no values in these months"; a page that isn't there answers with a page.
            if (http.GetResponseCode() == 404 && QJsonDocument::fromJson(http.ReplyText()).isObject())
                return "[]";
            throw Exception("Problemas de conexão ao buscar taxas Selic " + erro.Message() + ", tente novamente mais tarde!");
        }
    }
};

struct TnZovTaxaJurosSelicItem {
    TDateTime Data;
    double Valor = 0;

    /// The rate comes as a text or as a number.
    static TnZovTaxaJurosSelicItem Ler(const QJsonObject &item)
    {
        const QString data = item["data"].toString();
        bool lido = item["valor"].isDouble();
        const double valor = lido ? item["valor"].toDouble() : item["valor"].toString().toDouble(&lido);
        if (!lido || !std::isfinite(valor))
            throw Exception(QString("a taxa de \"%1\" não pôde ser lida.").arg(data));
        return {nStrToDateFmt("yyyy-mm-dd", data), valor};
    }
};

struct TnZovTaxaJurosSelic {
    std::vector<TnZovTaxaJurosSelicItem> LstTaxaJurosSelicItens;

    /// From a list, or an object that holds it. Anything else is a refusal, not an empty series.
    static TnZovTaxaJurosSelic Ler(const QString &json)
    {
        const QJsonDocument resposta = QJsonDocument::fromJson(nUtilNFSe_U::TnUtilNFSE::ArrumarDataJson(json).toUtf8());
        const QJsonValue itens = resposta.isArray() ? QJsonValue(resposta.array()) : resposta.object().value("LstTaxaJurosSelicItens");
        if (!itens.isArray())
            throw Exception("a resposta do Banco Central não traz a série de taxas.");
        TnZovTaxaJurosSelic serie;
        for (const QJsonValue item : itens.toArray())
            serie.LstTaxaJurosSelicItens.push_back(TnZovTaxaJurosSelicItem::Ler(item.toObject()));
        return serie;
    }
};

/// Writes the bank's monthly Selic rates as quotations of the index of that kind.
class TnZovDPImportarTaxaJurosSelicSiteBCB : public TnDMPowerParam {
public:
    TnZovDPImportarTaxaJurosSelicSiteBCB() { MsgTreeExibir = true; }

    void ValidarDado() override
    {
        TnDMPowerParam::ValidarDado();
        moeda = nZovMoedas::PegarIndiceMensal(nZovMoedas::Selic);
        if (moeda < 1)
            throw Exception("Não foi encontrado o cadastro de Moeda/Indexador com tipo '2 - Selic'.");
    }

    void Executar() override
    {
        TnDMPowerParam::Executar();
        const auto taxas = GetListaJSonCotacao().LstTaxaJurosSelicItens;
        GravarDados(taxas);
        nZovMoedas::AvisarCotacoesGravadas();
        Avisar(*this, taxas.empty() ? "Nenhum Item foi Atualizado!" : "Atualização realizada com sucesso!");
    }

private:
    static TnZovTaxaJurosSelic GetListaJSonCotacao()
    {
        try {
            return TnZovTaxaJurosSelic::Ler(TnZovTaxaJurosSelicAPIJson::BuscarTaxasSelic());
        } catch (const Exception &erro) {
            throw Exception("Problema ao carregar o JSon: " + erro.Message());
        }
    }

    void GravarDados(const std::vector<TnZovTaxaJurosSelicItem> &taxas) const
    {
        const auto progresso = CriarProgresso();
        progresso->MostrarSimples();
        progresso->ConfigurarProgressoTotal(0, int(taxas.size()), "Atualizando Cotação da Taxa Selic ");
        TConvBlockCommand comandos({neKeyViolation}); // another station is importing the same months
        for (const auto &[data, valor] : taxas) {
            progresso->IncProgressoTotal(FormatDateTime("dd/mm/yyyy", data));
            AddCotacao(comandos, moeda, data, valor);
        }
        GravarEmTransacao([&] { comandos.ExecutarComTransacao(); });
    }

    int64_t moeda = 0;
};

N_CLASSE(TnZovDPImportarTaxaJurosSelicSiteBCB);

}
