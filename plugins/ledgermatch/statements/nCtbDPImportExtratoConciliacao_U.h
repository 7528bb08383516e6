#pragma once
#include "nCtbExtrato.h"
#include "nDMPowerParamGrid.h"

namespace nCtbDPImportExtratoConciliacao_U {

/// Keeps a bank account's stored opening balance in step with a statement, and checks the statement against it.
class TnCtbGerenteSaldo {
public:
    double SaldoInicial = 0, SaldoFinal = 0;
    double Debitos = 0, Creditos = 0; ///< money in and money out
    TDateTime DataSaldoInicial, DataSaldoFinal;
    int64_t CodigoContaBancaria = 0;
    bool DeveValidarSaldo = false;

    /// Raises when they disagree. What it has stored stays then, for the person to correct.
    void ProcessarSaldos();

private:
    void AtualizarSaldoBanco();
    void ValidarSaldoInicial() const;
    void ValidarSaldoFinal() const;
    double PegarSaldoSistema() const;
};

/// Stores the lines of one statement file that aren't stored yet; its grid shows all of them.
/// Code gives the file's text in pConteudoArquivo and its name in pArquivo; a person chooses the file there.
class TnCtbDPImportExtratoConciliacao : public TnDMPowerParamGrid {
public:
    /// The period of the last run: the one stated or, where that is none, that of the lines.
    TDateTime DataIniExtrat() const { return extrato.DataInicial; }
    TDateTime DataFinExtrat() const { return extrato.DataFinal; }
    /// The same, widened to the lines that lie outside it.
    TDateTime PrimeiroDia() const { return primeiro ? std::min(primeiro, extrato.DataInicial) : extrato.DataInicial; }
    TDateTime UltimoDia() const { return std::max(ultimo, extrato.DataFinal); }

    void DataModuleCreate() override;
    void ValidarDado() override;
    void Executar() override;
    QStringList PegarRelatorios() const override { return {"nCtbRRExtratoLctoBancario"}; }

private:
    void Ler();
    bool ValidaSaldos() const;
    void ProcessarSaldos() const;
    void IncluirLctoBancario(const nCtbExtrato::TnTransacaoExtrato &transacao);
    void GravarLctosBancarios(const QString &no);
    void GravarLctoBancario();
    void MostrarExistente(const TnClientDataSet &existente);
    QString AdicionarMensagemArquivo() const;
    VariantList Destino() const;

    nCtbExtrato::TnExtrato extrato;
    TDateTime primeiro, ultimo;              ///< of the lines
    std::map<TDateTime, int64_t> sequencias; ///< the last one given on each day
};

}
