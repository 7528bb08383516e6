#include "nZovDPPegarDadosRFB_U.h"
#include "nDadosPessoaRFB.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"

namespace nZovDPPegarDadosRFB_U {
namespace {

constexpr int ProdutoImobiliaria = 2, PrimeiroResultado = 3;

QString PaginaCPF(const char *pagina)
{
    return EnderecoServico("ReceitaCPF", "https://servicos.receita.fazenda.gov.br") + "/Servicos/CPF/ConsultaSituacao/" + pagina;
}
QString PaginaCNPJ(const char *pagina)
{
    return EnderecoServico("ReceitaCNPJ", "https://servicos.receita.fazenda.gov.br") + "/Servicos/cnpjreva/" + pagina;
}

/// Pages may move to the safe form of their address.
QString SemProtocolo(const QString &endereco) { return endereco.mid(endereco.indexOf("://") + 3); }
bool Comeca(const QString &endereco, const QString &pagina)
{
    return SemProtocolo(endereco).startsWith(SemProtocolo(pagina), Qt::CaseInsensitive);
}
bool EhCaptcha(const QString &endereco) { return Comeca(endereco, EnderecoServico("Recaptcha", "https://www.google.com") + "/recaptcha"); }

struct TnRotulo {
    const char *Texto, *Param;
};
/// The value stands behind the label.
constexpr TnRotulo RotulosCPF[] = {{"Nome:", "pNOME"}, {"Data de Nascimento:", "pDATANASC"}, {"Situação Cadastral:", "pSITUACAO"}};
/// The value stands below the label.
constexpr TnRotulo RotulosCNPJ[] = {
    {"NOME EMPRESARIAL", "pNOME"},
    {"SITUAÇÃO CADASTRAL", "pSITUACAO"},
    {"DATA DE ABERTURA", "pDATADEABERTURA"},
    {"TÍTULO DO ESTABELECIMENTO", "pNOMEFANTASIA"},
    {"CÓDIGO E DESCRIÇÃO DA ATIVIDADE ECONÔMICA PRINCIPAL", "pATIVIDADEECONOMICA"},
    {"CÓDIGO E DESCRIÇÃO DAS ATIVIDADES ECONÔMICAS SECUNDÁRIAS", "pATIVIDADESECUNDARIA"},
    {"CÓDIGO E DESCRIÇÃO DA NATUREZA JURÍDICA", "pCODIGONATURJURID"},
    {"LOGRADOURO", "pENDERECO"},
    {"NÚMERO", "pNUMENDER"},
    {"COMPLEMENTO", "pCOMPLENDER"},
    {"CEP", "pCEPENDER"},
    {"BAIRRO", "pBAIRRO"},
    {"MUNICÍPIO", "pMUNICIPIO"},
    {"UF", "pSIGLAESTADO"},
};

qsizetype IndexOfInicio(const QStringList &linhas, const QString &texto)
{
    return std::ranges::find_if(linhas, [&](const QString &linha) { return linha.startsWith(texto); }) - linhas.begin();
}

}

void TnZovDPPegarDadosRFB::Executar()
{
    TnDMPowerParamWebChrome::Executar();
    Limpar();
    const int64_t escolhido = Param("pTIPOINSCRICAO").AsInteger();
    if (escolhido != 1 && escolhido != 2)
        throw EnParam("pTIPOINSCRICAO", "Tipo inscrição federal inválida");
    tipo = escolhido == 1 ? nifCPF : nifCNPJ;
    numero = FormatarInscrFederal(tipo, Param("pINSCRICAOFEDERAL").AsString(), true);
    if (!ValidarInscrFederal(tipo, numero))
        throw EnParam("pINSCRICAOFEDERAL", "Incrição federal inválida");
    AbrirBowser(tipo == nifCPF ? PaginaCPF("ConsultaPublica.asp") : PaginaCNPJ("Cnpjreva_Solicitacao.asp") + "?cnpj=" + numero);
}

void TnZovDPPegarDadosRFB::Limpar()
{
    for (int i = PrimeiroResultado; i < GetCount(); ++i)
        GetParams(i) = Variant();
}

// ---- the pages

void TnZovDPPegarDadosRFB::DepoisAbrirPagina(const QString &endereco)
{
    if (endereco == "about:blank")
        return;
    if (tipo == nifCPF && (EhCaptcha(endereco) || Comeca(endereco, PaginaCPF("ConsultaPublica.asp")))) {
        PreencherCPF();
    } else if (tipo == nifCNPJ && Comeca(endereco, PaginaCNPJ("Cnpjreva_Solicitacao.asp"))) {
        if (!endereco.contains("?cnpj=", Qt::CaseInsensitive))
            SetValue("cnpj", numero);
        Navegador.SetFocus();
    } else if (Comeca(endereco, tipo == nifCPF ? PaginaCPF("ConsultaPublicaExibir.asp") : PaginaCNPJ("Cnpjreva_Comprovante.asp"))) {
        PegarDadosBody();
    } else if (!EhCaptcha(endereco)) {
        nMessageDlg("Página desconhecida, reporte ao suporte:\r\n\r\n" + endereco, mtWarning);
    }
}

void TnZovDPPegarDadosRFB::PreencherCPF()
{
    SetValue("txtCPF", FormatarInscrFederal(nifCPF, numero));
    if (const TnpqParamItem nascimento = Param("pDATANASC"); !nascimento.Campo.IsNull())
        SetValue("txtDataNascimento", nascimento.AsString());
    Navegador.SetFocus();
}

void TnZovDPPegarDadosRFB::SetValue(const QString &id, const QString &valor)
{
    Navegador.ChamaJavaScript(QString("document.getElementById(\"%1\").value = \"%2\";").arg(id, valor));
}

void TnZovDPPegarDadosRFB::PegarDadosBody() { Navegador.ChamaJavaScript("external.Notificar(document.body.innerText);"); }

// ---- what they say

void TnZovDPPegarDadosRFB::Notificar(const QStringList &valores)
{
    if (valores.first() == "ERRO")
        return; // the page has no such field: the person fills it in
    GravarDiagnostico(valores.first(), "innerText.txt");
    QStringList linhas;
    for (const QString &linha : valores.first().split(u'\n'))
        linhas << linha.trimmed();
    ProcessarTexto(linhas);
    Recebido();
}

void TnZovDPPegarDadosRFB::ProcessarTexto(const QStringList &linhas)
{
    Limpar();
    Mensagens.Clear();
    tipo == nifCPF ? LerCPF(linhas) : LerCNPJ(linhas);
    Param("pRAZAOSOCIALCLIENTE") = Param("pNOME");
    PegarCodigos();

    if (!EhUsoInterno())
        return;
    QStringList valores;
    for (int i = 0; i < GetCount(); ++i)
        if (const TnpqParamItem param = GetParams(i); !param.Campo.IsNull())
            valores << param.Alias() + " = " + param.AsString();
    for (const QString &valor : valores)
        Msg(ntMsgInformacao, valor);
    GravarDiagnostico(valores.join("\r\n"), "Param.txt");
}

void TnZovDPPegarDadosRFB::LerCPF(const QStringList &linhas)
{
    for (const auto &[texto, param] : RotulosCPF)
        if (const qsizetype linha = IndexOfInicio(linhas, texto); linha < linhas.size())
            Param(param) = linhas[linha].mid(QString::fromUtf8(texto).size()).trimmed();
    if (PegarProduto() != ProdutoImobiliaria)
        Param("pSITUACAOINCONSISTENTE") = Param("pSITUACAO").AsString().compare(u"REGULAR", Qt::CaseInsensitive) ? "1" : "0";
}

void TnZovDPPegarDadosRFB::LerCNPJ(const QStringList &linhas)
{
    for (const auto &[texto, param] : RotulosCNPJ) {
        qsizetype linha = linhas.indexOf(QString::fromUtf8(texto));
        if (linha < 0)
            linha = IndexOfInicio(linhas, texto);
        if (linha + 1 < linhas.size())
            Param(param) = linhas[linha + 1];
    }
    if (PegarProduto() != ProdutoImobiliaria)
        Param("pSITUACAOINCONSISTENTE") = Param("pSITUACAO").AsString().compare(u"ATIVA", Qt::CaseInsensitive) ? "1" : "0";
    const TnEnder endereco = FmtEnder(Param("pENDERECO").AsString() + ", 0"); // the number comes apart
    Param("pLOGRAD") = endereco.Tipo;
    Param("pENDERECO") = endereco.Logradouro;
}

void TnZovDPPegarDadosRFB::PegarCodigos()
{
    const bool imobiliaria = PegarProduto() == ProdutoImobiliaria;
    if (const TnpqParamItem municipio = Param("pMUNICIPIO"), estado = Param("pSIGLAESTADO");
        !municipio.Campo.IsNull() && !estado.Campo.IsNull())
        if (const int64_t codigo = (imobiliaria ? CODIGOMUNICIPIOPegar : CODIGOMUNICPegar)(estado.AsString(), municipio.AsString()))
            Param("pCODIGOMUNIC") = codigo;

    // Codes stand before their description: "62.01-5-01 - Desenvolvimento de programas".
    const auto codigo = [this](const char *param) { return LimparStrToInteger(Param(param).AsString().section(" - ", 0, 0)); };
    if (const QString atividade = codigo("pATIVIDADEECONOMICA"); !atividade.isEmpty()) {
        const QString formatada = atividade.left(4) + u'-' + atividade.mid(4, 1) + u'/' + atividade.mid(5, 2);
        if (!imobiliaria)
            Param("pCODIGOATIVFEDERAL") = formatada;
        else if (const Variant achada = PegarValorCampo("ATIVFEDERAL", "CODIGOATIVFEDERAL", "CODIGOATIVFEDERAL in (:CODIGO, :FORMATADO)",
                                                        {atividade, formatada});
                 !achada.IsNull())
            Param("pATIVIDADEECONOMICA") = achada;
    }
    if (const QString natureza = codigo("pCODIGONATURJURID"); !natureza.isEmpty()) {
        const Variant achada = imobiliaria
            ? PegarValorCampo("NATJURIDICA", "CODIGONATJURIDICA", "CODIGONATJURIDICA = :CODIGO", {natureza.toInt()})
            : PegarValorCampo("NATURJURIDICA", "CODIGONATURJURID", "CODIGONATURJURID = :CODIGO", {natureza.toInt()});
        if (!achada.IsNull())
            Param("pCODIGONATURJURID") = achada;
    }
    if (Param("pSITUACAOINCONSISTENTE").AsBoolean())
        Msg(ntMsgIncosistencia, "Situação = " + Param("pSITUACAO").AsString());
}

void TnZovDPPegarDadosRFB::GravarDiagnostico(const QString &conteudo, const QString &fim) const
{
    if (EhUsoInterno())
        GravarArquivo(conteudo, PegarDirTemp() + "rfb" + QString::number(tipo) + numero + fim);
}

N_CLASSE(TnZovDPPegarDadosRFB);

}
