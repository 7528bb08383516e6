/*
 * Gives tests a posting process they can drive step by step against a prepared database. The
 * fixture inserts the master data, registers the test classes under the names the process returns
 * from its overrides, then creates the process by name and runs it once. A test adds rows through
 * Lancar, Pedir and Ratear, calls the step it is about, and compares datasets or tables as
 * one-line texts. The Trabalho hook is static and so shared by all instances, which is why
 * TearDown clears it.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nDMListaErro_U.h"
#include "nDPContabiliza_U.h"
#include "nDialogos.h"
#include "nFisDMControleEstab_U.h"
#include "nUtil.h"
#include "nUtilitarios.h"
#include <gmock/gmock.h>

using namespace nRegistrosLcto;
using nDMLctoCtb_U::TnDMLctoCtb;
using nDMLctoGer_U::TnDMLctoGer;
using testing::HasSubstr;

// The chart. Expenses are split by cost centre.
constexpr int64_t Caixa = 10, Banco = 20, Ativo = 1, Despesas = 3, Aluguel = 30, Energia = 31;

struct TnTstDMLctoCtb : TnDMLctoCtb {
    nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() override { return &nFisDMControleEstab_U::ControleEstab(); }
    QString GetCadastroGerencial() override { return "TnTstDMLctoGer"; }
    // Table 0 has no general split and gives null; any other number gives one row that puts 100
    // percent on centre 9. RDB$DATABASE is Firebird's one-row system table, so no split data has
    // to exist.
    std::unique_ptr<TnClientDataSet> CarregarRateioGeral(const QString &, int64_t tabela, int64_t) override
    {
        return tabela == 0 ? nullptr : ExecutarSQL("select 9 CODIGOCENTROCUSTO, 100 PERCENTUAL from RDB$DATABASE");
    }
};

/// Posts whatever the test tells it to.
struct TnTstDPContabiliza : nDPContabiliza_U::TnDPContabiliza {
    static inline std::function<void(TnTstDPContabiliza &)> Trabalho;
    // Has to be assigned before anything reaches GerarLcto, because calling an empty std::function
    // throws std::bad_function_call.
    std::function<void()> Gerar;
    QString Chave = "ME1";
    int64_t Lote = 0;
    using TnDPContabiliza::NumeroDcto;

    void GerarLcto() override { Gerar(); }
    QString GetClassDMErro() override { return "TnTstDMErro"; }
    QString GetClassDMCtb() override { return "TnTstDMLctoCtb"; }
    QString GetClassDMGer() override { return "TnTstDMLctoGer"; }
    QString GetChaveOrigem() override { return Chave; }
    QString GetCodigoOrigem() override { return "FI"; }
    TDateTime GetDataParam() override { return EncodeDate(2024, 2, 10); }
    nDMControleEstab_U::TnDMControleEstab *GetControleEstab() override { return &nFisDMControleEstab_U::ControleEstab(); }
    nDMControleContabil_U::TnDMControleContabil *GetDMControleContabil() override
    {
        return &TnSingleton<nDMControleContabil_U::TnDMControleContabil>::GetInstance();
    }
    // The column named here is filled for each row by RepassarCamposTemporariosAdicionais through
    // the parameter of the same name with a leading "p"; change both together.
    void PrepararSQLInsertLctoCTB() override { PrepararInsertLctoCtb({"CODIGOLOTECTB"}); }
    void RepassarCamposTemporariosAdicionais() override { InsertLctoCtb->Param("pCODIGOLOTECTB", OuNulo(Lote)); }
    // The base goes first so that Trabalho finds the company and establishment of this run already
    // read from the parameters.
    void Executar() override
    {
        TnDPContabiliza::Executar();
        if (Trabalho)
            Trabalho(*this);
    }

    // Reads Chave, CodigoEstab and the next Seq at the moment of the call, so a test changes those
    // members before it builds the row. Each call uses up a number, whether or not the row is
    // inserted afterwards.
    TnRecLctoCtb Linha(int64_t debito, int64_t credito, double valor, const QString &complemento = "NF 7")
    {
        return {.CodigoEmpresa = CodigoEmpresa,
                .ChaveOrigem = Chave,
                .Seq = GetSeq(),
                .CodigoEstab = CodigoEstab,
                .DataLctoCtb = GetDataParam(),
                .CodigoOrigLctoCtb = "FI",
                .ContaCtbDeb = debito,
                .ContaCtbCred = credito,
                .CodigoHistCtb = 5,
                .ComplHist = complemento,
                .ValorLctoCtb = valor};
    }
    // An account of 0 leaves that side open: Lancar(10, 0, 5) reads back as "10 - 5".
    void Lancar(int64_t debito, int64_t credito, double valor, const QString &complemento = "NF 7")
    {
        InserirLcto(Linha(debito, credito, valor, complemento), true);
    }
    /// A row whose one side the person has to inform.
    void Pedir(int lado, double valor)
    {
        // The side that is not asked for gets the fixed mark: Pedir(ldCredito, 60) sets
        // ContaCtbDebFixo and leaves the credit account to be informed.
        TnRecLctoCtb linha = Linha(0, 0, valor);
        (lado == ldDebito ? linha.ContaCtbCredFixo : linha.ContaCtbDebFixo) = 1;
        linha.Informar = ifInformar;
        InserirLcto(linha);
    }
    /// For the row that came last.
    void Ratear(int lado, int64_t centro, double valor) { InserirLctoGer({CodigoEmpresa, Chave, Seq, centro, lado, valor, odAutomatico}); }
};

/// Company 1 with two establishments, a small chart, and a posting process that has had a run for the first.
class ContabilizacaoDeTeste : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        CriarEstabelecimento(1, 2);
        // The posting date of 10 February 2024 lies inside this fiscal year and after the start of
        // cost centres on 1 February; moving either bound changes what the tests exercise.
        Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC, UTILCENTROCUSTO, INICIOUTILCENTROCUSTO) "
                 "values (1, '2024-01-01', '2024-12-31', '1', '2024-02-01')");
        // Ativo and Despesas are of type 1, the accounts below them of type 2. Tests use Ativo as
        // an account that exists and is still refused for posting.
        for (const VariantList &conta : std::vector<VariantList>{{Ativo, "1", 1, "Ativo", {}},
                                                                 {Caixa, "1.01", 2, "Caixa geral", "CX"},
                                                                 {Banco, "1.02", 2, "Banco Aurora", {}},
                                                                 {Despesas, "3", 1, "Despesas", {}},
                                                                 {Aluguel, "3.01", 2, "Aluguéis", {}},
                                                                 {Energia, "3.02", 2, "Energia", {}}})
            Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA, APELIDOCONTA) "
                     "values (1, :A, :B, :C, :D, :E)",
                     conta);
        for (const VariantList &centro : std::vector<VariantList>{{1, "1", 1}, {5, "1.05", 2}, {7, "1.07", 2}, {9, "2.09", 2}})
            Executar("insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO, CLASSIFCENTROCUSTO, TIPOCENTROCUSTO, DESCRCENTROCUSTO) "
                     "values (1, :A, :B, :C, 'Loja')",
                     centro);
        Executar("insert into PLESPECCENCUS values (1, 3)");
        Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (5, 'Compra conforme [Documento]')");

        // Registration comes before CriarDM, which finds a class by its name. The strings must
        // match those returned by GetClassDMCtb, GetClassDMGer and GetClassDMErro.
        Registrar<TnTstDMLctoCtb>("TnTstDMLctoCtb");
        Registrar<TnDMLctoGer>("TnTstDMLctoGer");
        Registrar<nDMListaErro_U::TnDMListaErro>("TnTstDMErro");
        Registrar<TnTstDPContabiliza>("TnTstDPContabiliza",
                                      Parametros("pCodigoEmpresa;pCodigoEstab;pIndividual;pGravarLctoCtb;pConferencia;pComplementar;pAnexo;"
                                                 "pContaCtbDebInformar;pContaCtbCredInformar;pDataInicial;pDataFinal;pExibirProgresso;"
                                                 "pSomentePartidasMensais;pQtdeLctosGravados"));
        p = CriarDM<TnTstDPContabiliza>("TnTstDPContabiliza");
        p->Param("pCodigoEmpresa") = 1;
        p->Param("pCodigoEstab") = 1;
        p->Executar();
    }
    void TearDown() override
    {
        // The hook outlives the fixture, and would otherwise run in the next test with captures
        // that are gone.
        TnTstDPContabiliza::Trabalho = nullptr;
        // Empties the whole list, so classes that a derived fixture registered go too.
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        BancoDeTeste::TearDown();
    }

    template <class T> static void Registrar(const QString &nome, const QString &toml = {})
    {
        nRegisterClass({nome, TnDeclaracao::Ler(nome, toml), FabricarDM<T>});
    }
    // Turns "a;b" into "[Fields.a]" and "[Fields.b]" on two lines, one empty TOML table for each
    // parameter.
    static QString Parametros(const QString &nomes) { return "[Fields." + SepararNomes(nomes).join("]\n[Fields.") + "]"; }
    static void RatearConta(int64_t conta, const std::map<int64_t, double> &percentuais)
    {
        for (const auto &[centro, percentual] : percentuais)
            Executar("insert into RATCENTROCUSTO values (1, :CONTA, :CENTRO, :PERCENTUAL)", {conta, centro, percentual});
        // The establishment control object is shared and already in use, so it has to be refreshed
        // to take up the new percentages.
        nFisDMControleEstab_U::ControleEstab().Refresh();
    }
    static void OptarPeloSPED() { Executar("insert into OPCAOSPEDCTB values (1, '2024-02-01', 1)"); }

    /// "10 - 5.5, - 20 5.5": the rows, with "-" for a missing value.
    static std::string Texto(TnClientDataSet &dados, const QString &campos)
    {
        QStringList linhas;
        dados.EmTodas([&] {
            QStringList valores;
            // Amounts in BCD fields pass through NumeroParaTexto, so expected texts say 100 or 5.5
            // without the column's trailing zeros.
            for (const QString &nome : SepararNomes(campos))
                valores << (dados[nome].IsNull()                   ? "-"
                                : dados[nome].DataType == ftFMTBcd ? NumeroParaTexto(dados[nome].AsFloat())
                                                                   : dados[nome].AsString());
            linhas << valores.join(' ');
        });
        return linhas.join(", ").toStdString();
    }
    std::string Linhas(const QString &campos = "ContaCtbDeb;ContaCtbCred;ValorLctoCtb")
    {
        return Texto(p->DMLcto().nClientDataSet, campos);
    }
    // The second value is the side, 1 for debit and -1 for credit: a split of 5 to centre 7 on the
    // credit of row 2 reads "2 -1 7 5".
    std::string Partes() { return Texto(p->DMLctoGer().nClientDataSet, "Seq;NaturLctoCtb;CodigoCentroCusto;ValorLctoGer"); }
    /// In the order of the same columns.
    static std::string Tabela(const QString &tabela, const QString &campos)
    {
        return Texto(*ExecutarSQL("select * from " + tabela + " order by " + SepararNomes(campos).join(", ")), campos);
    }
    // An empty result means that nothing was thrown. EnField is caught ahead of Exception so that
    // the field's name can precede the message; exceptions of unrelated types pass through to the
    // test.
    static std::string Falha(const std::function<void()> &acao)
    {
        try {
            acao();
        } catch (const EnField &erro) {
            return (erro.Campo + ": " + erro.Message()).toStdString();
        } catch (const Exception &erro) {
            return erro.what();
        }
        return {};
    }

    TnTstDPContabiliza *p = nullptr;
};
