/*
 * Closes a set of open titles and replaces them with instalments, or undoes that.
 * GerarParcelamento turns the input list into the output list in memory. Salvar then writes the
 * settlement, the consumed titles, the document, its instalments, their boletos and the
 * renegotiation's own record, in that order, because later rows carry the numbers of the
 * settlement and the document. Excluir works from the lists in memory, so Carregar has to fill
 * them first. Both run inside Tentar, which validates, holds the transaction and turns exceptions
 * into ListaMensagens. TnTabela hides how the three origins of a title differ in storage.
 */
#include "nFprEntidadeNegociacao.h"
#include "nCodigoOuNulo.h"
#include "nDateUtil.h"
#include "nFprEmissorBoletos.h"
#include "nLocServicoBaixaRecibo.h"
#include "nProximoCodigo.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"
#include "zIriUtils.h"

using namespace nFprTipos;
using nFprEmissorBoletos::TnEmissorBoletos;

namespace nFprEntidadeNegociacao {

namespace {

using TTitulo = TnNegociacaoTitulos;

// FPRACERTOCR links a settlement to receivables on both sides, so the row itself has to say which
// side it is.
constexpr int Consumido = 1, Criado = 2; // FPRACERTOCR.OPERACAOACERTO
const QString DoEscritorio = "CODIGOESCRIT = :ESCRIT";
const QString DoAcerto = "CODIGOESCRIT = :ESCRIT and CODIGOACERTO = :ACERTO";
// The parameters stand in the order in which Chave builds its values: office, document, title.
// Change one only with the other.
const QString DoReceber = "CODIGOESCRIT = :ESCRIT and CODIGORECEBERCAB = :CAB and CODIGORECEBER = :TITULO";

/// The titles of one origin.
struct TnTabela {
    // Chave is the condition that finds one title, and Baixas is the table of its write-offs,
    // searched with that same condition.
    QString Nome, Situacao, Chave, Baixas;
    // The value for an open title; receipts take theirs from another enumeration than the other
    // two origins.
    int Aberto;
    // ColunasLink leaves out the office and ends with the title's column; Carregar reads the first
    // column as the document and the last as the title.
    QString Link, ColunasLink;
};

const TnTabela &TabelaDe(TnOrigemTitulo origem)
{
    // The rows follow the order of TnOrigemTitulo, which starts at 1: otComissao is 3 and finds
    // its row at index 2. A new origin needs its row at the matching place and a wider range check
    // below.
    static const TnTabela tabelas[] = {
        {"TITULOS", "SITUACAO", "CODIGOESCRIT = :ESCRIT and CODIGOTITULO = :TITULO", "TITULOSBAIXA", nLocEntidadeRecibo::stAberto,
         "FPRACERTOTT", "CODIGOTITULO"},
        {"FPRCONTARECEBER", "SITUACAOREC", DoReceber, "FPRCONTARECEBERBAIXA", sdAberto, "FPRACERTOCR", "CODIGORECEBERCAB, CODIGORECEBER"},
        {"VENDACOMISSAORECEBER", "SITUACAODOC", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :CAB and CODIGOCOMISSAOREC = :TITULO",
         "VENDACOMISSAORECEBERBAIXA", sdAberto, "FPRACERTOCOR", "CODIGOVENDA, CODIGOCOMISSAOREC"},
    };
    // A number cast to the enumeration may lie outside it and would index past the array.
    if (origem < otRecibo || origem > otComissao)
        throw Exception("O título não tem uma origem válida.");
    return tabelas[origem - otRecibo];
}

VariantList Chave(int64_t codigoEscrit, const TTitulo &titulo)
{
    // A receipt's title is known by office and number alone, so its key has two values where the
    // others have three. The count has to match the parameters in TnTabela::Chave.
    return titulo.OrigemLcto == otRecibo ? VariantList{codigoEscrit, titulo.CodigoTitulo}
                                         : VariantList{codigoEscrit, titulo.CodigoCabecalho, titulo.CodigoTitulo};
}

double Somar(const TListaTitulos &titulos, double TTitulo::*valor)
{
    double soma = 0;
    for (const TTitulo &titulo : titulos)
        soma += titulo.*valor;
    // Rounding once at the end removes the floating-point residue of the additions, so that totals
    // can be compared and split.
    return RoundValor(soma);
}

TTitulo *Procurar(TListaTitulos &titulos, int64_t hashCode)
{
    const auto achado = std::ranges::find(titulos, hashCode, &TTitulo::HashCode);
    // The pointer leads into the deque itself: adding at the end leaves it valid, erasing another
    // title may not.
    return achado == titulos.end() ? nullptr : &*achado;
}

bool Retirar(TListaTitulos &titulos, int64_t hashCode)
{
    const auto achado = std::ranges::find(titulos, hashCode, &TTitulo::HashCode);
    // The comma makes the expression true after the erase; an unknown hash code gives false and
    // changes nothing.
    return achado != titulos.end() && (titulos.erase(achado), true);
}

/// A value below 0 becomes one of the other side.
void Compensar(double &valor, double &contrario)
{
    // The exchange sets the value to 0 and hands back the old one, whose subtraction raises the
    // other side: -0.02 against 5.00 gives 0 and 5.02.
    if (valor < 0)
        contrario = RoundValor(contrario - std::exchange(valor, 0));
}

[[noreturn]] void NaoEstaAberto(const char *que, int64_t codigo)
{
    throw Exception(QString("O %1 %2 não está em aberto.").arg(que).arg(codigo));
}

/// Answers the receipt's title.
int64_t BaixarRecibo(const TTitulo &titulo)
{
    using namespace nLocEntidadeRecibo;
    // Counts the titles linked to the receipt and those among them in state 0 or 2. A link whose
    // title is gone counts in the first number but not in the second.
    const Variant existentes =
        PegarValorCampo("RECIBOTITULOS L left join TITULOS T on T.CODIGOESCRIT = L.CODIGOESCRIT and T.CODIGOTITULO = L.CODIGOTITULO",
                        "count(*), sum(case when T.SITUACAO in (0, 2) then 1 else 0 end)",
                        "L.CODIGOESCRIT = :ESCRIT and L.CODIGORECIBO = :RECIBO and L.TIPOPESSOA = :GRUPO",
                        {titulo.CodigoEscrit, titulo.CodigoRecibo, zIriTipos::gpInquilino});
    // A receipt without titles passes, as it gets one by being settled. With two titles, an open
    // count of 0 raises and a count of 1 passes. The first test also keeps the sum of no rows,
    // which is null, from being judged.
    if (existentes[0].AsInteger() > 0 && existentes[1].AsInteger() == 0)
        NaoEstaAberto("recibo", titulo.CodigoRecibo);

    // The three due dates are all the title's own, so none of them differs from the agreed one.
    // What is paid is the total, with interest, fine and discount, while the write-off carries the
    // nominal value.
    TReciboABaixar recibo{.TipoPessoa = zIriTipos::gpInquilino,
                          .CodigoEscrit = titulo.CodigoEscrit,
                          .CodigoRecibo = titulo.CodigoRecibo,
                          .CodigoImovel = VarToIntDef(titulo.CodigoImovel),
                          .CODIGOPESSOAFIN = titulo.CODIGOPESSOAFIN,
                          .CodigoTitulo = titulo.CodigoTitulo,
                          .Situacao = stQuitado,
                          .DataVencNominal = titulo.DataVencto,
                          .DataVencBonificado = titulo.DataVencto,
                          .DataVencMulta = titulo.DataVencto,
                          .ValorNominal = titulo.ValorNominal,
                          .ValorPago = titulo.ValorTotal,
                          .Baixa = {.DataPagamento = titulo.DataLcto, .Nominal = titulo.ValorNominal}};
    nLocServicoBaixaRecibo::TServicoBaixaRecibo().BaixarRecibo(recibo, zIriTipos::gpInquilino);
    // Read after the settlement, because the receipt may have come without a title, and Consumir
    // needs the number for the state and the link.
    return recibo.CodigoTitulo;
}

void Reabrir(int64_t codigoEscrit, const TTitulo &titulo)
{
    const TnTabela &tabela = TabelaDe(titulo.OrigemLcto);
    const VariantList chave = Chave(codigoEscrit, titulo);
    // This has to precede the state below: with its write-offs gone, a receipt's title goes back
    // to open and not to partial.
    if (titulo.OrigemLcto == otRecibo)
        LimpaRegistro(tabela.Baixas, tabela.Chave, chave);
    // The sale of a commission may have been cancelled meanwhile.
    const bool cancelado = titulo.OrigemLcto == otComissao
        && PegarTemRegistro("VENDA", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA and DATACANCELAMENTO is not null",
                            {codigoEscrit, titulo.CodigoCabecalho});
    // Cancellation wins over the rest. Otherwise a title that still has write-offs from before the
    // renegotiation returns as partially paid, and one without them as open.
    UpDateValorCampo(tabela.Nome, tabela.Situacao,
                     cancelado                                                  ? int(sdCancelado)
                         : PegarTemRegistro(tabela.Baixas, tabela.Chave, chave) ? int(sdParcial)
                                                                                : tabela.Aberto,
                     tabela.Chave, chave);
}

QString NomeDoAcerto(int64_t tipo)
{
    static const QStringList nomes{"Transação", "Transação", "Negociação", "Desconto Bancário", "Conciliação"};
    // The list is indexed by TIPOACERTO; a type outside 0 to 4 falls back to the default. Type 2
    // gives "Negociação", type 7 "Integração".
    return nomes.value(tipo, "Integração");
}

// A type of its own lets Tentar word a failure of the last insert differently from a failure in
// the steps before it.
struct EAoGravarNegociacao : Exception {
    using Exception::Exception;
};

}

TnNegociacao &TnNegociacao::GetInstance() { return TnSingleton<TnNegociacao>::GetInstance(); }

void TnNegociacao::Clear()
{
    CodigoEscrit = CODIGOACERTO = CODIGOPESSOAFIN = CodigoConta = 0;
    Parcelas = TipoVencimento = Prazo = 0;
    TaxaJuros = Tarifa = 0;
    DataAcerto = PrimeiroVencimento = {};
    ListaTitulosEntrada.clear();
    ListaTitulosSaida.clear();
    ListaMensagens.clear();
    CommitTransacao = true;
}

TTitulo *TnNegociacao::GetEntrada(int64_t hashCode) { return Procurar(ListaTitulosEntrada, hashCode); }
TTitulo *TnNegociacao::GetSaida(int64_t hashCode) { return Procurar(ListaTitulosSaida, hashCode); }
bool TnNegociacao::DelEntrada(int64_t hashCode) { return Retirar(ListaTitulosEntrada, hashCode); }
bool TnNegociacao::DelSaida(int64_t hashCode) { return Retirar(ListaTitulosSaida, hashCode); }

double TnNegociacao::TotalEntrada() const { return Somar(ListaTitulosEntrada, &TTitulo::ValorTotal); }
double TnNegociacao::TotalEntradaNominal() const { return Somar(ListaTitulosEntrada, &TTitulo::ValorNominal); }
double TnNegociacao::TotalEntradaJuro() const { return Somar(ListaTitulosEntrada, &TTitulo::ValorJuros); }
double TnNegociacao::TotalEntradaMulta() const { return Somar(ListaTitulosEntrada, &TTitulo::Multa); }
double TnNegociacao::TotalEntradaDesconto() const { return Somar(ListaTitulosEntrada, &TTitulo::Desconto); }
double TnNegociacao::TotalSaida() const { return Somar(ListaTitulosSaida, &TTitulo::ValorTotal); }

double TnNegociacao::CalcularJuro(double taxa, double valorDevido, TDateTime dataVencto, TDateTime dataBase)
{
    // GerarParcelamento passes the instalment's due date and the settlement date, so what is
    // charged is the term between the two.
    return RoundValor(zIriUtils::JurosPorDia(taxa, valorDevido, zIriUtils::DiasDeAtraso(dataBase, dataVencto)));
}

void TnNegociacao::GerarParcelamento()
{
    // The old instalments go before the checks, so a call that stops early leaves an empty list,
    // which ValidarNegociacao reports, and not a stale plan.
    ListaTitulosSaida.clear();
    if (TotalEntrada() <= 0)
        return;
    // The shares are divided by this number. The check comes after that of the total, so with
    // nothing to renegotiate a count of 0 does not raise.
    if (Parcelas < 1)
        throw Exception("A negociação deve ter ao menos uma parcela.");

    TDateTime vencimento = PrimeiroVencimento;
    for (int parcela = 1; parcela <= Parcelas; ++parcela) {
        const auto parte = [&](double total) {
            // Splits a total so that the shares add up to it exactly. At two decimals, 100.00 in
            // three parts gives 33.33 twice, and the last takes 100.00 - 66.66 = 33.34.
            const double igual = RoundValor(total / Parcelas);
            return parcela < Parcelas ? igual : RoundValor(total - igual * (Parcelas - 1));
        };
        TTitulo &t = AddSaida({});
        // Gives the instalment the identity by which GetSaida and DelSaida find it; it has no
        // title number until Salvar.
        t.HashCode = nFprEntidadeTransacao::NovoHashCode();
        t.Parcela = parcela;
        t.CodigoEscrit = CodigoEscrit;
        t.CODIGOPESSOAFIN = CODIGOPESSOAFIN;
        t.CodigoConta = CodigoConta;
        t.TaxaJuros = TaxaJuros;
        t.Tarifa = Tarifa;
        t.DataLcto = DataAcerto;
        t.DataVencto = vencimento;
        t.ValorNominal = parte(TotalEntradaNominal());
        t.Multa = parte(TotalEntradaMulta());
        t.Desconto = parte(TotalEntradaDesconto());
        // Old interest is shared out like the other values. New interest is charged on the equal
        // nominal share alone, not on old interest or fines, and grows with the distance of the
        // due date.
        t.ValorJuros = RoundValor(parte(TotalEntradaJuro())
                                  + CalcularJuro(TaxaJuros, RoundValor(TotalEntradaNominal() / Parcelas), vencimento, DataAcerto));
        // Only the last share can fall below 0 while its total does not, because the others were
        // rounded up: 0.05 in eight parts gives 0.01 seven times and leaves -0.02.
        if (parcela == Parcelas) {
            // Interest and fine add to the total and the discount reduces it, so moving a negative
            // amount across keeps the total the same. The discount comes last, when interest is no
            // longer negative and can only be raised by it.
            Compensar(t.ValorJuros, t.Desconto);
            Compensar(t.Multa, t.Desconto);
            Compensar(t.Desconto, t.ValorJuros);
        }
        t.ValorTotal = RoundValor(t.ValorNominal + t.ValorJuros + t.Multa - t.Desconto);
        // Steps from the date just used, so the first instalment keeps PrimeiroVencimento. With a
        // type other than 0 and Prazo 15, 1 March is followed by 16 and 31 March.
        vencimento = TipoVencimento == 0 ? IncMonth(vencimento) : vencimento + Prazo;
    }
}

bool TnNegociacao::ValidarNegociacao()
{
    if (ListaTitulosEntrada.empty())
        ListaMensagens.push_back({"Não foram localizadas parcelas de origem!"});
    if (ListaTitulosSaida.empty())
        ListaMensagens.push_back({"Não foram localizadas parcelas de destino!"});
    // A renegotiation that has no number yet has nothing stored to look up, so the two lists
    // decide alone.
    if (CODIGOACERTO <= 0)
        return ListaMensagens.empty();

    // N are the instalments this settlement created, and L the links of the same instalments to
    // other settlements, on either side. Without the distinct, a settlement that used three of
    // them would be listed three times.
    const auto usos = ExecutarSQL(R"(
        select distinct A.CODIGOACERTO, A.TIPOACERTO
        from FPRACERTOCR N
            join FPRACERTOCR L on L.CODIGOESCRIT = N.CODIGOESCRIT and L.CODIGORECEBERCAB = N.CODIGORECEBERCAB
                and L.CODIGORECEBER = N.CODIGORECEBER and L.CODIGOACERTO <> N.CODIGOACERTO
            join FPRACERTO A on A.CODIGOESCRIT = L.CODIGOESCRIT and A.CODIGOACERTO = L.CODIGOACERTO
        where N.CODIGOESCRIT = :ESCRIT and N.CODIGOACERTO = :ACERTO and N.OPERACAOACERTO = :CRIADO
        order by 1)",
                                  {CodigoEscrit, CODIGOACERTO, Criado});
    // The heading goes in once, ahead of one line for each settlement found. Any message makes the
    // validation fail, so even the list is enough to stop the removal.
    if (!usos->IsEmpty())
        ListaMensagens.push_back(
            {"Não é possível remover esta negociação pois os titulos referentes já foram utilizados nas seguintes operações:"});
    usos->ForEach([&] {
        ListaMensagens.push_back({NomeDoAcerto(usos->Fields(1).AsInteger()) + " nº " + usos->Fields(0).AsString(), ntMsgIncosistencia});
    });
    return ListaMensagens.empty();
}

void TnNegociacao::Tentar(const std::function<TMensagem()> &trabalho)
{
    // ValidarNegociacao judges by whether this list is empty, so messages from an earlier attempt
    // would make the next one fail.
    ListaMensagens.clear();
    // Stays false on each way out but the last: failed validation, an exception in the work, or
    // one in the commit.
    CommitTransacao = false;
    try {
        // Inside the try, so that a failing query becomes a message as well. A refusal has already
        // left its own messages.
        if (!ValidarNegociacao())
            return;
        // An exception leaves this block before Commit, and the transaction ends without having
        // been confirmed; this is what makes the work all or nothing.
        TnTransacao transacao;
        const TMensagem sucesso = trabalho();
        transacao.Commit();
        // Added after the commit, so that success is not announced for work that the database then
        // refuses.
        ListaMensagens.push_back(sucesso);
        CommitTransacao = true;
    } catch (const EAoGravarNegociacao &erro) {
        // Raised by GravarNegociacao alone. This handler has to stand before the general one,
        // since the first that matches is taken.
        ListaMensagens.push_back({"Erro ao salvar negociação. Erro: " + erro.Message()});
    } catch (const std::exception &erro) {
        ListaMensagens.push_back({"Erro ao atualizar origens. Erro: " + MensagemDe(erro)});
    }
}

void TnNegociacao::Salvar()
{
    // Numbers that a failed save handed out may be somebody else's at the next attempt.
    const auto antes = std::tuple(CODIGOACERTO, CodigoCabecalho, ListaTitulosEntrada, ListaTitulosSaida);
    // The settlement comes first because Consumir and GravarParcela link to its number, and the
    // document comes before the instalments that carry its number.
    Tentar([this] {
        GravarAcerto();
        for (TTitulo &titulo : ListaTitulosEntrada)
            Consumir(titulo);
        GravarCabecalho();
        // Asked for once and then counted up in memory: if 50 is next, three instalments become
        // 50, 51 and 52.
        int64_t codigo = PegarProximoCodigo("FPRCONTARECEBER", "CODIGORECEBER", DoEscritorio, {CodigoEscrit});
        for (TTitulo &titulo : ListaTitulosSaida) {
            titulo.CodigoTitulo = codigo++;
            GravarParcela(titulo);
        }
        // Boletos come after the instalments, because GravarBoletos writes each boleto's number
        // into a row that has to exist.
        if (ConfigBoleto > 0)
            GravarBoletos();
        GravarNegociacao();
        return TMensagem{QString("Negociação Nº %1 realizada com sucesso!.").arg(CODIGOACERTO), ntMsgConfirmacao};
    });
    // Without this, a receipt's title number that was rolled back would make the next Consumir
    // look for a title that is not there. The assignment replaces the lists, so pointers from
    // GetEntrada or GetSaida do not outlive a failed save.
    if (!CommitTransacao)
        std::tie(CODIGOACERTO, CodigoCabecalho, ListaTitulosEntrada, ListaTitulosSaida) = antes;
}

void TnNegociacao::GravarAcerto()
{
    // The callback gets the number to insert with, and the member takes the number that was used
    // in the end.
    CODIGOACERTO = IncluirComProximoCodigo("FPRACERTO", "CODIGOACERTO", DoEscritorio, {CodigoEscrit}, [this](int64_t codigo) {
        InsertRegistro(
            "FPRACERTO",
            "CODIGOESCRIT, CODIGOACERTO, DATAACERTO, TIPOACERTO, FINALIDADEACERTO, VALORACERTO, CODIGOUSUARIO, DATAHORAALTERACAO, ORIGEMDADO",
            {CodigoEscrit, codigo, DataAcerto.Data(), taNegociacao, faMovimentacao, std::abs(TotalSaida()),
             CodigoOuNulo(nDMConexao.CodigoUsuario), PegarDataServidor(false), 2});
    });
}

void TnNegociacao::Consumir(TTitulo &titulo) const
{
    const TnTabela &tabela = TabelaDe(titulo.OrigemLcto);
    // A receipt still to be settled, as opposed to a receipt's title that is chosen directly and
    // has no CodigoRecibo.
    const bool baixaRecibo = titulo.OrigemLcto == otRecibo && titulo.CodigoRecibo > 0;
    // Somebody may have received or renegotiated it since it was chosen; from here on nobody can.
    if (!baixaRecibo || titulo.CodigoTitulo > 0) {
        // Open and partially paid titles may be renegotiated; the state is tested in the update
        // itself, so nothing can change between a check and the write.
        const QString emAberto = QString(" and %1 in (%2, %3)").arg(tabela.Situacao).arg(tabela.Aberto).arg(sdParcial);
        // The number of rows changed is the answer: 0 means that the title is gone or in another
        // state. The open state written here is passing, as sdNegociado replaces it below.
        if (UpDateValorCampo(tabela.Nome, tabela.Situacao, tabela.Aberto, tabela.Chave + emAberto, Chave(CodigoEscrit, titulo)) == 0)
            NaoEstaAberto("título", titulo.CodigoTitulo);
    }
    // Has to come before the final state, since BaixarRecibo refuses a receipt that has titles but
    // none in an open state.
    if (baixaRecibo)
        titulo.CodigoTitulo = BaixarRecibo(titulo);
    // The key is built again because the settlement of a receipt may just have given the title its
    // number. Written last, this state replaces whatever the settlement left.
    UpDateValorCampo(tabela.Nome, tabela.Situacao, sdNegociado, tabela.Chave, Chave(CodigoEscrit, titulo));
    Ligar(titulo, Consumido);
}

void TnNegociacao::Ligar(const TTitulo &titulo, int operacao) const
{
    const TnTabela &tabela = TabelaDe(titulo.OrigemLcto);
    // The columns follow the order of Chave, with the settlement after them. For a commission that
    // is office, sale, commission, settlement.
    QString colunas = "CODIGOESCRIT, " + tabela.ColunasLink + ", CODIGOACERTO";
    VariantList valores = Chave(CodigoEscrit, titulo);
    valores.push_back(CODIGOACERTO);
    // The other two link tables hold consumed titles alone and have no column for the side.
    if (titulo.OrigemLcto == otReceber) {
        colunas += ", OPERACAOACERTO";
        valores.push_back(operacao);
    }
    InsertRegistro(tabela.Link, colunas, valores);
}

void TnNegociacao::GravarCabecalho()
{
    constexpr int OutroDocumento = 99;
    // The number is kept in the member for GravarParcela and GravarNegociacao. The document takes
    // its count from Parcelas but its value from the list, so a caller who edits the list has to
    // keep Parcelas in step.
    CodigoCabecalho = IncluirComProximoCodigo("FPRCONTARECEBERCAB", "CODIGORECEBERCAB", DoEscritorio, {CodigoEscrit}, [&](int64_t codigo) {
        InsertRegistro("FPRCONTARECEBERCAB",
                       "CODIGOESCRIT, CODIGORECEBERCAB, CODIGOPESSOAFIN, DATALANCAMENTORECCAB, DATAENTRADARECCAB, ESPECIENF, SERIENF, "
                       "CHAVENFECAB, TIPODOCCAB, DESCRTIPODOCCAB, PARCELASCAB, VALORRECCAB, CODIGOCONTA, CODIGOHISTCTB, HISTORICOCAIXACAB, "
                       "DATAVENCTORECCAB, DIASVENCTOCAB, TIPOVENCTOCAB, ORIGEMREC, CODIGOEMPRESACFGBOLETO",
                       {CodigoEscrit,
                        codigo,
                        CODIGOPESSOAFIN,
                        DataAcerto.Data(),
                        DataAcerto.Data(),
                        "",
                        "",
                        "",
                        OutroDocumento,
                        "Negociação",
                        Parcelas,
                        TotalSaida(),
                        CodigoConta,
                        CodigoOuNulo(CodigoHistorico),
                        COMPLEMENTO,
                        PrimeiroVencimento.Data(),
                        Prazo,
                        TipoVencimento,
                        ogNegociado,
                        CodigoOuNulo(ConfigBoleto)});
    });
}

void TnNegociacao::GravarParcela(TTitulo &t) const
{
    // Set before the insert and the link, because Ligar chooses its table by the origin and builds
    // its key from the document.
    t.OrigemLcto = otReceber;
    t.CodigoCabecalho = CodigoCabecalho;
    // Value and balance both start at the total, as nothing has been paid yet. The fee is stored
    // beside them and is in neither.
    InsertRegistro("FPRCONTARECEBER",
                   "CODIGOESCRIT, CODIGORECEBERCAB, CODIGORECEBER, CODIGOCONTA, CODIGOPESSOAFIN, SITUACAOREC, DOCUMENTOREC, HISTORICOREC, "
                   "DATALANCAMENTOREC, DATAVENCIMENTOREC, VALORREC, SALDOREC, NOMINALREC, JUROREC, MULTAREC, DESCONTOREC, TARIFAREC, "
                   "ORIGEMREC, PARCELAREC",
                   {CodigoEscrit, CodigoCabecalho, t.CodigoTitulo, CodigoOuNulo(t.CodigoConta), t.CODIGOPESSOAFIN, t.SituacaoDoc,
                    QString("Neg. %1").arg(CODIGOACERTO), QString("Título gerado pela negociação nº %1").arg(CODIGOACERTO),
                    t.DataLcto.Data(), t.DataVencto.Data(), t.ValorTotal, t.ValorTotal, t.ValorNominal, t.ValorJuros, t.Multa, t.Desconto,
                    t.Tarifa, ogNegociado, t.Parcela});
    // The side by which ValidarNegociacao later finds the instalments that another settlement has
    // used.
    Ligar(t, Criado);
}

/// A renegotiation leaves the next number in the configuration, a title list the last one that it used.
void TnNegociacao::GravarBoletos()
{
    TnEmissorBoletos emissor(CodigoEscrit, ConfigBoleto, CODIGOPESSOAFIN);
    int64_t numero = emissor.NossoNumeroGravado();
    // The stored number may be the next free one or the last one used, so it is tried first: 100
    // is taken if free, otherwise numbering starts at 101. An unset 0 becomes 1.
    if (numero < 1 || emissor.NossoNumeroEmUso(numero))
        ++numero;
    for (TTitulo &t : ListaTitulosSaida) {
        t.Boleto = emissor.Emitir({t.CodigoTitulo, t.CODIGOPESSOAFIN, t.ValorTotal, t.DataLcto, t.DataVencto}, numero++,
                                  TnEmissorBoletos::DeTodos);
        // Links the instalment to its boleto; Carregar reads this column back so that Excluir can
        // delete the boleto.
        UpDateValorCampo("FPRCONTARECEBER", "CODIGOBOLETO", t.Boleto, DoReceber, Chave(CodigoEscrit, t));
    }
    // After the loop the counter is already past the last boleto: three issued from 101 leave 104
    // here, the next free number.
    TnEmissorBoletos::GravarNossoNumero(CodigoEscrit, ConfigBoleto, numero);
}

void TnNegociacao::GravarNegociacao() const
try {
    InsertRegistro("FPRACERTONEGOCIACAO",
                   "CODIGOESCRIT, CODIGOACERTO, CODIGORECEBERCAB, CODIGOPESSOAFIN, CODIGOCONTA, CODIGOHISTCTB, COMPLEMENTO, PARCELAS, "
                   "VALORNEGOCIACAO, DATAVENCTO, TIPOVENCTO, DIASVENCTO, TAXAJURO, TARIFA, CODIGOEMPRESACFGBOLETO",
                   {CodigoEscrit, CODIGOACERTO, CodigoCabecalho, CODIGOPESSOAFIN, CodigoConta,
                    CodigoHistorico < 0 ? Variant() : CodigoHistorico, COMPLEMENTO, Parcelas, TotalSaida(), PrimeiroVencimento.Data(),
                    TipoVencimento, Prazo, TaxaJuros, Tarifa, CodigoOuNulo(ConfigBoleto)});
} catch (const std::exception &erro) {
    // The handler covers the whole method, so a failure while the values are put together is
    // marked as well.
    throw EAoGravarNegociacao(MensagemDe(erro));
}

void TnNegociacao::Carregar()
{
    const VariantList chave{CodigoEscrit, CODIGOACERTO};
    // The document's number is what tells new instalments from consumed ones below, so it has to
    // be read first.
    CodigoCabecalho = PegarValorCampo("FPRACERTONEGOCIACAO", "CODIGORECEBERCAB", DoAcerto, chave).AsInteger();
    ListaTitulosEntrada.clear();
    ListaTitulosSaida.clear();
    // Nothing is stored under this number. The empty lists then make Excluir stop in
    // ValidarNegociacao.
    if (CodigoCabecalho == 0)
        return;
    for (const TnOrigemTitulo origem : {otRecibo, otReceber, otComissao}) {
        const TnTabela &tabela = TabelaDe(origem);
        const auto links = ExecutarSQL(QString("select %1 from %2 where %3").arg(tabela.ColunasLink, tabela.Link, DoAcerto), chave);
        links->ForEach([&] {
            // Only keys are filled in, enough for Excluir; amounts and dates keep their defaults,
            // so the totals are 0 after loading.
            TTitulo titulo;
            titulo.HashCode = nFprEntidadeTransacao::NovoHashCode();
            titulo.OrigemLcto = origem;
            titulo.CodigoEscrit = CodigoEscrit;
            // A receipt's link has a single column, the title, which must not be taken for a
            // document.
            titulo.CodigoCabecalho = origem == otRecibo ? 0 : links->Fields(0).AsInteger();
            titulo.CodigoTitulo = links->Fields(links->FieldCount() - 1).AsInteger();
            // Both sides share the link table of receivables. One that belongs to the document of
            // this renegotiation was created by it, and any other was consumed.
            const bool novo = origem == otReceber && titulo.CodigoCabecalho == CodigoCabecalho;
            if (novo)
                titulo.Boleto = PegarValorCampo("FPRCONTARECEBER", "CODIGOBOLETO", DoReceber, Chave(CodigoEscrit, titulo)).AsInteger();
            (novo ? ListaTitulosSaida : ListaTitulosEntrada).push_back(titulo);
        });
    }
}

void TnNegociacao::Excluir()
{
    // ValidarNegociacao has run by now, so no instalment is in use by another settlement.
    Tentar([this] {
        // The links go with the settlement, the instalments with their document.
        if (LimpaRegistro("FPRACERTO", DoAcerto + " and TIPOACERTO = :TIPO", {CodigoEscrit, CODIGOACERTO, taNegociacao}) == 0)
            throw Exception(QString("A negociação nº %1 não foi localizada.").arg(CODIGOACERTO));
        AposentarCodigo("FPRACERTO", "CODIGOACERTO", DoEscritorio, {CodigoEscrit}, CODIGOACERTO);
        // Each consumed title gets back a state worked out from its present write-offs and sale,
        // since its state before the renegotiation is not stored.
        for (const TTitulo &titulo : ListaTitulosEntrada)
            Reabrir(CodigoEscrit, titulo);
        LimpaRegistro("FPRCONTARECEBERCAB", "CODIGOESCRIT = :ESCRIT and CODIGORECEBERCAB = :CAB", {CodigoEscrit, CodigoCabecalho});
        // The instalments carry the boleto's number, so they go first, with their document. A
        // title without a boleto has 0 here, and finding nothing to delete is no error.
        for (const TTitulo &titulo : ListaTitulosSaida)
            LimpaRegistro("BOLETO", "CODIGOESCRIT = :ESCRIT and CODIGOBOLETO = :BOLETO", {CodigoEscrit, titulo.Boleto});
        return TMensagem{QString("Negociação Nº %1 removida com sucesso!.").arg(CODIGOACERTO), ntMsgExclusao};
    });
}

}
