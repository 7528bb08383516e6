#pragma once
#include "nTipos.h"

// Registration numbers are read with or without their punctuation. Tables hold them with it.

/// The number in the mask of its kind, or its digits alone. Zeros that a number lost on the left come back; one with too
/// many digits stays as it is, an empty text empty.
QString FormatarInscrFederal(TnTipoInscrFederal tipo, const QString &texto, bool semMascara = false);
/// Whether the check digits are right.
bool ValidarInscrFederal(TnTipoInscrFederal tipo, const QString &texto);
inline bool ValidarCPF(const QString &texto) { return ValidarInscrFederal(nifCPF, texto); }
inline bool ValidarCNPJ(const QString &texto) { return ValidarInscrFederal(nifCNPJ, texto); }
/// The kind by the count of digits; where files fill all numbers up to 14, by the check digits as well.
TnTipoInscrFederal TipoInscrFederal(const QString &texto);
/// Without "-", "/" and ".".
QString RetornarCnpjLimpo(const QString &texto);

/// "80.010-000", as tables hold it. A text that is no postal code stays as it is.
QString FormatarCep(const QString &texto);
/// "80010-000", as services and documents write it.
QString FormatarMascaraCepStr(const QString &texto);
bool ValidarCEP(const QString &texto);

/// An address line of the authorities, "AV SETE DE SETEMBRO, 50". Its first word is the kind of street.
struct TnEnder {
    QString Tipo, Logradouro;
    int Numero = 0;
};
TnEnder FmtEnder(const QString &linha);

/// "(41) 3333-4444"
QString FormatarDddFone(const QString &ddd, const QString &fone);

/// Whether the check digits of a state registration are right for its state. "ISENTO" and an empty text are.
bool ValidarInscrEstSINTEGRA(const QString &inscricao, const QString &siglaEstado);
/// A state registration whose state has no mask of its own: "123.456.789". Other texts stay as they are.
QString FormatarInscricaoEstadual(const QString &texto);
