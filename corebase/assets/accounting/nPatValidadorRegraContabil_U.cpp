/*
 * Tells whether a posting formula draws on fiscal values, corporate values or both, and refuses it
 * when they belong only to the other book. The constructor sorts the variable names into two
 * lists; a formula is then cut into words, which are looked up in both. Names and words are
 * converted to upper case, as the lookup itself is case-sensitive.
 */
#include "nPatValidadorRegraContabil_U.h"
#include "nDMRegraBaseCalculo_U.h"

namespace nPatValidadorRegraContabil_U {

TValidadorRegraContabil::TValidadorRegraContabil(const TnClientDataSet &variaveis)
{
    for (int i = 0; i < variaveis.FieldCount(); ++i) {
        const QString nome = variaveis.Fields(i).FieldName.toUpper();
        RegistrarRegra(nome.contains("SOC") || nome.contains("JUS") ? societarias : fiscais, nome);
    }
}

void TValidadorRegraContabil::RegistrarRegra(QStringList &regras, const QString &nome)
{
    if (!regras.contains(nome.toUpper()))
        regras << nome.toUpper();
}

// A decimal point survives, so "VlrEnc * 0.1" yields 0.1 as one word.
QString TValidadorRegraContabil::RemoverOperadores(QString formula)
{
    // Also what stands between the arguments of a function, comparisons and line ends.
    for (QChar &sinal : formula)
        if (!sinal.isLetterOrNumber() && sinal != '_' && sinal != '.')
            sinal = ' ';
    return formula;
}

QStringList TValidadorRegraContabil::DecomporFormula(const QString &formula) { return RemoverOperadores(formula).toUpper().split(' '); }

bool TValidadorRegraContabil::PossuiAlgumaRegra(const QStringList &palavras, const QStringList &regras)
{
    return std::ranges::any_of(palavras, [&](const QString &palavra) { return regras.contains(palavra); });
}

void TValidadorRegraContabil::ValidarFormula(const QString &formula, const QString &tipoLancamento) const
{
    const QStringList palavras = DecomporFormula(formula);
    // A mix such as "VlrEncSoc - VlrEnc" passes for either book, as does a formula without known
    // variables; types other than LF and LS aren't checked.
    const bool fiscal = PossuiAlgumaRegra(palavras, fiscais), societaria = PossuiAlgumaRegra(palavras, societarias);
    if (tipoLancamento == "LF" && societaria && !fiscal)
        throw ERegraInvalida("Uma configuração fiscal não pode possuir somente regras societárias. Revisar a fórmula: '" + formula + "'");
    if (tipoLancamento == "LS" && fiscal && !societaria)
        throw ERegraInvalida("Uma configuração societária não pode possuir somente regras fiscais. Revisar a fórmula: '" + formula + "'");
}

TValidadorRegraContabil TFactoryValidador::NovoValidadorRegraCTBPat()
{
    // The data module lives only until the end of this expression, which is enough because the
    // validator keeps just the names.
    return TValidadorRegraContabil(nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().cdsVarPat);
}

}
