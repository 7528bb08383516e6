#pragma once
#include "nTipos.h"
#include "nVariant.h"
#include <QByteArrayView>
#include <memory>
#include <vector>

/// Where a database is and who opens it.
struct TnConfigBanco {
    TTipoCon Tipo = FireBird;
    QString Servidor; ///< empty: the engine inside the program
    int Porta = 0;    ///< 0: the engine's own
    QString Banco;    ///< file, alias or database name
    QString Usuario = "SYSDBA";
    QString Senha;
    int LimiteEspera = 120; ///< seconds after which a server that doesn't answer is given up; 0: never
    QString Driver;         ///< ODBC driver of Oracle and SQL Server
};

/// A column of a result as the database describes it.
struct TnColunaBanco {
    QString Nome;
    QString Tabela, Campo; ///< empty for computed columns
    TnFieldType Tipo = ftUnknown;
    int Tamanho = 0; ///< characters
    int Decimais = 0;
    bool AceitaNulo = true;
};

/// One value of a fetched row; texts live until the next fetch.
struct TnCelulaBanco {
    bool Nula = true;
    int64_t Numero = 0;   ///< whole number, scaled decimal, TDateTime::Partes, or the bits of a double
    QByteArrayView Texto; ///< UTF-8, or bytes; a binary column gives its Numero instead, for LerBlob
};

/// The connection's two transactions: reads go beside the writing one, unless one is open.
enum TnTipoTransacao { ntLeitura, ntEscrita };

/// A prepared statement. Prepare it once and run it for each row.
class TnComando {
public:
    virtual ~TnComando() = default;

    virtual const std::vector<TnColunaBanco> &Colunas() const = 0;
    virtual int ParamCount() const = 0;
    /// Binds the value of a "?". What the column can't hold is refused here, before anything runs.
    virtual void SetParam(int posicao, const Variant &valor) = 0;

    /// Runs a statement and answers how many rows it changed. A row that it returns can be read afterwards.
    virtual int64_t Executar(TnTipoTransacao transacao) = 0;

    /// Opens a result; then each Buscar() puts the next row into Linha().
    virtual void Abrir(TnTipoTransacao transacao) = 0;
    virtual bool Buscar() = 0;
    virtual void Fechar() = 0;
    virtual const std::vector<TnCelulaBanco> &Linha() const = 0;
    virtual QByteArray LerBlob(int64_t identificacao) = 0;
    /// The value of a column of the row just fetched.
    Variant Valor(size_t coluna);
};

/// An open database. Everything above speaks to TnDMConexao, which adds nesting, cached statements and dialects.
class TnBanco {
public:
    virtual ~TnBanco() = default;

    /// The statement keeps the connection alive.
    virtual std::unique_ptr<TnComando> Preparar(const QString &sql) = 0;

    virtual void Iniciar(TnTipoTransacao transacao) = 0;
    virtual void Efetivar(TnTipoTransacao transacao) = 0;
    virtual void Desfazer(TnTipoTransacao transacao) = 0;
    virtual bool Aberta(TnTipoTransacao transacao) const = 0;
    virtual void CriarPonto(const QString &nome) = 0;
    virtual void LiberarPonto(const QString &nome) = 0;
    virtual void VoltarAoPonto(const QString &nome) = 0;

    /// Removes the database itself, which nobody else may have open.
    virtual void Apagar() {}
    /// Whether the connection is still there.
    virtual bool Responde() { return true; }
};

/// Raises EDatabaseError with a text that names the file, and changes nothing, when it can't be opened.
std::shared_ptr<TnBanco> AbrirBanco(const TnConfigBanco &config);
/// Makes an empty database; an existing file is never replaced. Its writes reach the disk when the system likes.
std::shared_ptr<TnBanco> CriarBanco(const TnConfigBanco &config);
/// A new database has all it needs: from now on what is committed is on the disk.
void ConcluirBanco(const TnConfigBanco &config);

/// The failure says that there is no such database on the server.
bool BancoNaoExiste(const std::exception &erro);
/// The failure says that a statement names a table or column that isn't there.
bool ComandoInvalido(const std::exception &erro);

enum TnAbertura { naAbrir, naCriar, naConcluir };
std::shared_ptr<TnBanco> AbrirFirebird(const TnConfigBanco &config, TnAbertura modo);
std::shared_ptr<TnBanco> AbrirODBC(const TnConfigBanco &config);
