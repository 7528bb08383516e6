/*
 * Lists persons with their accounts in one group, proposes an account from the chart where there
 * is none, and saves the marked rows one by one. Executar fills the grid through a second cursor
 * that skips the row check, whereas a row edited later passes ValidarLinha before it is posted,
 * and digitada decides whether the post also marks it. GravarPessoa compares the shown accounts
 * with the loaded ones to find what to write. A row that is saved leaves the grid, so those that
 * failed remain for correction.
 */
#include "zIriDPConfigurarContaContabil_U.h"
#include "nFprFuncoes_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace realtymenuDPGrade_U;

namespace zIriDPConfigurarContaContabil_U {
namespace {

// The TIPOCONTA that an account must have, both to be proposed by name and to pass ValidarLinha.
constexpr int Analitica = 2;

/// Each account as it is shown, and as it was stored. Both have the name of their column.
constexpr std::pair<const char *, const char *> Contas[] = {{"CodigoConta", "CodigoContaDB"}, {"ContaCtb", "ContaCtbDB"}};

/// A code, or the classification or alias of an account.
void DigitarConta(TField &campo, const QString &digitado)
{
    const QString texto = Trim(digitado);
    int64_t codigo = 0;
    const bool numero = std::ranges::all_of(texto, [](QChar letra) { return letra.isDigit(); });
    // Empty text also counts as all digits, so it is tested first and ends as null. 13 is taken as
    // a code, and whether it exists is checked when the row is posted; 1,03 is looked up. Text
    // that yields no number is refused.
    if (!texto.isEmpty() && !TryStrToInt(numero ? texto : nFprFuncoes_U::ProcurarConta(0, texto), codigo))
        throw Exception("Conta não localizada!");
    campo = codigo != 0 ? Variant(codigo) : Variant();
}

/// By person, where the name is that of exactly one analytic account. An inner join lets the database pair them in one pass.
std::map<int64_t, int64_t> ContasPeloNome(const QString &pessoas)
{
    // The group is the person, so having count(*) = 1 drops whoever has several namesakes, and min
    // merely picks the one account left. With accounts 12 and 13 both called Bia, the person Bia
    // gets no proposal.
    const auto pares = ExecutarSQL("select PF.CODIGOPESSOAFIN, min(CO.CODIGOCONTA) from PESSOAFINANCEIRO PF join FPRCONTA CO on "
                                       + F_COLLATEBR("CO.DESCRCONTA") + " = " + F_COLLATEBR("PF.NOME") + " where CO.TIPOCONTA = :TIPO"
                                       + TemDados(" and ", pessoas) + " group by PF.CODIGOPESSOAFIN having count(*) = 1",
                                   {Analitica});
    std::map<int64_t, int64_t> contas;
    pares->ForEach([&] { contas[pares->Fields(0).AsInteger()] = pares->Fields(1).AsInteger(); });
    return contas;
}

}

void TnMobDPConfigurarContaContabil::DataModuleCreate()
{
    TnDPGradeEditavel::DataModuleCreate();
    MsgExibir = true;
    MostrarParams = "pTipoGrupoPessoa";
    Campo("pCodigoPessoaFin").InUpdate = false; // the next run is for all
    nDBGrid.ConfirmaExclusao = false;
    nDBGrid.OnDblClick = [this] { Selecionar(); };
    Coluna("CodigoConta").OnSetText = DigitarConta;
    nClientDataSet.BeforeInsert = SoDaPessoa(Abort);
    // digitada belongs to one edit: BeforeEdit lowers it and a change of either account raises it.
    for (const auto &[conta, gravada] : Contas)
        Coluna(conta).OnChange = [this](TField &) { digitada = true; };
    nClientDataSet.BeforeEdit = [this](TnClientDataSet &) { digitada = false; };
    nClientDataSet.AfterEdit = SoDaPessoa([this] { SetTemAlteracao(true); });
    // Not wrapped in SoDaPessoa, so the check also runs for the rows that SelecionarTodos marks.
    // ValidarLinha comes first: a refused account throws before the row can be marked.
    nClientDataSet.BeforePost = [this](TnClientDataSet &) {
        ValidarLinha();
        if (std::exchange(digitada, false)) // whoever types an account means it
            Coluna("Selecionar") = 1;
    };
    // Deleting a row only takes the person off this list, but it may have been the last marked
    // one, so the flag is worked out again here too.
    nClientDataSet.AfterPost = nClientDataSet.AfterCancel = nClientDataSet.AfterDelete =
        SoDaPessoa([this] { SetTemAlteracao(TemMarcadas()); });
}

void TnMobDPConfigurarContaContabil::DepoisConfigurar(TnFormulario &form)
{
    TnDPGradeEditavel::DepoisConfigurar(form);
    CriarTab("Configuração");
    form.CriarToolButton("Selecionar", "Selecionar", "Ctrl+Enter", [this] { Selecionar(); }, "gravar");
    form.CriarToolButton("Selecionar todos.", "Selecionar todos.", "Ctrl+Ins", [this] { SelecionarTodos(); });
}

void TnMobDPConfigurarContaContabil::Executar()
{
    TnDPGradeEditavel::Executar();
    const TnSemControles semControles(nClientDataSet);
    Esvaziar();
    SetTemAlteracao(false);
    // Kept for GravarPessoa, so that the rows are saved into the group they were loaded for.
    FTipoGrupoPessoa = Param("pTipoGrupoPessoa").AsInteger();
    const bool mesmaConta = Param("pUsarMesmaConta").AsBoolean();
    const QString escolhidas = FilterInterval("PF.CODIGOPESSOAFIN", Param("pCodigoPessoaFin").AsString());

    Progresso().MostrarTexto("Carregando Informações do Banco de Dados, Aguarde...");
    const std::map<int64_t, int64_t> contas = ContasPeloNome(escolhidas);
    // The group is part of the join condition; in the where clause it would drop the persons who
    // aren't members yet. nullif makes a stored 0 count as no account, so that it can get a
    // proposal.
    const auto pessoas =
        ExecutarSQL("select PF.CODIGOPESSOAFIN, PF.NOME, nullif(PG.CODIGOCONTA, 0), nullif(PG.CONTACTB, 0) from PESSOAFINANCEIRO PF "
                    "left join PESSOAGRUPO PG on PG.CODIGOPESSOAFIN = PF.CODIGOPESSOAFIN and PG.TIPOGRUPOPESSOA = :GRUPO"
                        + TemDados(" where ", escolhidas),
                    {FTipoGrupoPessoa});
    Progresso().ConfigurarProgressoTotal(*pessoas);
    TnClientDataSet linhas; // the same rows, without the check of their accounts
    // The handlers stay with nClientDataSet. Its BeforeInsert would abort these rows, and its
    // BeforePost would check each account.
    linhas.CloneCursor(nClientDataSet);
    pessoas->ForEach([&] {
        const TField &codigo = pessoas->Fields(0), &nome = pessoas->Fields(1);
        Progresso().IncProgressoTotal("Exibindo Pessoa " + codigo.AsString() + u' ' + nome.AsString());
        const auto achada = contas.find(codigo.AsInteger());
        const Variant conta = achada == contas.end() ? Variant() : Variant(achada->second);
        // What a person has already isn't proposed anew.
        const auto gravada = [&](int coluna, const Variant &proposta) {
            return pessoas->Fields(coluna).IsNull() ? proposta : pessoas->Fields(coluna).AsVariant();
        };
        const Variant contabil = gravada(3, conta);
        // The proposal always serves ContaCtb, but CodigoConta only when the same account is
        // wanted for both. The last two values are what was really stored: for Zélia, with 11
        // proposed and nothing stored, the difference makes GravarPessoa write 11.
        linhas.AppendRecord({codigo.AsVariant(), nome.AsVariant(), gravada(2, mesmaConta ? conta : Variant()), contabil, contabil, 0,
                             pessoas->Fields(2).AsVariant(), pessoas->Fields(3).AsVariant()});
    });
    // Sorts by the copy of ContaCtb, so a row doesn't move when the account itself is edited.
    // Persons without one come first.
    nClientDataSet.SetIndexFieldNames("ContaCtbBkp;NomePessoa;CodigoPessoaFin");
    nClientDataSet.First();
}

void TnMobDPConfigurarContaContabil::ValidarLinha() const
{
    const TField &codigo = Coluna("CodigoConta");
    // While all rows are being marked, an empty account passes, since a person may have just an
    // accounting account. In a single edit it is looked up as 0 and refused.
    if (nClientDataSet.ControlsDisabled() && codigo.IsNull())
        return;
    const Variant conta = PegarValorCampo("FPRCONTA", "CODIGOCONTA, TIPOCONTA", "CODIGOCONTA = :CONTA", {codigo.AsInteger()});
    if (conta[0].IsNull())
        throw Exception("Conta não localizada!");
    if (conta[1].AsInteger() != Analitica)
        throw Exception("Conta inválida!\n\rA conta informada deve ser do tipo analítica!");
}

void TnMobDPConfigurarContaContabil::Selecionar()
{
    if (nClientDataSet.IsEmpty())
        return;
    // A row whose account was just typed may still be in edit. Were the flag left up, BeforePost
    // would set the mark to 1 again and the row couldn't be unmarked.
    digitada = false;
    Marcar("Selecionar", Marcada() ? 0 : 1);
}

void TnMobDPConfigurarContaContabil::SelecionarTodos()
{
    nClientDataSet.CheckBrowseMode();
    const TnSemControles semControles(nClientDataSet);
    bool falta = false;
    // One unmarked row is enough to make this a run that marks; only when all are marked does it
    // unmark them.
    nClientDataSet.ForEach([&] { falta = falta || !Marcada(); });
    QStringList recusadas;
    nClientDataSet.ForEach([&] {
        // Skips rows that are already as wanted. With marks 1, 0, 1 only the second is toggled;
        // with 1, 1, 1 each one is.
        if (Marcada() == falta)
            return;
        try {
            // A refused row is noted and the others go on; the names are reported together at the
            // end.
            Selecionar();
        } catch (const Exception &erro) {
            recusadas << QString("%1 - %2: %3").arg(Coluna("CodigoPessoaFin").AsString(), Coluna("NomePessoa").AsString(), erro.Message());
        }
    });
    SetTemAlteracao(TemMarcadas());
    if (!recusadas.isEmpty())
        throw Exception("Estas pessoas não foram marcadas:\n" + recusadas.join(u'\n'));
}

void TnMobDPConfigurarContaContabil::GravarPessoa() const
{
    const VariantList pessoa{Coluna("CodigoPessoaFin").AsVariant(), FTipoGrupoPessoa};
    QStringList mudancas;
    VariantList novos, gravados;
    bool tinha = false;
    for (const auto &[conta, gravada] : Contas) {
        const int64_t antes = Coluna(gravada).AsInteger();
        // Remembers whether the person had an account in the group when the grid was loaded, which
        // decides below between joining and a conflict.
        tinha = tinha || antes != 0;
        if (Coluna(conta).AsInteger() == antes)
            continue;
        mudancas << QString(conta);
        // An emptied CodigoConta is written as 0, an emptied ContaCtb as null.
        novos.push_back(std::string_view(conta) == "CodigoConta" ? Variant(Coluna(conta).AsInteger()) : Coluna(conta).AsVariant());
        gravados.push_back(antes);
    }
    if (mudancas.isEmpty())
        return; // nor does who has no account join the group
    const bool noGrupo = PegarTemRegistro("PESSOAGRUPO", "CODIGOPESSOAFIN = ? and TIPOGRUPOPESSOA = ?", pessoa);
    // Who isn't in the group and had no account there joins it now. Who had one but is no longer
    // there was removed meanwhile, and falls through to the exception below.
    if (!noGrupo && !tinha) {
        InsertRegistro("PESSOAGRUPO", "CODIGOPESSOAFIN, TIPOGRUPOPESSOA, CODIGOCONTA, CONTACTB, LCTOSYS",
                       {pessoa[0], pessoa[1], Coluna("CodigoConta").AsInteger(), Coluna("ContaCtb").AsVariant(), "0"});
        return;
    }
    // Only what was changed, and only what still is as it was shown.
    novos.insert(novos.end(), pessoa.begin(), pessoa.end());
    // The values must follow the question marks: new accounts, person, group, old accounts. With
    // both changed that is two, then person and group, then two for the coalesce comparisons,
    // where a null in the table counts as 0.
    novos.insert(novos.end(), gravados.begin(), gravados.end());
    if (!noGrupo
        || ExecutarSQLDireto("update PESSOAGRUPO set " + mudancas.join(" = ?, ") + " = ? where CODIGOPESSOAFIN = ? and TIPOGRUPOPESSOA = ?"
                                 + " and coalesce(" + mudancas.join(", 0) = ? and coalesce(") + ", 0) = ?",
                             novos)
            == 0)
        throw Exception("a configuração foi alterada por outra pessoa. Execute de novo.");
}

void TnMobDPConfigurarContaContabil::actGravarExecute()
{
    TnDPGradeEditavel::actGravarExecute();
    // Posts the row being edited, so that its check and its mark are done before the marked rows
    // are looked for.
    nClientDataSet.CheckBrowseMode();
    const TnSemControles semControles(nClientDataSet);
    const int posicao = nClientDataSet.RecNo();
    for (int linha = 1; linha <= nClientDataSet.RecordCount(); ++linha) {
        nClientDataSet.SetRecNo(linha);
        if (!Marcada())
            continue;
        try {
            GravarPessoa();
            nClientDataSet.Delete();
            // The next row moves into the place of the deleted one, so the same number is visited
            // again. Of three marked rows, saving the first leaves two and the loop goes on with
            // row 1. A failed row isn't deleted, so the count moves past it.
            --linha;
        } catch (const Exception &erro) {
            Msg(ntMsgErro,
                QString("Pessoa %1 - %2: %3").arg(Coluna("CodigoPessoaFin").AsString(), Coluna("NomePessoa").AsString(), erro.Message()));
        }
    }
    if (!Mensagens.TemErro())
        Msg(ntMsgConfirmacao, "Processo Finalizado com Sucesso.");
    // Enough rows may have left that the old position no longer exists; then the first row is
    // taken.
    posicao > 0 && posicao <= nClientDataSet.RecordCount() ? nClientDataSet.SetRecNo(posicao) : nClientDataSet.First();
    SetTemAlteracao(TemMarcadas());
}

N_CLASSE(TnMobDPConfigurarContaContabil);

}
