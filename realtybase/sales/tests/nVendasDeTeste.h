#pragma once
#include "../../financial/tests/nTitulosDeTeste.h"

/// Sale 1 of 2 January 2025: property 1 goes from Ana (7) and Beto (8) to Caio (9), who also pays the commission.
class Vendas : public Titulos {
protected:
    // The numbers run without a gap from 51 to 56, which the loop in SetUp counts on. The settings
    // row there writes them as literals: 54 is Comissao and 55 is Outras.
    enum { Cliente = 51, Dono, Corretor, Comissao, Outras, Cheques };

    void SetUp() override
    {
        Titulos::SetUp();
        CriarPessoa(8, "Beto");
        CriarPessoa(9, "Caio");
        for (int conta = Cliente; conta <= Cheques; ++conta)
            InsertRegistro("FPRCONTA", "CODIGOCONTA, TIPOCONTA, CLASSIFCONTA, NATURSALDO, MODALIDADECONTA",
                           {conta, 2, QString("5.%1").arg(conta), -1, conta == Cheques ? 3 : 0});
        Executar("insert into FPRCFGVENDA (CODIGOESCRIT, CONTARECEBCRED, CONTAJUROPARCCRED, CONTAMULTAPARCCRED, CONTAACRESCCONTRPARCCRED, "
                 "CONTADESCONTOREPDEB, CONTATARIFACRED, CONTAJURODEB, COMPLHISTRECEBPARCCRED) "
                 "values (1, 54, 33, 32, 55, 55, 32, 33, '[COMPLIMOVEL] de [PESSOAPAGAMENTO] [PESSOAPAGAMENTO]')");
        Vender(1);
    }

    static void Vender(int venda)
    {
        // The property bears the number of the sale, so the row of VENDAIMOVEL can bind :V for
        // both.
        CriarImovel(1, venda, 0);
        // There is no condition, so the properties of sales made earlier get the text again.
        Executar("update IMOVEL set COMPLEMENTO = 'Ap 1'");
        InsertRegistro("VENDA", "CODIGOESCRIT, CODIGOVENDA, DATAVENDA, VALORTOTALVENDA, VALORTOTALCOMISSAO",
                       {1, venda, Em(2, 1), 1000, 400});
        Executar("insert into VENDAIMOVEL values (1, :V, :V, 1000)", {venda});
        Executar("insert into VENDAVENDEDOR values (1, :V, 7, '1', 50)", {venda});
        Executar("insert into VENDAVENDEDOR values (1, :V, 8, '0', 50)", {venda});
        Executar("insert into VENDAPARCELARECEBERCAB values (1, :V, 0, 9)", {venda});
        Executar("insert into VENDACOMISSAORECEBERCAB values (1, :V, 9)", {venda});
    }
    static void Parcela(int codigo, double valor, TDateTime vencimento = Em(10, 2), int situacao = 1, int venda = 1)
    {
        InsertRegistro("VENDAPARCELARECEBER", "CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, VALOR, DATAVENCIMENTO, SITUACAO",
                       {1, venda, codigo, valor, vencimento, situacao});
    }
    /// Titles 1 and 2 of each kind, of 300 each; transfers and commissions go to Ana.
    static void TodosOsTitulos()
    {
        for (const int codigo : {1, 2}) {
            Parcela(codigo, 300);
            // The inserts below name their columns in the order of this list; person 7 stands in
            // the text of the last two.
            const VariantList valores{1, 1, codigo, 300, 1, Em(10, 2)};
            InsertRegistro("VENDACOMISSAORECEBER", "CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, VALOR, SITUACAODOC, DATAVENCIMENTO",
                           valores);
            Executar(
                "insert into VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, VALORREPASSE, SITUACAODOC, DATAVENCIMENTO, "
                "CODIGOPESSOAFIN) values (?, ?, ?, ?, ?, ?, 7)",
                valores);
            Executar(
                "insert into VENDACOMISSAOPAGAR (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOPAG, VALORCOMISSAO, SITUACAODOC, DATAVENCIMENTO, "
                "CODIGOPESSOAFIN) values (?, ?, ?, ?, ?, ?, 7)",
                valores);
        }
    }
    static void Cotar(int moeda, TDateTime dia, double valor)
    {
        // The currency may be there from an earlier call, so several days can be quoted one after
        // another.
        Executar("update or insert into FPRMOEDA (CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO) values (?, 'Dólar', 1)", {moeda});
        Executar("insert into FPRCOTACAO (CODIGOMOEDA, DATACOTACAO, VALORCOTACAO) values (?, ?, ?)", {moeda, dia, valor});
    }
    /// "1 51 -300|1 11 300": transaction, account and signed amount.
    static std::string Caixas()
    {
        // TIPOMOVCAIXA gives the sign: 300 with -1 reads -300. Entries of one transaction follow
        // their codes, so the expected texts depend on the order of recording.
        return Linhas("select A.CODIGOACERTO, C.CODIGOCONTA, C.TIPOMOVCAIXA * C.VALORCAIXA from FPRCAIXA C "
                      "join FPRACERTOCX A on A.CODIGOCAIXA = C.CODIGOCAIXA order by 1, C.CODIGOCAIXA");
    }
};
