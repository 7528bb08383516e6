/*
 * Keeps one company's import steps in a client dataset that is loaded once, changed in memory and
 * written back as a whole. CodigoEmpresa has to be set first, as IniciarControleEtapas does,
 * because BuscarResultados loads by it. Lookups go through Status, which leaves the cursor on the
 * row it finds, and its callers then read or edit that row.
 */
#include "nFpaImpPortaleSocialEtapa_U.h"
#include "nBlockCommand.h"
#include "nFpaConstSqlImpPortaleSocial_U.h"
#include "nFpaSFuncoes_U.h"
#include "nTransacao.h"
#include "nUtil.h"

using namespace nFpaEtapas;
using namespace nImpPortaleSocialEtapasEnum_U;
using SQL = nFpaConstSqlImpPortaleSocial_U::TnFpaConstSqlImpPortaleSocialEtapa;
using SQLMensagem = nFpaConstSqlImpPortaleSocial_U::TnFpaConstSqlImpPortaleSocialEtapaMensagem;

namespace nFpaImpPortaleSocialEtapa_U {

TnFpaImpPortaleSocialEtapa &ControleImpPortaleSocialEtapa() { return TnSingleton<TnFpaImpPortaleSocialEtapa>::GetInstance(); }
void ControleImpPortaleSocialEtapaDestroy() { TnSingleton<TnFpaImpPortaleSocialEtapa>::ReleaseInstance(); }

TnClientDataSet &TnFpaImpPortaleSocialEtapa::BuscarResultados()
{
    // An empty optional differs from any number, so the first call loads even for company 0. The
    // mark is cleared before the load and set after it, so a load that raises is tried again at
    // the next call.
    if (carregada != CodigoEmpresa) {
        carregada.reset();
        CarregarSQL(cursor, SQL::GetSqlPegarEtapasConfig(), {CodigoEmpresa});
        carregada = CodigoEmpresa;
    }
    return *cursor;
}

void TnFpaImpPortaleSocialEtapa::IniciarControleEtapas(int64_t codigoEmpresa, const QString &etapas)
{
    CodigoEmpresa = codigoEmpresa;
    TnClientDataSet &linhas = BuscarResultados();
    if (TipoExecucao != tEtapasPendentes) // else what the last run lacked joins what is there
        LimparCDS(linhas);
    // Loading the site is queued whatever the list says. Locate keeps a stored step from being
    // added twice, and a new one is numbered after the rows there: with two rows it gets SEQ 3.
    for (int etapa = esesValidacoesIniciais; etapa <= esesValidacoesFinais; ++etapa)
        if ((etapa == esesCarregarSite || nFpaSFuncoes_U::BitLigado(etapas, etapa)) && !linhas.Locate("CODIGOETAPA", etapa))
            linhas.AppendRecord({CodigoEmpresa, linhas.RecordCount() + 1, etapa, tNaoProcessado, Now(), ""});
}

std::optional<int64_t> TnFpaImpPortaleSocialEtapa::Status(TnEtapa etapa)
{
    if (!BuscarResultados().Locate("CODIGOETAPA", etapa))
        return {};
    return (*cursor)["STATUS"].AsInteger();
}

bool TnFpaImpPortaleSocialEtapa::PodeIrProximaEtapa(TnEtapa etapa)
{
    const std::optional<int64_t> status = Status(etapa);
    // A step that the run lacks has an empty status, which differs from both values, so the answer
    // for it is true.
    return TipoExecucao == tTodasEtapas || (status != tAdvertencia && status != tSucesso);
}

int TnFpaImpPortaleSocialEtapa::PegarSeqEtapa(TnEtapa etapa) { return Status(etapa) ? int((*cursor)["SEQ"].AsInteger()) : 0; }

void TnFpaImpPortaleSocialEtapa::AtualizarStatusEtapa(TnEtapa etapa, TnStatus status, const QString &mensagem)
{
    // value_or makes a missing step look unchanged, so it is left alone. Past this line the cursor
    // is on the step's row.
    if (Status(etapa).value_or(status) == status || !PodeIrProximaEtapa(etapa))
        return;
    TnClientDataSet &linha = *cursor;
    TnEdicao edicao(linha);
    linha["STATUS"] = status;
    linha["DATAHORA"] = Now();
    // Messages pile up behind a bar: the first, "X", is stored as "|X", and GravarControleEtapas
    // splits them again.
    linha["MENSAGEM"] = linha["MENSAGEM"].AsString() + u'|' + mensagem;
    edicao.Post();
}

void TnFpaImpPortaleSocialEtapa::AtualizarStatusEtapaSemRestricoes(TnEtapa etapa, TnStatus status)
{
    if (const std::optional<int64_t> atual = Status(etapa); atual != tAdvertencia && atual != tErro)
        AtualizarStatusEtapa(etapa, status, {});
}

void TnFpaImpPortaleSocialEtapa::GravarControleEtapas()
{
    TConvBlockCommand bloco;
    const auto incluir = [&](const QString &modelo, const VariantList &valores) {
        // Each placeholder of the model becomes a "?", so the values go as parameters and not as
        // text of the statement.
        bloco.Add(Format(modelo, VariantList(valores.size(), "?")), valores);
    };
    incluir(SQL::GetSqlDeletarEtapasConfig(), {CodigoEmpresa});
    incluir(SQLMensagem::GetSqlDeleteMensagens(), {CodigoEmpresa});
    TnClientDataSet &linhas = BuscarResultados();
    linhas.EmTodas([&] {
        const Variant seq = linhas["SEQ"].AsVariant(), etapa = linhas["CODIGOETAPA"].AsVariant();
        incluir(SQL::GetSqlInserirEtapaConfig(), {CodigoEmpresa, seq, etapa, linhas["STATUS"].AsVariant(), linhas["DATAHORA"].AsVariant()});
        // The numbering of messages starts again at 1 for each step.
        for (int numero = 0; const QString &mensagem : SepararMensagens(linhas["MENSAGEM"].AsString()))
            incluir(SQLMensagem::GetSqlInserirMensagens(), {CodigoEmpresa, seq, ++numero, etapa, mensagem});
    });
    // Deletions and insertions run in one transaction, in the order they were added, so that the
    // old rows go before the new ones come.
    bloco.ExecutarComTransacao();
}

}
