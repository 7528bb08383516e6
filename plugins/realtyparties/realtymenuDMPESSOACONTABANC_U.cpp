/*
 * Fills in, checks and announces the bank accounts of persons. Before the inherited numbering
 * runs, owner and holder get their defaults; validation then refuses a second default account for
 * the same person. After a post or a delete, the observers of bank accounts are told which person
 * is concerned.
 */
#include "realtymenuDMPESSOACONTABANC_U.h"
#include "nExcecoes.h"
#include "nFprEntidadeObserver.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace realtymenuDMPESSOACONTABANC_U {

void TnMobDMPESSOACONTABANC::ConfigurarAutoValor(TField *campo)
{
    if (nClientDataSet.Editando() && !campo) {
        // Before the inherited step: it numbers the account within its person.
        TField &pessoa = Campo("CODIGOPESSOAFIN"), &titular = Campo("CODIGOPESSOATITULAR");
        if (!DmMaster() && pessoa.IsNull())
            pessoa = Selecao().Param("CodigoEscrit");
        // Must follow the step above: the holder defaults to the owner, who may only just have
        // been filled in.
        if (titular.IsNull())
            titular = pessoa.AsVariant();
    }
    TnDMClientDataSet::ConfigurarAutoValor(campo);
}

void TnMobDMPESSOACONTABANC::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    TField &padrao = Campo("PADRAO");
    if (Importacao() || padrao.AsString() != "1")
        return;
    // The left joins keep an account without branch or bank in the result, so it still counts as
    // the other default.
    const Variant outra = PegarValorCampo("PESSOACONTABANC C left join AGENCIABANC A on A.CODIGOAGENCIABANC = C.CODIGOAGENCIABANC "
                                          "left join BANCO B on B.CODIGOBANCO = A.CODIGOBANCO",
                                          "C.CODIGOCONTABANC, C.NRCONTABANC, C.DGCONTABANC, C.DSCONTABANC, B.NOMEBANCO",
                                          "C.CODIGOPESSOAFIN = :PESSOA and C.PADRAO = '1' and C.CODIGOCONTABANC <> :CONTA",
                                          {Campo("CODIGOPESSOAFIN").AsInteger(), Campo("CODIGOCONTABANC").AsInteger()});
    if (outra[0].IsNull())
        return;
    // The mark is taken off before the error is raised, so the account can be saved as an ordinary
    // one at the next try.
    padrao = "0";
    const QString numero = outra[1].AsString() + TemDados("-", outra[2].AsString());
    throw EnField(padrao,
                  QString("Já existe uma conta padrão para está pessoa! É a conta %1%2, e os repasses vão para ela. Para que venham para "
                          "esta, tire primeiro o \"Padrão\" daquela, e marque-o aqui depois.")
                      .arg(numero.isEmpty() ? outra[3].AsString() : numero, TemDados(" (", outra[4].AsString(), ")")));
}

void TnMobDMPESSOACONTABANC::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    nFprEntidadeObserver::SujeitoContaBanc().Notificar(Campo("CODIGOPESSOAFIN").AsInteger());
}

void TnMobDMPESSOACONTABANC::nClientDataSetBeforeDelete()
{
    TnDMClientDataSet::nClientDataSetBeforeDelete();
    // Kept now, because after the delete the current record is no longer the deleted one.
    pessoaExcluida = Campo("CODIGOPESSOAFIN").AsInteger();
}

void TnMobDMPESSOACONTABANC::nClientDataSetAfterDelete()
{
    TnDMClientDataSet::nClientDataSetAfterDelete();
    nFprEntidadeObserver::SujeitoContaBanc().Notificar(pessoaExcluida);
}

N_CLASSE(TnMobDMPESSOACONTABANC);

}
