#pragma once
#include "nAoGravarTabela.h"
#include "nUtilCache_U.h"

namespace nUtilISSQN_U {

enum TnPeriodoApuracaoISSQN : int { tpInvalido = 0, tpDecendial = 1, tpQuinzenal = 2, tpMensal = 3 };

/// What the cache reads of OPCAOISSQN.
struct TMapOpcao : TnMapa {
    N_CAMPO(DATAISSQN);
    N_CAMPO(APURAISSQN);
    N_CAMPO(CODIGOIMPOSTO);
    N_CAMPO(VARIACAOIMPOSTO);
    N_CAMPO(CODIGOIMPOSTOUNIPROF);
    N_CAMPO(VARIACAOIMPOSTOUNIPROF);
    N_CAMPO(REGIMEESTIMAFIXA);
    N_CAMPO(PERIODOAPUISSQN);
    N_CAMPO(VALORREGIMEESTIMAFIXA);
    N_CAMPO(CODIGOMOEDA);
    N_CAMPO(CODIGOTABCTBFIS);
    N_CAMPO(ALIQISSQN);
    N_CAMPO(CONTROLARECEBIMENTO);
    N_CAMPO(ENTRADARETIDA);
    N_CAMPO(CODIGOIMPOSTOENTRET);
    N_CAMPO(VARIACAOIMPOSTOENTRET);
    N_CAMPO(REGRAQTDEFUNC);
    N_CAMPO(REGRATOTALFOLHAFUNC);
    N_CAMPO(DETALHARNF);
};

/// An establishment's options for the municipal tax on services. Set company and establishment, then ask with a date.
class TnUtilISSQN {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataInicial, DataFinal;
    bool ForcaRefresh = true; ///< the next question reads again
    void Refresh() { ForcaRefresh = true; }

    /// The date of the option in force, or none. On the day of an exit it is still that of the adoption, and the only row up
    /// to the date answers whatever it says.
    TDateTime ProcurarDataOpcao(TDateTime data);
    // The same among the rows up to DataFinal, with values of the option. They become 0 after an exit, and stay as they are
    // where the establishment never opted in.
    TDateTime ProcurarDataOpcao(TDateTime data, int64_t &codigoImposto, int64_t &variacaoImposto);
    TDateTime ProcurarDataOpcao(TDateTime data, bool &estimativaFixa, double &valor, int64_t &codigoMoeda);
    /// The first adoption after DataInicial and up to DataFinal, else the last one before.
    TDateTime PegarDataOpcaoInicial();
    /// The last exit up to DataFinal.
    TDateTime PegarDataOpcaoFinal();

    /// The latest row up to the date decides. While it is false, the getters below answer 0, false and "".
    bool EhOptanteISSQN(TDateTime data) { return Opcao(data).APURAISSQN.AsBoolean(); }
    double GetAliqISSQN(TDateTime data) { return Opcao(data).ALIQISSQN.AsFloat(); }
    int64_t GetCodigoImpostoISSQN(TDateTime data) { return Opcao(data).CODIGOIMPOSTO.AsInteger(); }
    int64_t GetCodigoVariacaoISSQN(TDateTime data) { return Opcao(data).VARIACAOIMPOSTO.AsInteger(); }
    int64_t GetCodigoImpostoUniProf(TDateTime data) { return Opcao(data).CODIGOIMPOSTOUNIPROF.AsInteger(); }
    int64_t GetCodigoVariacaoUniProf(TDateTime data) { return Opcao(data).VARIACAOIMPOSTOUNIPROF.AsInteger(); }
    int64_t CodigoImpostoEntradaRet(TDateTime data) { return Opcao(data).CODIGOIMPOSTOENTRET.AsInteger(); }
    int64_t VariacaoImpostoEntradaRet(TDateTime data) { return Opcao(data).VARIACAOIMPOSTOENTRET.AsInteger(); }
    TnPeriodoApuracaoISSQN GetPeriodoApuracaoISSQN(TDateTime data)
    {
        return TnPeriodoApuracaoISSQN(Opcao(data).PERIODOAPUISSQN.AsInteger());
    }
    /// "1": the tax is a fixed estimate.
    QString GetRegimeEstimaFixa(TDateTime data) { return Opcao(data).REGIMEESTIMAFIXA.AsString(); }
    QString GetRegraQtdeFunc(TDateTime data) { return Opcao(data).REGRAQTDEFUNC.AsString(); }
    QString GetRegraTotalFolhaFunc(TDateTime data) { return Opcao(data).REGRATOTALFOLHAFUNC.AsString(); }
    int64_t GetTabCtbOpcaoEstimativa(TDateTime data) { return Opcao(data).CODIGOTABCTBFIS.AsInteger(); }
    bool ControlaRecebimento(TDateTime data);
    /// 1 for who doesn't opt in.
    int64_t ApuracaoEntradaRetida(TDateTime data) { return EhOptanteISSQN(data) ? Opcao(data).ENTRADARETIDA.AsInteger() : 1; }
    /// Of the latest row up to the date, wherever ProcurarDataOpcao finds an option.
    bool DetalharNF(TDateTime data);
    /// Joinville's own rule for the tax withheld on entries, when it is assessed by the fortnight.
    bool EhExcecaoJoinville(TDateTime data);

    /// Sets the three below from the row of exactly that date; of any establishment while none is set.
    void PegarConfigOpcao(TDateTime opcao);
    bool ApuraISSQN = false;
    int64_t CodigoImposto = 0, VariacaoImposto = 0;

private:
    using TnLista = nUtilCache_U::TnOpcoes<TMapOpcao, int64_t, int64_t, TDateTime>;
    void VerificarRefresh();
    TnLista &CriarListaDataOpcao(TDateTime ate);
    const TMapOpcao &Opcao(TDateTime data);
    /// Hands over the option in force, or a row without values after an exit.
    TDateTime ProcurarComValores(TDateTime data, const std::function<void(const TMapOpcao &)> &ler);

    const nUtilCache_U::TnTabelaOpcao tabela{"ISSQN"};
    TnLista curDataOpcao{tabela, "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAISSQN <= :DATAFINAL"};
    const TMapOpcao &atual = curDataOpcao.PegarMapper<TMapOpcao>();
    const TMapOpcao nenhuma;
    nUtilCache_U::TnDadosChave<int64_t, TDateTime, int64_t> curOpcao{
        tabela.Select(nenhuma, "CODIGOEMPRESA = :EMPRESA and DATAISSQN = :DATAOPCAO and (CODIGOESTAB = :ESTAB or :ESTAB = 0)")};
    TnAoGravarTabela aoGravar{{tabela.Tabela}, [this] { Refresh(); }};
};

TnUtilISSQN &ControleISSQN();
void ControleISSQNDestroy();

}
