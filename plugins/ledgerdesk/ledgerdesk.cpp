#include "nClasses.h"
#include "nCtbDMLctoCtb_U.h"
#include "nDireitoUsuario.h"
#include "nObservadorTabelas.h"
#include "nUtilControleLctoPadrao_U.h"

using nUtilControleLctoPadrao_U::ControleLctoPadrao;

namespace {

void GerarDireitos(TnActionList &acoes)
{
    static constexpr const char *direitos[][2] = {
        {"DireitoLctoCtb", "Pode Lançar Fora do Período dos Usuários"},
        {"DireitoLctoIgual", "Pode Repetir um Lançamento sem Confirmar"},
        {"DireitoAlterarLctoOutroModulo", "Pode Alterar Lançamentos de Outros Módulos"},
        {"DireitoAlteraDadoFixoLancamentoProg", "Pode Alterar os Dados Fixos de um Lançamento Programado"},
        {"DireitoControleDataLctosTransacao", "Pode Alterar a Data de Toda a Transação"},
        {"DireitoControlaExclusaoLctosTransacao", "Pode Excluir Toda a Transação"},
        {"DireitoControlaLancamentoExcluido", "Guarda os Lançamentos que Exclui"},
        {"DireitoLctoConferencia", "Confere os Lançamentos Digitados"},
    };
    for (const auto &[nome, caption] : direitos)
        acoes.Add({.Category = "02 Movimentos\\50 Permissões de Lançamentos", .Caption = caption, .Name = nome, .CriarMenu = false});
}

/// The entry registry with standard entries in use.
struct TnCtbDMLctoCtbProgramado : nCtbDMLctoCtb_U::TnCtbDMLctoCtb {
    void AntesConfigurar(TnFormulario &form) override
    {
        TnCtbDMLctoCtb::AntesConfigurar(form);
        ControleLctoPadrao().LancaProg = true;
    }
    void DoFormDestroy() override
    {
        TnCtbDMLctoCtb::DoFormDestroy();
        nUtilControleLctoPadrao_U::ControleLctoPadraoDestroy();
    }

    static TnClasse Classe()
    {
        TnDeclaracao declaracao = ProcurarClasse("TnCtbDMLctoCtb")->Declaracao;
        declaracao.Classe = "TnCtbDMLctoCtbProgramado";
        declaracao.Caption = "Lançar Programados";
        declaracao.Menus = {{.Caption = declaracao.Caption, .Category = "02 Movimentos", .Index = 2, .Modulo = {npmnCtb}}};
        return {declaracao.Classe, declaracao, FabricarDM<TnCtbDMLctoCtbProgramado>};
    }
};

/// What is changed in a registry holds for the next entry or balance.
struct TnOpcoesAlteradas final : TnObservadorTabelas {
    void TabelaGravada(const QString &tabela) override
    {
        if (std::ranges::any_of(std::array{"PLANOESPEC", "CFG", "OPCAO", "COTACAO", "MOEDA", "STATUSEXERC"},
                                [&](const char *inicio) { return tabela.startsWith(inicio); }))
            nCtbDMLctoCtb_U::LimparChavesSingletons();
    }
};

}

/// The chart of accounts and what else accounting entries read.
N_PACOTE(ledgerdesk)
{
    pacote.Dicionario("contabil.toml");
    pacote.Incluir("corebase_books");
    pacote.Incluir("ledgerentries");
    pacote.Declaracoes();
    pacote.Registrar(TnCtbDMLctoCtbProgramado::Classe());
    DireitoUsuario().FOnGerarPrincActionMods[npmnCtb] = GerarDireitos;
    pacote.AoSair([observador = std::make_shared<TnOpcoesAlteradas>()] { DireitoUsuario().FOnGerarPrincActionMods.erase(npmnCtb); });
}
