/*
 * Compares the balances that a statement gives with those that follow from the stored balance and
 * the stored lines of the account. ProcessarSaldos works out the missing side, lets
 * AtualizarSaldoBanco write the stored balance where needed, and only then checks, because the
 * check reads that row. Amounts go through RoundValor before they are compared. A difference
 * raises an exception.
 */
#include "nCtbDPImportExtratoConciliacao_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nCtbDPImportExtratoConciliacao_U {

namespace {

constexpr auto DaConta = "CODIGOCONTABANCARIA = ?";
QString Texto(double valor) { return FormatFloat("###,###,##0.00", valor); }

}

void TnCtbGerenteSaldo::ProcessarSaldos()
{
    // Without the check both balances are dropped, so nothing below can compare them. Otherwise
    // one side gives the other: a closing 1000.00 with 300.00 in and 100.00 out means an opening
    // 800.00.
    if (!DeveValidarSaldo)
        SaldoInicial = SaldoFinal = std::nullopt;
    else if (SaldoInicial)
        SaldoFinal = RoundValor(*SaldoInicial + Debitos - Creditos);
    else if (SaldoFinal)
        SaldoInicial = RoundValor(*SaldoFinal - Debitos + Creditos);
    AtualizarSaldoBanco();
    // What else is stored on the last day may have come after the file was fetched.
    if (SaldoInicial && !Conhecido && PegarSaldoSistema(false) != RoundValor(*SaldoInicial)) {
        // This includes the last day, so a difference that only that day's other lines explain is
        // let through.
        ValidarSaldoInicial();
        ValidarSaldoFinal();
    }
}

/// A statement without a balance leaves the stored one alone; where there is none, the account begins with an unknown one.
void TnCtbGerenteSaldo::AtualizarSaldoBanco()
{
    const Variant gravado = PegarValorCampo("BANCOCONTASALDO", "DATASALDO, VALOR", DaConta, {CodigoContaBancaria});
    const TDateTime data = gravado[0].AsDateTime();
    const bool conhecido = data && !gravado[1].IsNull();
    const Variant saldo = SaldoInicial ? Variant(*SaldoInicial) : Variant();
    // The stored balance moves back to an earlier statement, but a known one isn't replaced by an
    // unknown one.
    if (!data || (data > DataSaldoInicial && (SaldoInicial || !conhecido)))
        Gravar(DataSaldoInicial, saldo);
    else if (SaldoInicial && !conhecido)
        Gravar(data, RoundValor(*SaldoInicial - PegarSaldoSistema()));
}

void TnCtbGerenteSaldo::Gravar(TDateTime data, const Variant &valor) const
{
    // The order serves both statements: the account is last, as the condition of the update needs
    // it.
    const VariantList linha{data, valor, CodigoContaBancaria};
    if (ExecutarSQLDireto(QString("update BANCOCONTASALDO set DATASALDO = ?, VALOR = ? where ") + DaConta, linha) == 0)
        InsertRegistro("BANCOCONTASALDO", "DATASALDO, VALOR, CODIGOCONTABANCARIA", linha);
}

/// Up to the statement's last day or the one before it, but for its own lines.
double TnCtbGerenteSaldo::PegarSaldoSistema(bool comUltimoDia) const
{
    const Variant gravado = PegarValorCampo("BANCOCONTASALDO", "DATASALDO, VALOR", DaConta, {CodigoContaBancaria});
    const Variant linhas = PegarValorCampo(
        "CONCBANCLCTO C join BANCOCONTA B on B.CODIGOEMPRESA = C.CODIGOEMPRESA and B.CODIGOESTAB = C.CODIGOESTAB and B.CONTACTB = C.CONTACTB",
        "sum(C.NATURLCTO * C.VALORLCTO)", "B.CODIGOCONTABANCARIA = ? and C.DATALCTOBANC between ? and ?",
        {CodigoContaBancaria, gravado[0], DataSaldoFinal.Data() - (comUltimoDia ? 0 : 1)});
    // The statement's own lines that were stored before are taken off, or a second import would
    // count them twice.
    return RoundValor(gravado[1].AsFloat() + linhas.AsFloat() - JaGravado - (comUltimoDia ? JaGravadoNoFim : 0));
}

void TnCtbGerenteSaldo::ValidarSaldoInicial() const
{
    if (const double sistema = PegarSaldoSistema(); sistema != RoundValor(*SaldoInicial))
        throw EnLinkDM(QString("Saldo inicial do arquivo extrato bancário(%1) diferente do sistema(%2). Para alterar ")
                           .arg(Texto(*SaldoInicial), Texto(sistema)),
                       "TnCtbDMBANCOCONTASALDO", QString("CODIGOCONTABANCARIA = %1").arg(CodigoContaBancaria));
}

void TnCtbGerenteSaldo::ValidarSaldoFinal() const
{
    // Expects the system's balance plus this statement's movement.
    if (const double esperado = RoundValor(PegarSaldoSistema() + Debitos - Creditos); esperado != RoundValor(*SaldoFinal))
        throw Exception(
            QString("Saldo final do arquivo extrato bancário(%1) diferente do sistema(%2).").arg(Texto(*SaldoFinal), Texto(esperado)));
}

}
