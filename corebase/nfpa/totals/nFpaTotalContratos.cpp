/*
 * Walks the calculated contracts and writes them, with their history, events and tax rows, into
 * the result datasets. ProcessarContratos picks a value of CurRateio and runs the two contract
 * cursors through ParaCadaContrato, which points contratos at the cursor; Contrato() and the steps
 * below read from there. IncluirContrato leaves cdsFunc and cdsQuebraFunc on the contract's row,
 * and later steps edit that row or take the break from it, so it goes first. Events and taxes pass
 * through ParaCadaEvento and ParaCadaImposto, which let through those that EhDoRateio assigns to
 * the current value.
 */
#include "nFpaCodigos.h"
#include "nFpaDPListarFpaTotal_U.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFpaCodigos;
using namespace nFpaTabelas;

// The contracts with their events, taxes and details. Under a break by apportionment they are gone through once for each of its
// values, and enter only the breaks where they have something: no break is ever left empty.
namespace nFpaDPListarFpaTotal_U {

int64_t TnFpaDPListarFpaTotal::Contrato() const { return (*contratos)["CODIGOFUNCCONTR"].AsInteger(); }

void TnFpaDPListarFpaTotal::ProcessarContratos()
{
    const int passagens = CurRateio ? std::max(CurRateio->RecordCount(), 1) : 1;
    Progresso().SetEhCircular(false);
    // Three values over 200 and 10 contracts make 3 * 210 = 630 steps.
    Progresso().ConfigurarProgressoTotal(0, passagens * (CurFuncPerCalculo->RecordCount() + CurFuncPerCalculo13ForaMes12->RecordCount()));
    for (int passagem = 1; passagem <= passagens; ++passagem) {
        // EhDoRateio reads the current row of CurRateio, so nothing may move it until the pass is
        // over.
        if (CurRateio)
            CurRateio->SetRecNo(passagem);
        ProcessarFuncPerCalculo();
        ProcessarFuncPerCalculo13ForaMes12();
    }
}

void TnFpaDPListarFpaTotal::ParaCadaContrato(TnClientDataSet &cursor, const std::function<void()> &acao)
{
    const QString quebra = CurRateio ? QString("Quebra : %1/%2 - ").arg(CurRateio->RecNo()).arg(CurRateio->RecordCount()) : QString();
    contratos = &cursor;
    for (cursor.First(); !cursor.Eof(); cursor.Next()) {
        // Counted before the workplace is checked, so that skipped contracts also move the bar
        // towards its total.
        Progresso().IncProgressoTotal(
            QString("Processando Contratos - %1Func: %2/%3").arg(quebra).arg(cursor.RecNo()).arg(cursor.RecordCount()));
        // The check also places FUNCLOCAL, from which IncluirContrato takes CODIGOESTAB and
        // CLASSIFORGAN. FUNCLOCAL is loaded with the filters on both, so a contract at a workplace
        // outside them isn't found and is skipped.
        if (VerificaLocal(Contrato(), cursor["DATALOCAL"].AsDateTime()))
            acao();
    }
}

bool TnFpaDPListarFpaTotal::VerificaLocal(int64_t contrato, TDateTime data) const
{
    return FUNCLOCAL->DataSet().FindKey({CodigoEmpresa, contrato, data});
}

void TnFpaDPListarFpaTotal::ProcessarFuncPerCalculo()
{
    ParaCadaContrato(*CurFuncPerCalculo, [this] {
        // Events are written only when ExibirFunc is on, so without it they don't justify a place
        // in the break; taxes do in either case. Without apportionment a contract enters even with
        // nothing calculated.
        if (PorRateio() && !(ExibirFunc && TemEventos()) && !TemImpostos(*curPeriodoCalculo) && !TemImpostos(*curPeriodoCalculoCompoeCompl))
            return;
        IncluirContrato();
        if (ExibirFunc) {
            ProcessarSalario((*contratos)["DATASALARIO"].AsDateTime());
            ProcessarCargo((*contratos)["DATACARGO"].AsDateTime());
            ProcessarEscala((*contratos)["DATAESCALA"].AsDateTime());
            GravaContrato(cdsFunc["CodigoTipoContr"].AsInteger(), cdsQuebraFunc["IDQuebra"].AsInteger());
            ProcessarRescisao();
            // The periods go before provisions and receipts. Those add a missing period to
            // cdsPeriodoAquis, and CopiarDoContrato would then take the contract as already copied
            // and skip its other periods.
            ProcessarPeriodoAquisitivo();
            ProcessarProvisaoFerias();
            ProcessarProvisao13();
            ProcessarPlanoSaude();
            ProcessarPensaoJudicial();
            ProcessarReciboFerias();
            // Has to precede the events: PegarCodigoSitEvento and PegarFuncSituacao look up what
            // is stored here.
            ProcessarAfastamento();
            ProcessarCalculoEvento();
        }
        ProcessarImpostoCalculo(*curPeriodoCalculo, false);
        ProcessarImpostoCalculo(*curPeriodoCalculoCompoeCompl, true);
    });
}

/// The taxes of a thirteenth salary that was paid before December: with December's, unless the contract has ended by then.
void TnFpaDPListarFpaTotal::ProcessarFuncPerCalculo13ForaMes12()
{
    const bool decimo = CodigoTipoCalc == tcaDecimoIntegral;
    ParaCadaContrato(*CurFuncPerCalculo13ForaMes12, [&] {
        const bool rescindido = CurRescisaoAposPagamento13SalForaMes12->FindKey({Contrato()});
        // A contract in CurRescisaoAposPagamento13SalForaMes12 is taken in months other than
        // December, unless the calculation is tcaDecimoForaDeDezembro; one that isn't there is
        // taken only by tcaDecimoIntegral. In October an ordinary payroll thus brings in the ended
        // contracts and leaves the rest.
        if (rescindido ? MonthOf(Compet) == 12 || CodigoTipoCalc == tcaDecimoForaDeDezembro : !decimo)
            return;
        if ((PorRateio() || !decimo) && !TemImpostos(*curPeriodoCalculo13ForaMes12))
            return;
        IncluirContrato();
        ProcessarImpostoCalculo(*curPeriodoCalculo13ForaMes12, false);
    });
}

/// Leaves cdsFunc and cdsQuebraFunc on the contract in its break. It stands there once, or its amounts would count twice.
void TnFpaDPListarFpaTotal::IncluirContrato()
{
    const int64_t contrato = Contrato();
    const auto doContrato = [&](const char *coluna) { return Ler(*FUNCCONTRATO, {CodigoEmpresa, contrato}, coluna); };
    const VariantList pessoa{doContrato("CODIGOFUNCPESSOA")};

    // The row is filled before it is known to be needed, because PegarIDQuebra finds the break
    // from the fields of cdsFunc.
    TnEdicao func(cdsFunc, TnEdicao::Nova);
    cdsFunc["CodigoFuncContr"] = contrato;
    for (const char *coluna : {"CODIGOTIPOCONTR", "CHAPEIRA", "FORMACALCULO"})
        cdsFunc[coluna] = doContrato(coluna);
    for (const char *coluna : {"NOMEFUNC", "CPFFUNC"})
        cdsFunc[coluna] = Ler(*FUNCPESSOA, pessoa, coluna);
    cdsFunc["CodigoEstab"] = FUNCLOCAL->CODIGOESTAB.AsVariant();
    cdsFunc["ClassifOrgan"] = FUNCLOCAL->CLASSIFORGAN.AsVariant();
    cdsFunc["CodigoSind"] = (*contratos)["CODIGOSIND"];
    if (PorRateio())
        cdsFunc[Quebra == ntqRateio              ? "CodigoOutEmp"
                    : Quebra == ntqLocalContabil ? "CodigoLocalCtb"
                                                 : "CodigoProfTipoAula"] = (*CurRateio)["RATEIO"].AsInteger();
    const int64_t quebra = PegarIDQuebra(cdsFunc);
    if (cdsQuebraFunc.FindKey({quebra, contrato})) {
        // FindKey above has already placed cdsQuebraFunc; cdsFunc must be brought back from the
        // discarded row to the existing one, whose key has the contract first.
        cdsFunc.Cancel();
        cdsFunc.FindKey({contrato, quebra});
        return;
    }
    cdsFunc["IDQuebra"] = quebra;
    func.Post();

    const int64_t tipoAula = cdsFunc["CodigoProfTipoAula"].AsInteger();
    // Numbers run from 1 by counting, which stays unique as long as no row is deleted or hidden by
    // a range. The last two values stay null without a union or a class type.
    cdsQuebraFunc.AppendRecord({cdsQuebraFunc.RecordCount() + 1, contrato, quebra, (*contratos)["NOMEFUNC"].AsVariant(),
                                doContrato("CHAPEIRA"), cdsFunc["CodigoSind"].AsInteger() > 0 ? TipoQuebraCaixa() : Variant(),
                                tipoAula > 0 ? PegarSalarioProf((*contratos)["DATASALARIO"].AsDateTime(), tipoAula) : Variant()});
}

/// How the union's convention gives the allowance for cash shortfalls; as a percentage where it can't be read.
int64_t TnFpaDPListarFpaTotal::TipoQuebraCaixa() const
{
    constexpr int64_t Percentual = 1;
    try {
        const VariantList convencao{(*contratos)["CODIGOSIND"].AsVariant(), (*contratos)["DATASINDCONVENCAO"].AsVariant()};
        return SindConvencao->Execute(convencao) ? SindConvencao->TipoQuebraCaixa->AsInteger() : Percentual;
    } catch (const Exception &) {
        return Percentual;
    }
}

// ---- details

void TnFpaDPListarFpaTotal::ProcessarSalario(TDateTime data)
{
    // SQLContratos gives no date for a contract without a salary history. A date that does come is
    // that of an existing row, so the lookups below can use it as an exact key.
    if (!data)
        return;
    TnEdicao func(cdsFunc);
    cdsFunc["DataSalario"] = data;
    cdsFunc["TipoSalario"] = Ler(*FUNCSALARIO, {CodigoEmpresa, Contrato(), data}, "TIPOSALARIO");
    cdsFunc["ValorSalario"] = Ler(*FUNCSALARIO, {CodigoEmpresa, Contrato(), data}, "VALORSAL");
    func.Post();
}

double TnFpaDPListarFpaTotal::PegarSalarioProf(TDateTime data, int64_t tipoAula) const
{
    return FUNCSALARIOPROF->DataSet().FindKey({CodigoEmpresa, Contrato(), data, tipoAula}) ? FUNCSALARIOPROF->VALORAULA.AsFloat() : 0;
}

void TnFpaDPListarFpaTotal::ProcessarCargo(TDateTime data)
{
    if (FUNCCARGO->DataSet().FindKey({CodigoEmpresa, Contrato(), data}))
        Gravar(cdsFunc, "CodigoCargo", FUNCCARGO->CODIGOCARGO.AsVariant());
}

void TnFpaDPListarFpaTotal::ProcessarEscala(TDateTime data)
{
    if (FUNCESCALA->DataSet().FindKey({CodigoEmpresa, Contrato(), data}))
        Gravar(cdsFunc, "CodigoEscala", FUNCESCALA->CODIGOESCALA.AsVariant());
}

/// The contract's rows of a source that is ordered by contract, or by company and contract; once in a run.
void TnFpaDPListarFpaTotal::CopiarDoContrato(TnClientDataSet &origem, TnClientDataSet &destino)
{
    // These rows hang on the contract, not on its break. A contract that stands in several breaks
    // would otherwise have them twice.
    if (destino.FindKey({Contrato()}))
        return;
    const bool porEmpresa = origem.IndexFieldNames().startsWith("CODIGOEMPRESA");
    ParaCadaDaChave(origem, porEmpresa ? VariantList{CodigoEmpresa, Contrato()} : VariantList{Contrato()}, [&] {
        TnEdicao linha(destino, TnEdicao::Nova);
        SincronizeDataSetValues(origem, destino);
        linha.Post();
        // PERIODOAQUIS holds just the periods that contain the first day of the payroll; a receipt
        // for an older one would have no row above it.
        if (&destino == &cdsProvFer || &destino == &cdsReciboFerias) // they are reached through their period
            Garantir(cdsPeriodoAquis, {Contrato(), origem["DATAINICIAL"].AsVariant()});
    });
}

void TnFpaDPListarFpaTotal::ProcessarRescisao() { CopiarDoContrato(RESCISAO->DataSet(), cdsResc); }
void TnFpaDPListarFpaTotal::ProcessarPeriodoAquisitivo() { CopiarDoContrato(PERIODOAQUIS->DataSet(), cdsPeriodoAquis); }
void TnFpaDPListarFpaTotal::ProcessarProvisaoFerias() { CopiarDoContrato(PROVISAOFERIAS->DataSet(), cdsProvFer); }
void TnFpaDPListarFpaTotal::ProcessarProvisao13() { CopiarDoContrato(PROVISAO13->DataSet(), cdsProv13); }
void TnFpaDPListarFpaTotal::ProcessarReciboFerias() { CopiarDoContrato(RECIBOFERIAS->DataSet(), cdsReciboFerias); }

/// The first days of a leave may be a medical licence, which gets a row of its own. The last leave that still runs gives the situation.
void TnFpaDPListarFpaTotal::ProcessarAfastamento()
{
    constexpr int64_t LicencaMedica = 10;
    const int64_t contrato = Contrato();
    if (cdsAfast.FindKey({contrato}))
        return;
    int64_t situacao = 1;
    ParaCadaDaChave(AFASTAMENTO->DataSet(), {CodigoEmpresa, contrato}, [&] {
        const TDateTime inicio = AFASTAMENTO->DATAAFAST.AsDate(), termino = AFASTAMENTO->DATATERMINO.AsDate();
        if (inicio > DataFinalFolhaSit)
            return;
        const int64_t seq = AFASTAMENTO->SEQ.AsInteger(), codigo = AFASTAMENTO->CODIGOSIT.AsInteger();
        // A leave from 10 March with 15 days of licence gives a licence row from 10 to 25 March
        // and a leave row from 25 March. UltimoAfastamento joins them again by that shared date.
        const TDateTime fimDaLicenca = inicio + std::max(int(AFASTAMENTO->DIASLICMEDICA.AsInteger()), 0);
        cdsAfast.AppendRecord({contrato, fimDaLicenca, seq, codigo, VarToIntDef(Ler(*SITUACAO, {codigo}, "TIPOSIT")), termino});
        if (fimDaLicenca > inicio)
            cdsAfast.AppendRecord({contrato, inicio, seq, LicencaMedica, LicencaMedica, fimDaLicenca});
        // With DataFinalFolhaSit on 31 March, a leave from 10 March with 15 licence days has
        // passed its licence and gives its own code; begun on 20 March, its licence runs to 4
        // April and gives 10. Later rows overwrite earlier ones.
        if (!termino || termino >= DataFinalFolhaSit)
            situacao = fimDaLicenca > inicio && fimDaLicenca >= DataFinalFolhaSit ? LicencaMedica : codigo;
    });
    if (situacao != 1)
        FContaSituacao[contrato] = situacao;
}

// ---- events and taxes

/// Whether an amount that is shared out to these belongs to the value that is being gone through.
bool TnFpaDPListarFpaTotal::EhDoRateio(int64_t outEmp, int64_t localCtb, int64_t tipoAula) const
{
    if (!PorRateio())
        return true;
    if (CurRateio->IsEmpty()) // the filter has left no value, not even that of the unshared amounts
        return false;
    const int64_t atual = (*CurRateio)["RATEIO"].AsInteger();
    // Without UtilRateio nothing is shared out, so the whole amount falls under 0, the value for
    // none.
    if (Quebra == ntqRateio)
        return atual == (UtilRateio ? outEmp : 0);
    if (Quebra == ntqLocalContabil)
        return atual == (UtilRateio && LocalPeloRateio() ? localCtb : (*contratos)["CODIGOLOCALCTB"].AsInteger());
    return atual == tipoAula;
}

void TnFpaDPListarFpaTotal::ParaCadaEvento(const std::function<void(TnClientDataSet &)> &acao)
{
    // A contract with no rows in CurCalculoRateio falls back on its whole events.
    const bool rateado = CurCalculoRateio && (Quebra != ntqLocalContabil || LocalPeloRateio()) && CurCalculoRateio->FindKey({Contrato()});
    TnClientDataSet &eventos = rateado ? *CurCalculoRateio : *CurCalculoEvento;
    ParaCadaDaChave(eventos, {Contrato()}, [&] {
        if (const int64_t rateio = eventos["RATEIO"].AsInteger(); EhDoRateio(rateio, rateio, rateio))
            acao(eventos);
    });
}

/// IMPOSTOCALCULO stands on each row.
void TnFpaDPListarFpaTotal::ParaCadaImposto(TnClientDataSet &periodos, const std::function<void()> &acao)
{
    LerCada(periodos, [&] {
        ParaCadaDaChave(IMPOSTOCALCULO->DataSet(), {CodigoEmpresa, periodos.Fields(0).AsVariant(), Contrato()}, [&] {
            const int64_t outEmp = IMPOSTOCALCULO->CODIGOOUTEMP.AsInteger();
            const int64_t local = curOutraEmpEmp->FindKey({outEmp}) ? (*curOutraEmpEmp)["CODIGOLOCALCTB"].AsInteger() : 0;
            if (EhDoRateio(outEmp, local, IMPOSTOCALCULO->CODIGOPROFTIPOAULA.AsInteger()))
                acao();
        });
    });
}

bool TnFpaDPListarFpaTotal::TemEventos()
{
    bool tem = false;
    ParaCadaEvento([&](TnClientDataSet &) { tem = true; });
    return tem;
}

bool TnFpaDPListarFpaTotal::TemImpostos(TnClientDataSet &periodos)
{
    bool tem = false;
    ParaCadaImposto(periodos, [&] { tem = true; });
    return tem;
}

void TnFpaDPListarFpaTotal::ProcessarCalculoEvento()
{
    const int antes = cdsCE.RecordCount();
    ParaCadaEvento([this](TnClientDataSet &calculado) { InserirEvento(calculado); });
    // A contract in several breaks is counted in the first where it has events; the set remembers
    // it. With DetalharTipoAula the set isn't consulted and each break counts it.
    if (cdsCE.RecordCount() > antes && (DetalharTipoAula || FTipoSituacaoQuebra.insert(Contrato()).second))
        AcumularSituacao(cdsQuebraFunc["IDQuebra"].AsInteger(), PegarFuncSituacao());
}

void TnFpaDPListarFpaTotal::InserirEvento(const TnClientDataSet &calculado)
{
    const int64_t quebra = cdsQuebraFunc["IDQuebra"].AsInteger(), codigo = calculado["CODIGOEVENTO"].AsInteger();
    VariantList linha{cdsCE.RecordCount() + 1, quebra, Contrato(), codigo};
    for (const char *coluna : {"BASEEVENTO", "REFEREVENTO", "VALOREVENTO"})
        linha.push_back(calculado[coluna].AsVariant());
    // The values follow the order of the fields of cdsCE. An event that isn't registered ends the
    // list early and leaves its descriptive fields unset.
    if (TnClientDataSet &evento = EVENTO->DataSet(); evento.FindKey({codigo}))
        for (const char *coluna : {"DESCREVENTO", "TIPOEVENTO", "CODIGOPROCED", "CODIGOESTRUT", "REFEREVENTO"})
            linha.push_back(evento[coluna].AsVariant());
    cdsCE.AppendRecord(linha);

    InserirCETotal();
    if (SepararProvDesc)
        InserirProvDesc();
    if (const int64_t situacao = PegarCodigoSitEvento(); situacao != 0 && !EhEstrutura({"97.08.01", "97.07.01", "97.07.02"})) {
        GravaSituacao(quebra, situacao);
        // One row for each break, situation and type of event; it has to exist before the amount
        // is added.
        Garantir(cdsCESituacao, {quebra, situacao, cdsCE["TipoEvento"].AsInteger()});
        Somar(cdsCESituacao, "Valor", cdsCE["Valor"].AsFloat());
    }
}

void TnFpaDPListarFpaTotal::ProcessarImpostoCalculo(TnClientDataSet &periodos, bool complementar)
{
    ParaCadaImposto(periodos, [&] {
        // Stores the key of the tax row, not its amounts. The last value is what
        // VerificaEhComplementar compares.
        cdsIC.AppendRecord({cdsIC.RecordCount() + 1, cdsQuebraFunc["IDQuebra"].AsVariant(), Contrato(),
                            IMPOSTOCALCULO->CODIGOPERCALCULO.AsVariant(), IMPOSTOCALCULO->SEQ.AsVariant(), int(complementar)});
    });
}

}
