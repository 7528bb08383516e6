#pragma once
#include "nClientDataSet.h"
#include "nDMConexao.h"
#include <span>

struct TnDeclaracao;

/// What was done; the numbers are stored.
enum TnLogOperacao {
    nloProcesso = 1,
    nloExclusaoTransacao = 7, ///< rows that went with a deleted transaction
    nloCadastro_Alteracao = 10,
    nloCadastro_Inclusao = 11,
    nloCadastro_Exclusao = 12,
    nloLimite = 38, ///< a program of the wider suite has met a limit of the installation
};

/// What the audit log needs to know of a change. A descendant describes one writer's rows.
class TnLogDBDados {
public:
    virtual ~TnLogDBDados() = default;
    virtual QString PegarNome() const = 0;      ///< internal name of what was run
    virtual QString PegarLegenda() const = 0;   ///< its name in the menu
    virtual int PegarTipo() const { return 0; } ///< 1 registry, 2 consultation, 3 process, 4 report
    virtual bool PodeGravar() const { return true; }

    virtual int PegarParamCount() const { return 0; }
    virtual QString PegarParamNome(int) const { return {}; }
    /// The old value while ValoresAntigos is on, else the present one.
    virtual QString PegarParamValor(int) const { return {}; }
    virtual bool PegarParamChave(int) const { return false; }
    /// By default: of a new or deleted row what has a value, of a change the key and what differs.
    virtual bool PodeGravarParam(int posicao) const;

    TnLogOperacao Operacao = nloCadastro_Alteracao;
    bool ValoresAntigos = false;

protected:
    friend class TnLogDBGerente;
    std::vector<QString> antigos;
    TDateTime inicio;
};

/// Writes the audit log (tables LOG…), in the transaction of the change that it describes. Once the log has a database of its own,
/// entries are written there at once, and stay when the change is undone.
class TnLogDBGerente {
public:
    /// Call it before the change: it keeps the old values and the time.
    void Comecar(TnLogDBDados &dados, TnLogOperacao operacao);
    /// Call it after the change, with the count of rows that it affected.
    void Terminar(TnLogDBDados &dados, int64_t resultado, const QString &texto = {});

    /// That of the database which the general options name, once it exists and while it answers; else the program's own.
    TnDMConexao &ConexaoLog() const;
    bool Separada() const { return &ConexaoLog() != &nDMConexao; }
    /// Moves what the main database has of the log to that one, which is made when it is missing. Rows go only when their copies
    /// are committed and counted.
    void Migrar();
    /// Gives it the codes and names of the users; never their passwords.
    void TransferirUSUARIO();

    /// Empties the log, but for the names of operations. Its numbers are not given again.
    void LimparTabelas();
    /// A file for each table.
    void ExportarTabelas(const QString &pasta) const;
    /// Adds the rows of those files that the log doesn't have: all of them, or none.
    void ImportarTabelas(const QString &pasta);

    /// Values were renamed or taken away: entries of the open transaction look theirs up again.
    static void EsquecerCodigos();

private:
    int64_t Estacao();
    int64_t Objeto(const TnLogDBDados &dados);
    struct TnParam {
        int Posicao;
        QString Nome, Valor;
    };
    void GravarParams(int64_t log, std::span<const TnParam> parametros);
};
/// The log's manager, or nothing when the installation keeps none (switch "LogDB" in its settings).
TnLogDBGerente *LogarDB();
/// Where the statement of a declaration runs: that over a table of the log, where the log is.
TnDMConexao &ConexaoDe(const TnDeclaracao &declaracao);

/// Brackets a change by code: once with "inicio" before it and once without after it.
void LogDB(TnLogDBDados &dados, bool inicio, int64_t resultado, const QString &texto, TnLogOperacao operacao);

/// Who writes rows: the internal name, the name in the menu and the kind, as in TnLogDBDados.
struct TnLogObjeto {
    QString Nome, Legenda;
    int Tipo = 0;
};
/// Enters a row that was written or deleted.
void LogarRegistro(const TnLogObjeto &objeto, const QString &chave, const TnDelta &linha);
/// Enters that rows were refused, after their transaction was undone.
void LogarRecusa(const TnLogObjeto &objeto, const QString &motivo);
/// Enters what was done or refused at once, with what it was told and how many rows it changed.
void LogarProcesso(const TnLogObjeto &objeto, const std::vector<std::pair<QString, QString>> &parametros, int64_t linhas,
                   const QString &texto = {});

/// The run of a process. Of processes that run others only the outermost that registers is entered, and only when rows were changed.
class TnLogCorrida {
public:
    TnLogCorrida(const TnLogObjeto &objeto, const TnClientDataSet &parametros, bool registra);
    ~TnLogCorrida();
    TnLogCorrida(const TnLogCorrida &) = delete;
    static TnLogCorrida *Atual();

    /// Keeps the parameters as they are now: a run may empty them.
    void Anotar();
    /// Enters what was changed since the beginning or the last entry; within a transaction, with it.
    void Terminar(const QString &texto = {});
    /// What was changed so far was undone.
    void Esquecer();

private:
    const TnLogObjeto objeto;
    const TnClientDataSet &dados;
    const bool registra;
    std::vector<std::pair<QString, QString>> parametros;
    int64_t antes;
    TnLogCorrida *const fora;
};

/// Old and new values of a key.
using TnTrocasDeChave = std::vector<std::pair<VariantList, VariantList>>;
/// Keys were changed everywhere in a database ("CODIGOEMPRESA;CODIGOESTAB"): the story of their rows goes on under the new values.
/// What the entries say stays as it was written.
void SeguirChavesNoLog(const QString &chave, const TnTrocasDeChave &trocas, TnDMConexao &banco = nDMConexao);
/// Blanks what the entries about a row of a table say of a column. Who changed it, and when, stays.
void ApagarDoLog(const QString &tabela, const QString &coluna, const QString &chave, const VariantList &valores);

/// The condition on the log's entries (LOGGERAL as t_t) that leaves those of one registry or, with the values of its key, of
/// one row.
QString FiltroLogRegistro(const QString &objeto, const QString &chave, const VariantList &valores);
