/*
 * Round trips of delimited and fixed-width text records through TGeneratorFile and TImporterFile,
 * in a temporary folder that each test gets anew. A test declares the same fields on both sides,
 * sets values or hooks, calls Execute and then compares the raw bytes or the values of the last
 * line read. The expected bytes are single-byte Windows-1252, so \x80 is the euro sign, while the
 * values in memory are Unicode. The hooks run during Execute and share the locals of the test by
 * reference.
 */
#include "Ugeraarquivo.h"
#include "nExcecoes.h"
#include "nProgresso.h"
#include "nServidorDeTeste.h"
#include <QDir>
#include <QTemporaryDir>
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

struct RecordFiles : testing::Test {
    QTemporaryDir pasta;

    // A file that can't be opened gives "missing", so it can't be mistaken for an empty one.
    QByteArray Bytes() const
    {
        QFile arquivo(pasta.filePath("a.txt"));
        return arquivo.open(QFile::ReadOnly) ? arquivo.readAll() : "missing";
    }
    // The ASSERT leaves only this function, not the test that called it. The file is closed at the
    // end of the scope, so the bytes are on disk before an importer opens it.
    void Put(const QByteArray &bytes) const
    {
        QFile arquivo(pasta.filePath("a.txt"));
        ASSERT_TRUE(arquivo.open(QFile::WriteOnly));
        arquivo.write(bytes);
    }
    // Nobody sets REG, yet the lines begin with P: it takes the name of the record. "NOME " is
    // declared with a trailing blank and found later as "nome" and "NOME", so the lookup heeds
    // neither.
    static TRecord &Payment(TFilerFile &arquivo)
    {
        TRecord &registro = arquivo.Records.Add("P");
        registro.CreateFieldToString("REG", 1);
        registro.CreateFieldToString("NOME ", 6);
        registro.CreateFieldToNumeric("CEP", 8);
        registro.CreateFieldToCurrency("VALOR", 8, 2, {}, "");
        registro.CreateFieldToNumeric("FATOR", 6, 3);
        registro.CreateFieldToDate("DATA", "DDMMAAAA", 8);
        return registro;
    }
};

}

TEST_F(RecordFiles, WhatIsWrittenIsReadBack)
{
    // With a delimiter the width 6 of NOME isn't applied; without one the name is cut to "João €"
    // and numbers are filled with zeros, so -123457 becomes -0123457 and 1,005 becomes 01,005. The
    // second literal is split after \x80, because the digits that follow would otherwise belong to
    // the escape.
    const struct {
        const char *Delimitador, *Linha, *Nome;
    } casos[] = {{"|", "P|Jo\xE3o \x80 e Jos\xE9|01310100|-123457|1,005|05032024\r\n", "João € e José"},
                 {"",
                  "PJo\xE3o \x80"
                  "01310100-012345701,00505032024\r\n",
                  "João €"}};
    for (const auto &caso : casos) {
        TGeneratorFile saida(pasta.path(), "a.txt", caso.Delimitador);
        TRecord &escrito = Payment(saida);
        // The delimiter and the line break inside a value would break the line apart; each comes
        // out as one blank.
        escrito["nome"] = "João €|e\r\nJosé";
        escrito["CEP"] = "01310100";
        // Two decimals make it -1234.57, written as digits without a separator: -123457. FATOR
        // keeps its comma.
        escrito["VALOR"] = -1234.565;
        escrito["FATOR"] = 1.005;
        escrito["DATA"] = EncodeDate(2024, 3, 5);
        saida.Execute();
        EXPECT_EQ(Bytes(), caso.Linha);

        TImporterFile entrada(pasta.path(), "a.txt", caso.Delimitador);
        TRecord &lido = Payment(entrada);
        entrada.Execute();
        EXPECT_EQ(lido["NOME"].AsString(), caso.Nome);
        EXPECT_EQ(lido["CEP"].AsInteger(), 1310100);
        EXPECT_EQ(lido["VALOR"].AsFloat(), -1234.57);
        EXPECT_EQ(lido["FATOR"].AsFloat(), 1.005);
        EXPECT_EQ(lido["DATA"].AsDateTime(), EncodeDate(2024, 3, 5));
    }
}

TEST_F(RecordFiles, ChildrenFollowEachLineAndNoValueIsCarriedOver)
{
    TGeneratorFile saida(pasta.path(), "a.txt", "|");
    const auto declarar = [](TRecords &em, const char *nome) -> TRecord & {
        TRecord &registro = em.Add(nome);
        for (const char *campo : {"Ini", "REG", "COD", "OBS", "Fim"})
            registro.CreateFieldToString(campo, 0);
        return registro;
    };
    // Declared from left to right, so produto exists when its child is added. The references are
    // used after further calls of Add, so records must stay where they are.
    TRecord &produto = declarar(saida.Records, "0200"), &fator = declarar(produto.Records, "0220"), &fim = declarar(saida.Records, "0990");
    int codigo = 1;
    // Number 2 is refused, and its child 0220 isn't written either. OBS is set only for 1, so the
    // empty OBS of 3 shows that values are cleared between lines.
    produto.OnProcessRecord = [&](TFilerFile &, TRecord &linha, bool &gravar) {
        gravar = codigo != 2;
        linha["COD"] = codigo;
        if (codigo == 1)
            linha["OBS"] = "só este";
    };
    // Asked after each product: codigo goes 1, 2, 3 and the answer turns false at 4.
    produto.OnMoreData = [&](TFilerFile &, TRecord &, bool &mais) { mais = ++codigo <= 3; };
    // The parent still holds its current line when the child is made, so 1 gives 10 and 3 gives
    // 30.
    fator.OnProcessRecord = [&](TFilerFile &, TRecord &linha, bool &) { linha["COD"] = produto["COD"].AsInteger() * 10; };
    // Four lines are out by then, so the closing record counts itself as the fifth.
    fim.OnBeforeWrite = [](TFilerFile &arquivo, TRecord &linha) { linha["COD"] = arquivo.Linhas() + 1; };
    saida.Execute();
    EXPECT_EQ(Bytes(), "|0200|1|s\xF3 este|\r\n|0220|10||\r\n|0200|3||\r\n|0220|30||\r\n|0990|5||\r\n");

    TImporterFile entrada(pasta.path(), "a.txt", "|");
    TRecord &pai = declarar(entrada.Records, "0200");
    QStringList lidos;
    declarar(pai.Records, "0220").OnAfterData = [&](TFilerFile &, TRecord &linha, bool &) {
        lidos << pai["COD"].AsString() + ">" + linha["COD"].AsString();
    };
    entrada.Execute();
    EXPECT_EQ(lidos.join(' '), "1>10 3>30");
}

TEST_F(RecordFiles, AFailureLeavesTheOlderFile)
{
    Put("antigo");
    TGeneratorFile saida(pasta.path(), "../a.txt");
    Payment(saida);
    // With two decimals this needs nine digits, 123456789, one more than the field has.
    Payment(saida)["VALOR"] = 1234567.89;
    EXPECT_THAT(ErroDe([&] { saida.Execute(); }), HasSubstr("não cabe nas 8 posições do campo VALOR"));
    EXPECT_EQ(Bytes(), "antigo");
    // Hidden files count too, so a temporary file left behind by the failed run would show.
    EXPECT_EQ(QDir(pasta.path()).entryList(QDir::Files | QDir::Hidden).size(), 1);
    EXPECT_THAT(ErroDe([&] { TImporterFile(pasta.path(), "b.txt").Execute(); }), HasSubstr("b.txt\" não foi encontrado"));
}

TEST_F(RecordFiles, HeadersPassTheHooksAndShortLinesAreFilled)
{
    // The header has the same type 2 as the data, the line of BAIXÉ ends before its date, and the
    // file closes with an empty line and the old end-of-file character.
    Put("2SITUAC  DATA\n\n1ignorada\n2ATIVO 202403\r\n2BAIX\xC9\r\n2ZERO  000000\r\n\r\n\x1A");
    TImporterFile entrada(pasta.path(), "a.txt");
    TnFraProgresso progresso;
    entrada.Progresso = &progresso;
    TRecord &registro = entrada.Records.Add("2");
    // There is no REG field here, so a line belongs to the record if its Tipo is "2"; "1ignorada"
    // matches nothing and reaches no hook.
    registro.Identificadores = {"Tipo"};
    registro.CreateFieldToString("Tipo", 1);
    QStringList vistos, datas;
    // The hook gets the raw text with its padding, and what it leaves in valor is what the numeric
    // field takes. The header is number 1, so the data start at 2.
    registro.CreateFieldToNumeric("Situacao", 6).OnSetValue = [&](TColunar &, Variant &valor) {
        vistos << valor.AsString();
        valor = vistos.size();
    };
    registro.CreateFieldToDate("Data", "AAAAMM", 6);
    registro.OnAfterData = [&](TFilerFile &, TRecord &cabecalho, bool &) {
        // Reading the header doesn't fail by itself; "  DATA" is converted only when the value is
        // asked for.
        EXPECT_THROW(cabecalho["Data"].Value(), EConvertError);
        // The hook replaces itself at the header, so datas gets only the lines after it.
        cabecalho.OnAfterData = [&](TFilerFile &, TRecord &linha, bool &) {
            datas << linha["Situacao"].AsString() + ":" + linha["Data"].Value().AsString();
        };
    };
    entrada.Execute();
    EXPECT_EQ(vistos.join('|'), "SITUAC|ATIVO |BAIXÉ |ZERO  ");
    // A month without a day becomes its first day; a missing date and one of zeros both come out
    // empty.
    EXPECT_EQ(datas.join('|'), "2:01/03/2024|3:|4:");
    EXPECT_EQ(entrada.Linhas(), 6);
    EXPECT_GT(progresso.PosicaoParcial, 90);
}
