/*
 * Checks the registration number of a person before it is stored, and tells when somebody else has
 * the same one. ValidarDado tests the number, puts it in its formatted form, and leaves
 * ConferirOutra to run once the row is stored. The lookup compares the text as it stands, so the
 * formatting must come first.
 */
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPorEscolha.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nZovSMensagens.h"

namespace nZovDMPessoa_U {

/// Suppliers and customers. What searches for a registration finds it only in the form that all tables hold.
class TnZovDMPessoa : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        porEstado.Ligar("SIGLAESTADO", {"CODIGOMUNIC"});
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        TField &inscricao = Campo("INSCRFEDERAL"), &tipo = Campo("TIPOINSCR");
        const bool cpf = tipo.AsInteger() == 1;
        // Leaves alone what isn't a CPF (1) or CNPJ (2), is empty, or wasn't changed: a number
        // stored long ago that fails the check doesn't block a change of the name.
        if ((!cpf && tipo.AsInteger() != 2) || inscricao.AsString().trimmed().isEmpty()
            || (inscricao.OldValue() == inscricao.AsVariant() && tipo.OldValue() == tipo.AsVariant()))
            return;
        const TnTipoInscrFederal especie = cpf ? nifCPF : nifCNPJ;
        if (!ValidarInscrFederal(especie, inscricao.AsString()))
            throw EnField(inscricao, cpf ? nZovSCPFInvalido : nZovSCNPJInvalido);
        if (const QString formatada = FormatarInscrFederal(especie, inscricao.AsString()); formatada != inscricao.AsString())
            inscricao = formatada;
        if (PodeConfigurarVisual())
            DepoisDeGravar([this] { ConferirOutra(); });
    }

private:
    TnPorEscolha porEstado{*this};

    /// A farmer has one for each farm, but a supplier that is there twice has two accounts.
    void ConferirOutra() const
    {
        // The person's own code is left out, or a stored number would be found in its own row.
        const Variant outra = PegarValorCampo("PESSOA", "CODIGOPESSOA, NOMEPESSOA", "INSCRFEDERAL = :INSCRICAO and CODIGOPESSOA <> :PESSOA",
                                              {Campo("INSCRFEDERAL").AsVariant(), Campo("CODIGOPESSOA").AsVariant()});
        if (!outra[0].IsNull())
            nShowMessage(QString("A inscrição %1 também é de %2 - %3.")
                             .arg(Campo("INSCRFEDERAL").AsString(), outra[0].AsString(), outra[1].AsString()));
    }
};

N_CLASSE(TnZovDMPessoa);

}
