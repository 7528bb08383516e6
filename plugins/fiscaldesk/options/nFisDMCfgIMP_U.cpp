#include "nDMClientDataSet.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFisDMCfgIMP_U {

/// An import set: its row "Outros", with the tables by CST below it.
class TnConjuntoImportacao : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        for (const QString &parte : partes)
            CriarDetalhe(ClassName() + parte, ChavePrimaria());
    }

protected:
    TnConjuntoImportacao(QString prefixo, QStringList partes) : prefixo(std::move(prefixo)), partes(std::move(partes)) {}

    /// No foreign key ties them to this row, and the next set would get its number.
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        if (linha.Kind != ukDelete)
            return;
        TFieldsWhere doConjunto;
        for (const QString &chave : SepararNomes(ChavePrimaria()))
            doConjunto.Add(chave, linha.OldValue(chave));
        for (const QString &parte : partes)
            LimpaRegistro(prefixo + parte.toUpper(), doConjunto.Condicao, doConjunto.Valores);
    }

private:
    const QString prefixo;
    const QStringList partes; ///< the endings of the details' classes and tables
};

struct TnFisDMCfgIMPNFE : TnConjuntoImportacao {
    TnFisDMCfgIMPNFE() : TnConjuntoImportacao("CFGIMPNFE", {"ICMS", "IPI", "Despesas", "DespesasCST"}) {}
};
struct TnFisDMCfgIMPCTE : TnConjuntoImportacao {
    TnFisDMCfgIMPCTE() : TnConjuntoImportacao("CFGIMPCTE", {"ICMS"}) {}
};

N_CLASSE(TnFisDMCfgIMPNFE);
N_CLASSE(TnFisDMCfgIMPCTE);

}
