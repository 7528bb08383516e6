/*
 * Prepares fiscal books for tests and turns what became of them into text. SetUp writes the
 * database rows and then fills the global selection with company, establishment and period;
 * TearDown destroys the data modules, clears the selection and lets the base finish. The row
 * helpers stack: Filha adds the document's key, Linha adds the company, and InsertRegistro writes
 * the row. PorCFOP reads the document it belongs to, so Documento has to come before it.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nDM.h"
#include "nSelecao.h"
#include "nUtilDB.h"

/// Company 1 with two establishments, person 7, and March 2024 chosen.
template <class Base> class LivrosSobre : public Base {
protected:
    inline static const TDateTime Dia = EncodeDate(2024, 3, 10), Inicio = EncodeDate(2024, 3, 1), Fim = EncodeDate(2024, 3, 31);

    void SetUp() override
    {
        Base::SetUp();
        // Establishment 2 belongs to this company, so the company comes first.
        Base::CriarEmpresa();
        CriarEstabelecimento(1, 2);
        Pessoa(7);
        // The period stands under two pairs of names. A test that wants another month everywhere
        // has to set both pairs.
        const std::pair<const char *, Variant> escolhas[] = {{"CodigoEmpresa", 1},
                                                             {"CodigoEstab", 1},
                                                             {"gCodigoEmpresaAtiva", 1},
                                                             {"gCodigoEstabAtiva", 1},
                                                             {"DataLctoFis_MAIORIGUAL", Inicio},
                                                             {"DataLctoFis_MENORIGUAL", Fim},
                                                             {"pDataInicial", Inicio},
                                                             {"pDataFinal", Fim}};
        for (const auto &[nome, valor] : escolhas)
            Selecao().SetParam(nome, valor);
    }
    void TearDown() override
    {
        // The modules go while the selection and the database are still there, in case closing
        // them needs either.
        DestruirTodosDM();
        Selecao().LimparSelecao();
        Base::TearDown();
    }

    /// A row of company 1.
    static void Linha(const QString &tabela, const QString &colunas, VariantList valores)
    {
        // The list is a copy, so the caller's own stays as it was when the company goes in front.
        valores.insert(valores.begin(), 1);
        InsertRegistro(tabela, "CODIGOEMPRESA, " + colunas, valores);
    }
    static void Pessoa(int codigo, int tipo = 2, const Variant &inscricao = {}, const QString &uf = "SC")
    {
        InsertRegistro("PESSOA", "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO",
                       {codigo, QString("Comercial Boreal %1").arg(codigo), tipo, inscricao, uf});
    }
    /// The side is "ENT" or "SAI".
    static void Documento(const QString &lado, int chave, double valor = 100, TDateTime data = Dia, int estab = 1)
    {
        // Table and key both carry the side: "ENT" leads to LCTOFISENT and CHAVELCTOFISENT.
        // Document 3 gets the number 503, and its partner is person 7 from SetUp.
        Linha("LCTOFIS" + lado, "CHAVELCTOFIS" + lado + ", CODIGOESTAB, DATALCTOFIS, NUMERONF, CODIGOPESSOA, ESPECIENF, VALORCONTABIL",
              {chave, estab, data, 500 + chave, 7, "NFE", valor});
    }
    static void Filha(const QString &lado, const char *filha, int chave, const QString &colunas, VariantList valores)
    {
        // Once Linha has added the company, the values read 1, chave and then the caller's, just
        // like the columns.
        valores.insert(valores.begin(), chave);
        Linha("LCTOFIS" + lado + filha, "CHAVELCTOFIS" + lado + ", " + colunas, valores);
    }
    static void PorCFOP(const QString &lado, int chave, int cfop, int tipo, double valor, double base = 0, double imposto = 0,
                        const Variant &tabela = {})
    {
        // Establishment and date are copied from the stored document, so that the two rows can't
        // disagree. The rate is 18 whatever the amounts are.
        const Variant documento = PegarValorCampo("LCTOFIS" + lado, "CODIGOESTAB, DATALCTOFIS", "CHAVELCTOFIS" + lado + " = ?", {chave});
        Filha(
            lado, "CFOP", chave,
            "CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO, CODIGOESTAB, DATALCTOFIS, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO, VALORIMPOSTO, CODIGOTABCTBFIS",
            {cfop, tipo, 18, documento[0], documento[1], valor, base, imposto, tabela});
    }
    static void Apurado(int estab, int imposto, TDateTime de = Inicio, TDateTime ate = Fim)
    {
        Linha("PERIODOAPURADOFIS", "CODIGOESTAB, TIPOIMPOSTO, DATAINICIAL, DATAFINAL, ATUALIZADO", {estab, imposto, de, ate, "1"});
    }
    /// The rows of a select as "1,a; 2,b".
    static QString Linhas(const QString &sql)
    {
        QStringList linhas;
        // Nothing is escaped, so a comma inside a text looks like one more column. A select
        // without rows gives an empty string.
        for (const auto lidas = ExecutarSQL(sql); !lidas->Eof(); lidas->Next()) {
            QStringList valores;
            for (int i = 0; i < lidas->FieldCount(); ++i)
                valores << lidas->Fields(i).AsVariant().AsString();
            linhas << valores.join(',');
        }
        return linhas.join("; ");
    }
    /// The message with which the action is refused; empty when it passes.
    static QString Recusa(const std::function<void()> &acao)
    {
        try {
            acao();
        } catch (const Exception &erro) {
            // Only Exception and its descendants count as a refusal; anything else passes through
            // to the test.
            return erro.Message();
        }
        return {};
    }
};
using Livros = LivrosSobre<BancoDeTeste>;
