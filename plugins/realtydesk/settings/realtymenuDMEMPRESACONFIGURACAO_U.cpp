/*
 * Keeps the settings record of an office, of which there is one at most: inserting is offered only
 * while the data set is empty, and checked again after each post and refresh. The tax rates follow
 * EMITIRNOTALOCACAO, which enables them, and the automatic values fill the blank ones with 0.
 * Before saving, ValidarDado clears event codes of 0, then checks the events against the party
 * they concern and the two percentages against each other.
 */
#include "realtymenuDMEMPRESACONFIGURACAO_U.h"
#include "nExcecoes.h"

namespace realtymenuDMEMPRESACONFIGURACAO_U {

namespace {

constexpr const char *DaNota[] = {"LOCALIQIRRF", "LOCALIQPIS", "LOCALIQCOFINS", "LOCALIQCSLL", "LOCALIQISS", "LOCALIQISSRETIDO"};

/// The usual events, and the party whose total each has to change.
constexpr std::pair<const char *, const char *> Incidencias[] = {
    {"CODIGOEVENTOPROP", "PROPRIETARIO"},  {"CODIGOEVENTOINQUI", "INQUILINO"},    {"CODIGOEVENTOBONIF", "INQUILINO"},
    {"CODIGOEVENTOADMIN", "PROPRIETARIO"}, {"CODIGOEVENTOMULTALOC", "INQUILINO"}, {"CODIGOEVENTORESCCONT", "INQUILINO"}};

}

void TnMobDMEMPRESACONFIGURACAO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    for (const char *campo : {"PORCPADRTXADMIN", "CODIGOEVENTOPROP"})
        PegarDefinicao(campo).OnExit = [this](TField &) { ValidarPorcentagens(); };
}

void TnMobDMEMPRESACONFIGURACAO::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    // An import leaves the form's actions as they are; here and in OferecerInclusao() they are
    // changed just for normal use.
    if (!Importacao())
        ConfigurarActionForm({nActFExcluir, nActFConsultar, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo}, false);
    OferecerInclusao();
    EdRequiredField("DATAVCTOIMOVEL", true);
}

void TnMobDMEMPRESACONFIGURACAO::OferecerInclusao()
{
    if (!Importacao())
        ConfigurarActionForm({nActFInserir}, nClientDataSet.IsEmpty());
}

void TnMobDMEMPRESACONFIGURACAO::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (Trata(campo, "EMITIRNOTALOCACAO"))
        for (const char *aliquota : DaNota)
            EdEnabledField(aliquota, Campo("EMITIRNOTALOCACAO").AsInteger() == 1);
}

void TnMobDMEMPRESACONFIGURACAO::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    // Acts when no single field is named and the record is being edited, so a rate already filled
    // in is kept.
    for (const char *aliquota : DaNota)
        if (!campo && nClientDataSet.Editando() && Campo(aliquota).IsNull())
            Campo(aliquota) = 0;
}

void TnMobDMEMPRESACONFIGURACAO::ValidarPorcentagens() const
{
    // Equal values pass: a minimum of 5 with a default of 5 is fine, with 4 it is refused.
    if (Campo("PORCMINTXADMIN").AsFloat() > Campo("PORCPADRTXADMIN").AsFloat())
        throw EnField(Campo("PORCPADRTXADMIN"), "O porcentagem padrão está menor que o minimo.");
}

void TnMobDMEMPRESACONFIGURACAO::ValidarDado()
{
    // Runs before the base validation, so that it and the lookups below find an empty field
    // instead of code 0.
    for (const char *evento : {"PROP", "INQUI", "BONIF", "ADMIN", "MULTALOC", "RESCCONT", "IRRF"})
        if (const QString campo = QString("CODIGOEVENTO") + evento; Campo(campo).AsInteger() == 0) // 0 is none
            EdClearField(campo);
    TnDMClientDataSet::ValidarDado();
    for (const auto &[campo, parte] : Incidencias)
        if (EdFindValueDataSetLookup(campo, parte) == Variant(0))
            throw EnField(Campo(campo), "Evento sem incidência p/ " + QString(parte).toLower());
    ValidarPorcentagens();
    // Stored as 0 or 1 whatever came in: 2 becomes 1.
    Campo("CFGINFRENDIMENTOS") = Campo("CFGINFRENDIMENTOS").AsInteger() == 0 ? 0 : 1;
}

void TnMobDMEMPRESACONFIGURACAO::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    OferecerInclusao();
}

void TnMobDMEMPRESACONFIGURACAO::nClientDataSetAfterRefresh()
{
    TnDMClientDataSet::nClientDataSetAfterRefresh();
    OferecerInclusao(); // another office may have been chosen
}

N_CLASSE(TnMobDMEMPRESACONFIGURACAO);

}
