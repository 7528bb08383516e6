/*
 * Opens registries and consultations over a test database and checks what happens as rows are
 * typed, numbered, checked, written, deleted and logged. The fixture registers two declarations,
 * one of them both as the registry TnMobDMTPIMOVEL and as the consultation TnMobDCTPIMOVEL, so
 * that tests can watch one follow the other. Abrir gives the module shared under a name and opens
 * it; CriarDMNovo makes a separate one. Further tests read declarations or check periods without
 * any module. The chosen user, office and product are global, so a test that changes one puts it
 * back or leaves that to the teardown.
 */
#include "nBancoDeTeste.h"
#include "nConsultaDoCadastro.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nLogDB.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nValidarPeriodos.h"

namespace {

// Serves the registry and its consultation alike. It has two menu entries for different modules,
// the second of them without a menu item. TIPOIMOVEL takes its rules from the dictionary but says
// itself that it isn't required.
const char *const Tipos = R"(
Caption       = "Tipos de Imóvel"
CadCons       = "realtymenuDCTPIMOVEL"
ChavePrimaria = "CODIGOTPIMOVEL"
CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL, t_t.TIPOIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL"
[[Menus]]
Category = '01 Cadastros\03 Imóveis'
Caption  = "Tipos de Imóvel"
Modulo   = "realtymenu;nFpr"
Index    = 3
[[Menus]]
Caption   = "Tipos"
Modulo    = "nLoc"
CriarMenu = false
[Fields.CODIGOTPIMOVEL]
AutoIncrementar = true
[Fields.DSTPIMOVEL]
DisplayLabel = "Nome"
Required     = true
[Fields.TIPOIMOVEL]
Dicionario   = "DICTIPO"
Required     = false
)";

// The key has two parts: the office, which VerificaSelecao takes from the selection, and a number
// that is counted. The type is linked, so a code can be checked and its description fetched.
const char *const Comodos = R"(
Caption         = "Imóveis"
ChavePrimaria   = "CODIGOESCRIT;CODIGOIMOVEL"
VerificaSelecao = "CODIGOESCRIT"
CommandText     = "select t_t.CODIGOESCRIT, t_t.CODIGOIMOVEL, t_t.CODIGOTPIMOVEL, t_t.REF, t_t.NEGOCIACAO from IMOVEL t_t where t_t.BAIXADO = '0' or t_t.BAIXADO = '1' order by t_t.CODIGOIMOVEL"
[Fields.CODIGOIMOVEL]
AutoIncrementar = true
[Fields.CODIGOTPIMOVEL]
LinkLookupDataSetNome = "realtymenuDCTPIMOVEL"
LinkLookupResultField = "DSTPIMOVEL"
)";

/// A registry with rules of its own.
struct TnMobDMTPIMOVEL : TnDMClientDataSet {
    void ConfigurarCampo(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarCampo(campo);
        // The comma puts both calls under the one if. Type 3 makes OBS required and type 4 closes
        // the description. OBS isn't in this query, so the call for it has to pass without a
        // field.
        if (Trata(campo, "TIPOIMOVEL"))
            EdRequiredField("OBS", Campo("TIPOIMOVEL").AsInteger() == 3),
                EdEnabledField("DSTPIMOVEL", Campo("TIPOIMOVEL").AsInteger() != 4);
    }
    void ValidarDado() override
    {
        // The base goes first, so an empty or too large value is refused before the rule about
        // castles is asked.
        TnDMClientDataSet::ValidarDado();
        if (Campo("DSTPIMOVEL").AsString() == "Castelo")
            throw EnField(Campo("DSTPIMOVEL"), "Não há castelos aqui!");
    }
};

class Registro : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Dicionario().Carregar("teste", R"(
            [DICTIPO]
            DisplayLabel = "Tipo"
            Required     = true
            MaxValue     = 4
            TipoControle = "ntcComboBox"
            NomesValores = ["Casa=0", "Apartamento=1", "Sala=2"])");
        Registrar<TnMobDMTPIMOVEL>("TnMobDMTPIMOVEL", Tipos);
        Registrar<TnDMClientDataSet>("TnMobDCTPIMOVEL", Tipos);
        Registrar<TnDMClientDataSet>("TnMobDMIMOVEL", Comodos);
    }
    void TearDown() override
    {
        // Modules are destroyed while their classes and the database are still there.
        DestruirTodosDM();
        for (const char *nome : {"TnMobDMIMOVEL", "TnMobDCTPIMOVEL", "TnMobDMTPIMOVEL"})
            nUnRegisterClass(nome);
        Dicionario().Retirar("teste");
        Selecao().LimparSelecao();
        BancoDeTeste::TearDown();
    }
    // Ties a declaration to the C++ class that carries it out. The factory makes a new T each time
    // the registry needs a module.
    template <class T> static void Registrar(const QString &nome, const char *toml)
    {
        nRegisterClass({nome, TnDeclaracao::Ler(nome, toml), [] { return std::unique_ptr<TnDM>(std::make_unique<T>()); }});
    }
    static TnDMClientDataSet &Abrir(const QString &nome)
    {
        // ExigirDM throws when the class isn't registered, and the cast to a reference throws when
        // it is a module of another kind, so what comes back can be used without a check. Asked
        // again for the same name, it gives the same module.
        auto &modulo = dynamic_cast<TnDMClientDataSet &>(ExigirDM(nome));
        modulo.nClientDataSetOpen();
        return modulo;
    }
};

}

TEST_F(Registro, AClassIsFoundUnderEveryNameThatLinksUse)
{
    // The letters' case doesn't count, the leading T may be missing, and realtymenu may stand
    // where the class has TnMob.
    for (const char *nome : {"TnMobDMTPIMOVEL", "tnmobdmtpimovel", "nMobDMTpImovel", "realtymenuDMTPIMOVEL"})
        EXPECT_NE(ProcurarClasse(nome), nullptr) << nome;
    EXPECT_EQ(CriarDM("TnOutroDMCoisa"), nullptr);
    EXPECT_THROW(ExigirDM("TnOutroDMCoisa"), Exception);
    EXPECT_EQ(CriarDM("TnMobDMTPIMOVEL"), CriarDM("realtymenuDMTPIMOVEL"));
    // The third argument names a separate copy. Without it, whoever asks shares one module, under
    // whichever name the class was found.
    EXPECT_NE(CriarDM("TnMobDMTPIMOVEL"), CriarDM("TnMobDMTPIMOVEL", nullptr, "outro"));
    // It differs from a registered class in its case only, so it is the same name and is refused.
    EXPECT_THROW(Registrar<TnDMClientDataSet>("TNMOBDMIMOVEL", Tipos), Exception);
}

TEST_F(Registro, AClassThatLeavesTakesItsModulesAndTheirDetails)
{
    const size_t antes = DMsAbertos().size();
    ASSERT_NE(Abrir("TnMobDMTPIMOVEL").CriarDetalhe("TnMobDCTPIMOVEL", "CODIGOTPIMOVEL"), nullptr);
    // The registry and its detail. Both go with the class of the registry, though the detail's own
    // class stays registered.
    EXPECT_EQ(DMsAbertos().size(), antes + 2);
    nUnRegisterClass("TnMobDMTPIMOVEL");
    EXPECT_EQ(DMsAbertos().size(), antes);
}

TEST_F(Registro, ActionsAreOfferedToProgramsWithOneOfTheirModules)
{
    // Gathers the captions offered to a program with these modules, with a star behind those that
    // get no menu item. Other classes are registered as well, so it picks out the one under test.
    const auto captions = [](TnPerModulos modulos) {
        TnActionList acoes;
        CriarActions(acoes, {}, modulos);
        QStringList lista;
        for (const auto &acao : acoes.Itens())
            if (acao->Classe == "TnMobDMTPIMOVEL")
                lista << acao->Caption + (acao->CriarMenu ? "" : "*");
        return lista.join(u' ');
    };
    EXPECT_EQ(captions({npmnFpr, npmnLoc}), "Tipos de Imóvel Tipos*");
    EXPECT_EQ(captions({npmnVen}), "");
}

TEST_F(Registro, ARowIsNumberedCheckedAndWrittenAtOnce)
{
    TnDMClientDataSet &tipos = Abrir("TnMobDMTPIMOVEL");
    TnClientDataSet &cds = tipos.nClientDataSet;
    EXPECT_EQ(cds["TIPOIMOVEL"].Caption(), "Tipo");
    EXPECT_FALSE(cds["TIPOIMOVEL"].Required) << "what the field says itself wins over the dictionary";
    EXPECT_EQ(cds["TIPOIMOVEL"].Definicao.NomesValores.size(), 3u);

    cds.Append();
    EXPECT_EQ(cds["CODIGOTPIMOVEL"].AsInteger(), 1);
    EXPECT_THROW(cds.Post(), EnField);
    cds["DSTPIMOVEL"] = "Castelo";
    cds["TIPOIMOVEL"] = 9;
    // The row has two faults, and type 9 is above the dictionary's limit of 4. With type 0 only
    // the castle is left, which the module's own rule refuses.
    EXPECT_THROW(cds.Post(), EnField);
    cds["TIPOIMOVEL"] = 0;
    EXPECT_THROW(cds.Post(), EnField);
    cds["DSTPIMOVEL"] = "Casa";
    cds.Post();
    EXPECT_EQ(Valor("select DSTPIMOVEL from TPIMOVEL where CODIGOTPIMOVEL = 1"), Variant("Casa"));

    // Another station took the next code in the meantime.
    cds.Append();
    cds["DSTPIMOVEL"] = "Sala";
    cds["TIPOIMOVEL"] = 2;
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (2, 1, 'Flat')");
    // The row was shown as 2, which the direct insert has taken meanwhile. A number that was only
    // offered may change, so the post takes 3 instead of failing.
    cds.Post();
    EXPECT_EQ(cds["CODIGOTPIMOVEL"].AsInteger(), 3);
    EXPECT_EQ(Valor("select count(*) from TPIMOVEL"), Variant(3));

    // An import has taken codes for rows that it writes later.
    cds.Append();
    EXPECT_EQ(cds["CODIGOTPIMOVEL"].AsInteger(), 4);
    // Reserves 4 to 8 and gives the first. None of them is in the table yet, so the open row,
    // which also shows 4, must learn of the reservation when it is posted and becomes 9.
    EXPECT_EQ(ReservarCodigos("TPIMOVEL", "CODIGOTPIMOVEL", "", {}, 5), 4);
    cds["DSTPIMOVEL"] = "Loja";
    cds["TIPOIMOVEL"] = 2;
    cds.Post();
    EXPECT_EQ(cds["CODIGOTPIMOVEL"].AsInteger(), 9);
}

TEST_F(Registro, ARowThatIsBeingTypedIsLeftAloneByTheWorkOfAnotherWindow)
{
    TnClientDataSet &cds = Abrir("TnMobDMTPIMOVEL").nClientDataSet;
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Casa')");
    AtualizarDM("TnMobDMTPIMOVEL");
    EXPECT_EQ(cds["DSTPIMOVEL"].AsString(), "Casa");
    cds.Edit();
    cds["DSTPIMOVEL"] = "Sobrado";
    // The first call had nothing being typed and read the new row. This one finds the row in edit,
    // and neither drops what was typed nor writes it.
    AtualizarDM("TnMobDMTPIMOVEL");
    EXPECT_EQ(cds.State(), dsEdit);
    EXPECT_EQ(Valor("select DSTPIMOVEL from TPIMOVEL"), Variant("Casa"));
}

TEST_F(Registro, ADeletedRecordsCodeIsNotGivenToTheNext)
{
    Executar("create table T_PARCELA (CODIGONOTA integer not null, SEQ integer not null, primary key (CODIGONOTA, SEQ))");
    Registrar<TnDMClientDataSet>("TnMobDMPARCELA", R"(
        ChavePrimaria = "CODIGONOTA;SEQ"
        CommandText   = "select t_t.CODIGONOTA, t_t.SEQ from T_PARCELA t_t"
        [Fields.CODIGONOTA]
        DefaultExpression = "7"
        [Fields.SEQ]
        AutoIncrementar = true)");
    // The cases share the tables, so their order matters. The first leaves 1, 2 and 4; the second
    // deletes these from above, and 5 follows. Then 6 and 7 are added and deleted from below, and
    // 8 follows. 90000 is deleted at once and the count goes on at 10. The last one counts the
    // parts of record 7: after 1, 2 and 3 it loses 2 and 3 and gives 2 again.
    const struct {
        const char *Classe, *Codigo;
        std::vector<int> Excluidos;
        // The code that is typed, or 0 for none, then the one expected next, and a limit for the
        // field, where 0 leaves it as it is.
        int Digitado, Proximo, Maximo = 0;
    } casos[] = {{"TnMobDMTPIMOVEL", "CODIGOTPIMOVEL", {3}, 0, 4},
                 {"TnMobDMTPIMOVEL", "CODIGOTPIMOVEL", {4, 1, 2}, 0, 5},    // from above, or all
                 {"TnMobDMTPIMOVEL", "CODIGOTPIMOVEL", {6, 7}, 0, 8},       // from below
                 {"TnMobDMTPIMOVEL", "CODIGOTPIMOVEL", {90000}, 90000, 10}, // one that was mistyped spoils nothing
                 {"TnMobDMTPIMOVEL", "CODIGOTPIMOVEL", {10}, 99, 11, 99},   // the last code of all is taken
                 {"TnMobDMTPIMOVEL", "CODIGOTPIMOVEL", {50}, 50, 12, 99},
                 {"TnMobDMPARCELA", "SEQ", {2, 3}, 0, 2}}; // the parts of a record count on
    for (const auto &caso : casos) {
        TnClientDataSet &cds = Abrir(caso.Classe).nClientDataSet;
        if (caso.Maximo)
            cds[caso.Codigo].MaxValue = caso.Maximo;
        const auto incluir = [&](int codigo = 0) {
            cds.Append();
            if (codigo)
                cds[caso.Codigo] = codigo;
            // T_PARCELA has no such column, so the field may be missing and its row needs the key
            // alone.
            if (TField *nome = cds.FindField("DSTPIMOVEL")) {
                *nome = "Casa";
                cds["TIPOIMOVEL"] = 1;
            }
            cds.Post();
            return cds[caso.Codigo].AsInteger();
        };
        // Gives each case at least three rows, so that something is left or can be deleted. The
        // codes they get depend on the cases before.
        while (cds.RecordCount() < 3)
            incluir();
        if (caso.Digitado)
            incluir(caso.Digitado);
        for (const int codigo : caso.Excluidos) {
            ASSERT_TRUE(cds.Locate(caso.Codigo, codigo)) << caso.Proximo << ": " << codigo;
            cds.Delete();
        }
        EXPECT_EQ(incluir(), caso.Proximo) << caso.Classe;
    }
    nUnRegisterClass("TnMobDMPARCELA");
}

TEST_F(Registro, AMistypedCodeLeavesTheCountWhereItWasOnceItGoesWithWhatFollowedIt)
{
    TnDMClientDataSet &tipos = Abrir("TnMobDMTPIMOVEL");
    tipos.CriarForm(); // a person types
    const auto incluir = [&](int codigo = 0) {
        tipos.nClientDataSet.Append();
        if (codigo)
            tipos.Campo("CODIGOTPIMOVEL") = codigo;
        tipos.Campo("DSTPIMOVEL") = "Casa";
        tipos.Campo("TIPOIMOVEL") = 1;
        tipos.nClientDataSet.Post();
        return tipos.Campo("CODIGOTPIMOVEL").AsInteger();
    };
    const auto excluir = [&](int codigo) {
        // An ASSERT leaves the function with a plain return, so this lambda can't give a value
        // back.
        ASSERT_TRUE(tipos.nClientDataSet.Locate("CODIGOTPIMOVEL", codigo));
        tipos.nClientDataSet.Delete();
    };
    EXPECT_EQ(incluir(), 1);
    EXPECT_EQ(incluir(700), 700);
    EXPECT_EQ(incluir(), 701);
    excluir(701);
    EXPECT_EQ(incluir(), 702) << "the first one may be meant";
    // While 700 stood, the count went on behind it, with 702. When 700 and 702 are gone too,
    // nothing of that stretch is left, and the next code follows 1 again.
    excluir(700);
    excluir(702);
    EXPECT_EQ(incluir(), 2);

    incluir(900);
    excluir(900); // at once: nothing has followed it
    EXPECT_EQ(incluir(), 3);
    // This 3 was given by the count and not typed, so it isn't taken for a mistake and the next
    // one is 4.
    excluir(3);
    EXPECT_EQ(incluir(), 4) << "a deleted record's code isn't given again";
}

TEST_F(Registro, ACodeThatIsNoNumberIsDeletedWithoutAWord)
{
    Executar("create table T_ATIVIDADE (CODIGO varchar(9) not null primary key)");
    Registrar<TnDMClientDataSet>("TnMobDMATIVIDADE", R"(
        ChavePrimaria = "CODIGO"
        CommandText   = "select t_t.CODIGO from T_ATIVIDADE t_t"
        [Fields.CODIGO]
        AutoIncrementar = true)");
    TnClientDataSet &atividades = Abrir("TnMobDMATIVIDADE").nClientDataSet;
    atividades.AppendRecord({"6821-8/99"});
    // The numbers of deleted rows are remembered for the count, but this key can't be read as one.
    // The row has to go all the same, without an error.
    atividades.Delete();
    EXPECT_EQ(Valor("select count(*) from T_ATIVIDADE"), Variant(0));
    nUnRegisterClass("TnMobDMATIVIDADE");
}

TEST_F(Registro, AListGoesToWhatItsOwnRegistryWritesOnly)
{
    TnClientDataSet &lista = Abrir("TnMobDCTPIMOVEL").nClientDataSet;
    TnDMClientDataSet &tipos = Abrir("TnMobDMTPIMOVEL");
    const auto outro = CriarDMNovo<TnDMClientDataSet>("TnMobDMTPIMOVEL"); // as behind a field
    outro->nClientDataSetOpen();
    // Adds a type through the given registry and tells on which row the list stands afterwards.
    const auto depoisDe = [&](TnDMClientDataSet &cadastro, const char *nome) {
        cadastro.nClientDataSet.Append();
        cadastro.Campo("DSTPIMOVEL") = nome;
        cadastro.Campo("TIPOIMOVEL") = 1;
        cadastro.nClientDataSet.Post();
        return lista["DSTPIMOVEL"].AsString();
    };
    EXPECT_EQ(depoisDe(tipos, "Casa"), "Casa");
    EXPECT_EQ(depoisDe(tipos, "Sala"), "Sala");
    // The row from the other copy comes into the list, which then has three, but the list stays on
    // Sala. Only the registry that shares its name with the list takes it along.
    EXPECT_EQ(depoisDe(*outro, "Loja"), "Sala");
    EXPECT_EQ(lista.RecordCount(), 3);
}

TEST_F(Registro, ACircleOfExpressionsEndsWhereItBegan)
{
    // An outside function that gives an empty text, so the description's expression, which names
    // the description itself, also has something to put in. The table of functions is shared by
    // the whole program, so it is taken out again at the end.
    FieldExpressionFunctions().RegisterFunction("SEMNOME", [](const QStringList &) { return Variant(""); });
    Registrar<TnDMClientDataSet>("TnMobDMCIRCULO", R"(
        ChavePrimaria = "CODIGOTPIMOVEL"
        CommandText   = "select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL, t_t.TIPOIMOVEL from TPIMOVEL t_t"
        [Fields.CODIGOTPIMOVEL]
        ForcarValor    = true
        ExpressaoValor = 'TIPOIMOVEL + 1'
        [Fields.DSTPIMOVEL]
        ForcarValor    = true
        ExpressaoValor = 'IF(VAZIO(TIPOIMOVEL), DSTPIMOVEL, EXTERNO("SEMNOME", [DSTPIMOVEL]))'
        [Fields.TIPOIMOVEL]
        ForcarValor    = true
        ExpressaoValor = 'CODIGOTPIMOVEL + 1')");
    TnDMClientDataSet &tipos = Abrir("TnMobDMCIRCULO");
    tipos.nClientDataSet.Append();
    // Type 1 makes the code 2, which would make the type 3, the code 4 and so on without end. The
    // round has to stop when it comes back to where it began, with the code still at 2.
    tipos.Campo("TIPOIMOVEL") = 1;
    EXPECT_EQ(tipos.Campo("CODIGOTPIMOVEL").AsInteger(), 2);
    nUnRegisterClass("TnMobDMCIRCULO");
    FieldExpressionFunctions().UnregisterFunction("SEMNOME");
}

TEST_F(Registro, AMunicipalityIsWrittenByTheKeyOfItsProduct)
{
    Registrar<TnDMClientDataSet>("TnMobDMMUNICIPIO", R"(
        ChavePrimaria = "CODIGOMUNICIPIO"
        CommandText   = "select t_t.CODIGOMUNICIPIO, t_t.SIGLAESTADO, t_t.NOMEMUNIC from MUNICIPIO t_t order by t_t.CODIGOMUNICIPIO"
        [Fields.CODIGOMUNICIPIO]
        AutoIncrementar = true)");
    TnClientDataSet &municipios = Abrir("TnMobDMMUNICIPIO").nClientDataSet;
    // The empty value leaves the key to be counted.
    municipios.AppendRecord({Variant(), "SC", "Blumenal"});
    municipios.Edit();
    municipios["NOMEMUNIC"] = "Blumenau";
    municipios.Post();
    // CODIGOMUNIC isn't in the query, yet it has the same number as CODIGOMUNICIPIO, so the result
    // is the corrected name with a 1 behind it. Changing and deleting have to find the row by that
    // key as well.
    EXPECT_EQ(Valor("select NOMEMUNIC || CODIGOMUNIC from MUNICIPIO where CODIGOMUNICIPIO = 1"), Variant("Blumenau1"));
    municipios.Delete();
    EXPECT_EQ(Valor("select count(*) from MUNICIPIO"), Variant(0));
    nUnRegisterClass("TnMobDMMUNICIPIO");
}

TEST_F(Registro, FieldStatesFollowTheRowAndItsChanges)
{
    TnDMClientDataSet &tipos = Abrir("TnMobDMTPIMOVEL");
    tipos.nClientDataSet.Append();
    EXPECT_TRUE(tipos.EdEnabledField("DSTPIMOVEL"));
    EXPECT_TRUE(tipos.EdEnabledField("CODIGOTPIMOVEL"));
    // The change alone calls ConfigurarCampo, without a post; type 4 closes the description and
    // type 1 opens it again.
    tipos.Campo("TIPOIMOVEL") = 4;
    EXPECT_FALSE(tipos.EdEnabledField("DSTPIMOVEL"));
    tipos.Campo("TIPOIMOVEL") = 1;
    tipos.Campo("DSTPIMOVEL") = "Flat";
    tipos.nClientDataSet.Post();
    // The key could be typed while the row was new. Once it is written, other tables may refer to
    // it.
    tipos.nClientDataSet.Edit();
    EXPECT_FALSE(tipos.EdEnabledField("CODIGOTPIMOVEL")) << "the key of a written row stays";
}

TEST_F(Registro, AnOpenConsultationShowsWhatTheRegistryWrites)
{
    // The consultation is opened before anything is written, so what it shows later can't come
    // from its own first reading.
    TnDMClientDataSet &consulta = Abrir("TnMobDCTPIMOVEL"), &tipos = Abrir("TnMobDMTPIMOVEL");
    tipos.nClientDataSet.AppendRecord({Variant(), "Casa", 0});
    EXPECT_EQ(consulta.nClientDataSet.RecordCount(), 1);
    tipos.nClientDataSet.Edit();
    tipos.Campo("DSTPIMOVEL") = "Casa geminada";
    tipos.nClientDataSet.Post();
    EXPECT_EQ(consulta.Campo("DSTPIMOVEL").AsString(), "Casa geminada");
    tipos.nClientDataSet.Delete();
    EXPECT_TRUE(consulta.nClientDataSet.IsEmpty());
}

TEST_F(Registro, AnotherListOfARegistryShowsItsRowsAsTheyAre)
{
    // The replacement makes CadCons name the registry itself. That ties this list, whose own name
    // says nothing of it, to the rows of TnMobDMTPIMOVEL.
    nRegisterClass({"TnMobDCCASAS",
                    TnDeclaracao::Ler("TnMobDCCASAS", "TipoObjeto = 2\n" + QByteArray(Tipos).replace("DCTPIMOVEL", "DMTPIMOVEL")),
                    FabricarDM<TnDMClientDataSet>});
    TnDMClientDataSet &tipos = Abrir("TnMobDMTPIMOVEL");
    tipos.nClientDataSet.AppendRecord({1, "Casa", 0});
    tipos.nClientDataSet.AppendRecord({2, "Casa de praia", 0});
    tipos.nClientDataSet.AppendRecord({3, "Sala", 2});
    const auto casas = CriarDMNovo<TnDMClientDataSet>("TnMobDCCASAS");
    // This condition goes into the query, so types of another kind never belong to the list. The
    // filter set afterwards only hides rows that were read.
    casas->Filtrar = "t_t.TIPOIMOVEL = 0";
    casas->nClientDataSetOpen();
    casas->nClientDataSet.SetFilter("CODIGOTPIMOVEL = 2"); // searched for
    casas->nClientDataSet.SetFiltered(true);
    const auto corrigir = [&](int codigo, const char *nome) {
        ASSERT_TRUE(tipos.nClientDataSet.Locate("CODIGOTPIMOVEL", codigo));
        tipos.nClientDataSet.Edit();
        tipos.Campo("DSTPIMOVEL") = nome;
        tipos.nClientDataSet.Post();
    };
    // Row 1 is hidden by the filter but belongs to the list, so its new name has to arrive. Rows 3
    // and 4 are of type 2 and must not come in, and row 2, the one in sight, is deleted.
    corrigir(1, "Sobrado");
    corrigir(3, "Loja");
    tipos.nClientDataSet.AppendRecord({4, "Galpão", 2});
    tipos.nClientDataSet.Locate("CODIGOTPIMOVEL", 2);
    tipos.nClientDataSet.Delete();
    casas->nClientDataSet.SetFiltered(false);
    QStringList nomes;
    casas->nClientDataSet.ForEach([&] { nomes << casas->Campo("DSTPIMOVEL").AsString(); });
    EXPECT_EQ(nomes.join('|'), "Sobrado") << "what it wasn't asked for doesn't come into it";
    nUnRegisterClass("TnMobDCCASAS");
}

TEST_F(Registro, TheAuditLogTellsWhoChangedWhat)
{
    InsertRegistro("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO", {7, "ANA", "Ana", "x"});
    nDMConexao.CodigoUsuario = 7;
    TnDMClientDataSet &tipos = Abrir("TnMobDMTPIMOVEL");
    tipos.nClientDataSet.AppendRecord({Variant(), "Casa", 0});
    tipos.nClientDataSet.Edit();
    tipos.Campo("DSTPIMOVEL") = "Casa geminada";
    tipos.nClientDataSet.Post();
    tipos.nClientDataSet.Delete();
    nDMConexao.CodigoUsuario = 0;
    // The log keeps numbers in place of its texts, so the operation, the description, the object
    // and the module are joined in. The order is that of writing: insertion, change, deletion.
    const auto log = nDMConexao.ExecuteQuery(
        "select O.DESCRLOGOPERACAO, D.DESCRICAO, L.CODIGOUSUARIO, B.NOMEOBJETO, M.NOMEMODULO from LOGGERAL L "
        "join LOGOPERACAO O on O.CODIGOLOGOPERACAO = L.CODIGOLOGOPERACAO join LOGDESCR D on D.CODIGOLOGDESCR = L.CODIGOLOGDESCR "
        "join LOGOBJETO B on B.CODIGOLOGOBJETO = L.CODIGOLOGOBJETO join PERMODULO M on M.CODIGOMODULO = L.CODIGOMODULO order by L.IDLOG");
    ASSERT_EQ(log->RecordCount(), 3);
    EXPECT_EQ((*log)["DESCRLOGOPERACAO"].AsString(), "Inclusão");
    EXPECT_EQ((*log)["CODIGOUSUARIO"].AsInteger(), 7);
    EXPECT_EQ((*log)["NOMEOBJETO"].AsString(), "TnMobDMTPIMOVEL");
    log->Next();
    // A change is told by the key and by the fields that differ, with the old and the new value.
    // The type stayed the same and isn't mentioned.
    EXPECT_EQ((*log)["DESCRICAO"].AsString(), "CODIGOTPIMOVEL: 1\nDSTPIMOVEL: Casa » Casa geminada");
    log->Next();
    EXPECT_EQ((*log)["DESCRLOGOPERACAO"].AsString(), "Exclusão");

    const auto entradas = [](const VariantList &chave) {
        return Valor("select count(*) from LOGGERAL t_t where " + FiltroLogRegistro("TnMobDMTPIMOVEL", "CODIGOTPIMOVEL", chave));
    };
    // The filter finds all that happened to one record, even after it was deleted. Without a key
    // it takes the whole registry.
    EXPECT_EQ(entradas({1}), Variant(3));
    EXPECT_EQ(entradas({2}), Variant(0));
    EXPECT_EQ(entradas({}), Variant(3));

    tipos.nClientDataSet.Append(); // a refused row leaves nothing in the log
    tipos.Campo("DSTPIMOVEL") = "Sala";
    tipos.Campo("TIPOIMOVEL") = Variant();
    EXPECT_THROW(tipos.nClientDataSet.Post(), Exception);
    EXPECT_EQ(Valor("select count(*) from LOGGERAL"), Variant(3));
    tipos.nClientDataSet.Cancel();

    TnTransacao lote;
    for (const bool fica : {false, true}) { // what was entered for the first row was undone with it
        // Without its commit the first round is undone, together with the texts the log had
        // entered for it. The second round writes the same name and must not believe that the text
        // is still there.
        TnTransacao linha;
        tipos.nClientDataSet.AppendRecord({Variant(), "Sobrado", 0});
        if (fica)
            linha.Commit();
    }
    // Where the log says Sobrado it says Duplex from now on. The next row called Sobrado therefore
    // needs the old text entered anew, and each of the two is then used once.
    SeguirChavesNoLog("DSTPIMOVEL", {{{"Sobrado"}, {"Duplex"}}});
    tipos.nClientDataSet.AppendRecord({Variant(), "Sobrado", 0});
    lote.Commit();
    for (const char *valor : {"Sobrado", "Duplex"})
        EXPECT_EQ(Valor("select count(*) from LOGPARAM natural join LOGPARAMVALOR where VALORPARAM = ?", {valor}), Variant(1)) << valor;
}

TEST_F(Registro, WorkIsDoneWhateverLettersAreInTheNameOfAFile)
{
    // The cedilla becomes a character of its own behind the c, as some file systems hand names
    // out.
    const QString pasta = QString("Março").normalized(QString::NormalizationForm_D);
    // The second time, the values are there already and have to be found under the form in which
    // they were stored.
    for (int vez = 0; vez < 2; ++vez)
        LogarProcesso({"TnDPImportar", "Importar", 3}, {{"pPasta", pasta}, {"pArquivo", "Extrato 📄.ofx"}}, 1);
    // The name is stored composed again. The picture in the file name takes two UTF-16 units,
    // which become two question marks instead of an error.
    EXPECT_EQ(Valor("select list(VALORPARAM, '|') from (select distinct VALORPARAM from LOGPARAMVALOR order by 1 desc)").AsString(),
              "Março|Extrato ??.ofx");
    // Two parameters for each of the two runs.
    EXPECT_EQ(Valor("select count(*) from LOGPARAM"), Variant(4));
}

TEST_F(Registro, RowsOfATableWithoutAKeyAreCorrectedOneByOne)
{
    Executar("create table RAMAL (CODIGO integer, FONE varchar(15), RAMAL integer, OBS varchar(20))");
    for (const int ramal : {10, 20})
        Executar("insert into RAMAL (CODIGO, FONE, RAMAL) values (1, '3322-1000', ?)", {ramal});
    // The table has no key, and the one declared here fits both rows, which differ in RAMAL alone.
    // A write that went by this key only would change or delete both.
    Registrar<TnDMClientDataSet>("TnMobDMIMOVEL2", R"(
        Caption       = "Telefones"
        ChavePrimaria = "CODIGO;FONE"
        CommandText   = "select t_t.CODIGO, t_t.FONE, t_t.RAMAL, t_t.OBS from RAMAL t_t order by t_t.RAMAL")");
    TnClientDataSet &fones = Abrir("TnMobDMIMOVEL2").nClientDataSet;
    fones.Edit();
    fones["OBS"] = "Portaria";
    fones.Post();
    EXPECT_EQ(Valor("select RAMAL from RAMAL where OBS = 'Portaria'"), Variant(10)) << "the other one stays";
    fones.Delete();
    EXPECT_EQ(Valor("select list(RAMAL) from RAMAL").AsString(), "20");
    // Now the two rows are alike in every column, so nothing in their values tells them apart.
    // Deleting has to take one and leave the other.
    Executar("insert into RAMAL (CODIGO, FONE, RAMAL) values (1, '3322-1000', 20)");
    fones.Refresh();
    fones.Delete();
    EXPECT_EQ(Valor("select list(RAMAL) from RAMAL").AsString(), "20") << "one that was entered twice stays once";
    DestruirTodosDM();
    nUnRegisterClass("TnMobDMIMOVEL2");
}

TEST_F(Registro, WhoIsFarDownALongListIsStillThereWhenItIsReadAgain)
{
    Executar("create table SALA (CODIGO integer not null primary key, ANDAR integer)");
    // Odd codes get floor 1 and even ones floor 0, so 9 is on floor 1.
    for (int codigo = 1; codigo < 10; ++codigo)
        Executar("insert into SALA values (?, ?)", {codigo, codigo % 2});
    Registrar<TnDMClientDataSet>("TnMobDMIMOVEL2", R"(
        Caption       = "Salas"
        ChavePrimaria = "CODIGO"
        PacketRecords = 2
        CommandText   = "select t_t.CODIGO, t_t.ANDAR from SALA t_t order by t_t.CODIGO")");
    auto &salas = Abrir("TnMobDMIMOVEL2");
    salas.nClientDataSet.Append();
    salas.Campo("CODIGO") = 10;
    salas.nClientDataSet.Post();
    // Rows come two at a time, so row 10 isn't in the first packet. Reading again has to go on
    // until it is found, or the person would be sent back to the top.
    salas.Refresh();
    EXPECT_EQ(salas.Campo("CODIGO").AsInteger(), 10);
    Executar("delete from SALA where CODIGO = 10");
    // The row it stood on is gone, so it settles on another one without an error.
    salas.Refresh();
    EXPECT_NE(salas.Campo("CODIGO").AsInteger(), 10);
    ASSERT_TRUE(salas.BuscarRegistro({9}));
    // Looking for the old place, row 9, must not bring in a row that the chosen floor leaves out.
    salas.SetEscolha("ANDAR", 0);
    salas.Refresh();
    EXPECT_FALSE(salas.nClientDataSet.Locate("CODIGO", 9)) << "it isn't on the chosen floor";
    DestruirTodosDM();
    nUnRegisterClass("TnMobDMIMOVEL2");
}

TEST_F(Registro, RightsHoldForThePersonAtTheForm)
{
    Executar("insert into GRUPOUSUARIO (CODIGOGRUPOUSUARIO, DESCRGRUPOUSUARIO) values (1, 'Recepção')");
    Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO) values (7, 'BIA', 'Beatriz', 'x')");
    Executar("insert into USUARIOGRUPOUSU (CODIGOGRUPOUSUARIO, CODIGOUSUARIO) values (1, 7)");
    // The right belongs to the group and to the action of the registry, whose name is act and the
    // class. It allows changing, which leaves out inserting and deleting.
    TnDMDireitoUsuario::Gravar(1, PegarModuloAtual(), {{TnAction{.Name = "actTnMobDMTPIMOVEL"}.CodigoObjeto(), ndAlterar}});
    nDMConexao.CodigoUsuario = 7;
    TnDMClientDataSet &tipos = Abrir("TnMobDMTPIMOVEL");
    tipos.nClientDataSet.AppendRecord({Variant(), "Casa", 0}); // a process may
    // With the form a person is at work, and from here on the rights of user 7 hold.
    tipos.CriarForm();
    EXPECT_FALSE(tipos.ActionFormLigada(nActFInserir));
    EXPECT_TRUE(tipos.ActionFormLigada(nActFAlterar));
    EXPECT_THROW(tipos.nClientDataSet.Append(), Exception);
    EXPECT_THROW(tipos.nClientDataSet.Delete(), Exception);
    // A write-off that begins tomorrow doesn't matter yet. One of today does, and it is looked up
    // again when editing starts, not only when the user came in.
    Executar("update USUARIO set DATABAIXAUSUARIO = current_date + 1");
    tipos.nClientDataSet.Edit();
    tipos.nClientDataSet.Cancel();
    Executar("update USUARIO set DATABAIXAUSUARIO = current_date");
    EXPECT_THROW(tipos.nClientDataSet.Edit(), Exception) << "the program was still open when somebody wrote its user off";
    nDMConexao.CodigoUsuario = 0;
    // No user is set now, and the same form lets a row be added.
    tipos.nClientDataSet.Append();
}

TEST_F(Registro, AModuleOfAnOfficeShowsThatOfficeOnly)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (7, 1, 'Flat')");
    EXPECT_THROW(Abrir("TnMobDMIMOVEL"), Exception) << "no office is chosen";
    Selecao().SetParam("CodigoEscrit", 2);
    TnDMClientDataSet &imoveis = Abrir("TnMobDMIMOVEL");
    EXPECT_EQ(ExternalVar("pCODIGOESCRIT"), "2");
    imoveis.nClientDataSet.Append();
    EXPECT_EQ(imoveis.Campo("CODIGOESCRIT").AsInteger(), 2);
    // No code has been given, so there is nothing to look up and the answer is null.
    EXPECT_TRUE(imoveis.EdFindValueDataSetLookup("CODIGOTPIMOVEL", "DSTPIMOVEL").IsNull());
    imoveis.Campo("CODIGOTPIMOVEL") = 7;
    // Asked for two columns, the lookup gives a list with both values in the order of the names.
    EXPECT_EQ(imoveis.EdFindValueDataSetLookup("CODIGOTPIMOVEL", "DSTPIMOVEL;TIPOIMOVEL"), Variant(VariantList{"Flat", 1}));
    imoveis.Campo("NEGOCIACAO") = 0;
    // There is no type 8, and the refusal has to name this field and say why.
    imoveis.Campo("CODIGOTPIMOVEL") = 8;
    try {
        imoveis.nClientDataSet.Post();
        // Reached only when the post went through. It records a failure, as the checks in the
        // handler would otherwise be skipped without a word.
        ADD_FAILURE();
    } catch (const EnField &erro) {
        EXPECT_EQ(erro.Campo, "CODIGOTPIMOVEL");
        EXPECT_TRUE(erro.Message().contains("não está cadastrado"));
    }
}

TEST_F(Registro, AColumnOfAnotherProductIsNotThere)
{
    const char *const toml = R"(
        CommandText = "select t_t.CODIGOESCRIT, t_t.LOGO, t_t.CODIGOEMPRESA from ESCRITORIO t_t order by t_t.CODIGOESCRIT"
        [[Menus]]
        Caption = "Empresas"
        Modulo  = "*"
        Produto = 2
        [Fields.LOGO]
        Produto = 2
        [Fields.CODIGOEMPRESA]
        Produto = 0)";
    const TnDeclaracao imobiliaria = TnDeclaracao::Ler("TnMobDMEMPRESA", toml);
    // The product counts while a declaration is read, not when it is used, so the same text gives
    // two results. The setting is global and is put back to 2 right after the second reading.
    Programa().Produto = 0;
    const TnDeclaracao empresarial = TnDeclaracao::Ler("TnMobDMEMPRESA", toml);
    Programa().Produto = 2;
    // The column of the other product is missing from the query itself, so a database without it
    // can still open the module.
    EXPECT_EQ(imobiliaria.CommandText.simplified(), "select t_t.CODIGOESCRIT, t_t.LOGO from ESCRITORIO t_t order by t_t.CODIGOESCRIT");
    EXPECT_EQ(empresarial.CommandText.simplified(),
              "select t_t.CODIGOESCRIT, t_t.CODIGOEMPRESA from ESCRITORIO t_t order by t_t.CODIGOESCRIT");
    EXPECT_TRUE(imobiliaria.Menus.at(0).Modulo.Tem(npmnMob));
    // The menu is for product 2 only, so under product 0 not even the star gives it a module.
    EXPECT_FALSE(empresarial.Menus.at(0).Modulo.Tem(npmnZov));
    EXPECT_EQ(empresarial.Fields.size(), 1u);
}

TEST_F(Registro, MistakesInDeclarationsAreNamed)
{
    // An unknown property, a value of the wrong kind, a misspelt property of a field, a line
    // without its value and an unknown choice. Each message has to begin with the class and then
    // name the line, the property or the value.
    const struct {
        const char *toml, *mensagem;
    } casos[] = {
        {"Captoin = 'x'", "linha 1: \"Captoin\""},
        {"Caption = 'x'\n[[Menus]]\nIndex = 'a'", "linha 3"},
        {"[Fields.X]\nRequierd = true", "campo X não tem a propriedade \"Requierd\""},
        {"Caption = ", "linha 1"},
        {"TipoForm = 'ntfOutro'", "ntfOutro"},
    };
    for (const auto &caso : casos) {
        try {
            TnDeclaracao::Ler("TnXyzDMTeste", caso.toml);
            ADD_FAILURE() << caso.toml;
        } catch (const Exception &erro) {
            EXPECT_TRUE(erro.Message().startsWith("TnXyzDMTeste") && erro.Message().contains(caso.mensagem)) << erro.what();
        }
    }
}

TEST(Declaracao, AConsultationShowsItsColumnsAsTheRegistryDoes)
{
    TnDeclaracao consulta = TnDeclaracao::Ler("TnXyzDCTeste",
                                              "CommandText = 'select t_t.CODIGO, t_t.NOME, coalesce(t_t.UF, 0) SIGLA, (select max(X) "
                                              "from Y) Z from T t_t where TIPO = 1'\n[Fields.NOME]\nDisplayLabel = 'Quem'");
    // The registry's fields are matched with the columns that the query gives. UF stands inside a
    // function, TIPO in the condition and X in the inner select, so none of them is a column.
    CompletarConsulta(consulta,
                      TnDeclaracao::Ler("TnXyzDMTeste",
                                        "[Fields.CODIGO]\nDicionario = 'SEQ'\nRequired = true\n"
                                        "[Fields.NOME]\nDisplayWidth = 9\n[Fields.UF]\nDisplayLabel = 'UF'\n"
                                        "[Fields.TIPO]\nVisible = false\n[Fields.X]\nVisible = false\n"
                                        "[Fields.sigla]\nDisplayLabel = 'Estado'"));
    QStringList campos;
    for (const auto &campo : consulta.Fields) {
        campos << campo.Nome;
        for (const auto &propriedade : campo.Propriedades)
            campos.back() += ' ' + propriedade.Nome + '=' + propriedade.Valor.AsString();
    }
    // NOME keeps what the consultation says and gets no width from the registry. CODIGO takes the
    // dictionary over but not that it is required, as nobody types here. SIGLA is matched whatever
    // its case.
    EXPECT_EQ(campos.join("; "), "NOME DisplayLabel=Quem; CODIGO Dicionario=SEQ; sigla DisplayLabel=Estado");
}

TEST_F(Registro, ARegistryOnDemandOpensEmptyAndFetchesWhatIsLookedFor)
{
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (7, 'Casa', 0)");
    // Abrir would open the module at once, and the way of reading has to be set before that.
    auto &tipos = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnMobDMTPIMOVEL"));
    tipos.PerfCadNaoTrazNadaManual = nmfDemanda;
    tipos.nClientDataSetOpen();
    EXPECT_TRUE(tipos.nClientDataSet.IsEmpty());
    // A key that isn't in the table gives false. The one that is there is fetched into the empty
    // list and made the current row.
    EXPECT_FALSE(tipos.BuscarRegistro({8}));
    ASSERT_TRUE(tipos.BuscarRegistro({7}));
    EXPECT_EQ(tipos.Campo("DSTPIMOVEL").AsString(), "Casa");
}

TEST(Periods, NoneEndsBeforeItBegins)
{
    TnClientDataSet dados;
    // The first four are two pairs, each a beginning followed by its end. DATAINICIALOUTRA has no
    // end beside it, so its late date below must not be held against DATAFINAL.
    for (const char *campo : {"DATAINICIAL", "DATAFINAL", "pDataInicioAviso", "pDataFimAviso", "DATAINICIALOUTRA"})
        dados.AddField(campo, ftDate);
    dados.CreateDataSet();
    const TDateTime dia = EncodeDate(2024, 3, 5);
    static const struct {
        std::array<int, 4> Dias; ///< after the 5th; 0 is none
        const char *Recusado;
    } Casos[] = {{{1, 1, 1, 2}, ""}, {{2, 1, 0, 0}, "DATAFINAL"}, {{1, 0, 0, 1}, ""}, {{1, 2, 2, 1}, "pDataFimAviso"}};
    // The second case runs from the 7th to the 6th and is refused at its end. The first begins and
    // ends on one day, which is allowed, and in the third each period lacks one of its dates, so
    // there is nothing to compare.
    for (const auto &caso : Casos) {
        dados.Append();
        for (int i = 0; i < 4; ++i)
            dados.Fields(i) = caso.Dias[size_t(i)] ? Variant(dia + caso.Dias[size_t(i)]) : Variant();
        dados["DATAINICIALOUTRA"] = dia + 100;
        QString recusado;
        try {
            ValidarPeriodos(dados);
        } catch (const EnField &erro) {
            recusado = erro.Campo;
        }
        EXPECT_EQ(recusado, caso.Recusado);
        dados.Cancel();
    }
    // The row is written with a period from the 5th to the 4th. By default only changed fields are
    // checked, and the edit touches another period, so the old mistake doesn't hold the person up.
    dados.AppendRecord({dia, dia - 1});
    dados.Edit();
    dados["pDataFimAviso"] = dia;
    EXPECT_NO_THROW(ValidarPeriodos(dados)) << "an old row whose period isn't touched";

    // Other pairs of names that have to be recognised, with the word for the beginning or the end
    // in another form.
    for (const auto &[inicio, fim] :
         {std::pair("DTINICIO", "DTFIM"), {"DTVIGINI", "DTVIGFIM"}, {"PERIODOAPURACAOINICIAL", "PERIODOAPURACAOFINAL"}}) {
        TnClientDataSet outros;
        outros.AddField(inicio, ftDate);
        outros.AddField(fim, ftDate);
        outros.CreateDataSet();
        outros.Append();
        outros[inicio] = outros[fim] = dia;
        EXPECT_NO_THROW(ValidarPeriodos(outros)) << inicio;
        // One day earlier is enough to be refused, while the same day passed just above.
        outros[fim] = dia - 1;
        EXPECT_THROW(ValidarPeriodos(outros), EnField) << inicio;
    }
}
