#pragma once
#include "nMensagens.h"

/// A link of a message that leads to a page of the web: the address stands in the place of the class.
inline void AddLinkExterno(TnTreeNode &mensagem, const QString &endereco, const QString &caption)
{
    mensagem.Links.push_back({.Classe = endereco, .Caption = caption});
}
inline bool EhLinkExterno(const TnLink &link) { return link.Classe.contains("://"); }
