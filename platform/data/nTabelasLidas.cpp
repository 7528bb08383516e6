/*
 * Links the objects of a thread through one pointer, so that the newest answers and its destructor
 * brings back the one before; they must therefore end in reverse order.
 */
#include "nTabelasLidas.h"
#include "nSQLTexto.h"

namespace {
thread_local TnTabelasLidas *atual = nullptr;
}

TnTabelasLidas::TnTabelasLidas(QStringList tabelas) : tabelas(std::move(tabelas)), anterior(std::exchange(atual, this)) {}

TnTabelasLidas::~TnTabelasLidas() { atual = anterior; }

std::optional<Variant> *TnTabelasLidas::Resposta(const QString &tabela, const QString &campos, const QString &condicao,
                                                 const VariantList &valores)
{
    // Only the newest object is asked, even if an earlier one has the table.
    if (!atual || !atual->tabelas.contains(tabela))
        return nullptr;
    // A new question gets an empty optional for the caller to fill; the pointer stays valid while
    // other answers are added.
    return &atual->respostas[QStringList{tabela, campos, condicao, ValorParaSQL(valores)}.join(u'\n')];
}
