/*
 * Translates freight codes by date and lists the codes that go with a date and document model.
 * Whatever a conversion list doesn't cover becomes 9, no freight. Import and export share
 * ConformeAno, which picks the rule by year, and their text overloads go through the integer ones.
 */
#include "nFisLctoFisControleModalidadeFrete_U.h"
#include "nVariant.h"
#include <QStringList>

namespace nFisLctoFisControleModalidadeFrete_U {
namespace {

constexpr int SemFrete = 9;

/// The list has the answers for 0, 1, 2 …
int Converter(int codigo, std::initializer_list<int> lista)
{
    return codigo >= 0 && codigo < int(lista.size()) ? lista.begin()[codigo] : SemFrete;
}

int ConformeAno(int codigo, TDateTime data, std::initializer_list<int> lista)
{
    const int ano = YearOf(data);
    // Before 2012 a code passes unchanged, even an unknown one. From 2012 to 2017 codes above 2
    // become 9, so importing 3 gives 9 in 2015 but 3 in 2018.
    return ano < 2012 ? codigo : ano < 2018 && codigo > 2 ? SemFrete : Converter(codigo, lista);
}

}

TnListaModalidadeFrete TnFisControleModalidadeFrete::GetListaModalidade(TDateTime data, const QString &modelo)
{
    return YearOf(data) < 2018 ? GetListaModalidadeAnterior2018() : GetListaModalidadeAPartir2018(modelo);
}

TnListaModalidadeFrete TnFisControleModalidadeFrete::GetListaModalidadeAnterior2018()
{
    return {{"Por Conta de Terceiros", 0}, {"CIF", 1}, {"FOB", 2}, {"Sem Frete", SemFrete}};
}

TnListaModalidadeFrete TnFisControleModalidadeFrete::GetListaModalidadeAPartir2018(const QString &modelo)
{
    // Models are compared as exact text, hence "1" beside "01". The others keep the older choices
    // even from 2018 on.
    if (!QStringList{"1", "01", "1B", "4", "04", "55", "65"}.contains(modelo))
        return GetListaModalidadeAnterior2018();
    return {{"Frete por conta de terceiros", 0},
            {"Frete por conta do remetente (CIF)", 1},
            {"Frete por conta do destinatário (FOB)", 2},
            {"Transporte próprio por conta do remetente", 3},
            {"Transporte próprio por conta do destinatário", 4},
            {"Sem ocorrência de transporte", SemFrete}};
}

int TnFisControleModalidadeFrete::GetModFreteConformeFormaPgtoCTE(int formaPgto, TDateTime data)
{
    return data < EncodeDate(2012, 7, 1) ? Converter(formaPgto, {0, 1, 2}) : Converter(formaPgto, {1, 2, 0});
}

// Codes 1 and 2 both give 0, so the result can't be turned back.
int TnFisControleModalidadeFrete::GetModFreteVersaoCTE3_00(int codigo) { return Converter(codigo, {1, 0, 0, 2}); }

int TnFisControleModalidadeFrete::GetModFreteImportarConformeAno(int modFrete, TDateTime data)
{
    return ConformeAno(modFrete, data, {1, 2, 0, 3, 4});
}

int TnFisControleModalidadeFrete::GetModFreteExportarConformeAno(int modFrete, TDateTime data)
{
    // Undoes the import list: 0 is imported as 1, and 1 is exported as 0.
    return ConformeAno(modFrete, data, {2, 0, 1, 3, 4});
}

int TnFisControleModalidadeFrete::GetModFreteImportarConformeAno(const QString &modFrete, TDateTime data)
{
    // Text that isn't a number counts as 9, which stays 9 in every year.
    return GetModFreteImportarConformeAno(int(VarToIntDef(modFrete, SemFrete)), data);
}

int TnFisControleModalidadeFrete::GetModFreteExportarConformeAno(const QString &modFrete, TDateTime data)
{
    return GetModFreteExportarConformeAno(int(VarToIntDef(modFrete, SemFrete)), data);
}

}
