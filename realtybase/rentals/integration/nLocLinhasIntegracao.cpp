/*
 * Works out the accounting lines of an integration and hands them to the transaction. For rentals,
 * the database rows of each title become items and totals; origin lines are then made per account
 * from the items, charge lines from the totals, and destination lines from what was paid. That
 * order matters, since the later steps read members that the earlier ones filled, and some
 * destination texts are taken from origin lines already in place. The financial module skips the
 * loading, as its items and totals come from the caller. Saving is left to the caller as well.
 */
#include "nLocLinhasIntegracao.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include <QRegularExpression>
#include <set>

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;
using namespace nLocEntidadeIntegracao;

namespace nLocLinhasIntegracao {

namespace {

// A row for each write-off of a title and each line that its person has on that side of the receipt. The outer joins keep the
// database to this order of tables.
constexpr char LinhasDoTitulo[] = R"(
    select B.CODIGOTITULO, B.CODIGOTITULOBAIXA, B.VLRNOMINAL, B.VLRBONIFICADO, B.VLRDESCONTO, B.VLRMULTA, B.VLRJUROS, B.VLRTARIFAS,
        B.VLRPAGO, T.OPERACAO OPERACAOTITULO,
        (select case when max(O.CODIGOTITULO) > min(O.CODIGOTITULO) then min(O.CODIGOTITULO) end from RECIBOTITULOS O
         where O.CODIGOESCRIT = V.CODIGOESCRIT and O.CODIGORECIBO = V.CODIGORECIBO and O.TIPOPESSOA = V.TIPOPESSOA) TITULODORESTO,
        R.CODIGORECIBO, R.VLRALUGUEL VLRNOMINALRECIBO, L.CODIGOEVENTO, L.OPERACAO, L.VLRLANC, E.DSEVENTO, E.CODIGOCONTAINQ, E.CODIGOCONTAPRO
    from TITULOSBAIXA B
        left join TITULOS T on T.CODIGOESCRIT = B.CODIGOESCRIT and T.CODIGOTITULO = B.CODIGOTITULO
        left join RECIBOTITULOS V on V.CODIGOESCRIT = B.CODIGOESCRIT and V.CODIGOTITULO = B.CODIGOTITULO
        left join RECIBO R on R.CODIGOESCRIT = V.CODIGOESCRIT and R.CODIGORECIBO = V.CODIGORECIBO
        left join RECIBOEVENTO L on L.CODIGOESCRIT = R.CODIGOESCRIT and L.CODIGORECIBO = R.CODIGORECIBO
        left join EVENTO E on E.CODIGOEVENTO = L.CODIGOEVENTO
    where B.CODIGOESCRIT = :ESCRIT and B.CODIGOTITULO = :TITULO and E.CODIGOEVENTO is not null
        and L.CODIGOPESSOAFIN = T.CODIGOPESSOAFIN and coalesce(L.TIPOPESSOA - V.TIPOPESSOA, 0) = 0
    order by B.CODIGOTITULOBAIXA, R.CODIGORECIBO, L.SEQ)";

/// A charge with the columns of its account and history, which end in DEB for tenants and in CRED for owners.
struct TnEncargo {
    // A pointer to the member, so that one loop can read each total from the integration.
    // Recebendo and Pagando are the sides of the entry when tenants pay and when owners are paid.
    double TnIntegracaoLocFpr::*Total;
    const char *Nome, *Conta, *Historico;
    TNaturezaCusto Recebendo, Pagando;
};
constexpr TnEncargo Encargos[] = {
    {&TnIntegracaoLocFpr::ValorJuro, "dos juros", "CONTAJUROS", "CODIGOHISTJURO", ncCredito, ncDebito},
    {&TnIntegracaoLocFpr::ValorMulta, "da multa", "CONTAMULTA", "CODIGOHISTMULTA", ncCredito, ncDebito},
    {&TnIntegracaoLocFpr::ValorTarifa, "da tarifa", "CONTATARIFA", "CODIGOHISTTARIFA", ncDebito, ncDebito},
    {&TnIntegracaoLocFpr::ValorDesconto, "do desconto", "CONTADESCONTO", "CODIGOHISTDESCONTO", ncDebito, ncCredito},
};

}

// Wraps a failure in the message of the step and keeps the original nested inside, where Causas
// finds it. Steps may lie in one another; each adds its message to the chain.
void Passo(const QString &falha, const std::function<void()> &acao)
{
    try {
        acao();
    } catch (const std::exception &) {
        std::throw_with_nested(Exception(falha));
    }
}

// Sorts and drops duplicates through the set: {"13", " 12", "13", ""} gives {12, 13}. Blank texts
// are skipped; anything else raises, also a number of ten digits, as the pattern stops at nine.
// Callers lean on the order, one of them for a binary search.
std::vector<int64_t> CodigosDe(const QStringList &titulos)
{
    static const QRegularExpression digitos(R"(\A[0-9]{1,9}\z)");
    std::set<int64_t> codigos;
    for (const QString &titulo : titulos)
        if (const QString codigo = Trim(titulo); digitos.match(codigo).hasMatch())
            codigos.insert(codigo.toLongLong());
        else if (!codigo.isEmpty())
            throw Exception(QString("\"%1\" não é o código de um título.").arg(codigo));
    return {codigos.begin(), codigos.end()};
}

// Reads CodigoEscrit, ModuloIntegracao and CodigoContaBanc right away, so they have to be set on
// the integration before. contaBancaria holds two columns, NRCONTABANC at index 0 and DGCONTABANC
// at 1, which is how CriarContaCheque reads them.
TnLinhas::TnLinhas(TnIntegracaoLocFpr &integracao, TTransacao &transacao) : integracao(integracao), transacao(transacao)
{
    Passo("Erro ao tentar carregar configurações!", [&] {
        const int64_t escrit = integracao.CodigoEscrit;
        const char *tabela = integracao.ModuloIntegracao == npmnFpr ? "FPRCFGFINANCEIRO" : "FPRCFGLOCACAO";
        rateio.emplace();
        configuracao = ExecutarSQL(QString("select * from %1 where CODIGOESCRIT = :ESCRIT").arg(tabela), {escrit});
        eventoBonificacao = PegarValorCampo("EMPRESACONFIGURACAO", "CODIGOEVENTOBONIF", "CODIGOESCRIT = :ESCRIT", {escrit}).AsInteger();
        contaBancaria = PegarValorCampo("PESSOACONTABANC", "NRCONTABANC, DGCONTABANC",
                                        "CODIGOPESSOAFIN = :ESCRIT and CODIGOCONTABANC = :CONTA", {escrit, integracao.CodigoContaBanc});
    });
}

// ---- rentals

void TnLinhas::CriarContasLocacao()
{
    // The items and accounts start empty, but the totals don't: amounts that the caller has set
    // stay in, and those of the titles are added.
    integracao.ListaItensIntegracao.clear();
    integracao.ContasOrigem.clear();
    std::unique_ptr<TnClientDataSet> linhas;
    int64_t ultimoRecibo = 0;
    for (const int64_t titulo : CodigosDe(integracao.Titulos)) {
        Passo("Erro ao tentar carregar titulos!", [&] { CarregarSQL(linhas, LinhasDoTitulo, {integracao.CodigoEscrit, titulo}); });
        // A title without a write-off, or without lines for its person, gives no rows and is
        // passed over; only if no title yields an item does the run fail.
        if (linhas->IsEmpty())
            continue;
        // Ends up as the receipt of the highest title code that had rows. The placeholders in the
        // texts of all lines are filled from this one receipt.
        ultimoRecibo = (*linhas)["CODIGORECIBO"].AsInteger();
        Passo("Erro ao tentar carregar lista de titulos!", [&] { CarregarItens(*linhas); });
    }
    if (integracao.ListaItensIntegracao.empty())
        throw Exception("Nenhum dos títulos tem baixa de eventos com conta do plano.");
    Passo("Erro ao tentar carregar titulos!", [&] { CarregarTextos(ultimoRecibo); });
    Passo("Erro ao tentar cadastrar conta origem!", [this] { CriarContasOrigemLocacao(); });
    Passo("Erro ao tentar cadastrar conta calculada!", [this] { CriarContasOrigemCalc(); });
    Passo("Erro ao tentar lançar conta destino!", [this] { CriarContasDestinoLocacao(); });
}

/// Of one title. Its lines come again for each write-off, and count once; what was paid counts each time.
void TnLinhas::CarregarItens(TnClientDataSet &linhas)
{
    const auto valor = [&](const char *coluna) { return linhas[coluna].AsFloat(); };
    const auto codigo = [&](const char *coluna) { return linhas[coluna].AsInteger(); };
    const int64_t primeiraBaixa = codigo("CODIGOTITULOBAIXA");
    const size_t primeiroItem = integracao.ListaItensIntegracao.size();
    bool primeiro = true;
    // Nobody knows which lines a part has paid: all of it goes to the first one that is a charge. The rest of the receipt, which keeps its
    // first title, brings each line what it lacks.
    const double outrasPartes = Recebe() ? std::max(0.0, RoundValor(valor("VLRNOMINALRECIBO") - valor("VLRNOMINAL"))) : 0;
    // Take a receipt of 1000, with charges of 900 and 100, split into titles 12 (600) and 13
    // (400). For title 13 the other parts are 600 and it isn't the first, so it is partial and
    // makes one item of 400. For title 12 they are 400 and it is the first, so its first charge
    // gives 900 - 400 = 500 and the other stays 100, together 600. The first charge uses up the
    // deduction, which exchange then sets to 0.
    const bool parcial = outrasPartes > 0 && codigo("CODIGOTITULO") != codigo("TITULODORESTO");
    double recebido = parcial ? 0 : outrasPartes;
    for (int64_t baixa = 0; !linhas.Eof(); linhas.Next()) {
        const int64_t anterior = std::exchange(baixa, codigo("CODIGOTITULOBAIXA"));
        if (baixa != anterior) {
            // Once for each write-off, not for each row: two of 300 and 200 over three lines are
            // six rows and add 500. When tenants pay, a title whose operation is -1 lowers the
            // sum.
            totalPago += (Recebe() && codigo("OPERACAOTITULO") == -1 ? -1 : 1) * valor("VLRPAGO");
            // Later write-offs make no items, so their charges go to the title's first item, found
            // by its index because the vector may have moved its elements. The size check covers a
            // title whose lines were all skipped.
            if (baixa != primeiraBaixa && integracao.ListaItensIntegracao.size() > primeiroItem)
                SomarEncargos(integracao.ListaItensIntegracao[primeiroItem], linhas);
        }
        if (baixa != primeiraBaixa)
            continue;
        const int64_t conta = codigo(Recebe() ? "CODIGOCONTAINQ" : "CODIGOCONTAPRO");
        const bool bonificacao = codigo("CODIGOEVENTO") == eventoBonificacao;
        // When tenants pay, a bonus line counts only if the write-off carries a bonus. A partial
        // title takes one item only, and not from a credit.
        if ((Recebe() && bonificacao && valor("VLRBONIFICADO") <= 0) || (parcial && (!primeiro || codigo("OPERACAO") < 0)))
            continue;
        // ValidarIntegracao lets an event pass that has one of its two accounts; here the one for
        // this side must be there.
        if (conta <= 0)
            throw Exception(QString("O evento %1 %2 não possui uma conta do plano para %3.")
                                .arg(codigo("CODIGOEVENTO"))
                                .arg(linhas["DSEVENTO"].AsString(), Recebe() ? "inquilinos" : "proprietários"));

        // Each account once, in the order in which the lines first name it; the origin lines
        // follow that order.
        if (!integracao.ContasOrigem.contains(QString::number(conta)))
            integracao.ContasOrigem << QString::number(conta);
        TnItensIntegracao &item = integracao.ListaItensIntegracao.emplace_back(TnItensIntegracao{
            .CodigoEscrit = integracao.CodigoEscrit,
            .CodigoTitulo = codigo("CODIGOTITULO"),
            .CodigoTituloBaixa = codigo("CODIGOTITULOBAIXA"),
            .CodigoConta = conta,
            .Operacao = int(codigo("OPERACAO")),
            .ValorEvento = valor(parcial ? "VLRNOMINAL" : "VLRLANC") - (codigo("OPERACAO") < 0 ? 0 : std::exchange(recebido, 0)),
            .ValorNominal = valor("VLRNOMINAL"),
            .ValorBonificado = valor("VLRBONIFICADO"),
            .ValorDesconto = valor("VLRDESCONTO"),
        });
        if (std::exchange(primeiro, false))
            SomarEncargos(item, linhas);
    }
}

/// Of the write-off on the current row, for the first item of its title.
void TnLinhas::SomarEncargos(TnItensIntegracao &item, const TnClientDataSet &linhas)
{
    const auto somar = [&](double &total, double &doItem, const char *coluna) {
        total += linhas[coluna].AsFloat();
        doItem += linhas[coluna].AsFloat();
    };
    item.ValorPago += linhas["VLRPAGO"].AsFloat();
    somar(integracao.ValorMulta, item.ValorMulta, "VLRMULTA");
    somar(integracao.ValorJuro, item.ValorJuros, "VLRJUROS");
    somar(integracao.ValorTarifa, item.ValorTarifas, "VLRTARIFAS");
    // Only the total takes the discount; the item holds the one it was made with. Towards owners
    // the bonus joins it, 20 and 50 giving 70, unless the current row is the bonus event itself,
    // which makes an item of its own.
    integracao.ValorDesconto += linhas["VLRDESCONTO"].AsFloat();
    if (!Recebe() && linhas["CODIGOEVENTO"].AsInteger() != eventoBonificacao)
        integracao.ValorDesconto += std::max(0.0, linhas["VLRBONIFICADO"].AsFloat());
}

void TnLinhas::CarregarTextos(int64_t codigoRecibo)
{
    const VariantList chave{integracao.CodigoEscrit, codigoRecibo};
    const Variant textos =
        PegarValorCampo("RECIBO R left join IMOVEL I on I.CODIGOESCRIT = R.CODIGOESCRIT and I.CODIGOIMOVEL = R.CODIGOIMOVEL "
                        "left join VENDERECO V on V.CODIGOENDERECO = I.CODIGOENDERECO",
                        "I.CODIGOIMOVEL, V.ENDERECO1, I.NRENDERECO, I.COMPLEMENTO, V.ENDERECO2",
                        "R.CODIGOESCRIT = :ESCRIT and R.CODIGORECIBO = :RECIBO", chave);
    recibo = QString::number(codigoRecibo);
    imovel = QString("%1, %2 %3 %4").arg(textos[1].AsString(), textos[2].AsString(), textos[3].AsString(), textos[4].AsString());
    // The first by person code among the owners that the condition accepts. textos[0] is the
    // property's code from the query above, so this read has to follow it.
    proprietario = PegarValorCampo("IMOVELPESSOA T left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = T.CODIGOPESSOAFIN", "P.NOME",
                                   "T.CODIGOESCRIT = :ESCRIT and T.CODIGOIMOVEL = :IMOVEL and T.BAIXA = '0' and T.RESPONSAVEL = '1' "
                                   "and T.TIPOVINCULO = 1 order by T.CODIGOPESSOAFIN",
                                   {integracao.CodigoEscrit, textos[0]})
                       .AsString();
    // Of the receipt: by now somebody else may live there, or have taken over the contract.
    inquilino = PegarValorCampo("RECIBO R left join RECIBOEVENTO L on L.CODIGOESCRIT = R.CODIGOESCRIT and L.CODIGORECIBO = R.CODIGORECIBO "
                                "and L.TIPOPESSOA = 2 left join CONTRATO T on T.CODIGOESCRIT = R.CODIGOESCRIT "
                                "and T.CODIGOCONTRATO = R.CODIGOCONTRATO "
                                "join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = coalesce(L.CODIGOPESSOAFIN, T.CODIGOPESSOAFIN)",
                                "P.NOME", "R.CODIGOESCRIT = :ESCRIT and R.CODIGORECIBO = :RECIBO", chave)
                    .AsString();
}

void TnLinhas::CriarContasOrigemLocacao()
{
    for (const QString &codigo : integracao.ContasOrigem) {
        const int64_t codigoConta = codigo.toLongLong();
        double total = 0, juros = 0, multa = 0;
        int operacao = 0;
        std::vector<TnTituloBaixa> baixas;
        for (const TnItensIntegracao &item : integracao.ListaItensIntegracao) {
            if (item.CodigoConta != codigoConta)
                continue;
            total += item.Operacao * item.ValorEvento;
            juros += item.ValorJuros;
            multa += item.ValorMulta;
            if (baixas.empty())
                operacao = item.Operacao;
            // Items of one title lie next to each other, so comparing with the last entry is
            // enough to list each title once per account.
            if (baixas.empty() || baixas.back().CodigoTitulo != item.CodigoTitulo)
                baixas.push_back({item.CodigoEscrit, item.CodigoTitulo, item.CodigoTituloBaixa});
        }

        // Where charges and credits share an account, their balance says which side it stands on.
        total = RoundValor(total);
        // A balance other than 0 decides by its sign. At exactly 0 the line counts as a charge if
        // this is the only account or if its first item is a charge. From tenants a charge is a
        // credit: 1000 less 200 gives 800 as a credit, a lone -200 gives 200 as a debit. Towards
        // owners the sides are swapped.
        const bool soma = total != 0 ? total > 0 : integracao.ContasOrigem.size() == 1 || operacao == 1;
        TConta conta = AdicionarConta(codigoConta,
                                      Recebe()   ? "CODIGOHISTDEB"
                                          : soma ? "CODIGOHISTCRED"
                                                 : "",
                                      total, soma == Recebe() ? ncCredito : ncDebito);
        conta.Observacao = Recebe() ? Complemento("COMPLHISTDEB") : Complemento("COMPLHISTCRED", false);
        conta.Juro = juros;
        conta.Multa = multa;
        conta.TituloBaixa = std::move(baixas);
        AddOrigem(std::move(conta));
    }
}

void TnLinhas::CriarContasDestinoLocacao()
{
    const int64_t contrapartida = integracao.CodigoContaContraP;
    if (Recebe()) {
        TConta conta = AdicionarConta(contrapartida, "CODIGOHISTDEB", totalPago, totalPago < 0 ? ncCredito : ncDebito);
        // Taken before the line is added, because ComplementoDaOrigem counts the destination lines
        // there are and would otherwise look one origin line too far.
        conta.Observacao = ComplementoDaOrigem();
        transacao.AddContaDestino(std::move(conta));
        return CriarContaTarifa();
    }
    // Cheques come before the other payments, so their lines take up positions too when
    // ComplementoDaOrigem looks for the text of a transfer.
    for (const auto &cheque : integracao.ListaCheque)
        CriarContaCheque(cheque);
    const bool remessa = integracao.CodigoRemessa != 0;
    for (const auto &pagamento : integracao.ListaPagamento) {
        // A payment below 0, where what an owner owes outweighs the rest, turns to the debit side;
        // AdicionarConta drops the sign.
        TConta conta = AdicionarConta(contrapartida, remessa ? "CODIGOHISTREMESSA" : "CODIGOHISTCARTEIRA", pagamento.ValorPagamento,
                                      pagamento.ValorPagamento < 0 ? ncDebito : ncCredito);
        conta.Observacao = remessa ? ComplementoDaOrigem() : Complemento("COMPLHISTCARTEIRA");
        transacao.AddContaDestino(std::move(conta));
    }
}

void TnLinhas::CriarContaCheque(const nLocEntidadePagamento::TCheque &cheque)
{
    // The line is added first and then completed through the reference, so that the cheque carries
    // the HashCode of the stored line.
    TConta &conta = transacao.AddContaDestino(AdicionarConta(integracao.CodigoContaContraP, "CODIGOHISTCHEQUE", cheque.Valor, ncCredito));
    conta.Observacao = cheque.NumeroCheque;
    conta.Cheque.push_back({.HashConta = conta.HashCode,
                            .CodigoEscrit = conta.CodigoEscrit,
                            .CodigoCheque = cheque.CodigoCheque,
                            .CodigoPessoaFin = cheque.CodigoPessoaFin,
                            .CodigoBanco = cheque.CodigoBanco,
                            .CodigoAgenciaBanc = cheque.CodigoAgenciaBancaria,
                            .NrContaBanc = contaBancaria[0].AsString(),
                            .DgContaBanco = contaBancaria[1].AsString(),
                            .CodigoContaBanco = cheque.CodigoContaBanc,
                            .NumeroCheque = cheque.NumeroCheque,
                            .DataEmissao = cheque.DataEmissao,
                            .DataPrevisao = cheque.DataEmissao,
                            .Nominal = cheque.Nominal,
                            .Valor = cheque.Valor,
                            .TipoCheque = chProprio,
                            .Inserido = true,
                            .StatusCheque = scEmitido,
                            .StatusAtual = scEmitido,
                            .Historico = "Cheque Emitido na data " + FormatDateTime("dd/mm/yyyy", cheque.DataEmissao),
                            .StatusRegistro = srAtualizando,
                            .TipoAcerto = taIntegracaoLocacao});
}

/// Each placeholder is filled once.
QString TnLinhas::Complemento(const char *coluna, bool comInquilino) const
{
    QString texto = (*configuracao)[coluna].AsString();
    const auto trocar = [&](const QString &marca, const QString &valor) {
        if (const qsizetype posicao = texto.indexOf(marca); posicao >= 0)
            texto.replace(posicao, marca.size(), valor);
    };
    trocar("[NRRECIBO]", recibo);
    trocar("[NOMEPROPRIETARIO]", proprietario);
    if (comInquilino)
        trocar("[NOMEINQUILINO]", inquilino);
    trocar("[DESCRIMOVEL]", imovel);
    return texto;
}

/// Of the origin line that stands where the next destination line will; empty when there is none.
QString TnLinhas::ComplementoDaOrigem() const
{
    const size_t posicao = transacao.Destino.size();
    return posicao < transacao.Origem.size() ? transacao.Origem[posicao].Observacao : QString();
}

// ---- the financial module

void TnLinhas::CriarContasFinanceiro()
{
    Passo("Erro ao tentar cadastrar conta origem!", [this] { CriarContasOrigemFinanceiro(); });
    Passo("Erro ao tentar cadastrar conta calculada!", [this] { CriarContasOrigemCalc(); });
    CriarContasDestinoFinanceiro();
}

void TnLinhas::CriarContasOrigemFinanceiro()
{
    // One line for each item, not for each account as with rentals, since each line carries its
    // own receivable. OrigemLcto replaces the value that AdicionarConta has set.
    for (const TnItensIntegracao &item : integracao.ListaItensIntegracao) {
        TConta conta = AdicionarConta(item.CodigoConta, "CODIGOHISTCRED", item.ValorNominal, ncCredito);
        conta.OrigemLcto = olFinanceiro;
        conta.Titulo = {.CodigoTitulo = QString::number(item.CodigoTitulo),
                        .OperacaoAcerto = 2,
                        .TipoTitulo = ttReceber,
                        .CodigoConta = item.CodigoConta,
                        .Pagamento = integracao.DataOperacao,
                        .Valor = item.ValorNominal,
                        .Saldo = item.ValorNominal,
                        .OrigemDoc = ogLancamento,
                        .CodigoCabecalho = item.CodigoCabecalho};
        AddOrigem(std::move(conta));
    }
}

void TnLinhas::CriarContasDestinoFinanceiro()
{
    // Always a debit, whatever the direction. The settings below go through the reference into the
    // stored line, and are made before CriarContaTarifa adds another one.
    TConta &conta = transacao.AddContaDestino(AdicionarConta(integracao.CodigoContaContraP, "", integracao.ValorContraPartida, ncDebito));
    conta.ModalidadeConta = mcContaBancaria;
    conta.ModoLcto = mlTitulo;
    conta.OrigemLcto = olFinanceiro;
    if (Recebe())
        CriarContaTarifa();
}

// ---- both

void TnLinhas::CriarContasOrigemCalc()
{
    const QString lado = Recebe() ? "DEB" : "CRED";
    // The side completes the column name: CONTAJUROS becomes CONTAJUROSDEB for tenants and
    // CONTAJUROSCRED for owners, so the settings need both columns. A total that rounds to 0 or
    // less makes no line.
    for (const TnEncargo &encargo : Encargos)
        if (const double total = RoundValor(integracao.*encargo.Total); total > 0) {
            const int64_t conta = (*configuracao)[encargo.Conta + lado].AsInteger();
            if (conta == 0 && integracao.ModuloIntegracao == npmnLoc) // saving refuses the line, but knows only its amount
                integracao.Avisos << QString("Falta a conta %1 em Configurações > Financeiro da Locação, no grupo %2.")
                                         .arg(encargo.Nome, Recebe() ? "Recebimento de Inquilinos" : "Pagamento a Proprietários");
            transacao.AddContaOrigemCalc(
                AdicionarConta(conta, encargo.Historico + lado, total, Recebe() ? encargo.Recebendo : encargo.Pagando));
        }
}

/// What the bank keeps of the money that came in.
void TnLinhas::CriarContaTarifa()
{
    // Works together with the line of the money: 1000 paid and a fee of 3 leave 997 on the
    // account, while CriarContasOrigemCalc books the 3 as a debit.
    if (integracao.ValorTarifa > 0)
        transacao.AddContaDestino(AdicionarConta(integracao.CodigoContaContraP, "CODIGOHISTTARIFACRED", integracao.ValorTarifa, ncCredito));
}

/// The history is a column of the settings, or none.
TConta TnLinhas::AdicionarConta(int64_t codigoConta, const QString &historico, double valor, int natureza) const
{
    TConta conta;
    conta.CodigoEscrit = integracao.CodigoEscrit;
    conta.SetCodigoConta(codigoConta);
    conta.DataOperacao = integracao.DataOperacao;
    // The amount is kept without its sign, since natureza alone gives the side: -200 with ncDebito
    // is a debit of 200.
    conta.SetValorConta(RoundValor(std::abs(valor)));
    conta.ValorOriginal = conta.ValorTotal = conta.ValorConta;
    conta.TipoMovimento = natureza;
    conta.CodigoHistCtb = historico.isEmpty() ? 0 : (*configuracao)[historico].AsInteger();
    conta.OrigemLcto = olLocacao;
    rateio->Ratear(conta);
    return conta;
}

void TnLinhas::AddOrigem(TConta conta)
{
    // Added before the move, after which conta can't be relied on. The side of each line gives its
    // amount the sign. Charge lines go to the transaction directly and are not counted here.
    transacao.TotalOrigem += conta.TipoMovimento * conta.ValorConta;
    transacao.AddContaOrigem(std::move(conta));
}

}
