/*
 * Searches a company's product configurations for an NCM code, going up level by level until one
 * fits. Encontrar leaves the cursor on the row and the outcome in achou, on which ValorCampo
 * relies.
 */
#include "nUtilCFGPadraoProduto_U.h"
#include "nUtilMascara.h"

namespace nUtilCFGPadraoProduto_U {

TnUtilCFGPadraoProduto &ControleCFGPadraoProduto() { return TnSingleton<TnUtilCFGPadraoProduto>::GetInstance(); }

bool TnUtilCFGPadraoProduto::Encontrar(const QString &campos, const VariantList &valores)
{
    configuracoes.Carregar(CodigoEmpresa);
    return achou = configuracoes.Locate(campos, valores);
}

bool TnUtilCFGPadraoProduto::PossuiCFGCodigoNCM(const QString &codigoNCM)
{
    achou = false;
    for (QString nivel = codigoNCM; !achou && !nivel.isEmpty(); nivel = RetirarUltimoNivelClassificacao(nivel))
        Encontrar("CODIGONCM", {nivel});
    return achou;
}

bool TnUtilCFGPadraoProduto::PossuiCFGCodigoNCM(const QString &codigoNCM, const QString &extensao)
{
    achou = false;
    // At each level the extension's own row goes before the one without extension, and both before
    // the level above: "0101.21" without extension wins over "0101" with it.
    for (QString nivel = codigoNCM; !achou && !nivel.isEmpty(); nivel = RetirarUltimoNivelClassificacao(nivel))
        (!extensao.isEmpty() && Encontrar("CODIGONCM;CODIGOEXNCM", {nivel, extensao}))
            || Encontrar("CODIGONCM;CODIGOEXNCM", {nivel, Variant()});
    return achou;
}

bool TnUtilCFGPadraoProduto::InserirRegisro(const QString &codigoNCM)
{
    // AtualizarRegistro looks among the rows held so far and drops them; the second search then
    // reads the table anew and stands on the new row.
    return !AtualizarRegistro(codigoNCM) && Encontrar("CODIGONCM", {codigoNCM});
}

bool TnUtilCFGPadraoProduto::AtualizarRegistro(const QString &codigoNCM)
{
    // A code has a row for each extension, so that all are read again.
    const bool estava = Encontrar("CODIGONCM", {codigoNCM});
    Refresh();
    return estava;
}

void TnUtilCFGPadraoProduto::Refresh()
{
    configuracoes.LimparChave();
    achou = false;
}

}
