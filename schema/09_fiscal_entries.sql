-- Fiscal entries: documents received, with their lines and statement details.

create table DUPLICATAENT (
    CODIGOEMPRESA integer not null,
    CODIGOPESSOA bigint not null,
    CHAVEDUPLICATAENT bigint not null,
    CHAVELCTOFISENT bigint,
    CODIGOESTAB integer,
    NUMERODUPLICATAENT varchar(25),  -- padded left to 25
    SERIEDUPLICATAENT varchar(5),
    DATALCTOFIS date,
    INDTITULO varchar(2),
    OBSERVDUPLICATA varchar(255),
    CODIGOUSUARIO integer,
    DATAHORALCTOFIS timestamp,
    ORIGEMDADO smallint,
    constraint PKDUPLICATAENT primary key (CODIGOEMPRESA, CODIGOPESSOA, CHAVEDUPLICATAENT)
);

create table DUPLICATAENTPARCELA (
    CODIGOEMPRESA integer not null,
    CODIGOPESSOA bigint not null,
    CHAVEDUPLICATAENT bigint not null,
    NUMEROPARCELA varchar(3) not null,  -- three digits: 007
    NUMERODUPLICATAENT varchar(25),
    CODIGOESTAB integer,
    DATALCTOFIS date,
    DATAVENCIMENTO date,
    VALORPARCELA numeric(18,2),
    SITUACAO smallint,
    DATAHORALCTOFIS timestamp,
    constraint PKDUPLICATAENTPARCELA primary key (CODIGOEMPRESA, CODIGOPESSOA, CHAVEDUPLICATAENT, NUMEROPARCELA)
);

create table DUPLICATAENTPGTO (
    CODIGOEMPRESA integer not null,
    CODIGOPESSOA bigint not null,
    CHAVEDUPLICATAENT bigint not null,
    NUMEROPARCELA varchar(3) not null,
    SEQ integer not null,
    VALORPAGO numeric(18,2),
    VALORDESCONTO numeric(18,2) default 0,
    VALORJUROS numeric(18,2),
    VALORMULTA numeric(18,2),
    VALORTARIFA numeric(18,2),
    CODIGOESTAB integer,
    DATAPGTO date,
    NUMERODUPLICATAENT varchar(25),
    CODIGOUSUARIO integer,
    ORIGEMDADO smallint,
    DATAHORALCTOFIS timestamp,
    constraint PKDUPLICATAENTPGTO primary key (CODIGOEMPRESA, CODIGOPESSOA, CHAVEDUPLICATAENT, NUMEROPARCELA, SEQ)
);

create table LCTOFISENT (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    NUMERONF integer,
    CODIGOPESSOA bigint,
    FINALIDADEOPERACAO varchar(2) default '0',
    MEIOPAGAMENTO smallint default 99,
    CDMODELO varchar(2),
    ESPECIENF varchar(8),
    SERIENF varchar(5),  -- null when none, never empty
    SUBSERIENF varchar(5),  -- null when none, never empty
    CHAVENFEENT varchar(44),
    CODIGOTIPODCTOSINTEGRA integer,
    VALORCONTABIL numeric(18,2),
    DATAEMISSAO date,
    DATAENTRADA date,
    BASECALCULOIPI numeric(18,2) default 0,
    OUTRASIPI numeric(18,2) default 0,
    VALORIPI numeric(18,2) default 0,
    ISENTASIPI numeric(18,2) default 0,
    BASECALCULOFUNRURAL numeric(18,2) default 0,
    VALORFUNRURAL numeric(18,2) default 0,
    ALIQFUNRURAL numeric(18,4),
    EMITENTENF varchar(1),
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
    CHAVENFEENTREF varchar(44),
    VERSAONFE varchar(10),
    SIGLAESTADOORIGEM varchar(2),
    INDPAGTO varchar(1) default '2',
    MODALIDADEFRETE smallint default 9,
    VLRPEDAGIO numeric(18,2),
    CODIGOMUNICORIGEM integer,
    SIGLAESTADODESTINO varchar(2),
    CODIGOHISTFIS integer,
    CODIGOCFOP integer,
    constraint PKLCTOFISENT primary key (CODIGOEMPRESA, CHAVELCTOFISENT)
);

create table LCTOFISENTANEXORS (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
    CODIGOANEXO integer,
    VALORDEBITOCREDITO numeric(18,2),
    TIPOANEXO integer,
    CODIGOCFOP integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    DATALCTOCREDDEB date,
    CATEGORIA varchar(2),
    CODIGOTABCTBFIS integer,
    OBSERVACAO varchar(255),
    CODIGOOBS varchar(6),
    COMPLOBS varchar(255)
);

create table LCTOFISENTCCUSTO (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
    CODIGOCENTROCUSTO bigint not null,
    PERCENTUAL numeric(18,2),
    constraint PKLCTOFISENTCCUSTO primary key (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOCENTROCUSTO)
);

-- No CODIGOUSUARIO or ORIGEMDADO here: joins name those columns without their table.
create table LCTOFISENTCFOP (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
    CODIGOCFOP integer not null,
    TIPOIMPOSTO smallint not null,  -- 1 ICMS, 2 ISS, 3 both
    ALIQIMPOSTO numeric(9,2) not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    BASECALCULOIMPOSTO numeric(18,2),
    CODIGOTABCTBFIS integer,
    VALORCONTABILIMPOSTO numeric(18,2),
    VALORIMPOSTO numeric(18,2),
    ISENTASIMPOSTO numeric(18,2),
    OUTRASIMPOSTO numeric(18,2),
    VALOREXVALORADICIONAL numeric(18,2),
    constraint PKLCTOFISENTCFOP primary key (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO)
);

create table LCTOFISENTCFOPDET (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
    CODIGOCFOP integer not null,
    TIPOIMPOSTO smallint not null,
    ALIQIMPOSTO numeric(9,2) not null,
    DATALCTOFIS date,
    CODIGOESTAB integer,
    IMPAPROVCRED numeric(18,2),
    ISENTAS numeric(18,2),
    NAOTRIBUTADA numeric(18,2),
    PARCBASEREDUZ numeric(18,2),
    DIFERIDAS numeric(18,2),
    SUSPENSAS numeric(18,2),
    SUBSTTRIBUT numeric(18,2),
    OUTRAS numeric(18,2),
    constraint PKLCTOFISENTCFOPDET primary key (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO)
);

create table LCTOFISENTCOMPL (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
    CODIGOOPERACAOFIS bigint,
    CODIGOCFOP integer,
    ALIQIMPOSTO numeric(9,2),
    BASECALCULOCOMPL numeric(18,2),
    VALORCOMPL numeric(18,2),
    SEQ integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    CFOPSAIDA varchar(7),
    ALIQCOMPL numeric(18,4),
    VALOROUTROS numeric(18,2),
    CODIGOOBS varchar(6),
    COMPLOBS varchar(255),
    CODOBS0450 varchar(6),
    COMPLOBS0450 varchar(255),
    CODIGOPRODUTO bigint
);

create table LCTOFISENTDIFAL (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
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

create table LCTOFISENTGNRE (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
    COD_DA varchar(1),
    NUM_DA varchar(60),
    constraint PKLCTOFISENTGNRE primary key (CODIGOEMPRESA, CHAVELCTOFISENT)
);

create table LCTOFISENTPISCOFINS (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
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
    TIPOCREDITO varchar(15),  -- 4.3.07.nn
    TIPOCREDITOPIS varchar(15),  -- 4.3.07.nn
    constraint PKLCTOFISENTPISCOFINS primary key (CODIGOEMPRESA, CHAVELCTOFISENT, SEQ)
);

create table LCTOFISENTPRODUTO (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    CODIGOPRODUTO bigint,
    CODIGOCFOP integer,
    ALIQICMS numeric(9,2),
    ALIQIPI numeric(18,4),
    VALORICMS numeric(18,2),
    VALORTOTAL numeric(18,2),
    BASECALCULOICMS numeric(18,2),
    VLRFRETE numeric(18,2),
    VLRSEGURO numeric(18,2),
    VALORIPI numeric(18,2),
    VALORDESPESA numeric(18,2),
    VALORDESCONTO numeric(18,2),
    VALORSUBTRIBUT numeric(18,2),
    BASECALCULOIPI numeric(18,2),
    ISENTASICMS numeric(18,2),
    OUTRASICMS numeric(18,2),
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
    INDNATFRT varchar(1),
    VLRPEDAGIO double precision,
    constraint PKLCTOFISENTPRODUTO primary key (CODIGOEMPRESA, CHAVELCTOFISENT, SEQ)
);

create table LCTOFISENTPRODUTOMOTIVO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISENT bigint not null,
    SEQ integer not null,
    CODMOTIVORESTCOMPLSPED varchar(5),
    constraint PKLCTOFISENTPRODUTOMOTIVO primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISENT, SEQ)
);

create table LCTOFISENTPRODUTOPRODEP (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
    SEQ integer,
    CODIGOESTAB integer,
    CODIGOAPURACAO integer,
    INDESPECIAL varchar(2),
    DATALCTOFIS date
);

create table LCTOFISENTPRODUTOSPEDC173 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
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

create table LCTOFISENTPRODUTOSPEDC180 (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISENT bigint not null,
    SEQ integer not null,
    ORIGEMDADO integer,
    DATALCTOFIS date,
    CODIGOPRODUTOC180 bigint,
    CODRESPRET smallint,
    QUANTCONV double precision,
    UNID varchar(10),
    VLUNITCONV double precision,
    VLUNITICMSOPCONV double precision,
    VLUNITBCICMSSTCONV double precision,
    VLUNITICMSSTCONV double precision,
    VLUNITFCPSTCONV double precision,
    constraint PKLCTOFISENTPRODUTOSPEDC180 primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISENT, SEQ)
);

create table LCTOFISENTPRODUTOSPEDC181 (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOFISENT bigint not null,
    SEQ integer not null,
    ORIGEMDADO integer,
    DATALCTOFIS date,
    CODIGOPRODUTOC181 bigint,
    QUANTCONV double precision,
    UNID varchar(6),
    CODMODSAIDA varchar(2),
    SERIESAIDA varchar(5),
    ECFFABSAIDA varchar(40),
    NUMDOCSAIDA integer,
    CHVDFESAIDA varchar(44),
    DTDOCSAIDA date,
    SEQSAIDA integer,
    VLUNCONVSAIDA double precision,
    VLUNICMSOPESTCONVSAIDA double precision,
    VLUNICMSSTESTCONVSAIDA double precision,
    VLUNFCPICMSSTESTCONVSAIDA double precision,
    VLUNICMSNAOPERACAOCONVSAIDA double precision,
    VLUNICMSOPCONVSAIDA double precision,
    VLUNICMSSTCONVREST double precision,
    VLUNFCPSTCONVREST double precision,
    VLUNICMSSTCONVCOMPL double precision,
    VLUNFCPSTCONVCOMPL double precision,
    constraint PKLCTOFISENTPRODUTOSPEDC181 primary key (CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFISENT, SEQ)
);

create table LCTOFISENTRETIDO (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENTRETIDO bigint not null,
    CHAVELCTOFISENT bigint,  -- null: tied by number, kind, date and person
    CODIGOESTAB integer,
    NUMERONF integer,
    ESPECIENF varchar(8),
    DATALCTOFIS date,
    CODIGOPESSOA bigint,
    VALORINSS numeric(18,2),
    VALORISSQN numeric(18,2),
    VALORIRRF numeric(18,2),
    VALORPIS numeric(18,2),
    VALORCOFINS numeric(18,2),
    VALORIRPJ numeric(18,2),
    VALORCSLL numeric(18,2),
    SERIENF varchar(5),  -- null when none, never empty
    DATAEMISSAO date,
    CODIGOCFOP integer,
    VALORCONTABIL numeric(18,2),
    BASECALCULOINSS numeric(18,2),
    ALIQINSS numeric(18,2),
    BASECALCULOIRRF numeric(18,2),
    ALIQIRRF numeric(18,2),
    BASECALCULOIRPJ numeric(18,2),
    ALIQIRPJ numeric(18,2),
    BASECALCULOISSQN numeric(18,2),
    ALIQISSQN numeric(18,2),
    TOTALPISCOFINSCSLL numeric(18,2),
    BASECALCULOPIS numeric(18,2),
    ALIQPIS numeric(18,2),
    BASECALCULOCOFINS numeric(18,2),
    ALIQCOFINS numeric(18,2),
    BASECALCULOCSLL numeric(18,2),
    ALIQCSLL numeric(18,2),
    CODIGOIMPOSTOIRRF integer,
    VARIACAOIMPOSTOIRRF integer,
    CODIGOIMPOSTOPIS integer,
    VARIACAOIMPOSTOPIS integer,
    CODIGOIMPOSTOCOFINS integer,
    VARIACAOIMPOSTOCOFINS integer,
    CODIGOIMPOSTOCSLL integer,
    VARIACAOIMPOSTOCSLL integer,
    DATAIRRF date,
    DATAPGTOPISCOFINSCSLL date,
    APURADOIRRF SIMNAO,
    APURADOPISCOFINSCSLL SIMNAO,
    APURADOIRPJ SIMNAO,
    TIPORETPISCOFINSCSLL smallint,
    CONCILIADA SIMNAO,
    CODIGOUSUARIO integer,
    DATAHORALCTOFIS timestamp,
    ORIGEMDADO smallint,
    CHAVEORIGEM varchar(60),
    constraint PKLCTOFISENTRETIDO primary key (CODIGOEMPRESA, CHAVELCTOFISENTRETIDO)
);

create table LCTOFISENTRETIDOVALORISS (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENTRETIDO bigint not null,
    CODIGOCAMPO integer not null,
    VALOR varchar(255),
    constraint PKLCTOFISENTRETIDOVALORISS primary key (CODIGOEMPRESA, CHAVELCTOFISENTRETIDO, CODIGOCAMPO)
);

create table LCTOFISENTSPEDC111 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
    NUMPROC varchar(60),
    CODIGOESTAB integer,
    DATALCTOFIS date,
    CODIGOINFCOMPL varchar(6),
    COMPLINFCOMPL varchar(255)
);

create table LCTOFISENTSPEDC112 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint
);

create table LCTOFISENTSPEDC113 (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
    SEQENTSPEDC113 integer not null,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    INDOPER varchar(1),
    CHAVELCTOFISENTREF bigint,
    CODIGOPESSOAENT bigint,
    NUMERONFENT integer,
    ESPECIENFENT varchar(8),
    SERIENFENT varchar(4),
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
    SERIENFSAI varchar(5),
    SUBSERIESAI varchar(2),
    DATALCTOFISSAI date,
    VALORCONTABILSAI numeric(18,2),
    CDMODELOSAI varchar(2),
    EMITENTENFSAI varchar(1),
    CHAVENFESAI varchar(44),
    CODIGOINFCOMPL varchar(6),
    COMPLINFCOMPL varchar(255),
    constraint PKLCTOFISENTSPEDC113 primary key (CODIGOEMPRESA, CHAVELCTOFISENT, SEQENTSPEDC113)
);

create table LCTOFISENTSPEDC114 (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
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
    constraint PKLCTOFISENTSPEDC114 primary key (CODIGOEMPRESA, CHAVELCTOFISENT, SEQ)
);

create table LCTOFISENTSPEDC116 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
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

create table LCTOFISENTSPEDC120 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
    SEQ integer,
    CODIGOESTAB integer,
    DATALCTOFIS date,
    CDDOCIMP varchar(1),
    NUMDOCIMP varchar(15),
    VLRPISIMP numeric(18,2),
    VLRCOFINSIMP numeric(18,2),
    NUMACDRAW varchar(20)
);

create table LCTOFISENTSPEDC191 (
    CODIGOEMPRESA integer,
    CHAVELCTOFISENT bigint,
    CODIGOESTAB integer,
    CODIGOCFOP integer,
    ALIQIMPOSTO numeric(9,2),
    VALORFCPST numeric(18,2),
    DATALCTOFIS date
);

create table LCTOFISENTSUBTRIBUT (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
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
    SIGLAESTADO varchar(2),  -- null = state of the person
    CODIGOOBS varchar(10),
    COMPLOBS varchar(255),
    ALIQIVA numeric(18,2),
    ALIQICMSSUPORT numeric(18,2),
    ALIQICMSEFETIVO numeric(18,2),
    REDUCAOBCICMSEFETIVO numeric(18,2),
    BCSTRETIDOANT numeric(18,2),
    VALORSTRETIDOANT numeric(18,2),
    VALORFCPSTRETIDOANT numeric(18,2),
    BCICMSEFETIVO numeric(18,2),
    VALORICMSEFETIVO numeric(18,2),
    VALORICMSSUBSTITUIDO numeric(18,2),
    constraint PKLCTOFISENTSUBTRIBUT primary key (CODIGOEMPRESA, CHAVELCTOFISENT, SEQ)
);

create table LCTOFISENTVALORISS (
    CODIGOEMPRESA integer not null,
    CHAVELCTOFISENT bigint not null,
    CODIGOCAMPO integer not null,
    VALOR varchar(255),
    constraint PKLCTOFISENTVALORISS primary key (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOCAMPO)
);

-- Documents that are stored and not posted yet, while a station is at it.
create table LCTOFISCONTABILIZAR (
    CODIGOEMPRESA integer not null,
    ORIGEM varchar(1) not null,  -- A entry, B exit
    CHAVE bigint not null,
    CODIGOESTAB integer not null,
    CONEXAO bigint not null,
    constraint PKLCTOFISCONTABILIZAR primary key (CODIGOEMPRESA, ORIGEM, CHAVE)
);
