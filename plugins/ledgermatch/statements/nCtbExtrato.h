#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <optional>
#include <span>
#include <vector>

/// Statement files of banks. Every kind becomes one XML document in the words of OFX, which is then read.
namespace nCtbExtrato {

/// Positions count from 1 and include the last.
struct TnFaixa {
    int De = 1, Ate = 0;
};

/// A kind of statement file. Those of 200 or 240 positions have their texts where their bank puts them.
struct TnLeiaute {
    int Tipo; ///< a TnTipoArquivoConciliacao
    const char *Nome;
    int Posicoes = 0; ///< of a line; 0 for OFX and OFC
    int Bancos[2] = {};
    TnFaixa Descricao = {}, Complemento = {}, Documento = {};
    int Data200 = 0; ///< where a file of 200 positions has its date
};
std::span<const TnLeiaute> Leiautes();
/// That of a bank; nullptr where there is none.
const TnLeiaute *LeiauteDoBanco(int posicoes, int64_t banco);

struct TnTransacaoExtrato {
    TDateTime Data;              ///< none when it can't be read
    std::optional<double> Valor; ///< negative is money out; none when it can't be read
    QString Identificador, Documento, Descricao;
    int Categoria = 0;
    bool SoSaldo = false; ///< the bank tells a balance in the place of a movement
    int Linha = 0;        ///< of the file, from 1
    QString Problema;     ///< why it can't be stored
};

struct TnExtrato {
    TDateTime DataInicial, DataFinal; ///< as the file states them or, where it doesn't, those of the lines
    TDateTime Primeiro, Ultimo;       ///< of the lines, which may lie outside
    TDateTime DataSaldo;
    std::optional<double> SaldoInicial, SaldoFinal; ///< none where the file states none
    bool SaldoDatado = false;                       ///< the closing balance is that of DataSaldo, not of the last day
    std::vector<TnTransacaoExtrato> Transacoes;

    TDateTime PrimeiroDia() const { return Primeiro ? std::min(Primeiro, DataInicial) : DataInicial; }
    TDateTime UltimoDia() const { return std::max(Ultimo, DataFinal); }
};

/// The kind is a TnTipoArquivoConciliacao. Raises for a text that is no statement of that kind, and for one that lacks a part.
TnExtrato LerExtrato(int tipo, const QString &texto);

/// The document. Fixed-width files give their period and balances directly.
QString CriarXML(int tipo, const QString &texto, TnExtrato &extrato);
/// Keeps what the import reads, well formed whatever the bank left open or closed wrongly.
QString ProcessarOFX(const QString &texto);
inline QString ProcessarOFC(const QString &texto) { return ProcessarOFX(texto); }
QString FormatarTagXML(const QString &identificador, const QString &documento, TDateTime data, double valor, const QString &descricao,
                       const QString &categoria);

QStringList Linhas(const QString &texto);
inline QString Trecho(const QString &linha, int de, int ate) { return linha.mid(de - 1, ate - de + 1); }
/// The value of an OFX text's first element of this name.
QString ValorDaTag(const QString &texto, const QString &tag);
/// The text is a card's bill, not an account's statement.
bool EhDeCartao(const QString &texto);
/// From the first line of a file of 200 or 240 positions.
int64_t BancoDoArquivo(const QString &cabecalho);
/// The line of a file of 240 positions that says whose statement it is.
QString CabecalhoDaConta(const QStringList &linhas);
/// What a file says of one account, with its lines where they were.
struct TnTextoDeConta {
    QString Texto;
    bool ComLinhas = false; ///< it has movements
};
/// A file may hold several accounts.
std::vector<TnTextoDeConta> SepararContas(const QString &texto);

}
