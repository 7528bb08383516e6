/*
 * Passes calls on to another database and counts the statements run on the way. Preparar wraps
 * each command that the inner database makes, and the wrapper adds one in Executar and in Abrir
 * before it hands the call on. Preparing, fetching, reading blobs and the transaction calls are
 * not counted. All instances share one count, which is not set back here, so a caller takes the
 * difference or sets it to zero.
 */
#pragma once
#include "nBanco.h"

/// A database that counts the statements that run: over a network each of them waits for the server.
class TnBancoContado : public TnBanco {
public:
    explicit TnBancoContado(std::shared_ptr<TnBanco> banco) : banco(std::move(banco)) {}

    std::unique_ptr<TnComando> Preparar(const QString &sql) override { return std::make_unique<TnContado>(banco->Preparar(sql), Comandos); }
    void Iniciar(TnTipoTransacao transacao) override { banco->Iniciar(transacao); }
    void Efetivar(TnTipoTransacao transacao) override { banco->Efetivar(transacao); }
    void Desfazer(TnTipoTransacao transacao) override { banco->Desfazer(transacao); }
    bool Aberta(TnTipoTransacao transacao) const override { return banco->Aberta(transacao); }
    void CriarPonto(const QString &nome) override { banco->CriarPonto(nome); }
    void LiberarPonto(const QString &nome) override { banco->LiberarPonto(nome); }
    void VoltarAoPonto(const QString &nome) override { banco->VoltarAoPonto(nome); }

    inline static int64_t Comandos = 0;

private:
    class TnContado : public TnComando {
    public:
        TnContado(std::unique_ptr<TnComando> comando, int64_t &quantos) : comando(std::move(comando)), quantos(quantos) {}
        const std::vector<TnColunaBanco> &Colunas() const override { return comando->Colunas(); }
        int ParamCount() const override { return comando->ParamCount(); }
        void SetParam(int posicao, const Variant &valor) override { comando->SetParam(posicao, valor); }
        // Counts first, so that a statement that fails is counted too; the comma expression
        // returns the result of the inner Executar.
        int64_t Executar(TnTipoTransacao transacao) override { return ++quantos, comando->Executar(transacao); }
        void Abrir(TnTipoTransacao transacao) override { ++quantos, comando->Abrir(transacao); }
        bool Buscar() override { return comando->Buscar(); }
        void Fechar() override { comando->Fechar(); }
        const std::vector<TnCelulaBanco> &Linha() const override { return comando->Linha(); }
        QByteArray LerBlob(int64_t identificacao) override { return comando->LerBlob(identificacao); }

    private:
        std::unique_ptr<TnComando> comando;
        // Refers to the static Comandos, which does not depend on the life of the database object
        // that made the command.
        int64_t &quantos;
    };
    std::shared_ptr<TnBanco> banco;
};
