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
    if (SaldoFinal != 0)
        SaldoInicial = RoundValor(SaldoFinal - Debitos + Creditos);
    else if (SaldoInicial != 0)
        SaldoFinal = RoundValor(SaldoInicial + Debitos - Creditos);
    AtualizarSaldoBanco();
    ValidarSaldoFinal();
}

void TnCtbGerenteSaldo::AtualizarSaldoBanco()
{
    const TDateTime gravada = PegarValorCampo("BANCOCONTASALDO", "DATASALDO", DaConta, {CodigoContaBancaria}).AsDateTime();
    if (!DeveValidarSaldo)
        SaldoInicial = 0;
    const VariantList linha{DataSaldoInicial, SaldoInicial, CodigoContaBancaria};
    if ((!gravada || gravada > DataSaldoInicial)
        && ExecutarSQLDireto(QString("update BANCOCONTASALDO set DATASALDO = ?, VALOR = ? where ") + DaConta, linha) == 0)
        InsertRegistro("BANCOCONTASALDO", "DATASALDO, VALOR, CODIGOCONTABANCARIA", linha);
    if (gravada)
        ValidarSaldoInicial();
}

/// At the end of the statement's first day.
double TnCtbGerenteSaldo::PegarSaldoSistema() const
{
    const Variant linhas = PegarValorCampo(
        "CONCBANCLCTO C join BANCOCONTA B on B.CODIGOEMPRESA = C.CODIGOEMPRESA and B.CODIGOESTAB = C.CODIGOESTAB and B.CONTACTB = C.CONTACTB",
        "sum(C.NATURLCTO * C.VALORLCTO)", "B.CODIGOCONTABANCARIA = ? and C.DATALCTOBANC <= ?", {CodigoContaBancaria, DataSaldoInicial});
    return RoundValor(PegarValorCampo("BANCOCONTASALDO", "VALOR", DaConta, {CodigoContaBancaria}).AsFloat() + linhas.AsFloat());
}

void TnCtbGerenteSaldo::ValidarSaldoInicial() const
{
    if (const double sistema = PegarSaldoSistema(); DeveValidarSaldo && sistema != RoundValor(SaldoInicial))
        throw EnLinkDM(QString("Saldo inicial do arquivo extrato bancário(%1) diferente do sistema(%2). Para alterar ")
                           .arg(Texto(SaldoInicial), Texto(sistema)),
                       "TnCtbDMBANCOCONTASALDO", QString("CODIGOCONTABANCARIA = %1").arg(CodigoContaBancaria));
}

void TnCtbGerenteSaldo::ValidarSaldoFinal() const
{
    if (const double esperado = RoundValor(PegarSaldoSistema() + Debitos - Creditos);
        DeveValidarSaldo && esperado != RoundValor(SaldoFinal))
        throw Exception(
            QString("Saldo final do arquivo extrato bancário(%1) diferente do sistema(%2).").arg(Texto(SaldoFinal), Texto(esperado)));
}

}
