#pragma once
#include "nUtilCache_U.h"

namespace nUtilSPEDFisReg0_U {

/// The texts that the documents of a SPED Fiscal file refer to: complementary information (register 0450) and observations
/// (0460). Each code of a company is kept once; new ones wait for GravarDadosDB.
class TnControleSpedFISReg0 {
public:
    TnControleSpedFISReg0();

    int64_t CodigoEmpresa = -1;

    // The first six characters of a code count.
    void InserirSpedFis0450(const QString &codigo, const QString &texto) { Inserir(informacoes, codigo, texto); }
    void InserirSpedFis0460(const QString &codigo, const QString &texto) { Inserir(observacoes, codigo, texto); }

    // With the register's number, "0450" or "0460".
    int TotalRegGravar(const QString &registro) { return Registro(registro).ChangeCount(); }
    /// Writes all waiting texts of the register, of whatever company. After a refusal all of them wait on.
    void GravarDadosDB(const QString &registro);

private:
    void Inserir(nUtilCache_U::TnRegistros &registro, const QString &codigo, const QString &texto);
    nUtilCache_U::TnRegistros &Registro(const QString &numero) { return numero == "0450" ? informacoes : observacoes; }

    nUtilCache_U::TnRegistros informacoes{"SPEDFIS0450"}, observacoes{"SPEDFIS0460"};
};

TnControleSpedFISReg0 &ControleSpedFisReg0();

}
