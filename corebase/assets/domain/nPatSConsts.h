#pragma once

namespace nPatSConsts {

/// What an accounting entry of fixed assets comes from.
inline constexpr struct TOrigemContabilizacao {
    char ORIGEM;
    const char *DESCRISAO;
} LISTA_ORIGEM_CONTABILIZACAO[] = {
    {'E', "Encargo do Período"}, {'D', "Crédito DACON"},    {'A', "Aglutinação"},
    {'G', "Aglutinado"},         {'B', "Baixa de Encargo"}, {'P', "Perda"},
    {'R', "Reavaliação"},        {'T', "Transferência"},    {'V', "Venda"},
};

}
