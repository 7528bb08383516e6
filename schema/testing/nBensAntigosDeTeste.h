#pragma once
#include "nBensDeTeste.h"

/// The same company still has assets in the old tables.
template <class Base> class BensAntigosSobre : public BensSobre<Base> {
protected:
    void SetUp() override
    {
        BensSobre<Base>::SetUp();
        Base::Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {100, "1", 2, "Máquinas"});
        Base::Linha("PATRIMONIOOBJ", "CODIGOPATRIMONIOOBJ, DESCRPATRIMONIO", {1, "Prensa"});
    }

    /// Ten units for 1,000.00 on account 100 of establishment 1, at 10 % a year, but for the columns that are given.
    static void Antigo(int codigo, std::map<QString, Variant> colunas = {})
    {
        colunas.insert({{"CODIGOPATRIMONIOOBJCTB", codigo}, {"CODIGOPATRIMONIOOBJ", 1}, {"CODIGOESTAB", 1}, {"CONTACTB", 100}, {"NUMEROITEM", codigo},
                        {"QUANTIDADE", 10}, {"VALORPATRIMONIO", 1000}, {"DATALCTOPAT", BensSobre<Base>::Compra}, {"PERCENTENCARGO", 10}});
        QStringList nomes;
        VariantList valores;
        for (const auto &[nome, valor] : colunas) {
            nomes << nome;
            valores.push_back(valor);
        }
        Base::Linha("PATRIMONIOOBJCTB", nomes.join(", "), valores);
    }
};
