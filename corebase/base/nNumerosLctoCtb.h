#pragma once
#include "nProximoCodigo.h"

/// Takes the lock that a company's entries need, until the open transaction ends. Their triggers do it themselves; this is for
/// whoever changes other rows first that posting stations change too.
void TravarEmpresaCtb(int64_t empresa);

/// The key of a company's next accounting entry. Whoever writes several asks once for all of them and counts on from there.
/// Like a transaction's number it comes with the company's lock, which the entry will need.
int64_t ProximaChaveLctoCtb(int empresa, int64_t quantidade = 1);

/// A company's next accounting transaction. One that is given is only noted as being in use.
int64_t PegarProximaTransacao(int empresa, int64_t transacao = -1);

/// Accounting transactions for a run that writes many entries of a company.
class TnControleTransacao {
public:
    int CodigoEmpresa = 0;

    int64_t PegarProximo();
    /// The transaction that stands for one of an imported file; entries that share theirs there share it here.
    int64_t Pegar(int64_t doArquivo);
    /// Forgets the file's transactions.
    void ZerarCache() { doArquivos.clear(); }

private:
    std::map<int64_t, int64_t> doArquivos;
    int empresa = 0;
    TnNumerosAdiante adiante;
};
