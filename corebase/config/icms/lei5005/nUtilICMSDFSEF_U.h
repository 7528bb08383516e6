#pragma once
#include "nClientDataSet.h"

// The statements of entries and exits by CFOP under the Federal District's Lei 5005:
//
//     const auto repositorio = TnTotalImpostosRepository::New();
//     const auto resumo = TnTotalizadorLei5005::New()->Exec(TnCalculoDemonstSaidasLei5005::New()->Exec(pedido, *repositorio));
namespace nUtilICMSDFSEF_U {

struct TnCalculoDemonstLei5005Req {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataInicial, DataFinal;
};

/// A line of a statement.
struct TnTotalCfopLei5005 {
    QString Tipo; ///< of an exit, the regime type of its CFOP or "NCM_BEB_ALC" for alcoholic beverages
    QString CodigoCfop, DescrCfop;
    double ValorContabil = 0, BaseCalculo = 0, ValorImposto = 0, Isentas = 0, Outras = 0, SubstituicaoTributaria = 0;

    void Init() { *this = {}; }
    void Acumular(const TnTotalCfopLei5005 &outra, bool subtrair);
    void Somar(const TnTotalCfopLei5005 &outra) { Acumular(outra, false); }
    void Subtrair(const TnTotalCfopLei5005 &outra) { Acumular(outra, true); }
    /// Its values add up to nothing, or less.
    bool EhZerado() const;
    /// All of it in one line, for diagnostics.
    QString GetDescricao() const;
};
using TnTotaisCfopLei5005 = std::vector<TnTotalCfopLei5005>;

struct TnResumoLei5005 {
    TnTotaisCfopLei5005 TotaisCfop, TotaisTipo;
    TnTotalCfopLei5005 TotalGeral;

    void Init() { *this = {}; }
    TnTotaisCfopLei5005 GetTotaisCfop(const QString &tipo) const;
    /// An empty line for a type that it doesn't have.
    TnTotalCfopLei5005 GetTotaisTipo(const QString &tipo) const;
};

/// What the statements are made of.
class InTotalImpostosRepository {
public:
    using TnReq = TnCalculoDemonstLei5005Req;
    using TnLinhas = std::unique_ptr<TnClientDataSet>;
    virtual ~InTotalImpostosRepository() = default;

    /// The period's totals by CFOP, from the process TnFisDPListarLctoFisTotal; raises when that isn't there.
    virtual TnLinhas GetLctoFisTotal(const TnReq &req, bool entradas, bool subTribut) = 0;
    /// The exits of alcoholic beverages on the CFOPs of regime type 1.
    virtual TnLinhas GetTotalCfopsLctoFisSaiProd(const TnReq &req) = 0;
    // The CFOPs that the statements list.
    virtual TnLinhas GetCfgCfopSaida(const TnReq &req) = 0;
    virtual TnLinhas GetCfgCfopEntrada(const TnReq &req) = 0;
    /// CODIGOCFOP and VALORST, indexed by the first. A CFOP may have several rows; its readers take the first.
    virtual TnLinhas GetTotaisST(const TnReq &req, bool entradas) = 0;
    /// The stored values of the statement, by operation.
    virtual TnLinhas GetCdsCalculoLei5005(const TnReq &req) = 0;
};

class TnTotalImpostosRepository : public InTotalImpostosRepository {
public:
    static std::shared_ptr<InTotalImpostosRepository> New() { return std::make_shared<TnTotalImpostosRepository>(); }

    TnLinhas GetLctoFisTotal(const TnReq &req, bool entradas, bool subTribut) override;
    TnLinhas GetTotalCfopsLctoFisSaiProd(const TnReq &req) override;
    TnLinhas GetCfgCfopSaida(const TnReq &req) override;
    TnLinhas GetCfgCfopEntrada(const TnReq &req) override;
    TnLinhas GetTotaisST(const TnReq &req, bool entradas) override;
    TnLinhas GetCdsCalculoLei5005(const TnReq &req) override;
};

class InCalculoDemonstLei5005 {
public:
    virtual ~InCalculoDemonstLei5005() = default;
    virtual TnTotaisCfopLei5005 Exec(const TnCalculoDemonstLei5005Req &req, InTotalImpostosRepository &repositorio) = 0;
};

/// A line for each CFOP that has a regime type. Alcoholic beverages are taken out of these, into a last line.
class TnCalculoDemonstSaidasLei5005 : public InCalculoDemonstLei5005 {
public:
    static std::shared_ptr<InCalculoDemonstLei5005> New() { return std::make_shared<TnCalculoDemonstSaidasLei5005>(); }
    TnTotaisCfopLei5005 Exec(const TnCalculoDemonstLei5005Req &req, InTotalImpostosRepository &repositorio) override;
};

/// A line for each CFOP that makes the base of the entries.
class TnCalculoDemonstEntradasLei5005 : public InCalculoDemonstLei5005 {
public:
    static std::shared_ptr<InCalculoDemonstLei5005> New() { return std::make_shared<TnCalculoDemonstEntradasLei5005>(); }
    TnTotaisCfopLei5005 Exec(const TnCalculoDemonstLei5005Req &req, InTotalImpostosRepository &repositorio) override;
};

class InTotalizadorLei5005 {
public:
    virtual ~InTotalizadorLei5005() = default;
    virtual TnResumoLei5005 Exec(TnTotaisCfopLei5005 linhas) = 0;
};

/// Drops the lines without values and adds up the others, by type and in all.
class TnTotalizadorLei5005 : public InTotalizadorLei5005 {
public:
    static std::shared_ptr<InTotalizadorLei5005> New() { return std::make_shared<TnTotalizadorLei5005>(); }
    TnResumoLei5005 Exec(TnTotaisCfopLei5005 linhas) override;
};

}
