/*
 * Works out in memory how the cost and quantity of each invoice item are shared, over the phases
 * of a work and over the units of a development. GerarLancamentos first gives each entry its part
 * of the invoice's charges, then makes the shares of entries placed on a single unit, and in a
 * second pass splits those placed on a group. The database is only read here. Shares are rounded
 * one by one, and what is left over goes to a last share, so the order of phases, units and
 * entries affects the result. Shares are appended to the lists of the entry, which should be empty
 * beforehand.
 */
#include "nIncEntidadeLctoEstoque.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilitarios.h"
#include "nUtilMascara.h"
#include <set>

namespace nIncEntidadeLctoEstoque {

namespace {

/// A place without a classification stands for all of them.
bool Dentro(const QString &classificacao, const QString &grupo) { return grupo.isEmpty() || PertenceAoGrupo(classificacao, grupo); }

// ---- over the phases of a work

/// Those below a grouping phase, itself included unless it is the root.
std::vector<TnIncObraFase> LerFases(int64_t escritorio, const TnIncObraFase &grupo)
{
    // The order by classification also decides which phase comes last and so receives the
    // remainder in GerarRateioObraFase.
    const auto linhas = ExecutarSQL("select CODIGOFASE, TIPO, CLASSIFICACAO, PERCENTPARTICIPACAO from OBRAFASE "
                                    "where CODIGOESCRIT = :ESCRIT and CODIGOOBRA = :OBRA and CODIGOFASE <> :RAIZ order by CLASSIFICACAO",
                                    {escritorio, grupo.CodigoObra, FaseRaiz});
    std::vector<TnIncObraFase> fases;
    for (TnClientDataSet &f = *linhas; !f.Eof(); f.Next())
        if (grupo.CodigoFase == FaseRaiz || Dentro(f["CLASSIFICACAO"].AsString(), grupo.Classificacao))
            fases.push_back({grupo.CodigoObra, f["CODIGOFASE"].AsInteger(), int(f["TIPO"].AsInteger()), f["CLASSIFICACAO"].AsString(),
                             f["PERCENTPARTICIPACAO"].AsFloat()});
    return fases;
}

/// By what was stored, whatever the percentages are today.
std::vector<TnIncLancamentoRateioObraFase> Repartir(const std::vector<TnIncLancamentoRateioObraFase> &proporcao, double total)
{
    // Stored quantities serve as weights: 30 and 10, with a new total of 8, give 8 * 30 / 40 = 6
    // and 2.
    double soma = 0;
    for (const auto &parte : proporcao)
        soma += parte.Quantidade;
    std::vector<TnIncLancamentoRateioObraFase> partes;
    for (const auto &parte : proporcao)
        partes.push_back({parte.CodigoFase, RoundValor(total * Dividir(parte.Quantidade, soma), 4)});
    return partes;
}

/// The quantity of each phase, before what is left over goes to the last. Percentages are shares of the phase above.
std::vector<TnIncLancamentoRateioObraFase> Distribuir(int64_t escritorio, const TnIncObraFase &escolhida, double total)
{
    if (escolhida.TipoFase != nvGrupo)
        return {{escolhida.CodigoFase, total}};
    const std::vector<TnIncObraFase> fases = LerFases(escritorio, escolhida);
    // With no phase read, the root takes everything. Any other group gets 0, and
    // GerarRateioObraFase drops that share.
    if (fases.empty())
        return {{escolhida.CodigoFase, escolhida.CodigoFase == FaseRaiz ? total : 0}};

    std::vector<TnIncLancamentoRateioObraFase> partes;
    QStringList semPercentual;
    for (const TnIncObraFase &fase : fases) {
        // A group with phases below it is skipped, since those receive the quantity in its place.
        // A group with nothing below it counts as a final phase.
        const auto abaixo = [&](const TnIncObraFase &outra) { return &outra != &fase && Dentro(outra.Classificacao, fase.Classificacao); };
        if (fase.TipoFase == nvGrupo && std::ranges::any_of(fases, abaixo))
            continue;
        // Multiplies the phase's own percentage and those of the groups above it, but not that of
        // the chosen phase, which stands for the whole total. With a total of 100, a phase of 50 %
        // in a group of 60 % gets 100 * 0.6 * 0.5 = 30.
        double quantidade = total;
        for (const TnIncObraFase &acima : fases)
            if (acima.CodigoFase != escolhida.CodigoFase && Dentro(fase.Classificacao, acima.Classificacao))
                quantidade *= acima.Percentual / 100;
        partes.push_back({fase.CodigoFase, RoundValor(quantidade, 4)});
        if (quantidade == 0)
            semPercentual << fase.Classificacao;
    }
    // Some phases at zero are accepted and dropped later. If all are at zero, there would be no
    // share left to take the remainder.
    if (total != 0 && std::ssize(semPercentual) == std::ssize(partes))
        throw Exception("Nenhuma destas fases tem percentual de participação para ratear o material: " + semPercentual.join(", ") + u'.');
    return partes;
}

// ---- over the units of a development

struct TnLugar : TnEstrutura {
    double Coeficiente = 0;
};
/// By development, in the order of their classifications.
using TnEstruturas = std::map<int64_t, std::vector<TnLugar>>;

TnEstruturas LerEstruturas(const TnIncListaLctoEstoque &lista)
{
    // Each development is read once, however many entries use it. With none in use, the query is
    // skipped rather than run with an empty list.
    std::set<int64_t> usados;
    for (const TnIncLancamentoEstoque &lancamento : lista.ListaEstoque)
        if (lancamento.TemRateioEstrutura())
            usados.insert(lancamento.CodigoEmpreend);
    TnEstruturas estruturas;
    if (usados.empty())
        return estruturas;
    const auto linhas = ExecutarSQL("select * from EMPREENDIMENTOESTRUTURA where CODIGOESCRIT = :ESCRIT"
                                        + FiltroInclusion("CODIGOEMPREEND", MontarInclusao(VariantList(usados.begin(), usados.end())))
                                        + " order by CLASSIFESTRUTURA, CODIGOESTRUTURA",
                                    {lista.CodigoEscrit});
    for (TnClientDataSet &e = *linhas; !e.Eof(); e.Next())
        estruturas[e["CODIGOEMPREEND"].AsInteger()].push_back(
            {{e["CODIGOESTRUTURA"].AsInteger(), e["CLASSIFESTRUTURA"].AsString(), int(e["TIPOESTRUTURA"].AsInteger())},
             e["COEFICIENTEMQUADRADO"].AsFloat()});
    return estruturas;
}

// True for an entry placed on something other than a single unit, whose cost must therefore be
// split among the units below.
bool EmGrupo(const TnIncLancamentoEstoque &lancamento)
{
    return lancamento.TemRateioEstrutura() && lancamento.EstruturaLcto.Tipo != nvLancamento;
}

/// Coefficients are shares of the whole development: those of one block are scaled up to make 1.
std::vector<TnLugar> UnidadesSob(const std::vector<TnLugar> &lugares, const QString &classificacao)
{
    std::vector<TnLugar> unidades;
    double soma = 0;
    // Sums the coefficients of the copies while collecting them; the originals in lugares stay as
    // read.
    for (const TnLugar &lugar : lugares)
        if (lugar.Tipo == nvLancamento && Dentro(lugar.Classif, classificacao))
            soma += unidades.emplace_back(lugar).Coeficiente;
    if (soma == 0 && !unidades.empty()) {
        QStringList nomes;
        for (const TnLugar &unidade : unidades)
            nomes << unidade.Classif;
        throw Exception("Nenhuma destas unidades tem coeficiente de área para ratear o custo: " + nomes.join(", ") + u'.');
    }
    // Allows a deviation of 0.0001 per unit, as coefficients are themselves rounded. Three units
    // of 0.3333 add up to 0.9999 and are left alone; two of 0.25 add up to 0.5 and become 0.5
    // each. An empty list passes through unchanged.
    if (RoundValor(std::abs(soma - 1) * 10000, 4) > double(unidades.size()))
        for (TnLugar &unidade : unidades)
            unidade.Coeficiente /= soma;
    return unidades;
}

/// A reversal takes back what was stored, whatever the areas are today.
std::vector<TnLugar> UnidadesDe(const TnIncLancamentoEstoque &lancamento, const std::vector<TnLugar> &lugares)
{
    if (lancamento.Proporcao.empty())
        return UnidadesSob(lugares, lancamento.EstruturaLcto.Classif);
    // Quantities of 30 and 10 become coefficients of 0.75 and 0.25. The units come out in the
    // order of lugares, not in that of the stored map.
    double soma = 0;
    for (const auto &[unidade, quantidade] : lancamento.Proporcao)
        soma += quantidade;
    std::vector<TnLugar> unidades;
    for (const TnLugar &lugar : lugares)
        if (const auto parte = lancamento.Proporcao.find(lugar.Codigo); parte != lancamento.Proporcao.end())
            unidades.emplace_back(lugar).Coeficiente = parte->second / soma;
    return unidades;
}

/// What rounding leaves over of an item, and at last of the invoice, goes to the last share made so far.
class TnRateioPorArea {
public:
    // An entry that isn't on a group only adds to the sums, because FecharItem and FecharNota
    // compare against the whole item and the whole invoice.
    void Lancar(TnIncLancamentoEstoque &lancamento, const std::vector<TnLugar> &lugares)
    {
        const double unitario = lancamento.ValorCustoOpeUnit();
        if (!EmGrupo(lancamento)) {
            semRateio += lancamento.Quantidade;
            total = RoundValor(total + unitario * lancamento.Quantidade);
            return;
        }
        // Forgets the share of earlier entries, so that a difference in this item can't land on
        // another one's share if the group has no units.
        ultima = nullptr;
        lancamento.GerarRateioObraFase();
        for (const TnLugar &unidade : UnidadesDe(lancamento, lugares)) {
            const double quantidade = RoundValor(unidade.Coeficiente * lancamento.Quantidade, 4), valor = RoundValor(quantidade * unitario);
            lancamento.ListaRateio.push_back({unidade.Codigo, quantidade, valor});
            // Taken again after each push_back, which may move the elements. ListaEstoque mustn't
            // grow or shrink until FecharNota is done, as the pointer leads into one of its
            // entries.
            ultima = &lancamento.ListaRateio.back();
            doItem = RoundValor(doItem + valor);
            total = RoundValor(total + valor);
        }
    }

    // Call it with the last entry of an item. ValorCustoOperacional covers the whole item, so the
    // part that wasn't split and the shares already made are both subtracted. If an item of 100,
    // split completely, has shares adding up to 99.99, the last one gets 0.01 more.
    void FecharItem(const TnIncLancamentoEstoque &lancamento)
    {
        Acertar(lancamento.ValorCustoOperacional() - RoundValor(lancamento.ValorCustoOpeUnit() * semRateio) - doItem);
        semRateio = doItem = 0;
    }

    /// More than one real isn't a matter of rounding.
    void FecharNota(double valorNota, TnIncLancamentoEstoque &ultimo)
    {
        // No group share may be at hand here, so the last share of the last entry serves instead,
        // if it has one.
        if (!ultima && !ultimo.ListaRateio.empty())
            ultima = &ultimo.ListaRateio.back();
        // An invoice of 1000 with a total of 999.98 gets 0.02 more on the last share; with a total
        // of 990 nothing is changed.
        if (const double diferenca = RoundValor(valorNota - total); std::abs(diferenca) <= 1)
            Acertar(diferenca);
    }

private:
    // Moves the total by what the rounded share really changed, so that FecharNota compares with
    // the values as they now stand.
    void Acertar(double diferenca)
    {
        if (!ultima)
            return;
        const double antes = std::exchange(ultima->Valor, RoundValor(ultima->Valor + diferenca));
        total = RoundValor(total - antes + ultima->Valor);
    }

    TnIncLancamentoRateio *ultima = nullptr;
    // doItem and semRateio start again with each item; total runs through the whole invoice.
    // semRateio is a quantity, the other two are values.
    double doItem = 0, semRateio = 0, total = 0;
};

}

double TnIncLancamentoEstoque::ValorCustoOpeUnit() const
{
    if (QuantidadeTotalItem == 0)
        throw Exception(QString("O item %1 da nota não tem quantidade: não há como calcular o seu custo unitário.").arg(CodigoNotaEntItem));
    return RoundValor(ValorCustoOperacional() / QuantidadeTotalItem, 6);
}

// The totals come from the singleton list, so the entry has to belong to it. An item of 250 in an
// invoice of 1000 has 25 %, and takes 20 of a freight of 80. Each item is rounded alone, so the
// parts may not add up exactly to the invoice.
void TnIncLancamentoEstoque::RatearValoresNota()
{
    const TnIncListaLctoEstoque &nota = TnIncListaLctoEstoque::GetInstance();
    if (nota.ValorTotalItens == 0)
        throw Exception("Os itens da nota somam zero: não há como ratear os seus valores.");
    const double percentual = RoundValor(ValorTotalItem * 100 / nota.ValorTotalItens, 6);
    using V = TnValoresNota;
    for (const auto valor :
         {&V::ValorFreteNota, &V::ValorFretePagarNota, &V::ValorSeguroNota, &V::ValorOutraDespesaNota, &V::ValorDescontoNota})
        this->*valor = RoundValor(nota.*valor * percentual / 100);
}

void TnIncLancamentoEstoque::GerarRateioObraFase()
{
    for (TnIncCfgRateioObraFase &cfg : CfgRateioObraFase) {
        auto partes = cfg.Proporcao.empty() ? Distribuir(CodigoEscrit, cfg.FaseLcto, cfg.QuantidadeLcto)
                                            : Repartir(cfg.Proporcao, cfg.QuantidadeLcto);
        // Done before the last share is determined, so that the remainder doesn't go to a phase
        // that was given nothing.
        std::erase_if(partes, [](const auto &parte) { return parte.Quantidade == 0; });
        // Quantity and value are run down separately, and the last share takes what remains of
        // both. With 10 split into 3.333, 3.333 and 3.333, the last becomes 3.334.
        double resto = cfg.QuantidadeLcto, valorResto = RoundValor(ValorCustoOpeUnit() * resto);
        for (TnIncLancamentoRateioObraFase &parte : partes) {
            const bool ultima = &parte == &partes.back();
            if (ultima)
                parte.Quantidade = RoundValor(resto, 8);
            resto -= parte.Quantidade;
            parte.Valor = ultima ? RoundValor(valorResto) : RoundValor(ValorCustoOpeUnit() * parte.Quantidade);
            valorResto -= parte.Valor;
            cfg.ListaRateioObraFase.push_back(parte);
        }
    }
}

TnIncListaLctoEstoque &TnIncListaLctoEstoque::GetInstance() { return TnSingleton<TnIncListaLctoEstoque>::GetInstance(); }

void TnIncListaLctoEstoque::Clear()
{
    ListaEstoque.clear();
    medias.clear();
}

void TnIncListaLctoEstoque::GerarLancamentos()
{
    TnEstruturas estruturas = LerEstruturas(*this);
    for (TnIncLancamentoEstoque &lancamento : ListaEstoque) {
        lancamento.RatearValoresNota();
        // Worked out before the test below, so that an item without quantity is refused even when
        // the entry isn't shared over the structure.
        const double unitario = lancamento.ValorCustoOpeUnit();
        if (!lancamento.TemRateioEstrutura())
            continue;
        const std::vector<TnLugar> &lugares = estruturas[lancamento.CodigoEmpreend];
        // Type and classification are taken from the database, and EmGrupo looks at that type, so
        // this has to come before it. A place that isn't found keeps what the entry brought.
        if (const auto lugar = std::ranges::find(lugares, lancamento.EstruturaLcto.Codigo, &TnLugar::Codigo); lugar != lugares.end())
            lancamento.EstruturaLcto = *lugar;
        if (EmGrupo(lancamento))
            continue;
        lancamento.GerarRateioObraFase();
        lancamento.ListaRateio.push_back(
            {lancamento.EstruturaLcto.Codigo, lancamento.Quantidade, RoundValor(unitario * lancamento.Quantidade)});
    }
    // Without a group there are no area shares to correct, and the single shares stay as rounded
    // above. Past this point the list has at least one entry, which back() below needs.
    if (std::ranges::none_of(ListaEstoque, EmGrupo))
        return;

    medias.clear();
    TnRateioPorArea rateio;
    // Goes through all entries again, including those already shared, for the sake of the totals.
    // Entries of one item must be next to each other, since a change of item number is what closes
    // it.
    for (auto lancamento = ListaEstoque.begin(); lancamento != ListaEstoque.end(); ++lancamento) {
        rateio.Lancar(*lancamento, estruturas[lancamento->CodigoEmpreend]);
        if (const auto seguinte = lancamento + 1;
            seguinte == ListaEstoque.end() || seguinte->CodigoNotaEntItem != lancamento->CodigoNotaEntItem)
            rateio.FecharItem(*lancamento);
    }
    rateio.FecharNota(ValorTotalNota(), ListaEstoque.back());
}

// Makes the phase shares alone, leaving charges and structure shares as they are.
void TnIncListaLctoEstoque::GerarLancamentoRateioObraFase()
{
    for (TnIncLancamentoEstoque &lancamento : ListaEstoque)
        lancamento.GerarRateioObraFase();
}

}
