// The entry registry: what it puts on its form, the registries that it opens, and its content for the web.
#include "nCtbDMLctoCtbAnexos_U.h"
#include "nConfirma.h"
#include "nCtbDMLctoCtb_U.h"
#include "nCtbRepositorioSaldoCtb_U.h"
#include "nCtbRotinas.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilCtb_U.h"
#include "nUtilOpcaoMoedaFuncional_U.h"
#include <QJsonArray>
#include <QScopeGuard>

using namespace nCtbDMLctoCtbAnexos_U;
using namespace nCtbDMRateio_U;
using namespace nCtbRepositorioSaldoCtb_U;
using namespace nCtbRotinas;
using namespace nDMValorSaldoDebCred_U;
using nUtilCtb_U::ControleCTB;

namespace nCtbDMLctoCtb_U {

namespace {

// The bytes run blue, green, red: 0x0000C0 is red and 0xC00000 is blue.
enum TnCor { Preto = 0, Vermelho = 0x0000C0, Azul = 0xC00000, Cinza = 0x606060 };
// The same text is the right asked for and the key in the web configuration, so a new name would
// change both.
constexpr auto DadosFixos = "DireitoAlteraDadoFixoLancamentoProg";

std::vector<TnAction *> LancamentosAutomaticos()
{
    std::vector<TnAction *> acoes;
    // Actions are recognised by the text of their menu path. If that menu's caption changes here
    // or there alone, the list is empty and actLctoAuto disappears. The pointers belong to the
    // menu and must not be deleted.
    for (const auto &acao : MenuActions().Itens())
        if (acao->CriarMenu && acao->Caminho().contains("Lançamentos Automáticos"))
            acoes.push_back(acao.get());
    return acoes;
}

QJsonArray Serializar(const TnClientDataSet &dados)
{
    QJsonArray linhas;
    dados.EmTodas([&] {
        QJsonObject linha;
        // Values go out as text, numbers and dates included, so the receiver gets them as the
        // fields write them.
        for (int i = 0; i < dados.FieldCount(); ++i)
            linha[dados.Fields(i).FieldName] = dados.Fields(i).Text();
        linhas.append(linha);
    });
    return linhas;
}

}

void TnCtbDMLctoCtb::AntesConfigurar(TnFormulario &form)
{
    TnCtbDMMovimento::AntesConfigurar(form);
    LimparChaveConfig();
    form.Fixos = {"CHAVELCTOCTB", "TRANSCTB"};
    form.AlinharFrame("TRANSCTB", "CHAVELCTOCTB");
    form.AlinharFrame("CONTACTBCRED", "CONTACTBDEB");
    EdTabStopField("TRANSCTB", false);
}

void TnCtbDMLctoCtb::DepoisConfigurar(TnFormulario &form)
{
    TnCtbDMMovimento::DepoisConfigurar(form);
    // An import gets no buttons, no closing question and no lists.
    if (Importacao())
        return;
    PodeLancarGerencial = PodeLancarAtividade = true;
    // OferecerConferencia reads this when the form closes, so it must start false for each form;
    // otherwise entries of an earlier one would bring up the question.
    inseriu = false;
    form.OnCloseQuery = [this] { OferecerConferencia(); };
    // The buttons have to exist first, since ConfigurarBotoes finds them by name.
    CriarBotoes(form);
    ConfigurarBotoes();
    CheckDifSaldo();
    CheckEditLock();
}

// With the lock on, PodeAlterarEnabled disables the fields of a stored entry until it is put in
// edition.
void TnCtbDMLctoCtb::CheckEditLock() { editLock = nConfig.Ligado("EditLock") && !Individual(); }

void TnCtbDMLctoCtb::DoFormDestroy()
{
    TnCtbDMMovimento::DoFormDestroy();
    ControlarDiferenca = PodeLancarGerencial = PodeLancarAtividade = editLock = false;
    // The callbacks belong to the window that is going away. Emptying them stops ConfigurarCampo
    // and MostrarDiferenca from calling into it afterwards.
    Janela = {};
}

void TnCtbDMLctoCtb::Refresh()
{
    TnCtbDMMovimento::Refresh();
    // A refresh can come without a form or with the dataset closed, and the buttons and lists
    // below need both.
    if (!PodeConfigurarVisual() || !nClientDataSet.Active())
        return;
    ConfigurarBotoes();
    CheckDifSaldo();
}

// ---- buttons

void TnCtbDMLctoCtb::CriarBotoes(TnFormulario &form)
{
    using Eu = TnCtbDMLctoCtb;
    // Ctrl+F9, Ctrl+F10, Ctrl+N and Ctrl+X are taken already, by other buttons or by the text boxes: these get Shift too.
    static constexpr struct {
        const char *Nome, *Caption, *Hint, *Tecla;
        // Actions are kept as member pointers, so the table can be constant and shared; the object
        // is supplied when the buttons are made.
        void (Eu::*Acao)();
    } botoes[] = {
        {"actLctoAuto", "Lancamentos Automáticos", "Lancamentos Automáticos", "F9", &Eu::actLctoAuto},
        {"actCriarTransacao", "Criar Transação", "Criar Transação", "Ctrl+F9", &Eu::actCriarTransacao},
        {"actContinuarTransacao", "Continuar Transação", "Continuar Transação", "Ctrl+F10", &Eu::actContinuarTransacao},
        {"actLctoGerDeb", "Gerenciais a débito", "Lançamentos gerenciais a débito", "Ctrl+F7", &Eu::actLctoGerDebExecute},
        {"actLctoGerCred", "Gerenciais a crédito", "Lançamentos gerenciais a crédito", "Ctrl+F8", &Eu::actLctoGerCredExecute},
        {"actLctoAtivDeb", "Atividades - débito", "Atividades - débito", "Ctrl+F11", &Eu::actLctoAtivDebExecute},
        {"actLctoAtivCred", "Atividades - crédito", "Atividades - crédito", "Ctrl+F12", &Eu::actLctoAtivCredExecute},
        {"actParticipante", "Vincular Participantes", "Vincular Participantes", "Ctrl+Shift+F9", &Eu::actParticipanteExecute},
        {"actRegistroQ100", "Registro Q100", "Registro Q100", "Ctrl+Shift+F10", &Eu::actRegistroQ100Execute},
        {"actLctoCtbRelacFiscalSocietario", "Lançamento Fiscal/Societário", "Relacionar Lançamento Fiscal/Societário", "Ctrl+R",
         &Eu::actLctoCtbRelacFiscalSocietario},
        {"actNotaExplicaPeriodo", "Notas Explicativas no Período", "Cadastrar as Notas Explicativas relacionadas ao período",
         "Ctrl+Shift+N", &Eu::actNotaExplicaPeriodo},
        {"actDataLctoExtemp", "Data da Ocorrência", "Data da Ocorrência do Lançamento Extemporâneo", "Ctrl+Shift+X",
         &Eu::actDataLctoExtemp},
    };
    // Name is what ConfigurarBotoes searches for. A name changed in the table but not there leaves
    // the button untouched by the options.
    for (const auto &botao : botoes)
        form.CriarToolButton(botao.Caption, botao.Hint, botao.Tecla, [this, acao = botao.Acao] { (this->*acao)(); }).Name = botao.Nome;
    // The button refers to the callback in Janela instead of copying it, so it runs whatever is
    // set at the time of the click, and does nothing while that is empty.
    const auto daJanela = [](const std::function<void()> &acao) {
        return [&acao] {
            if (acao)
                acao();
        };
    };
    form.CriarToolButton("Últimos Lançamentos", "Exibir os últimos lançamentos", "Ctrl+U", daJanela(Janela.Ultimos)).Name =
        "actUltimosLancamentos";
    form.CriarToolButton("Pesquisar", "Pesquisar...", "Ctrl+F3", daJanela(Janela.Pesquisar)).Name = "actPesquisar";
}

/// What the company or the entry has no use for takes no room.
void TnCtbDMLctoCtb::ConfigurarBotoes()
{
    const auto oferecer = [this](std::initializer_list<const char *> nomes, bool sim) {
        for (const char *nome : nomes)
            if (TnAcaoForm *botao = Form()->FindAction(nome); botao && botao->Visible() != sim) {
                botao->SetEnabled(sim);
                botao->SetVisible(sim);
            }
    };
    const bool local = !EhCloud();
    oferecer({"actLctoAuto"}, !LancamentosAutomaticos().empty());
    oferecer({"actCriarTransacao", "actContinuarTransacao"}, local && UsaTransacao() && !Individual());
    oferecer({"actLctoGerDeb", "actLctoGerCred"}, local && UsaCentroCusto());
    oferecer({"actLctoAtivDeb", "actLctoAtivCred"}, local && UsaAtividades());
    oferecer({"actParticipante"}, local);
    oferecer({"actRegistroQ100"}, local && EhProdutorRural());
    // This one depends on the type of the current entry, which is why the buttons are configured
    // again whenever ConfigurarCampo is called for the whole row.
    oferecer({"actLctoCtbRelacFiscalSocietario"}, local && EhOptanteIFRS() && Lcto.TIPOLANCAMENTO.AsString() == "LF");
    // The class is looked up by name, so the button shows only where the program has that
    // registry.
    oferecer({"actNotaExplicaPeriodo"}, local && ProcurarClasse("TnCtbDMNotaExplicaPeriodo"));
    oferecer({"actDataLctoExtemp"}, local && PodeMostrarCadastroDataExtemp());
    oferecer({"actUltimosLancamentos"}, !EhHttp() && ExibirUltimosLancamentos());
    oferecer({"actPesquisar"}, !EhHttp() && UsaProgramados());
}

// ---- fields

bool TnCtbDMLctoCtb::PodeAlterarEnabled(const TField &campo) const
{
    // The key answers before the lock is considered, because it must stay usable to look for
    // another entry while the rest is locked.
    if (campo.FieldName == "CHAVELCTOCTB") // what is typed there is looked for
        return ChecarPerfCadNaoTrazNada() || (!Inserindo() && !nClientDataSet.IsEmpty());
    // An empty dataset isn't locked, otherwise nobody could begin the first entry.
    const bool travado = editLock && !nClientDataSet.Editando() && !nClientDataSet.IsEmpty();
    return !travado && TnCtbDMMovimento::PodeAlterarEnabled(campo);
}

void TnCtbDMLctoCtb::ConfigurarCampo(TField *campo)
{
    TnCtbDMMovimento::ConfigurarCampo(campo);
    if (!PodeConfigurarVisual() || !nClientDataSet.Active())
        return;
    ConfigurarEdicao();
    // A null field stands for the whole row, as when another entry is shown, and only then can the
    // buttons change.
    if (!campo)
        ConfigurarBotoes();
    // These are the fields on which the title and the balance depend; the others would cause
    // needless reads of balances.
    if (!campo || InStrArray(campo->FieldName, {Debito.Campo, Credito.Campo, "DATALCTOCTB", "CODIGOESTAB", "TIPOLANCAMENTO"}))
        AnotarContas();
    if (Janela.Mostrar)
        Janela.Mostrar();
}

void TnCtbDMLctoCtb::AjustarLabelValorMoedaFuncional()
{
    // The symbol comes from the shared control, which UtilizaMoedaFuncional has just set to this
    // company, establishment and date. Asked in another order, it could answer for an earlier
    // entry.
    if (UtilizaMoedaFuncional())
        Lcto.VALORLCTOMOEDA->DisplayLabel = "Valor " + nUtilOpcaoMoedaFuncional_U::ControleOpcaoMoedaFuncional().CifraOuSimbolo();
}

void TnCtbDMLctoCtb::ConfigurarEdicao()
{
    const bool moeda = UtilizaMoedaFuncional(), transacoes = UsaTransacao();
    AjustarLabelValorMoedaFuncional();
    for (const auto &[campo, usado] : {std::pair("CODIGOORIGLCTOCTB", UsaOrigemLctoCtb()),
                                       {"NUMERODCTO", UsaNumeroDcto()},
                                       {"CODIGOLOTECTB", UsaLote()},
                                       {"CODIGOLCTOPROG", UsaProgramados()},
                                       {"TIPOLANCAMENTO", EhOptanteIFRS() || EhOptanteFCONT()},
                                       {"COTACAOMOEDA", moeda},
                                       {"VALORLCTOMOEDA", moeda},
                                       {"TRANSCTB", transacoes}})
        if (Campo(campo).Visible != usado)
            EdVisibleField(campo, usado);
    // A hidden transaction field must not be required, or the entry could never be stored where
    // transactions aren't used.
    Lcto.TRANSCTB->Required = transacoes;
    EdTabStopField("CHAVELCTOCTB", !nClientDataSet.Editando()); // what is typed there is looked for, and leaves this entry

    // A standard entry disables what it fills in itself. What it leaves open and the entry needs is typed by anybody.
    const bool programado = Lcto.CODIGOLCTOPROG.AsInteger() != 0, preenchido = programado && Inserindo(),
               fixo = programado && !TemDireito(DadosFixos);
    const TnLote doLote = PegarConfigLote();
    // In a lot of one day the date is locked only once it equals that day, so a different one can
    // still be corrected. Without such a lot, a new entry is locked if the selection starts and
    // ends on the same day.
    const bool umDia =
        doLote.UmDia() ? Data() == doLote.Inicio : Inserindo() && DataInicialSelecao() && DataInicialSelecao() == DataFinalSelecao();
    // During an insertion the accounts, amount and date of a standard entry stay open even without
    // the right, because the programme may leave them to be typed. Once it is stored, the same
    // person finds them read-only. The history, complement, lot, type, document and origin are
    // locked for that person from the start.
    for (const auto &[campo, travado] : {std::pair("CONTACTBDEB", fixo && !preenchido),
                                         {"CONTACTBCRED", fixo && !preenchido},
                                         {"VALORLCTOCTB", fixo && !preenchido},
                                         {"DATALCTOCTB", (fixo && !preenchido) || umDia},
                                         {"CODIGOHISTCTB", fixo},
                                         {"COMPLHIST", fixo},
                                         {"CODIGOLOTECTB", fixo},
                                         {"TIPOLANCAMENTO", fixo},
                                         {"NUMERODCTO", fixo},
                                         {"CODIGOORIGLCTOCTB", fixo || !doLote.Origem.isEmpty()},
                                         {"CODIGOESTAB", Inserindo() && FilialSelecionada()}}) {
        // A programme may have disabled fields for the previous entry; they are enabled again
        // here. While a programme is filling in a new entry, what it disabled stays so.
        if (!preenchido && !PegarDefinicao(campo).Enabled)
            EdEnabledField(campo, true);
        if (PegarDefinicao(campo).ReadOnly != travado)
            EdReadOnlyField(campo, travado);
    }
}

// ---- titles and balances beside the accounts

void TnCtbDMLctoCtb::AnotarContas()
{
    if (EhCloud())
        return;
    for (const TnLado &lado : Lados()) {
        QString nota = TextoTitulo(lado);
        Add(nota, TemDados("Saldo: ", TextoSaldo(lado)), "   ");
        // The note is rewritten only if its text changed, since this runs after each change of the
        // fields named in ConfigurarCampo.
        if (Form()->Nota(lado.Campo).Texto != nota)
            Form()->Anotar(lado.Campo, nota, Cinza);
    }
}

QString TnCtbDMLctoCtb::TextoTitulo(const TnLado &lado)
{
    if (Conta(lado) == 0 || (TipoExibeTituloSaldo() != teAmbos && TipoExibeTituloSaldo() != teTitulo))
        return {};
    auto &plano = ControleCTB();
    plano.SetCodigoEmpresa(PegarCodigoEmpresa());
    // The debit slot of the shared control is used for either side: only the parent's code and
    // description are wanted, and they are read right after being set. simplified() removes the
    // spaces left when one of them is empty.
    plano.ContaDeb = Conta(lado);
    plano.DescrDeb = PegarClassifConta(PegarCodigoEmpresa(), Conta(lado)) + " ";
    return (plano.ContaDebPai() + " " + plano.DescrDebPai()).simplified();
}

QString TnCtbDMLctoCtb::TextoSaldo(const TnLado &lado)
{
    // Entries of type LF show no balance, whatever the setting says.
    const bool mostra = (TipoExibeTituloSaldo() == teAmbos || TipoExibeTituloSaldo() == teSaldo) && Lcto.TIPOLANCAMENTO.AsString() != "LF";
    return mostra && Data() && Conta(lado) != 0 ? BuscarSaldo(Lcto.CODIGOESTAB.AsInteger(), Data(), Conta(lado)) : QString();
}

QString TnCtbDMLctoCtb::BuscarSaldo(int64_t estab, TDateTime data, int64_t conta)
{
    const int64_t empresa = Config().Empresa;
    // Balances are kept by account, establishment and date, because notes are rebuilt far more
    // often than balances change. AtualizarSaldo removes those that an entry affects.
    if (const auto saldo = saldos.find({conta, estab, data}); saldo != saldos.end())
        return saldo->second;
    // The first character of the classification names the group, and the column read below is
    // built from it: group 3 reads NATURGRUPO3. Anything outside 1 to 9 has no such column and
    // shows zero.
    const QString grupo = PegarClassifConta(empresa, conta).left(1);
    if (grupo < "1" || grupo > "9")
        return Dinheiro(0);
    const bool credora = PegarValorCampo("CFGPLANOESPEC", "NATURGRUPO" + grupo, "CODIGOEMPRESA = :EMPRESA", {empresa}).AsInteger() == -1;
    // The repository returns what lies before DataInicial, so one day is added to include the
    // movement of the date itself.
    const auto lido = TnCtbRepositorioSaldoCtb().CriarMovSaldoCtbAnterior({.CodigoEmpresa = empresa,
                                                                           .CodigoEstab = estab != 0 ? QString::number(estab) : QString(),
                                                                           .DataInicial = data + 1,
                                                                           .ContaCtbInclusion = QString::number(conta)});
    const double devedor = RoundValor((*lido)["VALORDEB"].AsFloat() - (*lido)["VALORCRED"].AsFloat());
    // With 100 in debits and 250 in credits, devedor is -150. A credit account shows 150.00 C; a
    // debit account shows (150.00) C, the brackets marking a balance contrary to its nature.
    return saldos[{conta, estab, data}] =
               credora ? FormatFloat("#,##0.00 C;(#,##0.00) D", -devedor) : FormatFloat("#,##0.00 D;(#,##0.00) C", devedor);
}

void TnCtbDMLctoCtb::AtualizarSaldo(const TnValoresLcto &valores)
{
    // All dates and establishments of both accounts are dropped, because an entry also changes the
    // balances of the days after it.
    std::erase_if(saldos, [&](const auto &saldo) {
        return std::get<0>(saldo.first) == valores.Debito || std::get<0>(saldo.first) == valores.Credito;
    });
}

// ---- the lists below the entry

void TnCtbDMLctoCtb::AtualizarListas()
{
    // Both versions count, since a change may have moved the entry to other accounts. This comes
    // before the check for a form, so the kept balances are right even without one, and before
    // ConfigurarCampo, which reads them again.
    AtualizarSaldo(mudanca.Antigo);
    AtualizarSaldo(mudanca.Novo);
    if (!PodeConfigurarVisual())
        return;
    if (ControlarDiferenca) {
        // The difference is adjusted with this change alone; CheckDifSaldo is what calculates the
        // whole period.
        Diferencas.CalcularDiferencaRecord(mudanca);
        if (UsaTransacao())
            TemDiferenca(mudanca.Transacao);
    }
    ConfigurarCampo(nullptr);
    CarregarUltimosLctoUsuario();
    AtualizarGridLctosProgramados();
    MostrarDiferenca();
}

void TnCtbDMLctoCtb::CheckDifSaldo()
{
    ControlarDiferenca = UsaDifLancamento();
    // Company and period have to be in place before the calculation, and they are set even if
    // differences aren't controlled.
    Diferencas.CodigoEmpresa = PegarCodigoEmpresa();
    Diferencas.DataInicial = DataInicialSelecao();
    Diferencas.DataFinal = DataFinalSelecao();
    if (ControlarDiferenca)
        Diferencas.CalcularDiferenca();
    RefreshDifTransacao();
    CarregarUltimosLctoUsuario();
    MostrarDiferenca();
}

void TnCtbDMLctoCtb::CarregarUltimosLctoUsuario()
{
    // The company is fixed, so the order is by key alone: the ten highest keys of this user within
    // the selected period.
    if (ExibirUltimosLancamentos())
        nClientDataSetUlt.Carregar(
            "L.CODIGOEMPRESA = :pCodigoEmpresa and L.CODIGOUSUARIO = :pCodigoUsuario and L.DATALCTOCTB between :pDataIni and :pDataFim "
            "order by L.CODIGOEMPRESA, L.CHAVELCTOCTB desc {LIMIT(10)}",
            {CodigoEmpresaSelecao(), nDMConexao.CodigoUsuario, DataInicialSelecao(), DataFinalSelecao()});
}

void TnCtbDMLctoCtb::AtualizarGridLctosProgramados()
{
    if (PodeConfigurarVisual() && UsaProgramados() && Lcto.CODIGOLCTOPROG.AsInteger() != 0 && Data())
        Programados.Atualizar(PegarCodigoEmpresa(), Lcto.CODIGOLCTOPROG.AsInteger(), Data());
}

void TnCtbDMLctoCtb::MostrarDiferenca() const
{
    if (Janela.MostrarListas)
        Janela.MostrarListas();
}

QString TnCtbDMLctoCtb::MsgInformacao() const
{
    // The advice concerns only companies with a row in EMPRESASALDOCTBHIST. The menu path is added
    // if the action has one.
    if (!PegarTemRegistro("EMPRESASALDOCTBHIST", "CODIGOEMPRESA = :EMPRESA", {PegarCodigoEmpresa()}))
        return {};
    if (const QString caminho = GetMenuAction("actTnCtbDPRecalcularSaldoCtbHistorico"); !caminho.isEmpty())
        return "É importante que seja executado a rotina de recálculo dos saldos por histórico para esta empresa, para isso acesse o menu: "
            + caminho;
    return "É importante que seja executado a rotina de recálculo dos saldos por histórico para esta empresa.";
}

// ---- other registries; they belong to an entry that is stored

void TnCtbDMLctoCtb::actParticipanteExecute()
{
    if (!ComPessoa() || EhCloud() || Inserindo() || nClientDataSet.IsEmpty())
        return;
    const auto participantes = ExigirDMNovo<TnCtbDMLctoCtbParticipante>("TnCtbDMLctoCtbParticipante");
    // Key and accounts are set before the record is opened: FiltrarChaveLctoCtb uses the key at
    // once, and the searches and validation build their restriction from the accounts.
    participantes->CodigoEmpresa = Lcto.CODIGOEMPRESA.AsInteger();
    participantes->ChaveLctoCtb = Lcto.CHAVELCTOCTB.AsInteger();
    participantes->ContaDebito = Conta(Debito);
    participantes->ContaCredito = Conta(Credito);
    participantes->FiltrarChaveLctoCtb();
    participantes->CriarForm().Tamanho = {900, 200};
    MostrarModulo(*participantes);
}

bool TnCtbDMLctoCtb::EhProdutorRural() const
{
    // An establishment that isn't found gives an empty text, which counts as no.
    return PegarValorCampo("ESTAB", "CAEPF", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                           {PegarCodigoEmpresa(), Lcto.CODIGOESTAB.AsVariant()})
               .AsString()
        == "2";
}

void TnCtbDMLctoCtb::MostrarCadastroRegistroQ100()
{
    // The check on the establishment stands last because it queries the database, while the others
    // are cheap.
    if (!ComPessoa() || Importacao() || EhCloud() || Inserindo() || !EhProdutorRural())
        return;
    const auto q100 = ExigirDMNovo<TnCtbDMLctoCtbQ100>("TnCtbDMLctoCtbQ100");
    q100->Editar(Lcto.CODIGOEMPRESA.AsInteger(), Lcto.CHAVELCTOCTB.AsInteger());
    MostrarModulo(*q100);
}

void TnCtbDMLctoCtb::MostrarCadastroDataExtemp()
{
    if (!PodeMostrarCadastroDataExtemp() || Inserindo())
        return;
    const auto extemporaneo = ExigirDMNovo<TnCtbDMLctoCtbExtemp>("TnCtbDMLctoCtbExtemp");
    extemporaneo->CodigoEmpresa = Lcto.CODIGOEMPRESA.AsInteger();
    // Handing over the establishment spares ValidarDado from reading it from the stored entry.
    extemporaneo->CodigoEstab = Lcto.CODIGOESTAB.AsInteger();
    extemporaneo->ChaveLcto = Lcto.CHAVELCTOCTB.AsInteger();
    extemporaneo->CarregarLctoCtb();
    MostrarModulo(*extemporaneo);
}

void TnCtbDMLctoCtb::actNotaExplicaPeriodo() { MostrarModulo(*ExigirDMNovo("TnCtbDMNotaExplicaPeriodo")); }

void TnCtbDMLctoCtb::actLctoCtbRelacFiscalSocietario()
{
    if (Inserindo() || Lcto.TIPOLANCAMENTO.AsString() != "LF")
        return;
    Selecao().SetParam("CHAVELCTOCTBFIS", Lcto.CHAVELCTOCTB.AsVariant());
    // The parameter must be there while the relation opens, and is removed on every way out,
    // exceptions included. Left behind, it would tie later openings to this entry.
    const auto retirar = qScopeGuard([] { Selecao().Remover("CHAVELCTOCTBFIS"); });
    MostrarModulo(*ExigirDMNovo("TnCtbDMRelacLctoCtbIFRS"));
}

void TnCtbDMLctoCtb::actLctoAuto()
{
    const std::vector<TnAction *> acoes = LancamentosAutomaticos();
    QStringList captions;
    for (const TnAction *acao : acoes)
        captions << acao->Caption;
    // A single action has index 0 and runs without asking. With none the index is -1 and nothing
    // runs, as with a negative answer from the list.
    if (const int escolhida = acoes.size() > 1 ? nInputQueryListBox("Lançamentos Automáticos", captions) : int(acoes.size()) - 1;
        escolhida >= 0)
        acoes[escolhida]->Execute();
}

void TnCtbDMLctoCtb::OferecerConferencia()
{
    constexpr auto Conferencia = "TnCtbDPConferirLctoCtbDigitacao";
    // The question comes last, so it appears only if something was inserted in this form, the
    // person has the right and the class exists.
    if (Individual() || !inseriu || nClientDataSet.IsEmpty() || !TemDireito("DireitoLctoConferencia") || !ProcurarClasse(Conferencia)
        || !Confirma("Deseja conferir os lançamentos digitados?"))
        return;
    const auto conferir = ExigirDMNovo<TnDMPowerParam>(Conferencia);
    conferir->Param("pCodigoEmpresa") = CodigoEmpresaSelecao();
    conferir->Param("pCodigoEstab") = FilialSelecionada() ? Selecionado("CodigoEstab") : Variant();
    // The check covers what this user typed between criacao and now; without a selected
    // establishment the parameter stays empty.
    conferir->Param("pDataHoraInicial") = criacao;
    conferir->Param("pDataHoraFinal") = Now();
    conferir->Param("pCodigoUsuario") = nDMConexao.CodigoUsuario;
    conferir->CriarForm().Maximizado = true;
    conferir->Executar();
    MostrarModulo(*conferir);
}

// ---- the web

std::vector<TnCtbDMLctoCtb::TnWidget> TnCtbDMLctoCtb::CheckSaldoPeriodo() const
{
    const Variant dia = PegarValorCampo("SALDOCTB", "sum(VALORDEB), sum(VALORCRED)", "CODIGOEMPRESA = :EMPRESA and DATASALDO = :DIA",
                                        {PegarCodigoEmpresa(), Data()});
    // The sums cover the whole company on the date of the entry, not one account or establishment.
    const double debito = dia[0].AsFloat(), credito = dia[1].AsFloat(), diferenca = RoundValor(debito - credito);
    // The sign is dropped from the text and told by the colour: 100 in debits against 130 in
    // credits shows 30 in red.
    const auto reais = [](double valor) { return "R$ " + Dinheiro(std::abs(valor)); };
    return {{"debito", "Débitos", reais(debito), Azul},
            {"credito", "Créditos", reais(credito), Vermelho},
            {"diferenca", "Diferença", reais(diferenca),
             diferenca > 0       ? Azul
                 : diferenca < 0 ? Vermelho
                                 : Preto}};
}

std::vector<TnCtbDMLctoCtb::TnDetalheWeb> TnCtbDMLctoCtb::DetalhesWeb()
{
    std::vector<TnDetalheWeb> detalhes;
    // Each of the two classes is offered once per side. The two field lists are paired by
    // position, so CONTACTB in the detail takes the account field of that side; a field added to
    // one list needs its partner at the same place in the other.
    if (UsaCentroCusto())
        for (const char *classe : {"TnCtbDMLctoGer", "TnCtbDMLctoAtivDiferenc"})
            for (const TnLado &lado : Lados())
                detalhes.push_back({classe, lado.Natureza == 1 ? "debito" : "credito", QString("NATURLCTOCTB;%1").arg(lado.Natureza),
                                    "CODIGOEMPRESA;CHAVELCTOCTB;CONTACTB;DATALCTOCTB",
                                    QString("CODIGOEMPRESA;CHAVELCTOCTB;%1;DATALCTOCTB").arg(lado.Campo)});
    // The relation doesn't depend on cost centres and is added in any case. Its CHAVELCTOCTBFIS is
    // paired with the key of the entry.
    detalhes.push_back({"nCtbDMRelacLctoCtbIFRS",
                        "Relacionar Lançamento Fiscal/Societário",
                        {},
                        "CODIGOEMPRESA;CHAVELCTOCTBFIS",
                        "CODIGOEMPRESA;CHAVELCTOCTB"});
    return detalhes;
}

QJsonObject TnCtbDMLctoCtb::PegarJsonConfigExtra() const
{
    auto &eu = const_cast<TnCtbDMLctoCtb &>(*this); // the getters load what they need
    const auto texto = [](TDateTime data) { return Variant(data).AsString(); };
    return {{DadosFixos, !TemDireito(DadosFixos)},
            {"UsaLote", eu.UsaLote()},
            {"UsaNumeroDcto", eu.UsaNumeroDcto()},
            {"FilialSelecionada", FilialSelecionada()},
            {"UsaOrigemLctoCtb", eu.UsaOrigemLctoCtb()},
            {"DataInicialSelecao", texto(DataInicialSelecao())},
            {"DataFinalSelecao", texto(DataFinalSelecao())},
            {"PertenceLote", eu.PertenceLote()},
            {"DataInicialLote", texto(eu.DataInicialLote())},
            {"DataFinalLote", texto(eu.DataFinalLote())},
            {"EhOptanteIFRS", eu.EhOptanteIFRS()},
            {"UsaAtividades", eu.UsaAtividades()},
            {"UsaCentroCusto", eu.UsaCentroCusto()}};
}

QJsonObject TnCtbDMLctoCtb::PegarJsonConteudo() const
{
    auto &eu = const_cast<TnCtbDMLctoCtb &>(*this);
    // This loads the lists and sets ControlarDiferenca, which is read below, so it has to come
    // before the grids are gathered. It changes the object although the method is const, hence the
    // cast.
    eu.CheckDifSaldo();
    QJsonArray grades;
    const auto incluir = [&](const char *nome, const TnClientDataSet &dados, bool mostrada) {
        if (mostrada)
            grades.append(QJsonObject{{nome, Serializar(dados)}});
    };
    incluir("Últimos Lançamentos", nClientDataSetUlt, eu.ExibirUltimosLancamentos());
    incluir("Diferenças no Período", Diferencas.Periodo, ControlarDiferenca);
    incluir("Diferenças por Transação", Diferencas.Transacoes, ControlarDiferenca && eu.UsaTransacao());
    return {{"grids", grades}, {"Name", "cxGrids"}, {"twcxGrid", -1}};
}

}
