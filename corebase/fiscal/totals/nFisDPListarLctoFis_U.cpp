/*
 * Keeps the caches of states, municipalities and fiscal operations, and fills them one row at a
 * time. A look-up in the header searches a cache by its index and, on a miss, calls the Carregar…
 * method here, which reads the row through Guardar. The look-ups rely on the index fields, so
 * these are set at creation and again after each run of the base.
 */
#include "nFisDPListarLctoFis_U.h"
#include "nUtilDB.h"

namespace nFisDPListarLctoFis_U {

void TnFisDPListarLctoFis::CriarEmMemoria(TnClientDataSet &dados, std::vector<TFieldDef> campos)
{
    dados.nLogChanges = false;
    dados.FieldDefs = std::move(campos);
    dados.CreateDataSet();
    dados.DisableControls();
}

// The row goes in by Append and Post, so no index position has to be known. When the statement
// finds nothing the cache stays as it was.
bool TnFisDPListarLctoFis::Guardar(TnClientDataSet &cache, const QString &sql, const VariantList &valores)
{
    const auto lida = ExecutarSQL(sql, valores);
    if (lida->IsEmpty())
        return false;
    cache.Append();
    SincronizeDataSetValues(*lida, cache);
    cache.Post();
    return true;
}

void TnFisDPListarLctoFis::DataModuleCreate()
{
    TnDPFiscalInterno::DataModuleCreate();
    CriarEmMemoria(cdsEstado,
                   {{"SiglaEstado", ftString, 2}, {"NomeEstado", ftString, 35}, {"EstadoBrasil", ftSmallint}, {"CodigoPais", ftInteger}});
    CriarEmMemoria(cdsMunicipio,
                   {{"SiglaEstado", ftString, 2},
                    {"CodigoMunic", ftInteger},
                    {"NomeMunic", ftString, 35},
                    {"CodigoFederal", ftInteger},
                    {"CodigoEstad", ftString, 10},
                    {"CodigoRAIS", ftInteger},
                    {"CodigoSecund", ftInteger}});
    CriarEmMemoria(cdsOperacaoFis,
                   {{"CodigoOperacaoFis", ftLargeint}, {"DescrOperacaoFis", ftString, 150}, {"CodigoGruOperacaoFis", ftInteger}});
    // The qualified name skips an override: a derived class may not have created its own datasets
    // yet at this point.
    TnFisDPListarLctoFis::ConfigurarIndexFieldNames();
}

void TnFisDPListarLctoFis::ConfigurarIndexFieldNames()
{
    cdsEstado.SetIndexFieldNames("SiglaEstado");
    cdsMunicipio.SetIndexFieldNames("SiglaEstado;CodigoMunic");
    cdsOperacaoFis.SetIndexFieldNames("CodigoOperacaoFis");
}

void TnFisDPListarLctoFis::ValidarDado()
{
    TnDPFiscalInterno::ValidarDado();
    // A filter left on a cache could hide a row from FindKey, and the miss would then load the
    // same row a second time.
    for (TnClientDataSet *cache : {&cdsEstado, &cdsMunicipio, &cdsOperacaoFis})
        RemoverFiltrosCDS(*cache);
}

void TnFisDPListarLctoFis::Executar()
{
    TnDPFiscalInterno::Executar();
    // Called without a qualifier, unlike at creation, so that a derived class sets the indexes of
    // its own datasets too.
    ConfigurarIndexFieldNames();
}

bool TnFisDPListarLctoFis::CarregarEstado(const QString &estado)
{
    return Guardar(cdsEstado, "select SIGLAESTADO, NOMEESTADO, ESTADOBRASIL, CODIGOPAIS from ESTADO where SIGLAESTADO = :ESTADO", {estado});
}

bool TnFisDPListarLctoFis::CarregarMunic(const QString &estado, int64_t munic)
{
    return Guardar(cdsMunicipio,
                   "select SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC, CODIGOFEDERAL, CODIGOESTAD, CODIGORAIS, CODIGOSECUND from MUNICIPIO "
                   "where SIGLAESTADO = :ESTADO and CODIGOMUNIC = :MUNIC",
                   {estado, munic});
}

bool TnFisDPListarLctoFis::CarregarOperacaoFis(int64_t operacao)
{
    return Guardar(cdsOperacaoFis,
                   "select CODIGOOPERACAOFIS, DESCROPERACAOFIS, CODIGOGRUOPERACAOFIS from OPERACAOFIS where CODIGOOPERACAOFIS = :OPERACAO",
                   {operacao});
}

}
