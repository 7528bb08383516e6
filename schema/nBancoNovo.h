#pragma once
#include "nBanco.h"
#include "nExcecoes.h"
#include <functional>

class TnDMConexao;

/// A database on a server whose creation was cut off; creating it again replaces it.
class EBancoIncompleto : public EDatabaseError {
public:
    using EDatabaseError::EDatabaseError;
};

/// Creates the database of a new installation, with all its tables and first rows, and returns it open. It appears under
/// its name only when it is complete; an existing file is never replaced. "andamento" hears how many statements are done.
std::shared_ptr<TnBanco> CriarBancoDoSistema(const TnConfigBanco &config, const std::function<void(int feitos, int total)> &andamento = {});

/// Opens the database of the settings and checks that this program can work with it.
std::shared_ptr<TnBanco> AbrirBancoDoSistema(const TnConfigBanco &config);

/// A database remembers with which key its secrets are enciphered. A station with another one, or none, is told which file to
/// copy from where.
void ConferirChaveDosSegredos(TnDMConexao &conexao);

/// The statements of a script: they end with ";" at the end of a line, or with what "SET TERM" names.
QStringList SepararComandos(const QString &script);
