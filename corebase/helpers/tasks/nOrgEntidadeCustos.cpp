/*
 * Works out what each company cost per month, in hours or money, and the fee billed to it in the
 * last month. CarregaDados runs three queries, walks the companies in the chosen order and finds
 * their costs and fees by key in the other two results. The flag apontados, fixed at construction,
 * picks the source table and with it the listings that can give a value.
 */
#include "nOrgEntidadeCustos.h"
#include "nDateUtil.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

// Widens the interval to whole months: 20 January to 2 March 2024 becomes 1 January to 31 March.
static QString NosMeses(const QString &coluna, TDateTime de, TDateTime ate)
{
    return coluna + " between " + ValorParaSQL(StartOfTheMonth(de), ftDate) + " and " + ValorParaSQL(EndOfTheMonth(ate).Data(), ftDate);
}

QString TnCustosMensais::QueryEmpresas() const
{
    // The left join keeps companies without a row in CFGEMPRESAORG; their margin is 0.
    return "select E.CODIGOEMPRESA, E.NOMEEMPRESA, coalesce(C.MARGEMLUCRO, 0) MARGEMLUCRO from EMPRESA E "
           "left join CFGEMPRESAORG C on C.CODIGOEMPRESA = E.CODIGOEMPRESA "
        + TemDados("where ", FilterInterval("E.CODIGOEMPRESA", Empresas))
        + (Ordenar == ctNome ? " order by E.NOMEEMPRESA, E.CODIGOEMPRESA" : " order by E.CODIGOEMPRESA");
}

QString TnCustosMensais::QueryCustos() const
{
    // The variable cost is the total less the fixed one: 400 - 300 = 100. The column exists only
    // when apontados is set, so ValorDoMes must not read it otherwise.
    return QString("select T.CODIGOEMPRESA, T.DATAUSO, sum(coalesce(T.TEMPOUSO, 0)) TEMPOUSO, sum(coalesce(T.CUSTOFIXO, 0)) CUSTOFIXO")
        + (apontados ? ", sum(coalesce(T.CUSTOTOTAL, 0) - coalesce(T.CUSTOFIXO, 0)) CUSTOVARIAVEL from TOTALCUSTOAPONT T"
                     : " from TOTALCUSTO T")
        + " where " + NosMeses("T.DATAUSO", DataInicial, DataFinal) + FilterInterval("T.CODIGOEMPRESA", Empresas, true)
        + " group by T.CODIGOEMPRESA, T.DATAUSO order by T.CODIGOEMPRESA, T.DATAUSO";
}

QString TnCustosMensais::QueryHonorarios() const
{
    // DataFinal is passed twice on purpose: only notes issued in the last month count. The
    // client's row tells which company they belong to.
    return "select CL.CODIGOEMPRESA, sum(coalesce(SI.VALORTOTALSERVNOTAITEM, 0)) HONORARIOS from SERVICONOTAITEM SI "
           "join SERVICONOTA SN on SN.CODIGOESCRIT = SI.CODIGOESCRIT and SN.SERIENS = SI.SERIENS and SN.NUMERONS = SI.NUMERONS "
           "join CLIENTE CL on CL.CODIGOCLIENTE = SN.CODIGOCLIENTE join SERVICOESCRIT SE on SE.CODIGOSERVICOESCRIT = SI.CODIGOSERVICOESCRIT "
           "where SE.TIPOSERVICO = 1 and "
        + NosMeses("SN.DATAEMISSAONS", DataFinal, DataFinal) + FilterInterval("CL.CODIGOEMPRESA", Empresas, true)
        + " group by CL.CODIGOEMPRESA order by CL.CODIGOEMPRESA";
}

void TnCustosMensais::CarregaDados()
{
    const auto custos = ExecutarSQL(QueryCustos()), honorarios = ExecutarSQL(QueryHonorarios());
    // FindKey takes its values in the order of these fields: company, then month.
    custos->SetIndexFieldNames("CODIGOEMPRESA;DATAUSO");
    honorarios->SetIndexFieldNames("CODIGOEMPRESA");
    Dados.clear();
    // One slot per month touched, 3 for 20 January to 2 March. InsereMeses loops over these slots,
    // so their number also sets the length of each Meses.
    Totais.assign(size_t(MonthsBetween(DataInicial, DataFinal)), 0);
    TotalHonorarios = 0;
    for (const auto empresas = ExecutarSQL(QueryEmpresas()); !empresas->Eof(); empresas->Next()) {
        TnCustoTempoEmpresa empresa{.CodigoEmpresa = (*empresas)["CODIGOEMPRESA"].AsInteger(),
                                    .NomeEmpresa = (*empresas)["NOMEEMPRESA"].AsString()};
        const double total = InsereMeses(empresa, (*empresas)["MARGEMLUCRO"].AsFloat(), *custos);
        // A company without costs is left out, and its fee doesn't enter TotalHonorarios.
        if (total <= 0)
            continue;
        // Months without cost count in the divisor: 300, 0 and 300 give 200.
        empresa.Media = total / double(Totais.size());
        if (honorarios->FindKey({empresa.CodigoEmpresa}))
            empresa.ValorHonorario = (*honorarios)["HONORARIOS"].AsFloat();
        TotalHonorarios += empresa.ValorHonorario;
        Dados.push_back(std::move(empresa));
    }
}

double TnCustosMensais::InsereMeses(TnCustoTempoEmpresa &empresa, double margem, TnClientDataSet &custos)
{
    double soma = 0;
    TDateTime mes = StartOfTheMonth(DataInicial);
    for (double &total : Totais) {
        // The key is the first day of the month, so DATAUSO must hold that date to be found. A
        // month without a row is kept with 0, so that Meses and Totais stay parallel.
        const double valor = custos.FindKey({empresa.CodigoEmpresa, mes}) ? ValorDoMes(custos, margem) : 0;
        empresa.Meses.push_back({mes, valor});
        total += valor;
        soma += valor;
        mes = IncMonth(mes);
    }
    return soma;
}

double TnCustosMensais::ValorDoMes(const TnClientDataSet &custo, double margem) const
{
    // A listing that the source can't supply gives 0 for each month, which leaves Dados empty.
    if (Listar == ctHoras)
        return apontados ? 0 : custo["TEMPOUSO"].AsFloat();
    double valor = custo["CUSTOFIXO"].AsFloat();
    if (Listar == ctFixoMaisVariavel || Listar == ctFixoMaisVariavelMargemLucro)
        valor = apontados ? valor + custo["CUSTOVARIAVEL"].AsFloat() : 0;
    // The margin is a percentage on top of the cost: 300 with a margin of 10 gives 330.
    return Listar == ctCustoFixoMargemLucro || Listar == ctFixoMaisVariavelMargemLucro ? valor + margem * valor / 100 : valor;
}
