#pragma once
#include "nUtilGetters_U.h"
#include <span>

// The ICMS options of an establishment. Each state has its table OPCAOICMS<UF> and, in states/, its cache: the columns with
// what they answer while the establishment doesn't opt in. Set the whole key, then ask:
//
//     auto &icms = ControleICMSPR();
//     icms.CodigoEmpresa = empresa;
//     icms.CodigoEstab = estab;
//     icms.DataOpcao = data;
//     if (icms.EhOptanteICMSPR())
//         regime = icms.RegimeApuracao();
//
// The rows of an establishment are read once; LimparChave() has them read again.
namespace nUtilICMS_U {

/// What all states share, for callers that go by the establishment's state.
class TnUtilICMS : public nUtilGetters_U::TnGettersOpcao<int64_t, int64_t> {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    /// DataOpcao or DataFinal, whichever the state calls it.
    TDateTime &DataReferencia() { return referencia; }

    bool EhOptante() { return Avaliar(); }
    QString GetSqlOpcao() const { return opcoes.CommandText; }
    void VerificarCarregarDados() { Carregar(opcoes, Reler(), CodigoEmpresa, CodigoEstab); }
    void CarregarDadosOpcao() { Carregar(opcoes, true, CodigoEmpresa, CodigoEstab); }

protected:
    TnUtilICMS(const char *sigla, nUtilCache_U::TnRegraOpcao::TnSaida saida);
    /// Whether the rows are read again although the establishment is the same.
    virtual bool Reler() { return false; }

private:
    bool Posicionar() override;
    TDateTime referencia;
};

/// Asked with DataOpcao. On the day of its exit the establishment still opts in.
class TnUtilICMSAteSaida : public TnUtilICMS {
public:
    TDateTime &DataOpcao = DataReferencia();

protected:
    explicit TnUtilICMSAteSaida(const char *sigla) : TnUtilICMS(sigla, nUtilCache_U::TnRegraOpcao::DiaSeguinte) {}
};

/// The same for states that check fiscal operations. An establishment without any row is looked for at every question, so that
/// its first option counts as soon as it is registered.
class TnUtilICMSOperacoes : public TnUtilICMSAteSaida {
public:
    int64_t CodigoOperacaoFis = 0;
    /// Whether the establishment may use CodigoOperacaoFis.
    virtual bool ValidarCodigoOperacaoFis() { return true; }
    void LimparChaveOld() { LimparChave(); }

protected:
    using TnUtilICMSAteSaida::TnUtilICMSAteSaida;
    /// Takes the key and loads at once.
    void Abrir(int64_t empresa, int64_t estab, TDateTime data);
    bool Reler() override { return opcoes.Active() && opcoes.IsEmpty(); }
    bool OperacaoEntre(int64_t de, int64_t ate) const { return CodigoOperacaoFis >= de && CodigoOperacaoFis <= ate; }
};

/// Asked with DataFinal. An exit counts from its own day.
class TnUtilICMSDataFinal : public TnUtilICMS {
public:
    TDateTime &DataFinal = DataReferencia();

protected:
    explicit TnUtilICMSDataFinal(const char *sigla) : TnUtilICMS(sigla, nUtilCache_U::TnRegraOpcao::NoDia) {}
};

struct TnEstadoICMS {
    const char *Sigla; ///< "Outros" stands for the states without a table of their own
    const char *Nome;
    TnUtilICMS &(*Controle)();
};
/// Every state that has a cache.
std::span<const TnEstadoICMS> EstadosICMS();

}
