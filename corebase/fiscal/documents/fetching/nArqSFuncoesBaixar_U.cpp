#include "nArqSFuncoesBaixar_U.h"
#include "nCertificadoDigitalUtil_U.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFrmMenu.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilOutorga_U.h"
#include "nXMLDocument.h"
#include <QFile>
#include <QScopeGuard>

using namespace nSefazSCChromeArquivo_U;

namespace nArqSFuncoes_U {
namespace {

constexpr char InstanciaDownload[] = "download_chrome", PaginaDanfe[] = "TnArqDPDANFE";

QString SemPagina(const QString &classe) { return QString("A página do portal não está disponível: falta o módulo \"%1\".").arg(classe); }

TnDMPowerParam &Pagina(const QString &classe, const QString &instancia = {})
{
    auto *pagina = CriarDM<TnDMPowerParam>(classe, instancia);
    if (!pagina)
        FaltaDM(classe);
    // It runs once, on what it is told here: no value of another day may pass for a result.
    pagina->NaoGravarIniParams = pagina->NaoExecutarAutomatico = true;
    return *pagina;
}

enum TnTamanho { Proprio, QuaseODoMenu };

/// Comes back when the person has closed the page.
void Percorrer(TnDMPowerParam &pagina, const std::vector<std::pair<const char *, QString>> &parametros, TnTamanho tamanho)
{
    TnFormulario &form = pagina.CriarForm();
    for (const auto &[nome, valor] : parametros)
        pagina.Param(nome) = valor;
    pagina.Executar();
    if (tamanho == QuaseODoMenu && MainForm())
        form.Tamanho = MainForm()->size() - QSize(200, 200);
    ShowModal(pagina);
}

bool FaltaCertificado(const TnBaixarXmlDocRequest &pedido) { return Trim(pedido.Certificado).isEmpty(); }
bool PodeProcurarCertificado(const TnBaixarXmlDocRequest &pedido)
{
    return pedido.CodigoEmpresa && pedido.CodigoEstab && FaltaCertificado(pedido);
}

TnBaixarXmlDocRequest ComCertificadoDoEstab(TnBaixarXmlDocRequest pedido)
{
    if (PodeProcurarCertificado(pedido))
        pedido.Certificado = TnPegarDadosDocUtils::PegarCertificadoEstab(pedido.CodigoEmpresa, pedido.CodigoEstab);
    return pedido;
}

/// The portals hand out a cancelled document with the protocol of its authorisation.
TnBaixarXmlDocResponse ComCancelamento(TnBaixarXmlDocResponse resposta, bool cancelado)
{
    resposta.Cancelado = cancelado;
    if (cancelado)
        resposta.Xml.replace("<cStat>100</cStat>", "<cStat>101</cStat>");
    return resposta;
}

TnBaixarXmlDocResponse Baixar(const QString &processo, const TnBaixarXmlDocRequest &pedido)
{
    const TnBaixarXmlDocResponse resposta = TnPegarDadosDocDownload(processo).Exec(pedido);
    return ComCancelamento(resposta, resposta.Cancelado);
}

}

TnBaixarXmlDocResponse TnPegarDadosDocDownload::Exec(const TnBaixarXmlDocRequest &pedido) const
{
    if (!ProcurarClasse(processo))
        return {.Msg = SemPagina(processo)};
    const auto destruir = qScopeGuard([this] { DestruirDM(processo, InstanciaDownload); });
    TnDMPowerParam &pagina = Pagina(processo, InstanciaDownload);
    Percorrer(pagina, {{"pCertificado", pedido.Certificado}, {"pChaveAcesso", pedido.ChaveAcesso}}, QuaseODoMenu);

    const QString arquivo = pagina.Param("pResultadoArquivo").AsString();
    const auto cancelado = pagina.ParamUnCheck("pResultadoEhCancelado");
    return {.Sucesso = !arquivo.isEmpty(),
            .Xml = arquivo.isEmpty() ? QString() : LerArquivo(arquivo),
            .Msg = pagina.Param("pResultadoMsg").AsString(),
            .Resumo = pagina.Param("pResultadoEhResumo").AsBoolean(),
            .Cancelado = cancelado && cancelado->AsBoolean()};
}

TnBaixarXmlDocResponse TnPegarDadosDanfeHtml::Exec(const TnBaixarXmlDocRequest &pedido) const
{
    if (!ProcurarClasse(PaginaDanfe))
        return {.Msg = SemPagina(PaginaDanfe)};
    TnDMPowerParam &pagina = Pagina(PaginaDanfe);
    // This process stays for the next document, which must not get the results of this one.
    std::vector<std::pair<const char *, QString>> parametros{
        {"pXML", ""}, {"pEhResumo", "0"}, {"pChaveAcesso", pedido.ChaveAcesso}, {"pFecharForm", pedido.FecharForm ? "1" : "0"}};
    if (!pedido.Pasta.isEmpty())
        parametros.emplace_back("pPasta", pedido.Pasta);
    try {
        Percorrer(pagina, parametros, QuaseODoMenu);
    } catch (...) {
        DestruirDM(&pagina);
        throw;
    }
    const auto fechar = qScopeGuard([&] { pagina.DestruirForm(); });
    const QString xml = pagina.Param("pXML").AsString();
    return {.Sucesso = !Trim(xml).isEmpty(), .Xml = xml, .Resumo = pagina.Param("pEhResumo").AsBoolean()};
}

TnBaixarXmlDocResponse TnPegarDadosDanfeDownloadOuHtml::Exec(const TnBaixarXmlDocRequest &original) const
{
    const TnBaixarXmlDocRequest pedido = ComCertificadoDoEstab(original);
    if (FaltaCertificado(pedido))
        return TnPegarDadosDanfeHtml().Exec(pedido);
    const TnBaixarXmlDocResponse download = Baixar("TnArqDPDANFEDownloadChrome", pedido);
    if (download.Sucesso)
        return download;
    TnBaixarXmlDocResponse resposta = download.Resumo ? TnBaixarXmlDocResponse{.Resumo = true} : TnPegarDadosDanfeHtml().Exec(pedido);
    resposta.MsgConsultaAnterior = download.Msg;
    return ComCancelamento(resposta, download.Cancelado);
}

TnBaixarXmlDocResponse TnPegarDadosDacte::Exec(const TnBaixarXmlDocRequest &original) const
{
    const TnBaixarXmlDocRequest pedido = ComCertificadoDoEstab(original);
    if (FaltaCertificado(pedido))
        return {.Msg = "É necessário acessar o Gerenciador de Empresas e vincular um certificado digital ao Estabelecimento"};
    TnBaixarXmlDocResponse resposta = Baixar("TnArqDPDACTEDownloadChrome", pedido);
    if (!resposta.Sucesso && Trim(resposta.Msg).isEmpty())
        resposta.Msg = "Consulta finalizada pelo usuário";
    resposta.Msg = TemDados("Chave " + pedido.ChaveAcesso + ": ", resposta.Msg);
    return resposta;
}

TnBaixarXmlDocResponseSefazSC TnPegarDadosSefazSCChromeXML::Exec(const TnBaixarXmlDocRequest &pedido) const
{
    if (!ProcurarClasse(processo))
        return {{.Msg = '[' + TnSefazSCChromeArquivo::AddMensagem(SemPagina(processo), ntMsgAviso) + ']'}, {}, ntMsgAviso};
    const auto destruir = qScopeGuard([this] { DestruirDM(processo, InstanciaDownload); });
    TnDMPowerParam &pagina = Pagina(processo, InstanciaDownload);
    TnSefazSCChromeArquivo arquivos;
    Percorrer(pagina,
              {{"pCodigoEmpresa", QString::number(pedido.CodigoEmpresa)},
               {"pCodigoEstab", QString::number(pedido.CodigoEstab)},
               {"pCertificado", Trim(pedido.Certificado)},
               {"pTipoInscrFed", QString::number(pedido.TipoInscrFed)},
               {"pInscrFed", Trim(pedido.InscrFed)},
               {"pDataInicial", FormatDateTime("dd/mm/yyyy", pedido.DataInicial)},
               {"pDataFinal", FormatDateTime("dd/mm/yyyy", pedido.DataFinal)},
               {"pMovimento", QString::number(pedido.Movimento)},
               {"pCaminhoJobs", arquivos.GetCaminho()}},
              Proprio);

    TnBaixarXmlDocResponseSefazSC resposta;
    const QString tipo = pagina.Param("pTipoMsg").AsString();
    constexpr int Nenhum = -1; // the page was closed without a result
    bool lido = tipo.isEmpty();
    resposta.TipoMsg = lido ? Nenhum : tipo.toInt(&lido);
    if (!lido)
        throw EConvertError(QString("\"%1\" não é um número inteiro válido.").arg(tipo));
    resposta.ListXml = StrToStrArray(pagina.Param("pListXML").AsString(), ";");
    resposta.Sucesso = !resposta.ListXml.isEmpty();
    resposta.ListaRetornoXml = arquivos.GerarListaXML(resposta.ListXml, pagina.Param("pResultadoMsg").AsString());
    resposta.Msg = arquivos.GetJSONMensagem();
    return resposta;
}

TnBaixarXmlDocResponseSefazSC TnPegarDadosSefazSCChrome::Exec(const TnBaixarXmlDocRequest &original) const
{
    using namespace nUtilOutorga_U;
    TnBaixarXmlDocRequest pedido = original;
    if (PodeProcurarCertificado(pedido)) {
        nUtilOutorga().LimparEmpresa(pedido.CodigoEmpresa);
        if (const auto *outorgado = nUtilOutorga(pedido.CodigoEmpresa).CarregarOutorgado({goImportacaoNFeCTe}, pedido.DataFinal))
            pedido.Certificado = GetSerialCertificadoBySubject(outorgado->CertificadoDigital);
    }
    return TnPegarDadosSefazSCChromeXML("TnArqDPSefazSCChrome").Exec(pedido);
}

QString TnPegarDadosSefazSCChrome::GetSerialCertificadoBySubject(const QString &serial)
{
    const auto certificado = nCertificadoDigitalUtil_U::TnCertificadoDigitalUtil::CarregarCertificadoPeloSerial(Trim(serial));
    return certificado ? certificado->SubjectName : QString();
}

QString TnPegarDadosDocUtils::PegarCertificadoEstab(int64_t empresa, int64_t estab)
{
    return PegarValorCampo("ESTAB", "CERTIFICADO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab}).AsString();
}

QString TnPegarDadosDocUtils::ResolverNomeArquivo(const QString &nome)
{
    const QString base = PegarDirTemp() + NomeArquivoSeguro(nome);
    QString arquivo = base + ".xml";
    for (int numero = 1; QFile::exists(arquivo) && !QFile::remove(arquivo); ++numero)
        arquivo = base + QString("_%1.xml").arg(numero);
    return arquivo;
}

QString TnPegarDadosDocUtils::GravarArquivoCte(const QString &nome, const TnBaixarXmlDocResponse &resposta)
{
    TXMLDocument erro;
    erro.AddChild("CTe").AddChild("erro").SetText(resposta.Msg);
    const QString arquivo = ResolverNomeArquivo(nome);
    GravarArquivo(resposta.Sucesso ? resposta.Xml : erro.XML(), arquivo);
    return arquivo;
}

}
