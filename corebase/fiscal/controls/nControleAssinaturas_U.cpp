/*
 * Prints signature blocks from two optional lists, both fed by the shared configuration. The
 * constructor resets that configuration and creates the lists that the parameters ask for. Each
 * print sets the company, reloads the signers if the configuration requires it, and prints
 * partners before accountants.
 */
#include "nControleAssinaturas_U.h"
#include <QScopeGuard>

namespace nControleAssinaturas_U {

TnControleAssinaturas::TnControleAssinaturas(const TRecParams &params)
{
    TnAssinaturaConfiguracao &configuracao = ConfiguracaoAss();
    configuracao.LimparDados();
    configuracao.LimparVariaveis();
    configuracao.SetRecordParams(params);
    // Any other value leaves the pointer null, which the later methods test before each use.
    if (params.TipoAssinSocio == 1 || params.TipoAssinSocio == 2)
        socios = CriarListaAssinaturas(params.TipoAssinaturaSocio);
    if (params.ImpContador)
        contadores = CriarListaAssinaturas(params.TipoAssinaturaContador);
}

void TnControleAssinaturas::Carregar()
{
    TnAssinaturaConfiguracao &configuracao = ConfiguracaoAss();
    auto falhou = qScopeGuard([&] { configuracao.LimparDados(); }); // or the last company's signers would pass for this one's
    configuracao.CarregarConfiguracoes();
    // Emptied first, or the new company's signers would join the previous ones.
    for (TnListarAssinaturasBase *lista : {socios.get(), contadores.get()})
        if (lista)
            lista->LimparListaObjetos();
    if (socios && configuracao.FDadosSocio)
        socios->InserirSocios(*configuracao.FDadosSocio);
    if (contadores && configuracao.FDadosContador)
        contadores->InserirContadores(*configuracao.FDadosContador);
    falhou.dismiss();
}

void TnControleAssinaturas::ImprimirAssinaturas(int64_t codigoEmpresa)
{
    TnAssinaturaConfiguracao &configuracao = ConfiguracaoAss();
    const auto fim = qScopeGuard([&] { configuracao.DestruirCursoresDados(); });
    // Set before VerificarCarregarDados, which takes no argument and can learn the company only
    // from the configuration.
    configuracao.CodigoEmpresa = codigoEmpresa;
    configuracao.SetQtdeImprimiuCompleta(0);
    if (configuracao.VerificarCarregarDados())
        Carregar();
    if (socios)
        socios->ImprimirAssinaturas();
    if (contadores) {
        contadores->ImprimirAssinaturas();
        contadores->ImprimirContadorResponsavel();
    }
}

}
