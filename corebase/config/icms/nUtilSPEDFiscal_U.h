#pragma once
#include "nAoGravarTabela.h"
#include "nUtilGetters_U.h"

namespace nUtilSPEDFiscal_U {

/// What an establishment puts into its SPED fiscal file. It keeps one when it has a row in CFGSPEDFIS, from that row's date on.
class TnUtilSPEDFiscal : public nUtilGetters_U::TnGetters {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataInicial;
    void CarregarDados(bool forcar) { Carregar(cfg, forcar, CodigoEmpresa, CodigoEstab); }

    bool EhOptante() { return Avaliar(); }
    N_GETTER(bool, GerarRegistroC115, .Coluna = "REGC115");
    // The records C180 to C186, of tax substitution.
    N_GETTER(bool, GerarRegistrosC18X, .Coluna = "REGC18X");
    N_GETTER(bool, ImportarRegistrosC18X, .Coluna = "IMPORTARC18X");

    // The registries of records that only this file has, and whether the menu offers one of them.
    static QStringList RetornaLstCadMenuFisEnt() { return Cadastros("Ent", {"C112", "C113", "C114", "C116", "C120"}); }
    static QStringList RetornaLstCadMenuFisSai() { return Cadastros("Sai", {"C112", "C113", "C114", "C116", "C160"}); }
    bool EnabledActionsSPEDFis(const QString & /*action*/) { return EhOptante(); }

private:
    bool Posicionar() override;
    static QStringList Cadastros(const char *lado, QStringList registros);

    nUtilCache_U::TnDadosChave<int64_t, int64_t> cfg{QString("select * from CFGSPEDFIS where ") + nUtilGetters_U::DoEstab};
    TnAoGravarTabela aoGravar{{"CFGSPEDFIS"}, [this] { cfg.LimparChave(); }};
};

TnUtilSPEDFiscal &ControleSPEDFis();
/// The same, with its key set.
TnUtilSPEDFiscal &ControleSPEDFis(int64_t empresa, int64_t estab, TDateTime dataInicial);
void ControleSPEDFisDestroy();

}
