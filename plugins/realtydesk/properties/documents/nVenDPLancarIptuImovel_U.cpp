/*
 * Takes a property, a year and an amount as parameters, refuses a negative amount and writes the
 * rest straight to the table.
 */
#include "nDMPowerParam.h"
#include "nExcecoes.h"
#include "nUtilDB.h"

namespace nVenDPLancarIptuImovel_U {

/// Stores a year's property tax in the property's documents, where it can't be typed.
class TnVenDPLancarIptuImovel : public TnDMPowerParam {
public:
    TnVenDPLancarIptuImovel() { FecharDepoisExecutar = true; }

    void ValidarDado() override
    {
        TnDMPowerParam::ValidarDado();
        if (Param("pValorIptu").AsFloat() < 0)
            throw EnParam("pValorIptu", "O valor do IPTU não pode ser negativo.");
    }

    void Executar() override
    {
        TnDMPowerParam::Executar();
        // Without a matching clause the primary key decides between update and insert. An update
        // leaves the columns that aren't listed as they were.
        ExecutarSQLDireto("update or insert into IMOVELDOC (CODIGOESCRIT, CODIGOIMOVEL, IPTUANO, IPTUVALOR) "
                          "values (:ESCRIT, :IMOVEL, :ANO, :VALOR)",
                          {PegarValor("pCodigoEscrit"), PegarValor("pCodigoImovel"), PegarValor("pAno"), PegarValor("pValorIptu")});
    }
};

N_CLASSE(TnVenDPLancarIptuImovel);

}
