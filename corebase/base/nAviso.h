#pragma once
#include "nMensagens.h"

namespace nAviso {

/// Notices that a long piece of work gathers under titles, to be shown at its end.
class TnAviso {
public:
    /// With a list, such as a process's Mensagens, they are shown there; otherwise in a dialog.
    explicit TnAviso(TnListaMensagem *destino = nullptr) : destino(destino) {}

    using TnCodigos = std::vector<int64_t>; ///< what a line is about, such as a company and a contract
    TnListaMensagem Lista;
    bool PararNoErro = false; ///< an error is shown at once, and ends the work silently

    /// The following lines go under it. A title of this text that is there already serves again.
    void AddTituloMensagem(const QString &titulo, TnTipoMensagem tipo);
    void AddErro(const QString &texto, const TnCodigos &codigos = {});
    void AddAviso(const QString &texto, const TnCodigos &codigos = {}) { Add(ntMsgAviso, texto, codigos); }
    void AddConfirmacao(const QString &texto, const TnCodigos &codigos = {}) { Add(ntMsgConfirmacao, texto, codigos); }
    void AddInformacao(const QString &texto, const TnCodigos &codigos = {}) { Add(ntMsgInformacao, texto, codigos); }

    /// It has no line; titles alone don't count.
    bool IsEmpty() const { return linhas == 0; }
    bool TemErro() const { return temErro; }
    void LimparTodosOsAvisos();
    /// Nothing is shown of an empty list, nor in the program's test mode.
    void Listar() const;

private:
    void Add(TnTipoMensagem tipo, const QString &texto, const TnCodigos &codigos);

    TnListaMensagem *destino;
    TnTreeNode *titulo = nullptr;
    int linhas = 0;
    bool temErro = false;
};

/// Adds messages, with all below them, to another list.
void CopiarMensagens(const std::vector<std::unique_ptr<TnTreeNode>> &mensagens, TnListaMensagem &lista, TnTreeNode *pai = nullptr);

}
