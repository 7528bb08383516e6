#pragma once
#include "nTransacao.h"
#include "nUtilDB.h"

// The support central: a second database, which section "Suporte" of the product's settings names.
namespace nVKDSFuncoes_U {

QString PegarConfigSuporte(const QString &chave, const QString &padrao = {});
TnConfigBanco PegarConfigCentral();
/// Whether attendances and projects are read there. The support's own program has them in its database.
bool NaCentral();
/// Raises what the settings lack.
void ExigirCentral();
/// Milliseconds between two polls of the chat.
int PegarVKDINTERVALOCHAT();

/// What a person is told when the central can't be reached.
Exception ProblemaNaConexao(const std::exception &causa);
/// A connection of one's own; any thread may ask for it.
std::shared_ptr<TnBanco> nSQLConnectionNewNova(const TnConfigBanco &config);
/// The connection that the main thread shares, opened when it is closed or lost. A piece of work asks once and keeps it, so
/// that it never goes on outside a transaction that has died.
TnDMConexao &nSQLConnectionNew();
void nSQLConnectionNewReconectar();
/// Nothing while a transaction is open.
void nSQLConnectionNewClose();
/// Raises ProblemaNaConexao when it can't start.
TnTransacao StartTransaction(TnDMConexao &conexao);

/// The code at the central of one of this customer's users, by default the one who works here. It enters those it doesn't know.
int64_t PegarCodigoUsuarioCliente(const QString &nome = nDMConexao.NomeUsuario);
/// Brings the central's service modules into the office's own table.
void SincroSERVICOMODULO();

/// Puts a file into the folder that office and central share, and answers its number there.
int64_t EnviarArquivoRemoto(const QString &arquivo);
/// Answers the path of a copy.
QString ReceberArquivoRemoto(int64_t numero);

/// The stored letter of a rating, from level 0 (the best) to 4.
QString PegarAvalAtendimento(int nivel);
/// The chain of transfers that an attendance belongs to, oldest first.
std::vector<int64_t> PegarAtendimentoLigados(int64_t numero, TnDMConexao &conexao);
/// The last of them.
int64_t PegarAtendimentoFinal(int64_t numero, TnDMConexao &conexao);

}
