-- Payroll periods, calculations, vacations, terminations, provisions and third-party payments.

create table CALCULOEVENTO (
    CODIGOEMPRESA integer not null,
    CODIGOPERCALCULO integer not null,
    CODIGOFUNCCONTR integer not null,
    CODIGOEVENTO integer not null,
    BASEEVENTO numeric(18,2),
    REFEREVENTO numeric(18,2),
    VALOREVENTO numeric(18,2),
    ORIGEMDADO smallint,
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    constraint PKCALCULOEVENTO primary key (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, CODIGOEVENTO)
);

create table CALCULOFUNCPLANOSAUDE (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    CODIGOPERCALCULO integer,
    CODIGOOUTEMP integer,
    TIPODESPESA smallint,
    DATAINICIALFERIAS date,
    COMPLEMENTAR smallint,
    CODIGODEPEND integer,
    SEQ integer,
    VALOR numeric(18,2)
);

create table CALCULOPENSAO (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    CODIGOPERCALCULO integer,
    CODIGOESTRUT varchar(20),
    DATAINICIALFERIAS date,
    COMPLEMENTAR smallint,
    CODIGOBENEF integer,
    VALORPENSAO numeric(18,2)
);

create table CALCULOPROF (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    CODIGOPERCALCULO integer,
    CODIGOEVENTO integer,
    CODIGOPROFTIPOAULA integer,
    BASEEVENTO numeric(18,2),
    REFEREVENTO numeric(18,2),
    VALOREVENTO numeric(18,2)
);

create table CALCULORATEIO (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    CODIGOPERCALCULO integer,
    CODIGOEVENTO integer,
    CODIGOOUTEMP integer,
    CODIGOPROFTIPOAULA integer,
    BASEEVENTO numeric(18,2),
    REFEREVENTO numeric(18,2),
    VALOREVENTO numeric(18,2)
);

create table CLCSEFIP (
    CODIGOEMPRESA integer
);

create table EVENTOBASE (
    CODIGOEVENTOREF integer not null,
    CODIGOEVENTOUTIL integer not null,
    TIPO integer not null,
    constraint PKEVENTOBASE primary key (CODIGOEVENTOREF, CODIGOEVENTOUTIL, TIPO)
);

create table EVENTOEMP (
    CODIGOEMPRESA integer not null,
    CODIGOEVENTO integer not null,
    STATUS smallint,
    constraint PKEVENTOEMP primary key (CODIGOEMPRESA, CODIGOEVENTO)
);

create table EVENTOHOMOLOGNET (
    CODIGOEVENTOHOMOLOGNET varchar(10) not null,
    DESCREVENTOHOMOLOGNET varchar(100),
    PREENCHIMENTOCAMPOS varchar(50),
    constraint PKEVENTOHOMOLOGNET primary key (CODIGOEVENTOHOMOLOGNET)
);

create table FAIXAINSS (
    CODIGOTABINSS integer not null,
    DATAINICIAL date not null,
    LIMITEDE numeric(18,2) not null,
    LIMITEATE numeric(18,2),
    ALIQUOTA numeric(18,4),
    DEDUZIR numeric(18,2),
    ORIGEMDADO smallint,
    constraint PKFAIXAINSS primary key (CODIGOTABINSS, DATAINICIAL, LIMITEDE)
);

create table FAIXASALFAM (
    CODIGOTABINSS integer not null,
    DATAINICIAL date not null,
    LIMITEDE numeric(18,2) not null,
    LIMITEATE numeric(18,2),
    VALORSALFAM numeric(18,2),
    ORIGEMDADO smallint,
    constraint PKFAIXASALFAM primary key (CODIGOTABINSS, DATAINICIAL, LIMITEDE)
);

create table FERIASEVENTO (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    DATAINICIAL date,
    DATAINICIALFERIAS date,
    CODIGOEVENTO integer,
    BASEEVENTO numeric(18,2),
    REFEREVENTO double precision,
    VALOREVENTO numeric(18,2),
    ORIGEMDADO smallint,
    SEQRECIBOFERIAS integer
);

create table FUNCPERCALCULO (
    CODIGOEMPRESA integer not null,
    CODIGOPERCALCULO integer not null,
    CODIGOFUNCCONTR integer not null,
    DATACARGO date,
    DATAESCALA date,
    DATALOCAL date,
    DATASALARIO date,
    DATAPGTOFOLHA date,
    GERARESOCIAL smallint,
    GEROUTRANSACAOESOCIAL1200 smallint,
    GEROUTRANSACAOESOCIAL1210 smallint,
    SEQCALCULO integer,
    CODIGOEMPRESAIMP integer,
    CODIGOPERCALCIMP integer,
    ORIGEMDADO smallint,
    EMITEENVEL SIMNAO,
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    CODIGOSIND integer,
    DATASINDCONVENCAO date,
    DATASINDCONTRIB1 date,
    DATASINDCONTRIB2 date,
    DATASINDCONTRIB3 date,
    DATASINDCONTRIB4 date,
    DATASINDCONTRIB5 date,
    DATASINDCONTRIB6 date,
    DATAFUNCSINDICATO date,
    DATAESCALAVALETRANSP date,
    INDMV smallint,
    SEQFUNCSALARIO integer,
    constraint PKFUNCPERCALCULO primary key (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR)
);

create table FUNCPERCALCULOPGTO (
    CODIGOEMPRESA integer,
    CODIGOPERCALCULO integer,
    CODIGOFUNCCONTR integer,
    DATAPGTO date,
    VALORLIQUIDO numeric(18,2)
);

create table GPS (
    CODIGOEMPRESA integer not null,
    CODIGOTABGPS integer not null,
    DATAINICIAL date not null,
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    CODIGOIMPOSTO13 integer,
    VARIACAOIMPOSTO13 integer,
    CODIGOIMPOSTOTERC integer,
    VARIACAOIMPOSTOTERC integer,
    CODIGOIMPOSTOTERC13 integer,
    VARIACAOIMPOSTOTERC13 integer,
    CODIGOFPAS integer,
    CODIGOACIDTRAB integer,
    TERCEIROS varchar(10),
    PERCPARTEEMP numeric(18,4),
    PERCENTFINANC numeric(18,4),
    PERCPRODRURAIS numeric(18,4),
    PERCPARTESAT numeric(18,4),
    PERCPARTETERC numeric(18,4),
    PERCDIRAUTON numeric(18,4),
    PERCISENCAOFILANT numeric(18,4),
    PERCCOOPTRAB numeric(18,4),
    PERCACRESCFAP numeric(18,4),
    constraint PKGPS primary key (CODIGOEMPRESA, CODIGOTABGPS, DATAINICIAL)
);

create table GPSRECEITASIMPLES (
    CODIGOEMPRESA integer,
    COMPET date,
    RECEITAANEXOOUTRAS numeric(18,2),
    RECEITAANEXOIV numeric(18,2)
);

create table IMPOSTOCALCULO (
    CODIGOEMPRESA integer not null,
    CODIGOPERCALCULO integer not null,
    CODIGOFUNCCONTR integer not null,
    SEQ integer not null,
    COMPROCESSO SIMNAO,
    CODIGOESTAB integer,
    CLASSIFORGAN varchar(20),
    CODIGOCENTROCUSTO bigint,
    CODIGOPROFTIPOAULA integer,
    CODIGOOUTEMP integer,
    ORIGEMDADO smallint,
    VALORFGTSNORM numeric(18,2),
    VALORFGTS13 numeric(18,2),
    VALORADICFGTSNORM numeric(18,2),
    VALORADICFGTS13 numeric(18,2),
    BASEFGTSNORM numeric(18,2),
    BASEFGTS13 numeric(18,2),
    SALINSSFIXO numeric(18,2),
    SALINSSCONTRIB numeric(18,2),
    SALINSSADIC numeric(18,2),
    SALINSSCOMIS numeric(18,2),
    SALINSSHORAEXTRA numeric(18,2),
    SALINSS1TERCFERIAS numeric(18,2),
    BASEINSSEMP numeric(18,2),
    BASEINSS13EMP numeric(18,2),
    VALORINSS numeric(18,2),
    VALORINSS13 numeric(18,2),
    SALFAMILIA numeric(18,2),
    DEDUCAO numeric(18,2),
    ACRESSAT numeric(18,2),
    BASEPISNORM numeric(18,2),
    BASEPIS13 numeric(18,2),
    VALORPISNORM numeric(18,2),
    VALORPIS13 numeric(18,2),
    REMUNERACAO numeric(18,2),
    BASEFGTS13COMPL numeric(18,2),
    BASEFGTS13ADTO numeric(18,2),
    INSSPARTEEMP numeric(18,2),
    INSSENTFINANC numeric(18,2),
    INSSPARTESAT numeric(18,2),
    INSSPARTETERC numeric(18,2),
    INSSDIRAUTON numeric(18,2),
    INSSSALEDUCACAO numeric(18,2),
    INSSINCRA numeric(18,2),
    INSSSENAI numeric(18,2),
    INSSSESI numeric(18,2),
    INSSSENAC numeric(18,2),
    INSSSEST numeric(18,2),
    INSSSENAT numeric(18,2),
    INSSSESC numeric(18,2),
    INSSSEBRAE numeric(18,2),
    INSSDPC numeric(18,2),
    INSSFAER numeric(18,2),
    INSSSESCOOP numeric(18,2),
    INSSSENAR numeric(18,2),
    BASEINSSFUNC numeric(18,2),
    BASEINSS13FUNC numeric(18,2),
    GERADOFGTS SIMNAO,
    VALORRETSEST numeric(18,2),
    VALORRETSENAT numeric(18,2),
    BASEINSSCVA numeric(18,2),
    ISENCAOFILANTROPICA numeric(18,2),
    ISENCAOCONVENIOS numeric(18,2),
    ACRESFAP numeric(18,2),
    CHAVEDEBITOGPS integer,
    COMPLEMENTAR smallint,
    constraint PKIMPOSTOCALCULO primary key (CODIGOEMPRESA, CODIGOPERCALCULO, CODIGOFUNCCONTR, SEQ)
);

create table IRRFFOLHA (
    CODIGOEMPRESA integer,
    COMPET date,
    DATAPGTO date
);

create table MULTIPLOVINCFORAMIRVANE (
    INSCRFEDERAL varchar(18),
    CODIGOOUTEMP integer,
    TIPOMULTVINCULO smallint,
    ORDEMCALCULO smallint,
    CATEGESOCIAL smallint,
    DATAINICIAL date,
    DATAFINAL date
);

create table MULTIPLOVINCULOFUNC (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    INSCRFEDERAL varchar(18),
    ORDEMCALCULO smallint,
    TIPOVINCULO smallint,
    TIPOMULTVINCULO smallint,
    COMPETINI date,
    COMPETFIM date
);

create table MULTVINCFORAMIRVANEBASE (
    TIPOMULTVINCULO smallint,
    INSCRFEDERAL varchar(18),
    CODIGOOUTEMP integer,
    COMPETINICIAL date,
    COMPETFINAL date,
    INSSBASEMENSAL numeric(18,2)
);

create table OUTRAEMPPGTO (
    CODIGOEMPRESA integer not null,
    CODIGOOUTEMP integer not null,
    COMPET date not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    CLASSIFORGAN varchar(20),
    DATAPGTO date,
    NUMERODCTO varchar(20),
    GPSORIGEM smallint,
    CODIGOIMPOSTOGPS integer,
    VARIACAOIMPOSTOGPS integer,
    CODIGOIMPOSTOIRRF integer,
    VARIACAOIMPOSTOIRRF integer,
    PERCIRRF numeric(18,4),
    BASEIRRF numeric(18,2),
    IRRETIDO numeric(18,2),
    TIPOARREC smallint,
    CODIGOLOCALCTB integer,
    ORIGEMDADO smallint,
    CODIGOCENTROCUSTO bigint,
    CODIGOOUTEMPGPS integer,
    GPSVALOR numeric(18,2),
    constraint PKOUTRAEMPPGTO primary key (CODIGOEMPRESA, CODIGOOUTEMP, COMPET, SEQ)
);

create table OUTRAEMPPGTOSERVICO (
    CODIGOEMPRESA integer,
    CODIGOOUTEMP integer,
    COMPET date,
    SEQ integer,
    VALORBRUTO numeric(18,2),
    BASEGPS numeric(18,2),
    GPSVALOR numeric(18,2)
);

create table PERIODOAQUIS (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    SITPERIODO smallint,
    DIASJAPAGOS double precision,
    DIASABONO numeric(18,2),
    DIASFALTAS integer,
    DIASAFAST integer,
    DIASLICREM integer,
    DIASLICMATERN integer,
    DIASSERVMILIT integer,
    DATALIMPGTO date,
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint,
    constraint PKPERIODOAQUIS primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL)
);

create table PERIODOCALCULO (
    CODIGOEMPRESA integer not null,
    CODIGOPERCALCULO integer not null,
    CODIGOTIPOCALC integer,
    COMPET date,
    DATAINICIALFOLHA date,
    DATAFINALFOLHA date,
    CODIGOPERCALCCOMPL integer,
    DATAPGTO date,
    DATAPGTODIRET date,
    SEQ integer,
    TIPODCTOCOMPL smallint,
    CODIGOPERCALCULOAGRUPADOR integer,
    TIPOINTEGRACAO smallint,
    constraint PKPERIODOCALCULO primary key (CODIGOEMPRESA, CODIGOPERCALCULO)
);

create table PERIODOCALCULOOUTINF (
    CODIGOEMPRESA integer not null,
    CODIGOPERCALCULO integer not null,
    PERIODOINICIAL date,
    PERIODOFINAL date,
    DATAHOMOLG date,
    constraint PKPERIODOCALCULOOUTINF primary key (CODIGOEMPRESA, CODIGOPERCALCULO)
);

create table PROVISAO13 (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    COMPET date not null,
    AVOS smallint,
    ORIGEMDADO smallint,
    SALBASE numeric(18,2),
    ADICIONAL numeric(18,2),
    MEDIAHORAEXTRA numeric(18,2),
    MEDIAVALORVAR numeric(18,2),
    AJUSTE numeric(18,2),
    MES numeric(18,2),
    SALDO numeric(18,2),
    PAGO numeric(18,2),
    INDENIZ numeric(18,2),
    ADIANT numeric(18,2),
    DIFERPGTO numeric(18,2),
    AJUSTEINSS numeric(18,2),
    MESINSS numeric(18,2),
    SALDOINSS numeric(18,2),
    PAGOINSS numeric(18,2),
    DIFERPGTOINSS numeric(18,2),
    AJUSTEFGTS numeric(18,2),
    MESFGTS numeric(18,2),
    SALDOFGTS numeric(18,2),
    PAGOFGTS numeric(18,2),
    INDENIZFGTS numeric(18,2),
    DIFERPGTOFGTS numeric(18,2),
    AJUSTEPIS numeric(18,2),
    MESPIS numeric(18,2),
    SALDOPIS numeric(18,2),
    PAGOPIS numeric(18,2),
    DIFERPGTOPIS numeric(18,2),
    ADIANTFGTS numeric(18,2),
    INDENIZPIS numeric(18,2),
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    constraint PKPROVISAO13 primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPET)
);

create table PROVISAOFERIAS (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    COMPET date not null,
    ORIGEMDADO smallint,
    AVOS smallint,
    SALBASE numeric(18,2),
    ADICIONAL numeric(18,2),
    MEDIAHORAEXTRA numeric(18,2),
    MEDIAVALORVAR numeric(18,2),
    AJUSTE numeric(18,2),
    MES numeric(18,2),
    SALDO numeric(18,2),
    FERIASPAGAS numeric(18,2),
    DIFERPGTO numeric(18,2),
    AJUSTE1TERC numeric(18,2),
    MES1TERC numeric(18,2),
    SALDO1TERC numeric(18,2),
    FERIASPAGAS1TERC numeric(18,2),
    AJUSTEINSS numeric(18,2),
    MESINSS numeric(18,2),
    SALDOINSS numeric(18,2),
    FERIASPAGASINSS numeric(18,2),
    DIFERPGTOINSS numeric(18,2),
    AJUSTEFGTS numeric(18,2),
    MESFGTS numeric(18,2),
    SALDOFGTS numeric(18,2),
    FERIASPAGASFGTS numeric(18,2),
    DIFERPGTOFGTS numeric(18,2),
    MESPIS numeric(18,2),
    SALDOPIS numeric(18,2),
    FERIASPAGASPIS numeric(18,2),
    DIFERPGTOPIS numeric(18,2),
    AJUSTEPIS numeric(18,2),
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    constraint PKPROVISAOFERIAS primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, COMPET)
);

create table QTDEVTRANSP (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    COMPET date,
    CODIGOESCVT integer,
    SALDOCARTAO numeric(18,2)
);

create table QTDEVTRANSPDET (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    COMPET date,
    DATA date,
    CODIGOLINHAVT integer,
    QTDEPASSE integer,
    VALORPASSE numeric(18,2)
);

create table RECIBOFERIAS (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    DATAINICIALFERIAS date not null,
    DATAFINALFERIAS date,
    DATAABONO date,
    PAGAADTO13 smallint,
    DATAPGTO date,
    DESCADTO smallint,
    FORMAGERACAO smallint,
    DIASDOBROFERIAS smallint,
    DIASDOBROABONO smallint,
    TIPORECIBO smallint,
    DATARETORNOFERIAS date,
    DATAAVISO date,
    DATASOLICABONO date,
    DIASABONO numeric(18,2),
    DIASFERIAS numeric(18,2),
    DIASREMUN smallint,
    DESCONTPARCELA smallint,
    NUMEROPARCELA integer,
    COMPETINICIAL date,
    DIASPREMIO smallint,
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint,
    SEQRECIBOFERIAS integer,
    CONCESSAOABONO smallint,
    constraint PKRECIBOFERIAS primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, DATAINICIALFERIAS)
);

create table RECIBOINTERMITENTE (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    SEQRECIBOINTERMITENTE integer,
    COMPET date,
    DATAPGTO date,
    GEROUTRANSACAOESOCIAL1200 smallint,
    GEROUTRANSACAOESOCIAL1210 smallint,
    CODIGOCONVOCACAO integer,
    CODIGOTIPOCALC integer
);

create table RESCISAO (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    COMPLEMENTAR smallint not null,
    TIPORESCISAO smallint,
    CODIGOCAUSA integer,
    CODIGOSAQUE varchar(10),
    TIPOAFASTSEFIP varchar(2),
    TIPOAFASTCAGED smallint,
    TIPOAFASTRAIS smallint,
    CODIGOMOTDEM integer,
    DATARESC date,
    DATAAVPREVIO date,
    DATAPGTORESC date,
    DIASTRAB smallint,
    DIASAVINDEN smallint,
    DIASAVREAV smallint,
    DIASESTABIL smallint,
    DIASGRATIF smallint,
    SALFINAL numeric(18,2),
    FGTSMESANT numeric(18,2),
    AVOSFERIASPROP smallint,
    AVOSFERIASIND smallint,
    CODIGOFPAS integer,
    CODIGOOUTEMP integer,
    SALDOFGTS numeric(18,2),
    REMMESANT numeric(18,2),
    REMMESANT13 numeric(18,2),
    VALORMESANT numeric(18,2),
    REMMESANTRECOL numeric(18,2),
    REMMESANT13RECOL numeric(18,2),
    VALORMESANTRECOL numeric(18,2),
    REMMES numeric(18,2),
    REMMES13 numeric(18,2),
    VALORMES numeric(18,2),
    REMMESRECOL numeric(18,2),
    REMMES13RECOL numeric(18,2),
    VALORMESRECOL numeric(18,2),
    REMINDEN numeric(18,2),
    REMINDEN13 numeric(18,2),
    VALORINDEN numeric(18,2),
    REMINDENRECOL numeric(18,2),
    REMINDEN13RECOL numeric(18,2),
    VALORINDENRECOL numeric(18,2),
    REMMULTA numeric(18,2),
    VALORMULTA numeric(18,2),
    REMMULTARECOL numeric(18,2),
    VALORMULTARECOL numeric(18,2),
    BASEINSS numeric(18,2),
    DEDUCAO numeric(18,2),
    SALFAMILIA numeric(18,2),
    FGTSRECOL numeric(18,2),
    VALORINSS numeric(18,2),
    REMUNRESCISAO numeric(18,2),
    REMUNSEGDESEMPANT numeric(18,2),
    REMUNSEGDESEMPPEN numeric(18,2),
    REMUNSEGDESEMPULT numeric(18,2),
    REMUNULT6MESES numeric(18,2),
    DATACALCATRASOGRFC date,
    JAMMESANT numeric(18,2),
    JAMMES numeric(18,2),
    JAMINDEN numeric(18,2),
    JAMMULTA numeric(18,2),
    DATAHOMOLOGRESC date,
    LOCALHOMOLOGRESC varchar(50),
    REPOSICAOVAGA smallint,
    NOVOEMPREGOAVPREVIO smallint,
    DISPENSAAVPREVIO smallint,
    CUMPRIUJORNADAINTEGRALSEMAFAST smallint,
    JORNADATRABSABCOMPENSEMAFAST smallint,
    AVISOPREVIO smallint,
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint,
    EMPRESTIMOGARANTIAFGTS SIMNAO,
    MATRICULACONSIGNATARIAFGTS varchar(30),
    NUMEROCONTRATOEMPRESTIMOFGTS varchar(30),
    AVOS13PROP integer,
    constraint PKRESCISAO primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPLEMENTAR)
);

create table RESCISAOEVENTO (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    COMPLEMENTAR smallint,
    CODIGOEVENTO integer,
    BASEEVENTO numeric(18,2),
    REFEREVENTO double precision,
    VALOREVENTO numeric(18,2),
    ORIGEMDADO smallint
);

create table TABELAINSS (
    CODIGOTABINSS integer not null,
    CATEGORIACONTRIBUINTE smallint,
    VALORMINRECOL numeric(18,2),
    DESCRTABINSS varchar(50),
    constraint PKTABELAINSS primary key (CODIGOTABINSS)
);

create table TABELAINSSPER (
    CODIGOTABINSS integer not null,
    DATAINICIAL date not null,
    SALARIOMINIMO numeric(18,2),
    SALARIOCONTRIB numeric(18,2),
    ORIGEMDADO smallint,
    constraint PKTABELAINSSPER primary key (CODIGOTABINSS, DATAINICIAL)
);

create table TABELAIRRF (
    DATAINICIAL date not null,
    VALORMINRECOL numeric(18,2),
    DEDUCAODEPENDENTE numeric(18,2),
    constraint PKTABELAIRRF primary key (DATAINICIAL)
);

create table TERCEIROPGTO (
    CODIGOEMPRESA integer not null,
    CODIGOTERC integer not null,
    COMPET date not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    CLASSIFORGAN varchar(20),
    SIGLAESTADO varchar(2),
    CODIGOMUNIC integer,
    DESCRSERVICO varchar(50),
    NUMERORPA varchar(20),
    VALORBRUTO numeric(18,2),
    GPSORIGEM smallint,
    PERCGPS numeric(18,4),
    CODIGOIMPOSTOGPS integer,
    VARIACAOIMPOSTOGPS integer,
    CODIGOOUTEMP integer,
    CODIGOCENTROCUSTO bigint,
    CODIGOLOCALCTB integer,
    ORIGEMDADO smallint,
    VALORISS numeric(18,2),
    OUTROSDESC numeric(18,2),
    VALORINSS numeric(18,2),
    ACRESSAT numeric(18,2),
    BASEIRRF numeric(18,2),
    RENDIMENTOISENTO numeric(18,2),
    PENSAOJUD numeric(18,2),
    DEDUCAOINSS numeric(18,2),
    IRRETIDO numeric(18,2),
    CONTRIBTERC numeric(18,2),
    DATAPGTO date,
    CODIGOIMPOSTOIRRF integer,
    VARIACAOIMPOSTOIRRF integer,
    NUMERODEPENDIR integer,
    GEROUTRANSACAOESOCIAL1200 SIMNAO,
    GEROUTRANSACAOESOCIAL1210 SIMNAO,
    constraint PKTERCEIROPGTO primary key (CODIGOEMPRESA, CODIGOTERC, COMPET, SEQ)
);

-- Rows may differ in CODIGOPROCESSOJUDADM alone, which may be null: no key.
create table TERCEIROPGTOSERVICO (
    CODIGOEMPRESA integer,
    CODIGOTERC integer,
    COMPET date,
    SEQ integer,
    CODIGOSERVICO integer,
    CODIGOPROCESSOJUDADM integer,
    VALOR numeric(18,2),
    VALORRETIDO numeric(18,2)
);

create table TIPOCALCULO (
    CODIGOTIPOCALC integer not null,
    DESCRTIPOCALC varchar(50),
    constraint PKTIPOCALCULO primary key (CODIGOTIPOCALC)
);
