// A consultation of 100,000 persons on the screen; prints each step and its milliseconds.
// Links: platform_forms
#include "medir.h"
#include "nDBGrid.h"
#include "nDMConexao.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nFrmConsulta.h"
#include <QApplication>
#include <QFile>
#include <QHeaderView>
#include <QLineEdit>
#include <QScrollBar>
#include <chrono>
#include <cstdio>

namespace {

constexpr int Linhas = 100'000;
// Start of the step being timed, shared by Comecar and Parcial.
std::chrono::steady_clock::time_point inicio;

void Comecar() { inicio = std::chrono::steady_clock::now(); }

// Prints the time since the last start, divided by vezes, and starts the clock again after
// printing, so that steps can follow one another and the output is not counted in the next.
void Parcial(const char *passo, int vezes = 1)
{
    std::printf("%s\t%.1f\n", passo, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - inicio).count() / vezes);
    std::fflush(stdout);
    Comecar();
}

/// Until everything that is due has been painted; more rows may still be on their way.
void Pintar(QWidget &janela)
{
    // Posted events go first, since they may still change the layout or contents that are then
    // painted; repaint draws at once, without waiting for the event loop.
    QCoreApplication::sendPostedEvents();
    janela.repaint();
    janela.findChild<TnDBGrid *>()->viewport()->repaint();
}

const char *const Pessoas = R"x(
Caption       = "Pessoas"
ChavePrimaria = "CODIGO"
TipoObjeto    = 2
TipoForm      = "ntfConGrid"
Ordem         = "CODIGO"
CommandText   = "select t_t.CODIGO, t_t.NOME, t_t.CPF, t_t.CIDADE, t_t.VALOR, t_t.CADASTRO, t_t.BAIXA, t_t.TIPO from PESSOA t_t order by t_t.CODIGO"
[Fields.TIPO]
NomesValores = ["Proprietário=0", "Inquilino=1", "Fiador=2"]
)x";

void CriarPessoas()
{
    for (const char *contagem : {"GEN_OPCOES", "GEN_CADASTROS"}) // each step asks whether other stations have changed options
        nDMConexao.ExecutarSQLDireto(QString("create sequence ") + contagem);
    nDMConexao.ExecutarSQLDireto(
        "create table PESSOA (CODIGO integer not null primary key, NOME varchar(60), CPF varchar(14), CIDADE varchar(40), VALOR numeric(15,2), "
        "CADASTRO date, BAIXA date, TIPO smallint)");
    // Three cycles of 7, 5 and 5 names: i = 13 gives Lúcia Araújo Gonçalves. One row in 35 begins
    // with Lúcia Araújo, 2,857 in all.
    static constexpr const char *nomes[] = {"Ana", "Bruno", "Débora", "Éverton", "Heloísa", "João", "Lúcia"},
                                *familias[] = {"Silva", "Araújo", "Conceição", "Gonçalves", "Lima"};
    nDMConexao.StartTransaction();
    TnSQLPreparado incluir = nDMConexao.Preparar("insert into PESSOA values (:A, :B, :C, :D, :E, :F, :G, :H)");
    for (int i = 1; i <= Linhas; ++i)
        incluir
            .Params({i,
                     QString("%1 %2 %3")
                         .arg(QString::fromUtf8(nomes[i % 7]), QString::fromUtf8(familias[i / 7 % 5]), QString::fromUtf8(familias[i % 5])),
                     QString("%1-%2").arg(i * 7919LL % 1'000'000'000, 9, 10, QChar(u'0')).arg(i % 100, 2, 10, QChar(u'0')),
                     QString("Cidade %1").arg(i % 400), i * 101 / 100.0, EncodeDate(2015, 1, 1) + i % 3000,
                     i % 9 ? Variant() : Variant(EncodeDate(2020, 1, 1)), i % 3})
            .Executar();
    nDMConexao.Commit();
}

struct TnMobDCPESSOA : TnDMClientDataSet {
    void AntesConfigurar(TnFormulario &form) override
    {
        // The base goes first, so that the setting below has the last word. BAIXA marks the
        // inactive rows; those with a date in it are left out of the list.
        TnDMClientDataSet::AntesConfigurar(form);
        form.Inativo.Campo = "BAIXA";
    }
};

// Times the steps with Comecar and Parcial; the order matters, since each step starts from the
// state of the screen that the one before it left.
void Medir()
{
    Comecar();
    auto consulta = CriarDMNovo<TnDMClientDataSet>("TnMobDCPESSOA");
    std::unique_ptr<TnFrmVisual> form = CriarFrm(*consulta);
    form->resize(1366, 700);
    form->show();
    form->Iniciar();
    Pintar(*form);
    Parcial("open 100000 rows, first ones shown");

    auto &grid = *form->findChild<TnDBGrid *>();
    auto &busca = *static_cast<TnFrmConsulta &>(*form).Buscas().back()->Edit;
    // Lets some rows come in outside any timed step, because the clock starts again just below.
    for (int i = 0; i < 5; ++i)
        QCoreApplication::processEvents();
    Comecar();
    busca.setText("a");
    Pintar(*form);
    Parcial("a letter of the search while rows arrive");
    for (int i = 0; i < 20; ++i) {
        grid.verticalScrollBar()->triggerAction(QAbstractSlider::SliderPageStepAdd);
        Pintar(*form);
    }
    Parcial("a page while rows arrive", 20);
    busca.clear();
    // One row in nine has a date in BAIXA and is not shown: 100,000 - 11,111 = 88,889. The search
    // had to be cleared first, or the loop would wait for rows that it holds back.
    const int visiveis = Linhas - Linhas / 9;
    while (grid.model()->rowCount() < visiveis)
        QCoreApplication::processEvents();
    Parcial("the rest of the rows");
    const QString nome = "lucia araujo";
    for (int i = 1; i <= nome.size(); ++i) {
        busca.setText(nome.left(i));
        Pintar(*form);
    }
    Parcial("a letter of the search", int(nome.size()));
    // Taken before the search is cleared, for the check at the end.
    const int achadas = grid.model()->rowCount();
    busca.clear();
    Pintar(*form);
    // Leaves the clearing and its full repaint out of the next step.
    Comecar();
    for (int i = 1; i <= 100; ++i) {
        grid.verticalScrollBar()->setValue(i * 800);
        Pintar(*form);
    }
    Parcial("a jump of the scroll bar", 100);
    for (int i = 0; i < 100; ++i) {
        consulta->nClientDataSet.Next();
        Pintar(*form);
    }
    Parcial("a row further", 100);
    grid.Ordenar(consulta->Campo("NOME"));
    Pintar(*form);
    Parcial("order by name");
    // The search should find about 2,540 rows, the 2,857 less a ninth that is inactive; the limits
    // are wide, while the count of all visible rows must be exact.
    if (achadas < 1000 || achadas > 5000 || consulta->nClientDataSet.RecordCount() != visiveis)
        throw Exception(QString("Resultado errado: %1 achadas, %2 visíveis").arg(achadas).arg(consulta->nClientDataSet.RecordCount()));
}

}

int main(int quantos, char **argumentos)
{
    QApplication programa(quantos, argumentos);
    Estilo::Aplicar(programa);
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBanco(config));
        CriarPessoas();
        // Registered before Medir, which asks for the module by this name, and withdrawn once
        // Medir has destroyed its form and module.
        nRegisterClass({"TnMobDCPESSOA", TnDeclaracao::Ler("TnMobDCPESSOA", Pessoas),
                        [] { return std::unique_ptr<TnDM>(std::make_unique<TnMobDCPESSOA>()); }});
        Medir();
        nUnRegisterClass("TnMobDCPESSOA");
    });
}
