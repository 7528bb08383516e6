#pragma once
#include "nClientDataSet.h"

namespace nFpaOCalculoINSSReceita_U {

/// The revenue behind a factor.
struct TnDadosINSSCompet {
    double ReceitaTotal = 0, BaseCalculo = 0, Total = 0, DifReceitaBaseCalculo = 0, Fator = 0;
};

/// Amounts for each of the other entities.
struct TnVlrINSS {
    double SalEducacao = 0, Incra = 0, Senai = 0, Sesi = 0, Senac = 0, Sest = 0, Senat = 0, Sesc = 0, Sebrae = 0, Dpc = 0, Faer = 0,
           Senar = 0, Sescoop = 0;
};

/// An employee's line in a statement of contributions.
struct TnDadosFuncionario {
    int64_t CodigoFunc = 0;
    QString NomeFunc, CBO, Cargo, Organograma;
    double BaseEmpresa = 0, BaseTetoVA = 0, BaseFunc = 0, DescFunc = 0, Base13Emp = 0, Base13Func = 0, Desc13Func = 0, IscFilant = 0,
           ParteEmpresa = 0, EntidadeFinan = 0, AcresRAT = 0, ParteRAT = 0, AcresFAP = 0, ParteTerc = 0, SalarioFamilia = 0, Deducao = 0,
           IscConv = 0;
    TnVlrINSS VlrINSS;
};

struct TnMapOutEmp : TnMapa {
    N_CAMPO(PorteEmp);
    N_CAMPO(DataOpcaoDesoner);
};
struct TnMapOrganograma : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(CodigoEstab);
    N_CAMPO(ClassifOrgan);
    N_CAMPO(CodigoTabGPS);
    N_CAMPO(Atividadesimples);
};
struct TnMapFuncOutEmp : TnMapa {
    N_CAMPO(CodigoOutEmp);
    N_CAMPO(PercentRat);
};

/// A mark for each month from January on: 1 to 3 where it earns a twelfth of the thirteenth salary, else 0.
using TnAvos = std::vector<int16_t>;

/// From this day on small shares of the revenue don't count, and the thirteenth salary goes by the revenue of the whole year.
TDateTime DataLei12715();

/// How much of the employer's INSS is still due on the payroll of a company that pays it on its revenue, wholly (PorteEmp 9) or in
/// part (10, 11). Set company, competence and other company (for an employee also the second line below), call Configurar, then ask.
class TnFpaOCalculoINSSReceita {
public:
    int64_t CodigoEmpresa = 0, CodigoOutEmp = 0;
    int64_t CodigoFuncContr = 0, CodigoEstab = 0;
    QString ClassifOrgan;
    TDateTime DataDem;
    bool ConsiderarPorte = false; ///< the law of 2012 holds whatever the date
    bool BuscarReceitaSomenteDaCompet = false;

    // Both are first days of months.
    TDateTime Compet() const { return compet; }
    void SetCompet(TDateTime data);
    TDateTime CompetOpcao() const { return competOpcao; }
    void SetCompetOpcao(TDateTime data);

    /// Reads nothing while company and competence stay, unless a termination is involved.
    void Configurar();
    int PorteEmp = 0, AvosOpcao = 0;
    TDateTime CompetIni, CompetPeriodo; ///< the months whose revenue counts
    double FatorAcum = 0;               ///< -1 until it is asked for
    /// Behind the last factor of a month, of those months, and of annex IV.
    TnDadosINSSCompet DadosINSSCompet, DadosINSSTotal, DadosINSSAnexoIV;

    // ---- a month: what is left of a contribution, or the contribution on a base at a percentage
    double CalcPorOpcaoEmpresa(double valor);
    double CalcPorOpcaoEmpresa(double base, double aliquota);
    double CalcularPeloFatorCompet(double valor);
    double CalcularPeloFatorCompet(double base, double aliquota);

    // ---- the thirteenth salary, twelfth by twelfth
    double CalcPorOpcaoEmpresaProp(int avosCalc, double valor, TDateTime dataAdm, TDateTime dataDem, const TnAvos &avos);
    /// With each month's percentage: the employer's, or that for directors and the self-employed. It leaves PorteEmp at that of the
    /// earliest month, until the next Configurar.
    double CalcPorOpcaoEmpresaPropPorMes(int avosCalc, double valor, double fatorAcum, TDateTime dataAdm, TDateTime dataDem,
                                         const TnAvos &avos, bool pegarPercGPSParteEmpresa);
    double CalcularPropCompetencia(double valorAvo, TDateTime mes, const TnAvos &avos);

    // ---- factors: the share that is still due
    double CalcularFator(double receitaBase, double receitaTotal) const;
    double CalcularFatorCompleto();
    double PegarFatorAcumulado();
    double PegarPercAnexoIV(TDateTime de, TDateTime ate);
    /// Whether the month has revenue; DadosINSSCompet has it then.
    bool GetReceitaBaseINSS(TDateTime mes);

    bool CalcularPelaLei12715(TDateTime mes) const { return ConsiderarPorte || mes >= DataLei12715(); }
    bool CalcularPort10SemRateio() const;
    bool CalcularPort10ComRateio() const;
    bool Desonerada(int64_t outEmp, int porte, TDateTime mes);
    /// Raises for one that the company doesn't have. No month means the competence.
    bool OutraEmpresaDesonerada(int64_t outEmp, TDateTime mes = {});
    bool EmpresaOneradaOpcao(TDateTime mes) const;
    bool TemAtividadeConcomitantes(TDateTime mes);
    bool EmpregadoEstaAfast(TDateTime data);
    bool PerdeuDesoneracao() const;
    bool DesenquatramentoSimples() const;

    static int ContarAvosDireito(const TnAvos &avos);
    /// Those before a date that had no relief, and in which the employee was not on leave.
    int PegarAvosOnerados(const TnAvos &avos, TDateTime ate);
    int PegarAvosDesonerados(const TnAvos &avos, TDateTime = {}) const;
    int PegarAvosDireitoOpcaoRelatorio(const TnAvos &avos);

    double GetPercParteEmpresa(int64_t outEmp, TDateTime data) const;
    double GetPercGPSDirAuton(int64_t outEmp, TDateTime data) const;

private:
    void DefinirJanela();
    void AbrirCursores();
    void CarregarOutEmp(int64_t outEmp);
    bool PagaPeloFator();
    TDateTime Mes(size_t posicao) const;
    double SomarMesesTrabalhados(double valorAvo, TDateTime dataAdm, TDateTime dataDem, const TnAvos &avos);

    TDateTime compet, competOpcao;
    int porteDaCompet = 0;
    std::optional<std::pair<int64_t, TDateTime>> configurada;
    std::unique_ptr<TnClientDataSet> curReceita, curConcomitante, curOutEmp, curAfastamento, curOrganograma;
};

}
