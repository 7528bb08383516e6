#pragma once
#include <QStringList>
#include <functional>
#include <vector>

/// Small routines of the automation and the importers: lists in texts, pieces of markup, named logs.
struct TnKofUtils {
    /// All pieces, empty ones too. An empty text has none.
    static QStringList Split(const QString &texto, const QString &separador);
    static QStringList ToArray(const QStringList &textos) { return textos; }
    static std::vector<int64_t> StrToIntArray(const QString &texto, const QString &separador);
    /// Each text goes through the format, as in Format().
    static QString Join(const QString &separador, const QStringList &textos, const QString &formato = "%s");
    /// What stands between the first start marker and the next end marker, without them; empty when one is missing.
    static QString PegarTextoEntre(const QString &texto, const QString &inicio, const QString &fim);
    /// Markup that travelled as the text of an element: "&lt;a&gt;" gives "<a>". One level of escapes is taken off.
    static QString ConverterTextoParaXML(const QString &texto);
    /// Whole paths, by name.
    static QStringList PegarNomesArquivosPasta(const QString &pasta, const QString &mascara = "*");

    /// Imports recognise an invoice by its access key too: the installation's switch "VerificarChaveImportacaoNfe".
    static bool HabilitarVerificacaoChaveImportacaoNfe();

    // Named logs are files in PegarDirTemp(). One that can't be written never stops the work that it describes.
    static QString ArquivoLog(const QString &nome);
    /// Begins the log anew.
    static void CriarArqLog(const QString &nome);
    /// Adds a line with the time.
    static void GravarLog(const QString &nome, const QString &texto);
    /// The text is made only when the log can take it.
    static void GravarLogFunc(const QString &nome, const std::function<QString()> &texto);
};
