/*
 * Offers the CST lists for choice, finds descriptions in them, and turns DACON kinds into the
 * dotted codes of debits and credits. A list line begins with its code and a space, and both the
 * choice and the search rely on that through CodigoDaLinha. The TnFisFuncoes part builds the
 * dotted codes from fixed tables and takes them apart again by position.
 */
#include "nFisSfuncoesCST_U.h"
#include "nConsta.h"
#include "nDialogos.h"
#include "nFisSConstsCST.h"
#include "nUtil.h"

using namespace nFisSConsts;

namespace nFisSfuncoes_U {
namespace {

using TnLista = std::span<const char *const>;

QString CodigoDaLinha(const QString &linha) { return linha.section(' ', 0, 0); }

QString Escolher(TnLista lista, const char *imposto, const QString &caption = {})
{
    const QStringList linhas(lista.begin(), lista.end());
    const QString titulo = caption.isEmpty() ? TemDados("", imposto, " - ") + "Código da Situação Tributária" : caption;
    // QStringList::value gives an empty string for an index outside the list, so a dialog left
    // without a choice yields an empty code.
    return CodigoDaLinha(linhas.value(nInputQueryListBox(titulo, linhas)));
}

}

QString SelecionarCstImposto(int64_t tipoImposto, const QString &caption, TDateTime data)
{
    // A date in 2012 or before takes the older list; 1 January 2013, or no date, takes the newer.
    // Both sides are made TnLista to give the conditional one type.
    const TnLista icms = data && YearOf(data) <= 2012 ? TnLista(LstCSTCxICMS) : TnLista(LstCSTCxICMS_2013);
    switch (tipoImposto) {
    case 1: return Escolher(icms, "ICMS");
    case 13: return Escolher(icms, "");
    case 10: return Escolher(LstCSTCxIPI, "IPI");
    case 2: return Escolher(LstCSTCxISS, "ISS");
    case 15: return Escolher(LstCSTCxPIS, "PIS", caption);
    case 16: return Escolher(LstCSTCxCOFINS, "COFINS", caption);
    default: return {};
    }
}

QString GetDescrCST(int64_t cst, TnLista lista)
{
    // Codes are compared as numbers, so a line that begins with "01" answers to 1. The first match
    // wins.
    const auto achada = std::ranges::find_if(lista, [&](const char *linha) { return VarToIntDef(CodigoDaLinha(linha), -1) == cst; });
    return achada == lista.end() ? QString() : *achada;
}

QString TnFisFuncoes::GetTipoCreditoPorDacon(int64_t tipo, bool lucroReal)
{
    constexpr std::pair<int, const char *> Creditos[] = {{11, "13"}, {12, "13"}, {13, "13"}, {14, "13"}, {15, "13"}, {33, "13"}, {34, "13"},
                                                         {38, "13"}, {39, "13"}, {40, "13"}, {41, "13"}, {43, "13"}, {44, "13"}, {55, "13"},
                                                         {35, "14"}, {36, "18"}, {37, "15"}, {47, "01"}, {48, "02"}, {49, "03"}, {50, "04"},
                                                         {53, "07"}, {54, "08"}, {56, "05"}, {57, "06"}};
    for (const auto &[dacon, codigo] : Creditos)
        if (lucroReal && dacon == tipo)
            return QString("4.3.07.") + codigo;
    return "4.3.07.00";
}

QString TnFisFuncoes::GetTipoDebitoPorDacon(int64_t tipo, bool lucroReal, bool lucroPresumido)
{
    constexpr struct {
        int De, Ate;
        const char *Real, *Presumido;
    } Debitos[] = {{1, 8, "00", "00"},   {9, 9, "02", "52"},   {10, 10, "03", "53"}, {16, 16, "31", "52"},
                   {17, 17, "31", "53"}, {45, 46, "00", "00"}, {51, 52, "00", "00"}};
    const auto doRegime = [&](const char *real, const char *presumido) {
        return QString("4.3.05.") + (lucroReal ? real : lucroPresumido ? presumido : "00");
    };
    for (const auto &debito : Debitos)
        if (tipo >= debito.De && tipo <= debito.Ate)
            return doRegime(debito.Real, debito.Presumido);
    // Kinds outside the table's ranges get the general code, which still depends on the regime.
    return doRegime("01", "51");
}

QString TnFisFuncoes::GetCodigoTipoDebitoTipoCredito(const QString &tipo) { return tipo.section('.', -1); }
QString TnFisFuncoes::GetTabelaTipoDebitoTipoCredito(const QString &tipo) { return tipo.section('.', -2, -2); }
QString TnFisFuncoes::GetTabelaSPEDTipoDebitoTipoCredito(const QString &tipo) { return tipo.section('.', 0, 2); }

QString TnFisFuncoes::GetCodigoTipoDebitoConversao(const QString &tipo)
{
    // The lists are searched with the whole dotted text, not with its last part.
    return Consta(LstCST05GrupoDeb4305eGrupoDeb4312GeraFixo31, tipo) ? "31"
        : Consta(LstCST05GrupoDeb4305eGrupoDeb4312GeraFixo32, tipo)  ? "32"
                                                                     : GetCodigoTipoDebitoTipoCredito(tipo);
}

}
