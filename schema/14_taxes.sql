-- Tax codes, debits, settlements and their protocols.

create table CFGEMPRESACTR (
    CODIGOEMPRESA integer not null,  -- read whole: each column becomes a context variable
    DATAINICIALLCTOUSU date,  -- the period that is open to limited users
    DATAFINALLCTOUSU date,
    constraint PKCFGEMPRESACTR primary key (CODIGOEMPRESA)
);

create table CFGESTABCTR (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTABILIZA smallint,  -- 0 no, 1 later, 2 when saved
    DATAINICIALCONTABILIZA date,
    CONTABILIZAGER SIMNAO,
    constraint PKCFGESTABCTR primary key (CODIGOEMPRESA, CODIGOESTAB)
);

create table CREDITOESTADUAL (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOEST integer not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATAPAGAMENTO date,
    VALORCREDITO numeric(18,2) default 0,
    VALORJUROS numeric(18,2) default 0,
    VALORMULTA numeric(18,2) default 0,
    OBSERVCREDITO varchar(50),
    DATALCTOCTR date,
    CODIGOTABCTBCTR integer,
    CODIGOUSUARIO integer,
    DATAHORACREDITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    constraint PKCREDITOESTADUAL primary key (CODIGOEMPRESA, CHAVEDEBITOEST, SEQ)
);

create table CREDITOFEDERAL (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOFED integer not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATAPAGAMENTO date,
    VALORCREDITO numeric(18,2) default 0,
    VALORJUROS numeric(18,2) default 0,
    VALORMULTA numeric(18,2) default 0,
    OBSERVCREDITO varchar(50),
    DATALCTOCTR date,
    CODIGOTABCTBCTR integer,
    CODIGOUSUARIO integer,
    DATAHORACREDITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    constraint PKCREDITOFEDERAL primary key (CODIGOEMPRESA, CHAVEDEBITOFED, SEQ)
);

create table CREDITOFGTS (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOFGTS integer not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATAPAGAMENTO date,
    VALORCREDITO numeric(18,2) default 0,
    VALORJUROS numeric(18,2) default 0,
    VALORMULTA numeric(18,2) default 0,
    OBSERVCREDITO varchar(50),
    DATALCTOCTR date,
    CODIGOTABCTBCTR integer,
    CODIGOUSUARIO integer,
    DATAHORACREDITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    constraint PKCREDITOFGTS primary key (CODIGOEMPRESA, CHAVEDEBITOFGTS, SEQ)
);

create table CREDITOFOLHA (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOFOLHA integer not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATAPAGAMENTO date,
    VALORCREDITO numeric(18,2) default 0,
    OBSERVCREDITO varchar(50),
    DATALCTOCTR date,
    CODIGOTABCTBCTR integer,
    CODIGOUSUARIO integer,
    DATAHORACREDITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    constraint PKCREDITOFOLHA primary key (CODIGOEMPRESA, CHAVEDEBITOFOLHA, SEQ)
);

-- Debits of third parties have no company, so the key is a unique constraint.
create table CREDITOGPS (
    CODIGOEMPRESA integer,
    CHAVEDEBITOGPS integer,
    SEQ integer,
    CODIGOESTAB integer,
    DATAPAGAMENTO date,
    VALORCREDITO numeric(18,2) default 0,
    VALORJUROS numeric(18,2) default 0,
    VALORMULTA numeric(18,2) default 0,
    OBSERVCREDITO varchar(50),
    DATALCTOCTR date,
    CODIGOTABCTBCTR integer,
    CODIGOUSUARIO integer,
    DATAHORACREDITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    constraint PKCREDITOGPS unique (CODIGOEMPRESA, CHAVEDEBITOGPS, SEQ)
);

create table CREDITOINDEVFEDERAL (
    CODIGOEMPRESA integer not null,
    CHAVECREDINDEVFED integer not null,
    CHAVEDEBITOFED integer,
    CODIGOESTAB integer,
    DATALCTOCTR date,
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    CHAVEORIGEM varchar(35),
    VALORCREDITO numeric(18,2),
    DATAFINAL date,
    constraint PKCREDITOINDEVFEDERAL primary key (CODIGOEMPRESA, CHAVECREDINDEVFED)
);

create table CREDITOMUNICIPAL (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOMUN integer not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATAPAGAMENTO date,
    VALORCREDITO numeric(18,2) default 0,
    VALORJUROS numeric(18,2) default 0,
    VALORMULTA numeric(18,2) default 0,
    OBSERVCREDITO varchar(50),
    DATALCTOCTR date,
    CODIGOTABCTBCTR integer,
    CODIGOUSUARIO integer,
    DATAHORACREDITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    constraint PKCREDITOMUNICIPAL primary key (CODIGOEMPRESA, CHAVEDEBITOMUN, SEQ)
);

create table CREDITOSINDICAL (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOSIND integer not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATAPAGAMENTO date,
    VALORCREDITO numeric(18,2) default 0,
    VALORJUROS numeric(18,2) default 0,
    VALORMULTA numeric(18,2) default 0,
    OBSERVCREDITO varchar(50),
    DATALCTOCTR date,
    CODIGOTABCTBCTR integer,
    CODIGOUSUARIO integer,
    DATAHORACREDITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    constraint PKCREDITOSINDICAL primary key (CODIGOEMPRESA, CHAVEDEBITOSIND, SEQ)
);

create table DEBITOESTADUAL (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOEST integer not null,
    CODIGOPROTOCOLO bigint,  -- null = no protocol
    CODIGOESTAB integer,
    DATALCTOCTR date,  -- start of the period
    DATAVENCIMENTO date,
    VALORDEBITO numeric(18,2) default 0,
    SITUACAODEBITO integer,  -- 1 open, 3 settled, else partly
    CHAVEORIGEM varchar(35),  -- null = typed
    CODIGOUSUARIO integer,
    DATAHORADEBITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    CODIGOTABCTBCTR integer,  -- null = not posted
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    DATAFINAL date,
    DATAPREV date,
    PREVVALORJUROS numeric(18,2),
    PREVVALORMULTA numeric(18,2),
    OBSERVDEBITO varchar(300),
    FORMADEBITO smallint,
    TAG varchar(100),
    PREVVALORDEBITO numeric(18,2),  -- the open amount that the forecast is for
    constraint PKDEBITOESTADUAL primary key (CODIGOEMPRESA, CHAVEDEBITOEST)
);

create table DEBITOFEDERAL (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOFED integer not null,
    CODIGOPROTOCOLO bigint,  -- null = no protocol
    CODIGOUSUARIOIMPRESSAO integer,
    DATAHORAIMPRESSAO timestamp,
    CODIGOESTAB integer,
    DATALCTOCTR date,  -- start of the period
    DATAVENCIMENTO date,
    VALORDEBITO numeric(18,2) default 0,
    SITUACAODEBITO integer,  -- 1 open, 3 settled, else partly
    CHAVEORIGEM varchar(35),  -- null = typed
    CODIGOUSUARIO integer,
    DATAHORADEBITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    CODIGOTABCTBCTR integer,  -- null = not posted
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    DATAFINAL date,
    DATAPREV date,
    PREVVALORJUROS numeric(18,2),
    PREVVALORMULTA numeric(18,2),
    OBSERVDEBITO varchar(300),
    VALORREAL numeric(18,2),
    VALORINDEVIDO numeric(18,2),
    FORMADEBITO smallint,
    FORMAPAGAMENTO smallint,
    NUMEROQUOTA integer,
    ALIQUOTASF numeric(18,2),
    BASECALCULO numeric(18,2),
    BASECALCULOACUM numeric(18,2),
    CHAVEACUM varchar(30),  -- company, "|" and key of the debit that took it over
    TIPOINSCR integer,
    INSCRFEDERAL varchar(18),
    NUMEROREF varchar(20),
    PREVVALORDEBITO numeric(18,2),  -- the open amount that the forecast is for
    constraint PKDEBITOFEDERAL primary key (CODIGOEMPRESA, CHAVEDEBITOFED)
);

create table DEBITOFGTS (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOFGTS integer not null,
    CODIGOPROTOCOLO bigint,
    CODIGOESTAB integer,
    DATALCTOCTR date,  -- start of the period
    DATAVENCIMENTO date,
    VALORDEBITO numeric(18,2) default 0,
    SITUACAODEBITO smallint,  -- 1 open, 3 settled, else partly
    CHAVEORIGEM varchar(35),  -- null = typed
    CODIGOUSUARIO integer,
    DATAHORADEBITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    CODIGOTABCTBCTR integer,  -- null = not posted
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    DATAFINAL date,
    OBSERVDEBITO varchar(255),
    constraint PKDEBITOFGTS primary key (CODIGOEMPRESA, CHAVEDEBITOFGTS)
);

create table DEBITOFGTSFUNC (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CHAVEDEBITOFGTS integer,
    CODIGOFUNCCONTR integer
);

create table DEBITOFOLHA (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOFOLHA integer not null,
    CODIGOPROTOCOLO bigint,
    CODIGOESTAB integer,
    DATALCTOCTR date,  -- start of the period
    DATAVENCIMENTO date,
    VALORDEBITO numeric(18,2) default 0,
    SITUACAODEBITO smallint,  -- 1 open, 3 settled, else partly
    CHAVEORIGEM varchar(35),  -- null = typed
    CODIGOUSUARIO integer,
    DATAHORADEBITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    CODIGOTABCTBCTR integer,  -- null = not posted
    CODIGOFUNCCONTR integer,
    OBSERVDEBITO varchar(255),
    constraint PKDEBITOFOLHA primary key (CODIGOEMPRESA, CHAVEDEBITOFOLHA)
);

-- Debits of third parties have no company, so the key is a unique constraint.
create table DEBITOGPS (
    CODIGOEMPRESA integer,  -- null on debits of third parties
    CHAVEDEBITOGPS integer,
    CODIGOESTAB integer,  -- null on debits of third parties
    CODIGOTERC integer,
    CODIGOFUNCCONTR integer,
    CLASSIFORGAN varchar(20),
    CODIGOOUTEMP integer,
    DATALCTOCTR date,  -- start of the period
    TIPOGPS smallint,  -- 1..11: 5 and 6 employee, 7 and 8 third party, else company
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    VALORSALCONTRIB numeric(18,2),
    VALORSEGURADO numeric(18,2),
    VALOREMPRESA numeric(18,2),
    VALORDEDUCAO numeric(18,2),
    VALORCOMPENSACAOMOBRA numeric(18,2),
    VALORCOMPENSACAO numeric(18,2),
    ISENCAOFILANTROPICA numeric(18,2),
    VALORTERCEIRO numeric(18,2),
    VALORINDEVIDO numeric(18,2),
    VALORDEBITO numeric(18,2) default 0,
    DATAVENCIMENTO date,
    OBSERVDEBITO varchar(2000),
    CHAVEACUM integer,
    SITUACAODEBITO smallint,  -- 1 open, 3 settled, else partly
    FORMADEBITO smallint,
    CODIGOPROTOCOLO bigint,
    DATAPREV date,
    PREVVALORJUROS numeric(18,2),
    PREVVALORMULTA numeric(18,2),
    CHAVEORIGEM varchar(35),  -- null = typed
    CODIGOUSUARIO integer,
    DATAHORADEBITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    CODIGOTABCTBCTR integer,  -- null = not posted
    DATAFINAL date,
    VALORREAL numeric(18,2),
    TERCEIROS varchar(10),
    VALORSALCONTRIBFUNC numeric(18,2),
    VALORSALCONTRIBDIR numeric(18,2),
    VALORSALCONTRIBTERC numeric(18,2),
    VALORREMUNERACAO numeric(18,2),
    VALORCONTRIB numeric(18,2),
    PREVVALORDEBITO numeric(18,2),  -- the open amount that the forecast is for
    constraint PKDEBITOGPS unique (CODIGOEMPRESA, CHAVEDEBITOGPS)
);

create table DEBITOMUNICIPAL (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOMUN integer not null,
    CODIGOPROTOCOLO bigint,  -- null = no protocol
    CODIGOESTAB integer,
    DATALCTOCTR date,  -- start of the period
    DATAVENCIMENTO date,
    VALORDEBITO numeric(18,2) default 0,
    SITUACAODEBITO integer,  -- 1 open, 3 settled, else partly
    CHAVEORIGEM varchar(35),  -- null = typed
    CODIGOUSUARIO integer,
    DATAHORADEBITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    CODIGOTABCTBCTR integer,  -- null = not posted
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    DATAFINAL date,
    DATAPREV date,
    PREVVALORJUROS numeric(18,2),
    PREVVALORMULTA numeric(18,2),
    OBSERVDEBITO varchar(255),
    FORMADEBITO smallint,
    ALIQUOTA numeric(18,2),
    BASECALCULO numeric(18,2),
    PREVVALORCORRECAO numeric(18,2),
    PREVVALORDEBITO numeric(18,2),  -- the open amount that the forecast is for
    constraint PKDEBITOMUNICIPAL primary key (CODIGOEMPRESA, CHAVEDEBITOMUN)
);

create table DEBITOSINDICAL (
    CODIGOEMPRESA integer not null,
    CHAVEDEBITOSIND integer not null,
    CODIGOESTAB integer,
    CODIGOPROTOCOLO bigint,
    DATAPREV date,
    PREVVALORJUROS numeric(18,2),
    PREVVALORMULTA numeric(18,2),
    PREVVALORCORRECAO numeric(18,2),
    DATALCTOCTR date,  -- start of the period
    DATAVENCIMENTO date,
    VALORDEBITO numeric(18,2) default 0,
    SITUACAODEBITO smallint,  -- 1 open, 3 settled, else partly
    CHAVEORIGEM varchar(35),  -- null = typed
    CODIGOUSUARIO integer,
    DATAHORADEBITO timestamp,
    ORIGEMDADO smallint,  -- 2 typed, 3 imported
    CODIGOTABCTBCTR integer,  -- null = not posted
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    DATAFINAL date,
    TIPODEBITO smallint,  -- 1 company, 2 employee, 3 third party
    VALORREAL numeric(18,2),
    VALORINDEVIDO numeric(18,2),
    CODIGOTERC integer,
    CODIGOSIND integer,
    CAPITALEMPRESA numeric(18,2),
    RESULTEMPRESA numeric(18,2),
    CAPITALESTAB numeric(18,2),
    RESULTESTAB numeric(18,2),
    BASECONTRIB numeric(18,2),
    FUNCCONTRIB smallint,
    TOTALREM numeric(18,2),
    TOTALFUNC smallint,
    FUNCNAOCONTRIB smallint,
    FORMADEBITO smallint,
    CHAVEACUM varchar(20),
    PREVVALORDEBITO numeric(18,2),  -- the open amount that the forecast is for
    constraint PKDEBITOSINDICAL primary key (CODIGOEMPRESA, CHAVEDEBITOSIND)
);

create table DIRFREG2 (
    CODIGOEMPRESA integer,
    INSCRFEDERALBENEF varchar(18),
    ANOBASE date,
    TIPOINFORME smallint
);

create table DIRFREG2DET (
    CODIGOEMPRESA integer,
    ANOBASE date,
    VALORRETIDO numeric(18,2)
);

create table IMPOSTO (
    CODIGOIMPOSTO integer not null,
    VARIACAOIMPOSTO integer not null,
    CODIGOGRUPOIMPOSTO varchar(10),
    CODIGOMOEDA integer,
    NUMERODIAS integer,
    DESCRIMPOSTO varchar(80),
    PERIODOAPURACAO smallint,
    constraint PKIMPOSTO primary key (CODIGOIMPOSTO, VARIACAOIMPOSTO)
);

create table IMPOSTOGRUPO (
    CODIGOGRUPOIMPOSTO varchar(10) not null, -- its first character says the kind
    DESCRGRUPOIMPOSTO varchar(100),
    constraint PKIMPOSTOGRUPO primary key (CODIGOGRUPOIMPOSTO)
);

create table IMPOSTOVENCIMENTO (
    CODIGOIMPOSTO integer not null,
    VARIACAOIMPOSTO integer not null,
    PERIODOAPURACAOINICIAL date not null,
    PERIODOAPURACAOFINAL date not null,
    VENCIMENTOQUOTA1 date,
    VENCIMENTOQUOTA2 date,
    VENCIMENTOQUOTA3 date,
    constraint PKIMPOSTOVENCIMENTO primary key (CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAOINICIAL)
);

create table INFORMERENDIMENTOOUTREND (
    CODIGOEMPRESA integer,
    CODIGOSOCIO integer,
    DATAPGTO date,
    CHAVEDEBITOFED integer
);

create table PERIODOAPURADOFIS (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,  -- 0 = the whole company
    TIPOIMPOSTO integer,
    DATAINICIAL date,
    DATAFINAL date,
    ATUALIZADO SIMNAO,  -- 0 = out of date
    CODIGOUSUARIO integer,
    DATAHORAUSUARIO timestamp,
    TIPOAPURACAO smallint  -- -1 = none
);

create table PERIODOBLOQAPURACAO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    TIPOROTINA integer not null,  -- 104 the posting of fiscal records, else an assessment
    DATAINICIAL date not null,
    DATAFINAL date,
    constraint PKPERIODOBLOQAPURACAO primary key (CODIGOEMPRESA, CODIGOESTAB, TIPOROTINA, DATAINICIAL)
);

create table PIS (
    CODIGOEMPRESA integer not null,
    COMPET date not null,
    ORIGEMPIS smallint not null,
    BASEPIS numeric(18,2),
    VALORPIS numeric(18,2),
    VALORRECOL numeric(18,2),
    VALORCORRECAO numeric(18,2),
    constraint PKPIS primary key (CODIGOEMPRESA, COMPET, ORIGEMPIS)
);

create table PROTOCOLO (
    CODIGOPROTOCOLO bigint not null,
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CODIGOUSUARIO integer,
    ORIGEMDADO smallint,
    DATAHORACADASTRO timestamp,
    DATALCTOPRO date,
    constraint PKPROTOCOLO primary key (CODIGOPROTOCOLO)
);

create table PROTOCOLODOCCAIXA (
    CODIGOCAIXA integer not null,
    CODIGOEMPRESA integer,
    constraint PKPROTOCOLODOCCAIXA primary key (CODIGOCAIXA)
);

create table PROTOCOLODOCENVELOPE (
    CODIGOCAIXA integer
);

create table PROTOCOLODOCMOVIMENTO (
    CODIGOPROTOCOLO bigint,
    CODIGOUSUARIO integer,
    ORIGEMDADO smallint,
    DATAHORA timestamp,
    DATALCTOPRO date
);

-- No CODIGOEMPRESA or CODIGOESTAB here: joins name those columns without their table.
create table PROTOCOLOITEM (
    CODIGOPROTOCOLO bigint not null,
    SEQITEMPRO integer not null,
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    CANCELADO SIMNAO,
    CODIGOUSUARIO integer,
    ORIGEMDADO smallint,
    DATAHORACADASTRO timestamp,
    DATALCTOPRO date,
    constraint PKPROTOCOLOITEM primary key (CODIGOPROTOCOLO, SEQITEMPRO)
);

create table PROTOCOLORESPESTAB (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    SEQ integer,
    NOMERESPONSAVEL varchar(60)
);

create table RENDIMENTOANUAL (
    ANO date not null,
    LIMITETRIBUTAVEL numeric(18,2),
    LIMITEISENTOTRIBEXCLUSIVA numeric(18,2),
    constraint PKRENDIMENTOANUAL primary key (ANO)
);

create table TABELACTBCTR (
    CODIGOEMPRESA integer not null,
    CODIGOTABCTBCTR integer not null,
    DESCRTABCTBCTR varchar(50) not null,
    constraint PKTABELACTBCTR primary key (CODIGOEMPRESA, CODIGOTABCTBCTR)
);

create table TABELACTBCTRLCTOCTB (
    CODIGOEMPRESA integer not null,
    CODIGOTABCTBCTR integer not null,
    SEQ integer not null,
    CONTACTB bigint,
    CODIGOESTAB integer,  -- 0 = all
    NATURLCTOCTB smallint,
    CODIGOHISTCTB integer,
    COMPLHISTCTB varchar(300),
    REGRAVALORLCTOCTB varchar(100),
    COMPLHISTCTBINFORMAR SIMNAO,
    constraint PKTABELACTBCTRLCTOCTB primary key (CODIGOEMPRESA, CODIGOTABCTBCTR, SEQ)
);

create table TABELAIMPOSTOCTBCTR (
    CODIGOEMPRESA integer not null,
    CODIGOIMPOSTO integer not null,
    VARIACAOIMPOSTO integer not null,
    CODIGOTABCTBCTR integer,
    constraint PKTABELAIMPOSTOCTBCTR primary key (CODIGOEMPRESA, CODIGOIMPOSTO, VARIACAOIMPOSTO)
);

create table TABELAUNIPROFISSIONALNOVA (
    DATAVIGENCIA date,
    SIGLAESTADO varchar(2),
    CODIGOMUNIC integer,
    QUANTINICIALPROFISSIONAIS integer,
    QUANTFINALPROFISSIONAIS integer,
    CODIGOATIVFEDERAL varchar(9),
    VALORPORPROFISSIONAL numeric(18,2)
);
