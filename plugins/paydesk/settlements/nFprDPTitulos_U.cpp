/*
 * Settles, takes back, renegotiates and un-renegotiates an office's titles in four processes of
 * one shape: Propor fills the grid, the user marks rows, and Gravar works on the marked ones
 * inside a TnTransacao. The two that start from open titles share TnTitulosEmAberto, which works
 * out fine, interest and total as fields change, and whose Conferir compares the marked rows with
 * a fresh reading under a lock. A refusal is thrown before Commit. Descartar, AtualizarDocumentos
 * and the closing message come only after it.
 */
#include "nDPRevisao_U.h"
#include "nDialogos.h"
#include "nFinIntegracaoTitulos.h"
#include "nFprEntidadeCalculoInadimplencia.h"
#include "nFprEntidadeNegociacao.h"
#include "nLocServicoCalcularRecibo.h"
#include "nTransacao.h"
#include "nTravarEscritorio.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "zIriSFuncoes_U.h"
#include <set>

using namespace nFinIntegracaoTitulos;
using namespace nFprEntidadeNegociacao;
using namespace nFprTipos;
using nDPRevisao_U::TnDPRevisao;

namespace nFprDPTitulos_U {

namespace {

// Turns a failure told by CommitTransacao into an exception with each message on a line of its
// own. Messages alone don't mean a failure, since a success leaves one too.
void ExigirSucesso(const TnNegociacao &negociacao)
{
    QStringList linhas;
    for (const TMensagem &mensagem : negociacao.ListaMensagens)
        linhas << mensagem.Mensagem;
    if (!negociacao.CommitTransacao)
        throw Exception(linhas.join(u'\n'));
}

/// Its number isn't given again.
void ExigirAcerto(int64_t escritorio, int64_t acerto, const char *oQue)
{
    // The number comes from a grid that may be older than the table. The sentence around oQue
    // needs a feminine noun in the singular, such as "negociação".
    if (!PegarTemRegistro("FPRACERTO", "CODIGOESCRIT = :ESCRIT and CODIGOACERTO = :ACERTO", {escritorio, acerto}))
        throw Exception(QString("A %1 nº %2 já foi desfeita. Execute de novo.").arg(oQue).arg(acerto));
}

void AtualizarDocumentos()
{
    for (const char *classe : {"TnFprDMFprContaReceberCab", "TnFprDMFprContaPagarCab"})
        AtualizarDM(classe);
}

}

/// Open titles, with the fine and interest that they have come to on the day.
class TnTitulosEmAberto : public TnDPRevisao {
public:
    TnTitulosEmAberto() : TnDPRevisao("Títulos") {}

protected:
    /// The columns that the grid has of the same names, with ORIGEM, CABECALHO, TITULO, VENCIMENTO and SALDO.
    virtual std::unique_ptr<TnClientDataSet> LerAbertos() const = 0;
    virtual bool Recebe() const { return true; }
    /// Fine and interest, where a title has terms of its own.
    virtual void Acertar(double &, double &) const {}

    // Sets the recalculation going: a change of VALOR runs Calcular, while one of MULTA, JUROS or
    // DESCONTO only sums again. TOTAL gets no handler here, so the chain ends with it.
    void DataModuleCreate() override
    {
        TnDPRevisao::DataModuleCreate();
        Param("pData") = PegarDataServidor(true);
        nClientDataSet["VALOR"].OnChange = [this](TField &) { Calcular(); };
        for (const char *campo : {"MULTA", "JUROS", "DESCONTO"})
            nClientDataSet[campo].OnChange = [this](TField &) { Totalizar(); };
    }

    bool Propor() override
    {
        zIriSFuncoes_U::ValidarContaAnalitica(Param("pCodigoConta").AsInteger());
        for (const auto abertos = LerAbertos(); !abertos->Eof(); abertos->Next()) {
            TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
            SincronizeDataSetValues(*abertos, nClientDataSet);
            // Comes after the copy because it sets off Calcular, which reads VENCIMENTO and, for a
            // rent, ORIGEM and CABECALHO from the same row. The whole balance is proposed: a title
            // with 333.34 open starts with 333.34 in VALOR.
            nClientDataSet["VALOR"] = (*abertos)["SALDO"];
            edicao.Post();
        }
        return !nClientDataSet.IsEmpty();
    }

    /// No other station works on the office's titles until the transaction ends; the marked ones must be as they are shown.
    void Conferir()
    {
        // The lock goes before the reading, otherwise another station could pay a title between
        // the two and the comparison would pass on old figures.
        TravarEscritorio(Escritorio());
        const auto abertos = LerAbertos();
        ParaCadaMarcada([&] {
            // Where the grid mixes origins, document and title numbers can meet: receipt 6 and
            // receivable document 6 may both have a title 1. ORIGEM then has to be part of the
            // key.
            const QString chave = nClientDataSet.FindField("ORIGEM") ? "CABECALHO;TITULO;ORIGEM" : "CABECALHO;TITULO";
            VariantList valores;
            for (const QString &campo : SepararNomes(chave))
                valores.push_back(nClientDataSet[campo].AsVariant());
            const QString titulo = QString("O título %1 do documento %2").arg(Codigo("TITULO")).arg(Codigo("CABECALHO"));
            // Locate fails for a title that is no longer open. Otherwise it leaves abertos on the
            // title's row, which ComoMostrado needs, and a part payment made meanwhile shows as
            // another SALDO.
            if (!abertos->Locate(chave, valores) || !ComoMostrado(*abertos))
                throw Exception(titulo + " foi alterado por outra pessoa. Execute de novo.");
            // With 100 open, VALOR may be anything above 0 up to 100. TOTAL may come down to 0 but
            // not below, which bounds the discount by value, fine and interest together.
            if (Valor("VALOR") <= 0 || Valor("VALOR") > Valor("SALDO") || Valor("TOTAL") < 0)
                throw Exception(titulo + " deve ter um valor acima de zero e até o saldo, e um desconto que não passe dele.");
        });
    }

    double Valor(const char *campo) const { return nClientDataSet[campo].AsFloat(); }
    int64_t Codigo(const char *campo) const { return nClientDataSet[campo].AsInteger(); }
    TDateTime Dia() const { return Param("pData").AsDate(); }

private:
    /// Fine and interest follow from the day, and the entry from the account and the person.
    bool ComoMostrado(const TnClientDataSet &titulo) const
    {
        // A column that one of the two datasets lacks is passed over: the renegotiation query
        // reads neither account nor person, so balance and due date decide there. AsFloat lets
        // money, dates and codes go through one comparison.
        for (const char *nome : {"SALDO", "VENCIMENTO", "CODIGOCONTA", "CODIGOPESSOAFIN"})
            if (const TField *atual = titulo.FindField(nome), *mostrado = nClientDataSet.FindField(nome);
                atual && mostrado && atual->AsFloat() != mostrado->AsFloat())
                return false;
        return true;
    }
    // Works from VALOR and not from SALDO, so that a part payment bears only its own charges: 100
    // paid ten days late, at 2 % and 3 % a month, has a fine of 2 and interest of 1.
    void Calcular()
    {
        const int64_t indice = Param("pCodigoMoeda").AsInteger();
        const nFprEntidadeCalculoInadimplencia::TnCalculoInadimplencia mora(Recebe(), Dia(), indice, indice > 0 ? tcMoeda : tcJuroPadrao);
        const TDateTime vencimento = nClientDataSet["VENCIMENTO"].AsDateTime();
        double multa = mora.CalcularMulta(vencimento, Valor("VALOR"), Escritorio());
        double juros = mora.CalcularJuro(vencimento, Valor("VALOR"), Escritorio());
        // Goes before the two amounts reach the row, since an override may replace them with the
        // terms of the title's contract.
        Acertar(multa, juros);
        Acompanhar("MULTA", multa);
        Acompanhar("JUROS", std::max(0.0, juros));
        Totalizar();
    }
    void Totalizar() { nClientDataSet["TOTAL"] = Valor("VALOR") + Valor("MULTA") + Valor("JUROS") - Valor("DESCONTO"); }
};

// Settles open titles of one side, in full or in part, against the account in pCodigoConta.
class TnFprDPBaixarTitulos : public TnTitulosEmAberto {
protected:
    bool Recebe() const override { return Param("pTipo").AsInteger() == ttReceber; }

    std::unique_ptr<TnClientDataSet> LerAbertos() const override
    {
        const TDateTime ate = Param("pVencimento").AsDate();
        // One text serves both tables: on the receivable side %1 is RECEBER and %2 is REC, so
        // SALDO%2 becomes SALDOREC. The order is by due date (column 7), then document and title.
        // Without a limit, :ATE gets 31/12/9999.
        return ExecutarSQL(
            QString("select T.CODIGO%1CAB CABECALHO, T.CODIGO%1 TITULO, T.CODIGOPESSOAFIN, P.NOME, T.CODIGOCONTA, "
                    "coalesce(nullif(T.DOCUMENTO%2, ''), C.DESCRTIPODOCCAB) DOCUMENTO, T.DATAVENCIMENTO%2 VENCIMENTO, T.SALDO%2 SALDO "
                    "from FPRCONTA%1 T left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = T.CODIGOPESSOAFIN "
                    "left join FPRCONTA%1CAB C on C.CODIGOESCRIT = T.CODIGOESCRIT and C.CODIGO%1CAB = T.CODIGO%1CAB "
                    "where T.CODIGOESCRIT = :ESCRIT and T.SITUACAO%2 in (1, 2) and T.SALDO%2 <> 0 and T.DATAVENCIMENTO%2 <= :ATE")
                    .arg(Recebe() ? "RECEBER" : "PAGAR", Recebe() ? "REC" : "PAG")
                + FiltroInclusion("T.CODIGOPESSOAFIN", Param("pCodigoPessoaFin").AsString()) + " order by 7, 1, 2",
            {Escritorio(), ate ? ate : EncodeDate(9999, 12, 31)});
    }

    // Conferir has to run inside the transaction and before the titles are gathered. If it or
    // ContaDe throws, Commit and Descartar are skipped, so the user can save again once the cause
    // is gone.
    void Gravar() override
    {
        TnTransacao transacao;
        Conferir();
        nFprEntidadeTitulo::TnListaTitulos lista;
        ParaCadaMarcada([&] { Preencher(lista.AddTitulo<TnTituloFin>()); });
        TnIntegracaoFinFpr integracao;
        // Only the address is handed over, so lista has to outlive GerarIntegracao. Its size is
        // also needed for the closing message.
        integracao.ListaTitulos = &lista;
        integracao.FinalidadeAcerto = Recebe() ? faReceber : faPagar;
        integracao.TipoAcerto = taTransacao;
        integracao.GerarIntegracao();
        transacao.Commit();
        Descartar();
        AtualizarDocumentos();
        Msg(ntMsgConfirmacao, QString("Títulos baixados: %1.").arg(lista.ListaTitulos.size()));
    }

private:
    void Preencher(TnTituloFin &titulo) const
    {
        titulo.CodigoEscrit = Escritorio();
        titulo.FCodigoCabecalho = nClientDataSet["CABECALHO"].AsString();
        titulo.FCodigoTitulo = Codigo("TITULO");
        titulo.Documento = titulo.FNumeroDcto = nClientDataSet["DOCUMENTO"].AsString();
        titulo.CodigoPessoaFin = Codigo("CODIGOPESSOAFIN");
        titulo.NomePessoa = nClientDataSet["NOME"].AsString();
        titulo.DataLcto = Dia();
        titulo.CodigoConta = Codigo("CODIGOCONTA");
        titulo.FCodigoContaContraPartida = Param("pCodigoConta").AsInteger();
        titulo.Valor = Valor("VALOR");
        titulo.Multa = Valor("MULTA");
        titulo.Juro = Valor("JUROS");
        titulo.Desconto = Valor("DESCONTO");
        titulo.FCodigoContaMulta = ContaDe("MULTA");
        titulo.FCodigoContaJuro = ContaDe("JUROS");
        titulo.FCodigoContaDesconto = ContaDe("DESCONTO");
    }

    // Puts the column's name together from charge and side: MULTA gives CONTAMULTACRED when
    // receiving and CONTAMULTADEB when paying. A missing account matters only if the row has that
    // charge, so a title without charges can be settled before the settings are filled in.
    int64_t ContaDe(const char *encargo) const
    {
        const int64_t conta = PegarValorCampo("FPRCFGFINANCEIRO", QString("CONTA") + encargo + (Recebe() ? "CRED" : "DEB"),
                                              "CODIGOESCRIT = :ESCRIT", {Escritorio()})
                                  .AsInteger();
        if (conta == 0 && Valor(encargo) > 0)
            throw EnLinkDM(QString("Falta a conta de %1 nas configurações das contas a receber e a pagar.").arg(QString(encargo).toLower()),
                           "TnFprDMFprCfgFinanceiro");
        return conta;
    }
};
N_CLASSE(TnFprDPBaixarTitulos);

/// Takes receipts and payments back, each with all that was settled in its transaction.
class TnFprDPEstornarTitulos : public TnDPRevisao {
public:
    TnFprDPEstornarTitulos() : TnDPRevisao("Baixas") {}

protected:
    void DataModuleCreate() override
    {
        TnDPRevisao::DataModuleCreate();
        Param("pDataInicial") = Param("pDataFinal") = PegarDataServidor(true);
    }

    bool Propor() override
    {
        // Half of the query, used once for each side. Each arg fills the lowest mark left, so the
        // type has to come before the table's name. The amount is value plus interest plus fine
        // less discount: 100 + 1 + 2 - 0 = 103.
        const QString lado =
            "select A.CODIGOACERTO, A.DATAACERTO, T.CODIGOPESSOAFIN, %1 TIPO, B.VALORBAIXA + coalesce(B.VALORJUROBAIXA, 0) "
            "+ coalesce(B.VALORMULTABAIXA, 0) - coalesce(B.VALORDESCBAIXA, 0) VALOR "
            "from FPRACERTO A join FPRCONTA%2BAIXA B on B.CODIGOESCRIT = A.CODIGOESCRIT and B.CODIGOACERTO = A.CODIGOACERTO "
            "join FPRCONTA%2 T on T.CODIGOESCRIT = B.CODIGOESCRIT and T.CODIGO%2CAB = B.CODIGO%2CAB and T.CODIGO%2 = B.CODIGO%2 "
            "where A.CODIGOESCRIT = :ESCRIT and A.TIPOACERTO = :TIPO and A.DATAACERTO between :DE and :ATE";
        // The inner rows don't carry the title's number, so a plain union would merge two titles
        // of one person with the same amount; union all keeps both. The person filter works before
        // the grouping, so count and sum cover the chosen persons only.
        const auto baixas =
            ExecutarSQL(QString("select B.CODIGOACERTO, B.DATAACERTO, B.TIPO, count(*) TITULOS, sum(B.VALOR) VALOR, "
                                "cast(substring(list(distinct P.NOME, ', ') from 1 for 1000) as varchar(1000)) NOME "
                                "from (%1 union all %2) B left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = B.CODIGOPESSOAFIN "
                                "where 1 = 1%3 group by 1, 2, 3 order by 1 desc")
                            .arg(lado.arg(ttReceber).arg("RECEBER"), lado.arg(ttPagar).arg("PAGAR"),
                                 FiltroInclusion("B.CODIGOPESSOAFIN", Param("pCodigoPessoaFin").AsString())),
                        {Escritorio(), taTransacao, Param("pDataInicial").AsDate(), Param("pDataFinal").AsDate()});
        for (; !baixas->Eof(); baixas->Next())
            ProporLinha({}, baixas.get());
        return !nClientDataSet.IsEmpty();
    }

    void Gravar() override
    {
        std::set<int64_t> estornadas; // what was received and paid in one has a row for each
        TnTransacao transacao;
        ParaCadaMarcada([&] {
            nFprEntidadeTransacao::TTransacao acerto;
            acerto.CodigoEscrit = Escritorio();
            acerto.CodigoTransacao = nClientDataSet["CODIGOACERTO"].AsInteger();
            // If settlement 1 is marked in both its rows, the first deletes it and the second
            // stops here. Without this, ExigirAcerto would find it gone and the whole run would be
            // refused.
            if (!estornadas.insert(acerto.CodigoTransacao).second)
                return;
            ExigirAcerto(acerto.CodigoEscrit, acerto.CodigoTransacao, "transação");
            acerto.Deletar();
            // Deletar tells of a failure by this flag, which has to become an exception for Commit
            // to be skipped.
            if (!acerto.OperacaoSucesso)
                throw Exception(acerto.MensagemErro());
        });
        transacao.Commit();
        Descartar();
        AtualizarDocumentos();
        Msg(ntMsgConfirmacao, QString("Baixas estornadas: %1.").arg(estornadas.size()));
    }
};
N_CLASSE(TnFprDPEstornarTitulos);

// Trades a person's open titles for new instalments: the marked rows go in as entries, and one
// transaction saves the exchange after the user agrees.
class TnFprDPNegociar : public TnTitulosEmAberto {
protected:
    /// The document of a rent is its receipt, which has no title until something of it is paid.
    std::unique_ptr<TnClientDataSet> LerAbertos() const override
    {
        // ORIGEM is 2 for receivable documents, 1 for rents and 3 for commissions on sales. The
        // two rent branches exclude each other: a receipt with titles comes title by title, and
        // not exists lets only one without them come whole, as title 0. A commission's balance is
        // its value less its payments, where coalesce makes no payment count as 0.
        return ExecutarSQL(R"(
            select 2 ORIGEM, CODIGORECEBERCAB CABECALHO, CODIGORECEBER TITULO, DATAVENCIMENTOREC VENCIMENTO, SALDOREC SALDO, 0 IMOVEL
            from FPRCONTARECEBER where CODIGOESCRIT = :ESCRIT and CODIGOPESSOAFIN = :PESSOA and SITUACAOREC in (1, 2)
            union all
            select 1, L.CODIGORECIBO, T.CODIGOTITULO, T.DTVENCTO, T.VLR, L.CODIGOIMOVEL
            from TITULOS T join RECIBOTITULOS L on L.CODIGOESCRIT = T.CODIGOESCRIT and L.CODIGOTITULO = T.CODIGOTITULO
            where T.CODIGOESCRIT = :ESCRIT and T.CODIGOPESSOAFIN = :PESSOA and T.SITUACAO = 0 and T.VLR > 0 and L.TIPOPESSOA = 2
            union all
            select 1, R.CODIGORECIBO, 0, R.DTVENCIMENTO, R.VLRALUGUEL, R.CODIGOIMOVEL
            from (select distinct CODIGOESCRIT, CODIGORECIBO from RECIBOEVENTO where CODIGOPESSOAFIN = :PESSOA and TIPOPESSOA = 2) E
                join RECIBO R on R.CODIGOESCRIT = E.CODIGOESCRIT and R.CODIGORECIBO = E.CODIGORECIBO
            where E.CODIGOESCRIT = :ESCRIT and R.VLRALUGUEL > 0
                and not exists (select 1 from RECIBOTITULOS L
                                where L.CODIGOESCRIT = R.CODIGOESCRIT and L.CODIGORECIBO = R.CODIGORECIBO and L.TIPOPESSOA = 2)
            union all
            select 3, T.CODIGOVENDA, T.CODIGOCOMISSAOREC, T.DATAVENCIMENTO,
                T.VALOR - coalesce((select sum(B.VALORBAIXA) from VENDACOMISSAORECEBERBAIXA B where B.CODIGOESCRIT = T.CODIGOESCRIT
                                        and B.CODIGOVENDA = T.CODIGOVENDA and B.CODIGOCOMISSAOREC = T.CODIGOCOMISSAOREC), 0), 0
            from VENDACOMISSAORECEBER T join VENDACOMISSAORECEBERCAB C on C.CODIGOESCRIT = T.CODIGOESCRIT and C.CODIGOVENDA = T.CODIGOVENDA
            where T.CODIGOESCRIT = :ESCRIT and C.CODIGOPESSOAFIN = :PESSOA and T.SITUACAODOC in (1, 2)
            order by 4, 1, 2, 3)",
                           {Escritorio(), Param("pCodigoPessoaFin").AsInteger()});
    }

    /// A rent has the fine of its contract and, unless an index was chosen, its interest.
    void Acertar(double &multa, double &juros) const override
    {
        if (Codigo("ORIGEM") != otRecibo)
            return;
        // The values come in the order of the names: lido[0] is the rent, lido[1] the rent with
        // its fine and lido[2] the date that goes with the fine.
        const Variant lido = PegarValorCampo("RECIBO", "VLRALUGUEL, VLRMULTA, DTVENCMULT",
                                             "CODIGOESCRIT = :ESCRIT and CODIGORECIBO = :RECIBO", {Escritorio(), Codigo("CABECALHO")});
        nLocEntidadeRecibo::TReciboABaixar recibo{.TipoPessoa = zIriTipos::gpInquilino,
                                                  .CodigoEscrit = Escritorio(),
                                                  .CodigoRecibo = Codigo("CABECALHO"),
                                                  .DataVencNominal = nClientDataSet["VENCIMENTO"].AsDateTime(),
                                                  .DataVencMulta = lido[2].AsDateTime(),
                                                  .ValorNominal = lido[0].AsFloat(),
                                                  .ValorcomMulta = lido[1].AsFloat()};
        nLocServicoCalcularRecibo::TServicoCalcularRecibo::CalcularRecibo(recibo, Dia(), 0);
        // Baixa holds the charges of the whole receipt, and the row may be only a part of it. With
        // 400 of a rent of 1000 the part is 0.4, so a fine of 100 becomes 40 and interest of 10
        // becomes 4.
        const double parte = Dividir(Valor("VALOR"), recibo.ValorNominal);
        multa = std::max(0.0, RoundValor(recibo.Baixa.Multa * parte));
        // With an index chosen, juros stays as Calcular got it from that index.
        if (Param("pCodigoMoeda").AsInteger() == 0)
            juros = RoundValor(recibo.Baixa.Juros * parte);
    }

    // The proposal is worked out and put to the user before the transaction opens, so no lock on
    // the office is held while the question waits.
    void Gravar() override
    {
        TnNegociacao n;
        n.CodigoEscrit = Escritorio();
        n.CODIGOPESSOAFIN = Param("pCodigoPessoaFin").AsInteger();
        n.CodigoConta = Param("pCodigoConta").AsInteger();
        n.CodigoHistorico = Param("pCodigoHist").AsInteger(-1);
        n.COMPLEMENTO = Param("pComplemento").AsString();
        n.DataAcerto = Dia();
        n.PrimeiroVencimento = Param("pVencimento").AsDate();
        n.Parcelas = int(Param("pParcelas").AsInteger());
        n.Prazo = int(Param("pDias").AsInteger());
        // A number of days spaces the instalments by days. With none, the day of the month is
        // kept, as in 01/03 and 01/04.
        n.TipoVencimento = n.Prazo > 0 ? tdDataVariavel : tdDataFixa;
        n.TaxaJuros = Param("pTaxaJuros").AsFloat();
        n.Tarifa = Param("pTarifa").AsFloat();
        n.ConfigBoleto = Param("pConfigBoleto").AsInteger();
        ParaCadaMarcada([&] { Preencher(n.AddEntrada({})); });
        n.GerarParcelamento();
        // Without instalments there is no first one to quote, so the question is passed over and
        // ExigirSucesso judges what Salvar made of it. Any answer but "Sim", which is 0, ends here
        // with nothing saved.
        if (!n.ListaTitulosSaida.empty()
            && nMessageDlg(QString("Trocar %1 em aberto por %2 parcela(s), a primeira de %3, no total de %4?")
                                   .arg(Dinheiro(n.TotalEntrada()), QString::number(n.Parcelas),
                                        Dinheiro(n.ListaTitulosSaida[0].ValorTotal), Dinheiro(n.TotalSaida()))
                               + (n.Tarifa > 0 ? " A tarifa fica só anotada: não entra no valor das parcelas nem dos boletos." : ""),
                           mtConfirmation, {"Sim", "Não"})
                != 0)
            return;

        TnTransacao transacao;
        // Comes after the answer, since titles may have changed while the question was open.
        Conferir();
        n.Salvar();
        ExigirSucesso(n);
        transacao.Commit();
        Descartar();
        AtualizarDocumentos();
        for (const TnNegociacaoTitulos &t : n.ListaTitulosSaida)
            Mostrar(t);
        nClientDataSet.First();
        Msg(ntMsgConfirmacao, n.ListaMensagens.back().Mensagem);
    }

private:
    void Preencher(TnNegociacaoTitulos &titulo) const
    {
        // The numbers that LerAbertos gives as ORIGEM must be those of TnOrigemTitulo, or a title
        // would be taken for one of another origin. For a rent CABECALHO is the receipt's number
        // and goes to CodigoRecibo.
        titulo.OrigemLcto = TnOrigemTitulo(Codigo("ORIGEM"));
        titulo.CodigoEscrit = Escritorio();
        titulo.CODIGOPESSOAFIN = Param("pCodigoPessoaFin").AsInteger();
        (titulo.OrigemLcto == otRecibo ? titulo.CodigoRecibo : titulo.CodigoCabecalho) = Codigo("CABECALHO");
        titulo.CodigoTitulo = Codigo("TITULO");
        titulo.CodigoImovel = nClientDataSet["IMOVEL"].AsString();
        titulo.DataLcto = Dia();
        titulo.DataVencto = nClientDataSet["VENCIMENTO"].AsDateTime();
        titulo.ValorNominal = Valor("SALDO");
        titulo.Multa = Valor("MULTA");
        titulo.ValorJuros = Valor("JUROS");
        titulo.Desconto = Valor("DESCONTO");
        titulo.ValorTotal = Valor("TOTAL");
    }

    void Mostrar(const TnNegociacaoTitulos &t)
    {
        // The order counts. VALOR sets off Calcular, which needs ORIGEM, CABECALHO and VENCIMENTO
        // in place, and the instalment's own fine, interest and discount have to come later to
        // replace what it proposed. TOTAL isn't listed because Totalizar fills it.
        const std::pair<const char *, Variant> valores[] = {
            {"ORIGEM", t.OrigemLcto},     {"CABECALHO", t.CodigoCabecalho}, {"TITULO", t.CodigoTitulo},
            {"VENCIMENTO", t.DataVencto}, {"SALDO", t.ValorNominal},        {"VALOR", t.ValorNominal},
            {"MULTA", t.Multa},           {"JUROS", t.ValorJuros},          {"DESCONTO", t.Desconto}};
        TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
        for (const auto &[campo, valor] : valores)
            nClientDataSet[campo] = valor;
        edicao.Post();
    }
};
N_CLASSE(TnFprDPNegociar);

// Takes renegotiations back by their settlement number. The marked ones share a transaction, so if
// one is refused none is committed.
class TnFprDPDesfazerNegociacao : public TnDPRevisao {
public:
    TnFprDPDesfazerNegociacao() : TnDPRevisao("Negociações") {}

protected:
    /// The latest first, since it may have consumed the instalments of an earlier one.
    bool Propor() override
    {
        const auto negociacoes = ExecutarSQL(
            "select N.CODIGOACERTO, A.DATAACERTO, P.NOME, N.CODIGORECEBERCAB, N.PARCELAS, N.VALORNEGOCIACAO from FPRACERTONEGOCIACAO N "
            "join FPRACERTO A on A.CODIGOESCRIT = N.CODIGOESCRIT and A.CODIGOACERTO = N.CODIGOACERTO "
            "left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = N.CODIGOPESSOAFIN where N.CODIGOESCRIT = :ESCRIT"
                + FiltroInclusion("N.CODIGOPESSOAFIN", Param("pCodigoPessoaFin").AsString()) + " order by 1 desc",
            {Escritorio()});
        CopyDataCDS(*negociacoes, nClientDataSet);
        return !negociacoes->IsEmpty();
    }

    void Gravar() override
    {
        QStringList removidas;
        TnTransacao transacao;
        ParaCadaMarcada([&] {
            TnNegociacao negociacao;
            negociacao.CodigoEscrit = Escritorio();
            negociacao.CODIGOACERTO = nClientDataSet["CODIGOACERTO"].AsInteger();
            ExigirAcerto(Escritorio(), negociacao.CODIGOACERTO, "negociação");
            negociacao.Carregar();
            negociacao.Excluir();
            ExigirSucesso(negociacao);
            // Kept here because negociacao ends with its row, and shown only once Commit is
            // through.
            removidas << negociacao.ListaMensagens.back().Mensagem;
        });
        transacao.Commit();
        Descartar();
        AtualizarDocumentos();
        Msg(ntMsgConfirmacao, removidas.join(u'\n'));
    }
};
N_CLASSE(TnFprDPDesfazerNegociacao);

}
