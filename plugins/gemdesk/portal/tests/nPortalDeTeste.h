#pragma once
#include "nCadastrosDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nDirDados.h"
#include "nPessoaNoForm.h"
#include "nPrograma.h"
#include "nServidorDeTeste.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

/// An accounting office on Saturday 15/06/2024 with one company. Its portal is on this machine, and its key is "ch/4ve".
class PortalDeTeste : public ComJanelas<PessoaNoForm> {
protected:
    using Valores = std::vector<std::pair<const char *, Variant>>;

    void SetUp() override
    {
        for (const char *qual : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
            qputenv(qual, pasta.filePath(qual).toUtf8());
        PessoaNoForm::SetUp();
        Programa() = {.Produto = 0, .Modulo = npmnZov};
        AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
        FixarRelogio(EncodeDate(2024, 6, 15));
        CriarEmpresa();
        Executar("update OPCAOSISTEMA set PELVOURL = ?", {portal.Endereco()});
        nDMConexao.ChaveAcessoPortal = "ch/4ve";
    }
    void TearDown() override
    {
        EXPECT_TRUE(respostas.Fila.empty()) << "a question was not asked";
        form.reset();
        modulo.reset();
        MenuActions().Clear();
        FixarRelogio({});
        nDMConexao.ChaveAcessoPortal.clear();
        nDMConexao.CodigoUsuario = 0;
        PessoaNoForm::TearDown();
    }

    template <class T = TnDMPowerParamGrid> T &Modulo() const { return dynamic_cast<T &>(*modulo); }
    void Criar(const char *classe)
    {
        form.reset();
        modulo = ExigirDMNovo(classe);
    }
    template <class T = TnDMPowerParam> T &Abrir(const char *classe)
    {
        Criar(classe);
        form = Mostrar<TnFrmVisual>(*modulo);
        return Modulo<T>();
    }
    /// Its messages, or what it raised.
    std::string Rodar(const char *classe, const Valores &parametros = {})
    try {
        Criar(classe);
        for (const auto &[alias, valor] : parametros)
            Modulo<TnDMPowerParam>().Param(alias) = valor;
        Modulo<TnDMPowerParam>().Executar();
        return Mensagens();
    } catch (const Exception &erro) {
        return erro.what();
    }
    /// Into the row in edition, or the current one. Answers the refusal.
    std::string Gravar(const Valores &valores, bool nova = true)
    try {
        TnClientDataSet &dados = Modulo<TnDMClientDataSet>().nClientDataSet;
        dados.Cancel();
        nova ? dados.Append() : dados.Edit();
        for (const auto &[campo, valor] : valores)
            dados[campo] = valor;
        dados.Post();
        return {};
    } catch (const Exception &erro) {
        return erro.what();
    }
    std::string Mensagens() const { return Modulo<TnDMPowerParam>().Mensagens.Texto().simplified().toStdString(); }
    std::string Dito() { return std::exchange(respostas.Perguntas, {}).join(u'|').toStdString(); }
    static void Control(Qt::Key tecla) { Tecla(tecla, Qt::ControlModifier); }

    /// "1,a; 2,b", as they are shown; without names, all columns.
    static std::string Linhas(TnClientDataSet &dados, QStringList colunas = {})
    {
        for (int i = 0, quantas = colunas.isEmpty() ? dados.FieldCount() : 0; i < quantas; ++i)
            colunas << dados.Fields(i).FieldName;
        QStringList linhas;
        for (int i = 0; i < dados.RecordCount(); ++i)
            dados.NaPosicao(i, [&] {
                QStringList valores;
                for (const QString &coluna : colunas)
                    valores << dados[coluna].Text();
                linhas << valores.join(u',');
            });
        return linhas.join("; ").toStdString();
    }
    static std::string Linhas(const QString &sql) { return Linhas(*ExecutarSQL(sql)); }
    std::string Pedido(size_t qual) const { return qual < portal.Pedidos.size() ? portal.Pedidos[qual].toStdString() : "no such request"; }

    static constexpr const char *Categorias = R"([{"Descricao": "Fiscal", "Categorias": [
        {"Codigo": "darf", "Descricao": "DARF", "DeadFile": false, "Atributos": ["Valor", 7]},
        {"Codigo": "old", "Descricao": "Antigos", "DeadFile": "True", "Atributos": []}]}])";
    static constexpr const char *Tipos =
        R"([{"dm": "TnX", "description": "Admissão", "id": "a"}, {"description": "Balancete", "tipo": "4", "id": "b"},
        {"description": "Razão", "tipo": 4, "id": "c"}])";

    QTemporaryDir pasta;
    TnServidorDeTeste portal;
    TnRespostas respostas;
    TnDMPtr<> modulo;
    std::unique_ptr<TnFrmVisual> form;
};
