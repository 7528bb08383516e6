-- Products, CFOPs, fiscal operations and the rules that relate them.

create table ANEXORSOPERACAOFIS (
    CODIGOOPERACAOFIS bigint,
    TIPOANEXO smallint,
    CODIGOANEXO varchar(20)
);

create table AUDITORLCTOFISENTPISCOFINS (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISENT bigint not null,
    SEQ integer not null,
    AUDITADOPISCOFINS smallint,
    constraint PKAUDITORLCTOFISENTPISCOFINS primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISENT, SEQ)
);

create table AUDITORLCTOFISENTPRODUTO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISENT bigint not null,
    SEQ integer not null,
    AUDITADOICMS smallint,
    AUDITADOIPI smallint,
    constraint PKAUDITORLCTOFISENTPRODUTO primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISENT, SEQ)
);

create table AUDITORLCTOFISENTSUBSTRIBUT (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISENT bigint not null,
    SEQ integer not null,
    AUDITADOSUBTRIB smallint,
    AUDITADOPRECOPAUTA smallint,
    constraint PKAUDITORLCTOFISENTSUBSTRIBUT primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISENT, SEQ)
);

create table AUDITORLCTOFISSAIPISCOFINS (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    AUDITADOPISCOFINS smallint,
    constraint PKAUDITORLCTOFISSAIPISCOFINS primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, SEQ)
);

create table AUDITORLCTOFISSAIPRODUTO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    AUDITADOICMS smallint,
    AUDITADOIPI smallint,
    constraint PKAUDITORLCTOFISSAIPRODUTO primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, SEQ)
);

create table AUDITORLCTOFISSAISUBSTRIBUT (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    AUDITADOSUBTRIB smallint,
    AUDITADOPRECOPAUTA smallint,
    constraint PKAUDITORLCTOFISSAISUBSTRIBUT primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, SEQ)
);

create table AUDITORREGRAPISCOFINSENT (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPRODUTO bigint not null,
    CODIGOCFOP integer not null,
    SEQ integer not null,
    DATAVIGENCIA date not null,
    DATAFIM date,  -- null = open
    CODIGOPESSOA bigint,
    CODIGOCST integer,
    ALIQPIS double precision,
    ALIQCOFINS double precision,
    TIPOCREDITO varchar(20),
    CONTACTBEFDDES varchar(10),
    constraint PKAUDITORREGRAPISCOFINSENT primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO, CODIGOCFOP, SEQ, DATAVIGENCIA)
);

create table AUDITORREGRAPISCOFINSSAI (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPRODUTO bigint not null,
    CODIGOCFOP integer not null,
    SEQ integer not null,
    DATAVIGENCIA date not null,
    DATAFIM date,  -- null = open
    CODIGOPESSOA bigint,
    CODIGOCST integer,
    ALIQPIS double precision,
    ALIQCOFINS double precision,
    TIPODEBITO varchar(20),
    CONTACTBEFDREC varchar(10),
    constraint PKAUDITORREGRAPISCOFINSSAI primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO, CODIGOCFOP, SEQ, DATAVIGENCIA)
);

create table AUDITORREGRASUBTRIB (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CODIGOPRODUTO bigint,
    CODIGOPESSOA bigint,
    CODIGOCFOP integer,
    SIGLAESTADO varchar(2),
    SEQ integer,
    DATAVIGENCIA date,
    ALIQICMSINTERNA numeric(18,4),
    MVA numeric(18,4),
    VALORPRECOPAUTA numeric(18,4)
);

create table AUDITORRELACPRODCARACESTAD (
    CODIGOEMPRESA integer not null,
    CODIGOPRODUTO bigint not null,
    SIGLAESTADODESTINO varchar(2) not null,
    SIGLAESTADOORIGEM varchar(2) not null,
    CODBARRA varchar(20),
    CODIGONCM varchar(12),
    CODIGOCEST integer,
    CARACICMS varchar(255),
    CARACPIS varchar(255),
    DATAHORACARAC timestamp,
    constraint PKAUDITORRELACPRODCARACESTAD primary key (CODIGOEMPRESA, CODIGOPRODUTO, SIGLAESTADODESTINO, SIGLAESTADOORIGEM)
);

create table AUDITORRELACPRODUTOCARAC (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPRODUTO bigint not null,
    CODIGOCARACTERISTICA integer,
    CODIGOEXTIPI varchar(10),
    CONFIGCEST varchar(10),
    CONFIGEXTIPI varchar(10),
    CONFIGCARAC varchar(10),
    CODIGONCM varchar(20),
    constraint PKAUDITORRELACPRODUTOCARAC primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO)
);

create table CFGCFOP (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    ALIQICMS numeric(18,2),
    ALIQISS numeric(18,2),
    REGRABASEICMS varchar(100),
    REGRABASEIPI varchar(100),
    REGRABASEISS varchar(100),
    DESTINODIFICMS smallint,
    DESTINODIFIPI smallint,
    DESTINODIFISS smallint,
    CODIGOHISTFIS integer,
    CODIGOTIPODCTOSINTEGRA integer,
    CDMODELO varchar(2),
    constraint PKCFGCFOP primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP)
);

create table CFGESTABPRO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    FORMAENTREGA varchar(1),  -- null = 2
    constraint PKCFGESTABPRO primary key (CODIGOEMPRESA, CODIGOESTAB)
);

create table CFGNCMBENEFJUDIC (
    CODIGOEMPRESA integer not null,
    CODIGONCM varchar(10) not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    ALIQUOTA double precision,
    constraint PKCFGNCMBENEFJUDIC primary key (CODIGOEMPRESA, CODIGONCM, DATAINICIAL)
);

create table CFGNCMCONTRIBUICAOPREV (
    CODIGONCM varchar(10) not null,  -- 2 to 8 digits without points, or "1901Ex01"
    DATAINICIAL date not null,
    DATAFINAL date,
    EXCECOES varchar(1000),
    ALIQUOTA double precision,
    constraint PKCFGNCMCONTRIBUICAOPREV primary key (CODIGONCM, DATAINICIAL)
);

create table CFGOPERACAOCONTRIBUICAOPREV (
    CODIGOOPERACAOFIS bigint not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    CODIGOATIVIDADE varchar(8),  -- eight digits
    ALIQUOTA double precision,
    constraint PKCFGOPERACAOCONTRIBUICAOPREV primary key (CODIGOOPERACAOFIS, DATAINICIAL)
);

create table CFOP (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,  -- four or seven digits
    DESCRCFOP varchar(100),
    CONTACTBEFD varchar(20),
    DESCRCOMPLCFOP varchar(2000),
    APURAICMS SIMNAO,
    APURAISS SIMNAO,
    APURAIPI SIMNAO,
    APURAFUNRURAL SIMNAO,
    APURASUBTRIBUT SIMNAO,
    APURAPISCOFINSOUTROS SIMNAO,
    APURAIRRFRET SIMNAO,
    APURAIRPJRET SIMNAO,
    APURAINSSRET SIMNAO,
    APURAISSQNRET SIMNAO,
    APURAPISCOFINSCSLLRET SIMNAO,
    EXVALORADICIONAL integer,
    ALIQIRRFRET numeric(18,2),
    ALIQIRPJRET numeric(18,2),
    ALIQINSSRET numeric(18,2),
    ALIQISSQNRET numeric(18,2),
    ALIQPISRET numeric(18,2),
    ALIQCOFINSRET numeric(18,2),
    ALIQCSLLRET numeric(18,2),
    REGRABASEEXVALORADICIONAL varchar(100),
    CSTPISCOFINS integer,
    FINALIDADE smallint,  -- 0 and 4 = ordinary
    DETALHARITEMNF SIMNAO,
    DETALHARDUPLICATA SIMNAO,
    DETALHARDMED SIMNAO,
    DETALHARDIFALFCP SIMNAO,
    CODIGOTABCTBFISVLRCONTABIL integer,
    CODIGOTABCTBFISICMS integer,  -- 0 = none
    CODIGOTABCTBFISISS integer,  -- 0 = none
    CODIGOTABCTBFISIPI integer,  -- 0 = none
    CODIGOTABCTBFISFUNRURAL integer,  -- 0 = none
    CODIGOTABCTBFISSUBTRIBUT integer,  -- 0 = none
    CODIGOTABCTBFISPIS integer,  -- 0 = none
    CODIGOTABCTBFISCOFINS integer,  -- 0 = none
    CODIGOTABCTBFISIRRFRET integer,  -- 0 = none
    CODIGOTABCTBFISIRPJRET integer,  -- 0 = none
    CODIGOTABCTBFISINSSRET integer,  -- 0 = none
    CODIGOTABCTBFISISSQNRET integer,  -- 0 = none
    CODIGOTABCTBFISPISRET integer,  -- 0 = none
    CODIGOTABCTBFISCOFINSRET integer,  -- 0 = none
    CODIGOTABCTBFISCSLLRET integer,  -- 0 = none
    constraint PKCFOP primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP)
);

create table CFOPCOMPL (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    CODIGOOPERACAOFIS bigint not null,
    CODIGOTABCTBFIS integer,
    constraint PKCFOPCOMPL primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS)
);

create table CFOPIMPOSTO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    CODIGOIMPOSTO integer not null,
    VARIACAOIMPOSTO integer not null,
    REGRABASECALCULO varchar(4000),  -- formula
    constraint PKCFOPIMPOSTO primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CODIGOIMPOSTO, VARIACAOIMPOSTO)
);

create table CFOPIMPOSTODF (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    VCV integer,
    VTB integer,
    BCO integer default 0,
    TIPOREGIMELEI integer,
    constraint PKCFOPIMPOSTODF primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP)
);

create table CFOPREGRA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    CODIGOOPERACAOFIS bigint not null,
    REGRAOPERACAOFIS varchar(4000),  -- formula
    constraint PKCFOPREGRA primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS)
);

create table CFOPST (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    CODIGOOPERACAOFIS bigint,
    CODIGOOBS0460 varchar(10),
    COMPLOBS0460 varchar(255),
    constraint PKCFOPST primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP)
);

create table GRADETRIBUTARIA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPRODUTO bigint not null,
    CLASSEFISCAL smallint not null,  -- 0 NC, 1 other
    SIGLAESTADO varchar(2) not null,
    CODIGOCFOP integer not null,
    CODIGOPESSOA bigint not null,
    CODIGOCFOPGRADE integer,
    CODIGONCM varchar(12),
    CODIGOCEST integer,
    ALIQPIS numeric(18,4),
    ALIQCOFINS numeric(18,4),
    ALIQICMS numeric(18,4),
    REDUCAOICMS numeric(18,4),
    PERCICMSDIF numeric(18,4),
    ALIQIPI numeric(18,4),
    IVA numeric(18,4),
    ALIQICMSST numeric(18,4),
    ALIQICMSSTCRED numeric(18,4),
    CSTPIS integer,
    CSTCOFINS integer,
    CSTICMS integer,
    CSTIPI integer,
    ENQUADIPI varchar(10),
    NATUREZARECISENTA varchar(10),
    TIPOBCPISCOFINS varchar(10),
    REGRAPADRAO smallint,
    REGRAEXCECAO smallint,
    DATAATUALIZACAO date,
    CSOSN varchar(4),
    REDUCAOST double precision,
    ALIQPISVALOR double precision,
    ALIQCOFINSVALOR double precision,
    constraint PKGRADETRIBUTARIA primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO, CLASSEFISCAL, SIGLAESTADO, CODIGOCFOP, CODIGOPESSOA)
);

create table GRADETRIBUTARIAEXCECAO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPRODUTO bigint not null,
    CLASSEFISCAL smallint not null,
    SIGLAESTADO varchar(2) not null,
    CODIGOCFOP integer not null,
    CODIGOPESSOA bigint not null,
    CODIGOCARACTERISTICA integer not null,
    DESCRICAOCARACTERISTICA varchar(255),
    CSTICMS integer,
    ALIQUOTAICMS double precision,
    BASEICMS double precision,
    VALORICMS double precision,
    REDUCAOICMS double precision,
    DIFERIMENTOICMS double precision,
    CSTPIS integer,
    ALIQUOTAPIS double precision,
    BASEPIS double precision,
    VALORPIS double precision,
    CSTCOFINS integer,
    ALIQUOTACOFINS double precision,
    BASECOFINS double precision,
    VALORCOFINS double precision,
    DATAATUALIZACAO timestamp,
    constraint PKGRADETRIBUTARIAEXCECAO primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO, CLASSEFISCAL, SIGLAESTADO, CODIGOCFOP, CODIGOPESSOA, CODIGOCARACTERISTICA)
);

create table GRUPOPRODUTO (
    CODIGOEMPRESA integer not null,
    CODIGOGRUPOPRODUTO integer not null,
    SIGLAESTADO varchar(2),
    INSCRESTAD varchar(25),
    CLASSIFGRUPOPRODUTO varchar(30),  -- levels separated by points
    TIPOGRUPOPRODUTO smallint,  -- 1 synthetic, 2 analytic
    DESCRGRUPOPRODUTO varchar(60),
    constraint PKGRUPOPRODUTO primary key (CODIGOEMPRESA, CODIGOGRUPOPRODUTO)
);

create table HISTORICOFIS (
    CODIGOHISTFIS integer not null,
    DESCRHISTFIS varchar(50),
    constraint PKHISTORICOFIS primary key (CODIGOHISTFIS)
);

create table GRUOPERACAOFIS (
    CODIGOGRUOPERACAOFIS integer not null,
    DESCRGRUOPERACAOFIS varchar(100),
    SIGLAESTADO varchar(2), -- null: of every state
    constraint PKGRUOPERACAOFIS primary key (CODIGOGRUOPERACAOFIS)
);

create table OPERACAOFIS (
    CODIGOOPERACAOFIS bigint not null,
    LANCAOUTRAOPE SIMNAO,
    DESCROPERACAOFIS varchar(150),
    CLASSIFOPERACAOFIS varchar(60),  -- ends in the line number
    CODIGOGRUOPERACAOFIS integer,
    LANCACFOP SIMNAO,
    LANCAOPECOMPL SIMNAO,
    constraint PKOPERACAOFIS primary key (CODIGOOPERACAOFIS)
);

create table OPERACAOFISITEM (
    CODIGOOPERACAOFIS bigint not null,
    CODIGOITEM smallint not null,
    DESCRITEM varchar(150),
    constraint PKOPERACAOFISITEM primary key (CODIGOOPERACAOFIS, CODIGOITEM)
);

create table OPERACAOFISAJUSTE (
    CODIGOOPERACAOFIS bigint not null,
    SEQ integer not null,
    TIPOAJUSTE integer not null,
    DATAINICIAL date,
    DATAFINAL date,
    CODIGOAJUSTE varchar(10),
    SIGLAESTADO varchar(2),
    constraint PKOPERACAOFISAJUSTE primary key (CODIGOOPERACAOFIS, SEQ, TIPOAJUSTE)
);

create table OPERACAOFISORDEM (
    COMPETENCIA date not null,
    VERSAOVALIDADOR varchar(60) not null,
    CODIGOOPERACAOFIS bigint not null,
    ORDEM integer,
    constraint PKOPERACAOFISORDEM primary key (COMPETENCIA, VERSAOVALIDADOR, CODIGOOPERACAOFIS)
);

-- Rows are inserted by position: no column may be added or moved.
create table PESSOARELACIONADA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPESSOA bigint not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    constraint PKPESSOARELACIONADA primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOPESSOA, DATAINICIAL)
);

create table PRECOMEDIOCONSFINAL (
    CODIGONCMPRODUTO varchar(20) not null,
    SEQ integer not null,
    DATAINICIAL date,
    DATAFINAL date,  -- null = still valid
    VALOR double precision,
    constraint PKPRECOMEDIOCONSFINAL primary key (CODIGONCMPRODUTO, SEQ)
);

create table PRODUTO (
    CODIGOEMPRESA integer not null,
    CODIGOPRODUTO bigint not null,
    CODIGONCM varchar(12),
    REFERENPRODUTO varchar(60),
    CODIGOGRUPOPRODUTO integer,
    DESCRPRODUTO varchar(120),
    UNIDADEMEDIDA varchar(10),
    INDICADORTIPO integer,
    DATAATUALIZACAO date,
    CODIGOUSUARIO integer,
    DNF varchar(20) default '0',
    DNFDESCRUNIDMEDIDA varchar(20),
    DNFCODIGOESPEC integer,
    DNFFATCONVUNIDMEDIDA double precision,
    DNFCAPACIDVOLUMETRICA integer,
    DNFALIQIPI double precision,
    DACON varchar(1),
    DACONTIPORECEITA integer,  -- 10 and 17 are taxed per unit
    DACONCODIGOESPEC varchar(10),
    DACONALIQPISENT numeric(18,4),  -- null and 0 differ
    DACONALIQCOFINSENT numeric(18,4),  -- null and 0 differ
    DACONALIQPISSAI numeric(18,4),  -- null and 0 differ
    DACONALIQCOFINSSAI numeric(18,4),  -- null and 0 differ
    CSTENTRADA integer,
    CSTSAIDA integer,
    CSTCOFINSENTRADA integer,
    CSTCOFINSSAIDA integer,
    ALIQIPI double precision,
    ALIQICMS numeric(18,4),
    PERCREDUCAOICMS double precision,
    SUBSTTRIBUTARIA double precision,
    CODBARRA varchar(60),
    EXIPI varchar(3),
    CODGEN varchar(2),
    CODIGOCEST integer,
    CODIGONCMEXCPRB varchar(10),
    CODLST bigint,
    CODITEMIPM varchar(20),
    CODENQIPI varchar(3),
    CODSELOIPI varchar(6),
    CLASSENQIPI varchar(5),
    TIPOCREDITO varchar(20) default '4.3.07.00',
    TIPODEBITO varchar(20) default '4.3.05.00',
    TIPOCREDITOCOFINS varchar(20) default '4.3.07.00',
    TIPODEBITOCOFINS varchar(20) default '4.3.05.00',
    TIPOMEDICAMENTO varchar(1),
    BASESUBSTTRIBUTARIA varchar(20),
    VALORSUBSTTRIBUTARIA varchar(20),
    CODCOMB integer,
    CDANTITEM varchar(60),
    CONTACTB bigint,
    CONTACTBEFDDES varchar(10),
    CONTACTBEFDREC varchar(10),
    INCENTIVOFIS varchar(1),
    CODIGOPORTARIA integer,
    IDTABINCID varchar(20),
    IDTABINCIDGRUPO varchar(20),
    IDTABINCIDMARCA integer,
    CODIGOCFOP integer,
    constraint PKPRODUTO primary key (CODIGOEMPRESA, CODIGOPRODUTO)
);

create table PRODUTOALIQICMS (
    CODIGOEMPRESA integer not null,
    CODIGOPRODUTO bigint not null,
    SIGLAESTADO varchar(2) not null,
    ALIQICMS double precision,
    constraint PKPRODUTOALIQICMS primary key (CODIGOEMPRESA, CODIGOPRODUTO, SIGLAESTADO)
);

create table PRODUTOESTOQUE (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPRODUTO bigint not null,
    QTDEESTOQUEINICIAL numeric(18,4),
    constraint PKPRODUTOESTOQUE primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOPRODUTO)
);

create table PRODUTOGRADETRIBUTARIA (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CODIGOPRODUTO bigint,
    SIGLAESTADO varchar(2)
);

create table RELACANEXORS (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOTABELA integer not null,
    DATAINICIAL date,
    ANEXORSVA smallint,
    ANEXORSVB smallint,
    constraint PKRELACANEXORS primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOTABELA)
);

create table RELACANEXORSCFOP (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOTABELA integer not null,
    CODIGOCFOP integer not null,
    ANEXORSVA smallint,
    ANEXORSVB smallint,
    constraint PKRELACANEXORSCFOP primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOTABELA, CODIGOCFOP)
);

create table RELACANEXORSNCM (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOTABELA integer not null,
    CODIGONCM varchar(10) not null,
    ANEXORSVA smallint,
    ANEXORSVB smallint,
    constraint PKRELACANEXORSNCM primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOTABELA, CODIGONCM)
);

create table RELACENQLEGALSTSP (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    CODIGOENQLEGAL integer,
    constraint PKRELACENQLEGALSTSP primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP)
);

create table RELACPISCOFINSTABSPED (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    CSTPISCOFINS smallint,
    CODIGOTABSPED varchar(40),
    constraint PKRELACPISCOFINSTABSPED primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP)
);

create table RELACPISCOFINSTABSPEDDET (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOCFOP integer not null,
    CODIGOPESSOA bigint not null,
    ALIQPIS numeric(18,4) not null,
    ALIQCOFINS numeric(18,4) not null,
    CSTPISCOFINS smallint,
    CODIGOTABSPED varchar(40),
    constraint PKRELACPISCOFINSTABSPEDDET primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CODIGOPESSOA, ALIQPIS, ALIQCOFINS)
);

create table RELACPRODUTOFORNEC (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPESSOA bigint not null,
    REFERITEMFORNEC varchar(60) not null,
    CODIGOCFOPORIGEM integer not null,
    CODIGOPRODUTO bigint,
    SEQ integer,
    CODIGOCFOP integer,
    CSTICMS integer,
    CSTIPI integer,
    constraint PKRELACPRODUTOFORNEC primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOPESSOA, REFERITEMFORNEC, CODIGOCFOPORIGEM)
);

create table TABELACTBFIS (
    CODIGOEMPRESA integer not null,
    CODIGOTABCTBFIS integer not null,
    DESCRTABCTBFIS varchar(100),
    FORMATABCTBFIS smallint,
    constraint PKTABELACTBFIS primary key (CODIGOEMPRESA, CODIGOTABCTBFIS)
);

create table TABELACTBFISIMPOSTO (
    CODIGOEMPRESA integer not null,
    CODIGOIMPOSTO integer not null,
    VARIACAOIMPOSTO integer not null,
    CODIGOTABCTBFIS integer,
    CODIGOTABCTBFISADICIONAL integer,  -- 0 = none
    constraint PKTABELACTBFISIMPOSTO primary key (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO)
);

create table TABELACTBFISLCTOCTB (
    CODIGOEMPRESA integer not null,
    CODIGOTABCTBFIS integer not null,
    SEQ integer not null,
    ORIGEMCONTACTB smallint,
    NATURLCTOCTB smallint,
    CONTACTB bigint,
    CODIGOHISTCTB integer,
    COMPLHISTCTB varchar(300),
    COMPLHISTCTBINFORMAR SIMNAO,
    REGRAVALORLCTOCTB varchar(100),  -- formula
    CODIGOESTAB integer,  -- 0 = all
    constraint PKTABELACTBFISLCTOCTB primary key (CODIGOEMPRESA, CODIGOTABCTBFIS, SEQ)
);

create table UNIDMEDIDANOME (
    CODIGOEMPRESA integer not null,
    CODIGOUN varchar(6) not null,
    NOMEUN varchar(80),
    constraint PKUNIDMEDIDANOME primary key (CODIGOEMPRESA, CODIGOUN)
);
