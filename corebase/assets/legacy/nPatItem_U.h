#pragma once
#include "nVariant.h"
#include <map>
#include <memory>

class TnClientDataSet;

namespace nPatItem_U {

/// TIPOBAIXA of the old tables. The current ones number theirs otherwise.
enum TnTipoBaixaAntiga { nbaVenda = 1, nbaPerda, nbaTransferencia, nbaAglutinacao };

/// The old assets that a run has walked, by company and code, each with the new asset that it became.
using TnListaProcessados = std::map<std::pair<int64_t, int64_t>, int64_t>;

/// An asset of the old tables, and what became of it there. A partial write-off or a transfer went on in a successor.
class TnPatITem {
public:
    TnPatITem(TnListaProcessados &processados, int64_t empresa, int64_t bem) : FListaProcessados(processados), CodigoEmpresa(empresa), CodigoBem(bem) {}
    TnPatITem(const TnPatITem &) = delete;

    TnListaProcessados &FListaProcessados;
    const int64_t CodigoEmpresa, CodigoBem;
    TDateTime DataConversao; ///< later charges don't count; successors have none

    /// Reads it and its successors, unless the run has been there already.
    bool ProcessarIten();

    TDateTime DataLctoPat;
    int64_t ContaCTB = 0, CodigoEstab = 0, CentroCusto = 0, LocalFisico = 0;
    double QuantidadeItem = 0, ValorItem = 0;
    double EncargoAcumulado = 0; ///< when it was acquired
    double ValorTotEncargo = 0;  ///< since then

    // Of the write-off that was found last.
    int64_t Baixa = 0;
    TDateTime DataBaixa;
    double QuantidadeBaixa = 0, ValorBaixa = 0, ValorEncargoBaixa = 0;
    QString SumariaBaixa;

    using TnItem = std::unique_ptr<TnPatITem>;
    TnPatITem *ItemPai = nullptr;
    TnItem FPerda, FVenda; ///< what remained
    std::vector<TnItem> FTransferencias;
    TnItem FPerdaTotal, FVendaTotal, FAglutinacao; ///< these have only their DataBaixa

    // What the conversion made of it. An item without an allocation of its own answers its parent's.
    int64_t NovoCodigoBem = 0, NovoNumeroBem = 0;
    int64_t FNovoCodigoBemContaContabil = 0, FNovoCodigoBemCentroCusto = 0, FNovoCodigoBemLocalFisico = 0;
    int64_t NovoCodigoBemContaContabil() const { return Herdado(&TnPatITem::FNovoCodigoBemContaContabil); }
    int64_t NovoCodigoBemCentroCusto() const { return Herdado(&TnPatITem::FNovoCodigoBemCentroCusto); }
    int64_t NovoCodigoBemLocalFisico() const { return Herdado(&TnPatITem::FNovoCodigoBemLocalFisico); }
    bool Aglutinado() const { return aglutinado; }
    /// Of its ancestors too.
    void SetAglutinado(bool sim);

    // The steps of the walk.
    bool JaProcessado() const;
    void AdicionarProcessado() { FListaProcessados.try_emplace({CodigoEmpresa, CodigoBem}); }
    void GerarInfoItem();
    double PegarValorTotalEncargo() const;
    QString FiltroEmpresaItem() const;
    VariantList ParamsEmpresaItem() const { return {CodigoEmpresa, CodigoBem}; }
    void GerarDependencias();
    bool PossuiVenda() { return Possui(nbaVenda); }
    bool PossuiPerda() { return Possui(nbaPerda); }
    bool PossuiTransferencia() { return Possui(nbaTransferencia); }
    bool PossuiAglutinacao() { return Possui(nbaAglutinacao); }
    void GerarPerdas();
    void GerarVendas();
    void GerarPerdaTotal() { FPerdaTotal = Marca(CodigoBem); }
    void GerarVendaTotal() { FVendaTotal = Marca(CodigoBem); }
    void GerarPerdaParcial(const TnClientDataSet &sucessor) { FPerda = Percorrer(sucessor); }
    void GerarVendaParcial(const TnClientDataSet &sucessor) { FVenda = Percorrer(sucessor); }
    void GerarTransferencias();
    void ProcessarTranferencias(TnClientDataSet &sucessores);
    void GerarAglutinacao();
    void ProcessarAglutinacoes(TnClientDataSet &grupos);

private:
    bool Possui(TnTipoBaixaAntiga tipo);
    /// The rows of a table that name this asset as their origin.
    std::unique_ptr<TnClientDataSet> Originados(const QString &tabela = "PATRIMONIOOBJCTB") const;
    TnItem Dependente(int64_t bem);
    TnItem Marca(int64_t bem);
    /// Nothing when it was walked before.
    TnItem Percorrer(const TnClientDataSet &sucessor);
    int64_t Herdado(int64_t TnPatITem::*codigo) const { return this->*codigo == 0 && ItemPai ? ItemPai->Herdado(codigo) : this->*codigo; }

    bool aglutinado = false;
};

}
