/*
 * Base fixture for tests that act as the administrator. Tests set up options with Configurar, run
 * a process with Rodar and turn its datasets into text with Mostrado; the process stays available
 * in processo. TearDown undoes what would outlive the test.
 */
#pragma once
#include "nDMPowerParam.h"
#include "nDireitoUsuario.h"
#include "nEscritorioContabil.h"

/// The office's administrator at work.
class Administracao : public EscritorioContabil {
protected:
    void TearDown() override
    {
        // The process goes first, while the database and the login it was created under are still
        // in place.
        processo.reset();
        for (const auto &[secao, chave] : configuradas)
            CriarINIProduto().Apagar(secao, chave);
        // User and rights are global, so a test that logged in as someone else would otherwise
        // pass them on.
        nDMConexao.CodigoUsuario = 0;
        DireitoUsuario().Atualizar();
        EscritorioContabil::TearDown();
    }

    /// A setting, until the test ends.
    void Configurar(const char *secao, const char *chave, const QString &valor)
    {
        CriarINIProduto().Gravar(secao, chave, valor);
        // Only the pointers are kept, so section and key must outlive the test, as literals do.
        // TearDown deletes the key and does not restore an earlier value.
        configuradas.emplace_back(secao, chave);
    }
    /// Its messages, or what it raised.
    QString Rodar(const char *classe, const Valores &parametros = {}, std::initializer_list<QString> ditas = {})
    try {
        // Replaces the whole queue, so answers left over from an earlier run are dropped.
        respostas.Fila = ditas;
        processo = ExigirDMNovo<TnDMPowerParam>(classe);
        for (const auto &[alias, valor] : parametros)
            processo->Param(alias) = valor;
        processo->Executar();
        return processo->Mensagens.Texto().simplified();
    } catch (const Exception &erro) {
        return erro.Message();
    }
    /// Some columns of a dataset's rows, as they are shown: "1,a; 2,b".
    static QString Mostrado(TnClientDataSet &dados, const QStringList &colunas)
    {
        QStringList linhas;
        dados.ForEach([&] {
            QStringList valores;
            for (const QString &coluna : colunas)
                valores << dados[coluna].Text();
            linhas << valores.join(u',');
        });
        return linhas.join("; ");
    }
    /// With the password "s3gredo"; the registry stays open on the row.
    QString IncluirUsuario(const QString &login, Valores mais = {})
    {
        Abrir("TnZovDMUsuario");
        mais.insert(mais.begin(),
                    {{"NOMEUSUARIO", login},
                     {"NOMEUSUARIOCOMPL", "Ana Lima"},
                     {"EMAILUSUARIO", "ana@example.org"},
                     {"SENHAUSUARIO", "s3gredo"},
                     {"CONFIRMARSENHA", "s3gredo"}});
        return Incluir(mais);
    }

    TnDMPtr<TnDMPowerParam> processo;
    QTemporaryDir arquivos;

private:
    std::vector<std::pair<const char *, const char *>> configuradas;
};
