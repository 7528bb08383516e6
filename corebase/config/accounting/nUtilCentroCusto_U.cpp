/*
 * Finds a company's cost centre by its code, or by type and classification, in a copy kept in
 * memory. Both searches load that copy if it belongs to another company, locate the row and let
 * Assumir copy it into the public fields together with the nature of its group. These fields are
 * question and answer at once, so one search sets up what the next will look for.
 */
#include "nUtilCentroCusto_U.h"
#include "nGruposConta.h"
#include "nUtilDB.h"

using namespace nGruposConta;

namespace nUtilCentroCusto_U {

namespace {

// These fields also make up the column list of the select, so one added here is read as well.
struct TnMapCentroCusto : TnMapa {
    N_CAMPO(CODIGOCENTROCUSTO);
    N_CAMPO(TIPOCENTROCUSTO);
    N_CAMPO(CLASSIFCENTROCUSTO);
    N_CAMPO(DESCRCENTROCUSTO);
};

}

TnUtilCentroCusto &ControleCentroCusto() { return TnSingleton<TnUtilCentroCusto>::GetInstance(); }
void ControleCentroCustoDestroy() { TnSingleton<TnUtilCentroCusto>::ReleaseInstance(); }

QString TnUtilCentroCusto::GetSqlCentroCusto()
{
    return QString("select %1 from CENTROCUSTO where CODIGOEMPRESA = :pCODIGOEMPRESA order by CODIGOCENTROCUSTO")
        .arg(TnMapCentroCusto().Colunas());
}

void TnUtilCentroCusto::VerificarCarregarDados()
{
    if (carregada != CodigoEmpresa)
        CarregarDados();
}

void TnUtilCentroCusto::CarregarDados()
{
    // Cleared first, so that after a load that raises, the next question reads again.
    carregada.reset();
    if (std::exchange(empresaDoCentro, CodigoEmpresa) != CodigoEmpresa) {
        DescrCentroCusto.clear();
        NaturezaCentroCusto = 0;
    }
    naturezas = PegarValorCampo("CFGCENTROCUSTO", ColunasDosGrupos("NATURGRUPO"), "CODIGOEMPRESA = :EMPRESA", {CodigoEmpresa});
    centros.Carregar(CodigoEmpresa, true);
    if (!centros.IsEmpty())
        carregada = CodigoEmpresa;
}

bool TnUtilCentroCusto::CentroCustoValido()
{
    // Has to come before the load, which sets empresaDoCentro to the new company. The load itself
    // doesn't clear the classification, because ClassificacaoValilda searches by it.
    if (empresaDoCentro != CodigoEmpresa)
        ClassifCentroCusto.clear();
    VerificarCarregarDados();
    if (!centros.Locate("CODIGOCENTROCUSTO", CentroCusto))
        return false;
    // A stored 2 becomes 1 and a stored 1 becomes 0; the clamp keeps other values inside the enum,
    // so 9 gives 2.
    TipoCentroCusto = TnTipoCentroCsuto(std::clamp<int64_t>(centros.PegarMapper<TnMapCentroCusto>().TIPOCENTROCUSTO.AsInteger() - 1, 0, 2));
    Assumir();
    return true;
}

bool TnUtilCentroCusto::ClassificacaoValilda()
{
    VerificarCarregarDados();
    if (!centros.Locate("TIPOCENTROCUSTO;CLASSIFCENTROCUSTO", VariantList{TipoCentroCusto, ClassifCentroCusto}))
        return false;
    Assumir();
    return true;
}

void TnUtilCentroCusto::Assumir()
{
    const auto &centro = centros.PegarMapper<TnMapCentroCusto>();
    CentroCusto = centro.CODIGOCENTROCUSTO.AsInteger();
    ClassifCentroCusto = centro.CLASSIFCENTROCUSTO.AsString();
    DescrCentroCusto = centro.DESCRCENTROCUSTO.AsString();

    const int grupo = GrupoDe(ClassifCentroCusto);
    // Group 0 and classifications without a leading digit have no column, so the nature stays as
    // it was.
    if (grupo < 1)
        return;
    // The list begins with group 1: a classification such as 3.01 reads index 2, which is
    // NATURGRUPO3.
    const Variant &natureza = naturezas[size_t(grupo - 1)];
    if (natureza.IsNull())
        throw EConvertError(
            QString("A natureza do grupo %1 não está configurada nos centros de custo da empresa %2.").arg(grupo).arg(CodigoEmpresa));
    NaturezaCentroCusto = int(natureza.AsInteger());
}

}
