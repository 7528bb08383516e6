/*
 * Answers which federal tax regime a company has on a day or through a period, and derives from it
 * the options for PIS, COFINS and SPED records. Adoptions are read from the OPCAO tables or
 * through shared caches, whose key has to be set before each question. Where several regimes were
 * adopted, the latest adoption decides. The functions for the company and establishment settings
 * publish one row of options as external variables for the rest of the program.
 */
#include "nFisSfuncoesRegimes_U.h"
#include "nDM.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilICMSRS_U.h"
#include "nUtilInclusao.h"
#include "nUtilLucroPresumido_U.h"
#include "nUtilLucroReal_U.h"
#include "nUtilOpcaoECF_U.h"
#include "nUtilOpcaoEFD_U.h"
#include "nUtilProduto_U.h"
#include "nUtilSPEDFiscal_U.h"

using namespace nUtilOpcaoECF_U;
using nUtilGetters_U::DaEmpresa, nUtilGetters_U::DoEstab;
using nUtilProduto_U::TnUtilProduto;

namespace nFisSfuncoes_U {
namespace {

/// The one that a process has made active, else the chosen one.
int64_t Ativo(const QString &chave, const char *falta)
{
    // With "gCodigoEmpresa" this reads "gCodigoEmpresaAtiva" first and "gCodigoEmpresa" as its
    // default. Zero from both means that nothing is chosen, and the given message is raised.
    const int64_t codigo = VarToIntDef(ExternalVar(chave + "Ativa"), VarToIntDef(ExternalVar(chave)));
    if (codigo == 0)
        throw Exception(falta);
    return codigo;
}

void Publicar(const TnClientDataSet &opcoes)
{
    // The key columns are left out because "gCodigoEmpresa" and "gCodigoEstab" hold the choice
    // itself, which Ativo reads.
    for (int i = 0; i < opcoes.FieldCount(); ++i)
        if (const TField &opcao = opcoes.Fields(i); !InStrArray(opcao.FieldName, {"CodigoEmpresa", "CodigoEstab"})) {
            SetExternalVar("g" + opcao.FieldName, opcao.AsString());
            SetExternalVar("p" + opcao.FieldName + "_Pad", opcao.AsString());
        }
}

/// The adoptions of these modules' options, by company and date; empty when they have none.
QString SQLAdesoes(const QString &empresas, const QStringList &modulos)
{
    // A module may be asked for by either of two numbers; where there is just one, it stands
    // twice. LUCROREAL and LALUR give the same tax, so adopting both on one day leaves a single
    // row after the union.
    constexpr struct {
        const char *Regime, *Modulo, *OutroModulo;
        TnImpostoFederal Imposto;
    } Opcoes[] = {{"SIMPLESFEDERAL", "30", "30", ifSimples}, {"LUCROPRESUMIDO", "40", "39", ifLucroPresumido},
                  {"LUCROREAL", "32", "32", ifLucroReal},    {"SSIMPLESFEDERAL", "33", "33", ifSimplesNacional},
                  {"LALUR", "34", "34", ifLucroReal},        {"CONTPATRONAL", "45", "45", ifContPatronal}};
    QStringList partes;
    // An empty list of modules takes all the tables.
    for (const auto &opcao : Opcoes)
        if (modulos.isEmpty() || modulos.contains(opcao.Modulo) || modulos.contains(opcao.OutroModulo))
            partes << QString("select %2 IMPOSTO, CODIGOEMPRESA, DATA%1 DATA from OPCAO%1 where APURA%1 = '1'")
                          .arg(opcao.Regime)
                          .arg(opcao.Imposto)
                    + FilterInterval("CODIGOEMPRESA", Trim(empresas), true);
    // Of two adoptions on one day the later row holds: the regime, rather than the payroll tax beside it.
    return TemDados("", partes.join(" union "), " order by 2, 3, 1 desc");
}

/// The date of the option in force, with the cache's key set to that day.
template <class TCache> TDateTime OpcaoEm(TCache &cache, int64_t empresa, TDateTime data)
{
    cache.CodigoEmpresa = empresa;
    cache.DataFinal = data;
    return cache.ProcurarDataOpcao(data);
}

// The getter is passed in so that PIS and COFINS share the search. A product that isn't found
// gives 0, the same as no code.
int64_t CSTDoProduto(int64_t empresa, int64_t produto, int64_t (TnUtilProduto::*cst)() const)
{
    TnUtilProduto &produtos = nUtilProduto_U::ControleProduto();
    produtos.SetCodigoEmpresa(empresa);
    return produtos.EncontrarProduto(produto) ? (produtos.*cst)() : 0;
}

}

bool ChecarConfiguracaoEmpresaFis(int64_t empresa) { return PegarTemRegistro("CFGEMPRESAFIS", DaEmpresa, {empresa}); }
bool ChecarConfiguracaoEstabFis(int64_t empresa, int64_t estab) { return PegarTemRegistro("CFGESTABFIS", DoEstab, {empresa, estab}); }

void AtualizarConfiguracaoEmpresaFis()
{
    const auto opcoes =
        ExecutarSQL(QString("select * from CFGEMPRESAFIS where ") + DaEmpresa, {Ativo("gCodigoEmpresa", nFisSEmpresaNaoSelecionada)});
    Publicar(*opcoes);
    if (!(*opcoes)["UTILIZATRANSFFILIAL"].AsBoolean())
        DestruirDM("TnFisDPTransfFilial");
}

void AtualizarConfiguracaoEstabFis()
{
    Publicar(*ExecutarSQL(QString("select * from CFGESTABFIS where ") + DoEstab,
                          {Ativo("gCodigoEmpresa", nFisSEmpresaNaoSelecionada), Ativo("gCodigoEstab", nFisSEstabNaoSelecionada)}));
}

TRegimeTributario PegarRegimeTributario(int64_t empresa, int64_t estab)
{
    // An adoption of the Simples Nacional settles the matter before the ECF options are read. An
    // empty date counts as false.
    if (const TDateTime adesao = nUtilCache_U::UltimaAdesao("SSIMPLESFEDERAL", empresa))
        return {TRegimeTributario::SimplesNacional, adesao};
    TnUtilOpcaoECF &ecf = ControleOpcaoECF();
    // The control is shared, so its old key is cleared first. The options are those of today, as
    // no date is passed in.
    ecf.LimparChave();
    ecf.CodigoEmpresa = empresa;
    ecf.CodigoEstab = estab;
    ecf.DataOpcao = Now();
    if (!ecf.EhOptanteECF())
        return {};
    switch (ecf.GetFormaTribLucro()) {
    case ftlLucroReal: return {TRegimeTributario::LucroReal, ecf.GetDataECF()};
    case ftlLucroPresumido: return {TRegimeTributario::LucroPresumido, ecf.GetDataECF()};
    case ftlImuneIsenta: return {TRegimeTributario::Isento, ecf.GetDataECF()};
    // A company with ECF options but another form of taxation still gets the date, unlike one
    // without options, which gets an empty result.
    default: return {TRegimeTributario::Indeterminado, ecf.GetDataECF()};
    }
}

std::unique_ptr<TnClientDataSet> OpcaoImpostoFederal(const QString &empresas, TDateTime dataInicial, TDateTime dataFinal,
                                                     const QStringList &modulos)
{
    struct TnPeriodo {
        int64_t Empresa;
        TDateTime De, Ate;
        Variant Imposto;
    };
    // Rows come by company and then date, so only the last period can still change. For a range of
    // January to December, an adoption of presumido in an earlier year and of real on 1 July give
    // presumido up to 30 June and real from 1 July.
    std::vector<TnPeriodo> periodos;
    if (const QString sql = SQLAdesoes(empresas, modulos); !sql.isEmpty())
        for (const auto adesoes = ExecutarSQL(sql); !adesoes->Eof(); adesoes->Next()) {
            const int64_t empresa = (*adesoes)["CODIGOEMPRESA"].AsInteger();
            const TDateTime data = (*adesoes)["DATA"].AsDateTime();
            // The first row of a company opens a period over the whole range, with no tax yet.
            if (periodos.empty() || periodos.back().Empresa != empresa)
                periodos.push_back({empresa, dataInicial, dataFinal});
            if (data > periodos.back().De) {
                // An adoption that comes so late opens no period, and the one before it runs on to
                // the end.
                if (data >= dataFinal)
                    continue;
                // The time before a company's first adoption has no tax, so that period is dropped
                // instead of being closed on the day before.
                if (periodos.back().Imposto.IsNull())
                    periodos.pop_back();
                else
                    periodos.back().Ate = data - 1;
                periodos.push_back({empresa, data, dataFinal});
            }
            // Reached also by adoptions up to the start of the last period. They replace its tax,
            // so of several before the range the latest holds, and of two on one day the second.
            periodos.back().Imposto = (*adesoes)["IMPOSTO"].AsVariant();
        }

    auto dados = std::make_unique<TnClientDataSet>();
    dados->FieldDefs = {{"CodigoEmpresa", ftInteger}, {"DataInicial", ftDate}, {"DataFinal", ftDate}, {"ImpostoFederal", ftSmallint}};
    dados->CreateDataSet();
    for (const TnPeriodo &periodo : periodos)
        dados->AppendRecord({periodo.Empresa, periodo.De, periodo.Ate, periodo.Imposto});
    // Lucro Real stands for two taxes, so each of its periods is repeated for the IRPJ. A second
    // pass puts these records after all the others.
    for (const TnPeriodo &periodo : periodos)
        if (periodo.Imposto.AsInteger() == ifLucroReal)
            dados->AppendRecord({periodo.Empresa, periodo.De, periodo.Ate, ifLucroRealIRPJ});
    dados->First();
    return dados;
}

int OpcaoImpostoFederal(int64_t empresa, TDateTime data)
{
    // Takes the last adoption up to the day, its own day included. Rows in which APURA is not '1'
    // are passed over.
    const auto adesao = [&](const QString &regime) {
        return PegarValorCampo("OPCAO" + regime, "max(DATA" + regime + ")",
                               QString("CODIGOEMPRESA = :EMPRESA and DATA%1 <= :DATA and APURA%1 = '1'").arg(regime),
                               {empresa, data.Data()})
            .AsDateTime();
    };
    const TDateTime simples = adesao("SIMPLESFEDERAL"), presumido = adesao("LUCROPRESUMIDO");
    // If both were adopted on the same day, presumido wins. With neither the answer is 0.
    return simples > presumido ? ifSimples : presumido ? ifLucroPresumido : 0;
}

/// Since when the company has the regime of this cache; none if it has gone over to the Simples Nacional since.
template <class TCache> static TDateTime Desde(TCache &cache, bool (TCache::*apura)(TDateTime), int64_t empresa, TDateTime data)
{
    // The regime is asked for at the date of the option, not at the day given. Going over to the
    // Simples Nacional on that same date does not cancel it, only a later date does.
    const TDateTime opcao = OpcaoEm(cache, empresa, data);
    return (cache.*apura)(opcao) && nUtilCache_U::UltimaAdesao("SSIMPLESFEDERAL", empresa, data) <= opcao ? opcao : TDateTime();
}

// Who changes from one regime to another seldom ends the first: the later counts.
static std::pair<TDateTime, TDateTime> RealEPresumidoDesde(int64_t empresa, TDateTime data)
{
    using nUtilLucroPresumido_U::TnUtilLucroPresumido, nUtilLucroReal_U::TnUtilLucroReal;
    return {Desde(nUtilLucroReal_U::ControleLucroReal(), &TnUtilLucroReal::ApuraLucroReal, empresa, data),
            Desde(nUtilLucroPresumido_U::ControleLucroPresumido(), &TnUtilLucroPresumido::ApuraLucroPresumido, empresa, data)};
}

bool ApuraLucroRealEm(int64_t empresa, TDateTime data)
{
    // With presumido since 2020 and real since 2022, a day in 2021 is presumido and one in 2023 is
    // real. If both began on the same day, this function and the next both say yes.
    const auto [real, presumido] = RealEPresumidoDesde(empresa, data);
    return real && real >= presumido;
}

bool ApuraLucroPresumidoEm(int64_t empresa, TDateTime data)
{
    const auto [real, presumido] = RealEPresumidoDesde(empresa, data);
    return presumido && presumido >= real;
}

bool GerarBlocosLucroPresumidoAteJunho2012(int64_t empresa, TDateTime data)
{
    // The time is dropped, so all of 30 June still counts.
    return data.Data() <= EncodeDate(2012, 6, 30) && ApuraLucroPresumidoEm(empresa, data);
}

bool DeveImportarRegistrosC18X(int64_t empresa, int64_t estab, TDateTime data)
{
    return nUtilSPEDFiscal_U::ControleSPEDFis(empresa, estab, data).ImportarRegistrosC18X();
}

TDadosPisCofins GetCSTTipoCreditoPISCOFINSDevol(int64_t empresa, int64_t estab, TDateTime data, int64_t produto)
{
    constexpr const char *SemCredito = "4.3.07.00", *Devolucao = "4.3.07.12";
    auto &efd = nUtilOpcaoEFD_U::ControleOpcaoEFD();
    efd.CodigoEmpresa = empresa;
    efd.CodigoEstab = estab;
    efd.DataOpcao = data;
    // The EFD option comes first, then Lucro Real, then Lucro Presumido. A company with none of
    // them gets an empty result.
    if (efd.EhOptanteEFD()) {
        // A code set in the EFD option holds for both taxes. When it is 0, each takes its own code
        // from the product.
        const int64_t cst = efd.GetCSTAjusteCredito();
        return {GetCSTEntradaProduto(empresa, cst, produto), GetCSTCofinsEntradaProduto(empresa, cst, produto),
                efd.GetIncTributaria() == 2 ? SemCredito : Devolucao};
    }
    if (ApuraLucroRealEm(empresa, data)) {
        auto &real = nUtilLucroReal_U::ControleLucroReal();
        // The option has a single code, which serves PIS and COFINS alike.
        const int64_t cst = real.CSTAjusteCredito(real.ProcurarDataOpcao(data));
        return {cst, cst, Devolucao};
    }
    return ApuraLucroPresumidoEm(empresa, data) ? TDadosPisCofins{50, 50, SemCredito} : TDadosPisCofins{};
}

int64_t GetCSTEntradaProduto(int64_t empresa, int64_t cst, int64_t produto)
{
    return cst != 0 ? cst : CSTDoProduto(empresa, produto, &TnUtilProduto::GetCSTENTRADA);
}

int64_t GetCSTCofinsEntradaProduto(int64_t empresa, int64_t cst, int64_t produto)
{
    return cst != 0 ? cst : CSTDoProduto(empresa, produto, &TnUtilProduto::GetCSTCOFINSENTRADA);
}

bool TnFisFuncoes::DeveGerarRegistrosC18XSpedFis(int64_t empresa, int64_t estab, TDateTime data)
{
    if (data < EncodeDate(2021, 1, 1))
        return false;
    auto &icms = nUtilICMSRS_U::ControleICMSRS();
    icms.CodigoEmpresa = empresa;
    icms.CodigoEstab = estab;
    icms.DataOpcao = data;
    auto &sped = nUtilSPEDFiscal_U::ControleSPEDFis(empresa, estab, data);
    // The options must be loaded before GerarRegistrosC18X is asked at the end.
    sped.CarregarDados(true);
    // All three must hold: the company is the substituted party, has not opted for the ROT, and
    // its SPED options want the records.
    return icms.TipoSubTribut() == nFisTipos::tstSubstituido && !icms.OptanteROT() && sped.GerarRegistrosC18X();
}

bool TnFisFuncoes::PossuiCodigoAjusteVigenteAnexoRS(int64_t tipoAnexo, const QString &codigoAnexo, TDateTime data)
{
    // "between" includes both ends, and without the time the last day of validity still counts.
    return PegarTemRegistro("ANEXORSOPERACAOFIS ARS join OPERACAOFISAJUSTE OP on OP.CODIGOOPERACAOFIS = ARS.CODIGOOPERACAOFIS",
                            "ARS.TIPOANEXO = :TIPO and ARS.CODIGOANEXO = :CODIGO and :DATA between OP.DATAINICIAL and OP.DATAFINAL",
                            {tipoAnexo, codigoAnexo, data.Data()});
}

bool TnFisFuncoes::PossuiCodigoAjusteVigenteOperacaoFis(int64_t operacao, TDateTime data)
{
    // An operation without any adjustment passes. One that has some needs at least one in force on
    // the day: if its only one ended on 31 December, 1 January answers false.
    return !PegarTemRegistro("OPERACAOFISAJUSTE", "CODIGOOPERACAOFIS = :OPERACAO", {operacao})
        || PegarTemRegistro("OPERACAOFISAJUSTE", "CODIGOOPERACAOFIS = :OPERACAO and :DATA between DATAINICIAL and DATAFINAL",
                            {operacao, data.Data()});
}

bool TnUtils::EhLucroPresumidoTrimestralProvisaoIRPJCSLL(TnUtilOpcaoECF &ecf)
{
    // Reads whatever company and day the control stands at, so the caller sets its key beforehand.
    const TLucroPresumido presumido = ecf.GetLucroPresumido();
    return presumido.ProvisaoCtbIRPJCSLL && ecf.GetFormaTribLucro() == ftlLucroPresumido && presumido.PeriodoApuIRPJCSLL == 2;
}

}
