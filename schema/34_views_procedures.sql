-- Views and selectable procedures.

-- Each address with its names. ENDERECO1 is the street, ENDERECO2 the district, town and state.
-- The town has two names here: the real-estate queries say NOMEMUNICIPIO, the financial ones NOMEMUNIC.
create view VENDERECO (CODIGOENDERECO, CODIGOMUNICIPIO, CODIGOBAIRRO, SIGLAESTADO, ENDERECO1, ENDERECO2, CEP, COMPLEMENTO,
    DSTIPOLOGRADORO, NOMELOGRADORO, NOMEBAIRRO, NOMEMUNICIPIO, NOMEMUNIC) as
select E.CODIGOENDERECO, E.CODIGOMUNICIPIO, E.CODIGOBAIRRO, M.SIGLAESTADO,
    cast(trim(coalesce(T.DSTIPOLOGRADORO, '') || ' ' || coalesce(L.NOMELOGRADORO, '')) as varchar(170)),
    cast(coalesce(B.NOMEBAIRRO, '') || coalesce(' - ' || M.NOMEMUNIC || '/' || M.SIGLAESTADO, '') as varchar(170)),
    E.CEP, E.COMPLEMENTO, T.DSTIPOLOGRADORO, L.NOMELOGRADORO, B.NOMEBAIRRO, M.NOMEMUNIC, M.NOMEMUNIC
from ENDERECO E
    left join TIPOLOGRADORO T on T.CODIGOTIPOLOGRADORO = E.CODIGOTIPOLOGRADORO
    left join LOGRADORO L on L.CODIGOLOGRADORO = E.CODIGOLOGRADORO
    left join BAIRRO B on B.CODIGOBAIRRO = E.CODIGOBAIRRO
    left join MUNICIPIO M on M.CODIGOMUNICIPIO = E.CODIGOMUNICIPIO;

-- Persons, written off or not, with their default address as one text.
create view PESSOACOMENDERECO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL, INSCFEDERAL, BAIXADO, ENDERECO) as
select P.CODIGOPESSOAFIN, P.NOME, P.TIPOINSCFEDERAL, P.INSCFEDERAL, P.BAIXADO,
    (select first 1 cast(V.ENDERECO1 || coalesce(', ' || nullif(A.NRENDERECO, ''), '') || coalesce(' ' || nullif(A.COMPLEMENTO, ''), '')
        || ' - ' || V.ENDERECO2 as varchar(406))
    from PESSOAENDERECO A left join VENDERECO V on V.CODIGOENDERECO = A.CODIGOENDERECO  -- a plain join would begin with all addresses
    where A.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and V.CODIGOENDERECO is not null order by A.PADRAO desc, A.SEQ)
from PESSOAFINANCEIRO P;

-- The owners and the tenants among them.
create view PESSOAPROPRIETARIO as
select P.* from PESSOACOMENDERECO P
where exists (select 1 from PESSOAGRUPO G where G.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and G.TIPOGRUPOPESSOA = 1);
create view PESSOAINQUILINO as
select P.* from PESSOACOMENDERECO P
where exists (select 1 from PESSOAGRUPO G where G.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and G.TIPOGRUPOPESSOA = 2);

-- Large photos of properties and developments. SEQ matches the lists of small photos, which show the property first.
create view VFOTOIMOVELEMPREEND (SEQ, CODIGOESCRIT, CODIGOIMOVEL, CODIGOEMPREEND, FOTOGRANDE, COMENTARIO) as
select ORDEM + 10000, CODIGOESCRIT, CODIGOIMOVEL, cast(null as integer), FOTOGRANDE, COMENTARIO from IMOVELFOTO
union all
select SEQ + 20000, CODIGOESCRIT, cast(null as integer), CODIGOEMPREEND, FOTOGRANDE, COMENTARIO from EMPREENDIMENTOFOTO;

-- Employees: a contract with its person.
create view FUNCIONARIO as
select C.*, P.NOMEFUNC, P.APELIDOFUNC, P.CPFFUNC, P.PISFUNC, P.DATANASC, P.SEXO, P.ESTADOCIVIL, P.GRAUINSTR, P.NACIONALIDADE,
    P.CODIGOTIPOLOGRAD, P.ENDERFUNC, P.NUMEROENDER, P.COMPLENDER, P.BAIRROFUNC, P.SIGLAESTADO, P.CODIGOMUNIC, P.CEPFUNC,
    P.DDDFONE, P.NUMEROFONE, P.ENDERELETR, P.NUMEROCTPS, P.SERIECTPS, P.NUMERORG
from FUNCCONTRATO C left join FUNCPESSOA P on P.CODIGOFUNCPESSOA = C.CODIGOFUNCPESSOA;

SET TERM ^ ;

-- E-mail addresses of a person, separated by semicolons.
create procedure EMAILSPESSOAFINANCEIRO(CODIGOPESSOAFIN integer)
returns (EMAILS varchar(4000)) as
begin
    select left(list(VALOR, '; '), 4000)
    from (select VALOR from PESSOACONTATO
        where CODIGOPESSOAFIN = :CODIGOPESSOAFIN and TIPOCONTATO in (7, 8, 9) order by CODIGOPESSOACONTATO)
    into EMAILS;
    suspend;
end^

-- The first of so many numbers that nobody else gets, above USADO and all that were given out before. They are given out at
-- once, whatever becomes of the transaction that asks: no station waits for another one's work.
create procedure PROXIMONUMERO(NOME varchar(200), USADO bigint, QUANTIDADE integer)
returns (NUMERO bigint) as
    declare VEZ integer;
begin
    VEZ = 1;
    in autonomous transaction do
        while (VEZ > 0) do
        begin
            for select ULTIMO from NUMERADOR where NOME = :NOME with lock into NUMERO as cursor LINHA
            do begin
                NUMERO = maxvalue(NUMERO, USADO) + 1;
                update NUMERADOR set ULTIMO = :NUMERO + :QUANTIDADE - 1 where current of LINHA;
                VEZ = 0;
            end
            if (VEZ > 0) then
            begin
                insert into NUMERADOR (NOME, ULTIMO) values (:NOME, :USADO + :QUANTIDADE);
                NUMERO = USADO + 1;
                VEZ = 0;
                when gdscode unique_key_violation do
                    if (VEZ = 1) then VEZ = 2; else exception;
            end
        end
    suspend;
end^

-- Codes of the properties of a sale, separated by semicolons.
create procedure IMOVEISVENDA(CODIGOESCRIT integer, CODIGOVENDA integer)
returns (IMOVEIS varchar(4000)) as
begin
    select left(list(CODIGOIMOVEL, '; '), 4000)
    from (select CODIGOIMOVEL from VENDAIMOVEL
        where CODIGOESCRIT = :CODIGOESCRIT and CODIGOVENDA = :CODIGOVENDA order by CODIGOIMOVEL)
    into IMOVEIS;
    suspend;
end^

-- Quantity of an input in a stock at the end of a day. Kinds of movement above 0 leave the stock.
-- The opening quantity of a day is that of the day before.
create procedure SALDOINSUMODATA(CODIGOESCRIT integer, CODIGOESTOQUE integer, CODIGOINSUMO integer, DATA date)
returns (SALDO double precision) as
begin
    select coalesce(sum(case when TIPOMVTOESTOQUE > 0 then -QUANTIDADEMVTO else QUANTIDADEMVTO end), 0)
    from ESTOQUEMOVIMENTO
    where CODIGOESCRIT = :CODIGOESCRIT and CODIGOESTOQUE = :CODIGOESTOQUE and CODIGOINSUMO = :CODIGOINSUMO
        and DATAMVTOESTOQUE <= :DATA
    into SALDO;
    suspend;
end^

SET TERM ; ^
