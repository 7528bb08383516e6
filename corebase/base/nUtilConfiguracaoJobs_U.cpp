/*
 * Keeps the settings row of the job service in one shared object. GetInstance reads it at once
 * when it creates the object without a given connection; otherwise the row waits for GetDadosJobs.
 * The accessors take their values from the cached row through Dados.
 */
#include "nUtilConfiguracaoJobs_U.h"
#include "nUtilitarios.h"

namespace nUtilConfiguracaoJobs_U {

namespace {
TnUtilitario<TnUtilConfiguracaoJobs> instancia;
}

TnUtilConfiguracaoJobs &TnUtilConfiguracaoJobs::GetInstance(TnDMConexao *conexao)
{
    // Has to be noted before CriarUtilitarios fills the instance.
    const bool nova = !instancia.Objeto;
    TnUtilConfiguracaoJobs &unica = CriarUtilitarios(instancia);
    // Each call replaces the connection, so one without an argument goes back to nDMConexao.
    unica.conexao = conexao;
    return nova && !conexao ? unica.GetDadosJobs() : unica;
}

void TnUtilConfiguracaoJobs::ReleaseInstance() { DesRegistrarUtilitarios(instancia); }

TnUtilConfiguracaoJobs &TnUtilConfiguracaoJobs::GetDadosJobs()
{
    // Dropped first, so a failed reading leaves no settings instead of the old ones.
    curDados.reset();
    try {
        curDados =
            ExecutarSQL("select CFG.ATIVO , CFG.SERVIDOR , CFG.PORTAKARDO , CFG.QTDLIMITEJOBSSIMULTANEO , CFG.CONSIDERARSABADODIAUTIL , "
                        "CFG.CODIGOTABFERIADO , CFG.EHXMLANTIGO , CFG.EXIBIRJOBDESATIVADO , CFG.IMPRELAC "
                        "from JOBCONFIGSERVICO CFG where CFG.CODIGOJOBCONFIGSERVICO = :pCodCFG",
                        {1}, conexao ? *conexao : nDMConexao);
    } catch (const std::exception &erro) {
        throw Exception("Erro ao Carregar as Configurações do Jobs!\r\n" + MensagemDe(erro));
    }
    return *this;
}

const TnMapDados &TnUtilConfiguracaoJobs::Dados() const
{
    // Static, because a reference to it is returned.
    static const TnMapDados nenhum;
    return curDados ? curDados->PegarMapper<TnMapDados>() : nenhum;
}

}
