/*
 * Tries to delete each chosen person and lets the database refuse those still referred to.
 * References that no foreign key covers are collected beforehand and offices are excluded in the
 * statement itself. Two confirmations come first, and a summary closes the run.
 */
#include "realtymenuDPExcluirPessoa_U.h"
#include "nDialogos.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace realtymenuDPExcluirPessoa_U {
namespace {

/// Persons that are named where no foreign key keeps them, as in columns where 0 is nobody.
std::set<int64_t> CitadasSemChave()
{
    std::set<int64_t> pessoas;
    for (const auto &[tabela, coluna] : {std::pair{"PLACAMOVIMENTO", "CODIGOPESSOAFIN"},
                                         {"REMESSADET", "CODIGOPESSOAFIN"},
                                         {"REMESSADET", "CODIGOPESSOATITULAR"},
                                         {"CAIXA", "CODIGOCLIENTE"},
                                         {"CONTATO", "CODIGOCLIENTE"}}) {
        const auto citadas = ExecutarSQL(QString("select distinct %1 from %2").arg(coluna, tabela));
        citadas->ForEach([&] { pessoas.insert(citadas->Fields(0).AsInteger()); });
    }
    return pessoas;
}

}

void TnMobDPExcluirPessoa::DepoisConfigurar(TnFormulario &form)
{
    MsgTreeExibir = true;
    TnDMPowerParam::DepoisConfigurar(form);
}

void TnMobDPExcluirPessoa::Executar()
{
    TnDMPowerParam::Executar();
    // An empty choice means everybody, which the first question has to make plain.
    const QString todas = Param("pCodigoPessoaFIN").AsString().trimmed().isEmpty()
        ? "\n\nNenhuma foi informada: serão excluídas TODAS as pessoas sem movimento."
        : "";
    // Only the first button, Sim, goes on; any other answer to either question ends before
    // anything is deleted.
    for (const QString &pergunta : QStringList{"Deseja realmente efetuar o processo de exclusão de pessoas?" + todas,
                                               "Atenção ! Este processo é irreversível. Continuar?"})
        if (nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}, 1) != 0)
            return;

    // An empty filter drops the where clause, so every person is tried.
    const QString escolhidas = FilterInterval("CODIGOPESSOAFIN", Param("pCodigoPessoaFIN").AsString());
    const auto pessoas =
        ExecutarSQL("select CODIGOPESSOAFIN from PESSOAFINANCEIRO" + (escolhidas.isEmpty() ? QString() : " where " + escolhidas));
    // An office has the code of its person, whether it names it or not.
    TnSQLPreparado excluir = nDMConexao.Preparar(
        "delete from PESSOAFINANCEIRO where CODIGOPESSOAFIN = :PESSOA and not exists (select 1 from ESCRITORIO where CODIGOESCRIT = :PESSOA)");
    // Read once before the loop, as it scans whole tables.
    const std::set<int64_t> citadas = CitadasSemChave();
    int64_t excluidas = 0;
    Progresso().ConfigurarProgressoTotal(*pessoas, "Excluindo Pessoas Sem Movimento...");
    pessoas->ForEach([&] {
        // Caught per person, so one refusal doesn't stop the others.
        try {
            // Adds the rows really deleted: 0 for a person who is an office, which raises no
            // error.
            if (const int64_t pessoa = pessoas->Fields(0).AsInteger(); !citadas.contains(pessoa))
                excluidas += excluir.Params({pessoa}).Executar();
        } catch (const EDatabaseError &) {
            // something refers to the person: it stays
        }
        // Outside the try, so persons who stay are counted in the progress too.
        Progresso().IncProgressoTotal();
    });
    AtualizarDM("TnMobDCPESSOA");
    // With 10 selected, 2 of them cited and 1 refused by a key, the messages say 10, 7 and 3. The
    // rest refers to the selection, not to the whole table.
    MsgTree(ntMsgInformacao, QString("Total de pessoas selecionadas para exclusão: %1").arg(pessoas->RecordCount()));
    MsgTree(ntMsgConfirmacao, QString("Total de pessoas excluídas: %1").arg(excluidas));
    MsgTree(ntMsgConfirmacao, QString("Total de pessoas restantes: %1").arg(pessoas->RecordCount() - excluidas));
}

N_CLASSE(TnMobDPExcluirPessoa);

}
