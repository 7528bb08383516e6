/*
 * Puts a button for EditarMascara on the municipality's mask and checks the name of its file; a
 * second class hides the state's name in its form.
 */
#include "realtymenuDMMUNICIPIO_U.h"
#include "nExcecoes.h"
#include "nMascaraDlg.h"
#include <QFileInfo>

namespace realtymenuDMMUNICIPIO_U {

void TnMobDMMUNICIPIO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PegarDefinicao("MASCINSCRMUNIC").OnButtonClick = EditarMascara;
}

void TnMobDMMUNICIPIO::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    const TField &arquivo = Campo("NOMEARQUIVOBLOB");
    // A blank name passes. The part after the last dot decides, so "lista.TXT" passes and
    // "lista.txt.zip" throws.
    if (!arquivo.AsString().trimmed().isEmpty() && QFileInfo(arquivo.AsString()).suffix().compare(u"txt", Qt::CaseInsensitive) != 0)
        throw EnField(arquivo, "O arquivo do cadastro de imóveis deve ter obrigatoriamente a extensão \".txt\"");
}

void TnMobDCMUNICIPIO::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    EdVisibleField("NOMEESTADO", false); // its abbreviation says enough
}

N_CLASSE(TnMobDMMUNICIPIO);
N_CLASSE(TnMobDCMUNICIPIO);

}
