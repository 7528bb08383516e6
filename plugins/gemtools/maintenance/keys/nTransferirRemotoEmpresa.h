#pragma once
#include "nTransferirRemoto.h"
#include "nUtilInclusao.h"

class TnCopiaExata;
class TnFraProgresso;

/// Copies companies into a new database beside the connected one. Tables that belong to companies get the chosen ones' rows,
/// the others are copied whole. Passwords, keys and tokens stay behind, so that the first login there is that of a new database.
class TnTransferirRemotoEmpresa : public TnTransferirRemoto {
public:
    enum TnTipo {
        Analise = 0,
        TrocaDeEscritorio = 1, ///< without the persons whom nothing copied refers to
        Anonimizada = 2,       ///< without the values of the sensitive columns, and without the logs that repeat them
    };

    QString Empresas; ///< "1;5..9"; empty: all
    QString NomeBase; ///< letters and digits; empty: one is made up
    TnTipo Tipo = Analise;
    bool DesabilitarUsuariosChatOnline = false;
    TnFraProgresso *Progresso = nullptr;
    std::function<void(const QString &tabela)> OnTabelaCompleta; ///< for those that have rows

    void CriarBase();
    /// When it fails, the new database goes.
    void Transferir();
    QString HostNomeBase() const;

private:
    struct TnAdiada {
        QString Tabela, Coluna;
    };
    QStringList Ordenar(std::vector<TnAdiada> &adiadas);
    QString ColunaOpcional(const TnRelacao &estrangeira);
    QString DasEmpresas(const QString &tabela) const;
    QString Valor(const QString &tabela, const TnColunaBanco &coluna) const;
    TnCopiaExata Copia(const QString &tabela, const QStringList &colunas) const;
    void CopiarTabelas();
    void CopiarSequences();
    void LimparPessoas();
    void DecifrarFiltros();

    TnConfigBanco config;
    std::shared_ptr<TnBanco> banco;
    TnDMConexao nova;
    std::vector<TnRelacao> relacoes; ///< of all that hangs on a company
    QStringList sensiveis;           ///< "TABLE.COLUMN"
};
