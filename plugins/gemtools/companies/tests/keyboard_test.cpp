/*
 * Drives registry forms with key presses alone and then reads the database with SQL to see what
 * was stored. The fixture breaks a script into single keys and feeds them from a timer, so typing
 * goes on inside a modal dialog too. The long test builds one state step by step: company, branch,
 * partner, accountant, events, and last a request by CPF. Each part needs the rows left by those
 * before it, so the order of the scripts matters. The scripts also depend on the order of the
 * fields in the forms.
 */
#include "nPessoaNoForm.h"
#include "nAplicacaoDeTeste.h"
#include "nDBGrid.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nDialogosQt.h"
#include "nImpressao.h"
#include "nPrograma.h"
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
        // "10\r" becomes the three keys "1", "0" and Enter, while "<Ctrl+S>" stays whole. A text
        // step therefore can't begin with "<".
        for (const QString &passo : passos)
            teclas << (passo.startsWith(u'<') ? QStringList{passo} : passo.split("", Qt::SkipEmptyParts));
        // A std::function, because the lambda must name itself to schedule its next run.
        std::function<void()> proxima = [&] {
            if (teclas.isEmpty()) {
                QWidget *dialogo = QApplication::activeModalWidget();
                EXPECT_EQ(dialogo, nullptr) << "a dialog still waits";
                if (dialogo)
                    QCoreApplication::exit(); // ends its loop
                acabou = true;
                return;
            }
            // Scheduled before the key is sent: a key that opens a modal dialog returns only when
            // the dialog closes, and this timer then fires in the dialog's own loop. With the form
            // as context, the timer dies with it.
            QTimer::singleShot(10, &form, proxima);
            QWidget *janela = QApplication::activeModalWidget() ? QApplication::activeModalWidget() : &form;
            // No key has been taken yet, so a wrong focus loses nothing: the same key is tried
            // again 10 ms later.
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
        // A timeout leaves only Fazer, not the calling test, which goes on to its next statement.
        ASSERT_TRUE(QTest::qWaitFor([&] { return acabou; }, 40'000));
    }
};

}

TEST_F(EmpresaPeloTeclado, FromAnEmptyDatabaseToACompanyWithABranchAndARequestByCPF)
{
    AplicacaoDeTeste programa;
    InstalarDialogos();
    Programa().Produto = 0;
    AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
    const auto empresas = ExigirDMNovo("TnZovDMEmpresa");
    const auto form = Mostrar<TnFrmVisual>(*empresas);

    // The runs of Enter follow the order of the fields, so a field added to or removed from the
    // form changes these counts. Head office and branch share these pieces.
    const QString ateOInicio(11, u'\r'), doInicioAoCNPJ = "01022024\r\rCN\r";
    const QString doCNPJAoFim = "\r9999\r9999999\r\r\rJ\r4220" + QString(14, u'\r') + "1\r1", dataDoHistorico = "01022024\r\r";
    Fazer(*form,
          {"Aurora Ltda", "<Ctrl+S>", "<Alt+1>", "<Ctrl+N>", "\r\rAurora Comercial Ltda\r\r\r89010000\r",
           // The kind of street and the municipality are registered on the way.
           "<Shift+F4>", "Viela\rVL\r", "\rXV de Novembro\r10\r\rCentro\r\rSC\r", "<Shift+F4>", "SC\r\rBlumenau\r\r\r\r\r\r\r\r89000000\r\r0",
           "<Ctrl+S>", ateOInicio, doInicioAoCNPJ, "11222333000181\r", doCNPJAoFim, "<Ctrl+S>", dataDoHistorico});
    // The branch finds both by their names, and is warned of the head office's number.
    Fazer(*form,
          {"<Ctrl+N>", "\r\rAurora Comercial Ltda\r\r\r\rrua\rSete\r7\r\r\r\rSC\rblum", ateOInicio, doInicioAoCNPJ, "11222333000181\r",
           "\r", "<Shift+Return>", "11222333000262\r", doCNPJAoFim, "<Ctrl+S>", dataDoHistorico});
    // The CNPJ is typed as bare digits and stored with its punctuation: 11222333000262 becomes
    // 11.222.333/0002-62. The join would repeat an establishment that had two history rows, so
    // this also proves one each.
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

    // The accountant is registered on the way, from the general configuration.
    nDMConexao.CodigoUsuario = int(Valor("select max(CODIGOUSUARIO) from USUARIO").AsInteger());
    Fazer(*form, {"<Alt+2>", "<Ctrl+N>", "Ana\r\r52998224725" + QString(20, u'\r') + "ana@aurora.test", "<Ctrl+S>"});
    // The first Ctrl+S saves the accountant opened with Shift+F4, the second the configuration
    // that now refers to her.
    Fazer(*form, {"<Alt+3>", "<Ctrl+N>", "<Shift+F4>", "Bia\r\r11144477735\r", "<Ctrl+S>", "\r1\r1\r", "<Ctrl+S>", "01022024\r\r"});
    EXPECT_EQ(
        Valor(
            "select NOMECONT || ' ' || NOMESOCIO || ' ' || DATAHISTORICO from CFGEMPRESAGEM join CONTADOR on CODIGOCONT = CONTADORRESPCNPJ "
            "join SOCIO S on S.CODIGOSOCIO = SOCIORESPCNPJ join ESTABHISTORICOSOC H on H.CODIGOSOCIO = S.CODIGOSOCIO"),
        "Bia Ana 2024-02-01");

    // The date is that of the branch, but the count takes in the whole event table.
    const auto situacao = [] {
        return Valor("select DATAENCERATIV || ' ' || (select count(*) from HISTORICOEMPRESA) from ESTAB where CODIGOESTAB = 2").AsString();
    };
    Fazer(*form, {"<F8>", "<F9>", "<Down>", "<End>", "10052024\r", "<Ctrl+S>", "<Escape>"});
    EXPECT_EQ(situacao(), "2024-05-10 1");
    Fazer(*form, {"<Alt+4>", "<Alt+I>", "<Home>"});
    const auto *eventos = dynamic_cast<TnDBGrid *>(ComFoco());
    ASSERT_TRUE(eventos);
    EXPECT_EQ((*eventos->DataSet())["DATAEVENTO"].AsDateTime(), EncodeDate(2024, 5, 10));
    Fazer(*form, {"<F8>", "<F9>", "<Down>", "<Ctrl+Del>", "<F4>", "<Escape>"});
    // With its only event deleted the branch goes back to 2100-12-31, not to null, which would
    // make the whole concatenation null.
    EXPECT_EQ(situacao(), "2100-12-31 0");

    Selecao().SetParam("CodigoEmpresa", 1);
    const TnRelatoriosMostrados relatorios;
    const auto consulta = ExigirDMNovo("TnZovDPConsultaLGPD");
    const auto pedido = Mostrar<TnFrmVisual>(*consulta);
    Fazer(*pedido, {"52998224725\r", "<F9>", " ", "<Ctrl+M>", "<Down>", "<Down>", "<Down>", "\r", "s"});
    EXPECT_EQ(Valor("select EMAIL from SOCIO"), "ANONIMIZADO");
    EXPECT_EQ(relatorios.Relatorios.size(), 1u);
    // The selection and the interlocutor are set through global functions and would outlast this
    // test.
    Selecao().LimparSelecao();
    SetInterlocutor(nullptr);
}

TEST_F(EmpresaPeloTeclado, AnISSSystemGetsAVersionAFieldAndItsValue)
{
    // The values go before the fields and versions that their codes refer to. SISTEMAISS keeps its
    // rows, but the inner joins at the end show only a system that has a value.
    for (const char *tabela : {"CAMPOVALORESISS", "CAMPOVERSAOISS", "CAMPOISS", "VERSAOISS"})
        Executar(QString("delete from ") + tabela); // those that come with the database
    AplicacaoDeTeste programa;
    Programa().Produto = 0;
    AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
    CriarINIProduto().Gravar("Config", "UsoInterno", "1");
    TnRespostas respostas;
    const auto sistemas = ExigirDMNovo("TnZovDMSistemaISS");
    const auto form = Mostrar<TnFrmVisual>(*sistemas);
    Fazer(*form,
          {"<Ctrl+N>", "Cidade\r", "v1", "<Ctrl+S>", "<Alt+C>", "<Ctrl+N>", "\rObra\rObra\rA obra\rCom\r2\r", "<Ctrl+S>", "<Alt+L>",
           "<Ctrl+N>", "1\rUm\rT\r", "<Ctrl+S>"});
    // Written to the product's settings above, so it has to be taken out again for later tests.
    CriarINIProduto().Apagar("Config", "UsoInterno");
    EXPECT_EQ(Valor("select S.DESCRISAO || ' ' || NOME || ' ' || VALOR from CAMPOVALORESISS join CAMPOISS using (CODIGOCAMPO) "
                    "join VERSAOISS using (CODIGOVERSAO) join SISTEMAISS S using (CODIGOSISTEMA)"),
              "Cidade Obra 1");
}
