#pragma once
#include "nUtilitarios.h"

// What the runs have in common that are tracked step by step: the automated payroll and the import from eSocial's portal.
namespace nFpaEtapas {

enum TnTipoExecucao { tTodasEtapas = 0, tEtapasPendentes = 1 };

/// The messages that a step has gathered in one text, "|a||b ", each for itself.
inline QStringList SepararMensagens(const QString &texto)
{
    QStringList mensagens;
    for (const QString &parte : texto.split(u'|'))
        if (!parte.trimmed().isEmpty())
            mensagens << parte.trimmed();
    return mensagens;
}

/// An enumeration whose values count from 0.
template <class T> struct TnEnumEtapas : TnEnumTipo<T> {
    static std::vector<int> GetArrayValues() { return TnEnumTipo<T>::GetValues(); }
    static QStringList GetArrayNames() { return TnEnumTipo<T>::GetNames(); }

    /// For its Itens().
    static std::vector<typename TnEnumTipo<T>::TnItem> Numerar(const QStringList &nomes)
    {
        std::vector<typename TnEnumTipo<T>::TnItem> itens;
        for (const QString &nome : nomes)
            itens.push_back({T(itens.size()), nome});
        return itens;
    }
};

}
