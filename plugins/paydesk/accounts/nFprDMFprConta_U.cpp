#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilDB.h"

namespace nFprDMFprConta_U {

/// The chart of accounts or that of cost centres. The trial balance adds each row up into the groups above it, and stops without them.
class TnPlanoEmGrupos : public TnDMClientDataSet {
protected:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        if (nClientDataSet.State() == dsEdit && Classificacao().OldValue() != Classificacao().AsVariant())
            ExigirNadaAbaixo(Classificacao().OldValue().AsString());
        ExigirSemLancamentos(Campo("TIPO" + Plano()));
    }

private:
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
    /// A group has only what stands below it.
    void ExigirSemLancamentos(const TField &tipo) const
    {
        if (nClientDataSet.State() == dsEdit && tipo.AsInteger() == 1 && tipo.OldValue() != tipo.AsVariant()
            && PegarTemRegistro(Plano() == "CONTA" ? "FPRCAIXA" : "FPRCAIXACUSTO", ChavePrimaria() + " = ?",
                                {Campo(ChavePrimaria()).AsVariant()}))
            throw EnField(tipo,
                          QString("%1 já tem lançamentos, que sairiam do balancete. Dê-lhe uma classificação abaixo desta, e inclua %1 de "
                                  "novo, como sintética.")
                              .arg(Classificacao().OldValue().AsString()));
    }
};
N_CLASSE_COMO(TnFprDMFprCentroCusto, TnPlanoEmGrupos);

/// An account is also typed by its classification, and two titles of one group would each show its whole total.
class TnFprDMFprConta : public TnPlanoEmGrupos {
    void ValidarDado() override
    {
        TnPlanoEmGrupos::ValidarDado();
        const TField &campo = Campo("CLASSIFCONTA");
        if (nClientDataSet.State() != dsInsert && campo.OldValue() == campo.AsVariant())
            return; // old charts have such pairs
        const int64_t escritorio = Campo("CODIGOESCRITORIO").AsInteger();
        if (const Variant outra = PegarValorCampo("FPRCONTA", "DESCRCONTA",
                                                  "CLASSIFCONTA = ? and CODIGOCONTA <> ? "
                                                  "and (coalesce(CODIGOESCRITORIO, 0) in (0, ?) or cast(? as integer) = 0)",
                                                  {campo.AsVariant(), Campo("CODIGOCONTA").AsVariant(), escritorio, escritorio});
            !outra.IsNull())
            throw EnField(campo, QString("A classificação %1 já é da conta \"%2\".").arg(campo.AsString(), outra.AsString()));
    }
};
N_CLASSE(TnFprDMFprConta);

}
