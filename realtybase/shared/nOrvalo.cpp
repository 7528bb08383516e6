/*
 * Asks the data service for a company over HTTPS and turns its JSON answer into a
 * TnDadosPessoaRFB. The text that GetJsonPessoa fetches goes through LerElementos, which unwraps
 * the list, then ExigirEmpresa, which insists on a success, then LerDados, which merges the
 * successful elements through LerPessoa. Codes of municipality, kind of street and legal nature
 * are checked against our own tables on the way, so the result depends on the database as well as
 * on the answer. Nothing is kept between calls.
 */
#include "nOrvalo.h"
#include "nDateUtil.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include <QJsonDocument>
#include <QUrl>

namespace {

constexpr char Ilegivel[] = "A resposta do serviço de dados cadastrais não pôde ser lida.";

QJsonValue Membro(const QJsonObject &objeto, const QString &caminho)
{
    QJsonValue valor = objeto;
    // Goes down one level per name: "pessoa_atividade_principal/code" takes the object first and
    // its "code" next. A level that is missing or is no object acts as an empty object, so the
    // result is an undefined value and no error.
    for (const QString &nome : caminho.split(u'/'))
        valor = valor.toObject().value(nome);
    return valor;
}

// May run several times on the same record. Most fields are overwritten even with an empty text;
// the kind of street and the legal nature keep an earlier value when this element has none that is
// known here.
void LerPessoa(const QJsonObject &pessoa, TnDadosPessoaRFB &dados)
{
    const auto texto = [&](const char *nome) { return TnUtilJson::GetValorJson(pessoa, nome).trimmed(); };
    dados.RazaoSocial = texto("pessoa_nome");
    dados.NomeFantasia = texto("pessoa_nome_fantasia");
    dados.Endereco = texto("pessoa_logradouro");
    dados.Numero = texto("pessoa_numero").toInt();
    dados.Complemento = texto("pessoa_complemento");
    dados.Bairro = texto("pessoa_bairro");
    dados.SiglaEstado = texto("pessoa_uf");
    dados.CEP = FormatarCep(texto("pessoa_cep"));
    dados.Municipio = texto("pessoa_municipio");
    dados.CodigoMunic = TnOrvaloUtils::GetCodigoMunic(texto("pessoa_codmunicipio"));
    // The name is the second choice, for a municipality whose number isn't filled in here. It
    // needs the state and the name read above.
    if (dados.CodigoMunic == 0)
        dados.CodigoMunic = CODIGOMUNICPegar(dados.SiglaEstado, dados.Municipio);
    // Code and description change together. An unknown kind leaves its text with code 0, but if an
    // earlier element has already found a code, both stay as they are, so that they go on
    // describing the same row.
    if (TnLogradouro tipo; TnOrvaloUtils::GetCodigoTipoLograd(texto("pessoa_tipologradouro"), tipo)) {
        dados.CodigoTipoLograd = tipo.Codigo;
        dados.DescrTipoLograd = tipo.Descricao;
    } else if (dados.CodigoTipoLograd == 0) { // the addresses of persons add a kind that is new
        dados.DescrTipoLograd = texto("pessoa_tipologradouro");
    }
    dados.CodigoAtivFederal = TnOrvaloUtils::FormatarCodigoAtividade(texto("pessoa_atividade_principal/code"));
    dados.DataAbertura = StrToDateDef(texto("pessoa_abertura"));
    dados.Email = texto("pessoa_email");
    // The description is fetched just to learn whether the code is registered; what is stored are
    // its digits, "2062" for "206-2".
    if (const QString natureza = texto("pessoa_natureza_juridica"); !TnOrvaloUtils::GetNaturezaJuridica(natureza).isEmpty())
        dados.NaturezaJuridica = LimparStrToInteger(natureza);
    const QString fone = texto("pessoa_telefone");
    // "(11) 3333-4444 / 5555-6666" gives the area code "11" and the telephone "33334444". Without
    // a ")" the whole text becomes the telephone and the area code stays empty.
    const bool comDDD = fone.contains(u')');
    dados.DDD = comDDD ? fone.section(u')', 0, 0).remove(u'(') : QString();
    dados.Telefone = comDDD ? LimparStrToInteger(fone.section(u')', 1).section(u'/', 0, 0)) : fone; // "/" parts several
}

}

QJsonObject TnUtilJson::LerObjeto(const QString &json)
{
    const QJsonDocument documento = QJsonDocument::fromJson(json.toUtf8());
    // A text that can't be parsed gives a null document, so it ends here just as an array does.
    if (!documento.isObject())
        throw Exception(Ilegivel);
    return documento.object();
}

QString TnUtilJson::GetValorJson(const QJsonObject &objeto, const QString &caminho)
{
    // true becomes "true" and 12 becomes "12". Null, objects and arrays give an empty text, as
    // does a missing member.
    return Membro(objeto, caminho).toVariant().toString();
}
QJsonArray TnUtilJson::GetArrayJson(const QJsonObject &objeto, const QString &caminho) { return Membro(objeto, caminho).toArray(); }

QString TnUtilJson::ExigirValorJson(const QJsonObject &objeto, const QString &caminho)
{
    // Asks for presence, not for content: a member that is null passes and is returned as an empty
    // text.
    if (Membro(objeto, caminho).isUndefined())
        throw Exception(QString("A resposta do serviço não tem o valor \"%1\".").arg(caminho));
    return GetValorJson(objeto, caminho);
}

QString TnZovGetDadosOrvalo::GetJsonPessoa(const QString &cnpj)
{
    if (!TemDadosOrvalo())
        throw Exception("O endereço do serviço de dados cadastrais não está configurado.");
    // The encoding turns a "/" in the number into "%2F", so that the number remains a single
    // segment of the path.
    return QString::fromUtf8(
        TnHTTP().GetHttps(EnderecoServico("Orvalo") + u'/' + QUrl::toPercentEncoding(FormatarInscrFederal(nifCNPJ, cnpj, true))));
}

QJsonArray TnOrvaloUtils::LerElementos(const QString &json)
{
    // They are an array in a text of their own.
    const QJsonDocument lista = QJsonDocument::fromJson(TnUtilJson::GetValorJson(TnUtilJson::LerObjeto(json), "data").toUtf8());
    // A missing "data" ends here too: its empty text doesn't parse as an array.
    if (!lista.isArray())
        throw Exception(Ilegivel);
    return lista.array();
}

void TnOrvaloUtils::ExigirEmpresa(const QJsonArray &elementos, const QString &cnpj)
{
    // One success is enough, and elements after it aren't looked at. An element without "Sucesso"
    // that comes before it raises its own message, and an empty list counts as not found.
    for (const QJsonValue &elemento : elementos)
        if (TnUtilJson::ExigirValorJson(elemento.toObject(), "Sucesso") == "true")
            return;
    throw Exception(QString("O CNPJ %1 não foi encontrado.").arg(FormatarInscrFederal(nifCNPJ, cnpj)));
}

TnDadosPessoaRFB TnOrvaloUtils::LerDados(const QJsonArray &elementos)
{
    TnDadosPessoaRFB dados;
    // Unlike ExigirEmpresa, this skips an element without "Sucesso" silently. All successful ones
    // are read into the same record.
    for (const QJsonValue &elemento : elementos)
        if (TnUtilJson::GetValorJson(elemento.toObject(), "Sucesso") == "true")
            LerPessoa(elemento["Pessoa"].toObject(), dados);
    return dados;
}

QString TnOrvaloUtils::GetNaturezaJuridica(const QString &codigo)
{
    const int numero = LimparStrToInteger(codigo).toInt();
    const QString descricao = PegarValorCampo("NATURJURIDICA", "DESCRNATURJURID", "CODIGONATURJURID = :CODIGO", {numero}).AsString();
    return TemDados(nMaskDoFormatText("999-9", numero) + " - ", descricao);
}

QString TnOrvaloUtils::FormatarCodigoAtividade(const QString &codigo)
{
    // Seven digits are a whole code: "6201501" is "6201-5/01". Six are accepted as one without its
    // leading zero. Any other count, none included, gives an empty text.
    const QString digitos = LimparStrToInteger(codigo); // as a number it has lost the zero of agriculture and mining
    return digitos.size() == 6 || digitos.size() == 7 ? FormatarClassFiscal("0000-0/00", digitos) : QString();
}

QString TnOrvaloUtils::GetDescricaoAtividadeFederal(const QString &codigo)
{
    // The table is searched by the formatted code, so "6201501" and "6201-5/01" find the same row.
    return PegarValorCampo("ATIVFEDERAL", "DESCRATIVFEDERAL", "CODIGOATIVFEDERAL = :CODIGO", {FormatarCodigoAtividade(codigo)}).AsString();
}

// A text that is no number becomes 0 here. The nullif makes a stored 0 null, which equals nothing;
// without it an empty code would find some municipality that has no number yet.
int64_t TnOrvaloUtils::GetCodigoMunic(const QString &codigo)
{
    // 0: nobody has filled it in.
    return PegarValorCampo("MUNICIPIO", "min(CODIGOMUNIC)", "nullif(CODIGORAIS, 0) = :CODIGO", {codigo.toInt()}).AsInteger();
}

bool TnOrvaloUtils::GetCodigoTipoLograd(const QString &texto, TnLogradouro &tipo)
{
    // A description wins over an abbreviation, since the second column is asked only if the first
    // has no match. When both fail, the caller's record is left untouched.
    for (const char *coluna : {"DESCRTIPOLOGRAD", "SIGLA"}) {
        const Variant achado = PegarValorCampo("TIPOLOGRADOURO", "CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD",
                                               QString("F_COLLATEBR(%1) = F_COLLATEBR(:TEXTO)").arg(coluna), {texto});
        if (!texto.isEmpty() && !achado[0].IsNull()) {
            tipo = {achado[0].AsInteger(), achado[1].AsString()};
            return true;
        }
    }
    return false;
}
