#pragma once
#include "nVariant.h"
#include <QHash>
#include <QStringList>

class TField;
class TnClientDataSet;
struct TnClasse;

/// What a code stands for: a row of another registry, read through the consultation that the field's definition names.
///
/// A row that holds codes itself also has their descriptions, each under the name of the first column that its link shows:
/// an address has its "NOMELOGRADORO". "CODIGOENDERECO.CEP" is a column of the row behind that code.
class TnLinkCampo {
public:
    explicit TnLinkCampo(const TField &campo);

    /// Nothing while no plug-in brings it.
    const TnClasse *Consulta;
    /// The linked row's key: the fields that hold it here, and its columns there.
    QStringList Campos, Colunas;
    /// Which part the code itself is; -1 for a text that holds the whole key, "2_3".
    qsizetype Propria;
    /// The part that is the code, also within such a text.
    qsizetype Codigo() const { return Propria < 0 ? Colunas.size() - 1 : Propria; }

    Variant Parte(qsizetype parte) const;
    VariantList Chave() const;
    /// The condition on the rows that are offered: what the other fields of the key say, and the definition's own filter.
    QString Restricao() const;

    /// Columns of the linked row, joined by ";": one value, or a list. Without columns, whether it is there. Null otherwise.
    Variant Ler(const QString &colunas) const;
    /// The description beside the code; a null text when there is no such row.
    QString Texto() const;
    /// Whether the key is a single number, so that many descriptions can be read at once.
    bool PodeLerTextos() const;
    /// The descriptions of the codes between two, by code.
    QHash<QString, QString> LerTextos(int64_t de, int64_t ate) const;

    /// For the check of declarations: every column that the link names, and whether the consultation has it.
    QStringList Mostradas() const;
    bool Tem(const QString &coluna) const;

    /// What a text typed in the place of the code means.
    struct TnAchado {
        bool EhCodigo = false; ///< it is a code already
        VariantList Chave;     ///< of the only row that has the text
        QString Condicao;      ///< of several that have it
    };
    TnAchado Buscar(const QString &texto) const;

private:
    class TnLinha;
    QString Texto(const TnLinha &linha) const;
    const TField &campo;
};

/// Gives a dataset a column with the description of each linked code. One in memory starts again, empty.
void AddFieldLookup(TnClientDataSet &dados);
/// That column, or the field itself where it has none.
TField &CampoLegivel(TField &codigo);
