/*
 * Lists numbers of fiscal operations by state and by use, as constant arrays without any logic.
 * Whoever searches them has to pick the state first, because numbers are reused: 11610 and 11630
 * are in a list of PE and in one of SE. Lists of the same state can overlap as well, so adding up
 * several of them may count an operation twice. The size is part of an array's type, so code
 * shared by several lists has to take a span or be a template.
 */
#pragma once
#include <array>
#include <cstdint>

// Fiscal operations of the states.
namespace nFisSConsts {

// ---- those that hold ICMS of tax substitution, the difference of rates (DIFAL) and the poverty fund (FCP)

inline constexpr auto ICMSSubTribut_Lst_AP = std::to_array<int64_t>({11421});
inline constexpr auto ICMSSubTribut_MG_Entrada = std::to_array<int64_t>({11469, 11468, 11836});
inline constexpr auto ICMSSubTribut_MG_Saida = std::to_array<int64_t>({11465, 11466, 11467});
inline constexpr auto ICMSSubTribut_MG_OUTROS = std::to_array<int64_t>({28420, 28425, 28427});
inline constexpr auto ICMSSubTribut_MG_DIFAL_FCP = std::to_array<int64_t>({28430, 28435, 28440, 28445, 28450, 28455});
inline constexpr auto ICMSSubTribut_Lst_PR =
    std::to_array<int64_t>({11532, 11533, 11535, 11536, 11537, 11538, 11539, 11540, 11740, 11745, 11750, 11755, 11760, 11765});
inline constexpr auto ICMSSubTribut_Lst_PA_Ent = std::to_array<int64_t>({11415, 11416, 11417, 11418, 11419});
inline constexpr auto ICMSSubTribut_Lst_PA_Sai = std::to_array<int64_t>({11425, 11426, 11427});
inline constexpr auto ICMSSubTribut_Lst_PE_Ent = std::to_array<int64_t>({11430, 11610, 11630});
// 11457 is also in ICMSSubTribut_Lst_RN_OutraOpe and 11650 in ICMSSubTributRO_Lst, so neither
// number tells the state by itself.
inline constexpr auto ICMSSubTribut_Lst_PE_Estorno = std::to_array<int64_t>({11456, 11457, 11650});
inline constexpr auto ICMSSubTribut_Lst_RS =
    std::to_array<int64_t>({11413, 11482, 11483, 11550, 11551, 11552, 11553, 11554, 11555, 11556, 11557, 11558,
                            11559, 11560, 11561, 11562, 11563, 11564, 11850, 11851, 11945, 11950, 11997, 11998});
inline constexpr auto ICMSSubTribut_Lst_SC = std::to_array<int64_t>(
    {11410, 11420, 11405, 11411, 11412, 11414, 11422, 11423, 11424, 11428, 11429, 11460, 11461, 11462, 11484, 11675, 1365});
inline constexpr auto ICMSSubTribut_Lst_SP_Ent = std::to_array<int64_t>({11435, 11436, 11437, 11438, 11440, 11443, 11448, 11471, 11770});
inline constexpr auto ICMSSubTribut_Lst_SP_Sai = std::to_array<int64_t>({11431, 11432});
// Takes in both numbers of ICMSSubTribut_Lst_SP_Sai and those of ICMSSubTribut_Lst_SP_Ent except
// 11471, and adds 11433, 11434, 11439, 11441 and 11442. A total over the three lists would count
// 11431 twice.
inline constexpr auto ICMSSubTribut_Lst_SP_Outros =
    std::to_array<int64_t>({11431, 11432, 11433, 11434, 11435, 11436, 11437, 11438, 11439, 11440, 11441, 11442, 11443, 11448, 11770});
inline constexpr auto ICMSSubTribut_Lst_RN_Ent = std::to_array<int64_t>({11446, 11447});
inline constexpr auto ICMSSubTribut_Lst_RN_Sai = std::to_array<int64_t>({11444, 11445});
inline constexpr auto ICMSSubTribut_Lst_RN_OutraOpe = std::to_array<int64_t>(
    {11982, 11983, 11984, 11985, 11986, 11987, 11988, 11989, 11990, 11991, 11992, 11993, 11994, 11995, 11996, 11457});
inline constexpr auto ICMSSubTribut_Lst_PB_Ent = std::to_array<int64_t>({11450, 11451});
inline constexpr auto ICMSSubTribut_Lst_PB_OutraOpe = std::to_array<int64_t>({11452, 11453, 11454, 11455});
inline constexpr auto ICMSSubTribut_Lst_MA = std::to_array<int64_t>({11472, 11473});
inline constexpr auto ICMSSubTribut_Lst_BA_Ent = std::to_array<int64_t>({11475, 11476});
inline constexpr auto ICMSSubTribut_Lst_CE_Ent = std::to_array<int64_t>({11478, 11479, 11480});
inline constexpr auto ICMSSubTribut_Lst_CE_Sai = std::to_array<int64_t>({11481});
inline constexpr auto ICMSSubTribut_Lst_GO =
    std::to_array<int64_t>({11497, 11499, 11502, 11503, 11504, 11505, 11506, 11507, 11508, 11509, 11510, 11511, 11512,
                            11513, 11514, 11515, 11516, 11517, 11518, 11519, 11520, 11521, 11522, 11524, 11525, 11526,
                            11775, 11780, 11785, 11790, 11795, 11800, 11805, 11810, 11815, 11820, 11825, 11830, 11999});
// Shares no number with ICMSSubTribut_Lst_GO but fills its gaps: 11498, 11500, 11501, 11523 and
// 11527 to 11530. Together the two run from 11497 to 11530 without a break.
inline constexpr auto ICMSSubTribut_GO_EntSai = std::to_array<int64_t>({11498, 11523, 11527, 11528, 11529, 11530, 11500, 11501});
inline constexpr auto ICMSSubTribut_Lst_ES = std::to_array<int64_t>({47570, 47105});
inline constexpr auto ICMSSubTributRO_Lst = std::to_array<int64_t>({11650, 11655, 11660, 11665, 11670, 11671});
inline constexpr auto ICMSSubTribut_RO_DIFAL_FCP_Lst =
    std::to_array<int64_t>({27630, 27633, 27636, 27639, 27642, 27645, 27648, 27651, 27654, 27657});
inline constexpr auto ICMSSubTributSE_Lst = std::to_array<int64_t>({11610, 11615, 11620, 11625, 11630, 11635});
inline constexpr auto ICMSSubTribut_SE_DIFAL_FCP = std::to_array<int64_t>({61140, 61145, 61150, 61155, 61160, 61165});
inline constexpr auto ICMSSubTribut_Lst_MS =
    std::to_array<int64_t>({50500, 50505, 50510, 50515, 50520, 50525, 50530, 50535, 50540, 50545, 50550, 50555, 50560, 50565, 50630});
inline constexpr auto ICMSSubTribut_Lst_DF_Ent = std::to_array<int64_t>({11489, 11485, 11487, 11486, 11488, 11490, 11491, 11492, 11835});
// 11485 is in all three DF lists, so its number alone does not tell an entry from an exit.
inline constexpr auto ICMSSubTribut_Lst_DF_Sai = std::to_array<int64_t>({11485, 11495, 11496});
// Repeats 11485 to 11489 from ICMSSubTribut_Lst_DF_Ent. Of the DF lists, 11490, 11491, 11492 and
// 11835 are in that one alone, and 11495 and 11496 in ICMSSubTribut_Lst_DF_Sai alone.
inline constexpr auto ICMSSubTribut_Lst_DF_Outros =
    std::to_array<int64_t>({11489, 11485, 11487, 11486, 11488, 11493, 11494, 11860, 11865, 11870, 11875, 11880,
                            11885, 11890, 11895, 11900, 11905, 11910, 11915, 11920, 11925, 11930, 11935, 11940});
inline constexpr auto ICMSSubTribut_GO_DIFAL_FCP = std::to_array<int64_t>({78000, 78005, 78010, 78015, 78020, 78025, 78030});
// Has no number in common with ICMSSubTribut_RO_DIFAL_FCP_Lst, so a search in one does not cover
// the other.
inline constexpr auto ICMSRO_DIFAL_FCP_LST = std::to_array<int64_t>({60560, 60565, 60570, 60575, 60580, 60585, 60590, 60595});

// ---- complementary operations of São Paulo that ended with the month in their name

inline constexpr auto ICMSSP_Lst_Oper_Val_04_2010 = std::to_array<int64_t>({17100, 17110, 17235, 17240, 17245, 17250});
inline constexpr auto ICMSSP_Lst_Oper_Val_12_2011 = std::to_array<int64_t>({17120, 17230, 17300});
inline constexpr auto ICMSSP_Lst_Oper_Val_12_2014 = std::to_array<int64_t>({17210, 17455});
inline constexpr auto ICMSSP_Lst_Oper_Val_12_2016 = std::to_array<int64_t>({49555, 49560, 49565, 49570, 49575, 49580});

// ---- complementary operations of Paraná, by the total that they go to

inline constexpr auto LstOperComplEstornoDebitoPR = std::to_array<int64_t>({66530});
inline constexpr auto LstOperComplEstornoCreditoPR = std::to_array<int64_t>({66111, 66470, 66475, 66480});
inline constexpr auto LstOperComplOutrosDebitoPR =
    std::to_array<int64_t>({66001, 66006, 66011, 66016, 66021, 66026, 66031, 66036, 66041, 66046, 66355, 66465, 66535, 66525});
inline constexpr auto LstOperComplOutrosCreditoPR = std::to_array<int64_t>(
    {66000, 66015, 66020, 66025, 66030, 66035, 66040, 66045, 66050, 66051, 66055, 66056, 66060, 66061, 66065, 66066, 66070,
     66071, 66075, 66076, 66081, 66086, 66091, 66096, 66100, 66101, 66105, 66106, 66120, 66125, 66130, 66135, 66140, 66145,
     66150, 66160, 66165, 66170, 66175, 66180, 66185, 66200, 66210, 66215, 66225, 66230, 66235, 66245, 66265, 66275, 66280,
     66285, 66290, 66295, 66305, 66310, 66315, 66320, 66325, 66330, 66335, 66340, 66345, 66350, 66360, 66365, 66370, 66375,
     66380, 66385, 66390, 66395, 66400, 66405, 66410, 66415, 66420, 66425, 66430, 66435, 66440, 66450, 66455, 66460, 66485,
     66490, 66495, 66500, 66505, 66510, 66515, 66520, 66540, 66545, 66550, 66555, 66560});

}
