#pragma once
#include "realtymenuDPGrade_U.h"
#include "zIriTipos.h"

namespace zIriDPMovimentoChave_U {

/// A key of a property, with the number of one of its movements.
struct ChaveMovimento {
    int64_t CodigoEscrit = 0, CodigoImovel = 0, CodigoChave = 0, Seq = 0;
};
using ArrayChaveMovimento = std::vector<ChaveMovimento>;

/// Lends keys, takes them back and writes them off. Lendings and write-offs are typed; returns are marked among the keys that
/// are out. A key is out while its latest movement is a lending: that of the greatest date and, within it, the greatest number.
class TnMobDPMovimentoChave : public realtymenuDPGrade_U::TnDPGradeEditavel {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
    /// All rows or none.
    void actGravarExecute() override;
    void actCancelarExecute() override;

    /// On the day of the movements.
    bool EhChaveDisponivel(const ChaveMovimento &chave) const;
    static int64_t PegarProximoSeqImovelChaveMovimento(const ChaveMovimento &chave);
    void marcarParaGravacaoClick();
    /// Stores the marked rows; without any it marks all of them, for the person to see first.
    void actTodosMovimentos();

protected:
    bool Marcada() const override { return FTipoMovimento == zIriTipos::mvRetorno && Coluna("GRAVAR").AsBoolean(); }

private:
    ChaveMovimento Chave() const;
    TDateTime DataMovimento() const { return Param("pDataMovimento").AsDate(); }
    void LigarEventos();
    void PrepararColunas();
    void CarregarMovimentosSaidas();
    void nDBGridExit(const TField &coluna);
    void ValidarMovimento() const;
    void ValidarDisponivel() const;
    void ValidarRepetidos2();
    bool Gravavel() const;
    ArrayChaveMovimento GravarMovimentos();
    ChaveMovimento GravarMovimento() const;
    void ImprimirProtocolos(const ArrayChaveMovimento &movimentos) const;

    zIriTipos::TnTipoMovimento FTipoMovimento = zIriTipos::mvSaida;
    bool FTravarGrid = true; ///< no rows come or go; so it is before the first run too
    TnAcaoForm *FBtnSelTodos = nullptr;
};

}
