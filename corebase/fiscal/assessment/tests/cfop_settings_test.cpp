/*
 * Exercises the upkeep of the tax rules by CFOP, kept in CFOPIMPOSTO: a grid in which an operation
 * and a rule are given to each CFOP, and a process that copies the rules to other establishments.
 * CFOPGrid drives the grid by keyboard, while the CFOPSettings cases run the copy, and once the
 * grid's process, partly without a form. The fixture's CFOPs differ between establishments on
 * purpose, so that a copy can meet one the destination lacks. Results are read from the grid's
 * dataset, the table or the collected messages.
 */
#include "nLivrosNaTela.h"
#include "nFisDPDuplicarCFOPImpostoBase_U.h"
#include "nFisDPManuConfigImpFederalBase_U.h"
#include <QTimer>

namespace {

struct Manter : nFisDPManuConfigImpFederalBase_U::TnFisDPManuConfigImpFederalBase {
    void CarregarDados() override
    {
        // Values go by position, so they must follow the dataset's field order. Both rows start
        // without operation and rule; the text form gets its point after the first digit, 5101
        // becoming "5.101".
        for (const int cfop : {5101, 5102})
            nClientDataSet.AppendRecord({0, QString::number(cfop).insert(1, "."), cfop, "Venda", {}, {}, 0, 0});
    }
    void PrepararSQLs() override
    {
        // The fixed values fill the first three columns and the placeholders the last three, so
        // CFOP, rule and tax have to be bound in this order.
        nSQLDataSetINSERIR =
            "insert into CFOPIMPOSTO (CODIGOEMPRESA, CODIGOESTAB, VARIACAOIMPOSTO, CODIGOCFOP, REGRABASECALCULO, CODIGOIMPOSTO) values (1, 1, 1, ?, ?, ?)";
    }
    void ValidarImpostoApuracao() override {}
    QString GetTituloTab() const override { return "PIS"; }
    void AtualizarCadastro(int64_t) override {}
};
// Copies from and to the same table. AoReunir runs whenever the destination filter is asked for,
// which lets a case step in while the copy is still gathering its data.
struct Duplicar : nFisDPDuplicarCFOPImpostoBase_U::TnFisDPDuplicarCFOPImpostoBase {
    std::function<void()> AoReunir = [] {};
    QString GetSQLCFOPImposto() const override { return "select * from CFOPIMPOSTO"; }
    QString GetNomeTabela() const override { return "CFOPIMPOSTO"; }
    // The variation isn't part of this key, so two variations of one CFOP in an establishment
    // count as duplicates.
    QString GetChavePrimaria() const override { return "CODIGOEMPRESA;CODIGOESTAB;CODIGOCFOP"; }
    QString GetFiltroDestino() const override { return AoReunir(), "TAB.CODIGOEMPRESA = 1 and TAB.CODIGOESTAB = 1"; }
    QString GetNomeClasseTelaDeCadastro() const override { return "TnFisDMCFOP"; }
};

class CFOPSettings : public LivrosNaTela {
protected:
    void SetUp() override
    {
        LivrosNaTela::SetUp();
        AbrirPacotes({"realtydict", "fiscaldesk"});
        // Establishment 2 lacks 5101, so a copy from establishment 1 can take over only 5102.
        for (const auto &[estab, cfop] : {std::pair{1, 5101}, {1, 5102}, {2, 5102}})
            Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, DESCRCFOP", {estab, cfop, "Venda"});
        InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, DESCROPERACAOFIS, LANCACFOP", {9, "Receita", "1"});
        InsertRegistro("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO", {9, 1});
        Linha("CFGESTABFIS", "CODIGOESTAB", {2});
    }
    void TearDown() override
    {
        // Cases that build their process with TnProcesso don't register the class, hence the
        // check.
        if (ProcurarClasse("TnTeste"))
            nUnRegisterClass("TnTeste");
        LivrosNaTela::TearDown();
    }
    // The class name is fixed, so a case can call this only once.
    template <class T> static TnDMPtr<T> Novo()
    {
        Registrar<T>("TnTeste", "TipoObjeto = 3");
        auto processo = ExigirDMNovo<T>("TnTeste");
        processo->NaoGravarIniParams = true;
        return processo;
    }
    // Writes a rule for CFOP 5102 and tax 9. Calling it twice for an establishment with different
    // variations creates a duplicate.
    static void Configurar(int empresa, int estab, const char *regra, int variacao = 1)
    {
        InsertRegistro("CFOPIMPOSTO", "CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CODIGOIMPOSTO, VARIACAOIMPOSTO, REGRABASECALCULO",
                       {empresa, estab, 5102, 9, variacao, regra});
    }
};

/// The grid after a run, with the cursor on the first operation.
class CFOPGrid : public CFOPSettings {
protected:
    // The parameters must be there before the form is shown, and F9 then loads the two rows.
    void SetUp() override
    {
        CFOPSettings::SetUp();
        manter = Novo<Manter>();
        manter->AddParam("pCodigoEmpresa") = 1;
        manter->AddParam("pCodigoEstab") = 1;
        form = Mostrar<TnFrmVisual>(*manter);
        Tecla(Qt::Key_F9);
    }
    // The form goes first because it shows the process, and both go before the base unregisters
    // the class.
    void TearDown() override
    {
        form.reset();
        manter.reset();
        CFOPSettings::TearDown();
    }
    // Joins change mark, operation and rule of each row and drops the blanks of empty fields. "1
    // Receita vlrContabil 3" is thus a filled first row and a second one holding nothing but the
    // mark 3, left by clearing.
    QString Grade() const
    {
        QStringList linhas;
        TnClientDataSet &dados = manter->nClientDataSet;
        for (int i = 0; i < dados.RecordCount(); ++i)
            dados.NaPosicao(i, [&] {
                for (const char *campo : {"TIPOALTER", "DESCROPERACAOFIS", "REGRABASECALCULO"})
                    linhas << dados[campo].AsString();
            });
        return linhas.join(' ').simplified();
    }

    TnRespostas respostas;
    TnDMPtr<Manter> manter;
    std::unique_ptr<TnFrmVisual> form;
};

TEST_F(CFOPGrid, RowsAreCopiedAndClearedWhileACellIsOpen)
{
    Digitar("9");
    Letras("vlrContabil");
    // The rule is still being typed, so the copy has to include text that isn't posted yet.
    // Pasting likewise replaces the "x" in the open cell below.
    Tecla(Qt::Key_C, Qt::ControlModifier);
    Tecla(Qt::Key_Down);
    Letras("x");
    Tecla(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(Grade(), "1 Receita vlrContabil 1 Receita vlrContabil");

    Tecla(Qt::Key_F2);
    Tecla(Qt::Key_Home);
    // Inside an open cell Delete removes a single character. Only when the whole text is selected
    // does it clear the row.
    Tecla(Qt::Key_Delete);
    EXPECT_FALSE(manter->nClientDataSet["CODIGOOPERACAOFIS"].IsNull()) << "the cell still has text";
    Tecla(Qt::Key_A, Qt::ControlModifier);
    Tecla(Qt::Key_Delete);
    EXPECT_EQ(Grade(), "1 Receita vlrContabil 3");

    Tecla(Qt::Key_Up);
    Tecla(Qt::Key_Home);
    // The first column ignores this key; the same key clears the row further down, from another
    // column.
    Tecla(Qt::Key_Backspace, Qt::ControlModifier);
    EXPECT_EQ(Grade(), "1 Receita vlrContabil 3") << "not in this column";
    Tecla(Qt::Key_End);
    Letras("y");
    Tecla(Qt::Key_Return, Qt::ShiftModifier);
    // Shift+Return has left the rule cell, so the 7 must not be added to the "y".
    Letras("7");
    EXPECT_EQ(manter->nClientDataSet["REGRABASECALCULO"].AsString(), "y");
    Tecla(Qt::Key_Backspace, Qt::ControlModifier);
    EXPECT_EQ(Grade(), "3 3");
    EXPECT_EQ(respostas.Perguntas.join('|'), "");
}

TEST_F(CFOPGrid, HasItsPopupItsEditorAndItsSearch)
{
    Digitar("9");
    // The queue holds the answer to the parameter dialog that F4 opens.
    respostas.Fila = {"pFormula=vlrICMS"};
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Grade(), "1 Receita vlrICMS 0");
    EXPECT_EQ(Valor("select count(*) from CFOPIMPOSTO"), 0) << "F4 saves elsewhere";
    Tecla(Qt::Key_Return);
    Tecla(Qt::Key_Escape);
    Tecla(Qt::Key_Up);

    const auto escolher = [](int item) {
        QWidget *grid = ComFoco();
        // The open menu holds up the key press that shows it, so the choice is queued first and
        // runs inside the menu's own event loop. No entry is selected at the start, so item counts
        // from 1.
        QTimer::singleShot(0, [item] {
            QWidget *menu = QApplication::activePopupWidget();
            ASSERT_TRUE(menu);
            for (int i = 0; i < item; ++i)
                QTest::keyClick(menu, Qt::Key_Down);
            QTest::keyClick(menu, Qt::Key_Return);
        });
        QTest::keyClick(grid, Qt::Key_F10, Qt::ShiftModifier);
    };
    escolher(2);
    escolher(1);
    Tecla(Qt::Key_Home);
    Tecla(Qt::Key_Right);
    // Return in this column asks for a CFOP to search. The answer moves to the second row, so the
    // last menu choice acts there and the values end up in it.
    respostas.Fila = {"5.102"};
    Tecla(Qt::Key_Return);
    escolher(3);
    EXPECT_EQ(Grade(), "3 1 Receita vlrICMS");
}

TEST_F(CFOPGrid, AnOperationIsExchangedInAllItsRows)
{
    InsertRegistro("OPERACAOFIS", "CODIGOOPERACAOFIS, DESCROPERACAOFIS, LANCACFOP", {10, "Isenta", "1"});
    for (const char *texto : {"9", "vlrICMS", "9", ""}) // the last rule is offered again
        Digitar(texto);
    // Once saved, changed rows carry the mark 2 instead of the 1 of new ones, which is what the
    // expected text relies on.
    Tecla(Qt::Key_S, Qt::ControlModifier);
    respostas.Fila = {"pCodigoOperacaoFis=10", "Sim"};
    manter->actAlterarOperacao();
    EXPECT_EQ(Grade(), "2 Isenta vlrICMS 2 Isenta vlrICMS");
}

TEST_F(CFOPSettings, CopyingChecksOnlyItsOwnEstablishmentsAndTellsWhatFailed)
{
    CriarEmpresa(2);
    CriarEstabelecimento(2, 2);
    for (const int estab : {1, 2})
        InsertRegistro("CFOP", "CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, DESCRCFOP", {2, estab, 5102, "Venda"});
    InsertRegistro("CFGESTABFIS", "CODIGOEMPRESA, CODIGOESTAB", {2, 1});
    Configurar(1, 1, "nova");
    Configurar(2, 1, "antiga");
    // Two variations of 5102 make a duplicate in establishment 2 of the destination company. It
    // isn't chosen for the copy and so mustn't stop it.
    Configurar(2, 2, "nobody chose");
    Configurar(2, 2, "this one", 2);
    Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {4});
    Linha("TABELACTBFISIMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOTABCTBFIS", {9, 1, 4});

    TnRespostas respostas;
    const auto processo = Novo<Duplicar>();
    Duplicar &duplicar = *processo;
    for (const char *nome : {"pCodigoEmpresa", "pCodigoEstab", "pAlterarCFOPImposto", "pCodEmpresaDest", "pCodEstabDest"})
        duplicar.AddParam(nome);
    duplicar.SetCodigoImposto(9);
    duplicar.SetVariacaoImposto(1);
    duplicar.SetIncluirTabela(1);
    const auto form = Mostrar<TnFrmVisual>(duplicar);
    // Source company and establishment, the choice to overwrite, then destination company and
    // establishment, in the order declared above.
    for (const char *texto : {"1", "1", "0", "2", "1"})
        Digitar(texto, Qt::Key_Tab);
    const auto copiar = [&] {
        respostas.Fila = {"Sim"};
        Tecla(Qt::Key_F9);
        return duplicar.Mensagens.Texto();
    };
    const auto destino = [] { return Linhas("select REGRABASECALCULO from CFOPIMPOSTO where CODIGOEMPRESA = 2 and CODIGOESTAB = 1"); };
    // The accounting table is checked before anything is written, so the old rule stays.
    EXPECT_TRUE(copiar().contains("não possui a tabela contábil 4"));
    EXPECT_EQ(destino(), "antiga");

    InsertRegistro("TABELACTBFIS", "CODIGOEMPRESA, CODIGOTABCTBFIS", {2, 4});
    duplicar.Param("pAlterarCFOPImposto") = 1;
    // Lets the database itself reject "nova" in company 2, which makes the copy fail in the middle
    // of its work.
    Executar("alter table CFOPIMPOSTO add constraint SOANTIGA check (CODIGOEMPRESA = 1 or REGRABASECALCULO <> 'nova')");
    const QString falha = copiar();
    EXPECT_TRUE(falha.contains("Operação cancelada! Mensagem original") && !falha.contains("concluída")) << qPrintable(falha);
    // The link to the accounting table remains although copying the rules failed.
    EXPECT_EQ(Linhas("select CODIGOTABCTBFIS from TABELACTBFISIMPOSTO where CODIGOEMPRESA = 2"), "4");

    Executar("update CFOPIMPOSTO set REGRABASECALCULO = 'outra' where CODIGOEMPRESA = 1");
    EXPECT_TRUE(copiar().contains("Operação concluída!"));
    EXPECT_EQ(destino(), "outra");

    Linha("TABELACTBFIS", "CODIGOTABCTBFIS", {7}); // which the destination lacks
    Executar("update TABELACTBFISIMPOSTO set CODIGOTABCTBFISADICIONAL = 7 where CODIGOEMPRESA = 1");
    EXPECT_TRUE(copiar().contains("não possui a tabela contábil 7."));
    // The only row with 7 is the source's own, so the refused copy hasn't changed the destination.
    EXPECT_EQ(PegarQtdRegistro("TABELACTBFISIMPOSTO", "CODIGOTABCTBFISADICIONAL = 7"), 1);

    // Now the source has two variations of 5102, and which one to copy would be ambiguous.
    Configurar(1, 1, "twice", 2);
    duplicar.Param("pCodEstabDest") = 3;
    EXPECT_TRUE(copiar().contains("A empresa: 1  Filial:1 possui configurações duplicatas!"));
}

TEST_F(CFOPSettings, ACancelledCopyWritesNothing)
{
    CriarEstabelecimento(1, 3);
    Configurar(1, 1, "nova");
    TnRespostas respostas{"Sim", "Sim"};
    TnProcesso<Duplicar> duplicar;
    for (const char *nome : {"pCodigoEmpresa", "pCodigoEstab", "pAlterarCFOPImposto", "pCodEmpresaDest"})
        duplicar.AddParam(nome) = 1;
    duplicar.AddParam("pCodEstabDest");
    // Cancels at the first request for the filter, before any rule is written; the check keeps
    // later requests from cancelling again.
    duplicar.AoReunir = [&] {
        if (!duplicar.Cancelado())
            duplicar.Progresso().Cancelar();
    };
    duplicar.Executar();
    EXPECT_TRUE(duplicar.Mensagens.Texto().contains("Operação cancelada pelo usuario!"));
    // The one row is the source rule.
    EXPECT_EQ(Valor("select count(*) from CFOPIMPOSTO"), 1);
}

TEST_F(CFOPSettings, AreSavedTogetherAndCopiedWhereTheCFOPExists)
{
    TnRespostas respostas;
    TnProcesso<Manter> manter;
    manter.AddParam("pCodigoEmpresa") = 1;
    manter.AddParam("pCodigoEstab") = 1;
    manter.DataModuleCreate();
    manter.Executar();
    TnClientDataSet &linhas = manter.nClientDataSet;
    linhas.Edit();
    linhas["CODIGOOPERACAOFIS"] = 9;
    linhas["REGRABASECALCULO"] = "vlrNenhum";
    // A refused Post leaves the row in edit mode, so the valid rule can be assigned without
    // another Edit.
    EXPECT_EQ(Recusa([&] { linhas.Post(); }), "A regra definida é inválida.");
    linhas["REGRABASECALCULO"] = "vlrContabil";
    manter.CopiarDados();
    linhas.Next();
    manter.ColarDados();
    // Takes the key that the second row needs, so the save fails after the first row. Both must
    // still be marked as pending, or a retry would skip one.
    Linha("CFOPIMPOSTO", "CODIGOESTAB, CODIGOCFOP, CODIGOIMPOSTO, VARIACAOIMPOSTO", {1, 5102, 9, 1});
    EXPECT_THROW(manter.GravarPeloUsuario(), EDatabaseError);
    EXPECT_EQ(linhas.Agregar("SUM(GERAR)"), 2);
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    Executar("delete from CFOPIMPOSTO");
    manter.GravarPeloUsuario();
    // Both rows now count as stored in the database.
    EXPECT_EQ(linhas.Agregar("SUM(DADOBANCO)"), 2);

    TnProcesso<Duplicar> duplicar;
    duplicar.FGerarMsg = false;
    for (const char *nome : {"pCodigoEmpresa", "pCodigoEstab", "pAlterarCFOPImposto", "pCodEmpresaDest"})
        duplicar.AddParam(nome) = 1;
    duplicar.AddParam("pCodEstabDest") = 2;
    duplicar.Executar();
    // The CFOP that establishment 2 lacks is reported and passed over, while the other is copied.
    EXPECT_TRUE(duplicar.Mensagens.Texto().contains("Natureza 5101 não está cadastrada."));
    EXPECT_EQ(Linhas("select CODIGOCFOP, REGRABASECALCULO from CFOPIMPOSTO where CODIGOESTAB = 2"), "5102,vlrContabil");
    // A second variation of 5102 in the source makes the copy abort.
    Linha("CFOPIMPOSTO", "CODIGOESTAB, CODIGOCFOP, CODIGOIMPOSTO, VARIACAOIMPOSTO", {1, 5102, 9, 2});
    EXPECT_THROW(duplicar.Executar(), EAbort);
    EXPECT_TRUE(duplicar.Mensagens.Texto().contains("CFOP Duplicada: 5.102"));
}

}
