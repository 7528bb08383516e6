#include "nPessoaNoForm.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nDialogosQt.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nSelecao.h"
#include <QTimer>

namespace {

class EmpresaPeloTeclado : public PessoaNoForm {
protected:
    /// Each step is a text with "\r" for Enter, or a key in "<>". The next one comes also while a dialog waits.
    static void Fazer(QWidget &form, const QStringList &passos)
    {
        bool acabou = false;
        QStringList teclas;
        for (const QString &passo : passos)
            teclas << (passo.startsWith(u'<') ? QStringList{passo} : passo.split("", Qt::SkipEmptyParts));
        std::function<void()> proxima = [&] {
            if (teclas.isEmpty()) {
                QWidget *dialogo = QApplication::activeModalWidget();
                EXPECT_EQ(dialogo, nullptr) << "a dialog still waits";
                if (dialogo)
                    QCoreApplication::exit(); // ends its loop
                acabou = true;
                return;
            }
            QTimer::singleShot(10, &form, proxima);
            QWidget *janela = QApplication::activeModalWidget() ? QApplication::activeModalWidget() : &form;
            if (!QApplication::focusWidget() || QApplication::focusWidget()->window() != janela)
                return janela->activateWindow(); // as a window manager would
            const QString tecla = teclas.takeFirst();
            if (tecla.size() > 1) {
                const QKeyCombination combinacao = QKeySequence(tecla.mid(1).chopped(1))[0];
                QTest::keyClick(QApplication::focusWidget(), combinacao.key(), combinacao.keyboardModifiers());
            } else {
                QTest::keyClick(QApplication::focusWidget(), tecla[0].toLatin1());
            }
        };
        QTimer::singleShot(0, proxima);
        ASSERT_TRUE(QTest::qWaitFor([&] { return acabou; }, 40'000));
    }
};

}

TEST_F(EmpresaPeloTeclado, FromAnEmptyDatabaseToHeadOfficeAndBranch)
{
    char nome[] = "teste", *argumentos[] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa(quantos, argumentos);
    InstalarDialogos();
    Programa().Produto = 0;
    AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
    const auto empresas = ExigirDMNovo("TnZovDMEmpresa");
    const auto form = Mostrar<TnFrmVisual>(*empresas);

    const QString ateOInicio(11, u'\r'), doInicioAoCNPJ = "01022024\r\rCN\r";
    const QString doCNPJAoFim = "\r9999\r9999999\r\r\rJ\r4220" + QString(14, u'\r') + "1\r1", dataDoHistorico = "01022024\r\r";
    Fazer(*form,
          {"Aurora Ltda", "<Ctrl+S>", "<Alt+1>", "<Ctrl+N>", "\r\rAurora Comercial Ltda\r\r\r89010000\r",
           // The kind of street and the municipality are registered on the way.
           "<Shift+F4>", "Rua\rR\r", "\rXV de Novembro\r10\r\rCentro\r\rSC\r", "<Shift+F4>", "SC\r\rBlumenau\r\r\r\r\r\r\r\r89000000\r\r0",
           "<Ctrl+S>", ateOInicio, doInicioAoCNPJ, "11222333000181\r", doCNPJAoFim, "<Ctrl+S>", dataDoHistorico});
    // The branch finds both by their names, and is warned of the head office's number.
    Fazer(*form,
          {"<Ctrl+N>", "\r\rAurora Comercial Ltda\r\r\r\rrua\rSete\r7\r\r\r\rSC\rblum", ateOInicio, doInicioAoCNPJ, "11222333000181\r",
           "\r", "<Shift+Return>", "11222333000262\r", doCNPJAoFim, "<Ctrl+S>", dataDoHistorico});
    EXPECT_EQ(
        Valor(
            "select list(CODIGOESTAB || ' ' || APELIDOESTAB || ' ' || INSCRFEDERAL || ' ' || DATAHISTORICO, '; ') "
            "from (select E.*, H.DATAHISTORICO from ESTAB E join ESTABHISTORICO H using (CODIGOEMPRESA, CODIGOESTAB) order by E.CODIGOESTAB)"),
        "1 Matriz 11.222.333/0001-81 2024-02-01; 2 Filial 2 11.222.333/0002-62 2024-02-01");
    {
        TnRespostas semArquivo{""};
        Fazer(*form, {"<Shift+F6>"}); // its button has no room on the bar
        EXPECT_EQ(semArquivo.Perguntas, QStringList{"Selecionar Arquivo REGIN Origem dos dados"});
    }
    SetInterlocutor(nullptr);
}

TEST_F(EmpresaPeloTeclado, AccountantPartnerClosingAndARequestByCPF)
{
    char nome[] = "teste", *argumentos[] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa(quantos, argumentos);
    Programa().Produto = 0;
    AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
    CriarEmpresa();
    Executar("update ESTAB set CODIGOTABFERIADO = 1, TIPOREGIST = 5");
    nDMConexao.CodigoUsuario = int(Valor("select max(CODIGOUSUARIO) from USUARIO").AsInteger());
    Selecao().SetParam("CodigoEmpresa", 1);
    TnRespostas respostas;
    const auto usar = [](const char *classe, const QStringList &passos) {
        const auto modulo = ExigirDMNovo(classe);
        const auto form = Mostrar<TnFrmVisual>(*modulo);
        Fazer(*form, passos);
    };
    usar("TnZovDMContador", {"Bia\r\r52998224725\r", "<Ctrl+S>"});
    usar("TnZovDMEmpresa", {"<Alt+2>", "<Ctrl+N>", "Ana\r\r52998224725\r", "<Ctrl+S>"});
    usar("TnZovDPBaixarEstab", {"\r\r", "<F9>", "<End>", "10052024\r", "<F4>"});
    usar("TnZovDPConsultaLGPD", {"52998224725\r", "<F9>"});
    EXPECT_EQ(Valor("select INSCRFEDERAL from CONTADOR"), "529.982.247-25");
    EXPECT_EQ(Valor("select NOMESOCIO from SOCIO"), "Ana");
    EXPECT_EQ(Valor("select DATAENCERATIV from ESTAB"), EncodeDate(2024, 5, 10));
    EXPECT_EQ(Valor("select max(TIPOACAO) from HISTORICODADOPESSOAL"), 1);
    Selecao().LimparSelecao();
}
