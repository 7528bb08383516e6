#pragma once
#include "nDireitoUsuario.h"

/// What can be said of an action; the numbers are those of the legend of rights.
enum TnTipoDireito {
    ntdAcesso = 0,    ///< it may be opened or not
    ntdCadastro = 1,  ///< read, insert, update, delete
    ntdSoDireito = 3, ///< it opens nothing: others ask for it
};
TnTipoDireito TipoDireito(const TnAction &acao);

class TnPacote;
/// Actions that exist only as rights, and are asked for in every program that has the plug-in, whatever its modules.
void OferecerDireitos(TnPacote &pacote, void (*gerador)(TnActionList &));
/// Adds the actions that the open plug-ins have for a module, and then those that exist only as rights.
void CriarActionsDireitos(TnActionList &acoes, TnPerModulo modulo);

/// Looks up what groups have stored. Set group and module, then ask.
class TnControleDireitoUsuario {
public:
    void Clear() { lidos.clear(); }
    void SetCodigoGrupoUsuario(int64_t codigo) { chave.first = int(codigo); }
    void SetCodigoModulo(int64_t codigo) { chave.second = TnPerModulo(codigo); }
    std::optional<int> PegarDireito(int64_t codigoObjeto);

private:
    std::pair<int, TnPerModulo> chave{};
    std::map<std::pair<int, TnPerModulo>, TnDMDireitoUsuario::TnDireitos> lidos;
};

/// The rights of one group in the modules of this program, while somebody edits them. An action that several modules offer has
/// one right in all of them, since it is checked by its number alone.
class TnDireitosDoGrupo {
public:
    TnDireitosDoGrupo();

    struct TnModulo {
        TnPerModulo Codigo;
        std::vector<TnAction> Acoes; ///< that rights guard, each once
    };
    const std::vector<TnModulo> &Modulos() const { return modulos; }

    /// The permissions at the client central, which only the central can list. They are edited with the others once they are known.
    const std::vector<TnAction> &DaCentral() const { return daCentral; }
    void SetDaCentral(const QStringList &permissoes);

    /// Forgets the changes. Group 0 is one that isn't written yet.
    void Carregar(int64_t grupo);
    int Direito(const TnAction &acao) const;
    void SetDireito(const TnAction &acao, int direito) { mudados[acao.CodigoObjeto()] = direito; }
    /// Writes the changes; rights on what this program doesn't have stay.
    void Gravar(int64_t grupo) const;

private:
    void Gravar(int64_t grupo, int modulo, const std::vector<TnAction> &acoes) const;

    std::vector<TnModulo> modulos;
    std::vector<TnAction> daCentral;
    TnDMDireitoUsuario::TnDireitos gravados, mudados;
};
