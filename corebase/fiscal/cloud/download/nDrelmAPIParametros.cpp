#include "nDrelmAPIParametros.h"
#include "nCripto.h"
#include "nServicoJSON.h"
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

namespace nDrelmAPI {
namespace {

struct TnMembro {
    QString Nome, Valor;
    qsizetype Inicio, Tamanho; ///< of the value in the text
};

/// A QJsonObject would put them in the order of their names.
std::vector<TnMembro> Membros(const QString &parametros)
{
    const QJsonDocument documento = QJsonDocument::fromJson(parametros.toUtf8());
    bool simples = documento.isObject();
    for (const QJsonValue valor : documento.object())
        simples &= !valor.isObject() && !valor.isArray();
    if (!simples)
        throw Exception("Os parâmetros de importação do Drelm devem ser um objeto JSON de valores simples.");

    static const QRegularExpression membro(R"(("(?:[^"\\]|\\.)*+")\s*:\s*("(?:[^"\\]|\\.)*+"|[^\s,}]+))");
    const auto ler = [](const QString &literal) { return nServicoJSON::Texto(QJsonDocument::fromJson('[' + literal.toUtf8() + ']')[0]); };
    std::vector<TnMembro> membros;
    for (const QRegularExpressionMatch &achado : membro.globalMatch(parametros))
        membros.push_back({ler(achado.captured(1)), ler(achado.captured(2)), achado.capturedStart(2), achado.capturedLength(2)});
    return membros;
}

}

QStringList NomesParametros(const QString &rotina)
{
    static const std::map<QString, QString> proprios = {
        {"1",
         "pTipoArquivo pVersao pMovimento pPermitirErros pDeletarAnteriores pValidaEstab pRelacProdutoFornecedor pAlterarProdutos "
         "pAlterarPessoas pImportarDuplicata pGerarInfoComplEntSai pImportarPisCofins pImportarIPI pImportarSTCfop pTipoLocal "
         "pGravarAutomaticamente pDataImportacao pUtilizarCertificado pNomeArquivo pNomePasta pNomePastaSalvar pUsuario pSenha pBanco "
         "pDataLcto pAplicarDataLcto pCodigoCFOP pChaveAcesso pTipoUsuarioSEFAZMT pTipoCRC pEhExecucaoDrelm"},
        {"2",
         "pImportarMovimento pPermitirErros pDeletarAnteriores pValidarEmitente pAlterarPessoas pImportarPisCofins pImpVlrContabil "
         "pCodigoProduto pTipoImportarcao pNomeArquivo pNomePasta pNomePastaSalvar pUsuario pSenha pBanco pDataLctoEmissao pChaveAcesso"},
        {"3",
         "pPermitirErros pDeletarAnteriores pValidarEmitente pImportarDestinatario pAlterarProdutos pImportarComplemento "
         "pImportarPisCofins pTipoLocal pCodigoSat pTipoUsuario pNomeArquivo pNomePasta pNomePastaSalvar"},
        {"4",
         "pValidarEmitente pPermitirErros pDeletarAnteriores pPessoa pCodigoProduto pCodigoCfopAVista pCodigoCfopAPrazo "
         "pCodigoCfopAOutros pTipoImportacao pNomeArquivo pNomePasta"}};
    return proprios.contains(rotina) ? ("pCodigoEmpresa pCodigoEstab pDataInicial pDataFinal " + proprios.at(rotina)).split(' ')
                                     : QStringList();
}

QStringList ParametrosDaPessoa(const QString &rotina)
{
    static const QStringList calculados =
        QString("pCodigoEmpresa pCodigoEstab pDataInicial pDataFinal pMovimento pImportarMovimento pDeletarAnteriores pNomeArquivo "
                "pNomePasta pEhExecucaoDrelm")
            .split(' ');
    QStringList nomes = NomesParametros(rotina);
    nomes.removeIf([](const QString &nome) { return calculados.contains(nome); });
    return nomes;
}

QString MontarParametros(const QString &rotina, const QStringList &valores)
{
    // A QJsonObject would put the members in the order of their names.
    QStringList membros;
    for (const QString &nome : NomesParametros(rotina))
        membros << nServicoJSON::Escrever(QJsonObject{{nome, valores.value(membros.size())}}).mid(1).chopped(1);
    return '{' + membros.join(", ") + '}';
}

QStringList ConverterJSONParaParams(const QString &parametros)
{
    QStringList valores;
    for (const TnMembro &membro : Membros(parametros))
        valores << '"' + membro.Valor;
    return valores;
}

QString CifrarSenha(const QString &parametros, const QString &rotina)
{
    const std::vector<TnMembro> membros = Membros(parametros);
    const qsizetype posicao = NomesParametros(rotina).indexOf("pSenha");
    QString texto = parametros;
    for (qsizetype i = std::ssize(membros); i-- > 0;)
        if (const TnMembro &membro = membros[size_t(i)]; i == posicao || membro.Nome.compare("pSenha", Qt::CaseInsensitive) == 0)
            texto.replace(membro.Inicio, membro.Tamanho, '"' + Cripto(DeCripto(membro.Valor)) + '"');
    return texto;
}

}
