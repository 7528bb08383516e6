#pragma once
#include "nVariant.h"

/// What other registries need of the financial module.
namespace nFinSFuncoes_U {

/// Ends a client's running service contracts on the day it was written off. Answers the services whose contract begins
/// later, one a line: they go on. Contracts that have ended already keep their day, also when the client has none any more.
QString DarBaixaServicosFixos(int64_t codigoPessoaFin, TDateTime dataBaixa);

/// Only a category without others below it can be chosen for a client.
bool SelecaoCategoriaEmpresaClienteEhValida(int64_t codigoCategoria);

/// The part of a service's value that goes to a cost centre.
struct TnCfgRateioCentroCusto {
    int64_t CodigoServicoEscrit = 0, CodigoCentroCusto = 0;
    double PercentualCC = 0;
};

/// The report of the conversion from the earlier cash tables, one for each database. It lies with the user's settings, since the
/// program's own folder can't be written to.
QString ArquivoIntegracaoFinFpr();

// A person of the financial module can also be a customer or supplier (PESSOA) of the enterprise modules.

bool PessoaFinTemEnderecoPadrao(int64_t codigoPessoaFin);
/// No customer or supplier is tied to the person yet.
bool PessoaFinNaoTemCliFor(int64_t codigoPessoaFin);
/// Makes one from the person and its default address, and answers its code; 0 without such an address. The caller ties it to
/// the person.
int64_t InserirCliForByPessoaFinanceiro(int64_t codigoPessoaFin);

}
