#include "nDMClientDataSet.h"
#include "nInscrFederalCampo.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

namespace nZovDMParticipante_U {

/// The foreign and related parties of a company.
class TnZovDMParticipante : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        if (Campo("TIPO").AsInteger() != 3)
            ValidarInscricao(Campo("INSCRFEDERAL"), TipoDaInscricao(Campo("TIPO")));
        const QString estado = Campo("SIGLAESTADO").AsString();
        for (const char *nome : {"INSCRESTAD", "INSCRESTADSUBST"})
            if (!ValidarInscrEstSINTEGRA(Campo(nome).AsString(), estado))
                throw EnField(nome, nZovSInscrEstadualInvalidaSintegra);
        const QString mascara = PegarValorCampo("MUNICIPIO", "MASCINSCRMUNIC", "SIGLAESTADO = :ESTADO and CODIGOMUNIC = :MUNICIPIO",
                                                {estado, Campo("CODIGOMUNIC").AsVariant()})
                                    .AsString();
        if (!Importacao() && !ValidarConteudoMascara(Campo("INSCRMUNIC").AsString(), mascara))
            throw EnField("INSCRMUNIC", nZovSInscrMunicInvalidaMascara);
    }
};

N_CLASSE(TnZovDMParticipante);

}
