/*
 * Wraps the nodes of a service note in one struct per element, whose accessors two macros generate
 * under the exact names of the child elements. A group accessor returns the struct of that child,
 * so calls chain from the outermost element down to a single value. Values pass as plain text,
 * neither converted nor checked. Setters are const because they write through to the node and
 * leave the wrapper as it is.
 */
#pragma once
#include "nXMLDocument.h"

// A service note in the ABRASF form, by the names of its elements:
//     TXMLCompNfseType(no).Nfse().InfNfse().Servico().Valores().ValorIss()
// A group that is asked for, or a value that is set, is added behind the others when it is missing.
namespace nNFEMunicNatal {

// Lets a caller ask whether a group is empty without knowing its struct.
struct InXMLNode {
    virtual ~InXMLNode() = default;
    virtual bool IsNull() const = 0;
};

class TnXMLNode : public TXMLNode, public InXMLNode {
public:
    explicit TnXMLNode(const TXMLNode &no) : TXMLNode(no) {}
    /// It holds nothing but empty elements. One that has elements of its own counts as content, whatever they hold.
    bool IsNull() const override
    {
        // A node without children is null too, since all_of holds for an empty range. A CpfCnpj
        // with just an empty Cnpj is null, but the IdentificacaoTomador around it isn't, as its
        // child has an element of its own.
        return std::ranges::all_of(ChildNodes(), [](const TXMLNode &filho) { return filho.IsTextElement() && filho.Text().isEmpty(); });
    }
};

// The argument becomes both the method's name and the element's, so renaming an accessor changes
// the XML that is read and written. Reading uses FindNode and adds nothing, unlike the setter.
#define N_TEXTO(nome) \
    QString nome() const { return FindNode(#nome).Text(); } \
    void Set##nome(const QString &valor) const { ChildNodes()[#nome].SetText(valor); }
// N_GRUPO(Valores) makes a method Valores() that returns a TXMLValoresType, so that struct must be
// declared above the one that uses it. Even a caller that only reads through a group adds it when
// it is missing.
#define N_GRUPO(nome) \
    TXML##nome##Type nome() const { return TXML##nome##Type(ChildNodes()[#nome]); }

struct TXMLIdentificacaoRpsType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(Numero);
    N_TEXTO(Serie);
    N_TEXTO(Tipo);
};
struct TXMLValoresType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(ValorServicos);
    N_TEXTO(ValorDeducoes);
    N_TEXTO(ValorPis);
    N_TEXTO(ValorCofins);
    N_TEXTO(ValorInss);
    N_TEXTO(ValorIr);
    N_TEXTO(ValorCsll);
    N_TEXTO(IssRetido);
    N_TEXTO(ValorIss);
    N_TEXTO(ValorIssRetido);
    N_TEXTO(OutrasRetencoes);
    N_TEXTO(BaseCalculo);
    N_TEXTO(Aliquota);
    N_TEXTO(ValorLiquidoNfse);
    N_TEXTO(DescontoIncondicionado);
    N_TEXTO(DescontoCondicionado);
};
struct TXMLServicoType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(ItemListaServico);
    N_TEXTO(CodigoCnae);
    N_TEXTO(CodigoTributacaoMunicipio);
    N_TEXTO(Discriminacao);
    N_TEXTO(CodigoMunicipio);
    N_GRUPO(Valores);
};
struct TXMLEnderecoType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    // Has the same name as the group that holds it, so from a provider or a customer it is read as
    // Endereco().Endereco().
    N_TEXTO(Endereco);
    N_TEXTO(Numero);
    N_TEXTO(Complemento);
    N_TEXTO(Bairro);
    N_TEXTO(CodigoMunicipio);
    N_TEXTO(Uf);
    N_TEXTO(Cep);
};
struct TXMLContatoType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(Telefone);
    N_TEXTO(Email);
};
struct TXMLCpfCnpjType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(Cpf);
    N_TEXTO(Cnpj);
};
struct TXMLIdentificacaoPrestadorType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    // Directly in the identification, whereas the customer's Cnpj is one level deeper, in the
    // group CpfCnpj.
    N_TEXTO(Cnpj);
    N_TEXTO(InscricaoMunicipal);
};
struct TXMLIdentificacaoTomadorType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(InscricaoMunicipal);
    N_GRUPO(CpfCnpj);
};
struct TXMLPrestadorServicoType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(RazaoSocial);
    N_TEXTO(NomeFantasia);
    N_GRUPO(IdentificacaoPrestador);
    N_GRUPO(Endereco);
    N_GRUPO(Contato);
};
struct TXMLTomadorServicoType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(RazaoSocial);
    N_GRUPO(IdentificacaoTomador);
    N_GRUPO(Endereco);
    N_GRUPO(Contato);
};
struct TXMLOrgaoGeradorType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(CodigoMunicipio);
    N_TEXTO(Uf);
};
struct TXMLInfNfseType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    // An attribute of the element and not a child, so the macros don't fit it.
    QString Id() const { return Attribute("Id"); }
    void SetId(const QString &valor) const { SetAttribute("Id", valor); }
    // The note's own number; that of the RPS is IdentificacaoRps().Numero().
    N_TEXTO(Numero);
    N_TEXTO(CodigoVerificacao);
    N_TEXTO(DataEmissao);
    N_TEXTO(DataEmissaoRps);
    N_TEXTO(NaturezaOperacao);
    N_TEXTO(RegimeEspecialTributacao);
    N_TEXTO(OptanteSimplesNacional);
    N_TEXTO(IncentivadorCultural);
    N_TEXTO(Competencia);
    N_TEXTO(NfseSubstituida);
    N_TEXTO(OutrasInformacoes);
    N_TEXTO(ValorCredito);
    N_GRUPO(IdentificacaoRps);
    N_GRUPO(Servico);
    N_GRUPO(PrestadorServico);
    N_GRUPO(TomadorServico);
    N_GRUPO(OrgaoGerador);
};
struct TXMLSignatureType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_TEXTO(SignatureValue);
};
struct TXMLNfseType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_GRUPO(InfNfse);
    N_GRUPO(Signature);
};
struct TXMLCompNfseType : TnXMLNode {
    using TnXMLNode::TnXMLNode;
    N_GRUPO(Nfse);
};

#undef N_TEXTO
#undef N_GRUPO

}
