/*
 * Determines the EFD settings of an establishment at the final date. The establishment's own EFD
 * option comes first; only without one do the company's rows in curDados decide. Clearing the key
 * must reach both sources, or one would answer with old rows.
 */
#include "nUtilConfigEFDUnificado_U.h"

using namespace nUtilOpcaoEFD_U;

namespace nUtilConfigEFDUnificado_U {

N_CONTROLE(TnUtilConfigEFDUnificado, ConfigEFDUnificado)

void TnUtilConfigEFDUnificado::LimparChave()
{
    ControleOpcaoEFD().LimparChave();
    curDados.LimparChave();
}

bool TnUtilConfigEFDUnificado::EmpresaSociaOstensiva()
{
    const TNaturezaPJ natureza = IndNatPessoaJurid();
    return natureza == npJuridicaSCP || natureza == npSocCoopPartSCP || natureza == npSCP;
}

TnUtilConfigEFDUnificado::TnConfig TnUtilConfigEFDUnificado::Config()
{
    TnUtilOpcaoEFD &efd = ControleOpcaoEFD();
    // The option object is shared, so its whole key is set before each question.
    efd.CodigoEmpresa = CodigoEmpresa;
    efd.CodigoEstab = CodigoEstab;
    efd.DataOpcao = DataFinal;
    if (efd.EhOptanteEFD())
        return {true, efd.NaturezaPJ(), efd.GetAtividadePrep(), efd.CodigoPlanoRefer()};

    // A company without rows is looked for again, so that its first one counts at once.
    curDados.Carregar(CodigoEmpresa, curDados.Active() && curDados.IsEmpty());
    // Of several rows in force, UltimaOpcao picks the one to use.
    if (const TMapDados *dados = curDados.EmVigor(DataFinal, nUtilGetters_U::UltimaOpcao))
        return {true, TNaturezaPJ(dados->INDNATPJ.AsInteger()), dados->INDATIV.AsInteger(), dados->CODIGOPLANOREFER.AsInteger()};
    return {};
}

}
