/*
 * Carries what settlements of the various debit kinds have in common, with TipoCredito choosing
 * the tables and names. Choosing a debit fills the header and lets the date, amount, interest and
 * fine be suggested from it. Saving checks the permissions, the period and the balance, brings the
 * debit's situation up to date, then refreshes the windows and posts to accounting. The debit and
 * the sum of its settlements are cached under ChaveConfig and chaveSoma, so whatever changes them
 * in the database must empty these keys before the next read.
 */
#include "nCtrDMCreditoBase_U.h"
#include "nCampoNaTela.h"
#include "nCtrDMControleMultaJuro_U.h"
#include "nCtrDMControleRegra_U.h"
#include "nCtrSFuncoes_U.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nCtrSConsts;
using nDMControleUsuario_U::ControleUsuario;

namespace nCtrDMCreditoBase_U {

// The header dataset lives in memory and holds one debit at most. CarregarCabecalho appends its
// values by position, so a field added or moved here has to be added or moved there.
TnCtrDMCreditoBase::TnCtrDMCreditoBase() : TnCtrDMMovimentoBase("DATAHORACREDITO")
{
    cdsCabecalho.AddField("CodigoImposto", ftInteger).DisplayLabel = "Imposto";
    cdsCabecalho.AddField("VariacaoImposto", ftInteger).DisplayLabel = "Variação";
    cdsCabecalho.AddField("DataVencimento", ftDate).DisplayLabel = "Data Vencimento";
    cdsCabecalho.AddField("ValorDebito", ftFMTBcd, 18, 2).DisplayLabel = "Valor";
    cdsCabecalho.AddField("Saldo", ftFMTBcd, 18, 2);
    cdsCabecalho.AddField("TipoDebito", ftSmallint).Definicao.NomesValores = {{"Empresa", "1"}, {"Funcionário", "2"}, {"Terceiro", "3"}};
    cdsCabecalho.AddField("PrevValorMulta", ftFMTBcd, 18, 2).Visible = false;
    cdsCabecalho.AddField("PrevValorJuros", ftFMTBcd, 18, 2).Visible = false;
    cdsCabecalho.nLogChanges = false;
    cdsCabecalho.CreateDataSet();
}

void TnCtrDMCreditoBase::DataModuleCreate()
{
    TnCtrDMMovimentoBase::DataModuleCreate();
    // A settlement table without one of these columns, as the payroll's is without interest and
    // fine, simply gets no suggestion for it.
    for (const char *nome : {"DATAPAGAMENTO", "VALORCREDITO", "VALORJUROS", "VALORMULTA"})
        if (TField *campo = nClientDataSet.FindField(nome))
            campo->Definicao.OnEnter = [this](TField &entrado) { Sugerir(entrado); };
    const QString debito = GetNomeCampoChaveDebito();
    // An empty Variant means that there is nothing to suggest. It is returned for a missing due
    // date here, and for a balance of zero below.
    sugestoes.Seguir("DATAPAGAMENTO", {debito}, [this] {
        const TDateTime vencimento = GetDadosDebito().DataVencimento;
        return vencimento ? Variant(vencimento) : Variant();
    });
    sugestoes.Seguir("VALORCREDITO", {debito}, [this] {
        const double saldo = ChaveDebito() == 0 ? 0 : SaldoSemEste();
        return saldo != 0 ? Variant(saldo) : Variant();
    });
    // Interest and fine depend on the day and the amount as well, so a change of either asks for
    // them again. The whole result is kept, as ConfigurarCampo shows its note and AvisarFaltas
    // needs its reason.
    for (const bool multa : {false, true})
        if (const char *nome = CampoDoAcrescimo(multa); nClientDataSet.FindField(nome))
            sugestoes.Seguir(nome, {debito, "DATAPAGAMENTO", "VALORCREDITO"}, [this, multa] {
                sugeridos[multa] = ChaveDebito() == 0 ? TnAcrescimo() : Acrescimo(multa);
                return sugeridos[multa].Valor;
            });
    if (TField *tabela = nClientDataSet.FindField("CODIGOTABCTBCTR")) {
        // Parts of a description may be typed here, not just the digits of a code.
        tabela->Definicao.ValidChars.clear();
        tabela->OnSetText = [](TField &campo, const QString &texto) {
            nCtrSFuncoes_U::CODIGOTABCTBCTRSetText(campo, texto);
            // Text that leaves the field empty has found no posting table, and the entry stops.
            // Emptying the field on purpose goes through.
            if (!texto.isEmpty() && campo.IsNull())
                Abort();
        };
    }
}

// ---- the kind

void TnCtrDMCreditoBase::Escolher(TTipoCreditoInterno tipo, bool sim)
{
    // Switching a kind off has an effect just while it is the chosen one: tciGPS with false leaves
    // a chosen tciFederal alone.
    if (sim || TipoCredito == tipo)
        TipoCredito = sim ? tipo : tciNenhum;
}

// The operation's name serves the message. Past this check the type number is within the range
// that TipoDebito accepts.
const TnTipoDebito &TnCtrDMCreditoBase::Opcao(const char *operacao) const
{
    if (TipoCredito == tciNenhum)
        throw Exception(QString("TnCtrDMCreditoBase.%1 : Nenhuma opção de crédito foi inicializada.").arg(operacao));
    return TipoDebito(TipoCredito);
}

// Brings the type numbers down to 1, 2 or 3, the values that the header's TipoDebito field names.
// The row's own column goes before that of the debit. For GPS, 5 and 6 become 2, and 7 and 8
// become 3; whatever is not listed becomes 1. GetClassNameDMDebito relies on this range for its
// index.
int64_t TnCtrDMCreditoBase::Devedor()
{
    const int64_t tipo = VarToIntDef(Opcional(Tipo().CampoTipo()), GetDadosDebito().TipoDebito);
    if (TipoCredito != tciGPS)
        return tipo == 2 || tipo == 3 ? tipo : 1;
    return tipo == 5 || tipo == 6 ? 2 : tipo == 7 || tipo == 8 ? 3 : 1;
}

QString TnCtrDMCreditoBase::GetClassNameDMDebito()
{
    const TnTipoDebito &tipo = Opcao("GetClassNameDMDebito");
    // A union debit whose debtor is 2 gives "TnCtrDMDebitoSindicalFunc". Kinds without a type
    // column get no ending, as in "TnCtrDMDebitoFederal".
    return QString("TnCtrDMDebito") + tipo.Nome + (tipo.CampoTipo() ? std::array{"Empresa", "Func", "Terc"}[size_t(Devedor() - 1)] : "");
}

// ---- the debit

QString TnCtrDMCreditoBase::ChaveDaLinha() const { return QString("%1;%2;%3").arg(Empresa()).arg(Estab()).arg(ChaveDebito()); }

// The establishment comes last in the condition and in the values, so both forms begin alike. The
// two parts belong together and must be used as a pair.
std::pair<QString, VariantList> TnCtrDMCreditoBase::DoDebito(int64_t empresa, int64_t estab, int64_t chave) const
{
    const QString condicao = QString("CODIGOEMPRESA = :EMPRESA and %1 = :CHAVE").arg(GetNomeCampoChaveDebito());
    if (TipoCredito == tciFolhaPagamento) // any establishment may pay it
        return {condicao, {empresa, chave}};
    return {condicao + " and CODIGOESTAB = :ESTAB", {empresa, chave, estab}};
}

void TnCtrDMCreditoBase::CarregarDadosDebito(int64_t empresa, int64_t estab, int64_t chave)
{
    const auto [condicao, valores] = DoDebito(empresa, estab, chave);
    const auto debito = ExecutarSQL(QString("select * from %1 where %2").arg(GetNomeTabelaDebito(), condicao), valores);
    // The debit tables differ in their columns. One that a table lacks reads as an empty value, so
    // the same code serves each kind.
    const auto ler = [&](const char *coluna) {
        const TField *campo = debito->FindField(coluna);
        return campo ? campo->AsVariant() : Variant();
    };
    dadosDebito = {.CodigoEmpresa = ler("CODIGOEMPRESA").AsInteger(),
                   .CodigoEstab = ler("CODIGOESTAB").AsInteger(),
                   .Situacao = ler("SITUACAODEBITO").AsInteger(),
                   .ValorDebito = ler("VALORDEBITO").AsFloat(),
                   .DataLctoCtr = ler("DATALCTOCTR").AsDateTime(),
                   .DataFinal = ler(Tipo().CampoDataFinal()).AsDateTime(),
                   .DataVencimento = ler("DATAVENCIMENTO").AsDateTime(),
                   .CodigoImposto = ler("CODIGOIMPOSTO").AsInteger(),
                   .VariacaoImposto = ler("VARIACAOIMPOSTO").AsInteger(),
                   .TipoDebito = ler(Tipo().CampoTipo()).AsInteger(),
                   .PrevValorMulta = ler("PREVVALORMULTA").AsFloat(),
                   .PrevValorJuros = ler("PREVVALORJUROS").AsFloat(),
                   .PrevValorDebito = ler("PREVVALORDEBITO").AsFloat(),
                   .DataPrev = ler("DATAPREV").AsDateTime()};
}

// Returns the shared record, which the next call for another debit overwrites; callers that go on
// working with it take a copy. Without a debit the record is reset except for company and
// establishment. The key is set after loading, so a failed read is tried again at the next call.
const TRecDebito &TnCtrDMCreditoBase::GetDadosDebito()
{
    if (ChaveDebito() == 0)
        dadosDebito = {.CodigoEmpresa = dadosDebito.CodigoEmpresa, .CodigoEstab = dadosDebito.CodigoEstab};
    else if (ChaveConfig != ChaveDaLinha())
        CarregarDadosDebito(Empresa(), Estab(), ChaveDebito());
    ChaveConfig = ChaveDaLinha();
    return dadosDebito;
}

// The sum is that of the stored settlements and includes this one as it was last saved. For the
// payroll it spans the establishments, as DoDebito does.
double TnCtrDMCreditoBase::GetTotalCredito()
{
    if (chaveSoma != ChaveDaLinha()) {
        const auto [condicao, valores] = DoDebito(Empresa(), Estab(), ChaveDebito());
        totalCredito = PegarValorCampo(GetNomeTabelaCredito(), "sum(VALORCREDITO)", condicao, valores).AsFloat();
        chaveSoma = ChaveDaLinha();
    }
    return totalCredito;
}

// What the debit still leaves open for this settlement. With a debit of 1000 and stored
// settlements of 500, a new one may take 500; if 200 of those are this row's own, they are given
// back and it may take 700. The old value is used because the field may already hold a new one.
double TnCtrDMCreditoBase::SaldoSemEste()
{
    return RoundValor(GetDadosDebito().ValorDebito - GetTotalCredito() + (Inserindo() ? 0 : Campo("VALORCREDITO").OldValue().AsFloat()));
}

void TnCtrDMCreditoBase::LimparChaveConfig()
{
    TnCtrDMMovimentoBase::LimparChaveConfig();
    ChaveConfig = chaveSoma = {};
}

void TnCtrDMCreditoBase::CarregarCabecalho()
{
    // Comes before the test for a debit, so that the header of the previous one doesn't remain
    // when the number is cleared.
    LimparCabecalho();
    for (const char *acrescimo : {"VALORMULTA", "VALORJUROS"}) // what was noted there is about another debit
        if (Form() && nClientDataSet.FindField(acrescimo))
            Form()->Anotar(acrescimo, {});
    if (ChaveDebito() == 0)
        return;
    const TRecDebito debito = GetDadosDebito();
    // This balance counts the current settlement as paid once it is stored, unlike SaldoSemEste,
    // which leaves it out.
    cdsCabecalho.AppendRecord({debito.CodigoImposto, debito.VariacaoImposto, debito.DataVencimento, debito.ValorDebito,
                               debito.ValorDebito - GetTotalCredito(), Devedor(), debito.PrevValorMulta, debito.PrevValorJuros});
}

void TnCtrDMCreditoBase::AtualizarSomaCredito()
{
    // The debit itself stays cached; just its sum is read again.
    chaveSoma.clear();
    CarregarCabecalho();
}

void TnCtrDMCreditoBase::AtualizarSituacaoDebito(int64_t empresa, int64_t estab, int64_t chave)
{
    try {
        // The process is created at the first use and kept for later calls, so each parameter is
        // set anew every time.
        if (!situacao)
            situacao = ExigirDMNovo<TnDMPowerParam>("TnCtrDPVerificarSituacaoDebito");
        situacao->Param("pCodigoEmpresa") = empresa;
        situacao->Param("pCodigoEstab") = estab;
        situacao->Param("pChaveDebito") = chave;
        situacao->Param("pTipo") = GetTipoIntTabela();
        situacao->Param("pIndividual") = 1;
        situacao->Executar();
    } catch (const std::exception &erro) {
        throw Exception("Problema ao atualizar a situação do débito.\r\n" + MensagemDe(erro));
    }
    // The process may have changed the debit's row, so the cached copy is no longer good. This is
    // not reached when it fails.
    LimparChaveConfig();
}

// ---- the form

void TnCtrDMCreditoBase::AntesConfigurar(TnFormulario &form)
{
    TnCtrDMMovimentoBase::AntesConfigurar(form);
    OcultarAuditoria();
    TField &chave = Campo(GetNomeCampoChaveDebito());
    chave.DisplayLabel = "Número";
    chave.Definicao.CaptionSeparador = "Débito";
    PegarDefinicao("SEQ").CaptionSeparador = "Crédito";
}

void TnCtrDMCreditoBase::DepoisConfigurar(TnFormulario &form)
{
    TnCtrDMMovimentoBase::DepoisConfigurar(form);
    cdsCabecalho["CodigoImposto"].Visible = cdsCabecalho["VariacaoImposto"].Visible = Tipo().TemImposto();
    cdsCabecalho["TipoDebito"].Visible = Tipo().CampoTipo() != nullptr;
    cdsCabecalho["TipoDebito"].DisplayLabel = TipoCredito == tciGPS ? "Tipo GPS" : "Tipo Débito";
    form.Cabecalho.push_back({&cdsCabecalho, "Débito"});
    if (EhCloud())
        EdRequiredField("DATALCTOCTR", false);

    form.CriarToolButton("Recalcular", "Recalcular o valor do campo atual", "Ctrl+Enter", [this] { actRecalcularCampo(); });
    CriarBotao(form, "Contábil", "Abrir integração contábil do crédito", "Ctrl+Shift+9",
               [this] { ExibirDMIntegracao(ClasseDaIntegracao({"Federal", "GPS"}, "Contabil")); });
    CriarBotao(form, "Refazer Contabilização", "Refazer contabilização do crédito", "Ctrl+R", [this] { Contabilizar(false); });
}

void TnCtrDMCreditoBase::ConfigurarCampo(TField *campo)
{
    TnCtrDMMovimentoBase::ConfigurarCampo(campo);
    // No field stands for the row as a whole, which may have brought another debit with it.
    if (nClientDataSet.Active() && (!campo || campo == &Campo(GetNomeCampoChaveDebito())))
        DoChaveDebitoChange();
    if (!campo || !Form() || !nClientDataSet.Editando())
        return;
    // The note explains a suggested amount, so it is shown while the field still follows its
    // suggestion and not once somebody has typed over it.
    for (const bool multa : {false, true})
        if (Inserindo() && campo->FieldName == CampoDoAcrescimo(multa) && sugestoes.Acompanha(campo->FieldName))
            Form()->Anotar(campo->FieldName, sugeridos[multa].Nota);
    // In a stored settlement the amounts are not replaced when day, value or debit change; the
    // difference is noted beside them.
    if (!Inserindo() && InStrArray(campo->FieldName, {"DATAPAGAMENTO", "VALORCREDITO", GetNomeCampoChaveDebito()}))
        AnotarAcrescimos();
}

void TnCtrDMCreditoBase::Sugerir(TField &campo)
{
    if (!IsSugerir(&campo) || ChaveDebito() == 0)
        return;
    sugestoes.Sugerir(campo.FieldName);
    // With the suggestion selected, the next key typed replaces it.
    if (!campo.IsNull())
        SelecionarConteudo(campo.FieldName);
}

/// Fine and interest go by what is paid, and by the day. A forecast was made for one day, and for an amount of which this payment may
/// be a part. In time there is no fine, and interest for quotas only.
TnCtrDMCreditoBase::TnAcrescimo TnCtrDMCreditoBase::Acrescimo(bool multa)
{
    const TRecDebito debito = GetDadosDebito();
    const TDateTime pagamento = Campo("DATAPAGAMENTO").AsDateTime();
    // The due date itself still counts as in time.
    const bool emDia = pagamento <= debito.DataVencimento;
    if (!debito.DataVencimento || !pagamento || !Tipo().TemPrevisao() || (emDia && multa))
        return {};
    auto &calculo = nCtrDMControleMultaJuro_U::ControleMultaJuro();
    // The calculation object is shared, so Preparar has to set it to this debit and day before it
    // is asked anything, including about quotas.
    if (!calculo.Preparar(Tipo(), debito.CodigoEmpresa, debito.CodigoEstab, ChaveDebito(), pagamento) || (emDia && !calculo.ComQuotas()))
        return {};

    const QString naoCalculado = "Não calculado"; // a longer note would leave the field no room
    const auto paraO = [](TDateTime dia) { return dia ? "Para pagamento em " + FormatDateTime("dd/mm/yyyy", dia) : QString(); };
    // An empty amount is taken as the full open balance. The forecast is measured against the
    // amount it was made for, or the debit's own value if none was noted.
    const double valor = Campo("VALORCREDITO").IsNull() ? SaldoSemEste() : Campo("VALORCREDITO").AsFloat(),
                 previsto = debito.PrevValorDebito != 0 ? debito.PrevValorDebito : debito.ValorDebito;
    const bool temPrevisao = previsto != 0 && (debito.PrevValorMulta != 0 || debito.PrevValorJuros != 0);
    // The forecast is cut down to the part being paid: a fine of 20 forecast on 1000 gives 5 for a
    // payment of 250. The check on previsto above also keeps the division from zero.
    const TnAcrescimo previsao{temPrevisao ? RoundValor((multa ? debito.PrevValorMulta : debito.PrevValorJuros) * valor / previsto) : 0,
                               paraO(debito.DataPrev)};
    // A forecast without a date holds for any day; one with a date holds for that day and is
    // otherwise a last resort.
    if (temPrevisao && (!debito.DataPrev || debito.DataPrev == pagamento))
        return previsao;
    try {
        // The amount must be in place before the rule is looked up and the results are read.
        calculo.ValorDebito = valor;
        if (!calculo.TemRegra())
            return {0, naoCalculado, "O grupo do imposto não tem regra para eles."};
        return {multa ? calculo.ValorMulta() : calculo.ValorJuro(), paraO(pagamento)};
    } catch (const EDatabaseError &) {
        // Handled ahead of the general case, so that trouble with the database is not turned into
        // a mere note on the field.
        throw;
    } catch (const Exception &erro) { // a rate is missing for that day
        // With a late payment the forecast stands in, even though it was made for another day.
        // Otherwise the amount is 0, and the reason travels along for AvisarFaltas.
        return temPrevisao && !emDia ? previsao : TnAcrescimo{0, naoCalculado, erro.Message()};
    }
}

/// What is stored stays until it is saved: the note says what the new day would bear.
void TnCtrDMCreditoBase::AnotarAcrescimos()
{
    for (const bool multa : {false, true})
        if (const TField *campo = nClientDataSet.FindField(CampoDoAcrescimo(multa)); campo && !campo->IsNull()) {
            // Calculated from the day and amount now in the row. A stored fine of 10 against 12
            // due gets a note with 12; equal amounts clear the note.
            const double devido = Acrescimo(multa).Valor;
            Form()->Anotar(campo->FieldName, RoundValor(devido - campo->AsFloat()) != 0 ? "Neste dia: " + Dinheiro(devido) : QString());
        }
}

void TnCtrDMCreditoBase::actRecalcularCampo()
{
    const TField *comFoco = CampoComFoco();
    // The button works on a field of this dataset that has a suggestion and may be changed; with
    // the focus elsewhere it does nothing.
    if (!comFoco || &comFoco->DataSet() != &nClientDataSet || !comFoco->Definicao.OnEnter || !PodeAlterarEnabled(*comFoco))
        return;
    TField &campo = Campo(comFoco->FieldName);
    nClientDataSet.Edit();
    // Lives until the end of the method and so covers both the clearing and the new suggestion.
    const TnSugestoes::TnPedida pedida;
    campo.Clear();
    campo.Definicao.OnEnter(campo);
}

// ---- saving

void TnCtrDMCreditoBase::ValidarDado()
{
    LimparChaveConfig(); // another station may have paid meanwhile
    const TRecDebito debito = GetDadosDebito();
    Campo("DATALCTOCTR") = debito.DataLctoCtr;
    // Suggestions and warnings at saving are for a person entering a new settlement, not for an
    // import or a later change.
    const bool digitado = Form() && Inserindo() && !Importacao();
    for (const char *nome : {"VALORCREDITO", "VALORJUROS", "VALORMULTA"})
        if (TField *campo = nClientDataSet.FindField(nome); campo && campo->IsNull() && ChaveDebito() != 0) {
            if (digitado && nome != QLatin1String("VALORCREDITO")) // saved before the person came to it: it is due all the same
                sugestoes.Sugerir(nome);
            // Amounts still empty become 0 before the base class validates. A settlement value
            // left blank is therefore caught below as not above zero. Without a debit the blanks
            // stay.
            if (campo->IsNull())
                *campo = 0;
        }
    TnCtrDMMovimentoBase::ValidarDado();
    ControleUsuario().ValidarAcaoUsuarioCtr(nClientDataSet, "DATAPAGAMENTO");
    ValidarPeriodoSelecionado();
    const double valor = Campo("VALORCREDITO").AsFloat();
    // Payroll settlements may be negative, and may be 0 when the debit is 0 as well. The other
    // kinds need an amount above zero.
    if (TipoCredito == tciFolhaPagamento ? valor == 0 && debito.ValorDebito != 0 : valor <= 0)
        throw EnField("VALORCREDITO", "O valor do crédito deve ser superior a zero.");
    if (!Importacao())
        ValidarSaldo();
    // Last of all, since nothing after it in this method can refuse the row.
    if (digitado)
        AvisarFaltas();
}

/// A late payment without fine or interest may be right, when somebody has typed it.
void TnCtrDMCreditoBase::AvisarFaltas()
{
    QStringList faltas, sem;
    for (const bool multa : {true, false}) {
        // Taking the reason out empties it, so the same gap is not announced at the next save.
        const QString falta = std::exchange(sugeridos[multa].Falta, {});
        const TField *campo = nClientDataSet.FindField(CampoDoAcrescimo(multa));
        if (!campo || campo->AsFloat() != 0 || falta.isEmpty())
            continue;
        sem << (multa ? "multa" : "juros");
        // Fine and interest often lack for the same reason, which is then told once.
        if (!faltas.contains(falta))
            faltas << falta;
    }
    const bool emDia = Campo("DATAPAGAMENTO").AsDateTime() <= GetDadosDebito().DataVencimento;
    if (!faltas.isEmpty())
        nShowMessage(QString("O pagamento %1 ficou sem %2. ").arg(emDia ? "desta quota" : "está em atraso e", sem.join(" e "))
                     + faltas.join(' '));
}

void TnCtrDMCreditoBase::ValidarSaldo()
{
    // Applies to new settlements; one that already exists can still be corrected after the debit
    // is settled.
    if (Inserindo() && GetDadosDebito().Situacao == sdQuitado)
        throw Exception("O débito já foi quitado. Não é mais possível incluir créditos para este débito.");
    // Paying 750 where 700 is open asks about 50. Paying less asks nothing, and any answer but yes
    // stops the saving.
    const double excesso = RoundValor(Campo("VALORCREDITO").AsFloat() - SaldoSemEste());
    if (excesso > 0
        && nMessageDlg("O valor do crédito ultrapassou o valor do débito em aberto (" + Dinheiro(excesso) + "). Confirmar operação?",
                       mtConfirmation, {"Sim", "Não"})
            != 0)
        Abort();
}

void TnCtrDMCreditoBase::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    // The keys come from the record being written, since the dataset's current row need not be
    // that one.
    AtualizarSituacaoDebito(linha.NewValue("CODIGOEMPRESA").AsInteger(), linha.NewValue("CODIGOESTAB").AsInteger(),
                            linha.NewValue(GetNomeCampoChaveDebito()).AsInteger());
    TnCtrDMMovimentoBase::nDataSetProviderAfterUpdateRecord(linha);
}

/// The balance has changed, and with it perhaps the situation that the debits' windows show.
void TnCtrDMCreditoBase::DepoisDeGravar()
{
    AtualizarSomaCredito();
    ParaCadaDM([this](TnDM &modulo) {
        // Windows in which somebody is editing are passed over, as are other settlement modules
        // and debits of another table.
        if (auto *debitos = dynamic_cast<TnCtrDMMovimentoBase *>(&modulo); debitos && debitos->Form() && !debitos->nClientDataSet.Editando()
            && !dynamic_cast<TnCtrDMCreditoBase *>(debitos) && debitos->GetNomeTabelaDebito() == GetNomeTabelaDebito())
            debitos->Refresh();
    });
}

void TnCtrDMCreditoBase::nClientDataSetAfterPost()
{
    TnCtrDMMovimentoBase::nClientDataSetAfterPost();
    // Runs on the way out even when the refresh or the posting raises, so nothing is carried over
    // to the next settlement.
    const auto fim = qScopeGuard([this] { LimparVarContaCtb(); });
    DepoisDeGravar();
    ContabilizarGravada(EraNova() || (ClassName() + Name).contains("Coletivo"));
}

void TnCtrDMCreditoBase::nClientDataSetBeforeDelete()
{
    TnCtrDMMovimentoBase::nClientDataSetBeforeDelete();
    ControleUsuario().ValidarAcaoUsuarioCtr(nClientDataSet, "DATAPAGAMENTO");
    // The user's permission is checked first, so the question about the entries goes to somebody
    // who may delete.
    PerguntarExclusaoContabil();
}

void TnCtrDMCreditoBase::nClientDataSetAfterDelete()
{
    TnCtrDMMovimentoBase::nClientDataSetAfterDelete();
    DepoisDeGravar();
}

// ---- posting

void TnCtrDMCreditoBase::ProcessarValorAdicional(const QString &nome, const Variant &valor)
{
    // The accounts wait here until ContabilizarCredito hands them to the process; other names are
    // ignored.
    if (nome == "CONTACTBDEB")
        contaCtbDeb = valor.AsString();
    else if (nome == "CONTACTBCRED")
        contaCtbCred = valor.AsString();
}

void TnCtrDMCreditoBase::PrepararValorRegra()
{
    resumo = nCtrDMMovimentoBase_U::LerResumoDebito(Tipo(), Empresa(), ChaveDebito());
    // Read from the database again, since an earlier row under this key may hold amounts from
    // before the saving.
    nCtrDMControleRegra_U::ControleRegra().CarregarLctoBD(Empresa(), Estab(), Origem(), ChaveDebito(), Seq());
}

void TnCtrDMCreditoBase::ContabilizarCredito(int modo)
{
    // Must come first: it fills the summary passed on the next line and leaves the rules' dataset
    // on this settlement for the process to use.
    PrepararValorRegra();
    TnDMPowerParam &processo = PrepararContabiliza(resumo, modo);
    processo.Param("pObserv") = Opcional("OBSERVCREDITO");
    processo.Param("pValorCredito") = Campo("VALORCREDITO").AsVariant();
    processo.Param("pContaCtbDebInformar") = contaCtbDeb;
    processo.Param("pContaCtbCredInformar") = contaCtbCred;
    processo.Executar();
}

}
