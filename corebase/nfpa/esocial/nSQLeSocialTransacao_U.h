#pragma once
#include <QString>

namespace nSQLeSocialTransacao_U {

/// The statements of eSocial's transactions. Callers fill the placeholders through Format, with literals of ValorParaSQL, in
/// the order that is named here.
struct TSQLeSocialTransacao {
    /// Company, batch, new batch.
    static QString PegarSqlAtualizarLote();
    /// Company, transaction, status.
    static QString PegarSqlAtualizarTransacaoStatus();
    /// Company, a condition, status.
    static QString PegarSqlAtualizarTransacoesStatus();
    static QString PegarSqleSocialPreced();
    /// Company, transaction.
    static QString PegarSqlInserirEsocialXml();
    /// Company, transaction, sequence, message.
    static QString PegarSqlInserteSocialTransacaoRetorno();

    // Copy a transaction's data: new transaction, company, transaction.
    static QString PegarSqlInsertReplicarEsocialDados();
    static QString PegarSqlReplicarEsocialDadosUsaNovaTabela(const QString &tabela, const QString &campos);

    /// Makes a rectification, to be sent on demand: moment, new code, user, company, transaction, the two dates of sending, layout.
    static QString PegarSQLInsEsocialTransacaoRetif();
    /// Company, transaction.
    static QString PegarSqlLimpareSocialTransacaoRetif();
    /// Company, transaction, its rectification; only where it can have one and has none.
    static QString PegarSqlUpdateeSocialTransacaoRetif();
    /// Makes a scheduled copy: moment, new code, user, date of sending, company, transaction.
    static QString PegarSqlInsEsocialTransacaoReagendar();

    // With the parameters :CODIGOEMPRESA, :TIPOAMBIENTE and :ESCRITURACAO.
    static QString PegarSqlUpdateSobDemandaParaAgendado();
    static QString PegarSqlEventosAgendados();
    /// And :EVENTO. Up to 50 of its transactions that wait for no other one, and up to 50 that the others wait for.
    static QString PegarSqlTransacoesNaoEnviadas();

    static QString PegarMensagemTransacaoRetificadaAguardandoRetorno(int64_t transacao);
};

}
