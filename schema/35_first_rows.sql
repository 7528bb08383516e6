-- Rows that the programs count on.

-- The version of this schema: the four parts of its number, one byte each. 1.11.0.0 is 17498112.
-- The program reads it first and refuses a database of another version: raise it when a released table changes.
-- Row 1 says that the balances already have their present form.
insert into VERSAO (CHAVE, DADO) values ('B', 17498112);
insert into VERSAO (CHAVE, DADO) values ('1', 1);

insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('AA', 'Ajuste de exercício anterior');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('AI', 'Adoção do IFRS');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('CB', 'Contabilidade');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('CP', 'Contas a pagar');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('CR', 'Contas a receber');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('CT', 'Controle de tributos');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('FI', 'Fiscal');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('FP', 'Folha de pagamento');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('IM', 'Controle patrimonial');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('IP', 'Importação');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('VK', 'Mirvane Empresarial');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('XX', 'Extemporâneo');
insert into ORIGEMLCTOCTB (CODIGOORIGLCTOCTB, DESCRORIGLCTOCTB) values ('ZZ', 'Zeramento');
insert into OPCAOSISTEMA (CHAVE) values ('1');
insert into PAVUCONFIGURACAO (CHAVE) values ('1');

-- The administrator has no password until the first login sets one.
insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO, NIVELUSUARIO)
values (0, 'ADMINISTRADOR', 'Administrador', '', 2);

-- The national currency.
insert into MOEDA (CODIGOMOEDA, NOMEMOEDA, NOMESINGULAR, NOMEPLURAL, CIFRAOMOEDA, SIMBOLOMOEDA, CODIGOBCB)
values (0, 'Real', 'real', 'reais', 'R$', 'R$', '790');
insert into FPRMOEDA (CODIGOMOEDA, NOMEMOEDA, NOMESINGULAR, NOMEPLURAL, CIFRAOMOEDA, SIMBOLOMOEDA, CODIGOBCB)
values (0, 'Real', 'real', 'reais', 'R$', 'R$', '790');

-- Imports use these where a company brings an unknown code.
insert into ATIVFEDERAL (CODIGOATIVFEDERAL, DESCRATIVFEDERAL) values ('9999-9/99', 'Atividade não informada');
insert into NATURJURIDICA (CODIGONATURJURID, DESCRNATURJURID) values (9999, 'Natureza jurídica não informada');

-- The holiday table that an establishment gets where nobody chooses one.
insert into TABELAFERIADO (CODIGOTABFERIADO, DESCRTABELAFERIADO) values (1, 'Feriados nacionais');

-- The groups by which a late tax gets its fine and interest, and a withheld one its place in the DIRF.
insert into IMPOSTOGRUPO (CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO) values ('1', 'Federais');
insert into IMPOSTOGRUPO (CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO) values ('1.11', 'Federais retidos na fonte');
insert into IMPOSTOGRUPO (CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO) values ('1.12', 'Federais retidos na fonte: outros');
insert into IMPOSTOGRUPO (CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO)
values ('2.01', 'Estaduais e municipais: multa de 0,30% ao dia, até 20%, e juros pelo índice do imposto');
insert into IMPOSTOGRUPO (CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO)
values ('2.02', 'Estaduais e municipais: multa de 0,25% ao dia, até 15%, e juros de 1% a cada 30 dias');
insert into IMPOSTOGRUPO (CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO)
values ('2.03', 'Estaduais e municipais: multa de 0,33% ao dia, até 10%, e juros pelo índice do imposto');
insert into IMPOSTOGRUPO (CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO) values ('4.02', 'Previdência social');
insert into IMPOSTOGRUPO (CODIGOGRUPOIMPOSTO, DESCRGRUPOIMPOSTO) values ('4.03', 'Contribuição sindical');

insert into TIPOFORMULARIO (CODIGOTIPOFORM, DESCRTIPOFORM) values (1, 'Padrão');
insert into TIPOFORMULARIO (CODIGOTIPOFORM, DESCRTIPOFORM) values (2, 'Modo caractere');

insert into PAIS (CODIGOPAIS, NOMEPAIS, CODIGOPAISSPED, CODIGOPAISISO) values (1058, 'Brasil', 'BR', 'BRA');

-- States, with their fiscal region (1 south and southeast, 2 the others and ES, 3 abroad) and geographic region
-- (1 north, 2 northeast, 3 southeast, 4 south, 5 centre-west, 6 abroad).
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('AC', 'Acre', 1058, 12, 2, 1);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('AL', 'Alagoas', 1058, 27, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('AM', 'Amazonas', 1058, 13, 2, 1);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('AP', 'Amapá', 1058, 16, 2, 1);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('BA', 'Bahia', 1058, 29, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('CE', 'Ceará', 1058, 23, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('DF', 'Distrito Federal', 1058, 53, 2, 5);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('ES', 'Espírito Santo', 1058, 32, 2, 3);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('GO', 'Goiás', 1058, 52, 2, 5);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('MA', 'Maranhão', 1058, 21, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('MG', 'Minas Gerais', 1058, 31, 1, 3);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('MS', 'Mato Grosso do Sul', 1058, 50, 2, 5);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('MT', 'Mato Grosso', 1058, 51, 2, 5);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('PA', 'Pará', 1058, 15, 2, 1);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('PB', 'Paraíba', 1058, 25, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('PE', 'Pernambuco', 1058, 26, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('PI', 'Piauí', 1058, 22, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('PR', 'Paraná', 1058, 41, 1, 4);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('RJ', 'Rio de Janeiro', 1058, 33, 1, 3);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('RN', 'Rio Grande do Norte', 1058, 24, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('RO', 'Rondônia', 1058, 11, 2, 1);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('RR', 'Roraima', 1058, 14, 2, 1);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('RS', 'Rio Grande do Sul', 1058, 43, 1, 4);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('SC', 'Santa Catarina', 1058, 42, 1, 4);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('SE', 'Sergipe', 1058, 28, 2, 2);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('SP', 'São Paulo', 1058, 35, 1, 3);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS, CODIGOIBGE, REGIAOFISCAL, REGIAOGEOGR) values ('TO', 'Tocantins', 1058, 17, 2, 1);
insert into ESTADO (SIGLAESTADO, NOMEESTADO, ESTADOBRASIL, REGIAOFISCAL, REGIAOGEOGR, UTILIZAATIVEST) values ('EX', 'Exterior', '0', 3, 6, '0');

-- The suite's modules; their code is the module's number plus 1.
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (1, 'Gerenciador de Empresas');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (2, 'Contabilidade');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (3, 'Folha de Pagamento');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (4, 'Inventário');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (5, 'Escrituração Fiscal');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (6, 'Controle Organizacional');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (7, 'Controle de Tributos');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (8, 'Utilitários Financeiros');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (10, 'Arquivos Digitais');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (13, 'Patrimônio');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (14, 'Protocolo');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (51, 'Imobiliária');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (52, 'Financeiro');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (53, 'Locação');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (54, 'Vendas');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (55, 'Incorporação');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (77, 'Suporte');
insert into PERMODULO (CODIGOMODULO, NOMEMODULO) values (78, 'Ordens de Serviço');

-- What the audit log tells of.
insert into LOGOPERACAO (CODIGOLOGOPERACAO, DESCRLOGOPERACAO) values (1, 'Processo');
insert into LOGOPERACAO (CODIGOLOGOPERACAO, DESCRLOGOPERACAO) values (7, 'Exclusão da transação');
insert into LOGOPERACAO (CODIGOLOGOPERACAO, DESCRLOGOPERACAO) values (10, 'Alteração');
insert into LOGOPERACAO (CODIGOLOGOPERACAO, DESCRLOGOPERACAO) values (11, 'Inclusão');
insert into LOGOPERACAO (CODIGOLOGOPERACAO, DESCRLOGOPERACAO) values (12, 'Exclusão');
insert into LOGOPERACAO (CODIGOLOGOPERACAO, DESCRLOGOPERACAO) values (38, 'Limite');

-- No screen registers the groups of the SPED tables, and new products begin with these types of debit and credit.
insert into TABELASPEDGRUPO values ('4.3.05', 'Código de Contribuição Social Apurada');
insert into TABELASPEDGRUPO values ('4.3.06', 'Código de Tipo de Crédito');
insert into TABELASPEDGRUPO values ('4.3.07', 'Código de Base de Cálculo do Crédito');
insert into TABELASPEDGRUPO values ('4.3.08', 'Código de Ajustes de Contribuição ou Créditos');
insert into TABELASPEDGRUPO values ('4.3.09', 'Alíquotas de Créditos Presumidos da Agroindústria');
insert into TABELASPEDGRUPO values ('4.3.10', 'Produtos Sujeitos a Alíquotas Diferenciadas: Incidência Monofásica e por Pauta');
insert into TABELASPEDGRUPO values ('4.3.11', 'Produtos Sujeitos a Alíquotas por Unidade de Medida de Produto');
insert into TABELASPEDGRUPO values ('4.3.12', 'Produtos Sujeitos à Substituição Tributária da Contribuição Social');
insert into TABELASPEDGRUPO values ('4.3.13', 'Produtos Sujeitos à Alíquota Zero da Contribuição Social');
insert into TABELASPEDGRUPO values ('4.3.14', 'Operações com Isenção da Contribuição Social');
insert into TABELASPEDGRUPO values ('4.3.15', 'Operações sem Incidência da Contribuição Social');
insert into TABELASPEDGRUPO values ('4.3.16', 'Operações com Suspensão da Contribuição Social');
insert into TABELASPEDGRUPO values ('4.3.17', 'Outros Produtos e Operações Sujeitos a Alíquotas Diferenciadas');
insert into TABELASPED values ('4.3.05.00', 'Sem débito', '4.3.05', 3, 1);
insert into TABELASPED values ('4.3.05.01', 'Contribuição não-cumulativa apurada a alíquota básica', '4.3.05', 3, 1);
insert into TABELASPED values ('4.3.05.51', 'Contribuição cumulativa apurada a alíquota básica', '4.3.05', 3, 1);
insert into TABELASPED values ('4.3.07.00', 'Sem crédito', '4.3.07', 3, 1);
insert into TABELASPED values ('4.3.07.01', 'Aquisição de bens para revenda', '4.3.07', 3, 1);

-- The ISS systems that the program knows by their codes. An office only chooses among them.
insert into SISTEMAISS values (1, 'Betha Sistemas');
insert into SISTEMAISS values (2, 'CPL');
insert into SISTEMAISS values (3, 'Específico');
insert into SISTEMAISS values (4, 'DiUno - SigamWeb');
insert into SISTEMAISS values (5, 'DEIISS');
insert into SISTEMAISS values (6, 'EBA/RIS - DIF-Mensal');
insert into SISTEMAISS values (7, 'GissOnline');
insert into SISTEMAISS values (8, 'GRPW');
insert into SISTEMAISS values (9, 'IPM - Facility Mobile');
insert into SISTEMAISS values (11, 'ISSQNDec');
insert into SISTEMAISS values (12, 'Nota Control');
insert into SISTEMAISS values (13, 'Outplan - WebDIPS');
insert into SISTEMAISS values (14, 'SefinNet');
insert into SISTEMAISS values (15, 'SGISS');
insert into SISTEMAISS values (16, 'SISTEMA DEIISS - GIPS');
insert into SISTEMAISS values (17, 'Thema');
insert into SISTEMAISS values (18, 'SISS');
insert into SISTEMAISS values (19, 'MeuISS');
insert into SISTEMAISS values (20, 'SondaImarés');
insert into SISTEMAISS values (21, 'FISS');
insert into SISTEMAISS values (22, 'Intelit');
insert into SISTEMAISS values (23, 'Digifred');
insert into SISTEMAISS values (24, 'Abase/Gespam');
insert into SISTEMAISS values (25, 'Pública');
insert into SISTEMAISS values (26, 'Tinus (DDS/DMS)');
insert into SISTEMAISS values (39, 'GDN');
insert into SISTEMAISS values (40, 'BH ISS');
insert into SISTEMAISS values (46, 'Simpliss Web');

-- Where personal data stand. TIPO 1: books, payroll and tax files must keep it. A table without a CPF column is not searched.
insert into TABELADADOSENSIVEL values ('PENSAOJUD', 'CPFBENEF');
insert into CAMPODADOSENSIVEL values ('PENSAOJUD', 'CPFBENEF', 1);
insert into CAMPODADOSENSIVEL values ('PENSAOJUD', 'NOMEBENEF', 1);
insert into TABELADADOSENSIVEL values ('PENSAOJUDTERC', 'CPFBENEF');
insert into CAMPODADOSENSIVEL values ('PENSAOJUDTERC', 'CPFBENEF', 1);
insert into CAMPODADOSENSIVEL values ('PENSAOJUDTERC', 'NOMEBENEF', 1);
insert into TABELADADOSENSIVEL values ('EXPLORACAOMEDIANTECONTRATO', 'INSCRFEDERAL');
insert into CAMPODADOSENSIVEL values ('EXPLORACAOMEDIANTECONTRATO', 'INSCRFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('EXPLORACAOMEDIANTECONTRATO', 'NOME', 1);
insert into TABELADADOSENSIVEL values ('DEPENDENTE', 'CPFDEPEND');
insert into CAMPODADOSENSIVEL values ('DEPENDENTE', 'CPFDEPEND', 1);
insert into CAMPODADOSENSIVEL values ('DEPENDENTE', 'NOMEDEPEND', 1);
insert into TABELADADOSENSIVEL values ('FUNCPESSOA', 'CPFFUNC');
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'NOMEFUNC', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'CPFFUNC', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'DATANASC', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'SEXO', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'RACACOR', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'ESTADOCIVIL', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'NUMERORG', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'PISFUNC', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'NUMEROCTPS', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'ENDERFUNC', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'NUMEROENDER', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'BAIRROFUNC', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'CEPFUNC', 1);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'APELIDOFUNC', 0);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'FOTOFUNC', 0);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'DDDFONE', 0);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'NUMEROFONE', 0);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'RAMALFONE', 0);
insert into CAMPODADOSENSIVEL values ('FUNCPESSOA', 'ENDERELETR', 0);
insert into TABELADADOSENSIVEL values ('TERCEIRO', 'CPFTERC');
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'NOMETERC', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'CPFTERC', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'DATANASC', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'SEXO', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'ESTADOCIVIL', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'NUMERORG', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'PISTERC', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'NUMEROINSCRINSS', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'NUMEROCTPS', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'ENDERTERC', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'NUMEROENDER', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'BAIRROTERC', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'CEPTERC', 1);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'APELIDOTERC', 0);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'FOTOTERC', 0);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'DDDFONE', 0);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'NUMEROFONE', 0);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'RAMALFONE', 0);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'ENDERELETR', 0);
insert into CAMPODADOSENSIVEL values ('TERCEIRO', 'OBSERVTERC', 0);
insert into TABELADADOSENSIVEL values ('TESTEMUNHA', 'CPFTESTEMUNHA');
insert into CAMPODADOSENSIVEL values ('TESTEMUNHA', 'NOMETESTEMUNHA', 1);
insert into CAMPODADOSENSIVEL values ('TESTEMUNHA', 'CPFTESTEMUNHA', 1);
insert into CAMPODADOSENSIVEL values ('TESTEMUNHA', 'NUMERORG', 1);
insert into TABELADADOSENSIVEL values ('ESTAB', 'INSCRFEDERAL');
insert into CAMPODADOSENSIVEL values ('ESTAB', 'NOMEESTAB', 1);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'NOMEESTABCOMPLETO', 1);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'INSCRFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'ENDERECOESTAB', 1);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'NUMENDERESTAB', 1);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'BAIRROENDERESTAB', 1);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'CEPENDERESTAB', 1);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'DDDFONE', 0);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'NUMEROFONE', 0);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'DDDFAX', 0);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'NUMEROFAX', 0);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'EMAIL', 0);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'PAGINAINTERNET', 0);
insert into CAMPODADOSENSIVEL values ('ESTAB', 'OBSERVREGIST', 0);
insert into TABELADADOSENSIVEL values ('SOCIO', 'INSCRFEDERAL');
insert into CAMPODADOSENSIVEL values ('SOCIO', 'NOMESOCIO', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'INSCRFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'DATANASC', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'NUMERORG', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'PISSOCIO', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'ENDERECOSOCIO', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'NUMENDERSOCIO', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'BAIRROENDERSOCIO', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'CEPENDERSOCIO', 1);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'DDDFONE', 0);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'NUMEROFONE', 0);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'RAMAL', 0);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'DDDFAX', 0);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'NUMEROFAX', 0);
insert into CAMPODADOSENSIVEL values ('SOCIO', 'EMAIL', 0);
insert into TABELADADOSENSIVEL values ('PESSOAFINANCEIRO', 'INSCFEDERAL');
insert into CAMPODADOSENSIVEL values ('PESSOAFINANCEIRO', 'NOME', 1);
insert into CAMPODADOSENSIVEL values ('PESSOAFINANCEIRO', 'INSCFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('PESSOAFINANCEIRO', 'APELIDO', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAFINANCEIRO', 'DATANASC', 0);
insert into TABELADADOSENSIVEL values ('PESSOACONTATO', 'CODIGOPESSOAFIN');
insert into CAMPODADOSENSIVEL values ('PESSOACONTATO', 'VALOR', 0);
insert into CAMPODADOSENSIVEL values ('PESSOACONTATO', 'OBS', 0);
insert into TABELADADOSENSIVEL values ('PESSOAFISICA', 'CODIGOPESSOAFIN');
insert into CAMPODADOSENSIVEL values ('PESSOAFISICA', 'NOMEMAE', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAFISICA', 'NOMEPAI', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAFISICA', 'DTNASCIMENTO', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAFISICA', 'RGNUMERO', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAFISICA', 'RGDATAEXP', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAFISICA', 'RGORGAO', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAFISICA', 'NROREGISTROPROFISSIONAL', 0);
insert into TABELADADOSENSIVEL values ('PESSOAENDERECO', 'CODIGOPESSOAFIN');
insert into CAMPODADOSENSIVEL values ('PESSOAENDERECO', 'NRENDERECO', 1);
insert into CAMPODADOSENSIVEL values ('PESSOAENDERECO', 'COMPLEMENTO', 1);
insert into CAMPODADOSENSIVEL values ('PESSOAENDERECO', 'NOMEEMPRESA', 0);
insert into TABELADADOSENSIVEL values ('PESSOACONSULTA', 'CODIGOPESSOAFIN');
insert into CAMPODADOSENSIVEL values ('PESSOACONSULTA', 'ARQUIVOXML', 0);
insert into TABELADADOSENSIVEL values ('PESSOAREFERENCIA', 'CODIGOPESSOAFIN');
insert into CAMPODADOSENSIVEL values ('PESSOAREFERENCIA', 'DSREFERENCIA', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAREFERENCIA', 'TELEFONE', 0);
insert into CAMPODADOSENSIVEL values ('PESSOAREFERENCIA', 'OBSERVACAO', 0);
insert into TABELADADOSENSIVEL values ('PESSOACONTABANC', 'CODIGOPESSOAFIN');
insert into CAMPODADOSENSIVEL values ('PESSOACONTABANC', 'NRCONTABANC', 1);
insert into TABELADADOSENSIVEL values ('PESSOAFINANCEIRODOC', 'CODIGOPESSOAFIN');
insert into CAMPODADOSENSIVEL values ('PESSOAFINANCEIRODOC', 'NOMEARQUIVOBLOB', 1);
insert into TABELADADOSENSIVEL values ('CONTATO', 'CODIGOSOCIO');
insert into CAMPODADOSENSIVEL values ('CONTATO', 'NOMECONTATO', 0);
insert into CAMPODADOSENSIVEL values ('CONTATO', 'EMAIL', 0);
insert into CAMPODADOSENSIVEL values ('CONTATO', 'MSGINSTANTANEAEND', 0);
insert into CAMPODADOSENSIVEL values ('CONTATO', 'VOZIPEND', 0);
insert into TABELADADOSENSIVEL values ('CONTATOFONE', 'CODIGOCONTATO');
insert into CAMPODADOSENSIVEL values ('CONTATOFONE', 'DDD', 0);
insert into CAMPODADOSENSIVEL values ('CONTATOFONE', 'FONE', 0);
insert into CAMPODADOSENSIVEL values ('CONTATOFONE', 'RAMAL', 0);
insert into CAMPODADOSENSIVEL values ('CONTATOFONE', 'OBSERVFONECONTATO', 0);
insert into TABELADADOSENSIVEL values ('PESSOA', 'INSCRFEDERAL');
insert into CAMPODADOSENSIVEL values ('PESSOA', 'NOMEPESSOA', 1);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'INSCRFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'ENDERECOPESSOA', 1);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'NUMENDERPESSOA', 1);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'BAIRROENDERPESSOA', 1);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'CEPENDERPESSOA', 1);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'DDDFONE', 0);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'NUMEROFONE', 0);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'EMAIL', 0);
insert into CAMPODADOSENSIVEL values ('PESSOA', 'PAGINAINTERNET', 0);
insert into TABELADADOSENSIVEL values ('CONTADOR', 'INSCRFEDERAL');
insert into CAMPODADOSENSIVEL values ('CONTADOR', 'NOMECONT', 1);
insert into CAMPODADOSENSIVEL values ('CONTADOR', 'INSCRFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('CONTADOR', 'NUMERORG', 1);
insert into CAMPODADOSENSIVEL values ('CONTADOR', 'NUMEROREG', 1);
insert into CAMPODADOSENSIVEL values ('CONTADOR', 'ASSINATURA', 0);
insert into TABELADADOSENSIVEL values ('PROCURADOR', 'INSCRFEDERAL');
insert into CAMPODADOSENSIVEL values ('PROCURADOR', 'NOMEPROCURADOR', 1);
insert into CAMPODADOSENSIVEL values ('PROCURADOR', 'INSCRFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('PROCURADOR', 'EMAIL', 0);
insert into CAMPODADOSENSIVEL values ('PROCURADOR', 'DDDFONE', 0);
insert into CAMPODADOSENSIVEL values ('PROCURADOR', 'NUMEROFONE', 0);
insert into TABELADADOSENSIVEL values ('PARTICIPANTE', 'INSCRFEDERAL');
insert into CAMPODADOSENSIVEL values ('PARTICIPANTE', 'NOME', 1);
insert into CAMPODADOSENSIVEL values ('PARTICIPANTE', 'INSCRFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('PARTICIPANTE', 'PISPASEP', 1);
insert into TABELADADOSENSIVEL values ('ESTABHISTORICO', 'INSCRFEDERAL');
insert into CAMPODADOSENSIVEL values ('ESTABHISTORICO', 'NOMEESTABCOMPLETO', 1);
insert into CAMPODADOSENSIVEL values ('ESTABHISTORICO', 'INSCRFEDERAL', 1);
insert into CAMPODADOSENSIVEL values ('ESTABHISTORICO', 'ENDERECOESTAB', 1);
insert into CAMPODADOSENSIVEL values ('ESTABHISTORICO', 'NUMENDERESTAB', 1);
insert into CAMPODADOSENSIVEL values ('ESTABHISTORICO', 'BAIRROENDERESTAB', 1);
insert into CAMPODADOSENSIVEL values ('ESTABHISTORICO', 'CEPENDERESTAB', 1);
