/*
 * Fetches JSON from the data service and turns its "data" member into rows: an array gives one row
 * per element, a lone object a single row. An empty array passes as no rows, while a missing
 * address or other content raises.
 */
#include "nFpaOrvaloDados.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nHTTP.h"
#include "nPrograma.h"
#include <QJsonArray>
#include <QJsonDocument>

Variant TnLinhaOrvalo::operator[](const QString &nome) const
{
    for (auto membro = linha.begin(); membro != linha.end(); ++membro)
        if (membro.key().compare(nome, Qt::CaseInsensitive) == 0)
            return membro->isDouble() ? Variant(membro->toDouble()) : membro->isString() ? Variant(membro->toString()) : Variant();
    return {};
}

TDateTime TnLinhaOrvalo::Data(const QString &nome) const { return nStrToDateFmt("yyyy-mm-dd", (*this)[nome].AsString()); }

std::vector<TnLinhaOrvalo> BaixarDoOrvalo(const QString &caminho)
{
    const QString endereco = EnderecoServico("Orvalo");
    if (endereco.isEmpty())
        throw Exception("O endereço do Orvalo não está configurado.");
    TnHTTP http;
    http.AddToHeader("Accept", "application/json");
    // An answer that is not JSON parses to a null document, whose "data" is undefined, so it ends
    // in the exception below.
    const QJsonValue dados = QJsonDocument::fromJson(http.GetHttps(endereco + u'/' + caminho))["data"];
    if (dados.isObject())
        return {TnLinhaOrvalo(dados.toObject())};
    if (!dados.isArray())
        throw Exception("A resposta do Orvalo não tem dados.");
    std::vector<TnLinhaOrvalo> linhas;
    for (const QJsonValue linha : dados.toArray())
        linhas.emplace_back(linha.toObject());
    return linhas;
}
