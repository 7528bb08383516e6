/*
 * Keeps the rental periods of a contract: proposes a new period's fees from the last one, warns
 * about months already charged, and finds periods that overlap. Proposals read the cached terms,
 * which are dropped whenever a row is begun or edited. Before a post, emptied fees are settled and
 * changes measured; the warnings and the overlap check run after saving. Ending an earlier period
 * posts another row of the same dataset, and so passes through the same events again.
 */
#include "nConfirma.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nLocRecibosGravados.h"
#include "nPeriodoDigitado.h"
#include "nSemControles.h"
#include "nSugestoes.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopedValueRollback>
#include <optional>

namespace nLocDMCONTRATOLOCACAO_U {

/// The periods of a rental contract. Each one is charged, so that a readjusted rent has to end the one before it.
class TnLocDMCONTRATOLOCACAO : public TnDMClientDataSet {
    // The order matches :ESCRIT and :CONTRATO in DoContrato; further parameters have to follow
    // these two.
    VariantList Contrato() const { return {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOCONTRATO").AsVariant()}; }
    static constexpr char DoContrato[] = "CODIGOESCRIT = :ESCRIT and CODIGOCONTRATO = :CONTRATO";

    TnSugestoes sugestoes{*this};
    /// What the office usually agrees, and the contract's other periods.
    struct TnTermos {
        // Indexed by the column order of the queries in Termos(), so a column added there in the
        // middle shifts the indexes used in DataModuleCreate.
        Variant Usual, Ultima;
    };
    std::optional<TnTermos> termos; ///< for the row that is being edited
    bool encerrando = false;        ///< the period before a new one, of whose months the person has just been told

    /// With the rent of a new period come the terms of the last one.
    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        sugestoes.Adiar = true;
        // taxa is the column of Ultima that tells an agreed 0 from a fee never filled in; 0 means
        // that the field makes no such distinction. A last fee of 0 is thus proposed again, while
        // a bonus of 0 proposes nothing.
        const auto seguir = [this](const char *campo, std::function<double(const TnTermos &)> valor, size_t taxa = 0) {
            sugestoes.Seguir(campo, {"VLRALUGUEL"}, [=, this]() -> Variant {
                const double termo = valor(Termos());
                const bool mesmoZero = taxa > 0 && !Termos().Ultima[taxa].IsNull(); // an agreed 0 is a fee, too
                return termo > 0 || mesmoZero ? Variant(termo) : Variant();
            });
            sugestoes.SugerirLogo(campo);
        };
        // Keeps the proportion of the last fee, not its amount: 100 on a rent of 1000 is 10%,
        // which gives 120 on a new rent of 1200. With no last fee or no rent to divide by, the
        // office's usual percentage is used.
        const auto taxaAdm = [this](const TnTermos &t) {
            const double aluguel = t.Ultima[0].AsFloat(); // free months say nothing of the fee
            const double taxa = t.Ultima[1].IsNull() || aluguel == 0 ? t.Usual[0].AsFloat() : Dividir(t.Ultima[1].AsFloat() * 100, aluguel);
            return RoundValor(Campo("VLRALUGUEL").AsFloat() * taxa / 100);
        };
        seguir("VLRTAXADMIN", taxaAdm, 1);
        seguir("PERTAXADMIN", [](const TnTermos &t) { return (t.Ultima[2].IsNull() ? t.Usual[0] : t.Ultima[2]).AsFloat(); }, 2);
        seguir("PERCMULTA", [](const TnTermos &t) { return (t.Ultima[0].IsNull() ? t.Usual[1] : t.Ultima[3]).AsFloat(); });
        seguir("VLRBONIFICACAO", [](const TnTermos &t) { return t.Ultima[4].AsFloat(); });
        seguir("VLRMULTACONTRATUAL", [](const TnTermos &t) { return t.Ultima[5].AsFloat(); });
        // A new rent comes after the last one, or the tenant would pay both.
        TnPeriodoDigitado::Usar(Campo("DTVIGINI"), [this]() -> TnPeriodoDigitado::TnPeriodo {
            const TDateTime ultima = PegarValorCampo("CONTRATOLOCACAO", "max(DTVIGINI)", DoContrato, Contrato()).AsDateTime();
            // Only a new row is steered past the last start, and only if that start is less than
            // twelve months old. Otherwise an empty date is handed over.
            const bool depois = nClientDataSet.State() == dsInsert && ultima > IncMonth(Date(), -12);
            return {.DiaEMes = depois ? std::max(ultima + 1, TnPeriodoDigitado::PertoDe().DiaEMes) : TDateTime()};
        });
    }
    const TnTermos &Termos()
    {
        // Read once per row, on first need. Periods with rent come first, then the latest, so free
        // months are used only if the contract has no other period. The row's own code is passed
        // as an integer because a null in "<> :ESTA" would match no row at all.
        if (!termos)
            termos = {
                PegarValorCampo("EMPRESACONFIGURACAO", "PORCPADRTXADMIN, TAXAMULTAPADRAO", "CODIGOESCRIT = :ESCRIT", {Contrato().front()}),
                PegarValorCampo(
                    "CONTRATOLOCACAO", "VLRALUGUEL, VLRTAXADMIN, PERTAXADMIN, PERCMULTA, VLRBONIFICACAO, VLRMULTACONTRATUAL",
                    QString(DoContrato)
                        + " and CODIGOCONTRATOLOCACAO <> :ESTA order by case when VLRALUGUEL > 0 then 0 else 1 end, DTVIGINI desc, "
                          "CODIGOCONTRATOLOCACAO desc",
                    {Contrato()[0], Contrato()[1], Campo("CODIGOCONTRATOLOCACAO").AsInteger()})};
        return *termos;
    }
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        termos.reset();
    }
    void nClientDataSetBeforeEdit() override
    {
        TnDMClientDataSet::nClientDataSetBeforeEdit();
        // The row now edited may be the very one the cached terms were taken from.
        termos.reset();
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        sugestoes.Oferecer();
    }

    /// A fee that was proposed, or stored, and that a person has emptied, is agreed to be 0.
    void FirmarTaxas()
    {
        // Null and 0 differ here: a stored 0 is proposed again in the next period, a null lets the
        // usual fee return. In a new row of an office without a usual fee, null stays null, as
        // nothing was there to be emptied.
        const bool proposta = nClientDataSet.State() == dsInsert
            && PegarValorCampo("EMPRESACONFIGURACAO", "PORCPADRTXADMIN", "CODIGOESCRIT = :ESCRIT", {Contrato().front()}).AsFloat() > 0;
        for (const char *taxa : {"VLRTAXADMIN", "PERTAXADMIN"})
            if (Campo(taxa).IsNull() && (proposta || !Campo(taxa).OldValue().IsNull()))
                Campo(taxa) = 0;
    }

    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        if (!Form())
            return;
        // Has to precede the comparison below, so that a fee emptied to 0 counts as a change of
        // VLRTAXADMIN.
        FirmarTaxas();
        const auto mudou = [this](const char *campo) { return !(Campo(campo).OldValue() == Campo(campo).AsVariant()); };
        const bool nova = nClientDataSet.State() == dsInsert, periodo = mudou("DTVIGINI") || mudou("DTVIGFIM");
        const TDateTime inicio = Campo("DTVIGINI").AsDateTime(), fim = Campo("DTVIGFIM").AsDateTime();
        // A new row has no earlier dates; taking its own makes the ranges below shrink to its own
        // period.
        const TDateTime inicioAntes = nova ? inicio : Campo("DTVIGINI").OldValue().AsDateTime(),
                        fimAntes = nova ? fim : Campo("DTVIGFIM").OldValue().AsDateTime();
        // A changed amount touches every month of the old and new periods together. If only dates
        // changed, the range is the difference: an end moved from 30 June to 31 August gives 1
        // July to 31 August, and a start moved from 1 March to 1 April gives 1 to 31 March. If
        // both ends moved, the range runs from the earlier start to the later end.
        if (std::ranges::any_of(std::array{"VLRALUGUEL", "VLRBONIFICACAO", "PERCMULTA", "VLRTAXADMIN"}, mudou))
            Avisar(std::min(inicio, inicioAntes), std::max(fim, fimAntes), !nova);
        else if (periodo && !encerrando) // only the days that came in or went out
            Avisar(inicio != inicioAntes ? std::min(inicio, inicioAntes) : std::min(fim, fimAntes) + 1,
                   fim != fimAntes ? std::max(fim, fimAntes) : std::max(inicio, inicioAntes) - 1, true);
        if (periodo)
            DepoisDeGravar([this] { ConferirVigencias(); });
    }
    void Avisar(TDateTime de, TDateTime ate, bool correcao)
    {
        DepoisDeGravar([=, this] {
            nLocRecibosGravados::AvisarMesesJaCobrados(Contrato()[0], PegarValorCampo("CONTRATO", "CODIGOIMOVEL", DoContrato, Contrato()),
                                                       de, ate, correcao);
        });
    }
    void ConferirVigencias()
    {
        const TDateTime inicio = Campo("DTVIGINI").AsDateTime(), fim = Campo("DTVIGFIM").AsDateTime();
        // Two periods overlap when each begins no later than the other ends. It runs after saving,
        // so the row itself is in the table and is excluded by its code.
        const auto outras =
            ExecutarSQL(QString("select CODIGOCONTRATOLOCACAO, DTVIGINI, DTVIGFIM from CONTRATOLOCACAO where ") + DoContrato
                            + " and CODIGOCONTRATOLOCACAO <> :ESTA and DTVIGINI <= :FIM and DTVIGFIM >= :INICIO order by DTVIGINI",
                        {Contrato()[0], Contrato()[1], Campo("CODIGOCONTRATOLOCACAO").AsVariant(), fim, inicio});
        outras->ForEach([&] {
            const TDateTime desde = outras->Fields(1).AsDateTime(), ate = outras->Fields(2).AsDateTime();
            const QString coincide = QString("A vigência de %1 a %2 coincide com a de %3 a %4, e os dois aluguéis serão cobrados.")
                                         .arg(Dia(desde), Dia(ate), Dia(inicio), Dia(fim));
            // A period that begins on the same day or later can't be ended the day before this
            // one, as its end would precede its start, so the person has to correct it. An earlier
            // one can: if it runs from January to December and this one starts on 1 July, it is
            // ended on 30 June.
            if (desde >= inicio)
                nShowMessage(coincide + " Corrija uma delas.");
            else if (Confirma(QString("%1\n\nEncerrar a primeira em %2?").arg(coincide, Dia(inicio - 1))))
                Encerrar(outras->Fields(0).AsVariant(), inicio - 1);
        });
    }
    static QString Dia(TDateTime data) { return FormatDateTime("dd/mm/yyyy", data); }
    void Encerrar(const Variant &codigo, TDateTime fim)
    {
        const TnSemControles semControles(nClientDataSet);
        const TnClientDataSet::TBookmark esta = nClientDataSet.GetBookmark();
        // Read by nClientDataSetBeforePost during the Post below, which then skips the warning
        // about the months cut off. The old value returns on leaving the method, even through an
        // exception.
        const QScopedValueRollback agora(encerrando, true);
        if (nClientDataSet.Locate("CODIGOCONTRATOLOCACAO", codigo)) {
            nClientDataSet.Edit();
            Campo("DTVIGFIM") = fim;
            nClientDataSet.Post();
        }
        // Back to the row that was saved, since what still follows that save reads the current
        // row's fields.
        nClientDataSet.GotoBookmark(esta);
    }
};
N_CLASSE(TnLocDMCONTRATOLOCACAO);

}
