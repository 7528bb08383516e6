/*
 * Adds up cash entries by account, by cost centre and by pair of both, and lays the sums out in
 * one of three ways. A run loads the charts first, since the trees look up their groups there
 * while values are added, then fills the maps of sums, and only then builds trees and lists from
 * them. The results go straight into the balance that started the run. Credits and debits are both
 * held as positive amounts in the maps; the debit of an account changes its sign only on the way
 * out.
 */
#include "nFprEntidadeBalancete.h"
#include "nFprFuncoes_U.h"
#include "nPlanoContas.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <map>
#include <set>

using namespace nFprFuncoes_U;
using namespace nFprTipos;
using namespace nPlanoContas;

namespace nFprEntidadeBalancete {

namespace {

struct TnSomas {
    double Anterior = 0, Credito = 0, Debito = 0;

    // Rounds after each addition, because Zeradas compares with exactly 0: amounts such as 0.1 +
    // 0.2 - 0.3 would otherwise leave a tiny binary remainder and keep an empty line alive.
    void operator+=(const TnSomas &mais)
    {
        *this = {RoundValor(Anterior + mais.Anterior), RoundValor(Credito + mais.Credito), RoundValor(Debito + mais.Debito)};
    }
    bool Zeradas() const { return Anterior == 0 && Credito == 0 && Debito == 0; }
    // Takes absolute values, so it gives the same before and after DaConta. Debit 100 and credit
    // 30 make 70 for nature 1 and -70 for any other.
    double Movimento(int natureza) const { return RoundValor((std::abs(Debito) - std::abs(Credito)) * (natureza == 1 ? 1 : -1)); }
    // Subtracting from 0 keeps an empty debit at plain 0, where a bare minus sign would make it
    // -0.
    TnSomas DaConta() const { return {Anterior, Credito, 0 - Debito}; }
};

/// A row of one of the two charts.
struct TnLinhaPlano {
    int64_t Codigo;
    QString Classificacao, Descricao;
};

/// From the first three columns.
std::vector<TnLinhaPlano> LerLinhas(TnClientDataSet &dados)
{
    std::vector<TnLinhaPlano> linhas;
    dados.ForEach([&] { linhas.push_back({dados.Fields(0).AsInteger(), dados.Fields(1).AsString(), dados.Fields(2).AsString()}); });
    return linhas;
}

// The first character of the classification picks the column: 3.1.02 reads NATURGRUPO3. The
// settings therefore need a column for each first character in use.
int Natureza(const TnClientDataSet &grupos, const TnLinhaPlano &linha)
{
    return int(grupos["NATURGRUPO" + linha.Classificacao.left(1)].AsInteger());
}

/// The debits less the credits of each account, added up year by year: the rows of a year fit in the database's cache, and an index
/// has them by account. To sort those of many years takes longer than to read them.
constexpr char AnterioresPorConta[] = R"(
    with recursive ANOS as (
        select date '0001-01-01' DE, minvalue(%2, dateadd(-20 year to maxvalue(%2, date '1900-01-01'))) ATE from RDB$DATABASE
        union all
        select ATE, minvalue(%2, dateadd(1 year to ATE)) from ANOS where ATE < %2)
    select 0, CTA.CODIGOCONTA, 1,
        (select sum(CXA.TIPOMOVCAIXA * CXA.VALORCAIXA) from FPRCAIXA CXA
         where CXA.CODIGOESCRIT = %1 and CXA.CODIGOCONTA = CTA.CODIGOCONTA and CXA.DATACAIXA >= ANOS.DE and CXA.DATACAIXA < ANOS.ATE%3)
    from ANOS cross join FPRCONTA CTA where CTA.TIPOCONTA = 2%4)";

/// One run. It reads first; then the layouts work in memory.
class TnCalculo {
public:
    // The filters bring their own " and ", so they can only follow a condition that is already
    // there. They are written for the aliases CTA, CEC and CXA, which a query must have before it
    // takes them. The option to ignore the split works in the layout of accounts by cost centre
    // alone; elsewhere it has no effect.
    explicit TnCalculo(TnBalancete &balancete)
        : b(balancete), semRateio(b.ListaContaSemRateio && b.TipoBalancete == tbContaContxCentCusto),
          dasContas(TemDados(" and ", MontarFiltroContasPorTipo(b.CodigoConta, "CTA"))),
          dosCentros(TemDados(" and ", MontarFiltroCentrosCustoPorTipo(b.CodigoCentroCusto, "CEC"))),
          dasOrigens(TemDados(" and not ", FilterInterval("CXA.ORIGEMLCTOCAIXA", b.OrigemDados))),
          inicio(ValorParaSQL(b.DataInicial.Data(), ftDate)),
          noPeriodo(" between " + inicio + " and " + ValorParaSQL(b.DataFinal.Data(), ftDate)),
          ateOFim(" <= " + ValorParaSQL(b.DataFinal.Data(), ftDate))
    {}

    void Processar()
    {
        // Comes before the check of the layout, so the shared charts are fresh even when no
        // balance is asked for.
        LerPlanos();
        if (b.TipoBalancete == tbNenhum)
            return;
        LerSomas();
        if (b.TipoBalancete == tbCentCustoxContaCont)
            CentrosComContas();
        else if (b.TipoBalancete == tbContaContxCentCusto)
            ContasComCentros();
        else
            PlanoPorCentro();
    }

private:
    static constexpr char Conta[] = " join FPRCONTA CTA on CTA.CODIGOCONTA = CXA.CODIGOCONTA";
    // An inner join: entries without a cost centre drop out, and one split over two centres comes
    // twice. Sums over it must take the amount of the split, not that of the entry.
    static constexpr char Custo[] = " join FPRCAIXACUSTO CCU on CCU.CODIGOESCRIT = CXA.CODIGOESCRIT and CCU.CODIGOCAIXA = CXA.CODIGOCAIXA";
    static constexpr char Centro[] = " join FPRCENTROCUSTO CEC on CEC.CODIGOCENTROCUSTO = CCU.CODIGOCENTROCUSTO";

    // Ends in an open where, so the caller must go on with a condition that has no "and" before
    // it.
    static QString Caixas() { return QString(" from FPRCAIXA CXA") + Conta + Custo + Centro + " where "; }

    void LerPlanos()
    {
        // Stays unfiltered, because the groups above an account are looked up here even if the
        // filter names that account alone.
        FCdsPlanoContas = ExecutarSQL("select CODIGOCONTA, TIPOCONTA, CLASSIFCONTA, DESCRCONTA, NATURSALDO, MODALIDADECONTA, CODIGOMOEDA, "
                                      "CODIGOPESSOACONTA, CODIGOCONTABANC from FPRCONTA order by CLASSIFCONTA, CODIGOCONTA");
        FCdsPlanoContasFilt = ExecutarSQL("select CODIGOCONTA, CLASSIFCONTA, DESCRCONTA from FPRCONTA CTA where TIPOCONTA = 2" + dasContas
                                          + " order by CLASSIFCONTA, CODIGOCONTA");
        FCdsPlanoCentroCusto = ExecutarSQL("select CODIGOCENTROCUSTO, TIPOCENTROCUSTO, CLASSIFCENTROCUSTO, DESCRCENTROCUSTO "
                                           "from FPRCENTROCUSTO order by CLASSIFCENTROCUSTO, CODIGOCENTROCUSTO");
        contas = LerLinhas(*FCdsPlanoContasFilt);
        gruposConta = ExecutarSQL("select * from FPRCFGCONTA");
        gruposCentro = ExecutarSQL("select * from FPRCFGCENTROCUSTO");
    }

    /// All cost centres and accounts that have entries up to the end of the period come with the sums, in whatever office they are.
    QString SomasComCentros(const QString &quando) const
    {
        // The split's own nature and amount go before those of the entry: 100 split into 60 and 40
        // gives each centre its part. The office in the fifth column tells Somar to note the pair
        // and to leave out the amounts of other offices, which is why the query doesn't filter by
        // office itself.
        return "select CCU.CODIGOCENTROCUSTO, CXA.CODIGOCONTA, coalesce(CCU.NATURLCTOCUSTO, CXA.TIPOMOVCAIXA), "
               "sum(coalesce(CCU.VALORCUSTO, CXA.VALORCAIXA)), CXA.CODIGOESCRIT"
               " from FPRCAIXA CXA"
            + QString(dasContas.isEmpty() ? "" : Conta) + Custo + (dosCentros.isEmpty() ? "" : Centro)
            + " where CXA.CODIGOCONTA is not null and CXA.DATACAIXA" + quando + dasOrigens + dasContas + dosCentros
            + " group by 1, 2, 3, 5";
    }

    void LerSomas()
    {
        const auto doEscritorio = [this](const QString &alias) {
            return b.CodigoEscrit > 0 ? " and " + ValorParaSQL(alias + ".CODIGOESCRIT", "=", b.CodigoEscrit) : QString();
        };
        // Without the split, accounts are summed with no join to the cost centres, so their filter
        // can't go along.
        const QString filtros = dasOrigens + dasContas + (semRateio ? QString() : dosCentros);
        // The first pass takes what lies before the period and makes opening balances, the second
        // takes the period with both its end dates.
        for (const bool anterior : {true, false}) {
            const QString quando = anterior ? " < " + inicio : noPeriodo;
            // Without the split, accounts and centres are summed by separate queries, and soContas
            // and soCentros keep each from filling the other's maps; otherwise an entry would
            // count twice in its account. The 0 in the place of the centre is never stored. The
            // yearly query has debits less credits already, so it gives nature 1. For a period
            // from 2025-01-01 its first slice ends at 2005-01-01 and 20 slices of a year follow.
            if (!semRateio)
                Somar(anterior, SomasComCentros(quando));
            else {
                // The split of an entry may leave some of it over, which is on the account all the same. Over all years of an office,
                // looking up each entry's account takes as long as the sums.
                Somar(anterior,
                      anterior && b.CodigoEscrit > 0 ? QString(AnterioresPorConta).arg(b.CodigoEscrit).arg(inicio, dasOrigens, dasContas)
                                                     : "select 0, CXA.CODIGOCONTA, CXA.TIPOMOVCAIXA, sum(CXA.VALORCAIXA) from FPRCAIXA CXA"
                              + QString(dasContas.isEmpty() ? "" : Conta) + " where CXA.DATACAIXA" + quando + doEscritorio("CXA") + filtros
                              + " group by 1, 2, 3",
                      soContas);
                if (PegarTemRegistro("FPRCAIXACUSTO"))
                    Somar(anterior, SomasComCentros(quando + doEscritorio("CXA")), soCentros);
            }
            // A zeroing counts only beside entries of its pair.
            if (b.ListarZeramentoGer)
                Somar(anterior,
                      "select ZG.CODIGOCENTROCUSTO, ZG.CODIGOCONTA, ZG.NATURLCTOCUSTO, sum(ZG.VALORZERAGER) from FPRZERAMENTOGER ZG "
                      "where ZG.DATAZERAGER"
                          + quando + doEscritorio("ZG") + " and exists (select 1" + Caixas()
                          + "CXA.CODIGOESCRIT = ZG.CODIGOESCRIT and CXA.CODIGOCONTA = ZG.CODIGOCONTA "
                            "and CCU.CODIGOCENTROCUSTO = ZG.CODIGOCENTROCUSTO and CXA.DATACAIXA"
                          + (anterior ? quando : ateOFim) + filtros + ") group by ZG.CODIGOCENTROCUSTO, ZG.CODIGOCONTA, ZG.NATURLCTOCUSTO");
        }
    }

    /// Rows of cost centre, account, nature, sum and, for all offices, the office.
    enum TnQuais { todos, soContas, soCentros };
    // Natures are 1 for debits and -1 for credits. Before the period they are turned round into
    // one balance: a credit of 100 and a debit of 30 give 100 - 30 = 70. Within the period they go
    // to separate sums.
    void Somar(bool anterior, const QString &sql, TnQuais quais = todos)
    {
        for (const auto linhas = ExecutarSQL(sql); !linhas->Eof(); linhas->Next()) {
            const int64_t centro = linhas->Fields(0).AsInteger(), conta = linhas->Fields(1).AsInteger(),
                          natureza = linhas->Fields(2).AsInteger();
            if (linhas->FieldCount() > 4) {
                // Noted before the office is checked, since LerPares also wants pairs that only
                // other offices use.
                paresUsados.emplace(centro, conta);
                if (b.CodigoEscrit > 0 && linhas->Fields(4).AsInteger() != b.CodigoEscrit)
                    continue;
            }
            const double valor = linhas->Fields(3).AsFloat();
            const TnSomas somas = anterior ? TnSomas{.Anterior = -valor * double(natureza)}
                                           : TnSomas{0, natureza == ncCredito ? valor : 0, natureza == ncDebito ? valor : 0};
            if (quais != soContas) {
                porPar[{centro, conta}] += somas;
                porCentro[centro] += somas;
            }
            if (quais != soCentros)
                porConta[conta] += somas;
        }
    }

    /// What has entries up to the end of the period, in any office, by the code of its parent.
    std::map<int64_t, std::vector<TnLinhaPlano>> LerPares(const QString &colunas, const QString &pai) const
    {
        std::map<int64_t, std::vector<TnLinhaPlano>> pares;
        // Uses the pairs that Somar noted, so LerSomas must have run. Each child is read once, in
        // order of code, and handed to all its parents: with the pairs (1, 10), (1, 20) and (2,
        // 10), account 10 goes under centres 1 and 2, and centre 1 lists 10 before 20.
        if (!semRateio) {
            const bool centros = pai.startsWith("CTA.");
            std::multimap<int64_t, int64_t> pais;
            for (const auto &[centro, conta] : paresUsados)
                pais.emplace(centros ? centro : conta, centros ? conta : centro);
            const auto todas =
                ExecutarSQL("select " + colunas + (centros ? " from FPRCENTROCUSTO CEC" : " from FPRCONTA CTA") + " order by 1");
            for (const TnLinhaPlano &linha : LerLinhas(*todas))
                for (auto [par, fim] = pais.equal_range(linha.Codigo); par != fim; ++par)
                    pares[par->second].push_back(linha);
            return pares;
        }
        // Here the sums were read for the chosen office alone, so the pairs of all offices have to
        // be asked for.
        const auto dados = ExecutarSQL("select distinct " + colunas + ", " + pai + Caixas() + "CXA.DATACAIXA" + ateOFim + dasOrigens
                                       + dasContas + dosCentros + " order by 1");
        // Walks the dataset a second time beside the rows already copied, to fetch the parent from
        // the fourth column. It needs the cursor back on the first row after LerLinhas, and the
        // two must advance together.
        for (const TnLinhaPlano &linha : LerLinhas(*dados)) {
            pares[dados->Fields(3).AsInteger()].push_back(linha);
            dados->Next();
        }
        return pares;
    }

    void AddLinha(Plano::IPlano &plano, const TnLinhaPlano &linha, int natureza, const TnSomas &somas)
    {
        // The option to print zero balances keeps an empty line only when the split is ignored; in
        // the other layouts empty lines never enter the tree.
        if (somas.Zeradas() && !(semRateio && b.ImprimirContaSaldoZero))
            return;
        plano.AdicionarValores(
            {linha.Codigo, linha.Classificacao, somas.Movimento(natureza), somas.Anterior, somas.Debito, somas.Credito, natureza});
        ++b.Contador;
    }

    void AddItem(int64_t pai, const TnLinhaPlano &linha, int natureza, const TnSomas &somas)
    {
        b.ListaAnalitica.push_back({pai, linha.Codigo, linha.Descricao, linha.Classificacao, somas.Anterior, somas.Credito, somas.Debito,
                                    somas.Anterior + somas.Movimento(natureza)});
    }

    void CentrosComContas()
    {
        auto pares = LerPares("CTA.CODIGOCONTA, CTA.CLASSIFCONTA, CTA.DESCRCONTA", "CEC.CODIGOCENTROCUSTO");
        const auto centros =
            ExecutarSQL(QString("select %1 from FPRCENTROCUSTO CEC where TIPOCENTROCUSTO = 2 order by 2, 1").arg(ColunasCentro));
        for (const TnLinhaPlano &centro : LerLinhas(*centros)) {
            // The nature of the centre's group also holds for the accounts listed below it.
            const int natureza = Natureza(*gruposCentro, centro);
            AddLinha(*b.PlanoCusto, centro, natureza, porCentro[centro.Codigo]);
            for (const TnLinhaPlano &conta : pares[centro.Codigo]) {
                // A pair that only another office uses has no sums yet; the lookup makes it with
                // zeros, and the next line passes over it.
                const TnSomas &somas = porPar[{centro.Codigo, conta.Codigo}];
                if (somas.Zeradas())
                    continue;
                ++b.Contador;
                AddItem(centro.Codigo, conta, natureza, somas.DaConta());
            }
        }
    }

    void ContasComCentros()
    {
        auto pares = LerPares(ColunasCentro, "CTA.CODIGOCONTA");
        for (const TnLinhaPlano &conta : contas) {
            const int natureza = Natureza(*gruposConta, conta);
            AddLinha(*b.PlanoConta, conta, natureza, porConta[conta.Codigo].DaConta());
            for (const TnLinhaPlano &centro : pares[conta.Codigo]) {
                ++b.Contador;
                if (const TnSomas &somas = porPar[{centro.Codigo, conta.Codigo}]; b.ImprimirContaSaldoZero || !somas.Zeradas())
                    AddItem(conta.Codigo, centro, natureza, somas);
            }
        }
    }

    void PlanoPorCentro()
    {
        // With zero balances wanted, a centre needs just one entry with an account, at whatever
        // date; otherwise one up to the end of the period.
        const QString usados = b.ImprimirContaSaldoZero ? "CTA.CODIGOCONTA > 0" : "CXA.DATACAIXA" + ateOFim + dasOrigens;
        const auto centros =
            ExecutarSQL(QString("select distinct ") + ColunasCentro + Caixas() + usados + dasContas + dosCentros + " order by 1");
        for (const TnLinhaPlano &centro : LerLinhas(*centros)) {
            // A total of 0 isn't enough to drop a centre: opening balances of 100 and -100 in two
            // accounts cancel out, yet both have to be shown.
            if (!b.ImprimirContaSaldoZero && porCentro[centro.Codigo].Zeradas()
                && std::ranges::none_of(porPar, [&](const auto &par) { return par.first.first == centro.Codigo && !par.second.Zeradas(); }))
                continue;
            ++b.Contador;
            const auto plano = TnPlanoContas::NovoPlanoConta(b.CodigoEscrit);
            for (const TnLinhaPlano &conta : contas)
                if (const auto somas = porPar.find({centro.Codigo, conta.Codigo}); somas != porPar.end())
                    AddLinha(*plano, conta, Natureza(*gruposConta, conta), somas->second.DaConta());
            // Centre 7 gets a title that starts with 0007, followed by its classification and
            // description.
            b.ListaFiliais.push_back(
                {b.CodigoEscrit, centro.Codigo,
                 QStringList{FormatFloat("0000", double(centro.Codigo)), centro.Classificacao, centro.Descricao}.join("  "), plano});
        }
    }

    static constexpr char ColunasCentro[] = "CEC.CODIGOCENTROCUSTO, CEC.CLASSIFCENTROCUSTO, CEC.DESCRCENTROCUSTO";

    TnBalancete &b;
    const bool semRateio;
    // Members are initialised in the order of declaration, whatever the constructor's list says:
    // inicio has to stand before noPeriodo, which is built from it.
    const QString dasContas, dosCentros, dasOrigens, inicio, noPeriodo, ateOFim;
    std::vector<TnLinhaPlano> contas;
    std::unique_ptr<TnClientDataSet> gruposConta, gruposCentro;
    std::set<std::pair<int64_t, int64_t>> paresUsados;     ///< cost centres and accounts together, in any office
    std::map<std::pair<int64_t, int64_t>, TnSomas> porPar; ///< by cost centre and account
    std::map<int64_t, TnSomas> porCentro, porConta;
};

}

// Can be called again: trees are replaced, not emptied, so whoever shares an earlier one keeps its
// amounts. Both trees exist afterwards, even if the layout fills only one or none.
void TnBalancete::ProcessarDados()
{
    PlanoConta = TnPlanoContas::NovoPlanoConta(CodigoEscrit);
    PlanoCusto = TnCentroCustos::NovoPlanoCusto(CodigoEscrit);
    ListaAnalitica.clear();
    ListaFiliais.clear();
    Contador = 0;
    TnCalculo(*this).Processar();
}

// Copies the items in the order in which they were listed; a parent without items gives an empty
// list.
std::vector<TnItensAnalitico> TnBalancete::RetornaListaAnalitica(int64_t codigoPai) const
{
    std::vector<TnItensAnalitico> itens;
    std::ranges::copy_if(ListaAnalitica, std::back_inserter(itens),
                         [&](const TnItensAnalitico &item) { return item.CodigoPai == codigoPai; });
    return itens;
}

}
