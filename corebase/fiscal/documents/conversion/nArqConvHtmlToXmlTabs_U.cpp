/*
 * Finds the marked pieces of a portal's page and hands them to a converter, with helpers that tidy
 * labels, names of towns and amounts. A converter registers its pairs of tags while it is
 * prepared; AnalyseString then collects the matches of all pairs and calls back for each in the
 * order of the page. Labels reported as not handled are gathered along the way and written out
 * once at the end.
 */
#include "nArqConvHtmlToXmlTabs_U.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nXmlUtils_U.h"
#include <map>

namespace nArqConvHtmlToXmlTabs_U {

void TJvHTMLParser::AnalyseString(const QString &html) const
{
    // The position is the key, because the search goes pair by pair while the calls must follow
    // the page.
    std::multimap<qsizetype, std::pair<QString, QString>> achados;
    // An empty opening tag would match everywhere, so its pair is skipped.
    for (const auto &[chave, inicio, fim] : condicoes)
        for (qsizetype de = 0; !inicio.isEmpty() && (de = html.indexOf(inicio, de, Qt::CaseInsensitive)) >= 0;) {
            const qsizetype conteudo = de + inicio.size(), ate = html.indexOf(fim, conteudo, Qt::CaseInsensitive);
            // With no closing tag after this point, later openings can't have one either.
            if (ate < 0)
                break;
            achados.insert({de, {chave, html.mid(conteudo, ate - conteudo)}});
            // The search goes on behind the closing tag, so matches of one pair don't overlap:
            // "<b>a<b>c</b>" gives "a<b>c" once.
            de = ate + fim.size();
        }
    for (const auto &[posicao, achado] : achados) {
        // The line is that of the opening tag, even if the content runs over several. On the first
        // line lastIndexOf gives -1, and so 0.
        const qsizetype de = html.lastIndexOf('\n', posicao) + 1, ate = html.indexOf('\n', posicao);
        if (OnKeyFound)
            OnKeyFound(achado.first, achado.second, html.mid(de, ate < 0 ? -1 : ate - de).remove('\r'));
    }
}

// Runs after construction, since in the base's constructor typeid and the virtual calls would not
// reach the derived class.
void TnArqConvHtmlToXmlTabs::Preparar()
{
    // Kept for Destroy, because in the base's destructor typeid would name the base.
    classe = NomeDaClasse(typeid(*this));
    if (EhUsoInterno())
        naoImplementados.emplace();
    JvHTMLParser.ClearConditions();
    AdicionarCondicoes();
    // The parser keeps a pointer to this object, which must therefore stay where it is.
    JvHTMLParser.OnKeyFound = std::bind_front(&TnArqConvHtmlToXmlTabs::AoEncontrarChave, this);
    Inicializar();
}

void TnArqConvHtmlToXmlTabs::Destroy()
{
    // Taking the list out leaves it unset, so the destructor writes nothing after an explicit
    // call, and labels are no longer collected.
    QStringList labels = std::exchange(naoImplementados, {}).value_or(QStringList());
    labels.sort(Qt::CaseInsensitive);
    if (!labels.isEmpty())
        nXmlUtils_U::TnUtils::GravarArquivoUTF8(labels.join('\n'), PegarDirTemp() + classe + "_LstLabelNaoImplementado.txt");
}

TnArqConvHtmlToXmlTabs::~TnArqConvHtmlToXmlTabs()
{
    // An exception that left the destructor would end the program.
    try {
        Destroy();
    } catch (const Exception &erro) {
        qWarning("%s", erro.what());
    }
}

void TnArqConvHtmlToXmlTabs::AdicionarCondicao(const QString &alias, const QString &tagInicial, const QString &tagFinal)
{
    // The default tags would be "<>" and "</>".
    if (alias.isEmpty())
        throw Exception("O alias da tag não pode ser vazio!");
    JvHTMLParser.AddCondition(alias, tagInicial.isEmpty() ? '<' + alias + '>' : tagInicial,
                              tagFinal.isEmpty() ? "</" + alias + '>' : tagFinal);
}

void TnArqConvHtmlToXmlTabs::RegistrarLblNaoImplementado(const QString &grupo, const QString &label)
{
    if (const QString linha = grupo + " : " + label; naoImplementados && !naoImplementados->contains(linha, Qt::CaseInsensitive))
        *naoImplementados << linha;
}

QString TnArqConvHtmlToXmlTabs::PrepararLabel(const QString &label)
{
    // Prepositions are found by the blanks around them, so they must go before the blanks do.
    return LimparStrToAlphaNumeric(LimparPreposicaoLabel(LimparAcentuacao(label))).toUpper();
}

QString TnArqConvHtmlToXmlTabs::LimparPreposicaoLabel(QString label)
{
    for (const char *preposicao : {" do ", " da ", " de ", " para ", " em ", " por ", " com "})
        label.replace(preposicao, " ", Qt::CaseInsensitive);
    return Trim(label);
}

QString TnArqConvHtmlToXmlTabs::PegarInfoTags(const QString &texto)
{
    // Cuts from the first "<" to the first ">": "<b>10</b>" becomes "10</b>". If they come in the
    // other order, the text is only trimmed.
    const qsizetype de = texto.indexOf('<'), ate = texto.indexOf('>');
    return Trim(de >= 0 && de < ate ? texto.left(de) + texto.mid(ate + 1) : texto);
}

QString TnArqConvHtmlToXmlTabs::GetNomeMunicipio(const QString &texto)
{
    QStringList partes = StrToStrArray(texto, "-");
    if (TemCodigoRaisNaPrimeiraPosicaoArray(partes.value(0)))
        partes.removeFirst();
    static const QRegularExpression estado("^[A-Z]{2}$");
    // A lone "MG" stays, as it may be all there is.
    if (partes.size() > 1 && estado.match(Trim(partes.last())).hasMatch())
        partes.removeLast();
    QString nome = Trim(partes.value(0));
    // "Embu-Guaçu - SP" has lost its state by now, and its two remaining parts are joined again.
    for (const QString &parte : partes.mid(1)) // the name has hyphens of its own
        nome = MontarNomeMunicipioComHifen(nome, parte);
    return nome;
}

bool TnArqConvHtmlToXmlTabs::TemCodigoRaisNaPrimeiraPosicaoArray(const QString &parte) { return !LimparStrToInteger(parte).isEmpty(); }

QString TnArqConvHtmlToXmlTabs::MontarNomeMunicipioComHifen(const QString &primeira, const QString &segunda)
{
    return Trim(primeira) + '-' + Trim(segunda);
}

// Dots count as thousands separators: "1.234,56" is read as "1234,56", but "12.5" as "125".
double TnArqConvHtmlToXmlTabs::ValorToFloat(QString texto) { return StrToFloatDef(texto.remove('%').remove('.')); }
double TnArqConvHtmlToXmlTabs::ValorToCurrency(const QString &texto) { return RoundValor(ValorToFloat(texto), 4); }

}
