/*
 * Turns the settlement of a receipt into rows: a title per person, its link to the receipt, and
 * write-offs that decide whether the title is open, partly paid or settled. BaixarRecibo finds or
 * makes the title, writes the payment against it and then derives the status from the stored
 * write-offs. The GravarTitulo overloads for paid titles store the cash, cheque or transfer first,
 * tie it to the titles, and stamp their write-offs with the way of payment, so those write-offs
 * must exist by then. Going back, CancelarBaixas has to run before DevolverAoRecibo. The service
 * keeps the next title number by office between calls.
 */
#include "nLocServicoBaixaRecibo.h"
#include "nInserirLinhas.h"
#include "nOuNulo.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nLocEntidadeRecibo;
using namespace zIriTipos;

namespace nLocServicoBaixaRecibo {

namespace {

const QString DoEscritorio = "CODIGOESCRIT = :ESCRIT";
const QString DoTitulo = "CODIGOESCRIT = :ESCRIT and CODIGOTITULO = :TITULO";

/// The title that the receipt's person has on its side, one that is still open before others; 0 when there is none.
int64_t VerificarTitulo(const TReciboABaixar &recibo)
{
    // The sort decides which title wins when a receipt was paid in parts: with 5 settled and 8
    // open the answer is 8, and with both settled it is 5, the lowest code.
    return PegarValorCampo(
               "RECIBOTITULOS L left join TITULOS T on T.CODIGOESCRIT = L.CODIGOESCRIT and T.CODIGOTITULO = L.CODIGOTITULO",
               "T.CODIGOTITULO",
               "L.CODIGOESCRIT = :ESCRIT and L.CODIGORECIBO = :RECIBO and L.TIPOPESSOA = :GRUPO and T.CODIGOPESSOAFIN = :PESSOA "
               "order by case when T.SITUACAO in (:ABERTO, :PARCIAL) then 0 else 1 end, T.CODIGOTITULO",
               {recibo.CodigoEscrit, recibo.CodigoRecibo, recibo.TipoPessoa, recibo.CODIGOPESSOAFIN, stAberto, stParcial})
        .AsInteger();
}

void GravaTituloBaixa(const TReciboABaixar &recibo, int64_t titulo, double bonificacao)
{
    const TBaixa &b = recibo.Baixa;
    // Write-offs are numbered within their title, so the code means nothing without office and
    // title.
    const int64_t codigo = PegarProximoCodigo("TITULOSBAIXA", "CODIGOTITULOBAIXA", DoTitulo, {recibo.CodigoEscrit, titulo});
    // Amounts go in without sign, because the direction is kept in OPERACAO of the title: a
    // receipt of -200 is written off with 200. The bonus is a parameter of its own so that a part
    // payment can be stored without it.
    InsertRegistro("TITULOSBAIXA",
                   "CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, VLRNOMINAL, VLRPAGO, VLRBONIFICADO, VLRDESCONTO, VLRMULTA, VLRJUROS, "
                   "VLRTARIFAS, DTPAGAMENTO, DTLANCAMENTO, CODIGOUSUARIO, OBSERVACAO",
                   {recibo.CodigoEscrit, titulo, codigo, std::abs(b.Nominal), std::abs(b.TotalPago()), std::abs(bonificacao),
                    std::abs(b.Desconto), std::abs(b.Multa), std::abs(b.Juros), std::abs(b.Tarifa), b.DataPagamento, Now(),
                    nDMConexao.CodigoUsuario, b.Observacao});
}

void MudarSituacaoTitulos(const TReciboABaixar &recibo, int64_t titulo)
{
    const VariantList chave{recibo.CodigoEscrit, titulo};
    // A discount counts towards the title's value, fine and interest don't. For a title of 1000,
    // write-offs of 600 and of 300 with a discount of 50 make 950, which is still partial. Without
    // write-offs the sum is null and the status stays as it is.
    const Variant baixado = PegarValorCampo("TITULOSBAIXA", "sum(coalesce(VLRNOMINAL, 0) + coalesce(VLRDESCONTO, 0))", DoTitulo, chave);
    if (baixado.IsNull())
        return;
    const bool falta = std::abs(PegarValorCampo("TITULOS", "VLR", DoTitulo, chave).AsFloat()) > std::abs(baixado.AsFloat());
    UpDateValorCampo("TITULOS", "SITUACAO", falta ? stParcial : stQuitado, DoTitulo + " and CODIGOPESSOAFIN = :PESSOA",
                     {recibo.CodigoEscrit, titulo, recibo.CODIGOPESSOAFIN});
}

void GravarCheque(TCheque &cheque)
{
    // The cheque gets its code only once its row is in; the overload that ties cheques to titles
    // reads it from there.
    cheque.CodigoCheque = IncluirComProximoCodigo("FPRCHEQUE", "CODIGOCHEQUE", DoEscritorio, {cheque.CodigoEscrit}, [&](int64_t codigo) {
        // Only a cheque with both an account and a number can be checked for having been issued.
        // The exception comes before the insert, so no row is left for a refused cheque.
        if (cheque.CodigoContaBanc > 0 && !cheque.NumeroCheque.isEmpty()
            && ChequeEmitido(cheque.CodigoEscrit, cheque.CodigoContaBanc, cheque.NumeroCheque))
            throw Exception(QString("O cheque %1 desta conta já foi emitido.").arg(cheque.NumeroCheque));
        // The row starts as scGerado, which ChequeEmitido counts as issued from then on. The
        // payee's name is cut to 100 characters.
        InsertRegistro("FPRCHEQUE",
                       "CODIGOESCRIT, CODIGOCHEQUE, CODIGOBANCO, CODIGOCONTABANC, CODIGOPESSOAFIN, CODIGOAGENCIABANC, NUMEROCHEQUE, "
                       "DATAEMISSAO, NOMINAL, VALOR, SITUACAO, TIPOCHEQUE, STATUSCHEQUE",
                       {cheque.CodigoEscrit, codigo, OuNulo(cheque.CodigoBanco), OuNulo(cheque.CodigoContaBanc),
                        OuNulo(cheque.CodigoPessoaFin), OuNulo(cheque.CodigoAgenciaBancaria), cheque.NumeroCheque, cheque.DataEmissao,
                        cheque.Nominal.left(100), cheque.Valor, scGerado, nFprTipos::chProprio, nFprTipos::scEmitido});
    });
}

void GravarPagamento(const TPagamento &p)
{
    // Unlike a cheque, a transfer draws no number here: remittance and sequence come from the
    // caller, and REMDETTITULOS refers to the same values.
    InsertRegistro("REMESSADET",
                   "CODIGOESCRIT, CODIGOCONTABANC, CODIGOREMESSA, SEQREMESSADETALHE, CODIGOPESSOAFIN, CODIGORETORNO, IDPAGAMENTO, "
                   "TIPOTRANSFERENCIA, VALORPAGAMENTO, VALORJURO, VALORMULTA, VALORTARIFA, DATAPAGAMENTO, TIPOREPASSE, GARANTIDO, "
                   "CODIGOBANCO, CODIGOCONTABANCPES, CODIGOPESSOATITULAR, STATUS",
                   {p.CodigoEscrit, p.CodigoContaBanc, p.CodigoRemessa, p.SeqRemessaDetalhe, p.CODIGOPESSOAFIN, p.CodigoRetorno,
                    p.IdPagamento, p.TipoTransferencia, p.ValorPagamento, p.ValorJuros, p.ValorMulta, p.ValorTarifa, p.DataPagamento,
                    p.TipoRepasse, int(p.Garantido), p.CodigoBanco, p.CodigoContaBancPes, p.CodigoPessoaTitular, 0});
}

/// "001/95-2/1234-5"
QString DescricaoConta(const TPagamento &pagamento)
{
    const Variant conta = PegarValorCampo("PESSOACONTABANC C left join AGENCIABANC A on A.CODIGOAGENCIABANC = C.CODIGOAGENCIABANC",
                                          "A.CODIGOBANCO, A.NRAGENCIA, A.DGAGENCIA, C.NRCONTABANC, C.DGCONTABANC",
                                          "C.CODIGOPESSOAFIN = :PESSOA and C.CODIGOCONTABANC = :CONTA",
                                          {pagamento.CODIGOPESSOAFIN, pagamento.CodigoContaBancPes});
    // An account without an agency has no bank code to pad, and the part before the first slash
    // stays blank. Passing the five strings in one call fills the markers in a single pass, so a
    // percent sign in a value isn't taken for a marker.
    return QString("%1/%2-%3/%4-%5")
        .arg(conta[0].IsNull() ? QString() : PreencherEsquerda(conta[0].AsString(), 3), conta[1].AsString(), conta[2].AsString(),
             conta[3].AsString(), conta[4].AsString());
}

// The order must match LinkDe, and the separator must stay a comma and one blank, since
// GravarTitulo splits the text there.
constexpr char ColunasDoLink[] = "CODIGOESCRIT, CODIGORECIBO, CODIGOTITULO, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOPESSOA";
VariantList LinkDe(const TReciboABaixar &recibo, int64_t titulo)
{
    return {recibo.CodigoEscrit, recibo.CodigoRecibo, titulo, recibo.CodigoImovel, recibo.CODIGOPESSOAFIN, recibo.TipoPessoa};
}

}

bool ChequeEmitido(int64_t codigoEscrit, int64_t codigoContaBanc, const QString &numero)
{
    // The coalesce makes a cheque without SITUACAO count as issued; comparing null with <> would
    // leave it out.
    return PegarTemRegistro(
        "FPRCHEQUE", DoEscritorio + " and CODIGOCONTABANC = :CONTA and NUMEROCHEQUE = :NUMERO and coalesce(SITUACAO, 0) <> :CANCELADO",
        {codigoEscrit, codigoContaBanc, numero, scCancelado});
}

int64_t TServicoBaixaRecibo::IncluirTitulo(const TReciboABaixar &recibo, double valor)
{
    // 1 for what comes in: from tenants, and from owners who owe.
    const int entrada = recibo.TipoPessoa == gpInquilino ? 1 : recibo.TipoPessoa == gpProprietario ? -1 : 0;
    // The sign comes from the receipt's ValorNominal, not from valor, which may be just a part. An
    // owner's receipt of -300 turns -1 into 1 and is stored as 300 to come in.
    const int operacao = recibo.ValorNominal < 0 ? -entrada : entrada;
    const auto incluir = [&](int64_t codigo) {
        ExecutarSQLDireto("insert into TITULOS (CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN, DTVENCTO, DATAREFERENCIA, OPERACAO, SITUACAO, "
                          "VLR) values (?, ?, ?, ?, ?, ?, ?, ?)",
                          {recibo.CodigoEscrit, codigo, recibo.CODIGOPESSOAFIN, recibo.DataVencNominal, recibo.DataCompetencia, operacao,
                           stAberto, std::abs(valor)});
    };
    // Counting on is much quicker than asking for each title; it holds until another station takes a number.
    int64_t codigo = proximoTitulo[recibo.CodigoEscrit];
    // An office not seen yet has 0 in the map, which skips the attempt. Say the last title was 41:
    // 42 is tried, and if another station has it, the key error sets the code back to 0 and the
    // table is asked below.
    try {
        if (codigo != 0)
            incluir(codigo);
    } catch (const EDatabaseError &erro) {
        // Only a clash on the title's own key means that the number is taken; other database
        // errors must reach the caller.
        if (erro.Objeto != "PKTITULOS")
            throw;
        codigo = 0;
    }
    if (codigo == 0)
        codigo = IncluirComProximoCodigo("TITULOS", "CODIGOTITULO", DoEscritorio, {recibo.CodigoEscrit}, incluir);
    proximoTitulo[recibo.CodigoEscrit] = codigo + 1;
    return codigo;
}

/// With its link to the receipt.
int64_t TServicoBaixaRecibo::GravaTitulo(const TReciboABaixar &recibo, double valor)
{
    const int64_t codigo = IncluirTitulo(recibo, valor);
    // VerificarTitulo searches through this link. Without it the next settlement of the receipt
    // would make a second title.
    InsertRegistro("RECIBOTITULOS", ColunasDoLink, LinkDe(recibo, codigo));
    return codigo;
}

void TServicoBaixaRecibo::BaixarRecibo(TReciboABaixar &recibo, TTipoGrupoPessoa grupo)
{
    // Must come first: both the search for a title and the link of a new one go by TipoPessoa.
    recibo.TipoPessoa = grupo;
    const int64_t existente = VerificarTitulo(recibo);
    // A new title takes the receipt's whole value, even if less is paid now. When one exists, a
    // CodigoTitulo that the caller has set is kept, even if the search found another.
    if (existente == 0)
        recibo.CodigoTitulo = GravaTitulo(recibo, recibo.ValorNominal);
    else if (recibo.CodigoTitulo == 0)
        recibo.CodigoTitulo = existente;
    BaixarRecibo(recibo);
}

void TServicoBaixaRecibo::BaixarRecibo(TReciboABaixar &recibo)
{
    // Only tenants' titles are split. A part paid on another person's title is written off against
    // that title, which then becomes partial.
    if (recibo.TipoPessoa != gpInquilino || !recibo.EhBaixaParcial())
        return BaixarCheque(recibo);
    // With 1000 due and 400 paid, a new title of 400 is written off in full and settled, and the
    // first one goes down to 600. The part gets no bonus.
    const int64_t parte = recibo.BaixaParcial.CodigoTitulo = GravaTitulo(recibo, recibo.Baixa.Nominal);
    GravaTituloBaixa(recibo, parte, 0);
    MudarSituacaoTitulos(recibo, parte);
    UpDateValorCampo("TITULOS", "VLR", RoundValor(recibo.ValorNominal - recibo.Baixa.Nominal), DoTitulo,
                     {recibo.CodigoEscrit, recibo.CodigoTitulo});
    // Has an effect only if the first title has write-offs of its own; otherwise it keeps its
    // status.
    MudarSituacaoTitulos(recibo, recibo.CodigoTitulo);
}

void TServicoBaixaRecibo::BaixarCheque(const TReciboABaixar &recibo)
{
    GravaTituloBaixa(recibo, recibo.CodigoTitulo, recibo.Baixa.Bonificacao);
    MudarSituacaoTitulos(recibo, recibo.CodigoTitulo);
}

void TServicoBaixaRecibo::GravarTituloBaixaEvento(const TReciboABaixar &recibo)
{
    const int64_t existente = VerificarTitulo(recibo);
    if (existente == 0)
        return;
    // After a part payment the event belongs to the title that was just written off, which needn't
    // be the one the search prefers.
    const int64_t titulo = recibo.TituloBaixado() != 0 ? recibo.TituloBaixado() : existente;
    // The minimum over no rows is null and reads as 0, so a title without write-offs gets no
    // event.
    const int64_t baixa = PegarValorCampo("TITULOSBAIXA", "min(CODIGOTITULOBAIXA)", DoTitulo, {recibo.CodigoEscrit, titulo}).AsInteger();
    if (baixa == 0)
        return;
    const int64_t codigo = PegarProximoCodigo("TITULOSBAIXAEVENTOS", "CODIGOTITULOBAIXAEVENTO",
                                              DoTitulo + " and CODIGOTITULOBAIXA = :BAIXA", {recibo.CodigoEscrit, titulo, baixa});
    const TBaixaEvento &evento = recibo.BaixaEvento;
    InsertRegistro("TITULOSBAIXAEVENTOS",
                   "CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, CODIGOTITULOBAIXAEVENTO, CODIGOEVENTO, VLRLANC, OPERACAO",
                   {recibo.CodigoEscrit, titulo, baixa, codigo, evento.CodigoEvento, std::abs(evento.ValorEvento), evento.OperacaoEvento});
}

void TServicoBaixaRecibo::GravarTitulo(const TListaRecibos &recibos)
{
    // One object is refilled for each title, as IncluirTitulo and LinkDe expect a receipt.
    // ValorNominal must be set along with the value, because it decides the direction.
    TReciboABaixar repasse{.TipoPessoa = gpProprietario};
    TnInserirLinhas links("RECIBOTITULOS", QString(ColunasDoLink).split(", "));
    for (const auto &recibo : recibos) {
        if (recibo->CodigoRecibo == 0) // it had no values, and wasn't stored
            continue;
        repasse.CodigoRecibo = recibo->CodigoRecibo;
        repasse.DataVencNominal = recibo->DataRepasse();
        // The list is const but the receipts behind its pointers aren't: the reference carries the
        // new code back to the caller's title.
        for (TTitulo &titulo : recibo->Titulos) {
            repasse.CodigoEscrit = titulo.CodigoEscrit;
            repasse.CodigoImovel = titulo.CodigoImovel;
            repasse.CODIGOPESSOAFIN = titulo.CODIGOPESSOAFIN;
            repasse.DataCompetencia = titulo.DataReferencia;
            repasse.ValorNominal = titulo.Valor;
            titulo.CodigoTitulo = IncluirTitulo(repasse, titulo.Valor);
            links.Incluir(LinkDe(repasse, titulo.CodigoTitulo));
        }
    }
    links.Concluir();
}

void TServicoBaixaRecibo::GravarTitulo(const TListaTitulos &titulos)
{
    if (titulos.empty())
        return;
    // One number, drawn for the office of the first title, holds the whole payment together. The
    // check for an empty list has to precede front().
    const int64_t lote = PegarProximoCodigo("TITULOSCARTEIRA", "SEQ", DoEscritorio, {titulos.front().CodigoEscrit});
    for (const TTitulo &titulo : titulos) {
        InsertRegistro("TITULOSCARTEIRA", "SEQ, CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN, DATAPAGAMENTO, OBSERVACAO",
                       {lote, titulo.CodigoEscrit, titulo.CodigoTitulo, titulo.CODIGOPESSOAFIN, titulo.DataReferencia, titulo.Observacao});
        MudarSituacaoTitulosBaixa(ptCarteira, titulo.CodigoEscrit, titulo.CodigoTitulo);
    }
}

void TServicoBaixaRecibo::GravarTitulo(const TListaTitulos &titulos, std::vector<TCheque> &cheques)
{
    // Cheques are stored first, since the links below need the codes they get here.
    std::ranges::for_each(cheques, GravarCheque);
    for (const TTitulo &titulo : titulos) {
        // Each title is tied to each cheque: two titles and three cheques give six rows, with no
        // record of which cheque covers how much of a title.
        for (const TCheque &cheque : cheques)
            InsertRegistro("TITULOSCHEQUE", "CODIGOESCRIT, CODIGOCHEQUE, CODIGOTITULO",
                           {titulo.CodigoEscrit, cheque.CodigoCheque, titulo.CodigoTitulo});
        MudarSituacaoTitulosBaixa(ptCheque, titulo.CodigoEscrit, titulo.CodigoTitulo);
    }
}

void TServicoBaixaRecibo::GravarTitulo(const TListaTitulos &titulos, const std::vector<TPagamento> &pagamentos)
{
    std::ranges::for_each(pagamentos, GravarPagamento);
    for (const TTitulo &titulo : titulos) {
        // Here too each title meets each payment. Percentage, interest, fine and charge are the
        // title's own and so repeat in each of its rows; only the account's description varies
        // with the payment.
        for (const TPagamento &p : pagamentos)
            InsertRegistro("REMDETTITULOS",
                           "CODIGOESCRIT, CODIGOCONTABANC, CODIGOREMESSA, SEQREMESSADETALHE, CODIGOTITULO, PERCENTUAL, VALORJURO, "
                           "VALORMULTA, VALORTARIFA, OBSERVACAO",
                           {titulo.CodigoEscrit, p.CodigoContaBanc, p.CodigoRemessa, p.SeqRemessaDetalhe, titulo.CodigoTitulo,
                            titulo.Percentual, titulo.Juros, titulo.Multa, titulo.Tarifa, DescricaoConta(p)});
        MudarSituacaoTitulosBaixa(ptRemessa, titulo.CodigoEscrit, titulo.CodigoTitulo);
    }
}

void TServicoBaixaRecibo::GravarRemessa(const TRemessa &remessa)
{
    // The date is the database server's, not the station's.
    ExecutarSQLDireto(
        "insert into REMESSA (CODIGOESCRIT, CODIGOCONTABANC, CODIGOREMESSA, CODIGOCFGEMPRESAREM, DESCRREMESSA, DATAREMESSA) "
        "values (?, ?, ?, ?, ?, CURRENT_DATE)",
        {remessa.CodigoEscrit, remessa.CodigoContaBanc, remessa.CodigoRemessa, remessa.CodigoCfgEmpresaRem, remessa.DescrRemessa});
}

void TServicoBaixaRecibo::MudarSituacaoTitulosBaixa(TnPagadorTitulo pagador, int64_t codigoEscrit, int64_t codigoTitulo)
{
    // Write-offs that already have a way of payment keep it, so a later payment of the same title
    // marks only the new ones.
    UpDateValorCampo("TITULOSBAIXA", "PAGADORTITULO", pagador, DoTitulo + " and PAGADORTITULO is null", {codigoEscrit, codigoTitulo});
}

void TTiulosBaixa::ExtornarSituacaoTitulosBaixa(TnPagadorTitulo pagador, int64_t codigoEscrit, int64_t codigoTitulo)
{
    // Write-offs paid in another way stay marked.
    UpDateValorCampo("TITULOSBAIXA", "PAGADORTITULO", Variant(), DoTitulo + " and PAGADORTITULO = :PAGADOR",
                     {codigoEscrit, codigoTitulo, pagador});
}

void TTiulosBaixa::CancelarBaixas(int64_t codigoEscrit, int64_t codigoTitulo)
{
    // The cheques must be found before the loop below deletes the TITULOSCHEQUE rows that name
    // them. Once cancelled, their numbers pass ChequeEmitido again.
    const VariantList chave{codigoEscrit, codigoTitulo};
    // One by one: for "in (select …)" the database reads all cheques of the office.
    for (const auto cheques = ExecutarSQL("select CODIGOCHEQUE from TITULOSCHEQUE where " + DoTitulo, chave); !cheques->Eof();
         cheques->Next())
        UpDateValorCampo("FPRCHEQUE", "SITUACAO", scCancelado, DoEscritorio + " and CODIGOCHEQUE = :CHEQUE",
                         {codigoEscrit, cheques->Fields(0).AsInteger()});
    for (const char *tabela : {"TITULOSCHEQUE", "TITULOSCARTEIRA", "REMDETTITULOS", "TITULOSBAIXA"})
        LimpaRegistro(tabela, DoTitulo, chave);
    // Set directly, because MudarSituacaoTitulos leaves a title without write-offs untouched.
    UpDateValorCampo("TITULOS", "SITUACAO", stAberto, DoTitulo, chave);
}

void TTiulosBaixa::DevolverAoRecibo(int64_t codigoEscrit, int64_t codigoTitulo)
{
    const Variant recibo =
        PegarValorCampo("RECIBOTITULOS", "CODIGORECIBO", DoTitulo + " and TIPOPESSOA = :GRUPO", {codigoEscrit, codigoTitulo, gpInquilino});
    if (recibo.IsNull())
        return;
    const auto titulos =
        ExecutarSQL("select T.CODIGOTITULO, T.VLR, T.SITUACAO from RECIBOTITULOS L "
                    "left join TITULOS T on T.CODIGOESCRIT = L.CODIGOESCRIT and T.CODIGOTITULO = L.CODIGOTITULO "
                    "where L.CODIGOESCRIT = :ESCRIT and L.CODIGORECIBO = :RECIBO and L.TIPOPESSOA = :GRUPO order by T.CODIGOTITULO",
                    {codigoEscrit, recibo, gpInquilino});
    std::vector<int64_t> abertos;
    double resto = 0;
    // A partial title counts as paid here, for it still has write-offs.
    titulos->ForEach([&] {
        if ((*titulos)["SITUACAO"].AsInteger() != stAberto)
            return;
        abertos.push_back((*titulos)["CODIGOTITULO"].AsInteger());
        resto += (*titulos)["VLR"].AsFloat();
    });
    // If 10 (600) and 11 (400) are open and 12 is settled, 10 gets 1000 and is taken off the list,
    // so only 11 is deleted. If no title is paid, this is skipped and the open ones are deleted
    // together.
    if (!abertos.empty() && std::ssize(abertos) < titulos->RecordCount()) {
        UpDateValorCampo("TITULOS", "VLR", RoundValor(resto), DoTitulo, {codigoEscrit, abertos.front()});
        abertos.erase(abertos.begin());
    }
    for (const int64_t titulo : abertos)
        LimpaRegistro("TITULOS", DoTitulo, {codigoEscrit, titulo});
}

}
