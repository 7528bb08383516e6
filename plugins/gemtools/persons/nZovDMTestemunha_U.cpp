/*
 * Keeps the CPF of a witness valid and formatted: leaving the field formats and checks it at once,
 * and ValidarDado checks it again for records that never went through the field.
 */
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilInscr.h"
#include "nZovSMensagens.h"

namespace nZovDMTestemunha_U {

/// Who witnesses documents and books.
class TnZovDMTestemunha : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        PegarDefinicao("CPFTESTEMUNHA").OnExit = [this](TField &cpf) {
            // An empty CPF may be left while typing; it is judged when the record is validated.
            if (!nClientDataSet.Editando() || cpf.IsNull())
                return;
            cpf = FormatarInscrFederal(nifCPF, cpf.AsString());
            ValidarCPFTestemunha();
        };
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        ValidarCPFTestemunha();
    }

private:
    void ValidarCPFTestemunha() const
    {
        if (!ValidarCPF(Campo("CPFTESTEMUNHA").AsString()))
            throw EnField("CPFTESTEMUNHA", nZovSCPFInvalido);
    }
};

N_CLASSE(TnZovDMTestemunha);

}
