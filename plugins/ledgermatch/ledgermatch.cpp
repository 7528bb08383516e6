/*
 * Registers the reconciliation services in the container when the package is set up, each under
 * its interface, so that callers can ask for the interface without knowing the class. Oferecer
 * pairs each registration with its removal, which the package runs when it leaves.
 */
#include "nClasses.h"
#include "nCtbOConciliacaoBancaria_U.h"

using namespace nCtbOConciliacaoBancaria_U;

namespace {

// Use this for a new service rather than registering it directly: otherwise its entry would stay
// in the container after the package has left. The lambda captures nothing, as the interface is
// fixed by the template.
template <class Interface, class Classe> void Oferecer(TnPacote &pacote)
{
    Container().Registrar<Interface, Classe>();
    pacote.AoSair([] { Container().Remover<Interface>(); });
}

}

/// Bank statements and their reconciliation.
N_PACOTE(ledgermatch)
{
    pacote.Declaracoes();
    Oferecer<IConciliacaoBancariaLctosContabeis, TnConciliacaoBancariaLctosContabeis>(pacote);
    Oferecer<IConciliacaoBancariaLctosContabeisSaldos, TnConciliacaoBancariaLctosContabeisSaldos>(pacote);
    Oferecer<IConciliacaoBancariaLctosBancarios, TnConciliacaoBancariaLctosBancarios>(pacote);
    Oferecer<IConciliacaoBancariaLctosBancariosSaldos, TnConciliacaoBancariaLctosBancariosSaldos>(pacote);
    Oferecer<IConciliacaoBancariaAutomatica, TnConciliacaoBancariaAutomatica>(pacote);
    Oferecer<IConciliacaoBancariaConciliacao, TnConciliacaoBancariaConciliacao>(pacote);
    Oferecer<IConciliacaoBancariaDesconciliar, TnConciliacaoBancariaDesconciliar>(pacote);
    Oferecer<IConciliacaoBancariaGerarLctoContabil, TnConciliacaoBancariaGerarLctoContabil>(pacote);
    Oferecer<IConciliacaoBancariaMarcarRelacionadoFactory, TnCtbConciliacaoBancariaMarcarRelacionadoFactory>(pacote);
    Oferecer<IConciliacaoBancariaGerarLctoContabilAuto, TnConciliacaoBancariaGerarLctoContabilAuto>(pacote);
    Oferecer<IConciliacaoBancariaRelacaoExtratoLctoSqlInsert, TnConciliacaoBancariaRelacaoExtratoLctoSqlInsert>(pacote);
}
