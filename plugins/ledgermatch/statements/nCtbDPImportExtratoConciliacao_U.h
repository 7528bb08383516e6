#pragma once
#include "nCtbExtrato.h"
#include "nDMPowerParamGrid.h"

namespace nCtbDPImportExtratoConciliacao_U {

/// Keeps a bank account's stored opening balance in step with a statement, and checks the statement against it.
class TnCtbGerenteSaldo {
public:
    std::optional<double> SaldoInicial, SaldoFinal; ///< none where the statement has none
    double Debitos = 0, Creditos = 0;               ///< money in and money out
    double JaGravado = 0, JaGravadoNoFim = 0;       ///< of that, what is stored already: before the last day, and on it
    bool Conhecido = false;                         ///< all of it is; a later file may have added lines
    TDateTime DataSaldoInicial, DataSaldoFinal;
    int64_t CodigoContaBancaria = 0;
    bool DeveValidarSaldo = false;

    /// Raises when they disagree.
    void ProcessarSaldos();

private:
    void AtualizarSaldoBanco();
    void Gravar(TDateTime data, const Variant &valor) const;
    void ValidarSaldoInicial() const;
    void ValidarSaldoFinal() const;
    double PegarSaldoSistema(bool comUltimoDia = true) const;
};

/// Stores the lines of one statement file that aren't stored yet; its grid shows all of them.
/// Code gives the file's text in pConteudoArquivo and its name in pArquivo; a person chooses the file there.
class TnCtbDPImportExtratoConciliacao : public TnDMPowerParamGrid {
public:
    /// The period of the last run.
    TDateTime DataIniExtrat() const { return extrato.DataInicial; }
    TDateTime DataFinExtrat() const { return extrato.DataFinal; }
    /// The same, widened to the lines that lie outside it.
    TDateTime PrimeiroDia() const { return extrato.PrimeiroDia(); }
    TDateTime UltimoDia() const { return extrato.UltimoDia(); }

    void DataModuleCreate() override;
    void ValidarDado() override;
    void Executar() override;
    QStringList PegarRelatorios() const override { return {"nCtbRRExtratoLctoBancario"}; }

private:
    void Ler();
    bool ValidaSaldos() const;
    void ProcessarSaldos();
    void IncluirLctoBancario(const nCtbExtrato::TnTransacaoExtrato &transacao);
    void MostrarLctosBancarios();
    void GravarLctosBancarios(const QString &no);
    void GravarLctoBancario();
    void MostrarExistente(const TnClientDataSet &existente);
    QString AdicionarMensagemArquivo() const;
    VariantList Destino() const;

    nCtbExtrato::TnExtrato extrato;
    bool deCartao = false;
    std::map<TDateTime, int64_t> sequencias;        ///< the last one given on each day
    std::vector<TnClientDataSet::TBookmark> linhas; ///< of the grid, one for each of the statement
};

}
