#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilDB.h"

namespace nFprDMFprConta_U {

/// The chart. An account is also typed by its classification, and two titles of one group would each show its whole total.
class TnFprDMFprConta : public TnDMClientDataSet {
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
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
