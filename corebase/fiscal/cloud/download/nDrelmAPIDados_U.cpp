/*
 * Pages through the service's listing for each group, first as text and then as XML documents, and
 * writes what arrives under the downloads folder. BaixarPaginas drives the loop:
 * ExecutarConsultaAPI fetches a page, advances skip and decides whether another is needed, then
 * ProcessarRetorno drops items already received and hands the rest to the writer of the format.
 * The files are entered in lists shared with the run, which the import reads afterwards. Recebidos
 * keeps ids and file names across the entries of a run, so an item with an id isn't written twice
 * in one format.
 */
#include "nDrelmAPIDados_U.h"
#include "nControleMensagem.h"
#include "nDateUtil.h"
#include "nDrelmAPIFuncoes_U.h"
#include "nHTTP.h"
#include "nLinkExterno.h"
#include "nLogDebug.h"
#include "nNomesValores.h"
#include "nPrograma.h"
#include "nProgresso.h"
#include "nServicoJSON.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <QCryptographicHash>
#include <QDir>

using namespace nControleMensagem;
using namespace nServicoJSON;

namespace nDrelmAPI {
namespace {

constexpr int ItensPorPagina = 500;

std::optional<int64_t> Numero(const QJsonValue &valor)
{
    int64_t numero;
    return TryStrToInt(Texto(valor), numero) ? std::optional(numero) : std::nullopt;
}

// An item without tipoDocumento counts as text, and one without modeloDocFiscal as model 55.
bool EhTexto(const QJsonObject &item) { return Numero(item["tipoDocumento"]).value_or(0) == 0; }
int64_t Modelo(const QJsonObject &item) { return Numero(item["modeloDocFiscal"]).value_or(55); }

// A blank answer is an empty list and an explicit failure raises. Otherwise an absent list is
// accepted only if results or data is null or the answer has success; a bare {} raises, so a
// changed format isn't taken for the end of the listing.
QJsonArray Itens(const QString &resposta)
{
    if (Trim(resposta).isEmpty())
        return {};
    const QJsonObject pagina = LerObjeto(resposta);
    if (Falhou(pagina["success"]))
        throw Exception("O serviço recusou o pedido.");
    const QJsonValue itens = pagina["data"]["results"];
    // "Nothing new" may come without a list, but then it says so in some way.
    if (!itens.isArray() && !itens.isNull() && !pagina["data"].isNull() && !pagina.contains("success"))
        throw Exception(OutraForma);
    return itens.toArray();
}

/// Alike for pages of the same items, in whatever order.
QByteArrayList Identidade(const QJsonArray &itens)
{
    QByteArrayList identidade;
    for (const QJsonValue item : itens) {
        const auto id = Numero(item["id"]);
        identidade << (id ? QByteArray::number(qint64(*id))
                          : QCryptographicHash::hash(Escrever(item.toObject()).toUtf8(), QCryptographicHash::Sha256));
    }
    std::ranges::sort(identidade);
    return identidade;
}

}

TnDrelmAPIDados::TnDrelmAPIDados(const TRecordParametrosDrelm &parametros)
    : parametros(parametros),
      cnpj(LimparStrToAlphaNumeric(PegarValorCampo("ESTAB", "INSCRFEDERAL", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                                                   {parametros.CODIGOEMPRESA, parametros.CODIGOESTAB})
                                       .AsString()))
{}

void TnDrelmAPIDados::BaixarArquivos()
{
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Consultando API Drelm, aguarde...");
    BaixarArquivosTxt();
    BaixarArquivosXml();
    if (parametros.LstDadosArquivo->empty() && parametros.LstDadosArquivosXML->empty())
        ControleMensagem().AddAviso("Não existem novos dados referentes a \"" + TnDrelmAPIFuncoes::GetDescricaoGrupoDados(grupo)
                                    + "\" para download nesta empresa e período informados nos parâmetros.");
}

void TnDrelmAPIDados::BaixarArquivosTxt()
{
    parametros.LstDadosArquivo->clear();
    BaixarPaginas(FormatoTexto);
}

void TnDrelmAPIDados::BaixarArquivosXml()
{
    parametros.LstDadosArquivosXML->clear();
    BaixarPaginas(FormatoXML);
}

void TnDrelmAPIDados::BaixarPaginas(TnFormato formato)
{
    parametros.FORMATOARQUIVOGET = formato;
    for (const TnGrupoDados codigo : TnDrelmAPIFuncoes::SepararGrupos(parametros.GRUPODADOS)) {
        grupo = codigo;
        skip = 1;
        // Text is asked for every group, documents just for entries and exits; for other groups
        // the loop doesn't start.
        realizarNovaRequisicao = formato == FormatoTexto || grupo == GrupoEntradas || grupo == GrupoSaidas;
        // The set begins empty for each group, so pages are compared only with those of the same
        // listing. An empty page is processed as well, to no effect, and the flag then ends the
        // loop.
        for (std::set<QByteArrayList> paginas; realizarNovaRequisicao;) {
            const QString resposta = ExecutarConsultaAPI();
            // A service that doesn't advance would never send the empty page that ends a listing.
            if (!paginas.insert(Identidade(Itens(resposta))).second) {
                ControleMensagem().AddAviso("O Drelm repetiu uma página de \"" + TnDrelmAPIFuncoes::GetDescricaoGrupoDados(grupo)
                                            + "\" e a busca foi encerrada. Pode haver dados que não foram baixados.");
                break;
            }
            ProcessarRetorno(resposta);
        }
    }
}

QString TnDrelmAPIDados::MontarParametrosGet() const
{
    return Format("Cnpj=%s&GrupoLayout=%d&DataInicial=%s&DataFinal=%s&Skip=%d&Take=%d&ForcarBusca=%s&TipoDadosBusca=%d",
                  {cnpj, grupo, FormatarData(parametros.DATAINICIAL), FormatarData(parametros.DATAFINAL), skip, ItensPorPagina,
                   parametros.FORCARBUSCA ? "true" : "false", parametros.FORMATOARQUIVOGET});
}

QString TnDrelmAPIDados::FormatarData(TDateTime data) { return FormatDateTime("yyyy-mm-dd", data); }

QString TnDrelmAPIDados::FormatarDataDocumento(const QString &data)
{
    return FormatDateTime("ddmmyyyy", EncodeDate(data.left(4).toInt(), data.mid(5, 2).toInt(), data.mid(8, 2).toInt()));
}

bool TnDrelmAPIDados::RetornouItemRequest(const QString &resposta) { return !Itens(resposta).isEmpty(); }

QString TnDrelmAPIDados::ExecutarConsultaAPI()
{
    try {
        // Reading the answer inside the try sends a refusal or an unexpected form down the same
        // path as a failed request.
        const QString resposta = ExecutarRequisicao();
        realizarNovaRequisicao = RetornouItemRequest(resposta);
        // Consecutive pages overlap by one item: Skip goes 1, 500, 999 with 500 items each, so the
        // second page starts at the last item of a full first one. ProcessarRetorno discards the
        // repeated item by its id.
        if (realizarNovaRequisicao)
            skip += ItensPorPagina - 1;
        return resposta;
    } catch (const Exception &erro) {
        realizarNovaRequisicao = false;
        LogDebug(erro.Message() + "|\n" + PegarStackAtual());
        TratarException(erro.Message());
    }
}

QString TnDrelmAPIDados::ExecutarRequisicao()
{
    // A status left by an earlier failure must not decide how TratarException reads the next one.
    status.reset();
    const QString endereco = GetURL();
    TnHTTP http;
    http.AddToHeader("Authorization", "Bearer " + GetToken().toUtf8());
    try {
        return DecodificarPagina(Tentar(2, [&](int) { return http.GetHttps(endereco); }));
    } catch (const Exception &erro) {
        status = http.GetResponseCode();
        throw Exception(erro.Message() + ' ' + DecodificarPagina(http.ReplyText()) + TenteMaisTarde);
    }
}

// Never returns. An empty status equals neither 0 nor 401, so an answer that arrived but was
// refused or couldn't be read raises the general error, with no warning.
void TnDrelmAPIDados::TratarException(const QString &mensagem) const
{
    if (status == 0) {
        ControleMensagem().AddAviso("Não foi possível se conectar com o DRELM. Verifique se possui acesso a rede.");
        Abort();
    }
    if (status == 401) {
        TnTreeNode *aviso = ControleMensagem().AddAviso("O Escritório não possui autorização de Download de Arquivos por meio do DRELM. "
                                                        "Para maiores informações sobre seu funcionamento ");
        if (const QString pagina = EnderecoServico("DrelmDocumentacao"); aviso && !pagina.isEmpty())
            AddLinkExterno(*aviso, pagina, "Abrir a documentação");
        Abort();
    }
    throw Exception("Erro ao consultar os dados da API Drelm: " + mensagem);
}

void TnDrelmAPIDados::ProcessarRetorno(const QString &resposta)
{
    for (const QJsonValue valor : Itens(resposta)) {
        // The format is part of the key because the same id may arrive once as text and once as
        // XML. An item without an id is never skipped.
        const QJsonObject item = valor.toObject();
        // A page begins with the last item of the one before.
        if (const auto id = Numero(item["id"]); id && !parametros.Recebidos->Itens.emplace(parametros.FORMATOARQUIVOGET, *id).second)
            continue;
        if (parametros.FORMATOARQUIVOGET == FormatoTexto)
            ProcessarRetornoArqTxt(item);
        else
            ProcessarRetornoArqXml(item);
    }
}

QString TnDrelmAPIDados::Pasta(const QJsonObject &item) const
{
    static constexpr TnNomeValor modelos[] = {{u"NFE", 55}, {u"CTE", 57}, {u"CFE", 59}, {u"BPE", 63}, {u"NFCE", 65}, {u"CTE-OS", 67}};
    // Model 65 gives "ArquivosNFCE" and a model outside the table its number, as in "Arquivos99".
    const QString subpasta = EhTexto(item) ? "Baixados" : "Arquivos" + NomeDoValor(modelos, Modelo(item), QString::number(Modelo(item)));
    return TnDrelmAPIFuncoes::PastaDownloads()
        + Format("Empresa_%s/%s/%s/%s/",
                 {cnpj, TnDrelmAPIFuncoes::GetDescricaoGrupoDados(grupo), FormatarDataDocumento(Texto(item["dataDocumento"])), subpasta});
}

/// Under the first sequence number that this run hasn't used: a file of an earlier run is replaced, and items without an id,
/// whose names are alike, never share one.
QString TnDrelmAPIDados::Gravar(const QJsonObject &item, const QString &conteudo)
{
    // The name ends up like "CNPJ_v_id7_10032024_1.xml" for a document without a version.
    // BuscarIdArquivos finds the id by the "_v_id7" part, so the two must change together.
    // ValidarVersao keeps path separators in the service's version out of the name.
    const QString inicio = Pasta(item)
        + Format("%s_v%s_id%d_%s_",
                 {cnpj, TnDrelmAPIFuncoes::ValidarVersao(Texto(item["versao"])), Numero(item["id"]).value_or(1),
                  FormatarDataDocumento(Texto(item["dataDocumento"]))});
    for (int sequencia = 1;; ++sequencia) {
        const QString arquivo = inicio + QString::number(sequencia) + (EhTexto(item) ? ".txt" : ".xml");
        // An item 7 with two documents gets sequence 1 for the first; the second finds that name
        // taken and gets 2.
        if (parametros.Recebidos->Arquivos.insert(arquivo).second) {
            GravarArquivo(conteudo, arquivo);
            return arquivo;
        }
    }
}

void TnDrelmAPIDados::ProcessarRetornoArqTxt(const QJsonObject &item)
{
    QString linhas;
    for (const QJsonValue linha : item["dados"].toArray())
        linhas += Texto(linha) + "\r\n";
    // The file is written first, so a failure to write it leaves no entry for the import.
    const QString arquivo = Gravar(item, linhas);
    const int64_t id = Numero(item["id"]).value_or(0);
    parametros.LstDadosArquivo->emplace(id, TRecDadosArquivo{id, QFileInfo(arquivo).fileName(), arquivo, Texto(item["versao"]), grupo});
}

void TnDrelmAPIDados::ProcessarRetornoArqXml(const QJsonObject &item)
{
    const QString pasta = Pasta(item);
    QDir().mkpath(pasta);
    QDir(pasta + "Importados").removeRecursively(); // what lies there after the import is confirmed
    for (const QJsonValue documento : item["dados"].toArray())
        Gravar(item, Texto(documento));
    // Items of the same day, group and model share a folder, which is entered once however many
    // items fill it.
    parametros.LstDadosArquivosXML->try_emplace(pasta, TRecDadosArquivoXML{pasta, grupo, Texto(item["dataDocumento"]), Modelo(item)});
}

}
