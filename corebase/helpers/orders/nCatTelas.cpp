/*
 * Opens the desk's forms by class name, so this code needs no type of the plug-in that holds them.
 * Consultations and readings get their parameters as text, run and are then shown; registration
 * forms are opened or refreshed, moved to a key and shown, modally where the caller needs the
 * person's answer. Both paths start in Abrir, which reports a class that can't be created. Quick
 * access and the itinerary selection first look among the open modules, by caption, before they
 * open another form.
 */
#include "nCatSQL.h"
#include "nCorControle.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"

namespace nCatSfuncoes_U {

namespace {

using TnValores = std::vector<std::pair<const char *, QString>>;

template <class T> T &Abrir(const QString &classe)
{
    T *modulo = CriarDM<T>(classe);
    // FaltaDM has to raise, since the pointer is dereferenced right after; its message carries the
    // class name.
    if (!modulo)
        FaltaDM(classe);
    return *modulo;
}

/// Runs the process and shows it; one that fails doesn't stay open.
void Executar(const QString &classe, const TnValores &valores, bool maximizado = false)
{
    auto &processo = Abrir<TnDMPowerParam>(classe);
    try {
        // Set before the form exists; the run is the explicit call below, once the parameters are
        // filled.
        processo.NaoExecutarAutomatico = true;
        processo.CriarForm().Maximizado = maximizado;
        if (auto *consulta = dynamic_cast<TnDMPowerParamGrid *>(&processo))
            consulta->nDBGrid.Foco = false;
        for (const auto &[nome, valor] : valores)
            processo.Param(nome) = valor;
        processo.Executar();
    } catch (...) {
        DestruirDM(&processo);
        throw;
    }
    ShowForm(processo);
}

void AcessoRapido(const QString &classe, int tipo, bool filtrarUsuario, bool ehItem)
{
    // A part of the caption is enough, so an open orders window also answers a request for visits.
    // It is shown as it stands, without the new type and filters.
    if (TnFormulario *aberto = FindFormCaption("Acesso Rápido"))
        return ShowForm(aberto->Modulo);
    Executar(classe,
             {{"pTipoConsulta", QString::number(tipo)},
              {"pFiltrarUsuario", filtrarUsuario ? "-1" : "0"},
              {"pEhConsultaItem", ehItem ? "-1" : "0"}},
             true);
}

TnDMClientDataSet &Posicionar(const QString &classe, const VariantList &chave)
{
    auto &cadastro = Abrir<TnDMClientDataSet>(classe);
    cadastro.CriarForm();
    // Another station may have changed the rows since they were read; what is being typed here stays.
    if (!cadastro.nClientDataSet.Active())
        cadastro.nClientDataSetOpen();
    else if (!cadastro.nClientDataSet.Editando())
        cadastro.Refresh();
    // Searched after the refresh, so that a row added since the last read is found.
    cadastro.BuscarRegistro(chave);
    return cadastro;
}

void MostrarItem(const QString &classe, const QString &tabela, const QString &chave, int64_t numero, int64_t item, const QString &foco)
{
    // max() over no rows is null, which becomes 1; with items 1 and 4 the form opens on 4.
    if (item == 0)
        item = VarToIntDef(PegarValorCampo(tabela, "max(" + chave + "ITEM)", chave + " = :NUMERO", {numero}), 1);
    TnDMClientDataSet &cadastro = Posicionar(classe, {numero, item});
    ShowForm(cadastro);
    cadastro.EdFocusedField(foco);
}

}

TnFormulario *FindFormCaption(const QString &texto)
{
    // Upper and lower case differ here, modules without a form are passed over, and the first
    // match wins.
    for (const TnDM *modulo : DMsAbertos())
        if (modulo->Form() && modulo->Form()->Caption.contains(texto))
            return modulo->Form();
    return nullptr;
}

void SetColorField(TField &campo, int cor)
{
    // Without a painter installed the colour is dropped silently.
    if (FOnColorirControle)
        FOnColorirControle(campo, cor);
}

void LeituraOrdemServico(const QString &ordem, const QString &item, const QString &subitem)
{
    Executar("TnCatDPLeituraOS", {{"pNumeroOS", ordem}, {"pNumeroOSItem", item}, {"pNumeroOSSubitem", subitem}});
}

void LeituraVisita(const QString &visita, const QString &item)
{
    Executar("TnCatDPLeituraVisita", {{"pNumeroVisita", visita}, {"pNumeroVisitaItem", item}});
}

void LeituraDadosContatoComercial(int64_t contato)
{
    Executar("TnCatDPConsultaDadosContatoComercial", {{"pContatoComercial", QString::number(contato)}});
}

void SelecionarRoteiroItem(int64_t roteiro, int64_t ordem, int64_t item, int64_t subitem)
{
    // While that form is open a second request does nothing, whatever its numbers.
    if (!FindFormCaption("Itens do Roteiro"))
        Executar("TnCatDPSelecionarRoteiroItem",
                 {{"pCodigoRoteiro", QString::number(roteiro)},
                  {"pNumeroOS", QString::number(ordem)},
                  {"pNumeroOSItem", QString::number(item)},
                  {"pNumeroOSSubitem", QString::number(subitem)}});
}

void ConsultaAcessoRapidoOS(int tipoConsulta, bool filtrarUsuario, bool ehConsultaItem)
{
    AcessoRapido("TnCatDPConsultaAcessoRapidoOS", tipoConsulta, filtrarUsuario, ehConsultaItem);
}

void ConsultaAcessoRapidoVisita(int tipoConsulta, bool filtrarUsuario, bool ehConsultaItem)
{
    AcessoRapido("TnCatDPConsultaAcessoRapidoVisita", tipoConsulta, filtrarUsuario, ehConsultaItem);
}

void CadastroOrdemServicoItem(int64_t ordem, int64_t item)
{
    MostrarItem("TnCatDMOrdemServicoItem", "ORDEMSERVICOITEM", "NUMEROOS", ordem, item, "ResumoOSItem");
}

void CadastroVisitaItem(int64_t visita, int64_t item)
{
    MostrarItem("TnCatDMVisitaItem", "VISITAITEM", "NUMEROVISITA", visita, item, "RESUMOVISITAITEM");
}

bool CadastroVisita(int64_t visita) { return ShowModal(Posicionar("TnCatDMVisita", {visita})); }
bool CadastroOutraAtividadeUsu(int64_t codigo) { return ShowModal(Posicionar("TnCatDMOutraAtividadeUsu", {codigo})); }

}
