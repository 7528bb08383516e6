/*
 * Stores a property sale with its details and, once a row is written, names what the change leaves
 * behind and offers the follow-up. The sale's module creates its details and ties them to its own
 * key. For the sale and its properties the provider hooks work in pairs: before the write the
 * affected units are noted and what the write would erase is read, and after it the statuses
 * follow. Notices and questions raised in those hooks go to DepoisDeGravar, so they wait until the
 * storing is over. What must be refused throws earlier, in ValidarDado or before a deletion.
 */
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDireitoUsuario.h"
#include "nPartesDoTodo.h"
#include "nSugestoes.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenDPRevisao_U.h"
#include "nVenEntidadeTitulo.h"
#include "nVenSFuncoes_U.h"
#include "nVenStatusImovel.h"
#include "zIriSFuncoes_U.h"
#include "zIriUtils.h"

namespace nVenDMVenda_U {

namespace {

QString TextoDia(const Variant &data) { return FormatDateTime("dd/mm/yyyy", data.AsDateTime()); }

/// Of properties in a sale that are in another one too; empty when there are none. They may be sold again by their buyers, or by
/// mistake.
QString TambemEmOutraVenda(const Variant &escritorio, const Variant &venda, const Variant &imovel = {})
{
    // The parameters are bound in the order in which their names appear in the text. An empty
    // imovel arrives as 0, which lets the cast accept all properties of the sale; another number
    // narrows the query to that property. The cast gives the parameter a type, as it stands alone
    // on the left of the "in".
    const auto outras = ExecutarSQL(
        "select I.CODIGOIMOVEL, V.CODIGOVENDA, V.DATAVENDA from VENDAIMOVEL A "
        "join VENDAIMOVEL I on I.CODIGOESCRIT = A.CODIGOESCRIT and I.CODIGOIMOVEL = A.CODIGOIMOVEL and I.CODIGOVENDA <> A.CODIGOVENDA "
        "join VENDA V on V.CODIGOESCRIT = I.CODIGOESCRIT and V.CODIGOVENDA = I.CODIGOVENDA and V.DATACANCELAMENTO is null "
        "where A.CODIGOESCRIT = :ESCRIT and A.CODIGOVENDA = :VENDA and cast(:IMOVEL as integer) in (0, A.CODIGOIMOVEL) "
        "order by I.CODIGOIMOVEL, V.DATAVENDA desc, V.CODIGOVENDA desc",
        {escritorio, venda, imovel.AsInteger()});
    // A property that is in several other sales gives one row for each, the latest sale first, and
    // is named once, with that latest sale. The exchange hands back the previous row's property
    // while it stores the current one: rows (1, sale 5), (1, sale 3), (2, sale 4) give one text
    // for property 1 with sale 5 and one for property 2 with sale 4. No rows give an empty string,
    // which the callers take as nothing to say.
    QStringList avisos;
    for (int64_t anterior = 0; !outras->Eof(); outras->Next())
        if (const TnClientDataSet &o = *outras; o["CODIGOIMOVEL"].AsInteger() != std::exchange(anterior, o["CODIGOIMOVEL"].AsInteger()))
            avisos << QString("O imóvel %1 também está na venda %2, de %3, que não foi cancelada.")
                          .arg(o["CODIGOIMOVEL"].AsString(), o["CODIGOVENDA"].AsString(), TextoDia(o["DATAVENDA"].AsVariant()));
    return avisos.join(u'\n');
}

void DizerQueParcelasFicam(const char *deQuem)
{
    nShowMessage(QString("%1 já tem parcelas gravadas, que ficam como estavam. Para que sigam o que vale agora, exclua-as em "
                         "\"Gerar Parcelas\" (F8) e gere-as de novo ou, se já há pagamentos, use \"Renegociar Venda\".")
                     .arg(deQuem));
}

/// What the brokers get comes out of the office's commission; empty when it does.
QString ComissoesAPagarDemais(int64_t escritorio, int64_t venda)
{
    // A sale without a commission total sets no limit, so nothing is reported for it. The
    // difference is rounded before it is compared, so that a residue of floating-point sums isn't
    // taken for an excess: 60 to pay out of 50 is named, 50 out of 50 is not.
    const double total = nVenSFuncoes_U::PegarValorTotalComissao(escritorio, venda);
    const double pagar = nVenSFuncoes_U::CalcularTotalComissaoPagar(escritorio, venda);
    return total > 0 && RoundValor(pagar - total) > 0
        ? QString("As comissões a pagar somam %1, e a da venda é de %2.").arg(Dinheiro(pagar), Dinheiro(total))
        : QString();
}

/// Of a sale, or the one named: written off because it was sold, and in no other sale.
std::vector<int64_t> BaixadosPelaVenda(int64_t escritorio, int64_t venda, int64_t imovel = 0)
{
    // Without the right to reactivate, the list stays empty and the callers' offer falls away
    // without a question.
    std::vector<int64_t> imoveis;
    if (DireitoUsuario().PegarDireito("actTnMobDPReativarImovel") != "8")
        return imoveis;
    // The newest write-off of the property, the one with the highest SEQ, has to be the one for a
    // sale; an older one of that kind doesn't count when another reason came later. The sale
    // itself isn't tested for being cancelled, so the caller must ask when it has ended or is
    // about to. The rows of VENDAIMOVEL must still exist at that moment, as the query starts from
    // them.
    const auto baixados = ExecutarSQL(R"(
        select distinct I.CODIGOIMOVEL
        from VENDAIMOVEL I
            join IMOVEL M on M.CODIGOESCRIT = I.CODIGOESCRIT and M.CODIGOIMOVEL = I.CODIGOIMOVEL and M.BAIXADO = '1'
            join IMOVELBAIXA B on B.CODIGOESCRIT = I.CODIGOESCRIT and B.CODIGOIMOVEL = I.CODIGOIMOVEL and B.TIPOMOTIVO = :VENDIDO
        where I.CODIGOESCRIT = :ESCRIT and I.CODIGOVENDA = :VENDA and cast(:IMOVEL as integer) in (0, I.CODIGOIMOVEL)
            and B.SEQ = (select max(U.SEQ) from IMOVELBAIXA U where U.CODIGOESCRIT = I.CODIGOESCRIT and U.CODIGOIMOVEL = I.CODIGOIMOVEL)
            and not exists (select 1 from VENDAIMOVEL O join VENDA V on V.CODIGOESCRIT = O.CODIGOESCRIT and V.CODIGOVENDA = O.CODIGOVENDA
                where O.CODIGOESCRIT = I.CODIGOESCRIT and O.CODIGOIMOVEL = I.CODIGOIMOVEL and O.CODIGOVENDA <> I.CODIGOVENDA
                    and V.DATACANCELAMENTO is null))",
                                      {zIriTipos::baVendido, escritorio, venda, imovel});
    baixados->ForEach([&] { imoveis.push_back(baixados->Fields(0).AsInteger()); });
    return imoveis;
}

/// What isn't sold any more can be offered again.
void OferecerReativacao(int64_t escritorio, const std::vector<int64_t> &imoveis, const QString &porque, const QString &motivo)
{
    // Each property gets its own question. The dialog returns the position of the button, so 1 is
    // "Reativar", and keeping the property written off needs no further step. The text that
    // ReativarImovel returns is shown as it comes.
    for (const int64_t imovel : imoveis)
        if (nMessageDlg(
                QString("%1, e o imóvel %2 está baixado como vendido. Reativar, para que volte a ser oferecido?").arg(porque).arg(imovel),
                mtConfirmation, {"Manter", "Reativar"})
            == 1)
            nShowMessage(zIriSFuncoes_U::ReativarImovel(escritorio, imovel, motivo));
}

/// The status of the units follows what is stored.
class TnComStatus : public TnDMClientDataSet {
protected:
    // Runs before the row is written, while the database still holds the old state. A derived
    // class notes here the units whose status may change and reads what the write will remove.
    virtual void Anotar(const TnDelta &linha) = 0;
    // Runs after the row is written and the statuses have followed it, so what it reads is the new
    // state.
    virtual void Gravada(const TnDelta &) {}
    nVenStatusImovel::TnStatusPelasVendas status;

private:
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &) override
    {
        // Anotar adds to this object. A refused row never reaches the hook after the update, so
        // without this reset its units would be carried into the next row.
        status = {}; // of a row that was refused
        Anotar(linha);
    }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        status.Seguir();
        Gravada(linha);
    }
};

}

class TnVenDMVenda : public TnComStatus, public nVenSFuncoes_U::IDMVenda {
    // A new sale has no properties yet, so there is nothing to note. A changed or deleted one may
    // alter the status of all its units, whichever column was touched.
    void Anotar(const TnDelta &linha) override
    {
        if (linha.Kind == ukInsert)
            return;
        const int64_t escritorio = linha.NewValue("CODIGOESCRIT").AsInteger(), venda = linha.NewValue("CODIGOVENDA").AsInteger();
        status.AnotarVenda(escritorio, venda);
        // The capture calls BaixadosPelaVenda now, while the sale and its properties can still be
        // read; the question comes after the deletion. If the query were moved into the body, it
        // would find no rows of this sale and offer nothing.
        if (linha.Kind == ukDelete)
            DepoisDeGravar([=, imoveis = BaixadosPelaVenda(escritorio, venda)] {
                OferecerReativacao(escritorio, imoveis, "A venda foi excluída", QString("Venda %1 excluída").arg(venda));
            });
    }
    void Gravada(const TnDelta &linha) override
    {
        if (linha.Kind != ukModify)
            return;
        const int64_t escritorio = linha.NewValue("CODIGOESCRIT").AsInteger(), venda = linha.NewValue("CODIGOVENDA").AsInteger();
        const bool cancelada = !linha.NewValue("DATACANCELAMENTO").IsNull();
        // Warnings about amounts that no longer agree are of use for a sale that stands. A
        // cancelled one has its open titles cancelled, so they are left out.
        if (!cancelada)
            NomearOQueFica(linha, escritorio, venda);
        // Goes on just when the sale passes from one state to the other. With the old date empty
        // and a new one set, both sides are true and the sale was cancelled now; with the old one
        // set and the new one empty, both are false and it was reopened. A date that was merely
        // corrected, or is still empty, ends here.
        if (cancelada != linha.OldValue("DATACANCELAMENTO").IsNull())
            return;
        // A reopened sale's properties may have been sold meanwhile.
        const QString dito = cancelada ? JaPago(escritorio, venda) : TambemEmOutraVenda(escritorio, venda);
        // The text has to be taken before this call: JaPago sums transfers that are still open,
        // and cancelling takes them out of that state, so that afterwards the sum would be zero.
        nVenEntidadeTitulo::AcompanharCancelamento(escritorio, venda, cancelada);
        DepoisDeGravar([=] {
            nVenDPRevisao_U::AtualizarTitulos();
            if (!dito.isEmpty())
                nShowMessage(dito);
            // Here the query can wait until after the storing, unlike in a deletion, because a
            // cancelled sale keeps its properties. By then the sale no longer counts as an open
            // one for the other sales either.
            if (cancelada)
                OferecerReativacao(escritorio, BaixadosPelaVenda(escritorio, venda), "A venda foi cancelada",
                                   QString("Venda %1 cancelada").arg(venda));
        });
    }
    /// Titles that are stored don't follow a corrected amount.
    void NomearOQueFica(const TnDelta &linha, int64_t escritorio, int64_t venda)
    {
        // A changed sale amount matters when instalments were already made from the old one;
        // without them the next run of "Gerar Parcelas" starts from the new amount.
        if (linha.NewValue("VALORTOTALVENDA") != linha.OldValue("VALORTOTALVENDA")
            && nVenSFuncoes_U::TemParcelaReceberGerada(escritorio, venda))
            DepoisDeGravar([] { DizerQueParcelasFicam("Esta venda"); });
        if (linha.NewValue("VALORTOTALCOMISSAO") == linha.OldValue("VALORTOTALCOMISSAO"))
            return;
        // The first entry may be an empty text, when the payable commissions fit. It is taken out
        // below, so that it leaves no blank row in the message.
        QStringList comissoes{ComissoesAPagarDemais(escritorio, venda)};
        const double total = linha.NewValue("VALORTOTALCOMISSAO").AsFloat();
        // What is to be received should equal the sale's commission, so a difference either way is
        // named, while payable commissions are named when they exceed it. With 400 stored and the
        // commission lowered to 300 it speaks; at 400 again it is silent. A sum of zero means that
        // none were generated, which isn't a disagreement.
        if (const double receber = nVenSFuncoes_U::CalcularTotalComissaoReceber(escritorio, venda);
            receber > 0 && RoundValor(receber - total) != 0)
            comissoes.prepend(QString("As comissões a receber gravadas somam %1, e a da venda é de %2. Exclua as que estão em aberto em "
                                      "\"Gerar Comissões a Receber\" (F8) e gere-as de novo.")
                                  .arg(Dinheiro(receber), Dinheiro(total)));
        comissoes.removeAll(QString());
        // Both findings share one message, joined here, rather than stopping the user twice.
        if (!comissoes.isEmpty())
            DepoisDeGravar([=] { nShowMessage(comissoes.join(u'\n')); });
    }
    void ValidarDado() override
    {
        TnComStatus::ValidarDado();
        // The dates are compared when one of them was changed in this edit. A sale stored long ago
        // with a cancellation before its date can therefore still have its other columns
        // corrected. A cancellation on the day of the sale is accepted, since the test is for
        // strictly earlier.
        const auto mudou = [this](const char *campo) { return !(Campo(campo).OldValue() == Campo(campo).AsVariant()); };
        if ((mudou("DATACANCELAMENTO") || mudou("DATAVENDA")) && !Campo("DATACANCELAMENTO").IsNull()
            && Campo("DATACANCELAMENTO").AsDateTime() < Campo("DATAVENDA").AsDateTime())
            throw EnField("DATACANCELAMENTO", "A venda não pode ser cancelada antes do dia em que foi feita.");
    }
    /// What the buyer has paid may go back to him, or stay with the owners, whose open parts are cancelled too. They may have had theirs
    /// before he paid.
    static QString JaPago(int64_t escritorio, int64_t venda)
    {
        // The condition serves three queries. It leaves its columns unqualified and the inner
        // queries qualify theirs, so in the last one it binds to the outer table R.
        const QString daVenda = "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA";
        // Counts what the buyer really handed over: the principal with adjustment, currency
        // variation, interest and fine, less the discount. Those extras may be null, and one null
        // would make the whole sum of that row null, so each is replaced by 0.
        const double pago = PegarValorCampo("VENDAPARCELARECEBERBAIXA",
                                            "sum(VALORBAIXA + coalesce(VALORACRESCIMOCONTRATUAL, 0) + coalesce(VALORVARIACAOMOEDA, 0) "
                                            "+ coalesce(VALORJURO, 0) + coalesce(VALORMULTA, 0) - coalesce(VALORDESCONTO, 0))",
                                            daVenda, {escritorio, venda})
                                .AsFloat();
        const double repassado = PegarValorCampo("VENDAPARCELAREPASSEBAIXA", "sum(VALORBAIXA)", daVenda, {escritorio, venda}).AsFloat();
        if (RoundValor(pago) == 0 && RoundValor(repassado) == 0)
            return {};
        // The owners were paid ahead of the buyer, so nothing came in that could go back to him
        // and what is left to settle is with them.
        if (RoundValor(pago) == 0)
            return "O comprador não pagou nada desta venda, mas os proprietários já receberam " + Dinheiro(repassado)
                + ": acerte com eles a devolução.";
        // Sums what the owners were still to get of instalments on which the buyer has paid
        // something. Transfers already paid in part count with their remainder: one of 250 with
        // 100 paid adds 150. Open transfers of instalments without any payment are left out,
        // because no money of the buyer stands behind them.
        const double repassar =
            PegarValorCampo("VENDAPARCELAREPASSE R",
                            "sum(VALORREPASSE - coalesce((select sum(B.VALORBAIXA) from VENDAPARCELAREPASSEBAIXA B "
                            "where B.CODIGOESCRIT = R.CODIGOESCRIT and B.CODIGOVENDA = R.CODIGOVENDA and B.CODIGOPARCELA = R.CODIGOPARCELA "
                            "and B.CODIGOPESSOAFIN = R.CODIGOPESSOAFIN), 0))",
                            daVenda
                                + " and SITUACAODOC in (1, 2) and exists (select 1 from VENDAPARCELARECEBERBAIXA P where P.CODIGOESCRIT = "
                                  "R.CODIGOESCRIT and P.CODIGOVENDA = R.CODIGOVENDA and P.CODIGOPARCELA = R.CODIGOPARCELA)",
                            {escritorio, venda})
                .AsFloat();
        return "O comprador já pagou " + Dinheiro(pago) + " desta venda."
            + (repassar > 0 ? " Foram cancelados os repasses em aberto dessas parcelas, de " + Dinheiro(repassar) + "." : "")
            + (repassado > 0 ? " Os proprietários já receberam " + Dinheiro(repassado) + "." : "")
            + " Se o dinheiro não volta ao comprador, acerte com os proprietários a parte deles.";
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        struct TnParte {
            const char *Classe, *Caption;
            bool Unica = false;
        };
        // The order is that of the tabs, and the tests fetch the details by it: 0 is the
        // properties and 6 the payable commissions. Unica marks those that hold a single row for a
        // sale.
        constexpr TnParte Partes[] = {{"TnVenDMVendaImovel", "Imóveis"},
                                      {"TnVenDMVendaVendedor", "Vendedores"},
                                      {"TnVenDMVendaComprador", "Compradores"},
                                      {"TnVenDMVendaParcelaReceberCab", "Pagador", true},
                                      {"TnVenDMVendaParcelaReceberCabGerar", "Planos de Pagamento"},
                                      {"TnVenDMVendaComissaoReceberCab", "Pagador da Comissão", true},
                                      {"TnVenDMVendaComissaoPagar", "Comissões a Pagar"}};
        TnDMClientDataSet::DepoisConfigurar(form);
        for (const TnParte &parte : Partes)
            if (TnDMClientDataSet *detalhe = CriarDetalhe(parte.Classe, ChavePrimaria(), parte.Caption); detalhe && parte.Unica) {
                zIriUtils::DesabilitaActionCadastrosUnico(*detalhe);
                detalhe->ConfigurarActionForm({nActFInserir}, true); // a sale that lacks its payer isn't done: the next one isn't meant yet
            }
    }
};
N_CLASSE(TnVenDMVenda);

class TnVenDMVendaImovel : public TnComStatus {
    // The old and the new property are both noted, since replacing one by the other changes two
    // units: the one that leaves the sale and the one that enters it.
    void Anotar(const TnDelta &linha) override
    {
        const int64_t escritorio = linha.NewValue("CODIGOESCRIT").AsInteger(), antes = linha.OldValue("CODIGOIMOVEL").AsInteger();
        for (const int64_t imovel : {antes, linha.NewValue("CODIGOIMOVEL").AsInteger()})
            status.AnotarImovel(escritorio, imovel);
        // In an insertion, or a change that keeps the property, none leaves the sale, so there is
        // nothing to reactivate.
        if (linha.Kind == ukInsert || (linha.Kind == ukModify && linha.NewValue("CODIGOIMOVEL").AsInteger() == antes))
            return;
        const int64_t venda = linha.NewValue("CODIGOVENDA").AsInteger();
        // As in the deletion of a sale, the list is read in the capture, before the write takes
        // the old property out of VENDAIMOVEL. It names that property alone, not the others of the
        // sale.
        DepoisDeGravar([=, imoveis = BaixadosPelaVenda(escritorio, venda, antes)] {
            OferecerReativacao(escritorio, imoveis, "A venda mudou", QString("Retirado da venda %1").arg(venda));
        });
    }
    void Gravada(const TnDelta &linha) override
    {
        // The checks below concern a property that has just come into the sale. A changed price of
        // the same one asks nothing again.
        if (linha.Kind == ukDelete || (linha.Kind == ukModify && linha.NewValue("CODIGOIMOVEL") == linha.OldValue("CODIGOIMOVEL")))
            return;
        // The fields are read when the deferred part runs, so it sees the row as it was stored.
        DepoisDeGravar([this] {
            const int64_t escritorio = Campo("CODIGOESCRIT").AsInteger(), imovel = Campo("CODIGOIMOVEL").AsInteger();
            if (const QString dito = TambemEmOutraVenda(escritorio, Campo("CODIGOVENDA").AsVariant(), imovel); !dito.isEmpty())
                nShowMessage(dito);
            OferecerBaixa(escritorio, imovel);
        });
    }
    /// What is sold isn't offered any more.
    void OferecerBaixa(int64_t escritorio, int64_t imovel) const
    {
        const Variant tipo = PegarValorCampo("VENDA", "TIPOVENDA", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA",
                                             {escritorio, Campo("CODIGOVENDA").AsInteger()});
        // The conditions run from left to right and the question is the last of them, so the user
        // is asked when the sale is of the right type, he has the right, and the property is
        // neither written off nor let. Otherwise the property stays as it is without a word.
        if (tipo.AsInteger() == nVenTipos::veImovel && DireitoUsuario().PegarDireito("actTnMobDPBaixaImovel") == "8"
            && !zIriSFuncoes_U::EhImovelBaixado(escritorio, imovel) && !zIriSFuncoes_U::EHImovelLocado(escritorio, imovel)
            && nMessageDlg(QString("O imóvel %1 foi vendido. Dar baixa nele, para que não seja mais oferecido?").arg(imovel),
                           mtConfirmation, {"Manter", "Baixar"})
                == 1)
            nShowMessage(zIriSFuncoes_U::BaixarImovelVendido(escritorio, imovel));
    }
};
N_CLASSE(TnVenDMVendaImovel);

/// The buyers share a sale, as its sellers do: the declarations and the transfers go by it. The next one is offered the rest.
class TnComParticipacao : public TnDMClientDataSet {
protected:
    // The shares of the other rows are taken from 100 and the result is kept from falling below
    // zero, so stored shares that already exceed the whole propose 0 and not a negative part.
    double Resto() const { return std::max(100 - SomaDasOutrasPartes(*this, "PARTICIPACAO"), 0.0); }
    virtual void ProporParte() { Campo("PARTICIPACAO") = Resto(); }

private:
    // The base prepares the new row first, then the proposal is written over it. ProporParte is
    // virtual: buyers get the plain rest, and sellers a suggestion that depends on who they are.
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        ProporParte();
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // Refuses a sum above the whole: 60 stored and 50 entered is too much. Less is accepted,
        // because the rows come in one by one and the sum reaches 100 with the last.
        ExigirPartesDoTodo(*this, "PARTICIPACAO");
    }
};
N_CLASSE_COMO(TnVenDMVendaComprador, TnComParticipacao);

/// An owner is offered his part of the properties: with the whole for the first one, nothing would be left for the others.
class TnVenDMVendaVendedor : public TnComParticipacao {
    TnSugestoes sugestoes{*this};
    void DataModuleCreate() override
    {
        TnComParticipacao::DataModuleCreate();
        // Ties the share to the person: when the code is filled in, the function works out the
        // proposal anew. A share that the user typed himself is kept.
        sugestoes.Seguir("PARTICIPACAO", {"CODIGOPESSOAFIN"}, [this]() -> Variant {
            const double resta = Resto();
            // The owner's percentage is weighted by the price of each property. With 60 % of one
            // sold for 1,000 and 20 % of one for 3,000 he has (60,000 + 60,000) / 4,000 = 30 %.
            // The left join keeps the properties he doesn't own in the second sum; an inner join
            // would give him too large a part. The question marks are filled in the order of the
            // text, those of the join first.
            const Variant parte = PegarValorCampo("VENDAIMOVEL V left join IMOVELPESSOA P on P.CODIGOESCRIT = V.CODIGOESCRIT "
                                                  "and P.CODIGOIMOVEL = V.CODIGOIMOVEL and P.CODIGOPESSOAFIN = ? "
                                                  "and P.TIPOVINCULO = ? and coalesce(P.BAIXA, '0') = '0'",
                                                  "sum(cast(V.VALORVENDA as double precision) * P.PORCENTAGEM), sum(V.VALORVENDA)",
                                                  "V.CODIGOESCRIT = ? and V.CODIGOVENDA = ?",
                                                  {Campo("CODIGOPESSOAFIN").AsInteger(), int(zIriTipos::gpProprietario),
                                                   Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOVENDA").AsVariant()});
            const double doDono = RoundValor(Dividir(parte[0].AsFloat(), parte[1].AsFloat()), 4);
            // An owner is held to what the other sellers leave. Someone who owns none of the
            // properties, or a row without a person yet, gets the whole rest.
            return doDono > 0 ? std::min(doDono, resta) : resta;
        });
    }
    void ProporParte() override { sugestoes.Sugerir("PARTICIPACAO"); }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnComParticipacao::nDataSetProviderAfterUpdateRecord(linha);
        const auto mudou = [&](const char *coluna) { return linha.NewValue(coluna) != linha.OldValue(coluna); };
        // An added or removed seller counts as well as a changed person or share, because stored
        // transfers were split among the earlier ones. Other columns don't enter into that split
        // and pass in silence.
        if ((linha.Kind != ukModify || mudou("CODIGOPESSOAFIN") || mudou("PARTICIPACAO"))
            && nVenSFuncoes_U::TemRepasseGerado(linha.NewValue("CODIGOESCRIT").AsInteger(), linha.NewValue("CODIGOVENDA").AsInteger()))
            DepoisDeGravar([] {
                nShowMessage(
                    "Esta venda já tem repasses gravados, que ficam com os vendedores e participações de antes. Para que sigam os de "
                    "agora, exclua-os em \"Gerar Repasses aos Proprietários\" (F8) e gere-os de novo.");
            });
    }
};
N_CLASSE(TnVenDMVendaVendedor);

/// Who pays the instalments of a sale, or its commission.
template <nVenTipos::TnTipoParcela Tipo> class TnPagador : public TnDMClientDataSet {
protected:
    // Moves the open documents from the old payer to the new one. Tipo chooses whether those of
    // the instalments or those of the commission go along; the result is how many were moved, and
    // with none the user hears nothing.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
        const int64_t antes = linha.OldValue("CODIGOPESSOAFIN").AsInteger(), agora = linha.NewValue("CODIGOPESSOAFIN").AsInteger();
        if (linha.Kind != ukModify || antes == agora)
            return;
        const int64_t documentos = nVenEntidadeTitulo::AcompanharPagador(Tipo, linha.NewValue("CODIGOESCRIT").AsInteger(),
                                                                         linha.NewValue("CODIGOVENDA").AsInteger(), antes, agora);
        if (documentos > 0)
            DepoisDeGravar([documentos] {
                AtualizarDM("TnLocDMBOLETO");
                nShowMessage(QString("Boletos e promissórias em aberto que passaram ao novo pagador: %1. Os que já foram entregues ou "
                                     "registrados no banco ainda têm o anterior.")
                                 .arg(documentos));
            });
    }
};

class TnVenDMVendaParcelaReceberCab : public TnPagador<nVenTipos::paSaldo> {
    // The base deals with a changed payer first. A new amortization system is a separate matter:
    // it would give other instalments, so those already stored are named.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnPagador::nDataSetProviderAfterUpdateRecord(linha);
        if (linha.Kind == ukModify && linha.NewValue("TIPOPARCELAMENTO") != linha.OldValue("TIPOPARCELAMENTO")
            && nVenSFuncoes_U::TemParcelaReceberGerada(linha.NewValue("CODIGOESCRIT").AsInteger(),
                                                       linha.NewValue("CODIGOVENDA").AsInteger()))
            DepoisDeGravar([] { DizerQueParcelasFicam("Esta venda"); });
    }
};
N_CLASSE(TnVenDMVendaParcelaReceberCab);
N_CLASSE_COMO(TnVenDMVendaComissaoReceberCab, TnPagador<nVenTipos::paComissaoRec>);

/// Late instalments bear the interest of their plan, and renegotiations start from it.
class TnVenDMVendaParcelaReceberCabGerar : public TnDMClientDataSet {
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        // Throws when instalments hang on the plan, which stops the deletion before anything is
        // removed.
        ExigirSemParcelas(Campo("TIPOPARCELA").AsVariant());
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // Stored instalments carry the type the plan had when they were generated, so the old type
        // is looked up and not the one just entered. With the new type the search would find none,
        // and they would be left without their plan.
        if (const Variant tipo = Campo("TIPOPARCELA").OldValue();
            nClientDataSet.State() == dsEdit && tipo != Campo("TIPOPARCELA").AsVariant())
            ExigirSemParcelas(tipo);
    }
    /// Late ones follow the plan's new interest and fine by themselves.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
        const auto mudou = [&](const char *coluna) { return linha.NewValue(coluna) != linha.OldValue(coluna); };
        // The listed columns shape the number, dates or amounts of the instalments. Interest does
        // so under SAC and Price, where it is part of the amount; elsewhere it is charged on delay
        // and is read when needed. The lookups in the database come last and are skipped when no
        // such column changed.
        if (linha.Kind == ukModify
            && (std::ranges::any_of(std::initializer_list<const char *>{"VALORPARCELAR", "QTDPARCELA", "PRIMEIROVENCIMENTO",
                                                                        "TIPOVENCIMENTOPARC", "PRAZOENTREPARCELA", "TIPOREAJUSTE",
                                                                        "PERCENTUALREAJUSTE", "CODIGOMOEDAREAJUSTE", "MONTANTEREAJUSTE",
                                                                        "DATAINICIOREAJUSTE"},
                                    mudou)
                || (mudou("JUROSACRESCIMO") && TemJurosNasParcelas()))
            && TemParcelas(linha.NewValue("TIPOPARCELA")))
            DepoisDeGravar([] { DizerQueParcelasFicam("Este plano"); });
    }
    bool TemJurosNasParcelas() const
    {
        return PegarTemRegistro(
            "VENDAPARCELARECEBERCAB", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA and TIPOPARCELAMENTO in (:SAC, :PRICE)",
            {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOVENDA").AsVariant(), nVenTipos::tpSac, nVenTipos::tpPrice});
    }
    // An instalment belongs to a plan when its TIPOPROCESSO equals the plan's type and the
    // sequence is the same. The type is a parameter because the callers may need the old one or
    // the current one.
    bool TemParcelas(const Variant &tipo) const
    {
        return PegarTemRegistro(
            "VENDAPARCELARECEBER", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA and TIPOPROCESSO = :TIPO and SEQPARCELA = :SEQ",
            {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOVENDA").AsVariant(), tipo, Campo("SEQPARCELA").AsVariant()});
    }
    void ExigirSemParcelas(const Variant &tipo) const
    {
        if (TemParcelas(tipo))
            throw Exception("Este plano já tem parcelas gravadas. Exclua-as antes, em \"Gerar Parcelas\" (F8).");
    }
};
N_CLASSE(TnVenDMVendaParcelaReceberCabGerar);

class TnVenDMVendaComissaoPagar : public TnDMClientDataSet {
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        // Checked after the row is posted, so the commission just entered is in the sum. The
        // excess is pointed out and the row stays.
        if (const QString dito = ComissoesAPagarDemais(Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOVENDA").AsInteger());
            !dito.isEmpty())
            nShowMessage(dito);
    }
};
N_CLASSE(TnVenDMVendaComissaoPagar);

class TnVenDMFPRCFGVENDA : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        // The settings are a single row, so the actions that would add another are switched off.
        zIriUtils::DesabilitaActionCadastrosUnico(*this);
    }
};
N_CLASSE(TnVenDMFPRCFGVENDA);

}
