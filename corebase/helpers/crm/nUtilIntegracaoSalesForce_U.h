#pragma once
#include "nXMLDocument.h"
#include <QStringList>

class TnDMPowerParam;

namespace nUtilIntegracaoSalesForce_U {

/// A session at the CRM, from its login to its logout. The address is the setting [Enderecos] SalesForce; the user and the
/// enciphered password stand in "login_sales_force.txt". While a file "logar_salesforce" exists beside it, calls are logged.
class TnSalesForce {
public:
    TnSalesForce();
    ~TnSalesForce();
    TnSalesForce(const TnSalesForce &) = delete;
    /// Of the two files; the program's own unless it is set.
    static inline QString Pasta;

    // Both answer the elements of the response: its "records", and a "result" for each identifier.
    std::vector<TXMLNode> Query(const QString &consulta);
    std::vector<TXMLNode> Delete(const QStringList &ids);

    /// Of the last call after the login.
    QString XMLUltimoRequisicao, XMLUltimoRetorno;
    struct {
        QString serverUrl, sessionId;
    } LoginResult;

private:
    TXMLNode Chamar(const QString &operacao, const std::vector<std::pair<QString, QString>> &argumentos);
    void Logar(const QString &nome, QString xml) const;
};

class TnIntegradorSalesForce {
public:
    TnDMPowerParam *Processo = nullptr; ///< shows the progress
    QString CodigoClienteIncl, CodigoRevendaIncl;
    QStringList FErros, FWarnings, FSucessos;

    /// Clients aren't sent to the CRM.
    void Integrar() {}
    /// Of the accounts with one CPF or CNPJ, only the first stays. Ends when a pass has deleted nothing.
    void ExcluirDuplicados();

private:
    TnSalesForce &PegarObjSalesForce();
    QStringList CarregarIdsAccountsDeletarInscrsDuplicadas();
    /// Whether any went.
    bool ExecutarDeleteAccounts(const QStringList &ids);
    std::unique_ptr<TnSalesForce> sessao;
};

}
