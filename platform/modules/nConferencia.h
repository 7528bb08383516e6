#pragma once
#include "nClasses.h"

/// A mistake in what a module declares.
struct TnFalhaDeclaracao {
    QString Texto;  ///< module, field and what is missing: "TnMobDMBairro, campo CODIGOMUNICIPIO: falta a classe …"
    QString Classe; ///< the class that is missing, where that is the matter
};

/// Opens a module on the connected database and finds what doesn't hold together: its statement, the columns that it names,
/// dictionary entries, links, the paired registry or consultation, expressions.
std::vector<TnFalhaDeclaracao> ConferirDeclaracao(const TnClasse &classe);
/// The same for the entries of the field dictionary.
std::vector<TnFalhaDeclaracao> ConferirDicionario();
