/*
 * Answers the calls fpa(n, ...) that formulas make through the maths parser. Four functions list
 * the rules by number, each with a function that computes it and a scope that says whether and
 * under which key its value is kept; Regra() merges them into one table. fpaValorRegra is the way
 * in: it looks in the buffer cdsTotalRegra, runs the rule with a TnChamada, and stores the result.
 * Rules pass their test, column and formula to the class through shared fields, which have to be
 * set before a total is run. A total evaluates its formula row by row and so comes back to
 * fpaValorRegra, which is why that state is put back after each rule.
 */
#include "nFpaDPListarFpaTotal_U.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nUtil.h"
#include <QScopedValueRollback>
#include <cmath>

using namespace nFpaTipos;

// The numbered rules that give amounts.
namespace nFpaDPListarFpaTotal_U {
namespace {

using P = TnFpaDPListarFpaTotal;
using TnTeste = P::TnTeste;

/// One call of a rule, with the pieces that rules are made of.
struct TnChamada {
    // Both members are references, valid only during the call. Args[0] is the number of the rule,
    // so its parameters start at Args[1].
    P &p;
    const TnExtendedArray &Args;

    /// Empty where it wasn't given.
    QString Argumento(int posicao) const { return posicao < Args.size() ? NumeroParaTexto(Args[posicao]) : QString(); }

    /// fpa(n, 1, c) takes the contracts of type c, fpa(n, 2, c) those of situation c.
    void AjustarComparacao(TnTeste deSituacao = &P::VerificaSituacao) const
    {
        // With no parameter only the code is cleared; FTipo and FComparaMetodo stay as they were.
        if (Args.size() < 2)
            return p.FCodigoCompare.clear();
        p.FTipo = Args[1];
        // For fpa(150, 1, 3) FTipo becomes 1, the test is the one by contract type, and the code
        // compared is the text of 3. Any other kind leaves both test and code unchanged.
        if (p.FTipo == 1 || p.FTipo == 2) {
            p.FComparaMetodo = p.FTipo == 1 ? &P::VerificaTipoContrato : deSituacao;
            p.FCodigoCompare = Argumento(2);
        }
    }

    double Coluna(const char *tabela, const QString &coluna) const { return VarToFloatDef(p.PegarValorCampo(tabela, coluna)); }
    bool Rescindido() const { return !p.cdsResc.IsEmpty(); }
    double DoTerceiro(const char *campo) const { return p.cdsTercPgtoTotal[campo].AsFloat(); }

    // Reads all the rows loaded in cdsCE, because an event can occur more than once. Without a
    // match the result is 0.
    double Evento(int64_t codigo, const char *campo) const
    {
        double valor = 0;
        LerCada(p.cdsCE, [&] { valor += p.cdsCE["CodigoEvento"].AsInteger() == codigo ? p.cdsCE[campo].AsFloat() : 0; });
        return valor;
    }
    double Eventos(TnTeste teste, const char *campo) const
    {
        // Has to come before the next line: it may install a test by contract or situation, and
        // the event test must replace that one while the code to compare remains.
        AjustarComparacao();
        p.FComparaMetodo = teste;
        return p.TotalizarEvento(p.cdsCE[campo].Index());
    }

    double TotalizarTipo(TnProcessarTipo tipo) const
    {
        // The result isn't returned by the call but left in FValor, where the next total
        // overwrites it.
        p.ProcessarTotalQuebra(tipo);
        return p.FValor;
    }
    /// A formula, over the rows of a kind that pass the test.
    double Total(TnProcessarTipo tipo, const QString &formula, TnTeste teste = nullptr) const
    {
        // Formula and test are both set afresh each time. Leaving out the test clears the previous
        // one, so a filter meant for another total can't narrow this one.
        p.FRegraExecutar = formula;
        p.FComparaMetodo = teste;
        return TotalizarTipo(tipo);
    }
    /// Columns of the tax rows.
    double IC(const QStringList &colunas, TnTeste teste = nullptr) const
    {
        p.FComparaMetodo = teste;
        p.FComparaMetodoAux = &P::VerificaEhComplementar;
        double soma = 0;
        // Each column takes its own pass over the tax rows, since FCampoValor holds one name at a
        // time.
        for (const QString &coluna : colunas) {
            p.FCampoValor = coluna;
            soma += TotalizarTipo(nptImpostoCalculo);
        }
        return soma;
    }
    /// Columns of the GPS rates in force.
    double Taxa(const QStringList &colunas) const
    {
        // Must run before the columns are read, as they come from the current row of the GPS
        // table.
        p.PreparaTabelaGPS();
        double soma = 0;
        for (const QString &coluna : colunas)
            soma += nFpaTabelas::GPS->GetColByName(coluna).AsFloat();
        return soma;
    }
    bool GuiaDeOutraEmpresa() const { return p.cdsDebitoGPS["TipoGPS"].AsInteger() == 3; }
    double Guias(const char *coluna, bool deOutraEmpresa) const
    {
        double soma = 0;
        // Coluna() reads the guide on which cdsDebitoGPS stands, so it gives the right amount only
        // from inside this loop.
        LerCada(p.cdsDebitoGPS, [&] { soma += GuiaDeOutraEmpresa() == deOutraEmpresa ? Coluna("DEBITOGPS", coluna) : 0; });
        return soma;
    }
};
using C = const TnChamada &;

/// What a value depends on, and so under which key it is kept.
enum TnAlcance {
    DoContrato,
    DaQuebra,
    DaLinha, ///< a payee, payment, termination, tax row or guide, which has no key in the buffer: it is not kept
};

struct TnRegra {
    TnAlcance Alcance;
    // Receives the instance with each call, so the tables hold no reference to one and can be
    // shared by all.
    std::function<double(C)> Valor;
};
using TnRegras = std::map<int, TnRegra>;

// Both columns exist in cdsCE and in cdsCETotal, and PIS() reads them from either.
constexpr char Base[] = "BaseCalculo", Valor[] = "Valor";

// Formulas built here have a single argument, the form that the buffer can keep, so a total can
// reuse amounts already worked out for its contracts.
QString Fpa(int regra) { return QString("fpa(%1)").arg(regra); }

// Takes a pointer to the data set member, not a data set, because the instance is known only at
// the call. The field name is stored as a bare pointer and must be a literal, here and in the
// builders below.
TnRegra Campo(TnClientDataSet P::*dados, const char *campo)
{
    return {DaLinha, [=](C c) { return (c.p.*dados)[campo].AsFloat(); }};
}
TnRegra Colunas(TnAlcance alcance, const char *tabela, const QStringList &colunas)
{
    return {alcance, [=](C c) {
                double soma = 0;
                for (const QString &coluna : colunas)
                    soma += c.Coluna(tabela, coluna);
                return soma;
            }};
}
TnRegra Evento(int64_t codigo, const char *campo)
{
    return {DoContrato, [=](C c) { return c.Evento(codigo, campo); }};
}
TnRegra Eventos(TnTeste teste, const char *campo)
{
    return {DoContrato, [=](C c) { return c.Eventos(teste, campo); }};
}
TnRegra IRRFNormal(bool rescindido, const char *campo)
{
    // The same events go to one of two rules, depending on whether the contract has a termination.
    // Rules 104 and 472 therefore never both give an amount for one contract.
    return {DoContrato, [=](C c) { return c.Rescindido() == rescindido ? c.Eventos(&P::VerificaEventoIRRFNormal, campo) : 0; }};
}
/// The FGTS of the month, with that of a termination that has no guide of its own.
TnRegra FGTSDoMes(TnTeste doMes, TnTeste daRescisao, int sefip, const char *campo)
{
    // Counterpart of FGTSDaRescisao(). Rules 111 and 113 both ask CalcularComoSefip(0): where it
    // holds, the termination base is added to 111 and 113 gives 0; otherwise it appears in 113
    // alone.
    return {DoContrato, [=](C c) { return c.Eventos(doMes, campo) + (c.p.CalcularComoSefip(sefip) ? c.Eventos(daRescisao, campo) : 0); }};
}
TnRegra FGTSDaRescisao(TnTeste teste, const char *campo)
{
    return {DoContrato, [=](C c) { return c.p.CalcularComoSefip(0) ? 0 : c.Eventos(teste, campo); }};
}
/// fpa(n, 2) is that of vacations alone.
TnRegra PIS(TnAlcance alcance, const char *campo)
{
    return {alcance, [=](C c) {
                // The argument becomes the code that the test compares; fpa(115) leaves it empty.
                // For a break the sum runs over the accumulated cdsCETotal, not over the
                // contracts.
                c.p.FCodigoCompare = c.Argumento(1);
                c.p.FComparaMetodo = alcance == DaQuebra ? &P::VerificaEventoTotalPIS : &P::VerificaEventoPIS;
                return alcance == DaQuebra ? c.p.TotalizarTotalEvento(c.p.cdsCETotal[campo].Index())
                                           : c.p.TotalizarEvento(c.p.cdsCE[campo].Index());
            }};
}
TnRegra ProvisaoFerias(const QStringList &colunas)
{
    return {DoContrato, [=](C c) { return c.p.TotalizarProvisaoFerias(colunas); }};
}
TnRegra Contratos(const QString &formula)
{
    return {DaQuebra, [=](C c) {
                // Comes first because it chooses the test, which is then handed to Total()
                // explicitly; left out there, it would be reset to none. So fpa(150, 1, 3) adds
                // fpa(100) over the contracts of type 3.
                c.AjustarComparacao();
                return c.Total(nptFuncionario, formula, c.p.FComparaMetodo);
            }};
}
TnRegra Total(TnProcessarTipo tipo, int regra)
{
    // The formula text is made once, when the table is built, and copied into the rule.
    return {DaQuebra, [=, formula = Fpa(regra)](C c) { return c.Total(tipo, formula); }};
}
TnRegra Situacao(TnTeste teste)
{
    return {DaQuebra, [=](C c) {
                // These rules have the situation code as their first parameter, unlike the
                // contract totals, where the kind of comparison comes before it.
                c.p.FCodigoCompare = c.Argumento(1);
                return c.Total(nptSituacao, {}, teste);
            }};
}

TnRegras RegrasDeContratos()
{
    TnRegras regras{
        {6,
         {DoContrato,
          [](C c) {
              // A contract with a class type is paid by ValorAula of the current cdsQuebraFunc
              // row; the others take the salary from FUNCSALARIO.
              return c.p.cdsFunc["CodigoProfTipoAula"].AsInteger() > 0 ? c.p.cdsQuebraFunc["ValorAula"].AsFloat()
                                                                       : c.Coluna("FUNCSALARIO", "VALORSAL");
          }}},
        {9, Evento(5020, "Referencia")},
        {10, Evento(5020, Base)},
        {11, Colunas(DoContrato, "FUNCCONTRATO", {"DIACONTREXP"})},
        {12, Colunas(DoContrato, "FUNCCONTRATO", {"DIAPRORROGCONTREXP"})},
        {52, Campo(&P::cdsResc, "CodigoCausa")},
        {56, Colunas(DaLinha, "RESCISAO", {"DIASTRAB"})},
        {57, Colunas(DaLinha, "RESCISAO", {"DIASAVINDEN"})},
        {58, Colunas(DaLinha, "RESCISAO", {"DIASAVREAV"})},

        {100, Eventos(&P::VerificaEventoProvento, Valor)},
        {101, Eventos(&P::VerificaEventoVantagem, Valor)},
        {102, Eventos(&P::VerificaEventoDesconto, Valor)},
        {103, Evento(5020, Valor)},
        {104, IRRFNormal(false, Base)},
        {105, Eventos(&P::VerificaEventoIRRF13, Base)},
        {106, Eventos(&P::VerificaEventoIRRFFerias, Base)},
        {107, Eventos(&P::VerificaEventoIRRFLucro, Base)},
        {108, Eventos(&P::VerificaEventoBaseCalcINSSNormal, Base)},
        {109, Eventos(&P::VerificaEventoBaseCalcINSS13, Base)},
        {110, Eventos(&P::VerificaEventoBaseCalcINSSFerias, Base)},
        {111, FGTSDoMes(&P::VerificaEventoFGTSGFIP, &P::VerificaEventoFGTSGRRF, 0, Base)},
        {112, FGTSDoMes(&P::VerificaEventoFGTSGFIPCompl, &P::VerificaEventoFGTSGRRF, 112, Valor)},
        {113, FGTSDaRescisao(&P::VerificaEventoFGTSGRRF, Base)},
        {114, FGTSDaRescisao(&P::VerificaEventoFGTSGRRF, Valor)},
        {115, PIS(DoContrato, Base)},
        {116, PIS(DoContrato, Valor)},
        {117, {DoContrato, [](C c) { return c.Coluna("TIPOCONTRATO", "CALCULAINSSEMP") == 1 ? c.Evento(5041, Valor) : 0; }}},
        {118, Evento(5042, Valor)},
        {119, Evento(5043, Valor)},
        {128, FGTSDoMes(&P::VerificaEventoFGTSGFIP13, &P::VerificaEventoFGTSGRRF13, 128, Base)},
        {129, FGTSDoMes(&P::VerificaEventoFGTSGFIP13, &P::VerificaEventoFGTSGRRF13, 129, Valor)},
        {130, FGTSDaRescisao(&P::VerificaEventoFGTSGRRF13, Base)},
        {131, FGTSDaRescisao(&P::VerificaEventoFGTSGRRF13, Valor)},
        {132, IRRFNormal(false, Valor)},
        {133, Eventos(&P::VerificaEventoIRRF13, Valor)},
        {134, Eventos(&P::VerificaEventoIRRFFerias, Valor)},
        {135, Eventos(&P::VerificaEventoIRRFLucro, Valor)},
        {469, Eventos(&P::VerificaEventoBaseCalcINSSNormalComFerias, Base)},
        {472, IRRFNormal(true, Base)},
        {473, IRRFNormal(true, Valor)},
        {474, PIS(DaQuebra, Base)},
        {475, PIS(DaQuebra, Valor)},
        {476, Eventos(&P::VerificaEventoTotalRescisao, Valor)},

        {120, ProvisaoFerias({"AJUSTE", "AJUSTE1TERC", "MES", "MES1TERC"})},
        {121, ProvisaoFerias({"AJUSTEINSS", "MESINSS"})},
        {122, ProvisaoFerias({"AJUSTEFGTS", "MESFGTS"})},
        {123, ProvisaoFerias({"AJUSTEPIS", "MESPIS"})},
        {124, Colunas(DoContrato, "PROVISAO13", {"AJUSTE", "MES"})},
        {125, Colunas(DoContrato, "PROVISAO13", {"AJUSTEINSS", "MESINSS"})},
        {126, Colunas(DoContrato, "PROVISAO13", {"AJUSTEFGTS", "MESFGTS"})},
        {127, Colunas(DoContrato, "PROVISAO13", {"AJUSTEPIS", "MESPIS"})},

        {158, Contratos("fpa(108)-fpa(469)")},
        {170,
         {DaQuebra,
          [](C c) {
              // Here fpa(170, 2, c) compares situations with VerificaSituacaoIgual instead of the
              // usual test. TotalizarTipo() is called directly, so the test just chosen isn't
              // reset.
              c.AjustarComparacao(&P::VerificaSituacaoIgual);
              return c.TotalizarTipo(nptFuncionarioQTD);
          }}},
        {171, Total(nptFuncionario, 9)},
        {172, Total(nptFuncionario, 10)},
        {401, Situacao(&P::VerificaSituacaoProvento)},
        {402, Situacao(&P::VerificaSituacaoVantagem)},
        {403, Situacao(&P::VerificaSituacaoDesconto)},
        {404, Situacao(&P::VerificaSituacaoOutros)},
        {405, Situacao(&P::VerificaSituacaoOutrosProventos)},
        {406, Situacao(&P::VerificaSituacaoOutrosDescontos)},
        {407,
         {DaQuebra,
          [](C c) {
              // Uses a pass of its own in place of ProcessarTotalQuebra(), but the result arrives
              // in FValor all the same.
              c.p.FCodigoCompare = c.Argumento(1);
              c.p.FComparaMetodo = &P::VerificaSituacaoQtde;
              c.p.ProcessarTotalQuebraFuncSituacaoQtde();
              return c.p.FValor;
          }}},
        {464, {DaQuebra, [](C c) { return c.TotalizarTipo(nptFuncionarioValorDeducaoIRRF); }}},
    };
    // Runs of totals: the first one, the rule of a contract that it adds up, and how many follow on.
    for (const auto [total, doContrato, quantos] : {std::array{150, 100, 20}, {185, 128, 4}, {193, 132, 4}, {470, 472, 2}, {477, 476, 1}})
        for (int i = 0; i < quantos; ++i)
            regras.try_emplace(total + i, Contratos(Fpa(doContrato + i)));
    // By now 150 to 169 total rules 100 to 119, with one exception: 158 was listed above with its
    // own formula, and try_emplace leaves an existing number alone. The run therefore has to be
    // added after the list.
    return regras;
}

TnRegra IC(const QStringList &colunas, TnTeste teste = nullptr)
{
    return {DaQuebra, [=](C c) { return c.IC(colunas, teste); }};
}
/// fpa(n, 1) is that of the grouping's other periods.
TnRegra ICDaGuia(const QStringList &colunas, bool deQualquerGuia = false)
{
    return {DaLinha, [=](C c) {
                // Set before IC(), which installs VerificaEhComplementar as the second test. For a
                // guide of type 3 the rule gives 0, except 368, which is allowed for every guide.
                c.p.FCodigoCompareAux = c.Argumento(1);
                return deQualquerGuia || !c.GuiaDeOutraEmpresa() ? c.IC(colunas) : 0;
            }};
}

// Joins two sources: the employees' tax rows and, through fpa(299), the payees.
double AcrescimoSAT(C c) { return c.IC({"AcresSAT"}) + c.Total(nptTerceiro, "fpa(299)"); }
// A company that opts for Simples still has the part found in the tax rows; only the payees'
// amount is dropped.
double ParteTerceiros(C c) { return c.IC({"INSSParteTerc"}) + (c.p.EmpOptaSimples ? 0 : c.Total(nptTerceiro, "fpa(268)")); }
/// Below zero where the deductions are more than is owed.
double INSSARecolher(C c)
{
    // Adds what is owed and takes off what was deducted, exempted or compensated on guides. With
    // contributions of 900, SAT 50, other entities 100, deductions 150 and compensations 80, it
    // gives 820. Nothing stops the result at zero.
    return c.IC({"ValorINSS", "ValorINSS13", "INSSParteEmp", "INSSParteSat", "AcresFAP", "INSSDirAuton"}) + AcrescimoSAT(c)
        + ParteTerceiros(c) - c.IC({"SalFamilia", "Deducao", "ISENCAOFILANTROPICA"}) - c.Total(nptGPS, "fpa(358)+fpa(359)");
}

TnRegras RegrasDeImpostos()
{
    // Rules 183 and 184 divide the same two bases between directors and employees. Rule 506 reads
    // a column of the tax row at hand, and 507 adds that same column over the rows.
    return {
        {173, IC({"ValorINSS"})},
        {174, IC({"INSSParteEmp"})},
        {175, IC({"INSSEntFinanc"})},
        {176, IC({"INSSParteSat", "AcresFAP"})},
        {177, IC({"INSSDirAuton"})},
        {178, {DaQuebra, AcrescimoSAT}},
        {179, {DaQuebra, ParteTerceiros}},
        {180, IC({"SalFamilia"})},
        {181, IC({"Deducao"})},
        {182, {DaQuebra, INSSARecolher}},
        {183, IC({"BaseINSSEmp", "BaseINSS13Emp"}, &P::VerificaDiretor)},
        {184, IC({"BaseINSSEmp", "BaseINSS13Emp"}, &P::VerificaFuncionario)},
        {189, IC({"ValorFgtsNorm"})},
        {190, IC({"ValorFgts13"})},
        {191, IC({"ValorAdicFGTSNorm"})},
        {192, IC({"ValorAdicFGTS13"})},
        {197, IC({"ISENCAOFILANTROPICA"})},
        {352, ICDaGuia({"INSSEntFinanc"})},
        {353, ICDaGuia({"INSSParteSat", "AcresFAP"})},
        {354, ICDaGuia({"INSSDirAuton"})},
        {355, ICDaGuia({"AcresSAT"})},
        {368, ICDaGuia({"AcresFAP"}, true)},
        {450, IC({"BasePisNorm"})},
        {451, IC({"ValorPisNorm"})},
        {452, IC({"BasePis13"})},
        {453, IC({"ValorPis13"})},
        {461, IC({"ValorINSS13"})},
        {484, IC({"IsencaoConvenios"})},
        {504, IC({"VALORRETSEST"})},
        {505, IC({"VALORRETSENAT"})},
        {506, Colunas(DaLinha, "IMPOSTOCALCULO", {"BASEINSSCVA"})},
        {507, IC({"BASEINSSCVA"})},
    };
}

// Holds a pointer to a method of the class, which is called for the payment that is current at
// that moment.
TnRegra Servicos(double (P::*soma)())
{
    return {DaLinha, [=](C c) { return (c.p.*soma)(); }};
}
TnRegra DoTerceiro(const char *campo) { return Campo(&P::cdsTercPgtoTotal, campo); }

double DescontosDoPagamento(C c)
{
    return c.p.PegarTercPgotServValorOutrosDesc() + c.p.PegarTercPgotServValorPensaoJud() + c.p.PegarTercPgotServValorISS();
}
double LiquidoDoPagamento(C c)
{
    // A gross amount of 1000 with discounts of 80, INSS 110, income tax 20 and contribution 25
    // leaves 765.
    return c.p.PegarTercPgtoServValorBruto() - DescontosDoPagamento(c) - c.p.PegarTercPgtoServValorINSS()
        - c.p.PegarTercPgotServValorIRRetido() - c.p.PegarTercPgotServValorContribTerc();
}
double ImpostoDoPagamento(C c)
{
    // A code on the payment itself takes precedence; 0 or an empty one falls back to the GPS
    // table. It is a code, carried as a number only because rules return double.
    const double proprio = c.Coluna("TERCEIROPGTO", "CODIGOIMPOSTOGPS");
    return proprio > 0 ? proprio : c.Taxa({"CODIGOIMPOSTO"});
}
double EmpresaNoPagamento(C c)
{
    if (!c.p.VerificaCalcularIsencaoGPS())
        return 0;
    // The two rates are percentages and are added first: 20 and 2.5 on a base of 2000 give 450.
    // The company option is applied to that amount afterwards.
    const double parte = c.Taxa({"PERCPARTEEMP", "PERCENTFINANC"}) / 100 * c.p.PegarTercPgotServValorBaseGPS();
    return c.p.CalcularPorOpcaoEmpresa(c.p.PegarValorCampo("TERCEIROPGTO", "CODIGOOUTEMP").AsInteger(), parte);
}
// The same three deductions as DescontosDoPagamento(), but read from the totals in
// cdsTercPgtoTotal. A change to what counts as a discount has to be made in both, or rules 252 and
// 263 drift apart.
double DescontosDoTerceiro(C c) { return c.DoTerceiro("Descontos") + c.DoTerceiro("PensaoJud") + c.DoTerceiro("ValorISS"); }
double LiquidoDoTerceiro(C c)
{
    return c.DoTerceiro("ValorBruto") - DescontosDoTerceiro(c) - c.DoTerceiro("ValorINSS") - c.DoTerceiro("IRRetido")
        - c.DoTerceiro("ContribTerc");
}
double EmpresaNosAutonomos(C c)
{
    if (c.p.EmpOptaSimples)
        return 0;
    // The rural producers are left out of the base by the test. Rates of 20 and 2.5 on the
    // remaining 4000 give 900.
    return c.Taxa({"PERCDIRAUTON", "PERCENTFINANC"}) * c.Total(nptBaseOnerada, {}, &P::VerificaNaoProdutorRural) / 100;
}
double IsencaoNosAutonomos(C c)
{
    // Takes the exempt share of the employer's part: payments of 5000 at 20 percent, with an
    // exemption of 50 percent, give 500.
    return c.Taxa({"PERCPARTEEMP"}) / 100 * c.Total(nptPagamento, "fpa(254)", &P::VerificaCalcularIsencaoGPS)
        * (c.Taxa({"PERCISENCAOFILANT"}) / 100);
}

// Of what a rural producer pays, these shares are social security's; the rest goes to other entities.
constexpr double K1 = 0.91304347826086, K2 = 0.91228070175438;

double OutrasEntidades(C c)
{
    if (c.p.EmpOptaSimples)
        return 0;
    // Rural producers are totalled separately from the others because only their amounts are split
    // by K1 and K2.
    const double pessoas = c.Total(nptTerceiro, "fpa(268)", &P::VerificaProdutorRuralTerceiro);
    const double empresas = c.Total(nptOutraEmpresa, "fpa(293)", &P::VerificaProdutorRuralOutraEmpresa);
    // The share is taken as what is left after K2, so it complements INSSDosPagamentos(): of 285
    // from rural companies about 25 comes here and 260 goes there. Rounding is applied to each
    // total, not to each payment.
    return c.IC({"INSSParteTerc"}) + RoundValor(pessoas - pessoas * K1) + c.Total(nptTerceiro, "fpa(268)", &P::VerificaNaoProdutorRural)
        + RoundValor(empresas - empresas * K2);
}
double INSSDosPagamentos(C c)
{
    if (c.p.EmpOptaSimples)
        return 0;
    // Payees enter with fpa(483), which is their INSS less the part in ValorINSSAutonomos, while
    // companies enter with fpa(293). Only the rural totals are multiplied by K1 or K2; the others
    // count in full.
    return c.Total(nptOutraEmpresa, "fpa(293)", &P::VerificaNaoProdutorRuralOutraEmpresa)
        + RoundValor(c.Total(nptTerceiro, "fpa(483)", &P::VerificaProdutorRuralTerceiro) * K1)
        + c.Total(nptTerceiro, "fpa(483)", &P::VerificaNaoProdutorRural)
        + RoundValor(c.Total(nptOutraEmpresa, "fpa(293)", &P::VerificaProdutorRuralOutraEmpresa) * K2);
}

TnRegras RegrasDePagamentos()
{
    // Rules 251 to 260 speak of a single payment and 262 to 268 of the payee's totals, so the two
    // groups read from different places.
    TnRegras regras{
        {200, Campo(&P::cdsTerc, "CodigoTerc")},
        {250, Campo(&P::cdsTercPgto, "Seq")},
        {251, Servicos(&P::PegarTercPgtoServValorBruto)},
        {252, {DaLinha, DescontosDoPagamento}},
        {253, {DaLinha, LiquidoDoPagamento}},
        {254, Servicos(&P::PegarTercPgotServValorBaseGPS)},
        {256, Servicos(&P::PegarTercPgotServValorIRRetido)},
        {257, Servicos(&P::PegarTercPgotServValorContribTerc)},
        {259, Colunas(DaLinha, "TERCEIROPGTO", {"PERCGPS"})},
        {260, Servicos(&P::PegarTercPgtoServValorINSS)},
        {261, {DaLinha, ImpostoDoPagamento}},
        {262, DoTerceiro("ValorBruto")},
        {263, {DaLinha, DescontosDoTerceiro}},
        {264, {DaLinha, LiquidoDoTerceiro}},
        {265, DoTerceiro("BaseGPS")},
        {266, DoTerceiro("IRRetido")},
        {267, DoTerceiro("ContribTerc")},
        {268, DoTerceiro("ValorINSS")},
        {276, {DaLinha, EmpresaNosAutonomos}},
        {277, {DaLinha, IsencaoNosAutonomos}},
        {298, Colunas(DaLinha, "TERCEIROPGTO", {"ACRESSAT"})},
        {299, DoTerceiro("AcresSAT")},
        {465, {DaLinha, EmpresaNoPagamento}},
        {466, DoTerceiro("ValorINSSEmpresa")},
        {467, Total(nptTerceiro, 466)},
        {483, {DaLinha, [](C c) { return c.DoTerceiro("ValorINSS") - c.DoTerceiro("ValorINSSAutonomos"); }}},

        {280, Campo(&P::cdsOutEmp, "CodigoOutEmp")},
        {285, Campo(&P::cdsOutEmpPgto, "Seq")},
        {291, Campo(&P::cdsOutEmpPgtoTotal, "ValorBruto")},
        {292, Campo(&P::cdsOutEmpPgtoTotal, "BaseCalculoINSS")},
        {293, Campo(&P::cdsOutEmpPgtoTotal, "ValorGPS")},
        {294, Total(nptOutraEmpresa, 291)},
        {295, Total(nptOutraEmpresa, 292)},
        {296, {DaQuebra, [](C c) { return c.p.EmpOptaSimples ? 0 : c.Total(nptOutraEmpresa, "fpa(293)"); }}},
        {468, {DaLinha, [](C c) { return c.Coluna("OUTRAEMPPGTO", "GPSVALOR") * c.Taxa({"PERCISENCAOFILANT"}) / 100; }}},
        {481, {DaQuebra, OutrasEntidades}},
        {482, {DaQuebra, INSSDosPagamentos}},
    };
    // The totals over payees lie seven numbers above the amounts they add: 262 is totalled by 269,
    // and 268 by 275. Moving either block breaks this link.
    for (int regra = 262; regra <= 268; ++regra)
        regras.emplace(regra + 7, Total(nptTerceiro, regra));
    return regras;
}

TnRegra DaGuia(const char *coluna) { return Colunas(DaLinha, "DEBITOGPS", {coluna}); }
TnRegra Taxa(const char *coluna)
{
    // Prepares the GPS table anew on each call and keeps nothing, so the rate belongs to the table
    // row selected at that moment.
    return {DaLinha, [=](C c) { return c.Taxa({coluna}); }};
}
TnRegra Guias(const char *coluna, bool deOutraEmpresa)
{
    // The flag picks one side: rules 478 and 479 add the guides of type 3, and 480 adds all the
    // others.
    return {DaQuebra, [=](C c) { return c.Guias(coluna, deOutraEmpresa); }};
}
TnRegra Sindical(const char *coluna, TnTeste teste)
{
    return {DaQuebra, [=](C c) {
                // The column is passed through FCampoValor and the formula stays empty, so what is
                // summed depends on this line and the test only selects the debits.
                c.p.FCampoValor = coluna;
                return c.Total(nptDebitoSindical, {}, teste);
            }};
}

TnRegras RegrasDeDebitos()
{
    // Amounts of a guide come from the current row of DEBITOGPS, and 459 and 460 total 358 and 359
    // over the guides. Rules 370 to 373 and 374 to 377 apply the same four tests in the same
    // order, first to TOTALREM and then to VALORDEBITO.
    return {
        {350, DaGuia("VALORSEGURADO")},
        {351, DaGuia("VALOREMPRESA")},
        {356, DaGuia("VALORTERCEIRO")},
        {357, DaGuia("VALORDEDUCAO")},
        {358, DaGuia("VALORCOMPENSACAO")},
        {359, DaGuia("VALORCOMPENSACAOMOBRA")},
        {360, DaGuia("VALORREAL")},
        {361, DaGuia("VALORDEBITO")},
        {362, DaGuia("VALORSALCONTRIBFUNC")},
        {363, DaGuia("VALORSALCONTRIBDIR")},
        {364, DaGuia("VALORSALCONTRIBTERC")},
        {462, DaGuia("ISENCAOFILANTROPICA")},
        {366, Taxa("TERCEIROS")},
        {367, Taxa("CODIGOFPAS")},
        {454, Taxa("PERCPARTEEMP")},
        {455, Taxa("PERCENTFINANC")},
        {456, Taxa("PERCPARTESAT")},
        {457, Taxa("PERCDIRAUTON")},
        {458, Taxa("PERCPARTETERC")},
        {463, Taxa("PERCACRESCFAP")},
        {459, Total(nptGPS, 358)},
        {460, Total(nptGPS, 359)},
        {478, Guias("VALOREMPRESA", true)},
        {479, Guias("VALORTERCEIRO", true)},
        {480, Guias("VALORTERCEIRO", false)},

        {370, Sindical("TOTALREM", &P::VerificaContribuicaoSindical)},
        {371, Sindical("TOTALREM", &P::VerificaContribuicaoConfederativa)},
        {372, Sindical("TOTALREM", &P::VerificaContribuicaoAssistencial)},
        {373, Sindical("TOTALREM", &P::VerificaMensalidadeSindical)},
        {374, Sindical("VALORDEBITO", &P::VerificaContribuicaoSindical)},
        {375, Sindical("VALORDEBITO", &P::VerificaContribuicaoConfederativa)},
        {376, Sindical("VALORDEBITO", &P::VerificaContribuicaoAssistencial)},
        {377, Sindical("VALORDEBITO", &P::VerificaMensalidadeSindical)},
    };
}

/// Rule 400 gives 0, like every number that has no rule.
const TnRegra &Regra(int numero)
{
    // Has the scope of a contract, so the 0 of an unknown number can be kept in the buffer like
    // any other value.
    static const TnRegra zero{DoContrato, [](C) { return 0.0; }};
    static const TnRegras regras = [] {
        TnRegras todas;
        // merge() doesn't overwrite: if two groups listed the same number, the earlier group would
        // win without any error. A new rule needs a number that is free in all four.
        for (const auto grupo : {RegrasDeContratos, RegrasDeImpostos, RegrasDePagamentos, RegrasDeDebitos})
            todas.merge(grupo());
        return todas;
    }();
    const auto regra = regras.find(numero);
    return regra == regras.end() ? zero : regra->second;
}

}

double fpaValorRegra(TnMathParser &parser, const TnExtendedArray &argumentos)
{
    // The pointer form of any_cast gives null when the parser's owner has another type, where the
    // value form would throw.
    P *const *dono = std::any_cast<P *>(&parser.Owner);
    // Checked before the conversion to int, which is undefined for a number out of range. A
    // fraction, NaN or infinity is turned away here too and gives 0.
    if (!dono || argumentos.isEmpty() || argumentos[0] != std::trunc(argumentos[0]) || std::abs(argumentos[0]) > INT_MAX)
        return 0;
    P &p = **dono;
    const int numero = int(argumentos[0]);
    const TnRegra &regra = Regra(numero);

    TnClientDataSet &buffer = p.cdsTotalRegra;
    // The key has no place for parameters, so only fpa(n) alone can be kept: fpa(150, 1, 3) would
    // otherwise overwrite the meaning of fpa(150). Values reached while FTipo is 2, the comparison
    // by situation, aren't kept either.
    const bool guardar = regra.Alcance != DaLinha && argumentos.size() == 1 && p.FTipo != 2;
    // Negated so that breaks and contracts can share one buffer: break 7 is kept under -7 and
    // contract 7 under 7.
    const int64_t daQuebra = -p.cdsQuebra["IDQuebra"].AsInteger();
    // Fixed before the rule runs, so the key doesn't depend on where the rule leaves the cursors.
    // Without a contract loaded, a contract rule is kept for the break.
    const int64_t chave = regra.Alcance == DaQuebra || p.cdsQuebraFunc.IsEmpty() ? daQuebra : p.cdsQuebraFunc["IDQuebraFunc"].AsInteger();
    if (guardar && !p.FIgnorarBuffer && buffer.FindKey({chave, numero, 0, 0}))
        return buffer["Valor"].AsFloat();

    p.FTipoPessoa = ntpFuncionario;
    // Copies the TnEstadoRegra part of the instance and puts it back on leaving, also after an
    // exception. Without it, a rule evaluated inside a total would leave its own test behind, and
    // the outer total would go on with that one for its remaining rows.
    const QScopedValueRollback<TnEstadoRegra> restaurarComparacao(p);
    const double valor = regra.Valor({p, argumentos});
    // Looks again because the key can exist by now: with FIgnorarBuffer the first lookup was
    // skipped, and nested calls write to the same buffer. An existing value stays as it is.
    if (guardar && !buffer.FindKey({chave, numero, 0, 0}))
        buffer.AppendRecord({chave, numero, 0, 0, valor});
    return valor;
}

}
