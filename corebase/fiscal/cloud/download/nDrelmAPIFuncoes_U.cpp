/*
 * Gathers the helpers around download and import: group codes and their names, checks of
 * inscriptions and versions, the confirmation to the service, the downloads folder and the
 * questions to the person. They keep no state of their own. The texts of GetDescricaoGrupoDados
 * and the path of PastaDownloads fix where files are written, so changing either moves the
 * downloads.
 */
#include "nDrelmAPIFuncoes_U.h"
#include "nDialogos.h"
#include "nDrelmAPIBase_U.h"
#include "nDrelmAPIControleTotalizador_U.h"
#include "nHTTP.h"
#include "nNomesValores.h"
#include "nPrograma.h"
#include "nServicoJSON.h"
#include "nUtil.h"
#include "nUtilInscr.h"
#include <QDir>
#include <QRegularExpression>

using namespace nServicoJSON;

namespace nDrelmAPI {

static bool Confirmar(const QString &pergunta)
{
    // The answer is the index of the button, and 0 is "Sim"; anything else counts as no.
    return nMessageDlg("Atenção!\r\n\r\n" + pergunta, mtConfirmation, {"Sim", "Não"}, 1) == 0;
}

QString TnDrelmAPIFuncoes::GetDescricaoGrupoDados(TnGrupoDados grupo)
{
    static constexpr TnNomeValor grupos[] = {
        {u"001-PlanoContasERP", 1}, {u"100-LancamentosContabeis", 100}, {u"200-Entradas", 200},    {u"201-Saidas", 201},
        {u"202-Pagamentos", 202},   {u"203-Recebimentos", 203},         {u"210-CupomFiscal", 210}, {u"300-LancamentosInventario", 300},
        {u"301-BlocoK", 301}};
    return NomeDoValor(grupos, grupo);
}

std::vector<TnGrupoDados> TnDrelmAPIFuncoes::SepararGrupos(const QStringList &entradas)
{
    std::vector<TnGrupoDados> grupos;
    // The entries {"200;201", "100"} are joined to "200;201;100" and become 200, 201 and 100.
    for (const QString &codigo : SepararNomes(entradas.join(';')))
        grupos.push_back(Variant(codigo).AsInteger());
    return grupos;
}

QString TnDrelmAPIFuncoes::ValidarVersao(const QString &versao)
{
    // "1.0-a" passes, while "1/2" and "a..b" raise. An empty version passes too, and documents
    // depend on that.
    static const QRegularExpression proibido(R"([^A-Za-z0-9.\-]|\.\.)");
    if (versao.contains(proibido))
        throw Exception(QString("A versão de leiaute \"%1\" não é válida.").arg(versao));
    return versao;
}

int TnDrelmAPIFuncoes::ValidarInscricaoFederal(const QString &numero, bool)
{
    if (numero.isEmpty())
        return InscricaoInvalida;
    return ValidarCNPJ(numero) ? int(nifCNPJ) : ValidarCPF(numero) ? int(nifCPF) : InscricaoInvalida;
}

QString TnDrelmAPIFuncoes::GetTipoInscricaoFederal(const QString &numero)
{
    const int tipo = ValidarInscricaoFederal(numero);
    return tipo == nifCNPJ ? "2" : tipo == nifCPF ? "1" : "0";
}

QString TnDrelmAPIFuncoes::GetToken() { return TnDrelmAPIBase::GetToken(); }

// Any format but text goes to the address for fiscal documents.
QString TnDrelmAPIFuncoes::GetURLConfirmacao(int formato)
{
    return "https://" + TnDrelmAPIBase::GetURLBase()
        + (formato == FormatoTexto ? "/api/v1/dados/confirmacaorecebimento" : "/api/v1/docfiscal/confirmacaorecebimento");
}

void TnDrelmAPIFuncoes::ConfirmarRecebimento(const QString &ids, int formato)
{
    // An empty list makes no request; otherwise "5,7" is sent as the JSON array [5,7].
    if (ids.isEmpty())
        return;
    TnHTTP http(TipoJSON);
    http.AddToHeader("Authorization", "Bearer " + GetToken().toUtf8());
    try {
        Tentar(2, [&](int) { http.PostHttps(GetURLConfirmacao(formato), '[' + ids.toUtf8() + ']'); });
    } catch (const Exception &erro) {
        throw Exception("Problemas de conexão ao confirmar recebimento dos dados: " + erro.Message() + ' '
                        + DecodificarPagina(http.ReplyText()) + TenteMaisTarde);
    }
}

QString TnDrelmAPIFuncoes::PastaDownloads() { return PegarDirTemp() + "Drelm/"; }
// Removes the downloads of all companies, imported or not.
void TnDrelmAPIFuncoes::LimparArquivosTemp() { QDir(PastaDownloads()).removeRecursively(); }

bool TnDrelmAPIFuncoes::ValidarForcarBusca(int64_t forcar)
{
    // Only a forced search (1) asks, and in the jobs' executor it goes on without a question.
    return forcar != 1 || EhExecutorJobs()
        || Confirmar("Esta ação fará com que o sistema efetue a busca e download de todos os arquivos do grupo \r\n"
                     "de dados e período selecionado. Como resultado o sistema irá baixar inclusive arquivos \r\n"
                     "anteriormente importados, o que pode tornar o processo lento. Deseja continuar? ");
}

bool TnDrelmAPIFuncoes::ValidarReimportacao() { return Confirmar("Deseja prosseguir com a importação dos dados anteriormente baixados?"); }

void TnDrelmAPIFuncoes::ConfigurarCards(TnFormulario &form)
{
    for (const TRecordWidgetCardItem &card : LST_WIDGET_CARD_ITEM)
        MostrarCard(form, card, card.Valor);
}

}
