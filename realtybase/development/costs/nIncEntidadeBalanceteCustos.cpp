/*
 * Builds a balance of costs for the places of a building project's structure: what was there
 * before the period, the movement within it, and both together. Ler fetches the places with their
 * own sums, and Carregar adds up the groups, leaves out what a filter has emptied and, if asked,
 * puts the details under each place. Incluir writes the rows into one of two datasets whose
 * columns are laid down in the constructor, so the order of the values there and of the columns
 * here must stay the same.
 */
#include "nIncEntidadeBalanceteCustos.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"

namespace nIncEntidadeBalanceteCustos {

namespace {

/// Reversals, and what is transferred away, lower the cost.
const QString Custo = "case when RA.TIPOMVTOESTOQUE in (-3, -2, 1) then -RA.VALORRATEIO else RA.VALORRATEIO end";

}

// Anterior and Movimento are 0 both for a place without costs and for one whose costs cancel out.
// TemRateio tells the two apart.
struct TnBalanceteCustos::TnLugar {
    int64_t Empreendimento, Codigo;
    QString NomeEmpre, Classificacao, Descricao;
    bool Grupo;
    double Anterior, Movimento;
    bool TemRateio;
};

TnBalanceteCustos::TnBalanceteCustos()
{
    // Both datasets begin with the same six columns, and their own follow. Incluir fills them by
    // position.
    const auto criar = [](TnClientDataSet &dados, const char *nome, const std::vector<TFieldDef> &proprios, const char *ordem) {
        dados.Caption = nome;
        dados.FieldDefs = {{"CodigoEscrit", ftInteger},    {"CodigoEmpreend", ftInteger},  {"NomeEmpre", ftString, 200},
                           {"CodigoEstrutura", ftInteger}, {"TipoEstrutura", ftString, 1}, {"Classificacao", ftString, 200}};
        dados.FieldDefs.insert(dados.FieldDefs.end(), proprios.begin(), proprios.end());
        dados.CreateDataSet();
        dados.SetIndexFieldNames(QString("CodigoEscrit;CodigoEmpreend;Classificacao") + ordem);
    };
    criar(CdsBalancete, "CdsBalancete", {{"SaldoAnterior", ftFloat}, {"Movimento", ftFloat}, {"Saldo", ftFloat}}, "");
    // With the input as the last part of the index, the row of the place itself, where it is
    // blank, comes before its details.
    criar(CdsBalanceteDetInsumos, "CdsBalanceteDetInsumos",
          {{"Insumo", ftString, 200}, {"Movimento", ftFloat}, {"Total", ftFloat}, {"SaldoAnterior", ftFloat}}, ";Insumo");
}

QString TnBalanceteCustos::FiltroDosRateios() const
{
    // The first condition names the table MU, so a query that uses this text has to join INSUMO
    // under that name. Ler does so only when that condition is there, and LerDetalhes in any case.
    return FiltroInclusion("MU.CLASSIFINSUMO", ClassifInsumo) + FiltroInclusion("RA.TIPOMVTOESTOQUE", TipoMvtoEstoque);
}

std::vector<TnBalanceteCustos::TnLugar> TnBalanceteCustos::Ler() const
{
    // Costs before the first day go to ANTERIOR, and those from it up to the last day to
    // MOVIMENTO. With a period from 01/03, 50 in February and 30 in March give 50 and 30, and a
    // reversal of 10 in March lowers the 30 to 20. The left join keeps places without costs, with
    // null in both sums. The values are given in the order in which their names first appear: DE,
    // ATE, ESCRIT.
    const auto linhas = ExecutarSQL(
        Format(R"(
        select EE.CODIGOEMPREEND, EE.CLASSIFESTRUTURA, EE.CODIGOESTRUTURA, EE.DESCRESTRUTURA, EE.TIPOESTRUTURA, EP.NOMEEMPRE, R.ANTERIOR,
            R.MOVIMENTO
        from EMPREENDIMENTOESTRUTURA EE
            join EMPREENDIMENTO EP on EP.CODIGOESCRIT = EE.CODIGOESCRIT and EP.CODIGOEMPREEND = EE.CODIGOEMPREEND
            left join (select RA.CODIGOESCRIT, RA.CODIGOEMPREEND, RA.CODIGOESTRUTURA, sum(case when RA.DATARATEIO < :DE then %0:s end) ANTERIOR,
                    sum(case when RA.DATARATEIO >= :DE then %0:s end) MOVIMENTO
                from RATEIO RA %3:s
                where RA.DATARATEIO <= :ATE %1:s group by 1, 2, 3) R
                on R.CODIGOESCRIT = EE.CODIGOESCRIT and R.CODIGOEMPREEND = EE.CODIGOEMPREEND and R.CODIGOESTRUTURA = EE.CODIGOESTRUTURA
        where EE.CODIGOESCRIT = :ESCRIT %2:s
        order by 1, 2, 3)",
               {Custo, FiltroDosRateios(),
                FiltroInclusion("EE.CODIGOEMPREEND", CodigoEmpreend) + FiltroInclusion("EE.CODIGOIMOVEL", CodigoImovel),
                FiltroInclusion("MU.CLASSIFINSUMO", ClassifInsumo).isEmpty() ? ""
                                                                             : "left join INSUMO MU on MU.CODIGOINSUMO = RA.CODIGOINSUMO"}),
        {DataInicial.Data(), DataFinal.Data(), CodigoEscrit});
    std::vector<TnLugar> lugares;
    for (TnClientDataSet &e = *linhas; !e.Eof(); e.Next())
        lugares.push_back({e["CODIGOEMPREEND"].AsInteger(), e["CODIGOESTRUTURA"].AsInteger(), e["NOMEEMPRE"].AsString(),
                           e["CLASSIFESTRUTURA"].AsString(), e["DESCRESTRUTURA"].AsString(), e["TIPOESTRUTURA"].AsInteger() == 1,
                           e["ANTERIOR"].AsFloat(), e["MOVIMENTO"].AsFloat(), !e["ANTERIOR"].IsNull() || !e["MOVIMENTO"].IsNull()});
    return lugares;
}

void TnBalanceteCustos::Carregar(TnClientDataSet &destino, bool comDetalhes) const
{
    destino.EmptyDataSet();
    const auto lugares = Ler();
    // Stays null when no details are wanted, which the loop below tests before it looks for any.
    const auto detalhes = comDetalhes ? LerDetalhes() : nullptr;
    for (const TnLugar &lugar : lugares) {
        // Under a filter, a place without matching costs is left out, while groups stay even when
        // they add up to 0. Without a filter, empty places are listed too.
        if (!lugar.Grupo && !lugar.TemRateio && !FiltroDosRateios().isEmpty())
            continue;
        // Takes the column as a pointer to a member, so one loop serves both sums. A group adds
        // the places that belong to it by classification, and any other place only what has its
        // own code. The search for the project's places is a binary one and relies on Ler sorting
        // by project first.
        const auto somar = [&](double TnLugar::*valor) {
            double soma = 0;
            for (const TnLugar &outro : std::ranges::equal_range(lugares, lugar.Empreendimento, {}, &TnLugar::Empreendimento))
                if (lugar.Grupo ? PertenceAoGrupo(outro.Classificacao, lugar.Classificacao) : outro.Codigo == lugar.Codigo)
                    soma += outro.*valor;
            return RoundValor(soma);
        };
        Incluir(destino, lugar, {}, somar(&TnLugar::Anterior), somar(&TnLugar::Movimento));
        if (!detalhes || lugar.Grupo)
            continue;
        // Narrows the details to this place. The two values follow the index that LerDetalhes
        // sets, project and then structure.
        detalhes->SetRange({lugar.Empreendimento, lugar.Codigo});
        for (TnClientDataSet &d = *detalhes; !d.Eof(); d.Next())
            Incluir(destino, lugar, QString(6, u' ') + Trim(d["TEXTO"].AsString()), d["ANTERIOR"].AsFloat(), d["MOVIMENTO"].AsFloat());
    }
    destino.First();
}

/// Of all places, each of which takes its own.
std::unique_ptr<TnClientDataSet> TnBalanceteCustos::LerDetalhes() const
{
    // Model "1" gives a row for each input of a place. Otherwise the text is a constant, so the
    // grouping leaves a single row for the place. ESCRIT appears before ATE here, so the values
    // are in another order than in Ler.
    auto linhas = ExecutarSQL(Format(R"(
        select RA.CODIGOEMPREEND, RA.CODIGOESTRUTURA, %0:s TEXTO, sum(case when RA.DATARATEIO < :DE then %1:s end) ANTERIOR, sum(case when RA.DATARATEIO >= :DE then %1:s end) MOVIMENTO
        from RATEIO RA left join INSUMO MU on MU.CODIGOINSUMO = RA.CODIGOINSUMO
        where RA.CODIGOESCRIT = :ESCRIT and RA.DATARATEIO <= :ATE %2:s
        group by 1, 2, 3 order by 3)",
                                     {Modelo == "1" ? "RA.CODIGOINSUMO || ' - ' || MU.DESCRINSUMO" : "'Custos/Despesas Período'", Custo,
                                      FiltroDosRateios() + FiltroInclusion("RA.CODIGOEMPREEND", CodigoEmpreend)}),
                              {DataInicial.Data(), CodigoEscrit, DataFinal.Data()});
    linhas->SetIndexFieldNames("CODIGOEMPREEND;CODIGOESTRUTURA");
    return linhas;
}

void TnBalanceteCustos::Incluir(TnClientDataSet &destino, const TnLugar &lugar, const QString &insumo, double anterior,
                                double movimento) const
{
    // Rounded after adding: 150.25 before and -50.25 in the period give 100.
    const double saldo = RoundValor(anterior + movimento);
    VariantList valores{CodigoEscrit, lugar.Empreendimento,   QString::number(lugar.Empreendimento) + " - " + lugar.NomeEmpre,
                        lugar.Codigo, lugar.Grupo ? "S" : "", lugar.Classificacao + u' ' + lugar.Descricao};
    // The dataset is told by its address. The balance takes previous, movement, balance; any other
    // destination takes input, movement, total, previous. With 50 and 30 that is 50, 30, 80 in the
    // first, and 30, 80, 50 behind the input in the second.
    if (&destino == &CdsBalancete)
        valores.insert(valores.end(), {anterior, movimento, saldo});
    else
        valores.insert(valores.end(), {insumo, movimento, saldo, anterior});
    destino.AppendRecord(valores);
}

}
