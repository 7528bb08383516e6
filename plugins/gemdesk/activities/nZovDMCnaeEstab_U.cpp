/*
 * Keeps the predominant periods of an establishment from sharing a day. Before a post, a reversed
 * or overlapping period is refused with an error on the field concerned. When a new period is
 * inserted, the provider first ends the open one that began earlier, and after the post the window
 * rereads the rows. The check lets exactly that open period through, so it and the update must be
 * changed together.
 */
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include <QJsonArray>

namespace nZovDMCnaeEstab_U {

// An empty end means an open period and passes. Equal dates pass too, so a period may last a
// single day.
static void ValidarFim(const TnDMClientDataSet &periodo, const char *inicio, const char *fim)
{
    if (const TDateTime ate = periodo.Campo(fim).AsDateTime(); ate && ate < periodo.Campo(inicio).AsDateTime())
        throw EnField(fim, "A data final não pode ser anterior à data inicial.");
}

/// The periods in which an establishment has a federal activity; below each, those in which it was the predominant one.
class TnZovDMCnaeEstab : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        CriarDetalhe(Detalhe, ChavePrimaria());
        nClientDataSet.AutoInsert = false;
    }
    QJsonObject PegarJsonConfigExtra() const override
    {
        const QJsonObject detalhe{
            {"Classe", Detalhe}, {"Nome", "CNAEPreponderante"}, {"Caption", "CNAE Preponderante - Detalhe"}, {"Chave", ChavePrimaria()}};
        return {{"Detalhes", QJsonArray{detalhe}}};
    }

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        ValidarFim(*this, "DATAINICIAL", "DATAFINAL");
    }

private:
    static constexpr char Detalhe[] = "TnZovDMCnaeEstabPrepond";
};

N_CLASSE(TnZovDMCnaeEstab);

/// An establishment has one predominant activity at a time: a new period ends an open one that began before it.
class TnZovDMCnaeEstabPrepond : public TnDMClientDataSet {
protected:
    void nClientDataSetBeforePost() override;
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override;
    void nClientDataSetAfterPost() override;
};

void TnZovDMCnaeEstabPrepond::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    ValidarFim(*this, "DATAINIPREPOND", "DATAFIMPREPOND");
    const TDateTime inicio = Campo("DATAINIPREPOND").AsDateTime(), fim = Campo("DATAFIMPREPOND").AsDateTime();
    // Two periods share a day when each begins no later than the other ends; a null end counts as
    // endless.
    QString outros = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAINIPREPOND <= :FIM and (DATAFIMPREPOND >= :DIA or "
                     "DATAFIMPREPOND is null";
    // A period without an end is compared as if it ran to 31/12/9999.
    VariantList valores{Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger(), fim ? fim : EncodeDate(9999, 12, 31), inicio};
    if (nClientDataSet.State() != dsEdit) {
        // This binds to the null test alone, as "and" goes before "or". With one open since 01/01,
        // a new period from 01/07 passes, since the insert will end the old one on 30/06; an open
        // one that begins on or after 01/07 is still a conflict if the new period reaches it.
        outros += " and DATAINIPREPOND >= :DIA)";
    } else {
        outros += ") and not (CODIGOATIVFEDERAL = :ATIVIDADE and DATAINICIAL = :DATA and DATAINIPREPOND = :INICIO)";
        // The row in the database still has its old key. With the new values, a changed start date
        // would make the row conflict with itself.
        for (const char *parte : {"CODIGOATIVFEDERAL", "DATAINICIAL", "DATAINIPREPOND"})
            valores.push_back(Campo(parte).OldValue());
    }
    // The minimum over no rows is null, which here means no conflict.
    const Variant outro = PegarValorCampo("CNAEESTABPREPOND", "min(DATAINIPREPOND)", outros, valores);
    if (!outro.IsNull())
        throw EnField("DATAINIPREPOND",
                      QString("O período tem dias em comum com a preponderância que começa em %1. Corrija antes as datas dela!")
                          .arg(FormatDateTime("dd/mm/yyyy", outro.AsDateTime())));
}

void TnZovDMCnaeEstabPrepond::nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado)
{
    TnDMClientDataSet::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
    if (linha.Kind != ukInsert)
        return;
    // This runs before the row is inserted, so the new period can't be ended by its own update.
    // The earlier one ends the day before the new start.
    try {
        ExecutarSQLDireto(
            "update CNAEESTABPREPOND set DATAFIMPREPOND = :pDATAFIMPREPOND "
            "where CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab and DATAFIMPREPOND is null and DATAINIPREPOND < :pInicio",
            {linha.NewValue("DATAINIPREPOND").AsDateTime() - 1, linha.NewValue("CODIGOEMPRESA"), linha.NewValue("CODIGOESTAB"),
             linha.NewValue("DATAINIPREPOND")});
    } catch (const Exception &) {
        throw Exception("Não foi possível finalizar a preponderância anterior.");
    }
}

void TnZovDMCnaeEstabPrepond::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    if (Form())
        Refresh(); // the period before has its end now
}

N_CLASSE(TnZovDMCnaeEstabPrepond);

}
