#pragma once
#include "nUtilCache_U.h"

namespace nUtilMunicipio_U {

/// The municipalities that were asked for. A finder moves to the one that it found, whose columns GetValorCampo gives until
/// the next search. What the database didn't have is not asked for again until Refresh() or
/// until a registry of this program writes one.
class TnUtilMunicipio {
public:
    bool EncontrarMunicipioSiglaEstadoCodMunic(const QString &siglaEstado, int64_t codigoMunic)
    {
        return municipios.Encontrar("SIGLAESTADO;CODIGOMUNIC", {siglaEstado, codigoMunic});
    }
    /// By the state's own code, the federal one or the one of RAIS (IBGE).
    bool EncontrarMunicipioCodigoEstadual(int64_t codigo) { return municipios.Encontrar("CODIGOESTAD", {codigo}); }
    bool EncontrarMunicipioCodigoFederal(int64_t codigo) { return municipios.Encontrar("CODIGOFEDERAL", {codigo}); }
    bool EncontrarMunicipioCodigoRais(int64_t codigo) { return municipios.Encontrar("CODIGORAIS", {codigo}); }
    /// Accents, letter case and hyphens that are missing in the name don't matter: "Sao Joao del Rei" is São João del-Rei.
    bool EncontrarMunicipioSiglaEstadoNomeMunic(const QString &siglaEstado, const QString &nome);
    /// By any fields, joined by ";".
    bool EncontrarMunicipioCustom(const QString &campos, const VariantList &valores) { return municipios.Encontrar(campos, valores); }
    /// Fetches the rows with these values.
    bool EncontrarMunicipioBanco(const QString &campos, const VariantList &valores) { return municipios.Buscar(campos, valores); }
    Variant GetValorCampo(const QString &campo) const { return municipios.Valor(campo); }

    // Where an establishment is.
    int EncontrarCodigoMunicipioEmpresaEstab(int64_t codigoEmpresa, int64_t codigoEstab);
    QString EncontrarSiglaEstadoMunicipio(int64_t codigoEmpresa, int64_t codigoEstab);
    /// -1 when it isn't known.
    int EncontrarMunicipioCodigoRaisEstab(int64_t codigoEmpresa, int64_t codigoEstab);

    void Refresh();

private:
    nUtilCache_U::TnRegistros municipios{"MUNICIPIO"};
    nUtilCache_U::TnDadosChave<int64_t, int> estab{
        "select SIGLAESTADO, CODIGOMUNIC from ESTAB where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB"};
    TnAoGravarTabela aoGravar{{"ESTAB"}, [this] { estab.LimparChave(); }};
};

TnUtilMunicipio &ControleMunicipio();

}
