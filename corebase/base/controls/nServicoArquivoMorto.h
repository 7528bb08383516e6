#pragma once
#include "nDateTime.h"

/// The dead archive, to which old months of a company are moved (ARQUIVOMORTO).
class TnServicoArquivoMorto {
public:
    /// Whether any table's rows of the date's month are there.
    bool PeriodoCompactado(int64_t empresa, TDateTime data) const;
    /// Raises when they are.
    void VerificaPeriodo(int64_t empresa, TDateTime data) const;
};

TnServicoArquivoMorto &ServicoArquivoMorto();
