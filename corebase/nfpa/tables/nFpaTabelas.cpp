/*
 * Gives the tables and lookups of nFpaTabelas.inc their constructors, shared instances and Create
 * and Destroy functions, by defining REGISTRO and CONSULTA and including the list. Entrar and Sair
 * count the users of each class, and the last one out deletes the instance. A lookup's column
 * members are noted by Ligar during construction and filled by the first Execute.
 */
#include "nFpaTabelas.h"
#include "nUtil.h"

namespace nFpaTabelas {

TnConsultaFpa::TnConsultaFpa(const char *sql, const char *filtro, const char *ordem, const char *colunas)
    : outrosNomes(SepararNomes(colunas))
{
    SetSQL(sql);
    SetFilter(filtro);
    SetOrder(ordem);
}

// Runs as the initialiser of the very member whose address it notes, so it has to return null:
// Execute fills only members that are null.
TField *TnConsultaFpa::Ligar(TField **membro, const QString &nome)
{
    const auto outro = std::ranges::find_if(outrosNomes, [&](const QString &par) { return par.startsWith(nome + u'='); });
    membros.emplace_back(membro, outro == outrosNomes.end() ? nome : outro->section(u'=', 1));
    return nullptr;
}

bool TnConsultaFpa::Execute()
{
    const bool achou = TnClientDataSetCache::Execute();
    for (const auto &[membro, coluna] : membros)
        if (!*membro)
            *membro = DataSet().FindField(coluna);
    return achou;
}

namespace {

template <class T> int usuarios = 0;

template <class T> void Entrar(T *&instancia)
{
    if (!instancia)
        instancia = new T;
    ++usuarios<T>;
}

/// One who never entered takes nothing away.
template <class T> void Sair(T *&instancia)
{
    if (usuarios<T> > 0 && --usuarios<T> == 0)
        delete std::exchange(instancia, nullptr);
}

constexpr const char *Todas = nullptr;

}

#define INSTANCIA(classe, instancia) \
    Tn##classe *instancia = nullptr; \
    void Create##classe() { Entrar(instancia); } \
    void Destroy##classe() { Sair(instancia); }
#define REGISTRO(classe, instancia, tabela, chave, colunas, ativas, ...) \
    Tn##classe::Tn##classe() : TnDataTable(tabela, chave) \
    { \
        if (const char *nomes = ativas) \
            SetAtivas(nomes); \
    } \
    INSTANCIA(classe, instancia)
#define CONSULTA(classe, sql, filtro, ordem, propriedades, colunas) \
    Tn##classe::Tn##classe() : TnConsultaFpa(sql, filtro, ordem, colunas) {} \
    INSTANCIA(classe, classe)
#include "nFpaTabelas.inc"

}
