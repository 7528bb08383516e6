#pragma once
#include "nFisProvedorDadosRS_U.h"

namespace nFisRepositorioRessarcComplemRS_U {

struct TnParamRessarcComplemRS {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime Compet;                 ///< any day of the month
    InProgresso *Progresso = nullptr; ///< may be left out
};

/// An item has no motive that holds on its document's day.
class EnMotivoNaoConfigurado : public Exception {
public:
    EnMotivoNaoConfigurado();
};

/// Empty datasets with all columns of the records, for a caller that has none of its own.
struct TnRegistrosRS {
    TnRegistrosRS();
    TnClientDataSet C180, C181, C185, C186, R1250, R1255, Totais;
};

/// A month of Rio Grande do Sul's restitution and complement of ICMS-ST, as the records of the EFD: entries (C180), returns
/// of sales (C181), exits (C185), returns of purchases (C186), and their sums (1250, 1255).
///
/// It appends to the caller's datasets, which must outlive it. A C170 dataset is ordered by the entry's key and the item.
class TnFisRepositorioRessarcComplemRS {
public:
    explicit TnFisRepositorioRessarcComplemRS(const TnParamRessarcComplemRS &parametros);

    /// Computes the month from its documents.
    void Processar(TnClientDataSet &c180, TnClientDataSet &c181, TnClientDataSet &c185, TnClientDataSet &c186,
                   TnClientDataSet *c170 = nullptr);
    /// Reads what was stored instead, with the items' motives as they are now.
    void CarregarImportacao(TnClientDataSet &c180, TnClientDataSet &c181, TnClientDataSet &c185, TnClientDataSet &c186,
                            TnClientDataSet *c170 = nullptr);
    /// Replaces the stored month by the rows of the last load, all of it or nothing.
    void GravarRegistros();
    /// Mandatory values that couldn't be found, each once.
    const QStringList &Avisos() const { return FAvisos; }
    /// The month's items without a motive, of which the first ends Processar.
    const QStringList &ItensSemMotivo() const { return FItensSemMotivo; }

    // The steps of Processar, which mean nothing outside it.
    void CarregarCdsC180();
    void CarregarCdsC185();
    void CarregarCdsC181();
    void CarregarCdsC186();

    // ---- the sums of the last load, by motive
    void CarregarCds125X(TnClientDataSet &r1250, TnClientDataSet &r1255);
    static void CarregarTotalizadores(TnClientDataSet &totais, TnClientDataSet &r1255);
    void AcumularValor(const QString &motivo, const QString &coluna, double valor) { Acumular(motivo, {{coluna, valor}}); }
    // A temporary file of company, establishment and month keeps them for a later step.
    void GravarValoresAcumulados();
    void AbrirValoresAcumulados();
    void LimparValoresAcumulados();

    /// The inventory under ST of the month before.
    std::unique_ptr<TnClientDataSet> GetCdsLctoInvPeriodoAnt() const;

private:
    struct TnTabela;
    static const std::vector<TnTabela> &Tabelas();

    void Comecar(TnClientDataSet &c180, TnClientDataSet &c181, TnClientDataSet &c185, TnClientDataSet &c186, TnClientDataSet *c170);
    void Etapa(const QString &texto, int total = 0) const;
    /// Appends a row to the target for each one of the source, as a step of the progress.
    void Gerar(const QString &texto, TnClientDataSet &origem, TnClientDataSet &destino, const std::function<void()> &preencher) const;
    void CalcularC185(const TnClientDataSet &item, TnClientDataSet &linha);
    void CalcularC181(const TnClientDataSet &item, TnClientDataSet &linha, TnClientDataSet &saidas);
    void LigarAoC170(TnClientDataSet &linha) const;
    void VerificarObrigatorios(TnClientDataSet &linha);
    void VerificarGerarAvisoCampoObrigatorioSemValor(const QString &registro, const TField &campo);
    void AcumularLinha(const TnClientDataSet &linha);
    void Acumular(const QString &motivo, const std::vector<std::pair<QString, double>> &valores);
    void SalvarLogC185();
    void ListarSemMotivo();
    QString ArquivoDeValores() const;
    VariantList Mes() const;
    void Gravar(const TnTabela &tabela);
    void Ler(const TnTabela &tabela);

    TnParamRessarcComplemRS FParams;
    TnClientDataSet FCdsValoresAcumulados;
    QStringList FAvisos, FItensSemMotivo;
    TnClientDataSet *FCdsC180 = nullptr, *FCdsC181 = nullptr, *FCdsC185 = nullptr, *FCdsC186 = nullptr, *FCdsC170 = nullptr;
    bool carregado = false; ///< the last load came to its end
    std::unique_ptr<TnProvedorDados> FProvedorDados;
    std::unique_ptr<TnProcessadorValoresC185> FProcC185;
};

}
