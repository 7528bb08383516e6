#pragma once
#include "nMensagens.h"
#include <map>

namespace nControleMensagem {

/// Where importers, synchronisations and batch work report what happened, without knowing who shows it. Messages are hung
/// under earlier ones by their keys:
///     ControleMensagem().SetFraListaMensagemTree(&Mensagens);
///     ControleMensagem().AddInformacao("Sincronização de Filiais...", "", "SincFiliais");
///     ControleMensagem().AddErro("Filial sem CNPJ.", "SincFiliais");
///
/// While no list is attached, nothing is added and the answer is no node; a list that is gone counts as detached, and one
/// that was cleared takes the keys with it. An unknown parent key means the top. A blank key isn't kept; one that is taken
/// already raises, after the message was added.
class TnControleMensagem {
public:
    using TnNodes = std::map<QString, TnTreeNode *>;

    /// nullptr detaches. All keys are forgotten, also when the same list comes again.
    void SetFraListaMensagemTree(TnListaMensagem *lista);
    TnListaMensagem *nFraListaMensagemTree();
    /// The keys. Whoever attaches the same list anew can keep a copy and put it back.
    TnNodes &nNodeMensagenList();

    TnTreeNode *AddErro(const QString &mensagem, const QString &identificacaoPai = {}, const QString &identificacao = {});
    TnTreeNode *AddAviso(const QString &mensagem, const QString &identificacaoPai = {}, const QString &identificacao = {});
    TnTreeNode *AddInconsistencia(const QString &mensagem, const QString &identificacaoPai = {}, const QString &identificacao = {});
    TnTreeNode *AddInformacao(const QString &mensagem, const QString &identificacaoPai = {}, const QString &identificacao = {});
    /// Answers the node that has the key already instead of adding another one.
    TnTreeNode *AddConfirmacao(const QString &mensagem, const QString &identificacaoPai = {}, const QString &identificacao = {});
    TnTreeNode *AddMesagemImageIndex(const QString &mensagem, int imageIndex, const QString &identificacaoPai = {},
                                     const QString &identificacao = {});

    TnTreeNode *AddErro(const QString &mensagem, TnTreeNode *pai, const QString &identificacao = {});
    TnTreeNode *AddConfirmacao(const QString &mensagem, TnTreeNode *pai, const QString &identificacao = {});

    /// The text, a blank and the error's own. The remedy of an EnLink can be opened from the message.
    TnTreeNode *AddErro(const QString &mensagem, const std::exception &erro, TnTreeNode *pai, const QString &identificacao = {});
    TnTreeNode *AddErro(const QString &mensagem, const std::exception &erro, const QString &identificacaoPai = {},
                        const QString &identificacao = {});

    TnTreeNode *EncontrarNode(const QString &identificacao);
    /// Made at the first call, under the key "15".
    TnTreeNode *CriarNoEmpresa(int64_t codigoEmpresa);
    /// Made at the first call, under the key "15;2" and below the company's node if that exists.
    TnTreeNode *CriarNoEstab(int64_t codigoEmpresa, int64_t codigoEstab);

    /// Forgets the keys; the messages stay.
    void Clear() { nodes.clear(); }
    void LimparListaMensagem();
    void ExpandAll();
    void ColapseAll();

private:
    TnTreeNode *Add(TnTipoMensagem tipo, const QString &mensagem, TnTreeNode *pai, const QString &identificacao);
    void Registrar(const QString &identificacao, TnTreeNode &node);

    TnListaMensagem *lista = nullptr;
    std::weak_ptr<const int> limpezas;
    int limpezasVistas = 0;
    TnNodes nodes;
};

TnControleMensagem &ControleMensagem();

}
