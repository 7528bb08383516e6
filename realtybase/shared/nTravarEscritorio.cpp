#include "nTravarEscritorio.h"
#include "nUtilDB.h"

void TravarEscritorio(int64_t codigoEscrit)
{
    // While the office's own row is locked, nobody can add a row that names it, such as a property. Nothing names its settings, which
    // only an office without rents may lack.
    for (const char *tabela : {"EMPRESACONFIGURACAO", "ESCRITORIO"})
        if (!ExecutarSQL(QString("select CODIGOESCRIT from %1 where CODIGOESCRIT = :ESCRIT with lock").arg(tabela), {codigoEscrit})
                 ->IsEmpty())
            return;
}
