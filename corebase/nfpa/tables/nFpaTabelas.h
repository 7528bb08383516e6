#pragma once
#include "nClientDataSetCache.h"
#include "nDataTable.h"

// The payroll's tables as records (TnDataTable) and its small ones as cached lookups (TnClientDataSetCache). Each is a row of
// nFpaTabelas.inc, and has one instance for the whole program between the first Create… and the last Destroy…:
//
//     CreateFUNCCONTRATO();
//     FUNCCONTRATO->CODIGOEMPRESA.SetValue(empresa); … FUNCCONTRATO->ExecuteQuery();
//     DestroyFUNCCONTRATO();
//
// Everybody moves that instance: set the key and ask right before reading.
namespace nFpaTabelas {

/// A lookup whose columns are also members. These are null until the first search.
class TnConsultaFpa : public TnClientDataSetCache {
public:
    /// `colunas` names those that differ from their member: "NomeMunicipio=NOMEMUNIC".
    TnConsultaFpa(const char *sql, const char *filtro, const char *ordem, const char *colunas);
    using TnClientDataSetCache::Execute;
    bool Execute() override;

protected:
    TField *Ligar(TField **membro, const QString &nome);

private:
    QStringList outrosNomes;
    std::vector<std::pair<TField **, QString>> membros;
};

// N_PARA_CADA(M, (a, b, …)) is M(a) M(b) …, for up to 85 of them.
#define N_EXPANDIR4(...) __VA_ARGS__
#define N_EXPANDIR3(...) N_EXPANDIR4(N_EXPANDIR4(N_EXPANDIR4(N_EXPANDIR4(__VA_ARGS__))))
#define N_EXPANDIR2(...) N_EXPANDIR3(N_EXPANDIR3(N_EXPANDIR3(N_EXPANDIR3(__VA_ARGS__))))
#define N_EXPANDIR(...) N_EXPANDIR2(N_EXPANDIR2(N_EXPANDIR2(N_EXPANDIR2(__VA_ARGS__))))
#define N_PARENTESES ()
#define N_DE_NOVO() N_PASSO
#define N_PASSO(M, primeiro, ...) M(primeiro) __VA_OPT__(N_DE_NOVO N_PARENTESES(M, __VA_ARGS__))
#define N_LISTA(M, ...) N_EXPANDIR(N_PASSO(M, __VA_ARGS__))
#define N_PARA_CADA(M, lista) N_LISTA(M, N_EXPANDIR4 lista)

#define N_COLUNA_FPA(nome) \
    TnTableColumn nome{*this, #nome}; \
    TnTableColumn &Get##nome() { return nome; }
#define N_PROPRIEDADE_FPA(nome) \
    TField *nome = Ligar(&nome, #nome); \
    void Set##nome(TField *campo) { nome = campo; }
#define N_INSTANCIA_FPA(classe, instancia) \
    extern Tn##classe *instancia; \
    void Create##classe(); \
    void Destroy##classe();

#define REGISTRO(classe, instancia, tabela, chave, colunas, ativas, ...) \
    class Tn##classe : public TnDataTable { \
    public: \
        Tn##classe(); \
        N_PARA_CADA(N_COLUNA_FPA, colunas) \
        __VA_ARGS__ \
    }; \
    N_INSTANCIA_FPA(classe, instancia)
#define CONSULTA(classe, sql, filtro, ordem, propriedades, colunas) \
    class Tn##classe : public TnConsultaFpa { \
    public: \
        Tn##classe(); \
        N_PARA_CADA(N_PROPRIEDADE_FPA, propriedades) \
    }; \
    N_INSTANCIA_FPA(classe, classe)
#include "nFpaTabelas.inc"
#undef REGISTRO
#undef CONSULTA

/// The states as a record, for whoever wants one of their own. The shared instance is the lookup, Estado.
class TnEstado1 : public TnDataTable {
public:
    TnEstado1() : TnDataTable("ESTADO", "SiglaEstado") {}
    N_PARA_CADA(N_COLUNA_FPA, (SiglaEstado, NomeEstado, EstadoBrasil, CodigoPais))
};

}
