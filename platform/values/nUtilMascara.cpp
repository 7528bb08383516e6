/*
 * Lays texts out in masks, takes them out again and checks them, and handles classifications whose
 * levels are split by points. Corpo cuts off the part for editors and Lugar tells for each
 * remaining character whether it is a literal or a place. Formatting and checking both begin with
 * RemoveEditFormat, so they work alike on raw and on laid-out texts. Most formatting functions
 * give the text back when it does not fit, without reporting an error.
 */
#include "nUtilMascara.h"
#include "nUtil.h"
#include <algorithm>

namespace {

enum TnLugar { Literal, Digito, Qualquer };

TnLugar Lugar(QChar c) { return c == u'9' || c == u'0' ? Digito : c == u'c' || c == u'C' ? Qualquer : Literal; }

bool EhDigito(QChar c) { return c >= u'0' && c <= u'9'; }

/// Without the part that is meant for editors.
QString Corpo(const QString &mascara) { return PegarAnteriorToken(mascara, ";"); }

}

QString PrepararMascara(const QString &mascara, bool guardarLiterais)
{
    return TemDados({}, Trim(Corpo(mascara)), guardarLiterais ? ";1;_" : ";0;_");
}

bool ValidarFormatoMascara(const QString &mascara)
{
    const QString corpo = Corpo(mascara);
    return std::any_of(corpo.begin(), corpo.end(), [](QChar c) { return Lugar(c) != Literal; })
        && std::none_of(corpo.begin(), corpo.end(), [](QChar c) { return Lugar(c) == Literal && c.isLetterOrNumber(); });
}

QString RemoveEditFormat(const QString &texto, const QString &mascara)
{
    const QString corpo = Corpo(mascara);
    const QString t = Trim(texto);
    QString conteudo;
    qsizetype lido = 0;
    for (qsizetype i = 0; i < corpo.size() && lido < t.size(); ++i) {
        const TnLugar lugar = Lugar(corpo[i]);
        if (lugar == Literal) {
            // A literal that the text lacks is passed over in the mask alone. So "12.345-678" and
            // "12345678" both give "12345678" under "99.999-999".
            lido += t[lido] == corpo[i];
            continue;
        }
        if (lugar == Digito) // an empty place, or a literal further to the left than the mask has it
            while (lido < t.size() && !t[lido].isLetterOrNumber())
                ++lido;
        if (lido < t.size())
            conteudo += t[lido++];
    }
    // What the mask has no room for stays at the end, and callers recognise a text that is too
    // long by it.
    return conteudo + t.mid(lido);
}

QString FormatarConteudoMascara(const QString &texto, const QString &mascara)
{
    const QString corpo = Corpo(mascara);
    const QString conteudo = RemoveEditFormat(texto, mascara);
    if (corpo.isEmpty() || conteudo.isEmpty())
        return corpo.isEmpty() ? texto : conteudo;
    QString resultado, literais;
    qsizetype posto = 0;
    for (const QChar c : corpo) {
        if (Lugar(c) == Literal) {
            // Literals wait until a place behind them is filled, so in "99.999-999" the text "12"
            // stays "12" and "123" becomes "12.3".
            literais += c;
            continue;
        }
        if (posto == conteudo.size())
            return resultado;
        if (Lugar(c) == Digito && !EhDigito(conteudo[posto]))
            return texto;
        resultado += literais + conteudo[posto++];
        literais.clear();
    }
    // With every place filled, literals at the end of the mask are added; content left over means
    // that the text did not fit.
    return posto == conteudo.size() ? resultado + literais : texto;
}

bool ValidarConteudoMascara(const QString &texto, const QString &mascara)
{
    const QString corpo = Corpo(mascara);
    const QString conteudo = RemoveEditFormat(texto, mascara);
    if (corpo.isEmpty() || conteudo.isEmpty())
        return true;
    qsizetype posto = 0;
    for (const QChar c : corpo) {
        // A digit place must be filled, while a place for any character may stay empty at the end.
        if (Lugar(c) == Digito && (posto >= conteudo.size() || !EhDigito(conteudo[posto])))
            return false;
        posto += Lugar(c) != Literal;
    }
    return conteudo.size() <= posto;
}

QString AlterarConteudoMascara(const QString &texto, const QString &mascaraAntiga, const QString &mascaraNova)
{
    // If the new mask has no room, the result is the text without its old literals, not the text
    // as it came.
    return FormatarConteudoMascara(RemoveEditFormat(texto, mascaraAntiga), mascaraNova);
}

QString FormatarClassFiscal(const QString &mascara, const QString &codigo)
{
    QString resultado = Corpo(mascara);
    if (std::none_of(resultado.begin(), resultado.end(), [](QChar c) { return Lugar(c) == Digito; }))
        return codigo;
    const QString digitos = LimparStrToInteger(codigo);
    qsizetype resta = digitos.size();
    // Runs from the last place to the first. Digits beyond the places fall off on the left: "123"
    // in "99" gives "23".
    for (qsizetype i = resultado.size(); i-- > 0;)
        if (Lugar(resultado[i]) == Digito)
            resultado[i] = resta > 0 ? digitos[--resta] : QChar(u'0');
    return resultado;
}

QString MascaraEspeciais(TnTipoInscrFederal tipo)
{
    // The places of each mask must match the length that Tamanho gives for the kind in
    // nUtilInscr.cpp.
    switch (tipo) {
    case nifCPF: return "999.999.999-99";
    case nifCNPJ: return "99.999.999/9999-99";
    case nifCEI: return "99.999.999.999-9";
    case nifCAEPF: return "999.999.999/999-99";
    }
    return {};
}

QString FormatarClassificacao(const QString &mascara, const QString &texto)
{
    const QStringList niveis = Corpo(mascara).split(u'.');
    const QString t = Trim(texto);
    const QStringList partes = t.split(u'.');
    bool cabe = partes.size() <= niveis.size();
    for (qsizetype i = 0; cabe && i < partes.size(); ++i)
        cabe = partes[i].size() <= niveis[i].size();
    // Short levels are no reason to regroup: "1.1" already fits "9.99.999" and stays.
    if (cabe)
        return t;

    // Otherwise the points are dropped and the levels cut by their widths: "101002" becomes
    // "1.01.002".
    QString resto = QString(t).remove(u'.'), resultado;
    for (const QString &nivel : niveis) {
        Add(resultado, resto.left(nivel.size()), ".");
        resto = resto.mid(nivel.size());
    }
    return resto.isEmpty() ? resultado : t;
}

QString ControlarDigitoClassificacao(const QString &texto, const QString &mascara)
{
    QString t = QString(texto).replace(u',', u'.');
    while (t.contains(u".."))
        t.replace("..", ".");
    // The point at the end is remembered and taken off, since split() would count an empty level
    // behind it.
    const bool fechado = t.endsWith(u'.');
    if (fechado)
        t.chop(1);
    t = FormatarClassificacao(mascara, t);
    const QStringList niveis = Corpo(mascara).split(u'.'), partes = t.split(u'.');
    // The count is tested first, because a text that did not fit may have more levels than the
    // mask.
    const bool cheio = partes.size() <= niveis.size() && partes.last().size() == niveis[partes.size() - 1].size();
    return !t.isEmpty() && partes.size() < niveis.size() && (fechado || cheio) ? t + u'.' : t;
}

QString RetirarUltimoNivelClassificacao(const QString &classificacao)
{
    // Without the 0, lastIndexOf() would give -1 at the top level and left(-1) the whole text, so
    // a search going upwards would not end.
    return classificacao.left(std::max<qsizetype>(classificacao.lastIndexOf(u'.'), 0));
}

// The points added on both sides keep "1.10" out of "1.1".
bool PertenceAoGrupo(const QString &classificacao, const QString &grupo) { return (classificacao + u'.').startsWith(grupo + u'.'); }

int QtdNiveis(const QString &classificacao) { return classificacao.isEmpty() ? 0 : int(classificacao.count(u'.')) + 1; }
