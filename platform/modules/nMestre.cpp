#include "nMestre.h"
#include "nDMClientDataSet.h"

bool GravarMestre(const TnDMClientDataSet &detalhe)
{
    TnDMClientDataSet *mestre = detalhe.DmMaster();
    if (!mestre || !mestre->Form())
        return true;
    if (mestre->nClientDataSet.IsEmpty())
        mestre->nClientDataSet.Edit(); // begins the row to which the new one will belong
    return mestre->Form()->Gravar();
}
