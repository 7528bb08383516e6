#include "nControleTabelaSPED_U.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nFisSConsts.h"
#include "nPontuarCampo.h"
#include "nUtil.h"
#include "nUtilCFGPadraoProduto_U.h"
#include "nUtilDB.h"

namespace nZovDMCFGPADRAOPRODUTO_U {
using nControleTabelaSPED_U::TnControleTabelaSPED;

/// How the products of an NCM code are treated for PIS and COFINS unless they say otherwise.
class TnZovDMCFGPADRAOPRODUTO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ValidarDado() override;

protected:
    void nClientDataSetBeforePost() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    QString Mascara();
    std::pair<int64_t, QString> mascara{-1, {}}; ///< with its company
    TnControleTabelaSPED debito, credito;
};

void TnZovDMCFGPADRAOPRODUTO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PontuarClassificacao(*this, "CODIGONCM", [this] { return Mascara(); });

    debito.SetCodigoTabelaSPED(Campo("TIPODEBITO"));
    debito.CriarControleTabelaSPED();
    for (const char *grupo : nFisSConsts::LstTabSPEDGrupoDebito)
        debito.AddTabelaSPEDGrupo(grupo);
    for (const char *codigo : {"4.3.10.110", "4.3.10.111", "4.3.10.199", "4.3.10.299", "4.3.10.399", "4.3.10.499"})
        debito.OcultarCodigoSPED(codigo);
    credito.SetCodigoTabelaSPED(Campo("TIPOCREDITO"));
    credito.CriarControleTabelaSPED();
    credito.AddTabelaSPEDGrupo("4.3.07");
}

QString TnZovDMCFGPADRAOPRODUTO::Mascara()
{
    if (const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger(); empresa != mascara.first)
        mascara = {empresa, PegarValorCampo("CFGEMPRESAGEM", "MASCCLASSIFFISCALPROD", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsString()};
    return mascara.second;
}

void TnZovDMCFGPADRAOPRODUTO::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.AlinharFrame("DACONALIQPISSAI", "DACONALIQPISENT");
    form.AlinharFrame("DACONALIQCOFINSSAI", "DACONALIQCOFINSENT");
}

void TnZovDMCFGPADRAOPRODUTO::ValidarDado()
{
    for (const char *nome : {"CSTENTRADA", "CSTSAIDA"})
        if (const TField &cst = Campo(nome);
            !cst.IsNull() && !std::ranges::count(nFisSConsts::LstCSTValPIS, FormatFloat("00", cst.AsFloat())))
            throw EnField(cst, "Código da situação tributária inválido para PIS/COFINS!");
    TnDMClientDataSet::ValidarDado();
}

void TnZovDMCFGPADRAOPRODUTO::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // Asked before the row is written, so that the question holds no transaction open; the unique index guards the rest.
    const Variant empresa = Campo("CODIGOEMPRESA").AsVariant(), ncm = Campo("CODIGONCM").AsVariant();
    const Variant outra = PegarValorCampo(
        "CFGPADRAOPRODUTO", "SEQ", "CODIGOEMPRESA = :EMPRESA and CODIGONCM = :NCM and CODIGOEXNCM is not distinct from :EX and SEQ <> :SEQ",
        {empresa, ncm, Campo("CODIGOEXNCM").AsVariant(), Campo("SEQ").AsInteger()});
    if (outra.IsNull() || Importacao())
        return;
    const bool alterar = nMessageDlg("Já existe uma configuração dessa Classificação Fiscal com esta extensão.\r\nDeseja altera-la?",
                                     mtConfirmation, {"Sim", "Não"})
        == 0;
    nClientDataSet.Cancel();
    if (alterar && BuscarRegistro({empresa, ncm, outra})) {
        nClientDataSet.Edit();
        EdFocusedField("DACON");
    }
    Abort();
}

void TnZovDMCFGPADRAOPRODUTO::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    if (Importacao())
        return;
    auto &padroes = nUtilCFGPadraoProduto_U::ControleCFGPadraoProduto();
    padroes.CodigoEmpresa = linha.NewValue("CODIGOEMPRESA").AsInteger();
    const QString ncm = linha.NewValue("CODIGONCM").AsString();
    linha.Kind == ukInsert       ? padroes.InserirRegisro(ncm)
        : linha.Kind == ukModify ? padroes.AtualizarRegistro(ncm)
                                 : padroes.ExcluirRegistro(ncm);
}

N_CLASSE(TnZovDMCFGPADRAOPRODUTO);

}
