-- Rental contracts, programmed entries, receipts, titles, remittances and service invoices.

create table BOLETO (
    CODIGOESCRIT integer not null,
    CODIGOBOLETO integer not null,
    CODIGOEMPRESACFGBOLETO integer,
    CODIGOPESSOAFIN integer,
    VALORRECEBIDO numeric(18,2),
    VALORABATIMENTO numeric(18,2),
    VALORDESCONTO numeric(18,2),
    VALORDESPESACOBRANCA numeric(18,2),
    VALORDOCUMENTO numeric(18,2),
    VALORIOF numeric(18,2),
    VALORMORAJUROS numeric(18,2),
    VALOROUTRASDESPESAS numeric(18,2),
    VALOROUTROSCREDITOS numeric(18,2),
    DATAABATIMENTO date,
    DATABAIXA date,
    DATADESCONTO date,
    DATACREDITO date,
    DATADOCUMENTO date,
    DATAMORAJUROS date,
    DATAOCORRENCIA date,
    DATAPROCESSAMENTO timestamp,
    DATAPROTESTO date,
    DATAVENCIMENTO date,
    DESCRICAOOCORRENCIAORIGINAL varchar(200),
    MOTIVOREJEICAOCOMANDO varchar(200),
    OCORRENCIAORIGINAL varchar(50),
    REFERENCIA varchar(50),
    ACEITEDOCUMENTO smallint,
    DESCRICAOMOTIVOREJEICAOCOMANDO varchar(200),
    ESPECIEDOCUMENTO varchar(20),
    NUMERODOCUMENTO varchar(30),
    SEUNUMERO varchar(30),
    NOSSONUMERO varchar(30),
    LINHADIGITAVEL varchar(60),
    CODIGODEBARRA varchar(60),
    AGENCIACODIGOCEDENTE varchar(40),
    CODIGOBANCOCOMDIGITO varchar(10),
    NOMEBANCO varchar(100),
    NUMEROBANCARIO varchar(40),
    DIGITONOSSONUMERO varchar(2),
    constraint PKBOLETO primary key (CODIGOESCRIT, CODIGOBOLETO)
);

create table CONTRATO (
    CODIGOESCRIT integer not null,
    CODIGOCONTRATO integer not null,
    CODIGOIMOVEL integer,
    CODIGOPESSOAFIN integer,
    BAIXADO SIMNAO,
    DTBAIXA date,
    constraint PKCONTRATO primary key (CODIGOESCRIT, CODIGOCONTRATO)
);

create table CONTRATOCONFIGURACAO (
    CODIGOESCRIT integer not null,
    CODIGOCONTRATO integer not null,
    DTREPASSE integer,  -- day of the month
    DTVENCBONIF integer,  -- day of the month
    DTVENCIMENTO integer,  -- day of the month
    DTVENCMULTA integer,  -- day of the month
    IRRF SIMNAO,
    REPASSE smallint,
    VENCIMENTO smallint,
    CONSIDERA smallint,
    constraint PKCONTRATOCONFIGURACAO primary key (CODIGOESCRIT, CODIGOCONTRATO)
);

create table CONTRATOEVENTOCALC (
    CODIGOESCRIT integer not null,
    CODIGOCONTRATO integer not null,
    CODIGOEVENTOCALC integer not null,
    DSEVENTOCALC varchar(100),
    REGRACALCULO varchar(4000),  -- formula
    CODIGOEVENTO integer,
    constraint PKCONTRATOEVENTOCALC primary key (CODIGOESCRIT, CODIGOCONTRATO, CODIGOEVENTOCALC)
);

create table CONTRATOIMAGEM (
    CODIGOESCRIT integer not null,
    CODIGOCONTRATO integer not null,
    SEQ integer not null,
    FOTOPEQUENA blob,
    FOTOGRANDE blob,
    COMENTARIO varchar(2000),
    constraint PKCONTRATOIMAGEM primary key (CODIGOESCRIT, CODIGOCONTRATO, SEQ)
);

create table CONTRATOLOCACAO (
    CODIGOESCRIT integer not null,
    CODIGOCONTRATO integer not null,
    CODIGOCONTRATOLOCACAO integer not null,
    DTCONTRATOFIM date,
    DTVIGFIM date,
    DTVIGINI date,
    PERCMULTA double precision,
    VLRALUGUEL numeric(18,2),
    VLRBONIFICACAO numeric(18,2),
    VLRTAXADMIN numeric(18,2),
    VLRMULTACONTRATUAL numeric(18,2),
    PERTAXADMIN double precision,
    DTCONTRATOINI date,
    constraint PKCONTRATOLOCACAO primary key (CODIGOESCRIT, CODIGOCONTRATO, CODIGOCONTRATOLOCACAO)
);

create table EMPRESACFGBOLETO (
    CODIGOESCRIT integer not null,
    CODIGOEMPRESACFGBOLETO integer not null,
    CARTEIRA integer,
    CODIGOCONTABANC integer,
    NOSSONUMERO integer,  -- the last one used; after a renegotiation the next one
    LOCALDEPAGAMENTO varchar(200),
    INSTRUCOES varchar(2000),
    TIPOPROTESTO smallint,
    DIASPROTESTAR integer,
    TIPOMULTA smallint,
    TAXAMULTA double precision,
    TIPOJURO smallint,
    TAXAJURO double precision,
    TARIFABANCARIA numeric(18,2),
    CONVENIOBANCO varchar(30),
    CONVENIOBANCOREMESSA varchar(30),
    CODIGOCEDENTE varchar(30),
    DIGITOCODIGOCEDENTE varchar(2),
    DETALHAREVENTOSBOLETOREMESSA smallint,
    TIPOCOBRANCA smallint,
    EMISSAOBOLETO smallint,
    ACEITE smallint,
    ESPECIETITULO smallint,
    constraint PKEMPRESACFGBOLETO primary key (CODIGOESCRIT, CODIGOEMPRESACFGBOLETO)
);

create table EVENTO (
    CODIGOEVENTO integer not null,
    DESCREVENTO varchar(100),
    CODIGOESTRUT varchar(20),  -- groups of two digits: 03.01.01
    TIPOCLASSIFICACAO smallint,
    CLASSIFICACAO varchar(60),  -- follows OPCAOSISTEMA.MASCEVENTO
    DSEVENTO varchar(60),
    IMOBILIARIA smallint default 0 not null,
    INQUILINO smallint default 0 not null,
    PROPRIETARIO smallint default 0 not null,
    PIS smallint default 0,
    CONFIS smallint default 0,
    IRPJ smallint default 0,
    CSLL smallint default 0,
    ISS smallint default 0,
    IRRF smallint default 0,
    VLRALUGUEL smallint default 0,  -- a flag, not an amount
    VLRCOMISSAO smallint default 0,  -- a flag, not an amount
    VLRIRRF smallint default 0,  -- a flag, not an amount
    OBS varchar(100),
    CODIGOCONTAINQ integer,
    CODIGOCONTAPRO integer,
    CODIGOSERVICONOTA integer,
    TAXAMULTAEVENTO numeric(18,2) default 0 not null,
    TAXAJUROEVENTO numeric(18,2) default 0 not null,
    TIPOEVENTO smallint,
    CODIGOPROCED integer,
    REFEREVENTO smallint,
    INCIDESOCIALIRRF smallint,
    CODIGOEVENTOESOCIAL varchar(30),
    constraint PKEVENTO primary key (CODIGOEVENTO)
);

create table INDICEREAJUST (
    CODIGOINDICEREAJUST integer not null,
    DSINDICEREAJUST varchar(60) not null,
    constraint PKINDICEREAJUST primary key (CODIGOINDICEREAJUST)
);

create table INDICEVALOR (
    CODIGOINDICEREAJUST integer not null,
    SEQ integer not null,
    MES date,  -- first day of the month
    MENSAL numeric(18,6),
    BIMESTRAL numeric(18,6),
    TRIMESTRAL numeric(18,6),
    QUADRIMESTRAL numeric(18,6),
    SEMESTRAL numeric(18,6),
    ANUAL numeric(18,6),
    constraint PKINDICEVALOR primary key (CODIGOINDICEREAJUST, SEQ)
);

create table IRRF (
    CODIGOIRRF integer not null,
    VALORIGNORADO numeric(18,2),
    constraint PKIRRF primary key (CODIGOIRRF)
);

create table IRRFFAIXA (
    CODIGOIRRF integer not null,
    VALORINICIAL numeric(18,2) not null,
    VALORFINAL numeric(18,2),  -- null = without end
    ALIQUOTA double precision,
    DESCONTO numeric(18,2),
    constraint PKIRRFFAIXA primary key (CODIGOIRRF, VALORINICIAL)
);

create table LCTOFIXO (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    SEQ integer not null,
    OBS varchar(2000),
    LCTOINQUI smallint,
    CODIGOEVENTO integer,
    DTLANCAMENTO date,
    DTREFERENCIA date,
    VLREVENTO numeric(18,2),
    GERARRECIBOISOLADO smallint,
    CODIGORECIBO integer,  -- null until a receipt takes it
    constraint PKLCTOFIXO primary key (CODIGOESCRIT, CODIGOIMOVEL, SEQ)
);

create table LCTOPROGRAMADO (
    CODIGOESCRIT integer not null,
    CODIGOIMOVEL integer not null,
    SEQ integer not null,
    OBS varchar(2000),
    LCTOINQUILINO smallint,
    LCTOPROP smallint,
    LCTOVAGO smallint,
    DTINICIO date,
    DTFIM date,
    PERIODICIDADE smallint,
    CALCPORP smallint,
    VLREVENTO numeric(18,2),
    EVINQUILINO integer,
    EVREPASSE integer,
    EVIMOVELVAGO integer,
    EVDIFERENCA integer,
    EVPROPRIETARIO integer,
    constraint PKLCTOPROGRAMADO primary key (CODIGOESCRIT, CODIGOIMOVEL, SEQ)
);

create table NOTAPROMISSORIA (
    CODIGOESCRIT integer not null,
    CODIGONOTAPROMISSORIA integer not null,
    VALORPROMISSORIA numeric(18,2),
    DATAEMISSAO date,
    DATAVENCIMENTO date,
    CODIGOPESSOAFIN integer,
    NUMERONOTAPROMISSORIA integer,
    constraint PKNOTAPROMISSORIA primary key (CODIGOESCRIT, CODIGONOTAPROMISSORIA)
);

create table NOTASERVICO (
    CODIGOESCRIT integer not null,
    SERIENOTASERV varchar(4) not null,
    NUMERONOTASERV integer not null,
    CODIGOPESSOAFIN integer,
    DATAEMISSAONOTA date,
    PERIODONOTA varchar(20),
    CANCELADANOTA SIMNAO,
    OBSERVNOTA varchar(200),
    VALORBRUTO numeric(18,2),
    VALORIMPOSTO numeric(18,2),
    VALORLIQUIDO numeric(18,2),
    constraint PKNOTASERVICO primary key (CODIGOESCRIT, SERIENOTASERV, NUMERONOTASERV)
);

create table NOTASERVICOIMPOSTO (
    CODIGOESCRIT integer not null,
    SERIENOTASERV varchar(4) not null,
    NUMERONOTASERV integer not null,
    TIPOIMPOSTO smallint not null,
    BASEIMPOSTO numeric(18,2),
    ALIQUOTAIMPOSTO double precision,
    VALORIMPOSTO numeric(18,2),
    constraint PKNOTASERVICOIMPOSTO primary key (CODIGOESCRIT, SERIENOTASERV, NUMERONOTASERV, TIPOIMPOSTO)
);

create table NOTASERVICOITEM (
    CODIGOESCRIT integer not null,
    SERIENOTASERV varchar(4) not null,
    NUMERONOTASERV integer not null,
    ITEMNOTASERV integer not null,
    CODIGOSERVICONOTA integer,
    OBSERVNOTAITEM varchar(20),
    VALORSERVICONOTA numeric(18,2),
    constraint PKNOTASERVICOITEM primary key (CODIGOESCRIT, SERIENOTASERV, NUMERONOTASERV, ITEMNOTASERV)
);

create table RECIBO (
    CODIGOESCRIT integer not null,
    CODIGORECIBO integer not null,
    CODIGOIMOVEL integer,
    CODIGOCONTRATO integer,  -- 0 = vacant
    CODIGOCONTRATOLOCACAO integer,
    DTLANCAMENTO timestamp,
    DTREFERENCIA date,
    DTVENCIMENTO date,
    DTVENCMULT date,
    DTVENCBONIF date,
    DTREPASSE date,
    VLRALUGUEL numeric(18,2),
    VLRBONIFICADO numeric(18,2),
    VLRMULTA numeric(18,2),
    VLREPASSE numeric(18,2),
    RESCISAO smallint default 0,
    LCTSYS smallint,
    SERIENOTASERV varchar(4),  -- the last invoice of its lines
    NUMERONOTASERV integer,
    constraint PKRECIBO primary key (CODIGOESCRIT, CODIGORECIBO)
);

create table RECIBOEVENTO (
    CODIGOESCRIT integer not null,
    CODIGORECIBO integer not null,
    SEQ integer not null,
    CODIGOPESSOAFIN integer,
    CODIGOEVENTO integer,
    OPERACAO smallint,  -- 1, -1
    VLRLANC numeric(18,2),
    DTLANCAMENTO timestamp,
    DATAHORAALTER timestamp,
    TIPOPESSOA smallint,
    OBSERVACAO varchar(2000),
    SERIENOTASERV varchar(4),  -- null until invoiced
    NUMERONOTASERV integer,  -- null until invoiced
    constraint PKRECIBOEVENTO primary key (CODIGOESCRIT, CODIGORECIBO, SEQ)
);

create table RECIBOTITULOS (
    CODIGOESCRIT integer not null,
    CODIGORECIBO integer not null,
    CODIGOTITULO integer not null,
    CODIGOIMOVEL integer,
    CODIGOPESSOAFIN integer,
    TIPOPESSOA smallint,
    constraint PKRECIBOTITULOS primary key (CODIGOESCRIT, CODIGORECIBO, CODIGOTITULO)
);

create table REMDETTITULOS (
    CODIGOESCRIT integer not null,
    CODIGOCONTABANC integer not null,
    CODIGOREMESSA integer not null,
    SEQREMESSADETALHE integer not null,
    CODIGOTITULO integer not null,
    PERCENTUAL double precision,
    VALORJURO numeric(18,2),
    VALORMULTA numeric(18,2),
    VALORTARIFA numeric(18,2),
    OBSERVACAO varchar(2000),
    constraint PKREMDETTITULOS primary key (CODIGOESCRIT, CODIGOCONTABANC, CODIGOREMESSA, SEQREMESSADETALHE, CODIGOTITULO)
);

create table REMESSA (
    CODIGOESCRIT integer not null,
    CODIGOCONTABANC integer not null,
    CODIGOREMESSA integer not null,
    CODIGOCFGEMPRESAREM integer,
    DESCRREMESSA varchar(100),
    DATAREMESSA date,
    constraint PKREMESSA primary key (CODIGOESCRIT, CODIGOCONTABANC, CODIGOREMESSA)
);

create table REMESSADET (
    CODIGOESCRIT integer not null,
    CODIGOCONTABANC integer not null,
    CODIGOREMESSA integer not null,
    SEQREMESSADETALHE integer not null,
    CODIGOPESSOAFIN integer,
    CODIGORETORNO varchar(20),
    IDPAGAMENTO integer,
    TIPOTRANSFERENCIA smallint,
    VALORPAGAMENTO numeric(18,2),
    VALORJURO numeric(18,2),
    VALORMULTA numeric(18,2),
    VALORTARIFA numeric(18,2),
    DATAPAGAMENTO date,
    TIPOREPASSE smallint,
    GARANTIDO smallint default 0,
    CODIGOBANCO integer,
    CODIGOCONTABANCPES integer,
    CODIGOPESSOATITULAR integer,
    STATUS smallint default 0,
    constraint PKREMESSADET primary key (CODIGOESCRIT, CODIGOCONTABANC, CODIGOREMESSA, SEQREMESSADETALHE)
);

create table SERVICONOTAFISCAL (
    CODIGOSERVICONOTA integer not null,
    DESCRSERVICONOTA varchar(50) not null,
    COMPLDESCRSERVICO varchar(50),
    CALCULARIRRF SIMNAO not null,
    CALCULARPIS SIMNAO not null,
    CALCULARCOFINS SIMNAO not null,
    CALCULARCSLL SIMNAO not null,
    CALCULARISS SIMNAO not null,
    CODIGOMUNICIPAL varchar(15),
    constraint PKSERVICONOTAFISCAL primary key (CODIGOSERVICONOTA)
);

create table TITULOS (
    CODIGOESCRIT integer not null,
    CODIGOTITULO integer not null,
    CODIGOPESSOAFIN integer,
    DTVENCTO date,
    DATAREFERENCIA date,
    OPERACAO smallint,  -- 1, -1, 0
    SITUACAO smallint,  -- 0 open, 1 settled, 2 partly settled
    VLR numeric(18,2),
    constraint PKTITULOS primary key (CODIGOESCRIT, CODIGOTITULO)
);

create table TITULOSBAIXA (
    CODIGOESCRIT integer not null,
    CODIGOTITULO integer not null,
    CODIGOTITULOBAIXA integer not null,
    VLRNOMINAL numeric(18,2),
    VLRPAGO numeric(18,2),
    VLRBONIFICADO numeric(18,2),
    VLRDESCONTO numeric(18,2),
    VLRMULTA numeric(18,2),
    VLRJUROS numeric(18,2),
    VLRTARIFAS numeric(18,2),
    DTPAGAMENTO date,
    DTLANCAMENTO timestamp,
    CODIGOUSUARIO integer,
    OBSERVACAO varchar(2000),
    PAGADORTITULO smallint,
    constraint PKTITULOSBAIXA primary key (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA)
);

create table TITULOSBAIXAEVENTOS (
    CODIGOESCRIT integer not null,
    CODIGOTITULO integer not null,
    CODIGOTITULOBAIXA integer not null,
    CODIGOTITULOBAIXAEVENTO integer not null,
    CODIGOEVENTO integer,
    VLRLANC numeric(18,2),
    OPERACAO smallint,
    constraint PKTITULOSBAIXAEVENTOS primary key (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, CODIGOTITULOBAIXAEVENTO)
);

-- SEQ numbers the batch, whose titles share it.
create table TITULOSCARTEIRA (
    CODIGOESCRIT integer,
    SEQ integer,
    CODIGOTITULO integer,
    CODIGOPESSOAFIN integer,
    DATAPAGAMENTO date,
    OBSERVACAO varchar(2000)
);

create table TITULOSCHEQUE (
    CODIGOESCRIT integer not null,
    CODIGOCHEQUE integer not null,
    CODIGOTITULO integer not null,
    constraint PKTITULOSCHEQUE primary key (CODIGOESCRIT, CODIGOCHEQUE, CODIGOTITULO)
);
