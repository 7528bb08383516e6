-- Charts of accounts, entries, balances and bank reconciliation.

create table ATIVDIFERENC (
    CODIGOEMPRESA integer not null,
    CODIGOATIVDIF bigint not null,
    DESCRATIVDIF varchar(50),
    DATAINICIAL date,
    DATAFINAL date,
    constraint PKATIVDIFERENC primary key (CODIGOEMPRESA, CODIGOATIVDIF)
);

create table ATIVDIFERENCPLESPECRATEIO (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    CODIGOATIVDIF bigint not null,
    PERCENTUAL numeric(18,2),
    constraint PKATIVDIFERENCPLESPECRATEIO primary key (CODIGOEMPRESA, CONTACTB, CODIGOATIVDIF)
);

create table BANCOCONTA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,
    CODIGOCONTABANCARIA bigint not null,
    constraint PKBANCOCONTA primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA)
);

create table BANCOCONTASALDO (
    CODIGOCONTABANCARIA bigint not null,
    DATASALDO date,
    VALOR numeric(18,2),
    constraint PKBANCOCONTASALDO primary key (CODIGOCONTABANCARIA)
);

create table CALCPLANOESPEC (
    CODIGOEMPRESA integer,
    CONTACTB bigint,
    CONTACTBCALC bigint,
    OPERACAO smallint  -- 1 adds, else subtracts
);

create table CENTROCUSTO (
    CODIGOEMPRESA integer not null,
    CODIGOCENTROCUSTO bigint not null,
    TIPOCENTROCUSTO smallint,  -- 1 synthetic, 2 analytic
    CLASSIFCENTROCUSTO varchar(60),  -- levels separated by points
    DESCRCENTROCUSTO varchar(50),
    APELIDOCENTROCUSTO varchar(50),
    constraint PKCENTROCUSTO primary key (CODIGOEMPRESA, CODIGOCENTROCUSTO)
);

create table CFGCENTROCUSTO (
    CODIGOEMPRESA integer not null,
    NATURGRUPO1 smallint,
    NATURGRUPO2 smallint,
    NATURGRUPO3 smallint,
    NATURGRUPO4 smallint,
    NATURGRUPO5 smallint,
    NATURGRUPO6 smallint,
    NATURGRUPO7 smallint,
    NATURGRUPO8 smallint,
    NATURGRUPO9 smallint,
    constraint PKCFGCENTROCUSTO primary key (CODIGOEMPRESA)
);

create table CFGCONCILIACAOBANCARIA (
    CODIGOEMPRESA integer not null,
    GERARLCTOAUTO SIMNAO not null,
    CONCBANCAUTO SIMNAO not null,
    DATA SIMNAO default '1' not null,
    VALOR SIMNAO default '1' not null,
    PERCENTUAL numeric(18,2),
    VALORMARGEM numeric(18,2),
    NUMERODOCUMENTO SIMNAO default '1' not null,
    DESCRICAOBANCARIA smallint default 0 not null,
    VALIDARSALDO SIMNAO not null,
    constraint PKCFGCONCILIACAOBANCARIA primary key (CODIGOEMPRESA)
);

create table CFGEMPRESACTB (
    CODIGOEMPRESA integer not null,
    CODIGOPADRAO integer,
    DATAINICIALEXERC date,
    DATAFINALEXERC date,
    INFORMAORIGEMLCTOCTB SIMNAO default '1',
    NUMERODCTO SIMNAO default '1',
    UTILDIFERENCALCTOCTB SIMNAO,
    UTILLOTE SIMNAO default '1',
    UTILLISTAULTIMOSLCTOCTB SIMNAO,
    EXIBEDESCTITDEBCRED varchar(1) default '0',
    UTILCENTROCUSTO SIMNAO,
    INICIOUTILCENTROCUSTO date,
    CONTROLAFECHAM smallint default 0,
    CONSOLIDACONTACAIXA SIMNAO,
    CODIGOCONT integer,
    DATAINICIALLCTOUSU date,
    DATAFINALLCTOUSU date,
    constraint PKCFGEMPRESACTB primary key (CODIGOEMPRESA)
);

create table CFGPLANOESPEC (
    CODIGOEMPRESA integer not null,
    NATURGRUPO1 smallint,  -- 1 debit, -1 credit
    NATURGRUPO2 smallint,  -- 1 debit, -1 credit
    NATURGRUPO3 smallint,  -- 1 debit, -1 credit
    NATURGRUPO4 smallint,  -- 1 debit, -1 credit
    NATURGRUPO5 smallint,  -- 1 debit, -1 credit
    NATURGRUPO6 smallint,  -- 1 debit, -1 credit
    NATURGRUPO7 smallint,  -- 1 debit, -1 credit
    NATURGRUPO8 smallint,  -- 1 debit, -1 credit
    NATURGRUPO9 smallint,  -- 1 debit, -1 credit
    TIPOGRUPO1 smallint,
    TIPOGRUPO2 smallint,
    TIPOGRUPO3 smallint,
    TIPOGRUPO4 smallint,
    TIPOGRUPO5 smallint,
    TIPOGRUPO6 smallint,
    TIPOGRUPO7 smallint,
    TIPOGRUPO8 smallint,
    TIPOGRUPO9 smallint,
    MASCGRUPO1 varchar(30),
    MASCGRUPO2 varchar(30),
    MASCGRUPO3 varchar(30),
    MASCGRUPO4 varchar(30),
    MASCGRUPO5 varchar(30),
    MASCGRUPO6 varchar(30),
    MASCGRUPO7 varchar(30),
    MASCGRUPO8 varchar(30),
    MASCGRUPO9 varchar(30),
    CODIGODRE integer,  -- 0 = none
    CODIGODOAR integer,  -- 0 = none
    CODIGODVA integer,  -- 0 = none
    CODIGODFCD integer,  -- 0 = none
    CODIGODFCI integer,  -- 0 = none
    CODIGODLPA integer,  -- 0 = none
    CODIGODRA integer,  -- 0 = none
    CLASSIFCLIENTE varchar(30),
    CLASSIFFORNEC varchar(30),
    CODIGOGRUPESSOA integer,
    constraint PKCFGPLANOESPEC primary key (CODIGOEMPRESA)
);

create table CFGPLANOESPECPESSOA (
    CODIGOEMPRESA integer,
    TIPOPESSOA smallint,
    FORMAPESSOA smallint,
    CLASSIFCONTA varchar(30)
);

create table CFGPLANOPADRAO (
    CODIGOPADRAO integer not null,
    CODIGODRE integer,  -- 0 = none
    CODIGODOAR integer,
    CODIGODVA integer,
    CODIGODFCD integer,
    CODIGODFCI integer,
    CODIGODLPA integer,
    CODIGODRA integer,
    CONTAINICIAL bigint,
    CONTAFINAL bigint,
    CODIGOGRUPESSOA integer,
    constraint PKCFGPLANOPADRAO primary key (CODIGOPADRAO)
);

create table CONCBANCDEF (
    CODIGOHISTCTB integer not null,
    CAMPOEXTRATO varchar(6),
    constraint PKCONCBANCDEF primary key (CODIGOHISTCTB)
);

create table CONCBANCLCTO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,  -- account of the bank in the chart
    DATALCTOBANC date not null,
    SEQLCTOBANC integer not null,
    CONCILLCTOCTB SIMNAO not null,
    CHAVELCTOCTB bigint,  -- null while open
    NUMERODCTO varchar(30),
    IDENTIFLCTOBANC varchar(30),
    NATURLCTO smallint,  -- 1 money in, -1 money out
    VALORLCTO numeric(18,2),
    DESCRBANCO varchar(70),
    ORIGEMDADO smallint,
    CODIGOCATLAN integer,
    constraint PKCONCBANCLCTO primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC)
);

create table CONCBANCLCTOBANC (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CHAVELCTOCTB bigint not null,
    CONTACTB bigint not null,
    DATALCTOBANC date not null,
    SEQLCTOBANC integer not null,
    constraint PKCONCBANCLCTOBANC primary key (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC)
);

create table CONFIGURACAOVAN (
    SEQ   smallint default 1 not null,
    TOKEN varchar(560),
    constraint PKCONFIGURACAOVAN primary key (SEQ)
);

create table CONTABANCARIA (
    CODIGOCONTABANCARIA bigint not null,
    CODIGOBANCO integer,
    NUMEROAGENCIA integer,
    NUMEROCONTA bigint,
    DIGITOCONTA varchar(1),
    constraint PKCONTABANCARIA primary key (CODIGOCONTABANCARIA)
);

create table CONTABANCARIAEMPRESA (
    CODIGOEMPRESA integer not null,
    CODIGOCONTABANCARIA bigint not null,
    SEQ integer,
    constraint PKCONTABANCARIAEMPRESA primary key (CODIGOEMPRESA, CODIGOCONTABANCARIA)
);

-- Rows are inserted by position: no column may be added or moved.
create table CONTROLELIVRO (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    TIPOLIVRO smallint,
    FRENTEVERSO smallint,
    TIPOIMPNUMERACAO smallint,  -- 0 = every page
    INCLIVROMES varchar(27)
);

create table CONTROLELIVROPERIODO (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    TIPOLIVRO smallint,
    ANEXO integer,  -- 0 = the book itself
    DATAPERIODO date,
    NUMLIVROINICIAL integer,
    NUMPAGINAINICIAL integer,
    NUMLIVROFINAL integer,
    NUMPAGINAFINAL integer,
    CODIGOUSUARIO integer,
    DATAHORAIMPRESSAO timestamp
);

create table DEFPLANOESPEC (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    TIPOCONTA integer,
    CODIGOHISTCTBDEB integer,
    CODIGOHISTCTBCRED integer,
    constraint PKDEFPLANOESPEC primary key (CODIGOEMPRESA, CONTACTB)
);

create table DRE (
    CODIGODRE integer not null,
    CONTADRE bigint not null,
    CLASSIFCONTADRE varchar(30),  -- levels separated by points
    TIPOCLASSIFDRE varchar(10),
    DESCRCONTADRE varchar(100),
    TIPOCONTADRE smallint,  -- 4 = net result
    constraint PKDRE primary key (CODIGODRE, CONTADRE)
);

create table DREDETALHE (
    CODIGODRE integer,
    CONTADRE bigint,
    CONTADRECALC bigint
);

-- Companies whose entries are older than SALDOCTBMENSALHIST, with their number.
create table EMPRESASALDOCTBHIST (
    CODIGOEMPRESA integer not null,
    QTDLCTOCTB integer not null,
    constraint PKEMPRESASALDOCTBHIST primary key (CODIGOEMPRESA)
);

create table EXPLORACAOMEDIANTECONTRATO (
    CODIGOIMOVEL integer not null,
    TIPOCONTRAPARTE smallint not null,
    SEQ integer not null,
    NOME varchar(100),  -- of the other party
    INSCRFEDERAL varchar(18),
    constraint PKEXPLORACAOMEDIANTECONTRATO primary key (CODIGOIMOVEL, TIPOCONTRAPARTE, SEQ)
);

create table EXTRATOBANCARIOARQUIVO (
    CODIGOEMPRESA integer,  -- 0 = unknown
    CODIGOESTAB integer,  -- 0 = unknown
    CODIGOBANCO integer,
    CODIGOAGENCIA integer,
    NUMEROCONTA bigint,
    DATAGERACAOARQ date,
    IMPORTADO SIMNAO,
    NOMEARQUIVO varchar(255),
    DATA blob sub_type text  -- text of the file
);

create table GRUPOHISTCTB (
    CODIGOGRUPOHISTCTB integer not null,
    DESCRGRUPOHISTCTB varchar(50) not null,
    constraint PKGRUPOHISTCTB primary key (CODIGOGRUPOHISTCTB)
);

create table HISTORICOCTB (
    CODIGOHISTCTB integer not null,
    DESCRHISTCTB varchar(100) not null,  -- may hold [placeholders]
    CODIGOGRUPOHISTCTB integer,
    constraint PKHISTORICOCTB primary key (CODIGOHISTCTB)
);

create table IMPLSALDOCTB (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOMOEDA integer not null,  -- 0 = reais
    CONTACTB bigint not null,
    DATASALDO date,
    NATUREZASALDO smallint,  -- 1 debit, -1 credit; others are not summed
    VALORSALDO numeric(18,2),
    TIPOLANCAMENTO varchar(2),  -- LN, LS or LF
    constraint PKIMPLSALDOCTB primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOMOEDA, CONTACTB)
);

create table LCTOATIVDIFERENC (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    CONTACTB bigint not null,
    NATURLCTOCTB smallint not null,  -- 1 debit, -1 credit
    CODIGOATIVDIF bigint not null,
    DATALCTOCTB date not null,
    VALORLCTOATIV numeric(18,2) not null,
    ORIGEMDADO smallint not null,
    constraint PKLCTOATIVDIFERENC primary key (CODIGOEMPRESA, CHAVELCTOCTB, CONTACTB, NATURLCTOCTB, CODIGOATIVDIF)
);

create table LCTOATIVDIFERENCEXCL (
    IDLCTOATIVEXCL integer not null,
    IDLCTOCTBEXCL integer,
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    CONTACTB bigint not null,
    CODIGOATIVDIF bigint not null,
    NATURLCTOCTB smallint not null,  -- 1 debit, -1 credit
    DATALCTOCTB date not null,
    VALORLCTOATIV numeric(18,2) not null,
    ORIGEMDADO smallint not null,
    constraint PKLCTOATIVDIFERENCEXCL primary key (IDLCTOATIVEXCL)
);

create table LCTOCTB (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    CHAVEORIGEM varchar(30),  -- two letters and the key of the origin; null when the entry has no origin
    VALORLCTOCTB numeric(18,2) not null,
    CONTACTBDEB bigint,
    CONTACTBCRED bigint,
    CODIGOLCTOPROG integer,
    CODIGOESTAB integer not null,
    CODIGOLOTECTB integer,
    DATALCTOCTB date not null,
    TIPOLANCAMENTO varchar(2) default 'LN' not null,  -- LN, LS or LF
    NUMERODCTO varchar(20),
    CODIGOORIGLCTOCTB varchar(2),  -- ZZ closes the result, AA reopens a year
    CODIGOHISTCTB integer,
    COMPLHIST varchar(300),
    LCTOCONCILDEB varchar(1) default '0',  -- 2 = reconciled
    LCTOCONCILCRED varchar(1) default '0',  -- 2 = reconciled
    CODIGOUSUARIO integer,
    DATAHORALCTOCTB timestamp not null,
    TRANSCTB bigint,
    ORIGEMDADO smallint,
    CODIGOESTABORI integer,  -- null on its own establishment
    COTACAOMOEDA numeric(18,8),
    VALORLCTOMOEDA numeric(18,2),
    constraint PKLCTOCTB primary key (CODIGOEMPRESA, CHAVELCTOCTB)
);

create table LCTOCTBEXCLUIDO (
    IDLCTOCTBEXCL integer not null,
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    CODIGOLCTOPROG integer,
    CODIGOESTAB integer not null,
    CODIGOLOTECTB integer,
    DATALCTOCTB date not null,
    TIPOLANCAMENTO varchar(2) default 'LN' not null,  -- LN, LS or LF
    NUMERODCTO varchar(20),
    CODIGOORIGLCTOCTB varchar(2),
    CONTACTBDEB bigint,
    CONTACTBCRED bigint,
    CODIGOHISTCTB integer,
    COMPLHIST varchar(300),
    COTACAOMOEDA numeric(18,8),
    VALORLCTOMOEDA numeric(18,2),
    VALORLCTOCTB numeric(18,2) not null,
    LCTOCONCILDEB varchar(1) default '0',
    LCTOCONCILCRED varchar(1) default '0',
    CODIGOUSUARIO integer,
    DATAHORALCTOCTB timestamp not null,
    CHAVEORIGEM varchar(30),
    ORIGEMDADO smallint,
    TRANSCTB bigint,
    CODIGOESTABORI integer,
    constraint PKLCTOCTBEXCLUIDO primary key (IDLCTOCTBEXCL)
);

create table LCTOCTBEXTEMP (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    DATAEXTEMP date not null,
    constraint PKLCTOCTBEXTEMP primary key (CODIGOEMPRESA, CHAVELCTOCTB)
);

create table LCTOCTBPARTICIPANTE (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    CODIGOPARTDEB integer,
    CODIGOPARTCRED integer,
    constraint PKLCTOCTBPARTICIPANTE primary key (CODIGOEMPRESA, CHAVELCTOCTB)
);

create table LCTOCTBQ100 (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    CODIGOIMOVEL integer not null,
    ORIGEMRECURSO varchar(3) not null,
    CODIGOCONTABANCARIA bigint,  -- only for origin 111
    TIPODOCUMENTO smallint not null,
    TIPOLANCAMENTO smallint not null,
    CODIGOPESSOA bigint not null,
    constraint PKLCTOCTBQ100 primary key (CODIGOEMPRESA, CHAVELCTOCTB)
);

create table LCTOCTBRELACLCDPR (
    CODIGOEMPRESA integer,
    CHAVELCTOCTB bigint,
    CODIGOEMPRESADET integer,
    CHAVELCTOCTBDET bigint
);

create table LCTOGER (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    NATURLCTOCTB smallint not null,  -- 1 debit, -1 credit
    CODIGOCENTROCUSTO bigint not null,
    CONTACTB bigint not null,
    DATALCTOCTB date not null,
    VALORLCTOGER numeric(18,2) not null,
    VALORLCTOGERMOEDA numeric(18,2),
    ORIGEMDADO smallint,
    constraint PKLCTOGER primary key (CODIGOEMPRESA, CHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO)
);

create table LCTOGEREXCLUIDO (
    IDLCTOGEREXCL integer not null,
    IDLCTOCTBEXCL integer,
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTB bigint not null,
    NATURLCTOCTB smallint not null,  -- 1 debit, -1 credit
    CODIGOCENTROCUSTO bigint not null,
    CONTACTB bigint not null,
    DATALCTOCTB date not null,
    VALORLCTOGER numeric(18,2) not null,
    VALORLCTOGERMOEDA numeric(18,2),
    ORIGEMDADO smallint,
    constraint PKLCTOGEREXCLUIDO primary key (IDLCTOGEREXCL)
);

create table LCTOTMPCTB (
    CODIGOEMPRESA integer not null,
    CHAVEORIGEM varchar(30) not null,
    SEQ integer not null,
    CONTACTBDEB bigint,
    CONTACTBCRED bigint,
    CODIGOHISTCTB integer,
    COMPLHIST varchar(300),
    VALORLCTOCTB numeric(18,2),
    ORIGEMDADO smallint,
    ORIGEMREG varchar(12),  -- O, A or T and a number
    TRANSCTB bigint,
    CODIGOESTAB integer,
    constraint PKLCTOTMPCTB primary key (CODIGOEMPRESA, CHAVEORIGEM, SEQ)
);

create table LCTOTMPGER (
    CODIGOEMPRESA integer not null,
    CHAVEORIGEM varchar(30) not null,
    SEQ integer not null,
    CODIGOCENTROCUSTO bigint,
    NATURLCTOCTB smallint,  -- 1 debit, -1 credit
    VALORLCTOGER numeric(18,2),
    ORIGEMDADO smallint
);

create table LOTECTB (
    CODIGOEMPRESA integer not null,
    CODIGOLOTECTB integer not null,
    DESCRLOTECTB varchar(50),
    DATAINICIALLOTECTB date,
    DATAFINALLOTECTB date,
    SITUACAOLOTECTB SIMNAO,
    CODIGOORIGLCTOCTB varchar(2),
    constraint PKLOTECTB primary key (CODIGOEMPRESA, CODIGOLOTECTB)
);

create table NOTAEXPLICA (
    CODIGOEMPRESA integer not null,
    CODIGONOTAEXPLICA integer not null,
    DESCRNOTAEXPLICA varchar(255),
    SITUACNOTAEXPLICA integer,
    DETALHNOTAEXPLICA blob sub_type text,
    constraint PKNOTAEXPLICA primary key (CODIGOEMPRESA, CODIGONOTAEXPLICA)
);

create table OPCAOFCONT (
    CODIGOEMPRESA integer not null,
    DATAOPCAO date not null,
    DATAINICIAL date,
    DATAFINAL date,
    DATAHORAGER timestamp,
    SALDOINICIALT1 double precision,
    SALDOINICIALT2 double precision,
    SALDOINICIALT3 double precision,
    SALDOINICIALT4 double precision,
    CONTADORRESPFCONT integer,
    SOCIORESPFCONT integer,
    PERIODOFCONT integer,
    TIPOSALDOT1 integer,
    TIPOSALDOT2 integer,
    TIPOSALDOT3 integer,
    TIPOSALDOT4 integer,
    PLANOREFER integer,
    CODIGOPLANOREFER integer,
    CODIGOUSUARIO integer,
    UTILIZACENTCUSTO smallint default 0,
    INDSITESPECIAL integer,
    INDINICIOPERIODO integer,
    FORMATRIBUTACAO integer,
    LUCROARBITTRIM1 integer,
    LUCROARBITTRIM2 integer,
    LUCROARBITTRIM3 integer,
    LUCROARBITTRIM4 integer,
    FORMATRIBUTTRIM1 integer,
    FORMATRIBUTTRIM2 integer,
    FORMATRIBUTTRIM3 integer,
    FORMATRIBUTTRIM4 integer,
    constraint PKOPCAOFCONT primary key (CODIGOEMPRESA, DATAOPCAO)
);

create table OPCAOIFRS (
    CODIGOEMPRESA integer not null,
    DATAOPCAO date not null,
    QTDMESSICLOOPER smallint,
    CTRLAATIVIDADE SIMNAO,
    DATAINIATIVIDADE date,
    CTRLAATIVBIOLOGICO SIMNAO,
    constraint PKOPCAOIFRS primary key (CODIGOEMPRESA, DATAOPCAO)
);

create table OPCAOIFRSMODELO (
    CODIGOEMPRESA integer not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    MODELOADOCAO smallint,  -- 0 none, 1 normal, 2 PME, 3 ITG1000
    constraint PKOPCAOIFRSMODELO primary key (CODIGOEMPRESA, DATAINICIAL)
);

create table OPCAOMOEDAFUNCIONAL (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATAINICIAL date not null,
    DATAFINAL date,  -- null = open
    CODIGOMOEDA integer not null,
    constraint PKOPCAOMOEDAFUNCIONAL primary key (CODIGOEMPRESA, CODIGOESTAB, DATAINICIAL)
);

create table OPCAOSPEDCTB (
    CODIGOEMPRESA integer not null,
    DATAOPCAO date not null,
    TIPOESCRITURACAO smallint,  -- 1 centralised, 2 decentralised
    constraint PKOPCAOSPEDCTB primary key (CODIGOEMPRESA, DATAOPCAO)
);

create table OPCAOSPEDCTBDET (
    CODIGOEMPRESA integer not null,
    DATAOPCAO date not null,
    CODIGOESTAB integer not null,
    FORMAESCRITURACAO varchar(1),
    DATAINIGER date,
    DATAFIMGER date,
    UTILIZACADPARTICIP smallint default 0,
    UTILIZAREGDUPLIC smallint default 0,
    UTILIZACENTCUSTO smallint default 0,
    UTILIZARELPLANOREF smallint default 0,
    ENTMANUPLANOREF smallint,
    CODIGOPLANOREFER integer,
    CONTADORRESPSPED integer,
    SOCIORESPSPED integer,
    LISTARELATORIOGER varchar(1000),
    NUMORDESCRITDIAGER integer,
    NATURESCRITDIAGER varchar(80),
    NUMORDESCRITDIARES integer,
    NATURESCRITDIARES varchar(80),
    NUMORDESCRITDIAAUX integer,
    NATURESCRITDIAAUX varchar(80),
    NUMORDESCRITBALDIA integer,
    NATURESCRITBALDIA varchar(80),
    NUMORDESCRITSCP integer,
    NATURESCRITSCP varchar(80),
    BLOQUEARLCTO smallint default 0,
    DATAHORAGER timestamp,
    CODIGOUSUARIO integer,
    PERIODODEMONSTR smallint,
    HOUVEMUDANCAPLANOCONTA smallint,
    FORMAGERACAODRE smallint,
    FORMAGERACAOPLANOCONTA smallint,
    constraint PKOPCAOSPEDCTBDET primary key (CODIGOEMPRESA, DATAOPCAO, CODIGOESTAB)
);

create table ORIGEMLCTOCTB (
    CODIGOORIGLCTOCTB varchar(2) not null,
    DESCRORIGLCTOCTB varchar(50) not null,
    constraint PKORIGEMLCTOCTB primary key (CODIGOORIGLCTOCTB)
);

create table PLANOESPEC (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    CLASSIFCONTA varchar(30) not null,  -- levels separated by points
    TIPOCONTA smallint,  -- 1 synthetic, 2 analytic
    DESCRCONTA varchar(100),
    APELIDOCONTA varchar(30),
    TIPOCONTACALC smallint default 1,  -- 2 = calculated
    EMITIRBALANCO smallint,
    NATURSALDO smallint,
    CTRLSALDO smallint,
    TIPOCOTACAO smallint default 1 not null,  -- 1 none, 2 buying, 3 selling
    TIPOCONTROLECONTABIL varchar(2) default 'LN',  -- LN, LS or LF
    COTACAO smallint default 1 not null,
    CONTAIMOB SIMNAO,
    NATURIMOB smallint,
    TIPOENCARGO smallint,
    TAXAENCARGO numeric(18,4),
    LIMITEENCARGO numeric(18,4),
    DATAHORACADAST timestamp,
    CODIGOUSUARIO integer,
    AJUSTEVALORPRESENTE SIMNAO,
    AJUSTEPATRIMONIAL SIMNAO,
    IMPAIRMENT SIMNAO,
    constraint PKPLANOESPEC primary key (CODIGOEMPRESA, CONTACTB)
);

create table PLANOESPECIDIOMA (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    CODIGOIDIOMA integer not null,
    DESCRCONTA varchar(100),
    constraint PKPLANOESPECIDIOMA primary key (CODIGOEMPRESA, CONTACTB, CODIGOIDIOMA)
);

create table PLANOESPECPARTICIPANTE (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    CODIGOPART integer not null,
    constraint PKPLANOESPECPARTICIPANTE primary key (CODIGOEMPRESA, CONTACTB, CODIGOPART)
);

create table PLANOGRUPOEMPRESACFG (
    CODIGOPLANOGRUPOEMP integer not null,
    NATUREZAGRUPO3 smallint,
    NATUREZAGRUPO4 smallint,
    NATUREZAGRUPO5 smallint,
    NATUREZAGRUPO6 smallint,
    NATUREZAGRUPO7 smallint,
    NATUREZAGRUPO8 smallint,
    NATUREZAGRUPO9 smallint,
    constraint PKPLANOGRUPOEMPRESACFG primary key (CODIGOPLANOGRUPOEMP)
);

create table PLANOPADRAO (
    CODIGOPADRAO integer not null,
    CONTACTB bigint not null,
    COTACAO smallint default 1 not null,
    TIPOCOTACAO smallint default 1 not null,
    DESCRCONTA varchar(100),
    TIPOCONTA smallint,
    constraint PKPLANOPADRAO primary key (CODIGOPADRAO, CONTACTB)
);

create table PLESPECCENCUS (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    constraint PKPLESPECCENCUS primary key (CODIGOEMPRESA, CONTACTB)
);

create table PLESPECCENCUSRELAC (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    CODIGOCENTROCUSTO bigint not null,
    constraint PKPLESPECCENCUSRELAC primary key (CODIGOEMPRESA, CONTACTB, CODIGOCENTROCUSTO)
);

create table PLESPGRHISTCTB (
    CODIGOEMPRESA integer,
    CONTACTB bigint,
    CODIGOGRUPOHISTCTB integer
);

create table PLPADGRHISTCTB (
    CODIGOPADRAO integer,
    CONTACTB bigint,
    CODIGOGRUPOHISTCTB integer
);

create table RATCENTROCUSTO (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,
    CODIGOCENTROCUSTO bigint not null,
    PERCRATEIO numeric(18,4),  -- percent
    constraint PKRATCENTROCUSTO primary key (CODIGOEMPRESA, CONTACTB, CODIGOCENTROCUSTO)
);

create table RELACAOEXTRATOLCTO (
    CODIGOEMPRESA integer not null,
    CONTACTB bigint not null,  -- account of the bank in the chart
    CODIGOHISTCTB integer,
    DESCRICAOBANCARIA varchar(70),
    AVALIARDESCR smallint,  -- 1 equal, 2 contained
    CONTACTBCPART bigint,
    CATEGORIALCTOCTB smallint
);

create table RELACLCTOCTBIFRS (
    CODIGOEMPRESA integer not null,
    CHAVELCTOCTBFIS bigint not null,
    CHAVELCTOCTBSOC bigint not null,
    constraint PKRELACLCTOCTBIFRS primary key (CODIGOEMPRESA, CHAVELCTOCTBFIS)
);

-- Movement of each account and day, kept by the triggers of the entries.
create table SALDOCTB (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,
    DATASALDO date not null,
    TIPOLANCAMENTO varchar(2) not null,  -- LN, LS or LF
    VALORDEB numeric(18,2) default 0 not null,
    VALORCRED numeric(18,2) default 0 not null,
    constraint PKSALDOCTB primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO)
);

-- Balances of the earlier model, read once when a database is brought to the present one.
create table SALDOCTBFIS (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CONTACTB bigint,
    DATASALDO date,
    VALORDEB numeric(18,2),
    VALORCRED numeric(18,2)
);

-- Balances of the earlier model, read once when a database is brought to the present one.
create table SALDOCTBFISMENSAL (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CONTACTB bigint,
    DATASALDO date,
    VALORDEB numeric(18,2),
    VALORCRED numeric(18,2)
);

-- Movement of each account and month (its first day), kept by the triggers of the entries.
create table SALDOCTBMENSAL (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,
    DATASALDO date not null,  -- first day of the month
    TIPOLANCAMENTO varchar(2) not null,  -- LN, LS or LF
    VALORDEB numeric(18,2) default 0 not null,
    VALORCRED numeric(18,2) default 0 not null,
    constraint PKSALDOCTBMENSAL primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO)
);

-- Movement of each account, month and history, kept by the triggers of the entries.
create table SALDOCTBMENSALHIST (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,
    DATASALDO date not null,  -- first day of the month
    TIPOLANCAMENTO varchar(2) not null,  -- LN, LS or LF
    CODIGOHISTCTB integer not null,
    VALORDEB numeric(18,2) not null,
    VALORCRED numeric(18,2) not null,
    constraint PKSALDOCTBMENSALHIST primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, CODIGOHISTCTB)
);

-- Movement of each account and day in the functional currency of the establishment, kept by the triggers of the
-- entries.
create table SALDOCTBMOEDA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,
    DATASALDO date not null,
    TIPOLANCAMENTO varchar(2) not null,  -- LN, LS or LF
    CODIGOMOEDA integer not null,
    VALORDEB numeric(18,2) not null,
    VALORCRED numeric(18,2) not null,
    constraint PKSALDOCTBMOEDA primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, CODIGOMOEDA)
);

-- Movement of each account and month in the functional currency of the establishment, kept by the triggers of the
-- entries.
create table SALDOCTBMOEDAMENSAL (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,
    DATASALDO date not null,  -- first day of the month
    TIPOLANCAMENTO varchar(2) not null,  -- LN, LS or LF
    CODIGOMOEDA integer not null,
    VALORDEB numeric(18,2) not null,
    VALORCRED numeric(18,2) not null,
    constraint PKSALDOCTBMOEDAMENSAL primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, CODIGOMOEDA)
);

-- Filled once, when a database is brought to the present model.
create table SALDOCTBSOCIETARIO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,
    DATASALDO date not null,
    VALORDEB numeric(18,2) not null,
    VALORCRED numeric(18,2) not null,
    constraint PKSALDOCTBSOCIETARIO primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO)
);

-- Filled once, when a database is brought to the present model.
create table SALDOCTBSOCIETARIOMENSAL (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CONTACTB bigint not null,
    DATASALDO date not null,  -- first day of the month
    VALORDEB numeric(18,2) not null,
    VALORCRED numeric(18,2) not null,
    constraint PKSALDOCTBSOCIETARIOMENSAL primary key (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO)
);

create table STATUSEXERCSOCIALCTB (
    CODIGOEMPRESA integer not null,
    DATAINICIAL date not null,
    DATAFINAL date,  -- null while open
    SITUACAO smallint,  -- 1 open, 2 closing, 3 closed, 4 reopened
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    constraint PKSTATUSEXERCSOCIALCTB primary key (CODIGOEMPRESA, DATAINICIAL)
);

create table TABELACONTABIL (
    CODIGOTABCTB integer not null,
    constraint PKTABELACONTABIL primary key (CODIGOTABCTB)
);

create table TABLCTOCTBPROGESPEC (
    CODIGOEMPRESA integer not null,
    CODIGOLCTOPROG integer not null,
    DESCRLCTOPROG varchar(50) not null,
    constraint PKTABLCTOCTBPROGESPEC primary key (CODIGOEMPRESA, CODIGOLCTOPROG)
);

create table TABLCTOCTBPROGESPECDET (
    CODIGOEMPRESA integer not null,
    CODIGOLCTOPROG integer not null,
    SEQUENCIA integer not null,
    TIPOCODIGOESTAB integer,  -- 1 given, 2 of the user, 3 its own
    CODIGOESTAB integer,
    CONTACTBDEB bigint,  -- null = asked, 0 = as the entry has it
    CONTACTBCRED bigint,  -- null = asked, 0 = as the entry has it
    CODIGOHISTCTB integer,
    COMPLHIST varchar(300),
    VALORLCTOCTB numeric(18,2),
    constraint PKTABLCTOCTBPROGESPECDET primary key (CODIGOEMPRESA, CODIGOLCTOPROG, SEQUENCIA)
);

create table ZERAMENTOCTBMOEDA (
    CODIGOEMPRESA integer not null,
    CHAVEZERAMENTO integer not null,
    CODIGOESTAB integer not null,
    DATAZERAMENTO date not null,
    TIPOLANCAMENTO varchar(2) not null,
    CONTACTBDEB bigint not null,
    CONTACTBCRED bigint not null,
    VALORZERAMENTO numeric(18,2) not null,
    CODIGOHISTCTB integer,
    COMPLHIST varchar(300),
    CODIGOUSUARIO integer,
    TRANSCTBMOEDA bigint,
    constraint PKZERAMENTOCTBMOEDA primary key (CODIGOEMPRESA, CHAVEZERAMENTO)
);

create table ZERAMENTOGERMOEDA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATAZERAGER date not null,
    CODIGOCENTROCUSTO bigint not null,
    CONTACTB bigint not null,
    NATURLCTOGER smallint not null,
    VALORZERAGER numeric(18,2) not null,
    constraint PKZERAMENTOGERMOEDA primary key (CODIGOEMPRESA, CODIGOESTAB, DATAZERAGER, CODIGOCENTROCUSTO, CONTACTB)
);
