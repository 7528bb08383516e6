-- Configuration of fiscal imports; totals and records of the fiscal statements.

create table CFGCAT102 (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DETALHARPRODUTO smallint,
    CODIGOGRUPOPRODUTO integer,
    IMPORTARVALORES integer,
    constraint PKCFGCAT102 primary key (CODIGOEMPRESA, CODIGOESTAB)
);

create table CFGCAT52 (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOPESSOA bigint,
    CODIGOCFOPICMS integer,
    CODIGOCFOPISS integer,
    CODIGOCFOPST integer,
    CODIGOCFOPCOMB integer,
    CODIGOGRUPOPRODUTO integer,
    VALORTRIBSSIMPLES smallint,
    constraint PKCFGCAT52 primary key (CODIGOEMPRESA, CODIGOESTAB)
);

create table CFGEMPRESAINV (
    CODIGOEMPRESA integer not null,
    PERIODOINVENTARIO smallint,  -- 2 quarterly, 3 yearly
    QTDECASADECIMAL smallint,
    constraint PKCFGEMPRESAINV primary key (CODIGOEMPRESA)
);

create table CFGIMPCTEICMS (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPCTE integer not null,
    CST integer not null,
    ICMSVALORENT smallint,
    ICMSVALORSAI smallint,
    constraint PKCFGIMPCTEICMS primary key (CODIGOEMPRESA, SEQCFGIMPCTE, CST)
);

create table CFGIMPCTEOUTROS (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPCTE integer not null,
    DETALHARPRODUTO smallint,
    CODIGOGRUPOPRODUTO integer,
    EXTNATUREZAAVISTA integer,
    EXTNATUREZAAPRAZO integer,
    EXTNATUREZAAOUTRAS integer,
    TABELAIMPORTACAO integer,
    CODIGOIMPOSTOIRRF integer,
    VARIACAOIMPOSTOIRRF integer,
    CODIGOIMPOSTOPIS integer,
    VARIACAOIMPOSTOPIS integer,
    CODIGOIMPOSTOCOFINS integer,
    VARIACAOIMPOSTOCOFINS integer,
    CODIGOIMPOSTOCSLL integer,
    VARIACAOIMPOSTOCSLL integer,
    constraint PKCFGIMPCTEOUTROS primary key (CODIGOEMPRESA, SEQCFGIMPCTE)
);

create table CFGIMPNFEDESPESAS (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPNFE integer not null,
    CST integer,
    RATEARFRETE smallint,
    RATEARSEGURO smallint,
    RATEARDESCONTO smallint,
    RATEAROUTROS smallint,
    constraint PKCFGIMPNFEDESPESAS primary key (CODIGOEMPRESA, SEQCFGIMPNFE)
);

create table CFGIMPNFEDESPESASCST (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPNFE integer not null,
    CST integer not null,
    IMPORTARFRETE smallint,
    IMPORTARSEGURO smallint,
    IMPORTARDESCONTO smallint,
    IMPORTAROUTRASDESP smallint,
    constraint PKCFGIMPNFEDESPESASCST primary key (CODIGOEMPRESA, SEQCFGIMPNFE, CST)
);

create table CFGIMPNFEICMS (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPNFE integer not null,
    CST integer not null,
    TIPOTRIBUTCST varchar(2) not null,
    ICMSVALORENT smallint,
    ICMSVALORSAI smallint,
    ICMSVALORENTST varchar(1),
    ICMSVALORSAIST varchar(1),
    OPERACAOESTADUAL integer,
    OPERACAOINTERESTADUAL integer,
    OPERACAOSTENTRADA integer,
    constraint PKCFGIMPNFEICMS primary key (CODIGOEMPRESA, SEQCFGIMPNFE, CST, TIPOTRIBUTCST)
);

create table CFGIMPNFEIPI (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPNFE integer not null,
    CST integer not null,
    IPIVALORENT smallint,
    IPIVALORSAI smallint,
    constraint PKCFGIMPNFEIPI primary key (CODIGOEMPRESA, SEQCFGIMPNFE, CST)
);

create table CFGIMPNFEOUTROS (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPNFE integer not null,
    DETALHARPRODUTO smallint,
    IMPCFOP_5929_6929 smallint,
    STIMPORTARPAGAMENTOANT smallint,
    NUMERACAODUPL smallint,
    RELACIONAMENTOCEAN smallint,
    UTILIZARELACPISCOFINS SIMNAO,
    CODIGOGRUPOPRODUTO integer,
    EXTNATUREZAAVISTA integer,
    EXTNATUREZAAPRAZO integer,
    EXTNATUREZAAOUTRAS integer,
    EXTNATUREZASEMPAGAMENTO integer,
    EXTNATUREZABOLETOBANCARIO integer,
    EXTNATUREZADUPLICATAMERCANTIL integer,
    EXTNATUREZAVALECOMBUSTIVEL integer,
    EXTNATUREZAVALEPRESENTE integer,
    EXTNATUREZAVALEREFEICAO integer,
    EXTNATUREZAVALEALIMENTACAO integer,
    EXTNATUREZACREDITOLOJA integer,
    EXTNATUREZACARTAODEBITO integer,
    EXTNATUREZACARTAOCREDITO integer,
    EXTNATUREZACHEQUE integer,
    EXTNATUREZADINHEIRO integer,
    OPERACAOAJUSTEVA integer,
    OPERACAOAJUSTEVB integer,
    TABELAIMPORTACAO integer,
    CODIGOAPURACAO integer,
    REFERENCIAPRODUTO integer,
    EXTENSAOFORMAPAG smallint,
    ICMSDESONERADO smallint,
    PESSOADEST bigint,
    constraint PKCFGIMPNFEOUTROS primary key (CODIGOEMPRESA, SEQCFGIMPNFE)
);

create table CFGIMPSEFIIICMS (
    CODIGOEMPRESA integer not null,
    SEQCFG integer not null,
    CST integer not null,
    ICMSVALORENT smallint,
    ICMSVALORSAI smallint,
    ICMSVALORENTST varchar(1),
    OPEFISESTADUAL double precision,
    OPEFISINTERESTADUAL double precision,
    constraint PKCFGIMPSEFIIICMS primary key (CODIGOEMPRESA, SEQCFG, CST)
);

create table CFGIMPSEFIIIPI (
    CODIGOEMPRESA integer not null,
    SEQCFG integer not null,
    CST integer not null,
    IPIVALOR smallint,
    constraint PKCFGIMPSEFIIIPI primary key (CODIGOEMPRESA, SEQCFG, CST)
);

create table CFGIMPSEFIIOUTROS (
    CODIGOEMPRESA integer not null,
    SEQCFG integer not null,
    EXTNATUREZAAVISTA smallint,
    EXTNATUREZAAPRAZO smallint,
    EXTNATUREZAOUTRAS smallint,
    CODIGOGRUPOPRODUTO integer,
    DETALHARPRODUTO SIMNAO,
    STIMPPGTOANTECIPADO SIMNAO,
    CODIGOPESSOA bigint,
    constraint PKCFGIMPSEFIIOUTROS primary key (CODIGOEMPRESA, SEQCFG)
);

create table CFGIMPSPEDFISICMS (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPSPEDFIS integer not null,
    CST integer not null,
    ICMSVALORENT smallint,
    ICMSVALORSAI smallint,
    ICMSVALORENTST varchar(1),
    constraint PKCFGIMPSPEDFISICMS primary key (CODIGOEMPRESA, SEQCFGIMPSPEDFIS, CST)
);

create table CFGIMPSPEDFISIPI (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPSPEDFIS integer not null,
    CST integer not null,
    IPIVALOR smallint,
    constraint PKCFGIMPSPEDFISIPI primary key (CODIGOEMPRESA, SEQCFGIMPSPEDFIS, CST)
);

create table CFGIMPSPEDFISOUTROS (
    CODIGOEMPRESA integer not null,
    SEQCFGIMPSPEDFIS integer not null,
    EXTNATUREZAAVISTA smallint,
    EXTNATUREZAAPRAZO smallint,
    EXTNATUREZAOUTRAS smallint,
    INDPGTONATUREZA smallint,
    DETALHARPRODUTO SIMNAO,
    C130GRAVAISSRETIDO SIMNAO,
    UTILIZARELACPISCOFINS SIMNAO,
    STIMPPGTOANTECIPADO SIMNAO,
    CODIGOGRUPOPRODUTO integer,
    PESSOASPED bigint,
    C100CODIGOPRODUTO bigint,
    D350CODIGOPRODUTO bigint,
    D190CODIGOPRODUTO bigint,
    C500CODIGOPRODUTO bigint,
    D500CODIGOPRODUTO bigint,
    H010CODIGOPRODUTO bigint,
    C130CODIMPOSTOIRRF integer,
    C130VARIMPOSTOIRRF smallint,
    D100INDNATFRETE smallint,
    TABELAIMPORTACAO smallint,
    constraint PKCFGIMPSPEDFISOUTROS primary key (CODIGOEMPRESA, SEQCFGIMPSPEDFIS)
);

-- For each ICMS and IPI code: the code or operation that an import writes. A code without columns counts as 2.
create table CFGNFE (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    TIPOCONFIGURACAO integer not null,
    CODIGOAPURACAO integer,
    CODIGOGRUPOPRODUTO integer,  -- null = -1
    DETALHARPRODUTO integer,
    EXTNATUREZAAOUTRAS integer,
    EXTNATUREZAAPRAZO integer,
    EXTNATUREZAAVISTA integer,
    IMPCFOP_5929_6929 integer default 0,
    STIMPORTARPAGAMENTOANT integer,
    TABELAIMPORTACAO integer,
    ANEXOVA integer,
    ANEXOVB integer,
    OPERACAOAJUSTEVA integer,
    OPERACAOAJUSTEVB integer,
    ORIGEMCFOP smallint,
    PESSOASPED bigint,
    CSTICMS00NACIONAL integer default 2,
    CSTICMS00ESTRIMPTDIR integer default 2,
    CSTICMS00ESTRMERCINT integer default 2,
    CSTICMS00ENTRADAS integer default 2,
    CSTICMS00IMPGERA smallint default 0,
    CSTICMS00IMPGERAENT smallint default 0,
    CSTICMS00OPEREST bigint,
    CSTICMS00OPERINTEREST bigint,
    CSTICMS10NACIONAL integer default 2,
    CSTICMS10ESTRIMPTDIR integer default 2,
    CSTICMS10ESTRMERCINT integer default 2,
    CSTICMS10ENTRADAS integer default 2,
    CSTICMS10IMPGERA smallint default 0,
    CSTICMS10IMPGERAENT smallint default 0,
    CSTICMS10OPEREST bigint,
    CSTICMS10OPERINTEREST bigint,
    CSTICMS20NACIONAL integer default 2,
    CSTICMS20ESTRIMPTDIR integer default 2,
    CSTICMS20ESTRMERCINT integer default 2,
    CSTICMS20ENTRADAS integer default 2,
    CSTICMS20IMPGERA smallint default 0,
    CSTICMS20IMPGERAENT smallint default 0,
    CSTICMS20OPEREST bigint,
    CSTICMS20OPERINTEREST bigint,
    CSTICMS30NACIONAL integer default 2,
    CSTICMS30ESTRIMPTDIR integer default 2,
    CSTICMS30ESTRMERCINT integer default 2,
    CSTICMS30ENTRADAS integer default 2,
    CSTICMS30IMPGERA smallint default 0,
    CSTICMS30IMPGERAENT smallint default 0,
    CSTICMS30OPEREST bigint,
    CSTICMS30OPERINTEREST bigint,
    CSTICMS40NACIONAL integer default 2,
    CSTICMS40ESTRIMPTDIR integer default 2,
    CSTICMS40ESTRMERCINT integer default 2,
    CSTICMS40ENTRADAS integer default 2,
    CSTICMS40IMPGERA smallint default 0,
    CSTICMS40IMPGERAENT smallint default 0,
    CSTICMS40OPEREST bigint,
    CSTICMS40OPERINTEREST bigint,
    CSTICMS41NACIONAL integer default 2,
    CSTICMS41ESTRIMPTDIR integer default 2,
    CSTICMS41ESTRMERCINT integer default 2,
    CSTICMS41ENTRADAS integer default 2,
    CSTICMS41IMPGERA smallint default 0,
    CSTICMS41IMPGERAENT smallint default 0,
    CSTICMS41OPEREST bigint,
    CSTICMS41OPERINTEREST bigint,
    CSTICMS50NACIONAL integer default 2,
    CSTICMS50ESTRIMPTDIR integer default 2,
    CSTICMS50ESTRMERCINT integer default 2,
    CSTICMS50ENTRADAS integer default 2,
    CSTICMS50IMPGERA smallint default 0,
    CSTICMS50IMPGERAENT smallint default 0,
    CSTICMS50OPEREST bigint,
    CSTICMS50OPERINTEREST bigint,
    CSTICMS51NACIONAL integer default 2,
    CSTICMS51ESTRIMPTDIR integer default 2,
    CSTICMS51ESTRMERCINT integer default 2,
    CSTICMS51ENTRADAS integer default 2,
    CSTICMS51IMPGERA smallint default 0,
    CSTICMS51IMPGERAENT smallint default 0,
    CSTICMS51OPEREST bigint,
    CSTICMS51OPERINTEREST bigint,
    CSTICMS60NACIONAL integer default 2,
    CSTICMS60ESTRIMPTDIR integer default 2,
    CSTICMS60ESTRMERCINT integer default 2,
    CSTICMS60ENTRADAS integer default 2,
    CSTICMS60IMPGERA smallint default 0,
    CSTICMS60IMPGERAENT smallint default 0,
    CSTICMS60OPEREST bigint,
    CSTICMS60OPERINTEREST bigint,
    CSTICMS70NACIONAL integer default 2,
    CSTICMS70ESTRIMPTDIR integer default 2,
    CSTICMS70ESTRMERCINT integer default 2,
    CSTICMS70ENTRADAS integer default 2,
    CSTICMS70IMPGERA smallint default 0,
    CSTICMS70IMPGERAENT smallint default 0,
    CSTICMS70OPEREST bigint,
    CSTICMS70OPERINTEREST bigint,
    CSTICMS90NACIONAL integer default 2,
    CSTICMS90ESTRIMPTDIR integer default 2,
    CSTICMS90ESTRMERCINT integer default 2,
    CSTICMS90ENTRADAS integer default 2,
    CSTICMS90IMPGERA smallint default 0,
    CSTICMS90IMPGERAENT smallint default 0,
    CSTICMS90OPEREST bigint,
    CSTICMS90OPERINTEREST bigint,
    CSTIPI00ENTRADAS integer default 2,
    CSTIPI01ENTRADAS integer default 2,
    CSTIPI02ENTRADAS integer default 2,
    CSTIPI03ENTRADAS integer default 2,
    CSTIPI04ENTRADAS integer default 2,
    CSTIPI05ENTRADAS integer default 2,
    CSTIPI49ENTRADAS integer default 2,
    CSTIPI50SAIDAS integer default 2,
    CSTIPI51SAIDAS integer default 2,
    CSTIPI52SAIDAS integer default 2,
    CSTIPI53SAIDAS integer default 2,
    CSTIPI54SAIDAS integer default 2,
    CSTIPI55SAIDAS integer default 2,
    CSTIPI99SAIDAS integer default 2,
    constraint PKCFGNFE primary key (CODIGOEMPRESA, CODIGOESTAB, TIPOCONFIGURACAO)
);

create table CFGPARAMETROIMPORTACAODRELM (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    MOVIMENTO smallint not null,
    ROTINA smallint not null,
    PARAMETROS blob sub_type text,
    constraint PKCFGPARAMETROIMPORTACAODRELM primary key (CODIGOEMPRESA, CODIGOESTAB, MOVIMENTO, ROTINA)
);

create table CFGSEFPE (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    IMPORTAREG50 SIMNAO,
    IMPORTAREG55 SIMNAO,
    IMPORTAREG60 SIMNAO,
    IMPORTAREG61 SIMNAO,
    IMPORTAREG70 SIMNAO,
    IMPORTAREG76 SIMNAO,
    CODIGOANTECIPACAO integer,
    CODIGOOPERACAOFIS bigint,
    CODIGOPESSOAECF bigint,
    CODIGOCFOPICMS integer,
    CODIGOCFOPSUBTRIBUT integer,
    CODIGOCFOPCOMBUST integer,
    CODIGOCFOPISS integer,
    CODIGOPESSOABILHETE bigint,
    CODIGOGRUPOPRODUTO integer,
    constraint PKCFGSEFPE primary key (CODIGOEMPRESA, CODIGOESTAB)
);

create table CFGSPEDFIS (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATAINICIAL date, -- null: always
    REGC115 smallint,
    REGC18X SIMNAO,
    IMPORTARC18X SIMNAO,
    constraint PKCFGSPEDFIS primary key (CODIGOEMPRESA, CODIGOESTAB)
);

create table DACTRANSFCREDITO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATALCTOFIS date not null,
    NUMEROPROCESSO varchar(30) not null,
    SIGLAESTADO varchar(2),
    INSCRESTAD varchar(25),
    constraint PKDACTRANSFCREDITO primary key (CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS, NUMEROPROCESSO)
);

create table ECFIDENTCONTAPARTEB (
    CODIGOEMPRESA integer not null,
    TIPOIMPOSTO smallint not null,
    CODIGOCONTAB integer not null,
    CODIGOESTAB integer,
    constraint PKECFIDENTCONTAPARTEB primary key (CODIGOEMPRESA, TIPOIMPOSTO, CODIGOCONTAB)
);

create table ECFOPERACAOFIS (
    COMPETENCIA date not null,
    VERSAOVALIDADOR varchar(60) not null,
    CODIGOOPERACAOFIS bigint not null,
    CODIGOLANCAMENTO varchar(50),
    TIPOOPERACAO varchar(5),
    TIPOLANCAMENTO varchar(5),
    FORMULA varchar(4000),
    constraint PKECFOPERACAOFIS primary key (COMPETENCIA, VERSAOVALIDADOR, CODIGOOPERACAOFIS)
);

create table ECFSALDOCONTAPARTEB (
    CODIGOEMPRESA integer,
    TIPOIMPOSTO smallint,
    CODIGOCONTAB integer
);

create table EFDF100DEMAISDOC (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    SEQ integer,
    INDOPER smallint,
    FORMAFATURAMENTO varchar(2),
    CONSIDERAPROPORC SIMNAO,
    CODIGOPESSOA bigint,
    CODIGOPRODUTO bigint,
    DATALCTOFIS date,
    VALOROPER numeric(18,2),
    CST integer,
    CSTCOFINS integer,
    ALIQPIS numeric(18,4),
    ALIQCOFINS numeric(18,4),
    BASECALCULO numeric(18,2),
    VALORPIS numeric(18,2),
    VALORCOFINS numeric(18,2),
    TIPOCREDITO varchar(15),
    TIPOCREDITOCOFINS varchar(15),
    TIPODEBITO varchar(15),
    TIPODEBITOCOFINS varchar(15),
    COMPENSACRED SIMNAO,
    ORIGEMCREDITO smallint,
    CONTACTB bigint,
    CODIGOCENTROCUSTO bigint,
    DESCRICAO varchar(255),
    CODIGOTABCTBFIS integer
);

create table EFDINCORPIMOBRET (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATALCTOFIS date not null,  -- first day of the month
    SEQ integer not null,
    ORIGEMDADO integer,
    CNPJINCIMOB varchar(20),
    INCIMOB varchar(90),
    RECRECEBRET numeric(18,2),
    RECFINRET numeric(18,2),
    BCRET numeric(18,2),
    ALIQRET numeric(18,4),
    VLRECUNI numeric(18,2),
    DTRECUNI date,
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    CODIGOTABCTBFIS integer,
    constraint PKEFDINCORPIMOBRET primary key (CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS, SEQ)
);

create table EFDRECEITACST (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATATOTAL date,
    CDSITUATRIBUT smallint,
    NAOCUMULATIVO double precision,
    PERCNAOCUMULATIVO double precision,
    CUMULATIVO double precision,
    PERCCUMULATIVO double precision,
    NAOTRIBUTADAS double precision,
    PERCNAOTRIBUTADAS double precision,
    EXPORTACAO double precision,
    PERCEXPORTACAO double precision
);

create table EFDRECEITACSTEMP (
    CODIGOEMPRESA integer,
    DATATOTAL date,
    CDSITUATRIBUT smallint,
    NAOCUMULATIVO double precision,
    PERCNAOCUMULATIVO double precision,
    CUMULATIVO double precision,
    PERCCUMULATIVO double precision,
    NAOTRIBUTADAS double precision,
    PERCNAOTRIBUTADAS double precision,
    EXPORTACAO double precision,
    PERCEXPORTACAO double precision
);

create table EFDUNIDIMOBCUSTOINC (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    NUMCADIMOB bigint not null,
    COMPRECEB date not null,
    VLCUSINCACUMANT numeric(18,2),
    VLCUSINCPERESC numeric(18,2),
    VLCUSINCACUM numeric(18,2),
    VLEXCBCCUSINCACUM numeric(18,2),
    VLBCCUSINC numeric(18,2),
    CSTPIS integer,
    ALIQPIS numeric(18,4),
    VLCREDPISACUM numeric(18,2),
    VLCREDPISDESCANT numeric(18,2),
    VLCREDPISDESC numeric(18,2),
    VLCREDPISDESCFUT numeric(18,2),
    CSTCOFINS integer,
    ALIQCOFINS numeric(18,4),
    VLCREDCOFINSACUM numeric(18,2),
    VLCREDCOFINSDESCANT numeric(18,2),
    VLCREDCOFINSDESC numeric(18,2),
    VLCREDCOFINSDESCFUT numeric(18,2),
    TIPOCREDITO varchar(15),
    CODIGOTABCTBFIS integer,
    ORIGEMDADO smallint,
    constraint PKEFDUNIDIMOBCUSTOINC primary key (CODIGOEMPRESA, CODIGOESTAB, NUMCADIMOB, COMPRECEB)
);

create table EFDUNIDIMOBCUSTOORC (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    NUMCADIMOB bigint not null,
    COMPRECEB date not null,
    SEQUENCIA integer not null,
    VLCUSORC numeric(18,2),
    VLEXC numeric(18,2),
    VLCUSORCAJU numeric(18,2),
    VLBCCRED numeric(18,2),
    CSTPIS integer,
    ALIQPIS numeric(18,4),
    VLCREDPISUTIL numeric(18,2),
    CSTCOFINS integer,
    ALIQCOFINS numeric(18,4),
    VLCREDCOFINSUTIL numeric(18,2),
    TIPOCREDITO varchar(15),
    CODIGOTABCTBFIS integer,
    ORIGEMDADO smallint,
    constraint PKEFDUNIDIMOBCUSTOORC primary key (CODIGOEMPRESA, CODIGOESTAB, NUMCADIMOB, COMPRECEB, SEQUENCIA)
);

create table EFDUNIDIMOBILIARIA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    NUMCADIMOB bigint not null,
    ORIGEMDADO smallint,
    IDENTEMP varchar(60),
    INDOPER varchar(2),
    UNIDIMOB varchar(2),
    DESCUNIDIMOB varchar(255),
    NUMCONT varchar(60),
    CODIGOPESSOA bigint,
    TIPOINSCR smallint,
    CPFCNPJADQU varchar(20),
    DTOPER date,
    VLCUSTOORC numeric(18,2),
    INDNATEMP smallint,
    INFCOMP varchar(255),
    CODIGOTABCTBFIS integer,
    constraint PKEFDUNIDIMOBILIARIA primary key (CODIGOEMPRESA, CODIGOESTAB, NUMCADIMOB)
);

create table EFDUNIDIMOBVENDIDA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    NUMCADIMOB bigint not null,
    COMPRECEB date not null,
    ORIGEMDADO smallint,
    VLTOTVEND numeric(18,2),
    VLRECACUM numeric(18,2),
    VLTOTREC numeric(18,2),
    PERCRECRECEB numeric(18,4),
    VLBC numeric(18,2),
    CSTPIS integer,
    CSTCOFINS integer,
    ALIQPIS numeric(18,4),
    VLPIS numeric(18,2),
    ALIQCOFINS numeric(18,4),
    VLCOFINS numeric(18,2),
    TIPODEBITO varchar(15),
    CODIGOTABCTBFIS integer,
    FORMAFATURAMENTO varchar(2),
    CONSIDERAPROPORC SIMNAO,
    APURAECF SIMNAO,
    constraint PKEFDUNIDIMOBVENDIDA primary key (CODIGOEMPRESA, CODIGOESTAB, NUMCADIMOB, COMPRECEB)
);

create table GRAFICA (
    CODIGOGRAFICA integer not null,
    SIGLAESTADO varchar(2),
    INSCRESTAD varchar(25),
    constraint PKGRAFICA primary key (CODIGOGRAFICA)
);

create table LCTOINV (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATAINVENT date not null,
    CODIGOPRODUTO bigint not null,
    MOTIVOINVENTARIO smallint,
    QTDEESTOQUE numeric(18,4),
    VALORMEDIOICMS double precision,
    VALORMEDIOBCICMSST double precision,
    VALORMEDIOICMSST double precision,
    VALORMEDIOFCP double precision,
    PRECOUNIT numeric(18,6),
    VALORICMS numeric(18,2),
    VALORPIS numeric(18,2),
    VALORCOFINS numeric(18,2),
    VALORIR numeric(18,2),
    CODIGOUSUARIO integer,
    ORIGEMDADO smallint,
    DATAHORALCTOINV timestamp,
    constraint PKLCTOINV primary key (CODIGOEMPRESA, CODIGOESTAB, DATAINVENT, CODIGOPRODUTO)
);

create table LCTOINVCST (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATAINVENT date,
    CODIGOPRODUTO bigint,
    MOTIVOINVENTARIO smallint,
    SEQ integer,
    VALORIMPOSTO double precision
);

create table LCTOINVPROPRIEDADE (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATAINVENT date not null,
    CODIGOPRODUTO bigint not null,
    MOTIVOINVENTARIO smallint not null,
    SEQ integer not null,
    QUANTIDADE numeric(18,6),
    PRECOUNIT numeric(18,6),
    VALORIR numeric(18,2),
    CONTACTB bigint,
    INDICADORPROPRIEDADE smallint,
    CODIGOPESSOAPART bigint,
    constraint PKLCTOINVPROPRIEDADE primary key (CODIGOEMPRESA, CODIGOESTAB, DATAINVENT, CODIGOPRODUTO, MOTIVOINVENTARIO, SEQ)
);

create table MOTIVORESTCOMPLSPED (
    CODMOTIVORESTCOMPLSPED varchar(5) not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    constraint PKMOTIVORESTCOMPLSPED primary key (CODMOTIVORESTCOMPLSPED, DATAINICIAL)
);

create table OUTRAOPERACAOFIS (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATALCTOFIS date not null,
    CODIGOOPERACAOFIS bigint not null,
    VALOROUTRAOPERACAOFIS double precision,
    VALOROUTRAOPERACAOFIS2 double precision,
    VALOROUTRAOPERACAOFIS3 double precision,
    OBSERVOUTRAOPERACAOFIS varchar(150),
    TIPOOPERACAO smallint,  -- 2 = deduction
    constraint PKOUTRAOPERACAOFIS primary key (CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS)
);

create table OUTRAOPERACAOICMSES (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATALCTOFIS date not null,
    CODIGOOPERACAOFIS bigint not null,
    CODIGOIMPOSTODEBESP integer,
    VARIACAOIMPOSTODEBESP integer,
    VALOROUTRAOPERACAOFIS numeric(18,2),
    constraint PKOUTRAOPERACAOICMSES primary key (CODIGOEMPRESA, CODIGOESTAB, DATALCTOFIS, CODIGOOPERACAOFIS)
);

create table PROCESREFERENC (
    CODIGOEMPRESA integer not null,
    NUMPROCREF varchar(60) not null,
    INDPROCREF smallint,
    NATURACAOPROCREF varchar(2),
    constraint PKPROCESREFERENC primary key (CODIGOEMPRESA, NUMPROCREF)
);

create table SPEDFIS0175 (
    CODIGOPESSOA bigint not null,
    DATAALTER date not null,
    NUMCAMPO integer not null,
    VLRANTERIOR varchar(50),
    constraint PKSPEDFIS0175 primary key (CODIGOPESSOA, DATAALTER, NUMCAMPO)
);

create table SPEDFIS0205 (
    CODIGOEMPRESA integer not null,
    CODIGOPRODUTO bigint not null,
    NUMCAMPO integer not null,
    DATAALTER date not null,
    VLRANTERIOR varchar(255),
    DATAINI date,
    constraint PKSPEDFIS0205 primary key (CODIGOEMPRESA, CODIGOPRODUTO, NUMCAMPO, DATAALTER)
);

create table SPEDFIS0220 (
    CODIGOEMPRESA integer not null,
    CODIGOPRODUTO bigint not null,
    CODIGOUN varchar(6) not null,
    FATOR double precision,
    constraint PKSPEDFIS0220 primary key (CODIGOEMPRESA, CODIGOPRODUTO, CODIGOUN)
);

create table SPEDFIS0450 (
    CODIGOEMPRESA integer not null,
    CODIGOINFCOMPL varchar(6) not null,
    DESCRINFCOMPL varchar(2000),
    constraint PKSPEDFIS0450 primary key (CODIGOEMPRESA, CODIGOINFCOMPL)
);

create table SPEDFIS0460 (
    CODIGOEMPRESA integer not null,
    CODIGOOBS varchar(6) not null,
    DESCROBS varchar(2000),
    constraint PKSPEDFIS0460 primary key (CODIGOEMPRESA, CODIGOOBS)
);

create table SUBTRIBUTINSCRESTAD (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    SIGLAESTADO varchar(2) not null,
    INSCRESTAD varchar(25),
    constraint PKSUBTRIBUTINSCRESTAD primary key (CODIGOEMPRESA, CODIGOESTAB, SIGLAESTADO)
);

create table TABELAIMPORTACAOREGRA (
    SEQTABIMPORT integer,
    SEQTABIMPORTREGRA integer,
    CSTPISCOFINS integer,
    REGRARECEITA varchar(4000),
    REGRABASECALCULO varchar(4000)
);

-- Rows are inserted by position: no column may be added or moved.
create table TOTALCFOP (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    CODIGOCFOP integer,
    CODIGOOPERACAOFIS bigint,
    TIPOIMPOSTO integer,
    DATAINICIAL date,
    DATAFINAL date,
    VALORTOTAL numeric(18,2)
);

create table TOTALDIFALFCP (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATAINICIAL date
);

create table TOTALEFDOPERACAOFIS (
    CODIGOEMPRESA integer,
    CODIGOOPERACAOFIS bigint,
    DATATOTAL date
);

create table TOTALICMSDF (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOOPERACAOFIS bigint not null,
    DATATOTAL date not null,
    VALORTOTAL double precision,
    constraint PKTOTALICMSDF primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOOPERACAOFIS, DATATOTAL)
);

create table TOTALICMSDFLEI5005 (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOOPERACAOFIS bigint not null,
    DATATOTAL date not null,
    VALORTOTAL double precision,
    ALTERADOMANUALMENTE integer default 0,
    constraint PKTOTALICMSDFLEI5005 primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOOPERACAOFIS, DATATOTAL)
);

create table TOTALICMSES (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATATOTAL date not null,
    CODIGOOPERACAOFIS bigint not null,
    VALORTOTAL double precision,
    constraint PKTOTALICMSES primary key (CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, CODIGOOPERACAOFIS)
);

create table TOTALICMSESMUNIC (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATATOTAL date not null,
    CODIGOOPERACAOFIS bigint not null,
    SIGLAESTADO varchar(2) not null,
    CODIGOMUNIC integer not null,
    VALORTOTAL double precision,
    constraint PKTOTALICMSESMUNIC primary key (CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, CODIGOOPERACAOFIS, SIGLAESTADO, CODIGOMUNIC)
);

create table TOTALICMSRS (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATATOTAL date not null,
    CODIGOOPERACAOFIS bigint not null,
    VALORTOTAL double precision,
    constraint PKTOTALICMSRS primary key (CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, CODIGOOPERACAOFIS)
);

create table TOTALICMSRSREG1921ENT (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATATOTAL date not null,
    CODIGOPRODUTO bigint not null,
    TOTALIMPPRESUMIDO double precision,
    TOTALQTDE double precision,
    CODIGOOPERACAOFIS bigint,
    TOTALICMSUNIT double precision,
    CODIGOAJUSTE varchar(8),
    TOTALRESSARCIMENTO double precision,
    constraint PKTOTALICMSRSREG1921ENT primary key (CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, CODIGOPRODUTO)
);

create table TOTALICMSRSREG1921SAI (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATATOTAL date not null,
    CODIGOPRODUTO bigint not null,
    TOTALIMPEFETIVO double precision,
    TOTALQTDE double precision,
    VALIDACOES varchar(50),
    CODIGOOPERACAOFIS bigint,
    TOTALICMSUNIT double precision,
    CODIGOAJUSTE varchar(8),
    TOTALCOMPLEMENTO double precision,
    constraint PKTOTALICMSRSREG1921SAI primary key (CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, CODIGOPRODUTO)
);

create table TOTALICMSRSREG1923ENT (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATATOTAL date not null,
    SEQTOTAL integer not null,
    CHAVELCTOFISENT bigint,
    SEQ integer,
    QUANTIDADE double precision,
    VALORIMPOSTOPRESUMIDO double precision,
    VALORUNIT double precision,
    constraint PKTOTALICMSRSREG1923ENT primary key (CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, SEQTOTAL)
);

create table TOTALICMSRSREG1923SAI (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATATOTAL date not null,
    SEQTOTAL integer not null,
    CHAVELCTOFISSAI bigint,
    SEQ integer,
    QUANTIDADE double precision,
    VALORIMPOSTOEFETIVO double precision,
    VALORUNIT double precision,
    constraint PKTOTALICMSRSREG1923SAI primary key (CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, SEQTOTAL)
);

create table TOTALLUCROREALPROD (
    CODIGOEMPRESA integer,
    CODIGOPRODUTO bigint
);

create table TOTALSSIMPLESFEDERAL (
    CODIGOEMPRESA integer,
    CODIGOOPERACAOFIS bigint,
    DATATOTAL date,
    VALORTOTAL numeric(18,2)
);

create table TOTALSSIMPLESFEDERALCALC (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATATOTAL date,
    ANEXO smallint
);

create table TOTALSUBTRIBUT (
    CODIGOEMPRESA integer,
    CODIGOESTAB integer,
    DATAINICIAL date
);
