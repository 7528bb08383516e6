/*
 * Keeps the month's parcels of Lei 5005 as editable sheets: each loads its fiscal operations into
 * cdsParc, puts starting values where nothing is stored, and derives the remaining rows. The map
 * linhas leads from an operation to its row's bookmark, and Calcular reads and writes values
 * through it. Once open, a parcel hooks the dataset's post events, so an edit marks its row as
 * typed and recalculates the sheet, while deveCalcular keeps the calculation's own posts from
 * starting another. Abrir must come before Gravar. The context opens, validates and saves the
 * parcels together, with one transaction for the saving.
 */
#include "nUtilManutencaoValoresLei5005ICMSDF_U.h"
#include "nDateUtil.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include <QRegularExpression>
#include <QScopeGuard>

namespace nUtilManutencaoValoresLei5005ICMSDF_U {

namespace {

// Display text only: the field ALTERADOMANUALMENTE decides whether a value was typed. DoBeforePost
// finds the suffix by this exact text to remove it.
constexpr const char *SufixoManual = " (Valor alterado manualmente)";
constexpr int Comum = 1, Destaque = 2;

/// The fiscal operation of each parcel's first line; the others follow in steps of 5.
constexpr int64_t PrimeiraOperacao[] = {104225, 104455, 104580, 104705, 104340};
// This code is out of step with the others: its distance from 104340 is 238, which 5 does not
// divide. GetTipoOperacao therefore tests for it first.
constexpr int64_t OperacaoDebitoBebidas = 104578;

// Each title goes right above the row of its operation.
constexpr std::pair<TnTipoOperacaoLei50005, const char *> Cabecalhos[] = {
    {opleiValorTotalBCo, "CRÉDITOS"}, {opleiValorTotalVI, "DÉBITOS"}, {opleiValorApuracaoDebito, "ICMS"}};

// Removes "ICMS" together with one digit that follows it directly, so "ICMS1 Valor" becomes
// "Valor", while a plain "ICMS" stays.
QString AjustarDescrOperacaoFis(QString descricao)
{
    static const QRegularExpression parcela("ICMS\\d");
    return Trim(descricao.remove(parcela));
}

// The guard locks the description again even when the action throws. Without a callback the action
// simply runs.
void ComDescricaoLivre(const TnHabilitarEdicaoDescricao &habilitar, const std::function<void()> &acao)
{
    if (!habilitar)
        return acao();
    habilitar(true);
    const auto fim = qScopeGuard([&] { habilitar(false); });
    acao();
}

}

// Has two uses. DoAfterPost marks a posted row as typed if its operation is listed here, and
// SetValorParc then leaves such a marked row alone. Operations outside the list, such as the
// percentages, credits and debits, are overwritten by each calculation even if someone edits them.
bool DeveIgnorarRecalculoOperacao(TnTipoOperacaoLei50005 operacao)
{
    static constexpr TnTipoOperacaoLei50005 mantidas[] = {opleiValorTotalVTB,
                                                          opleiValorTotalVCv,
                                                          opleiValorTotalBCo,
                                                          opleiValorTotalBCdasEntradas,
                                                          opleiValorTotalBasedeCalculoVINT,
                                                          opleiAliquotadeCreditoVINT,
                                                          opleiValorTotalBasedeCalculoVI,
                                                          opleiAliquotadeCreditoVI,
                                                          opleiValorTotalVI,
                                                          opleiAliquotaDebitoVI,
                                                          opleiValorTotalVINT,
                                                          opleiAliquotaDebitoVINT,
                                                          opleiValorTotalVendasInternasBebidas,
                                                          opleiAliquotaDebitoBebidas};
    return std::ranges::count(mantidas, operacao);
}

// ---- loading a parcel

TnTipoOperacaoLei50005 TnLei5005IcmsDFParcelaPadrao::GetTipoOperacao(int64_t codigoOperacaoFis) const
{
    if (EhDeBebidas() && codigoOperacaoFis == OperacaoDebitoBebidas)
        return opleiValorDebitoBebidas;
    const int64_t distancia = codigoOperacaoFis - PrimeiraOperacao[numero - 1], linha = distancia / 5 + 1;
    const TnOperacao ultima = EhDeBebidas() ? opleiAliquotaDebitoBebidas : opleiValorApuracaoCredito;
    return distancia >= 0 && distancia % 5 == 0 && linha <= ultima ? TnOperacao(linha) : opleiInvalida;
}

void TnLei5005IcmsDFParcelaPadrao::Abrir(const TnLei5005IcmsDFParcelaReq &pedido)
{
    if (!pedido.Repo->EstabExiste(pedido.Dados.CodigoEmpresa, pedido.Dados.CodigoEstab))
        throw Exception("Empresa/Filial inválidas");
    // When a parcel is opened again, the original handlers must be back before AssumirEventos
    // runs. Otherwise it would save this parcel's own handler as the original, which would then
    // call itself without end.
    DevolverEventos();
    req = pedido;
    AplicarAcaoCdsParc([&] {
        CarregarCdsParc();
        // Stored values win: starting values are put in only when no operation of the month has
        // any.
        if (inserindo)
            CarregarValoresIniciais();
        Calcular();
    });
    cdsParc.SetIndexFieldNames("ORDEM");
    cdsParc.First();
    // Comes last, so that the rows posted while loading are not taken for edits. If loading
    // throws, the parcel stays closed and Gravar refuses it.
    AssumirEventos();
}

void TnLei5005IcmsDFParcelaPadrao::AplicarAcaoCdsParc(const std::function<void()> &acao)
{
    // The action may move the cursor freely, and a successful one ends on the row where it began.
    // The guard restores the controls and deveCalcular on an exception too. Calls must not be
    // nested, as the inner one would switch deveCalcular back on while the outer is still at work.
    const TnClientDataSet::TBookmark atual = cdsParc.GetBookmark();
    cdsParc.DisableControls();
    deveCalcular = false;
    const auto fim = qScopeGuard([&] {
        deveCalcular = true;
        cdsParc.EnableControls();
    });
    acao();
    cdsParc.GotoBookmark(atual);
}

void TnLei5005IcmsDFParcelaPadrao::CarregarCdsParc()
{
    // The bookmarks belong to the rows that are emptied next, so both go together.
    linhas.clear();
    cdsParc.EmptyDataSet();
    inserindo = true;
    const auto guardadas = req.Repo->GetTotaisParcela(req.Dados, GetClassifOperacaoFis());
    guardadas->ForEach([&] {
        InserirLinha(*guardadas);
        // One stored row is enough to make this false for good. An empty result leaves it true.
        inserindo = inserindo && (*guardadas)["CODIGOEMPRESA"].IsNull();
    });
}

void TnLei5005IcmsDFParcelaPadrao::InserirCabecalho(TnOperacao seguinte)
{
    for (const auto &[operacao, titulo] : Cabecalhos)
        if (operacao == seguinte) {
            // With two rows present the heading takes position 2 and its operation 3. A heading
            // has no operation code and no entry in linhas, so Validar and Calcular pass it by.
            const int ordem = cdsParc.RecordCount();
            TnEdicao edicao(cdsParc, TnEdicao::Nova);
            cdsParc["DESCROPERACAOFIS"] = titulo;
            cdsParc["TIPOREG"] = Destaque;
            cdsParc["ORDEM"] = ordem;
            edicao.Post();
        }
}

void TnLei5005IcmsDFParcelaPadrao::InserirLinha(const TnClientDataSet &guardada)
{
    const int64_t codigo = guardada["CODIGOOPERACAOFIS"].AsInteger(), manual = guardada["ALTERADOMANUALMENTE"].AsInteger();
    const TnOperacao operacao = GetTipoOperacao(codigo);
    InserirCabecalho(operacao);

    const int ordem = cdsParc.RecordCount();
    TnEdicao edicao(cdsParc, TnEdicao::Nova);
    cdsParc["CODIGOOPERACAOFIS"] = codigo;
    cdsParc["DESCROPERACAOFIS"] =
        QString((EhUsoInterno() ? QString("%1 - ").arg(codigo) : QString())
                + AjustarDescrOperacaoFis(guardada["DESCROPERACAOFIS"].AsString()) + (manual ? SufixoManual : ""));
    cdsParc["VALOR"] = guardada["VALORTOTAL"].AsFloat();
    cdsParc["TIPOOPERACAO"] = operacao;
    cdsParc["TIPOREG"] = operacao == opleiCreditosLei5005 || operacao == opleiDebitosLei5005 ? Destaque : Comum;
    cdsParc["ORDEM"] = ordem;
    cdsParc["ALTERADOMANUALMENTE"] = manual;
    edicao.Post();
    // Taken after the post, when the row is in the dataset. Codes without a known type share the
    // key opleiInvalida, which Calcular never asks for.
    linhas[operacao] = cdsParc.GetBookmark();
}

void TnLei5005IcmsDFParcelaPadrao::CarregarValoresIniciais(TnOperacao somente)
{
    // The default, opleiInvalida, stands for all operations. The repository is queried in full
    // even when a single one is wanted.
    const TnValoresParcela saidas = req.Repo->GetValoresParcela(req.Dados, GetCodObs());
    const std::pair<TnOperacao, double> iniciais[] = {
        {opleiValorTotalVTB, saidas.VTB},
        {opleiValorTotalVCv, std::max(saidas.VCV - GetTotalST(), 0.0)},
        {opleiValorTotalVI, EhDeBebidas() ? 0 : saidas.VI},
        {opleiValorTotalVINT, saidas.VINT},
        {opleiValorTotalBCo, req.Repo->GetValorTotalBCO(req.Dados)},
        {opleiValorTotalVendasInternasBebidas, saidas.VCV},
        {opleiAliquotadeCreditoVINT, 7},
        {opleiAliquotadeCreditoVI, 12},
        {opleiAliquotaDebitoVI, 13},
        {opleiAliquotaDebitoBebidas, 15},
        {opleiAliquotaDebitoVINT, 12},
    };
    // Values for rows that the parcel doesn't have are dropped by SetValorParc, so one table
    // serves all parcels.
    for (const auto &[operacao, valor] : iniciais)
        if (somente == opleiInvalida || somente == operacao)
            SetValorParc(operacao, valor);
}

double TnLei5005IcmsDFParcelaPadrao::GetTotalST() const { return req.Repo->GetTotalST(req.Dados, GetCodObs()); }

// ---- calculating

/// Each step reads the rounded or typed values of those before it.
void TnLei5005IcmsDFParcelaPadrao::Calcular()
{
    const auto valor = [&](TnOperacao operacao) { return GetValorParc(operacao); };
    const auto razao = [&](TnOperacao parte, TnOperacao todo) { return Dividir(valor(parte), valor(todo)); };
    const auto aplicar = [&](TnOperacao destino, TnOperacao base, TnOperacao percentual) {
        SetValorParc(destino, valor(base) * valor(percentual) / 100);
    };

    // With VTB 8000, VCV 10000 and entries of 5000, the factor is 0.8 and the entries' base 4000.
    // VINT 2000 and VI 6000 are 25% and 75% of VTB, so the bases are 1000 and 3000. At 7% and 12%
    // the credits are 70 + 360 = 430. The debits are 6000 at 13% plus 2000 at 12%, 780 + 240 =
    // 1020, which leaves 590 to pay.
    const double fator = razao(opleiValorTotalVTB, opleiValorTotalVCv);
    SetValorParc(opleiFatorVTBVCV, fator * 100);
    // Uses the unrounded factor and not the percentage just stored: two thirds of 9000 is 6000,
    // but 66.67% of it would be 6000.30.
    SetValorParc(opleiValorTotalBCdasEntradas, fator * valor(opleiValorTotalBCo));
    SetValorParc(opleiPercentualVINT, razao(opleiValorTotalVINT, opleiValorTotalVTB) * 100);
    SetValorParc(opleiPercentualVI,
                 razao(EhDeBebidas() ? opleiValorTotalVendasInternasBebidas : opleiValorTotalVI, opleiValorTotalVTB) * 100);

    aplicar(opleiValorTotalBasedeCalculoVINT, opleiValorTotalBCdasEntradas, opleiPercentualVINT);
    aplicar(opleiValorCreditoVINT, opleiValorTotalBasedeCalculoVINT, opleiAliquotadeCreditoVINT);
    aplicar(opleiValorTotalBasedeCalculoVI, opleiValorTotalBCdasEntradas, opleiPercentualVI);
    aplicar(opleiValorCreditoVI, opleiValorTotalBasedeCalculoVI, opleiAliquotadeCreditoVI);
    SetValorParc(opleiCreditosLei5005, valor(opleiValorCreditoVINT) + valor(opleiValorCreditoVI));

    aplicar(opleiValorDebitoVI, opleiValorTotalVI, opleiAliquotaDebitoVI);
    aplicar(opleiValorDebitoBebidas, opleiValorTotalVendasInternasBebidas, opleiAliquotaDebitoBebidas);
    aplicar(opleiValorDebitoVINT, opleiValorTotalVINT, opleiAliquotaDebitoVINT);
    // A row that the parcel lacks reads as 0, so the same sum holds with and without beverages.
    SetValorParc(opleiDebitosLei5005, valor(opleiValorDebitoVI) + valor(opleiValorDebitoBebidas) + valor(opleiValorDebitoVINT));

    // At most one of the two rows is above zero: debits of 300 against credits of 450 give 0 and
    // 150, and equal sums give 0 in both.
    const double saldo = valor(opleiDebitosLei5005) - valor(opleiCreditosLei5005);
    SetValorParc(opleiValorApuracaoDebito, saldo > 0 ? saldo : 0);
    SetValorParc(opleiValorApuracaoCredito, saldo < 0 ? -saldo : 0);
}

// Moves the dataset's cursor, and so do GetValorParc and SetValorParc through it. Whoever relies
// on the current row must act before calling them.
bool TnLei5005IcmsDFParcelaPadrao::Localizar(TnOperacao operacao)
{
    const auto linha = linhas.find(operacao);
    return linha != linhas.end() && cdsParc.GotoBookmark(linha->second);
}

double TnLei5005IcmsDFParcelaPadrao::GetValorParc(TnOperacao operacao) { return Localizar(operacao) ? cdsParc["VALOR"].AsFloat() : 0; }

void TnLei5005IcmsDFParcelaPadrao::SetValorParc(TnOperacao operacao, double valor)
{
    // Both conditions are needed to keep a value: the row is marked, and its operation is one that
    // a person may set.
    if (!Localizar(operacao) || (cdsParc["ALTERADOMANUALMENTE"].AsInteger() == 1 && DeveIgnorarRecalculoOperacao(operacao)))
        return;
    TnEdicao edicao(cdsParc);
    cdsParc["VALOR"] = RoundValor(valor);
    edicao.Post();
}

/// Of the current row.
void TnLei5005IcmsDFParcelaPadrao::Marcar(bool manual)
{
    // The post runs DoBeforePost, which brings the description's suffix in line with the new mark.
    TnEdicao edicao(cdsParc);
    cdsParc["ALTERADOMANUALMENTE"] = manual ? 1 : 0;
    if (manual)
        cdsParc["VALOR"] = RoundValor(cdsParc["VALOR"].AsFloat());
    edicao.Post();
}

// ---- what a person does

void TnLei5005IcmsDFParcelaPadrao::AssumirEventos()
{
    // The previous handlers are kept because DoBeforePost and DoAfterPost still call them. The
    // lambdas hold this, so they must not stay on the dataset longer than the parcel lives.
    beforePostOriginal = std::exchange(cdsParc.BeforePost, [this](TnClientDataSet &) { DoBeforePost(); });
    afterPostOriginal = std::exchange(cdsParc.AfterPost, [this](TnClientDataSet &) { DoAfterPost(); });
    aberta = true;
}

void TnLei5005IcmsDFParcelaPadrao::DevolverEventos()
{
    // Does nothing on a parcel that isn't open, so calling it twice cannot put back handlers that
    // were never saved.
    if (!std::exchange(aberta, false))
        return;
    cdsParc.BeforePost = beforePostOriginal;
    cdsParc.AfterPost = afterPostOriginal;
}

void TnLei5005IcmsDFParcelaPadrao::DoBeforePost()
{
    ComDescricaoLivre(habilitarEdicaoDescricao, [&] {
        if (beforePostOriginal)
            beforePostOriginal(cdsParc);
        TField &descricao = cdsParc["DESCROPERACAOFIS"];
        // The suffix is removed before it is added, so repeated posts don't pile it up, and a
        // cleared mark takes it away.
        descricao =
            QString(descricao.AsString().remove(SufixoManual) + (cdsParc["ALTERADOMANUALMENTE"].AsInteger() == 1 ? SufixoManual : ""));
    });
}

void TnLei5005IcmsDFParcelaPadrao::DoAfterPost()
{
    if (afterPostOriginal)
        afterPostOriginal(cdsParc);
    // Posts made by the calculation itself stop here, after the original handler has seen them.
    if (!deveCalcular)
        return;
    AplicarAcaoCdsParc([&] {
        // Marks first, while the edited row is still current, as Calcular moves away from it. The
        // mark also keeps Calcular from replacing the value just typed.
        if (DeveIgnorarRecalculoOperacao(TnOperacao(cdsParc["TIPOOPERACAO"].AsInteger())))
            Marcar(true);
        Calcular();
    });
}

void TnLei5005IcmsDFParcelaPadrao::RecalcularSelecionado()
{
    cdsParc.CheckBrowseMode();
    if (cdsParc["ALTERADOMANUALMENTE"].AsInteger() == 0)
        return;
    AplicarAcaoCdsParc([&] {
        // The mark must go first, since SetValorParc would skip a marked row. An operation without
        // a starting value, such as the entries' base, gets its value from Calcular.
        Marcar(false);
        // To CarregarValoresIniciais opleiInvalida means all operations, so without this test such
        // a row would reset the starting values of the whole parcel.
        if (const auto operacao = TnOperacao(cdsParc["TIPOOPERACAO"].AsInteger()); operacao != opleiInvalida)
            CarregarValoresIniciais(operacao);
        Calcular();
    });
}

void TnLei5005IcmsDFParcelaPadrao::Validar()
{
    cdsParc.CheckBrowseMode();
    // Headings have no operation code and are skipped. Zero is accepted, and the first negative
    // value ends the check.
    cdsParc.EmTodas([&] {
        if (!cdsParc["CODIGOOPERACAOFIS"].IsNull() && cdsParc["VALOR"].AsFloat() < 0)
            throw EnValidacaoParcela(
                QString("%1, operação \"%2\": Valor Inválido").arg(GetDescricao(), cdsParc["DESCROPERACAOFIS"].AsString()));
    });
}

void TnLei5005IcmsDFParcelaPadrao::Gravar()
{
    if (!aberta)
        throw Exception(QString("A parcela %1 não foi aberta.").arg(GetDescricao()));
    cdsParc.CheckBrowseMode();
    req.Repo->SalvarValoresParcelas(req.Dados, cdsParc);
}

// ---- all parcels

void TnLei5005IcmsDFContexto::Abrir()
{
    // Leaves before the tax substitution is fetched, which runs a whole fiscal process. Its result
    // is fetched once, for the month's exits, and shared by the parcels.
    if (LstParcelas.empty())
        return;
    const TnLei5005IcmsDFParcelaReq req{
        Dados, Repo,
        RepoTotalImpostos->GetTotaisST({Dados.CodigoEmpresa, Dados.CodigoEstab, StartOfTheMonth(Dados.Data), EndOfTheMonth(Dados.Data)},
                                       false)};
    for (const auto &parcela : LstParcelas)
        parcela->Abrir(req);
}

void TnLei5005IcmsDFContexto::RecalcularSelecionado(int posicao)
{
    // A position outside the list throws, a negative one included, since it becomes a huge size_t.
    ComDescricaoLivre(OnHabilitarEdicaoDescricao, [&] { LstParcelas.at(size_t(posicao))->RecalcularSelecionado(); });
}

void TnLei5005IcmsDFContexto::Validar() { std::ranges::for_each(LstParcelas, &InLei5005IcmsDFParcela::Validar); }

void TnLei5005IcmsDFContexto::Salvar()
{
    // Gravada is called after the commit, so no parcel is told that it was saved when another one
    // fails. Validar is a separate call and isn't made here.
    TnTransacao transacao;
    std::ranges::for_each(LstParcelas, &InLei5005IcmsDFParcela::Gravar);
    transacao.Commit();
    std::ranges::for_each(LstParcelas, &InLei5005IcmsDFParcela::Gravada);
}

// One parcel with stored values makes this false. An empty list gives true.
bool TnLei5005IcmsDFContexto::Inserindo() const { return std::ranges::all_of(LstParcelas, &InLei5005IcmsDFParcela::Inserindo); }

}
