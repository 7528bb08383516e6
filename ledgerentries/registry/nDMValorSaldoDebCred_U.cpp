/*
 * Fills the in-memory lists of unbalanced days, unbalanced transactions and short runs of entries.
 * The constructors create the columns, and the reading methods then copy query results into them.
 * For the differences, the company and the period have to be set before a calculation, because the
 * queries and the day check use them. A full calculation empties its list first, while the methods
 * for a single entry or transaction replace only the rows concerned.
 */
#include "nDMValorSaldoDebCred_U.h"
#include "nMontarHist.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nDMValorSaldoDebCred_U {

namespace {

// One column of an in-memory list.
struct TnColuna {
    const char *Nome;
    TnFieldType Tipo;
    const char *Caption = nullptr; ///< none: hidden
};

// Amounts get two decimals and a matching display format. Visibility is set on the field and on
// its definition alike.
void Criar(TnClientDataSet &dados, std::initializer_list<TnColuna> colunas)
{
    for (const TnColuna &coluna : colunas) {
        TField &campo = dados.AddField(coluna.Nome, coluna.Tipo, 0, coluna.Tipo == ftFMTBcd ? 2 : 0);
        campo.DisplayLabel = coluna.Caption;
        campo.Visible = campo.Definicao.Visible = coluna.Caption != nullptr;
        if (coluna.Tipo == ftFMTBcd)
            campo.DisplayFormat = "#,##0.00";
    }
    // These rows are only shown, never written back, so no log of changes is kept.
    dados.nLogChanges = false;
    dados.CreateDataSet();
}

}

TnDMValorSaldoDebCred::TnDMValorSaldoDebCred()
{
    const TnColuna data{"DATASALDO", ftDate, "Data"}, debito{"VALORDEB", ftFMTBcd, "Débito"}, credito{"VALORCRED", ftFMTBcd, "Crédito"},
        diferenca{"DIFERENCA", ftFMTBcd, "Diferença"};
    Criar(Periodo, {data, {"CODIGOESTAB", ftInteger, "Filial"}, debito, credito, diferenca});
    Criar(Transacoes, {{"CODIGOEMPRESA", ftInteger}, {"TRANSCTB", ftLargeint, "Transação"}, data, debito, credito, diferenca});
    Periodo.SetIndexFieldNames("DATASALDO;CODIGOESTAB");
    Transacoes.SetIndexFieldNames("TRANSCTB");
}

void TnDMValorSaldoDebCred::LerDias(TDateTime de, TDateTime ate)
{
    // Adds to Periodo without emptying it, so the caller first removes the old rows of these days.
    // A day with debits of 100 and credits of 80 in one branch gives a row with 20; a balanced one
    // gives none.
    CopyDataCDS(
        *ExecutarSQL("select DATASALDO, CODIGOESTAB, sum(VALORDEB) VALORDEB, sum(VALORCRED) VALORCRED, sum(VALORDEB - VALORCRED) DIFERENCA "
                     "from SALDOCTB where CODIGOEMPRESA = :EMPRESA and DATASALDO between :DE and :ATE and TIPOLANCAMENTO <> 'LF' "
                     "group by DATASALDO, CODIGOESTAB having sum(VALORDEB) <> sum(VALORCRED)",
                     {CodigoEmpresa, de, ate}),
        Periodo);
}

void TnDMValorSaldoDebCred::CalcularDiferenca()
{
    Periodo.EmptyDataSet();
    LerDias(DataInicial, DataFinal);
    Periodo.First();
}

void TnDMValorSaldoDebCred::CalcularDiferencaRecord(const TnDifLctoCtb &mudanca)
{
    // An entry moved from the 5th to the 8th changes both days. When both dates are the same, the
    // second pass deletes what the first has read, so nothing is doubled. Days outside the period
    // are skipped.
    for (const TDateTime dia : {mudanca.Antigo.Data, mudanca.Novo.Data}) {
        if (dia < DataInicial || dia > DataFinal)
            continue;
        // A day has one row for each unbalanced branch, hence the loop.
        while (Periodo.Locate("DATASALDO", dia))
            Periodo.Delete();
        LerDias(dia, dia);
    }
}

// An entry with both accounts counts on both sides and cancels itself out; one with a single
// account counts on that side only. A transaction with 100 only debited and 60 only credited shows
// 40. Its date is that of its earliest entry within the period, and entries outside the period
// aren't summed.
void TnDMValorSaldoDebCred::AbrirDiferencaTransacao()
{
    Transacoes.EmptyDataSet();
    CopyDataCDS(*ExecutarSQL("select CODIGOEMPRESA, TRANSCTB, DATASALDO, VALORDEB, VALORCRED, VALORDEB - VALORCRED DIFERENCA from ("
                             "select CODIGOEMPRESA, TRANSCTB, min(DATALCTOCTB) DATASALDO, "
                             "sum(case when CONTACTBDEB is null then 0 else VALORLCTOCTB end) VALORDEB, "
                             "sum(case when CONTACTBCRED is null then 0 else VALORLCTOCTB end) VALORCRED from LCTOCTB "
                             "where CODIGOEMPRESA = :EMPRESA and DATALCTOCTB between :DE and :ATE group by CODIGOEMPRESA, TRANSCTB) T "
                             "where VALORDEB <> VALORCRED",
                             {CodigoEmpresa, DataInicial, DataFinal}),
                Transacoes);
    Transacoes.First();
}

void TnDMValorSaldoDebCred::AtualizarTransacao(int64_t transacao, TDateTime data, double debito, double credito)
{
    // The old row always goes; a new one follows only if a difference is left.
    if (Transacoes.Locate("TRANSCTB", transacao))
        Transacoes.Delete();
    // Rounded before the comparison, or the tiny remainder of floating-point sums would list a
    // balanced transaction.
    if (const double diferenca = RoundValor(debito - credito); diferenca != 0)
        Transacoes.AppendRecord({CodigoEmpresa, transacao, data, debito, credito, diferenca});
}

TnListaLctoCtb::TnListaLctoCtb()
{
    Criar(*this,
          {{"CODIGOEMPRESA", ftInteger},
           {"CODIGOUSUARIO", ftInteger},
           {"CHAVELCTOCTB", ftLargeint, "Sequência"},
           {"TRANSCTB", ftLargeint, "Transação"},
           {"TIPOLANCAMENTO", ftString, "Tipo do Lançamento"},
           {"CODIGOESTAB", ftInteger, "Filial"},
           {"DATALCTOCTB", ftDate, "Data"},
           {"CONTACTBDEB", ftLargeint, "Debite"},
           {"CONTACTBCRED", ftLargeint, "Credite"},
           {"VALORLCTOCTB", ftFMTBcd, "Valor"},
           {"CODIGOHISTCTB", ftInteger},
           {"COMPLHIST", ftString},
           {"CODIGOORIGLCTOCTB", ftString, "Origem Lançamento"},
           {"HISTORICO", ftString, "Histórico"},
           {"DESCRHISTCTB", ftString}});
    // The column shows the names, while the rows keep the codes LN, LS and LF.
    FieldByName("TIPOLANCAMENTO").Definicao.NomesValores = {{"Normal", "LN"}, {"Societário", "LS"}, {"Fiscal", "LF"}};
}

// The left join keeps entries that have no standard history. The condition goes into the SQL as
// text, so values belong in its parameters.
QString TnListaLctoCtb::Consulta(const QString &condicao)
{
    return "select L.CODIGOEMPRESA, L.CODIGOUSUARIO, L.CHAVELCTOCTB, L.TRANSCTB, L.TIPOLANCAMENTO, L.CODIGOESTAB, L.DATALCTOCTB, L.CONTACTBDEB, "
           "L.CONTACTBCRED, L.VALORLCTOCTB, L.CODIGOHISTCTB, L.COMPLHIST, L.CODIGOORIGLCTOCTB, H.DESCRHISTCTB "
           "from LCTOCTB L left join HISTORICOCTB H on L.CODIGOHISTCTB = H.CODIGOHISTCTB where "
        + condicao;
}

void TnListaLctoCtb::Carregar(const QString &condicao, const VariantList &valores)
{
    // Read before the list is emptied: if the query fails, the old rows are still there.
    const auto lidos = ExecutarSQL(Consulta(condicao), valores);
    EmptyDataSet();
    // The origins come from a table, so their names are read again on each load.
    auto &origens = FieldByName("CODIGOORIGLCTOCTB").Definicao.NomesValores;
    origens.clear();
    for (const auto nomes = ExecutarSQL("select DESCRORIGLCTOCTB, CODIGOORIGLCTOCTB from ORIGEMLCTOCTB"); !nomes->Eof(); nomes->Next())
        origens.emplace_back(nomes->Fields(0).AsString(), nomes->Fields(1).AsString());
    for (; !lidos->Eof(); lidos->Next()) {
        Append();
        SincronizeDataSetValues(*lidos, *this);
        // The query has no HISTORICO; it is put together here from the standard description and
        // the entry's own complement.
        FieldByName("HISTORICO") = MontarHist((*lidos)["DESCRHISTCTB"].AsString(), (*lidos)["COMPLHIST"].AsString());
        Post();
    }
    First();
}

void TnDMLancamentoProgramado::Atualizar(int64_t empresa, int64_t programado, TDateTime data)
{
    Carregar("L.CODIGOEMPRESA = :EMPRESA and L.CODIGOLCTOPROG = :PROGRAMADO and L.DATALCTOCTB = :DIA order by L.CHAVELCTOCTB",
             {empresa, programado, data});
}

}
