#pragma once
#include "nPropriedades.h"
#include <functional>
#include <map>

struct TnDeclaracao;

/// The field dictionary: what a code, a date or a yes-or-no looks like everywhere. A field names its entry in
/// Definicao.Dicionario and takes every property that it doesn't set itself. A field that no statement brings, such as a
/// parameter, also takes its type from there.
class TnDMDicionario {
public:
    /// Entries of a dictionary file, each a table named as the entry. A later file's entry replaces an earlier one.
    void Carregar(const QString &arquivo, const QString &toml);
    void Retirar(const QString &arquivo);

    /// Adds what no file can say: a list that the program makes, the handlers of a control. It goes with the entry.
    void Completar(const QString &entrada, TnPropriedade propriedade);
    void Completar(const QString &entrada, std::function<void(TField &)> ajuste);

    /// In any letter case; nothing when there is none.
    const TnPropriedades *Entrada(const QString &nome) const;
    QStringList Nomes() const;
    /// Gives a field the properties of its entry, but for those named in Definicao.DicListaProperty.
    void Configurar(TField &campo) const;
    void Configurar(class TnClientDataSet &dados) const;
    /// The same for a field of a module: what its declaration says itself stands. The code of the module's own table isn't
    /// searched for in itself, and only there an entry can number it.
    void Configurar(TField &campo, const TnDeclaracao &modulo, const TnPropriedades &proprias) const;
    /// The label of a stored value in an entry's list of choices, or the labels of several ("0;2"); a value that isn't in the
    /// list stays as it is.
    QString PegarNomeValores(const QString &entrada, const Variant &valor) const;

private:
    struct TnEntrada {
        QString Arquivo;
        TnPropriedades Propriedades;
        std::vector<std::function<void(TField &)>> Ajustes;
    };
    TnEntrada *Achar(const QString &nome);
    const TnEntrada *Achar(const QString &nome) const { return const_cast<TnDMDicionario *>(this)->Achar(nome); }
    std::map<QString, std::vector<TnEntrada>> entradas; ///< the last one counts
};
TnDMDicionario &Dicionario();
