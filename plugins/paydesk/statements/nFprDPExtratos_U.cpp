/*
 * Fills two statements row by row with a balance carried along: one for customers or suppliers,
 * one for the cash flow. Each Listar is called by the inherited Executar, puts the parameters into
 * an entity, has it load its datasets and appends a record to the grid's dataset for each line
 * read. The balances live in local variables, so what a row shows depends on the rows read before
 * it.
 */
#include "nFprDPResultado_U.h"
#include "nFprEntidadeExtrato.h"
#include "nFprEntidadeFluxoCaixa.h"
#include "nPeriodoDigitado.h"
#include "nUtil.h"
#include <set>

using namespace nFprEntidadeExtrato;
using namespace nFprEntidadeFluxoCaixa;
using nFprDPResultado_U::TnFprDPResultado;

namespace nFprDPExtratos_U {

/// The balance is what the customer owes, or what is owed to the supplier.
class TnFprDPExtrato : public TnFprDPResultado {
protected:
    QStringList ListaAvisos() const override
    {
        return {"Mostra as Contas a Receber e a Pagar. Aluguéis, vendas e notas de obras estão no Fluxo de Caixa."};
    }

    void Listar() override
    {
        if (Param("pTipo").AsInteger() == nFprTipos::ttReceber)
            Listar(&TnExtratoCliente::CodigoCliente, "Cliente", "D");
        else
            Listar(&TnExtratoFornecedor::CodigoFornecedor, "Fornecedor", "C");
    }

private:
    // Serves both sides: pessoas points to the member that takes the persons' codes, and grupo
    // completes the field names, "Cliente" giving CodigoCliente and NomeCliente. Entries on
    // ladoDosTitulos raise the balance and the others lower it.
    template <class Extrato> void Listar(QString Extrato::*pessoas, const QString &grupo, const QString &ladoDosTitulos)
    {
        Extrato extrato;
        LerPeriodo(extrato);
        extrato.CodigoEscrit = Param("pCodigoEscrit").AsString();
        extrato.*pessoas = Param("pCodigoPessoaFin").AsString();
        extrato.CarregarItens();
        const TnClientDataSet &e = extrato.CdsExtrato;
        // One balance for each person, starting at 0 when the person first appears. A title of
        // 1000 and then a receipt of 100 show 1000 and 900.
        std::map<int64_t, double> saldos;
        extrato.CdsExtrato.ForEach([&] {
            double &saldo = saldos[e["Codigo" + grupo].AsInteger()];
            saldo += e["Valor"].AsFloat() * (e["CredDeb"].AsString() == ladoDosTitulos ? 1 : -1);
            nClientDataSet.AppendRecord({e["Nome" + grupo].Value(), e["Data"].Value(), e["Historico"].Value(), e["Documento"].Value(),
                                         e["Valor"].Value(), e["CredDeb"].Value(), saldo});
        });
    }
};
N_CLASSE(TnFprDPExtrato);

class TnFprDPFluxoCaixa : public TnFprDPResultado {
protected:
    /// Unlike other lists it looks ahead.
    void DataModuleCreate() override
    {
        TnFprDPResultado::DataModuleCreate();
        TnPeriodoDigitado::Usar(Campo("pDataInicial"), [this] { return TnPeriodoDigitado::PertoDe(Param("pDataInicial").AsDate()); });
    }
    void Listar() override
    {
        TnItensFluxoCaixa fluxo;
        TnDadosContasCorrentes contas;
        LerPeriodo(fluxo);
        contas.DataInicial = fluxo.DataInicial;
        contas.CodigoEscrit = fluxo.CodigoEscrit = Param("pCodigoEscrit").AsInteger();
        contas.CodigoConta = fluxo.CodigoConta = Param("pCodigoConta").AsString();
        contas.OrigemLcto = fluxo.OrigemLcto = Param("pOrigemLcto").AsString();
        fluxo.TipoRctoPgtoExibir = nFprTipos::exLctoEmAbertoEBaixado;
        fluxo.DetalharCliFor = Param("pDetalhar").AsBoolean();
        fluxo.CarregarItens();
        fluxo.CarregarSaldoAnterior();
        contas.CarregarItensCC();

        double limite = 0;
        // Several accounts of the chart may lead to one bank account, whose limit counts once: 800
        // behind two accounts stays 800, and another bank account with 50 makes 850.
        std::set<std::pair<int64_t, int64_t>> somadas;
        const TnClientDataSet &c = contas.CdsDadosCC;
        contas.CdsDadosCC.ForEach([&] {
            if (somadas.emplace(c["CODIGOPESSOACONTA"].AsInteger(), c["CODIGOCONTABANC"].AsInteger()).second)
                limite += c["LIMITE"].AsFloat();
        });
        double saldo = fluxo.CdsSaldoAnterior["SOMA"].AsFloat();
        // Dated the day before the period, this row shows the balance from which the others go on.
        nClientDataSet.AppendRecord({fluxo.DataInicial - 1, "Saldo Anterior", {}, {}, {}, {}, saldo, saldo + limite});
        TnClientDataSet &l = fluxo.DetalharCliFor ? fluxo.CdsDadosDet : fluxo.CdsDados;
        // An amount of 0 gives an empty cell.
        const auto valor = [&](const char *campo) { return l[campo].AsFloat() != 0 ? l[campo].Value() : Variant(); };
        l.ForEach([&] {
            // What is open counts like what is settled: 103 received and 333.33 still to come take
            // the balance from 0 to 436.33.
            saldo += l["Receber"].AsFloat() + l["Recebido"].AsFloat() - l["Pagar"].AsFloat() - l["Pago"].AsFloat();
            QString descricao =
                fluxo.DetalharCliFor ? l["Nome"].AsString() + TemDados(" - ", l["DescrHistCtb"].AsString()) : l["Descricao"].AsString();
            if (descricao.isEmpty()) // the money of rents and works names nobody
                descricao = "Recebimento/Pagamento";
            nClientDataSet.AppendRecord(
                {l["Data"].Value(), descricao, valor("Receber"), valor("Recebido"), valor("Pagar"), valor("Pago"), saldo, saldo + limite});
        });
    }
};
N_CLASSE(TnFprDPFluxoCaixa);

}
