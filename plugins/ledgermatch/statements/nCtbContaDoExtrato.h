#pragma once
#include "nCtbExtrato.h"

/// Whose statement a file is.
namespace nCtbContaDoExtrato {

/// What the file or the service says; 0 where it says nothing.
struct TnOrigem {
    int Tipo = 0; ///< a TnTipoArquivoConciliacao
    QString Banco, Conta, Digito;
    int64_t Agencia = 0, Empresa = 0;
    QString CNPJ;       ///< of a file of 240 positions
    QString SemAgencia; ///< the account alone, where Conta begins with the agency
    bool Cartao = false;
};
struct TnDestino {
    int64_t Empresa = 0, Estab = 0, ContaCtb = 0, ContaBancaria = 0;
};

bool EhOFXouOFC(const QString &arquivo);
/// Raises for an unknown kind or bank.
TnOrigem Reconhecer(const QString &arquivo, const QString &texto);
/// The agency and account of a file of 240 positions are registered where they are new. Raises a link for a file that names no
/// account, and for an account that isn't registered or has no ledger account.
TnDestino ProcurarConta(const TnOrigem &origem);
/// Of the texts of several accounts, that of the bank account behind this ledger account: the one registered for it, even without
/// movement, or else the only one that isn't registered for another.
QString TextoDaConta(const std::vector<nCtbExtrato::TnTextoDeConta> &textos, const TnDestino &destino);

}
