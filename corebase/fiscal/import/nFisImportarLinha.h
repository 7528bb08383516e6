#pragma once
#include "nClientDataSet.h"
#include "nFisImportarRegistro.h"
#include "nTipoMovimento.h"
#include "nTransacao.h"

// How the import engine fills and walks its datasets.
namespace nFisDPImportarLctoFis_U {

inline constexpr int OrigemImportado = 3;

/// A row while it is filled. Without Post() nothing of it stays.
class TnLinhaImportada {
public:
    /// A new one.
    explicit TnLinhaImportada(TnClientDataSet &dados) : Nova(true), dados(dados), edicao(dados, TnEdicao::Nova) {}
    /// The one with these values in the columns (joined by ";"), or else a new one that has them.
    TnLinhaImportada(TnClientDataSet &dados, const QString &colunas, const VariantList &chave);

    const bool Nova;
    // For the rules of a record's fields.
    bool Cancelada = false;
    TTipoMovimento Movimento = tmEntrada;

    TField &operator[](const QString &coluna) const { return dados[coluna]; }
    bool Tem(const QString &coluna) const { return dados.FindField(coluna); }
    /// An empty text is a missing value.
    void Gravar(const QString &coluna, const Variant &valor);
    void Gravar(std::initializer_list<std::pair<const char *, Variant>> valores);
    void Somar(const QString &coluna, double valor);
    /// Each field by its rule.
    template <class Registro> void Copiar(const Registro &registro)
    {
        registro.ParaCada([this](const TnDestino &destino, const Variant &valor) { Aplicar(destino, valor); });
    }
    /// Who imported it, and when.
    void Carimbar();
    void Post() { edicao.Post(); }

private:
    void Aplicar(const TnDestino &destino, const Variant &valor);
    bool Vale(TnRegraCampo regra, const Variant &valor) const;

    TnClientDataSet &dados;
    TnEdicao edicao;
    bool anteriorValeu = false;
};

/// Shows a dataset in another order for a while; a range ends with it. Orders that come back soon are not built anew.
class TnOutraOrdem {
public:
    TnOutraOrdem(TnClientDataSet &dados, const QString &ordem);
    ~TnOutraOrdem();
    TnOutraOrdem(const TnOutraOrdem &) = delete;

private:
    TnClientDataSet &dados;
    const QString anterior;
};

inline bool TemLinhas(const TnClientDataSet &dados) { return dados.Active() && !dados.IsEmpty(); }
/// The rows that the dataset shows, for work that moves or removes them.
std::vector<TnClientDataSet::TBookmark> Marcas(TnClientDataSet &dados);
/// Calls the action on each row that has these values in the columns. It may change or delete the row.
void ParaCadaLinha(TnClientDataSet &dados, const QString &colunas, const VariantList &valores, const std::function<void()> &acao);
VariantList ValoresDe(const TnClientDataSet &dados, const QString &colunas);

}
