/*
 * Records which months of a company's fixed assets were posted, one row for each establishment and
 * month, and answers questions about them. The questions walk a copy in memory ordered by
 * establishment and date, and its cursor stays where they stop, which is what ValorCampo reads.
 * Changes drop that copy before they write. The company must be set first, since it starts as 0.
 */
#include "nUtilControleContabilizacaoPat.h"
#include "nDateUtil.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nUtilControleContabilizacaoPat {

namespace {
constexpr char Tabela[] = "PATPERIODOCONTABILIZADO";
const QString DoEstab = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";
}

TnControleContabilizacaoPat &ControleContabilizacaoPat() { return TnSingleton<TnControleContabilizacaoPat>::GetInstance(); }

void TnControleContabilizacaoPat::SetCodigoEmpresa(int64_t codigo)
{
    // Setting the same company again keeps the loaded rows.
    if (std::exchange(empresa, codigo) != codigo)
        meses.LimparChave();
}

void TnControleContabilizacaoPat::Atualizar()
{
    if (empresa != 0)
        CarregarPeriodos();
}

// ---- questions

/// Stops on the first month that serves.
bool TnControleContabilizacaoPat::Procurar(int64_t codigoEstab, const std::function<bool(TDateTime)> &serve)
{
    meses.Carregar(empresa, EhCloud());
    // References to the fields, not their values: they follow the cursor as the loop moves it.
    const TField &estab = meses["CODIGOESTAB"], &inicio = meses["DATAINICIAL"];
    for (meses.First(); !meses.Eof(); meses.Next())
        if ((codigoEstab == 0 || estab.AsInteger() == codigoEstab) && serve(StartOfTheMonth(inicio.AsDateTime())))
            return true;
    return false;
}

bool TnControleContabilizacaoPat::PeriodoContabilizado(int64_t codigoEstab, TDateTime data)
{
    // Both sides are taken back to the first of the month, so 17 March matches the row that begins
    // on 1 March.
    return Procurar(codigoEstab, [mes = StartOfTheMonth(data)](TDateTime inicio) { return inicio == mes; });
}

bool TnControleContabilizacaoPat::PossuiContabilizacaoAposData(int64_t codigoEstab, TDateTime data)
{
    return Procurar(codigoEstab, [mes = StartOfTheMonth(data)](TDateTime inicio) { return inicio >= mes; });
}

TDateTime TnControleContabilizacaoPat::DataUltimaContabilizacao(int64_t codigoEstab)
{
    TDateTime ultima;
    // The condition refuses every month, so the walk reaches the end and the last matching row's
    // date remains. Without such a row the date stays empty.
    Procurar(codigoEstab, [&](TDateTime) {
        ultima = meses["DATAFINAL"].AsDateTime();
        return false;
    });
    return ultima;
}

Variant TnControleContabilizacaoPat::ValorCampo(const QString &coluna)
{
    if (empresa == 0)
        throw Exception("É preciso carregar a empresa antes!");
    meses.Carregar(empresa);
    return meses[coluna].AsVariant();
}

// ---- changes. However they end, the next question reads what the database has.

void TnControleContabilizacaoPat::InserirContabilizacaoPeriodo(int64_t codigoEstab, TDateTime dataInicial, TDateTime dataFinal)
{
    meses.LimparChave();
    TnTransacao transacao;
    for (const TnPeriodo &periodo : GerarDataPeriodo(dataInicial, dataFinal, nprMensal)) {
        // Widens a partial period to its whole month: one that starts on 15 January is recorded
        // from the 1st to the 31st.
        const TDateTime inicio = StartOfTheMonth(periodo.DataInicial);
        // A month already there is passed over and keeps its user and time, so overlapping periods
        // can be inserted.
        if (!PegarTemRegistro(Tabela, DoEstab + " and DATAINICIAL = :INICIO", {empresa, codigoEstab, inicio}))
            InsertRegistro(Tabela, "CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, DATAFINAL, CODIGOUSUARIO, DATAHORAUSUARIO",
                           {empresa, codigoEstab, inicio, EndOfTheMonth(inicio), nDMConexao.CodigoUsuario, Now()});
    }
    transacao.Commit();
}

void TnControleContabilizacaoPat::ExcluirContabilizacaoData(int64_t codigoEstab, TDateTime data)
{
    meses.LimparChave();
    // The day counts here: 15 March spares the row that begins on 1 March and deletes from April
    // on. Establishment 0 is compared as a number and doesn't mean any.
    LimpaRegistro(Tabela, DoEstab + " and DATAINICIAL >= :INICIO", {empresa, codigoEstab, data.Data()});
}

void TnControleContabilizacaoPat::ExcluirContabilizacoesPeriodo(int64_t codigoEstab, TDateTime dataInicial, TDateTime dataFinal)
{
    // The final date only guards against a reversed period, which deletes nothing; it doesn't
    // limit the deletion. Going back to the first of the month includes the month of dataInicial
    // itself.
    if (dataInicial.Data() <= dataFinal.Data())
        ExcluirContabilizacaoData(codigoEstab, StartOfTheMonth(dataInicial));
}

}
