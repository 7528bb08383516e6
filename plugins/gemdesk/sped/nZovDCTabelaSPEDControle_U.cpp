/*
 * Builds a lookup of SPED codes by letting a controller fill a grouped list, then showing the same
 * rows through a cloned cursor. Derived classes change only which groups or codes the controller
 * is given. The list stays alive as a member because drawing and closing still run its handlers,
 * and its cursor is first moved to the row of the visible one.
 */
#include "nControleConsulta_U.h"
#include "nControleTabelaSPED_U.h"
#include "nFisSConsts.h"

namespace nZovDCTabelaSPEDControle_U {

/// The list of SPED codes under their groups, for links that open it by name. It is read once, when it is made.
class TnZovDCTabelaSPEDControle : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Refresh() override {}
    QString CamposPesquisaChave() const override { return "GRUPOTABSPED;DESCRICAO"; }

protected:
    // The codes of these groups that aren't hidden, and the single codes; without any of them, all.
    virtual QStringList CriarListaTabelaSPEDGrupo() const { return {}; }
    virtual QStringList CriarListaCodigoSPED() const { return {}; }
    virtual QStringList CriarListaOcultarCodigoSPED() const { return {}; }

private:
    std::unique_ptr<nControleConsulta_U::TnFrmListaAgrupada> lista;
};

void TnZovDCTabelaSPEDControle::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    IgnorarPrepararSQL = true;
    nControleTabelaSPED_U::TnControleTabelaSPED controle;
    for (const QString &grupo : CriarListaTabelaSPEDGrupo())
        controle.AddTabelaSPEDGrupo(grupo);
    for (const QString &codigo : CriarListaCodigoSPED())
        controle.AddCodigoSPED(codigo);
    for (const QString &codigo : CriarListaOcultarCodigoSPED())
        controle.OcultarCodigoSPED(codigo);
    lista = controle.PrepararCDSGrid();
    // The controller ends with this function, so the list is loaded by one direct call here and
    // keeps no refresh handler.
    lista->OnRefresh = nullptr;
    controle.SetCodigoTabelaSPED(lista->Campo("GRUPOTABSPED"));
    controle.actDataSetRefresh(*lista);

    // The clone shares the list's rows but has a position of its own. Column settings are copied
    // by index, which relies on both datasets having the same fields in the same order.
    nClientDataSet.CloneCursor(lista->nClientDataSet);
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i) {
        const TField &modelo = lista->nClientDataSet.Fields(i);
        TField &coluna = nClientDataSet.Fields(i);
        coluna.DisplayLabel = modelo.DisplayLabel;
        coluna.DisplayFormat = modelo.DisplayFormat;
        coluna.Visible = modelo.Visible;
        coluna.Definicao = modelo.Definicao;
    }
    nClientDataSet.SetIndexFieldNames(lista->nClientDataSet.IndexFieldNames());
    nClientDataSet.First();
}

void TnZovDCTabelaSPEDControle::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    // The list's own rules, on the same row.
    const auto acompanhar = [this] { lista->nClientDataSet.GotoBookmark(nClientDataSet.GetBookmark()); };
    // The helper is captured by value because the form calls this after the function has returned;
    // a reference to the local would dangle.
    form.DesenharCelula = [this, acompanhar](const TField &coluna, TnEstiloCelula &estilo) {
        acompanhar();
        lista->OnDrawColumnCell(coluna, estilo);
    };
    form.OnCloseQuery = [this, acompanhar] {
        acompanhar();
        lista->OnCloseQuery();
    };
}

class TnZovDCTabelaSPEDDMProdutoTipoDebito : public TnZovDCTabelaSPEDControle {
protected:
    QStringList CriarListaTabelaSPEDGrupo() const override
    {
        return {nFisSConsts::LstTabSPEDGrupoDebito.begin(), nFisSConsts::LstTabSPEDGrupoDebito.end()};
    }
};

class TnZovDCTabelaSPEDDMLctoFisSaiPISCOFINSTipoDebito : public TnZovDCTabelaSPEDDMProdutoTipoDebito {
protected:
    QStringList CriarListaTabelaSPEDGrupo() const override
    {
        // The base call must name its class, or the virtual call would come back here without end.
        // The three groups are appended to the debit ones.
        return TnZovDCTabelaSPEDDMProdutoTipoDebito::CriarListaTabelaSPEDGrupo() << "4.3.07" << "4.3.08" << "4.3.09";
    }
};

N_CLASSE(TnZovDCTabelaSPEDControle);
N_CLASSE(TnZovDCTabelaSPEDDMProdutoTipoDebito);
N_CLASSE(TnZovDCTabelaSPEDDMLctoFisSaiPISCOFINSTipoDebito);
// These names add no override, so their lists are empty and no group or code is left out.
N_CLASSE_COMO(TnZovDCTabelaSPEDDMProdutoTipoCredito, TnZovDCTabelaSPEDControle);
N_CLASSE_COMO(TnZovDCTabelaSPEDDMLctoFisEntPISCOFINSTipoCredito, TnZovDCTabelaSPEDControle);

}
