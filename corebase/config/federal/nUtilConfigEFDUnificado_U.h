#pragma once
#include "nUtilOpcaoEFD_U.h"

namespace nUtilConfigEFDUnificado_U {

/// Whether a company keeps the books of PIS and COFINS at a date in any way: by its EFD option, else by OPCAOSPEDPISCOFINS.
/// Every question sets the key of ControleOpcaoEFD.
class TnUtilConfigEFDUnificado {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataFinal;
    /// Of ControleOpcaoEFD too.
    void LimparChave();

    bool PossuiConfigEFD() { return Config().Possui; }
    nUtilOpcaoEFD_U::TNaturezaPJ IndNatPessoaJurid() { return Config().Natureza; }
    int64_t IndAtivPrepond() { return Config().Atividade; }
    int64_t CodigoPlanoRefer() { return Config().PlanoRefer; }
    bool EmpresaSociaOstensiva();

    // The registries that the fiscal menu offers to such companies.
    static QStringList RetornaLstCadMenuFisEnt() { return {"TnFisDMLctoFisEntSpedA120"}; }
    static QStringList RetornaLstCadMenuFisSai() { return {}; }

private:
    struct TnConfig {
        bool Possui = false;
        nUtilOpcaoEFD_U::TNaturezaPJ Natureza = nUtilOpcaoEFD_U::npJuridica;
        int64_t Atividade = 9, PlanoRefer = 0;
    };
    struct TMapDados : TnMapa {
        N_CAMPO(DATASPEDPISCOFINS);
        N_CAMPO(INDNATPJ);
        N_CAMPO(INDATIV);
        N_CAMPO(CODIGOPLANOREFER);
    };
    TnConfig Config();

    nUtilCache_U::TnOpcoes<TMapDados, int64_t> curDados{{"OPCAOSPEDPISCOFINS", "DATASPEDPISCOFINS", ""}, nUtilGetters_U::DaEmpresa};
};

TnUtilConfigEFDUnificado &ConfigEFDUnificado();
void ConfigEFDUnificadoDestroy();

}
