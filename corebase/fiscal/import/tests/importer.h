/*
 * Gives the tests an importer that can be driven record by record, and fixtures that prepare the
 * database for it. A document is entered as Nota, then Item, then Fechar, which share the
 * importer's current number, person, CFOP, product and key; Documento does all of this in one
 * call. Import builds a new importer with Novo and writes with Gravar, and BothSides runs one test
 * body for entries and for exits. Records count for the key that is current when they are entered,
 * so the header has to come last.
 */
#pragma once
#include "nFisDPImportarLctoFis_U.h"
#include "nLivrosDeTeste.h"

namespace importing {

using namespace nFisDPImportarLctoFis_U;

/// The least that an importer does around the engine.
class TnImportador : public TnFisDPImportarLctoFis {
public:
    using TnFisDPImportarLctoFis::FDadosAuxProd;
    std::function<void()> AoGravar;
    int Frete = ciOutras;

    void Executar() override
    {
        // The datasets need their columns before a document can be entered; those without a table
        // name are skipped, as there is no table to take the columns from. The keys and the import
        // table are loaded here as well, so settings such as TabelaImportacao must be made before.
        TnFisDPImportarLctoFis::Executar();
        for (TnTabelaImportada *dados : Tabelas())
            if (!dados->Tabela.isEmpty())
                CriarEstruturaCDS(dados->Tabela, *dados);
        CarregarChaveLctoFisEnt();
        CarregarChaveLctoFisSai();
        CarregarChaveLctoFisEntRetido();
        CarregarChaveLctoBem();
        CarregarTabelaImportacao();
    }
    int ImportarFrete(int64_t) override { return Frete; }
    int ImportarDesconto(int64_t) override { return Desconto; }
    int Desconto = ciOutras;
    void DepoisGravarRegistroBD() override
    {
        if (AoGravar)
            AoGravar();
    }

    void Nota(int numero, TDateTime data = EncodeDate(2024, 3, 15))
    {
        NFNumero = numero;
        NFEspecie = "NFE";
        // Issue and arrival get the same date; a test that needs them apart changes DataLctoFis
        // afterwards.
        DataLctoFis = DataLctoFisSaiEnt = data;
        CodigoPessoaLctoFis = 7;
    }
    /// An item with ICMS at 18 %, IPI at 10 % on top and PIS/COFINS.
    void Item(bool entrada, int seq, int64_t cfop, double valor, const QString &referencia = "A", double frete = 0)
    {
        // CFOP and product are set before the records: an exit copies CodigoProdutoLctoFis, which
        // has to be that of this item.
        CFOP = cfop;
        ProcessarProduto({.ItemDescr = "Parafuso " + referencia, .Referencia = referencia, .Unidade = "UN"});
        // Entry and exit records are different types with the same field names, so a generic
        // lambda fills either.
        const auto item = [&](auto registro) {
            registro.Seq = seq;
            registro.Quantidade = 2;
            registro.ValorTotal = registro.BaseCalculoIPI = valor;
            registro.ValorIPI = valor / 10;
            registro.VlrFrete = frete;
            return registro;
        };
        const auto icms = [&](auto registro) {
            registro.CodigoCFOP = cfop;
            registro.TipoImposto = 1;
            // The worth includes IPI and freight: 100 with a freight of 7 gives 117.
            registro.ValorContabilImposto = valor * 1.1 + frete;
            registro.BaseCalculoImposto = valor;
            registro.ValorImposto = valor * 0.18;
            return registro;
        };
        if (entrada) {
            ProcessarItemNFEN(item(TnInsItensEnt()));
            ProcessarICMSISSEnt(icms(TnInsLctoFisEntCFOP{.AliqImposto = 18}));
        } else {
            ProcessarItemNFSA(item(TnInsItemNFSA{.CodigoProduto = CodigoProdutoLctoFis}));
            ProcessarICMSISSSai(icms(TnInsLctoFisSaiCFOP{.ALiqImposto = 18}));
        }
        PisCofins(entrada, seq, valor);
    }
    void PisCofins(bool entrada, int seq, double base, const QString &conta = {})
    {
        const auto imposto = [&](auto registro) {
            registro.Seq = seq;
            registro.BaseCalculoPisCofins = base;
            registro.Quantidade = 1000;
            registro.CSTPis = registro.CSTCofins = 2;
            registro.AliqPis = 1;
            registro.AliqCofins = 2;
            registro.ValorPis = base / 100;
            registro.ValorCofins = base / 50;
            registro.ContaCtbEFD = conta;
            return registro;
        };
        if (entrada)
            ProcessarPISCOFINSEnt(imposto(TnInsPisCofinsEnt()));
        else
            ProcessarPISCOFINSSai(imposto(TnInsPisCofinsSai{.CodigoProduto = CodigoProdutoLctoFis}));
    }
    /// The header; then the key of the next document.
    void Fechar(bool entrada, double valor = 110, const QString &chaveAcesso = {})
    {
        int64_t &chave = entrada ? ChaveLctoFisEnt : ChaveLctoFisSai;
        const int64_t antes = chave;
        if (entrada)
            ProcessarLctoFisEnt({.EmitenteNF = "T", .ValorContabil = valor, .ChaveNFeEnt = chaveAcesso, .CodModelo = "55"});
        else
            ProcessarLctoFisSai({.ValorContabil = valor, .ChaveNFeSai = chaveAcesso, .CodModelo = "55"});
        // Moves on by one only if the importer has not moved the key itself, as it does when it
        // splits a note by IPI. Otherwise a key would be left out.
        chave += chave == antes;
    }
    /// A whole document of one item and one instalment.
    void Documento(bool entrada, int numero, TDateTime data = EncodeDate(2024, 3, 15), const QString &chaveAcesso = {})
    {
        Nota(numero, data);
        Item(entrada, 1, entrada ? 1102 : 5102, 100);
        // Read before Fechar moves on, so that the bill and its instalment name this document.
        // Their 110 is the item's 100 with 10 % of IPI.
        const int64_t chave = entrada ? ChaveLctoFisEnt : ChaveLctoFisSai;
        const TnInsDuplicata duplicata{chave, "123", "", data};
        const TnInsDuplicataParcela parcela{chave, 7, "123", 110, data, data + 30};
        entrada ? ProcessarDuplicataEnt(duplicata) : ProcessarDuplicataSai(duplicata);
        entrada ? ProcessarDuplicataEntParcela(parcela) : ProcessarDuplicataSaiParcela(parcela);
        Fechar(entrada, 110, chaveAcesso);
    }
};

/// Company 1 with its CFOPs, and an importer that is ready for documents.
class Import : public Livros {
protected:
    void SetUp() override
    {
        Livros::SetUp();
        Executar("insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (1)");
        // All of them bear ICMS, but only 1101, 2101, 5101, 6101 and 7101 bear IPI.
        for (const int cfop : {1101, 1102, 1202, 1551, 2101, 5101, 5102, 5109, 5202, 6101, 7101, 7358})
            Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAICMS, APURAIPI", {1, cfop, "1", cfop % 1000 == 101 ? "1" : "0"});
        // Novo asks for the importer by this name, so the class must be registered first.
        pacote.Classe<TnImportador>("TnImportador");
        Novo();
    }
    void TearDown() override
    {
        // The importer has to go before the base class takes down what it works on.
        m.reset();
        Livros::TearDown();
    }
    void Novo(const std::function<void()> &configurar = {})
    {
        m = ExigirDMNovo<TnImportador>("TnImportador");
        m->CodigoEmpresa = m->CodigoEstab = 1;
        m->DataInicial = Inicio;
        m->DataFinal = Fim;
        m->IncluirProduto = m->DeletarAnteriores = m->PossuiSPED = true;
        m->ItemEstab = &m->MsgTree(ntMsgInformacao, "Filial 1");
        // Runs before Executar, which already uses the settings made here.
        if (configurar)
            configurar();
        m->Executar();
    }
    void Gravar()
    {
        m->GravarRegistrosBD(false);
        EXPECT_FALSE(m->TemErro) << m->Mensagens.Texto().toStdString();
    }
    // Counts how often the text occurs in all messages together, not how many messages contain it.
    int Ditas(const QString &texto) const { return int(m->Mensagens.Texto().count(texto)); }

    TnPacote pacote{"teste"};
    TnDMPtr<TnImportador> m;
};

/// The same for entries and for exits; "#" in a statement is ENT or SAI.
class BothSides : public Import, public testing::WithParamInterface<bool> {
protected:
    const bool entrada = GetParam();
    const QString lado = entrada ? "ENT" : "SAI";
    // The sign is replaced wherever it stands, in table and column names alike, and in text values
    // too.
    std::string Ler(QString sql) const { return Linhas(sql.replace('#', lado)).toStdString(); }
};

}

// A macro and not a function, so that a failure is reported at the line of the test.
#define EXPECT_ROWS(sql, esperadas) EXPECT_EQ(Linhas(sql).toStdString(), esperadas)
