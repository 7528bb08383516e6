/*
 * Turns the reference of a payroll event into text with its unit, such as "%" or "Dias". The
 * methods that take a contract go through Descrever, which finds the event and has LoadContrato
 * find the contract and its union for one company and date. nFpaSFuncoes_U then writes the text
 * and Completar adjusts its unit, except for an annuity in GetReferEventEx. Rows and positions
 * stay in the cursors between calls, so the helpers that read fields rely on Descrever having run
 * before.
 */
#include "fpaOMascEvento_U.h"
#include "nDateUtil.h"
#include "nFpaSFuncoes_U.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nUtilFpa::TnReferenciaEvento;

namespace fpaOMascEvento_U {
namespace {

constexpr int Anuidade = 9, QuebraDeCaixa = 11; // procedures

constexpr const char *SQLEventos = "select CODIGOEVENTO, CODIGOPROCED, CODIGOESTRUT, REFEREVENTO from EVENTO order by 1";
constexpr const char *SQLAnuidades = "SELECT CODIGOANUIDADE, TIPOANUIDADE FROM ANUIDADE ORDER BY 1, 2";
// The left join keeps a contract without an annuity history that has begun by the date. Its
// TIPOANUIDADE is then null, which sends PegarDescricaoTipoAnuidade to the company or the union.
constexpr const char *SQLContratos =
    "select F.CODIGOFUNCCONTR, T.PROPORCCALCULO13DIA, T.PROPORCCALCULOFERIASDIA, C.ANUIDADETEMPOSERVICO, C.CODIGOANUIDADE, H.TIPOANUIDADE "
    "from FUNCCONTRATO F join TIPOCONTRATO T on T.CODIGOTIPOCONTR = F.CODIGOTIPOCONTR "
    "join CFGEMPRESAFPA C on C.CODIGOEMPRESA = F.CODIGOEMPRESA "
    "left join FUNCHISTANUIDADE H on H.CODIGOEMPRESA = F.CODIGOEMPRESA and H.CODIGOFUNCCONTR = F.CODIGOFUNCCONTR and H.DATAINICIO = "
    "(select max(U.DATAINICIO) from FUNCHISTANUIDADE U where U.CODIGOEMPRESA = F.CODIGOEMPRESA and U.CODIGOFUNCCONTR = F.CODIGOFUNCCONTR "
    "and U.DATAINICIO <= :pData) "
    "where F.CODIGOEMPRESA = :pCodigoEmpresa order by 1";

/// How the union charges each of its contributions, by CONTRIBSIND from 1.
constexpr const char *Contribuicoes[] = {"TIPOCSIND", "TIPOTAXAASS", "TIPOCUSTEIOCONF", "TIPOMSIND"};

// One row for each contract with the union entry that is the latest by the date. The place of a
// name in Contribuicoes is its CONTRIBSIND, so reordering that list would mix up the
// contributions. The max around TIPOCONTRIB makes sure that each subquery yields a single value.
QString SQLSindicatos()
{
    QString colunas;
    for (int tipo = 1; const char *coluna : Contribuicoes)
        colunas += QString(", (select max(N.TIPOCONTRIB) from SINDCONTRIB N where N.CODIGOSIND = S.CODIGOSIND and N.CONTRIBSIND = %1 "
                           "and N.DATAINICIAL = (select max(U.DATAINICIAL) from SINDCONTRIB U where U.CODIGOSIND = S.CODIGOSIND "
                           "and U.CONTRIBSIND = %1 and U.DATAINICIAL <= :pData)) %2")
                       .arg(tipo++)
                       .arg(coluna);
    return "select S.CODIGOFUNCCONTR, V.TIPOQUEBRACAIXA, V.ANUIDADETEMPOSERVICO, V.CODIGOANUIDADE" + colunas
        + " from FUNCSINDICATO S left join SINDCONVENCAO V on V.CODIGOSIND = S.CODIGOSIND and V.DATAINICIAL = "
          "(select max(U.DATAINICIAL) from SINDCONVENCAO U where U.CODIGOSIND = S.CODIGOSIND and U.DATAINICIAL <= :pData) "
          "where S.CODIGOEMPRESA = :pCodigoEmpresa and S.DATAINICIAL = (select max(U.DATAINICIAL) from FUNCSINDICATO U "
          "where U.CODIGOEMPRESA = S.CODIGOEMPRESA and U.CODIGOFUNCCONTR = S.CODIGOFUNCCONTR and U.DATAINICIAL <= :pData) order by 1";
}

}

void TfpaOMascEvento::TnCursor::Ler(const QString &sql, const VariantList &valores)
{
    // The old position means nothing in the new rows. Cleared first, it can't be taken for a hit
    // if the query fails.
    achou = false;
    CarregarSQL(linhas, sql, valores);
}

bool TfpaOMascEvento::TnCursor::Procurar(int64_t codigo)
{
    // Searches only if the current row isn't the wanted one already, which makes repeated calls
    // for the same code cheap. The code must therefore be the first column of each query.
    return achou = (achou && linhas->Fields(0).AsInteger() == codigo) || linhas->FindKey({codigo});
}

int64_t TfpaOMascEvento::GetCodigoEmpresa()
{
    // The variable is read only while empresa is 0; afterwards the number is kept even if the
    // variable changes. It goes back to 0 before the exception, so that the next call tries again.
    if (!empresa && !TryStrToInt(ExternalVar("gCodigoEmpresa"), empresa)) {
        empresa = 0;
        throw Exception("É necessário inicializar a ExternalVar(''gCodigoEmpresa'')");
    }
    return empresa;
}

void TfpaOMascEvento::LoadContrato(int64_t contrato)
{
    const std::pair pedido{GetCodigoEmpresa(), contrato};
    if (atual == pedido && lido == Compet.Data())
        return;
    // Also true on the first call and when the date changes, because the rows hold for one company
    // and one date. Going from contract 10 to 11 within these just searches the rows that are
    // there.
    const bool outraEmpresa = !atual || atual->first != empresa || lido != Compet.Data();
    // Stays empty until the end, so if a query throws, the next call reads everything again
    // instead of returning early.
    atual.reset();
    lido = Compet.Data();
    if (outraEmpresa)
        sindicatos.Ler(SQLSindicatos(), {Compet.Data(), empresa});
    sindicatos.Procurar(contrato);
    // One that isn't there may have been entered meanwhile.
    if (outraEmpresa || (!contratos.Procurar(contrato) && contrato))
        contratos.Ler(SQLContratos, {lido, empresa});
    // Needed after a new read. If the search above has already found the contract, this costs just
    // a comparison.
    contratos.Procurar(contrato);
    atual = pedido;
}

TnReferenciaEvento TfpaOMascEvento::Descrever(int64_t contrato, int64_t evento, double valor, bool complemento)
{
    // Events are read once and serve for all companies and dates.
    if (!eventos.Aberto())
        eventos.Ler(SQLEventos);
    eventos.Procurar(evento);
    LoadContrato(contrato);
    return {.CodigoProced = eventos["CODIGOPROCED"].AsInteger(),
            .TipoQuebraCaixa = int(sindicatos["TIPOQUEBRACAIXA"].AsInteger()),
            .Referencia = valor,
            .Estrutura = eventos["CODIGOESTRUT"].AsString(),
            .ReferEvento = eventos["REFEREVENTO"].AsString(),
            .Horas = "1",
            .HoraCent = ExternalVar("gHoraCent"),
            .ArrendCentHora = VarToIntDef(ExternalVar("gArrendCentHora")) == 1,
            .Complemento = complemento,
            .ProporcCalculo13Dia = contratos["PROPORCCALCULO13DIA"].AsString(),
            .ProporcCalculoFeriasDia = contratos["PROPORCCALCULOFERIASDIA"].AsString()};
}

// The contract's own history comes first, then the company's annuity, then the union's. Both
// queries give their columns the same names, so one name serves for either.
QString TfpaOMascEvento::PegarDescricaoTipoAnuidade(const QString &estrutura)
{
    Variant tipo = contratos["TIPOANUIDADE"];
    if (tipo.IsNull()) {
        const char *coluna = estrutura.endsWith("06") ? "ANUIDADETEMPOSERVICO" : "CODIGOANUIDADE";
        const int64_t daEmpresa = contratos[coluna].AsInteger();
        if (!anuidades.Aberto())
            anuidades.Ler(SQLAnuidades);
        // With 0 at the company and 7 at the union, annuity 7 is looked up.
        anuidades.Procurar(daEmpresa ? daEmpresa : sindicatos[coluna].AsInteger());
        tipo = anuidades["TIPOANUIDADE"];
    }
    return tipo.AsInteger() == 1 ? " %" : "";
}

QString TfpaOMascEvento::GetComplementoFefer(const QString &estrutura, double referencia) const
{
    // Contributions count from 1 and the array from 0; a 0 means that the structure is no such
    // contribution.
    const int contribuicao = nFpaSFuncoes_U::ContribuicaoSindicalDe(estrutura);
    const int64_t tipo = contribuicao ? sindicatos[Contribuicoes[contribuicao - 1]].AsInteger() : 0;
    // Type 2 gives " Dia" for exactly 1 and " Dias" for other values, also for 0 or 0.5.
    return tipo == 1 ? " %" : tipo != 2 ? "" : referencia == 1 ? " Dia" : " Dias";
}

QString TfpaOMascEvento::Completar(const QString &texto, const TnReferenciaEvento &evento) const
{
    const QString completo = evento.Complemento ? texto + GetComplementoFefer(evento.Estrutura, evento.Referencia) : texto;
    const qsizetype espaco = completo.indexOf(u' ');
    if (evento.CodigoProced != QuebraDeCaixa || espaco < 0)
        return completo;
    // Everything after the first space gives way to the union's unit: with type 2, "5 hs" becomes
    // "5 Dia". A type outside 1 to 3 yields an empty unit and leaves the number with its space.
    return completo.left(espaco + 1) + QStringList{"%", "Dia", "hs"}.value(evento.TipoQuebraCaixa - 1);
}

QString TfpaOMascEvento::GetReferEventEx(int64_t contrato, int64_t evento, double referencia, bool complemento)
{
    const TnReferenciaEvento descrito = Descrever(contrato, evento, referencia, complemento);
    // The reference of an annuity is written as money, with " %" behind it if its type is 1, and
    // skips the usual formatting.
    if (descrito.CodigoProced == Anuidade)
        return Dinheiro(referencia) + PegarDescricaoTipoAnuidade(descrito.Estrutura);
    return Completar(GetReferEvent(descrito), descrito);
}

QString TfpaOMascEvento::GetReferEventEx(int64_t codigoEmpresa, int64_t contrato, int64_t evento, double referencia, bool complemento)
{
    // Stays set for later calls without a company. LoadContrato notices the change, since atual
    // still holds the company before.
    empresa = codigoEmpresa;
    return GetReferEventEx(contrato, evento, referencia, complemento);
}

QString TfpaOMascEvento::GetReferEventExMask(int64_t contrato, int64_t evento, double referencia, bool complemento)
{
    const TnReferenciaEvento descrito = Descrever(contrato, evento, referencia, complemento);
    return Completar(GetReferEventMask(descrito), descrito);
}

// The parameter is a copy, so the caller's Mascara keeps its value.
QString TfpaOMascEvento::GetReferEvent(TnReferenciaEvento evento) { return evento.Mascara = false, nFpaSFuncoes_U::GetReferEvent(evento); }
QString TfpaOMascEvento::GetReferEventMask(TnReferenciaEvento evento)
{
    return evento.Mascara = true, nFpaSFuncoes_U::GetReferEvent(evento);
}
QString TfpaOMascEvento::GetBaseEvent(TnReferenciaEvento evento) { return evento.Mascara = false, nFpaSFuncoes_U::GetBaseEvent(evento); }
QString TfpaOMascEvento::GetBaseEventMask(TnReferenciaEvento evento) { return evento.Mascara = true, nFpaSFuncoes_U::GetBaseEvent(evento); }

/// The same for the libraries that can't link to the payroll.
class TnFpaDMReferenciaEvento : public nUtilFpa::TnDMReferenciaEvento {
public:
    QString GetReferEvent(const TnReferenciaEvento &referencia) override { return nFpaSFuncoes_U::GetReferEvent(referencia); }
    QString GetReferEventEx(int64_t empresa, int64_t contrato, int64_t evento, double referencia, bool complemento,
                            TDateTime compet) override
    {
        // With the month's end, entries that begin later in the month count too, and calls for the
        // same month share the rows already read. Without a month, today's date applies.
        mascara.Compet = compet ? EndOfTheMonth(compet).Data() : Date();
        return mascara.GetReferEventEx(empresa, contrato, evento, referencia, complemento);
    }

private:
    // Kept between calls, because a new object would have to read all its rows again.
    TfpaOMascEvento mascara;
};
N_CLASSE(TnFpaDMReferenciaEvento);

}
