#include "nOrgConsultaGeralBase_U.h"
#include "nDBGrid.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nPainelCampos.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include <QScopeGuard>
#include <QSplitter>

namespace nOrgConsultaGeralBase_U {

void CriarColunas(TnClientDataSet &dados, const std::vector<TnColunaConsulta> &colunas)
{
    dados.LimparCampos();
    dados.nLogChanges = false;
    for (const TnColunaConsulta &coluna : colunas) {
        TField &campo = dados.AddField(coluna.Nome, coluna.Tipo);
        campo.DisplayLabel = coluna.Caption;
        campo.Visible = !coluna.Caption.isEmpty();
        if (coluna.Tipo == ftFloat)
            campo.DisplayFormat = "#,##0.00";
    }
    dados.CreateDataSet();
}

void TnOrgDPMestreDetalhe::DataModuleCreate()
{
    TnDMPowerParamGrid::DataModuleCreate();
    CriarCampos();
}

void TnOrgDPMestreDetalhe::ValidarDado()
{
    TnDMPowerParamGrid::ValidarDado();
    if (ParamExists("pDataFinal") && Param("pDataFinal").AsDate() < Param("pDataInicial").AsDate())
        throw EnParam("pDataFinal", "A data final não pode ser anterior à data inicial.");
}

void TnOrgDPMestreDetalhe::Executar()
{
    TnDMPowerParamGrid::Executar();
    nClientDataSet.AfterScroll = nullptr;
    FecharDetalhe();
    CriarCampos();
    nClientDataSet.DisableControls();
    nClientDataSetDet.DisableControls();
    const auto religar = qScopeGuard([this] {
        nClientDataSetDet.EnableControls();
        nClientDataSet.EnableControls();
    });
    Preencher();
    nClientDataSet.First();
    AbrirDetalhe();
    nClientDataSet.AfterScroll = [this](TnClientDataSet &) { AbrirDetalhe(); };
}

void TnOrgDPMestreDetalhe::AbrirDetalhe()
{
    QString filtro;
    for (const QString &coluna : ligacao)
        Add(filtro, ValorParaSQL(coluna, "=", nClientDataSet[coluna].AsVariant()), " AND ");
    nClientDataSetDet.SetFilter(filtro);
    nClientDataSetDet.SetFiltered(true);
    nClientDataSetDet.First();
}

namespace {

class TnOrgFPMestreDetalhe final : public TnFrmPowerParam {
public:
    explicit TnOrgFPMestreDetalhe(TnDM &modulo) : TnFrmPowerParam(modulo)
    {
        auto *detalhe = new TnDBGrid;
        detalhe->SetDataSet(&static_cast<TnOrgDPMestreDetalhe &>(modulo).nClientDataSetDet, modulo.ClassName() + "Det");
        auto *partes = static_cast<QSplitter *>(Parametros().parentWidget());
        partes->addWidget(detalhe);
        partes->setStretchFactor(2, 1);
        partes->setSizes({Parametros().sizeHint().height(), 1000, 1000});
    }
};

const TnFrmOferecido<TnOrgFPMestreDetalhe> oferta("TnOrgFPMestreDetalhe");

}

}
