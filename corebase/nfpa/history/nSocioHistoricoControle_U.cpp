#include "nSocioHistoricoControle_U.h"
#include "nDataHistorico.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nSocioHistoricoControle_U {

TDateTime TSocioHistoricoControle::RetornarDataInicialAlteracao(TDateTime proposta) { return PerguntarDataHistorico(proposta); }

bool TSocioHistoricoControle::ValidarDataInicialAlteracao(TDateTime data)
{
    DataInicialAlteracao = data;
    // Whoever answers from a later day on would stand before this partner.
    const TnHistoricoDatado historico{"ESTABHISTORICOSOC", "CODIGOEMPRESA = :EMPRESA", {CodigoEmpresa}, "responsável"};
    return historico.Validar(DataInicialAlteracao);
}

void TSocioHistoricoControle::GravarHistoricoSocio(TDateTime data)
{
    DataInicialAlteracao = data;
    try {
        InserirDataHistoricoSocio();
    } catch (const Exception &) {
        throw Exception("Error ao Gravar Data de Historico do Socio");
    }
}

void TSocioHistoricoControle::InserirDataHistoricoSocio() const
{
    // One partner answers from a day on: whoever was entered by mistake goes.
    TnTransacao transacao;
    LimpaRegistro("ESTABHISTORICOSOC", "CODIGOEMPRESA = :EMPRESA and DATAHISTORICO = :DATA", {CodigoEmpresa, DataInicialAlteracao});
    InsertRegistro("ESTABHISTORICOSOC", "CODIGOEMPRESA, CODIGOSOCIO, DATAHISTORICO", {CodigoEmpresa, CodigoSocio, DataInicialAlteracao});
    transacao.Commit();
}

}
