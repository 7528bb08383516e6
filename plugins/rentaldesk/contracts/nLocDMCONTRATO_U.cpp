/*
 * Guards a rental contract while it is edited, and opens its three detail sets under the same
 * primary key. Two rules throw: a newly chosen tenant must not be deactivated, and a contract with
 * receipts can't be deleted. The rest only warns: before the post, old and new values decide which
 * checks matter, and these are handed to DepoisDeGravar, reading the contract's fields again when
 * they run. Inserting a contract also adds its configuration row with proposed due days.
 */
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nUtilDB.h"
#include "zIriUtils.h"

namespace nLocDMCONTRATO_U {

class TnLocDMCONTRATO : public TnDMClientDataSet {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe("TnLocDMCONTRATOLOCACAO", ChavePrimaria(), "Vigências e Valores");
        // The pointer is tested because the call below takes a reference.
        if (TnDMClientDataSet *dias = CriarDetalhe("TnLocDMCONTRATOCONFIGURACAO", ChavePrimaria(), "Vencimentos e IRRF"))
            zIriUtils::DesabilitaActionCadastrosUnico(*dias);
        CriarDetalhe("TnLocDMCONTRATOEVENTOCALC", ChavePrimaria(), "Eventos Calculados");
    }

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // Only a changed tenant is looked up, so a contract whose tenant was deactivated later can
        // still be edited and saved.
        const TField &inquilino = Campo("CODIGOPESSOAFIN");
        if (!(inquilino.OldValue() == inquilino.AsVariant())
            && PegarTemRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN = ? and BAIXADO = '1'", {inquilino.AsVariant()}))
            throw EnField("CODIGOPESSOAFIN", "Este inquilino está desativado. Reative-o em Pessoas, ou escolha outro.");
    }

    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        // What follows only shows messages, so a post without a form skips it. Rules that must
        // hold there too belong above this line or in ValidarDado.
        if (!Form())
            return;
        const auto mudou = [this](const char *campo) { return !(Campo(campo).OldValue() == Campo(campo).AsVariant()); };
        // The count comes last, so the database is asked only when the tenant of an existing
        // contract has really changed.
        if (nClientDataSet.State() == dsEdit && mudou("CODIGOPESSOAFIN") && Recibos() > 0)
            DepoisDeGravar([] {
                nShowMessage("Os recibos já gravados deste contrato continuam em nome do inquilino anterior. Os que estão em aberto podem "
                             "ser excluídos e gerados de novo.\n\nA DIMOB e os informes declaram o contrato inteiro em nome do inquilino "
                             "atual. Se entrou outra pessoa, volte ao anterior, dê baixa neste contrato e inclua um para ela.");
            });
        // An open contract has its property checked, a written-off one its dates, never both.
        // Reopening a contract changes BAIXADO to false and so checks the property again, since
        // another contract may have taken it meanwhile. A date typed while the contract stays open
        // checks nothing.
        if ((mudou("CODIGOIMOVEL") || mudou("BAIXADO")) && !Campo("BAIXADO").AsBoolean())
            DepoisDeGravar([this] { ConferirImovel(); });
        if ((mudou("BAIXADO") || mudou("DTBAIXA")) && Campo("BAIXADO").AsBoolean())
            DepoisDeGravar([this] {
                ConferirDia();
                ConferirRecibos();
            });
    }
    /// A year is easily mistyped, and the contract would go on being billed.
    void ConferirDia()
    {
        const TDateTime baixa = Campo("DTBAIXA").AsDateTime();
        // Only a later month warns: on 20/03, a date of 31/03 passes silently, but 05/04 gives
        // 01/04, which is after today.
        if (StartOfTheMonth(baixa) > PegarDataServidor(true))
            nShowMessage(QString("Este contrato continua a ser cobrado até %1. Se ele já terminou, corrija a Data da Baixa.")
                             .arg(FormatDateTime("dd/mm/yyyy", baixa)));
    }
    /// The month's receipts were made for a tenant who stays. One whose agreed period was over by then paid for the right days, and a last
    /// receipt has them, too, unless the contract was taken back after it.
    void ConferirRecibos()
    {
        const TDateTime baixa = Campo("DTBAIXA").AsDateTime();
        // The search starts at the first month not fully used. Leaving on 15/03 starts it at
        // 01/03. Leaving on 31/03 adds one day and starts it at 01/04, and 30/03 needs two days to
        // get there, as one would give 31/03 and count March as unfinished. A last receipt,
        // RESCISAO = 1, from the month of leaving onwards silences the warning. The values are
        // listed in the order in which the parameters appear in the text.
        const Variant meses = PegarValorCampo(
            "RECIBO R", "min(R.DTREFERENCIA), max(R.DTREFERENCIA)",
            "R.CODIGOESCRIT = :ESCRIT and R.CODIGOCONTRATO = :CONTRATO and R.DTREFERENCIA >= :MES and exists (select 1 from CONTRATOLOCACAO F "
            "where F.CODIGOESCRIT = R.CODIGOESCRIT and F.CODIGOCONTRATO = R.CODIGOCONTRATO and F.DTVIGFIM > :BAIXA) and not exists (select 1 "
            "from RECIBO U where U.CODIGOESCRIT = R.CODIGOESCRIT and U.CODIGOCONTRATO = R.CODIGOCONTRATO and U.RESCISAO = 1 "
            "and U.DTREFERENCIA >= :DABAIXA)",
            {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOCONTRATO").AsVariant(), StartOfTheMonth(baixa + (DayOf(baixa) == 30 ? 2 : 1)),
             baixa, StartOfTheMonth(baixa)}); // 30 days are a whole month
        // An aggregate without GROUP BY gives a row even when no receipt matches, so nothing found
        // shows as null.
        if (meses[0].IsNull())
            return;
        const auto mes = [&](int i) { return FormatDateTime("mm/yyyy", meses[i].AsDateTime()); };
        nShowMessage(
            QString("Depois de %1 este contrato ainda tem recibos de meses inteiros, %2. Exclua-os e, para cobrar os dias até a saída, use "
                    "Rescindir Contrato.")
                .arg(FormatDateTime("dd/mm/yyyy", baixa), mes(0) == mes(1) ? "de " + mes(0) : QString("de %1 a %2").arg(mes(0), mes(1))));
    }
    // Counts the receipts of all months, last ones included, for both the tenant warning and the
    // stop on deletion.
    int64_t Recibos() const
    {
        return PegarQtdRegistro("RECIBO", "CODIGOESCRIT = :ESCRIT and CODIGOCONTRATO = :CONTRATO",
                                {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOCONTRATO").AsVariant()});
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        // Unlike the warnings, this doesn't depend on a form: the exception stops any deletion
        // that comes through here.
        if (const int64_t recibos = Recibos(); recibos > 0)
            throw Exception(
                QString("O contrato tem recibos gravados: %1. Exclua-os antes, em Gerar Recibos do Mês, ou passe o contrato para "
                        "Baixado.")
                    .arg(recibos));
    }
    /// The next contract may be entered early, but one property has one rent.
    void ConferirImovel()
    {
        // An empty BAIXADO counts as open. The message doesn't end the method, so the search for
        // another contract below still runs and both warnings may appear.
        if (!PegarTemRegistro(
                "IMOVEL",
                "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and NEGOCIACAO in (:LOCACAO, :AMBAS) "
                "and coalesce(BAIXADO, '0') = '0'",
                {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), zIriTipos::tnLocacao, zIriTipos::tnVendaLocacao}))
            nShowMessage(QString("O imóvel %1 está baixado, ou a sua Negociação não é Locação: enquanto for assim, nada será cobrado.")
                             .arg(Campo("CODIGOIMOVEL").AsString()));
        // The periods aren't compared here, which is why the message speaks of them with a
        // condition. The left join keeps a contract whose person isn't found, and the lowest
        // contract code comes first.
        const Variant outro =
            PegarValorCampo("CONTRATO C left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = C.CODIGOPESSOAFIN", "C.CODIGOCONTRATO, P.NOME",
                            "C.CODIGOESCRIT = :ESCRIT and C.CODIGOIMOVEL = :IMOVEL and C.CODIGOCONTRATO <> :CONTRATO "
                            "and coalesce(C.BAIXADO, '0') = '0' order by C.CODIGOCONTRATO",
                            {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), Campo("CODIGOCONTRATO").AsVariant()});
        if (!outro[0].IsNull())
            nShowMessage(
                QString("O imóvel %1 já está alugado pelo contrato %2, de %3. Enquanto as vigências coincidirem e ele não for baixado, "
                        "só um dos dois será cobrado.")
                    .arg(Campo("CODIGOIMOVEL").AsString(), outro[0].AsString(), outro[1].AsString()));
    }

    /// Receipts are made only for contracts that have their due days: a new one gets a proposal.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        using namespace zIriTipos;
        // Only an insert proposes days, so those changed later aren't overwritten. The DT columns
        // take days of the month here, not dates: bonus until 5, due on 10, fine from 11, transfer
        // on 15. TnDias(10) gives the same four numbers, so a change to one place needs the other.
        if (linha.Kind == ukInsert)
            InsertRegistro(
                "CONTRATOCONFIGURACAO",
                "CODIGOESCRIT, CODIGOCONTRATO, DTVENCBONIF, DTVENCIMENTO, DTVENCMULTA, DTREPASSE, VENCIMENTO, REPASSE, CONSIDERA",
                {linha.NewValue("CODIGOESCRIT"), linha.NewValue("CODIGOCONTRATO"), 5, 10, 11, 15, mcMesSeguinte, mcMesSeguinte,
                 tdInformado});
    }
};
N_CLASSE(TnLocDMCONTRATO);

}
