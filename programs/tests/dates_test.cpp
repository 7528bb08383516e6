/*
 * Checks which year, and where needed which month, a date gets when it is typed without them. Each
 * case fixes today's date, opens a window, puts a date in the field, types by keyboard and
 * compares what the field then holds. Conferir takes care of the clock, the window and the row,
 * and Digitar does the typing. The test works through tables of cases, first with the packages of
 * one product and then with those of another, changing the chosen period between them because the
 * expected years depend on it.
 */
#include "nDMPowerParam.h"
#include "nDMSelecao.h"
#include "nLivrosNaTela.h"
#include "nPrograma.h"
#include <QTabWidget>

namespace {

/// Somebody types days without their year into windows of both programs.
class Dates : public LivrosNaTela {
protected:
    void TearDown() override
    {
        // The fixed clock and the displayer outlive a test, so they are taken back before the base
        // class cleans up.
        FixarRelogio({});
        SetMostrador({});
        LivrosNaTela::TearDown();
    }

    /// Where a date is typed, and what has to be there before.
    struct TnLugar {
        // Empty for the selection that F8 opens, which Conferir treats apart because it isn't made
        // by ExigirDM.
        const char *Modulo;
        QStringList Campos; ///< the second one is typed behind the first
        std::vector<std::pair<const char *, const char *>> Antes = {};
        const char *NotaDe = nullptr; ///< its document
        bool Gravada = false;         ///< the first row there is corrected
    };
    struct TnCaso {
        const char *Hoje;
        TnLugar Lugar;
        const char *Mostrada, *Digitada, *Valor; ///< parted by blanks: the fields' own, or one after the other over what stood there
    };

    static TDateTime Data(const QString &texto) { return Variant(texto).AsDateTime(); }
    // With a single field, the texts are separate tries: the field is put back to Mostrada before
    // each, so "5/1 15/3" gives two answers that don't depend on each other. With several fields,
    // they are filled once and text number i goes into field number i, so a later field sees what
    // was typed into the earlier ones. There may then be no more texts than fields.
    static QString Digitar(TnDMCampos &modulo, const TnCaso &caso)
    {
        const QStringList mostradas = QString(caso.Mostrada).split(u' ', Qt::SkipEmptyParts);
        QStringList valores;
        for (const QString &texto : QString(caso.Digitada).split(u' ')) {
            const bool outro = caso.Lugar.Campos.size() > 1;
            // Mostrada is either blank, which empties the fields, or has one date for each field.
            if (!outro || valores.isEmpty())
                for (qsizetype i = 0; i < caso.Lugar.Campos.size(); ++i)
                    modulo.Campo(caso.Lugar.Campos[i]) = mostradas.isEmpty() ? Variant() : Variant(Data(mostradas[i]));
            const QString campo = caso.Lugar.Campos[outro ? valores.size() : 0];
            modulo.EdFocusedField(campo);
            QCoreApplication::processEvents();
            // The key Tab leaves the field, so that the typed text has become a date by the time
            // it is read below.
            PessoaNoForm::Digitar(qPrintable(texto), Qt::Key_Tab);
            valores << modulo.Campo(campo).AsString();
        }
        return valores.join(u' ');
    }
    static void Conferir(const std::vector<TnCaso> &casos)
    {
        TnRespostas respostas;
        for (const TnCaso &caso : casos) {
            // A module left from the case before would keep its values and the day it was opened
            // on.
            DestruirTodosDM();
            SCOPED_TRACE(QString("%1, %2.%3: %4").arg(caso.Hoje, caso.Lugar.Modulo, caso.Lugar.Campos[0], caso.Digitada).toStdString());
            // Comes before the window is made, so that whatever is worked out on opening already
            // goes by the day of this case.
            FixarRelogio(Data(caso.Hoje));
            if (!*caso.Lugar.Modulo) {
                // The typing happens inside the displayer, while ShowSelecionar below is showing
                // the selection, and not after it has returned.
                SetMostrador([&](TnDM &selecao) {
                    const auto form = Mostrar<TnFrmVisual>(selecao);
                    EXPECT_EQ(Digitar(DMSelecao(), caso), caso.Valor);
                });
                DMSelecao().ShowSelecionar(caso.Lugar.Campos);
                continue;
            }
            // Without a condition, as the test has put in a single invoice. It has to come before
            // the module is opened, or that could have read the old date.
            if (caso.Lugar.NotaDe)
                Executar("update NOTAENTRADA set DATAEMISSAONOTA = ?", {Data(caso.Lugar.NotaDe)});
            auto *modulo = &dynamic_cast<TnDMCampos &>(ExigirDM(caso.Lugar.Modulo));
            const auto form = Mostrar<TnFrmVisual>(*modulo);
            auto *registro = dynamic_cast<TnDMClientDataSet *>(modulo);
            // If the module itself lacks the field, its details are tried in turn, and the tab
            // with the same index is brought forward so that the field can be typed into. The
            // field has to exist in one of them, because nothing else ends the search.
            for (int i = 0; registro && !modulo->Dados().FindField(caso.Lugar.Campos[0]); ++i) {
                modulo = registro->GetDetalhes(i);
                form->findChild<QTabWidget *>()->setCurrentIndex(i);
            }
            // Taken again because modulo may now be a detail, whose own row has to be edited. It
            // is null for a process, which has parameters and no rows.
            registro = dynamic_cast<TnDMClientDataSet *>(modulo);
            if (registro)
                caso.Lugar.Gravada ? registro->nClientDataSet.Edit() : registro->nClientDataSet.Append();
            // Only now is there a row to take these values, and they have to stand there before
            // the typing, since the date may be read by them.
            for (const auto &[campo, texto] : caso.Lugar.Antes)
                modulo->Campo(campo).SetText(texto);
            EXPECT_EQ(Digitar(*modulo, caso), caso.Valor);
            // The row is dropped and not stored, so the next case finds the tables as they were.
            if (registro)
                registro->nClientDataSet.Cancel();
        }
    }
};

}

TEST_F(Dates, WithoutTheirYearTheyMeanWhatTheSentenceSays)
{
    // The two invoice places differ only in the date of the document. On 28/12/2026 an instalment
    // typed as "15/5" is expected in 2027 for the invoice of 06/03/2025, but in 2026 for the one
    // of 10/05/2026, where that day comes right after the issue.
    const TnLugar vencimentoAte{"TnFprDPBaixarTitulos", {"pVencimento"}},
        vencimento{"TnIncDMNotaEntrada", {"DATAVENCIMENTOPARC"}, {}, "06/03/2025"},
        doDocumento{"TnIncDMNotaEntrada", {"DATAVENCIMENTOPARC"}, {}, "10/05/2026"}, registro{"TnIncDMNotaEntrada", {"DATAEMISSAONOTA"}},
        inicial{"TnFprDPExtrato", {"pDataInicial"}}, fluxo{"TnFprDPFluxoCaixa", {"pDataInicial"}},
        lancamento{"TnCtbDMLctoCtb", {"DATALCTOCTB"}}, f8{"", {"DataLctoCtb_MAIORIGUAL", "DataLctoCtb_MENORIGUAL"}},
        parcela{"TnFisDMDuplicataSai", {"DATAVENCIMENTO"}},
        pagamento{"TnFisDPPagarDuplicataSai", {"pDataPagamento"}, {{"pChaveDuplicataSai", "2"}}},
        duplicata{"TnFisDMDuplicataSai", {"DATALCTOFIS"}, {{"CHAVELCTOFISSAI", "3"}}};

    Selecao().SetParam("CODIGOESCRIT", 1);
    Programa().Produto = 2;
    AbrirPacotes({"realtydict", "realtydesk", "realtyparties", "realtyaddress", "paydesk", "builddesk", "salesdesk"});
    Executar("insert into ESCRITORIO (CODIGOESCRIT) values (1)");
    Executar("insert into NOTAENTRADA (CODIGOESCRIT, CODIGONOTAENT, STATUSNOTA) values (1, 1, 0)");
    // Read a row as today, place, date shown, text typed, value expected. On 28/12/2026 an invoice
    // is registered with "5/1 15/3": 5 January is a few days ahead and means 2027, while 15 March
    // stays in the year that is ending.
    Conferir({
        {"10/03/2026", vencimentoAte, "31/03/2026", "31/12", "31/12/2026"},
        {"28/12/2026", vencimento, "", "15/5 20/7", "15/05/2027 20/07/2027"},
        {"28/12/2026", doDocumento, "", "15/5", "15/05/2026"},
        {"12/05/2026", doDocumento, "", "10/4", "10/04/2027"}, // the last of eleven instalments
        {"28/12/2026", vencimento, "10/05/2028", "15/5", "15/05/2028"},
        {"28/12/2026", vencimento, "10/01/2027", "10/7", "10/07/2027"}, // put off
        {"28/12/2026", registro, "", "5/1 15/3", "05/01/2027 15/03/2026"},
        {"28/12/2026", registro, "10/08/2026", "25", "25/08/2026"},
        {"05/01/2027", registro, "01/01/2026", "1/1", "01/01/2027"},
        {"28/12/2026", inicial, "01/01/2026", "1/12 1/1", "01/12/2026 01/01/2026"},
        {"15/06/2026", fluxo, "01/06/2026", "1/7", "01/07/2026"},
        {"05/01/2027", inicial, "01/01/2027", "1/12 1/10", "01/12/2026 01/10/2026"},
        {"05/02/2027", inicial, "01/12/2026", "1/1", "01/01/2027"}, // it shows what was asked for the last time

        {"05/01/2027", {"TnMobDMFERIADO", {"DATAFERIADO"}}, "", "25/12", "25/12/2027"}, // a new year's holidays are entered in January
        {"28/12/2026", {"TnMobDMFERIADO", {"DATAFERIADO"}}, "", "1/5 31/12", "01/05/2027 31/12/2026"}, // or before
        {"28/12/2026", {"TnVenDPGerarRepasseProprietario", {"pCompetencia"}}, "", "1 12", "01/01/2027 01/12/2026"},
    });
    // The modules go before the packages their classes come from, and the packages are closed from
    // the last opened to the first.
    DestruirTodosDM();
    while (!PacotesAbertos().isEmpty())
        FecharPacote(PacotesAbertos().last());

    Programa().Produto = 0;
    AbrirPacotes({"realtydict", "gemdesk", "ledgerhist", "ledgerdesk", "fiscaldesk", "assetdesk"});
    Linha("CFGEMPRESACTB", "DATAINICIALEXERC, DATAFINALEXERC", {EncodeDate(2026, 1, 1), EncodeDate(2026, 12, 31)});
    // Sales 1 and 2 get a receivable, and sale 3 has none. The payment cases look at number 2,
    // from 11/03/2024, and the case that enters a new receivable belongs to sale 3, so the bare
    // day "6" is expected to be 06/12/2026, the day of that sale.
    for (const auto &[chave, venda] : {std::pair{1, "10/11/2026"}, {2, "11/03/2024"}, {3, "06/12/2026"}}) {
        Documento("SAI", chave, 1000, Data(venda));
        if (chave < 3)
            Linha("DUPLICATASAI", "CODIGOESTAB, CHAVEDUPLICATASAI, CHAVELCTOFISSAI, NUMERODUPLICATASAI, DATALCTOFIS",
                  {1, chave, chave, "5", Data(venda)});
    }
    Selecao().SetParam("DataLctoCtb_MAIORIGUAL", EncodeDate(2026, 1, 1));
    Selecao().SetParam("DataLctoCtb_MENORIGUAL", EncodeDate(2026, 12, 31));
    Selecao().SetParam("DataLctoCtr_MAIORIGUAL", EncodeDate(2026, 11, 1));
    // A day alone takes its month from what is near. In the selection "1/11 30" is expected to end
    // on 30/11/2026: the second field follows the month just typed into the first, and not the
    // December it was showing.
    Conferir({
        {"28/12/2026", lancamento, "10/06/2026", "17", "17/06/2026"},
        {"28/12/2026", f8, "01/12/2026 31/12/2026", "1/11 30", "01/11/2026 30/11/2026"},
        {"05/01/2027", f8, "01/12/2026 31/12/2026", "1/1 31/1", "01/01/2027 31/01/2027"},
        {"05/01/2027", parcela, "20/01/2027", "25", "25/01/2027"},
        {"15/03/2024", pagamento, "", "5/3", "05/03/2024"},
        {"05/01/2027", pagamento, "", "28", "28/12/2026"}, // what was received isn't ahead
        {"05/01/2027", duplicata, "", "6", "06/12/2026"},
        {"05/01/2027", {"TnCtrDMDebitoFederal", {"DATALCTOCTR"}}, "", "1 1/12", "01/12/2026 01/12/2026"}, // last month's tax
        {"15/10/2026", {"TnPatDPRegerarEncargos", {"pRegerarDesde"}}, "", "1/1", "01/01/2026"},
        {"28/12/2026", {"TnCtrDMDebitoEstadual", {"DATAFINAL"}, {{"DATALCTOCTR", "01/11/2026"}}}, "", "30", "30/11/2026"},
    });

    // With F8 still on last January, taxes are last month's and are paid now.
    const TnLugar imposto{"TnCtrDMDebitoFederal", {"DATALCTOCTR", "DATAFINAL", "DATAVENCIMENTO"}},
        pago{"TnCtrDMCreditoFederal", {"DATAPAGAMENTO"}};
    Selecao().SetParam("DataLctoCtr_MAIORIGUAL", EncodeDate(2026, 1, 1));
    // Three fields are typed one behind the other. On 12/01/2027 "1/12 31/12 20/1" is a tax for
    // December 2026 that falls due in January 2027. On 10/02/2027 the bare days "1 31" mean
    // January, the month before.
    Conferir({
        {"12/01/2027", imposto, "", "1/12 31/12 20/1", "01/12/2026 31/12/2026 20/01/2027"},
        {"15/01/2027", imposto, "", "1/1 31/1 20/2", "01/01/2027 31/01/2027 20/02/2027"},
        {"10/02/2027", imposto, "", "1 31 20/2", "01/01/2027 31/01/2027 20/02/2027"},
        {"12/01/2027", pago, "", "10/1 29/12", "10/01/2027 29/12/2026"},
        {"15/01/2027", pago, "25/01/2027", "15/1", "15/01/2027"},
    });

    // What is stored moves on with the year; what is blank there is as in a new row.
    const auto gravada = [](const char *campo, const char *inicio) {
        // Corrects the first row that is there instead of adding one, after putting the given
        // start of the entries into it. An empty text blanks that start.
        return TnLugar{"TnCtbDMCfgEmpresaCtb", {campo}, {{"DATAINICIALLCTOUSU", inicio}}, nullptr, true};
    };
    Conferir({
        {"05/01/2027", gravada("DATAINICIALEXERC", ""), "01/01/2026", "1/1", "01/01/2027"},
        {"12/01/2027", gravada("DATAFINALLCTOUSU", "01/01/2026"), "", "31/3", "31/03/2027"},
    });

    // Behind the old year's last period the next month is posted, but the old year's balances are asked for.
    Selecao().SetParam("DataLctoCtb_MAIORIGUAL", EncodeDate(2026, 12, 1));
    Selecao().SetParam("DataLctoCtb_MENORIGUAL", EncodeDate(2026, 12, 31));
    CriarINIProduto().Gravar("SelecaoEmpresa", "Chaves", "DataLctoCtb_MAIORIGUAL;DataLctoCtb_MENORIGUAL");
    // The same day, the same date shown and the same "1/1" have two answers here: 2027 for the
    // charges and the posting, and 2026 for the trial balance.
    Conferir({
        {"05/01/2027", {"TnPatDPRegerarEncargos", {"pRegerarDesde"}}, "01/12/2026", "1/1", "01/01/2027"},
        {"05/01/2027", {"TnFisDPContabilizacao", {"pDataInicial"}}, "01/12/2026", "1/1 1/12", "01/01/2027 01/12/2026"},
        {"05/01/2027", {"TnCtbDPBalancete", {"pDataInicial"}}, "01/12/2026", "1/1", "01/01/2026"},
    });
    Selecao().SetParam("DataLctoCtb_MAIORIGUAL", EncodeDate(2027, 1, 1));
    // With the start of the period now in 2027, the trial balance that answered 2026 in the last
    // row above is expected to answer 2027.
    Conferir({{"15/01/2027", {"TnCtbDPBalancete", {"pDataInicial"}}, "01/12/2026", "1/1", "01/01/2027"}});
}
