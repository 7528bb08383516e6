#pragma once
#include "nAoGravarTabela.h"
#include "nContasPessoa.h"
#include "nDM.h"

namespace nFisDMControlePessoa_U {

/// The accounts of customers and suppliers in a company's chart. A person who has none gets a number reserved: that of another
/// registration of the same person or firm, or else the next free one, of the company or of the group of persons that it shares
/// with others. The number becomes an account with ChecarContaCli or ChecarContaFor.
class TnFisDMControlePessoa : public TnDM, public IContasPessoa {
public:
    int64_t ContaCli(int64_t empresa, int64_t estab, int64_t pessoa) override { return ProcurarPessoa(empresa, estab, Cliente, pessoa); }
    int64_t ContaFor(int64_t empresa, int64_t estab, int64_t pessoa) override { return ProcurarPessoa(empresa, estab, Fornecedor, pessoa); }
    bool ChecarContaCli(int64_t empresa, int64_t pessoa, int64_t conta) override { return ChecarConta(empresa, Cliente, pessoa, conta); }
    bool ChecarContaFor(int64_t empresa, int64_t pessoa, int64_t conta) override { return ChecarConta(empresa, Fornecedor, pessoa, conta); }

    void Refresh() override { contas.clear(); }

    enum TnTipoPessoa { Cliente = 1, Fornecedor = 2 };

private:
    int64_t ProcurarPessoa(int64_t empresa, int64_t estab, TnTipoPessoa tipo, int64_t pessoa);
    static bool ChecarConta(int64_t empresa, TnTipoPessoa tipo, int64_t pessoa, int64_t conta);

    std::map<std::tuple<int64_t, TnTipoPessoa, int64_t>, int64_t> contas;
    int64_t desfeitas = 0; ///< the connection's count of rollbacks, which may have taken a reservation back
    TnAoGravarTabela aoGravar{{"PESSOACONTACTB", "GRUPESSOA", "CFGPLANOESPEC", "CFGEMPRESAGEM"}, [this] { Refresh(); }};
};

TnFisDMControlePessoa &ControlePessoa();
void RegistrarControlePessoa();

}
