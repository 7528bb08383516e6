#pragma once
#include "nFisDMOpcaoBase_U.h"

namespace nFisDMOpcao_U {

/// A registry of tax options as its declaration names its columns: DATA<tax>, the last of the key, with APURA<tax>; the taxes
/// CODIGOIMPOSTO… with VARIACAOIMPOSTO… (or CODIMPOSTO… with VARIMPOSTO…); and the formulas REGRA….
class TnFisDMOpcao : public nFisDMOpcaoBase_U::TnFisDMOpcaoBase {
public:
    QString GetCampoDataOpcao() const override { return ChavePrimaria().section(';', -1); }
    QString GetCampoApura() const override { return "APURA" + GetCampoDataOpcao().mid(4); }
    QString GetValorImposto() const override;
    /// The details of an option have no such column.
    bool ApuraOpcao() const override { return !nClientDataSet.FindField(GetCampoApura()) || TnFisDMOpcaoBase::ApuraOpcao(); }
    void DataModuleCreate() override;
    void ValidarDado() override;

private:
    void ExigirUmRegime() const;
    void ParaCadaImposto(const std::function<void(TField &codigo, TField &variacao)> &acao) const;
};

}
