#include "nCtbDMRateio_U.h"
#include "nConfirma.h"
#include "nCtbSConsts.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nCtbSConsts;

namespace nCtbDMRateio_U {

bool TemDireito(const char *direito) { return DireitoUsuario().PegarDireito(direito) == "8"; }

void TnCtbDMMovimento::nClientDataSetOpen()
{
    if (nClientDataSet.Active() || DmMaster() || !ChecarPerfCadNaoTrazNada())
        return TnDMClientDataSet::nClientDataSetOpen();
    PrepararSQL();
    nClientDataSet.Open();
}

void TnCtbDMMovimento::VerificarJanela(const std::function<bool(TDateTime)> &dentro, const std::function<VariantList()> &janela) const
{
    const TField &campo = Campo("DATALCTOCTB");
    const TDateTime nova = campo.AsDateTime(), antiga = nClientDataSet.State() == dsInsert ? TDateTime() : campo.OldValue().AsDateTime();
    if (antiga && antiga != nova && !dentro(antiga))
        throw EnField(campo, Format(nCtbSDataLctoForaDoLimiteUsuData, {antiga, janela()[0], janela()[1]}));
    if (!dentro(nova))
        throw EnField(campo, Format(nCtbSDataLctoForaDoLimiteUsu, janela()));
}

// ---- splits

void TnCtbDMRateio::DataModuleCreate()
{
    TnCtbDMMovimento::DataModuleCreate();
    for (const auto &[nome, caption] : {std::pair("pCodigoEmpresa", "Empresa"),
                                        {"pChaveLctoCtb", "Lançamento"},
                                        {"pDataLctoCtb", "Data"},
                                        {"pContaCtb", "Débito"},
                                        {"pValorLctoGer", "Valor Lançado"},
                                        {"pDiferenca", "Valor Restante"},
                                        {"pValorLctoCtb", "Valor Contábil"}})
        npqPowerParam.AddParam(nome, {{"DisplayLabel", caption}});
}

void TnCtbDMRateio::DepoisConfigurar(TnFormulario &form)
{
    TnCtbDMMovimento::DepoisConfigurar(form);
    // Opened from the menu it lists the rows of many entries, which say themselves where they belong.
    const bool umLado = Lado().ChaveLctoCtb != 0;
    for (const char *campo : {"CHAVELCTOCTB", "NATURLCTOCTB", "CONTACTB", "DATALCTOCTB"}) {
        EdVisibleField(campo, !umLado);
        EdVisibleField(CampoLegivel(Campo(campo)).FieldName, !umLado);
    }
    if (!umLado)
        return;
    form.Tamanho = {820, 400};
    form.CriarToolButton("Refaz rateio automático", "Refazer lançamentos com rateio automático", "F6", [this] { actRefazAutoExecute(); });
    form.OnCloseQuery = [this] {
        CalcularTotais();
        if (Restante() != 0 && !Confirma(Format(avisoDiferenca, {-Restante()})))
            Abort();
    };
}

void TnCtbDMRateio::CarregarLancamento()
{
    const TInfoLctoCtb lado = Lado();
    if (!nClientDataSet.Active())
        PerfCadNaoTrazNadaManual = nmfDemanda;
    nClientDataSetOpen();
    nClientDataSet.SetFiltered(false);
    if (nClientDataSet.ChangeCount() == 0)
        nClientDataSet.EmptyDataSet();
    FetchRegistros("t_t.CODIGOEMPRESA = :EMPRESA and t_t.CHAVELCTOCTB = :CHAVE", {lado.CodigoEmpresa, lado.ChaveLctoCtb});
}

void TnCtbDMRateio::CarregarLado()
{
    const TInfoLctoCtb lado = Lado();
    CarregarLancamento();
    if (lado.ChaveLctoCtb == 0 || lado.ContaCtb == 0)
        return;
    nClientDataSet.SetFilter(QString("CHAVELCTOCTB = %1 and NATURLCTOCTB = %2 and CONTACTB = %3")
                                 .arg(lado.ChaveLctoCtb)
                                 .arg(lado.NaturezaLctoCtb)
                                 .arg(lado.ContaCtb));
    nClientDataSet.SetFiltered(true);
    nClientDataSet.First();
}

void TnCtbDMRateio::Refresh()
{
    if (Lado().ChaveLctoCtb == 0 || DmMaster() || !nClientDataSet.Active())
        return TnCtbDMMovimento::Refresh();
    LimparChaveConfig();
    CarregarLado();
    CalcularTotais();
}

void TnCtbDMRateio::actRefazAutoExecute()
{
    if (nDMConexao.Interativo && !Confirma("Deseja refazer os lançamentos automáticos?"))
        return;
    nClientDataSet.Cancel();
    RefazerAutomaticos();
    CalcularTotais();
}

void TnCtbDMRateio::nClientDataSetAfterPost()
{
    if (!nClientDataSet.ControlsDisabled())
        CalcularTotais();
}

double TnCtbDMRateio::Restante() const { return RoundValor(Lado().ValorLcto - total); }

void TnCtbDMRateio::CalcularTotais()
{
    if (Importacao() || !nClientDataSet.Active())
        return;
    total = nClientDataSet.Agregar(QString("SUM(%1)").arg(campoValor)).AsFloat();
    MostrarTotais();
}

void TnCtbDMRateio::MostrarTotais()
{
    npqPowerParam.Param("pValorLctoGer") = FormatFloat("#,##0.00", total);
    npqPowerParam.Param("pDiferenca") = FormatFloat("#,##0.00", Restante());
}

void TnCtbDMRateio::MostrarParams()
{
    const TInfoLctoCtb lado = Lado();
    npqPowerParam.Campo("pContaCtb").DisplayLabel = lado.NaturezaLctoCtb == 1 ? "Débito" : "Crédito";
    npqPowerParam.Param("pCodigoEmpresa") = lado.CodigoEmpresa;
    npqPowerParam.Param("pChaveLctoCtb") = lado.ChaveLctoCtb;
    npqPowerParam.Param("pDataLctoCtb") = lado.DataLctoCtb;
    npqPowerParam.Param("pContaCtb") = lado.ContaCtb;
    npqPowerParam.Param("pValorLctoCtb") = FormatFloat("#,##0.00", lado.ValorLcto);
    CalcularTotais();
}

}
