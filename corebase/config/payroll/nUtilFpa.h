#pragma once
#include "nFpaTipos.h"
#include "nReferenciaEvento.h"

// Routines for the payroll's modules.
namespace nUtilFpa {

// ---- what the buyer of rural production owes, not rounded
double CalcularValorCpEmpPagamento(double valor, TDateTime data, nFpaTipos::TnTipoPagamento tipo);
double CalcularValorRATPagamento(double valor, nFpaTipos::TnTipoPagamento tipo);
double CalcularValorSENARPagamento(TDateTime data, int tipoGPSOrigem, double valor, nFpaTipos::TnTipoPagamento tipo);

/// What a producer owes on the sale of rural production.
struct TnRecebimentoValores {
    TDateTime FCompetencia;
    double FValorBruto = 0;
    int FTipoCalculo = 0; ///< 1 at the rates of persons, 2 at those of firms
    int FTipoComercializacao = 0, FClassifTrib = 0, FGPSOrigem = 0;

    /// Fills the three results.
    void Calcular();
    double FValorEmpresa = 0, FValorRAT = 0, FValorSENAR = 0;

private:
    double PegarValorEmpresa() const;
    double CalcularValorEmpresaPorTipoCalculo() const;
    double PegarValorSENAR() const;
};

struct TnRecebimentoValoresHelper {
    static TnRecebimentoValores Create(TDateTime competencia, double valorBruto, int tipoCalculo, int tipoComercializacao, int classifTrib,
                                       int gpsOrigem)
    {
        return {competencia, valorBruto, tipoCalculo, tipoComercializacao, classifTrib, gpsOrigem};
    }
};

// ---- hours as days

/// The structures of events whose reference is shown in days, and those of them whose days keep a decimal.
extern const QStringList ESTRUTURAS, ESTRUTURASNAOTRUNC;

/// Turns references in minutes into days, by the daily workload of each employee's schedule in a month. The employees of the
/// two lists ("1;3..5", or empty for all) are read at once.
class TnHorasParaDia {
public:
    TnHorasParaDia(const QString &empresas, const QString &funcionarios, TDateTime compet)
        : Empresas(empresas), Funcionarios(funcionarios), Compet(compet)
    {}

    QString Empresas, Funcionarios;
    TDateTime Compet;
    int64_t CodigoEmpresa = 0, CodigoFuncContr = 0; ///< the employee in question
    int64_t CodigoEscala = 0, CargaHorDiaria = 0;   ///< kept for callers

    // In days where the structure asks for it, for hourly workers only on request; otherwise as the payroll writes it.
    QString GetReferEvent(int64_t empresa, int64_t contrato, TDateTime compet, const TnReferenciaEvento &referencia, bool converterHorista);
    /// Adds 1 to the reference and to the divisor before it converts.
    QString GetReferEventMask(int64_t empresa, int64_t contrato, int64_t evento, TDateTime compet, double referencia,
                              const QString &estrutura, bool converterHorista, bool comUnidade, double proporcao, double divisor,
                              bool arredondarFerias);

    /// A divisor above 1 takes that proportion of the reference.
    double ConverterEmDia(const QString &estrutura, double referencia, bool, double proporcao, double divisor, bool arredondarFerias);
    /// "2 Dias", "2,4 Dia".
    QString ConverterEmDias(const QString &estrutura, double referencia, bool comUnidade, double proporcao, double divisor,
                            bool arredondarFerias);

    /// In hours. Without a schedule in the month, Compet moves to the date; raises when there is none there either.
    double PegaCargaDiaria(TDateTime data);
    int PegaDiasMes();
    int PegaTipoSalario() { return int(DoFuncionario("TIPOSALARIO").AsInteger()); }
    bool FuncHorista() { return PegaTipoSalario() == 5; }
    bool GetFuncHorista() { return FuncHorista(); }
    // Within the month.
    bool Admissao() { return NoMes("DATAADM"); }
    bool Demissao() { return NoMes("DATADEM"); }

    static bool ConverteParaDias(const QString &estrutura);
    /// To whole days.
    static bool Arredonda(const QString &estrutura) { return !ESTRUTURASNAOTRUNC.contains(estrutura); }
    static bool ArredondaEventoFerias(const QString &estrutura);

    /// The salaries and the schedules in force at the end of the month.
    TnClientDataSet &GetCurFunc();
    TnClientDataSet &GetCurFuncEscala();

private:
    bool EmDias(int64_t empresa, int64_t contrato, TDateTime compet, const QString &estrutura, bool converterHorista);
    bool Localizar(TnClientDataSet &linhas) const;
    Variant DoFuncionario(const char *coluna);
    bool NoMes(const char *coluna);
    QString DasListas() const;
    void SeguirCompet();
    TnDMReferenciaEvento &Textos();

    TDateTime lida; ///< the month of the two datasets
    std::unique_ptr<TnClientDataSet> salarios, escalas;
    TnDMPtr<TnDMReferenciaEvento> textos;
};

// ---- others

/// The maternity-pay events whose bases are not set up as they must be: "123 Salário Maternidade".
QStringList VerificarEventosSalarioMaternidade();
/// PEGARVALORCAMPO(table, column, key, second key) of formulas, for a few registries. Null for any other, and for a column
/// that is no plain name.
Variant ExpressionPEGARVALORCAMPO(const QStringList &argumentos);
/// How many rows have 1 in the column.
int PegarNumeroLinhasSelecionadas(TnClientDataSet &linhas, const QString &coluna);

}
