/*
 * Finds the accounting table of a company, tax and variation among rows loaded once by the
 * constructor, whose index order is the order of the FindKey values.
 */
#include "nArqControleTabelaImpCtbCtr_U.h"
#include "nUtilDB.h"

namespace nArqControleTabelaImpCtbCtr_U {

TnArqControleTabelaImpCtbCtr::TnArqControleTabelaImpCtbCtr() : dados(ExecutarSQL(GetSQL()))
{
    dados->SetIndexFieldNames("CODIGOEMPRESA;CODIGOIMPOSTO;VARIACAOIMPOSTO");
}

QString TnArqControleTabelaImpCtbCtr::GetSQL()
{
    return "select T.CODIGOEMPRESA , T.CODIGOIMPOSTO , T.VARIACAOIMPOSTO , T.CODIGOTABCTBCTR from TABELAIMPOSTOCTBCTR T ";
}

bool TnArqControleTabelaImpCtbCtr::EncontrouCodigoTabela(int64_t empresa, int64_t imposto, int64_t variacao)
{
    const int64_t tabela = dados->FindKey({empresa, imposto, variacao}) ? (*dados)["CODIGOTABCTBCTR"].AsInteger() : 0;
    // A miss, or a stored code below 1, leaves the previous table in codigoTabela, so test the
    // result first.
    if (tabela >= 1)
        codigoTabela = tabela;
    return tabela >= 1;
}

}
