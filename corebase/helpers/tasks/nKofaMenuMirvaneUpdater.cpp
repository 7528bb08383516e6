/*
 * Brings the rows of DIRORAROVIVMENU in line with the menu actions that the registered classes
 * declare. A run reads the table into a multimap and looks up each action there by module number
 * and name, inserting the ones without a row and correcting rows that differ. Rows that no action
 * has claimed are deleted last, so the pass over the modules must be complete by then. The changes
 * share one transaction.
 */
#include "nKofaMenuMirvaneUpdater.h"
#include "nClasses.h"
#include "nDateUtil.h"
#include "nPacotesEmprestados.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <QDir>

TnKofaMenuMirvaneUpdater::TnKofaMenuMirvaneUpdater(const QString &pastaLog) : Pacotes(PacotesComMenus()), pastaLog(pastaLog) {}

bool TnKofaMenuMirvaneUpdater::GetEhRelatorio(const TnAction &acao)
{
    // A class that isn't registered gives false. Type 1 gives false, type 3 and above true.
    const TnClasse *classe = ProcurarClasse(acao.Classe);
    return classe && classe->Declaracao.TipoObjeto >= 3;
}

void TnKofaMenuMirvaneUpdater::Atualizar()
{
    // The counters and the list speak of the last run only.
    inserts = updates = 0;
    excluidos.clear();
    LerMenus();

    const TnPacotesEmprestados emprestados;
    // Stands before the transaction and the first write, so an exception here leaves the table as
    // it was.
    for (const QString &pacote : Pacotes)
        AbrirPacote(pacote);

    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(FnPerModuloLow, FnPerModuloHigh + 1);
    TnTransacao transacao;
    for (int numero = FnPerModuloLow; numero <= FnPerModuloHigh; ++numero) {
        const auto modulo = TnPerModulo(numero);
        TnActionList acoes;
        if (!CodigoModulo(modulo).isEmpty())
            CriarActions(acoes, {}, {modulo});
        for (const auto &acao : acoes.Itens())
            ProcessarAction(modulo, *acao);
        progresso->IncProgressoTotal("Processando Itens...");
    }
    ProcessarExclusoes();
    transacao.Commit();

    // Written after the commit, so the file lists only rows that are really gone; a failure here
    // can't bring them back.
    if (!excluidos.isEmpty())
        GravarArquivo(excluidos.join("\r\n") + "\r\n",
                      QDir(pastaLog).filePath("DIRORAROVIVMENUExcluidos_" + FormatDateTime("yyyymmddhhnn", Now()) + ".log"));
}

void TnKofaMenuMirvaneUpdater::LerMenus()
{
    menus.clear();
    const auto cds = ExecutarSQL("select ID, MODULO, NOMEINTERNO, LEGENDA, RELATORIO, CATEGORIA from DIRORAROVIVMENU order by ID");
    for (auto &linha = *cds; !linha.Eof(); linha.Next())
        menus.insert(
            {{linha["MODULO"].AsString(), linha["NOMEINTERNO"].AsString()},
             {linha["ID"].AsInteger(), linha["LEGENDA"].AsString(), linha["CATEGORIA"].AsString(), linha["RELATORIO"].AsBoolean()}});
}

void TnKofaMenuMirvaneUpdater::ProcessarAction(TnPerModulo modulo, const TnAction &acao)
{
    if (!acao.CriarMenu)
        return;
    // The table counts modules from 1, so the module with value 1 is stored as "2". The name is
    // stored without its first three characters.
    const TnChave chave{QString::number(modulo + 1), Trim(acao.Name.mid(3))};
    // A class that stands in two places of a menu has a row for each.
    const auto [de, ate] = menus.equal_range(chave);
    // Equal keys keep the order of insertion, here that of the ID. Two actions with one key take
    // the first and second row; a third finds none left and is inserted.
    const auto linha = std::find_if(de, ate, [](const auto &menu) { return !menu.second.Processado; });
    linha == ate ? InserirAction(chave, acao) : CheckUpdateAction(linha->second, acao);
}

void TnKofaMenuMirvaneUpdater::InserirAction(const TnChave &chave, const TnAction &acao)
{
    // The new row isn't added to menus, so another action with the same key gets a row of its own
    // and the deletions don't see either.
    InsertRegistro("DIRORAROVIVMENU", "MODULO, NOMEINTERNO, LEGENDA, RELATORIO, CATEGORIA",
                   {chave.first, chave.second, Trim(acao.Caption), GetEhRelatorio(acao), Trim(acao.Category)});
    ++inserts;
}

void TnKofaMenuMirvaneUpdater::CheckUpdateAction(TnLinha &linha, const TnAction &acao)
{
    // Set before the comparison, because a row that needs no change must escape the deletion too.
    linha.Processado = true;
    if (Trim(linha.Legenda) == Trim(acao.Caption) && Trim(linha.Categoria) == Trim(acao.Category)
        && linha.Relatorio == GetEhRelatorio(acao))
        return;
    ExecutarSQLDireto("update DIRORAROVIVMENU set LEGENDA = :pLegenda, CATEGORIA = :pCategoria, RELATORIO = :pRelatorio where ID = :pID",
                      {Trim(acao.Caption), Trim(acao.Category), GetEhRelatorio(acao), linha.Id});
    ++updates;
}

void TnKofaMenuMirvaneUpdater::ProcessarExclusoes()
{
    for (const auto &[chave, linha] : menus)
        if (!linha.Processado) {
            LimpaRegistro("DIRORAROVIVMENU", "ID = :ID", {linha.Id});
            // The values are those read at the start of the run, in the order ID, module, name,
            // caption, category.
            excluidos << QStringList{QString::number(linha.Id), chave.first, chave.second, linha.Legenda, linha.Categoria}.join(";");
        }
}
