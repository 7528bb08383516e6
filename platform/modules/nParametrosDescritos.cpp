/*
 * Turns the parameters into lines of caption and value, in their own order, skipping those that
 * are hidden, blank, secret, blobs or without effect.
 */
#include "nParametrosDescritos.h"
#include "nDMPowerParam.h"

QStringList DescreverParametros(const TnpqPowerParam &parametros, const TField *semEste)
{
    QStringList ditos;
    for (int i = 0; i < parametros.GetCount(); ++i) {
        const TField &campo = parametros.GetParams(i).Campo;
        const TnFieldDefinicao &definicao = campo.Definicao;
        const QString texto = campo.Text();
        const bool semEfeito = !definicao.Enabled && !definicao.ExpressaoEnabled.isEmpty(); // another choice rules it out
        if (semEfeito || &campo == semEste || !campo.Visible || !definicao.Visible || campo.DataType == ftBlob
            || !definicao.PasswordChar.isEmpty() || texto.isEmpty())
            continue;
        // A single key from a lookup is followed by the name found for it, as in "Banco: 12 -
        // Central"; a multiple selection has no one name to show.
        const bool temNome = !definicao.LinkLookupDataSetNome.isEmpty() && !definicao.LinkLookupMultiSelecao;
        const QString nome = temNome ? TnLinkCampo(campo).Texto() : QString();
        ditos << campo.Caption().trimmed() + ": " + texto + (nome.isEmpty() ? "" : " - " + nome);
    }
    return ditos;
}
