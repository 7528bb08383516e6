#pragma once
#include "nDateTime.h"
#include <vector>

class TXMLNode;

/// The values of a note, with their kinds, in the order of the intermediate file. A layout reads the LIDO ones by a rule, and
/// states the FIXO ones.
// clang-format off
#define N_CAMPOS_NFSE(LIDO, FIXO) \
    LIDO(Integer, Numero) \
    FIXO(String, Serie) \
    FIXO(String, Especie) \
    LIDO(DateTime, DataEmissao) \
    LIDO(Boolean, Cancelada) \
    LIDO(String, PrestadorCnpj) \
    LIDO(String, PrestadorCpf) \
    LIDO(String, CodigoVerificacao) \
    LIDO(String, PrestadorInscricaoMunicipal) \
    LIDO(Currency, Valor) \
    LIDO(Currency, ValorDescontoCondicionado) \
    LIDO(Currency, ValorDescontoIncondicionado) \
    LIDO(Currency, ValorDeducao) \
    LIDO(Currency, ValorDescontoProduto) \
    LIDO(Currency, ValorIss) \
    LIDO(Currency, ValorPis) \
    LIDO(Currency, ValorCofins) \
    LIDO(Currency, BaseCalculo) \
    LIDO(Currency, ValorCsll) \
    LIDO(Currency, ValorInss) \
    LIDO(String, PrestadorEnderecoCep) \
    LIDO(String, PrestadorRazaoSocial) \
    LIDO(String, PrestadorEnderecoEndereco) \
    LIDO(String, PrestadorEnderecoNumero) \
    LIDO(String, PrestadorEnderecoBairro) \
    LIDO(String, PrestadorEnderecoUF) \
    LIDO(String, PrestadorCodigoMunicipioIBGE) \
    LIDO(String, PrestadorCodigoMunicipioOrigem) \
    LIDO(String, PrestadorNomeMunicipio) \
    LIDO(Currency, ValorIR) \
    LIDO(Currency, ValorIssRetido) \
    LIDO(Double, Aliquota) \
    LIDO(Double, AliquotaInss) \
    LIDO(Boolean, TemIssRetido) \
    LIDO(String, ItemListaServico) \
    LIDO(String, Discriminacao) \
    LIDO(String, TomadorCpf) \
    LIDO(String, TomadorCnpj) \
    LIDO(String, TomadorRazaoSocial) \
    LIDO(String, TomadorEnderecoEndereco) \
    LIDO(String, TomadorEnderecoNumero) \
    LIDO(String, TomadorEnderecoComplemento) \
    LIDO(String, TomadorEnderecoCep) \
    LIDO(String, TomadorEnderecoBairro) \
    LIDO(String, TomadorEnderecoUF) \
    LIDO(String, TomadorTelefone) \
    LIDO(String, TomadorEmail) \
    LIDO(String, TomadorCodigoMunicipioIBGE) \
    LIDO(String, TomadorNomeMunicipio)
// clang-format on

// Municipal service notes (NFS-e), as every layout gives them, and the XML in which the import takes them.
namespace nNfse_U {

namespace Tipos {
using Integer = int64_t;
using String = QString;
using Currency = double;
using Double = double;
using DateTime = TDateTime;
using Boolean = bool;
}

/// Each value with a flag that says whether the source had it: Valor and Tem_Valor.
struct TnNfse {
#define N_VALOR(tipo, nome) \
    Tipos::tipo nome{}; \
    bool Tem_##nome = false;
    N_CAMPOS_NFSE(N_VALOR, N_VALOR)
#undef N_VALOR
};
using TnNfseList = std::vector<TnNfse>;

struct InSerializadorNfse {
    virtual ~InSerializadorNfse() = default;
    virtual QString GerarXML(const TnNfseList &notas) const = 0;
};

/// "notas" with a "nota" for each, whose tags are the names of the values that it has. Numbers and dates are Brazilian.
class TnSerializadorNfseList : public InSerializadorNfse {
public:
    QString GerarXML(const TnNfseList &notas) const override { return IniciarGeracaoXML(notas, "notas"); }
    /// In UTF-8 with its mark. The root is always "notas".
    void GerarXmlESalvar(const TnNfseList &notas, const QString &arquivo) const;
    QString IniciarGeracaoXML(const TnNfseList &notas, const QString &nomeTagPrincipal) const;

protected:
    void AddNotas(const TXMLNode &raiz, const TnNfseList &notas) const;
    virtual void AddNota(const TXMLNode &raiz, const TnNfse &nota) const;
    virtual void AddTagInteger(const TXMLNode &no, const QString &tag, int64_t valor) const;
    virtual void AddTagString(const TXMLNode &no, const QString &tag, const QString &valor) const;
    virtual void AddTagCurrency(const TXMLNode &no, const QString &tag, double valor) const;
    virtual void AddTagDouble(const TXMLNode &no, const QString &tag, double valor) const;
    virtual void AddTagDateTime(const TXMLNode &no, const QString &tag, TDateTime valor) const;
    virtual void AddTagBoolean(const TXMLNode &no, const QString &tag, bool valor) const;
};

/// With the tags of the standard layout, which has fewer values and gives some of them one name.
class TnSerializadorNfseListPadrao : public TnSerializadorNfseList {
public:
    /// The root is "Notas" only here, not through the base class or the interface; being a template, this overrides nothing.
    template <class = void> QString GerarXML(const TnNfseList &notas) const { return IniciarGeracaoXML(notas, "Notas"); }

protected:
    void AddNota(const TXMLNode &raiz, const TnNfse &nota) const override;
};

}
