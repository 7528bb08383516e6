/*
 * Converts assets of the old PATRIMONIOOBJ tables into PATBEM and the tables around it. The
 * constructor selects the old items; Executar walks them in one transaction, and Converter turns
 * each into one or more new assets as they stood on the conversion date. RepetirMovimentos then
 * replays on these what the old tables recorded from that date on, following the chain of
 * successors. PATHISTORICOCONVERSAO ties old items to new assets: it keeps a later run from
 * converting them again and lets GravarAglutinacoes find the asset that absorbed others.
 */
#include "nPatConversor_U.h"
#include "nDateUtil.h"
#include "nInsertPat.h"
#include "nNumerosLctoCtb.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"
#include "nPatServicosDACON.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilControleContabilizacaoPat.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nutilCFGPat_U.h"
#include <ranges>
#include <set>

using namespace nInsertPat;
using namespace nPatInterfaces;
using namespace nPatFactoryGerador;
using namespace nPatRepositorios;
using namespace nPatServicos;
using nPatItem_U::TnPatITem;

namespace nPatConversor_U {
namespace {

const QString DoItem = "CODIGOEMPRESA = :EMPRESA and CODIGOPATRIMONIOOBJCTB = :ITEM";
constexpr int64_t SituacaoAglutinado = 3, SemCredito = 1, LancamentoNormal = 1;

// Origins come before their successors.
constexpr const char *SQLSelecao = R"(
select distinct P.CODIGOPATRIMONIOOBJCTB, P.DATALCTOPAT from PATRIMONIOOBJCTB P
    join PLANOESPEC PE on PE.CODIGOEMPRESA = P.CODIGOEMPRESA and PE.CONTACTB = P.CONTACTB
    join PATRIMONIOOBJ O on O.CODIGOEMPRESA = P.CODIGOEMPRESA and O.CODIGOPATRIMONIOOBJ = P.CODIGOPATRIMONIOOBJ
    left join PATRIMONIOOBJBAIXA BA on BA.CODIGOEMPRESA = P.CODIGOEMPRESA and BA.CODIGOPATRIMONIOOBJCTB = P.CODIGOPATRIMONIOOBJCTB
where P.CODIGOEMPRESA = :EMPRESA %1
    and ((P.DATALCTOPAT <= :DIA and (BA.DATABAIXA >= :DIA or BA.DATABAIXA is null)) or (P.DATALCTOPAT > :DIA and P.CODIGOPATRIMONIOOBJCTBORI is null))
order by P.DATALCTOPAT, P.CODIGOPATRIMONIOOBJCTB)";

constexpr const char *SQLAntigo = R"(
select C.*, B.DESCRPATRIMONIO, B.TIPOPATRIMONIO, B.NUMEROCHAP, B.DATAGARANTIA
from PATRIMONIOOBJCTB C join PATRIMONIOOBJ B on B.CODIGOEMPRESA = C.CODIGOEMPRESA and B.CODIGOPATRIMONIOOBJ = C.CODIGOPATRIMONIOOBJ
where C.CODIGOEMPRESA = :EMPRESA and C.CODIGOPATRIMONIOOBJCTB = :ITEM)";

/// The cost centres or places in which an old asset is at the conversion, or else in which it was first; at least a 0.
VariantList Alocacoes(const TnPatITem &item, const QString &tabela, const QString &coluna)
{
    // Takes the rows of one date: the latest up to the conversion, else the earliest. With rows of
    // January and March, a conversion in February gets those of January. Several rows of that date
    // are all returned, in code order. The 0 for no rows matters to Converter, which indexes the
    // last element.
    const auto linhas =
        ExecutarSQL(QString("select T.%1 from %2 T where T.CODIGOEMPRESA = :EMPRESA and T.CODIGOPATRIMONIOOBJCTB = :ITEM "
                            "and T.DATALCTOPAT = (select coalesce(max(case when U.DATALCTOPAT <= :DIA then U.DATALCTOPAT end), "
                            "min(U.DATALCTOPAT)) from %2 U where U.CODIGOEMPRESA = T.CODIGOEMPRESA "
                            "and U.CODIGOPATRIMONIOOBJCTB = T.CODIGOPATRIMONIOOBJCTB) order by T.%1")
                        .arg(coluna, tabela),
                    {item.CodigoEmpresa, item.CodigoBem, item.DataConversao});
    return linhas->IsEmpty() ? VariantList{0} : GetFieldRecordValues(*linhas, coluna);
}

/// A successor of what was converted before is there already, as what has remained of it.
bool JaConvertido(int64_t empresa, int64_t item)
{
    // Climbs from the item through its origins until one is found in the history. An item without
    // an origin reads as 0 and ends the climb; the set ends it if the origins form a circle.
    for (std::set<int64_t> vistos; item != 0 && vistos.insert(item).second;
         item = PegarValorCampo("PATRIMONIOOBJCTB", "CODIGOPATRIMONIOOBJCTBORI", DoItem, {empresa, item}).AsInteger())
        if (PegarTemRegistro("PATHISTORICOCONVERSAO", DoItem, {empresa, item}))
            return true;
    return false;
}

/// The last part takes what rounding has left.
double Parte(double total, int64_t posicao, int64_t partes)
{
    // 100 in 3 parts gives 33.33, 33.33 and 33.34, so the parts add up to the total again.
    const double comum = RoundValor(total / double(partes));
    return posicao < partes - 1 ? comum : RoundValor(total - comum * double(partes - 1));
}

}

// The default stands for an asset in use, without dates. FimDepreciacao is filled for fully
// depreciated assets alone.
struct TnPatConversor::TnSituacao {
    int64_t Codigo = nsbEmUso;
    TDateTime Data, FimDepreciacao;
};

// What the Gerar methods need for one part of an old item. Item and Antigo are references, so both
// must outlive it, and the new codes written through Item reach the caller even where this struct
// is passed as const.
struct TnPatConversor::TnNovoBem {
    TnPatITem &Item;
    const TnClientDataSet &Antigo;
    TnSituacao Situacao;
    double Quantidade, Valor, Encargo, BaseCredito;
    Variant Centro, Local;
};

// The date is set in the initialiser list because CarregarBems already selects by it. Executar
// takes a date too but does not select again, so both should be the same.
TnPatConversor::TnPatConversor(int64_t empresa, const QString &bens, TDateTime dataConversao) : empresa(empresa), data(dataConversao)
{
    CarregarBems(bens);
    // The company has to be set before the next line reads the shared configuration; the start of
    // the exercise is copied because another caller may move that object to a different company.
    nutilCFGPat_U::ControlePat().SetCodigoEmpresa(empresa);
    inicioExercicio = nutilCFGPat_U::ControlePat().DataInicialExercicioSocial;
    apuradoAte = PegarValorCampo("PERIODOAPURADOPAT", "max(DATAFINAL)", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsDateTime();
}

void TnPatConversor::CarregarBems(const QString &bens)
{
    // Selects items posted by the date and not written off before it, and later ones without an
    // origin. A later one with an origin is left out, being reached from that origin. The distinct
    // is needed because an item may have several write-offs.
    const auto linhas = ExecutarSQL(QString(SQLSelecao).arg(FiltroInclusion("P.CODIGOPATRIMONIOOBJCTB", bens)), {empresa, data});
    for (; !linhas->Eof(); linhas->Next())
        selecionados.push_back(linhas->Fields(0).AsInteger());
}

void TnPatConversor::Executar(TDateTime dataConversao)
{
    if (selecionados.empty())
        throw Exception("Nenhum item foi encontrado no patrimonial antigo, conversão cancelada!");
    data = dataConversao;
    processados.clear();
    numeros.clear();
    gerados.clear();
    aglutinados.clear();
    estabs.clear();
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(0, int(selecionados.size()), "processando");

    // Encloses the whole run: an item that fails throws past the Commit below, so the items before
    // it are not kept either.
    TnTransacao transacao;
    TravarEmpresaCtb(empresa); // another station's run would not see this one's history
    for (int posicao = 0; const int64_t codigo : selecionados) {
        ++posicao;
        // One that an earlier run converted is walked too: its successors went with it then.
        TnPatITem item(processados, empresa, codigo);
        item.DataConversao = data;
        const bool novo = item.ProcessarIten();
        if (JaConvertido(empresa, codigo))
            continue;
        if (novo)
            ConverterIten(item);
        progresso->IncProgressoTotal(QString::number(posicao));
    }
    // These steps wait for the loop to end: an absorbing asset may be converted after its
    // components, and estabs is complete only then.
    GravarAglutinacoes();
    TransformarPeriodoApuradoEmPeriodoContabilizado();
    TnPatServicos::AtualizarBensCIAPFiscal(empresa);
    transacao.Commit();
    nUtilControleContabilizacaoPat::ControleContabilizacaoPat().Atualizar();
}

void TnPatConversor::TransformarPeriodoApuradoEmPeriodoContabilizado() const
{
    // Copies the old closed periods to every establishment that received an asset. A period whose
    // start is already there is skipped, so a second run adds no duplicates. Values are passed in
    // the order in which the names first appear, :ESTAB once although it is used twice. The casts
    // give a type to parameters that stand alone in the select list.
    for (const int64_t estab : estabs)
        ExecutarSQLDireto(R"(
insert into PATPERIODOCONTABILIZADO (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, DATAFINAL, CODIGOUSUARIO, DATAHORAUSUARIO)
select A.CODIGOEMPRESA, cast(:ESTAB as integer), A.DATAINICIAL, A.DATAFINAL, cast(:USUARIO as integer), cast(:AGORA as timestamp)
from PERIODOAPURADOPAT A where A.CODIGOEMPRESA = :EMPRESA and not exists (
    select 1 from PATPERIODOCONTABILIZADO C where C.CODIGOEMPRESA = A.CODIGOEMPRESA and C.CODIGOESTAB = :ESTAB and C.DATAINICIAL = A.DATAINICIAL))",
                          {estab, nDMConexao.CodigoUsuario, Now(), empresa});
}

/// Which assets became which other one after the conversion.
void TnPatConversor::GravarAglutinacoes() const
{
    // The absorbing item may have been split into several assets; the lowest code stands for all
    // of them. If it was never converted, min gives null and nothing is written.
    for (const auto &[componente, conjunto, dia] : aglutinados) {
        const Variant novo = PegarValorCampo("PATHISTORICOCONVERSAO", "min(CODIGOBEM)", DoItem, {empresa, conjunto});
        if (!novo.IsNull())
            InsertPatAglutinacao().Set({{"CODIGOBEM", componente}, {"CODIGOBEMAGLUTINADO", novo}, {"DATAAGLUTINACAO", dia}}).ExecSQL();
    }
}

// ---- one old asset

void TnPatConversor::ConverterIten(TnPatITem &item)
{
    // Adds the old item's code to the message and throws again, which ends the run in Executar.
    try {
        TnTransacao transacao;
        Converter(item);
        transacao.Commit();
    } catch (const std::exception &erro) {
        throw Exception(QString("Erro ao converter item %1:%2").arg(item.CodigoBem).arg(MensagemDe(erro)));
    }
}

void TnPatConversor::Converter(TnPatITem &item)
{
    const auto linha = ExecutarSQL(SQLAntigo, item.ParamsEmpresaItem());
    const TnClientDataSet &antigo = *linha;
    const VariantList centros = Alocacoes(item, "PATRIMONIOOBJCCUSTO", "CODIGOCENTROCUSTO"),
                      locais = Alocacoes(item, "PATRIMONIOOBJLFISICO", "CODIGOLOCALFISICO");
    // An item in several cost centres or places becomes one asset per unit, at least one;
    // otherwise it stays whole. 5 units in 2 centres make 5 assets of quantity 1.
    const int64_t partes = std::max(centros.size(), locais.size()) > 1 ? std::max<int64_t>(Round(item.QuantidadeItem), 1) : 1;
    TnConvertidos convertidos;
    // Depreciation may not exceed the cost, or the new asset would start with a negative
    // remainder.
    const double encargo = std::min(item.EncargoAcumulado + item.ValorTotEncargo, item.ValorItem);
    for (int64_t i = 0; i < partes; ++i) {
        // Parts beyond the end of the list take its last code: centres 10 and 20 over four parts
        // give 10, 20, 20, 20.
        const auto daVez = [i](const VariantList &codigos) { return codigos[std::min(size_t(i), codigos.size() - 1)]; };
        TnNovoBem novo{item,
                       antigo,
                       PegarCodigoSituacaoDoIten(item, antigo),
                       item.QuantidadeItem / double(partes),
                       Parte(item.ValorItem, i, partes),
                       Parte(encargo, i, partes),
                       Parte(antigo["DACONBASECALCULO"].AsFloat(), i, partes),
                       daVez(centros),
                       daVez(locais)};
        GerarBem(novo);
        convertidos.push_back({item.NovoCodigoBem, novo.Valor, novo.Quantidade});
    }
    // Runs after all parts exist, because one old write-off may have to be spread over several of
    // them.
    RepetirMovimentos(item, convertidos);
    if (std::ranges::find(estabs, item.CodigoEstab) == estabs.end())
        estabs.push_back(item.CodigoEstab);
}

/// What the old tables did with it after the conversion. What remained of a sale or moved on is no asset of its own there.
void TnPatConversor::RepetirMovimentos(const TnPatITem &item, TnConvertidos &bens)
{
    // Spreads a write-off over the parts, beginning with the last. With three parts of 40 and a
    // write-off of 50, the third goes whole, the second gives 10 and the first is skipped. A total
    // write-off ignores the amount and empties every part.
    const auto baixar = [&](TnTipoEncargo tipo, bool total) {
        double falta = item.ValorBaixa;
        for (TnConvertido &bem : bens | std::views::reverse) {
            const double valor = total ? bem.Valor : std::min(falta, bem.Valor);
            if (valor <= 0)
                continue;
            falta = RoundValor(falta - valor);
            // The exact comparison works because valor is then a copy of bem.Valor. A part that
            // goes whole takes its full quantity, so no unit is left behind without value.
            const bool inteiro = valor == bem.Valor;
            const int64_t quantidade = Round(inteiro ? bem.Quantidade : bem.Quantidade * valor / bem.Valor);
            const auto info = std::make_shared<TBaixaInfo>(TBaixaInfo{item.DataBaixa, quantidade, valor, tipo, inteiro, item.SumariaBaixa,
                                                                      TControleOperacaoFactory::NovoControleOperacao(item.DataBaixa)});
            TnPatServicos::Movimentar(bem.Codigo, item.DataBaixa,
                                      [&](const IBem &novo) { TnPatFactoryGerador::GeradorBaixa()->EfetuarBaixa(novo, info); });
            bem.Valor = RoundValor(bem.Valor - valor);
            bem.Quantidade -= double(quantidade);
        }
        // Emptied parts are dropped after the loop, since erasing inside it would invalidate its
        // iterators. The successors' movements then see just what remains.
        std::erase_if(bens, [](const TnConvertido &bem) { return bem.Valor <= 0; });
    };
    // Earlier movements are already contained in the converted values. One on the conversion date
    // itself is still repeated, in line with the >= of the selection.
    if (!item.DataBaixa || item.DataBaixa < data)
        return;
    if (item.FPerdaTotal || item.FVendaTotal)
        return baixar(item.FPerdaTotal ? ntePerda : nteVenda, true);
    if (item.FAglutinacao) {
        for (const TnConvertido &bem : bens) {
            ExecutarSQLDireto("update PATBEMCONTACONTABIL set DATAFINAL = ? where CODIGOBEM = ? and DATAFINAL is null",
                              {item.DataBaixa, bem.Codigo});
            TnPatServicos::RegerarEncargos(bem.Codigo, item.DataBaixa);
            // Set after RegerarEncargos for the same reason as in GerarBem: saving charges puts
            // the asset in use.
            ExecutarSQLDireto("update PATBEM set SITUACAO = ?, DATASITUACAO = ? where CODIGOBEM = ?",
                              {SituacaoAglutinado, item.DataBaixa, bem.Codigo});
            aglutinados.push_back({bem.Codigo, item.FAglutinacao->CodigoBem, item.DataBaixa});
        }
        return;
    }
    // A partial loss or sale takes ValorBaixa from the parts and goes on with the old item that
    // holds the remainder, whose own movements fall on the same new assets.
    if (item.FPerda || item.FVenda) {
        baixar(item.FPerda ? ntePerda : nteVenda, false);
        return RepetirMovimentos(item.FPerda ? *item.FPerda : *item.FVenda, bens);
    }
    // The walk goes on for exactly one destination; with none or several it ends here.
    if (item.FTransferencias.size() != 1)
        return;
    const TnPatITem &destino = *item.FTransferencias.front();
    for (const TnConvertido &bem : bens) {
        const auto info = std::make_shared<TTransferenciaInfo>(
            TTransferenciaInfo{item.DataBaixa, empresa, destino.CodigoEstab, destino.ContaCTB, destino.CentroCusto, destino.LocalFisico,
                               false, TControleOperacaoFactory::NovoControleOperacao(item.DataBaixa)});
        TnPatServicos::Movimentar(bem.Codigo, item.DataBaixa,
                                  [&](const IBem &novo) { TnPatFactoryGerador::GeradorTransferencia()->EFetuarTranferencia(novo, info); });
    }
    RepetirMovimentos(destino, bens);
}

TnPatConversor::TnSituacao TnPatConversor::PegarCodigoSituacaoDoIten(const TnPatITem &item, const TnClientDataSet &antigo) const
{
    if (item.FPerdaTotal)
        return {nsbPerda, item.FPerdaTotal->DataBaixa, {}};
    if (item.FVendaTotal)
        return {nsbVenda, item.FVendaTotal->DataBaixa, {}};
    if (item.FAglutinacao || item.Aglutinado())
        return {SituacaoAglutinado, item.FAglutinacao ? item.FAglutinacao->DataBaixa : TDateTime(), {}};
    // A rate of 10 gives 100 / 10 * 12 = 120 months: posted on 15 January 2010, the item ends on
    // 14 January 2020. It counts as depreciated if the closed periods reach that day, otherwise it
    // remains in use. The test for a positive rate also avoids a division by 0.
    if (const double taxa = antigo["PERCENTENCARGO"].AsFloat(); taxa > 0)
        if (const TDateTime fim = IncMonth(item.DataLctoPat, int(Round(100 / taxa * 12))) - 1; apuradoAte >= fim)
            return {nsbDepreciadoFiscal, fim, fim};
    return {};
}

// ---- one new asset

void TnPatConversor::GerarBem(TnNovoBem &novo)
{
    // The order matters: the first insert yields NovoCodigoBem, which the other three store, and
    // the charges are generated from the rows of all of them.
    GerarInformacaoInsercaoPATBEM(novo);
    GerarInformacaoInsercaoCFGBem(novo);
    GerarInformacaoInsercaoPATCFGDACON(novo);
    GerarInformacaoInsercaoPATBEMCONTACONTABIL(novo);
    const int64_t bem = novo.Item.NovoCodigoBem;
    TnPatServicos::RegerarEncargos(bem, data);
    nPatServicosDACON::TnPatServicosDACON::RegerarCreditosDaconBem(bem);
    // Only now: saving the charges has put the asset in use.
    ExecutarSQLDireto("update PATBEM set SITUACAO = ?, DATASITUACAO = ?, DATAFINALDEPRFISCAL = ? where CODIGOBEM = ?",
                      {novo.Situacao.Codigo, novo.Situacao.Data, novo.Situacao.FimDepreciacao, bem});
    InsertRegistro("PATHISTORICOCONVERSAO",
                   "CODIGOHISTORICOCONVERSAO, CODIGOEMPRESA, CODIGOESTAB, CODIGOPATRIMONIOOBJCTB, CODIGOBEM, USUARIO, DATA",
                   {PegarProximaSequence("GEN_CODIGOHISTORICOCONVERSAO"), empresa, novo.Item.CodigoEstab, novo.Item.CodigoBem, bem,
                    nDMConexao.CodigoUsuario, Now()});
    // For a split item each part overwrites the entry, so the last one stays; gerados keeps them
    // all.
    processados[{empresa, novo.Item.CodigoBem}] = bem;
    gerados.push_back(bem);
}

void TnPatConversor::GerarInformacaoInsercaoPATBEM(TnNovoBem &novo)
{
    TnPatITem &item = novo.Item;
    const TnClientDataSet &antigo = novo.Antigo;
    // Old rows with the same establishment, account and item number share one NUMEROBEM and get
    // successive ADICAO values, as do the parts of a split item. The next free number is fetched
    // once per key, while NumeroBem is still 0.
    TnNumeracao &numeracao = numeros[{item.CodigoEstab, item.ContaCTB, antigo["NUMEROITEM"].AsInteger()}];
    if (numeracao.NumeroBem == 0)
        numeracao.NumeroBem = PegarProximoCodigo("PATBEM", "NUMEROBEM", "CODIGOEMPRESA = :EMPRESA", {empresa});

    TnInsertPat &bem = InsertPatBem();
    // The insert object is handed out by reference and used again, so values of the previous asset
    // must be cleared first.
    bem.Limpar();
    bem.Set({{"CODIGOEMPRESA", empresa},
             {"NUMEROBEM", numeracao.NumeroBem},
             {"ADICAO", numeracao.ProximaAdicao++},
             {"DATAAQUISICAO", item.DataLctoPat},
             {"DATAINCORPORACAO", item.DataLctoPat},
             {"TIPOPATRIMONIO", antigo["TIPOPATRIMONIO"].AsInteger()},
             {"QUANTIDADE", novo.Quantidade},
             {"VALOR", novo.Valor},
             {"NUMEROCHAPEIRA", antigo["NUMEROCHAP"].AsString()},
             {"DATAGARANTIA", antigo["DATAGARANTIA"].AsDateTime()},
             {"DESCRISAO", antigo["DESCRPATRIMONIO"].AsString()},
             {"BEMAGLUTINADO", int(PegarTemRegistro("PATRIMONIOOBJGRUPO", DoItem, item.ParamsEmpresaItem()))},
             {"TIPOLANCAMENTOCONTABIL", LancamentoNormal}})
        .ExecSQL();
    item.NovoCodigoBem = bem["CODIGOBEM"].AsInteger();
    item.NovoNumeroBem = numeracao.NumeroBem;
}

void TnPatConversor::GerarInformacaoInsercaoCFGBem(const TnNovoBem &novo) const
{
    const auto gravar = [&](double taxa, double acumulado, TDateTime de, TDateTime ate) {
        TnInsertPat &configuracao = InsertPatCFGBem();
        configuracao.Limpar();
        configuracao
            .Set({{"CODIGOEMPRESA", empresa},
                  {"CODIGOBEM", novo.Item.NovoCodigoBem},
                  {"TIPODEPRECIACAO", ntdFiscal},
                  {"TIPOCONFIGURACAO", ntcfContabil},
                  {"CONTACTBENCARGO", novo.Antigo["CONTACTBENCARGO"].AsInteger()},
                  {"PERCENTUALENCARGO", taxa},
                  {"ENCARGOACUMULADO", acumulado},
                  {"DATAINICIAL", de},
                  {"DATAFINAL", ate}})
            .ExecSQL();
    };
    // The latest rate in force by the conversion date comes first; without any, the item's
    // original rate applies.
    const auto taxas =
        ExecutarSQL("select PERCENTUAL from PATRIMONIOOBJPERC where " + DoItem + " and DATAINICIAL <= :DIA order by DATAINICIAL desc",
                    {empresa, novo.Item.CodigoBem, data});
    const double original = novo.Antigo["PERCENTENCARGO"].AsFloat(), vigente = taxas->IsEmpty() ? original : taxas->Fields(0).AsFloat();
    // Starts on the latest of the three dates, with no end. An item posted on 10 July and
    // converted as of 1 June starts on 10 July. All former depreciation goes into this row; the
    // one below carries 0, so that it is not counted twice.
    gravar(vigente, novo.Encargo, std::max({data, novo.Item.DataLctoPat, inicioExercicio}), {});
    if (vigente != original) // the former rate still says when depreciation ends by the date of acquisition
        gravar(original, 0, data - 1, data - 1);
}

void TnPatConversor::GerarInformacaoInsercaoPATCFGDACON(const TnNovoBem &novo) const
{
    const TnClientDataSet &antigo = novo.Antigo;
    // An item that has a credit but no base of its own uses the value of this part as base.
    // Otherwise the part's share of the recorded base is stored, even if it is 0.
    const int64_t tipo = antigo["DACONCREDITO"].AsInteger();
    TnInsertPat &credito = InsertPatCFGDACON();
    credito.Limpar();
    credito
        .Set({{"CODIGOBEM", novo.Item.NovoCodigoBem},
              {"TIPODACONCREDITO", tipo},
              {"DATAINICIAL", antigo["DATAINICIALCRED"].AsDateTime()},
              {"DATAFINAL", antigo["DATAFINALCRED"].AsDateTime()},
              {"BASECALCULO", tipo != SemCredito && antigo["DACONBASECALCULO"].AsFloat() == 0 ? novo.Valor : novo.BaseCredito}})
        .ExecSQL();
}

void TnPatConversor::GerarInformacaoInsercaoPATBEMCONTACONTABIL(const TnNovoBem &novo) const
{
    TnPatITem &item = novo.Item;
    // The allocation begins on the old posting date, not on the conversion date, and gets no
    // DATAFINAL. RepetirMovimentos relies on that null to find the row it has to close when the
    // asset is absorbed.
    TnInsertPat &alocacao = InsertPatBemContaContabil();
    alocacao.Limpar();
    alocacao
        .Set({{"CODIGOEMPRESA", empresa},
              {"CODIGOESTAB", item.CodigoEstab},
              {"CODIGOBEM", item.NovoCodigoBem},
              {"CONTACTB", item.ContaCTB},
              {"CODIGOCENTROCUSTO", novo.Centro},
              {"CODIGOLOCALFISICO", novo.Local},
              {"DATAINICIAL", item.DataLctoPat},
              {"QUANTIDADE", novo.Quantidade},
              {"VALOR", novo.Valor}})
        .ExecSQL();
    item.FNovoCodigoBemContaContabil = alocacao["CODIGOBEMCONTACONTABIL"].AsInteger();
}

}
