#include "nArqSFuncoesImportar_U.h"
#include "nArqSFuncoesBaixar_U.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"

namespace nArqSFuncoes_U {
namespace {

TnDMPowerParam &Importador(const QString &classe, const QString &instancia = {})
{
    auto *processo = CriarDM<TnDMPowerParam>(classe, instancia);
    if (!processo)
        FaltaDM(classe);
    return *processo;
}

void Preencher(TnDMPowerParam &processo, std::initializer_list<std::pair<const char *, const char *>> opcoes, const QString &chaveAcesso)
{
    processo.CriarForm(); // it would put the values of the last run over these
    for (const auto &[parametro, valor] : opcoes)
        processo.Param(parametro) = valor;
    processo.Param("pChaveAcesso") = chaveAcesso;
    processo.EdFocusedField("pChaveAcesso");
}

}

void ImportarNFE(const QString &chaveAcesso)
{
    Preencher(Importador("TnArqDPImportarArqNFE", "Wizard"), {{"pMovimento", "3"}, {"pValidaEstab", "1"}, {"pTipoLocal", "4"}},
              chaveAcesso);
    ShowForm(ExigirDM("TnArqDPWizardImportarArqNFE"));
}

void ImportarCTE(const QString &chaveAcesso)
{
    TnDMPowerParam &processo = Importador("TnArqDPImportarArqCTE");
    ShowForm(processo);
    Preencher(processo, {{"pImportarMovimento", "3"}, {"pValidarEmitente", "1"}, {"pTipoImportarcao", "2"}}, chaveAcesso);
}

QString PegarDadosDANFE(const QString &chaveAcesso, bool fecharForm)
{
    const TnBaixarXmlDocResponse resposta = TnPegarDadosDanfeHtml().Exec({.ChaveAcesso = chaveAcesso, .FecharForm = fecharForm});
    if (!resposta.Msg.isEmpty())
        nMessageDlg(resposta.Msg, mtWarning);
    return resposta.Xml;
}

}
