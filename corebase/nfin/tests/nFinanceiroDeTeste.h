/*
 * Supplies the fixture shared by the financial tests: it fills a fresh test database with offices,
 * accounts, cost centres and a bank account, and builds balanced transactions on them. Montar
 * joins two lines made by Linha, one for the given account and one for the bank, with opposite
 * signs. Lines and entries are read back as text through Linhas and Lancamentos. Tests that open
 * windows call AbrirModulos after SetUp, and TearDown undoes both.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nClasses.h"
#include "nDM.h"
#include "nFprEntidadeTransacao.h"
#include "nLinhasDeTeste.h"
#include "nUtilDB.h"

/// Office 1 with a bank account, a small chart, two cost centres and person 7.
class Financeiro : public BancoDeTeste {
protected:
    // The values are the CODIGOCONTA inserted by SetUp, so they can be passed directly where a
    // code is expected.
    enum { Caixa = 11, Banco = 12, Aluguel = 31, Taxa = 32, Juros = 33, Obra = 41 };
    const TDateTime Dia = EncodeDate(2024, 3, 5);

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEscritorio(1, "Imobiliária Sol");
        CriarEscritorio(2);
        CriarPessoa(7, "Ana");
        // Account 3 has TIPOCONTA 1 and is the group above 3.01 to 3.03; the others take postings.
        // A MODALIDADECONTA other than 0 marks the cash and bank accounts.
        for (const VariantList &conta : std::vector<VariantList>{{Caixa, 2, "1.01", "Caixa", 1},
                                                                 {Banco, 2, "1.02", "Banco", 4},
                                                                 {3, 1, "3", "Receitas", 0},
                                                                 {Aluguel, 2, "3.01", "Aluguéis", 0},
                                                                 {Taxa, 2, "3.02", "Taxas", 0},
                                                                 {Juros, 2, "3.03", "Juros", 0},
                                                                 {Obra, 2, "4.01", "Obra", 0}})
            InsertRegistro("FPRCONTA", "CODIGOCONTA, TIPOCONTA, CLASSIFCONTA, DESCRCONTA, MODALIDADECONTA", conta);
        Executar("insert into FPRCENTROCUSTO values (1, '1.01', 2, 'Centro')");
        Executar("insert into FPRCENTROCUSTO values (2, '2.01', 2, 'Praia')");
        Executar("insert into BANCO (CODIGOBANCO) values (1)");
        Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (5, 1, 95, 'Centro')");
        // The bank account belongs to person 1, not to person 7; cheques issued from it take over
        // bank 1, branch 5 and number 1234.
        Executar(
            "insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC, NRCONTABANC, DGCONTABANC) values (1, 3, 5, '1234', '5')");
    }
    // Takes things down in reverse: data modules before the package opened for them, and the
    // database last. Resetting the shared transaction keeps its lines from leaking into the next
    // test.
    void TearDown() override
    {
        DestruirTodosDM();
        pacote.reset();
        nFprEntidadeTransacao::Transacao.reset();
        BancoDeTeste::TearDown();
    }

    void AbrirModulos()
    {
        AbrirPacotes({"realtydict"});
        pacote.emplace("teste").Incluir("corebase_nfin");
    }

    /// A value above 0 is a debit.
    static nFprEntidadeTransacao::TConta Linha(int64_t codigo, double valor)
    {
        // The sign is turned into the movement type and the amount is stored positive: -100
        // becomes a credit of 100. Zero counts as a debit.
        nFprEntidadeTransacao::TConta conta;
        conta.SetCodigoConta(codigo);
        conta.SetValorConta(std::abs(valor));
        conta.TipoMovimento = valor < 0 ? nFprTipos::ncCredito : nFprTipos::ncDebito;
        return conta;
    }

    /// Money that comes into the bank from an account or, below 0, goes out to it.
    void Montar(nFprEntidadeTransacao::TTransacao &t, int64_t conta, double valor,
                nFprTipos::TTipoAcerto tipo = nFprTipos::taTransacao) const
    {
        // Clearing first lets a test reuse one transaction object for several saves.
        t.Clear();
        t.CodigoEscrit = 1;
        t.DataTransacao = Dia;
        t.TipoAcerto = tipo;
        t.FinalidadeAcerto = valor > 0 ? nFprTipos::faReceber : nFprTipos::faPagar;
        // The origin takes the opposite sign of the bank: a value of 100 for Aluguel gives a total
        // of -100, a credit of 100 on 31 and a debit of 100 on 12. A value of 0 would make both
        // lines debits, so pass another one.
        t.TotalOrigem = -valor;
        t.AddContaOrigem(Linha(conta, -valor));
        // Points at the line inside t, so it is valid only while that line stays there.
        t.DestinoCurrent = &t.AddContaDestino(Linha(Banco, valor));
    }

    static std::string Linhas(const QString &sql) { return LinhasDe(sql); }
    static std::string Lancamentos()
    {
        return Linhas("select CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB from FPRLCTOCTB order by FPRCHAVELCTOCTB");
    }

private:
    // Optional so that it is created on demand by AbrirModulos and released at a fixed point of
    // TearDown.
    std::optional<TnPacote> pacote;
};
