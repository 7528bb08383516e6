/*
 * Shows the details of an asset group as filter fields in a window. The group's code comes from
 * the OnValor callback; the details are read from the database and become typed parameters, and a
 * panel is built on these. A change of group replaces both parameters and panel.
 */
#include "nPatControleDetalheGrupo_U.h"
#include "nPainelCampos.h"
#include "nPatServicosGrupo.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QVBoxLayout>

using namespace nPatServicosGrupo;

namespace nPatControleDetalheGrupo_U {

// The panel goes before the parameters it was built on. If its window has already destroyed it,
// the QPointer is null and nothing happens.
TControleDetalheGrupo::~TControleDetalheGrupo() { delete painel; }

void TControleDetalheGrupo::CriarControles(QWidget *destino)
{
    if (const QString grupo = OnValor ? Trim(OnValor()) : QString(); !grupo.isEmpty() && destino)
        CriarParamsDetaleGrupo(Variant(grupo).AsInteger(), *destino);
}

void TControleDetalheGrupo::CriarParamsDetaleGrupo(int64_t codigoGrupo, QWidget &destino)
{
    // The old panel refers to the old parameters, so it has to go before they are replaced.
    delete painel;
    params = std::make_unique<TnpqPowerParam>();
    AdicionarParams(*params, codigoGrupo);
    params->CriarForm();
    painel = new TnPainelCampos(*params, &destino);
    (destino.layout() ? destino.layout() : new QVBoxLayout(&destino))->addWidget(painel);
}

void TControleDetalheGrupo::AdicionarParams(TnpqPowerParam &params, int64_t codigoGrupo)
{
    static const std::map<TnFieldType, const char *> Tipos = {
        {ftDate, "TnDateField"}, {ftFloat, "TnFloatField"}, {ftString, "TnStringField"}};
    const auto detalhes =
        ExecutarSQL("select * from PATGRUPODETALHE where CODIGOGRUPO = :pCodigoGrupo order by CODIGODETALHE", {codigoGrupo});
    const auto &detalhe = detalhes->PegarMapper<TMapperGrupodet>();
    for (; !detalhes->Eof(); detalhes->Next()) {
        const QString tipo = detalhe.TipoDetalhe.AsString();
        // The map covers the three types that TipoDoDetalhe can return, so at() finds an entry.
        const TnPropriedades propriedades{{"Tipo", Tipos.at(TipoDoDetalhe(tipo))}, {"DisplayLabel", detalhe.Descricao.AsString()}};
        TField &campo = params.AddParam("Field_" + detalhe.CodigoDetalhe.AsString(), propriedades).Campo;
        if (detalhe.EhLista())
            OferecerValores(campo, detalhe.Valores.AsString());
        else
            campo.Definicao.Dicionario = tipo;
    }
}

QString TControleDetalheGrupo::GetNameControle(const TnFraControle &controle) { return controle.Campo().FieldName; }

QString TControleDetalheGrupo::PegarNomesValoresFromValor(const QString &valores)
{
    return TemDados({}, TnPatServicosGrupo::PegarNomesValoresFromValor(valores).join(';'), ";");
}

}
