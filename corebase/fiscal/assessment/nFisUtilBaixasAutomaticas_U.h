#pragma once
#include "nControleBaixasAutomaticas.h"

class TnDMPowerParam;

/// Which occurrences of the office's tasks belong to an assessment: one for each tax of the option in force.
namespace nFisUtilBaixasAutomaticas_U {

class IUtilBaixasAuto {
public:
    virtual ~IUtilBaixasAuto() = default;
    virtual void IncluirFiltros(TControleBaixasAutomaticas &controle) = 0;
    /// One for each tax that got no filter.
    virtual const QStringList &GetErros() const = 0;
};

class TUtilBaixasBase : public IUtilBaixasAuto {
public:
    const QStringList &GetErros() const override { return FListaErros; }
    QStringList &GetListaErros() { return FListaErros; }

private:
    QStringList FListaErros;
};

class TUtilBaixasImpostoBase : public TUtilBaixasBase {
public:
    /// The alias names the option's table: "IPI" is OPCAOIPI.
    TUtilBaixasImpostoBase(const QString &alias, int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
        : FAliasTabelaOpcao(alias), FCodigoEmpresa(empresa), FCodigoEstab(estab), FDataInicial(de), FDataFinal(ate)
    {}
    void IncluirFiltros(TControleBaixasAutomaticas &controle) override;

    /// Empty where there is no option to read.
    virtual QString GetSqlOpcao() const = 0;
    /// Codes and variations, in the order of the option's columns.
    std::vector<std::pair<int64_t, int64_t>> GetListaImpostos() const;
    void IncluirFiltroImposto(TControleBaixasAutomaticas &controle, int64_t imposto, int64_t variacao);

protected:
    const QString FAliasTabelaOpcao;
    const int64_t FCodigoEmpresa, FCodigoEstab;
    const TDateTime FDataInicial, FDataFinal;
};

struct TUtilBaixasImpostoVazio : TUtilBaixasImpostoBase {
    using TUtilBaixasImpostoBase::TUtilBaixasImpostoBase;
    QString GetSqlOpcao() const override { return {}; }
};
struct TUtilBaixasImpostoEmpresa : TUtilBaixasImpostoBase {
    using TUtilBaixasImpostoBase::TUtilBaixasImpostoBase;
    QString GetSqlOpcao() const override;
};
struct TUtilBaixasImpostoEstab : TUtilBaixasImpostoBase {
    using TUtilBaixasImpostoBase::TUtilBaixasImpostoBase;
    QString GetSqlOpcao() const override;
};
struct TUtilBaixasImpostoEstadual : TUtilBaixasImpostoBase {
    using TUtilBaixasImpostoBase::TUtilBaixasImpostoBase;
    QString GetSqlOpcao() const override;
};
struct TUtilBaixasImpostoECF : TUtilBaixasImpostoEmpresa {
    using TUtilBaixasImpostoEmpresa::TUtilBaixasImpostoEmpresa;
    QString GetSqlOpcao() const override;
};

/// The latest option up to the date that assesses, even when an exit follows it.
struct TServicoSQLBaixas {
    static QString SqlOpcaoEmpresa(const QString &alias, int64_t empresa, TDateTime data);
    static QString SqlOpcaoEstab(const QString &alias, int64_t empresa, int64_t estab, TDateTime data);
};

struct TUtilBaixasAutoFactory {
    static std::unique_ptr<IUtilBaixasAuto> CreateUtilImposto(int64_t tipoImposto, int64_t empresa, int64_t estab, TDateTime de,
                                                              TDateTime ate);
};

/// For processes whose occurrences are those of an establishment, whatever the tax. One that lacks the parameters
/// pCodigoEmpresa, pCodigoEstab, pDataInicial and pDataFinal, as far as they are read, closes nothing.
struct TControleBaixasAutomaticasHelp {
    struct TRecEmpFilial {
        int64_t CodigoEmpresa, CodigoEstab;
    };
    TControleBaixasAutomaticas &Controle;

    void AddFiltroEmpresaEstab(const QString &processo, int64_t empresa, int64_t estab, TDateTime de, TDateTime ate);
    void BaixarFilial(const TnDMPowerParam &processo);
    void BaixarFilialMultiSelecao(const TnDMPowerParam &processo);
    void BaixarFilialMultiSelecao(const TnDMPowerParam &processo, TDateTime de, TDateTime ate);
    void BaixarFilialMultiSelecao(const TnDMPowerParam &processo, const QString &empresas, const QString &estabs, TDateTime de,
                                  TDateTime ate);
    /// Those of the lists that were active in the period.
    static std::vector<TRecEmpFilial> CarregarListaEstab(const QString &empresas, const QString &estabs, TDateTime de, TDateTime ate);
};

}
