/*
 * Moves a person's records from one code to another, or exports them, through a table copier that
 * starts at PESSOAFINANCEIRO. The copier is built once and kept; Clear sets it to a pair of codes,
 * and Executar and Exportar work on the pair that was set last. After an exchange the data modules
 * that deal with persons are refreshed.
 */
#include "nTrocarCodigoPessoaFinanceiro_U.h"
#include "nDM.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"

namespace nTrocarCodigoPessoaFinanceiro_U {

TnTrocarCodigoPessoaFinanceiro::TnTrocarCodigoPessoaFinanceiro(int64_t origem, int64_t destino, bool semValidar)
{
    Clear(origem, destino, semValidar);
}

void TnTrocarCodigoPessoaFinanceiro::Clear(int64_t origem, int64_t destino, bool semValidar)
{
    // Checked first, so a refused pair leaves the copier as it was.
    if (!semValidar)
        ValidarCodigos(origem, destino);
    if (!copiarTabelas) {
        copiarTabelas.emplace().AddEntityByTable("PESSOAFINANCEIRO");
        DoAlterarEstrutura();
    }
    copiarTabelas->Clear();
    copiarTabelas->SetarValorFiltro("CodigoPessoaFin", origem, destino);
    GerarArquivoEstrutura();
}

void TnTrocarCodigoPessoaFinanceiro::ValidarCodigos(int64_t origem, int64_t destino)
{
    if (origem == destino)
        throw Exception("Códigos de origem e destino devem ser diferentes!");
    if (PegarTemRegistro("PESSOAFINANCEIRO", "CODIGOPESSOAFIN = :CODIGO", {destino}))
        throw Exception("Código de destino já existente. Favor escolher outro código!");
}

void TnTrocarCodigoPessoaFinanceiro::DoAlterarEstrutura()
{
    // Without this relation the copier has no such link from ESCRITORIO to follow. Once is enough,
    // as later calls of Clear reuse the structure.
    if (auto *escritorio = copiarTabelas->ProcurarEntity("ESCRITORIO"))
        std::erase_if(escritorio->Relacoes, [](const TnRelacao &relacao) { return relacao.Restricao == "FKESCRITORIOPESSOAFIN"; });
}

void TnTrocarCodigoPessoaFinanceiro::GerarArquivoEstrutura() const
{
    if (EhUsoInterno() && !ModoTeste())
        GravarArquivo(copiarTabelas->AsDisplayText() + "\r\n\r\n" + copiarTabelas->DisplayCount(),
                      PegarDirTemp() + "TnTrocarCodigoPessoaFinanceiro.txt");
}

void TnTrocarCodigoPessoaFinanceiro::Executar()
{
    copiarTabelas->Executar(false);
    AtualizarConsultas();
}

void TnTrocarCodigoPessoaFinanceiro::Exportar()
{
    // An empty path, as from a cancelled dialog, exports nothing.
    if (const QString pasta = SelecionarDiretorio("Pasta para os dados da pessoa"); !pasta.isEmpty())
        copiarTabelas->ExportarDados(pasta);
}

void TnTrocarCodigoPessoaFinanceiro::AtualizarConsultas()
{
    for (const char *classe : {"TnMobDCPESSOA", "TnFinDCCliente", "TnMobDCPESSOACONTATO", "TnMobDCPESSOAENDERECO", "TnMobDCPESSOACONTABANC",
                               "TnFinDCPessoaFinCliente"})
        AtualizarDM(classe);
}

}
