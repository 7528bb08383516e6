/*
 * Runs the letter-case process on registries in the database and reads the stored names back, and
 * tries the conversion routine alone on names with numerals, particles and apostrophes. A run goes
 * through Rodar, with the person's answer to the confirmation queued beforehand in pessoa->Fila.
 * The last test has the database refuse one registry, to show what becomes of those before and
 * after it.
 */
#include "nCaixaDasLetras.h"
#include "nNoProcesso.h"

using Textos = NoProcesso;

TEST_F(Textos, EachFormatGivesItsLetterCase)
{
    const char *esperados[] = {"Rua das Árvores; Rua DAS Flores", "Rua das árvores; Rua das flores", "rua das árvores; rua das flores",
                               "RUA DAS ÁRVORES; RUA DAS FLORES", "Rua das Árvores; Rua das Flores"};
    for (int formato = 1; formato <= 5; ++formato) {
        // The run before has rewritten both rows, so each format starts again from the same mixed
        // case.
        Sql({"update or insert into LOGRADORO values (1, 'RUA DAS ÁRVORES')",
             "update or insert into LOGRADORO values (2, 'rua DAS flores')"});
        const QString antes = Ler("select NOMELOGRADORO from LOGRADORO order by CODIGOLOGRADORO");
        // The first answer leaves the question unconfirmed: the check at the top of the second
        // round still finds the old names, and only "Sim" changes them.
        for (const char *resposta : {"Enter", "Sim"}) {
            EXPECT_EQ(Ler("select NOMELOGRADORO from LOGRADORO order by CODIGOLOGRADORO"), antes);
            pessoa->Fila = {resposta};
            Rodar<TnDMPowerParam>("TnMobDPAlterarDescricao", {{"pListaDescricao", "5"}, {"pTipoFormato", formato}});
        }
        EXPECT_EQ(Ler("select NOMELOGRADORO from LOGRADORO order by CODIGOLOGRADORO"), esperados[formato - 1]);
    }
    // People are registry 7, and the runs chose only 5.
    EXPECT_EQ(Ler("select NOME from PESSOAFINANCEIRO"), "Aurora Imóveis");
}

TEST_F(Textos, NamesAreWrittenAsPeopleWriteThem)
{
    for (const QString nome :
         {"Rua XV de Novembro", "João D'Ávila dos Santos", "Rua D´Ávila", "Comércio III Ltda", "Joe's e Filhos", "Bloco E", "Pio XII"})
        for (const auto formato : {nCaixaDasLetras::foPadrao, nCaixaDasLetras::foPalavras})
            EXPECT_EQ(nCaixaDasLetras::ConverterCaixa(nome.toUpper(), formato), nome);
}

TEST_F(Textos, RegistriesBeforeOneThatFailsKeepTheirChanges)
{
    CriarEndereco();
    const auto converter = [this](const char *cadastros, int formato) {
        pessoa->Fila = {"Sim"};
        return Rodar<TnDMPowerParam>("TnMobDPAlterarDescricao", {{"pListaDescricao", cadastros}, {"pTipoFormato", formato}})
            .Mensagens.Texto()
            .trimmed();
    };
    const QString nomes =
        "select NOMELOGRADORO, NOMEBAIRRO, NOME, iif(APELIDO is null, 'sem', 'com') from LOGRADORO, BAIRRO, PESSOAFINANCEIRO";
    EXPECT_EQ(converter("0;1;2;3;4;5;6;7;8;9;10", 4), "Dados atualizados com sucesso!");
    // The last column shows that a null APELIDO stays null through a conversion instead of
    // becoming an empty text.
    EXPECT_EQ(Ler(nomes), "XV DE NOVEMBRO|CENTRO|AURORA IMÓVEIS|sem");
    nDMConexao.EsquecerComandos();
    Executar("alter table BAIRRO add constraint CKBAIRRO check (NOMEBAIRRO <> 'centro')");
    EXPECT_TRUE(Recusa([&] { converter("5;6;7", 3); }).contains("CKBAIRRO"));
    // Streets (5) were written before districts (6) were refused, and the exception ended the run
    // before people (7).
    EXPECT_EQ(Ler(nomes), "xv de novembro|CENTRO|AURORA IMÓVEIS|sem");
}
