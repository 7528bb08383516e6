// What a person waits for at the screen: the first start, the start, a registry. Prints each step and its milliseconds.
// Links: platform_forms
// Opens: platform_browser
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMClientDataSet.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nNavegador.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nVisaoNavegador.h"
#include <QDir>

namespace {

// ID is one of the 30 fields, so the loop in MedirJanelas adds C1 to C29.
constexpr int Modulos = 500, Campos = 30;

// Writes the declaration of one module as TOML. The separator carries the prefix, so ID and C1
// become "t_t.ID, t_t.C1". Module 27 gets the category "3 Cadastros\7 Grupo 7", from 27 % 8 and 27
// % 20; the single quotes keep TOML from reading the backslash as an escape.
QString Declaracao(int numero, const QStringList &colunas)
{
    QString toml =
        QString("Caption = \"Registro %1\"\nChavePrimaria = \"ID\"\nCommandText = \"select t_t.%2 from FICHA t_t order by t_t.ID\"\n"
                "[[Menus]]\nCategory = '%3 Cadastros\\%4 Grupo %4'\nCaption = \"Registro %1\"\nModulo = \"realtymenu\"\n")
            .arg(numero)
            .arg(colunas.join(", t_t."))
            .arg(numero % 8)
            .arg(numero % 20);
    for (const QString &coluna : colunas)
        toml += QString("[Fields.%1]\nDisplayLabel = \"Campo %1\"\nHint = \"Informe o campo\"\n").arg(coluna);
    return toml;
}

// Handles the events that are waiting, so that painting counts in the step being timed.
void Desenhar() { QApplication::processEvents(); }

// Closes the form that it has just opened, so that a second call opens it anew.
void AbrirEFechar(TnFrmMenuMirvane &menu, const QString &classe)
{
    ShowForm(ExigirDM(classe));
    Desenhar();
    menu.FecharForm(*menu.FormAtivo());
}

/// Until what is in it has run.
void AbrirPaginaWeb()
{
    // Declared before the page, and so destroyed after it.
    TnNavegador navegador;
    bool pronta = false;
    // Set before Mostrar, so that the script's notice can't come too early.
    navegador.AoNotificar = [&](const QString &) { pronta = true; };
    const std::unique_ptr<QWidget> pagina(CriarVisaoNavegador(navegador));
    pagina->show();
    navegador.Mostrar("<p>Ficha</p><script>external.Notificar('pronta')</script>");
    // Sleeps between events instead of spinning. Only the notice ends the loop.
    while (!pronta)
        QApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

void MedirJanelas()
{
    QStringList colunas{"ID"}, tipos{"ID integer not null primary key"};
    for (int i = 1; i < Campos; ++i) {
        colunas << QString("C%1").arg(i);
        // C1 is a text, C2 a number and C3 a date, and so on in turn. All the modules read this
        // one table.
        tipos << colunas.last() + (i % 3 == 0 ? " date" : i % 3 == 1 ? " varchar(60)" : " numeric(15,2)");
    }
    nDMConexao.ExecutarSQLDireto(QString("create table FICHA(%1)").arg(tipos.join(u',')));

    // Lives outside the lambda because the later steps open their forms in it.
    std::unique_ptr<TnFrmMenuMirvane> menu;
    Medir("start with all plug-ins and 500 declared modules", [&] {
        for (const QFileInfo &pacote : QDir(PegarDiretorioArqProg() + "../plugins").entryInfoList({"*.so"}))
            AbrirPacote(pacote.baseName());
        for (int i = 0; i < Modulos; ++i) {
            const QString nome = QString("TnMobDM%1").arg(i);
            nRegisterClass({nome, TnDeclaracao::Ler(nome, Declaracao(i, colunas)),
                            [] { return std::unique_ptr<TnDM>(std::make_unique<TnDMClientDataSet>()); }});
        }
        menu = std::make_unique<TnFrmMenuMirvane>();
        menu->FormCreate();
        menu->show();
        Desenhar();
        menu->FormActivate();
        Desenhar();
    });
    Medir("registry of 30 fields, first time", [&] { AbrirEFechar(*menu, "TnMobDM1"); });
    Desenhar();
    Medir("registry of 30 fields, again", [&] { AbrirEFechar(*menu, "TnMobDM1"); });
    Medir("page of the web, first time", AbrirPaginaWeb);
    Medir("page of the web, again", AbrirPaginaWeb);
    // The windows go before the data modules that they show.
    menu.reset();
    DestruirTodosDM();
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        // Qt needs its application object before the first widget and until the last one is gone,
        // so it is made ahead of MedirJanelas.
        TnAplicacao programa(quantos, argumentos);
        Medir("new database", [&] { nDMConexao.Conectar(config, CriarBancoDoSistema(config)); });
        MedirJanelas();
    });
}
