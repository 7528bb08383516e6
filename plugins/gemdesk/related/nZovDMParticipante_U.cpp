#include "nDMClientDataSet.h"
#include "nInscrFederalCampo.h"
#include "nPontuarCampo.h"
#include "nPorEscolha.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

namespace nZovDMParticipante_U {

/// The foreign and related parties of a company.
class TnZovDMParticipante : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        for (const char *inscricao : {"INSCRESTAD", "INSCRESTADSUBST", "INSCRMUNIC"})
            AceitarIsento(Campo(inscricao));
        porEstado.Ligar("SIGLAESTADO", {"CODIGOMUNIC"});
    }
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
        if (const QString municipal = Campo("INSCRMUNIC").AsString();
            !Importacao() && municipal != "ISENTO" && !ValidarConteudoMascara(municipal, mascara))
            throw EnField("INSCRMUNIC", nZovSInscrMunicInvalidaMascara);
    }

private:
    TnPorEscolha porEstado{*this};
};

N_CLASSE(TnZovDMParticipante);

}
