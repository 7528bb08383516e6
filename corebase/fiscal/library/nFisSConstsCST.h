/*
 * Holds the texts of the tax situations of ICMS, IPI, ISS, PIS and COFINS, which start with their
 * code, so that the code can be cut off before the first " - ". The ICMS texts are put together by
 * macros, which are undefined again once the two ICMS lists are built. The arrays take their size
 * from their contents and keep const char pointers, so == between an element and another such
 * pointer compares addresses, not text.
 */
#pragma once
#include <array>

// The tax situations (CST) that people choose from: "code - description".
namespace nFisSConsts {

// Of ICMS: a digit for the origin of the goods and two for their taxation; then the codes of the Simples Nacional.
#define N_CST_ICMS(origem, nota) \
    origem "00 - Tributada Integralmente" nota, origem "10 - Tributada e com Cobrança do ICMS por Substituição Tributária" nota, \
        origem "20 - Com Redução de Base de Cálculo" nota, \
        origem "30 - Isenta ou Não Tributada e com Cobrança do ICMS por Substituição Tributária" nota, origem "40 - Isenta" nota, \
        origem "41 - Não Tributada" nota, origem "50 - Suspensão" nota, origem "51 - Diferimento" nota, \
        origem "60 - ICMS Cobrado Anteriormente por Substituição Tributária" nota, \
        origem "61 - Tributação Monofásica sobre Combustíveis Cobrada Anteriormente" nota, \
        origem "70 - Com Redução de Base de Cálculo e Cobrança do ICMS por Substituição Tributária" nota, origem "90 - Outras" nota
// Origin and note must be string literals, because the compiler joins them to the text: origin 1
// gives "100 - Tributada Integralmente (Estrangeira, Importação Direta)". A note brings its own
// leading space. Three origins of 12 texts make 36.
#define N_CST_ICMS_2012 \
    N_CST_ICMS("0", ""), N_CST_ICMS("1", " (Estrangeira, Importação Direta)"), N_CST_ICMS("2", " (Estrangeira, Mercado Interno)")
// These ten codes are complete as they stand: no origin is put before them, and their first digit
// does not tell one.
#define N_CSOSN \
    "101 - Tributada pelo Simples Nacional com Permissão de Crédito", "102 - Tributada pelo Simples Nacional sem Permissão de Crédito", \
        "103 - Isenção do ICMS no Simples Nacional para Faixa de Receita Bruta", \
        "201 - Tributada pelo Simples Nacional com Permissão de Crédito e com Cobrança do ICMS por Substituição Tributária", \
        "202 - Tributada pelo Simples Nacional sem Permissão de Crédito e com Cobrança do ICMS por Substituição Tributária", \
        "203 - Isenção do ICMS no Simples Nacional para Faixa de Receita Bruta e com Cobrança do ICMS por Substituição Tributária", \
        "300 - Imune", "400 - Não Tributada pelo Simples Nacional", \
        "500 - ICMS Cobrado Anteriormente por Substituição Tributária ou por Antecipação", "900 - Outros"

// 36 texts with an origin and 10 of the Simples Nacional, 46 in all. No code occurs twice in this
// list.
inline constexpr std::array LstCSTCxICMS = {N_CST_ICMS_2012, N_CSOSN};
// Origins 3 to 8 add 72 texts, which makes 118. Codes now repeat: 300, 400 and 500 are both
// origins 3, 4 and 5 with taxation 00 and codes of the Simples Nacional. A search by code alone
// meets the text with the origin first, so something besides the code has to tell the two apart.
inline constexpr std::array LstCSTCxICMS_2013 = {
    N_CST_ICMS_2012,
    N_CST_ICMS("3", " (Nacional, Conteúdo de Importação de 40% a 70%)"),
    N_CST_ICMS("4", " (Nacional, Processo Produtivo Básico)"),
    N_CST_ICMS("5", " (Nacional, Conteúdo de Importação até 40%)"),
    N_CST_ICMS("6", " (Estrangeira, Importação Direta, sem Similar Nacional)"),
    N_CST_ICMS("7", " (Estrangeira, Mercado Interno, sem Similar Nacional)"),
    N_CST_ICMS("8", " (Nacional, Conteúdo de Importação acima de 70%)"),
    N_CSOSN,
};
#undef N_CST_ICMS
#undef N_CST_ICMS_2012
#undef N_CSOSN

// Codes below 50 are for entries, those from 50 on for exits. Counterparts are 50 apart: entry 02
// answers to exit 52, and 49 to 99.
inline constexpr std::array LstCSTCxIPI = {
    "00 - Entrada com Recuperação de Crédito",
    "01 - Entrada Tributada com Alíquota Zero",
    "02 - Entrada Isenta",
    "03 - Entrada Não Tributada",
    "04 - Entrada Imune",
    "05 - Entrada com Suspensão",
    "49 - Outras Entradas",
    "50 - Saída Tributada",
    "51 - Saída Tributada com Alíquota Zero",
    "52 - Saída Isenta",
    "53 - Saída Não Tributada",
    "54 - Saída Imune",
    "55 - Saída com Suspensão",
    "99 - Outras Saídas",
};

// Positions and codes agree here, from 0 to 10 without a gap. That does not carry over to the
// other lists: in LstCSTCxIPI the code 49 is at index 6.
inline constexpr std::array LstCSTCxISS = {
    "00 - Tributada Integralmente",
    "01 - Tributada Integralmente com ISS Retido na Fonte",
    "02 - Tributada Integralmente e Sujeita à Substituição Tributária",
    "03 - Tributada com Redução da Base de Cálculo",
    "04 - Tributada com Redução da Base de Cálculo e ISS Retido na Fonte",
    "05 - Tributada com Redução da Base de Cálculo e Sujeita à Substituição Tributária",
    "06 - Isenta",
    "07 - Imune",
    "08 - Não Tributada",
    "09 - Tributada por Estimativa",
    "10 - Tributada por Meio do Imposto Fixo",
};

// The codes run with gaps: 01 to 09, 49, 50 to 56, 60 to 67, 70 to 75, 98 and 99, 33 in all. Those
// from 50 on are also in Lst_CST_TipoCredito, there as numbers, so a situation for entries that is
// added here has to be added there as well.
inline constexpr std::array LstCSTCxPIS = {
    "01 - Operação Tributável - Base de Cálculo = Valor da Operação Alíquota Normal (Cumulativo/Não Cumulativo)",
    "02 - Operação Tributável - Base de Cálculo = Valor da Operação (Alíquota Diferenciada)",
    "03 - Operação Tributável - Base de Cálculo = Quantidade Vendida x Alíquota por Unidade de Produto",
    "04 - Operação Tributável Monofásica - Revenda a Alíquota Zero",
    "05 - Operação Tributável por Substituição Tributária",
    "06 - Operação Tributável a Alíquota Zero",
    "07 - Operação Isenta da Contribuição",
    "08 - Operação sem Incidência da Contribuição",
    "09 - Operação com Suspensão da Contribuição",
    "49 - Outras Operações de Saída",
    "50 - Operação com Direito a Crédito - Vinculada Exclusivamente a Receita Tributada no Mercado Interno",
    "51 - Operação com Direito a Crédito - Vinculada Exclusivamente a Receita Não Tributada no Mercado Interno",
    "52 - Operação com Direito a Crédito - Vinculada Exclusivamente a Receita de Exportação",
    "53 - Operação com Direito a Crédito - Vinculada a Receitas Tributadas e Não Tributadas no Mercado Interno",
    "54 - Operação com Direito a Crédito - Vinculada a Receitas Tributadas no Mercado Interno e de Exportação",
    "55 - Operação com Direito a Crédito - Vinculada a Receitas Não Tributadas no Mercado Interno e de Exportação",
    "56 - Operação com Direito a Crédito - Vinculada a Receitas Tributadas e Não Tributadas no Mercado Interno e de Exportação",
    "60 - Crédito Presumido - Aquisição Vinculada Exclusivamente a Receita Tributada no Mercado Interno",
    "61 - Crédito Presumido - Aquisição Vinculada Exclusivamente a Receita Não Tributada no Mercado Interno",
    "62 - Crédito Presumido - Aquisição Vinculada Exclusivamente a Receita de Exportação",
    "63 - Crédito Presumido - Aquisição Vinculada a Receitas Tributadas e Não Tributadas no Mercado Interno",
    "64 - Crédito Presumido - Aquisição Vinculada a Receitas Tributadas no Mercado Interno e de Exportação",
    "65 - Crédito Presumido - Aquisição Vinculada a Receitas Não Tributadas no Mercado Interno e de Exportação",
    "66 - Crédito Presumido - Aquisição Vinculada a Receitas Tributadas e Não Tributadas no Mercado Interno e de Exportação",
    "67 - Crédito Presumido - Outras Operações",
    "70 - Operação de Aquisição sem Direito a Crédito",
    "71 - Operação de Aquisição com Isenção",
    "72 - Operação de Aquisição com Suspensão",
    "73 - Operação de Aquisição a Alíquota Zero",
    "74 - Operação de Aquisição sem Incidência da Contribuição",
    "75 - Operação de Aquisição por Substituição Tributária",
    "98 - Outras Operações de Entrada",
    "99 - Outras Operações",
};
// A copy of the whole array, so a text changed for PIS changes for COFINS too.
inline constexpr auto LstCSTCxCOFINS = LstCSTCxPIS;

// Kinds of debit under CST 05 that the file of PIS and COFINS has as contribution 31, and as 32.
inline constexpr std::array LstCST05GrupoDeb4305eGrupoDeb4312GeraFixo31 = {"4.3.05.31", "4.3.12.101", "4.3.12.102", "4.3.12.201",
                                                                           "4.3.12.301"};
inline constexpr std::array LstCST05GrupoDeb4305eGrupoDeb4312GeraFixo32 = {"4.3.05.32",  "4.3.12.401", "4.3.12.402", "4.3.12.403",
                                                                           "4.3.12.404", "4.3.12.405", "4.3.12.406", "4.3.12.407",
                                                                           "4.3.12.408", "4.3.12.409", "4.3.12.999"};

/// The situations of PIS and COFINS in entries, which have a type of credit.
inline constexpr int Lst_CST_TipoCredito[] = {50, 51, 52, 53, 54, 55, 56, 60, 61, 62, 63, 64, 65, 66, 67, 70, 71, 72, 73, 74, 75, 98, 99};

}
