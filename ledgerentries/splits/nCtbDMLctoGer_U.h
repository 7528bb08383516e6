#pragma once
#include "nCtbDMRateio_U.h"
#include "nCtbRateio.h"

namespace nCtbDMLctoGer_U {

/// The split of an entry's sides over cost centres. Name the side in the members below, then use the row operations.
class TnCtbDMLctoGer : public nCtbDMRateio_U::TnCtbDMRateio {
public:
    TnCtbDMLctoGer();

    int64_t CodigoEmpresa = 0, CodigoEstab = 0, ChaveLctoCtb = 0, ContaCtb = 0;
    int NaturLctoCtb = 0; ///< 1 debit, -1 credit
    TDateTime DataLctoCtb;
    double ValorLctoCtb = 0;
    double ValorCotacaoMoeda = 0; ///< reais for one unit of the functional currency
    double ValorLctoGer() const { return Total(); }
    void SetCodigoEmpresa(int64_t empresa) { CodigoEmpresa = empresa; }
    void SetCodigoEstab(int64_t estab) { CodigoEstab = estab; }
    void SetValorLctoCtb(double valor) { ValorLctoCtb = valor; }
    /// Rows wait in the dataset until the caller applies them.
    bool ApplyUpdatesManual = false;

    bool UsaCentroCusto() const { return Config("UTILCENTROCUSTO").AsBoolean(); }
    TDateTime DataInicialCentroCusto() const { return UsaCentroCusto() ? Config("INICIOUTILCENTROCUSTO").AsDateTime() : TDateTime(); }

    // ---- rows of any entry
    /// Splits a value by the account's percentages and answers the sum of the parts. A refused row is told, and left out.
    virtual double InserirLctoGer(int64_t empresa, int64_t chave, int natureza, int64_t conta, TDateTime data, double valor);
    /// One row with just these values.
    void InserirLctoGer(int64_t empresa, int64_t chave, int64_t centro, int natureza, int64_t conta, TDateTime data, double valor,
                        int origem);
    /// The account's split, whose last centre takes what is left, within the caller's transaction.
    void InserirLctoGer(double valor, int64_t empresa, int64_t chave, int natureza, int64_t conta, TDateTime data, const QString & = {});
    /// Origin 0 means all rows.
    virtual void ExcluirLctoGer(int64_t empresa, int64_t chave, int origem);
    /// The automatic rows of a period; the texts are inclusion lists.
    void ExcluirLctoGer(const QString &empresas, TDateTime dataInicial, TDateTime dataFinal, const QString &centros);

    // ---- rows of the entry in hand
    /// Adds the account's centres that have no row yet. At 100 % the side then adds up to the entry's value.
    void InserirLctoGerAuto();
    void ExcluirLctoGerAuto();
    /// The side has rows, and the person has typed them all.
    bool SoDigitados();
    /// Those of ContaCtb, on either side.
    void ExcluirLctoGerDebCred();
    void ExcluirChaveLctoCtb();
    void TrocarDataLctoCtb(TDateTime data);
    void AplicarAtualizacoesGerenciais();
    void AtualizarFiltroChaveLctoCtb() { CarregarLado(); }

    /// The condition on the centres that the account, or the nearest group above it, is related to; empty for all.
    QString ProcurarConta() const;
    void actRefazLctoGerAutoExecute() { actRefazAutoExecute(); }
    void actConsultaPercAutoExecute() const;

    nCtbDMRateio_U::TInfoLctoCtb Lado() const override;
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

protected:
    void RefazerAutomaticos() override;
    void nClientDataSetNewRecord() override;
    void nClientDataSetBeforeDelete() override;
    void nClientDataSetAfterPost() override;

private:
    struct TnParte {
        int64_t Centro;
        double Percentual, Valor = 0;
        QString Descricao;
    };
    /// The account's centres with their parts of a value.
    static std::vector<TnParte> Partes(const nCtbDMRateio_U::TInfoLctoCtb &lado, nCtbRateio::TnModoRateio modo);
    void Inserir(const nCtbDMRateio_U::TInfoLctoCtb &lado, const TnParte &parte) const;
    void Preencher(const nCtbDMRateio_U::TInfoLctoCtb &lado, int64_t centro, double valor, int origem);
    /// Changes rows by code: they keep their origin, and are written together.
    void EmLote(const std::function<void()> &mudanca);
    void Excluir(const QString &filtro);
    void Acertar();

    int64_t Conta() const;
    bool UsaMoeda(int64_t empresa, TDateTime data) const;
    Variant NaMoeda(const nCtbDMRateio_U::TInfoLctoCtb &lado, double reais) const;
    void ConfirmarDiferenca();

    bool emLote = false;
};

}
