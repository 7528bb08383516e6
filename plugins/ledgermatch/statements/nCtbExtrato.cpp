/*
 * Turns the text of a bank statement into a TnExtrato in two steps. CriarXML rewrites the file,
 * tagged or fixed-width, as one small XML document, and LerExtrato reads that document element by
 * element. The fixed-width readers also put period and balances straight into the TnExtrato, so
 * CriarXML has to run before the reading, which only adds to them. A movement that can't be read
 * stays in the result with its reason, while a file of the wrong kind or without its end raises.
 * SepararContas serves the step before: it cuts a file of several accounts into one text for each
 * and keeps the line numbers.
 */
#include "nCtbExtrato.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nFprTipos.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QRegularExpression>
#include <QXmlStreamReader>
#include <utility>

using namespace nFprTipos;

namespace nCtbExtrato {

namespace {

constexpr auto SemCaixa = QRegularExpression::CaseInsensitiveOption;

// Both texts go into one call of arg, so a "%1" in the bank's own words is not taken for a
// placeholder. The escaping lets "A<B&C" travel as "A&lt;B&amp;C" and come back unchanged from the
// XML reader.
QString Elemento(const QString &nome, QString texto)
{
    // XML 1.0 has no place for most control characters, and one of them would end the reading with
    // an error. They become blanks, so that the words around them stay apart.
    static const QRegularExpression controle(R"([\x00-\x1F\x7F-\x9F\x{FFFE}\x{FFFF}])");
    // What the database has no character for, such as the pictures in people's own words, becomes a "?".
    const QString gravavel = DecodificarWin1252(CodificarWin1252(texto.replace(controle, " ")));
    return QString("<%1>%2</%1>").arg(nome, gravavel.toHtmlEscaped());
}

/// What may stand in a tag behind its name: files in XML have attributes.
#define ATRIBUTOS R"((?:\s+[\w:.-]+\s*=\s*(?:"[^"]*"|'[^']*'))*\s*)"

// The line number travels through the XML as an attribute, from which LerTransacao takes it for
// its messages.
QString InicioDaTransacao(qsizetype linha) { return QString("<STMTTRN LINHA=\"%1\">").arg(linha); }

/// What follows a tag, without the line's end and with its escapes taken off; a bare "&" is itself.
QString Conteudo(QString texto)
{
    // Blanks at either end go only together with a line break: "PAGTO\n" becomes "PAGTO", but "
    // PAGTO" keeps its blank. Numeric escapes are limited to four decimal or three hexadecimal
    // digits, which fit one QChar.
    static const QRegularExpression quebra(R"(^\s*[\r\n]\s*|\s*[\r\n]\s*$)"), cdata(R"(<!\[CDATA\[(.*?)\]\]>)"),
        numero(R"(&#(\d{1,4}|x[[:xdigit:]]{1,3});)");
    texto.remove(quebra).replace(cdata, "\\1");
    // The search goes on one position behind the character just put in. "&#38;#65;" thus becomes
    // "&#65;" and is not decoded a second time.
    for (auto achado = numero.match(texto); achado.hasMatch(); achado = numero.match(texto, achado.capturedStart() + 1)) {
        const QString codigo = achado.captured(1);
        texto.replace(achado.capturedStart(), achado.capturedLength(),
                      LimparAcentuacao(QChar(codigo[0] == 'x' ? codigo.mid(1).toInt(nullptr, 16) : codigo.toInt())));
    }
    // "&amp;" has to be the last: replaced first, "&amp;lt;" would turn into "&lt;" and then into
    // "<".
    return texto.replace("&lt;", "<").replace("&gt;", ">").replace("&quot;", "\"").replace("&apos;", "'").replace("&amp;", "&");
}

/// The last "." or "," stands before the decimals; the other sign may part thousands.
std::optional<double> LerValor(QString texto)
{
    texto = texto.simplified().remove(' ').remove("R$");
    // In "1.200,50" the comma is the later sign, so the point goes and the comma becomes the
    // decimal point: 1200.50. In "1,200.50" the commas go. A text without a comma keeps its point.
    texto.remove(texto.lastIndexOf(',') > texto.lastIndexOf('.') ? '.' : ',').replace(',', '.');
    static const QRegularExpression numero(R"(^[+-]?(\d{1,15}\.?\d*|\.\d+)$)");
    return numero.match(texto).hasMatch() ? std::optional(texto.toDouble()) : std::nullopt;
}

// ---- fixed-width files

constexpr TnLeiaute Tabela[] = {
    {acOFC, "OFC"},
    {acOFX, "OFX"},
    {acSicredi748CNAB240, "748 Sicredi - CNAB 240", 240, {748}, {177, 201}, {}, {202, 240}},
    {acBanrisul041CNAB240, "041 Banrisul - CNAB 240", 240, {41}, {177, 201}, {}, {202, 221}},
    {acBradesco237CNAB240, "237 Bradesco - CNAB 240", 240, {237}, {177, 201}, {209, 240}, {202, 208}},
    {acBesc027CNAB240, "027 Besc - CNAB 240", 240, {27}, {177, 201}, {209, 240}, {202, 208}},
    {acBradesco237CNAB200, "237 Bradesco - CNAB 200", 200, {237}, {50, 74}, {106, 137}, {151, 157}, 165},
    {acItau341CNAB200, "341 Itaú - CNAB 200", 200, {341}, {50, 74}, {}, {107, 113}, 182},
    {acItau341CNAB240, "341 Itaú - CNAB 240", 240, {341}, {177, 201}, {}, {235, 240}},
    {acHSBC399CNAB240, "399 HSBC - CNAB 240", 240, {399, 269}, {181, 201}, {}, {202, 208}},
    {acCEF373CNAB240, "373 CEF - CNAB 240", 240, {104, 373}, {177, 201}, {}, {202, 240}},
};

constexpr auto Incompleto = "O extrato está incompleto: ";

// Does not return, so the readers can call it in the middle of their checks and go on as if these
// had passed.
[[noreturn]] void NaoEhExtrato(const TnLeiaute &leiaute)
{
    throw Exception(QString("O arquivo não é um extrato do tipo \"%1\".").arg(leiaute.Nome));
}

// Reads ddmmyyyy from eight positions: "05032024" is day 5, month 3, year 2024. A line that ends
// too early, letters or a day such as 31022024 give the empty date, which counts as false where it
// is tested.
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
    // Eighteen digits fit a 64-bit integer, so the cents are exact up to the division.
    // "000000000000010000D" is 10000 cents with a "D" behind them, hence -100.00. Blanks are no
    // number and give none rather than zero.
    bool numero = false;
    const double valor = double(Trecho(linha, de, de + 17).toLongLong(&numero)) / 100;
    return numero ? std::optional(Trecho(linha, de + 18, de + 18) == "D" ? -valor : valor) : std::nullopt;
}

// The opening balance is required in fixed-width files: the end of a lot is checked against it.
double LerSaldo(const QString &linha, int de)
{
    if (const auto saldo = LerCentavos(linha, de))
        return *saldo;
    throw EConvertError(QString("O saldo inicial do extrato não é um número: \"%1\".").arg(Trecho(linha, de, de + 17)));
}

/// A line without an amount is no movement.
QString Detalhe(const TnLeiaute &leiaute, const QString &linha, TDateTime data, int numero)
{
    const auto texto = [&](TnFaixa faixa) { return Trim(Trecho(linha, faixa.De, faixa.Ate)); };
    // Only the layouts of 200 positions state a place for their date, so this also tells the two
    // record forms apart.
    const bool curto = leiaute.Data200 != 0;
    // Long records have the amount at 151 to 168 and its sign at 169; short ones have it at 87 to
    // 104 and the sign at 105.
    const auto valor = LerCentavos(linha, curto ? 87 : 151);
    // An amount that can't be read differs from 0.0 and passes this check. It is written as "nan",
    // which LerValor refuses later, so the line is reported with its number instead of vanishing.
    if (valor == 0.0)
        return {};
    return FormatarTagXML(curto ? Trecho(linha, 195, 200) : Trecho(linha, 170, 176), texto(leiaute.Documento), data,
                          valor.value_or(qQNaN()), Trim(texto(leiaute.Descricao) + ' ' + texto(leiaute.Complemento)),
                          curto ? QString() : texto({170, 172}))
        .replace("<STMTTRN>", InicioDaTransacao(numero));
}

/// The part of a file of 240 positions that has the movements of one account.
struct TnLote {
    std::optional<double> SaldoInicial;
    // Signed sum of the movements read so far, money out being negative.
    double Movimento = 0;
    // Counts the header and the trailer of the lot too.
    int Registros = 0;

    /// Its end says how many records it has and where they lead. Banks fill in one or the other.
    bool Inteiro(const QString &fim) const
    {
        const auto saldo = LerCentavos(fim, 151);
        // The balance counts only with its sign letter at 169. A trailer without one can't be
        // checked and is accepted.
        const bool comSaldo = saldo && SaldoInicial && QString("CD").contains(Trecho(fim, 169, 169));
        // Either proof is enough. With 500.00 at the start and movements of -40.00 and -60.00 the
        // trailer has to say 400.00. If the -40.00 is missing the sum is 440.00, and only a
        // matching count at 171 to 176 would still let the lot pass.
        return !comSaldo || RoundValor(*SaldoInicial + Movimento) == RoundValor(*saldo) || Trecho(fim, 171, 176).toInt() == Registros;
    }
};

// Walks through the records by the digit at position 8: 1 opens a lot, 3 is a detail, 5 closes the
// lot and 9 ends the file. The details come back as XML; the period and the balances go into
// extrato.
QString ProcessarCNAB240(const TnLeiaute &leiaute, const QStringList &linhas, TnExtrato &extrato)
{
    std::optional<TnLote> lote;
    // A file whose first line is no file header needs no file trailer either. There is a first
    // line even for an empty text, because Linhas returns at least one.
    bool comLotes = false, terminado = Trecho(linhas[0], 8, 8) != "0";
    QString xml;
    // Counts empty lines as well, so that the number is the one that a text editor shows.
    for (int numero = 1; const QString &linha : linhas) {
        const QString registro = Trecho(linha, 8, 8), operacao = Trim(Trecho(linha, 9, 9));
        // Only a lot with "0" at 14 and a blank or "E" at 9 holds a statement. A lot with "C" at 9
        // is passed over, and a file that has nothing else is refused as the wrong kind.
        if (registro == "1" && Trecho(linha, 14, 14) == "0" && (operacao.isEmpty() || operacao == "E")) {
            // A second header before the trailer means that the first lot was cut. Leaving with
            // the lot still open leads to the refusal below the loop.
            if (lote)
                break;
            lote = {LerSaldo(linha, 151)};
            // Of several lots the first gives the opening balance and the first day; the last one
            // read gives the closing side. Lots of 500.00 to 400.00 and 400.00 to 300.00 together
            // tell 500.00 to 300.00.
            if (!std::exchange(comLotes, true)) {
                extrato.SaldoInicial = lote->SaldoInicial;
                extrato.DataInicial = LerData(linha, 143);
            }
        }
        // Stands behind the opening, so that the header counts itself, and before the trailer's
        // check, so that the trailer does too. Empty lines come from doubled line ends and are no
        // records.
        if (lote && !linha.isEmpty())
            ++lote->Registros;
        // Other segments of a detail hold no movement of the account. In the layout of Itaú a
        // movement also needs "DPV" at 109 to 111.
        if (lote && registro == "3" && Trecho(linha, 14, 14) == "E"
            && (leiaute.Tipo != acItau341CNAB240 || Trecho(linha, 109, 111) == "DPV")) {
            // The sum takes in lines whose date can't be read, because the bank's closing balance
            // includes them.
            lote->Movimento += LerCentavos(linha, 151).value_or(0);
            xml += Detalhe(leiaute, linha, LerData(linha, 143), numero);
        }
        if (lote && registro == "5") {
            if (!lote->Inteiro(linha))
                throw Exception(QString(Incompleto) + "os lançamentos não levam do saldo inicial ao final.");
            extrato.DataFinal = LerData(linha, 143);
            extrato.SaldoFinal = LerCentavos(linha, 151);
            lote.reset();
        }
        terminado = terminado || registro == "9";
        ++numero;
    }
    // Asked before the check for completeness, so that a letter or a web page is called the wrong
    // kind of file and not a cut one.
    if (!comLotes)
        NaoEhExtrato(leiaute);
    if (lote || !terminado)
        throw Exception(QString(Incompleto) + "o arquivo termina antes do fim.");
    return xml;
}

QString ProcessarCNAB200(const TnLeiaute &leiaute, const QStringList &linhas, TnExtrato &extrato)
{
    // The second line holds the opening balance, whose last digit stands at 104. Anything shorter
    // can't be such a file.
    if (linhas.size() < 2 || linhas[1].size() < 104)
        NaoEhExtrato(leiaute);
    extrato.SaldoInicial = LerSaldo(linhas[1], 87);
    bool terminado = Trecho(linhas[0], 1, 1) != "0";
    QString xml;
    for (int numero = 1; const QString &linha : linhas) {
        if (Trecho(linha, 42, 42) == "1") {
            // A line without a readable date leaves the period alone but is still passed on below,
            // to be reported.
            if (const TDateTime data = LerData(linha, leiaute.Data200)) {
                // The empty date is smaller than any real one. It would win std::min, hence the
                // check, while std::max on the next line needs none.
                extrato.DataInicial = extrato.DataInicial ? std::min(extrato.DataInicial, data) : data;
                extrato.DataFinal = std::max(extrato.DataFinal, data);
            }
            xml += Detalhe(leiaute, linha, LerData(linha, leiaute.Data200), numero);
        }
        terminado = terminado || Trecho(linha, 1, 1) == "9";
        ++numero;
    }
    if (!terminado)
        throw Exception(QString(Incompleto) + "o arquivo termina antes do fim.");
    return xml;
}

// ---- the document

/// A statement tells of the past, and of payments that are already arranged. Banks write other dates for "none".
TDateTime DataPossivel(TDateTime data) { return data >= EncodeDate(1980, 1, 1) && data <= Date() + 366 ? data : TDateTime(); }

/// Some banks write their balances among the movements, as "SALDO ANTERIOR" or "Saldo do dia 05/03": nothing but such words.
/// "SALDO DO ALUGUEL" is a payment.
bool DescreveSaldo(const QString &descricao)
{
    // After digits and signs comes a word for balance, then only separators and words of this list
    // up to the end. "Saldo do dia 05/03" passes as SALDO, DO, DIA and separators; "SALDO DO
    // ALUGUEL" fails at its last word. The possessive quantifiers keep long runs of separators
    // from being tried again in other divisions.
    static const QRegularExpression saldo(
        R"(^[\W\d_]*+(SALDO|SDO|SLD|S A L D O)([\W\d_]++(ANT(ERIOR)?|INICIAL|FINAL|ATUAL|TOTAL|PARCIAL|LIQUIDO|CONTABIL)"
        R"(|DISP(ONIVEL)?|BLOQ(UEADO)?|LIMITE|DIA(RIO)?|MES|PERIODO|ABERTURA|FECHAMENTO|CONTA|CTA|CORRENTE|CC?|AG(ENCIA)?)"
        R"(|APL(IC(ACAO|ACOES)?)?|INVEST(IMENTOS?)?|FACIL|AUT(OMATICAS?)?|MAIS)"
        R"(|D[AEO]?|N[AO]|EM?|COM|SEM|R)?)*$)",
        SemCaixa);
    // The words of the pattern have no accents, so "DISPONÍVEL" has to lose its own first.
    return saldo.match(Trim(LimparAcentuacao(descricao))).hasMatch();
}

// Reads the children of one STMTTRN in whatever order they come and leaves the reader at its end
// tag, where the loop in LerExtrato goes on. A field that is missing stays empty.
TnTransacaoExtrato LerTransacao(QXmlStreamReader &xml)
{
    TnTransacaoExtrato lida;
    lida.Linha = xml.attributes().value("LINHA").toInt();
    QString valor;
    while (xml.readNextStartElement()) {
        const QString tag = xml.name().toString(), texto = xml.readElementText();
        if (tag == "DTPOSTED")
            lida.Data = DataPossivel(RecuperarData(texto));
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
    // The amount is kept as text up to here, because the next check also asks whether it has
    // digits at all.
    lida.Valor = LerValor(valor);
    // A line that begins with SALDO and has no digits in its amount is a heading for a balance,
    // whatever words follow.
    lida.SoSaldo = DescreveSaldo(lida.Descricao)
        || (LimparStrToInteger(valor).isEmpty() && Trim(lida.Descricao).startsWith("SALDO", Qt::CaseInsensitive));
    // One reason is given, and the date comes first. The line is returned all the same, so that
    // the caller can name it.
    if (!lida.Data)
        lida.Problema = "a data não é válida";
    else if (!lida.Valor)
        lida.Problema = "o valor não é um número";
    return lida;
}

}

std::span<const TnLeiaute> Leiautes() { return Tabela; }

// The first entry of the table with this width and bank is taken.
const TnLeiaute *LeiauteDoBanco(int posicoes, int64_t banco)
{
    const auto achado = std::ranges::find_if(Tabela, [&](const TnLeiaute &l) {
        // Bank 0 has to be kept out: the unused second place in Bancos is 0 too and would match.
        return banco && l.Posicoes == posicoes && std::ranges::find(l.Bancos, banco) != std::end(l.Bancos);
    });
    return achado == std::end(Tabela) ? nullptr : achado;
}

// Headers of more than 200 positions begin with the bank; shorter ones have it at 77 to 79. Text
// that is no number gives 0, for which LeiauteDoBanco finds nothing.
int64_t BancoDoArquivo(const QString &cabecalho)
{
    return (cabecalho.size() > 200 ? Trecho(cabecalho, 1, 3) : Trecho(cabecalho, 77, 79)).toInt();
}

// "\r\n" stands first in the pattern, so that the pair counts as one line end. A text that ends
// with a line break has an empty last line, and an empty text has one empty line.
QStringList Linhas(const QString &texto)
{
    static const QRegularExpression quebra("\r\n|\r|\n");
    return texto.split(quebra);
}

// Writes the amount with two decimals and a point, whatever the user's settings. An empty category
// is read back as 0.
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

namespace {

/// Reads an OFX or OFC text tag by tag. Banks close values or don't, so that closing tags say little: a value ends at the next tag,
/// whichever that is.
class TnLeitorOFX {
public:
    // Keeps a reference and no copy, so the text has to outlive the reader. ProcessarOFX does the
    // whole reading within one expression.
    explicit TnLeitorOFX(const QString &texto) : texto(texto) {}

    QString Ler()
    {
        // Three groups: the slash of a closing tag, the name, and the text up to the next thing
        // shaped like a tag. A "<" that begins no tag stays in the value.
        static const QRegularExpression marca("<(/?)([A-Za-z][\\w.]*)" ATRIBUTOS "/?>((?:(?!</?[A-Za-z][\\w.]*" ATRIBUTOS
                                              "/?>)[\\s\\S])*+)");
        for (const QRegularExpressionMatch &achada : marca.globalMatch(texto)) {
            const QString tag = achada.captured(2).toUpper();
            // What stands behind a closing tag belongs to no value and is dropped.
            if (!achada.captured(1).isEmpty()) {
                Fechar(tag);
                continue;
            }
            Abrir(tag, achada.capturedStart());
            Guardar(tag, Conteudo(achada.captured(3)));
        }
        if (raiz.isEmpty())
            throw Exception("O arquivo não é um extrato no formato OFX ou OFC.");
        if (!terminado)
            throw Exception(QString(Incompleto) + "o arquivo termina antes do fim.");
        // One of the two balances goes in whole, so that an amount and its day come from the same
        // block. The available one serves only where the booked block has no amount.
        return QString("<%1>%2</%1>").arg(raiz, xml + (contabil.contains("<LEDGER>") || disponivel.isEmpty() ? contabil : disponivel));
    }

private:
    static bool EhRaiz(const QString &tag) { return tag == "OFX" || tag == "OFC"; }

    void Abrir(const QString &tag, qsizetype posicao)
    {
        if (EhRaiz(tag)) {
            // With several roots in one text the first gives the name, but each one opened has to
            // be closed again.
            raiz = raiz.isEmpty() ? tag : raiz;
            terminado = false;
        } else if (tag == "BANKTRANLIST") {
            listaAberta = faltamLinhas = true;
        } else if (tag == "STMTTRN") {
            // Banks that don't close their transactions end one by beginning the next.
            TerminarTransacao();
            emTransacao = true;
            // Counts only the line breaks since the last transaction, which keeps long files
            // quick. It relies on CriarXML having joined the lines with a single "\n".
            linha += QStringView(texto).mid(contado, posicao - contado).count('\n');
            contado = posicao;
            xml += InicioDaTransacao(linha);
        } else if (tag == "LEDGERBAL" || tag == "AVAILBAL") {
            // A balance behind the list proves that the list wasn't cut. This call also points
            // saldo back at the booked balance, so the choice below has to follow it.
            TerminarLinhas();
            saldo = tag == "AVAILBAL" ? &disponivel : &contabil;
        }
    }

    void Fechar(const QString &tag)
    {
        if (tag == "STMTTRN")
            return TerminarTransacao();
        // The end of a list that never began means that the first lines of the file are gone.
        if (tag == "BANKTRANLIST" && !std::exchange(listaAberta, false))
            throw Exception(QString(Incompleto) + "falta o começo dos lançamentos.");
        // Has to be asked before TerminarLinhas clears faltamLinhas. A root that closes straight
        // after an open list doesn't count as the end.
        if (EhRaiz(tag))
            terminado = !faltamLinhas;
        if (EhRaiz(tag) || tag == "BANKTRANLIST" || tag == "STMTRS")
            TerminarLinhas();
    }

    void Guardar(const QString &tag, const QString &valor)
    {
        static const QStringList daTransacao{"DTPOSTED", "TRNAMT", "FITID", "CHKNUM", "CHECKNUM", "MEMO", "CATLAN"};
        // Dates of the period are taken only outside a transaction, and its fields only inside.
        // Other tags fall away here, except those of a balance.
        if (emTransacao ? daTransacao.contains(tag) : tag == "DTSTART" || tag == "DTEND")
            xml += Elemento(tag, valor);
        else if (InStrArray(tag, {"LEDGER", "BALAMT", "DTASOF"}) && !Trim(valor).isEmpty())
            *saldo += Elemento(tag == "DTASOF" ? tag : "LEDGER", valor);
    }

    void TerminarTransacao()
    {
        // The exchange writes the end tag once, whether the bank closed the transaction itself or
        // something else ended it.
        if (std::exchange(emTransacao, false))
            xml += "</STMTTRN>";
        // Balance tags outside both blocks, as OFC has them, go to the booked balance.
        saldo = &contabil;
    }

    void TerminarLinhas()
    {
        TerminarTransacao();
        faltamLinhas = false;
    }

    const QString &texto;
    QString raiz, xml, contabil, disponivel; ///< the two balances, of which the booked one counts
    // Points at a member of this same object, so a copied reader would write into the first one.
    QString *saldo = &contabil;
    bool emTransacao = false, listaAberta = false;
    bool faltamLinhas = false; ///< a list has begun, and nothing that comes behind its lines was seen yet
    bool terminado = false;
    qsizetype linha = 1, contado = 0; ///< of the text, up to the last transaction
};

}

QString ProcessarOFX(const QString &texto) { return TnLeitorOFX(texto).Ler(); }

QString CriarXML(int tipo, const QString &texto, TnExtrato &extrato)
{
    // The lines are split before the kind is known, so that both families count them in the same
    // way.
    const QStringList linhas = Linhas(LimparAcentuacao(texto));
    if (tipo == acOFC || tipo == acOFX)
        return ProcessarOFX(linhas.join('\n'));
    const auto leiaute = std::ranges::find(Tabela, tipo, &TnLeiaute::Tipo);
    if (leiaute == std::end(Tabela))
        throw Exception("Tipo de arquivo informado não é suportado ou é inválido");
    // A file that names a bank with another layout of the same width is refused before its
    // positions are misread. A bank without a layout, or none, leaves the choice to the caller.
    if (const TnLeiaute *doBanco = LeiauteDoBanco(leiaute->Posicoes, BancoDoArquivo(linhas[0])); doBanco && doBanco != leiaute)
        throw Exception(QString("O arquivo é do tipo \"%1\", e não \"%2\".").arg(doBanco->Nome, leiaute->Nome));
    // The root OFC makes LerExtrato take the closing balance as that of the last day. The field
    // Data200 also picks the reader.
    return "<OFC>\r\n" + (leiaute->Data200 ? ProcessarCNAB200 : ProcessarCNAB240)(*leiaute, linhas, extrato) + "</OFC>";
}

TnExtrato LerExtrato(int tipo, const QString &texto)
{
    TnExtrato extrato;
    QXmlStreamReader xml(CriarXML(tipo, texto, extrato));
    xml.readNextStartElement();
    extrato.SaldoDatado = xml.name() == u"OFX";
    // Everything but a transaction is a single value, read in the conditions below. The last
    // branch is left with DTEND, the only other tag that the reader of OFX writes.
    while (xml.readNextStartElement())
        if (const QString tag = xml.name().toString(); tag == "STMTTRN") {
            extrato.Transacoes.push_back(LerTransacao(xml));
        } else if (const QString valor = xml.readElementText(); tag == "LEDGER") {
            extrato.SaldoFinal = LerValor(valor);
        } else if (const TDateTime data = DataPossivel(RecuperarData(valor)); tag == "DTASOF") {
            extrato.DataSaldo = data;
        } else if (tag == "DTSTART") {
            // Of two starting days the earlier counts. Where one is missing it is the smaller
            // value, and std::max picks the one that is there.
            extrato.DataInicial = extrato.DataInicial && data ? std::min(extrato.DataInicial, data) : std::max(extrato.DataInicial, data);
        } else {
            extrato.DataFinal = std::max(extrato.DataFinal, data);
        }
    // The loop ends in the same way at an error and at the end of the document, so only this tells
    // them apart.
    if (xml.hasError())
        throw Exception("Não foi possível ler o extrato: " + xml.errorString());
    // An opening balance alone is enough: a fixed-width file without movements is still a
    // statement.
    if (extrato.Transacoes.empty() && !extrato.DataInicial && !extrato.DataFinal && !extrato.SaldoInicial)
        throw Exception(QString(Incompleto) + "não tem lançamentos nem período.");
    for (const TnTransacaoExtrato &transacao : extrato.Transacoes)
        if (transacao.Data && !transacao.SoSaldo) {
            extrato.Primeiro = extrato.Primeiro ? std::min(extrato.Primeiro, transacao.Data) : transacao.Data;
            extrato.Ultimo = std::max(extrato.Ultimo, transacao.Data);
        }
    // Covers a missing first day as well as an end that is missing or lies before the start. Both
    // are replaced, so that the period fits together.
    if (extrato.Primeiro && (!extrato.DataInicial || extrato.DataFinal < extrato.DataInicial)) {
        extrato.DataInicial = extrato.Primeiro;
        extrato.DataFinal = extrato.Ultimo;
    }
    return extrato;
}

// The name goes into the pattern as it is, so it has to be a plain word. Without such an element
// the result is empty.
QString ValorDaTag(const QString &texto, const QString &tag)
{
    return Trim(QRegularExpression('<' + tag + ">([^<]*)", SemCaixa).match(texto).captured(1));
}

bool EhDeCartao(const QString &texto)
{
    static const QRegularExpression conta("<CCACCTFROM" ATRIBUTOS ">", SemCaixa);
    return texto.contains(conta);
}

// ---- several accounts

namespace {

// The length makes sure that the positions of the account exist, and keeps shorter records out,
// which have other things at position 8.
bool EhDeLote(const QString &linha) { return linha.size() > 70 && Trecho(linha, 8, 8) == "1"; }

/// A part of a file, and whose it is.
struct TnParte : TnTextoDeConta {
    // Empty for what belongs to all accounts, such as the head and the end of the file.
    QString Conta;
};

/// Each line of the file goes to the account of its lot.
std::vector<TnParte> PartesDoCNAB(const QStringList &linhas)
{
    // Begins with a part without an owner, which takes the file header.
    std::vector<TnParte> partes(1);
    for (const QString &linha : linhas) {
        // The owner is bank plus positions 53 to 71. Two lots of one account get the same name and
        // come together again in SepararContas.
        if (EhDeLote(linha))
            partes.push_back({{}, Trecho(linha, 1, 3) + Trecho(linha, 53, 71)});
        // The file trailer gets a part without an owner; otherwise only the last account would
        // have an end, and the others would be refused as cut.
        if (Trecho(linha, 8, 8) == "9")
            partes.emplace_back();
        partes.back().ComLinhas |= Trecho(linha, 8, 8) == "3";
        partes.back().Texto += linha + '\n';
    }
    return partes;
}

std::vector<TnParte> PartesDoOFX(const QString &texto)
{
    // The split looks ahead, so each part keeps the tag that it begins with.
    static const QRegularExpression inicio("(?=<(?:BANK|CC)?ACCTFROM" ATRIBUTOS ">)", SemCaixa), fim("</OF[XC]\\s*>\\s*$", SemCaixa),
        transacao("<STMTTRN" ATRIBUTOS ">", SemCaixa);
    const auto fecho = fim.match(texto);
    std::vector<TnParte> partes;
    // The closing root is taken off first and put back as a part for everybody. What stands before
    // the first account has no owner; the others are named like "0237//12345-6", with nothing
    // between the slashes where no branch is given.
    for (const QString &parte : texto.left(fecho.hasMatch() ? fecho.capturedStart() : texto.size()).split(inicio))
        partes.push_back({{parte, parte.contains(transacao)},
                          partes.empty()
                              ? QString()
                              : ValorDaTag(parte, "BANKID") + '/' + ValorDaTag(parte, "BRANCHID") + '/' + ValorDaTag(parte, "ACCTID")});
    partes.push_back({{fecho.captured()}, {}});
    return partes;
}

}

// Lots that leave the account blank rely on the file header, which is then the line returned. An
// empty list gives an empty text.
QString CabecalhoDaConta(const QStringList &linhas)
{
    const auto lote =
        std::ranges::find_if(linhas, [](const QString &linha) { return EhDeLote(linha) && !Trim(Trecho(linha, 59, 70)).isEmpty(); });
    return lote == linhas.end() ? linhas.value(0) : *lote;
}

std::vector<TnTextoDeConta> SepararContas(const QString &texto)
{
    // Despite its name the first pattern matches every character that is not a line break.
    // Removing its matches leaves a part with nothing but its line ends.
    static const QRegularExpression fimDeLinha("[^\n]"), deConta("ACCTFROM\\b[^<>]*>", SemCaixa);
    const QStringList linhas = Linhas(texto);
    const QString inteiro = linhas.join('\n');
    // Shorter lines are those of files of one account, and hold other things where these have the kind of record.
    const bool marcado = inteiro.contains(deConta),
               longas = std::ranges::any_of(linhas, [](const QString &linha) { return linha.size() > 200; });
    const std::vector<TnParte> partes = marcado ? PartesDoOFX(inteiro) : longas ? PartesDoCNAB(linhas) : std::vector<TnParte>();
    QStringList nomes;
    for (const TnParte &parte : partes)
        if (!parte.Conta.isEmpty() && !nomes.contains(parte.Conta))
            nomes << parte.Conta;
    // With one account or none recognised the text goes back untouched, line ends included.
    if (nomes.size() < 2)
        return {{texto, true}};
    std::vector<TnTextoDeConta> contas;
    for (const QString &nome : nomes) {
        TnTextoDeConta &conta = contas.emplace_back();
        for (const TnParte &parte : partes) {
            conta.Texto += parte.Conta.isEmpty() || parte.Conta == nome ? parte.Texto : QString(parte.Texto).remove(fimDeLinha);
            conta.ComLinhas |= parte.Conta == nome && parte.ComLinhas;
        }
    }
    return contas;
}

}
