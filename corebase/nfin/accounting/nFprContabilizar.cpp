/*
 * Builds and stores the accounting entries of a settlement or an incoming invoice, and finds or
 * deletes them again by key. Gerar asks Impedimento first, then picks GerarAcerto or GerarNota.
 * Both reduce the record to TConta lines with an accounting account for each and pass them to one
 * TnGerador, which collects them and writes them together in Gravar. Gerar doesn't look for
 * earlier entries, so a caller has to ask Chaves beforehand or the record is posted twice.
 */
#include "nFprContabilizar.h"
#include "nFprGravarContabilizacao.h"
#include "nFprRateioAutomatico.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriTipos.h"

using namespace nContabilizacao;
using namespace nFprEntidadeTransacao;
using namespace nFprGravarContabilizacao;
using namespace nFprTipos;
using nFprEntidadeListaMensagem::TnListaMensagens;
using nFprLancamento::TnFprLancamento;

namespace nFprContabilizar {

namespace {

// Binds the office before the invoice; the values must be given in that order wherever it is used.
constexpr char DaNota[] = "CODIGOESCRIT = :ESCRIT and CODIGONOTAENT = :NOTA";

int64_t ContaContabil(int64_t conta, int64_t pessoa)
{
    // A person can have the same financial account in several groups. The minimum settles on one:
    // with 310 and 305 the answer is 305. As an aggregate it gives null when nothing matches,
    // which leads on to the next lookup. Person 0 means that the line has no person, and the query
    // is skipped.
    const Variant daPessoa = pessoa == 0
        ? Variant()
        : PegarValorCampo("PESSOAGRUPO", "min(CONTACTB)", "CODIGOPESSOAFIN = :PESSOA and CODIGOCONTA = :CONTA and CONTACTB > 0",
                          {pessoa, conta});
    if (!daPessoa.IsNull())
        return daPessoa.AsInteger();
    // The code itself is the default, so account 50 without an accounting account is posted to 50.
    return VarToIntDef(PegarValorCampo("FPRCONTA", "CONTACTB", "CODIGOCONTA = :CONTA and CONTACTB > 0", {conta}), conta);
}

/// 0 when the supplier of the invoice has none.
int64_t ContaDoFornecedor(int64_t codigoEscrit, int64_t nota)
{
    const Variant contas =
        PegarValorCampo("NOTAENTRADA N join PESSOAGRUPO G on G.CODIGOPESSOAFIN = N.CODIGOPESSOAFIN", "G.CONTACTB, G.CODIGOCONTA",
                        "N.CODIGOESCRIT = :ESCRIT and N.CODIGONOTAENT = :NOTA and G.TIPOGRUPOPESSOA = :GRUPO",
                        {codigoEscrit, nota, zIriTipos::gpFornecedor});
    // The supplier's accounting account wins. Otherwise its financial account is looked up in the
    // chart: with CONTACTB 0 and CODIGOCONTA 40, the result is what FPRCONTA has for 40, or else
    // 40. A code 0 without a match comes back as 0, which callers read as no account.
    return contas[0].AsInteger() > 0 ? contas[0].AsInteger() : ContaContabil(contas[1].AsInteger(), 0);
}

/// The entries of one record, side by side.
class TnGerador {
public:
    // Company and establishment are read once here and repeated on each entry of the record.
    explicit TnGerador(const TnOrigem &origem)
        : origem(origem),
          empresa(PegarValorCampo("ESCRITORIO", "CODIGOEMPRESA, CODIGOESTAB", "CODIGOESCRIT = :ESCRIT", {origem.CodigoEscrit}))
    {}

    /// A negative value stands on the other side.
    void Lancar(const TConta &conta, int64_t contaCtb)
    {
        // A line without value gives no entry and leaves its splits out too.
        if (conta.ValorConta == 0)
            return;
        // Relies on ncDebito and ncCredito being the same number with opposite signs. A debit of
        // -50 gets the sign -1, so it becomes a credit, and the amount below becomes 50; stored
        // amounts are thus never negative.
        const int sinal = conta.ValorConta < 0 ? -1 : 1, natureza = conta.TipoMovimento * sinal;
        auto &l = grupo.AddLancamento<TnFprLancamento>();
        l.CodigoEscrit = origem.CodigoEscrit;
        l.CodigoEmpresa = empresa[0].AsInteger();
        l.CodigoEstab = empresa[1].AsInteger();
        l.Contabilizar = origem.Tipo;
        l.CodigoCabecalho = origem.Codigo;
        l.NumeroDcto = QString::number(origem.Codigo);
        l.OrigemLcto = TFprListDescricao::SiglaOrigemLcto(conta.OrigemLcto);
        // The same text for all entries of a record: invoice 250 of office 1 gives "NE1/250", a
        // settlement "AC1/250".
        l.ChaveOrigem = QString("%1%2/%3").arg(origem.Tipo == gcNotaEntrada ? "NE" : "AC").arg(origem.CodigoEscrit).arg(origem.Codigo);
        l.DataLcto = conta.DataOperacao;
        // The line names a financial history, but the entry needs the accounting one behind it.
        l.CodigoHistCtb =
            PegarValorCampo("FPRHISTORICO", "CODIGOHISTCTBCTB", "CODIGOHISTCTB = :HISTORICO", {conta.CodigoHistCtb}).AsInteger();
        l.ComplHistCtb = conta.Observacao;
        l.Valor = conta.ValorConta * sinal;
        (natureza == ncDebito ? l.ContaCtbDebito : l.ContaCtbCredito) = contaCtb;
        // Debits and credits cancel out here: a debit of 100 and a credit of 100 end at 0.
        diferenca += l.Valor * natureza;
        // Splits take the account, date and side of their entry, and the same sign is applied to
        // their values, so that both levels agree after a line has changed sides.
        for (const TRateioCentroCusto &rateio : conta.CentroCusto) {
            TLancamentoGerencialBase &gerencial = l.AddGerencial();
            gerencial.ContaCtb = contaCtb;
            gerencial.CodigoCentroCusto = rateio.CodigoCentroCusto;
            gerencial.DataLcto = l.DataLcto;
            gerencial.Natureza = natureza;
            gerencial.Valor = rateio.Valor * sinal;
        }
    }

    TnListaMensagens Gravar()
    {
        // Runs after the last Lancar, since each call fills only one side of an entry, and before
        // saving. Entries that don't balance are stored all the same: the caller gets a message,
        // not an exception. The group decides whether there is a difference; diferenca supplies
        // the amount for the text.
        grupo.GerarPartidasDobradas();
        TnFprFactoryGravarContabilizacao::NovaGravacao(tgIntegracao, grupo)->Gravar();
        TnListaMensagens mensagens;
        if (grupo.PossuiDiferenca())
            mensagens.AddMsg(
                ntMsgIncosistencia,
                QString("Os lançamentos contábeis têm diferença de %1 entre débitos e créditos.").arg(Dinheiro(std::abs(diferenca))));
        return mensagens;
    }

private:
    const TnOrigem origem;
    const Variant empresa;
    TGrupoLancamento grupo{NovoLancamento<TnFprLancamento>};
    double diferenca = 0;
};

TnListaMensagens GerarAcerto(TnOrigem origem)
{
    TTransacao acerto;
    acerto.CodigoEscrit = origem.CodigoEscrit;
    acerto.CodigoTransacao = origem.Codigo;
    acerto.Carregar();
    // The kind comes from the stored purpose of the settlement, not from the caller, who may pass
    // any of the three. That is why the origin is taken by value and why Chaves searches the whole
    // range.
    origem.Tipo = acerto.FinalidadeAcerto == faReceber ? gcRecebimento : acerto.FinalidadeAcerto == faPagar ? gcPagamento : gcMovimentacao;
    TnGerador gerador(origem);
    for (TConta *conta : acerto.Contas()) {
        const bool pagaNota = acerto.TipoAcerto == taIntegracaoIncorporacao && !conta->TituloBaixa.empty();
        // The first settled title gives the number of the invoice; front() is reached only when
        // the list has one.
        const int64_t fornecedor = pagaNota ? ContaDoFornecedor(origem.CodigoEscrit, conta->TituloBaixa.front().Cabecalho) : 0;
        if (fornecedor != 0)
            conta->CentroCusto.clear(); // the cost went to them with the invoice
        gerador.Lancar(*conta, fornecedor != 0 ? fornecedor : ContaContabil(conta->CodigoConta, conta->CodigoPessoaFin));
    }
    return gerador.Gravar();
}

TnListaMensagens GerarNota(const TnOrigem &origem)
{
    const auto notas = ExecutarSQL(QString("select * from NOTAENTRADA where ") + DaNota, {origem.CodigoEscrit, origem.Codigo});
    const TnClientDataSet &nota = *notas;
    const QString numero = nota["NUMERONOTA"].AsString();
    const int64_t fornecedor = ContaDoFornecedor(origem.CodigoEscrit, origem.Codigo);
    // Both causes are gathered before returning, so the user sees them in one go. Nothing has been
    // written by then.
    TnListaMensagens faltas;
    if (nota["CODIGOCONTA"].AsInteger() == 0)
        faltas.AddMsg(ntMsgAviso, QString("A nota %1 não foi contabilizada: ela não tem conta do plano.").arg(numero));
    if (fornecedor == 0)
        faltas.AddMsg(ntMsgAviso,
                      QString("A nota %1 não foi contabilizada: o fornecedor %2 não tem conta no grupo Fornecedor.")
                          .arg(numero, nota["CODIGOPESSOAFIN"].AsString()));
    if (!faltas.empty())
        return faltas;

    TConta conta;
    conta.CodigoConta = nota["CODIGOCONTA"].AsInteger();
    conta.OrigemLcto = olIncorporacao;
    // The date given by the caller comes first, then the day of entry, then the day of issue.
    conta.DataOperacao =
        origem.Data ? origem.Data : nota[nota["DATAENTRADANOTA"].IsNull() ? "DATAEMISSAONOTA" : "DATAENTRADANOTA"].AsDateTime();
    conta.Observacao = "Nota de entrada nº " + numero;
    conta.ValorConta = nota["VALORTOTALNOTA"].AsFloat();
    // Copied before the side is set and before Ratear, so the cost split is applied to the debit
    // alone. An invoice of 1000 gives a debit of 1000 with its splits and a credit of 1000 to the
    // supplier, leaving no difference.
    TConta contrapartida = conta;
    conta.TipoMovimento = ncDebito;
    contrapartida.TipoMovimento = ncCredito;
    nFprRateioAutomatico::TnRateioAutomatico().Ratear(conta);

    TnGerador gerador(origem);
    gerador.Lancar(conta, ContaContabil(conta.CodigoConta, nota["CODIGOPESSOAFIN"].AsInteger()));
    gerador.Lancar(contrapartida, fornecedor);
    return gerador.Gravar();
}

}

QString Impedimento(const TnOrigem &origem)
{
    const VariantList chave{origem.CodigoEscrit, origem.Codigo};
    if (EhAcerto(origem.Tipo))
        return PegarTemRegistro("FPRACERTO", "CODIGOESCRIT = :ESCRIT and CODIGOACERTO = :ACERTO", chave)
            ? QString()
            : QString("A transação nº %1 não foi localizada.").arg(origem.Codigo);
    if (origem.Tipo == gcNotaEntrada)
        return PegarTemRegistro("NOTAENTRADA", DaNota, chave) ? QString()
                                                              : QString("A nota de entrada %1 não foi localizada.").arg(origem.Codigo);
    return "Somente transações e notas de entrada são contabilizadas pelo financeiro.";
}

TnListaMensagens Gerar(const TnOrigem &origem)
{
    // Needed even if the caller has asked already: the choice below treats whatever isn't a
    // settlement as an invoice, so other kinds must stop here.
    if (const QString motivo = Impedimento(origem); !motivo.isEmpty())
        throw Exception(motivo);
    return EhAcerto(origem.Tipo) ? GerarAcerto(origem) : GerarNota(origem);
}

std::vector<int64_t> Chaves(const TnOrigem &origem)
{
    const bool acerto = EhAcerto(origem.Tipo);
    // Invoices reach their entries through a link table, other records through the origin stored
    // on the entry. For settlements the range runs from gcRecebimento to gcMovimentacao and has to
    // include gcPagamento; a kind with a number in between would be found as well. For other kinds
    // both ends are equal.
    const auto linhas = origem.Tipo == gcNotaEntrada
        ? ExecutarSQL(QString("select FPRCHAVELCTOCTB from NOTAENTRADACTB where %1 order by 1").arg(DaNota),
                      {origem.CodigoEscrit, origem.Codigo})
        : ExecutarSQL("select FPRCHAVELCTOCTB from FPRLCTOCTB where CODIGOESCRIT = :ESCRIT and CODIGOCABECALHO = :CODIGO "
                      "and TIPOORIGEM between :DE and :ATE order by 1",
                      {origem.CodigoEscrit, origem.Codigo, acerto ? gcRecebimento : origem.Tipo, acerto ? gcMovimentacao : origem.Tipo});
    std::vector<int64_t> chaves;
    linhas->ForEach([&] { chaves.push_back(linhas->Fields(0).AsInteger()); });
    return chaves;
}

void Limpar(int64_t codigoEscrit, const std::vector<int64_t> &chaves)
{
    // An empty list deletes nothing.
    for (const int64_t chave : chaves)
        LimpaRegistro("FPRLCTOCTB", "CODIGOESCRIT = :ESCRIT and FPRCHAVELCTOCTB = :CHAVE", {codigoEscrit, chave});
}

}
