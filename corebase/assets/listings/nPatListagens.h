#pragma once
#include "nClientDataSet.h"
#include "nPatInterfaces.h"

// What reports and screens show of fixed assets. Texts that name companies, establishments, accounts and the like are inclusion
// lists, "1;3..5"; a blank one lets everything through, and so does the asset number 0.

namespace nPatServicos::TnPatServicos {

using TnListagem = std::unique_ptr<TnClientDataSet>;

/// The allocations in force on a day, each with all that its asset has been charged up to then and in that month.
TnListagem ListaBensAtivosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                  const QString &centros, const QString &locais, int64_t numeroBem);
/// The invoices by which those assets were bought.
TnListagem ListaDocumentoFisBensAtivosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                              const QString &centros, const QString &locais, int64_t numeroBem);

// The assets whose last charge in a book ends between two days.
TnListagem ListaBensTotalmenteDepreciadosFiscal(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                                const QString &contas);
TnListagem ListaBensTotalmenteDepreciadosSocietario(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                                    const QString &contas);
TnListagem ListaBensTotalmenteDepreciadosJusto(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                               const QString &contas);

// SALDO at the end of a month and VALOR within it, by establishment and CODIGOALOCACAO; with `relacionarConta` by account too.
// `tipoDepreciacao` 0 is the fiscal method, anything else all others.
TnListagem ListaEncargosContabeisPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                         int tipoConfiguracao, int tipoDepreciacao);
TnListagem ListaEncargosCentrosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &centros,
                                       int tipoConfiguracao, int tipoDepreciacao, bool relacionarConta);
TnListagem ListaEncargosLocaisPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &locais,
                                      int tipoConfiguracao, int tipoDepreciacao, bool relacionarConta);

}

namespace nPatServicosEncargo {

/// A row of ListarEncargosComparativos.
struct TMapEncargoComparativo : TnMapa {
    N_CAMPO(CODIGOBEM);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(DESCRISAO);
    N_CAMPO(NUMEROBEM);
    N_CAMPO(ADICAO);
    N_CAMPO(DATAAQUISICAO);
    N_CAMPO(VALOR);
    N_CAMPO(VALORSocietario);
    N_CAMPO(VALORJusto);
    N_CAMPO(CONTACTB);
    N_CAMPO(EncargoFiscal);
    N_CAMPO(EncargoSocietario);
    N_CAMPO(EncargoJusto);
};

/// The three books side by side, for the allocations in force at the end of the last date's month.
namespace TnPatServicosEncargo {
/// With all charges up to then.
std::unique_ptr<TnClientDataSet> ListarEncargosComparativos(const QString &empresas, const QString &estabs, const QString &contas,
                                                            TDateTime dataFinal, int64_t numeroBem);
/// With those since a day. The description is named DESCRICAO here.
std::unique_ptr<TnClientDataSet> ListarEncargoComparativoDepreciacao(const QString &empresas, const QString &estabs, const QString &contas,
                                                                     TDateTime dataInicial, TDateTime dataFinal, const QString &numerosBem);
}

}

/// Stored PIS/COFINS instalments, once for each allocation that they belong to, with their rates in per cent.
namespace nPatServicosDACON::TnPatServicosDACON {

using TnCreditos = std::vector<nPatInterfaces::IDACONCredito>;

/// Each with the allocation of its month's first day. The company isn't used.
TnCreditos CreditosDaconBem(int64_t codigoEmpresa, int64_t codigoBem);
/// A synthetic account stands for those below it; 0, or one that the chart doesn't have, for all.
TnCreditos CreditosDaconPeriodo(int64_t codigoEmpresa, int64_t codigoEstab, TDateTime periodo, int64_t contaCtb);
/// The order names columns of the listing: "order by BC.CONTACTB desc, C.CODIGOBEM". Anything else in it is refused.
TnCreditos CreditosDaconPeriodo(const QString &empresas, const QString &estabs, TDateTime periodo, const QString &contas,
                                const QString &tipos, const QString &ordem, const QString &situacoesPis, const QString &origens,
                                bool ordenarAliquota);

}
