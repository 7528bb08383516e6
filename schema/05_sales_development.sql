-- Sales with their instalments, commissions and transfers; works, stock, invoices and costs of developments.

-- A single row, CHAVE 1.
create table CONFIGRET (
    CHAVE varchar(1) default '1' not null,
    ALIQRET numeric(18,2),
    ALIQPIS numeric(18,2),
    ALIQCOFINS numeric(18,2),
    ALIQIRPJ numeric(18,2),
    ALIQCSLL numeric(18,2),
    CODIGORECEITARET varchar(4) not null,
    constraint PKCONFIGRET primary key (CHAVE)
);

create table EMPREENDIMENTORETEFD1800 (
    CODIGOEFD1800 integer not null,
    CODIGOESCRIT integer,
    CODIGOEMPREEND integer,
    COMPETENCIARET date,
    VALORRECEBIDO numeric(18,2),
    VALORJUROMULTAACRESC numeric(18,2),
    BASECALCRET numeric(18,2),
    ALIQRET double precision,
    VALORRET double precision,
    DATARECOLHIMENTOUNIFICADO date,
    CODIGORECEITARET varchar(10),
    constraint PKEMPREENDIMENTORETEFD1800 primary key (CODIGOEFD1800)
);

create table ESTOQUE (
    CODIGOESCRIT integer not null,
    CODIGOESTOQUE integer not null,
    DESCRESTOQUE varchar(100),
    CODIGOEMPREEND integer,
    constraint PKESTOQUE primary key (CODIGOESCRIT, CODIGOESTOQUE)
);

create table ESTOQUEMOVIMENTO (
    CODIGOESCRIT integer not null,
    CODIGOESTOQUE integer not null,
    CODIGOMVTOESTOQUE integer not null,
    DATAMVTOESTOQUE date,
    CODIGOINSUMO integer,
    QUANTIDADEMVTO numeric(18,4),
    VALORCUSTOOPERACIONALUNIT numeric(18,6),
    VALORCUSTOMEDIOUNIT double precision,
    TIPOMVTOESTOQUE smallint,  -- -3..3: above 0 leaves the stock
    constraint PKESTOQUEMOVIMENTO primary key (CODIGOESCRIT, CODIGOESTOQUE, CODIGOMVTOESTOQUE)
);

create table INSUMO (
    CODIGOINSUMO integer not null,
    DESCRINSUMO varchar(100),
    CLASSIFINSUMO smallint,  -- 0 cost, 1 expense
    TIPOINSUMO smallint,  -- 1 = material
    CODIGOINSUMOGRUPO integer,
    CREDITOPISCOFINS smallint default 0,
    CODIGOUNIDADEMEDIDA integer,
    constraint PKINSUMO primary key (CODIGOINSUMO)
);

create table INSUMOGRUPO (
    CODIGOINSUMOGRUPO integer not null,
    CLASSIFGRUPO varchar(30),
    DESCRGRUPO varchar(100),
    constraint PKINSUMOGRUPO primary key (CODIGOINSUMOGRUPO)
);

create table NOTAENTRADA (
    CODIGOESCRIT integer not null,
    CODIGONOTAENT integer not null,
    STATUSNOTA smallint,  -- 0 pending, 1 finished, 2 awaiting stock
    CODIGOPESSOAFIN integer,
    NUMERONOTA integer,
    ESPECIENOTA varchar(10),
    SERIENOTA varchar(10),
    DATAEMISSAONOTA date,
    CHAVEACESSO varchar(44),
    DATAENTRADANOTA date,
    CODIGOCONTA integer,
    VALORFRETE numeric(18,2),
    VALORFRETEPAGAR numeric(18,2),
    VALORSEGURO numeric(18,2),
    VALOROUTRADESPESA numeric(18,2),
    VALORDESCONTO numeric(18,2),
    VALORTOTALNOTA numeric(18,2),
    FORMAPGTONOTA smallint,
    TIPOVCTOPARC smallint,
    DIASVCTOPARC integer,
    QUANTIDADEPARC integer,
    PRIMEIROVCTOPARC date,
    ORIGEMDADO smallint,
    constraint PKNOTAENTRADA primary key (CODIGOESCRIT, CODIGONOTAENT)
);

create table NOTAENTRADACTB (
    CODIGOESCRIT integer not null,
    CODIGONOTAENT integer not null,
    FPRCHAVELCTOCTB integer not null,
    constraint PKNOTAENTRADACTB primary key (CODIGOESCRIT, CODIGONOTAENT, FPRCHAVELCTOCTB)
);

create table NOTAENTRADAITEM (
    CODIGOESCRIT integer not null,
    CODIGONOTAENT integer not null,
    CODIGONOTAENTITEM integer not null,
    CODIGOINSUMO integer,
    CODIGOUNIDADEMEDIDA integer,
    QUANTIDADE double precision,
    VALORUNITARIO double precision,
    VALORTOTALITEM numeric(18,2),
    VALORIPIITEM numeric(18,2),
    VALORICMSSTITEM numeric(18,2),
    VALORDESCONTOITEM numeric(18,2),
    VALORFRETENOTA numeric(18,2),
    VALORFRETEPAGARNOTA numeric(18,2),
    VALORSEGURONOTA numeric(18,2),
    VALOROUTRADESPESANOTA numeric(18,2),
    VALORDESCONTONOTA numeric(18,2),
    VALORCUSTOOPERACIONAL numeric(18,2),
    constraint PKNOTAENTRADAITEM primary key (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM)
);

create table NOTAENTRADAITEMMVTOESTOQUE (
    CODIGOESCRIT integer not null,
    CODIGONOTAENT integer not null,
    CODIGONOTAENTITEM integer not null,
    CODIGOESTOQUE integer not null,
    CODIGOMVTOESTOQUE integer not null,
    constraint PKNOTAENTRADAITEMMVTOESTOQUE primary key (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOESTOQUE, CODIGOMVTOESTOQUE)
);

create table NOTAENTRADAITEMRATEIO (
    CODIGOESCRIT integer not null,
    CODIGONOTAENT integer not null,
    CODIGONOTAENTITEM integer not null,
    CODIGOEMPREEND integer not null,
    CODIGOESTRUTURA integer not null,
    CODIGORATEIO integer not null,
    constraint PKNOTAENTRADAITEMRATEIO primary key (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOEMPREEND, CODIGOESTRUTURA, CODIGORATEIO)
);

create table NOTAENTRADAPARCELA (
    CODIGOESCRIT integer not null,
    CODIGONOTAENT integer not null,
    CODIGONOTAENTPARCELA integer not null,
    DATAVENCIMENTOPARC date,
    SALDOPAGAR numeric(18,2),
    SITUACAOPGTOPARC smallint,  -- 1 unpaid, 2 at least one payment
    DATAEMISSAOPARC date,
    VALORPARC numeric(18,2),
    constraint PKNOTAENTRADAPARCELA primary key (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTPARCELA)
);

create table NOTAENTRADAPARCELABAIXA (
    CODIGOESCRIT integer not null,
    CODIGONOTAENT integer not null,
    CODIGONOTAENTPARCELA integer not null,
    CODIGONOTAENTPARCELABAIXA integer not null,
    DATABAIXA date,
    VALORBAIXA numeric(18,2),
    VALORJUROS numeric(18,2),
    VALORMULTA numeric(18,2),
    VALORDESCONTO numeric(18,2),
    constraint PKNOTAENTRADAPARCELABAIXA primary key (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTPARCELA, CODIGONOTAENTPARCELABAIXA)
);

create table OBRA (
    CODIGOESCRIT integer not null,
    CODIGOOBRA integer not null,
    CODIGOEMPREEND integer,
    DESCROBRA varchar(100),
    DATAPREVINICIO date,
    DATAPREVFIM date,
    CODIGOEMPRESA integer,
    DESONERA smallint,  -- null and 0 differ
    ALIQUOTA double precision,
    CONTACTBEFD varchar(30),
    constraint PKOBRA primary key (CODIGOESCRIT, CODIGOOBRA)
);

create table OBRAFASE (
    CODIGOESCRIT integer not null,
    CODIGOOBRA integer not null,
    CODIGOFASE integer not null,  -- 1 = root
    TIPO smallint,  -- 1 group, 2 posting
    PERCENTPARTICIPACAO double precision,
    CLASSIFICACAO varchar(60),
    DESCRFASE varchar(100),
    DATAINICIOEXEC date,
    DATAFIMEXEC date,
    constraint PKOBRAFASE primary key (CODIGOESCRIT, CODIGOOBRA, CODIGOFASE)
);

create table OBRAFASEFOTO (
    CODIGOESCRIT integer not null,
    CODIGOOBRA integer not null,
    CODIGOFASE integer not null,
    SEQ integer not null,
    FOTOPEQUENA blob,
    FOTOGRANDE blob,
    COMENTARIO varchar(2000),
    constraint PKOBRAFASEFOTO primary key (CODIGOESCRIT, CODIGOOBRA, CODIGOFASE, SEQ)
);

create table OBRAFASERATEIO (
    CODIGOESCRIT integer not null,
    CODIGORATEIOOBRAFASE integer not null,
    CODIGOOBRA integer,
    CODIGOFASE integer,
    DATARATEIO date,
    QUANTIDADERATEIO numeric(18,4),
    VALORRATEIO numeric(18,2),
    CODIGOFASELCTO integer,
    QUANTIDADELCTO numeric(18,4),
    CODIGOESTOQUE integer,
    CODIGOMVTOESTOQUE integer,
    TIPOMVTOESTOQUE smallint,
    constraint PKOBRAFASERATEIO primary key (CODIGOESCRIT, CODIGORATEIOOBRAFASE)
);

create table OBRAORCAMENTO (
    CODIGOESCRIT integer not null,
    CODIGOOBRA integer not null,
    DATAORCAMENTO date not null,
    VALORTOTALORCADO numeric(18,2),
    CODIGOMOEDA integer,
    constraint PKOBRAORCAMENTO primary key (CODIGOESCRIT, CODIGOOBRA, DATAORCAMENTO)
);

create table OBRAORCAMENTOINSUMO (
    CODIGOESCRIT integer not null,
    CODIGOOBRA integer not null,
    DATAORCAMENTO date not null,
    SEQ integer not null,
    VALORTOTAL numeric(18,2),
    PERCENTINSUMO double precision,
    CODIGOFASE integer,
    CODIGOINSUMO integer,
    constraint PKOBRAORCAMENTOINSUMO primary key (CODIGOESCRIT, CODIGOOBRA, DATAORCAMENTO, SEQ)
);

create table RATEIO (
    CODIGOESCRIT integer not null,
    CODIGOEMPREEND integer not null,
    CODIGOESTRUTURA integer not null,
    CODIGORATEIO integer not null,
    DATARATEIO date,
    QUANTIDADERATEIO numeric(18,4),
    VALORRATEIO numeric(18,2),
    CODIGOESTRUTURALCTO integer,
    CODIGOMVTOESTOQUE integer,
    CODIGOESTOQUE integer,
    TIPOMVTOESTOQUE smallint,
    VALORCUSTOOPERACIONALUNIT numeric(18,6),
    CODIGOINSUMO integer,
    constraint PKRATEIO primary key (CODIGOESCRIT, CODIGOEMPREEND, CODIGOESTRUTURA, CODIGORATEIO)
);

-- A receipt outlives a cancelled settlement, so that its number is not given again.
create table RECIBORECEBPARCELA (
    CODIGOESCRIT integer not null,
    NUMERORECIBO integer not null,
    constraint PKRECIBORECEBPARCELA primary key (CODIGOESCRIT, NUMERORECIBO)
);

create table RECIBORECEBPARCELABAIXA (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOPARCELA integer not null,
    CODIGOBAIXA integer not null,
    NUMERORECIBO integer not null,
    constraint PKRECIBORECEBPARCELABAIXA primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA)
);

create table RECIBORECEBTOCOMISSAO (
    CODIGOESCRIT integer not null,
    NUMERORECIBO integer not null,
    constraint PKRECIBORECEBTOCOMISSAO primary key (CODIGOESCRIT, NUMERORECIBO)
);

create table RECIBORECEBTOCOMISSAOBAIXA (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOCOMISSAOREC integer not null,
    CODIGOBAIXA integer not null,
    NUMERORECIBO integer not null,
    constraint PKRECIBORECEBTOCOMISSAOBAIXA primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, CODIGOBAIXA)
);

create table UNIDADEMEDIDA (
    CODIGOUNIDADEMEDIDA integer not null,
    ABREVIATURA varchar(10),
    DESCRUNIDADE varchar(60),
    constraint PKUNIDADEMEDIDA primary key (CODIGOUNIDADEMEDIDA)
);

create table VENDA (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    TIPOVENDA smallint,
    DATAVENDA date,
    DATAVENDAFIM date,
    DATACANCELAMENTO date,  -- null = valid
    VALORTOTALVENDA numeric(18,2),
    VALORTOTALVENDARECALCULADO numeric(18,2),  -- 0 = not recalculated
    VALORTOTALCOMISSAO numeric(18,2),
    TIPOOPERACAOIMOBILIARIO smallint,
    NUMEROCONTRATO varchar(30),
    TIPOOPERACAOINCORPORACAO smallint,
    constraint PKVENDA primary key (CODIGOESCRIT, CODIGOVENDA)
);

-- Rows are inserted by position: no column may be added or moved.
create table VENDAAPURACAO (
    CODIGOESCRIT integer not null,
    COMPETENCIA date not null,
    INTEGRADO SIMNAO,
    constraint PKVENDAAPURACAO primary key (CODIGOESCRIT, COMPETENCIA)
);

create table VENDACOMISSAOPAGAR (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOCOMISSAOPAG integer not null,
    VALORCOMISSAO numeric(18,2),
    SITUACAODOC smallint,
    CODIGOPESSOAFIN integer,
    DATAVENCIMENTO date,
    CODIGOCOMISSAOREC integer,  -- the received commission that it is paid out of
    constraint PKVENDACOMISSAOPAGAR primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOPAG)
);

create table VENDACOMISSAOPAGARBAIXA (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOCOMISSAOPAG integer not null,
    CODIGOBAIXA integer not null,
    DATABAIXA date,
    VALORBAIXA numeric(18,2),
    VALORJURO numeric(18,2),
    VALORDESCONTO numeric(18,2),
    VALORMULTA numeric(18,2),
    OBSERVBAIXA varchar(2000),
    constraint PKVENDACOMISSAOPAGARBAIXA primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOPAG, CODIGOBAIXA)
);

create table VENDACOMISSAORECEBER (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOCOMISSAOREC integer not null,
    VALOR numeric(18,2),
    DATAEMISSAO date,
    DATAVENCIMENTO date,
    CODIGOBOLETO integer,
    SITUACAODOC smallint,
    constraint PKVENDACOMISSAORECEBER primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC)
);

create table VENDACOMISSAORECEBERBAIXA (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOCOMISSAOREC integer not null,
    CODIGOBAIXA integer not null,
    DATABAIXA date,
    VALORBAIXA numeric(18,2),
    VALORJURO numeric(18,2),
    VALORDESCONTO numeric(18,2),
    VALORMULTA numeric(18,2),
    VALORTARIFA numeric(18,2),  -- what the bank kept
    constraint PKVENDACOMISSAORECEBERBAIXA primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, CODIGOBAIXA)
);

create table VENDACOMISSAORECEBERCAB (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOPESSOAFIN integer,
    constraint PKVENDACOMISSAORECEBERCAB primary key (CODIGOESCRIT, CODIGOVENDA)
);

create table VENDACOMPRADOR (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOPESSOAFIN integer not null,
    PARTICIPACAO double precision,
    constraint PKVENDACOMPRADOR primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOPESSOAFIN)
);

create table VENDAEFDF200 (
    CODIGOEFDF200 integer not null,
    CODIGOESCRIT integer,
    CODIGOIMOVEL integer,
    CODIGOVENDA integer,
    COMPETENCIAEFD date,
    DESCRIMOVEL varchar(500),
    INSCFEDERALCOMPRADORPRINC varchar(20),
    INFORMACAOCOMPLEMENTAR varchar(500),
    VALORTOTALVENDA numeric(18,2),
    VALORRECEBIDOACUMULADO numeric(18,2),
    VALORRECEBIDOCOMPETENCIA numeric(18,2),
    CSTPIS smallint,
    BASECALCPIS numeric(18,2),
    ALIQUOTAPIS double precision,
    VALORPIS double precision,
    CSTCOFINS smallint,
    BASECALCCOFINS numeric(18,2),
    ALIQUOTACOFINS double precision,
    VALORCOFINS double precision,
    PERCENTUALRECEBIDO double precision,
    constraint PKVENDAEFDF200 primary key (CODIGOEFDF200)
);

create table VENDAEFDF205 (
    CODIGOEFDF200 integer not null,
    CODIGOEFDF205 integer not null,
    VALORCUSTOANTERIOR numeric(18,2),
    VALORCUSTOCOMPET numeric(18,2),
    VALORCUSTOTOTAL numeric(18,2),
    VALORCUSTOINSUMOSEMCREDITO numeric(18,2),
    BASECALCCREDITO numeric(18,2),
    CSTPIS smallint,
    ALIQUOTAPIS double precision,
    VALORPISACUM numeric(18,2),
    VALORPISDESCANT numeric(18,2),
    VALORPISDESC numeric(18,2),
    VALORPISDESCFUT numeric(18,2),
    CSTCOFINS smallint,
    ALIQUOTACOFINS double precision,
    VALORCOFINSACUM numeric(18,2),
    VALORCOFINSDESCANT numeric(18,2),
    VALORCOFINSDESC numeric(18,2),
    VALORCOFINSDESCFUT numeric(18,2),
    constraint PKVENDAEFDF205 primary key (CODIGOEFDF200, CODIGOEFDF205)
);

create table VENDAEFDF210 (
    CODIGOEFDF200 integer not null,
    CODIGOEFDF210 integer not null,
    VALORCUSTOORCADO numeric(18,2),
    VALOREXCLUSAO numeric(18,2),
    VALORCUSTOORCADOAPLICADO numeric(18,2),
    BASECALCCREDITO numeric(18,2),
    CSTPIS smallint,
    ALIQUOTAPIS double precision,
    VALORPIS numeric(18,2),
    CSTCOFINS smallint,
    ALIQUOTACOFINS double precision,
    VALORCOFINS numeric(18,2),
    constraint PKVENDAEFDF210 primary key (CODIGOEFDF200, CODIGOEFDF210)
);

create table VENDAFINANCIAMENTO (
    CODIGOESCRIT integer,
    CODIGOVENDA integer,
    VALORFINANCIADO numeric(18,2)
);

create table VENDAIMOVEL (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOIMOVEL integer not null,
    VALORVENDA numeric(18,2),
    constraint PKVENDAIMOVEL primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOIMOVEL)
);

create table VENDAPARCELARECEBER (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOPARCELA integer not null,
    TIPOPROCESSO smallint,
    SEQPARCELA integer,
    VALOR numeric(18,2),
    SITUACAO smallint,  -- 4 negotiated, 5 cancelled
    DATAVENCIMENTO date,
    DATAEMISSAO date,
    CODIGOBOLETO integer,
    CODIGONOTAPROMISSORIA integer,
    NUMEROPROCESSO integer,
    VALORJUROS numeric(18,2),
    VALORAMORTIZADO numeric(18,2),
    VALORACRESCIMOCONTRATUAL numeric(18,2),
    CODIGOMOEDA integer,
    VALORCOTACAOMOEDA double precision,
    VALORREAJUSTESEPARADO numeric(18,2),
    constraint PKVENDAPARCELARECEBER primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA)
);

create table VENDAPARCELARECEBERBAIXA (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOPARCELA integer not null,
    CODIGOBAIXA integer not null,
    DATABAIXA date,
    VALORBAIXA numeric(18,2),
    VALORJURO numeric(18,2),
    VALORDESCONTO numeric(18,2),
    VALORACRESCIMOCONTRATUAL numeric(18,2),
    VALORMULTA numeric(18,2),
    ALIQRET double precision,
    VALORVARIACAOMOEDA numeric(18,2),
    constraint PKVENDAPARCELARECEBERBAIXA primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA)
);

create table VENDAPARCELARECEBERCAB (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    TIPOPARCELAMENTO smallint,
    CODIGOPESSOAFIN integer,
    constraint PKVENDAPARCELARECEBERCAB primary key (CODIGOESCRIT, CODIGOVENDA)
);

create table VENDAPARCELARECEBERCABGERAR (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    TIPOPARCELA smallint not null,
    SEQPARCELA integer not null,
    VALORPARCELAR numeric(18,2),
    SEQNEGOCIACAO integer,  -- null on the original plan
    TIPODOCUMENTO smallint,  -- 3 = promissory note
    CODIGOEMPRESACFGBOLETO integer,
    CODIGOMOEDAPARCELA integer,
    VALORCOTACAOMOEDAPARC double precision,
    TIPOVENCIMENTOPARC smallint,
    PRAZOENTREPARCELA integer,
    QTDPARCELA integer,  -- null = 1
    PRIMEIROVENCIMENTO date,
    TIPOREAJUSTE smallint,
    PERCENTUALREAJUSTE double precision,
    CODIGOMOEDAREAJUSTE integer,
    MONTANTEREAJUSTE smallint,
    DATAINICIOREAJUSTE date,
    TIPOACRESCIMO smallint,
    JUROSACRESCIMO double precision,
    MULTAACRESCIMO double precision,
    constraint PKVENDAPARCELARECEBERCABGERAR primary key (CODIGOESCRIT, CODIGOVENDA, TIPOPARCELA, SEQPARCELA)
);

create table VENDAPARCELAREPASSE (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOPARCELA integer not null,
    CODIGOPESSOAFIN integer not null,
    VALORREPASSE numeric(18,2),
    SITUACAODOC smallint,  -- 4 negotiated, 5 cancelled
    DATAEMISSAO date,
    DATAVENCIMENTO date,
    constraint PKVENDAPARCELAREPASSE primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN)
);

create table VENDAPARCELAREPASSEBAIXA (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOPARCELA integer not null,
    CODIGOPESSOAFIN integer not null,
    CODIGOBAIXA integer not null,
    DATABAIXA date,
    VALORBAIXA numeric(18,2),
    VALORJURO numeric(18,2),
    VALORDESCONTO numeric(18,2),
    VALORMULTA numeric(18,2),
    constraint PKVENDAPARCELAREPASSEBAIXA primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, CODIGOBAIXA)
);

create table VENDAVENDEDOR (
    CODIGOESCRIT integer not null,
    CODIGOVENDA integer not null,
    CODIGOPESSOAFIN integer not null,
    RESPONSAVEL SIMNAO,
    PARTICIPACAO double precision,
    constraint PKVENDAVENDEDOR primary key (CODIGOESCRIT, CODIGOVENDA, CODIGOPESSOAFIN)
);
