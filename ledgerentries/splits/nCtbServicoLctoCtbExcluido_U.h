#pragma once
#include "nDateTime.h"
#include <QStringList>

/// The log of deleted entries: copies of an entry with its splits, from which it can be put back.
namespace nCtbServicoLctoCtbExcluido_U {

/// Which entries; 0 and empty texts ask for nothing. Lists of codes are inclusion lists.
struct TParansLctoCtbExcl {
    TDateTime DataInicial, DataFinal;
    QString ContaCtb; ///< on either side
    QString CodigoEstab;
    int64_t ChaveInicial = 0, ChaveFinal = 0, TransCtbInicial = 0, TransCtbFinal = 0;
    QString CodigoHistCtb;
    QString ComplementoHist; ///< a part of it, in any letter case
    QString NumDocumento, CodigoUsuario, OrigemLcto, Lote;
};

/// Conditions that begin with "and", on the columns of the table with this alias.
QString MontarFiltroParansLctoCtbExcl(const TParansLctoCtbExcl &parans, const QString &prefixo = {});
/// The condition of a list, in brackets of so many items each.
QString CriarFiltroIn(const QString &coluna, const QString &lista, int porGrupo);

/// The statements. Rows are copied by the names of the live tables' columns, so each log table must have them all.
class TnCtbServicoLctoCtbExcluidoRepositorio {
public:
    TnCtbServicoLctoCtbExcluidoRepositorio();

    /// Without an id the database gives one.
    QString GetSQLInsertLctoCtbExclIndividual(int64_t empresa, int64_t chave, int64_t id = 0) const
    {
        return Guardar(lancamentos, Um(empresa, chave), id);
    }
    QString GetSQLInsertLctoGerExclIndividual(int64_t empresa, int64_t chave, int64_t id) const
    {
        return Guardar(gerenciais, Um(empresa, chave), id);
    }
    QString GetSQLInsertLctoAtivExclIndividual(int64_t empresa, int64_t chave, int64_t id) const
    {
        return Guardar(atividades, Um(empresa, chave), id);
    }
    QString GetSQLInsertLctoCtbExclColetivo(int64_t empresa, const TParansLctoCtbExcl &parans) const;
    /// Each entry's key, with a centre and an activity where it has such rows.
    QString GetSQLChaveLctoCtbColetivo(int64_t empresa, const TParansLctoCtbExcl &parans) const;
    QString GetSQLDeleteLctoCtbExclIndividual(int64_t id) const;
    QString GetSQLInsertLctoCtbIndividual(int64_t id, int64_t chave) const { return Devolver(lancamentos, id, chave); }
    QString GetSQLInsertLctoGerIndividual(int64_t id, int64_t chave) const { return Devolver(gerenciais, id, chave); }
    QString GetAQLInsertLctoAtivIndividual(int64_t id, int64_t chave) const { return Devolver(atividades, id, chave); }

private:
    struct TnTabela {
        QString Viva, Log;
        QStringList Campos;
    };
    static QString Um(int64_t empresa, int64_t chave);
    static QString Guardar(const TnTabela &tabela, const QString &condicao, int64_t id);
    static QString Devolver(const TnTabela &tabela, int64_t id, int64_t chave);

    TnTabela lancamentos{"LCTOCTB", "LCTOCTBEXCLUIDO"}, gerenciais{"LCTOGER", "LCTOGEREXCLUIDO"},
        atividades{"LCTOATIVDIFERENC", "LCTOATIVDIFERENCEXCL"};
};

/// Each operation is done wholly or not at all, within the caller's transaction where there is one.
class TnServicoLctoCtbExcluido {
public:
    int64_t CodigoEmpresa = 0;
    void SetCodigoEmpresa(int64_t empresa) { CodigoEmpresa = empresa; }

    /// Before the entry is deleted.
    void InserirLctoCtbExclIndividual(int64_t chave) const;
    void InserirLctoCtbExclColetivo(const TParansLctoCtbExcl &parans) const;
    void ExcluirLctoCtbExclIndividual(int64_t id) const;
    /// Puts an entry back under a new key, as it was, and takes it out of the log.
    void RestaurarLctoCtbExclIndividual(int64_t id, int64_t chave, bool temGerencial, bool temAtiv) const;

    bool VerificarUtilizaAtividades() const;
    bool VerificarUtilizaCentroCusto() const;

private:
    void Guardar(int64_t chave, bool gerenciais, bool atividades) const;

    const TnCtbServicoLctoCtbExcluidoRepositorio sql;
};

}
