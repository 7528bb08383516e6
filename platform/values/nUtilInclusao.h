#pragma once
#include "nVariant.h"
#include <vector>

/// What the column holds that an inclusion list is for.
enum TnTipoInclusao { ntiNumero = 1, ntiTexto = 2 };

/// An inclusion list: codes and ranges such as "1;3..5". Blanks around them and empty pieces don't count.
/// A piece on a text column may stand in quotes ('a;b'). Anything else raises EConvertError, and so does a list that is
/// neither blank nor names a code: it would let everything through.
class TnInclusao {
public:
    explicit TnInclusao(const QString &lista, TnTipoInclusao tipo = ntiNumero);

    bool Vazia() const { return itens.empty(); }
    /// A blank list holds every value, a list with codes no missing one.
    bool Tem(const Variant &valor) const;
    /// "(COL = 1 OR COL BETWEEN 3 AND 5)"; empty for a blank list.
    QString Condicao(const QString &coluna) const;

private:
    struct TnItem {
        Variant De, Ate;
    };
    std::vector<TnItem> itens;
    TnTipoInclusao tipo;
};

/// The condition of an inclusion list, empty for a blank one; on request with "  AND " before it.
QString FilterInterval(const QString &coluna, const QString &lista, bool comAnd = false, TnTipoInclusao tipo = ntiNumero);
inline QString FiltroInclusion(const QString &coluna, const QString &lista) { return FilterInterval(coluna, lista, true); }
/// Whether the list lets the value through. For many values make one TnInclusao.
bool CheckInInclusion(const Variant &valor, const QString &lista, TnTipoInclusao tipo = ntiNumero);
/// The list of the codes, in their order.
QString MontarInclusao(const VariantList &codigos);
template <std::integral T> QString MontarInclusao(const std::vector<T> &codigos)
{
    return MontarInclusao(VariantList(codigos.begin(), codigos.end()));
}

/// The condition for the rows of many codes at once: "(COL between 1 and 900 or COL between 950 and 950)". Its ranges are few, so that
/// thousands of rows are read about as fast as they lie there; between far more codes than that it lets others pass, which the reader
/// leaves out.
QString FaixasDeCodigos(const QString &coluna, std::vector<int64_t> codigos);

/// Databases refuse "COLUMN in (…)" with too many values: splits it into "(COLUMN in (…) or COLUMN in (…))".
QString QuebrarFiltro(const QString &condicao);

/// Conditions that together name these codes, each with the range that its codes lie in: an index that begins with another
/// column, such as the company, is of no use for "in (…)" alone.
QStringList FiltrosDosCodigos(const QString &coluna, std::vector<int64_t> codigos);
