/*
 * Selects establishments, and the companies of a calculation group, within inclusion lists. The
 * lists become SQL conditions that are appended to a where clause already begun.
 */
#include "nListaEstabAtiva.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

std::unique_ptr<TnClientDataSet> CriarListaEstabAtiva(const QString &empresas, const QString &estabs, TDateTime dataInicial,
                                                      TDateTime dataFinal)
{
    // Two periods overlap when each starts no later than the other ends. Both limits count: an
    // establishment closed on the period's first day is still in.
    return ExecutarSQL("select * from ESTAB where DATAENCERATIV >= :DATAINICIAL and DATAINICIOATIV <= :DATAFINAL"
                           + FiltroInclusion("CODIGOEMPRESA", empresas) + FiltroInclusion("CODIGOESTAB", estabs)
                           + " order by CODIGOEMPRESA, CODIGOESTAB",
                       {dataInicial.Data(), dataFinal.Data()});
}

std::unique_ptr<TnClientDataSet> CriarListaEmpresaEstab(const QString &empresas, const QString &estabs, const QString &ordem)
{
    // The condition that is always true gives the optional filters a where clause to continue. The
    // order goes into the text as it stands, so it has to name columns of ESTAB.
    return ExecutarSQL("select * from ESTAB where 1 = 1" + FiltroInclusion("CODIGOEMPRESA", empresas)
                       + FiltroInclusion("CODIGOESTAB", estabs) + " order by " + ordem);
}

QString CriarTextoItemEstab(int64_t empresa, int64_t estab)
{
    const Variant nome = PegarValorCampo("ESTAB", "NOMEESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab});
    return QString("Empresa %1, filial %2").arg(empresa).arg(estab) + TemDados(" - ", nome.AsString());
}

QString EmpresasGrupoCalculo(int64_t grupo, const QString &empresas)
{
    if (grupo == 0)
        return {};
    const auto lista = ExecutarSQL("select distinct CODIGOEMPRESAPROC from GRUPOEMPRESA where CODIGOGRUPOPROC = :GRUPO"
                                       + FiltroInclusion("CODIGOEMPRESAPROC", empresas),
                                   {grupo});
    // An empty result would lift the restriction. If the group has companies 1 and 2 and the given
    // list is 3, the answer is therefore "0".
    return lista->IsEmpty() ? "0" : MontarInclusao(GetFieldRecordValues(*lista, "CODIGOEMPRESAPROC"));
}
