#include "nDadosPessoaRFB.h"
#include "nClasses.h"
#include "nDMPowerParamWebChrome.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QUrl>

namespace {

const QString PaginaRFB = "TnZovDPPegarDadosRFB";

QString Endereco() { return EnderecoServico("Orvalo"); }

int PegarMunicipio(const char *codigo, const QString &estado, const char *condicao, const Variant &valor)
{
    return int(PegarValorCampo("MUNICIPIO", QString("min(%1)").arg(QString(codigo)),
                               QString("SIGLAESTADO = :ESTADO and ") + QString(condicao), {estado, valor})
                   .AsInteger());
}

constexpr const char *PeloNome = "F_COLLATEBR(NOMEMUNIC) = F_COLLATEBR(:NOME)";
constexpr const char *PeloIBGE = "nullif(CODIGORAIS, 0) = :CODIGO"; // 0: nobody has filled it in

/// The revenue shortens the kinds of street.
QString TipoPorExtenso(const QString &sigla)
{
    static const std::map<QString, QString> tipos{{"R", "RUA"},       {"AV", "AVENIDA"},  {"ROD", "RODOVIA"}, {"EST", "ESTRADA"},
                                                  {"TV", "TRAVESSA"}, {"AL", "ALAMEDA"},  {"PC", "PRAÇA"},    {"PCA", "PRAÇA"},
                                                  {"LRG", "LARGO"},   {"LAD", "LADEIRA"}, {"VL", "VILA"},     {"SRV", "SERVIDÃO"},
                                                  {"JD", "JARDIM"}};
    const auto tipo = tipos.find(sigla.toUpper());
    return tipo == tipos.end() ? sigla : tipo->second;
}

TnDadosPessoaRFB LerPessoa(const QJsonObject &pessoa)
{
    // Numbers come with or without quotation marks.
    const auto texto = [&](const char *nome) { return pessoa[QString(nome)].toVariant().toString().trimmed(); };
    TnDadosPessoaRFB dados;
    dados.RazaoSocial = texto("pessoa_nome");
    dados.NomeFantasia = texto("pessoa_nome_fantasia");
    dados.DescrTipoLograd = texto("pessoa_tipologradouro");
    dados.Endereco = texto("pessoa_logradouro");
    dados.Numero = texto("pessoa_numero").toInt();
    dados.Complemento = texto("pessoa_complemento");
    dados.Bairro = texto("pessoa_bairro");
    dados.SiglaEstado = texto("pessoa_uf");
    dados.CEP = FormatarCep(texto("pessoa_cep"));
    dados.Municipio = texto("pessoa_municipio");
    dados.CodigoMunic = PegarMunicipio("CODIGOMUNIC", dados.SiglaEstado, PeloIBGE, texto("pessoa_codmunicipio").toInt());
    if (dados.CodigoMunic == 0)
        dados.CodigoMunic = CODIGOMUNICPegar(dados.SiglaEstado, dados.Municipio);
    return dados;
}

}

int CODIGOMUNICPegar(const QString &estado, const QString &nome) { return PegarMunicipio("CODIGOMUNIC", estado, PeloNome, nome); }
int CODIGOMUNICIPIOPegar(const QString &estado, const QString &nome) { return PegarMunicipio("CODIGOMUNICIPIO", estado, PeloNome, nome); }

bool TemPaginaRFB() { return ProcurarClasse(PaginaRFB) != nullptr; }

TnDadosPessoaRFB PegarDadosRFB(TnTipoInscrFederal tipo, const QString &numero, TDateTime nascimento)
{
    const auto pagina = ExigirDMNovo<TnDMPowerParamWebChrome>(PaginaRFB);
    pagina->FecharAoReceber = true;
    pagina->Param("pTIPOINSCRICAO") = tipo == nifCPF ? 1 : 2;
    pagina->Param("pINSCRICAOFEDERAL") = numero;
    pagina->Param("pDATANASC") = nascimento;
    for (const char *dado : {"pTIPOINSCRICAO", "pINSCRICAOFEDERAL", "pDATANASC"})
        pagina->EdVisibleField(QString(dado), false); // nothing is left to fill in
    ShowModal(*pagina);

    // The page writes asterisks where a company has nothing to say.
    const auto texto = [&](const char *param) {
        const QString valor = pagina->Param(QString(param)).AsString();
        return valor.count(u'*') == valor.size() ? QString() : valor;
    };
    TnDadosPessoaRFB dados;
    dados.RazaoSocial = texto("pRAZAOSOCIALCLIENTE");
    if (dados.RazaoSocial.isEmpty())
        throw EAbort();
    dados.NomeFantasia = texto("pNOMEFANTASIA");
    dados.DescrTipoLograd = TipoPorExtenso(texto("pLOGRAD"));
    dados.Endereco = texto("pENDERECO");
    dados.Numero = texto("pNUMENDER").toInt();
    dados.Complemento = texto("pCOMPLENDER");
    dados.Bairro = texto("pBAIRRO");
    dados.SiglaEstado = texto("pSIGLAESTADO");
    dados.CEP = FormatarCep(texto("pCEPENDER"));
    dados.Municipio = texto("pMUNICIPIO");
    dados.CodigoMunic = CODIGOMUNICPegar(dados.SiglaEstado, dados.Municipio);
    return dados;
}

bool TemDadosOrvalo() { return !Endereco().isEmpty(); }

TnDadosPessoaRFB PegarDadosOrvalo(const QString &cnpj)
{
    const QString numero = FormatarInscrFederal(nifCNPJ, cnpj, true);
    const QJsonObject resposta =
        QJsonDocument::fromJson(TnHTTP().GetHttps(Endereco() + u'/' + QString::fromLatin1(QUrl::toPercentEncoding(numero)))).object();
    // The companies are an array in a text of their own.
    const QJsonDocument lista = QJsonDocument::fromJson(resposta["data"].toString().toUtf8());
    if (!lista.isArray())
        throw Exception("A resposta do serviço de dados cadastrais não pôde ser lida.");
    const QJsonArray empresas = lista.array();
    for (qsizetype i = empresas.size(); i-- > 0;) // the last one counts
        if (const QJsonObject empresa = empresas[i].toObject(); empresa["Sucesso"].toVariant().toString() == "true")
            return LerPessoa(empresa["Pessoa"].toObject());
    throw Exception(QString("O CNPJ %1 não foi encontrado.").arg(FormatarInscrFederal(nifCNPJ, cnpj)));
}
