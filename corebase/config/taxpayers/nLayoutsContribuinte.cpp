/*
 * Describes the files of taxpayers by state: name, separator, heading, columns and the meaning of
 * the status and regime texts. The reader in nUtilContribuinte.cpp creates its fields from Campos,
 * in this order, and translates through the two maps. A state with two files has two entries, and
 * both feed the same list of taxpayers.
 */
#include "nLayoutsContribuinte.h"

namespace nUtilContribuinte {

namespace {

// Both files of the state have the same columns. The name goes into the file name, as in
// "GOfisica.txt", and "fisica" also makes the reader try each number as a CPF first.
TLayout Goias(const char *nome)
{
    // There is no Situacao or Regime column, so the reader leaves both at their zero value.
    // Designated fields must follow the order in which TLayout declares them.
    return {
        .SiglaEstado = "GO",
        .Nome = nome,
        .Cabecalho = 1,
        .Campos = {{"InscrEstad", 9}, {"NOME", 50}, {"InscrFederal", 14}, {"DT_INICIO_ATIV", 8}, {"CNAE_FISCAL", 7}, {"MUNIC_NOME", 50}}};
}

// The status isn't in the lines: it comes from which of the two files the taxpayer is in.
TLayout Maranhao(const char *nome, TSituacao situacao)
{
    // The one field is as wide as a CNPJ, 14 places. Having EmGrupos set is what sends the lines
    // to LerDoGrupo, which needs none of the columns that the other layouts name.
    return {.SiglaEstado = "MA", .Nome = nome, .Campos = {{"Dado", 14}}, .EmGrupos = situacao};
}

}

// An entry here is enough for a state to be listed as implemented, checked and loaded, provided
// that its letters are also in ListaUF. Where a number is in two files of a state, the later entry
// wins: for MA, one found in both ends as sHabilitado, since "semrestricoes" comes second.
const std::vector<TLayout> &Layouts()
{
    // The map texts are compared with their padding, so "ATIVO" carries five blanks to fill its
    // column of 10; trimming them would make the reader throw on the first such line. An empty
    // text is the key for a blank column: in PE it means sInabilitado, and in a layout without it
    // a taxpayer with a blank column is an error. Texts such as "COD SIT" are headings, which are
    // translated as well and must be found. Columns have a width where there is no separator and
    // go by position where there is one.
    static const std::vector<TLayout> layouts{
        {.SiglaEstado = "BA",
         .Campos = {{"Sequencial", 6}, {"Tipo_do_registro", 1}, {"InscrEstad", 9}, {"Regime", 2}, {"InscrFederal", 14}},
         .TipoRegistro = "2",
         .Regimes = {{"NO", rNormal}, {"PP", rPequenoPorte}, {"ME", rMicroempresa}, {"CS", rCS}}},
        Goias("fisica"),
        Goias("juridica"),
        Maranhao("comrestricoes", sHabilitadoRestrições),
        Maranhao("semrestricoes", sHabilitado),
        {.SiglaEstado = "MG",
         .Campos = {{"InscrEstad", 13}, {"1", 1}, {"InscrFederal", 14}, {"2", 2}, {"NOME", 60}, {"3", 1}, {"Situacao", 1}},
         .Situacoes = {{"R", sHabilitado}, {"H", sHabilitado}, {"N", sInabilitado}}},
        {.SiglaEstado = "MS",
         .Campos = {{"InscrFederal", 14}, {"InscrEstad", 14}, {"Situacao", 1}, {"DT_INICIO_ATIV", 8}, {"UF", 2}},
         .Situacoes = {{"0", sHabilitado}, {"1", sInabilitado}}},
        {.SiglaEstado = "PA",
         .Campos = {{"InscrFederal", 14},
                    {"InscrEstad", 9},
                    {"UF", 2},
                    {"Regime", 1},
                    {"CNAE_FISCAL", 8},
                    {"Situacao", 1},
                    {"DT_ULT_ALTER_CADASTRO", 8},
                    {"Razão_Social", 35}},
         .Situacoes = {{"P", sHabilitado}, {"0", sHabilitado}, {"1", sInabilitado}},
         .Regimes = {{"0", rNaoGeraCredito}, {"1", rGeraCredito}}},
        {.SiglaEstado = "PB",
         .Separador = ";",
         .Campos = {{"InscrEstad"}, {"InscrFederal"}, {"NOME"}, {"Regime"}, {"MUNIC_NOME"}, {"UF"}},
         .Regimes = {{"NORMAL", rNormal},
                     {"FONTE", rFONTE},
                     {"SIMPLES NACIONAL", rSimplesNacional},
                     {"", rDesconhecido},
                     {"SUBST TRIBUT.", rSubstituto},
                     {"OUTROS", rOUTROS}}},
        {.SiglaEstado = "PE",
         .Cabecalho = 1,
         .Campos = {{"InscrFederal", 14}, {"InscrEstad", 9}, {"Situacao", 10}, {"DT_ULT_ALTER_CADASTRO", 10}, {"TIPOINSCR", 1}},
         .Situacoes = {{"ATIVO     ", sHabilitado},
                       {"BAIXADO   ", sInabilitado},
                       {"BLOQUEADO ", sInabilitado},
                       {"SUSPENSO  ", sInabilitado},
                       {"", sInabilitado}}},
        {.SiglaEstado = "PR",
         .Separador = ";",
         .Campos = {{"InscrEstad"}, {"InscrFederal"}, {"DT_INICIO_ATIV"}, {"Situacao_Cadastral"}, {"MUNIC"}, {"CNAE_FISCAL"}}},
        {.SiglaEstado = "RO", .Campos = {{"InscrFederal", 14}, {"InscrEstad", 14}, {"Razão_Social", 70}, {"UF", 2}}},
        {.SiglaEstado = "RS",
         .Separador = ";",
         .Campos = {{"InscrEstad"}, {"InscrFederal"}, {"Regime"}, {"DT_INICIO_ATIV"}, {"CNAE_FISCAL"}, {"UF"}, {"CAE"}},
         .Regimes = {{"GERAL", rNormal}, {"EPP", rEPP}, {"MICRO", rMicro}, {"S NAC", rSimplesNacional}}},
        {.SiglaEstado = "SC",
         .Nome = "fisica",
         .Separador = ";",
         .Cabecalho = 3,
         .Campos = {{"InscrFederal"},
                    {"InscrEstad"},
                    {"UF"},
                    {"MUNIC"},
                    {"DT_INICIO_ATIV"},
                    {"DT_ULT_ALTER_CADASTRO"},
                    {"CNAE_FISCAL"},
                    {"Situacao"},
                    {"DESC_SITUAÇÃO"}},
         .Situacoes = {{"COD SIT  ", sHabilitado}, {"1", sHabilitado}, {"2", sInabilitado}, {"9", sInabilitado}}},
        {.SiglaEstado = "SC",
         .Nome = "juridica",
         .Separador = ",",
         .Cabecalho = 6,
         .Campos = {{"InscrFederal"},
                    {"InscrEstad"},
                    {"UF"},
                    {"MUNIC"},
                    {"DT_INICIO_ATIV"},
                    {"DT_ULT_ALTER_CADASTRO"},
                    {"CNAE_FISCAL"},
                    {"Situacao"},
                    {"DESC_SITUAÇÃO"},
                    {"Regime"}},
         .Situacoes = {{"COD SIT", sHabilitado}, {"0", sHabilitado}, {"1", sHabilitado}, {"9", sInabilitado}},
         .Regimes = {{"REPRESENTANTES OU AGREGADOS(CPF-QUALIFIQUACAO)", rDesconhecido},
                     {"REGIME APURACAO  ", rDesconhecido},
                     {"2-NORMAL", rNormal},
                     {"8-SIMPLES NACIONAL", rSimplesNacional},
                     {"9-SIMEI", rSimEI}}},
        {.SiglaEstado = "SE",
         .Separador = "\t",
         .Cabecalho = 1,
         .Campos = {{"InscrEstad"}, {"InscrFederal"}, {"Situacao"}, {"DT_INICIO_ATIV"}, {"Regime"}},
         .Situacoes = {{"Habilitado               ", sHabilitado},
                       {"Situação                 ", sHabilitado},
                       {"Inabilitado              ", sInabilitado},
                       {"Habilitado c/ Restrições ", sHabilitadoRestrições}},
         .Regimes = {{"Tipo", rNormal},
                     {"NORMAL", rNormal},
                     {"PRESTADOR DE SERVICO", rPrestadorServico},
                     {"SIMFAZ COMERCIO", rSimFazComercio},
                     {"SIMPLES NACIONAL", rSimplesNacional},
                     {"SIMFAZ INDUSTRIA", rSimFazIndustria},
                     {"SIMEI", rSimEI},
                     {"SUBSTITUTO", rSubstituto}}},
    };
    // Built on the first call and kept until the program ends, so the reader can hold a reference
    // to an entry.
    return layouts;
}

}
