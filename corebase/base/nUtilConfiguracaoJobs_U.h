#pragma once
#include "nFieldMapper.h"
#include "nUtilDB.h"

namespace nUtilConfiguracaoJobs_U {

/// What the cache reads of JOBCONFIGSERVICO.
struct TnMapDados : TnMapa {
    N_CAMPO(ATIVO);
    N_CAMPO(EHXMLANTIGO);
    N_CAMPO(SERVIDOR);
    N_CAMPO(PORTAKARDO);
    N_CAMPO(QTDLIMITEJOBSSIMULTANEO);
    N_CAMPO(CONSIDERARSABADODIAUTIL);
    N_CAMPO(CODIGOTABFERIADO);
    N_CAMPO(EXIBIRJOBDESATIVADO);
    N_CAMPO(IMPRELAC);
};

/// The settings of the service that runs scheduled jobs. GetDadosJobs and Ativo read them again; everything else answers from
/// what was read last, and with nothing where no settings are stored.
class TnUtilConfiguracaoJobs {
public:
    /// The one object. The next readings use this connection, or the program's own without one.
    static TnUtilConfiguracaoJobs &GetInstance(TnDMConexao *conexao = nullptr);
    static void ReleaseInstance();

    TnUtilConfiguracaoJobs &GetDadosJobs();
    bool Ativo() { return GetDadosJobs().Dados().ATIVO.AsBoolean(); }
    QString Servidor() const { return Dados().SERVIDOR.AsString(); }
    QString PortaKardo() const { return Dados().PORTAKARDO.AsString(); }
    int QtdLimiteJobsSimultaneo() const { return std::max(1, int(Dados().QTDLIMITEJOBSSIMULTANEO.AsInteger())); }
    int ConsiderarSabadoDiaUtil() const { return int(Dados().CONSIDERARSABADODIAUTIL.AsInteger()); }
    int64_t CodigoTabFeriado() const { return Dados().CODIGOTABFERIADO.AsInteger(); }
    bool EhXmlAntigo() const { return Dados().EHXMLANTIGO.AsBoolean(); }
    bool ExibirJobDesativado() const { return Dados().EXIBIRJOBDESATIVADO.AsBoolean(); }
    bool ImportarRelacProduto() const { return Dados().IMPRELAC.AsBoolean(); }

private:
    const TnMapDados &Dados() const;
    std::unique_ptr<TnClientDataSet> curDados;
    TnDMConexao *conexao = nullptr;
};

}
