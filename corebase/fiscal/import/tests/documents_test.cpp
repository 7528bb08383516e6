/*
 * Runs documents through the importer, saves them and compares the rows that reach the database,
 * for entries, exits or both. The usual path is Nota, then items and other child records, then
 * Fechar with the header, then Gravar; some tests read the datasets in memory instead. Novo starts
 * a fresh importer, while the database keeps what earlier rounds of the same test saved. The later
 * tests add a client for the portal and a local server that answers it.
 */
#include "importer.h"
#include "nFisDocumentoCancelado.h"
#include "nFisImportarMapas.h"
#include "nHTTP.h"
#include "nHashBobJenkins.h"
#include "nServidorDeTeste.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QScopeGuard>

namespace importing {

// Rows are merged by the rate as it is stored, with two decimals, and the sum is rounded only at
// the end: 18.0 and 18.001 both become 18.00 and give 1.004 + 1.004 = 2.008, saved as 2.01.
// Rounding each value first would give 2.00. The rate 17.99 keeps a row of its own with 1.00.
TEST_P(BothSides, RatesThatTheTableCannotTellApartShareARow)
{
    Executar("insert into TABELACTBFIS (CODIGOEMPRESA, CODIGOTABCTBFIS) select distinct CODIGOEMPRESA, 4 from CFOP");
    Executar("update CFOP set CODIGOTABCTBFISVLRCONTABIL = 4");
    m->Contabiliza = true;
    m->Nota(1);
    for (const double aliquota : {18.0, 18.001, 17.99})
        entrada ? m->ProcessarICMSISSEnt({.TipoImposto = 1, .CodigoCFOP = 1102, .AliqImposto = aliquota, .ValorImposto = 1.004})
                : m->ProcessarICMSISSSai({.TipoImposto = 1, .ValorImposto = 1.004, .CodigoCFOP = 5102, .ALiqImposto = aliquota});
    m->Fechar(entrada);
    Gravar();
    EXPECT_EQ(
        Ler("select cast(ALIQIMPOSTO * 100 as integer), cast(VALORIMPOSTO * 100 as integer), CODIGOTABCTBFIS from LCTOFIS#CFOP order by 1"),
        "1799,100,4; 1800,201,4");
}

// Cancelling clears the amounts but keeps the rows, the rates and the product's quantity; the
// quantity for PIS and COFINS is cleared too. The two ways differ in the header and the
// instalment: a document that comes cancelled has CANCELADA 1, CDSITUACAO 2 and an instalment of
// 0, while after ZerarDocumento these read 0, 0 and 110.
TEST_P(BothSides, ACancelledDocumentKeepsItsRowsWithoutValues)
{
    Executar("insert into TABELAIMPORTACAOREGRA values (4, 1, 2, 'vlrProduto', 'vlrProduto')");
    for (const bool depois : {false, true}) { // it was cancelled when it came, or is now
        // The second round brings the same number again, and the queries below expect a single
        // row, so this import has to replace the cancelled document of the first round.
        Novo([&] { m->TabelaImportacao = 4; });
        m->NotaCanc = !depois;
        m->Nota(1);
        TnInsSubTributSai stSaida{.Seq = 1, .ValorSubTribut = 50};
        TnInsLctoFisEntSubTribut stEntrada{.Seq = 1, .ValorSubTribut = 50, .ValorICMSEfetivo = 50};
        entrada ? m->ProcessarSubTributEnt(stEntrada) : m->ProcessarSubTributSai(stSaida);
        entrada ? m->ProcessarRetidosEnt({.AliqIRRF = 1.5, .ValorIRRF = 15}) : m->ProcessarRetidosSai({.AliqIRRF = 1.5, .ValorIRRF = 15});
        if (!entrada)
            m->ProcessarLctoFisSaiRetidoPagamento({Dia, 1, 1, 1000, 15});
        const TnInsLctoFisComplementar complemento{.Seq = 1, .CodigoOperacaoFis = 1, .ValorCompl = 3};
        entrada ? m->ProcessarLctoFisEntCompl(complemento) : m->ProcessarLctoFisSaiCompl(complemento);
        m->Documento(entrada, 1);
        Gravar();
        EXPECT_EQ(Ler("select CANCELADA, CDSITUACAO, CDMODELO from LCTOFIS#"), depois ? "0,0,55" : "1,2,55");
        EXPECT_EQ(Ler("select VALORPARCELA from DUPLICATA#PARCELA"), depois ? "110" : "0");
        if (depois) {
            // A row in SPEDC191 is added by hand under the saved key, to show that ZerarDocumento
            // reaches this table as well.
            const Variant chave = Valor(QString("select CHAVELCTOFIS%1 from LCTOFIS%1").arg(lado));
            Linha("LCTOFIS" + lado + "SPEDC191", "CHAVELCTOFIS" + lado + ", VALORFCPST", {chave, 5});
            ZerarDocumento(lado, 1, chave.AsInteger());
            EXPECT_EQ(Ler("select VALORFCPST from LCTOFIS#SPEDC191"), "0");
        }
        EXPECT_EQ(Ler("select VALORCONTABIL, VALORIPI from LCTOFIS#"), "0,0");
        EXPECT_EQ(Ler("select VALORCONTABILIMPOSTO, VALORIMPOSTO, ALIQIMPOSTO from LCTOFIS#CFOP"), "0,0,18");
        EXPECT_EQ(Ler("select QUANTIDADE, VALORTOTAL, VALORIPI, TIPOESTOQUE from LCTOFIS#PRODUTO"), "2,0,0,1");
        EXPECT_EQ(Ler("select BASECALCULOPISCOFINS, RECEITAPISCOFINS, QUANTIDADE, VALORCOFINS, ALIQCOFINS from LCTOFIS#PISCOFINS"),
                  "0,0,0,0,2");
        EXPECT_EQ(Ler("select VALORSUBTRIBUT, coalesce(VALORICMSEFETIVO, 0) from LCTOFIS#SUBTRIBUT"), "0,0");
        EXPECT_EQ(Ler("select VALORIRRF, ALIQIRRF from LCTOFIS#RETIDO"), "0,1.5");
        if (!entrada)
            EXPECT_ROWS("select BASECALCULO, VALOR from LCTOFISSAIRETIDOPAGAMENTO", "0,0");
        EXPECT_EQ(Ler("select VALORCOMPL from LCTOFIS#COMPL"), "0");
    }
}

// A note with two CFOPs that bear IPI is split in two. The lower one, 1101 or 5101, takes key 10
// though its item comes second, the other takes 11, and the next free key is 12. The item without
// IPI joins the first document, which is therefore worth 110 + 55 = 165.
TEST_P(BothSides, EachCFOPWithIPIBecomesADocument)
{
    Linha("OPCAOIPI", "CODIGOESTAB, DATAIPI, APURAIPI", {1, EncodeDate(2020, 1, 1), 1});
    // For an entry these are 1101, 2101 and 1102, for an exit 5101, 6101 and 5102. SetUp sets
    // APURAIPI just for the codes that end in 101.
    const int primeiro = entrada ? 1101 : 5101, segundo = primeiro + 1000, semIPI = primeiro + 1;
    // A reference, so that the check after the header sees how far the importer itself moved the
    // key.
    int64_t &chave = entrada ? m->ChaveLctoFisEnt : m->ChaveLctoFisSai;
    chave = 10;
    // The freight of 7 has to land in the exempt part of IPI, so that the second document adds up:
    // 200 + 20 + 7 = 227.
    m->Frete = ciIsentas;
    // The rural contribution now falls on the same CFOPs as IPI, which leaves the item worth 55
    // out of its base: 110 + 227 = 337.
    Executar("update CFOP set APURAFUNRURAL = APURAIPI");
    m->Nota(1);
    const TnInsLctoFisComplementar complemento{.Seq = 1, .CodigoOperacaoFis = 1, .CODIGOCFOP = segundo};
    entrada ? m->ProcessarLctoFisEntCompl(complemento) : m->ProcessarLctoFisSaiCompl(complemento);
    m->Item(entrada, 1, segundo, 200, "A", 7);
    m->Item(entrada, 2, primeiro, 100);
    m->Item(entrada, 3, semIPI, 50);
    // Only the item's number is given here; the key has to come from the document that took the
    // item.
    for (const int seq : {1, 2})
        entrada ? m->ProcessarSpedFisEntProdC173({.Seq = seq}) : m->ProcessarSpedFisSaiProdC173({.Seq = seq});
    // The bill is not split: it is saved once, under the first key 10, whatever the 1 given here.
    entrada ? m->ProcessarDuplicataEnt({1}) : m->ProcessarDuplicataSai({1});
    // Amounts of the whole note are shared out. The 33.71 is divided by the contribution's base,
    // 110 and 227 of 337, into 11.00 and 22.71; the 39.2 by the full worth, 165 and 227 of 392,
    // into 16.5 and 22.7.
    entrada ? m->ProcessarLctoFisEnt({.ValorContabil = 392, .BaseCalculoFunRural = 337, .ValorFunRural = 33.71, .CodModelo = "55"})
            : m->ProcessarLctoFisSai({.ValorContabil = 392, .AcrescimoFinanceiro = 39.2, .CodModelo = "55"});
    EXPECT_EQ(chave, 12);
    // With a single CFOP that bears IPI nothing is split: this note stays one document of 220, and
    // its IPI columns show the zeros of a header that was given none.
    m->Nota(2);
    m->Item(entrada, 1, primeiro, 100);
    m->Item(entrada, 2, semIPI, 100);
    m->Fechar(entrada, 220);
    Gravar();
    EXPECT_EQ(Ler("select CHAVELCTOFIS#, NUMERONF, CDMODELO, VALORCONTABIL, BASECALCULOIPI, VALORIPI, ISENTASIPI, OUTRASIPI, VLRFRETE "
                  "from LCTOFIS# order by 1"),
              "10,1,55,165,150,15,0,0,0; 11,1,55,227,200,20,7,0,7; 12,2,55,220,0,0,0,0,0");
    for (const char *filha : {"CFOP", "PRODUTO", "PISCOFINS"})
        EXPECT_EQ(Ler(QString("select CODIGOCFOP from LCTOFIS#%1 where CHAVELCTOFIS# = 11").arg(filha)), std::to_string(segundo));
    EXPECT_EQ(Ler("select SEQ, CHAVELCTOFIS# from LCTOFIS#PRODUTOSPEDC173 order by 1"), "1,11; 2,10");
    EXPECT_EQ(Ler("select CHAVELCTOFIS# from DUPLICATA#"), "10");
    EXPECT_EQ(Ler("select CHAVELCTOFIS# from LCTOFIS#COMPL"), "11");
    if (entrada)
        EXPECT_ROWS("select BASECALCULOFUNRURAL, VALORFUNRURAL from LCTOFISENT where NUMERONF = 1 order by CHAVELCTOFISENT",
                    "110,11; 227,22.71");
    else
        EXPECT_ROWS("select ACRESCIMOFINANCEIRO from LCTOFISSAI where NUMERONF = 1 order by CHAVELCTOFISSAI", "16.5; 22.7");

    // Establishment 2 was given no row in OPCAOIPI.
    m->CodigoEstab = 2;
    EXPECT_FALSE(m->ApuraIPI());
}

TEST_F(Import, ADiscountComesOffThePartsOfIPIOnce)
{
    // Exempt 40 and others 60, freight 5, discount 10: the document is worth 95.
    const std::pair<int, const char *> casos[] = {{ciOutras, "40 55"}, {ciIsentas, "30 65"}, {0, "40 55"}};
    m->Frete = ciOutras;
    m->Nota(1);
    // Taken before Fechar, which moves on to the next key.
    const int64_t chave = m->ChaveLctoFisEnt;
    m->Item(true, 1, 1101, 100, "A", 5);
    m->Fechar(true, 95);
    TnClientDataSet &item = m->cdsLctoFisEntProduto, &nota = m->cdsLctoFisEnt;
    // Item entered the product with IPI, so these columns are overwritten to get the mix of the
    // example; its freight of 5 stays.
    item.Edit();
    for (const auto &[coluna, valor] :
         {std::pair{"BASECALCULOIPI", 0}, {"VALORIPI", 0}, {"ISENTASIPI", 40}, {"OUTRASIPI", 60}, {"VALORDESCONTO", 10}})
        item[coluna] = valor;
    item.Post();
    // The same note is corrected three times, so each call must start again from the item or the
    // discount would pile up. With ciOutras the others are 60 + 5 - 10 = 55. With ciIsentas the
    // exempt part is 40 - 10 = 30 and the others are 65. With 0 the discount still comes off the
    // others, 55 again.
    for (const auto &[lugar, partes] : casos) {
        m->Desconto = lugar;
        m->CorrigeValorIPI(nota, item, chave);
        EXPECT_EQ(nota["ISENTASIPI"].AsString() + ' ' + nota["OUTRASIPI"].AsString(), partes) << lugar;
    }
}

TEST_F(Import, AFixedAssetGivesItsCreditUnlessThePurchaseIsCancelled)
{
    // Document 1 goes first with another access key, to show that the asset takes the key of its
    // own note. The asset is entered before the header, so access key, model and issuer can reach
    // it only with Fechar.
    const auto comprar = [&] {
        m->Documento(true, 1, Dia, "ANTES");
        m->Nota(2, EncodeDate(2024, 3, 31));
        m->DataLctoFis = EncodeDate(2024, 2, 28); // it was issued a month before it came
        // Only the item with a description becomes an asset; the blank one counts just for the
        // CFOP row. Each has a base of 1000, a tax of 180 and 5 of others.
        for (const char *descricao : {"Torno", " "})
            m->ProcessarICMSISSEnt({descricao, 1, 1551, 18, 1000, 1000, 180, 0, 5});
        m->CFOP = 1551;
        m->ProcessarLctoFisEntCompl({.Seq = 1, .CodigoOperacaoFis = 1, .ValorCompl = 50, .CODIGOCFOP = 1551, .ALIQIMPOSTO = 18});
        TnInsLctoFisEntSubTribut st{.Seq = 1, .AliqImpostoCFOP = 18};
        m->ProcessarSubTributEnt(st);
        m->ProcessarLctoFisEntCFOPDet({.CODIGOCFOP = 1551, .TIPOIMPOSTO = 1, .ALIQIMPOSTO = 18});
        // The log is read before the header is there: the total is so far the 77 of this record,
        // or 0 for a cancelled note, and the date is that of issue. Fechar then changes the same
        // row to 2000.
        m->ProcessarRetidosEnt({.ValorContabil = 77});
        EXPECT_EQ(m->cdsLogs["Log"].Text(), "Gravado Ent. Ret.");
        EXPECT_EQ(m->cdsLogs["Doc"].AsString().toStdString(),
                  "1 | Mod. NFE | Ser.  | Num. 2 | Data 28/02/2024 | Vlr Total " + std::string(m->NotaCanc ? "0" : "77") + " | Emitente 7");
        m->Fechar(true, 2000, "ESTA");
        Gravar();
    };
    comprar();
    EXPECT_EQ(GetFieldRecordValues(m->cdsLogs, "Log"), (VariantList{"C", "C"}));
    EXPECT_TRUE(m->cdsLogs["Doc"].AsString().contains("Vlr Total 2000"));
    // The CFOP row shows no credit: for both items the base joins the others, 2 x (1000 + 5) =
    // 2010, and the rate falls to 0.
    EXPECT_ROWS("select ALIQIMPOSTO, BASECALCULOIMPOSTO, VALORIMPOSTO, OUTRASIMPOSTO from LCTOFISENTCFOP where CODIGOCFOP = 1551",
                "0,0,0,2010");
    // These three were given a rate of 18 and must follow the CFOP row down to 0.
    EXPECT_ROWS("select C.ALIQIMPOSTO, S.ALIQIMPOSTOCFOP, D.ALIQIMPOSTO from LCTOFISENTCOMPL C, LCTOFISENTSUBTRIBUT S, LCTOFISENTCFOPDET D",
                "0,0,0");
    // The credit of 180 stands here instead. The limit is the last day of a February in a leap
    // year.
    EXPECT_ROWS(
        "select DESCRBEM, NUMERONF, VALORCONTABIL, VALORCREDITOICMS, DATALIMITECALCULO, CHAVENFEENT, CDMODELO, EMITENTENF from LCTOBEM",
        "Torno,2,1000,180,29/02/2028,ESTA,55,T");
    // Importing the same purchase again replaces the asset, and importing it as cancelled removes
    // it.
    Novo();
    comprar();
    EXPECT_ROWS("select count(*) from LCTOBEM", "1");
    Novo();
    m->NotaCanc = true;
    comprar();
    EXPECT_ROWS("select count(*) from LCTOBEM", "0");
}

TEST_F(Import, WhatWasTypedAsWithheldIsNotDueForACancelledEntry)
{
    for (const bool importada : {false, true}) { // the cancellation comes with a file, or is made in the registry
        Novo();
        for (const int numero : {1, 2})
            m->Documento(true, numero);
        Gravar();
        const Variant chave = Valor("select CHAVELCTOFISENT from LCTOFISENT where NUMERONF = 1");
        Executar("delete from LCTOFISENTRETIDO");
        // The first is tied by the key, the others by what the document says.
        Executar("delete from LCTOCTB");
        for (const auto &[retido, entrada, numero] : {std::tuple{91, chave, 1}, {92, Variant(), 1}, {93, Variant(), 2}}) {
            // CHAVEORIGEM ties the accounting entry to the withheld row: RE and the key filled up
            // to ten digits, such as RE0000000091. Once the withheld value is cleared, this entry
            // has to go too.
            Linha("LCTOCTB", "CODIGOESTAB, CHAVELCTOCTB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB, CHAVEORIGEM",
                  {1, retido, Dia, Dia, 15, QString("RE00000000%1").arg(retido)});
            // Person 7, NFE and 15/03/2024 repeat what Nota sets, because row 92 has no key and
            // must be found by them and the number. Row 93 belongs to note 2 and must keep its 15.
            Linha("LCTOFISENTRETIDO",
                  "CODIGOESTAB, CHAVELCTOFISENTRETIDO, CHAVELCTOFISENT, CODIGOPESSOA, NUMERONF, ESPECIENF, DATALCTOFIS, ORIGEMDADO, "
                  "ALIQIRRF, VALORIRRF",
                  {1, retido, entrada, 7, numero, "NFE", EncodeDate(2024, 3, 15), 2, 1.5, 15});
        }
        if (importada) {
            Novo();
            m->NotaCanc = true;
            m->Documento(true, 1);
            Gravar();
        } else {
            // The assets get keys 91 and 92 for notes 1 and 2. Cancelling in the registry clears
            // the credit but keeps the row, unlike importing the purchase as cancelled, which
            // removes the asset.
            for (const int numero : {1, 2})
                Linha("LCTOBEM", "CODIGOESTAB, CHAVELCTOBEM, CODIGOPESSOA, NUMERONF, ESPECIENF, DATALCTOFIS, VALORCREDITOICMS",
                      {1, 90 + numero, 7, numero, "NFE", EncodeDate(2024, 3, 15), 180});
            ZerarDocumento("ENT", 1, chave.AsInteger());
            EXPECT_ROWS("select VALORCREDITOICMS from LCTOBEM order by CHAVELCTOBEM", "0; 180");
        }
        EXPECT_ROWS("select VALORIRRF, ALIQIRRF from LCTOFISENTRETIDO order by CHAVELCTOFISENTRETIDO", "0,1.5; 0,1.5; 15,1.5") << importada;
        EXPECT_ROWS("select CHAVELCTOCTB from LCTOCTB", "93") << importada;
    }
}

TEST_F(Import, TheLogTellsSuppliersApartWhoNumberAlike)
{
    // Four calls leave two rows, because the person is part of what tells rows apart; in each row
    // the later C has replaced the D.
    for (const int pessoa : {7, 8}) {
        m->Nota(12);
        m->CodigoPessoaLctoFis = pessoa;
        for (const char *codigo : {"D", "C"}) // one row each, of its last news
            m->AddDocLog("E", codigo);
    }
    EXPECT_EQ(GetFieldRecordValues(m->cdsLogs, "Log"), (VariantList{"C", "C"}));
}

TEST_F(Import, SubstitutionAndWithheldTaxesAddUpOrAreReplaced)
{
    m->Nota(1);
    TnInsSubTributSai saida{.Seq = 1, .ValorSubTribut = 3, .CodigoObs = "X", .CodigoProduto = -1};
    // Without an operation the code follows from the CFOP: 11402 for 5405 and 11403 for 6404. A
    // given 11424 is kept, and only that row keeps the X. The product -1 is saved as empty. Seq is
    // set once, yet the rows are numbered 1 to 3.
    for (const auto &[cfop, operacao] : {std::pair{5405, 0}, {6404, 0}, {6404, 11424}}) {
        m->CFOP = cfop;
        saida.CodigoOperacaoFis = operacao;
        m->ProcessarSubTributSai(saida);
    }
    // The values add up to 30, while the rate and the PIS code are those of the last record, 2 and
    // 6. The date missing from the second record does not wipe out the first one's.
    m->ProcessarRetidosSai({.AliqIRRF = 1, .ValorIRRF = 10, .CodigoPIS = 5, .DataPrevISSQN = Dia});
    m->ProcessarRetidosSai({.AliqIRRF = 2, .ValorIRRF = 20, .CodigoPIS = 6});
    // The second payment has the same pair of ones and takes the place of the first, so 20 is
    // saved and not 30. Its empty date is stored as 30/12/1899, day zero of a TDateTime.
    m->ProcessarLctoFisSaiRetidoPagamento({Dia, 1, 1, 100, 10});
    m->ProcessarLctoFisSaiRetidoPagamento({{}, 1, 1, 200, 20});
    m->Fechar(false);
    for (const char *estado : {"SC", "PR"}) {
        // A new record in each round starts at Seq 1, and the call raises it to 2. Both rounds
        // still end in one row: the bases add up to 20 and the state stays that of the first, SC.
        TnInsLctoFisEntSubTribut compra{.Seq = 1, .BaseCalculoSubTrib = 10, .CodigoProduto = -1, .SiglaEstado = estado};
        m->ProcessarSubTributEnt(compra);
        EXPECT_EQ(compra.Seq, 2);
        m->ProcessarLctoFisEntCFOPDet({.CODIGOCFOP = 1102, .TIPOIMPOSTO = 1, .ALIQIMPOSTO = 18, .DIFERIDAS = 4});
    }
    m->Fechar(true);
    Gravar();
    EXPECT_ROWS("select SEQ, CODIGOOPERACAOFIS, CODIGOOBS, CODIGOPRODUTO from LCTOFISSAISUBTRIBUT order by 1",
                "1,11402,,; 2,11403,,; 3,11424,X,");
    EXPECT_ROWS(
        "select ALIQIRRF, VALORIRRF, CODIGOIMPOSTOPIS, DATAPREVISSQN, TIPORETENCAO from LCTOFISSAIRETIDO where DATAPGTOIRRFIRPJ is null",
        "2,30,6,10/03/2024,3");
    EXPECT_ROWS("select VALOR, DATAPAGAMENTO - date '1899-12-30' from LCTOFISSAIRETIDOPAGAMENTO", "20,0");
    EXPECT_ROWS("select CODIGOOPERACAOFIS, BASECALCULOSUBTRIBUT, SIGLAESTADO, CODIGOPRODUTO from LCTOFISENTSUBTRIBUT", "11400,20,SC,");
    EXPECT_ROWS("select DIFERIDAS from LCTOFISENTCFOPDET", "8");
}

// ---- PIS and COFINS

class PisCofins : public Import {
protected:
    /// CST, base, revenue, quantity, PIS, COFINS, kind and account of an item of 2,000.
    std::string Linha(bool entrada, int64_t cfop, const QString &referencia = "A")
    {
        // This Linha hides Livros::Linha, so the tests below name the base class when they add
        // table rows. No header is closed: the row read is the one just entered, still in memory,
        // and a new seq for each call keeps it apart from the one before.
        m->Nota(1);
        m->CFOP = cfop;
        m->ProcessarProduto({.Referencia = referencia});
        m->PisCofins(entrada, ++seq, 2000);
        const TnClientDataSet &dados = entrada ? m->cdsLctoFisEntPisCofins : m->cdsLctoFisSaiPisCofins;
        QStringList valores;
        for (const char *coluna : {"CDSITUATRIBUTPIS", "BASECALCULOPISCOFINS", "RECEITAPISCOFINS", "QUANTIDADE", "VALORPIS", "VALORCOFINS",
                                   entrada ? "TIPOCREDITOPIS" : "TIPODEBITOPIS", "CONTACTBEFD"})
            valores << dados[coluna].AsString();
        return valores.join(' ').trimmed().toStdString();
    }
    int seq = 0;
};

// For the CST a rule beats the CFOP and the CFOP beats the product: 1101 gives 53 for REGRA, which
// has a rule, and 70 for A; ISENTO has 6 for exits but gets 2 on 6101. The account goes the other
// way: ZERO shows its own des on 1102 although that CFOP has one.
TEST_F(PisCofins, FollowARuleThenTheCFOPThenTheProductAndTheRegime)
{
    Livros::Linha("OPCAOLUCROREAL", "DATALUCROREAL, APURALUCROREAL, REGIMEAPUPISCOFINS, CSTAJUSTECREDITO",
                  {EncodeDate(2020, 1, 1), "1", 1, 56});
    // A rate of zero counts and a missing one does not: PIS is 0, while COFINS, for which the
    // product gives no rate, keeps the 152 of the regime.
    Executar("insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, REFERENPRODUTO, CSTENTRADA, CSTSAIDA, DACONALIQPISENT, DACONALIQPISSAI, "
             "CONTACTBEFDDES, CONTACTBEFDREC, TIPOCREDITO, TIPODEBITO) values (1, 1, 'ZERO', 51, 3, 0, 0, 'des', 'rec', 'c', 'd')");
    // LITRO is taxed on its quantity of 1000 and not on the 2000: PIS is 0.5 % of it, 5, and
    // COFINS at the regime's 7.6 % is 76.
    Livros::Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO, DACONTIPORECEITA, DACONALIQPISENT, DACONALIQPISSAI",
                  {2, "LITRO", 10, 0.5, 0.5});
    Livros::Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO", {3, "REGRA"});
    Livros::Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO, CSTENTRADA, CSTCOFINSENTRADA, CSTSAIDA, CSTCOFINSSAIDA",
                  {4, "ISENTO", 73, 73, 6, 6});
    // On the return 5202 the amounts follow the entry's CST 50. The exit's 6 would make them zero,
    // as it does for ISENTO on 5102.
    Livros::Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO, CSTENTRADA, CSTCOFINSENTRADA, CSTSAIDA, CSTCOFINSSAIDA",
                  {5, "CREDITO", 50, 50, 6, 6});
    const QString regra = "CODIGOESTAB, CODIGOPRODUTO, CODIGOCFOP, SEQ, DATAVIGENCIA, CODIGOCST, ALIQPIS, ALIQCOFINS, ";
    Livros::Linha("AUDITORREGRAPISCOFINSENT", regra + "TIPOCREDITO, CONTACTBEFDDES", {1, 3, 1101, 1, Inicio, 53, 2, 4, "rc", "9"});
    Livros::Linha("AUDITORREGRAPISCOFINSSAI", regra + "TIPODEBITO, CONTACTBEFDREC", {1, 3, 5101, 1, Inicio, 5, 2, 4, "rd", "8"});
    for (const auto &[cfop, cst] : {std::pair{1101, 70}, {5101, 7}, {7101, 8}, {7358, 8}, {5109, 6}, {2101, 52}, {6101, 2}})
        Executar("update CFOP set CSTPISCOFINS = ? where CODIGOCFOP = ?", {cst, cfop});
    Executar("update CFOP set CONTACTBEFD = 'cfop' where CODIGOCFOP in (1102, 5102)");
    m->ImportarPisCofinsPelaConfig = true;
    // The regime's 1.65 % and 7.6 % of 2000 are 33 and 152; the rule's 2 % and 4 % are 40 and 80.
    // CST 70 and 7 clear base and revenue as well, while 6, 8 and 73 keep them and clear only the
    // taxes.
    const std::tuple<int, const char *, const char *> casos[] = {
        {1102, "A", "50 2000 2000 0 33 152 4.3.07.00 cfop"},
        {5102, "A", "1 2000 2000 0 33 152 4.3.05.00 cfop"},
        {1102, "ZERO", "51 2000 2000 0 0 152 c des"},
        {5102, "ZERO", "3 2000 2000 0 0 152 d rec"},
        {1102, "LITRO", "0 2000 2000 1000 5 76 4.3.07.00 cfop"},
        {5102, "LITRO", "0 2000 2000 1000 5 76 4.3.05.00 cfop"},
        {1101, "REGRA", "53 2000 2000 0 40 80 rc 9"},
        {5101, "REGRA", "5 2000 2000 0 40 80 rd 8"},
        {1101, "A", "70 0 0 0 0 0 4.3.07.00"},
        {5101, "A", "7 0 0 0 0 0 4.3.05.00"},
        {7101, "A", "8 2000 2000 0 0 0 4.3.15.401"},
        {7358, "A", "8 2000 2000 0 0 0 4.3.15.402"},
        {5109, "A", "6 2000 2000 0 0 0 4.3.13.908"},
        {2101, "A", "52 2000 2000 0 33 152 4.3.07.00"},
        {6101, "A", "2 2000 2000 0 33 152 4.3.05.00"},
        {5202, "A", "49 2000 2000 0 33 152 4.3.08.06"},
        {1202, "A", "56 2000 2000 0 33 152 4.3.07.12"},
        {5202, "CREDITO", "49 2000 2000 0 33 152 4.3.08.06"}, // the credit goes back
        {1102, "ISENTO", "73 2000 2000 0 0 0 4.3.07.00 cfop"},
        {5102, "ISENTO", "6 2000 2000 0 0 0 4.3.05.00 cfop"},
        {6101, "ISENTO", "2 2000 2000 0 33 152 4.3.05.00"},
    };
    for (const auto &[cfop, produto, esperada] : casos)
        EXPECT_EQ(Linha(cfop < 5000, cfop, produto), esperada) << cfop << ' ' << produto;

    // Another company, in another regime.
    CriarEmpresa(2);
    Executar("insert into OPCAOLUCROPRESUMIDO (CODIGOEMPRESA, DATALUCROPRESUMIDO, APURALUCROPRESUMIDO) values (2, '2020-01-01', '1')");
    for (const auto &[empresa, esperadas] : {std::pair{2, std::pair{0.65, 3.0}}, {3, {0, 0}}, {1, {1.65, 7.6}}}) {
        // Starting from 9 shows that both rates are written even for company 3, which was given no
        // regime and gets zeros.
        std::pair aliquotas{9.0, 9.0};
        m->CodigoEmpresa = empresa;
        m->PegarAliquotasPisCofinsOpcao(aliquotas.first, aliquotas.second);
        EXPECT_EQ(aliquotas, esperadas);
    }
}

TEST_F(PisCofins, PurchasesGiveNoCreditUnderTheCumulativeRegime)
{
    // This regime's 0.65 % and 3 % of 2000 are 13 and 60. A sale is charged with them and its
    // return gives them back, whereas a purchase and its return show 0.
    Livros::Linha("OPCAOLUCROPRESUMIDO", "DATALUCROPRESUMIDO, APURALUCROPRESUMIDO", {EncodeDate(2020, 1, 1), "1"});
    m->ImportarPisCofinsPelaConfig = true;
    for (const auto &[cfop, esperada] : {std::pair{1102, "50 2000 2000 0 0 0 4.3.07.00"},
                                         {5102, "1 2000 2000 0 13 60 4.3.05.00"},
                                         {5202, "49 2000 2000 0 0 0 4.3.08.06"},
                                         {1202, "50 2000 2000 0 13 60 4.3.07.00"}})
        EXPECT_EQ(Linha(cfop < 5000, cfop), esperada) << cfop;
}

TEST_F(PisCofins, OtherwiseAreTheDocumentsButForTheEstablishmentsRelations)
{
    for (const auto &[estab, cfop] : {std::pair{1, 1102}, {1, 5102}, {2, 1101}})
        Livros::Linha("RELACPISCOFINSTABSPED", "CODIGOESTAB, CODIGOCFOP, CSTPISCOFINS, CODIGOTABSPED", {estab, cfop, 73, "tab"});
    // ImportarPisCofinsPelaConfig was not set, so the amounts are those PisCofins brings: 1 % and
    // 2 % of 2000.
    EXPECT_EQ(Linha(true, 1102), "2 2000 2000 1000 20 40 4.3.07.00");
    m->UtilizaRelacPisCofinsTabSped = true;
    // The relation replaces the CST and the code at the end but leaves the amounts alone. 1101 is
    // related for establishment 2 only and therefore keeps its 2.
    EXPECT_EQ(Linha(true, 1102), "73 2000 2000 1000 20 40 tab");
    EXPECT_EQ(Linha(true, 1101), "2 2000 2000 1000 20 40 4.3.07.00");
    EXPECT_EQ(Linha(false, 5102), "73 2000 2000 1000 20 40 tab");
    // The same seq again adds to the row just made: 2000 + 1000 = 3000 of revenue.
    m->PisCofins(false, seq, 1000, "dada");
    const QJsonObject linha = m->cdsLctoFisSaiPisCofins.PegarMapper<TMapLctoFisEntPisCofins>().ToJson();
    EXPECT_EQ(linha["RECEITAPISCOFINS"], 3000);
    EXPECT_EQ(linha["CONTACTBEFD"], "dada");
    EXPECT_TRUE(linha["CHAVELCTOFISENT"].isNull());
}

TEST_P(BothSides, TheFormulasOfTheImportTableGiveBaseAndRevenue)
{
    // The first formula is for the revenue, 100 + 10 of IPI = 110, the second for the base, 100 +
    // 200 of freight = 300. The taxes are worked out anew on that base, 3 and 6, instead of the 1
    // and 2 that the item brought.
    Executar("insert into TABELAIMPORTACAOREGRA values (4, 1, 2, 'vlrProduto + vlrIPIProduto', 'vlrProduto + vlrFreteProduto')");
    // These formulas would give 1 and show that only the chosen table counts.
    Executar("insert into TABELAIMPORTACAOREGRA values (5, 1, 2, '1', '1')");
    EXPECT_EQ(m->Regra, nullptr);
    Novo([&] { m->TabelaImportacao = 4; });
    m->Nota(1);
    m->Item(entrada, 1, entrada ? 1102 : 5102, 100, "A", 200);
    m->Fechar(entrada);
    Gravar();
    EXPECT_EQ(Ler("select BASECALCULOPISCOFINS, RECEITAPISCOFINS, VALORPIS, VALORCOFINS from LCTOFIS#PISCOFINS"), "300,110,3,6");
    EXPECT_EQ(m->TrazFormulaPisCofins(3, tfReceita), "");

    // The substitution of one item isn't that of the next.
    Executar("update TABELAIMPORTACAOREGRA set REGRARECEITA = 'vlrProduto - vlrSubTribut'");
    Novo([&] { m->TabelaImportacao = 4; });
    m->Nota(2);
    // Item works out the revenue before that item's substitution is entered, so the first gives
    // 100. The second would give 100 - 30 = 70 if the first item's 30 were still remembered.
    for (const int seq : {1, 2}) {
        m->Item(entrada, seq, entrada ? 1102 : 5102, 100);
        TnInsSubTributSai stSaida{.Seq = seq, .ValorSubTribut = 30};
        TnInsLctoFisEntSubTribut stEntrada{.Seq = 1, .ValorSubTribut = 30};
        entrada ? m->ProcessarSubTributEnt(stEntrada) : m->ProcessarSubTributSai(stSaida);
    }
    m->Fechar(entrada);
    Gravar();
    EXPECT_EQ(Ler("select RECEITAPISCOFINS from LCTOFIS#PISCOFINS where CHAVELCTOFIS# = 2"), "100; 100");
}

// ---- the portal

using namespace vIreServiceVykServicoDecorrenteInterface_U;

/// A client that posts what it was told, in that order.
struct TnPortal : InWebServiceVykServicoDecorrente {
    QString endereco, dito;
    TnWebServiceVykServicoDecorrenteTrataRetornoEvent retorno;

    // Each value is followed by a bar, so an empty one still shows and the order of the calls can
    // be checked.
    TnEu &Dizer(const Variant &valor) { return dito += valor.AsString() + '|', *this; }
    TnEu &InformarRelatorio(const QString &relatorio, decltype(retorno) evento, TDateTime vencimento) override
    {
        // Starts a new message and drops what was said before, so it has to come first.
        retorno = evento;
        dito = relatorio + '|';
        return Dizer(vencimento);
    }
    TnEu &InformarEmpresa(int64_t empresa) override { return Dizer(empresa); }
    TnEu &InformarEstab(int64_t estab) override { return Dizer(estab); }
    TnEu &InformarCnpj(const QString &cnpj) override { return Dizer(cnpj); }
    TnEu &InformarCompetencia(const QString &competencia) override { return Dizer(competencia); }
    TnEu &InformarComplemento(const QString &complemento) override { return Dizer(complemento); }
    TnEu &Etapa1() override { return Dizer("a"); }
    TnEu &Etapa2() override { return Dizer("b"); }
    void Enviar() override
    {
        // The event runs before Enviar returns. Fields that the answer lacks read as empty text,
        // false or an empty list, so an answer without "ok" counts as a failure.
        const QJsonObject resposta = QJsonDocument::fromJson(TnHTTP("text/plain").PostHttps(endereco, dito.toUtf8())).object();
        retorno(1, 1, resposta, resposta["message"].toString(), resposta["ok"].toBool(), resposta["errors"].toArray());
    }
};

TEST_F(Import, ThePortalHearsOfTheRuralContributionOfItsEstablishments)
{
    Executar("update CFOP set APURAFUNRURAL = '1' where CODIGOCFOP = 1101");
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP, APURAFUNRURAL", {2, 1102, "1"});
    // Each call raises the number and the key, so each purchase is a document of its own. Issue
    // and arrival lie in different months to tell the two dates apart in the message.
    const auto comprar = [&](int cfop, bool cancelada = false) {
        m->Nota(m->NFNumero + 1, EncodeDate(2024, 12, 5));
        m->DataLctoFis = EncodeDate(2024, 11, 30);
        m->CFOP = cfop;
        m->NotaCanc = cancelada;
        m->ProcessarLctoFisEnt({.ValorFunRural = 15});
        ++m->ChaveLctoFisEnt;
    };
    comprar(1101);
    EXPECT_EQ(Ditas("Funrural"), 0);
    Executar("update ESTAB set STATUSSINCVYK = 2");
    Novo();
    comprar(1101);
    EXPECT_EQ(Ditas("mal sucedida"), 1) << "no module has brought a client";

    TnServidorDeTeste servidor;
    servidor.Respostas = {
        {200, R"({"ok": true})"}, {200, R"({"ok": true, "message": "Veja", "errors": ["prazo"]})"}, {200, R"({"message": "Sem acesso"})"}};
    Container().Registrar<InWebServiceVykServicoDecorrente>([&] {
        auto portal = std::make_shared<TnPortal>();
        portal->endereco = servidor.Endereco();
        return portal;
    });
    // The factory refers to the local server and must be gone before it. Declared later, the guard
    // runs first, even when the ASSERT below leaves the test early.
    const auto remover = qScopeGuard([] { Container().Remover<InWebServiceVykServicoDecorrente>(); });
    // Neither purchase may reach the portal: 1102 is marked for establishment 2 only, and the
    // other is cancelled.
    comprar(1102);
    comprar(1101, true);
    EXPECT_TRUE(servidor.Pedidos.empty());
    for (int i = 0; i < 3; ++i)
        comprar(1101);
    ASSERT_EQ(servidor.Pedidos.size(), 3u);
    // The period follows the issue in November, but the due date follows the arrival in December
    // and so falls in January of the next year. The blank between a and b is the empty complement.
    EXPECT_TRUE(servidor.Pedidos[0].endsWith("LCTO_FUNRURAL|20/01/2025|1|1|11.222.333/0001-81|30/11/2024|a||b|"))
        << servidor.Pedidos[0].data();
    // The second failure is the purchase made before a client was registered; the importer and its
    // messages are still the same.
    EXPECT_EQ(std::tuple(Ditas("realizada com sucesso"), Ditas("com erros."), Ditas("prazo"), Ditas("mal sucedida")),
              std::tuple(1, 1, 1, 2));
    EXPECT_EQ(Ditas("Sem acesso"), 1);
    Gravar();

    auto &envios = m->ServicoDecorrenteVyk();
    envios.Add({"R", 1, 1, Dia, "abc", 1, Fim});
    envios.Add({"R", 1, 1, Dia, "ABC", 2, Fim + 0.5});
    envios.Add({"R", 1, 2, Dia, "abc", 1, Fim});
    envios.Add({"R", 1, 3, Dia, "abc", 1, Fim});
    EXPECT_EQ(envios.Count(), 2);
    // The known check value of Bob Jenkins' lookup3 for this sentence with seed 0.
    EXPECT_EQ(HashBobJenkins("Four score and seven years ago"), 0x17770551u);
}

TEST_F(Import, CodesFollowFromTheCFOP)
{
    // The state is compared as written: PA gives 11415 for 1403, while pa falls back to 11400.
    for (const auto &[cfop, estado, operacao] :
         {std::tuple{2411001, "PA", 11404}, {2603, "PA", 11406}, {1403, "PA", 11415}, {1403, "pa", 11400}})
        EXPECT_EQ(m->GetOpeFisEntSubTribut(cfop, estado), operacao);
    Executar("update CFOP set APURAISS = '1', APURAICMS = iif(CODIGOCFOP = 5101, '1', '0') where CODIGOCFOP in (5101, 5102)");
    // 5101 has both taxes and gives 3, 5102 has only ISS and gives 2, and 5999, which SetUp does
    // not add, gives 1.
    EXPECT_EQ(std::tuple(m->GetTipoImposto(5101), m->GetTipoImposto(5102), m->GetTipoImposto(5999)), std::tuple(3, 2, 1));
    EXPECT_EQ(nArqRepositorios_U::TnCFOPRepository().GetCfopsRetencao(1, 1), (std::vector<int64_t>{5101, 5102}));
    EXPECT_EQ(m->MontarCGC("191", "1", "9"), "00.000.191/0001-09");
    // A text of nothing but zeros becomes empty, so only the 102 is left.
    EXPECT_EQ(m->TirarZerosEsquerda("00102") + m->TirarZerosEsquerda("0"), "102");
}

}
