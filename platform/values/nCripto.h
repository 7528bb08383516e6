#pragma once
#include <QByteArray>
#include <QString>
#include <optional>

/// The cipher of stored secrets. The same text always gives the same cipher text, so statements can compare it.
/// It holds no blanks and nothing that a statement, an address or a file has to escape; n bytes become
/// 4 + (16 + n) * 4 / 3 characters. An empty text stays empty.
///
/// `chave` ties a value to its owner, such as a user's code: only the same one reads it again. `opcao` is 0 or 1, and both
/// give the same text.
QString Cripto(const QString &texto, int opcao = 1, const QString &chave = {});
/// A text that was never enciphered comes back as it is. A damaged one, or one of another key, raises Exception.
QString DeCripto(const QString &texto, int opcao = 1, const QString &chave = {});

/// The folder of the installation's key; an empty one gives the usual folder back. The key is made when it is first
/// needed. Nothing reads the stored secrets without it, so every station of a database needs the same file.
void DefinirPastaChave(const QString &pasta);
QString ArquivoDaChave();
/// What tells one key from another and gives nothing of it away; empty when there is none and none is to be made.
QString ImpressaoDaChave(bool criar);

// AES-SIV (RFC 5297). The key has 32, 48 or 64 bytes; the text can't be empty.
QByteArray CifrarSIV(const QByteArray &chave, const QByteArray &associado, const QByteArray &texto);
/// Nothing when the text, the key or the associated data are not those of the encipherment.
std::optional<QByteArray> DecifrarSIV(const QByteArray &chave, const QByteArray &associado, const QByteArray &cifrado);
