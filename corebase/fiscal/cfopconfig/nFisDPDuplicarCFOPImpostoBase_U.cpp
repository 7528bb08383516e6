/*
 * Copies the tax settings of a branch's CFOPs to other branches, for whichever table and key the
 * derived class names. ValidarDado reads the parameters, asks for confirmation and stops if the
 * source or a destination already has duplicate settings. Executar then finds the destinations,
 * has Reunir build the commands for all of them, and only afterwards runs them, in two
 * transactions. The members for the current destination are set by Reunir on each round and read
 * by the methods that write the SQL, so those can't be called on their own.
 */
#include "nFisDPDuplicarCFOPImpostoBase_U.h"
#include "nConfirma.h"
#include "nDialogos.h"
#include "nFisSfuncoesCFOP_U.h"
#include "nFisSfuncoesRegimes_U.h"
#include "nUtil.h"
#include "nUtilInclusao.h"

namespace nFisDPDuplicarCFOPImpostoBase_U {

QString TnFisDPDuplicarCFOPImpostoBase::GetMsgConfirmacao() const
{
    return "Você está prestes a duplicar as configurações para apuração dos impostos. Estas alterações poderão influenciar nas apurações, "
           "contabilizações, entre outros. Lembre-se que não há como desfazer as alterações sem um Backup do banco de dados. "
           "Deseja realmente continuar?";
}

bool TnFisDPDuplicarCFOPImpostoBase::ConfirmarExecucao() { return Confirma(GetMsgConfirmacao()); }

// Needs the source codes that ValidarDado stores. The condition selects the source when looking
// for duplicates and is negated in Executar to keep the source out of the destinations.
QString TnFisDPDuplicarCFOPImpostoBase::Origem() const
{
    return QString("(CODIGOEMPRESA = %1 and CODIGOESTAB = %2)").arg(FCodigoEmpresa).arg(FCodigoEstab);
}

// The second filter is appended as it comes, so it has to bring its own connective. The
// parentheses hold the two together beside the "or" and "and" of the callers.
QString TnFisDPDuplicarCFOPImpostoBase::Escolhidos() const
{
    return '(' + FilterInterval("CODIGOEMPRESA", Param("pCodEmpresaDest").AsString())
        + FiltroInclusion("CODIGOESTAB", Param("pCodEstabDest").AsString()) + ')';
}

// The codes are stored and tested at once, and zero counts as not filled in. They must be set
// before VerificarDuplicadas, which builds its query from them. Without FGerarMsg the question is
// skipped, but the search for duplicates is still made.
void TnFisDPDuplicarCFOPImpostoBase::ValidarDado()
{
    TnDMPowerParam::ValidarDado();
    FAlterarCFOPImposto = Param("pAlterarCFOPImposto").AsBoolean();
    if (!(FCodigoEmpresa = Param("pCodigoEmpresa").AsInteger()))
        throw EnParam("pCodigoEmpresa", "Código da empresa inválido!");
    if (!(FCodigoEstab = Param("pCodigoEstab").AsInteger()))
        throw EnParam("pCodigoEstab", "Código da filial inválido!");
    if (TnInclusao(Param("pCodEmpresaDest").AsString()).Vazia()) // it would mean all of them
        throw EnParam("pCodEmpresaDest", "Código da empresa inválido!");
    if (FGerarMsg && !ConfirmarExecucao())
        Abort();
    VerificarDuplicadas();
}

// Looks in the source and in the chosen destinations for keys that occur more than once. The merge
// matches rows by this key, so a repeated one would leave it unclear which row to copy or change.
// Anything found is listed and the process aborts before it writes.
void TnFisDPDuplicarCFOPImpostoBase::VerificarDuplicadas()
{
    const auto duplicadas = ExecutarSQL(
        QString("select %1 from %2 where %3 or %4 group by %1 having count(CODIGOCFOP) > 1 order by CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP")
            .arg(GetChavePrimaria().replace(';', ','), GetNomeTabela(), Origem(), Escolhidos()));
    if (duplicadas->IsEmpty())
        return;
    TnTreeNode *filial = nullptr;
    for (TnClientDataSet &linha = *duplicadas; !linha.Eof(); linha.Next()) {
        const QString titulo = QString("A empresa: %1  Filial:%2 possui configurações duplicatas!")
                                   .arg(linha["CODIGOEMPRESA"].AsString(), linha["CODIGOESTAB"].AsString());
        // Starts a node only when the branch changes, which works because the query is ordered by
        // company and branch. Two repeated CFOPs of branch 1/1 thus hang under one title.
        if (!filial || filial->Texto != titulo)
            filial = &MsgTree(ntMsgErro, titulo);
        MsgTree(ntMsgErro, "CFOP Duplicada: " + nFisSfuncoes_U::FormatarCFOP(linha["CODIGOCFOP"].AsString()), filial);
    }
    nMessageDlg(
        QString("Atenção!\r\nExistem Configurações de Naturezas duplicadas com Operações diferentes para a mesma chave Natureza/Imposto, "
                "o que pode causar divergências na apuração. \r\nPor favor, verifique as Naturezas duplicadas nas mensagens do processo, "
                "acesse o cadastro \"%1\", e efetue os devidos ajustes antes de prosseguir com a duplicação")
            .arg(GetMenuAction("act" + GetNomeClasseTelaDeCadastro())),
        mtError);
    Abort();
}

// Nothing is written until the commands for every destination are ready. An error or a
// cancellation while they are collected leaves the database as it was.
void TnFisDPDuplicarCFOPImpostoBase::Executar()
{
    TnDMPowerParam::Executar();
    FTempo = TempoInicio();
    // An earlier run leaves this on the node of its last destination.
    FItemPai = nullptr;
    if (ExecutarSQL(GetSQLCFOPImposto())->IsEmpty())
        return Erro("Naturezas não encontradas na empresa de origem.");
    // The source is excluded even when the choice covers it: from 1/1 to the whole of company 1,
    // it is the other branches that receive the rows.
    const auto destinos = ExecutarSQL(QString("select CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, APELIDOESTAB from ESTAB where not %1 and %2 "
                                              "order by CODIGOEMPRESA, CODIGOESTAB")
                                          .arg(Origem(), Escolhidos()));
    if (destinos->IsEmpty())
        return Erro("Empresa/Filial informada não existe. Processo cancelado.");

    TBlockCommand configuracoes, tabelas;
    if (!Tentar([&] { Reunir(*destinos, configuracoes, tabelas); }))
        return;
    bool tudo = true;
    // Each block has its own transaction, and &= doesn't short-circuit. The accounting tables are
    // therefore still tried when the settings fail, and neither undoes the other.
    for (TBlockCommand *bloco : {&configuracoes, &tabelas})
        tudo &= Tentar([&] { bloco->ExecutarComTransacao(); });
    MsgTree(ntMsgInformacao, "Tempo decorrido: " + TempoFinal(FTempo));
    if (tudo)
        MsgTree(ntMsgAviso, "Operação concluída!");
}

// Turns an exception into a message and a false, so the callers need no handlers of their own.
// After a cancellation the user sees that reason and the time taken, not the text of the exception
// that carried it.
bool TnFisDPDuplicarCFOPImpostoBase::Tentar(const std::function<void()> &acao)
{
    try {
        acao();
        return true;
    } catch (const std::exception &erro) {
        Erro("Problema ao duplicar as configurações. Operação cancelada! Mensagem original: "
             + (Cancelado() ? "Operação cancelada pelo usuario! Tempo decorrido: " + TempoFinal(FTempo) : MensagemDe(erro)));
        return false;
    }
}

// Goes through the destinations and adds their commands to the two blocks. It only reads from the
// database; the writing is left to Executar.
void TnFisDPDuplicarCFOPImpostoBase::Reunir(TnClientDataSet &destinos, TBlockCommand &configuracoes, TBlockCommand &tabelas)
{
    Progresso().OnCancelar = [] { return Confirma("Deseja realmente cancelar a duplicação das Configs. das CFOPs?"); };
    Progresso().ConfigurarBtnCancel(true);
    Progresso().ConfigurarProgressoTotal(destinos);
    QStringList colunas;
    // The condition is never true, so the query brings just the columns. Taking them from the
    // table lets one merge serve any table a derived class names.
    const auto estrutura = ExecutarSQL("select * from " + GetNomeTabela() + " where 1 = 0");
    for (int i = 0; i < estrutura->FieldCount(); ++i)
        colunas << estrutura->Fields(i).FieldName;

    for (; !destinos.Eof(); destinos.Next()) {
        Progresso().IncProgressoTotal();
        // LinhasDaOrigem, SqlMerge and ReunirTabelaContabil read these members, so they are set
        // before the first of those calls.
        FCodigoEmpresaDest = destinos["CODIGOEMPRESA"].AsInteger();
        FCodigoEstabDest = destinos["CODIGOESTAB"].AsInteger();
        FNomeEstabDest = destinos["NOMEESTAB"].AsString();
        FItemPai = &MsgTree(ntMsgInformacao,
                            FormatFloat("0000", double(FCodigoEmpresaDest)) + " - " + FNomeEstabDest + " - "
                                + destinos["APELIDOESTAB"].AsString());
        // A branch that isn't set up is reported and passed over, and the others go on.
        if (!nFisSfuncoes_U::ChecarConfiguracaoEstabFis(FCodigoEmpresaDest, FCodigoEstabDest)) {
            Erro("Estabelecimento não está configurado no Fiscal");
            continue;
        }
        // A CFOP the destination lacks is reported but doesn't hold up the rest: the merge below
        // takes only the rows whose CFOP exists there.
        for (const auto faltam = ExecutarSQL("select TAB.CODIGOCFOP " + LinhasDaOrigem(false)); !faltam->Eof(); faltam->Next())
            Erro(QString("Natureza %1 não está cadastrada. Cadastre para duplicar.").arg(faltam->Fields(0).AsString()));
        configuracoes.Add(SqlMerge(colunas));
        // A company whose branch 1 isn't among the destinations doesn't get the accounting table.
        if (FIncluirTabela == 1 && FCodigoEstabDest == 1) // it is the company's
            ReunirTabelaContabil(tabelas);
    }
}

/// Those whose CFOP the destination has, or hasn't.
QString TnFisDPDuplicarCFOPImpostoBase::LinhasDaOrigem(bool temCFOP) const
{
    // The flag only adds or drops the "not", so the two calls split the same source rows into
    // those that can be copied and those to report. GetFiltroDestino supplies the condition that
    // picks these rows.
    return Format("from CFOP CP join %s TAB on CP.CODIGOEMPRESA = TAB.CODIGOEMPRESA and CP.CODIGOESTAB = TAB.CODIGOESTAB "
                  "and CP.CODIGOCFOP = TAB.CODIGOCFOP where (%s) and %s exists (select CPD.CODIGOCFOP from CFOP CPD "
                  "where CPD.CODIGOEMPRESA = %d and CPD.CODIGOESTAB = %d and CPD.CODIGOCFOP = TAB.CODIGOCFOP)",
                  {GetNomeTabela(), GetFiltroDestino(), temCFOP ? "" : "not", FCodigoEmpresaDest, FCodigoEstabDest});
}

// Writes the merge for the current destination: rows it lacks are inserted, and rows it has are
// changed only with FAlterarCFOPImposto. Without that option the list of changes stays empty and
// existing settings are kept.
QString TnFisDPDuplicarCFOPImpostoBase::SqlMerge(const QStringList &colunas) const
{
    const QStringList chave = SepararNomes(GetChavePrimaria());
    QStringList lidas, iguais, alteradas;
    for (const QString &coluna : colunas) {
        // The codes of the destination replace those read, under the same column names. For
        // destination 2/1 the select begins with "2 CODIGOEMPRESA, 1 CODIGOESTAB", so the rows
        // match and are inserted as the destination's own.
        if (coluna == "CODIGOEMPRESA" || coluna == "CODIGOESTAB")
            lidas << QString("%1 %2").arg(coluna == "CODIGOESTAB" ? FCodigoEstabDest : FCodigoEmpresaDest).arg(coluna);
        else
            lidas << FAliasFiltro + coluna;
        // Key columns serve to match and are therefore not among those updated.
        if (InStrArray(coluna, chave))
            iguais << QString("DEST.%1 = ORIGEM.%1").arg(coluna);
        else if (FAlterarCFOPImposto)
            alteradas << QString("%1 = ORIGEM.%1").arg(coluna);
    }
    // The first "ORIGEM." is in the text and the separator of the join supplies the others, so the
    // values follow the order of the columns.
    return QString("merge into %1 DEST using (select %2 %3) ORIGEM on (%4) when not matched then insert (%5) values (ORIGEM.%6)")
               .arg(GetNomeTabela(), lidas.join(", "), LinhasDaOrigem(true), iguais.join(" and "), colunas.join(", "),
                    colunas.join(", ORIGEM."))
        + TemDados(" when matched then update set ", alteradas.join(", "));
}

// Replaces the destination company's accounting table for this tax with the one of the source. The
// checks come before the first command is added, so a company gets both the delete and the insert
// or neither.
void TnFisDPDuplicarCFOPImpostoBase::ReunirTabelaContabil(TBlockCommand &tabelas)
{
    const QString doImposto = "CODIGOEMPRESA = :EMPRESA and CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO";
    const Variant origem = PegarValorCampo("TABELACTBFISIMPOSTO", "CODIGOEMPRESA, CODIGOTABCTBFIS, CODIGOTABCTBFISADICIONAL", doImposto,
                                           {FCodigoEmpresa, FCodigoImposto, FVariacaoImposto});
    // The company code is asked for only to tell whether there is a row, which the table codes
    // alone wouldn't show if they were null.
    if (origem[0].IsNull())
        return Erro("Não há Tabela Contábil na origem para duplicar.");
    const int64_t tabela = origem[1].AsInteger(), adicional = origem[2].AsInteger();
    // An additional table of 0 means there is none and isn't looked up, but the main one is
    // checked whatever its value. With 12 and 0, only 12 has to exist in the destination.
    for (const int64_t usada : {tabela, adicional})
        if ((usada != 0 || usada == tabela)
            && !PegarTemRegistro("TABELACTBFIS", "CODIGOEMPRESA = :EMPRESA and CODIGOTABCTBFIS = :TABELA", {FCodigoEmpresaDest, usada}))
            return Erro(Format("%d %s não possui a tabela contábil %d. Não foi possível duplicar tabela contábil imposto.",
                               {FCodigoEmpresaDest, FNomeEstabDest, usada}));
    // Goes ahead of the insert in the same block, so the old row is gone when the new one arrives
    // and a failure brings it back.
    tabelas.Add("delete from TABELACTBFISIMPOSTO where " + doImposto, {FCodigoEmpresaDest, FCodigoImposto, FVariacaoImposto});
    tabelas.Add(
        "insert into TABELACTBFISIMPOSTO (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS, CODIGOTABCTBFISADICIONAL) "
        "values (:EMPRESA, :IMPOSTO, :VARIACAO, :TABELA, :ADICIONAL)",
        {FCodigoEmpresaDest, FCodigoImposto, FVariacaoImposto, tabela, adicional});
}

}
