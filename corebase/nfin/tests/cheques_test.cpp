#include "nDialogos.h"
#include "nAplicacaoDeTeste.h"
#include "nFinanceiroDeTeste.h"
#include "nFprDPTransacaoCheque_U.h"
#include "nFprFuncoes_U.h"
#include <QApplication>
#include <QTest>
#include <QTimer>
#include <QWidget>

using namespace nFprEntidadeTransacao;
using namespace nFprFuncoes_U;
using namespace nFprTipos;
using nFprDPTransacaoCheque_U::TnFprDPTransacaoCheque;

namespace {

/// Keys cheques, each a number and a value, and presses "Gravar".
struct TnCaixeiro : TnRespostas {
    // Set before the window is opened; an empty list presses "Gravar" with no cheque keyed.
    std::vector<std::pair<QString, double>> Cheques;
    // Message of the exception that refused the cheques, empty when they were accepted. ShowModal
    // clears it at the start, so one object can serve several openings.
    QString Recusa;

    // Runs in place of the modal window, so the whole dialogue is over when it returns. The result
    // is true when the cheques were accepted, as if the user had closed the window by saving.
    bool ShowModal(TnDM &modulo) override
    {
        auto &janela = dynamic_cast<TnFprDPTransacaoCheque &>(modulo);
        Recusa.clear();
        // A cheque that is half keyed must make the window ask before it closes. Once the row is
        // cancelled, a question is acceptable only if other cheques are still listed, as on the
        // second opening with opAtualizar.
        janela.nClientDataSet.Append();
        janela.nClientDataSet["NUMEROCHEQUE"] = "1";
        EXPECT_FALSE(janela.PerguntaAoSair().isEmpty());
        janela.nClientDataSet.Cancel();
        EXPECT_TRUE(janela.PerguntaAoSair().isEmpty() || !janela.nClientDataSet.IsEmpty()) << "the only cheque was given up";
        try {
            for (const auto &[numero, valor] : Cheques) {
                janela.nClientDataSet.Append();
                janela.nClientDataSet["NUMEROCHEQUE"] = numero;
                janela.nClientDataSet["VALOR"] = valor;
            }
            // A refusal arrives as an exception. It is caught here so that the test can compare
            // its text instead of being aborted by it.
            janela.GravarPeloUsuario();
        } catch (const Exception &erro) {
            Recusa = erro.Message();
        }
        return Recusa.isEmpty();
    }
};

class Cheques : public Financeiro {
protected:
    void SetUp() override
    {
        Financeiro::SetUp();
        AbrirModulos();
    }
    // Reads the first destination line of the shared transaction, so that line must exist already.
    // The second date is 30 days after 5 March 2024, which is the 04/04/2024 expected in
    // DATAPREVISAO.
    void Abrir(TnOperacaoFecharCheque operacao = opValidar) const
    {
        AbrirCheques(tcDestino, Dia, Dia + 30, Transacao->Destino[0].TipoMovimento, 7, operacao,
                     "Notas/Parcelas; 5/1 - 5/2;Valor Total R$;100,00");
    }
    // Ordered by cheque code, so rows come in the order of their numbering and not by
    // NUMEROCHEQUE.
    static std::string Gravados()
    {
        return Linhas(
            "select NUMEROCHEQUE, VALOR, CODIGOBANCO, CODIGOAGENCIABANC, NRCONTABANC, TIPOCHEQUE, STATUSCHEQUE, DATAPREVISAO, NOMINAL "
            "from FPRCHEQUE order by CODIGOCHEQUE");
    }
};

}

TEST_F(Cheques, OwnChequesAddUpToTheirLineAndNoLeafIsUsedTwice)
{
    // Uses up number 9 of bank account 3, which the last case below then tries to issue again.
    Executar("insert into FPRCHEQUE (CODIGOESCRIT, CODIGOCHEQUE, CODIGOCONTABANC, NUMEROCHEQUE) values (1, 1, 3, '9')");
    TTransacao &t = TTransacao::GetInstance();
    Montar(t, Obra, -100);
    TnCaixeiro caixeiro;
    // The rows are chosen so that the intended check is the one that answers: 50 + 50 reaches the
    // 100 of the line, so what remains to refuse is the repeated number, and likewise 100 for
    // number 9. An empty list passes without a message.
    const std::pair<decltype(caixeiro.Cheques), const char *> casos[] = {
        {{}, ""},
        {{{"", 100}}, "Informe o campo \"Número\" do cheque."},
        {{{"10", 0}}, "O valor do cheque deve ser maior que zero."},
        {{{"10", 99.99}}, "Os cheques somam R$ 99,99, mas o valor do lançamento é R$ 100,00."},
        {{{"10", 50}, {"10", 50}}, "O cheque 10 foi informado mais de uma vez."},
        {{{"9", 100}}, "O cheque 9 desta conta já foi emitido."},
    };
    for (const auto &[cheques, recusa] : casos) {
        caixeiro.Cheques = cheques;
        Abrir();
        EXPECT_EQ(caixeiro.Recusa.toStdString(), recusa);
        // Neither a refusal nor an empty list may leave cheques in the transaction.
        EXPECT_TRUE(t.Destino[0].Cheque.empty());
    }
    Executar("delete from FPRCHEQUE");
    caixeiro.Cheques = {{"10", 100}};
    Abrir();
    // With opAtualizar the new cheque joins the one accepted before, and the line grows to 100 +
    // 20 = 120.
    caixeiro.Cheques = {{"11", 20}};
    Abrir(opAtualizar);
    EXPECT_EQ(t.Destino[0].ValorConta, 120);
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    // Comes through a second connection after number 11 was accepted in the window, so the clash
    // can be found only when the transaction is saved.
    colega.ExecutarSQLDireto("insert into FPRCHEQUE (CODIGOESCRIT, CODIGOCHEQUE, CODIGOCONTABANC, NUMEROCHEQUE) values (1, 1, 3, '11')");
    t.Salvar();
    EXPECT_FALSE(t.OperacaoSucesso) << "another station has used the leaf meanwhile";
    // The colleague's row is the first one, and the same transaction object is saved again once
    // that cheque is cancelled.
    EXPECT_EQ(Gravados().substr(0, 3), "11 ");
    colega.ExecutarSQLDireto("update FPRCHEQUE set SITUACAO = 3"); // cancelled
    t.Salvar();
    EXPECT_TRUE(Gravados().ends_with("|10 100 1 5 1234 1 6 04/04/2024 Ana|11 20 1 5 1234 1 6 04/04/2024 Ana")) << Gravados();
}

TEST_F(Cheques, ReceivedChequesAreKeyedWithoutAMouse)
{
    AplicacaoDeTeste programa;
    TTransacao &t = TTransacao::GetInstance();
    Montar(t, Aluguel, 100);
    // Waits for a focused widget before typing, and processes events afterwards so that a focus
    // change caused by this key is done before the next one.
    const auto tecla = [](Qt::Key tecla) {
        ASSERT_TRUE(QTest::qWaitFor([] { return QApplication::focusWidget() != nullptr; }));
        QTest::keyClick(QApplication::focusWidget(), tecla);
        QCoreApplication::processEvents();
    };
    bool fechou = false;
    // Abrir blocks in the modal loop, so the typing is queued beforehand and runs inside that
    // loop. The captured locals are still alive then.
    QTimer::singleShot(0, [&] {
        TnRespostas respostas{"Não"};
        QWidget *janela = QApplication::activeModalWidget();
        janela->activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(janela));
        const auto digitar = [&](const char *teclas) {
            // Digits have the same codes in ASCII and in Qt::Key, so they are cast directly; the
            // carriage return needs its own mapping.
            for (const char *letra = teclas; *letra; ++letra)
                tecla(*letra == '\r' ? Qt::Key_Return : Qt::Key(*letra));
        };
        const auto gravar = [] {
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_S, Qt::ControlModifier); // in the cell of a code F4 searches
            QCoreApplication::processEvents();
        };
        // The first string keys number, value, bank, branch and account. The second accepts what
        // is offered after the number, so its value becomes 100 - 60 = 40, and its bank stays
        // blank for the refusal below.
        for (const char *cheque : {"850\r60\r1\r5\r777\r", "851\r\r\r\r"}) { // the second is offered what is missing
            tecla(Qt::Key_Insert);
            digitar(cheque);
        }
        gravar();
        EXPECT_EQ(respostas.Perguntas.join(u'\n').toStdString(), "Informe o campo \"Banco\" do cheque.");
        digitar("1\r"); // the cursor is in what is missing
        gravar();
        // The count stays at 1 because the second attempt raises no further message.
        EXPECT_EQ(respostas.Perguntas.size(), 1);
        // Noted before close(), which would hide the window anyway. The close ends the modal loop
        // even when saving failed, so the test fails instead of hanging.
        fechou = !janela->isVisible();
        janela->close();
    });
    Abrir();
    EXPECT_TRUE(fechou);
    t.Salvar();
    // Received cheques are made out to the office, while the issued ones in the test above name
    // Ana. Cheque 851 has the bank typed late, no branch and an empty account number.
    EXPECT_EQ(Gravados(), "850 60 1 5 777 2 1 04/04/2024 Imobiliária Sol|851 40 1 -  2 1 04/04/2024 Imobiliária Sol");
}
