#include "nDMClientDataSet.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include <QJsonArray>

namespace nZovDMCnaeEstab_U {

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

private:
    static constexpr char Detalhe[] = "TnZovDMCnaeEstabPrepond";
};

N_CLASSE(TnZovDMCnaeEstab);

/// An establishment has one predominant activity at a time: a new period ends the one that is open.
class TnZovDMCnaeEstabPrepond : public TnDMClientDataSet {
protected:
    void nClientDataSetBeforePost() override;
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override;
    void nClientDataSetAfterPost() override;
};

void TnZovDMCnaeEstabPrepond::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    QString outros = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAINIPREPOND <= :HOJE";
    VariantList valores{Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger(), Date()};
    if (nClientDataSet.State() == dsEdit) {
        outros += " and not (CODIGOATIVFEDERAL = :ATIVIDADE and DATAINICIAL = :DATA and DATAINIPREPOND = :INICIO)";
        for (const char *parte : {"CODIGOATIVFEDERAL", "DATAINICIAL", "DATAINIPREPOND"})
            valores.push_back(Campo(parte).OldValue());
    }
    const TDateTime ultimoDia =
        PegarValorCampo("CNAEESTABPREPOND", "coalesce(DATAFIMPREPOND, DATAINIPREPOND)",
                        QString("%1 and DATAINIPREPOND = (select max(DATAINIPREPOND) from CNAEESTABPREPOND where %1)").arg(outros), valores)
            .AsDateTime();
    if (ultimoDia >= Campo("DATAINIPREPOND").AsDateTime())
        throw EnField("DATAINIPREPOND", "A data inicial da preponderância, está dentro de um período já encerrado.");
}

void TnZovDMCnaeEstabPrepond::nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado)
{
    TnDMClientDataSet::nDataSetProviderBeforeUpdateRecord(linha, aplicado);
    if (linha.Kind != ukInsert)
        return;
    try {
        ExecutarSQLDireto(
            "update CNAEESTABPREPOND set DATAFIMPREPOND = :pDATAFIMPREPOND "
            "where CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab and DATAFIMPREPOND is null",
            {linha.NewValue("DATAINIPREPOND").AsDateTime() - 1, linha.NewValue("CODIGOEMPRESA"), linha.NewValue("CODIGOESTAB")});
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
