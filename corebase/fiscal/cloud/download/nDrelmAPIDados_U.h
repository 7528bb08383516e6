#pragma once
#include "nDrelmAPIBase_U.h"
#include "nDrelmAPIRecords_U.h"

class QJsonObject;

namespace nDrelmAPI {

/// Downloads what the service has of some groups for an establishment and period, and enters the files in the run's lists.
class TnDrelmAPIDados : public TnDrelmAPIBase {
public:
    explicit TnDrelmAPIDados(const TRecordParametrosDrelm &parametros);

    /// When the service can't be reached or refuses the office, it leaves a warning and aborts.
    void BaixarArquivos();
    void BaixarArquivosTxt();
    /// Only entries and exits have documents.
    void BaixarArquivosXml();

    QString GetURL() const override { return "https://" + GetURLBase() + "/api/v1/dados/buscar?" + MontarParametrosGet(); }
    QString MontarParametrosGet() const;
    /// Writes the items of one page.
    void ProcessarRetorno(const QString &resposta) override;
    static bool RetornouItemRequest(const QString &resposta);

    static QString FormatarData(TDateTime data);
    /// "2024-03-10T00:00:00" → "10032024"
    static QString FormatarDataDocumento(const QString &data);

private:
    void BaixarPaginas(TnFormato formato);
    QString ExecutarConsultaAPI();
    QString ExecutarRequisicao();
    [[noreturn]] void TratarException(const QString &mensagem) const;
    void ProcessarRetornoArqTxt(const QJsonObject &item);
    void ProcessarRetornoArqXml(const QJsonObject &item);
    QString Pasta(const QJsonObject &item) const;
    QString Gravar(const QJsonObject &item, const QString &conteudo);

    TRecordParametrosDrelm parametros;
    QString cnpj;
    TnGrupoDados grupo = 0;
    int skip = 1;
    bool realizarNovaRequisicao = true;
    std::optional<int> status; ///< of a request that failed; 0: nobody answered
};

}
