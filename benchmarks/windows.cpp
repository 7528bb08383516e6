// What a person waits for at the screen: the start, a registry, a long consultation. Prints each step and its milliseconds.
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMClientDataSet.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nFrmConsulta.h"
#include "nProjeto.h"
#include "nSelecao.h"
#include <QFile>

namespace {

constexpr int Modulos = 500, Campos = 30, Linhas = 100'000;

std::unique_ptr<TnDM> Criar() { return std::make_unique<TnDMClientDataSet>(); }

void Registrar(const QString &nome, const QString &toml) { nRegisterClass({nome, TnDeclaracao::Ler(nome, toml), Criar}); }

QString Declaracao(int numero, const QString &tabela, const QStringList &colunas, const QString &resto = {})
{
    QString toml = QStringLiteral("Caption = \"Registro %1\"\nChavePrimaria = \"ID\"\nCommandText = \"select t_t.%2 from %3 t_t order by t_t.ID\"\n%4\n"
                                  "[[Menus]]\nCategory = '%5 Cadastros\\%6 Grupo %6'\nCaption = \"Registro %1\"\nModulo = \"realtymenu\"\n")
                       .arg(numero).arg(colunas.join(QStringLiteral(", t_t.")), tabela, resto).arg(numero % 8).arg(numero % 20);
    for (const QString &coluna : colunas)
        toml += QStringLiteral("[Fields.%1]\nDisplayLabel = \"Campo %1\"\nHint = \"Informe o campo\"\n").arg(coluna);
    return toml;
}

void Desenhar() { QApplication::processEvents(); }

void AbrirEFechar(TnFrmMenuMirvane &menu, const QString &classe)
{
    ShowForm(ExigirDM(classe));
    Desenhar();
    menu.FecharForm(*menu.FormAtivo());
}

void MedirJanelas()
{
    QStringList colunas{QStringLiteral("ID")}, tipos{QStringLiteral("ID integer not null primary key")};
    for (int i = 1; i < Campos; ++i) {
        colunas << QStringLiteral("C%1").arg(i);
        tipos << colunas.last() + (i % 3 == 0 ? QStringLiteral(" date") : i % 3 == 1 ? QStringLiteral(" varchar(60)") : QStringLiteral(" numeric(15,2)"));
    }
    nDMConexao.ExecutarSQLDireto(QStringLiteral("create table FICHA(%1)").arg(tipos.join(u',')));
    nDMConexao.ExecutarSQLDireto(QStringLiteral("create table LISTA(ID integer not null primary key, NOME varchar(100), VALOR numeric(15,2))"));
    nDMConexao.StartTransaction();
    {
        TnSQLPreparado insercao = nDMConexao.Preparar(QStringLiteral("insert into LISTA(ID, NOME, VALOR) values(:ID, :NOME, :VALOR)"));
        for (int i = 1; i <= Linhas; ++i)
            insercao.Params({i, QStringLiteral("Nome %1").arg(i * 7919 % Linhas), i}).Executar();
    }
    nDMConexao.Commit();

    std::unique_ptr<TnFrmMenuMirvane> menu;
    Medir("start with 500 declared modules", [&] {
        for (int i = 0; i < Modulos; ++i)
            Registrar(QStringLiteral("TnMobDM%1").arg(i), Declaracao(i, QStringLiteral("FICHA"), colunas));
        menu = std::make_unique<TnFrmMenuMirvane>();
        menu->FormCreate();
        menu->show();
        Desenhar();
        menu->FormActivate();
        Desenhar();
    });
    Medir("registry of 30 fields, first time", [&] { AbrirEFechar(*menu, QStringLiteral("TnMobDM1")); });
    Desenhar();
    Medir("registry of 30 fields, again", [&] { AbrirEFechar(*menu, QStringLiteral("TnMobDM1")); });

    Registrar(QStringLiteral("TnMobDCLISTA"), Declaracao(0, QStringLiteral("LISTA"), {QStringLiteral("ID"), QStringLiteral("NOME"), QStringLiteral("VALOR")},
                                                         QStringLiteral("TipoObjeto = 2\nTipoForm = \"ntfConGrid\"")));
    Medir("consultation of 100000 rows is there", [&] {
        ShowForm(ExigirDM(QStringLiteral("TnMobDCLISTA")));
        Desenhar();
    });
    auto &consulta = dynamic_cast<TnFrmConsulta &>(*menu->FormAtivo());
    Medir("search in it while it loads", [&] {
        consulta.Pesquisar(QStringLiteral("Nome 99"));
        Desenhar();
    });
    Medir("all rows are there", [&] { consulta.DataSet().FetchAll(); });
    menu.reset();
    DestruirTodosDM();
}

}

int main(int quantos, char **argumentos)
{
    if (quantos != 2) {
        std::fprintf(stderr, "Uso: %s ARQUIVO.fdb (será criado)\n", argumentos[0]);
        return 2;
    }
    try {
        TnConfigBanco config;
        config.Banco = QFile::decodeName(argumentos[1]);
        QFile::remove(config.Banco);
        TnAplicacao programa(quantos, argumentos);
        Medir("new database", [&] { nDMConexao.Conectar(config, CriarBancoDoSistema(config)); });
        MedirJanelas();
        nDMConexao.Desconectar();
    } catch (const std::exception &erro) {
        std::fprintf(stderr, "%s\n", erro.what());
        return 1;
    }
}
