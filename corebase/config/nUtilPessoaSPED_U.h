#pragma once
#include "nUtilPessoa_U.h"

namespace nUtilPessoaSPED_U {

/// The persons of fiscal files: how importers look for a participant, and when they change one instead of adding another.
///
///     auto &pessoas = ControlePessoaSPED();
///     pessoas.PodeAlterarPessoa = true;
///     pessoas.AlterarPessoaCampos = {"NOMEPESSOA", "INSCRESTAD"};
///     if (!pessoas.ProcurarPessoa(participante.INSCRFEDERAL, true, tipo))
///         codigo = pessoas.InserirPessoaSped(participante, tipo, false);
class TnUtilPessoaSPED : public nUtilPessoa_U::TnUtilPessoa {
    using TPessoaRecord = nUtilPessoa_U::TPessoaRecord;

public:
    static constexpr int PorNome = 3; ///< the kind of file that knows persons by their names only

    bool PodeAlterarPessoa = false; ///< persons take over what files say, in these columns:
    QStringList AlterarPessoaCampos;

    // With "alterar", a person that may be changed counts as not found, so that the importer goes on to InserirPessoaSped.
    bool ProcurarPessoa(const QString &valor, bool alterar, int tipo)
    {
        return Aceitar(tipo == PorNome ? EncontrarPessoaPorNome(valor) : EncontrarPessoaPorInscrFed(valor), alterar);
    }
    bool ProcurarPessoaCustom(const QString &campos, const VariantList &valores, bool alterar)
    {
        return Aceitar(EncontrarPessoaCustom(campos, valores), alterar);
    }
    /// By registration, else by name.
    bool ProcurarPessoaExterior(const QString &inscrFederal, const QString &nome, bool alterar);

    /// Changes the person found last where that is allowed, else adds one; "incluir" adds in any case. Answers the code.
    int64_t InserirPessoaSped(TPessoaRecord pessoa, int tipo, bool incluir);
    /// For a person that was found: a rural producer is registered once for each of its state registrations, other persons
    /// are changed where that is allowed. Answers the code that the document belongs to.
    int64_t VerificarReinclusaoProdRural(TPessoaRecord pessoa, int tipo);

    /// Whether several persons have the registration.
    bool ExisteInscrFederalIgual(const QString &inscrFederal) const;
    /// Whether the person found last pays ICMS: it has a state registration.
    bool GetContribuinte() const { return TemNumero(GetValorCampo("INSCRESTAD").AsString()); }

private:
    bool Aceitar(bool achou, bool alterar) const { return achou && !(alterar && PodeAlterarPessoa); }
};

TnUtilPessoaSPED &ControlePessoaSPED();

}
