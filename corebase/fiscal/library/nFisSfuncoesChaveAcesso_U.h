#pragma once
#include "nDateTime.h"
#include <functional>

// The access key of an electronic document has 44 digits, but for the letters of its issuer's CNPJ. The first 34 follow from the
// issuer and the document's data.
namespace nFisSfuncoes_U {

QString GerarChaveAcesso(int64_t codigoUF, TDateTime emissao, const QString &cnpj, const QString &modelo, const QString &serie,
                         const QString &numero);
// Of a document that the establishment or the person issued. An unknown one has zeros.
QString GerarChaveAcessoSaida(int64_t empresa, int64_t estab, TDateTime emissao, const QString &modelo, const QString &serie,
                              const QString &numero);
QString GerarChaveAcessoEntrada(int64_t pessoa, TDateTime emissao, const QString &modelo, const QString &serie, const QString &numero);
// Whether the key begins so.
bool ValidarChaveAcessoSaida(int64_t empresa, int64_t estab, TDateTime emissao, const QString &modelo, const QString &serie,
                             const QString &numero, const QString &chave);
bool ValidarChaveAcessoEntrada(int64_t pessoa, TDateTime emissao, const QString &modelo, const QString &serie, const QString &numero,
                               const QString &chave);
/// Whether its length and check digit are right. A letter outside the CNPJ raises EConvertError.
bool ValidarChaveNFe(const QString &chave);

/// Whether documents of the model say how they were paid.
bool ModeloHabilitaMeioPagamento(const QString &modelo);

// The module that prints documents installs these; without it nothing is printed.
using TonImprimirDANFE = std::function<void(const QString &chave, int64_t empresa, int64_t estab)>;
using TonImprimirDACTE = std::function<void(const QString &chave, const QString &outraChave, int64_t empresa, int64_t estab)>;
extern TonImprimirDANFE FonImprimirDANFE;
extern TonImprimirDACTE FonImprimirDACTE;
void ImprimirDANFE(const QString &chave, int64_t empresa, int64_t estab);
void ImprimirDACTE(const QString &chave, const QString &outraChave, int64_t empresa, int64_t estab);

}
