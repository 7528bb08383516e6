/*
 * Answers questions about one chosen currency from a cached table of all of them. Choosing another
 * only changes the code; the row is looked up again at each question.
 */
#include "nUtilMoeda_U.h"
#include "nUtil.h"

namespace nUtilMoeda_U {

TnUtilMoeda &ControleMoeda() { return TnSingleton<TnUtilMoeda>::GetInstance(); }
void ControleMoedaDestroy() { TnSingleton<TnUtilMoeda>::ReleaseInstance(); }

TnUtilMoeda &TnUtilMoeda::DadosMoeda(int64_t codigo)
{
    CodigoMoeda = codigo;
    return *this;
}

bool TnUtilMoeda::Existe()
{
    moedas.Carregar();
    return moedas.Locate("CODIGOMOEDA", CodigoMoeda);
}

QString TnUtilMoeda::TextoValoresExpressosEmMoeda()
{
    // Without a plural, the name itself is used: "Valor expresso em Euro".
    const QString texto = NomePlural().isEmpty() ? "Valor expresso em " + NomeMoeda() : "Valores expressos em " + NomePlural();
    return texto + TemDados(" (", CifraOuSimbolo(), ")");
}

void TnUtilMoeda::LimparChave()
{
    CodigoMoeda = -1;
    moedas.LimparChave();
}

}
