/*
 * Looks up accounts by exact text or through a grid, both reading through Ler, so the same office
 * and type limits apply. Executar comes first: it sets pResult or empties it, and Escolher is the
 * fallback when the text wasn't decisive.
 */
#include "nFprDPListaPlanoConta_U.h"
#include "nConsultar.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFprDPListaPlanoConta_U {

std::unique_ptr<TnClientDataSet> TnFprDPListaPlanoConta::Ler(QString condicao) const
{
    // Accounts without an office belong to all: office 5 reads those with null, 0 or 5. Zero sets
    // no limit.
    if (const int64_t escritorio = Selecao().Param("CodigoEscrit").AsInteger())
        Add(condicao, QString("coalesce(CODIGOESCRITORIO, 0) in (0, %1)").arg(escritorio), " and ");
    if (const int64_t tipo = Param("pTipoSelecao").AsInteger())
        Add(condicao, ValorParaSQL("TIPOCONTA", "=", tipo), " and ");
    return ExecutarSQL("select DESCRCONTA, CLASSIFCONTA, APELIDOCONTA, CODIGOCONTA from FPRCONTA" + TemDados(" where ", condicao)
                       + " order by CLASSIFCONTA, CODIGOCONTA");
}

void TnFprDPListaPlanoConta::Executar()
{
    TnDMPowerParamInterno::Executar();
    const QString texto = ValorParaSQL(Param("pTextoFiltro").AsString());
    const auto contas = Ler(Param("pTipoFiltro").AsInteger() == tfClassificacao ? "CLASSIFCONTA = " + texto
                                                                                : F_COLLATEBR("APELIDOCONTA") + " = " + F_COLLATEBR(texto));
    // No match and several matches both give an empty result.
    Param("pResult") = contas->RecordCount() == 1 ? (*contas)["CODIGOCONTA"].AsString() : QString();
}

void TnFprDPListaPlanoConta::Escolher()
{
    TnFrmConGridRapida lista(Caption());
    CopyDataCDS(*Ler({}), lista.nClientDataSet);
    for (const auto &[campo, titulo] :
         {std::pair{"DESCRCONTA", "Descrição"}, {"CLASSIFCONTA", "Classificação"}, {"APELIDOCONTA", "Apelido"}, {"CODIGOCONTA", "Conta"}})
        lista.Campo(campo).DisplayLabel = titulo;
    // Leaving the grid without a choice keeps pResult as it was.
    if (lista.ShowModal())
        Param("pResult") = lista.Campo("CODIGOCONTA").AsString();
}

N_CLASSE(TnFprDPListaPlanoConta);

}
