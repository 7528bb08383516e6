#pragma once

class TnDMConvBase;

namespace nUtilConversaoSST_U {

enum TEnumTipoConversao { nConvAgenteCausador = 0, nConvNaturezaLesao = 1 };

/// Fills a code table of occupational safety: CATSITGERADORADOENCA or NATUREZALESAOSST.
///
/// The lists are public tables of eSocial. The installation supplies each as a file of lines "code;description" and names it in
/// section "SST" of its settings, under "AgenteCausador" or "NaturezaLesao".
class TnUtilConversaoSSTBase {
public:
    TnUtilConversaoSSTBase(TEnumTipoConversao tipo, TnDMConvBase &dm) : tipo(tipo), dm(dm) {}

    /// Writes all rows or none. A list that is missing, empty or has a line of another form raises before anything is done.
    void ExecutarConversao();

private:
    const TEnumTipoConversao tipo;
    TnDMConvBase &dm;
};

}
