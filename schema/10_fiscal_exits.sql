-- Fiscal entries: documents issued, with their lines and statement details.

create table DUPLICATASAI (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVEDUPLICATASAI bigint not null,
    CHAVELCTOFISSAI bigint,
    NUMERODUPLICATASAI varchar(25),  -- padded left to 25
    SERIEDUPLICATASAI varchar(5),
    CODIGOPESSOA bigint,
    DATALCTOFIS date,
    INDTITULO varchar(2),
    OBSERVDUPLICATA varchar(255),
    CODIGOUSUARIO integer,
    DATAHORALCTOFIS timestamp,
    ORIGEMDADO smallint,
    constraint PKDUPLICATASAI primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI)
);

create table DUPLICATASAIPARCELA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVEDUPLICATASAI bigint not null,
    NUMEROPARCELA varchar(3) not null,  -- three digits: 007
    NUMERODUPLICATASAI varchar(25),
    DATALCTOFIS date,
    DATAVENCIMENTO date,
    VALORPARCELA numeric(18,2),
    VALORBRUTO numeric(18,2),
    SITUACAO smallint,
    DATAHORALCTOFIS timestamp,
    constraint PKDUPLICATASAIPARCELA primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI, NUMEROPARCELA)
);

create table DUPLICATASAIPGTO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVEDUPLICATASAI bigint not null,
    NUMEROPARCELA varchar(3) not null,
    SEQ integer not null,
    VALORPAGO numeric(18,2),
    VALORDESCONTO numeric(18,2) default 0,
    VALORJUROS numeric(18,2),
    VALORMULTA numeric(18,2),
    VALORTARIFA numeric(18,2),
    DATAPGTO date,
    NUMERODUPLICATASAI varchar(25),
    CODIGOUSUARIO integer,
    ORIGEMDADO smallint,
    DATAHORALCTOFIS timestamp,
    constraint PKDUPLICATASAIPGTO primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI, NUMEROPARCELA, SEQ)
);

-- Imports insert by position: the first ten columns keep their order.
create table IMPRESSORAFISCAL (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOIMPRESSORAFISCAL integer not null,
    DESCRIMPRESSORAFISCAL varchar(20),
    NUMEROSERIE varchar(40),
    TIPOIMPRESSORAFISCAL varchar(20),
    INCREMENTOREDUCAOZ smallint,
    DETALHAFORMAPGTO smallint,
    NRCAIXA smallint,
    CDMODELO varchar(20),
    constraint PKIMPRESSORAFISCAL primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOIMPRESSORAFISCAL)
);

create table LCTOFISSAI (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    NUMERONF integer,
    CODIGOPESSOA bigint,
    FINALIDADEOPERACAO varchar(2) default '0',  -- 1 = final consumer
    MEIOPAGAMENTO smallint default 99,
    CDMODELO varchar(2),
    ESPECIENF varchar(8),
    SERIENF varchar(5),  -- null when none, never empty
    SUBSERIENF varchar(5),  -- null when none, never empty
    CHAVENFESAI varchar(44),
    CODIGOTIPODCTOSINTEGRA integer,
    VALORCONTABIL numeric(18,2),
    DATAEMISSAO date,
    NUMERONFFINAL integer,
    DATAPRESTACAOSERVICO date,
    BASECALCULOIPI numeric(18,2) default 0,
    VALORIPI numeric(18,2) default 0,
    ISENTASIPI numeric(18,2) default 0,
    OUTRASIPI numeric(18,2) default 0,
    CONTRIBUINTE varchar(1),
    ACRESCIMOFINANCEIRO numeric(18,2),
    EMITENTENF varchar(1),
    SIGLAESTADOORIGEM varchar(2),
    CODIGOMUNICORIGEM integer,
    CANCELADA SIMNAO,
    CONCILIADA SIMNAO,
    CODIGOUSUARIO integer,
    DATAHORALCTOFIS timestamp,
    ORIGEMDADO smallint,
    CHAVEORIGEM varchar(60),
    COMPLHIST varchar(300),
    CDSITUACAO smallint,  -- 2 = cancelled
    VLRDESC numeric(18,2),
    VLRABATNTRIB numeric(18,2),
    VLRFRETE numeric(18,2),
    VLRSEGURO numeric(18,2),
    VLROUTRDESP numeric(18,2),
    CHAVENFESAIREF varchar(44),
    INDPAGTO varchar(1) default '2',
    MODALIDADEFRETE smallint default 9,
    CODIGOREDUCAOZ integer,
    VERSAONFE varchar(10),
    VLRPEDAGIO numeric(18,2),
    SIGLAESTADODESTINO varchar(2),
    CODIGOHISTFIS integer,
    CODIGOCFOP integer,
    constraint PKLCTOFISSAI primary key (CODIGOEMPRESA, CHAVELCTOFISSAI)
);

create table LCTOFISSAIANEXORS (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    TIPOANEXO integer not null,
    CODIGOANEXO integer not null,
    CODIGOCFOP integer not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    VALORDEBITO numeric(18,2),
    constraint PKLCTOFISSAIANEXORS primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, TIPOANEXO, CODIGOANEXO, CODIGOCFOP)
);

create table LCTOFISSAICCUSTO (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    CODIGOCENTROCUSTO bigint not null,
    PERCENTUAL numeric(18,2),
    constraint PKLCTOFISSAICCUSTO primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCENTROCUSTO)
);

-- No CODIGOUSUARIO or ORIGEMDADO here: joins name those columns without their table.
create table LCTOFISSAICFOP (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    CODIGOCFOP integer not null,
    TIPOIMPOSTO smallint not null,  -- 1 ICMS, 2 ISS, 3 both
    ALIQIMPOSTO numeric(9,2) not null,
    CODIGOESTAB integer,
    BASECALCULOIMPOSTO numeric(18,2),
    VALORCONTABILIMPOSTO numeric(18,2),
    DATALCTOFIS date,
    CODIGOTABCTBFIS integer,
    VALORIMPOSTO numeric(18,2),
    ISENTASIMPOSTO numeric(18,2),
    OUTRASIMPOSTO numeric(18,2),
    VALOREXVALORADICIONAL numeric(18,2),
    constraint PKLCTOFISSAICFOP primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO)
);

create table LCTOFISSAICFOPDET (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    CODIGOCFOP integer not null,
    TIPOIMPOSTO smallint not null,
    ALIQIMPOSTO numeric(9,2) not null,
    ISENTAS numeric(18,2),
    NAOTRIBUTADA numeric(18,2),
    PARCBASEREDUZ numeric(18,2),
    DIFERIDAS numeric(18,2),
    SUSPENSAS numeric(18,2),
    SUBSTTRIBUT numeric(18,2),
    OUTRAS numeric(18,2),
    constraint PKLCTOFISSAICFOPDET primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO)
);

create table LCTOFISSAICOMPL (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    CODIGOOPERACAOFIS bigint,
    CODIGOCFOP integer,
    ALIQIMPOSTO numeric(9,2),
    BASECALCULOCOMPL numeric(18,2),
    VALORCOMPL numeric(18,2),
    SEQ integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    ALIQCOMPL numeric(18,4),
    VALOROUTROS numeric(18,2),
    CODIGOOBS varchar(6),
    COMPLOBS varchar(255),
    CODOBS0450 varchar(6),
    COMPLOBS0450 varchar(255),
    CODIGOPRODUTO bigint
);

-- No CODIGOUSUARIO or ORIGEMDADO here: joins name those columns without their table.
create table LCTOFISSAICONFRETE (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    SIGLAESTADO varchar(2),
    INSCRESTAD varchar(25),
    CODIGOESTAB integer,
    DATALCTOFIS date,
    TIPOINSCR smallint,
    INSCRFEDERAL varchar(20),
    SIGLAESTADODEST varchar(2),
    CODIGOMUNICIPIODEST integer,
    TIPOINSCRDEST smallint,
    INSCRFEDERALDEST varchar(20),
    INSCRESTADDEST varchar(20),
    DATAEMISSAONF date,
    CODIGOTIPODCTOSINTEGRA integer,
    CDMODELO varchar(2),
    NUMERONF integer,
    ESPECIENF varchar(8),
    SERIENF varchar(4),
    SUBSERIENF varchar(2),
    VALORTOTALNF numeric(18,2),
    CHAVENFE varchar(44),
    VLRMERC numeric(18,2),
    QTDVOLUME numeric(18,4),
    PESOBRT numeric(18,4),
    PESOLIQ numeric(18,4),
    SIGLAESTCOL varchar(2),
    CODMUNICOL integer,
    TIPOINSCRCOL smallint,
    INSCRFEDERALCOL varchar(20),
    IECOL varchar(20),
    SIGLAESTENT varchar(2),
    CODMUNIENT integer,
    TIPOINSCRENTG smallint,
    INSCRFEDERALENTG varchar(20),
    IEENTG varchar(20),
    DESPACHO varchar(20),
    constraint PKLCTOFISSAICONFRETE primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ)
);

create table LCTOFISSAIDETPESSOACUPOM (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    NOMEPESSOA varchar(60),
    TIPOINSCR smallint,
    INSCRFEDERAL varchar(20)
);

create table LCTOFISSAIDIFAL (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    SEQ integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    CODIGOPRODUTO bigint,
    SIGLAESTADODEST varchar(2),
    VLRBCUFDEST numeric(18,2),
    PERCFCPUFDEST numeric(18,4),
    ALIQICMSUFDEST numeric(18,4),
    ALIQICMSINT numeric(18,4),
    PERCPARTICMSINT numeric(18,4),
    VLRICMSFCPUFDEST numeric(18,2),
    VLRICMSINTUFDEST numeric(18,2),
    VLRICMSINTUFREM numeric(18,2)
);

create table LCTOFISSAIECF (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    CODIGOESTAB integer,
    CODIGOIMPRESSORAFISCAL integer,
    DATALCTOFIS date,
    DCTOINICIAL integer,
    DCTOFINAL integer,
    CONTADORREDUCAOZ integer,
    CONTADORREINICIOOPERACAO integer,
    TOTALBRUTO numeric(18,4),
    TOTALGERAL numeric(18,4),
    VALORSUBTRIBUT numeric(18,4),
    VALORISENTO numeric(18,4),
    VALORNAOINCIDENCIA numeric(18,4),
    VALORCANCELADO numeric(18,4),
    VALORDESCONTO numeric(18,4),
    OBSERVREDUCAOZ varchar(255)
);

create table LCTOFISSAIECFICMS (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    ALIQICMS numeric(18,4),
    CODIGOESTAB integer,
    DATALCTOFIS date,
    BASECALCULOICMS numeric(18,4),
    VALORICMS numeric(18,4)
);

create table LCTOFISSAIECFISSQN (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    ALIQISSQN numeric(18,4),
    CODIGOESTAB integer,
    DATALCTOFIS date,
    BASECALCULOISSQN numeric(18,4),
    VALORISSQN numeric(18,4)
);

create table LCTOFISSAIFUNRURAL (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    CODIGOCFOP integer,
    ALIQIMPOSTOCFOP numeric(9,2),
    BASECALCULOFUNRURAL numeric(18,2),
    ALIQFUNRURAL numeric(18,4),
    VALORFUNRURAL numeric(18,2)
);

create table LCTOFISSAIOBRA (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    CODIGOOBRA integer,
    CODIGOESCRIT integer,
    CODIGOESTAB integer,
    DATALCTOFIS date
);

create table LCTOFISSAIPISCOFINS (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    ALIQPIS numeric(18,4),
    ALIQCOFINS numeric(18,4),
    VALORPIS numeric(18,2),
    VALORCOFINS numeric(18,2),
    BASECALCULOPISCOFINS numeric(18,4),
    CDSITUATRIBUTPIS varchar(2),
    CDSITUATRIBUTCOFINS varchar(2),
    CONTACTBEFD varchar(20),
    DATALCTOFIS date,
    CODIGOPRODUTO bigint,
    CODIGOCFOP integer,
    RECEITAPISCOFINS numeric(18,2),
    QUANTIDADE numeric(18,6),
    TIPODEBITO varchar(15),  -- 4.3.05.nn
    TIPODEBITOPIS varchar(15),  -- 4.3.05.nn
    constraint PKLCTOFISSAIPISCOFINS primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ)
);

create table LCTOFISSAIPRODUTO (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    CODIGOCFOP integer,
    DATALCTOFIS date,
    CODIGOPRODUTO bigint,
    VALORTOTAL numeric(18,2),
    BASECALCULOICMS numeric(18,2),
    ISENTASICMS numeric(18,2),
    VALORICMS numeric(18,2),
    OUTRASICMS numeric(18,2),
    VALORSUBTRIBUT numeric(18,2),
    ALIQICMS numeric(9,2),
    ALIQIPI numeric(18,4),
    VLRFRETE numeric(18,2),
    VLRSEGURO numeric(18,2),
    VALORIPI numeric(18,2),
    VALORDESPESA numeric(18,2),
    VALORDESCONTO numeric(18,2),
    BASECALCULOIPI numeric(18,2),
    CODIGOSITUACAOTRIBUT varchar(3),
    CSTIPI varchar(3),
    CSTSTICMS varchar(3),
    QUANTIDADE numeric(18,6),
    UNIDADEMEDIDA varchar(6),
    VALORUNITARIO numeric(18,6),
    ISENTASIPI numeric(18,2),
    OUTRASIPI numeric(18,2),
    CSTISS integer,
    BASECALCULOISS numeric(18,2),
    VALORISS numeric(18,2),
    ISENTASISS numeric(18,2),
    OUTRASISS numeric(18,2),
    ALIQISS numeric(18,4),
    BASECALCULOSUBTRIBUT numeric(18,2),
    ISENTASSUBTRIB numeric(18,2),
    OUTRASSUBTRIB numeric(18,2),
    ALIQSUBTRIBUT numeric(18,4),
    ABATNAOTRIB numeric(18,2),
    INDMOV smallint,
    CODIGOORIGEMPRODUTO varchar(1),
    TIPOESTOQUE smallint default 1,
    QTDESELOIPI integer,
    VLRPEDAGIO double precision,
    constraint PKLCTOFISSAIPRODUTO primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ)
);

create table LCTOFISSAIPRODUTOMOTIVO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    CODMOTIVORESTCOMPLSPED varchar(5),
    constraint PKLCTOFISSAIPRODUTOMOTIVO primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, SEQ)
);

create table LCTOFISSAIPRODUTOPRODEP (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    SEQ integer,
    CODIGOESTAB integer,
    CODIGOAPURACAO integer,
    INDESPECIAL varchar(2),
    DATALCTOFIS date
);

create table LCTOFISSAIPRODUTOSPEDC173 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    SEQ integer,
    ITEM integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    LOTEMEDIC varchar(20),
    QTDITEM integer,
    DATAFAB date,
    DATAVAL date,
    INDICMEDIC varchar(1),
    VLRTABMAX numeric(18,2)
);

create table LCTOFISSAIPRODUTOSPEDC185 (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    ORIGEMDADO integer,
    DATALCTOFIS date,
    CODIGOPRODUTOC185 bigint,
    CSTICMS varchar(3),
    CFOP integer,
    QUANTCONV double precision,
    UNID varchar(6),
    VLUNCONV double precision,
    VLUNICMSNAOPERACAOCONV double precision,
    VLUNICMSOPCONV double precision,
    VLUNICMSOPESTCONV double precision,
    VLUNICMSSTESTCONV double precision,
    VLUNFCPICMSSTESTCONV double precision,
    VLUNICMSSTCONVREST double precision,
    VLUNFCPSTCONVREST double precision,
    VLUNICMSSTCONVCOMPL double precision,
    VLUNFCPSTCONVCOMPL double precision,
    constraint PKLCTOFISSAIPRODUTOSPEDC185 primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, SEQ)
);

create table LCTOFISSAIPRODUTOSPEDC186 (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    ORIGEMDADO integer,
    DATALCTOFIS date,
    CODIGOPRODUTOC186 bigint,
    CSTICMS varchar(3),
    CFOP integer,
    QUANTCONV double precision,
    UNID varchar(6),
    CODMODENTRADA varchar(2),
    SERIEENTRADA varchar(5),
    NUMDOCENTRADA integer,
    CHVDFEENTRADA varchar(44),
    DTDOCENTRADA date,
    SEQENTRADA integer,
    VLUNCONVENTRADA double precision,
    VLUNICMSOPCONVENTRADA double precision,
    VLUNBCICMSSTCONVENTRADA double precision,
    VLUNICMSSTCONVENTRADA double precision,
    VLUNTFCPSTCONVENTRADA double precision,
    constraint PKLCTOFISSAIPRODUTOSPEDC186 primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, SEQ)
);

create table LCTOFISSAIREDUCAOZ (
    CODIGOEMPRESA integer not null,
    CODIGOREDUCAOZ integer not null,
    CUPOMINICIAL integer,
    CHAVELCTOFISSAI bigint,
    CODIGOIMPRESSORAFISCAL integer,
    constraint PKLCTOFISSAIREDUCAOZ primary key (CODIGOEMPRESA, CODIGOREDUCAOZ)
);

create table LCTOFISSAIRETIDO (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    BASECALCULOINSS numeric(18,2),
    VALORINSS numeric(18,2),
    VALORISSQN numeric(18,2),
    VALORIRRF numeric(18,2),
    VALORPIS numeric(18,2),
    VALORCOFINS numeric(18,2),
    VALORIRPJ numeric(18,2),
    VALORCSLL numeric(18,2),
    DATALCTOFIS date,
    CODIGOESTAB integer,
    ALIQINSS numeric(18,2),
    BASECALCULOIRRF numeric(18,2),
    ALIQIRRF numeric(18,4),
    BASECALCULOIRPJ numeric(18,2),
    ALIQIRPJ numeric(18,4),
    BASECALCULOISSQN numeric(18,2),
    ALIQISSQN numeric(18,4),
    TOTALPISCOFINSCSLL numeric(18,2),
    BASECALCULOPIS numeric(18,2),
    ALIQPIS numeric(18,4),
    BASECALCULOCOFINS numeric(18,2),
    ALIQCOFINS numeric(18,4),
    BASECALCULOCSLL numeric(18,2),
    ALIQCSLL numeric(18,4),
    CODIGOIMPOSTOIRRF integer,
    VARIACAOIMPOSTOIRRF integer,
    CODIGOIMPOSTOPIS integer,
    VARIACAOIMPOSTOPIS integer,
    CODIGOIMPOSTOCOFINS integer,
    VARIACAOIMPOSTOCOFINS integer,
    CODIGOIMPOSTOCSLL integer,
    VARIACAOIMPOSTOCSLL integer,
    DATAPGTOIRRFIRPJ date,
    DATAPGTOPISCOFINSCSLL date,
    DATAPREVISSQN date,
    DATAPREVIRRFIRPJ date,
    DATAPREVPISCOFINSCSLL date,
    SITUACAOIRRF varchar(2),
    SITUACAOPIS varchar(2),
    SITUACAOCOFINS varchar(2),
    SITUACAOIRPJ varchar(2),
    SITUACAOCSLL varchar(2),
    SITUACAOISSQN varchar(2),
    TIPORETENCAO smallint,
    CONCILIADA SIMNAO,
    DATAHORALCTOFIS timestamp,
    constraint PKLCTOFISSAIRETIDO primary key (CODIGOEMPRESA, CHAVELCTOFISSAI)
);

create table LCTOFISSAIRETIDOPAGAMENTO (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    TIPOIMPOSTO smallint not null,
    DATAPAGAMENTO date,
    BASECALCULO numeric(18,2),
    VALOR numeric(18,2),
    CODIGOESTAB integer,
    NUMEROPARCELA varchar(3),
    SEQDUPLICATA integer,
    CHAVEDUPLICATASAI bigint,
    constraint PKLCTOFISSAIRETIDOPAGAMENTO primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ, TIPOIMPOSTO)
);

create table LCTOFISSAISPEDC111 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    NUMPROC varchar(60),
    CODIGOESTAB integer,
    DATALCTOFIS date,
    CODIGOINFCOMPL varchar(6),
    COMPLINFCOMPL varchar(255)
);

create table LCTOFISSAISPEDC112 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint
);

create table LCTOFISSAISPEDC113 (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQSAISPEDC113 integer not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    INDOPER varchar(1),
    CHAVELCTOFISENTREF bigint,
    CODIGOPESSOAENT bigint,
    NUMERONFENT integer,
    ESPECIENFENT varchar(8),
    SERIENFENT varchar(5),
    SUBSERIEENT varchar(2),
    DATALCTOFISENT date,
    VALORCONTABILENT numeric(18,2),
    CDMODELOENT varchar(2),
    EMITENTENFENT varchar(1),
    CHAVENFEENT varchar(44),
    CHAVELCTOFISSAIREF bigint,
    CODIGOPESSOASAI bigint,
    NUMERONFSAI integer,
    ESPECIENFSAI varchar(8),
    SERIENFSAI varchar(4),
    SUBSERIESAI varchar(2),
    DATALCTOFISSAI date,
    VALORCONTABILSAI numeric(18,2),
    CDMODELOSAI varchar(2),
    EMITENTENFSAI varchar(1),
    CHAVENFESAI varchar(44),
    CODIGOINFCOMPL varchar(6),
    COMPLINFCOMPL varchar(255),
    constraint PKLCTOFISSAISPEDC113 primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQSAISPEDC113)
);

create table LCTOFISSAISPEDC114 (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    NUMERONF integer,
    DATADOCREF date,
    VALORCONTABIL numeric(18,2),
    VALORICMS numeric(18,2),
    VALORISS numeric(18,2),
    CDMODELO varchar(2),
    CODIGOIMPRESSORAFISCAL integer,
    CODIGOINFCOMPL varchar(6),
    COMPLINFCOMPL varchar(255),
    constraint PKLCTOFISSAISPEDC114 primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ)
);

create table LCTOFISSAISPEDC116 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    SEQ integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    NUMEROCUPOM integer,
    DATAEMISSAO date,
    CDMODELO varchar(2),
    NUMEROSERIESAT integer,
    CHAVEACESSOCUPOM varchar(44),
    CODIGOINFCOMPL varchar(6),
    COMPLEMENTO varchar(255)
);

create table LCTOFISSAISPEDC160 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    SEQSAI integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    CODIGOPESSOA bigint,
    VEICULOIDENT varchar(7),
    QTDEVOLUME integer,
    PESOBRUTO numeric(18,3),
    PESOLIQUIDO numeric(18,3),
    UFPLACA varchar(2)
);

create table LCTOFISSAISPEDC191 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint,
    CODIGOESTAB integer,
    CODIGOCFOP integer,
    ALIQIMPOSTO numeric(9,2),
    VALORFCPST numeric(18,2),
    DATALCTOFIS date
);

create table LCTOFISSAISUBTRIBUT (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    CODIGOPRODUTO bigint,
    CODIGOCFOP integer,
    VALORDESPESA numeric(18,2),
    ALIQIMPOSTOCFOP numeric(9,2),
    BASECALCULOSUBTRIBUT numeric(18,2),
    VALORSUBTRIBUT numeric(18,2),
    BASECALCICMSPROP numeric(18,2),
    VALORICMSPROP numeric(18,2),
    CODIGOANTECIPACAO integer,
    CODIGOOPERACAOFIS bigint default 0,
    SIGLAESTADO varchar(2),
    CODIGOOBS varchar(10),
    COMPLOBS varchar(255),
    ALIQICMSSUPORT numeric(18,2),
    ALIQICMSEFETIVO numeric(18,2),
    REDUCAOBCICMSEFETIVO numeric(18,2),
    BCSTRETIDOANT numeric(18,2),
    VALORSTRETIDOANT numeric(18,2),
    VALORFCPSTRETIDOANT numeric(18,2),
    BCICMSEFETIVO numeric(18,2),
    VALORICMSEFETIVO numeric(18,2),
    VALORICMSSUBSTITUIDO numeric(18,2),
    constraint PKLCTOFISSAISUBTRIBUT primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, SEQ)
);

create table LCTOFISSAIVALORISS (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISSAI bigint not null,
    CODIGOCAMPO integer not null,
    VALOR varchar(255),
    constraint PKLCTOFISSAIVALORISS primary key (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCAMPO)
);

-- Work table, of which each connection has its own rows. A second load may repeat them.
-- Rows are inserted by position: no column may be added or moved.
create global temporary table LCTOFISTMP (
    CODIGOEMPRESA integer,
    CHAVELCTOFISSAI bigint
) on commit preserve rows;

create table LEI5005CODOBSCFOP (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISSAI bigint not null,
    CODIGOCFOP integer not null,
    CODOBS varchar(10) not null,  -- 50051..50055
    constraint PKLEI5005CODOBSCFOP primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISSAI, CODIGOCFOP, CODOBS)
);
