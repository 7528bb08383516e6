/*
 * Follows the additional ISS fields of an entry from their definition in the database to the
 * stored values. The municipality's system and version decide which fields exist; the service
 * builds a dialog from them, and what is posted there ends up as one row per field. NoModal stands
 * in for the dialog: its Acao plays the user, and it records the title and the questions. Other
 * tests call the repository, the listing and the field events directly. All of them rely on the
 * small catalogue that the fixture sets up anew.
 */
#include "nLivrosNaTela.h"
#include "nDMPowerParam.h"
#include "nFisFactoryCampoEventoISS.h"
#include "nFisServicosISS.h"
#include "nPrograma.h"
#include "nSecaoUsuario.h"

using namespace nFisRepositorioISS_U;
using nFisServicosISS::TnFisServicosISS;

namespace {

class IssFields : public LivrosNaTela {
protected:
    void SetUp() override
    {
        LivrosNaTela::SetUp();
        Registrar<TnDMClientDataSet>(
            "TnFisDCCodigoServico",
            "Fields.VALOR = {Tipo = 'TnStringField', Size = 250}\nFields.DESCRISAO = {Tipo = 'TnStringField', Size = 250}");
        Executar("update SISTEMAISS set DESCRISAO = 'Cidade' where CODIGOSISTEMA = 40");
        for (const char *tabela : {"CAMPOVALORESISS", "CAMPOVERSAOISS", "CAMPOISS"}) // those of the database have the same codes
            Executar(QString("delete from ") + tabela);
        // The version has the code 9 and the number 2. The municipality refers to the number,
        // while fields and choices hang on the code.
        Executar("insert into VERSAOISS values (9, 40, 2, 'v2')");
        Executar("update MUNICIPIO set SISTEMAISS = 40, VERSAOISS = 2");
        Campo(71, "PrestadorOptante", 5);
        Campo(2, "AliqSN", 2);
        Campo(2365, "Servico", 4);
        Campo(4, "Obra", 0);
        Campo(5, "Deducao", 2);
        Campo(6, "SoDaSaida", 0, "0");
        Executar("update CAMPOISS set TAGESPECIAL = 99 where CODIGOCAMPO = 2");
        // An asterisk before the description marks the choice that a new record starts with; it
        // isn't part of the text shown. The type F keeps a choice out of the entries, so this
        // field offers two of its three there.
        Opcao(71, "S", "Optante");
        Opcao(71, "N", "*Não optante");
        Opcao(71, "X", "Só nas saídas", "F");
        // A choice may be limited to a state or to one municipality in it, and null means no
        // limit. Here 101, 103 and 104 are offered, and 102 belongs to another city.
        Opcao(2365, "101", "*Limpeza", "E", "SC", 1);
        Opcao(2365, "102", "De outra cidade", "T", "SC", 2);
        Opcao(2365, "103", "Do estado", "T", "SC");
        Opcao(2365, "104", "Vigilância");
        for (const int chave : {1, 2}) {
            Documento("ENT", chave);
            PorCFOP("ENT", chave, 1932 + chave, 2, 100);
        }
        entradas = ExecutarSQL("select * from LCTOFISENT order by CHAVELCTOFISENT");
        // A code remembered by an earlier run could otherwise take the place of the default in the
        // first entry.
        CriarINIModuloCfg().Apagar(PegarSectionUsuario("frmnDMDadosAdicionaisISS409"), "CopiarValorISS");
    }
    void TearDown() override
    {
        // Members live until the fixture is destroyed, which comes after TearDown, so the dataset
        // is released by hand before the base class cleans up.
        entradas.reset();
        EsquecerClasses();
        LivrosNaTela::TearDown();
    }

    // Defines a field and puts it into version 9; with "0" for "daEntrada" the entries don't ask
    // for it. Of the types used here, 5 has fixed choices, 4 a lookup, 2 is a number and 0 free
    // text. The counter is shared with the choices, so both keep the order in which they were
    // added.
    void Campo(int codigo, const QString &nome, int tipo, const char *daEntrada = "1")
    {
        InsertRegistro("CAMPOISS", "CODIGOCAMPO, NOME, DESCRISAO, AJUDA, TIPOCAMPO", {codigo, nome, nome, "Informe", tipo});
        Executar("insert into CAMPOVERSAOISS values (?, 9, ?, '1', '1', 0, ?)", {codigo, daEntrada, ++ordem});
    }
    void Opcao(int campo, const char *valor, const char *descricao, const char *tipo = "T", const Variant &estado = {},
               const Variant &municipio = {})
    {
        Executar("insert into CAMPOVALORESISS values (?, 9, ?, ?, ?, ?, ?, ?)",
                 {campo, ++ordem, valor, descricao, estado, municipio, tipo});
    }
    static void Gravado(int campo, const char *valor, int chave = 1)
    {
        Filha("ENT", "VALORISS", chave, "CODIGOCAMPO, VALOR", {campo, valor});
    }
    static QString Gravados(int chave = 1)
    {
        return Linhas(QString("select CODIGOCAMPO, VALOR from LCTOFISENTVALORISS where CHAVELCTOFISENT = %1 order by 1").arg(chave));
    }

    const TRecInfoTabelasISS tabelas = TnFisReopositorioISS::GetRecInfoTabelasISS(ttpEntrada);
    std::unique_ptr<TnClientDataSet> entradas;
    int ordem = 0;
};

TEST_F(IssFields, AVersionThatIsNotRegisteredCountsAsTheLastBeforeIt)
{
    EXPECT_EQ(TnFisReopositorioISS::CarregarVersao(1, 1).DescrisaoSistema, "Cidade v2");
    Executar("insert into VERSAOISS values (8, 40, 5, 'v5')");
    // The registered numbers are 2, with code 9, and 5, with code 8. So 3 falls back to 2, and 7
    // to 5; 1 and null have none before them and get the first.
    for (const auto &[versao, codigo] : {std::pair<Variant, int>{3, 9}, {1, 9}, {{}, 9}, {7, 8}}) {
        Executar("update MUNICIPIO set VERSAOISS = ?", {versao});
        EXPECT_EQ(TnFisReopositorioISS::CarregarVersao(1, 1).Versao, codigo) << versao.AsString().toStdString();
    }
    Executar("update MUNICIPIO set SISTEMAISS = null");
    EXPECT_EQ(TnFisReopositorioISS::CarregarVersao(1, 1).Versao, 0);
    NoModal pessoa;
    TnFisServicosISS::ExibirCadastroISSEntrada(*entradas);
    EXPECT_EQ(pessoa.Vezes, 0);
}

TEST_F(IssFields, DifferencesAreWrittenTogether)
{
    Gravado(71, "S");
    Gravado(2, "3");
    Gravado(6, "fica");
    const TValoresISS valores = TnFisReopositorioISS::CarregarValoresParaLcto(*entradas, 9, tabelas);
    ASSERT_EQ(valores.size(), 5u);
    TnClientDataSet digitados;
    for (const TValorISS &valor : valores)
        digitados.AddField(valor.NOME, ftString);
    digitados.CreateDataSet();
    // In the order of the fields: Deducao gets the 300 characters, which can't be stored. The
    // quote, semicolon and line break in Obra would break a statement that was put together or
    // split carelessly.
    digitados.AppendRecord({"N", {}, {}, "d'água;\r\nfundos", QString(300, 'x')});
    EXPECT_TRUE(Recusa([&] {
                    TnFisReopositorioISS::GravarValores(valores, digitados, 1, 1, tabelas);
                }).startsWith("Problema ao gravar os registros"));
    // Nothing of the failed attempt remains, not even the change of 71 to N, so the old values
    // loaded above still hold for the second attempt.
    EXPECT_EQ(Gravados(), "2,3; 6,fica; 71,S");
    digitados.Edit();
    digitados["Deducao"].Clear();
    TnFisReopositorioISS::GravarValores(valores, digitados, 1, 1, tabelas);
    // An emptied field loses its row, as 2 does, and a new value gets one, as 4 does. Field 6
    // isn't among the entry's fields and is left alone.
    EXPECT_EQ(Gravados(), QString("4,d'água;\r\nfundos; 6,fica; 71,N"));
}

TEST_F(IssFields, AListingHasAColumnForEachField)
{
    Gravado(4, "Ponte");
    Gravado(6, "não pedido");
    Gravado(4, "Túnel", 2);
    // The parameter under test comes last, so it replaces a common one of the same name, as with
    // pDataFinal.
    const auto listar = [&](const char *parametro, const Variant &valor) {
        TnpqPowerParam params;
        for (const auto &[nome, dado] : std::initializer_list<std::pair<const char *, Variant>>{
                 {"pCodigoEmpresa", 1}, {"pCodigoEstab", 1}, {"pDataInicial", Inicio}, {"pDataFinal", Fim}, {parametro, valor}})
            (params.ParamExists(nome) ? params.Param(nome) : params.AddParam(nome)) = dado;
        TnClientDataSet lista;
        lista.FieldDefs = {{"NUMERONF", ftInteger}, {"Obra", ftString}, {"SoDaSaida", ftString}};
        lista.CreateDataSet();
        TnFisReopositorioISS::CarregarValoresISS(lista, params, tabelas, {40, 9});
        QString texto;
        lista.ForEach([&] { texto += lista["NUMERONF"].AsString() + lista["Obra"].AsString() + lista["SoDaSaida"].AsString(); });
        return texto;
    };
    // Entry 1 is number 501 with CFOP 1933, entry 2 is 502 with 1934. The column SoDaSaida stays
    // empty although a value is stored, because that field doesn't belong to the entries.
    EXPECT_EQ(listar("pCodigoPessoa", "1..7"), QString("501Ponte502Túnel"));
    EXPECT_EQ(listar("pNumeroLancamentoFinal", 501), "501Ponte");
    EXPECT_EQ(listar("pNumeroLancamentoInicial", 502), QString("502Túnel"));
    EXPECT_EQ(listar("pCodigoCFOP", 1933), "501Ponte");
    EXPECT_EQ(listar("pCodigoUsuario", 3), "");
    EXPECT_EQ(listar("pDataFinal", Dia - 1), "");
}

TEST_F(IssFields, WhatIsKeyedIsStoredAndItsCodesAreOfferedForTheNextEntry)
{
    NoModal pessoa;
    // The dialog starts with "Não optante", which keeps AliqSN closed; the up key moves to
    // "Optante" and opens it. After that the keys go through the fields in their order, AliqSN
    // being passed over empty.
    pessoa.Acao = [](TnDMClientDataSet &modulo) {
        EXPECT_EQ(modulo.PegarDefinicao("PrestadorOptante").NomesValores.size(), 2u);
        EXPECT_EQ(TnLinkCampo(modulo.Campo("Servico")).Texto(), "Limpeza");
        EXPECT_EQ(modulo.PegarLookupDataSet("Servico")->nClientDataSet.RecordCount(), 3);
        EXPECT_FALSE(modulo.EdEnabledField("AliqSN"));
        Tecla(Qt::Key_Up);
        EXPECT_TRUE(modulo.EdEnabledField("AliqSN"));
        Tecla(Qt::Key_Return);
        Tecla(Qt::Key_Return);
        Digitar("777");
        Digitar("Ponte");
        Tecla(Qt::Key_Return);
    };
    TnFisServicosISS::ExibirCadastroISSEntrada(*entradas);
    EXPECT_EQ(pessoa.Titulo, "Dados adicionais ISS Cidade v2");
    // 777 is none of the choices offered and is stored all the same. Deducao, which nobody keyed,
    // is written as 0, but the empty AliqSN gets no row.
    EXPECT_EQ(Gravados(), "4,Ponte; 5,0; 71,S; 2365,777");
    // Counting a column skips nulls, so 0 says that ORIGEMDADO is null in both entries.
    EXPECT_EQ(Valor("select count(ORIGEMDADO) from LCTOFISENT"), 0);

    entradas->Next();
    // Only the code is carried over, not the free text, and as nothing is posted the offer alone
    // writes no row.
    pessoa.Acao = [](TnDMClientDataSet &modulo) {
        EXPECT_EQ(modulo.Campo("Servico").AsString(), "777");
        EXPECT_TRUE(modulo.Campo("Obra").IsNull());
    };
    TnFisServicosISS::ExibirCadastroISSEntrada(*entradas);
    EXPECT_EQ(Gravados(2), "");
}

TEST_F(IssFields, OnlyAChangeTouchesAssessedPeriods)
{
    Apurado(1, 2);
    Gravado(71, "S");
    Gravado(2365, "104");
    NoModal pessoa{"Sim"};
    // Without an Acao the dialog closes with nothing changed: no question, the mark stays at 1 and
    // Deducao isn't filled with 0.
    TnFisServicosISS::ExibirCadastroISSEntrada(*entradas);
    EXPECT_TRUE(pessoa.Perguntas.isEmpty());
    EXPECT_EQ(Valor("select ATUALIZADO from PERIODOAPURADOFIS"), "1");
    EXPECT_EQ(Gravados(), "71,S; 2365,104");

    pessoa.Acao = [](TnDMClientDataSet &modulo) {
        // The emptied Servico is posted and so loses its row. The text in Obra is still being
        // edited when the dialog closes, and is dropped.
        modulo.Campo("Servico").Clear();
        modulo.nClientDataSet.Post();
        modulo.nClientDataSet.Edit();
        modulo.Campo("Obra") = "desistida";
    };
    TnFisServicosISS::ExibirCadastroISSEntrada(*entradas);
    EXPECT_EQ(Valor("select ATUALIZADO from PERIODOAPURADOFIS"), "0");
    EXPECT_EQ(Gravados(), "5,0; 71,S");
}

TEST_F(IssFields, AWithheldEntryHasNoHeaderAndIsToldOfAChoiceThatIsGone)
{
    Linha("LCTOFISENTRETIDO", "CHAVELCTOFISENTRETIDO, CODIGOESTAB, DATALCTOFIS", {3, 1, Dia});
    // Q is none of the field's choices. The dialog shows the field empty and says so once, but the
    // stored value stays until somebody posts.
    Linha("LCTOFISENTRETIDOVALORISS", "CHAVELCTOFISENTRETIDO, CODIGOCAMPO, VALOR", {3, 71, "Q"});
    NoModal pessoa;
    pessoa.Acao = [](TnDMClientDataSet &modulo) {
        EXPECT_TRUE(modulo.Form()->Cabecalho.empty());
        EXPECT_FALSE(modulo.EdEnabledField("CHAVELCTOFISENTRETIDO"));
        EXPECT_TRUE(modulo.Campo("PrestadorOptante").IsNull());
    };
    TnFisServicosISS::ExibirCadastroISSRetido(*ExecutarSQL("select * from LCTOFISENTRETIDO"));
    EXPECT_EQ(pessoa.Perguntas.filter("Valor Q não encontrado na lista do combo!").size(), 1);
    EXPECT_EQ(Linhas("select CODIGOCAMPO, VALOR from LCTOFISENTRETIDOVALORISS"), "71,Q") << "nobody posted";
}

TEST_F(IssFields, FieldsOpenAndCloseEachOther)
{
    using Eventos = nFisFactoryCampoEventoISS::TnFisFactoryCampoEventoISS;
    const QStringList dependentes = {"RecolhimentoImposto", "DataEvento",  "DeducaoDiaria",
                                     "PercRedBaseCalc",     "TipoServico", "ValorDedutivel"};
    const std::tuple<int, const char *, const char *, const char *> casos[] = {
        {2344, "LocalPrestacao", "1", "RecolhimentoImposto"},
        {2344, "LocalPrestacao", "2", ""},
        {2367, "ModeloDocumento", "20", ""},
        {2367, "ModeloDocumento", "2", "DataEvento"},
        {101, "TipoEscrituracao", "3", "PercRedBaseCalc TipoServico ValorDedutivel"},
        {101, "TipoEscrituracao", "15", "DeducaoDiaria TipoServico ValorDedutivel"},
        {103, "TipoLancamento", "15N", "PercRedBaseCalc TipoServico ValorDedutivel"},
        {103, "TipoLancamento", "11S", "PercRedBaseCalc TipoServico"},
        {103, "TipoLancamento", "2P", "PercRedBaseCalc ValorDedutivel"}};
    // All fields start with "1", and the event is called by hand after one of them is set. The
    // closed fields are compared in the order of the list above: 15 in TipoEscrituracao closes
    // DeducaoDiaria, where 3 closes PercRedBaseCalc.
    for (const auto &[codigo, campo, valor, fechados] : casos) {
        TnpqPowerParam form;
        for (const QString &nome : dependentes + QStringList{"LocalPrestacao", "ModeloDocumento", "TipoEscrituracao", "TipoLancamento"})
            form.AddParam(nome) = "1";
        form.Campo(campo) = valor;
        Eventos::PegarEventoOnChange(codigo)(form.Campo(campo));
        QStringList desligados = dependentes;
        desligados.removeIf([&](const QString &nome) { return form.EdEnabledField(nome); });
        EXPECT_EQ(desligados.join(' '), fechados) << campo << valor;
        // These two must be emptied when they are closed, and must keep their value when they are
        // not.
        for (const char *nome : {"DataEvento", "RecolhimentoImposto"})
            EXPECT_EQ(form.Campo(nome).IsNull(), desligados.contains(nome)) << nome;
    }
    // A field without an event gets an empty function, so callers have to test it before calling;
    // 2367 has one for a change but none for entering.
    EXPECT_FALSE(Eventos::PegarEventoOnChange(1) || Eventos::PegarEventoOnEnter(2367));

    TnClientDataSet grade;
    ASSERT_TRUE(TnFisServicosISS::CriarCamposISS(grade, 1, 1, ttpEntrada, true, true));
    // The first answer backs out of the choice and must not even put the dataset into editing. The
    // second picks by description, while the field receives the code.
    TnRespostas respostas{"", "Vigilância"};
    grade["Servico"].Definicao.OnButtonClick(grade["Servico"]);
    EXPECT_FALSE(grade.Editando());
    grade["Servico"].Definicao.OnButtonClick(grade["Servico"]);
    EXPECT_EQ(grade["Servico"].AsString(), "104");
}

}
