#include "nAviso.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtil.h"

namespace nAviso {

void CopiarMensagens(const std::vector<std::unique_ptr<TnTreeNode>> &mensagens, TnListaMensagem &lista, TnTreeNode *pai)
{
    for (const auto &mensagem : mensagens) {
        TnTreeNode &copia = lista.Add(mensagem->Tipo, mensagem->Texto, pai);
        copia.Links = mensagem->Links;
        copia.ImageIndex = mensagem->ImageIndex;
        CopiarMensagens(mensagem->Itens, lista, &copia);
    }
}

void TnAviso::AddTituloMensagem(const QString &texto, TnTipoMensagem tipo)
{
    const auto igual = std::ranges::find(Lista.Itens(), texto, &TnTreeNode::Texto);
    titulo = igual == Lista.Itens().end() ? &Lista.Add(tipo, texto) : igual->get();
}

void TnAviso::Add(TnTipoMensagem tipo, const QString &texto, const TnCodigos &codigos)
{
    QString linha;
    for (const int64_t codigo : codigos)
        ::Add(linha, QString::number(codigo), "/");
    ::Add(linha, texto, " - ");
    Lista.Add(tipo, linha, titulo);
    ++linhas;
}

void TnAviso::AddErro(const QString &texto, const TnCodigos &codigos)
{
    Add(ntMsgErro, texto, codigos);
    temErro = true;
    if (!PararNoErro)
        return;
    Listar();
    LimparTodosOsAvisos();
    Abort();
}

void TnAviso::LimparTodosOsAvisos()
{
    Lista.Clear();
    titulo = nullptr;
    linhas = 0;
    temErro = false;
}

void TnAviso::Listar() const
{
    if (IsEmpty() || ModoTeste())
        return;
    if (destino)
        CopiarMensagens(Lista.Itens(), *destino);
    else
        nMessageDlg(Lista.Texto().trimmed(), temErro ? mtError : mtInformation);
}

}
