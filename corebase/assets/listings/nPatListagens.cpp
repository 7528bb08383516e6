/*
 * Puts together the SQL of the asset listings from shared fragments and runs it through
 * ExecutarSQL. Book conditions, the test for allocations in force and the filters are set in with
 * QString::arg, so the table aliases have to match across fragments: P for the asset, CC for the
 * allocation. Values for named parameters are passed in the order in which the names first appear
 * in the finished text, however often they recur. The balance listings take a second step in
 * memory, where Saldos nets the rows per kind of charge.
 */
#include "nPatListagens.h"
#include "nArquivoDeDados.h"
#include "nDateUtil.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nPatInterfaces;
using nPatServicos::TnPatServicos::TnListagem;

namespace {

// The books, for a table named C.
constexpr const char *Fiscal = "C.TIPODEPRECIACAO = 1 and C.TIPOCONFIGURACAO = 1";
constexpr const char *Societario = "C.TIPODEPRECIACAO <> 1 and C.TIPOCONFIGURACAO = 1";
// The three conditions exclude each other, and a row with TIPODEPRECIACAO 1 but another
// TIPOCONFIGURACAO falls in none. Valores swaps the prefix C. for R., so columns here need it.
constexpr const char *Justo = "C.TIPODEPRECIACAO <> 1 and C.TIPOCONFIGURACAO <> 1";

// Both ends are inclusive and a null end is open: on 30 April, an allocation that ends on the 30th
// still counts and one that ends on the 29th doesn't.
const QString EmVigor = "CC.DATAINICIAL <= :pDataFinal and (CC.DATAFINAL is null or CC.DATAFINAL >= :pDataFinal)";
/// With the sums of each asset's charges (E), which are read once for all columns.
const QString DosAtivos =
    " from PATBEMCONTACONTABIL CC join PATBEM P on P.CODIGOBEM = CC.CODIGOBEM "
    "left join (select C.CODIGOBEM, %1 from PATENCCONTACONTABIL C group by C.CODIGOBEM) E on E.CODIGOBEM = P.CODIGOBEM "
    "where "
    + EmVigor
    + " and not exists (select 1 from PATAGLUTINACAO A where A.CODIGOBEM = P.CODIGOBEM "
      "and (A.DATAAGLUTINACAO is null or A.DATAAGLUTINACAO <= :pDataFinal))";
const QString PorBem = " order by P.CODIGOBEM, CC.CODIGOBEMCONTACONTABIL";

// The result has to follow a condition that is already there, since each part brings its own
// leading "and"; hence the where 1 = 1 in SomarEncargos.
QString Filtros(std::initializer_list<std::pair<QString, QString>> listas)
{
    QString condicoes;
    for (const auto &[coluna, lista] : listas)
        condicoes += FiltroInclusion(coluna, lista);
    return condicoes;
}

QString DoNumero(int64_t numeroBem) { return numeroBem == 0 ? QString() : " and P.NUMEROBEM = " + ValorParaSQL(numeroBem); }
QString Dinheiro(const QString &expressao, const QString &nome) { return QString("cast(%1 as numeric(18,2)) %2").arg(expressao, nome); }

/// Of a book with a value of its own, the share that the allocation CC has of the asset as it was bought.
QString DaParte(const QString &valor) { return "case when P.VALOR = 0 then 0 else " + valor + " * CC.VALOR / P.VALOR end"; }

/// Of a book of its own (for R, by condition %1), what the allocation CC is worth. A new value is that of what was there on its first day:
/// with what had been charged by then, it is what its charges are taken from. The asset's own value (%2) is that of the whole.
const QString ValorDoLivro = R"(coalesce((
select first 1 case when C.VALORSOCIETARIO = P.VALOR and %2 then CC.VALOR
    else (C.VALORSOCIETARIO + case when C.ANTES is null then 0 else coalesce((
            select sum(case when R.TIPOENCARGO in (1, 6) then R.VALOR when R.TIPOENCARGO in (2, 3, 7) then -R.VALOR end)
            from PATENCCONTACONTABIL R where R.CODIGOBEM = P.CODIGOBEM and %1 and R.DATAFINAL < C.DATAINICIAL), 0) end)
        * CC.VALOR / nullif(coalesce((select sum(R.VALOR) from PATBEMCONTACONTABIL R where R.CODIGOBEM = P.CODIGOBEM
            and R.DATAINICIAL <= C.DATAINICIAL and (R.DATAFINAL is null or R.DATAFINAL >= C.DATAINICIAL)), P.VALOR), 0) end
from (select R.CODIGOCFGBEM, R.DATAINICIAL, R.VALORSOCIETARIO,
        lag(R.VALORSOCIETARIO) over (order by R.DATAINICIAL, R.CODIGOCFGBEM) ANTES
      from PATCFGBEM R where R.CODIGOBEM = P.CODIGOBEM and %1) C
where C.ANTES is null or (C.ANTES <> C.VALORSOCIETARIO and C.DATAINICIAL <= :pDataFinal)
order by C.DATAINICIAL desc, C.CODIGOCFGBEM desc), 0))";

/// What is left of the asset is worth in each book.
QString Valores()
{
    // ValorDoLivro uses C for its own derived table and R for what it reads, hence the change of
    // prefix. The second text says when a book value equal to the purchase value gives the
    // allocation's own value: for Justo, just in the book's first configuration. Otherwise
    // allocations share the book value: a review to 2000 after charges of 60 gives 2060 for the
    // whole asset, and a third of it for an allocation of a third.
    const auto valor = [](const char *livro, const char *doBem) { return ValorDoLivro.arg(QString(livro).replace("C.", "R."), doBem); };
    // Land has no configuration, and is in the books all the same.
    return Dinheiro(QString("case when exists (select 1 from PATCFGBEM C where C.CODIGOBEM = P.CODIGOBEM and %1) "
                            "or not exists (select 1 from PATCFGBEM C where C.CODIGOBEM = P.CODIGOBEM) then CC.VALOR else 0 end")
                        .arg(Fiscal),
                    "Valor")
        + ", " + Dinheiro(valor(Societario, "1 = 1"), "ValorSocietario") + ", " + Dinheiro(valor(Justo, "C.ANTES is null"), "ValorJusto");
}

/// What it was charged in each, transfers aside. What has accumulated went with each part that was written off.
QString Encargos(const QString &periodo, bool acumulado, const QString &sufixo = {})
{
    // Kinds 1 and 6 add; kinds 2, 3 and 7 subtract, but in accumulated sums alone. Other kinds
    // yield null, which sum skips, so a book without matching charges shows null and not 0.
    // Charges of 100 and 10 less 55 written off accumulate to 55.
    QStringList somas;
    for (const auto &[nome, livro] : {std::pair{"EncargoFiscal", Fiscal}, {"EncargoSocietario", Societario}, {"EncargoJusto", Justo}})
        somas << Dinheiro(QString("sum(case when %1 and %2 then case when C.TIPOENCARGO in (1, 6) then C.VALOR%3 end end)")
                              .arg(livro, periodo, acumulado ? " when C.TIPOENCARGO in (2, 3, 7) then -C.VALOR" : ""),
                          nome + sufixo);
    return somas.join(", ");
}
QString ColunasDosEncargos(const QString &sufixo = {})
{
    // These are the aliases that Encargos creates, so both need the same suffix.
    return QString("E.EncargoFiscal%1, E.EncargoSocietario%1, E.EncargoJusto%1").arg(sufixo);
}

/// What the company still has, and whose charges have reached its value by a month of the range.
TnListagem TotalmenteDepreciados(const char *livro, TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                 const QString &contas)
{
    // This compares addresses and not text, so a caller has to pass the Fiscal constant itself.
    // Without a review, the other books are measured against the configured value less its
    // residual, such as 60 - 10 = 50, in the allocation's share.
    const bool fiscal = livro == Fiscal;
    // After a review it is what will have been charged when all months are over.
    const QString valor = fiscal
        ? "CC.VALOR"
        : QString("case when (select count(distinct C.VALORSOCIETARIO) from PATCFGBEM C where C.CODIGOBEM = P.CODIGOBEM and %1) > 1 "
                  "then (select sum(case when C.TIPOENCARGO in (1, 6) then C.VALOR when C.TIPOENCARGO in (2, 3, 7) then -C.VALOR end) "
                  "from PATENCCONTACONTABIL C where C.CODIGOBEM = P.CODIGOBEM and %1) else %2 end")
              .arg(livro,
                   DaParte(QString("(select max(C.VALORSOCIETARIO - coalesce(C.VALORRESIDUAL, 0)) from PATCFGBEM C "
                                   "where C.CODIGOBEM = P.CODIGOBEM and %1)")
                               .arg(livro)));
    // E holds one row per asset with its net charges up to :pDataFinal. Its date comes from kinds
    // 1 and 6 alone, so a write-off in the range doesn't bring in an asset whose last charge came
    // earlier. Total and target are compared in cents. The total must also be above 0, or an asset
    // with nothing to charge could pass with 0 >= 0. :pDataFinal comes first in the text, so ate
    // goes before de.
    return ExecutarSQL(QString(R"(
select CC.CODIGOESTAB, P.CODIGOBEM, P.DESCRISAO, %1 CC.VALOR, P.DATAAQUISICAO, E.DATAFINAL, CC.CONTACTB,
    PE.CLASSIFCONTA || ' - ' || PE.DESCRCONTA DESCRCONTA
from (select C.CODIGOBEM, max(case when C.TIPOENCARGO in (1, 6) then C.DATAFINAL end) DATAFINAL,
        cast(sum(case when C.TIPOENCARGO in (1, 6) then C.VALOR else -C.VALOR end) as numeric(18,2)) TOTAL
      from PATENCCONTACONTABIL C where C.TIPOENCARGO in (1, 2, 3, 6, 7) and C.DATAFINAL <= :pDataFinal and %2 group by C.CODIGOBEM) E
    join PATBEM P on P.CODIGOBEM = E.CODIGOBEM join PATBEMCONTACONTABIL CC on CC.CODIGOBEM = P.CODIGOBEM
    join PLANOESPEC PE on PE.CODIGOEMPRESA = P.CODIGOEMPRESA and PE.CONTACTB = CC.CONTACTB
where %3 and E.DATAFINAL >= :pDataInicial and E.TOTAL > 0 and E.TOTAL >= cast(%4 as numeric(18,2)) %5 order by P.CODIGOBEM)")
                           .arg(fiscal ? "" : "PE.CLASSIFCONTA,", livro, EmVigor, valor,
                                Filtros({{"P.CODIGOEMPRESA", empresas}, {"CC.CODIGOESTAB", estabs}, {"CC.CONTACTB", contas}})),
                       {ate, de});
}

// ---- balances

/// A chart that charges are allocated in. Its columns are TIPO…, CLASSIF… and DESCR… with its name.
struct TnPlanoDeAlocacao {
    // Codigo is a column of both the chart and the charges, and joins the two. Nome is the ending
    // of the chart's column names: CONTACTB goes with CONTA, giving CLASSIFCONTA.
    const char *Tabela, *Codigo, *Nome;
};

// The callers fill this by position, so the order of the fields matters, above all of the two
// neighbouring int fields, which the compiler can't tell apart.
struct TnPedidoDeSaldos {
    TnPlanoDeAlocacao Plano;
    TDateTime Periodo;
    QString Empresas, Estabs, Codigos;
    int TipoConfiguracao, TipoDepreciacao;
    bool RelacionarConta;
};

/// By kind of charge: up to the end of the month in SALDO, of the month itself in VALOR. Charges are added up asset by asset, of which
/// each has hundreds, before anything is named.
TnListagem SomarEncargos(const TnPedidoDeSaldos &pedido)
{
    const auto &[tabela, codigo, nome] = pedido.Plano;
    QString colunas = QString("E.TIPOENCARGO, E.CODIGOESTAB, ES.APELIDOESTAB, A.TIPO%1 TIPO, A.CLASSIF%1 CLASSIF, E.%2 CODIGOALOCACAO, "
                              "A.DESCR%1 DESCRISAO, A.CLASSIF%1 || ' - ' || A.DESCR%1 DESCRISAOALOCACAO")
                          .arg(nome, codigo);
    // SQL wants each selected column that isn't summed here too, so a column added to colunas also
    // needs its source in this list.
    QString grupos = QString("E.TIPOENCARGO, E.CODIGOESTAB, ES.APELIDOESTAB, A.TIPO%1, A.CLASSIF%1, E.%2, A.DESCR%1").arg(nome, codigo);
    // As inner joins these also drop what the left join below leaves empty, and charges whose code
    // or establishment has no row in its table.
    QString tabelas = QString("join %1 A on A.CODIGOEMPRESA = P.CODIGOEMPRESA and A.%2 = E.%2 "
                              "join ESTAB ES on ES.CODIGOEMPRESA = P.CODIGOEMPRESA and ES.CODIGOESTAB = E.CODIGOESTAB")
                          .arg(tabela, codigo);
    QString somados = "E.CODIGOBEM, E.TIPOENCARGO, E.CODIGOESTAB, E." + QString(codigo);
    // The account becomes part of the key, which means extending all four texts together.
    if (pedido.RelacionarConta) {
        colunas += ", E.CONTACTB, CO.CLASSIFCONTA || ' - ' || CO.DESCRCONTA DESCRISAOCONTA";
        grupos += ", E.CONTACTB, CO.CLASSIFCONTA, CO.DESCRCONTA";
        tabelas += " join PLANOESPEC CO on CO.CODIGOEMPRESA = E.CODIGOEMPRESA and CO.CONTACTB = E.CONTACTB";
        somados += ", E.CODIGOEMPRESA, E.CONTACTB";
    }
    // There is no lower date, because SALDO takes in everything since the beginning; VALOR is
    // narrowed to the month inside its sum. The filters on charges act before the grouping.
    const QString condicao = QString("E.DATAINICIAL <= :pAte and E.%1 is not null and E.TIPODEPRECIACAO %2 1 and E.TIPOCONFIGURACAO = %3")
                                 .arg(codigo, pedido.TipoDepreciacao == 0 ? "=" : "<>")
                                 .arg(pedido.TipoConfiguracao)
        + Filtros({{"E.CODIGOESTAB", pedido.Estabs}, {QString("E.") + codigo, pedido.Codigos}});
    // Kind 6, the opening balance, counts in SALDO but not as a movement of the month. :pDe is met
    // before :pAte, which sets the order of the two values. Rows are still unsigned and one per
    // kind.
    return ExecutarSQL(QString(R"(
select %1, %2, %3
from PATBEM P
    left join (select %4, sum(E.VALOR) SALDO, sum(case when E.DATAINICIAL >= :pDe and E.TIPOENCARGO <> 6 then E.VALOR end) VALOR
               from PATENCCONTACONTABIL E where %5 group by %4) E on E.CODIGOBEM = P.CODIGOBEM
    %6
where 1 = 1 %7 group by %8 order by 1)")
                           .arg(colunas, Dinheiro("sum(E.SALDO)", "SALDO"), Dinheiro("sum(E.VALOR)", "VALOR"), somados, condicao, tabelas,
                                FiltroInclusion("P.CODIGOEMPRESA", pedido.Empresas), grupos),
                       {StartOfTheMonth(pedido.Periodo), EndOfTheMonth(pedido.Periodo).Data()});
}

TnListagem Saldos(const TnPedidoDeSaldos &pedido)
{
    const TnListagem somas = SomarEncargos(pedido);
    auto saldos = std::make_unique<TnClientDataSet>();
    saldos->nLogChanges = false;
    CopiarColunasCDS(*somas, *saldos);
    saldos->SetIndexFieldNames(pedido.RelacionarConta ? "CODIGOESTAB;CODIGOALOCACAO;CONTACTB" : "CODIGOESTAB;CODIGOALOCACAO");
    const QStringList colunasDaChave = saldos->IndexFieldNames().split(';');
    for (const TnClientDataSet &s = *somas; !s.Eof(); somas->Next()) {
        VariantList chave;
        for (const QString &coluna : colunasDaChave)
            chave.push_back(s[coluna].AsVariant());
        // On success FindKey leaves saldos on the row found, which is the one that TnEdicao::Atual
        // then edits.
        const bool existe = saldos->FindKey(chave);
        TnEdicao edicao(*saldos, existe ? TnEdicao::Atual : TnEdicao::Nova);
        // A new key takes its texts from the first row met, but both amounts start at 0, or a kind
        // that has to be subtracted would go in with the wrong sign.
        if (!existe) {
            SincronizeDataSetValues(s, *saldos);
            (*saldos)["SALDO"] = (*saldos)["VALOR"] = 0;
        }
        const int64_t tipo = s["TIPOENCARGO"].AsInteger();
        // Period charges, incoming transfers and opening balances add, all other kinds subtract.
        // With 100 + 1000 + 50 against 1 + 2 + 4 + 8.5, SALDO is 1134.5; VALOR, which lacks the
        // opening 1000, is 134.5. A null VALOR counts as 0.
        const int sinal = tipo == ntePeriodo || tipo == nteTransfEntrada || tipo == nteSaldoInicial ? 1 : -1;
        for (const char *campo : {"SALDO", "VALOR"})
            (*saldos)[campo] = (*saldos)[campo].AsFloat() + sinal * s[campo].AsFloat();
        edicao.Post();
    }
    saldos->First();
    return saldos;
}

TnListagem Comparar(const char *descricao, const char *periodo, bool acumulado, const QString &filtros, const VariantList &datas)
{
    // Valores stands before the charges and already names :pDataFinal, so datas has to begin with
    // the final date, whatever periodo mentions first. An asset with several allocations shows its
    // whole charges on each.
    return ExecutarSQL(
        QString("select P.CODIGOBEM, CC.CODIGOESTAB, P.DESCRISAO %1, P.NUMEROBEM, P.ADICAO, P.DATAAQUISICAO, %2, CC.CONTACTB, %3")
                .arg(descricao, Valores(), ColunasDosEncargos())
            + DosAtivos.arg(Encargos(periodo, acumulado)) + filtros + PorBem,
        datas);
}

}

namespace nPatServicos::TnPatServicos {

TnListagem ListaBensAtivosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                  const QString &centros, const QString &locais, int64_t numeroBem)
{
    // The configurations that a split makes name no company.
    const QString fiscais = QString("from PATCFGBEM C where C.CODIGOBEM = P.CODIGOBEM and %1 "
                                    "and coalesce(C.CODIGOEMPRESA, P.CODIGOEMPRESA) = P.CODIGOEMPRESA")
                                .arg(Fiscal);
    // The rate is that of the fiscal configuration with the latest start, without regard to
    // periodo. The outer max makes one value of several that start on the same day.
    const QString taxa = QString("(select max(C.PERCENTUALENCARGO) %1 and C.DATAINICIAL = (select max(C.DATAINICIAL) %1))").arg(fiscais);
    // The month's columns, ending in Mes, run from its first day to periodo, so a day in mid-month
    // leaves out charges that end later.
    return ExecutarSQL(
        QString(
            "select P.CODIGOBEM, CC.CODIGOESTAB, P.DESCRISAO, P.NUMEROBEM, P.ADICAO, P.DATAAQUISICAO, CC.QUANTIDADE, %1, P.NUMEROCHAPEIRA, "
            "CC.CONTACTB, CC.CODIGOCENTROCUSTO, CC.CODIGOLOCALFISICO, P.SITUACAO, %2 PERCENTUALENCARGO, %3, %4")
                .arg(Valores(), taxa, ColunasDosEncargos(), ColunasDosEncargos("Mes"))
            + DosAtivos.arg(Encargos("C.DATAFINAL <= :pDataFinal", true) + ", "
                            + Encargos("C.DATAFINAL between :pDataInicial and :pDataFinal", false, "Mes"))
            + Filtros({{"P.CODIGOEMPRESA", empresas},
                       {"CC.CODIGOESTAB", estabs},
                       {"CC.CONTACTB", contas},
                       {"CC.CODIGOCENTROCUSTO", centros},
                       {"CC.CODIGOLOCALFISICO", locais}})
            + DoNumero(numeroBem) + PorBem,
        {periodo, StartOfTheMonth(periodo)});
}

TnListagem ListaDocumentoFisBensAtivosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                              const QString &centros, const QString &locais, int64_t numeroBem)
{
    // The exists keeps an asset with several matching allocations from repeating its invoices.
    return ExecutarSQL(QString(R"(
select P.CODIGOBEM, DOC.NUMERONF, PES.NOMEPESSOA
from PATBEM P join PATBEMDOCUMENTOFISCAL PD on PD.CODIGOBEM = P.CODIGOBEM and PD.TIPODOCUMENTO = 0
    join LCTODOCUMENTOFISCAL DOC on DOC.CODIGODOCUMENTOFISCAL = PD.CODIGODOCUMENTOFISCAL join PESSOA PES on PES.CODIGOPESSOA = DOC.CODIGOPESSOA
where exists (select 1 from PATBEMCONTACONTABIL CC where CC.CODIGOBEM = P.CODIGOBEM and %1 %2) %3
order by P.CODIGOBEM, DOC.NUMERONF, PES.NOMEPESSOA)")
                           .arg(EmVigor,
                                Filtros({{"CC.CODIGOESTAB", estabs},
                                         {"CC.CONTACTB", contas},
                                         {"CC.CODIGOCENTROCUSTO", centros},
                                         {"CC.CODIGOLOCALFISICO", locais}}),
                                FiltroInclusion("P.CODIGOEMPRESA", empresas) + DoNumero(numeroBem)),
                       {periodo});
}

TnListagem ListaBensTotalmenteDepreciadosFiscal(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                                const QString &contas)
{
    return TotalmenteDepreciados(Fiscal, de, ate, empresas, estabs, contas);
}

TnListagem ListaBensTotalmenteDepreciadosSocietario(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                                    const QString &contas)
{
    return TotalmenteDepreciados(Societario, de, ate, empresas, estabs, contas);
}

TnListagem ListaBensTotalmenteDepreciadosJusto(TDateTime de, TDateTime ate, const QString &empresas, const QString &estabs,
                                               const QString &contas)
{
    return TotalmenteDepreciados(Justo, de, ate, empresas, estabs, contas);
}

TnListagem ListaEncargosContabeisPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &contas,
                                         int tipoConfiguracao, int tipoDepreciacao)
{
    return Saldos({{"PLANOESPEC", "CONTACTB", "CONTA"}, periodo, empresas, estabs, contas, tipoConfiguracao, tipoDepreciacao, false});
}

TnListagem ListaEncargosCentrosPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &centros,
                                       int tipoConfiguracao, int tipoDepreciacao, bool relacionarConta)
{
    return Saldos({{"CENTROCUSTO", "CODIGOCENTROCUSTO", "CENTROCUSTO"},
                   periodo,
                   empresas,
                   estabs,
                   centros,
                   tipoConfiguracao,
                   tipoDepreciacao,
                   relacionarConta});
}

TnListagem ListaEncargosLocaisPeriodo(TDateTime periodo, const QString &empresas, const QString &estabs, const QString &locais,
                                      int tipoConfiguracao, int tipoDepreciacao, bool relacionarConta)
{
    return Saldos({{"LOCALFISICO", "CODIGOLOCALFISICO", "LOCALFISICO"},
                   periodo,
                   empresas,
                   estabs,
                   locais,
                   tipoConfiguracao,
                   tipoDepreciacao,
                   relacionarConta});
}

}

namespace nPatServicosEncargo::TnPatServicosEncargo {

TnListagem ListarEncargosComparativos(const QString &empresas, const QString &estabs, const QString &contas, TDateTime dataFinal,
                                      int64_t numeroBem)
{
    // The month's last day decides both which allocations are in force and which charges count, so
    // 10 April reads as 30 April.
    return Comparar("DESCRISAO", "C.DATAFINAL <= :pDataFinal", true,
                    Filtros({{"P.CODIGOEMPRESA", empresas}, {"CC.CODIGOESTAB", estabs}, {"CC.CONTACTB", contas}}) + DoNumero(numeroBem),
                    {EndOfTheMonth(dataFinal).Data()});
}

TnListagem ListarEncargoComparativoDepreciacao(const QString &empresas, const QString &estabs, const QString &contas, TDateTime dataInicial,
                                               TDateTime dataFinal, const QString &numerosBem)
{
    // A charge has to begin and end within the range to count, and write-offs aren't subtracted.
    // Data() drops a time of day, so a start at noon still takes in that day's charges.
    return Comparar(
        "DESCRICAO", "C.DATAINICIAL >= :pDataInicial and C.DATAFINAL <= :pDataFinal", false,
        Filtros({{"P.CODIGOEMPRESA", empresas}, {"CC.CODIGOESTAB", estabs}, {"CC.CONTACTB", contas}, {"P.NUMEROBEM", numerosBem}}),
        {EndOfTheMonth(dataFinal).Data(), dataInicial.Data()});
}

}
