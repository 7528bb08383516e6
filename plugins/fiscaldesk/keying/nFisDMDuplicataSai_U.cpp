/*
 * Guards the keying of duplicates and of their instalments with one base class, which tells the
 * two tables apart by whether the dataset has NUMEROPARCELA. Permission is checked when an edit
 * starts, before a deletion and again on validation, mostly against what the database holds and
 * not just the row on screen. Once a deletion is accepted, the update step clears the accounting
 * entries and the withheld taxes settled by the receipts, while the stored duplicate can still be
 * read.
 */
#include "nConfirma.h"
#include "nDMClientDataSet.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nFisContabilizacao.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisServicosRetidoDuplicata_U.h"
#include "nFisSfuncoesDuplicatas_U.h"
#include "nPeriodoDigitado.h"
#include "nServicoArquivoMorto.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nDMControleUsuario_U::ControleUsuario;
using nFisServicosRetidoDuplicata_U::TnFisServicosRetidoDuplicata;

namespace nFisDMDuplicataSai_U {

/// Who may not receive the duplicates of a day may not change them either. What is deleted takes its receipts and its accounting
/// entries along; the person is asked first. What is corrected must still fit its receipts.
class TnDeDuplicata : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        // An instalment isn't due before its duplicate, nor is that before its exit.
        TField &data = Campo(EhParcela() ? "DATAVENCIMENTO" : "DATALCTOFIS");
        // The fields are read when the period is asked for, so it follows the current row. With an
        // origin of 10/03/2024, a date of 20/05/2024 gives 01/05/2024 and 10/03/2024, while a date
        // in March gives 10/03/2024 twice. Without an origin both stay zero.
        TnPeriodoDigitado::Usar(data, [this, &data]() -> TnPeriodoDigitado::TnPeriodo {
            const Variant empresa = Campo("CODIGOEMPRESA").AsVariant();
            const Variant origem = EhParcela()
                ? Duplicata({empresa, Campo("CODIGOESTAB").AsVariant(), Campo("CHAVEDUPLICATASAI").AsVariant()})[1]
                : PegarValorCampo("LCTOFISSAI", "DATALCTOFIS", "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE",
                                  {empresa, Campo("CHAVELCTOFISSAI").AsVariant()});
            const TDateTime desde = origem.AsDateTime();
            return {desde ? std::max(desde, StartOfTheMonth(data.AsDateTime())) : desde, desde};
        });
    }
    void ValidarDado() override
    {
        // Needed here although editing was checked already: a new row never passes through
        // BeforeEdit, and the date may have been changed since.
        Conferir();
        EhParcela() ? ConferirRecebido() : ConferirSaida();
        TnDMClientDataSet::ValidarDado();
    }

protected:
    void nClientDataSetBeforeEdit() override
    {
        TnDMClientDataSet::nClientDataSetBeforeEdit();
        // Refuses before the person has typed anything into a row that can't be saved.
        Conferir();
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        // Permission comes before the question, so that nobody is asked about a deletion they may
        // not make.
        Conferir();
        ConfirmarExclusao();
    }
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        // This only informs and doesn't undo the post. It is left out where no form can be shown,
        // since it opens a message.
        if (EhParcela() && PodeConfigurarVisual())
            ConferirSoma();
    }
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        TnDMClientDataSet::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
        if (linha.Kind != ukDelete)
            return;
        // A deleted row has only its old values to identify it.
        const Variant empresa = linha.OldValue("CODIGOEMPRESA"), estab = linha.OldValue("CODIGOESTAB"),
                      duplicata = linha.OldValue("CHAVEDUPLICATASAI");
        // An empty number stands for the whole duplicate, here and in the calls below.
        const QString parcela = EhParcela() ? linha.OldValue("NUMEROPARCELA").AsString() : QString();
        nFisContabilizacao::TnContabilizacao contabilizacao(empresa.AsInteger());
        contabilizacao.SomarDuplicataSai(estab.AsInteger(), duplicata.AsInteger(), parcela);
        contabilizacao.Excluir();
        // The exit's key is looked up in the stored duplicate, because an instalment's row doesn't
        // carry it. That works only before the update removes the duplicate.
        TnFisServicosRetidoDuplicata::DesfazerPagamentos({.CODIGOEMPRESA = empresa.AsInteger(),
                                                          .CODIGOESTAB = estab.AsInteger(),
                                                          .CHAVELCTOFISSAI = Duplicata({empresa, estab, duplicata})[0].AsInteger(),
                                                          .CHAVEDUPLICATASAI = duplicata.AsInteger(),
                                                          .NUMEROPARCELA = parcela});
    }

private:
    bool EhParcela() const { return nClientDataSet.FindField("NUMEROPARCELA"); }
    /// A receipt names its instalment by the number.
    void ConferirRecebido() const
    {
        const TField &numero = Campo("NUMEROPARCELA"), &valor = Campo("VALORPARCELA");
        // A new instalment can't have receipts yet.
        if (nClientDataSet.State() != dsEdit)
            return;
        // Searches by the old number, since the one on screen may be the very thing that was
        // changed. A discount counts as received. With no receipts the sum is null, and any change
        // is allowed.
        const Variant recebido =
            PegarValorCampo("DUPLICATASAIPGTO", "sum(VALORPAGO + coalesce(VALORDESCONTO, 0))",
                            "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEDUPLICATASAI = :CHAVE and NUMEROPARCELA = :PARCELA",
                            {Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOESTAB").AsVariant(), Campo("CHAVEDUPLICATASAI").AsVariant(),
                             numero.OldValue()});
        if (recebido.IsNull())
            return;
        if (numero.AsVariant() != numero.OldValue())
            throw EnField(numero,
                          QString("Esta parcela já foi recebida, e os recebimentos são da de número %1. O número não pode mudar.")
                              .arg(numero.OldValue().AsString()));
        // With 80 paid and 20 of discount, 100 is accepted and 99.99 refused. Rounding keeps a
        // floating-point remainder from refusing an equal value. A value that wasn't changed
        // passes, even if it is already below the receipts.
        if (valor.AsVariant() != valor.OldValue() && RoundValor(valor.AsFloat() - recebido.AsFloat()) < 0)
            throw EnField(valor, "Desta parcela já foram recebidos " + Dinheiro(recebido.AsFloat()) + '.');
    }
    /// What was withheld from the exit has been settled with the receipts, in the exit's establishment.
    void ConferirSaida() const
    {
        const TField &saida = Campo("CHAVELCTOFISSAI");
        const Variant empresa = Campo("CODIGOEMPRESA").AsVariant(), estab = Campo("CODIGOESTAB").AsVariant();
        // An edit that keeps the exit isn't checked again, so a duplicate whose exit was cancelled
        // later can still have its other fields corrected.
        if (saida.IsNull() || (nClientDataSet.State() == dsEdit && saida.AsVariant() == saida.OldValue()))
            return;
        // A new duplicate has no receipts, so this matters only when an existing one is moved to
        // another exit.
        if (nClientDataSet.State() == dsEdit
            && PegarTemRegistro("DUPLICATASAIPGTO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEDUPLICATASAI = :CHAVE",
                                {empresa, estab, Campo("CHAVEDUPLICATASAI").AsVariant()}))
            throw EnField(saida, "Esta duplicata já foi recebida, e não pode passar a outra saída.");
        const Variant daSaida = PegarValorCampo("LCTOFISSAI", "CODIGOESTAB, CANCELADA",
                                                "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE", {empresa, saida.AsVariant()});
        // An exit that isn't found gives null and is not refused here.
        if (!daSaida[0].IsNull() && daSaida[0].AsInteger() != estab.AsInteger())
            throw EnField(saida, "Esta saída é da filial " + daSaida[0].AsString() + '.');
        if (daSaida[1].AsString() == "1")
            throw EnField(saida, "Esta saída está cancelada, e não tem o que receber.");
    }
    /// They may bear interest, or there is one too many.
    void ConferirSoma() const
    {
        const Variant saida =
            Duplicata({Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOESTAB").AsVariant(), Campo("CHAVEDUPLICATASAI").AsVariant()})[0];
        // Adds up the instalments of all the exit's duplicates, not just this one. The join
        // repeats the exit on each row, and max takes its value once. Instalments of 60 and 50 in
        // two duplicates against an exit of 100 make 110 and raise the message, while a sum below
        // 100 goes unmentioned.
        const Variant valores = PegarValorCampo(
            "LCTOFISSAI S join DUPLICATASAI D on D.CODIGOEMPRESA = S.CODIGOEMPRESA and D.CHAVELCTOFISSAI = S.CHAVELCTOFISSAI "
            "join DUPLICATASAIPARCELA P on P.CODIGOEMPRESA = D.CODIGOEMPRESA and P.CODIGOESTAB = D.CODIGOESTAB "
            "and P.CHAVEDUPLICATASAI = D.CHAVEDUPLICATASAI",
            "sum(P.VALORPARCELA), max(S.VALORCONTABIL)", "S.CODIGOEMPRESA = :EMPRESA and S.CHAVELCTOFISSAI = :SAIDA",
            {Campo("CODIGOEMPRESA").AsVariant(), saida});
        if (const double soma = valores[0].AsFloat(), total = valores[1].AsFloat(); RoundValor(soma - total) > 0)
            nShowMessage(QString("As parcelas somam %1, e a saída é de %2.").arg(Dinheiro(soma), Dinheiro(total)));
    }
    void ConfirmarExclusao()
    {
        const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger(), estab = Campo("CODIGOESTAB").AsInteger();
        const Variant duplicata = Campo("CHAVEDUPLICATASAI").AsVariant();
        const QString parcela = EhParcela() ? Campo("NUMEROPARCELA").AsString() : QString();
        TFieldsWhere onde;
        onde.Add("CODIGOEMPRESA", empresa);
        onde.Add("CODIGOESTAB", estab);
        onde.Add("CHAVEDUPLICATASAI", duplicata);
        // Without this condition the count takes in the receipts of every instalment of the
        // duplicate.
        if (!parcela.isEmpty())
            onde.Add("NUMEROPARCELA", parcela);
        const Variant pagos = PegarValorCampo("DUPLICATASAIPGTO", "count(*), min(DATAPGTO), max(DATAPGTO)", onde.Condicao, onde.Valores);
        if (pagos[0].AsInteger() > 0) {
            // The limit is checked for the whole span from the first to the last receipt, since
            // they would all be deleted.
            ControleUsuario().ChecarLimiteUsuarioLctoFis(empresa, estab, pagos[1].AsDateTime(), pagos[2].AsDateTime(), true);
            if (!ConfirmaSemVolta(QString("Esta %1 já foi paga. Deseja excluir também os %2 pagamento(s)?")
                                      .arg(EhParcela() ? "parcela" : "duplicata", pagos[0].AsString())))
                Abort();
            // Put off because the deletion may still be refused below. The keys and dates are
            // captured by value, as the row may be gone when this runs. With receipts on 10/03 and
            // 05/05, assessments are looked for between the two and marked as outdated from 10/03.
            DepoisDeGravar([empresa, estab, desde = pagos[1].AsDateTime(), ate = pagos[2].AsDateTime()] {
                auto &apuracao = nFisDMControleApuracao_U::ControleApuracao();
                if (!apuracao.TemAlgumaApuracao(empresa, estab, desde, ate))
                    return;
                apuracao.MarcarDesatualizadas(empresa, estab, desde);
                nShowMessage("O período destes pagamentos já foi apurado. Será necessário reapurar os impostos a partir dele.");
            });
        }
        const TDateTime data = Duplicata({empresa, estab, duplicata})[1].AsDateTime();
        // A whole duplicate is passed as instalment "00". A refusal ends in Abort, which stops the
        // deletion without an error message of its own.
        if (!nFisSfuncoes_U::ValidarExclusaoDuplicParcPgto(empresa, estab, data, "F", duplicata.AsInteger(),
                                                           parcela.isEmpty() ? "00" : parcela, 0, -1, true))
            Abort();
    }
    /// The exit's key and the duplicate's date.
    static Variant Duplicata(const VariantList &chave)
    {
        // Callers pick [0] or [1] by position, so the order of these columns must not change. The
        // key is expected as company, establishment and duplicate.
        return PegarValorCampo("DUPLICATASAI", "CHAVELCTOFISSAI, DATALCTOFIS",
                               "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEDUPLICATASAI = :CHAVE", chave);
    }
    void Conferir() const
    {
        const TField *propria = nClientDataSet.FindField("DATALCTOFIS");
        const TDateTime gravada =
            Duplicata({Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOESTAB").AsVariant(), Campo("CHAVEDUPLICATASAI").AsVariant()})[1]
                .AsDateTime();
        // Checks both the stored and the keyed date, so that a duplicate can be moved neither out
        // of a closed day nor into one. Moving it from 10/03 to 02/05 needs permission for both
        // days. An instalment has no such field and uses its duplicate's date twice, while a new
        // duplicate has no stored date and the zero is skipped.
        for (const TDateTime data : {gravada, propria ? propria->AsDateTime() : gravada}) {
            if (!data)
                continue;
            const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger();
            // The results of these calls aren't used, so a refusal has to come as an exception to
            // stop the caller.
            ServicoArquivoMorto().VerificaPeriodo(empresa, data);
            ControleUsuario().ChecarLimiteUsuarioLctoFis(empresa, Campo("CODIGOESTAB").AsInteger(), data, data, true);
        }
    }
};

class TnFisDMDuplicataSai : public TnDeDuplicata {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDeDuplicata::DepoisConfigurar(form);
        // Only the duplicate opens a detail. The instalments use the base class directly and so
        // have nothing below them.
        CriarDetalhe("TnFisDMDuplicataSaiParcela", ChavePrimaria());
    }
};

N_CLASSE(TnFisDMDuplicataSai);
N_CLASSE_COMO(TnFisDMDuplicataSaiParcela, TnDeDuplicata);

}
