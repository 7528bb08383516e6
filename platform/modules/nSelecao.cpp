/*
 * Keeps the choices of the whole process in one map. Reading and writing both pass through Chave,
 * so the spellings of a name meet in one entry, and null is never stored: setting it removes the
 * entry.
 */
#include "nSelecao.h"

QString TnSelecao::Chave(const QString &nome)
{
    // "pCodigoEscrit" and "gCodigoEscrit" are how reports and engines call the same choice.
    const bool prefixo = nome.size() > 1 && (nome[0] == u'p' || nome[0] == u'g') && nome[1].isUpper();
    // The flag counts as 1 and cuts off the prefix: "pCodigoEscrit" gives "CODIGOESCRIT", while
    // "periodo" keeps its "p" because a small letter follows.
    return nome.mid(prefixo).trimmed().toUpper();
}

Variant TnSelecao::Param(const QString &nome) const
{
    const auto achado = valores.find(Chave(nome));
    return achado == valores.end() ? Variant() : achado->second;
}

void TnSelecao::SetParam(const QString &nome, const Variant &valor)
{
    if (valor.IsNull())
        valores.erase(Chave(nome));
    else
        valores[Chave(nome)] = valor;
}

QStringList TnSelecao::Faltam(const QString &chaves) const
{
    QStringList faltam;
    for (const QString &chave : chaves.split(u';', Qt::SkipEmptyParts))
        if (!Tem(chave.trimmed()))
            faltam << chave.trimmed();
    return faltam;
}

bool TnSelecao::Exigir(const QString &chaves) const
{
    const QStringList faltam = Faltam(chaves);
    // Nobody is asked when nothing is missing; with keys missing and no ShowSelecionar installed
    // the answer is false.
    return faltam.isEmpty() || (ShowSelecionar && ShowSelecionar(faltam));
}

TnSelecao &Selecao()
{
    static TnSelecao selecao;
    return selecao;
}

QString ExternalVar(const QString &nome) { return Selecao().Param(nome).AsString(); }
void SetExternalVar(const QString &nome, const Variant &valor) { Selecao().SetParam(nome, valor); }
