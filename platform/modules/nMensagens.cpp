/*
 * Keeps the messages of a process as a tree under a hidden root and opens the modules their links
 * lead to. TnListaMensagem adds nodes at the top, under a parent or in a keyed group, and tells
 * the form through AoMudar. Nodes are owned by their parent through unique_ptr, so references to
 * them hold until Clear, which counts itself in limpezas for those who keep pointers.
 */
#include "nMensagens.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nLinkExterno.h"
#include "nMestre.h"

void AbrirLink(const TnLink &link)
{
    if (EhLinkExterno(link))
        return AbrirPagina(link.Classe);
    TnDM &modulo = ExigirDM(link.Classe);
    if (auto *registros = dynamic_cast<TnDMClientDataSet *>(&modulo)) {
        // Rows being edited are saved before the filter replaces what is shown; if that fails, the
        // link isn't followed.
        if (!GravarAntesDeMostrar(*registros))
            return;
        registros->Filtrar = link.Filtrar;
        registros->ShowCadConsDepoisCriarFiltro();
        if (registros->nClientDataSet.Active())
            registros->Refresh();
        else
            registros->nClientDataSetOpen();
        if (!link.Sugerir.isEmpty())
            registros->nClientDataSet.Append();
    }
    // "UF=SP;OBS=a=b" sets UF to "SP" and OBS to "a=b", as only the first "=" divides. Names
    // without a field are passed over, and a value can't contain ";".
    if (auto *campos = dynamic_cast<TnDMCampos *>(&modulo))
        for (const QString &par : link.Sugerir.split(u';', Qt::SkipEmptyParts))
            if (TField *campo = campos->Dados().FindField(par.section(u'=', 0, 0).trimmed()))
                campo->SetText(par.section(u'=', 1));
    ShowForm(modulo);
}

TnTreeNode &TnTreeNode::Add(TnTipoMensagem tipo, const QString &texto)
{
    return *Itens.emplace_back(std::make_unique<TnTreeNode>(tipo, texto, this));
}

TnLink &TnTreeNode::AddLinkDM(const QString &classe, const QString &filtrar, const QString &sugerir)
{
    // Links holds its elements by value, so the reference is good only until another link is added
    // to this node.
    return Links.emplace_back(TnLink{classe, false, {}, filtrar, sugerir});
}

TnLink &TnTreeNode::AddLinkDP(const QString &classe, const QString &filtrar, const QString &sugerir)
{
    return Links.emplace_back(TnLink{classe, true, {}, filtrar, sugerir});
}

bool TnTreeNode::TemErro() const
{
    // The root has no parent and is no message, so its own type doesn't count.
    return (Pai && Tipo == ntMsgErro) || std::ranges::any_of(Itens, [](const auto &item) { return item->TemErro(); });
}

TnListaMensagem::TnListaMensagem() : raiz(std::make_unique<TnTreeNode>(ntMsgInformacao, QString())) {}

TnTreeNode &TnListaMensagem::Add(TnTipoMensagem tipo, const QString &texto, TnTreeNode *pai)
{
    TnTreeNode &nova = (pai ? pai : raiz.get())->Add(tipo, texto);
    // The count is put into the original caption each time, since the text shown has lost its
    // "{qtde}": "Avisos ({qtde})" becomes "Avisos (3)" with the third message. Only direct
    // children count.
    for (const auto &[chave, grupo] : grupos)
        if (grupo.second == pai)
            pai->Texto = QString(grupo.first).replace("{qtde}", QString::number(pai->Itens.size()));
    if (AoMudar)
        AoMudar();
    return nova;
}

// Type and caption matter only at the first call for a key; later calls return the existing node.
TnTreeNode &TnListaMensagem::Grupo(const QString &chave, TnTipoMensagem tipo, const QString &caption)
{
    for (const auto &[existente, grupo] : grupos)
        if (existente == chave)
            return *grupo.second;
    TnTreeNode &novo = raiz->Add(tipo, QString(caption).replace("{qtde}", "0"));
    grupos.push_back({chave, {caption, &novo}});
    return novo;
}

namespace {

int Contar(const TnTreeNode &no, TnTipoMensagem tipo)
{
    int total = 0;
    for (const auto &item : no.Itens)
        total += (item->Tipo == tipo) + Contar(*item, tipo);
    return total;
}

void Escrever(const TnTreeNode &no, int nivel, QString &texto)
{
    for (const auto &item : no.Itens) {
        texto += QString(nivel * 2, u' ') + item->Texto + u'\n';
        Escrever(*item, nivel + 1, texto);
    }
}

}

int TnListaMensagem::Quantidade(TnTipoMensagem tipo) const { return Contar(*raiz, tipo); }

QString TnListaMensagem::Texto() const
{
    QString texto;
    Escrever(*raiz, 0, texto);
    return texto;
}

void TnListaMensagem::Expandir(bool sim) const
{
    if (AoExpandir)
        AoExpandir(sim);
}

void TnListaMensagem::Clear()
{
    // Counted before the nodes are freed. The groups must go along with them, as they point at
    // nodes of the tree.
    ++*limpezas;
    raiz->Itens.clear();
    grupos.clear();
    if (AoMudar)
        AoMudar();
}
