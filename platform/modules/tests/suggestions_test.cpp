/*
 * Drives a data module whose rate, tax and note fields are suggested from other fields, and checks
 * which values follow their sources and which stay as typed. Steps written as text stand for a
 * person's typing: passing through a field fires its OnEnter, which asks for the suggestion, and
 * saving asks for those that nobody passed through. The fixture is also the interlocutor, so
 * questions are collected in `perguntas` and answered with `resposta`. The tests compare the
 * current record, the row read back from the database and the questions put.
 */
#include "nBancoDeTeste.h"
#include "nClasses.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPorEscolha.h"
#include "nSugestoes.h"

namespace {

/// A line's rate comes from its kind, and its tax from the rate and the base.
struct TnMobDMLinha : TnDMClientDataSet {
    TnSugestoes Sugestoes{*this};
    // Counts only the calculations of ALIQ; a test sets it to zero and expects it to stay there.
    int Calculos = 0;

    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        // A TIPO outside the table gives a null Variant, so the rate becomes empty and not zero.
        // 6102 and 6108 share the rate 12 so that a case can change the source without changing
        // the result.
        Sugestoes.Seguir("ALIQ", {"TIPO"}, [this] {
            static const std::map<int64_t, double> aliquotas{{5102, 18}, {6102, 12}, {6108, 12}};
            const auto achada = aliquotas.find(Campo("TIPO").AsInteger());
            ++Calculos;
            return achada == aliquotas.end() ? Variant() : Variant(achada->second);
        });
        // The tax depends on a field that is itself suggested, so a new TIPO reaches it through
        // ALIQ: 500 * 18 / 100 = 90, then 500 * 12 / 100 = 60. An empty rate counts as 0 here,
        // which is why those cases expect "- 0".
        Sugestoes.Seguir("IMPOSTO", {"BASE", "ALIQ"}, [this] { return Campo("BASE").AsFloat() * Campo("ALIQ").AsFloat() / 100; });
        Sugestoes.Seguir("OBS", {"TIPO"}, [this] { return "Tipo " + Campo("TIPO").AsString(); }, TnSugestoes::SemPerguntar);
        // OBS comes as soon as TIPO changes, so it needs no OnEnter below.
        Sugestoes.SugerirLogo("OBS");
        for (const char *nome : {"ALIQ", "IMPOSTO"})
            PegarDefinicao(nome).OnEnter = [this](TField &campo) { Sugestoes.Sugerir(campo.FieldName); };
    }
    void ValidarDado() override
    {
        // ALIQ goes first because IMPOSTO is calculated from it. This fills a row that is saved
        // before anybody entered these fields.
        for (const char *nome : {"ALIQ", "IMPOSTO"})
            Sugestoes.Sugerir(nome);
        TnDMClientDataSet::ValidarDado();
        // The refusal comes after the suggestions, so a question may already be answered when the
        // row is turned down. ARefusedRowIsNotAskedAboutTwice depends on this order.
        if (Campo("BASE").AsFloat() < 0)
            throw EnField(Campo("BASE"), "A base não pode ser negativa.");
    }
};

class Sugestoes : public BancoDeTeste, public TnInterlocutor {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // The table and the class must both exist before the module is created and opened below.
        // IMPOSTO alone among the numbers lacks CopiarValor, which the test of repeated values
        // uses.
        Executar("create table LINHA (ID integer not null primary key, TIPO integer, BASE numeric(18, 2), ALIQ numeric(9, 2), "
                 "IMPOSTO numeric(18, 2), OBS varchar(20))");
        nRegisterClass({"TnMobDMLinha", TnDeclaracao::Ler("TnMobDMLinha", R"(
            ChavePrimaria = "ID"
            CommandText = "select t_t.ID, t_t.TIPO, t_t.BASE, t_t.ALIQ, t_t.IMPOSTO, t_t.OBS from LINHA t_t order by t_t.ID"
            [Fields.ID]
            AutoIncrementar = true
            [Fields.TIPO]
            DisplayLabel = "Tipo"
            CopiarValor = true
            [Fields.BASE]
            DisplayLabel = "Base"
            CopiarValor = true
            [Fields.ALIQ]
            DisplayLabel = "Alíquota"
            CopiarValor = true
            [Fields.IMPOSTO]
            DisplayLabel = "Imposto")"),
                        FabricarDM<TnMobDMLinha>});
        linhas = CriarDMNovo<TnMobDMLinha>("TnMobDMLinha");
        linhas->CriarForm();
        linhas->nClientDataSetOpen();
        antes = SetInterlocutor(this);
    }
    void TearDown() override
    {
        // Undone in reverse: the module goes before its class is unregistered and before the base
        // fixture ends.
        SetInterlocutor(antes);
        linhas.reset();
        nUnRegisterClass("TnMobDMLinha");
        BancoDeTeste::TearDown();
    }
    int MessageDlg(const QString &texto, TnTipoDialogo, const QStringList &, int) override
    {
        // The answer is the number of a button; the tests use 0 for yes and 1 for no.
        perguntas << texto;
        return resposta;
    }

    /// "TIPO=5102 ALIQ BASE=500 IMPOSTO": the person types some fields, and passes through the others.
    void Teclar(const QString &passos)
    {
        // Steps are cut at spaces, so a typed value can't contain one.
        for (const QString &passo : passos.split(' ', Qt::SkipEmptyParts)) {
            TField &campo = linhas->Campo(passo.section('=', 0, 0));
            // Entering comes before typing, as at a control: in "TIPO=5102 ALIQ=7" the rate is
            // first suggested and then typed over.
            if (campo.Definicao.OnEnter)
                campo.Definicao.OnEnter(campo);
            // "TIPO=" empties the field, while "TIPO" only passes through it.
            if (passo.contains('='))
                campo.SetText(passo.section('=', 1));
        }
    }
    void Incluir(const QString &passos)
    {
        linhas->nClientDataSet.Append();
        Teclar(passos);
    }
    void Corrigir(const QString &passos)
    {
        linhas->nClientDataSet.Edit();
        Teclar(passos);
    }
    void Gravar() { linhas->nClientDataSet.Post(); }
    std::string Linha() const
    {
        QStringList valores;
        // A dash tells an empty field from a zero.
        for (const char *nome : {"ALIQ", "IMPOSTO"})
            valores << (linhas->Campo(nome).IsNull() ? "-" : QString::number(linhas->Campo(nome).AsFloat()));
        return valores.join(' ').toStdString();
    }
    /// What the database has for the row.
    std::string Gravada() const
    {
        return Valor("select coalesce(cast(ALIQ as varchar(9)), '-') || ' ' || coalesce(cast(IMPOSTO as varchar(18)), '-') from LINHA "
                     "where ID = ?",
                     {linhas->Campo("ID").AsVariant()})
            .AsString()
            .toStdString();
    }

    TnDMPtr<TnMobDMLinha> linhas;
    QStringList perguntas;
    int resposta = 0;
    TnInterlocutor *antes = nullptr;
};

}

TEST_F(Sugestoes, InANewRowTheyFollowUntilAPersonTypesAnother)
{
    // Each case has the steps, then the expected ALIQ and IMPOSTO. A typed rate of 7 survives the
    // change of TIPO and the tax follows it: 500 * 7 / 100 = 35. A typed value stays even when it
    // equals the suggestion, and so does a field emptied by hand.
    const std::pair<const char *, const char *> casos[] = {
        {"TIPO=5102 BASE=500 ALIQ IMPOSTO", "18 90"},
        {"TIPO=5102 BASE=500 ALIQ IMPOSTO TIPO=6102", "12 60"},
        {"TIPO=5102 BASE=500 ALIQ IMPOSTO TIPO= ", "- 0"},
        {"TIPO=5102 BASE=500 ALIQ IMPOSTO TIPO= TIPO=6102", "12 60"},
        {"TIPO=5102 BASE=500 ALIQ IMPOSTO BASE=300", "18 54"},
        {"TIPO=5102 BASE=500 ALIQ=7 IMPOSTO TIPO=6102", "7 35"},
        {"TIPO=5102 BASE=500 ALIQ=18 IMPOSTO TIPO=6102", "18 90"}, // the same by chance
        {"TIPO=5102 BASE=500 ALIQ IMPOSTO IMPOSTO=90 TIPO=6102 BASE=300", "12 90"},
        {"TIPO=5102 BASE=500 ALIQ IMPOSTO IMPOSTO= TIPO=6102 IMPOSTO", "12 -"}, // emptied on purpose
        {"IMPOSTO=1 TIPO=5102 BASE=500 ALIQ", "18 1"},
    };
    for (const auto &[passos, esperada] : casos) {
        Incluir(passos);
        EXPECT_EQ(Linha(), esperada) << passos;
        Gravar();
        // Saving asks for the suggestions again, which must not replace what was typed or emptied.
        EXPECT_EQ(Linha(), esperada) << passos << ", when it was saved";
    }
    // OBS isn't entered in the first case, so its text can only have come from the change of TIPO.
    // Each row is cancelled and leaves nothing in the table.
    for (const auto &[passos, obs] :
         {std::pair{"TIPO=5102 TIPO=6102", "Tipo 6102"}, {"TIPO=5102 OBS= TIPO=6102", ""}, {"OBS=x TIPO=5102", "x"}}) {
        Incluir(passos);
        EXPECT_EQ(linhas->Campo("OBS").AsString(), obs) << "it comes at once";
        linhas->nClientDataSet.Cancel();
    }
    Incluir("TIPO=5102 BASE=500"); // saved before the person came to them
    Gravar();
    EXPECT_EQ(Gravada(), "18.00 90.00");
    // New rows are recalculated without a question.
    EXPECT_EQ(perguntas, QStringList());
}

TEST_F(Sugestoes, OnRequestTheyComeWhateverWasTyped)
{
    const auto recalcular = [this](const char *nome) {
        // The request holds while this object lives, so it needs a name that lasts through Teclar.
        const TnSugestoes::TnPedida pedida;
        Teclar(nome);
    };
    // On request the typed 7 and 1 give way to 18 and 90, and both fields follow their sources
    // again, as the next TIPO shows.
    Incluir("TIPO=5102 BASE=500 ALIQ=7 IMPOSTO=1");
    recalcular("ALIQ");
    recalcular("IMPOSTO");
    EXPECT_EQ(Linha(), "18 90");
    Teclar("TIPO=6102");
    EXPECT_EQ(Linha(), "12 60");
    Teclar("ALIQ=7 IMPOSTO=1");
    Gravar();
    // In a stored row only the tax is requested, so the typed rate stays and is used: 500 * 7 /
    // 100 = 35.
    linhas->nClientDataSet.Edit();
    recalcular("IMPOSTO");
    EXPECT_EQ(Linha(), "7 35");
}

TEST_F(Sugestoes, EachRowHasItsOwnAndWhatCodeWritesStays)
{
    Incluir("TIPO=5102 BASE=500 ALIQ=7 IMPOSTO=1");
    linhas->nClientDataSet.Cancel();
    Incluir("TIPO=5102 BASE=500 ALIQ IMPOSTO"); // nothing is left of what was typed in the other
    Teclar("TIPO=6102");
    EXPECT_EQ(Linha(), "12 60");
    Gravar();

    linhas->nClientDataSet.Append();
    // TIPO, BASE and ALIQ are copied from the previous row, IMPOSTO isn't. The repeated rate of 12
    // resists TIPO=5102, which would suggest 18, and the tax follows the new base: 100 * 12 / 100
    // = 12.
    linhas->RepetirValores();
    Teclar("IMPOSTO TIPO=5102 BASE=100");
    EXPECT_EQ(Linha(), "12 12") << "the rate was repeated on purpose, the tax wasn't";
    Gravar();

    linhas->SetImportacao(true);
    linhas->nClientDataSet.Append();
    // TIPO and BASE are written again after the rate and the tax, so a suggestion that still
    // followed them would replace 18 and 77.
    for (const auto &[nome, valor] : {std::pair{"TIPO", 5102}, {"BASE", 500}, {"ALIQ", 18}, {"IMPOSTO", 77}, {"TIPO", 6102}, {"BASE", 9}})
        linhas->Campo(nome) = valor;
    Gravar();
    EXPECT_EQ(Gravada(), "18.00 77.00");
    linhas->nClientDataSet.Edit();
    // Code changing a stored row during an import neither recalculates nor asks.
    linhas->Campo("TIPO") = 5102;
    Gravar();
    EXPECT_EQ(Gravada(), "18.00 77.00");
    linhas->SetImportacao(false);
    EXPECT_EQ(perguntas, QStringList());
}

TEST_F(Sugestoes, InAStoredRowThePersonIsAskedWhereTheValueStillFollowed)
{
    // Sim is what the database holds after a yes; an empty Pergunta means that nothing may be
    // asked.
    struct TnCaso {
        const char *Nova, *Correcao, *Pergunta, *Sim;
    };
    // The question names only the fields that would change. A stored rate of 7 isn't the 18 of
    // 5102, so only the tax is offered, as 300 * 7 / 100 = 21; a stored tax of 99 isn't 90, so
    // only the rate is. Nothing is asked when the result is the same (6102 to 6108), when TIPO
    // returns to its old value, or when both fields are typed again.
    const TnCaso casos[] = {
        {"TIPO=5102 BASE=500", "TIPO=6102", R"("Tipo" passou de 5102 para 6102. Calcular de novo "Alíquota" e "Imposto"?)", "12.00 60.00"},
        {"TIPO=5102 BASE=500", "BASE=300", R"("Base" passou de 500,00 para 300,00. Calcular de novo "Imposto"?)", "18.00 54.00"},
        {"TIPO=5102 BASE=500", "TIPO=", R"("Tipo" passou de 5102 para vazio. Calcular de novo "Alíquota" e "Imposto"?)", "- 0.00"},
        {"TIPO=5102 BASE=500 ALIQ=7", "TIPO=6102 BASE=300", R"("Base" passou de 500,00 para 300,00. Calcular de novo "Imposto"?)",
         "7.00 21.00"},
        {"TIPO=5102 BASE=500 IMPOSTO=99", "TIPO=6102", R"("Tipo" passou de 5102 para 6102. Calcular de novo "Alíquota"?)", "12.00 99.00"},
        {"TIPO=5102 BASE=500", "TIPO=6102 ALIQ=18 IMPOSTO=90", "", "18.00 90.00"}, // typed again
        {"TIPO=6102 BASE=500", "TIPO=6108", "", "12.00 60.00"},
        {"TIPO=5102 BASE=500", "TIPO=6102 TIPO=5102 ALIQ IMPOSTO OBS=x", "", "18.00 90.00"},
        {"TIPO=5102 BASE=500 ALIQ= IMPOSTO=", "OBS=x ALIQ IMPOSTO", "", "- -"},
    };
    for (const auto &caso : casos) {
        SCOPED_TRACE(std::string(caso.Nova) + ", then " + caso.Correcao);
        for (const bool sim : {true, false}) {
            Incluir(caso.Nova);
            Gravar();
            // After a no, the rate and the tax must still be these, though the corrected TIPO or
            // BASE is saved.
            const std::string gravada = Gravada();
            perguntas.clear();
            resposta = sim ? 0 : 1;
            Corrigir(caso.Correcao);
            Gravar();
            EXPECT_EQ(perguntas.join('|').toStdString(), caso.Pergunta);
            // Without a question the answer can't matter, so both rounds expect Sim.
            EXPECT_EQ(Gravada(), sim || *caso.Pergunta == 0 ? caso.Sim : gravada);
            EXPECT_EQ(linhas->Campo("OBS").AsString() == "x"
                          || linhas->Campo("OBS").AsString() == "Tipo " + linhas->Campo("TIPO").AsString(),
                      true)
                << "it follows without a question";
        }
    }
}

TEST_F(Sugestoes, ARefusedRowIsNotAskedAboutTwice)
{
    Incluir("TIPO=5102 BASE=500");
    Gravar();
    // The first round answers no, the second yes.
    for (const int primeira : {1, 0}) {
        perguntas.clear();
        resposta = primeira;
        Corrigir("BASE=-300");
        // The refused row stays in edition, so the next steps type into it without another Edit.
        EXPECT_THROW(Gravar(), EnField);
        EXPECT_EQ(perguntas.size(), 1);
        Teclar("BASE=300");
        Gravar();
        EXPECT_EQ(perguntas.size(), 1);
        // The answer given before the refusal still holds for the corrected base: after the no the
        // tax remains 90, after the yes it is 300 * 18 / 100 = 54.
        EXPECT_EQ(Gravada(), primeira ? "18.00 90.00" : "18.00 54.00");
        // Puts back the 500 and 90 from which the next round starts.
        Corrigir("BASE=500 IMPOSTO=90");
        Gravar();
    }
}

TEST_F(Sugestoes, OpeningAndLeafingThroughCalculatesNothing)
{
    Incluir("TIPO=5102 BASE=500 ALIQ=1 IMPOSTO=1");
    Gravar();
    // Inserting the row has already calculated, so counting starts here.
    linhas->Calculos = 0;
    linhas->Refresh();
    // These steps have no "=", so they enter the fields and type nothing. The stored 1 and 1
    // differ from what the sources give, so a replaced value would show as well.
    Corrigir("TIPO BASE ALIQ IMPOSTO");
    linhas->nClientDataSet.CheckBrowseMode();
    EXPECT_EQ(Gravada(), "1.00 1.00");
    EXPECT_EQ(linhas->Calculos, 0);
}

TEST_F(Sugestoes, WhatBelongsToAChoiceGoesAndComesBackWithIt)
{
    TnPorEscolha porTipo{*linhas};
    porTipo.Ligar("TIPO", {"OBS", "BASE"});
    const auto escolher = [this](const char *tipo) { // as a person does at the control
        Teclar(QString("TIPO=") + tipo);
        // Teclar fires only OnEnter, so the change that a control would report is reported by
        // hand.
        linhas->PegarDefinicao("TIPO").OnChange(linhas->Campo("TIPO"));
        // Two empty fields give a single space, and "y " is an OBS with an empty BASE.
        return linhas->Campo("OBS").AsString() + ' ' + linhas->Campo("BASE").AsString();
    };
    Incluir("OBS=x BASE=5");
    EXPECT_EQ(escolher("1"), "x 5") << "typed before the first choice";
    EXPECT_EQ(escolher("2"), " ");
    Teclar("OBS=y");
    EXPECT_EQ(escolher("1"), "x 5");
    // The empty choice is one of its own: it empties the fields, and what belonged to 2 still
    // comes back after it.
    EXPECT_EQ(escolher(""), " ");
    EXPECT_EQ(escolher("2"), "y ");
    linhas->Campo("TIPO") = 1; // by code, which knows what it writes
    EXPECT_EQ(linhas->Campo("OBS").AsString(), "y");
    Gravar();
    linhas->nClientDataSet.Edit();
    EXPECT_EQ(escolher("2"), " ") << "the row was stored, and what it had before is forgotten";
    linhas->nClientDataSet.Cancel();
}
