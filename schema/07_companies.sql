-- Companies, establishments, partners, accountants, currencies and the municipal ISS tables.

create table ATIVESTADUAL (
    SIGLAESTADO varchar(2) not null,
    CODIGOATIVESTAD varchar(25) not null,
    DESCRATIVESTAD varchar(100) not null,
    constraint PKATIVESTADUAL primary key (SIGLAESTADO, CODIGOATIVESTAD)
);

-- The enterprise modules fill DESCRATIVFEDERAL, the real-estate modules DSATIVFEDERAL; a trigger copies one to the other.
create table ATIVFEDERAL (
    CODIGOATIVFEDERAL varchar(9) not null,
    DESCRATIVFEDERAL varchar(170),
    PERCPARTESAT numeric(18,2),
    DSATIVFEDERAL varchar(100),
    constraint PKATIVFEDERAL primary key (CODIGOATIVFEDERAL)
);

create table ATIVMUNIC (
    SIGLAESTADO varchar(2) not null,
    CODIGOMUNIC integer not null,
    CODIGOATIVMUNIC varchar(25) not null,
    DESCRATIVMUNIC varchar(100) not null,
    PERCALIQISS numeric(18,2) default 0 not null,
    constraint PKATIVMUNIC primary key (SIGLAESTADO, CODIGOMUNIC, CODIGOATIVMUNIC)
);

create table CAMPOISS (
    CODIGOCAMPO integer not null,
    NOME varchar(25) not null,
    DESCRISAO varchar(100) not null,
    AJUDA varchar(200) not null,
    TIPOCAMPO smallint not null,
    TIPOREGISTRO smallint,
    FORMATO varchar(20),
    NOMECONSULTA varchar(100),
    LOOKUPKEYFIELD varchar(50),
    LOOKUPRESULTFIELD varchar(50),
    TAGESPECIAL smallint default 0,
    CAPTIONSEPARADOR varchar(50),
    constraint PKCAMPOISS primary key (CODIGOCAMPO)
);

create table CAMPOVALORESISS (
    CODIGOCAMPO integer not null,
    CODIGOVERSAO integer not null,
    CODIGOVALOR bigint not null,
    VALOR varchar(250) not null,
    DESCRISAO varchar(250) not null,
    SIGLAESTADO varchar(2),  -- null = any
    CODIGOMUNIC integer,  -- null = any
    TIPOVALOR varchar(1) not null,
    constraint PKCAMPOVALORESISS primary key (CODIGOCAMPO, CODIGOVERSAO, CODIGOVALOR, VALOR)
);

create table CAMPOVERSAOISS (
    CODIGOCAMPO integer not null,
    CODIGOVERSAO integer not null,
    LANCAENTRADA SIMNAO not null,
    LANCASAIDA SIMNAO not null,
    LANCAENTRADARETIDA SIMNAO not null,
    TAMANHO smallint not null,
    ORDEM smallint not null,
    constraint PKCAMPOVERSAOISS primary key (CODIGOCAMPO, CODIGOVERSAO)
);

create table CERTIFICADOOUTORGA (
    CODIGOCERTIFICADOOUTORGA integer not null,
    NOMEOUTORGADO varchar(50),
    TIPOINSCR integer,
    INSCRFEDERAL varchar(18),
    CERTIFDIGITAL varchar(250) not null,
    CERTIFDIGITALVENC date,
    constraint PKCERTIFICADOOUTORGA primary key (CODIGOCERTIFICADOOUTORGA)
);

create table CEST (
    CODIGOCEST integer not null,
    NUMEROCEST varchar(9),
    constraint PKCEST primary key (CODIGOCEST)
);

create table CFGEMPRESAGEM (
    CODIGOEMPRESA integer not null,
    USAREFERENCIAPROD SIMNAO default '1' not null,
    MASCCLASSIFFISCALPROD varchar(12) default '9999.99.99' not null,  -- NCM mask
    USALINHAASSINATURA SIMNAO not null,
    CONTADORRESPCNPJ integer,
    TIPOINFCABECALHO smallint default 1 not null,  -- 3 prints the RG line
    TIPOASSINATURA smallint default 1 not null,
    LIMITEFOLHALIVRO integer default 500 not null,
    DESCRFOLHALIVRO varchar(20) default 'Folha' not null,
    USAGRUPESSOAPADRAO SIMNAO default '1' not null,
    LIVROMODELO7 SIMNAO default '1' not null,
    SOCIORESPCNPJ integer,
    CONTADORRESPPREENCHFEDERAL integer,
    TIPOENQUAD smallint default 1 not null,
    DESCRLIVRO varchar(10) default 'livro' not null,
    INICIOFOLHALIVRO smallint default 2 not null,
    USAPESSOACONTACTBAUTO SIMNAO default '1' not null,
    MASCGRUPOPRODUTO varchar(30) default '' not null,
    constraint PKCFGEMPRESAGEM primary key (CODIGOEMPRESA)
);

create table CFGNFSE (
    CODIGOCFGNFSE integer not null,
    DESCRICAO varchar(100),
    TIPOAMBIENTE varchar(10),
    SENHA varchar(450),
    CONFIGURACOES blob sub_type text,  -- lines name=value
    FOTOGRANDE blob,
    CERTSENHA varchar(450),
    constraint PKCFGNFSE primary key (CODIGOCFGNFSE)
);

create table CFGPADRAOPRODUTO (
    CODIGOEMPRESA integer not null,
    CODIGONCM varchar(12) not null,
    SEQ integer not null,
    CODIGOEXNCM integer,
    DACON varchar(1) default '1' not null,
    DACONTIPORECEITA smallint,
    DACONCODIGOESPEC varchar(10),
    DACONALIQPISENT numeric(18,4),
    DACONALIQCOFINSENT numeric(18,4),
    DACONALIQPISSAI numeric(18,4),
    DACONALIQCOFINSSAI numeric(18,4),
    CSTENTRADA integer default 50 not null,
    CSTSAIDA integer default 1 not null,
    TIPOCREDITO varchar(20) not null,
    TIPODEBITO varchar(20) not null,
    CONTACTBEFDDES varchar(10),
    CONTACTBEFDREC varchar(10),
    constraint PKCFGPADRAOPRODUTO primary key (CODIGOEMPRESA, CODIGONCM, SEQ)
);

create table CNAEESTAB (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOATIVFEDERAL varchar(9) not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    constraint PKCNAEESTAB primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOATIVFEDERAL, DATAINICIAL)
);

create table CNAEESTABPREPOND (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    CODIGOATIVFEDERAL varchar(9) not null,
    DATAINICIAL date not null,
    DATAINIPREPOND date not null,
    DATAFIMPREPOND date,
    constraint PKCNAEESTABPREPOND primary key (CODIGOEMPRESA, CODIGOESTAB, CODIGOATIVFEDERAL, DATAINICIAL, DATAINIPREPOND)
);

create table CONTADOR (
    CODIGOCONT integer not null,
    NOMECONT varchar(100),
    TITULOPROFIS varchar(100),
    INSCRFEDERAL varchar(20),
    TIPOINSCR smallint,
    NUMERORG varchar(30),
    ORGAOEMISSORRG varchar(20),
    SIGLAESTADORG varchar(2),
    NUMEROREG varchar(30),
    ASSINATURA blob,
    constraint PKCONTADOR primary key (CODIGOCONT)
);

create table COTACAO (
    CODIGOMOEDA integer not null,
    DATACOTACAO date not null,  -- monthly rates: first day of the month
    VALORCOTACAO numeric(18,8) not null,
    VALORCOTACAOVENDA numeric(18,8),
    constraint PKCOTACAO primary key (CODIGOMOEDA, DATACOTACAO)
);

create table EMPRESA (
    CODIGOEMPRESA integer not null,
    NOMEEMPRESA varchar(100) not null,
    LOGOTIPOEMPRESA blob,
    MARCADAGUAEMPRESA blob,
    HORACENT SIMNAO,
    constraint PKEMPRESA primary key (CODIGOEMPRESA)
);

create table EMPRESASEGMENTO (
    CODIGOEMPRESA integer not null,
    DATAINICIOSEGMENTO date not null,
    SEQ integer not null,
    CODIGOESTAB integer,
    CODIGOSEGMENTO integer not null,
    OBSERVACAOSEGMENTO varchar(100),
    DATAFIMSEGMENTO date,
    CODIGOUSUARIO integer,
    DATAHORAALTERACAO timestamp,
    constraint PKEMPRESASEGMENTO primary key (CODIGOEMPRESA, DATAINICIOSEGMENTO, SEQ)
);

create table ESTAB (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    SOCIEDADECONTAPARTICIPACAO SIMNAO not null,
    SIGLAESTADO varchar(2) not null,
    CODIGOMUNIC integer not null,
    INSCRFEDERAL varchar(18) not null,
    NOMEESTAB varchar(100) not null,
    DATAINICIAL date not null,
    NOMEESTABCOMPLETO varchar(300) not null,
    NOMEFANTASIA varchar(55),
    APELIDOESTAB varchar(10) not null,
    CEPENDERESTAB varchar(10),
    CODIGOTIPOLOGRAD integer not null,
    ENDERECOESTAB varchar(40) not null,
    NUMENDERESTAB integer default 0 not null,  -- 0 = without number
    COMPLENDERESTAB varchar(50),
    BAIRROENDERESTAB varchar(30),
    DATAALTERENDER date,
    DDDFONE smallint,
    DDDFAX smallint,
    NUMEROFONE integer,
    NUMEROFAX integer,
    CAIXAPOSTAL integer,
    SIGLAESTADOCXP varchar(2),
    CEPCAIXAPOSTAL varchar(10),
    EMAIL varchar(100),
    EMAILDPO varchar(100),
    PAGINAINTERNET varchar(100),
    DATAINICIOATIV date not null,
    DATAENCERATIV date default '2100-12-31' not null,  -- 31/12/2100 = still active
    INSCRICAOSCP varchar(14),
    TIPOINSCR smallint not null,  -- 1 CPF, 2 CNPJ, 3 CNO
    CPFRESPCNO varchar(18),
    CAEPF integer,  -- 2 = rural producer
    INSCRCAEPF varchar(14),
    INSCRFEDERALPRODRURAL varchar(18),
    SUFRAMA varchar(9),
    CODIGONATURJURID integer default 9999 not null,
    CODIGOATIVFEDERAL varchar(9) default '9999-9/99',
    DESCRATIVFEDESTAB varchar(200),
    DATAALTERATIVFED date,
    TIPOREGIST smallint default 0 not null,
    NUMEROREGIST varchar(50),
    DATAREGIST date not null,
    OBSERVREGIST varchar(150),
    INSCRESTAD varchar(25),
    CODIGOATIVESTAD varchar(25),
    INSCRMUNIC varchar(25),
    CODIGOATIVMUNIC varchar(25),
    DESCRATIVESTESTAB varchar(100),
    INSCRIMOBILIARIA varchar(19),
    ESPECIEESTAB varchar(30),
    INSCRBANCOCENTRAL varchar(20),
    INSCRSUSEP varchar(20),
    INSCRCVM varchar(20),
    DESCRATIVMUNESTAB varchar(100),
    CODIGOTABFERIADO integer,
    VALORNOMINALCOTAS numeric(18,2) default 0 not null,
    CAPITALSOCIAL numeric(18,2) default 0,
    PORTEEMPRESA smallint default 0 not null,
    NOMEAUDITOR varchar(100),
    CVMAUDITOR varchar(50),
    INSCRFEDERALAUDITOR varchar(18),
    CODIGOCATEGEMPRESACLIENTE integer,
    TIPOALTERACAOESOCIAL smallint,
    CERTIFICADO varchar(4000),
    STATUSSINCVYK smallint default 0,  -- 0 not sent, 1 sent, 2 to be sent again
    constraint PKESTAB primary key (CODIGOEMPRESA, CODIGOESTAB)
);

create table ESTABHISTORICO (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    DATAHISTORICO date not null,
    NOMEESTABCOMPLETO varchar(300) not null,
    NOMEFANTASIA varchar(55),
    TIPOINSCR smallint not null,  -- 1 CPF, 2 CNPJ, 3 CNO
    INSCRFEDERAL varchar(18) not null,
    CODIGOTIPOLOGRAD integer not null,
    ENDERECOESTAB varchar(40) not null,
    NUMENDERESTAB integer not null,
    COMPLENDERESTAB varchar(50),
    BAIRROENDERESTAB varchar(30),
    SIGLAESTADO varchar(2) not null,
    CODIGOMUNIC integer not null,
    CEPENDERESTAB varchar(10),
    CODIGOATIVFEDERAL varchar(9) not null,
    DESCRATIVFEDESTAB varchar(200),
    NUMEROREGIST varchar(50),
    DATAREGIST date,
    INSCRESTAD varchar(25),
    CODIGOATIVESTAD varchar(25),
    DESCRATIVESTESTAB varchar(100),
    CODIGOATIVMUNIC varchar(25),
    DESCRATIVMUNESTAB varchar(100),
    constraint PKESTABHISTORICO primary key (CODIGOEMPRESA, CODIGOESTAB, DATAHISTORICO)
);

create table ESTABHISTORICOSOC (
    CODIGOEMPRESA integer not null,
    CODIGOSOCIO integer not null,
    DATAHISTORICO date not null,
    constraint PKESTABHISTORICOSOC primary key (CODIGOEMPRESA, CODIGOSOCIO, DATAHISTORICO)
);

create table GRUPOEMPRESA (
    CODIGOEMPRESAPROC integer,
    CODIGOGRUPOPROC integer
);

create table HISTORICOEMPRESA (
    CODIGOEMPRESA integer not null,
    CODIGOESTAB integer not null,
    SEQ integer not null,
    DATAEVENTO date not null,
    TIPOEVENTO smallint not null,
    MOTIVO smallint not null,
    ANOTACOES varchar(140),
    CODIGOUSUARIO integer not null,
    DATAHORALCTO timestamp not null,
    constraint PKHISTORICOEMPRESA primary key (CODIGOEMPRESA, CODIGOESTAB, SEQ)
);

create table MOEDA (
    CODIGOMOEDA integer not null,
    NOMEMOEDA varchar(30) not null,
    TIPOCOTACAO smallint default 7 not null,
    TIPOMOEDA smallint default 1 not null,
    NUMERODECIMAL integer default 2,
    CODIGOBCB varchar(3),
    CIFRAOMOEDA varchar(10),
    SIMBOLOMOEDA varchar(10),
    NOMESINGULAR varchar(20),
    NOMEPLURAL varchar(20),
    constraint UNQMOEDA unique (CODIGOBCB),
    constraint PKMOEDA primary key (CODIGOMOEDA)
);

create table NATURJURIDICA (
    CODIGONATURJURID integer not null,
    DESCRNATURJURID varchar(100) not null,
    constraint PKNATURJURIDICA primary key (CODIGONATURJURID)
);

create table ORGAOEMISSOR (
    CODIGOORGAOEMISSOR integer not null,
    SIGLAORGAOEMISSOR varchar(10) not null,
    DESCRORGAOEMISSOR varchar(50) not null,
    constraint PKORGAOEMISSOR primary key (CODIGOORGAOEMISSOR)
);

create table ORGAOEMISSOREMPRESA (
    CODIGOEMPRESA integer not null,
    CODIGOORGAOEMISSOR integer not null,
    constraint PKORGAOEMISSOREMPRESA primary key (CODIGOEMPRESA, CODIGOORGAOEMISSOR)
);

create table OUTORGADO (
    CODIGOEMPRESA integer not null,
    CODIGOCERTIFICADOOUTORGA integer not null,
    INICIOVIGENCIA date not null,
    FINALVIGENCIA date not null,
    GRUPOS varchar(50) not null,  -- numbers joined by "; "
    constraint PKOUTORGADO primary key (CODIGOEMPRESA, CODIGOCERTIFICADOOUTORGA)
);

create table PARTICIPANTE (
    CODIGOEMPRESA integer not null,
    CODIGOPART integer not null,
    NOME varchar(100) not null,
    TIPO smallint default 1 not null,
    SIGLAESTADO varchar(2) not null,
    CODIGOMUNIC integer,
    INSCRFEDERAL varchar(18),
    INSCRESTAD varchar(25),
    INSCRESTADSUBST varchar(25),
    INSCRMUNIC varchar(25),
    PISPASEP varchar(14),
    SUFRAMA varchar(9),
    CODIGORELAC integer default 1 not null,
    DATAINICIAL date not null,
    DATAFINAL date,
    constraint PKPARTICIPANTE primary key (CODIGOEMPRESA, CODIGOPART)
);

create table PROCURADOR (
    CODIGOEMPRESA integer not null,
    CODIGOPROCURADOR integer not null,
    NOMEPROCURADOR varchar(50) not null,
    TIPOINSCR smallint not null,
    INSCRFEDERAL varchar(18) not null,
    DATAINIVIGENCIA date not null,
    DATAFIMVIGENCIA date not null,
    GRUPO varchar(20),
    EMAIL varchar(100),
    DDDFONE smallint,
    NUMEROFONE integer,
    constraint PKPROCURADOR primary key (CODIGOEMPRESA, CODIGOPROCURADOR)
);

create table SERVICOMUNICIPAL (
    ID integer not null,
    TIPO smallint not null,
    CODIGO varchar(15),
    DESCRICAO varchar(250),
    SIGLAESTADO varchar(2),
    CODIGOMUNIC integer,
    CODIGOMUNICIPIO integer,
    constraint PKSERVICOMUNICIPAL primary key (ID, TIPO)
);

create table SISTEMAISS (
    CODIGOSISTEMA integer not null,
    DESCRISAO varchar(73) not null,
    constraint PKSISTEMAISS primary key (CODIGOSISTEMA)
);

create table SOCIO (
    CODIGOEMPRESA integer not null,
    CODIGOSOCIO integer not null,
    DATANASC date,
    NOMESOCIO varchar(100),
    DESCRCARGO varchar(100),
    INSCRFEDERAL varchar(20),
    TIPOINSCR smallint,  -- 1 CPF, 2 CNPJ, 3 CNO
    NUMERORG varchar(30),
    CODIGOORGAOEMISSORRG integer,
    SIGLAESTADORG varchar(2),
    DATAINICIOSOCIO date,
    DATAFIMSOCIO date default '2100-12-31',  -- 31/12/2100 while partner
    PARTICIPAASSIS SIMNAO,
    ORDEMASSIS integer,
    CODIGOTIPOLOGRAD integer,
    ENDERECOSOCIO varchar(100),
    NUMENDERSOCIO integer,
    COMPLENDERSOCIO varchar(50),
    BAIRROENDERSOCIO varchar(50),
    SIGLAESTADO varchar(2),
    CODIGOMUNIC integer,
    CEPENDERSOCIO varchar(10),
    DDDFONE varchar(10),
    NUMEROFONE varchar(20),
    RAMAL varchar(10),
    DDDFAX varchar(10),
    NUMEROFAX varchar(20),
    EMAIL varchar(1000),
    RESPLEGAL SIMNAO,
    TIPOSOCIO smallint,
    QUALIFICACAO smallint,
    PERCENTCOTAS numeric(18,4),
    QUANTCOTAS numeric(18,4),
    DECLARAFISICAESCRIT smallint,
    QUALIFICACAOSOCIO smallint,
    SOCIOOSTENSIVO SIMNAO,
    NUMEROINSCRINSS varchar(20),
    PISSOCIO varchar(20),
    DATARG date,
    TITULOELEITORNUMERO varchar(20),
    TITULOELEITORZONA varchar(10),
    TITULOELEITORSECAO varchar(10),
    SIGLAESTADONASC varchar(2),
    CODIGOMUNICNASC integer,
    NACIONALIDADE smallint,
    GRAUINSTR smallint,
    FORMACAO varchar(50),
    ESTADOCIVIL smallint,
    REGIMECASAMENTO smallint,
    MAIORMENORIDADE smallint,  -- 1 of age, 2 minor
    NOMEREPRESLEGAL varchar(100),
    CPFRESPRESLEGAL varchar(20),
    QUALIFRESPRESLEGAL smallint,
    constraint PKSOCIO primary key (CODIGOEMPRESA, CODIGOSOCIO)
);

create table SPEDFIS0206 (
    CODCOMB integer not null,
    DESCRCOMB varchar(60) not null,
    constraint PKSPEDFIS0206 primary key (CODCOMB)
);

create table TABELASPED (
    CODIGOTABSPED varchar(40) not null,  -- 4.3.07.00: the first six characters are the group
    DESCRTABSPED varchar(4000) not null,
    CODIGOTABSPEDGRUPO varchar(15) not null,
    TIPOREGISTRO smallint default 3 not null,  -- 3 = can be chosen
    ORIGEMDADO smallint default 2 not null,
    constraint PKTABELASPED primary key (CODIGOTABSPED)
);

create table TABELASPEDGRUPO (
    CODIGOTABSPEDGRUPO varchar(15) not null,
    DESCRTABSPEDGRUPO varchar(150) not null,
    constraint PKTABELASPEDGRUPO primary key (CODIGOTABSPEDGRUPO)
);

create table TABELASPEDVIGENCIA (
    CODIGOTABSPED varchar(40) not null,
    ESCRITURACAOINI date not null,
    ESCRITURACAOFIM date,
    NCMTABSPED varchar(300),
    ALIQPIS numeric(18,4),
    ALIQCOFINS numeric(18,4),
    constraint PKTABELASPEDVIGENCIA primary key (CODIGOTABSPED, ESCRITURACAOINI)
);

create table TIPOLOGRADOURO (
    CODIGOTIPOLOGRAD integer not null,
    DESCRTIPOLOGRAD varchar(15),
    SIGLA varchar(10),
    constraint PKTIPOLOGRADOURO primary key (CODIGOTIPOLOGRAD)
);

create table TIPOLOGRADOUROEMPRESA (
    CODIGOEMPRESA integer not null,
    CODIGOTIPOLOGRAD integer not null,
    constraint PKTIPOLOGRADOUROEMPRESA primary key (CODIGOEMPRESA, CODIGOTIPOLOGRAD)
);

create table VERSAOISS (
    CODIGOVERSAO integer not null,
    CODIGOSISTEMA integer not null,
    VERSAO integer not null,
    DESCRISAO varchar(73) not null,
    constraint PKVERSAOISS primary key (CODIGOVERSAO)
);
