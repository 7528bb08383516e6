/*
 * Turns a regime's code into its name, for ICMS from lists kept by state and for three other taxes
 * from short lists by position. The repository's constructor picks the source by tax; for ICMS it
 * builds a state object whose PegarEnquadramento first runs MontarRegras and then reads what that
 * left in FEnquadramento. An ICMS code that isn't listed ends as "Normal", while the other taxes
 * give an empty name for an index outside their list.
 */
#include "nFisEnquadramento_U.h"
#include "nFisSConstsEstados.h"
#include <map>

namespace nFisEnquadramento_U {
namespace {

// Where a list repeats a code, Porte has to tell the entries apart, since MontarRegras doesn't
// stop at a match and keeps the last one.
struct TnRegime {
    int Codigo;
    const char *Nome;
    int Porte = 0; ///< 0: of any size
};
// Segunda stays empty for a state with one list, which then serves both cases.
struct TnListas {
    std::vector<TnRegime> Primeira, Segunda = {};
};
const std::map<QString, TnListas> Estados = {
    {"AL", {{{1, "Normal"}, {2, "Produtor Rural ou Extrator"}, {3, "Substituto Tributário"}, {4, "Especial"}, {5, "Simples Nacional"}}}},
    {"AP", {{{1, "Normal"}, {2, "Estimativa"}, {3, "Simplificado ME"}, {4, "Simplificado EPP"}}}},
    {"BA", {{{1, "Normal"}, {2, "Estimativa"}, {3, "Simplificado ME"}, {4, "Simplificado EPP"}}, {{1, "Normal"}}}},
    {"CE",
     {{{1, "Normal"},
       {2, "EPP"},
       {3, "Microempresa"},
       {4, "Microempresa Social"},
       {5, "Regime Especial"},
       {6, "Regime Outros"},
       {7, "Microempresa - Simples Nacional"},
       {8, "EPP - Simples Nacional"},
       {9, "Produtor Rural"}}}},
    {"DF",
     {{{1, "Normal"}, {2, "Estimativa"}, {3, "Simplificado ME"}, {4, "Simplificado EPP"}},
      {{1, "Normal"}, {2, "Simples Nacional"}, {3, "Bares e Restaurantes"}}}},
    {"ES", {{{2, "Normal"}}}},
    {"GO", {{{1, "Normal"}, {2, "Microempresa"}, {3, "Fomentar/Produzir"}, {4, "Centroproduzir"}}}},
    {"MA", {{{1, "Normal"}}}},
    {"MG", {{{2, "Normal"}}}},
    {"MS", {{{1, "Normal"}, {2, "Estimativa"}, {3, "Simplificado ME"}, {4, "Simplificado EPP"}}, {{1, "Normal"}, {2, "Estimativa"}}}},
    {"MT", {{{1, "Normal"}}}},
    {"PA", {{{0, "Outro"}, {1, "Produtor Rural (Pessoa Jurídica)"}, {2, "Prestador de Serviço"}, {3, "Extração Mineral"}}}},
    {"PB", {{{2, "Normal"}, {3, "Simples Nacional"}}}},
    {"PE", {{{2, "Normal"}}}},
    {"PR", {{{1, "Simples (Desativado em 01/07/2007)"}, {2, "Normal"}, {3, "Simples Nacional"}, {7, "Bares e Restaurantes"}}}},
    {"RJ", {{{1, "Normal"}, {3, "Simples Nacional"}}}},
    {"RN", {{{2, "Normal"}}}},
    {"RO", {{{2, "Normal"}}}},
    {"RS", {{{1, "Simples (Desativado em 01/07/2007)"}, {2, "Normal"}, {3, "Simples Nacional"}}}},
    {"SC",
     {{{1, "Simples ME", 1},
       {1, "Simples EPP", 2},
       {2, "Normal"},
       {3, "Estimativa Fiscal"},
       {7, "Bares e Restaurantes"},
       {9, "Produtor Primário"}},
      {{1, "Simples (Desativado em 01/07/2007)"},
       {2, "Normal"},
       {3, "Estimativa Fiscal (Desativado em 01/01/2016)"},
       {7, "Bares e Restaurantes (Desativado em 01/01/2016)"},
       {9, "Produtor Primário (Desativado em 01/07/2007)"},
       {10, "Simples Nacional"},
       {11, "Simples Nacional - ST - Decreto 1.475/2008"}}}},
    {"SE", {{{2, "Normal"}}}},
    {"SP", {{{1, "RPA(Regime Periódico de Apuração)"}, {2, "RES(Regime por Estimativa)"}, {3, "RPA-DISPENSADO"}, {4, "Simples-ST"}}}},
    {"Demais",
     {{{1, "Simples ME", 1},
       {1, "Simples MEPR", 2},
       {1, "Simples EPP", 3},
       {2, "Normal"},
       {3, "Estimativa Fiscal"},
       {7, "Bares e Restaurantes"},
       {9, "Produtor Primário"}},
      {{1, "Simples (Desativado em 01/07/2007)"}, {2, "Normal"}, {3, "Simples Nacional"}}}},
};

}

QString TnFisEnquadramento::PegarEnquadramento()
{
    MontarRegras();
    return FEnquadramento.isEmpty() ? "Normal" : FEnquadramento;
}

void TnFisEnquadramentoUF::MontarRegras()
{
    // The match is exact, so the letters must come in upper case. A state added to LISTASIGLAUF
    // needs an entry in Estados too, or at() throws.
    const TnListas &listas = Estados.at(nFisSConsts::LISTASIGLAUF.contains(sigla) ? sigla : "Demais");
    // Without the specific case SC takes its second list, where code 1 fits any size; with it,
    // code 1 and size 2 give "Simples EPP".
    for (const TnRegime &regime : FCasoEspecifico || listas.Segunda.empty() ? listas.Primeira : listas.Segunda)
        if (regime.Codigo == FRegime && (regime.Porte == 0 || regime.Porte == FPorteEmpresa))
            FEnquadramento = regime.Nome;
}

}

namespace nFisRepositorioEnquadramento_U {

TnFisRepositorioEnquadramento::TnFisRepositorioEnquadramento(int64_t tipoImposto, int64_t regime, int64_t porte, const QString &sigla)
{
    // doPresumido is built from doSimples, so it must come after it in this declaration.
    static const QStringList deISS = {"Normal", "Estimativa Fixa"}, doSimples = {"Microempresa", "Empresa de Pequeno Porte"},
                             doPresumido = doSimples + QStringList{"Normal"};
    switch (tipoImposto) {
    // With false, DF's code 2 is "Simples Nacional" from the second list, not "Estimativa" from
    // the first.
    case 1: Enquadramento = nFisEnquadramento_U::TnFisEnquadramentoUF(sigla.toUpper(), regime, porte, false).PegarEnquadramento(); break;
    // This code counts from 0, so 1 is "Estimativa Fixa"; value() gives an empty text outside the
    // list.
    case 2: Enquadramento = deISS.value(regime); break;
    // Sizes count from 1, hence the subtraction: 2 is "Empresa de Pequeno Porte", and 0 looks up
    // index -1 and gives an empty text.
    case 30: Enquadramento = doSimples.value(porte - 1); break;
    case 31: Enquadramento = doPresumido.value(porte - 1); break;
    }
}

}
