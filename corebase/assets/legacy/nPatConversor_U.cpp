#include "nPatConversor_U.h"
#include "nDateUtil.h"
#include "nInsertPat.h"
#include "nPatServicos.h"
#include "nPatServicosDACON.h"
#include "nProgresso.h"
#include "nProximoCodigo.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilControleContabilizacaoPat.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nutilCFGPat_U.h"

using namespace nInsertPat;
using namespace nPatInterfaces;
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

/// The cost centres or places of an old asset; at least a 0.
VariantList Alocacoes(const TnPatITem &item, const QString &tabela, const QString &coluna)
{
    const auto linhas = ExecutarSQL(QString("select %1 from %2 where %3 order by DATALCTOPAT, %1").arg(coluna, tabela, DoItem), item.ParamsEmpresaItem());
    return linhas->IsEmpty() ? VariantList{0} : GetFieldRecordValues(*linhas, coluna);
}

/// The last part takes what rounding has left.
double Parte(double total, int64_t posicao, int64_t partes)
{
    const double comum = RoundValor(total / double(partes));
    return posicao < partes - 1 ? comum : RoundValor(total - comum * double(partes - 1));
}

}

struct TnPatConversor::TnSituacao {
    int64_t Codigo = nsbEmUso;
    TDateTime Data, FimDepreciacao;
};

struct TnPatConversor::TnNovoBem {
    TnPatITem &Item;
    const TnClientDataSet &Antigo;
    TnSituacao Situacao;
    double Quantidade, Valor, Encargo, BaseCredito;
    Variant Centro, Local;
};

TnPatConversor::TnPatConversor(int64_t empresa, const QString &bens, TDateTime dataConversao) : empresa(empresa), data(dataConversao)
{
    CarregarBems(bens);
    nutilCFGPat_U::ControlePat().SetCodigoEmpresa(empresa);
    inicioExercicio = nutilCFGPat_U::ControlePat().DataInicialExercicioSocial;
    apuradoAte = PegarValorCampo("PERIODOAPURADOPAT", "max(DATAFINAL)", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsDateTime();
}

void TnPatConversor::CarregarBems(const QString &bens)
{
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
    estabs.clear();
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(0, int(selecionados.size()), "processando");

    TnTransacao transacao;
    TravarEmpresaCtb(empresa); // another station's run would not see this one's history
    for (int posicao = 0; const int64_t codigo : selecionados) {
        ++posicao;
        // One that an earlier run converted is walked too: its successors went with it then.
        TnPatITem item(processados, empresa, codigo);
        item.DataConversao = data;
        const bool novo = item.ProcessarIten();
        if (PegarTemRegistro("PATHISTORICOCONVERSAO", DoItem, item.ParamsEmpresaItem()))
            continue;
        if (novo)
            ConverterIten(item);
        progresso->IncProgressoTotal(QString::number(posicao));
    }
    TransformarPeriodoApuradoEmPeriodoContabilizado();
    TnPatServicos::AtualizarBensCIAPFiscal(empresa);
    transacao.Commit();
    nUtilControleContabilizacaoPat::ControleContabilizacaoPat().Atualizar();
}

void TnPatConversor::TransformarPeriodoApuradoEmPeriodoContabilizado() const
{
    for (const int64_t estab : estabs)
        ExecutarSQLDireto(R"(
insert into PATPERIODOCONTABILIZADO (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL, DATAFINAL, CODIGOUSUARIO, DATAHORAUSUARIO)
select A.CODIGOEMPRESA, cast(:ESTAB as integer), A.DATAINICIAL, A.DATAFINAL, cast(:USUARIO as integer), cast(:AGORA as timestamp)
from PERIODOAPURADOPAT A where A.CODIGOEMPRESA = :EMPRESA and not exists (
    select 1 from PATPERIODOCONTABILIZADO C where C.CODIGOEMPRESA = A.CODIGOEMPRESA and C.CODIGOESTAB = :ESTAB and C.DATAINICIAL = A.DATAINICIAL))",
                          {estab, nDMConexao.CodigoUsuario, Now(), empresa});
}

// ---- one old asset

void TnPatConversor::ConverterIten(TnPatITem &item)
{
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
    const int64_t partes = GetNumeroBensGerar(item);
    const double encargo = std::min(item.EncargoAcumulado + item.ValorTotEncargo, item.ValorItem);
    for (int64_t i = 0; i < partes; ++i) {
        const auto daVez = [i](const VariantList &codigos) { return codigos[std::min(size_t(i), codigos.size() - 1)]; };
        TnNovoBem novo{item, antigo, PegarCodigoSituacaoDoIten(item, antigo), item.QuantidadeItem / double(partes),
                       Parte(item.ValorItem, i, partes), Parte(encargo, i, partes), Parte(antigo["DACONBASECALCULO"].AsFloat(), i, partes),
                       daVez(centros), daVez(locais)};
        GerarBem(novo);
    }
    if (std::ranges::find(estabs, item.CodigoEstab) == estabs.end())
        estabs.push_back(item.CodigoEstab);
}

int64_t TnPatConversor::GetNumeroBensGerar(const TnPatITem &item) const
{
    for (const QString tabela : {"PATRIMONIOOBJCCUSTO", "PATRIMONIOOBJLFISICO"})
        if (!ExecutarSQL("select DATALCTOPAT from " + tabela + " where " + DoItem + " group by DATALCTOPAT having count(*) > 1", item.ParamsEmpresaItem())->IsEmpty())
            return std::max<int64_t>(Round(item.QuantidadeItem), 1);
    return 1;
}

TnPatConversor::TnSituacao TnPatConversor::PegarCodigoSituacaoDoIten(const TnPatITem &item, const TnClientDataSet &antigo) const
{
    if (item.FPerdaTotal)
        return {nsbPerda, item.FPerdaTotal->DataBaixa, {}};
    if (item.FVendaTotal)
        return {nsbVenda, item.FVendaTotal->DataBaixa, {}};
    if (item.FAglutinacao || item.Aglutinado())
        return {SituacaoAglutinado, item.FAglutinacao ? item.FAglutinacao->DataBaixa : TDateTime(), {}};
    if (const double taxa = antigo["PERCENTENCARGO"].AsFloat(); taxa > 0)
        if (const TDateTime fim = IncMonth(item.DataLctoPat, int(Round(100 / taxa * 12))) - 1; apuradoAte >= fim)
            return {nsbDepreciadoFiscal, fim, fim};
    return {};
}

// ---- one new asset

void TnPatConversor::GerarBem(TnNovoBem &novo)
{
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
    InsertRegistro("PATHISTORICOCONVERSAO", "CODIGOHISTORICOCONVERSAO, CODIGOEMPRESA, CODIGOESTAB, CODIGOPATRIMONIOOBJCTB, CODIGOBEM, USUARIO, DATA",
                   {PegarProximaSequence("GEN_CODIGOHISTORICOCONVERSAO"), empresa, novo.Item.CodigoEstab, novo.Item.CodigoBem, bem,
                    nDMConexao.CodigoUsuario, Now()});
    processados[{empresa, novo.Item.CodigoBem}] = bem;
    gerados.push_back(bem);
}

void TnPatConversor::GerarInformacaoInsercaoPATBEM(TnNovoBem &novo)
{
    TnPatITem &item = novo.Item;
    const TnClientDataSet &antigo = novo.Antigo;
    TnNumeracao &numeracao = numeros[{item.CodigoEstab, item.ContaCTB, antigo["NUMEROITEM"].AsInteger()}];
    if (numeracao.NumeroBem == 0)
        numeracao.NumeroBem = PegarProximoCodigo("PATBEM", "NUMEROBEM", "CODIGOEMPRESA = :EMPRESA", {empresa});

    TnInsertPat &bem = InsertPatBem();
    bem.Limpar();
    bem.Set({{"CODIGOEMPRESA", empresa}, {"NUMEROBEM", numeracao.NumeroBem}, {"ADICAO", numeracao.ProximaAdicao++},
             {"DATAAQUISICAO", item.DataLctoPat}, {"DATAINCORPORACAO", item.DataLctoPat}, {"TIPOPATRIMONIO", antigo["TIPOPATRIMONIO"].AsInteger()},
             {"QUANTIDADE", novo.Quantidade}, {"VALOR", novo.Valor}, {"NUMEROCHAPEIRA", antigo["NUMEROCHAP"].AsString()},
             {"DATAGARANTIA", antigo["DATAGARANTIA"].AsDateTime()}, {"DESCRISAO", antigo["DESCRPATRIMONIO"].AsString()},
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
        configuracao.Set({{"CODIGOEMPRESA", empresa}, {"CODIGOBEM", novo.Item.NovoCodigoBem}, {"TIPODEPRECIACAO", ntdFiscal},
                          {"TIPOCONFIGURACAO", ntcfContabil}, {"CONTACTBENCARGO", novo.Antigo["CONTACTBENCARGO"].AsInteger()},
                          {"PERCENTUALENCARGO", taxa}, {"ENCARGOACUMULADO", acumulado}, {"DATAINICIAL", de}, {"DATAFINAL", ate}})
            .ExecSQL();
    };
    const auto taxas = ExecutarSQL("select PERCENTUAL from PATRIMONIOOBJPERC where " + DoItem + " and DATAINICIAL <= :DIA order by DATAINICIAL desc",
                                   {empresa, novo.Item.CodigoBem, data});
    const double original = novo.Antigo["PERCENTENCARGO"].AsFloat(), vigente = taxas->IsEmpty() ? original : taxas->Fields(0).AsFloat();
    gravar(vigente, novo.Encargo, std::max({data, novo.Item.DataLctoPat, inicioExercicio}), {});
    if (vigente != original) // the former rate still says when depreciation ends by the date of acquisition
        gravar(original, 0, data - 1, data - 1);
}

void TnPatConversor::GerarInformacaoInsercaoPATCFGDACON(const TnNovoBem &novo) const
{
    const TnClientDataSet &antigo = novo.Antigo;
    const int64_t tipo = antigo["DACONCREDITO"].AsInteger();
    TnInsertPat &credito = InsertPatCFGDACON();
    credito.Limpar();
    credito.Set({{"CODIGOBEM", novo.Item.NovoCodigoBem}, {"TIPODACONCREDITO", tipo}, {"DATAINICIAL", antigo["DATAINICIALCRED"].AsDateTime()},
                 {"DATAFINAL", antigo["DATAFINALCRED"].AsDateTime()},
                 {"BASECALCULO", tipo != SemCredito && antigo["DACONBASECALCULO"].AsFloat() == 0 ? novo.Valor : novo.BaseCredito}})
        .ExecSQL();
}

void TnPatConversor::GerarInformacaoInsercaoPATBEMCONTACONTABIL(const TnNovoBem &novo) const
{
    TnPatITem &item = novo.Item;
    TnInsertPat &alocacao = InsertPatBemContaContabil();
    alocacao.Limpar();
    alocacao.Set({{"CODIGOEMPRESA", empresa}, {"CODIGOESTAB", item.CodigoEstab}, {"CODIGOBEM", item.NovoCodigoBem}, {"CONTACTB", item.ContaCTB},
                  {"CODIGOCENTROCUSTO", novo.Centro}, {"CODIGOLOCALFISICO", novo.Local}, {"DATAINICIAL", item.DataLctoPat},
                  {"QUANTIDADE", novo.Quantidade}, {"VALOR", novo.Valor}})
        .ExecSQL();
    item.FNovoCodigoBemContaContabil = alocacao["CODIGOBEMCONTACONTABIL"].AsInteger();
}

}
