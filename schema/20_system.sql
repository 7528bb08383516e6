-- Users, rights, system options, audit log, cloud integrations and the version of this schema.

create table ARQUIVOMORTO (
    CODIGOEMPRESA integer not null,
    TABELA varchar(31) not null,  -- upper case
    COMPETENCIA date not null,  -- first day of the month
    DADOS blob,  -- the month's rows of the table and its children, compressed
    constraint PKARQUIVOMORTO primary key (CODIGOEMPRESA, TABELA, COMPETENCIA)
);

-- What the archived rows refer to, one code a row: without it they could not come back.
create table ARQUIVOMORTOUSO (
    CODIGOEMPRESA integer not null,
    TABELA varchar(31) not null,
    COMPETENCIA date not null,
    SEQ integer not null,
    CODIGOPESSOA bigint,
    CODIGOUSUARIO integer,
    CODIGOPRODUTO bigint,
    CODIGOCENTROCUSTO bigint,
    CODIGOCAMPO integer,  -- of CAMPOISS
    CODIGOESCRIT integer,
    CODIGOOBRA integer,
    CODIGOESTAB integer,
    CODIGOTABCTBFIS integer,
    constraint PKARQUIVOMORTOUSO primary key (CODIGOEMPRESA, TABELA, COMPETENCIA, SEQ)
);

create table BLOQUEIOLGPD (
    CPF varchar(14) not null,
    DATA timestamp,
    USUARIO integer,
    constraint PKBLOQUEIOLGPD primary key (CPF)
);

create table CAMPODADOSENSIVEL (
    NOMETABELA varchar(40) not null,
    NOMECAMPO varchar(40) not null,
    TIPO smallint,  -- 1 = the law obliges to keep it
    constraint PKCAMPODADOSENSIVEL primary key (NOMETABELA, NOMECAMPO)
);

create table DIRORAROVIVMENU (
    ID bigint not null,
    MODULO varchar(30),  -- number of the module plus 1
    NOMEINTERNO varchar(255),
    LEGENDA varchar(500),
    RELATORIO SIMNAO,
    CATEGORIA varchar(500),
    constraint PKDIRORAROVIVMENU primary key (ID)
);

create table GRUPOUSUARIO (
    CODIGOGRUPOUSUARIO integer not null,
    DESCRGRUPOUSUARIO varchar(50) not null,
    constraint PKGRUPOUSUARIO primary key (CODIGOGRUPOUSUARIO)
);

create table GRUPOUSUARIODIREITO (
    CODIGOMODULO integer not null,
    CODIGOGRUPOUSUARIO integer not null,
    DIREITO blob,
    constraint PKGRUPOUSUARIODIREITO primary key (CODIGOMODULO, CODIGOGRUPOUSUARIO)
);

create table HISTORICODADOPESSOAL (
    INSCRFEDERAL varchar(18),
    DATAHORAHISTORICO timestamp,
    TIPOACAO smallint,
    DETALHE varchar(1000),
    SEQ integer default 1  -- among the rows of one action
);

create table JOBCONFIGSERVICO (
    CODIGOJOBCONFIGSERVICO integer not null,  -- always 1
    SERVIDOR varchar(255),
    ATIVO smallint default 0,
    PORTAKARDO varchar(10),
    QTDLIMITEJOBSSIMULTANEO integer,
    CONSIDERARSABADODIAUTIL integer,
    CODIGOTABFERIADO integer,
    EHXMLANTIGO smallint default 0,
    EXIBIRJOBDESATIVADO smallint default 0,
    IMPRELAC smallint default 0,
    constraint PKJOBCONFIGSERVICO primary key (CODIGOJOBCONFIGSERVICO)
);

create table KOFAATIVIDADEPESQUISAPAVU (
    CODIGOPESQUISA integer not null,
    SEQUENCIAPESQUISA integer not null,
    DESCRICAOALTERNATIVA varchar(100),
    CATEGORIAPELVO varchar(30),
    CODLATIVIDADE bigint,
    ARQUIVOMORTO SIMNAO,
    constraint PKKOFAATIVIDADEPESQUISAPAVU primary key (CODIGOPESQUISA, SEQUENCIAPESQUISA)
);

create table KOFAATIVIDADES (
    ID bigint not null,
    NOME varchar(100),
    constraint PKKOFAATIVIDADES primary key (ID)
);

create table KOFAFLUXOATIVIDADES (
    ATIVIDADEID bigint,
    FLUXOID bigint
);

create table KOFAFLUXOS (
    ID bigint not null,
    OWNERID bigint,
    constraint PKKOFAFLUXOS primary key (ID)
);

create table KOFAGRUPOUSU (
    CODLGRUPOUSU integer not null,
    DESCRICAO varchar(100),
    constraint PKKOFAGRUPOUSU primary key (CODLGRUPOUSU)
);

create table KOFAGRUPOUSUESTAB (
    CODIGOGRUPOUSUARIO integer,
    CODIGOEMPRESA integer,
    CODIGOESTAB integer
);

create table KOFAGRUPOUSUFLUXO (
    CODIGOGRUPOUSUARIO integer,
    FLUXOID bigint
);

create table KOFAGRUPOUSUUSUARIO (
    CODLGRUPOUSU integer,
    CODIGOUSUARIO integer
);

create table KOFAPERMISSAOFUNCIONARIO (
    PERMISSAOID integer,
    FUNCIONARIOID integer
);

create table KOFAPERMISSOES (
    ID integer not null,
    ACESSOSAGENDA varchar(255),
    constraint PKKOFAPERMISSOES primary key (ID)
);

-- Rows are inserted by position: no column may be added or moved.
create table LIBERACAORELATORIOVYK (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATAINICIAL date,
    DATAFINAL date,
    CATEGORIA varchar(30) not null,
    constraint PKLIBERACAORELATORIOVYK primary key (CODIGOEMPRESA, CODIGOESTAB, CATEGORIA)
);

create table LOCALIZACAO (
    CODIGOLOCALIZACAO integer not null,
    TIPOLOCALIZACAO smallint,  -- 2 = outside
    constraint PKLOCALIZACAO primary key (CODIGOLOCALIZACAO)
);

create table LOGDESCR (
    CODIGOLOGDESCR integer not null,
    DESCRICAO blob sub_type text,
    constraint PKLOGDESCR primary key (CODIGOLOGDESCR)
);

create table LOGESTACAO (
    CODIGOLOGESTACAO integer not null,
    NOMELOGESTACAO varchar(100) not null,
    GRUPOLOGESTACAO varchar(100) not null,
    IPLOGESTACAO varchar(100) not null,
    NOMEUSUARIO varchar(100) not null,
    DESCLOGESTACAO varchar(100),
    constraint PKLOGESTACAO primary key (CODIGOLOGESTACAO)
);

create table LOGGERAL (
    IDLOG integer not null,
    DATAHORAINICIO timestamp not null,
    DATAHORAFIM timestamp,
    RESULTADO integer,
    CODIGOMODULO integer,
    CODIGOLOGOPERACAO integer,
    CODIGOUSUARIO integer,
    CODIGOLOGDESCR integer,
    CODIGOLOGOBJETO integer,
    CODIGOLOGESTACAO integer,
    constraint PKLOGGERAL primary key (IDLOG)
);

create table LOGOBJETO (
    CODIGOLOGOBJETO integer not null,
    NOMEOBJETO varchar(50) not null,
    LEGENDA varchar(100),
    TIPOOBJETO smallint not null,
    constraint PKLOGOBJETO primary key (CODIGOLOGOBJETO)
);

create table LOGOPERACAO (
    CODIGOLOGOPERACAO integer not null,
    DESCRLOGOPERACAO varchar(50),
    constraint PKLOGOPERACAO primary key (CODIGOLOGOPERACAO)
);

create table LOGPARAM (
    IDLOG integer not null,
    CODIGOPARAM integer not null,
    POS smallint,
    constraint PKLOGPARAM primary key (IDLOG, CODIGOPARAM)
);

create table LOGPARAMVALOR (
    CODIGOPARAM integer not null,
    NOMEPARAM varchar(40),
    VALORPARAM varchar(100),
    constraint PKLOGPARAMVALOR primary key (CODIGOPARAM)
);

-- A single row, CHAVE 1.
-- Numbers that were given out before their rows are written.
create table NUMERADOR (
    NOME varchar(200) not null,  -- table, column and the rows that are counted together
    ULTIMO bigint not null,
    constraint PKNUMERADOR primary key (NOME)
);

create table OPCAOSISTEMA (
    CHAVE varchar(1) default '1' not null,
    TEMPOATUALIZAAGENDA smallint default 15,
    MASCCLASSIFEMPCLI varchar(30) default '9.999.999.9999' not null,
    TOKENMOVIDESK varchar(250),  -- null = no help desk
    TEMPOOCIOSIDADE smallint default 2,
    USAAVISOS SIMNAO,
    DESTINOBACKUP varchar(100),
    VKDAVISOPEGO timestamp,
    MASCEVENTO varchar(60),
    MASCINSUMOGRUPO varchar(60),
    TEMPOATUALIZAAVISO smallint default 5,  -- minutes
    TEMPOEXIBIRFOTO smallint,  -- seconds
    SITEVALORCUB smallint,
    ATUALIZARCOTACAOCUB SIMNAO,  -- 1 = overwrite
    NOMEARQDIMOB varchar(100),
    NOMEARQEFD varchar(100),
    SUGESTAOVALORESPAGAMENTO smallint,
    LOGHOST varchar(50),
    LOGDIR varchar(100),
    LOGBASE varchar(100),
    LOGUSUARIO varchar(20),
    LOGSENHA varchar(150),
    PELVOURL varchar(100),
    VALORDESCONTOEFD SIMNAO default '1',
    VALORMULTAEFD SIMNAO default '1',
    VALORJUROEFD SIMNAO default '1',
    VALORACRESCIMOEFD SIMNAO default '1',
    GCALERTA integer,
    GCADVERTENCIA integer,
    SWEEPADVERTENCIA integer,
    SWEEPALERTA integer,
    BACKUPADVERTENCIA integer,
    BACKUPALERTA integer,
    SEMAFOROATUALIZACAOSEG integer,
    SQLDEMORADOSEG integer,
    VENPARCELATAXAMULTA numeric(18,2),
    VENPARCELATAXAJURO numeric(18,2),
    CONCILIACAOCTBAUTO SIMNAO default '1',
    NAOMOSTRALCTOGERRAT SIMNAO default '1',
    USAMESMACONTACTBMATFIL SIMNAO default '1',
    DATALIMITECONVDOS date,
    USACTRCONVDOS SIMNAO default '1',  -- null = 0
    TOKENDRELM varchar(4100),
    VERSAOLEIAUTEESOCIAL integer default 1 not null,
    ATUALIZARORVALOAUTO SIMNAO default '1' not null,
    DATAATUALIZAORVALO date,
    USAINTEGRACAODOSWIN SIMNAO,
    GUARDARINIUSUARIOBANCO SIMNAO default '1' not null,
    HORADIARIA bigint,
    TEMPOTOLERANCIAPADRAO bigint,
    MASCCLASSIFTAREFA varchar(30) default '99.999.999.999',
    OPCAOCONTROLETEMPO smallint default 1,
    MASCCLASSIFCUSTOESCRIT varchar(30) default '99.999.999.999',
    TIPOCONTROLECAIXA varchar(1) default '1',
    VENCIMENTOIRRF smallint default 1,
    VENCIMENTOPISCOFINSCSLL smallint default 1,
    RETENCOESFIN smallint default 1,
    ORDEMEVENTO smallint,
    FORMACONSULTAPLANO smallint default 1,
    CODIGOORIGLCTOCTB varchar(2),
    FORMAGERARBASEINSSSEFIP smallint default 0,
    FORMACALCFER13SAL smallint,
    FORMACALCMULTADOBROFERIASRESC smallint,
    DIAFERIASPGTO smallint default 1,
    VERSAOPACCOMUNESOCIAL smallint default 1,
    VERSAOLEIAUTEEFDREINF smallint default 1,
    LOGPORTA integer,
    TAMANHOMAXIMOLOTEESOCIAL integer default 750 not null,  -- KB
    OPCAOGRAVARXMLEM smallint default 1 not null,
    DEDUZINSSBCIRRFPGTOTRANSPAUT SIMNAO default '1' not null,
    SENHAGERALFAP varchar(150),
    GERARCAMPOFACULTATIVOESOCIAL SIMNAO default '1' not null,
    TOKENAPIKARDO varchar(450),
    DOCDESCRICAOVENCIMENTO varchar(1),
    NOMEARQSINTEGRA varchar(100),
    NOMEARQGIAST varchar(100),
    NOMEARQDACAL varchar(100),
    NOMEARQDIAP varchar(100),
    NOMEARQDIEFCE varchar(100),
    NOMEARQDIEF varchar(100),
    NOMEARQICMSMG varchar(100),
    NOMEARQNOTACIDADAPA varchar(100),
    NOMEARQGIMPB varchar(100),
    NOMEARQSEFIIPE varchar(100),
    NOMEARQUIVOGIAPR varchar(100),
    NOMEARQDFCGI varchar(100),
    NOMEARQGIARJ varchar(100),
    NOMEARQALFRS varchar(100),
    NOMEARQGIARS varchar(100),
    NOMEARQGIAMODBRS varchar(100),
    NOMEARQNFG varchar(100),
    NOMEARQNOTAPAULISTA varchar(100),
    NOMEARQDCIP varchar(100),
    NOMEARQNOVAGIASP varchar(100),
    NOMEARQDIME varchar(100),
    NOMEARQGIAMRO varchar(100),
    NOMEARQDACON varchar(100),
    NOMEARQDIPJ varchar(100),
    NOMEARQDCTF varchar(100),
    NOMEARQFCONT varchar(100),
    NOMEARQUIVOSPEDCTB varchar(100),
    NOMEARQUIVOSPEDFIS varchar(100),
    NOMEARQSPEDPISCOFINS varchar(100),
    NOMEARQSIMPLES varchar(100),
    NOMEARQDMED varchar(100),
    NOMEARQHOMOLOGNET varchar(100),
    NOMEARQSDWEB varchar(100),
    NOMEARQLIVROELETRONICODF varchar(100),
    NOMEARQECF varchar(100),
    NOMEARQDESTDA varchar(100),
    ICMSRSVALORMINREC numeric(18,2) default 5,
    ICMSRSCODIGOMOEDA integer,
    constraint PKOPCAOSISTEMA primary key (CHAVE)
);

-- A single row, CHAVE 1.
create table PAVUCONFIGURACAO (
    CHAVE varchar(1) default '1' not null,
    ATIVADO SIMNAO default '1' not null,
    INTERVALOSEGUNDOS smallint default 3,
    PASTAMONITORADA varchar(100),
    CATEGORIAPADRAO varchar(30),
    MODODEMONSTRACAO SIMNAO,
    HISTORICO SIMNAO not null,
    EXIBIRARQUIVOMORTO SIMNAO default '1',
    HORAOBTERPESQUISA bigint default 240,
    constraint PKPAVUCONFIGURACAO primary key (CHAVE)
);

create table PAVUPUBLICACAO (
    CODIGOPAVUPUBLICACAO integer not null,
    NOMEARQUIVO varchar(200),
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    MD5CHAVE varchar(32),
    CODIGOULTIMAOCORRENCIA integer,
    ARQUIVO blob,  -- the file itself
    constraint PKPAVUPUBLICACAO primary key (CODIGOPAVUPUBLICACAO)
);

create table PAVUPUBLICACAOATRIBUTO (
    CODIGOPAVUPUBLICACAO integer not null,
    DATAVENCIMENTO date,
    DATACOMPETENCIA date,
    VALOR numeric(18,2),
    ACTION varchar(150),
    CODIGOUSUARIO integer,
    INSCRFEDERAL varchar(30),
    constraint PKPAVUPUBLICACAOATRIBUTO primary key (CODIGOPAVUPUBLICACAO)
);

create table PAVUPUBLICACAOOCORRENCIA (
    CODIGOPAVUPUBLICACAOOCORRENCIA integer not null,
    CODIGOPAVUPUBLICACAO integer,
    STATUSPAVU smallint,
    STATUSVYK varchar(40),
    CODIGOFEEDBACKPAVU integer,
    CODIGOPESQUISA integer,
    DATAHORAEXEC timestamp,
    INSCRESTADUAL varchar(50),
    SIGLAESTADO varchar(2),
    VYKID varchar(40),
    MENSAGEMERRO varchar(300),
    constraint PKPAVUPUBLICACAOOCORRENCIA primary key (CODIGOPAVUPUBLICACAOOCORRENCIA)
);

create table PELVOCATEGORIA (
    CODIGOOBJETO bigint not null,  -- CRC-32 of the object
    CATEGORIA varchar(30),
    DORVIK varchar(30),
    constraint PKPELVOCATEGORIA primary key (CODIGOOBJETO)
);

create table PERCFGENVIOEMAIL (
    CODIGOENVIOEMAIL integer not null,
    HOSTSERVER varchar(255),  -- host or host:port
    SENHAORIGEM varchar(560),
    USUARIOORIGEM varchar(255),
    EMAILORIGEM varchar(255),
    NOMEORIGEM varchar(255),
    constraint PKPERCFGENVIOEMAIL primary key (CODIGOENVIOEMAIL)
);

create table PERMODULO (
    CODIGOMODULO integer not null,
    NOMEMODULO varchar(50),
    constraint PKPERMODULO primary key (CODIGOMODULO)
);

create table PERREVENDA (
    CODIGOREVENDA integer not null,
    NOMEREVENDA varchar(50),
    CODIGOENVIOEMAIL integer,
    CNPJREVENDA varchar(20),
    SIGLAESTADO varchar(2),
    EMAIL varchar(100),
    CODIGOREVENDAREDIREC integer,
    constraint PKPERREVENDA primary key (CODIGOREVENDA)
);

create table PESQUISA (
    CODIGOPESQUISA integer not null,
    NOME varchar(100),
    constraint PKPESQUISA primary key (CODIGOPESQUISA)
);

create table PESQUISADOCUMENTOVALOR (
    CODIGOPESQUISA integer not null,
    SEQVALOR integer not null,
    DESCRICAO varchar(100),
    constraint PKPESQUISADOCUMENTOVALOR primary key (CODIGOPESQUISA, SEQVALOR)
);

create table PESQUISAKOFA (
    CODIGOPESQUISA integer not null,
    PESQUISAATIVA SIMNAO,
    constraint PKPESQUISAKOFA primary key (CODIGOPESQUISA)
);

create table TABELADADOSENSIVEL (
    NOMETABELA varchar(40) not null,
    CAMPOCPF varchar(40),
    constraint PKTABELADADOSENSIVEL primary key (NOMETABELA)
);

create table TERCEIROSLGPD (
    INSCRFEDERAL varchar(18) not null,
    TIPOINSCR smallint default 1 not null,
    RAZAOSOCIAL varchar(300) not null,
    TIPO varchar(1) default '0' not null,  -- 0 = typed
    ATIVO SIMNAO default '1' not null,
    constraint PKTERCEIROSLGPD primary key (INSCRFEDERAL)
);

create table USRCONFIGURACAOTABELA (
    TABELA varchar(31) not null,
    XMLRELAC blob sub_type text,
    CONFERIDA SIMNAO,
    constraint PKUSRCONFIGURACAOTABELA primary key (TABELA)
);

-- While codes are moved: the new value of a key column ("TABLE.COLUMN") for each old key.
create global temporary table TROCACHAVE (
    COLUNATROCA varchar(63) not null,
    CHAVEANTIGA varchar(250) not null,
    VALORNOVO varchar(250),
    constraint PKTROCACHAVE primary key (COLUNATROCA, CHAVEANTIGA)
) on commit delete rows;

create table USUARIO (
    CODIGOUSUARIO integer not null,  -- 0 = ADMINISTRADOR
    NOMEUSUARIOCOMPL varchar(50) not null,
    NOMEUSUARIO varchar(20) not null,  -- upper case
    SENHAUSUARIO varchar(150) not null,
    TEMPOTOLERANCIA bigint,
    HORADIARIA bigint,
    CUSTOHORA numeric(18,2) default 0 not null,
    NIVELUSUARIO smallint default 1 not null,
    FORMAAVISOAGENDA varchar(1) default '1' not null,
    DATABAIXAUSUARIO date,  -- null = active
    EMAILUSUARIO varchar(450),
    FILTROEMPRESA blob sub_type text,
    PELVOCONSULTARDOCSRECEBIDOS SIMNAO default '0' not null,
    PELVOINTERVCONSULTAS smallint,
    PELVOAUTH varchar(250),
    PELVODATAHORAULTIMACONSULTA timestamp,
    PERFILTOLVENA varchar(20),
    STATUSSINCVYK smallint default 0,
    DATAALTERACAO date,
    HABILITARCHATONLINE SIMNAO not null,
    FOTOUSUARIO blob,
    ACEITETERMO SIMNAO not null,
    CODIGOCLIENTE integer,
    ENDERECOVNC varchar(450),
    STATUSUSUARIO varchar(10),
    constraint PKUSUARIO primary key (CODIGOUSUARIO)
);

create table USUARIOGRUPOUSU (
    CODIGOGRUPOUSUARIO integer not null,
    CODIGOUSUARIO integer not null,
    constraint PKUSUARIOGRUPOUSU primary key (CODIGOGRUPOUSUARIO, CODIGOUSUARIO)
);

create table USUARIOHISTORICO (
    CODIGOUSUARIO integer not null,
    DATAHISTORICO date not null,
    TEMPOTOLERANCIA bigint,
    CUSTOHORA numeric(18,2) not null,
    HORADIARIA bigint,
    constraint PKUSUARIOHISTORICO primary key (CODIGOUSUARIO, DATAHISTORICO)
);

-- Row B holds the version of this schema: the four parts of its number, one byte each (1.11.0.0 = 17498112).
create table VERSAO (
    CHAVE varchar(1) not null,
    DADO bigint not null,
    constraint PKVERSAO primary key (CHAVE)
);

-- By what the key of the enciphered columns is recognised (never the key itself), and the station and file that first had it.
create table CHAVESEGREDOS (
    UNICA smallint not null check (UNICA = 1),
    IMPRESSAO varchar(64) not null,
    ORIGEM varchar(1000) not null,
    constraint PKCHAVESEGREDOS primary key (UNICA)
);
