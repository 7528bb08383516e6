-- What nearly every office would have to enter first. No program counts on these rows: an office may change or delete them.

insert into TIPOLOGRADORO values (1, 'Rua');
insert into TIPOLOGRADORO values (2, 'Avenida');
insert into TIPOLOGRADORO values (3, 'Travessa');
insert into TIPOLOGRADORO values (4, 'Alameda');
insert into TIPOLOGRADORO values (5, 'Praça');
insert into TIPOLOGRADORO values (6, 'Rodovia');
insert into TIPOLOGRADORO values (7, 'Estrada');
insert into TIPOLOGRADORO values (8, 'Servidão');
insert into TIPOLOGRADORO values (9, 'Largo');
insert into TIPOLOGRADORO values (10, 'Beco');
insert into TIPOLOGRADORO values (11, 'Quadra');
insert into TIPOLOGRADORO values (12, 'Viela');

-- The same for the establishments of companies, with the abbreviations that the look-up by CNPJ gives.
insert into TIPOLOGRADOURO values (1, 'Rua', 'R');
insert into TIPOLOGRADOURO values (2, 'Avenida', 'AV');
insert into TIPOLOGRADOURO values (3, 'Travessa', 'TV');
insert into TIPOLOGRADOURO values (4, 'Alameda', 'AL');
insert into TIPOLOGRADOURO values (5, 'Praça', 'PC');
insert into TIPOLOGRADOURO values (6, 'Rodovia', 'ROD');
insert into TIPOLOGRADOURO values (7, 'Estrada', 'EST');
insert into TIPOLOGRADOURO values (8, 'Servidão', 'SRV');
insert into TIPOLOGRADOURO values (9, 'Largo', 'LRG');
insert into TIPOLOGRADOURO values (10, 'Beco', 'BC');
insert into TIPOLOGRADOURO values (11, 'Quadra', 'Q');
insert into TIPOLOGRADOURO values (12, 'Viela', 'VLA');

-- Banks have the codes that the central bank gave them, which stand on boletos.
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (1, 'Banco do Brasil');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (4, 'Banco do Nordeste');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (33, 'Santander');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (41, 'Banrisul');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (70, 'BRB');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (77, 'Inter');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (85, 'Ailos');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (104, 'Caixa Econômica Federal');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (208, 'BTG Pactual');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (237, 'Bradesco');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (260, 'Nubank');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (336, 'C6 Bank');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (341, 'Itaú Unibanco');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (422, 'Safra');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (748, 'Sicredi');
insert into BANCO (CODIGOBANCO, NOMEBANCO) values (756, 'Sicoob');
