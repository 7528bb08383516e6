/*
 * Gathers the GPS guides of the payroll period into cdsDebitoGPS, each under a break, and picks
 * the rate table that a break pays by. For calculations other than the monthly one, the query
 * filters on the type held in FTipoGps, so SetTipoGps has to come before ProcessarGPS.
 * PreparaTabelaGPS works apart from the gathering: it starts from the current row of cdsQuebra
 * and, with GPSPorOrganograma, from the current row of cdsDebitoGPS, and leaves GPS on the rates
 * for the start of the payroll.
 */
#include "nFpaCodigos.h"
#include "nFpaDPListarFpaTotal_U.h"
#include "nFpaSFuncoes_U.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nFpaCodigos;
using namespace nFpaTabelas;

// The social-security guides (GPS) of each break, and the rates that it pays by.
namespace nFpaDPListarFpaTotal_U {

// Complementary calculations take the type from FTipoDctoCompl; with values other than 1 and 3,
// FTipoGps stays as it was.
void TnFpaDPListarFpaTotal::SetTipoGps(int64_t tipoCalculo)
{
    if (tipoCalculo != tcaComplementar && tipoCalculo != tcaComplementarDissidio)
        FTipoGps = tipoCalculo == tcaDecimoIntegral || tipoCalculo == tcaDecimoForaDeDezembro ? "2" : "0";
    else if (FTipoDctoCompl == 3)
        FTipoGps = "9";
    else if (FTipoDctoCompl == 1)
        FTipoGps = "10";
}

QString TnFpaDPListarFpaTotal::PegarTipoGPS(bool segundaParte) const
{
    // The second part has no leading "and" because LerGuias writes it.
    if (CodigoTipoCalc == tcaMensal)
        return segundaParte ? " (D.TIPOGPS = 3) " : " And D.TIPOGPS = 1 ";
    return FiltroInclusion("D.TIPOGPS", FTipoGps) + u' ';
}

/// Of a grouping period, only those that the tax rows of these periods have fed.
TnFpaDPListarFpaTotal::TnCursor TnFpaDPListarFpaTotal::LerGuias(const QString &periodos) const
{
    QString sql = "select D.CHAVEDEBITOGPS, D.CODIGOESTAB, D.CODIGOOUTEMP, D.TIPOGPS, O.POSSUIGPS, D.CLASSIFORGAN from DEBITOGPS D "
                  "left join OUTRAEMPEMP O on O.CODIGOEMPRESA = D.CODIGOEMPRESA and O.CODIGOOUTEMP = D.CODIGOOUTEMP "
                  "where D.CODIGOEMPRESA = :EMPRESA and (D.DATALCTOCTR between :INICIO and :FIM or D.DATAFINAL between :INICIO and :FIM)"
        + FiltroInclusion("D.CODIGOESTAB", FCodigoEstab) + nFpaSFuncoes_U::Replace(FFiltroClassifOrgan, "ClassifOrgan", "D.ClassifOrgan")
        + (ImprimirDebitoGPS == 1 ? " and D.FORMADEBITO in (0, 1)" : " and D.CHAVEACUM is null");
    // Only here does periodos have an effect; without a grouping period, the list passed in
    // changes nothing.
    if (PeriodoCalculoEhAgrupador)
        sql +=
            " and exists (select 1 from IMPOSTOCALCULO IC where IC.CODIGOEMPRESA = D.CODIGOEMPRESA and IC.CHAVEDEBITOGPS = D.CHAVEDEBITOGPS "
            "and IC.COMPROCESSO = '1'"
            + FiltroInclusion("IC.CODIGOPERCALCULO", periodos) + u')';

    QString guias = sql + PegarTipoGPS(false);
    if (CodigoTipoCalc == tcaMensal) { // and those of other companies that got no payment, or one as rural producers
        const QString pagamentos =
            "select 1 from OUTRAEMPPGTO OE where OE.CODIGOEMPRESA = D.CODIGOEMPRESA and OE.CODIGOOUTEMP = D.CODIGOOUTEMP";
        // A guide without a CODIGOOUTEMP passes too, since comparing with null finds no payment.
        guias += " union " + sql + " and" + PegarTipoGPS(true) + "and (not exists (" + pagamentos + ") or exists (" + pagamentos
            + " and (OE.GPSORIGEM is null or OE.GPSORIGEM = 4)))";
    }
    return ExecutarSQL(guias + " order by 1", {CodigoEmpresa, DataInicialFolha, DataFinalFolha});
}

void TnFpaDPListarFpaTotal::ProcessarGPS()
{
    TnCursor guias = LerGuias(QString::number(CodigoPerCalculo));
    if (guias->IsEmpty() && PeriodoCalculoComplEhAgrupador)
        guias = LerGuias(FCodigosPerCalculos + u';' + QString::number(CodigoPerCalculo));

    const TnInclusao outrasEmpresas(FCodigoOutEmp);
    for (TnClientDataSet &guia = *guias; !guia.Eof(); guia.Next()) {
        const bool daOutraEmpresa = Quebra == ntqRateio && guia["POSSUIGPS"].AsBoolean();
        const TField &dono = guia[daOutraEmpresa ? "CODIGOOUTEMP" : "CODIGOESTAB"];
        const bool listado =
            daOutraEmpresa ? outrasEmpresas.Tem(dono.AsVariant()) : ESTAB->DataSet().FindKey({CodigoEmpresa, dono.AsVariant()});
        // A guide whose owner isn't listed, or whose column is no level of the breaks, is kept
        // under the root instead of being dropped.
        int64_t quebra = Raiz;
        if (const int nivel = PegarNivel(dono.FieldName); listado && nivel != -1)
            quebra =
                cdsQuebraNivelCodigo.FindKey({nivel, dono.AsString()}) ? cdsQuebraNivelCodigo["IDQuebra"].AsInteger() : PegarIDQuebra(guia);
        cdsDebitoGPS.AppendRecord(
            {guia["CHAVEDEBITOGPS"].AsVariant(), quebra, guia["TIPOGPS"].AsVariant(), guia["CLASSIFORGAN"].AsVariant()});
    }
}

// The first table other than 0 wins: that of the guide's unit, of the break's unit, of the break's
// establishment, and at last of establishment 1.
int64_t TnFpaDPListarFpaTotal::PegaCodigoTabGps()
{
    const auto daUnidade = [this](int64_t estab, const QString &classif) {
        return Ler(*ORGANOGRAMA, {CodigoEmpresa, estab, classif}, "CODIGOTABGPS").AsInteger();
    };
    const auto daFilial = [this](int64_t estab) {
        return curCfgEstabFpa && curCfgEstabFpa->FindKey({estab}) ? (*curCfgEstabFpa)["CODIGOTABGPS"].AsInteger() : 0;
    };
    const QString codigo = cdsQuebra["Codigo"].AsString();

    // A guide without a unit goes with the one before it.
    QString classif;
    int64_t estabDaGuia = 0;
    // RecNo counts from 1 and positions from 0, so the walk begins at the current guide: at RecNo
    // 3 it tries positions 2, 1 and 0 until one has a unit.
    for (int posicao = cdsDebitoGPS.RecNo() - 1; GPSPorOrganograma && posicao >= 0 && classif.isEmpty(); --posicao)
        cdsDebitoGPS.NaPosicao(posicao, [&] {
            classif = Trim(cdsDebitoGPS["ClassiForgan"].AsString());
            estabDaGuia = Inteiro("DEBITOGPS", "CODIGOESTAB");
        });
    if (!classif.isEmpty())
        if (const int64_t daGuia = daUnidade(estabDaGuia, classif))
            return daGuia;

    int64_t tabela = 0;
    const std::vector<int64_t> caminho = AteARaiz(cdsQuebra["IDQuebra"].AsInteger());
    if ((Quebra == ntqFilial || Quebra == ntqOrganograma) && caminho.size() > 1) {
        // The last but one of the path is the break right below the root, which is the
        // establishment: in {7, 3, Raiz} it is 3, while codigo belongs to break 7, the unit.
        const int64_t estab = VarToIntDef(cdsQuebra.Lookup("IDQuebra", caminho[caminho.size() - 2], "Codigo"));
        if (Quebra == ntqOrganograma && caminho.size() > 2)
            tabela = daUnidade(estab, codigo);
        if (tabela == 0)
            tabela = daFilial(estab);
    }
    return tabela != 0 ? tabela : daFilial(1);
}

void TnFpaDPListarFpaTotal::PreparaTabelaGPS()
{
    const int64_t tabela = PegaCodigoTabGps();
    // This runs for one payment after another, so the rates are queried again only when the
    // company or the table changes.
    if (GPS->CODIGOEMPRESA.AsInteger() != CodigoEmpresa || GPS->CODIGOTABGPS.AsInteger() != tabela)
        GPS->ExecuteQueryFilter("CODIGOEMPRESA = :EMPRESA and CODIGOTABGPS = :TABELA", {CodigoEmpresa, tabela});
    if (GPS->DataSet().IsEmpty())
        GerenteAviso.AddAviso("Falta configuração de GPS no Estabelecimento", {CodigoEmpresa});
    // Relies on rows in ascending DATAINICIAL. With rates starting in January, May and September
    // and a payroll starting in June, it passes September and stops at May; if all of them start
    // later, it ends on the first row.
    GPS->Last();
    while (!GPS->Bof() && GPS->DATAINICIAL.AsDate() > DataInicialFolha)
        GPS->Prior();
}

}
