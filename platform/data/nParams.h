#pragma once
#include "nTipos.h"
#include "nVariant.h"
#include <deque>

class TnSQLPreparado;

/// A named value that goes into a statement.
struct TParam {
    QString Name;
    TnFieldType DataType = ftUnknown;
    Variant Value;
};

/// The parameters of a statement, kept from one run to the next. Names ignore letter case.
class TParams {
public:
    /// The reference holds as long as the list.
    TParam &CreateParam(TnFieldType tipo, const QString &nome) { return itens.emplace_back(TParam{nome, tipo, {}}); }
    int Count() const { return int(itens.size()); }
    TParam &operator[](int posicao) { return itens.at(size_t(posicao)); }
    TParam *FindParam(const QString &nome);
    TParam &ParamByName(const QString &nome);

    /// Gives the statement a value for each of its parameters. It may use fewer than the list has, but no others.
    TnSQLPreparado &Aplicar(TnSQLPreparado &comando);

private:
    std::deque<TParam> itens;
};
