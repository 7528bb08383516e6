/*
 * Loads the accounts of the members of one group into a grid and writes the changed ones back in
 * one transaction. Each account sits in two columns, shown and stored, and the difference between
 * them drives the rest: ValidarLinha sets the mark from it before a row is posted, GravarLinha
 * updates the columns that differ, and Igualar copies one side over the other once the rows are
 * saved or cancelled.
 */
#include "nFprDPConfigurarGrupoPessoa_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace realtymenuDPGrade_U;

namespace nFprDPConfigurarGrupoPessoa_U {
namespace {

/// Each account as it is shown, and as it is stored. Both have the name of their column.
constexpr std::pair<const char *, const char *> Contas[] = {{"CodigoConta", "CodigoContaDB"}, {"ContaCtb", "ContaCtbDB"}};

}

void TnFprDPConfigurarGrupoPessoa::DataModuleCreate()
{
    TnDPGradeEditavel::DataModuleCreate();
    ActionCancelar = true;
    MostrarParams = "pTipoGrupoPessoa";
    Campo("pCodigoPessoaFin").InUpdate = false; // the next run is for all
    nDBGrid.ConfirmaExclusao = false;
    nDBGrid.OnKeyDown = [this](const QString &tecla) { return Tecla(tecla); };
    // The rows are the members that Executar found, so a person can neither add nor remove one
    // here.
    nCdsDados.BeforeInsert = nCdsDados.BeforeDelete = SoDaPessoa(Abort);
    nCdsDados.BeforeEdit = SoDaPessoa([this] { SetTemAlteracao(true); });
    nCdsDados.BeforePost = SoDaPessoa([this] { ValidarLinha(); });
    // BeforeEdit raises the change flag, and here it is worked out again from the marks: 12
    // changed to 13 and back to 12 leaves nothing to save.
    nCdsDados.AfterPost = nCdsDados.AfterCancel = SoDaPessoa([this] { SetTemAlteracao(TemMarcadas()); });
}

void TnFprDPConfigurarGrupoPessoa::DepoisConfigurar(TnFormulario &form)
{
    TnDPGradeEditavel::DepoisConfigurar(form);
    CriarTab("Configuração");
}

void TnFprDPConfigurarGrupoPessoa::Executar()
{
    TnDPGradeEditavel::Executar();
    const TnSemControles semControles(nCdsDados);
    Esvaziar();
    SetTemAlteracao(false);
    // Kept for GravarLinha, which must write to the group the rows were read from even if the
    // parameter is changed later.
    FTipoGrupoPessoa = Param("pTipoGrupoPessoa").AsInteger();
    const auto pessoas = ExecutarSQL("select PG.CODIGOPESSOAFIN, PE.NOME, PG.CODIGOCONTA, PG.CONTACTB from PESSOAGRUPO PG "
                                     "join PESSOAFINANCEIRO PE on PE.CODIGOPESSOAFIN = PG.CODIGOPESSOAFIN where PG.TIPOGRUPOPESSOA = :GRUPO"
                                         + FilterInterval("PG.CODIGOPESSOAFIN", Param("pCodigoPessoaFin").AsString(), true)
                                         + (Param("pOrdem").AsInteger() == orNome ? " order by PE.NOME" : " order by PG.CODIGOPESSOAFIN"),
                                     {FTipoGrupoPessoa});
    // Without an index the rows keep the order in which the query returns them.
    nCdsDados.SetIndexFieldNames({});
    pessoas->ForEach([&] {
        // A stored 0 and a null both become an empty cell.
        const auto conta = [&](int coluna) {
            return pessoas->Fields(coluna).AsInteger() > 0 ? pessoas->Fields(coluna).AsVariant() : Variant();
        };
        // Each account goes in twice, as shown and as stored, so a fresh row has no difference and
        // its mark starts at 0.
        nCdsDados.AppendRecord({pessoas->Fields(0).AsVariant(), pessoas->Fields(1).AsVariant(), conta(2), conta(2), conta(3), conta(3), 0});
    });
    nCdsDados.First();
}

void TnFprDPConfigurarGrupoPessoa::ValidarLinha()
{
    constexpr int Analitica = 2;
    // An empty or unchanged account isn't looked up, so a row whose stored account would be
    // refused can still have its ContaCtb changed. ContaCtb itself isn't checked against the
    // chart.
    if (const int64_t conta = Coluna("CodigoConta").AsInteger(); conta != 0 && Mudou(Contas[0])) {
        const Variant tipo = PegarValorCampo("FPRCONTA", "TIPOCONTA", "CODIGOCONTA = :CONTA", {conta});
        if (tipo.IsNull())
            LevantarExcecaoEFocarField("CodigoConta", "Conta não localizada!");
        if (tipo.AsInteger() != Analitica)
            LevantarExcecaoEFocarField("CodigoConta", "Conta selecionada é do tipo sintética. Verifique!");
    }
    // With 12 over 12 and 501 over 500 the mark is 1; typing 500 again makes it 0.
    Coluna("Atualizar") = std::ranges::any_of(Contas, [this](const TConta &conta) { return Mudou(conta); }) ? 1 : 0;
}

bool TnFprDPConfigurarGrupoPessoa::Mudou(const TConta &conta) const
{
    // Null reads as 0, so an empty account equals a stored 0.
    return Coluna(conta.first).AsInteger() != Coluna(conta.second).AsInteger();
}

void TnFprDPConfigurarGrupoPessoa::GravarLinha() const
{
    for (const TConta &conta : Contas) {
        if (!Mudou(conta))
            continue;
        // The stored value is part of the condition. If 500 was loaded and the database now has
        // 777, no row is hit and the exception ends the saving; the same happens when the member
        // has left the group. A change to the other account doesn't matter.
        const QString sql =
            QString("update PESSOAGRUPO set %1 = ? where CODIGOPESSOAFIN = ? and TIPOGRUPOPESSOA = ? and coalesce(%1, 0) = ?")
                .arg(QString(conta.first));
        if (ExecutarSQLDireto(sql,
                              {Coluna(conta.first).AsVariant(), Coluna("CodigoPessoaFin").AsVariant(), FTipoGrupoPessoa,
                               Coluna(conta.second).AsInteger()})
            == 0)
            throw Exception(QString("A configuração de %1 foi alterada por outra pessoa. Execute de novo.").arg(Coluna("Nome").AsString()));
    }
}

bool TnFprDPConfigurarGrupoPessoa::Tecla(const QString &tecla)
{
    if ((tecla != "Del" && tecla != "Ctrl+Del") || nCdsDados.IsEmpty())
        return false;
    // Del empties both accounts, whichever cell has the focus. It goes through Edit and Post so
    // that ValidarLinha marks the row.
    nCdsDados.Edit();
    for (const auto &conta : Contas)
        Coluna(conta.first).Clear();
    nCdsDados.Post();
    return true;
}

void TnFprDPConfigurarGrupoPessoa::Igualar(bool gravadas)
{
    const TnSemControles semControles(nCdsDados);
    std::vector<TnClientDataSet::TBookmark> marcadas; // first, since a changed row may move in the person's order
    nCdsDados.ForEach([&] {
        if (Marcada())
            marcadas.push_back(nCdsDados.GetBookmark());
    });
    nCdsDados.SaveBookmark();
    for (const auto linha : marcadas) {
        nCdsDados.GotoBookmark(linha);
        nCdsDados.Edit();
        // With 501 shown and 500 stored, true leaves 501 in both columns and false leaves 500 in
        // both. Either way the mark of 0 set below agrees with what Mudou finds.
        for (const auto &[mostrada, gravada] : Contas)
            Coluna(gravadas ? gravada : mostrada) = Coluna(gravadas ? mostrada : gravada);
        Marcar("Atualizar", 0);
    }
    nCdsDados.RestoreBookmark();
    SetTemAlteracao(false);
}

void TnFprDPConfigurarGrupoPessoa::actGravarExecute()
{
    TnDPGradeEditavel::actGravarExecute();
    // Posts a row still being edited, so that it is checked and marked before the marks are read.
    nCdsDados.CheckBrowseMode();
    Progresso().MostrarTexto("Atualizando configuração no banco de dados...");
    TnTransacao transacao;
    nCdsDados.EmTodas([&] {
        if (Marcada())
            GravarLinha();
    });
    // An exception in a row skips both the commit and Igualar, so the marks and the typed accounts
    // remain for another try.
    transacao.Commit();
    Igualar(true);
}

void TnFprDPConfigurarGrupoPessoa::actCancelarExecute()
{
    TnDPGradeEditavel::actCancelarExecute();
    // Drops the edit in progress first; Igualar then takes back the rows that were already posted.
    nCdsDados.Cancel();
    Igualar(false);
}

N_CLASSE(TnFprDPConfigurarGrupoPessoa);

}
