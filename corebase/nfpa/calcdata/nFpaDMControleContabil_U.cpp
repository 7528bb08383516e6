/*
 * Gives the payroll's callers one shared control of accounts, held by TnSingleton.
 */
#include "nFpaDMControleContabil_U.h"
#include "nUtilitarios.h"

namespace nFpaDMControleContabil_U {

TnFpaDMControleContabil &ControleContabil() { return TnSingleton<TnFpaDMControleContabil>::GetInstance(); }

N_CLASSE(TnFpaDMControleContabil);

}
