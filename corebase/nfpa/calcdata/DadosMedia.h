#pragma once
#include "nDateTime.h"
#include "nFpaOrdem.h"
#include <algorithm>
#include <vector>

namespace DadosMedia {

/// What one month brings to the average of a variable pay.
struct TDadosMedia {
    TDateTime Compet;
    int64_t CodigoPerCalculo = 0;
    double Referencia = 0, TotalMedia = 0;
    bool UsadoMedia = false;
    double CotacaoAcum = 0; ///< the index that corrects the amount
    QString DescrCotacao;
};

struct TComparerVetorMedia {
    static int Compare(const TDadosMedia *a, const TDadosMedia *b) { return a && b ? Ordem(a->TotalMedia, b->TotalMedia) : 0; }
};

struct TnListaDadosMedia : std::vector<TDadosMedia> {
    /// The lowest total first.
    void Sort()
    {
        std::ranges::stable_sort(*this,
                                 [](const TDadosMedia &a, const TDadosMedia &b) { return TComparerVetorMedia::Compare(&a, &b) < 0; });
    }
};

}
