#pragma once
#include "nUtilContribuinte.h"
#include <vector>

namespace nUtilContribuinte {

/// A file of taxpayers. The fields InscrFederal, InscrEstad, Situacao and Regime are kept.
struct TLayout {
    struct TCampo {
        const char *Nome;
        int Largura = 0; ///< in files without a separator
    };

    QString SiglaEstado, Nome = {};
    QString Separador = {};
    int Cabecalho = 0; ///< lines before the first taxpayer
    std::vector<TCampo> Campos;
    QString TipoRegistro = {}; ///< only lines that have it in Tipo_do_registro are taxpayers
    /// The texts of the two columns, letter for letter; those of the heading are among them.
    std::map<QString, TSituacao> Situacoes = {};
    std::map<QString, TRegime> Regimes = {};
    /// A taxpayer takes several lines of the one field Dado, and all of the file have this status.
    std::optional<TSituacao> EmGrupos = {};

    QString Arquivo() const { return SiglaEstado + Nome + ".txt"; }
};

/// By state, in the order in which its files are read.
const std::vector<TLayout> &Layouts();

}
