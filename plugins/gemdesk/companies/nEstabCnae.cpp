/*
 * Keeps the periods of an establishment's federal activity, and of its preponderance, in step with
 * the establishment's own record. VerificarAlteracaoCnae decides from the delta whether to act and
 * from which date. AtualizarCnaeEstab then looks at the periods already stored for that activity
 * and adds what is lacking, through Incluir. Existing periods are not changed. A date moved
 * backwards adds nothing, and may set PedeAjuste instead.
 */
#include "nEstabCnae.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace {

struct TMapPeriodo : TnMapa {
    N_CAMPO(DATAINICIAL);
    N_CAMPO(DATAFINAL);
    N_CAMPO(DATAINIPREPOND);
    N_CAMPO(DATAFIMPREPOND);
};

// Both ends are included. A missing end gives false, so AtualizarCnaeEstab treats open periods on
// its own.
bool Entre(TDateTime data, const TnCampoMapa &inicio, const TnCampoMapa &fim)
{
    return !fim.IsNull() && data >= inicio.AsDateTime() && data <= fim.AsDateTime();
}

}

void TnEstabCnae::TnCadastro::Falta() const
{
    throw Exception(QString("Não foi possível acessar o módulo de %1. Verifique a permissão de acesso para %2").arg(Nome, Classe));
}

void TnEstabCnae::VerificarAlteracaoCnae(const TnDelta &estab)
{
    // Cleared at each call, so that the answer for an earlier row doesn't linger.
    PedeAjuste = false;
    const TDateTime inicio = estab.NewValue("DATAINICIOATIV").AsDateTime();
    if (estab.Kind == ukInsert)
        return AtualizarCnaeEstab(estab, inicio);
    // Without a new DATAALTERATIVFED nothing is done, even if the activity itself has changed.
    if (!estab.Mudou("DATAALTERATIVFED"))
        return;
    const TDateTime data = estab.NewValue("DATAALTERATIVFED").AsDateTime(), anterior = estab.OldValue("DATAALTERATIVFED").AsDateTime();
    // The new date is measured against the previous one or, if there was none, against the start
    // of activity. From March to May a period is ensured from May; from March to February,
    // PedeAjuste depends on the company's configuration.
    if (data >= (anterior ? anterior : inicio))
        AtualizarCnaeEstab(estab, data);
    else
        PedeAjuste =
            PegarTemRegistro("CFGEMPRESAFPA", "CODIGOEMPRESA = :EMPRESA and DIVERSASATIVCNAE = '1'", {estab.NewValue("CODIGOEMPRESA")});
}

void TnEstabCnae::AtualizarCnaeEstab(const TnDelta &estab, TDateTime data)
{
    TnClientDataSet &periodos =
        CarregarSQL(curCNAEESTAB,
                    "select C.DATAINICIAL, C.DATAFINAL, P.DATAINIPREPOND, P.DATAFIMPREPOND from CNAEESTAB C left join CNAEESTABPREPOND P "
                    "on P.CODIGOEMPRESA = C.CODIGOEMPRESA and P.CODIGOESTAB = C.CODIGOESTAB and P.CODIGOATIVFEDERAL = C.CODIGOATIVFEDERAL "
                    "and P.DATAINICIAL = C.DATAINICIAL where C.CODIGOEMPRESA = :pCodigoEmpresa and C.CODIGOESTAB = :pCodigoEstab "
                    "and C.CODIGOATIVFEDERAL = :pCodigoAtivFederal order by C.DATAINICIAL",
                    {estab.NewValue("CODIGOEMPRESA"), estab.NewValue("CODIGOESTAB"), estab.NewValue("CODIGOATIVFEDERAL")});
    const TMapPeriodo &periodo = periodos.PegarMapper<TMapPeriodo>();
    const TDateTime alteracao = estab.NewValue("DATAALTERATIVFED").AsDateTime();
    bool temPeriodo = false, temPreponderancia = false;
    TDateTime ultimoInicio;
    periodos.ForEach([&] {
        // Taken before the early return, from rows in order of DATAINICIAL, so it ends up as the
        // start of the latest period.
        ultimoInicio = periodo.DATAINICIAL.AsDateTime();
        const bool aberto = periodo.DATAFINAL.IsNull();
        // An open period counts whatever the date, a closed one only if the change falls within
        // it.
        if (!aberto && !Entre(alteracao, periodo.DATAINICIAL, periodo.DATAFINAL))
            return;
        temPeriodo = true;
        // The left join leaves both preponderance dates null where there is none. In an open
        // period that isn't taken as a preponderance without end, which needs DATAINIPREPOND
        // filled in. In a closed period a null end is enough.
        const bool semFim = periodo.DATAFIMPREPOND.IsNull() && !(aberto && periodo.DATAINIPREPOND.IsNull());
        temPreponderancia |= semFim || Entre(alteracao, periodo.DATAINIPREPOND, periodo.DATAFIMPREPOND);
    });
    if (!temPeriodo)
        Incluir(dmPeriodos, Periodos, estab, {{"DATAINICIAL", data}});
    // Without a period there is no preponderance either, so both are added with the same
    // DATAINICIAL. With one, the preponderance takes the start of the latest period, as the join
    // above pairs the two by that date.
    if (!temPreponderancia)
        Incluir(dmPreponderancias, Preponderancias, estab, {{"DATAINICIAL", temPeriodo ? ultimoInicio : data}, {"DATAINIPREPOND", data}});
}

void TnEstabCnae::Incluir(TnDMPtr<TnDMClientDataSet> &modulo, const TnCadastro &cadastro, const TnDelta &estab, TnValores datas)
{
    // Created on first use and kept in the caller's pointer for the next inclusion. Falta always
    // throws, so below this point the module exists.
    if (!modulo)
        modulo = CriarDMNovo<TnDMClientDataSet>(cadastro.Classe);
    if (!modulo)
        cadastro.Falta();
    modulo->PerfCadNaoTrazNadaManual = nmfDemanda;
    modulo->nClientDataSet.Close(); // rows of an earlier save may have been taken back with it
    modulo->nClientDataSetOpen();
    try {
        TnEdicao edicao(modulo->nClientDataSet, TnEdicao::Nova);
        for (const char *parte : {"CODIGOEMPRESA", "CODIGOESTAB", "CODIGOATIVFEDERAL"})
            modulo->Campo(parte) = estab.NewValue(parte);
        for (const auto &[campo, data] : datas)
            modulo->Campo(campo) = data;
        edicao.Post();
    } catch (const Exception &erro) {
        // Tells which record and which activity failed, since the caller may be adding two records
        // for one save.
        throw Exception(
            QString("Erro ao gravar %1 \"%2\". %3").arg(cadastro.Nome, estab.NewValue("CODIGOATIVFEDERAL").AsString(), erro.Message()));
    }
}
