/*
 * Looks for gaps in a company's asset records and keeps each finding with the keys needed to
 * describe it, open it for correction and check it again. A rule is a row of texts, chosen by the
 * audit's number, from which both the search and the later check build their SQL, so the two agree
 * on what a finding is. The audit of accounts is the exception: it is about an account in an
 * establishment instead of an asset, and has its own check, key and screen.
 */
#include "nPatFactoryAuditoria.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nPatServicos.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace nPatFactoryAuditoria {
namespace {

// Tabelas and Condicao are pasted into larger statements that add conditions on P, so a rule must
// join PATBEM under that alias. A Condicao with an "or" at its top level needs parentheses, or it
// would escape the limit to the company.
struct TnRegra {
    const char *Auditor, *Tela;
    const char *Achado;  ///< for Format: asset, value, account, establishment
    const char *Colunas; ///< of a finding
    const char *Tabelas; ///< the asset is P
    const char *Condicao;
};

// One row for each allocation, so an asset can turn up several times in an audit, once with each
// value.
constexpr const char *Alocacoes = "PATBEMCONTACONTABIL C join PATBEM P on P.CODIGOBEM = C.CODIGOBEM";

/// In the order of TnAuditoria.
constexpr TnRegra Regras[] = {
    {"Bens com valores não alocados em centros de custo", "Cadastro de Bem ",
     "Lançamento %0:s possui um valor de R$ %1:s não alocado em centros de custo", "P.CODIGOBEM, C.VALOR", Alocacoes,
     "C.CODIGOCENTROCUSTO is null"},
    {"Bens com valores não alocados em locais físicos", "Cadastro de Bem ",
     "Lançamento %0:s possui um valor de R$ %1:s não alocado em locais físicos", "P.CODIGOBEM, C.VALOR", Alocacoes,
     "C.CODIGOLOCALFISICO is null"},
    {"Saldos anteriores de bens 100% depreciados diferentes do valor do bem", "Configuração",
     "O bem do lançamento %0:s ficou totalmente depreciado antes da conversão para o novo patrimonial "
     " mas o encargo acumulado do mesmo apresenta diferença de centavos em relação ao valor do bem, favor verificar",
     "P.CODIGOBEM",
     "PATBEM P join PATENCCONTACONTABIL C on C.CODIGOBEM = P.CODIGOBEM and C.TIPOENCARGO = 6 and C.TIPODEPRECIACAO = 1 "
     "join PATCFGBEM CF on CF.CODIGOBEM = P.CODIGOBEM",
     "ADD_MONTHS(P.DATAAQUISICAO, case when CF.PERCENTUALENCARGO > 0 then round(1200 / CF.PERCENTUALENCARGO, 0) else 0 end) < CF.DATAINICIAL "
     "and P.VALOR - cast(C.VALOR as numeric(18,2)) < P.VALOR * 0.003 and P.VALOR <> cast(C.VALOR as numeric(18,2)) "
     "and CF.CODIGOCFGBEM = (select min(F.CODIGOCFGBEM) from PATCFGBEM F where F.CODIGOBEM = P.CODIGOBEM "
     "and F.TIPODEPRECIACAO = 1 and F.TIPOCONFIGURACAO = 1 and F.PERCENTUALENCARGO > 0)"},
    // By the asset's company: the configurations that a split makes name none, and have no account.
    {"Bens sem a conta contábil de encargo", "Cadastro de Bem",
     "O lançamento %0:s não possúi a conta contábil de débito de encargo informada.", "P.CODIGOBEM",
     "PATCFGBEM B join PATBEM P on P.CODIGOBEM = B.CODIGOBEM join CFGEMPRESAPAT CF on CF.CODIGOEMPRESA = P.CODIGOEMPRESA",
     "B.CONTACTBENCARGO is null and CF.TIPOCONTABILIZACAO = 2"},
    {"Bens sem Documento Fiscal Informado", "Documento Fiscal", "Lançamento %0:s não possúi o documento fiscal de compra informado. ",
     "P.CODIGOBEM", "PATBEM P",
     "not exists (select 1 from PATBEMDOCUMENTOFISCAL D where D.CODIGOBEM = P.CODIGOBEM and D.TIPODOCUMENTO = 0)"},
    {"Configurações de Contas Contábeis", "Contabilização",
     "A conta contábil número %2:s, estabelecimento %3:s, possui lançamentos, mas a configuração das contas não está informada.",
     "distinct C.CODIGOESTAB, C.CONTACTB", Alocacoes,
     "not exists (select 1 from PATTABELACTB T where T.CODIGOEMPRESA = C.CODIGOEMPRESA and T.CONTACTB = C.CONTACTB)"},
};

// The columns that the rules select between them; a single rule selects only some, under exactly
// these names.
struct TMapAchado : TnMapa {
    N_CAMPO(CODIGOBEM);
    N_CAMPO(VALOR);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(CONTACTB);
};

// The company comes first, so its value is also the first parameter; FoiResolvida appends the
// asset's as the second.
QString DaEmpresa(const TnRegra &regra) { return QString("P.CODIGOEMPRESA = :pCodigoEmpresa and ") + regra.Condicao; }

/// Shows a registry with the rows of a filter as they are now, whatever company is chosen, and waits.
void Mostrar(const char *classe, int64_t empresa, const QString &filtro)
{
    auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe, "Auditor"));
    TnClientDataSet &linhas = cadastro.nClientDataSet;
    // The company is set before the rows are read, and a registry that was already open is closed,
    // so that it reads them again for this company.
    cadastro.SetEscolha("CodigoEmpresa", empresa);
    linhas.Close();
    cadastro.nClientDataSetOpen();
    // Set up before the filter, so the filter is lifted when the window closes and also when
    // filtering or showing raises an exception.
    const auto todas = qScopeGuard([&] {
        linhas.Cancel(); // or lifting the filter would post it, where nothing may raise
        linhas.SetFiltered(false);
    });
    linhas.SetFilter(filtro);
    linhas.SetFiltered(true);
    ShowModal(cadastro);
}

}

QString TAuditor::DescrisaoAuditor() const { return Regras[auditoria].Auditor; }

std::vector<std::shared_ptr<IItemAuditoria>> TAuditor::ExecutarAuditoria()
{
    const TnRegra &regra = Regras[auditoria];
    const auto linhas =
        ExecutarSQL(QString("select %1 from %2 where %3 order by 1").arg(regra.Colunas, regra.Tabelas, DaEmpresa(regra)), {empresa});
    // The mapper is taken once and follows the current row of the dataset, which is why the loop
    // copies its values into each finding.
    const auto &linha = linhas->PegarMapper<TMapAchado>();
    std::vector<std::shared_ptr<IItemAuditoria>> itens;
    for (; !linhas->Eof(); linhas->Next())
        itens.push_back(
            std::make_shared<TItemAuditoria>(auditoria,
                                             TItemAuditoria::TnAchado{empresa, linha.CODIGOBEM.AsInteger(), linha.VALOR.AsFloat(),
                                                                      linha.CODIGOESTAB.AsInteger(), linha.CONTACTB.AsInteger()}));
    return itens;
}

bool TAuditor::FoiResolvida(const IItemAuditoria &item) const
{
    const auto *meu = dynamic_cast<const TItemAuditoria *>(&item);
    // A finding of another class or another audit can't be judged here and counts as not resolved.
    if (!meu || meu->Auditoria != auditoria)
        return false;
    // Accepts an entry for the finding's establishment or one that names none, stored as 0 or
    // null.
    if (auditoria == naTabelaContabil)
        return PegarTemRegistro("PATTABELACTBLCTO", "CODIGOEMPRESA = ? and coalesce(CODIGOESTAB, 0) in (0, ?) and CONTACTB = ?",
                                {empresa, meu->Achado.CodigoEstab, meu->Achado.ContaCtb});
    const TnRegra &regra = Regras[auditoria];
    // Runs the rule again for this one asset. An asset with two unallocated values stays
    // unresolved until neither is found, even if the finding was about one of them.
    return !PegarTemRegistro(regra.Tabelas, DaEmpresa(regra) + " and P.CODIGOBEM = :pCodigoBem", {empresa, meu->Achado.CodigoBem});
}

QString TItemAuditoria::DescrisaoDataModule() const { return Regras[Auditoria].Tela; }

QString TItemAuditoria::DescrisaoAuditoria() const
{
    // The texts pick these values by position, %0 for the asset to %3 for the establishment, so
    // the order here must not change, though each text uses only what it needs.
    return Format(Regras[Auditoria].Achado,
                  {Achado.CodigoBem, FormatFloat("###,###,##0.00", Achado.Valor), Achado.ContaCtb, Achado.CodigoEstab});
}

bool TItemAuditoria::FoiResolvida() const { return TAuditor(Auditoria, Achado.CodigoEmpresa).FoiResolvida(*this); }

std::map<QString, Variant> TItemAuditoria::ChavePrimariaAuditoria() const
{
    // The keys of the map are compared with their case, so the spelling of the names matters to
    // whoever looks them up.
    if (Auditoria == naTabelaContabil)
        return {{"CodigoEmpresa", Achado.CodigoEmpresa}, {"ContaCtb", Achado.ContaCtb}};
    return {{Auditoria == naDocumentoDeCompra ? "CODIGOBEM" : "CodigoBem", Achado.CodigoBem}};
}

void TItemAuditoria::OpenDataModule() const
{
    // The balance audit goes through the asset service; the others show a registry filtered to the
    // asset or the account, with the company set as its choice.
    if (Auditoria == naSaldoAnterior)
        nPatServicos::TnPatServicos::AbrirDMPatBemParaCodigo(Achado.CodigoBem);
    else if (Auditoria == naTabelaContabil)
        Mostrar("TnPatDMPATTABELACTB", Achado.CodigoEmpresa, ValorParaSQL("CONTACTB", "=", Achado.ContaCtb));
    else
        Mostrar("TnPatDMPatBem", Achado.CodigoEmpresa, ValorParaSQL("CODIGOBEM", "=", Achado.CodigoBem));
}

}
