// Which system a municipality has, and which class imports its invoices.
#include "nLogDebug.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilNFSe_U.h"
#include <span>

namespace nUtilNFSe_U {

namespace {

// A row of the two lookup tables below. Codigo is a SISTEMANF in PeloCodigo but a CODIGORAIS in
// PeloMunicipio; one struct and one search serve both, so it is up to the caller to pair the right
// number with the right table.
struct TnCodigoSistema {
    int64_t Codigo;
    TnSistemaNFSe Sistema;
};

// Has no row in PeloCodigo. It sends the search to PeloMunicipio instead, where a town that isn't
// listed ends as tnfseNaoUtiliza.
constexpr int64_t SistemaProprio = 1; ///< the town's own: its IBGE code tells which

// Systems by the number kept in MUNICIPIO.SISTEMANF. These numbers are stored data, so giving one
// to another system changes what the towns configured with it use. The numbering has gaps, such as
// 31, 51, 69 and 71, and a number without a row gives tnfseNaoUtiliza, just as 0 does. For
// example, 62 gives tnfseMGM, the system that TnEscritorioSimplesNacional looks for.
constexpr TnCodigoSistema PeloCodigo[] = {
    {2, tnfseAbrasf},
    {3, tnfseBetha},
    {4, tnfseNotaControl},
    {5, tnfseIPM},
    {6, tnfseGinfesGissOnline},
    {7, tnfseDSF},
    {8, tnfseIPM2},
    {9, tnfseGovDigital},
    {10, tnfseDUETO},
    {11, tnfseDeiss},
    {12, tnfseDigiFred},
    {13, tnfseElotech},
    {14, tnfseGeisWeb},
    {15, tnfseAssessorPublico},
    {16, tnfseJFISS},
    {17, tnfsePronim},
    {18, tnfsePublica},
    {19, tnfseISSNET},
    {20, tnfseADM},
    {21, tnfseGDNWeb},
    {22, tnfseSIGISS},
    {23, tnfseFintel},
    {24, tnfseISSWeb},
    {25, tnfseISSGoverna},
    {26, tnfseConam},
    {27, tnfseEGoverne},
    {28, tnfsePronimVersao2},
    {29, tnfsePronimVersao203},
    {30, tnfseEspecBauhaus},
    {32, tnfseISSWebVersao2},
    {33, tnfseThema},
    {34, tnfseEspecEDZA},
    {35, tnfseWindell},
    {36, tnfseISSINTEL},
    {37, tnfseDBSeller},
    {38, tnfseSimpliss},
    {39, TnfseEReceita},
    {40, tnfseSysISS},
    {41, tnfseFissLex},
    {42, tnfseTecnosistemas},
    {43, tnfseSIGISSVersao2},
    {50, tnfseAbase},
    {52, tnfseSUSESU},
    {53, tnfseEquiplano},
    {54, tnfseBethaVersao2},
    {55, tnfseSmarapd},
    {56, tnfseAgili},
    {57, tnfseEEL},
    {58, tnfseAbaco},
    {59, tnfseSuperNova},
    {60, tnfseDeissVersao202},
    {61, tnfsePrimaxOnLine},
    {62, tnfseMGM},
    {63, tnfse4RSistema},
    {64, tnfseAbrasfV201},
    {65, tnfseAbrasfV202},
    {66, tnfseInfiSC},
    {67, tnfseAgill},
    {68, tnfseISSMAP},
    {70, tnfseMemory},
    {72, tnfseKerneltec},
    {73, tnfseWebISS},
    {74, tnfseSisGestor},
    {75, tnfseSoftPlan},
    {76, tnfseGiap},
    {77, tnfseSIAPPA},
    {78, tnfseSintese},
    {79, tnfseConsist},
    {80, tnfseXTROnline},
    {81, tnfseWebISS202},
    {82, tnfseTributus},
    {83, tnfseCoplan},
    {84, tnfseENota},
    {85, tnfseCecam},
    {86, tnfseRLZ},
    {87, tnfseIntersol},
    {88, tnfseSmart4},
    {89, tnfseW3C},
    {90, tnfseENotaFiscal},
    {91, tnfseDeissVersao20083},
    {92, tnfsePortalISSWebOnLine},
    {93, tnfseEspecDataPublic},
    {94, tnfseCenti},
    {95, tnfseWebPublico},
    {96, tnfseSimplissV2},
    {97, tnfse4rtxt},
    {98, tnfsePortalUnica204},
    {99, tnfseBSITBR},
    {152, tnfsePublicSoft},
    {153, tnfseTinusV1},
    {154, tnfseEddyData},
};

// Consulted only when SISTEMANF is 1. The key is the full seven-digit code in
// MUNICIPIO.CODIGORAIS: 3550308 gives tnfseEspecSaoPauloSP. A town may point at a shared system as
// well: 4116059 gives tnfseEquiplano, which number 53 of PeloCodigo gives too. The rows stand in
// ascending order, but the search runs from the top and doesn't rely on it; of two rows with the
// same code the first would win.
constexpr TnCodigoSistema PeloMunicipio[] = {
    {1100205, tnfseEspecPortoVelhoRO},
    {1302603, tnfseEspecManausAM},
    {1500602, tnfseEspecAltamiraPA},
    {1501402, tnfseEspecBelemPA},
    {2304400, tnfseEspecFortalezaCE},
    {2408102, tnfseEspecNatalRN},
    {2504009, tnfseCampinaGrandePB},
    {2507507, tnfseEspecJoaoPessoaPB},
    {2609600, tnfseEspecOlindaPE},
    {2611606, tnfseEspecRecifePE},
    {2700300, tnfseArapiracaAL},
    {2804409, tnfseEspecNeopolisSE},
    {2930105, tnfseEspecSenhorBonfimBA},
    {3106200, tnfseEspecBeloHorizonteMG},
    {3107505, tnfseEspecBomJardimMinasMG},
    {3136702, tnfseEspecJuizDeForaMG},
    {3140803, tnfseEspecMatiasBarbosaMG},
    {3167202, tnfseSeteLagoasMG},
    {3300407, tnfseEspecBarraMansa},
    {3303500, tnfseNovaIguacuRJ},
    {3304805, tnfseSaoFidelis},
    {3504404, tnfseEspecAvanhandava},
    {3505708, tnfseEspecBarueriSP},
    {3506003, tnfseEspecBauruSP},
    {3510500, tnfseEspecCaraguatatuba},
    {3513009, tnfseEspecCotiaSP},
    {3513504, tnfseEspecCubataoSP},
    {3526803, tnfseEspecLencoisPaulistaSP},
    {3531803, tnfseMonteMorSP},
    {3538006, tnfsePindamonhangabaSP},
    {3539301, tnfsePirassununga},
    {3545209, tnfseEspecSaltoSP},
    {3550308, tnfseEspecSaoPauloSP},
    {3552809, tnfseEspecTaboaoSerraSP},
    {3556503, tnfseEspecVarzeaPaulistaSP},
    {3556701, tnfseVinhedoSP},
    {4101804, tnfseAraucaria},
    {4106902, tnfseEspecCuritibaPR},
    {4108304, tnfseEspecFozIguacuPR},
    {4113700, tnfseEspecLondrinaPR},
    {4115200, tnfseEspecMaringaPR},
    {4116059, tnfseEquiplano},
    {4119905, tnfsePontaGrossaPR},
    {4125506, tnfseEspecSaoJosePinhaisPR},
    {4126256, tnfseEspecSarandiPR},
    {4202404, tnfseEspecBlumenauSC},
    {4203204, tnfseEspecCamboriuSC},
    {4205407, tnfseEspecFlorianopolisSC},
    {4205902, tnfseEspecGasparSC},
    {4208203, tnfseEspecItajaiSC},
    {4208906, tnfseEspecJaraguaDoSulSC},
    {4209102, tnfseEspecJoinvilleSC},
    {4304408, tnfseEspecCanelaRS},
    {4304606, tnfseEspecCanoasRS},
    {4305108, tnfseEspecCaxiasSulRS},
    {4307005, tnfseEspecErechimRS},
    {4307559, tnfseEstacaoRS},
    {4312708, tnfseNonoaiRS},
    {4313060, tnfseEspecNovaHartzRS},
    {4314902, tnfseEspecPortoAlegreRS},
    {4318705, tnfseThema},
    {4321709, tnfseEspecTresCoroasRS},
    {5208707, tnfseEspecGoianiaGO},
    {5217401, tnfseEspecPiresdoRio},
};

/// Towns that issue invoices otherwise than their files are read.
constexpr struct {
    // SISTEMANF and CODIGORAIS, which must both match. Belo Horizonte meets its row only while it
    // is configured with 2; with 1, PeloMunicipio already gives the same system.
    int64_t Codigo, CodigoRAIS;
    // Replaces the system of PeloCodigo, in the module npmnFin alone: 66 with 4305108 gives
    // tnfseEspecCaxiasSulRS there and tnfseInfiSC in the other modules.
    TnSistemaNFSe Sistema;
} NaEmissao[] = {
    {2, 3106200, tnfseEspecBeloHorizonteMG},
    {2, 4101804, tnfseEspecFozIguacuPR},
    {16, 3136702, tnfseEspecJuizDeForaMG},
    {66, 4305108, tnfseEspecCaxiasSulRS},
};

/// For systems without an importer of their own: a configuration drives it.
constexpr char ImportadorDinamico[] = "TnArqDPImportarLctoFisNFEMunicDinamicoObj";

// Which class reads the invoice files of a system. Systems may share one: tnfseCoplan and
// tnfsePublicSoft have the same class as tnfseAbrasfV201. A system without a row is no error,
// since GetProcessoImportacaoNfse takes ImportadorDinamico for it, as happens with tnfseMGM. A new
// system therefore needs a row here only when it has a class of its own or borrows another
// system's.
constexpr struct TnImportador {
    // The search stops at the first match, so a second row for the same system would have no
    // effect.
    TnSistemaNFSe Sistema;
    // Kept as text, so the compiler doesn't notice a misspelt name. Nor can it be derived from the
    // enumerator: tnfseWebISS goes with the class ending in ISSWebV2, and tnfseEspecJoinvilleSC
    // with the one ending in Jonv.
    const char *Classe;
} Importadores[] = {
    {tnfseAbrasf, "TnArqDPImportarLctoFisNFEMunicAbrasf"},
    {tnfseEspecCuritibaPR, "TnArqDPImportarLctoFisNFEMunicAbrasf"},
    {tnfseEspecCanoasRS, "TnArqDPImportarLctoFisNFEMunicAbrasf"},
    {tnfseEspecPortoAlegreRS, "TnArqDPImportarLctoFisNFEMunicAbrasf"},
    {tnfseAbase, "TnArqDPImportarLctoFisNFEMunicAbrasf"},
    {tnfseIntersol, "TnArqDPImportarLctoFisNFEMunicAbrasf"},
    {tnfseEspecManausAM, "TnArqDPImportarLctoFisNFEMunicAbrasf"},
    {tnfseBetha, "TnArqDPImportarLctoFisNFEMunicBetha"},
    {tnfseNotaControl, "TnArqDPImportarLctoFisNFEMunicNotaControl"},
    {tnfseIPM, "TnArqDPImportarLctoFisNFEMunicIPM"},
    {tnfseIPM2, "TnArqDPImportarLctoFisNFEMunicIPM2"},
    {tnfseDSF, "TnArqDPImportarLctoFisNFEMunicDSF"},
    {tnfseDUETO, "TnArqDPImportarLctoFisNFEMunicDueto"},
    {tnfseEspecBlumenauSC, "TnArqDPImportarLctoFisNFEMunicBlumenauSC"},
    {tnfseEspecJoinvilleSC, "TnArqDPImportarLctoFisNFEMunicJonv"},
    {tnfseEspecItajaiSC, "TnArqDPImportarLctoFisNFEMunicPublica"},
    {tnfsePublica, "TnArqDPImportarLctoFisNFEMunicPublica"},
    {tnfseEspecRecifePE, "TnArqDPImportarLctoFisNFEMunicRecife"},
    {tnfseEspecNatalRN, "TnArqDPImportarLctoFisNFEMunicNatal"},
    {tnfseEspecFozIguacuPR, "TnArqDPImportarLctoFisNFEMunicFozIguacu"},
    {tnfseGovDigital, "TnArqDPImportarLctoFisNFEMunicGovDigital"},
    {tnfseEspecFlorianopolisSC, "TnArqDPImportarLctoFisNFEMunicFlorianopolisSC"},
    {tnfseEspecMaringaPR, "TnArqDPImportarLctoFisNFEMunicMaringaPR"},
    {tnfseKerneltec, "TnArqDPImportarLctoFisNFEMunicKerneltec"},
    {tnfseEspecSaoPauloSP, "TnArqDPImportarLctoFisNFEMunicSaoPauloSP"},
    {tnfseEspecAltamiraPA, "TnArqDPImportarLctoFisNFEMunicAltamiraPA"},
    {tnfseEspecBarueriSP, "TnArqDPImportarLctoFisNFEMunicBarueriSP"},
    {tnfseDeiss, "TnArqDPImportarLctoFisNFEMunicDeiss"},
    {tnfseDigiFred, "TnArqDPImportarLctoFisNFEMunicDigifred"},
    {tnfseISSNET, "TnArqDPImportarLctoFisNFEMunicISSNET"},
    {tnfseElotech, "TnArqDPImportarLctoFisNFEMunicElotech"},
    {tnfseGeisWeb, "TnArqDPImportarLctoFisNFEMunicGeisWeb"},
    {tnfseEspecGasparSC, "TnArqDPImportarLctoFisNFEMunicPronim"},
    {tnfsePronim, "TnArqDPImportarLctoFisNFEMunicPronim"},
    {tnfseAssessorPublico, "TnArqDPImportarLctoFisNFEMunicAssessorPublico"},
    {tnfseJFISS, "TnArqDPImportarLctoFisNFEMunicJFISS"},
    {tnfseADM, "TnArqDPImportarLctoFisNFEMunicADM"},
    {tnfseGDNWeb, "TnArqDPImportarLctoFisNFEMunicGDNWeb"},
    {tnfseEspecPiresdoRio, "TnArqDPImportarLctoFisPiresdoRio"},
    {tnfseSIGISS, "TnArqDPImportarLctoFisNFEMunicSIGISS"},
    {tnfseEspecJoaoPessoaPB, "TnArqDPImportarLctoFisNFEMunicJoaoPessoaPB"},
    {tnfseEspecJuizDeForaMG, "TnArqDPImportarLctoFisNFEMunicAbrasfVersao202"},
    {tnfseAbrasfV202, "TnArqDPImportarLctoFisNFEMunicAbrasfVersao202"},
    {tnfseFintel, "TnArqDPImportarLctoFisNFEMunicFintel"},
    {tnfseISSWeb, "TnArqDPImportarLctoFisNFEMunicISSWeb"},
    {tnfseISSGoverna, "TnArqDPImportarLctoFisNFEMunicGoverna"},
    {tnfseEspecBauhaus, "TnArqDPImportarLctoFisNFEMunicBauhaus"},
    {tnfseEGoverne, "TnArqDPImportarLctoFisNFEMunicEGoverne"},
    {tnfseEspecErechimRS, "TnArqDPImportarLctoFisNFEMunicErechimRS"},
    {tnfseThema, "TnArqDPImportarLctoFisNFEMunicThema"},
    {tnfseEspecEDZA, "TnArqDPImportarLctoFisNFEMunicEDZA"},
    {tnfseWindell, "TnArqDPImportarLctoFisNFEMunicWindell"},
    {tnfseEspecCubataoSP, "TnArqDPImportarLctoFisNFEMunicCubataoSP"},
    {tnfseISSINTEL, "TnArqDPImportarLctoFisNFEMunicISSINTEL"},
    {tnfseEspecGoianiaGO, "TnArqDPImportarLctoFisNFEMunicGoianiaGO"},
    {tnfseEspecLondrinaPR, "TnArqDPImportarLctoFisNFEMunicLondrinaPR"},
    {tnfseEspecFortalezaCE, "TnArqDPImportarLctoFisNFEMunicFortaleza"},
    {tnfseDBSeller, "TnArqDPImportarLctoFisNFEMunicDBSeller"},
    {tnfseAraucaria, "TnArqDPImportarLctoFisNFEMunicAraucaria"},
    {tnfseEspecSarandiPR, "TnArqDPImportarLctoFisNFEMunicSarandiPR"},
    {tnfseSysISS, "TnArqDPImportarLctoFisNFEMunicSysISS"},
    {TnfseEReceita, "TnArqDPImportarLctoFisNFEMunicEReceita"},
    {tnfseFissLex, "TnArqDPImportarLctoFisNFEMunicFissLex"},
    {tnfseTecnosistemas, "TnArqDPImportarLctoFisNFEMunicTecnosistemas"},
    {tnfseGif, "TnArqDPImportarLctoFisNFEMunicGif"},
    {tnfseSIGISSVersao2, "TnArqDPImportarLctoFisNFEMunicSIGISWEBVersao2"},
    {tnfsePirassununga, "TnArqDPImportarLctoFisNFEMunicPirassununga"},
    {tnfseEspecTaboaoSerraSP, "TnArqDPImportarLctoFisNFEMunicTaboaoSerraSP"},
    {tnfseEspecSaoJosePinhaisPR, "TnArqDPImportarLctoFisNFEMunicSaoJosePinhaisPR"},
    {tnfseSaoFidelis, "TnArqDPImportarLctoFisNFEMunicSaoFidelisRJ"},
    {tnfseSUSESU, "TnArqDPImportarLctoFisNFEMunicSusesu"},
    {tnfseVinhedoSP, "TnArqDPImportarLctoFisNFEMunicVinhedoSP"},
    {tnfseEquiplano, "TnArqDPImportarLctoFisNFEMunicEquiplano"},
    {tnfseSimpliss, "TnArqDPImportarLctoFisNFEMunicSimplesS"},
    {tnfseArapiracaAL, "TnArqDPImportarLctoFisNFEMunicArapiracaAL"},
    {tnfseBethaVersao2, "TnArqDPImportarLctoFisNFEMunicBethaV2"},
    {tnfseSmarapd, "TnArqDPImportarLctoFisNFEMunicSmarapd"},
    {tnfseAgili, "TnArqDPImportarLctoFisNFEMunicAgili"},
    {tnfseEEL, "TnArqDPImportarLctoFisNFEMunicEEL"},
    {tnfseAbaco, "TnArqDPImportarLctoFisNFEMunicABACO"},
    {tnfseEspecCamboriuSC, "TnArqDPImportarLctoFisNFEMunicCamboriuSC"},
    {tnfseSuperNova, "TnArqDPImportarLctoFisNFEMunicSuperNova"},
    {tnfseDeissVersao202, "TnArqDPImportarLctoFisNFEMunicDeissV2"},
    {tnfsePrimaxOnLine, "TnArqDPImportarLctoFisNFEMunicPrimaxOnLine"},
    {tnfseEspecNeopolisSE, "TnArqDPImportarLctoFisNFEMunicNeopolisSE"},
    {tnfse4RSistema, "TnArqDPImportarLctoFisNFEMunic4RSistemas"},
    {tnfseAbrasfV201, "TnArqDPImportarLctoFisNFEMunicAbrasfVersao201"},
    {tnfseCoplan, "TnArqDPImportarLctoFisNFEMunicAbrasfVersao201"},
    {tnfsePublicSoft, "TnArqDPImportarLctoFisNFEMunicAbrasfVersao201"},
    {tnfsePronimVersao2, "TnArqDPImportarLctoFisNFEMunicPronim202"},
    {tnfsePronimVersao203, "TnArqDPImportarLctoFisNFEMunicPronim203"},
    {tnfseInfiSC, "TnArqDPImportarLctoFisNFEMunicInfiSC"},
    {tnfseAgill, "TnArqDPImportarLctoFisNFEMunicAgill"},
    {tnfseEspecJaraguaDoSulSC, "TnArqDPImportarLctoFisNFEMunicJaraguaDoSulSC"},
    {tnfseEspecCaraguatatuba, "TnArqDPImportarLctoFisNFEMunicW3C"},
    {tnfseW3C, "TnArqDPImportarLctoFisNFEMunicW3C"},
    {tnfseMonteMorSP, "TnArqDPImportarLctoFisNFEMunicW3C"},
    {tnfseMemory, "TnArqDPImportarLctoFisNFEMunicMemory"},
    {tnfseISSMAP, "TnArqDPImportarLctoFisNFEMunicISSMAP"},
    {tnfseEspecSenhorBonfimBA, "TnArqDPImportarLctoFisNFEMunicSenhorBonfim"},
    {tnfseNovaIguacuRJ, "TnArqDPImportarLctoFisNFEMunicNovaIguacuRJ"},
    {tnfseWebISS, "TnArqDPImportarLctoFisNFEMunicISSWebV2"},
    {tnfseSisGestor, "TnArqDPImportarLctoFisNFEMunicSisGestor"},
    {tnfseSoftPlan, "TnArqDPImportarLctoFisNFEMunicSoftPlan"},
    {tnfsePontaGrossaPR, "TnArqDPImportarLctoFisNFEMunicPontaGrossaPR"},
    {tnfsePindamonhangabaSP, "TnArqDPImportarLctoFisNFEMunicPindamonhangabaSP"},
    {tnfseGiap, "TnArqDPImportarLctoFisNFEMunicGIAP"},
    {tnfseSIAPPA, "TnArqDPImportarLctoFisNFEMunicSIAPPA"},
    {tnfseSintese, "TnArqDPImportarLctoFisNFEMunicSintese"},
    {tnfseEspecNovaHartzRS, "TnArqDPImportarLctoFisNFEMunicNovaHartzRS"},
    {tnfseNonoaiRS, "TnArqDPImportarLctoFisNFEMunicNonoaiRS"},
    {tnfseWebISS202, "TnArqDPImportarLctoFisNFEMunicISSWebV202"},
    {tnfseSeteLagoasMG, "TnArqDPImportarLctoFisNFEMunicSeteLagoasMG"},
    {tnfseEspecBarraMansa, "TnArqDPImportarLctoFisNFEMunicBarraMansa"},
    {tnfseSmart4, "TnArqDPImportarLctoFisNFEMunicSmart4"},
    {tnfseCampinaGrandePB, "TnArqDPImportarLctoFisNFEMunicCampinaGrande"},
    {tnfseEspecBelemPA, "TnArqDPImportarLctoFisNFEMunicBelemPA"},
    {tnfseEstacaoRS, "TnArqDPImportarLctoFisNFEMunicEstacaoRS"},
    {tnfseEspecCanelaRS, "TnArqDPImportarLctoFisNFEMunicCanelaRS"},
};

// Searches either table from top to bottom; the span lets one function take both, whatever their
// length. A code that isn't found gives tnfseNaoUtiliza and not an exception, so asking for the
// system of an unconfigured town is harmless. It is GetProcessoImportacaoNfse that raises, once an
// importer is wanted.
TnSistemaNFSe Procurar(std::span<const TnCodigoSistema> tabela, int64_t codigo)
{
    const auto linha = std::ranges::find(tabela, codigo, &TnCodigoSistema::Codigo);
    return linha == tabela.end() ? tnfseNaoUtiliza : linha->Sistema;
}

}

// Decides from the request alone, without the database. The tables give a system, and outside
// npmnFin that is the answer. In npmnFin three rules may replace it, and the first that applies
// wins: the integration with third parties, then a row of NaEmissao, then the case of tnfseDUETO.
// Changing their order changes the result for towns that meet more than one.
TnSistemaNFSe TnUtilNFSE::PegarSistemaNFSe(const TnPegarSistemaNFSeReq &req)
{
    // With 1 and the town 4314902 this gives tnfseEspecPortoAlegreRS. With 3 it gives tnfseBetha,
    // whatever the town's code.
    const TnSistemaNFSe sistema =
        req.SistemaNf == SistemaProprio ? Procurar(PeloMunicipio, req.CodigoRAIS) : Procurar(PeloCodigo, req.SistemaNf);
    // The rules below concern issuing. Without this return the other modules would get the issuing
    // system where they need the one by which a town's files are read.
    if (req.Modulo != npmnFin)
        return sistema;
    // Doesn't look at the system found above, so a town for which the tables gave tnfseNaoUtiliza
    // gets tnfseVHSys here too.
    if (req.IntegrarApiTerceirosEmissaoNFSE)
        return tnfseVHSys;
    // Compares the configured number, not the system found from it: 16 in the town 3136702 gives
    // tnfseEspecJuizDeForaMG in place of tnfseJFISS, while 16 in another town stays tnfseJFISS.
    for (const auto &excecao : NaEmissao)
        if (excecao.Codigo == req.SistemaNf && excecao.CodigoRAIS == req.CodigoRAIS)
            return excecao.Sistema;
    // Number 10 in a town with a CODIGOCFGNFSE gives tnfsePronim; without one it stays tnfseDUETO.
    return sistema == tnfseDUETO && req.TemCfgNfse ? tnfsePronim : sistema;
}

// Reads the configuration of the establishment's town and leaves the decision to PegarSistemaNFSe.
// The running module takes part in it through PegarModuloAtual, so the same establishment may have
// one system in npmnFin and another elsewhere. A result obtained in one module shouldn't be stored
// for use in another.
TnSistemaNFSe TnUtilNFSE::PegarSistemaNFSeEmpresa(int64_t codigoEmpresa, int64_t codigoEstab)
{
    // The town is matched by its code and its state together, as in the other queries that join
    // MUNICIPIO; dropping one of the two could bring in a row of another town.
    const auto cursor =
        ExecutarSQL("select M.SISTEMANF, M.CODIGORAIS, M.SIGLAESTADO, M.CODIGOMUNIC, M.CODIGOCFGNFSE, M.INTEGRARNFSEAPITERC "
                    "from MUNICIPIO M join ESTAB ES on M.CODIGOMUNIC = ES.CODIGOMUNIC and M.SIGLAESTADO = ES.SIGLAESTADO "
                    "where ES.CODIGOEMPRESA = :EMPRESA and ES.CODIGOESTAB = :ESTAB",
                    {codigoEmpresa, codigoEstab});
    // Refers to the dataset that cursor owns, so cursor has to stay in scope until the last column
    // is read.
    const TnClientDataSet &municipio = *cursor;
    // Happens when the establishment doesn't exist and also when its town has no row in MUNICIPIO,
    // as the join drops both. The caller can't tell either from a town whose system isn't
    // configured.
    if (municipio.IsEmpty())
        return tnfseNaoUtiliza;
    LogDebugV({"EMPRESA", codigoEmpresa, "ESTAB", codigoEstab, "SIGLAESTADO", municipio["SIGLAESTADO"].Value(), "CODIGOMUNIC",
               municipio["CODIGOMUNIC"].Value(), "CODIGOCFGNFSE", municipio["CODIGOCFGNFSE"].Value(),
               municipio["INTEGRARNFSEAPITERC"].Value()});
    // The values are positional and must follow the member order of TnPegarSistemaNFSeReq. The
    // last two are both flags, the first for a filled CODIGOCFGNFSE and the second for
    // INTEGRARNFSEAPITERC being 1, so swapping them would still compile but change the outcome.
    return PegarSistemaNFSe({municipio["SISTEMANF"].AsInteger(), municipio["CODIGORAIS"].AsInteger(), PegarModuloAtual(),
                             !municipio["CODIGOCFGNFSE"].IsNull(), municipio["INTEGRARNFSEAPITERC"].AsInteger() == 1});
}

// Goes from the office to the establishment it is registered as, and from there on follows the
// same path as a client's establishment, the module's influence included.
// TnEscritorioSimplesNacionalRepository relies on it for the check for tnfseMGM.
TnSistemaNFSe TnUtilNFSE::PegarSistemaNFSeEscritorio(int64_t codigoEscrit)
{
    // The two columns come back in one Variant, in the order in which they are named here: index 0
    // is the company and index 1 the establishment. Reordering the names means reordering the
    // arguments below.
    const Variant estab = PegarValorCampo("ESCRITORIO", "CODIGOEMPRESA, CODIGOESTAB", "CODIGOESCRIT = :ESCRIT", {codigoEscrit});
    return PegarSistemaNFSeEmpresa(estab[0].AsInteger(), estab[1].AsInteger());
}

// Gives the same CODIGORAIS by which PeloMunicipio is keyed, for the town of the office's own
// establishment.
int64_t TnUtilNFSE::PegarCodigoRaisEscritorio(int64_t codigoEscrit)
{
    // A join stands where PegarValorCampo is otherwise given a single table, so the columns need
    // their prefixes. Mind the aliases: ES is the office here and E its establishment, whereas ES
    // is the establishment in PegarSistemaNFSeEmpresa.
    return VarToIntDef(
        PegarValorCampo("ESCRITORIO ES join ESTAB E on E.CODIGOEMPRESA = ES.CODIGOEMPRESA and E.CODIGOESTAB = ES.CODIGOESTAB "
                        "join MUNICIPIO M on M.SIGLAESTADO = E.SIGLAESTADO and M.CODIGOMUNIC = E.CODIGOMUNIC",
                        "M.CODIGORAIS", "ES.CODIGOESCRIT = :ESCRIT", {codigoEscrit}));
}

// Answers the name of the importing class in three steps: it raises without a system, takes the
// system's row in Importadores if there is one, and falls back to ImportadorDinamico. So
// tnfseBetha gives the class ending in Betha, and tnfseConam, which has no row, the dynamic one.
QString TnUtilNFSE::GetProcessoImportacaoNfse(TnSistemaNFSe sistema)
{
    // Has to come before the search. tnfseNaoUtiliza has no row in Importadores either, so without
    // this check it would get the dynamic importer, and the user wouldn't be told that the town
    // still has to be configured.
    if (sistema == tnfseNaoUtiliza)
        throw EnNaoUtilizaException("O sistema de NFS-e para o município da empresa não encontra-se configurado. Para realizar a "
                                    "configuração acesse o cadastro de Municípios do módulo Gerenciador de Empresas. ");
    // On an array the search gives a plain pointer, and one past the last row means not found. It
    // must be compared with the end before Classe is read.
    const auto *proprio = std::ranges::find(Importadores, sistema, &TnImportador::Sistema);
    const QString classe = proprio == std::end(Importadores) ? ImportadorDinamico : proprio->Classe;
    LogDebug(classe);
    return classe;
}

// Chooses the importer for an establishment, and is the one method here that joins both halves:
// the town's system first, then the class for that system.
QString TnUtilNFSE::GetSistemaNFNomeProcesso(int64_t codigoEmpresa, int64_t codigoEstab, bool integracaoPortal)
{
    // For the portal's integration the other branch isn't evaluated, so there is no query and an
    // unconfigured town raises nothing. Otherwise, outside npmnFin, a town with SISTEMANF 5 leads
    // to tnfseIPM and the class ending in IPM, while one without a system ends in
    // EnNaoUtilizaException.
    return integracaoPortal ? ImportadorDinamico : GetProcessoImportacaoNfse(PegarSistemaNFSeEmpresa(codigoEmpresa, codigoEstab));
}

}
