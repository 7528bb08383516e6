#include "nControleConsulta_U.h"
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
#include <QTimer>

using namespace nControleImposto_U;
using namespace nControleOperacaoFis_U;
using namespace nFisSfuncoes_U;

namespace {

/// Reads a list and gives up.
struct TnLeitor : TnRespostas {
    explicit TnLeitor(QString coluna) : coluna(std::move(coluna)) {}
    bool Escolher(TnDMClientDataSet &lista) override
    {
        if (Atualiza)
            lista.Refresh();
        const auto atual = lista.nClientDataSet.GetBookmark();
        QStringList linhas;
        lista.nClientDataSet.ForEach(
            [&] { linhas << (lista.nClientDataSet.GetBookmark() == atual ? ">" : "") + lista.Campo(coluna).Text(); });
        Lido = lista.Campo(coluna).Visible ? linhas.join('|').toStdString() : "hidden";
        return false;
    }
    QString coluna;
    bool Atualiza = false;
    std::string Lido;
};

struct TnFicha : TnDMClientDataSet {
    TnControleOperacaoFis Operacao;
    TnControleImposto Imposto;
    void DepoisConfigurar(TnFormulario &form) override
    {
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
        static int quantos = 1;
        static char nome[] = "teste", *argumentos[] = {nome, nullptr};
        if (!qApp)
            new QApplication(quantos, argumentos);
    }
    static void TearDownTestSuite() { delete qApp; }
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({"realtydict", "fiscaldesk"});
        CriarEmpresa();
        Incluir("GRUOPERACAOFIS", "CODIGOGRUOPERACAOFIS, DESCRGRUOPERACAOFIS, SIGLAESTADO",
                {{1, "Catarinenses", "SC"}, {12, "Gerais", {}}, {20, "Anexos", "RS"}, {71, "ECF", {}}});
        Incluir("OPERACAOFIS", "CODIGOOPERACAOFIS, CODIGOGRUOPERACAOFIS, DESCROPERACAOFIS, CLASSIFOPERACAOFIS, LANCACFOP, LANCAOPECOMPL",
                {{600, 1, "Crédito presumido", {}, "0", "1"},
                 {1250, 12, "Estorno de crédito", {}, "1", "0"},
                 {1600, 12, "Sem indicação", {}, {}, {}},
                 {1501, 20, "Saídas isentas", "Anexo 501.1", "0", "1"},
                 {3000, 71, "Dez", "L", "0", "0"},
                 {3001, 71, "Nove", "L", "0", "0"}});
        Incluir("OPERACAOFISITEM", "CODIGOOPERACAOFIS, CODIGOITEM, DESCRITEM",
                {{600, 1, "Têxtil"}, {600, 2, "Pescado"}, {1501, 1, "Livros"}});
        Incluir("IMPOSTOGRUPO", "CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO",
                {{"1", "Federais"}, {"10", "Retidos"}, {"2", "Estaduais"}, {"3", "Vazio"}});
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
        ficha->CriarForm();
        ficha->nClientDataSet.Append();
    }
    TField &Campo(const char *nome) const { return ficha->Campo(nome); }
    std::string Par(const char *um, const char *outro) const
    {
        return (Campo(um).AsString() + "/" + Campo(outro).AsString()).toStdString();
    }
    std::string Lista(const char *campo, const char *coluna, bool atualiza = false) const
    {
        TnLeitor leitor(coluna);
        leitor.Atualiza = atualiza;
        Campo(campo).Definicao.OnButtonClick(Campo(campo));
        return leitor.Lido;
    }
    void Escolher(const char *campo, const char *linha) const
    {
        TnRespostas pessoa{linha};
        Campo(campo).Definicao.OnButtonClick(Campo(campo));
    }
    TnFicha *ficha = nullptr;
};

}

TEST_F(LookupControls, ARowAndTheListAdmitOperationsByTheirOwnRules)
{
    using TnControle = TnControleOperacaoFis;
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
    Executar("delete from OPERACAOFIS where CODIGOGRUOPERACAOFIS = 71");
    Selecao().SetParam("CodigoEmpresa", 1);
    Selecao().SetParam("CodigoEstab", 1);
    NovaLinha();
    for (const auto &caso : casos) {
        SCOPED_TRACE(&caso - casos);
        TnControle controle;
        controle.FrameOperacaoFis = &Campo("OPERACAO");
        caso.Filtros(controle);
        const auto lista = controle.CriarCDS();
        controle.actRefresh(*lista);
        QStringList naLinha, naLista;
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
    Campo("OPERACAO").Clear();
    EXPECT_TRUE(ficha->Operacao.ValidarOperacaoGrupo());
    Campo("OPERACAO").Required = true;
    EXPECT_FALSE(ficha->Operacao.ValidarOperacaoGrupo());
    EXPECT_THROW(TnControle().ValidarOperacaoGrupo(), Exception);

    Executar("insert into OPERACAOFIS (CODIGOOPERACAOFIS) values (9999)");
    Campo("OPERACAO") = 9999;
    EXPECT_TRUE(ficha->Operacao.ValidarOperacaoGrupo()) << "another station has added it";
}

TEST_F(LookupControls, OperationsStandUnderTheirGroupsAndAnnexes)
{
    NovaLinha();
    Campo("OPERACAO") = 1600;
    EXPECT_EQ(Lista("OPERACAO", "GRUPOOPERACAO"), "01|01.00600|12|12.01250|>12.01600|20|Anexo 501|Anexo 501.1|71|L|L");
    EXPECT_EQ(Lista("OPERACAO", "CODIGOLANCAMENTO"), "hidden");
    EXPECT_THROW(Escolher("OPERACAO", "Anexo Va (RS)"), Exception);
    Escolher("OPERACAO", "Saídas isentas");
    EXPECT_EQ(Campo("OPERACAO").AsInteger(), 1501);

    Incluir("ECFOPERACAOFIS", "COMPETENCIA, VERSAOVALIDADOR, CODIGOOPERACAOFIS, CODIGOLANCAMENTO",
            {{EncodeDate(2015, 1, 1), "1", 3000, "10"}, {EncodeDate(2015, 1, 1), "1", 3001, "9.01"}});
    ficha->Operacao.AddOperacaoGrupo("71");
    EXPECT_EQ(Lista("OPERACAO", "CODIGOLANCAMENTO"), ">|9.01|10");
    Executar("delete from OPERACAOFIS where CODIGOOPERACAOFIS = 3000");
    EXPECT_EQ(Lista("OPERACAO", "DESCRICAO", true), ">ECF|Nove");
    ficha->EdEnabledField("OPERACAO", false);
    EXPECT_EQ(Lista("OPERACAO", "DESCRICAO"), "") << "a field that only shows has no list";
}

TEST_F(LookupControls, AnOperationIsTypedByItsCodeOrItsName)
{
    NovaLinha();
    ficha->Operacao.CriarControleOperacao(); // once more, as for a dialog
    ficha->Operacao.AddCodigoOperacaoExcecao(1600);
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
        Campo("OPERACAO") = 1;
        QString recusa;
        try {
            Campo("OPERACAO").SetText(caso.Texto);
        } catch (const Exception &erro) {
            recusa = erro.Message();
        }
        EXPECT_EQ((Campo("OPERACAO").AsString() + recusa).toStdString(), caso.Resultado);
    }
}

TEST_F(LookupControls, AnItemBelongsToItsOperation)
{
    NovaLinha();
    EXPECT_EQ(Lista("ITEM", "DESCRITEM"), ">Crédito presumido|Têxtil|Pescado|Saídas isentas|Livros");
    EXPECT_THROW(Escolher("ITEM", "Saídas isentas"), Exception);
    Escolher("ITEM", "Pescado");
    EXPECT_EQ(Par("OPERACAO", "ITEM"), "600/2");
    EXPECT_EQ(Lista("ITEM", "DESCRITEM"), "Crédito presumido|Têxtil|>Pescado");
    Campo("OPERACAO").SetText("1250");
    EXPECT_EQ(Par("OPERACAO", "ITEM"), "1250/0");
    EXPECT_FALSE(ficha->EdEnabledField("ITEM"));
    Campo("NOME") = "a";
    ficha->nClientDataSet.Post();
    ficha->nClientDataSet.AppendRecord({600, 1, {}, {}, "b"});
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
        return ValidarOperacaoFisComplementar(controle, 1, 1, operacao).left(26).toStdString();
    };
    EXPECT_EQ(validar(4100), "");
    EXPECT_EQ(validar(9999), "Código da Complementar inv");
    controle.FiltroEstadoAtivo = true;
    EXPECT_EQ(validar(1000), "");
    EXPECT_EQ(validar(4100), "Empresa não está configura");
    Incluir("OPCAOICMSPR", "CODIGOEMPRESA, CODIGOESTAB, DATAICMSPR, APURAICMSPR, REGIMEAPURACAO", {{1, 1, EncodeDate(2020, 1, 1), "1", 1}});
    EXPECT_EQ(validar(1690), "Operação não pode ser cada");

    for (const auto &[inicio, aceitas] :
         {std::pair{EncodeDate(2017, 1, 1), 0}, {EncodeDate(2010, 5, 1), 1}, {EncodeDate(2010, 4, 30), 2}}) {
        Selecao().SetParam("DataLctoFis_MAIORIGUAL", inicio);
        ConfigurarControleOperacaoFisComplementar(controle, "SP");
        EXPECT_EQ(controle.ValidarOperacao("1", "1", "1", "12", "17100") + controle.ValidarOperacao("1", "1", "1", "12", "49580"), aceitas);
    }
}

TEST_F(LookupControls, TaxesStandUnderTheAdmittedGroups)
{
    NovaLinha();
    TnControleImposto &controle = ficha->Imposto;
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
    EXPECT_EQ(Lista("IMPOSTO", "DESCRICAO"), ">Solto|Federais|IRPJ|Retidos|IRRF|IRRF antigo|Estaduais|ICMS");
    controle.AddImpostoGrupo("1");
    EXPECT_EQ(validos(), "++---");
    controle.DescrImposto = &Campo("NOME");
    EXPECT_THROW(Escolher("VARIACAO", "Retidos"), Exception);
    Escolher("VARIACAO", "IRRF antigo");
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO") + Campo("NOME").AsString().toStdString(), "1708/6IRRF antigo");
    controle.LimparImpostoGrupo();
    controle.AddImpostoGrupo("10");
    EXPECT_EQ(Lista("IMPOSTO", "PERIODOAPURACAO", true), "|Mensal|>IRRF 12/2006-2007");
    EXPECT_THROW(TnControleImposto().CriarControleImposto(), Exception);
}

TEST_F(LookupControls, APersonKeysBothByKeyboard)
{
    InstalarDialogos();
    const auto form = Mostrar<TnFrmVisual>(*ficha);
    const auto naLista = [&](int descer) {
        QTimer::singleShot(100, [=] {
            for (int i = 0; i < descer; ++i)
                Tecla(Qt::Key_Down);
            Tecla(Qt::Key_Return);
        });
        Tecla(Qt::Key_F4);
        form->activateWindow(); // no desktop does it here
    };
    naLista(3);
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Par("OPERACAO", "ITEM"), "1250/0");
    Digitar("1708"); // the item is passed over
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), "1708/") << "on the way to the variation";
    Tecla(Qt::Key_Return);
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), "/") << "half a pair was left";
    Tecla(Qt::Key_Backtab);
    naLista(2);
    Tecla(Qt::Key_Return);
    Letras("a");
    Tecla(Qt::Key_Backtab);
    EXPECT_EQ(Par("IMPOSTO", "VARIACAO"), "2089/1");
    ficha->nClientDataSet.Post();

    TnRespostas ninguem;
    TnUtils::DesabilitarConfirmacaoDelete(*ficha);
    Tecla(Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(PegarQtdRegistro("FICHA"), 0);
}
