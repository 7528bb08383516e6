#pragma once
#include "nDMPowerParam.h"

/// A property leaves the portfolio, or comes back. A row of its history and IMOVEL.BAIXADO are written together or not at all.
namespace zIriDPBaixaImovel_U {

class TnDPSituacaoImovel : public TnDMPowerParam {
public:
    void DataModuleCreate() override;

protected:
    VariantList Chave() const { return {Param("pCodigoEscrit").AsInteger(), Param("pCodigoImovel").AsInteger()}; }
    /// Nothing when there is no such property. In a transaction, other stations wait until it ends.
    std::optional<bool> Baixado() const;
    /// Raises what the registry of the history refuses.
    void Registrar(bool baixado, const QString &cadastro, const std::map<QString, Variant> &valores) const;
    QString Sucesso(const QString &operacao) const;
};

/// It never raises for a refusal: other code reads the outcome from its last message.
class TnMobDPBaixaImovel : public TnDPSituacaoImovel {
public:
    void npqPowerParamParamChange(TnpqParamItem param) override;
    void Executar() override;

private:
    /// Why it can't be written off; empty when it can.
    QString ValidaDados() const;
};

class TnMobDPReativarImovel : public TnDPSituacaoImovel {
public:
    void ValidarDado() override;
    void Executar() override;

private:
    void ExigirBaixado() const;
};

}
