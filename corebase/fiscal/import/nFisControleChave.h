#pragma once
#include "nClientDataSet.h"
#include "nSQLDataSet.h"
#include <set>

// Headers get their keys while documents are read, and another station may take them before they are written. Then the header
// takes the next free one, and every row that refers to it follows.
namespace nFisControleChave {

/// The exchanged keys of one dataset of headers.
class TItenControleChave {
public:
    /// The key's columns are joined by ";".
    TItenControleChave(QString nomeCDS, const QString &camposChave, QString campoAutoIncremento)
        : NomeCDS(std::move(nomeCDS)), CamposChave(camposChave.split(u';')), CampoAutoIncremento(std::move(campoAutoIncremento))
    {}

    const QString NomeCDS;
    const QStringList CamposChave;
    const QString CampoAutoIncremento;

    void AdicionarChaveTrocada(const QStringList &antiga, const QStringList &nova);
    /// The same values when they were not exchanged.
    QStringList PegarValoresNovaChave(const QStringList &antiga) const;
    bool PossuiChavesTrocadas() const { return !trocadas.empty(); }

private:
    friend class TControleTrocaChave;
    std::map<QStringList, QStringList> trocadas;
    std::set<QStringList> recusadas;
    int64_t ultima = 0; ///< the last new key
};

/// Those of one write. Datasets are known by their Caption.
class TControleTrocaChave {
public:
    void AdicionarControleChaveTrocada(const QString &nomeCDS, const QString &camposChave, const QString &campoAutoIncremento);
    bool PossuiControleTroca(const QString &nomeCDS) const { return controles.contains(nomeCDS); }

    /// The header's insert was refused as a duplicate: it gets a higher key.
    void IncrementarChave(const TnClientDataSet &dados, TnSQLDataSet &comando) const;
    /// The current row was written under the key that the statement has.
    void AdicionarTrocaChave(const TnClientDataSet &dados, TnSQLDataSet &comando);
    /// The current row was not written. When it is a header, its key may be that of another document.
    void RecusarChave(const TnClientDataSet &dados);
    /// Before an insert: the new keys of all headers that the row belongs or refers to. Raises when one of them was refused.
    void TrocarChave(const TnClientDataSet &dados, TnSQLDataSet &comando) const;

    bool PossuiPai(const TnClientDataSet &dados) const;
    static bool PossuiTodosCamposChave(const TnClientDataSet &dados, const TItenControleChave &controle);
    static QStringList PegarValorChave(const TnClientDataSet &dados, const TItenControleChave &controle);
    static QStringList PegarValorChave(TnSQLDataSet &comando, const TItenControleChave &controle);
    static void TrocarChaveSQL(TnSQLDataSet &comando, const TItenControleChave &controle, const QStringList &valores);

private:
    std::map<QString, TItenControleChave> controles;
};

}
