#pragma once
#include <QString>

/// Who this installation is at the suite's maker: section "Personalizacao" of the product's settings.
class TnDMPersonalizacao {
public:
    /// The customer's code at the support central; 0 without one.
    int64_t GetPersoCodigo() const;
    /// That of its reseller.
    int64_t GetPersoCodigoRevenda() const;
    /// The office that owns the installation.
    QString GetPersoCnpj() const;
    QString GetPersoRazaoSocial() const;
    /// A workstation of the maker's own support, which talks to the trial addresses of outside services.
    bool EstacaoAtendente() const;
};
inline constexpr TnDMPersonalizacao nDMPersonalizacao;
