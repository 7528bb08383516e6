#pragma once
#include "nBancoDeTeste.h"

// The least rows of a kind that the database accepts. Each makes what it needs and is missing, and may be called again.

/// Its code within the state and that of the real-estate product are the same unless both are given.
void CriarMunicipio(int64_t codigo = 1, const QString &nome = "Blumenau", const QString &uf = "SC", int64_t codigoNoEstado = 0);
/// In "Rua XV de Novembro", "Centro".
void CriarEndereco(int64_t codigo = 1, int64_t municipio = 1);
/// Kinds of registration: 1 CPF, 2 CNPJ, 4 foreign.
void CriarPessoa(int64_t codigo, const QString &nome = "Ana", int tipoInscricao = 1, const Variant &inscricao = {});
/// With a name, also the person of the same code.
void CriarEscritorio(int64_t codigo = 1, const QString &nome = {});
/// A house for sale (0), rent (1) or both (2), at number 10 of an address.
void CriarImovel(int64_t escritorio, int64_t codigo, int negociacao = 1, int64_t endereco = 1);
/// A branch of a company that CriarEmpresa has made.
void CriarEstabelecimento(int64_t empresa, int64_t estab, const QString &uf = "SC");
