#pragma once
#include <QStringList>

class TnClientDataSet;
class TnFormulario;

namespace nControleFixarField_U {

/// Keeps some fields of a registry's form in sight while the others scroll. For DepoisConfigurar:
///     TnControleFixarField fixos{.Owner = &form, .Parent = &form, .DataSet = &nClientDataSet};
///     fixos.AddField("CodigoEmpresa");
///     fixos.FixarField();
struct TnControleFixarField {
    TnFormulario *Owner = nullptr;
    TnFormulario *Parent = nullptr; ///< the form that has the fields' controls
    TnClientDataSet *DataSet = nullptr;
    QStringList ListFields;

    void SetOwner(TnFormulario &form) { Owner = &form; }
    void SetParent(TnFormulario &form) { Parent = &form; }
    void SetDataSet(TnClientDataSet &dados) { DataSet = &dados; }

    void AddField(const QString &nome);
    void ClearField() { ListFields.clear(); }
    void FixarField() const;
};

}
