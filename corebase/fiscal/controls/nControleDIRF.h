#pragma once
#include "nVariant.h"
#include <optional>
#include <set>

namespace nControleDIRF {

enum tnTipoBenef { ttbDiretor = 0, ttbFuncionario = 1, ttbTerceiro = 2, ttbOutEmp = 3 };

// The choices of the four options, for the parameters of a process.
inline constexpr char OP_PARAM_DIRETOR[] =
    "Todos (Com e Sem IRRF)=1;Somente com IRRF=2;Somente sem IRRF=3;"
    "Quando houver Beneficiários com IRRF, Listar todos os Diretores/Sócios=4;"
    "Quando houver Beneficiários com IRRF, Listar Diretores/Sócios com IRRF mais Diretores/Sócios com rendimentos acima do Limite=5;"
    "Beneficiários com IRRF e/ou Diretores com Rendimentos Acima do Limite=6;"
    "Beneficiários com IRRF, Listar Diretores/Sócios com IRRF mais Diretores/Sócios com Limite acima de R$ 6.000,00=7;Não Gerar=0;";
inline constexpr char OP_PARAM_FUNCIONARIO[] =
    "Todos (Com e Sem IRRF)=1;Somente com IRRF=2;Somente sem IRRF=3;"
    "Quando houver Beneficiários com IRRF, Listar todos os Funcionários=4;"
    "Quando houver Beneficiários com IRRF, Listar Funcionários com IRRF mais Funcionários com rendimentos acima do Limite=5;"
    "Beneficiários com IRRF e/ou Funcionários com Rendimentos Acima do Limite=6;Não Gerar=0;";
inline constexpr char OP_PARAM_TERCEIRO[] =
    "Todos (Com e Sem IRRF)=1;Somente com IRRF=2;Somente sem IRRF=3;"
    "Quando houver Beneficiários com IRRF, Listar todos os Terceiros=4;"
    "Quando houver Beneficiários com IRRF, Listar Terceiros com IRRF mais Terceiros com rendimentos acima de R$ 6.000,00=5;"
    "Beneficiários com IRRF e/ou Terceiros com Rendimentos Acima de R$ 6.000,00=6;Não Gerar=0;";
inline constexpr char OP_PARAM_OUTEMP[] =
    "Todos (Com e Sem IRRF)=1;Somente com IRRF=2;Somente sem IRRF=3;"
    "Quando houver Beneficiários com IRRF, Listar todas as Outras Empresas=4;"
    "Quando houver Beneficiários com IRRF, Listar Outras Empresas com IRRF mais Outras Empresas com rendimentos acima do Limite=5;"
    "Beneficiários com IRRF e/ou Outras Empresas com Rendimentos Acima do Limite=6;Não Gerar=0;";

/// Decides which beneficiaries stay out of a year's declaration of withheld tax (DIRF), by the option for their kind.
class TnControleDIRF {
public:
    /// For the companies of an inclusion list and those of a processing group; with neither, for all. The year is any of its
    /// days. Raises when its limits are not registered.
    TnControleDIRF(const QString &empresas, int64_t codigoGrupoProc, TDateTime ano);

    int OpFuncionario = 0, OpOutEmp = 0, OpDiretor = 0, OpTerceiro = 0;
    bool IgnorarSemRetido = false; ///< for the taxes of groups 1.11 and 1.12

    /// Kind 2 of registration is a legal entity. The last amount is that of exempt and exclusively taxed income.
    bool PularRegistro(int64_t empresa, int tipoInscr, const QString &inscrFederalBenef, double valorRendimento, double valorRetido,
                       double valorMontanteFunc) const;
    bool PularRegistroSemRetido(int64_t codigoRetencao, double valorRetido);

    tnTipoBenef Classificar(int64_t empresa, int tipoInscr, const QString &inscrFederalBenef) const;
    /// A partner who was paid other income in the year, or who was a partner then and has a contract of type 08.
    bool VerificarSeDiretor(int64_t empresa, const QString &cpf) const;
    bool PodeExibir(tnTipoBenef tipo, int64_t empresa, double valorRendimento, double valorRetido, double valorMontante) const;

private:
    using TnBeneficiarios = std::set<std::pair<int64_t, QString>>;
    void CarregarCursores(const QString &dasEmpresas);

    const TDateTime inicio, fim;
    TnBeneficiarios terceiros, terceirosOutros, diretores;
    std::set<int64_t> empresasComIR;
    std::optional<std::set<int64_t>> impostos;
    double valorLimite = 0, valorLimiteIsento = 0;
};

}
