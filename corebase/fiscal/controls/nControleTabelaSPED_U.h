#pragma once
#include "nEventosDoControle.h"
#include <QStringList>
#include <memory>

class TField;
class TnClientDataSet;
namespace nControleConsulta_U {
class TnFrmListaAgrupada;
}

namespace nControleTabelaSPED_U {

/// Gives a field a list of the codes of the SPED tables, "4.3.07.00", under the headings of their groups. Set one of the two
/// fields and what the list has, and call CriarControleTabelaSPED in DepoisConfigurar.
class TnControleTabelaSPED {
public:
    TnControleTabelaSPED();
    ~TnControleTabelaSPED();

    TField *CodigoTabelaSPED = nullptr;
    /// A text of several codes, joined by ";", such as a parameter: the chosen one is added to it.
    TField *FrameCodTabelaSPED = nullptr;
    void SetCodigoTabelaSPED(TField &campo) { CodigoTabelaSPED = &campo; }
    void SetFrameCodTabelaSPED(TField &campo) { FrameCodTabelaSPED = &campo; }

    // The list has the codes of these groups that aren't hidden, and the single codes. Without any of them it has all.
    void AddTabelaSPEDGrupo(const QString &grupo) { grupos << grupo; }
    void AddCodigoSPED(const QString &codigo) { codigos << codigo; }
    void OcultarCodigoSPED(const QString &codigo) { ocultos << codigo; }
    /// All three.
    void LimparTabelaSPEDGrupo() { grupos = codigos = ocultos = {}; }

    void CriarControleTabelaSPED();
    /// It is one of the single codes or of one of the groups, hidden or not.
    bool ValidarCodigo(const QString &codigo) const { return codigos.contains(codigo) || grupos.contains(codigo.left(6)); }

    void nSpeedButtonTabelaSPEDClick();
    /// The empty list, and what fills it anew from the database.
    std::unique_ptr<nControleConsulta_U::TnFrmListaAgrupada> PrepararCDSGrid();
    void actDataSetRefresh(nControleConsulta_U::TnFrmListaAgrupada &frm);
    QString GetSQLDadosGrid() const;

private:
    TField &Destino() const;
    QString MontarFiltroSQLDadosGrid() const;
    /// Read once for as long as the lists stay as they are.
    TnClientDataSet &CarregarCDSDados();
    void InserirDadosCDSGrid(nControleConsulta_U::TnFrmListaAgrupada &frm);

    QStringList grupos, codigos, ocultos;
    std::unique_ptr<TnClientDataSet> cdsDados;
    TnEventosDoControle eventos;
};

}
