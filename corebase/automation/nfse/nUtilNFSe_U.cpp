#include "nUtilNFSe_U.h"
#include "nCripto.h"
#include "nDateUtil.h"
#include "nKofUtils.h"
#include "nNomesValores.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilSoap_U.h"
#include "nXMLDocument.h"
#include <QRegularExpression>

using namespace nUtilSoap_U;

namespace nUtilNFSe_U {

namespace {

/// Each match gives way to what the function makes of it.
template <class Troca> QString Trocar(const QString &texto, const QRegularExpression &padrao, Troca troca)
{
    QString resultado;
    qsizetype lido = 0;
    for (const QRegularExpressionMatch &achado : padrao.globalMatch(texto)) {
        resultado += texto.mid(lido, achado.capturedStart() - lido) + troca(achado);
        lido = achado.capturedEnd();
    }
    return resultado + texto.mid(lido);
}

[[noreturn]] void RecusarData(const QString &texto) { throw EConvertError(QString("\"%1\" não é uma data e hora válida.").arg(texto)); }

/// Year, month, day, hour, minute and second, and whatever follows them.
QStringList PartesDaData(QString texto, const QString &antesDaHora)
{
    const QString original = texto;
    for (const QChar separador : antesDaHora)
        if (const qsizetype posicao = texto.indexOf(separador); posicao >= 0)
            texto[posicao] = ':';
    const QStringList partes = texto.replace('-', ':').split(':');
    if (partes.size() < 6)
        RecusarData(original);
    return partes;
}

}

// ---- files and texts

QString TnUtilNFSE::PegarConteudoArquivo(const QString &nomeArquivo)
{
    QString texto = LerArquivo(nomeArquivo).replace("\r\n", "\n").replace('\r', '\n');
    if (!texto.isEmpty() && !texto.endsWith('\n'))
        texto += '\n';
    return texto.replace('\n', "\r\n");
}

void TnUtilNFSE::SalvarArquivoComoUTF8(const QString &conteudo, const QString &nomeArquivo)
{
    TnSoapUtils::SalvarArquivoComoUTF8(conteudo, nomeArquivo);
}

QString TnUtilNFSE::ConverterTextoParaXML(const QString &texto) { return TnKofUtils::ConverterTextoParaXML(texto); }

QString TnUtilNFSE::ReplaceComRegex(const QString &texto, const QString &padrao, const QString &substituto)
{
    const QRegularExpression expressao(padrao);
    if (!expressao.isValid())
        throw Exception(QString("A expressão regular \"%1\" não é válida: %2").arg(padrao, expressao.errorString()));
    static const QRegularExpression referencia(R"([$\\](?|(\d\d?)|\{(\d+)\}|&|([$\\])))");
    return Trocar(texto, expressao, [&](const QRegularExpressionMatch &achado) {
        return Trocar(substituto, referencia, [&](const QRegularExpressionMatch &grupo) {
            const QString nome = grupo.captured(1);
            if (nome == "$" || nome == "\\")
                return nome;
            if (nome.size() == 2 && nome.toInt() > expressao.captureCount()) // "$10" is group 1 and a zero
                return achado.captured(nome.left(1).toInt()) + nome[1];
            return achado.captured(nome.toInt());
        });
    });
}

QString TnUtilNFSE::ArrumarDataJson(const QString &json)
{
    static const QRegularExpression data(R"((\d\d)/(\d\d)/(\d{4}))");
    QString texto = json;
    while (texto.contains(data))
        texto.replace(data, R"(\3-\2-\1)");
    return texto;
}

QString TnUtilNFSE::PegarTextoEntre(const QString &texto, const QString &inicio, const QString &fim)
{
    return TnKofUtils::PegarTextoEntre(texto, inicio, fim);
}

QString TnUtilNFSE::SubstituirTextoEntre(const QString &texto, const QString &inicio, const QString &fim, const QString &antigo,
                                         const QString &novo)
{
    if (inicio.isEmpty() || fim.isEmpty() || antigo.isEmpty())
        return texto;
    const QRegularExpression trecho(QRegularExpression::escape(inicio) + "(.*?)" + QRegularExpression::escape(fim),
                                    QRegularExpression::DotMatchesEverythingOption);
    return Trocar(texto, trecho,
                  [&](const QRegularExpressionMatch &achado) { return inicio + achado.captured(1).replace(antigo, novo) + fim; });
}

bool TnUtilNFSE::TemSubstrings(const QStringList &partes, const QString &texto)
{
    return !partes.isEmpty()
        && std::ranges::all_of(partes, [&](const QString &parte) { return !parte.isEmpty() && texto.contains(parte); });
}

bool TnUtilNFSE::TemTag(const QString &nome, const QString &lista) { return (';' + lista + ';').contains(';' + nome + ';'); }

int TnUtilNFSE::GetQtdeOcorrenciasSubstring(const QString &texto, const QString &parte)
{
    const QString procurada = parte.toUpper();
    int quantas = 0;
    QString resto;
    for (const QChar letra : texto.toUpper())
        if (resto += letra; !procurada.isEmpty() && resto.endsWith(procurada)) {
            resto.chop(procurada.size());
            ++quantas;
        }
    return quantas;
}

QString TnUtilNFSE::RemoverZerosEsquerda(const QString &numero)
{
    return numero.mid(std::ranges::find_if(numero, [](QChar digito) { return digito != '0'; }) - numero.begin());
}

QString TnUtilNFSE::AjustarInscrMunicipal(const QString &inscricao, int64_t codigoRais)
{
    if (codigoRais != 5102504 && codigoRais != 5106752)
        return inscricao;
    const QString digitos = LimparStrToInteger(inscricao);
    return digitos.isEmpty() ? digitos : PreencherEsquerda(RemoverZerosEsquerda(digitos), 1);
}

bool TnUtilNFSE::EhCFOPEntrada(const QString &cfop) { return !cfop.isEmpty() && QString("1238").contains(cfop[0]); }

// ---- dates

QString TnUtilNFSE::DateTimeToDateTimeXML(TDateTime momento)
{
    return FormatDateTime("yyyy-mm-dd", momento) + 'T' + FormatDateTime("hh:nn:ss", momento);
}

TDateTime TnUtilNFSE::DateTimeXMLToDateTime(const QString &texto)
{
    const QStringList partes = PartesDaData(Trim(texto), "T ");
    int numeros[6];
    for (int i = 0; i < 6; ++i) {
        bool lido = false;
        numeros[i] = partes[i].toInt(&lido);
        if (!lido)
            RecusarData(texto);
    }
    const auto [ano, mes, dia, hora, minuto, segundo] = numeros;
    if (hora > 23 || minuto > 59 || segundo > 59)
        RecusarData(texto);
    return EncodeDateTime(ano, mes, dia, hora, minuto, segundo);
}

QString TnUtilNFSE::TransformarDate(const QString &texto)
{
    const QStringList partes = PartesDaData(texto, "T");
    return QString("%3.%2.%1 %4.%5.%6").arg(partes[0], partes[1], partes[2], partes[3], partes[4], partes[5]);
}

// ---- descriptions

QString TnUtilNFSE::MontarDescrNFSe(const TNFSeGerada &nota)
{
    return QString("NFSe Nº %1 (RPS Nº %2; Série %3)").arg(nota.NFSENumero, nota.NumeroNS, nota.SerieNS);
}

QString TnUtilNFSE::GetDescricaoSituacaoLote(const QString &situacao)
{
    static constexpr TnNomeValor situacoes[] = {
        {u"Lote não recebido", 1}, {u"Lote não processado", 2}, {u"Lote processado com erro", 3}, {u"Lote processado com sucesso", 4}};
    const QString codigo = Trim(situacao);
    return codigo.size() == 1 ? NomeDoValor(situacoes, codigo.toInt()) : QString();
}

// ---- XML

TXMLNode TnUtilNFSE::PegarNodePorNome(const TXMLNode &raiz, const QString &nome)
{
    if (!raiz || raiz.NodeName() == nome || raiz.LocalName() == nome)
        return raiz;
    for (const TXMLNode &filho : raiz.ChildNodes())
        if (const TXMLNode achado = PegarNodePorNome(filho, nome))
            return achado;
    return {};
}

QString TnUtilNFSE::ValueTagOrEmpty(const TXMLNode &raiz, const QString &nome) { return PegarNodePorNome(raiz, nome).Text(); }

TXMLNode TnUtilNFSE::SelectNodeByXPathExpression(const TXMLNode &raiz, const QString &xpath) { return raiz.SelectNode(xpath); }

QString TnUtilNFSE::MontarMensagemRetornoPadraoAbrasf(const TXMLNode &mensagem)
{
    QStringList partes;
    for (const TXMLNode &filho : mensagem.ChildNodes())
        if (partes.isEmpty() || filho.IsTextElement())
            partes << filho.Text();
    return partes.join(" - ");
}

QStringList TnUtilNFSE::SepararXML(const QString &xml)
{
    static const QRegularExpression nota("<tcCompNfse>.*?</tcCompNfse>", QRegularExpression::DotMatchesEverythingOption);
    QStringList notas;
    for (const QRegularExpressionMatch &achada : nota.globalMatch(xml))
        notas << "<ArrayOfTcCompNfse>" + achada.captured() + "</ArrayOfTcCompNfse>";
    return notas;
}

// ---- SOAP

QString TnUtilNFSE::EnviarMensagemSoap(const QString &mensagem, const QString &url, const QString &soapAction, const QString &pastaLog,
                                       const QString &nomeServico, QString &certificado, bool envelopar, bool vincularCert)
{
    const auto resposta =
        TnEnviarMensagemSoapClass().Exec({mensagem, url, soapAction, pastaLog, nomeServico, certificado, envelopar, vincularCert});
    certificado = resposta.CertificadoVinculado;
    return resposta.Conteudo;
}

QString TnUtilNFSE::EnviarMensagemSoap2(const QString &mensagem, const QString &url, const QString &soapAction, const QString &pastaLog,
                                        const QString &nomeServico, bool envelopar)
{
    return TnEnviarMensagemSoapClass().EnviarMensagemSoap2(mensagem, url, soapAction, pastaLog, nomeServico, envelopar);
}

QString TnUtilNFSE::EnveloparParaSoap(const QString &mensagem) { return TnSoapUtils::EnveloparParaSoap(mensagem); }
QString TnUtilNFSE::EnveloparParaSoapPadrao(const QString &mensagem) { return TnSoapUtils::EnveloparParaSoapPadrao(mensagem); }

QString TWsdlServico::ChamarAndLog(const QString &xml)
{
    GravarArquivo(xml, PathLog + Descr + "_request.xml");
    QString resposta;
    try {
        resposta = Chamar(xml);
    } catch (const std::exception &) {
        if (!MostrarExceptionPadrao)
            throw;
        throw Exception("Não foi possível conectar ao sistema da prefeitura. Verifique sua conexão ou tente novamente mais tarde.");
    }
    GravarArquivoResponse(resposta);
    return resposta;
}

void TWsdlServico::GravarArquivoResponse(const QString &resposta) { GravarArquivo(resposta, PegarNomeArqLogResponse()); }

// ---- configuration

QString TCfgNfse::ExtrairURLDaCfgNfse(const QString &nome, bool validarVazio) const
{
    for (const QString &escrita : Configuracoes)
        if (const QString linha = Trim(escrita); linha.startsWith(nome + '='))
            if (const QString valor = Trim(linha.mid(nome.size() + 1)); !valor.isEmpty() || !validarVazio)
                return valor;
    throw Exception(
        QString("Valor do campo \"%1\" não está definido na configuração da NFSe vinculada ao município do escritório.").arg(nome));
}

TCfgNfse TnUtilNFSE::PegarCfgNfsePorEscrit(int64_t codigoEscrit)
{
    const auto cursor = ExecutarSQL("select C.* from CFGNFSE C join MUNICIPIO M on M.CODIGOCFGNFSE = C.CODIGOCFGNFSE "
                                    "join ESTAB ES on ES.SIGLAESTADO = M.SIGLAESTADO and ES.CODIGOMUNIC = M.CODIGOMUNIC "
                                    "join ESCRITORIO E on E.CODIGOEMPRESA = ES.CODIGOEMPRESA and E.CODIGOESTAB = ES.CODIGOESTAB "
                                    "where E.CODIGOESCRIT = :ESCRIT",
                                    {codigoEscrit});
    const TnClientDataSet &cfg = *cursor;
    if (cfg.IsEmpty())
        throw Exception("Município do escritório não possui configuração de sistema NFSe associada.");
    return {.CodigoCfgNfse = cfg["CODIGOCFGNFSE"].AsInteger(),
            .Descricao = cfg["DESCRICAO"].AsString(),
            .TipoAmbiente = cfg["TIPOAMBIENTE"].AsString(),
            .Configuracoes = StrToStrArray(cfg["CONFIGURACOES"].AsString().remove('\r'), "\n"),
            .Senha = DeCripto(cfg["SENHA"].AsString()),
            .CertificadoBase64 = cfg["FOTOGRANDE"].AsBytes().toBase64(),
            .CertificadoSenha = DeCripto(cfg["CERTSENHA"].AsString())};
}

QString TnUtilNFSE::VarNfse(const QString &nome, int64_t codigoEscrit, bool validarVazio)
{
    return PegarCfgNfsePorEscrit(codigoEscrit).ExtrairURLDaCfgNfse(nome, validarVazio);
}

// ---- signatures

QString TnUtilNFSE::PegarCertificado()
{
    const QString serial = GetCoTovasignInstancia().PegarCertificado();
    if (serial.isEmpty())
        throw Exception("Para continuar, você deve escolher um certificado da lista.");
    return serial;
}

void TnUtilNFSE::AssinarTagXML(QString &xml, const QString &tag, const QString &certificado, const QString &opcoes)
{
    xml = GetCoTovasignInstancia().Assinar(xml, tag, certificado, {}, opcoes.split(';'));
}

QString TnUtilNFSE::AssinarXml2(const QString &xml, const QString &tag, const QString &certificado, const QString &posicao,
                                const QString &opcoes)
{
    try {
        return GetCoMirvaneAssinadorInstancia().Assinar(xml, tag, certificado, posicao, opcoes.split(';'));
    } catch (const Exception &erro) {
        throw Exception("Ocorreu um erro durante a assinatura do arquivo XML: " + erro.Message());
    }
}

}
