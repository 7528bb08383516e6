/*
 * Writes a property off or reactivates it, recording the event in a history registry and setting
 * the flag on the property. Both processes first ask Baixado for the present state, then hand
 * their own fields to Registrar, which does the writing for either direction. They differ in how
 * they fail: the write-off turns refusals and errors into messages, while the reactivation raises
 * them.
 */
#include "zIriDPBaixaImovel_U.h"
#include "nDMClientDataSet.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "zIriSFuncoes_U.h"

namespace zIriDPBaixaImovel_U {
namespace {

// The values are given in this order, office and then property, which is the order of Chave().
const QString DoImovel = "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL";

}

void TnDPSituacaoImovel::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    MsgExibir = true;
    SetIgnorarLookup(true); // each has words of its own for a property that isn't there
}

std::optional<bool> TnDPSituacaoImovel::Baixado() const
{
    // A row lock lasts only as long as its transaction, so it is asked for only inside one.
    const auto imovel =
        ExecutarSQL("select BAIXADO from IMOVEL where " + DoImovel + (nDMConexao.InTransaction() ? " with lock" : ""), Chave());
    return imovel->IsEmpty() ? std::nullopt : std::optional(imovel->Fields(0).AsBoolean());
}

void TnDPSituacaoImovel::Registrar(bool baixado, const QString &cadastro, const std::map<QString, Variant> &valores) const
{
    const auto historico = ExigirDMNovo<TnDMClientDataSet>(cadastro);
    historico->SetEscolha("CODIGOESCRIT", Chave()[0]);
    historico->SetEscolha("CODIGOIMOVEL", Chave()[1]);
    historico->nClientDataSetOpen();
    // The history row and the flag share this transaction. If the post or the update raises,
    // Commit isn't reached and neither is kept.
    TnTransacao transacao;
    TnEdicao linha(historico->nClientDataSet, TnEdicao::Nova);
    for (const auto &[campo, valor] : valores)
        historico->Campo(campo) = valor;
    historico->Campo("CODIGOUSUARIO") = nDMConexao.CodigoUsuario;
    linha.Post();
    UpDateValorCampo("IMOVEL", "BAIXADO", baixado ? "1" : "0", DoImovel, Chave());
    transacao.Commit();
}

QString TnDPSituacaoImovel::Sucesso(const QString &operacao) const
{
    // The link gives the property's description and not its number, as in "Casa - Rua XV de
    // Novembro, 10 - Centro - Blumenau".
    const TnLinkCampo imovel(Campo("pCodigoImovel"));
    return operacao + " do imóvel: " + imovel.Texto() + " - realizada com sucesso.";
}

// ---- write-off

void TnMobDPBaixaImovel::npqPowerParamParamChange(TnpqParamItem param)
{
    if (Trata(&param.Campo, "pMotivoBaixa")) // only a person has words to give
        EdRequiredField("pObs", Form() && param.AsInteger() == zIriTipos::baOutros);
}

QString TnMobDPBaixaImovel::ValidaDados() const
{
    // The first reason found is the one reported: a property that doesn't exist, then an active
    // contract, then an earlier write-off. Where the last two both hold, the person hears of the
    // contract.
    const std::optional<bool> baixado = Baixado();
    if (!baixado)
        return "Imovel Inexistente. Verifique!";
    if (zIriSFuncoes_U::EHImovelLocado(Chave()[0].AsInteger(), Chave()[1].AsInteger()))
        return "Imovel com contrato ativo. Verifique!";
    return *baixado ? "Imovel já baixado. Verifique!" : "";
}

void TnMobDPBaixaImovel::Executar()
{
    TnDPSituacaoImovel::Executar();
    if (const QString recusa = ValidaDados(); !recusa.isEmpty())
        return Msg(ntMsgInformacao, recusa);
    // What the registry or the database refuses ends as an error message, and the success text
    // below is then skipped.
    try {
        Registrar(true, "TnMobDMIMOVELBAIXA",
                  {{"TIPOMOTIVO", Param("pMotivoBaixa").AsInteger()},
                   {"DATABAIXA", Param("pDataBaixa").AsDate()},
                   {"OBS", Campo("pObs").AsVariant()},
                   {"DATAHORAALTER", PegarDataServidor(false)}});
    } catch (const Exception &erro) {
        return Msg(ntMsgErro, erro.Message());
    }
    Msg(ntMsgInformacao, Sucesso("Baixa"));
}

// ---- reactivation

void TnMobDPReativarImovel::ExigirBaixado() const
{
    const std::optional<bool> baixado = Baixado();
    if (!baixado)
        throw Exception("Imóvel não localizado!");
    if (!*baixado)
        throw Exception("Operação válida somente para imóveis baixados!");
}

// Refuses before the process runs. The state is read again in Executar, since another station may
// change it in between.
void TnMobDPReativarImovel::ValidarDado()
{
    TnDPSituacaoImovel::ValidarDado();
    if (Param("pCodigoEscrit").AsInteger() == 0)
        throw Exception("Empresa inválida");
    ExigirBaixado();
}

void TnMobDPReativarImovel::Executar()
{
    TnDPSituacaoImovel::Executar();
    ExigirBaixado(); // now with the lock
    try {
        Registrar(false, "TnMobDMIMOVELREATIVACAO",
                  {{"TIPOMOTIVO", Param("pMotivoReativacao").AsInteger()},
                   {"DATAREATIVACAO", Param("pDataReativacao").AsDate()},
                   {"OBS", Campo("pObservacao").AsVariant()},
                   {"DATAHORAALTER", PegarDataServidor(false)}});
    } catch (const Exception &erro) {
        // The cause is kept after a fixed first line, so a caller sees both what failed and why.
        throw Exception("Erro ao reativar imóvel\r\n" + erro.Message());
    }
    Msg(ntMsgConfirmacao, Sucesso("Reativação"));
}

N_CLASSE(TnMobDPBaixaImovel);
N_CLASSE(TnMobDPReativarImovel);

}
