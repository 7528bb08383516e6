-- Financial accounts, settlements, cash, payables and receivables; the earlier cash tables that are still read.

create table CAIXA (
    CODIGOESCRIT integer not null,
    SEQLCTO integer not null,
    CODIGOCAIXACONTA integer,
    DATALCTO date,
    CODIGOCAIXAPLANO integer,
    DESPESARECEITA smallint,  -- -1 expense, 1 income
    CODIGODPTOESCRIT integer,
    CODIGOCLIENTE integer,
    VALORCAIXA numeric(18,2),
    OBSERVCAIXA varchar(2000),
    EMITERECIBO smallint,
    NUMERORECIBO integer,
    CHAVERELAC varchar(40),
    CODIGOSERVICOESCRIT integer,
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint,
    VALORCAIXAPARCIAL numeric(18,2),
    CODIGOACERTO integer,  -- the financial transaction that it was converted into
    constraint PKCAIXA primary key (CODIGOESCRIT, SEQLCTO)
);

create table CAIXACONTA (
    CODIGOCAIXACONTA integer not null,
    CODIGOCAIXAPLANO integer,
    CODIGOBANCO integer,
    NUMEROAGENCIA integer,
    NUMEROCONTA bigint,
    CODIGOCEDENTE varchar(20),
    constraint PKCAIXACONTA primary key (CODIGOCAIXACONTA)
);

create table CFGESCRITORIO (
    CODIGOESCRIT integer not null,
    CONTABILIZA smallint,
    INTEGRARRCTOCAIXA smallint,
    DETALHASERVICOSNF smallint,
    ALIQISS numeric(18,2),
    ALIQIRRF numeric(18,2),
    ALIQINSS numeric(18,2),
    ALIQCSLL numeric(18,2),
    ALIQPIS numeric(18,2),
    ALIQCOFINS numeric(18,2),
    VALORMINIMOINSS numeric(18,2),
    LIMITEPISCONFINSCSLL numeric(18,2),
    VALORMINIMOIMPFEDERAL numeric(18,2),
    CODIGOHISTCRED integer,
    CODIGOHISTCONTCRED integer,
    CODIGOCAIXAPLANORCTOMULTA integer,
    CODIGOCAIXAPLANORCTOJURO integer,
    CODIGOCAIXAPLANORCTODCTO integer,
    CODIGOCAIXAPLANORCTOTARIFA integer,
    CODIGOHISTCTBCLIENTE integer,
    CODIGOHISTCTBFORN integer,
    CODIGOHISTCTBCLIENTERECEB integer,
    CODIGOHISTCTBFORNRECEB integer,
    COMPLHISTCTBCLIENTE varchar(250),
    COMPLHISTCTBFORN varchar(250),
    COMPLHISTCTBCLIENTERECEB varchar(250),
    COMPLHISTCTBFORNRECEB varchar(250),
    CODIGOIMPOSTOIRRF integer,
    VARIACAOIMPOSTOIRRF integer,
    CODIGOTABCTBFINIRRF integer,
    CODIGOIMPOSTOINSS integer,
    VARIACAOIMPOSTOINSS integer,
    CODIGOTABCTBFININSS integer,
    CODIGOIMPOSTOCSLL integer,
    VARIACAOIMPOSTOCSLL integer,
    CODIGOTABCTBFINCSLL integer,
    CODIGOIMPOSTOPIS integer,
    VARIACAOIMPOSTOPIS integer,
    CODIGOTABCTBFINPIS integer,
    CODIGOIMPOSTOCOFINS integer,
    VARIACAOIMPOSTOCOFINS integer,
    CODIGOTABCTBFINCOFINS integer,
    CODIGOIMPOSTOPISCOFINSCSLL integer,
    VARIACAOIMPOSTOPISCOFINSCSLL integer,
    CODIGOTABCTBFINISSRETIDO integer,
    CODIGOCONTAIRRF integer,
    CODIGOCONTACSLL integer,
    CODIGOCONTAPIS integer,
    CODIGOCONTACOFINS integer,
    CODIGOCONTAISS integer,
    CODIGOCONTAINSS integer,
    CODIGOHISTIRRF integer,
    CODIGOHISTCSLL integer,
    CODIGOHISTPIS integer,
    CODIGOHISTCOFINS integer,
    CODIGOHISTISS integer,
    CODIGOHISTINSS integer,
    CODIGOHISTMULTAREC integer,
    CODIGOHISTJUROSREC integer,
    CODIGOHISTDESCONTOREC integer,
    CODIGOHISTTARIFASREC integer,
    CODIGOCAIXAPLANOPGTO integer,
    CODIGOCAIXAPLANOPGTOMULTA integer,
    CODIGOCAIXAPLANOPGTOJURO integer,
    CODIGOCAIXAPLANOPGTODCTO integer,
    OPTANTESIMPLESNACIONAL smallint,
    constraint PKCFGESCRITORIO primary key (CODIGOESCRIT)
);

create table CONTAPAGA (
    CODIGOESCRIT integer not null,
    CODIGOPESSOA bigint not null,
    NUMERODCTOCP varchar(15) not null,
    SEQCP integer not null,
    DATAPGTOCP date,
    VALORPGTOCP numeric(18,2),
    MULTAPGTOCP numeric(18,2),
    JUROPGTOCP numeric(18,2),
    DESCONTOPGTOCP numeric(18,2),
    OBSERVPGTO varchar(2000),
    CODIGOCAIXACONTA integer,
    NUMEROCHEQUEEMITIDO varchar(20),
    CODIGODPTOESCRIT integer,
    CODIGOCAIXAPLANOCP integer,
    CODIGOCAIXAPLANOCPMULTA integer,
    CODIGOCAIXAPLANOCPJURO integer,
    CODIGOCAIXAPLANOCPDCTO integer,
    CHAVERELACCAIXA varchar(40),
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint,
    constraint PKCONTAPAGA primary key (CODIGOESCRIT, CODIGOPESSOA, NUMERODCTOCP, SEQCP)
);

-- Copies of CONTAPAGA; equal rows occur.
create table CONTAPAGABACKUP (
    CODIGOESCRIT integer,
    CODIGOPESSOA bigint,
    NUMERODCTOCP varchar(15),
    SEQCP integer,
    DATAPGTOCP date,
    VALORPGTOCP numeric(18,2),
    MULTAPGTOCP numeric(18,2),
    JUROPGTOCP numeric(18,2),
    DESCONTOPGTOCP numeric(18,2),
    OBSERVPGTO varchar(2000),
    CODIGOCAIXACONTA integer,
    NUMEROCHEQUEEMITIDO varchar(20),
    CODIGODPTOESCRIT integer,
    CODIGOCAIXAPLANOCP integer,
    CODIGOCAIXAPLANOCPMULTA integer,
    CODIGOCAIXAPLANOCPJURO integer,
    CODIGOCAIXAPLANOCPDCTO integer,
    CHAVERELACCAIXA varchar(40),
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint
);

create table CONTAPAGAR (
    CODIGOESCRIT integer not null,
    CODIGOPESSOA bigint not null,
    NUMERODCTOCP varchar(15) not null,
    DATAEMISSAOCP date,
    DATAVCTOCP date,
    VALORCP numeric(18,2),
    CODIGOCAIXAPLANO integer,
    STATUSCP smallint,
    OBSERVCP varchar(2000),
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint,
    constraint PKCONTAPAGAR primary key (CODIGOESCRIT, CODIGOPESSOA, NUMERODCTOCP)
);

-- Copies of CONTAPAGAR; equal rows occur.
create table CONTAPAGARBACKUP (
    CODIGOESCRIT integer,
    CODIGOPESSOA bigint,
    NUMERODCTOCP varchar(15),
    DATAEMISSAOCP date,
    DATAVCTOCP date,
    VALORCP numeric(18,2),
    CODIGOCAIXAPLANO integer,
    STATUSCP smallint,
    OBSERVCP varchar(2000),
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint
);

create table CONTARECEBER (
    CODIGOESCRIT integer not null,
    NUMERODCTOCR varchar(20) not null,
    CODIGOCLIENTE integer,
    VALORCR numeric(18,2),
    SERIENS varchar(5),
    NUMERONS integer,
    OBSERVCR varchar(2000),
    DATAVCTOCR date,
    constraint PKCONTARECEBER primary key (CODIGOESCRIT, NUMERODCTOCR)
);

create table CONTARECEBIDA (
    CODIGOESCRIT integer not null,
    NUMERODCTOCR varchar(20) not null,
    SEQCR integer not null,
    DATARCTOCR date,
    VALORRCTOCR numeric(18,2),
    MULTARCTOCR numeric(18,2),
    JURORCTOCR numeric(18,2),
    DESCONTORCTOCR numeric(18,2),
    VALORTARIFA numeric(18,2),
    OBSERVRCTO varchar(2000),
    CODIGOCAIXACONTA integer,
    CODIGOCAIXAPLANOCR integer,
    CODIGOCAIXAPLANOCRMULTA integer,
    CODIGOCAIXAPLANOCRJURO integer,
    CODIGOCAIXAPLANOCRDCTO integer,
    CODIGOCAIXAPLANOTARIFA integer,
    VALORDEVOLVER numeric(18,2),
    CODIGOSERVICOESCRITDEV integer,
    DATADEVVALOR date,
    CHAVERELACCAIXA varchar(40),
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint,
    constraint PKCONTARECEBIDA primary key (CODIGOESCRIT, NUMERODCTOCR, SEQCR)
);

create table CUSTOESCRIT (
    CODIGOCUSTOESCRIT integer not null,
    constraint PKCUSTOESCRIT primary key (CODIGOCUSTOESCRIT)
);

create table FPRACERTO (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    FINALIDADEACERTO smallint,  -- 1 receipt, 2 payment, 3 movement
    TIPOACERTO smallint,
    TEMEXTORNO smallint default 0,
    DATAACERTO date,
    VALORACERTO numeric(18,2),
    CODIGOUSUARIO integer,
    DATAHORAALTERACAO timestamp,
    ORIGEMDADO smallint,
    CODIGOPESSOAFIN integer,  -- null = several
    CODIGOREMESSA integer,
    CODIGOCONTABANC integer,
    EHVENDAPARCELA SIMNAO,  -- of sales: instalments or transfers, not commissions
    constraint PKFPRACERTO primary key (CODIGOESCRIT, CODIGOACERTO)
);

create table FPRACERTOCH (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOCHEQUE integer not null,
    CODIGOCAIXA integer,
    STATUSNOACERTO smallint,  -- what the settlement did with the cheque
    HISTORICO varchar(300),
    constraint PKFPRACERTOCH primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOCHEQUE)
);

create table FPRACERTOCOR (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOVENDA integer not null,
    CODIGOCOMISSAOREC integer not null,
    constraint PKFPRACERTOCOR primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOVENDA, CODIGOCOMISSAOREC)
);

create table FPRACERTOCR (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGORECEBERCAB integer not null,
    CODIGORECEBER integer not null,
    OPERACAOACERTO smallint,  -- 1 consumed, 2 created
    constraint PKFPRACERTOCR primary key (CODIGOESCRIT, CODIGOACERTO, CODIGORECEBERCAB, CODIGORECEBER)
);

create table FPRACERTOCX (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOCAIXA integer not null,
    ORIGEMCAIXA smallint,  -- 1 origin, 2 destination, 3 calculated
    CODIGOCONTA integer,
    VALORCAIXA numeric(18,2),
    constraint PKFPRACERTOCX primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOCAIXA)
);

create table FPRACERTOCXFINCR (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOCAIXA integer not null,
    NUMERODCTOCR varchar(20),
    SEQCR integer,
    constraint PKFPRACERTOCXFINCR primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOCAIXA)
);

create table FPRACERTOCXFINSERVICONOTA (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOCAIXA integer not null,
    SERIENS varchar(5),
    NUMERONS integer,
    constraint PKFPRACERTOCXFINSERVICONOTA primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOCAIXA)
);

-- Links of cancelled payments stay: a settlement is rebuilt from them.
create table FPRACERTOCXNE (
    CODIGOESCRIT integer not null,
    CODIGONOTAENT integer not null,
    CODIGONOTAENTPARCELA integer not null,
    CODIGONOTAENTPARCELABAIXA integer not null,
    CODIGOACERTO integer not null,
    CODIGOCAIXA integer not null,
    CODIGOCONTA integer,
    constraint PKFPRACERTOCXNE primary key (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTPARCELA, CODIGONOTAENTPARCELABAIXA, CODIGOACERTO, CODIGOCAIXA)
);

-- Links of cancelled payments stay: a settlement is rebuilt from them.
create table FPRACERTOCXTT (
    CODIGOESCRIT integer not null,
    CODIGOTITULO integer not null,
    CODIGOTITULOBAIXA integer not null,
    CODIGOACERTO integer not null,
    CODIGOCAIXA integer not null,
    CODIGOCONTA integer,
    constraint PKFPRACERTOCXTT primary key (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, CODIGOACERTO, CODIGOCAIXA)
);

create table FPRACERTOCXVCP (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOVENDA integer not null,
    CODIGOCOMISSAOPAG integer not null,
    CODIGOBAIXA integer not null,
    CODIGOCAIXA integer,
    CODIGOCONTA integer,
    constraint PKFPRACERTOCXVCP primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOVENDA, CODIGOCOMISSAOPAG, CODIGOBAIXA)
);

create table FPRACERTOCXVCR (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOVENDA integer not null,
    CODIGOCOMISSAOREC integer not null,
    CODIGOBAIXA integer not null,
    CODIGOCAIXA integer,
    CODIGOCONTA integer,
    constraint PKFPRACERTOCXVCR primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOVENDA, CODIGOCOMISSAOREC, CODIGOBAIXA)
);

-- Sale instalments that a settlement received.
create table FPRACERTOCXVPR (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOVENDA integer not null,
    CODIGOPARCELA integer not null,
    CODIGOBAIXA integer not null,
    CODIGOCAIXA integer,
    CODIGOCONTA integer,
    constraint PKFPRACERTOCXVPR primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA)
);

-- Transfers to owners that a settlement paid.
create table FPRACERTOCXVRP (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOVENDA integer not null,
    CODIGOPARCELA integer not null,
    CODIGOPESSOAFIN integer not null,
    CODIGOBAIXA integer not null,
    CODIGOCAIXA integer,
    CODIGOCONTA integer,
    constraint PKFPRACERTOCXVRP primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, CODIGOBAIXA)
);

create table FPRACERTONEGOCIACAO (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGORECEBERCAB integer,
    CODIGOPESSOAFIN integer,
    CODIGOCONTA integer,
    CODIGOHISTCTB integer,
    COMPLEMENTO varchar(300),
    PARCELAS integer,
    VALORNEGOCIACAO numeric(18,2),
    DATAVENCTO date,
    TIPOVENCTO smallint,
    DIASVENCTO integer,
    TAXAJURO double precision,
    TARIFA numeric(18,2),
    CODIGOEMPRESACFGBOLETO integer,
    constraint PKFPRACERTONEGOCIACAO primary key (CODIGOESCRIT, CODIGOACERTO)
);

create table FPRACERTOTT (
    CODIGOESCRIT integer not null,
    CODIGOACERTO integer not null,
    CODIGOTITULO integer not null,
    constraint PKFPRACERTOTT primary key (CODIGOESCRIT, CODIGOACERTO, CODIGOTITULO)
);

create table FPRCAIXA (
    CODIGOESCRIT integer not null,
    CODIGOCAIXA integer not null,
    TIPOMOVCAIXA smallint,  -- -1 credit, 1 debit
    ORIGEMLCTOCAIXA smallint,  -- 1 rentals, 2 finance, 3 sales, 4 development
    DATACAIXA date,
    VALORCAIXA numeric(18,2),
    CODIGOCONTA integer,
    CODIGOHISTCTB integer,
    COMPLHIST varchar(300),
    CODIGOPESSOAFIN integer,
    CODIGOMOEDA integer,  -- null = the national one
    COTACAO numeric(18,8),
    constraint PKFPRCAIXA primary key (CODIGOESCRIT, CODIGOCAIXA)
);

create table FPRCAIXACUSTO (
    CODIGOESCRIT integer not null,
    CODIGOCAIXA integer not null,
    CODIGOCENTROCUSTO bigint not null,
    NATURLCTOCUSTO smallint,  -- -1, 1
    VALORCUSTO numeric(18,2),
    constraint PKFPRCAIXACUSTO primary key (CODIGOESCRIT, CODIGOCAIXA, CODIGOCENTROCUSTO)
);

create table FPRCBDEFINICAO (
    CODIGOHISTCTB integer not null,
    CAMPOEXTRATO varchar(6),
    constraint PKFPRCBDEFINICAO primary key (CODIGOHISTCTB)
);

create table FPRCENTROCUSTO (
    CODIGOCENTROCUSTO bigint not null,
    CLASSIFCENTROCUSTO varchar(30),
    TIPOCENTROCUSTO smallint,
    DESCRCENTROCUSTO varchar(100),
    constraint PKFPRCENTROCUSTO primary key (CODIGOCENTROCUSTO)
);

create table FPRCFGCENTROCUSTO (
    MASCGRUPO1 varchar(20),
    MASCGRUPO2 varchar(20),
    MASCGRUPO3 varchar(20),
    MASCGRUPO4 varchar(20),
    MASCGRUPO5 varchar(20),
    MASCGRUPO6 varchar(20),
    MASCGRUPO7 varchar(20),
    MASCGRUPO8 varchar(20),
    MASCGRUPO9 varchar(20),
    NATURGRUPO1 smallint,
    NATURGRUPO2 smallint,
    NATURGRUPO3 smallint,
    NATURGRUPO4 smallint,
    NATURGRUPO5 smallint,
    NATURGRUPO6 smallint,
    NATURGRUPO7 smallint,
    NATURGRUPO8 smallint,
    NATURGRUPO9 smallint,
    CODIGOCFG smallint default 1 not null,  -- there is one row
    constraint PKFPRCFGCENTROCUSTO primary key (CODIGOCFG)
);

create table FPRCFGCONTA (
    MASCGRUPO1 varchar(30),
    MASCGRUPO2 varchar(30),
    MASCGRUPO3 varchar(30),
    MASCGRUPO4 varchar(30),
    MASCGRUPO5 varchar(30),
    MASCGRUPO6 varchar(30),
    MASCGRUPO7 varchar(30),
    MASCGRUPO8 varchar(30),
    MASCGRUPO9 varchar(30),
    NATURGRUPO1 smallint,
    NATURGRUPO2 smallint,
    NATURGRUPO3 smallint,
    NATURGRUPO4 smallint,
    NATURGRUPO5 smallint,
    NATURGRUPO6 smallint,
    NATURGRUPO7 smallint,
    NATURGRUPO8 smallint,
    NATURGRUPO9 smallint,
    CODIGOCFG smallint default 1 not null,  -- there is one row
    constraint PKFPRCFGCONTA primary key (CODIGOCFG)
);

create table FPRCFGFINANCEIRO (
    CODIGOESCRIT integer not null,
    DATAINICIOUTILFPR date,
    CONTAMULTACRED integer,
    CODIGOHISTMULTACRED integer,
    CONTAJUROSCRED integer,
    CODIGOHISTJUROCRED integer,
    CONTADESCONTOCRED integer,
    CODIGOHISTDESCONTOCRED integer,
    CONTATARIFACRED integer,
    CODIGOHISTTARIFACRED integer,
    CONTAMULTADEB integer,
    CODIGOHISTMULTADEB integer,
    CONTAJUROSDEB integer,
    CODIGOHISTJURODEB integer,
    CONTADESCONTODEB integer,
    CODIGOHISTDESCONTODEB integer,
    CONTATARIFADEB integer,
    CODIGOHISTTARIFADEB integer,
    CODIGOHISTCRED integer,
    CODIGOHISTDEB integer,
    COMPLHISTDEB varchar(100),
    constraint PKFPRCFGFINANCEIRO primary key (CODIGOESCRIT)
);

create table FPRCFGINCORPORACAO (
    CODIGOESCRIT integer not null,
    CONTAJURODEB integer,
    HISTJURODEB integer,
    CONTAMULTADEB integer,
    HISTMULTADEB integer,
    CONTADESCONTODEB integer,
    HISTDESCONTODEB integer,
    HISTPGTODEB integer,
    COMPLHISTDEB varchar(300),
    constraint PKFPRCFGINCORPORACAO primary key (CODIGOESCRIT)
);

create table FPRCFGLOCACAO (
    CODIGOESCRIT integer not null,
    CONTAMULTACRED integer,
    CODIGOHISTMULTACRED integer,
    CONTAJUROSCRED integer,
    CODIGOHISTJUROCRED integer,
    CONTADESCONTOCRED integer,
    CODIGOHISTDESCONTOCRED integer,
    CONTATARIFACRED integer,
    CODIGOHISTTARIFACRED integer,
    CONTAMULTADEB integer,
    CODIGOHISTMULTADEB integer,
    CONTAJUROSDEB integer,
    CODIGOHISTJURODEB integer,
    CONTADESCONTODEB integer,
    CODIGOHISTDESCONTODEB integer,
    CONTATARIFADEB integer,
    CODIGOHISTTARIFADEB integer,
    CODIGOHISTCRED integer,
    COMPLHISTCRED varchar(100),
    CODIGOHISTDEB integer,
    COMPLHISTDEB varchar(100),
    CODIGOHISTCHEQUE integer,
    CODIGOHISTREMESSA integer,
    CODIGOHISTBOLETO integer,
    CODIGOHISTCARTEIRA integer,
    COMPLHISTCARTEIRA varchar(100),
    constraint PKFPRCFGLOCACAO primary key (CODIGOESCRIT)
);

create table FPRCFGVENDA (
    CODIGOESCRIT integer not null,
    CONTAPGTODEB integer,
    CONTAMULTACRED integer,
    HISTMULTACRED integer,
    CONTAJUROCRED integer,
    HISTJUROCRED integer,
    CONTADESCONTOCRED integer,
    HISTDESCONTOCRED integer,
    CONTATARIFACRED integer,
    HISTTARIFACRED integer,
    CONTARECEBCRED integer,
    HISTRECEBCRED integer,
    COMPLHISTCRED varchar(100),
    CONTAMULTADEB integer,
    HISTMULTADEB integer,
    CONTAJURODEB integer,
    HISTJURODEB integer,
    CONTADESCONTODEB integer,
    HISTDESCONTODEB integer,
    CONTATARIFADEB integer,
    HISTTARIFADEB integer,
    HISTPGTODEB integer,
    COMPLHISTDEB varchar(100),
    CONTAACRESCCONTRPARCCRED integer,
    HISTACRESCCONTRPARCCRED integer,
    CONTADESCONTOPARCCRED integer,
    HISTDESCONTOPARCCRED integer,
    CONTAJUROPARCCRED integer,
    HISTJUROPARCCRED integer,
    CONTAMULTAPARCCRED integer,
    HISTMULTAPARCCRED integer,
    HISTRECEBPARCCRED integer,
    COMPLHISTRECEBPARCCRED varchar(100),
    CONTADESCONTOREPDEB integer,
    HISTDESCONTOREPDEB integer,
    CONTAJUROREPDEB integer,
    HISTJUROREPDEB integer,
    CONTAMULTAREPDEB integer,
    HISTMULTAREPDEB integer,
    HISTPGTOREPDEB integer,
    COMPLHISTPGTOREPDEB varchar(100),
    constraint PKFPRCFGVENDA primary key (CODIGOESCRIT)
);

create table FPRCHEQUE (
    CODIGOESCRIT integer not null,
    CODIGOCHEQUE integer not null,
    CODIGOBANCO integer,
    CODIGOCONTABANC integer,
    CODIGOPESSOAFIN integer,
    CODIGOAGENCIABANC integer,
    NUMEROCHEQUE varchar(20),
    DATAEMISSAO date,
    NOMINAL varchar(100),
    VALOR numeric(18,2),
    SITUACAO smallint,
    TIPOCHEQUE smallint,
    STATUSCHEQUE smallint,
    DATAPREVISAO date,
    NRCONTABANC varchar(20),
    DGCONTABANC varchar(10),
    constraint PKFPRCHEQUE primary key (CODIGOESCRIT, CODIGOCHEQUE)
);

create table FPRCONTA (
    CODIGOCONTA integer not null,
    TIPOCONTA smallint,  -- 1 synthetic, 2 analytic
    CODIGOESCRITORIO integer,  -- 0 or null = every office
    DESCRCONTA varchar(100),
    CLASSIFCONTA varchar(30),
    MODALIDADECONTA smallint,
    NATURSALDO smallint,  -- -1, 1
    CODIGOMOEDA integer,
    CODIGOPESSOACONTA integer,  -- office that owns the account
    CODIGOCONTABANC integer,
    APELIDOCONTA varchar(30),
    CONTACTB bigint,  -- null = the accounting account of the same code
    constraint PKFPRCONTA primary key (CODIGOCONTA)
);

create table FPRCONTACUSTO (
    CODIGOCONTA integer not null,
    CODIGOCENTROCUSTO bigint not null,
    PERCENTUALCC double precision,
    constraint PKFPRCONTACUSTO primary key (CODIGOCONTA, CODIGOCENTROCUSTO)
);

create table FPRCONTAPAGAR (
    CODIGOESCRIT integer not null,
    CODIGOPAGARCAB integer not null,
    CODIGOPAGAR integer not null,
    CODIGOCONTA integer,
    CODIGOPESSOAFIN integer,
    SITUACAOPAG smallint,
    DOCUMENTOPAG varchar(50),
    HISTORICOPAG varchar(500),
    DATALANCAMENTOPAG date,
    DATAVENCIMENTOPAG date,
    VALORPAG numeric(18,2),
    SALDOPAG numeric(18,2),
    NOMINALPAG numeric(18,2),
    JUROPAG numeric(18,2),
    MULTAPAG numeric(18,2),
    DESCONTOPAG numeric(18,2),
    TARIFAPAG numeric(18,2),
    ORIGEMPAG smallint,
    PARCELAPAG integer,
    CODIGOBARRAS varchar(60),
    constraint PKFPRCONTAPAGAR primary key (CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPAGAR)
);

create table FPRCONTAPAGARBAIXA (
    CODIGOESCRIT integer not null,
    CODIGOPAGARCAB integer not null,
    CODIGOPAGAR integer not null,
    CODIGOPAGBAIXA integer not null,
    DATALANCAMENTOBAIXA date,
    HISTORICOBAIXA varchar(100),
    VALORBAIXA numeric(18,2),
    CODIGOACERTO integer,
    VALORJUROBAIXA numeric(18,2),
    VALORMULTABAIXA numeric(18,2),
    VALORDESCBAIXA numeric(18,2),
    CODIGOCAIXA integer,
    constraint PKFPRCONTAPAGARBAIXA primary key (CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPAGAR, CODIGOPAGBAIXA)
);

create table FPRCONTAPAGARCAB (
    CODIGOESCRIT integer not null,
    CODIGOPAGARCAB integer not null,
    NUMERONF integer,
    CODIGOHISTCTB integer,
    HISTORICOCAIXACAB varchar(300),
    DESCRTIPODOCCAB varchar(100),
    CODIGOPESSOAFIN integer,
    DATALANCAMENTOPAGCAB date,
    DATAENTRADAPAGCAB date,
    ESPECIENF varchar(10),
    SERIENF varchar(10),
    CHAVENFECAB varchar(44),
    TIPODOCCAB smallint,
    PARCELASCAB integer,
    VALORPAGCAB numeric(18,2),
    DATAVENCTOPAGCAB date,
    DIASVENCTOCAB integer,
    TIPOVENCTOCAB smallint,
    CODIGOCONTA integer,
    ORIGEMPAG smallint,
    constraint PKFPRCONTAPAGARCAB primary key (CODIGOESCRIT, CODIGOPAGARCAB)
);

create table FPRCONTARATEIOAUTOR (
    CODIGOCONTA integer not null,
    constraint PKFPRCONTARATEIOAUTOR primary key (CODIGOCONTA)
);

create table FPRCONTARECEBER (
    CODIGOESCRIT integer not null,
    CODIGORECEBERCAB integer not null,
    CODIGORECEBER integer not null,
    CODIGOCONTA integer,
    CODIGOPESSOAFIN integer,
    SITUACAOREC smallint,
    DOCUMENTOREC varchar(50),
    HISTORICOREC varchar(500),
    DATALANCAMENTOREC date,
    DATAVENCIMENTOREC date,
    VALORREC numeric(18,2),
    SALDOREC numeric(18,2),
    NOMINALREC numeric(18,2),
    JUROREC numeric(18,2),
    MULTAREC numeric(18,2),
    DESCONTOREC numeric(18,2),
    TARIFAREC numeric(18,2),
    ORIGEMREC smallint,
    CODIGOBOLETO integer,
    PARCELAREC integer,
    CODIGONOTAPROMISSORIA integer,
    constraint PKFPRCONTARECEBER primary key (CODIGOESCRIT, CODIGORECEBERCAB, CODIGORECEBER)
);

create table FPRCONTARECEBERBAIXA (
    CODIGOESCRIT integer not null,
    CODIGORECEBERCAB integer not null,
    CODIGORECEBER integer not null,
    CODIGORECBAIXA integer not null,
    DATALANCAMENTOBAIXA date,
    HISTORICOBAIXA varchar(500),
    VALORBAIXA numeric(18,2),
    CODIGOACERTO integer,
    CODIGOCAIXA integer,
    VALORJUROBAIXA numeric(18,2),
    VALORMULTABAIXA numeric(18,2),
    VALORDESCBAIXA numeric(18,2),
    constraint PKFPRCONTARECEBERBAIXA primary key (CODIGOESCRIT, CODIGORECEBERCAB, CODIGORECEBER, CODIGORECBAIXA)
);

create table FPRCONTARECEBERCAB (
    CODIGOESCRIT integer not null,
    CODIGORECEBERCAB integer not null,
    CODIGOPESSOAFIN integer,
    DATALANCAMENTORECCAB date,
    DATAENTRADARECCAB date,
    NUMERONF integer,
    ESPECIENF varchar(10),
    SERIENF varchar(10),
    CHAVENFECAB varchar(44),
    TIPODOCCAB smallint,  -- 99 = renegotiation
    DESCRTIPODOCCAB varchar(100),
    PARCELASCAB integer,
    VALORRECCAB numeric(18,2),
    CODIGOCONTA integer,
    CODIGOHISTCTB integer,
    HISTORICOCAIXACAB varchar(300),
    DATAVENCTORECCAB date,
    DIASVENCTOCAB integer,
    TIPOVENCTOCAB smallint,
    ORIGEMREC smallint,
    CODIGOEMPRESACFGBOLETO integer,
    constraint PKFPRCONTARECEBERCAB primary key (CODIGOESCRIT, CODIGORECEBERCAB)
);

create table FPRCOTACAO (
    CODIGOMOEDA integer not null,
    DATACOTACAO date not null,
    VALORCOTACAO numeric(18,8) not null,
    VALORCOTACAOVENDA numeric(18,8),
    constraint PKFPRCOTACAO primary key (CODIGOMOEDA, DATACOTACAO)
);

create table FPRHISTORICO (
    CODIGOHISTCTB integer not null,
    DESCRHISTCTB varchar(100) not null,
    CODIGOHISTCTBCTB integer not null,
    constraint PKFPRHISTORICO primary key (CODIGOHISTCTB)
);

-- Entries that wait for their integration with the accounting tables.
create table FPRLCTOCTB (
    CODIGOESCRIT integer not null,
    FPRCHAVELCTOCTB integer not null,
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATALCTOCTB date,
    VALORLCTOCTB numeric(18,2),
    CONTACTBDEB bigint,
    CONTACTBCRED bigint,
    CODIGOHISTCTB integer,
    COMPLHIST varchar(300),
    NUMERODCTO varchar(20),
    CHAVEORIGEM varchar(30),
    CODIGOUSUARIO integer,
    DATAHORALCTOCTB timestamp,
    CODIGOORIGLCTOCTB varchar(2),
    LCTOCONCILDEB SIMNAO,
    LCTOCONCILCRED SIMNAO,
    TIPOORIGEM smallint,  -- kind of record that it comes from: 2..4 settlement, 8 incoming invoice
    CODIGOCABECALHO integer,  -- that record
    NUMEROPARCELA integer,
    SERIENS varchar(5),
    NUMERONS integer,
    TIPOLCTOINTEGRA smallint,  -- 1 customer, 2 supplier
    INSCRFEDERAL varchar(18),
    constraint PKFPRLCTOCTB primary key (CODIGOESCRIT, FPRCHAVELCTOCTB)
);

-- Cost-centre shares of the entries in FPRLCTOCTB.
create table FPRLCTOGER (
    CODIGOESCRIT integer not null,
    FPRCHAVELCTOCTB integer not null,
    NATURLCTOCTB smallint not null,  -- 1 debit, -1 credit
    CODIGOCENTROCUSTO bigint not null,
    CONTACTB bigint,
    DATALCTOCTB date,
    VALORLCTOGER numeric(18,2),
    constraint PKFPRLCTOGER primary key (CODIGOESCRIT, FPRCHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO)
);

create table FPRMOEDA (
    CODIGOMOEDA integer not null,
    TIPOMOEDA smallint default 1 not null,  -- 2 and 8..10 are percentages
    TIPOCOTACAO smallint default 7 not null,  -- 1..7
    NOMEMOEDA varchar(30) not null,
    NUMERODECIMAL integer default 2,
    CODIGOBCB varchar(3),
    NOMESINGULAR varchar(20),
    NOMEPLURAL varchar(20),
    CIFRAOMOEDA varchar(10),
    SIMBOLOMOEDA varchar(10),
    constraint UNQMOEDAFPR unique (CODIGOBCB),
    constraint PKFPRMOEDA primary key (CODIGOMOEDA)
);

create table FPRZERAMENTOGER (
    CODIGOESCRIT integer not null,
    DATAZERAGER date not null,
    CODIGOCENTROCUSTO bigint not null,
    CODIGOCONTA integer not null,
    NATURLCTOCUSTO smallint,  -- -1, 1
    VALORZERAGER numeric(18,2),
    constraint PKFPRZERAMENTOGER primary key (CODIGOESCRIT, DATAZERAGER, CODIGOCENTROCUSTO, CODIGOCONTA)
);

-- Accounting entries that came straight from financial ones.
create table LCTOCTBFPR (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    CODIGOESCRIT integer not null,
    FPRCHAVELCTOCTB integer,  -- null when the entry never waited in FPRLCTOCTB
    constraint PKLCTOCTBFPR primary key (CODIGOEMPRESA, CHAVELCTOCTB)
);

-- Cost-centre shares that came straight from financial entries.
create table LCTOGERFPR (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    NATURLCTOCTB smallint not null,
    CODIGOCENTROCUSTO bigint not null,
    CODIGOESCRIT integer not null,
    FPRCHAVELCTOCTB integer,
    constraint PKLCTOGERFPR primary key (CODIGOEMPRESA, CHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO)
);

-- Services that a client gets every month.
create table SERVICOCONTRATO (
    CODIGOESCRIT integer not null,
    CODIGOSERVICOCONTRATO integer not null,
    CODIGOCLIENTE integer not null,
    CODIGOSERVICOESCRIT integer not null,
    DATAINICIO date not null,
    DATABAIXA date,
    DATABAIXACLIENTE date,  -- of the client itself, with its reason
    OBSERVBAIXACLIENTE varchar(50),
    constraint PKSERVICOCONTRATO primary key (CODIGOESCRIT, CODIGOSERVICOCONTRATO)
);

create table SERVICOESCRIT (
    CODIGOSERVICOESCRIT integer not null,
    TIPOSERVICO smallint,
    CODIGOCAIXAPLANO integer,
    DESCRSERVICOESCRIT varchar(100),
    constraint PKSERVICOESCRIT primary key (CODIGOSERVICOESCRIT)
);

create table SERVICONOTA (
    CODIGOESCRIT integer not null,
    SERIENS varchar(5) not null,
    NUMERONS integer not null,
    CODIGOCLIENTE integer,
    DATAEMISSAONS date,
    VALORLIQUIDO numeric(18,2),
    VALORIRRF numeric(18,2),
    VALORCSLL numeric(18,2),
    VALORPIS numeric(18,2),
    VALORCOFINS numeric(18,2),
    VALORISS numeric(18,2),
    VALORINSS numeric(18,2),
    VALORISSRETIDO numeric(18,2),
    constraint PKSERVICONOTA primary key (CODIGOESCRIT, SERIENS, NUMERONS)
);

create table SERVICONOTAIMPOSTO (
    CODIGOESCRIT integer,
    SERIENS varchar(5),
    NUMERONS integer,
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    VALORIMPOSTO numeric(18,2)
);

create table SERVICONOTAITEM (
    CODIGOESCRIT integer not null,
    SERIENS varchar(5) not null,
    NUMERONS integer not null,
    CODIGOSERVICOESCRIT integer,
    VALORTOTALSERVNOTAITEM numeric(18,2),
    OBSSERVNOTAITEM varchar(200),
    QTDADESERVNOTAITEM numeric(18,4),
    VALORUNITSERVNOTAITEM numeric(18,4),
    SEQSERVNOTAITEM integer default 1 not null,
    constraint PKSERVICONOTAITEM primary key (CODIGOESCRIT, SERIENS, NUMERONS, SEQSERVNOTAITEM)
);
