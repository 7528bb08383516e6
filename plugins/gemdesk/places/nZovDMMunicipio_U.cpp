/*
 * Edits municipalities: whether the state belongs to Brazil decides which fields are open,
 * required or emptied, and the chosen service tax system decides which versions are offered. The
 * base class handles the masks, fed by the constant Municipio. Values that a foreign state pushes
 * out wait in brasileiros until a Brazilian one is chosen, and the map is cleared when an
 * insertion or edition begins. The second class just adapts field definitions before its data set
 * opens, for two modules.
 */
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nZovDMComMascaras_U.h"
#include "nZovSMensagens.h"

using namespace nZovDMComMascaras_U;

namespace nZovDMMunicipio_U {
namespace {

constexpr TnZovDMComMascaras::TnUnidade Municipio{{"MASCINSCRMUNIC", nZovSFormatoMascInscrMunicipal, nZovSAtualizarIncricaoMunCadastros},
                                                  {"MASCATIVMUNIC", nZovSFormaroMascAtivMunicipal, nZovSAtualizarAtividadeMunCadastros},
                                                  "ATIVMUNIC",
                                                  "CODIGOATIVMUNIC",
                                                  nZovSErroFormatacaoAtivMunCadastros,
                                                  "ngemRRMunicipio"};

}

/// Municipalities by state and code. Each also gets the single number by which the real-estate product knows it.
class TnZovDMMunicipio : public TnZovDMComMascaras {
public:
    TnZovDMMunicipio() : TnZovDMComMascaras(Municipio) {}
    void AntesConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ConfigurarAutoRequerido(TField *campo) override;
    void ValidarDado() override;

protected:
    // Without this, values set aside in a row that was then cancelled would turn up in the next
    // one.
    void nClientDataSetBeforeInsert() override { brasileiros.clear(); }
    void nClientDataSetBeforeEdit() override { brasileiros.clear(); }
    void FormatarInscricoes(const QString &nova, const QString &antiga, const QString &condicao, const VariantList &chave) override;

private:
    /// While no state is chosen it counts as one of Brazil.
    bool Brasileiro() const;
    void CarregarSistemasISS();
    void CarregarVersoesISS();
    void Numerar();
    void TrocarPais();

    std::unique_ptr<TnClientDataSet> cdsVersoes;
    std::map<QString, Variant> brasileiros; ///< of the row that is being typed, while its state is none of Brazil's
    // The number last handed out by Numerar, by which it tells its own proposal from a number that
    // came from elsewhere.
    Variant numeroDado;
};

bool TnZovDMMunicipio::Brasileiro() const
{
    // The search is for a foreign state, not for a Brazilian one, so a code that ESTADO does not
    // have counts as Brazilian too. Every call is a query.
    return !PegarTemRegistro("ESTADO", "SIGLAESTADO = :ESTADO and ESTADOBRASIL = '0'", {Campo("SIGLAESTADO").AsString()});
}

// ---- the systems that receive the service tax's declarations

void TnZovDMMunicipio::AntesConfigurar(TnFormulario &form)
{
    TnZovDMComMascaras::AntesConfigurar(form);
    CarregarSistemasISS();
}

void TnZovDMMunicipio::CarregarSistemasISS()
{
    // The assignment yields the list inside the definition, so what is appended through opcoes is
    // offered at once. "Nenhum" stays first, ahead of the names in alphabetical order.
    auto &opcoes = PegarDefinicao("SISTEMAISS").NomesValores = {{"Nenhum", "0"}};
    const auto sistemas = ExecutarSQL("select DESCRISAO, CODIGOSISTEMA from SISTEMAISS order by DESCRISAO");
    sistemas->ForEach([&] { opcoes.emplace_back(sistemas->Fields(0).AsString(), sistemas->Fields(1).AsString()); });
    EdEnabledField("SISTEMAISS", !sistemas->IsEmpty());
}

void TnZovDMMunicipio::CarregarVersoesISS()
{
    if (!cdsVersoes) {
        // Of the specific systems (3) the municipality has its own: there is nothing to choose.
        cdsVersoes = ExecutarSQL("select DESCRISAO, VERSAO, CODIGOSISTEMA from VERSAOISS where CODIGOSISTEMA <> 3 "
                                 "order by CODIGOSISTEMA, VERSAO");
        cdsVersoes->SetIndexFieldNames("CODIGOSISTEMA;VERSAO");
    }
    // The versions of all systems are read once, and a change of system just moves this range. It
    // holds one value, for the first field of the index, so the index has to begin with
    // CODIGOSISTEMA.
    cdsVersoes->SetRange({Campo("SISTEMAISS").AsInteger()});
    auto &opcoes = PegarDefinicao("VERSAOISS").NomesValores = {};
    cdsVersoes->ForEach([&] { opcoes.emplace_back(cdsVersoes->Fields(0).AsString(), cdsVersoes->Fields(1).AsString()); });
    EdEnabledField("VERSAOISS", !opcoes.empty());
}

// ---- rules

void TnZovDMMunicipio::ConfigurarCampo(TField *campo)
{
    TnZovDMComMascaras::ConfigurarCampo(campo);
    if (Trata(campo, "SIGLAESTADO") || Trata(campo, "SIMPLESFEDERAL")) {
        const bool brasileiro = Brasileiro();
        for (const char *nome :
             {"CODIGOESTAD", "CODIGOFEDERAL", "CODIGORAIS", "CODIGOSECUND", "MASCINSCRMUNIC", "MASCATIVMUNIC", "SIMPLESFEDERAL"})
            EdEnabledField(nome, brasileiro);
        EdEnabledField("ALIQSIMPLESFEDERAL", brasileiro && Campo("SIMPLESFEDERAL").AsBoolean());
        // What is required depends on the same two fields, so it is worked out again for the whole
        // row.
        ConfigurarAutoRequerido(nullptr);
    }
    if (Trata(campo, "SISTEMAISS")) {
        CarregarVersoesISS();
        // Without a field the whole row is being set up and nobody has changed the system, so the
        // stored version is left alone. After a change, Locate looks among the versions of the new
        // system: version 9 of system 1 is cleared when system 2 offers just version 10.
        if (campo && !cdsVersoes->Locate("VERSAO", Campo("VERSAOISS").AsVariant()))
            EdClearField("VERSAOISS"); // it was one of the system before
    }
}

void TnZovDMMunicipio::ConfigurarAutoRequerido(TField *campo)
{
    TnZovDMComMascaras::ConfigurarAutoRequerido(campo);
    const bool brasileiro = Brasileiro();
    for (const char *nome : {"MASCINSCRMUNIC", "MASCATIVMUNIC", "SIMPLESFEDERAL"})
        EdRequiredField(nome, brasileiro);
    EdRequiredField("ALIQSIMPLESFEDERAL", brasileiro && Campo("SIMPLESFEDERAL").AsBoolean());
}

void TnZovDMMunicipio::ConfigurarAutoValor(TField *campo)
{
    TnZovDMComMascaras::ConfigurarAutoValor(campo);
    if (!nClientDataSet.Editando())
        return;
    ProporMascara("MASCINSCRMUNIC");
    ProporMascara("MASCATIVMUNIC");
    if (Trata(campo, "SIGLAESTADO"))
        TrocarPais();
    // The rest belongs to the pass over the whole row, which comes without a field.
    if (campo)
        return;
    if (!Campo("SIMPLESFEDERAL").AsBoolean())
        EdClearField("ALIQSIMPLESFEDERAL");
    Numerar();
}

// Runs when the state changes and again in the pass over the whole row, so it has to bear
// repetition. try_emplace keeps the value that was set aside first: with 420240 in CODIGORAIS, a
// second run finds the 0 written by the first one and does not put it in the map.
void TnZovDMMunicipio::TrocarPais()
{
    if (Brasileiro()) {
        // The map is emptied as its content is taken out. Going from one Brazilian state to
        // another afterwards finds nothing to give back and leaves what was typed since.
        for (const auto &[nome, valor] : std::exchange(brasileiros, {}))
            Campo(nome) = valor;
        return;
    }
    // What only a Brazilian municipality has comes back if the other country was a slip.
    for (const char *nome : {"CODIGOESTAD", "CODIGOFEDERAL", "CODIGORAIS", "SIMPLESFEDERAL", "ALIQSIMPLESFEDERAL"})
        brasileiros.try_emplace(nome, Campo(nome).AsVariant());
    for (const char *codigo : {"CODIGOESTAD", "CODIGOFEDERAL", "CODIGORAIS"})
        Campo(codigo) = 0;
    EdClearField("SIMPLESFEDERAL");
    EdClearField("ALIQSIMPLESFEDERAL");
}

// Draws a number if there is none, or if a row under insertion still holds the one given here. A
// number typed by hand differs from numeroDado and stays, as does the one that an existing row
// already has.
void TnZovDMMunicipio::Numerar()
{
    // Again before the post: while the row was being typed its number may have gone to another one.
    if (TField &numero = Campo("CODIGOMUNICIPIO");
        numero.IsNull() || (nClientDataSet.State() == dsInsert && numero.AsVariant() == numeroDado))
        numero = numeroDado = PegarProximoCodigo("MUNICIPIO", "CODIGOMUNICIPIO");
}

void TnZovDMMunicipio::ValidarDado()
{
    TnZovDMComMascaras::ValidarDado();
    ValidarSimplesFederal();
    // Unlike those of the states, these masks are checked whatever the country.
    ValidarMascara(Municipio.Inscricao);
    ValidarMascara(Municipio.Atividade);
    PerguntarSeFormata();
}

void TnZovDMMunicipio::FormatarInscricoes(const QString &nova, const QString &, const QString &condicao, const VariantList &chave)
{
    // Municipal registrations are laid out in ESTAB alone, and the old mask is not used: a stored
    // "1-234" becomes "12.34" under "99.99".
    FormatarNovaMascaraDB(nova, "ESTAB", "INSCRMUNIC", "CODIGOEMPRESA, CODIGOESTAB", condicao, chave);
}

N_CLASSE(TnZovDMMunicipio);

class TnZovDCMunicipio : public TnDMClientDataSet {
protected:
    // The definitions are changed before the base class goes on with the opening. Rows that were
    // stored in plain text still read as they are.
    void nClientDataSetBeforeOpen() override
    {
        if (PegarModuloAtual() == npmnVKD || PegarModuloAtual() == npmnCat) { // their databases keep these enciphered
            for (const char *campo : {"NOMEMUNIC", "CEPMUNIC", "CODIGORAIS"})
                PegarDefinicao(campo).Criptografar = true;
            PegarDefinicao("NOMEMUNIC").MaxLength = 48;
            PegarDefinicao("CEPMUNIC").MaxLength = 16;
        }
        TnDMClientDataSet::nClientDataSetBeforeOpen();
    }
};

N_CLASSE(TnZovDCMunicipio);

}
