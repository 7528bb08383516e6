#pragma once
#include <QString>
#include <QStringList>

// Texts in files. Every failure of the file system raises Exception with the file's name.

/// Reads UTF-8, UTF-16 with its mark, or else the Windows code page of older programs. Positions count characters of the
/// text that comes out.
QString DecodificarTexto(const QByteArray &bytes);
/// The Windows code page, in which authorities and banks expect fixed-width files; "?" for what it doesn't have.
QByteArray CodificarWin1252(const QString &texto);
QString DecodificarWin1252(const QByteArray &bytes);

QString LerArquivo(const QString &arquivo);
/// Replaces the file at once or not at all, in UTF-8. Missing folders are made.
void GravarArquivo(const QString &texto, const QString &arquivo);
// The same for bytes as they are.
QByteArray LerBytesDoArquivo(const QString &arquivo);
void GravarBytesNoArquivo(const QByteArray &bytes, const QString &arquivo);
/// The content's digest as 32 hexadecimal digits; it tells files apart and secures nothing.
QString GetMD5Arquivo(const QString &arquivo);

/// The files of a folder whose names fit a mask such as "*.xml;*.txt", by name; on request with those of its subfolders.
QStringList FindFileInDir(const QString &pasta, const QString &mascaras = "*", bool subpastas = false);
void DelFileInDir(const QString &pasta, const QString &mascaras);

/// A name that came from outside, without folders and anything else that would lead elsewhere.
QString NomeArquivoSeguro(const QString &nome);
