#pragma once
#include "nBancoDeTeste.h"
#include "nUtilitarios.h"

/// A test of caches: each starts without any, on a database with companies 1 and 2.
class EmpresaDeTeste : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (1, 'Primeira')");
        Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (2, 'Segunda')");
    }
    void TearDown() override
    {
        LiberarUtilitarios();
        BancoDeTeste::TearDown();
    }

    /// An establishment in a municipality that exists.
    static void IncluirEstab(int empresa, int estab, const QString &uf, int codigoMunic)
    {
        Executar("update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua')");
        Executar(
            "insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, SIGLAESTADO, CODIGOMUNIC, INSCRFEDERAL, NOMEESTAB, DATAINICIAL, NOMEESTABCOMPLETO, APELIDOESTAB, "
            "CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIOATIV, TIPOINSCR, DATAREGIST) "
            "values (?, ?, ?, ?, '00.000.000/0000-00', 'Estab', '2010-01-01', 'Estab', 'Estab', 1, 'Rua', '2010-01-01', 2, '2010-01-01')",
            {empresa, estab, uf, codigoMunic});
    }
    /// Dates are written as people write them; an empty text is none.
    static TDateTime Dia(const QString &texto) { return Variant(texto).AsDateTime(); }
};
