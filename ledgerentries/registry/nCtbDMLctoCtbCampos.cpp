// The entry registry: what happens in its fields while a person types.
#include "nCampoNaTela.h"
#include "nConfirma.h"
#include "nControleFieldsManutencaoTela.h"
#include "nCtbDMLctoCtb_U.h"
#include "nCtbRotinas.h"
#include "nCtbSConsts.h"
#include "nCtbTipos.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPeriodoDigitado.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilControleExercicioSocialCtb_U.h"
#include "nUtilControleLctoPadrao_U.h"
#include "nUtilInclusao.h"
#include "nUtilOpcaoMoedaFuncional_U.h"
#include <QRegularExpression>

using namespace nCtbRotinas;
using namespace nUtilControleExercicioSocialCtb_U;
using nUtilControleLctoPadrao_U::ControleLctoPadrao;
using nUtilOpcaoMoedaFuncional_U::ControleOpcaoMoedaFuncional;

namespace nCtbDMLctoCtb_U {

/// While a row is being edited.
static void AoSair(TnCampoMapa &campo, std::function<void()> acao)
{
    campo->Definicao.OnExit = [acao = std::move(acao)](TField &saiu) {
        if (saiu.DataSet().Editando())
            acao();
    };
}

void TnCtbDMLctoCtb::LigarCampos()
{
    // Automatic filling is meant for typing: imports and field maintenance bring their own values,
    // which must not be overwritten.
    const auto pelaPessoa = [this] { return !Importacao() && !TnControleFieldsManutencaoTela::EmManutencao(*this); };
    for (const TnLado &lado : Lados()) {
        TField &conta = Campo(lado.Campo);
        conta.OnSetText = [this](TField &campo, const QString &texto) { DigitarConta(campo, texto); };
        conta.Definicao.OnFiltrarLink = [this](const TField &, QString &condicao) { Add(condicao, FiltroContas(), " and "); };
        conta.OnChange = [=, this](TField &campo) {
            if (pelaPessoa() && Form() && !EhCloud() && !campo.IsNull())
                PreencherComplemento();
        };
    }
    Lcto.CODIGOHISTCTB->OnSetText = CODIGOHISTCTBSetText;
    Lcto.CODIGOHISTCTB->Definicao.OnFiltrarLink = [this](const TField &, QString &condicao) { Add(condicao, FiltroHistoricos(), " and "); };
    Lcto.CODIGOHISTCTB->OnChange = [=, this](TField &) {
        if (!pelaPessoa() || !ComPessoa() || Lcto.COMPLHIST->ReadOnly)
            return;
        // What another history had in more places than this one would stand behind its text.
        const QString texto = Lcto.COMPLHIST.AsString();
        // Parts are cut only if the text ends with '|', so free text behind the last part is kept.
        // With two places in the new history, "A|B|C|" has three bars and becomes "A|B|".
        if (const qsizetype lugares = GetHistorico().count('['); lugares > 0 && texto.endsWith('|') && texto.count('|') > lugares)
            Lcto.COMPLHIST = texto.section('|', 0, int(lugares) - 1) + '|';
        PreencherComplemento();
    };
    TnPeriodoDigitado::Usar(Lcto.DATALCTOCTB.Field(), [this] { // it may be that of this window alone
        return TnPeriodoDigitado::Entre(DataInicialSelecao(), DataFinalSelecao(), Lcto.DATALCTOCTB.AsDateTime());
    });
    Lcto.DATALCTOCTB->OnChange = Lcto.CODIGOLCTOPROG->OnChange = [this](TField &) { AtualizarGridLctosProgramados(); };
    Lcto.CHAVELCTOCTB->OnSetText = [this](TField &, const QString &texto) { DigitarChave(texto); };
    Lcto.TRANSCTB->OnSetText = [this](TField &, const QString &texto) { DigitarTransacao(texto); };
    Lcto.TRANSCTB->OnGetText = [this](TField &campo, QString &texto, bool mostrar) {
        // The word is for display only; the field stays null, and so does the text offered for
        // editing.
        texto = mostrar && Inserindo() && campo.IsNull() ? QString("Nova...") : campo.AsString();
    };
    AoSair(Lcto.TRANSCTB, [this] { AssumirTransacao(Lcto.TRANSCTB.AsInteger()); });
    AoSair(Lcto.DATALCTOCTB, [this] { SairDaData(); });
    AoSair(Lcto.CODIGOLCTOPROG, [this] { SairDoLctoProg(); });
    AoSair(Lcto.COMPLHIST, [this] {
        const QString texto = Lcto.COMPLHIST.AsString();
        // Text without '|' was typed as a whole and still has to be put in its place among the
        // parts. In a stored entry this happens only if the text differs from the stored one.
        if (!texto.isEmpty() && !texto.contains('|') && (Inserindo() || texto != Lcto.COMPLHIST->OldValue().AsString()))
            PreencherComplemento(true);
    });
    LigarMoeda();
}

/// The quote, the value in the functional currency and the value in reais follow each other: of the amounts, the one that wasn't typed
/// last. Whoever only passes through them changes none: reais were typed to the cent, or differ on purpose. An entry in reais alone has
/// a 0 in the currency.
void TnCtbDMLctoCtb::LigarMoeda()
{
    TnCampoMapa &cotacao = Lcto.COTACAOMOEDA, &moeda = Lcto.VALORLCTOMOEDA, &reais = Lcto.VALORLCTOCTB;
    const auto completa = [&] { return cotacao.AsFloat() != 0; };
    // With a quote of 5.20, 100.00 in the currency gives 520.00 in reais. If the quote or the
    // other amount is missing, this and the reverse formula hand back the value already there, so
    // nothing is wiped.
    const auto emReais = [&, completa] {
        return completa() && moeda.AsFloat() != 0 ? Variant(RoundValor(cotacao.AsFloat() * moeda.AsFloat())) : reais.AsVariant();
    };
    const auto naMoeda = [&, completa] {
        return completa() && reais.AsFloat() != 0 ? Variant(RoundValor(reais.AsFloat() / cotacao.AsFloat())) : moeda.AsVariant();
    };
    sugestoes.Seguir("COTACAOMOEDA", {"DATALCTOCTB", "CODIGOESTAB", "CONTACTBDEB", "CONTACTBCRED"}, [this] { return CotacaoDoDia(); });
    sugestoes.Seguir("VALORLCTOCTB", {"COTACAOMOEDA", "VALORLCTOMOEDA"}, emReais);
    sugestoes.Seguir("VALORLCTOMOEDA", {"COTACAOMOEDA", "VALORLCTOCTB"}, naMoeda);
    const auto calcular = [this](const char *valor) {
        const TnSugestoes::TnPedida pedida;
        sugestoes.Sugerir(valor);
    };
    // The last quote other than zero is remembered. If 5.20 is emptied and 5.20 is suggested
    // again, nothing counts as changed; if 5.30 comes instead, it is compared with 5.20 and the
    // reais are recalculated.
    const auto ver = [this] { // an emptied quote is about to be replaced
        const double antes = moedaVista.Cotacao;
        moedaVista = MoedaDaLinha();
        if (moedaVista.Cotacao == 0)
            moedaVista.Cotacao = antes;
    };
    const auto completarMoeda = [=, &moeda, &reais] {
        // Null and 0 differ here: a null amount is still to be worked out, while a 0 says that the
        // entry is in reais alone and must stay.
        if (moeda.IsNull() && reais.AsFloat() != 0 && completa())
            calcular("VALORLCTOMOEDA");
    };
    const auto completar = [=, this] {
        const TnMoeda agora = MoedaDaLinha();
        // Zero covers null as well, and completarMoeda tells them apart. Otherwise the reais are
        // recalculated only if they are missing, or if the quote or the currency amount changed
        // since last seen: 100.00 at 5.00 moved to 5.10 gives 510.00, while reais typed as 499.99
        // survive someone tabbing through. If the currency amount itself still follows the reais,
        // the reais are left as the source.
        if (agora.NaMoeda == 0)
            completarMoeda();
        else if (agora.Cotacao != 0 && !sugestoes.Acompanha("VALORLCTOMOEDA")
                 && (agora.EmReais == 0 || agora.Cotacao != moedaVista.Cotacao || agora.NaMoeda != moedaVista.NaMoeda))
            calcular("VALORLCTOCTB");
        ver();
    };
    cotacao->Definicao.OnEnter = [=, this](TField &) {
        SugerirCotacaoMoeda();
        if (moedaVista.Cotacao == 0) // the first one moves no amount
            ver();
    };
    AoSair(cotacao, completar);
    AoSair(moeda, completar);
    AoSair(reais, [=, this, &moeda, &reais] {
        if (!UtilizaMoedaFuncional())
            return;
        // Either amount may have been rounded from the other.
        if (moeda.AsFloat() == 0)
            completarMoeda();
        else if (MoedaDaLinha() != moedaVista && emReais().AsFloat() != RoundValor(reais.AsFloat())
                 && naMoeda().AsFloat() != RoundValor(moeda.AsFloat()))
            nShowMessage("O valor em Real não esta fechando com o valor da moeda Estrangeira!");
        ver();
    });
}

TnCtbDMLctoCtb::TnMoeda TnCtbDMLctoCtb::MoedaDaLinha() const
{
    return {Lcto.COTACAOMOEDA.AsFloat(), Lcto.VALORLCTOMOEDA.AsFloat(), Lcto.VALORLCTOCTB.AsFloat()};
}

// ---- key and date

bool TnCtbDMLctoCtb::Procurar(int64_t chave)
{
    const int64_t empresa = PegarCodigoEmpresa();
    // The selected period is part of the search, so an entry that exists outside it counts as not
    // found.
    FetchRegistros("t_t.CODIGOEMPRESA = :EMPRESA and t_t.CHAVELCTOCTB = :CHAVE and t_t.DATALCTOCTB between :DE and :ATE",
                   {empresa, chave, DataInicialSelecao(), DataFinalSelecao()});
    return nClientDataSet.Locate(ChavePrimaria(), VariantList{empresa, chave});
}

/// What is typed as a key leads to another entry.
bool TnCtbDMLctoCtb::PodeDeixarAlteracao() const
{
    // Only changes to a stored entry lead to the question; a new one, or an untouched row, is left
    // without asking.
    return nClientDataSet.State() != dsEdit || !nClientDataSet.Modified()
        || ConfirmaSemVolta("Deseja descartar as alterações deste lançamento?");
}

void TnCtbDMLctoCtb::DigitarChave(const QString &texto)
{
    // With no form, or during an insertion outside the search mode, the text is the key itself. In
    // the other cases it is a search and must not be written to the field.
    if (!Form() || (Inserindo() && !ChecarPerfCadNaoTrazNada())) {
        Lcto.CHAVELCTOCTB = texto;
        return;
    }
    if (!PodeDeixarAlteracao())
        return;
    // The edition has to end before other rows are fetched, and the person has already agreed to
    // lose it.
    nClientDataSet.Cancel();
    if (!Procurar(VarToIntDef(Trim(texto))))
        nShowMessage(LancamentoNaoEncontrado);
}

void TnCtbDMLctoCtb::IrParaLancamento(int64_t chave)
{
    // A new entry with data is stored first. If that is refused by an exception, the jump doesn't
    // happen and the typing stays on the screen.
    if (Inserindo() && nClientDataSet.Modified())
        nClientDataSet.Post();
    nClientDataSet.Cancel();
    if (Procurar(chave))
        return;
    CarregarUltimosLctoUsuario(); // it went with its document, say
    nShowMessage(LancamentoNaoEncontrado);
}

void TnCtbDMLctoCtb::SairDaData()
{
    ChecarConfigurarCampo("DATALCTOCTB");
    // The date last seen is replaced and compared in one step. For a stored entry an unchanged
    // date ends here; a new one goes on each time, because its period and its complement may still
    // be open.
    const bool mesma = std::exchange(dataVista, Data()) == Data();
    if (!Data() || (mesma && !Inserindo()))
        return;
    if (!Importacao()) {
        if (CampoComFoco() != &Lcto.DATALCTOCTB.Field()) // who stores from within it is refused for that anyway
            ExigirPeriodoSelecionado();
        PreencherComplemento(true); // its month may have been missing
    } else if (UsaTransacao()) {
        // An import isn't held to the selected period here; its date is checked against the
        // transaction instead.
        ConferirDataDaTransacao();
    }
    if (!EhOptanteIFRS())
        return;
    // The control is shared, so company and date have to be set before its situation is asked for.
    TControleExercicioSocialCtb &exercicio = ControleExercicioSocialCtb();
    exercicio.SetCodigoEmpresa(PegarCodigoEmpresa());
    exercicio.Database = Data();
    const QString daData = exercicio.SituacaoExercicio() == tseReelaborado ? "AA" : Data() == Config().DataOpcaoIFRS ? "AI" : "";
    // origemDaData remembers that the date chose the origin. When a later date calls for neither
    // AA nor AI, the origin returns to CB only if an earlier date had set it or the stored entry's
    // date was changed, and only if it still is AA or AI. Another origin picked by the person is
    // kept.
    if (!daData.isEmpty())
        Lcto.CODIGOORIGLCTOCTB = origemDaData = daData;
    else if (!std::exchange(origemDaData, {}).isEmpty() || (!Inserindo() && Data() != Lcto.DATALCTOCTB->OldValue().AsDateTime()))
        if (InStrArray(Lcto.CODIGOORIGLCTOCTB.AsString(), {"AA", "AI"}))
            Lcto.CODIGOORIGLCTOCTB = "CB";
}

// ---- accounts

Variant TnCtbDMLctoCtb::MascGrupos() const { return PegarMascGrupos(PegarCodigoEmpresa()); }

QString TnCtbDMLctoCtb::ProcurarApelido(const QString &apelido) const
{
    return nCtbRotinas::ProcurarApelido(PegarCodigoEmpresa(), MascGrupos(), apelido);
}

void TnCtbDMLctoCtb::DigitarConta(TField &campo, const QString &texto)
{
    int64_t conta = 0;
    if (VerificarContaCtbInscrFederal(campo, texto, PegarCodigoEmpresa()))
        return;
    // Text with a dot, or that is no number, is looked up as a nickname: "120" is taken as account
    // 120, while "1.1.01" goes to ProcurarApelido. An unknown nickname throws. Empty text leaves
    // the account at 0, which is stored as null.
    if (!texto.isEmpty() && (texto.contains('.') || !TryStrToInt(Trim(texto), conta)) && !TryStrToInt(ProcurarApelido(texto), conta))
        throw EnField(campo, nCtbSConsts::nCtbSApelidoInexistente);
    campo = conta != 0 ? Variant(conta) : Variant();
}

QString TnCtbDMLctoCtb::FiltroContas()
{
    if (!EhOptanteIFRS())
        return {};
    // LN accounts serve both books; beside them come those of the entry's own type. For type LF
    // the condition reads in ('LN', 'LF').
    return "TIPOCONTROLECONTABIL in ('LN', " + ValorParaSQL(Lcto.TIPOLANCAMENTO.AsString()) + ")";
}

// True if a definition of type 4, 5 or 10 to 22 reaches the account, which must be of TIPOCONTA 2.
// The definition may stand on the account itself or on a group above it by classification, so one
// on a group covers the accounts beneath it.
bool TnCtbDMLctoCtb::ContaDePartidaDobrada(int64_t conta) const
{
    return !Importacao()
        && PegarTemRegistro(
            "DEFPLANOESPEC DP join PLANOESPEC PE on PE.CODIGOEMPRESA = DP.CODIGOEMPRESA and PE.CONTACTB = DP.CONTACTB "
            "join PLANOESPEC C on C.CODIGOEMPRESA = DP.CODIGOEMPRESA and C.TIPOCONTA = 2",
            "DP.CODIGOEMPRESA = :EMPRESA and C.CONTACTB = :CONTA and (DP.TIPOCONTA in (4, 5) or DP.TIPOCONTA between 10 and 22) "
            "and (C.CONTACTB = PE.CONTACTB or PE.TIPOCONTA <> 2 and "
                + SqlNoGrupo("C.CLASSIFCONTA", "PE.CLASSIFCONTA") + ")",
            {PegarCodigoEmpresa(), conta});
}

// ---- the functional currency

bool TnCtbDMLctoCtb::UtilizaMoedaFuncional() const
{
    // This also prepares the shared control: CotacaoDoDia and AjustarLabelValorMoedaFuncional read
    // from it right after this call and rely on the company, establishment and date left here.
    // Without a company or a date the answer is no.
    auto &opcao = ControleOpcaoMoedaFuncional();
    opcao.CodigoEmpresa = PegarCodigoEmpresa();
    opcao.CodigoEstab = Lcto.CODIGOESTAB.AsInteger();
    opcao.DataOpcao = Data();
    return opcao.CodigoEmpresa != 0 && opcao.DataOpcao && opcao.UtilizaMoedaFunc();
}

int64_t TnCtbDMLctoCtb::GetTipoCotacaoMoeda() const
{
    // The set keeps distinct types. One filled account decides alone and two must agree; an
    // account without a type counts as tccNenhuma, so it disagrees with one that has a type.
    std::set<int64_t> tipos;
    for (const TnLado &lado : Lados())
        if (Conta(lado) != 0)
            tipos.insert(VarToIntDef(DaConta(Conta(lado), "TIPOCOTACAO"), nCtbTipos::tccNenhuma));
    return tipos.size() == 1 ? *tipos.begin() : nCtbTipos::tccNenhuma;
}

Variant TnCtbDMLctoCtb::CotacaoDoDia() const
{
    if (!UtilizaMoedaFuncional())
        return {};
    const double cotacao = ControleOpcaoMoedaFuncional().Cotacao().GetUltimaCotacaoValida(GetTipoCotacaoMoeda());
    // A quote of 0 becomes null, so the field stays empty and SugerirCotacaoMoeda can try again
    // later.
    return cotacao != 0 ? Variant(cotacao) : Variant();
}

/// Also after it was emptied: nothing is in the currency without it. A stored entry that never had one keeps its amounts as they are.
void TnCtbDMLctoCtb::SugerirCotacaoMoeda()
{
    if (!nClientDataSet.Editando() || !Lcto.COTACAOMOEDA.IsNull() || (!Inserindo() && Lcto.COTACAOMOEDA->OldValue().IsNull()))
        return;
    const TnSugestoes::TnPedida pedida;
    sugestoes.Sugerir("COTACAOMOEDA");
    if (!Lcto.COTACAOMOEDA.IsNull())
        SelecionarConteudo("COTACAOMOEDA");
}

void TnCtbDMLctoCtb::LimparCamposMoedaFuncional()
{
    // The two null checks come first because they spare the question to the shared control when
    // there is nothing to clear.
    if ((Lcto.COTACAOMOEDA.IsNull() && Lcto.VALORLCTOMOEDA.IsNull()) || UtilizaMoedaFuncional())
        return;
    EdClearField("COTACAOMOEDA");
    EdClearField("VALORLCTOMOEDA");
}

// ---- histories

QString TnCtbDMLctoCtb::GetHistorico() const
{
    return PegarValorCampo("HISTORICOCTB", "DESCRHISTCTB", "CODIGOHISTCTB = :HISTORICO", {Lcto.CODIGOHISTCTB.AsVariant()}).AsString();
}

QString TnCtbDMLctoCtb::FiltroHistoricos() const
{
    // The groups of both accounts are joined, so a history group linked to either side is included
    // in the filter.
    const auto grupos = ExecutarSQL(
        "select distinct CODIGOGRUPOHISTCTB from PLESPGRHISTCTB where CODIGOEMPRESA = :EMPRESA and CONTACTB in (:DEBITO, :CREDITO)",
        {PegarCodigoEmpresa(), Conta(Debito), Conta(Credito)});
    return FilterInterval("CODIGOGRUPOHISTCTB", MontarInclusao(GetFieldRecordValues(*grupos, "CODIGOGRUPOHISTCTB")));
}

/// What the names in a history stand for. The accounts are those of the entry.
QHash<QString, QString> TnCtbDMLctoCtb::ValoresDoHistorico(TDateTime data) const
{
    QHash<QString, QString> valores;
    for (const auto &[nome, lado] : {std::pair(QString("DICTEXTOCONTADEB"), Debito), {"DICTEXTOCONTACRED", Credito}}) {
        const QString descricao = DaConta(Conta(lado), "DESCRCONTA").AsString();
        valores.insert({{nome, descricao}, {nome + "LOWER", descricao.toLower()}, {nome + "UPPER", descricao.toUpper()}});
    }
    // For 15/01/2024 the previous month is 12/2023 and the current one 01/2024. Without a date the
    // values are empty but the names stay in the table, so they still count as known.
    for (const auto &[nome, meses] : {std::pair("DICDATAMESANOANTERIOR", -1), {"DICDATAMESANOATUAL", 0}})
        valores[nome] = data ? FormatDateTime("mm/yyyy", IncMonth(data, meses)) : QString();
    return valores;
}

/// The complement of a standard entry may hold such names itself.
void TnCtbDMLctoCtb::PreencherNomes()
{
    QString complemento = Lcto.COMPLHIST.AsString();
    if (!complemento.contains('[') || Lcto.COMPLHIST->ReadOnly)
        return;
    // A name without a value stays in the text, to be filled by a later call when the date or the
    // account is there. The brackets keep DICTEXTOCONTADEB from matching inside
    // DICTEXTOCONTADEBLOWER.
    for (const auto &[nome, valor] : ValoresDoHistorico(Data()).asKeyValueRange())
        if (!valor.isEmpty())
            complemento.replace('[' + nome + ']', valor, Qt::CaseInsensitive);
    if (complemento != Lcto.COMPLHIST.AsString())
        Lcto.COMPLHIST = complemento;
}

/// On request only the parts that are still empty, or that have the month of a date that was typed before.
void TnCtbDMLctoCtb::PreencherComplemento(bool soVazias)
{
    PreencherNomes();
    if (Lcto.CODIGOHISTCTB.IsNull() || Lcto.COMPLHIST->ReadOnly)
        return;
    const QHash<QString, QString> valores = ValoresDoHistorico(Data());
    // These are the values of the former date, taken before dataDoComplemento moves on to the
    // present one. They show which months were filled in automatically and may be replaced.
    const QHash<QString, QString> antes = ValoresDoHistorico(Inserindo() ? dataDoComplemento : Lcto.DATALCTOCTB->OldValue().AsDateTime());
    dataDoComplemento = Data();

    static const QRegularExpression lugar(R"(\[([^\]]*)\])");
    QStringList nomes;
    for (const QRegularExpressionMatch &achado : lugar.globalMatch(GetHistorico().toUpper()))
        nomes << achado.captured(1);
    QStringList partes = Lcto.COMPLHIST.AsString().split('|');
    // Parts belong to places by position. For "[DICDATAMESANOATUAL] [NUMERO]" the lone text "123"
    // gets an empty part in front of it, and in January 2024 the result is "01/2024|123|".
    if (partes.size() == 1 && !partes[0].isEmpty()) // typed over the others: it is what no name stands for
        if (const auto livre = std::ranges::find_if(nomes, [&](const QString &nome) { return !valores.contains(nome); });
            livre != nomes.end())
            partes = QStringList(livre - nomes.begin(), QString()) + partes;
    QString complemento;
    bool conhecido = false;
    for (const QString &nome : std::as_const(nomes)) {
        const QString parte = partes.isEmpty() ? QString() : partes.takeFirst(), valor = valores.value(nome);
        // A month that equals the one of the former date doesn't count as typed: going from March
        // to April 2024, "03/2024" gives way to "04/2024".
        const bool digitada = !parte.isEmpty() && !(nome.startsWith("DICDATA") && parte == antes.value(nome));
        // A part that already contains the value is kept with whatever was typed around it. An
        // unknown name has an empty value, which any text contains, so its part is kept too.
        complemento += (parte.contains(valor, Qt::CaseInsensitive) || (soVazias && digitada) ? parte : valor) + "|";
        conhecido |= valores.contains(nome);
    }
    // A history without any known name leaves the complement untouched. Text beyond the last place
    // is put back at the end.
    if (conhecido)
        Lcto.COMPLHIST = complemento + partes.join('|');
}

// ---- standard entries

bool TnCtbDMLctoCtb::UsaProgramados() const
{
    const auto &padrao = ControleLctoPadrao();
    // The control is shared and serves one dataset at a time; while another one holds it, standard
    // entries aren't offered here.
    return padrao.LancaProg && (!padrao.CdsLctoProg || padrao.CdsLctoProg == &nClientDataSet);
}

void TnCtbDMLctoCtb::SairDoLctoProg()
{
    if (!Inserindo() && Lcto.CODIGOLCTOPROG.AsInteger() == programaDaLinha)
        return; // it was filled in when it was made
    if (Lcto.CODIGOLCTOPROG.IsNull()) {
        EdFocusedField("CODIGOLCTOPROG");
        throw EnField("CODIGOLCTOPROG", "O código do Lançamento Programado é Obrigatório");
    }
    // Leaving the field again with the same programme in progress must not fill the entry a second
    // time. Only a finished sequence or another code starts a new load.
    const bool emUso = ControleLctoPadrao().VerificarSequencia(false);
    if (!emUso || ControleLctoPadrao().CodigoLctoProgramado != Lcto.CODIGOLCTOPROG.AsInteger()) {
        ControleLctoPadrao().LimparChaveOld();
        InserirLctoProg();
    }
}

void TnCtbDMLctoCtb::InserirLctoProg()
{
    if (Lcto.CODIGOLCTOPROG.AsInteger() == 0)
        return;
    auto &padrao = ControleLctoPadrao();
    padrao.CodigoEmpresa = PegarCodigoEmpresa();
    padrao.CodigoLctoProgramado = Lcto.CODIGOLCTOPROG.AsInteger();
    padrao.CdsLctoProg = &nClientDataSet;
    // If establishment 1 was typed and a programme brought 3, then 1 is put back before the next
    // programme loads, so that 3 isn't taken for the person's choice.
    if (estabAntesDoPrograma) // what another programme brought goes with it
        Lcto.CODIGOESTAB = *std::exchange(estabAntesDoPrograma, std::nullopt);
    const Variant estab = Lcto.CODIGOESTAB.AsVariant();
    padrao.VerificarCarregarDados();
    // A disabled field after loading means that the programme supplied the establishment. The
    // value from before the load is then kept for the next change of programme.
    if (!Lcto.CODIGOESTAB->Definicao.Enabled)
        estabAntesDoPrograma = estab;
    programaDaLinha = padrao.CodigoLctoProgramado;
    if (Lcto.CODIGOESTAB.IsNull() && padrao.SeqProg > 1 && ultimo) // the person's, for the whole programme
        Lcto.CODIGOESTAB = ultimo->CodigoEstab;
    FocalizaCamposLctoPadrao();
}

void TnCtbDMLctoCtb::FocalizaCamposLctoPadrao()
{
    for (const char *campo : {"CODIGOESTAB", "DATALCTOCTB"}) // they stand before the document's number, and nothing is stored without them
        if (Campo(campo).IsNull() && EdEnabledField(campo))
            return EdFocusedField(campo);
    // The first field that is on the form and still enabled gets the focus. If the programme
    // filled in all of these, only the amount is left to type.
    for (const char *campo : {"CODIGOESTAB", "NUMERODCTO", "DATALCTOCTB", "CODIGOHISTCTB", "CONTACTBDEB", "CONTACTBCRED", "COMPLHIST"})
        if (EdFindFieldControl(campo) && EdEnabledField(campo))
            return EdFocusedField(campo);
    EdFocusedField("VALORLCTOCTB");
}

}
