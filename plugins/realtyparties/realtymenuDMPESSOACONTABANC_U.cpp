#include "realtymenuDMPESSOACONTABANC_U.h"
#include "nExcecoes.h"
#include "nFprEntidadeObserver.h"
#include "nSelecao.h"
#include "nUtilDB.h"

namespace realtymenuDMPESSOACONTABANC_U {

void TnMobDMPESSOACONTABANC::ConfigurarAutoValor(TField *campo)
{
    if (nClientDataSet.Editando() && !campo) {
        // Before the inherited step: it numbers the account within its person.
        TField &pessoa = Campo("CODIGOPESSOAFIN"), &titular = Campo("CODIGOPESSOATITULAR");
        if (!DmMaster() && pessoa.IsNull())
            pessoa = Selecao().Param("CodigoEscrit");
        if (titular.IsNull())
            titular = pessoa.AsVariant();
    }
    TnDMClientDataSet::ConfigurarAutoValor(campo);
}

void TnMobDMPESSOACONTABANC::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    TField &padrao = Campo("PADRAO");
    if (Importacao() || padrao.AsString() != "1"
        || !PegarTemRegistro("PESSOACONTABANC", "CODIGOPESSOAFIN = :PESSOA and PADRAO = '1' and CODIGOCONTABANC <> :CONTA",
                             {Campo("CODIGOPESSOAFIN").AsInteger(), Campo("CODIGOCONTABANC").AsInteger()}))
        return;
    padrao = "0";
    throw EnField(padrao, "Já existe uma conta padrão para está pessoa!");
}

void TnMobDMPESSOACONTABANC::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    nFprEntidadeObserver::SujeitoContaBanc().Notificar(Campo("CODIGOPESSOAFIN").AsInteger());
}

void TnMobDMPESSOACONTABANC::nClientDataSetBeforeDelete()
{
    TnDMClientDataSet::nClientDataSetBeforeDelete();
    pessoaExcluida = Campo("CODIGOPESSOAFIN").AsInteger();
}

void TnMobDMPESSOACONTABANC::nClientDataSetAfterDelete()
{
    TnDMClientDataSet::nClientDataSetAfterDelete();
    nFprEntidadeObserver::SujeitoContaBanc().Notificar(pessoaExcluida);
}

N_CLASSE(TnMobDMPESSOACONTABANC);

}
