#pragma once
#include "nDMClientDataSet.h"

namespace nDMClientDataSetBasePesqVykWeb_U {

/// Base of lists whose rows are linked to the companies that use them. On the web their statement joins the table of these
/// links as TZ, so that a condition can name the company.
class TnDMClientDataSetBasePesqVykWeb : public TnDMClientDataSet {
public:
    QString PegarVerificaSelecao() const override { return {}; }
    void PrepararSQL() override;
    virtual QString MontarNomeTabelaVinculadaComEmpresa(const QString &tabela) const { return tabela + "EMPRESA"; }
};

}
