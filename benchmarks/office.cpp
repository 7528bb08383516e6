// An office after ten years: 30,000 persons, 8,000 properties, 360,000 receipts, 2,000 sales, 60 works, 300 companies with 2 million
// accounting entries and 500,000 fiscal ones. Opens every entry of both menus on it, types a letter into every list, runs what only reads,
// and names what takes over a second.

// Links: platform_forms
// Opens: realtymenu ledgermenu menu_visitor
#include "medir.h"
#include "nBancoNovo.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include <QCoreApplication>
#include <QDir>
#include <QProcess>

namespace {

// Builds a large office in a new database, or copies one made before, and then starts the two menu
// programs on it to see which of their steps are slow. The schema is applied in two passes with
// this script between them, so the rows are loaded before most of the rules exist. Each menu runs
// as a process of its own with a library preloaded into it, and reports its steps as lines of text
// on standard output. Those lines are sorted by time, and the number of slow steps from both menus
// is printed at the end.
constexpr char DezAnos[] = R"sql(
set term ^ ;
execute block as declare i int; declare j int; begin
 update or insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) values ('SC', 1, 1, 'Blumenau');
 update or insert into TIPOLOGRADOURO (CODIGOTIPOLOGRAD, DESCRTIPOLOGRAD) values (1, 'Rua');
 update or insert into TIPOLOGRADORO values (1, 'Rua');
 insert into ESCRITORIO (CODIGOESCRIT, NOME) values (1, 'Imobiliaria Aurora');
 insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (1, 'Casa', 0);
 insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (2, 'Apartamento', 0);
 i = 1; while (i <= 300) do begin insert into BAIRRO values (:i, 'Bairro ' || :i); i = i + 1; end
 i = 1; while (i <= 3000) do begin insert into LOGRADORO values (:i, 'Rua dos Imigrantes ' || :i); i = i + 1; end
 i = 1; while (i <= 12000) do begin insert into ENDERECO values (:i, 1, 1 + mod(:i, 300), 1, 1 + mod(:i, 3000), '89000-' || lpad(mod(:i,1000),3,'0'), null, null); i = i + 1; end
 insert into EMPRESACONFIGURACAO (CODIGOESCRIT, CODIGOEVENTOPROP, CODIGOEVENTOINQUI, CODIGOEVENTOBONIF, CODIGOEVENTOADMIN, CODIGOEVENTOIRRF, CODIGOEVENTORESCCONT) values (1, 1, 2, 3, 4, 5, 6);
 insert into IRRF values (1, 10); insert into IRRFFAIXA values (1, 2428.81, null, 7.5, 182.16);
 i = 1; while (i <= 60) do begin
  insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, DESCRCONTA, CLASSIFCONTA, CODIGOPESSOACONTA, CODIGOCONTABANC) values (:i, iif(:i = 50, 1, 2), 'Conta ' || :i, iif(:i = 50, '1', '1.' || :i), iif(:i=1,1,null), iif(:i=1,1,null)); i = i + 1; end
 insert into EVENTO (CODIGOEVENTO, DESCREVENTO, DSEVENTO, INQUILINO, PROPRIETARIO, IRRF, CODIGOCONTAINQ, CODIGOCONTAPRO) values (1, 'Aluguel prop', 'Aluguel prop', 0, 1, 1, 2, 2);
 insert into EVENTO (CODIGOEVENTO, DESCREVENTO, DSEVENTO, INQUILINO, PROPRIETARIO, IRRF, CODIGOCONTAINQ, CODIGOCONTAPRO) values (2, 'Aluguel', 'Aluguel', 1, 0, 0, 2, 2);
 insert into EVENTO (CODIGOEVENTO, DESCREVENTO, DSEVENTO, INQUILINO, PROPRIETARIO, IRRF, CODIGOCONTAINQ, CODIGOCONTAPRO) values (3, 'Bonificacao', 'Bonificacao', -1, 0, 0, 2, 2);
 insert into EVENTO (CODIGOEVENTO, DESCREVENTO, DSEVENTO, INQUILINO, PROPRIETARIO, IRRF, CODIGOCONTAINQ, CODIGOCONTAPRO) values (4, 'Taxa adm', 'Taxa adm', 0, -1, 0, 2, 2);
 insert into EVENTO (CODIGOEVENTO, DESCREVENTO, DSEVENTO, INQUILINO, PROPRIETARIO, IRRF, CODIGOCONTAINQ, CODIGOCONTAPRO) values (5, 'IRRF', 'IRRF', -1, -1, 0, 2, 2);
 insert into EVENTO (CODIGOEVENTO, DESCREVENTO, DSEVENTO, INQUILINO, PROPRIETARIO, IRRF, CODIGOCONTAINQ, CODIGOCONTAPRO) values (6, 'Rescisao', 'Rescisao', 1, 0, 0, 2, 2);
end^
commit^
execute block as declare i int; declare n varchar(200); begin
 i = 1; while (i <= 30000) do begin
  n = decode(mod(i*7919, 20), 0,'Ana',1,'Bruno',2,'Carla',3,'Daniel',4,'Elisa',5,'Fabio',6,'Gisele',7,'Hugo',8,'Irene',9,'Joao',10,'Katia',11,'Lucia',12,'Marcos',13,'Nair',14,'Otto',15,'Paula',16,'Rita',17,'Saulo',18,'Tania','Vera')
   || ' ' || decode(mod(i/20, 15), 0,'Silva',1,'Souza',2,'Lima',3,'Moura',4,'Prado',5,'Rocha',6,'Reis',7,'Torres',8,'Teixeira',9,'Vieira',10,'Weber',11,'Muller',12,'Schmidt',13,'Pereira','Costa')
   || ' ' || decode(mod(i/300, 10), 0,'Alves',1,'Barros',2,'Campos',3,'Dias',4,'Esteves',5,'Farias',6,'Gomes',7,'Hahn',8,'Jung','Klein') || ' ' || i;
  insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, APELIDO, TIPOINSCFEDERAL, INSCFEDERAL, DTCADASTRO, BAIXADO) values (:i, :n, :n, 1, lpad(:i*7,3,'0') || '.' || lpad(mod(:i*13,1000),3,'0') || '-' || :i, '2017-01-01', '0');
  insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, NRENDERECO, TIPOENDERECO) values (:i, 1, 1 + mod(:i, 12000), mod(:i, 999), 0);
  insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA) values (:i, iif(:i <= 9000, 1, 2));
  insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (:i, 1, 0, '47 3333-' || :i);
  insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (:i, 2, 7, 'p' || :i || '@exemplo.com');
  i = i + 1; end
 update ESCRITORIO set CODIGOPESSOAFIN = 1; update or insert into BANCO (CODIGOBANCO) values (1);
 insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (1, 1, 95, 'Centro');
 insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC, CODIGOAGENCIABANC) values (1, 1, 1);
 i = 1; while (i <= 8000) do begin
  insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, REF, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO, DTCADASTRO, BAIXADO) values (1, :i, 'R' || :i, 1 + mod(:i,2), :i, mod(:i, 999), 1, '2017-01-01', '0');
  insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM) values (1, :i, :i + 1, 1, 100);
  i = i + 1; end
 i = 1; while (i <= 3000) do begin
  insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN, BAIXADO) values (1, :i, :i, 10000 + :i, '0');
  insert into CONTRATOCONFIGURACAO (CODIGOESCRIT, CODIGOCONTRATO, DTVENCIMENTO, DTVENCBONIF, DTVENCMULTA, DTREPASSE, IRRF, CONSIDERA) values (1, :i, 10, 5, 11, 15, '0', 1);
  insert into CONTRATOLOCACAO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOCONTRATOLOCACAO, DTVIGINI, DTVIGFIM, DTCONTRATOINI, DTCONTRATOFIM, VLRALUGUEL, VLRTAXADMIN) values (1, :i, 1, '2017-01-01', '2028-12-31', '2017-01-01', '2028-12-31', 1000 + mod(:i,100)*70, 120);
  i = i + 1; end
end^
commit^
execute block as declare m int; declare i int; declare r int; declare v numeric(18,2); declare d date; begin
 m = 0; r = 0; while (m < 120) do begin
  d = dateadd(:m month to date '2017-01-01');
  i = 1; while (i <= 3000) do begin
   r = r + 1; v = 1000 + mod(i,100)*70;
   insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, CODIGOIMOVEL, CODIGOCONTRATO, CODIGOCONTRATOLOCACAO, DTLANCAMENTO, DTREFERENCIA, DTVENCIMENTO, DTVENCMULT, DTVENCBONIF, DTREPASSE, VLRALUGUEL, VLRBONIFICADO, VLRMULTA, VLREPASSE, LCTSYS)
    values (1, :r, :i, :i, 1, :d, :d, :d + 9, :d + 10, :d + 4, :d + 14, :v, :v, :v, :v - 120, 1);
   insert into RECIBOEVENTO (CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, CODIGOEVENTO, OPERACAO, VLRLANC, DTLANCAMENTO, TIPOPESSOA) values (1, :r, 1, 10000 + :i, 2, 1, :v, :d, 2);
   insert into RECIBOEVENTO (CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, CODIGOEVENTO, OPERACAO, VLRLANC, DTLANCAMENTO, TIPOPESSOA) values (1, :r, 2, :i + 1, 1, 1, :v, :d, 1);
   insert into RECIBOEVENTO (CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, CODIGOEVENTO, OPERACAO, VLRLANC, DTLANCAMENTO, TIPOPESSOA) values (1, :r, 3, :i + 1, 4, -1, 120, :d, 1);
   insert into TITULOS (CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN, DTVENCTO, DATAREFERENCIA, OPERACAO, SITUACAO, VLR) values (1, 2*:r, 10000 + :i, :d + 9, :d, 1, iif(:m < 119, 1, 0), :v);
   insert into TITULOS (CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN, DTVENCTO, DATAREFERENCIA, OPERACAO, SITUACAO, VLR) values (1, 2*:r + 1, :i + 1, :d + 14, :d, -1, iif(:m < 119, 1, 0), :v - 120);
   insert into RECIBOTITULOS (CODIGOESCRIT, CODIGORECIBO, CODIGOTITULO, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOPESSOA) values (1, :r, 2*:r, :i, 10000 + :i, 2);
   insert into RECIBOTITULOS (CODIGOESCRIT, CODIGORECIBO, CODIGOTITULO, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOPESSOA) values (1, :r, 2*:r + 1, :i, :i + 1, 1);
   if (m < 119) then begin
    insert into TITULOSBAIXA (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, VLRNOMINAL, VLRPAGO, DTPAGAMENTO, DTLANCAMENTO, CODIGOUSUARIO, PAGADORTITULO) values (1, 2*:r, 1, :v, :v, :d + 9, :d, 0, 0);
    insert into TITULOSBAIXA (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, VLRNOMINAL, VLRPAGO, DTPAGAMENTO, DTLANCAMENTO, CODIGOUSUARIO, PAGADORTITULO) values (1, 2*:r + 1, 1, :v, :v, :d + 14, :d, 0, 0);
    insert into FPRCAIXA (CODIGOESCRIT, CODIGOCAIXA, TIPOMOVCAIXA, ORIGEMLCTOCAIXA, DATACAIXA, VALORCAIXA, CODIGOCONTA, CODIGOPESSOAFIN, COTACAO, COMPLHIST) values (1, 2*:r, 1, 1, :d + 9, :v, 1 + mod(:i, 20), 10000 + :i, 1, 'Aluguel');
    insert into FPRCAIXA (CODIGOESCRIT, CODIGOCAIXA, TIPOMOVCAIXA, ORIGEMLCTOCAIXA, DATACAIXA, VALORCAIXA, CODIGOCONTA, CODIGOPESSOAFIN, COTACAO, COMPLHIST) values (1, 2*:r + 1, -1, 1, :d + 14, :v - 120, 1 + mod(:i, 20), :i + 1, 1, 'Repasse');
   end
   i = i + 1; end
  m = m + 1; end
end^
commit^
execute block as declare i int; declare d date; begin
 i = 1; while (i <= 60000) do begin
  d = date '2017-01-01' + mod(i * 17, 3640);
  insert into FPRCONTARECEBERCAB (CODIGOESCRIT, CODIGORECEBERCAB, CODIGOPESSOAFIN, DATALANCAMENTORECCAB, DATAENTRADARECCAB, NUMERONF, DESCRTIPODOCCAB, VALORRECCAB, CODIGOCONTA) values (1, :i, 1 + mod(:i, 29999), :d, :d, :i, 'Fatura', 100, 2);
  insert into FPRCONTARECEBER (CODIGOESCRIT, CODIGORECEBERCAB, CODIGORECEBER, CODIGOCONTA, CODIGOPESSOAFIN, SITUACAOREC, DOCUMENTOREC, DATALANCAMENTOREC, DATAVENCIMENTOREC, VALORREC, SALDOREC, NOMINALREC, ORIGEMREC, PARCELAREC) values (1, :i, 1, 2, 1 + mod(:i, 29999), iif(:d < date '2026-11-01', 1, 0), :i, :d, :d + 30, 100, iif(:d < date '2026-11-01', 0, 100), 100, 2, 1);
  insert into FPRCONTAPAGARCAB (CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPESSOAFIN, DATALANCAMENTOPAGCAB, DATAENTRADAPAGCAB, NUMERONF, DESCRTIPODOCCAB, VALORPAGCAB, CODIGOCONTA) values (1, :i, 1 + mod(:i, 29999), :d, :d, :i, 'Fatura', 100, 2);
  insert into FPRCONTAPAGAR (CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPAGAR, CODIGOCONTA, CODIGOPESSOAFIN, SITUACAOPAG, DOCUMENTOPAG, DATALANCAMENTOPAG, DATAVENCIMENTOPAG, VALORPAG, SALDOPAG, NOMINALPAG, ORIGEMPAG, PARCELAPAG) values (1, :i, 1, 2, 1 + mod(:i, 29999), iif(:d < date '2026-11-01', 1, 0), :i, :d, :d + 30, 100, iif(:d < date '2026-11-01', 0, 100), 100, 2, 1);
  i = i + 1; end
end^
commit^
execute block as declare e int; declare c int; declare k int; declare n int; declare d date; begin
 e = 1; while (e <= 300) do begin
  insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (:e, 'Empresa Cliente ' || :e);
  insert into ESTAB (CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB, NOMEESTABCOMPLETO, APELIDOESTAB, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, CODIGOMUNIC, CODIGOTIPOLOGRAD, ENDERECOESTAB, DATAINICIAL, DATAINICIOATIV, DATAREGIST)
   values (:e, 1, 'Empresa ' || :e, 'Empresa ' || :e, 'E' || :e, 2, lpad(:e,2,'0') || '.222.333/0001-81', 'SC', 1, 1, 'XV', '2017-01-01', '2017-01-01', '2017-01-01');
  insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC) values (:e, '2026-01-01', '2026-12-31');
  insert into CFGPLANOESPEC (CODIGOEMPRESA, NATURGRUPO1, TIPOGRUPO1, NATURGRUPO2, TIPOGRUPO2, NATURGRUPO3, TIPOGRUPO3) values (:e, 1, 1, -1, 2, 1, 3);
  insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (:e, 1001, '1', 'ATIVO', 1);
  insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (:e, 1002, '2', 'PASSIVO', 1);
  c = 1; while (c <= 200) do begin
   insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA) values (:e, :c, iif(:c <= 100, '1.', '2.') || lpad(:c,3,'0'), 'Conta ' || :c, 2); c = c + 1; end
  n = iif(e = 1, 206000, 6000);
  k = 1; while (k <= n) do begin
   d = date '2017-01-01' + cast(3650 * cast(k as bigint) / (n + 1) as int);
   insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, DATAHORALCTOCTB, CODIGOORIGLCTOCTB, NUMERODCTO, COMPLHIST, CODIGOUSUARIO, TRANSCTB)
    values (:e, :k, 1, :d, 1 + mod(:k * 7, 200), 1 + mod(:k * 11 + 3, 200), 10 + mod(:k, 900), :d, 'CB', :k, 'Pagamento conforme documento ' || :k, 0, :k);
   k = k + 1; end
  e = e + 1; end
end^
commit^
execute block as declare i int; declare e int; declare d date; begin
 i = 1; while (i <= 20000) do begin
  insert into PESSOA (CODIGOPESSOA, TIPOINSCR, NOMEPESSOA, INSCRFEDERAL, SIGLAESTADO, CODIGOMUNIC) values (:i, 2, 'Fornecedor ' || mod(:i * 7919, 20011) || ' Ltda', '22.' || lpad(mod(:i,1000),3,'0') || '.' || :i, 'SC', 1); i = i + 1; end
 i = 1; while (i <= 250000) do begin
  e = iif(mod(i, 5) = 0, 1, 1 + mod(i, 300)); d = date '2017-01-01' + cast(3650 * cast(i as bigint) / 250001 as int);
  insert into LCTOFISENT (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOESTAB, DATALCTOFIS, NUMERONF, CODIGOPESSOA, ESPECIENF, SERIENF, CHAVENFEENT, VALORCONTABIL, DATAEMISSAO, DATAENTRADA, CODIGOUSUARIO, DATAHORALCTOFIS, CDMODELO, CANCELADA, CONCILIADA) values (:e, :i, 1, :d, :i, 1 + mod(:i, 20000), 'NFE', '1', lpad(:i, 44, '0'), 100, :d, :d, 0, :d, '55', '0', '0');
  insert into LCTOFISENTCFOP (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO, CODIGOESTAB, DATALCTOFIS, BASECALCULOIMPOSTO, VALORCONTABILIMPOSTO, VALORIMPOSTO, ISENTASIMPOSTO, OUTRASIMPOSTO) values (:e, :i, 1102, 1, 17, 1, :d, 100, 100, 17, 0, 0);
  insert into LCTOFISSAI (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOESTAB, DATALCTOFIS, NUMERONF, CODIGOPESSOA, ESPECIENF, SERIENF, CHAVENFESAI, VALORCONTABIL, DATAEMISSAO, CODIGOUSUARIO, DATAHORALCTOFIS, CDMODELO, CANCELADA, CONCILIADA) values (:e, :i, 1, :d, :i, 1 + mod(:i, 20000), 'NFE', '1', lpad(:i, 44, '1'), 100, :d, 0, :d, '55', '0', '0');
  insert into LCTOFISSAICFOP (CODIGOEMPRESA, CHAVELCTOFISSAI, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO, CODIGOESTAB, DATALCTOFIS, BASECALCULOIMPOSTO, VALORCONTABILIMPOSTO, VALORIMPOSTO, ISENTASIMPOSTO, OUTRASIMPOSTO) values (:e, :i, 5102, 1, 17, 1, :d, 100, 100, 17, 0, 0);
  i = i + 1; end
end^
commit^
execute block as declare i int; declare k int; declare d date; declare v date; declare p int; begin
 insert into UNIDADEMEDIDA values (1, 'SC', 'Saco'); insert into INSUMOGRUPO values (1, '1', 'Basicos');
 i = 1; while (i <= 200) do begin insert into INSUMO values (:i, 'Insumo ' || :i, mod(:i, 2), 1, 1, 1, 1); i = i + 1; end
 i = 1; while (i <= 20) do begin
  insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND, NOMEEMPRE, ADESAORET) values (1, :i, 'Residencial ' || :i, '0');
  insert into ESTOQUE values (1, :i, 'Canteiro ' || :i, :i);
  insert into EMPREENDIMENTOESTRUTURA values (1, :i, 1, null, null, '1', 50, 40, 1, 'Lugar');
  k = 0; while (k < 100) do begin
   p = 5900 + i * 100 + k; update IMOVEL set CODIGOEMPREEND = :i where CODIGOIMOVEL = :p;
   insert into EMPREENDIMENTOESTRUTURA values (1, :i, 2 + :k, :p, 0.01, '1.' || lpad(:k + 1, 3, '0'), 50, 40, 2, 'Apto ' || :k); k = k + 1; end
  i = i + 1; end
 i = 1; while (i <= 60) do begin
  insert into OBRA (CODIGOESCRIT, CODIGOOBRA, CODIGOEMPREEND, DESCROBRA) values (1, :i, 1 + mod(:i, 20), 'Torre ' || :i);
  insert into OBRAFASE values (1, :i, 1, 1, 100, '1', 'Obra', null, null);
  insert into OBRAORCAMENTO values (1, :i, '2017-01-01', 1000000, null);
  k = 2; while (k <= 41) do begin
   insert into OBRAFASE values (1, :i, :k, 2, 2.5, '1.' || lpad(:k, 2, '0'), 'Fase ' || :k, null, null);
   insert into OBRAORCAMENTOINSUMO values (1, :i, '2017-01-01', :k, 25000, 2.5, :k, :k); k = k + 1; end
  i = i + 1; end
 i = 1; while (i <= 2000) do begin
  v = date '2017-01-15' + mod(i * 7, 3500);
  insert into VENDA (CODIGOESCRIT, CODIGOVENDA, DATAVENDA, VALORTOTALVENDA, TIPOVENDA, TIPOOPERACAOIMOBILIARIO, TIPOOPERACAOINCORPORACAO) values (1, :i, :v, 300000, 0, 1, 1);
  insert into VENDAIMOVEL values (1, :i, 5999 + :i, 300000);
  insert into VENDAVENDEDOR values (1, :i, 2 + :i, '1', 100); insert into VENDACOMPRADOR values (1, :i, 12000 + :i, 100);
  insert into VENDAPARCELARECEBERCAB values (1, :i, 0, 12000 + :i);
  k = 1; while (k <= 60) do begin
   d = dateadd(k month to v); p = iif(d < date '2026-11-01', 3, 1);
   insert into VENDAPARCELARECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, TIPOPROCESSO, SEQPARCELA, VALOR, SITUACAO, DATAVENCIMENTO, DATAEMISSAO) values (1, :i, :k, 1, :k, 5000, :p, :d, :v);
   insert into VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, VALORREPASSE, SITUACAODOC, DATAEMISSAO, DATAVENCIMENTO) values (1, :i, :k, 2 + :i, 5000, :p, :v, :d);
   if (p = 3) then begin
    insert into VENDAPARCELARECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA, DATABAIXA, VALORBAIXA, ALIQRET) values (1, :i, :k, 1, :d, 5000, 4);
    insert into VENDAPARCELAREPASSEBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, CODIGOBAIXA, DATABAIXA, VALORBAIXA) values (1, :i, :k, 2 + :i, 1, :d, 5000); end
   k = k + 1; end
  i = i + 1; end
 i = 1; while (i <= 60000) do begin
  d = date '2017-01-01' + cast(3640 * cast(i as bigint) / 60001 as int); k = 1 + mod(i, 60); p = 1 + mod(k, 20);
  insert into NOTAENTRADA (CODIGOESCRIT, CODIGONOTAENT, STATUSNOTA, CODIGOPESSOAFIN, NUMERONOTA, DATAEMISSAONOTA, DATAENTRADANOTA, CODIGOCONTA, VALORTOTALNOTA) values (1, :i, 1, 1 + mod(:i, 900), :i, :d, :d, 2, 1000);
  insert into NOTAENTRADAITEM (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOINSUMO, CODIGOUNIDADEMEDIDA, QUANTIDADE, VALORUNITARIO, VALORTOTALITEM, VALORCUSTOOPERACIONAL) values (1, :i, 1, 1 + mod(:i, 200), 1, 10, 100, 1000, 1000);
  insert into ESTOQUEMOVIMENTO values (1, :p, :i, :d, 1 + mod(:i, 200), 10, 100, 100, -1);
  insert into ESTOQUEMOVIMENTO values (1, :p, 100000 + :i, :d + 1, 1 + mod(:i, 200), 10, 100, 100, 1);
  insert into OBRAFASERATEIO values (1, :i, :k, 2 + mod(:i / 60, 40), :d + 1, 10, 1000, 2 + mod(:i / 60, 40), 10, :p, 100000 + :i, 1);
  i = i + 1; end
end^
commit^
set term ; ^
insert into SALDOCTB (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, VALORDEB, VALORCRED)
 select E, 1, C, D, 'LN', sum(VD), sum(VC) from (select CODIGOEMPRESA E, CONTACTBDEB C, DATALCTOCTB D, VALORLCTOCTB VD, 0 VC from LCTOCTB union all select CODIGOEMPRESA, CONTACTBCRED, DATALCTOCTB, 0, VALORLCTOCTB from LCTOCTB) group by 1,3,4;
commit;
insert into SALDOCTBMENSAL (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, VALORDEB, VALORCRED)
 select CODIGOEMPRESA, 1, CONTACTB, DATASALDO - extract(day from DATASALDO) + 1, 'LN', sum(VALORDEB), sum(VALORCRED) from SALDOCTB group by 1,3,4;
commit;
)sql";

// Runs a whole script on one connection, in as many transactions as its commits ask for. It serves
// both the schema files and DezAnos, so either may contain commit as a command of its own. An
// exception from a command leaves the loop at once: what earlier commits stored remains, and the
// commands after it don't run.
void Executar(TnBanco &banco, const QString &script)
{
    banco.Iniciar(ntEscrita);
    // The blocks of DezAnos are full of semicolons, so the script changes the terminator to ^
    // around them and back to ; for the last inserts. That set term is a command of isql and not
    // of the server, so it serves only to part the commands here.
    for (const QString &comando : SepararComandos(script)) {
        // compare gives 0 when the texts are equal, so this branch takes everything except commit,
        // in capitals or not.
        if (comando.compare("commit", Qt::CaseInsensitive)) {
            banco.Preparar(comando)->Executar(ntEscrita);
            continue;
        }
        // A commit in the script is carried out through the connection and followed by a new
        // transaction, so the next command always finds one open. Firebird makes a new table
        // usable only once its creation is committed, so a script that creates a table and then
        // fills it needs the commit in between.
        banco.Efetivar(ntEscrita);
        banco.Iniciar(ntEscrita);
    }
    // Stores what follows the script's last commit, or an empty transaction if nothing does. The
    // next file therefore starts from tables that are already committed.
    banco.Efetivar(ntEscrita);
}

/// Keys, indexes and triggers come last, which is several times as fast; only the first rows of 35 and 36 can do without them.
void CriarEscritorio(const TnConfigBanco &config)
{
    const auto banco = CriarBanco(config);
    const QDir scripts(":/schema");
    // The first pass creates what the rows need, then DezAnos fills it, and the second pass adds
    // the rest of the schema to the full tables. Because the keys arrive so late, a duplicate or a
    // dangling code in DezAnos doesn't fail at its insert but only in the second pass, when the
    // key is created. Look for the cause in the script rather than in the schema file that stops.
    for (const bool regras : {false, true}) {
        // The names are compared as text, and each file belongs to exactly one pass. A name
        // starting with 29 or 35 gives false and runs in the first pass; one starting with 30 or
        // 37 gives true and waits for the second. Sorting by name fixes the order within a pass,
        // so a file may build on those that sort before it in the same pass.
        for (const QString &nome : scripts.entryList(QDir::Files, QDir::Name))
            if ((nome >= "30" && !nome.startsWith("35") && !nome.startsWith("36")) == regras) {
                QFile arquivo(scripts.filePath(nome));
                arquivo.open(QFile::ReadOnly);
                Executar(*banco, QString::fromUtf8(arquivo.readAll()));
            }
        // Runs once, between the passes. The balances are summed by the script itself: SALDOCTB
        // takes each entry twice, once for its debit account and once for its credit account, and
        // SALDOCTBMENSAL then adds up those days under the first of their month. The daily table
        // must therefore be filled before the monthly one, and both after the entries. The
        // script's final commit also lets the second pass work on rows that are already stored.
        if (!regras)
            Executar(*banco, DezAnos);
    }
}

/// Opens the menu's entries with an office and a company chosen; answers how many took over a second.
int Percorrer(const QString &programa, const QString &escolha)
{
    // The variables go into a copy of this process's environment that only the child receives. The
    // benchmark itself runs without the preloaded library, and the choice made for one menu
    // doesn't reach the next.
    QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
    // The path is relative to the directory of the programs, so the menus must lie beside this
    // benchmark and the library in the neighbouring lib directory.
    ambiente.insert("LD_PRELOAD", PegarDiretorioArqProg() + "../lib/libmenu_visitor.so");
    ambiente.insert("SUITE_ESCOLHA", escolha);
    ambiente.insert(
        "SUITE_CONSULTAS",
        "Consulta|Extrato|Balancete|Fluxo|Demonstra|Listar|Verificar|Posição|Relatório|Razão|Saldo|Receber|DIMOB|Custo|Repasse|Comissões");
    QProcess processo;
    processo.setProcessEnvironment(ambiente);
    processo.start(PegarDiretorioArqProg() + programa, {});
    // The limit is 30 minutes in milliseconds, in place of Qt's default of 30 seconds, which a
    // visit to a whole menu could easily exceed. A program that can't be started, runs too long or
    // crashes ends the benchmark; a nonzero exit code by itself doesn't, since Qt still calls that
    // a normal exit. The message carries the last 200 characters of the output, which show how far
    // the visit had come.
    if (!processo.waitForFinished(1'800'000) || processo.exitStatus() != QProcess::NormalExit)
        throw Exception(programa + " didn't end: " + QString::fromUtf8(processo.readAllStandardOutput()).right(200));
    int entradas = 0;
    // Sorted from the slowest to the fastest. It has to be a multimap because several steps can
    // take the same number of milliseconds, and a map would keep only one of them.
    std::multimap<int, QString, std::greater<>> tempos;
    // QProcess has gathered the whole output while waiting, so it can be read in one go here. The
    // read in the error message happens only on the way out and takes nothing away from this one.
    for (const QString &linha : QString::fromUtf8(processo.readAllStandardOutput()).split(u'\n')) {
        const QStringList partes = linha.split(u'\t'); // entry, step, milliseconds
        // value answers an empty text when a line has too few parts, so other output of the
        // program, such as a message without tabs, passes through without being counted.
        entradas += partes.value(1) == "abrir";
        // The line "Contas, abrir, 1500", with tabs for the commas, counts as one entry and is
        // kept as 1500 with "Contas (abrir)". Lines with another step are dropped. Indexing partes
        // is allowed here because a match in the second part proves that there are at least two; a
        // missing or unreadable time becomes 0.
        if (QStringList{"abrir", "procurar", "executar"}.contains(partes.value(1)))
            tempos.emplace(partes.value(2).toInt(), partes[0] + " (" + partes[1] + u')');
    }
    // tempos holds the openings too, so they are subtracted to leave the searches and the runs.
    std::printf("%s: %d entries opened, %d searches and runs; the slowest:\n", qPrintable(programa), entradas,
                int(tempos.size()) - entradas);
    // Exactly 1000 milliseconds isn't slow yet. Openings, searches and runs count alike, so one
    // entry can add more than one to the result.
    const int lentas = int(std::ranges::count_if(tempos, [](const auto &passo) { return passo.first > 1000; }));
    // Prints all the slow steps, but at least five if there are that many: with 7 slow ones it
    // prints 7, with 2 it prints those and the next three. This works because the map is sorted
    // downwards, so the slow steps are its first ones. The check against end covers a menu that
    // reported fewer than five steps.
    for (auto passo = tempos.begin(); passo != tempos.end() && std::distance(tempos.begin(), passo) < std::max(lentas, 5); ++passo)
        std::printf("%s\t%d\n", qUtf8Printable(passo->second), passo->first);
    return lentas;
}

}

int main(int quantos, char **argumentos)
{
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        // Needs no windows, since the menus are processes of their own. Qt keeps a reference to
        // quantos, which the lambda takes from main by reference, so it outlives the application
        // object.
        QCoreApplication programa(quantos, argumentos);
        // QFile::copy doesn't replace an existing file; it can work here because MedirNoBanco has
        // removed the one at that path before calling this. The copy skips the slow building, but
        // it must come from the same DezAnos, as the choices below rely on its codes and dates.
        if (qEnvironmentVariableIsSet("ESCRITORIO")) // one that was made before
            QFile::copy(qEnvironmentVariable("ESCRITORIO"), config.Banco);
        else
            Medir("an office of ten years", [&] { CriarEscritorio(config); });
        // Percorrer passes the menus a choice of office or company but no path to the database.
        // The path is therefore written to the settings, and before either menu starts.
        CriarINIProduto().Gravar("Banco", "Banco", config.Banco);
        // November 2026 must fit the dates in DezAnos. The accounting entries run up to 29
        // December 2026, so the month is full, and it lies in the fiscal year set for the
        // companies. It is also the first month whose invoices and sale instalments are still
        // open, because the script settles only those dated before 1 November. The leading
        // semicolon joins the period to the choice that each call puts in front of it.
        const QString mes = ";DataLctoCtb_MAIORIGUAL=01/11/2026;DataLctoCtb_MENORIGUAL=30/11/2026";
        // Company 1 is the heaviest one: the script gives it 206,000 accounting entries where the
        // others get 6,000, and every fifth fiscal entry, 50,000 of 250,000 on each side. The
        // menus run one after the other, as Percorrer waits for its process. C++ doesn't fix which
        // side of the plus comes first, so neither visit may depend on the other; the printed
        // program name tells their results apart.
        const int lentas = Percorrer("realtymenu", "CodigoEscrit=1" + mes) + Percorrer("ledgermenu", "CodigoEmpresa=1;CodigoEstab=1" + mes);
        // Dividing by 1 prints the count itself: three slow steps appear as ratio 3.00 beside a
        // limit of 0.0. The limit is only printed, so slow steps don't change the exit code.
        Razao("over a second", lentas, 1, 0);
    });
}
