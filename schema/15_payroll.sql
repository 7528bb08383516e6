-- Employees, contracts, unions, schedules and the other payroll registries.

create table AFASTAMENTO (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAAFAST date not null,
    SEQ integer not null,
    QTDEHORAFALTA integer,
    HORAAFAST integer,
    CODIGOSIT integer,
    DIASLICMEDICA smallint,
    DATATERMINO date,
    HORATERMINO integer,
    DATAPREVTERMINO date,
    PERDEVALETRANSP SIMNAO,
    QTDEVALETRANSP integer,
    PERDEDSR SIMNAO,
    PERDEFERIAS SIMNAO,
    EXAMERETORNO SIMNAO,
    OBSERV varchar(2000),
    ORIGEMDADO smallint,
    constraint PKAFASTAMENTO primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAAFAST, SEQ)
);

create table AMBIENTETRAB (
    CODIGOEMPRESA integer
);

create table ANUIDADE (
    CODIGOANUIDADE integer not null,
    TIPOANUIDADE smallint,
    constraint PKANUIDADE primary key (CODIGOANUIDADE)
);

create table AVISOPREVIOPROP (
    CODIGOAVISOPREVIO integer not null,
    DESCRICAO varchar(100),
    SALARIO13 smallint,
    FERIAS smallint,
    TEMPOSERVICO smallint,
    constraint PKAVISOPREVIOPROP primary key (CODIGOAVISOPREVIO)
);

create table AVISOPREVIOPROPITENS (
    CODIGOAVISOPREVIO integer,
    ITEM smallint,
    MESESTRABINI smallint,
    MESESTRABFIM smallint,
    IDADEINI smallint,
    IDADEFIM smallint,
    DIASAVISO smallint
);

create table CARGO (
    CODIGOCARGO integer not null,
    DESCRCARGO varchar(60),
    CBO varchar(10),
    CBO94 varchar(10),
    CODIGOSELECAO integer,
    FUNCAOPPP varchar(50),
    constraint PKCARGO primary key (CODIGOCARGO)
);

create table CARGOEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOCARGO integer,
    STATUS smallint
);

create table CATSITGERADORADOENCA (
    CODIGOSITUACAO integer not null,
    DESCRICAO varchar(255),
    DATAINICIAL date,
    constraint PKCATSITGERADORADOENCA primary key (CODIGOSITUACAO)
);

create table CAUSADEMISSAO (
    CODIGOCAUSA integer not null,
    CAUSAAFASTHOMOLOGNET varchar(10),
    AVISOPREVIOPROP SIMNAO,
    DESCRCAUSA varchar(60),
    CODIGOSAQUE varchar(10),
    TIPOAFASTSEFIP varchar(2),
    TIPOAFASTRAIS smallint,
    TIPOAFASTCAGED smallint,
    SALDOSALARIO1 SIMNAO,
    SALDOSALARIO2 SIMNAO,
    FIMCONTRANTECFUNC1 SIMNAO,
    FIMCONTRANTECFUNC2 SIMNAO,
    FIMCONTRANTECEMP1 SIMNAO,
    FIMCONTRANTECEMP2 SIMNAO,
    INDENTEMPOANTFGTS2 SIMNAO,
    GRATIFRESC1 SIMNAO,
    GRATIFRESC2 SIMNAO,
    GRATIFMESANTDIS1 SIMNAO,
    GRATIFMESANTDIS2 SIMNAO,
    ESTABILRESC SIMNAO,
    ESTABILRESC2 SIMNAO,
    AVISOPREVINDEN1 SIMNAO,
    AVISOPREVINDEN2 SIMNAO,
    AVISOPREVREAV1 SIMNAO,
    AVISOPREVREAV2 SIMNAO,
    FERIASVENC2 SIMNAO,
    FERIASPROP1 SIMNAO,
    DECTERCSALPROP1 SIMNAO,
    DECTERCSALPROP2 SIMNAO,
    DECTERCSALINDEN1 SIMNAO,
    DECTERCSALINDEN2 SIMNAO,
    PERCMULTAFGTS numeric(18,4),
    PERCADICMULTAFGTS numeric(18,4),
    EMITEGRFC SIMNAO,
    constraint PKCAUSADEMISSAO primary key (CODIGOCAUSA)
);

create table CFGEMPRESAFPA (
    CODIGOEMPRESA integer not null,
    PGTODEMMENS integer,  -- 2 days of the month, 4 at least 30, else 30
    PGTOADMMENS integer,
    DIVERSASATIVCNAE SIMNAO,
    UTILRATEIO SIMNAO,
    RATEIOGERENCIAL SIMNAO,
    HORACENT SIMNAO,
    ARRENDCENTHORA SIMNAO,
    FOLHAHORADIA smallint,
    CONTABILIZA smallint,
    PERCPIS numeric(18,4),
    ANUIDADETEMPOSERVICO integer,
    CODIGOANUIDADE integer,
    GERARDEBITOFOLHACTR SIMNAO,
    constraint PKCFGEMPRESAFPA primary key (CODIGOEMPRESA)
);

create table CFGEMPRESAFPAOPCAO (
    CODIGOEMPRESA integer not null,
    DATAOPCAO date default '1900-01-01' not null,
    PORTEEMP smallint,
    QUEBRAGPS smallint,
    PERDEDESONERACAO SIMNAO,
    DESENQUADROUSIMPLES SIMNAO,
    ATIVIDADECONCOMITANTE SIMNAO,
    constraint PKCFGEMPRESAFPAOPCAO primary key (CODIGOEMPRESA, DATAOPCAO)
);

create table CFGESTABFPA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOTABFERESCALA integer,
    CODIGOTABGPS integer,
    CODIGOTABFERIADO integer,
    constraint PKCFGESTABFPA primary key (CODIGOEMPRESA, CODIGOESTAB)
);

create table CONSELHOPROFISEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOCONSELHO integer
);

create table DEPENDENTE (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    CODIGODEPEND integer not null,
    NOMEDEPEND varchar(100),
    CPFDEPEND varchar(14),
    constraint PKDEPENDENTE primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGODEPEND)
);

create table DOCUMENTO (
    CODIGODOC integer not null,
    ADMISSAO SIMNAO,
    DATAINICIAL date,
    constraint PKDOCUMENTO primary key (CODIGODOC)
);

create table EMPRESAANUIDADE (
    CODIGOEMPRESA integer,
    TIPOANUIDADE smallint,
    PERCANUIDADE numeric(18,4)
);

create table ESCALA (
    CODIGOESCALA integer not null,
    CARGAHORDIARIA integer,
    CARGAHORMENSAL integer,
    CARGAHORSEMANAL integer,
    TABELAFERIADO SIMNAO,
    CODIGOTABFERIADO integer,
    HORARIOVARIAVEL SIMNAO,
    DESCRESCALA varchar(60),
    constraint PKESCALA primary key (CODIGOESCALA)
);

create table ESCALADETALHE (
    CODIGOESCALA integer,
    DATA date,
    CODIGOHORARIO integer
);

create table ESCALAEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOESCALA integer
);

create table ESCALAVTDET (
    CODIGOESCVT integer,
    CODIGOLINHAVT integer
);

create table ESTABILIDADE (
    CODIGOESTABIL integer not null,
    DESCRESTABIL varchar(50),
    DIAS smallint,
    constraint PKESTABILIDADE primary key (CODIGOESTABIL)
);

create table ESTABILIDADEEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOESTABIL integer
);

create table EXAMEMEDICO (
    CODIGOEXAMEMED integer not null,
    TIPOEXAMEMED smallint,
    DESCREXAMEMED varchar(100),
    MESESRENOV smallint,
    MESESRENOVEXCECAO smallint,
    constraint PKEXAMEMEDICO primary key (CODIGOEXAMEMED)
);

create table FUNCADICIONAL (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    constraint PKFUNCADICIONAL primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL)
);

create table FUNCAOEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOFUNCAO integer,
    STATUS smallint
);

create table FUNCCARGO (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    CODIGOCARGO integer,
    CODIGOMOTIVO integer,
    constraint PKFUNCCARGO primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL)
);

create table FUNCCONTRATO (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    CODIGOFUNCPESSOA integer,
    DATAADM date,
    DATADEM date,  -- null while employed
    CODIGOTIPOCONTR integer,
    OPTANTEFGTS SIMNAO,
    DATAOPCAOFGTS date,
    CONTAFGTS varchar(20),
    CODIGOSIT integer,
    DATAAPOSENT date,
    TIPOVINCULO smallint,
    CODIGOCATEG varchar(10),
    CATEGORIA varchar(2),
    CODIGOSIND integer,
    RECEBE13SAL SIMNAO,
    RECEBEADTO SIMNAO,
    PERCADTO numeric(18,4),
    PERPGTO smallint,
    MODOPGTO smallint,
    TIPOCONTA smallint,
    CODIGOBANCO integer,
    NUMEROAGENCIA varchar(20),
    NUMEROCONTA varchar(20),
    DIGITOCONTA varchar(10),
    CODIGOESCVT integer,
    NUMEROCARTAOVT varchar(20),
    PREVTERMAFASTVT date,
    CODIGOESCALAREFEICAO integer,
    EMITECARTAO SIMNAO,
    CHAPEIRA varchar(20),
    NUMEROINSCRINSS varchar(20),
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    CODIGOIMPOSTO13 integer,
    VARIACAOIMPOSTO13 integer,
    EMITIRCARNE SIMNAO,
    INSSFOLHA SIMNAO,
    DATAPGTORESCCOMPL date,
    PARTICPAT SIMNAO,
    POSSUIALVARA SIMNAO,
    FORMACALCULO smallint,
    DIACONTREXP smallint,
    DIAPRORROGCONTREXP smallint,
    DATATRANSFEMP date,
    CODIGOUSUARIO integer,
    DATAHORALCTO timestamp,
    ORIGEMDADO smallint,
    TIPOINSCRSEFIP smallint,
    SIGLAESTADOMINREG varchar(2),
    CATEGESOCIAL smallint,
    MATRICULAESOCIAL varchar(30),
    PERFILTOLVENA varchar(20),
    STATUSSINCVYK smallint,
    constraint PKFUNCCONTRATO primary key (CODIGOEMPRESA, CODIGOFUNCCONTR)
);

create table FUNCCONTRATOPRE (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    constraint PKFUNCCONTRATOPRE primary key (CODIGOEMPRESA, CODIGOFUNCCONTR)
);

create table FUNCDOCITEM (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    DATAINICIAL date,
    CODIGODOC integer
);

create table FUNCDOCUMENTO (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    constraint PKFUNCDOCUMENTO primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL)
);

create table FUNCESCALA (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    CODIGOESCALA integer,
    TIPOJORNADA smallint,
    constraint PKFUNCESCALA primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL)
);

create table FUNCESCALAVALETRANSP (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    CODIGOESCVT integer
);

create table FUNCEXAMEMED (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    CODIGOEXAMEMED integer not null,
    DATAEXAME date not null,
    DATAREALIZADO date,
    CODIGOOUTEMPEMP integer,
    constraint PKFUNCEXAMEMED primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOEXAMEMED, DATAEXAME)
);

create table FUNCHISTANUIDADE (
    CODIGOEMPRESA integer,
    CODIGOFUNCCONTR integer,
    DATAINICIO date,
    TIPOANUIDADE smallint
);

create table FUNCLOCAL (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATATRANSF date not null,
    CODIGOESTAB integer,
    CLASSIFORGAN varchar(20),
    LIVROREG varchar(20),
    FOLHALIVROREG varchar(20),
    FICHAREG varchar(20),
    DATAHORACADAST timestamp,
    CODIGOMOTIVO integer,
    TIPOADMRAIS smallint,
    TIPOADMCAGED smallint,
    TIPOAFASTSEFIP varchar(2),
    TIPOAFASTRAIS smallint,
    TIPOAFASTCAGED smallint,
    TIPOTRANSF smallint,
    TIPOADM smallint,
    constraint PKFUNCLOCAL primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF)
);

create table FUNCLOCALCTB (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAOPCAO date not null,
    CODIGOLOCALCTB integer,
    LOCALCTBRATEIO smallint,
    constraint PKFUNCLOCALCTB primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAOPCAO)
);

create table FUNCPESSOA (
    CODIGOFUNCPESSOA integer not null,
    NUMEROREGIST varchar(20),
    NOMEFUNC varchar(100),
    APELIDOFUNC varchar(50),
    FOTOFUNC blob,
    CODIGOTIPOLOGRAD integer,
    ENDERFUNC varchar(50),
    COMPLENDER varchar(50),
    NUMEROENDER integer,
    BAIRROFUNC varchar(50),
    SIGLAESTADO varchar(2),
    CODIGOMUNIC integer,
    CEPFUNC varchar(10),
    DDDFONE varchar(10),
    NUMEROFONE varchar(20),
    RAMALFONE varchar(10),
    ENDERELETR varchar(100),
    DATANASC date,
    SIGLAESTADONASC varchar(2),
    CODIGOMUNICNASC integer,
    SEXO smallint,
    RACACOR smallint,
    ESTADOCIVIL smallint,
    GRAUINSTR smallint,
    NACIONALIDADE smallint,
    DATACHEGADA date,
    TIPOVISTO smallint,
    CARTRNE varchar(20),
    VALIDRNE date,
    NUMEROCTPS varchar(20),
    SERIECTPS varchar(10),
    SIGLAESTADOCTPS varchar(2),
    EXPEDCTPS date,
    PISFUNC varchar(20),
    DATACADPIS date,
    CPFFUNC varchar(20),
    NUMERORG varchar(20),
    ORGEMISRG varchar(50),
    SIGLAESTADORG varchar(2),
    EMISSRG date,
    TITELEIT varchar(20),
    ZONATITELEIT varchar(10),
    SECAOTITELEIT varchar(10),
    CNHFUNC varchar(20),
    CATEGCNH varchar(2),
    VALIDCNH date,
    CARTRESERV varchar(20),
    CATEGCARTRESERV varchar(10),
    CODIGOCONSELHO integer,
    DATAREGIST date,
    BRPDHPPP varchar(1),
    constraint PKFUNCPESSOA primary key (CODIGOFUNCPESSOA)
);

-- The other company for which a contract works, from a date on.
create table FUNCRATEIO (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    CODIGOOUTEMP integer,
    constraint PKFUNCRATEIO primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL)
);

create table FUNCSALARIO (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    TIPOSALARIO integer,  -- 5 = hourly
    CODIGOESTRUTSAL integer,
    CODIGOTABSAL integer,
    CODIGOMOTIVO integer,
    VALORSAL numeric(18,2),
    COMPLSAL numeric(18,2),
    ANTECSAL numeric(18,2),
    SALCARNE numeric(18,2),
    PERCAUMENTO numeric(18,4),
    constraint PKFUNCSALARIO primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL)
);

create table FUNCSALARIOPROF (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    CODIGOPROFTIPOAULA integer not null,
    VALORAULA numeric(18,2),
    constraint PKFUNCSALARIOPROF primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, CODIGOPROFTIPOAULA)
);

create table FUNCSINDICATO (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    DATAINICIAL date not null,
    CODIGOSIND integer,
    constraint PKFUNCSINDICATO primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL)
);

create table HORARIO (
    CODIGOHORARIO integer not null,
    TIPOHORARIO smallint,
    DESCRHORARIO varchar(60),
    constraint PKHORARIO primary key (CODIGOHORARIO)
);

create table HORARIODETALHE (
    CODIGOHORARIO integer not null,
    SEQ integer not null,
    HORAENTRADA integer,  -- minutes after midnight
    HORASAIDA integer,  -- minutes after midnight
    NUMEROHORAS integer,
    constraint PKHORARIODETALHE primary key (CODIGOHORARIO, SEQ)
);

create table HORARIOEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOHORARIO integer,
    CODIGOHORARIORELAT varchar(30),
    STATUS smallint
);

create table LOCALCONTABIL (
    CODIGOEMPRESA integer not null,
    CODIGOLOCALCTB integer not null,
    DESCRLOCALCTB varchar(50),
    constraint PKLOCALCONTABIL primary key (CODIGOEMPRESA, CODIGOLOCALCTB)
);

create table LOTACAO (
    CODIGOEMPRESA integer,
    TIPOLOTACAO varchar(2)
);

create table MOTIVO (
    CODIGOMOTIVO integer not null,
    constraint PKMOTIVO primary key (CODIGOMOTIVO)
);

create table NATUREZALESAOSST (
    CODIGOSITUACAO integer not null,
    DESCRICAO varchar(255),
    DATAINICIAL date,
    constraint PKNATUREZALESAOSST primary key (CODIGOSITUACAO)
);

create table ORGANOGRAMA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CLASSIFORGAN varchar(20) not null,
    DESCRORGAN varchar(60),
    TIPOCONTA smallint,
    CENTRAL smallint,
    CODIGOTABGPS integer,
    CODIGOEMPRESACENTR integer,
    CODIGOESTABCENTR integer,
    CLASSIFORGANCENTR varchar(20),
    ITEMESTAT smallint,
    DIAPGTOMENSAL smallint,
    DIAPGTOADTOSAL smallint,
    DIAPGTO13ADTO smallint,
    DIAPGTO13INTEG smallint,
    ATIVIDADESIMPLES SIMNAO,
    constraint PKORGANOGRAMA primary key (CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN)
);

create table OUTRAEMPEMP (
    CODIGOEMPRESA integer not null,
    CODIGOOUTEMP integer not null,
    DATAINICIAL date,
    TIPOOUTEMP smallint,
    GPSRECEBIMENTOS smallint,
    POSSUIGPS SIMNAO,
    CODIGOTABGPS integer,
    CODIGOTABCTB integer,  -- 0 = none
    CODIGOLOCALCTB integer,  -- 0 = none
    TIPOOBRA smallint,
    OUTRASINF varchar(50),
    DATAENCERATIV date,
    constraint PKOUTRAEMPEMP primary key (CODIGOEMPRESA, CODIGOOUTEMP)
);

create table OUTRAEMPRESA (
    CODIGOOUTEMP integer not null,
    DATAINICIAL date,
    NOMEOUTEMP varchar(100),
    TIPOINSCR smallint,
    INSCRFEDERAL varchar(18),
    PORTEEMP smallint,
    FANTOUTEMP varchar(50),
    CODIGOTIPOLOGRAD integer,
    ENDEROUTEMP varchar(50),
    COMPLENDER varchar(50),
    NUMEROENDER integer,
    BAIRROOUTEMP varchar(50),
    SIGLAESTADO varchar(2),
    CODIGOMUNIC integer,
    CEP varchar(10),
    DDDFONE varchar(10),
    NUMEROFONE varchar(20),
    DDDFAX varchar(10),
    NUMEROFAX varchar(20),
    ENDERELETR varchar(100),
    PAGINAINTER varchar(100),
    DATAOPCAODESONER date,
    constraint PKOUTRAEMPRESA primary key (CODIGOOUTEMP)
);

create table PENSAOJUD (
    CODIGOEMPRESA integer not null,
    CODIGOFUNCCONTR integer not null,
    CODIGOBENEF integer not null,
    NOMEBENEF varchar(100),
    PERCVALOR numeric(18,2),
    TIPOPGTO smallint,
    CPFBENEF varchar(14),
    constraint PKPENSAOJUD primary key (CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOBENEF)
);

create table PENSAOJUDTERC (
    CODIGOEMPRESA integer not null,
    CODIGOTERC integer not null,
    CODIGOBENEF integer not null,
    NOMEBENEF varchar(100),
    CPFBENEF varchar(14),
    constraint PKPENSAOJUDTERC primary key (CODIGOEMPRESA, CODIGOTERC, CODIGOBENEF)
);

create table PROCESSOJUDADM (
    CODIGOEMPRESA integer
);

create table PROFTIPOAULA (
    CODIGOEMPRESA integer not null,
    CODIGOPROFTIPOAULA integer not null,
    DESCRPROFTIPOAULA varchar(50),
    constraint PKPROFTIPOAULA primary key (CODIGOEMPRESA, CODIGOPROFTIPOAULA)
);

create table QUALIFICACAOEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOQUALIF integer
);

create table SERVICOTERC (
    CODIGOSERVICO integer not null,
    CODIGOEVENTOESOCIAL varchar(30),
    DESCRSERVICO varchar(100),
    ORIGEMGPS smallint,
    constraint PKSERVICOTERC primary key (CODIGOSERVICO)
);

create table SERVICOTERCEMPRESA (
    CODIGOEMPRESA integer not null,
    CODIGOSERVICO integer not null,
    STATUS smallint,
    DATAINICIAL date,
    constraint PKSERVICOTERCEMPRESA primary key (CODIGOEMPRESA, CODIGOSERVICO)
);

create table SINDAVISO (
    CODIGOSIND integer not null,
    SEQ integer not null,
    ANOSTRAB smallint,
    TIPOAVISO smallint,
    DIAS smallint,
    constraint PKSINDAVISO primary key (CODIGOSIND, SEQ)
);

create table SINDCONTRIB (
    CODIGOSIND integer,
    CONTRIBSIND smallint,  -- 1..4
    DATAINICIAL date,
    TIPOCONTRIB smallint
);

create table SINDCONVENCAO (
    CODIGOSIND integer not null,
    DATAINICIAL date not null,
    MESADTO13 smallint,
    PERCADTO numeric(18,4),
    PERMCOMPL smallint,
    ADMANOCONSIDATE12 smallint,
    MEDIA13SOMENTEANO smallint,
    PAGAMEDIAADTO13 smallint,
    ADTO13FERIAS smallint,
    DIASAVO13SAL smallint,
    DIASAVO13MESFEVEREIRO smallint,
    DESCONSDIA31INDEN13 smallint,
    TIPOAUXILIOCRECHE smallint,
    TIPOCALCAUXILIOCRECHE smallint,
    VALORCALCULOAUXCRE numeric(18,2),
    VALORMINIMOAUXCRE numeric(18,2),
    VALORMAXIMOAUXCRE numeric(18,2),
    MESESHOMOLOGRESC smallint,
    TIPOASSID smallint,
    LIMITEASSID smallint,
    PERCASSID numeric(18,4),
    MESDATABASE smallint,
    MESESFERIASPROPORC smallint,
    DIASINDENIZACAOMESANTDISSIDIO smallint,
    MESESMEDIAHORAEXT smallint,
    MAIORMEDIAHORAEXT smallint,
    DIVMEDIAHORAEXT smallint,
    DESCMENORVALMEDHORAEXT smallint,
    MESESMEDIAVALVAR smallint,
    MAIORESMEDIAVALVAR smallint,
    DIVISORMEDIAVALVAR smallint,
    DESCMENORVALMEDVALVAR smallint,
    MEDIARESCISAO smallint,
    SOMARREAVFERIAS13 smallint,
    RESCISAOFIMANTECIPADO smallint,
    INICIOHORARIONOT integer,
    FIMHORARIONOT integer,
    CONTINUAHORARIONOTURNO smallint,
    PERCADICNOT numeric(18,4),
    MESESINDENHORAEXT smallint,
    CONTRPERAQUIS smallint,
    DIASAVOFERIAS smallint,
    DESCONSDIA31INDENFERIAS smallint,
    TIPOQUEBRACAIXA smallint,
    VALORQUEBRA numeric(18,2),
    TETOMINIMO numeric(18,2),
    TETOMAXIMO numeric(18,2),
    PERC1TERCFERIAS numeric(18,4),
    PGTOFERIASMENSAL smallint,
    PGTOFERIASHORISTA smallint,
    UTILMEDMEDFERIAS smallint,
    TIPOMEDIAVALVAR smallint,
    TIPOMEDIAHORAEXT smallint,
    INTEGIRRFFERIAS smallint,
    INTEGABONOFERIAS smallint,
    TIPOMEDIAPROVISAO smallint,
    CODIGOMOEDA integer,
    PREMIOTEMPOSERVICO smallint,
    ANOSPREMIO smallint,
    CODIGOANUIDADE integer,
    ANUIDADETEMPOSERVICO integer,
    CODIGOAVISOPREVIO integer,
    ENDERCONVENC varchar(100),
    MESESMEDIAHA smallint,
    MAIORMEDIAHA smallint,
    DIVMEDIAHA smallint,
    MESESMEDIAHAVALOR smallint,
    MAIORMEDIAHAVALOR smallint,
    DIVMEDIAHAVALOR smallint,
    AVALIARMAIORVALOR smallint,
    constraint PKSINDCONVENCAO primary key (CODIGOSIND, DATAINICIAL)
);

create table SINDICATO (
    CODIGOSIND integer not null,
    INSCRFEDERAL varchar(18),
    CODIGOENTID integer,
    NOMESIND varchar(100),
    ENDERSIND varchar(40),
    BAIRROSIND varchar(30),
    COMPLENDER varchar(50),
    constraint PKSINDICATO primary key (CODIGOSIND)
);

create table SINDICATOANUIDADE (
    CODIGOSIND integer,
    TIPOANUIDADE smallint,
    PERCANUIDADE numeric(18,4)
);

create table SINDICATOEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOSIND integer
);

create table SINDNORMATIVO (
    CODIGOSIND integer not null,
    DATAINICIAL date not null,
    NORMATBASICO numeric(18,2),
    TEMPOSERVICO SIMNAO,
    IDADE SIMNAO,
    CARGOFUNCAO SIMNAO,
    CATEGORIA SIMNAO,
    ESCALA SIMNAO,
    HORAMENSAL integer,
    HORAHORISTA integer,
    constraint PKSINDNORMATIVO primary key (CODIGOSIND, DATAINICIAL)
);

create table SITUACAO (
    CODIGOSIT integer not null,
    TIPOSIT varchar(2),
    DESCRSIT varchar(60),
    constraint PKSITUACAO primary key (CODIGOSIT)
);

create table TERCEIRO (
    CODIGOTERC integer not null,
    NUMEROINSCRINSS varchar(20),
    NOMETERC varchar(100),
    APELIDOTERC varchar(50),
    FOTOTERC blob,
    DATANASC date,
    SEXO smallint,
    ESTADOCIVIL smallint,
    GRAUINSTR smallint,
    NACIONALIDADE smallint,
    ANOCHEGADA smallint,
    TIPOVISTO smallint,
    CARTRNE varchar(20),
    VALIDRNE date,
    CPFTERC varchar(20),
    PISTERC varchar(20),
    DATACADPIS date,
    NUMEROCTPS varchar(20),
    SERIECTPS varchar(10),
    SIGLAESTADOCTPS varchar(2),
    EXPEDCTPS date,
    NUMERORG varchar(20),
    ORGEMISRG varchar(50),
    SIGLAESTADORG varchar(2),
    EMISSRG date,
    TITELEIT varchar(20),
    ZONATITELEIT varchar(10),
    SECAOTITELEIT varchar(10),
    CNHTERC varchar(20),
    CATEGCNH varchar(2),
    VALIDCNH date,
    CARTRESERV varchar(20),
    CATEGCARTRESERV varchar(10),
    DATAHORACADAST timestamp,
    EMITIRCARNE SIMNAO,
    FORMACARNE smallint,
    CODIGOIMPOSTO integer,
    VARIACAOIMPOSTO integer,
    CODIGOIMPOSTO13 integer,
    VARIACAOIMPOSTO13 integer,
    CODIGOCARGO integer,
    CODIGOCONSELHO integer,
    NUMEROREGIST varchar(20),
    DATAREGIST date,
    LOGRADTERC varchar(50),
    ENDERTERC varchar(50),
    COMPLENDER varchar(50),
    NUMEROENDER integer,
    BAIRROTERC varchar(50),
    SIGLAESTADO varchar(2),
    CODIGOMUNIC integer,
    CEPTERC varchar(10),
    DDDFONE varchar(10),
    NUMEROFONE varchar(20),
    RAMALFONE varchar(10),
    ENDERELETR varchar(100),
    CATEGORIA varchar(2),
    CODIGOTIPOCONTR integer,
    SALCARNE numeric(18,2),
    MULTVINCTERC SIMNAO,
    FORMACALCULOIRRF smallint,
    OBSERVTERC varchar(2000),
    constraint PKTERCEIRO primary key (CODIGOTERC)
);

create table TIPOCONTRATO (
    CODIGOTIPOCONTR integer not null,
    TIPOCONTR varchar(2),
    DESCRTIPOCONTR varchar(60),
    CATEGORIA varchar(2),
    CALCULAINSS SIMNAO,
    CALCULAINSSEMP SIMNAO,
    CALCULAIRRF SIMNAO,
    CALCULAFGTS SIMNAO,
    PERCFGTS numeric(18,4),
    PERCADICFGTS numeric(18,4),
    CALCULAPIS SIMNAO,
    CONSTARAIS SIMNAO,
    CODIGODIRFERIAS integer,
    CODIGOTABINSS integer,
    CONSTACAGED SIMNAO,
    CONSTASEFIP SIMNAO,
    PROPORCCALCULO13DIA SIMNAO,
    PROPORCCALCULOFERIASDIA SIMNAO,
    CALCULAVALETRANSP SIMNAO,
    CATEGESOCIAL smallint,
    constraint PKTIPOCONTRATO primary key (CODIGOTIPOCONTR)
);

create table TIPOCONTRATOEMPRESA (
    CODIGOEMPRESA integer,
    CODIGOTIPOCONTR integer
);
