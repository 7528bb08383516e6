/*
 * Replaces marked payment plans of one sale with a single new plan for their open amount, and can
 * take the latest such replacement back. Listing sums the open instalments of each plan. Saving
 * locks the sale, sums again to detect changes, runs its checks, and only then moves instalments
 * and owners' parts from open to negotiated, inserts the new plan and stamps the replaced ones
 * with a shared negotiation number. Undoing reads the highest number of the sale, finds its plans
 * by it, deletes the new plan and reopens the old instalments. Both directions share the same
 * summing and status-changing methods, which select by status, so sums must be read before
 * statuses change.
 */
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenDPRevisao_U.h"
#include "nVenSFuncoes_U.h"

using namespace nFprTipos;
using namespace nVenSFuncoes_U;
using namespace nVenTipos;

namespace nVenDPRenegociar_U {

/// Puts one new payment plan in the place of others, for what is open of them. What was received stays where it is.
class TnVenDPRenegociar : public nVenDPRevisao_U::TnVenDPRevisao {
public:
    TnVenDPRenegociar() : TnVenDPRevisao("Planos em Aberto") {}

    // The F8 button runs the undo straight from the sale parameter; it uses neither the listed
    // lines nor their marks.
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnVenDPRevisao::DepoisConfigurar(form);
        form.CriarToolButton("Desfazer Renegociação", "Desfazer a última renegociação da venda", "F8", [this] { Desfazer(); });
    }

private:
    // Filled by position in Somar, so the order of the fields must match the order of the values
    // returned there.
    struct TnAbertas {
        int64_t Parcelas = 0;
        double Divida = 0;                ///< without the interest that the new instalments bear instead
        double Juros = 0;                 ///< of all of them
        double Cobrado = 0, Reajuste = 0; ///< with it, and what the adjustment adds to that
        // The earliest due date among the instalments summed; before today it means that some are
        // overdue.
        TDateTime Proxima;
    };

    /// Instalments PA.
    static QString DoGrupo(const QString &grupo)
    {
        // The columns carry the alias PA, so this fits only statements that name
        // VENDAPARCELARECEBER so. The text starts with "and" and is appended to an existing
        // condition; the parentheses keep the filter one term of it.
        return " and (" + MontarFiltroTipoParcelaSeqParcelaNegociado("PA.TIPOPROCESSO", "PA.SEQPARCELA", grupo) + ")";
    }
    /// Payment plans.
    static QString DosPlanos(const QString &grupos)
    {
        // Same filter on unaliased columns, for statements on VENDAPARCELARECEBERCABGERAR alone.
        return " and (" + MontarFiltroTipoParcelaSeqParcelaNegociado("TIPOPARCELA", "SEQPARCELA", grupos) + ")";
    }

    /// The first new instalment bears the interest of the month, or of the plan's days, before it. What older ones bear is owed already.
    TnAbertas Somar(const QString &grupos, TSituacaoDoc situacao) const
    {
        // True when a whole period fits between the instalment's due date and the first new one.
        // With monthly terms, an instalment due on 10 March counts its interest if the new plan
        // starts on 10 April, but not if it starts on 9 April. Plans with variable days use their
        // own number of days, unless that is zero.
        const QString vencida = QString("iif(GE.TIPOVENCIMENTOPARC = %1 and GE.PRAZOENTREPARCELA > 0, "
                                        "PA.DATAVENCIMENTO + GE.PRAZOENTREPARCELA, dateadd(month, 1, PA.DATAVENCIMENTO)) <= %2")
                                    .arg(vpDiaVariavel)
                                    .arg(ValorParaSQL(Param("pPrimeiroVencimento").AsDate(), ftDate));
        // An aggregate without group by returns one row even when nothing matches, with a count of
        // 0 and null sums; callers that need instalments test the count. The three texts go into
        // one arg call, so that none of them is searched for placeholders again.
        const Variant lido = PegarValorCampo(
            ParcelasComPlano,
            QString("count(*), sum(%1 + iif(%2, %3, 0)), sum(%3), sum(PA.VALOR), sum(PA.VALORACRESCIMOCONTRATUAL), min(PA.DATAVENCIMENTO)")
                .arg(AbateDoPlano, vencida, JurosDaParcela),
            "PA.CODIGOESCRIT = :ESCRIT and PA.CODIGOVENDA = :VENDA and PA.SITUACAO = :SITUACAO" + DoGrupo(grupos),
            {Escritorio(), Venda(), situacao});
        return {lido[0].AsInteger(), RoundValor(lido[1].AsFloat()), lido[2].AsFloat(), lido[3].AsFloat(),
                lido[4].AsFloat(),   lido[5].AsDateTime()};
    }

    bool Propor() override
    {
        // Each item ends in "=" and the group key. Splitting at the last "=" keeps a description
        // that has such signs itself: "A=B=1_2" gives the plan "A=B" and the group "1_2".
        for (const QString &linha :
             PegarTipoESeqParcelaVendaPodeNegociar(Escritorio(), Venda(), {}, {}, false).split(';', Qt::SkipEmptyParts)) {
            const QString grupo = linha.section('=', -1);
            // Plans with nothing open are left out. The debt and the adjustment put in the line
            // are what Gravar compares with later.
            if (const TnAbertas abertas = Somar(grupo, sdAberto); abertas.Parcelas > 0)
                ProporLinha({{"GRUPO", grupo},
                             {"PLANO", linha.section('=', 0, -2)},
                             {"PARCELAS", abertas.Parcelas},
                             {"VENCIMENTO", abertas.Proxima},
                             {"VALOR", abertas.Divida},
                             {"REAJUSTE", abertas.Reajuste}});
        }
        return !nClientDataSet.IsEmpty();
    }

    void Gravar() override
    {
        QStringList grupos;
        TnTransacao transacao;
        // The lock comes before the sums are read again; taken later, another station could still
        // change instalments between the comparison and the updates.
        TravarVenda(Venda());
        ParaCadaMarcada([&] {
            const QString grupo = nClientDataSet["GRUPO"].AsString();
            const TnAbertas abertas = Somar(grupo, sdAberto);
            // Compared in rounded money, since the sums are floating point. A plan listed with
            // 1500.00 that now has 1400.00 open differs by 100.00 and stops the whole save, before
            // anything is written.
            if (RoundValor(abertas.Divida - Valor("VALOR")) != 0 || RoundValor(abertas.Reajuste - Valor("REAJUSTE")) != 0)
                Alterada(Venda());
            grupos << grupo;
        });
        const QString planos = grupos.join(';');
        ConferirMoedas(planos);
        ConferirRepasses(planos);
        // Read for all marked plans together while they are still open: after Mudar this status
        // would find none of them.
        const TnAbertas abertas = Somar(planos, sdAberto);
        // One number for all plans replaced now, so that Desfazer can bring them back together.
        const int64_t negociacao = PegarProximoCodigo("VENDAPARCELARECEBERCABGERAR", "SEQNEGOCIACAO", DaVenda, {Escritorio(), Venda()});
        Mudar(sdAberto, sdNegociado, DoGrupo(planos));
        // Reinforcements may be a year apart: the instalments go on as instalments.
        const auto parcela = std::ranges::find_if(grupos, [](const QString &g) { return g.startsWith(QString("%1_").arg(ppParcela)); });
        CriarPlano(parcela != grupos.end() ? *parcela : grupos.front(), abertas);
        // Only the replaced plans get the number. The new one keeps it null, and ExcluirPlano
        // relies on that to tell them apart.
        ExecutarSQLDireto("update VENDAPARCELARECEBERCABGERAR set SEQNEGOCIACAO = ? where CODIGOESCRIT = ? and CODIGOVENDA = ?"
                              + DosPlanos(planos),
                          {negociacao, Escritorio(), Venda()});
        transacao.Commit();
        Descartar();
        // The sign of the adjustment is told by the word before it, hence the absolute amount.
        Msg(ntMsgConfirmacao,
            QString("A venda %1 tem um novo plano de pagamento, de %2%3. Confira os seus juros e reajustes na venda e gere as parcelas.%4")
                .arg(Venda())
                .arg(Dinheiro(abertas.Divida),
                     RoundValor(abertas.Reajuste) == 0
                         ? ""
                         : (abertas.Reajuste > 0 ? " mais " : " menos ") + Dinheiro(std::abs(abertas.Reajuste)) + " de reajuste",
                     abertas.Proxima < PegarDataServidor(true)
                         ? " Os juros e a multa pelo atraso das parcelas vencidas não estão no novo plano."
                         : ""));
    }

    /// The new plan has one quotation: by another, what the buyer owes would change.
    void ConferirMoedas(const QString &planos) const
    {
        // Plans without a currency count as currency 0 with quotation 0, whatever quotation is
        // stored in them, so two of these give one row and pass. The new plan copies currency and
        // quotation from a single model, which is why a second row is refused.
        const auto moedas = ExecutarSQL(
            "select distinct iif(CODIGOMOEDAPARCELA > 0, CODIGOMOEDAPARCELA, 0), iif(CODIGOMOEDAPARCELA > 0, VALORCOTACAOMOEDAPARC, 0) "
            "from VENDAPARCELARECEBERCABGERAR where CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA"
                + DosPlanos(planos),
            {Escritorio(), Venda()});
        if (moedas->RecordCount() > 1)
            throw Exception("Os planos marcados têm moedas ou cotações diferentes. Renegocie cada um por si.");
    }

    /// An owner who has his part already would get it again with the new instalments.
    void ConferirRepasses(const QString &planos) const
    {
        // Looks at instalments still open, so it has to run before Mudar. The distinct names an
        // instalment once even when several of its parts were paid.
        const auto pagas = ExecutarSQL(
            "select distinct PA.CODIGOPARCELA from VENDAPARCELARECEBER PA join VENDAPARCELAREPASSE R on R.CODIGOESCRIT = PA.CODIGOESCRIT "
            "and R.CODIGOVENDA = PA.CODIGOVENDA and R.CODIGOPARCELA = PA.CODIGOPARCELA and R.SITUACAODOC in (:PARCIAL, :QUITADO) "
            "where PA.CODIGOESCRIT = :ESCRIT and PA.CODIGOVENDA = :VENDA and PA.SITUACAO = :ABERTO"
                + DoGrupo(planos) + " order by 1",
            {sdParcial, sdQuitado, Escritorio(), Venda(), sdAberto});
        QStringList parcelas;
        pagas->ForEach([&] { parcelas << pagas->Fields(0).AsString(); });
        if (!parcelas.isEmpty())
            throw Exception(QString("O proprietário já recebeu a sua parte de parcelas em aberto (%1). Cancele antes esse pagamento, em "
                                    "\"Cancelar Recebimentos e Pagamentos\".")
                                .arg(parcelas.join(", ")));
    }

    /// On the terms of one of those that it replaces. The adjustment that their instalments bear, which a person may have typed, goes
    /// on as a percentage of the new ones.
    void CriarPlano(const QString &modelo, const TnAbertas &abertas) const
    {
        // Inserted twice into the statement below, as target columns and as selected ones, so both
        // lists stay in the same order. A term added here is copied to the new plan; one left out
        // is not.
        constexpr char Condicoes[] =
            "TIPODOCUMENTO, CODIGOEMPRESACFGBOLETO, CODIGOMOEDAPARCELA, VALORCOTACAOMOEDAPARC, TIPOVENCIMENTOPARC, PRAZOENTREPARCELA, "
            "TIPOREAJUSTE, PERCENTUALREAJUSTE, CODIGOMOEDAREAJUSTE, MONTANTEREAJUSTE, DATAINICIOREAJUSTE, TIPOACRESCIMO, JUROSACRESCIMO, "
            "MULTAACRESCIMO";
        // Numbered among the plans of type ppParcela, because the new plan gets that type even
        // when its model has another.
        const int64_t seq = PegarProximoCodigo("VENDAPARCELARECEBERCABGERAR", "SEQPARCELA", QString(DaVenda) + " and TIPOPARCELA = :TIPO",
                                               {Escritorio(), Venda(), ppParcela});
        // The model is one group, so one row is inserted. The parameters in the select list are
        // cast because the server cannot tell their types from there.
        ExecutarSQLDireto(
            QString(
                "insert into VENDAPARCELARECEBERCABGERAR (CODIGOESCRIT, CODIGOVENDA, TIPOPARCELA, SEQPARCELA, VALORPARCELAR, QTDPARCELA, "
                "PRIMEIROVENCIMENTO, %1) select CODIGOESCRIT, CODIGOVENDA, cast(? as integer), cast(? as integer), "
                "cast(? as numeric(18,2)), cast(? as integer), cast(? as date), %1 from VENDAPARCELARECEBERCABGERAR "
                "where CODIGOESCRIT = ? and CODIGOVENDA = ?%2")
                .arg(Condicoes, DosPlanos(modelo)),
            {ppParcela, seq, abertas.Divida, Param("pQuantidade").AsInteger(), Param("pPrimeiroVencimento").AsDate(), Escritorio(),
             Venda()});
        // Overrides the copied adjustment; when the sum is zero the model's terms stay. An
        // adjustment of 100.00 on 3000.00 charged gives 3.333333 percent, and that of 3000.00 is
        // 100.00 again after rounding. With two decimals, 3.33 percent would give only 99.90.
        if (RoundValor(abertas.Reajuste) != 0)
            ExecutarSQLDireto("update VENDAPARCELARECEBERCABGERAR set TIPOREAJUSTE = ?, MONTANTEREAJUSTE = ?, PERCENTUALREAJUSTE = ?, "
                              "CODIGOMOEDAREAJUSTE = null, DATAINICIOREAJUSTE = null "
                              "where CODIGOESCRIT = ? and CODIGOVENDA = ? and TIPOPARCELA = ? and SEQPARCELA = ?",
                              {reFixo, rmValorParcela, RoundValor(100 * Dividir(abertas.Reajuste, abertas.Cobrado), 6), Escritorio(),
                               Venda(), ppParcela, seq});
    }

    /// The owners' parts go with the instalments.
    void Mudar(TSituacaoDoc de, TSituacaoDoc para, const QString &quais) const
    {
        // The owners' parts change first: they are found through instalments that still have the
        // same status as they do. Were the instalments changed before, no part would match. Parts
        // in another status than the old one stay as they are.
        ExecutarSQLDireto("update VENDAPARCELAREPASSE R set SITUACAODOC = ? where CODIGOESCRIT = ? and CODIGOVENDA = ? and SITUACAODOC = ? "
                          "and exists (select 1 from VENDAPARCELARECEBER PA where PA.CODIGOESCRIT = R.CODIGOESCRIT "
                          "and PA.CODIGOVENDA = R.CODIGOVENDA and PA.CODIGOPARCELA = R.CODIGOPARCELA and PA.SITUACAO = R.SITUACAODOC"
                              + quais + ")",
                          {para, Escritorio(), Venda(), de});
        ExecutarSQLDireto("update VENDAPARCELARECEBER PA set SITUACAO = ? where CODIGOESCRIT = ? and CODIGOVENDA = ? and SITUACAO = ?"
                              + quais,
                          {para, Escritorio(), Venda(), de});
    }

    void Desfazer()
    {
        if (Venda() == 0)
            throw EnParam("pCodigoVenda", "Informe a venda.");
        const VariantList venda{Escritorio(), Venda()};
        // Plans that were not replaced have null here and do not count; 0 means that the sale has
        // no renegotiation to undo.
        const int64_t ultima = PegarValorCampo("VENDAPARCELARECEBERCABGERAR", "max(SEQNEGOCIACAO)", DaVenda, venda).AsInteger();
        if (ultima == 0)
            throw EnParam("pCodigoVenda", "Esta venda não foi renegociada.");
        // Asked before the transaction starts, so the sale is not locked while the question is
        // open. Index 0 is "Sim"; other answers leave everything as it was.
        if (nMessageDlg(QString("Desfazer a última renegociação da venda %1?").arg(Venda()), mtConfirmation, {"Sim", "Não"}, 1) != 0)
            return;
        TnTransacao transacao;
        TravarVenda(Venda());
        const auto substituidos = ExecutarSQL(
            QString("select TIPOPARCELA, SEQPARCELA from VENDAPARCELARECEBERCABGERAR where %1 and SEQNEGOCIACAO = :NEG").arg(DaVenda),
            {Escritorio(), Venda(), ultima});
        QStringList grupos;
        // Builds the same type_sequence keys that the list uses, such as "1_3;1_4", so the shared
        // filters accept them.
        for (; !substituidos->Eof(); substituidos->Next())
            grupos << substituidos->Fields(0).AsString() + '_' + substituidos->Fields(1).AsString();
        // The sum needs the instalments while they are still negotiated, so this precedes Mudar.
        // It also raises before anything is changed if the new plan cannot be removed.
        ExcluirPlano(Somar(grupos.join(';'), sdNegociado));
        Mudar(sdNegociado, sdAberto, DoGrupo(grupos.join(';')));
        // Without the number, these plans count as current again. If plan B replaced A in
        // negotiation 1 and C replaced B in 2, undoing 2 frees B, and the next undo finds 1 as the
        // highest and can delete B.
        ExecutarSQLDireto("update VENDAPARCELARECEBERCABGERAR set SEQNEGOCIACAO = null where CODIGOESCRIT = ? and CODIGOVENDA = ? "
                          "and SEQNEGOCIACAO = ?",
                          {Escritorio(), Venda(), ultima});
        transacao.Commit();
        Descartar();
        // The undo has its own button and does not pass through actGravarExecute, which refreshes
        // the windows after a save.
        nVenDPRevisao_U::AtualizarTitulos();
        nShowMessage("A renegociação foi desfeita.");
    }

    /// The last one of the amount that was renegotiated, with whatever interest was owed then.
    void ExcluirPlano(const TnAbertas &negociadas) const
    {
        // The interest within the debt depends on the first due date entered now, which may differ
        // from the one used when saving, so the amount is searched within the total interest on
        // either side. With 1000.00 before interest and 30.00 of interest, a plan saved with
        // 1010.00 and summed now as 1030.00 is found between 1000.00 and 1060.00. Among several
        // matches the highest sequence comes first.
        const Variant plano = PegarValorCampo(
            "VENDAPARCELARECEBERCABGERAR", "SEQPARCELA",
            QString(DaVenda)
                + " and TIPOPARCELA = :TIPO and SEQNEGOCIACAO is null and VALORPARCELAR between :DE and :ATE order by SEQPARCELA desc",
            {Escritorio(), Venda(), ppParcela, RoundValor(negociadas.Divida - negociadas.Juros),
             RoundValor(negociadas.Divida + negociadas.Juros)});
        if (plano.IsNull())
            throw Exception("O plano da renegociação foi alterado: volte o seu valor, na venda, ao que foi renegociado.");
        // Deleting a plan that already has instalments would leave them without it, so the user
        // must delete them first.
        if (TemParcelaReceberGeradaPorTipo(Escritorio(), Venda(), ppParcela, int(plano.AsInteger())))
            throw Exception("O novo plano já tem parcelas. Exclua-as primeiro, em \"Gerar Parcelas\" (F8).");
        ExecutarSQLDireto("delete from VENDAPARCELARECEBERCABGERAR where CODIGOESCRIT = ? and CODIGOVENDA = ? and TIPOPARCELA = ? "
                          "and SEQPARCELA = ?",
                          {Escritorio(), Venda(), ppParcela, plano});
    }

    // For statements with named parameters; the value lists used with it begin with the office and
    // the sale, in this order.
    static constexpr char DaVenda[] = "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA";
};
N_CLASSE(TnVenDPRenegociar);

}
