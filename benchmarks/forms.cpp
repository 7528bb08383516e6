// A registry of 30 fields is opened, walked and typed into; prints each step and its milliseconds.
// Links: platform_forms
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMClientDataSet.h"
#include "nDMConexao.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFrmCadastro.h"
#include "nFraControle.h"
#include <QApplication>
#include <QFile>
#include <chrono>
#include <cstdio>

namespace {

// Shared by Comecar, which sets it, and Parcial, which reads it and sets it again.
std::chrono::steady_clock::time_point inicio;

void Comecar() { inicio = std::chrono::steady_clock::now(); }

// Handles the waiting events before it reads the clock, so painting belongs to the step. The time
// is divided by vezes, which gives the mean of one repetition.
void Parcial(const char *passo, int vezes = 1)
{
    QCoreApplication::processEvents(); // until it is on the screen
    std::printf("%s\t%.1f\n", passo, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - inicio).count() / vezes);
    std::fflush(stdout);
    Comecar();
}

/// Texts, numbers, dates, choices and a link in turns, in three groups.
void CriarCadastro()
{
    // The six kinds of field, each a column type and the lines it adds to the declaration; the
    // last one takes its text from the module TnMobDMTPIMOVEL, registered below.
    const struct {
        const char *tipo, *propriedades;
    } campos[] = {
        {"varchar(60)", ""},
        {"integer", ""},
        {"numeric(15,2)", ""},
        {"date", ""},
        {"smallint", "NomesValores = ['Sim=1', 'Não=0']\n"},
        {"integer",
         "LinkLookupDataSetNome = 'TnMobDMTPIMOVEL'\nLinkLookupKeyFields = 'CODIGOTPIMOVEL'\nLinkLookupResultField = 'DSTPIMOVEL'\n"}};
    QString colunas, lista, declarados;
    // 29 fields and the ID make 30. The remainder picks the kind, so CAMPO6 is a text and CAMPO5
    // the link; Medir and the inserts below count on both. One loop builds the columns, the select
    // list and the declarations, which keeps the three in step.
    for (int i = 1; i < 30; ++i) {
        const auto &campo = campos[i % std::size(campos)];
        colunas += QString(", CAMPO%1 %2").arg(i).arg(QString::fromUtf8(campo.tipo));
        lista += QString(", t_t.CAMPO%1").arg(i);
        // Fields 10 and 20 open a new group, which with the fields before them makes three.
        declarados += QString("[Fields.CAMPO%1]\nDisplayLabel = 'Campo %1'\n%2%3")
                          .arg(i)
                          .arg(QString::fromUtf8(campo.propriedades), i % 10 == 0 ? "CaptionSeparador = 'Grupo'\n" : QString());
    }
    nDMConexao.ExecutarSQLDireto(QString("create table FICHA (ID integer not null primary key%1)").arg(colunas));
    // The row to which CAMPO5 = 1 of every record leads.
    nDMConexao.ExecutarSQLDireto("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Casa')");
    // Medir takes 50 steps forward from the first row and has to arrive on row 51, so there must
    // be more than 50.
    for (int i = 1; i <= 100; ++i)
        nDMConexao.ExecutarSQLDireto("insert into FICHA (ID, CAMPO5, CAMPO6) values (?, 1, 'Nome')", {i});
    const auto registrar = [](const QString &nome, const QString &toml) {
        nRegisterClass({nome, TnDeclaracao::Ler(nome, toml), FabricarDM<TnDMClientDataSet>});
    };
    registrar("TnMobDMTPIMOVEL",
              "ChavePrimaria = 'CODIGOTPIMOVEL'\nCommandText = 'select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL from TPIMOVEL t_t'");
    // The field sections come last in the text: in TOML a key after a section heading belongs to
    // that section, so Caption or CommandText would no longer be the module's own.
    registrar("TnMobDMFICHA",
              QString("Caption = 'Fichas'\nChavePrimaria = 'ID'\nCommandText = 'select t_t.ID%1 from FICHA t_t order by t_t.ID'\n%2")
                  .arg(lista, declarados));
}

// Shows the form and lets it paint before returning. The form works on modulo, so callers declare
// the module first and it is destroyed last.
std::unique_ptr<TnFrmVisual> Abrir(TnDM &modulo)
{
    std::unique_ptr<TnFrmVisual> form = CriarFrm(modulo);
    form->resize(1366, 700);
    form->Iniciar();
    form->show();
    QCoreApplication::processEvents();
    return form;
}

void Medir()
{
    constexpr int Vezes = 10;
    // The block ends the first form and module before the repeated opening starts, and the Comecar
    // behind it keeps their destruction out of the next step.
    Comecar();
    {
        const auto modulo = CriarDMNovo("TnMobDMFICHA");
        const auto form = Abrir(*modulo);
        Parcial("open a registry of 30 fields, first time");
    }
    Comecar();
    for (int i = 0; i < Vezes; ++i) {
        const auto modulo = CriarDMNovo("TnMobDMFICHA");
        // The returned form is not kept and closes at the end of this statement, so here, unlike
        // the first time, closing is part of the measurement.
        Abrir(*modulo);
    }
    Parcial("open and close it again", Vezes);

    const auto modulo = CriarDMNovo<TnDMClientDataSet>("TnMobDMFICHA");
    const auto form = Abrir(*modulo);
    TnClientDataSet &dados = modulo->nClientDataSet;
    Comecar();
    // Events are handled after each row; otherwise the form could put off its painting and 50
    // moves would cost one.
    for (int i = 0; i < 50; ++i) {
        dados.Next();
        QCoreApplication::processEvents();
    }
    Parcial("go to the next row", 50);
    // The cast is not checked at run time: it holds only as long as CriarFrm makes a
    // TnFrmCadScrollBox for this kind of module.
    TnFraControle *nome = static_cast<TnFrmCadScrollBox &>(*form).PegarFraControl(dados["CAMPO6"]);
    for (int i = 0; i < 50; ++i) {
        nome->SetAsString(QString("Nome %1").arg(i));
        QCoreApplication::processEvents();
    }
    Parcial("type into a field", 50);
    // The last text typed must have reached the field without a Post, and 50 steps from row 1 must
    // have ended on row 51. This shows that form and data were really connected while the clock
    // ran.
    if (dados["CAMPO6"].AsString() != "Nome 49" || dados.RecNo() != 51)
        throw Exception("O formulário não seguiu os dados.");
}

}

int main(int quantos, char **argumentos)
{
    // Qt needs the application object before any widget exists, hence a QApplication here, ahead
    // of style and forms.
    QApplication programa(quantos, argumentos);
    Estilo::Aplicar(programa);
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        // Creates the table and registers both modules, without which Medir could not ask for
        // TnMobDMFICHA by name.
        CriarCadastro();
        Medir();
    });
}
