/*
 * Validates a company's powers of attorney before they are saved, then drops what is cached for
 * that company so that later lookups see the change.
 */
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilOutorga_U.h"

namespace nZovDMOutorgado_U {

/// A company's powers of attorney. On any day, each group of services has one grantee at most.
class TnZovDMOutorgado : public TnDMClientDataSet {
public:
    QStringList PegarRelatorios() const override { return {"nZovRROutorgado"}; }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // Equal dates pass, which allows a grant of a single day.
        if (Campo("FINALVIGENCIA").AsDateTime() < Campo("INICIOVIGENCIA").AsDateTime())
            throw EnField("FINALVIGENCIA", "O final da vigência não pode ser anterior ao início.");
        // The helper answers with the text of the conflict, and an empty text means there is none.
        // The message is shown on GRUPOS, though the dates also take part in the check.
        if (const QString conflito = nUtilOutorga_U::ConflitoDeOutorga(
                Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOCERTIFICADOOUTORGA").AsInteger(), Campo("INICIOVIGENCIA").AsDateTime(),
                Campo("FINALVIGENCIA").AsDateTime(), Campo("GRUPOS").AsString());
            !conflito.isEmpty())
            throw EnField("GRUPOS", conflito);
    }

protected:
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        nUtilOutorga_U::nUtilOutorga().LimparEmpresa(linha.NewValue("CODIGOEMPRESA").AsInteger());
    }
};

N_CLASSE(TnZovDMOutorgado);

}
