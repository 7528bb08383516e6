/*
 * Works out which actions can carry rights, and reads and writes what groups are granted.
 * CriarActionsDireitos gathers the actions of a module; TnDireitosDoGrupo collects them for the
 * active modules, loads a group's rights with Carregar, keeps edits apart in mudados and merges
 * them into the stored rights in Gravar. Carregar comes first for each group, since it drops the
 * edits made for the one before.
 */
#include "nControleDireitoUsuario.h"
#include "nClasses.h"
#include "nDireitoModulo.h"
#include "nDireitosDoUsuario.h"
#include "nPrograma.h"
#include "nTransacao.h"

namespace {

std::vector<void (*)(TnActionList &)> comuns;

}

void OferecerDireitos(TnPacote &pacote, void (*gerador)(TnActionList &))
{
    comuns.push_back(gerador);
    // The function belongs to the plug-in, so its pointer has to leave the list when the plug-in
    // goes.
    pacote.AoSair([gerador] { std::erase(comuns, gerador); });
}

TnTipoDireito TipoDireito(const TnAction &acao)
{
    if (const TnClasse *classe = ProcurarClasse(acao.Classe))
        return classe->Declaracao.TipoObjeto == 1 ? ntdCadastro : ntdAcesso;
    return acao.OnExecute ? ntdAcesso : ntdSoDireito;
}

void CriarActionsDireitos(TnActionList &acoes, TnPerModulo modulo)
{
    CriarActions(acoes, {}, {modulo});
    const auto &geradores = DireitoUsuario().FOnGerarPrincActionMods;
    if (const auto gerador = geradores.find(modulo); gerador != geradores.end())
        gerador->second(acoes);
    if (modulo != PegarModuloAtual())
        return;
    TnActionList outras;
    for (const auto comum : comuns)
        comum(outras);
    // An action that the module already has under the same name wins over the common one.
    for (const auto &acao : outras.Itens())
        if (!acoes.Procurar(acao->Name))
            acoes.Add(*acao);
    IncluirCadastrosProcurados(acoes);
}

std::optional<int> TnControleDireitoUsuario::PegarDireito(int64_t codigoObjeto)
{
    // Each pair of group and module is read once; later writes are seen only after Clear.
    if (!lidos.contains(chave))
        lidos[chave] = TnDMDireitoUsuario::Ler(chave.first, chave.second);
    const auto &direitos = lidos[chave];
    const auto achado = direitos.find(codigoObjeto);
    return achado == direitos.end() ? std::nullopt : std::optional(achado->second);
}

TnDireitosDoGrupo::TnDireitosDoGrupo()
{
    for (const TnPerModulo codigo : ModulosAtivos()) {
        TnActionList todas;
        CriarActionsDireitos(todas, codigo);
        std::vector<TnAction> &acoes = modulos.emplace_back(TnModulo{codigo}).Acoes;
        for (const auto &acao : todas.Itens())
            if (acao->ControlaDireito && !std::ranges::count(acoes, acao->Name, &TnAction::Name))
                acoes.push_back(*acao);
    }
}

void TnDireitosDoGrupo::SetDaCentral(const QStringList &permissoes)
{
    daCentral.clear();
    std::ranges::transform(permissoes, std::back_inserter(daCentral), ActionDaCentral);
}

void TnDireitosDoGrupo::Carregar(int64_t grupo)
{
    gravados = LerDireitosDoGrupo(grupo, npmcHulmo);
    mudados.clear();
    for (const TnModulo &modulo : modulos)
        for (const auto &[objeto, direito] : TnDMDireitoUsuario::Ler(int(grupo), modulo.Codigo))
            if (direito != ndNaoInformado)
                gravados[objeto] |= direito;
}

int TnDireitosDoGrupo::Direito(const TnAction &acao) const
{
    for (const auto *direitos : {&mudados, &gravados})
        if (const auto achado = direitos->find(acao.CodigoObjeto()); achado != direitos->end()) {
            // Of what several modules say, the most counts.
            const int direito = achado->second;
            // Carregar joins the modules' flags with |, so they can mix: bits of ndTotal win and
            // drop the rest, then ndLer, and only then the value as it is.
            return direito & ndTotal ? direito & ndTotal : direito & ndLer ? ndLer : direito;
        }
    return ndNaoInformado;
}

void TnDireitosDoGrupo::Gravar(int64_t grupo) const
{
    TnTransacao transacao;
    for (const TnModulo &modulo : modulos)
        Gravar(grupo, modulo.Codigo, modulo.Acoes);
    Gravar(grupo, npmcHulmo, daCentral);
    transacao.Commit();
}

void TnDireitosDoGrupo::Gravar(int64_t grupo, int modulo, const std::vector<TnAction> &acoes) const
{
    const auto antes = LerDireitosDoGrupo(grupo, modulo);
    auto direitos = antes;
    // Rights with a change go out first and come back only where this module offers the action and
    // the new right isn't ndNaoInformado: with 10 and 20 stored, setting 10 to ndNaoInformado
    // leaves 20.
    std::erase_if(direitos, [&](const auto &direito) { return mudados.contains(direito.first); });
    for (const TnAction &acao : acoes)
        if (const auto mudado = mudados.find(acao.CodigoObjeto()); mudado != mudados.end() && mudado->second != ndNaoInformado)
            direitos.insert(*mudado);
    if (direitos != antes)
        GravarDireitosDoGrupo(grupo, modulo, direitos);
}
