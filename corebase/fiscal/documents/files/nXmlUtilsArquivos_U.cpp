/*
 * Works through text files chunk by chunk, to split them into files of notes or to replace text in
 * them. For a split, the breaker asks a note reader for groups; the reader takes single notes from
 * a stream that searches a sliding window of text, and puts them into a template. Each group is
 * saved in a temporary folder that lives as long as the breaker. A replacement goes another way:
 * it finds the encoding first, then writes a changed copy that takes the file's place at the end.
 * Init must come before a read, as it resets window and position.
 */
#include "nXmlUtilsArquivos_U.h"
#include "nArquivoInteiro.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nUtilArquivo.h"
#include "nUtilNFSe_U.h"
#include <QDir>
#include <QRegularExpression>
#include <QScopeGuard>

namespace nXmlUtils_U {
namespace {

void Conferir(bool certo, const QFileDevice &arquivo)
{
    if (!certo)
        throw Exception(QString("O arquivo \"%1\" não pôde ser usado: %2").arg(arquivo.fileName(), arquivo.errorString()));
}

QByteArray LerPedaco(QFile &arquivo, qint64 tamanho)
{
    const QByteArray bytes = arquivo.read(tamanho);
    // A read gives no bytes both at the end and on failure; only the error state tells them apart.
    Conferir(arquivo.error() == QFile::NoError, arquivo);
    return bytes;
}

/// Whether a file without a mark is UTF-8, as most XML files are. Where it has no accent yet, an XML's own word counts.
bool EhUtf8SemMarca(QFile &arquivo)
{
    // Matches a first tag that names another encoding, such as ISO-8859-1. One that names none
    // doesn't match, so it counts as UTF-8.
    static const QRegularExpression outraCodificacao(R"(^[^>]*encoding=["'](?!utf-?8))", QRegularExpression::CaseInsensitiveOption);
    // The test reads through the file, while the caller goes on from its start.
    const auto voltar = qScopeGuard([&] { arquivo.seek(0); });
    const QString comeco = QString::fromLatin1(arquivo.peek(200));
    QStringDecoder utf8(QStringConverter::Utf8);
    bool comAcento = false;
    while (!arquivo.atEnd()) {
        const QByteArray bytes = LerPedaco(arquivo, 1 << 16);
        comAcento = comAcento || std::ranges::any_of(bytes, [](char c) { return c & 0x80; });
        // The decoder keeps an unfinished character between chunks, so one cut at 65536 bytes is
        // no error.
        if (const QString texto = utf8(bytes); utf8.hasError())
            return false;
    }
    const QString fim = utf8(QByteArray("\n")); // it may end within a character
    // Plain ASCII reads alike in both encodings, but an accent that a replacement brings in
    // doesn't, so the declaration decides.
    return !utf8.hasError() && fim == "\n" && (comAcento || (comeco.startsWith("<?xml") && !comeco.contains(outraCodificacao)));
}

/// Turns a file's chunks into text and back; bytes that are no text of its encoding raise.
class TnCodificacao {
public:
    explicit TnCodificacao(QFile &arquivo)
    {
        auto marcada = QStringConverter::encodingForData(arquivo.peek(4));
        if (!marcada && EhUtf8SemMarca(arquivo))
            marcada = QStringConverter::Utf8;
        if (marcada) {
            leitura.emplace(*marcada, QStringConverter::Flag::ConvertInitialBom); // the mark goes through as a character
            // The encoder adds no mark of its own; the one that came through as a character is
            // written back once.
            escrita.emplace(*marcada);
            fim = QStringEncoder(*marcada)(QString("\n"));
        }
    }
    QString Ler(const QByteArray &bytes)
    {
        const QString texto = leitura ? (*leitura)(bytes) : DecodificarWin1252(bytes);
        if (leitura && leitura->hasError())
            Falhar();
        return texto;
    }
    /// A file that ends within a character spoils whatever is read after it.
    void ConferirFim()
    {
        // In UTF-16 a stray last byte pairs with the first byte of the line break, so something
        // else than "\n" comes out. This feeds the decoder, so it belongs after the last chunk.
        if (leitura && Ler(fim) != "\n")
            Falhar();
    }
    QByteArray Escrever(const QString &texto) { return escrita ? (*escrita)(texto) : CodificarWin1252(texto); }

private:
    [[noreturn]] static void Falhar() { throw EConvertError("Cant convert bytes to str"); }
    std::optional<QStringDecoder> leitura;
    std::optional<QStringEncoder> escrita;
    QByteArray fim;
};

}

// ---- notes

void TnStreamTextoEntre::Init(const QString &nomeArquivo, int tamanho)
{
    // The new file is opened by the first read, so one that can't be opened raises there.
    Close();
    arquivo.setFileName(nomeArquivo);
    // A chunk of 0 bytes would look like the end of the file.
    tamBuffer = std::max(tamanho, 1);
    fimArquivo = false;
    janela.clear();
    posicao = 0;
}

bool TnStreamTextoEntre::Ler()
{
    if (fimArquivo)
        return false;
    if (!arquivo.isOpen()) {
        Conferir(arquivo.open(QFile::ReadOnly), arquivo);
        marcado.reset();
        if (const auto codificacao = QStringConverter::encodingForData(arquivo.peek(4)))
            marcado.emplace(*codificacao);
    }
    // A UTF-8 character has at most 3 continuation bytes, so up to 3 more are added below. The
    // bound also stops at bytes of the Windows code page that look the same.
    QByteArray bytes = LerPedaco(arquivo, tamBuffer);
    // Without a mark each chunk shows by itself whether it is UTF-8, so none may end within a character.
    for (char proximo; !marcado && bytes.size() < tamBuffer + 3 && arquivo.peek(&proximo, 1) == 1 && (proximo & 0xC0) == 0x80;)
        bytes += LerPedaco(arquivo, 1);
    fimArquivo = bytes.isEmpty();
    // Drops the used text and puts the position at 0. Indexes that callers keep across this call
    // must therefore count from the position.
    janela = janela.mid(std::exchange(posicao, 0));
    janela += marcado ? QString((*marcado)(bytes)) : DecodificarTexto(bytes);
    return !fimArquivo;
}

bool TnStreamTextoEntre::Read(const QString &inicio, const QString &fim, QString &textoEntre)
{
    if (inicio.isEmpty() || fim.isEmpty())
        throw Exception("É necessário especificar o início e o fim das notas.");
    textoEntre.clear();
    qsizetype achado;
    while ((achado = janela.indexOf(inicio, posicao, Qt::CaseInsensitive)) < 0) {
        // The start fragment may be cut by the chunk's end. With 4 characters sought in a window
        // of 100, the position goes to 97 and the last 3 wait.
        posicao = std::max(posicao, janela.size() - inicio.size() + 1);
        if (!Ler())
            return false;
    }
    posicao = achado;

    qsizetype visto = inicio.size(); // of the piece; its end doesn't begin before that
    while ((achado = janela.indexOf(fim, posicao + visto, Qt::CaseInsensitive)) < 0) {
        // The same for the end fragment, so a long piece isn't searched from its beginning again
        // after each chunk.
        visto = std::max(visto, janela.size() - posicao - fim.size() + 1);
        if (!Ler())
            break;
    }
    const qsizetype ate = achado < 0 ? janela.size() : achado + fim.size();
    textoEntre = janela.mid(posicao, ate - posicao);
    posicao = ate;
    return true;
}

void TnLeitorNotasBuffer::Init(const QString &nomeArquivo)
{
    notas.clear();
    extrator.Init(nomeArquivo, tamBuffer);
}

bool TnLeitorNotasBuffer::Ler()
{
    QString grupo, nota;
    // The count is tested before the read, so a full group doesn't take a note that belongs to the
    // next.
    for (int i = 0; i < maximo && extrator.Read(inicio, fim, nota); ++i)
        grupo += nota;
    if (grupo.isEmpty())
        return false;
    const QString marca = "{{notas}}";
    notas = modelo;
    if (const qsizetype lugar = notas.indexOf(marca); lugar >= 0)
        notas.replace(lugar, marca.size(), grupo);
    return true;
}

TnQuebradorArquivos::~TnQuebradorArquivos()
{
    // To QDir an empty path is the current directory, which must not be deleted when no folder was
    // made.
    if (!pasta.isEmpty())
        QDir(pasta).removeRecursively();
}

bool TnQuebradorArquivos::Quebrar()
{
    arquivos.clear();
    originais.clear();
    bool algum = false;
    for (const QString &origem : origens) {
        if (QuebrarArquivo(origem))
            algum = true;
        else
            Incluir(origem, origem);
        if (progresso)
            progresso(int(arquivos.size()));
    }
    return algum;
}

bool TnQuebradorArquivos::QuebrarArquivo(const QString &origem)
{
    const QFileInfo dados(origem);
    // The product is made in 64 bits, as 2048 MB would already overflow an int. A missing file
    // stays in the list as it is.
    if (!dados.exists() || dados.size() <= request.TamMaxMB * int64_t(1'048'576))
        return false;
    TnLeitorNotasAbstract &leitor = *request.LeitorNotas;
    leitor.Init(origem);
    const auto fechar = qScopeGuard([&] { leitor.Fechar(); });
    int numero = 0;
    while (leitor.Ler()) {
        QString parte;
        // If a first "notas.xml" gave 1_ and 2_, a second from another folder finds those taken
        // and starts at 3_.
        do // files of two folders may have one name
            parte = QString("%1/%2_%3").arg(Pasta(), QString::number(++numero), dados.fileName());
        while (originais.contains(parte));
        nUtilNFSe_U::TnUtilNFSE::SalvarArquivoComoUTF8(leitor.Notas(), parte);
        Incluir(parte, origem);
    }
    // A large file in which no note was found counts as not split and stays whole.
    return numero > 0;
}

/// A new one, since it is deleted with all that is in it.
const QString &TnQuebradorArquivos::Pasta()
{
    if (!pasta.isEmpty())
        return pasta;
    const QString base = QDir(pastaTemp).filePath("importacao_" + FormatDateTime("ddmmyyyyhhnnss", Now()));
    QDir().mkpath(pastaTemp);
    QString nova = base;
    // mkdir fails for a folder that exists, so a second run within the same second gets "_2". A
    // failure without such a folder is a real one and would otherwise loop forever.
    for (int numero = 2; !QDir().mkdir(nova); nova = base + QString("_%1").arg(numero++))
        if (!QFileInfo::exists(nova))
            throw Exception(QString("A pasta \"%1\" não pôde ser criada.").arg(nova));
    // Set only once the folder is made, so the destructor deletes nothing that was there before.
    return pasta = nova;
}

void TnQuebradorArquivos::Incluir(const QString &arquivo, const QString &origem)
{
    arquivos << arquivo;
    originais[arquivo] = origem;
}

// ---- replacing

void TFileSearchReplace::AbrirArquivo(const QString &arquivo)
{
    FecharArquivoAtual();
    QFile origem(arquivo);
    // Tests for write access without creating or emptying the file.
    Conferir(origem.open(QFile::ReadWrite | QFile::ExistingOnly), origem);
    // Opening this tests the folder; without a commit it is discarded and the file stays as it
    // was.
    QSaveFile copia(arquivo);
    Conferir(copia.open(QFile::WriteOnly), copia);
    nome = arquivo;
}

void TFileSearchReplace::Replace(const QString &de, const QString &para, int replaceFlags)
{
    QFile origem(nome);
    Conferir(origem.open(QFile::ReadOnly), origem);
    QSaveFile destino(nome);
    Conferir(destino.open(QFile::WriteOnly), destino);
    TnCodificacao codificacao(origem);
    const Qt::CaseSensitivity caixa = replaceFlags & rfIgnoreCase ? Qt::CaseInsensitive : Qt::CaseSensitive;

    // An empty search text would be found at every position, so the text is then copied unchanged.
    bool procura = !de.isEmpty();
    for (QString texto; !origem.atEnd();) {
        texto += codificacao.Ler(LerPedaco(origem, std::max<qint64>(2048, 5 * de.size())));
        QString pronto;
        qsizetype lido = 0;
        for (qsizetype achado; procura && (achado = texto.indexOf(de, lido, caixa)) >= 0; procura = replaceFlags & rfReplaceAll) {
            // The new text goes straight to the output and isn't searched, so replacing "a" with
            // "aa" ends.
            pronto += texto.mid(lido, achado - lido) + para;
            lido = achado + de.size();
        }
        // What may be the beginning of an occurrence waits for the next chunk.
        const qsizetype ate = procura && !origem.atEnd() ? std::max(lido, texto.size() - de.size() + 1) : texto.size();
        // Seeking "abc" in "xxab" writes "xx" and keeps "ab". The cut is never before the end of
        // the last occurrence, whose text would otherwise be written again.
        Conferir(destino.write(codificacao.Escrever(pronto + texto.mid(lido, ate - lido))) >= 0, destino);
        texto = texto.mid(ate);
    }
    // Must come before the commit: if it raises, the file keeps its old content.
    codificacao.ConferirFim();
    Conferir(Concluir(destino), destino);
}

}
