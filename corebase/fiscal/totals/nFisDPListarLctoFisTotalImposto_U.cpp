// The tax lines of the totals engine, one side of one establishment at a time. Every statement begins with the document's key.
#include "nFisDMControleRegra_U.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisDPListarLctoFisTotal_U.h"
#include "nFisSQLRegimeCaixa.h"
#include "nFisSfuncoesDivisao_U.h"
#include "nFisSfuncoesFiltros_U.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>
#include <numeric>

namespace nFisDPListarLctoFisTotal_U {

using namespace nFisSQLRegimeCaixa;
using nFisDMDigitacaoCFOP_U::ControleCFOP;

namespace {

// Reads the tax lines of one side of an establishment, "A" for entries and "B" for exits, and
// turns them into rows of cdsImposto. Each loader runs its statement, walks the result, opens a
// row with NovaLinha, fills it and posts it. The detail by CFOP goes apart into FLstImpostoDet
// through AdicionarImpostoDet, and PIS and COFINS go to cdsPISCOFINS. The totals are taken from
// these three stores, so loading must come first. The loaders read the document key as the first
// column, and those that join rows of one document also rely on the order of the statement.
struct TMapLinha : TnMapa {
    N_CAMPO(CODIGOCFOP);
    N_CAMPO(TIPOIMPOSTO);
    N_CAMPO(ALIQIMPOSTO);
    N_CAMPO(VALORCONTABILIMPOSTO);
    N_CAMPO(BASECALCULOIMPOSTO);
    N_CAMPO(VALORIMPOSTO);
    N_CAMPO(ISENTASIMPOSTO);
    N_CAMPO(OUTRASIMPOSTO);
    N_CAMPO(VALOREXVALORADICIONAL);
    N_CAMPO(REGRABASEEXVALORADICIONAL);

    /// The value of goods: a line of ISS alone has none.
    double Mercadorias() const
    {
        return TIPOIMPOSTO.AsInteger() == tiICMS || TIPOIMPOSTO.AsInteger() == tiComum ? VALORCONTABILIMPOSTO.AsFloat() : 0;
    }
};

// The amounts that SQLLinhasPagas reduces to the part paid. Both halves of the union list the key,
// then Fixas, then these, so the lists serve both and keep the columns aligned.
const QStringList Proporcionais = {"VALORCONTABILIMPOSTO", "BASECALCULOIMPOSTO", "VALORIMPOSTO", "ISENTASIMPOSTO", "OUTRASIMPOSTO"};
const QStringList Fixas = {"CODIGOCFOP", "TIPOIMPOSTO", "ALIQIMPOSTO", "VALOREXVALORADICIONAL"};
// Needs an alias C that has the company, the establishment and the CFOP, which is why the inner
// select of GetSQLCarregarIPISP carries them. As an inner join it drops lines whose CFOP is not
// registered for the establishment.
const char *const JuntarCFOP =
    " join CFOP N on N.CODIGOEMPRESA = C.CODIGOEMPRESA and N.CODIGOESTAB = C.CODIGOESTAB and N.CODIGOCFOP = C.CODIGOCFOP";

// With "ENT", "C" and "L" it gives " on C.CODIGOEMPRESA = L.CODIGOEMPRESA and C.CHAVELCTOFISENT =
// L.CHAVELCTOFISENT". The side is part of the column name, so both tables must belong to the same
// side.
QString MesmoDocumento(const QString &lado, const char *um, const char *outro)
{
    return QString(" on %2.CODIGOEMPRESA = %3.CODIGOEMPRESA and %2.CHAVELCTOFIS%1 = %3.CHAVELCTOFIS%1").arg(lado, um, outro);
}

// Takes the lines of ICMS and those of ICMS and ISS together, so a line of ISS alone does not
// reach IPI or Funrural.
QString JuntarLinhasDoICMS(const QString &lado)
{
    return " join LCTOFIS" + lado + "CFOP C" + MesmoDocumento(lado, "C", "L") + " and C.TIPOIMPOSTO in (1, 3)";
}

// A left join, so that a line without detail is still read. It matches the tax and the rate too,
// so whatever stands as C must offer both.
QString JuntarDetalhe(const QString &lado)
{
    return " left join LCTOFIS" + lado + "CFOPDET LCD" + MesmoDocumento(lado, "LCD", "C")
        + " and LCD.CODIGOCFOP = C.CODIGOCFOP and LCD.TIPOIMPOSTO = C.TIPOIMPOSTO and LCD.ALIQIMPOSTO = C.ALIQIMPOSTO";
}

/// Each detail column through a model, behind a comma.
QString Detalhes(const char *modelo, size_t primeira = 0)
{
    QString colunas;
    for (size_t i = primeira; i < ColunasDetalhe.size(); ++i)
        colunas += ", " + QString(modelo).arg(ColunasDetalhe[i]);
    return colunas;
}

/// Exits take no credit.
QString DetalhesDe(const QString &lado)
{
    // Exits get a zero under the same name, so LerDetalhes can read either side alike. Detalhes
    // starts at 1 because the first column is written here, and IMPAPROVCRED must therefore stay
    // first in ColunasDetalhe.
    return (lado == "ENT" ? ", LCD.IMPAPROVCRED" : ", cast(0 as numeric(18,2)) IMPAPROVCRED") + Detalhes("LCD.%1", 1);
}

auto LerDetalhes(const TnClientDataSet &linha)
{
    decltype(TnDadosImpostoDet::Valores) valores;
    std::ranges::transform(ColunasDetalhe, valores.begin(), [&](const char *coluna) { return linha[coluna].AsFloat(); });
    return valores;
}

}

// Builds everything after the select list for a child table C. The text ends inside the where
// clause, so a caller may add conditions with "and", a grouping or an order, but its joins must
// come in through juncoes.
QString TnFisDPListarLctoFisTotal::DasFilhas(const QString &origem, const char *filha, bool comDocumento, const QString &juncoes) const
{
    const QString lado = Lado(origem), de = " from LCTOFIS" + lado + filha + " C";
    // With TipoPeriodo 1 the child is filtered by itself and the document is not joined. A caller
    // that uses alias L or needs the payment filter must therefore ask for comDocumento.
    if (!comDocumento && TipoPeriodo == 1)
        return de + juncoes + Periodo("C");
    return de + " join LCTOFIS" + lado + " L" + MesmoDocumento(lado, "L", "C") + juncoes + Periodo(TipoPeriodo == 1 ? "C" : "L")
        + FiltroPagto("L");
}

// Leaves the new row open: the caller fills in the amounts and must post it. What it does not fill
// stays null, and Totalizar looks for no detail where the rate is null.
void TnFisDPListarLctoFisTotal::NovaLinha(const QString &origem, int tipo, int64_t chave, int64_t cfop)
{
    cdsImposto.Append();
    imposto.Origem = origem;
    imposto.TipoImposto = tipo;
    imposto.ChaveLctoFis = chave;
    imposto.CodigoCFOP = cfop;
}

void TnFisDPListarLctoFisTotal::AdicionarImpostoDet(const TnDadosImpostoDet &detalhe)
{
    // Keeps empty detail out of the list. CarregarIPI passes zeros when TotalizaDetalheCFOP is
    // off, and an entry for them could lead to columns that cdsTotal does not have.
    if (std::reduce(detalhe.Valores.begin(), detalhe.Valores.end()) == 0)
        return;
    // Lines with the same origin, tax, document, CFOP and rate share one entry. A line of type 1
    // and one of type 3 can meet here, as both are read for ICMS; values of 100 and 50 then become
    // 150.
    const auto [guardado, novo] =
        FLstImpostoDet.try_emplace({detalhe.Origem, detalhe.Imposto, detalhe.ChaveLcto, detalhe.CFOP, detalhe.Aliquota}, detalhe);
    if (auto &valores = guardado->second.Valores; !novo)
        std::ranges::transform(valores, detalhe.Valores, valores.begin(), std::plus());
}

bool TnFisDPListarLctoFisTotal::DeveZerarValorConformeCfop(const QString &cfop, const QString &origem) const
{
    // Just the first four digits count, so a longer code such as 510301 is treated as 5103. The
    // flag, the exit side and an establishment in RS are all required.
    return ambulanteRS && origem == "B" && InIntArray(QStringView(cfop).left(4).toInt(), {5103, 5104, 6103, 6104})
        && cdsFilial["SIGLAESTADO"].AsString() == "RS";
}

// ---- ICMS and ISS

QString TnFisDPListarLctoFisTotal::SQLLinhas(const QString &origem, int tipo) const
{
    const QString lado = Lado(origem);
    // The test on the model reads the document, so this flag also makes DasFilhas join L further
    // down.
    const bool semCupom = tipo == tiICMS && SimplesNacional;
    QString sql = "select C.CHAVELCTOFIS" + lado + ", C." + (Fixas + Proporcionais).join(", C."), juncoes;
    // Must be done while the text holds just the basic columns, since replace changes every match.
    // The alias keeps the name by which TMapLinha reads the column.
    if (semCupom)
        sql.replace("C.VALORIMPOSTO", "case when L.CDMODELO = '2D' then 0 else C.VALORIMPOSTO end VALORIMPOSTO");
    // The rule belongs to the CFOP and not to the line, hence the extra join. Without a rule
    // column CarregarLinhas could not choose between formula and stored value.
    if (ComRegra(tipo)) {
        sql += ", N.REGRABASEEXVALORADICIONAL";
        juncoes += JuntarCFOP;
    }
    if (TotalizaDetalheCFOP) {
        sql += DetalhesDe(lado);
        juncoes += JuntarDetalhe(lado);
    }
    return sql + DasFilhas(origem, "CFOP", semCupom || !IndPagto.isEmpty(), juncoes) + QString(" and C.TIPOIMPOSTO in (%1, 3)").arg(tipo)
        + (FFiltroAliquota ? " and " + ValorParaSQL("C.ALIQIMPOSTO", "=", *FFiltroAliquota) : QString())
        + FiltroInclusion("C.CODIGOCFOP", FFiltroCFOP);
}

// Gives the same columns as SQLLinhas, but for documents paid within the period, with each amount
// cut to the share paid. If 250 of a document of 1000 was paid, a base of 800 counts as 200.
QString TnFisDPListarLctoFisTotal::SQLLinhasPagas(const QString &origem, int tipo) const
{
    const QString lado = Lado(origem), fixas = "C.CHAVELCTOFIS" + lado + ", C." + Fixas.join(", C.");
    QString sql = "select " + fixas;
    const bool semCupom = tipo == tiICMS && SimplesNacional; // as by its date
    // Exits add up the gross value from ValorBruto, entries the value of the instalment. The sum
    // covers the payments that the period lets through.
    const QString pago = "sum(" + (lado == "SAI" ? ValorBruto("L") : "P.VALORPARCELA") + ")";
    for (const QString &coluna : Proporcionais) {
        const QString parte = EmCentavos(Proporcao("C." + coluna, pago, "L.VALORCONTABIL"));
        sql += ", " + (semCupom && coluna == "VALORIMPOSTO" ? "case when L.CDMODELO = '2D' then 0 else " + parte + " end" : parte) + " "
            + coluna;
    }
    // Fills the place of the rule so that the halves of the union match. CarregarLinhas finds it
    // empty and uses VALOREXVALORADICIONAL as stored.
    if (ComRegra(tipo))
        sql += ", cast(null as varchar(100)) REGRABASEEXVALORADICIONAL";
    // Typed nulls stand in for the detail, again to match the columns of the other half; no detail
    // is read for paid lines.
    if (TotalizaDetalheCFOP)
        sql += Detalhes("cast(null as numeric(18,2)) %1");
    // The period is tested against the payment date. Documents with a value of zero are left out
    // because the share divides by that value. The grouping must name each column used outside the
    // sum, including L.VALORCONTABIL and L.CDMODELO.
    return sql + " from LCTOFIS" + lado + "CFOP C join LCTOFIS" + lado + " L" + MesmoDocumento(lado, "L", "C") + JuntarPagamentos(lado, "L")
        + " where" + nFisSfuncoes_U::MontarFiltroSQLEmpDataLctoFis("C", CodigoEmpresa, CodigoEstab, DataInicial, DataFinal, "PG.DATAPGTO")
        + SoPrimeiroPagamento(lado) + FiltroOutroPagto("L") + QString(" and L.VALORCONTABIL <> 0 and C.TIPOIMPOSTO in (%1, 3)").arg(tipo)
        + FiltroInclusion("C.CODIGOCFOP", FFiltroCFOP) + " group by " + fixas + ", C." + Proporcionais.join(", C.")
        + ", L.VALORCONTABIL, L.CDMODELO";
}

/// No document is in both halves.
QString TnFisDPListarLctoFisTotal::SQLLinhasDoRegime(const QString &origem, int tipo) const
{
    // The halves must have the same columns in the same order and of matching types, so a column
    // added to one must be added to the other. The names come from the first.
    return SQLLinhas(origem, tipo) + (DeveCalcularRegimeCaixa ? " union all " + SQLLinhasPagas(origem, tipo) : QString());
}

// Turns the lines of one tax into rows of cdsImposto. A line of type 3 comes in both for ICMS and
// for ISS, and is stored under the tax asked for in tipo.
void TnFisDPListarLctoFisTotal::CarregarLinhas(const QString &sql, const QString &origem, int tipo)
{
    const auto lidas = ExecutarSQL(sql);
    const TMapLinha &linha = lidas->PegarMapper<TMapLinha>();
    const auto excluidoDoAdicionado = [&](int64_t chave) {
        const QString regra = linha.REGRABASEEXVALORADICIONAL.AsString().trimmed();
        // Without a rule the stored value is used, and the shared rule control is not touched.
        if (regra.isEmpty())
            return linha.VALOREXVALORADICIONAL.AsFloat();
        auto &controle = nFisDMControleRegra_U::ControleRegra();
        const int64_t cfop = linha.CODIGOCFOP.AsInteger();
        const double aliquota = linha.ALIQIMPOSTO.AsFloat();
        origem == "A" ? controle.CarregarLctoBDEntradaCompleto(CodigoEmpresa, chave, 0, cfop, aliquota)
                      : controle.CarregarLctoBDSaidaCompleto(CodigoEmpresa, chave, 0, cfop, aliquota);
        // Runs on every way out, even if the formula throws, so the next user of the shared
        // control does not see this line's values. It is declared before edicao, which is
        // therefore closed first.
        const auto fim = qScopeGuard([&] { controle.AtualizarLcto(CodigoEmpresa, origem, chave); }); // it holds this line's share
        // The CFOP may have a line for each rate.
        const bool servico = tipo != tiICMS || linha.TIPOIMPOSTO.AsInteger() == tiComum;
        const double contabil = linha.VALORCONTABILIMPOSTO.AsFloat();
        TnEdicao edicao(controle.cdsLcto);
        controle.cdsLcto["vlrContabil"] = contabil;
        // The suffix follows the tax whose amounts the line holds: "bs%1" becomes bsICMS for a
        // line of ICMS alone and bsISS for one of ISS or of both taxes.
        for (const auto &[variavel, valor] : {std::pair{"vlrCont%1", contabil},
                                              {"bs%1", linha.BASECALCULOIMPOSTO.AsFloat()},
                                              {"vlr%1", linha.VALORIMPOSTO.AsFloat()},
                                              {"ise%1", linha.ISENTASIMPOSTO.AsFloat()},
                                              {"out%1", linha.OUTRASIMPOSTO.AsFloat()}})
            controle.cdsLcto[QString(variavel).arg(servico ? "ISS" : "ICMS")] = valor;
        edicao.Post();
        return controle.ExecutarFormula(regra);
    };
    ParaCada(*lidas, DoLado(tipo == tiICMS ? "ICMS" : "ISS", origem), [&] {
        const int64_t chave = lidas->Fields(0).AsInteger(), cfop = linha.CODIGOCFOP.AsInteger();
        // Tested before the formula and before a row is opened, so a refused line leaves no trace.
        if (!FinalidadeAceita(CodigoEstab, cfop))
            return;
        const bool zerar = tipo == tiICMS && ambulanteRS && DeveZerarValorConformeCfop(QString::number(cfop), origem);
        // Wraps base, rate and tax, which become zero under DeveZerarValorConformeCfop. Isentas,
        // Outras and the value of the line stay as read.
        const auto tributado = [zerar](const TnCampoMapa &coluna) { return zerar ? 0 : coluna.AsFloat(); };
        // Worked out before NovaLinha, so an error in the formula does not leave a half-filled row
        // open in cdsImposto.
        const double excluido = excluidoDoAdicionado(chave);
        NovaLinha(origem, tipo, chave, cfop);
        imposto.ValorContabil = linha.VALORCONTABILIMPOSTO.AsFloat();
        // A line of both taxes stands under each of them, but is excluded once.
        const bool jaExcluido = tipo == tiISS && ListarICMS && linha.TIPOIMPOSTO.AsInteger() == tiComum;
        // With 30 to exclude, the row under ICMS gets 30 and the one under ISS gets 0. If ICMS is
        // not listed, the ISS row is the only one and takes the 30.
        imposto.ValorExValorAdicional = jaExcluido ? 0 : excluido;
        // A line of 100 for both taxes, with 5 of ISS, gives an ICMS row with 100 in Outras and no
        // base, and an ISS row with the base and the 5.
        if (tipo == tiICMS && linha.TIPOIMPOSTO.AsInteger() == tiComum) { // its amounts are those of the ISS
            imposto.OutrasImposto = linha.VALORCONTABILIMPOSTO.AsFloat();
        } else {
            imposto.BaseImposto = tributado(linha.BASECALCULOIMPOSTO);
            imposto.AliqImposto = tributado(linha.ALIQIMPOSTO);
            imposto.ValorImposto = tributado(linha.VALORIMPOSTO);
            imposto.IsentasImposto = linha.ISENTASIMPOSTO.AsFloat();
            imposto.OutrasImposto = linha.OUTRASIMPOSTO.AsFloat();
        }
        cdsImposto.Post();
        // The rate in the key goes through the same zeroing as the rate in the row; otherwise
        // Totalizar would not find the detail of a zeroed line.
        if (TotalizaDetalheCFOP)
            AdicionarImpostoDet({origem, tipo, chave, cfop, tributado(linha.ALIQIMPOSTO), LerDetalhes(*lidas)});
    });
}

// ---- IPI

QString TnFisDPListarLctoFisTotal::GetSQLCarregarIPI(const QString &origem) const
{
    const QString lado = Lado(origem);
    // The IPI amounts are those of the document and so repeat on each of its CFOP lines, while the
    // value is that of the line. CarregarIPI needs the rows of a document side by side and sorted
    // by CFOP.
    return "select L.CHAVELCTOFIS" + lado
        + ", C.CODIGOCFOP, C.VALORCONTABILIMPOSTO, L.CODIGOTIPODCTOSINTEGRA, N.APURAIPI, L.BASECALCULOIPI, L.VALORIPI, L.ISENTASIPI, "
          "L.OUTRASIPI"
        + (TotalizaDetalheCFOP ? DetalhesDe(lado) : QString()) + " from LCTOFIS" + lado + " L" + JuntarLinhasDoICMS(lado) + JuntarCFOP
        + (TotalizaDetalheCFOP ? JuntarDetalhe(lado) : QString()) + Periodo("L") + FiltroPagto("L") + " order by 1, 2";
}

// Takes the IPI from the products of each CFOP and rate, not from the document. The columns have
// the same names as in GetSQLCarregarIPI, so CarregarIPI can read either statement.
QString TnFisDPListarLctoFisTotal::GetSQLCarregarIPISP(const QString &origem) const
{
    const QString lado = Lado(origem), chave = "C.CHAVELCTOFIS" + lado;
    const QString grupo = "C.CODIGOEMPRESA, C.CODIGOESTAB, " + chave + ", C.CODIGOCFOP, C.ALIQIMPOSTO, L.CODIGOTIPODCTOSINTEGRA";
    // Lines of types 1 and 3 with the same CFOP and rate are joined into one first; otherwise each
    // would meet the same products and their IPI would be summed twice. The lower type is kept for
    // the join with the detail.
    const QString porAliquota = "select " + grupo
        + ", min(C.TIPOIMPOSTO) TIPOIMPOSTO, sum(C.VALORCONTABILIMPOSTO) VALORCONTABILIMPOSTO from LCTOFIS" + lado + " L"
        + JuntarLinhasDoICMS(lado) + Periodo("L") + FiltroPagto("L") + " group by " + grupo;
    const QString colunas = chave + ", C.CODIGOCFOP, C.VALORCONTABILIMPOSTO, C.CODIGOTIPODCTOSINTEGRA, N.APURAIPI";
    // The detail columns must be in the grouping as well. For exits the first of them is a
    // constant, so the grouping starts at the second.
    return "select " + colunas
        + ", sum(LP.BASECALCULOIPI) BASECALCULOIPI, sum(LP.VALORIPI) VALORIPI, sum(LP.ISENTASIPI) ISENTASIPI, sum(LP.OUTRASIPI) OUTRASIPI"
        + (TotalizaDetalheCFOP ? DetalhesDe(lado) : QString()) + " from (" + porAliquota + ") C join LCTOFIS" + lado + "PRODUTO LP"
        + MesmoDocumento(lado, "LP", "C")
        + " and LP.CODIGOCFOP = C.CODIGOCFOP and (LP.ALIQICMS = C.ALIQIMPOSTO "
          "or (C.ALIQIMPOSTO = 0 and C.CODIGOCFOP in (1551, 2551)))" // the line of a fixed asset has no rate
        + JuntarCFOP + (TotalizaDetalheCFOP ? JuntarDetalhe(lado) : QString()) + " group by " + colunas + ", C.ALIQIMPOSTO"
        + (TotalizaDetalheCFOP ? Detalhes("LCD.%1", lado == "ENT" ? 0 : 1) : QString()) + " order by 1, 2";
}

/// A document's IPI goes to the last of its CFOPs that has the tax, with the value of all of them. Where a document is split by
/// CFOP, each line repeats the whole IPI.
void TnFisDPListarLctoFisTotal::CarregarIPI(const QString &origem)
{
    const auto lidas = ExecutarSQL(GetSqlIPI(origem));
    TnClientDataSet &linha = *lidas;
    const TField &documento = linha.Fields(0), &natureza = linha["CODIGOCFOP"], &contabil = linha["VALORCONTABILIMPOSTO"];
    const TField &apura = linha["APURAIPI"], &sintegra = linha["CODIGOTIPODCTOSINTEGRA"];
    const TField *valores[] = {&linha["BASECALCULOIPI"], &linha["VALORIPI"], &linha["ISENTASIPI"], &linha["OUTRASIPI"]};
    const bool detalhar = Param("pDetalharIPI").AsString() == "1";
    constexpr int CupomFiscal = 60;
    // The document, or the part of it, being gathered. CFOP 0 means that no line with the tax has
    // been met yet.
    struct TnGrupo {
        int64_t CFOP = 0;
        double Contabil = 0, Base = 0, Valor = 0, Isentas = 0, Outras = 0;
        decltype(TnDadosImpostoDet::Valores) Detalhes{};
    } grupo;

    Percorrer(linha, DoLado("IPI", origem), [&] {
        const int64_t chave = documento.AsInteger(), cfop = natureza.AsInteger();
        if (EhTotalIPISP || apura.AsString() == "1") {
            // Only the value adds up; the IPI is replaced, since the lines repeat it. CFOPs 5101
            // with 600 and 5102 with 400 and an IPI of 50 become one row: 5102, value 1000, IPI
            // 50.
            grupo = {cfop,
                     grupo.Contabil + contabil.AsFloat(),
                     valores[0]->AsFloat(),
                     valores[1]->AsFloat(),
                     valores[2]->AsFloat(),
                     valores[3]->AsFloat()};
            if (TotalizaDetalheCFOP)
                grupo.Detalhes = LerDetalhes(linha);
        }
        // Must be worked out before Next, as it depends on the line being left.
        const bool separado = detalhar || (origem == "B" && sintegra.AsInteger() == CupomFiscal);
        // The callback moves on by itself, so that it can compare the next line with this one.
        // Past the last line, Eof closes the group.
        linha.Next();
        // Goes on gathering while the document is the same, unless it is split and the CFOP
        // changes. With ApurarIPIDetProd each line closes its own group.
        if (!linha.Eof() && documento.AsInteger() == chave && !(separado && natureza.AsInteger() != cfop) && !ApurarIPIDetProd)
            return true;
        if (grupo.CFOP != 0 && NoFiltroCFOP(grupo.CFOP)) {
            NovaLinha(origem, tiIPI, chave, grupo.CFOP);
            imposto.CodigoEstab = CodigoEstab;
            imposto.ValorContabil = grupo.Contabil;
            imposto.BaseImposto = grupo.Base;
            imposto.ValorImposto = grupo.Valor;
            imposto.IsentasImposto = grupo.Isentas;
            imposto.OutrasImposto = separado ? grupo.Contabil : grupo.Outras;
            cdsImposto.Post();
            AdicionarImpostoDet({origem, tiIPI, chave, grupo.CFOP, -1, grupo.Detalhes});
        }
        // Done even when no row was written, or a group kept out by the filter would pass its
        // value on to the next document.
        grupo = {};
        return true;
    });
}

// ---- Funrural

/// An entry has it as a whole, which its CFOPs share by value; an exit has it by CFOP and rate.
QString TnFisDPListarLctoFisTotal::GetSqlFunrural(const QString &origem) const
{
    // Names the alias that holds the Funrural columns: the document for an entry, the Funrural row
    // of the CFOP and rate for an exit.
    const QString lado = Lado(origem), dono = origem == "A" ? "L" : "F";
    const QString juncao = origem == "A" ? QString()
                                         : " join LCTOFISSAIFUNRURAL F" + MesmoDocumento(lado, "F", "L")
            + " and F.CODIGOCFOP = C.CODIGOCFOP and F.ALIQIMPOSTOCFOP = C.ALIQIMPOSTO";
    // The coalesce lets a document with just a base or just a tax through, where a null would
    // otherwise make the whole sum null. The order keeps the rates of one CFOP together for
    // CarregarFunRural.
    return QString("select L.CHAVELCTOFIS%1, C.CODIGOCFOP, C.ALIQIMPOSTO, C.VALORCONTABILIMPOSTO, %2.BASECALCULOFUNRURAL, "
                   "%2.ALIQFUNRURAL, %2.VALORFUNRURAL from LCTOFIS%1 L")
               .arg(lado, dono)
        + JuntarLinhasDoICMS(lado) + juncao + Periodo("L") + FiltroPagto("L")
        + QString(" and coalesce(%1.BASECALCULOFUNRURAL, 0) + coalesce(%1.VALORFUNRURAL, 0) > 0 order by 1, 2, 3").arg(dono);
}

// Gathers the CFOPs of one document that have ApuraFunRural, then writes a row for each when the
// document ends.
void TnFisDPListarLctoFisTotal::CarregarFunRural(const QString &origem)
{
    const auto lidas = ExecutarSQL(GetSqlFunrural(origem));
    TnClientDataSet &linha = *lidas;
    struct TnNatureza {
        int64_t CFOP;
        double Contabil = 0, Base = 0, Aliquota = 0, Valor = 0;
    };
    std::vector<TnNatureza> naturezas; // of one document
    // On an entry every CFOP starts with the whole amount of the document, so the first one serves
    // as the sum to divide. A tax of 15 over CFOPs worth 600 and 400 becomes 9 and 6.
    const auto repartir = [&](double TnNatureza::*campo) {
        std::vector<double> pesos;
        for (const TnNatureza &natureza : naturezas)
            pesos.push_back(natureza.Contabil);
        const std::vector<double> partes = nFisSfuncoes_U::DividirPorPeso(naturezas.front().*campo, pesos);
        for (size_t i = 0; i < partes.size(); ++i)
            naturezas[i].*campo = partes[i];
    };
    Percorrer(linha, "FunRural", [&] {
        const int64_t chave = linha.Fields(0).AsInteger(), cfop = linha["CODIGOCFOP"].AsInteger();
        if (ControleCFOP().AsBoolean(CodigoEmpresa, CodigoEstab, cfop, "ApuraFunRural")) {
            // The lines come sorted by CFOP, so comparing with the last one gathered is enough.
            const bool nova = naturezas.empty() || naturezas.back().CFOP != cfop;
            TnNatureza &natureza = nova ? naturezas.emplace_back(cfop) : naturezas.back();
            natureza.Contabil += linha["VALORCONTABILIMPOSTO"].AsFloat();
            natureza.Aliquota = linha["ALIQFUNRURAL"].AsFloat();
            // On an entry a second rate of the same CFOP repeats the amount of the document, which
            // must not be added again. On an exit each line brings its own amount.
            if (nova || origem == "B") {
                natureza.Base += linha["BASECALCULOFUNRURAL"].AsFloat();
                natureza.Valor += linha["VALORFUNRURAL"].AsFloat();
            }
        }
        linha.Next();
        // The first test also covers a document in which no CFOP has the tax: there is nothing to
        // write, and the walk goes on.
        if (naturezas.empty() || (!linha.Eof() && linha.Fields(0).AsInteger() == chave))
            return true;
        // Shared before the filter below, so a CFOP that is filtered out still takes its part and
        // the others do not grow.
        if (origem == "A") {
            repartir(&TnNatureza::Base);
            repartir(&TnNatureza::Valor);
        }
        // The exchange empties the list for the next document while the old one is being written.
        for (const TnNatureza &natureza : std::exchange(naturezas, {})) {
            if (!NoFiltroCFOP(natureza.CFOP))
                continue;
            NovaLinha(origem, tiFunRural, chave, natureza.CFOP);
            imposto.ValorContabil = natureza.Contabil;
            imposto.BaseImposto = natureza.Base;
            imposto.AliqImposto = natureza.Aliquota;
            imposto.ValorImposto = natureza.Valor;
            cdsImposto.Post();
        }
        return true;
    });
}

// ---- complements and tax substitution, which take their value from the lines by CFOP

std::unique_ptr<TnClientDataSet> TnFisDPListarLctoFisTotal::LinhasPorCFOP(const QString &origem, bool comDocumento) const
{
    const QString chave = "CHAVELCTOFIS" + Lado(origem);
    auto linhas = ExecutarSQL("select C." + chave + ", C.TIPOIMPOSTO, C.CODIGOCFOP, C.VALORCONTABILIMPOSTO, C.ALIQIMPOSTO"
                              + DasFilhas(origem, "CFOP", comDocumento));
    // CarregarCompl searches by the document alone or by all three fields, CarregarSubTribut by
    // all three. A range is given from the left, so the document must stay first.
    linhas->SetIndexFieldNames(chave + ";CODIGOCFOP;ALIQIMPOSTO");
    return linhas;
}

/// One without a CFOP belongs to the whole document, and goes to the last CFOP that has its operation, else to the first.
void TnFisDPListarLctoFisTotal::CarregarCompl(const QString &origem)
{
    // The list of documents keeps those of another IndPagto out, but not under the cash regime once they have a payment.
    const auto lidos = ExecutarSQL("select C.CHAVELCTOFIS" + Lado(origem)
                                   + ", C.CODIGOOPERACAOFIS, C.BASECALCULOCOMPL, C.ALIQCOMPL, C.VALORCOMPL, C.CODIGOCFOP, C.ALIQIMPOSTO"
                                   + DasFilhas(origem, "COMPL", DeveCalcularRegimeCaixa));
    TnClientDataSet &complemento = *lidos;
    // Saves the second statement when there are no complements.
    if (complemento.IsEmpty())
        return;
    const auto linhas = LinhasPorCFOP(origem, false);
    const TMapLinha &linha = linhas->PegarMapper<TMapLinha>();
    ParaCada(complemento, DoLado("Complementar", origem), [&] {
        const int64_t chave = complemento.Fields(0).AsInteger(), operacao = complemento["CODIGOOPERACAOFIS"].AsInteger();
        const int64_t proprio = complemento["CODIGOCFOP"].AsInteger();
        // A complement with its own CFOP sees just the lines of that CFOP and rate; one without
        // sees the whole document.
        linhas->SetRange(proprio ? VariantList{chave, proprio, complemento["ALIQIMPOSTO"].AsFloat()} : VariantList{chave});
        int64_t escolhido = 0;
        double contabil = 0;
        for (linhas->First(); !linhas->Eof(); linhas->Next()) {
            const int64_t cfop = linha.CODIGOCFOP.AsInteger();
            ControleCFOP().CarregarCFOP(CodigoEmpresa, CodigoEstab, cfop);
            // The first CFOP is taken as a fallback and each later match replaces it. Of 5101,
            // 5102 and 5405, where 5102 alone fits the operation, 5102 is chosen; if none fits,
            // 5101 stays.
            if (escolhido == 0 || ControleCFOP().ValidarComplementar(CodigoEmpresa, CodigoEstab, cfop, operacao))
                escolhido = cfop;
            // Added for every line in the range, not just for the chosen CFOP.
            contabil += linha.Mercadorias();
        }
        // Zero means that no line was found, and the complement is then left out.
        if (escolhido == 0 || !NoFiltroCFOP(escolhido))
            return;
        NovaLinha(origem, tiCompl, chave, escolhido);
        // Agrupar totals complements by operation, so without this they would all fall into one
        // group.
        imposto.CodigoOperacaoFis = operacao;
        imposto.ValorContabil = contabil;
        imposto.BaseImposto = complemento["BASECALCULOCOMPL"].AsFloat();
        imposto.AliqImposto = complemento["ALIQCOMPL"].AsFloat();
        imposto.ValorImposto = complemento["VALORCOMPL"].AsFloat();
        cdsImposto.Post();
    });
}

/// The rows of one CFOP and rate share its value; the poverty fund goes to the one with the lowest number.
void TnFisDPListarLctoFisTotal::CarregarSubTribut(const QString &origem)
{
    const QString lado = Lado(origem), documento = "C.CHAVELCTOFIS" + lado;
    // The person is joined through L, so the document is needed here. The state of the row itself
    // comes before that of the person. The order by SEQ settles which row takes which part of the
    // value.
    const auto lidas = ExecutarSQL("select " + documento
                                   + ", C.CODIGOCFOP, C.ALIQIMPOSTOCFOP, C.SEQ, C.CODIGOOPERACAOFIS, C.BASECALCULOSUBTRIBUT, "
                                     "C.VALORSUBTRIBUT, coalesce(C.SIGLAESTADO, PE.SIGLAESTADO) SIGLAESTADO"
                                   + DasFilhas(origem, "SUBTRIBUT", true, " join PESSOA PE on PE.CODIGOPESSOA = L.CODIGOPESSOA")
                                   + FiltroInclusion("C.CODIGOOPERACAOFIS", FFiltroCodigoOperacaoFis) + " order by 1, 4");
    TnClientDataSet &st = *lidas;
    if (st.IsEmpty())
        return;
    // SEQST is the lowest SEQ among the substitution rows of the CFOP and rate. As part of the
    // key, it makes the search below succeed for that row alone, so the fund is counted once.
    const auto fundo =
        ExecutarSQL("select " + documento + ", C.CODIGOCFOP, C.ALIQIMPOSTO, (select min(S.SEQ) from LCTOFIS" + lado
                    + "SUBTRIBUT S where S.CODIGOEMPRESA = C.CODIGOEMPRESA and S.CHAVELCTOFIS" + lado + " = " + documento
                    + " and S.CODIGOCFOP = C.CODIGOCFOP and S.ALIQIMPOSTOCFOP = C.ALIQIMPOSTO) SEQST, sum(C.VALORFCPST) VALORFCPST"
                    + DasFilhas(origem, "SPEDC191", false) + " group by C.CODIGOEMPRESA, " + documento + ", C.CODIGOCFOP, C.ALIQIMPOSTO");
    fundo->SetIndexFieldNames("CHAVELCTOFIS" + lado + ";CODIGOCFOP;ALIQIMPOSTO;SEQST");
    const auto linhas = LinhasPorCFOP(origem, true);
    const TMapLinha &linha = linhas->PegarMapper<TMapLinha>();

    // Partes is the number of rows that share the value, Dadas how many parts have been handed out
    // and so the index of the next.
    struct TnGrupo {
        int Partes = 0;
        size_t Dadas = 0;
    };
    std::map<std::tuple<int64_t, int64_t, double>, TnGrupo> grupos;
    const auto atual = [&] { return std::tuple{st.Fields(0).AsInteger(), st.Fields(1).AsInteger(), st.Fields(2).AsFloat()}; };
    // The rows must all be counted before the first is written, since the division needs the full
    // number.
    st.EmTodas([&] { ++grupos[atual()].Partes; });

    ParaCada(st, DoLado("Substituição Tributária", origem), [&] {
        const auto [chave, cfop, aliquota] = atual();
        linhas->SetRange({chave, cfop, aliquota});
        if (linhas->IsEmpty() || !NoFiltroCFOP(cfop))
            return;
        double contabil = 0;
        for (linhas->First(); !linhas->Eof(); linhas->Next())
            contabil += linha.Mercadorias();
        TnGrupo &grupo = grupos[atual()];
        // Taken before the test on the state, so a row outside RS uses up its own part. With 200
        // over two rows each has 100, and the one in RS still gets 100 if the other is left out.
        const double parte = DivisaoMonetaria(contabil, grupo.Partes)[grupo.Dadas++];
        if (SubstTribRS == 1 && st["SIGLAESTADO"].AsString() != "RS")
            return;
        const auto tributado = [&](const char *coluna) { return VerificarCfop(st.Fields(1).AsString(), origem, st[coluna].AsFloat()); };
        const double fcp = fundo->FindKey({chave, cfop, aliquota, st["SEQ"].AsInteger()}) ? (*fundo)["VALORFCPST"].AsFloat() : 0;
        NovaLinha(origem, tiSubTribut, chave, cfop);
        imposto.CodigoOperacaoFis = st["CODIGOOPERACAOFIS"].AsInteger();
        imposto.ValorContabil = parte;
        imposto.BaseImposto = tributado("BASECALCULOSUBTRIBUT");
        imposto.AliqImposto = tributado("ALIQIMPOSTOCFOP");
        imposto.ValorImposto = tributado("VALORSUBTRIBUT");
        imposto.ValorFCPST = fcp;
        // Reads back the tax assigned above, so it must come after it. A tax of 120 with 20 for
        // the fund gives 100 deducted.
        imposto.ValorSTDeduzido = imposto.ValorImposto.AsFloat() - fcp;
        imposto.SiglaEstadoSubst = st["SIGLAESTADO"].AsVariant();
        cdsImposto.Post();
    });
}

// ---- PIS and COFINS

void TnFisDPListarLctoFisTotal::CarregarPISCONFINS(const QString &origem)
{
    // In the order of the dataset's fields.
    const auto lidas = ExecutarSQL("select C.CHAVELCTOFIS" + Lado(origem)
                                   + ", C.CODIGOPRODUTO, C.CODIGOCFOP, C.RECEITAPISCOFINS, C.VALORPIS, C.VALORCOFINS, C.ALIQPIS, "
                                     "C.ALIQCOFINS, C.BASECALCULOPISCOFINS, C.DATALCTOFIS, C.CODIGOESTAB, C.SEQ"
                                   + DasFilhas(origem, "PISCOFINS", false) + FiltroInclusion("C.CODIGOCFOP", FFiltroCFOP));
    ParaCada(*lidas, DoLado("PIS/COFINS", origem), [&] {
        // AppendRecord fills the fields by position. The statement does not return the origin, so
        // it is put in front, and the document key comes second.
        VariantList valores{origem};
        for (int i = 0; i < lidas->FieldCount(); ++i)
            valores.push_back(lidas->Fields(i).AsVariant());
        // These rows stay out of cdsImposto; TotalizarPisCofins reads them from here when
        // ListarPisCofins is on.
        cdsPISCOFINS.AppendRecord(valores);
    });
}

}
