/*
 * Gathers field names without repeats and hands them to the form as its fixed fields.
 */
#include "nControleFixarField_U.h"
#include "nClientDataSet.h"
#include "nExcecoes.h"
#include "nFormulario.h"

namespace nControleFixarField_U {

void TnControleFixarField::AddField(const QString &nome)
{
    if (!ListFields.contains(nome.toUpper()))
        ListFields << nome.toUpper();
}

void TnControleFixarField::FixarField() const
{
    if (const char *falta = !Owner ? "Owner" : !Parent ? "Parent" : !DataSet ? "DataSet" : nullptr)
        throw Exception(QString("É ncessário informar o TnControleFixarField.%1!").arg(falta));
    for (const QString &nome : ListFields)
        DataSet->FieldByName(nome); // raises for one that isn't there
    // Reached only when every name exists, so a wrong one leaves the form's previous list in
    // place.
    Parent->Fixos = ListFields;
}

}
