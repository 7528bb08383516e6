/*
 * Works out what the owners of a sale are still to receive from its instalments, and leaves the
 * result in Repasse; the database is only read. One query brings the instalments in which some
 * owner has no share yet, and a second brings all owners of the sale for the instalment at hand.
 * Gerar splits the value among them, keeps the open shares of the owners asked for, and then
 * compares the split with what has already been passed on. Where the two don't fit, the sale goes
 * into VendasComOutrasPartes and the instalment's new shares are corrected or dropped.
 */
#include "nVenEntidadeGerarRepasse.h"
#include "nDateUtil.h"
#include "nProgresso.h"
#include "nRateioValor.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilitarios.h"
#include "nVenSFuncoes_U.h"

using namespace nVenTipos;

namespace nVenEntidadeGerarRepasse {

namespace {

// An instalment is worth what the buyer is asked for, and what its currency has brought in besides.
constexpr char SelectParcelas[] = R"(
    select VR.CODIGOVENDA, VR.CODIGOPARCELA, VR.DATAVENCIMENTO, VR.SITUACAO,
        VR.VALOR + coalesce(VR.VALORACRESCIMOCONTRATUAL, 0) + coalesce((select sum(B.VALORVARIACAOMOEDA) from VENDAPARCELARECEBERBAIXA B
            where B.CODIGOESCRIT = VR.CODIGOESCRIT and B.CODIGOVENDA = VR.CODIGOVENDA and B.CODIGOPARCELA = VR.CODIGOPARCELA), 0) VALOR,
        (select sum(PR.VALORREPASSE) from VENDAPARCELAREPASSE PR
         where PR.CODIGOESCRIT = VR.CODIGOESCRIT and PR.CODIGOVENDA = VR.CODIGOVENDA and PR.CODIGOPARCELA = VR.CODIGOPARCELA) REPASSADO,
        (select count(*) from VENDAPARCELAREPASSE PR
         where PR.CODIGOESCRIT = VR.CODIGOESCRIT and PR.CODIGOVENDA = VR.CODIGOVENDA and PR.CODIGOPARCELA = VR.CODIGOPARCELA
            and not exists (select 1 from VENDAVENDEDOR VV where VV.CODIGOESCRIT = PR.CODIGOESCRIT and VV.CODIGOVENDA = PR.CODIGOVENDA
                and VV.CODIGOPESSOAFIN = PR.CODIGOPESSOAFIN)) DEOUTROS,
        (select IMOVEIS from IMOVEISVENDA(VR.CODIGOESCRIT, VR.CODIGOVENDA)) CODIGOIMOVELLISTA
    from VENDAPARCELARECEBER VR
        join VENDA VE on VE.CODIGOESCRIT = VR.CODIGOESCRIT and VE.CODIGOVENDA = VR.CODIGOVENDA and VE.DATACANCELAMENTO is null
    where VR.CODIGOESCRIT = :pCODIGOESCRIT and VR.SITUACAO not in (4, 5)
        and exists (select 1 from VENDAIMOVEL VI where VI.CODIGOESCRIT = VR.CODIGOESCRIT and VI.CODIGOVENDA = VR.CODIGOVENDA %1)
        and exists (select 1 from VENDAVENDEDOR VV where VV.CODIGOESCRIT = VR.CODIGOESCRIT and VV.CODIGOVENDA = VR.CODIGOVENDA %2
            and VV.CODIGOPESSOAFIN <> VR.CODIGOESCRIT
            and not exists (select 1 from VENDAPARCELAREPASSE PR where PR.CODIGOESCRIT = VR.CODIGOESCRIT and PR.CODIGOVENDA = VR.CODIGOVENDA
                and PR.CODIGOPARCELA = VR.CODIGOPARCELA and PR.CODIGOPESSOAFIN = VV.CODIGOPESSOAFIN)))";

// All owners of the sale, the largest share last. The office owes itself nothing.
constexpr char SelectProprietarios[] = R"(
    select VV.CODIGOPESSOAFIN, VV.PARTICIPACAO, PF.NOME, iif(VV.CODIGOPESSOAFIN = VV.CODIGOESCRIT, 1, PR.CODIGOPARCELA) REPASSADA
    from VENDAVENDEDOR VV
        left join PESSOAFINANCEIRO PF on PF.CODIGOPESSOAFIN = VV.CODIGOPESSOAFIN
        left join VENDAPARCELAREPASSE PR on PR.CODIGOESCRIT = VV.CODIGOESCRIT and PR.CODIGOVENDA = VV.CODIGOVENDA
            and PR.CODIGOPARCELA = :PARCELA and PR.CODIGOPESSOAFIN = VV.CODIGOPESSOAFIN
    where VV.CODIGOESCRIT = :ESCRIT and VV.CODIGOVENDA = :VENDA
    order by VV.PARTICIPACAO, VV.CODIGOPESSOAFIN)";

std::unique_ptr<TnClientDataSet> CarregarParcelas(const TnVenGerarRepasse &pedido)
{
    // Both filters sit inside an "exists", so an instalment comes once even if several properties
    // or owners of its sale match.
    QString sql =
        QString(SelectParcelas)
            .arg(FiltroInclusion("VI.CODIGOIMOVEL", pedido.CodigoImovel), FiltroInclusion("VV.CODIGOPESSOAFIN", pedido.CodigoProprietario));
    // The values carry no names, so they have to be added in the order in which their parameters
    // appear in the text.
    VariantList valores{pedido.CodigoEscrit};
    // Any day of the month will do, as it is widened to the whole month; without one, all due
    // dates count.
    if (pedido.Competencia) {
        sql += " and VR.DATAVENCIMENTO between :pDataIni and :pDataFim";
        valores.insert(valores.end(), {StartOfTheMonth(pedido.Competencia), EndOfTheMonth(pedido.Competencia).Data()});
    }
    if (pedido.CodigoVenda > 0) {
        sql += " and VR.CODIGOVENDA = :pCodigoVenda";
        valores.push_back(pedido.CodigoVenda);
    }
    return ExecutarSQL(sql + " order by VR.CODIGOVENDA, VR.CODIGOPARCELA", valores);
}

TnVenRepasse CriarRepasseProprietario(const TnClientDataSet &parcela, const TnClientDataSet &dono)
{
    // ValorRepasse, TaxaAdmin and ValorTotal are left for Gerar, since they depend on the split
    // and on the fee.
    return {.CodigoVenda = parcela["CODIGOVENDA"].AsInteger(),
            .CodigoParcela = parcela["CODIGOPARCELA"].AsInteger(),
            .CodigoProprietario = dono["CODIGOPESSOAFIN"].AsInteger(),
            .NomeProprietario = dono["NOME"].AsString(),
            .CodigoImovel = parcela["CODIGOIMOVELLISTA"].AsString(),
            .DataVencimento = parcela["DATAVENCIMENTO"].AsDateTime(),
            .SituacaoParcela = nFprTipos::TSituacaoDoc(parcela["SITUACAO"].AsInteger()),
            .ValorParcela = parcela["VALOR"].AsFloat(),
            .Participacao = dono["PARTICIPACAO"].AsFloat()};
}

}

TnVenGerarRepasse &TnVenGerarRepasse::GetInstance() { return TnSingleton<TnVenGerarRepasse>::GetInstance(); }

void TnVenGerarRepasse::Gerar()
{
    Clear();
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Carregando dados de parcelas...");
    const auto parcelas = CarregarParcelas(*this);
    const TnInclusao pedidos(CodigoProprietario);
    std::unique_ptr<TnClientDataSet> proprietarios;
    progresso->ConfigurarProgressoTotal(*parcelas, "Carregando dados de proprietários...");
    // The reference and the pointer are the same dataset, so Next also moves what parcela reads.
    for (const TnClientDataSet &parcela = *parcelas; !parcela.Eof(); parcelas->Next()) {
        const int64_t venda = parcela["CODIGOVENDA"].AsInteger();
        progresso->IncProgressoTotal(QString("Gerando repasse da parcela %1...").arg(venda));
        const double taxa = CalcularTaxa(venda);
        // The instalment is split among all owners first, so that nobody's part depends on who was asked for.
        TnClientDataSet &donos =
            CarregarSQL(proprietarios, SelectProprietarios, {parcela["CODIGOPARCELA"].AsInteger(), CodigoEscrit, venda});
        TnRateioValor rateio(parcela["VALOR"].AsFloat());
        double faltam = 0;
        int semParte = 0;
        // Marks where this instalment's shares begin, so that they can be corrected or removed
        // without touching earlier ones.
        const size_t antes = Repasse.size();
        donos.ForEach([&] {
            TnVenRepasse r = CriarRepasseProprietario(parcela, donos);
            // The last owner takes the rest, so differences of rounding fall on the largest share,
            // by the order of the query.
            r.ValorRepasse = donos.RecNo() == donos.RecordCount() ? rateio.Resto() : rateio.Parte(r.Participacao);
            r.TaxaAdmin = taxa;
            r.ValorTotal = RoundValor(r.ValorRepasse - taxa);
            // Must stay after the split: an owner who already has a share, or the office itself,
            // still takes its part of the value, and leaving earlier would shift the parts of the
            // others.
            if (!donos["REPASSADA"].IsNull())
                return;
            // Counted before the filter on owners: the check below needs all open shares, not just
            // those asked for.
            ++semParte;
            faltam += r.ValorRepasse;
            if (pedidos.Tem(r.CodigoProprietario))
                Repasse.push_back(r);
        });
        const double repassado = parcela["REPASSADO"].AsFloat(), sobra = RoundValor(parcela["VALOR"].AsFloat() - repassado);
        // True if paying the open shares would exceed the value of the instalment. With 1000 split
        // evenly between two owners and 600 already passed to one, 400 is left but 500 is open.
        // Without earlier shares it can't happen.
        const bool passaria = repassado > 0 && RoundValor(faltam - sobra) > 0;
        // The usual case: all stored shares belong to owners of the sale and the open ones fit, so
        // the split stands.
        if (parcela["DEOUTROS"].AsInteger() == 0 && !passaria)
            continue;
        // The sale is noted even if the instalment can still be settled below.
        VendasComOutrasPartes.insert(venda);
        // In the example above the second owner gets 400 instead of 500. With several open owners,
        // a share of somebody who is no owner, or a rest that doesn't exceed the fee, the shares
        // added for this instalment are taken out again. If the one open owner wasn't asked for,
        // the loop has nothing to change.
        if (parcela["DEOUTROS"].AsInteger() == 0 && semParte == 1 && sobra > taxa) { // the last one gets what the others have left
            for (size_t i = antes; i < Repasse.size(); ++i) {
                Repasse[i].ValorRepasse = sobra;
                Repasse[i].ValorTotal = RoundValor(sobra - taxa);
            }
        } else
            Repasse.resize(antes);
    }
}

double TnVenGerarRepasse::CalcularTaxa(int64_t venda) const
{
    switch (TipoTaxaAdmin) {
    // The percentage is taken of the whole sale and not of the instalment: 0.1 per cent of 200000
    // is 200, which Gerar deducts from each share. Other kinds than these two mean no fee.
    case txPercentual: return RoundValor(nVenSFuncoes_U::PegarValorTotalVenda(CodigoEscrit, venda) * ValorTaxaAdmin / 100);
    case txValorFixo: return ValorTaxaAdmin;
    default: return 0;
    }
}

}
