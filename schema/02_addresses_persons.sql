-- Addresses, banks and persons of the real-estate and financial modules; persons of the enterprise modules.

create table AGENCIA (
    CODIGOAGENCIABANC integer not null,
    CODIGOENDERECO integer,
    CODIGOBANCO integer,
    NUMEROAGENCIA integer,
    DIGITOAGENCIA varchar(1),
    NOMEAGENCIA varchar(60),
    constraint PKAGENCIA primary key (CODIGOAGENCIABANC)
);

create table AGENCIABANC (
    CODIGOAGENCIABANC integer not null,
    CODIGOBANCO integer not null,
    NRAGENCIA integer not null,
    DGAGENCIA varchar(10),
    NRENDERECO varchar(10),
    NOMEAGENCIA varchar(30) not null,
    PESSOACONTATO varchar(60),
    TELEFONE varchar(20),
    CODIGOENDERECO integer,
    COMPLEMENTO varchar(30),
    constraint PKAGENCIABANC primary key (CODIGOAGENCIABANC)
);

create table ATIVMUNICIPAL (
    CODIGOATIVMUNICIPAL integer not null,
    DSATIVMUNICIPAL varchar(100) not null,
    constraint PKATIVMUNICIPAL primary key (CODIGOATIVMUNICIPAL)
);

-- Rows are inserted by position: no column may be added or moved.
create table BAIRRO (
    CODIGOBAIRRO integer not null,
    NOMEBAIRRO varchar(100) not null,
    constraint PKBAIRRO primary key (CODIGOBAIRRO)
);

create table BANCO (
    CODIGOBANCO integer not null,
    NOMEBANCO varchar(30),
    NOMEBANCOCOMPL varchar(100),
    PAGINAINTERNET varchar(100),
    LOGO blob,
    constraint PKBANCO primary key (CODIGOBANCO)
);

create table CATEGORIAEMPRESACLIENTE (
    CODIGOCATEGEMPRESACLIENTE integer not null,
    CLASSIFCATEGORIA varchar(30) not null,
    TIPOCATEGORIA smallint not null,
    DESCRCATEGORIA varchar(100) not null,
    constraint PKCATEGORIAEMPRESACLIENTE primary key (CODIGOCATEGEMPRESACLIENTE)
);

create table CLIENTE (
    CODIGOCLIENTE integer not null,  -- the financial person of the same code
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    RAZAOSOCIALCLIENTE varchar(250),
    NOMEFANTASIACLIENTE varchar(250),
    INSCRFEDERAL varchar(18),
    TIPOINSCR smallint,  -- 2 = legal entity
    CLIENTEATIVO SIMNAO,
    EMAILCLIENTE varchar(100),
    DATABAIXACLIENTE date,
    CODIGOREVENDA integer,
    constraint PKCLIENTE primary key (CODIGOCLIENTE)
);

create table CONTATO (
    CODIGOCONTATO integer not null,
    EMAIL varchar(1000),
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CODIGOCLIENTE integer,
    NOMECONTATO varchar(50) not null,
    MSGINSTANTANEAEND varchar(100),
    VOZIPEND varchar(100),
    CODIGOSOCIO integer,
    constraint PKCONTATO primary key (CODIGOCONTATO)
);

create table CONTATOFONE (
    CODIGOCONTATO integer,
    DDD varchar(4),
    FONE varchar(15),
    RAMAL integer,
    OBSERVFONECONTATO varchar(100)
);

create table CONTATOFORMA (
    CODIGOFORMACONTATO integer not null,
    DESCRFORMACONTATO varchar(50),
    constraint PKCONTATOFORMA primary key (CODIGOFORMACONTATO)
);

create table CONTATOHISTORICO (
    DATAHORACONTATO timestamp,
    CODIGOCONTATO integer,
    CODIGOFORMACONTATO integer,
    CODIGOTIPOCONTATO integer,
    CODIGOUSUARIO integer,
    DETALHCONTATO blob sub_type text  -- RTF
);

-- Rows are inserted by position: no column may be added or moved.
create table CONTATOPELVOINTEGRADO (
    TIPOCONTATO varchar(20) not null,
    CHAVESLOCAIS varchar(100) not null,
    IDCONTATO varchar(100),
    RESERVADO varchar(100),
    DATAHORA timestamp,
    constraint PKCONTATOPELVOINTEGRADO primary key (TIPOCONTATO, CHAVESLOCAIS)
);

create table CONTATOTIPO (
    CODIGOTIPOCONTATO integer not null,
    DESCRTIPOCONTATO varchar(50),
    constraint PKCONTATOTIPO primary key (CODIGOTIPOCONTATO)
);

-- Rows are inserted by position: no column may be added or moved.
create table ENDERECO (
    CODIGOENDERECO integer not null,
    CODIGOMUNICIPIO integer not null,
    CODIGOBAIRRO integer not null,
    CODIGOTIPOLOGRADORO integer not null,
    CODIGOLOGRADORO integer not null,
    CEP varchar(10),
    COMPLEMENTO varchar(30),
    OBS varchar(100),
    constraint PKENDERECO primary key (CODIGOENDERECO)
);

create table ESTADO (
    SIGLAESTADO varchar(2) not null,
    ESTADOBRASIL SIMNAO default '1' not null,
    CODIGOPAIS integer,
    MASCINSCRESTAD varchar(25) default 'ccccccccccccccccccccccccc',
    NOMEESTADO varchar(100) not null,
    ALIQICMSINTERNA numeric(18,2) default 0,
    ALIQICMSEXTERNA numeric(18,2) default 0,
    ALIQSIMPLESFEDERAL numeric(18,2) default 0,
    CODIGOSINIEF integer default 0,
    REGIAOFISCAL smallint default 1,
    REGIAOGEOGR smallint default 1,
    CODIGOIBGE integer,
    MASCATIVESTAD varchar(25) default 'ccccccccccccccccccccccccc',
    UTILIZAATIVEST SIMNAO default '1',
    SIMPLESFEDERAL SIMNAO,
    constraint PKESTADO primary key (SIGLAESTADO)
);

create table FERIADO (
    CODIGOTABFERIADO integer default 1 not null,  -- the real-estate product knows one table only
    DATAFERIADO date not null,
    NOMEFERIADO varchar(30) not null,
    constraint PKFERIADO primary key (CODIGOTABFERIADO, DATAFERIADO)
);

create table FOTO (
    CODIGOFOTO integer not null,
    FOTO blob not null,
    constraint PKFOTO primary key (CODIGOFOTO)
);

create table GRUPESSOA (
    CODIGOGRUPESSOA integer not null,
    INTCONTACLIINI bigint,
    INTCONTACLIFIM bigint,
    INTCONTAFORINI bigint,
    INTCONTAFORFIM bigint,
    constraint PKGRUPESSOA primary key (CODIGOGRUPESSOA)
);

create table GRUPESSOACONTACTB (
    CODIGOGRUPESSOA integer not null,
    CODIGOPESSOA bigint not null,
    CONTACTBCLI bigint,
    CONTACTBFOR bigint,
    constraint PKGRUPESSOACONTACTB primary key (CODIGOGRUPESSOA, CODIGOPESSOA)
);

-- Rows are inserted by position: no column may be added or moved.
create table LOGRADORO (
    CODIGOLOGRADORO integer not null,
    NOMELOGRADORO varchar(100) not null,
    constraint PKLOGRADORO primary key (CODIGOLOGRADORO)
);

-- The enterprise modules find a municipality by SIGLAESTADO and CODIGOMUNIC, the real-estate modules by
-- CODIGOMUNICIPIO; a trigger fills what one of them leaves out.
create table MUNICIPIO (
    SIGLAESTADO varchar(2) not null,
    CODIGOMUNIC integer not null,  -- code within the state
    CODIGORAIS integer default 0,  -- IBGE code: 4209102
    NOMEMUNIC varchar(60) not null,
    CODIGOESTAD varchar(10) default '0',
    CODIGOFEDERAL integer default 0,  -- the last digit is a check digit
    ABREVIATURAMUNIC varchar(10),
    CODIGOSECUND integer default 0,
    MASCINSCRMUNIC varchar(25),
    MASCATIVMUNIC varchar(25),
    CEPMUNIC varchar(10),
    SIMPLESFEDERAL SIMNAO,
    ALIQSIMPLESFEDERAL numeric(18,2) default 0,
    VALORMINISSRETIDO numeric(18,2) default 0 not null,
    TAXARECISSQN numeric(18,2) default 0 not null,
    SISTEMAISS integer,  -- 0 = none
    VERSAOISS integer,  -- VERSAOISS.VERSAO
    SISTEMANF integer,
    CODIGOCFGNFSE integer,
    URLWSDLSISTEMAISS varchar(300),
    INTEGRARNFSEAPITERC SIMNAO default '1',
    VALORMINRECISS numeric(18,2),
    CODIGOMUNICIPIO integer not null,
    CODIGOFEDMUNICIPIO integer,
    NOMEARQUIVOBLOB varchar(200),
    FOTOGRANDE blob sub_type text,  -- register of the properties of the town
    constraint UNQMUNICIPIO unique (CODIGOMUNICIPIO),
    constraint PKMUNICIPIO primary key (SIGLAESTADO, CODIGOMUNIC)
);

create table NACIONALIDADE (
    CODIGONACIONALIDADE integer not null,
    DSNACIONALIDADE varchar(30) not null,
    constraint PKNACIONALIDADE primary key (CODIGONACIONALIDADE)
);

create table NATJURIDICA (
    CODIGONATJURIDICA integer not null,
    DSNATJURIDICA varchar(100) not null,
    constraint PKNATJURIDICA primary key (CODIGONATJURIDICA)
);

create table PAIS (
    CODIGOPAIS integer not null,  -- 1058 = Brazil
    NOMEPAIS varchar(100) not null,
    CODIGOPAISRS integer,
    CODIGOPAISNIS integer,
    CODIGOPAISESOCIAL integer,
    CODIGOPAISSPED varchar(2),
    CODIGOPAISISO varchar(3),
    constraint PKPAIS primary key (CODIGOPAIS)
);

create table PESSOA (
    CODIGOPESSOA bigint not null,
    TIPOINSCR integer,  -- 1 CPF, 2 CNPJ, 3 CNO, 4 none
    LOGRADPESSOA varchar(100),
    ENDERECOPESSOA varchar(100),
    NOMEPESSOA varchar(100),
    INSCRFEDERAL varchar(18),  -- with its mask
    SUFRAMA varchar(30),
    NUMENDERPESSOA integer,
    COMPLENDERPESSOA varchar(100),
    BAIRROENDERPESSOA varchar(100),
    SIGLAESTADO varchar(2),
    CODIGOMUNIC integer,
    CEPENDERPESSOA varchar(10),
    PRODUTRURAL SIMNAO,
    INSCRPROD varchar(25),
    INSCRESTAD varchar(25),
    INSCRMUNIC varchar(20),
    CODIGOATIVFEDERAL varchar(9),
    EMAIL varchar(255),
    PAGINAINTERNET varchar(255),
    SEQUENCIA integer,  -- numbers the persons of one INSCRFEDERAL
    DDDFONE integer,
    NUMEROFONE integer,
    TIPOFORNECEDOR smallint,
    ALIQSIMPLESNACIONAL double precision,
    FORMADUPLICATAPARCELA integer default 1,
    ORIGEMDADO integer default 3,
    DATAHORALCTO timestamp,
    CODIGOUSUARIO integer,
    constraint PKPESSOA primary key (CODIGOPESSOA)
);

create table PESSOACONSULTA (
    CODIGOPESSOAFIN integer not null,
    SEQ integer not null,
    CODIGOSERVICO integer not null,
    CODIGOUSUARIO integer not null,
    DATAHORACONSULTA timestamp not null,
    ARQUIVOXML blob not null,
    constraint PKPESSOACONSULTA primary key (CODIGOPESSOAFIN, SEQ)
);

create table PESSOACONTABANC (
    CODIGOPESSOAFIN integer not null,
    CODIGOCONTABANC integer not null,
    CODIGOPESSOATITULAR integer,
    TIPOCONTA smallint,
    CODIGOAGENCIABANC integer,
    NRCONTABANC varchar(15),
    DGCONTABANC varchar(10),
    DSCONTABANC varchar(30),
    DTABERTURA date,
    LIMITE numeric(18,2),
    PADRAO SIMNAO default '1',
    constraint PKPESSOACONTABANC primary key (CODIGOPESSOAFIN, CODIGOCONTABANC)
);

create table PESSOACONTACTB (
    CODIGOEMPRESA integer not null,
    CODIGOPESSOA bigint not null,
    CONTACTBCLI bigint,  -- 0 or null = none
    CONTACTBFOR bigint,  -- 0 or null = none
    constraint PKPESSOACONTACTB primary key (CODIGOEMPRESA, CODIGOPESSOA)
);

create table PESSOACONTATO (
    CODIGOPESSOAFIN integer not null,
    CODIGOPESSOACONTATO integer not null,
    MSN SIMNAO,
    PELVO SIMNAO,  -- user of the portal
    TIPOCONTATO smallint not null,  -- 0..4 phone, 7..9 e-mail
    VALOR varchar(250) not null,
    DTCADASTRO date,
    OBS varchar(100),
    constraint PKPESSOACONTATO primary key (CODIGOPESSOAFIN, CODIGOPESSOACONTATO)
);

create table PESSOAENDERECO (
    CODIGOPESSOAFIN integer not null,
    SEQ integer not null,
    CODIGOENDERECO integer not null,
    NRENDERECO varchar(10),
    COMPLEMENTO varchar(30),
    PADRAO SIMNAO default '1',  -- the default address
    CORRESPODENCIA SIMNAO default '1',  -- the mailing address
    TIPOENDERECO smallint,  -- 0 home, 1 business, 2 billing
    NOMEEMPRESA varchar(60),
    DTCADASTRO date,
    constraint PKPESSOAENDERECO primary key (CODIGOPESSOAFIN, SEQ)
);

create table PESSOAFINANCEIRO (
    CODIGOPESSOAFIN integer not null,
    NOME varchar(250),
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CODIGOPESSOA bigint,  -- null until the enterprise modules know the person
    APELIDO varchar(250),
    TIPOINSCFEDERAL smallint not null,  -- 1 CPF, 2 CNPJ, 4 foreign
    INSCFEDERAL varchar(18),
    DATANASC date,
    DTCADASTRO date,
    DATABAIXA date,
    SEQUENCIA integer default 0 not null,
    BAIXADO SIMNAO,
    USUARIOBAIXOUPESSOA integer,
    OBSERVBAIXACLIENTE varchar(50),
    constraint PKPESSOAFINANCEIRO primary key (CODIGOPESSOAFIN)
);

create table PESSOAFINANCEIRODOC (
    CODIGOPESSOAFIN integer not null,
    CODIGOPESSOAFINDOC integer not null,
    NOMEARQUIVOBLOB varchar(200) not null,
    FOTOGRANDE blob not null,
    COMENTARIO varchar(250),
    constraint PKPESSOAFINANCEIRODOC primary key (CODIGOPESSOAFIN, CODIGOPESSOAFINDOC)
);

create table PESSOAFINCLIENTE (
    CODIGOPESSOAFIN integer not null,
    CODIGOCATEGEMPRESACLIENTE integer,
    PAGINAINTERNETCLIENTE varchar(100),
    INSCRESTAD varchar(25),
    constraint PKPESSOAFINCLIENTE primary key (CODIGOPESSOAFIN)
);

create table PESSOAFINCLIENTESEGMENTO (
    CODIGOPESSOAFIN integer not null,
    DATAINICIOSEGMENTO date not null,
    CODIGOSEGMENTO integer,
    OBSERVACAOSEGMENTO varchar(100),
    constraint PKPESSOAFINCLIENTESEGMENTO primary key (CODIGOPESSOAFIN, DATAINICIOSEGMENTO)
);

create table PESSOAFININTERNA (
    CODIGOPESSOAFIN integer not null,
    CODIGOREVENDA integer,
    CLIENTEATIVO smallint,
    constraint PKPESSOAFININTERNA primary key (CODIGOPESSOAFIN)
);

create table PESSOAFINREVENDA (
    CODIGOPESSOAFIN integer not null,
    CODIGOREVENDA integer not null,
    constraint PKPESSOAFINREVENDA primary key (CODIGOPESSOAFIN, CODIGOREVENDA)
);

create table PESSOAFISICA (
    CODIGOPESSOAFIN integer not null,
    ESTADOCIVIL smallint,
    CODIGOPROFISSAO integer,
    NROREGISTROPROFISSIONAL varchar(20),
    NOMEMAE varchar(100),
    NOMEPAI varchar(100),
    DTNASCIMENTO date,
    CODIGONACIONALIDADE integer,
    CODIGOMUNICIPIONATURALIDADE integer,
    RGNUMERO varchar(10),
    RGDATAEXP date,
    RGORGAO varchar(10),
    RGESTADO varchar(2),
    constraint PKPESSOAFISICA primary key (CODIGOPESSOAFIN)
);

create table PESSOAGRUPO (
    CODIGOPESSOAFIN integer not null,
    TIPOGRUPOPESSOA smallint not null,
    LCTOSYS SIMNAO,  -- added by the system
    CODIGOCONTA integer,  -- 0 = none
    CONTACTB bigint,
    constraint PKPESSOAGRUPO primary key (CODIGOPESSOAFIN, TIPOGRUPOPESSOA)
);

create table PESSOAINSCRESTAD (
    CODIGOPESSOA bigint not null,
    SIGLAESTADO varchar(2) not null,
    INSCRESTAD varchar(25),
    constraint PKPESSOAINSCRESTAD primary key (CODIGOPESSOA, SIGLAESTADO)
);

create table PESSOAJURIDICA (
    CODIGOPESSOAFIN integer not null,
    CODIGOATIVFEDERAL varchar(9),
    CODIGOATIVMUNICIPAL integer,
    CODIGONATJURIDICA integer,
    INSCMUNICIPAL varchar(30),
    INSCESTADUAL varchar(30),
    DTINICIOATIV date,
    PAGINAINTERNET varchar(100),
    constraint PKPESSOAJURIDICA primary key (CODIGOPESSOAFIN)
);

create table PESSOALOTERICA (
    CODIGOPESSOAFIN integer not null,
    constraint PKPESSOALOTERICA primary key (CODIGOPESSOAFIN)
);

create table PESSOAREFERENCIA (
    CODIGOPESSOAFIN integer not null,
    SEQ integer not null,
    DSREFERENCIA varchar(100),
    TIPOREFERENCIA smallint,
    TELEFONE varchar(100),
    OBSERVACAO varchar(500),
    constraint PKPESSOAREFERENCIA primary key (CODIGOPESSOAFIN, SEQ)
);

create table PESSOARELACAO (
    CODIGOPESSOAFIN integer not null,
    CODIGOPESSOARELACIONADA integer not null,
    TIPORELACIONAMENTO smallint not null,
    CODIGOREGIMEUNIAO integer,
    DTCADASTRO date,
    constraint PKPESSOARELACAO primary key (CODIGOPESSOAFIN, CODIGOPESSOARELACIONADA)
);

create table PROFISSAO (
    CODIGOPROFISSAO integer not null,
    DSPROFISSAO varchar(60) not null,
    constraint PKPROFISSAO primary key (CODIGOPROFISSAO)
);

create table SEGMENTOEMPRESACLIENTE (
    CODIGOSEGMENTO integer not null,
    ORDEMSEGMENTO integer not null,
    DESCRSEGMENTO varchar(50) not null,
    CORSEGMENTO varchar(20) not null,
    constraint PKSEGMENTOEMPRESACLIENTE primary key (CODIGOSEGMENTO)
);

create table SERVICOSERASA (
    CODIGOSERVICO integer not null,
    DESCRSERVICO varchar(100) not null,
    TEXTOSERVICO varchar(1000),
    CONSULTACPF SIMNAO not null,
    VALORCPF numeric(18,2),
    CONSULTACNPJ SIMNAO not null,
    VALORCNPJ numeric(18,2),
    ARQUIVOXSL blob sub_type text not null,
    constraint PKSERVICOSERASA primary key (CODIGOSERVICO)
);

create table TABELAFERIADO (
    CODIGOTABFERIADO integer not null,
    DESCRTABELAFERIADO varchar(50),
    constraint PKTABELAFERIADO primary key (CODIGOTABFERIADO)
);

create table TESTEMUNHA (
    CODIGOTESTEMUNHA integer not null,
    NOMETESTEMUNHA varchar(50) not null,
    CPFTESTEMUNHA varchar(14) not null,
    NUMERORG varchar(20),
    ORGAOEMISSORRG varchar(6),
    SIGLAESTADORG varchar(2),
    constraint PKTESTEMUNHA primary key (CODIGOTESTEMUNHA)
);

-- Rows are inserted by position: no column may be added or moved.
create table TIPOLOGRADORO (
    CODIGOTIPOLOGRADORO integer not null,
    DSTIPOLOGRADORO varchar(60) not null,
    constraint PKTIPOLOGRADORO primary key (CODIGOTIPOLOGRADORO)
);
