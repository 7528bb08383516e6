-- Account balances: the SALDOCTB tables follow each accounting entry, implanted balance and zeroing movement.
--
-- Whoever changes one of these first locks the company's row, until the transaction ends. Stations that post for one
-- company so take turns, and never wait for each other in a circle, whatever the order of their accounts.
--
-- A batch process that rebuilds balances sets GATILHOS to N on its own connection; the triggers then leave.

SET TERM ^ ;

-- The functional currency of an establishment at a date, else that of the head office.
create procedure CARREGARMOEDAFUNCIONAL(CODIGOEMPRESA integer, CODIGOESTAB integer, DATALCTOCTB date)
returns (CODIGOMOEDA integer) as
begin
    select first 1 CODIGOMOEDA from OPCAOMOEDAFUNCIONAL
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB in (:CODIGOESTAB, 1)
        and DATAINICIAL <= :DATALCTOCTB and (DATAFINAL >= :DATALCTOCTB or DATAFINAL is null)
    order by case when CODIGOESTAB = :CODIGOESTAB then 0 else 1 end, DATAINICIAL desc
    into CODIGOMOEDA;
    suspend;
end^

-- Adding: a row that is missing is created.

create procedure TOTALIZARSALDOCTBBD(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTB bigint, DATASALDO date,
    TIPOLANCAMENTO varchar(2), VALORDEB numeric(18,2), VALORCRED numeric(18,2)) as
    declare MES date;
begin
    MES = DATASALDO - extract(day from DATASALDO) + 1;

    update SALDOCTB set VALORDEB = VALORDEB + :VALORDEB, VALORCRED = VALORCRED + :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :DATASALDO and TIPOLANCAMENTO = :TIPOLANCAMENTO;
    if (row_count = 0) then
        insert into SALDOCTB (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, VALORDEB, VALORCRED)
        values (:CODIGOEMPRESA, :CODIGOESTAB, :CONTACTB, :DATASALDO, :TIPOLANCAMENTO, :VALORDEB, :VALORCRED);

    update SALDOCTBMENSAL set VALORDEB = VALORDEB + :VALORDEB, VALORCRED = VALORCRED + :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :MES and TIPOLANCAMENTO = :TIPOLANCAMENTO;
    if (row_count = 0) then
        insert into SALDOCTBMENSAL (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, VALORDEB, VALORCRED)
        values (:CODIGOEMPRESA, :CODIGOESTAB, :CONTACTB, :MES, :TIPOLANCAMENTO, :VALORDEB, :VALORCRED);
end^

create procedure TOTALIZARSALDOCTB(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTBDEB bigint, CONTACTBCRED bigint,
    DATALCTOCTB date, TIPOLANCAMENTO varchar(2), VALOR numeric(18,2)) as
begin
    if (CONTACTBDEB is not null) then
        execute procedure TOTALIZARSALDOCTBBD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB, DATALCTOCTB, TIPOLANCAMENTO, VALOR, 0);
    if (CONTACTBCRED is not null) then
        execute procedure TOTALIZARSALDOCTBBD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, DATALCTOCTB, TIPOLANCAMENTO, 0, VALOR);
end^

create procedure TOTALIZARSALDOCTBHISTBD(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTB bigint, DATASALDO date,
    TIPOLANCAMENTO varchar(2), CODIGOHISTCTB integer, VALORDEB numeric(18,2), VALORCRED numeric(18,2)) as
    declare MES date;
begin
    MES = DATASALDO - extract(day from DATASALDO) + 1;

    update SALDOCTBMENSALHIST set VALORDEB = VALORDEB + :VALORDEB, VALORCRED = VALORCRED + :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :MES and TIPOLANCAMENTO = :TIPOLANCAMENTO and CODIGOHISTCTB = :CODIGOHISTCTB;
    if (row_count = 0) then
        insert into SALDOCTBMENSALHIST (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, CODIGOHISTCTB, VALORDEB, VALORCRED)
        values (:CODIGOEMPRESA, :CODIGOESTAB, :CONTACTB, :MES, :TIPOLANCAMENTO, :CODIGOHISTCTB, :VALORDEB, :VALORCRED);
end^

create procedure TOTALIZARSALDOCTBHIST(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTBDEB bigint, CONTACTBCRED bigint,
    DATALCTOCTB date, TIPOLANCAMENTO varchar(2), CODIGOHISTCTB integer, VALOR numeric(18,2)) as
begin
    if (coalesce(CODIGOHISTCTB, 0) = 0) then exit;
    if (CONTACTBDEB is not null) then
        execute procedure TOTALIZARSALDOCTBHISTBD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB, DATALCTOCTB, TIPOLANCAMENTO, CODIGOHISTCTB, VALOR, 0);
    if (CONTACTBCRED is not null) then
        execute procedure TOTALIZARSALDOCTBHISTBD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, DATALCTOCTB, TIPOLANCAMENTO, CODIGOHISTCTB, 0, VALOR);
end^

create procedure TOTALIZARSALDOCTBMOEDABD(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTB bigint, DATASALDO date,
    TIPOLANCAMENTO varchar(2), CODIGOMOEDA integer, VALORDEB numeric(18,2), VALORCRED numeric(18,2)) as
    declare MES date;
begin
    MES = DATASALDO - extract(day from DATASALDO) + 1;

    update SALDOCTBMOEDA set VALORDEB = VALORDEB + :VALORDEB, VALORCRED = VALORCRED + :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :DATASALDO and TIPOLANCAMENTO = :TIPOLANCAMENTO and CODIGOMOEDA = :CODIGOMOEDA;
    if (row_count = 0) then
        insert into SALDOCTBMOEDA (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, CODIGOMOEDA, VALORDEB, VALORCRED)
        values (:CODIGOEMPRESA, :CODIGOESTAB, :CONTACTB, :DATASALDO, :TIPOLANCAMENTO, :CODIGOMOEDA, :VALORDEB, :VALORCRED);

    update SALDOCTBMOEDAMENSAL set VALORDEB = VALORDEB + :VALORDEB, VALORCRED = VALORCRED + :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :MES and TIPOLANCAMENTO = :TIPOLANCAMENTO and CODIGOMOEDA = :CODIGOMOEDA;
    if (row_count = 0) then
        insert into SALDOCTBMOEDAMENSAL (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATASALDO, TIPOLANCAMENTO, CODIGOMOEDA, VALORDEB, VALORCRED)
        values (:CODIGOEMPRESA, :CODIGOESTAB, :CONTACTB, :MES, :TIPOLANCAMENTO, :CODIGOMOEDA, :VALORDEB, :VALORCRED);
end^

create procedure TOTALIZARSALDOCTBMOEDA(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTBDEB bigint, CONTACTBCRED bigint,
    DATALCTOCTB date, TIPOLANCAMENTO varchar(2), VALOR numeric(18,2), CODIGOMOEDA integer) as
begin
    if (VALOR is null) then exit;
    if (CODIGOMOEDA is null) then
        select CODIGOMOEDA from CARREGARMOEDAFUNCIONAL(:CODIGOEMPRESA, :CODIGOESTAB, :DATALCTOCTB) into CODIGOMOEDA;
    if (CODIGOMOEDA is null) then exit;
    if (CONTACTBDEB is not null) then
        execute procedure TOTALIZARSALDOCTBMOEDABD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB, DATALCTOCTB, TIPOLANCAMENTO, CODIGOMOEDA, VALOR, 0);
    if (CONTACTBCRED is not null) then
        execute procedure TOTALIZARSALDOCTBMOEDABD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, DATALCTOCTB, TIPOLANCAMENTO, CODIGOMOEDA, 0, VALOR);
end^

-- Taking off: a row that is missing stays missing, one that reaches zero stays.

create procedure SUBTRAIRSALDOCTBBD(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTB bigint, DATASALDO date,
    TIPOLANCAMENTO varchar(2), VALORDEB numeric(18,2), VALORCRED numeric(18,2)) as
    declare MES date;
begin
    MES = DATASALDO - extract(day from DATASALDO) + 1;

    update SALDOCTB set VALORDEB = VALORDEB - :VALORDEB, VALORCRED = VALORCRED - :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :DATASALDO and TIPOLANCAMENTO = :TIPOLANCAMENTO;

    update SALDOCTBMENSAL set VALORDEB = VALORDEB - :VALORDEB, VALORCRED = VALORCRED - :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :MES and TIPOLANCAMENTO = :TIPOLANCAMENTO;
end^

create procedure SUBTRAIRSALDOCTB(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTBDEB bigint, CONTACTBCRED bigint,
    DATALCTOCTB date, TIPOLANCAMENTO varchar(2), VALOR numeric(18,2)) as
begin
    if (CONTACTBDEB is not null) then
        execute procedure SUBTRAIRSALDOCTBBD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB, DATALCTOCTB, TIPOLANCAMENTO, VALOR, 0);
    if (CONTACTBCRED is not null) then
        execute procedure SUBTRAIRSALDOCTBBD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, DATALCTOCTB, TIPOLANCAMENTO, 0, VALOR);
end^

create procedure SUBTRAIRSALDOCTBHISTBD(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTB bigint, DATASALDO date,
    TIPOLANCAMENTO varchar(2), CODIGOHISTCTB integer, VALORDEB numeric(18,2), VALORCRED numeric(18,2)) as
    declare MES date;
begin
    MES = DATASALDO - extract(day from DATASALDO) + 1;

    update SALDOCTBMENSALHIST set VALORDEB = VALORDEB - :VALORDEB, VALORCRED = VALORCRED - :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :MES and TIPOLANCAMENTO = :TIPOLANCAMENTO and CODIGOHISTCTB = :CODIGOHISTCTB;
end^

create procedure SUBTRAIRSALDOCTBHIST(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTBDEB bigint, CONTACTBCRED bigint,
    DATALCTOCTB date, TIPOLANCAMENTO varchar(2), CODIGOHISTCTB integer, VALOR numeric(18,2)) as
begin
    if (coalesce(CODIGOHISTCTB, 0) = 0) then exit;
    if (CONTACTBDEB is not null) then
        execute procedure SUBTRAIRSALDOCTBHISTBD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB, DATALCTOCTB, TIPOLANCAMENTO, CODIGOHISTCTB, VALOR, 0);
    if (CONTACTBCRED is not null) then
        execute procedure SUBTRAIRSALDOCTBHISTBD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, DATALCTOCTB, TIPOLANCAMENTO, CODIGOHISTCTB, 0, VALOR);
end^

create procedure SUBTRAIRSALDOCTBMOEDABD(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTB bigint, DATASALDO date,
    TIPOLANCAMENTO varchar(2), CODIGOMOEDA integer, VALORDEB numeric(18,2), VALORCRED numeric(18,2)) as
    declare MES date;
begin
    MES = DATASALDO - extract(day from DATASALDO) + 1;

    update SALDOCTBMOEDA set VALORDEB = VALORDEB - :VALORDEB, VALORCRED = VALORCRED - :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :DATASALDO and TIPOLANCAMENTO = :TIPOLANCAMENTO and CODIGOMOEDA = :CODIGOMOEDA;

    update SALDOCTBMOEDAMENSAL set VALORDEB = VALORDEB - :VALORDEB, VALORCRED = VALORCRED - :VALORCRED
    where CODIGOEMPRESA = :CODIGOEMPRESA and CODIGOESTAB = :CODIGOESTAB and CONTACTB = :CONTACTB
        and DATASALDO = :MES and TIPOLANCAMENTO = :TIPOLANCAMENTO and CODIGOMOEDA = :CODIGOMOEDA;
end^

create procedure SUBTRAIRSALDOCTBMOEDA(CODIGOEMPRESA integer, CODIGOESTAB integer, CONTACTBDEB bigint, CONTACTBCRED bigint,
    DATALCTOCTB date, TIPOLANCAMENTO varchar(2), VALOR numeric(18,2), CODIGOMOEDA integer) as
begin
    if (VALOR is null) then exit;
    if (CODIGOMOEDA is null) then
        select CODIGOMOEDA from CARREGARMOEDAFUNCIONAL(:CODIGOEMPRESA, :CODIGOESTAB, :DATALCTOCTB) into CODIGOMOEDA;
    if (CODIGOMOEDA is null) then exit;
    if (CONTACTBDEB is not null) then
        execute procedure SUBTRAIRSALDOCTBMOEDABD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBDEB, DATALCTOCTB, TIPOLANCAMENTO, CODIGOMOEDA, VALOR, 0);
    if (CONTACTBCRED is not null) then
        execute procedure SUBTRAIRSALDOCTBMOEDABD(CODIGOEMPRESA, CODIGOESTAB, CONTACTBCRED, DATALCTOCTB, TIPOLANCAMENTO, CODIGOMOEDA, 0, VALOR);
end^

-- The company's lock, before anything else.

create procedure TRAVAREMPRESACTB(CODIGOEMPRESA integer) as
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    select CODIGOEMPRESA from EMPRESA where CODIGOEMPRESA = :CODIGOEMPRESA with lock into CODIGOEMPRESA;
end^

create trigger LCTOCTBTRAVA for LCTOCTB before insert or update or delete position 0 as
begin
    execute procedure TRAVAREMPRESACTB(iif(deleting, old.CODIGOEMPRESA, new.CODIGOEMPRESA));
end^

create trigger IMPLSALDOCTBTRAVA for IMPLSALDOCTB before insert or update or delete position 0 as
begin
    execute procedure TRAVAREMPRESACTB(iif(deleting, old.CODIGOEMPRESA, new.CODIGOEMPRESA));
end^

create trigger ZERAMENTOCTBMOEDATRAVA for ZERAMENTOCTBMOEDA before insert or update or delete position 0 as
begin
    execute procedure TRAVAREMPRESACTB(iif(deleting, old.CODIGOEMPRESA, new.CODIGOEMPRESA));
end^

-- Posting enters the accounts of new suppliers behind the lock. A new account that only waited for the company afterwards, when it had
-- its number already, would stand in the way of theirs.
create trigger PLANOESPECTRAVA for PLANOESPEC before insert position 0 as
begin
    execute procedure TRAVAREMPRESACTB(new.CODIGOEMPRESA);
end^

-- Entries. A change moves only the balances that it touches.

create trigger LCTOCTBAI for LCTOCTB after insert as
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    execute procedure TOTALIZARSALDOCTB(new.CODIGOEMPRESA, new.CODIGOESTAB, new.CONTACTBDEB, new.CONTACTBCRED, new.DATALCTOCTB, new.TIPOLANCAMENTO, new.VALORLCTOCTB);
    execute procedure TOTALIZARSALDOCTBHIST(new.CODIGOEMPRESA, new.CODIGOESTAB, new.CONTACTBDEB, new.CONTACTBCRED, new.DATALCTOCTB, new.TIPOLANCAMENTO,
        new.CODIGOHISTCTB, new.VALORLCTOCTB);
    execute procedure TOTALIZARSALDOCTBMOEDA(new.CODIGOEMPRESA, new.CODIGOESTAB, new.CONTACTBDEB, new.CONTACTBCRED, new.DATALCTOCTB, new.TIPOLANCAMENTO,
        new.VALORLCTOMOEDA, null);
end^

create trigger LCTOCTBBD for LCTOCTB before delete position 1 as
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    execute procedure SUBTRAIRSALDOCTB(old.CODIGOEMPRESA, old.CODIGOESTAB, old.CONTACTBDEB, old.CONTACTBCRED, old.DATALCTOCTB, old.TIPOLANCAMENTO, old.VALORLCTOCTB);
    execute procedure SUBTRAIRSALDOCTBHIST(old.CODIGOEMPRESA, old.CODIGOESTAB, old.CONTACTBDEB, old.CONTACTBCRED, old.DATALCTOCTB, old.TIPOLANCAMENTO,
        old.CODIGOHISTCTB, old.VALORLCTOCTB);
    execute procedure SUBTRAIRSALDOCTBMOEDA(old.CODIGOEMPRESA, old.CODIGOESTAB, old.CONTACTBDEB, old.CONTACTBCRED, old.DATALCTOCTB, old.TIPOLANCAMENTO,
        old.VALORLCTOMOEDA, null);
end^

create trigger LCTOCTBBU for LCTOCTB before update position 1 as
    declare MUDOU boolean;
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    MUDOU = old.CODIGOEMPRESA <> new.CODIGOEMPRESA or old.CODIGOESTAB <> new.CODIGOESTAB
        or old.DATALCTOCTB <> new.DATALCTOCTB or old.TIPOLANCAMENTO <> new.TIPOLANCAMENTO
        or coalesce(old.CONTACTBDEB, 0) <> coalesce(new.CONTACTBDEB, 0)
        or coalesce(old.CONTACTBCRED, 0) <> coalesce(new.CONTACTBCRED, 0);
    if (MUDOU or old.VALORLCTOCTB <> new.VALORLCTOCTB) then
        execute procedure SUBTRAIRSALDOCTB(old.CODIGOEMPRESA, old.CODIGOESTAB, old.CONTACTBDEB, old.CONTACTBCRED, old.DATALCTOCTB, old.TIPOLANCAMENTO, old.VALORLCTOCTB);
    if (MUDOU or old.VALORLCTOCTB <> new.VALORLCTOCTB or coalesce(old.CODIGOHISTCTB, 0) <> coalesce(new.CODIGOHISTCTB, 0)) then
        execute procedure SUBTRAIRSALDOCTBHIST(old.CODIGOEMPRESA, old.CODIGOESTAB, old.CONTACTBDEB, old.CONTACTBCRED, old.DATALCTOCTB, old.TIPOLANCAMENTO,
            old.CODIGOHISTCTB, old.VALORLCTOCTB);
    if (MUDOU or coalesce(old.VALORLCTOMOEDA, 0) <> coalesce(new.VALORLCTOMOEDA, 0)) then
        execute procedure SUBTRAIRSALDOCTBMOEDA(old.CODIGOEMPRESA, old.CODIGOESTAB, old.CONTACTBDEB, old.CONTACTBCRED, old.DATALCTOCTB, old.TIPOLANCAMENTO,
            old.VALORLCTOMOEDA, null);
end^

create trigger LCTOCTBAU for LCTOCTB after update as
    declare MUDOU boolean;
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    MUDOU = old.CODIGOEMPRESA <> new.CODIGOEMPRESA or old.CODIGOESTAB <> new.CODIGOESTAB
        or old.DATALCTOCTB <> new.DATALCTOCTB or old.TIPOLANCAMENTO <> new.TIPOLANCAMENTO
        or coalesce(old.CONTACTBDEB, 0) <> coalesce(new.CONTACTBDEB, 0)
        or coalesce(old.CONTACTBCRED, 0) <> coalesce(new.CONTACTBCRED, 0);
    if (MUDOU or old.VALORLCTOCTB <> new.VALORLCTOCTB) then
        execute procedure TOTALIZARSALDOCTB(new.CODIGOEMPRESA, new.CODIGOESTAB, new.CONTACTBDEB, new.CONTACTBCRED, new.DATALCTOCTB, new.TIPOLANCAMENTO, new.VALORLCTOCTB);
    if (MUDOU or old.VALORLCTOCTB <> new.VALORLCTOCTB or coalesce(old.CODIGOHISTCTB, 0) <> coalesce(new.CODIGOHISTCTB, 0)) then
        execute procedure TOTALIZARSALDOCTBHIST(new.CODIGOEMPRESA, new.CODIGOESTAB, new.CONTACTBDEB, new.CONTACTBCRED, new.DATALCTOCTB, new.TIPOLANCAMENTO,
            new.CODIGOHISTCTB, new.VALORLCTOCTB);
    if (MUDOU or coalesce(old.VALORLCTOMOEDA, 0) <> coalesce(new.VALORLCTOMOEDA, 0)) then
        execute procedure TOTALIZARSALDOCTBMOEDA(new.CODIGOEMPRESA, new.CODIGOESTAB, new.CONTACTBDEB, new.CONTACTBCRED, new.DATALCTOCTB, new.TIPOLANCAMENTO,
            new.VALORLCTOMOEDA, null);
end^

-- Implanted balances: NATUREZASALDO tells the side, currency 0 is the real.

create trigger IMPLSALDOCTBAIAU for IMPLSALDOCTB after insert or update as
    declare DEBITO bigint;
    declare CREDITO bigint;
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    if (new.NATUREZASALDO = 1) then DEBITO = new.CONTACTB;
    else if (new.NATUREZASALDO = -1) then CREDITO = new.CONTACTB;
    else exit;
    if (new.CODIGOMOEDA = 0) then
        execute procedure TOTALIZARSALDOCTB(new.CODIGOEMPRESA, new.CODIGOESTAB, DEBITO, CREDITO, new.DATASALDO, new.TIPOLANCAMENTO, new.VALORSALDO);
    else
        execute procedure TOTALIZARSALDOCTBMOEDA(new.CODIGOEMPRESA, new.CODIGOESTAB, DEBITO, CREDITO, new.DATASALDO, new.TIPOLANCAMENTO, new.VALORSALDO, new.CODIGOMOEDA);
end^

create trigger IMPLSALDOCTBBUBD for IMPLSALDOCTB before update or delete position 1 as
    declare DEBITO bigint;
    declare CREDITO bigint;
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    if (old.NATUREZASALDO = 1) then DEBITO = old.CONTACTB;
    else if (old.NATUREZASALDO = -1) then CREDITO = old.CONTACTB;
    else exit;
    if (old.CODIGOMOEDA = 0) then
        execute procedure SUBTRAIRSALDOCTB(old.CODIGOEMPRESA, old.CODIGOESTAB, DEBITO, CREDITO, old.DATASALDO, old.TIPOLANCAMENTO, old.VALORSALDO);
    else
        execute procedure SUBTRAIRSALDOCTBMOEDA(old.CODIGOEMPRESA, old.CODIGOESTAB, DEBITO, CREDITO, old.DATASALDO, old.TIPOLANCAMENTO, old.VALORSALDO, old.CODIGOMOEDA);
end^

-- Zeroing of the result accounts in the functional currency.

create trigger ZERAMENTOCTBMOEDAAIAU for ZERAMENTOCTBMOEDA after insert or update as
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    execute procedure TOTALIZARSALDOCTBMOEDA(new.CODIGOEMPRESA, new.CODIGOESTAB, new.CONTACTBDEB, new.CONTACTBCRED,
        new.DATAZERAMENTO, new.TIPOLANCAMENTO, new.VALORZERAMENTO, null);
end^

create trigger ZERAMENTOCTBMOEDABUBD for ZERAMENTOCTBMOEDA before update or delete position 1 as
begin
    if (rdb$get_context('USER_SESSION', 'GATILHOS') = 'N') then exit;
    execute procedure SUBTRAIRSALDOCTBMOEDA(old.CODIGOEMPRESA, old.CODIGOESTAB, old.CONTACTBDEB, old.CONTACTBCRED,
        old.DATAZERAMENTO, old.TIPOLANCAMENTO, old.VALORZERAMENTO, null);
end^

SET TERM ; ^
