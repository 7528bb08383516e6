/*
 * Refuses a share above 100%, alone or together with the same person's other accounts for the
 * property.
 */
#include "realtymenuDMIMOVELPESSOAREPASSE_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace realtymenuDMIMOVELPESSOAREPASSE_U {

void TnMOBDMIMOVELPESSOAREPASSE::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    const TField &porcentagem = Campo("PORCENTAGEM");
    if (porcentagem.AsFloat() > 100)
        throw EnField(porcentagem, "Porcentagem excede 100%. Verifique!");
    // The row's own account is left out, or its stored share would count beside the new one.
    const Variant outras =
        PegarValorCampo("IMOVELPESSOAREPASSE", "sum(PORCENTAGEM)",
                        "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and CODIGOPESSOAFIN = :PESSOA and CODIGOCONTABANC <> :CONTA",
                        {Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOIMOVEL").AsInteger(), Campo("CODIGOPESSOAFIN").AsInteger(),
                         Campo("CODIGOCONTABANC").AsInteger()});
    constexpr int64_t Escala = 1'000'000;
    // Whole millionths compare exactly: 66.6 and 33.4 make 100,000,000, which passes.
    if (Round(outras.AsFloat() * Escala) + Round(porcentagem.AsFloat() * Escala) > 100 * Escala)
        throw EnField(porcentagem, "A soma das porcentagens excede 100%. Verifique!");
}

N_CLASSE(TnMOBDMIMOVELPESSOAREPASSE);

}
