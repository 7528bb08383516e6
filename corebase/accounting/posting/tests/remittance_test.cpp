/*
 * Drives bank remittance, return files and the exchange of a financial person's code against a
 * test database, with small doubles at both ends. TnOrigem feeds slips in, a manager passes them
 * on, and TnDestino flattens what reaches it into one string, so a single comparison covers
 * values, order and count. The account and person tests work on real rows, which they insert first
 * and query afterwards.
 */
#include "nCadastrosDeTeste.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nRemessaDados_U.h"
#include "nTrocarCodigoPessoaFinanceiro_U.h"
#include "nUtil.h"
#include <QDir>

using namespace nRemessaDados_U;
using nTrocarCodigoPessoaFinanceiro_U::TnTrocarCodigoPessoaFinanceiro;

namespace {

struct TnOrigem : TnOrigemRem {
    void Gerar() override
    {
        // The third value asks Adicionar to look for a slip with the same number first. So 2=30
        // replaces 2=10 in its place, 1=40 is added beside 1=20, and the two slips without a
        // number both stay.
        for (const auto &[numero, valor, procurar] :
             {std::tuple{"2", 10, true}, {"1", 20, true}, {"2", 30, true}, {"1", 40, false}, {"", 50, true}, {"", 60, true}}) {
            NossoNumero = numero;
            ValorCR = valor;
            Adicionar(procurar);
        }
    }
};

struct TnDestino : TnDestinoRemComRecord {
    QString Arquivo;
    void GravarComRecord() override
    {
        Arquivo = Request.CaminhoArquivo + ' ' + Request.ProducaoTeste + ' ' + Request.PrefixoNossoNumero;
        // Map is read inside ForEach because it shows the current record of cdsRemessa.
        cdsRemessa->ForEach([&] { Arquivo += ' ' + Map->NossoNumero.AsString() + '=' + Map->ValorCR.AsString(); });
    }
    void Ler(const QString &, const QString &arquivo, const QString &tipo, TDateTime data) override
    {
        Arquivo = Format("%s %s %s %d", {arquivo, tipo, data, DMRemessa().nClientDataSet.RecordCount()});
    }
};

using Remittance = BancoDeTeste;
using PersonCode = BancoDeTeste;

}

TEST_F(Remittance, SlipsGoFromTheOriginToTheBanksLayout)
{
    // The manager cannot be built until the package below registers TnFinDMRemessa.
    EXPECT_THROW(TnGerenteRemessa(), Exception);
    TnPacote pacote("teste");
    const QString tipo = "]\nTipo = 'TnStringField'\n";
    // Colunas() gives "A, B"; replacing each comma turns it into [Fields.A] and [Fields.B]
    // sections, each with its Tipo line.
    pacote.Registrar({"TnFinDMRemessa",
                      TnDeclaracao::Ler("TnFinDMRemessa", "[Fields." + TnRemessaMap().Colunas().replace(", ", tipo + "[Fields.") + tipo)});
    TnpqPowerParam params;
    for (const QString &nome :
         SepararNomes("CodigoEscrit;Data;Mensagem;CaminhoArquivo;EmissaoBoleto;NossoNumero;Juro;Multa;Protesto;ProtestoDias;"
                      "Carteira;PostagemTitulo;TipoCobranca;EspecieTitulo;BxaDevolucao;BxaDevolucaoDias;Tipo;ContaCaixa;"
                      "PrefixoNossoNumero"))
        params.AddParam('p' + nome) = nome;
    params.AddParam("pDataBaixa") = "10/05/2024";
    TnOrigem origem;
    TnDestino destino;
    const auto gerar = [&](TnGerente &&gerente) {
        gerente.Origem = &origem;
        gerente.Destino = &destino;
        gerente.npqPowerParam = &params;
        gerente.Gerar();
        return destino.Arquivo.toStdString();
    };
    EXPECT_EQ(gerar(TnGerenteRemessa()), "CaminhoArquivo Tipo PrefixoNossoNumero 2=30 1=20 1=40 =50 =60");
    EXPECT_EQ(gerar(TnGerenteRetorno()), "CaminhoArquivo TipoCobranca 10/05/2024 0");
}

TEST_F(Remittance, AnAccountIsFoundByItsNumberOrByTheAssignor)
{
    for (const VariantList &conta : {VariantList{3, 1, 10, 100, "123.456-0"}, {7, 1, 20, 200, "A987654"}, {9, 2, 10, 300, "555.000"}})
        Executar(
            "insert into CAIXACONTA (CODIGOCAIXACONTA, CODIGOBANCO, NUMEROAGENCIA, NUMEROCONTA, CODIGOCEDENTE) values (:A, :B, :C, :D, :E)",
            conta);
    TnDestino destino;
    EXPECT_EQ(destino.PegarCodigosCaixaConta(1), "3, 7");
    // Leading zeros and punctuation do not count, and part of the assignor is enough: 098765 finds
    // A987654. An assignor of zeros or blanks finds nothing, 0555000 belongs to bank 2, and SQL
    // wildcards and quotes are plain text.
    const std::tuple<int, const char *, Variant> casos[] = {{100, "", 3}, {1, "0123456", 3}, {1, " 00123456", 3}, {1, "098765", 7},
                                                            {1, "0", {}}, {1, "000", {}},    {1, " ", {}},        {1, "0555000", {}},
                                                            {1, "%", {}}, {1, "12_456", {}}, {1, "' or ''='", {}}};
    for (const auto &[conta, cedente, esperada] : casos) {
        // Starting from 99 proves that a failed search sets the result to null.
        Variant achada = 99;
        EXPECT_EQ(destino.VerificarCfgBancaria(achada, 1, 10, conta, cedente), !esperada.IsNull()) << cedente;
        EXPECT_EQ(achada, esperada) << cedente;
    }
    EXPECT_EQ(
        destino.Mensagem(),
        "Verifique se o Banco: 1 / Agência: 10 / Conta: 1 / Cedente: 555.000 do arquivo estão configurados em Cadastros/Conta Caixa.");
    int outras = 0;
    for (; destino.ProximaMsg(); destino.Mensagem())
        ++outras;
    // Seven searches fail but four messages come, one above and three here: the zero and blank
    // assignors leave none.
    EXPECT_EQ(outras, 3);
}

TEST_F(PersonCode, WhatRefersToAPersonFollowsButAnOfficeKeepsItsOwn)
{
    CriarEscritorio(1, "Aurora");
    CriarPessoa(10);
    Executar("update ESCRITORIO set CODIGOPESSOAFIN = 1, CODIGOPESSOACONTADOR = 10");
    EXPECT_THROW(TnTrocarCodigoPessoaFinanceiro(10, 10), Exception);
    EXPECT_THROW(TnTrocarCodigoPessoaFinanceiro(10, 1), Exception);

    TnTrocarCodigoPessoaFinanceiro troca(10, 10, true);
    const QTemporaryDir pasta;
    // The first export gets the empty answer and writes nothing; the second gets the folder.
    const TnRespostas pessoa{"", pasta.path()};
    troca.Exportar();
    EXPECT_TRUE(QDir(pasta.path()).isEmpty());
    troca.Exportar();
    EXPECT_FALSE(QDir(pasta.path()).isEmpty());

    troca.Clear(10, 20);
    troca.Executar();
    troca.Clear(1, 30);
    EXPECT_THROW(troca.Executar(), EDatabaseError);
    EXPECT_EQ(Valor("select CODIGOPESSOAFIN || ' ' || CODIGOPESSOACONTADOR from ESCRITORIO"), "1 20");
    // 1 + 20: person 10 became 20, and the failed change left no 30 behind.
    EXPECT_EQ(Valor("select sum(CODIGOPESSOAFIN) from PESSOAFINANCEIRO"), 21);
}
