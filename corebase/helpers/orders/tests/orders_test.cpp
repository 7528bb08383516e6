/*
 * Runs the service-order functions against a test database and checks the rows, messages and forms
 * they leave behind. The fixture creates three users and three resellers, makes Ana of reseller 7
 * the active user, and offers short builders for orders, items, sub-items, visits and call-backs.
 * Tests change the active user or reseller in the global state to see the same rows through other
 * eyes. TnRespostas answers the questions in the order given and records what was asked, so the
 * sequence of calls in a test matters. Desk classes are registered by the tests that open them.
 */
#include "nBancoDeTeste.h"
#include "nCatOrdemServico.h"
#include "nCripto.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nEmail.h"
#include "nUtilDB.h"

using namespace nCatSfuncoes_U;

namespace {

// The first three are users, the last two resellers; together with RevendaCentral, 3, they are all
// the fixture creates.
constexpr int Ana = 1, Beto = 2, Caio = 3, Nossa = 7, Outra = 8;

// A reading whose text can be predicted, "texto 5" for visit 5, and which fails for visit 13 to
// show what a failed run leaves open.
struct LeituraDeTeste : TnDMPowerParam {
    void Executar() override
    {
        if (Param("pNumeroVisita").AsInteger() == 13)
            throw Exception("ilegível");
        Param("pTextoMsg") = "texto " + Param("pNumeroVisita").AsString();
    }
};

struct ServiceOrders : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // Remembered commands are dropped before a table is altered, here and in the test of
        // failed writes.
        nDMConexao.EsquecerComandos();
        Executar("alter table USUARIO add CODIGOREVENDA integer");
        // Ana belongs to 7 and Beto to the central unit; Caio has no reseller, as a customer's
        // user.
        for (const auto &[codigo, revenda] : {std::pair<int, Variant>{Ana, Nossa}, {Beto, RevendaCentral}, {Caio, {}}})
            InsertRegistro("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, CODIGOREVENDA",
                           {codigo, QString("u%1").arg(codigo), "Nome", "x", revenda});
        for (const int revenda : {int(RevendaCentral), Nossa, Outra})
            InsertRegistro("PERREVENDA", "CODIGOREVENDA", {revenda});
        nDMConexao.CodigoUsuario = Ana;
        // Must follow the choice of the user, from whom the active reseller is taken.
        SetRevendaUsuarioAtivo();
    }
    void TearDown() override
    {
        // Modules go before the classes they were made from, and the classes before the next test
        // registers its own under the same names.
        DestruirTodosDM();
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        nDMConexao.CodigoUsuario = 0;
        BancoDeTeste::TearDown();
    }
    template <class T> static void Registrar(const QString &classe, const char *toml)
    {
        nRegisterClass({classe, TnDeclaracao::Ler(classe, toml), FabricarDM<T>});
    }
    static TDateTime Dia(int dias) { return PegarDataServidor(true) + dias; }
    // By default the limit is 30 days ahead, beyond the "to fall due" period, and the user is
    // Caio, so Ana's counters move only when a test asks for it. The registration nine days back
    // can be told from today when it becomes the start.
    static void Ordem(int numero, int revenda = Nossa, int usuario = Caio, int dias = 30)
    {
        InsertRegistro("ORDEMSERVICO", "NUMEROOS, CODIGOREVENDAORIGEM, CODIGOUSUARIODESTINO, STATUSOS, DATALIMITE, DATACADASTRO",
                       {numero, revenda, usuario, 0, Dia(dias), Dia(-9)});
    }
    // The item is opened by reseller 8 whatever the arguments, so access through it can only come
    // from the responsible reseller.
    static void Item(int ordem, int item, int revenda = Nossa, int usuario = Caio, int dias = 30)
    {
        InsertRegistro("ORDEMSERVICOITEM",
                       "NUMEROOS, NUMEROOSITEM, CODIGOREVENDAORIGEM, CODIGOREVENDARESPONSAVEL, CODIGOUSUARIODESTINO, STATUS, DATALIMITE",
                       {ordem, item, Outra, revenda, usuario, 0, Dia(dias)});
    }
    // Type 1 marks a pending matter, which raises the question when the item is concluded.
    static void Subitem(int ordem, int item, int subitem, int revenda, int usuario, int tipo = 0)
    {
        InsertRegistro("ORDEMSERVICOSUBITEM", "NUMEROOS, NUMEROOSITEM, NUMEROOSSUBITEM, CODIGOREVENDAORIGEM, CODIGOUSUARIODESTINO, TIPO",
                       {ordem, item, subitem, revenda, usuario, tipo});
    }
    static void Visita(int numero, int revenda = Nossa, int dias = 30)
    {
        InsertRegistro("VISITA", "NUMEROVISITA, CODIGOREVENDAORIGEM, STATUS, DATAVISITA", {numero, revenda, 0, Dia(dias)});
    }
    // Type 1 makes the row a call-back, at noon of the given day; a null date gives one that can't
    // become overdue.
    static void Retorno(int visita, int item, const Variant &data)
    {
        InsertRegistro("VISITAITEM",
                       "NUMEROVISITA, NUMEROVISITAITEM, CODIGOREVENDARESPONSAVEL, TIPOITEM, DATARETORNO, HORARETORNO, DESCRVISITAITEM",
                       {visita, item, Nossa, 1, data, EncodeTime(12, 0, 0), Cripto("Ligar")});
    }
    /// The order's status, then its items'.
    static QString Status(int ordem)
    {
        // Reads like "1:20": the order in execution, its first item concluded, the second pending.
        // The inner order by keeps the digits in item order.
        return Valor("select STATUSOS || ':' || (select list(STATUS, '') from (select STATUS from ORDEMSERVICOITEM where NUMEROOS = :O "
                     "order by NUMEROOSITEM)) from ORDEMSERVICO where NUMEROOS = :O",
                     {ordem})
            .AsString();
    }
    static QString Contados()
    {
        QStringList contados;
        const auto totais = GetTotaisAcessoRapido();
        EXPECT_EQ(totais->RecordCount(), 32);
        // Leaves out the zeros, so an expected text such as "5=1 7=2" also proves that the other
        // 30 counters are empty.
        for (; !totais->Eof(); totais->Next())
            if (totais->Fields(1).AsInteger())
                contados << (*totais)["enumerador"].AsString() + "=" + totais->Fields(1).AsString();
        return contados.join(" ");
    }
    // Gives the message of the exception, or an empty text when the action went through; comparing
    // with a message therefore also proves that it was raised.
    static QString Recusa(const std::function<void()> &acao)
    {
        try {
            acao();
        } catch (const Exception &erro) {
            return erro.Message();
        }
        return {};
    }
};

}

TEST_F(ServiceOrders, ListsAndNames)
{
    // "In execution" is missing, as it is reached by starting work and not by choice.
    EXPECT_EQ(GetStatusLista(false), "Pendente=0\r\nConcluída=2");
    EXPECT_FALSE(GetTipoAtendimentoLista(false).contains("=O"));
    EXPECT_TRUE(GetTipoAtendimentoLista(true).contains("Ordem de Serviço=O"));
    // Four names joined, of which only two exist: status 3, for one, is outside 0 to 2 and adds
    // nothing.
    EXPECT_EQ(GetDescricaoStatusAtendimento("T") + GetDescricaoStatus(3) + GetNomeSetorJqx(1) + GetNomeSetorJqx(9), "TransferidoFalha");
    EXPECT_EQ(GetDiaSemana(EncodeDate(2024, 3, 3)), "Domingo");
    // The table doesn't exist, so the call succeeds only if the code 0 is answered without a
    // query.
    EXPECT_EQ(GetValorCampo("X", 0, "NAOEXISTE", "Y"), "");
    EXPECT_EQ(GetUsuarioLista(Nossa) + "|" + GetUsuarioLista(Outra) + "|" + GetNomeUsuario(Beto), "1||u2");
}

TEST_F(ServiceOrders, AResellerSeesWhatItOpenedOrAnswersFor)
{
    Ordem(1, Outra);
    Item(1, 1, Outra);
    Item(1, 2, Outra);
    EXPECT_FALSE(UsuarioPodeAcessarOSItem(1, 0));
    // Reseller 7 gets in through this sub-item alone: it opens the order and item 2, but not item
    // 1.
    Subitem(1, 2, 1, Nossa, Ana);
    EXPECT_TRUE(UsuarioPodeAcessarOSItem(1, 0) && UsuarioPodeAcessarOSItem(1, 2));
    EXPECT_FALSE(UsuarioPodeAcessarOSItem(1, 1));
    EXPECT_TRUE(UsuarioEhResponsavelOSItem(Ana, 1, 2));
    Subitem(1, 2, 2, Outra, Beto);
    EXPECT_FALSE(UsuarioEhResponsavelOSItem(Ana, 1, 2)) << "only the latest sub-item counts";
    // For the whole order Ana still counts through the earlier sub-item, although item 2 has
    // passed to Beto.
    EXPECT_TRUE(UsuarioEhResponsavelOSItem(Ana, 1, 0) && UsuarioResponsavelOrdemServico(Ana, 1));
    EXPECT_FALSE(UsuarioResponsavelOSItem(Beto, 1)) << "his sub-item is another reseller's";
    Executar("update ORDEMSERVICO set STATUSOS = 2");
    EXPECT_FALSE(UsuarioResponsavelOrdemServico(Ana, 1));
    EXPECT_EQ(GetRevendaOrigemOSSubitem(1, 2, 1), Nossa);
    EXPECT_EQ(GetRevendaOrigemOSItem(1, 9), 0);
    // A user without a reseller doesn't match 0 either.
    EXPECT_FALSE(UsuarioPertenceRevenda(Caio, 0));
}

TEST_F(ServiceOrders, EachPeriodHasItsCounters)
{
    EXPECT_EQ(Contados(), "");
    Ordem(1, Outra);
    Item(1, 1, Nossa, Ana);
    // Due today and addressed to Ana, but another reseller's: it must stay out of every count in
    // the loop.
    Item(1, 2, Outra, Ana, 0);
    // Days to the limit, the counters expected beside the pending ones, and whether
    // ChecarDataLimite calls it "to fall due". Five days show the difference between the two:
    // counters 11 and 12 include it, ChecarDataLimite doesn't. The item counters are the third and
    // fourth of each period, so 9 + 2 = 11, 17 + 2 = 19 and 25 + 2 = 27.
    const std::tuple<int, const char *, bool> casos[] = {
        {6, "", false}, {5, " 11=1 12=1", false}, {4, " 11=1 12=1", true}, {0, " 19=1 20=1", false}, {-1, " 27=1 28=1", false}};
    for (const auto &[dias, contados, aVencer] : casos) {
        UpDateValorCampo("ORDEMSERVICOITEM", "DATALIMITE", Dia(dias), "NUMEROOSITEM = 1");
        EXPECT_EQ(Contados(), QString("1=1 2=1 3=1 4=1") + contados);
        EXPECT_EQ(ChecarDataLimite(1, 1, true, false, false, false), aVencer) << dias;
    }
    EXPECT_EQ(GetOSConsulta(true, false, false, false, true), 1);
    EXPECT_EQ(GetOSConsulta(false, false, false, true, false), 0);
    EXPECT_EQ(GetOSItemConsulta(false, false, false, true, true), 1);
    // Brings item 2 to the active reseller, so that it counts two items; for Ana it stays at one,
    // because the latest sub-item names Beto.
    Subitem(1, 2, 1, Nossa, Beto);
    EXPECT_EQ(GetOSConsulta(false, false, true, false, false), 1);
    EXPECT_EQ(GetOSItemConsulta(true, false, false, false, false), 2);
    EXPECT_EQ(GetOSItemConsulta(true, false, false, false, true), 1);

    Executar("update ORDEMSERVICOITEM set STATUS = 2");
    UpDateValorCampo("ORDEMSERVICO", "DATALIMITE", Dia(-3), "NUMEROOS = 1");
    Executar("update ORDEMSERVICOITEM set STATUS = 0 where NUMEROOSITEM = 1");
    EXPECT_EQ(GetOSConsulta(false, false, false, true, false), 1) << "as the panel counts it";
    Executar("update ORDEMSERVICOITEM set STATUS = 2");
    Visita(1, Outra, 2);
    Visita(2, Outra, 2);
    Retorno(1, 1, Dia(-1));
    Retorno(1, 2, Dia(1));
    // Without an hour yesterday's call-back lasts until 23:59:59 of that day, which is over in any
    // case.
    Executar("update VISITAITEM set HORARETORNO = null where NUMEROVISITAITEM = 1");
    // Visit 1 counts through its call-backs, visit 2 has none and is left out. Both call-backs are
    // pending (7), tomorrow's is to fall due (15) and yesterday's overdue (31); none is addressed
    // to Ana, so the user's counters stay at zero.
    EXPECT_EQ(Contados(), "5=1 7=2 15=1 31=1") << "call-backs alone don't date a visit";
    EXPECT_EQ(GetVisitaConsulta(false, true, false, false, false), 1);
    EXPECT_EQ(GetRetornoVencidoUsuarioSQL(), GetRetornoConsultaSQL(false, false, false, true, true, 32));
}

TEST_F(ServiceOrders, AUserWorksOnOneItemAtATime)
{
    Ordem(1);
    Item(1, 1);
    EXPECT_EQ(GetOSItemAtivar(1), 1);
    Item(1, 2);
    EXPECT_EQ(GetOSItemAtivar(1), 0);
    // The first start asks nothing; "no" goes to the second and "yes" to the third.
    TnRespostas pessoa{"Não", "Sim"};
    AtivarOrdemServicoItem(1, 1);
    // Not the present time: an order without a start takes its registration date.
    EXPECT_EQ(Valor("select DATAHORAINICIAL from ORDEMSERVICO"), Dia(-9));
    AtivarOrdemServicoItem(1, 2);
    // After the "no" Ana is still on item 1 and item 2 is untouched.
    EXPECT_EQ(Status(1), "1:10");
    AtivarOrdemServicoItem(1, 2);
    // After the "yes" item 1 is stopped and item 2 started, in one call.
    EXPECT_EQ(Status(1), "1:01");
    EXPECT_EQ(pessoa.Perguntas.last(), "Usuário encontra-se ativo na ordem de serviço: 1 Item: 1. Deseja desativar? ");

    nDMConexao.CodigoUsuario = Beto;
    EXPECT_EQ(Recusa([] { AtivarOrdemServicoItem(1, 2); }), "Este item já encontra-se em execução!");
    // The open period is Ana's, so Beto's stop does nothing.
    DesativarOrdemServicoItem(1, 2);
    AtivarOrdemServicoItem(1, 1);
    DesativarOrdemServicoItem(1, 1);
    // Beto has started and stopped item 1, yet the order stays in execution because of Ana's work
    // on item 2.
    EXPECT_EQ(Status(1), "1:01");
    nDMConexao.CodigoUsuario = Ana;
    DesativarOrdemServicoItem(1, 2);
    EXPECT_EQ(Status(1), "0:00");
}

TEST_F(ServiceOrders, WhatIsConcludedStaysSo)
{
    Ordem(1);
    Item(1, 1);
    Item(1, 2);
    Subitem(1, 1, 1, Nossa, Ana, 1);
    Registrar<TnDMPowerParam>("TnCatDPLeituraOS", "TipoObjeto = 3\n[Fields.pNumeroOS]\n[Fields.pNumeroOSItem]\n[Fields.pNumeroOSSubitem]");
    // "Yes" to seeing the sub-items, "no" to seeing them again, "no" to concluding the whole order
    // at the end.
    TnRespostas pessoa{"Sim", "Não", "Não"};
    AtivarOrdemServicoItem(1, 1);
    EXPECT_TRUE(Recusa([] { ConcluirOrdemServicoItem(1, 0); }).contains("possui itens pendentes"));
    ConcluirOrdemServicoItem(1, 1);
    // The reading is still open, so this gives the same module with the parameter it ran with.
    EXPECT_EQ(CriarDM<TnDMPowerParam>("TnCatDPLeituraOS")->Param("pNumeroOSItem").AsString(), "1");
    // Looking at the sub-items left the item as it was.
    EXPECT_EQ(Status(1), "1:10");
    ConcluirOrdemServicoItem(1, 1);
    EXPECT_EQ(GetIDUsuarioAtivo(), 0);
    EXPECT_EQ(Status(1), "0:20") << "nobody works on the other item";
    EXPECT_TRUE(Recusa([] { AtivarOrdemServicoItem(1, 1); }).startsWith("Item nº. 1 da ordem de serviço nº. 1 já esta concluído"));

    AtivarOrdemServicoItem(1, 2);
    nDMConexao.CodigoUsuario = Beto;
    // Beto has no period of his own here; the item is concluded, while Ana's period on it stays
    // open.
    ConcluirOrdemServicoItem(1, 2);
    EXPECT_EQ(Status(1), "1:22");
    ConcluirOrdemServicoItem(1, 0);
    nDMConexao.CodigoUsuario = Ana;
    // Ana's late stop ends her period and must leave both the item and the order concluded.
    DesativarOrdemServicoItem(1, 2);
    EXPECT_EQ(Status(1), "2:22");
    EXPECT_EQ(GetIDUsuarioAtivo(), 0);
    EXPECT_FALSE(Valor("select DATAHORAFINAL from ORDEMSERVICO").IsNull());
}

TEST_F(ServiceOrders, AFailedWriteLeavesNoHalfOfAnAction)
{
    Ordem(1);
    Item(1, 1);
    nDMConexao.EsquecerComandos();
    // Existing rows satisfy the constraint, so it can be added; starting work then breaks it
    // through STATUS and handing over through RESPONSAVEL.
    Executar("alter table ORDEMSERVICOITEM add constraint TRAVA check (STATUS = 0 and RESPONSAVEL is null)");
    TnRespostas pessoa{"pResumo=Veja\npUsuarioDestino=2"};
    EXPECT_THROW(AtivarOrdemServicoItem(1, 1), EDatabaseError);
    EXPECT_THROW(EnviarOrdemServicoRevenda(1, 1), EDatabaseError);
    // The period is inserted before the status update that fails, so an empty table shows that the
    // insert was undone.
    EXPECT_EQ(PegarQtdRegistro("ORDEMSERVICOATIVA") + PegarQtdRegistro("ORDEMSERVICOSUBITEM"), 0);
}

TEST_F(ServiceOrders, AVisitEndsAfterItsCallBacks)
{
    Visita(1);
    Retorno(1, 1, Dia(-1));
    // Has no date, hence is never overdue, but still keeps the visit from ending.
    Retorno(1, 2, {});
    TnRespostas pessoa;
    EXPECT_TRUE(VisitaTemRetornoVencido(1, 0));
    EXPECT_FALSE(VisitaTemRetornoVencido(1, 2));
    ConcluirRetornoItem(1, 1, "Feito ");
    // Already returned, so this comment must not appear in the text below.
    ConcluirRetornoItem(1, 1, "De novo");
    EXPECT_EQ(DeCripto(Valor("select DESCRVISITAITEM from VISITAITEM where NUMEROVISITAITEM = 1").AsString()),
              "Ligar\r\n\r\nComentário de conclusão do Retorno: \r\nFeito ");
    EXPECT_TRUE(Recusa([] { ConcluirVisita(1); }).contains("possui retornos pendentes"));
    // A blank comment returns the call-back without touching its description.
    ConcluirRetornoItem(1, 2, " ");
    ConcluirVisita(1);
    ConcluirVisita(1);
    // Two conclusions, one message: the second finds nothing to change.
    EXPECT_EQ(pessoa.Perguntas, QStringList("Visita Concluída!"));
    EXPECT_EQ(Valor("select DATAFINAL from VISITA"), Dia(0));
    EXPECT_TRUE(Recusa([] { AtivarVisita(1); }).contains("ja esta concluida"));
    // A concluded visit can be started again only by way of pending.
    DesativarVisita(1);
    AtivarVisita(1);
    EXPECT_EQ(Valor("select STATUS from VISITA"), 1);
}

TEST_F(ServiceOrders, HandOverNamesWhoAnswersNow)
{
    // Who answers, the responsible reseller and the user: "1/3/2" is the central unit, reseller 3,
    // Beto.
    const QString quem = "RESPONSAVEL || '/' || CODIGOREVENDARESPONSAVEL || '/' || CODIGOUSUARIODESTINO";
    Visita(1);
    Ordem(1);
    Item(1, 1);
    // The first hand-over is cancelled; the other two answers go to the visit and the order item.
    TnRespostas pessoa{"Cancelar", "pResumo=Veja\npResponsavel=1\npUsuarioDestino=2", "pResumo= Veja\npUsuarioDestino=2"};
    EnviarVisitaRevenda(1);
    EnviarVisitaRevenda(1);
    // The cancelled call wrote no row, so the new item has number 1; its summary is stored
    // encrypted.
    EXPECT_EQ(PegarValorCampo("VISITAITEM", quem + ", RESUMOVISITAITEM, NUMEROVISITAITEM"), (VariantList{"1/3/2", Cripto("Veja"), 1}));
    EnviarOrdemServicoRevenda(1, 1);
    EXPECT_EQ(PegarValorCampo("ORDEMSERVICOITEM", quem), "1/3/2");
    // Seen from the central unit, the rows just handed to it must be accessible.
    REVENDAUSUARIOATIVO = RevendaCentral;
    EXPECT_TRUE(UsuarioPodeAcessarOSItem(1, 1) && UsuarioPodeAcessarVisitaItem(1, 1));
    REVENDAUSUARIOATIVO = Nossa;
    // The user decides who answers: Ana's reseller gives 2, Beto's central unit 1, and Caio, who
    // has none, counts as the customer with reseller 7 kept.
    for (const auto &[usuario, esperado] : {std::pair{Ana, "2/7/1"}, {Beto, "1/3/2"}, {Caio, "0/7/3"}}) {
        // The same answer twice, once for each of the two hand-overs.
        pessoa.Fila.assign(2, QString("pCodigoUsuario=%1").arg(usuario));
        EnviarOSSubItemUsuario(1, 1, 1);
        EnviarVisitaItemUsuario(1, 1);
        EXPECT_EQ(PegarValorCampo("ORDEMSERVICOSUBITEM", quem), esperado);
        EXPECT_EQ(PegarValorCampo("VISITAITEM", quem), esperado);
        EXPECT_EQ(PegarValorCampo("VISITA", "CODIGOUSUARIODESTINO"), usuario);
    }
    REVENDAUSUARIOATIVO = RevendaCentral;
    // Working as the central unit, the person names the receiving reseller, here 8, and the order
    // item gets a second sub-item.
    pessoa.Fila = {"pResumo=Volta\npCodigoRevenda=8\npUsuarioDestino=1"};
    EnviarOrdemServicoRevenda(1, 1);
    EXPECT_EQ(PegarValorCampo("ORDEMSERVICOSUBITEM", quem, "NUMEROOSSUBITEM = 2"), "2/8/1");
}

TEST_F(ServiceOrders, OneReminderForEachVisitAndUser)
{
    Registrar<LeituraDeTeste>("TnCatDPLeituraVisita",
                              "TipoObjeto = 3\n[Fields.pNumeroVisita]\n[Fields.pNumeroVisitaItem]\n[Fields.pTextoMsg]");
    std::vector<TnEmail> enviados;
    // Collects the messages instead of sending them; the former sender is put back after the call.
    const auto remetente = std::exchange(FEnviarEmail, [&](const TnEmail &email) { enviados.push_back(email); });
    TnClientDataSet linhas;
    linhas.FieldDefs = {{"Revenda", ftInteger}, {"NumeroVisita", ftInteger}, {"NumeroItem", ftInteger},
                        {"Usuario", ftInteger}, {"UsuarioNome", ftString},   {"Email", ftString}};
    linhas.CreateDataSet();
    // Out of order and with a 0 for the visit itself, to show that the message sorts the items and
    // leaves the 0 out: "2;4".
    for (const int item : {4, 0, 2})
        linhas.AppendRecord({Nossa, 5, item, Beto, "Beto", Cripto("beto@example.org")});
    linhas.AppendRecord({Nossa, 5, 0, Ana, "Ana", Cripto("ana@example.org")});
    // Has no e-mail address, so it ends as a notice on the screen and not as a message.
    linhas.AppendRecord({Nossa, 6, 1, Caio, "Caio", {}});
    UpDateValorCampo("USUARIO", "EMAILUSUARIO", Cripto("ana@example.org"), "CODIGOUSUARIO = 1");

    TnRespostas pessoa;
    // Reseller 7 has no mail account yet. The later checks of questions and messages also cover
    // this attempt: it showed and sent nothing.
    EXPECT_TRUE(Recusa([&] { EnviarEmailPendenciaComercial(linhas); }).contains("não possui conta"));
    InsertRegistro("PERCFGENVIOEMAIL", "CODIGOENVIOEMAIL, HOSTSERVER, SENHAORIGEM, EMAILORIGEM, NOMEORIGEM",
                   {1, "mail.example.org:25", Cripto("s"), "loja@example.org", "Loja"});
    Executar("update PERREVENDA set CODIGOENVIOEMAIL = 1 where CODIGOREVENDA = 7");
    EnviarEmailPendenciaComercial(linhas);
    FEnviarEmail = remetente;
    EXPECT_EQ(pessoa.Perguntas, QStringList("Visita: 6 Retorno(s): 1. Usuário Caio não possui endereço de e-mail."));
    ASSERT_EQ(enviados.size(), 2u);
    // Ana's message comes first and has no copy, as she is the active user; Beto's is copied to
    // her.
    EXPECT_EQ(enviados[0].Servidor + enviados[0].Senha + enviados[0].De + enviados[0].Copia, "mail.example.org:25sLoja <loja@example.org>");
    EXPECT_EQ(enviados[1].Copia, "ana@example.org");
    EXPECT_EQ(enviados[1].Texto, "Notificação de visita e/ou retornos pendentes:  Visita: 5 Retorno(s): 2;4\r\n\r\ntexto 5");
}

TEST_F(ServiceOrders, TheDesksScreensOpenByName)
{
    // The class isn't registered yet, and the error must name it.
    EXPECT_TRUE(Recusa([] { LeituraVisita("1", ""); }).contains("TnCatDPLeituraVisita"));
    Registrar<LeituraDeTeste>("TnCatDPLeituraVisita",
                              "TipoObjeto = 3\n[Fields.pNumeroVisita]\n[Fields.pNumeroVisitaItem]\n[Fields.pTextoMsg]");
    EXPECT_EQ(Recusa([] { LeituraVisita("13", ""); }), "ilegível");
    EXPECT_TRUE(DMsAbertos().empty());

    Registrar<TnDMPowerParamGrid>(
        "TnCatDPConsultaAcessoRapidoOS",
        "TipoObjeto = 3\nCaption = 'Acesso Rápido OS'\n[Fields.pTipoConsulta]\n[Fields.pFiltrarUsuario]\n[Fields.pEhConsultaItem]");
    ConsultaAcessoRapidoOS(9, true, false);
    // The visits' class isn't even registered: the open orders window answers, so one module
    // remains and keeps its filter of "-1".
    ConsultaAcessoRapidoVisita(1, false, true);
    ASSERT_EQ(DMsAbertos().size(), 1u);
    EXPECT_EQ(CriarDM<TnDMPowerParam>("TnCatDPConsultaAcessoRapidoOS")->Param("pFiltrarUsuario").AsString(), "-1");
    // Same words in lower case, no match.
    EXPECT_FALSE(FindFormCaption("acesso rápido"));

    // The key fields stand in the order in which the form is positioned, the order first and then
    // the item.
    Registrar<TnDMClientDataSet>("TnCatDMOrdemServicoItem",
                                 "CommandText = 'select t_t.* from ORDEMSERVICOITEM t_t'\nChavePrimaria = 'NUMEROOS;NUMEROOSITEM'");
    Ordem(1);
    Item(1, 1);
    CadastroOrdemServicoItem(1, 1);
    // Inserted while the form's data is already open; it is found only because the dataset is
    // refreshed before the search.
    Item(1, 4);
    CadastroOrdemServicoItem(1, 0);
    EXPECT_EQ(CriarDM<TnDMClientDataSet>("TnCatDMOrdemServicoItem")->Campo("NUMEROOSITEM").AsInteger(), 4);
}
