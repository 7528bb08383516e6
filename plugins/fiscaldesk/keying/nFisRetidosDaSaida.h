#pragma once
#include "nDMClientDataSet.h"

namespace nFisRetidosDaSaida {

/// The columns of LCTOFISSAIRETIDO that have a base and an amount are named after these.
inline constexpr const char *Impostos[] = {"IRRF", "IRPJ", "PIS", "COFINS", "CSLL", "ISSQN", "INSS"};

/// What a customer withholds of an exit by the rates that the CFOPs of its lines have, by the name of the column.
std::map<QString, double> PelasLinhas(int64_t empresa, int64_t estab, int64_t saida);

/// What there is to say when taxes are withheld of more than the exit has. While its lines don't make it up, they are still to be
/// corrected: then nothing.
QString TextoBaseMaior(int64_t empresa, int64_t saida);

/// The withheld taxes of an exit follow its lines, but for those that a person typed. It is made before a line changes, and runs
/// when that is stored.
class TnAcompanharLinhas {
public:
    explicit TnAcompanharLinhas(TnDMClientDataSet &linhas);
    /// The person is asked, unless that was done already.
    void Executar(bool semPerguntar) const;

private:
    TnDMClientDataSet &linhas;
    const int64_t empresa, estab, saida;
    const std::map<QString, double> antes;
};

}
