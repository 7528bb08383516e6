/*
 * Ties each unit of a development's cost structure to the property that stands on it. Validation
 * refuses a property of another development or one already placed, and fills empty areas from the
 * property's own. Once a row is stored, the flow turns round: the row's development, place and
 * areas are written back to the property.
 */
#include "nDMClientDataSet.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nIncDMEstrutura_U {

/// "Estrutura Custos" of a development. Its units say where their properties stand and how large they are.
class TnIncDMEmpreendimentoEstrutura : public TnDMClientDataSet {
    static constexpr const char *Imovel = "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL";

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const TField &imovel = Campo("CODIGOIMOVEL");
        // An unchanged property must not get as far as the duplicate check below, which would find
        // this very row in the table.
        if (imovel.IsNull() || (nClientDataSet.State() != dsInsert && imovel.OldValue() == imovel.NewValue()))
            return;
        const VariantList chave{Campo("CODIGOESCRIT").AsVariant(), imovel.AsVariant()};
        const Variant empreendimento = PegarValorCampo("IMOVEL", "CODIGOEMPREEND", Imovel, chave);
        if (!empreendimento.IsNull() && empreendimento.AsInteger() != Campo("CODIGOEMPREEND").AsInteger())
            throw EnField(imovel, QString("O imóvel %1 faz parte do empreendimento %2.").arg(imovel.AsString(), empreendimento.AsString()));
        if (PegarTemRegistro("EMPREENDIMENTOESTRUTURA", Imovel, chave))
            throw EnField(imovel, QString("O imóvel %1 já está na estrutura.").arg(imovel.AsString()));
        // The column order must match the loop's names, since areas is read by position. A typed
        // area stays; only empty fields are filled.
        const Variant areas = PegarValorCampo("IMOVELAREA", "TOTALMQUADRADO, TOTALMUTIL", Imovel, chave);
        for (int i = 0; const char *area : {"TOTALMQUADRADO", "TOTALMQUADRADOUTIL"})
            if (const Variant dele = areas[i++]; Campo(area).IsNull() && !dele.IsNull())
                Campo(area) = dele;
    }

    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        if (linha.Kind == ukDelete || linha.NewValue("CODIGOIMOVEL").IsNull())
            return;
        const Variant escritorio = linha.NewValue("CODIGOESCRIT"), imovel = linha.NewValue("CODIGOIMOVEL");
        // Classification "1.002" and description "Casa 2" give the property the text "1.002 Casa
        // 2".
        ExecutarSQLDireto(QString("update IMOVEL set CODIGOEMPREEND = :EMPREEND, DESCRESTRUTURA = :DESCR where ") + Imovel,
                          {linha.NewValue("CODIGOEMPREEND"),
                           linha.NewValue("CLASSIFESTRUTURA").AsString() + u' ' + linha.NewValue("DESCRESTRUTURA").AsString(), escritorio,
                           imovel});
        ExecutarSQLDireto("update or insert into IMOVELAREA (CODIGOESCRIT, CODIGOIMOVEL, TOTALMQUADRADO, TOTALMUTIL) "
                          "values (:ESCRIT, :IMOVEL, :TOTAL, :UTIL)",
                          {escritorio, imovel, linha.NewValue("TOTALMQUADRADO"), linha.NewValue("TOTALMQUADRADOUTIL")});
    }
};
N_CLASSE(TnIncDMEmpreendimentoEstrutura);

}
