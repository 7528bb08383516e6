#include "nAutoConfigurador_U.h"
#include "nAreaDeTrabalho.h"
#include "nDMConexao.h"
#include "nDMPowerParam.h"
#include "nPavu.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QDir>

namespace nAutomatizador_U {

static void Dormir(int milissegundos) { AreaDeTrabalho().Dormir(milissegundos); }
static void SendKey(const QString &teclas, int pausa) { AreaDeTrabalho().SendKey(teclas, pausa); }

/// The selected row of a list.
static QString CopiarLinha(int pausa)
{
    TnAutoUtils::Copiar();
    Dormir(pausa);
    return Trim(TnAutoUtils::GetClipboard());
}

// ---- the process

void TnAutoConfiguradorProcesso::Configurar(TnAutomatizadorGenerico &robo)
{
    TnAutoConfiguradorDecorator::Configurar(robo);
    for (int i = 0; i < processo.GetCount(); ++i)
        robo.AddVariavel(processo.GetParams(i).Alias(), processo.GetParams(i).AsString());
    robo.RegistrarNotificar("SUCESSO", [this](const QString &recibo) { Sucesso(recibo); });
    robo.RegistrarNotificar("ERRO", [this](const QString &onde) {
        processo.MsgTree(ntMsgErro, "Não foi possível enviar o arquivo. Ver detalhes em: " + onde);
    });
}

void TnAutoConfiguradorProcesso::Sucesso(const QString &recibo)
{
    LogAuto("sucesso: " + recibo);
    processo.MsgTree(ntMsgConfirmacao, "Arquivo enviado com sucesso. Recibo: " + recibo);
    if (!TnPavuUtils::Ativo())
        return;
    const QString destino = TnPavuUtils::GetRoboConf()[1] + QFileInfo(recibo).fileName();
    const QByteArray conteudo = LerBytesDoArquivo(recibo);
    CriarAtributoUsuarioPavu(recibo); // first: the robot may take the receipt at once
    LogAuto("copiando: " + recibo + " para  " + destino);
    if (QFileInfo(destino) != QFileInfo(recibo))
        GravarBytesNoArquivo(conteudo, destino);
    ApresentarMsgRobo();
}

void TnAutoConfiguradorProcesso::CriarAtributoUsuarioPavu(const QString &recibo)
{
    LogAuto("Criar Atributos: " + TnPavuUtils::CaminhoArquivoAtribs(recibo));
    TnPavuUtils::RegistrarJsonAtribs(recibo, {{"Usuario", QString::number(nDMConexao.CodigoUsuario)}, {"Automatico", "1"}});
}

void TnAutoConfiguradorProcesso::ApresentarMsgRobo()
{
    for (const auto &[tipo, texto] : TnMensagemRobo::MontarAvisoEnvioRobo("Recibo"))
        processo.MsgTree(tipo, texto);
}

// ---- the transmission program

void TnAutoConfiguradorRFB::Configurar(TnAutomatizadorGenerico &robo)
{
    TnAutoConfiguradorDecorator::Configurar(robo);
    robo.RegistrarNotificar("SELECIONAR", [](const QString &itens) { SelecionarItemLista(itens.split(u'|')); });
    robo.RegistrarNotificar("EXCLUIR_ESCRITURACAO", [](const QString &itens) { ExcluirEscrituracao(itens.split(u'|')); });
}

bool TnAutoConfiguradorRFB::Achou(const QStringList &itens)
{
    const QString linha = TnAutoUtils::GetClipboard();
    // An empty text is in no row: a variable that wasn't set must not choose the first one for deletion.
    return std::ranges::all_of(itens, [&](const QString &item) { return !item.isEmpty() && linha.contains(item); });
}

void TnAutoConfiguradorRFB::ConfirmarMensagens(const QStringList &titulos)
{
    for (const QString &titulo : titulos) {
        Dormir(500);
        if (AutoUtilsPadrao().EhJanelaVisivel(titulo))
            SendKey("{ENTER}", 1);
    }
}

void TnAutoConfiguradorRFB::SelecionarItemLista(const QStringList &itens)
{
    const auto descer = [] {
        SendKey("{DOWN}", 1);
        Dormir(100);
        ConfirmarMensagens({"Receitanet"});
        Dormir(100);
        return CopiarLinha(100);
    };
    AreaDeTrabalho().GravarClipboard({});
    Dormir(1000);
    QString linha = descer();
    if (linha.isEmpty())
        throw EnItemNaoExistente("Não foi possível selecionar o item na lista");
    ConfirmarMensagens({"Receitanet"});
    for (QString anterior = "#"; !Achou(itens); anterior = std::exchange(linha, descer())) {
        if (linha == anterior)
            throw EnItemNaoExistente("Item não existente: " + itens.join(" - "));
        LogAuto("tentando...");
    }
}

void TnAutoConfiguradorRFB::ExcluirEscrituracao(const QStringList &itens)
{
    try {
        SelecionarItemLista(itens);
        Dormir(3000);
        SendKey("{ENTER}", 1);
        Dormir(3000);
    } catch (const Exception &erro) {
        SendKey("{ESC}", 1);
        if (dynamic_cast<const EnItemNaoExistente *>(&erro))
            throw;
        LogAuto("erro: " + erro.Message());
    }
}

QString TnAutoConfiguradorRFB::TraduzirMes(const QString &mes)
{
    const QString numero = Trim(mes);
    if (numero.size() != 2 || !numero[0].isDigit() || numero.toInt() < 1 || numero.toInt() > 12)
        throw Exception("Mês inválido: " + mes);
    return QString("JanFebMarAprMayJunJulAugSepOctNovDec").mid(3 * (numero.toInt() - 1), 3);
}

QString TnAutoConfiguradorRFB::TraduzirData(const QString &data)
{
    if (!data.contains(u'/'))
        throw Exception("Data Inválida");
    return TraduzirMes(data.section(u'/', -2, -2)) + " 01 00:00:00 GMT " + data.section(u'/', -1);
}

// ---- the health-services declaration

void TnAutoConfiguradorDMED::Configurar(TnAutomatizadorGenerico &robo)
{
    TnAutoConfiguradorDecorator::Configurar(robo);
    robo.RegistrarNotificar("TENTAR_EXCLUIR_DECLARACAO", [](const QString &itens) { TentarExcluirDeclaracao(itens.split(u'|')); });
    robo.RegistrarNotificar("EXEC_ROTINA_SE_TEXTO_NO_LOG", [&robo](const QString &pedido) { ExecutarRotinaSeTemTextoLog(robo, pedido); });
    robo.RegistrarNotificar("POSICIONAR_PROX_CONTROLE_COM_TEXTO", [](const QString &) {
        if (!TnAutoUtils::PosicionarProxControleComTexto({}, false, 50))
            throw Exception("Controle com texto não encontrado");
    });
}

void TnAutoConfiguradorDMED::TentarExcluirDeclaracao(const QStringList &itens)
{
    AreaDeTrabalho().GravarClipboard({});
    Dormir(1000);
    QString anterior = CopiarLinha(100);
    for (bool primeira = true; !TnAutoConfiguradorRFB::Achou(itens); primeira = false) {
        // Down and up selects the first row; that it is the one copied before doesn't make it the last.
        SendKey(primeira ? "{DOWN}{UP}" : "{DOWN}", 10);
        const QString linha = CopiarLinha(1000);
        if (std::exchange(anterior, linha) == linha && (!primeira || linha.isEmpty()))
            return SendKey("%{F4}", 20);
    }
    SendKey("{SPACE}{ENTER}{SPACE}%{F4}", 20);
}

void TnAutoConfiguradorDMED::ExecutarRotinaSeTemTextoLog(TnAutomatizadorGenerico &robo, const QString &pedido)
{
    QString texto = Trim(pedido);
    const QString nome = PegarProximoToken(texto, " "), rotinas = PegarProximoToken(texto, " ");
    if (rotinas.isEmpty())
        throw Exception("EXEC_ROTINA_SE_TEXTO_NO_LOG precisa do arquivo, das rotinas e do texto.");
    const QString log = QFileInfo(Trim(robo.GetValorVariavel("NomeExecutavelDMED"))).dir().filePath(nome);
    if (!TnAutoUtils::EsperarExistirArquivo(log, 10))
        throw Exception("Arquivo de log não encontrado: " + log);
    robo.ExecutarRotina(!Trim(texto).isEmpty() && LerArquivo(log).contains(Trim(texto)), rotinas);
}

}
