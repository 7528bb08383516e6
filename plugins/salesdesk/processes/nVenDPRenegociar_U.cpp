#include "nDialogos.h"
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

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnVenDPRevisao::DepoisConfigurar(form);
        form.CriarToolButton("Desfazer Renegociação", "Desfazer a última renegociação da venda", "F8", [this] { Desfazer(); });
    }

private:
    struct TnAbertas {
        int64_t Parcelas = 0;
        double Valor = 0, Reajuste = 0;
        TDateTime Proxima;
    };

    static QString DoGrupo(const QString &grupo)
    {
        return " and (" + MontarFiltroTipoParcelaSeqParcelaNegociado("TIPOPROCESSO", "SEQPARCELA", grupo) + ")";
    }

    TnAbertas Abertas(const QString &grupo) const
    {
        const Variant lido = PegarValorCampo(
            "VENDAPARCELARECEBER", "count(*), sum(VALOR), sum(VALORACRESCIMOCONTRATUAL), min(DATAVENCIMENTO)",
            "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA and SITUACAO = :ABERTO" + DoGrupo(grupo), {Escritorio(), Venda(), sdAberto});
        return {lido[0].AsInteger(), lido[1].AsFloat(), lido[2].AsFloat(), lido[3].AsDateTime()};
    }

    bool Propor() override
    {
        for (const QString &linha :
             PegarTipoESeqParcelaVendaPodeNegociar(Escritorio(), Venda(), {}, {}, false).split(';', Qt::SkipEmptyParts)) {
            const QString grupo = linha.section('=', -1);
            if (const TnAbertas abertas = Abertas(grupo); abertas.Parcelas > 0)
                ProporLinha({{"GRUPO", grupo},
                             {"PLANO", linha.section('=', 0, -2)},
                             {"PARCELAS", abertas.Parcelas},
                             {"VENCIMENTO", abertas.Proxima},
                             {"VALOR", abertas.Valor},
                             {"REAJUSTE", abertas.Reajuste}});
        }
        return !nClientDataSet.IsEmpty();
    }

    void Gravar() override
    {
        QStringList grupos;
        double valor = 0, reajuste = 0;
        TnTransacao transacao;
        TravarVenda(Venda());
        ParaCadaMarcada([&] {
            const QString grupo = nClientDataSet["GRUPO"].AsString();
            const TnAbertas abertas = Abertas(grupo);
            if (RoundValor(abertas.Valor - Valor("VALOR")) != 0 || RoundValor(abertas.Reajuste - Valor("REAJUSTE")) != 0)
                Alterada(Venda());
            grupos << grupo;
            valor += abertas.Valor;
            reajuste += abertas.Reajuste;
        });
        const int64_t negociacao = PegarProximoCodigo("VENDAPARCELARECEBERCABGERAR", "SEQNEGOCIACAO", DaVenda, {Escritorio(), Venda()});
        Mudar(sdAberto, sdNegociado, DoGrupo(grupos.join(';')));
        CriarPlano(grupos.front(), RoundValor(valor), RoundValor(reajuste));
        ExecutarSQLDireto("update VENDAPARCELARECEBERCABGERAR set SEQNEGOCIACAO = ? where CODIGOESCRIT = ? and CODIGOVENDA = ? and ("
                              + MontarFiltroTipoParcelaSeqParcelaNegociado("TIPOPARCELA", "SEQPARCELA", grupos.join(';')) + ")",
                          {negociacao, Escritorio(), Venda()});
        transacao.Commit();
        Descartar();
        Msg(ntMsgConfirmacao,
            QString("A venda %1 tem um novo plano de pagamento, de %2%3. Confira os seus juros e reajustes na venda e gere as parcelas.")
                .arg(Venda())
                .arg(Dinheiro(valor), reajuste > 0 ? " mais " + Dinheiro(reajuste) + " de reajuste" : ""));
    }

    /// On the terms of one of those that it replaces. The adjustment that their instalments bear, which a person may have typed, goes
    /// on as a percentage of the new ones.
    void CriarPlano(const QString &modelo, double valor, double reajuste) const
    {
        constexpr char Condicoes[] =
            "TIPODOCUMENTO, CODIGOEMPRESACFGBOLETO, CODIGOMOEDAPARCELA, VALORCOTACAOMOEDAPARC, TIPOVENCIMENTOPARC, PRAZOENTREPARCELA, "
            "TIPOREAJUSTE, PERCENTUALREAJUSTE, CODIGOMOEDAREAJUSTE, MONTANTEREAJUSTE, DATAINICIOREAJUSTE, TIPOACRESCIMO, JUROSACRESCIMO, "
            "MULTAACRESCIMO";
        const int64_t seq = PegarProximoCodigo("VENDAPARCELARECEBERCABGERAR", "SEQPARCELA", QString(DaVenda) + " and TIPOPARCELA = :TIPO",
                                               {Escritorio(), Venda(), ppParcela});
        ExecutarSQLDireto(
            QString(
                "insert into VENDAPARCELARECEBERCABGERAR (CODIGOESCRIT, CODIGOVENDA, TIPOPARCELA, SEQPARCELA, VALORPARCELAR, QTDPARCELA, "
                "PRIMEIROVENCIMENTO, %1) select CODIGOESCRIT, CODIGOVENDA, cast(? as integer), cast(? as integer), "
                "cast(? as numeric(18,2)), cast(? as integer), cast(? as date), %1 from VENDAPARCELARECEBERCABGERAR "
                "where CODIGOESCRIT = ? and CODIGOVENDA = ? and (%2)")
                .arg(Condicoes, MontarFiltroTipoParcelaSeqParcelaNegociado("TIPOPARCELA", "SEQPARCELA", modelo)),
            {ppParcela, seq, valor, Param("pQuantidade").AsInteger(), Param("pPrimeiroVencimento").AsDate(), Escritorio(), Venda()});
        if (reajuste > 0)
            ExecutarSQLDireto(
                "update VENDAPARCELARECEBERCABGERAR set TIPOREAJUSTE = ?, MONTANTEREAJUSTE = ?, PERCENTUALREAJUSTE = ?, "
                "CODIGOMOEDAREAJUSTE = null, DATAINICIOREAJUSTE = null "
                "where CODIGOESCRIT = ? and CODIGOVENDA = ? and TIPOPARCELA = ? and SEQPARCELA = ?",
                {reFixo, rmValorParcela, RoundValor(100 * Dividir(reajuste, valor), 6), Escritorio(), Venda(), ppParcela, seq});
    }

    /// The owners' parts go with the instalments.
    void Mudar(TSituacaoDoc de, TSituacaoDoc para, const QString &quais) const
    {
        ExecutarSQLDireto("update VENDAPARCELAREPASSE R set SITUACAODOC = ? where CODIGOESCRIT = ? and CODIGOVENDA = ? and SITUACAODOC = ? "
                          "and exists (select 1 from VENDAPARCELARECEBER P where P.CODIGOESCRIT = R.CODIGOESCRIT "
                          "and P.CODIGOVENDA = R.CODIGOVENDA and P.CODIGOPARCELA = R.CODIGOPARCELA and P.SITUACAO = R.SITUACAODOC"
                              + quais + ")",
                          {para, Escritorio(), Venda(), de});
        ExecutarSQLDireto("update VENDAPARCELARECEBER set SITUACAO = ? where CODIGOESCRIT = ? and CODIGOVENDA = ? and SITUACAO = ?" + quais,
                          {para, Escritorio(), Venda(), de});
    }

    void Desfazer()
    {
        if (Venda() == 0)
            throw EnParam("pCodigoVenda", "Informe a venda.");
        const VariantList venda{Escritorio(), Venda()};
        const int64_t ultima = PegarValorCampo("VENDAPARCELARECEBERCABGERAR", "max(SEQNEGOCIACAO)", DaVenda, venda).AsInteger();
        if (ultima == 0)
            throw EnParam("pCodigoVenda", "Esta venda não foi renegociada.");
        if (nMessageDlg(QString("Desfazer a última renegociação da venda %1?").arg(Venda()), mtConfirmation, {"Sim", "Não"}, 1) != 0)
            return;
        TnTransacao transacao;
        TravarVenda(Venda());
        const auto substituidos = ExecutarSQL(
            QString("select TIPOPARCELA, SEQPARCELA from VENDAPARCELARECEBERCABGERAR where %1 and SEQNEGOCIACAO = :NEG").arg(DaVenda),
            {Escritorio(), Venda(), ultima});
        QStringList grupos;
        for (; !substituidos->Eof(); substituidos->Next())
            grupos << substituidos->Fields(0).AsString() + '_' + substituidos->Fields(1).AsString();
        ExcluirPlano(DoGrupo(grupos.join(';')));
        Mudar(sdNegociado, sdAberto, DoGrupo(grupos.join(';')));
        ExecutarSQLDireto("update VENDAPARCELARECEBERCABGERAR set SEQNEGOCIACAO = null where CODIGOESCRIT = ? and CODIGOVENDA = ? "
                          "and SEQNEGOCIACAO = ?",
                          {Escritorio(), Venda(), ultima});
        transacao.Commit();
        Descartar();
        nShowMessage("A renegociação foi desfeita.");
    }

    /// The last one of the amount that was renegotiated.
    void ExcluirPlano(const QString &substituidos) const
    {
        const Variant plano = PegarValorCampo(
            "VENDAPARCELARECEBERCABGERAR", "SEQPARCELA",
            QString("%1 and TIPOPARCELA = :TIPO and SEQNEGOCIACAO is null and VALORPARCELAR = (select sum(VALOR) from VENDAPARCELARECEBER "
                    "where CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA and SITUACAO = :NEGOCIADO%2) order by SEQPARCELA desc")
                .arg(DaVenda, substituidos),
            {Escritorio(), Venda(), ppParcela, sdNegociado});
        if (plano.IsNull())
            throw Exception("O plano da renegociação foi alterado: volte o seu valor, na venda, ao que foi renegociado.");
        if (TemParcelaReceberGeradaPorTipo(Escritorio(), Venda(), ppParcela, int(plano.AsInteger())))
            throw Exception("O novo plano já tem parcelas. Exclua-as primeiro, em \"Gerar Parcelas\" (F8).");
        ExecutarSQLDireto("delete from VENDAPARCELARECEBERCABGERAR where CODIGOESCRIT = ? and CODIGOVENDA = ? and TIPOPARCELA = ? "
                          "and SEQPARCELA = ?",
                          {Escritorio(), Venda(), ppParcela, plano});
    }

    static constexpr char DaVenda[] = "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA";
};
N_CLASSE(TnVenDPRenegociar);

}
