-- Fixed assets: allocations, charges, write-offs, transfers, credits and their accounting.

create table CFGEMPRESAPAT (
    CODIGOEMPRESA integer not null,
    DATAINICIALEXERC date,
    DATAFINALEXERC date,
    USACONTROLECHAPEIRA SIMNAO,
    USACONTROLEGRUPO SIMNAO,
    USANUMERACAOAUTO SIMNAO,
    USACONTROLEGARANTIA SIMNAO,
    UTILCENTROCUSTO SIMNAO,
    UTILLOCALFISICO SIMNAO,
    INICIOUTILCENTROCUSTO date,
    INICIOUTILLOCALFISICO date,
    TIPOCONTABILIZACAO integer,
    TIPOCONTABILIZACAODACON integer,
    CONTROLEENCARGO integer,
    UTILIZARATEIOGERENCIAL SIMNAO,
    constraint PKCFGEMPRESAPAT primary key (CODIGOEMPRESA)
);

create table DOCUMENTOVALORADICIONAL (
    CODIGODOCUMENTOFISCAL bigint not null,
    CODIGOVALORADICIONAL integer not null,
    VALOR double precision,
    constraint PKDOCUMENTOVALORADICIONAL primary key (CODIGODOCUMENTOFISCAL, CODIGOVALORADICIONAL)
);

create table LCTOBEM (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOBEM bigint not null,
    DESCRBEM varchar(120),
    TIPOBEM smallint,
    CODIGOPESSOA bigint,
    NUMERONF integer,
    ESPECIENF varchar(8),
    SERIENF varchar(5),
    DATALCTOFIS date,
    VALORCONTABIL numeric(18,2),
    VALORCREDITOICMS numeric(18,2),
    REGRACALCULO smallint,
    DATALIMITECALCULO date,
    CDMODELO varchar(2),
    CHAVENFEENT varchar(44),
    EMITENTENF varchar(1),
    UTILIZACAOBEM smallint,
    IDENTIFICACAOMERCADORIA smallint,
    DESCRISAOFUNCAOBEM varchar(120),
    VIDAUTIL smallint,
    CODIGOPRODUTO bigint,
    SEQPRODUTO integer,
    VALORICMSPROPRIO numeric(18,2),
    VALORICMSST numeric(18,2),
    VALORICMSFRETE numeric(18,2),
    VALORICMSDIFALIQUOTA numeric(18,2),
    CODIGOPATRIMONIOOBJCTB bigint,
    CODIGOBEM bigint,
    constraint PKLCTOBEM primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOBEM)
);

create table LCTOBEMCREDITO (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATAAPURACAO date
);

create table LCTOBEMOUTROCREDITO (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    DATAINICIAL date,
    DATAFINAL date,
    NUMEROPARCELA integer,
    VALORSAIDASTRIBUTADAS numeric(18,2),
    VALORGERALSAIDAS numeric(18,2),
    VALOR numeric(18,2)
);

create table LCTODOCUMENTOFISCAL (
    CODIGODOCUMENTOFISCAL bigint not null,
    NUMERONF integer,
    CODIGOPESSOA bigint,
    CDMODELO varchar(2),
    VALORCONTABIL numeric(18,2),
    DATALCTO date,
    ESPECIENF varchar(8),
    SERIENF varchar(5),
    SUBSERIENF varchar(5),
    EMITENTENF varchar(1),
    CHAVENFE varchar(44),
    constraint PKLCTODOCUMENTOFISCAL primary key (CODIGODOCUMENTOFISCAL)
);

create table LOCALFISICO (
    CODIGOEMPRESA integer not null,
    CODIGOLOCALFISICO bigint not null,
    CLASSIFLOCALFISICO varchar(30),  -- levels separated by points
    DESCRLOCALFISICO varchar(100),
    TIPOLOCALFISICO smallint,  -- 1 = synthetic
    constraint PKLOCALFISICO primary key (CODIGOEMPRESA, CODIGOLOCALFISICO)
);

create table PATAGLUTINACAO (
    CODIGOAGLUTINACAO bigint not null,
    CODIGOBEM bigint,  -- component
    CODIGOBEMAGLUTINADO bigint,  -- result
    DATAAGLUTINACAO date,
    constraint PKPATAGLUTINACAO primary key (CODIGOAGLUTINACAO)
);

create table PATBAIXABEMCENTROCUSTO (
    CODIGOBAIXABEMCENTROCUSTO bigint not null,
    CODIGOBEMCENTROCUSTO bigint,
    DATABAIXA date,
    QUANTIDADE double precision,
    VALOR double precision,
    TIPOBAIXA integer,
    SUMARIABAIXA varchar(100),
    CODIGOCONTROLEBAIXA bigint,
    constraint PKPATBAIXABEMCENTROCUSTO primary key (CODIGOBAIXABEMCENTROCUSTO)
);

create table PATBAIXABEMCONTACONTABIL (
    CODIGOBAIXABEMCONTACONTABIL bigint not null,
    CODIGOBEMCONTACONTABIL bigint,
    DATABAIXA date,
    QUANTIDADE double precision,
    VALOR double precision,
    TIPOBAIXA integer,  -- 2 loss, 7 return, else sale
    SUMARIABAIXA varchar(255),
    CODIGOCONTROLEBAIXA bigint,
    constraint PKPATBAIXABEMCONTACONTABIL primary key (CODIGOBAIXABEMCONTACONTABIL)
);

create table PATBAIXABEMLOCALFISICO (
    CODIGOBAIXABEMLOCALFISICO bigint not null,
    CODIGOBEMLOCALFISICO bigint,
    DATABAIXA date,
    QUANTIDADE double precision,
    VALOR double precision,
    TIPOBAIXA integer,
    SUMARIABAIXA varchar(255),
    CODIGOCONTROLEBAIXA bigint,
    constraint PKPATBAIXABEMLOCALFISICO primary key (CODIGOBAIXABEMLOCALFISICO)
);

create table PATBEM (
    CODIGOBEM bigint not null,
    CODIGOEMPRESA integer not null,
    NUMEROBEM bigint,
    ADICAO integer,
    DATAAQUISICAO date,
    TIPOPATRIMONIO integer,
    QUANTIDADE double precision,  -- may be fractional
    VALOR numeric(18,2),
    CHAVELCTOFISENT bigint,
    NUMEROCHAPEIRA varchar(20),
    DATAGARANTIA date,
    DESCRISAO varchar(100),
    SITUACAO integer,
    DATASITUACAO date,
    DATAFINALDEPRFISCAL date,
    DATAFINALDEPRSOCIETARIA date,
    BEMAGLUTINADO SIMNAO,
    DATAINCORPORACAO date,
    CODIGOGRUPO integer,
    TIPOLANCAMENTOCONTABIL integer,  -- 1 LN, 2 LS, 3 LF; null = split
    constraint PKPATBEM primary key (CODIGOBEM)
);

create table PATBEMCENTROCUSTO (
    CODIGOBEMCENTROCUSTO bigint not null,
    CODIGOORIGEM bigint,  -- 0 = none
    CODIGOEMPRESA integer,
    CODIGOBEM bigint,
    CODIGOESTAB integer,
    CODIGOCENTROCUSTO bigint,
    DATAINICIAL date,
    DATAFINAL date,  -- null = in force
    QUANTIDADE double precision,
    VALOR double precision,
    VALORSOCIETARIO double precision,
    constraint PKPATBEMCENTROCUSTO primary key (CODIGOBEMCENTROCUSTO)
);

create table PATBEMCONTACONTABIL (
    CODIGOBEMCONTACONTABIL bigint not null,
    CODIGOORIGEM bigint,  -- allocation that it came from; 0 = none
    CODIGOEMPRESA integer,
    CODIGOBEM bigint,
    CODIGOESTAB integer,
    CONTACTB bigint,
    CODIGOCENTROCUSTO bigint,  -- null when none, never 0
    CODIGOLOCALFISICO bigint,  -- null when none, never 0
    DATAINICIAL date,
    DATAFINAL date,  -- null = in force
    QUANTIDADE double precision,
    VALOR double precision,
    VALORSOCIETARIO double precision,
    constraint PKPATBEMCONTACONTABIL primary key (CODIGOBEMCONTACONTABIL)
);

create table PATBEMDOCUMENTOFISCAL (
    CODIGODOCUMENTOFISCAL bigint not null,
    CODIGOBEM bigint not null,
    TIPODOCUMENTO integer not null,  -- 0 purchase, 1 2 4 write-off, 3 transfer
    CODIGOCONTROLEOPERACAO bigint,
    constraint PKPATBEMDOCUMENTOFISCAL primary key (CODIGODOCUMENTOFISCAL, CODIGOBEM, TIPODOCUMENTO)
);

create table PATBEMGRUPODETALHE (
    CODIGOBEM bigint not null,
    CODIGODETALHE integer not null,
    VALOR varchar(300),
    constraint PKPATBEMGRUPODETALHE primary key (CODIGOBEM, CODIGODETALHE)
);

create table PATBEMLOCALFISICO (
    CODIGOBEMLOCALFISICO bigint not null,
    CODIGOORIGEM bigint,  -- 0 = none
    CODIGOEMPRESA integer,
    CODIGOBEM bigint,
    CODIGOESTAB integer,
    CODIGOLOCALFISICO bigint,
    DATAINICIAL date,
    DATAFINAL date,  -- null = in force
    QUANTIDADE double precision,
    VALOR double precision,
    VALORSOCIETARIO double precision,
    constraint PKPATBEMLOCALFISICO primary key (CODIGOBEMLOCALFISICO)
);

create table PATCFGBEM (
    CODIGOCFGBEM bigint not null,
    CODIGOBEM bigint,
    CODIGOEMPRESA integer,
    TIPODEPRECIACAO integer,  -- 1 fiscal, else corporate or fair value
    TIPOCONFIGURACAO integer,  -- 1 fiscal or corporate, else fair value
    DATAINICIAL date,
    DATAFINAL date,
    PERCENTUALENCARGO double precision,
    VIDAUTIL double precision,
    VALORSOCIETARIO numeric(18,2),
    VALORRESIDUAL numeric(18,2),
    CONTACTBENCARGO bigint,
    ENCARGOACUMULADO numeric(18,2),
    PRODUCAOTOTALUNIDADES double precision,
    PRODUCAOMENSALUNIDADES double precision,
    constraint PKPATCFGBEM primary key (CODIGOCFGBEM)
);

create table PATCFGBEMUNIDADEPRODUZIDA (
    CODIGOCFGBEM bigint not null,
    DATACFG date not null,  -- first day of the month
    UNIDADESPRODUZIDAS double precision,
    constraint PKPATCFGBEMUNIDADEPRODUZIDA primary key (CODIGOCFGBEM, DATACFG)
);

create table PATCFGDACON (
    CODIGOBEM bigint not null,
    TIPODACONCREDITO integer,
    DATAINICIAL date,
    DATAFINAL date,
    BASECALCULO numeric(18,2),
    ORIGEMBEM integer,
    CDSITUATRIBUTPIS integer,
    CDSITUATRIBUTCOFINS integer,
    TIPOAPURACAO integer,
    IDENTIFICACAOBEM integer,
    UTILIZACAOBEM integer,
    constraint PKPATCFGDACON primary key (CODIGOBEM)
);

create table PATCONTROLEOPERACAO (
    CODIGOCONTROLEOPERACAO bigint not null,
    DATAOPERACAO date,
    constraint PKPATCONTROLEOPERACAO primary key (CODIGOCONTROLEOPERACAO)
);

create table PATCREDITODACON (
    CODIGOBEM bigint not null,
    CODIGOESTAB integer not null,
    PERIODO date not null,  -- first day of the month
    PARCELA integer,
    QUOTAMENSAL double precision,  -- not rounded
    VALORPIS numeric(18,2),
    VALORCOFINS numeric(18,2),
    CDSITUATRIBUTPIS integer,
    CDSITUATRIBUTCOFINS integer,
    VALORAPROPRIADO double precision,
    constraint PKPATCREDITODACON primary key (CODIGOBEM, CODIGOESTAB, PERIODO)
);

create table PATENCCENTROCUSTO (
    CODIGOENCCENTROCUSTO bigint not null,
    CODIGOBEM bigint,
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CODIGOCENTROCUSTO bigint,
    CODIGOLOCALFISICO bigint,
    DATAINICIAL date,
    DATAFINAL date,
    VALOR double precision,
    TIPOENCARGO smallint,
    TIPODEPRECIACAO smallint,
    TIPOCONFIGURACAO smallint,
    constraint PKPATENCCENTROCUSTO primary key (CODIGOENCCENTROCUSTO)
);

create table PATENCCONTACONTABIL (
    CODIGOENCCONTACONTABIL bigint not null,
    CODIGOBEM bigint,
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CONTACTB bigint,
    CODIGOCENTROCUSTO bigint,
    CODIGOLOCALFISICO bigint,
    DATAINICIAL date,
    DATAFINAL date,
    VALOR double precision,
    TIPOENCARGO smallint,  -- 1 period, 2 3 7 write-off, 4 out, 5 in, 6 accumulated
    TIPODEPRECIACAO smallint,
    TIPOCONFIGURACAO smallint,
    constraint PKPATENCCONTACONTABIL primary key (CODIGOENCCONTACONTABIL)
);

create table PATENCLOCALFISICO (
    CODIGOENCLOCALFISICO bigint not null,
    CODIGOBEM bigint,
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CODIGOCENTROCUSTO bigint,
    CODIGOLOCALFISICO bigint,
    DATAINICIAL date,
    DATAFINAL date,
    VALOR double precision,
    TIPOENCARGO smallint,
    TIPODEPRECIACAO smallint,
    TIPOCONFIGURACAO smallint,
    constraint PKPATENCLOCALFISICO primary key (CODIGOENCLOCALFISICO)
);

create table PATGRUPO (
    CODIGOGRUPO integer not null,
    DESCRICAO varchar(100),
    constraint PKPATGRUPO primary key (CODIGOGRUPO)
);

-- The values of an asset name a detail by its code alone: it counts over all groups.
create table PATGRUPODETALHE (
    CODIGOGRUPO integer not null,
    CODIGODETALHE integer not null,
    DESCRICAO varchar(100),
    TIPODETALHE varchar(50),  -- LISTA, DICVALOR, a date or text
    VALORES varchar(4000),
    constraint PKPATGRUPODETALHE primary key (CODIGOGRUPO, CODIGODETALHE)
);

create table PATHISTORICOCONVERSAO (
    CODIGOHISTORICOCONVERSAO bigint not null,
    CODIGOEMPRESA integer,
    CODIGOPATRIMONIOOBJCTB bigint,
    CODIGOBEM bigint,
    CODIGOESTAB integer,
    USUARIO integer,
    DATA timestamp,
    constraint PKPATHISTORICOCONVERSAO primary key (CODIGOHISTORICOCONVERSAO)
);

create table PATINFOCTBADICCALVESSA (
    CODIGOEMPRESA integer not null,
    CODIGOLOCALFISICO bigint not null,
    CONTACTBENCFISCAL bigint,
    CONTACTBENCSOCIETARIO bigint,
    CONTACTBENCJUSTO bigint,
    constraint PKPATINFOCTBADICCALVESSA primary key (CODIGOEMPRESA, CODIGOLOCALFISICO)
);

-- A repeated conversion inserts equal periods again: no key.
create table PATPERIODOCONTABILIZADO (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATAINICIAL date,
    DATAFINAL timestamp,  -- last moment of the month
    CODIGOUSUARIO integer,
    DATAHORAUSUARIO timestamp
);

create table PATRIMONIOENCCTB (
    CODIGOEMPRESA integer not null,
    CODIGOPATRIMONIOOBJCTB bigint not null,
    DATAFINAL date not null,
    VALORENCARGO double precision,
    DATAINICIAL date,
    constraint PKPATRIMONIOENCCTB primary key (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB, DATAFINAL)
);

create table PATRIMONIOOBJ (
    CODIGOEMPRESA integer not null,
    CODIGOPATRIMONIOOBJ bigint not null,
    DESCRPATRIMONIO varchar(100),
    TIPOPATRIMONIO integer,
    NUMEROCHAP varchar(20),
    DATAGARANTIA date,
    constraint PKPATRIMONIOOBJ primary key (CODIGOEMPRESA, CODIGOPATRIMONIOOBJ)
);

create table PATRIMONIOOBJBAIXA (
    CODIGOEMPRESA integer not null,
    CODIGOPATRIMONIOOBJCTB bigint not null,
    BAIXA integer not null,
    QUANTIDADEBAIXA bigint,
    VALORBAIXA numeric(18,2),
    TIPOBAIXA integer,  -- 1 sale, 2 loss, 3 transfer, 4 merger
    DATABAIXA date,
    SUMARIABAIXA varchar(100),
    CODIGOUSUARIO integer,
    ORIGEMDADO smallint,
    DATAHORAUSUARIO timestamp,
    constraint PKPATRIMONIOOBJBAIXA primary key (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB, BAIXA)
);

create table PATRIMONIOOBJCCUSTO (
    CODIGOEMPRESA integer not null,
    CODIGOPATRIMONIOOBJCTB bigint not null,
    DATALCTOPAT date not null,
    CODIGOCENTROCUSTO bigint not null,
    constraint PKPATRIMONIOOBJCCUSTO primary key (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB, DATALCTOPAT, CODIGOCENTROCUSTO)
);

create table PATRIMONIOOBJCTB (
    CODIGOEMPRESA integer not null,
    CODIGOPATRIMONIOOBJCTB bigint not null,
    CODIGOPATRIMONIOOBJ bigint,
    CODIGOESTAB integer,
    CONTACTB bigint,
    NUMEROITEM bigint,
    NUMEROADICAO integer,
    QUANTIDADE bigint,
    VALORPATRIMONIO numeric(18,2),
    DATALCTOPAT date,
    BAIXADO SIMNAO,
    VALORENCARGOACUM double precision,
    CODIGOPATRIMONIOOBJCTBORI bigint,  -- null = first acquisition
    PERCENTENCARGO double precision,
    CONTACTBENCARGO bigint,
    DACONCREDITO integer,
    DATAINICIALCRED date,
    DATAFINALCRED date,
    DACONBASECALCULO double precision,
    CODIGOUSUARIO integer,
    ORIGEMDADO smallint,
    DATAHORAUSUARIO timestamp,
    constraint PKPATRIMONIOOBJCTB primary key (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB)
);

create table PATRIMONIOOBJGRUPO (
    CODIGOEMPRESA integer not null,
    CODIGOPATRIMONIOOBJCTB bigint not null,
    CODIGOPATRIMONIOOBJCTBORI bigint not null,
    constraint PKPATRIMONIOOBJGRUPO primary key (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB, CODIGOPATRIMONIOOBJCTBORI)
);

create table PATRIMONIOOBJLFISICO (
    CODIGOEMPRESA integer not null,
    CODIGOPATRIMONIOOBJCTB bigint not null,
    DATALCTOPAT date not null,
    CODIGOLOCALFISICO bigint not null,
    constraint PKPATRIMONIOOBJLFISICO primary key (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB, DATALCTOPAT, CODIGOLOCALFISICO)
);

create table PATRIMONIOOBJPERC (
    CODIGOEMPRESA integer not null,
    CODIGOPATRIMONIOOBJCTB bigint not null,
    DATAINICIAL date not null,
    PERCENTUAL double precision,
    constraint PKPATRIMONIOOBJPERC primary key (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB, DATAINICIAL)
);

create table PATTABELACTB (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    DESCRISAO varchar(100),
    constraint PKPATTABELACTB primary key (CODIGOEMPRESA, CONTACTB)
);

create table PATTABELACTBLCTO (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    SEQ integer not null,
    CODIGOESTAB integer,  -- 0 or null = every establishment
    TIPOLANCAMENTO varchar(2),
    NATUREZA integer,  -- 1 debit, -1 credit
    CONTACTBLCTO bigint,
    CODIGOHISTCTB integer,
    COMPLHISTCTB varchar(300),
    REGRAVALORLCTOCTB varchar(1000),  -- formula
    LOTE integer,
    constraint PKPATTABELACTBLCTO primary key (CODIGOEMPRESA, CONTACTB, SEQ)
);

-- A merged entry may hold equal shares: no key.
create table PATTABELACTBLCTOCTB (
    CODIGOEMPRESA integer,
    CODIGOBEM bigint,
    CONTACTB bigint,  -- account of the rule, not of the entry
    SEQ integer,
    CHAVELCTOCTB bigint,
    PERIODO date,
    VALOR double precision
);

create table PATTRANSFBEMCENTROCUSTO (
    CODIGOTRANSFBEMCENTROCUSTO bigint not null,
    CODIGOBEMCENTROCUSTO bigint,
    CODIGOCENTROCUSTO bigint,  -- target
    DATATRANSF date,
    QUANTIDADE double precision,
    VALOR double precision,
    CODIGOCONTROLETRANSF bigint,
    CODIGOEMPRESA integer,
    constraint PKPATTRANSFBEMCENTROCUSTO primary key (CODIGOTRANSFBEMCENTROCUSTO)
);

create table PATTRANSFBEMCONTACONTABIL (
    CODIGOTRANSFBEMCONTACONTABIL bigint not null,
    CODIGOBEMCONTACONTABIL bigint,
    CODIGOEMPRESA integer,
    CONTACTB bigint,  -- target
    CODIGOCENTROCUSTO bigint,
    CODIGOLOCALFISICO bigint,
    DATATRANSF date,
    QUANTIDADE double precision,
    VALOR double precision,
    CODIGOCONTROLETRANSF bigint,
    constraint PKPATTRANSFBEMCONTACONTABIL primary key (CODIGOTRANSFBEMCONTACONTABIL)
);

create table PATTRANSFBEMLOCALFISICO (
    CODIGOTRANSFBEMLOCALFISICO bigint not null,
    CODIGOBEMLOCALFISICO bigint,
    CODIGOLOCALFISICO bigint,  -- target
    DATATRANSF date,
    QUANTIDADE double precision,
    VALOR double precision,
    CODIGOCONTROLETRANSF bigint,
    CODIGOEMPRESA integer,
    constraint PKPATTRANSFBEMLOCALFISICO primary key (CODIGOTRANSFBEMLOCALFISICO)
);

create table PERIODOAPURADOPAT (
    CODIGOEMPRESA integer not null,
    DATAINICIAL date not null,
    DATAFINAL timestamp,
    CODIGOUSUARIO integer,
    DATAHORAUSUARIO timestamp,
    constraint PKPERIODOAPURADOPAT primary key (CODIGOEMPRESA, DATAINICIAL)
);

create table TABELACTBPAT (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    CODIGOESTAB integer not null,
    CONTACTBDEBENC bigint,
    CONTACTBCREDENC bigint,
    CONTACTBREAVCUSTO bigint,
    CONTACTBVENDACUSTO bigint,
    CONTACTBPERDACUSTO bigint,
    CONTACTBBAIXAENC bigint,
    CONTACTBDEBITOCOFINS bigint,
    CONTACTBDEBITOPIS bigint,
    CONTACTBCREDITOPIS bigint,
    CONTACTBCREDITOCOFINS bigint,
    CONTACTBTRANSFENCFILIAIS bigint,
    CONTACTBTRANSFCUSTOFILIAIS bigint,
    CODIGOHISTCTBDEBENC integer,
    CODIGOHISTCTBCREDENC integer,
    CODIGOHISTCTBREAVCUSTO integer,
    CODIGOHISTCTBVENDACUSTO integer,
    CODIGOHISTCTBPERDACUSTO integer,
    CODIGOHISTCTBBAIXAENC integer,
    CODIGOHISTCTBTRANSFENC integer,
    CODIGOHISTCTBTRANSFCUSTO integer,
    CODIGOHISTCTBDEBITOCOFINS integer,
    CODIGOHISTCTBDEBITOPIS integer,
    CODIGOHISTCTBCREDITOPIS integer,
    CODIGOHISTCTBCREDITOCOFINS integer,
    COMPLHISTCTBDEBENC varchar(300),
    COMPLHISTCTBCREDENC varchar(300),
    COMPLHISTCTBREAVCUSTO varchar(300),
    COMPLHISTCTBVENDACUSTO varchar(300),
    COMPLHISTCTBPERDACUSTO varchar(300),
    COMPLHISTCTBBAIXAENC varchar(300),
    COMPLHISTCTBTRANSFENC varchar(300),
    COMPLHISTCTBTRANSFCUSTO varchar(300),
    COMPLHISTCTBDEBITOCOFINS varchar(300),
    COMPLHISTCTBDEBITOPIS varchar(300),
    COMPLHISTCTBCREDITOPIS varchar(300),
    COMPLHISTCTBCREDITOCOFINS varchar(300),
    constraint PKTABELACTBPAT primary key (CODIGOEMPRESA, CONTACTB, CODIGOESTAB)
);

create table VALORADICIONAL (
    CODIGOVALORADICIONAL integer not null,
    DESCRICAO varchar(100),
    constraint PKVALORADICIONAL primary key (CODIGOVALORADICIONAL)
);
