/*
 * Answers what an establishment's dated options say about its municipal tax on services. A
 * question loads the rows up to a day into curDataOpcao, moves its cursor to the row that is meant
 * and reads it through atual, which follows that cursor. PegarConfigOpcao instead takes the row of
 * one exact date from curOpcao. Both ways pass through VerificarRefresh before they load, so one
 * request for a refresh empties both caches.
 */
#include "nUtilISSQN_U.h"
#include "nUtilGetters_U.h"
#include "nUtilMunicipio_U.h"

using namespace nUtilCache_U;

namespace nUtilISSQN_U {

N_CONTROLE(TnUtilISSQN, ControleISSQN)

void TnUtilISSQN::VerificarRefresh()
{
    if (std::exchange(ForcaRefresh, false)) {
        curDataOpcao.LimparChave();
        curOpcao.LimparChave();
    }
}

TnUtilISSQN::TnLista &TnUtilISSQN::CriarListaDataOpcao(TDateTime ate)
{
    VerificarRefresh();
    // The day is part of the key: another `ate` costs a statement, and the list's last row is the
    // latest one up to it.
    curDataOpcao.Carregar(CodigoEmpresa, CodigoEstab, ate.Data());
    return curDataOpcao;
}

const TMapOpcao &TnUtilISSQN::Opcao(TDateTime data)
{
    // The result is the cursor's own row, so read it before another question moves the cursor.
    return CriarListaDataOpcao(data).EmVigor(data, nUtilGetters_U::UltimaOpcao) ? atual : nenhuma;
}

TDateTime TnUtilISSQN::ProcurarDataOpcao(TDateTime data)
{
    return CriarListaDataOpcao(data).EmVigor(data) ? atual.DATAISSQN.AsDateTime() : TDateTime();
}

TDateTime TnUtilISSQN::ProcurarComValores(TDateTime data, const std::function<void(const TMapOpcao &)> &ler)
{
    TnLista &lista = CriarListaDataOpcao(DataFinal);
    if (lista.EmVigor(data)) {
        // A lone row is found even if it is an exit; it then hands over nothing and the caller's
        // variables keep their values.
        if (atual.APURAISSQN.AsBoolean())
            ler(atual);
        return atual.DATAISSQN.AsDateTime();
    }
    // Nothing is in force, so that a row before the date is an exit or has one after it.
    lista.First();
    if (!lista.IsEmpty() && atual.DATAISSQN.AsDateTime() < data.Data())
        ler(nenhuma);
    return {};
}

TDateTime TnUtilISSQN::ProcurarDataOpcao(TDateTime data, int64_t &codigoImposto, int64_t &variacaoImposto)
{
    return ProcurarComValores(data, [&](const TMapOpcao &opcao) {
        codigoImposto = opcao.CODIGOIMPOSTO.AsInteger();
        variacaoImposto = opcao.VARIACAOIMPOSTO.AsInteger();
    });
}

TDateTime TnUtilISSQN::ProcurarDataOpcao(TDateTime data, bool &estimativaFixa, double &valor, int64_t &codigoMoeda)
{
    return ProcurarComValores(data, [&](const TMapOpcao &opcao) {
        estimativaFixa = opcao.REGIMEESTIMAFIXA.AsBoolean();
        // An amount without the fixed estimate doesn't count: 400 in the column still gives 0.
        valor = estimativaFixa ? opcao.VALORREGIMEESTIMAFIXA.AsFloat() : 0;
        codigoMoeda = estimativaFixa ? opcao.CODIGOMOEDA.AsInteger() : 0;
    });
}

TDateTime TnUtilISSQN::PegarDataOpcaoInicial()
{
    return ProcurarAdesao(CriarListaDataOpcao(DataFinal), tabela, DataInicial) ? atual.DATAISSQN.AsDateTime() : TDateTime();
}

TDateTime TnUtilISSQN::PegarDataOpcaoFinal()
{
    return ProcurarSaida(CriarListaDataOpcao(DataFinal), tabela) ? atual.DATAISSQN.AsDateTime() : TDateTime();
}

bool TnUtilISSQN::ControlaRecebimento(TDateTime data)
{
    const int64_t controle = Opcao(data).CONTROLARECEBIMENTO.AsInteger();
    return controle == 1 || controle == 2;
}

bool TnUtilISSQN::DetalharNF(TDateTime data)
{
    if (!ProcurarDataOpcao(data))
        return false;
    // The list ends at `data`, so this is the latest row. On the day of an exit that is the exit,
    // not the adoption just found.
    curDataOpcao.Last();
    return atual.DETALHARNF.AsInteger() == 1;
}

bool TnUtilISSQN::EhExcecaoJoinville(TDateTime data)
{
    constexpr int64_t Joinville = 4209102;
    return ApuracaoEntradaRetida(data) == 2 && GetPeriodoApuracaoISSQN(data) == tpQuinzenal
        && nUtilMunicipio_U::ControleMunicipio().EncontrarMunicipioCodigoRaisEstab(CodigoEmpresa, CodigoEstab) == Joinville;
}

void TnUtilISSQN::PegarConfigOpcao(TDateTime opcao)
{
    // Reset first, so that a missing row or one that doesn't assess the tax leaves no values of
    // the last call.
    ApuraISSQN = false;
    CodigoImposto = VariacaoImposto = 0;
    VerificarRefresh();
    curOpcao.Carregar(CodigoEmpresa, opcao.Data(), CodigoEstab);
    if (const TMapOpcao &linha = curOpcao.PegarMapper<TMapOpcao>(); linha.APURAISSQN.AsBoolean()) {
        ApuraISSQN = true;
        CodigoImposto = linha.CODIGOIMPOSTO.AsInteger();
        VariacaoImposto = linha.VARIACAOIMPOSTO.AsInteger();
    }
}

}
