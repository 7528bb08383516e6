#include "nPortalValores.h"
#include "nDateUtil.h"
#include "nUtil.h"

namespace nPortal {
namespace {

QString SemMarcas(QString texto) { return texto.remove('<').remove('>'); }

QString Maiusculas(QString texto)
{
    for (QChar &letra : texto)
        if (letra >= 'a' && letra <= 'z')
            letra = letra.toUpper();
    return texto;
}

}

QString ValorOriginal(const QString &tokens, const QString &rotulo)
{
    for (const QString &nome : {rotulo, rotulo.endsWith(' ') ? rotulo.chopped(1) : rotulo + ' '}) {
        const qsizetype abre = tokens.indexOf("<" + nome + ">"), inicio = abre + nome.size() + 2, fim = tokens.indexOf("</" + nome + ">");
        if (abre >= 0 && fim > inicio && !Trim(tokens.mid(inicio, fim - inicio)).isEmpty())
            return tokens.mid(inicio, fim - inicio);
    }
    return {};
}

QString PegarValorRotulo(const QString &tokens, const QStringList &rotulos, TnConversao conversao)
{
    QString valor;
    for (const QString &rotulo : rotulos)
        if (valor.isEmpty())
            valor = Maiusculas(LimparAcentuacao(Trim(ValorOriginal(tokens, rotulo))));
    switch (conversao) {
    case Texto: break;
    case Numero: return valor.remove('.').replace(',', '.');
    case Digitos: return LimparStrToInteger(valor);
    case ComLetras: return LimparStrToAlphaNumeric(valor);
    case Primeiro: return valor.left(1);
    case Data: return FormatDateTime("yyyy-mm-dd", nStrToDateFmt("dd/mm/yyyy", valor));
    }
    return valor;
}

QString MontarTagValor(const QString &tokens, const std::vector<TnElemento> &elementos)
{
    QString xml;
    for (const TnElemento &elemento : elementos) {
        const QString valor = PegarValorRotulo(tokens, elemento.Rotulos, elemento.Conversao);
        xml += valor.isEmpty() && elemento.Sempre ? Grupo(elemento.Tag, {}) : ManterTagPreenchida(elemento.Tag, valor);
    }
    return xml;
}

QString Grupo(const QString &tag, const QString &conteudo) { return "<" + tag + ">" + conteudo + "</" + tag + ">"; }

QString ManterTagPreenchida(const QString &tag, const QString &valor)
{
    return Trim(valor).isEmpty() ? QString() : Grupo(tag, SemMarcas(valor));
}

QString Atributo(const char *nome, const QString &valor) { return QString(" ") + nome + "=\"" + SemMarcas(valor).replace('"', '\'') + '"'; }

}
