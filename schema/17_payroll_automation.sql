-- Automatic payroll runs and eSocial transactions.

-- One payslip file for each employee: the first five columns repeat.
create table CALCAUTOARQPELVO (
    CODIGOCONFIG integer,
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    COMPETENCIA date,
    ETAPA integer,
    ARQUIVO varchar(500),
    NOMEEMPRESA varchar(100),
    CNPJ varchar(18),
    STATUS varchar(20),
    ENVIAAUT smallint,
    EMPRESA varchar(20),
    GUIA varchar(100),
    TIPO varchar(50),
    DORVIK varchar(5),
    EMAILFUNC varchar(100),
    CODIGOPERCALCULO integer,
    NOMERELATORIO varchar(100)
);

create table CALCAUTOETAPAEMP (
    CODIGOCONFIG integer not null,
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    ETAPA varchar(50),
    STATUS varchar(1),
    DATAHORA timestamp,
    constraint PKCALCAUTOETAPAEMP primary key (CODIGOCONFIG, CODIGOEMPRESA, SEQ)
);

create table CALCAUTOETAPAEMPMENSAGEM (
    CODIGOCONFIG integer not null,
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    SEQMENSAGEM integer not null,
    MENSAGEM varchar(500),
    constraint PKCALCAUTOETAPAEMPMENSAGEM primary key (CODIGOCONFIG, CODIGOEMPRESA, SEQ, SEQMENSAGEM)
);

create table CFGCALCAUTOCALCULO (
    CODIGOCONFIG integer not null,
    POSSUICOMPLEMENTARTIPOADIANT smallint,
    RECALCULAR smallint,
    EVENTOSCALCAUTOGERAR varchar(250),
    TIPOCALCULO varchar(50),
    DATAPGTODECIMOAD date,
    MESCOMPETDECIMOAD smallint,
    DATAPGTODECIMOINT date,
    MESCOMPETDECIMOINT smallint,
    DATAPGTOABONO date,
    MESCOMPETABONO smallint,
    DATAPGTOADIANTAMENTO date,
    MESCOMPETADIANTAMENTO smallint,
    DATAPGTODISTLUCROS date,
    MESCOMPETDISTLUCROS smallint,
    DATAPGTOPLR date,
    MESCOMPETPLR smallint,
    CFGCALCAUTOCALCULORR varchar(250),
    constraint PKCFGCALCAUTOCALCULO primary key (CODIGOCONFIG)
);

create table CFGCALCAUTOEXPORTSAL (
    CODIGOCONFIG integer not null,
    BANCO varchar(50),
    EXPORTHOLERIT smallint,
    TIPOEVENTOOUTROS smallint,
    SALARIOPROFESSOR smallint,
    DETPLANOSAUDE smallint,
    TIPOOPERACAO smallint,
    QUALBANCO smallint,
    IGNORABANCO smallint,
    PENSAOJUD smallint,
    TIPOCONTA smallint,
    VALORLIQDE numeric(18,2),
    VALORLIQATE numeric(18,2),
    GERARSEPFILIAL smallint,
    IMPRIMIRREL smallint,
    constraint PKCFGCALCAUTOEXPORTSAL primary key (CODIGOCONFIG)
);

create table CFGCALCAUTOGERCONTABEIS (
    CODIGOCONFIG integer not null,
    CALCULOPROVISOES smallint,
    CFGCALCAUTOPROVISOESRR varchar(250),
    REGRADATALANCAMENTO smallint,
    DIAMESLANCAMENTO smallint,
    UTILIZACONTABILIZACAO smallint,
    TIPOCONTABILIZACAO smallint,
    TIPOARQTEXTO smallint,
    CFGCALCAUTOCONTABILIZACAORR varchar(250),
    constraint PKCFGCALCAUTOGERCONTABEIS primary key (CODIGOCONFIG)
);

create table CFGCALCAUTOGPS (
    CODIGOCONFIG integer not null,
    COMPVALORPRODUTORRURAL smallint,
    RECINDIVIDUAL smallint,
    IMPCODIGOEMPR smallint,
    IMPGPSPAGA smallint,
    IMPINFERIORLIM smallint,
    IMPREMUN smallint,
    IMPVALORTOTAL smallint,
    MODELOIMP smallint,
    OMITEOBS smallint,
    QTDCOPIAS smallint,
    IMPREMUNTERCFUNC smallint,
    IGNORAROUTRASENTIDADES smallint,
    ORDEMDEBITOIMPGPS smallint,
    TIPOGPS smallint,
    ENVIOAUTOPELVO smallint,
    TIPOENVIOPELVO smallint,
    CFGCALCAUTOGPSRR varchar(250),
    constraint PKCFGCALCAUTOGPS primary key (CODIGOCONFIG)
);

create table CFGCALCAUTOGUIASFEDERAIS (
    CODIGOCONFIG integer not null,
    LIMITEINFERIORIMPRESSAODARF smallint,
    SITUACAODARF smallint,
    LINHADIVISORIADARF smallint,
    IMPRIMIRVALORTOTALDARF smallint,
    MODELODARF smallint,
    QTDVIASDARF smallint,
    IMPOBSERVACAODARF smallint,
    OBSERVACAODARF varchar(250),
    IMPRIMECOMPETIRRF smallint,
    PROCESSARIRRF smallint,
    FILTROCALCIRRF varchar(250),
    FORMAGERACAOTERCEIROIRRF smallint,
    ENVIOAUTOPELVO smallint,
    TIPOENVIOPELVO smallint,
    CFGCALCAUTOIRRFRR varchar(250),
    CODIGOIMPOSTOPIS varchar(10),
    VARIACAOIMPOSTOPIS varchar(10),
    CFGCALCAUTOPISRR varchar(250),
    constraint PKCFGCALCAUTOGUIASFEDERAIS primary key (CODIGOCONFIG)
);

create table CFGCALCAUTOHOLERITE (
    CODIGOCONFIG integer not null,
    ENVIOAUTOPELVO smallint,
    TIPOENVIOPELVO smallint,
    PLATAFORMAPELVO smallint,
    CFGCALCAUTOHOLERITERR varchar(250),
    constraint PKCFGCALCAUTOHOLERITE primary key (CODIGOCONFIG)
);

create table CFGCALCAUTOINICIAL (
    CODIGOCONFIG integer not null,
    DESCRICAOCONFIG varchar(100),
    CODIGOEMPRESACFG integer,
    CODIGOGRUPOPROC integer,
    PASTAARQUIVOS varchar(250),
    PERFILCALCULO smallint,
    PASSOSEXECUCAO varchar(250),  -- names joined by ";"
    constraint PKCFGCALCAUTOINICIAL primary key (CODIGOCONFIG)
);

create table CFGCALCAUTORRHOLERITE (
    CODIGOCONFIG integer not null,
    constraint PKCFGCALCAUTORRHOLERITE primary key (CODIGOCONFIG)
);

create table CFGCALCAUTOSEFIP (
    CODIGOCONFIG integer not null,
    GERARARQSEPARADOSEFIP smallint,
    CODIGORESPARQ integer,
    CODIGOCONTATO integer,
    TIPOARQUIVO smallint,
    MODALIDADEARQUIVO smallint,
    FPAS varchar(20),
    GERARPRODUTORRURAL smallint,
    ORGANOGRAMA varchar(250),
    CODIGOIMPOSTO varchar(10),
    VARIACAOIMPOSTO varchar(10),
    CFGCALCAUTOSEFIPRR varchar(250),
    constraint PKCFGCALCAUTOSEFIP primary key (CODIGOCONFIG)
);

create table CFGCALCAUTOSINDICAL (
    CODIGOCONFIG integer not null,
    TIPOGRCS smallint,
    ENVIOAUTOPELVO smallint,
    TIPOENVIOPELVO smallint,
    CFGCALCAUTOSINDICALRR varchar(250),
    constraint PKCFGCALCAUTOSINDICAL primary key (CODIGOCONFIG)
);

create table ESOCIALCFG (
    CODIGOEMPRESA integer not null,
    DATAINICIAL date not null,
    FASEAMENTO varchar(2),
    TIPOAMBIENTE smallint,  -- 1 = production
    constraint PKESOCIALCFG primary key (CODIGOEMPRESA, DATAINICIAL)
);

create table ESOCIALDADOS (
    CODIGOEMPRESA integer,
    CODIGOESOCIALTRANSACAO bigint,
    COMPET date,
    TABELA varchar(50),
    CAMPO varchar(50),
    VALOR varchar(4000)
);

create table ESOCIALDADOSS1200 (
    CODIGOEMPRESA integer,
    CODIGOESOCIALTRANSACAO bigint,
    COMPET date,
    INDAPURACAO smallint,
    CPFFUNC varchar(20)
);

create table ESOCIALDADOSS1210 (
    CODIGOEMPRESA integer,
    CODIGOESOCIALTRANSACAO bigint,
    COMPET date,
    CPFFUNC varchar(20)
);

create table ESOCIALDADOSS1299 (
    CODIGOEMPRESA integer,
    CODIGOESOCIALTRANSACAO bigint,
    COMPET date
);

create table ESOCIALFASEAMENTO (
    TIPOAMBIENTE integer not null,
    CODIGOFASEAMENTO integer not null,
    TIPOEVENTO integer not null,
    DATA date,
    DATAENVIO date,
    constraint PKESOCIALFASEAMENTO primary key (TIPOAMBIENTE, CODIGOFASEAMENTO, TIPOEVENTO)
);

create table ESOCIALIDEDMDEVS1210 (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    CODIGOPERCALCULO integer not null,
    IDEDMDEVMENSAL varchar(30),
    IDEDMDEVRESCISAO varchar(30),
    constraint PKESOCIALIDEDMDEVS1210 primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOPERCALCULO)
);

create table ESOCIALPRECED (
    ESCRITURACAO smallint,
    EVENTO varchar(30),
    ORDEM smallint,
    UTILIZANOVAESTRUTURADADOS smallint,
    HORARIOINICIALDIAATUAL varchar(10),
    DIAUTILMESSUBSEQUENTE smallint
);

create table ESOCIALPRECEDREGRA (
    ESCRITURACAO integer,
    EVENTO varchar(30),
    SEQ integer,
    EVENTOPRECED varchar(30),
    REGRAPRECED varchar(4000)
);

create table ESOCIALTRANSACAO (
    CODIGOEMPRESA integer not null,
    CODIGOESOCIALTRANSACAO bigint not null,
    ESCRITURACAO smallint,
    DATA date,
    OPERACAO smallint,
    TRACK varchar(50),
    EVENTO varchar(30),
    STATUS smallint,  -- 0 scheduled, 1 on demand
    TIPOENVIO smallint,
    ORIGEMTRANSACAO smallint,
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    DATAENVIO timestamp,
    DATAINICIALENVIO timestamp,
    CODIGOESOCIALTRANSACAORETIF bigint,
    TIPOAMBIENTE smallint,
    EVENTOLOTE varchar(30),
    CODIGOESOCIALTRANSACAOLOTE bigint,
    CODIGOESOCIALTRANSACAOPRECED bigint,
    DATAINICIOVALIDADE date,
    ORIGEMDADO smallint,
    VERSAOLEIAUTEESOCIAL integer,
    constraint PKESOCIALTRANSACAO primary key (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO)
);

create table ESOCIALTRANSACAORETORNO (
    CODIGOEMPRESA integer,
    CODIGOESOCIALTRANSACAO bigint,
    CODIGOOCORRENCIA integer,
    SEQ integer,
    MENSAGEMUSUARIO blob sub_type text
);

create table ESOCIALXML (
    CODIGOEMPRESA integer not null,
    CODIGOESOCIALTRANSACAO bigint not null,
    XML blob sub_type text,
    constraint PKESOCIALXML primary key (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO)
);

create table IMPPORTALESOCIALETAPAS (
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    CODIGOETAPA integer,
    STATUS smallint,
    DATAHORA timestamp,
    constraint PKIMPPORTALESOCIALETAPAS primary key (CODIGOEMPRESA, SEQ)
);

create table IMPPORTALESOCIALETAPASMENSA (
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    SEQMENSAGEM integer not null,
    CODIGOETAPA integer,
    MENSAGEM varchar(250),
    constraint PKIMPPORTALESOCIALETAPASMENSA primary key (CODIGOEMPRESA, SEQ, SEQMENSAGEM)
);

create table IMPPORTALESOCIALS1000 (
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    CODIGOETAPA integer not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    INSCRICAOFEDERAL varchar(18),
    RAZAOSOCIAL varchar(150),
    CLASSIFTRIB integer,
    INDICATIVOMEEPP varchar(30),
    CODIGONATURJURID integer,
    REGISTROINFORMAT varchar(30),
    INDCOOPERATIVA varchar(30),
    INDCONSTRUTORA varchar(30),
    DESNONERAFOLHA varchar(30),
    INDENTIDADEEDUCATIVA varchar(30),
    INDEMPTRABALHOTEMPORARIO varchar(30),
    NUMEROEMPTRABALHOTEMPORARIO varchar(30),
    CPFCONTATO varchar(30),
    NOMECONTATO varchar(100),
    TELEFONEFIXOCONTATO varchar(30),
    TELEFONECELULARCONTATO varchar(30),
    EMAILCONTATO varchar(100),
    CNPJDESENVSOFTWARE varchar(30),
    RAZAOSOCIALDESENVSOFTWARE varchar(150),
    NOMECONTATODESENVSOFTWARE varchar(100),
    TELEFONEDESENVSOFTWARE varchar(30),
    EMAILDESENVSOFTWARE varchar(100),
    INDSITUACAOPJ integer,
    INDOPCAORURAL integer,
    GRUPO integer,
    IDEVENTO varchar(50),
    RECIBOEVENTO varchar(50),
    ORIGEMEVENTO integer,
    VERSAOPROCESSO varchar(30),
    STATUS smallint,
    constraint PKIMPPORTALESOCIALS1000 primary key (CODIGOEMPRESA, SEQ, CODIGOETAPA, DATAINICIAL)
);

create table IMPPORTALESOCIALS1005 (
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    CODIGOETAPA integer not null,
    TIPOINSCRICAO integer not null,
    INSCRICAO varchar(30) not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    NOMESTAB varchar(150),
    CNAE varchar(30),
    RAT double precision,
    FAP double precision,
    RATAJUSTADA varchar(30),
    INCLUIRPROCESSOADMINRAT integer,
    TIPOPROCESSORAT integer,
    NUMEROPROCESSORAT varchar(30),
    CODIGOSUSPENSAORAT varchar(30),
    INCLUIRPROCESSOADMINFAP integer,
    TIPOPROCESSOFAP integer,
    NUMEROPROCESSOFAP varchar(30),
    CODIGOSUSPENSAOFAP varchar(30),
    TIPOREGISTROPONTO integer,
    INCLUIRAPRENDIZ integer,
    INDICATIVOAPRENDIZ integer,
    NUMEROPROCESSOAPRENDIZ varchar(30),
    CONTRATOAPRENDIZ integer,
    INCLUIRDEFICIENCIA integer,
    INDICATIVODEFICIENCIA integer,
    NUMEROPROCESSODEFICIENCIA varchar(30),
    IDEVENTO varchar(50),
    RECIBOEVENTO varchar(50),
    ORIGEMEVENTO integer,
    VERSAOPROCESSO varchar(30),
    STATUS smallint,
    constraint PKIMPPORTALESOCIALS1005 primary key (CODIGOEMPRESA, SEQ, CODIGOETAPA, TIPOINSCRICAO, INSCRICAO, DATAINICIAL)
);

create table IMPPORTALESOCIALS1020 (
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    CODIGOETAPA integer not null,
    CODIGOLOTACAO varchar(30) not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    TIPOLOTACAO integer,
    TIPOINSCRICAO varchar(30),
    NUMEROINSRICAO varchar(30),
    FPAS varchar(30),
    CODIGOCONVTERCEIROS varchar(30),
    CODIGOCONVTERCEIROSSUSPENSO varchar(30),
    TIPOINSCRICAOCONTRATANTE varchar(30),
    NUMEROINSRICAOCONTRATANTE varchar(30),
    TIPOINSCRICAOPROPRIETARIO varchar(30),
    NUMEROINSRICAOPROPRIETARIO varchar(30),
    IDEVENTO varchar(50),
    RECIBOEVENTO varchar(50),
    ORIGEMEVENTO integer,
    VERSAOPROCESSO varchar(30),
    STATUS smallint,
    constraint PKIMPPORTALESOCIALS1020 primary key (CODIGOEMPRESA, SEQ, CODIGOETAPA, CODIGOLOTACAO, DATAINICIAL)
);

create table IMPPORTALESOCIALS1030 (
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    CODIGOETAPA integer not null,
    CODIGOCARGO varchar(30) not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    DESCRICAOCARGO varchar(150),
    CODIGOCBO varchar(30),
    IDEVENTO varchar(50),
    RECIBOEVENTO varchar(50),
    ORIGEMEVENTO integer,
    VERSAOPROCESSO varchar(30),
    STATUS smallint,
    constraint PKIMPPORTALESOCIALS1030 primary key (CODIGOEMPRESA, SEQ, CODIGOETAPA, CODIGOCARGO, DATAINICIAL)
);

create table IMPPORTALESOCIALS1040 (
    CODIGOEMPRESA integer not null,
    SEQ integer not null,
    CODIGOETAPA integer not null,
    CODIGOFUNCAO varchar(30) not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    DESCRICAOFUNCAO varchar(150),
    CODIGOCBO varchar(30),
    IDEVENTO varchar(50),
    RECIBOEVENTO varchar(50),
    ORIGEMEVENTO integer,
    VERSAOPROCESSO varchar(30),
    STATUS smallint,
    constraint PKIMPPORTALESOCIALS1040 primary key (CODIGOEMPRESA, SEQ, CODIGOETAPA, CODIGOFUNCAO, DATAINICIAL)
);
