#pragma once
#include "nDateTime.h"

// A record that importers hand to the engine is a table: for each field its type, its name, its column where that has another
// name, and the rule by which it gets there.
//
//     #define N_CAMPOS(CAMPO) CAMPO(double, VlrAbat, "VLRABATNTRIB", Zera) CAMPO(QString, EmitenteNF)
//     struct TnInsExemplo { N_REGISTRO(N_CAMPOS) };
//
// Callers see plain members: TnInsExemplo{.VlrAbat = 10}. An empty text or date is stored as a missing value.
namespace nFisDPImportarLctoFis_U {

enum class TnRegraCampo {
    Copia,
    Fora,       ///< not stored, or by its writer's own hand
    Zera,       ///< 0 in a cancelled document
    Soma,       ///< added to what the row has
    SomaOuZera, ///< both
    SeNova,     ///< only the call that makes the row sets it
    SeNovaOuZera,
    SeHouver, ///< unless it is 0 or empty
    Junto,    ///< when the field before it was stored
    SePositivo,
    SimNao,    ///< "0" when it is empty
    DeEntrada, ///< only where it is about an entry
    DeSaida,
};

/// Where a field goes.
struct TnDestino {
    TnDestino(const char *campo, TnRegraCampo regra = TnRegraCampo::Copia) : Coluna(QString(campo).toUpper()), Regra(regra) {}
    TnDestino(const char *, const char *coluna, TnRegraCampo regra = TnRegraCampo::Copia) : TnDestino(coluna, regra) {}
    QString Coluna;
    TnRegraCampo Regra;
};

#define N_REGISTRO(CAMPOS) \
    CAMPOS(N_REGISTRO_MEMBRO) \
    template <class Acao> void ParaCada(Acao acao) const \
    { \
        using enum TnRegraCampo; \
        static const TnDestino destinos[] = {CAMPOS(N_REGISTRO_DESTINO)}; \
        const TnDestino *destino = destinos; \
        CAMPOS(N_REGISTRO_ACAO) \
    }
#define N_REGISTRO_MEMBRO(tipo, nome, ...) tipo nome{};
#define N_REGISTRO_DESTINO(tipo, nome, ...) TnDestino(#nome __VA_OPT__(, ) __VA_ARGS__),
#define N_REGISTRO_ACAO(tipo, nome, ...) acao(*destino++, nome);

}
