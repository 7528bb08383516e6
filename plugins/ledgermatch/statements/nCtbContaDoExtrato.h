#pragma once
#include <QString>

/// Whose statement a file is.
namespace nCtbContaDoExtrato {

/// What the file or the service says; 0 where it says nothing.
struct TnOrigem {
    int Tipo = 0; ///< a TnTipoArquivoConciliacao
    QString Banco, Conta, Digito;
    int64_t Agencia = 0, Empresa = 0;
};
struct TnDestino {
    int64_t Empresa = 0, Estab = 0, ContaCtb = 0, ContaBancaria = 0;
};

bool EhOFXouOFC(const QString &arquivo);
/// Raises for an unknown kind or bank. The agency and account of a file of 240 positions are registered where they are new.
TnOrigem Reconhecer(const QString &arquivo, const QString &texto);
/// Raises EnLinkDM for an account that isn't registered or has no ledger account.
TnDestino ProcurarConta(const TnOrigem &origem);

}
