/*
 * Turns stored numbers of the financial module into words by their position in a list. Texto does
 * the lookup for each method, so a list has to keep the order of its enum.
 */
#include "nFprTipos.h"

namespace nFprTipos {

namespace {

/// The texts of the values from 1 on.
QString Texto(int64_t valor, std::initializer_list<const char *> textos)
{
    // Value 1 takes the first text; 0, negative numbers and those past the end give an empty
    // string.
    return valor >= 1 && valor <= std::ssize(textos) ? QString(textos.begin()[valor - 1]) : QString();
}

}

QString TFprListDescricao::DescricaoTipoAcerto(int64_t tipo)
{
    return Texto(tipo,
                 {"Transação", "Negociação", "Desconto Bancário", "Conciliação Bancária", "Integração Locação", "Integração Venda",
                  "Integração Faturamento", "Integração Incorporação"});
}

QString TFprListDescricao::DescricaoFinalidadeAcerto(int64_t finalidade, bool longa)
{
    return Texto(finalidade, {longa ? "Recebimento" : "Receber", longa ? "Pagamento" : "Pagar", "Movimentação"});
}

QString TFprListDescricao::PegarSituacaoDoc(int64_t situacao)
{
    // sdAbertaLoc is 0 and so has no text.
    return Texto(situacao, {"Aberto", "Parcial", "Quitado", "Negociado", "Cancelado"});
}

QString TFprListDescricao::SiglaOrigemLcto(int64_t origem) { return Texto(origem, {"LO", "FN", "VE", "IC"}); }

}
