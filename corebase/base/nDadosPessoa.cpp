/*
 * Builds two display texts: a person's stored fields joined by dashes, and a short upper-case name
 * cut from a cleaned description.
 */
#include "nDadosPessoa.h"
#include "nUtil.h"
#include "nUtilDB.h"

QString MontarDadosPessoa(int64_t pessoa)
{
    QString texto;
    for (const Variant &parte :
         PegarValorCampo("PESSOA", "NOMEPESSOA, INSCRFEDERAL, SIGLAESTADO", "CODIGOPESSOA = :PESSOA", {pessoa}).AsList())
        Add(texto, parte.AsString(), " - ");
    return texto;
}

QString SugerirApelido(const QString &descricao, int tamanho) { return LimparStrToAlphaNumeric(descricao).toUpper().left(tamanho); }
