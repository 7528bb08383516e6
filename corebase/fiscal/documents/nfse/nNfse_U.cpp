/*
 * Writes a list of notes as XML. IniciarGeracaoXML creates the root, AddNotas walks the list in
 * order, and the virtual AddNota chooses the tags of one note, which is the step a derived layout
 * replaces. The AddTag methods settle how each kind looks as text. A value whose Tem_ flag is
 * false gets no tag, so a missing value can be told from a zero.
 */
#include "nNfse_U.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilNFSe_U.h"
#include "nXMLDocument.h"

namespace nNfse_U {

void TnSerializadorNfseList::GerarXmlESalvar(const TnNfseList &notas, const QString &arquivo) const
{
    // The qualified name bypasses virtual dispatch for GerarXML, but AddNota further down stays
    // virtual. Saved through here, a TnSerializadorNfseListPadrao therefore writes its own "xml"
    // elements under the root "notas".
    nUtilNFSe_U::TnUtilNFSE::SalvarArquivoComoUTF8(TnSerializadorNfseList::GerarXML(notas), arquivo);
}

QString TnSerializadorNfseList::IniciarGeracaoXML(const TnNfseList &notas, const QString &nomeTagPrincipal) const
{
    TnXMLDocument documento;
    documento.Version = "1.0";
    AddNotas(documento.AddChild(nomeTagPrincipal), notas);
    return documento.XML();
}

void TnSerializadorNfseList::AddNotas(const TXMLNode &raiz, const TnNfseList &notas) const
{
    for (const TnNfse &nota : notas)
        AddNota(raiz, nota);
}

// Replaces every point, so it counts on NumeroParaTexto writing none between thousands.
static QString ComVirgula(double valor) { return NumeroParaTexto(valor).replace('.', ','); }

void TnSerializadorNfseList::AddTagInteger(const TXMLNode &no, const QString &tag, int64_t valor) const
{
    no.AddChild(tag).SetText(QString::number(valor));
}
void TnSerializadorNfseList::AddTagString(const TXMLNode &no, const QString &tag, const QString &valor) const
{
    no.AddChild(tag).SetText(valor);
}
void TnSerializadorNfseList::AddTagCurrency(const TXMLNode &no, const QString &tag, double valor) const
{
    // Rounded to four places, so 0.123456 is written as "0,1235"; AddTagDouble doesn't round.
    no.AddChild(tag).SetText(ComVirgula(RoundValor(valor, 4)));
}
void TnSerializadorNfseList::AddTagDouble(const TXMLNode &no, const QString &tag, double valor) const
{
    no.AddChild(tag).SetText(ComVirgula(valor));
}
void TnSerializadorNfseList::AddTagDateTime(const TXMLNode &no, const QString &tag, TDateTime valor) const
{
    // An empty date writes no tag even when its flag is set, and the time of day is dropped.
    if (valor)
        no.AddChild(tag).SetText(FormatDateTime("dd/mm/yyyy", valor));
}
void TnSerializadorNfseList::AddTagBoolean(const TXMLNode &no, const QString &tag, bool valor) const
{
    // A false value is written as "0", and only a missing one has no tag.
    no.AddChild(tag).SetText(valor ? "1" : "0");
}

// Expects nota and no in the function that uses it. With Currency and Valor it tests
// nota.Tem_Valor and calls AddTagCurrency with nota.Valor; the AddTag methods are virtual, so a
// derived class can change a format.
#define N_TAG(tipo, nome, tag) \
    if (nota.Tem_##nome) \
        AddTag##tipo(no, tag, nota.nome);
#define N_TAG_DO_NOME(tipo, nome) N_TAG(tipo, nome, #nome)

void TnSerializadorNfseList::AddNota(const TXMLNode &raiz, const TnNfse &nota) const
{
    const TXMLNode no = raiz.AddChild("nota");
    // The field list drives this, so a value added there is written here without further work.
    N_CAMPOS_NFSE(N_TAG_DO_NOME, N_TAG_DO_NOME)
}

// Values without a line here, such as Serie, CodigoVerificacao or BaseCalculo, are left out, and a
// new one needs its own line. Some pairs share a tag: ValorIss and ValorIssRetido both go to
// "VL_ISS", and a note that has both gets one AddChild for each, in the order of the lines.
void TnSerializadorNfseListPadrao::AddNota(const TXMLNode &raiz, const TnNfse &nota) const
{
    const TXMLNode no = raiz.AddChild("xml");
    N_TAG(Integer, Numero, "N_DA_NFSE")
    N_TAG(DateTime, DataEmissao, "DATA_EMISSAO")
    N_TAG(Boolean, Cancelada, "CANCELADO")
    N_TAG(String, PrestadorCnpj, "CPFCNPJ_PRESTADOR")
    N_TAG(String, PrestadorCpf, "CPFCNPJ_PRESTADOR")
    N_TAG(Currency, Valor, "VALOR_DOS_SERVICOS")
    N_TAG(Currency, ValorDescontoCondicionado, "DESCONTO_CONDICIONADO")
    N_TAG(Currency, ValorDescontoIncondicionado, "DESCONTO_INCONDICIONADO_VLS")
    N_TAG(Currency, ValorDeducao, "DEDUCOES_PERMITIDAS_EM_LEI")
    N_TAG(Currency, ValorIss, "VL_ISS")
    N_TAG(Currency, ValorPis, "VL_PIS")
    N_TAG(Currency, ValorCofins, "VL_COFINS")
    N_TAG(Currency, ValorCsll, "VL_CSLL")
    N_TAG(Currency, ValorInss, "VL_INSS")
    N_TAG(String, PrestadorEnderecoCep, "CEP_PRESTADOR")
    N_TAG(String, PrestadorRazaoSocial, "NOME_PRESTADOR")
    N_TAG(String, PrestadorEnderecoEndereco, "ENDERECO_PRESTADOR")
    N_TAG(String, PrestadorEnderecoNumero, "NO_ENDERECO_PRESTADOR")
    N_TAG(String, PrestadorEnderecoBairro, "BAIRRO_PRESTADOR")
    N_TAG(String, PrestadorEnderecoUF, "ESTADO_PRESTADOR")
    N_TAG(String, PrestadorCodigoMunicipioIBGE, "CIDADE_PRESTADOR")
    N_TAG(String, PrestadorNomeMunicipio, "NOME_CIDADE_PRESTADOR")
    N_TAG(Currency, ValorIR, "VL_IR")
    N_TAG(Currency, ValorIssRetido, "VL_ISS")
    N_TAG(Double, Aliquota, "ALIQUOTA_ISS")
    N_TAG(Boolean, TemIssRetido, "ISS_A_RETER")
    N_TAG(String, ItemListaServico, "CODIGO_SERVICO")
    N_TAG(String, Discriminacao, "DISCRIMINACAO_DOS_SERVICOS")
    N_TAG(String, TomadorCpf, "CPFCNPJ_TOMADOR")
    N_TAG(String, TomadorCnpj, "CPFCNPJ_TOMADOR")
    N_TAG(String, TomadorRazaoSocial, "NOME_TOMADOR")
    N_TAG(String, TomadorEnderecoEndereco, "ENDERECO_E_CEP_TOMADOR")
    N_TAG(String, TomadorEnderecoNumero, "NO_ENDERECO_TOMADOR")
    N_TAG(String, TomadorEnderecoComplemento, "COMPLEMENTO_TOMADOR")
    N_TAG(String, TomadorEnderecoCep, "ENDERECO_E_CEP_TOMADOR")
    N_TAG(String, TomadorEnderecoBairro, "BAIRRO_TOMADOR")
    N_TAG(String, TomadorEnderecoUF, "ESTADO_TOMADOR")
    N_TAG(String, TomadorCodigoMunicipioIBGE, "MUNICIPIO_TOMADOR")
    N_TAG(String, TomadorNomeMunicipio, "NOME_MUNICIPIO_TOMADOR")
}

}
