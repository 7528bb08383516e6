#pragma once
#include "nCtbDMRateio_U.h"

namespace nCtbServicoAtividade_U {

using nCtbDMRateio_U::TInfoLctoCtb;

struct TLctoAtivDiferenc {
    int64_t CODIGOEMPRESA = 0, CHAVELCTOCTB = 0, CONTACTB = 0, CODIGOATIVDIF = 0;
    int NATURLCTOCTB = 0;
    TDateTime DATALCTOCTB;
    double VALORLCTOATIV = 0;
    int ORIGEMDADO = 0;
};

/// The split of entries over a company's activities. The shares of one company are kept until LimparDados, or until a
/// registry changes them.
struct TServicoAtividade {
    /// Whether the account has shares, or else the nearest synthetic account above it.
    static bool ProcurarClassif(const TInfoLctoCtb &lado);
    /// From this classification upwards, in the company of the last search.
    static bool ProcurarClassif(const QString &classificacao);
    /// The shares that the last search found: CODIGOATIVDIF, PERCENTUAL, DATAINICIAL, DATAFINAL.
    static std::unique_ptr<TnClientDataSet> GetAtividades();

    /// A row for each share that is in force, each rounded on its own: all of them or none.
    static void GerarLancamentosAutomaticos(const TInfoLctoCtb &lado);
    static void InserirAtividade(const TLctoAtivDiferenc &linha);
    static void ExcluirLancamentos(const TInfoLctoCtb &lado);
    /// The side's rows of the activities that have a share, also the typed ones.
    static void ExcluirLancamentosAutomaticos(const TInfoLctoCtb &lado);
    /// Of both sides.
    static void AlterarDataLcto(const TInfoLctoCtb &lado);
    static void LimparDados();
};

}
