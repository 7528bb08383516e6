#pragma once
#include "nPatInterfaces.h"

/// The vocabulary of version 8.1. Its charges know no company, cost centre or place, and the establishment belongs to the credit
/// configuration, not to its instalments.
namespace nPatInterfaces_V81 {

using nPatInterfaces::IList;
using nPatInterfaces::TnStatus;
using nPatInterfaces::TnTipoAlocacao;
using enum nPatInterfaces::TnStatus;
using enum nPatInterfaces::TnTipoAlocacao;

/// All that the charges of this version ask of a configuration.
struct IConfiguracao {
    int64_t TipoDepreciacao = 0, TipoConfiguracao = 0;
};

struct TEncargo;
class TEncargoList;
struct TDacon;
struct TDaconCredito;
using IEncargo = std::shared_ptr<TEncargo>;
using IEncargoList = TEncargoList;
using IDACON = std::shared_ptr<TDacon>;
using IDACONCredito = std::shared_ptr<TDaconCredito>;

}
