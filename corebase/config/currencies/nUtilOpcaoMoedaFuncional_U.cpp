/*
 * Finds the option in force for a company, an establishment and a date, all of which callers set
 * as public fields beforehand. The search leaves the cached rows standing on the option that it
 * found, and the getters read their columns from there.
 */
#include "nUtilOpcaoMoedaFuncional_U.h"
#include "nLerRegistro.h"
#include "nUtilDB.h"

namespace nUtilOpcaoMoedaFuncional_U {

TnUtilOpcaoMoedaFuncional &ControleOpcaoMoedaFuncional() { return TnSingleton<TnUtilOpcaoMoedaFuncional>::GetInstance(); }
void ControleOpcaoMoedaFuncionalDestroy() { TnSingleton<TnUtilOpcaoMoedaFuncional>::ReleaseInstance(); }

TnUtilOpcaoMoedaFuncional::TnUtilOpcaoMoedaFuncional()
    : opcoes(QString("select O.DATAINICIAL, O.DATAFINAL, O.CODIGOMOEDA, M.CIFRAOMOEDA, M.SIMBOLOMOEDA from OPCAOMOEDAFUNCIONAL O "
                     "join MOEDA M on M.CODIGOMOEDA = O.CODIGOMOEDA where %1 order by O.DATAINICIAL")
                 .arg(nUtilCache_U::DoEstabOuDaMatriz("OPCAOMOEDAFUNCIONAL")))
{}

bool TnUtilOpcaoMoedaFuncional::UtilizaMoedaFunc()
{
    opcoes.Carregar(CodigoEmpresa, CodigoEstab);
    const TDateTime dia = DataOpcao.Data();
    // Goes backwards, so that of overlapping options the one that started last wins: on 31/12/2022
    // one for the year 2022 beats an open one from 2020. An empty final date means no end.
    for (opcoes.Last(); !opcoes.Bof(); opcoes.Prior())
        if (const TDateTime fim = opcoes["DATAFINAL"].AsDateTime(); opcoes["DATAINICIAL"].AsDateTime() <= dia && (!fim || dia <= fim))
            return true;
    return false;
}

bool TnUtilOpcaoMoedaFuncional::TemFilialComOpcaoValida(int64_t codigoEmpresa, int64_t codigoMoeda, const QString &, TDateTime dataInicial,
                                                        TDateTime dataFinal)
{
    // Two periods overlap when each starts no later than the other ends. The values stand in the
    // order of the parameters in the text, so the final date comes first.
    return PegarTemRegistro("OPCAOMOEDAFUNCIONAL",
                            "CODIGOEMPRESA = :EMPRESA and CODIGOMOEDA = :MOEDA and DATAINICIAL <= :FIM "
                            "and (DATAFINAL >= :INICIO or DATAFINAL is null)",
                            {codigoEmpresa, codigoMoeda, dataFinal.Data(), dataInicial.Data()});
}

void TnUtilOpcaoMoedaFuncional::LimparChave()
{
    CodigoEmpresa = CodigoEstab = 0;
    DataOpcao = {};
    opcoes.LimparChave();
}

}
