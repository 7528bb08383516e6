/*
 * Runs three controls on a test database and compares what they answer, store or print with short
 * expected texts. Incluir seeds rows through InsertRegistro, and Linhas reads a query back as one
 * string, so a whole table is checked by one comparison. The Dirf and TaxGrid fixtures seed their
 * shared rows after the base SetUp has run, and the tests add their own. Steps within a test build
 * on each other: later expectations count on rows, messages and settings left by earlier calls, so
 * moving a call can change the results below it.
 */
#include "nBancoDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nControleAssinaturas_U.h"
#include "nControleDIRF.h"
#include "nControleQuarvelDados_U.h"
#include "nImpressao.h"
#include "nrwReport.h"
#include <QGuiApplication>

using namespace nControleDIRF;
using namespace nControleQuarvelDados_U;

namespace {

void Incluir(const QString &tabela, const QString &colunas, const std::vector<VariantList> &linhas)
{
    for (const VariantList &linha : linhas)
        InsertRegistro(tabela, colunas, linha);
}

/// "1 17, 2 12"
std::string Linhas(const QString &sql)
{
    QStringList linhas;
    // A query that can return several rows needs an order by, or the text would depend on the
    // order the database happens to choose.
    for (const auto lidas = ExecutarSQL(sql); !lidas->Eof(); lidas->Next()) {
        QStringList valores;
        for (int i = 0; i < lidas->FieldCount(); ++i) {
            const Variant valor = lidas->Fields(i).AsVariant();
            valores << (valor.IsNumeric() ? NumeroParaTexto(valor.AsFloat()) : valor.AsString());
        }
        linhas << valores.join(' ');
    }
    return linhas.join(", ").toStdString();
}

struct Dirf : BancoDeTeste {
    // TDateTime counts in days, so ano - 1 is 31 December 2022, in the year before, while ano +
    // 100 still falls in 2023.
    const TDateTime ano = EncodeDate(2023, 1, 1);
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        for (const int empresa : {1, 2, 3})
            CriarEmpresa(empresa);
        Incluir("RENDIMENTOANUAL", "ANO, LIMITETRIBUTAVEL, LIMITEISENTOTRIBEXCLUSIVA", {{ano, 28000, 40000}});
        // Company 2 has nothing withheld in the year, its 5 belonging to the year before;
        // companies 1 and 3 have 5 each. The options that look at the company as a whole depend on
        // this difference.
        Incluir("DIRFREG2DET", "CODIGOEMPRESA, ANOBASE, VALORRETIDO", {{1, ano, 5}, {2, ano, 0}, {2, ano - 1, 5}, {3, ano, 5}});
    }
};

struct TaxGrid : BancoDeTeste {
    TnListaMensagem mensagens;
    TnControleQuarvelDados dados;
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa(1);
        CriarEmpresa(2);
        Incluir("PRODUTO", "CODIGOEMPRESA, CODIGOPRODUTO, DESCRPRODUTO", {{1, 10, "a"}, {1, 11, "b"}, {2, 10, "c"}});
        // The control keeps a pointer to the list, which is declared before it and therefore
        // destroyed after it.
        dados.MsgTreeLista = &mensagens;
        dados.CodigoEmpresa = dados.CodigoEstab = 1;
    }
    // The inner braces fill the key that both kinds of rule begin with; the rates keep their
    // defaults until the caller sets them.
    template <class T> static T Regra(int empresa, int produto) { return {{empresa, 1, produto, 1, "SP", 5102, 0}}; }
    // A rate of -1 stands for one that was not given. What it does to a stored rate depends on
    // Auditoria, as the main test shows.
    void Principal(int empresa, int produto, double icms, double pis, TDateTime data = EncodeDate(2024, 1, 1))
    {
        auto regra = Regra<TGradeTributaria>(empresa, produto);
        regra.ALIQICMS = icms;
        regra.ALIQPIS = regra.ALIQCOFINS = pis;
        regra.DATAATUALIZACAO = data;
        dados.AddConfiguracaoGradeTrib(regra);
    }
    // Writes the queued rules and then empties the queue, so that the next call starts from
    // nothing but what is added after it.
    std::string Gravar()
    {
        dados.InserirDadosRecebidos();
        dados.DestruirObjetos();
        return Linhas("select CODIGOEMPRESA, CODIGOPRODUTO, ALIQICMS, ALIQPIS from GRADETRIBUTARIA order by 1, 2");
    }
};

using SignatureControl = BancoDeTeste;

}

TEST_F(Dirf, EachOptionKeepsItsBeneficiaries)
{
    // The limits are seeded for 2023 alone, so a date in 2022 finds none and the constructor
    // throws.
    EXPECT_THROW(TnControleDIRF("", 0, ano - 1), Exception);
    TnControleDIRF dirf("1..2", 0, ano + 100);
    const struct {
        int Empresa;
        double Rendimento, Retido, Montante;
    } pagos[] = {{1, 6000, 0, 0}, {1, 6000.01, 0, 0}, {1, 28000, 0, 0}, {1, 1, 0, 40000}, {1, 1, 1, 0}, {2, 28000, 0, 0}, {3, 1, 1, 0}};
    // One text per option, one sign per payment, + for kept. Option 5 gives --+++--: in company 1
    // an income of 28000, an amount of 40000 or any tax withheld is enough, but 6000.01 is not.
    // Company 2 drops out for having no tax withheld in the year, company 3 for lying outside
    // 1..2. Option 6 has the same thresholds without the test on the company, and option 7 keeps
    // that test but lets 6000.01 in. Options 0 and 8 keep nothing.
    const char *esperados[] = {"-------", "+++++++", "----+-+", "++++-+-", "+++++--", "--+++--", "--+++++", "-++++--", "-------"};
    for (int opcao = 0; opcao < 9; ++opcao) {
        dirf.OpOutEmp = opcao;
        std::string ficam;
        for (const auto &pago : pagos)
            ficam += dirf.PularRegistro(pago.Empresa, 2, "x", pago.Rendimento, pago.Retido, pago.Montante) ? '-' : '+';
        EXPECT_EQ(ficam, esperados[opcao]) << opcao;
    }
    // Third parties have an option and a limit of their own: under option 6 they need more than
    // 6000, where the payments above needed 28000.
    dirf.OpTerceiro = 6;
    EXPECT_TRUE(dirf.PodeExibir(ttbTerceiro, 2, 6000.01, 0, 0));
    EXPECT_FALSE(dirf.PodeExibir(ttbTerceiro, 2, 6000, 0, 0));

    Incluir("GRUPOEMPRESA", "CODIGOEMPRESAPROC, CODIGOGRUPOPROC", {{3, 9}});
    // Company 3 is not in the list "2" but comes in through group 9, and it has tax withheld.
    // Company 1 has too, yet is in neither the list nor the group.
    TnControleDIRF doGrupo("2", 9, ano);
    doGrupo.OpDiretor = 4;
    EXPECT_TRUE(doGrupo.PodeExibir(ttbDiretor, 3, 0, 0, 0));
    EXPECT_FALSE(doGrupo.PodeExibir(ttbDiretor, 1, 0, 0, 0));

    // The switch drops a record without tax withheld depending on the group of its tax: 5952 in
    // group 1.11 goes, 561 in group 1.01 stays.
    Incluir("IMPOSTO", "CODIGOIMPOSTO, VARIACAOIMPOSTO, CODIGOGRUPOIMPOSTO", {{5952, 1, "1.11"}, {561, 1, "1.01"}});
    EXPECT_FALSE(dirf.PularRegistroSemRetido(5952, 0));
    dirf.IgnorarSemRetido = true;
    EXPECT_TRUE(dirf.PularRegistroSemRetido(5952, 0));
    EXPECT_FALSE(dirf.PularRegistroSemRetido(5952, 1) || dirf.PularRegistroSemRetido(561, 0));
}

TEST_F(Dirf, BeneficiariesAreToldApartByTheirRecordsContractsAndShares)
{
    // A person with records of both types, like "ambos", counts as an employee; "terc" has type 2
    // alone and is a third party.
    Incluir("DIRFREG2", "CODIGOEMPRESA, INSCRFEDERALBENEF, ANOBASE, TIPOINFORME",
            {{1, "terc", ano, 2}, {1, "ambos", ano, 2}, {1, "ambos", ano, 1}});
    Incluir("TIPOCONTRATO", "CODIGOTIPOCONTR, TIPOCONTR", {{1, "01"}, {4, "04"}, {8, "08"}});
    Incluir("FUNCPESSOA", "CODIGOFUNCPESSOA, CPFFUNC", {{1, "diretor"}, {2, "ex"}, {3, "socio"}, {4, "saiu"}});
    // "ex" has a contract of type 04 and a later one of type 01, and is an employee. The contracts
    // of "socio" and "saiu" are with company 2, so they do not make either a director of company
    // 1.
    Incluir("FUNCCONTRATO", "CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOFUNCPESSOA, DATAADM, CODIGOTIPOCONTR",
            {{1, 1, 1, ano - 9, 4}, {1, 2, 2, ano - 9, 4}, {1, 3, 2, ano + 9, 1}, {2, 1, 3, ano, 8}, {2, 2, 4, ano, 8}});
    Incluir("SOCIO", "CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, INSCRFEDERAL, DATAINICIOSOCIO, DATAFIMSOCIO",
            {{1, 1, "a", "socio", ano, DataFinalAberta()}, {1, 2, "b", "saiu", ano - 9, ano - 1}, {1, 3, "c", "pago", ano - 9, ano - 1}});
    // A share that ended before the year still makes a director if something was paid within it:
    // "pago" got a payment on 6 January 2023, "saiu" one in December 2022.
    Incluir("INFORMERENDIMENTOOUTREND", "CODIGOEMPRESA, CODIGOSOCIO, DATAPGTO", {{1, 3, ano + 5}, {1, 2, ano - 5}});
    const TnControleDIRF dirf("", 0, ano);
    const std::pair<const char *, tnTipoBenef> casos[] = {{"terc", ttbTerceiro},  {"ambos", ttbFuncionario}, {"diretor", ttbDiretor},
                                                          {"ex", ttbFuncionario}, {"socio", ttbDiretor},     {"saiu", ttbFuncionario},
                                                          {"pago", ttbDiretor}};
    for (const auto &[cpf, tipo] : casos)
        EXPECT_EQ(dirf.Classificar(1, 1, cpf), tipo) << cpf;
}

TEST_F(TaxGrid, MainRulesAreAddedChangedAndPurged)
{
    dados.InscrFederalEstab = "11.222";
    Gravar();
    EXPECT_TRUE(mensagens.Texto().contains("para o estabelecimento 11.222"));
    Principal(1, 10, 17, -1);
    // The key is already queued, so the first rule stands and 99 is never stored.
    Principal(1, 10, 99, 99);
    Principal(2, 10, 12, 1.65, EncodeDate(2020, 1, 1));
    Principal(1, 11, 7, 2, EncodeDate(2023, 12, 31));
    dados.QtdeItem = 3;
    EXPECT_EQ(Gravar(), "1 10 17 0, 1 11 7 2, 2 10 12 1.65");
    EXPECT_TRUE(mensagens.Texto().contains("Atualizado a quantidade de 3 itens"));
    // Removes product 11, dated 31 December 2023, and keeps product 10, dated the next day. The
    // rule of 2020 survives because it belongs to company 2, not to the control's CodigoEmpresa.
    dados.ExcluirRegrasForaPeriodo(EncodeDate(2024, 3, 31));

    // With Auditoria on, -1 leaves the stored rate alone, so 17 stays. With it off, the same -1
    // turns 17 into 0.
    dados.Auditoria = true;
    Principal(1, 10, -1, 3);
    Principal(2, 10, -1, -1);
    EXPECT_EQ(Gravar(), "1 10 17 3, 2 10 12 1.65");
    dados.Auditoria = false;
    Principal(1, 10, -1, 4);
    EXPECT_EQ(Gravar(), "1 10 0 4, 2 10 12 1.65");
    EXPECT_FALSE(mensagens.TemErro());

    Principal(1, 10, 5, 5);
    // The value is too large to store, and the whole batch is undone: the valid change of product
    // 10 to 5 is lost too.
    Principal(1, 11, 1e30, 0);
    EXPECT_EQ(Gravar(), "1 10 0 4, 2 10 12 1.65");
    EXPECT_TRUE(mensagens.TemErro());
}

TEST_F(TaxGrid, OneExceptionOrCharacteristicDoesNotLoseTheOthers)
{
    const auto excecao = [&](int produto, std::optional<double> icms, std::optional<double> pis, const QString &texto) {
        auto regra = Regra<TGradeTributariaExcecao>(1, produto);
        regra.AliquotaICMS = icms;
        regra.AliquotaPIS = pis;
        regra.ValorCaracteristica = texto;
        dados.AddConfiguracaoGradeTribExcecao(regra);
    };
    // The two calls for product 10 end up in one row, an absent rate or empty text leaving the
    // other call's value. The 300 characters for product 11 fail alone, with one message, and the
    // next rule for that product is still stored.
    excecao(10, {}, 1.65, "d'água\nmineral");
    excecao(10, 12, {}, "");
    excecao(11, 1, 1, QString(300, 'x'));
    excecao(11, 7, {}, "b");
    dados.InserirDadosExcecao();
    const char *excecoes = "select ALIQUOTAICMS, ALIQUOTAPIS, DESCRICAOCARACTERISTICA from GRADETRIBUTARIAEXCECAO order by CODIGOPRODUTO";
    EXPECT_EQ(Linhas(excecoes), "12 1.65 d'água\nmineral, 7 0 b");
    EXPECT_EQ(mensagens.Itens().size(), 1);
    dados.ExcluirRegrasExcecao(10);
    EXPECT_EQ(Linhas(excecoes), "7 0 b");

    // SC gathers a and b from two calls, while PR, new and given only c, shows it in both columns.
    // "longe" is refused and adds the second message.
    dados.AddConfiguracaoGradeTribCaracteristica({1, 10, "SC", "SP", {}, {}, {}, "a", ""});
    dados.AddConfiguracaoGradeTribCaracteristica({1, 10, "longe", "SP", {}, {}, {}, "a", ""});
    dados.AddConfiguracaoGradeTribCaracteristica({1, 10, "SC", "SP", {}, {}, {}, "", "b"});
    dados.AddConfiguracaoGradeTribCaracteristica({1, 10, "PR", "SP", {}, {}, {}, "", "c"});
    dados.AddConfiguracaoGradeTribCaracteristica({2, 10, "PR", "SP", {}, {}, {}, "", "c"});
    dados.InserirDadosCaracteristica();
    const char *relacoes = "select CODIGOEMPRESA, SIGLAESTADOORIGEM, CARACICMS, CARACPIS from AUDITORRELACPRODCARACESTAD order by 1, 2";
    // Product 10 lies outside 11..20, so nothing goes; the blank list further down removes all of
    // company 1 and leaves company 2.
    dados.ExcluirRegraCaracteristica("11..20");
    EXPECT_EQ(Linhas(relacoes), "1 PR c c, 1 SC a b, 2 PR c c");
    EXPECT_EQ(mensagens.Itens().size(), 2);
    dados.ExcluirRegraCaracteristica(" ");
    EXPECT_EQ(Linhas(relacoes), "2 PR c c");
}

TEST_F(SignatureControl, PartnersAreReadOncePerCompanyAndOnlyWhenTheySign)
{
    // Qt needs the application object before fonts and text can be used, so it comes before the
    // report.
    AplicacaoDeTeste<QGuiApplication> programa;
    TnrwReport report("Balanço");
    TRecParams params{._AReport = &report, .Detalhe = report.AddSection(170), .TipoAssinSocio = 2, .DataPeriodo = EncodeDate(2024, 6, 30)};
    for (int coluna = 1; coluna <= 3; ++coluna)
        for (const QString &etiqueta : TnControlarAssinaturasEtiquetas::Etiquetas(coluna))
            report.AddLabel(params.Detalhe, etiqueta, 0, 0, 200);
    for (const int empresa : {1, 2}) {
        CriarEmpresa(empresa);
        Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (:EMPRESA)", {empresa});
        Incluir("SOCIO", "CODIGOEMPRESA, CODIGOSOCIO, NOMESOCIO, DATAINICIOSOCIO, PARTICIPAASSIS",
                {{empresa, 1, QString("S%1").arg(empresa), EncodeDate(2020, 1, 1), "1"}});
    }
    const auto imprimir = [&](nControleAssinaturas_U::TnControleAssinaturas &controle, int empresa) {
        report.Relatorio.Paginas.clear();
        report.SetCSLIsPageEnd(true);
        controle.ImprimirAssinaturas(empresa);
        QString nomes;
        // The partners' names are the texts of exactly two characters, which tells them from the
        // other labels on the page.
        for (const TnPagina &pagina : report.Relatorio.Paginas)
            for (const TnPagina::TnTexto &texto : pagina.Textos)
                nomes += texto.Texto.size() == 2 ? texto.Texto : QString();
        return nomes.toStdString();
    };
    nControleAssinaturas_U::TnControleAssinaturas controle(params);
    EXPECT_EQ(imprimir(controle, 1), "S1");
    // The second print still shows S1 because the partners of the last company are remembered.
    // Printing company 2 replaces them, so going back to company 1 reads the table again and finds
    // nobody.
    Executar("delete from SOCIO where CODIGOEMPRESA = 1");
    EXPECT_EQ(imprimir(controle, 1), "S1");
    EXPECT_EQ(imprimir(controle, 2), "S2");
    EXPECT_EQ(imprimir(controle, 1), "");
    EXPECT_FALSE(controle.Msg().isEmpty());
    params.TipoAssinSocio = 3;
    nControleAssinaturas_U::TnControleAssinaturas semSocios(params);
    EXPECT_EQ(imprimir(semSocios, 2), "");
}
