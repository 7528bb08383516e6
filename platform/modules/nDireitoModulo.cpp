#include "nDireitoModulo.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nPrograma.h"

namespace {

TnAction Abrir(const QString &classe) { return {.Name = "act" + classe}; }

/// Whether the editor of rights offers the class.
bool EstaNosDireitos(const TnClasse &classe)
{
    return std::ranges::any_of(ModulosAtivos(), [&](TnPerModulo modulo) {
        TnActionList acoes;
        classe.GerarPrincAction(classe, acoes, {}, {modulo});
        return std::ranges::any_of(acoes.Itens(), &TnAction::ControlaDireito);
    });
}

}

bool PodeSalvoProibido(const TnAction &acao, TnDireito direito)
{
    constexpr auto alguma = TnDireito(ndNenhum | ndLer | ndTotal); // any word at all
    return DireitoUsuario().Pode(acao, direito) || !DireitoUsuario().Pode(acao, alguma);
}

bool UsuarioPode(const TnClasse &classe, TnDireito direito)
{
    const bool lista = classe.Declaracao.TipoObjeto == 2 && direito == ndLer;
    return DireitoUsuario().Pode(Abrir(classe.Nome), direito)
        || (PodeSalvoProibido(Abrir(classe.Nome), direito) && (lista || !EstaNosDireitos(classe)));
}

bool UsuarioPode(const TnDM &modulo, TnDireito direito)
{
    const auto *detalhe = dynamic_cast<const TnDMClientDataSet *>(&modulo);
    const TnDM *mestre = detalhe ? detalhe->DmMaster() : nullptr;
    const TnClasse *classe = ProcurarClasse(modulo.ClassName()), *adicional = ProcurarClasse(modulo.PegarDireitoAdicional());
    return std::ranges::any_of(ModulosAtivos(), [&](TnPerModulo ativo) { return modulo.PegarModulos().Tem(ativo); })
        && (!adicional || UsuarioPode(*adicional, ndLer))
        && (mestre       ? UsuarioPode(*mestre, direito) && PodeSalvoProibido(Abrir(modulo.ClassName()), direito)
                : classe ? UsuarioPode(*classe, direito)
                         : PodeSalvoProibido(Abrir(modulo.ClassName()), direito));
}

bool PodeConcederDireitos() { return DireitoUsuario().Pode(Abrir("TnZovDMGrupoUsuario"), ndAlterar); }

void ExigirDireitoEm(const TnDM &modulo, TnDireito direito)
{
    static const std::map<TnDireito, const char *> verbos{
        {ndLer, "consultar"}, {ndIncluir, "incluir"}, {ndAlterar, "alterar"}, {ndExcluir, "excluir"}};
    if (!UsuarioPode(modulo, direito))
        throw Exception(QString("Você não tem o direito de %1 em \"%2\".").arg(verbos.at(direito), modulo.Caption()));
}
