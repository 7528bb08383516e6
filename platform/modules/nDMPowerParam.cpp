/*
 * Holds the parameters of a process as the fields of one row in memory and runs the process on
 * them. Changes to the row reach CampoMudou, which notes the field in tocados; fields absent from
 * that set may still be replaced by a stored value, a program-wide choice or a new day. Order
 * matters: Iniciar builds and fills the row, the class then sets its own values, IniciarTerminou
 * makes those the starting ones, and ConfigurarControles lays the stored ones over them. A run
 * passes through Rodar, which checks and opens the transaction, inside Ocupar, which counts nested
 * runs in corridas and keeps the log.
 */
#include "nDMPowerParam.h"
#include "nAcessoEmpresas.h"
#include "nConfirma.h"
#include "nDMConexao.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nLogDB.h"
#include "nObservadorTabelas.h"
#include "nPrograma.h"
#include "nSecaoUsuario.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nValidarPeriodos.h"
#include <QScopedValueRollback>

TDateTime TnpqParamItem::AsDate() const
{
    // Depends on the order of the type enumeration: whatever stands from ftString on is parsed as
    // text, whatever stands before it is asked for its date directly.
    return Campo.DataType >= ftString ? StrToDateDef(Campo.AsString().trimmed()) : Campo.AsDateTime();
}

// The first access creates an empty entry for the field. The cast throws std::bad_cast for a field
// whose data set is not the row of such a set.
std::any &TnpqParamItem::Objeto() const { return dynamic_cast<TnpqPowerParam::TnLinha &>(Campo.DataSet()).Objetos[&Campo]; }

void TnpqParamItem::SetValue(const Variant &valor) const
{
    const bool data = Campo.DataType == ftDate || Campo.DataType == ftTimeStamp;
    const bool protegido = std::exchange(Campo.ReadOnly, false); // it is protected from the person, not from code
    try {
        // Only the text "0", with or without blanks around it, empties a date; a numeric 0 is
        // passed on as it is.
        Campo.SetValue(data && valor.Kind() == Variant::Texto && valor.AsString().trimmed() == "0" ? Variant() : valor);
    } catch (...) {
        // The protection has to come back on failure too, or a refused value would leave the field
        // open to typing.
        Campo.ReadOnly = protegido;
        throw;
    }
    Campo.ReadOnly = protegido;
}

// ---- the set

TnpqPowerParam::TnpqPowerParam()
{
    parametros.nLogChanges = false;
    parametros.Observar(this);
}

void TnpqPowerParam::Iniciar()
{
    // All declared fields are made in one go, so the row is closed and opened once. The starting
    // values follow afterwards because they can only be written into an open row.
    Refazer([this] {
        parametros.Caption = Declaracao().Caption;
        for (const auto &declarado : Declaracao().Fields)
            CriarParametro(declarado);
        ConfigurarTabela();
    });
    VoltarAoInicio();
}

TField &TnpqPowerParam::CriarParametro(const TnDeclaracao::TnCampoDeclarado &declarado)
{
    TField &campo = CriarCampo(parametros, declarado, ftString);
    // What registries hide, such as the office, is here to be asked for.
    if (!campo.Definicao.DicListaProperty.contains("Visible"))
        campo.Visible = campo.Definicao.Visible = true;
    return campo;
}

std::optional<TnpqParamItem> TnpqPowerParam::ParamUnCheck(const QString &alias) const
{
    TField *campo = Dados().FindField(alias);
    return campo ? std::optional<TnpqParamItem>(*campo) : std::nullopt;
}

TnpqParamItem TnpqPowerParam::AddParam(const QString &alias, const TnPropriedades &propriedades)
{
    // Checked before the row is closed, so a duplicate name leaves everything as it was.
    if (ParamExists(alias))
        throw Exception(QString("O parâmetro \"%1\" já existe.").arg(alias));
    Refazer([&] { CriarParametro({alias, propriedades}); });
    PreencherInicial(Campo(alias));
    return Param(alias);
}

/// Fields can only be made while the row is away.
void TnpqPowerParam::Refazer(const std::function<void()> &mudanca)
{
    // Values are remembered by position, so the change may only append fields, never remove or
    // reorder them. With three fields and one added, three values return to positions 0 to 2 and
    // the fourth field stays empty. A row that is not open yet yields no values.
    VariantList valores;
    for (int i = 0; parametros.Active() && i < parametros.FieldCount(); ++i)
        valores.push_back(parametros.Fields(i).AsVariant());
    const auto abrir = [&] {
        // A set without parameters stays closed, and GetCount is 0 for the loops elsewhere.
        if (parametros.FieldCount() > 0) {
            parametros.CreateDataSet();
            parametros.Append();
            for (size_t i = 0; i < valores.size(); ++i)
                GetParams(int(i)).SetValue(valores[i]);
        }
        parametros.EnableControls();
    };
    parametros.DisableControls();
    parametros.Close();
    // Success and failure both end in abrir, which reopens the row and also balances the
    // DisableControls above.
    try {
        mudanca();
    } catch (...) {
        abrir();
        throw;
    }
    abrir();
}

void TnpqPowerParam::PreencherInicial(TField &campo)
{
    const auto escolha = [](const QString &nome) { return Selecao().Param(nome); };
    Variant valor =
        campo.DefaultExpression.isEmpty() ? escolha(campo.FieldName) : TnExpressaoCampo(campo.DefaultExpression).Avaliar(escolha);
    // A value that the class filled in wins even when it is empty: what counts is that the entry
    // exists, not what it holds.
    if (const auto propria = iniciais.find(&campo); propria != iniciais.end())
        valor = propria->second;
    parametros.DisableControls();
    TnpqParamItem(campo).SetValue(valor);
    parametros.EnableControls();
}

void TnpqPowerParam::VoltarAoInicio()
{
    for (int i = 0; i < GetCount(); ++i)
        PreencherInicial(parametros.Fields(i));
    // Has to follow the loop, since filling the fields marks them as touched.
    tocados.clear();
}

// Called by TnProcesso right after DataModuleCreate. As VoltarAoInicio emptied tocados before
// that, the set now names the fields that were filled in during creation.
void TnpqPowerParam::IniciarTerminou()
{
    // The server's day may be another one than here, but not by much. Most have no such date, and need not ask for it.
    const auto perto = [hoje = Date()](const TField *campo) {
        // If it is 10 March here, the 9th, 10th and 11th are near enough to be the server's today.
        return campo->DataType == ftDate && std::abs(campo->AsDateTime() - hoje) <= 1;
    };
    if (std::ranges::any_of(tocados, perto))
        dia = PegarDataServidor(true);
    for (const TField *campo : tocados) {
        // On 1 May a "pDataInicial" of 1 May is taken for the start of the month and stays put,
        // while a "pDataFinal" of the same date will follow the day.
        iniciais[campo] = campo->AsVariant();
        // On the first, a period may begin with its month.
        if (perto(campo) && campo->AsDateTime() == dia && (DayOf(dia) > 1 || !campo->FieldName.contains("Inicial", Qt::CaseInsensitive)))
            deHoje.insert(campo);
    }
    // From here on the class's own values count as untouched, so stored ones and a new day may
    // replace them.
    tocados.clear();
}

std::vector<TField *> TnpqPowerParam::DoDiaAnterior() const
{
    // Three conditions must hold together: proposed as today, not touched since, and still showing
    // dia.
    std::vector<TField *> campos;
    for (int i = 0; i < GetCount(); ++i)
        if (TField &campo = GetParams(i).Campo; deHoje.contains(&campo) && Intocado(campo) && campo.AsDateTime() == dia)
            campos.push_back(&campo);
    return campos;
}

TDateTime TnpqPowerParam::NovoDia() const
{
    // Without a candidate the server is not asked. The empty date returned here, and for an
    // unchanged day, reads as false in the callers' conditions.
    if (DoDiaAnterior().empty())
        return {};
    const TDateTime hoje = PegarDataServidor(true);
    return hoje == dia ? TDateTime() : hoje;
}

void TnpqPowerParam::SeguirDia(TDateTime hoje)
{
    // Lets change handlers tell this from typing through SeguindoDia; the flag falls back even
    // when a value is refused.
    const QScopedValueRollback agora(seguindo, true);
    // The list is complete before the first change, so altering the fields does not disturb the
    // loop.
    for (TField *campo : DoDiaAnterior()) {
        TnpqParamItem(*campo).SetValue(hoje);
        // The starting value moves along, otherwise VoltarAoInicio would bring the old day back.
        // Taking the field out of tocados lets it follow the next day as well.
        iniciais[campo] = hoje;
        tocados.erase(campo);
    }
    // Set last: if a field refuses the date, those not yet moved still match the old dia and can
    // be tried again.
    dia = hoje;
}

bool TnpqPowerParam::PerguntarPeloDia(TDateTime hoje, const QString &consequencia)
{
    QStringList nomes;
    for (const TField *campo : DoDiaAnterior())
        nomes << u'"' + campo->Caption() + u'"';
    const auto texto = [](TDateTime data) { return FormatDateTime("dd/mm/yyyy", data); };
    const bool muda = Confirma(QString("Esta janela está aberta desde %1, e hoje é %2. Mudar %3 para hoje?%4")
                                   .arg(texto(dia), texto(hoje), nomes.join(" e "), TemDados("\n\n", consequencia)));
    // A refusal empties deHoje, so NovoDia finds no candidates afterwards and the question is not
    // repeated.
    muda ? SeguirDia(hoje) : ManterDia();
    return muda;
}

void TnpqPowerParam::AtualizarParametro(const QString &nome)
{
    for (int i = 0; i < GetCount(); ++i)
        if (TField &campo = parametros.Fields(i); TnSelecao::Chave(campo.FieldName) == TnSelecao::Chave(nome) && Intocado(campo)) {
            GetParams(i).SetValue(Selecao().Param(nome));
            // Setting the value marked it as touched; without this the next program-wide choice
            // would pass it by.
            tocados.erase(&campo);
        }
}

void TnpqPowerParam::CampoMudou(TnClientDataSet &dados, TField &campo)
{
    // Marked before anything else, so rules and handlers called below already see the field as
    // touched.
    tocados.insert(&campo);
    TnDMCampos::CampoMudou(dados, campo);
    // Another company's branch may have the same number, but not the same name.
    for (int i = 0; i < GetCount(); ++i)
        if (TField &outro = parametros.Fields(i);
            &outro != &campo && outro.Definicao.LinkKeyFields.contains(TnSelecao::Chave(campo.FieldName), Qt::CaseInsensitive))
            parametros.AvisarConfiguracao(outro);
    // Comes last, when links that depend on this field have been announced as changed. During an
    // import the class's handler is left out.
    if (!Importacao())
        npqPowerParamParamChange(TnpqParamItem(campo));
}

void TnpqPowerParam::ConfigurarControles(TnFormulario &form)
{
    for (int i = 0; i < GetCount(); ++i) {
        TField &campo = parametros.Fields(i);
        // Handlers and choices are put into the definitions before the inherited method builds the
        // controls from them.
        campo.Definicao.OnEnter = [this](TField &c) { npqPowerParamParamEnter(TnpqParamItem(c)); };
        campo.Definicao.OnExit = [this](TField &c) { npqPowerParamParamExit(TnpqParamItem(c)); };
        npqPowerParamConfigurarFieldDef(TnpqParamItem(campo));
    }
    TnDMCampos::ConfigurarControles(form);
    // What depends on a parameter also depends on the value that it begins with.
    for (int i = 0; i < GetCount(); ++i)
        npqPowerParamParamChange(GetParams(i));
}

// ---- the process

namespace {

/// Speaks for nobody: under the jobs executor, messages go to the process and questions take their default.
class TnSemPessoa : public TnInterlocutor {
public:
    explicit TnSemPessoa(TnListaMensagem &mensagens) : mensagens(mensagens) {}
    int MessageDlg(const QString &texto, TnTipoDialogo tipo, const QStringList &, int padrao) override
    {
        // Indexed by the kind of dialog, so its order has to follow that enumeration.
        static constexpr TnTipoMensagem tipos[] = {ntMsgAviso, ntMsgErro, ntMsgInformacao, ntMsgConfirmacao};
        mensagens.Add(tipos[tipo], texto);
        return padrao;
    }

private:
    TnListaMensagem &mensagens;
};

}

void TnDMPowerParam::Iniciar()
{
    // The declaration can only switch these on; a true set by a constructor, as in
    // TnDMPowerParamInterno, stays.
    NaoCriarTrans |= Declaracao().NaoCriarTrans;
    NaoGravarIniParams |= Declaracao().NaoGravarIniParams;
    TnpqPowerParam::Iniciar();
}

// May be entered again while it runs. The guard object undoes its work however the action ends,
// and it outlives the log, which is declared after it.
void TnDMPowerParam::Ocupar(const std::function<void()> &acao)
{
    ConferirOpcoes();
    struct TnCorrida {
        explicit TnCorrida(TnDMPowerParam &processo) : processo(processo), semPessoa(processo.Mensagens)
        {
            // Only the outermost entry, going from 0 to 1, clears messages and progress; a nested
            // one, from 1 to 2, adds to what is there.
            if (processo.corridas++ == 0) {
                processo.Mensagens.Clear();
                if (processo.progresso)
                    processo.progresso->Recomecar();
            }
            if (jobs)
                anterior = SetInterlocutor(&semPessoa);
        }
        ~TnCorrida()
        {
            if (jobs)
                SetInterlocutor(anterior);
            // The objects go while the count is still 1, so Executando stays true until they are
            // released.
            if (processo.corridas == 1)
                processo.EsquecerObjetos();
            if (--processo.corridas == 0 && processo.progresso)
                processo.progresso->SetProgressoVisivel(0);
        }
        TnDMPowerParam &processo;
        TnSemPessoa semPessoa;
        // Read once, so constructor and destructor agree on whether the speaker was exchanged.
        const bool jobs = EhExecutorJobs();
        TnInterlocutor *anterior = nullptr;
    } corrida(*this);
    // What a person can start is remembered when it changes something; engines belong to somebody else's work.
    const bool motor = dynamic_cast<TnDMPowerParamInterno *>(this) && !Form();
    TnLogCorrida log({ClassName(), Caption(), PegarTipoObjeto()}, Dados(), !motor && !Declaracao().Menus.empty());
    try {
        acao();
    } catch (const std::exception &erro) {
        // A failure while writing the log is swallowed here, so the throw below still passes on
        // the original error.
        try {
            log.Terminar("Interrompido: " + MensagemDe(erro)); // some of it may stay
        } catch (const std::exception &) {
            // With the line down there is no entry, and the person has to know what went wrong first.
        }
        throw;
    }
    log.Terminar();
}

// TnProcesso hands in the class's own Executar. Values are completed and checked first, so neither
// the work nor AntesExecutar starts with a refused parameter.
void TnDMPowerParam::Rodar(const std::function<void()> &trabalho)
{
    const auto trabalhar = [&] {
        if (AntesExecutar)
            AntesExecutar();
        trabalho();
        if (DepoisExecutar)
            DepoisExecutar();
    };
    Ocupar([&] {
        ConfigurarAutoValor(nullptr);
        ConfigurarAutoRequerido(nullptr);
        ConfigurarCampo(nullptr);
        if (!IgnorarLookup() || Form()) // some engines are in the menu too
            TnAcessoEmpresas().Exigir(Dados(), true);
        ValidarDado();
        if (Form()) // code that runs it finds nothing in such a period; a person would wonder why
            ValidarPeriodos(Dados(), false);
        TnLogCorrida::Atual()->Anotar();
        // No transaction is opened here, and the log is ended by Ocupar alone.
        if (NaoCriarTrans) {
            trabalhar();
            return;
        }
        try {
            TnTransacao transacao;
            trabalhar();
            // Ended while the transaction is still open. If this or the commit throws, the
            // transaction object is already gone when the catch makes the log forget the run.
            TnLogCorrida::Atual()->Terminar();
            transacao.Commit();
        } catch (...) {
            TnLogCorrida::Atual()->Esquecer();
            throw;
        }
    });
}

bool TnDMPowerParam::ExecutarPeloUsuario()
{
    // The running check stands first, so a second click brings up no question.
    if (Executando() || !PodeComecar())
        return false;
    // Stored before the run, so the typed values are kept even when it fails.
    if (GuardaValores())
        GuardarParametros();
    try {
        Executar();
    } catch (...) {
        // What was collected before the error is told as well, ahead of the error itself.
        ContarMensagens();
        throw;
    }
    ContarMensagens();
    if (FecharDepoisExecutar && Form())
        Form()->Fechar();
    return true;
}

bool TnDMPowerParam::PodeComecar()
{
    // Either answer lets the run go on; only the dates differ.
    if (const TDateTime hoje = Form() ? NovoDia() : TDateTime())
        PerguntarPeloDia(hoje);
    return true;
}

void TnDMPowerParam::ContarMensagens()
{
    if (!MsgExibir && !MsgTreeExibir && !Mensagens.IsEmpty())
        nMessageDlg(Mensagens.Texto().trimmed(), Mensagens.TemErro() ? mtError : mtInformation);
}

bool TnDMPowerParam::ExecutaAoAbrir() const { return !NaoExecutarAutomatico && PegarOcultarParametros(); }

bool TnDMPowerParam::PegarOcultarParametros() const
{
    // A process without parameters answers true as well, so it may run as soon as its form
    // appears.
    for (int i = 0; i < GetCount(); ++i)
        if (GetParams(i).Campo.Definicao.Visible)
            return false;
    return true;
}

TnFraProgresso &TnDMPowerParam::Progresso()
{
    // Made on first use. Until then the pointer is null, which is why Ocupar and Cancelado test
    // it.
    if (!progresso)
        progresso = CriarProgresso();
    return *progresso;
}

// ---- values kept for the next time

QString TnDMPowerParam::SecaoINI() const { return PegarSectionUsuario(ClassName()); }

bool TnDMPowerParam::Guarda(const TField &campo) const
{
    // Used for writing and reading alike. Passwords, encrypted and hidden fields stay out of the
    // file, and so does anything that Selecao already supplies.
    const TnFieldDefinicao &definicao = campo.Definicao;
    return campo.InUpdate && definicao.Visible && definicao.PasswordChar.isEmpty() && !definicao.Criptografar
        && !Selecao().Tem(campo.FieldName);
}

void TnDMPowerParam::GuardarParametros() const
{
    TnINI ini = CriarINIModuloCfg();
    for (int i = 0; i < GetCount(); ++i)
        if (const TnpqParamItem item = GetParams(i); Guarda(item.Campo))
            ini.Gravar(SecaoINI(), item.Alias(), item.AsString());
}

void TnDMPowerParam::LerGuardados()
{
    const TnINI ini = CriarINIModuloCfg();
    Dados().DisableControls();
    for (int i = 0; i < GetCount(); ++i) {
        const TnpqParamItem item = GetParams(i);
        // A stored value may replace a starting one, but not one set since. Once read, the field
        // counts as touched and no longer follows the day.
        if (!Guarda(item.Campo) || !Intocado(item.Campo) || !ini.Existe(SecaoINI(), item.Alias()))
            continue;
        try {
            const QString texto = ini.Ler(SecaoINI(), item.Alias());
            item.SetValue(texto.isEmpty() ? Variant() : Variant(texto)); // a blank code is none, not one that is looked up
        } catch (const Exception &) {
            // Kept when the parameter was of another kind.
        }
    }
    Dados().EnableControls();
}

void TnDMPowerParam::ConfigurarControles(TnFormulario &form)
{
    // Has to come before the stored values are read: a field filled from them counts as touched,
    // and its starting date would not move on.
    if (const TDateTime hoje = NovoDia()) // its last form was another day's
        SeguirDia(hoje);
    if (GuardaValores())
        LerGuardados();
    form.CriarToolButton(
            "Executar", "Executar o processo", "F9; Ctrl+Enter", [this] { ExecutarPeloUsuario(); }, "executar")
        .Name = "ActionExecutar";
    TnpqPowerParam::ConfigurarControles(form);
}

void TnDMPowerParam::LimparParamsINI()
{
    VoltarAoInicio();
    if (!GuardaValores())
        return;
    TnINI ini = CriarINIModuloCfg();
    // The reference points to the name kept in the field, so it outlives the temporary item.
    // Entries are removed whether or not Guarda would still accept the field.
    for (int i = 0; i < GetCount(); ++i)
        if (const QString &alias = GetParams(i).Alias(); ini.Existe(SecaoINI(), alias))
            ini.Apagar(SecaoINI(), alias);
}
