/*
 * Keeps the header rows of old assets in a memory dataset that serves as a cache, and gives
 * registries a base that shows the header of their current row. The cache moves its range to one
 * asset and queries the tables only when that range is empty. `carregado` holds the pair shown
 * last, so repeated calls for the same row stop early. Whatever empties the cache or drops a row
 * must therefore reset `carregado` too.
 */
#include "nPatDMObjetoCabecalho_U.h"
#include "nDicionario.h"
#include "nUtilDB.h"

namespace nPatDMObjetoCabecalho_U {

static const QString Item = "CodigoPatrimonioObjCtb";

TnCabecalhosObjeto::TnCabecalhosObjeto()
{
    AddField("CodigoEmpresa", ftInteger).Visible = false;
    AddField(Item, ftLargeint).DisplayLabel = "Patrimônio";
    AddField("CodigoEstab", ftInteger).Definicao.Dicionario = "CODIGOESTAB";
    AddField("ContaCtb", ftLargeint).Definicao.Dicionario = "CONTACTBESPEC";
    AddField("DescrPatrimonio", ftString, 100).DisplayLabel = "Descrição";
    AddField("NumeroItem", ftLargeint).DisplayLabel = "Item";
    AddField("NumeroAdicao", ftInteger).DisplayLabel = "Adição";
    TField &valor = AddField("ValorPatrimonio", ftFloat);
    valor.DisplayLabel = "Valor";
    valor.DisplayFormat = "#,##0.00";
    AddField("Quantidade", ftLargeint).DisplayLabel = "Quantidade";
    Dicionario().Configurar(*this);
    nLogChanges = false;
    CreateDataSet();
    // SetRange in Mostrar and Esquecer passes its values in this order: company, then asset.
    SetIndexFieldNames("CodigoEmpresa;" + Item);
}

// The range is set first, so that IsEmpty speaks of this asset alone. With a 0 in either code
// nothing is queried and the range stays empty.
void TnCabecalhosObjeto::Mostrar(int64_t empresa, int64_t item)
{
    SetRange({empresa, item});
    if (IsEmpty() && empresa != 0 && item != 0)
        CopyDataCDS(*ExecutarSQL("select C.*, O.DESCRPATRIMONIO from PATRIMONIOOBJCTB C "
                                 "join PATRIMONIOOBJ O on O.CODIGOEMPRESA = C.CODIGOEMPRESA and O.CODIGOPATRIMONIOOBJ = C.CODIGOPATRIMONIOOBJ "
                                 "where C.CODIGOEMPRESA = :EMPRESA and C.CODIGOPATRIMONIOOBJCTB = :ITEM",
                                 {empresa, item}),
                    *this);
    First();
}

// Drops the cached row, so that the next Mostrar queries it afresh. The range stays on this asset,
// now empty.
void TnCabecalhosObjeto::Esquecer(int64_t empresa, int64_t item)
{
    SetRange({empresa, item});
    if (!IsEmpty())
        Delete();
}

void TnCabecalhosObjeto::ColocarEm(TnFormulario &form, const QString &titulo) { form.Cabecalho.push_back({this, titulo, {}, {}}); }

// ---- the registry

void TnPatDMObjetoCabecalho::CarregarCabecalho()
{
    const std::pair chave(Campo("CodigoEmpresa").AsInteger(), Campo(Item).AsInteger());
    if (carregado == chave)
        return;
    cdsDadosObj.Mostrar(chave.first, chave.second);
    // Recorded only after Mostrar succeeds: if the query raises, the next call for this asset
    // tries again.
    carregado = chave;
}

void TnPatDMObjetoCabecalho::LimparCabecalho()
{
    EmptyDataSetCDS(cdsDadosObj);
    carregado.reset();
}

void TnPatDMObjetoCabecalho::AtualizarCabecalho()
{
    if (AcessoMenu)
        return;
    cdsDadosObj.Esquecer(CodigoEmpresa, CodigoPatrimonioObjCtb);
    // Nothing is read here; the next CarregarCabecalho does that.
    carregado.reset();
}

// The cache goes first, and `carregado` with it. Otherwise CarregarCabecalho would return early
// for an unchanged asset and leave the header empty.
void TnPatDMObjetoCabecalho::Refresh()
{
    LimparCabecalho();
    TnDMClientDataSet::Refresh();
    CarregarCabecalho();
}

void TnPatDMObjetoCabecalho::LimparChaveConfig()
{
    TnDMClientDataSet::LimparChaveConfig();
    // The cached rows stay, so showing the same asset again costs a range and no query.
    carregado.reset();
}

void TnPatDMObjetoCabecalho::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    CarregarCabecalho();
    EdReadOnlyField(Item, !AcessoMenu); // which takes its search too
    EdTabStopField(Item, AcessoMenu);
}

void TnPatDMObjetoCabecalho::DoCodigoPatrimonioObjCtbChange() { ChecarConfigurarCampo(Item); }

void TnPatDMObjetoCabecalho::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    PegarDefinicao(Item).CaptionSeparador = "Item";
}

void TnPatDMObjetoCabecalho::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    cdsDadosObj[Item].Visible = false;
    cdsDadosObj.ColocarEm(form);
    Campo(Item).OnChange = [this](TField &) { DoCodigoPatrimonioObjCtbChange(); };
}

void TnPatDMObjetoCabecalho::DoFormDestroy()
{
    TnDMClientDataSet::DoFormDestroy();
    // Undoes the handler from DepoisConfigurar, which captures this object.
    Campo(Item).OnChange = nullptr;
}

void TnPatDMObjetoCabecalho::nClientDataSetAfterInsert()
{
    TnDMClientDataSet::nClientDataSetAfterInsert();
    if (AcessoMenu)
        return;
    // Company before asset: assigning the asset fires its OnChange, and CarregarCabecalho needs
    // both halves of the key.
    Campo("CodigoEmpresa") = CodigoEmpresa;
    Campo(Item) = CodigoPatrimonioObjCtb;
    // Not every registry has this field.
    if (TField *data = nClientDataSet.FindField("DataLctoPat"))
        *data = DataLctoPat;
}

}
