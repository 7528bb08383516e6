/*
 * Builds the statements of a period's entries or exits by CFOP and adds them up. The repository
 * supplies three sources: the CFOPs configured for the District, the totals that a fiscal process
 * works out, and the tax substitution drawn from a second run of that process. LinhasPorCfop joins
 * them into lines, led by the configuration. The exits statement then moves alcoholic beverages
 * from their CFOP's line to lines of their own, which leaves the overall sum unchanged. The
 * totalizer comes last: it drops lines without values, then sums by type and in all.
 */
#include "nUtilICMSDFSEF_U.h"
#include "nDMPowerParam.h"
#include "nProcessoTotal.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nUtilICMSDFSEF_U {

namespace {

using TnLinha = TnTotalCfopLei5005;
using TnLinhas = InTotalImpostosRepository::TnLinhas;

// The order is a contract: LerValores fills a line by position from here, so a column list must
// name its columns in this order. Acumular, EhZerado and GetDescricao walk the whole array, so a
// value that is missing here is neither summed nor shown.
constexpr double TnLinha::*Valores[] = {&TnLinha::ValorContabil, &TnLinha::BaseCalculo, &TnLinha::ValorImposto,
                                        &TnLinha::Isentas,       &TnLinha::Outras,      &TnLinha::SubstituicaoTributaria};
constexpr const char *TipoBebidas = "NCM_BEB_ALC";

/// The CFOPs that begin with one of three digits, with what the District has set for them.
QString SQLCfops(int primeiroDigito, const QString &condicao)
{
    // The three digits follow one another: 5 selects the CFOPs that begin with 5, 6 or 7, and 1
    // those that begin with 1, 2 or 3. The condition stands at the very end of the query, which
    // lets a caller append an "order by" to it.
    return QString(R"(
        select C.CODIGOCFOP, C.DESCRCFOP, CI.VCV, CI.VTB, CI.BCO, CI.TIPOREGIMELEI
        from CFOP C
        join CFOPIMPOSTODF CI on CI.CODIGOEMPRESA = C.CODIGOEMPRESA and CI.CODIGOESTAB = C.CODIGOESTAB and CI.CODIGOCFOP = C.CODIGOCFOP
        where C.CODIGOEMPRESA = :EMPRESA and C.CODIGOESTAB = :ESTAB
          and (C.CODIGOCFOP like '%1%' or C.CODIGOCFOP like '%2%' or C.CODIGOCFOP like '%3%') and %4)")
        .arg(primeiroDigito)
        .arg(primeiroDigito + 1)
        .arg(primeiroDigito + 2)
        .arg(condicao);
}

// The order is that in which the queries first name :EMPRESA, :ESTAB, :DE and :ATE.
VariantList EstabEPeriodo(const TnCalculoDemonstLei5005Req &req)
{
    return {req.CodigoEmpresa, req.CodigoEstab, req.DataInicial.Data(), req.DataFinal.Data()};
}

/// The first values of a line, from these columns.
void LerValores(TnLinha &linha, const TnClientDataSet &dados, std::initializer_list<const char *> colunas)
{
    // Takes at most as many columns as Valores has entries. A shorter list leaves the remaining
    // values as they were: with five columns SubstituicaoTributaria is untouched.
    const auto *valor = Valores;
    for (const char *coluna : colunas)
        linha.**valor++ = dados[coluna].AsFloat();
}

TnTotaisCfopLei5005 LinhasPorCfop(const TnCalculoDemonstLei5005Req &req, InTotalImpostosRepository &repositorio, bool entradas)
{
    // The process runs twice, since the tax substitution comes from a run with other parameters.
    const TnLinhas totais = repositorio.GetLctoFisTotal(req, entradas, false), st = repositorio.GetTotaisST(req, entradas);
    const TnLinhas cfops = entradas ? repositorio.GetCfgCfopEntrada(req) : repositorio.GetCfgCfopSaida(req);
    // FindKey below searches by the index. GetTotaisST has already set its own.
    totais->SetIndexFieldNames("CODIGOCFOP");
    TnTotaisCfopLei5005 linhas;
    // The configuration decides which lines exist. A CFOP with movement but without configuration
    // gets no line, and a configured one without movement gets a line of zeros, which the
    // totalizer drops later.
    cfops->ForEach([&] {
        const Variant cfop = (*cfops)["CODIGOCFOP"].AsVariant();
        // Entries have a blank type, so they all fall under a single type total.
        TnLinha linha{entradas ? QString() : (*cfops)["TIPOREGIMELEI"].AsString(), cfop.AsString(), (*cfops)["DESCRCFOP"].AsString()};
        if (totais->FindKey({cfop}))
            LerValores(linha, *totais, {"ValorContabil", "BaseImposto", "ValorImposto", "IsentasImposto", "OutrasImposto"});
        if (st->FindKey({cfop}))
            linha.SubstituicaoTributaria = (*st)["VALORST"].AsFloat();
        linhas.push_back(linha);
    });
    return linhas;
}

}

// ---- lines

void TnTotalCfopLei5005::Acumular(const TnTotalCfopLei5005 &outra, bool subtrair)
{
    // In cents, so that a line from which all was taken is left with exactly nothing.
    for (const auto valor : Valores)
        this->*valor = RoundValor(this->*valor + (subtrair ? -(outra.*valor) : outra.*valor));
}

bool TnTotalCfopLei5005::EhZerado() const
{
    // The six values are summed before the test, so opposite ones cancel out: 100 in one and -100
    // in another count as zero, although neither is.
    double soma = 0;
    for (const auto valor : Valores)
        soma += this->*valor;
    return RoundValor(soma) <= 0;
}

QString TnTotalCfopLei5005::GetDescricao() const
{
    // Gives nine parts: type, code, description, then the values in the order of Valores.
    QStringList partes{Tipo, CodigoCfop, DescrCfop};
    for (const auto valor : Valores)
        partes << NumeroParaTexto(this->*valor);
    return partes.join('|');
}

TnTotaisCfopLei5005 TnResumoLei5005::GetTotaisCfop(const QString &tipo) const
{
    // The type must match exactly. A blank one selects the lines of entries.
    TnTotaisCfopLei5005 linhas;
    std::ranges::copy_if(TotaisCfop, std::back_inserter(linhas), [&](const TnLinha &linha) { return linha.Tipo == tipo; });
    return linhas;
}

TnTotalCfopLei5005 TnResumoLei5005::GetTotaisTipo(const QString &tipo) const
{
    const auto total = std::ranges::find(TotaisTipo, tipo, &TnLinha::Tipo);
    return total == TotaisTipo.end() ? TnLinha() : *total;
}

// ---- repository

TnLinhas TnTotalImpostosRepository::GetLctoFisTotal(const TnReq &req, bool entradas, bool subTribut)
{
    // The process is created by its class name and driven through named parameters, so a misspelt
    // name shows up at run time and not when compiling.
    const QString classe = "TnFisDPListarLctoFisTotal";
    const auto processo = ExigirDMNovo<TnDMPowerParam>(classe);
    auto *total = dynamic_cast<TnProcessoTotal *>(processo.get());
    if (!total)
        throw Exception(QString("O processo \"%1\" não fornece os totais (cdsTotal).").arg(classe));

    // pSaida and pEntrada mirror each other, so a run covers either exits or entries.
    const std::pair<const char *, Variant> parametros[] = {
        {"pDataInicial", req.DataInicial},
        {"pDataFinal", req.DataFinal},
        {"pTipoTotal", "4"},
        {"pListarDadosPessoa", 1},
        {"pListarICMS", "1"},
        {"pListarISS", "0"},
        {"pListarIPI", "0"},
        {"pListarFunRural", "0"},
        {"pListarComplementar", "0"},
        {"pListarSubTribut", subTribut ? "1" : "0"},
        {"pSaida", entradas ? 0 : 1},
        {"pEntrada", entradas ? 1 : 0},
        {"pCodigoCFOP", ""},
        {"pListarAgropecuario", 0},
        {"pCampoAdicional", "1"},
        {"pControleDados", "1"},
        {"pCodigoEmpresa", req.CodigoEmpresa},
        {"pCodigoEstab", req.CodigoEstab},
    };
    for (const auto &[nome, valor] : parametros)
        processo->Param(nome) = valor;
    processo->Executar();
    // The caller gets a dataset of its own, as total points into processo, which goes out of scope
    // here.
    return CloneCDS(total->cdsTotal);
}

TnLinhas TnTotalImpostosRepository::GetTotalCfopsLctoFisSaiProd(const TnReq &req)
{
    // Sums product items and not whole documents, because one document can mix beverages with
    // other goods. A beverage is a product whose NCM begins with 2204 to 2208. These CFOPs are a
    // subset of those that GetCfgCfopSaida lists, so Exec can find the line to subtract from.
    return ExecutarSQL(R"(
        select LC.CODIGOCFOP, sum(LC.VALORTOTAL) VALORTOTAL, sum(LC.BASECALCULOICMS) BASECALCULOICMS, sum(LC.ISENTASICMS) ISENTASICMS,
               sum(LC.VALORICMS) VALORICMS, sum(LC.OUTRASICMS) OUTRASICMS, sum(LC.VALORSUBTRIBUT) VALORSUBTRIBUT
        from LCTOFISSAIPRODUTO LC
        join ()" + SQLCfops(5, "CI.TIPOREGIMELEI = 1")
                           + R"() CF on CF.CODIGOCFOP = LC.CODIGOCFOP
        join PRODUTO P on P.CODIGOEMPRESA = LC.CODIGOEMPRESA and P.CODIGOPRODUTO = LC.CODIGOPRODUTO
        where LC.CODIGOEMPRESA = :EMPRESA and LC.CODIGOESTAB = :ESTAB and LC.DATALCTOFIS between :DE and :ATE
          and {SUBSTRING(P.CODIGONCM, 1, 4)} in ('2204', '2205', '2206', '2207', '2208')
        group by LC.CODIGOCFOP)",
                       EstabEPeriodo(req));
}

TnLinhas TnTotalImpostosRepository::GetCfgCfopSaida(const TnReq &req)
{
    return ExecutarSQL(SQLCfops(5, "CI.TIPOREGIMELEI is not null order by C.CODIGOCFOP"), {req.CodigoEmpresa, req.CodigoEstab});
}

TnLinhas TnTotalImpostosRepository::GetCfgCfopEntrada(const TnReq &req)
{
    return ExecutarSQL(SQLCfops(1, "CI.BCO = 1 order by C.CODIGOCFOP"), {req.CodigoEmpresa, req.CodigoEstab});
}

TnLinhas TnTotalImpostosRepository::GetTotaisST(const TnReq &req, bool entradas)
{
    constexpr int64_t SubstituicaoTributaria = 13, OperacaoExcluida = 11407;
    auto st = std::make_unique<TnClientDataSet>();
    st->FieldDefs = {{"CODIGOCFOP", ftInteger}, {"VALORST", ftFloat}};
    st->CreateDataSet();
    // With operations of 100 and 50, the excluded one of 30 and a sum row of 180, the CFOP gets
    // 150. Amounts are rounded once, after adding up.
    const TnLinhas totais = GetLctoFisTotal(req, entradas, true);
    std::map<int64_t, double> porCfop; // a CFOP may have several operations
    totais->ForEach([&, &total = *totais] {
        // A row without an operation is the sum of all of the CFOP's, the excluded one among them.
        const TField &operacao = total["CodigoOperacaoFis"];
        if (total["TipoImposto"].AsInteger() == SubstituicaoTributaria && !operacao.IsNull() && operacao.AsInteger() != OperacaoExcluida)
            porCfop[total["CODIGOCFOP"].AsInteger()] += total["ValorImposto"].AsFloat();
    });
    for (const auto &[cfop, valor] : porCfop)
        st->AppendRecord({cfop, RoundValor(valor, 2)});
    // LinhasPorCfop looks rows up with FindKey without setting an index first, so it has to be set
    // here.
    st->SetIndexFieldNames("CODIGOCFOP");
    st->First();
    return st;
}

TnLinhas TnTotalImpostosRepository::GetCdsCalculoLei5005(const TnReq &req)
{
    // The company, establishment and period are conditions of the left join. In the where clause
    // they would remove the operations that have nothing stored, which are returned here with a
    // null VALORTOTAL. A period that spans several stored dates repeats the operation for each.
    return ExecutarSQL(R"(
        select ORD.ORDEM, OP.CODIGOOPERACAOFIS, OP.DESCROPERACAOFIS, T.VALORTOTAL
        from OPERACAOFIS OP
        join OPERACAOFISORDEM ORD on ORD.CODIGOOPERACAOFIS = OP.CODIGOOPERACAOFIS
        left join TOTALICMSDF T on T.CODIGOOPERACAOFIS = OP.CODIGOOPERACAOFIS
                               and T.CODIGOEMPRESA = :EMPRESA and T.CODIGOESTAB = :ESTAB and T.DATATOTAL between :DE and :ATE
        where ORD.VERSAOVALIDADOR = 'Demonstrativo_lei_5005_12'
        order by ORD.ORDEM)",
                       EstabEPeriodo(req));
}

// ---- statements

TnTotaisCfopLei5005 TnCalculoDemonstSaidasLei5005::Exec(const TnCalculoDemonstLei5005Req &req, InTotalImpostosRepository &repositorio)
{
    // If a CFOP has 1000 and 200 of it are beverages, its line keeps 800 and the beverages carry
    // 200, so the total stays 1000.
    TnTotaisCfopLei5005 linhas = LinhasPorCfop(req, repositorio, false), bebidas;
    TnLinha resumo{TipoBebidas};
    const TnLinhas vendas = repositorio.GetTotalCfopsLctoFisSaiProd(req);
    vendas->ForEach([&] {
        TnLinha bebida{TipoBebidas, (*vendas)["CODIGOCFOP"].AsString()};
        LerValores(bebida, *vendas, {"VALORTOTAL", "BASECALCULOICMS", "VALORICMS", "ISENTASICMS", "OUTRASICMS", "VALORSUBTRIBUT"});
        // Without a line for the CFOP nothing is subtracted, but the beverages still count in
        // their own sum.
        if (const auto doCfop = std::ranges::find(linhas, bebida.CodigoCfop, &TnLinha::CodigoCfop); doCfop != linhas.end())
            doCfop->Subtrair(bebida);
        resumo.Somar(bebida);
        bebidas.push_back(bebida);
    });
    if (!resumo.EhZerado())
        bebidas = {resumo};
    linhas.insert(linhas.end(), bebidas.begin(), bebidas.end());
    return linhas;
}

TnTotaisCfopLei5005 TnCalculoDemonstEntradasLei5005::Exec(const TnCalculoDemonstLei5005Req &req, InTotalImpostosRepository &repositorio)
{
    return LinhasPorCfop(req, repositorio, true);
}

TnResumoLei5005 TnTotalizadorLei5005::Exec(TnTotaisCfopLei5005 linhas)
{
    // This precedes the collecting of types, so a type whose lines were all dropped gets no total.
    std::erase_if(linhas, std::mem_fn(&TnLinha::EhZerado));
    TnResumoLei5005 resumo{std::move(linhas)};
    for (const TnLinha &linha : resumo.TotaisCfop)
        if (std::ranges::count(resumo.TotaisTipo, linha.Tipo, &TnLinha::Tipo) == 0)
            resumo.TotaisTipo.push_back({linha.Tipo});
    // A blank type takes in every line, and TotalGeral adds up the type totals. Blank and named
    // types therefore must not be mixed in one list, or the named lines would count twice.
    for (TnLinha &total : resumo.TotaisTipo) {
        for (const TnLinha &linha : resumo.TotaisCfop)
            if (total.Tipo.isEmpty() || total.Tipo == linha.Tipo)
                total.Somar(linha);
        resumo.TotalGeral.Somar(total);
    }
    return resumo;
}

}
