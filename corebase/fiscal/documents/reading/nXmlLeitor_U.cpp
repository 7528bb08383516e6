/*
 * Supplies the converters for rules that are mapped without one. The lists of TnXmlLeitorMap call
 * these methods at each such Map, not on construction, so overrides in a derived class take
 * effect.
 */
#include "nXmlLeitor_U.h"

using namespace nXmlConversores_U;
using std::make_shared;

namespace nXmlLeitor_U {

InConversor<int64_t> TnXmlLeitorMap::GetConversorPadraoInteger() const { return make_shared<TnConversorIntegerPadrao>(); }
InConversor<double> TnXmlLeitorMap::GetConversorPadraoDouble() const { return make_shared<TnConversorDoublePadrao>('.'); }
InConversor<QString> TnXmlLeitorMap::GetConversorPadraoString() const { return make_shared<TnConversorStringPadrao>(); }
InConversor<bool> TnXmlLeitorMap::GetConversorPadraoBoolean() const { return make_shared<TnConversorBooleanPadrao>(QStringList{"1"}); }
// "12.5" is 12.50 and "12" is 12.00.
InConversor<Currency> TnXmlLeitorMap::GetConversorPadraoCurrency() const { return make_shared<TnConversorValorMoedaPadrao>("."); }
InConversor<TDateTime> TnXmlLeitorMap::GetConversorPadraoDateTime() const { return make_shared<TnConversorDateTimePadrao>("yyyy-mm-dd"); }

}
