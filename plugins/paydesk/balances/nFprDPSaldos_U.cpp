/*
 * Lists the trial balance and proposes the entries that bring balances to 0, both from the same
 * balance engine and the same filters. The trial balance walks the engine's tree of groups and
 * writes indented rows, turning the sign of opening balances where debits add. The zeroing runs in
 * two steps: it shows the balances of the day for approval, then computes them again under a lock
 * and saves only if nothing has changed.
 */
#include "nDPRevisao_U.h"
#include "nFprDPResultado_U.h"
#include "nFprEntidadeBalancete.h"
#include "nFprEntidadeZeramento.h"
#include "nPlanoSaldo.h"
#include "nTransacao.h"
#include "nTravarEscritorio.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFprEntidadeBalancete;
using namespace nFprTipos;

namespace nFprDPSaldos_U {

namespace {

void LerFiltros(const TnpqPowerParam &params, TnBalancete &balancete)
{
    balancete.CodigoEscrit = params.Param("pCodigoEscrit").AsInteger();
    balancete.CodigoConta = params.Param("pCodigoConta").AsString();
    balancete.CodigoCentroCusto = params.Param("pCodigoCentroCusto").AsString();
}

/// The engine's opening balances are credits less debits in every group. A group in which debits add shows them the other way round,
/// so that a month opens as the one before has closed.
int SinalAnterior(const Plano::IPlanoItem &item) { return nPlanoSaldo::ComSaldo(item).NaturezaSaldo() == 1 ? -1 : 1; }
double SaldoAnterior(Plano::IPlanoItem &item)
{
    // Only items without children count their own balance, since the sign may differ from group to
    // group and a parent's total would mix them. A child where debits add, with -100 from the
    // engine, gives 100; beside another with 30 as a credit, the parent opens with 130.
    double saldo = item.GetItens().empty() ? SinalAnterior(item) * item.SaldoAnterior() : 0;
    for (const auto &filho : item.GetItens())
        saldo += SaldoAnterior(*filho);
    return saldo;
}

}

class TnFprDPBalancete : public nFprDPResultado_U::TnFprDPResultado {
protected:
    QStringList ListaAvisos() const override
    {
        if (PegarQtdRegistro("FPRCFGCONTA") > 0)
            return {};
        return {
            "Todo saldo devedor, como o do caixa, aparece negativo: informe as naturezas em Configurações > Grupos do Plano de Contas."};
    }

    void Listar() override
    {
        TnBalancete balancete;
        LerPeriodo(balancete);
        LerFiltros(*this, balancete);
        balancete.TipoBalancete = TnTipoBalancete(Param("pTipo").AsInteger());
        balancete.OrigemDados = Param("pOrigemDados").AsString();
        // Who asks for cost centres wants nothing of what others have.
        balancete.ListaContaSemRateio = Param("pSemRateio").AsBoolean() && balancete.CodigoCentroCusto.isEmpty();
        balancete.ListarZeramentoGer = Param("pZeramentos").AsBoolean();
        balancete.ImprimirContaSaldoZero = Param("pZeradas").AsBoolean();
        balancete.ProcessarDados();

        ListarItens(balancete, balancete.PlanoConta->GetItens(), 0);
        ListarItens(balancete, balancete.PlanoCusto->GetItens(), 0);
        // Each centre has a tree of its own, so its name goes in as a row with no values and its
        // groups start one level in.
        for (const TnItensFilial &centro : balancete.ListaFiliais) {
            nClientDataSet.AppendRecord({centro.DescrFilial});
            ListarItens(balancete, centro.PlanoConta->GetItens(), 1);
        }
    }

private:
    // Writes a group, then the groups below it, then its own accounts one level deeper. The
    // movement is taken from the engine's unturned balances and added to the turned opening
    // balance in AddLinha.
    void ListarItens(const TnBalancete &balancete, const Plano::TPlanoItens &itens, int nivel)
    {
        for (const auto &item : itens) {
            const auto &saldo = nPlanoSaldo::ComSaldo(*item);
            AddLinha(nivel, item->Descrisao(), SaldoAnterior(*item), saldo.ValorDebito(), saldo.ValorCredito(),
                     saldo.Saldo() - item->SaldoAnterior());
            ListarItens(balancete, item->GetItens(), nivel + 1);
            for (const TnItensAnalitico &i : balancete.RetornaListaAnalitica(item->Codigo()))
                AddLinha(nivel + 1, "• " + i.Classificacao + u' ' + i.Descricao, SinalAnterior(*item) * i.SaldoAnterior, i.Debito,
                         i.Credito, i.SaldoAtual - i.SaldoAnterior);
        }
    }
    // An opening balance of 100 with a movement of -30 closes at 70. Debits and credits lose their
    // sign, as each has its own column.
    void AddLinha(int nivel, const QString &descricao, double anterior, double debito, double credito, double movimento)
    {
        nClientDataSet.AppendRecord({QString(3 * nivel, u' ') + descricao, RoundValor(anterior), std::abs(debito), std::abs(credito),
                                     RoundValor(anterior + movimento)});
    }
};
N_CLASSE(TnFprDPBalancete);

/// Proposes what brings each account of each cost centre to 0 on the day.
class TnFprDPZerarSaldos : public nDPRevisao_U::TnDPRevisao {
public:
    TnFprDPZerarSaldos() : TnDPRevisao("Saldos") {}

    QString PerguntaAoSair() const override { return {}; } // nothing was typed: who looks at the balances may leave them

protected:
    /// Cost centre, account, its name and what it has as a credit.
    std::vector<VariantList> Saldos() const
    {
        // Starting in 1900 makes the whole history count as movement, so no opening balance has to
        // be added.
        TnBalancete desdeSempre;
        LerFiltros(*this, desdeSempre);
        desdeSempre.TipoBalancete = tbCentCustoxContaCont;
        desdeSempre.DataInicial = EncodeDate(1900, 1, 1);
        desdeSempre.DataFinal = Param("pData").AsDate();
        desdeSempre.ProcessarDados();
        std::vector<VariantList> saldos;
        // Debits come as negative values, so the sum is credits less debits: 50 and -80 give -30.
        // Rounding comes before the test for 0, or a remainder far below a cent would be proposed.
        for (const TnItensAnalitico &item : desdeSempre.ListaAnalitica)
            if (const double credor = RoundValor(item.Credito + item.Debito); credor != 0)
                saldos.push_back({item.CodigoPai, item.Codigo, item.Descricao, credor});
        return saldos;
    }

    bool Propor() override
    {
        propostos = Saldos();
        // The entry goes against the balance: 150 in credit is proposed as a debit of 150, and -40
        // as a credit of 40.
        for (const VariantList &saldo : propostos) {
            const double credor = saldo[3].AsFloat();
            nClientDataSet.AppendRecord({saldo[0], saldo[1], saldo[2], credor > 0 ? ncDebito : ncCredito, std::abs(credor)});
        }
        return !propostos.empty();
    }

    void Gravar() override
    {
        const TnClientDataSet &item = nClientDataSet;
        nFprEntidadeZeramento::TnZeramentoGer zeramento(Escritorio(), Param("pData").AsDate());
        nClientDataSet.ForEach([&] {
            zeramento.AddItem(item["CODIGOCENTROCUSTO"].AsInteger(), item["CODIGOCONTA"].AsInteger(),
                              TNaturezaCusto(item["NATUREZA"].AsInteger()), item["VALOR"].AsFloat());
        });
        TnTransacao transacao;
        // The lock comes before the second reading, so that the comparison still holds when the
        // entries are saved. The lists must agree in order, values and even account names;
        // otherwise the exception leaves the transaction without a commit.
        TravarEscritorio(Escritorio());
        if (Saldos() != propostos)
            throw Exception("Os saldos mudaram desde que foram mostrados. Execute de novo.");
        const int gravados = zeramento.SalvarLancamentosZeramento();
        transacao.Commit();
        Descartar();
        Msg(ntMsgConfirmacao, QString("Saldos zerados: %1.").arg(gravados));
    }

private:
    // The balances as Propor showed them, kept for Gravar to compare.
    std::vector<VariantList> propostos;
};
N_CLASSE(TnFprDPZerarSaldos);

}
