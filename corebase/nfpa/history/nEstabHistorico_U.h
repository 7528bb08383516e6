#pragma once
#include "nDateTime.h"
#include "nUtilitarios.h"

namespace nEstabHistorico_U {

/// What is kept of an establishment with the date from which it holds.
struct TEstabHistoricoDados {
    QString NOMEESTABCOMPLETO, NOMEFANTASIA;
    Nullable<int64_t> TIPOINSCR;
    QString INSCRFEDERAL;
    Nullable<int64_t> CODIGOTIPOLOGRAD;
    QString ENDERECOESTAB;
    Nullable<int64_t> NUMENDERESTAB;
    QString COMPLENDERESTAB, BAIRROENDERESTAB, SIGLAESTADO;
    Nullable<int64_t> CODIGOMUNIC;
    QString CEPENDERESTAB, CODIGOATIVFEDERAL, DESCRATIVFEDESTAB, NUMEROREGIST;
    Nullable<TDateTime> DATAREGIST;
    QString INSCRESTAD, CODIGOATIVESTAD, DESCRATIVESTESTAB, CODIGOATIVMUNIC, DESCRATIVMUNESTAB;

    bool operator==(const TEstabHistoricoDados &) const = default;
};

/// A row of ESTABHISTORICO. It holds until the date of the next one.
struct TEstabHistorico : TEstabHistoricoDados {
    Nullable<int64_t> CODIGOEMPRESA, CODIGOESTAB;
    Nullable<TDateTime> DATAHISTORICO;
};

}
