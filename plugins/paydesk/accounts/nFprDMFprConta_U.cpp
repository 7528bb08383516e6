/*
 * Guards the charts of accounts and of cost centres, so that no change leaves rows without the
 * group they add up into. Both share one base, which derives its table and column names from the
 * primary key and refuses to delete, retype or reclassify a group while something stands below it.
 * Accounts add a check for duplicate classifications, which runs after those of the base.
 */
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nPontuarCampo.h"
#include "nUtilDB.h"

namespace nFprDMFprConta_U {

/// The chart of accounts or that of cost centres. The trial balance adds each row up into the groups above it, and stops without them.
class TnPlanoEmGrupos : public TnDMClientDataSet {
protected:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        // The group's digit picks the mask column: group 3 of the accounts reads MASCGRUPO3 from
        // FPRCFGCONTA. The comparison is of text, so an empty group or 0 gets no mask.
        PontuarComoOGrupo(*this, "CLASSIF" + Plano(), "FPR" + Plano(), [plano = Plano()](const QString &grupo) {
            return grupo < "1" || grupo > "9" ? QString() : PegarValorCampo("FPRCFG" + plano, "MASCGRUPO" + grupo).AsString();
        });
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const TField &tipo = Tipo();
        const bool outroTipo = tipo.OldValue() != tipo.AsVariant();
        if (nClientDataSet.State() == dsInsert || (!outroTipo && Classificacao().OldValue() == Classificacao().AsVariant()))
            return;
        // The old values count here, because the rows below still carry the old classification as
        // their prefix.
        const QString antes = Classificacao().OldValue().AsString();
        ExigirNadaAbaixo(antes, tipo.OldValue());
        // A group has only what stands below it.
        if (outroTipo && tipo.AsInteger() == Grupo
            && PegarTemRegistro(Plano() == "CONTA" ? "FPRCAIXA" : "FPRCAIXACUSTO", ChavePrimaria() + " = ?",
                                {Campo(ChavePrimaria()).AsVariant()}))
            throw EnField(tipo,
                          QString("%1 já tem lançamentos, que sairiam do balancete. Dê-lhe uma classificação abaixo desta, e inclua %1 de "
                                  "novo, como sintética.")
                              .arg(antes));
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        ExigirNadaAbaixo(Classificacao().AsString(), Tipo().AsVariant());
    }

private:
    static constexpr int Grupo = 1;

    // CODIGOCONTA gives CONTA, and from it come FPRCONTA, CLASSIFCONTA and TIPOCONTA. A class that
    // uses this base needs a key and columns named in this pattern.
    QString Plano() const { return ChavePrimaria().mid(QString("CODIGO").size()); }
    const TField &Classificacao() const { return Campo("CLASSIF" + Plano()); }
    const TField &Tipo() const { return Campo("TIPO" + Plano()); }

    /// Unless another row is the same group.
    void ExigirNadaAbaixo(const QString &classificacao, const Variant &tipo) const
    {
        const QString tabela = "FPR" + Plano(), coluna = "CLASSIF" + Plano();
        // The added dot keeps neighbours apart: 1.1 finds 1.1.01 below it, but not 1.10. A second
        // group row with the same classification would still hold those rows, so then the change
        // may pass.
        if (tipo.AsInteger() == Grupo && PegarTemRegistro(tabela, coluna + " starting with ?", {classificacao + '.'})
            && !PegarTemRegistro(tabela, QString("%1 = ? and TIPO%2 = %3 and %4 <> ?").arg(coluna, Plano()).arg(Grupo).arg(ChavePrimaria()),
                                 {classificacao, Campo(ChavePrimaria()).AsVariant()}))
            throw Exception(QString("Exclua ou mude antes o que está abaixo de %1 no plano.").arg(classificacao));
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
        // An account of office 7 is compared with those of office 7 and the common ones of office
        // 0, not with those of office 8. One of office 0 is compared with all offices, since it
        // would meet each of them.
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
