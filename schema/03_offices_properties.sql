-- Real-estate offices, properties, developments, sign boards, keys and interested parties.

create table ANUNCIO (
    CODIGOESCRIT integer not null,
    CODIGOANUNCIO integer not null,
    CODIGOEMPREEND integer,
    CODIGOIMOVEL integer,
    CODIGOPESSOAFIN integer not null,
    TIPOANUNCIO smallint not null,
    DATAINICIO date not null,
    DATAFIM date not null,
    DIASANUNCIO varchar(13),
    HORARIOINICIO time,
    TEMPO smallint,
    VALOR numeric(18,2) not null,
    TEXTOANUNCIO blob sub_type text,
    constraint PKANUNCIO primary key (CODIGOESCRIT, CODIGOANUNCIO)
);

create table COMODOS (
    CODIGOCOMODOS integer not null,
    TIPOSCOMODOS smallint not null,
    DSCOMODOS varchar(60) not null,
    constraint PKCOMODOS primary key (CODIGOCOMODOS)
);

create table DOCCONTR (
    CODIGOMODULO integer not null,
    CODIGODOCCONTR integer not null,
    DSDOCCONTR varchar(100) not null,
    constraint PKDOCCONTR primary key (CODIGOMODULO, CODIGODOCCONTR)
);

create table DOCCONTRCLAUSULA (
    CODIGOMODULO integer not null,
    CODIGOCLAUSULA integer not null,
    DSCLAUSULA varchar(100) not null,
    TEXTO blob sub_type text,
    constraint PKDOCCONTRCLAUSULA primary key (CODIGOMODULO, CODIGOCLAUSULA)
);

create table DOCCONTRESTRUTURA (
    CODIGOMODULO integer not null,
    CODIGODOCCONTR integer not null,
    SEQUENCIAL integer not null,
    CODIGOCLAUSULA integer not null,
    constraint PKDOCCONTRESTRUTURA primary key (CODIGOMODULO, CODIGODOCCONTR, SEQUENCIAL)
);

create table EMPREENDIMENTO (
    CODIGOESCRIT integer not null,
    CODIGOEMPREEND integer not null,
    INSCRFEDERALEMPREEND varchar(18),
    NUMEROCADASTRO integer,
    TIPOEMPREENDIMENTO smallint,
    NOMEEMPRE varchar(100),
    CODIGOENDERECO integer,
    NENDERECO varchar(10),
    SINDICO integer,
    VLRCONDOMINIO numeric(18,2),
    CONSTRUTORA integer,
    VALORORCADO numeric(18,2),
    DATAENTREGACHAVE date,
    FORMARATEIO smallint default 1 not null,  -- 0 none, 1 total area, 2 useful area
    TIPOESTRUTURA smallint default 1 not null,
    MASCESTRUTURA varchar(60),
    INDICADORNATUREZA smallint default 4 not null,
    ADESAORET SIMNAO not null,
    DATAADESAO date,
    APROPRIACREDITOEFD smallint default 0 not null,  -- 0, 1, 2
    DATAINICIOCREDITOEFD date,
    constraint PKEMPREENDIMENTO primary key (CODIGOESCRIT, CODIGOEMPREEND)
);

create table EMPREENDIMENTOESTRUTURA (
    CODIGOESCRIT integer not null,
    CODIGOEMPREEND integer not null,
    CODIGOESTRUTURA integer not null,
    CODIGOIMOVEL integer,  -- null on groups
    COEFICIENTEMQUADRADO numeric(18,6),
    CLASSIFESTRUTURA varchar(60),  -- 1 = root
    TOTALMQUADRADO double precision,
    TOTALMQUADRADOUTIL double precision,
    TIPOESTRUTURA smallint,  -- 1 group, 2 unit
    DESCRESTRUTURA varchar(100),
    constraint PKEMPREENDIMENTOESTRUTURA primary key (CODIGOESCRIT, CODIGOEMPREEND, CODIGOESTRUTURA)
);

create table EMPREENDIMENTOFOTO (
    CODIGOESCRIT integer not null,
    CODIGOEMPREEND integer not null,
    SEQ integer not null,
    FOTOGRANDE blob not null,
    FOTOPEQUENA blob,
    COMENTARIO varchar(250),
    constraint PKEMPREENDIMENTOFOTO primary key (CODIGOESCRIT, CODIGOEMPREEND, SEQ)
);

create table EMPREENDIMENTOINFRAESTRU (
    CODIGOESCRIT integer not null,
    CODIGOEMPREEND integer not null,
    CODIGOTPINFRAEST integer not null,
    QUANTIDADE integer,
    OBS varchar(500),
    constraint PKEMPREENDIMENTOINFRAESTRU primary key (CODIGOESCRIT, CODIGOEMPREEND, CODIGOTPINFRAEST)
);

create table EMPREENDIMENTOPLANTA (
    CODIGOESCRIT integer not null,
    CODIGOEMPREEND integer not null,
    CODIGOPLANTA integer not null,
    FOTOGRANDE blob not null,
    FOTOPEQUENA blob,
    COMENTARIO varchar(250),
    constraint PKEMPREENDIMENTOPLANTA primary key (CODIGOESCRIT, CODIGOEMPREEND, CODIGOPLANTA)
);

create table EMPREENDIMENTOPLANTAMARCACAO (
    CODIGOESCRIT integer not null,
    CODIGOEMPREEND integer not null,
    CODIGOPLANTA integer not null,
    CODIGOMARCACAO integer not null,
    CODIGOIMOVEL integer,
    VALORX integer,
    VALORY integer,
    constraint PKEMPREENDIMENTOPLANTAMARCACAO primary key (CODIGOESCRIT, CODIGOEMPREEND, CODIGOPLANTA, CODIGOMARCACAO)
);

create table EMPRESACFGSERASA (
    CODIGOESCRIT integer not null,
    USUARIOSERASA varchar(60) not null,
    SENHASERASA varchar(250) not null,
    AMBIENTE smallint default 1 not null,  -- 1 production, 2 test
    constraint PKEMPRESACFGSERASA primary key (CODIGOESCRIT)
);

create table EMPRESACFGSERASAITEM (
    CODIGOESCRIT integer not null,
    CODIGOSERVICO integer not null,
    constraint PKEMPRESACFGSERASAITEM primary key (CODIGOESCRIT, CODIGOSERVICO)
);

create table EMPRESACONFIGURACAO (
    CODIGOESCRIT integer not null,
    CODIGOEVENTOPROP integer,
    CODIGOEVENTOINQUI integer,
    CODIGOEVENTOBONIF integer,
    CODIGOEVENTOADMIN integer,
    CODIGOEVENTOMULTALOC integer,
    CODIGOEVENTORESCCONT integer,
    CODIGOEVENTOIRRF integer,
    COBRANCATAXAADM smallint default 0 not null,
    COBRANCATAXAADMPROG smallint default 0 not null,
    PORCMINTXADMIN numeric(18,6),
    PORCPADRTXADMIN numeric(18,6),
    DIASOPCAO varchar(1) default '1' not null,
    DATAVCTOIMOVEL smallint,  -- choice of month, not a date
    CALCULOJUROMULTALOC smallint default 0 not null,
    TAXAMULTAPADRAO numeric(18,2) default 0 not null,
    TAXAJUROPADRAO numeric(18,2) default 0 not null,
    TARIFABANCARIAPADRAO numeric(18,2) default 0 not null,
    CFGINFRENDIMENTOS smallint,  -- null = 0
    DIASDEVOLUCAOCHAVE smallint,
    EMITIRNOTALOCACAO SIMNAO not null,
    LOCALIQIRRF numeric(18,2) default 0 not null,
    LOCALIQPIS numeric(18,2) default 0 not null,
    LOCALIQCOFINS numeric(18,2) default 0 not null,
    LOCALIQCSLL numeric(18,2) default 0 not null,
    LOCALIQISS numeric(18,2) default 0 not null,
    LOCALIQISSRETIDO SIMNAO not null,  -- a flag, not a rate
    MASCEVENTO varchar(60),
    constraint PKEMPRESACONFIGURACAO primary key (CODIGOESCRIT)
);

create table ESCRITORIO (
    CODIGOESCRIT integer not null,  -- code of its own person, who may be missing
    LOGO blob,
    CRECI varchar(30),
    CODIGORESPPESSOAJURRFB integer,
    CODIGOPESSOACONTADOR integer,
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATAINICIALFATUSU date,
    DATAFINALFATUSU date,
    CODIGOREVENDA integer,  -- in the maker's own database
    CODIGOTRIBMUNICSERVICO varchar(20),
    NOME varchar(100),
    CODIGOPESSOAFIN integer,
    constraint PKESCRITORIO primary key (CODIGOESCRIT)
);

create table IMOVEL (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    REF varchar(20),
    CODIGOEMPREEND integer,
    DESCRESTRUTURA varchar(162),
    CODIGOTPIMOVEL integer not null,
    CODIGOENDERECO integer not null,
    NRENDERECO varchar(10) not null,
    COMPLEMENTO varchar(60),
    ESTADODOIMOVEL smallint,
    TIPOCONSTRUCAO smallint,
    ORIGEMIMOVEL smallint default 6 not null,
    DATAENTREGACHAVE date,
    NEGOCIACAO smallint not null,  -- 0 sale, 1 rental, 2 both, 3 other
    DTANGARIACAO date,
    DTCADASTRO date,
    OPCAO SIMNAO not null,
    DTOPCAOINICIO date,
    DTOPCAODIAS integer,
    DTOPCAOFIM date,
    BAIXADO SIMNAO,
    DATAHORAALTER timestamp,
    CODIGOCONTA integer,
    TIPOTERRENO smallint,
    constraint PKIMOVEL primary key (CODIGOESCRIT, CODIGOIMOVEL)
);

create table IMOVELAREA (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    TIPOTERRENO smallint,
    TOTALMCONSTRUIDO numeric(18,6),
    TOTALMQUADRADO numeric(18,6),
    TOTALMUTIL numeric(18,6),
    constraint PKIMOVELAREA primary key (CODIGOESCRIT, CODIGOIMOVEL)
);

create table IMOVELBAIXA (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    SEQ integer not null,
    TIPOMOTIVO smallint,
    DATABAIXA date,
    OBS varchar(100),
    DATAHORAALTER timestamp,
    CODIGOUSUARIO integer,
    constraint PKIMOVELBAIXA primary key (CODIGOESCRIT, CODIGOIMOVEL, SEQ)
);

create table IMOVELCHAVE (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOCHAVE integer not null,
    REFERENCIA varchar(20),
    CODIGOLOCALCHAVE integer not null,
    DATABAIXA date,  -- null while in use
    constraint PKIMOVELCHAVE primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCHAVE)
);

create table IMOVELCHAVEMOVIMENTO (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOCHAVE integer not null,
    SEQ integer not null,
    TIPOMOVIMENTO smallint not null,  -- 1 lent, 2 returned, 3 written off
    DATAMOVIMENTO date not null,
    CODIGOUSUARIO integer not null,
    CODIGOPESSOAFIN integer,
    NOMEPESSOA varchar(100),  -- when no person is given
    OBSERVACAO varchar(250),
    constraint PKIMOVELCHAVEMOVIMENTO primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCHAVE, SEQ)
);

create table IMOVELCOMODOS (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOCOMODOS integer not null,
    SEQ integer not null,
    OBS varchar(500),
    constraint PKIMOVELCOMODOS primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCOMODOS, SEQ)
);

create table IMOVELCONFRONTACAO (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOCONFRONTO integer not null,
    DESCRCONFRONTO varchar(100) not null,
    constraint PKIMOVELCONFRONTACAO primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOCONFRONTO)
);

create table IMOVELDOC (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    NRMEDIDORAGUA varchar(10),
    CODIGOTITULARAGUA integer,
    NRMEDIDORGAS varchar(10),
    CODIGOTITULARGAS integer,
    NRMEDIDORENERGIA varchar(10),
    NRUNIDADECONSUMIDORA varchar(15),
    CODIGOTITULARENERGIA integer,
    IPTUCODIGO varchar(30),
    IPTUZONA varchar(30),
    IPTUQUADRA varchar(30),
    IPTUDATA date,
    IPTULOTE varchar(30),
    IPTUQUADRICULA varchar(30),
    IPTUQUADRANTE varchar(30),
    IPTUNOME varchar(30),
    IPTUANO smallint,
    IPTUVALOR numeric(18,2),
    REGNOMECARTORIO integer,
    REGNREGISTRO varchar(30),
    REGLIVRO varchar(30),
    REGFOLHA varchar(30),
    REGMATRICULA varchar(30),
    CODIGOSEGURADORA integer,
    NUMEROAPOLISE varchar(30),
    DTVIGINICIOSEGURO date,
    DTVIGFINALSEGURO date,
    COBERTURA varchar(30),
    constraint PKIMOVELDOC primary key (CODIGOESCRIT, CODIGOIMOVEL)
);

create table IMOVELFOTO (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    SEQ integer not null,
    ORDEM integer,
    FOTOGRANDE blob not null,
    FOTOPEQUENA blob,
    COMENTARIO varchar(250),
    PUBLICAR SIMNAO,
    constraint PKIMOVELFOTO primary key (CODIGOESCRIT, CODIGOIMOVEL, SEQ)
);

create table IMOVELIMAGEM (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    SEQ integer not null,
    NOMEARQUIVOBLOB varchar(200) not null,
    FOTOGRANDE blob not null,
    COMENTARIO varchar(250),
    FOTOPEQUENA blob,
    constraint PKIMOVELIMAGEM primary key (CODIGOESCRIT, CODIGOIMOVEL, SEQ)
);

create table IMOVELINFRAESTRU (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOTPINFRAEST integer not null,
    QUANTIDADE integer,
    OBS varchar(500),
    constraint PKIMOVELINFRAESTRU primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPINFRAEST)
);

create table IMOVELMETRAGEM (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOTIPOAREA integer not null,
    METRAGEM numeric(18,6),
    OBSERVACAO varchar(100),
    constraint PKIMOVELMETRAGEM primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTIPOAREA)
);

create table IMOVELOBS (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    SEQ integer not null,
    TIPOOBSERVACAO smallint,
    OBS varchar(500),
    constraint PKIMOVELOBS primary key (CODIGOESCRIT, CODIGOIMOVEL, SEQ)
);

create table IMOVELPESSOA (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOPESSOAFIN integer not null,
    TIPOVINCULO smallint not null,  -- 0 canvasser, 1 owner
    RESPONSAVEL SIMNAO default '1' not null,
    PORCENTAGEM numeric(18,6) not null,  -- percent
    TIPOREPASSE smallint default 1 not null,
    ENVIACORRESPODENCIA SIMNAO default '1',
    CORRESPPROPRIETARIO smallint default 1,
    DTCADASTRO date,
    BAIXA SIMNAO,
    DTBAIXA timestamp,  -- null while active
    constraint PKIMOVELPESSOA primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN)
);

create table IMOVELPESSOAREPASSE (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOPESSOAFIN integer not null,
    CODIGOCONTABANC integer not null,
    PORCENTAGEM numeric(18,6),
    constraint PKIMOVELPESSOAREPASSE primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, CODIGOCONTABANC)
);

create table IMOVELPISCOFINS (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    TIPOCTSPISCOFINS smallint not null,  -- 0 debit, 1 credit
    DATAINIPISCOFINS date not null,
    CSTPISCOFINS integer default 1 not null,
    ALIQPIS numeric(18,2) not null,
    ALIQCOFINS numeric(18,2) not null,
    constraint PKIMOVELPISCOFINS primary key (CODIGOESCRIT, CODIGOIMOVEL, TIPOCTSPISCOFINS, DATAINIPISCOFINS)
);

create table IMOVELREATIVACAO (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    SEQ integer not null,
    TIPOMOTIVO smallint,
    DATAREATIVACAO date,
    OBS varchar(100),
    DATAHORAALTER timestamp,
    CODIGOUSUARIO integer,
    constraint PKIMOVELREATIVACAO primary key (CODIGOESCRIT, CODIGOIMOVEL, SEQ)
);

create table IMOVELSTATUS (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    SEQ integer not null,
    DATASTATUS timestamp not null,
    STATUSESTRUTURA smallint,
    constraint PKIMOVELSTATUS primary key (CODIGOESCRIT, CODIGOIMOVEL, SEQ)
);

create table IMOVELVALORES (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    VLRLOCACAO numeric(18,2),
    VLRAQUISICAO numeric(18,2),
    VLRVENDA numeric(18,2),
    VLRIPTU numeric(18,2),
    VLRCONDOMINIO numeric(18,2),
    DTCOMPVALORCOND date,
    ACEITAFGTS SIMNAO default '1',
    AGENTEFINANCEIRO varchar(60),
    TEMPOFINAN integer,
    VLRDIREITO numeric(18,2),
    VLRPRESTACAO numeric(18,2),
    VLRSALDODEVEDOR numeric(18,2),
    PERCOMLOCACAO numeric(18,6),
    VLRCOMLOCACAO numeric(18,2),
    PERCOMVENDA numeric(18,6),
    VLRCOMVENDA numeric(18,2),
    constraint PKIMOVELVALORES primary key (CODIGOESCRIT, CODIGOIMOVEL)
);

create table IMOVELVISTORIA (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOVISTORIA integer not null,
    TIPOVISTORIA smallint not null,
    CODIGOVISTORIAADENDO integer,
    CODIGOCONTRATO integer,
    DATASOLICITACAO date not null,
    DATAVISTORIA date,
    CODIGOUSUARIO integer,
    DESCRICAO blob sub_type text,
    constraint PKIMOVELVISTORIA primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOVISTORIA)
);

create table IMOVELVISTORIAFOTO (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    CODIGOVISTORIA integer not null,
    SEQ integer not null,
    FOTOGRANDE blob,
    FOTOPEQUENA blob,
    COMENTARIO varchar(250),
    constraint PKIMOVELVISTORIAFOTO primary key (CODIGOESCRIT, CODIGOIMOVEL, CODIGOVISTORIA, SEQ)
);

create table INTERESSADO (
    CODIGOINTERESSADO integer not null,
    CODIGOPESSOAFIN integer not null,
    TIPONEGOCIACAOCH varchar(10) not null,
    TIPOCONSTRUCAOCH varchar(10),
    TIPOESTADOIMOVELCH varchar(10),
    QTDQUARTOSDE integer,
    QTDQUARTOSATE integer,
    QTDGARAGEMDE integer,
    QTDGARAGEMATE integer,
    AREADE numeric(18,6),
    AREAATE numeric(18,6),
    VALORDE numeric(18,2),
    VALORATE numeric(18,2),
    CODIGOUSUARIO integer not null,
    NOMELOGRADOURO varchar(100),
    DATACADASTRO date default current_date not null,
    DATACONCLUSAO date,  -- null while open
    constraint PKINTERESSADO primary key (CODIGOINTERESSADO)
);

create table INTERESSADOANOTACAO (
    CODIGOINTERESSADO integer not null,
    SEQ integer not null,
    DATA date not null,
    CODIGOUSUARIOORIG integer,  -- names a row of AGENDAUSUARIO that may be gone
    SEQAGENDA integer,
    CODIGOESCRIT integer,
    CODIGOIMOVEL integer,
    VLRPROPOSTACOMPRALOC numeric(18,2),
    VLRPROPOSTAPROPR numeric(18,2),
    OBSERVACAO varchar(5000) not null,
    constraint PKINTERESSADOANOTACAO primary key (CODIGOINTERESSADO, SEQ)
);

-- Rows are inserted by position: no column may be added or moved.
create table INTERESSADOBAIRRO (
    CODIGOINTERESSADO integer not null,
    CODIGOMUNICIPIO integer not null,
    CODIGOBAIRRO integer not null,
    SEQSMALL computed by (cast(1 as smallint)),
    constraint PKINTERESSADOBAIRRO primary key (CODIGOINTERESSADO, CODIGOMUNICIPIO, CODIGOBAIRRO)
);

create table INTERESSADOEMPREEND (
    CODIGOINTERESSADO integer not null,
    CODIGOESCRIT integer not null,
    CODIGOEMPREEND integer not null,
    constraint PKINTERESSADOEMPREEND primary key (CODIGOINTERESSADO, CODIGOESCRIT, CODIGOEMPREEND)
);

-- Rows are inserted by position: no column may be added or moved.
create table INTERESSADOINFRAESTRU (
    CODIGOINTERESSADO integer not null,
    CODIGOTPINFRAEST integer not null,
    SEQSMALL computed by (cast(1 as smallint)),
    constraint PKINTERESSADOINFRAESTRU primary key (CODIGOINTERESSADO, CODIGOTPINFRAEST)
);

-- Rows are inserted by position: no column may be added or moved.
create table INTERESSADOMUNICIPIO (
    CODIGOINTERESSADO integer not null,
    CODIGOMUNICIPIO integer not null,
    SEQSMALL computed by (cast(1 as smallint)),
    constraint PKINTERESSADOMUNICIPIO primary key (CODIGOINTERESSADO, CODIGOMUNICIPIO)
);

create table INTERESSADOTITULAR (
    CODIGOPESSOAFIN integer not null,
    SEQ integer not null,
    CODIGOUSUARIOALTEROU integer not null,
    CODIGOUSUARIONOVO integer not null,
    DATAHORA timestamp not null,
    OBSERVACAO varchar(250),
    constraint PKINTERESSADOTITULAR primary key (CODIGOPESSOAFIN, SEQ)
);

-- Rows are inserted by position: no column may be added or moved.
create table INTERESSADOTPIMOVEL (
    CODIGOINTERESSADO integer not null,
    CODIGOTPIMOVEL integer not null,
    SEQSMALL computed by (cast(1 as smallint)),
    constraint PKINTERESSADOTPIMOVEL primary key (CODIGOINTERESSADO, CODIGOTPIMOVEL)
);

create table LOCALCHAVE (
    CODIGOLOCALCHAVE integer not null,
    QUADRO smallint not null,
    COLUNA smallint not null,
    LINHA smallint not null,
    DESCRICAO varchar(50) not null,
    constraint PKLOCALCHAVE primary key (CODIGOLOCALCHAVE)
);

create table PLACA (
    CODIGOESCRIT integer not null,
    CODIGOPLACA integer not null,
    REFERENCIA varchar(20),
    NUMEROSERIE varchar(10),
    CODIGOTIPOPLACA integer not null,
    ALTURA numeric(18,2) not null,
    COMPRIMENTO numeric(18,2) not null,
    SALDOATUAL integer default 0,  -- units in stock
    SALDOTOTAL integer default 0,  -- units owned
    constraint PKPLACA primary key (CODIGOESCRIT, CODIGOPLACA)
);

create table PLACAMOVIMENTO (
    CODIGOESCRIT integer not null,
    CODIGOMOVIMENTO integer not null,
    TIPOMOVIMENTO smallint not null,
    DATAMOVIMENTO date not null,
    CODIGOPLACA integer,
    CODIGOIMOVEL integer,  -- 0 = none
    QUANTIDADE integer not null,
    CODIGOPESSOAFIN integer,  -- supplier; 0 = none
    VALORUNITARIO numeric(18,2),
    OBSERVACAO varchar(255),
    constraint PKPLACAMOVIMENTO primary key (CODIGOESCRIT, CODIGOMOVIMENTO)
);

create table TIPOPLACA (
    CODIGOTIPOPLACA integer not null,
    DESCRICAO varchar(250) not null,
    constraint PKTIPOPLACA primary key (CODIGOTIPOPLACA)
);

create table TPIMOVEL (
    CODIGOTPIMOVEL integer not null,
    TIPOIMOVEL smallint not null,  -- 0 house, 1 flat, 2 commercial, 3 land, 4 rural
    DSTPIMOVEL varchar(60) not null,
    constraint PKTPIMOVEL primary key (CODIGOTPIMOVEL)
);

create table TPINFRAESTRU (
    CODIGOTPINFRAEST integer not null,
    TIPOINFRAESTRU smallint not null,
    DSINFRAESTRU varchar(60) not null,
    constraint PKTPINFRAESTRU primary key (CODIGOTPINFRAEST)
);
