#pragma once
#include "nDMControleContabil_U.h"

namespace nFpaDMControleContabil_U {

/// The accounts and histories that the payroll's entries may use. It has no posting tables of its own.
class TnFpaDMControleContabil : public nDMControleContabil_U::TnDMControleContabil {};

TnFpaDMControleContabil &ControleContabil();

}
