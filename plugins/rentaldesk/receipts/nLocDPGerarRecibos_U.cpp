/*
 * Generates a month's rent receipts for review, stores them with their titles, prints what was
 * stored and deletes stored receipts; a derived class does the same for the last receipt of a
 * contract that ends. Propor builds a fresh lote from the parameters and fills the grid through a
 * callback; Gravar writes the lote in one transaction and then copies the new numbers into the
 * grid. Grid and lote belong together, since a row holds the position of its receipt in
 * lote->Recibos. The derived class replaces single virtual steps, while the order of the calls
 * stays in the base class.
 */
#include "nConsultar.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nLocDPGerarRecibo_U.h"
#include "nLocDPRevisao_U.h"
#include "nLocServicoBaixaRecibo.h"
#include "nUtilInclusao.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using namespace nLocEntidadeRecibo;
using nLocDPGerarRecibo_U::TnLocDPGerarRecibo;

namespace nLocDPGerarRecibos_U {

/// Whoever has contracts or fixed entries open would still see them as they were. What is being typed there is left alone.
static void AtualizarAbertos()
{
    // The two modules are recognised by class name, so renaming one of those classes means
    // changing the list here too.
    ParaCadaDM([](TnDM &modulo) {
        auto *cadastro = dynamic_cast<TnDMClientDataSet *>(&modulo);
        if (!cadastro || !QStringList{"TnLocDMCONTRATO", "TnLocDMLCTOFIXO"}.contains(cadastro->ClassName()))
            return;
        // One detail in edit is enough to skip the whole module, because Refresh is called on the
        // module and not on single datasets.
        bool digitando = cadastro->nClientDataSet.Editando();
        for (int i = 0; i < cadastro->DetalheCount(); ++i)
            digitando = digitando || cadastro->GetDetalhes(i)->nClientDataSet.Editando();
        if (!digitando)
            cadastro->Refresh();
    });
}

/// The month's receipts: made, looked at, stored with their owners' titles.
class TnLocDPGerarRecibos : public nLocDPRevisao_U::TnLocDPRevisao {
protected:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnLocDPRevisao::DepoisConfigurar(form);
        // Set before the F6 button is made, because the button is given this same handler; set
        // later, it would get an empty one.
        nDBGrid.OnDblClick = [this] { MostrarLinhas(); };
        form.CriarToolButton("Lançamentos", "Os lançamentos do recibo", "F6", nDBGrid.OnDblClick, "buscar");
        form.CriarToolButton("Imprimir Recibos", "Imprimir os recibos gravados", "Ctrl+F6", [this] { Imprimir(); }, "imprimir");
        form.CriarToolButton("Excluir Gravados", "Excluir os recibos em aberto que já foram gravados para o mês", "F8",
                             [this] { Excluir(); });
    }

    bool Propor() override
    {
        // A new object on each run, so that no receipts or warnings of an earlier proposal remain
        // in it.
        lote.emplace(Param("pPrevia").AsBoolean());
        LerEscolha(*lote);
        // Atual() finds the receipt by the position in the first value, so this has to run before
        // r is added to Recibos: with two receipts already there, the third gets position 2.
        lote->ConvertObjToCds = [this](const TRecibo &r) {
            nClientDataSet.AppendRecord({lote->Recibos.size(), Variant(), r.Referencia.Imovel->CodigoImovel, r.Contrato().NomeInquilino,
                                         r.DataVencimento(), r.ValorAluguel(), r.ValorBonificado(), r.AluguelComMulta(), r.DataRepasse(),
                                         r.ValorRepasse()});
        };
        Gerar();
        for (const QString &aviso : lote->Avisos)
            Msg(ntMsgAviso, aviso);
        // A preview fills the grid too but returns false, just like a run without receipts.
        return !lote->Previa && !lote->Recibos.empty();
    }

    QString NadaProposto() const override
    {
        const TDateTime mes = StartOfTheMonth(Param("pReferencia").AsDate());
        // Counts what is already stored for the month and the chosen properties. The base class's
        // own message is used only when the count is 0; otherwise the text says how to get rid of
        // the stored ones.
        const int64_t gravados = PegarValorCampo("RECIBO", "count(*)",
                                                 "CODIGOESCRIT = :ESCRIT and DTREFERENCIA = :MES"
                                                     + FiltroInclusion("CODIGOIMOVEL", Param("pCodigoImovel").AsString()),
                                                 {Escritorio(), mes})
                                     .AsInteger();
        return gravados == 0 ? TnLocDPRevisao::NadaProposto()
                             : QString("Os recibos de %1 já estão gravados: %2. Para gerá-los de novo, exclua-os antes (F8).")
                                   .arg(FormatDateTime("mm/yyyy", mes))
                                   .arg(gravados);
    }

    void Descartar() override
    {
        // lote and the range go together with the rows: a row without lote would leave Atual()
        // nothing to look up, and a range left over would send Imprimir() on to an empty lote.
        TnLocDPRevisao::Descartar();
        lote.reset();
        primeiro = ultimo = 0;
    }

    void Gravar() override
    {
        TnTransacao transacao;
        lote->GravarRecibo(lote->Recibos);
        // Declared after transacao, so on a failure the proposal is discarded first and the
        // transaction object is destroyed afterwards. A failure inside GravarRecibo comes before
        // the guard exists and doesn't discard the proposal.
        auto desfeitos = qScopeGuard([this] { Descartar(); }); // they have numbers that a failure from here on takes back
        nLocServicoBaixaRecibo::TServicoBaixaRecibo().GravarTitulo(lote->Recibos);
        AoGravar();
        transacao.Commit();
        // The receipts are committed now, so a failure in the refresh or in the loop below must no
        // longer discard their rows and numbers.
        desfeitos.dismiss();
        SetTemAlteracao(false);
        AtualizarAbertos();

        nClientDataSet.ForEach([this] {
            const int64_t codigo = Atual().CodigoRecibo;
            // A receipt without a number stays out of the range, and its row is left as it is.
            if (codigo == 0)
                return;
            // Here 0 stands for "none yet", and std::min alone would never get away from it. The
            // numbers 502, 501 and 503 end up as 501 and 503.
            primeiro = primeiro == 0 ? codigo : std::min(primeiro, codigo);
            ultimo = std::max(ultimo, codigo);
            TnEdicao edicao(nClientDataSet);
            nClientDataSet["CODIGORECIBO"] = codigo;
            edicao.Post();
        });
        // Counts by the range, which takes the numbers of one run as consecutive: 501 to 503 gives
        // 3. Without the test for 0, an empty range would be reported as 1.
        Msg(ntMsgConfirmacao, QString("Recibos gravados: %1.").arg(primeiro == 0 ? 0 : ultimo - primeiro + 1));
    }

    virtual void Gerar() { lote->GerarRecibo(); }
    /// Asks first; nothing when the person doesn't want it after all.
    virtual std::optional<TnLocDPGerarRecibo::TnExclusao> ExcluirGravados(TnLocDPGerarRecibo &gravados) const
    {
        // Changes only the wording of the question; one property chosen or one exempted is enough
        // for the narrower text.
        const bool todos = gravados.CodigoImovel.isEmpty() && gravados.CodigoImovelNaoGerar.isEmpty();
        if (!ConfirmarExclusao(
                QString("os recibos em aberto de %1 %2")
                    .arg(FormatDateTime("mm/yyyy", gravados.Referencia), todos ? "de todos os imóveis" : "dos imóveis escolhidos")))
            return {};
        return gravados.ExcluirGravados();
    }
    static bool ConfirmarExclusao(const QString &recibos)
    {
        // 0 is the place of "Sim" in the list; any other answer counts as a refusal.
        return nMessageDlg(QString("Excluir %1?").arg(recibos), mtConfirmation, {"Sim", "Não"}, 1) == 0;
    }
    /// Within the transaction that stores them.
    virtual void AoGravar() {}
    virtual void LerEscolha(TnLocDPGerarRecibo &destino) const
    {
        // Fills whichever object it is given, lote when proposing and a temporary one when
        // deleting, so both read the choice in the same way. The month is cut to its first day:
        // the 17th becomes the 1st.
        destino.CodigoEscrit = Escritorio();
        destino.Referencia = StartOfTheMonth(Param("pReferencia").AsDate());
        destino.CodigoImovel = Param("pCodigoImovel").AsString();
        destino.CodigoImovelNaoGerar = Param("pCodigoImovelNaoGerar").AsString();
    }

    // Empty before the first proposal and after Descartar(), so code that uses it needs a proposal
    // first.
    std::optional<TnLocDPGerarRecibo> lote;

private:
    // The position is kept in the row itself, so the result doesn't depend on where the row stands
    // in the grid. Needs a current row and a filled lote.
    const TRecibo &Atual() const { return *lote->Recibos.at(size_t(nClientDataSet["POSICAO"].AsInteger())); }

    void Excluir()
    {
        // A separate object, so that the proposal in lote is still there when the person declines.
        TnLocDPGerarRecibo gravados(false);
        LerEscolha(gravados);
        if (!gravados.Referencia)
            throw Exception("Informe o mês.");
        const auto exclusao = ExcluirGravados(gravados);
        if (!exclusao)
            return;
        const auto [excluidos, mantidos, reabertos] = *exclusao;
        // The grid may show receipts that are gone now, so the proposal and the range for printing
        // are dropped as well.
        Descartar();
        AtualizarAbertos();
        nShowMessage(QString("Recibos excluídos: %1.").arg(excluidos)
                     + (mantidos ? QString(" Mantidos, por terem baixa, negociação ou nota: %1. As baixas são estornadas em Estornar "
                                           "Recebimentos e Repasses.")
                                       .arg(mantidos)
                                 : QString())
                     + (reabertos ? " O contrato voltou a vigorar." : ""));
    }

    void MostrarLinhas() const
    {
        // Without a current row there is no position for Atual() to look up.
        if (nClientDataSet.IsEmpty())
            return;
        TnFrmConGridRapida janela(QString("Lançamentos do Imóvel %1").arg(Atual().Referencia.Imovel->CodigoImovel));
        TnClientDataSet &linhas = janela.nClientDataSet;
        linhas.FieldDefs = {{"Parte", ftString, 12},
                            {"Pessoa", ftString, 100},
                            {"Evento", ftString, 60},
                            {"Observação", ftString, 100},
                            {"Valor", ftFMTBcd, 0, 2}};
        linhas.CreateDataSet();
        // Lines of zero are left out. The test is on ValorLancado and not on the signed value that
        // is shown, since that one would drop the negative lines too.
        for (const TReciboEvento &l : Atual().Eventos)
            if (l.ValorLancado > 0)
                linhas.AppendRecord({l.TipoPessoa == zIriTipos::gpInquilino ? "Inquilino" : "Proprietário",
                                     PegarValorCampo("PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = :PESSOA", {l.CODIGOPESSOAFIN}),
                                     PegarValorCampo("EVENTO", "DSEVENTO", "CODIGOEVENTO = :EVENTO", {l.Evento.CodigoEvento}), l.Observacao,
                                     l.ValorComSinal()});
        janela.ShowModal();
    }

    void Imprimir() const
    {
        // A range also means that lote is filled, because Descartar() clears both; the lines below
        // rely on it.
        if (primeiro == 0)
            throw Exception("Gere e grave os recibos primeiro.");
        const auto imprimir = ExigirDMNovo<TnDMPowerParam>("TnLocDPImprimirRecibos");
        // Has to come before the assignments. The printing module also filters by pCodigoImovel,
        // which isn't set here, and a value left in it would narrow the range.
        imprimir->LimparParamsINI();
        imprimir->Param("pCodigoEscrit") = lote->CodigoEscrit;
        imprimir->Param("pReferencia") = lote->Referencia;
        // First and last number as one text, such as 501..503, which the printing module hands to
        // FiltroInclusion.
        imprimir->Param("pCodigoRecibo") = QString("%1..%2").arg(primeiro).arg(ultimo);
        imprimir->Executar();
    }

    int64_t primeiro = 0, ultimo = 0; ///< of those that were stored
};
N_CLASSE(TnLocDPGerarRecibos);

/// Ends a contract on a day: its last receipt has the rent up to there, and what comes of the termination.
class TnLocDPRescindirContrato : public TnLocDPGerarRecibos {
    TDateTime Data() const { return Param("pDataRescisao").AsDate(); }
    /// Whoever mistook the day or the property begins again.
    std::optional<TnLocDPGerarRecibo::TnExclusao> ExcluirGravados(TnLocDPGerarRecibo &gravados) const override
    {
        // Checked before the receipt is looked up. The question then names the very receipt that
        // is passed on for deletion, so what is confirmed and what is deleted can't differ.
        if (gravados.CodigoImovel.isEmpty())
            throw EnParam("pCodigoImovel", "Informe o imóvel.");
        const auto recibo = gravados.ReciboAntesDaRescisao(Data());
        if (!ConfirmarExclusao(QString("o recibo %1de %2, do %3")
                                   .arg(recibo.Rescisao ? "de rescisão " : "", FormatDateTime("mm/yyyy", recibo.Mes), recibo.Contrato)))
            return {};
        return gravados.ExcluirGravados(recibo);
    }
    void LerEscolha(TnLocDPGerarRecibo &destino) const override
    {
        destino.CodigoEscrit = Escritorio();
        // An empty day stays an empty month, which Excluir() refuses.
        destino.Referencia = Data() ? StartOfTheMonth(Data()) : TDateTime();
        destino.CodigoImovel = Param("pCodigoImovel").AsString();
    }
    void Gerar() override
    {
        lote->GerarRescisao(Data(), Param("pLancarMulta").AsBoolean(), Param("pMultaRateada").AsBoolean());
        // Without a receipt the warnings are the reason, so they are raised as an error tied to
        // the day's parameter and Propor stops. Warnings that come along with a receipt are left
        // for Propor to show.
        if (lote->Recibos.empty() && !lote->Avisos.isEmpty())
            throw EnParam("pDataRescisao", lote->Avisos.join(u'\n'));
        // Referencia is the first of the month as LerEscolha sets it, not the day itself. On 20
        // May, a termination on 31 May gives 1 May and adds no warning, while 3 June gives 1 June
        // and does. It is put ahead of the other warnings, so Propor shows it first.
        if (lote->Referencia > PegarDataServidor(true)) // a year is easily mistyped
            lote->Avisos.prepend(
                QString("O dia %1 ainda não chegou: até lá o contrato continua a ser cobrado.").arg(FormatDateTime("dd/mm/yyyy", Data())));
    }
    void AoGravar() override
    {
        // Runs before Commit in Gravar, so when a contract can't be saved, its receipt and titles
        // aren't committed either.
        for (const auto &recibo : lote->Recibos) {
            const auto &contrato = recibo->Contrato();
            nLocEntidadesRepInf::TFabricaRepCds::CriarContratoRep()->save(contrato);
            // Somebody may have written it off before, on another day.
            UpDateValorCampo("CONTRATO", "DTBAIXA", contrato.DadosBaixa.Data, "CODIGOESCRIT = :ESCRIT and CODIGOCONTRATO = :CONTRATO",
                             {contrato.CodigoEscrit, contrato.CodigoContrato});
        }
    }
};
N_CLASSE(TnLocDPRescindirContrato);

}
