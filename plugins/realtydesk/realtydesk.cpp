#include "nClasses.h"
#include "realtymenuDMAGENCIABANC_U.h"
#include "realtymenuDMEMPRESACFGSERASA_U.h"
#include "realtymenuDMENDERECO_U.h"
#include "realtymenuDMESTADO_U.h"
#include "realtymenuDMMUNICIPIO_U.h"
#include "realtymenuDMPESSOACONSULTA_U.h"
#include "realtymenuDMPESSOACONTATO_U.h"
#include "realtymenuDMPESSOAENDERECO_U.h"
#include "realtymenuDMPESSOAFISICA_U.h"
#include "realtymenuDMPESSOAGRUPO_U.h"
#include "realtymenuDMPESSOAJURIDICA_U.h"
#include "realtymenuDMPESSOAREFERENCIA_U.h"
#include "realtymenuDMSERVICOSERASA_U.h"
#include "realtymenuDPBaixaPessoa_U.h"
#include "realtymenuDPConsultaSPC_U.h"
#include "realtymenuDPExcluirEmpresa_U.h"
#include "realtymenuDPExcluirPessoa_U.h"

using namespace realtymenuDMAGENCIABANC_U;
using namespace realtymenuDMEMPRESACFGSERASA_U;
using namespace realtymenuDMENDERECO_U;
using namespace realtymenuDMESTADO_U;
using namespace realtymenuDMMUNICIPIO_U;
using namespace realtymenuDMPESSOACONSULTA_U;
using namespace realtymenuDMPESSOACONTATO_U;
using namespace realtymenuDMPESSOAENDERECO_U;
using namespace realtymenuDMPESSOAFISICA_U;
using namespace realtymenuDMPESSOAGRUPO_U;
using namespace realtymenuDMPESSOAJURIDICA_U;
using namespace realtymenuDMPESSOAREFERENCIA_U;
using namespace realtymenuDMSERVICOSERASA_U;
using namespace realtymenuDPBaixaPessoa_U;
using namespace realtymenuDPConsultaSPC_U;
using namespace realtymenuDPExcluirEmpresa_U;
using namespace realtymenuDPExcluirPessoa_U;

/// The registries of the real-estate business: what belongs to a person, places, banks.
N_PACOTE(realtydesk)
{
    pacote.Classe<TnMobDMPESSOAENDERECO>("TnMobDMPESSOAENDERECO");
    pacote.Classe<TnMobDMPESSOACONTATO>("TnMobDMPESSOACONTATO");
    pacote.Classe<TnMobDCPESSOACONTATO>("TnMobDCPESSOACONTATO");
    pacote.Classe<TnMobDMPESSOAJURIDICA>("TnMobDMPESSOAJURIDICA");
    pacote.Classe<TnMobDMPESSOAFISICA>("TnMobDMPESSOAFISICA");
    pacote.Classe<TnMobDMPESSOAREFERENCIA>("TnMobDMPESSOAREFERENCIA");
    pacote.Classe<TnMobDMPESSOAGRUPO>("TnMobDMPESSOAGRUPO");
    pacote.Classe<TnMobDMPESSOACONSULTA>("TnMobDMPESSOACONSULTA");
    pacote.Classe<TnMobDMENDERECO>("TnMobDMENDERECO");
    pacote.Classe<TnMobDMESTADO>("TnMobDMESTADO");
    pacote.Classe<TnMobDMMUNICIPIO>("TnMobDMMUNICIPIO");
    pacote.Classe<TnMobDCMUNICIPIO>("TnMobDCMUNICIPIO");
    pacote.Classe<TnMobDMAGENCIABANC>("TnMobDMAGENCIABANC");
    pacote.Classe<TnMobDMSERVICOSERASA>("TnMobDMSERVICOSERASA");
    pacote.Classe<TnMobDMEMPRESACFGSERASA>("TnMobDMEMPRESACFGSERASA");
    pacote.Classe<TnMobDPBaixaPessoa>("TnMobDPBaixaPessoa");
    pacote.Classe<TnMobDPConsultaSPC>("TnMobDPConsultaSPC");
    pacote.Classe<TnMobDPExcluirPessoa>("TnMobDPExcluirPessoa");
    pacote.Classe<TnMobDPExcluirEmpresa>("TnMobDPExcluirEmpresa");
    pacote.Declaracoes();
}
