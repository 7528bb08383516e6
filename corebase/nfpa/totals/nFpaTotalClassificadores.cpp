/*
 * Decides, for the rows on which the datasets stand, whether a total takes them, and under which
 * situation an event or a contract counts. Most tests take no argument: they read the current row
 * of a dataset such as cdsCE, cdsFunc or cdsIC, so whoever calls them must have placed that row
 * and set FCodigoCompare or FCodigoCompareAux first. PegarCodigoSitEvento and PegarFuncSituacao
 * also serve while contracts are being added, and depend on the cdsAfast rows and FContaSituacao
 * entries that ProcessarAfastamento leaves.
 */
#include "nFpaDPListarFpaTotal_U.h"
#include "nConsta.h"
#include "nDateUtil.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nUtil.h"

using namespace nFpaTabelas;

// The tests that say which rows a total takes. Structures 98.01 are bases of FGTS, 98.02 of INSS, 98.03 of income tax and 98.04 of
// PIS. Some tests have variants for FCodigoCompare "2", vacations, and "7", dismissal.
namespace nFpaDPListarFpaTotal_U {
namespace {

constexpr int64_t PrimeiroInformativo = 4999; ///< events from here on are neither paid nor deducted
constexpr int64_t Trabalhando = 1, EmFerias = 2, Demitido = 7;

// Variant 2 narrows the bases to 98.04.02; with another variant, or none, the three count.
bool EhPIS(const QString &estrutura, const QString &variante)
{
    return variante == "2" ? estrutura == "98.04.02" : UmDe(estrutura, {"98.04.01", "98.04.02", "98.04.03"});
}

bool EhFGTS13DaRescisao(const QString &estrutura) { return UmDe(estrutura, {"98.01.06", "98.01.11", "98.01.13", "98.01.14", "98.01.15"}); }

/// The kind of leave that an event pays for; 0 for none.
int64_t TipoSituacaoDe(const QString &estrutura)
{
    static const std::map<QString, int64_t> grupos{{"03.01", 2},  {"03.02", 2},  {"03.04", 2},  {"02.01", 3}, {"02.02", 4},
                                                   {"02.03", 5},  {"02.04", 6},  {"02.10", 8},  {"03.03", 9}, {"02.05", 10},
                                                   {"02.06", 11}, {"02.08", 14}, {"02.11", 26}, {"02.07", 99}};
    // Groups are matched on the first five characters, so 02.05.01 is looked up as 02.05 and gives
    // 10. The tests below are reached when no group has that prefix.
    if (const auto grupo = grupos.find(estrutura.left(5)); grupo != grupos.end())
        return grupo->second;
    if (estrutura.startsWith("05") || UmDe(estrutura, {"97.08.01", "98.03.03", "98.02.04"}))
        return Demitido;
    return UmDe(estrutura, {"01.01.01.06", "01.01.02.06"}) ? 17 : 0;
}

}

using P = TnFpaDPListarFpaTotal;

// ---- events

bool P::EhEvento(int64_t tipo) const
{
    return cdsCE["CodigoEvento"].AsInteger() < PrimeiroInformativo && cdsCE["TipoEvento"].AsInteger() == tipo;
}
bool P::EhEstrutura(std::initializer_list<const char *> estruturas) const { return UmDe(cdsCE["CodigoEstrut"].AsString(), estruturas); }

bool P::VerificaEventoProvento() { return EhEvento(1); }
bool P::VerificaEventoVantagem() { return EhEvento(2); }
bool P::VerificaEventoDesconto() { return EhEvento(3); }
bool P::VerificaEventoIRRF13() { return EhEstrutura({"98.03.03"}); }
bool P::VerificaEventoIRRFFerias() { return EhEstrutura({"98.03.02", "98.03.04", "98.03.05"}); }
bool P::VerificaEventoIRRFLucro() { return EhEstrutura({"98.03.06"}); }
bool P::VerificaEventoBaseCalcINSS13() { return EhEstrutura({"98.02.04", "98.02.05", "98.02.06"}); }
bool P::VerificaEventoBaseCalcINSSFerias() { return EhEstrutura({"98.02.03"}); }
bool P::VerificaEventoFGTSGFIP() { return EhEstrutura({"98.01.03"}) || (FCodigoCompare != "2" && EhEstrutura({"98.01.01"})); }
bool P::VerificaEventoFGTSGFIPCompl() { return VerificaEventoFGTSGFIP() || (FCodigoCompare != "2" && EhEstrutura({"98.01.16"})); }
bool P::VerificaEventoFGTSGRRF() { return EhEstrutura({"98.01.02", "98.01.07", "98.01.10", "98.01.12"}); }
bool P::VerificaEventoTotalRescisao() { return EhEstrutura({"01.03.16"}); }
bool P::VerificaEventoPIS() { return EhPIS(cdsCE["CodigoEstrut"].AsString(), FCodigoCompare); }
bool P::VerificaEventoTotalPIS() { return EhPIS(PegarValorCampo("EVENTO", "CODIGOESTRUT", true).AsString(), FCodigoCompare); }

bool P::VerificaEventoIRRFNormal()
{
    if (FCodigoCompare == "2")
        return EhEstrutura({"98.03.02"});
    return EhEstrutura({"98.03.01"}) || (FCodigoCompare == "7" && EhEstrutura({"98.03.05"}));
}

bool P::VerificaEventoBaseCalcINSSNormal()
{
    if (FCodigoCompare == "2")
        return VerificaEventoBaseCalcINSSFerias();
    // A dismissal swaps 98.02.02 for the bases of the thirteenth salary: it takes 98.02.01,
    // 98.02.04, 98.02.05 and 98.02.06, where the remaining variants take 98.02.01 and 98.02.02.
    return EhEstrutura({"98.02.01"}) || (FCodigoCompare == "7" ? VerificaEventoBaseCalcINSS13() : EhEstrutura({"98.02.02"}));
}

bool P::VerificaEventoBaseCalcINSSNormalComFerias()
{
    // The second row is sought through the clone, so cdsCE stays on the event being tested. The
    // clone has to be ordered by contract and then structure for this key to work.
    return VerificaEventoBaseCalcINSSFerias() && cdsCEClone.FindKey({cdsCE["CodigoFuncContr"].AsVariant(), "98.02.01"});
}

bool P::VerificaEventoFGTSGFIP13()
{
    return EhEstrutura({"98.01.04", "98.01.17", "98.01.05"})
        || (EhFGTS13DaRescisao(cdsCE["CodigoEstrut"].AsString()) && !VerificarFuncionarioDemitido()
            && Inteiro("CAUSADEMISSAO", "EMITEGRFC") == 0);
}

bool P::VerificaEventoFGTSGRRF13()
{
    // Shares its structures with VerificaEventoFGTSGFIP13: there they need both a failed dismissal
    // test and EMITEGRFC 0, here a passed one or EMITEGRFC 1, so a row can't land in both totals.
    return EhFGTS13DaRescisao(cdsCE["CodigoEstrut"].AsString())
        && (VerificarFuncionarioDemitido() || Inteiro("CAUSADEMISSAO", "EMITEGRFC") == 1);
}

bool P::VerificarEventoFerias()
{
    return EhEstrutura({"97.02.02", "97.02.10", "97.07.01", "97.07.02", "98.02.03", "98.03.02", "97.09.05", "97.09.04", "97.09.06"});
}

/// The situation of the employee's leave that the current event pays for; without such a leave he or she is at work, or dismissed.
int64_t P::PegarCodigoSitEvento()
{
    // InserirEvento leaves an event with situation 0 out of the totals by situation.
    if (cdsCE["CodigoEvento"].AsInteger() >= PrimeiroInformativo)
        return 0;
    const int64_t tipo = VerificarEventoFerias() ? EmFerias : TipoSituacaoDe(cdsCE["CodigoEstrut"].AsString());
    // The kind is turned into the code of the contract's own leave. Contrato() reads the cursor
    // being walked, so contratos must be set.
    if (tipo != 0 && cdsAfast.Locate("CodigoFuncContr;TipoSit", VariantList{Contrato(), tipo}) && cdsAfast["CodigoSit"].AsInteger() != 0)
        return cdsAfast["CodigoSit"].AsInteger();
    // Other situations in FContaSituacao aren't passed on: an event that pays for no leave counts
    // as work even if the contract's situation is 2.
    return PegarFuncSituacao() == Demitido ? Demitido : Trabalhando;
}

// ---- contracts

int64_t P::PegarFuncSituacao() const
{
    // ProcessarAfastamento stores no entry for situation 1, so a contract that is absent here is
    // at work.
    const auto situacao = FContaSituacao.find(cdsFunc["CodigoFuncContr"].AsInteger());
    return situacao == FContaSituacao.end() ? Trabalhando : situacao->second;
}

bool P::VerificaDiretor()
{
    return UmDe(Ler(*TIPOCONTRATO, {cdsFunc["CodigoTipoContr"].AsVariant()}, "TIPOCONTR").AsString(), {"04", "08"});
}
bool P::VerificaTipoContrato() { return !FCodigoCompare.isEmpty() && cdsFunc["CodigoTipoContr"].AsString() == FCodigoCompare; }
bool P::VerificaSituacao() { return UmDe(FCodigoCompare, {"1", "2", "4", "17", "7"}) && VerificarFuncionarioDemitido(); }
bool P::VerificaEhComplementar() { return cdsIC["Complementar"].AsInteger() == VarToIntDef(FCodigoCompareAux); }

/// Whether the contract is on the same side of a dismissal as the situation that is asked for.
bool P::VerificarFuncionarioDemitido() { return (VarToIntDef(FCodigoCompare) == Demitido) == (UltimoAfastamento().first == Demitido); }

// Gives the kind of the last leave, 0 without one, and whether it fills the whole month of Compet.
// The rows must come in order of date.
std::pair<int64_t, bool> P::UltimoAfastamento()
{
    int64_t tipo = 0;
    TDateTime inicio, termino;
    LerCada(cdsAfast, [&] {
        const TDateTime comeco = cdsAfast["DataAfast"].AsDateTime();
        // With a licence from 10 to 25 March and the leave itself from 25 March, inicio stays at
        // 10 March.
        if (!termino || comeco != termino) // else the row before is the medical licence with which it began
            inicio = comeco;
        tipo = cdsAfast["TipoSit"].AsInteger();
        termino = cdsAfast["DataTermino"].AsDateTime();
    });
    // A leave that begins on Compet itself doesn't fill the month; one without an end does if it
    // began earlier.
    return {tipo, inicio && inicio < Compet && (!termino || termino >= EndOfTheMonth(Compet).Data())};
}

bool P::VerificaSituacaoIgual()
{
    const int64_t pedida = VarToIntDef(FCodigoCompare);
    if (cdsAfast.IsEmpty())
        return pedida == Trabalhando;
    const auto [tipo, foraOMesTodo] = UltimoAfastamento();
    // Someone who was away for part of the month answers to two situations, that of the leave and
    // 1.
    return tipo == pedida || (pedida == Trabalhando && !foraOMesTodo);
}

// ---- payments, situations, debits

bool P::VerificaCalcularIsencaoGPS() { return InIntArray(Inteiro("TERCEIROPGTO", "GPSORIGEM"), {1, 3, 5, 9}); }
bool P::VerificaNaoProdutorRural() { return !InIntArray(Inteiro("TERCEIROPGTO", "GPSORIGEM"), {2, 10}); }
bool P::VerificaProdutorRuralTerceiro() { return Inteiro("TERCEIROPGTO", "GPSORIGEM") == 2; }
bool P::VerificaProdutorRuralOutraEmpresa() { return Inteiro("OUTRAEMPPGTO", "GPSORIGEM") == 4; }

bool P::EhSituacao(int64_t tipoEvento) const
{
    return cdsCESituacao["CodigoSit"].AsString() == FCodigoCompare && cdsCESituacao["TipoEvento"].AsInteger() == tipoEvento;
}
bool P::VerificaSituacaoQtde() { return cdsSituacao["CodigoSit"].AsString() == FCodigoCompare; }
bool P::EhDebitoSindical(int64_t imposto) { return Inteiro("DEBITOSINDICAL", "CODIGOIMPOSTO") == imposto; }

}
