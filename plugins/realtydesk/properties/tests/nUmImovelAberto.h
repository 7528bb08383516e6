#pragma once
#include "nNoCadastro.h"

/// The form of properties stands on property 1, which is for sale and for rent; 2 is for sale. Persons 2 to 4 have no role yet.
class UmImovelAberto : public NoCadastro {
protected:
    void SetUp() override
    {
        NoCadastro::SetUp();
        AbrirPacotes({"realtycore", "paydesk"});
        CriarImovel(1, 1, 2);
        CriarImovel(1, 2, 0);
        for (const auto &[codigo, nome] : {std::pair{2, "Bia"}, {3, "Caio"}, {4, "Dora"}})
            CriarPessoa(codigo, nome);
        imoveis = &Abrir("TnMobDMIMOVEL");
    }
    TnDMClientDataSet &Aba(const QString &classe) const { return NoCadastro::Aba(*imoveis, classe); }
    static void CriarEmpreendimento(int codigo, bool ret = false)
    {
        Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, CODIGOENDERECO, ADESAORET) values (1, ?, 1, ?)",
                 {codigo, ret ? "1" : "0"});
    }
    static void PorNaEstrutura(int imovel)
    {
        CriarEmpreendimento(9);
        Executar(
            "insert into EMPREENDIMENTOESTRUTURA (CODIGOESCRIT, CODIGOEMPREEND, CODIGOESTRUTURA, CODIGOIMOVEL, COEFICIENTEMQUADRADO) values (1, 9, 1, ?, 0.25)",
            {imovel});
    }

    TnDMClientDataSet *imoveis;
};
