/*
 * Shows projects and their items, read from the central where one is set. Opening swaps the
 * connection, the filter keeps an office to its own projects, and the same NaCentral test helps
 * decide whether actions are offered.
 */
#include "nVKDConsultas.h"
#include "nFrmConGridPlanos.h"
#include "nFrmOferecido.h"
#include "nDMPersonalizacao.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nVKDSFuncoes_U.h"

using namespace nVKDSFuncoes_U;

namespace nVKDConsultas {

static const TnFrmOferecido<TnFrmConGridPlanos> oferta("TnVKDFCProjetoItem");

void TnVKDDCProjeto::nClientDataSetOpen()
{
    // The connection has to be in place before the base class opens the dataset; an active one is
    // left alone.
    if (!nClientDataSet.Active() && NaCentral()) {
        ExigirCentral();
        nClientDataSet.Conexao = &nSQLConnectionNew();
        SetIgnorarLookup(true); // the names behind its codes aren't those of this database
    }
    TnDMClientDataSet::nClientDataSetOpen();
}

void TnVKDDCProjeto::DoMontarFiltro(QString &condicao) const
{
    TnDMClientDataSet::DoMontarFiltro(condicao);
    // The parentheses keep an "or" in the earlier condition from reaching past the customer's
    // restriction.
    if (NaCentral() && PegarModuloAtual() != npmnCat)
        condicao = TemDados("(", condicao, ") and ")
            + QString("t_t.CODIGOPROJETO in (select CODIGOPROJETO from PROJETO where CODIGOCLIENTE = %1)")
                  .arg(ValorParaSQL(nDMPersonalizacao.GetPersoCodigo()));
}

void TnVKDDCProjeto::GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler,
                                      const TnPerModulos &modulos)
{
    if (NaCentral() || PegarModuloAtual() == npmnVKD)
        GerarPrincActionDeclarado(classe, acoes, handler, modulos);
}

void TnVKDDCProjetoItem::ConfigurarTabela()
{
    // The point only puts an analytic item behind the title of the same classification.
    Campo("DESCRITEMPROJETO").OnGetText = [](TField &campo, QString &texto, bool) {
        texto = campo.AsString();
        // Both strings have five characters, so the text keeps its length.
        if (campo.DataSet()["TIPOPROJETO"].AsInteger() == 2)
            texto.replace("  .  ", "     ");
    };
}

}
