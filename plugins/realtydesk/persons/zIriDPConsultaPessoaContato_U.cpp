/*
 * Fills a grid with the contacts of one person, in the order of their numbers, narrowed to an
 * interval of kinds if one is given.
 */
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "realtymenuDPGrade_U.h"

namespace zIriDPConsultaPessoaContato_U {

/// The telephones, e-mail addresses and so on of a person, or those of some kinds.
class TnMobDPConsultaPessoaContato : public TnDMPowerParamGrid {
public:
    void Executar() override
    {
        TnDMPowerParamGrid::Executar();
        // Lives until the method returns, so it covers the emptying, the copying and the move to
        // the first row.
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        // The aliases are the names that the grid's fields have.
        const auto contatos =
            ExecutarSQL("select TIPOCONTATO TIPOPESSOACONTATO, VALOR CONTATO, OBS OBSERVACAO from PESSOACONTATO "
                        "where CODIGOPESSOAFIN = :PESSOA"
                            + FilterInterval("TIPOCONTATO", Param("pTipoPessoaContato").AsString(), true) + " order by CODIGOPESSOACONTATO",
                        {Param("pCodigoPessoaFin").AsInteger()});
        CopyDataCDS(*contatos, nClientDataSet);
        nClientDataSet.First();
    }
};

N_CLASSE(TnMobDPConsultaPessoaContato);

}
