/*
 * Sets up the ledger package and, on exit, takes its rights routine out again. It includes the
 * packages it builds on, registers a variant of the entry registry that works with standard
 * entries, and installs a rights routine that calls the one it replaces. An observer clears the
 * singletons of the entry registry when tables such as the chart or the options are written, so
 * that they don't go on with old values.
 */
#include "nClasses.h"
#include "nCtbDMLctoCtb_U.h"
#include "nDireitoUsuario.h"
#include "nObservadorTabelas.h"
#include "nUtilControleLctoPadrao_U.h"

using nUtilControleLctoPadrao_U::ControleLctoPadrao;

namespace {

/// The module has one routine for its rights, so this one also lists those of the routine whose place it takes.
void (*geradorAnterior)(TnActionList &) = nullptr;

void GerarDireitos(TnActionList &acoes)
{
    // The earlier routine goes first, so that rights it has already added are found below and not
    // added twice.
    if (geradorAnterior)
        geradorAnterior(acoes);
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
        if (!acoes.Procurar(nome))
            acoes.Add({.Category = "02 Movimentos\\50 Permissões de Lançamentos", .Caption = caption, .Name = nome, .CriarMenu = false});
}

/// The entry registry with standard entries in use. What a user may not do with entries is refused here too.
struct TnCtbDMLctoCtbProgramado : nCtbDMLctoCtb_U::TnCtbDMLctoCtb {
    // Ties the rights to the plain entry registry: ExigirNosLancamentos makes "actTnCtbDMLctoCtb"
    // of it.
    QString PegarDireitoAdicional() const override { return "TnCtbDMLctoCtb"; }
    void nClientDataSetBeforePost() override
    {
        // Comes before the inherited step, so that nothing is done there for a user who is
        // refused.
        ExigirNosLancamentos(nClientDataSet.State() == dsInsert ? ndIncluir : ndAlterar);
        TnCtbDMLctoCtb::nClientDataSetBeforePost();
    }
    void nClientDataSetBeforeDelete() override
    {
        ExigirNosLancamentos(ndExcluir);
        TnCtbDMLctoCtb::nClientDataSetBeforeDelete();
    }
    void ExigirNosLancamentos(TnDireito direito) const
    {
        if (!DireitoUsuario().Pode(TnAction{.Name = "act" + PegarDireitoAdicional()}, direito))
            throw Exception("Você não tem este direito em \"Lançamentos Contábeis\".");
    }

    void AntesConfigurar(TnFormulario &form) override
    {
        TnCtbDMLctoCtb::AntesConfigurar(form);
        ControleLctoPadrao().LancaProg = true;
        // The shared control now points at this object's dataset, so it is ended in DoFormDestroy
        // and doesn't keep the pointer after the form.
        ControleLctoPadrao().CdsLctoProg = &nClientDataSet;
    }
    void DoFormDestroy() override
    {
        TnCtbDMLctoCtb::DoFormDestroy();
        nUtilControleLctoPadrao_U::ControleLctoPadraoDestroy();
    }

    static TnClasse Classe()
    {
        // Copies the declaration of the entry registry, which therefore has to be registered
        // before this runs. Just the class name, caption and menus are replaced.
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
        if (EhTabela(tabela, {"PLANOESPEC", "CFG", "OPCAO", "COTACAO", "MOEDA", "STATUSEXERC"}))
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
    // The exchange keeps the routine that was there, or null, for GerarDireitos to call and for
    // the exit to put back.
    geradorAnterior = std::exchange(DireitoUsuario().FOnGerarPrincActionMods[npmnCtb], GerarDireitos);
    // The lambda owns the observer, which so lives as long as the exit handler. With no earlier
    // routine the entry is erased, so that no pointer to GerarDireitos stays behind.
    pacote.AoSair([observador = std::make_shared<TnOpcoesAlteradas>()] {
        auto &geradores = DireitoUsuario().FOnGerarPrincActionMods;
        if (geradorAnterior)
            geradores[npmnCtb] = geradorAnterior;
        else
            geradores.erase(npmnCtb);
    });
}
