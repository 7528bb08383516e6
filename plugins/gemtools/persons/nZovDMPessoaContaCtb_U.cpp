/*
 * Warns whoever maintains customer and supplier accounts that the company uses the standard
 * groups, so the accounts entered here won't be used for posting. The warning doesn't stop the
 * record from being saved.
 */
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nUtilDB.h"

namespace nZovDMPessoaContaCtb_U {

/// The accounts that customers and suppliers have in a company's books.
class TnZovDMPessoaContaCtb : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        const int64_t empresa = Campo("CODIGOEMPRESA").AsInteger();
        // The exchange runs only when windows can be shown, and remembers the company, so several
        // records of one company in a row warn once.
        if (!PodeConfigurarVisual() || std::exchange(ultimaEmpresa, empresa) == empresa)
            return;
        if (PegarTemRegistro("CFGEMPRESAGEM", "CODIGOEMPRESA = :EMPRESA and USAGRUPESSOAPADRAO = '1'", {empresa}))
            nMessageDlg("A empresa está configurada para usar o grupo de clientes/fornecedores padrão do plano de contas. Assim, este "
                        "relacionamento não será utilizado na contabilização para gerar as contas contábeis. Se for o caso, altere o campo "
                        "Usa Grupo de Clientes/Fornecedores Padrão para Não, no menu Configuração, opção Configuração Geral da Empresa.",
                        mtWarning);
    }

private:
    // Differs from the codes in use, so the first company is checked.
    int64_t ultimaEmpresa = -1;
};

N_CLASSE(TnZovDMPessoaContaCtb);

}
