-- Other triggers, and the sequences that programs draw keys from.

create sequence GEN_IDLCTOCTBEXCL;
create sequence GEN_IDLCTOGEREXCL;
create sequence GEN_IDLCTOATIVDIFEXCL;
create sequence GEN_CAMPOVALORESISS;
create sequence GEN_CODIGOLOGDESCR;
create sequence GEN_CODIGOLOGESTACAO;
create sequence GEN_CODIGOLOGOBJETO;
create sequence GEN_CODIGOPARAM;
create sequence GEN_IDLOG;
create sequence GEN_DIRORAROVIVMENU;
create sequence GEN_CODIGOBEM;
create sequence GEN_CODIGOBEMCENTROCUSTO;
create sequence GEN_CODIGOBEMCONTACONTABIL;
create sequence GEN_CODIGOBEMLOCALFISICO;
create sequence GEN_CODIGOCFGBEM;
create sequence GEN_CODIGODOCUMENTOFISCAL;
create sequence GEN_CODIGOENCCENTROCUSTO;
create sequence GEN_CODIGOENCCONTACONTABIL;
create sequence GEN_CODIGOENCLOCALFISICO;
create sequence GEN_CODIGOHISTORICOCONVERSAO;
create sequence GEN_OPCOES;
create sequence GEN_CADASTROS;

create exception MUNICIPIOUSADO 'O município é usado por endereços e não pode ser excluído.';
create exception IMPOSTOUSADO 'O imposto é usado por débitos e não pode ser excluído.';
create exception CONTABANCUSADA 'A conta bancária é usada pelo escritório e não pode ser excluída.';

SET TERM ^ ;

-- Logs of deleted entries. A row that brings its number keeps it and moves the sequence past it.

create trigger LCTOCTBEXCLUIDOBI for LCTOCTBEXCLUIDO before insert as
    declare ULTIMO bigint;
begin
    if (new.IDLCTOCTBEXCL is null) then
        new.IDLCTOCTBEXCL = next value for GEN_IDLCTOCTBEXCL;
    else if (new.IDLCTOCTBEXCL > gen_id(GEN_IDLCTOCTBEXCL, 0)) then
        ULTIMO = gen_id(GEN_IDLCTOCTBEXCL, new.IDLCTOCTBEXCL - gen_id(GEN_IDLCTOCTBEXCL, 0));
end^

create trigger LCTOGEREXCLUIDOBI for LCTOGEREXCLUIDO before insert as
    declare ULTIMO bigint;
begin
    if (new.IDLCTOGEREXCL is null) then
        new.IDLCTOGEREXCL = next value for GEN_IDLCTOGEREXCL;
    else if (new.IDLCTOGEREXCL > gen_id(GEN_IDLCTOGEREXCL, 0)) then
        ULTIMO = gen_id(GEN_IDLCTOGEREXCL, new.IDLCTOGEREXCL - gen_id(GEN_IDLCTOGEREXCL, 0));
end^

create trigger LCTOATIVDIFERENCEXCLBI for LCTOATIVDIFERENCEXCL before insert as
    declare ULTIMO bigint;
begin
    if (new.IDLCTOATIVEXCL is null) then
        new.IDLCTOATIVEXCL = next value for GEN_IDLCTOATIVDIFEXCL;
    else if (new.IDLCTOATIVEXCL > gen_id(GEN_IDLCTOATIVDIFEXCL, 0)) then
        ULTIMO = gen_id(GEN_IDLCTOATIVDIFEXCL, new.IDLCTOATIVEXCL - gen_id(GEN_IDLCTOATIVDIFEXCL, 0));
end^

create trigger CAMPOVALORESISSBI for CAMPOVALORESISS before insert as
begin
    if (new.CODIGOVALOR is null) then new.CODIGOVALOR = next value for GEN_CAMPOVALORESISS;
end^

create trigger DIRORAROVIVMENUBI for DIRORAROVIVMENU before insert as
begin
    if (new.ID is null) then new.ID = next value for GEN_DIRORAROVIVMENU;
end^

-- A statement line loses its reconciliation with the entries that it was reconciled with, unless those that are left have its
-- amount: one of them was a duplicate. Otherwise they are open again, too. The links are still there by now.
create trigger LCTOCTBCONCILIADO for LCTOCTB before delete position 2 as
    declare RESTO numeric(18,2);
begin
    for select V.CODIGOESTAB, V.CONTACTB, V.DATALCTOBANC, V.SEQLCTOBANC, C.NATURLCTO * C.VALORLCTO VALOR from CONCBANCLCTOBANC V
        join CONCBANCLCTO C on C.CODIGOEMPRESA = V.CODIGOEMPRESA and C.CODIGOESTAB = V.CODIGOESTAB and C.CONTACTB = V.CONTACTB
            and C.DATALCTOBANC = V.DATALCTOBANC and C.SEQLCTOBANC = V.SEQLCTOBANC
        where V.CODIGOEMPRESA = old.CODIGOEMPRESA and V.CHAVELCTOCTB = old.CHAVELCTOCTB as cursor LINHA
    do begin
        select sum(iif(L.CONTACTBDEB = V.CONTACTB, L.VALORLCTOCTB, -L.VALORLCTOCTB)) from CONCBANCLCTOBANC V
        join LCTOCTB L on L.CODIGOEMPRESA = V.CODIGOEMPRESA and L.CHAVELCTOCTB = V.CHAVELCTOCTB
        where V.CODIGOEMPRESA = old.CODIGOEMPRESA and V.CODIGOESTAB = :LINHA.CODIGOESTAB and V.CONTACTB = :LINHA.CONTACTB
            and V.DATALCTOBANC = :LINHA.DATALCTOBANC and V.SEQLCTOBANC = :LINHA.SEQLCTOBANC and V.CHAVELCTOCTB <> old.CHAVELCTOCTB
        into RESTO;
        if (not coalesce(RESTO = LINHA.VALOR, false)) then begin
            for select V.CHAVELCTOCTB from CONCBANCLCTOBANC V
                where V.CODIGOEMPRESA = old.CODIGOEMPRESA and V.CODIGOESTAB = :LINHA.CODIGOESTAB and V.CONTACTB = :LINHA.CONTACTB
                    and V.DATALCTOBANC = :LINHA.DATALCTOBANC and V.SEQLCTOBANC = :LINHA.SEQLCTOBANC and V.CHAVELCTOCTB <> old.CHAVELCTOCTB
                as cursor OUTRO
            do begin
                delete from CONCBANCLCTOBANC
                where CODIGOEMPRESA = old.CODIGOEMPRESA and CODIGOESTAB = :LINHA.CODIGOESTAB and CONTACTB = :LINHA.CONTACTB
                    and DATALCTOBANC = :LINHA.DATALCTOBANC and SEQLCTOBANC = :LINHA.SEQLCTOBANC and CHAVELCTOCTB = :OUTRO.CHAVELCTOCTB;
                update LCTOCTB L set LCTOCONCILDEB = iif(CONTACTBDEB = :LINHA.CONTACTB, '0', LCTOCONCILDEB),
                    LCTOCONCILCRED = iif(CONTACTBCRED = :LINHA.CONTACTB, '0', LCTOCONCILCRED)
                where CODIGOEMPRESA = old.CODIGOEMPRESA and CHAVELCTOCTB = :OUTRO.CHAVELCTOCTB
                    and not exists (select 1 from CONCBANCLCTOBANC V where V.CODIGOEMPRESA = L.CODIGOEMPRESA
                        and V.CHAVELCTOCTB = L.CHAVELCTOCTB and V.CONTACTB = :LINHA.CONTACTB);
            end
            update CONCBANCLCTO set CONCILLCTOCTB = '0', CHAVELCTOCTB = null
            where CODIGOEMPRESA = old.CODIGOEMPRESA and CODIGOESTAB = :LINHA.CODIGOESTAB and CONTACTB = :LINHA.CONTACTB
                and DATALCTOBANC = :LINHA.DATALCTOBANC and SEQLCTOBANC = :LINHA.SEQLCTOBANC;
        end
    end
end^

-- The entry that was booked for a line may be another one than those that it is reconciled with.
create trigger LCTOCTBAD for LCTOCTB after delete as
begin
    update CONCBANCLCTO C set CHAVELCTOCTB = null, CONCILLCTOCTB = iif(exists (select 1 from CONCBANCLCTOBANC V
            where V.CODIGOEMPRESA = C.CODIGOEMPRESA and V.CODIGOESTAB = C.CODIGOESTAB and V.CONTACTB = C.CONTACTB
                and V.DATALCTOBANC = C.DATALCTOBANC and V.SEQLCTOBANC = C.SEQLCTOBANC and V.CHAVELCTOCTB <> old.CHAVELCTOCTB), '1', '0')
    where CODIGOEMPRESA = old.CODIGOEMPRESA and CHAVELCTOCTB = old.CHAVELCTOCTB;
end^

-- A log entry has a dozen of these rows: a reference would make each of them a quarter dearer to write.
create trigger LOGGERALAD for LOGGERAL after delete as
begin
    delete from LOGPARAM where IDLOG = old.IDLOG;
end^

-- Two products share these tables, each with its own key or description: what one leaves out follows the other.

create trigger MUNICIPIOBI for MUNICIPIO before insert as
begin
    if (new.CODIGOMUNICIPIO is null) then
        select coalesce(max(CODIGOMUNICIPIO), 0) + 1 from MUNICIPIO into new.CODIGOMUNICIPIO;
    if (new.CODIGOMUNIC is null) then
        select coalesce(max(CODIGOMUNIC), 0) + 1 from MUNICIPIO where SIGLAESTADO = new.SIGLAESTADO into new.CODIGOMUNIC;
end^

-- Whoever knows a municipality by its own code doesn't see its number within the state.
create trigger MUNICIPIOBU for MUNICIPIO before update as
begin
    if (new.SIGLAESTADO <> old.SIGLAESTADO and new.CODIGOMUNIC = old.CODIGOMUNIC) then
        select coalesce(max(CODIGOMUNIC), 0) + 1 from MUNICIPIO where SIGLAESTADO = new.SIGLAESTADO into new.CODIGOMUNIC;
end^

-- One product knows the country only, the other also whether it is a state of Brazil.
create trigger ESTADOBIU for ESTADO before insert or update as
begin
    if (new.CODIGOPAIS <> 1058) then new.ESTADOBRASIL = '0';
    else if (updating and old.CODIGOPAIS <> new.CODIGOPAIS) then new.ESTADOBRASIL = '1';
end^

-- Addresses have 0 for an unknown municipality, and imported persons codes that nobody has registered yet, so no foreign key keeps
-- the one that they name.
create trigger MUNICIPIOBD for MUNICIPIO before delete as
begin
    if (exists (select 1 from ENDERECO where CODIGOMUNICIPIO = old.CODIGOMUNICIPIO)) then exception MUNICIPIOUSADO;
    if (exists (select 1 from PESSOA where SIGLAESTADO = old.SIGLAESTADO and CODIGOMUNIC = old.CODIGOMUNIC)) then
        exception MUNICIPIOUSADO 'O município é usado por pessoas e não pode ser excluído.';
end^

-- Debits of the payroll and of assessments may come with the code of a tax that nobody has registered.
create trigger IMPOSTOBD for IMPOSTO before delete as
begin
    if (exists (select 1 from DEBITOFEDERAL where CODIGOIMPOSTO = old.CODIGOIMPOSTO and VARIACAOIMPOSTO = old.VARIACAOIMPOSTO)
        or exists (select 1 from DEBITOESTADUAL where CODIGOIMPOSTO = old.CODIGOIMPOSTO and VARIACAOIMPOSTO = old.VARIACAOIMPOSTO)
        or exists (select 1 from DEBITOMUNICIPAL where CODIGOIMPOSTO = old.CODIGOIMPOSTO and VARIACAOIMPOSTO = old.VARIACAOIMPOSTO)
        or exists (select 1 from DEBITOGPS where CODIGOIMPOSTO = old.CODIGOIMPOSTO and VARIACAOIMPOSTO = old.VARIACAOIMPOSTO)
        or exists (select 1 from DEBITOFGTS where CODIGOIMPOSTO = old.CODIGOIMPOSTO and VARIACAOIMPOSTO = old.VARIACAOIMPOSTO)
        or exists (select 1 from DEBITOSINDICAL where CODIGOIMPOSTO = old.CODIGOIMPOSTO and VARIACAOIMPOSTO = old.VARIACAOIMPOSTO))
    then exception IMPOSTOUSADO;
end^

-- An office names its accounts by its own code, which is that of its person. Codes are exchanged in one table after the other, and a
-- foreign key would keep both where they are.
create trigger PESSOACONTABANCBD for PESSOACONTABANC before delete as
begin
    if (exists (select 1 from FPRACERTO where CODIGOESCRIT = old.CODIGOPESSOAFIN and CODIGOCONTABANC = old.CODIGOCONTABANC)) then
        exception CONTABANCUSADA 'A conta bancária é usada por acertos do escritório e não pode ser excluída.';
    if (exists (select 1 from EMPRESACFGBOLETO where CODIGOESCRIT = old.CODIGOPESSOAFIN and CODIGOCONTABANC = old.CODIGOCONTABANC)) then
        exception CONTABANCUSADA 'A conta bancária é usada na configuração de boletos e não pode ser excluída.';
    if (exists (select 1 from FPRCONTA where CODIGOPESSOACONTA = old.CODIGOPESSOAFIN and CODIGOCONTABANC = old.CODIGOCONTABANC)) then
        exception CONTABANCUSADA 'A conta bancária é usada por uma conta do financeiro e não pode ser excluída.';
end^

-- Whoever types 0 for "none" in these codes gets none: a reference knows no 0.
create trigger CFOPBIU for CFOP before insert or update as
begin
    new.CODIGOTABCTBFISVLRCONTABIL = nullif(new.CODIGOTABCTBFISVLRCONTABIL, 0);
    new.CODIGOTABCTBFISICMS = nullif(new.CODIGOTABCTBFISICMS, 0);
    new.CODIGOTABCTBFISISS = nullif(new.CODIGOTABCTBFISISS, 0);
    new.CODIGOTABCTBFISIPI = nullif(new.CODIGOTABCTBFISIPI, 0);
    new.CODIGOTABCTBFISFUNRURAL = nullif(new.CODIGOTABCTBFISFUNRURAL, 0);
    new.CODIGOTABCTBFISSUBTRIBUT = nullif(new.CODIGOTABCTBFISSUBTRIBUT, 0);
    new.CODIGOTABCTBFISPIS = nullif(new.CODIGOTABCTBFISPIS, 0);
    new.CODIGOTABCTBFISCOFINS = nullif(new.CODIGOTABCTBFISCOFINS, 0);
    new.CODIGOTABCTBFISIRRFRET = nullif(new.CODIGOTABCTBFISIRRFRET, 0);
    new.CODIGOTABCTBFISIRPJRET = nullif(new.CODIGOTABCTBFISIRPJRET, 0);
    new.CODIGOTABCTBFISINSSRET = nullif(new.CODIGOTABCTBFISINSSRET, 0);
    new.CODIGOTABCTBFISISSQNRET = nullif(new.CODIGOTABCTBFISISSQNRET, 0);
    new.CODIGOTABCTBFISPISRET = nullif(new.CODIGOTABCTBFISPISRET, 0);
    new.CODIGOTABCTBFISCOFINSRET = nullif(new.CODIGOTABCTBFISCOFINSRET, 0);
    new.CODIGOTABCTBFISCSLLRET = nullif(new.CODIGOTABCTBFISCSLLRET, 0);
end^

create trigger ATIVFEDERALBIU for ATIVFEDERAL before insert or update as
begin
    if (new.DESCRATIVFEDERAL is null or updating and new.DESCRATIVFEDERAL = old.DESCRATIVFEDERAL and new.DSATIVFEDERAL <> old.DSATIVFEDERAL) then
        new.DESCRATIVFEDERAL = new.DSATIVFEDERAL;
    else if (new.DSATIVFEDERAL is null or updating and new.DESCRATIVFEDERAL <> old.DESCRATIVFEDERAL) then
        new.DSATIVFEDERAL = left(new.DESCRATIVFEDERAL, 100);
end^

-- Transactions that rectify or wait for a deleted one no longer do.
create trigger ESOCIALTRANSACAOBD for ESOCIALTRANSACAO before delete as
begin
    if (rdb$get_context('USER_SESSION', 'ESOCIALTRANSACAOBD') = 'N') then exit;
    update ESOCIALTRANSACAO set CODIGOESOCIALTRANSACAORETIF = null
    where CODIGOEMPRESA = old.CODIGOEMPRESA and CODIGOESOCIALTRANSACAORETIF = old.CODIGOESOCIALTRANSACAO;
    update ESOCIALTRANSACAO set CODIGOESOCIALTRANSACAOPRECED = null
    where CODIGOEMPRESA = old.CODIGOEMPRESA and CODIGOESOCIALTRANSACAOPRECED = old.CODIGOESOCIALTRANSACAO;
end^

-- Work on a project item starts with its first status I and ends with C.
create trigger PROJETOITEMBIU for PROJETOITEM before insert or update as
begin
    if (new.SITUACAOPROJETO = 'I' and new.DATAHORAINICIO is null) then new.DATAHORAINICIO = current_timestamp;
    if (new.SITUACAOPROJETO = 'C' and new.DATAHORACONCLUSAO is null) then new.DATAHORACONCLUSAO = current_timestamp;
    if (new.SITUACAOPROJETO <> 'C') then new.DATAHORACONCLUSAO = null;
end^

-- Programs keep options in memory. A commit that has changed some moves GEN_OPCOES, and whoever finds it moved reads them again. A
-- sequence makes nobody wait. Tables whose rows are kept must be named here, but not those that are written with each document. Persons and
-- products have a sequence of their own: they are entered all day, and no option changes with them.
create trigger OPCOESMUDADAS on transaction commit as
    declare CONTAGEM bigint;
begin
    if (rdb$get_context('USER_TRANSACTION', 'OPCOES') is not null) then CONTAGEM = gen_id(GEN_OPCOES, 1);
    if (rdb$get_context('USER_TRANSACTION', 'CADASTROS') is not null) then CONTAGEM = gen_id(GEN_CADASTROS, 1);
end^

commit^

execute block as
    declare TABELA varchar(31);
begin
    for select trim(RDB$RELATION_NAME) from RDB$RELATIONS
        where RDB$SYSTEM_FLAG = 0 and RDB$VIEW_BLR is null and RDB$RELATION_NAME not in ('EMPRESACFGBOLETO', 'EMPRESASALDOCTBHIST')
            and (trim(RDB$RELATION_NAME) in ('ESTADO', 'MUNICIPIO', 'PESSOA', 'PRODUTO')
                or trim(RDB$RELATION_NAME) similar to '(ATIVDIFERENC|AUDITORREGRA|CENTROCUSTO|CERTIFICADOOUTORGA|CFG|CFOP|COTACAO|'
                    || 'DEFPLANOESPEC|EMPRESA|ESOCIALFASEAMENTO|ESTAB|FERIADO|FUNCLOCALCTB|GRUPESSOA|GRUPOUSUARIO|HISTORICOCTB|IMPOSTO|'
                    || 'MOEDA|NOTAEXPLICA|OPCAO|OUTORGADO|PATPERIODOCONTABILIZADO|PERIODOAPURADO|PESSOACONTACTB|PLANOESPEC|'
                    || 'PLANOGRUPOEMPRESACFG|PLESPEC|RATCENTROCUSTO|RELACANEXORS|RELACPISCOFINSTABSPED|SPEDFIS04|STATUSEXERC|TABELACTB|'
                    || 'TABLCTOCTBPROG|USUARIO)%')
        into TABELA
    do
        execute statement 'create trigger ' || TABELA || 'OP for ' || TABELA || ' after insert or update or delete position 100 as '
            || 'declare ANTES integer; begin ANTES = rdb$set_context(''USER_TRANSACTION'', '''
            || trim(iif(TABELA in ('PESSOA', 'PRODUTO'), 'CADASTROS', 'OPCOES')) || ''', 1); end';
end^

SET TERM ; ^
