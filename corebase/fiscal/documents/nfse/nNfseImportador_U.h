#pragma once
#include "nNfse_U.h"
#include "nXmlRegras_U.h"

class TnDMPowerParam;

// A municipal layout derives from the XML or the text configuration, and gives each value that its files have a rule:
//     RegraValor = std::make_shared<TnRegraConvXPath<Currency>>(TnXmlUtils::X({"ValorServicos"}), moeda);
namespace nNfse_U {

class TnImportadorNfseConfiguracaoAbstract {
public:
    explicit TnImportadorNfseConfiguracaoAbstract(QString descricaoSistema) : DescricaoSistema(std::move(descricaoSistema)) {}
    virtual ~TnImportadorNfseConfiguracaoAbstract() = default;

    const QString DescricaoSistema;
    int64_t CodigoRAISEmp = 0; ///< the town of the company whose notes are read
    TnImportadorNfseConfiguracaoAbstract &SetCodigoRAISEmp(int64_t codigo)
    {
        CodigoRAISEmp = codigo;
        return *this;
    }

    /// Raises with all that the layout lacks. A run doesn't check.
    virtual void Validar() const = 0;
    /// By the value's name, in any letter case.
    virtual bool TemRegra(const QString &nome) const = 0;

    // What the importing process lets a layout do first.
    virtual void ConfigurarProcesso(TnDMPowerParam &) {}
    virtual void CriarParametros() {}
    /// The configuration that fits this file, which lives as long as this one.
    virtual TnImportadorNfseConfiguracaoAbstract &DefinirTipoArquivo(QString & /*texto*/) { return *this; }

    virtual QString AbrirArquivo(const QString &arquivo);
    /// Repairs the text before it is read.
    virtual void ArrumarArquivo(QString & /*texto*/) {}
    virtual TnNfseList Executar(const QString &texto) = 0;
    /// Writes the intermediate file over that of the last run, and answers its name.
    virtual QString ExecutarEGerarXml(QString texto);
    QString ExecutarArquivoEGerarXml(const QString &arquivo) { return ExecutarEGerarXml(AbrirArquivo(arquivo)); }
};

/// A rule for each value of a note, named after it: RegraNumero, RegraValorIss … RegraSerie and RegraEspecie are texts.
template <class Fonte> class TnImportadorNfseConfiguracao : public TnImportadorNfseConfiguracaoAbstract {
public:
    using TnImportadorNfseConfiguracaoAbstract::TnImportadorNfseConfiguracaoAbstract;

#define N_REGRA(tipo, nome) std::shared_ptr<const nXmlRegras_U::TnRegraBase<Fonte, Tipos::tipo>> Regra##nome;
#define N_TEXTO(tipo, nome) QString Regra##nome;
    N_CAMPOS_NFSE(N_REGRA, N_TEXTO)
#undef N_REGRA
#undef N_TEXTO

    void Validar() const override;
    virtual QStringList GetValidacao() const;
    QString GetValidacaoLinhas() const;
    bool TemRegra(const QString &nome) const override;

    /// What the rules find of one note.
    TnNfse Build(const Fonte &fonte, int indice = 0) const;
};
extern template class TnImportadorNfseConfiguracao<IXMLNode>;
extern template class TnImportadorNfseConfiguracao<QStringList>;

class TnImportadorNfseConfiguracaoXML : public TnImportadorNfseConfiguracao<IXMLNode> {
public:
    using TnImportadorNfseConfiguracao::TnImportadorNfseConfiguracao;

    // From the root.
    QString XPathNotas; ///< the one node whose children are the notes; Validar always asks for it
    QString XPathNota;  ///< the notes themselves; it holds over the other

    TnNfseList Executar(const QString &texto) override;
    QStringList GetValidacao() const override;
    virtual bool EhFilhoValido(const IXMLNode &) { return true; }
};

struct TnImportadorXMLNfse {
    static TnNfseList Executar(const IXMLNode &raiz, TnImportadorNfseConfiguracaoXML &configuracao);
    /// Always empty: the serialisers write the XML.
    static QString GerarXML(const TnNfseList &) { return {}; }
};

/// One note a line. Such notes have neither series nor kind.
class TnImportadorNfseConfiguracaoTXT : public TnImportadorNfseConfiguracao<QStringList> {
public:
    using TnImportadorNfseConfiguracao::TnImportadorNfseConfiguracao;

    TnNfseList Executar(const QString &texto) override;
    /// Every line that isn't blank.
    virtual bool EhLinhaNota(const QStringList &linhas, int linha);
};

}
