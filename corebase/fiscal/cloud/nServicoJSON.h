#pragma once
#include "nExcecoes.h"
#include <QJsonArray>
#include <QJsonObject>

/// What the clients of the maker's services have in common.
namespace nServicoJSON {

inline constexpr char TipoJSON[] = "application/json; charset=utf-8", TenteMaisTarde[] = ", tente novamente mais tarde!";
inline constexpr char OutraForma[] = "A resposta não tem a forma esperada.";

/// Gives the action the number of each attempt, from 1, until one passes. The failure of the last one rises.
template <class Acao> auto Tentar(int tentativas, Acao acao)
{
    for (int tentativa = 1;; ++tentativa)
        try {
            return acao(tentativa);
        } catch (const Exception &) {
            if (tentativa >= tentativas)
                throw;
        }
}

/// Raises for anything else.
QJsonObject LerObjeto(const QString &resposta);
/// The array under a name; raises when there is none.
QJsonArray LerLista(const QString &resposta, const QString &nome);
QString Escrever(const QJsonObject &objeto);
QString Escrever(const QJsonArray &lista);
/// A number as its digits, a truth value as "True" or "False"; empty for a missing one.
QString Texto(const QJsonValue &valor);
/// Of a member such as "success": it is there, and isn't true.
bool Falhou(const QJsonValue &sucesso);

/// The setting of a service's address; raises when there is none.
QString ExigirEndereco(const QString &nome);

}
