/*
 * Holds the Portuguese texts for refusing an entry in these registries, and for applying a changed
 * mask to what is already stored. The constants are inline, so any number of source files can
 * include the header and share one object for each text. None has a placeholder: code that wants
 * to name the faulty value must add it around the text. The accented letters stand in the source
 * as they are, so a text has to be converted from the source's encoding.
 */
#pragma once

// What the registries of companies, places and activities say.

inline constexpr char nZovSCPFInvalido[] = "CPF inválido!";
inline constexpr char nZovSCNPJInvalido[] = "CNPJ inválido!";
inline constexpr char nZovSCEIInvalido[] = "CEI/CNO inválido!";
inline constexpr char nZovSCAEPFInvalido[] = "CAEPF inválido!";
// Goes with nZovSEmpresaSemMatriz: establishment 1 is the head office, so it needs a head office's
// CNPJ and has to be registered before the others.
inline constexpr char nZovSAvisoCnpjIncorretoMatriz[] = "O estabelecimento 1 é a matriz, mas o CNPJ informado é o de uma filial.";
inline constexpr char nZovSInscrEstadualInvalidaSintegra[] = "Inscrição estadual inválida para o estado informado!";
inline constexpr char nZovSInscrMunicInvalidaMascara[] = "A inscrição municipal não confere com a máscara do município!";
inline constexpr char nZovSEmpresaSemMatriz[] = "A empresa não tem matriz: cadastre antes o estabelecimento 1.";

inline constexpr char nZovSSiglaEstadoIncorreta[] = "A sigla do estado deve ter duas letras!";
inline constexpr char nZovSInformarAliquotaExterna[] = "Informe a alíquota externa de ICMS!";
inline constexpr char nZovSInformarAliquotaInterna[] = "Informe a alíquota interna de ICMS!";
inline constexpr char nZovSInformarSENIEF[] = "Informe o código do SINIEF!";
// This text and the next are the two halves of one rule: the region Exterior belongs to foreign
// states and to no Brazilian one.
inline constexpr char nZovSRegiaoGeoExteriorEstados[] = "Um estado brasileiro não pode ter a região geográfica Exterior!";
inline constexpr char nZovSRegiaoGeoExteriorNaoEstados[] = "Um estado estrangeiro deve ter a região geográfica Exterior!";

inline constexpr char nZovSFormatoMascInscrEstadual[] = "Formato da máscara da inscrição estadual inválido!";
inline constexpr char nZovSFormatoMascAtivEstadual[] = "Formato da máscara da atividade estadual inválido!";
inline constexpr char nZovSFormatoMascInscrMunicipal[] = "Formato da máscara da inscrição municipal inválido!";
inline constexpr char nZovSFormaroMascAtivMunicipal[] = "Formato da máscara da atividade municipal inválido!";
// The four questions differ only in what the mask is for: registration or activity, of the state
// or of the municipality.
inline constexpr char nZovSAtualizarIncricaoEstCadastros[] = "Deseja aplicar a nova máscara às inscrições estaduais já cadastradas?";
inline constexpr char nZovSAtualizarAtividadeEstCadastros[] = "Deseja aplicar a nova máscara às atividades estaduais já cadastradas?";
inline constexpr char nZovSAtualizarIncricaoMunCadastros[] = "Deseja aplicar a nova máscara às inscrições municipais já cadastradas?";
inline constexpr char nZovSAtualizarAtividadeMunCadastros[] = "Deseja aplicar a nova máscara às atividades municipais já cadastradas?";
inline constexpr char nZovSErroFormatacaoAtivEstCadastros[] = "Não foi possível aplicar a nova máscara às atividades estaduais.";
inline constexpr char nZovSErroFormatacaoAtivMunCadastros[] = "Não foi possível aplicar a nova máscara às atividades municipais.";

inline constexpr char nZovSCodigoNaturezaJurInvalido[] = "O código da natureza jurídica deve ter quatro dígitos!";
inline constexpr char nZovSCodAtivFederalInvalido[] = "Código da atividade federal inválido!";
inline constexpr char nZovSCodigoAtivEstadualInvalido[] = "O código da atividade não confere com a máscara do estado!";
inline constexpr char nZovSCodigoAtivMunicipalInvalido[] = "O código da atividade não confere com a máscara do município!";
