/*
 * Queues reports for the portal and sends them one by one. Add asks EstabSincroniza first, which
 * also loads the establishment that EstabMap then serves to the record's maker; Guardar drops
 * repeats, and Sincronizar empties the queue.
 */
#include "nWSVykServicoDecorrenteSincronizaDados_U.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nUtilDB.h"
#include "nZovTipos.h"
#include <QJsonArray>
#include <QJsonObject>

using namespace vIreServiceVykServicoDecorrenteInterface_U;

namespace nWSVykServicoDecorrenteSincronizaDados_U {

bool TnEnviosVyk::EstabSincroniza(int64_t empresa, int64_t codigo)
{
    // Keeps one establishment, so entries that come grouped by establishment cost one query per
    // group.
    if (!estab || EstabMap().CodigoEmpresa.AsInteger() != empresa || EstabMap().CodigoEstab.AsInteger() != codigo)
        CarregarSQL(estab,
                    "SELECT CODIGOEMPRESA, CODIGOESTAB, STATUSSINCVYK, CODIGOTABFERIADO, INSCRFEDERAL FROM ESTAB "
                    "WHERE CODIGOEMPRESA = :CODIGOEMPRESA AND CODIGOESTAB = :CODIGOESTAB",
                    {empresa, codigo});
    return EstabMap().StatusSincVyk.AsInteger() != nZovTipos::ssvNaoSincronizado;
}

void TnEnviosVyk::Guardar(TnDadosEnvio envio)
{
    const TnComparador iguais = GetComparer();
    // The first of several equal records stays.
    if (std::ranges::none_of(dados, [&](const TnDadosEnvio &outro) { return iguais(outro, envio); }))
        dados.push_back(std::move(envio));
}

void TnEnviosVyk::Sincronizar(const TnWebServiceVykServicoDecorrenteTrataRetornoEvent &tratarRetorno)
{
    // Taken out before sending: the list is empty even if an abort leaves the loop, and a record
    // that tratarRetorno adds waits for the next run.
    const std::vector<TnDadosEnvio> envios = std::exchange(dados, {});
    estab.reset(); // the portal may change the establishment's status
    for (const TnDadosEnvio &envio : envios)
        try {
            Container()
                .Resolve<InWebServiceVykServicoDecorrente>()
                ->InformarRelatorio(envio.RelatorioID, tratarRetorno, envio.DataVencimento)
                .InformarEmpresa(envio.CodigoEmpresa)
                .InformarEstab(envio.CodigoEstab)
                .InformarCnpj(envio.CnpjEmpresa)
                .InformarCompetencia(FormatDateTime("dd/mm/yyyy", envio.Compet))
                .Etapa1()
                .InformarComplemento(envio.Complemento)
                .Etapa2()
                .Enviar();
        } catch (const EAbort &) {
            // Caught ahead of the general handler, so an abort ends the run and isn't told as a
            // refusal.
            throw;
        } catch (const std::exception &erro) {
            // The loop goes on with the next record.
            tratarRetorno(envio.CodigoEmpresa, envio.CodigoEstab, {}, MensagemDe(erro), false, {});
        }
}

}
