#include "nDrelmAPIMensagens.h"
#include <QDir>

using namespace nControleMensagem;

namespace nDrelmAPI {

TnDesvioMensagens::TnDesvioMensagens(TnListaMensagem &outra)
    : lista(ControleMensagem().nFraListaMensagemTree()), chaves(std::move(ControleMensagem().nNodeMensagenList()))
{
    ControleMensagem().SetFraListaMensagemTree(&outra);
}

TnDesvioMensagens::~TnDesvioMensagens()
{
    ControleMensagem().SetFraListaMensagemTree(lista);
    ControleMensagem().nNodeMensagenList() = std::move(chaves);
}

TnTreeNode *GarantirNode(TnTipoMensagem tipo, const QString &texto, const QString &chavePai, const QString &chave)
{
    TnControleMensagem &controle = ControleMensagem();
    TnListaMensagem *lista = controle.nFraListaMensagemTree();
    if (lista && !controle.EncontrarNode(chave))
        controle.nNodeMensagenList().emplace(chave,
                                             &lista->Add(tipo, texto, chavePai.isEmpty() ? nullptr : controle.EncontrarNode(chavePai)));
    return controle.EncontrarNode(chave);
}

static void Copiar(const std::vector<std::unique_ptr<TnTreeNode>> &itens, TnTreeNode &pai)
{
    for (const auto &item : itens) {
        TnTreeNode &copia = ControleMensagem().nFraListaMensagemTree()->Add(item->Tipo, item->Texto, &pai);
        copia.Links = item->Links;
        copia.ImageIndex = item->ImageIndex;
        Copiar(item->Itens, copia);
    }
}

void CopiarMensagens(const TnListaMensagem &origem, TnTreeNode *pai)
{
    if (pai)
        Copiar(origem.Itens(), *pai);
}

void AvisarFalta(const QString &naoFeito, const QString &classe, const QString &pasta)
{
    const QString aviso = QString("%1: falta o módulo \"%2\".%3")
                              .arg(naoFeito, classe, pasta.isEmpty() ? QString() : " Eles estão em " + QDir::toNativeSeparators(pasta));
    GarantirNode(ntMsgAviso, aviso, {}, aviso);
}

}
