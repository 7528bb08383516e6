#pragma once
#include "nPropriedades.h"
#include <map>

/// The field dictionary: what a code, a date or a yes-or-no looks like everywhere. A field names its entry in
/// Definicao.Dicionario and takes every property that it doesn't set itself. A field that no statement brings, such as a
/// parameter, also takes its type from there.
class TnDMDicionario {
public:
    /// Entries of a dictionary file, each a table named as the entry. A later file's entry replaces an earlier one.
    void Carregar(const QString &arquivo, const QString &toml);
    void Retirar(const QString &arquivo);

    /// In any letter case; nothing when there is none.
    const TnPropriedades *Entrada(const QString &nome) const;
    QStringList Nomes() const;
    /// Gives a field the properties of its entry, but for those named in Definicao.DicListaProperty.
    void Configurar(TField &campo) const;
    void Configurar(class TnClientDataSet &dados) const;
    /// The label of a stored value in an entry's list of choices; the value itself when it isn't in the list.
    QString PegarNomeValores(const QString &entrada, const Variant &valor) const;

private:
    struct TnEntrada {
        QString Arquivo;
        TnPropriedades Propriedades;
    };
    std::map<QString, std::vector<TnEntrada>> entradas; ///< the last one counts
};
TnDMDicionario &Dicionario();
