/*
 * Turns settled receipts into payments to their owners. Juntar adds each receipt to its owner's
 * entry in the map repasses; Pagar then walks that map once and sends each owner by cheque, by
 * bank transfer or to the portfolio. Ratear splits a sum over the owner's accounts for the first
 * two. The lists of the integration grow on the way, and their lengths number the cheques and the
 * lines of the remittance. Pagar does not empty the map, so one object serves one run, and an
 * exception halfway relies on the caller's transaction to undo what is stored.
 */
#include "nLocServicoRepasse.h"
#include "nDateUtil.h"
#include "nLocEntidadeIntegracao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nLocEntidadeRecibo;
using namespace nLocServicoBaixaRecibo;
using namespace zIriTipos;
using nLocEntidadeIntegracao::TnIntegracaoLocFpr;

namespace nLocServicoRepasse {

namespace {

/// The owner's usual one for 0.
std::unique_ptr<TnClientDataSet> LerConta(int64_t proprietario, int64_t conta)
{
    // The wanted account is only sorted first, not filtered for: with 0 or a code that the person
    // lacks, the usual account comes first, then the lowest code. Callers read just the first row.
    // The left join keeps an account whose agency is not registered.
    return ExecutarSQL("select C.CODIGOCONTABANC, C.CODIGOPESSOATITULAR, C.NRCONTABANC, C.DGCONTABANC, A.CODIGOBANCO, "
                       "A.NRAGENCIA from PESSOACONTABANC C left join AGENCIABANC A "
                       "on A.CODIGOAGENCIABANC = C.CODIGOAGENCIABANC where C.CODIGOPESSOAFIN = :PESSOA "
                       "order by case when C.CODIGOCONTABANC = :CONTA then 0 else 1 end, C.PADRAO desc, C.CODIGOCONTABANC",
                       {proprietario, conta});
}

// All texts go in with one call of arg, so that a name with a percent sign and a digit in it is
// not taken for a marker.
QString Destino(const QString &nome, const TnClientDataSet &conta)
{
    return QString("%1, banco %2, agência %3, conta %4")
        .arg(nome, conta["CODIGOBANCO"].AsString(), conta["NRAGENCIA"].AsString(),
             conta["NRCONTABANC"].AsString() + TemDados("-", conta["DGCONTABANC"].AsString()));
}

}

void TServicoRepasse::Juntar(const TReciboABaixar &recibo)
{
    // Receipts are of one form only if the kind and the whole split are equal. Two properties that
    // give 60/40 and 50/50 to the same accounts are refused, as the owner's sum is split just
    // once. A kind chosen by the caller is the same for all and never clashes.
    TnRepasse &repasse = repasses[recibo.CODIGOPESSOAFIN];
    const TnForma forma = Forma(recibo);
    if (!repasse.Titulos.empty() && repasse.Forma != forma)
        throw Exception(
            QString("%1 recebe de formas diferentes por seus imóveis. Pague um imóvel de cada vez, ou escolha a forma.").arg(repasse.Nome));
    repasse.Forma = forma;
    repasse.Nome = recibo.NomePessoa;
    // Rounded after each addition, so that Pagar can compare the sum with 0. A receipt may take
    // from it: 500.00 and -120.00 leave 380.00.
    repasse.Valor = RoundValor(repasse.Valor + recibo.Baixa.TotalPago());
    repasse.Titulos.push_back({.CodigoEscrit = CodigoEscrit,
                               .CODIGOPESSOAFIN = recibo.CODIGOPESSOAFIN,
                               .CodigoTitulo = recibo.TituloBaixado(),
                               .DataReferencia = Dia});
}

void TServicoRepasse::Pagar(TServicoBaixaRecibo &servico, TnIntegracaoLocFpr &integracao)
{
    TListaTitulos emCarteira;
    // Made for the first owner who needs a transfer and shared by the later ones; a run without
    // transfers stores none.
    std::optional<TRemessa> remessa;
    for (const auto &[proprietario, repasse] : repasses) {
        const int64_t tipo = repasse.Forma.Tipo;
        // No cheque or transfer can carry a negative sum; only the portfolio lets the owner pay
        // the difference.
        if (repasse.Valor < 0 && tipo != rpCarteira)
            throw Exception(QString("%1 deve mais do que tem a receber nas linhas marcadas. Se pagar a diferença, escolha Carteira.")
                                .arg(repasse.Nome));
        // A sum of exactly 0 passes both branches, whatever the kind. Its titles are then stored
        // with those of the portfolio, and the integration gets a payment of 0.
        if ((tipo == rpCheque || tipo == rpChequeRateado) && repasse.Valor > 0) {
            EmitirCheques(proprietario, repasse, servico, integracao);
            continue;
        }
        if ((tipo == rpDeposito || tipo == rpDepositoRateado) && repasse.Valor > 0) {
            // Stored before any of its lines, which carry its code.
            if (!remessa)
                servico.GravarRemessa(remessa.emplace(NovaRemessa(repasse)));
            Transferir(proprietario, repasse, *remessa, servico, integracao);
            continue;
        }
        emCarteira.insert(emCarteira.end(), repasse.Titulos.begin(), repasse.Titulos.end());
        integracao.ListaPagamento.push_back({.CODIGOPESSOAFIN = proprietario, .ValorPagamento = repasse.Valor, .DataPagamento = Dia});
    }
    servico.GravarTitulo(emCarteira);
}

TnForma TServicoRepasse::Forma(const TReciboABaixar &recibo) const
{
    // A chosen kind has no split, even a divided one. Ratear then makes a single part of 100 % for
    // account 0, the usual one.
    if (FormaPedida != ConformeCadastro)
        return {FormaPedida, {}};
    const QString doProprietario = "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and CODIGOPESSOAFIN = :PESSOA";
    const VariantList chave{CodigoEscrit, recibo.CodigoImovel, recibo.CODIGOPESSOAFIN};
    TnForma forma{PegarValorCampo("IMOVELPESSOA", "TIPOREPASSE", doProprietario, chave).AsInteger(), {}};
    if (forma.Tipo != rpDepositoRateado && forma.Tipo != rpChequeRateado)
        return forma;
    // The fixed order lets Juntar compare the splits of two properties element by element.
    const auto contas = ExecutarSQL("select CODIGOCONTABANC, PORCENTAGEM from IMOVELPESSOAREPASSE where " + doProprietario
                                        + " and PORCENTAGEM > 0 order by CODIGOCONTABANC",
                                    chave);
    contas->ForEach([&] { forma.Rateio.emplace_back(contas->Fields(0).AsInteger(), contas->Fields(1).AsFloat()); });
    return forma;
}

/// The usual account gets what the others lack to 100 %, and the last one what rounding leaves.
TnContas TServicoRepasse::Ratear(int64_t proprietario, const TnRepasse &repasse)
{
    // A copy, whose second numbers start as percentages and end as amounts.
    TnContas contas = repasse.Forma.Rateio;
    double falta = 100;
    for (const auto &[conta, parte] : contas)
        falta -= parte;
    // One account with 30 % leaves 70 for the usual one, which is added or, if already listed,
    // gets that much more. Three times 33.33 leaves 0.01, and nothing is added.
    if (falta >= 1) { // thirds and the like are written with less
        const int64_t usual = contas.empty() ? 0 : (*LerConta(proprietario, 0))["CODIGOCONTABANC"].AsInteger();
        const auto propria = std::ranges::find(contas, usual, &TnContas::value_type::first);
        (propria == contas.end() ? contas.emplace_back(usual, 0) : *propria).second += falta;
    }
    // The last account takes what is left, so the parts always make up the full value: 100.00 by
    // three times 33.33 % gives 33.33, 33.33 and 33.34. The minimum stops parts of more than 100 %
    // from paying too much: 60, 60 and 10 % of 1000 give 600, 400 and 0.
    double resto = repasse.Valor;
    for (auto &[conta, parte] : contas) {
        parte = &parte == &contas.back().second ? resto : std::min(resto, RoundValor(repasse.Valor * parte / 100));
        resto = RoundValor(resto - parte);
    }
    // An amount of 0 would become a cheque or transfer of nothing.
    std::erase_if(contas, [](const auto &conta) { return conta.second == 0; });
    return contas;
}

/// Whether it is needed is known only now when owners are paid as registered.
int64_t TServicoRepasse::Exigir(const TnDadoBancario &dado, const TnRepasse &repasse)
{
    // 0 means not given.
    if (dado.Valor == 0)
        throw Exception(QString("Informe \"%1\", para o repasse a %2.").arg(dado.Nome, repasse.Nome));
    return dado.Valor;
}

void TServicoRepasse::EmitirCheques(int64_t proprietario, const TnRepasse &repasse, TServicoBaixaRecibo &servico,
                                    TnIntegracaoLocFpr &integracao)
{
    integracao.CodigoContaBanc = Exigir(ContaBanc, repasse);
    // Goes on after the cheques already handed over: with 1001 as the first and two issued, the
    // next owner starts at 1003.
    const int64_t primeiro = Exigir(PrimeiroCheque, repasse) + std::ssize(integracao.ListaCheque);
    // The office's own account, found under the office's code as the person.
    const Variant banco = PegarValorCampo(
        "PESSOACONTABANC C join AGENCIABANC A on A.CODIGOAGENCIABANC = C.CODIGOAGENCIABANC", "A.CODIGOBANCO, A.CODIGOAGENCIABANC",
        "C.CODIGOPESSOAFIN = :ESCRIT and C.CODIGOCONTABANC = :CONTA", {CodigoEscrit, integracao.CodigoContaBanc});
    std::vector<TCheque> cheques;
    for (const auto &[conta, valor] : Ratear(proprietario, repasse)) {
        cheques.push_back({.CodigoEscrit = CodigoEscrit,
                           .CodigoBanco = banco[0].AsInteger(),
                           .CodigoAgenciaBancaria = banco[1].AsInteger(),
                           .CodigoPessoaFin = proprietario,
                           .CodigoContaBanc = integracao.CodigoContaBanc,
                           .DataEmissao = Dia,
                           .Nominal = repasse.Nome,
                           .NumeroCheque = QString::number(primeiro + std::ssize(cheques)),
                           .Valor = valor});
        // Only a registered split names accounts for the cheques; otherwise the owner gets the
        // cheque by name.
        const bool depositar = !repasse.Forma.Rateio.empty();
        Instrucoes << QString(depositar ? "Cheque %1: depositar %2 a %3" : "Cheque %1: %2 a %3")
                          .arg(cheques.back().NumeroCheque, Dinheiro(valor),
                               depositar ? Destino(repasse.Nome, *LerConta(proprietario, conta)) : repasse.Nome);
    }
    // The list of the integration must grow before the next owner's turn, since his first number
    // is counted from it.
    servico.GravarTitulo(repasse.Titulos, cheques);
    integracao.ListaCheque.insert(integracao.ListaCheque.end(), cheques.begin(), cheques.end());
}

TRemessa TServicoRepasse::NovaRemessa(const TnRepasse &repasse) const
{
    // Remittances are numbered for each account of the office separately.
    const VariantList conta{CodigoEscrit, Exigir(ContaBanc, repasse)};
    const Variant ultima = PegarValorCampo("REMESSA", "max(CODIGOREMESSA)", "CODIGOESCRIT = :ESCRIT and CODIGOCONTABANC = :CONTA", conta);
    return {.CodigoEscrit = CodigoEscrit,
            .CodigoContaBanc = conta[1].AsInteger(),
            .CodigoRemessa = ultima.AsInteger() + 1,
            .DescrRemessa = "Repasses de " + FormatDateTime("dd/mm/yyyy", Dia)};
}

void TServicoRepasse::Transferir(int64_t proprietario, const TnRepasse &repasse, const TRemessa &remessa, TServicoBaixaRecibo &servico,
                                 TnIntegracaoLocFpr &integracao)
{
    std::vector<TPagamento> pagamentos;
    for (const auto &[codigo, valor] : Ratear(proprietario, repasse)) {
        const auto contas = LerConta(proprietario, codigo);
        const TnClientDataSet &conta = *contas;
        // The remittance is stored by now, so this too leaves the undoing to the transaction.
        if (conta.IsEmpty())
            throw Exception(QString("%1 não tem conta bancária em seu cadastro.").arg(repasse.Nome));
        // The sequence counts all payments handed over so far, those of the portfolio included:
        // after one of these, the first transfer has 2. The account is taken from the row, because
        // codigo may be 0.
        pagamentos.push_back({.CodigoEscrit = CodigoEscrit,
                              .CodigoContaBanc = remessa.CodigoContaBanc,
                              .CodigoRemessa = remessa.CodigoRemessa,
                              .SeqRemessaDetalhe = std::ssize(integracao.ListaPagamento) + 1,
                              .CODIGOPESSOAFIN = proprietario,
                              .ValorPagamento = valor,
                              .DataPagamento = Dia,
                              .TipoRepasse = int(repasse.Forma.Tipo),
                              .CodigoBanco = conta["CODIGOBANCO"].AsInteger(),
                              .CodigoContaBancPes = conta["CODIGOCONTABANC"].AsInteger(),
                              .CodigoPessoaTitular = conta["CODIGOPESSOATITULAR"].AsInteger()});
        // Must happen within the loop, or two accounts of one owner would get the same sequence.
        integracao.ListaPagamento.push_back(pagamentos.back());
        Instrucoes
            << QString("Remessa %1: transferir %2 a %3").arg(remessa.CodigoRemessa).arg(Dinheiro(valor), Destino(repasse.Nome, conta));
    }
    servico.GravarTitulo(repasse.Titulos, pagamentos);
}

}
