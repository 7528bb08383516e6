#pragma once
#include <QString>

// Pieces of the statements that count a document when its instalments are paid. The side is "ENT" or "SAI".
namespace nFisSQLRegimeCaixa {

/// Joins the duplicates D, their instalments P and the payments PG to the documents of this alias.
QString JuntarPagamentos(const QString &lado, const QString &documento);
/// " and …": PG is the first payment of its instalment, which then counts once however many parts it is paid in.
QString SoPrimeiroPagamento(const QString &lado);
/// What the instalment P of an exit was before taxes were withheld. Where it doesn't say it, and all instalments make up the exit
/// with what was withheld, it is their part of what the others leave of the exit, as it is when the payment is recorded.
QString ValorBruto(const QString &documento);
/// value * part / whole, without the digits that a quotient of exact numbers loses. The statement leaves out a whole of 0.
QString Proporcao(const QString &valor, const QString &parte, const QString &todo);
/// Rounds such a share to cents; a half that binary digits put just below itself still goes up.
QString EmCentavos(const QString &valor);

}
