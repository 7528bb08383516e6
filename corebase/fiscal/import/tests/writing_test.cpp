/*
 * Tests how GravarRegistrosBD turns a finished import into rows. Documents are gathered in memory
 * with provisional keys; the write removes what they replace, gives new keys where others have
 * been taken meanwhile, carries those keys into the child rows and leaves out documents that may
 * not be touched. An error cancels the run unless PermitirErro is set, but an exception from
 * AoGravar cancels it in either case. Gravar is used where the write should succeed, and
 * GravarRegistrosBD itself where a test looks at the result or expects refusals.
 */
#include "importer.h"
#include "nUsuarioLimitado.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <gmock/gmock.h>

namespace importing {

using testing::HasSubstr;

// Google Test applies this to the whole BothSides suite, wherever in the program its tests are
// defined, so a second instantiation would run them all again.
INSTANTIATE_TEST_SUITE_P(Import, BothSides, testing::Bool(), [](const auto &lado) { return lado.param ? "Entries" : "Exits"; });

TEST_P(BothSides, DocumentsImportedTwiceAreThereOnce)
{
    // The second round replaces both documents and numbers them 3 and 4 instead of using 1 and 2
    // again. The child tables must show the same keys, with nothing left of the first round.
    for (int vez = 0; vez < 2; ++vez) {
        Novo();
        m->Documento(entrada, 1);
        m->Documento(entrada, 2);
        Gravar();
    }
    EXPECT_EQ(Ler("select CHAVELCTOFIS#, NUMERONF, CODIGOPESSOA, VALORCONTABIL, CANCELADA, ORIGEMDADO, FINALIDADEOPERACAO, MEIOPAGAMENTO, "
                  "INDPAGTO, MODALIDADEFRETE, coalesce(SERIENF, 'none') from LCTOFIS# order by 1"),
              "3,1,7,110,0,3,0,99,2,9,none; 4,2,7,110,0,3,0,99,2,9,none");
    for (const char *filha : {"CFOP", "PRODUTO", "PISCOFINS"})
        EXPECT_EQ(Ler(QString("select CHAVELCTOFIS#, CODIGOESTAB, DATALCTOFIS from LCTOFIS#%1 order by 1").arg(filha)),
                  "3,1,15/03/2024; 4,1,15/03/2024");
    EXPECT_EQ(
        Ler("select CHAVEDUPLICATA#, NUMEROPARCELA, VALORPARCELA, position('123', NUMERODUPLICATA#) from DUPLICATA#PARCELA order by 1"),
        "3,007,110,23; 4,007,110,23");
    EXPECT_ROWS("select REFERENPRODUTO from PRODUTO", "A");
}

TEST_P(BothSides, ADocumentReplacesItselfFromItsOwnMonthOn)
{
    // Number 1 exists in February, in March, in the next year and in series B. The import dated
    // 20/03/2024 replaces just the one of 15/03: February lies before its month, 2025 numbers
    // afresh and B is another series.
    m->Documento(entrada, 1, EncodeDate(2024, 2, 10));
    m->Documento(entrada, 1, EncodeDate(2024, 3, 15));
    m->Documento(entrada, 1, EncodeDate(2025, 4, 2)); // numbers begin anew
    m->Documento(entrada, 2, Dia, "K2");
    m->Documento(entrada, 3, Dia, "K3");
    m->NFSerie = "B";
    m->Documento(entrada, 1, Dia);
    Gravar();
    for (const bool pelaChave : {false, true}) {
        Novo();
        // By key, note 9 replaces note 2 because both carry K2; by number it does not, and 2 and 9
        // stand side by side.
        m->DeveAvaliarChaveImportacao = pelaChave;
        m->Documento(entrada, 1, EncodeDate(2024, 3, 20));
        m->Documento(entrada, 9, Dia, "K2");
        Gravar();
        EXPECT_EQ(Ler("select NUMERONF, extract(day from DATALCTOFIS), SERIENF from LCTOFIS# order by CHAVELCTOFIS#"),
                  pelaChave ? "1,10,; 1,2,; 3,10,; 1,10,B; 1,20,; 9,10," : "1,10,; 1,2,; 2,10,; 3,10,; 1,10,B; 1,20,; 9,10,");
    }
    // Only an entry's number is its supplier's.
    Pessoa(8);
    Novo();
    m->Nota(3);
    m->CodigoPessoaLctoFis = 8;
    m->Fechar(entrada);
    Gravar();
    EXPECT_EQ(Ler("select count(*) from LCTOFIS# where NUMERONF = 3"), entrada ? "2" : "1");
}

TEST_P(BothSides, ADocumentThatWasBookedLaterIsReplacedToo)
{
    const auto lancar = [&](TDateTime emissao, TDateTime lancamento) {
        m->Nota(1, lancamento);
        if (entrada)
            m->DataLctoFis = emissao;
        m->Fechar(entrada);
    };
    lancar(Dia, EncodeDate(2024, 4, 2));
    lancar(EncodeDate(2024, 5, 3), EncodeDate(2024, 5, 3));
    Gravar();
    Novo();
    // An entry replaces the April booking, since both were issued on 10/03, while the May one is
    // another note. For an exit, number 1 is the company's own, so both later ones go.
    lancar(Dia, Dia);
    Gravar();
    EXPECT_EQ(Ler("select DATALCTOFIS from LCTOFIS# order by 1"), entrada ? "10/03/2024; 03/05/2024" : "10/03/2024");
}

TEST_P(BothSides, ANoteThatComesInTwoFilesIsStoredOnce)
{
    for (int arquivo = 0; arquivo < 2; ++arquivo)
        m->Documento(entrada, 1);
    m->Documento(entrada, 2);
    // Note 2 comes again with one item of 50 and a total of 55, so it differs from the first and
    // both are kept. Note 1 comes twice unchanged, is stored once and told once.
    m->Nota(2);
    m->Item(entrada, 1, entrada ? 1102 : 5102, 50);
    m->Fechar(entrada, 55); // another one with that number
    Gravar();
    EXPECT_EQ(Ler("select NUMERONF from LCTOFIS# order by 1"), "1; 2; 2");
    EXPECT_EQ(Ditas("veio mais de uma vez"), 1);
}

TEST_F(Import, APurchaseThatWasKeyedWithoutItsIssueIsReplaced)
{
    // The issue date is left out and the value of 10 differs from the imported 110, yet the row is
    // replaced.
    Linha("LCTOFISENT", "CHAVELCTOFISENT, CODIGOESTAB, DATALCTOFIS, NUMERONF, CODIGOPESSOA, ESPECIENF, VALORCONTABIL",
          {90, 1, EncodeDate(2024, 5, 2), 1, 7, "NFE", 10});
    m->Documento(true, 1);
    Gravar();
    EXPECT_ROWS("select count(*) from LCTOFISENT where CHAVELCTOFISENT = 90", "0");

    // The supplier's next notes of that number are others: of several nobody knows which it would be.
    const auto lancar = [](int chave, int mes) {
        Linha("LCTOFISENT", "CHAVELCTOFISENT, CODIGOESTAB, DATALCTOFIS, NUMERONF, CODIGOPESSOA, ESPECIENF, VALORCONTABIL",
              {chave, 1, EncodeDate(2024, mes, 2), 1, 7, "NFE", 10});
    };
    const auto importar = [this] {
        Novo();
        m->Documento(true, 1);
        Gravar();
        return Linhas("select extract(month from DATALCTOFIS) from LCTOFISENT order by DATALCTOFIS").toStdString();
    };
    lancar(91, 5);
    EXPECT_EQ(importar(), "3; 5") << "it is there itself";
    // Leaves 91 without the imported note, so that 91 and 92 are the two candidates. With more
    // than one, none is replaced and a message names both dates.
    Executar("delete from LCTOFISENT where CHAVELCTOFISENT <> 91");
    lancar(92, 6);
    EXPECT_EQ(importar(), "3; 5; 6");
    EXPECT_EQ(Ditas("foram lançadas em 02/05/2024, 02/06/2024, sem data de emissão"), 1) << m->Mensagens.Texto().toStdString();
}

TEST_F(Import, WithheldTaxesGoWithTheEntryThatIsReplaced)
{
    const auto importar = [&](bool comRetencao) {
        Novo();
        m->Nota(1);
        if (comRetencao)
            m->ProcessarRetidosEnt({.ValorIRRF = 15});
        m->Fechar(true);
        Gravar();
    };
    importar(true);
    // Origin 2, instead of the 3 that imports write, marks a row from elsewhere. It refers to
    // entry 1 as well, yet it outlives the replacement, and just the 15 goes.
    Linha("LCTOFISENTRETIDO", "CHAVELCTOFISENTRETIDO, CHAVELCTOFISENT, NUMERONF, ORIGEMDADO, VALORIRRF", {9, 1, 1, 2, 7});
    importar(false);
    EXPECT_ROWS("select VALORIRRF from LCTOFISENTRETIDO", "7");
}

TEST_F(Import, AHeaderWhoseKeyWasTakenTakesAllThatRefersToIt)
{
    // The notes get 155 and 156 in memory. A header 155 is stored directly before the write, which
    // therefore has to move them to 156 and 157.
    m->ChaveLctoFisEnt = 155;
    m->Nota(1);
    m->ProcessarRetidosEnt({.ValorContabil = 110, .ValorIRRF = 5});
    m->Documento(true, 1);
    m->Documento(true, 2);
    // Both records name provisional keys. The entry's row moves from 156 to 157 and its reference
    // from 155 to 156; the exit's row shows that a reference from the other side follows too.
    m->ProcessarSpedFisEntC113({.ChaveLctoFis = 156, .Seq = 1, .IndOper = "0", .ChaveLctoFisEntRef = 155});
    m->ProcessarSpedFisSaiC113({.ChaveLctoFis = 1, .Seq = 1, .IndOper = "0", .ChaveLctoFisEntRef = 155});
    m->Documento(false, 3);
    Documento("ENT", 155);
    Linha("LCTOFISENTRETIDO", "CHAVELCTOFISENTRETIDO", {1});
    Gravar();
    EXPECT_ROWS("select CHAVELCTOFISENT, NUMERONF from LCTOFISENT order by 1", "155,655; 156,1; 157,2");
    for (const char *tabela : {"LCTOFISENTCFOP", "LCTOFISENTPRODUTO", "LCTOFISENTPISCOFINS", "DUPLICATAENT"})
        EXPECT_ROWS(QString("select CHAVELCTOFISENT from %1 order by 1").arg(tabela), "156; 157");
    // The difference is zero for a date that was not given, as 30/12/1899 is day 0 of TDateTime.
    // The row's own key goes from 1 to 2, since 1 was taken.
    EXPECT_ROWS("select CHAVELCTOFISENTRETIDO, CHAVELCTOFISENT, DATAIRRF - date '1899-12-30' from LCTOFISENTRETIDO where NUMERONF = 1",
                "2,156,0");
    EXPECT_ROWS("select CHAVELCTOFISENT, CHAVELCTOFISENTREF from LCTOFISENTSPEDC113", "157,156");
    EXPECT_ROWS("select CHAVELCTOFISSAI, CHAVELCTOFISENTREF from LCTOFISSAISPEDC113", "1,156");
}

TEST_P(BothSides, TwoImportsAtOnceBothKeepTheirInstalments)
{
    m->Documento(entrada, 1);
    m->Documento(entrada, 2);
    // Another station's import has taken the keys since this one began.
    TnDMConexao outra;
    outra.Conectar(nDMConexao.Config());
    for (const int chave : {1, 2}) {
        outra.ExecutarSQLDireto(QString("insert into DUPLICATA%1 (CODIGOEMPRESA, CODIGOESTAB, CODIGOPESSOA, CHAVEDUPLICATA%1) "
                                        "values (1, 1, 7, ?)")
                                    .arg(lado),
                                {chave});
        outra.ExecutarSQLDireto(QString("insert into DUPLICATA%1PARCELA (CODIGOEMPRESA, %2, CHAVEDUPLICATA%1, NUMEROPARCELA, VALORPARCELA) "
                                        "values (1, ?, ?, '001', 50)")
                                    .arg(lado, entrada ? "CODIGOPESSOA" : "CODIGOESTAB"),
                                {entrada ? 7 : 1, chave});
    }
    // The write must number its instalments after the 1 and 2 of the other connection and not
    // overwrite or join them: the rows of 50 stay, and 3 and 4 belong to notes 1 and 2.
    Gravar();
    EXPECT_EQ(Ler("select CHAVEDUPLICATA#, VALORPARCELA from DUPLICATA#PARCELA order by 1"), "1,50; 2,50; 3,110; 4,110");
    EXPECT_EQ(Ler("select CHAVEDUPLICATA#, CHAVELCTOFIS# from DUPLICATA# where CHAVELCTOFIS# > 0 order by 1"), "3,1; 4,2");
}

TEST_P(BothSides, TheRowsOfARefusedHeaderJoinNoOtherDocument)
{
    m->PermitirErro = m->EhMostrarMsgSucesso = true;
    m->ChaveOrigem = "中";
    m->Documento(entrada, 1);
    m->ChaveOrigem.clear();
    m->Documento(entrada, 2);
    // These take the key 1 that the refused note had. Its items and instalments would now find a
    // parent in the database, and must be dropped nevertheless.
    Documento(lado, 1);
    Linha("DUPLICATA" + lado, "CODIGOESTAB, CODIGOPESSOA, CHAVEDUPLICATA" + lado, {1, 7, 1});
    // Errors were permitted, so the result carries no message; TemErro tells that something was
    // refused, and the success message stays away.
    EXPECT_EQ(m->GravarRegistrosBD(true).Mensagem, "");
    EXPECT_TRUE(m->TemErro);
    EXPECT_EQ(Ditas("| Registro 1/2|"), 5);
    EXPECT_EQ(Ler("select CHAVEDUPLICATA# from DUPLICATA#PARCELA"), "2");
    EXPECT_EQ(Ditas("com sucesso"), 0);
    EXPECT_EQ(Ler("select CHAVELCTOFIS# from LCTOFIS#PRODUTO"), "2");
}

TEST_P(BothSides, ADocumentThatAnotherRefersToStaysAndLeavesTheImport)
{
    const auto entregar = [&] {
        for (const int numero : {1, 2, 3}) {
            m->Nota(numero);
            if (entrada)
                m->ProcessarRetidosEnt({.ValorIRRF = 5});
            m->Documento(entrada, numero);
        }
    };
    entregar();
    Gravar();
    Documento("SAI", 50);
    for (const int chave : {1, 2})
        Filha("SAI", "SPEDC113", 50, "SEQSAISPEDC113, CHAVELCTOFIS" + lado + "REF", {chave, chave});
    Novo();
    m->PermitirErro = true;
    m->Arquivo = "notas.txt";
    m->Movimento = entrada ? 1 : 2;
    // Starting at 61 tells old rows from new: in the expected 1; 2; 63 the first two are the
    // stored notes that the C113 rows refer to, and 63 is the third note, replaced as usual.
    m->ChaveLctoFisEnt = m->ChaveLctoFisSai = 61;
    entregar();
    m->GravarRegistrosBD(false);
    EXPECT_EQ(m->Mensagens.Quantidade(ntMsgErro), 2);
    EXPECT_EQ(Ditas(QString("Arquivo: notas.txt.%1 Nota Fiscal Nro. 2 | Esp. NFE | Ser.  | Sub.  com vinculo no C113. Nota não importada.")
                        .arg(entrada ? " Fornecedor 7" : "")),
              1);
    EXPECT_EQ(Ler("select CHAVELCTOFIS# from LCTOFIS#PRODUTO order by 1"), "1; 2; 63");
    EXPECT_EQ(Ler("select CHAVEDUPLICATA# from DUPLICATA#PARCELA order by 1"), "1; 2; 63");
    EXPECT_ROWS("select CHAVELCTOFISENT from LCTOFISENTRETIDO order by 1", entrada ? "1; 2; 63" : "");
}

TEST_P(BothSides, ADocumentWithPaidInstalmentsIsNotReplaced)
{
    for (const bool outraVez : {false, true}) {
        Novo();
        m->PermitirErro = outraVez;
        for (const int numero : {1, 2})
            m->Documento(entrada, numero);
        m->GravarRegistrosBD(false);
        // Pays one instalment between the two rounds. Ordering by the third column, the key, makes
        // it note 1's, so the second round refuses note 1 and replaces note 2.
        if (!outraVez)
            Executar(QString("insert into DUPLICATA%1PGTO (CODIGOEMPRESA, %2, CHAVEDUPLICATA%1, NUMEROPARCELA, SEQ, VALORPAGO) "
                             "select first 1 CODIGOEMPRESA, %2, CHAVEDUPLICATA%1, NUMEROPARCELA, 1, 110 from DUPLICATA%1PARCELA order by 3")
                         .arg(lado, entrada ? "CODIGOPESSOA" : "CODIGOESTAB"));
    }
    EXPECT_EQ(Ditas("Nro. 1 | Esp. NFE | Ser.  | Sub.  com duplicatas já pagas. Nota não importada."), 1);
    EXPECT_EQ(Ler("select count(*), sum(VALORPAGO) from DUPLICATA#PGTO"), "1,110");
    EXPECT_EQ(Ler("select NUMERONF from LCTOFIS# order by 1"), "1; 2");
}

TEST_P(BothSides, WhatWasPostedForADocumentGoesWithItUnlessTheUserMayNotChangeIt)
{
    const auto entregar = [&] {
        Novo([&] { m->PermitirErro = true; });
        for (const int numero : {1, 2})
            m->Documento(entrada, numero);
        m->GravarRegistrosBD(false);
    };
    const auto contabilizar = [&](int64_t chave, int64_t origem) {
        // Qt reads place markers of up to two digits, so %1011 is marker %10 followed by 11: key 1
        // gives DP00000007, 0000000001 and 11 run together. The key itself is padded with zeros to
        // ten digits.
        const QString daDuplicata = entrada ? "DP00000007%1011" : "DR0001%1011", documento = QString("%1").arg(origem, 10, 10, QChar(0x30));
        for (const QString &chaveOrigem : {(entrada ? "ME" : "MS") + documento, daDuplicata.arg(documento)})
            Linha("LCTOCTB", "CODIGOESTAB, CHAVELCTOCTB, DATALCTOCTB, DATAHORALCTOCTB, VALORLCTOCTB, CHAVEORIGEM",
                  {1, ++chave, Dia, Dia, 110, chaveOrigem});
    };
    entregar();
    const int64_t primeira = Valor(QString("select min(CHAVELCTOFIS%1) from LCTOFIS%1").arg(lado)).AsInteger();
    // Each call stores two postings, one for the note and one for its instalment. Postings 1 and 2
    // belong to note 1; 3 and 4 belong to a document 99 that is not imported, and must survive.
    contabilizar(0, primeira);
    contabilizar(2, 99);
    {
        // Without the right to change postings, note 1 stays and all four postings with it. User 0
        // can then replace it, and 1 and 2 go.
        EntrarSemDireitos({"DireitoLctoCtb"});
        entregar();
        EXPECT_EQ(Ditas("já contabilizada em período fechado, ou limitado para este usuário. Nota não importada."), 1);
        EXPECT_ROWS("select count(*) from LCTOCTB", "4");
    }
    nDMConexao.CodigoUsuario = 0;
    entregar();
    EXPECT_EQ(Ditas("1 nota(s) já contabilizada(s) foram substituídas. Contabilize o período novamente."), 1);
    EXPECT_ROWS("select CHAVELCTOCTB from LCTOCTB order by 1", "3; 4");
}

TEST_P(BothSides, ADocumentOfAnArchivedMonthIsNotImported)
{
    // The row names LCTOFISENT, yet it closes March for exits too, as this test runs for both
    // sides.
    Linha("ARQUIVOMORTO", "TABELA, COMPETENCIA", {"LCTOFISENT", EncodeDate(2024, 3, 1)});
    m->PermitirErro = true;
    for (const int mes : {3, 4})
        m->Documento(entrada, mes, EncodeDate(2024, mes, 15));
    m->GravarRegistrosBD(false);
    EXPECT_EQ(Ditas("Nro. 3 | Esp. NFE | Ser.  | Sub.  em período que está no arquivo morto. Nota não importada."), 1);
    EXPECT_EQ(Ler("select NUMERONF from LCTOFIS#"), "4");
    EXPECT_EQ(Ler("select count(*) from DUPLICATA#PARCELA"), "1");
}

TEST_P(BothSides, ADocumentOutsideTheDaysOpenToAUserIsNotImported)
{
    Executar("delete from CFGEMPRESAFIS");
    Executar("insert into CFGEMPRESAFIS (CODIGOEMPRESA, DATAINICIALLCTOUSU, DATAFINALLCTOUSU) values (1, '2024-04-01', '2024-04-30')");
    for (const char *direito : {"DireitoLctoFis", "DireitoLctoFisDuplicata"}) {
        EntrarSemDireitos({direito});
        Novo([&] { m->PermitirErro = true; });
        for (const int mes : {3, 4})
            m->Documento(entrada, mes, EncodeDate(2024, mes, 15));
        m->GravarRegistrosBD(false);
        EXPECT_EQ(Ditas("Nro. 3 | Esp. NFE | Ser.  | Sub.  fora do período liberado: Este usuário só pode fazer lançamentos"), 1);
        EXPECT_EQ(Ler("select NUMERONF from LCTOFIS#"), "4");
    }
    // The stored April note, dated the 15th, now lies outside the open days. The new one of the
    // 10th lies inside, but replacing would delete the other, so it is refused.
    Executar("update CFGEMPRESAFIS set DATAFINALLCTOUSU = '2024-04-12'");
    EntrarSemDireitos({"DireitoLctoFis"});
    Novo([&] { m->PermitirErro = true; });
    m->Documento(entrada, 4, EncodeDate(2024, 4, 10));
    m->GravarRegistrosBD(false);
    EXPECT_EQ(Ditas("Nro. 4 | Esp. NFE | Ser.  | Sub.  já lançada fora do período liberado"), 1) << "nothing leaves a closed month";
    // nDMConexao is shared beyond this test, so the restricted user must not stay signed in.
    nDMConexao.CodigoUsuario = 0;
}

TEST_P(BothSides, TaxesOfAnImportedMonthAreToBeAssessedAgain)
{
    // Of the four periods, two are of establishment 1 and reach 15/03/2024. Tax 2 ended the day
    // before the month began, and establishment 2 received nothing.
    Apurado(1, 1);
    Apurado(1, 30, EncodeDate(2024, 1, 1), Fim);
    Apurado(1, 2, EncodeDate(2024, 2, 1), Inicio - 1);
    Apurado(2, 1);
    m->Documento(entrada, 1);
    Gravar();
    EXPECT_EQ(Ditas("reapurar os impostos do estabelecimento 1 a partir de 15/03/2024."), 1);
    EXPECT_ROWS("select CODIGOESTAB, TIPOIMPOSTO from PERIODOAPURADOFIS where ATUALIZADO = '0' order by 2", "1,1; 1,30");
}

TEST_F(Import, TheCreditOfAnAssetIsReplacedWhenItsEntryIs)
{
    const auto comprar = [&](TDateTime data, double credito, bool cancelada = false) {
        Novo();
        m->PermitirErro = true;
        m->NotaCanc = cancelada;
        m->Nota(1, data);
        m->ProcessarICMSISSEnt({"Torno", 1, 1551, 18, 1000, 1000, credito});
        m->Fechar(true);
        m->GravarRegistrosBD(false);
        return Linhas("select VALORCREDITOICMS from LCTOBEM order by 1").toStdString();
    };
    EXPECT_EQ(comprar(EncodeDate(2024, 5, 15), 70), "70");
    EXPECT_EQ(comprar(EncodeDate(2024, 2, 15), 10), "10; 70") << "the supplier's later note of that number has its own";
    EXPECT_EQ(comprar(EncodeDate(2024, 3, 15), 20), "10; 20; 70");
    Linha("LCTOBEM", "CODIGOESTAB, CHAVELCTOBEM, DESCRBEM, NUMERONF, ESPECIENF, SERIENF, CODIGOPESSOA, DATALCTOFIS, VALORCREDITOICMS",
          {1, 50, "Torno", 1, "NFE", "2", 7, EncodeDate(2024, 3, 16), 5});
    EXPECT_EQ(comprar(EncodeDate(2024, 3, 20), 30), "5; 10; 30; 70");

    Documento("SAI", 50);
    // ChaveLctoFisEnt holds the key for the next entry, so one less is the entry just stored.
    // Being referred to, it cannot be replaced, not even when the note comes cancelled, and its
    // credit stays at 30.
    Filha("SAI", "SPEDC113", 50, "SEQSAISPEDC113, CHAVELCTOFISENTREF", {1, m->ChaveLctoFisEnt - 1});
    for (const bool cancelada : {false, true}) {
        EXPECT_EQ(comprar(EncodeDate(2024, 3, 20), 40, cancelada), "5; 10; 30; 70");
        EXPECT_EQ(Ditas("Nota não importada"), 1);
    }
}

TEST_F(Import, AnAssetGivesItsCreditOnceThoughItsEntryComesAgainUnderAnotherYear)
{
    const TDateTime emissao = EncodeDate(2023, 12, 30);
    // Booked first in January 2024 and then in December 2023, under one issue date: the second
    // import must recognise the note, or the 180 would be there twice.
    for (const TDateTime lancamento : {EncodeDate(2024, 1, 5), emissao}) {
        Novo();
        m->Nota(1, lancamento);
        m->DataLctoFis = emissao;
        m->ProcessarICMSISSEnt({"Torno", 1, 1551, 18, 1000, 1000, 180});
        m->Fechar(true);
        Gravar();
        EXPECT_ROWS("select VALORCREDITOICMS from LCTOBEM", "180");
    }
}

TEST_P(BothSides, RowsWithoutAHeaderAreDroppedSilently)
{
    const auto complemento = [&](int operacao) {
        const TnInsLctoFisComplementar registro{.Seq = 1, .CodigoOperacaoFis = operacao};
        entrada ? m->ProcessarLctoFisEntCompl(registro) : m->ProcessarLctoFisSaiCompl(registro);
    };
    complemento(0);
    complemento(11);
    m->Documento(entrada, 1);
    complemento(12);
    m->Documento(entrada, 2);
    (entrada ? m->cdsLctoFisEnt : m->cdsLctoFisSai).Delete();
    // The header of note 2 has just been deleted from memory, so complement 12 and its instalment
    // have no parent. Operation 0 is not stored either.
    Gravar();
    EXPECT_EQ(Ler("select CODIGOOPERACAOFIS from LCTOFIS#COMPL"), "11");
    EXPECT_EQ(Ler("select CHAVEDUPLICATA# from DUPLICATA#PARCELA"), "1");
}

TEST_F(Import, AFailureCancelsEverythingAndIsTold)
{
    m->Documento(false, 1);
    Gravar();
    Novo();
    m->PermitirErro = true;
    m->Documento(false, 1);
    // PermitirErro does not help against a failure here: the replacement of note 1 is undone as
    // well, and the note stored before is still there under key 1.
    m->AoGravar = [] { throw Exception("disco cheio"); };
    const auto resultado = m->GravarRegistrosBD(true);
    EXPECT_EQ(resultado.Mensagem, "Todos os registros foram cancelados.");
    EXPECT_TRUE(m->TemErro);
    EXPECT_EQ(Ditas("disco cheio"), 1);
    ASSERT_EQ(m->Mensagens.Itens().size(), 1u) << "everything stands under the establishment, whose node was set before the run";
    EXPECT_EQ(resultado.ItemEstab->Texto, "Filial 1");
    EXPECT_ROWS("select CHAVELCTOFISSAI from LCTOFISSAI", "1");
    EXPECT_FALSE(nDMConexao.InTransaction());
}

TEST_F(Import, AMissingCFOPIsToldOnceInEachRunAndCancelsIt)
{
    Linha("CFOP", "CODIGOESTAB, CODIGOCFOP", {2, 5405});
    for (const bool comLista : {false, true}) {
        // Begins a new run on the same importer: what was told must be forgotten, or the second
        // round would say nothing. With comLista the lookup goes through curCFOP, whose rows are
        // ordered by establishment and code.
        m->Executar();
        if (comLista)
            m->curCFOP = ExecutarSQL("select CODIGOESTAB, CODIGOCFOP from CFOP order by CODIGOESTAB, CODIGOCFOP");
        m->Nota(1);
        m->Item(false, 1, 5405, 10);
        m->Item(false, 2, 5405, 10);
        m->Item(false, 3, 5102, 10);
        m->Fechar(false);
        EXPECT_EQ(Ditas("A Natureza: 5405 foi encontrada"), 1);
        EXPECT_EQ(m->cdsLctoFisSaiCFOP.RecordCount(), 1);
        EXPECT_NE(m->GravarRegistrosBD(false).Mensagem, "");
        EXPECT_ROWS("select count(*) from PRODUTO", "0");
        m->LimparClients(true);
    }
}

TEST_F(Import, TheWriteCountsItsRowsAndKeepsALog)
{
    m->LogCompl = m->EhMostrarMsgSucesso = true;
    // With SPED off the C160 row is discarded, which is why it is not among the seven totals.
    m->PossuiSPED = false;
    m->ProcessarSpedFisSaiC160({.Seq = 1});
    m->Documento(false, 1);
    m->RegistrarAdvertencia("só um aviso");
    QStringList totais;
    for (const auto &total : m->GravarRegistrosBD(true).ArrayTotais)
        if (!total.NomeCDS.isEmpty())
            totais << total.NomeCDS + QString::number(total.RegistrosGravados);
    EXPECT_EQ(totais.join(' ').toStdString(),
              "Produto1 LctoFisSai1 LctoFisSaiCFOP1 LctoFisSaiPisCofins1 LctoFisSaiProduto1 LctoFisSaiDuplicata1 LctoFisSaiDuplParcela1");
    EXPECT_EQ(Ditas("Total de Registros Gravados: 1"), 7);
    EXPECT_EQ(Ditas("Todos os registros foram gravados com sucesso!"), 1);
    EXPECT_THAT(LerArquivo(PegarDirTemp() + "Log.txt").toStdString(), HasSubstr("**:\r\nGravando CDS: cdsLctoFisSai - Concluído"));
    EXPECT_THAT(LerArquivo(PegarDirTemp() + "cdsProduto.txt").toStdString(), HasSubstr("Parafuso A"));

    Novo();
    // Programa() is shared state, so it is swapped for this run and put back right after Gravar.
    const TnPrograma antes = std::exchange(Programa(), {.ExecutorJobs = true});
    m->TipoLocal = nConfigParam_U::TpVariosArquivos;
    Gravar();
    Programa() = antes;
    EXPECT_EQ(Ditas("A pasta informada não possui arquivos"), 1);
}

TEST_F(Import, ATableOfKeysRenumbersEachRowOnce)
{
    m->Documento(false, 1);
    m->Documento(false, 2);
    // Key 1 becomes 2 and 2 becomes 3. Applied pair after pair to all rows, the first row would
    // move twice and both would end at 3.
    m->cdsChave.AppendRecord({1, 2});
    m->cdsChave.AppendRecord({2, 3});
    m->TrocaChave(m->cdsLctoFisSaiCFOP);
    EXPECT_EQ(GetFieldRecordValues(m->cdsLctoFisSaiCFOP, "CHAVELCTOFISSAI"), (VariantList{2, 3}));
}

TEST_F(Import, AnotherDatabaseIsReadWithTheGivenLoginOnly)
{
    TnConfigBanco outro;
    outro.Banco = Arquivo() + ".origem";
    {
        TnDMConexao origem;
        origem.Conectar(outro, CriarBanco(outro));
        for (const char *sql : {"create table NOTAS (NUMERO integer)", "insert into NOTAS values (4)", "insert into NOTAS values (5)"})
            origem.ExecutarSQLDireto(sql);
    }
    m->Banco = 1;
    EXPECT_EQ(m->ConfigOutro().Usuario + m->ConfigOutro().Senha + m->ConfigOutro().Banco, "");
    m->Usuario = "SYSDBA";
    m->Arquivo = outro.Banco + "x";
    EXPECT_THAT(Recusa([&] { m->ConectarOutro(); }).toStdString(), HasSubstr("conexão com a Outro base!\r\nMsg Original: \r\n"));
    m->Arquivo = outro.Banco;
    m->ConectarOutro();
    const auto todas = m->ExecutarSQLOutro("select NUMERO from NOTAS", {}, false);
    // Connecting again must not spoil the result fetched before, which is read just after.
    m->ConectarOutro();
    EXPECT_EQ(todas->Fields(0).AsInteger(), 4);
    EXPECT_EQ(m->ExecutarSQLOutro("select NUMERO from NOTAS where NUMERO > :N", 4)->Fields(0).AsInteger(), 5);

    m->Servidor = "erp";
    // Of these three kinds, the server name goes with MSSQL alone, and the four session commands
    // with Oracle alone.
    for (const auto &[banco, tipo, servidor, comandos] : {std::tuple{0, Oracle, "", 4}, {2, MSSQL, "erp", 0}, {5, FireBird, "", 0}}) {
        m->Banco = banco;
        EXPECT_EQ(m->ConfigOutro().Tipo, tipo);
        EXPECT_EQ(m->ConfigOutro().Servidor, servidor);
        EXPECT_EQ(m->ComandosDaSessao().size(), comandos);
    }
}

}
