/*
 * Adds a button to the clause's form that puts a bracketed name into its text. Rentals and sales
 * have different names, so the row's CODIGOMODULO must be set before the list can be built.
 */
#include "realtymenuDMDOCCONTRCLAUSULA_U.h"
#include "nExcecoes.h"
#include "realtymenuMarcadores_U.h"
#include "realtymenuParametrosContrato_U.h"

using namespace realtymenuParametrosContrato_U;

namespace realtymenuDMDOCCONTRCLAUSULA_U {

void TnMobDMDOCCONTRCLAUSULA::DepoisConfigurar(TnFormulario &form)
{
    TnDMDoModulo::DepoisConfigurar(form);
    CriarBotaoParametros();
}

void TnMobDMDOCCONTRCLAUSULA::CriarBotaoParametros()
{
    Form()->CriarToolButton("Parâmetros", "Adicionar Parâmetros", "F6", [this] { AdicionarParametro(); }, "novo");
}

void TnMobDMDOCCONTRCLAUSULA::AdicionarParametro()
{
    const TField &modulo = Campo("CODIGOMODULO");
    if (modulo.IsNull())
        throw EnField(modulo, "Escolha primeiro entre locação e vendas: os parâmetros são outros.");
    nClientDataSet.Edit();
    // The tables keep the module's number plus one, 53 for rentals. Any other value gets the names
    // of sales.
    const QStringList parametros = modulo.AsInteger() == npmnLoc + 1 ? CriarDicionarioLocacao() : CriarDicionarioVenda();
    // An empty answer means that nothing was picked, and the text stays as it was.
    if (const QString parametro = realtymenuMarcadores_U::EscolherMarcador("Dicionários", parametros); !parametro.isEmpty())
        Form()->InserirTexto(Campo("TEXTO"), parametro);
}

N_CLASSE(TnMobDMDOCCONTRCLAUSULA);

}
