#pragma once
#include "nAction.h"
#include "nTipos.h"
#include <map>

/// What a group of users may do with a registry; the values are stored.
enum TnDireito {
    ndNaoInformado = 1,
    ndNenhum = 2,
    ndLer = 4,
    ndIncluir = 8,
    ndAlterar = 16,
    ndExcluir = 32,
    ndTotal = ndIncluir | ndAlterar | ndExcluir,
};

/// The rights of the user who works here, from the groups that he or she belongs to. What no group has a word on is
/// forbidden; what several have a word on is allowed when one of them allows it. The administrator may do everything.
class TnDMDireitoUsuario {
public:
    bool Administrador() const;
    bool Pode(int64_t codigoObjeto, TnDireito direito);
    bool Pode(const TnAction &acao, TnDireito direito) { return !acao.ControlaDireito || Pode(acao.CodigoObjeto(), direito); }
    /// The right for an action's name as callers test it: "8" grants it.
    QString PegarDireito(const QString &acao) { return Pode(TnAction{.Name = acao}.CodigoObjeto(), ndIncluir) ? "8" : "2"; }
    /// The groups or their rights were changed.
    void Atualizar() { usuario = -1; }

    /// A group's rights in a module, by the number of the object.
    using TnDireitos = std::map<int64_t, int>;
    static TnDireitos Ler(int grupo, TnPerModulo modulo);
    static void Gravar(int grupo, TnPerModulo modulo, const TnDireitos &direitos);

    /// Actions that exist only as rights, for the editor of rights.
    std::map<TnPerModulo, void (*)(TnActionList &)> FOnGerarPrincActionMods;

private:
    void Carregar();
    int usuario = -1;
    TnDireitos direitos;
};
TnDMDireitoUsuario &DireitoUsuario();
