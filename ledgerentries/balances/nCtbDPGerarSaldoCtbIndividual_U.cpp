/*
 * Builds a company's balance table in memory and writes the rows out at the end. Executar empties
 * the dataset and hands over to TnBalancete, which lives for one run and keeps the accounts,
 * establishments and dates that its steps share. Each account holds a flat grid of cells: reading
 * fills in debits and credits, a second pass derives the signed balances, and totals by
 * establishment, title account and calculated account follow. The order matters, as the chart must
 * be read before the amounts and the grid sized before movement goes into it. The repository
 * chosen from the currency decides which tables the amounts come from.
 */
#include "nCtbDPGerarSaldoCtbIndividual_U.h"
#include "nCtbRepositorioSaldoCtb_U.h"
#include "nCtbRotinas.h"
#include "nDateUtil.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nUtilCotacao_U.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"
#include "nUtilNaturezaGrupoContaPlanoEspecifico_U.h"
#include "nUtilOpcaoIFRS_U.h"
#include "nUtilOpcaoMoedaFuncional_U.h"

using namespace nCtbRepositorioSaldoCtb_U;
using namespace nCtbTipos;
using namespace nUtilCotacao_U;

namespace nCtbDPGerarSaldoCtbIndividual_U {

namespace {

// These values index Valores and must keep the order of the names in ColunasDeValor, because
// AvaliarMovimentoZero turns a column name into its position there: "CREDITO" is 2 in both.
enum TnValor { SaldoAnterior, Debito, Credito, Movimento, SaldoAtual };
const QStringList ColunasDeValor = {"SALDOANTERIOR", "DEBITO", "CREDITO", "MOVIMENTO", "SALDOATUAL"};

/// An account's amounts in one establishment and stretch of days.
struct TnCelulaSaldo {
    std::array<double, 5> Valores{};
    // SemSaldoMov marks a cell without movement, judged by the columns in camposMovimento.
    // SintFilial is set only on establishment 0, when more than one establishment has movement.
    bool SemSaldoMov = false, SintFilial = false;

    double &operator[](TnValor valor) { return Valores[valor]; }
    // Rounds after each addition so that binary fractions don't pile up over many accounts. A
    // sinal of -1 subtracts. The two flags are left alone; callers settle them.
    void Somar(const TnCelulaSaldo &outra, int sinal = 1)
    {
        for (size_t i = 0; i < Valores.size(); ++i)
            Valores[i] = RoundValor(Valores[i] + sinal * outra.Valores[i]);
    }
};

struct TnConta {
    QString Classif, Descricao, Apelido;
    int64_t Tipo, TipoCalc, TipoCotacao;
    std::vector<TnCelulaSaldo> Celulas; ///< by establishment, then by date
    // Type 1 is a title account: movement rows are not read into it, and its amounts come from the
    // accounts below it.
    bool Sintetica() const { return Tipo == 1; }
};

using TnContaEstab = std::pair<int64_t, int64_t>;
struct TnDebitoCredito {
    double Debito = 0, Credito = 0;
};

/// One run.
class TnBalancete {
public:
    explicit TnBalancete(TnCtbDPGerarSaldoCtbIndividual &processo);
    void Gerar();

private:
    bool Ligado(const char *parametro, bool padrao = false) const { return processo.Param(parametro).AsBoolean(padrao); }
    void Etapa(const QString &texto) const { processo.Progresso().MostrarTexto(texto); }
    bool Cancelado();
    void ValidarPeriodoIFRS() const;
    void EscolherRepositorio();
    void LerPlano();
    void LerEstabelecimentosEDatas();
    void LerSaldoAnterior();
    void CriarSaldoAnteriorMoeda();
    void LerMovimento();
    void CalcularSaldos(int64_t codigo, TnConta &conta);
    void TotalizarFiliais(TnConta &conta) const;
    void ConverterEmReais();
    void TotalizarContasSinteticas();
    void TotalizarContasCalculadas();
    void RetirarSinteticasSemAnaliticas();
    void Publicar() const;

    int Natureza(int64_t codigo, const TnConta &conta) const;
    double ConverterValorEmMoeda(double reais, TDateTime data) const;
    void AvaliarMovimentoZero(TnCelulaSaldo &celula) const;
    // With 3 dates, establishment entry 2 and date 1 are at 2 * 3 + 1 = 7. Valid only once
    // LerEstabelecimentosEDatas has sized Celulas.
    TnCelulaSaldo &Celula(TnConta &conta, size_t estab, size_t data) const { return conta.Celulas[estab * datas.size() + data]; }

    // Must stay declared above listarZerados, whose initializer reads a parameter through it;
    // members are initialized in the order of their declaration.
    TnCtbDPGerarSaldoCtbIndividual &processo;
    TnParansSaldoCtb parans;
    const bool listarZerados = Ligado("pListarContasMovimentoZero", true);
    QStringList camposMovimento = {"SALDOANTERIOR", "DEBITO", "CREDITO"};
    int passo = 0;

    std::unique_ptr<TnCtbRepositorioSaldoCtbBase> repositorio;
    // Never both true. With funcional the amounts are stored in the currency; with outraMoeda they
    // are stored in reais and converted day by day while reading.
    bool funcional = false, outraMoeda = false;
    std::map<int64_t, TnConta> contas;
    // Entry 0 is the total. With related establishments the real ones follow it; without them it
    // stands alone and receives the amounts directly.
    std::vector<int64_t> estabs{0};
    std::vector<TDateTime> datas;
    // Debits and credits from before the period. An account without an entry starts from 0.
    std::map<TnContaEstab, TnDebitoCredito> anteriores;
};

TnBalancete::TnBalancete(TnCtbDPGerarSaldoCtbIndividual &processo) : processo(processo)
{
    const auto texto = [&](const char *parametro) { return Trim(processo.Param(parametro).AsString()); };
    const auto numero = [&](const char *parametro) { return processo.Param(parametro).AsInteger(); };
    // Balance types other than 0 and 1 count as ntsNormal, and a grouping other than 1 (day) or 2
    // (month) gives one stretch for the whole period.
    parans = {.TipoSaldoCtb = numero("pTipoSaldoCtb") == 0 ? ntsSocietario
                  : numero("pTipoSaldoCtb") == 1           ? ntsFiscal
                                                           : ntsNormal,
              .CodigoEmpresa = numero("pCodigoEmpresa"),
              .CodigoEstab = texto("pCodigoEstab"),
              .DataInicial = processo.Param("pDataInicial").AsDate(),
              .DataFinal = processo.Param("pDataFinal").AsDate(),
              .CodigoMoeda = numero("pCodigoMoeda"),
              .ContaCtb = texto("pContaCtb"),
              .ClassifConta = texto("pClassifConta"),
              .CodigoHistCtb = texto("pCodigoHistCtb"),
              .RelacionarFilial = Ligado("pRelacionarEstab"),
              .TipoAgrupamento = numero("pTipoAgruparData") == 1 ? taDiario
                  : numero("pTipoAgruparData") == 2              ? taMensal
                                                                 : taNenhuma,
              .ConsiderarFiltroLctoCtb = Ligado("pConsiderarFiltroLctoCtb", true),
              .FiltroLctoAtivo = texto("pFiltroOrigemLcto"),
              .ConsiderarEntraBalanco = Ligado("pConsiderarEntraBalanco"),
              .TotalizarSintetica = Ligado("pTotalizarSintetica", true),
              .CodigoIdioma = numero("pCodigoIdioma")};
    // The pointer form of any_cast gives null instead of throwing when the parameter holds
    // something else, so the default columns stay. An empty list leaves them too, since a test
    // over no columns would mark every cell as without movement.
    if (const auto *campos = std::any_cast<QStringList>(&processo.Param("pCamposAvaliaMovimentoZero").Objeto());
        campos && !campos->isEmpty())
        camposMovimento = *campos;
}

// Cancelling has two outcomes. At the first two checks the run ends with an empty table; at the
// third the balances are ready, so only the conversion and the account totals are skipped and the
// rows are still published.
void TnBalancete::Gerar()
{
    // A missing company or date, or a reversed period, ends quietly with the table that Executar
    // has emptied.
    if (parans.CodigoEmpresa == 0 || !parans.DataInicial || !parans.DataFinal || parans.DataInicial > parans.DataFinal)
        return;
    ValidarPeriodoIFRS();
    EscolherRepositorio();
    if (Cancelado())
        return;
    // Goes first because it may narrow parans.ContaCtbInclusion, which the statements for balances
    // and movement use, and because previous balances in another currency are looked up in contas.
    LerPlano();
    LerSaldoAnterior();
    if (Cancelado())
        return;
    LerEstabelecimentosEDatas();
    LerMovimento();
    Etapa("Implantando Saldo Anterior e Saldo Atual");
    for (auto &[codigo, conta] : contas)
        CalcularSaldos(codigo, conta);
    Etapa("Totalizando Estab e Transferindo Movimento");
    // Establishment totals come before title totals, since titles add up cells position by
    // position, establishment 0 included.
    for (auto &[codigo, conta] : contas)
        TotalizarFiliais(conta);
    if (!Cancelado()) {
        // Converting before the title totals makes a title the sum of the converted and rounded
        // accounts beneath it.
        if (funcional && Ligado("pGerarMoedaFuncionalEmReais"))
            ConverterEmReais();
        if (parans.TotalizarSintetica) {
            TotalizarContasSinteticas();
            // Calculated accounts come after the titles because a title may be one of their parts.
            // What they gain here is not carried up into the titles.
            TotalizarContasCalculadas();
        }
        if (!Ligado("pListarSinteticasSemAnaliticas", true))
            RetirarSinteticasSemAnaliticas();
    }
    Publicar();
}

// Not a plain query: each call moves the progress on by one, so an extra call shifts the steps
// that the report hears of. Without a TnProgressoRelatorio in the parameter nothing is counted and
// the run can't be cancelled.
bool TnBalancete::Cancelado()
{
    const auto *relatorio = std::any_cast<TnProgressoRelatorio>(&processo.Param("pReferReport").Objeto());
    return relatorio && (*relatorio)(++passo, 8);
}

void TnBalancete::ValidarPeriodoIFRS() const
{
    auto &ifrs = nUtilOpcaoIFRS_U::ControleOpcaoIFRS();
    ifrs.CodigoEmpresa = parans.CodigoEmpresa;
    // The period may not straddle the adoption. For 01/01 to 31/12, an adoption on 01/07 throws,
    // while one on 01/01 passes because no day of the period precedes it.
    if (Ligado("pValidarPeriodoIFRS", true) && ifrs.EhOptanteIFRS() && ifrs.DATAOPCAO() > parans.DataInicial
        && ifrs.DATAOPCAO() <= parans.DataFinal)
        throw Exception("Períodos Inválidos: Não é possível calcular o saldo pois a adoção do IFRS("
                        + FormatDateTime("dd/mm/yyyy", ifrs.DATAOPCAO()) + ") foi feita entre os períodos Inicial e Final informados.");
}

void TnBalancete::EscolherRepositorio()
{
    // Currency 0 means reais. Another currency uses the functional repository if
    // TemFilialComOpcaoValida accepts it for these establishments and dates; otherwise amounts in
    // reais are read and converted.
    funcional = parans.CodigoMoeda != 0
        && nUtilOpcaoMoedaFuncional_U::TnUtilOpcaoMoedaFuncional::TemFilialComOpcaoValida(
                    parans.CodigoEmpresa, parans.CodigoMoeda, parans.CodigoEstab, parans.DataInicial, parans.DataFinal);
    outraMoeda = parans.CodigoMoeda != 0 && !funcional;
    if (funcional)
        repositorio = std::make_unique<TnCtbRepositorioSaldoCtbMoedaFuncional>();
    else if (outraMoeda)
        repositorio = std::make_unique<TnCtbRepositorioSaldoCtbMoeda>();
    else
        repositorio = std::make_unique<TnCtbRepositorioSaldoCtb>();
}

// ---- reading

void TnBalancete::LerPlano()
{
    Etapa("Criando Cursor de Plano e Natureza das Contas");
    // CriarPlanoEspec also writes PossuiContaCalculada into parans, so the check below makes sense
    // only after it. The flag is raised only when accounts or classifications were chosen.
    const auto plano = repositorio->CriarPlanoEspec(parans);
    if (parans.PossuiContaCalculada)
        throw Exception("O filtro informado possui contas calculadas, verifique!");
    // The mapper follows the cursor, so one mapper serves the whole loop.
    for (const auto &conta = plano->PegarMapper<TnMapPlanoEspec>(); !plano->Eof(); plano->Next())
        contas[conta.CONTACTB.AsInteger()] = {conta.CLASSIFCONTA.AsString(),   conta.DESCRCONTA.AsString(),
                                              conta.APELIDOCONTA.AsString(),   conta.TIPOCONTA.AsInteger(),
                                              conta.TIPOCONTACALC.AsInteger(), conta.TIPOCOTACAO.AsInteger()};
    // When a filter yields fewer than 5 accounts, their codes go into the later statements. A
    // longer list isn't passed on: LerMovimento drops rows of accounts outside contas, and their
    // previous balances are never looked up.
    if ((!parans.ContaCtb.isEmpty() || !parans.ClassifConta.isEmpty()) && contas.size() < 5)
        parans.ContaCtbInclusion = MontarInclusao(GetFieldRecordValues(*plano, "CONTACTB"));
}

void TnBalancete::LerEstabelecimentosEDatas()
{
    Etapa("Controle do Relacionar Filiais");
    if (parans.RelacionarFilial) {
        const auto filiais = ExecutarSQL("select CODIGOESTAB from ESTAB where CODIGOEMPRESA = :EMPRESA"
                                             + FilterInterval("CODIGOESTAB", parans.CodigoEstab, true) + " order by CODIGOESTAB",
                                         {parans.CodigoEmpresa});
        for (; !filiais->Eof(); filiais->Next())
            estabs.push_back(filiais->Fields(0).AsInteger());
    }
    const bool mensal = parans.TipoAgrupamento == taMensal;
    // For 15/01 to 10/03, grouping by month gives 01/01, 01/02 and 01/03, by day one date for each
    // day, and no grouping only 10/03. A month is thus dated by its first day even when the period
    // starts later.
    const TDateTime primeira = parans.TipoAgrupamento == taNenhuma ? parans.DataFinal
        : mensal                                                   ? StartOfTheMonth(parans.DataInicial)
                                                                   : parans.DataInicial;
    for (TDateTime data = primeira; data <= parans.DataFinal; data = mensal ? IncMonth(data) : data + 1)
        datas.push_back(data);
    Etapa("Implantando Contas Selecionada sem Movimento e sem Saldo Anterior");
    // Sizing the cells for every account, and not at the first movement, gives accounts without
    // movement their rows of zeros as well.
    for (auto &[codigo, conta] : contas)
        conta.Celulas.resize(estabs.size() * datas.size());
}

void TnBalancete::LerSaldoAnterior()
{
    Etapa("Abrindo Cursor de Saldo Anterior");
    // In another currency the rows come by day and still need conversion, so they can't be stored
    // directly as below.
    if (outraMoeda)
        return CriarSaldoAnteriorMoeda();
    // A null dataset means there is no previous balance to read. The rows come grouped by account,
    // and by establishment if these are related, so each key occurs once and plain assignment is
    // enough.
    if (const auto saldos = repositorio->CriarMovSaldoCtbAnterior(parans))
        for (const auto &saldo = saldos->PegarMapper<TnMapMovSaldoCtb>(); !saldos->Eof(); saldos->Next())
            anteriores[{saldo.CONTACTB.AsInteger(), saldo.CODIGOESTAB.AsInteger()}] = {saldo.VALORDEB.AsFloat(), saldo.VALORCRED.AsFloat()};
}

double TnBalancete::ConverterValorEmMoeda(double reais, TDateTime data) const
{
    // Zero returns before a quotation is sought, so a day without an amount can't raise the flag
    // below.
    if (reais == 0)
        return 0;
    TnUtilCotacao &cotacao = ControleCotacao().DadosCotacao(parans.CodigoMoeda, data);
    const double valor = cotacao.ConverterValorEmMoeda(reais);
    // Only raised here and reset by Executar, so after a run it tells whether any conversion used
    // a retroactive quotation.
    if (cotacao.UsouCotacaoRetroativa())
        processo.Param("pUsouValorCotacaoInvalida") = "1";
    return valor;
}

void TnBalancete::CriarSaldoAnteriorMoeda()
{
    // Kept by establishment even when establishments aren't related, because each can have its own
    // implantation date. The loop at the end merges them.
    std::map<TnContaEstab, TnDebitoCredito> somas;
    std::map<TnContaEstab, TDateTime> implantacoes; // an account's earlier movement is in its implanted balance
    const auto implantados = static_cast<TnCtbRepositorioSaldoCtbMoeda &>(*repositorio).CriarMovImpSaldoCtb(parans);
    // What was implanted in the currency itself comes first. What lies within the period is movement, and counts there.
    for (const int64_t moeda : {parans.CodigoMoeda, int64_t(0)})
        implantados->ForEach([&, &linha = *implantados] {
            const TnContaEstab chave{linha["CONTACTB"].AsInteger(), linha["CODIGOESTAB"].AsInteger()};
            const TDateTime data = linha["DATASALDO"].AsDateTime();
            const auto conta = contas.find(chave.first);
            // emplace has to be the last test: it takes the key's only place, so a row that fails
            // another test must not reach it. As the currency's own rows go first, a row in reais
            // for the same account and establishment is then refused, and so is a second row in
            // the same currency.
            if (!data || data >= parans.DataInicial || linha["CODIGOMOEDA"].AsInteger() != moeda || conta == contas.end()
                || !implantacoes.emplace(chave, data).second)
                return;
            double valor = linha["VALORSALDO"].AsFloat();
            if (moeda == 0) {
                // A balance implanted only in reais is converted at the quotation of its own date,
                // and the parameter records that this happened.
                valor = ConverterValorEmMoeda(valor, data);
                processo.Param("pImplSaldoMoedaInvalida") = "1";
            }
            const int natureza = Natureza(conta->first, conta->second);
            // With group nature 1, a NATUREZASALDO of 1 goes to debit and any other to credit;
            // with nature -1, a NATUREZASALDO of -1 goes to credit and any other to debit.
            // Assigning is enough, as each key gets here once.
            const bool debito = (linha["NATUREZASALDO"].AsInteger() == natureza) == (natureza == 1);
            (debito ? somas[chave].Debito : somas[chave].Credito) = valor;
        });
    // Days up to and including the implantation are left out: with a balance implanted on 31/03,
    // the movement of 31/03 is already in it and 01/04 is the first day to count. For an account
    // without one, operator[] adds an empty date and its days count from the start.
    if (const auto dias = repositorio->CriarMovSaldoCtbAnterior(parans))
        for (const auto &dia = dias->PegarMapper<TnMapMovSaldoCtb>(); !dias->Eof(); dias->Next())
            if (const TnContaEstab chave{dia.CONTACTB.AsInteger(), dia.CODIGOESTAB.AsInteger()};
                contas.contains(chave.first) && !(dia.DATASALDO.AsDateTime() <= implantacoes[chave])) {
                TnDebitoCredito &soma = somas[chave];
                soma.Debito += ConverterValorEmMoeda(dia.VALORDEB.AsFloat(), dia.DATASALDO.AsDateTime());
                soma.Credito += ConverterValorEmMoeda(dia.VALORCRED.AsFloat(), dia.DATASALDO.AsDateTime());
            }
    for (const auto &[chave, soma] : somas) {
        // Without related establishments all keys of an account fall on establishment 0, hence the
        // += below.
        TnDebitoCredito &anterior = anteriores[{chave.first, parans.RelacionarFilial ? chave.second : 0}];
        anterior.Debito += RoundValor(soma.Debito);
        anterior.Credito += RoundValor(soma.Credito);
    }
}

void TnBalancete::LerMovimento()
{
    Etapa("Abrindo Cursor de Movimentação");
    // Null leaves the cells at zero, and the previous balance then carries through unchanged.
    const auto dias = repositorio->CriarMovSaldoCtbAtual(parans);
    if (!dias)
        return;
    Etapa("Totalizando as Contas pela Quebra de Data");
    for (const auto &dia = dias->PegarMapper<TnMapMovSaldoCtb>(); !dias->Eof(); dias->Next()) {
        const auto conta = contas.find(dia.CONTACTB.AsInteger());
        const auto estab = std::ranges::find(estabs, dia.CODIGOESTAB.AsInteger());
        // Title accounts are skipped because their amounts are summed from below; an establishment
        // outside estabs has no cell to go to.
        if (conta == contas.end() || conta->second.Sintetica() || estab == estabs.end())
            continue;
        const TDateTime data = dia.DATASALDO.AsDateTime();
        // Finds the last date not after the row's, so datas must be ascending. With 01/01, 01/02
        // and 01/03, a row of 15/02 gives 2 - 1 = 1. Without grouping the single date is
        // DataFinal, earlier rows give -1, and max lifts them to 0.
        const auto faixa = std::max<ptrdiff_t>(std::ranges::upper_bound(datas, data) - datas.begin() - 1, 0);
        TnCelulaSaldo &celula = Celula(conta->second, estab - estabs.begin(), faixa);
        // Each day is converted at its own quotation before it is added. Amounts in the functional
        // currency go in as they are.
        celula[Debito] += outraMoeda ? ConverterValorEmMoeda(dia.VALORDEB.AsFloat(), data) : dia.VALORDEB.AsFloat();
        celula[Credito] += outraMoeda ? ConverterValorEmMoeda(dia.VALORCRED.AsFloat(), data) : dia.VALORCRED.AsFloat();
    }
}

// ---- balances and totals

int TnBalancete::Natureza(int64_t codigo, const TnConta &conta) const
{
    try {
        const int natureza =
            nUtilNaturezaGrupoContaPlanoEspecifico_U::PlanoEspecifico().CfgPlano(parans.CodigoEmpresa).NaturezaGrupo(conta.Classif);
        // Anything but 1 or -1 becomes 0, which turns the account's balances and movement into 0
        // while its debits and credits stay.
        return std::abs(natureza) == 1 ? natureza : 0;
    } catch (const EDatabaseError &) {
        // Must precede the general handler, or a failed query would be reported as an invalid
        // classification.
        throw;
    } catch (const Exception &) {
        throw Exception(QString("Conta contábil código %1 possui uma classificação inválida!").arg(codigo));
    }
}

void TnBalancete::AvaliarMovimentoZero(TnCelulaSaldo &celula) const
{
    // With the default columns, debits of 100 against credits of 100 still count as movement
    // although MOVIMENTO is 0. Names that aren't in ColunasDeValor are ignored. When accounts
    // without movement are to be listed, the flag stays false.
    celula.SemSaldoMov = !listarZerados && std::ranges::all_of(camposMovimento, [&](const QString &campo) {
        const qsizetype valor = ColunasDeValor.indexOf(campo.toUpper());
        return valor < 0 || celula.Valores[valor] == 0;
    });
}

void TnBalancete::CalcularSaldos(int64_t codigo, TnConta &conta)
{
    const int natureza = Natureza(codigo, conta);
    const double cotas = processo.Param("pPercentualCotas").AsFloat();
    const bool ignorarAnterior = Ligado("pIgnorarSaldoAnt");
    const auto saldo = [&](double debito, double credito) {
        // Positive means the side natural to the account: with nature -1, debits of 30 and credits
        // of 100 give 70. A pPercentualCotas of 25 makes that 17.5, and 0 applies no share. The
        // debit and credit columns themselves aren't scaled.
        const double valor = RoundValor(natureza * (debito - credito));
        return cotas == 0 ? valor : RoundValor(cotas * valor / 100);
    };
    for (size_t estab = 0; estab < estabs.size(); ++estab) {
        const auto antes = anteriores.find({codigo, estabs[estab]});
        double anterior = antes == anteriores.end() ? 0 : saldo(antes->second.Debito, antes->second.Credito);
        for (size_t data = 0; data < datas.size(); ++data) {
            TnCelulaSaldo &celula = Celula(conta, estab, data);
            celula[SaldoAnterior] = anterior;
            celula[Debito] = RoundValor(celula[Debito]);
            celula[Credito] = RoundValor(celula[Credito]);
            celula[Movimento] = saldo(celula[Debito], celula[Credito]);
            // One date's balance is the next one's previous balance, so the dates must be walked
            // in order. From 100, movements of 20 and 5 give 120 and 125; with pIgnorarSaldoAnt
            // they give 20 and 5, while SALDOANTERIOR still shows 100 and 20.
            celula[SaldoAtual] = anterior = RoundValor((ignorarAnterior ? 0 : anterior) + celula[Movimento]);
            AvaliarMovimentoZero(celula);
        }
    }
}

void TnBalancete::TotalizarFiliais(TnConta &conta) const
{
    for (size_t data = 0; parans.RelacionarFilial && data < datas.size(); ++data) {
        // Cleared first, since calculated accounts pass through here again after each of their
        // parts. Without related establishments the loop doesn't run, and cell 0 keeps the amounts
        // read straight into it.
        TnCelulaSaldo &total = Celula(conta, 0, data) = {};
        int comMovimento = 0;
        for (size_t estab = 1; estab < estabs.size(); ++estab) {
            total.Somar(Celula(conta, estab, data));
            comMovimento += !Celula(conta, estab, data).SemSaldoMov;
        }
        AvaliarMovimentoZero(total);
        total.SintFilial = !listarZerados && comMovimento > 1;
    }
}

void TnBalancete::ConverterEmReais()
{
    for (auto &[codigo, conta] : contas) {
        // One quotation, that of DataFinal for the account's TipoCotacao, serves all columns and
        // dates. Amounts are rounded one by one, so previous balance plus movement can differ from
        // the balance by a rounding remainder.
        const double cotacao =
            ControleCotacao().DadosCotacao(parans.CodigoMoeda, parans.DataFinal).GetUltimaCotacaoValida(conta.TipoCotacao);
        for (TnCelulaSaldo &celula : conta.Celulas)
            for (double &valor : celula.Valores)
                valor = RoundValor(valor * cotacao);
    }
}

void TnBalancete::TotalizarContasSinteticas()
{
    Etapa("Totalizando as Contas Títulos");
    std::map<QString, std::vector<TnCelulaSaldo>> totais;
    // Titles with the same classification share one total. SemSaldoMov starts as true, the neutral
    // value for the &= below, so a single cell with movement clears it.
    for (const auto &[codigo, conta] : contas)
        if (conta.Sintetica())
            totais[conta.Classif].resize(conta.Celulas.size(), {.SemSaldoMov = true});
    // An account climbs from its own classification to the top and adds itself to each title it
    // meets: one at 1.1.02 adds to 1.1 and to 1. The sums go into totais and not into the
    // accounts, so a title's finished total is never added again to the title above it.
    for (const auto &[codigo, conta] : contas)
        for (QString classif = conta.Classif; !classif.isEmpty(); classif = RetirarUltimoNivelClassificacao(classif))
            if (const auto total = totais.find(classif); total != totais.end())
                for (size_t i = 0; i < conta.Celulas.size(); ++i) {
                    total->second[i].Somar(conta.Celulas[i]);
                    total->second[i].SemSaldoMov &= conta.Celulas[i].SemSaldoMov;
                }
    Etapa("Incluindo contas Sintéticas");
    for (auto &[codigo, conta] : contas)
        if (conta.Sintetica())
            conta.Celulas = totais[conta.Classif];
}

void TnBalancete::TotalizarContasCalculadas()
{
    const auto partes = ExecutarSQL("select CP.CONTACTB, CP.CONTACTBCALC, CP.OPERACAO from CALCPLANOESPEC CP join PLANOESPEC P "
                                    "on CP.CODIGOEMPRESA = P.CODIGOEMPRESA and CP.CONTACTB = P.CONTACTB where CP.CODIGOEMPRESA = :EMPRESA"
                                        + TemDados(" and ", nCtbRotinas::IncluiExcluiGruposClassif(parans.ClassifConta))
                                        + FilterInterval("CP.CONTACTB", parans.ContaCtb, true) + " order by CP.CONTACTB, CP.CONTACTBCALC",
                                    {parans.CodigoEmpresa});
    // Rows come in ascending account code, so a calculated account that is itself a part of
    // another must have the lower code to be complete when it is taken.
    for (TnClientDataSet &linha = *partes; !linha.Eof(); linha.Next()) {
        const auto conta = contas.find(linha["CONTACTB"].AsInteger()), parte = contas.find(linha["CONTACTBCALC"].AsInteger());
        if (conta == contas.end() || parte == contas.end() || conta->second.TipoCalc != 2)
            continue;
        for (size_t i = 0; i < conta->second.Celulas.size(); ++i) {
            // OPERACAO 1 adds the part and anything else subtracts it: 500 added and 120
            // subtracted give 380.
            conta->second.Celulas[i].Somar(parte->second.Celulas[i], linha["OPERACAO"].AsInteger() == 1 ? 1 : -1);
            AvaliarMovimentoZero(conta->second.Celulas[i]);
        }
        Etapa("Totalizando na filial zero");
        // Rebuilds establishment 0 from the establishments after each part, which also overwrites
        // what the loop above added to it directly.
        TotalizarFiliais(conta->second);
    }
}

void TnBalancete::RetirarSinteticasSemAnaliticas()
{
    // Taken from the company's whole chart and not from contas, so a title stays even if a filter
    // has kept its accounts out of the table.
    const auto analiticas =
        ExecutarSQL("select CLASSIFCONTA from PLANOESPEC where CODIGOEMPRESA = :EMPRESA and TIPOCONTA = 2", {parans.CodigoEmpresa});
    std::set<QString> classificacoes;
    for (; !analiticas->Eof(); analiticas->Next())
        classificacoes.insert(analiticas->Fields(0).AsString());
    std::erase_if(contas, [&](const auto &conta) {
        // Sorting puts the classifications below a title right after it, so the first one not less
        // than the title's decides: for 1.1, finding 1.1.05 keeps the title, and finding 1.2.01
        // means that nothing lies below it.
        const auto abaixo = classificacoes.lower_bound(conta.second.Classif);
        return conta.second.Sintetica() && (abaixo == classificacoes.end() || !PertenceAoGrupo(*abaixo, conta.second.Classif));
    });
}

void TnBalancete::Publicar() const
{
    for (const auto &[codigo, conta] : contas)
        for (size_t i = 0; i < conta.Celulas.size(); ++i) {
            // The names bind in the order in which TnCelulaSaldo declares its members. Division
            // and remainder by the number of dates undo the index made in Celula. Cells without
            // movement are appended too and only marked, so leaving them out is up to the reader
            // of the table.
            const auto &[valores, semSaldoMov, sintFilial] = conta.Celulas[i];
            processo.nClientDataSet.AppendRecord({codigo, conta.Classif, conta.Tipo, conta.Descricao, estabs[i / datas.size()],
                                                  datas[i % datas.size()], valores[SaldoAnterior], valores[Debito], valores[Credito],
                                                  valores[Movimento], valores[SaldoAtual], int(semSaldoMov), int(sintFilial),
                                                  conta.TipoCalc, conta.Apelido});
        }
    // Set after the rows are in, so that they aren't sorted one at a time while being appended.
    processo.nClientDataSet.SetIndexFieldNames("CONTACTB;CODIGOESTAB;DATASALDO");
    processo.nClientDataSet.First();
}

}

void TnCtbDPGerarSaldoCtbIndividual::ValidarDado()
{
    const bool porPessoa = PodeConfigurarVisual();
    // Has to be set before the inherited validation runs, so that this sees which fields are
    // required.
    for (const char *parametro : {"pCodigoEmpresa", "pDataInicial", "pDataFinal"})
        Campo(parametro).Required = porPessoa;
    SetIgnorarLookup(!porPessoa);
    TnDMPowerParamGrid::ValidarDado();
    if (porPessoa && Param("pDataInicial").AsDate() > Param("pDataFinal").AsDate())
        throw EnParam("pDataFinal", "A data final não pode ser anterior à data inicial!");
}

void TnCtbDPGerarSaldoCtbIndividual::Executar()
{
    TnDMPowerParamGrid::Executar();
    // A run only raises these two flags, so without the reset they would keep the answer of the
    // run before.
    Param("pUsouValorCotacaoInvalida") = "0";
    Param("pImplSaldoMoedaInvalida") = "0";
    const TnSemControles semControles(nClientDataSet);
    nClientDataSet.nLogChanges = false;
    LimparCDS(nClientDataSet);
    nClientDataSet.SetIndexFieldNames({});
    Progresso().SetEhCircular(true);
    TnBalancete(*this).Gerar();
}

void TnCtbDPGerarSaldoCtbIndividual::LimparParamsINI()
{
    TnDMPowerParamGrid::LimparParamsINI();
    for (const char *parametro : {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal"}) // whatever is chosen in the program
        Param(parametro) = Variant();
    // Has to be "0" and not empty, because TnBalancete takes the filter as on when the parameter
    // has no value.
    Param("pConsiderarFiltroLctoCtb") = "0";
}

bool TnCtbDPGerarSaldoCtbIndividual::GetExisteMovimento()
{
    bool existe = false;
    // Debits and credits are tested apart, so a row where they cancel out still counts. Once one
    // is found, the remaining rows are visited without reading their amounts.
    nClientDataSet.EmTodas([&] { existe = existe || nClientDataSet["DEBITO"].AsFloat() != 0 || nClientDataSet["CREDITO"].AsFloat() != 0; });
    return existe;
}

void TnCtbDPGerarSaldoCtbIndividual::ExecutarParalelo()
{
    ErroExecucaoParalela.clear();
    FinalizouParalelo = false;
    try {
        OnProcessarResultadoParalelo();
    } catch (const std::exception &erro) {
        ErroExecucaoParalela = MensagemDe(erro);
    }
    // Set after a failure as after a success, once the error text is in place. Success is this
    // flag together with an empty ErroExecucaoParalela.
    FinalizouParalelo = true;
}

N_CLASSE(TnCtbDPGerarSaldoCtbIndividual);

}
