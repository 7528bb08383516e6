#include "nVKDConsultas.h"
#include "nFrmConGridPlanos.h"
#include "nFrmOferecido.h"

namespace nVKDConsultas {

static const TnFrmOferecido<TnFrmConGridPlanos> oferta("TnVKDFCProjetoItem");

void TnVKDDCProjetoItem::ConfigurarTabela()
{
    // The point only puts an analytic item behind the title of the same classification.
    Campo("DESCRITEMPROJETO").OnGetText = [](TField &campo, QString &texto, bool) {
        texto = campo.AsString();
        if (campo.DataSet()["TIPOPROJETO"].AsInteger() == 2)
            texto.replace("  .  ", "     ");
    };
}

}
