/*
 * Answers questions about a field from its definition and its dataset, and finds the open module
 * that owns it.
 */
#include "nCampoNaTela.h"
#include "nDMCampos.h"

const TField *(*ProcurarCampoComFoco)() = nullptr;

TnDMCampos *ModuloDoCampo(const TField &campo)
{
    // The object itself counts, not its content: the field's dataset must be the very one that the
    // module returns from Dados().
    for (TnDM *aberto : DMsAbertos())
        if (auto *modulo = dynamic_cast<TnDMCampos *>(aberto); modulo && &modulo->Dados() == &campo.DataSet())
            return modulo;
    return nullptr;
}

const TField *CampoComFoco() { return ProcurarCampoComFoco ? ProcurarCampoComFoco() : nullptr; }

bool CodigoDado(const TField &campo)
{
    const TnFieldDefinicao &definicao = campo.Definicao;
    const TnClientDataSet &dados = campo.DataSet();
    const bool semLinha = dados.State() == dsBrowse && dados.IsEmpty(); // the first one gets it as it begins
    // With a row present, an empty code gives false; the same field in an empty dataset that is
    // being browsed gives true.
    return definicao.AutoIncrementar && !definicao.CodigoOficial && definicao.NomesValores.empty() && (semLinha || !campo.IsNull());
}

bool TemOQueAbrir(const TField &campo)
{
    const TnFieldDefinicao &definicao = campo.Definicao;
    // A check list box has names too but isn't a list to open; one of the later conditions can
    // still make the answer true.
    const bool lista = !definicao.NomesValores.empty() && definicao.TipoControle != ntcCheckListBox;
    return lista || definicao.TipoControle == ntcComboBox || definicao.TipoControle == ntcActBlob || definicao.OnButtonClick
        || !definicao.LinkLookupDataSetNome.isEmpty() || campo.DataType == ftDate || campo.DataType == ftTimeStamp;
}

void JuntarControles(TField &primeiro, const char *sinal, TField &segundo)
{
    const TnDMCampos *modulo = ModuloDoCampo(primeiro);
    if (!modulo || !modulo->Form())
        return;
    segundo.Definicao.Styles = QString("junto=") + sinal;
    modulo->Form()->AlinharFrame(segundo.FieldName, primeiro.FieldName);
}
