// Headers, items, ICMS and ISS, tax substitution and withheld taxes of exits and entries.
#include "nArqSFuncoesCFOP_U.h"
#include "nDateUtil.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nFisImportarLinha.h"
#include "nFisImportarMapas.h"
#include "nFisSfuncoesCFOP_U.h"
#include "nUtil.h"
#include <QJsonArray>

using namespace nFisDMDigitacaoCFOP_U;

namespace nFisDPImportarLctoFis_U {

namespace {

// Turns the parts of an imported fiscal document into dataset rows, with one path for exits and
// one for entries. Each step builds a row, ties it to the current document through the side it is
// given, copies the record over it and posts it. The steps share the members of the current
// document, such as its keys, number, CFOP and cancelled flag, so these must be set before a step
// runs. Item values also feed the formula variables, fixed-asset entries create asset rows that
// are later completed from the header, and an entry with a rural contribution is sent on for
// synchronization.
bool EhAtivoImobilizado(int64_t cfop) { return cfop == 1551 || cfop == 2551; }
/// The rate of an entry's row by CFOP, by which its complements, substitution and details find it.
double AliquotaDaLinha(int64_t cfop, double aliquota) { return EhAtivoImobilizado(cfop) ? 0 : aliquota; }

/// The key of a row by CFOP. Its rate has the decimals of its column, or two rows would be one in the table.
VariantList ChavePorCFOP(int64_t chave, int64_t cfop, int64_t tipo, double aliquota) { return {chave, cfop, tipo, RoundValor(aliquota)}; }
// Starts with a semicolon because it is appended to the key field of a side. Its columns must stay
// in the order in which ChavePorCFOP lists its values.
constexpr const char *PorCFOP = ";CODIGOCFOP;TIPOIMPOSTO;ALIQIMPOSTO";

}

// ---- both sides

void TnFisDPImportarLctoFis::Vincular(TnLinhaImportada &linha, const TnLado &lado) const
{
    static const QString Empresa = "CODIGOEMPRESA", Estab = "CODIGOESTAB", Data = "DATALCTOFIS";
    // These two are set before the test of Nova, so they also reach a row that already existed.
    // The identifying columns below are written only once, when the row is new.
    linha.Cancelada = NotaCanc;
    linha.Movimento = lado.Movimento;
    if (!linha.Nova)
        return;
    linha[Empresa] = CodigoEmpresa;
    linha[lado.CampoChave] = lado.Chave;
    // The same method serves tables with and without a branch or a date column, so each is looked
    // for before it is written.
    if (linha.Tem(Estab))
        linha[Estab] = CodigoEstab;
    if (linha.Tem(Data))
        linha[Data] = lado.Data.Data();
}

// Fills what the headers of exits and entries have in common. The document is copied first, so the
// values written after it win over its own, and the defaults at the end replace only what it left
// blank or zero. The caller still has to add the columns of its side and post the row.
template <class Registro>
void TnFisDPImportarLctoFis::PreencherCabecalho(TnLinhaImportada &linha, const TnLado &lado, const Registro &documento)
{
    // toInt gives 0 for text that isn't a number, and 0 is also a valid value here, so the flag
    // tells them apart: "0" stays 0, while an empty text becomes 9.
    bool numerica = false;
    const int modalidade = documento.ModalidadeFrete.toInt(&numerica);
    Vincular(linha, lado);
    linha.Copiar(documento);
    linha.Carimbar();
    linha.Gravar({{"CODIGOPESSOA", CodigoPessoaLctoFis},
                  {"NUMERONF", NFNumero},
                  {"ESPECIENF", NFEspecie},
                  {"SERIENF", NFSerie},
                  {"SUBSERIENF", NFSubSerie},
                  {"CONCILIADA", "0"},
                  {"CHAVEORIGEM", ChaveOrigem},
                  {"MODALIDADEFRETE", numerica ? modalidade : 9}});
    // A cancelled document still gets its header row, marked as such in both columns.
    if (NotaCanc)
        linha.Gravar({{"CANCELADA", "1"}, {"CDSITUACAO", 2}});
    if (Trim(documento.FinalidadeOperacao).isEmpty())
        linha["FINALIDADEOPERACAO"] = "0";
    if (documento.MeioPagamento == 0)
        linha["MEIOPAGAMENTO"] = 99;
    if (documento.IndPagto.isEmpty())
        linha["INDPAGTO"] = "2";
}

// Finds the row of this document, CFOP, tax type and rate, or starts one, and copies the tax into
// it. The rate comes as a parameter because the key may need another one than the record holds: a
// fixed asset is keyed with 0.
template <class Registro> void TnFisDPImportarLctoFis::SomarPorCFOP(const TnLado &lado, const Registro &imposto, double aliquota)
{
    TnLinhaImportada linha(lado.PorCFOP, lado.CampoChave + PorCFOP,
                           ChavePorCFOP(lado.Chave, imposto.CodigoCFOP, imposto.TipoImposto, aliquota));
    Vincular(linha, lado);
    // The accounting table is looked up only for a new row, and a result of 0 leaves the column
    // unwritten.
    if (linha.Nova && Contabiliza)
        if (const int64_t tabela = ControleCFOP().AsInteger(CodigoEmpresa, CodigoEstab, imposto.CodigoCFOP, "CODIGOTABCTBFISVLRCONTABIL"))
            linha["CODIGOTABCTBFIS"] = tabela;
    linha.Copiar(imposto);
    linha.Post();
}

void TnFisDPImportarLctoFis::SetVariavel(const char *nome, double valor)
{
    // Without formulas nothing below may run, as Regra is only reached after this test.
    if (!UsaFormulas())
        return;
    TnClientDataSet &variaveis = Regra->cdsVarFisProd;
    // Several variables are set one after the other in the same record, so it is put into edit
    // mode only by the first of them. Nothing is posted here.
    if (!variaveis.Editando())
        variaveis.Edit();
    variaveis[nome] = valor;
}

// Works for the items of both sides through pointers to members, so an item type must have every
// field in the table under the same name. A new variable needs only one more line there.
template <class Item> void TnFisDPImportarLctoFis::CarregarVariaveis(const Item &item)
{
    static constexpr std::pair<const char *, double Item::*> Variaveis[] = {
        {"vlrProduto", &Item::ValorTotal},
        {"vlrSubTributProduto", &Item::ValorSubTribut},
        {"vlrSubTribut", &Item::ValorSubTribut}, // until the item's own record of it comes
        {"vlrIPIProduto", &Item::ValorIPI},
        {"vlrICMS", &Item::ValorICMS},
        {"vlrDescontoProduto", &Item::ValorDesconto},
        {"vlrDespesaAcessoriaProduto", &Item::ValorDespesa},
        {"vlrFreteProduto", &Item::VlrFrete},
        {"vlrSeguroProduto", &Item::VlrSeguro},
        {"vlrAbatimentoProduto", &Item::AbatNaoTrib},
        {"VlrISSBaseCalcProduto", &Item::BaseCalculoISS},
        {"VlrISSProduto", &Item::ValorISS},
        {"VlrISSIsentasProduto", &Item::IsentasISS},
        {"VlrISSOutrasProduto", &Item::OutrasISS},
    };
    // Each variable is overwritten even when the item's value is zero, so nothing of the previous
    // item remains in those listed.
    for (const auto &[nome, campo] : Variaveis)
        SetVariavel(nome, item.*campo);
    // The formulas of an entry don't take its ICMS off, and never that of an exit before it.
    if (std::is_same_v<Item, TnInsItensEnt>)
        SetVariavel("vlrICMS", 0);
}

// ---- exits

void TnFisDPImportarLctoFis::ProcessarLctoFisSai(const TnInsLctoFisSai &documento)
{
    TnLinhaImportada linha(cdsLctoFisSai);
    PreencherCabecalho(linha, saidas, documento);
    auto &saida = cdsLctoFisSai.PegarMapper<TLctoFisSaiMapper>();
    // A document without a final number covers just itself: number 150 with final 0 is stored as
    // 150 to 150.
    saida.NUMERONFFINAL = NFNumeroFinal ? NFNumeroFinal : NFNumero;
    saida.DATAPRESTACAOSERVICO = DataLctoFisSaiEnt.Data();
    linha.Post();
    // Runs after the post, when the header row is complete.
    SepararLancamentosIPISai();
}

void TnFisDPImportarLctoFis::ProcessarICMSISSSai(const TnInsLctoFisSaiCFOP &imposto)
{
    // A CFOP that fails validation leaves no row at all.
    if (ValidarCfop(imposto.CodigoCFOP))
        SomarPorCFOP(saidas, imposto, imposto.ALiqImposto);
}

void TnFisDPImportarLctoFis::ProcessarItemNFSA(const TnInsItemNFSA &item)
{
    // The item's own product code comes first, and 0 falls back to the code found for the
    // document. If the result is Falhou no product row is written, but the formula variables are
    // still loaded below.
    if ((item.CodigoProduto ? item.CodigoProduto : CodigoProdutoLctoFis) != Falhou) {
        CodigoSituacaoTrib = item.CodigoSituacaoTribut;
        TnLinhaImportada linha(cdsLctoFisSaiProduto);
        Vincular(linha, saidas);
        linha.Copiar(item);
        auto &mapa = cdsLctoFisSaiProduto.PegarMapper<TLctoFisSaiProdutoMapper>();
        // Written after the copy, so the CFOP of the current item stands whatever the record
        // brought.
        mapa.CODIGOCFOP = CFOP;
        mapa.TIPOESTOQUE = 1;
        linha.Post();
    }
    CarregarVariaveis(item);
}

void TnFisDPImportarLctoFis::ProcessarSubTributSai(TnInsSubTributSai &imposto)
{
    TnLinhaImportada linha(cdsLctoFisSaiSubTribut);
    Vincular(linha, saidas);
    linha.Copiar(imposto);
    linha.Gravar({{"VALORDESPESA", 0}, {"CODIGOANTECIPACAO", 0}, {"CODIGOCFOP", CFOP}});
    // Only a record without an operation code gets a default, chosen by the first digit of the
    // CFOP: 6403 gives 11403 and 5405 gives 11402.
    if (imposto.CodigoOperacaoFis == 0)
        linha["CODIGOOPERACAOFIS"] = QString::number(CFOP).startsWith(u'6') ? 11403 : 11402;
    // Tests the code the record came with, not the default just written, so a defaulted row never
    // takes the note from here.
    if (InIntArray(imposto.CodigoOperacaoFis, {11424, 11428, 11460}))
        linha.Gravar({{"CODIGOOBS", imposto.CodigoObs}, {"COMPLOBS", imposto.ComplObs}});
    if (imposto.CodigoProduto != Falhou)
        linha["CODIGOPRODUTO"] = imposto.CodigoProduto;
    linha.Post();
    // The record is taken by reference so that the caller's sequence moves on; the next
    // substitution row then gets its own number.
    ++imposto.Seq;
    // Replaces the provisional value that CarregarVariaveis took from the item, so this has to run
    // after the item.
    SetVariavel("vlrSubTribut", imposto.ValorSubTribut);
}

void TnFisDPImportarLctoFis::ProcessarRetidosSai(const TnLctoFisSaiRetido &retido)
{
    // The key has no sequence, so a second record for the same exit leads to the same row.
    TnLinhaImportada linha(cdsLctoFisSaiRetido, "CODIGOEMPRESA;CHAVELCTOFISSAI", {CodigoEmpresa, ChaveLctoFisSai});
    Vincular(linha, saidas);
    linha.Copiar(retido);
    linha.Gravar({{"TIPORETENCAO", 3}, {"CONCILIADA", "0"}, {"DATAHORALCTOFIS", Now()}});
    linha.Post();
}

void TnFisDPImportarLctoFis::ProcessarLctoFisSaiRetidoPagamento(const TnLctoFisSaiRetidoPagamento &pagamento)
{
    TnLinhaImportada linha(cdsLctoFisSaiRetidoPagamento, "CODIGOEMPRESA;CHAVELCTOFISSAI;SEQ;TIPOIMPOSTO",
                           {CodigoEmpresa, ChaveLctoFisSai, pagamento.Seq, pagamento.TipoImposto});
    // Vincular isn't called here, so the cancelled flag has to be handed over separately.
    linha.Cancelada = NotaCanc;
    linha.Copiar(pagamento);
    linha.Post();
}

// ---- entries

void TnFisDPImportarLctoFis::ProcessarLctoFisEnt(const TnInsLctoFisEnt &documento)
{
    TnLinhaImportada linha(cdsLctoFisEnt);
    PreencherCabecalho(linha, entradas, documento);
    linha.Gravar({{"DATAEMISSAO", DataLctoFis.Data()}, {"DATAENTRADA", DataEntrada.Data()}});
    linha.Post();
    // The header has to be posted first: this step and the next read their values from the current
    // row of cdsLctoFisEnt.
    IdentificarBens();
    IntegrarLctoFunruralTolvena(); // before the document is separated
    AddDocLog("E", "C");
    SepararLancamentosIPIEnt();
}

void TnFisDPImportarLctoFis::ProcessarItemNFEN(const TnInsItensEnt &item)
{
    CodigoSituacaoTrib = item.CodigoSituacaoTrib;
    TnLinhaImportada linha(cdsLctoFisEntProduto);
    Vincular(linha, entradas);
    linha.Copiar(item);
    // The product code found for the document replaces whatever the item carried.
    linha.Gravar({{"CODIGOCFOP", CFOP}, {"CODIGOPRODUTO", CodigoProdutoLctoFis}, {"TIPOESTOQUE", 1}});
    linha.Post();
    CarregarVariaveis(item);
}

void TnFisDPImportarLctoFis::ProcessarICMSISSEnt(const TnInsLctoFisEntCFOP &imposto)
{
    if (!ValidarCfop(imposto.CodigoCFOP))
        return;
    // Ordinary CFOPs end here; only 1551 and 2551 go on to the asset handling.
    if (!EhAtivoImobilizado(imposto.CodigoCFOP))
        return SomarPorCFOP(entradas, imposto, imposto.AliqImposto);

    // The ICMS of a fixed asset is credited month by month, not with the purchase.
    TnInsLctoFisEntCFOP semCredito = imposto;
    // The base moves to the "other" amount so that the row still adds up. With a base of 1000, tax
    // of 180 and others of 50, the row gets others 1050, base 0 and tax 0, while the record itself
    // keeps the 180 for the asset below.
    semCredito.OutrasImposto += imposto.BaseCalculoImposto;
    semCredito.BaseCalculoImposto = semCredito.ValorImposto = 0;
    SomarPorCFOP(entradas, semCredito, 0);
    // The row by CFOP is already written; without a description there is just no asset to create.
    if (Trim(imposto.DescricaoProd).isEmpty())
        return;
    // A cancelled entry creates no asset row. Its identification is kept by entry key instead,
    // with the description cut to 120 characters.
    if (NotaCanc) {
        bensCancelados.emplace(ChaveLctoFisEnt,
                               VariantList{CodigoEmpresa, CodigoEstab, imposto.DescricaoProd.left(120), NFNumero, DataLctoFisSaiEnt.Data(),
                                           CodigoPessoaLctoFis, NFEspecie, NFSerie});
        return;
    }
    // ProcessarLctoBem takes its values from these members, so they must be set before the call.
    // The credit is the original tax, not the zeroed one.
    FValorCreditoBem = imposto.ValorImposto;
    FValorTotal = imposto.ValorContabilImposto;
    FDescrProduto = imposto.DescricaoProd;
    ProcessarLctoBem();
}

void TnFisDPImportarLctoFis::ProcessarLctoFisEntCFOPDet(const TnInsLCTOFISCFOPDET &detalhe)
{
    // The rate in the key goes through AliquotaDaLinha, so a detail of CFOP 1551 at 18 looks for
    // rate 0, as the row by CFOP was keyed.
    TnLinhaImportada linha(
        cdsLctoFisEntCFOPDet, entradas.CampoChave + PorCFOP,
        ChavePorCFOP(ChaveLctoFisEnt, detalhe.CODIGOCFOP, detalhe.TIPOIMPOSTO, AliquotaDaLinha(detalhe.CODIGOCFOP, detalhe.ALIQIMPOSTO)));
    Vincular(linha, entradas);
    linha.Copiar(detalhe);
    linha.Post();
}

void TnFisDPImportarLctoFis::ProcessarSubTributEnt(TnInsLctoFisEntSubTribut &imposto)
{
    TnLinhaImportada linha(cdsLctoFisEntSubTribut, "CODIGOEMPRESA;CHAVELCTOFISENT;SEQ", {CodigoEmpresa, ChaveLctoFisEnt, imposto.Seq});
    Vincular(linha, entradas);
    linha.Copiar(imposto);
    // A row already found under this sequence keeps its operation code, CFOP and product. For a
    // new one, operation code 0 becomes 11400 and a product that is Falhou is stored as null.
    if (linha.Nova)
        linha.Gravar({{"ALIQIMPOSTOCFOP", AliquotaDaLinha(CFOP, imposto.AliqImpostoCFOP)},
                      {"VALORDESPESA", 0},
                      {"CODIGOANTECIPACAO", 0},
                      {"CODIGOCFOP", CFOP},
                      {"CODIGOOPERACAOFIS", imposto.CodigoOperacaoFis ? imposto.CodigoOperacaoFis : 11400},
                      {"CODIGOPRODUTO", imposto.CodigoProduto == Falhou ? Variant() : imposto.CodigoProduto}});
    linha.Post();
    ++imposto.Seq;
    SetVariavel("vlrSubTribut", imposto.ValorSubTribut);
}

void TnFisDPImportarLctoFis::ProcessarRetidosEnt(const TnLctoFisEntRetido &retido)
{
    TnLinhaImportada linha(cdsLctoFisEntRetido);
    Vincular(linha, entradas);
    linha.Copiar(retido);
    linha.Carimbar();
    // Written over the copied record, so the identification comes from the current document and
    // the row starts as not yet settled for any of these taxes.
    linha.Gravar({{"CHAVELCTOFISENTRETIDO", FChaveLctoFisEntRetido},
                  {"CODIGOPESSOA", CodigoPessoaLctoFis},
                  {"NUMERONF", NFNumero},
                  {"ESPECIENF", NFEspecie},
                  {"SERIENF", NFSerie},
                  {"DATAEMISSAO", DataLctoFis.Data()},
                  {"APURADOIRRF", "0"},
                  {"APURADOPISCOFINSCSLL", "0"},
                  {"APURADOIRPJ", "0"},
                  {"TIPORETPISCOFINSCSLL", 1},
                  {"CONCILIADA", "0"},
                  {"CHAVEORIGEM", ChaveOrigem}});
    linha.Post();
    // Advances only after the post, so each withheld-tax row takes a key of its own.
    ++FChaveLctoFisEntRetido;
    AddDocLog("E", "D");
}

void TnFisDPImportarLctoFis::ProcessarLctoFisEntCompl(const TnInsLctoFisComplementar &registro)
{
    // Works on a copy, as the record is const and only its rate has to change to match the row by
    // CFOP.
    TnInsLctoFisComplementar daLinha = registro;
    daLinha.ALIQIMPOSTO = AliquotaDaLinha(registro.CODIGOCFOP, registro.ALIQIMPOSTO);
    Incluir(entradas, cdsLctoFisEntCompl, daLinha);
}

// ---- fixed assets

void TnFisDPImportarLctoFis::ProcessarLctoBem()
{
    // Serves both as the calculation rule stored in the row and as the type given to
    // CalcularDataLimite, so the two can't disagree.
    constexpr int QuatroAnos = 2;
    TnLinhaImportada linha(cdsLctoBem);
    linha.Gravar({{"CODIGOEMPRESA", CodigoEmpresa},
                  {"CODIGOESTAB", CodigoEstab},
                  {"CHAVELCTOBEM", FChaveLctoBem},
                  {"DESCRBEM", FDescrProduto},
                  {"DESCRISAOFUNCAOBEM", FDescrProduto},
                  {"TIPOBEM", 1},
                  {"CODIGOPESSOA", CodigoPessoaLctoFis},
                  {"NUMERONF", NFNumero},
                  {"ESPECIENF", NFEspecie},
                  {"SERIENF", NFSerie},
                  {"DATALCTOFIS", DataLctoFisSaiEnt},
                  {"VALORCONTABIL", FValorTotal},
                  {"VALORCREDITOICMS", FValorCreditoBem},
                  {"REGRACALCULO", QuatroAnos},
                  {"DATALIMITECALCULO", CalcularDataLimite(DataLctoFisSaiEnt.Data(), QuatroAnos)},
                  {"UTILIZACAOBEM", 3},
                  {"IDENTIFICACAOMERCADORIA", 1},
                  {"VIDAUTIL", 120},
                  {"CODIGOPRODUTO", CodigoProdutoLctoFis},
                  {"SEQPRODUTO", 1},
                  {"VALORICMSPROPRIO", 0},
                  {"VALORICMSST", 0},
                  {"VALORICMSFRETE", 0},
                  {"VALORICMSDIFALIQUOTA", 0}});
    linha.Post();
    ++FChaveLctoBem;
    // The bookmark is taken after the post and kept twice. The first list is emptied as headers
    // complete their assets; the second stays, so that RemoverBens can still find the rows of an
    // entry.
    bensSemCabecalho.emplace(ChaveLctoFisEnt, cdsLctoBem.GetBookmark());
    bensDaEntrada.emplace(ChaveLctoFisEnt, cdsLctoBem.GetBookmark());
    // Covers the case where the header is already there. If it isn't, the asset waits in the list
    // until ProcessarLctoFisEnt calls the same method.
    IdentificarBens();
}

/// An entry that leaves the import changes nothing of its credits.
void TnFisDPImportarLctoFis::RemoverBens(int64_t entrada)
{
    bensCancelados.erase(entrada);
    // An entry may have several assets, so the loop takes them out one by one until none is left.
    // A bookmark that no longer leads to a row is dropped without deleting anything.
    while (const auto bem = bensDaEntrada.extract(entrada))
        if (cdsLctoBem.GotoBookmark(bem.mapped()))
            cdsLctoBem.Delete();
}

void TnFisDPImportarLctoFis::EsquecerBens()
{
    // The bookmarks belong to the rows of cdsLctoBem, so the three lists are emptied together.
    bensSemCabecalho.clear();
    bensDaEntrada.clear();
    bensCancelados.clear();
}

/// The assets of the current header take what only it knows.
void TnFisDPImportarLctoFis::IdentificarBens()
{
    if (!TemLinhas(cdsLctoFisEnt))
        return;
    // The key comes from the current header row, not from ChaveLctoFisEnt, so assets of other
    // entries stay in the list. Extracting each one also ensures it is completed only once.
    while (const auto bem = bensSemCabecalho.extract(cdsLctoFisEnt[entradas.CampoChave].AsInteger())) {
        if (!cdsLctoBem.GotoBookmark(bem.mapped()))
            continue;
        TnEdicao edicao(cdsLctoBem);
        for (const char *coluna : {"CDMODELO", "CHAVENFEENT", "EMITENTENF"})
            cdsLctoBem[coluna] = cdsLctoFisEnt[coluna];
        edicao.Post();
    }
}

TDateTime TnFisDPImportarLctoFis::CalcularDataLimite(TDateTime data, int tipo)
{
    // Indexed by type less one: types 1, 2 and 3 give 5, 4 and 1 years, less one month because the
    // first month counts. Type 2 from 15/03/2024 adds 48 months and takes one off, giving
    // 15/02/2028. Any other type returns an empty date.
    constexpr int Anos[] = {5, 4, 1};
    return tipo >= 1 && tipo <= 3 ? IncMonth(IncMonth(data, 12 * Anos[tipo - 1]), -1) : TDateTime();
}

// ---- the rural contribution

bool TnFisDPImportarLctoFis::NaturezaApuraFunrural(int64_t empresa, int64_t cfop) const
{
    return ControleCFOP().AsInteger(empresa, CodigoEstab, cfop, "APURAFUNRURAL") == 1;
}

void TnFisDPImportarLctoFis::IntegrarLctoFunruralTolvena()
{
    // Reads the header row just posted, so an entry with no positive contribution stops before any
    // lookup.
    if (cdsLctoFisEnt["VALORFUNRURAL"].AsFloat() <= 0)
        return;
    bool apura = NaturezaApuraFunrural(CodigoEmpresa, CFOP); // that of the last item
    // Only the first key column is given, so the loop visits the entry's rows of every CFOP, type
    // and rate. One CFOP that qualifies is enough, and once it is found no further lookups are
    // made.
    ParaCadaLinha(cdsLctoFisEntCFOP, entradas.CampoChave + PorCFOP, {ChaveLctoFisEnt},
                  [&] { apura = apura || NaturezaApuraFunrural(CodigoEmpresa, cdsLctoFisEntCFOP["CODIGOCFOP"].AsInteger()); });
    if (!apura)
        return;
    GerarServicoDecorrenteVyk();
    // The reply is bound to this object, which must therefore still exist when it comes.
    servicoDecorrente.Sincronizar(std::bind_front(&TnFisDPImportarLctoFis::TratarRetornoSincronizacao, this));
}

void TnFisDPImportarLctoFis::GerarServicoDecorrenteVyk()
{
    // The due date follows the entry date, while the period follows the issue date. Issued on 30
    // January and entered on 2 February, the service belongs to January and is due on 20 March.
    const TDateTime data = cdsLctoFisEnt["DATALCTOFIS"].AsDateTime();
    servicoDecorrente.Add({.RelatorioID = "LCTO_FUNRURAL",
                           .CodigoEmpresa = cdsLctoFisEnt["CODIGOEMPRESA"].AsInteger(),
                           .CodigoEstab = cdsLctoFisEnt["CODIGOESTAB"].AsInteger(),
                           .Competencia = cdsLctoFisEnt["DATAEMISSAO"].AsDateTime(),
                           .Vencimento = DefinirVencimentoServicoDecorrente(MonthOf(data), YearOf(data))});
}

// Day 20 exists in every month, so adding a month never shifts the day, and December rolls into
// January of the next year.
TDateTime TnFisDPImportarLctoFis::DefinirVencimentoServicoDecorrente(int mes, int ano) { return IncMonth(EncodeDate(ano, mes, 20)); }

void TnFisDPImportarLctoFis::TratarRetornoSincronizacao(int64_t, int64_t, const QJsonObject &, const QString &mensagem, bool sucesso,
                                                        const QJsonArray &erros)
{
    QString lista;
    // Each error brings its own line break in front, so the list can be appended straight to the
    // message and stays empty when there are none.
    for (const QJsonValue &erro : erros)
        lista += "\r\n" + erro.toString();
    // Failure is tested first, so it is reported as such even without a list of errors. A success
    // that still brings errors gets its own wording, and a plain success leaves the message out.
    const QString resultado = !sucesso ? "mal sucedida.\r\n" + mensagem + lista
        : lista.isEmpty()              ? "realizada com sucesso.\r\n"
                                       : "com erros.\r\n" + mensagem + lista;
    MsgTree(ntMsgInformacao, "Sincronização Mirvane Vyk (Funrural) " + resultado, ItemEstab);
}

// ---- codes

int TnFisDPImportarLctoFis::GetTipoImposto(int64_t cfop) const
{
    return nArqSFuncoes_U::GetTipoImpostoPorCFOP(CodigoEmpresa, CodigoEstab, cfop);
}

int64_t TnFisDPImportarLctoFis::GetOpeFisEntSubTribut(int64_t cfop, const QString &siglaEstado)
{
    const int64_t codigo = nFisSfuncoes_U::ExtrairCFOP(QString::number(cfop));
    // The CFOP groups are tested before the state, so 1410 gives 11404 for "PA" too. The state
    // only decides between 11415 and 11400 for the remaining codes.
    if (InIntArray(codigo, {1410, 1411, 1414, 1415, 1660, 1661, 1662, 2410, 2411, 2414, 2415, 2660, 2661, 2662}))
        return 11404;
    if (codigo == 1603 || codigo == 2603)
        return 11406;
    return siglaEstado == "PA" ? 11415 : 11400;
}

QString TnFisDPImportarLctoFis::TirarZerosEsquerda(const QString &texto)
{
    // Keeps everything from the first character that isn't a zero: "00120" becomes "120", and a
    // text of zeros alone becomes empty.
    return texto.mid(std::ranges::find_if(texto, [](QChar c) { return c != u'0'; }) - texto.begin());
}

}
