#pragma once
#include "nTipos.h"
#include <QString>
#include <functional>
#include <memory>
#include <vector>

class TnTreeNode;

/// Opens the registry or process where a message can be dealt with.
struct TnLink {
    QString Classe;
    bool Processo = false;
    QString Caption;
    QString Filtrar; ///< condition of the rows to show
    QString Sugerir; ///< "FIELD=value" pairs for a new row, joined by ";"
};

/// Shows the linked module. A link to a class that isn't there raises a readable exception.
void AbrirLink(const TnLink &link);

/// A message, with those that belong under it.
class TnTreeNode {
public:
    TnTreeNode(TnTipoMensagem tipo, QString texto, TnTreeNode *pai = nullptr) : Tipo(tipo), Texto(std::move(texto)), Pai(pai) {}

    TnTipoMensagem Tipo;
    QString Texto;
    TnTreeNode *const Pai;
    std::vector<std::unique_ptr<TnTreeNode>> Itens;
    std::vector<TnLink> Links;
    int ImageIndex = -1; ///< the picture of another kind of message, by that kind's number

    TnTreeNode &Add(TnTipoMensagem tipo, const QString &texto);
    TnLink &AddLinkDM(const QString &classe, const QString &filtrar = {}, const QString &sugerir = {});
    TnLink &AddLinkDP(const QString &classe, const QString &filtrar = {}, const QString &sugerir = {});
    /// This message or one below it is an error.
    bool TemErro() const;
};

/// The messages of a process or an import, in the order they came. They can be read afterwards, with or without a form.
class TnListaMensagem {
public:
    TnListaMensagem();
    TnListaMensagem(const TnListaMensagem &) = delete;

    /// Under a parent, or at the top.
    TnTreeNode &Add(TnTipoMensagem tipo, const QString &texto, TnTreeNode *pai = nullptr);
    /// The top node with this key, made at its first use: "{qtde}" in the caption becomes the count of its messages.
    TnTreeNode &Grupo(const QString &chave, TnTipoMensagem tipo, const QString &caption);
    const std::vector<std::unique_ptr<TnTreeNode>> &Itens() const { return raiz->Itens; }
    bool IsEmpty() const { return raiz->Itens.empty(); }
    bool TemErro() const { return raiz->TemErro(); }
    int Quantidade(TnTipoMensagem tipo) const;
    /// All messages, one a line, those below others set in.
    QString Texto() const;
    void Clear();
    /// How often it was cleared; it expires with the list. For whoever keeps pointers to messages.
    std::weak_ptr<const int> Limpezas() const { return limpezas; }
    /// Opens or closes every message on the form that shows them.
    void Expandir(bool sim) const;

    // For that form.
    std::function<void()> AoMudar;
    std::function<void(bool)> AoExpandir;

private:
    std::unique_ptr<TnTreeNode> raiz;
    std::shared_ptr<int> limpezas = std::make_shared<int>();
    std::vector<std::pair<QString, std::pair<QString, TnTreeNode *>>> grupos;
};
