/*
 * Sets up a company with eight accounts and a selection that covers May 2024, and opens the
 * registry of ledger entries on top of it. A test seeds rows with Inserir or Lancar, opens the
 * registry with Abrir, stores, changes or deletes through Gravar, Alterar and Excluir, and reads
 * tables back as one line of text with Ler or Texto. The three storing methods turn an exception
 * into its message, so a test compares strings instead of catching. Dados and all that builds on
 * it reach through cadastro, so Abrir has to come first.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nCtbDMLctoCtb_U.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUsuarioLimitado.h"
#include "nUtilDB.h"
#include <gmock/gmock.h>

// The day comes first and the month falls back to May: Dia(10) is 10 May 2024 and Dia(10, 6) is 10
// June. The year is fixed, so dates of other years need EncodeDate.
inline TDateTime Dia(int dia, int mes = 5) { return EncodeDate(2024, mes, dia); }

/// A company that keeps its books for 2024, with May chosen.
class Contabilidade : public BancoDeTeste {
protected:
    // SetUp derives the kind of account from these numbers: below 10 gets TIPOCONTA 1, which
    // entries refuse as "sintética", and the others get 2. A new account has to keep to that.
    enum { Ativo = 1, Caixa = 11, Banco = 12, Passivo = 2, Capital = 21, Despesas = 4, Aluguel = 41, Luz = 42 };
    using Valores = std::map<QString, Variant>;

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({"realtydict", "ledgerdesk"});
        CriarEmpresa();
        Inserir("CFGEMPRESACTB",
                {{"DATAINICIALEXERC", Dia(1, 1)},
                 {"DATAFINALEXERC", Dia(31, 12)},
                 {"UTILDIFERENCALCTOCTB", "1"},
                 {"EXIBEDESCTITDEBCRED", "1"}});
        Inserir("CFGPLANOESPEC",
                {{"NATURGRUPO1", 1}, {"NATURGRUPO2", -1}, {"NATURGRUPO4", 1}, {"TIPOGRUPO1", 1}, {"TIPOGRUPO2", 2}, {"TIPOGRUPO4", 4}});
        for (const auto &[conta, classif, nome] : {std::tuple(Ativo, "1", "Ativo"),
                                                   {Caixa, "1.1", "Caixa"},
                                                   {Banco, "1.2", "Banco"},
                                                   {Passivo, "2", "Passivo"},
                                                   {Capital, "2.1", "Capital"},
                                                   {Despesas, "4", "Despesas"},
                                                   {Aluguel, "4.1", "Aluguel"},
                                                   {Luz, "4.2", "Luz"}})
            Inserir("PLANOESPEC",
                    {{"CONTACTB", conta}, {"CLASSIFCONTA", classif}, {"DESCRCONTA", nome}, {"TIPOCONTA", conta < 10 ? 1 : 2}});
        // Entries outside this range are not in the open dataset, and storing one is refused or
        // leads to a question about the month.
        Selecao().SetParam("CodigoEmpresa", 1);
        Selecao().SetParam("CodigoEstab", 1);
        Selecao().SetParam("DataLctoCtb_MAIORIGUAL", Dia(1));
        Selecao().SetParam("DataLctoCtb_MENORIGUAL", Dia(31));
    }
    void TearDown() override
    {
        // The registry goes before the base tears down; as a member it would otherwise live until
        // the fixture is destroyed, which is after TearDown.
        cadastro.reset();
        Selecao().LimparSelecao();
        nDMConexao.CodigoUsuario = 0;
        DireitoUsuario().Atualizar();
        BancoDeTeste::TearDown();
    }

    /// Of company 1 unless it says otherwise.
    static void Inserir(const QString &tabela, Valores linha)
    {
        // Adds the company where the caller gave none; try_emplace leaves a given one alone.
        linha.try_emplace("CODIGOEMPRESA", 1);
        QStringList colunas;
        VariantList valores;
        // Names and values are collected in the same pass over the map, so the nth value belongs
        // to the nth column.
        for (const auto &[coluna, valor] : linha) {
            colunas << coluna;
            valores.push_back(valor);
        }
        InsertRegistro(tabela, colunas.join(", "), valores);
    }
    static Valores Lancamento(TDateTime data, int debito, int credito, double valor, Valores outros = {})
    {
        // A map's insert keeps keys that are already there, so whatever the caller passes in
        // outros wins over these columns. Account 0 becomes null, which makes a one-sided entry:
        // Lancamento(Dia(10), Luz, 0, 70) has a debit and no credit.
        outros.insert({{"DATALCTOCTB", data},
                       {"CONTACTBDEB", debito ? Variant(debito) : Variant()},
                       {"CONTACTBCRED", credito ? Variant(credito) : Variant()},
                       {"VALORLCTOCTB", valor},
                       {"CODIGOESTAB", 1}});
        return outros;
    }
    /// Past the registry.
    static void Lancar(int chave, Valores linha)
    {
        // The test chooses the key itself, since no registry hands one out here.
        linha.insert({{"CHAVELCTOCTB", chave}, {"DATAHORALCTOCTB", Now()}});
        Inserir("LCTOCTB", linha);
    }
    /// Rows parted by ", ", columns by blanks.
    static QString Texto(TnClientDataSet &dados, const QString &campos = {})
    {
        // Columns come in the order of the dataset, not in that of campos; an empty campos takes
        // them all. Null is written as "-", so a missing value can be told from an empty text.
        QStringList linhas;
        dados.ForEach([&] {
            QStringList colunas;
            for (int i = 0; i < dados.FieldCount(); ++i)
                if (const TField &campo = dados.Fields(i); campos.isEmpty() || campos.split(';').contains(campo.FieldName))
                    colunas << (campo.IsNull() ? "-" : campo.DataType == ftFMTBcd ? NumeroParaTexto(campo.AsFloat()) : campo.AsString());
            linhas << colunas.join(' ');
        });
        return linhas.join(", ");
    }
    static QString Ler(const QString &sql) { return Texto(*ExecutarSQL(sql)); }
    // Empty text means that acao ran through without an exception.
    template <class Acao> static QString Recusa(Acao acao)
    {
        try {
            acao();
        } catch (const std::exception &erro) {
            return MensagemDe(erro);
        }
        return {};
    }

    /// Centres 1, 2 … with these shares of the rent; all expenses call for a split.
    static void UsarCentros(std::initializer_list<double> percentuais)
    {
        // Centres count from 5 May on, and four of them are made whatever the list holds.
        // UsarCentros({60, 40}) would give centre 1 60 and centre 2 40 percent of Aluguel; an
        // empty list leaves the rent without shares.
        Executar("update CFGEMPRESACTB set UTILCENTROCUSTO = '1', INICIOUTILCENTROCUSTO = '2024-05-05'");
        Inserir("PLESPECCENCUS", {{"CONTACTB", Despesas}});
        for (int centro = 1; centro <= 4; ++centro)
            Inserir("CENTROCUSTO",
                    {{"CODIGOCENTROCUSTO", centro}, {"TIPOCENTROCUSTO", 2}, {"CLASSIFCENTROCUSTO", QString("1.%1").arg(centro)}});
        for (int centro = 0; const double percentual : percentuais)
            Inserir("RATCENTROCUSTO", {{"CONTACTB", Aluguel}, {"CODIGOCENTROCUSTO", ++centro}, {"PERCRATEIO", percentual}});
    }
    // With this option entries get transaction numbers; without it, or the IFRS one, TRANSCTB
    // stays null.
    static void UsarSPED() { Inserir("OPCAOSPEDCTB", {{"DATAOPCAO", Dia(1, 1)}, {"TIPOESCRITURACAO", 1}}); }
    static void UsarIFRS()
    {
        // The option starts on the 2nd, which leaves 1 May as a date before it.
        Inserir("OPCAOIFRS", {{"DATAOPCAO", Dia(2)}, {"CTRLAATIVIDADE", "1"}, {"DATAINIATIVIDADE", Dia(1, 1)}});
        Inserir("OPCAOIFRSMODELO", {{"DATAINICIAL", Dia(2)}, {"DATAFINAL", Dia(31, 12)}, {"MODELOADOCAO", 1}});
    }
    static void UsarDolar(bool funcional)
    {
        Executar("insert into MOEDA (CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, CIFRAOMOEDA) values (3, 'Dólar', 1, 'US$')");
        if (funcional)
            Inserir("OPCAOMOEDAFUNCIONAL", {{"CODIGOESTAB", 1}, {"DATAINICIAL", Dia(1, 1)}, {"CODIGOMOEDA", 3}});
    }
    static void Cotar(TDateTime data, double valor)
    {
        // Currency 3 is the one that UsarDolar creates, so that has to run first.
        Executar("insert into COTACAO (CODIGOMOEDA, DATACOTACAO, VALORCOTACAO) values (3, ?, ?)", {data, valor});
    }

    // ---- the registry
    nCtbDMLctoCtb_U::TnCtbDMLctoCtb &Abrir(bool importacao = false, const char *classe = "TnCtbDMLctoCtb")
    {
        // The old registry is released before the new one is made; references taken from it, such
        // as Dados(), end here.
        cadastro.reset();
        cadastro = ExigirDMNovo<nCtbDMLctoCtb_U::TnCtbDMLctoCtb>(classe);
        cadastro->SetImportacao(importacao);
        cadastro->nClientDataSetOpen();
        // An import gets no form, so Form() is of use just after an interactive opening.
        if (!importacao)
            cadastro->CriarForm();
        return *cadastro;
    }
    TnClientDataSet &Dados() { return cadastro->nClientDataSet; }
    /// The refusal; empty when it was stored.
    QString Gravar(const Valores &valores, TnEdicao::TnLinha linha = TnEdicao::Nova)
    {
        // Fields are set in the alphabetical order of the map, not as the test wrote them, so
        // CONTACTBCRED comes before DATALCTOCTB. An exception from setting a field is returned
        // just like one from Post.
        return Recusa([&] {
            TnEdicao edicao(Dados(), linha);
            for (const auto &[campo, valor] : valores)
                Dados()[campo] = valor;
            edicao.Post();
        });
    }
    QString Alterar(const Valores &valores) { return Gravar(valores, TnEdicao::Atual); }
    QString Excluir()
    {
        return Recusa([&] { Dados().Delete(); });
    }

    TnDMPtr<nCtbDMLctoCtb_U::TnCtbDMLctoCtb> cadastro;
    // Tests queue answers in Fila and find what was asked in Perguntas.
    TnRespostas respostas;
};

// The left side of the comma writes the full text to the listener, so a failed match shows the
// message that came instead.
MATCHER_P(Diz, parte, "") { return *result_listener << arg.toStdString(), arg.contains(parte); }
