/*
 * Runs the form for property inspections: it checks dates and contract as they are typed, requires
 * fields according to the kind of inspection, and offers the printout of a new one. The contract
 * is tied to the property from two sides, by the filter on its lookup and by ValidarContrato,
 * which runs on a change and again when a new row is validated. Whether the row is new is noted
 * before the post and used after it.
 */
#include "realtymenuDMIMOVELVISTORIA_U.h"
#include "nDialogos.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "npqUtil.h"
#include "realtymenuSSql_U.h"
#include "zIriSFuncoes_U.h"

using namespace realtymenuSSql_U;
using namespace zIriTipos;

namespace realtymenuDMIMOVELVISTORIA_U {

void TnMobDMIMOVELVISTORIA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // Either date can break the order, so both share the check and the error lands on the one just
    // changed.
    for (const char *data : {"DATASOLICITACAO", "DATAVISTORIA"})
        Campo(data).OnChange = [this](TField &mudada) { ValidarDatas(mudada); };
    Campo("CODIGOCONTRATO").OnChange = [this](TField &) { ValidarContrato(); };
}

void TnMobDMIMOVELVISTORIA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.CriarToolButton("Álbum de Fotos", "Álbum de Fotos", "F6", [this] { AbrirAlbum(); }, "abrir");
    form.CriarToolButton("Imprimir Vistoria", "Imprimir Vistoria", "Ctrl+Shift+I", [this] { Imprimir(); }, "imprimir");
    CriarDetalhe("TnMobDMIMOVELVISTORIAFOTO", ChavePrimaria(), "Fotos");
    // Not for the property itself: with one chosen, no other could be found.
    PegarDefinicao("CODIGOCONTRATO").OnFiltrarLink = [this](const TField &, QString &condicao) { DepoisCriarFiltroImovel(condicao); };
    form.AlinharFrame("DATAVISTORIA", "DATASOLICITACAO");
}

void TnMobDMIMOVELVISTORIA::DepoisCriarFiltroImovel(QString &condicao) const
{
    if (const TField &imovel = Campo("CODIGOIMOVEL"); !imovel.IsNull())
        Add(condicao, ValorParaSQL("t_t.CODIGOIMOVEL", "=", imovel.AsVariant()), " and ");
}

void TnMobDMIMOVELVISTORIA::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    // Once the inspection has a date its user is required; without one the field may stay empty.
    if (Trata(campo, "DATAVISTORIA"))
        EdRequiredField("CODIGOUSUARIO", !Campo("DATAVISTORIA").IsNull());
    if (Trata(campo, "TIPOVISTORIA"))
        ConfigurarCamposParaTipoVistoria();
}

// An addendum needs the earlier inspection, the office's own kind needs neither link, and other
// kinds need a contract. A field that ends up disabled is cleared, so changing a tenant's
// inspection to tvImobiliaria drops its contract.
void TnMobDMIMOVELVISTORIA::ConfigurarCamposParaTipoVistoria()
{
    const int64_t tipo = Campo("TIPOVISTORIA").AsInteger();
    for (const auto &[campo, pede] :
         {std::pair{"CODIGOVISTORIAADENDO", tipo == tvAdendo}, {"CODIGOCONTRATO", tipo != tvAdendo && tipo != tvImobiliaria}})
        if (EdRequiredField(campo, pede); !EdEnabledField(campo, pede))
            EdClearField(campo);
}

void TnMobDMIMOVELVISTORIA::ValidarDatas(const TField &mudada) const
{
    // The same day passes, as does an inspection without a date.
    if (const TField &feita = Campo("DATAVISTORIA"); !feita.IsNull() && feita.AsDateTime() < Campo("DATASOLICITACAO").AsDateTime())
        throw EnField(mudada, "Data da realização da vistoria não pode ser menor que a data da solicitação. Verifique!");
}

void TnMobDMIMOVELVISTORIA::ValidarContrato() const
{
    const TField &contrato = Campo("CODIGOCONTRATO");
    // A missing contract passes here; ConfigurarCamposParaTipoVistoria decides whether one is
    // required.
    if (!contrato.IsNull()
        && !PegarTemRegistro("CONTRATO", "CODIGOESCRIT = :ESCRIT and CODIGOCONTRATO = :CONTRATO and CODIGOIMOVEL = :IMOVEL",
                             {Campo("CODIGOESCRIT").AsInteger(), contrato.AsInteger(), Campo("CODIGOIMOVEL").AsInteger()}))
        throw EnField(contrato, "Contrato selecionado não pertence ao imóvel da vistoria. Verifique!");
}

void TnMobDMIMOVELVISTORIA::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    if (nClientDataSet.State() == dsInsert) // the property may have been changed after the contract was chosen
        ValidarContrato();
    const TField &adendo = Campo("CODIGOVISTORIAADENDO");
    if (!adendo.IsNull() && adendo.AsInteger() == Campo("CODIGOVISTORIA").AsInteger())
        throw EnField(adendo, "Uma vistoria não pode ser adendo de si mesma.");
}

void TnMobDMIMOVELVISTORIA::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // After the post the state is no longer dsInsert, so it is kept here for
    // nClientDataSetAfterPost.
    FImprimirVistoria = nClientDataSet.State() == dsInsert;
}

void TnMobDMIMOVELVISTORIA::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    // The answer is the index of the button, so 0 is Sim.
    if (FImprimirVistoria && PodeConfigurarVisual() && nMessageDlg("Desejas imprimir o documento ?", mtConfirmation, {"Sim", "Não"}) == 0)
        Imprimir();
}

void TnMobDMIMOVELVISTORIA::Imprimir()
{
    // The request date serves as both ends of the period, which narrows the report to that one
    // day.
    const QString data = Campo("DATASOLICITACAO").AsString();
    ShowReport("zIriRRVistoria",
               {{"pCodigoEscrit", Campo("CODIGOESCRIT").AsString()},
                {"pDataInicial", data},
                {"pDataFinal", data},
                {"pCodigoImovel", Campo("CODIGOIMOVEL").AsString()},
                {"pCodigoVistoria", Campo("CODIGOVISTORIA").AsString()}});
}

void TnMobDMIMOVELVISTORIA::AbrirAlbum()
{
    const int64_t escritorio = Campo("CODIGOESCRIT").AsInteger(), imovel = Campo("CODIGOIMOVEL").AsInteger(),
                  vistoria = Campo("CODIGOVISTORIA").AsInteger();
    zIriSFuncoes_U::AbrirAlbumFotos(SelectFotoPequenaImovelVistoria(escritorio, imovel, vistoria),
                                    SelectFotoGrandeImovelVistoria(escritorio, imovel, vistoria), {});
}

N_CLASSE(TnMobDMIMOVELVISTORIA);

}
