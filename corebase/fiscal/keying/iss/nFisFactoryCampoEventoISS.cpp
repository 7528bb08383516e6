/*
 * Connects the numeric code of an ISS field with the functions that run when the field changes, is
 * entered or has its button clicked. The three public getters look the code up in one constant
 * table through DoCampo and hand back the function, or an empty one. The change handlers work on
 * sibling fields of the same data set, found by name, and open or clear them by the value just
 * keyed. The button handlers open a consultation and store its result through Tomar.
 */
#include "nFisFactoryCampoEventoISS.h"
#include "nClientDataSet.h"
#include "nFisCamposISS.h"

using namespace nFisCamposISS;

namespace nFisFactoryCampoEventoISS {
namespace {

/// What can't be chosen any more isn't stored either.
void Esvaziar(TField &campo, const char *nome, bool sim)
{
    // A layout may lack the field, and a handler that runs on entering may meet a row that is
    // merely being browsed; neither case clears anything.
    if (TField *outro = campo.DataSet().FindField(nome); outro && sim && campo.DataSet().Editando())
        outro->Clear();
}

void GISSONLINEEntPrestadorOptanteDefIntChange(TField &campo) { Habilitar(campo, "AliqSN", TextoDe(campo, "PrestadorOptante") == "S"); }

void ISS4RLocalPrestacaoChange(TField &campo)
{
    const bool emOutroLugar = VarToIntDef(TextoDe(campo, "LocalPrestacao")) == 2;
    Habilitar(campo, "RecolhimentoImposto", emOutroLugar);
    Esvaziar(campo, "RecolhimentoImposto", !emOutroLugar);
}

void BHISSModeloDocumentoChange(TField &campo)
{
    // Compared as text, so "4" and "20" open both event fields while "04" would close them and,
    // during editing, empty them.
    const QString modelo = TextoDe(campo, "ModeloDocumento");
    const bool deEvento = modelo == "4" || modelo == "20";
    for (const char *nome : {"DataEvento", "DescricaoEvento"}) {
        Habilitar(campo, nome, deEvento);
        Esvaziar(campo, nome, !deEvento);
    }
}

void ISSQNDecTipoLancamentoChange(TField &campo)
{
    // ISSQNDecTipoEscrituracaoChange calls this too, with its own field as campo, so
    // TipoLancamento is read by name and may be absent.
    if (!campo.DataSet().FindField("TipoLancamento"))
        return;
    const QString lancamento = TextoDe(campo, "TipoLancamento");
    const bool temEscrituracao = campo.DataSet().FindField("TipoEscrituracao");
    // Where the layout has TipoEscrituracao, that field decides; otherwise "15N" opens the
    // reduction. The last letter decides the rest: "P" the kind of service, "S" the four
    // deductions.
    Habilitar(campo, "PercRedBaseCalc", temEscrituracao ? TextoDe(campo, "TipoEscrituracao") == "15" : lancamento == "15N");
    Habilitar(campo, "TipoServico", lancamento.endsWith('P'));
    Habilitar(campo, "ValorDedutivel;ValorMatSubempr;ValorTercSubEmpr;ImpPagTerceirizadas", lancamento.endsWith('S'));
}

void ISSQNDecTipoEscrituracaoChange(TField &campo)
{
    Habilitar(campo, "DeducaoPassagem;DeducaoDiaria", campo.AsString() == "3");
    // Repeated here because the call below returns before this field when the layout has no
    // TipoLancamento.
    Habilitar(campo, "PercRedBaseCalc", campo.AsString() == "15");
    ISSQNDecTipoLancamentoChange(campo);
}

void Tomar(TField &campo, const Variant &escolhido)
{
    // A null choice leaves the value as it was.
    if (escolhido.IsNull() || !campo.DataSet().Active())
        return;
    campo.DataSet().Edit();
    campo = escolhido;
}

void BHISSCodigoServicoButtonClick(TField &campo) { Tomar(campo, Escolher("TnZovDCServicoMunicipal", "CODIGO")); }
void BHISSLocalIncidenciaButtonClick(TField &campo) { Tomar(campo, Escolher("TnZovDCMunicipio", "CODIGORAIS")); }
// The consultation's name comes from the field's own definition, which lets one handler serve many
// codes.
void BHISSConsultaButtonClick(TField &campo) { Tomar(campo, Escolher(campo.Definicao.LinkLookupDataSetNome, "VALOR")); }

struct TnEventos {
    int Codigo = 0;
    void (*Change)(TField &) = nullptr;
    bool AoEntrar = false; ///< the change's rule runs then too
    void (*ButtonClick)(TField &) = nullptr;
};
constexpr TnEventos Eventos[] = {
    {71, GISSONLINEEntPrestadorOptanteDefIntChange, true},
    {101, ISSQNDecTipoEscrituracaoChange, true},
    {103, ISSQNDecTipoLancamentoChange, true},
    {2344, ISS4RLocalPrestacaoChange, true},
    {.Codigo = 2365, .ButtonClick = BHISSConsultaButtonClick},
    {.Codigo = 2366, .ButtonClick = BHISSCodigoServicoButtonClick},
    {.Codigo = 2367, .Change = BHISSModeloDocumentoChange, .ButtonClick = BHISSConsultaButtonClick},
    {.Codigo = 2368, .ButtonClick = BHISSConsultaButtonClick},
    {.Codigo = 2369, .ButtonClick = BHISSConsultaButtonClick},
    {.Codigo = 2370, .ButtonClick = BHISSConsultaButtonClick},
    {.Codigo = 2371, .ButtonClick = BHISSLocalIncidenciaButtonClick},
    {.Codigo = 2372, .ButtonClick = BHISSConsultaButtonClick},
    {.Codigo = 2374, .ButtonClick = BHISSConsultaButtonClick},
    {.Codigo = 2375, .ButtonClick = BHISSConsultaButtonClick},
    {.Codigo = 2378, .ButtonClick = BHISSConsultaButtonClick},
};

// A code outside the table, such as 2373, gets an entry of null pointers, which become empty
// functions: test them before calling.
TnEventos DoCampo(int64_t codigo)
{
    const auto achado = std::ranges::find(Eventos, codigo, &TnEventos::Codigo);
    return achado == std::end(Eventos) ? TnEventos() : *achado;
}

}

using TnEvento = TnFisFactoryCampoEventoISS::TnEvento;
TnEvento TnFisFactoryCampoEventoISS::PegarEventoOnChange(int64_t codigo) { return DoCampo(codigo).Change; }
TnEvento TnFisFactoryCampoEventoISS::PegarEventoOnEnter(int64_t codigo)
{
    return DoCampo(codigo).AoEntrar ? DoCampo(codigo).Change : nullptr;
}
TnEvento TnFisFactoryCampoEventoISS::PegarEventoOnButtonClick(int64_t codigo) { return DoCampo(codigo).ButtonClick; }

}
