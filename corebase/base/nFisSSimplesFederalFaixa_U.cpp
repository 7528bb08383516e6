/*
 * Sums, reads, changes and describes the tax rates of a revenue bracket. A table of member
 * pointers indexed by TnAliqImposto turns a tax's number into its field, so the enum and the table
 * have to change together. The total is a stored field: SetValorAliquota doesn't update it, while
 * ZerarAliquotas recomputes it.
 */
#include "nFisSSimplesFederalFaixa_U.h"
#include "nNomeDaClasse.h"
#include "nUtil.h"

namespace nFisSSimplesFederalFaixa_U {

namespace {

/// In the order of TnAliqImposto.
constexpr double TnFaixa::*Aliquotas[] = {
    &TnFaixa::AliqTotal, &TnFaixa::AliqIRPJ,   &TnFaixa::AliqCSLL, &TnFaixa::AliqCOFINS, &TnFaixa::AliqPIS,
    &TnFaixa::AliqINSS,  &TnFaixa::AliqOUTROS, &TnFaixa::AliqICMS, &TnFaixa::AliqIPI,    &TnFaixa::AliqISS,
};

}

void TnFaixa::CalcularAliqTotal()
{
    AliqTotal = 0;
    // Starts at the first tax, since index 0 is the total itself.
    for (size_t i = TnAliqIRPJ; i < std::size(Aliquotas); ++i)
        AliqTotal += this->*Aliquotas[i];
}

double TnFaixa::GetValorAliquota(TnAliqImposto imposto) const
{
    // The cast turns a negative number into a huge one, so one comparison covers both ends; a tax
    // outside the table reads as 0.
    return size_t(imposto) < std::size(Aliquotas) ? this->*Aliquotas[imposto] : 0;
}

void TnFaixa::SetValorAliquota(TnAliqImposto imposto, double aliquota)
{
    if (size_t(imposto) < std::size(Aliquotas))
        this->*Aliquotas[imposto] = aliquota;
}

void TnFaixa::ZerarAliquotas(const std::vector<TnAliqImposto> &impostos)
{
    for (const TnAliqImposto imposto : impostos)
        SetValorAliquota(imposto, 0);
    // Comes last, so TnAliqTotal among the given taxes doesn't leave the total at zero.
    CalcularAliqTotal();
}

QString TnFaixa::GetDescricao() const
{
    const auto valor = [](double receita) { return Dinheiro(receita); };
    switch (TipoDescricao) {
    case tdAte: return "Até " + valor(ReceitaFinal);
    case tdDeAte: return QString("De %1 a %2").arg(valor(ReceitaInicial), valor(ReceitaFinal));
    // The band begins one cent above the limit it names: 180000.01 is shown as above 180.000,00.
    case tdAcima: return "Acima de " + valor(ReceitaInicial - 0.01);
    }
    return {};
}

QString TnFaixa::GetDescricaoCompleta() const
{
    static constexpr struct {
        const char *Nome;
        double TnFaixa::*Aliquota;
    } Linhas[] = {
        {"AliqPIS", &TnFaixa::AliqPIS},     {"AliqCOFINS", &TnFaixa::AliqCOFINS}, {"AliqCSLL", &TnFaixa::AliqCSLL},
        {"AliqICMS", &TnFaixa::AliqICMS},   {"AliqINSS", &TnFaixa::AliqINSS},     {"AliqIPI", &TnFaixa::AliqIPI},
        {"AliqIRPJ", &TnFaixa::AliqIRPJ},   {"AliqISS", &TnFaixa::AliqISS},       {"AliqOUTROS", &TnFaixa::AliqOUTROS},
        {"AliqTotal", &TnFaixa::AliqTotal},
    };
    // The class is polymorphic, so typeid gives the type of the derived bracket.
    QStringList linhas{QString("----- Faixa %1-----").arg(NumeroFaixa), GetDescricao(), "classe: " + NomeDaClasse(typeid(*this))};
    for (const auto &[nome, aliquota] : Linhas)
        linhas << QString(nome) + ": " + FormatFloat({}, this->*aliquota);
    if (const QString outros = GetDescricaoOutros(); !outros.isEmpty())
        linhas << outros;
    linhas << QString(30, u'-');
    return linhas.join("\r\n");
}

}
