#pragma once
#include "nUtilDB.h"
#include <map>

/// Numbers taken ahead. Taking some is a commit of its own: a long run takes more and more of them at a time, whoever asks next
/// gets others at once, and a rollback gives none back.
class TnNumerosAdiante {
public:
    /// Of so many that were used, one may be lost; and never more than "maximo".
    explicit TnNumerosAdiante(int64_t porPerdido = 1, int64_t maximo = 256) : porPerdido(porPerdido), maximo(maximo) {}

    /// The first of so many in a row. "reservar" takes a quantity from the count and answers its first number.
    template <class Reservar> int64_t Pegar(Reservar reservar, int64_t quantos = 1)
    {
        if (fim - proximo < quantos) {
            const int64_t quantidade = std::max(quantos, std::min(1 + usados / porPerdido, maximo)), primeiro = reservar(quantidade);
            if (primeiro != fim) // else what is left goes on into them
                proximo = primeiro;
            fim = primeiro + quantidade;
        }
        usados += quantos;
        return std::exchange(proximo, proximo + quantos);
    }

private:
    int64_t porPerdido, maximo, proximo = 0, fim = 0, usados = 0;
};

/// Next codes for rows that are written later. No station gets a code that another one has.
class TnProximoCodigo {
public:
    TnProximoCodigo(QString tabela, QString campo, int64_t maximo = 0, int64_t minimo = 1)
        : tabela(std::move(tabela)), campo(std::move(campo)), maximo(maximo), minimo(minimo)
    {}

    QString Filtro; ///< condition of the rows that share a count, such as "CODIGOEMPRESA = 5"

    int64_t GetProximoCodigo();
    int64_t Codigo() const { return codigo; } ///< the last one given
    /// A new run begins: codes between the others may have become free.
    void Refresh()
    {
        vagos.clear();
        adiante.clear();
    }

private:
    QString tabela, campo;
    int64_t maximo, minimo, codigo = 0;
    std::map<QString, TnNumerosAdiante> adiante; ///< by filter
    std::map<QString, int64_t> vagos;            ///< by filter, the last code given from between the others
};

class TnProximoCodigoProduto : public TnProximoCodigo {
public:
    TnProximoCodigoProduto() : TnProximoCodigo("PRODUTO", "CODIGOPRODUTO") {}
};
class TnProximoCodigoPessoa : public TnProximoCodigo {
public:
    TnProximoCodigoPessoa() : TnProximoCodigo("PESSOA", "CODIGOPESSOA") {}
};

/// The code of a deleted row isn't given out again. One that was typed far above all others is: it spoils no count.
void AposentarCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t codigo);
/// So far above the next code is one that may be mistyped.
constexpr int64_t SaltoDeCodigo = 50;
/// A person has typed a code far above the last one, perhaps by mistake. When it is deleted with all that followed it, the count goes on
/// from that last one.
void AnotarSalto(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores, int64_t ultimo);
