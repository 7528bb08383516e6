/*
 * Writes and reads text files whose lines are described by records and their fields. The generator
 * walks the record tree, lets events fill each line, has the fields turn their values into text
 * and goes on to the child records. The importer takes the lines one by one, looks for the record
 * that recognises each, puts the cut texts into its fields and asks the events whether to go on.
 * Values that were read stay text until Value converts them on demand.
 */
#include "Ugeraarquivo.h"
#include "nArquivoInteiro.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nProgresso.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QDir>
#include <algorithm>
#include <cmath>

namespace {

[[noreturn]] void Falhar(const QFileDevice &arquivo)
{
    throw Exception(QString("O arquivo \"%1\" não pode ser usado: %2").arg(arquivo.fileName(), arquivo.errorString()));
}

/// Layouts name the year in Portuguese.
QString Mascara(QString formato) { return formato.replace("a", "y", Qt::CaseInsensitive); }

bool SoDigitos(const QString &texto)
{
    return std::ranges::all_of(texto, [](QChar c) { return c >= '0' && c <= '9'; });
}

bool MesmoNome(QStringView a, QStringView b) { return a.trimmed().compare(b.trimmed(), Qt::CaseInsensitive) == 0; }

}

// ---- fields

Variant TColunar::Value() const
{
    // Values set by code, or replaced by OnSetValue with something other than text, are returned
    // as they are.
    if (!lido || Tipo == Texto)
        return valor;
    QString texto = Trim(valor.AsString());
    if (texto.isEmpty())
        return {};
    if (Tipo == Data)
        return texto.count('0') == LimparStrToInteger(texto, "?").size() ? Variant() // zeros stand for no date
                                                                         : Variant(nStrToDateFmt(Mascara(Formato), texto));
    if (int64_t inteiro = 0; Decimais == 0 && TryStrToInt(texto, inteiro))
        return inteiro;
    // Without a separator the last digits are the decimals: "12345" with Decimais 2 gives 12345 /
    // 100 = 123.45.
    if (Separador.isEmpty())
        return RoundValor(Variant(texto).AsFloat() / std::pow(10, Decimais), Decimais);
    return Variant(texto.replace(Separador, ",")).AsFloat();
}

void TColunar::Ler(const QString &texto)
{
    Variant novo = texto;
    // A handler has to change the value it is given; a SetValue on the field itself would be
    // overwritten by the assignment below.
    if (OnSetValue)
        OnSetValue(*this, novo);
    valor = std::move(novo);
    lido = valor.Kind() == Variant::Texto;
}

QString TColunar::TextoDoNumero() const
{
    if (Decimais == 0 && valor.Kind() == Variant::Inteiro)
        return valor.AsString();
    if (valor.Kind() == Variant::Texto && Decimais == 0 && SoDigitos(valor.AsString()))
        return valor.AsString();
    // The comma is swapped for Separador, and an empty one joins the digits: 12.5 with two
    // decimals becomes "12,50" and then "1250".
    return FormatFloat(Decimais ? "0." + QString(Decimais, '0') : "0", Value().AsFloat()).replace(',', Separador);
}

QString TColunar::Preencher(const QString &texto, QChar com) const
{
    const qsizetype falta = std::max<qsizetype>(Tamanho - texto.size(), 0);
    // Zeros go behind the sign: "-5" in width 5 becomes "-0005", not "000-5".
    if (Tipo == Numero && com == '0' && texto.startsWith('-'))
        return '-' + QString(falta, com) + texto.mid(1);
    const qsizetype antes = Alinhamento == taRightJustify ? falta : Alinhamento == taCenter ? falta / 2 : 0;
    return QString(antes, com) + texto + QString(falta - antes, com);
}

QString TColunar::Escrever(const QString &delimitador) const
{
    const bool vazio = valor.IsNull() || (valor.Kind() == Variant::Texto && Trim(valor.AsString()).isEmpty());
    QString texto;
    if (Tipo == Texto) {
        // Nothing in a text may begin another line or field.
        texto = valor.AsString().normalized(QString::NormalizationForm_C).replace("\r\n", " ");
        // CR LF was replaced as a pair before this, so it leaves one blank rather than two.
        std::ranges::replace_if(texto, [](QChar c) { return c < ' '; }, ' ');
        if (!delimitador.isEmpty())
            texto.replace(delimitador, delimitador == " " ? "_" : " ");
    } else if (Tipo == Numero && !vazio) {
        texto = TextoDoNumero();
        // A reader would split such a number: with "," for both, "12,50" becomes the fields "12"
        // and "50".
        if (delimitador == Separador && Decimais > 0 && !delimitador.isEmpty())
            throw Exception(QString("O campo %1 tem decimais, e o seu separador é o delimitador do arquivo.").arg(Name));
    } else if (!vazio && AsDateTime()) {
        texto = FormatDateTime(Mascara(Formato), AsDateTime());
    }

    if (!delimitador.isEmpty())
        return Preenchimento.isNull() ? texto : Preencher(texto, Preenchimento);
    // Cutting digits would write another value, so only texts are cut.
    if (Tipo != Texto && texto.size() > Tamanho)
        throw Exception(QString("O valor %1 não cabe nas %2 posições do campo %3.").arg(texto).arg(Tamanho).arg(Name));
    // An empty number is filled with blanks, which tells it from zero; 1250 in width 8 becomes
    // "00001250".
    return Preencher(texto.left(Tamanho), !Preenchimento.isNull() ? Preenchimento : Tipo == Numero && !vazio ? QChar('0') : QChar(' '));
}

// ---- records

TRecord &TRecords::Add(const QString &nome) { return Add(std::make_unique<TRecord>(nome)); }

TColunar &TRecord::Criar(const QString &nome, TColunar::TnTipo tipo, int tamanho)
{
    // The fields are held by pointer, so references handed out stay valid when more fields are
    // added.
    TColunar &campo = *campos.emplace_back(std::make_unique<TColunar>());
    campo.Name = nome;
    campo.Tipo = tipo;
    campo.Tamanho = tamanho;
    return campo;
}

TColunar &TRecord::CreateFieldToString(const QString &nome, int tamanho, QChar preenchimento, TAlignment alinhamento)
{
    TColunar &campo = Criar(nome, TColunar::Texto, tamanho);
    campo.Preenchimento = preenchimento;
    campo.Alinhamento = alinhamento;
    return campo;
}

TColunar &TRecord::CreateFieldToNumeric(const QString &nome, int tamanho, int decimais)
{
    return CreateFieldToCurrency(nome, tamanho, decimais);
}

TColunar &TRecord::CreateFieldToCurrency(const QString &nome, int tamanho, int decimais, QChar preenchimento, const QString &separador)
{
    TColunar &campo = Criar(nome, TColunar::Numero, tamanho);
    campo.Decimais = decimais;
    campo.Preenchimento = preenchimento;
    campo.Separador = separador;
    campo.Alinhamento = taRightJustify;
    return campo;
}

TColunar &TRecord::CreateFieldToDate(const QString &nome, const QString &formato, int tamanho)
{
    TColunar &campo = Criar(nome, TColunar::Data, tamanho);
    campo.Formato = formato;
    return campo;
}

TColunar *TRecord::FindField(const QString &nome) const
{
    const auto campo = std::ranges::find_if(campos, [&](const auto &c) { return MesmoNome(c->Name, nome); });
    return campo == campos.end() ? nullptr : campo->get();
}

TColunar &TRecord::FieldByName(const QString &nome) const
{
    if (TColunar *campo = FindField(nome))
        return *campo;
    throw Exception(QString("O registro %1 não tem o campo %2.").arg(Name, nome));
}

QString TFilerFile::Arquivo() const { return Pasta.isEmpty() ? NomeArquivo : QDir(Pasta).filePath(NomeArquivoSeguro(NomeArquivo)); }

// ---- writing

void TGeneratorFile::Execute()
{
    linhas = 0;
    QSaveFile saida(Arquivo());
    // The folder must exist when QSaveFile opens. If an event raises later, saida is destroyed
    // without a commit and its content is discarded.
    QDir().mkpath(QFileInfo(Arquivo()).path());
    if (!saida.open(QFile::WriteOnly))
        Falhar(saida);
    Gravar(saida, Records);
    if (!Concluir(saida))
        Falhar(saida);
}

void TGeneratorFile::Gravar(QSaveFile &saida, TRecords &registros)
{
    for (int i = 0; i < registros.Count(); ++i) // events may add records
        Gravar(saida, registros[i]);
}

void TGeneratorFile::Gravar(QSaveFile &saida, TRecord &registro)
{
    // Done before iniciais is taken, so the name comes back on each further line. Several
    // identifier fields get nothing here and need values from the caller.
    if (TColunar *tipo = registro.Identificadores.size() == 1 ? registro.FindField(registro.Identificadores[0]) : nullptr;
        tipo && tipo->valor.IsNull())
        *tipo = registro.Name;
    VariantList iniciais;
    for (int i = 0; i < registro.FieldCount(); ++i)
        iniciais.push_back(registro.Fields(i).valor);

    // Each round writes a line, then its children, and only then asks OnMoreData, so the
    // children's events run before the source moves on. A line left out by OnProcessRecord still
    // reaches OnMoreData and doesn't end the loop.
    for (bool mais = true; mais;) {
        bool gravar = true;
        if (registro.OnProcessRecord)
            registro.OnProcessRecord(*this, registro, gravar);
        if (gravar) {
            GravarLinha(saida, registro);
            Gravar(saida, registro.Records);
        }
        mais = false;
        if (registro.OnMoreData)
            registro.OnMoreData(*this, registro, mais);
        // Without OnProcessRecord the values stay, since OnMoreData may have set them for the next
        // line. With it they are reset after the last line too, which leaves a child record ready
        // for its parent's next line.
        if (registro.OnProcessRecord)
            for (size_t i = 0; i < iniciais.size(); ++i)
                registro.Fields(int(i)) = iniciais[i];
    }
}

void TGeneratorFile::GravarLinha(QSaveFile &saida, TRecord &registro)
{
    // Runs before the line is put together, so it can still change the values.
    if (registro.OnBeforeWrite)
        registro.OnBeforeWrite(*this, registro);
    QString linha;
    for (int i = 0; i < registro.FieldCount(); ++i)
        linha += (i ? Delimitador : QString()) + registro.Fields(i).Escrever(Delimitador);
    if (saida.write(CodificarWin1252(linha + "\r\n")) < 0)
        Falhar(saida);
    ++linhas;
    if (registro.OnAfterWrite)
        registro.OnAfterWrite(*this, registro);
    if (Progresso)
        Progresso->IncProgressoTotal();
}

// ---- reading

void TImporterFile::Execute()
{
    linhas = 0;
    QFile entrada(Arquivo());
    if (!entrada.exists())
        throw Exception(QString("O arquivo \"%1\" não foi encontrado.").arg(Arquivo()));
    if (!entrada.open(QFile::ReadOnly))
        Falhar(entrada);
    // peek leaves the bytes in place. A UTF-8 byte order mark is then skipped, and its presence
    // decides how the lines are decoded.
    const bool utf8 = entrada.peek(3) == "\xEF\xBB\xBF";
    entrada.skip(utf8 ? 3 : 0);
    const qint64 tamanho = entrada.size();
    if (Progresso)
        Progresso->ConfigurarProgressoParcial(0, 100, NomeArquivo);

    int64_t vazias = 0; // they count once something follows them
    while (!entrada.atEnd()) {
        QByteArray bytes = entrada.readLine();
        if (entrada.error() != QFile::NoError)
            Falhar(entrada);
        while (bytes.endsWith('\n') || bytes.endsWith('\r') || bytes.endsWith('\x1A'))
            bytes.chop(1);
        if (bytes.isEmpty()) {
            ++vazias;
            continue;
        }
        // Held-back empty lines are delivered now, so that Linhas() matches the position in the
        // file.
        for (; vazias > 0; --vazias)
            if (!LerLinha({}))
                return;
        if (!LerLinha(utf8 ? QString::fromUtf8(bytes) : DecodificarWin1252(bytes)))
            return;
        // The bar moves by the difference: at byte 5000 of 20000 feito is 25, and from 20 it
        // advances 5.
        if (const int feito = int(entrada.pos() * 100 / std::max<qint64>(tamanho, 1)); Progresso && feito > Progresso->PosicaoParcial)
            Progresso->IncProgressoParcial(feito - Progresso->PosicaoParcial);
    }
}

bool TImporterFile::LerLinha(const QString &linha)
{
    ++linhas;
    QStringList textos;
    TRecord *registro = Reconhecer(Records, linha, textos);
    if (!registro)
        return true;
    // The handler is a copy, since it may be replaced while it runs.
    const auto perguntar = [&](TRecord::TnEventoDados evento) {
        bool seguir = true;
        if (evento)
            evento(*this, *registro, seguir);
        return seguir;
    };
    // Returning true skips just this line; false, which only OnAfterData can cause, ends Execute.
    if (!perguntar(registro->OnBeforeData))
        return true;
    for (int i = 0; i < registro->FieldCount(); ++i)
        registro->Fields(i).Ler(textos.value(i, ""));
    return perguntar(registro->OnAfterData);
}

QStringList TImporterFile::Separar(const TRecord &registro, const QString &linha) const
{
    if (!Delimitador.isEmpty())
        return linha.split(Delimitador);
    QStringList textos;
    for (int i = 0, posicao = 0; i < registro.FieldCount(); ++i) {
        const int tamanho = registro.Fields(i).Tamanho;
        // Fills a short line: with widths 4 and 6, "0190KG" gives "0190" and "KG" with four
        // blanks.
        textos << linha.mid(posicao, tamanho).leftJustified(tamanho);
        posicao += tamanho;
    }
    return textos;
}

TRecord *TImporterFile::Reconhecer(const TRecords &registros, const QString &linha, QStringList &textos) const
{
    for (int r = 0; r < registros.Count(); ++r) {
        TRecord &registro = registros[r];
        // A split by delimiter is the same for all records and is done once; fixed widths differ,
        // so the line is cut again for each.
        if (textos.isEmpty() || Delimitador.isEmpty())
            textos = Separar(registro, linha);
        QString tipo;
        bool identificado = false;
        for (const QString &nome : std::as_const(registro.Identificadores))
            for (int i = 0; i < registro.FieldCount(); ++i)
                if (MesmoNome(registro.Fields(i).Name, nome)) {
                    // Several identifiers are joined in their order: "C" and "100" give "C100".
                    tipo += Trim(textos.value(i));
                    identificado = true;
                }
        // The comparison minds letter case. A record without an identifier field takes every line
        // that reaches it, so records after it are never tried.
        if (!identificado || tipo == registro.Name)
            return &registro;
        // Children are tried before the next sibling, whether or not a line of their parent came
        // before.
        if (TRecord *filho = Reconhecer(registro.Records, linha, textos))
            return filho;
    }
    return nullptr;
}
