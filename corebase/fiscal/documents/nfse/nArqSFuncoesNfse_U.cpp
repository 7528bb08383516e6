/*
 * Gathers the messages of an import wizard, sets the menu entries for service notes, and answers
 * where converted files go and whether a note is detailed. The messages live as one JSON array in
 * the temporary request store, while the wizard's values hold just its id. The menu part reads the
 * establishment's state and town from the database and decides by them.
 */
#include "nArqSFuncoesNfse_U.h"
#include "nDMPowerParamWizard.h"
#include "nDateUtil.h"
#include "nEstadoMenu.h"
#include "nFrmDlgScrollBox.h"
#include "nUtilDB.h"
#include "nUtilRequestTemp.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace nArqSFuncoes_U {
namespace {

constexpr char ChaveMensagens[] = "idMensagensImportacaoNfse";
constexpr int64_t CidadeDeSaoPaulo = 3550308;

// Both callers first make sure that the key is there.
int64_t IdDaLista(const IWizardControl &controle) { return Variant(controle.Valores.at(ChaveMensagens)).AsInteger(); }

QJsonArray LerLista(const IWizardControl &controle)
{
    // Without an id there are no messages yet; Adicionar relies on this empty list for its first
    // one.
    if (!controle.Valores.contains(ChaveMensagens))
        return {};
    const QJsonDocument lista = QJsonDocument::fromJson(TnUtilRequestTemp::Ler(IdDaLista(controle)).toUtf8());
    // Text that can't be parsed gives a document that is no array. Raising here keeps Adicionar
    // from saving a new list over it.
    if (!lista.isArray())
        throw EConvertError("As mensagens da importação não puderam ser lidas.");
    return lista.array();
}

}

// Drops only the id and leaves the stored text alone; the next Adicionar saves without an id and
// keeps the new one.
void TnMensagensImportacaoNfseHandler::Inicializar(IWizardControl &controle) { controle.Valores.erase(ChaveMensagens); }

void TnMensagensImportacaoNfseHandler::Adicionar(IWizardControl &controle, const TnMensagemImportacaoNfse &mensagem)
{
    QJsonArray lista = LerLista(controle);
    lista << QJsonObject{{"Header", mensagem.Header}, {"Tipo", mensagem.Tipo}, {"Mensagem", mensagem.Mensagem}};
    const QString texto = QString::fromUtf8(QJsonDocument(lista).toJson(QJsonDocument::Compact));
    if (controle.Valores.contains(ChaveMensagens))
        TnUtilRequestTemp::Salvar(texto, IdDaLista(controle));
    else
        controle.Valores[ChaveMensagens] = QString::number(TnUtilRequestTemp::Salvar(texto));
}

std::vector<TnMensagemImportacaoNfse> TnMensagensImportacaoNfseHandler::GetMensagens(const IWizardControl &controle)
{
    std::vector<TnMensagemImportacaoNfse> mensagens;
    for (const QJsonValue item : LerLista(controle))
        mensagens.push_back({item["Header"].toString(), item["Tipo"].toInt(), item["Mensagem"].toString()});
    return mensagens;
}

void EnabledActionsNFSe(int64_t empresa, int64_t estab, const TnActionList *acoes)
{
    const auto ligar = [&](bool sim) { EnabledAction(acoes ? *acoes : MenuActions(), "actTnArqDPImportarArqNFSSP", sim, true); };
    // Hidden first, so that the early return, or a lookup that throws, leaves it hidden.
    ligar(false);
    if (!acoes || empresa < 1 || estab < 1)
        return;
    const Variant lugar =
        PegarValorCampo("MUNICIPIO M join ESTAB E on E.SIGLAESTADO = M.SIGLAESTADO and E.CODIGOMUNIC = M.CODIGOMUNIC",
                        "E.SIGLAESTADO, M.CODIGORAIS", "E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB", {empresa, estab});
    const QString estado = lugar[0].AsString();
    const int64_t municipio = lugar[1].AsInteger();
    ligar(estado == "SP" && municipio != CidadeDeSaoPaulo);
    AlterarCaptionNFSeSP(estado, QString::number(municipio));
}

void ChamarEnabledActionsNFSe(const TnFrmDlgScrollBox &dialogo)
{
    // A parameter that the dialog doesn't have counts as -1, which EnabledActionsNFSe treats as no
    // company or establishment.
    const auto codigo = [&](int posicao) { return posicao < dialogo.GetCount() ? dialogo.GetParams(posicao).AsInteger(-1) : -1; };
    EnabledActionsNFSe(codigo(0), codigo(1), MenuActions().Itens().empty() ? nullptr : &MenuActions());
}

// The state plays no part; the town's code alone picks the caption.
void AlterarCaptionNFSeSP(const QString &, const QString &codigoRais)
{
    AlterarCaptionAction("actTnCtbDPWizardImportarArqNFEMunic",
                         Variant(codigoRais).AsInteger() == CidadeDeSaoPaulo ? "Importar NFSe/NFTS" : "Importar NFSe");
}

QString GetNomePastaNfseConvertidos(const TnDMPowerParam &processo)
{
    const bool umArquivo = processo.Param("pTipo").AsInteger() == 1;
    QString pasta = processo.Param(umArquivo ? "pNomeArquivo" : "pNomePasta").AsString();
    // For "/in/nota.xml" the last slash is at 3, so "/in/" stays and the answer is
    // "/in/Convertidos". A bare "nota.xml" finds -1, which leaves an empty folder and a relative
    // "Convertidos".
    if (umArquivo)
        pasta.truncate(pasta.lastIndexOf('/') + 1);
    return pasta + (pasta.isEmpty() || pasta.endsWith('/') ? "" : "/") + "Convertidos";
}

bool DeveDetalharNF(int64_t empresa, int64_t estab)
{
    // Newest first, so the first row is the option in force. Comparing with the month's end lets
    // an option that starts later this month count already.
    const auto opcoes = ExecutarSQL("select DETALHARNF from OPCAOISSQN where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB "
                                    "and APURAISSQN = '1' and DATAISSQN <= :DATA order by DATAISSQN desc",
                                    {empresa, estab, EndOfTheMonth(Now()).Data()});
    return opcoes->Fields(0).AsInteger() == 1;
}

}
