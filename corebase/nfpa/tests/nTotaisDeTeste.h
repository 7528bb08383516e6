/*
 * Prepares a small payroll for March 2024 and runs the totals report on it, so that tests can
 * compare the values of single rules. A test adds people with Empregado and Imposto, calls Listar,
 * then moves to a break and perhaps a contract with NaQuebra and NoContrato. Fpa, Texto and the
 * Conferir functions evaluate rules where those cursors stand.
 */
#pragma once
#include "nFolhaDeTeste.h"
#include "nFpaDPListarFpaTotal_U.h"

/// March 2024 is period 1. Contract type 1 is that of directors, 2 that of employees. Event 1 is the salary, 2 a deduction.
class TotaisDeTeste : public FolhaDeTeste {
protected:
    using TnValores = std::vector<std::pair<const char *, Variant>>;

    void SetUp() override
    {
        FolhaDeTeste::SetUp();
        AbrirPacotes({"realtydict"});
        // The module is created by name below, so its package has to be declared first.
        pacote.emplace("teste").Incluir("corebase_nfpa");
        p = CriarDM<nFpaDPListarFpaTotal_U::TnFpaDPListarFpaTotal>("TnFpaDPListarFpaTotal");
        CriarEstabelecimento(1, 2);
        Executar("update ESTAB set NOMEESTAB = 'Loja', INSCRFEDERAL = CODIGOESTAB");
        CriarPeriodo(1, "01/03/2024");
        Incluir("TIPOCONTRATO (CODIGOTIPOCONTR, TIPOCONTR, DESCRTIPOCONTR, CALCULAINSSEMP)",
                {"1, '04', 'Diretor', '0'", "2, '01', 'CLT', '1'"});
        Evento(1, "01.01.01", 1, "Salário");
        Evento(2, "06.01.01", 3, "Adiantamento");
    }
    void TearDown() override
    {
        // The reverse of SetUp: the module goes first, then the package that declares it, then the
        // base fixture.
        DestruirTodosDM();
        pacote.reset();
        FolhaDeTeste::TearDown();
    }

    static void Evento(int codigo, const char *estrutura, int tipo = 4, const char *descricao = "Base")
    {
        InsertRegistro("EVENTO", "CODIGOEVENTO, CODIGOESTRUT, TIPOEVENTO, DESCREVENTO", {codigo, estrutura, tipo, descricao});
    }
    /// With that salary in period 1, unless it is 0.
    static void Empregado(int contrato, double salario, int estab = 1, const char *classif = "01", int tipo = 2, const char *nome = "Ana")
    {
        // Creates the rows that the updates then change. These go by the contract number alone, so
        // a number used in two companies would change in both.
        CriarContrato(contrato, nome);
        Executar("update FUNCCONTRATO set CODIGOTIPOCONTR = ? where CODIGOFUNCCONTR = ?", {tipo, contrato});
        Executar("update FUNCLOCAL set CODIGOESTAB = ?, CLASSIFORGAN = ? where CODIGOFUNCCONTR = ?", {estab, classif, contrato});
        if (salario != 0)
            Calcular(1, contrato, 1, salario);
    }
    static void Imposto(int periodo, int contrato, const QString &colunas, const QString &valores, int seq = 1)
    {
        // valores goes in last, so a % sign followed by a digit in it isn't replaced.
        Incluir("IMPOSTOCALCULO (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, SEQ, COMPROCESSO, " + colunas + ")",
                {QString("1, %1, %2, %3, '1', %4").arg(periodo).arg(contrato).arg(seq).arg(valores)});
    }

    /// The monthly payroll of March by company, but for the parameters given.
    void Listar(const TnValores &parametros = {})
    {
        p->LimparParamsINI();
        // The defaults are set first, so a given parameter of the same name, such as another
        // pCompet, overwrites them.
        for (const TnValores &valores : {TnValores{{"pCodigoEmpresa", 1}, {"pCompet", "01/03/2024"}, {"pCodigoTipoCalc", 1}}, parametros})
            for (const auto &[nome, valor] : valores)
                p->Param(nome) = valor;
        p->Executar();
    }
    void NaQuebra(int quebra)
    {
        ASSERT_TRUE(p->cdsQuebra.FindKey({quebra}));
        // Finding the break doesn't limit the people by itself; each of the three lists gets the
        // range of the same key.
        for (TnClientDataSet *pessoas : {&p->cdsQuebraFunc, &p->cdsQuebraTerc, &p->cdsQuebraOutEmp})
            pessoas->SetRange({quebra});
    }
    void NoContrato(int contrato) { ASSERT_TRUE(p->cdsQuebraFunc.Locate("CodigoFuncContr", contrato)); }
    // A plain "x" becomes "fpa(x)"; a rule with fpa anywhere in it goes as it is, so an expression
    // of several calls can be tested.
    double Fpa(const QString &regra) { return p->ProcessarRegra(regra.contains("fpa") ? regra : "fpa(" + regra + ")").ValorDouble; }
    std::string Texto(const QString &regra) { return p->ProcessarRegra("fpa(" + regra + ")").ValorFormatado.toStdString(); }
    void Conferir(const std::vector<std::pair<const char *, double>> &esperados)
    {
        for (const auto &[regra, valor] : esperados)
            EXPECT_NEAR(Fpa(regra), valor, 1e-6) << regra;
    }
    void ConferirTextos(const std::vector<std::pair<const char *, const char *>> &esperados)
    {
        for (const auto &[regra, texto] : esperados)
            EXPECT_EQ(Texto(regra), texto) << regra;
    }
    /// "code=value" of the rule in each break.
    std::string PorQuebra(const QString &regra)
    {
        QStringList valores;
        // This loop moves cdsQuebra itself and sets no range on the lists of people, unlike
        // NaQuebra.
        p->cdsQuebra.ForEach([&] { valores << p->cdsQuebra["Codigo"].AsString() + '=' + NumeroParaTexto(Fpa(regra)); });
        return valores.join(' ').toStdString();
    }

    std::optional<TnPacote> pacote;
    nFpaDPListarFpaTotal_U::TnFpaDPListarFpaTotal *p = nullptr;
};
