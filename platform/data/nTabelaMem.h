#pragma once
#include "nSequencia.h"
#include "nTipos.h"
#include "nVariant.h"
#include <QByteArrayView>
#include <cstring>
#include <memory>
#include <vector>

class TnClientDataSet;

/// A text or a run of bytes in 16 bytes of its own; up to 15 bytes need no further memory.
class TnTextoCurto {
public:
    TnTextoCurto() { curto[15] = 15; }
    TnTextoCurto(QByteArrayView bytes);
    TnTextoCurto(const TnTextoCurto &outro) : TnTextoCurto(outro.Bytes())
    {
        if (outro.Remoto())
            memcpy(curto, outro.curto, 16);
    }
    TnTextoCurto(TnTextoCurto &&outro) noexcept
    {
        memcpy(curto, outro.curto, 16);
        outro.curto[15] = 15;
    }
    TnTextoCurto &operator=(TnTextoCurto outro) noexcept
    {
        std::swap_ranges(curto, curto + 16, outro.curto);
        return *this;
    }
    ~TnTextoCurto()
    {
        if (curto[15] == Longo)
            delete[] longo.bytes;
    }

    /// Stands for bytes that are still in the database; they are fetched when somebody reads them.
    static TnTextoCurto NoBanco(int64_t identificacao);
    bool Remoto() const { return curto[15] == NaOrigem; }
    int64_t Identificacao() const { return longo.identificacao; }

    QByteArrayView Bytes() const
    {
        if (curto[15] <= 15)
            return {reinterpret_cast<const char *>(curto), 15 - curto[15]};
        return Remoto() ? QByteArrayView() : QByteArrayView(longo.bytes, qsizetype(longo.tamanho));
    }

private:
    static constexpr unsigned char Longo = 0xFF, NaOrigem = 0xFE;
    struct TnLongo {
        union {
            char *bytes;
            int64_t identificacao;
        };
        uint32_t tamanho;
    };
    union {
        unsigned char curto[16]; // the last byte counts what is left of 15, or tells the other two forms
        TnLongo longo;
    };
};

/// One value outside its table: in the buffer of an edited row or in the change log.
struct TnCelula {
    bool Nula = true;
    int64_t Numero = 0; ///< whole numbers, scaled decimals, moments; the bits of a double
    TnTextoCurto Texto;
};

/// The values of one column, packed. Rows past the end are null, so that an unused column costs nothing.
class TnColunaMem {
public:
    TnColunaMem(TnFieldType tipo, int escala) : tipo(tipo), escala(escala) {}

    TnFieldType Tipo() const { return tipo; }
    int Escala() const { return escala; }
    bool EhTexto() const { return tipo >= ftString; }

    bool Nula(uint32_t linha) const { return linha / 64 >= presentes.size() || !(presentes[linha / 64] >> (linha % 64) & 1); }
    int64_t Numero(uint32_t linha) const { return numeros[linha]; }
    double Real(uint32_t linha) const;
    const TnTextoCurto &Texto(uint32_t linha) const { return textos[linha]; }

    TnCelula Celula(uint32_t linha) const;
    void Gravar(uint32_t linha, const TnCelula &celula);
    void GravarNumero(uint32_t linha, int64_t numero);
    void GravarTexto(uint32_t linha, TnTextoCurto texto);
    void Limpar(uint32_t linha);
    void Reservar(uint32_t linhas);

    /// Order of two rows; nulls first.
    int Comparar(uint32_t a, uint32_t b) const;
    int Comparar(uint32_t linha, const TnCelula &celula) const;

    /// The value as a column keeps it: texts cut to their length, numbers rounded to their decimals.
    static TnCelula Converter(TnFieldType tipo, int escala, int tamanho, const Variant &valor);
    Variant ParaVariant(const TnCelula &celula) const;
    Variant Valor(uint32_t linha) const { return ParaVariant(Celula(linha)); }

private:
    void Marcar(uint32_t linha);

    TnFieldType tipo;
    int escala;
    std::vector<int64_t> numeros;
    std::vector<TnTextoCurto> textos;
    std::vector<uint64_t> presentes;
};

/// By which columns rows are sorted. Without any, rows stand as they came.
struct TnOrdem {
    struct Parte {
        int Coluna;
        bool Decrescente = false;
        bool SemCaixa = false; ///< letters alike whatever their case and accents
        bool operator==(const Parte &) const = default;
    };
    std::vector<Parte> Partes;
    bool operator==(const TnOrdem &) const = default;
    bool Usa(int coluna) const;
};

/// All rows in one order, kept in step with every change.
struct TnIndice {
    TnOrdem Ordem;
    TnSequencia Linhas;
    size_t SemUso = 0;   ///< changes since a cursor last had it
    uint64_t Versao = 0; ///< counts the changes of keys
};

/// The rows that one or more cursors share.
class TnTabelaMem {
public:
    static constexpr uint32_t Nenhuma = UINT32_MAX;

    std::vector<TnColunaMem> Colunas;

    uint32_t Total() const { return total; }
    bool Viva(uint32_t linha) const { return linha < total && vivas[linha]; }

    /// Loading: rows added here become visible with IncluirCarregadas().
    uint32_t CarregarLinha();
    void IncluirCarregadas();

    uint32_t Incluir(std::vector<std::pair<int, TnCelula>> valores);
    void Alterar(uint32_t linha, const std::vector<std::pair<int, TnCelula>> &valores);
    void Excluir(uint32_t linha);
    void Restaurar(uint32_t linha);
    void Esvaziar();

    std::shared_ptr<TnIndice> Indice(const TnOrdem &ordem);
    /// Where the row stands, or would stand.
    size_t Posicao(const TnOrdem &ordem, const TnSequencia &linhas, uint32_t linha) const;
    /// First row not before (or, with depois, after) the key; a shorter key compares its own parts only.
    size_t Posicao(const TnOrdem &ordem, const TnSequencia &linhas, const std::vector<TnCelula> &chave, bool depois) const;
    int Comparar(const TnOrdem &ordem, uint32_t a, uint32_t b) const;
    int Comparar(const TnOrdem &ordem, uint32_t linha, const std::vector<TnCelula> &chave) const;

    // Cursors are told before and after a row changes.
    void Registrar(TnClientDataSet *cursor) { cursores.push_back(cursor); }
    void Desregistrar(TnClientDataSet *cursor) { std::erase(cursores, cursor); }
    const std::vector<TnClientDataSet *> &Cursores() const { return cursores; }

private:
    template <class Gravacao> void Mudar(uint32_t linha, const std::vector<std::pair<int, TnCelula>> *valores, Gravacao gravar);
    void Ordenar(const TnOrdem &ordem, std::vector<uint32_t> &linhas) const;

    uint32_t total = 0, incluidas = 0;
    std::vector<bool> vivas;
    std::vector<std::shared_ptr<TnIndice>> indices;
    std::vector<TnClientDataSet *> cursores;
};

/// Text order without case and accents, as names are looked up.
int CompararSemCaixa(QByteArrayView a, QByteArrayView b);
bool ComecaSemCaixa(QByteArrayView texto, QByteArrayView inicio);
bool ContemSemCaixa(QByteArrayView texto, QByteArrayView parte);
