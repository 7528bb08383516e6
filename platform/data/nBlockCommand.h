#pragma once
#include "nUtilDB.h"

/// A statement with its values.
struct TnComandoSQL {
    QString Texto;
    VariantList Valores;
};

/// Statements that belong together; they run in the order in which they were added.
class TBlockCommand {
public:
    /// A refusal of a tolerated kind, such as neKeyViolation, skips its statement only.
    explicit TBlockCommand(std::vector<EDatabaseError::Tipo> tolerados = {}, TnDMConexao &conexao = nDMConexao)
        : tolerados(std::move(tolerados)), conexao(conexao)
    {}
    virtual ~TBlockCommand() = default;

    /// A blank text is skipped.
    virtual void Add(const QString &sql, const VariantList &valores = {});
    void LimparCommands() { comandos.clear(); }
    int Count() const { return int(comandos.size()); }
    /// For callers that run the statements themselves, to show how far they are.
    const std::vector<TnComandoSQL> &ToCommandList() const { return comandos; }

    /// Runs all of them or, when one is refused, none; the refusal is raised. Within an open transaction they belong to it.
    /// The list is empty afterwards in both cases. Answers the count of changed rows.
    int64_t ExecutarComTransacao();
    int64_t ExecutarTodos() { return ExecutarComTransacao(); }

private:
    std::vector<TnComandoSQL> comandos;
    std::vector<EDatabaseError::Tipo> tolerados;
    TnDMConexao &conexao;
};

/// The name that callers with tolerated refusals use.
using TConvBlockCommand = TBlockCommand;

/// Runs by itself whenever many statements have gathered, so that a long process keeps its memory. The caller opens the
/// transaction around it and runs the rest with ExecutarComTransacao().
class TAutoExecBlockCommand : public TBlockCommand {
public:
    using TBlockCommand::TBlockCommand;
    void Add(const QString &sql, const VariantList &valores = {}) override;
};

/// Rows for one table:
///     TCommandInsert encargos("PATENCLOCALFISICO", {"CODIGOBEM", "VALOR"});
///     encargos.ConfigurarSequence("CODIGOENCLOCALFISICO", "GEN_CODIGOENCLOCALFISICO");
///     encargos.AddValues({bem, valor});
///     encargos.ExecutarComTransacao();
class TCommandInsert : public TBlockCommand {
public:
    TCommandInsert(QString tabela, QStringList colunas, TnDMConexao &conexao = nDMConexao)
        : TBlockCommand({}, conexao), tabela(std::move(tabela)), colunas(std::move(colunas))
    {}
    /// A further column, which takes its value from a sequence.
    void ConfigurarSequence(const QString &coluna, const QString &sequence);
    void AddValues(const VariantList &valores);
    /// Every row of a dataset, by field name.
    void AddValues(TnClientDataSet &dataSet);
    void LimparValues() { LimparCommands(); }

private:
    QString tabela, chave, sequence;
    QStringList colunas;
};
