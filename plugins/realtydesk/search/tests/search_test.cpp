/*
 * Exercises the property search, the page of one property and the city hall's register against a
 * small database, through the modules' own datasets, buttons and keys. SetUp fills the tables
 * before each test, and the expected texts rest on those rows, so a change there moves results
 * further down. Pesquisar runs a search without a window; the tests on buttons show the module and
 * then send clicks and keys. They share janela, the window in sight, and pessoa, which keeps the
 * questions asked and a hook for the window that opens next.
 */
#include "nImpressao.h"
#include "nNoProcesso.h"
#include <QBuffer>

namespace {

// The same colour gives the same bytes, so a stored photo can be compared with a new call. The
// image writer opens the buffer by itself.
QByteArray Foto(Qt::GlobalColor cor)
{
    QImage imagem(160, 120, QImage::Format_RGB888);
    imagem.fill(cor);
    QBuffer arquivo;
    imagem.save(&arquivo, "jpg");
    return arquivo.data();
}

/// Office 1 has: 1, a new brick house in the centre, in a development, for sale and rent; 2, a wooden one in São João, to let;
/// 3, let; 4, written off; 5, for sale. Office 2 has a brick house 1 in a development of the same code.
class Pesquisa : public NoProcesso {
protected:
    void SetUp() override
    {
        NoProcesso::SetUp();
        // Office, code and negotiation, where 0 is sale, 1 rent and 2 both.
        for (const auto &[escritorio, imovel, negociacao] : {std::tuple{1, 1, 2}, {1, 2, 1}, {1, 3, 1}, {1, 4, 1}, {1, 5, 0}, {2, 1, 1}})
            CriarImovel(escritorio, imovel, negociacao);
        CriarPessoa(7, "Construtora Sul");
        // Order counts: the rooms must be there before the insert that selects from them. The
        // updates name no office, so those for code 1 reach both offices. Property 2 has a null
        // BAIXADO, to be read as not written off; 3 has an open contract followed by a closed one
        // and must still pass for let. The observations of 1 end with a SEQ 3 of another kind, so
        // its newest of kind 1 is SEQ 2.
        Sql({"insert into BAIRRO values (2, 'Velha')",
             "insert into LOGRADORO values (2, 'São João')",
             "insert into ENDERECO values (2, 1, 2, 1, 2, null, null, null)",
             "insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, NOMEEMPRE, TIPOEMPREENDIMENTO, CONSTRUTORA) values (1, 9, 'Ipê', 1, 7)",
             "insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, NOMEEMPRE) values (2, 9, 'Outro')",
             "update IMOVEL set CODIGOEMPREEND = 9, TIPOCONSTRUCAO = 0, ESTADODOIMOVEL = 0, REF = 'A''1' where CODIGOIMOVEL = 1",
             "update IMOVEL set CODIGOENDERECO = 2, TIPOCONSTRUCAO = 1, BAIXADO = null where CODIGOIMOVEL = 2",
             "update IMOVEL set BAIXADO = '1' where CODIGOIMOVEL = 4",
             "insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, BAIXADO) values (1, 1, 2, '1')",
             "insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, BAIXADO) values (1, 2, 2, '1')",
             "insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, BAIXADO) values (1, 3, 3, '0')",
             "insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, BAIXADO) values (1, 4, 3, '1')",
             "insert into IMOVELVALORES (CODIGOESCRIT, CODIGOIMOVEL, VLRVENDA, VLRLOCACAO) values (1, 1, 300000, 1500)",
             "insert into IMOVELVALORES (CODIGOESCRIT, CODIGOIMOVEL, VLRVENDA, VLRLOCACAO) values (1, 2, null, 800)",
             "insert into IMOVELAREA (CODIGOESCRIT, CODIGOIMOVEL, TOTALMCONSTRUIDO, TOTALMQUADRADO) values (1, 1, 120.5, 1400)",
             "insert into IMOVELDOC (CODIGOESCRIT, CODIGOIMOVEL, IPTUQUADRA, IPTULOTE) values (1, 1, '112B', '4')",
             "insert into COMODOS values (1, 3, 'Quarto')",
             "insert into COMODOS values (2, 5, 'Suíte')",
             "insert into COMODOS values (3, 2, 'Garagem')",
             "insert into IMOVELCOMODOS select 1, 1, CODIGOCOMODOS, 1, null from COMODOS",
             "insert into IMOVELCOMODOS values (1, 1, 1, 2, null)",
             "insert into IMOVELCOMODOS values (1, 3, 3, 1, null)",
             "insert into IMOVELCOMODOS values (1, 5, 1, 1, null)",
             "insert into TPINFRAESTRU values (1, 0, 'Piscina')",
             "insert into TPINFRAESTRU values (2, 0, 'Sauna')",
             "insert into EMPREENDIMENTOINFRAESTRU values (1, 9, 1, 2, null)",
             "insert into EMPREENDIMENTOINFRAESTRU values (2, 9, 2, null, null)",
             "insert into IMOVELINFRAESTRU values (1, 2, 2, null, null)",
             "insert into IMOVELOBS values (1, 1, 1, 1, 'Antiga')",
             "insert into IMOVELOBS values (1, 1, 2, 1, 'Cão bravo')",
             "insert into IMOVELOBS values (1, 1, 3, 0, 'De outro tipo')"});
        // Property 1 has no photo of its own here, so its card must fall back on this one.
        Executar("insert into EMPREENDIMENTOFOTO values (1, 9, 1, ?, ?, 'Fachada')", {Foto(Qt::blue), Foto(Qt::blue)});
    }

    // The answer belongs to a module that the next call destroys, so it must be read before that.
    // A fresh module also keeps one case's criteria out of the next.
    static TnDMPowerParamTab &Pesquisar(const TnValores &criterios)
    {
        DestruirDM("TnMobDPPesquisaImoveis");
        // Defaults that the criteria can replace: negotiations 0 to 3, nothing written off or let,
        // exact search.
        Preparar("TnMobDPPesquisaImoveis",
                 {{"pTpNegociacao", "0..3"}, {"pMostraBaixados", "0"}, {"pMostraLocados", "0"}, {"pPesquisaAproximada", "0"}});
        return Rodar("TnMobDPPesquisaImoveis", criterios);
    }
};

}

TEST_F(Pesquisa, EachCriterionFindsItsProperties)
{
    const std::pair<const char *, Variant> aproximada = {"pPesquisaAproximada", "1"};
    // Criteria and the codes expected, in order. With "0;2" the upper value 2000 is held against
    // the sale price 300000 and finds nothing; with "2" alone the rent of 1500 counts too and
    // finds 1. An area from 200 to 1000 fails, since 120.5 and 1400 both miss a bound. Up to 2
    // bedrooms finds 5, which has one; 1 has three with its suite, and 2 has none and doesn't
    // count.
    const std::pair<TnValores, const char *> casos[] = {
        {{}, "1; 2; 5"},
        {{{"pMostraBaixados", "1"}, {"pMostraLocados", "1"}}, "1; 2; 3; 4; 5"},
        {{{"pTpNegociacao", "0;2"}}, "1; 5"},
        {{{"pCodigoEscrit", Variant()}, {"pTpConstrucao", "0"}}, "1; 1"},
        {{{"pCodigoMunicipio", "2"}}, ""},
        {{{"pCodigoTpImovel", "2"}}, ""},
        {{{"pCodigoBairro", "2"}}, "2"},
        {{{"pLogradouro", "SAO JOAO; d'oeste;"}}, "2"},
        {{{"pReferenciaImovel", "a'1"}}, "1"},
        {{{"pQuadra", "12b"}, {"pLote", "4"}}, "1"},
        {{{"pCodigoEmpreend", "9"}, {"pTPEstadoImovel", "0"}}, "1"},
        {{{"pCodigoTPInfraEst", "1"}}, "1"},
        {{{"pCodigoTPInfraEst", "2"}}, "2"},
        {{{"pQuartosDe", 3}}, "1"},
        {{{"pQuartosAte", 2}}, "5"},
        {{{"pGaragemDe", 1}}, "1"},
        {{{"pAreaDe", 1000}, {"pAreaAte", 2000}}, "1"},
        {{{"pAreaDe", 200}, {"pAreaAte", 1000}}, ""},
        {{{"pValorDe", 700}, {"pValorAte", 900}}, "2"},
        {{{"pTpNegociacao", "0;2"}, {"pValorAte", 2000}}, ""},
        {{{"pTpNegociacao", "2"}, {"pValorAte", 2000}}, "1"},
        {{{"pCodigoBairro", "2"}, {"pGaragemDe", 1}}, ""},
        // Approximately one of the alternatives is enough, but office, block and lists of several codes still hold.
        {{aproximada, {"pTpNegociacao", "1;2"}, {"pCodigoBairro", "2"}, {"pTpConstrucao", "0"}}, "1; 2"},
        {{aproximada, {"pCodigoBairro", "2"}, {"pTpConstrucao", "0"}, {"pQuadra", "12"}}, "1"},
        {{aproximada, {"pCodigoBairro", "2"}, {"pTpConstrucao", "1"}, {"pGaragemDe", 1}}, "2; 1"},
        {{aproximada, {"pCodigoMunicipio", "1"}}, "1; 2; 5"},
    };
    for (const auto &[criterios, achados] : casos)
        EXPECT_EQ(Linhas(Pesquisar(criterios).nClientDataSet, "CodigoImovel"), achados)
            << (criterios.empty() ? "" : criterios.back().first);
    EXPECT_EQ(Pesquisar({{"pLote", "9"}}).Mensagens.Texto().trimmed(), "Nenhum Imóvel Encontrado!");
    // Property 1 meets the four alternatives and 5 just the street: the points expected are 100
    // less one for each met, 96 and 99, and the lower come first. Property 2 meets none.
    EXPECT_EQ(
        Linhas(Pesquisar({aproximada, {"pLogradouro", "novembro"}, {"pQuartosDe", 2}, {"pValorDe", 1000}, {"pAreaDe", 100}}).nClientDataSet,
               "CodigoImovel;Pontos"),
        "1|96; 5|99");
    EXPECT_EQ(Recusa([] { Pesquisar({{"pAreaDe", 9}, {"pAreaAte", 5}}); }), "pAreaDe 'Área de' não pode ser maior que 'Área até'");
}

TEST_F(Pesquisa, ACardDescribesItsProperty)
{
    TnClientDataSet &cartoes = Pesquisar({{"pTpObservacao", "1;2"}}).nClientDataSet;
    EXPECT_EQ(cartoes["DescrImovel"].AsString(), "1 - Casa  | Construção: Alvenaria  | Estado: Novo  | Ref.: A'1");
    // Rooms come by the number of their kind, 2, 3 and 5, not in the order they were stored.
    EXPECT_EQ(cartoes["Descricao"].AsString(),
              "1 Garagem(ns); 2 Quarto(s); 1 Suíte(s)\nÁrea Construída M²120,5000 Área M²1.400,0000\n\nStatus:  Disponível\n"
              "Quadra: 112B Lote: 4 \nObservação (Alerta): Cão bravo");
    EXPECT_EQ(cartoes["Foto"].AsBytes(), Foto(Qt::blue)) << "that of its development";
    // The third card has no row of values, and its rent is expected as 0.
    EXPECT_EQ(Linhas(cartoes, "Empreendimento;Localizacao;ValorLocacao"),
              "9 - Ipê|Centro - Blumenau\\SC|1500; |Velha - Blumenau\\SC|800; |Centro - Blumenau\\SC|0");
    cartoes.Last();
    // The statement for rooms has no test on contracts, so it also answers a row of 3, which has
    // no card; joining the two must pass over it.
    EXPECT_EQ(cartoes["Descricao"].AsString(), "1 Quarto(s)\n\nStatus:  Disponível") << "the garage of 3, which is let, isn't its own";
    // This search destroys the module behind cartoes, so it has to stay last.
    EXPECT_FALSE(Pesquisar({{"pTpNegociacao", "1"}}).nClientDataSet["ValorVenda"].Visible);
}

TEST_F(Pesquisa, TheButtonsWorkOnTheCardInSight)
{
    // These negotiations leave the cards 1 and 2. The person given here must turn up in the
    // appointment further down.
    TnDMPowerParamTab &pesquisa =
        Preparar("TnMobDPPesquisaImoveis", {{"pTpNegociacao", "1;2"}, {"pTipoPessoa", 3}, {"pCodigoPessoaFin", 7}, {"pTpObservacao", "1"}});
    Mostrar(pesquisa);
    EXPECT_EQ(Clicar(pesquisa, "Dados Imóvel"), "Selecione um imóvel antes!");
    EXPECT_EQ(Clicar(pesquisa, "Buscar Interessados"), "Selecione um imóvel antes!");
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_Down);
    // No agenda is installed yet, so the answer names the module it wants.
    EXPECT_TRUE(Clicar(pesquisa, "Agendar Visita").contains("TnOrgDMAgendaUsuario"));

    const TnAgendaDeTeste &agenda = InstalarAgenda();
    Tecla(Qt::Key_A, Qt::ControlModifier);
    ASSERT_EQ(agenda.Compromissos.size(), 1u);
    EXPECT_EQ(
        agenda.Ultimo(),
        "Imóvel: 2 - Casa  | Construção: Madeira|Velha - Blumenau\\SC|CODIGOESCRIT=1|CODIGOIMOVEL=2|CODIGOPESSOAFIN=7|TIPOGRUPOPESSOA=3");
    // Times count in days: the difference times 24 and 60 gives minutes, with room for rounding.
    EXPECT_NEAR((agenda.Compromissos[0].Finish - agenda.Compromissos[0].Start) * 24 * 60, 30, 0.001);
    EXPECT_FALSE(agenda.OnInitEvent) << "it was there for that one call";

    Tecla(Qt::Key_Return, Qt::ControlModifier);
    auto *cadastro = dynamic_cast<TnDMClientDataSet *>(FindGlobalDataModule("TnMobDMIMOVEL", pesquisa.ClassName()));
    ASSERT_TRUE(cadastro);
    EXPECT_EQ(cadastro->Campo("CODIGOIMOVEL").AsInteger(), 2);

    Tecla(Qt::Key_F8);
    EXPECT_TRUE(pessoa->Perguntas.back().contains("Velha")) << pessoa->Perguntas.back().toStdString();

    // The conditions read 0 as no criterion, so a 0 that was entered is refused on leaving the
    // field.
    pesquisa.Param("pQuartosDe") = 0;
    EXPECT_EQ(Recusa([&] { pesquisa.npqPowerParamParamExit(pesquisa.Param("pQuartosDe")); }), "pQuartosDe Valor Inválido");
}

TEST_F(Pesquisa, ThePageOfAPropertyHasItsDataKeysAndPhotos)
{
    // Photo 2 can't be decoded and must still keep its place among the thumbnails.
    for (int i = 1; i <= 7; ++i)
        Executar("insert into IMOVELFOTO values (1, 1, ?, ?, 'x', ?, null, '1')",
                 {i, i, i == 2 ? QByteArray("estragada") : Foto(Qt::darkGreen)});
    const TnAgendaDeTeste &agenda = InstalarAgenda();
    const auto ver = [&](const std::function<void(QString chaves)> &olhar) {
        // The hook runs when the page opens: it shows the page, lets the test look and closes the
        // window again. That it is empty after the click proves that the page did open.
        pessoa->NaJanela = [&](TnDM &dados) {
            Mostrar(dados);
            olhar(janela->findChild<QLabel *>("Chave")->text());
            janela.reset();
        };
        EXPECT_EQ(Clicar(Pesquisar({}), "Dados Imóvel"), "");
        EXPECT_FALSE(pessoa->NaJanela);
    };
    ver([&](const QString &chaves) {
        EXPECT_EQ(chaves, "Não Cadastrada");
        EXPECT_EQ(Linhas(dynamic_cast<TnDMPowerParamGrid &>(janela->Modulo()).nClientDataSet,
                         "Empreendimento;Construtora;Logradouro;Comodos;InfraEstru"),
                  "9 - Condomínio Ipê|7 - Construtora Sul|Rua XV de Novembro - NRO 10 - Centro - Blumenau\\SC|"
                  "2 Quarto(s), 1 Suíte(s), 1 Garagem(ns)|=== Empreendimento ===\r\n2 Piscina");
        const auto fotos = janela->findChildren<QLabel *>("miniatura");
        // Seven of the property and one of its development, which sits in a box of its own.
        ASSERT_EQ(fotos.size(), 8);
        EXPECT_NE(fotos[6]->parent(), fotos[7]->parent());
        // At a width of 500 three thumbnails fit in a row: the third starts at 332, one more step
        // of 164 would begin at 496, and the seventh opens the third row.
        fotos[0]->parentWidget()->resize(500, 100);
        EXPECT_EQ(fotos[2]->pos(), QPoint(332, 0));
        EXPECT_EQ(fotos[6]->pos(), QPoint(4, 330));

        int64_t ampliada = 0;
        pessoa->NaJanela = [&](TnDM &foto) { ampliada = dynamic_cast<TnDMPowerParam &>(foto).Param("pIdFoto").AsInteger(); };
        Tecla(Qt::Key_Right);
        Tecla(Qt::Key_Return, Qt::ControlModifier);
        EXPECT_EQ(ampliada, 10002);
        Tecla(Qt::Key_A, Qt::ControlModifier);
        // The appointment takes the street up to the first "-", without number or district.
        EXPECT_TRUE(agenda.Ultimo().endsWith("Novo|Rua XV de Novembro|CODIGOESCRIT=1|CODIGOIMOVEL=1"));
        bool fechou = false;
        janela->AoFechar = [&] { fechou = true; };
        Tecla(Qt::Key_Escape);
        EXPECT_TRUE(fechou);
    });
    Sql({"insert into LOCALCHAVE values (1, 1, 1, 1, 'Quadro')", "insert into IMOVELCHAVE values (1, 1, 4, null, 1, null)"});
    ver([](const QString &chaves) { EXPECT_EQ(chaves, "4"); });
    // The one key is out now, so it is registered but not to be had.
    Executar("insert into IMOVELCHAVEMOVIMENTO values (1, 1, 4, 1, 1, current_date, 0, null, null, null)");
    ver([](const QString &chaves) { EXPECT_EQ(chaves, "Indisponível"); });
}

TEST_F(Pesquisa, TheCityHallsRegisterIsReadAtEachOpening)
{
    auto &consulta = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnMobDCPesquisaImoveisArquivo"));
    const auto recusa = [&] {
        EXPECT_THROW(consulta.nClientDataSetOpen(), EAbort);
        return pessoa->Perguntas.back();
    };
    EXPECT_TRUE(recusa().startsWith("Esta consulta não está disponível"));
    // The one municipality whose layout is known, still without a register.
    CriarEndereco(3, 4476);
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO) values (1, 1, 3)");
    EXPECT_TRUE(recusa().startsWith("Não constam dados"));
    // Both "\r\n" and a lone "\r" end a line. Field 1 loses "NULL" in either case, field 2 just
    // the lower-case "null", so Ana keeps a NULL there. "Apto 3" and "Bloco B" are joined by "/",
    // "Casa" stands alone, and the line of 79 has its other fields empty.
    Executar(
        "update MUNICIPIO set FOTOGRANDE = ?",
        {"0;1;2;3;4;5;Título\r\n77;NULL;NULL;u;a;t;Ana;Rua A;5;uso;;tipo;Apto 3;Centro;;;Bloco B;z;;f\n78;9;null;;;;Bia;;;;;;Casa\r79\r\n"});
    Mostrar(consulta);
    EXPECT_EQ(Linhas(consulta.nClientDataSet, {}),
              "Ana||NULL|Rua A|5|Centro|Apto 3/Bloco B|uso|tipo|77|u|a|t|z|f; Bia|9|||||Casa|||78|||||; |||||||||79|||||");
    TnRelatoriosMostrados impressos;
    Tecla(Qt::Key_F6);
    EXPECT_EQ(impressos.Linhas().size(), 3);
    janela.reset();
    // A register with nothing but its title line opens empty instead of being refused.
    Executar("update MUNICIPIO set FOTOGRANDE = 'só os títulos'");
    Mostrar(consulta);
    EXPECT_TRUE(consulta.nClientDataSet.IsEmpty());
}
