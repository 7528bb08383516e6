/*
 * Pays open instalments of entry invoices and cancels such payments. In both processes Propor
 * lists the candidates, the user marks rows, and Gravar turns each marked row into a title with
 * Anotar. Inside a transaction it then locks the instalment with Travar and compares the database
 * with what was listed, and Alterada stops the run on a difference. Only after that does the
 * integration work on the whole list, followed by the commit, and Concluir clears the grid, passes
 * on the messages and refreshes the instalment and payment modules.
 */
#include "nDPRevisao_U.h"
#include "nIncEntidadeIntegracao.h"
#include "nIncSFuncoes_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "zIriSFuncoes_U.h"

using nFprEntidadeTitulo::TnTitulosFinanceiro;
using nIncEntidadeIntegracao::TnIntegracaoIncFpr;
using nIncEntidadeTitulo::TnIncListaTitulos;

namespace nIncDPPagamentos_U {

namespace {

const QString DaParcela = "P.CODIGOESCRIT = :ESCRIT and P.CODIGONOTAENT = :NOTA and P.CODIGONOTAENTPARCELA = :PARCELA";
// Invoice 0 stands for all invoices of the office. The text ends inside its where clause, so
// callers go on with "and", and it expects the main table under the alias P.
const QString ComNota = " join NOTAENTRADA N on N.CODIGOESCRIT = P.CODIGOESCRIT and N.CODIGONOTAENT = P.CODIGONOTAENT "
                        "left join PESSOAFINANCEIRO F on F.CODIGOPESSOAFIN = N.CODIGOPESSOAFIN "
                        "where P.CODIGOESCRIT = :ESCRIT and (P.CODIGONOTAENT = :NOTA or :NOTA = 0)";
// The left join keeps write-offs that have no row in FPRACERTOCXNE; their CODIGOACERTO is null.
const QString Baixas =
    "NOTAENTRADAPARCELABAIXA P left join FPRACERTOCXNE X on X.CODIGOESCRIT = P.CODIGOESCRIT and X.CODIGONOTAENT = P.CODIGONOTAENT "
    "and X.CODIGONOTAENTPARCELA = P.CODIGONOTAENTPARCELA and X.CODIGONOTAENTPARCELABAIXA = P.CODIGONOTAENTPARCELABAIXA";

/// The marked rows become the titles of one run of the integration, which stores all or nothing.
class TnMarcarParcelas : public nDPRevisao_U::TnDPRevisao {
protected:
    using TnDPRevisao::TnDPRevisao;

    int64_t Nota() const { return Param("pCodigoNotaEnt").AsInteger(); }

    // Fills what paying and cancelling have in common from the current row. The reference it
    // returns lets the caller add its own fields to the title already in the list.
    TnTitulosFinanceiro &Anotar(TnIncListaTitulos &lista) const
    {
        const TnClientDataSet &linha = nClientDataSet;
        TnTitulosFinanceiro &titulo = lista.AddTitulo();
        lista.CodigoEscrit = titulo.CodigoEscrit = Escritorio();
        titulo.Cabecalho = linha["CODIGONOTAENT"].AsInteger();
        titulo.Parcela = int(linha["CODIGONOTAENTPARCELA"].AsInteger());
        titulo.Documento = linha["NUMERONOTA"].AsString();
        titulo.NomePessoa = linha["NOME"].AsString();
        titulo.DataLcto = linha["DATABAIXA"].AsDateTime();
        titulo.Nominal = linha["VALORBAIXA"].AsFloat();
        titulo.Juro = linha["VALORJUROS"].AsFloat();
        titulo.Multa = linha["VALORMULTA"].AsFloat();
        titulo.Desconto = linha["VALORDESCONTO"].AsFloat();
        return titulo;
    }

    /// No other station pays the instalment until the transaction ends. Answers its balance.
    static double Travar(const TnTitulosFinanceiro &t)
    {
        // The lock lasts as long as the transaction, so one must be open before this is called.
        // The balance it reads can't be changed by others until then.
        return ExecutarSQL("select SALDOPAGAR from NOTAENTRADAPARCELA P where " + DaParcela + " with lock",
                           {t.CodigoEscrit, t.Cabecalho, t.Parcela})
            ->Fields(0)
            .AsFloat();
    }
    [[noreturn]] static void Alterada(const TnTitulosFinanceiro &t)
    {
        throw Exception(QString("A nota %1 foi alterada depois de listada. Execute de novo.").arg(t.Documento));
    }

    void Concluir(const TnIntegracaoIncFpr &integracao)
    {
        Descartar();
        for (const auto &mensagem : integracao.ListaMensagens)
            Msg(mensagem.Tipo, mensagem.Mensagem);
        for (const char *classe : {"TnIncDMNotaEntradaParcela", "TnIncDMNotaEntradaParcelaBaixa"})
            AtualizarDM(classe);
    }
};

}

class TnIncDPPagarParcelas : public TnMarcarParcelas {
public:
    TnIncDPPagarParcelas() : TnMarcarParcelas("Parcelas") {}

protected:
    void DataModuleCreate() override
    {
        TnMarcarParcelas::DataModuleCreate();
        Param("pData") = PegarDataServidor(true);
    }

    bool Propor() override
    {
        nIncSFuncoes_U::ValidarIncPodeIntegrarFinanceiro();
        zIriSFuncoes_U::ValidarContaAnalitica(Param("pCodigoConta").AsInteger());
        // Without a due date the open end date is used, so no instalment is left out for being due
        // too late.
        const TDateTime ate = Param("pVencimento").AsDate();
        const auto abertas = ExecutarSQL("select P.*, N.NUMERONOTA, N.CODIGOCONTA, F.NOME from NOTAENTRADAPARCELA P" + ComNota
                                             + " and P.SALDOPAGAR > 0 and P.DATAVENCIMENTOPARC <= :ATE order by P.DATAVENCIMENTOPARC, 2, 3",
                                         {Escritorio(), Nota(), ate ? ate : DataFinalAberta()});
        // Proposes the full balance; the user may lower VALORBAIXA to pay a part.
        abertas->ForEach(
            [&] { ProporLinha({{"DATABAIXA", Param("pData").AsDate()}, {"VALORBAIXA", (*abertas)["SALDOPAGAR"].AsFloat()}}, &*abertas); });
        return !abertas->IsEmpty();
    }

    void Gravar() override
    {
        TnIncListaTitulos lista;
        ParaCadaMarcada([&] {
            TnTitulosFinanceiro &t = Anotar(lista);
            t.CodigoConta = nClientDataSet["CODIGOCONTA"].AsInteger();
            t.Saldo = nClientDataSet["SALDOPAGAR"].AsFloat();
            // The discount may take up to the whole payment, but no more: paying 60.00 of a
            // balance of 100.00 with 2.00 interest and 1.00 fine allows a discount of up to 63.00.
            if (t.Nominal <= 0 || t.Nominal > t.Saldo || t.Desconto > t.Nominal + t.Juro + t.Multa)
                throw Exception(QString("Confira o valor e o desconto da parcela %1 da nota %2.").arg(t.Parcela).arg(t.Documento));
        });
        // Puts the titles in order of payment date; those of the same day keep the order of the
        // grid.
        std::ranges::stable_sort(lista.ListaTitulos, {}, [](const auto &titulo) { return titulo->DataLcto; });
        TnIntegracaoIncFpr integracao;
        integracao.CodigoEscrit = Escritorio();
        integracao.ListaTitulos = &lista;
        integracao.CodigoContaContraP = {Param("pCodigoConta").AsInteger()};
        // Runs before the transaction opens, so no instalment is locked while it lasts.
        integracao.Exigir(&TnIntegracaoIncFpr::PedirCheques);

        TnTransacao transacao;
        // Travar comes first in the condition, so the balance is compared under the lock. A
        // balance or an account that differs from the listed one means that somebody paid or
        // edited since, and the whole run stops.
        for (const auto &titulo : lista.ListaTitulos)
            if (Travar(*titulo) != titulo->Saldo
                || PegarValorCampo("NOTAENTRADA", "CODIGOCONTA", "CODIGOESCRIT = :ESCRIT and CODIGONOTAENT = :NOTA",
                                   {titulo->CodigoEscrit, titulo->Cabecalho})
                        .AsInteger()
                    != titulo->CodigoConta)
                Alterada(*titulo);
        integracao.Exigir(&TnIntegracaoIncFpr::GerarIntegracao);
        transacao.Commit();
        Concluir(integracao);
    }
};
N_CLASSE(TnIncDPPagarParcelas);

class TnIncDPCancelarPagamentos : public TnMarcarParcelas {
public:
    TnIncDPCancelarPagamentos() : TnMarcarParcelas("Pagamentos") {}

protected:
    void DataModuleCreate() override
    {
        TnMarcarParcelas::DataModuleCreate();
        Param("pDataInicial") = Param("pDataFinal") = PegarDataServidor(true);
    }

    bool Propor() override
    {
        const auto baixas = ExecutarSQL("select P.*, X.CODIGOACERTO, N.NUMERONOTA, F.NOME from " + Baixas + ComNota
                                            + " and P.DATABAIXA between :DE and :ATE order by P.DATABAIXA, 2, 3, 4",
                                        {Escritorio(), Nota(), Param("pDataInicial").AsDate(), Param("pDataFinal").AsDate()});
        baixas->ForEach([&] { ProporLinha({}, &*baixas); });
        return !baixas->IsEmpty();
    }

    void Gravar() override
    {
        TnIncListaTitulos lista;
        // Opened before the loop, because each marked row takes its lock there and must hold it
        // until the commit.
        TnTransacao transacao;
        ParaCadaMarcada([&] {
            TnTitulosFinanceiro &t = Anotar(lista);
            t.CodigoTituloBaixa = nClientDataSet["CODIGONOTAENTPARCELABAIXA"].AsInteger();
            t.CodigoTransacao = nClientDataSet["CODIGOACERTO"].AsInteger();
            // Called for its lock and not for the balance: the search that follows must see a
            // write-off that nobody else can change meanwhile. That search also compares the
            // transaction and the value, with a missing transaction read as 0 on both sides.
            Travar(t);
            // The number of a cancelled write-off is given again.
            if (!PegarTemRegistro(
                    Baixas,
                    DaParcela
                        + " and P.CODIGONOTAENTPARCELABAIXA = :BAIXA and coalesce(X.CODIGOACERTO, 0) = :ACERTO and P.VALORBAIXA = :VALOR",
                    {t.CodigoEscrit, t.Cabecalho, t.Parcela, t.CodigoTituloBaixa, t.CodigoTransacao, t.Nominal}))
                Alterada(t);
        });
        // Reached only when all marked rows were found unchanged.
        lista.CancelarTitulos();
        TnIntegracaoIncFpr integracao;
        integracao.CodigoEscrit = Escritorio();
        integracao.ListaTitulos = &lista;
        integracao.Exigir(&TnIntegracaoIncFpr::ReverterIntegracao);
        transacao.Commit();
        Msg(ntMsgConfirmacao, QString("Pagamentos cancelados: %1.").arg(lista.ListaTitulos.size()));
        Concluir(integracao);
    }
};
N_CLASSE(TnIncDPCancelarPagamentos);

}
