/*
 * Cuts, joins and unescapes texts, and writes timed lines to logs that the caller names.
 * Splitting, number lists and the folder search go straight to shared routines. The log calls meet
 * in AbrirLog, which opens the file for that one call; no handle stays open between two lines.
 */
#include "nKofUtils.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QFile>
#include <QHash>
#include <QRegularExpression>

namespace {

/// What an escape stands for; nothing for one that XML doesn't have.
QString Caractere(const QString &entidade)
{
    static const QHash<QString, QString> nomeadas = {{"lt", "<"}, {"gt", ">"}, {"amp", "&"}, {"quot", "\""}, {"apos", "'"}};
    if (!entidade.startsWith('#'))
        return nomeadas.value(entidade);
    // A number that can't be read becomes 0 and so gives nothing, like one above the last code
    // point. "#65" and "#x41" both give "A".
    const char32_t codigo = entidade.startsWith("#x") ? entidade.mid(2).toUInt(nullptr, 16) : entidade.mid(1).toUInt();
    return codigo > 0 && codigo <= QChar::LastValidCodePoint ? QString::fromUcs4(&codigo, 1) : QString();
}

bool AbrirLog(QFile &arquivo, const QString &nome, QIODevice::OpenMode modo)
{
    try {
        arquivo.setFileName(TnKofUtils::ArquivoLog(nome));
    } catch (const Exception &) {
        return false; // there is no folder for it
    }
    return arquivo.open(QIODevice::WriteOnly | modo);
}

}

QStringList TnKofUtils::Split(const QString &texto, const QString &separador) { return StrToStrArray(texto, separador); }

std::vector<int64_t> TnKofUtils::StrToIntArray(const QString &texto, const QString &separador) { return ::StrToIntArray(texto, separador); }

QString TnKofUtils::Join(const QString &separador, const QStringList &textos, const QString &formato)
{
    QStringList partes;
    for (const QString &texto : textos)
        partes << Format(formato, {texto});
    return partes.join(separador);
}

QString TnKofUtils::PegarTextoEntre(const QString &texto, const QString &inicio, const QString &fim)
{
    // The end marker is sought only behind the start marker. In "a<b>c</b>" with "<b>" and "</b>",
    // marca is 1, de is 4 and ate is 5, which gives "c". Without a start marker de means nothing,
    // but ate is then -1 and de goes unused.
    const qsizetype marca = texto.indexOf(inicio), de = marca + inicio.size();
    const qsizetype ate = marca < 0 ? -1 : texto.indexOf(fim, de);
    return ate < 0 ? QString() : texto.mid(de, ate - de);
}

QString TnKofUtils::ConverterTextoParaXML(const QString &texto)
{
    static const QRegularExpression escape(R"(&(#?\w+);)");
    QString xml;
    qsizetype lido = 0;
    // The search goes on behind each match and not in the replaced text, so "&amp;lt;" gives
    // "&lt;" and no more. An unknown escape doesn't move lido and is copied as it stands with the
    // next piece.
    for (const QRegularExpressionMatch &achado : escape.globalMatch(texto))
        if (const QString caractere = Caractere(achado.captured(1)); !caractere.isEmpty()) {
            xml += texto.mid(lido, achado.capturedStart() - lido) + caractere;
            lido = achado.capturedEnd();
        }
    return xml + texto.mid(lido);
}

QStringList TnKofUtils::PegarNomesArquivosPasta(const QString &pasta, const QString &mascara) { return FindFileInDir(pasta, mascara); }

bool TnKofUtils::HabilitarVerificacaoChaveImportacaoNfe() { return nConfig.Ligado("VerificarChaveImportacaoNfe"); }

QString TnKofUtils::ArquivoLog(const QString &nome) { return PegarDirTemp() + NomeArquivoSeguro(nome + ".log"); }

void TnKofUtils::CriarArqLog(const QString &nome)
{
    QFile arquivo;
    // Opening with Truncate is what empties the file; it closes again when the function returns.
    AbrirLog(arquivo, nome, QIODevice::Truncate);
}

void TnKofUtils::GravarLog(const QString &nome, const QString &texto)
{
    GravarLogFunc(nome, [&] { return texto; });
}

void TnKofUtils::GravarLogFunc(const QString &nome, const std::function<QString()> &texto)
{
    if (QFile arquivo; AbrirLog(arquivo, nome, QIODevice::Append))
        arquivo.write((FormatDateTime("dd/mm/yyyy hh:nn:ss", Now()) + ' ' + texto() + '\n').toUtf8());
}
