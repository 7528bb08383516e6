/*
 * Records an event as one ESOCIALTRANSACAO row and its data as one ESOCIALDADOS row per field, all
 * under the same new code.
 */
#include "nESocial.h"
#include "nUtilDB.h"

void TnESocial::GravarOperacao(int64_t empresa, const QString &tabela, const QString &evento, const QString &origem,
                               const TnClientDataSet &dados, TnOperacao operacao, TnTipoEnvio envio, int64_t precedente, bool)
{
    // Both inserts stay inside the callback, since the code is known only there.
    IncluirComProximoCodigo("ESOCIALTRANSACAO", "CODIGOESOCIALTRANSACAO", "CODIGOEMPRESA = :EMPRESA", {empresa}, [&](int64_t codigo) {
        InsertRegistro("ESOCIALTRANSACAO",
                       "CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, DATA, EVENTO, TRACK, OPERACAO, TIPOENVIO, CODIGOUSUARIO, DATAHORALCTO, "
                       "CODIGOESOCIALTRANSACAOPRECED",
                       {empresa, codigo, Date(), evento, origem, operacao, envio, nDMConexao.CodigoUsuario, Now(),
                        precedente ? Variant(precedente) : Variant()});
        // Null and blob fields leave no row, so a reader has to take a field that is absent as
        // having no value recorded.
        for (int i = 0; i < dados.FieldCount(); ++i)
            if (const TField &campo = dados.Fields(i); !campo.IsNull() && campo.DataType != ftBlob)
                InsertRegistro("ESOCIALDADOS", "CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, TABELA, CAMPO, VALOR",
                               {empresa, codigo, tabela, campo.FieldName, campo.AsString()});
    });
}
