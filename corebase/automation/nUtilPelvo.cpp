/*
 * Talks to the portal over HTTP: it sends documents, contacts, partners and users, reads the
 * categories, and fetches files and the records that clients filled in. Requests take one of two
 * routes, both with the address from Endereco: Enviar posts JSON with the key in a header, while
 * Postar and the download carry the key in the URL. Both run inside Chamar, which takes the key
 * out of an error's text before passing it on. Sending a document can be diverted to another
 * IPortalPelvo through SetPortalPelvo; the other calls don't go through it.
 */
#include "nUtilPelvo.h"
#include "nCRC32.h"
#include "nDateUtil.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QUrl>

namespace nUtilPelvo {
namespace {

constexpr const char *FaltaConfigurar = "Informe o endereço do portal nas opções do sistema e a chave de acesso no cadastro do usuário.";

// Percent-encodes a text, so that a character such as / or & in a key or a document's id isn't
// read as part of the URL's structure.
QString NoEndereco(const QString &texto) { return QString::fromLatin1(QUrl::toPercentEncoding(texto)); }
QString Chave() { return NoEndereco(nDMConexao.ChaveAcessoPortal); }

QString Endereco(const QString &caminho)
{
    QString endereco = PegarValorCampo("OPCAOSISTEMA", "PELVOURL").AsString().trimmed();
    if (endereco.isEmpty())
        throw Exception(FaltaConfigurar);
    // The paths passed in begin with a slash, so one at the end of the option is cut: "portal/"
    // and "/api" become "portal/api".
    if (endereco.endsWith(u'/'))
        endereco.chop(1);
    return endereco + caminho;
}

// Runs a portal call and raises its error anew with the key masked, because an HTTP error may
// quote the URL. The address is built inside the callable, so what Endereco raises passes through
// here as well. A more special exception derived from Exception arrives at the caller as a plain
// Exception.
template <class Chamada> auto Chamar(Chamada chamada)
try {
    return chamada();
} catch (const Exception &erro) {
    throw Exception(SemChave(erro.Message()));
}

/// To a path that has the key in it.
QString Postar(const QString &caminho, const QByteArray &corpo)
{
    return Chamar([&] { return TnHTTP("application/json; charset=utf-8").GetPaginaHTTPSViaPost(Endereco(caminho), corpo); });
}

/// With the key in the header.
QString Enviar(const QString &recurso, const QJsonObject &corpo, const QString &chave = nDMConexao.ChaveAcessoPortal)
{
    // Refused before any request is made. The default for the key is evaluated at each call, so it
    // follows the login of that moment.
    if (chave.isEmpty())
        throw Exception(FaltaConfigurar);
    TnHTTP http("application/json");
    http.AddToHeader("Authorization", "Bearer " + chave.toUtf8());
    return Chamar(
        [&] { return http.GetPaginaHTTPSViaPost(Endereco("/api/v1/" + recurso), QJsonDocument(corpo).toJson(QJsonDocument::Compact)); });
}

// A zero date becomes JSON null instead of a date. In this format nn stands for the minutes.
QJsonValue Momento(TDateTime data) { return data ? QJsonValue(FormatDateTime("yyyy-mm-dd'T'hh:nn:ss", data)) : QJsonValue(); }

QJsonArray Perfis(const std::vector<int64_t> &perfis)
{
    QJsonArray lista;
    // Where int64_t is long, QJsonValue has no exact constructor for it and the call would be
    // ambiguous; the cast to qint64 settles that.
    for (const int64_t perfil : perfis)
        lista << qint64(perfil);
    return lista;
}

// Goes through QVariant because QJsonValue::toString gives an empty string for a number. A code 12
// becomes "12" whether it comes as a number or as text.
QString Texto(const QJsonValue &valor) { return valor.toVariant().toString(); }

// The usual IPortalPelvo. It reads the file whole and puts it into the JSON as base64, so the body
// is about a third larger than the file and is held in memory.
class TnPortalHTTP : public IPortalPelvo {
public:
    void Enviar(const TnEnvioPelvo &envio) override
    {
        const QJsonObject documento{{"cnpj", envio.Cnpj},
                                    {"titulo", envio.Titulo},
                                    {"observacao", envio.Observacao},
                                    {"categoria", envio.Categoria},
                                    {"contatos", envio.Contatos},
                                    {"nomeArquivo", QFileInfo(envio.Arquivo).fileName()},
                                    {"conteudo", QString::fromLatin1(LerBytesDoArquivo(envio.Arquivo).toBase64())},
                                    {"data", FormatDateTime("yyyy-mm-dd'T'hh:nn:ss", envio.Data)},
                                    {"tipo", envio.Tipo},
                                    {"atributos", envio.Atributos},
                                    {"dorvik", envio.Dorvik},
                                    {"funcionario", envio.Funcionario}};
        // Qualified, because the member Enviar hides the free function of the same name.
        nUtilPelvo::Enviar("documentos", documento);
    }
};

// Borrowed, not owned, and read at each EnviarPelvo without a lock. An installed portal must live
// until another one or nullptr takes its place.
IPortalPelvo *instalado = nullptr;

}

void SetPortalPelvo(IPortalPelvo *portal) { instalado = portal; }

void EnviarPelvo(const QString &cnpj, const QString &titulo, const QString &observacao, const QString &categoria, const QString &contatos,
                 const QString &arquivo, TDateTime data, const QString &tipo, const QString &atributos, bool dorvik,
                 const QString &funcionario)
{
    // The values below are positional and follow the member order of TnEnvioPelvo. Most are
    // QString, so two that were swapped would still compile.
    TnPortalHTTP usual;
    (instalado ? *instalado : usual)
        .Enviar({cnpj, titulo, observacao, categoria, contatos, arquivo, data, tipo, atributos, dorvik, funcionario});
}

// Everything except "1" counts as 2, blank text included.
int PegarPelvo() { return CriarINIProduto().Ler("Pelvo", "Versao").trimmed() == "1" ? 1 : 2; }

QString SemChave(QString texto)
{
    // Masks the plain key and its percent-encoded form, since URLs hold the latter: "a/b" stands
    // there as "a%2Fb". Without a key the text is left alone, because replacing an empty string
    // would insert the stars between all characters.
    return nDMConexao.ChaveAcessoPortal.isEmpty() ? texto : texto.replace(nDMConexao.ChaveAcessoPortal, "***").replace(Chave(), "***");
}

QString PegarURLPelvo(const QString &documento, const QString &chave)
{
    return Endereco("/api/v1/" + NoEndereco(chave) + "/pegararquivo?fileId=" + NoEndereco(documento));
}

// ---- categories

QString ApresentarCategoriasPelvo(const QString &chave, bool relatorios, bool dorvik)
{
    return Enviar("categorias", {{"relatorios", relatorios}, {"dorvik", dorvik}}, chave);
}

std::vector<TnCategoriaPelvo> LerCategorias(const QString &json)
{
    // Text that isn't JSON yields a null document, which the check below rejects, as it does a
    // JSON object. An empty array is accepted and gives no categories.
    const QJsonDocument grupos = QJsonDocument::fromJson(json.toUtf8());
    if (!grupos.isArray())
        throw Exception("A lista de categorias do portal não pôde ser lida.");
    std::vector<TnCategoriaPelvo> categorias;
    // Flattens the groups into one entry per type, with the group's description repeated on each.
    // A group without "Categorias" adds nothing, since toArray is empty then.
    for (const QJsonValue grupo : grupos.array())
        for (const QJsonValue tipo : grupo["Categorias"].toArray()) {
            // The flag may come as a boolean, a number or text: true, "True" and 1 count as true,
            // while false, 0 and a missing value don't.
            const QString morto = Texto(tipo["DeadFile"]);
            categorias.push_back({Texto(tipo["Codigo"]), Texto(grupo["Descricao"]), Texto(tipo["Descricao"]),
                                  tipo["Atributos"].toVariant().toStringList(), morto.toLower() == "true" || morto.toDouble() != 0});
        }
    return categorias;
}

std::vector<std::pair<QString, QString>> PegarTipos(bool relatorios, bool dorvik)
{
    std::vector<std::pair<QString, QString>> tipos;
    for (const auto &tipo : LerCategorias(ApresentarCategoriasPelvo(nDMConexao.ChaveAcessoPortal, relatorios, dorvik)))
        tipos.emplace_back(tipo.Categoria + " - " + tipo.TipoDoc, tipo.Codigo);
    return tipos;
}

std::map<QString, QString> PegarTiposDic(bool relatorios, bool dorvik)
{
    std::map<QString, QString> descricoes;
    // Should two types share a code, the description that comes later wins.
    for (const auto &[descricao, codigo] : PegarTipos(relatorios, dorvik))
        descricoes[codigo] = descricao;
    return descricoes;
}

// The CRC is taken over the exact UTF-8 bytes, so spelling and case matter. Renaming an action
// gives it another key, and rows stored under the former one no longer match.
int64_t CodigoObjetoPelvo(const QString &acao) { return CRC32(acao.toUtf8()); }

// ---- contacts and users

QString EnviarPessoa(const pessoa &p, TDateTime data)
{
    const QJsonObject contato{{"nome", p.Nome},
                              {"tipoInscricao", p.TipoInscr},
                              {"inscricao", p.InscFederal},
                              {"ddd", p.Ddd},
                              {"telefone", p.Fone},
                              {"endereco", p.Endereco},
                              {"numero", p.Numero},
                              {"complemento", p.Complemento},
                              {"bairro", p.Bairro},
                              {"estado", p.Estado},
                              {"municipio", p.Municipio},
                              {"empresa", p.NomeEmpresa},
                              {"email", p.Email},
                              {"pagina", p.PaginaInternet},
                              {"cep", p.Cep},
                              {"inativo", p.Inativo},
                              {"encerramento", Momento(p.DataEncerramento)},
                              {"codigoEstab", p.CodigoEstab},
                              {"codigoEmpresa", p.CodigoEmpresa},
                              {"inscricaoAnterior", p.InscFederalOld},
                              {"tipoInscricaoAnterior", p.TipoInscrOld},
                              {"atividade", p.CodigoAtividade},
                              {"descricaoAtividade", p.DescrAtividade},
                              {"regime", p.Regime},
                              {"dataRegime", Momento(p.DataRegime)},
                              {"tolvena", p.EnviaTolvena},
                              {"inscricaoMunicipal", p.InscrMunic},
                              {"inscricaoEstadual", p.InscrEstad},
                              {"data", Momento(data)}};
    // Strips the quotation marks of an answer that is a JSON string: "contactId=57" in quotes
    // becomes the bare text. An answer of two quotes alone becomes empty, which IntegrarContato
    // treats as not integrated.
    return Enviar("contatos", contato).remove(u'"').trimmed();
}

void EnviarUsuario(const pessoa &contato, const QString &nome, const QString &email)
{
    Enviar("contatos/usuarios", {{"inscricao", contato.InscFederal}, {"nome", nome}, {"email", email}});
}

QString EnviarSocios(int64_t empresa, bool tolvena, const QString &status)
{
    // The establishment with the lowest CODIGOESTAB gives the registration that stands for the
    // company.
    const Variant matriz = PegarValorCampo(
        "ESTAB", "INSCRFEDERAL",
        "CODIGOESTAB = (select min(CODIGOESTAB) from ESTAB where CODIGOEMPRESA = :EMPRESA) and CODIGOEMPRESA = :EMPRESA", {empresa});
    // The status filter belongs inside the exists, which is why its bracket closes after
    // FiltroInclusion. The coalesce makes a null status count as 0, so "0;2" also takes in
    // establishments without one.
    const auto socios =
        ExecutarSQL("select NOMESOCIO, INSCRFEDERAL, EMAIL from SOCIO S where CODIGOEMPRESA = :EMPRESA "
                    "and (DATAFIMSOCIO is null or DATAFIMSOCIO >= :HOJE) and exists (select 1 from ESTAB where CODIGOEMPRESA = :EMPRESA"
                        + FiltroInclusion("coalesce(STATUSSINCVYK, 0)", status) + ") order by CODIGOSOCIO",
                    {empresa, Date()});
    QStringList erros;
    // A partner that fails is noted and the loop goes on, so one refusal doesn't hold up the
    // others. Errors of the two queries above do leave the method.
    for (TnClientDataSet &socio = *socios; !socio.Eof(); socio.Next())
        try {
            Enviar("socios",
                   {{"empresa", matriz.AsString()},
                    {"nome", socio["NOMESOCIO"].AsString()},
                    {"inscricao", socio["INSCRFEDERAL"].AsString()},
                    {"email", socio["EMAIL"].AsString()},
                    {"tolvena", tolvena}});
        } catch (const Exception &erro) {
            // The message is put on a single line by simplified(), as the errors are joined by
            // line breaks and each must stay one line.
            erros << QString("Empresa %1, sócio %2: %3").arg(empresa).arg(socio["NOMESOCIO"].AsString(), erro.Message().simplified());
        }
    return erros.join(u'\n');
}

QString EnviarSoUsuario(const QString &nome, const QString &email, const std::vector<int64_t> &perfis, bool tolvena)
{
    // An answer that isn't a JSON object has no "chave" and ends in the exception below; a blank
    // key is still a string and passes.
    const QJsonValue chave = QJsonDocument::fromJson(
        Enviar("usuarios", {{"nome", nome}, {"email", email}, {"perfis", Perfis(perfis)}, {"tolvena", tolvena}}).toUtf8())["chave"];
    if (!chave.isString())
        throw Exception(QString("A resposta do portal para o usuário %1 não pôde ser lida.").arg(nome));
    return chave.toString().trimmed();
}

QString PostUserCreate(const QString &inscricao, const QString &email, const QString &nome, const std::vector<int64_t> &perfis,
                       bool tolvena)
{
    return Enviar("funcionarios",
                  {{"inscricao", inscricao}, {"email", email}, {"nome", nome}, {"perfis", Perfis(perfis)}, {"tolvena", tolvena}});
}

// ---- what clients fill in

QString BuscarTiposDocumento() { return Postar("/api/v1/" + Chave() + "/categoriasdocumentregistering", {}); }

QString BuscarRegistrosIntegracao(const QByteArray &pedido)
{
    return Postar("/empresa/documento/registrosintegracaomirvane?format=json&key=" + Chave(), pedido);
}

QString ConfirmarRegistrosIntegracao(const QByteArray &documentos)
{
    return Postar("/empresa/documento/atualizardocsintegracaomirvane?format=json&key=" + Chave(), documentos);
}

void BaixarArquivoPelvo(const QString &id, const QString &arquivo)
{
    Chamar([&] {
        // PegarURLPelvo already ends in a query, so the further parameter is joined with an
        // ampersand.
        TnHTTP("application/json").Download(PegarURLPelvo(id, nDMConexao.ChaveAcessoPortal) + "&gestaoContabilAccess=true", arquivo);
    });
}

}
