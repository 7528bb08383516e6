/*
 * Answers from two tables cached by company: the IFRS options and the periods of the adoption
 * models.
 */
#include "nUtilOpcaoIFRS_U.h"

namespace nUtilOpcaoIFRS_U {

TnUtilOpcaoIFRS &ControleOpcaoIFRS() { return TnSingleton<TnUtilOpcaoIFRS>::GetInstance(); }

const TnClientDataSet &TnUtilOpcaoIFRS::Opcao()
{
    if (opcao.Carregar(CodigoEmpresa))
        modelos.LimparChave();
    // DATAOPCAO() leaves the cursor on the first row, so it is put back at each question.
    opcao.Last();
    return opcao;
}

TDateTime TnUtilOpcaoIFRS::DATAOPCAO()
{
    Opcao();
    opcao.First();
    return opcao["DATAOPCAO"].AsDateTime();
}

TnModeloAdocao TnUtilOpcaoIFRS::GetMODELOADOCAO(TDateTime dataBase)
{
    modelos.Carregar(CodigoEmpresa);
    // Without the time, since an entry at noon on DATAFINAL still belongs to the period.
    const TDateTime dia = dataBase.Data();
    for (modelos.First(); !modelos.Eof(); modelos.Next())
        if (modelos["DATAINICIAL"].AsDateTime() <= dia && dia <= modelos["DATAFINAL"].AsDateTime())
            return TnModeloAdocao(modelos["MODELOADOCAO"].AsInteger());
    return nNenhum;
}

void TnUtilOpcaoIFRS::LimparChave()
{
    opcao.LimparChave();
    modelos.LimparChave();
}

}
