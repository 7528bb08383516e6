/*
 * Builds the parameter lists of a payroll calculation from short texts in which each item gives a
 * name, a type letter and sometimes a first value. The constructor passes one text to Lista for
 * each member it fills, and every call makes a new TParams, so lists with equal text still hold
 * separate values. Beginnings that several lists share are constants, and a change in one reaches
 * each list built on it.
 */
#include "CalculoParametros_U.h"
#include <QStringList>
#include <map>

namespace CalculoParametros_U {
namespace {

/// From names with the letter of their type, and perhaps a first value: "CodigoEmpresa:I OrigemDado:I=1".
std::unique_ptr<TParams> Lista(const QString &parametros)
{
    // The map is built on the first call and then shared. A letter that is not in it makes at()
    // throw, so an unknown type stops the constructor instead of giving a parameter without one.
    static const std::map<QChar, TnFieldType> tipos{{u'I', ftInteger}, {u'S', ftSmallint},  {u'F', ftFloat},
                                                    {u'D', ftDate},    {u'T', ftTimeStamp}, {u'A', ftString}};
    auto lista = std::make_unique<TParams>();
    // Only blanks part the items, and surplus ones do no harm. A blank missing where two literals
    // meet does: "Mes:F" and "Saldo:F" would join into "Mes:FSaldo:F", which gives Mes alone and
    // drops Saldo without an error.
    for (const QString &item : parametros.split(u' ', Qt::SkipEmptyParts)) {
        // "DescontoIR:F=0" splits at the colon into the name and "F=0", whose first character
        // picks ftFloat. An item needs a colon and a letter after it, as front() may not be called
        // on empty text.
        TParam &parametro = lista->CreateParam(tipos.at(item.section(u':', 1).front()), item.section(u':', 0, 0));
        // The test is for the sign and not for the number, so "=0" sets a real 0 where an item
        // without it stays unset. toInt takes whole numbers only; "=0.5" would give 0.
        if (item.contains(u'='))
            parametro.Value = item.section(u'=', 1).toInt();
    }
    return lista;
}

// What several lists begin with.
const QString Base = "CodigoEmpresa:I CodigoFuncContr:I";
// These constants are initialised from top to bottom, so each has to stand below those it is made
// of. Each added piece begins with a blank to keep it apart from the item before it.
const QString FuncPerCalculoUpdImp = Base + " CodigoPerCalculo:I";
// Complementar is text here and in the lists built on this one, but ftSmallint wherever else it
// appears.
const QString Rescisao = Base + " Complementar:A";
const QString Calc = Base + " Compet:D";
// prmFGTSFuncCompetUpd uses this as it stands, with 9 parameters. prmFGTSFuncCompetIns adds the
// six Recol amounts, OrigemDado and two dates, which makes 18.
const QString FGTSFuncCompetUpd =
    Calc + " ValorNormDevido:F Valor13Devido:F ValorAdicNormDev:F ValorAdic13Devido:F BaseNormDevida:F Base13Devida:F";
// Ten lists rest on this text, directly or through the three constants below that extend it. Lista
// does not look whether a name is already there, so one that a longer list adds by itself, such as
// CodigoPerCalculo in prmRateio, must not move up here unless it is taken out there.
const QString EventoBase = Base + " CodigoEvento:I BaseEvento:F ReferEvento:F ValorEvento:F OrigemDado:I=1";
const QString RescisaoEvento = EventoBase + " Complementar:S";
const QString FeriasEvento = EventoBase + " DataInicialPerAquis:D DataInicialFerias:D SeqReciboFerias:I";
const QString IRRFFolha = Base + " OrigemIRRF:I";
const QString CalculoPensao = Base + " CodigoBenef:I";
const QString CalculoEventoIns = EventoBase + " CodigoPerCalculo:I CodigoUsuario:I DataHoraLcto:T";

}

TCalculoParametros::TCalculoParametros()
{
    prmPerCalc = Lista(FuncPerCalculoUpdImp);
    prmBase = Lista(Base);
    prmVale = Lista("pCompet:D pCompetPgtoIni:D pCompetPgtoFin:D pDataInicial:D pDataFinal:D");
    prmBaseOutroContr = Lista("pCompetPgto:D pCompet:D");
    prmFuncHorProfIniFin = Lista(Base + " Data:D DiaSemana:I");
    prmRescisao = Lista(Rescisao);
    // The amounts repeat under the endings INSS, FGTS, PIS and 1Terc, but not evenly: Ajuste, Mes,
    // Saldo and Pago have all four, Indeniz only FGTS and PIS, Adiant only FGTS, and DiferPgto all
    // but 1Terc. A name put together from its parts may therefore not exist.
    prmProvisao =
        Lista(Calc
              + " DataInicialPerAquis:D Seq:I CodigoCentroCusto:F CodigoOutEmp:I AvosProv:I SalBase:F Adicional:F MediaHoraExtra:F "
                "MediaValorVar:F Ajuste:F Mes:F Saldo:F Pago:F Indeniz:F Adiant:F DiferPgto:F AjusteINSS:F MesINSS:F SaldoINSS:F "
                "PagoINSS:F DiferPgtoINSS:F AjusteFGTS:F MesFGTS:F SaldoFGTS:F PagoFGTS:F IndenizFGTS:F DiferPgtoFGTS:F AjustePIS:F "
                "MesPIS:F SaldoPIS:F PagoPIS:F IndenizPIS:F DiferPgtoPIS:F AdiantFGTS:F Ajuste1Terc:F Mes1Terc:F Saldo1Terc:F "
                "Pago1Terc:F DiasPgtoCompetAnt:F DiasPgtoCompet:F OrigemDado:I=1 CodigoUsuario:I DataHoraLcto:T");
    prmCalc = Lista(Calc);
    prmFGTSFuncCompetIns = Lista(FGTSFuncCompetUpd
                                 + " ValorNormRecol:F Valor13Recol:F ValorAdicNormRecol:F ValorAdic13Recol:F BaseNormRecol:F Base13Recol:F "
                                   "OrigemDado:I=1 DataVctoFGTS:D DataPgtoFGTS:D");
    prmFGTSFuncCompetUpd = Lista(FGTSFuncCompetUpd);
    prmGRCSIns =
        Lista(Base
              + " CodigoPerCalculo:I DataInicialPerAquis:D DataInicialFerias:D Complementar:S TipoGRCS:I TotalRem:F ValorContrib:F "
                "CodigoEstab:I OrigemDado:I=1 CodigoSind:I");
    // Begins like Calc but is written out, so a change to Base or Calc does not reach it.
    // prmPeriodoAquis and prmDebitoFolhaIns stand apart from Base in the same way.
    prmCagedRemunIns = Lista("CodigoEmpresa:I CodigoFuncContr:I Compet:D ValorRemun:F");
    prmData = Lista("Data:D");
    prmAcrescimoSAT = Lista("Compet:D");
    prmReciboFerias = Lista(Base + " DataInicial:D DataFinal:D TipoRecibo:I");
    prmCalculoEventoPgto = Lista(Calc + " MesPgto:I AnoPgto:I InscrFederal:A");
    prmCalculoEvento = Lista(Base + " Data:D pCompet:D pSeqCalculo:I pDataPgto:D pSeqCalculoAtual:I");
    prmCalculoEventoMedia = Lista(Base + " DataInicial:D DataFInal:D");
    prmCalculoEventoFalta = Lista("pCompetIni:D pCompetFin:D");
    // Cargo, Categoria and Escala are parameters of their own beside CodigoCargo, CodigoCateg and
    // CodigoEscala. The first three are text; of the codes, only CodigoCateg is.
    prmNormativoDet =
        Lista("CodigoSind:I Data:D TempoServico:A Idade:A Cargo:A Categoria:A Escala:A Meses:I Anos:I CodigoCargo:I CodigoCateg:A "
              "CodigoEscala:I");
    prmRateio = Lista(EventoBase
                      + " Seq:I CodigoCentroCusto:F CodigoOutEmp:I CodigoPerCalculo:I CodigoUsuario:I DataHoraLcto:T CodigoProfTipoAula:I");
    prmRescisaoEvento = Lista(RescisaoEvento);
    prmRescisaoRateio = Lista(RescisaoEvento + " Seq:I CodigoCentroCusto:F CodigoOutEmp:I CodigoProfTipoAula:I");
    prmFeriasEvento = Lista(FeriasEvento);
    prmFeriasEvDcto = Lista(FeriasEvento + " CodigoPerCalculo:I Seq:I CodigoProfTipoAula:I");
    prmFeriasMovim = Lista(Base + " DataInicialFerias:D DataFinalFerias:D SeqReciboFerias:I");
    // The amounts of RemMesAnt, RemMes, RemInden and RemMulta come in two sets, plain and ending
    // in Recol. The first three have a 13 form in both sets, RemMulta in neither.
    prmRescisaoUpd =
        Lista(Rescisao
              + " RemMesAnt:F RemMesAnt13:F ValorMesAnt:F RemMesAntRecol:F RemMesAnt13Recol:F ValorMesAntRecol:F RemMes:F RemMes13:F "
                "ValorMes:F RemMesRecol:F RemMes13Recol:F ValorMesRecol:F RemInden:F RemInden13:F ValorInden:F RemIndenRecol:F "
                "RemInden13Recol:F ValorIndenRecol:F RemMulta:F ValorMulta:F RemMultaRecol:F ValorMultaRecol:F BaseINSS:F ValorINSS:F"
                " SalFamilia:F Deducao:F CodigoFPAS:I CodigoOutEmp:I RemunRescisao:F RemunSegDesempAnt:F RemunSegDesempPen:F "
                "RemunSegDesempUlt:F EmprestimoGarantiaFGTS:A MatriculaConsignatariaFGTS:A NumeroContratoEmprestimoFGTS:A "
                "Avos13Prop:I");
    prmAdtoFeriasUpd = Lista(Base + " DataInicial:D DataAdto:D DataInPerAqDcto:D DataInicialFerias:D SeqReciboFerias:I");
    prmFeriasColetDel = Lista(Base + " DataInicial:D DataInicialFerias:D SeqReciboFerias:I");
    prmPeriodoAquis =
        Lista("CodigoEmpresa:I CodigoFuncContr:I DataInicial:D DataFinal:D SitPeriodo:I DiasJaPagos:F DiasAbono:F DiasFaltas:I "
              "DiasAfast:I DiasLicRem:I DiasLicMatern:I DiasServMilit:I DataLimPgto:D CodigoUsuario:I DataHoraLcto:T OrigemDado:I=1");
    prmIRRFFolha = Lista(IRRFFolha);
    prmIRRFFolhaIns =
        Lista(IRRFFolha
              + " Seq:I Compet:D CodigoPerCalculo:I DataInicialPerAquis:D DataInicialFerias:D Complementar:S TipoIRRF:I DataPgto:D "
                "CodigoRecolIRRF:I DataVcto:D NumeroDepend:I BaseIRRF:F ValorIRRF:F IRRFRecol:A ValorRecol:F ValorCorrecao:F "
                "DataRecol:D DataVale:D SeqVale:I DataAdto:D OrigemDado:I=1 ValorMulta:F VariacaoImposto:I CodigoEstab:I "
                "ResilicaoSeq:S CodigoConvocacao:I CodigoTipoCalc:S SeqReciboIntermitente:I SeqReciboFerias:I");
    // CodigoUsuario is ftSmallint here and ftInteger in the other lists that have it.
    prmDebitoFolhaIns =
        Lista("ChaveDebitoFolha:I CodigoEmpresa:I CodigoEstab:I CodigoFuncContr:I TipoMovimento:S CodigoPerCalculo:I DataLctoCtr:D "
              "DataVencimento:D DataInicialPerAquis:D DataInicialFerias:D Complementar:S DataVale:D SeqVale:I DataAdto:D "
              "ValorDebito:F ObservDebito:A SituacaoDebito:S CodigoTabCtbCtr:S ChaveOrigem:A ChaveAcum:A CodigoProtocolo:F "
              "CodigoUsuario:S DataHoraDebito:T OrigemDado:I=1 ResilicaoSeq:S SeqReciboFerias:I");
    // Many names are those of fields in TDadosImpostoCalculo, but they cannot be matched by rote:
    // its BaseINSSEmp13 is BaseINSS13Emp here. CodigoCentroCusto goes as ftFloat, though that
    // record keeps it as a 64-bit integer.
    prmImpostoCalculo =
        Lista(FuncPerCalculoUpdImp
              + " Seq:I CodigoEstab:I ClassifOrgan:A CodigoCentroCusto:F CodigoOutEmp:I ComProcesso:A ValorFGTSNorm:F ValorFGTS13:F "
                "ValorAdicFGTSNorm:F ValorAdicFGTS13:F BaseFGTSNorm:F BaseFGTS13:F SalINSSFixo:F SalINSSContrib:F SalINSSAdic:F "
                "SalINSSComis:F SalINSSHoraExtra:F SalINSS1TercFerias:F Remuneracao:F BaseINSSEmp:F BaseINSS13Emp:F ValorINSS:F "
                "ValorINSS13:F SalFamilia:F Deducao:F AcresSAT:F BasePISNorm:F BasePIS13:F ValorPISNorm:F ValorPIS13:F "
                "BaseFGTS13Compl:F BaseFGTS13Adto:F INSSParteEmp:F INSSEntFinanc:F INSSParteSAT:F INSSParteTerc:F INSSDirAuton:F "
                "INSSSalEducacao:F INSSIncra:F INSSSenai:F INSSSesi:F INSSSenac:F INSSSest:F INSSSenat:F INSSSesc:F INSSSebrae:F "
                "INSSDpc:F INSSFaer:F INSSSenar:F INSSSescoop:F BaseINSSFunc:F BaseINSS13Func:F OrigemDado:I=1 IsencaoFilantropica:F "
                "IsencaoConvenios:F AcresFAP:F ChaveDebitoGPS:I CodigoProfTipoAula:I VALORRETSEST:F VALORRETSENAT:F BaseINSSCVA:F");
    prmCalculoPensao = Lista(CalculoPensao);
    prmCalculoPensaoIns =
        Lista(CalculoPensao
              + " Seq:I CodigoPerCalculo:I DataInicialPerAquis:D DataInicialFerias:D Complementar:S OrigemDado:I=1 ValorPensao:F "
                "DataPgto:D CodigoEstrut:A ResilicaoSeq:S CodigoConvocacao:I Compet:D CodigoTipoCalc:S SeqReciboIntermitente:I "
                "SeqReciboFerias:I");
    prmCalculoFuncPlanoSaude =
        Lista(Base
              + " CodigoOutEmp:I DataPgto:D Tipo:I Seq:I CodigoDepend:I TipoDespesa:I Valor:F CodigoPerCalculo:I "
                "DataInicialPerAquis:D DataInicialFerias:D Complementar:S OrigemDado:I=1 ValorBenfEmp:F SeqReciboFerias:I");
    prmIntervaloData = Lista("DataInicial:D DataFinal:D");
    prmCalculoEventoIns = Lista(CalculoEventoIns);
    prmEventoTipoAulaIns =
        Lista(CalculoEventoIns
              + " CodigoProfTipoAula:I DataInicial:D DataInicialFerias:D Complementar:S SEQ:I SeqReciboFerias:I CodigoConvocacao:I "
                "SeqReciboIntermitente:I Compet:D");
    prmFuncPerCalculo =
        Lista(Base
              + " CodigoPerCalculo:I DataCargo:D DataEscala:D DataLocal:D DataSalario:D DataPgtoFolha:D SeqCalculo:I "
                "CodigoEmpresaImp:I CodigoPerCalcImp:I OrigemDado:I=1 EmiteEnvel:A CodigoUsuario:I DataHoraLcto:T CodigoSind:I "
                "DataSindConvencao:D DataSindContrib1:D DataSindContrib2:D DataSindContrib3:D DataSindContrib4:D DataSindContrib5:D "
                "DataSindContrib6:D DataFuncSindicato:D DataEscalaValeTransp:D IndMV:S GerareSocial:S SeqFuncSalario:S");
    prmFuncPerCalculoPgto = Lista(Base + " CodigoPerCalculo:I DataPgto:D ValorLiquido:F");
    prmValeParcelaIns = Lista(Base + " DataVale:D Seq:I Compet:D TipoDesconto:I ValorParcela:F CodigoPerCalculo:I OrigemDado:I=1");
    prmValeIns = Lista(Base
                       + " DataVale:D Seq:I DataInicialPerAquis:D DataInicialFerias:D CodigoTipoVale:I ValorBruto:F ValorLiquido:F "
                         "CompetInicial:D NumeroParcela:I NumeroDcto:A DescontoIR:F=0 OrigemDado:I=1 SeqReciboFerias:I");
    prmFGTS = Lista(Base + " CompetIni:D CompetFin:D DataPgto:D");
    prmSindicatoAssiduidade = Lista("pDataFinal:D");
    prmCfgEmpresaParte = Lista("pCompet:D");
    prmCalculoEventoDifIns =
        Lista(CalculoEventoIns
              + " Seq:I DataInicial:D DataInicialFerias:D Complementar:S CodigoEventoBase:I CodigoProfTipoAula:I CodigoConvocacao:I "
                "Compet:D CodigoTipoCalc:S SeqReciboIntermitente:I SeqReciboFerias:I");
    // The p belongs to the name: pDataInicial here is not the DataInicial of prmIntervaloData, so
    // neither list can stand in for the other.
    prmPerCalcRescCompl = Lista("pDataInicial:D pDataFinal:D");
    prmComplementarDissidioColetivo = Lista("pCompet:D");
    // This text and the next two are equal but make three objects, so a period set for one
    // selection leaves the others alone.
    prmCompetSindSelecao = Lista("pCompetInicial:D pCompetFinal:D");
    prmCompetEmpresaSelecao = Lista("pCompetInicial:D pCompetFinal:D");
    prmCompetFuncSelecao = Lista("pCompetInicial:D pCompetFinal:D");
    prmIntermitenteEvento = Lista(EventoBase + " CodigoConvocacao:I Compet:D CodigoTipoCalc:S SeqReciboIntermitente:I");
    prmReciboIntermitente = Lista(Calc + " CodigoConvocacao:I CodigoTipoCalc:S SeqReciboIntermitente:I");
    prmDiaTrabIntermitente = Lista(Calc + " CodigoConvocacao:I CodigoTipoCalc:S SeqReciboIntermitente:I Dia:D");
    prmIntermitenteRateio =
        Lista(EventoBase
              + " CodigoConvocacao:I Compet:D Seq:I CodigoCentroCusto:F CodigoOutEmp:I CodigoProfTipoAula:I CodigoTipoCalc:S "
                "SeqReciboIntermitente:I");
    prmMemoriaCalculoIns =
        Lista(Base
              + " Seq:I CodigoPerCalculo:I CodigoTipoCalc:S SeqReciboIntermitente:I DataInicial:D DataInicialFerias:D "
                "SeqReciboFerias:I Complementar:S ResilicaoSeq:S CodigoConvocacao:I Compet:D CodigoEvento:I CodigoProfTipoAula:I "
                "IDEvento:I ValorEvento:F DescFormula:A");
    // Many of its dates, such as DataCargo and the six DataSindContrib, are also in
    // prmFuncPerCalculo. Both texts are written out, so a date that both need has to be added to
    // each. Unlike that list, this one has no OrigemDado.
    prmHistCalculoMensal =
        Lista(Base
              + " Seq:I CodigoPerCalculo:I DataCargo:D DataEscala:D DataLocal:D DataSalario:D CodigoSind:I DataSindConvencao:D "
                "DataSindContrib1:D DataSindContrib2:D DataSindContrib3:D DataSindContrib4:D DataSindContrib5:D DataSindContrib6:D "
                "DataFuncSindicato:D DataEscalaValeTransp:D DataSindNormativo:D DataAnuidadeItem:D DataAnuidadeTempoServico:D "
                "DataAssiduidadeDetalhe:D DataFuncExcecaoQuebraCaixa:D DataQuebraCaixaEmpresa:D DataFuncAdicional:D DataTabelaINSS:D "
                "DataIRRF:D DataFaixaRemun:D DataInicial:D DataInicialFerias:D SeqReciboFerias:I SeqFuncSalario:I");
}

}
