/*
 * Enters fiscal documents in a test database, runs a process on them and gives its rows as one
 * text to compare. Nota writes a document; Da, and Item through it, read establishment and date
 * back from it, so the document must come first. Parcela adds duplicates, instalments and
 * payments. All builders end in Incluir, where the columns a test names replace the defaults.
 * Rodar then executes the process and Ver turns its dataset into text.
 */
#pragma once
#include "nLivrosDeTeste.h"
#include "nDMPowerParam.h"
#include "nUtil.h"

/// The books with the desk open, and builders that take their further columns by name.
template <class Base> class MesSobre : public LivrosSobre<Base> {
protected:
    using Colunas = std::vector<std::pair<QString, Variant>>;
    using LivrosSobre<Base>::Dia, LivrosSobre<Base>::Inicio, LivrosSobre<Base>::Fim;
    // Dates on either side of the month that Rodar sets, for documents paid later and payments
    // that fall outside it.
    inline static const TDateTime Fevereiro = EncodeDate(2024, 2, 10), Abril = EncodeDate(2024, 4, 10);

    void SetUp() override
    {
        LivrosSobre<Base>::SetUp();
        // What one test stores with Selecao().SetParam must not reach the next.
        Selecao().LimparSelecao();
        Base::AbrirPacotes({"realtydict", "fiscaldesk"});
    }

    /// A row of company 1; of two values for a column the later one counts.
    static void Incluir(const QString &tabela, Colunas colunas, const Colunas &outras = {})
    {
        // insert leaves a column alone that is already in the map, so outras has to go in first to
        // win over the defaults in colunas.
        std::map<QString, Variant> todas(outras.begin(), outras.end());
        todas.insert(colunas.begin(), colunas.end());
        QStringList nomes;
        VariantList valores;
        for (const auto &[nome, valor] : todas) {
            nomes << nome;
            valores.push_back(valor);
        }
        LivrosSobre<Base>::Linha(tabela, nomes.join(", "), valores);
    }
    static void Natureza(int cfop, const Colunas &outras = {})
    {
        Incluir("CFOP", {{"CODIGOESTAB", 1}, {"CODIGOCFOP", cfop}, {"DESCRCFOP", "Natureza"}}, outras);
    }
    // The document number follows from the key: document 3 has NUMERONF 503, which tests can look
    // for.
    static void Nota(const QString &lado, int chave, double valor, const Colunas &outras = {})
    {
        Incluir("LCTOFIS" + lado,
                {{"CHAVELCTOFIS" + lado, chave},
                 {"CODIGOESTAB", 1},
                 {"DATALCTOFIS", Dia},
                 {"NUMERONF", 500 + chave},
                 {"CODIGOPESSOA", 7},
                 {"VALORCONTABIL", valor}},
                outras);
    }
    /// A child row with the establishment and date of its document.
    static void Da(const QString &lado, const char *filha, int chave, const Colunas &colunas)
    {
        // Read from the stored row, not assumed, since a test may have given the document another
        // establishment or date.
        const Variant nota = PegarValorCampo("LCTOFIS" + lado, "CODIGOESTAB, DATALCTOFIS", "CHAVELCTOFIS" + lado + " = ?", {chave});
        Incluir("LCTOFIS" + lado + filha, {{"CHAVELCTOFIS" + lado, chave}, {"CODIGOESTAB", nota[0]}, {"DATALCTOFIS", nota[1]}}, colunas);
    }
    /// A line by CFOP whose base is its value.
    static void Item(const QString &lado, int chave, int cfop, double valor, double aliquota = 10, int tipo = 1, Colunas outras = {})
    {
        // The tax follows from value and rate: 200 at 18 gives a VALORIMPOSTO of 36.
        outras.insert(outras.end(),
                      {{"CODIGOCFOP", cfop},
                       {"TIPOIMPOSTO", tipo},
                       {"ALIQIMPOSTO", aliquota},
                       {"VALORCONTABILIMPOSTO", valor},
                       {"BASECALCULOIMPOSTO", valor},
                       {"VALORIMPOSTO", valor * aliquota / 100}});
        Da(lado, "CFOP", chave, outras);
    }
    struct Pagamento {
        TDateTime Data;
        double Valor, Desconto = 0;
    };
    /// An instalment of the document's duplicate, which has the document's key unless another is given.
    static void Parcela(const QString &lado, int chave, const char *numero, double valor, const std::vector<Pagamento> &pagamentos,
                        int duplicata = 0)
    {
        // The key columns that duplicate, instalment and payments share. For entries the supplier
        // is one of them, as their duplicates are numbered within it.
        Colunas dona{{"CODIGOESTAB", 1}, {"CHAVEDUPLICATA" + lado, duplicata ? duplicata : chave}};
        if (lado == "ENT")
            dona.emplace_back("CODIGOPESSOA", PegarValorCampo("LCTOFISENT", "CODIGOPESSOA", "CHAVELCTOFISENT = ?", {chave}));
        // Only the first instalment of a document creates its duplicate; further calls find it and
        // add to it.
        if (!PegarTemRegistro("DUPLICATA" + lado, "CHAVELCTOFIS" + lado + " = ?", {chave}))
            Incluir("DUPLICATA" + lado, dona, {{"CHAVELCTOFIS" + lado, chave}});
        // Added only now, because the row of the duplicate itself has no instalment number.
        dona.emplace_back("NUMEROPARCELA", numero);
        Incluir("DUPLICATA" + lado + "PARCELA", dona, {{"VALORPARCELA", valor}});
        int seq = 0;
        // SEQ follows the order of the list and starts at 1 for each instalment, so of two
        // payments on one day the one listed first is the earlier.
        for (const Pagamento &pago : pagamentos)
            Incluir("DUPLICATA" + lado + "PGTO", dona,
                    {{"SEQ", ++seq}, {"DATAPGTO", pago.Data}, {"VALORPAGO", pago.Valor}, {"VALORDESCONTO", pago.Desconto}});
    }

    /// Sets company 1 and March, then the given parameters, and runs.
    static void Rodar(TnDMPowerParam &processo, const Colunas &parametros = {})
    {
        processo.Param("pCodigoEmpresa") = 1;
        processo.Param("pDataInicial") = Inicio;
        processo.Param("pDataFinal") = Fim;
        // Set after company and period, so that a test can replace these too.
        for (const auto &[nome, valor] : parametros)
            processo.Param(nome) = valor;
        processo.Executar();
    }
    /// These columns of all rows as "A 5102 100; B 1102 -", where "-" is null.
    static QString Ver(TnClientDataSet &dados, const QString &colunas)
    {
        // Rounding to six digits keeps binary remainders out of the comparison. An empty text,
        // unlike null, shows as nothing between two spaces, and a dataset without rows gives an
        // empty string.
        QStringList linhas;
        dados.ForEach([&] {
            QStringList valores;
            for (const QString &nome : colunas.split(u' ')) {
                const Variant valor = dados[nome].AsVariant();
                valores << (valor.IsNull() ? "-" : valor.IsNumeric() ? NumeroParaTexto(RoundValor(valor.AsFloat(), 6)) : valor.AsString());
            }
            linhas << valores.join(u' ');
        });
        return linhas.join("; ");
    }
};
using Mes = MesSobre<BancoDeTeste>;
