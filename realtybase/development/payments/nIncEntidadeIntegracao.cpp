/*
 * Turns payments of invoice instalments into financial transactions and ties each to its
 * write-offs. TnMontagemPagamento supplies the accounting lines: a debit for each title, lines for
 * interest, penalty and discount, and the credit to the paying account. AntesDeSalvar then stores
 * the write-offs and links them to the debit lines by position, so titles and origin lines have to
 * keep the same order. For a reversal, TemBaixas and ComRestantes work from the write-offs that
 * still exist, which is why these have to be cancelled beforehand.
 */
#include "nIncEntidadeIntegracao.h"
#include "nFprFuncoes_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nFprEntidadeTransacao;
using namespace nFprIntegracaoTitulos;
using namespace nFprTipos;
using nFprEntidadeTitulo::TnTitulosFinanceiro;

namespace nIncEntidadeIntegracao {

namespace {

/// A link outlives its write-off: only those count that still have one.
const QString BaixasLigadas = "FPRACERTOCXNE X join NOTAENTRADAPARCELABAIXA B on B.CODIGOESCRIT = X.CODIGOESCRIT "
                              "and B.CODIGONOTAENT = X.CODIGONOTAENT and B.CODIGONOTAENTPARCELA = X.CODIGONOTAENTPARCELA "
                              "and B.CODIGONOTAENTPARCELABAIXA = X.CODIGONOTAENTPARCELABAIXA";
// Goes with BaixasLigadas, whose alias X it uses.
const QString DaTransacao = "X.CODIGOESCRIT = :ESCRIT and X.CODIGOACERTO = :ACERTO";

class TnMontagemPagamento : public TnMontagem {
public:
    explicit TnMontagemPagamento(TnIntegracaoIncFpr &dono)
        : TnMontagem(dono, olIncorporacao),
          cfg(ExecutarSQL("select * from FPRCFGINCORPORACAO where CODIGOESCRIT = :pCodigoEscrit", {dono.CodigoEscrit}))
    {}

private:
    using T = TnTitulosFinanceiro;
    // The settings are read once for the office, when the object is built, and serve all its
    // lines.
    int64_t Cfg(const QString &coluna) const { return (*cfg)[coluna].AsInteger(); }

    void CriarTransacao() override
    {
        transacao.TipoAcerto = taIntegracaoIncorporacao;
        transacao.FinalidadeAcerto = faPagar;
    }

    // Markers are matched without regard to case, and one closing bar is dropped: "Pgto
    // [NRDocumento]|" with document 120 becomes "Pgto 120". The cut to TamanhoComplemento comes
    // last because the replacements can lengthen the text.
    QString DescricaoHistorico(const T &titulo) const
    {
        QString texto = (*cfg)["COMPLHISTDEB"].AsString();
        texto.replace("[NRDocumento]", titulo.Documento, Qt::CaseInsensitive)
            .replace("[NomeCliFor]", titulo.NomePessoa, Qt::CaseInsensitive);
        if (texto.endsWith(u'|'))
            texto.chop(1);
        return texto.left(TamanhoComplemento);
    }

    void CriarContaOrigem() override
    {
        // One line for each title, in the order of the titles: AntesDeSalvar walks both in step.
        for (const auto &titulo : titulos) {
            TConta &origem = transacao.AddContaOrigem(Linha(titulo->CodigoConta, Cfg("HISTPGTODEB"), ncDebito, std::abs(titulo->Nominal)));
            origem.Observacao = DescricaoHistorico(*titulo);
            origem.Juro = titulo->Juro;
            origem.Multa = titulo->Multa;
            origem.Desconto = titulo->Desconto;
        }
    }

    void CriarContasOrigemCalc() override
    {
        // The suffix selects two settings: "JURODEB" reads the account from CONTAJURODEB and the
        // history from HISTJURODEB. A sum that isn't positive adds no line.
        const auto lancar = [&](double T::*valor, const QString &colunas, int natureza) {
            if (const double soma = Soma(valor); soma > 0)
                transacao.AddContaOrigemCalc(Linha(Cfg("CONTA" + colunas), Cfg("HIST" + colunas), natureza, soma));
        };
        lancar(&T::Juro, "JURODEB", ncDebito);
        lancar(&T::Multa, "MULTADEB", ncDebito);
        // A discount lowers what is paid, so it stands on the credit side, opposite to interest
        // and penalty.
        lancar(&T::Desconto, "DESCONTODEB", ncCredito);
    }

    void CriarContaDestino() override
    {
        const auto modulo = [this](double T::*valor) { return std::abs(Soma(valor)); };
        // The credit closes the balance. A nominal of 1000 with penalty 20, interest 5 and
        // discount 10 gives 1015: debits of 1025 against credits of 10 and 1015. It borrows the
        // note of the last origin line, so CriarContaOrigem must have run with at least one title.
        Repartir(RoundValor(modulo(&T::Nominal) + modulo(&T::Multa) + modulo(&T::Juro) - modulo(&T::Desconto)), Cfg("HISTPGTODEB"),
                 ncCredito, transacao.Origem.back().Observacao);
        for (TConta &destino : transacao.Destino)
            destino.ModalidadeConta = mcContaBancaria;
    }

    bool PedeCheques(TModalidadeConta modalidade) const override { return modalidade == mcContaBancaria; }

    void AbrirCheques(const TConta &destino) override
    {
        // Lists each title as invoice code and instalment, such as "7/1 - 7/2".
        QString parcelas;
        for (const auto &titulo : titulos)
            Add(parcelas, QString("%1/%2").arg(titulo->Cabecalho).arg(titulo->Parcela), " - ");
        nFprFuncoes_U::AbrirCheques(tcDestino, transacao.DataTransacao, transacao.DataTransacao, destino.TipoMovimento, 0, opValidar,
                                    "Notas/Parcelas; " + parcelas + ";Valor Total R$;" + Dinheiro(std::abs(transacao.TotalOrigem)));
    }

    const std::unique_ptr<TnClientDataSet> cfg;
};

}

std::unique_ptr<TnMontagem> TnIntegracaoIncFpr::CriarMontagem() { return std::make_unique<TnMontagemPagamento>(*this); }

void TnIntegracaoIncFpr::AntesDeSalvar(TTransacao &transacao, TnTitulos titulos)
{
    if (CodigoTransacaoRecriar <= 0) { // a rebuilt transaction has its write-offs
        // BaixarTitulos works on the whole list, so the list is narrowed to this transaction's
        // titles for the time being. The guard puts the full list back even when a write-off
        // raises.
        auto todos = std::exchange(ListaTitulos->ListaTitulos, {titulos.begin(), titulos.end()});
        const auto devolver = qScopeGuard([&] { ListaTitulos->ListaTitulos = std::move(todos); });
        // The instalments must exist before write-offs can refer to them.
        if (GerarParcela)
            ListaTitulos->SalvarTitulos();
        ListaTitulos->BaixarTitulos();
    }
    // Needs the codes that BaixarTitulos has just put into the titles or, in a rebuild, those that
    // ComRestantes loaded. The iterator advances once for each title, so Origem needs at least as
    // many lines.
    for (auto origem = transacao.Origem.begin(); const auto &t : titulos)
        origem++->TituloBaixa = {{CodigoEscrit, t->Parcela, t->CodigoTituloBaixa, t->Cabecalho}};
}

// A list that ValidarTitulos refuses ends in an exception, so this never answers false.
bool TnIntegracaoIncFpr::AntesDeReverter()
{
    if (!ValidarTitulos())
        throw Exception("Não há pagamentos a reverter.");
    return true;
}

// The inner join drops links whose write-off is gone, so a transaction with all its write-offs
// cancelled answers false.
bool TnIntegracaoIncFpr::TemBaixas(int64_t transacao) const
{
    return PegarTemRegistro(BaixasLigadas, DaTransacao, {CodigoEscrit, transacao});
}

// Rebuilds the titles from the write-offs that the old transaction still has and passes them on in
// a new integration. Both objects are local, so refazer must be done with them when it returns.
void TnIntegracaoIncFpr::ComRestantes(const TTransacao &antiga, const std::function<void(TnIntegracaoTitulos &)> &refazer)
{
    nIncEntidadeTitulo::TnIncListaTitulos restantes;
    // The left joins keep a write-off even if its invoice or person isn't found.
    const auto baixas =
        ExecutarSQL("select B.*, X.CODIGOCONTA, N.NUMERONOTA, N.CODIGOPESSOAFIN, P.NOME from " + BaixasLigadas
                        + " left join NOTAENTRADA N on N.CODIGOESCRIT = X.CODIGOESCRIT and N.CODIGONOTAENT = X.CODIGONOTAENT "
                          "left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = N.CODIGOPESSOAFIN where "
                        + DaTransacao + " order by X.CODIGOCAIXA",
                    {CodigoEscrit, antiga.CodigoTransacao});
    const TnClientDataSet &b = *baixas;
    baixas->ForEach([&] {
        TnTitulosFinanceiro &titulo = restantes.AddTitulo();
        titulo.Cabecalho = b["CODIGONOTAENT"].AsInteger();
        titulo.Parcela = int(b["CODIGONOTAENTPARCELA"].AsInteger());
        // Carries the existing code over: in a rebuild AntesDeSalvar stores no new write-off and
        // links this one.
        titulo.CodigoTituloBaixa = b["CODIGONOTAENTPARCELABAIXA"].AsInteger();
        titulo.CodigoConta = b["CODIGOCONTA"].AsInteger();
        titulo.Documento = b["NUMERONOTA"].AsString();
        titulo.CodigoPessoaFin = b["CODIGOPESSOAFIN"].AsInteger();
        titulo.NomePessoa = b["NOME"].AsString();
        // The reverse of BaixarTitulos, which stores DataLcto as the date of the write-off.
        titulo.DataLcto = b["DATABAIXA"].AsDateTime();
        titulo.Nominal = b["VALORBAIXA"].AsFloat();
        titulo.Juro = b["VALORJUROS"].AsFloat();
        titulo.Multa = b["VALORMULTA"].AsFloat();
        titulo.Desconto = b["VALORDESCONTO"].AsFloat();
    });
    TnIntegracaoIncFpr nova;
    nova.ListaTitulos = &restantes;
    refazer(nova);
}

}
