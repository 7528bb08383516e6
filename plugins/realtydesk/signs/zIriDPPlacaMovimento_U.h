#pragma once
#include "realtymenuDPGrade_U.h"
#include "realtymenuEntidadePlaca.h"

namespace zIriDPPlacaMovimento_U {

/// Moves sign boards, one kind of movement at a time: bought, placed on a property, returned, written off, or a purchase
/// undone. It keeps the two balances of a sign: SALDOTOTAL, what the office owns, and SALDOATUAL, what it has in stock.
/// Returns and undone purchases are chosen among rows that the run brings; the others are typed.
class TnMobDPPlacaMovimento : public realtymenuDPGrade_U::TnDPGradeEditavel {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
    /// Row by row: those before a refused one are saved and leave the grid.
    void actGravarExecute() override;
    void actCancelarExecute() override;

    /// What may still leave the stock, beside what the grid's other rows take.
    int64_t PegarSaldoDisponivel(int64_t codigoPlaca);

protected:
    bool Marcada() const override
    {
        return (FTipoMovimento == zIriTipos::mvRetorno || FTipoMovimento == zIriTipos::mvExclusao) && Quantidade() > 0;
    }

private:
    using TnPlaca = realtymenuEntidadePlaca::TnPlaca;

    bool TiraDoEstoque() const { return FTipoMovimento == zIriTipos::mvSaida || FTipoMovimento == zIriTipos::mvBaixa; }
    bool Digitado() const { return TiraDoEstoque() || FTipoMovimento == zIriTipos::mvAquisicao; }
    /// What the current row moves.
    int64_t Quantidade() const;

    void LigarEventos();
    void LigarCampos();
    void PrepararColunas();
    bool Tecla(const QString &tecla);
    void ValidarLinha();
    void AntesDeExcluir();

    /// The listed signs with their movements, as they are stored. SaldoAtual is what may leave the stock: no more than there is on
    /// any day from the movement's on.
    std::map<int64_t, TnPlaca> CarregarPlacas(const QString &codigos) const;
    /// What may come back from there, likewise.
    int64_t PegarQuantidadeNoImovel(const TnPlaca &placa, int64_t imovel) const;
    /// It was bought once, by the movement's day, and nothing else happened to it.
    bool PodeExcluir(const TnPlaca &placa) const;
    void CarregarRetornos(const TnPlaca &placa);
    void CarregarAquisicoes(const TnPlaca &placa);
    void NovaLinha(const TnPlaca &placa, int64_t quantidade);

    void GravarMovimentos();
    void ValidarGravado(int64_t codigoPlaca, int64_t quantidade) const;
    void GravarMovimento(int64_t quantidade) const;

    zIriTipos::TnTipoMovimento FTipoMovimento = zIriTipos::mvAquisicao;
    int64_t FCodigoEscrit = 0;
    TDateTime FDataMovimento;
    std::map<int64_t, TnPlaca> FPlacas;
    bool FValidarBF = true; ///< a reason marks its row, except while the mark itself is being switched
};

}
