#pragma once
#include "nUtilitarios.h"
#include <map>

/// Texts that one step leaves for another, by number. They end with the connection.
class TnUtilRequestTemp {
public:
    static int64_t Salvar(const QString &texto)
    {
        const int64_t id = ++Unico().ultimo;
        Salvar(texto, id);
        return id;
    }
    /// In the place of what the number had.
    static void Salvar(const QString &texto, int64_t id) { Unico().textos[id] = texto; }
    /// Empty when there is none.
    static QString Ler(int64_t id) { return Unico().textos.contains(id) ? Unico().textos[id] : QString(); }
    static void Excluir(int64_t id) { Unico().textos.erase(id); }

private:
    static TnUtilRequestTemp &Unico() { return TnSingleton<TnUtilRequestTemp>::GetInstance(); }
    std::map<int64_t, QString> textos;
    int64_t ultimo = 0;
};
