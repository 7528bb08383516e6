#pragma once
#include "nDMClientDataSet.h"

/// Over the users, who in the maker's support and service-order modules also belong to a client and a reseller.
class TnZovDMComUsuarios : public TnDMClientDataSet {
public:
    void PrepararSQL() override;

protected:
    /// Those above are the clients' own users.
    static constexpr int UltimoAtendente = 10000;
    static bool NoSuporte();
    /// Only the maker's own database has the column.
    static bool TemRevendas();

    /// Further columns of USUARIO, for DataModuleCreate. One that the database doesn't have is left out.
    void Acrescentar(const std::vector<TnDeclaracao::TnCampoDeclarado> &campos);
    static TnDeclaracao::TnCampoDeclarado Codigo(const char *coluna, const char *chave = nullptr);

private:
    QString ComAcrescentadas(QString sql) const;
    QString acrescentadas;
};
