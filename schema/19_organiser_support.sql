-- Agenda, activities, time and print costs; service orders, visits, projects and attendances.

create table AGENDAUSUARIO (
    CODIGOUSUARIOORIG integer not null,
    SEQAGENDA integer not null,
    TITULOTAREFA varchar(100),
    DATAHORAINICIO timestamp,
    DATAHORAFIM timestamp,
    LOCALIZACAOTAREFA varchar(100),
    LABELCOR integer,  -- 12250516 open, 65535 concluded
    ESTADOTAREFA smallint,
    CODIGOUSUARIODEST integer,
    CONCLUIDA SIMNAO,  -- 1 concluded
    CODIGOCONTATO integer,
    MULTIPLA varchar(15),
    TIPOGRUPOPESSOA smallint,
    CODIGOPESSOAFIN integer,
    CODIGOESCRIT integer,
    CODIGOIMOVEL integer,
    SEQAGENDAPAI integer,
    TIPOTAREFA smallint,
    OPCAOTAREFA smallint,
    INDICERECORRENCIATAREFA integer not null,
    INFORECORRENCIATAREFA varchar(60),  -- null outside a series
    IDRECURSO integer,
    MENSAGEMTAREFA varchar(2000),
    RELEMBRAR integer,
    constraint PKAGENDAUSUARIO primary key (CODIGOUSUARIOORIG, SEQAGENDA)
);

create table ATENDIMENTO (
    NUMEROATENDIMENTO integer not null,
    CODIGOUSUARIOATENDENTE integer,
    STATUSATENDIMENTO varchar(1),  -- E, A, C, T; A = open
    DATAHORASOLICITATENDIM timestamp,
    CODIGOCLIENTE integer,
    CODIGOREVENDA integer,
    CODIGOSERVICOMODULO integer,
    CODIGOUSUARIOCLIENTE integer,
    TIPOATENDIMENTO varchar(1),
    NUMEROATENDIMENTOTRANSF integer,
    RESOLVIDO varchar(1),
    SATISFACAOATENDIMENTO varchar(1),
    SATISFCOMENTATENDIMENTO varchar(40),
    INSATISFACAOATENDIMENTO varchar(1),
    IDREDMINE integer,
    DATAHORAREDMINE timestamp,
    constraint PKATENDIMENTO primary key (NUMEROATENDIMENTO)
);

create table ATENDIMENTOITEM (
    NUMEROATENDIMENTO integer not null,
    ORIGEMITEMATENDIMENTO varchar(1) default '1' not null,  -- 1 customer, 2 support
    SEQITEMATENDIMENTO integer not null,
    DATAHORAMENSAGEM timestamp default current_timestamp,
    TEXTOMENSAGEM varchar(30),
    constraint PKATENDIMENTOITEM primary key (NUMEROATENDIMENTO, ORIGEMITEMATENDIMENTO, SEQITEMATENDIMENTO)
);

create table ATIVIDADE (
    CODIGOATIVIDADE integer not null,
    DESCRATIVIDADE varchar(50) not null,
    CODIGODPTOESCRIT integer default 0 not null,
    constraint PKATIVIDADE primary key (CODIGOATIVIDADE)
);

create table ATIVIDADEOBJETO (
    CODIGOMODULO integer not null,
    CODIGOOBJETO bigint not null,
    CODIGOATIVIDADE integer,
    constraint PKATIVIDADEOBJETO primary key (CODIGOMODULO, CODIGOOBJETO)
);

create table AVISO (
    CODIGOMODULO integer not null,
    CODIGOOBJETO bigint not null,
    QUANDOAVISAR varchar(1) not null,
    CODIGO1 integer not null,
    CODIGO2 integer not null,
    DATAINICIAL date not null,  -- zero date for notice point 5
    DATAFINAL date not null,  -- zero date for notice point 5
    MENSAGENS blob sub_type text not null,
    CODIGO3 integer,
    CODIGO4 integer,
    constraint PKAVISO primary key (CODIGOMODULO, CODIGOOBJETO, QUANDOAVISAR, CODIGO1, CODIGO2, DATAINICIAL, DATAFINAL)
);

create table CFGAPONTMODULO (
    CODIGOCFGAPONT integer not null,
    MODULOSUBDIVISAO varchar(200),  -- codes joined by "; "
    CONTARPARTDOBRADA smallint,
    CONTARLCTOGER smallint,
    CONSOLIDCONTACAIXA smallint,
    CODIGOTIPOCALC varchar(200),  -- inclusion list
    CODIGOTIPOCONTR varchar(200),  -- inclusion list
    DETALHARESTAB smallint,
    constraint PKCFGAPONTMODULO primary key (CODIGOCFGAPONT)
);

create table CFGAPONTMODULODATA (
    CODIGOCFGAPONT integer not null,
    CODIGOMODULO integer not null,  -- number of the module plus 1
    AVALIARDATA smallint,
    constraint PKCFGAPONTMODULODATA primary key (CODIGOCFGAPONT, CODIGOMODULO)
);

create table CFGAPONTMODULODET (
    CODIGOCFGAPONT integer not null,
    MODULOSUBDIVISAO smallint not null,
    CODIGOSERVICOESCRIT integer,
    constraint PKCFGAPONTMODULODET primary key (CODIGOCFGAPONT, MODULOSUBDIVISAO)
);

create table CFGEMPRESAORG (
    CODIGOEMPRESA integer not null,
    MARGEMLUCRO double precision,  -- percent
    constraint PKCFGEMPRESAORG primary key (CODIGOEMPRESA)
);

create table ESTATISTICA (
    CODIGOCLIENTE integer,
    ESTATDATA timestamp,
    ESTATTIPO smallint,
    INFORMACAO blob sub_type text,
    CODIGOPRODUTO bigint
);

create table IMPRESSAORELAT (
    DATAIMPRESSAO date not null,
    CODIGOEMPRESA integer not null,
    CODIGOUSUARIO integer not null,
    NOMERELAT varchar(100) not null,
    CODIGOTIPOFORM integer not null,
    DESCRRELAT varchar(50),
    CODIGOATIVIDADE integer,
    QTDEPAGINA integer,
    NUMEROVEZIMPRESSO integer,
    constraint PKIMPRESSAORELAT primary key (DATAIMPRESSAO, CODIGOEMPRESA, CODIGOUSUARIO, NOMERELAT, CODIGOTIPOFORM)
);

create table ORDEMSERVICO (
    NUMEROOS integer not null,
    CODIGOREVENDAORIGEM integer,
    STATUSOS integer,
    DATALIMITE date,
    CODIGOUSUARIODESTINO integer,
    DATACADASTRO timestamp,
    DATAHORAINICIAL timestamp,
    DATAHORAFINAL timestamp,
    RESUMOOS varchar(100),
    constraint PKORDEMSERVICO primary key (NUMEROOS)
);

create table ORDEMSERVICOATIVA (
    ID integer not null,
    CODIGOREVENDAORIGEM integer,
    NUMEROOS integer,
    NUMEROOSITEM integer,
    CODIGOUSUARIOCAD integer,
    DATAHORAINICIAL timestamp,
    DATAHORAFINAL timestamp,  -- null while open
    constraint PKORDEMSERVICOATIVA primary key (ID)
);

create table ORDEMSERVICOITEM (
    NUMEROOS integer not null,
    NUMEROOSITEM integer not null,
    CODIGOREVENDAORIGEM integer,
    CODIGOREVENDARESPONSAVEL integer,
    RESPONSAVEL integer,  -- 0 customer, 1 central unit, 2 reseller
    CODIGOUSUARIODESTINO integer,
    STATUS integer,  -- 2 = closed
    DATALIMITE date,
    DATACADASTRO timestamp,
    DATAHORAINICIAL timestamp,
    DATAHORAFINAL timestamp,
    RESUMOOSITEM varchar(255),
    CODIGOPROJETO integer,
    CODIGOUSUARIOCAD integer,
    FATURADO smallint,
    DESCROSITEM blob sub_type text,
    constraint PKORDEMSERVICOITEM primary key (NUMEROOS, NUMEROOSITEM)
);

create table ORDEMSERVICOSUBITEM (
    NUMEROOS integer not null,
    NUMEROOSITEM integer not null,
    NUMEROOSSUBITEM integer not null,
    CODIGOREVENDAORIGEM integer,
    CODIGOREVENDARESPONSAVEL integer,
    RESPONSAVEL integer,
    CODIGOUSUARIOCAD integer,
    CODIGOUSUARIODESTINO integer,
    TIPO integer,  -- 0 ordinary, 1 pending
    RESUMOSUBITEM varchar(255),
    DESCROSSUBITEM blob sub_type text,
    CODIGOPROJETO integer,
    CODIGOITEMPROJETO integer,
    constraint PKORDEMSERVICOSUBITEM primary key (NUMEROOS, NUMEROOSITEM, NUMEROOSSUBITEM)
);

create table PROJETO (
    CODIGOPROJETO integer not null,
    DESCRPROJETO varchar(50) not null,
    INICIOPROJETO date,
    CONCLUSAOPROJETO date,  -- null = open
    CODIGOCLIENTE integer not null,
    CODIGOREVENDA integer not null,
    FATURAR varchar(1) default 'A' not null,
    CODIGOUSUARIO integer,
    SATISFACAO smallint,
    COMENTARIOCONCLUSAO blob sub_type text,
    constraint PKPROJETO primary key (CODIGOPROJETO)
);

create table PROJETOITEM (
    CODIGOPROJETO integer not null,
    CODIGOITEMPROJETO integer not null,
    TIPOPROJETO smallint not null,  -- 1 synthetic, 2 analytic
    CLASSIFPROJETO varchar(30) not null,
    DESCRITEMPROJETO varchar(50),
    RESPONSAVELPROJETO varchar(1),  -- C or N
    SITUACAOPROJETO varchar(1),  -- P, I, C
    OBSERVITEMPROJETO varchar(50),
    CODIGOUSUARIOITEM integer,
    TEMPOESTIMADO smallint not null,
    CODIGOSERVICOMODULO integer,
    DATAHORAINICIO timestamp,
    DATAHORACONCLUSAO timestamp,
    constraint PKPROJETOITEM primary key (CODIGOPROJETO, CODIGOITEMPROJETO)
);

create table PROJETOITEMUSUARIO (
    CODIGOPROJETO integer not null,
    CODIGOITEMPROJETO integer not null,
    CODIGOUSUARIOITEM integer not null,
    constraint PKPROJETOITEMUSUARIO primary key (CODIGOPROJETO, CODIGOITEMPROJETO, CODIGOUSUARIOITEM)
);

create table SEMATENDIMENTO (
    CODIGOREVENDA integer,
    DATAHORAINICIO timestamp,
    DATAHORAFINAL timestamp,
    MOTIVO varchar(500)
);

create table SERVICOMODULO (
    CODIGOSERVICOMODULO integer not null,
    TIPOSERVICOMODULO smallint not null,  -- 1 synthetic, 2 analytic
    CLASSIFSERVICOMODULO varchar(30),
    DESCRSERVICOMODULO varchar(300) not null,
    CODIGOSERVICOMODULOPAI integer,
    BAIXADO SIMNAO,
    constraint PKSERVICOMODULO primary key (CODIGOSERVICOMODULO)
);

create table TAREFA (
    CODIGOTAREFA integer not null,
    constraint PKTAREFA primary key (CODIGOTAREFA)
);

create table TEMPOUSO (
    CODIGOEMPRESA integer not null,
    DATAUSO date not null,
    CODIGOUSUARIO integer not null,
    CODIGOATIVIDADE integer not null,
    ORIGEMDADO integer not null,
    TEMPOUSO integer not null,  -- seconds
    constraint PKTEMPOUSO primary key (CODIGOEMPRESA, DATAUSO, CODIGOUSUARIO, CODIGOATIVIDADE, ORIGEMDADO)
);

create table TIPOFORMULARIO (
    CODIGOTIPOFORM integer not null,
    DESCRTIPOFORM varchar(50) not null,
    VALORCUSTO numeric(18,4) default 0 not null,
    constraint PKTIPOFORMULARIO primary key (CODIGOTIPOFORM)
);

create table TIPOFORMULARIOOBJETO (
    CODIGOMODULO integer not null,
    CODIGOOBJETO bigint not null,
    CODIGOTIPOFORM integer,
    constraint PKTIPOFORMULARIOOBJETO primary key (CODIGOMODULO, CODIGOOBJETO)
);

create table TOTALCUSTO (
    CODIGOEMPRESA integer not null,
    DATAUSO date not null,  -- first day of the month
    TEMPOUSO double precision,
    CUSTOFIXO numeric(18,2),
    constraint PKTOTALCUSTO primary key (CODIGOEMPRESA, DATAUSO)
);

create table TOTALCUSTOAPONT (
    CODIGOEMPRESA integer not null,
    DATAUSO date not null,  -- first day of the month
    TEMPOUSO bigint,  -- seconds
    CUSTOFIXO numeric(18,2),
    CUSTOTOTAL double precision,
    QTDEIMPRESSAO integer,
    constraint PKTOTALCUSTOAPONT primary key (CODIGOEMPRESA, DATAUSO)
);

create table VISITA (
    NUMEROVISITA integer not null,
    CODIGOREVENDAORIGEM integer,
    CODIGOUSUARIODESTINO integer,
    STATUS integer,
    DATAVISITA date,
    DATAFINAL date,
    constraint PKVISITA primary key (NUMEROVISITA)
);

create table VISITAITEM (
    NUMEROVISITA integer not null,
    NUMEROVISITAITEM integer not null,
    CODIGOREVENDAORIGEM integer,
    CODIGOREVENDARESPONSAVEL integer,
    RESPONSAVEL integer,
    CODIGOUSUARIOCAD integer,
    CODIGOUSUARIODESTINO integer,
    TIPOITEM integer,
    RETORNADO integer default 0,
    DATARETORNO date,
    HORARETORNO time,
    RESUMOVISITAITEM varchar(560),
    DESCRVISITAITEM blob sub_type text,
    DATACADASTRO timestamp,
    constraint PKVISITAITEM primary key (NUMEROVISITA, NUMEROVISITAITEM)
);

create table VKDAVISO (
    TIPOVKDAVISO varchar(1) not null,  -- E, I, N, Q
    NUMEROVKDAVISO integer not null,
    DATAHORA timestamp not null,
    ASSUNTO varchar(50) not null,
    TEXTOAVISO blob sub_type text not null,
    CODIGOUSUARIO integer,
    NUMEROATENDIMENTO integer,
    constraint PKVKDAVISO primary key (TIPOVKDAVISO, NUMEROVKDAVISO)
);

create table VKDAVISODESTIN (
    TIPOVKDAVISO varchar(1) not null,
    NUMEROVKDAVISO integer not null,
    CODIGOUSUARIO integer not null,
    DATAHORALEITURA timestamp not null,  -- zero date = not read
    constraint PKVKDAVISODESTIN primary key (TIPOVKDAVISO, NUMEROVKDAVISO, CODIGOUSUARIO)
);
