#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

namespace nCtbDMPlanoEspec_U {

/// The chart. An account without a title above it would be in no total of the balances.
class TnCtbDMPlanoEspec : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const TField &campo = Campo("CLASSIFCONTA");
        if (nClientDataSet.State() != dsInsert && campo.OldValue() == campo.AsVariant())
            return;
        const QString acima = RetirarUltimoNivelClassificacao(campo.AsString());
        if (!acima.isEmpty()
            && !PegarTemRegistro("PLANOESPEC", "CODIGOEMPRESA = ? and TIPOCONTA = 1 and CLASSIFCONTA = ? and CONTACTB <> ?",
                                 {Campo("CODIGOEMPRESA").AsVariant(), acima, Campo("CONTACTB").AsVariant()}))
            throw EnField(campo, QString("Falta a conta sintética %1, acima desta.").arg(acima));
    }
};

N_CLASSE(TnCtbDMPlanoEspec);

}
