/*
 * Looks up the registration data of a company or person and returns it as one record.
 * PegarDadosRFB tries the service process first for a CNPJ and otherwise shows the revenue's page,
 * whose parameters carry the question in and the answer out. The texts that come back are then
 * matched with municipalities and kinds of street in our own tables. PegarDadosOrvalo reaches the
 * same kind of record without a window, through the classes of nOrvalo.
 */
#include "nDadosPessoaRFB.h"
#include "nClasses.h"
#include "nDMPowerParamWebChrome.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nOrvalo.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"

namespace {

// Both classes are found by name at run time, so callers ask ProcurarClasse before they rely on
// one.
const QString PaginaRFB = "TnZovDPPegarDadosRFB", ServicoRFB = "TnZovDPPegarDadosRFBWebService";

// The name of the column is pasted into the SQL, so it must be a constant of the code; state and
// name are bound as parameters. Of several rows with an equal name, min takes the lowest code.
int PegarMunicipio(const char *codigo, const QString &estado, const QString &nome)
{
    return int(PegarValorCampo("MUNICIPIO", QString("min(%1)").arg(codigo),
                               "SIGLAESTADO = :ESTADO and F_COLLATEBR(NOMEMUNIC) = F_COLLATEBR(:NOME)", {estado, nome})
                   .AsInteger());
}

/// The revenue shortens the kinds of street.
QString TipoPorExtenso(const QString &sigla)
{
    // The keys are in capitals because the search converts the text first: "av" gives "AVENIDA". A
    // text that isn't here comes back as it was.
    static const std::map<QString, QString> tipos{{"R", "RUA"},       {"AV", "AVENIDA"},  {"ROD", "RODOVIA"}, {"EST", "ESTRADA"},
                                                  {"TV", "TRAVESSA"}, {"AL", "ALAMEDA"},  {"PC", "PRAÇA"},    {"PCA", "PRAÇA"},
                                                  {"LRG", "LARGO"},   {"LAD", "LADEIRA"}, {"VL", "VILA"},     {"SRV", "SERVIDÃO"},
                                                  {"JD", "JARDIM"}};
    const auto tipo = tipos.find(sigla.toUpper());
    return tipo == tipos.end() ? sigla : tipo->second;
}

}

int CODIGOMUNICPegar(const QString &estado, const QString &nome) { return PegarMunicipio("CODIGOMUNIC", estado, nome); }
int CODIGOMUNICIPIOPegar(const QString &estado, const QString &nome) { return PegarMunicipio("CODIGOMUNICIPIO", estado, nome); }

TnLogradouro TipoLogradouroPorSigla(QString sigla)
{
    // One query per turn, with a letter less each time, so the first hit is the longest
    // abbreviation. For "AVN" it asks for "AVN", then "AV", then "A". A row whose code isn't above
    // 0 counts as no hit.
    for (; !sigla.isEmpty(); sigla.chop(1))
        if (const Variant tipo = PegarValorCampo("TIPOLOGRADOURO", "CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD", "SIGLA = :SIGLA", {sigla});
            tipo[0].AsInteger() > 0)
            return {tipo[0].AsInteger(), tipo[1].AsString()};
    return {};
}

/// From the service that republishes the register, which asks for no captcha. Nothing where there is none, or when it fails, nor in
/// the real-estate product (2), where it tells only the names.
static std::optional<TnDadosPessoaRFB> PegarDoServico(const QString &cnpj)
{
    if (PegarProduto() == 2 || EnderecoServico("DadosCNPJ").isEmpty() || !ProcurarClasse(ServicoRFB))
        return {};
    try {
        const auto servico = ExigirDMNovo<TnDMPowerParam>(ServicoRFB);
        servico->Param("pInscricaoFederal") = cnpj;
        servico->Executar();
        // An answer without a name counts as none, and the caller goes on to the page.
        TnDadosPessoaRFB dados = dynamic_cast<InDadosPessoaRFBHolder &>(*servico).GetDados();
        if (!dados.RazaoSocial.isEmpty())
            return dados;
    } catch (const Exception &) {
        // The revenue's own page knows it too.
    }
    return {};
}

bool TemPaginaRFB() { return ProcurarClasse(PaginaRFB) != nullptr; }

TnDadosPessoaRFB PegarDadosRFB(TnTipoInscrFederal tipo, const QString &numero, TDateTime nascimento)
{
    if (tipo == nifCNPJ)
        if (const auto dados = PegarDoServico(numero))
            return *dados;
    const auto pagina = ExigirDMNovo<TnDMPowerParamWebChrome>(PaginaRFB);
    pagina->FecharAoReceber = true;
    pagina->Param("pTIPOINSCRICAO") = tipo == nifCPF ? 1 : 2;
    pagina->Param("pINSCRICAOFEDERAL") = numero;
    pagina->Param("pDATANASC") = nascimento;
    for (const char *dado : {"pTIPOINSCRICAO", "pINSCRICAOFEDERAL", "pDATANASC"})
        pagina->EdVisibleField(QString(dado), false); // nothing is left to fill in
    // Blocks until the page is closed. The question must be in its parameters before this, and the
    // answer is read from them afterwards.
    ShowModal(*pagina);

    // The page writes asterisks where a company has nothing to say.
    const auto texto = [&](const char *param) {
        // Compares the number of asterisks with the length: "****" gives an empty text, while
        // "LOJA *" stays whole.
        const QString valor = pagina->Param(QString(param)).AsString();
        return valor.count(u'*') == valor.size() ? QString() : valor;
    };
    TnDadosPessoaRFB dados;
    dados.RazaoSocial = texto("pRAZAOSOCIALCLIENTE");
    // The name shows whether the page has answered at all, so it is tested before anything else is
    // taken over.
    if (dados.RazaoSocial.isEmpty())
        throw EAbort();
    dados.NomeFantasia = texto("pNOMEFANTASIA");
    dados.DescrTipoLograd = TipoPorExtenso(texto("pLOGRAD"));
    dados.Endereco = texto("pENDERECO");
    // toInt gives 0 for a text that is no number, such as "S/N".
    dados.Numero = texto("pNUMENDER").toInt();
    dados.Complemento = texto("pCOMPLENDER");
    dados.Bairro = texto("pBAIRRO");
    dados.SiglaEstado = texto("pSIGLAESTADO");
    dados.CEP = FormatarCep(texto("pCEPENDER"));
    dados.Municipio = texto("pMUNICIPIO");
    // Needs the state and the name of the municipality, so it comes after both.
    dados.CodigoMunic = CODIGOMUNICPegar(dados.SiglaEstado, dados.Municipio);
    TnLogradouro tipoLogradouro;
    // The written-out kind is tried first, as a description or an abbreviation. If the table has
    // neither, the page's own short text is cut letter by letter until an abbreviation fits. When
    // that fails too, the code stays 0 and the description is kept.
    if (!TnOrvaloUtils::GetCodigoTipoLograd(dados.DescrTipoLograd, tipoLogradouro))
        tipoLogradouro = TipoLogradouroPorSigla(texto("pLOGRAD"));
    dados.CodigoTipoLograd = tipoLogradouro.Codigo;
    dados.CodigoAtivFederal = texto("pCODIGOATIVFEDERAL");
    if (const QString natureza = texto("pCODIGONATURJURID"); natureza.toInt() > 0) // else it is still the page's text
        dados.NaturezaJuridica = natureza;
    dados.DataAbertura = StrToDateDef(texto("pDATADEABERTURA"));
    return dados;
}

bool TemDadosOrvalo() { return !EnderecoServico("Orvalo").isEmpty(); }

TnDadosPessoaRFB PegarDadosOrvalo(const QString &cnpj)
{
    const QJsonArray elementos = TnOrvaloUtils::LerElementos(TnZovGetDadosOrvalo::GetJsonPessoa(cnpj));
    // Must come before LerDados, which would give an empty record, and no error, if no element had
    // succeeded.
    TnOrvaloUtils::ExigirEmpresa(elementos, cnpj);
    return TnOrvaloUtils::LerDados(elementos);
}
