#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <optional>
#include <vector>

/// Statement files of banks. Every kind becomes one XML document in the words of OFX, which is then read.
namespace nCtbExtrato {

struct TnTransacaoExtrato {
    TDateTime Data;
    std::optional<double> Valor; ///< negative is money out; none when it can't be read
    QString Identificador, Documento, Descricao;
    int Categoria = 0;
    bool SoSaldo = false; ///< the bank tells the day's balance in the place of a movement
};

struct TnExtrato {
    TDateTime DataInicial, DataFinal, DataSaldo; ///< as the file states them
    double SaldoInicial = 0, SaldoFinal = 0;
    std::vector<TnTransacaoExtrato> Transacoes;
};

/// The kind is a TnTipoArquivoConciliacao. Raises for a text that is no statement of that kind.
TnExtrato LerExtrato(int tipo, const QString &texto);

/// The document. Fixed-width files give their period and opening balance directly.
QString CriarXML(int tipo, const QString &texto, TnExtrato &extrato);
/// Keeps what the import reads, well formed whatever the bank left open or closed wrongly.
QString ProcessarOFX(const QString &texto);
inline QString ProcessarOFC(const QString &texto) { return ProcessarOFX(texto); }
QString FormatarTagXML(const QString &identificador, const QString &documento, TDateTime data, double valor, const QString &descricao,
                       const QString &categoria);

QStringList Linhas(const QString &texto);
/// Positions count from 1 and include the last.
inline QString Trecho(const QString &linha, int de, int ate) { return linha.mid(de - 1, ate - de + 1); }
/// The value of an OFX text's first element of this name.
QString ValorDaTag(const QString &texto, const QString &tag);
/// An OFX file may hold several accounts: one text for each that has lines.
QStringList SepararContas(const QString &texto);

}
