#pragma once
#include "nUtilPelvo.h"

class TnClientDataSet;

// What those who send establishments and persons to the portal have in common.
namespace nUtilPelvo {

/// From a row with the columns of ESTAB, NOMEEMPRESA and NOMEMUNIC, and from the establishment's history. The tax regime and
/// the state and municipal registrations are left to the caller.
pessoa PessoaDoEstab(const TnClientDataSet &estab);
/// The warning for a company whose CPF or CNPJ is no longer what it was; else empty.
QString AvisoInscricaoAlterada(const pessoa &contato);
/// EnviarPessoa, which also raises when nothing was integrated. The newer integration's number of the contact is noted under
/// its kind ("ESTAB", "CLIENTE") and local key; without a kind it isn't.
void IntegrarContato(const pessoa &contato, const QString &tipo, const QString &chave);

}
