#pragma once
#include <QStringList>

namespace nFisSConsts {

/// The states that keep their ICMS options in a table of their own.
inline const QStringList LstEstadosICMS = {"AL", "AP", "BA", "CE", "DF", "ES", "MG", "PA", "PE", "PR", "RS",
                                           "RJ", "SC", "SP", "RN", "PB", "MA", "RO", "MT", "GO", "MS", "SE"};
/// The same in the order of the alphabet.
inline const QStringList LISTASIGLAUF = {"AL", "AP", "BA", "CE", "DF", "ES", "GO", "MA", "MG", "MS", "MT",
                                         "PA", "PB", "PE", "PR", "RJ", "RN", "RO", "RS", "SC", "SE", "SP"};

/// What follows "OPCAOICMS" in the name of a state's table.
inline QString SufixoOpcaoICMS(const QString &sigla) { return LstEstadosICMS.contains(sigla) ? sigla : "OUTROS"; }

}
