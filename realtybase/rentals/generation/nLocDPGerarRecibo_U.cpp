/*
 * Generates a month's rent receipts or the last receipt of a contract, stores them, and deletes
 * stored ones. A run loads the chosen properties, lets the builders make a receipt for each, and
 * passes it through Aceitar, which adds tax and owners' titles and collects it in Recibos;
 * whatever can't be charged becomes a text in Avisos. GravarRecibo locks the office, refuses what
 * has been stored meanwhile, generates everything a second time to detect changed data, and then
 * saves. Loaded properties and receipts stay in the object, so LimparRecibos has to come before a
 * run with another selection.
 */
#include "nLocDPGerarRecibo_U.h"
#include "nDateUtil.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nTravarEscritorio.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <cfloat>
#include <set>

using namespace nLocEntidadeRecibo;
using namespace nLocEntidadesRepInf;
using namespace nLocServicoRecibo;
using namespace zIriTipos;

namespace nLocDPGerarRecibo_U {

namespace {

constexpr char DoEscritorio[] = "CODIGOESCRIT = :ESCRIT";

// The table with the highest number is used whatever the month of the receipts, so a run for an
// older month also gets the newest brackets. MesAno stays unset.
nLocObjValor::TIrrf CriarTabelaIrrf()
{
    const auto faixas = ExecutarSQL("select I.VALORIGNORADO, F.VALORINICIAL, F.VALORFINAL, F.ALIQUOTA, F.DESCONTO from IRRF I "
                                    "join IRRFFAIXA F on F.CODIGOIRRF = I.CODIGOIRRF "
                                    "where I.CODIGOIRRF = (select max(CODIGOIRRF) from IRRF) order by F.VALORINICIAL");
    const TnClientDataSet &f = *faixas;
    // The join repeats the ignored amount on every bracket row, so the first row is enough.
    nLocObjValor::TIrrf tabela{.ValorIgnorado = f["VALORIGNORADO"].AsFloat()};
    faixas->ForEach([&] {
        // The highest bracket of the official tables has no end.
        tabela.FaixaValores.push_back({f["VALORINICIAL"].AsFloat(), VarToFloatDef(f["VALORFINAL"].AsVariant(), DBL_MAX),
                                       f["ALIQUOTA"].AsFloat(), f["DESCONTO"].AsFloat()});
    });
    return tabela;
}

/// The properties that have a receipt for the month. Isolated and termination receipts don't count, nor those of the given numbers.
std::set<int64_t> ImoveisComRecibo(int64_t codigoEscrit, TDateTime mes, const std::set<int64_t> &exceto = {})
{
    // The numbers to leave out are compared here and not in the SQL, so the statement stays the
    // same whatever the size of the set.
    TnSQLPreparado recibos = nDMConexao.Preparar(
        QString("select R.CODIGOIMOVEL, R.CODIGORECIBO from RECIBO R where R.CODIGOESCRIT = :ESCRIT and R.DTREFERENCIA = :MES and ")
        + DoMes);
    std::set<int64_t> imoveis;
    for (recibos.Params({codigoEscrit, mes}).Abrir(); recibos.Buscar();)
        if (!exceto.contains(recibos.Valor(1).AsInteger()))
            imoveis.insert(recibos.Valor(0).AsInteger());
    return imoveis;
}

/// The contracts that have their last receipt in the month. One that was taken back by hand would be charged twice.
std::set<int64_t> ContratosRescindidos(int64_t codigoEscrit, TDateTime mes)
{
    // The test for a number above 0 keeps receipts without a contract out of the set. A 0 in it
    // would make GerarRecibo pass over any property whose contract has the number 0.
    TnSQLPreparado recibos = nDMConexao.Preparar(
        "select CODIGOCONTRATO from RECIBO where CODIGOESCRIT = :ESCRIT and DTREFERENCIA = :MES and RESCISAO = 1 and CODIGOCONTRATO > 0");
    std::set<int64_t> contratos;
    for (recibos.Params({codigoEscrit, mes}).Abrir(); recibos.Buscar();)
        contratos.insert(recibos.Valor().AsInteger());
    return contratos;
}

/// The contracts that have moved to another property since they got their ordinary receipt of the month, and the property that has it.
std::map<int64_t, int64_t> CobradosPorOutroImovel(int64_t codigoEscrit, TDateTime mes)
{
    // Compares the property on the receipt with the one that the contract has now. GerarRecibo
    // looks the contract up here before it charges the new property, or the tenant would pay the
    // month twice.
    TnSQLPreparado recibos = nDMConexao.Preparar(
        QString("select R.CODIGOCONTRATO, R.CODIGOIMOVEL from RECIBO R join CONTRATO C on C.CODIGOESCRIT = R.CODIGOESCRIT "
                "and C.CODIGOCONTRATO = R.CODIGOCONTRATO and C.CODIGOIMOVEL <> R.CODIGOIMOVEL "
                "where R.CODIGOESCRIT = :ESCRIT and R.DTREFERENCIA = :MES and ")
        + DoMes);
    std::map<int64_t, int64_t> contratos;
    for (recibos.Params({codigoEscrit, mes}).Abrir(); recibos.Buscar();)
        contratos[recibos.Valor(0).AsInteger()] = recibos.Valor(1).AsInteger();
    return contratos;
}

QString Dia(TDateTime data) { return FormatDateTime("dd/mm/yyyy", data); }
QString Mes(TDateTime data) { return FormatDateTime("mm/yyyy", data); }
QString Descrever(const nLocEntidadeContrato::TContrato &contrato)
{
    return QString("contrato %1, de %2").arg(contrato.CodigoContrato).arg(contrato.NomeInquilino);
}

using TnReciboDoContrato = TnLocDPGerarRecibo::TnReciboDoContrato;

/// Its last receipt, else an ordinary one, of the month or later: an older last one is of a contract that was taken back since. Those of
/// other tenants of the property don't count.
std::optional<TnReciboDoContrato> ReciboDoContrato(const nLocEntidadeContrato::TContrato &contrato, TDateTime mes)
{
    // The sort puts a termination receipt first and otherwise the earliest month. With ordinary
    // receipts for March and April and a request for March, the one for March comes back; with a
    // termination receipt for May as well, that one does.
    const Variant recibo = PegarValorCampo("RECIBO R", "R.DTREFERENCIA, R.RESCISAO",
                                           QString("R.CODIGOESCRIT = :ESCRIT and R.CODIGOCONTRATO = :CONTRATO and R.DTREFERENCIA >= :MES "
                                                   "and (R.RESCISAO = 1 or (%1)) order by R.RESCISAO desc, R.DTREFERENCIA")
                                               .arg(DoMes),
                                           {contrato.CodigoEscrit, contrato.CodigoContrato, mes});
    if (recibo[0].IsNull())
        return {};
    return TnReciboDoContrato{contrato.CodigoContrato, Descrever(contrato), recibo[0].AsDateTime(), recibo[1].AsBoolean()};
}

// The order of the cases matters: a termination receipt of the same month must get the first text,
// not the one about a whole month. An ordinary receipt that reaches the third case is of a later
// month, because ReciboDoContrato doesn't look before the given one.
QString Recusa(const TnReciboDoContrato &recibo, TDateTime mes)
{
    const QString texto = recibo.Rescisao ? "O %1, já tem o recibo de rescisão, de %2. Para corrigi-lo, exclua-o primeiro (F8)."
        : recibo.Mes == mes               ? "O %1, já tem o recibo de %2, do mês inteiro. Exclua-o primeiro (F8)."
                                          : "O %1, já tem recibo de %2, depois deste dia. Exclua-o primeiro, em Gerar Recibos do Mês.";
    return texto.arg(recibo.Contrato, Mes(recibo.Mes)) + " Se já foi pago, estorne antes a baixa em Estornar Recebimentos e Repasses.";
}

/// Why no contract of the property can end on that day.
QString SemContrato(const TImovel &imovel, TDateTime data)
{
    // Names the first contract in the list that was written off before that day. A write-off date
    // in a year before 1900 still counts, but is left out of the text.
    for (const auto &contrato : imovel.Contratos)
        if (const TDateTime baixa = contrato->DadosBaixa.Data; baixa && baixa < data)
            return QString(
                       "O imóvel não tem contrato em vigor neste dia: o %1, terminou%2. Se isso está errado, corrija a Data da Baixa no "
                       "contrato ou, se já há o recibo de rescisão, exclua-o com aquele dia (F8).")
                .arg(Descrever(*contrato), YearOf(baixa) < 1900 ? QString() : " em " + Dia(baixa));
    return "O imóvel não tem contrato em vigor neste dia.";
}

/// It isn't written off and has begun, but its period is over or was never entered.
bool SemVigencia(const nLocEntidadeContrato::TContrato &contrato, TDateTime mes)
{
    const auto futuro = [&](const auto &aditamento) { return aditamento.DataVigInicial > mes; };
    // all_of is true for an empty list, so without the first test a contract that has no addendum
    // at all would pass for one that has yet to begin, and nobody would be told.
    const bool porComecar = !contrato.Aditamentos.empty() && std::ranges::all_of(contrato.Aditamentos, futuro);
    return !contrato.EncerradoEm(mes) && !porComecar && !contrato.BuscaAditivo(mes);
}

/// Why a contract that holds in the month gets no ordinary receipt; empty when it gets one.
QString ForaDoMes(const nLocEntidadeContrato::TContrato &contrato, TImovel &imovel, TDateTime mes)
{
    // Without an addendum for the month there is nothing to explain here; SemVigencia reports the
    // contracts whose period is missing or over.
    if (!contrato.BuscaAditivo(mes))
        return {};
    const TDateTime baixa = contrato.DadosBaixa.Data;
    // A contract written off within the month is left to its termination receipt. Once that
    // receipt is stored, this text is no longer given.
    if (baixa && StartOfTheMonth(baixa) == mes
        && !PegarTemRegistro("RECIBO", "CODIGOESCRIT = ? and CODIGOIMOVEL = ? and CODIGOCONTRATO = ? and DTREFERENCIA = ? and RESCISAO = 1",
                             {contrato.CodigoEscrit, imovel.CodigoImovel, contrato.CodigoContrato, mes}))
        return QString("O contrato %1 foi baixado em %2: este mês é do recibo de rescisão, que ainda não existe.")
            .arg(contrato.CodigoContrato)
            .arg(Dia(baixa));
    // Compares addresses, since the contract comes from the property's own list. It finds the
    // contract that lost when EscolherContrato had several to choose from, so the choice must have
    // been made before.
    if (!contrato.EncerradoEm(mes) && &imovel.Contrato() != &contrato)
        return QString("O contrato %1 não foi cobrado: o imóvel %2 está alugado pelo contrato %3.")
            .arg(contrato.CodigoContrato)
            .arg(imovel.CodigoImovel)
            .arg(imovel.Contrato().CodigoContrato);
    return {};
}

/// All that is stored of the receipts, by property.
std::map<int64_t, QStringList> Conteudos(const TListaRecibos &recibos)
{
    // Receipts of one property, such as the ordinary and the isolated one, share a list in the
    // order in which they were made. The order of receipts, lines and titles therefore counts in
    // the comparison of RecusarAlterados.
    std::map<int64_t, QStringList> conteudos;
    for (const auto &recibo : recibos) {
        QStringList &textos = conteudos[recibo->Referencia.Imovel->CodigoImovel];
        const auto anotar = [&](const VariantList &valores) {
            QStringList partes;
            for (const Variant &valor : valores)
                partes << valor.AsString();
            textos << partes.join('|');
        };
        // What is missing from these rows can change unnoticed between generating and saving. A
        // new value that gets stored belongs here too.
        anotar({recibo->Contrato().CodigoContrato, recibo->DataVencimento(), recibo->DataVencimentoBonificado(),
                recibo->DataVencimentoMulta(), recibo->DataRepasse(), recibo->ValorAluguel(), recibo->ValorBonificado(),
                recibo->AluguelComMulta()});
        for (const TReciboEvento &linha : recibo->Eventos)
            anotar({linha.CODIGOPESSOAFIN, linha.Evento.CodigoEvento, linha.TipoPessoa, linha.ValorComSinal(), linha.Observacao,
                    linha.SequenciaOrigemFixo});
        for (const TTitulo &titulo : recibo->Titulos)
            anotar({titulo.CODIGOPESSOAFIN, titulo.Operacao, titulo.Valor, titulo.DataVencimento});
    }
    return conteudos;
}

/// The fine was agreed for a contract that isn't kept at all, and the day of the month has no part in it.
void AcertarMulta(TRecibo &recibo, const TParamentroRecisao &pedido)
{
    const nLocEntidadeContrato::TContrato &contrato = recibo.Contrato();
    const auto [inicio, combinado] = contrato.Vigencia();
    // A tenant who stays beyond the agreed end moves the end to the day of leaving, so the
    // remaining days come to 0 and not below.
    const TDateTime fim = std::max(combinado.Data(), pedido.DataRescisao.Data());
    // The total counts both ends and the rest leaves out the last day of the contract. From 1
    // January to 31 December, ended on 30 September, 92 of 365 days remain, and a fine of 3000
    // comes to about 756.16.
    const int total = DaysBetween(inicio.Data(), fim) + 1, resto = DaysBetween(pedido.DataRescisao, fim);
    // Without the contractual fine the line remains with 0, and TemValor then keeps it from being
    // stored.
    double valor = pedido.LancarMultaContratual ? recibo.getAditamento().ValorMultaContratual : 0;
    if (pedido.CalcularMultaRateada)
        valor = RoundValor(valor * resto / total);
    for (TReciboEvento &linha : recibo.Eventos)
        if (linha.Evento.MesmoQue(contrato.ConfiguracaoEventos->EventoMultaRescisao)) {
            linha.ValorLancado = std::exchange(valor, 0); // once, also where the month has two periods
            linha.Observacao = pedido.CalcularMultaRateada ? QString("Faltam %1 dos %2 dias do contrato").arg(resto).arg(total) : QString();
        }
}

/// A bill that comes after somebody's last receipt is that person's, unless somebody else lives there by then.
std::shared_ptr<TImovel> ParaReciboIsolado(const std::shared_ptr<TImovel> &imovel, TDateTime mes)
{
    // Looks for a contract that was written off in this very month and still has an addendum for
    // it.
    const auto saiu = std::ranges::find_if(imovel->Contratos, [&](const auto &contrato) {
        return StartOfTheMonth(contrato->DadosBaixa.Data) == mes && contrato->BuscaAditivo(mes);
    });
    const auto aCobrar = [&](const auto &lcto) { return lcto.GerarReciboIsolado && lcto.LancaInquilino && lcto.DataReferencia == mes; };
    // Three things must hold before the bill goes to the former tenant: somebody left this month,
    // the contract now chosen has no addendum for it, and an isolated entry for the tenant is
    // waiting. Otherwise the property is used as it is, which also saves loading it again.
    if (saiu == imovel->Contratos.end() || imovel->Contrato().BuscaAditivo(mes) || std::ranges::none_of(imovel->LctosFixos, aCobrar))
        return imovel;
    // A second copy is loaded because the ordinary receipt made just before may hold the first one
    // through its reference. SetContrato on the shared object would change the contract of that
    // receipt as well.
    const auto deQuemSaiu = TFabricaRepCds::CriarImovelRep()->Find(imovel->CodigoImovel, imovel->CodigoEscrit);
    deQuemSaiu->SetContrato(*saiu);
    return deQuemSaiu;
}

bool SemEventos(const TImovel &imovel)
{
    // An event number of 0 stands for one that hasn't been chosen. The first contract is taken as
    // the sample; a property without contracts raises no warning.
    return !imovel.Contratos.empty() && imovel.Contratos.front()->ConfiguracaoEventos->EventoAluguel.CodigoEvento == 0;
}

}

// The tax table is read once for each object. The second object that RecusarAlterados creates
// therefore reads it again and works with what is stored at that moment.
TnLocDPGerarRecibo::TnLocDPGerarRecibo(bool previa) : Previa(previa), irrf(CriarTabelaIrrf()) {}

/// The chosen properties, as further conditions on IM.
QString TnLocDPGerarRecibo::Escolhidos() const
{
    // Meant to be appended to a where clause that already has a condition. The exclusion is added
    // only when there is something to exclude, as an empty NOT would break the statement.
    return FilterInterval("IM.CODIGOIMOVEL", CodigoImovel, true)
        + TemDados(" AND NOT ", FilterInterval("IM.CODIGOIMOVEL", CodigoImovelNaoGerar));
}

/// Those of them that are let.
QString TnLocDPGerarRecibo::Administrados() const
{
    // Brings two parameters with it, so whoever appends it must bind tnLocacao and tnVendaLocacao
    // at the matching place in the list.
    return "IM.NEGOCIACAO in (:LOCACAO, :AMBAS) and coalesce(IM.BAIXADO, '0') = '0'" + Escolhidos();
}

/// Those that are let and lack their receipt or, when a contract ends, all that were chosen.
void TnLocDPGerarRecibo::CarregarImoveis(bool todos)
{
    // A preview shows properties that already have their receipt too. For a termination the
    // ordinary receipts don't matter yet, since ReciboDoContrato checks each contract later.
    const std::set<int64_t> prontos = Previa || todos ? std::set<int64_t>() : ImoveisComRecibo(CodigoEscrit, Referencia);
    const int mesDoVago = int(PegarValorCampo("EMPRESACONFIGURACAO", "DATAVCTOIMOVEL", DoEscritorio, {CodigoEscrit}).AsInteger());
    // For a termination neither the kind of business nor the write-off of the property is tested,
    // so a contract can also be ended on a property that is no longer let.
    TnSQLPreparado escolhidos = nDMConexao.Preparar("select IM.CODIGOIMOVEL from IMOVEL IM where IM.CODIGOESCRIT = :ESCRIT"
                                                    + (todos ? Escolhidos() : " and " + Administrados()) + " order by IM.CODIGOIMOVEL");

    const auto repositorio = TFabricaRepCds::CriarImovelRep();
    TListaImoveis lista;
    escolhidos.Params(todos ? VariantList{CodigoEscrit} : VariantList{CodigoEscrit, tnLocacao, tnVendaLocacao});
    for (escolhidos.Abrir(); escolhidos.Buscar();)
        if (const int64_t codigo = escolhidos.Valor().AsInteger(); !prontos.contains(codigo)) {
            TImovel &imovel = *lista.emplace_back(repositorio->Criar(codigo, CodigoEscrit));
            imovel.Vencimento = imovel.Repasse = mesDoVago;
            imovel.TodosOsContratos = todos;
        }
    repositorio->Carregar(lista);
    // Assigned last: if loading throws, the list stays empty and the next run loads again instead
    // of working with half-filled properties.
    imoveis = std::move(lista);
}

void TnLocDPGerarRecibo::GerarRecibo()
{
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Carregando Recibo");
    // Properties that are already loaded are used again, even if the selection or the month has
    // changed since.
    if (imoveis.empty())
        CarregarImoveis();
    if (std::ranges::any_of(imoveis, [](const auto &imovel) { return SemEventos(*imovel); }))
        Avisos
            << "Os aluguéis não foram lançados: falta em Configurações > Gerais da Empresa algum dos eventos de repasse, aluguel, bonificação, "
               "taxa de administração, IRRF e rescisão.";

    const std::set<int64_t> rescindidos = ContratosRescindidos(CodigoEscrit, Referencia);
    // Left empty in a preview, which shows what the month would bring even where another property
    // already has the receipt. The termination receipts are respected there too.
    const std::map<int64_t, int64_t> cobrados = Previa ? std::map<int64_t, int64_t>() : CobradosPorOutroImovel(CodigoEscrit, Referencia);
    progresso->ConfigurarProgressoTotal(0, int(imoveis.size()), "Gerando Recibo");
    for (const auto &imovel : imoveis) {
        for (const auto &contrato : imovel->Contratos)
            if (SemVigencia(*contrato, Referencia))
                Avisos << QString("O contrato %1 não tem vigência neste mês: o aluguel não foi lançado.").arg(contrato->CodigoContrato);
        if (imovel->Proprietarios.empty())
            Avisos << QString("O imóvel %1 não tem proprietário: nada foi lançado para ele.").arg(imovel->CodigoImovel);
        else {
            double partes = 0;
            for (const auto &proprietario : imovel->Proprietarios)
                partes += proprietario.Rateio;
            // The tolerance lets rounded shares through: three owners with 33.33 each add up to
            // 99.99 and cause no warning.
            if (std::abs(partes - 100) >= 0.1)
                Avisos << QString("Os proprietários do imóvel %1 somam %2 %, e não 100 %: a diferença ficou com o primeiro.")
                              .arg(imovel->CodigoImovel)
                              .arg(FormatFloat("0.##", partes));
            // Must come before the checks and builders below, which ask the property for its
            // current contract.
            imovel->EscolherContrato(Referencia);
            if (const int64_t contrato = imovel->Contrato().CodigoContrato; rescindidos.contains(contrato))
                Avisos << QString(
                              "O contrato %1 não foi cobrado: ele já tem o recibo de rescisão deste mês. Se continua em vigor, exclua esse "
                              "recibo em Rescindir Contrato (F8).")
                              .arg(contrato);
            else if (const auto cobrado = cobrados.find(contrato); cobrado != cobrados.end())
                Avisos << QString(
                              "O contrato %1 não foi cobrado pelo imóvel %2: ele já tem o recibo deste mês, do imóvel %3. Para que passe "
                              "ao imóvel %2, exclua esse recibo (F8) e gere de novo.")
                              .arg(contrato)
                              .arg(imovel->CodigoImovel)
                              .arg(cobrado->second);
            else
                Aceitar(TBuildRecibo::Gerar(TReferencia{CodigoEscrit, imovel, Referencia}), false);
            // Runs also when the ordinary receipt was refused above, because an isolated bill
            // doesn't depend on it. It comes second so that ParaReciboIsolado can rely on the
            // chosen contract.
            Aceitar(TBuildReciboIsolado::Gerar({CodigoEscrit, ParaReciboIsolado(imovel, Referencia), Referencia}), true);
        }
        for (const auto &contrato : imovel->Contratos)
            if (const QString motivo = ForaDoMes(*contrato, *imovel, Referencia); !motivo.isEmpty())
                Avisos << motivo;
        progresso->IncProgressoTotal();
    }
    AvisarForaDaLocacao();
    // Has to follow the loop, because it compares the open entries with the lines in Recibos.
    AvisarFixosEmAberto();
}

/// Their tenants live there all the same.
void TnLocDPGerarRecibo::AvisarForaDaLocacao()
{
    // The addendum must overlap the month, that is, begin by its last day and end on its first day
    // or later. One from 15 March on thus counts for March.
    TnSQLPreparado contratos = nDMConexao.Preparar(
        "select C.CODIGOCONTRATO, C.CODIGOIMOVEL from CONTRATO C "
        "join IMOVEL IM on IM.CODIGOESCRIT = C.CODIGOESCRIT and IM.CODIGOIMOVEL = C.CODIGOIMOVEL "
        "where C.CODIGOESCRIT = :ESCRIT and coalesce(C.BAIXADO, '0') = '0' "
        "and (coalesce(IM.NEGOCIACAO, 0) not in (:LOCACAO, :AMBAS) or IM.BAIXADO = '1') "
        "and exists (select 1 from CONTRATOLOCACAO F where F.CODIGOESCRIT = C.CODIGOESCRIT and F.CODIGOCONTRATO = C.CODIGOCONTRATO "
        "and F.DTVIGINI <= :FIM and F.DTVIGFIM >= :MES)"
        + Escolhidos() + " order by 1");
    for (contratos.Params({CodigoEscrit, tnLocacao, tnVendaLocacao, EndOfTheMonth(Referencia).Data(), Referencia}).Abrir();
         contratos.Buscar();)
        Avisos << QString("O contrato %1 não foi cobrado: o imóvel %2 está baixado, ou a sua Negociação não é Locação.")
                      .arg(contratos.Valor(0).AsInteger())
                      .arg(contratos.Valor(1).AsInteger());
}

/// Nothing else would ever take an entry that came after its month's receipt, or for which nobody could be charged.
void TnLocDPGerarRecibo::AvisarFixosEmAberto()
{
    // The entries taken by this run are still open in the database until the receipts are saved,
    // so they are collected here and left out of the warning. The property is part of the key
    // along with the sequence.
    std::set<std::pair<int64_t, int64_t>> cobrados;
    for (const auto &recibo : Recibos)
        for (const TReciboEvento &linha : recibo->Eventos)
            cobrados.emplace(recibo->Referencia.Imovel->CodigoImovel, linha.SequenciaOrigemFixo);
    // Entries of earlier months are included, as the upper limit is the end of the month and there
    // is no lower one.
    TnSQLPreparado abertos = nDMConexao.Preparar(
        "select F.CODIGOIMOVEL, F.SEQ, F.DTREFERENCIA, F.VLREVENTO from LCTOFIXO F join IMOVEL IM on IM.CODIGOESCRIT = F.CODIGOESCRIT "
        "and IM.CODIGOIMOVEL = F.CODIGOIMOVEL where F.CODIGOESCRIT = :ESCRIT and F.CODIGORECIBO is null and F.DTREFERENCIA <= :FIM "
        "and F.VLREVENTO > 0 and "
        + Administrados() + " order by F.CODIGOIMOVEL, F.DTREFERENCIA, F.SEQ");
    std::map<int64_t, QStringList> porImovel;
    for (abertos.Params({CodigoEscrit, EndOfTheMonth(Referencia).Data(), tnLocacao, tnVendaLocacao}).Abrir(); abertos.Buscar();) {
        const int64_t imovel = abertos.Valor(0).AsInteger();
        if (!cobrados.contains({imovel, abertos.Valor(1).AsInteger()}))
            porImovel[imovel]
                << QString("%1 de %2").arg(Dinheiro(abertos.Valor(3).AsFloat()), FormatDateTime("mm/yyyy", abertos.Valor(2).AsDateTime()));
    }
    for (const auto &[imovel, lancamentos] : porImovel)
        Avisos << QString("Lançamentos fixos do imóvel %1 que nenhum recibo cobrou: %2. Mude a competência deles para um mês sem recibo.")
                      .arg(imovel)
                      .arg(lancamentos.join("; "));
}

void TnLocDPGerarRecibo::GerarRescisao(TDateTime data, bool lancarMulta, bool multaRateada)
{
    // Keeps the request by value so that RecusarAlterados can run the same termination on another
    // object when saving. Referencia isn't derived from the date here and must already be set to
    // its month.
    repetir = [=](TnLocDPGerarRecibo &lote) { lote.GerarRescisao(data, lancarMulta, multaRateada); };
    if (imoveis.empty())
        CarregarImoveis(true);
    for (const auto &imovel : imoveis) {
        // Without a matching contract the property gets a warning and the loop goes on, so one
        // failure doesn't stop the other properties.
        const nLocEntidadeContrato::TContrato *contrato = imovel->EscolherRescindido(data);
        if (!contrato) {
            Avisos << SemContrato(*imovel, data);
            continue;
        }
        if (const auto gravado = ReciboDoContrato(*contrato, Referencia)) {
            Avisos << Recusa(*gravado, Referencia);
            continue;
        }
        // The month's run passes over a month that has a last receipt.
        if (const Variant antes = PegarValorCampo("RECIBO", "max(DTREFERENCIA)",
                                                  "CODIGOESCRIT = ? and CODIGOCONTRATO = ? and RESCISAO = 1 and DTREFERENCIA < ?",
                                                  {CodigoEscrit, contrato->CodigoContrato, Referencia});
            !antes.IsNull())
            Avisos << QString("O %1, já teve um recibo de rescisão, de %2: confira se os dias seguintes daquele mês foram cobrados.")
                          .arg(Descrever(*contrato), Mes(antes.AsDateTime()));
        // The struct has the proportional choice before the contractual one, the reverse of this
        // method's parameters. Both are bool, so a swap would compile without an error.
        const TParamentroRecisao pedido{{CodigoEscrit, imovel, Referencia}, data, multaRateada, lancarMulta};
        std::shared_ptr<TRecibo> recibo = TBuildRecibo::Gerar(pedido);
        // Must precede Aceitar, which works out the tax and the owners' titles from the receipt as
        // it stands.
        AcertarMulta(*recibo, pedido);
        const bool vazio = recibo->Eventos.empty();
        // Warns in two cases: the receipt has no lines, or the agreed period ended before the
        // given day. In the second case a receipt with lines is still accepted below.
        if (vazio || contrato->Vigencia().second.Data() < data.Data())
            Avisos << QString("Neste dia não há aluguel a cobrar: o %1, vigora de %2 a %3. Se o inquilino ficou além disso, prolongue a "
                              "vigência%4.")
                          .arg(Descrever(*contrato), Dia(contrato->Vigencia().first), Dia(contrato->Vigencia().second),
                               vazio ? "; senão, basta baixar o contrato" : " e execute de novo");
        Aceitar(std::move(recibo), false);
    }
    AvisarFixosEmAberto();
}

void TnLocDPGerarRecibo::Aceitar(std::shared_ptr<TRecibo> recibo, bool isolado)
{
    // Taken over before the test for lines, so that the reasons for an empty receipt aren't lost
    // with it.
    Avisos << recibo->Avisos;
    if (recibo->Eventos.empty())
        return;
    // The tax comes before the titles, which are made from the finished receipt. ConvertObjToCds,
    // when set, sees the receipt with its tax but before this method has added the owners' titles.
    irrf.Calcular(*recibo);
    if (ConvertObjToCds)
        ConvertObjToCds(*recibo);
    Recibos.push_back(recibo);
    const TImovel &imovel = *recibo->Referencia.Imovel;
    // An ordinary receipt gives every owner a title, whatever it amounts to. An isolated one
    // leaves out owners who have no line in it.
    for (const auto &proprietario : imovel.Proprietarios)
        if (!isolado || recibo->TemLinhas(proprietario.CodigoPessoaFin))
            recibo->Titulos.push_back(TTitulo::GerarTitulo(imovel, *recibo, proprietario));
}

void TnLocDPGerarRecibo::GravarRecibo(const TListaRecibos &recibos)
{
    if (Previa)
        throw Exception("Esta operação não pode ser realizada quando for previa");
    // The transaction opens before the checks because RecusarRepetidos takes the office lock, and
    // the second generation and the saving should happen under it. Repeats are checked first: a
    // property stored meanwhile would be skipped by the new run and wrongly reported as changed.
    // Commit is reached only when nothing has thrown.
    TnTransacao transacao;
    RecusarRepetidos(recibos);
    RecusarAlterados(recibos);
    TFabricaRepCds::CriarReciboRep()->Save(recibos);
    transacao.Commit();
}

/// … nor one for what a colleague has changed or deleted since.
void TnLocDPGerarRecibo::RecusarAlterados(const TListaRecibos &recibos) const
{
    // Not a preview, so it follows the same rules as a real run. Every field that influences the
    // result must be copied here, or unchanged receipts would look different. ConvertObjToCds is
    // left out, as this run serves the comparison alone.
    TnLocDPGerarRecibo agora(false);
    agora.CodigoEscrit = CodigoEscrit;
    agora.Referencia = Referencia;
    agora.CodigoImovel = CodigoImovel;
    agora.CodigoImovelNaoGerar = CodigoImovelNaoGerar;
    repetir(agora);
    const std::map<int64_t, QStringList> vistos = Conteudos(recibos), atuais = Conteudos(agora.Recibos);
    QStringList alterados;
    // Only the properties to be saved are compared; others that appeared since don't matter. All
    // receipts of a property must be saved together, because a missing isolated one makes the
    // contents differ.
    for (const auto &[imovel, conteudo] : vistos)
        if (const auto atual = atuais.find(imovel); atual == atuais.end() || atual->second != conteudo)
            alterados << QString::number(imovel);
    if (!alterados.isEmpty())
        throw Exception("Os contratos ou lançamentos destes imóveis mudaram depois que os recibos foram gerados: " + alterados.join(", ")
                        + ". Gere os recibos de novo.");
}

/// A review may take hours, and nobody should get the same bill twice.
void TnLocDPGerarRecibo::RecusarRepetidos(const TListaRecibos &recibos) const
{
    TravarEscritorio(CodigoEscrit);
    std::set<int64_t> proprios;
    // Receipts of this batch that already have a number don't count as somebody else's when the
    // stored ones are looked up.
    for (const auto &recibo : Recibos)
        proprios.insert(recibo->CodigoRecibo);
    const std::set<int64_t> prontos = ImoveisComRecibo(CodigoEscrit, Referencia, proprios);
    for (const auto &recibo : recibos) {
        // A termination is checked by contract, because a former tenant's receipt for the same
        // property must not block it. Other receipts are checked by property below.
        if (const auto gravado = recibo->Recisao ? ReciboDoContrato(recibo->Contrato(), Referencia) : std::nullopt)
            throw Exception(Recusa(*gravado, Referencia));
        const int64_t imovel = recibo->Referencia.Imovel->CodigoImovel;
        // A number other than 0 means that this very receipt has been stored before, so saving it
        // again is refused as well.
        if (recibo->CodigoRecibo != 0 || (!recibo->Recisao && prontos.contains(imovel)))
            throw Exception(QString("O imóvel %1 já tem o recibo deste mês. Gere os recibos de novo.").arg(imovel));
    }
}

TnReciboDoContrato TnLocDPGerarRecibo::ReciboAntesDaRescisao(TDateTime data)
{
    if (imoveis.empty())
        CarregarImoveis(true);
    // The body returns or throws on its first pass, so one property is looked at. The exception
    // after the loop is for a selection that loaded none.
    for (const auto &imovel : imoveis) {
        const nLocEntidadeContrato::TContrato *contrato = imovel->EscolherRescindido(data);
        if (!contrato)
            throw Exception(SemContrato(*imovel, data));
        const auto gravado = ReciboDoContrato(*contrato, Referencia);
        if (!gravado)
            throw Exception(QString("O %1, não tem recibo deste mês.").arg(Descrever(*contrato)));
        // An ordinary receipt of a later month is refused, while a termination receipt of a later
        // month is returned.
        if (!gravado->Rescisao && gravado->Mes != Referencia)
            throw Exception(Recusa(*gravado, Referencia));
        return *gravado;
    }
    throw Exception("O imóvel não tem contrato em vigor neste dia.");
}

TnLocDPGerarRecibo::TnExclusao TnLocDPGerarRecibo::ExcluirGravados() const
{
    // The filters are built again without the prefix IM, which the statement in Excluir doesn't
    // have. Isolated receipts aren't exempted here, unlike in ImoveisComRecibo.
    return Excluir("DTREFERENCIA = :MES and RESCISAO = 0" + FilterInterval("CODIGOIMOVEL", CodigoImovel, true)
                       + TemDados(" AND NOT ", FilterInterval("CODIGOIMOVEL", CodigoImovelNaoGerar)),
                   {Referencia});
}

TnLocDPGerarRecibo::TnExclusao TnLocDPGerarRecibo::ExcluirGravados(const TnReciboDoContrato &recibo) const
{
    return Excluir("CODIGOCONTRATO = :CONTRATO and DTREFERENCIA = :MES and RESCISAO = :RESCISAO",
                   {recibo.CodigoContrato, recibo.Mes, int(recibo.Rescisao)});
}

TnLocDPGerarRecibo::TnExclusao TnLocDPGerarRecibo::Excluir(const QString &condicao, const VariantList &valores) const
{
    constexpr char DoRecibo[] = "CODIGOESCRIT = :ESCRIT and CODIGORECIBO = :RECIBO";
    TnTransacao transacao;
    TravarEscritorio(CodigoEscrit);
    // The office comes first in the statement, so its value must precede those of the condition.
    VariantList parametros{CodigoEscrit};
    parametros.insert(parametros.end(), valores.begin(), valores.end());
    const auto recibos =
        ExecutarSQL("select CODIGORECIBO, CODIGOIMOVEL, NUMERONOTASERV, CODIGOCONTRATO, RESCISAO, DTREFERENCIA from RECIBO "
                    "where CODIGOESCRIT = :ESCRIT and "
                        + condicao,
                    parametros);
    TnExclusao exclusao;
    for (const TnClientDataSet &r = *recibos; !r.Eof(); recibos->Next()) {
        const VariantList chave{CodigoEscrit, r["CODIGORECIBO"].Value()};
        // The left join keeps a link whose title no longer exists; its situation is then null and
        // doesn't block the deletion.
        const auto titulos = ExecutarSQL("select T.CODIGOTITULO, T.SITUACAO from RECIBOTITULOS L "
                                         "left join TITULOS T on T.CODIGOESCRIT = L.CODIGOESCRIT and T.CODIGOTITULO = L.CODIGOTITULO "
                                         "where L.CODIGOESCRIT = :ESCRIT and L.CODIGORECIBO = :RECIBO",
                                         chave);
        // Open is 0 and the other situations are higher, so the maximum is 0 only if no title has
        // been touched. With situations 0, 0 and 2 the receipt is kept whole, as is one that has a
        // service invoice number.
        if (!r["NUMERONOTASERV"].IsNull() || titulos->Agregar("MAX(SITUACAO)").AsInteger() != stAberto) {
            ++exclusao.Mantidos;
            continue;
        }
        titulos->ForEach([&] {
            LimpaRegistro("TITULOS", "CODIGOESCRIT = :ESCRIT and CODIGOTITULO = :TITULO", {CodigoEscrit, titulos->Fields(0).Value()});
        });
        // Releases the fixed entries while the number of the receipt is still at hand. The null
        // marks them as open again, which is also what AvisarFixosEmAberto looks for.
        UpDateValorCampo("LCTOFIXO", "CODIGORECIBO", Variant(), QString(DoRecibo) + " and CODIGOIMOVEL = :IMOVEL",
                         {CodigoEscrit, r["CODIGORECIBO"].Value(), r["CODIGOIMOVEL"].Value()});
        LimpaRegistro("RECIBO", DoRecibo, chave);
        ++exclusao.Excluidos;
        // Reopens the contract that this receipt had closed, and adds the number of rows changed
        // to the count.
        if (r["RESCISAO"].AsBoolean()) // one that ended again later stays ended
            exclusao.Reabertos += int(ExecutarSQLDireto(
                "update CONTRATO C set BAIXADO = '0', DTBAIXA = null where CODIGOESCRIT = :ESCRIT and CODIGOCONTRATO = :CONTRATO "
                "and not exists (select 1 from RECIBO R where R.CODIGOESCRIT = C.CODIGOESCRIT and R.CODIGOCONTRATO = C.CODIGOCONTRATO "
                "and R.RESCISAO = 1 and R.DTREFERENCIA > :MES)",
                {CodigoEscrit, r["CODIGOCONTRATO"].Value(), r["DTREFERENCIA"].Value()}));
    }
    transacao.Commit();
    return exclusao;
}

void TnLocDPGerarRecibo::LimparRecibos()
{
    Recibos.clear();
    Avisos.clear();
    // Dropping the properties makes the next run load them again with the selection and month that
    // are set by then.
    imoveis.clear();
}

}
