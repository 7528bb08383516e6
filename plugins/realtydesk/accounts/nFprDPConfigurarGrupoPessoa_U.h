#pragma once
#include "realtymenuDPGrade_U.h"

namespace nFprDPConfigurarGrupoPessoa_U {

enum TnOrdem { orCodigo, orNome };

/// The financial and the accounting account of each member of a group of persons. A row is marked while its accounts differ
/// from the stored ones.
class TnFprDPConfigurarGrupoPessoa : public realtymenuDPGrade_U::TnDPGradeEditavel {
public:
    TnClientDataSet &nCdsDados = nClientDataSet;

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
    /// All marked rows or none.
    void actGravarExecute() override;
    void actCancelarExecute() override;

protected:
    bool Marcada() const override { return Coluna("Atualizar").AsInteger() > 0; }

private:
    using TConta = std::pair<const char *, const char *>;

    void ValidarLinha();
    bool Mudou(const TConta &conta) const;
    /// Only the accounts that were changed, and only over those that were shown.
    void GravarLinha() const;
    bool Tecla(const QString &tecla);
    /// Of every marked row, the shown accounts become the stored ones or the other way round; the marks go.
    void Igualar(bool gravadas);

    int64_t FTipoGrupoPessoa = 0;
};

}
