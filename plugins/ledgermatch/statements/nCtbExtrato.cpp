#include "nCtbExtrato.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nFprTipos.h"
#include "nUtil.h"
#include <QRegularExpression>
#include <QXmlStreamReader>

using namespace nFprTipos;

namespace nCtbExtrato {

namespace {

constexpr auto SemCaixa = QRegularExpression::CaseInsensitiveOption;

QString Elemento(const QString &nome, QString texto)
{
    static const QRegularExpression controle(R"([\x00-\x1F\x{FFFE}\x{FFFF}])");
    return QString("<%1>%2</%1>").arg(nome, texto.replace(controle, " ").toHtmlEscaped());
}

/// What follows a tag, without the line's end and with its escapes taken off; a bare "&" is itself.
QString Conteudo(QString texto)
{
    static const QRegularExpression quebra(R"(^\s*[\r\n]\s*|\s*[\r\n]\s*$)"), cdata(R"(<!\[CDATA\[(.*?)\]\]>)"),
        numero(R"(&#(\d{1,4}|x[[:xdigit:]]{1,3});)");
    texto.remove(quebra).replace(cdata, "\\1");
    for (auto achado = numero.match(texto); achado.hasMatch(); achado = numero.match(texto, achado.capturedStart() + 1)) {
        const QString codigo = achado.captured(1);
        texto.replace(achado.capturedStart(), achado.capturedLength(),
                      LimparAcentuacao(QChar(codigo[0] == 'x' ? codigo.mid(1).toInt(nullptr, 16) : codigo.toInt())));
    }
    return texto.replace("&lt;", "<").replace("&gt;", ">").replace("&quot;", "\"").replace("&apos;", "'").replace("&amp;", "&");
}

/// The last "." or "," stands before the decimals; the other sign may part thousands.
std::optional<double> LerValor(QString texto)
{
    texto = texto.simplified().remove(' ').remove("R$");
    texto.remove(texto.lastIndexOf(',') > texto.lastIndexOf('.') ? '.' : ',').replace(',', '.');
    static const QRegularExpression numero(R"(^[+-]?(\d{1,15}\.?\d*|\.\d+)$)");
    return numero.match(texto).hasMatch() ? std::optional(texto.toDouble()) : std::nullopt;
}

// ---- fixed-width files

struct TnFaixa {
    int De = 1, Ate = 0;
};
struct TnLeiaute {
    int Tipo;
    TnFaixa Descricao, Complemento, Documento;
    int Data200 = 0; ///< where a file of 200 positions has its date
};
constexpr TnLeiaute Leiautes[] = {
    {acSicredi748CNAB240, {177, 201}, {}, {202, 240}},
    {acBanrisul041CNAB240, {177, 201}, {}, {202, 221}},
    {acBradesco237CNAB240, {177, 201}, {209, 240}, {202, 208}},
    {acBesc027CNAB240, {177, 201}, {209, 240}, {202, 208}},
    {acItau341CNAB240, {177, 201}, {}, {235, 240}},
    {acHSBC399CNAB240, {181, 201}, {}, {202, 208}},
    {acCEF373CNAB240, {177, 201}, {}, {202, 240}},
    {acBradesco237CNAB200, {50, 74}, {106, 137}, {151, 157}, 165},
    {acItau341CNAB200, {50, 74}, {}, {107, 113}, 182},
};

TDateTime LerData(const QString &linha, int de)
{
    TDateTime data;
    const QString texto = Trecho(linha, de, de + 7);
    return texto.size() == 8 && TryEncodeDate(texto.right(4).toInt(), texto.mid(2, 2).toInt(), texto.left(2).toInt(), data) ? data
                                                                                                                            : TDateTime();
}

/// Eighteen digits of cents, and "D" behind them for a negative amount.
std::optional<double> LerCentavos(const QString &linha, int de)
{
    bool numero = false;
    const double valor = double(Trecho(linha, de, de + 17).toLongLong(&numero)) / 100;
    return numero ? std::optional(Trecho(linha, de + 18, de + 18) == "D" ? -valor : valor) : std::nullopt;
}

double LerSaldo(const QString &linha, int de)
{
    if (const auto saldo = LerCentavos(linha, de))
        return *saldo;
    throw EConvertError(QString("O saldo inicial do extrato não é um número: \"%1\".").arg(Trecho(linha, de, de + 17)));
}

QString Detalhe(const TnLeiaute &leiaute, const QString &linha, TDateTime data)
{
    const auto texto = [&](TnFaixa faixa) { return Trim(Trecho(linha, faixa.De, faixa.Ate)); };
    const bool curto = leiaute.Data200 != 0;
    const auto valor = LerCentavos(linha, curto ? 87 : 151);
    if (!data || valor == 0.0)
        return {};
    return FormatarTagXML(curto ? Trecho(linha, 195, 200) : Trecho(linha, 170, 176), texto(leiaute.Documento), data,
                          valor.value_or(qQNaN()),
                          texto(leiaute.Descricao) + (leiaute.Complemento.Ate ? ' ' + texto(leiaute.Complemento) : QString()),
                          curto ? QString() : texto({170, 172}));
}

QString ProcessarCNAB240(const TnLeiaute &leiaute, const QStringList &linhas, TnExtrato &extrato)
{
    const bool itau = leiaute.Tipo == acItau341CNAB240;
    QString xml;
    for (const QString &linha : linhas) {
        const QString registro = Trecho(linha, 8, 8), segmento = Trecho(linha, 14, 14);
        if (segmento == "0" && registro == "1" && !(itau && extrato.SaldoInicial != 0)) {
            extrato.SaldoInicial = LerSaldo(linha, 151);
            extrato.DataInicial = LerData(linha, 143);
        }
        if (registro == "5" && !extrato.DataFinal)
            extrato.DataFinal = LerData(linha, 143);
        if (segmento == "E" && (!itau || Trecho(linha, 109, 111) == "DPV"))
            xml += Detalhe(leiaute, linha, LerData(linha, 143));
    }
    return xml;
}

QString ProcessarCNAB200(const TnLeiaute &leiaute, const QStringList &linhas, TnExtrato &extrato)
{
    extrato.SaldoInicial = LerSaldo(linhas.value(1), 87);
    QString xml;
    for (const QString &linha : linhas)
        if (const TDateTime data = LerData(linha, leiaute.Data200); data && Trecho(linha, 42, 42) == "1") {
            extrato.DataInicial = extrato.DataInicial ? std::min(extrato.DataInicial, data) : data;
            extrato.DataFinal = std::max(extrato.DataFinal, data);
            xml += Detalhe(leiaute, linha, data);
        }
    return xml;
}

// ---- the document

TnTransacaoExtrato LerTransacao(QXmlStreamReader &xml)
{
    TnTransacaoExtrato lida;
    QString valor;
    while (xml.readNextStartElement()) {
        const QString tag = xml.name().toString(), texto = xml.readElementText();
        if (tag == "DTPOSTED")
            lida.Data = RecuperarData(texto);
        else if (tag == "TRNAMT")
            valor = texto;
        else if (tag == "FITID")
            lida.Identificador = Trim(texto);
        else if (tag == "CHKNUM" || tag == "CHECKNUM")
            lida.Documento = Trim(texto);
        else if (tag == "MEMO")
            lida.Descricao = texto;
        else if (tag == "CATLAN")
            lida.Categoria = texto.toInt();
    }
    lida.Valor = LerValor(valor);
    lida.SoSaldo = LimparStrToInteger(valor).isEmpty() && Trim(lida.Descricao).startsWith("SALDO", Qt::CaseInsensitive);
    return lida;
}

}

QStringList Linhas(const QString &texto)
{
    static const QRegularExpression quebra("\r\n|\r|\n");
    return texto.split(quebra);
}

QString FormatarTagXML(const QString &identificador, const QString &documento, TDateTime data, double valor, const QString &descricao,
                       const QString &categoria)
{
    QString xml = "  <STMTTRN>\r\n";
    for (const auto &[tag, texto] : {std::pair<QString, QString>("TRNTYPE", "1"),
                                     {"DTPOSTED", FormatDateTime("yyyymmdd", data)},
                                     {"TRNAMT", QString::number(valor, 'f', 2)},
                                     {"FITID", identificador},
                                     {"CHKNUM", documento},
                                     {"MEMO", descricao},
                                     {"CATLAN", categoria}})
        xml += "    " + Elemento(tag, texto) + "\r\n";
    return xml + "  </STMTTRN>\r\n";
}

QString ProcessarOFX(const QString &texto)
{
    // Banks close values or don't, so that closing tags say little: a value ends at the next tag, whichever that is.
    static const QRegularExpression marca(R"(<(/?[A-Za-z][\w.]*)\s*/?>((?:(?!</?[A-Za-z][\w.]*\s*/?>)[\s\S])*+))");
    static const QStringList daTransacao{"DTPOSTED", "TRNAMT", "FITID", "CHKNUM", "CHECKNUM", "MEMO", "CATLAN"},
        fimDaTransacao{"STMTTRN", "/STMTTRN", "/BANKTRANLIST", "LEDGERBAL", "AVAILBAL", "/STMTRS", "/OFX", "/OFC"};
    QString xml, contabil, disponivel, *saldo = &contabil;
    bool comRaiz = false, emTransacao = false;
    for (const QRegularExpressionMatch &achada : marca.globalMatch(texto)) {
        const QString tag = achada.captured(1).toUpper(), valor = Conteudo(achada.captured(2));
        comRaiz = comRaiz || tag == "OFX" || tag == "OFC";
        if (fimDaTransacao.contains(tag)) {
            if (std::exchange(emTransacao, tag == "STMTTRN"))
                xml += "</STMTTRN>";
            if (emTransacao)
                xml += "<STMTTRN>";
            saldo = tag == "AVAILBAL" ? &disponivel : &contabil;
        } else if (emTransacao ? daTransacao.contains(tag) : tag == "DTSTART" || tag == "DTEND") {
            xml += Elemento(tag, valor);
        } else if (tag == "LEDGER" || tag == "BALAMT" || tag == "DTASOF") {
            if (!Trim(valor).isEmpty())
                *saldo += Elemento(tag == "DTASOF" ? tag : "LEDGER", valor);
        }
    }
    if (!comRaiz)
        throw Exception("O arquivo não é um extrato no formato OFX ou OFC.");
    if (emTransacao)
        throw Exception("O extrato está incompleto: o arquivo termina no meio de um lançamento.");
    return "<OFX>" + xml + (contabil.contains("<LEDGER>") || disponivel.isEmpty() ? contabil : disponivel) + "</OFX>";
}

QString CriarXML(int tipo, const QString &texto, TnExtrato &extrato)
{
    const QString simples = LimparAcentuacao(texto);
    if (tipo == acOFC || tipo == acOFX)
        return ProcessarOFX(simples);
    const auto *leiaute = std::ranges::find(Leiautes, tipo, &TnLeiaute::Tipo);
    if (leiaute == std::end(Leiautes))
        throw Exception("Tipo de arquivo informado não é suportado ou é inválido");
    return "<OFC>\r\n" + (leiaute->Data200 ? ProcessarCNAB200 : ProcessarCNAB240)(*leiaute, Linhas(simples), extrato) + "</OFC>";
}

TnExtrato LerExtrato(int tipo, const QString &texto)
{
    TnExtrato extrato;
    QXmlStreamReader xml(CriarXML(tipo, texto, extrato));
    const std::map<QString, TDateTime *> datas{
        {"DTSTART", &extrato.DataInicial}, {"DTEND", &extrato.DataFinal}, {"DTASOF", &extrato.DataSaldo}};
    xml.readNextStartElement();
    while (xml.readNextStartElement())
        if (const QString tag = xml.name().toString(); tag == "STMTTRN")
            extrato.Transacoes.push_back(LerTransacao(xml));
        else if (tag == "LEDGER")
            extrato.SaldoFinal = LerValor(xml.readElementText()).value_or(0);
        else
            *datas.at(tag) = RecuperarData(xml.readElementText());
    if (xml.hasError())
        throw Exception("Não foi possível ler o extrato: " + xml.errorString());
    return extrato;
}

QString ValorDaTag(const QString &texto, const QString &tag)
{
    return Trim(QRegularExpression('<' + tag + ">([^<]*)", SemCaixa).match(texto).captured(1));
}

QStringList SepararContas(const QString &texto)
{
    static const QRegularExpression inicio("(?=<(?:BANK|CC)?ACCTFROM>)", SemCaixa);
    QStringList contas = texto.split(inicio).mid(1);
    if (contas.size() > 1)
        contas = contas.filter("<STMTTRN>", Qt::CaseInsensitive);
    else
        contas.clear();
    for (QString &conta : contas)
        conta.prepend("<OFX>");
    return contas.isEmpty() ? QStringList{texto} : contas;
}

}
