#include "nFisSfuncoesRegistros_U.h"
#include "nCertificadoStore.h"
#include "nConfirmacaoExclusao.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nFisDMControleEstab_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFisSfuncoes_U {

void ValidarEstabSCP(const TnClientDataSet &dados)
{
    const int64_t empresa = dados["CODIGOEMPRESA"].AsInteger(), estab = dados["CODIGOESTAB"].AsInteger();
    if (estab != 1 && nFisDMControleEstab_U::ControleEstab().AsInteger(empresa, estab, "SOCIEDADECONTAPARTICIPACAO") == 0
        && nMessageDlg("A Filial selecionado não possui configuração SCP, deseja continuar ?", mtConfirmation, {"Sim", "Não"}) != 0)
        throw EnField("CODIGOESTAB", "Operação cancelada pelo usuário.");
}

QString GetInscrFederalEstab(int64_t empresa, int64_t estab)
{
    return PegarValorCampo("ESTAB", "INSCRFEDERAL", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab}).AsString();
}

bool EhProdutorRural(int64_t pessoa)
{
    return PegarValorCampo("PESSOA", "PRODUTRURAL", "CODIGOPESSOA = :PESSOA", {pessoa}).AsInteger() == 1;
}

QString VerificarHistoricoAlteracao0205GetValorItem(const QString &produto, const QString &valorAtual, int64_t empresa, TDateTime data)
{
    const auto alteracoes = ExecutarSQL("select VLRANTERIOR from SPEDFIS0205 where CODIGOEMPRESA = :EMPRESA and CODIGOPRODUTO = :PRODUTO "
                                        "and DATAALTER > :DATA and NUMCAMPO = 2 order by DATAALTER {LIMIT(1)}",
                                        {empresa, produto, data.Data()});
    const QString anterior = alteracoes->Fields(0).AsString();
    return anterior.isEmpty() ? valorAtual : anterior;
}

TnDM *ProcurarDMCriado(const QString &classe, const QString &sufixo) { return FindGlobalDataModule(classe, sufixo); }

void TnUtils::DesabilitarConfirmacaoDelete(TnDMClientDataSet &cadastro) { NaoConfirmarExclusao(cadastro); }

void TnUtils::LimparParametrosProcesso(TnDMPowerParam &processo)
{
    for (int i = 0; i < processo.GetCount(); ++i)
        if (TField *campo = processo.EdFindFieldControl(processo.GetParams(i).Alias()))
            campo->Clear();
}

void TnFisFuncoes::PromptCertificado(QString &subject)
{
    const auto certificado = TnCertificadoStore().Select();
    subject = certificado ? Trim(certificado->SubjectName) : QString();
    if (subject.isEmpty())
        throw Exception("É necessário selecionar um certificado digital para continuar");
}

}
