#pragma once
#include "nUtilDB.h"
#include <map>

/// Next codes for rows that are written later: it counts on from the database's highest code in memory.
class TnProximoCodigo {
public:
    TnProximoCodigo(QString tabela, QString campo, int64_t maximo = 0, int64_t minimo = 1) : tabela(std::move(tabela)), campo(std::move(campo)), maximo(maximo), minimo(minimo) {}

    QString Filtro;                     ///< condition of the rows that share a count, such as "CODIGOEMPRESA = 5"
    bool PegarCodigoDiretoDB = false;   ///< asks the database for each code; the last one must be written by then

    int64_t GetProximoCodigo();
    int64_t Codigo() const { return codigo; } ///< the last one given
    /// Reads the codes again, for example at the start of a run.
    void Refresh() { contagens.clear(); }

private:
    struct TnContagem {
        int64_t Ultimo = 0;
        bool Vagos = false; ///< the highest code is taken: what is left lies between the others
    };
    QString tabela, campo;
    int64_t maximo, minimo, codigo = 0;
    std::map<QString, TnContagem> contagens;
};
