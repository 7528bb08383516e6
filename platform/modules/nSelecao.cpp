#include "nSelecao.h"

QString TnSelecao::Chave(const QString &nome)
{
    // "pCodigoEscrit" and "gCodigoEscrit" are how reports and engines call the same choice.
    const bool prefixo = nome.size() > 1 && (nome[0] == u'p' || nome[0] == u'g') && nome[1].isUpper();
    return nome.mid(prefixo).trimmed().toUpper();
}

Variant TnSelecao::Param(const QString &nome) const
{
    const auto achado = valores.find(Chave(nome));
    return achado == valores.end() ? Variant() : achado->second;
}

void TnSelecao::SetParam(const QString &nome, const Variant &valor)
{
    const QString chave = Chave(nome);
    if (Param(chave) == valor)
        return;
    if (valor.IsNull())
        valores.erase(chave);
    else
        valores[chave] = valor;
    if (AoMudar)
        AoMudar(chave);
}

void TnSelecao::LimparSelecao()
{
    const auto antes = std::exchange(valores, {});
    for (const auto &[chave, valor] : antes)
        if (AoMudar)
            AoMudar(chave);
}

QStringList TnSelecao::Faltam(const QString &chaves) const
{
    QStringList faltam;
    for (const QString &chave : chaves.split(u';', Qt::SkipEmptyParts))
        if (!Tem(chave.trimmed()))
            faltam << chave.trimmed();
    return faltam;
}

TnSelecao &Selecao()
{
    static TnSelecao selecao;
    return selecao;
}

QString ExternalVar(const QString &nome) { return Selecao().Param(nome).AsString(); }
void SetExternalVar(const QString &nome, const Variant &valor) { Selecao().SetParam(nome, valor); }
