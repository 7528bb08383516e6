/*
 * Looks up, creates and updates persons of the help desk over its JSON interface, and opens its
 * chat page. Requests get their address from Pessoas, which adds the decrypted token to the query.
 * BuscarUsuario lets exceptions through, whereas CriarUsuario and AtualizarUsuario go through
 * Enviar and answer the error as text. An update needs the Id that BuscarUsuario answers.
 */
#include "nIntegracaoMovidesk.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QUrl>

namespace {

QString Endereco() { return EnderecoServico("MovideskAPI"); }
QString Token() { return DeCripto(PegarValorCampo("OPCAOSISTEMA", "TOKENMOVIDESK").AsString()); }
// Encodes the value so that it can't begin another parameter: "a&b" for id gives "id=a%26b".
QString Parametro(const char *nome, const QString &valor) { return nome + ('=' + QString::fromLatin1(QUrl::toPercentEncoding(valor))); }

QString Pessoas(const QStringList &parametros = {})
{
    if (Endereco().isEmpty())
        throw Exception("O endereço do MoviDesk não está configurado.");
    return Endereco() + "/persons?" + (QStringList{Parametro("token", Token())} + parametros).join(u'&');
}

// The fields that creation and update share; the person's types are added by CriarUsuario alone,
// so an update doesn't send them.
QJsonObject Pessoa(const TRecordUsuarioMovidesk &usuario)
{
    const QJsonObject email{{"emailType", "Profissional"}, {"email", usuario.Email}, {"isDefault", true}};
    return {{"businessName", usuario.Nome}, {"isActive", usuario.Ativo}, {"emails", QJsonArray{email}}};
}

// The try covers the whole body, so an address missing in Pessoas also comes back as text. The
// pointer to member chooses between POST and PATCH.
QString Enviar(QByteArray (TnHTTP::*metodo)(const QString &, const QByteArray &), const QStringList &parametros, const QJsonObject &pessoa)
try {
    (TnHTTP("application/json").*metodo)(Pessoas(parametros), QJsonDocument(pessoa).toJson(QJsonDocument::Compact));
    return {};
} catch (const Exception &erro) {
    return erro.Message();
}

}

bool TnIntegracaoMovidesk::DeveIntegrarMoviDesk() const { return !Endereco().isEmpty() && !Token().isEmpty(); }

QString TnIntegracaoMovidesk::BuscarUsuario(const TRecordUsuarioMovidesk &usuario) const
{
    if (usuario.Email.isEmpty())
        return {};
    const QString filtro = "emails/any(e: e/email eq '" + QString(usuario.Email).replace(u'\'', "''") + "')";
    const QJsonDocument achadas = QJsonDocument::fromJson(TnHTTP().GetHttps(Pessoas({"$select=id", Parametro("$filter", filtro)})));
    // An unreadable answer must raise, since an empty result would mean that the person doesn't
    // exist.
    if (!achadas.isArray())
        throw Exception("A resposta do MoviDesk não pôde ser lida.");
    // An empty array yields an undefined value and so an empty text. Going through QVariant
    // accepts an id sent as number or as string; of several persons the first counts.
    return achadas[0]["id"].toVariant().toString();
}

bool TnIntegracaoMovidesk::EmailEmUso(const QString &email) const
{
    // The column is stored encrypted, so SQL can't compare it regardless of case; each active
    // user's address is decrypted here until one matches.
    for (const auto ativos = ExecutarSQL("select EMAILUSUARIO from USUARIO where DATABAIXAUSUARIO is null and trim(EMAILUSUARIO) <> ''");
         !ativos->Eof(); ativos->Next())
        if (DeCripto(ativos->Fields(0).AsString()).trimmed().compare(email.trimmed(), Qt::CaseInsensitive) == 0)
            return true;
    return false;
}

QString TnIntegracaoMovidesk::CriarUsuario(const TRecordUsuarioMovidesk &usuario) const
{
    constexpr int PessoaFisica = 1, Cliente = 2;
    QJsonObject pessoa = Pessoa(usuario);
    pessoa["personType"] = PessoaFisica;
    pessoa["profileType"] = Cliente;
    return Enviar(&TnHTTP::PostHttps, {}, pessoa);
}

QString TnIntegracaoMovidesk::AtualizarUsuario(const TRecordUsuarioMovidesk &usuario) const
{
    return Enviar(&TnHTTP::PatchHttps, {Parametro("id", usuario.Id)}, Pessoa(usuario));
}

bool TnIntegracaoMovidesk::HabilitarMovidesk() { return !EnderecoServico("MovideskChat").isEmpty(); }
void TnIntegracaoMovidesk::AbrirChatBrowserCriptografado() const { AbrirPagina(EnderecoServico("MovideskChat")); }
