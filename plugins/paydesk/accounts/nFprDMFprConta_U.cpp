#include "nDMClientDataSet.h"
#include "nUtilDB.h"

namespace nFprDMFprConta_U {

/// The chart of accounts or that of cost centres. The trial balance adds each row up into the groups above it, and stops without them.
class TnPlanoEmGrupos : public TnDMClientDataSet {
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        if (nClientDataSet.State() == dsEdit && Classificacao().OldValue() != Classificacao().AsVariant())
            ExigirNadaAbaixo(Classificacao().OldValue().AsString());
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        ExigirNadaAbaixo(Classificacao().AsString());
    }

    QString Plano() const { return ChavePrimaria().mid(QString("CODIGO").size()); }
    const TField &Classificacao() const { return Campo("CLASSIF" + Plano()); }

    void ExigirNadaAbaixo(const QString &grupo) const
    {
        const QString tabela = "FPR" + Plano(), coluna = "CLASSIF" + Plano();
        if (PegarTemRegistro(tabela, coluna + " starting with ?", {grupo + '.'})
            && !PegarTemRegistro(tabela, QString("%1 = ? and %2 <> ?").arg(coluna, ChavePrimaria()),
                                 {grupo, Campo(ChavePrimaria()).AsVariant()}))
            throw Exception(QString("Exclua ou mude antes o que está abaixo de %1 no plano.").arg(grupo));
    }
};
N_CLASSE_COMO(TnFprDMFprConta, TnPlanoEmGrupos);
N_CLASSE_COMO(TnFprDMFprCentroCusto, TnPlanoEmGrupos);

}
