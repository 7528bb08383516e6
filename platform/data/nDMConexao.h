#pragma once
#include "nBanco.h"
#include "nConverteSQL.h"
#include <QString>
#include <functional>
#include <list>
#include <memory>
#include <unordered_map>

class TnClientDataSet;
class TnDMConexao;

/// A prepared statement of the connection: for rows in a loop. It goes back to the connection's store when it is released,
/// so that the next one with the same text needs no preparation. Kept over a new connection, it goes on with the next Params().
class TnSQLPreparado {
public:
    TnSQLPreparado(TnSQLPreparado &&) noexcept = default;
    TnSQLPreparado &operator=(TnSQLPreparado &&) = delete;
    ~TnSQLPreparado();

    /// One value for each distinct parameter, in order of first appearance.
    TnSQLPreparado &Params(const VariantList &valores);
    TnSQLPreparado &Param(const QString &nome, const Variant &valor);
    /// Runs it, in the open transaction or in one of its own; answers the count of changed rows.
    int64_t Executar();
    void Abrir();
    bool Buscar() { return comando->Buscar(); }
    void Fechar() { comando->Fechar(); }
    Variant Valor(size_t coluna = 0) { return comando->Valor(coluna); }
    /// The connection is still the one that it was prepared on.
    bool Vigente() const;
    TnComando &Comando() { return *comando; }
    const QStringList &Parametros() const { return convertido->Parametros; }

private:
    friend class TnDMConexao;
    TnSQLPreparado(TnDMConexao &conexao, QString chave, std::shared_ptr<const TnSQLConvertido> convertido,
                   std::unique_ptr<TnComando> comando);
    void ExigirConexao() const;
    void Atribuir(size_t posicao, const Variant &valor);
    TnDMConexao *conexao;
    QString chave;
    std::shared_ptr<const TnSQLConvertido> convertido;
    std::unique_ptr<TnComando> comando;
    int ligacao; ///< the connection's count when the statement was prepared
};

/// The connection to the database, with one writing transaction and the user who works on it.
///
/// Starts nest: an inner rollback undoes its own level, only the outermost commit writes. Outside a transaction each
/// statement commits itself. Reads run beside the writing transaction, and inside it while one is open.
class TnDMConexao {
public:
    TnDMConexao();
    ~TnDMConexao();

    void Conectar(const TnConfigBanco &config);
    void Conectar(TnConfigBanco config, std::shared_ptr<TnBanco> aberto);
    /// The caches end with the program's connection.
    void Desconectar();
    /// Closes and opens again, for example after the network failed; datasets keep their rows.
    void Reconectar();
    /// Lets the database go until Reconectar(), as a failed network does; the caches stay.
    void Interromper();
    bool Conectada() const { return banco != nullptr; }
    /// It was connected, and the database doesn't answer any more.
    bool Perdida() const { return !config.Banco.isEmpty() && !(banco && banco->Responde()); }
    TTipoCon PegarTipoCon() const { return config.Tipo; }
    const TnConfigBanco &Config() const { return config; }
    QString Database() const { return config.Banco; }

    /// TnTransacao pairs these.
    bool StartTransaction(int numero = 1);
    void Commit(int numero = 1);
    void RollBack(int numero = 1);
    void CommitAll();
    /// Really writes what was done so far and goes on at the same level.
    void ForceCommitStartTransaction(int numero = 1);
    bool InTransaction() const { return nivel > 0; }
    int Nivel() const { return nivel; }
    /// Counts the rollbacks of all levels, for caches that hold what they wrote.
    int64_t Desfeitas() const { return desfeitas; }

    // Reads never hold anything back, so that their transaction has no end of its own.
    void StartTransactionRO(int = 1) {}
    void CommitRO(int = 1) {}
    void RollBackRO(int = 1) {}

    TnSQLPreparado Preparar(const QString &sql);
    /// Off: statements go to the engine as they stand, but for their parameters. Callers save it and put it back.
    bool PodeOnSQLConverte = true;
    /// Runs one statement and answers how many rows it changed.
    int64_t ExecutarSQLDireto(const QString &sql, const VariantList &valores = {});
    int64_t ExecuteCommand(const QString &sql, const VariantList &valores = {}) { return ExecutarSQLDireto(sql, valores); }
    int64_t ExecuteDirect(const QString &sql) { return ExecutarSQLDireto(sql); }
    std::unique_ptr<TnClientDataSet> ExecuteQuery(const QString &sql, const VariantList &valores = {});
    std::unique_ptr<TnClientDataSet> ExecuteQueryView(const QString &sql, const VariantList &valores = {});
    /// Forgets prepared statements, which would keep tables from being altered.
    void EsquecerComandos();

    /// Columns of a table's primary key, in order.
    const QStringList &PegarChavePrimaria(const QString &tabela);

    // Who works here.
    int CodigoUsuario = 0;
    QString NomeUsuario;
    QString ChaveAcessoPortal; ///< deciphered at the login, never stored in clear
    bool Interativo = true;    ///< questions may be asked

private:
    friend class TnSQLPreparado;
    struct TnGuardado {
        QString Chave;
        std::shared_ptr<const TnSQLConvertido> Convertido;
        std::unique_ptr<TnComando> Comando;
    };
    void Fechar();
    TnBanco &Aberto() const;
    void Devolver(TnSQLPreparado &preparado);
    int64_t EmTransacao(const std::function<int64_t()> &acao);

    TnConfigBanco config;
    std::shared_ptr<TnBanco> banco;
    int ligacao = 0; ///< counts the connections made
    int nivel = 0;
    int64_t desfeitas = 0;
    std::list<TnGuardado> guardados; ///< the last used first
    std::unordered_multimap<QString, std::list<TnGuardado>::iterator> porTexto;
    std::unordered_map<QString, QStringList> chaves;
};

/// The program's connection.
extern TnDMConexao nDMConexao;
