#include "nDMReport.h"
#include "nDMConexao.h"
#include "nLeitorSQL.h"

void (*ExecutorRelatorio)(TnDM &, const QString &) = nullptr;

void TnDMReport::Iniciar()
{
    NaoCriarTrans = true;
    nClientDataSet.CommandText = Declaracao().CommandText;
    if (!nClientDataSet.CommandText.isEmpty())
        nClientDataSet.PrepararCampos();
    TnDMPowerParamGrid::Iniciar();
    if (const auto filtro = ParamUnCheck("pFiltro"))
        filtro->Campo.Visible = filtro->Campo.Definicao.Visible = false; // nobody types a piece of the statement
}

void TnDMReport::Executar()
{
    FiltrosOcorrenciaKofa.clear();
    QString sql = Declaracao().CommandText;
    if (sql.isEmpty())
        return;
    if (const auto filtro = ParamUnCheck("pFiltro"); filtro && !filtro->AsString().isEmpty())
        sql = AcrescentarCondicao(sql, filtro->AsString());
    nClientDataSet.Close();
    nClientDataSet.CommandText = sql;
    nClientDataSet.Params.clear();
    for (const QString &nome : ConverterSQL(sql, nDMConexao.PegarTipoCon()).Parametros)
        nClientDataSet.Params.push_back(Param(nome).Campo.AsVariant());
    nClientDataSet.Open();
}
