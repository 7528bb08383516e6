#include "nFpaCalcAutoEtapaEmp_U.h"
#include "nBlockCommand.h"
#include "nCalcAutoFolha.h"
#include "nFpaConstSqlAutomatizacao_U.h"
#include "nFpaSFuncoes_U.h"
#include "nTransacao.h"
#include "nUtil.h"

using namespace nFpaEtapas;
using namespace nPassoCalcAutoEnum_U;
using SQL = nFpaConstSqlAutomatizacao_U::TnFpaConstSqlAutoEtapaEmp;
using SQLMensagem = nFpaConstSqlAutomatizacao_U::TnFpaConstSqlCalcAutoEtapaMensagem;

namespace nFpaCalcAutoEtapaEmp_U {
namespace {

const QString Chave = "CODIGOCONFIG;CODIGOEMPRESA;SEQ";

bool Processada(int status) { return status == secAdvertencia || status == secSucesso; }

int Ler(const std::map<int, int> &valores, int chave, int padrao) { return valores.contains(chave) ? valores.at(chave) : padrao; }

/// Nothing is known of a company without settings: it gets every step.
bool Precisa(TnClientDataSet &opcoes, int64_t empresa, int etapa)
{
    if (!opcoes.FindKey({empresa}))
        return true;
    return etapa == ecaContabilizacao ? opcoes["CONTABILIZA"].AsInteger() == 1 : etapa != ecaPIS || opcoes["PERCPIS"].AsFloat() > 0;
}

}

TnFpaCalcAutoEtapaEmp &ControleCalcAutoEtapaEmp() { return TnSingleton<TnFpaCalcAutoEtapaEmp>::GetInstance(); }
void ControleCalcAutoEtapaEmpDestroy() { TnSingleton<TnFpaCalcAutoEtapaEmp>::ReleaseInstance(); }

TnClientDataSet &TnFpaCalcAutoEtapaEmp::BuscarResultados()
{
    if (carregada != CodigoConfig) {
        carregada.reset();
        CarregarSQL(cursor, SQL::GetSqlPegarEtapasConfig(), {CodigoConfig}).SetIndexFieldNames(Chave);
        carregada = CodigoConfig;
    }
    return *cursor;
}

void TnFpaCalcAutoEtapaEmp::IniciarControleEtapas(TnClientDataSet &empresas, const QString &etapas)
{
    if (!EhCalcAutoFolha())
        return;
    TnClientDataSet &linhas = BuscarResultados();
    if (TipoExecucao != tEtapasPendentes) // else what came later joins what is there
        LimparCDS(linhas);
    const auto opcoes = ExecutarSQL(SQL::GetSqlPegarCFGEmpresaFpa(), {CodigoConfig});
    for (const auto &[etapa, nome] : TnEnumTipo<TnEtapaCalcAuto>::Itens())
        if (etapa != ecaNenhuma && nFpaSFuncoes_U::BitLigado(etapas, etapa))
            for (const Variant &empresa : GetFieldRecordValues(empresas, "CODIGOEMPRESA"))
                if (Precisa(*opcoes, empresa.AsInteger(), etapa) && !linhas.FindKey({CodigoConfig, empresa, etapa}))
                    linhas.AppendRecord({CodigoConfig, empresa, etapa, nome, secNaFila, Now(), ""});
}

int TnFpaCalcAutoEtapaEmp::PegarSeqPrecedencia(int etapa)
{
    static const std::map<int, int> anteriores{{ecaCalculo, ecaPeriodo},
                                               {ecaProvisoes, ecaPeriodo},
                                               {ecaGPS, ecaCalculo},
                                               {ecaIRRF, ecaCalculo},
                                               {ecaPIS, ecaCalculo},
                                               {ecaSindical, ecaCalculo},
                                               {ecaHolerite, ecaCalculo},
                                               {ecaContabilizacao, ecaCalculo},
                                               {ecaExportacaoSalarios, ecaCalculo},
                                               {ecaSefip, ecaGPS},
                                               {ecaGuiaGPS, ecaGPS},
                                               {ecaRelatorioGPS, ecaGPS},
                                               {ecaGuiaIRRF, ecaIRRF},
                                               {ecaGuiaSindical, ecaSindical},
                                               {ecaRelatorioSefip, ecaSefip}};
    return Ler(anteriores, etapa, ecaNenhuma);
}

std::map<int, int> TnFpaCalcAutoEtapaEmp::StatusDaEmpresa(int64_t codigoEmpresa)
{
    TnClientDataSet busca; // somebody may be walking the rows
    busca.CloneCursor(BuscarResultados());
    busca.SetIndexFieldNames(Chave);
    busca.SetRange({CodigoConfig, codigoEmpresa});
    std::map<int, int> status;
    busca.ForEach([&] { status[int(busca["SEQ"].AsInteger())] = int(busca["STATUS"].AsInteger()); });
    return status;
}

int TnFpaCalcAutoEtapaEmp::PegarStatusEtapa(int64_t codigoEmpresa, int etapa)
{
    return Ler(StatusDaEmpresa(codigoEmpresa), etapa, secNaFila);
}

bool TnFpaCalcAutoEtapaEmp::PodeIrProximaEtapaCalcAuto(int64_t codigoEmpresa, int etapa)
{
    if (!EhCalcAutoFolha())
        return true;
    const std::map<int, int> status = StatusDaEmpresa(codigoEmpresa);
    if (!status.contains(etapa) || etapa == status.begin()->first)
        return true;
    if (!Processada(Ler(status, PegarSeqPrecedencia(etapa), secSucesso)))
        return false;
    // One SEFIP file holds all companies: those that are done go into it again.
    return TipoExecucao == tTodasEtapas || etapa == ecaSefip || !Processada(status.at(etapa));
}

void TnFpaCalcAutoEtapaEmp::EditarStatusCursor(int status, const QString &mensagem)
{
    TnClientDataSet &linha = *cursor;
    if (linha["STATUS"].AsInteger() != status
        && !PodeIrProximaEtapaCalcAuto(linha["CODIGOEMPRESA"].AsInteger(), int(linha["SEQ"].AsInteger())))
        return;
    TnEdicao edicao(linha);
    linha["STATUS"] = status;
    linha["DATAHORA"] = Now();
    linha["MENSAGEM"] = linha["MENSAGEM"].AsString() + u'|' + mensagem;
    edicao.Post();
}

void TnFpaCalcAutoEtapaEmp::AtualizarStatusEtapaConfig(int64_t codigoEmpresa, int etapa, int status, const QString &mensagem)
{
    if (EhCalcAutoFolha() && BuscarResultados().FindKey({CodigoConfig, codigoEmpresa, etapa}))
        EditarStatusCursor(status, mensagem);
}

void TnFpaCalcAutoEtapaEmp::AtualizarTodas(int etapa, int status, const QString &mensagem, std::initializer_list<int> exceto)
{
    if (!EhCalcAutoFolha())
        return;
    TnClientDataSet &linhas = BuscarResultados();
    for (linhas.First(); !linhas.Eof(); linhas.Next())
        if (linhas["SEQ"].AsInteger() == etapa && !std::ranges::count(exceto, linhas["STATUS"].AsInteger()))
            EditarStatusCursor(status, mensagem);
}

void TnFpaCalcAutoEtapaEmp::AtualizarStatusEtapaConfigTodasEmp(int etapa, int status, const QString &mensagem)
{
    AtualizarTodas(etapa, status, mensagem, {status});
}

void TnFpaCalcAutoEtapaEmp::AtualizarStatusEtapaConfigEmpresasSemRestricoes(int etapa, int status)
{
    AtualizarTodas(etapa, status, {}, {status, secAdvertencia, secErro});
}

void TnFpaCalcAutoEtapaEmp::FinalizarControleEtapas()
{
    if (!EhCalcAutoFolha())
        return;
    TConvBlockCommand bloco;
    bloco.Add(Format(SQL::GetSqlDeletarEtapasConfig(), {CodigoConfig}));
    bloco.Add(Format(SQLMensagem::GetSqlDeleteMensagens(), {CodigoConfig}));
    TnClientDataSet &linhas = BuscarResultados();
    linhas.EmTodas([&] {
        const Variant empresa = linhas["CODIGOEMPRESA"].AsVariant(), etapa = linhas["SEQ"].AsVariant();
        bloco.Add(Format(SQL::GetSqlInserirEtapaConfig(), {CodigoConfig, empresa, etapa, "?", "?", "?"}),
                  {linhas["ETAPA"].AsVariant(), linhas["STATUS"].AsVariant(), linhas["DATAHORA"].AsVariant()});
        for (int numero = 0; const QString &mensagem : SepararMensagens(linhas["MENSAGEM"].AsString()))
            bloco.Add(Format(SQLMensagem::GetSqlInserirMensagens(), {CodigoConfig, empresa, etapa, ++numero, "?"}), {mensagem});
    });
    bloco.ExecutarComTransacao();
}

}
