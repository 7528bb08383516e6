/*
 * Edits the events of a chart and keeps a list of them up to date. An event is analytic or
 * synthetic, and that type decides whether its accumulators can be used; two of these, for the
 * tenant and the owner, in turn decide whether an account can be given. Change handlers clear what
 * no longer applies, ConfigurarCampo opens and closes the fields to match, and ValidarDado checks
 * accounts and classification before saving. The list takes over a saved event by rewriting its
 * display text.
 */
#include "realtymenuDMEVENTO_U.h"
#include "nPontuarCampo.h"
#include "nUtilDB.h"
#include "zIriSFuncoes_U.h"

using namespace zIriTipos;

namespace realtymenuDMEVENTO_U {

namespace {

// Enabled and reset as one group. INQUILINO and PROPRIETARIO are also in Contas, so resetting them
// clears their accounts too.
constexpr const char *Acumuladores[] = {"IMOBILIARIA", "INQUILINO", "PROPRIETARIO", "PIS",        "CONFIS",      "IRPJ",
                                        "CSLL",        "ISS",       "IRRF",         "VLRALUGUEL", "VLRCOMISSAO", "VLRIRRF"};
constexpr const char *Taxas[] = {"TAXAMULTAEVENTO", "TAXAJUROEVENTO"};
/// A party has an account only where the event changes its total.
constexpr std::pair<const char *, const char *> Contas[] = {{"INQUILINO", "CODIGOCONTAINQ"}, {"PROPRIETARIO", "CODIGOCONTAPRO"}};

// Reads one setting of the selected office. An office without a row in the table gets neither the
// service nor the rates.
int64_t DoEscritorio(const QString &configuracao)
{
    return PegarValorCampo("EMPRESACONFIGURACAO", configuracao, "CODIGOESCRIT = :ESCRIT", {zIriSFuncoes_U::PegarCodigoEscritSelecao()})
        .AsInteger();
}

}

void TnMobDMEVENTO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // Leaving the analytic type sets the accumulators to none, which fires the two handlers below
    // and so empties the accounts as well.
    Campo("TIPOCLASSIFICACAO").OnChange = [this](TField &) {
        if (!Analitico())
            TrocarValorSelect();
    };
    for (const auto &[parte, conta] : Contas)
        Campo(parte).OnChange = [this, conta](TField &acumulador) {
            if (acumulador.AsInteger() == acNenhum)
                EdClearField(conta);
        };
    // The mask is passed as a function, so it is looked up when needed and not when the module
    // opens. With 9.99.99, typing 10203 gives 1.02.03.
    PontuarClassificacao(*this, "CLASSIFICACAO", [this] { return PegarMascaraEventos(); });
}

const QString &TnMobDMEVENTO::PegarMascaraEventos()
{
    // Once found, the mask is kept for the life of the module; a later change in OPCAOSISTEMA
    // isn't seen by it.
    if (FClassEvento.isEmpty())
        FClassEvento = PegarValorCampo("OPCAOSISTEMA", "MASCEVENTO").AsString();
    return FClassEvento;
}

void TnMobDMEVENTO::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    // Stops the new record at once, since a classification couldn't be laid out without the mask.
    if (PegarMascaraEventos().isEmpty())
        throw EnField(Campo("CLASSIFICACAO"), "Favor configurar a máscara padrão em Configurações / Opções Gerais");
}

// The analytic type is stored as 0, so a null type passes for analytic here; callers for which
// that matters test for null first.
bool TnMobDMEVENTO::Analitico() const { return Campo("TIPOCLASSIFICACAO").AsInteger() == tcAnalitico; }

void TnMobDMEVENTO::HabilitaDesabilitaSelect(bool sim)
{
    for (const char *acumulador : Acumuladores)
        EdEnabledField(acumulador, sim);
}

void TnMobDMEVENTO::TrocarValorSelect()
{
    for (const char *acumulador : Acumuladores)
        Campo(acumulador) = acNenhum;
}

void TnMobDMEVENTO::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    for (const auto &[parte, conta] : Contas)
        EdEnabledField(conta, Campo(parte).AsInteger() != acNenhum);
    if (Trata(campo, "TIPOCLASSIFICACAO")) {
        // Without the null test, a record with no type yet would have its accumulators open.
        const bool analitico = !Campo("TIPOCLASSIFICACAO").IsNull() && Analitico();
        HabilitaDesabilitaSelect(analitico);
        EdEnabledField("CODIGOSERVICONOTA", analitico && DoEscritorio("EMITIRNOTALOCACAO") == 1);
    }
    // The rates depend on the office and not on a field, so they are looked at only in the call
    // without one, which spares a query at each change.
    if (campo)
        return;
    const bool porEvento = DoEscritorio("CALCULOJUROMULTALOC") == mjPorEvento;
    for (const char *taxa : Taxas)
        EdRequiredField(taxa, EdEnabledField(taxa, porEvento));
}

void TnMobDMEVENTO::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    // Only the call without a field fills them, so a rate being emptied isn't put back to 0 by its
    // own change. Closed rates are filled too.
    for (const char *taxa : Taxas)
        if (!campo && nClientDataSet.Editando() && Campo(taxa).IsNull())
            Campo(taxa) = 0;
}

void TnMobDMEVENTO::ValidarConta(const TField &conta) const
{
    constexpr int Analitica = 2;
    // An account that doesn't exist reads as type 0 and gets the same refusal as one of another
    // type.
    if (PegarValorCampo("FPRCONTA", "TIPOCONTA", "CODIGOCONTA = :CONTA", {conta.AsInteger()}).AsInteger() != Analitica)
        throw EnField(conta, "Conta inválida!\n\rA conta informada deve ser do tipo analítica!");
}

void TnMobDMEVENTO::ValidarDado()
{
    // Done before the inherited validation, which then sees null instead of 0 for a missing
    // account.
    for (const auto &[parte, conta] : Contas) {
        if (Campo(conta).AsInteger() > 0)
            ValidarConta(Campo(conta));
        else
            EdClearField(conta); // 0 is none
    }
    TnDMClientDataSet::ValidarDado();
    nClassification.Validar(nClientDataSet);
}

void TnMobDMEVENTO::nClientDataSetBeforeDelete()
{
    TnDMClientDataSet::nClientDataSetBeforeDelete();
    // An event with others below it in the chart can't go, or these would lose their group.
    nClassification.ValidarExclusao(nClientDataSet);
}

// ---- the list

void TnMobDCEVENTO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PerfCadNaoTrazNadaManual = nmfNormal;
}

void TnMobDCEVENTO::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    form.Plano = {.CampoClassif = "CLASSIFICACAO", .CampoTipo = "TIPOCLASSIFICACAO"};
}

void TnMobDCEVENTO::SincroCopiarDados(TnDMClientDataSet &origem)
{
    TnDMClientDataSet::SincroCopiarDados(origem);
    TnClientDataSet linhas; // a search may hide the row
    // The clone shares the rows but has its own cursor and filter, so the person's place in the
    // list doesn't move.
    linhas.CloneCursor(nClientDataSet);
    // Without this the rewritten text would count as a pending change of the list and could be
    // sent to the database.
    linhas.nLogChanges = false;
    if (!linhas.Locate(ChavePrimaria(), origem.ChaveGravada()))
        return;
    const char *marca = origem.Campo("TIPOCLASSIFICACAO").AsInteger() == tcAnalitico ? "." : " ";
    linhas.Edit();
    // Gives "1.01  .  Aluguel" for an analytic event and "2     Aluguel" for a synthetic one. The
    // three texts go into one arg call, so a "%1" inside a name isn't replaced in turn.
    linhas["DSEVENTO"] = QString("%1  %2  %3").arg(origem.Campo("CLASSIFICACAO").AsString(), marca, origem.Campo("DSEVENTO").AsString());
    linhas.Post();
}

N_CLASSE(TnMobDMEVENTO);
N_CLASSE(TnMobDCEVENTO);

}
