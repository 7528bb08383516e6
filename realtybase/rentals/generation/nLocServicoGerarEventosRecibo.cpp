/*
 * Turns a property's programmed entries, fixed entries, formulas and contract amendments into
 * receipt lines for the tenant and the owners. Gerar sets the month, then DoGerar of the service
 * at hand picks what applies; lines reach the receipt through GravaInquilino and
 * GravaProprietario, which both end in CriarReciboEvento. The services share the receipt and the
 * property. The programmed and fixed ones leave the administration tax in ValorTaxaAdmin of each
 * entry, and the contract service sums it, so they have to run before it. Formulas work on the
 * lines the receipt already has and see nothing that is added later.
 */
#include "nLocServicoGerarEventosRecibo.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDateUtil.h"
#include "nLocCalculoValorDiaImp.h"
#include "nRateioValor.h"
#include "nUtil.h"

using namespace nLocEntidadeRecibo;
using namespace zIriTipos;

namespace nLocServicoGerarEventosRecibo {

namespace {

// The trim removes the blank that joins the two parts when either of them is empty.
QString ComComentario(const TLctoProgramado &lcto, const QString &comentario) { return Trim(lcto.Obs + u' ' + comentario); }

// Serves both entry lists. An entry that its service skipped counts as 0, because DoGerar resets
// the tax before it decides.
template <class Lcto> double SomarTaxas(const std::vector<Lcto> &lctos)
{
    double soma = 0;
    for (const Lcto &lcto : lctos)
        soma += lcto.ValorTaxaAdmin;
    return soma;
}

/// A row for each event of the receipt, with its amounts without sign.
void SomarEventos(const TRecibo &recibo, TnClientDataSet &somas)
{
    // Lines of one event are merged: two owners with 60 and 40 under the same event give one row
    // with SOMAPROPRIETARIO 100, and SOMAINQUILINO 0 if the tenant has no such line.
    std::map<int64_t, std::pair<double, double>> porEvento;
    for (const TReciboEvento &linha : recibo.Eventos) {
        auto &[inquilino, proprietario] = porEvento[linha.Evento.CodigoEvento];
        inquilino += linha.TipoPessoa == gpInquilino ? linha.ValorLancado : 0;
        proprietario += linha.TipoPessoa == gpProprietario ? linha.ValorLancado : 0;
    }
    somas.FieldDefs = {{"CODIGOEVENTO", ftInteger}, {"SOMAINQUILINO", ftFloat}, {"SOMAPROPRIETARIO", ftFloat}};
    somas.CreateDataSet();
    somas.SetIndexFieldNames("CODIGOEVENTO");
    for (const auto &[evento, soma] : porEvento)
        somas.AppendRecord({evento, soma.first, soma.second});
}

}

// ---- what all of them do

TServicoGerarEventosReciboBase::TServicoGerarEventosReciboBase(TRecibo &recibo, const nLocObjValor::ICalcularValorDia &calculo)
    : recibo(recibo), calculo(calculo), imovel(*recibo.Referencia.Imovel), contrato(imovel.Contrato()),
      configuracao(*contrato.ConfiguracaoEventos)
{}

// DoGerar depends on both dates: mes, the first day of the month, decides which periods apply,
// while base is handed to the day calculation.
void TServicoGerarEventosReciboBase::Gerar(TDateTime dataBase)
{
    base = dataBase.Data();
    mes = StartOfTheMonth(base);
    DoGerar();
}

// Rounds at once, unlike TaxaAdmin, whose result stays unrounded until a line is created. With 10
// and 250 it gives 25.
double TServicoGerarEventosReciboBase::DivideValor(double percentual, double valor) { return RoundValor(valor * percentual / 100); }

// Compares whole months, so 15 March to 2 May covers March, April and May. A start on the 31st
// doesn't count for its own month: 31 March to 30 April is valid in April only.
bool TServicoGerarEventosReciboBase::ValidaPeriodoLcto(TDateTime inicio, TDateTime fim) const
{
    const TDateTime primeiro = StartOfTheMonth(inicio);
    return mes >= primeiro && mes <= StartOfTheMonth(fim) && !(mes == primeiro && DayOf(inicio) == 31);
}

// Doesn't stop at the first match: if one amendment ends on 10 May and the next in the list begins
// on 11 May, May belongs to the second. Null when no amendment covers the month, which callers
// have to check.
const TAditamento *TServicoGerarEventosReciboBase::AditamentoVigente() const
{
    const TAditamento *vigente = nullptr;
    for (const TAditamento &aditamento : contrato.Aditamentos)
        if (ValidaPeriodoLcto(aditamento.DataVigInicial, aditamento.DataVigFinal))
            vigente = &aditamento;
    return vigente;
}

// Looks at start dates only, so it stays true after the last amendment has run out. A start on the
// 31st counts from the following month, as in ValidaPeriodoLcto; without amendments the answer is
// false.
bool TServicoGerarEventosReciboBase::ContratoIniciado() const
{
    return std::ranges::any_of(contrato.Aditamentos, [this](const TAditamento &aditamento) {
        const TDateTime primeiro = StartOfTheMonth(aditamento.DataVigInicial);
        return mes > primeiro || (mes == primeiro && DayOf(aditamento.DataVigInicial) != 31);
    });
}

// The percentage comes from the amendment in force: 10 on an entry of 500 gives 50. The tax is 0
// without such an amendment, with taNaoCobrar, or when the event doesn't add to what the owners
// get.
double TServicoGerarEventosReciboBase::TaxaAdmin(TnCobrancaTaxaAdm cobranca, const TEvento &evento, double valor) const
{
    const TAditamento *vigente = AditamentoVigente();
    return vigente && cobranca != taNaoCobrar && evento.Proprietario == acSoma ? vigente->PercTaxaAdmin * valor / 100 : 0;
}

// Only fixed entries pass their sequence, by which the line can be traced to its origin; the other
// services pass 0.
void TServicoGerarEventosReciboBase::CriarReciboEvento(int64_t pessoa, const TEvento &evento, TTipoGrupoPessoa grupo, const QString &texto,
                                                       int64_t sequencia, double valor)
{
    TReciboEvento &linha = recibo.CriarReciboEvento(pessoa, evento, grupo);
    linha.Observacao = texto;
    linha.SequenciaOrigemFixo = sequencia;
    linha.ValorLancado = RoundValor(valor); // as it will be stored, so that the totals are those of the lines
}

void TServicoGerarEventosReciboBase::GravaInquilino(const TEvento &evento, const QString &texto, int64_t sequencia, double valor)
{
    // Tested before the action, so that an entry without an event is reported even if its action
    // is acNenhum. An event that merely doesn't act on tenants is skipped silently.
    if (evento.CodigoEvento == 0)
        return Avisar(QString("O imóvel %1 tem um lançamento sem evento para o inquilino, que não foi cobrado.").arg(imovel.CodigoImovel));
    if (evento.Inquilino == acNenhum)
        return;
    CriarReciboEvento(contrato.CodigoInquilino, evento, gpInquilino, texto, sequencia, valor);
}

void TServicoGerarEventosReciboBase::GravaProprietario(const TEvento &evento, const QString &texto, int64_t sequencia, double valor)
{
    const auto &proprietarios = imovel.Proprietarios;
    if (evento.Proprietario == acNenhum)
        return;
    // Comes after the test of the action: an event that doesn't act on owners gives no warning
    // about missing ones.
    if (proprietarios.empty())
        return Avisar(QString("O imóvel %1 não tem proprietário: nada foi lançado para proprietários.").arg(imovel.CodigoImovel));
    // The first owner takes what the others leave, so Resto has to be asked after every Parte.
    // With owners A, B and C the lines are made in the order B, C, A; a single owner skips the
    // loop and gets the whole amount.
    TnRateioValor rateio(valor);
    for (auto outro = proprietarios.begin() + 1; outro != proprietarios.end(); ++outro)
        CriarReciboEvento(outro->CodigoPessoaFin, evento, gpProprietario, texto, sequencia, rateio.Parte(outro->Rateio));
    CriarReciboEvento(proprietarios.front().CodigoPessoaFin, evento, gpProprietario, texto, sequencia, rateio.Resto());
}

// The same text is kept once per receipt, however many entries cause it.
void TServicoGerarEventosReciboBase::Avisar(const QString &aviso)
{
    if (!recibo.Avisos.contains(aviso))
        recibo.Avisos << aviso;
}

// ---- programmed entries

void TServicoGerarEventosProgramado::DoGerar()
{
    for (TLctoProgramado &lcto : imovel.LctosProgramados) {
        lcto.ValorTaxaAdmin = 0; // it may be that of an earlier receipt
        // A skipped entry keeps the tax of 0 just set, and so adds nothing to the contract's sums.
        if (!ValidaPeriodoLcto(lcto.DataInicio, lcto.DataFim))
            continue;
        if (lcto.LancaInquilino)
            GerarInquilino(lcto);
        if (lcto.LancaProprietario)
            GerarProprietario(lcto);
    }
}

void TServicoGerarEventosProgramado::GerarInquilino(const TLctoProgramado &lcto)
{
    if (ContratoValido())
        CobrarInquilino(lcto);
    else if (!HouveRecisao())
        GravaProprietario(lcto.EventoImovelVago, lcto.Obs, 0, lcto.ValorEvento);
    // Whoever had the property in that month has paid it whole. A contract that was over before is often written off some days later.
    const auto morou = [&](const auto &c) {
        // A contract that had ended by the previous month doesn't count, nor does an amendment
        // that starts after the contract was written off.
        return !c->EncerradoEm(IncMonth(mes, -1)) && std::ranges::any_of(c->Aditamentos, [&](const TAditamento &a) {
            return ValidaPeriodoLcto(a.DataVigInicial, a.DataVigFinal) && (!c->DadosBaixa.Data || a.DataVigInicial <= c->DadosBaixa.Data);
        });
    };
    if (!HouveRecisao() || (!lcto.CalcProporcional && std::ranges::any_of(imovel.Contratos, morou)))
        return;
    // With a tenant whose contract has begun by this month, the vacancy is the gap before that
    // start; otherwise it runs on from the day after the write-off.
    if (contrato.CodigoInquilino != 0 && StartOfTheMonth(InicioContrato()) <= mes)
        GerarVagoEntreContratos(lcto);
    else
        GerarVagoAposBaixa(lcto);
}

void TServicoGerarEventosProgramado::CobrarInquilino(const TLctoProgramado &lcto)
{
    const double cheio = lcto.ValorEvento;
    const TDateTime inicio = InicioContrato(), fim = EndOfTheMonth(lcto.DataFim).Data();
    const bool entraNoMes = lcto.CalcProporcional && EhInicioContrato();

    // The entry's last month is charged as any other one, whichever of its days was given as the end.
    double valor = cheio;
    QString comentario;
    if (entraNoMes) {
        valor = calculo.CalcularValor(base, inicio, cheio);
        comentario = ComentarioDesde(inicio);
    } else if (lcto.CalcProporcional || !EhFimContrato()) {
        // An entry that isn't proportional can't be in the contract's last month here, as the
        // condition above keeps it out, so only proportional ones are reduced.
        if (EhFimContrato())
            valor = calculo.CalcularValor(base, IncMonth(mes), cheio); // the days up to the end of the contract
        comentario = GerarComentario(lcto.DataInicio, fim);
    }

    const QString texto = ComComentario(lcto, comentario);
    // GravaInquilino would drop such an entry without a word. Code 0 is excluded because it has
    // its own warning there.
    if (lcto.EventoInquilino.CodigoEvento != 0 && lcto.EventoInquilino.Inquilino == acNenhum)
        Avisar(QString("O imóvel %1 tem um lançamento programado para o inquilino, mas o evento %2 não age sobre inquilinos: ele não foi "
                       "cobrado, nem creditado aos proprietários.")
                   .arg(imovel.CodigoImovel)
                   .arg(lcto.EventoInquilino.CodigoEvento));
    GravaInquilino(lcto.EventoInquilino, texto, 0, valor);
    // What no tenant pays isn't passed on.
    if (lcto.EventoInquilino.Inquilino != acNenhum || lcto.EventoRepasse.Proprietario != acSoma)
        GravaProprietario(lcto.EventoRepasse, texto, 0, valor);
    // The owners bear the days before the tenant came in: if 200 of an entry of 300 falls to the
    // tenant's days, 100 is booked as vacancy. After a termination GerarInquilino books the gap
    // through GerarVagoEntreContratos, and doing it here too would charge it twice.
    if (entraNoMes && !HouveRecisao())
        GravaProprietario(lcto.EventoImovelVago, ComComentario(lcto, GerarComentario(IncMonth(inicio), inicio - 1)), 0,
                          std::abs(cheio - nLocCalculoValorDiaImp::TCalcularValorDiaRecibo().CalcularValor(mes, inicio, cheio)));
}

void TServicoGerarEventosProgramado::GerarVagoEntreContratos(const TLctoProgramado &lcto)
{
    const TDateTime baixa = BaixaDoMes(), vago = baixa + 1, inicio = InicioContrato();
    // No gap, no line: after a write-off on the 10th, a start on the 11th returns here, while one
    // on the 21st goes on. A 31st alone between the two contracts isn't charged as vacant either.
    if (vago >= inicio || (DayOf(inicio) == 31 && DayOf(baixa) == 30))
        return;
    GravaProprietario(lcto.EventoImovelVago, ComComentario(lcto, calculo.GerarComentario(vago + 1, IncMonth(inicio), inicio)), 0,
                      std::abs(lcto.ValorEvento - calculo.CalcularValor(vago, inicio, lcto.ValorEvento)));
}

void TServicoGerarEventosProgramado::GerarVagoAposBaixa(const TLctoProgramado &lcto)
{
    const TDateTime vago = BaixaDoMes() + 1;
    // Nothing is left of the month when the write-off was on its last day, or on the 30th of a
    // month with 31. After one on the 20th, the vacancy counts from the 21st.
    if (DayOf(vago) == 1 || DayOf(vago) == 31)
        return;
    GravaProprietario(lcto.EventoImovelVago, ComComentario(lcto, ComentarioDesde(vago)), 0,
                      calculo.CalcularValor(base, vago, lcto.ValorEvento));
}

void TServicoGerarEventosProgramado::GerarProprietario(TLctoProgramado &lcto)
{
    if (!lcto.LancaImovelVago && ContratoIniciado()) {
        const TDateTime inicio = InicioContrato();
        GravaProprietario(lcto.EventoProprietario, lcto.Obs + u' ' + ComentarioDesde(inicio), 0,
                          calculo.CalcularValor(base, inicio, lcto.ValorEvento));
    }
    if (lcto.LancaImovelVago && !HouveRecisao())
        GravaProprietario(lcto.EventoProprietario, lcto.Obs, 0, lcto.ValorEvento);
    // Based on the entry's full amount, not on the part booked above. No line is made for it here;
    // the contract service does that.
    lcto.ValorTaxaAdmin = TaxaAdmin(configuracao.TaxaAdminEventoProg, lcto.EventoProprietario, lcto.ValorEvento);
}

// Takes the first amendment as the start of the contract, so the list has to begin with the
// earliest. Without amendments the date is empty.
TDateTime TServicoGerarEventosProgramado::InicioContrato() const
{
    return contrato.Aditamentos.empty() ? TDateTime() : contrato.Aditamentos.front().DataVigInicial;
}

bool TServicoGerarEventosProgramado::EhInicioContrato() const { return StartOfTheMonth(InicioContrato()) == mes; }

TDateTime TServicoGerarEventosProgramado::BaixaDoMes() const
{
    TDateTime baixa;
    for (const auto &outro : imovel.Contratos)
        if (StartOfTheMonth(outro->DadosBaixa.Data) == base)
            baixa = std::max(baixa, outro->DadosBaixa.Data.Data());
    // The latest date wins when several contracts match; with none, the date is empty.
    return baixa;
}

// ---- fixed entries

void TServicoGerarEventosFixo::DoGerar()
{
    for (TLctoFixo &lcto : imovel.LctosFixos) {
        lcto.ValorTaxaAdmin = 0; // it may be that of an earlier receipt
        // The date is compared exactly, so an entry has to carry the first day of the month to be
        // found.
        if (lcto.DataReferencia != mes || !EhReciboValidoParaGerarLcto(lcto))
            continue;
        // The owners' side doesn't depend on LancaInquilino, nor on there being a tenant.
        GravaProprietario(lcto.Evento, lcto.Obs, lcto.SequenciaOrigem, lcto.ValorEvento);
        lcto.ValorTaxaAdmin = TaxaAdmin(configuracao.TaxaAdminEventoVar, lcto.Evento, lcto.ValorEvento);
        if (!lcto.LancaInquilino || lcto.Evento.Inquilino == acNenhum)
            continue;
        if (ContratoIniciado())
            GravaInquilino(lcto.Evento, lcto.Obs, lcto.SequenciaOrigem, lcto.ValorEvento);
        else if (lcto.Evento.Proprietario != acNenhum)
            Avisar(QString("O imóvel %1 está sem inquilino: o lançamento fixo de %2, que é dele, ficou só com os proprietários.")
                       .arg(imovel.CodigoImovel)
                       .arg(Dinheiro(lcto.ValorEvento)));
    }
}

// ---- formulas

void TServicoGerarEventosCalculado::DoGerar()
{
    if (contrato.EventosCalculados.empty() || !ContratoIniciado())
        return;
    TnClientDataSet somas;
    // Summed once, before the loop: the line made by one formula doesn't enter the sums that the
    // next one reads.
    SomarEventos(recibo, somas);
    nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo regra;
    regra.RegistrarLOC();
    regra.SetcdsLoc(somas);
    for (const auto &calculado : contrato.EventosCalculados) {
        TEvento evento = calculado.Evento;
        // Changes the copy only; the contract's own event keeps its setting for the tax.
        evento.Irrf = acNenhum;
        // The same formula runs twice, once over each side's sums. A result of zero or less makes
        // no line.
        const double inquilino = regra.ExecutarFormulaLOC(calculado.RegraCalculo, "SOMAINQUILINO");
        const double proprietario = regra.ExecutarFormulaLOC(calculado.RegraCalculo, "SOMAPROPRIETARIO");
        if (inquilino > 0 && evento.Inquilino != acNenhum)
            GravaInquilino(evento, calculado.Descricao, 0, inquilino);
        if (proprietario > 0)
            GravaProprietario(evento, calculado.Descricao, 0, proprietario);
    }
}

// ---- the contract

void TServicoGerarEventosContrato::DoGerar()
{
    // A termination receipt falls in the very month in which the contract ends, so there only a
    // contract that was already over a month earlier is refused.
    if (contrato.EncerradoEm(recibo.Recisao ? IncMonth(mes, -1) : mes))
        return;
    // Unlike AditamentoVigente, this takes each amendment that touches the month: if one ends on
    // 10 May and another begins on 11 May, both get their own lines for May.
    for (const TAditamento &aditamento : contrato.Aditamentos)
        if (ValidaPeriodoLcto(aditamento.DataVigInicial, aditamento.DataVigFinal)) {
            const QString comentario = GerarComentario(aditamento.DataVigInicial, aditamento.DataVigFinal);
            GerarInquilino(aditamento, comentario);
            GerarProprietario(aditamento, comentario);
        }
}

void TServicoGerarEventosContrato::GerarInquilino(const TAditamento &aditamento, const QString &comentario)
{
    // Without a rent event for tenants, the bonus and the fine are left out as well.
    if (configuracao.EventoAluguel.Inquilino == acNenhum)
        return;
    GravaInquilino(configuracao.EventoAluguel, comentario, 0, GetValor(aditamento, aditamento.ValorAluguel));
    if (aditamento.ValorBonificacao > 0)
        GravaInquilino(configuracao.EventoBonificacao, comentario, 0, GetValor(aditamento, aditamento.ValorBonificacao));
    if (aditamento.ValorMultaContratual > 0 && recibo.Recisao)
        GravaInquilino(configuracao.EventoMultaRescisao, comentario, 0, GetValor(aditamento, aditamento.ValorMultaContratual));
}

void TServicoGerarEventosContrato::GerarProprietario(const TAditamento &aditamento, const QString &comentario)
{
    // Owners get the rent less the bonus, each worked out as on the tenant's side: 1000 and 100
    // for a whole month pass on 900.
    GravaProprietario(configuracao.EventoRepasse, comentario, 0,
                      GetValor(aditamento, aditamento.ValorAluguel) - GetValor(aditamento, aditamento.ValorBonificacao));

    // Taxes on entries either join the contract's tax in one line or get a line of their own. With
    // a contract tax of 80, 20 grouped and 5 detailed, a whole month gives lines of 100 and 5.
    const struct {
        TnCobrancaTaxaAdm Cobranca;
        double Valor;
        const char *Texto;
    } taxas[] = {{configuracao.TaxaAdminEventoVar, SomarTaxas(imovel.LctosFixos), "Taxa Administrativa Evento Variável"},
                 {configuracao.TaxaAdminEventoProg, SomarTaxas(imovel.LctosProgramados), "Taxa Administrativa Evento Programado"}};
    double agrupada = aditamento.ValorTaxaAdmin;
    for (const auto &taxa : taxas)
        if (taxa.Cobranca == taCobrarAgruparRecibo && taxa.Valor > 0)
            agrupada += taxa.Valor;
    GravaProprietario(configuracao.EventoTaxaAdministrativa, comentario, 0, GetValor(aditamento, agrupada));
    for (const auto &taxa : taxas)
        if (taxa.Cobranca == taCobrarDetalharRecibo && taxa.Valor > 0)
            GravaProprietario(configuracao.EventoTaxaAdministrativa, taxa.Texto, 0, GetValor(aditamento, taxa.Valor));
}

// Both dates of the amendment are passed, so a start or an end within the month can reduce the
// amount; how is up to the calculation given to the constructor.
double TServicoGerarEventosContrato::GetValor(const TAditamento &aditamento, double valor) const
{
    return calculo.CalcularValor(base, aditamento.DataVigInicial, aditamento.DataVigFinal, valor);
}

}
