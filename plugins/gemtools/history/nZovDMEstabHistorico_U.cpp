/*
 * Guards the dated history of establishments and of partners, whose rows can't be inserted from
 * these forms. An establishment's rows can be deleted only from the newest backwards, down to the
 * last one, and a change to them clears the cache that other code consults.
 */
#include "nDMClientDataSet.h"
#include "nEstabHistoricoConsulta_U.h"
#include "nPorEscolha.h"
#include "nUtilDB.h"

namespace nZovDMEstabHistorico_U {

/// What an establishment's data were from each date on. The registry of establishments makes the rows.
class TnZovDMEstabHistorico : public TnDMClientDataSet {
public:
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        porEstado.Ligar("SIGLAESTADO", {"CODIGOMUNIC"});
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        ConfigurarActionForm({nActFInserir}, false);
    }

protected:
    void nClientDataSetBeforeDelete() override
    {
        // With rows of 1 January and 1 June, January is refused because June follows it. June may
        // go, and then January is refused as the only one left.
        if (Existe(">"))
            throw EnField("DATAHISTORICO", "Existem históricos posteriores a esta data. Exclusão não permitida!");
        if (!Existe("<"))
            throw EnField("DATAHISTORICO",
                          "É necessário existir ao menos 1 histórico cadastrado por estabelecimento. Exclusão não permitida!");
    }
    void nDataSetProviderAfterUpdateRecord(TnDelta &) override { nEstabHistoricoConsulta_U::EstabHistoricoConsulta().LimparChave(); }

private:
    TnPorEscolha porEstado{*this};

    // The comparison operator becomes part of the SQL text, so pass only a literal such as "<" or
    // ">". The values themselves are bound.
    bool Existe(const QString &relacao) const
    {
        return PegarTemRegistro(
            "ESTABHISTORICO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAHISTORICO " + relacao + " :DATA",
            {Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger(), Campo("DATAHISTORICO").AsDateTime()});
    }
};

/// Since when each partner answered for the company. The general configuration makes the rows.
class TnZovDMESTABHISTORICOSOC : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        ConfigurarActionForm({nActFInserir, nActFGravar}, false);
    }
};

N_CLASSE(TnZovDMEstabHistorico);
N_CLASSE(TnZovDMESTABHISTORICOSOC);

}
