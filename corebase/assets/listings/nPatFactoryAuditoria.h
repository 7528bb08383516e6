/*
 * Declares checks on a company's asset data, all run by one auditor class steered by a TnAuditoria
 * value. A factory function builds an auditor from that value and a company, ExecutarAuditoria
 * returns the findings as shared items, and either the item or the auditor can later be asked
 * whether the fault is gone. Auditors and items keep just the constants they were built with, so a
 * finding's figures stay those of the run that made it.
 */
#pragma once
#include "nPatInterfaces.h"

/// Checks for what depreciation and accounting can't work with. Each question reads the database anew.
namespace nPatFactoryAuditoria {

using namespace nPatInterfaces;

enum TnAuditoria { naCentroCusto, naLocalFisico, naSaldoAnterior, naContaDoEncargo, naDocumentoDeCompra, naTabelaContabil };

/// A finding: an asset, or an account of an establishment.
class TItemAuditoria : public IItemAuditoria {
public:
    // All fields start at 0, so a finding about an asset can leave the account fields alone, and
    // one about an account the asset field.
    struct TnAchado {
        int64_t CodigoEmpresa = 0, CodigoBem = 0;
        double Valor = 0;
        int64_t CodigoEstab = 0, ContaCtb = 0;
    };
    TItemAuditoria(TnAuditoria auditoria, const TnAchado &achado) : Auditoria(auditoria), Achado(achado) {}

    // Being const, these two rule out assigning one item to another.
    const TnAuditoria Auditoria;
    const TnAchado Achado;

    QString DescrisaoDataModule() const override;
    QString DescrisaoAuditoria() const override;
    bool FoiResolvida() const override;
    std::map<QString, Variant> ChavePrimariaAuditoria() const override;
    void OpenDataModule() const override;
};

/// One check of one company.
class TAuditor : public IAuditor {
public:
    TAuditor(TnAuditoria auditoria, int64_t codigoEmpresa) : auditoria(auditoria), empresa(codigoEmpresa) {}

    QString DescrisaoAuditor() const override;
    std::vector<std::shared_ptr<IItemAuditoria>> ExecutarAuditoria() override;
    /// Never the finding of another check.
    bool FoiResolvida(const IItemAuditoria &item) const override;

private:
    const TnAuditoria auditoria;
    const int64_t empresa;
};

// Gives a check a type of its own that needs no more than the company. It adds no state and
// overrides nothing, so behaviour rests on the enum value handed to TAuditor.
template <TnAuditoria Auditoria> struct TAuditorDe : TAuditor {
    explicit TAuditorDe(int64_t codigoEmpresa) : TAuditor(Auditoria, codigoEmpresa) {}
};
using TAuditorValoresAlocadosCentroCusto = TAuditorDe<naCentroCusto>;
using TAuditorValoresAlocadosLocalFisico = TAuditorDe<naLocalFisico>;
using TAuditorSaldoAnterior = TAuditorDe<naSaldoAnterior>;
using TAuditorContasPorBem = TAuditorDe<naContaDoEncargo>;
using TAuditorDocumentoFiscalCompra = TAuditorDe<naDocumentoDeCompra>;
using TAuditorContasContabeisEncargo = TAuditorDe<naTabelaContabil>;

namespace TnPatFactoryAuditoria {
using TnAuditor = std::shared_ptr<IAuditor>;
inline TnAuditor AuditorValoresAlocadosCentroCusto(int64_t empresa)
{
    return std::make_shared<TAuditorValoresAlocadosCentroCusto>(empresa);
}
inline TnAuditor AuditorValoresAlocadosLocalFisico(int64_t empresa)
{
    return std::make_shared<TAuditorValoresAlocadosLocalFisico>(empresa);
}
inline TnAuditor AuditorSaldoAnterior(int64_t empresa) { return std::make_shared<TAuditorSaldoAnterior>(empresa); }
inline TnAuditor AuditorContasPorBem(int64_t empresa) { return std::make_shared<TAuditorContasPorBem>(empresa); }
inline TnAuditor AuditorDocumentosFiscaisCompra(int64_t empresa) { return std::make_shared<TAuditorDocumentoFiscalCompra>(empresa); }
inline TnAuditor AuditorContasContabeisEncargo(int64_t empresa) { return std::make_shared<TAuditorContasContabeisEncargo>(empresa); }
}

}
