/*
 * Turns the text of a municipal file into notes and then into the intermediate XML.
 * ExecutarEGerarXml repairs the text, Executar finds the notes in it, Build runs the layout's
 * rules over each one, and the serialiser writes the result to a file in the temporary folder. The
 * XML and the text configurations differ in what a rule gets: the note's node, or all the lines
 * with the index of one.
 */
#include "nNfseImportador_U.h"
#include "nNomeDaClasse.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"

namespace nNfse_U {

static QString Falta(const QStringList &nomes) { return "É necessário especificar \"" + nomes.join("\" ou \"") + '"'; }

QString TnImportadorNfseConfiguracaoAbstract::AbrirArquivo(const QString &arquivo) { return LerArquivo(arquivo); }

// Takes the text by value because ArrumarArquivo changes it in place.
QString TnImportadorNfseConfiguracaoAbstract::ExecutarEGerarXml(QString texto)
{
    ArrumarArquivo(texto);
    const QString arquivo = PegarDirTemp() + "nfsetemp.xml";
    TnSerializadorNfseList().GerarXmlESalvar(Executar(texto), arquivo);
    return arquivo;
}

template <class Fonte> QStringList TnImportadorNfseConfiguracao<Fonte>::GetValidacao() const
{
    // Each entry pairs whether a need is met with the names that can meet it. Where there are two
    // names, either will do: a layout with RegraValorIss and no RegraAliquota passes.
    const std::pair<bool, QStringList> exigidas[] = {
        {bool(RegraCancelada), {"RegraCancelada"}},
        {bool(RegraDataEmissao), {"RegraDataEmissao"}},
        {RegraDiscriminacao || RegraItemListaServico, {"RegraDiscriminacao", "RegraItemListaServico"}},
        {RegraAliquota || RegraValorIss, {"RegraAliquota", "RegraValorIss"}},
        {bool(RegraBaseCalculo), {"RegraBaseCalculo"}},
        {bool(RegraTemIssRetido), {"RegraTemIssRetido"}},
        {RegraTomadorCnpj || RegraTomadorCpf, {"RegraTomadorCnpj", "RegraTomadorCpf"}},
        {bool(RegraValor), {"RegraValor"}},
        {bool(RegraTomadorRazaoSocial), {"RegraTomadorRazaoSocial"}},
    };
    QStringList mensagens;
    for (const auto &[tem, nomes] : exigidas)
        if (!tem)
            mensagens << Falta(nomes);
    return mensagens;
}

template <class Fonte> QString TnImportadorNfseConfiguracao<Fonte>::GetValidacaoLinhas() const
{
    // Validar takes an empty answer for a complete layout. The join puts the dash before the
    // second message and those after it, and the first gets its own from the prefix.
    return TemDados("- ", GetValidacao().join("\r\n- "));
}

template <class Fonte> void TnImportadorNfseConfiguracao<Fonte>::Validar() const
{
    // The typeid of the object, not of the template, names the layout that was derived from it.
    if (const QString linhas = GetValidacaoLinhas(); !linhas.isEmpty())
        throw Exception(QString("Ajuste a configuração de importação \"%1\": \r\n\r\n%2").arg(NomeDaClasse(typeid(*this)), linhas));
}

template <class Fonte> bool TnImportadorNfseConfiguracao<Fonte>::TemRegra(const QString &nome) const
{
    // Importers know no name for the first four, and the last one only with its prefix.
    const QString pedido = Trim(nome);
    if (InStrArray(pedido, {"BaseCalculo", "PrestadorInscricaoMunicipal", "TomadorTelefone", "TomadorEmail", "PrestadorNomeMunicipio"}))
        return false;
    QStringList presentes;
    // Added by hand under its prefixed name. The field list below adds the bare name as well, but
    // a request for that was turned away above.
    if (RegraPrestadorNomeMunicipio)
        presentes << "RegraPrestadorNomeMunicipio";
// A rule counts when its pointer is set, and a fixed text when it isn't empty.
#define N_COM_REGRA(tipo, campo) \
    if (Regra##campo) \
        presentes << #campo;
#define N_COM_TEXTO(tipo, campo) \
    if (!Regra##campo.isEmpty()) \
        presentes << #campo;
    N_CAMPOS_NFSE(N_COM_REGRA, N_COM_TEXTO)
    return InStrArray(pedido, presentes);
}

template <class Fonte> TnNfse TnImportadorNfseConfiguracao<Fonte>::Build(const Fonte &fonte, int indice) const
{
    TnNfse nota;
    // Without a rule the answer is false and the value keeps its default. Otherwise the result of
    // GetValor becomes the Tem_ flag.
    const auto ler = [&](const char *campo, const auto &regra, auto &valor) {
        try {
            return regra && regra->GetValor(fonte, indice, valor);
        } catch (const Exception &erro) { // among thousands of notes nobody would find it
            // The index counts from zero, so 0 is reported as "1ª nota". In a text file it is the
            // line's index, and blank lines count too.
            throw nXmlRegras_U::TnRegraException(QString("%1ª nota, campo \"%2\": %3").arg(indice + 1).arg(campo, erro.Message()));
        }
    };
#define N_LER(tipo, campo) nota.Tem_##campo = ler(#campo, Regra##campo, nota.campo);
// Serie and Especie are copied only for XML sources; in a text layout they stay without a flag
// even when the texts are set.
#define N_COPIAR(tipo, campo) \
    if (std::is_same_v<Fonte, IXMLNode> && !Regra##campo.isEmpty()) { \
        nota.campo = Regra##campo; \
        nota.Tem_##campo = true; \
    }
    N_CAMPOS_NFSE(N_LER, N_COPIAR)
    return nota;
}

// The template's bodies are in this file, so a further kind of source needs its own instantiation
// here to link.
template class TnImportadorNfseConfiguracao<IXMLNode>;
template class TnImportadorNfseConfiguracao<QStringList>;

// ---- XML

QStringList TnImportadorNfseConfiguracaoXML::GetValidacao() const
{
    QStringList mensagens = TnImportadorNfseConfiguracao::GetValidacao();
    if (Trim(XPathNotas).isEmpty())
        mensagens << Falta({"XPathNotas"});
    return mensagens;
}

TnNfseList TnImportadorNfseConfiguracaoXML::Executar(const QString &texto)
{
    // The temporary document lives until the whole expression ends, so it outlasts the reading of
    // its nodes.
    return TnImportadorXMLNfse::Executar(TnXMLDocument(texto).DocumentElement(), *this);
}

static std::vector<IXMLNode> GetNotas(const IXMLNode &raiz, const TnImportadorNfseConfiguracaoXML &configuracao)
{
    if (!configuracao.XPathNota.isEmpty())
        return raiz.SelectNodes(configuracao.XPathNota);
    const IXMLNodeList filhos = raiz.SelectNode(configuracao.XPathNotas).ChildNodes();
    return {filhos.begin(), filhos.end()};
}

TnNfseList TnImportadorXMLNfse::Executar(const IXMLNode &raiz, TnImportadorNfseConfiguracaoXML &configuracao)
{
    TnNfseList notas;
    // The index passed to Build counts accepted notes: if the first of three nodes is refused, the
    // other two get 0 and 1.
    for (const IXMLNode &no : GetNotas(raiz, configuracao))
        if (configuracao.EhFilhoValido(no))
            notas.push_back(configuracao.Build(no, int(notas.size())));
    return notas;
}

// ---- texts

bool TnImportadorNfseConfiguracaoTXT::EhLinhaNota(const QStringList &linhas, int linha) { return !Trim(linhas[linha]).isEmpty(); }

TnNfseList TnImportadorNfseConfiguracaoTXT::Executar(const QString &texto)
{
    const QStringList linhas = nXmlUtils_U::TnUtils::Linhas(texto);
    TnNfseList notas;
    // Build gets all the lines, not just this one, so a rule can also look at its neighbours.
    for (int linha = 0; linha < linhas.size(); ++linha)
        if (EhLinhaNota(linhas, linha))
            notas.push_back(Build(linhas, linha));
    return notas;
}

}
