#pragma once
#include "nClientDataSet.h"

namespace nUtilManutencaoValoresLei5005ICMSDF_U {

/// An establishment's month. Its values are stored under Data.
struct TnLei5005IcmsDFContextoDados {
    TDateTime Data;
    int64_t CodigoEstab = 0, CodigoEmpresa = 0;
};

/// Of the month's exits that are marked for a parcel: their ICMS base, their accounting value, and the base of those of
/// regime type 1 and 2.
struct TnValoresParcela {
    double VTB = 0, VCV = 0, VI = 0, VINT = 0;
};

/// What the parcels read and write.
class InLei5005ICMSDFRepository {
public:
    using TnDados = TnLei5005IcmsDFContextoDados;
    virtual ~InLei5005ICMSDFRepository() = default;

    /// The fiscal operations of a classification in their order. CODIGOEMPRESA and the values are null where nothing is stored.
    virtual std::unique_ptr<TnClientDataSet> GetTotaisParcela(const TnDados &dados, const QString &classificacao) = 0;
    /// Replaces the stored values of the dataset's operations, all or none.
    virtual void SalvarValoresParcelas(const TnDados &dados, TnClientDataSet &parcela) = 0;
    virtual bool EstabExiste(int64_t empresa, int64_t estab) = 0;
    virtual TnValoresParcela GetValoresParcela(const TnDados &dados, const QString &codObs) = 0;
    /// The ICMS base of the month's entries on the CFOPs that count for it.
    virtual double GetValorTotalBCO(const TnDados &dados) = 0;
    /// Of all five.
    virtual void ExcluirParcelas(const TnDados &dados) = 0;
    /// The CFOPs that were ever marked with the code.
    virtual std::vector<int64_t> GetCfopsPorCodObs(const TnDados &dados, const QString &codObs) = 0;
    /// The tax substitution of the month's exits and CFOPs that are marked for the parcel.
    virtual double GetTotalST(const TnDados &dados, const QString &codObs) = 0;
};

class TnLei5005ICMSDFRepository : public InLei5005ICMSDFRepository {
public:
    static std::shared_ptr<InLei5005ICMSDFRepository> New() { return std::make_shared<TnLei5005ICMSDFRepository>(); }

    std::unique_ptr<TnClientDataSet> GetTotaisParcela(const TnDados &dados, const QString &classificacao) override;
    void SalvarValoresParcelas(const TnDados &dados, TnClientDataSet &parcela) override;
    bool EstabExiste(int64_t empresa, int64_t estab) override;
    TnValoresParcela GetValoresParcela(const TnDados &dados, const QString &codObs) override;
    double GetValorTotalBCO(const TnDados &dados) override;
    void ExcluirParcelas(const TnDados &dados) override;
    std::vector<int64_t> GetCfopsPorCodObs(const TnDados &dados, const QString &codObs) override;
    double GetTotalST(const TnDados &dados, const QString &codObs) override;
};

}
