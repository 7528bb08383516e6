#pragma once
#include "nDMVariaveisRegra_U.h"

namespace nCtrDMControleRegra_U {

/// The values that the rules of posting tables name, for each debit (whose sequence is 0) and settlement. Whatever finds or
/// loads a row leaves the dataset on it, for ExecutarFormula.
class TnCtrDMControleRegra : public nDMVariaveisRegra_U::TnDMVariaveisRegra {
public:
    TnCtrDMControleRegra();

    /// A row of zeros.
    void AdicionarLcto(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq)
    {
        Adicionar({empresa, estab, origem, debito, seq});
    }
    /// Forgets it.
    void AtualizarLcto(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq)
    {
        Retirar({empresa, estab, origem, debito, seq});
    }
    bool ProcurarLcto(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq, bool carregar = true);
    /// Reads a federal, state, municipal or union settlement; any other origin gets zeros.
    bool CarregarLcto(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq);
    /// With these values, and 0 for the other variables.
    void CarregarLctoValores(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq,
                             const std::map<QString, double> &valores);
    void CarregarLctoVlrCredito(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq, double valor)
    {
        CarregarLctoValores(empresa, estab, origem, debito, seq, {{"vlrCredito", valor}});
    }

    /// Reads a debit or settlement of any origin anew.
    void CarregarLctoBD(int64_t empresa, int64_t estab, const QString &origem, int64_t debito, int64_t seq);
    void CarregarLctoBDFederal(int64_t empresa, int64_t estab, int64_t debito, int64_t seq)
    {
        CarregarLctoBD(empresa, estab, "F", debito, seq);
    }
    void CarregarLctoBDEstadual(int64_t empresa, int64_t estab, int64_t debito, int64_t seq)
    {
        CarregarLctoBD(empresa, estab, "E", debito, seq);
    }
    void CarregarLctoBDMunicipal(int64_t empresa, int64_t estab, int64_t debito, int64_t seq)
    {
        CarregarLctoBD(empresa, estab, "M", debito, seq);
    }
    void CarregarLctoBDSindical(int64_t empresa, int64_t estab, int64_t debito, int64_t seq)
    {
        CarregarLctoBD(empresa, estab, "S", debito, seq);
    }
    void CarregarLctoBDGPS(int64_t empresa, int64_t estab, int64_t debito, int64_t seq)
    {
        CarregarLctoBD(empresa, estab, "G", debito, seq);
    }
    void CarregarLctoBDFolha(int64_t empresa, int64_t estab, int64_t debito, int64_t seq)
    {
        CarregarLctoBD(empresa, estab, "Z", debito, seq);
    }
};

TnCtrDMControleRegra &ControleRegra();
void RegistrarControleRegra();

}
