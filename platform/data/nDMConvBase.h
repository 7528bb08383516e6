#pragma once
#include "nDMConexao.h"
#include "nExcecoes.h"

/// Kinds of refusals that a statement may meet without harm, such as neKeyViolation for a row that is there already.
using TnDBErros = std::vector<EDatabaseError::Tipo>;

/// What the steps of a database conversion work with: statements, and changes of the structure in the words of each engine.
///
/// A step can be run again after a failure: what exists already is left as it is, what is missing isn't dropped. Changes of
/// the structure are made outside transactions, each one for good. Names come from the step's own code, never from outside.
///
/// Sizes are characters of a text, or all digits of ftFMTBcd. Lists of columns are written "CODIGOEMPRESA, CODIGOESTAB".
class TnDMConvBase {
public:
    explicit TnDMConvBase(TnDMConexao &conexao = nDMConexao) : Conexao(conexao) {}
    virtual ~TnDMConvBase() = default;

    TnDMConexao &Conexao;
    std::function<void(const QString &texto)> OnProgresso;

    // Everything else rests on these three: a descendant can collect the statements for an engine that isn't connected.
    enum TnObjeto { Tabela, Campo, Indice, Restricao, Procedimento, Gatilho };
    virtual TTipoCon PegarTipoCon() const { return Conexao.PegarTipoCon(); }
    /// A column is named "TABLE.COLUMN".
    virtual bool Existe(TnObjeto objeto, const QString &nome);
    /// Answers how many rows it changed.
    virtual int64_t ExecutarSQL(const QString &sql, const TnDBErros &tolerados = {});

    void IncProgresso(const QString &texto) const;
    virtual void StartTransaction(int numero = 1) { Conexao.StartTransaction(numero); }
    virtual void Commit(int numero = 1) { Conexao.Commit(numero); }
    virtual void RollBack(int numero = 1) { Conexao.RollBack(numero); }
    /// A fresh connection holds on to nothing of the old structure.
    virtual void Reconectar(int tentativas = 10, bool = false);

    bool TabelaCampoExiste(const QString &tabela, const QString &campo) { return Existe(Campo, tabela + '.' + campo); }
    bool INDICEExiste(const QString &nome) { return Existe(Indice, nome); }
    /// Functions count too.
    bool ProcedureExiste(const QString &nome) { return Existe(Procedimento, nome); }

    // ---- tables: if (conv.CTIniciar("T")) { conv.CTCampo(…); …; conv.CTFinalizar("CODIGO"); }
    /// Whether the table is missing.
    bool CTIniciar(const QString &tabela);
    void CTCampo(const QString &campo, TnFieldType tipo, int tamanho = 0, int decimais = 0, bool obrigatorio = false);
    /// Creates it with the primary key "PK" and its name.
    void CTFinalizar(const QString &chave);

    /// The position counts from 1 and is kept where the engine can; 0 is the end. `preencher` gives the rows their values
    /// before the column becomes required.
    void CriarCampo(const QString &tabela, const QString &campo, TnFieldType tipo, int tamanho = 0, int decimais = 0, int posicao = 0,
                    bool obrigatorio = false, const QString &preencher = {});

    void CriarPRIMARYKEY(const QString &tabela, const QString &nome, const QString &campos);
    void DeletarPRIMARYKEY(const QString &tabela, const QString &nome);
    /// Without columns of the other table, they have the same names.
    void CriarCONSTRAINTS(const QString &tabela, const QString &nome, const QString &campos, const QString &tabelaRef,
                          const QString &camposRef = {});
    void CriarCONSTRAINTSUnico(const QString &tabela, const QString &nome, const QString &campos);

    // ---- procedures and triggers. A body is all that follows "as" in the engine's own language.
    void CPIniciar(const QString &nome);
    void CPParamIn(const QString &nome, TnFieldType tipo, int tamanho = 0, int decimais = 0);
    void CPParamOut(const QString &nome, TnFieldType tipo, int tamanho = 0, int decimais = 0);
    /// Creates it, or replaces one of its name.
    void CPFinalizar(const QString &corpo);
    void DeletarProcedure(const QString &nome);
    /// `evento` is "after insert or update". It replaces one of its name.
    void CriarTRIGGER(const QString &nome, const QString &tabela, const QString &evento, const QString &corpo);
    void DeletarTRIGGER(const QString &nome);

private:
    QString TipoSQL(TnFieldType tipo, int tamanho, int decimais) const;
    QString Parametro(const QString &nome, TnFieldType tipo, int tamanho, int decimais, bool saida) const;
    void Alterar(const QString &sql);
    void CriarRestricao(const QString &tabela, const QString &nome, const QString &definicao);

    // The table or procedure that is being put together.
    QString nomeTabela, nomeProcedure;
    QStringList campos, entradas, saidas;
};
