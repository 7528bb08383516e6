#include "nTravarEscritorio.h"
#include "nUtilDB.h"

void TravarEscritorio(int64_t codigoEscrit)
{
    ExecutarSQL("select CODIGOESCRIT from ESCRITORIO where CODIGOESCRIT = :ESCRIT with lock", {codigoEscrit});
}
