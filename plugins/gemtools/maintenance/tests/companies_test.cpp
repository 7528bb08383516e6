/*
 * Runs the upkeep processes that renumber, merge, copy and delete companies and establishments,
 * and compares what they leave in the database with fixed text. A test adds rows to those of the
 * DuasEmpresas fixture, starts a process by its class name through Rodar, with parameters and the
 * answers to its questions, and then reads the result through Ler, Contagem or exported files.
 * Rodar gives the messages joined by "|", a refusal beginning with "!"; Ler puts "," between
 * columns and "; " between rows. Posting amounts from 101 belong to company 1 and those from 201
 * to company 2, so a merged row still shows where it came from.
 */
#include "nCopiarTabelas.h"
#include "nCripto.h"
#include "nDuasEmpresas.h"
#include "nLogDB.h"
#include "nUtilArquivo.h"
#include <QRegularExpression>

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {

// Holds the two merges that several tests share, and helpers for data whose codes sit in unusual
// places: reminders, encrypted user filters and the history of an asset. Company 1 is the origin
// in the merges, and company 2 the witness or the destination.
class Companies : public DuasEmpresas {
protected:
    // Merges company 1 into company 2. With "1" the origin's rows are moved and the company goes;
    // with "0" they are copied and the origin has to stay as it was.
    std::string Agrupar(const char *excluir = "1")
    {
        return Rodar("TnZovDPAgruparEmpresa", {{"CodigoEmpresa", 1}, {"CodigoEmpresaDest", 2}, {"pExcluirOrigem", excluir}}, {"Sim"});
    }
    // Merges establishment 2 of company 1 into its establishment 1. The flag works as in Agrupar,
    // but origin and copy then share one company, so copied rows need new keys beside the old
    // ones.
    std::string AgruparFilial(const char *excluir = "1")
    {
        return Rodar("TnZovDPAgruparEstab", {{"CodigoEmpresa", 1}, {"CodigoEstab", 2}, {"CodigoEstabDest", 1}, {"pExcluirOrigem", excluir}},
                     {"Sim"});
    }
    /// Establishment 2 keeps its books in a second currency, which would hold for the other one after a merge.
    static void SemMoeda() { Script("update LCTOCTB set VALORLCTOMOEDA = 0;\ndelete from OPCAOMOEDAFUNCIONAL;"); }
    // The table stores the module one higher than the constant, hence the + 1; expectations on
    // CODIGOMODULO must use the stored number. What the two codes mean depends on the module, so
    // the same pair may have to change in one row and stay in another.
    static void Aviso(int modulo, int primeiro, int segundo)
    {
        Executar("insert into AVISO values (?, 1, '1', ?, ?, '2024-01-01', '2024-12-31', 'Lembrar', null, null)",
                 {modulo + 1, primeiro, segundo});
    }
    // The filter is encrypted with the user's own code as the key, so a row written here can only
    // be read back with that same code, as Filtro does.
    static void Usuario(int codigo, const QString &filtro)
    {
        InsertRegistro("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, FILTROEMPRESA",
                       {codigo, QString("U%1").arg(codigo), "Ana", "x", Cripto(filtro, 1, QString::number(codigo))});
    }
    // Decrypts with the same mode and key as Usuario, which lets the tests compare the filter as
    // plain text.
    static std::string Filtro(int codigo)
    {
        return DeCripto(Valor("select FILTROEMPRESA from USUARIO where CODIGOUSUARIO = ?", {codigo}).AsString(), 1, QString::number(codigo))
            .toStdString();
    }
    /// Asset 101 came from establishment 2, by a movement that has control 4.
    static void BemTransferido()
    {
        // Builds a chain: row 50 is the asset's closed stay in establishment 2, row 101 is its
        // present one and names 50 as its origin, and the transfer row ties 50 to control 4. A
        // merge or deletion has to treat all three links together.
        Script(R"(insert into PATCONTROLEOPERACAO values (4, '2024-01-15');
                  insert into PATBEMCONTACONTABIL (CODIGOBEMCONTACONTABIL, CODIGOBEM, CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATAFINAL)
                      values (50, 101, 1, 2, 90, '2024-01-15');
                  update PATBEMCONTACONTABIL set CODIGOORIGEM = 50 where CODIGOBEMCONTACONTABIL = 101;
                  insert into PATTRANSFBEMCONTACONTABIL (CODIGOTRANSFBEMCONTACONTABIL, CODIGOBEMCONTACONTABIL, CODIGOEMPRESA, CONTACTB, CODIGOCONTROLETRANSF)
                      values (1, 50, 1, 90, 4);)");
    }
    /// All rows of a company, counted by table.
    static QString Contagem(int empresa)
    {
        // The filter is a range, so the same company is given as both ends. The text has a line
        // for each table with rows and is empty when the company has none, which is why the tests
        // compare it with "".
        TnCopiarTabelas tabelas;
        tabelas.AddEntityByTable("EMPRESA");
        tabelas.SetarValorFiltro("CODIGOEMPRESA", empresa, empresa);
        return tabelas.DisplayCount();
    }
    /// Each posting's amount, with the number of the purchase that it names.
    static std::string Compras(int empresa)
    {
        // The join rebuilds the text key from the number: purchase 2 becomes ME0000000002. A
        // posting whose key wasn't changed along with its purchase finds no partner and drops out
        // of the result, or pairs with a wrong number.
        return Ler(QString("select VALORLCTOCTB, NUMERONF from LCTOCTB L join LCTOFISENT D on D.CODIGOEMPRESA = L.CODIGOEMPRESA and "
                           "L.CHAVEORIGEM = 'ME' || lpad(CHAVELCTOFISENT, 10, '0') where L.CODIGOEMPRESA = %1 order by 1")
                       .arg(empresa));
    }
};

}

// Gives company 1 the code 15 and looks for the old code in places that no plain company column
// covers: reminders, texts that hold several codes, the office's own company and the current
// selection.
TEST_F(Companies, ANewCodeIsFollowedByEverything)
{
    const auto trocar = [&](int destino, std::initializer_list<QString> ditas) {
        return Rodar("TnZovDPTrocarEmpresa", {{"CodigoEmpresa", 1}, {"CodigoEmpresaDest", destino}}, ditas);
    };
    // The refusals come before any question, so these calls have no answers ready.
    EXPECT_EQ(trocar(1, {}), "!A Empresa origem e destino devem ser diferentes!");
    EXPECT_EQ(trocar(2, {}), "!Empresa destino já existente. Favor escolher outro código!");
    // Declining ends the run without a message, and company 1 must still be there for the run
    // below.
    EXPECT_EQ(trocar(15, {"Não"}), "");
    for (const int modulo : {npmnCtb, npmnFpa, npmnLoc})
        Aviso(modulo, 1, 2);
    // This reminder already has the code and the values that the one of company 1 is about to
    // take. Four rows go in and three come out, so the two that coincide end as one.
    Aviso(npmnCtb, 15, 2);
    CriarEscritorio(7);
    Executar("update ESCRITORIO set CODIGOEMPRESA = 1, CODIGOESTAB = 2");
    // The selection points at the company that is about to lose its code; after the run the
    // parameter must be gone and not go on naming company 1.
    Selecao().SetParam("CodigoEmpresa", 1);
    const QString antes = Contagem(1);

    EXPECT_EQ(trocar(15, {"Sim"}), "Processo concluído");
    EXPECT_EQ(Contagem(15), antes);
    EXPECT_EQ(Ler("select CODIGOEMPRESA from EMPRESA order by 1"), "2; 15");
    EXPECT_EQ(Ler("select CODIGOMODULO, CODIGO1 from AVISO order by 1"), "2,15; 3,15; 53,1") << "a letting office is no company";
    // The value itself holds company and establishment with ";" between them, while "; " parts the
    // rows: "15;2" is one value.
    EXPECT_EQ(Ler("select CHAVESLOCAIS from CONTATOPELVOINTEGRADO order by IDCONTATO"), "15;2; 2;2");
    // The company is the first part of this text key, and the second is the key of another row.
    // Only the first part changes here, from 1 to 15.
    EXPECT_EQ(Ler("select CHAVEACUM from DEBITOFEDERAL where CHAVEDEBITOFED = 1 order by CODIGOEMPRESA"), "2|2; 15|2");
    EXPECT_EQ(Ler("select CODIGOEMPRESA, CODIGOESTAB from ESCRITORIO"), "15,2");
    EXPECT_EQ(Ler("select CODIGOPATRIMONIOOBJCTBORI from PATRIMONIOOBJCTB where CODIGOEMPRESA = 15 order by CODIGOPATRIMONIOOBJCTB"),
              "2; ");
    EXPECT_FALSE(Selecao().Tem("CodigoEmpresa"));
}

// Checks the log from two sides: a record's history has to follow it to its new code, and an
// upkeep run has to appear as one entry and not as one for each row it touches.
TEST_F(Companies, EachUpkeepLeavesOneEntryInTheLogAndANewCodeKeepsItsStory)
{
    // Edits through the data module and not by plain SQL, because the test needs the log entry
    // that goes with such an edit. ASSERT_TRUE needs a function that returns nothing, and on
    // failure it leaves only this lambda.
    const auto renomear = [](int empresa) {
        auto &empresas = *CriarDM<TnDMClientDataSet>("TnZovDMEmpresa");
        ASSERT_TRUE(empresas.BuscarRegistro({empresa}));
        TnEdicao edicao(empresas.nClientDataSet);
        empresas.Campo("NOMEEMPRESA") = QString("Nome %1").arg(empresa);
        edicao.Post();
        DestruirDM(&empresas);
    };
    const auto historia = [](const char *classe, const QString &chave, const VariantList &valores) {
        return Ler("select D.DESCRICAO from LOGGERAL t_t join LOGDESCR D on D.CODIGOLOGDESCR = t_t.CODIGOLOGDESCR where "
                   + FiltroLogRegistro(classe, chave, valores));
    };
    // Both companies get a history, so that the checks below can tell a history that moved with
    // company 1 from one of company 2 that was moved by mistake.
    renomear(1);
    renomear(2);
    EXPECT_EQ(Rodar("TnZovDPTrocarEmpresa", {{"CodigoEmpresa", 1}, {"CodigoEmpresaDest", 15}}, {"Sim"}), "Processo concluído");
    EXPECT_THAT(historia("TnZovDMEmpresa", "CODIGOEMPRESA", {15}), HasSubstr("Nome 1"));
    EXPECT_EQ(historia("TnZovDMEmpresa", "CODIGOEMPRESA", {1}), "");
    EXPECT_THAT(historia("TnZovDMEmpresa", "CODIGOEMPRESA", {2}), HasSubstr("Nome 2"));
    EXPECT_EQ(Rodar("TnZovDPExcluirEmpresa", {{"CodigoEmpresa", 15}}, {"Sim excluir ", "Confirmar"}), "Processo concluído");
    // A result above 40 reads as "muitas", so that the expectation doesn't hang on the exact
    // number of rows. The order by IDLOG puts the change of code before the deletion.
    EXPECT_EQ(Ler("select O.NOMEOBJETO, iif(L.RESULTADO > 40, 'muitas', L.RESULTADO), D.DESCRICAO from LOGGERAL L join LOGOBJETO O on "
                  "O.CODIGOLOGOBJETO = L.CODIGOLOGOBJETO join LOGDESCR D on D.CODIGOLOGDESCR = L.CODIGOLOGDESCR where "
                  "L.CODIGOLOGOPERACAO = 1 order by L.IDLOG"),
              "TnZovDPTrocarEmpresa,muitas,CodigoEmpresa: 1\nCodigoEmpresaDest: 15; TnZovDPExcluirEmpresa,muitas,CodigoEmpresa: 15");
}

// A filter is free text that decides which companies a user reaches, so a new code may need more
// than a replaced number. "CodigoEmpresa < 10" covered 1 but doesn't cover 15, and gets an "or";
// "CodigoEmpresa > 1" left out 1 but would let 15 in, and gets an "and not". A text that can't be
// understood, such as "= = 1", stays as it is.
TEST_F(Companies, UsersReachUnderNewCodesWhatTheyReachedBefore)
{
    // As it is typed, after company 1 has become 15, and after that one's establishment 2 has become 9.
    const char *casos[][3] = {
        {"CodigoEmpresa=1", "CodigoEmpresa=15", nullptr},
        {"CODIGOEMPRESA <> 1", "CODIGOEMPRESA <> 15", nullptr},
        {"codigoempresa in (11, 1, 21)", "codigoempresa in (11, 15, 21)", nullptr},
        {"CodigoEmpresa = 2", "CodigoEmpresa = 2", nullptr},
        {"CodigoEmpresa < 10", "(CodigoEmpresa < 10) or (CodigoEmpresa = 15)", nullptr},
        {"CodigoEmpresa > 1", "(CodigoEmpresa > 1) and not (CodigoEmpresa = 15)", nullptr},
        {"CodigoEmpresa = 1 and CodigoEstab = 2", "CodigoEmpresa = 15 and CodigoEstab = 2", "CodigoEmpresa = 15 and CodigoEstab = 9"},
        {"CodigoEstab = 2", "CodigoEstab = 2", "(CodigoEstab = 2) or (CodigoEmpresa = 15 and CodigoEstab in (9))"},
        {"CodigoEmpresa = = 1", "CodigoEmpresa = = 1", nullptr}};
    // The users are numbered from 10 in the order of the cases. The later loops count the same
    // way, so the three have to keep the same start.
    for (int usuario = 10; const auto &caso : casos)
        Usuario(usuario++, caso[0]);
    EXPECT_EQ(Rodar("TnZovDPTrocarEmpresa", {{"CodigoEmpresa", 1}, {"CodigoEmpresaDest", 15}}, {"Sim"}), "Processo concluído");
    for (int usuario = 10; const auto &caso : casos)
        EXPECT_EQ(Filtro(usuario++), caso[1]);
    // Works on company 15, since code 1 is gone by now. A filter on establishment 2 alone also
    // covers other companies, so it keeps its 2 and gains 9 for company 15 only.
    EXPECT_EQ(Rodar("TnZovDPTrocarEstab", {{"CodigoEmpresa", 15}, {"CodigoEstab", 2}, {"CodigoEstabDest", 9}}, {"Sim"}),
              "Processo concluído");
    // A null third text means that the change of establishment leaves the filter as the first run
    // made it.
    for (int usuario = 10; const auto &caso : casos)
        EXPECT_EQ(Filtro(usuario++), caso[2] ? caso[2] : caso[1]);
}

// Deletes a company with rows that are hard to reach, checks that the other one keeps its count
// table by table, and then that freed codes aren't offered again.
TEST_F(Companies, ADeletedCompanyLeavesNothingAndTheOtherWhole)
{
    // The first and third inserts name no company: such rows can only be found through the asset
    // or the box that they belong to. CLCSEFIP gets a row for each company, so that one has to go
    // and one has to stay.
    Script(R"(insert into PATAGLUTINACAO (CODIGOAGLUTINACAO, CODIGOBEM, CODIGOBEMAGLUTINADO) values (1, 101, 102);
              insert into PROTOCOLODOCCAIXA (CODIGOCAIXA, CODIGOEMPRESA) values (1, 1);
              insert into PROTOCOLODOCENVELOPE (CODIGOCAIXA) values (1);
              insert into CLCSEFIP select CODIGOEMPRESA from EMPRESA;)");
    const QString outra = Contagem(2);
    // The deletion asks twice. Cancelling at the second question ends it with its own message, and
    // the same run can then be started afresh.
    EXPECT_EQ(Rodar("TnZovDPExcluirEmpresa", {{"CodigoEmpresa", 1}}, {"Sim excluir ", "Cancelar"}), "Operação Cancelada pelo usuário.");
    EXPECT_EQ(Rodar("TnZovDPExcluirEmpresa", {{"CodigoEmpresa", 1}}, {"Sim excluir ", "Confirmar"}), "Processo concluído");
    EXPECT_EQ(Contagem(1), "");
    EXPECT_EQ(Contagem(2), outra);
    EXPECT_EQ(Ler("select CHAVESLOCAIS from CONTATOPELVOINTEGRADO"), "2;2");
    EXPECT_EQ(Ler("select CODIGOEMPRESA from CLCSEFIP"), "2") << "a table without any key";

    // Users who could work with them don't get the next ones.
    const auto proximo = [](const char *classe, const char *codigo, const Variant &empresa) {
        // Appends a record without posting it and reads the code that the new record is offered.
        // The module is a new one each time, so nothing from an earlier call plays a part.
        const auto cadastro = ExigirDMNovo<TnDMClientDataSet>(classe);
        cadastro->nClientDataSetOpen();
        cadastro->nClientDataSet.Append();
        // A company has no parent to be set, so the call for it passes an empty Variant; an
        // establishment needs its company before its code means anything.
        if (!empresa.IsNull())
            cadastro->Campo("CODIGOEMPRESA") = empresa;
        return cadastro->Campo(codigo).AsInteger();
    };
    // Establishment 1 remains in company 2, so counting on from the highest code present would
    // offer 2 again; 3 is expected. In the same way company 3 is created and deleted below, and 4
    // is expected.
    EXPECT_EQ(Rodar("TnZovDPExcluirEstab", {{"CodigoEmpresa", 2}, {"CodigoEstab", 2}}, {"Sim excluir ", "Confirmar"}),
              "Processo concluído");
    EXPECT_EQ(proximo("TnZovDMEstab", "CODIGOESTAB", 2), 3);
    CriarEmpresa(3);
    EXPECT_EQ(Rodar("TnZovDPExcluirEmpresa", {{"CodigoEmpresa", 3}}, {"Sim excluir ", "Confirmar"}), "Processo concluído");
    EXPECT_EQ(proximo("TnZovDMEmpresa", "CODIGOEMPRESA", {}), 4);
}

// Merges two companies whose keys overlap nearly everywhere. The origin's rows need free numbers,
// and whatever names them, be it a column, a text key or a link inside one table, has to take the
// same new number.
TEST_F(Companies, MergedRowsGetNumbersOfTheirOwnAndKeepTheirTies)
{
    // User 5 reaches only the origin, 6 both and 7 everything but the origin. The run names 5 and
    // 7, whose reach would differ between the two, and leaves their filters alone.
    Usuario(5, "CodigoEmpresa = 1");
    Usuario(6, "CodigoEmpresa in (1, 2)");
    Usuario(7, "CodigoEmpresa <> 1");
    const std::string dito = Agrupar();
    EXPECT_THAT(dito, HasSubstr("só à origem ou só ao destino: U5, U7|"));
    EXPECT_EQ(Filtro(5), "CodigoEmpresa = 1") << "a merge lets nobody into the other company";
    EXPECT_EQ(Ler("select CODIGOBEM, VALORLCTOCTB from PATTABELACTBLCTOCTB join LCTOCTB using (CODIGOEMPRESA, CHAVELCTOCTB) order by 1"),
              "101,106; 201,206");
    EXPECT_THAT(dito, EndsWith("Processo concluído"));
    EXPECT_THAT(dito, HasSubstr("PLANOESPEC: 3 registro"));
    EXPECT_THAT(dito, Not(HasSubstr("PRODUTO:")));
    EXPECT_EQ(Contagem(1), "");
    // Company 2 already has establishments 1 and 2, so those of the origin become 3 and 4. The
    // expectations below that show 3 or 4 rest on this.
    EXPECT_EQ(Ler("select CODIGOESTAB from ESTAB order by 1"), "1; 2; 3; 4");
    EXPECT_EQ(Compras(2), "101,101; 102,102; 201,201; 202,202");
    // The establishment is also inside the text: DR0004 is a key of establishment 4. "MEDIA"
    // begins with the letters of a purchase key but holds no number, and must pass through
    // unchanged.
    EXPECT_EQ(Ler("select CODIGOESTAB, CHAVEORIGEM from LCTOCTB where VALORLCTOCTB between 103 and 106 order by VALORLCTOCTB"),
              "4,DP000000080000000002011; 4,DR00040000000001011; 3,CF000000000400001; 3,MEDIA");
    // Each company has six postings with transaction numbers of its own; fewer than 12 would mean
    // that postings of both had been thrown together.
    EXPECT_EQ(Ler("select count(distinct TRANSCTB) from LCTOCTB"), "12");
    EXPECT_EQ(Ler("select VALORLCTOCTB, VALORLCTOGER from LCTOGER join LCTOCTB using (CODIGOEMPRESA, CHAVELCTOCTB) order by 1"),
              "102,102; 202,202");
    EXPECT_EQ(Ler("select CHAVEDUPLICATAENT, VALORPAGO from DUPLICATAENTPGTO where CODIGOPESSOA = 8 order by 1"), "1,208; 2,108");
    // Both parts of the key move: the origin's row 1 named 1|2, and as row 3 it names 2|4.
    EXPECT_EQ(Ler("select CHAVEDEBITOFED, CHAVEACUM from DEBITOFEDERAL where CHAVEACUM is not null order by 1"), "1,2|2; 3,2|4");
    // The origin's product 1 finds its code taken by another wine and gets 21, the next after 20.
    // Its product 10 was free in company 2 and keeps its code. Its "Queijo 1" is not added: the
    // purchase line that named it now names 3, as the next check shows.
    EXPECT_EQ(Ler("select CODIGOPRODUTO, DESCRPRODUTO from PRODUTO order by 1"), "1,Vinho 2; 3,Queijo 2; 10,Pão 1; 20,Pão 2; 21,Vinho 1");
    EXPECT_EQ(Ler("select CODIGOPRODUTO from LCTOFISENTPRODUTO order by CHAVELCTOFISENT"), "1; 3; 21; 3");
    EXPECT_EQ(Ler("select BASEPIS, VALORPIS, VALORRECOL from PIS"), "300,30,3");
    // Here and in the checks of ESOCIALTRANSACAO and PATRIMONIOOBJCTB a row names another row of
    // its own table. The link has to lead to the renumbered partner and not to the row that had
    // that number in the destination.
    EXPECT_EQ(Ler("select CODIGOPERCALCULO, CODIGOTIPOCALC, CODIGOPERCALCCOMPL from PERIODOCALCULO order by 1"), "2,1,; 3,3,2; 4,2,2");
    EXPECT_EQ(Ler("select CODIGOPERCALCULO, CODIGOFUNCCONTR, REFEREVENTO from CALCULOEVENTO order by 2"), "2,1,220; 2,3,120");
    EXPECT_EQ(Ler("select CODIGOFUNCCONTR from FUNCCONTRATOPRE order by 1"), "2; 4");
    EXPECT_EQ(Ler("select CODIGOESOCIALTRANSACAORETIF from ESOCIALTRANSACAO order by CODIGOESOCIALTRANSACAO"), "; 1; ; 3");
    EXPECT_EQ(Ler("select CODIGOPATRIMONIOOBJCTBORI from PATRIMONIOOBJCTB order by CODIGOPATRIMONIOOBJCTB"), "2; ; 4; ");
    EXPECT_EQ(Ler("select CODIGOESTAB from PATCREDITODACON order by CODIGOBEM"), "3; 4; 1; 2");
    EXPECT_EQ(Ler("select CHAVESLOCAIS from CONTATOPELVOINTEGRADO order by IDCONTATO"), "2;4; 2;2");
    EXPECT_EQ(Ler("select count(*) from TABELACTBFISLCTOCTB"), "1") << "or every document would be posted twice";
}

// With the origin kept, the merge is a copy. Nothing in company 1 may change, and the copies have
// to point at each other and not back at the rows they were made from.
TEST_F(Companies, AnOriginThatIsKeptStaysAsItWas)
{
    BemTransferido();
    const QString antes = Contagem(1);
    EXPECT_THAT(Agrupar("0"), EndsWith("Processo concluído"));
    EXPECT_EQ(Ler("select N.CODIGOEMPRESA, V.CODIGOEMPRESA, T.CODIGOCONTROLETRANSF from PATBEMCONTACONTABIL N "
                  "join PATBEMCONTACONTABIL V on V.CODIGOBEMCONTACONTABIL = N.CODIGOORIGEM "
                  "join PATTRANSFBEMCONTACONTABIL T on T.CODIGOBEMCONTACONTABIL = N.CODIGOORIGEM order by 1"),
              "1,1,4; 2,2,5")
        << "cancelling the copy's movement would cancel the origin's";
    EXPECT_EQ(Contagem(1), antes);
    EXPECT_EQ(Compras(1), "101,101; 102,102");
    EXPECT_EQ(Compras(2), "101,101; 102,102; 201,201; 202,202");
    // Only the rows without an end date count, as they tell where an asset stands now; the closed
    // stay in establishment 2 is left out. The copies stand in 3 and 4.
    EXPECT_EQ(Ler("select B.CODIGOEMPRESA, L.CODIGOESTAB, C.CODIGOESTAB from PATBEM B join PATBEMCONTACONTABIL L using (CODIGOBEM) "
                  "join PATCREDITODACON C using (CODIGOBEM) where L.DATAFINAL is null order by 1, 2"),
              "1,1,1; 1,2,2; 2,1,1; 2,2,2; 2,3,3; 2,4,4");
}

// First a merge is held open while another connection posts in a third company, then a merge fails
// at a late step and must leave no trace.
TEST_F(Companies, AnotherStationPostsDuringAMergeAndAFailureUndoesIt)
{
    CriarEmpresa(3);
    Executar(
        "insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) select 3, CONTACTB, '1' from PLANOESPEC where CODIGOEMPRESA = 1");
    {
        // The merge runs inside this transaction, so whatever it locked is still locked when the
        // other station posts. Without it the merge would be over by then, and the test would show
        // nothing.
        TnTransacao aberta;
        EXPECT_THAT(Agrupar(), EndsWith("Processo concluído"));
        EmParalelo(1, 3,
                   "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, DATALCTOCTB, "
                   "DATAHORALCTOCTB, CODIGOHISTCTB) values (3, :VEZ, :ESTACAO, 70, 80, 5, '2024-01-05', '2024-01-05', 1)");
    }
    // The other station posts three times 5; a lost or blocked posting would give less than 15.
    EXPECT_EQ(Ler("select VALORDEB from SALDOCTB where CODIGOEMPRESA = 3 and CONTACTB = 70"), "15");

    const QString antes = Contagem(1);
    Script("create exception T_FALHA 'Falhou';");
    // Makes the deletion of the company row fail. The merge has handled the rows below it by the
    // time that it deletes the company, so an equal count afterwards shows that the work was
    // undone.
    Executar("create trigger T_FALHA for EMPRESA before delete as begin exception T_FALHA; end");
    EXPECT_THAT(Agrupar(), testing::StartsWith("!"));
    EXPECT_EQ(Contagem(1), antes);
}

// With UsoInterno set, the deletion can be run with the answer "Não excluir", and the rows it
// would have taken are then exported from its form.
TEST_F(Companies, TheMakersInstallationExportsTheRowsInThePlaceOfARun)
{
    CriarINIProduto().Gravar("Config", "UsoInterno", "1");
    const QString pasta = Arquivo().section('/', 0, -2);
    Rodar("TnZovDPExcluirEmpresa", {{"CodigoEmpresa", 1}}, {"Não excluir"}, true);
    // The setting goes as soon as the run has read it, before the export starts.
    CriarINIProduto().Apagar("Config", "UsoInterno");
    Fazer([&] { processo->Form()->FindAction("actExportar")->Execute(); }, {pasta});
    // The line breaks on both sides keep longer table names that end in LCTOCTB from matching.
    EXPECT_TRUE(LerArquivo(pasta + "/_Count.txt").contains("\nLCTOCTB: 6\n"));
    // Company 2 has a wine as well, so a count of one shows that only the rows of company 1 were
    // exported.
    EXPECT_EQ(LerArquivo(pasta + "/PRODUTO.txt").count("Vinho"), 1);
}

// Renumbers establishment 2 of company 1 to 9, while company 2 has an establishment 2 that must
// keep its code.
TEST_F(Companies, AnEstablishmentGetsAnotherCodeInItsOwnCompanyOnly)
{
    const auto trocar = [&](int destino, std::initializer_list<QString> ditas) {
        return Rodar("TnZovDPTrocarEstab", {{"CodigoEmpresa", 1}, {"CodigoEstab", 2}, {"CodigoEstabDest", destino}}, ditas);
    };
    EXPECT_EQ(trocar(2, {}), "!A filial origem e destino devem ser diferentes!");
    EXPECT_EQ(trocar(1, {}), "!Filial destino já existente. Favor escolher outro código!");
    // A 9 in another company is no obstacle, as the code has to be free only within company 1.
    CriarEstabelecimento(2, 9);
    Aviso(npmnCtb, 1, 2);
    Aviso(npmnFpa, 1, 2);
    EXPECT_EQ(trocar(9, {"Sim"}), "Processo concluído");
    EXPECT_EQ(Ler("select CODIGOESTAB, CHAVEORIGEM from LCTOCTB where CHAVELCTOCTB = 4 order by CODIGOEMPRESA"),
              "9,DR00090000000001011; 2,DR00020000000001011");
    EXPECT_EQ(Ler("select CODIGO2 from AVISO order by CODIGOMODULO"), "9; 2") << "the payroll's second code is a period";
    EXPECT_EQ(Ler("select CHAVESLOCAIS from CONTATOPELVOINTEGRADO order by IDCONTATO"), "1;9; 2;2");
}

// When both establishments have a row for the same product or account, the rows can't just change
// their code: they have to become one, with quantities and values added up.
TEST_F(Companies, MergedEstablishmentsAddUpInventoryAndOpeningBalances)
{
    SemMoeda();
    // Each line is establishment, product, quantity and price. Product 1 gives (10 * 2 + 30 * 6) /
    // 40 = 5. Product 2 has no quantity on either side, so no average can be formed, and the
    // destination's price 7 stays. Product 10 exists only in the origin and moves as it is.
    // VALORICMS is 1 in each line, so merged ones show 2.
    for (const VariantList &linha : {VariantList{1, 1, 10, 2}, {2, 1, 30, 6}, {1, 2, 0, 7}, {2, 2, 0, 9}, {2, 10, 5, 5}})
        Executar(
            "insert into LCTOINV (CODIGOEMPRESA, DATAINVENT, VALORICMS, CODIGOESTAB, CODIGOPRODUTO, QTDEESTOQUE, PRECOUNIT) values (1, '2023-12-31', 1, ?, ?, ?, ?)",
            linha);
    EXPECT_EQ(AgruparFilial(), "Processo concluído");
    EXPECT_EQ(Ler("select CODIGOESTAB, QTDEESTOQUE, PRECOUNIT, VALORICMS from LCTOINV order by CODIGOPRODUTO"),
              "1,40,5,2; 1,0,7,2; 1,5,5,1");
    EXPECT_EQ(Ler("select NATUREZASALDO, VALORSALDO from IMPLSALDOCTB where CODIGOEMPRESA = 1"), "-1,30");
    EXPECT_EQ(Ler("select CHAVEDUPLICATASAI, CHAVELCTOFISSAI from DUPLICATASAI where CODIGOEMPRESA = 1 order by 1"), "1,1; 2,2");
    // Two things change in this key: the establishment, from 0002 to 0001, and the bill's number,
    // as number 1 was already taken in establishment 1.
    EXPECT_EQ(Ler("select CHAVEORIGEM from LCTOCTB where VALORLCTOCTB = 104"), "DR00010000000002011");
    EXPECT_EQ(
        Ler("select E.CODIGOIMPRESSORAFISCAL, Z.CODIGOIMPRESSORAFISCAL from LCTOFISSAIECF E join LCTOFISSAIREDUCAOZ Z using (CODIGOEMPRESA) order by CODIGOEMPRESA"),
        "2,2; 1,1");
}

// Copies within one company, so the documents get new keys there. Purchase 2 is copied as 3, and
// the copied posting must name 3, under a transaction number of its own, while the old one still
// names 2.
TEST_F(Companies, ACopiedEstablishmentsPostingsNameTheCopiedDocuments)
{
    SemMoeda();
    EXPECT_THAT(AgruparFilial("0"), EndsWith("Processo concluído"));
    EXPECT_EQ(Ler("select CODIGOESTAB, CHAVEORIGEM, TRANSCTB from LCTOCTB where VALORLCTOCTB = 102 order by 1"),
              "1,ME0000000003,8; 2,ME0000000002,2");
    EXPECT_EQ(Ler("select CHAVELCTOFISENT, CODIGOESTAB from LCTOFISENTPRODUTO where CODIGOEMPRESA = 1 order by 1"), "1,1; 2,2; 3,1");
}

TEST_F(Companies, ACopiedDocumentKeepsItsOfficialCode)
{
    SemMoeda();
    // 5102 is in both establishments, 5405 only in the destination and 5101 only in the origin.
    // The copy must add 5101 to establishment 1 and must neither double 5102 nor give it another
    // number.
    for (const auto &[estab, cfop] : {std::pair{1, 5102}, {1, 5405}, {2, 5101}, {2, 5102}})
        Executar("insert into CFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP) values (1, ?, ?)", {estab, cfop});
    for (const int cfop : {5101, 5102})
        Executar("insert into LCTOFISSAICFOP (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO) "
                 "values (1, 2, 2, ?, 1, 17)",
                 {cfop});
    EXPECT_THAT(AgruparFilial("0"), EndsWith("Processo concluído"));
    EXPECT_EQ(Ler("select CODIGOESTAB, CODIGOCFOP from CFOP order by 1, 2"), "1,5101; 1,5102; 1,5405; 2,5101; 2,5102");
    EXPECT_EQ(Ler("select CODIGOESTAB, CODIGOCFOP from LCTOFISSAICFOP order by 1, 2"), "1,5101; 1,5102; 2,5101; 2,5102");
}

// Asset 101 was bought in establishment 2 but now stands in 1. Deleting 2 may take asset 102, but
// 101 has to stay and lose only its links to the purchase and to the earlier stay, which are gone.
TEST_F(Companies, AssetsThatStandElsewhereOutliveADeletedEstablishment)
{
    BemTransferido();
    EXPECT_EQ(Rodar("TnZovDPExcluirEstab", {{"CodigoEmpresa", 1}, {"CodigoEstab", 2}}, {"Sim excluir ", "Confirmar"}),
              "Processo concluído");
    EXPECT_EQ(Ler("select CODIGOBEM, CHAVELCTOFISENT from PATBEM order by 1"), "101,; 201,2; 202,2");
    EXPECT_EQ(Ler("select CODIGOBEMCONTACONTABIL, CODIGOORIGEM from PATBEMCONTACONTABIL where CODIGOEMPRESA = 1"), "101,");
    EXPECT_EQ(Ler("select CODIGOBEM from LCTOBEM order by 1"), "101; 201; 202");
    EXPECT_EQ(Ler("select CODIGOPATRIMONIOOBJCTB, CODIGOPATRIMONIOOBJCTBORI from PATRIMONIOOBJCTB where CODIGOEMPRESA = 1"), "1,");
    EXPECT_EQ(Ler("select CODIGOEMPRESA from CALCULOEVENTO"), "2");
}

// Empty tables are passed by, so that only rows show whether the statements of every table hold.
TEST_F(Companies, ARowInEveryTableGoesThroughEveryRun)
{
    SemMoeda();
    comOrfaos = true;
    const TnGrafoTabelas grafo;
    QStringList faltam = grafo.Dependentes("EMPRESA");
    // Tables that the fixture fills already are left out, as are the balance and closing tables
    // and ARQUIVOMORTO.
    faltam.removeIf([](const QString &tabela) {
        return tabela.startsWith("SALDOCTB") || tabela.startsWith("ZERAMENTO") || tabela == "ARQUIVOMORTO" || PegarTemRegistro(tabela);
    });
    int cheias = 0;
    TnTransacao transacao;
    for (const QString &tabela : faltam)
        for (const int empresa : {1, 2})
            try {
                VariantList valores;
                // The select serves to learn type and nullability of the columns; its rows aren't
                // read.
                TnSQLPreparado consulta = nDMConexao.Preparar(QString("select %1 from %2").arg(grafo.Colunas(tabela).join(','), tabela));
                for (const TnColunaBanco &coluna : consulta.Comando().Colunas()) {
                    const QString &nome = coluna.Nome;
                    const std::map<QString, Variant> codigos = {
                        {"CODIGOEMPRESA", empresa},       {"CODIGOESTAB", 2},      {"CODIGOPESSOA", 7}, {"CONTACTB", 70},
                        {"CODIGOBEM", empresa * 100 + 1}, {"CODIGOCENTROCUSTO", 5}};
                    const bool data = coluna.Tipo >= ftDate && coluna.Tipo <= ftTimeStamp;
                    // The order of the cases matters. A known code comes first, so that the row
                    // belongs to the company; other nullable columns stay empty, except keys of
                    // entries, which the runs have to follow. What is left gets a date or 1, or
                    // the company's code if the column is the whole key, as 1 would collide for
                    // the second company.
                    valores.push_back(codigos.contains(nome)                                   ? codigos.at(nome)
                                          : coluna.AceitaNulo && !nome.startsWith("CHAVELCTO") ? Variant()
                                          : data                                               ? Variant(EncodeDate(2024, 1, 1))
                                                 : Variant(grafo.Chave(tabela) == QStringList{nome} ? empresa : 1));
                }
                // Rows go in for both companies, but the factor counts only those of company 1, so
                // that a table counts once.
                cheias += InsertRegistro(tabela, grafo.Colunas(tabela).join(','), valores) * (empresa == 1);
            } catch (const EDatabaseError &) {
                // It needs a registry that the office doesn't have.
            }
    transacao.Commit();
    // Failed inserts are passed over above, so without this floor the test could pass with hardly
    // any table filled.
    EXPECT_GT(cheias, 330);

    EXPECT_THAT(Rodar("TnZovDPAgruparPessoas", {{"pCodigoOrigem", 7}, {"pCodigoDestino", 8}}), Not(HasSubstr("!")));
    // The copies run before the merges that remove their origin, or the later runs would find
    // nothing to work on.
    EXPECT_THAT(AgruparFilial("0"), EndsWith("Processo concluído"));
    EXPECT_THAT(AgruparFilial(), EndsWith("Processo concluído"));
    EXPECT_THAT(Agrupar("0"), EndsWith("Processo concluído"));
    EXPECT_THAT(Agrupar(), EndsWith("Processo concluído"));
    const QString antes = Contagem(2);
    EXPECT_EQ(Rodar("TnZovDPTrocarEmpresa", {{"CodigoEmpresa", 2}, {"CodigoEmpresaDest", 5}}, {"Sim"}), "Processo concluído");
    EXPECT_EQ(Contagem(1) + Contagem(2), "");
    // Lines of the balance tables are left out of the comparison; the other counts must be equal
    // under the new code.
    const auto semSaldos = [](const QString &contagem) { return contagem.split('\n').filter(QRegularExpression("^(?!SALDOCTB)")); };
    EXPECT_EQ(semSaldos(Contagem(5)), semSaldos(antes));
    EXPECT_EQ(Rodar("TnZovDPExcluirEstab", {{"CodigoEmpresa", 5}, {"CodigoEstab", 2}}, {"Sim excluir ", "Confirmar"}),
              "Processo concluído");
}
