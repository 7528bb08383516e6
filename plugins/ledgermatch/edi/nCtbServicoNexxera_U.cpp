/*
 * Fetches bank statement files from a web service and stores them in the database.
 * DownloadAllFiles drives it: the list of files arrives as JSON, the converter turns it into
 * records with the owner looked up by CNPJ, and for each record a download address is requested,
 * the file is fetched into the temporary folder and its content is saved. The file name ties these
 * steps together, and SaveFile reads what DownloadFile left on disk. Requests go through Insistir,
 * which repeats them when they fail.
 */
#include "nCtbServicoNexxera_U.h"
#include "nDMPersonalizacao.h"
#include "nDateUtil.h"
#include "nHTTP.h"
#include "nLogDebug.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilFormatarInscricaoFederal_U.h"
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace nCtbServicoNexxera_U {

namespace {

constexpr auto JsonInvalido = "TnCtbJsonConverterNexxera: Json Inválido recebido da nexxera: ";

// Returns the first answer that comes without an exception. Two failures and a success make three
// calls; the fourth failure is passed on to the caller. A 401 ends it at once, as asking again
// with the same token would not help. With a null comAcesso that check is left out and every
// failure counts as a try.
template <class Pedido> auto Insistir(const TnHTTP *comAcesso, Pedido pedido)
{
    for (int tentativa = 1;; ++tentativa)
        try {
            return pedido();
        } catch (const Exception &) {
            if (comAcesso && comAcesso->GetResponseCode() == 401)
                throw Exception("Acesso negado a nexxera. O escritório não está autorizado a acessar o endereço ou o token cadastrado é "
                                "inválido, verifique a configuração.");
            if (tentativa == 4)
                throw;
        }
}

QByteArray Json(const QString &nome, const QString &valor)
{
    return QJsonDocument(QJsonObject{{nome, valor}}).toJson(QJsonDocument::Compact);
}

}

// The name comes from the service, so it passes through NomeArquivoSeguro before it joins a path.
// Downloading and saving both ask here and so agree on the place.
QString ArquivoBaixado(const QString &nome) { return PegarDirTemp() + NomeArquivoSeguro(nome); }

TnCtbApiRestNexxera::TnCtbApiRestNexxera(const QString &token)
    : base(EnderecoServico(nDMPersonalizacao.EstacaoAtendente() ? "NexxeraSandbox" : "Nexxera")), token(token)
{}

// An empty body makes it a GET, any other a POST. The same http serves all tries, so that Insistir
// can read the response code of the one that just failed.
QString TnCtbApiRestNexxera::Pedir(const QString &endereco, const QByteArray &corpo) const
{
    TnHTTP http("application/json; charset=utf-8");
    http.AddToHeader("service-token", token.toUtf8());
    return QString::fromUtf8(Insistir(&http, [&] { return corpo.isEmpty() ? http.GetHttps(endereco) : http.PostHttps(endereco, corpo); }));
}

QString TnCtbApiRestNexxera::GetJSONFiles(TDateTime inicial, TDateTime final)
{
    // A copy, because the parameters belong to this request and base serves the others too.
    TnUrlBuilder endereco = base;
    endereco.AddParam("final_date", FormatDateTime("dd-mm-yyyy", final));
    endereco.AddParam("initial_date", FormatDateTime("dd-mm-yyyy", inicial));
    const QString resposta = Pedir(endereco.Build("skyline/api/v1/files"));
    LogDebug("GetJSONFiles: " + resposta);
    return resposta;
}

// The addresses in the next two answers work without the token: the log gets the file's name only.
QString TnCtbApiRestNexxera::GetJSONRequestDownload(const QString &nome)
{
    LogDebug("GetJSONRequestDownload: " + nome);
    return Pedir(base.Build("skyline/api/v1/requests/download"), Json("filename", nome));
}

QString TnCtbApiRestNexxera::GetJSONRequestUploadFile(const QString &nome)
{
    LogDebug("GetJSONRequestUploadFile: " + nome);
    return Pedir(base.Build("skyline/api/v1/requests/upload"), Json("receiver", "ERPMIRVANE.ERPMIRVANE"));
}

void TnCtbApiRestNexxera::DownloadFile(const QString &endereco, const QString &nome)
{
    // A file left from an earlier run must not pass for the new one when all tries fail.
    QFile::remove(ArquivoBaixado(nome));
    // Null because this address works without the token: a 401 here says nothing about it and is
    // retried like other failures.
    Insistir(nullptr, [&] { TnHTTP().Download(endereco, ArquivoBaixado(nome)); });
}

QString TnCtbApiRestNexxera::UploadFile(const QString &endereco, const QString &arquivo)
{
    TnHTTP http;
    const QString resposta = QString::fromUtf8(Insistir(&http, [&] { return http.PostFileMultipart(endereco, arquivo); }));
    LogDebug("UploadFile: " + resposta);
    return resposta;
}

TRecEmpresaEstab TServicoEstab::EncontrarEstabPeloCNPJ(const QString &cnpj)
{
    // INSCRFEDERAL is compared with the formatted number, while the file name supplies the CNPJ as
    // it stands there.
    const QString formatado = nUtilFormatarInscricaoFederal_U::TnUtilFormatarInscricaoFederal(cnpj).GetInscricaoFederalFormatada();
    const Variant estab = PegarValorCampo("ESTAB", "CODIGOEMPRESA, CODIGOESTAB", "INSCRFEDERAL = ?", {formatado});
    return {estab[0].AsInteger(), estab[1].AsInteger()};
}

// Needs the file in the temporary folder, so DownloadFile must have succeeded first. The row
// starts with IMPORTADO "0".
void TDatabaseDAOFileExtrato::SaveFile(const TnCtbFileExtrato &arquivo)
{
    InsertRegistro("EXTRATOBANCARIOARQUIVO",
                   "CODIGOEMPRESA, CODIGOESTAB, CODIGOBANCO, CODIGOAGENCIA, NUMEROCONTA, DATAGERACAOARQ, IMPORTADO, NOMEARQUIVO, DATA",
                   {arquivo.Estab.CodigoEmpresa, arquivo.Estab.CodigoEstab, arquivo.Banco, arquivo.Agencia, arquivo.Conta,
                    arquivo.DataGerArqu, "0", arquivo.FileName, LerArquivo(ArquivoBaixado(arquivo.FileName))});
}

QString TnCtbJsonConverterNexxera::JsonDownloadRequestUrl(const QString &json)
{
    const QJsonDocument resposta = QJsonDocument::fromJson(json.toUtf8());
    // Throws, where the list below only notes the error and answers with no files.
    if (!resposta.isObject())
        throw Exception(JsonInvalido + json);
    return resposta["url"].toString();
}

std::vector<TnCtbFileExtrato> TnCtbJsonConverterNexxera::JsonListToObjectList(const QString &json)
{
    ErrorList.clear();
    const QJsonDocument resposta = QJsonDocument::fromJson(json.toUtf8());
    if (!resposta.isObject())
        ErrorList << JsonInvalido + json;
    std::vector<TnCtbFileExtrato> arquivos;
    // The array is held in a named variable for as long as the loop runs over it. An answer that
    // is no object gives an empty one, so the loop does nothing.
    for (const QJsonArray itens = resposta["result"].toArray(); const QJsonValue item : itens) {
        // A missing in_mailbox reads as false too, and the item is passed over without an error.
        if (!item["in_mailbox"].toBool())
            continue;
        const QString nome = item["filename"].toString();
        // X_1_22_333_05032024.ret has five parts: bank 1, agency 22, account 333 and, from the
        // first eight characters of the last part, 5 March 2024. One underscore more or less and
        // the name is only reported.
        if (const QStringList partes = nome.split('_'); partes.size() != 5)
            ErrorList << "Nome de arquivo inválido, não contém as informações: " + nome;
        else
            arquivos.push_back({partes[0], partes[1].toInt(), partes[2].toInt(), partes[3].toLongLong(),
                                nStrToDateFmt("ddmmyyyy", partes[4].left(8)), nome, estabs.EncontrarEstabPeloCNPJ(partes[0])});
    }
    return arquivos;
}

std::vector<TnCtbFileExtrato> TnServicoNexxera::DownloadAllFiles(TDateTime inicial, TDateTime final)
{
    std::vector<TnCtbFileExtrato> oferecidos, baixados;
    try {
        oferecidos = conversor.JsonListToObjectList(api.GetJSONFiles(inicial, final));
        // Replaces the errors of the previous call; failures in the loop are added after those of
        // the list. If the list cannot be fetched, oferecidos stays empty and so does the result.
        ErrorList = conversor.ErrorList;
    } catch (const Exception &erro) {
        ErrorList = {"Falha ao buscar a lista de arquivos: " + erro.Message()};
    }
    for (const TnCtbFileExtrato &arquivo : oferecidos) {
        const QString endereco = conversor.JsonDownloadRequestUrl(api.GetJSONRequestDownload(arquivo.FileName));
        try {
            api.DownloadFile(endereco, arquivo.FileName);
            dao.SaveFile(arquivo);
            // Comes last, so that a file counts only once it is both fetched and stored.
            baixados.push_back(arquivo);
        } catch (const Exception &erro) {
            ErrorList << "Falha ao baixar arquivo " + arquivo.FileName + ": " + erro.Message();
        }
    }
    return baixados;
}

}
