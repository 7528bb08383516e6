/*
 * Tests the registry of people looking for property, its matching against a property, and the
 * notes, appointments and holders around it. Cadastrar enters an interest through the process that
 * Carregar runs, Achar runs the search from a property and returns codes with points, and Ler and
 * Executar go straight to the database, often playing a colleague at another station. Interests
 * are numbered from 1 in the order they are entered, so the codes in the expectations depend on
 * the order of the Cadastrar calls. Questions are answered from pessoa->Fila, which has to be
 * filled before the action that asks.
 */
#include "nDireitoUsuario.h"
#include "nLinkCampo.h"
#include "nNoProcesso.h"
#include "nUsuarioLimitado.h"
#include "npqUtil.h"
#include "zIriDMInteressadoAnotacao_U.h"
#include "zIriDPCadastroInteressado_U.h"
#include "zIriSFuncoes_U.h"
#include <QTabBar>

using zIriDMCadastroInteressado_U::TnMobDMCadastroInteressado;
using zIriDPCadastroInteressado_U::TnMobDPCadastroInteressado;

namespace {

/// Bia (2) and Caio (3) look for something; Rui (5) and Eva (6) work here. Property 1 has all that can be
/// wished for: municipality 10, district 7, development 5.
class Interessados : public NoProcesso {
protected:
    // The two lists differ in the last item alone; in the search tests ParaAlugar fits the
    // property while it is to let and ParaComprar once it is for sale.
    static constexpr char ParaComprar[] = "2;3;0", ParaAlugar[] = "2;3;1";
    void SetUp() override
    {
        NoProcesso::SetUp();
        CriarPessoa(2, "Bia");
        CriarPessoa(3, "Caio");
        CriarEscritorio(2);
        for (const int municipio : {11, 20})
            CriarMunicipio(municipio);
        CriarEndereco(1, 10);
        CriarImovel(1, 1);
        // Development 5 is entered for every office, so 1_5 and 2_5 are different developments
        // with the same number. The property costs 90000 to buy and 1500 to rent, and has one
        // bedroom and one garage.
        Sql({"insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIOCOMPL, NOMEUSUARIO, SENHAUSUARIO) values (5, 'Rui', 'RUI', 'x')",
             "insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIOCOMPL, NOMEUSUARIO, SENHAUSUARIO) values (6, 'Eva', 'EVA', 'x')",
             "insert into BAIRRO values (7, 'Velha')", "insert into BAIRRO values (8, 'Garcia')", "update ENDERECO set CODIGOBAIRRO = 7",
             "insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) select CODIGOESCRIT, 5 from ESCRITORIO",
             "insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (2, 6)", "insert into TPINFRAESTRU values (1, 0, 'Piscina')",
             "insert into EMPREENDIMENTOINFRAESTRU values (1, 5, 1, 1, null)",
             "update IMOVEL set CODIGOEMPREEND = 5, TIPOCONSTRUCAO = 0, ESTADODOIMOVEL = 3",
             "insert into IMOVELVALORES (CODIGOESCRIT, CODIGOIMOVEL, VLRVENDA, VLRLOCACAO) values (1, 1, 90000, 1500)",
             "insert into IMOVELAREA values (1, 1, null, 100, 300, 90)", "insert into COMODOS values (1, 3, 'Quarto')",
             "insert into COMODOS values (2, 2, 'Garagem')", "insert into IMOVELCOMODOS select 1, 1, CODIGOCOMODOS, 1, null from COMODOS"});
    }
    void TearDown() override
    {
        DireitoUsuario().Atualizar();
        NoProcesso::TearDown();
    }

    // Runs the process with the given filters and hands out the registry inside it; without
    // arguments neither the person nor the interest is restricted.
    static TnMobDMCadastroInteressado &Carregar(const Variant &pessoa = {}, const Variant &interesse = {})
    {
        return *Rodar<TnMobDPCadastroInteressado>("TnMobDPCadastroInteressado",
                                                  {{"pCodigoPessoaFIN", pessoa}, {"pCodigoInteressado", interesse}})
                    .FDMCadastro;
    }
    static void Cadastrar(int pessoa, TnValores desejos = {}, const char *negociacao = ParaAlugar)
    {
        desejos.insert(desejos.begin(), {{"CodigoPessoaFIN", pessoa}, {"TPNegociacaoCH", negociacao}});
        EXPECT_EQ(Lancar(Carregar().nClientDataSet, desejos), "");
    }
    /// A user of a group that lacks the full right on interested parties.
    static void Entrar(int usuario) { EntrarSemDireitos({"DireitoInteressado"}, usuario); }
    // Runs the approximate search for Sim and the strict one for Não. The result is read in
    // NaJanela, while the search window is open; closing the window there lets
    // PesquisarInteressado return, and achados is filled by then.
    QString Achar(const char *aproximada)
    {
        QString achados;
        pessoa->Fila = {aproximada};
        pessoa->NaJanela = [&](TnDM &modulo) {
            Mostrar(modulo);
            achados = Linhas(dynamic_cast<TnDMPowerParamGrid &>(modulo).nClientDataSet, "CodigoInteressado;Pontos");
            janela.reset();
        };
        zIriSFuncoes_U::PesquisarInteressado(1, 1);
        return achados;
    }
};

}

TEST_F(Interessados, AnInterestComesBackWithItsWholeLists)
{
    QStringList bairros;
    // Thirty codes such as 10_1001 make a list of 239 characters, which must come back uncut.
    for (int bairro = 1001; bairro <= 1030; ++bairro) {
        Executar("insert into BAIRRO values (?, 'Longe')", {bairro});
        bairros << QString("10_%1").arg(bairro);
    }
    // The range 10..11 is stored as two municipalities, and 99, which does not exist, is dropped
    // without an error.
    Cadastrar(2,
              {{"CodigoMunicipio", "10..11;99"}, {"CodigoBairro", bairros.join(';')}, {"CodigoEmpreend", "1_5;2_6"}, {"ValorAte", 2000}});
    Cadastrar(3, {{"CodigoTpImovel", "1"}, {"CodigoTPInfraEst", "1"}});
    EXPECT_EQ(Ler("select CODIGOPESSOAFIN from PESSOAGRUPO where TIPOGRUPOPESSOA = 3"), "2; 3");

    TnMobDMCadastroInteressado &cadastro = Carregar(2);
    TnClientDataSet &interesses = cadastro.nClientDataSet;
    EXPECT_EQ(Linhas(interesses, "TPNegociacaoCH;CodigoMunicipio;CodigoEmpreend;CodigoTpImovel;ValorAte"), "2;3;1|10;11|1_5;2_6||2000");
    // With false, Lancar changes the current row instead of adding one. The municipality is
    // replaced while the thirty districts of municipality 10 stay.
    EXPECT_EQ(Lancar(interesses, {{"CodigoMunicipio", "20"}}, false), "");
    EXPECT_EQ(Linhas(Carregar({}, 1).nClientDataSet, "CodigoMunicipio;CodigoBairro"), "20|" + bairros.join(';'));

    // The unknown district 999 makes the whole save fail, so neither the new value of 5 nor a
    // change to the districts may be left behind.
    EXPECT_TRUE(Lancar(interesses, {{"ValorAte", 5}, {"CodigoBairro", "10_999"}}, false)
                    .startsWith("Não foi possível salvar os dados do interessado.\r\n\r\n"));
    EXPECT_EQ(Ler("select VALORATE, (select count(*) from INTERESSADOBAIRRO) from INTERESSADO where CODIGOINTERESSADO = 1"), "2000|30");
    EXPECT_EQ(Lancar(interesses, {{"QuartosAte", 2}, {"QuartosDe", 3}}, false), "Valor Inválido");
    // The person of an existing interest cannot be changed: the attempt gives no message, and the
    // row still says 2.
    EXPECT_EQ(Lancar(interesses, {{"CodigoPessoaFIN", 3}}, false) + Linhas(interesses, "CodigoPessoaFIN"), "2");
    EXPECT_EQ(Recusa([] { Carregar(2, 2); }), "pCodigoInteressado Interesse 2 não cadastrado para esta pessoa 2");

    // Adds interest 2 to the rows already loaded for Bia, although it belongs to Caio.
    EXPECT_TRUE(cadastro.BuscarRegistro({2}));
    EXPECT_EQ(Linhas(interesses, "CodigoTpImovel;CodigoTPInfraEst"), "|; 1|1");
    Executar("delete from INTERESSADO where CODIGOINTERESSADO = 2");
    cadastro.miAtualizarClick();
    EXPECT_EQ(Linhas(interesses, "CodigoInteressado"), "1");
    interesses.DisableControls();
    interesses.Delete();
    interesses.EnableControls();
    Carregar().nClientDataSet.Delete();
    EXPECT_EQ(Ler("select count(*) from INTERESSADO"), "0");
}

TEST_F(Interessados, ArePrintedWithTheirNames)
{
    Executar("update MUNICIPIO set NOMEMUNIC = 'Ilhota' where CODIGOMUNICIPIO = 20");
    Cadastrar(2, {{"CodigoMunicipio", "10;20"}, {"CodigoBairro", "10_7;10_8"}});
    Cadastrar(3);
    Carregar();
    const TnRelatorio lista = RelatorioDoModulo(ExigirDM("TnMobDPCadastroInteressado"));
    ASSERT_EQ(lista.Tabelas.size(), 1u);
    ASSERT_EQ(lista.Tabelas[0].Linhas.size(), 2u);
    EXPECT_EQ(lista.Tabelas[0].Linhas[0].mid(0, 8).join('|').toStdString(),
              "1|2|Bia|Locação|10;20|Blumenau - SC; Ilhota - SC|10_7;10_8|Velha - Blumenau - SC; Garcia - Blumenau - SC");
    EXPECT_EQ(lista.Tabelas[0].Linhas[1].value(2).toStdString(), "Caio");

    // As the list is being typed.
    TnClientDataSet &interesses = Carregar(2).nClientDataSet;
    interesses.Edit();
    // A half-typed list must not raise an error: an unknown pair, a code without a district and a
    // malformed item give no name, while the valid 10_7 next to x still gets its own.
    for (const auto &[digitado, nome] : {std::pair("10_99", ""), {"10", ""}, {"x;10_7", "Velha - Blumenau - SC"}}) {
        interesses["CodigoBairro"] = digitado;
        EXPECT_EQ(interesses["NOMEBAIRRO"].AsString(), nome) << digitado;
    }
}

TEST_F(Interessados, AColleaguesChangeStays)
{
    const QString recusa = "Não foi possível salvar os dados do interessado.\r\n\r\n";
    Cadastrar(2, {{"CodigoMunicipio", "10"}, {"AreaDe", 90.5}, {"ValorAte", 2000}});
    TnClientDataSet &interesses = Carregar(2).nClientDataSet;
    // Both changes happen after the window has loaded 2000 and municipality 10, which are now out
    // of date.
    Executar("update INTERESSADO set VALORATE = 3000");
    Executar("insert into INTERESSADOMUNICIPIO values (1, 11)");
    // The colleague touched none of these fields, so saving them must neither fail nor write the
    // stale 2000 back.
    EXPECT_EQ(Lancar(interesses, {{"NomeLogradouro", "XV"}, {"AreaDe", 80}, {"CodigoTpImovel", "1"}}, false), "");
    // AreaDe is now 80 in the database, not the 90.5 first loaded; the second save passes only if
    // the comparison starts from the last saved values.
    EXPECT_EQ(Lancar(interesses, {{"NomeLogradouro", ""}, {"AreaDe", 70.25}}, false), "") << "and again in the same window";
    EXPECT_EQ(Lancar(interesses, {{"ValorAte", 2500}}, false),
              recusa + "Outra pessoa alterou este interesse (Até: 3000). Cancele e atualize (F5) antes de alterar.");
    // A list counts as one field, so the added municipality 11 conflicts with this replacement.
    EXPECT_EQ(Lancar(interesses, {{"CodigoMunicipio", "20"}}, false),
              recusa + "Outra pessoa alterou este interesse (Município: 10;11). Cancele e atualize (F5) antes de alterar.");
    EXPECT_EQ(Linhas(Carregar(2).nClientDataSet, "CodigoInteressado"), "1");
    EXPECT_EQ(Ler("select VALORATE, AREADE, (select list(CODIGOMUNICIPIO) from INTERESSADOMUNICIPIO) from INTERESSADO"),
              "3000|70.25|10,11");
}

TEST_F(Interessados, ADistrictBelongsToAMunicipality)
{
    // With a single municipality the bare 7 is unambiguous and is stored as 10_7.
    Cadastrar(2, {{"CodigoMunicipio", "10"}, {"CodigoBairro", "7"}});
    TnClientDataSet &interesses = Carregar(2).nClientDataSet;
    EXPECT_EQ(Linhas(interesses, "CodigoBairro"), "10_7");
    // With two municipalities a bare 8 could belong to either, so the save is refused and the
    // stored pair stays.
    EXPECT_TRUE(
        Lancar(interesses, {{"CodigoMunicipio", "10..11"}, {"CodigoBairro", "8"}}, false).contains("O bairro 8 está sem o seu município."));
    EXPECT_EQ(Ler("select CODIGOMUNICIPIO, CODIGOBAIRRO from INTERESSADOBAIRRO"), "10|7");
    TField &bairro = interesses["CodigoBairro"];
    interesses.Edit();
    for (const auto &[digitado, dito] :
         {std::pair{"7", "Velha"}, {"10_7", "Velha - Blumenau - SC"}, {"10_8", "Garcia - Blumenau - SC"}, {"10_99", ""}}) {
        bairro = digitado; // nobody has an address in 8
        EXPECT_EQ(TnLinkCampo(bairro).Texto().toStdString(), dito) << digitado;
    }
    interesses.Cancel();
}

TEST_F(Interessados, ACodeThatAnotherStationTookGivesWayToTheNext)
{
    TnClientDataSet &interesses = Carregar().nClientDataSet;
    interesses.Append();
    interesses["CodigoPessoaFIN"] = 2;
    interesses["TPNegociacaoCH"] = ParaAlugar;
    // Code 1 is taken while the new row is still open, so the post has to move on to 2 instead of
    // failing.
    Executar("insert into INTERESSADO (CODIGOINTERESSADO, CODIGOPESSOAFIN, TIPONEGOCIACAOCH, CODIGOUSUARIO) values (1, 3, '2;3;0', 0)");
    interesses.Post();
    EXPECT_EQ(Linhas(Carregar().nClientDataSet, "CodigoInteressado;CodigoPessoaFIN"), "1|3; 2|2");
}

TEST_F(Interessados, BrokersKeepToTheirOwn)
{
    // Interest 1 is Rui's and interest 2 Eva's; the checks below run as Eva, who should reach just
    // her own by list, code, query or search.
    Entrar(5);
    Cadastrar(2, {{"CodigoMunicipio", "10"}});
    Entrar(6);
    Cadastrar(3, {{"CodigoMunicipio", "10"}});
    const QString alheio = "Interessado cadastrado para o usuário: Rui. Contate o administrador do sistema!";
    EXPECT_EQ(Linhas(Carregar().nClientDataSet, "CodigoInteressado"), "2");
    EXPECT_EQ(Lancar(Carregar().nClientDataSet, {{"CodigoPessoaFIN", 2}, {"TPNegociacaoCH", ParaAlugar}}), alheio);
    EXPECT_EQ(Recusa([] { Carregar({}, 1); }), "CodigoPessoaFIN " + alheio);
    EXPECT_EQ(Linhas(Abrir("TnMobDCInteressado").nClientDataSet, "CODIGOINTERESSADO"), "2");
    EXPECT_EQ(Achar("Sim"), "2|999");

    TnClientDataSet &interesses = Carregar().nClientDataSet;
    interesses.Append();
    interesses["CodigoPessoaFIN"] = 3;
    interesses["TPNegociacaoCH"] = ParaAlugar;
    // Caio's interest passes to Rui while Eva's new row is open, so the check has to run at the
    // post and not just when the person is chosen.
    Executar("update INTERESSADO set CODIGOUSUARIO = 5");
    EXPECT_THROW(interesses.Post(), EnField) << "a colleague has the person by now";
}

TEST_F(Interessados, APropertyFindsTheInterestsThatItFits)
{
    const TnValores tudo = {{"CodigoMunicipio", "10"},
                            {"CodigoBairro", "10_7"},
                            {"NomeLogradouro", "rua xv de novembro"},
                            {"CodigoTpImovel", "1"},
                            {"TipoConstrucaoCH", "0;2"},
                            {"TipoEstadoImovelCH", "3"},
                            {"QuartosDe", 1},
                            {"QuartosAte", 2},
                            {"GaragemDe", 1},
                            {"GaragemAte", 1},
                            {"AreaDe", 90},
                            {"AreaAte", 300},
                            {"ValorDe", 1000},
                            {"ValorAte", 90000},
                            {"CodigoTPInfraEst", "1"},
                            {"CodigoEmpreend", "1_5"}};
    Cadastrar(2, {{"CodigoMunicipio", "10"}});
    Cadastrar(3, {{"CodigoMunicipio", "10"}, {"CodigoBairro", "10_7"}, {"QuartosDe", 1}, {"QuartosAte", 3}});
    Cadastrar(3, tudo);
    TnValores deOutroEscritorio = tudo;
    // Relies on CodigoEmpreend being the last entry of tudo.
    deOutroEscritorio.back().second = "2_5";
    Cadastrar(2, deOutroEscritorio);
    Cadastrar(
        2, {{"CodigoBairro", "10_7"}, {"CodigoEmpreend", "2_5"}, {"ValorDe", 1000}}); // a district without its municipality, no upper bound
    Cadastrar(2, tudo);
    Executar("update INTERESSADO set DATACONCLUSAO = current_date where CODIGOINTERESSADO = 6");
    const TnValores barato = {{"CodigoMunicipio", "10"}, {"ValorAte", 2000}, {"QuartosDe", 1}};
    Cadastrar(3, barato);
    Cadastrar(3, barato, ParaComprar);
    // Fewer points mean a better fit and come first: interest 3 with its full list has 985, and 4,
    // which differs by the development of office 2, has 986. Interest 6 is concluded and 8 wants
    // to buy, so both are missing.
    EXPECT_EQ(Achar("Sim"), "3|985; 4|986; 2|997; 7|998; 1|999; 5|999");
    // The strict search drops 4 and 5 for their development in office 2 and gives the rest the
    // same 1000.
    EXPECT_EQ(Achar("Não"), "1|1000; 2|1000; 3|1000; 7|1000") << "what was left open is no wish, and nobody buys what is to let";
    // Once the property is for sale the tenants' interests fall away, and interest 8 is the one
    // left to be judged by price: 90000 is too much, 1900 fits.
    Executar("update IMOVEL set NEGOCIACAO = 0");
    EXPECT_EQ(Achar("Não"), "") << "it costs more than 2000";
    Executar("update IMOVELVALORES set VLRVENDA = 1900");
    EXPECT_EQ(Achar("Não"), "8|1000");
    Executar("update IMOVEL set NEGOCIACAO = 1");

    QString aberto;
    Mostrar(Preparar<TnDMPowerParamGrid>("TnMobDPPesquisaInteressado", {{"pCodigoImovel", 1}}));
    pessoa->NaJanela = [&](TnDM &modulo) {
        aberto = Linhas(dynamic_cast<TnMobDPCadastroInteressado &>(modulo).FDMCadastro->nClientDataSet, "CodigoInteressado");
    };
    Teclar("\n");
    EXPECT_EQ(aberto, "3");
}

TEST_F(Interessados, OnlyWhatWasWishedForMustFit)
{
    // An ordinary flat to let, of one bedroom.
    Sql({"update IMOVELVALORES set VLRVENDA = null", "delete from IMOVELAREA", "delete from IMOVELCOMODOS where CODIGOCOMODOS = 2",
         "update IMOVEL set CODIGOEMPREEND = null, TIPOCONSTRUCAO = null"});
    // Each case adds one wish to municipality 10 and says whether the strict search should still
    // find the property. A lacking garage, area or development fails the wish, but an unknown kind
    // of construction does not. A district narrows its own municipality alone: 10_8 rules the
    // property out, while 11_8 leaves it in.
    const std::tuple<const char *, Variant, bool> casos[] = {{"CodigoMunicipio", "11", false},
                                                             {"CodigoMunicipio", "10..11", true},
                                                             {"ValorAte", 2000, true},
                                                             {"ValorAte", 1400, false},
                                                             {"ValorDe", 1600, false},
                                                             {"QuartosDe", 1, true},
                                                             {"QuartosDe", 2, false},
                                                             {"GaragemDe", 1, false},
                                                             {"AreaAte", 100, false},
                                                             {"CodigoBairro", "10_7", true},
                                                             {"CodigoBairro", "10_8", false},
                                                             {"CodigoBairro", "11_8", true},
                                                             {"NomeLogradouro", "XV de nov", true},
                                                             {"NomeLogradouro", "Flores;XV", true},
                                                             {"NomeLogradouro", "Flores", false},
                                                             {"CodigoTpImovel", "1", true},
                                                             {"CodigoEmpreend", "1_5", false},
                                                             {"TipoConstrucaoCH", "0", true}};
    QStringList esperados;
    int interesse = 0;
    for (const auto &[campo, valor, serve] : casos) {
        // The wish comes after the default, so the first two cases replace municipality 10 rather
        // than add to it.
        Cadastrar(2, {{"CodigoMunicipio", "10"}, {campo, valor}});
        ++interesse;
        if (serve)
            esperados << QString("%1|1000").arg(interesse);
    }
    EXPECT_EQ(Achar("Não"), esperados.join("; "));
    Executar("delete from INTERESSADOMUNICIPIO");
    // A lower limit alone finds the property but earns nothing: interest 6 has 1000 against 999
    // for the upper limit of interest 3.
    EXPECT_EQ(Achar("Sim"), "3|999; 13|999; 14|999; 16|999; 6|1000") << "the kind of construction is unknown";
}

TEST_F(Interessados, WishesBecomeASearch)
{
    // The districts bring their municipalities along: 20 with 10_7 and 11_8 becomes 10;11;20, and
    // the districts lose their prefix.
    Cadastrar(2, {{"CodigoMunicipio", "20"}, {"CodigoBairro", "10_7;11_8"}, {"QuartosDe", 1}});
    QString pedido;
    pessoa->Fila = {"Sim"};
    pessoa->NaJanela = [&](TnDM &modulo) {
        auto &pesquisa = dynamic_cast<TnDMPowerParamTab &>(modulo);
        for (const char *nome :
             {"pCodigoMunicipio", "pCodigoBairro", "pCodigoEscrit", "pMostraLocados", "pPesquisaAproximada", "pCodigoPessoaFin"})
            pedido += pesquisa.Param(nome).AsString() + '|';
        Mostrar(pesquisa);
        EXPECT_EQ(Clicar(pesquisa, "Dados Imóvel"), "") << "it opens on its cards";
        EXPECT_EQ(Linhas(pesquisa.nClientDataSet, "CodigoImovel"), "1");
        janela.reset();
    };
    Carregar().SugerirImoveisClick();
    EXPECT_EQ(pedido, "10;11;20|7;8||0|1|2|");
}

TEST_F(Interessados, AnInterestIsKeyedAndConcluded)
{
    auto &processo = Preparar<TnMobDPCadastroInteressado>("TnMobDPCadastroInteressado", {});
    Mostrar(processo);
    Tecla(Qt::Key_F9);
    QStringList teclas;
    // The letter after the first & is the page's key; a caption without one gives an empty string,
    // which the first check rejects.
    for (const QTabBar *paginas : janela->findChildren<QTabBar *>())
        for (int i = 0; i < paginas->count(); ++i)
            teclas << paginas->tabText(i).section(u'&', 1, 1).left(1).toUpper();
    EXPECT_FALSE(teclas.contains("")) << teclas.join(u' ').toStdString();
    EXPECT_EQ(teclas.removeDuplicates(), 0) << "each page has a key of its own";
    Teclar("2\nL\n10\n");
    pessoa->Fila = {"Velha"};
    Tecla(Qt::Key_F4);
    // Refuses to close, and must leave the typed row intact for the Ctrl+S that follows.
    pessoa->Fila = {"Cancelar"};
    EXPECT_FALSE(janela->PodeFechar()) << "what is typed in the registry isn't lost unasked";
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Ler("select CODIGOMUNICIPIO, CODIGOBAIRRO from INTERESSADOBAIRRO"), "10|7");

    TnMobDMCadastroInteressado &cadastro = *processo.FDMCadastro;
    // The click takes the impossible 31 February and the shortcut the valid date, so the order of
    // the two matters.
    pessoa->Fila = {"31/02/2024", "05/03/2024"};
    EXPECT_EQ(Clicar(cadastro, "Concluir Interesse"), "Data inválida!");
    Tecla(Qt::Key_C, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(cadastro.Form()->Nota("CodigoInteressado").Texto, "Concluído em 05/03/2024");
    EXPECT_EQ(Clicar(cadastro, "Concluir Interesse"), "Interesse já concluido!");
}

TEST_F(Interessados, ANoteHasItsAppointment)
{
    Cadastrar(2);
    TnMobDMCadastroInteressado &cadastro = Carregar();
    cadastro.CriarForm();
    auto &notas = dynamic_cast<zIriDMInteressadoAnotacao_U::TnMobDMInteressadoAnotacao &>(Aba(cadastro, "TnMobDMInteressadoAnotacao"));
    EXPECT_EQ(Incluir(notas, {{"CODIGOIMOVEL", 1}, {"OBSERVACAO", "Quer ver"}}), "");
    // The note fills in its number, today's date, the office and the property's rent of 1500 by
    // itself.
    EXPECT_EQ(Ler("select SEQ, DATA - current_date, CODIGOESCRIT, VLRPROPOSTACOMPRALOC from INTERESSADOANOTACAO"), "1|0|1|1500");

    TnAgendaDeTeste &agenda = InstalarAgenda();
    EXPECT_EQ(Recusa([&] { notas.ConcluirClick(); }), "Não foi possível concluir o compromisso!");
    FixarRelogio(Dia(10));
    notas.CompromissoClick();
    FixarRelogio({});
    EXPECT_EQ(agenda.Ultimo(), "Interessado Bia||CODIGOESCRIT=1|CODIGOIMOVEL=1|CODIGOPESSOAFIN=2|TIPOGRUPOPESSOA=3");
    EXPECT_EQ(Ler("select CODIGOUSUARIOORIG, SEQAGENDA from INTERESSADOANOTACAO"), "0|41");
    // AGENDAUSUARIO has no row 41 yet, so the note treats its appointment as gone and makes
    // another.
    notas.CompromissoClick();
    EXPECT_EQ(agenda.Compromissos.size(), 2) << "the first one was deleted in the agenda";
    Executar(
        "insert into AGENDAUSUARIO (CODIGOUSUARIOORIG, SEQAGENDA, DATAHORAINICIO, INDICERECORRENCIATAREFA) values (0, 41, '2024-03-11', 0)");
    // Row 41 is dated the 11th and the appointment was made for the 10th, so the numbers agree but
    // it must not be opened.
    notas.CompromissoClick();
    EXPECT_EQ(agenda.Aberto, 0) << "the one in sight with that number is another user's";
    Executar("update AGENDAUSUARIO set DATAHORAINICIO = '2024-03-10'");
    // Concluding sets the flag and colour, restarting resets both, and opening the appointment
    // changes neither.
    for (const auto &[item, gravado] : {std::pair{"Concluir", "65535|1"}, {"Reiniciar", "12250516|0"}, {"Compromisso", "12250516|0"}}) {
        pessoa->Fila = {item};
        EXPECT_EQ(Clicar(notas, "Compromisso Agenda"), "");
        EXPECT_EQ(Ler("select LABELCOR, CONCLUIDA from AGENDAUSUARIO"), gravado);
    }
    EXPECT_EQ(agenda.Aberto, 41);
    // The agenda shows March with a day on either side, with the 10th selected.
    EXPECT_EQ(std::tie(agenda.Dia, agenda.De, agenda.Ate), std::tuple(Dia(10), EncodeDate(2024, 2, 29), EncodeDate(2024, 4, 1)));
}

TEST_F(Interessados, APersonIsHandedToAnotherHolder)
{
    Cadastrar(2);
    TnDMClientDataSet &titulares = Abrir("TnMobDMInteressadoTitular");
    // The cases build on each other: Caio has no interest and is not in the group, while Bia goes
    // to user 0, to Rui, is refused to Rui again, and returns to 0.
    for (const auto &[quem, usuario, recusa] : {std::tuple{3, 5, "Caio não está incluída no grupo de interessado(a)"},
                                                {2, 0, ""},
                                                {2, 5, ""},
                                                {2, 5, "Bia já esta com usuário titular Rui"},
                                                {2, 0, ""}})
        EXPECT_EQ(Incluir(titulares, {{"CODIGOPESSOAFIN", quem}, {"CODIGOUSUARIONOVO", usuario}}), recusa);
    EXPECT_FALSE(titulares.EdEnabledField("CODIGOUSUARIONOVO"));
    EXPECT_EQ(Ler("select distinct CODIGOUSUARIO from INTERESSADO"), "0") << "the interests go with the person";
    Cadastrar(2);
    // Interest 1 is concluded under Rui, so handing Bia to Eva moves the open interest 2 and
    // leaves 1 alone.
    Executar("update INTERESSADO set DATACONCLUSAO = current_date, CODIGOUSUARIO = 5 where CODIGOINTERESSADO = 1");
    EXPECT_EQ(Incluir(titulares, {{"CODIGOPESSOAFIN", 2}, {"CODIGOUSUARIONOVO", 6}}), "");
    EXPECT_EQ(Ler("select CODIGOUSUARIO from INTERESSADO order by CODIGOINTERESSADO"), "5; 6");

    // Somebody else enters an interest for the same person.
    Executar("update INTERESSADO set CODIGOUSUARIO = 5 where CODIGOINTERESSADO = 2");
    // Eva already holds Bia, but as interest 2 has strayed to Rui the first transfer is accepted
    // to bring it back; with nothing left to move the second is refused.
    for (const char *recusa : {"", "Bia já esta com usuário titular Eva"})
        EXPECT_EQ(Incluir(titulares, {{"CODIGOPESSOAFIN", 2}, {"CODIGOUSUARIONOVO", 6}}), recusa);
    EXPECT_EQ(Ler("select CODIGOUSUARIO from INTERESSADO order by CODIGOINTERESSADO"), "5; 6");
    Entrar(6);
    EXPECT_EQ(Lancar(Carregar().nClientDataSet, {{"CodigoPessoaFIN", 2}, {"TPNegociacaoCH", ParaAlugar}}), "")
        << "although an old one was another user's";
    EXPECT_EQ(Ler("select CODIGOPESSOAFIN from PESSOAFINANCEIRO t_t where " + TnLinkCampo(titulares.Campo("CODIGOPESSOAFIN")).Restricao()),
              "2");
}
