/*
 * Drives the lookup controls for operations, taxes, CFOPs and SPED codes against a test database,
 * with scripted answers in a person's place. The fixture fills the tables and registers TnFicha, a
 * data module whose fields the controls are attached to. Tests press a field's button through its
 * handler, then compare the list offered, or the values left in the fields, with literal texts.
 * Lists are compared row by row, so a change to the fixture's rows changes many expectations.
 */
#include "nControleCFOP.h"
#include "nAplicacaoDeTeste.h"
#include "nControleConsulta_U.h"
#include "nControleImpostoProcesso_U.h"
#include "nControleTabelaSPED_U.h"
#include "nFisFraCaptcha_U.h"
#include "nFisFraMsgInfo_U.h"
#include "nFrmDlgScrollBox.h"
#include "nControleImposto_U.h"
#include "nControleOperacaoFis_U.h"
#include "nDialogos.h"
#include "nDialogosQt.h"
#include "nFisSfuncoesComplementares_U.h"
#include "nFisSfuncoesRegistros_U.h"
#include "nPessoaNoForm.h"
#include "nPrepararDM.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include <QLineEdit>
#include <QTimer>

using namespace nControleImposto_U;
using namespace nControleOperacaoFis_U;
using namespace nFisSfuncoes_U;

namespace {

/// Reads a list and gives up.
struct TnLeitor : TnRespostas {
    // The column whose texts are collected, one for each row of the list.
    explicit TnLeitor(QString coluna) : coluna(std::move(coluna)) {}
    bool Escolher(TnDMClientDataSet &lista) override
    {
        // Refreshing comes before the bookmark is taken, so the mark shows where the cursor stands
        // afterwards.
        if (Atualiza)
            lista.Refresh();
        const auto atual = lista.nClientDataSet.GetBookmark();
        QStringList linhas;
        // The row on which the list opened gets a ">" in front; the others appear as their plain
        // text.
        lista.nClientDataSet.ForEach(
            [&] { linhas << (lista.nClientDataSet.GetBookmark() == atual ? ">" : "") + lista.Campo(coluna).Text(); });
        Lido = lista.Campo(coluna).Visible ? linhas.join('|').toStdString() : "hidden";
        // False means that nothing was chosen, so the fields stay as they were.
        return false;
    }
    QString coluna;
    bool Atualiza = false;
    // Stays empty when no list was opened at all, which tells that case from a hidden column.
    std::string Lido;
};

struct TnFicha : TnDMClientDataSet {
    TnControleOperacaoFis Operacao;
    TnControleImposto Imposto;
    void DepoisConfigurar(TnFormulario &form) override
    {
        // The base configures the fields first; the controls below take references to them. Each
        // control gets its fields before it is created, because creation without them raises.
        TnDMClientDataSet::DepoisConfigurar(form);
        Operacao.SetCodigoOperacao(Campo("OPERACAO"));
        Operacao.SetCodigoItem(&Campo("ITEM"));
        Operacao.CriarControleOperacao();
        Imposto.SetCodigoImposto(Campo("IMPOSTO"));
        Imposto.SetVariacaoImposto(Campo("VARIACAO"));
        Imposto.CriarControleImposto();
    }
};

class LookupControls : public PessoaNoForm {
protected:
    static void SetUpTestSuite()
    {
        // Widgets need an application object, and there can be just one, so an existing one is
        // kept.
        if (!qApp)
            new AplicacaoDeTeste<QApplication>;
    }
    static void TearDownTestSuite() { delete qApp; }
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({"realtydict", "fiscaldesk"});
        CriarEmpresa();
        // Groups 12 and 71 have no state, which the state filters must cope with.
        Incluir("GRUOPERACAOFIS", "CODIGOGRUOPERACAOFIS, DESCRGRUOPERACAOFIS, SIGLAESTADO",
                {{1, "Catarinenses", "SC"}, {12, "Gerais", {}}, {20, "Anexos", "RS"}, {71, "ECF", {}}});
        // Operation 1600 has neither flag, 1501 has an annex, and 3000 and 3001 share the
        // classification "L".
        Incluir("OPERACAOFIS", "CODIGOOPERACAOFIS, CODIGOGRUOPERACAOFIS, DESCROPERACAOFIS, CLASSIFOPERACAOFIS, LANCACFOP, LANCAOPECOMPL",
                {{600, 1, "Crédito presumido", {}, "0", "1"},
                 {1250, 12, "Estorno de crédito", {}, "1", "0"},
                 {1600, 12, "Sem indicação", {}, {}, {}},
                 {1501, 20, "Saídas isentas", "Anexo 501.1", "0", "1"},
                 {3000, 71, "Dez", "L", "0", "0"},
                 {3001, 71, "Nove", "L", "0", "0"}});
        Incluir("OPERACAOFISITEM", "CODIGOOPERACAOFIS, CODIGOITEM, DESCRITEM",
                {{600, 1, "Têxtil"}, {600, 2, "Pescado"}, {1501, 1, "Livros"}});
        // The lists are compared in full, so no groups but the four below may remain.
        Executar("delete from IMPOSTOGRUPO");
        Incluir("IMPOSTOGRUPO", "CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO",
                {{"1", "Federais"}, {"10", "Retidos"}, {"2", "Estaduais"}, {"3", "Vazio"}});
        // 1708 has two variations, 2089 just one, and 7 has no group. The tests rely on each of
        // these differences.
        Incluir("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOGRUPOIMPOSTO, DESCRIMPOSTO, PERIODOAPURACAO",
                {{2089, 1, "1", "IRPJ", 6},
                 {1708, 1, "10", "IRRF", 5},
                 {1708, 6, "10", "IRRF antigo", 11},
                 {1449, 1, "2", "ICMS", 5},
                 {7, 1, {}, "Solto", {}}});
        Executar(
            "create table FICHA (OPERACAO integer, ITEM smallint, IMPOSTO integer, VARIACAO smallint, NOME varchar(30) not null primary key)");
        Registrar<TnFicha>("TnFisDMFicha",
                           "Caption = 'Ficha'\nChavePrimaria = 'NOME'\nCommandText = 'select t_t.* from FICHA t_t'\n"
                           "[Fields.OPERACAO]\nDisplayLabel = 'Operação'");
        ficha = PrepararDM<TnFicha>("TnFisDMFicha");
    }
    void TearDown() override
    {
        // The modules go while the class and the database they work with are still there.
        SetInterlocutor(nullptr);
        DestruirTodosDM();
        nUnRegisterClass("TnFisDMFicha");
        Selecao().LimparSelecao();
        BancoDeTeste::TearDown();
    }
    static void Incluir(const QString &tabela, const QString &colunas, const std::vector<VariantList> &linhas)
    {
        for (const VariantList &linha : linhas)
            InsertRegistro(tabela, colunas, linha);
    }
    void NovaLinha()
    {
        // The appended row puts the dataset in insert state. A button handler does nothing unless
        // its field may be changed.
        ficha->CriarForm();
        ficha->nClientDataSet.Append();
    }
    TField &Campo(const char *nome) const { return ficha->Campo(nome); }
    std::string Par(const char *um, const char *outro) const
    {
        // Empty fields give an empty side: "1708/" has no variation, and "/" is an empty pair.
        return (Campo(um).AsString() + "/" + Campo(outro).AsString()).toStdString();
    }
    std::string Lista(const char *campo, const char *coluna, bool atualiza = false) const
    {
        // The reader must live through the click, during which the list is opened and read.
        TnLeitor leitor(coluna);
        leitor.Atualiza = atualiza;
        Campo(campo).Definicao.OnButtonClick(Campo(campo));
        return leitor.Lido;
    }
    void Escolher(const char *campo, const char *linha) const
    {
        // Answers with the row that bears this text. Rows that are headings make the choice raise.
        TnRespostas pessoa{linha};
        Campo(campo).Definicao.OnButtonClick(Campo(campo));
    }
    TnFicha *ficha = nullptr;
};

}

TEST_F(LookupControls, ARowAndTheListAdmitOperationsByTheirOwnRules)
{
    using TnControle = TnControleOperacaoFis;
    // NaLinha holds the codes that pass validation in the field, NaLista those found in the list.
    // They differ on purpose: with LancaCFOP the empty flag of 1600 fails in the field but stays
    // in the list, and the exception 1250 leaves the list but still passes in the field. A range
    // from -1 restricts nothing, and a state counts only with FiltroEstadoAtivo.
    const struct {
        std::function<void(TnControle &)> Filtros;
        const char *NaLinha, *NaLista;
    } casos[] = {
        {[](TnControle &) {}, "600 1250 1501 1600", "600 1250 1501 1600"},
        {[](TnControle &c) { c.LancaCFOP = true; }, "1250", "1250 1600"}, // an empty flag
        {[](TnControle &c) { c.AddOperacaoGrupo("12"), c.AddCodigoOperacaoExcecao(1250); }, "1250 1600", "1600"},
        {[](TnControle &c) { c.AddRange(600, 1250), c.AddMultiploRange(1600, 1600); }, "600 1250 1600", "600 1250 1600"},
        {[](TnControle &c) { c.AddRange(-1, 700); }, "600 1250 1501 1600", "600 1250 1501 1600"},
        {[](TnControle &c) { c.AddCodigoOperacao("600"), c.LancaCFOP = true; }, "600", "600"},
        {[](TnControle &c) { c.AddCodigoOperacao("600"), c.AddOperacaoGrupo("20"), c.AddRange(1, 700); }, "600 1501", "600"},
        {[](TnControle &c) { c.AddOperacaoEstado("RS"); }, "600 1250 1501 1600", "600 1250 1501 1600"},
        {[](TnControle &c) { c.AddOperacaoEstado("RS"), c.FiltroEstadoAtivo = true; }, "1250 1501 1600", "1250 1501 1600"},
        {[](TnControle &c) { c.AddOperacaoEstado("RS"), c.FiltroEstadoAtivo = c.FiltrarOpcaoICMS = true; }, "1600", "1600"},
        {[](TnControle &c) { c.AddOperacaoEstado("RS"), c.AddOperacaoEstado("PR"), c.FiltroEstadoAtivo = c.FiltrarOpcaoICMS = true; },
         "1250 1501 1600", "1250 1501 1600"},
        {[](TnControle &c) { c.FiltrarCFOPCompl = true, c.FiltroCFOPCompl = "1600;"; }, "600 1250 1501 1600", "1600"},
    };
    // Leaves four operations, the same codes that are tried below.
    Executar("delete from OPERACAOFIS where CODIGOGRUOPERACAOFIS = 71");
    Selecao().SetParam("CodigoEmpresa", 1);
    Selecao().SetParam("CodigoEstab", 1);
    NovaLinha();
    for (const auto &caso : casos) {
        // Names the failing case by its index in the table.
        SCOPED_TRACE(&caso - casos);
        // A new control for each case, since the filters add up.
        TnControle controle;
        controle.FrameOperacaoFis = &Campo("OPERACAO");
        caso.Filtros(controle);
        const auto lista = controle.CriarCDS();
        controle.actRefresh(*lista);
        QStringList naLinha, naLista;
        // 9999 is not in the table, so no case expects it.
        for (const int codigo : {600, 1250, 1501, 1600, 9999}) {
            Campo("OPERACAO") = codigo;
            if (controle.ValidarOperacaoGrupo())
                naLinha << QString::number(codigo);
            if (lista->nClientDataSet.Locate("CODIGOOPERACAO", codigo))
                naLista << QString::number(codigo);
        }
        EXPECT_EQ(naLinha.join(' ').toStdString(), caso.NaLinha);
        EXPECT_EQ(naLista.join(' ').toStdString(), caso.NaLista);
    }
    // An empty operation is valid as long as the field is not required.
    Campo("OPERACAO").Clear();
    EXPECT_TRUE(ficha->Operacao.ValidarOperacaoGrupo());
    Campo("OPERACAO").Required = true;
    EXPECT_FALSE(ficha->Operacao.ValidarOperacaoGrupo());
    // Without a field there is nothing to validate, and the control raises instead of answering.
    EXPECT_THROW(TnControle().ValidarOperacaoGrupo(), Exception);

    // The new row has neither group nor flags, and passes because this control has no filters.
    Executar("insert into OPERACAOFIS (CODIGOOPERACAOFIS) values (9999)");
    Campo("OPERACAO") = 9999;
    EXPECT_TRUE(ficha->Operacao.ValidarOperacaoGrupo()) << "another station has added it";
}

TEST_F(LookupControls, OperationsStandUnderTheirGroupsAndAnnexes)
{
    // A second annex in group 20 shows that "Anexo III.1" gets a heading of its own, "Anexo III".
    Incluir("OPERACAOFIS", "CODIGOOPERACAOFIS, CODIGOGRUOPERACAOFIS, DESCROPERACAOFIS, CLASSIFOPERACAOFIS, LANCACFOP, LANCAOPECOMPL",
            {{1503, 20, "Saídas diferidas", "Anexo III.1", "0", "1"}});
    NovaLinha();
    Campo("OPERACAO") = 1600;
    // Without a classification, an operation shows its group and a five-digit code: 600 in group 1
    // becomes "01.00600". The mark stands on 1600, the field's value.
    EXPECT_EQ(Lista("OPERACAO", "GRUPOOPERACAO"),
              "01|01.00600|12|12.01250|>12.01600|20|Anexo 501|Anexo 501.1|Anexo III|Anexo III.1|71|L|L");
    // The column stays hidden until the list is narrowed to group 71 below.
    EXPECT_EQ(Lista("OPERACAO", "CODIGOLANCAMENTO"), "hidden");
    EXPECT_THROW(Escolher("OPERACAO", "Anexo Va (RS)"), Exception);
    Escolher("OPERACAO", "Saídas isentas");
    EXPECT_EQ(Campo("OPERACAO").AsInteger(), 1501);

    // The names tell the expected order: "Nove" has 9.01 and "Dez" has 10. Sorted as text, 10
    // would come first.
    Incluir("ECFOPERACAOFIS", "COMPETENCIA, VERSAOVALIDADOR, CODIGOOPERACAOFIS, CODIGOLANCAMENTO",
            {{EncodeDate(2015, 1, 1), "1", 3000, "10"}, {EncodeDate(2015, 1, 1), "1", 3001, "9.01"}});
    ficha->Operacao.AddOperacaoGrupo("71");
    // The first row is the group's heading, without a code. It is marked because 1501 is not in
    // this group.
    EXPECT_EQ(Lista("OPERACAO", "CODIGOLANCAMENTO"), ">|9.01|10");
    Executar("delete from OPERACAOFIS where CODIGOOPERACAOFIS = 3000");
    // The refresh must read the table again, as the deleted operation may no longer show.
    EXPECT_EQ(Lista("OPERACAO", "DESCRICAO", true), ">ECF|Nove");
    ficha->EdEnabledField("OPERACAO", false);
    EXPECT_EQ(Lista("OPERACAO", "DESCRICAO"), "") << "a field that only shows has no list";
}

TEST_F(LookupControls, AnOperationIsTypedByItsCodeOrItsName)
{
    NovaLinha();
    ficha->Operacao.CriarControleOperacao(); // once more, as for a dialog
    ficha->Operacao.AddCodigoOperacaoExcecao(1600);
    // Escolha answers a list if one opens. "saidas" finds 1501 despite the accent, and "crédito"
    // fits both 600 and 1250, so the person decides. "catarin" fits a group's name but no
    // operation. The apostrophe in "d'água" must not break the search.
    const struct {
        const char *Texto, *Escolha, *Resultado;
    } casos[] = {{"600", "?", "600"},
                 {"9999", "?", "9999"},
                 {"", "?", ""},
                 {"1600", "?", "1Valor do campo Operação é inválido!"},
                 {"saidas", "?", "1501"},
                 {"catarin", "?", ""},
                 {"crédito", "Estorno de crédito", "1250"},
                 {"crédito", "", ""},
                 {"d'água", "?", "Quadro: Operação\r\nRegistro não encontrado."}};
    for (const auto &caso : casos) {
        TnRespostas pessoa{caso.Escolha};
        // A known value to start from: a refused 1600 leaves the 1, while an unknown name empties
        // the field.
        Campo("OPERACAO") = 1;
        QString recusa;
        try {
            Campo("OPERACAO").SetText(caso.Texto);
        } catch (const Exception &erro) {
            recusa = erro.Message();
        }
        // Value and message are joined, so one text shows both what stayed and what was said.
        EXPECT_EQ((Campo("OPERACAO").AsString() + recusa).toStdString(), caso.Resultado);
    }
}

TEST_F(LookupControls, AnItemBelongsToItsOperation)
{
    NovaLinha();
    // Without an operation the list offers the items of all that have some, under the operation's
    // name. 1250 has none and is absent.
    EXPECT_EQ(Lista("ITEM", "DESCRITEM"), ">Crédito presumido|Têxtil|Pescado|Saídas isentas|Livros");
    // The operation's row is a heading here and can't be taken as an item.
    EXPECT_THROW(Escolher("ITEM", "Saídas isentas"), Exception);
    // Choosing an item sets its operation too, and the list then shrinks to that operation.
    Escolher("ITEM", "Pescado");
    EXPECT_EQ(Par("OPERACAO", "ITEM"), "600/2");
    EXPECT_EQ(Lista("ITEM", "DESCRITEM"), "Crédito presumido|Têxtil|>Pescado");
    Campo("OPERACAO").SetText("1250");
    // 1250 has no items, so the old item 2 gives way to 0 and the field is closed.
    EXPECT_EQ(Par("OPERACAO", "ITEM"), "1250/0");
    EXPECT_FALSE(ficha->EdEnabledField("ITEM"));
    // NOME is the primary key, so the row can't be posted without it.
    Campo("NOME") = "a";
    ficha->nClientDataSet.Post();
    ficha->nClientDataSet.AppendRecord({600, 1, {}, {}, "b"});
    // The item's field has to open and close with the row under the cursor, not just when the
    // operation is typed.
    ficha->nClientDataSet.Locate("NOME", "a");
    EXPECT_FALSE(ficha->EdEnabledField("ITEM"));
    ficha->nClientDataSet.Locate("NOME", "b");
    EXPECT_TRUE(ficha->EdEnabledField("ITEM"));
}

TEST_F(LookupControls, AComplementaryOperationNeedsTheOptionOfItsState)
{
    NovaLinha();
    TnControleOperacaoFis &controle = ficha->Operacao;
    Incluir("OPERACAOFIS", "CODIGOOPERACAOFIS", {{1000}, {4100}, {5000}});
    const auto validar = [&](int operacao) {
        Campo("OPERACAO") = operacao;
        // The first 26 characters are enough to tell the messages apart; an empty text means
        // accepted.
        return ValidarOperacaoFisComplementar(controle, 1, 1, operacao).left(26).toStdString();
    };
    EXPECT_EQ(validar(4100), "");
    EXPECT_EQ(validar(9999), "Código da Complementar inv");
    // From here the state's options count: 1000 passes without one, while 4100 is refused until
    // the establishment is configured.
    controle.FiltroEstadoAtivo = true;
    EXPECT_EQ(validar(1000), "");
    EXPECT_EQ(validar(4100), "Empresa não está configura");
    Incluir("OPCAOICMSPR", "CODIGOEMPRESA, CODIGOESTAB, DATAICMSPR, APURAICMSPR, REGIMEAPURACAO", {{1, 1, EncodeDate(2020, 1, 1), "1", 1}});
    EXPECT_EQ(validar(1690), "Operação não pode ser cada");

    // Pairs a start date with how many of the two operations below are accepted. They run from
    // strictest to loosest on one control, so a restriction left over from an earlier round would
    // show.
    for (const auto &[inicio, aceitas] :
         {std::pair{EncodeDate(2017, 1, 1), 0}, {EncodeDate(2010, 5, 1), 1}, {EncodeDate(2010, 4, 30), 2}}) {
        // Set before the control is configured, so that the date is there to be read.
        Selecao().SetParam("DataLctoFis_MAIORIGUAL", inicio);
        ConfigurarControleOperacaoFisComplementar(controle, "SP");
        // Each answer counts as 0 or 1, so the sum is the number accepted.
        EXPECT_EQ(controle.ValidarOperacao("1", "1", "1", "12", "17100") + controle.ValidarOperacao("1", "1", "1", "12", "49580"), aceitas);
    }
}

TEST_F(LookupControls, TaxesStandUnderTheAdmittedGroups)
{
    Incluir("IMPOSTOGRUPO", "CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO", {{"1.01", "Contribuições"}});
    Incluir("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOGRUPOIMPOSTO, DESCRIMPOSTO", {{2372, 1, "1.01", "CSLL"}});
    NovaLinha();
    TnControleImposto &controle = ficha->Imposto;
    // One sign for each code: 7 has no group and 8 does not exist, so both fail even without a
    // filter.
    const auto validos = [&] {
        std::string achados;
        for (const int codigo : {2089, 1708, 1449, 7, 8}) {
            Campo("IMPOSTO") = codigo;
            Campo("VARIACAO") = 1;
            achados += controle.ValidarImpostoGrupo() ? '+' : '-';
        }
        return achados;
    };
    EXPECT_EQ(validos(), "+++--");
    // Groups are sorted as text, which puts "10" before "2". Group "3" has no taxes and is absent.
    EXPECT_EQ(Lista("IMPOSTO", "DESCRICAO"), ">Solto|Federais|IRPJ|Contribuições|CSLL|Retidos|IRRF|IRRF antigo|Estaduais|ICMS");
    controle.AddImpostoGrupo("1");
    // 1708 passes although its group is "10": a group admits those whose code begins with its own,
    // so "1" covers "1.01" and "10".
    EXPECT_EQ(validos(), "++---");
    controle.DescrImposto = &Campo("NOME");
    EXPECT_THROW(Escolher("VARIACAO", "Retidos"), Exception);
    // Chosen from the variation's button, the row still fills the tax, the variation and the
    // description.
    Escolher("VARIACAO", "IRRF antigo");
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO") + Campo("NOME").AsString().toStdString(), "1708/6IRRF antigo");
    controle.LimparImpostoGrupo();
    controle.AddImpostoGrupo("10");
    // Headings have no period, hence the empty first text. The mark finds 1708 by both code and
    // variation.
    EXPECT_EQ(Lista("IMPOSTO", "PERIODOAPURACAO", true), "|Mensal|>IRRF 12/2006-2007");
    EXPECT_THROW(TnControleImposto().CriarControleImposto(), Exception);
}

TEST_F(LookupControls, APersonKeysBothByKeyboard)
{
    InstalarDialogos();
    const auto form = Mostrar<TnFrmVisual>(*ficha);
    const auto naLista = [&](int descer) {
        // Armed before F4, because the list keeps that call busy until it closes; the timer then
        // presses the keys inside it.
        QTimer::singleShot(100, [=] {
            for (int i = 0; i < descer; ++i)
                Tecla(Qt::Key_Down);
            Tecla(Qt::Key_Return);
        });
        Tecla(Qt::Key_F4);
        form->activateWindow(); // no desktop does it here
    };
    // The rows are group 01, 600, group 12 and 1250, so three steps down from the first reach
    // 1250.
    naLista(3);
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Par("OPERACAO", "ITEM"), "1250/0");
    Digitar("1708"); // the item is passed over
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), "1708/") << "on the way to the variation";
    Tecla(Qt::Key_Return);
    // 1708 has two variations, so none can be filled in for the person and the whole pair is
    // emptied.
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), "/") << "half a pair was left";
    Tecla(Qt::Key_Backtab);
    // Two steps down, past "Solto" and the heading "Federais", lie IRPJ and its pair 2089/1.
    naLista(2);
    Tecla(Qt::Key_Return);
    Letras("a");
    Tecla(Qt::Key_Backtab);
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), "2089/1");
    // Leaving the emptied variation fills it again, as 2089 has a single one.
    Campo("VARIACAO").Clear();
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), "2089/1") << "it has no other";
    ficha->nClientDataSet.Post();

    TnRespostas ninguem;
    // With the confirmation off, the key deletes at once and the row must be gone from the table
    // too.
    TnUtils::DesabilitarConfirmacaoDelete(*ficha);
    Tecla(Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(PegarQtdRegistro("FICHA"), 0);
}

TEST_F(LookupControls, AProcessChoosesItsTaxFromTheSameList)
{
    TnFrmDlgScrollBox dialogo;
    nControleImpostoProcesso_U::TnControleImpostoProcesso controle;
    // Here the fields are parameters of a dialog instead of a dataset's.
    controle.FrameCodigoImposto = &dialogo.AddParam("pCodigo").Campo;
    // The code alone is not enough: creation also demands the variation's field.
    EXPECT_THROW(controle.CriarControleImposto(), Exception);
    controle.FrameVariacaoImposto = &dialogo.AddParam("pVariacao").Campo;
    controle.CriarControleImposto();
    controle.AddImpostoGrupo("10");
    // No tax has been entered, and unlike an empty operation that does not pass.
    EXPECT_FALSE(controle.ValidarImpostoGrupo());
    TnRespostas pessoa{"IRRF antigo"};
    controle.FrameCodigoImposto->Definicao.OnButtonClick(*controle.FrameCodigoImposto);
    EXPECT_EQ(dialogo.Param("pVariacao").AsInteger(), 6);
    EXPECT_TRUE(controle.ValidarImpostoGrupo());
}

TEST_F(LookupControls, ACfopAndItsRateAreThoseOfTheEntry)
{
    Selecao().SetParam("CodigoEmpresa", 1);
    Selecao().SetParam("CodigoEstab", 1);
    Executar("alter table LCTOFISSAICFOP drop constraint FKLCTOFISSAICFOPLCTOFISSAI"); // lines are all that counts here
    // Entry 7 has two rates for 5102. The rows of entry 8 and of company 2 show what the list must
    // leave out.
    Incluir("LCTOFISSAICFOP", "CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO",
            {{1, 7, 5102, 1, 17}, {1, 7, 5102, 1, 12}, {1, 7, 5933, 2, 2}, {1, 8, 6102, 1, 4}, {2, 7, 5405, 1, 0}});
    NovaLinha();
    nControleCFOP::TnControleCFOP controle;
    // The form's fields are borrowed: IMPOSTO holds the CFOP, VARIACAO its rate and OPERACAO the
    // entry's key.
    controle.SetCodigoCFOP(Campo("IMPOSTO"));
    controle.SetAliquotaCFOP(Campo("VARIACAO"));
    controle.SetChaveLcto(Campo("OPERACAO"));
    EXPECT_THROW(controle.CriarControleCFOP(), Exception);
    controle.TipoMovimento = 2;
    int saidas = 0;
    // Set before the control hangs its own routine on the field, to prove that this one is still
    // called.
    Campo("VARIACAO").Definicao.OnExit = [&](TField &) { ++saidas; };
    controle.CriarControleCFOP();
    // Creating the control twice must not double its work: the notices are counted below.
    controle.CriarControleCFOP();

    // No entry is set yet, so those of the whole company show, with 5102 once for each rate.
    EXPECT_EQ(Lista("IMPOSTO", "CODIGOCFOP"), ">5102|5102|5933|6102");
    Campo("OPERACAO") = 7;
    // Leaves 5933 out, whose line is of type 2.
    controle.AddTipoImposto(1);
    Escolher("VARIACAO", "17,00");
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), "5102/17");
    EXPECT_EQ(Lista("IMPOSTO", "ALIQUOTACFOP", true), "12,00|>17,00");

    const struct {
        Variant Cfop, Aliquota;
        const char *Fica;
        int Avisos;
    } casos[] = {{5102, 12, "5102/12", 0}, {6102, 4, "6102/4", 1}, {5102, {}, "/", 0}, {{}, 12, "/", 0}};
    // 5102 with 12 belongs to entry 7. 6102 with 4 does not: it stays, but with one notice. Half a
    // pair is emptied without a word.
    for (const auto &caso : casos) {
        TnRespostas pessoa;
        Campo("IMPOSTO") = caso.Cfop;
        Campo("VARIACAO") = caso.Aliquota;
        Campo("VARIACAO").Definicao.OnExit(Campo("VARIACAO"));
        EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), caso.Fica);
        EXPECT_EQ(pessoa.Perguntas.size(), caso.Avisos);
    }
    // One call for each of the four cases.
    EXPECT_EQ(saidas, 4);

    // The class is replaced by one whose query shows entry 8, as if its window were open.
    nUnRegisterClass("TnFisDMLctoFisSaiCFOP");
    Registrar<TnDMClientDataSet>("TnFisDMLctoFisSaiCFOP",
                                 "CommandText = 'select t_t.* from LCTOFISSAICFOP t_t where t_t.CHAVELCTOFISSAI = 8'");
    PrepararDM("TnFisDMLctoFisSaiCFOP", "ManutLctoFis")->nClientDataSet.Locate("CHAVELCTOFISSAI", 8);
    // The field still says 7, so the rows must come from the table and not from the window.
    EXPECT_EQ(controle.GetListaCFOPTelaManutencao().at(0).Codigo, 5102) << "the window shows another entry";
    Campo("OPERACAO") = 8;
    // With the table empty, 6102 can come from nowhere but the open window.
    Executar("delete from LCTOFISSAICFOP");
    EXPECT_EQ(controle.GetListaCFOPTelaManutencao().at(0).Codigo, 6102);
    // The module goes before its class is unregistered.
    DestruirDM("TnFisDMLctoFisSaiCFOP", "ManutLctoFis");
    nUnRegisterClass("TnFisDMLctoFisSaiCFOP");
}

TEST_F(LookupControls, SpedCodesStandUnderTheirGroups)
{
    Executar("delete from TABELASPED");
    Executar("delete from TABELASPEDGRUPO");
    Incluir("TABELASPEDGRUPO", "CODIGOTABSPEDGRUPO, DESCRTABSPEDGRUPO", {{"4.3.07", "Bases"}, {"4.3.10", "Monofásicos"}});
    // "Combustíveis" has type 2 and serves as a heading, so choosing it raises. The other three
    // can be chosen.
    Incluir("TABELASPED", "CODIGOTABSPED, DESCRTABSPED, CODIGOTABSPEDGRUPO, TIPOREGISTRO",
            {{"4.3.07.01", "Revenda", "4.3.07", 3},
             {"4.3.10.1", "Combustíveis", "4.3.10", 2},
             {"4.3.10.11", "Gás", "4.3.10", 3},
             {"4.3.10.110", "Diesel", "4.3.10", 3}});
    // Two periods of validity make "Revenda" appear twice in the list.
    Incluir("TABELASPEDVIGENCIA", "CODIGOTABSPED, ESCRITURACAOINI",
            {{"4.3.07.01", EncodeDate(2011, 1, 1)}, {"4.3.07.01", EncodeDate(2015, 1, 1)}});
    NovaLinha();
    nControleTabelaSPED_U::TnControleTabelaSPED controle;
    EXPECT_THROW(controle.CriarControleTabelaSPED(), Exception);
    controle.SetCodigoTabelaSPED(Campo("NOME"));
    controle.CriarControleTabelaSPED();
    // The empty text between the groups is a separating row.
    EXPECT_EQ(Lista("NOME", "DESCRICAO"), ">Bases|Revenda|Revenda||Monofásicos|Combustíveis|Gás|Diesel");
    EXPECT_THROW(Escolher("NOME", "Combustíveis"), Exception);
    Escolher("NOME", "Gás");
    controle.AddTabelaSPEDGrupo("4.3.10");
    controle.OcultarCodigoSPED("4.3.10.110");
    EXPECT_EQ(Lista("NOME", "CODIGOTABSPED"), "||>11");
    // Hiding a code takes it from the list, yet it still passes validation.
    EXPECT_TRUE(controle.ValidarCodigo("4.3.10.110"));
    EXPECT_FALSE(controle.ValidarCodigo("4.3.07.01"));
    // A single code is admitted beside the group, and its own group's heading returns with it.
    controle.AddCodigoSPED("4.3.07.01");
    EXPECT_EQ(Lista("NOME", "CODIGOTABSPED", true), "|01|01||||>11");
    EXPECT_TRUE(controle.ValidarCodigo("4.3.07.01"));

    controle.LimparTabelaSPEDGrupo();
    // Moves the field from the single-code member to the other one, where choices are gathered
    // instead of replaced.
    controle.FrameCodTabelaSPED = std::exchange(controle.CodigoTabelaSPED, nullptr);
    Campo("NOME").Clear();
    for (const char *escolha : {"Diesel", "Gás", "Diesel"})
        Escolher("NOME", escolha);
    // Joined by ";" in the order of choosing, with the second "Diesel" not repeated.
    EXPECT_EQ(Campo("NOME").AsString(), "4.3.10.110;4.3.10.11");
}

TEST_F(LookupControls, TheStripWrapsItsTextAndTheSummaryTakesNoKeys)
{
    nFisFraMsgInfo_U::TnFisFraMsgInfo faixa;
    // Four repetitions make the text too long for one line.
    faixa.SetTextoInfo(QString("Execute a rotina de recálculo dos saldos. ").repeated(4));
    faixa.SetTextoAlignment(Qt::AlignRight);
    faixa.resize(faixa.sizeHint());
    faixa.show();
    // Aligning to the right must leave the vertical centring alone.
    EXPECT_EQ(faixa.TextoLayout(), Qt::AlignVCenter);
    // More than one and a half line heights means that the text takes at least two lines.
    EXPECT_GT(faixa.nLabel->heightForWidth(faixa.nLabel->width()), faixa.nLabel->fontMetrics().height() * 3 / 2);

    nFisFraCaptcha_U::TnFisFraCaptcha resumo;
    resumo.nDBEditNumero->setText("15");
    // The keys are sent straight to the box, without needing the focus, and must still change
    // nothing.
    QTest::keyClicks(resumo.nDBEditNumero, "7");
    EXPECT_EQ(resumo.nDBEditNumero->text(), "15");
}
