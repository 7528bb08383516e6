/*
 * Reads fixed assets from the database into objects and stores their changes. The repositories
 * choose and order the rows, and the factories turn a row into an object. Loading an asset gathers
 * its configurations, its allocations with their movements, its charges and its credit data.
 * Saving goes through the shared writers of nInsertPat in one transaction and then derives the
 * asset's status from its last allocation. A write-off or transfer first needs a control number,
 * which is reserved in the database as soon as its parameters are read.
 */
#include "nPatRepositorios.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nInsertPat.h"
#include "nOpcaoLida.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nutilCFGPat_U.h"
#include <thread>

using namespace nInsertPat;

namespace nPatRepositorios {
namespace {

template <class Acao> auto ComPrefixo(const char *prefixo, Acao acao)
{
    // Passes on whatever the action answers, also nothing. The error comes out as a plain
    // Exception, so a caller further up can't catch it by its first type. Prefixes add up: a
    // configuration that fails while an asset is loaded carries the asset's prefix and then its
    // own.
    try {
        return acao();
    } catch (const std::exception &erro) {
        throw Exception(prefixo + MensagemDe(erro));
    }
}

// Field names are those of the result. IDEncargo and CampoAlocacao are aliases given in
// LerEncargos, which lets one map serve the tables of all three kinds.
struct TMapEncargo : TnMapa {
    N_CAMPO(IDEncargo);
    N_CAMPO(CODIGOBEM);
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(TIPODEPRECIACAO);
    N_CAMPO(TIPOCONFIGURACAO);
    N_CAMPO(CampoAlocacao);
    N_CAMPO(CODIGOCENTROCUSTO);
    N_CAMPO(CODIGOLOCALFISICO);
    N_CAMPO(VALOR);
    N_CAMPO(DATAINICIAL);
    N_CAMPO(DATAFINAL);
    N_CAMPO(TIPOENCARGO);
};

// Every number but 1 and 2 means the place, not just 3.
TnTipoAlocacao TipoAlocacao(int tipo) { return tipo == 1 ? ntaContaContabil : tipo == 2 ? ntaCentroCusto : ntaLocalFisico; }

TEncargoList LerEncargos(int tipo, const char *condicao, const VariantList &valores)
{
    using namespace TnPatRepositorioEncargo;
    // The condition is added as text behind the asset's code, so the values must begin with that
    // code and go on with the condition's parameters. Cost centre and place are named outright,
    // which the nlV85 tables don't have: this reads the current layout only.
    const QString sql = QString("select %1 IDEncargo, CODIGOBEM, CODIGOEMPRESA, CODIGOESTAB, %2 CampoAlocacao, CODIGOCENTROCUSTO, "
                                "CODIGOLOCALFISICO, DATAINICIAL, DATAFINAL, VALOR, TIPOENCARGO, TIPODEPRECIACAO, TIPOCONFIGURACAO "
                                "from %3 where CODIGOBEM = :pCODIGOBEM %4")
                            .arg(PegarNomeIDEncargo(tipo), PegarNomeCampoAlocacao(tipo), PegarNomeTabela(tipo), condicao);
    // Collected in a plain vector first, as the order has to be settled before the charges enter
    // their list. The key comes last in the comparison, so charges of one type and start keep the
    // same order on each reading.
    std::vector<IEncargo> lidos;
    for (const auto linhas = ExecutarSQL(sql, valores); !linhas->Eof(); linhas->Next())
        lidos.push_back(TnPatFactoryEncargo::CarregarEncargoAtravesDataset(*linhas));
    // Sorted here: for so few rows of so many assets the database would take longer to prepare its sort than to read them.
    std::ranges::sort(lidos, {}, [](const IEncargo &e) { return std::tuple(e->TipoDepreciacao, e->DataInicial, e->IDEncargo); });
    TEncargoList encargos;
    for (IEncargo &encargo : lidos)
        encargos.Add(std::move(encargo));
    return encargos;
}

// Ends in "where " and is useless without a condition from the caller. The aliases IDALOCACAO and
// CODIGOALOCACAO are the names that the allocation factory reads.
constexpr const char *SQLAlocacoes = "select CODIGOBEMCONTACONTABIL IDALOCACAO, CODIGOORIGEM, CODIGOEMPRESA, CODIGOBEM, CODIGOESTAB, "
                                     "CONTACTB CODIGOALOCACAO, CODIGOCENTROCUSTO, CODIGOLOCALFISICO, DATAINICIAL, DATAFINAL, QUANTIDADE, "
                                     "VALOR, VALORSOCIETARIO from PATBEMCONTACONTABIL where ";

/// Gives each allocation the first of its rows in a table of movements.
template <class Anexar> void AnexarMovimentos(const char *movimento, const TAlocaoList &alocacoes, int64_t codigoBem, Anexar anexar)
{
    // One query fetches the movements of the whole asset instead of one for each allocation. The
    // name fills both gaps: BAIXA gives PATBAIXABEMCONTACONTABIL and CODIGOBAIXABEMCONTACONTABIL.
    // The order makes the first row of an allocation the one with the lowest key.
    const auto linhas = ExecutarSQL(QString("select B.* from PATBEMCONTACONTABIL P join PAT%1BEMCONTACONTABIL B "
                                            "on P.CODIGOBEMCONTACONTABIL = B.CODIGOBEMCONTACONTABIL where P.CODIGOBEM = :pCodigoBem "
                                            "order by B.CODIGOBEMCONTACONTABIL, B.CODIGO%1BEMCONTACONTABIL")
                                        .arg(movimento),
                                    {codigoBem});
    // Locate moves the cursor to the row that the action then reads. An allocation without a match
    // keeps its movement unset.
    for (const IAlocacao &alocacao : alocacoes)
        if (linhas->Locate("CODIGOBEMCONTACONTABIL", alocacao->IDAlocacao))
            anexar(*alocacao, *linhas);
}

}

// ---- configurations

IConfiguracao TnPatFactoryConfiguracao::CarregarConfiguracaoAtravesDataset(const TnClientDataSet &linha)
{
    // Holds what all the methods of depreciation share. The acquisition date and the units
    // produced are added below, for the methods that use them.
    TDadosConfiguracao dados{.CodigoCfgBem = linha["CODIGOCFGBEM"].AsInteger(),
                             .CodigoBem = linha["CODIGOBEM"].AsInteger(),
                             .TipoConfiguracao = linha["TIPOCONFIGURACAO"].AsInteger(),
                             .DataInicial = linha["DATAINICIAL"].AsDateTime(),
                             .DataFinalGravada = linha["DATAFINAL"].AsDateTime(),
                             .PercentualEncargo = linha["PERCENTUALENCARGO"].AsFloat(),
                             .VidaUtil = linha["VIDAUTIL"].AsFloat(),
                             .ProducaoTotal = linha["PRODUCAOTOTALUNIDADES"].AsFloat(),
                             .ProducaoMensal = linha["PRODUCAOMENSALUNIDADES"].AsFloat(),
                             .Valor = linha["VALORSOCIETARIO"].AsFloat(),
                             .ValorResidual = linha["VALORRESIDUAL"].AsFloat(),
                             .EncargoAcumulado = linha["ENCARGOACUMULADO"].AsFloat(),
                             .ContaCtbEncargo = linha["CONTACTBENCARGO"].AsInteger()};
    switch (linha["TIPODEPRECIACAO"].AsInteger()) {
    case ntdFiscal: return std::make_shared<TConfiguracaoFiscal>(dados);
    case ntdLinhaReta: return std::make_shared<TConfiguracaoLinhaReta>(dados);
    case ntdSaldoDecrescente:
        // Not a column of PATCFGBEM: a query that feeds this factory has to join PATBEM, as
        // ConfiguracoesBem does.
        dados.DataAquisicao = linha["DATAAQUISICAO"].AsDateTime();
        return std::make_shared<TConfiguracaoSaldoDecrescente>(dados);
    case ntdSaldoCrescente:
        dados.DataAquisicao = linha["DATAAQUISICAO"].AsDateTime();
        return std::make_shared<TConfiguracaoSaldoCrescente>(dados);
    case ntdUnidadeProduzida:
        // Costs one more query for each configuration of this kind.
        dados.UnidadesProduzidas = UnidadesProduzidasBem(dados.CodigoCfgBem);
        return std::make_shared<TConfiguracaoUnidadeProduzida>(dados);
    // An unknown type gives a null pointer instead of an error, so callers must test the result.
    default: return {};
    }
}

TUnidadeProduzidaList TnPatFactoryConfiguracao::UnidadesProduzidasBem(int64_t codigoCfgBem)
{
    TUnidadeProduzidaList unidades;
    for (const auto linhas = ExecutarSQL("select * from PATCFGBEMUNIDADEPRODUZIDA where CODIGOCFGBEM = :pCodigo", {codigoCfgBem});
         !linhas->Eof(); linhas->Next())
        unidades.push_back({codigoCfgBem, (*linhas)["DATACFG"].AsDateTime(), (*linhas)["UNIDADESPRODUZIDAS"].AsFloat()});
    return unidades;
}

TConfiguracaoList TnPatRepositorioConfiguracao::ConfiguracoesBem(int64_t codigoBem)
{
    TConfiguracaoList configuracoes;
    // Depreciation type 1 sorts as 0 and the others by their TIPOCONFIGURACAO. So a row of type 1
    // with TIPOCONFIGURACAO 2 still comes before one of type 2 with TIPOCONFIGURACAO 1. Start, end
    // and key settle the rest.
    const auto linhas = ExecutarSQL(
        "select C.*, B.DATAAQUISICAO from PATCFGBEM C join PATBEM B on B.CODIGOBEM = C.CODIGOBEM "
        "where C.CODIGOBEM = :pCodigo order by case C.TIPODEPRECIACAO when 1 then 0 else C.TIPOCONFIGURACAO end, C.DATAINICIAL, "
        "C.DATAFINAL, C.CODIGOCFGBEM",
        {codigoBem});
    // The query has already run by now, so the prefix marks only errors met while reading rows and
    // building objects.
    ComPrefixo("TnPatRepositorioConfiguracao - Erro ao criar configuração: ", [&] {
        // Rows of an unknown depreciation type are left out of the list.
        for (; !linhas->Eof(); linhas->Next())
            if (IConfiguracao configuracao = TnPatFactoryConfiguracao::CarregarConfiguracaoAtravesDataset(*linhas))
                configuracoes.Add(std::move(configuracao));
    });
    return configuracoes;
}

std::vector<std::shared_ptr<TConfiguracaoFiscal>> TnPatRepositorioConfiguracao::ConfiguracoesFiscaisBem(int64_t codigoBem)
{
    std::vector<std::shared_ptr<TConfiguracaoFiscal>> fiscais;
    // Picks by the class that the factory chose and keeps the order of the full list. All
    // configurations are loaded for this, including the units produced of those that are dropped.
    for (const IConfiguracao &configuracao : ConfiguracoesBem(codigoBem))
        if (auto fiscal = std::dynamic_pointer_cast<TConfiguracaoFiscal>(configuracao))
            fiscais.push_back(std::move(fiscal));
    return fiscais;
}

// ---- charges

IEncargo TnPatFactoryEncargo::CarregarEncargoAtravesDataset(TnClientDataSet &linha)
{
    const auto &e = linha.PegarMapper<TMapEncargo>();
    // Values go in by position, and many of them are whole numbers: two in the wrong order would
    // still compile. The same holds for the other objects built this way below.
    return std::make_shared<TEncargo>(TEncargo{e.IDEncargo.AsInteger(), e.CODIGOBEM.AsInteger(), e.CODIGOEMPRESA.AsInteger(),
                                               e.CODIGOESTAB.AsInteger(), e.TIPODEPRECIACAO.AsInteger(), e.TIPOCONFIGURACAO.AsInteger(),
                                               e.CampoAlocacao.AsInteger(), e.CODIGOCENTROCUSTO.AsInteger(),
                                               e.CODIGOLOCALFISICO.AsInteger(), e.VALOR.AsFloat(), e.DATAINICIAL.AsDateTime(),
                                               e.DATAFINAL.AsDateTime(), e.TIPOENCARGO.AsInteger()});
}

// These three turn the number of a kind into names. For 2 they give CODIGOENCCENTROCUSTO,
// CODIGOCENTROCUSTO and PATENCCENTROCUSTO.
QString TnPatRepositorioEncargo::PegarNomeIDEncargo(int tipo) { return "CODIGOENC" + NomeDoTipo(TipoAlocacao(tipo)); }
QString TnPatRepositorioEncargo::PegarNomeCampoAlocacao(int tipo) { return CampoAlocacao(TipoAlocacao(tipo)); }
QString TnPatRepositorioEncargo::PegarNomeTabela(int tipo) { return "PATENC" + NomeDoTipo(TipoAlocacao(tipo)); }
TEncargoList TnPatRepositorioEncargo::EncargosBem(int64_t codigoBem, int tipo) { return LerEncargos(tipo, "", {codigoBem}); }

TEncargoList TnPatRepositorioEncargo::EncargosContabeisBemPeriodo(int64_t codigoBem, TDateTime mes)
{
    // A charge must both begin and end in the month. One from 15 January to 10 February is found
    // in neither. Each date is named twice in the condition but given once in the values.
    return LerEncargos(
        1,
        "and DATAINICIAL between :pdatainicial and :pdatafinal and DATAFINAL between :pdatainicial and :pdatafinal and TIPOCONFIGURACAO = 1",
        {codigoBem, StartOfTheMonth(mes), EndOfTheMonth(mes).Data()});
}

// ---- allocations

IAlocacao TnPatFactoryAlocacao::CarregarAlocacaoAtravesDataSet(const TnClientDataSet &linha)
{
    return std::make_shared<TAlocacao>(
        TAlocacao{linha["IDALOCACAO"].AsInteger(), linha["CODIGOORIGEM"].AsInteger(), linha["CODIGOEMPRESA"].AsInteger(),
                  linha["CODIGOESTAB"].AsInteger(), linha["CODIGOBEM"].AsInteger(), linha["CODIGOALOCACAO"].AsInteger(),
                  linha["CODIGOCENTROCUSTO"].AsInteger(), linha["CODIGOLOCALFISICO"].AsInteger(), linha["VALOR"].AsFloat(),
                  linha["VALORSOCIETARIO"].AsFloat(), linha["DATAINICIAL"].AsDateTime(), linha["DATAFINAL"].AsDateTime(),
                  linha["QUANTIDADE"].AsInteger()});
}

TAlocaoList TnPatRepositorioAlocacao::AlocacoesContabeisBem(int64_t codigoBem, TDateTime data)
{
    // After two movements on one day two allocations have one start. The open one stays the last, wherever the engine puts nulls.
    const QString sql = QString(SQLAlocacoes) + "CODIGOBEM = :pCODIGOBEM "
        + (data ? "and (DATAINICIAL >= :pDATA or DATAFINAL is null) " : "")
        + "order by DATAINICIAL, case when DATAFINAL is null then 1 else 0 end, DATAFINAL, CODIGOBEMCONTACONTABIL";
    // The text names :pDATA only if there is a date, and the values have to follow suit. For 1
    // July, an allocation from March to May is left out, an open one from March stays, and one
    // that begins in August is in.
    const auto linhas = ExecutarSQL(sql, data ? VariantList{codigoBem, data} : VariantList{codigoBem});
    const int64_t empresa = (*linhas)["CODIGOEMPRESA"].AsInteger();
    // Without a company there is no fiscal year to give the list, so it stays empty and no
    // movements are read.
    if (empresa == 0)
        return NovaAlocacaoList({});

    auto &controle = nutilCFGPat_U::ControlePat();
    // Has to come before the start of the fiscal year is read, which belongs to the company set
    // here. The control is shared, and this company stays set in it afterwards.
    controle.SetCodigoEmpresa(empresa);
    TAlocaoList alocacoes = NovaAlocacaoList(controle.DataInicialExercicioSocial);
    for (; !linhas->Eof(); linhas->Next())
        alocacoes.Add(TnPatFactoryAlocacao::CarregarAlocacaoAtravesDataSet(*linhas));
    // Only for the complete history; with a date, the allocations closed earlier are missing from
    // the list.
    if (!data)
        alocacoes.DefinirPartes();
    // Both calls match rows to the allocations already in the list, so they have to follow the
    // loop.
    CarregarBaixaAlocacao(alocacoes, codigoBem);
    CarregarTransferenciaAlocacao(alocacoes, codigoBem);
    return alocacoes;
}

void TnPatRepositorioAlocacao::CarregarBaixaAlocacao(const TAlocaoList &alocacoes, int64_t codigoBem)
{
    AnexarMovimentos("BAIXA", alocacoes, codigoBem, [](TAlocacao &alocacao, const TnClientDataSet &linha) {
        // The allocation's key is taken from the object, since Locate has just matched the row by
        // it.
        alocacao.Baixa = std::make_shared<TBaixa>(TBaixa{linha["CODIGOBAIXABEMCONTACONTABIL"].AsInteger(), alocacao.IDAlocacao,
                                                         linha["DATABAIXA"].AsDateTime(), linha["QUANTIDADE"].AsInteger(),
                                                         linha["VALOR"].AsFloat(), linha["TIPOBAIXA"].AsInteger(),
                                                         linha["SUMARIABAIXA"].AsString(), linha["CODIGOCONTROLEBAIXA"].AsInteger()});
    });
}

void TnPatRepositorioAlocacao::CarregarTransferenciaAlocacao(const TAlocaoList &alocacoes, int64_t codigoBem)
{
    AnexarMovimentos("TRANSF", alocacoes, codigoBem, [](TAlocacao &alocacao, const TnClientDataSet &linha) {
        // The row's account, cost centre and place are those that SetDestino stored with the
        // transfer.
        alocacao.Transferencia = TTransferenciaFactory::NovaTransferencia(
            {linha["CODIGOEMPRESA"].AsInteger(), linha["CODIGOTRANSFBEMCONTACONTABIL"].AsInteger(), alocacao.IDAlocacao,
             linha["CONTACTB"].AsInteger(), linha["CODIGOCENTROCUSTO"].AsInteger(), linha["CODIGOLOCALFISICO"].AsInteger(),
             linha["DATATRANSF"].AsDateTime(), linha["QUANTIDADE"].AsInteger(), linha["VALOR"].AsFloat(),
             linha["CODIGOCONTROLETRANSF"].AsInteger()});
    });
}

IAlocacao TnPatRepositorioAlocacao::AlocacaoContabil(int64_t codigo)
{
    // Answers the bare allocation: unlike the list above, it gets no write-off or transfer.
    return TnPatFactoryAlocacao::CarregarAlocacaoAtravesDataSet(
        *ExecutarSQL(QString(SQLAlocacoes) + "CODIGOBEMCONTACONTABIL = :pCodigo", {codigo}));
}

// ---- assets

int64_t TBemFactory::FormaControleEncargo(int64_t empresa)
{
    // Made once, on the first call, and then asked again with the company of each asset.
    static TnOpcaoLida opcao("CFGEMPRESAPAT", "CONTROLEENCARGO", "CODIGOEMPRESA = :EMPRESA");
    return opcao.Ler({empresa}).AsInteger();
}

IBem TBemFactory::CarregarBemAtravesDataset(const TnClientDataSet &linha)
{
    const int64_t codigo = linha["CODIGOBEM"].AsInteger();
    // C++ doesn't fix the order in which these arguments are worked out, so none of the loads may
    // count on another having run. Each runs its own queries, which adds up when many assets are
    // loaded one by one.
    return std::make_shared<TBem>(linha, FormaControleEncargo(linha["CODIGOEMPRESA"].AsInteger()),
                                  TnPatRepositorioConfiguracao::ConfiguracoesBem(codigo),
                                  TnPatRepositorioAlocacao::AlocacoesContabeisBem(codigo),
                                  TnPatRepositorioEncargo::EncargosContabeisBem(codigo), TnPatRepositorioDACON::DACONPeloCodigo(codigo));
}

IBem TnPatRepositorioBem::BemPeloCodigo(int64_t codigoBem)
{
    return ComPrefixo("TnPatRepositorioBem - Erro ao criar o objeto:", [&] {
        // The result of the query lives until the end of this statement, so the factory can read
        // from it by reference.
        return TBemFactory::CarregarBemAtravesDataset(*ExecutarSQL("select * from PATBEM where CODIGOBEM = :pCodigoBem", {codigoBem}));
    });
}

void TnPatRepositorioBem::SalvarAlteracoes(const IBem &bem)
{
    ComPrefixo("TnPatRepositorioBem - Erro ao salvar alterações:", [&] {
        // The list of charges opens a transaction of its own inside this one. Allocations, charges
        // and status are meant to be stored together, hence the single Commit at the end.
        TnTransacao transacao;
        // The writers are shared, and another caller may have switched them to keys of its own.
        // New rows here need drawn keys.
        InsertPatBemContaContabil().ControlaChavePrimaria = InsertPatEncContaContabil().ControlaChavePrimaria = true;
        InsertPatBemContaContabil().InserirAlocacao(bem->ContasContabeis);
        InsertPatEncContaContabil().InserirEncargo(bem->EncargosContabeis);
        AtualizaSituacaoBem(bem);
        transacao.Commit();
    });
}

void TnPatRepositorioBem::AtualizaSituacaoBem(const IBem &bem)
{
    // Without allocations there is nothing to derive a status from, and the stored one stays.
    if (bem->ContasContabeis.Count() == 0)
        return;
    // Relies on the order of AlocacoesContabeisBem, which puts the open allocation behind a closed
    // one with the same start.
    const TAlocacao &ultima = *bem->ContasContabeis.Last();
    // The coalesce in this update is needed for a null status. In SQL, null not in (...) isn't
    // true, and such an asset would be passed over; as -1 it is outside the list and gets updated.
    if (!Vigente(ultima.Baixa)) {
        // What was depreciated in full still is, after a transfer or the sale of a part.
        ExecutarSQLDireto("update PATBEM set SITUACAO = ?, DATASITUACAO = null where CODIGOBEM = ? "
                          "and coalesce(SITUACAO, -1) not in (0, 4, 5, 6)",
                          {nsbEmUso, ultima.Codigobem});
        return;
    }
    const TBaixa &baixa = *ultima.Baixa;
    // Loss and return have a status of their own, and every other type of write-off counts as a
    // sale.
    const TnSituacaoBem situacao = baixa.Tipo == ntePerda ? nsbPerda : baixa.Tipo == nteDevolucao ? nsbDevolucao : nsbVenda;
    // Overwrites any earlier status, unlike the update above, and dates it with the write-off.
    ExecutarSQLDireto("update PATBEM set SITUACAO = ?, DATASITUACAO = ? where CODIGOBEM = ?", {situacao, baixa.Data, ultima.Codigobem});
}

// ---- movements

QString TControleOperacaoFactory::GetSQLInsertControleOperacao(int64_t codigo, TDateTime data)
{
    // The values are written into the text as literals, the date with its type so that it is
    // formatted as a date.
    return QString("insert into PATCONTROLEOPERACAO (CODIGOCONTROLEOPERACAO, DATAOPERACAO) values(%1, %2)")
        .arg(ValorParaSQL(codigo), ValorParaSQL(data, ftDate));
}

IControleOperacao TControleOperacaoFactory::NovoControleOperacao(TDateTime data)
{
    constexpr int Tentativas = 5;
    // Ends only by return or throw. Between reading the next code and inserting it, another
    // station can insert the same one, so each attempt reads the code anew.
    for (int tentativa = 1;; ++tentativa) {
        const int64_t codigo = PegarProximoCodigo("PATCONTROLEOPERACAO", "CODIGOCONTROLEOPERACAO");
        try {
            ExecutarSQLDireto(GetSQLInsertControleOperacao(codigo, data));
            return std::make_shared<TControleOperacao>(TControleOperacao{codigo, data});
        } catch (const EDatabaseError &erro) {
            // An error classed as Outro wouldn't go away by trying again and is raised at once.
            // The others are raised at the fifth attempt, after four pauses of 100 ms. The bare
            // throw keeps the type of the error.
            if (ErroBanco(erro) == EDatabaseError::Outro || tentativa == Tentativas)
                throw;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(100)); // another station took the code
    }
}

IControleOperacao TControleOperacaoFactory::ControleOperacaoByID(int64_t codigo)
{
    // Two columns in one call come back as an array, in the order in which they are named.
    const Variant linha =
        PegarValorCampo("PATCONTROLEOPERACAO", "CODIGOCONTROLEOPERACAO, DATAOPERACAO", "CODIGOCONTROLEOPERACAO = :pCodigo", {codigo});
    return std::make_shared<TControleOperacao>(TControleOperacao{linha[0].AsInteger(), linha[1].AsDateTime()});
}

IBaixa TBaixaFactory::NovaBaixa(int64_t idAlocacao, TDateTime data, int64_t quantidade, double valor, int64_t tipo, const QString &sumaria,
                                int64_t controle)
{
    // The key is 0 because it is drawn when the row is inserted. ntsNovo is what makes
    // UpdateAlocacao insert it.
    return std::make_shared<TBaixa>(TBaixa{0, idAlocacao, data, quantidade, valor, tipo, sumaria, controle, ntsNovo});
}

IBaixaInfo TBaixaFactory::npqPowerParamToBaixaInfo(const TnpqPowerParam &params)
{
    // Not a mere conversion: NovoControleOperacao inserts a row. It stands last between the
    // braces, which C++ works through from left to right, so a parameter that raises does so
    // before a number is taken.
    const TDateTime data = params.Param("pDatabaixa").AsDate();
    return std::make_shared<TBaixaInfo>(TBaixaInfo{
        data, params.Param("pQuantidade").AsInteger(), params.Param("pValor").AsFloat(), params.Param("pTipoBaixa").AsInteger(),
        params.Param("pBaixa").AsInteger(), params.Param("pSumaria").AsString(), TControleOperacaoFactory::NovoControleOperacao(data)});
}

ITransferenciaInfo TTransferenciaFactory::npqPowerParamToTransferenciaInfo(const TnpqPowerParam &params)
{
    // As with a write-off, the control is inserted last, once all parameters are read. Only the
    // text "1" asks for a related document.
    const TDateTime data = params.Param("pDataTransferencia").AsDate();
    return std::make_shared<TTransferenciaInfo>(TTransferenciaInfo{
        data, params.Param("pCodigoEmpresa").AsInteger(), params.Param("pCodigoEstab").AsInteger(), params.Param("pContaCTB").AsInteger(),
        params.Param("pCodigoCentroCusto").AsInteger(), params.Param("pCodigoLocalFisico").AsInteger(),
        params.Param("pRelacionarDoc").AsString() == "1", TControleOperacaoFactory::NovoControleOperacao(data)});
}

// ---- credits

IDACON TnPatFactoryDACON::CarregarDaconAtravesDataset(const TnClientDataSet &linha)
{
    // Needs a row that joins the asset with its credit settings, since description, value and
    // acquisition date come from PATBEM.
    return std::make_shared<TDacon>(
        TDacon{linha["CODIGOEMPRESA"].AsInteger(), linha["CODIGOBEM"].AsInteger(), linha["DESCRISAO"].AsString(),
               linha["DATAAQUISICAO"].AsDateTime(), linha["TIPODACONCREDITO"].AsInteger(), linha["DATAINICIAL"].AsDateTime(),
               linha["DATAFINAL"].AsDateTime(), linha["VALOR"].AsFloat(), linha["BASECALCULO"].AsFloat(), linha["ORIGEMBEM"].AsInteger(),
               linha["CDSituaTributPIS"].AsInteger(), linha["CDSituaTributCOFINS"].AsInteger(), linha["NUMEROBEM"].AsInteger(),
               linha["ADICAO"].AsInteger(), linha["TipoApuracao"].AsInteger()});
}

double TnPatFactoryDACON::CoeficienteTransferencia(const TnClientDataSet &linha)
{
    // The whole month counts unless there was a transfer, and also when TemTransferenciaDeEstab is
    // filled.
    if (linha["TemTransferencia"].IsNull() || !linha["TemTransferenciaDeEstab"].IsNull())
        return 1;
    // The share is the days of the allocation within the month. In April, an allocation open since
    // the 11th has 20 of 30 days, about 0.67, and the one that ended on the 10th has 10 of 30, so
    // that the two make up the whole.
    const TDateTime primeiro = StartOfTheMonth(linha["Periodo"].AsDateTime()), ultimo = EndOfTheMonth(primeiro).Data();
    const TDateTime fim = linha["DATAFINALCC"].AsDateTime().Data();
    // Cuts the allocation to the month. A zero end means that it is still open, so the month's
    // last day is used.
    const TDateTime de = std::max(linha["DATAINICIALCC"].AsDateTime().Data(), primeiro), ate = fim ? std::min(fim, ultimo) : ultimo;
    // The + 1 counts both the first and the last day. An allocation that lies outside the month
    // would give a negative count and gets 0 instead.
    return std::max(ate - de + 1, 0.0) / DayOf(ultimo);
}

IDACONCredito TnPatFactoryDACON::CarregarDaconCreditoAtravesDataset(const IDACON &dacon, const TnClientDataSet &linha)
{
    return CarregarDaconCreditoAtravesDataset(dacon, linha, CoeficienteTransferencia(linha));
}

IDACONCredito TnPatFactoryDACON::CarregarDaconCreditoAtravesDataset(const IDACON &dacon, const TnClientDataSet &linha, double coeficiente)
{
    // Quota and both contributions are scaled and rounded one by one: with 20 of 30 days a quota
    // of 90 becomes 60. ValorApropriado is taken over whole.
    const auto parte = [&](const char *campo) { return RoundValor(linha[campo].AsFloat() * coeficiente); };
    const TDateTime periodo = linha["Periodo"].AsDateTime();
    return std::make_shared<TDaconCredito>(TDaconCredito{
        dacon, linha["CodigoEstab"].AsInteger(), linha["ContaCtb"].AsInteger(), StartOfTheMonth(periodo), EndOfTheMonth(periodo).Data(),
        parte("QuotaMensal"), linha["Parcela"].AsInteger(), linha["AliqPis"].AsFloat(), linha["AliqCofins"].AsFloat(), parte("ValorPis"),
        parte("ValorCofins"), linha["ValorApropriado"].AsFloat(), linha["CDSituaTributPIS"].AsInteger(),
        linha["CDSituaTributCOFINS"].AsInteger(), linha["QuantidadeParcelas"].AsInteger()});
}

IDACONCredito TnPatFactoryDACON::DACONCredito(TDaconCredito dados)
{
    // The parameter is a copy, so the caller's data stays as it was. Dacon must be set; its two
    // tax codes replace whatever the copy held.
    dados.CDSituaTributPIS = dados.Dacon->CDSituaTributPIS;
    dados.CDSituaTributCOFINS = dados.Dacon->CDSituaTributCOFINS;
    dados.QuantidadeParcelas = 0;
    return std::make_shared<TDaconCredito>(std::move(dados));
}

IDACON TnPatRepositorioDACON::DACONPeloCodigo(int64_t codigoBem)
{
    return ComPrefixo("TnPatRepositorioDACON - Erro ao criar o objeto:", [&] {
        // The credit settings come whole through C.*, and only the listed columns are taken from
        // the asset.
        return TnPatFactoryDACON::CarregarDaconAtravesDataset(
            *ExecutarSQL("select P.CODIGOEMPRESA, P.DESCRISAO, P.VALOR, P.CODIGOBEM as NUMEROBEM, P.ADICAO, P.DATAAQUISICAO, C.* "
                         "from PATCFGDACON C join PATBEM P on P.CODIGOBEM = C.CODIGOBEM where P.CODIGOBEM = :pCodigoBem",
                         {codigoBem}));
    });
}

bool TnPatRepositorioDACON::SalvarDACONCredito(const TDaconCredito &credito)
{
    // The values follow the order of the column names in the text. PERIODO gets DataInicial, which
    // the factory above sets to the first day of the month. The number of instalments and the
    // appropriated value aren't stored.
    return InsertRegistro(
               "PATCREDITODACON",
               "CODIGOBEM, CODIGOESTAB, PARCELA, PERIODO, QUOTAMENSAL, VALORPIS, VALORCOFINS, CDSITUATRIBUTPIS, CDSITUATRIBUTCOFINS",
               {credito.Dacon->CodigoBem, credito.CodigoEstab, credito.Parcela, credito.DataInicial, credito.QuotaMensal,
                credito.CreditoPis, credito.CreditoCofins, credito.CDSituaTributPIS, credito.CDSituaTributCOFINS})
        == 1;
}

}
