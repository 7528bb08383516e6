/*
 * Seeds a small construction project through plain SQL and turns query results and objects into
 * short strings, so that a derived test can compare a whole outcome in one expectation. SetUp
 * stores the common rows before each test; the other helpers are static and run only when a test
 * calls them, after SetUp because they use its codes. Apart from the database they share no state,
 * and they meet through fixed codes: Receber pays the instalment that Venda stores, and the units
 * of Estrutura point to the properties of SetUp.
 */
#pragma once
#include "../../financial/tests/nTitulosDeTeste.h"

/// Development 1 of office 1 with properties 1 to 6 of 50 m², supplier Ana (7), and the accounts of payments.
class Obras : public Titulos {
protected:
    // Stored as CODIGOINSUMO and spelled out in expected texts such as "1 - Cimento", so a new
    // name belongs at the end.
    enum { Cimento = 1, Pintura, Areia };

    void SetUp() override
    {
        Titulos::SetUp();
        Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, NOMEEMPRE, ADESAORET) values (1, 1, 'Aurora', '0')");
        for (int imovel = 1; imovel <= 6; ++imovel) {
            CriarImovel(1, imovel, 0);
            Executar("insert into IMOVELAREA values (1, ?, 0, 0, 50, 40.5)", {imovel});
        }
        // Without a where clause this takes every property stored so far; one created later has to
        // set its development itself.
        Executar("update IMOVEL set CODIGOEMPREEND = 1");
        // The accounting of an invoice's stock entries depends on this row: a stock test deletes
        // it to make that accounting fail.
        Executar("insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA, CODIGOCONTA, CONTACTB) values (7, 15, 0, 2107)");
        // Interest goes to account 33, fines to 32 and discounts to 31. The history template
        // yields "NF 501 Ana" for invoice 501.
        Executar("insert into FPRCFGINCORPORACAO (CODIGOESCRIT, CONTAJURODEB, CONTAMULTADEB, CONTADESCONTODEB, COMPLHISTDEB) "
                 "values (1, 33, 32, 31, 'NF [nrdocumento] [NomeCliFor]|')");
    }

    /// Inputs, stocks 1 and 2, and work 1 with the phases A (2, a group of 30 % with 3 and 4) and B (5).
    static void Cadastros()
    {
        Executar("insert into UNIDADEMEDIDA values (1, 'SC', 'Saco')");
        Executar("insert into INSUMOGRUPO values (1, '1', 'Básicos')");
        for (const VariantList &insumo :
             std::vector<VariantList>{{Cimento, "Cimento", 0, 1, 1}, {Pintura, "Pintura", 1, 2, 0}, {Areia, "Areia", 0, 1, 1}})
            Executar("insert into INSUMO values (?, ?, ?, ?, 1, ?, 1)", insumo);
        for (const int estoque : {1, 2})
            Executar("insert into ESTOQUE values (1, ?, 'Canteiro', 1)", {estoque});
        Executar("insert into OBRA (CODIGOESCRIT, CODIGOOBRA, CODIGOEMPREEND, DESCROBRA) values (1, 1, 1, 'Torre')");
        // Each percentage is a share of the parent phase, not of the work: phase 3 receives 50 %
        // of the 30 % of phase 2, so 1.5 of a quantity of 10.
        for (const VariantList &fase :
             std::vector<VariantList>{{1, 1, 100, "1"}, {2, 1, 30, "1.1"}, {3, 2, 50, "1.1.1"}, {4, 2, 50, "1.1.2"}, {5, 2, 70, "1.2"}})
            Executar("insert into OBRAFASE values (1, 1, ?, ?, ?, ?, 'Fase', null, null)", fase);
    }
    /// Root 1; block 10 has the units 11 to 13 (properties 1 to 3), block 20 the units 21 to 23.
    static void Estrutura(double coeficiente = 0.1667)
    {
        const auto lugar = [](int codigo, const QString &classificacao, const Variant &imovel, const Variant &parte) {
            Executar("insert into EMPREENDIMENTOESTRUTURA values (1, 1, ?, ?, ?, ?, 50, 40, ?, 'Lugar')",
                     {codigo, imovel, parte, classificacao, imovel.IsNull() ? 1 : 2});
        };
        lugar(1, "1", {}, {});
        for (const int bloco : {1, 2}) {
            lugar(bloco * 10, QString("1.%1").arg(bloco), {}, {});
            // Codes and properties follow from the loop: unit 1 of block 2 has code 21,
            // classification 1.2.1 and property 2 * 3 - 3 + 1 = 4.
            for (const int unidade : {1, 2, 3})
                lugar(bloco * 10 + unidade, QString("1.%1.%2").arg(bloco).arg(unidade), bloco * 3 - 3 + unidade, coeficiente);
        }
    }
    // The number is 500 plus the code, so invoice 1 is the 501 that histories and statements show.
    static void Nota(int codigo, TDateTime dia = Em(10, 1))
    {
        Executar(
            "insert into NOTAENTRADA (CODIGOESCRIT, CODIGONOTAENT, NUMERONOTA, CODIGOPESSOAFIN, CODIGOCONTA, DATAENTRADANOTA, VALORTOTALNOTA, "
            "STATUSNOTA) values (1, ?, ?, 7, 41, ?, 100, 0)",
            {codigo, 500 + codigo, dia});
    }
    /// An incorporation sale to Ana, with the price of each property.
    static void Venda(int venda, const std::map<int, double> &imoveis)
    {
        // The sale's row carries the total, so the prices are added up before anything is
        // inserted.
        double total = 0;
        for (const auto &[imovel, valor] : imoveis)
            total += valor;
        InsertRegistro("VENDA", "CODIGOESCRIT, CODIGOVENDA, DATAVENDA, VALORTOTALVENDA, TIPOOPERACAOIMOBILIARIO, TIPOOPERACAOINCORPORACAO",
                       {1, venda, Em(2, 1), total, 1, 1});
        for (const auto &[imovel, valor] : imoveis)
            Executar("insert into VENDAIMOVEL values (1, ?, ?, ?)", {venda, imovel, valor});
        Executar("insert into VENDACOMPRADOR values (1, ?, 7, 100)", {venda});
        Executar("insert into VENDAPARCELARECEBERCAB values (1, ?, 0, null)", {venda});
        Executar("insert into VENDAPARCELARECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA) values (1, ?, 1)", {venda});
    }
    static void Receber(int venda, TDateTime dia, double valor, double juro = 0, double desconto = 0, double acrescimo = 0)
    {
        // The truncated day serves as the receipt's code, so two receipts of one sale on the same
        // day would get the same code.
        InsertRegistro(
            "VENDAPARCELARECEBERBAIXA",
            "CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA, DATABAIXA, VALORBAIXA, VALORJURO, VALORDESCONTO, VALORACRESCIMOCONTRATUAL, ALIQRET",
            {1, venda, 1, dia.Trunc(), dia, valor, juro, desconto, acrescimo, 4});
    }
    static void EnderecoDoEscritorio()
    {
        Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, PADRAO) values (1, 1, 1, '1')");
        // Updates every municipality, so the office has this code whichever one its address refers
        // to.
        Executar("update MUNICIPIO set CODIGORAIS = 4202404");
    }
    /// "1 41 300|1 11 -300": transaction, account and signed amount.
    static std::string Caixas()
    {
        // TIPOMOVCAIXA supplies the sign, so the amounts of a balanced transaction add up to zero.
        // Ordering by CODIGOCAIXA makes the sequence of the lines part of what is compared.
        return Linhas("select A.CODIGOACERTO, C.CODIGOCONTA, C.TIPOMOVCAIXA * C.VALORCAIXA from FPRCAIXA C "
                      "join FPRACERTOCX A on A.CODIGOCAIXA = C.CODIGOCAIXA order by 1, C.CODIGOCAIXA");
    }
    /// The same for objects.
    static std::string Lista(const auto &itens, auto valores)
    {
        // Numbers are formatted by NumeroParaTexto, so 3.0 reads "3" whatever its numeric type. A
        // list without items gives an empty string.
        QStringList linhas;
        for (const auto &item : itens) {
            QStringList textos;
            for (const Variant &valor : valores(item))
                textos << (valor.IsNumeric() ? NumeroParaTexto(valor.AsFloat()) : valor.AsString());
            linhas << textos.join(u' ');
        }
        return linhas.join(u'|').toStdString();
    }
};
