/*
 * Answers questions about a company's tax profile and turns tax data into the codes and amounts
 * used for auditing. The profile methods pass the current company, establishment and start date to
 * shared control objects before asking them, so those fields must be set first. CarregarTipoDebito
 * keeps its code table and the profit regime between calls and reloads the regime when company,
 * establishment or date change. The ICMS and movement helpers work on their arguments, apart from
 * the model list that AuditarReducaoBSCalc consults.
 */
#include "nFisQuarvelFuncoes_U.h"
#include "nDateUtil.h"
#include "nFisDMControleEstab_U.h"
#include "nFisSConstsCST.h"
#include "nNomesValores.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilIPI_U.h"
#include "nUtilOpcaoECF_U.h"
#include "nUtilOpcaoEFD_U.h"
#include "nUtilSSimplesFederal_U.h"

using namespace nFisTipos;

namespace nFisQuarvel {

static constexpr int LucroReal = 1, LucroPresumido = 5;

// Callers share one instance, so its fields and loaded tables carry over from one call to the next
// until they are cleared or the instance is released.
TnFisQuarvelFuncoes &ControleMirvaneAuditor() { return TnSingleton<TnFisQuarvelFuncoes>::GetInstance(); }
void ControleMirvaneAuditorDestroy() { TnSingleton<TnFisQuarvelFuncoes>::ReleaseInstance(); }

// Dropping the tables also makes the next CarregarTipoDebito determine the profit regime again,
// since both are loaded together.
void TnFisQuarvelFuncoes::LimparVariaveis()
{
    FSistemaTributacao.clear();
    FRegimeTributacao = FTipoAtividade = 0;
    tabelasSped.reset();
}

// ---- the company's profile

QString TnFisQuarvelFuncoes::GetSiglaEstadoEstab() const
{
    return nFisDMControleEstab_U::ControleEstab().AsString(FCodigoEmpresa, FCodigoEstab, "SIGLAESTADO");
}

double TnFisQuarvelFuncoes::DoEstado(const QString &coluna) const
{
    return PegarValorCampo("ESTADO", coluna, "SIGLAESTADO = :ESTADO", {GetSiglaEstadoEstab()}).AsFloat();
}

// Looks at the period from the start date to the end of its month: a start of 10 March gives 10 to
// 31 March. The answer comes back through optante.
bool TnFisQuarvelFuncoes::EhOptanteSimples() const
{
    auto &simples = nUtilSSimplesFederal_U::ControleSSIMPLESFederal();
    simples.CodigoEmpresa = FCodigoEmpresa;
    simples.DataInicial = FDataInicial.Data();
    simples.DataFinal = EndOfTheMonth(FDataInicial).Data();
    bool optante = false;
    simples.ProcurarDataOpcao(simples.DataFinal, optante);
    return optante;
}

// Gives 0 when there is no option at that date, which callers treat as neither of the two known
// forms.
int TnFisQuarvelFuncoes::FormaECF(TDateTime data) const
{
    auto &ecf = nUtilOpcaoECF_U::ControleOpcaoECF();
    ecf.CodigoEmpresa = FCodigoEmpresa;
    ecf.CodigoEstab = FCodigoEstab;
    ecf.DataOpcao = data.Data();
    return ecf.EhOptanteECF() ? ecf.GetFormaTribLucro() : 0;
}

QString TnFisQuarvelFuncoes::CarregarTributacaoECF() const
{
    const int forma = FormaECF(FDataInicial);
    return forma == LucroReal ? "R" : forma == LucroPresumido ? "P" : "";
}

void TnFisQuarvelFuncoes::CarregarTipoTributacaoECF()
{
    FEhLucroReal = FormaECF(FDataInicial) == LucroReal;
    // Remembers what the flag was determined for, so that CarregarTipoDebito can tell when it is
    // out of date.
    chaveLucroReal = {FCodigoEmpresa, FCodigoEstab, FDataInicial};
}

// Also sets FOpcaoEFD as a side effect: "N" with an empty result when there is no option,
// otherwise "S" with the name of the incidence, such as "RCC" for 2.
QString TnFisQuarvelFuncoes::CarregarTributacaoEFD()
{
    static constexpr TnNomeValor incidencias[] = {{u"RNC", 1}, {u"RCC", 2}, {u"LRERCC", 3}};
    FOpcaoEFD = "N";
    auto &efd = nUtilOpcaoEFD_U::ControleOpcaoEFD();
    efd.CodigoEmpresa = FCodigoEmpresa;
    efd.DataOpcao = FDataInicial.Data();
    if (!efd.EhOptanteEFD())
        return {};
    FOpcaoEFD = "S";
    return NomeDoValor(incidencias, efd.GetIncTributaria());
}

// A capacity that is missing or not a number counts as 1 and gives the EFD option; a number
// outside 1 to 3 gives an empty text.
QString TnFisQuarvelFuncoes::GetRegimeTributarioDiferenciado()
{
    const int64_t capacidade =
        VarToIntDef(PegarValorCampo("CFGEMPRESAFIS", "CAPACIDADEPRODMICROCERV", "CODIGOEMPRESA = :EMPRESA", {FCodigoEmpresa}), 1);
    return capacidade == 1 ? GetOpcaoEFD() : capacidade == 2 ? "CPCCE5" : capacidade == 3 ? "CPCE10" : "";
}

// The result is inverted: 0 when IPI is assessed, 1 when it is not.
int TnFisQuarvelFuncoes::CarregarOpcaoIPI() const
{
    auto &ipi = nUtilIPI_U::ControleIPI();
    ipi.CodigoEmpresa = FCodigoEmpresa;
    ipi.CodigoEstab = FCodigoEstab;
    ipi.DataInicial = FDataInicial;
    return ipi.ApuraIPI() ? 0 : 1;
}

// ---- PIS and COFINS

QString TnFisQuarvelFuncoes::CarregarTipoCredito(int64_t cst, const QString &codigo)
{
    if (!Trim(codigo).isEmpty())
        return "4.3.07." + codigo;
    return std::ranges::count(nFisSConsts::Lst_CST_TipoCredito, cst) ? "4.3.07.00" : "";
}

void TnFisQuarvelFuncoes::CarregarDadosTipoDebitoCredito()
{
    tabelasSped = ExecutarSQL("select TS.CODIGOTABSPED, TS.DESCRTABSPED, TS.CODIGOTABSPEDGRUPO, TS.TIPOREGISTRO, TG.DESCRTABSPEDGRUPO "
                              "from TABELASPED TS join TABELASPEDGRUPO TG on TG.CODIGOTABSPEDGRUPO = TS.CODIGOTABSPEDGRUPO "
                              "where TS.CODIGOTABSPEDGRUPO in ('4.3.05', '4.3.10', '4.3.11', '4.3.12', '4.3.13', '4.3.14', '4.3.15', "
                              "'4.3.16', '4.3.17', '4.3.08') order by TS.CODIGOTABSPEDGRUPO");
    // FindKey in CarregarTipoDebito searches by this index with the full code.
    tabelasSped->SetIndexFieldNames("CODIGOTABSPED");
    CarregarTipoTributacaoECF();
}

QString TnFisQuarvelFuncoes::CarregarTipoDebito(int64_t cst, const QString &codigo)
{
    static const std::map<int64_t, QStringList> tabelas = {
        {1, {"05"}},       {2, {"05", "10", "17"}}, {3, {"05"}},       {4, {"05", "10", "11"}}, {5, {"05", "12"}},
        {6, {"05", "13"}}, {7, {"05", "14"}},       {8, {"05", "15"}}, {9, {"05", "16"}},       {49, {"08"}}};
    // The first load determines the regime as well; afterwards only the regime depends on the
    // company, establishment and date, so the tables are kept.
    if (!tabelasSped)
        CarregarDadosTipoDebitoCredito();
    else if (chaveLucroReal != std::tuple(FCodigoEmpresa, FCodigoEstab, FDataInicial))
        CarregarTipoTributacaoECF();

    const bool semCodigo = Trim(codigo).isEmpty();
    if (semCodigo && cst == 1)
        return FEhLucroReal ? "4.3.05.01" : "4.3.05.51";
    if (!semCodigo && tabelas.contains(cst))
        for (const QString &tabela : tabelas.at(cst))
            if (tabelasSped->FindKey({"4.3." + tabela + '.' + codigo}))
                return tabelasSped->PegarMapper<TMapTabelaDebitoCredito>().CODIGOTABSPED.AsString();
    return "4.3.05.00";
}

// ---- ICMS

double TnFisQuarvelFuncoes::CalcularValorICMSSTARecolher(double base, double deducao1, double aliquota, double deducao2)
{
    // Only the tax is rounded, and the result may be negative. Base 1000 at 18 with deductions 50
    // and 30 gives 180 - 50 - 30 = 100.
    return RoundValor(base * aliquota / 100, 2) - deducao1 - deducao2;
}

bool TnFisQuarvelFuncoes::PossuiDiferencaMaiorDoisPorCento(double calculado, double referencia)
{
    const double diferenca = std::abs(referencia - calculado);
    // The difference must exceed both 2% of the reference and 0.10. Against 100, a value of 102 is
    // accepted and 103 is not; against 1, a difference of 0.05 is over 2% but still accepted.
    return diferenca > RoundValor(Dividir(referencia * 2, 100), 2) && diferenca > 0.1L;
}

// Leaves the dataset unfiltered and on its first row, so a filter the caller had set is lost.
void TnFisQuarvelFuncoes::MarcarLctoSTAuditados(TnClientDataSet &dados)
{
    dados.SetFilter("AUDITADO = 2");
    dados.SetFiltered(true);
    dados.ForEach([&] {
        TnEdicao edicao(dados);
        dados["GRAVAR"] = "0";
        edicao.Post();
    });
    dados.SetFiltered(false);
    dados.SetFilter({});
    dados.First();
}

bool TnFisQuarvelFuncoes::ValidarCFOP(const QString &cfop, TnMovimentoCFOP movimento)
{
    // Asking for mcNenhum gives false, even for a CFOP that has no movement itself.
    return movimento != mcNenhum && GetMovimentoCFOP(cfop) == movimento;
}

TnMovimentoCFOP TnFisQuarvelFuncoes::GetMovimentoCFOP(const QString &cfop)
{
    // An empty or non-numeric start converts to 0 and, like 4, 8 and 9, ends as mcNenhum. "5102"
    // gives mcSaida.
    const int primeiro = cfop.left(1).toInt();
    return primeiro >= 5 && primeiro <= 7 ? mcSaida : primeiro >= 1 && primeiro <= 3 ? mcEntrada : mcNenhum;
}

// Returns the recalculated base when the informed one is too far off, trying reducao2 before
// reducao1 and skipping zero reductions. With integral 1000 and a reduction of 10 the base is 900:
// an informed 950 differs by 50, above its tolerance of 19, and is replaced, while 905 is kept.
double TnFisQuarvelICMSFuncoes::AuditarReducaoBSCalc(const QString &modelo, double informada, double integral, double reducao1,
                                                     double reducao2)
{
    if (!ALstCDModelo.contains(modelo))
        for (const double reducao : {reducao2, reducao1}) {
            const double calculada = RoundValor(integral - integral * reducao / 100, 2);
            if (reducao != 0 && TnFisQuarvelFuncoes::PossuiDiferencaMaiorDoisPorCento(calculada, informada))
                return calculada;
        }
    return informada;
}

double TnFisQuarvelICMSFuncoes::GetAliquota(const QString &modelo, double aliquota, double reducao)
{
    return GetCSTICMS(modelo, reducao) ? RoundValor(aliquota - aliquota * reducao / 100, 3) : aliquota;
}

int64_t TnFisQuarvelICMSFuncoes::MontarCodigoCFOP(int64_t cfop, int64_t comVariacao)
{
    // Appends whatever follows the fourth digit of comVariacao: 5102 and 1102003 give 5102003.
    // With four digits or fewer, cfop stays as it is.
    return (QString::number(cfop) + QString::number(comVariacao).mid(4)).toLongLong();
}

int TnFisQuarvelICMSFuncoes::MontarCSTICMS(const QString &origem, const QString &tributacao)
{
    // Joins the first character of the origin and the last two of the taxation: "100" and "060"
    // give 160. As a number it loses a leading zero, so "000" and "060" give 60.
    return (PreencherEsquerda(origem, 3).left(1) + PreencherEsquerda(tributacao, 3).mid(1, 2)).toInt();
}

// ---- rules

TnFisMirvaneAuditorFuncoes::TnMovimentos TnFisMirvaneAuditorFuncoes::GetTipoMovimento(const QString &lista)
{
    TnMovimentos movimentos;
    // Numbers outside the enum's range are skipped, so the cast yields only values between its two
    // ends.
    for (const int64_t numero : StrToIntArray(lista, ";"))
        if (numero >= tnENTRADA && numero <= tnENTRADA_SAIDA)
            movimentos.insert(TnTipoMovimento(numero));
    return movimentos;
}

TnTipoMovimento TnFisMirvaneAuditorFuncoes::MontarFiltroMovimento(const TnMovimentos &movimentos)
{
    const bool entrada = movimentos.contains(tnENTRADA), saida = movimentos.contains(tnSAIDA);
    // Both or neither means no restriction; an empty set, or one with just tnENTRADA_SAIDA,
    // therefore gives tnENTRADA_SAIDA.
    return entrada == saida ? tnENTRADA_SAIDA : entrada ? tnENTRADA : tnSAIDA;
}

}
