#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilInscr.h"
#include "nZovSMensagens.h"

namespace nZovDMPessoa_U {

/// Suppliers and customers. What searches for a registration finds it only in the form that all tables hold.
class TnZovDMPessoa : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        TField &inscricao = Campo("INSCRFEDERAL"), &tipo = Campo("TIPOINSCR");
        const bool cpf = tipo.AsInteger() == 1;
        if ((!cpf && tipo.AsInteger() != 2) || inscricao.AsString().trimmed().isEmpty()
            || (inscricao.OldValue() == inscricao.AsVariant() && tipo.OldValue() == tipo.AsVariant()))
            return;
        const TnTipoInscrFederal especie = cpf ? nifCPF : nifCNPJ;
        if (!ValidarInscrFederal(especie, inscricao.AsString()))
            throw EnField(inscricao, cpf ? nZovSCPFInvalido : nZovSCNPJInvalido);
        if (const QString formatada = FormatarInscrFederal(especie, inscricao.AsString()); formatada != inscricao.AsString())
            inscricao = formatada;
    }
};

N_CLASSE(TnZovDMPessoa);

}
