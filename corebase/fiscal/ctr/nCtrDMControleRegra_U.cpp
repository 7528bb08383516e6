/*
 * Keeps the row of variables that posting rules calculate with, one for each debit or settlement,
 * keyed by company, establishment, origin, debit and sequence. The values come from a query, from
 * a map that the caller hands over, or stay at zero. Both queries are assembled from the table,
 * key and origin names of TnTipoDebito, so a further kind of debit is mostly a matter of that
 * table. ProcurarLcto is content with a row that is already there, while CarregarLctoBD goes to
 * the database at each call.
 */
#include "nCtrDMControleRegra_U.h"
#include "nCtrSConsts.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nModuloDeControle.h"

using namespace nCtrSConsts;

namespace nCtrDMControleRegra_U {
namespace {

TnModuloDeControle<TnCtrDMControleRegra> controle("TnCtrDMControleRegra", "Controle da Contabilização no Controle de Tributos");

/// Those of the whole debit, also where a part of it is paid: rules take their share by vlrCredito / vlrDebito.
QString ColunasDoDebito(const TnTipoDebito &tipo)
{
    QString colunas = "D.VALORDEBITO vlrDebito";
    // Columns of the GPS debit table; they are named for that kind alone, so the queries on the
    // other tables don't ask for them.
    if (tipo.Tipo == tciGPS)
        colunas += ", D.VALORSEGURADO vlrGPSSegurado, D.VALOREMPRESA vlrGPSEmpresa, D.VALORTERCEIRO vlrGPSTerceiro, "
                   "D.VALORDEDUCAO vlrGPSDeducao, D.VALORCOMPENSACAOMOBRA vlrGPSCompensacaoMObra, D.VALORCOMPENSACAO vlrGPSCompensacao";
    return colunas;
}

// Takes three values in the order company, establishment, debit. For a federal debit it reads
// DEBITOFEDERAL where CHAVEDEBITOFED is the third value.
QString SQLDebito(const TnTipoDebito &tipo)
{
    return QString("select %1 from %2 D where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and %3 = :DEBITO")
        .arg(ColunasDoDebito(tipo), tipo.TabelaDebito(), tipo.CampoChave);
}

QString SQLCredito(const TnTipoDebito &tipo)
{
    QString colunas = "C.VALORCREDITO vlrCredito, " + ColunasDoDebito(tipo);
    // Payroll settlements have neither column, so naming them there would make the query fail.
    if (tipo.TemImposto())
        colunas += ", C.VALORJUROS vlrJuros, C.VALORMULTA vlrMulta";
    // Debits are numbered within the company, and one of the payroll may be settled by another establishment.
    return QString("select %1 from %2 C join %3 D on D.CODIGOEMPRESA = C.CODIGOEMPRESA and D.%4 = C.%4 "
                   "where C.CODIGOEMPRESA = :EMPRESA and C.CODIGOESTAB = :ESTAB and C.%4 = :DEBITO and C.SEQ = :SEQ")
        .arg(colunas, tipo.TabelaCredito(), tipo.TabelaDebito(), tipo.CampoChave);
}

}

TnCtrDMControleRegra &ControleRegra() { return controle.Modulo(); }
void RegistrarControleRegra() { controle.Registrar(); }

// The order of these key fields is the order in which the methods below list their key values.
// ORIGEM needs two characters for the FGTS origins "FD" and "FC".
TnCtrDMControleRegra::TnCtrDMControleRegra()
    : TnDMVariaveisRegra(
          {{"CODIGOEMPRESA", ftInteger}, {"CODIGOESTAB", ftInteger}, {"ORIGEM", ftString, 2}, {"DEBITO", ftInteger}, {"SEQ", ftInteger}},
          nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().cdsVarCtr)
{}

bool TnCtrDMControleRegra::ProcurarLcto(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq, bool carregar)
{
    // A row that is found is not read again, so after a settlement has changed somebody must call
    // CarregarLctoBD or drop the row with AtualizarLcto. With carregar false a missing row is just
    // answered with false.
    return Procurar({empresa, estab, origem, debito, seq}) || (carregar && CarregarLcto(empresa, estab, origem, debito, seq));
}

bool TnCtrDMControleRegra::CarregarLcto(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq)
{
    // "G", "FC" and "Z" are settlements too but get zeros on this path; their stored amounts
    // arrive when CarregarLctoBD is called directly or through its GPS and payroll shortcuts.
    if (QStringList{"F", "E", "M", "S"}.contains(origem))
        CarregarLctoBD(empresa, estab, origem, debito, seq);
    else
        AdicionarLcto(empresa, estab, origem, debito, seq);
    // Failure shows as an exception, not as false, so ProcurarLcto with carregar set answers true
    // whenever it returns.
    return true;
}

void TnCtrDMControleRegra::CarregarLctoValores(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq,
                                               const std::map<QString, double> &valores)
{
    Carregar({empresa, estab, origem, debito, seq}, [&] { Gravar(valores); });
}

void TnCtrDMControleRegra::CarregarLctoBD(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq)
{
    Carregar({empresa, estab, origem, debito, seq}, [&] {
        // The type is null for an unknown origin. EhOrigemDebito is false in that case, so the
        // pointer is followed in neither branch and no query runs. A debit such as origin "A" is
        // read without its sequence, although that stays part of the row's key; a settlement such
        // as "F" needs it.
        if (const TnTipoDebito *tipo = TipoDaOrigem(origem); EhOrigemDebito(origem))
            CarregarValores(SQLDebito(*tipo), {empresa, estab, debito});
        else if (tipo)
            CarregarValores(SQLCredito(*tipo), {empresa, estab, debito, seq});
    });
}

}
